namespace Vandor.Client;

/// <summary>Somebody who waits, and does something small now and then; or a building that shows its wounds.</summary>
public partial class DevNPC : BaseNPC
{
    const float Pause = 10,
        Blend = 0.4f;

    /// <summary>Whom the zone itself brings; nobody on the server moves him.</summary>
    public void BeTownsfolk(TData_Entity row, Vector3 pos, Quaternion rotation)
    {
        SetEntityType(eEntityType.NPC);
        _netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.NPC, row.EntityID, 0, row.Name);
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        AddBody();
        if (MyAIEntityController.IsFSM_Null())
            MyAIEntityController.New_SimpleFSM_NPC();
        MyAIEntityController.InitNavAgentController(pos, rotation);
        MyAIEntityController.InitFSM();
    }

    public override void RecvAck_VisibleObject()
    {
        base.RecvAck_VisibleObject();
        PlayIdle01Loop();
    }

    void PlayIdle01Loop()
    {
        if (_objectType != eNetObjectType.NPC || !HasAnimState(EntityAnimHash.Idle01))
            return;
        StopRoutine(nameof(Co_PlayIdle01));
        StartRoutine(Co_PlayIdle01());
    }

    IEnumerator Co_PlayIdle01()
    {
        while (true)
        {
            yield return Wait.Seconds(Pause + Dice.Range(0f, Pause));
            if (IsState_Idle() && IsAnimState(EntityAnimHash.Idle))
                Native_PlayAnim(EntityAnimHash.Idle01, Blend, 1);
        }
    }

    /// <summary>Turns to whoever speaks with him.</summary>
    public void Talk(BaseEntity to)
    {
        SetRotToTarget(to.Pos);
        Native_PlayAnim(EntityAnimHash.Talk, Blend, 1);
    }
}
