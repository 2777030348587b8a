/*
 * Moves the character frame by frame and carries a skill through its course. PlayActSequence_Skill
 * fills the shared _netSkillInfo, enters the Attack state and reports the cast. From then on
 * ProcessAnimator advances the skill's clock, reports the hits that fall due and moves the
 * character along the skill's path. ProcessMoveInput turns the joystick into mMoveDelta, which the
 * next ProcessAnimator applies and clears, or steers a running skill directly.
 */
namespace Vandor.Client;

// Moving by the player's input, and the course of a skill from its start to its last hit.
public partial class BasePlayerController
{
    // ProcessAnimator applies the animation's movement instead.
    protected override void OnMotion() { }

    public override void ProcessAnimator()
    {
        if (!Enabled || MyPlayer.MyAnimator == null)
            return;
        // The animation's movement becomes a speed and is then spread over the smoothed frame
        // time: 0.03 in 0.02 seconds is 1.5 per second, or 0.024 for a smoothed 0.016. mForce is
        // already a distance for this one frame. The check avoids dividing by zero.
        var pushed =
            Clock.UnscaledDelta > 0
                ? MyPlayer.MyAnimator.DeltaPosition / Clock.UnscaledDelta * Clock.SmoothDelta + mVelocity * Clock.UnscaledDelta + mForce
                : default;
        // Falls to a fifth per call, whatever the frame time, and ends below length 1: 10, 2, 0.4,
        // then 0.
        mVelocity = mVelocity.LengthSquared() >= 1 ? mVelocity * 0.2f : default;
        // Despite its name, mMoveDelta is a speed per second.
        var step = pushed + mMoveDelta * Clock.Delta;
        var skill = _netSkillInfo;
        if (skill.mAbilityList.Count > 0 || skill.moveMotionType != eMotionMoveType.None)
            PlaySkillOn(skill);
        // Reads the position after PlaySkillOn has set it, so pushes and walking add to the
        // skill's movement.
        if (step != default)
            MyPlayer.SetEntityPos(MyPlayer.Pos + step);
        (mForce, mMoveDelta) = (default, default);
    }

    void PlaySkillOn(NetSkillInfo skill)
    {
        var before = skill.skillCurrentTime;
        // The skill's clock follows the animation's speed: at 1.5, a hit at 0.6 falls due after
        // 0.4 seconds.
        var now = skill.skillCurrentTime = before + Clock.Delta * MyPlayer.GetAnimationSpeed();
        if (now == before)
            return;
        if (MyPlayer._isMyAvatar)
            for (var i = 0; i < skill.mAbilityList.Count; )
            {
                var ability = skill.mAbilityList[i];
                // A hit is due if its time lies after the last frame and not after this one. From
                // 0.30 to 0.35, one at 0.35 fires, while one at 0.30 belonged to the frame before.
                // Time 0 would never lie after a start at 0, so it is let through separately.
                if (ability.FireTime != 0 && !(ability.FireTime > before && ability.FireTime <= now))
                {
                    i++;
                    continue;
                }
                MyPlayer.TrySend_SkillFire(ability.SkillID, ability.MotionIndex, ability.FireIndex);
                skill.SetFireIndex(ability.FireIndex);
                // The next hit moves into this index, so i must not advance here.
                skill.mAbilityList.RemoveAt(i);
            }
        if (skill.moveMotionType == eMotionMoveType.None || now < skill.moveStartTime)
            return;
        if (skill.moveMotionType == eMotionMoveType.Input)
        {
            // My own hero is steered by UnitProcessMoveInputInSkill. Others walk towards
            // moveToPos, unless it lies within 1 of the origin on both axes.
            if (MyPlayer._isMyAvatar || MathF.Abs(skill.moveToPos.X) <= 1 && MathF.Abs(skill.moveToPos.Z) <= 1)
                return;
            MyPlayer.SetEntityPos(Maths.MoveTowards(MyPlayer.Pos, skill.moveToPos, mNavMoveSpeed * Clock.Delta));
            return;
        }
        // The frame that crosses the end still places the character: with a duration of 0.5, going
        // from 0.48 to 0.52 does, and the next frame doesn't.
        var rate = GUtilCore.CalcRate(now - skill.moveStartTime, skill.moveDurationTime);
        // The skill's movement has ended: don't hold the hero at its end position, or he couldn't be pushed or walk.
        if (rate >= 1 && GUtilCore.CalcRate(before - skill.moveStartTime, skill.moveDurationTime) >= 1)
            return;
        var place = Easing.EaseVector3(skill.moveEaseType, skill.moveFromPos, skill.moveToPos, rate);
        // A NaN written to the position would spread to each later sum, so the character stays
        // where he is.
        if (IsPos_NanOrInfinity(place))
            GLog.Log($"잘못된 포지션: From({skill.moveFromPos}) To({skill.moveToPos})");
        else
            MyPlayer.SetEntityPos(place);
    }

