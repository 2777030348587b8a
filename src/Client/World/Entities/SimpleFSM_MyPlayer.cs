/*
 * Turns the player's input into states of my own hero, and reports gathering, channel changes and
 * forced stops. UpdateState picks the handler: Idle and Move build on the steps of
 * SimpleFSM_Player, the crowd control states go to the common table, and attacking, the channel
 * countdown and flying have methods here. Input is read in updates after the beginning of a state
 * and may itself change the state, so code after it cannot assume the old one. Messages and camera
 * changes made on beginning are matched in the end parts, which run however the state is left.
 */
namespace Vandor.Client;

/// <summary>State machine of my hero: reads the player's input in each frame and sends my hero's actions to the server.</summary>
public sealed class SimpleFSM_MyPlayer : SimpleFSM_Player
{
    /// <summary>
    /// Seconds on the real clock after which an attack is given up, seconds before the first
    /// countdown notice, and the height of flight above the ground.
    /// </summary>
    const float StuckAfter = 20,
        NoticeAfter = 2,
        FlyHeight = 5;

    /// <summary>
    /// Second shown in the last countdown notice, or -1 when none has been shown.
    /// </summary>
    int mChangeChannelRemainSec = -1;
    float mChangeChannelMaxTime = 5;

    public eFlyState mFlyState { get; private set; }

    public override void InitState(BaseAIEntity aiEntity)
    {
        base.InitState(aiEntity);
        mChangeChannelMaxTime = ConstDataMgr.GetDesignerConfigValue("Change_Channel_Delay", 0f);
    }

    /// <summary>
    /// Does nothing unless a rush run is on, so EndMove can call it for plain moves too. The flag
    /// is cleared first, so the refreshes below already see the run as over.
    /// </summary>
    public override void OnRushRunEnd(bool resetAni)
    {
        if (!_isRushRun)
            return;
        _isRushRun = false;
        mMyPlayer.RefreshNavMoveSpeed();
        if (resetAni && mMyPlayer.IsAnimState(EntityAnimHash.FastRun))
            mMyPlayerController.RefreshPlayerIdlerOrMoveAni();
    }

    /// <summary>
    /// Reached from the common table through Hold and Freeze; besides stopping the agent, it sends
    /// the stop.
    /// </summary>
    protected override void OnCC_StopMove()
    {
        Stop();
        MyNavMgr.instance.TrySend_MoveStop();
    }

    /// <summary>
    /// A button that was handled takes the frame, and the joystick is not read for movement.
    /// </summary>
    void Input()
    {
        if (!mMyPlayerController.ProcessButtonInput())
            mMyPlayerController.ProcessMoveInput();
        mMyPlayerController.ProcessAnimator();
    }

    static bool WantsToGo => MyJoystickMgr.instance._isMoving || MyJoystickMgr.instance.IsJoystickBtn();

