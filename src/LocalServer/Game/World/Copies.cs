using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: instances, which are copies of a zone that exist as long as somebody is in them. Creates and ends them, and
/// remembers where each hero came from.</summary>
sealed class Copies : Feature
{
    readonly Channels _channels = null!;
    readonly Grounds _grounds = null!;
    readonly Returns _returns = null!;
    readonly Stats _stats = null!;
    readonly Zones _zones = null!;

    public const double EmptyLasts = 60;

    public readonly List<Zone> All = [];

    long _lastCopy = 1_000_000;

    /// <summary>The walkable ground of a zone. It belongs to the zone's level, which several zones may share.</summary>
    public FreeGround? GroundOf(int zone)
    {
        if (Server.File($"ground_{zone}") is { } own)
            return FreeGround.Read(own);
        var level = Tables.ZoneTable.TryGetData(zone)?.Prefab;
        foreach (var row in Tables.ZoneTable.arrayData)
            if (row.Prefab == level && Server.File($"ground_{row.ZoneID}") is { } ground)
                return FreeGround.Read(ground);
        return null;
    }

    /// <summary>Creates an instance of a zone with a placement file of its own: "1000_2" is a dungeon's second difficulty, "20_q17" a copy
    /// of a field for a quest.</summary>
    public Zone? Copy(int zone, int parameter, string placement)
    {
        if (Server.File("zone_" + placement) is not { } file)
            return null;
        var copy = new Zone(zone, ++_lastCopy, Placement.Read(file, "zone_" + placement), GroundOf(zone))
        {
            Parameter = parameter,
            Passes = true,
        };
        Server.Zones.Add((zone, copy.Channel), copy);
        All.Add(copy);
        return copy;
    }

    public void EndCopy(Zone copy)
    {
        copy.Ended = true;
        All.Remove(copy);
        Server.Zones.Remove((copy.Id, copy.Channel));
    }

    /// <summary>The zone and position for a hero who reconnects: his instance if it still exists, else his saved place.</summary>
    public (Zone Zone, Vector3 At) WhereIs(Character character) =>
        character.Inside is { Ended: false } inside
            ? (inside, character.InsideAt)
            : (_channels.Copy(character.Zone, character.Recent.Channel), new(character.X, character.Y, character.Z));

    /// <summary>Saves the hero's position before he enters a zone that he leaves by a button. A hero who enters an instance from a hunting
    /// ground has two ways back: to the hunting ground, and from there to where he came from.</summary>
    public void KeepWayBack(Player player, bool toGround = false)
    {
        if (player.Zone is not { Passes: false } zone)
            return;
        var (hero, place) = (
            player.Character!,
            new PlaceKept
            {
                Zone = zone.Id,
                Channel = zone.Channel,
                X = player.Position.X,
                Y = player.Position.Y,
                Z = player.Position.Z,
            }
        );
        if (!_grounds.IsGround(zone.Id))
            (hero.CameFrom, hero.LeftGround) = (place, null);
        else if (!toGround)
            hero.LeftGround = place;
    }

    /// <summary>The place to which the hero returns from his current zone. It is removed, as it counts only once.</summary>
    public static PlaceKept? TakeWayBack(Player player)
    {
        var hero = player.Character!;
        var way = hero.CameFrom;
        if (player.Zone is { Passes: true } && hero.LeftGround is { } ground)
            (way, hero.LeftGround) = (ground, null);
        else
            hero.CameFrom = null;
        return way;
    }

    public void GoBack(Player player, ENTER_REASON reason)
    {
        var way = TakeWayBack(player);
        if (way is null || Tables.ZoneTable.TryGetData(way.Zone) is null)
            _zones.MoveTo(player, ZoneOf(Characters.FirstZone), ZoneOf(Characters.FirstZone).SpawnPoint(), reason);
        else
            _zones.MoveTo(
                player,
                ZoneOf(way.Zone, way.Channel < _channels.ChannelsOf(way.Zone) ? way.Channel : 0),
                new(way.X, way.Y, way.Z),
                reason
            );
        // Monsters may have come to his place meanwhile, and the window of dungeons opens again and hides them.
        _returns.Overlook(player);
    }

    public void StandUp(Player player)
    {
        if (!player.Dead)
            return;
        (player.Health, player.Mana) = (player.MaxHealth * Returns.Risen, Math.Max(player.Mana, player.MaxMana * Returns.Risen));
        _returns.Remember(player);
        _stats.TellStats(player);
    }
}
