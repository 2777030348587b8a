namespace Vandor.Client;

/// <summary>NPC with small idle animations, or a building that shows its damage.</summary>
public partial class DevNPC : BaseNPC
{
    const string Head = "Bip001 Head";
    const float Pause = 10,
        Blend = 0.4f,
        Notices = 4,
        TurnsTo = 75,
        HeadTurns = 55,
        LetsGo = 1;

    HeadLookAt mHead;

    /// <summary>Sets up an NPC that the zone's placement creates. The server doesn't know or move him.</summary>
    public void BeTownsfolk(TData_Entity row, Vector3 pos, Quaternion rotation)
    {
        SetEntityType(eEntityType.NPC);
        _netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.NPC, row.EntityID, 0, row.Name);
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        AddBody();
        // Wings and weapons load later: collect the renderers again then, so that they fade and cast shadows with the body.
        if (Owner.GetInChildren<AttachWing>(inactive: true).Is(out var wing))
            wing.eventOnLoadEnd += ForgetRenderers;
        if (MyAIEntityController.IsFSM_Null())
            MyAIEntityController.New_SimpleFSM_NPC();
        MyAIEntityController.InitNavAgentController(pos, rotation);
        MyAIEntityController.InitFSM();
        LookAtGuests();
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

    // ---- Looking at my hero when he is near

    void LookAtGuests()
    {
        // The pool may reuse this entity for an NPC with another model.
        if (mHead != null)
            mHead.Enabled = false;
        if (_goEntityModel == null || !_goEntityModel.Transform.FindDeep(Head).Is(out var bone))
            return;
        mHead = _goEntityModel.GetOrAdd<HeadLookAt>();
        mHead.Enabled = false;
        if (mHead.m_RotationBone.Count == 0)
            mHead.m_RotationBone.Add(new() { Bone = bone, LimitAngle = HeadTurns });
        if (Get<CustomCollisionCheck>() != null)
            return;
        var near = Add<CustomCollisionCheck>();
        (near.m_Radius, near.m_IsOnlyMe) = (Notices, true);
        near.OnEnterEvent += LookAt;
        near.OnExitEvent += _ => StartRoutine(Co_LookAhead());
    }

    void LookAt(BaseEntity guest)
    {
        StopRoutine(nameof(Co_LookAhead));
        (mHead.m_Target, mHead.m_LimitAngle) = (guest.Transform.FindDeep(Head).Is(out var eyes) ? eyes : guest.mSocketHead, TurnsTo);
        mHead.Enabled = true;
    }

    IEnumerator Co_LookAhead()
    {
        mHead.m_LimitAngle = 0;
        yield return Wait.Seconds(LetsGo);
        mHead.Enabled = false;
    }

    /// <summary>Ignored if the NPC already walks or plays another gesture, which the return to idle would interrupt.</summary>
    public override void OnAnimEvent_AnimEnd(int stateHash)
    {
        if (_entityType != eEntityType.NPC || IsState_Idle() && (IsAnimState(stateHash) || IsAnimState(EntityAnimHash.Idle)))
            base.OnAnimEvent_AnimEnd(stateHash);
    }

    /// <summary>Turns the NPC to the hero who talks to him.</summary>
    public void Talk(BaseEntity to)
    {
        SetRotToTarget(to.Pos);
        Native_PlayAnim(EntityAnimHash.Talk, Blend, 1);
    }
}
