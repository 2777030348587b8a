namespace Vandor.Client;

/// <summary>NPC or monster.</summary>
public class BaseNPC : BaseAIEntity
{
    /// <summary>ID in the zone's placement table, for NPCs that are placed there.</summary>
    public int _disposeID { get; set; }

    protected override BaseAIEntityController AddController() => Owner.GetOrAdd<BaseNPCAIController>();

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.NPC);
        PreLoadResources();
    }

    public override void OnAnimEvent_AnimEnd(int stateHash)
    {
        if (IsAlive() && GetNextAnimHash() == 0)
            MyAIEntityController.PlayState_IdleOrMove();
    }

    public override void OnAnimEvent_Sound(int stateHash, string param) => PlaySound3D(param);

    protected override void OnDespawned()
    {
        base.OnDespawned();
        StopAllRoutines();
        MatShader_InitFakeLight();
    }
}

public class BaseNPCAIController : BaseAIEntityController
{
    public override void InitFSM()
    {
        base.InitFSM();
        PlayState_Idle();
    }
}
