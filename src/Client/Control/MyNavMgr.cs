/*
 * Sends my hero along calculated paths and decides when his movement is worth a packet. A request
 * stores the goal and sets reservedNavRun; Begin uses up that flag once he can walk, and until
 * then OnUpdate tries again in each frame. Start then hands the goal to the controller and reports
 * the first step. Automatic and steered movement have separate send rules, but both end in
 * SendMovePacket, which records in myCharMoveInfo what the next decision is compared with. A stop
 * clears that record, so the next movement isn't held back.
 */
namespace Vandor.Client;

/// <summary>Manager that starts and stops my hero's paths and sends his position and goal to the server: at once when they change,
/// otherwise at intervals.</summary>
[UpdateOrder(-80)]
public sealed class MyNavMgr : MonoSingletonDestroyOnLoad<MyNavMgr>
{
    /// <summary>
    /// MOVE_INVPUT_SEND_DISTANCE is compared with a squared length, so 0.04 means a distance of
    /// 0.2. InputAtMost is the shortest gap between two steering packets, and InputEvery the gap
    /// after which one goes out even without a turn.
    /// </summary>
    const float MOVE_INVPUT_SEND_DISTANCE = 0.04f,
        AutoEvery = 3,
        InputEvery = 0.7f,
        InputAtMost = 0.5f,
        SkillEvery = 0.2f,
        SharpTurn = 40,
        Ahead = 1.5f,
        AlreadyThere = 0.1f;

    readonly List<Vector3> mTempNavMeshPath = [];
    Vector3 mMyGoalPos;

    /// <summary>The movement that was sent to the server last.</summary>
    public MyCharMoveInfo myCharMoveInfo { get; } = new();

    /// <summary>Whether a path was requested while my hero couldn't walk. It starts as soon as he can.</summary>
    public bool reservedNavRun { get; private set; }

    public BasePlayer myPlayer => GetCurrentPlayer();
    public BasePlayerController myPlayerController => myPlayer == null ? null : myPlayer.MyPlayerController;
    public NavAgentController myNavAgentController => myPlayerController == null ? null : myPlayerController.MyNavAgentController;
    public bool isNavRun => myPlayerController != null && myPlayerController.isNavRun;

    public sealed class MyCharMoveInfo
    {
        public Vector3 mPosCur,
            mPosDelta,
            mPosGoal;
        /// <summary>
        /// Makes the next automatic check send whatever the goal, and counts as a turn for
        /// steering, which still waits for InputAtMost. SendMovePacket resets it.
        /// </summary>
        public bool mReserveSend;
        /// <summary>
        /// At most one of the two times is set, by the kind of the last packet; 0 means that the
        /// last one was of the other kind or a stop.
        /// </summary>
        public double mTmAutoSend,
            mTmInputSend;

        public void SetReserveSend() => mReserveSend = true;

        public void Clear() =>
            (mPosCur, mPosDelta, mPosGoal, mReserveSend, mTmAutoSend, mTmInputSend) = (default, default, default, false, 0, 0);
    }

    // ---- Starting and stopping paths

    public bool NavBegin(Vector3 posTo, bool bFastRun)
    {
        (mMyGoalPos, reservedNavRun) = (posTo, true);
        // If he can't walk yet, this returns false but leaves the flag set, so false alone doesn't
        // mean that the request has failed.
        return TryNavBegin(bFastRun);
    }

    public bool NavBeginMouseClick(Vector3 posTo, bool bFastRun)
    {
        (mMyGoalPos, reservedNavRun) = (posTo, true);
        return TryNavBeginMouseClick(bFastRun);
    }

    public bool TryNavBegin(bool bFastRun) => Begin(bFastRun, mouse: false);

    public bool TryNavBeginMouseClick(bool bFastRun) => Begin(bFastRun, mouse: true);

    bool Begin(bool fast, bool mouse)
    {
        if (!reservedNavRun || myPlayer == null || !myPlayer.IsState_CanMove() || myPlayer.GetCurrentCCType() != eCCType.None)
            return false;
        // Cleared before the path is calculated, so an unreachable goal is tried once and not
        // again in each frame.
        reservedNavRun = false;
        var agent = myNavAgentController;
        if (
            agent.IsNaveMeshActiveAndEnabled
            && agent.CalculatePath(GetNavPos(mMyGoalPos), mTempNavMeshPath) != PathStatus.None
            && mTempNavMeshPath.Count >= 2
        )
        {
            if (fast)
                myPlayerController._simpleFSM.OnRushRunBegin();
            else
                myPlayerController._simpleFSM.OnRushRunEnd(false);
            // The target is the last point of the path, which can differ from the requested goal.
            // Start refuses a target within 0.1 of the hero; he then stops below, as he does
            // without a path.
            if (Start(mTempNavMeshPath[^1], mouse))
                return true;
        }
        MyNav_StopMove();
        return false;
    }

