using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>A channel of a zone with its players and monsters. All entities are sent to all players, as the zones are small.</summary>
public sealed partial class Zone(int id, long channel, Placement placement, FreeGround? ground)
{
    public int Id { get; } = id;
    public long Channel { get; } = channel;
    public Placement Placement { get; } = placement;
    public Ways Ways { get; } = new(ground);
    public List<Player> Players { get; } = [];
    public List<Monster> Monsters { get; } = [];
    public List<GatherPoint> Gathers { get; } = [];

    /// <summary>Ids of the triggers that haven't fired yet.</summary>
    public HashSet<int> Armed { get; } = [.. placement.Triggers.Where(trigger => trigger.SwitchOnOff).Select(trigger => trigger.DisposeID)];

    /// <summary>Placement ids of the monsters that appear only when a trigger calls them.</summary>
    public HashSet<int> Ambushes { get; } = placement.Ambushes();

    /// <summary>Position of a spawn point by its placement id, or of the zone's default one.</summary>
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

    /// <summary>Sends a packet to those of these players who are still in the zone.</summary>
    public void Tell(Record record, List<Player> players)
    {
        foreach (var player in players)
            if (player.Zone == this && player.Hears && player is not Person)
                player.Tell(record);
    }

    /// <summary>Whether any player is in the zone. Otherwise nothing in it needs to move.</summary>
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

    /// <summary>Where the entity is going, and how; the mode is a stop while it stands.</summary>
    protected abstract (Vector3 Goal, MOVE_MODE Mode) Course { get; }

    /// <summary>State for a client that sees the entity for the first time. With its goal, so that it goes on walking there.</summary>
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

    /// <summary>A coordinate from a client, or null if it is invalid or far outside of the world. Only valid ones are passed on to other
    /// clients.</summary>
    public static COORDINATE_INFO IfSound(this COORDINATE_INFO? told) =>
        told is not null && Math.Abs(told.x) + Math.Abs(told.y) + Math.Abs(told.z) < 10_000 ? told : null!;

    /// <summary>Horizontal distance. Heights are ignored, as the server doesn't know the terrain.</summary>
    public static float Flat(Vector3 a, Vector3 b) => Vector2.Distance(new(a.X, a.Z), new(b.X, b.Z));

    public static bool IsInWorld(Vector3 point) => point.X is >= 0 and <= 600 && point.Y is >= 0 and <= 600 && point.Z is >= 0 and <= 600;
}
