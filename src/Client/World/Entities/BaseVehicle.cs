/*
 * Relays the animation events of a mount's model to sounds and to its next animation.
 * SetVehicleInfo must run first: it supplies the entity ID, the rider and the flag that permits
 * sounds, and attaches the emitter of these events.
 */
namespace Vandor.Client;

/// <summary>Mount under a rider. Only my hero's mount makes sounds.</summary>
public sealed class BaseVehicle : EntityBehaviour
{
    public int mEntityId { get; private set; }
    public bool mIsMyAvatar { get; private set; }
    public BasePlayer mOwnerPlayer { get; private set; }

    public void SetVehicleInfo(int entityId, bool isMyAvatar, BasePlayer basePlayer)
    {
        // An ID of 0 or less keeps the former one, so a call can change just the rider and the
        // flag.
        if (entityId > 0)
            mEntityId = entityId;
        (mIsMyAvatar, mOwnerPlayer) = (isMyAvatar, basePlayer);
        if (basePlayer != null && GExcelTableMgr.EntityTable.TryGetData(mEntityId) is { } row)
            MecanimEventEmitterWithExcel.Attach(this, eAnimEntityType.Vehicle, row.Prefab);
    }

    public override void OnAnimEvent_Sound(int stateHash, string param)
    {
        if (mIsMyAvatar)
            SoundMgr.instance.PlaySoundEffectNearMe(param, Pos);
    }

    public override void OnAnimEvent_FootStep(int stateHash) => PlayFootStep();

    public void PlayFootStep()
    {
        if (mIsMyAvatar)
            FootStepMgr.instance.FootStepSound(mEntityId);
    }

    /// <summary>After a jump the mount goes back to the animation that fits its rider's state.</summary>
    public override void OnAnimEvent_JumpEnd(int stateHash)
    {
        // If another animation has replaced the jump by now, it must not be interrupted.
        if (MyAnimator == null || mOwnerPlayer == null || !IsAnimState(EntityAnimHash.Jump) && !IsAnimState(EntityAnimHash.BattleJump))
            return;
        // For a rider who neither stands nor moves, 0 leaves the animation alone.
        var next =
            mOwnerPlayer.IsState_Idle() ? EntityAnimHash.Idle
            : mOwnerPlayer.IsState_Move() ? EntityAnimHash.Run
            : 0;
        if (next != 0)
            MyAnimator.CrossFade(next, EntityAnimHash.GetAnimHashBlendTime(EntityAnimHash.Run));
    }
}
