/*
 * Runs an entity through its states and turns them into animation, movement stops and effects.
 * ChangeState and Update both lead to the abstract UpdateState, whose three flags tell whether a
 * state begins, goes on or ends. Mobs and NPCs pass this straight to Update_DefaultOtherAIEntity,
 * the common table of states, while the pet uses the table for some states and handles its run and
 * small idle animation itself. InitState has to bind the entity before the first state change,
 * because the handlers dereference it. The handlers share the current state, its two clocks, the
 * battle stance timer and the refresh flag.
 */
namespace Vandor.Client;

/// <summary>State machine of an entity. It chooses animation and movement, in each frame and when a state begins or ends.</summary>
public abstract class SimpleFSM
{
    protected const float BattleIdleTime = 5;
    /// <summary>
    /// Seconds a monster lies in Die before it dissolves, then the duration handed to the dissolve
    /// routine.
    /// </summary>
    const float DissolveAfter = 1,
        DissolveTime = 3;

    /// <summary>
    /// Animation that ChangeState still has to play, 0 for none. As a field it lets a nested
    /// ChangeState replace the choice of the outer call.
    /// </summary>
    int mReservedAnimHash;
    bool mIsDissolve;
    /// <summary>
    /// Clock.Time when the battle stance was last switched on, or 0 for no stance.
    /// </summary>
    double mBattleIdleTime;
    /// <summary>
    /// Asks for the move animation to be chosen anew. The Move handlers take it up in their next
    /// update, and drop it on begin because they choose the animation there anyway.
    /// </summary>
    protected bool mIsRefreshAni;

    public eAIEntityState _stateCur { get; private set; }
    public eAIEntityState _stateOld { get; private set; }

    /// <summary>Seconds in the present state, as counted by the state itself.</summary>
    public float _stateTimeCur { get; private set; }
    /// <summary>
    /// Set by ChangeState even when the state stays the same, so it marks the last request and not
    /// always the last real change.
    /// </summary>
    double mStateRealTimeBegin;
    public BaseAIEntity mMyAIEntity { get; private set; }
    public BaseAIEntityController mMyAIEntityController { get; private set; }

    /// <summary>Whether the hero runs at the faster speed.</summary>
    public bool _isRushRun { get; protected set; }

    /// <summary>
    /// Binds a machine that the caller has created. It enters no state; that takes a ChangeState
    /// afterwards.
    /// </summary>
    public static SimpleFSM New_SimpleFSM(BaseAIEntity aiEntity, SimpleFSM newFSM)
    {
        newFSM.InitState(aiEntity);
        return newFSM;
    }

    public virtual void InitState(BaseAIEntity aiEntity) =>
        (mMyAIEntity, mMyAIEntityController) = (aiEntity, aiEntity.MyAIEntityController);

    /// <summary>
    /// Leaves the state without running its end part, so speeds, effects and server messages
    /// handled there are not dealt with. None matches no case, so a later ChangeState has nothing
    /// to end.
    /// </summary>
    public virtual void Clear() => (_stateOld, _stateCur) = (_stateCur, eAIEntityState.None);

    public virtual void Destroy() => (mMyAIEntity, mMyAIEntityController) = (null, null);

    /// <summary>
    /// Entering a state sets the time to 0, so a value must be set after ChangeState. In Die, a
    /// value above 1 makes a monster dissolve on its next update.
    /// </summary>
    public void SetStateTimeCur(float time) => _stateTimeCur = time;

    /// <summary>
    /// Measured on the real clock, unlike _stateTimeCur, which moves only where a handler adds to
    /// it.
    /// </summary>
    public float GetStateRealTimeCur() => (float)(Clock.Real - mStateRealTimeBegin);

    /// <summary>Changes the state and plays the animation. If the state is the same as before, only its clock is reset.</summary>
    public void ChangeState(eAIEntityState st, int animHash)
    {
        mReservedAnimHash = animHash;
        // No end or begin part runs here and _stateTimeCur keeps its value, but a hash other than
        // 0 is still played below.
        if (st == _stateCur)
            mStateRealTimeBegin = Clock.Real;
        else
        {
            // The end part must run before the swap, since the handlers pick their case by
            // _stateCur and would otherwise end the new state.
            UpdateState(false, false, true);
            (_stateOld, _stateCur, mStateRealTimeBegin, _stateTimeCur) = (_stateCur, st, Clock.Real, 0);
            // Beginning counts as the first update too, so a handler that must wait a frame tests
            // !isBegin. This call can nest: a mob's Born begins and calls ChangeState(Idle, 0),
            // which leaves the reserved hash at 0, so the outer call plays nothing over the idle
            // animation.
            UpdateState(true, true, false);
        }
        // The new state may have led on to another one at once, which has set the animation to play.
        if (mReservedAnimHash != 0)
            FSM_PlayAnim(mReservedAnimHash);
    }

