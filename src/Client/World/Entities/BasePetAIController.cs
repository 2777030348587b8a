/*
 * Moves a pet in each frame and fires the hits of its current skill. BasePet chooses the state,
 * and ProcessAnimator acts on it: it computes the step toward the owner, fires due abilities, then
 * applies the step, undoes it at a wall and warps the pet if needed. The push and the step are
 * reset afterwards, so they last one frame.
 */
namespace Vandor.Client;

/// <summary>Controller that makes a pet follow its owner. Walls stop the pet, and it warps to him when it is too far behind.</summary>
public sealed class BasePetAIController : BaseAIEntityController
{
    const float PET_MOVE_SPEED = 5,
        PET_MOVE_STOP_DISTANCE = 2,
        LeftBehind = 20;

    BasePet myPetEntity;

    public BasePet PetEntity => myPetEntity;

    protected override void OnCreated()
    {
        base.OnCreated();
        myPetEntity = Get<BasePet>();
    }

    public override void InitFSM()
    {
        base.InitFSM();
        FSM_ChangeState(eAIEntityState.Born, 0);
    }

    /// <summary>Finds the owner again: after a reconnect he may be a new entity with the same ID.</summary>
    public void FindOwner()
    {
        // An ID of 0 means that the pet was detached on purpose by SetPetOwnerPlayer.
        if (!Globals.NetworkMode || OwnerEntity != null || myPetEntity._objectId == 0)
            return;
        if (NetObjectMgr.instance.FindEntityFromAllObjects(myPetEntity._objectId).Is(out BaseAIEntity owner))
            SetOwnerEntity(owner);
    }

    public override void ProcessAnimEnd(int animHash) { }

    public override void ProcessRotation()
    {
        if (myPetEntity.IsAlive() && OwnerEntity != null)
            myPetEntity.SetRotToTarget(OwnerEntity.Pos);
    }

    // ProcessAnimator applies the animation's movement instead.
    protected override void OnMotion() { }

    public override void ProcessAnimator()
    {
        if (!Enabled || myPetEntity.MyAnimator == null || OwnerEntity == null)
            return;
        // Turns the animation's movement into a speed and applies it over the smoothed frame time.
        // The check avoids a division by zero while time stands still.
        var pushed =
            Clock.Delta > 0
                ? myPetEntity.MyAnimator.DeltaPosition / Clock.Delta * Clock.SmoothDelta + mVelocity * Clock.Delta + mForce
                : default;
        // Fades by frame: a length of 10 becomes 2, then 0.4, then 0.
        mVelocity = mVelocity.LengthSquared() >= 1 ? mVelocity * 0.2f : default;
        if (
            GetStateID() == eAIEntityState.Move
            && (OwnerEntity.Pos - Pos) with { Y = 0 } is var way
            && way.Length() > PET_MOVE_STOP_DISTANCE
        )
            mMoveDelta = Vector3.Normalize(way) * Clock.Delta * PET_MOVE_SPEED;
        PlaySkillOn();
        ProcessAnimDeltaCollision(pushed);
        (mForce, mMoveDelta) = (default, default);
    }

    void PlaySkillOn()
    {
        var skill = _netSkillInfo;
        if (!myPetEntity._ownerIsMyAvatar || skill.mAbilityList.Count == 0)
            return;
        var before = skill.skillCurrentTime;
        var now = skill.skillCurrentTime = before + Clock.Delta * myPetEntity.GetAnimationSpeed();
        // While time stands still nothing may fire, or abilities with a FireTime of 0 would go
        // off.
        if (now == before)
            return;
        // The index advances only past abilities that stay, because RemoveAt moves the next one
        // into this place.
        for (var i = 0; i < skill.mAbilityList.Count; )
        {
            var ability = skill.mAbilityList[i];
            // Fires when the time passes FireTime: 0.30 fires in a frame from 0.28 to 0.31. A
            // FireTime of 0 is never greater than the time before, so it needs its own case.
            if (ability.FireTime != 0 && !(ability.FireTime > before && ability.FireTime <= now))
            {
                i++;
                continue;
            }
            myPetEntity.TrySend_PetSkillFire(ability.SkillID, ability.MotionIndex, ability.FireIndex);
            skill.SetFireIndex(ability.FireIndex);
            skill.mAbilityList.RemoveAt(i);
        }
    }

    void ProcessAnimDeltaCollision(Vector3 pushed)
    {
        // The push and the warp take effect only while the pet walks.
        if (mMoveDelta == default)
            return;
        var before = Pos;
        ProcessRotation();
        myPetEntity.SetEntityPos(before + mMoveDelta + pushed);
        var way = (Pos - before) with { Y = 0 };
        if (MyCollider != null && way != default)
        {
            // Disable the pet's own collider, or the ray would hit it.
            var enabled = MyCollider.Enabled;
            MyCollider.Enabled = false;
            // The ray reaches further than the step by the collider's extent, so the body stops
            // before the wall. A hit undoes the whole step.
            if (
                Physics.Raycast(
                    new Ray(before, Vector3.Normalize(way)),
                    out _,
                    way.Length() + MyCollider.WorldBounds.Extents.Z,
                    GLayers.Mask_Solid
                )
            )
                myPetEntity.SetEntityPos(before);
            MyCollider.Enabled = enabled;
        }
        PetWarp();
    }

    void PetWarp()
    {
        // Height counts here, unlike for walking. The pet lands 2 from the owner along the world's
        // Z axis, whichever way he faces.
        if (Vector3.Distance(Pos, OwnerEntity.Pos) > LeftBehind)
            MyNavAgentController.WarpPosition(OwnerEntity.Pos + new Vector3(0, 0, -2));
    }
}