    protected override void UpdateState(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (player, control) = (mMyPlayer, mMyPlayerController);
        switch (_stateCur)
        {
            // The beginning is also an update, so Born passes on to Idle within the same
            // ChangeState.
            case eAIEntityState.Born:
                if (isUpdate)
                    ChangeState(eAIEntityState.Idle, 0);
                break;
            case eAIEntityState.Idle:
                // If crowd control took over, the hero is in another state by now and the rest of
                // Idle must not run.
                if (isBegin && !BeginIdle())
                    return;
                if (isUpdate)
                {
                    LandFromJump();
                    WhileIdle();
                }
                // Input may call ChangeState. Reading it on the beginning would nest that change
                // in the one still under way.
                if (isUpdate && !isBegin)
                    Input();
                if (isEnd)
                    player.RefreshMotionSpeed(eAIEntityState.Idle, true);
                break;
            case eAIEntityState.Move:
                if (isBegin)
                    BeginMove();
                if (isUpdate)
                {
                    RefreshMoveAni();
                    control.RefreshNavAcceleration();
                    if (!isBegin)
                        Input();
                    CalmDownOnTheWay();
                }
                if (isEnd)
                {
                    EndMove();
                    control.RefreshNavAcceleration();
                }
                break;
            // Death restores what an attack may have left behind, a hidden map and a camera fade,
            // since the hero stays in view. No dissolve follows here.
            case eAIEntityState.Die:
                if (!isBegin)
                    break;
                Stop();
                player.UnregistVFXListAll();
                ShowMap();
                if (ZoneCameraCore.instance.GetFadePivotMode() != eFadePivotMode.None)
                {
                    ZoneCameraCore.instance.SetFadePivotMode(eFadePivotMode.None, 0);
                    ZoneCameraCore.instance.StopMainAnimator();
                }
                AutoPlayUtil.instance.ClearPreemitiveAttacker();
                break;
            case eAIEntityState.Damaged
            or eAIEntityState.Falldown
            or eAIEntityState.CC_Stun
            or eAIEntityState.CC_Paralyze
            or eAIEntityState.Freeze:
                Update_DefaultOtherAIEntity(isUpdate, isBegin, isEnd);
                break;
            case eAIEntityState.Attack:
                Attack(isUpdate, isBegin, isEnd);
                break;
            case eAIEntityState.Gather:
                if (isBegin)
                {
                    // A monster form skips the clip, but the server is told of the gathering all
                    // the same.
                    if (player._modelChangeformType != eChangeformType.Monster)
                        FSM_PlayAnim(EntityAnimHash.Gather);
                    GamePacket.instance.SendReq_CommonAction(eCommonActionType.GatherBegin, player._objectId);
                }
                else if (isUpdate && WantsToGo)
                    ChangeState(eAIEntityState.Idle, 0);
                // Runs for a finished, cancelled or interrupted gathering alike, so each
                // GatherBegin sent above gets its GatherEnd.
                if (isEnd)
                {
                    Gathering.CancelGather();
                    GamePacket.instance.SendReq_CommonAction(eCommonActionType.GatherEnd, player._objectId);
                }
                break;
            case eAIEntityState.CommonAction:
                if (isUpdate && !isBegin && WantsToGo)
                    ChangeState(eAIEntityState.Idle, 0);
                break;
            case eAIEntityState.ChangeChannel:
                ChangeChannel(isUpdate, isBegin, isEnd);
                break;
            case eAIEntityState.Flying:
                Fly(isUpdate, isBegin, isEnd);
                break;
        }
    }

    void Attack(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (player, control) = (mMyPlayer, mMyPlayerController);
        if (isBegin)
        {
            SetBattleIdleActive(true);
            player.RefreshMotionSpeed(_stateCur, false);
            control.mLastAttackTime = control.mLastAttackOrHitTime = Clock.Real;
        }
        else if (isUpdate)
        {
            Input();
            // Frees a hero whose attack clip has hung for 20 seconds. The state is checked again
            // because Input may have changed it. An attack that follows another through
            // ChangeState restarts the clock, so a long chain of attacks is not cut off.
            if (
                _stateCur == eAIEntityState.Attack
                && GetStateRealTimeCur() >= StuckAfter
                && player.GetCurrentCCType() == eCCType.None
                && EntityAnimHash.IsAttackAnimHash(player.GetCurrentAnimHash())
            )
                ChangeState(eAIEntityState.Idle, 0);
        }
        if (!isEnd)
            return;
        player.RefreshMotionSpeed(eAIEntityState.Attack, true);
        control._netSkillInfo.Clear();
        // Stance and attack times are set again, so that they count from the end of the attack and
        // not from its beginning.
        SetBattleIdleActive(true);
        control.mLastAttackTime = control.mLastAttackOrHitTime = Clock.Real;
        ShowMap();
        ZoneCameraCore.instance.SetPivotFadeToZeroImmediately();
    }

    static void ShowMap()
    {
        if (ZoneCameraCore.instance._isHideMap)
            ZoneCameraCore.instance.HideMap(false);
    }

    // ---- Countdown before changing the channel, or entering or leaving a dungeon