    /// <summary>
    /// Enters a state with its animation already finished. Hash 0 keeps ChangeState from blending
    /// into the clip, and Play then puts layer 0 at normalized time 1, the clip's end.
    /// </summary>
    public void ChangeState_AnimEndFrame(eAIEntityState st, int animHash)
    {
        ChangeState(st, 0);
        if (mMyAIEntity.MyAnimator != null)
            mMyAIEntity.MyAnimator.Play(animHash, 0, 1);
    }

    public void Update() => UpdateState(true, false, false);

    /// <summary>
    /// ChangeState passes (false, false, true) to end a state and (true, true, false) to begin one;
    /// Update passes (true, false, false).
    /// </summary>
    protected abstract void UpdateState(bool isUpdate, bool isBegin, bool isEnd);

    // ---- Animations

    public virtual void FSM_PlayAnim(int animHash)
    {
        var blend = EntityAnimHash.GetAnimHashBlendTime(animHash);
        var playing = mMyAIEntity.GetCurrentAnimHash();
        // Switch between a riding animation and another one without blending.
        if (
            (playing == EntityAnimHash.VehicleIdle || playing == EntityAnimHash.VehicleRun)
            && animHash != EntityAnimHash.VehicleIdle
            && animHash != EntityAnimHash.VehicleRun
        )
            blend = 0;
        FSM_PlayAnim(animHash, blend);
    }

    /// <summary>
    /// The speed depends on the state at the time of the call, which is why ChangeState plays its
    /// animation after the swap. A rate of 0.3 gives speed 1.3, -1.5 is held at 0 and 1.5 at 2;
    /// states other than these three play at 1.
    /// </summary>
    public virtual void FSM_PlayAnim(int animHash, float tmBlend) =>
        mMyAIEntity.Native_PlayAnim(
            animHash,
            tmBlend,
            _stateCur switch
            {
                eAIEntityState.Attack or eAIEntityState.Idle => Math.Clamp(mMyAIEntity.GetStatValue(STAT_TYPE.AttackSpeedRate) + 1, 0, 2),
                eAIEntityState.Move => Math.Clamp(mMyAIEntity.GetStatValue(STAT_TYPE.MoveSpeedRate) + 1, 0, 2),
                _ => 1,
            }
        );

    public bool FSM_CheckOrPlayAnim(int animHash) => FSM_CheckOrPlayAnim(animHash, EntityAnimHash.GetAnimHashBlendTime(animHash));

    /// <summary>
    /// Returns true only if the animation was started, so calling it repeatedly does not restart a
    /// clip that is already running.
    /// </summary>
    public bool FSM_CheckOrPlayAnim(int animHash, float tmBlend)
    {
        if (!IsNeedPlayAnim(mMyAIEntity, mMyAIEntity.MyAnimator, animHash, mMyAIEntity.GetCurrentAnimHash()))
            return false;
        FSM_PlayAnim(animHash, tmBlend);
        return true;
    }

    public static bool IsNeedPlayAnim(BaseAIEntity entity, Animator animator, int animHashTo, int animHashCur)
    {
        if (animator == null)
            return false;
        // In a fade the clip last asked for decides, so a blend already under way to animHashTo is
        // not started again.
        if (animator.Fading())
            return animHashTo != entity._lastPlayedAnimHash;
        // The second test catches a clip that runs although another was asked for last: with Run
        // wanted and current but Idle last played, Run is played again.
        return animHashTo != animHashCur || animHashCur != entity._lastPlayedAnimHash;
    }

    /// <summary>Whether the entity is in its battle stance, which lasts some seconds after a fight.</summary>
    public bool _isBattleIdle => mBattleIdleTime > 0 && Clock.Time - mBattleIdleTime < BattleIdleTime;
    /// <summary>
    /// Becomes true when the stance runs out and stays so until SetBattleIdleActive(false) sets the
    /// time to 0, which lets the handlers calm down once. Started at 12, the stance holds until
    /// just before 17 and is over from 17 on.
    /// </summary>
    protected bool IsBattleIdleOver => mBattleIdleTime > 0 && Clock.Time - mBattleIdleTime >= BattleIdleTime;

