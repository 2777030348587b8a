namespace Vandor.Client;

/// <summary>
/// My own character's will: walking where the keys or a click say, chasing and striking a target, casting skills. It acts at once and
/// tells the server, which only answers when it disagrees.
/// </summary>
public sealed partial class BasePlayerController : Component
{
    const float TellEvery = 0.3f, Ahead = 5;

    Vector3 _heading, _told;
    float _toldAt;
    bool _toldMoving;
    Action _arrived;
    float _arrivalDistance;

    public BasePlayer Player { get; private set; }
    static GamePacket Server => GamePacket.instance;

    float RunSpeed => Player.mNetObjectInfo.GetStatValue(STAT_TYPE.MoveSpeed) is > 0 and var speed ? speed : 5;
    public bool IsWalkingByKeys => _heading.LengthSquared() > 0;

    protected override void OnCreated() => Player = Owner.Get<BasePlayer>();

    protected override void OnUpdate()
    {
        if (Player.IsDead) { _heading = default; return; }
        if (Player.IsHelpless)
        {
            if (IsCasting) EndSkill();
            CancelOrders();
            Player.Run(_heading = default);
            Tell();
            return;
        }
        UpdateSkill();
        UpdateTarget();
        Walk();
        Tell();
    }

    /// <summary>As long as keys are held; a zero vector lets go.</summary>
    public void SetHeading(Vector3 direction)
    {
        if (direction.LengthSquared() > 0)
        {
            CancelOrders();
            // A blow may be broken off by walking once it has struck.
            if (IsCasting && _nextFire >= _fires.Count) EndSkill();
        }
        _heading = direction;
    }

    void Walk()
    {
        if (IsCasting) { Dash(); return; }
        if (_heading.LengthSquared() > 0)
        {
            Player.EndAct();
            Player.mAgent.ResetPath();
            Player.mAgent.Speed = RunSpeed;
            if (Player.mAgent.OnMesh) Player.mAgent.Move(_heading * RunSpeed * Clock.Delta);
            Player.Run(_heading);
            return;
        }
        Player.Run(default);
        if (_arrived != null && ConstUtil.IsInnerDistance(Player.Pos, Player.mAgent.Destination, _arrivalDistance)) Arrive();
        else if (_arrived != null && !Player.IsMoving) Arrive();
    }

    void Arrive()
    {
        var arrived = _arrived;
        _arrived = null;
        Player.StopMove();
        arrived();
    }

    /// <summary>Walks there by itself, then does what is to be done.</summary>
    public void MoveTo(Vector3 point, float close = 0.3f, Action arrived = null)
    {
        if (IsCasting && _nextFire >= _fires.Count) EndSkill();
        _arrived = arrived;
        _arrivalDistance = close;
        if (ConstUtil.IsInnerDistance(Player.Pos, point, close)) { if (arrived != null) Arrive(); return; }
        Player.EndAct();
        Player.MoveTo(ConstUtil.GetNavPos(point), RunSpeed);
    }

    public void CancelOrders()
    {
        _arrived = null;
        _chase = false;
        if (!IsCasting) Player.StopMove();
        QuestMgr.StopGathering();
    }

    // The server hears where I head for a few times a second, and where I stop.
    void Tell()
    {
        var moving = IsWalkingByKeys || Player.IsMoving;
        if (!moving)
        {
            if (_toldMoving) { Server.SendReq_MoveStop(Player.Pos); _toldMoving = false; }
            return;
        }
        var goal = IsWalkingByKeys ? Player.Pos + Vector3.Normalize(_heading) * Ahead : Player.mAgent.SteeringTarget;
        if (_toldMoving && Clock.Time - _toldAt < TellEvery && ConstUtil.GetDistanceNoY(goal, _told) < 8) return;
        if (_toldMoving && !IsWalkingByKeys && ConstUtil.GetDistanceNoY(goal, _told) < 0.1f && Clock.Time - _toldAt < 1) return;
        (_toldMoving, _toldAt, _told) = (true, Clock.Time, goal);
        ConstUtil.GetMoveSyncGoalPos(Player.Pos, ref goal);
        Server.SendReq_MoveToGoalPos(Player.Pos, goal, MOVE_MODE.MOVE_RUN);
    }
}
