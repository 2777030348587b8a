/*
 * Sets up NPCs and monsters and moves a monster along the path of its attack. BaseNPC supplies the
 * controller and reacts to animation events, while the controller's ProcessAnimator advances the
 * skill time that the movement is computed from.
 */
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
        // A next hash other than 0 means that another animation already follows, and idling would
        // cut it off.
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

    /// <summary>Moves the monster along its leap or charge. Otherwise it would hit from where it stood, and run there afterwards.</summary>
    public override void ProcessAnimator()
    {
        if (GetStateID() != eAIEntityState.Attack)
            return;
        var skill = _netSkillInfo;
        var before = skill.skillCurrentTime;
        // The time advances for skills without movement too, as this comes before the checks.
        skill.skillCurrentTime += Clock.Delta * MyAIEntity.GetAnimationSpeed();
        // The end is compared with the time before this frame, so the frame that passes the end
        // still moves the monster. With a start of 0.2 and a duration of 0.3, a frame from 0.48 to
        // 0.52 moves it, and the next doesn't.
        if (
            skill.moveMotionType is not (eMotionMoveType.Target or eMotionMoveType.Fixed)
            || skill.skillCurrentTime < skill.moveStartTime
            || before >= skill.moveStartTime + skill.moveDurationTime
        )
            return;
        var rate = GUtilCore.CalcRate(skill.skillCurrentTime - skill.moveStartTime, skill.moveDurationTime);
        MyAIEntity.SetEntityPos(GetNavPos(Easing.EaseVector3(skill.moveEaseType, skill.moveFromPos, skill.moveToPos, rate)));
    }
}