    public void SetBattleIdleActive(bool bBattlIdle)
    {
        // Switching on again restarts the five seconds. The minimum of 0.001 keeps a stance begun
        // at time 0 from reading as none.
        mBattleIdleTime = bBattlIdle ? Math.Max(Clock.Time, 0.001) : 0;
        if (!mMyAIEntity._isMyAvatar)
            return;
        Screen.ShowWhetherIRoll();
        AutoPlayUtil.instance.ClearPreemitiveAttacker();
    }

    public void SetRefreshAni() => mIsRefreshAni = true;

    public void OnRefreshMoveAni()
    {
        // Fast running counts as fighting and renews the battle stance whenever the animation is
        // chosen.
        var fast = mMyAIEntityController._moveMode == MOVE_MODE.MOVE_FAST_RUN;
        if (fast)
            SetBattleIdleActive(true);
        var wanted =
            fast ? EntityAnimHash.FastRun
            : mMyAIEntityController._moveMode == MOVE_MODE.MOVE_WALK ? EntityAnimHash.Walk
            : EntityAnimHash.Run;
        // Run stands in for a clip that this model's animator does not have.
        FSM_CheckOrPlayAnim(mMyAIEntity.HasAnimState(wanted) ? wanted : EntityAnimHash.Run);
    }

    public void OnJumpBegin() =>
        FSM_PlayAnim(
            _isBattleIdle && mMyAIEntity.HasAnimState(EntityAnimHash.BattleJump) ? EntityAnimHash.BattleJump : EntityAnimHash.Jump
        );

    public void OnJumpEnd() { }

    public void OnRushRunBegin() => _isRushRun = true;

    public virtual void OnRushRunEnd(bool resetAni) => _isRushRun = false;

    // ---- States of all entities that the server moves

    protected void Stop() => mMyAIEntityController.NavAgent_StopMove(false);

    /// <summary>
    /// Handles one call for the present state. An end part still sees the old state in _stateCur,
    /// so passing _stateCur to RefreshMotionSpeed there names the state being left.
    /// </summary>
    public void Update_DefaultOtherAIEntity(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (entity, control) = (mMyAIEntity, mMyAIEntityController);
        switch (_stateCur)
        {
            case eAIEntityState.Born:
                if (isBegin)
                    ChangeState(eAIEntityState.Idle, 0);
                break;
            case eAIEntityState.Spawn:
                if (isBegin)
                {
                    // A model without a spawn clip goes to Idle at once. With one, later updates
                    // wait until the clip has reached normalized time 1.
                    if (entity.HasAnimState(EntityAnimHash.Spawn))
                        entity.MyAnimator.Play(EntityAnimHash.Spawn);
                    else
                        ChangeState(eAIEntityState.Idle, 0);
                }
                else if (
                    isUpdate
                    && entity.MyAnimator != null
                    && entity.MyAnimator.Current() is var state
                    && state.Hash == EntityAnimHash.Spawn
                    && state.Time >= 1
                )
                    ChangeState(eAIEntityState.Idle, 0);
                break;
            case eAIEntityState.Idle:
                if (isBegin)
                {
                    // True means a buff has claimed the entity, so the idle animation must not be
                    // played over it.
                    if (entity.RefreshBuffState(eCCType.None))
                        return;
                    FSM_PlayAnim(EntityAnimHash.Idle);
                    entity.RefreshMotionSpeed(_stateCur, false);
                }
                else if (isUpdate)
                {
                    // Tested only after the beginning, so a move that is already due starts on the
                    // next update and not inside ChangeState.
                    if (control.CheckMovingRequired())
                    {
                        control.NavAgent_StartMove(control._netMoveInfo.mGoalPos);
                        return;
                    }
                    if (entity._objectType == eNetObjectType.Monster && entity._isIdleRotateToTargetMonster)
                        entity.MonsterIdleRotateToTarget();
                }
                if (isUpdate)
                    control.ProcessAnimator();
                if (isEnd)
                    entity.RefreshMotionSpeed(_stateCur, true);
                break;
            case eAIEntityState.Move:
                if (isBegin)
                {
                    mIsRefreshAni = false;
                    OnRefreshMoveAni();
                    entity.RefreshMotionSpeed(_stateCur, false);
                    entity.RefreshNavMoveSpeed();
                }
                if (isUpdate)
                {
                    // The flag is cleared before the refresh, so several requests between two
                    // updates cost one refresh.
                    if (mIsRefreshAni)
                    {
                        mIsRefreshAni = false;
                        OnRefreshMoveAni();
                    }
                    entity.UpdateMove_OtherAIEntity();
                    control.ProcessAnimator();
                }
                if (isEnd)
                {
                    Stop();
                    entity.RefreshMotionSpeed(_stateCur, true);
                    entity.RefreshNavMoveSpeed();
                }
                break;
            case eAIEntityState.Die:
                control.ProcessAnimator();
                if (isBegin)
                {
                    if (!entity._isMyAvatar && entity._entityType == eEntityType.Monster)
                        entity.ClearNetObjectId();
                    // Reset for each death, as the machine may go through Die more than once.
                    mIsDissolve = false;
                    Stop();
                    entity.UnregistVFXListAll();
                }
                else if (isUpdate && entity._objectType == eNetObjectType.Monster)
                {
                    _stateTimeCur += Clock.Delta;
                    // Starts the dissolve once, on the first update past one second; mIsDissolve
                    // holds back the later ones.
                    if (_stateTimeCur <= DissolveAfter || mIsDissolve)
                        break;
                    mIsDissolve = true;
                    entity.StartFunc_Routine(BaseAIEntity.KEY_Func_DissolveEffect, DissolveTime);
                }
                break;
            case eAIEntityState.Damaged:
                if (isBegin)
                    Hold(EntityAnimHash.GetRandomDamageAnimHash());
                break;
            case eAIEntityState.Falldown:
                if (isBegin)
                    Hold(EntityAnimHash.Damage_Down);
                break;
            case eAIEntityState.CC_Stun:
                if (isBegin)
                    Hold(EntityAnimHash.CC_Stun);
                break;
            case eAIEntityState.CC_Paralyze:
                if (isBegin)
                    Hold(EntityAnimHash.CC_Paralyze);
                break;
            case eAIEntityState.Freeze:
                if (isBegin)
                {
                    // Goes through the virtual method so that my hero also reports the stop. No
                    // clip is played here, unlike in the states that use Hold.
                    OnCC_StopMove();
                    entity.StartFreezing();
                }
                if (isEnd)
                    entity.EndFreezing();
                break;
            case eAIEntityState.Attack:
                if (isBegin)
                    entity.RefreshMotionSpeed(_stateCur, false);
                if (isUpdate)
                    control.ProcessAnimator();
                if (isEnd)
                {
                    entity.RefreshMotionSpeed(_stateCur, true);
                    control._netSkillInfo.Clear();
                }
                break;
            case eAIEntityState.Gather:
                if (isBegin)
                    FSM_PlayAnim(EntityAnimHash.Gather);
                break;
            case eAIEntityState.ChangeChannel:
                if (isBegin)
                    FSM_PlayAnim(EntityAnimHash.Channel_Change);
                break;
        }
    }