    protected override void OnUpdate()
    {
        if (!reservedNavRun)
            return;
        if (MyJoystickMgr.instance._isMoving)
            MyNav_StopMove();
        // Only the goal and the flag are kept while waiting, so a delayed path starts without the
        // fast run and without the mouse variant.
        TryNavBegin(false);
    }

    public bool MyNav_StartMove(Vector3 posTo) => Start(posTo, mouse: false);

    public bool MyNav_StartMoveMouseClick(Vector3 posTo) => Start(posTo, mouse: true);

    bool Start(Vector3 posTo, bool mouse)
    {
        if (myPlayer == null || IsInnerDistance(myPlayer.Pos, posTo, AlreadyThere))
            return false;
        if (mouse)
            myPlayerController.NavAgent_StartMoveMouseClick(posTo);
        else
            myPlayerController.NavAgent_StartMove(posTo);
        // The server gets the next way point as the goal, not the end of the path, or the hero's
        // own position if no path is running.
        TrySend_MoveAuto(myPlayer.Pos, isNavRun ? myNavAgentController.GetNextWayPoint() : myPlayer.Pos);
        return true;
    }

    public void MyNav_StopMove()
    {
        // While the player steers with the joystick, a stop must not interrupt him, so neither the
        // controller nor the server hears of it.
        if (myPlayerController == null || MyJoystickMgr.instance._isJoystickMovePressed || MyJoystickMgr.instance.IsJoystickBtn())
            return;
        myPlayerController.NavAgent_StopMove(true);
        TrySend_MoveStop();
    }

    // ---- Sending the movement to the server

    public void TrySend_MoveAuto(Vector3 posCur, Vector3 posGoal)
    {
        var last = myCharMoveInfo;
        // An unchanged goal is repeated only after 3 seconds; a goal that moved by more than 0.001
        // goes out at once.
        if (last.mReserveSend || GetDistanceNoY(posGoal, last.mPosGoal) > 0.001f || Clock.Real - last.mTmAutoSend >= AutoEvery)
            SendMovePacket(true, posCur, posGoal, false);
    }

    public void TrySend_MoveInput(Vector3 posCur, Vector3 posGoal)
    {
        var (last, way) = (myCharMoveInfo, posGoal - posCur);
        // After a stop or an automatic packet the time is 0, and infinity lets the first steering
        // packet pass both limits.
        var since = last.mTmInputSend > 0 ? Clock.Real - last.mTmInputSend : double.PositiveInfinity;
        // For example, 0.4 after the last packet nothing is sent, at 0.6 only a turn is, and from
        // 0.7 on anything is.
        if (since <= InputAtMost || since < InputEvery && !HasTurned(way))
            return;
        // The goal lies one and a half times as far away as the given one: 2 ahead becomes 3.
        // GetMoveSyncGoalPos may then change it.
        var goal = posCur + way * Ahead;
        GetMoveSyncGoalPos(posCur, ref goal);
        SendMovePacket(false, posCur, goal, false);
    }

    bool HasTurned(Vector3 way)
    {
        var last = myCharMoveInfo;
        if (last.mReserveSend)
            return true;
        if (way.LengthSquared() <= MOVE_INVPUT_SEND_DISTANCE || Vector3.DistanceSquared(way, last.mPosDelta) < 1e-10f)
            return false;
        return GetDistanceNoY(way, last.mPosDelta) > 3
            || MathF.Abs(Maths.DeltaAngle(ConstUtil.GetRotationY(way), ConstUtil.GetRotationY(last.mPosDelta))) > SharpTurn;
    }

    public void TrySend_SkillMoveInput(Vector3 posCur, Vector3 posGoal)
    {
        // Skill movement shares its time with ordinary steering, so a packet of either kind delays
        // the next of both.
        if (myCharMoveInfo.mTmInputSend > 0 && Clock.Real - myCharMoveInfo.mTmInputSend < SkillEvery)
            return;
        GetMoveSyncGoalPos(posCur, ref posGoal);
        SendMovePacket(false, posCur, posGoal, true);
    }

    /// <summary>
    /// The hero's own position as the goal means standing still. No interval is checked, so the
    /// stop isn't held back.
    /// </summary>
    public void TrySend_SkillMoveStop(Vector3 posCur) => SendMovePacket(false, posCur, posCur, true);

    public void TrySend_MoveStop()
    {
        myCharMoveInfo.Clear();
        if (myPlayer != null)
            GamePacket.instance.SendReq_MoveStop(myPlayer.Pos);
    }

    public void SendMovePacket(bool bIsAuto, Vector3 posCur, Vector3 posGoal, bool bSkillInputMove)
    {
        var (last, now) = (myCharMoveInfo, Clock.Real);
        (last.mPosCur, last.mPosGoal, last.mPosDelta, last.mReserveSend) = (posCur, posGoal, posGoal - posCur, false);
        (last.mTmAutoSend, last.mTmInputSend) = bIsAuto ? (now, 0d) : (0d, now);
        GamePacket.instance.SendReq_MoveToGoalPos(posCur, posGoal, bSkillInputMove);
    }
}
