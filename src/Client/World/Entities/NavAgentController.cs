/*
 * Wraps a navigation agent for an entity. Init comes first: it finds the entity and its
 * controller, adds an agent if there is none, and places it. StartMove then sets a goal and lets
 * the agent run, while Stop, WarpPosition and SetNavAgentEnable leave it halted; without an active
 * agent, the first three do nothing. IsNoActualMoving keeps a position and a timer between calls
 * to notice an agent that runs but gets nowhere.
 */
namespace Vandor.Client;

/// <summary>Component for an entity's path: starts, stops and warps its navigation agent, and notices when it is stuck.</summary>
public class NavAgentController : Component
{
    public const float DEFAULT_NAV_ROATION_SPEED = 16,
        DEFAULT_NAV_ACCELERATION = 10000,
        DEFAULT_NAV_ANGULARSPEED = 30000;
    const float FastestSpeed = 23,
        StuckAfter = 5,
        StuckWithin = 0.01f;

    protected NavAgent mNavMeshAgent;
    protected BaseAIEntity mAIEntity;
    protected BaseAIEntityController mAIEntityController;
    protected Vector3 mEntityOldPos;
    /// <summary>
    /// Time spent near mEntityOldPos so far, not a point in time.
    /// </summary>
    protected float mEntityOldPosTime;

    public NavAgent _navMeshAgent => mNavMeshAgent;
    public virtual Vector3 _navGoalPosition => mNavMeshAgent == null ? default : mNavMeshAgent.Destination;
    public Vector3 _navSteeringTarget => mNavMeshAgent == null ? default : mNavMeshAgent.SteeringTarget;
    public bool IsNaveMeshActiveAndEnabled => mNavMeshAgent != null && mNavMeshAgent.ActiveAndEnabled;
    /// <summary>
    /// Tells that the agent is allowed to run, not that it is changing its place.
    /// </summary>
    public bool IsNavRun => IsNaveMeshActiveAndEnabled && mNavMeshAgent.OnMesh && !mNavMeshAgent.Stopped;

    public virtual void GetWayPointList(ref List<Vector3> lstPos) { }

    /// <summary>
    /// Gives the last corner, which is the end of the path and not its next bend. Without a path it
    /// is the entity's own position.
    /// </summary>
    public virtual Vector3 GetNextWayPoint() =>
        IsNaveMeshActiveAndEnabled && mNavMeshAgent.HasPath ? mNavMeshAgent.Corners[^1] : Transform.Position;

    public virtual float GetRemainDistance() => 0;

    public virtual int GetRemainPassZoneCount() => 0;

    public void Init(Vector3 bornPos, Quaternion bornRot)
    {
        if (mAIEntity == null)
            mAIEntity = Get<BaseAIEntity>();
        if (mAIEntityController == null)
            mAIEntityController = Get<BaseAIEntityController>();
        bornPos = GetNavPos(bornPos);
        if (mNavMeshAgent == null)
            mNavMeshAgent = Get<NavAgent>();
        if (mNavMeshAgent == null)
        {
            // Set before the agent is added, so that the agent starts at this position. The values
            // below go only to an agent created here; an existing one keeps its own.
            Transform.Position = bornPos;
            mNavMeshAgent = Owner.Add<NavAgent>();
            (mNavMeshAgent.Speed, mNavMeshAgent.Radius, mNavMeshAgent.Acceleration, mNavMeshAgent.TurningSpeed, mNavMeshAgent.Braking) = (
                mAIEntityController.MyMoveSpeed,
                0.1f,
                DEFAULT_NAV_ACCELERATION,
                DEFAULT_NAV_ANGULARSPEED,
                true
            );
        }
        mAIEntityController.NavAgent_StopMove(false);
        WarpPosition(bornPos);
        mAIEntity.Rotation = bornRot;
    }

    public virtual void StartMove(Vector3 posGoal)
    {
        if (!IsNaveMeshActiveAndEnabled)
            return;
        mNavMeshAgent.SetDestination(posGoal);
        // Stop and WarpPosition leave the agent stopped, so a new goal alone wouldn't move it.
        mNavMeshAgent.Stopped = false;
    }

