using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Check of the movement in each frame: my hero and the bots and monsters in view stay on walkable ground and keep their speed,
/// and the server never pulls my hero back.</summary>
sealed class MovementCheck(Game game)
{
    /// <summary>Metres a second by which the allowed speed falls each second: a hero who dismounts needs some frames to slow down.</summary>
    const float Braking = 10;

    readonly Dictionary<long, (int Frame, Vector3 Place, float Speed, bool IsExempt)> _seen = [];

    public static bool IsWalkable(Vector3 place) => Vector3.Distance(GetNavPos(place), place) < 0.05f;

    /// <summary>Must be called after each frame.</summary>
    public void Look()
    {
        if (Frames.Every(1) && game.Lines.All.FirstOrDefault(static line => line.Contains(Movement.PulledBack)) is { } pulled)
            Assert.Fail(pulled);
        // After a disconnect, the client puts everybody where the server says.
        if (game.IsLineDown || Globals.isReconnect || !Globals.isEnteredZone || !GetCurrentPlayer().Is(out var me))
            return;
        Look(me);
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity != me && entity.Is(out BaseAIEntity other))
                Look(other);
    }

    void Look(BaseAIEntity entity)
    {
        var control = entity.MyAIEntityController;
        // A flying hero and a building have no agent.
        if (entity.IsDead() || !control.MyNavAgentController.IsNaveMeshActiveAndEnabled)
            return;
        var (place, before) = (entity.Pos, _seen.GetValueOrDefault(entity._objectId));
        var speed = Math.Max(control.MyNavAgentController._navMeshAgent.Speed, before.Speed - Braking * Clock.Delta);
        // Leaps and knock-backs have speeds of their own.
        var isExempt =
            control._netSkillInfo.moveMotionType != eMotionMoveType.None
            || entity.GetFSMState() is eAIEntityState.Damaged or eAIEntityState.Falldown;
        _seen[entity._objectId] = (Clock.Frame, place, speed, isExempt);
        if (!IsWalkable(place))
            Assert.Fail($"{Who()} is off the walkable ground");
        // After a portal, a flight, a death or a disconnect, the entity wasn't seen in the frame before.
        if (before.Frame != Clock.Frame - 1 || isExempt || before.IsExempt)
            return;
        var gone = GetDistanceNoY(before.Place, place);
        if (gone > Math.Max(speed, before.Speed) * Clock.Delta * 1.02f + 0.005f)
            Assert.Fail($"{Who()} has moved {gone} m, at {gone / Clock.Delta:0.0} m/s instead of {speed:0.0}");

        string Who() => $"{entity._objectName} ({entity.GetFSMState()}) at {place} in zone {GetCurrentZoneID()}";
    }
}
