using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Copies of a zone that live as long as somebody is in them: how they begin, who is in, the way back, and their end.</summary>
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

    /// <summary>The ground belongs to the level, and several zones may use one.</summary>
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

    /// <summary>A copy with a placement of its own: "1000_2" is a dungeon's second difficulty, "20_q17" a field for a quest.</summary>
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

    /// <summary>Where somebody is who comes back after a cut: in his copy as long as there is one.</summary>
    public (Zone Zone, Vector3 At) WhereIs(Character character) =>
        character.Inside is { Ended: false } inside
            ? (inside, character.InsideAt)
            : (ZoneOf(character.Zone), new(character.X, character.Y, character.Z));

    /// <summary>
    /// A place that one leaves by a button remembers where he came from. Whoever goes into a copy from a hunting ground has two ways back: into
    /// the ground, and from there by its own button.
    /// </summary>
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

    /// <summary>The way out of where he is, which is used up by it.</summary>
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