    /// <summary>Called when crowd control stops the entity.</summary>
    protected virtual void OnCC_StopMove() => Stop();

    /// <summary>
    /// Common start of the damage and crowd control states: movement ends first, then the clip
    /// plays.
    /// </summary>
    void Hold(int animHash)
    {
        OnCC_StopMove();
        FSM_PlayAnim(animHash);
    }
}

public sealed class SimpleFSM_Mob : SimpleFSM
{
    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd) => Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
}

public sealed class SimpleFSM_NPC : SimpleFSM
{
    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd) => Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
}

/// <summary>State machine of a pet. The client moves it by itself, after its owner.</summary>
public sealed class SimpleFSM_Pet : SimpleFSM
{
    /// <summary>
    /// Seconds until the next small idle animation; a negative value would switch it off.
    /// </summary>
    float tmIdleAniBegin = 10;

    void Rearm() => tmIdleAniBegin = 10 + GUtilCore.Rand(0, 5);

    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd)
    {
        switch (_stateCur)
        {
            case eAIEntityState.Born or eAIEntityState.Idle:
                Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
                // The table has played the normal idle clip by now, so the wait starts over. A
                // frame takes off at most 0.5 s, so a hitch of 3 s does not bring Idle01 on early.
                if (isBegin)
                    Rearm();
                else if (isUpdate && tmIdleAniBegin >= 0 && (tmIdleAniBegin -= Math.Min(Clock.Delta, 0.5f)) <= 0)
                {
                    Rearm();
                    FSM_PlayAnim(EntityAnimHash.Idle01);
                }
                break;
            // Plays the run clip without the table's checks for walk or fast run, and leaves the
            // nav agent alone when the move ends.
            case eAIEntityState.Move:
                if (isBegin)
                    FSM_PlayAnim(EntityAnimHash.Run);
                if (isUpdate)
                    mMyAIEntityController.ProcessAnimator();
                break;
            case eAIEntityState.Attack:
                Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
                break;
        }
    }
}
