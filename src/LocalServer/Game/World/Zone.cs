using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A channel of a zone with whoever is in it. Everybody sees everybody: the zones here are small.</summary>
public sealed partial class Zone(int id, long channel, Placement placement, FreeGround? ground)
{
    public int Id { get; } = id;
    public long Channel { get; } = channel;
    public Placement Placement { get; } = placement;
    public Ways Ways { get; } = new(ground);
    public List<Player> Players { get; } = [];
    public List<Monster> Monsters { get; } = [];
    public List<GatherPoint> Gathers { get; } = [];

    /// <summary>The triggers that wait for something.</summary>
    public HashSet<int> Armed { get; } = [.. placement.Triggers.Where(trigger => trigger.SwitchOnOff).Select(trigger => trigger.DisposeID)];

    /// <summary>Places whose monsters lie in wait until a trigger calls them.</summary>
    public HashSet<int> Ambushes { get; } = placement.Ambushes();

    /// <summary>A spawn point by its placement id, or the zone's own.</summary>
    public Vector3 SpawnPoint(int disposeId = 0)
    {
        var points = Placement.SpawnPoints;
        var found =
            points.Find(point => point.DisposeID == disposeId)
            ?? points.Find(point => point.IsDefaultSpawnPoint)
            ?? points.FirstOrDefault();
        return found?.Position ?? new Vector3(300, 10, 300);
    }

    public void Tell(Record record, Player? except = null)
    {
        foreach (var player in Players)
            if (player != except && player.Hears && player is not Person)
                player.Tell(record);
    }

    /// <summary>Tells only some, as far as they are still here.</summary>
    public void Tell(Record record, List<Player> players)
    {
        foreach (var player in players)
            if (player.Zone == this && player.Hears && player is not Person)
                player.Tell(record);
    }

    /// <summary>Whether anybody plays here. Otherwise nothing needs to move.</summary>
    public bool IsWatched => Players.Exists(static player => player is not Person);

    public Creature? Find(long objectId) =>
        (Creature?)Players.Find(player => player.ObjectId == objectId) ?? Monsters.Find(monster => monster.ObjectId == objectId);
}

public abstract class Creature
{
    public long ObjectId;
    public Vector3 Position;
    public float Health,
        MaxHealth;
    public bool Dead => Health <= 0;
    public Zone? Zone;

    /// <summary>Where it is going, if it doesn't stand.</summary>
    protected abstract (Vector3 Goal, MOVE_MODE Mode) Course { get; }

    /// <summary>For whoever sees it only now: it walks on before his eyes, too.</summary>
    public CREATURE_STATE_INFO State =>
        Dead ? new() { creature_state = CREATURE_STATE.DEAD }
        : Course is not (var goal, not MOVE_MODE.MOVE_STOP and var mode) ? new() { creature_state = CREATURE_STATE.IDLE }
        : new()
        {
            creature_state = CREATURE_STATE.MOVE,
            move_mode = mode,
            goal_coordinate_info = goal.ToRecord(),
        };

    public OBJECT_SYNC_INFO Sync => new() { object_id = ObjectId, coordinate_info = Position.ToRecord() };
}

public sealed class GatherPoint
{
    public long ObjectId;
    public int Entity;
    public Vector3 Position;
    public double BackAt;
    public GATHERING_SYNC_INFO Info =>
        new()
        {
            object_sync_info = new() { object_id = ObjectId, coordinate_info = Position.ToRecord() },
            gathering_id = Entity,
        };
}

static class Geometry
{
    public static COORDINATE_INFO ToRecord(this Vector3 point) =>
        new()
        {
            x = point.X,
            y = point.Y,
            z = point.Z,
        };

    public static Vector3 ToPoint(this COORDINATE_INFO record) => new(record.x, record.y, record.z);

    /// <summary>What a game says is passed on to others only if it is a place at all: a number that is none would spread in their worlds.</summary>
    public static COORDINATE_INFO IfSound(this COORDINATE_INFO? told) =>
        told is not null && Math.Abs(told.x) + Math.Abs(told.y) + Math.Abs(told.z) < 10_000 ? told : null!;

    /// <summary>Heights don't count: the server knows no ground.</summary>
    public static float Flat(Vector3 a, Vector3 b) => Vector2.Distance(new(a.X, a.Z), new(b.X, b.Z));

    public static bool IsInWorld(Vector3 point) => point.X is >= 0 and <= 600 && point.Y is >= 0 and <= 600 && point.Z is >= 0 and <= 600;
}
