/*
 * Scales a hero's walking speed by its stat and picks the idle, run and mount animations that fit
 * its state. SetNavMoveSpeed hands the speed to the nav agent and, if it changed, calls
 * RefreshPlayerIdlerOrMoveAni, which chooses a clip from state, mount, changed form and battle
 * stance. The flag mIsJumpAni links that method with RefreshJumpToIdleOrMoveAni: while it is set,
 * a visible jump is shown up to a certain point before idle or run replaces it. MyPlayer is set in
 * OnCreated, and the methods for speed, animation and death depend on it.
 */
namespace Vandor.Client;

/// <summary>Controller of a hero. Mine follows the player's input and paths. For all heroes it plays the skills, with their hits, movements
/// and combos at the right times.</summary>
public partial class BasePlayerController : BaseAIEntityController
{
    const float JumpSeenIdle = 0.9f,
        JumpSeenMove = 0.5f,
        BlendTime = 0.2f,
        CalmAfterFight = 5;

    public BasePlayer MyPlayer { get; private set; }

    /// <summary>Number of attacks in the class's basic combo.</summary>
    public int _normalAttackMax { get; private set; } = 1;
    /// <summary>
    /// The three permissions for what may follow an attack are opened one at a time by the Set
    /// methods below, but closed together by ClearRedovInfo.
    /// </summary>
    public bool _isReserveAttackInputOn { get; private set; }
    public bool _isMotionConnectOn { get; protected set; }
    public bool _isMoveConnectOn { get; private set; }
    /// <summary>
    /// Zero means no fight yet. Without the test for it in IsFighting, a hero would count as
    /// fighting while Clock.Real is still below CalmAfterFight.
    /// </summary>
    public double mLastAttackOrHitTime;

    /// <summary>When my hero last attacked.</summary>
    public double mLastAttackTime;

    /// <summary>Whether my hero has just attacked. Unlike <see cref="IsFighting"/>, being hit doesn't count.</summary>
    public bool IsAttacking => mLastAttackTime > 0 && Clock.Real - mLastAttackTime < CalmAfterFight;

    /// <summary>Whether the hero has attacked or was hit in the last seconds.</summary>
    public bool IsFighting => mLastAttackOrHitTime > 0 && Clock.Real - mLastAttackOrHitTime < CalmAfterFight;

    public bool mIsJumpAni;
    public ModelCustomSet _modelCustomSet => MyPlayer._netPlayerInfo._modelCustomSet;

    protected override void OnCreated()
    {
        base.OnCreated();
        MyPlayer = Get<BasePlayer>();
    }

    protected override void OnStarted()
    {
        _normalAttackMax = (ePlayerClassId)MyPlayer._netObjectInfo._classId switch
        {
            ePlayerClassId.Wizard => 3,
            ePlayerClassId.Slayer or ePlayerClassId.Berserker or ePlayerClassId.Ranger => 4,
            _ => 1,
        };
    }

    // ---- What may follow the present attack

    public void SetReserveAttackInputEnable() => _isReserveAttackInputOn = true;

    public void SetMotionConnectEnable() => _isMotionConnectOn = true;

    public void SetMoveConnectEnable() => _isMoveConnectOn = true;

    public void ClearRedovInfo() => _isReserveAttackInputOn = _isMotionConnectOn = _isMoveConnectOn = false;

    // ---- Speed and animation of walking

    public override void SetNavMoveSpeed(float value)
    {
        // MyPlayer is null until OnCreated has run, and a speed set before that is dropped.
        if (MyPlayer == null)
            return;
        var rate = MyPlayer.GetStatValue(STAT_TYPE.MoveSpeedRate);
        // Mounted or changed heroes get half of a bonus and no slowdown: 0.6 becomes 0.3, so the
        // speed is 1.3 times the value, while -0.4 becomes 0. On foot, -0.4 gives 0.6 times the
        // value.
        if (MyPlayer._isChangeformMonsterOrNPC || MyPlayer._isModelVehicle)
            rate = Math.Max(0, rate / 2);
        var speed = Math.Clamp(rate + 1, 0, 2) * value;
        MyNavAgentController.SetNavMoveSpeedValue(speed);
        // The agent gets the speed on each call, but the camera and the animation only need work
        // when the scaled speed differs from the last one.
        if (speed == mNavMoveSpeed)
            return;
        mNavMoveSpeed = speed;
        // The faster the hero is, the more closely the automatic view has to follow.
        if (MyPlayer._isMyAvatar && ZoneCameraCore._isCreated && ZoneCameraCore.instance.IsCameraMode(eZoneCameraMode.D3Auto))
            ZoneCameraCore.instance.SetDampingTimeValue(
                CameraConfig._dampingTime
                    - Math.Clamp(MyPlayer.GetStatValue(STAT_TYPE.MoveSpeedRate) * CameraConfig._autoViewDampingSpeedConstVlaue, 0, 0.3f)
            );
        // The new speed may have crossed mFastMoveSpeed, which changes the run animation.
        RefreshPlayerIdlerOrMoveAni();
    }