    public virtual void StartMoveMouseClick(Vector3 posGoal) => StartMove(posGoal);

    public virtual void Stop()
    {
        if (!IsNaveMeshActiveAndEnabled || !mNavMeshAgent.OnMesh)
            return;
        mNavMeshAgent.ResetPath();
        mNavMeshAgent.Stopped = true;
    }

    public virtual void WarpPosition(Vector3 pos)
    {
        if (!IsNaveMeshActiveAndEnabled || IsPos_NanOrInfinity(pos))
            return;
        mNavMeshAgent.Warp(pos);
        mNavMeshAgent.Stopped = true;
    }

    public virtual bool CheckReachTheGoal() =>
        IsNavRun && mNavMeshAgent.PathStatus == PathStatus.Complete && mNavMeshAgent.RemainingDistance == mNavMeshAgent.StoppingDistance;

    /// <summary>
    /// Adds the frame time on each call, so the timer is right only with one call per frame. Small
    /// steps add up, because the old position changes only on a real move: at 0.004 per call, the
    /// third call is 0.012 away and resets the timer.
    /// </summary>
    public virtual bool IsNoActualMoving()
    {
        if (!IsNavRun)
            return false;
        if (!IsInnerDistance(Transform.Position, mEntityOldPos, StuckWithin))
        {
            (mEntityOldPos, mEntityOldPosTime) = (Transform.Position, 0);
            return false;
        }
        // While a CC type is set, the timer pauses but isn't reset.
        if (mAIEntity.GetCurrentCCType() != eCCType.None || (mEntityOldPosTime += Clock.Delta) <= StuckAfter)
            return false;
        // Starting again from 0 makes the result true for one call, and then not before the full
        // time has passed again.
        mEntityOldPosTime = 0;
        return true;
    }

    /// <summary>
    /// Reading this also writes the limited speed back to the agent: 30 becomes 23.
    /// </summary>
    public float GetNavMoveSpeedValue => mNavMeshAgent == null ? 0 : mNavMeshAgent.Speed = Math.Clamp(mNavMeshAgent.Speed, 0, FastestSpeed);

    public void SetNavMoveSpeedValue(float v)
    {
        if (mNavMeshAgent == null || mNavMeshAgent.Speed == v)
            return;
        mNavMeshAgent.Speed = Math.Clamp(v, 0, FastestSpeed);
        if (mAIEntity._isMyAvatar)
            RefreshNavAcceleration();
    }

    public void SetAcceleration(float accel)
    {
        if (mNavMeshAgent != null)
            mNavMeshAgent.Acceleration = accel;
    }

    /// <summary>My hero turns at once when the player steers him, and in a curve when he follows a path.</summary>
    public void RefreshNavAcceleration()
    {
        if (mNavMeshAgent == null || !mAIEntity._isMyAvatar)
            return;
        // On a path at speed 5 he turns at 8 and accelerates at 25; steered by hand or stopped, he
        // gets 16 and 30000. IsNavRun is read at the moment of the call, and StartMove and Stop
        // here don't call this method.
        var byHand = MyJoystickMgr.instance._isJoystickMovePressed || !IsNavRun;
        // Agents change their direction at once. If the hero turned more slowly, he would run backwards for a moment.
        mAIEntityController.SetRotationSpeed(byHand ? DEFAULT_NAV_ROATION_SPEED : mNavMeshAgent.Speed * 1.6f);
        mNavMeshAgent.Acceleration = byHand ? 30000 : mNavMeshAgent.Speed * 5;
    }

    /// <summary>
    /// Only fills navPath from the present position; the agent's own path and goal aren't touched.
    /// </summary>
    public PathStatus CalculatePath(Vector3 posTo, List<Vector3> navPath) =>
        mNavMeshAgent == null ? PathStatus.None : Navigation.Path(Transform.Position, posTo, navPath);

    public virtual void SetNavAgentEnable(bool bEnable)
    {
        if (mNavMeshAgent == null || mNavMeshAgent.Enabled == bEnable)
            return;
        mNavMeshAgent.Enabled = bEnable;
        // An enabled agent waits for StartMove instead of running on its own.
        if (bEnable)
            mNavMeshAgent.Stopped = true;
    }
}