    void ChangeChannel(bool isUpdate, bool isBegin, bool isEnd)
    {
        var player = mMyPlayer;
        if (isBegin)
        {
            BeginReturn();
            // Without this, a countdown cancelled at 3 would swallow the next one's notice for 3.
            mChangeChannelRemainSec = -1;
        }
        else if (isUpdate)
        {
            if (WantsToGo)
            {
                // Otherwise the hunt would begin the same change again.
                GameZoneMgr.instance.ClearWantedChase();
                ChangeState(eAIEntityState.Idle, 0);
                return;
            }
            if (player.mChangeChannelState == eChangeChannelState.CastMoveChannelBegin)
                CountDown(GetStateRealTimeCur());
        }
        if (!isEnd)
            return;
        if (player.mChangeChannelState == eChangeChannelState.CastMoveChannelBegin)
            player.TrySend_ChannelChangeCancel(player.mChannelChangeType);
        EndReturn();
        (player.mChangeChannelState, player.mChannelChangeType) = (eChangeChannelState.None, CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_NONE);
    }

    /// <summary>
    /// Runs in each update until the request is sent. Showing a notice only when the rounded second
    /// changes keeps it to one per second.
    /// </summary>
    void CountDown(float elapsed)
    {
        var player = mMyPlayer;
        // With a delay of 5, 2.1 s leave 2.9 and show 3; from 3 s on it shows 2.
        var remain = (int)MathF.Ceiling(mChangeChannelMaxTime - elapsed);
        if (elapsed >= NoticeAfter && remain != mChangeChannelRemainSec)
        {
            mChangeChannelRemainSec = remain;
            GameMsgCore.instance.Show_GameMsgNotice(
                player.mChannelChangeType switch
                {
                    CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL => StringFormatKey("GameMsgNotice_Change_Channel_Waiting", remain),
                    CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON => StringFormatKey("GameMsgNotice_Change_Dungeon_Waiting", remain),
                    CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON => StringFormatKey("UI_Dungeon_Out_DelayTime", remain),
                    _ => "Move Channel !!",
                }
            );
        }
        if (elapsed < mChangeChannelMaxTime)
            return;
        // Moving on to End stops the countdown from sending twice, and keeps the end part from
        // cancelling the change.
        player.TrySend_ChannelChangeExecute(player.mChannelChangeType);
        player.mChangeChannelState = eChangeChannelState.CastMoveChannelEnd;
    }

    // ---- Flying

    void Fly(bool isUpdate, bool isBegin, bool isEnd)
    {
        var (player, control) = (mMyPlayer, mMyPlayerController);
        if (isBegin)
        {
            mFlyState = eFlyState.TakeOff;
            Stop();
            player.Native_PlayAnim_OneSpeed(EntityAnimHash.Idle);
            MyNavMgr.instance.MyNav_StopMove();
            control.MyNavAgentController.SetNavAgentEnable(false);
        }
        // Steering works only in full flight; during take-off input is ignored.
        if (isUpdate && mFlyState == eFlyState.Flying)
        {
            if (!control.ProcessButtonInput_Flying())
                control.ProcessMoveInput_Flying();
            control.ProcessAnimator();
        }
        else if (isUpdate && mFlyState == eFlyState.TakeOff)
        {
            var time = GetStateRealTimeCur();
            // The height is added to the ground point anew in each frame, so it does not build up.
            // The easing is done after 0.5 s, when 2 * time reaches 1, and the hero then hovers at
            // 5 until steering begins at 1 s.
            player.SetEntityPos(GetNavPos(player.Pos) + new Vector3(0, FlyHeight * Easing2.easeOutCubic(0, 1, Math.Min(2 * time, 1)), 0));
            if (time >= 1)
                mFlyState = eFlyState.Flying;
        }
        if (!isEnd)
            return;
        // The agent is switched on again before the hero is set down on the ground and stopped.
        mFlyState = eFlyState.None;
        control.MyNavAgentController.SetNavAgentEnable(true);
        player.SetEntityPos(GetNavPos(player.Pos));
        Stop();
    }
}

public enum eChangeChannelState
{
    None,
    /// <summary>
    /// The countdown is running and can still be cancelled.
    /// </summary>
    CastMoveChannelBegin,
    CastMoveChannelEnd,
}

public enum eFlyState
{
    None,
    TakeOff,
    Flying,
    Landing,
}