    // ---- Moving by input

    public override void ProcessMoveInput()
    {
        if (UIInputBlock.IsInputBlocked() || !_isUseJoystick || ZoneCameraCore.instance == null)
            return;
        // Must precede the check of IsState_CanMove, which could otherwise end the method before a
        // skill is steered.
        if (GetStateID() == eAIEntityState.Attack)
            UnitProcessMoveInputInSkill();
        if (!MyPlayer.IsState_CanMove())
            return;
        var (stick, nav) = (MyJoystickMgr.instance, MyNavMgr.instance);
        var moving = stick._isMoving;
        if (moving && AutoPlayMgr.instance.TouchMove)
            AutoPlayMgr.instance.SetMoveTargetMark(false);
        // The stick breaks off the run and takes over in this same frame. Without it, a run under
        // way reports its next waypoint and returns, and one at its goal falls through to the stop
        // at the end.
        if (isNavRun)
        {
            ProcessRotation(MyNavAgentController._navSteeringTarget);
            if (moving)
                NavAgent_StopMove(false);
            else if (!MyNavAgentController.CheckReachTheGoal())
            {
                nav.TrySend_MoveAuto(MyPlayer.Pos, MyNavAgentController.GetNextWayPoint());
                return;
            }
        }
        if (moving)
        {
            // A speed, so the goal lies one second ahead. GetMoveSyncGoalPos may still change it
            // before it is sent.
            mMoveDelta = Heading(stick._inputAxis) * mNavMoveSpeed;
            var (pos, goal) = (MyPlayer.Pos, MyPlayer.Pos + mMoveDelta);
            ProcessRotation(goal);
            GetMoveSyncGoalPos(pos, ref goal);
            nav.TrySend_MoveInput(pos, goal);
            if (GetStateID() != eAIEntityState.Move)
                PlayState_Move(true);
            return;
        }
        // A hero who isn't moving has nothing to stop, so no stop is sent for him.
        if (GetStateID() != eAIEntityState.Move)
            return;
        NavAgent_StopMove(true);
        nav.TrySend_MoveStop();
    }

    /// <summary>
    /// Gives length 1 however far the stick is pushed, so speed doesn't depend on it. A direction
    /// near zero gives none, because normalizing zero yields NaN.
    /// </summary>
    static Vector3 Heading(Vector2 axis) =>
        ZoneCameraCore.instance.GetPlayerMoveVector(axis) is var way && way.LengthSquared() > 1e-8f ? Vector3.Normalize(way) : default;

    // Some skills let the player steer while they last.
    void UnitProcessMoveInputInSkill()
    {
        var skill = _netSkillInfo;
        if (skill.moveMotionType != eMotionMoveType.Input || skill.skillCurrentTime < skill.moveStartTime)
            return;
        if (GUtilCore.CalcRate(skill.skillCurrentTime - skill.moveStartTime, skill.moveDurationTime) < 1)
        {
            // This is the step of one frame and is applied at once, unlike the goal of
            // ProcessMoveInput.
            var goal = MyPlayer.Pos + Heading(MyJoystickMgr.instance._inputAxis) * mNavMoveSpeed * Clock.Delta;
            MyNavMgr.instance.TrySend_SkillMoveInput(MyPlayer.Pos, goal);
            ProcessRotation(goal);
            MyPlayer.SetEntityPos(goal);
        }
        else if (!skill._sendSkillMoveStop)
        {
            // The Attack state can outlast the movement, and the flag keeps the stop from being
            // sent on each further frame.
            skill._SetSendSkillMoveStop(true);
            MyNavMgr.instance.TrySend_SkillMoveStop(MyPlayer.Pos);
        }
    }

