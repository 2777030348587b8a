using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

// Copies of a zone that live as long as somebody is in them: how they begin, who is in, the way back, and their end.
public sealed partial class GameServer
{
    const double EmptyLasts = 60;

    readonly List<Zone> _copies = [];

    /// <summary>How many copies of zones there are now.</summary>
    public int Copies => _copies.Count;

    long _lastCopy = 1_000_000;

    /// <summary>The ground belongs to the level, and several zones may use one.</summary>
    FreeGround? GroundOf(int zone)
    {
        if (_file($"ground_{zone}") is { } own)
            return FreeGround.Read(own);
        var level = Tables.ZoneTable.TryGetData(zone)?.Prefab;
        foreach (var row in Tables.ZoneTable.arrayData)
            if (row.Prefab == level && _file($"ground_{row.ZoneID}") is { } ground)
                return FreeGround.Read(ground);
        return null;
    }

    /// <summary>A copy with a placement of its own: "1000_2" is a dungeon's second difficulty, "20_q17" a field for a quest.</summary>
    Zone? Copy(int zone, int parameter, string placement)
    {
        if (_file("zone_" + placement) is not { } file)
            return null;
        var copy = new Zone(zone, ++_lastCopy, Placement.Read(file, "zone_" + placement), GroundOf(zone))
        {
            Parameter = parameter,
            Passes = true,
        };
        _zones.Add((zone, copy.Channel), copy);
        _copies.Add(copy);
        return copy;
    }

    void EndCopy(Zone copy)
    {
        copy.Ended = true;
        _copies.Remove(copy);
        _zones.Remove((copy.Id, copy.Channel));
    }

    /// <summary>Where somebody is who comes back after a cut: in his copy as long as there is one.</summary>
    (Zone Zone, Vector3 At) WhereIs(Character character) =>
        character.Inside is { Ended: false } inside
            ? (inside, character.InsideAt)
            : (ZoneOf(character.Zone), new(character.X, character.Y, character.Z));

    /// <summary>A place that one leaves by a button remembers where he came from.</summary>
    void KeepWayBack(Player player)
    {
        if (player.Zone is { Passes: false } zone && !IsGround(zone.Id))
            player.Character!.CameFrom = new PlaceKept
            {
                Zone = zone.Id,
                Channel = zone.Channel,
                X = player.Position.X,
                Y = player.Position.Y,
                Z = player.Position.Z,
            };
    }

    void GoBack(Player player, ENTER_REASON reason)
    {
        var way = player.Character!.CameFrom;
        player.Character.CameFrom = null;
        if (way is null || Tables.ZoneTable.TryGetData(way.Zone) is null)
            MoveTo(player, ZoneOf(FirstZone), ZoneOf(FirstZone).SpawnPoint(), reason);
        else
            MoveTo(player, ZoneOf(way.Zone, way.Channel < ChannelsOf(way.Zone) ? way.Channel : 0), new(way.X, way.Y, way.Z), reason);
    }

    void StandUp(Player player)
    {
        if (!player.Dead)
            return;
        (player.Health, player.Mana) = (player.MaxHealth * Risen, Math.Max(player.Mana, player.MaxMana * Risen));
        Remember(player);
        TellStats(player);
    }
}
