namespace Vandor.Client;

/// <summary>Planner of my hero's paths: along the level's waypoints if they lead to the goal, otherwise straight over the ground.</summary>
public static class ConstNavAgent
{
    public const float NAV_CLOSE_DIST = 2;

    /// <summary>How many times longer than the direct path a path along the waypoints may be.</summary>
    const float Detour = 1.25f;

    public static List<Vector3> Calc_Waypointlist(Vector3 posStart, Vector3 posGoal)
    {
        if (WayPointAStarMgr.instance.Calc_PathVectorList(posStart, posGoal) is not { } roads)
            return Calc_WaypointlistMouseClick(posStart, posGoal);
        return
            roads.Count > 2
            && Calc_WaypointlistMouseClick(posStart, posGoal) is { } straight
            && LengthOf(roads) > LengthOf(straight) * Detour
            ? straight
            : roads;
    }

    public static float LengthOf(List<Vector3> corners)
    {
        var sum = 0f;
        for (var i = 1; i < corners.Count; i++)
            sum += GetDistanceNoY(corners[i - 1], corners[i]);
        return sum;
    }

    public static List<Vector3> Calc_WaypointlistMouseClick(Vector3 posStart, Vector3 posGoal)
    {
        var corners = new List<Vector3>();
        return Navigation.Path(posStart, posGoal, corners) == PathStatus.Complete ? corners : null;
    }
}

/// <summary>Path that my hero still has to walk: the first corner is his position, the last one the goal.</summary>
public sealed class SmoothNavPath
{
    const float SameStart = 0.3f;

    public List<Vector3> mNavCornerList { get; } = [];

    /// <summary>Zones that still have to be crossed. Filled on first use.</summary>
    public List<int> mNavZoneIdList { get; } = [];
    public Vector3 _realGoalPos { get; private set; }
    public Vector3 mRealStartPos { get; private set; }

    public Vector3 GetNextWayPoint() => mNavCornerList.Count >= 2 ? mNavCornerList[1] : _realGoalPos;

    public void RemoveCurrentNextPos()
    {
        if (mNavCornerList.Count > 1)
            mNavCornerList.RemoveAt(0);
    }

    public void Clear()
    {
        mNavCornerList.Clear();
        mNavZoneIdList.Clear();
    }

    public bool BuildSmoothPath(Vector3 posGoal, Vector3 posStart) => Build(posGoal, posStart, ConstNavAgent.Calc_Waypointlist);

    public bool BuildSmoothPathMouseClick(Vector3 posGoal, Vector3 posStart) =>
        Build(posGoal, posStart, ConstNavAgent.Calc_WaypointlistMouseClick);

    bool Build(Vector3 goal, Vector3 start, Func<Vector3, Vector3, List<Vector3>> plan)
    {
        if (
            Vector3.DistanceSquared(goal, _realGoalPos) < 1e-10f
            && mNavCornerList.Count > 1
            && IsInnerDistance(start, mNavCornerList[0], SameStart)
        )
            return true;
        (_realGoalPos, mRealStartPos) = (goal, start);
        mNavZoneIdList.Clear();
        mNavCornerList.Refill(plan(start, goal) ?? []);
        return mNavCornerList.Count > 1;
    }
}

/// <summary>Navigation of my hero, who walks from corner to corner of his path.</summary>
public sealed class NavAgentControllerEx : NavAgentController
{
    const float ShortOfTarget = 0.1f,
        Shoved = 0.2f,
        ShovedEvery = 0.1f;

    readonly SmoothNavPath mSmoothNavPath = new();

    public override Vector3 _navGoalPosition => mSmoothNavPath._realGoalPos;

    public override void GetWayPointList(ref List<Vector3> lstPos) => lstPos = mSmoothNavPath.mNavCornerList;

    public override Vector3 GetNextWayPoint() => mSmoothNavPath.GetNextWayPoint();

    public override bool IsNoActualMoving() => false;

    public override void StartMove(Vector3 posGoal)
    {
        if (IsNaveMeshActiveAndEnabled && mSmoothNavPath.BuildSmoothPath(posGoal, mAIEntity.Pos))
            NavEx_MoveToNextPos();
    }

    public override void StartMoveMouseClick(Vector3 posGoal)
    {
        if (IsNaveMeshActiveAndEnabled && mSmoothNavPath.BuildSmoothPathMouseClick(posGoal, mAIEntity.Pos))
            NavEx_MoveToNextPos();
    }

    /// <summary>Also forgets the path, which doesn't begin at the new position.</summary>
    public override void WarpPosition(Vector3 pos)
    {
        base.WarpPosition(pos);
        mSmoothNavPath.Clear();
    }

    public override bool CheckReachTheGoal() =>
        IsNavRun && mNavMeshAgent.PathStatus == PathStatus.Complete && IsReachGoal_Close(mAIEntity.Pos, _navGoalPosition);

