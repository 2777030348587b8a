namespace Vandor.Client;

/// <summary>Townsfolk and monsters.</summary>
public class BaseNPC : BaseAIEntity
{
    /// <summary>Its number in the zone's placement, for those who were placed there.</summary>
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