    public void RefreshNavAcceleration() => MyNavAgentController.RefreshNavAcceleration();

    /// <summary>
    /// Reads what the rider plays now, not whether he is mounted. If the two disagree, he has just
    /// mounted or dismounted.
    /// </summary>
    public bool IsLastAni_Vehicle() =>
        MyPlayer.GetCurrentAnimHash() is var hash && (hash == EntityAnimHash.VehicleIdle || hash == EntityAnimHash.VehicleRun);

    Animator WalkingAnimator => MyPlayer._isModelVehicle ? MyPlayer._aniVehicle : MyPlayer.MyAnimator;
    float JumpSeenTo => GetStateID() == eAIEntityState.Idle ? JumpSeenIdle : JumpSeenMove;

    static bool IsJump(StateInfo state) => state.Hash == EntityAnimHash.Jump || state.Hash == EntityAnimHash.BattleJump;

    // The state that is visible. The one that is being blended in counts already.
    static StateInfo Shown(Animator animator) => animator.Next() is { Hash: not 0 } next ? next : animator.Current();

    /// <summary>
    /// On foot, a jump that is still showing holds back the hero's new clip. When mounted, the
    /// rider's clip changes at once and only the mount's clip waits, because there the jump is
    /// looked up on the mount's animator.
    /// </summary>
    public void RefreshPlayerIdlerOrMoveAni()
    {
        if (GetStateID() is not (eAIEntityState.Idle or eAIEntityState.Move))
            return;
        var (player, machine, animator) = (MyPlayer, _simpleFSM, WalkingAnimator);
        var jumping = false;
        if (mIsJumpAni && animator != null)
        {
            // A jump is kept until its time reaches 0.9 when idle but only 0.5 when moving, so
            // that running resumes sooner. At 0.6 an idle hero still jumps, while a moving one
            // already runs.
            jumping = Shown(animator) is var state && IsJump(state) && state.Time < JumpSeenTo;
            mIsJumpAni = jumping;
        }
        var moves = GetStateID() == eAIEntityState.Move;
        var model =
            moves ? MoveAni()
            : player._isChangeformMonsterOrNPC ? EntityAnimHash.Idle
            : player._isModelVehicle ? EntityAnimHash.VehicleIdle
            : machine._isBattleIdle ? EntityAnimHash.IdleBattle
            : EntityAnimHash.Idle;
        // Blending between a pose on foot and one in the saddle is skipped; other changes blend
        // over BlendTime.
        var blend = player._isModelVehicle != IsLastAni_Vehicle() ? 0 : BlendTime;
        if (!player._isModelVehicle)
        {
            if (!jumping)
                machine.FSM_CheckOrPlayAnim(model, blend);
            return;
        }
        machine.FSM_CheckOrPlayAnim(model, blend);
        var mount = moves ? EntityAnimHash.Run : EntityAnimHash.Idle;
        // The mount is only told to play a clip that it isn't already showing or blending into.
        if (!jumping && animator != null && Shown(animator).Hash != mount)
            player.PlayVehicleAni(mount, blend);
    }

    int MoveAni()
    {
        if (MyPlayer._isChangeformMonsterOrNPC)
            return EntityAnimHash.Run;
        if (MyPlayer._isModelVehicle)
            return EntityAnimHash.VehicleRun;
        // An mFastMoveSpeed of 0 means that there is no fast run; without the first test any speed
        // would count as fast.
        var fast = mFastMoveSpeed > 0 && MyNavAgentController.GetNavMoveSpeedValue >= mFastMoveSpeed;
        return _simpleFSM._isBattleIdle
            ? fast
                ? EntityAnimHash.FastRun
                : EntityAnimHash.BattleRun
            : fast
                ? EntityAnimHash.NFastRun
                : EntityAnimHash.Run;
    }

    public void RefreshJumpToIdleOrMoveAni()
    {
        var animator = WalkingAnimator;
        // If the jump isn't visible yet, the flag stays set, so a later call can still end it.
        if (!mIsJumpAni || animator == null || Shown(animator) is var state && !IsJump(state))
            return;
        if (GetStateID() is eAIEntityState.Idle or eAIEntityState.Move)
        {
            if (state.Time < JumpSeenTo)
                return;
            // This repeats the same time test, now finds the jump over, and starts idle or run. In
            // states other than Idle and Move only the flag is dropped, as their own animation
            // takes over.
            RefreshPlayerIdlerOrMoveAni();
        }
        mIsJumpAni = false;
    }

    public override void PlayState_Die()
    {
        MyPlayer.SetModelToVehicle(null);
        MyPlayer.SetModelToChangeform_2(null);
        // The target is cleared both when my own hero dies and when the dying hero is the one
        // being targeted.
        if (MyPlayer._isMyAvatar || AutoPlayUtil.instance.GetFocusEntityAttackable() == MyPlayer)
            AutoPlayUtil.instance.SetAttackTargetEntity(null, eAutoTargetType.None);
        FSM_ChangeState(eAIEntityState.Die, EntityAnimHash.Death00);
    }
}