    public override void SetNavAgentEnable(bool bEnable)
    {
        if (mNavMeshAgent == null || mNavMeshAgent.Enabled == bEnable)
            return;
        mNavMeshAgent.Enabled = bEnable;
        if (bEnable)
            WarpPosition(GetNavPos(mAIEntity.Pos));
    }

    void NavEx_MoveToNextPos()
    {
        var next = GetNextWayPoint();
        if (mSmoothNavPath.mNavCornerList.Count <= 2 && IsCommandTarget(AutoPlayUtil.instance.GetFocusEntityAttackable(), out var target))
        {
            // Stop at the surface of the target's collider, not at its center. Other monsters on the way don't count.
            var way = target.Pos - mAIEntity.Pos;
            if (
                way.LengthSquared() > 1e-4f
                && Physics.Raycast(new Ray(mAIEntity.Pos, Vector3.Normalize(way)), out var hit, way.Length(), GLayers.Mask_Mob)
                && hit.Collider.GetInParents<BaseEntity>(inactive: true) == target
            )
                next = hit.Point - Vector3.Normalize(way) * ShortOfTarget;
        }
        base.StartMove(next);
    }

    static bool IsCommandTarget(BaseEntity focus, out BaseEntity target)
    {
        target = focus;
        if (focus == null || !AutoPlayMgr.instance.IsAutoMode())
            return false;
        var command = AutoPlayMgr.instance.currentCommand;
        return focus._entityId == command.targetEntityId || focus == command.targetEntity;
    }

    protected override void OnUpdate()
    {
        if (!IsNavRun || Clock.Delta <= 0)
            return;
        var corners = mSmoothNavPath.mNavCornerList;
        if (corners.Count > 2 && Vector3.Distance(mAIEntity.Pos, GetNextWayPoint()) <= ConstNavAgent.NAV_CLOSE_DIST)
        {
            mSmoothNavPath.RemoveCurrentNextPos();
            NavEx_MoveToNextPos();
        }
        if (corners.Count > 0)
            corners[0] = mAIEntity.Pos;
    }

    // ---- Position among monsters

    // A leap or a crowd of monsters can move my hero without the player's input. The server needs his position to decide who can hit him.

    protected override void OnTriggerEnter(Collider other)
    {
        if (IsMonster(other))
            (mEntityOldPos, mEntityOldPosTime) = (mAIEntity.Pos, 0);
    }

    protected override void OnTriggerStay(Collider other)
    {
        if (!IsMonster(other) || (mEntityOldPosTime -= Clock.Delta) > 0)
            return;
        mEntityOldPosTime = 0;
        TellWhereIAm(ShovedEvery);
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (IsMonster(other))
            TellWhereIAm(0);
    }

    static bool IsMonster(Collider other) => other != null && other.Owner.Layer == GLayers.Mob;

    void TellWhereIAm(float restsFor)
    {
        // The server knows where a leap ends, and would take a position on the way for its end.
        if (mAIEntity.MyAIEntityController._netSkillInfo.IsOnItsWay || IsInnerDistance(mAIEntity.Pos, mEntityOldPos, Shoved))
            return;
        (mEntityOldPos, mEntityOldPosTime) = (mAIEntity.Pos, restsFor);
        MyNavMgr.instance.TrySend_MoveStop();
    }

    public override float GetRemainDistance()
    {
        var (zone, goal) = (GetCurrentZoneID(), AutoPlayMgr.instance.refrenceCommand.targetZoneId);
        if (goal != 0 && goal != zone && mSmoothNavPath.mNavZoneIdList.Count == 0)
            mSmoothNavPath.mNavZoneIdList.AddRange(ZoneFind.instance.GetZonePathList(zone, goal));
        return ConstNavAgent.LengthOf(mSmoothNavPath.mNavCornerList);
    }

    public override int GetRemainPassZoneCount() => mSmoothNavPath.mNavZoneIdList.Count;

    /// <summary>Leads the end of the path around a boss, on one of the ways in the level, so that heroes spread out.</summary>
    public void ChangePathPosForBossAround()
    {
        var corners = mSmoothNavPath.mNavCornerList;
        var around = SceneObject.FindActive("_boss_around");
        if (!IsNaveMeshActiveAndEnabled || corners.Count < 2 || around == null || around.Transform.ChildCount == 0)
            return;
        var side = around.Transform.GetChild((int)(mAIEntity._objectId % around.Transform.ChildCount % 100));
        var detour = new List<Vector3> { corners[^2] };
        for (var i = 0; i < side.ChildCount; i++)
        {
            var point = side.Find($"pt_{i}");
            if (point == null)
                return;
            detour.Add(point.Position);
        }
        if (detour.Count == 1)
            return;
        detour.Add(corners[^1]);
        for (var i = 1; i < detour.Count; i++)
            if (ConstNavAgent.Calc_Waypointlist(detour[i - 1], detour[i]) is not { Count: 2 })
                return;
        corners.RemoveRange(corners.Count - 2, 2);
        corners.AddRange(detour);
        NavEx_MoveToNextPos();
        MyNavMgr.instance.TrySend_MoveAuto(detour[0], GetNextWayPoint());
    }
}