    // ---- Starting a skill

    public bool PlayActSequence_Skill(int skillId, int motionIndex)
    {
        // Returns false if the skill can't start. A missing motion or animation is noticed only
        // after a run has been stopped and the vehicle left, but before the previous skill is
        // cleared.
        ClearRedovInfo();
        if (skillId < 1 || MyPlayer.IsDead())
            return false;
        var target = AutoPlayUtil.instance.GetFocusEntity();
        if (isNavRun)
        {
            NavAgent_StopMove(false);
            MyNavMgr.instance.TrySend_MoveStop();
        }
        if (MyPlayer._isModelVehicle)
            MyPlayer.SetModelToVehicle(null);
        if (GExcelTableMgr.SkillActiveMotionTable.TryGetData(skillId, motionIndex) is not { } motion)
            return false;
        var animHash = EntityAnimHash.GetSkillAnimHashByMotionName(motion.MotionName);
        if (!MyPlayer.HasAnimState(animHash))
            return false;
        var skill = _netSkillInfo;
        var (evades, steered) = (ConstSkill.IsEvadeSkill(skillId), false);
        // An evasion, or a skill without a target, goes where the stick points and drops the
        // target. With a target, other skills ignore the stick.
        if (MyPlayer._isMyAvatar && (evades || target == null) && Heading(MyJoystickMgr._realMoveValue) is var way && way != default)
        {
            MyPlayer.SetRotToTarget(MyPlayer.Pos + way);
            (target, steered) = (null, true);
        }
        skill.Clear();
        List<long> targets = null;
        // The target's position, or a point ahead at the skill's range: from (10, 0, 5) facing +Z
        // with range 8, that is (10, 0, 13).
        Vector3 place;
        if (target != null)
        {
            (targets, place) = ([target._objectId], target.Pos);
            if (motion.MotionRotationType == 1 || GameUtil.IsNormalAttackSkill(skillId))
                MyPlayer.SetRotToTarget(target.Pos);
        }
        else
            place = GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is { } row
                ? MyPlayer.Pos + MyPlayer.Forward * row.FireRange
                : default;
        if (motion.MotionMoveType != (int)eMotionMoveType.None)
        {
            // Read only now, because the turns above change it.
            var forward = MyPlayer.Forward;
            // Evading without the stick goes backwards while the hero keeps facing ahead: (0, 0,
            // 1) becomes (0, 0, -1). A model without the backward animation plays the skill's own.
            if (evades && !steered)
            {
                forward = new(-forward.X, forward.Y, -forward.Z);
                if (MyPlayer.HasAnimState(EntityAnimHash.Evade_Back))
                    animHash = EntityAnimHash.Evade_Back;
            }
            skill.SetCurrentMoveInfo(motion, target, MyPlayer.Pos, forward);
        }
        // Comes after the choice of animation, which may have replaced animHash.
        skill.SetCurrentSkill(skillId, motionIndex, animHash, place, target == null ? 0 : target._objectId);
        FSM_ChangeState(eAIEntityState.Attack, animHash);
        // Acts only on a difference, so a skill without a dark screen also lifts one that is still
        // on.
        if (motion.IsDarkScreen == 1 != ZoneCameraCore.instance._isHideMap)
            ZoneCameraCore.instance.HideMap(motion.IsDarkScreen == 1);
        MyPlayer.TrySend_SkillCast(skillId, motionIndex, targets, 0);
        GProjectile.Launch(MyPlayer, target, skillId, motionIndex);
        mLastAttackOrHitTime = Clock.Real;
        return true;
    }
}
