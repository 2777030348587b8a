using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Server feature: flights on wyverns to other zones. A hero who has paid and goes offline during the flight is at its goal when
/// he returns.</summary>
sealed class Flights : Feature
{
    readonly Belongings _belongings = null!;
    readonly Companions _companions = null!;
    readonly Grounds _grounds = null!;
    readonly Movement _movement = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly PeopleDays _peopleDays = null!;
    readonly Quests _quests = null!;
    readonly Zones _zones = null!;

    const int WyvernCommand = 3,
        WarpCommand = 8;

    public override void Answers()
    {
        _people.Deeds.Add(
            new(
                0.003,
                person => person.Row.Trade == Trade.Stroller && _parties.PartyOf(person) is null && KeeperIn(person.Zone!) is not null,
                FlyAway
            )
        );
        Routes.On<PACKET_REQ_RIDE_WYVERN>(
            (player, request) =>
            {
                var character = player.Character!;
                if (!request.ride_on && character.FliesTo == request.zone_id && character.FliesTo != 0)
                {
                    (character.FliesTo, character.Landed) = (0, true);
                    _zones.MoveTo(player, request.zone_id, spawn: 0);
                    return;
                }
                var result = request.ride_on ? TakeOff(player, request.zone_id) : Errors.CannotGo;
                player.Tell(new PACKET_ACK_RIDE_WYVERN { result = result, zone_id = request.zone_id });
            }
        );
        Routes.On<PACKET_REQ_MOVE_INSTANCE_ZONE>(
            (player, request) =>
            {
                var result = StandsBy(player, WarpCommand, request.zone_id) ? _grounds.MayGoOut(player, request.zone_id) : Errors.CannotGo;
                player.Tell(new PACKET_ACK_MOVE_INSTANCE_ZONE { result = result });
                if (result == 0)
                    _grounds.GoOut(player, request.zone_id);
            }
        );
    }

    /// <summary>A bot walks to the wyvern keeper and leaves the world; another one takes his place.</summary>
    void FlyAway(Person person)
    {
        var keeper = KeeperIn(person.Zone!)!;
        if (
            !_peopleDays.GoTo(
                person,
                person.Zone!.Ways.Free(_zones.Near(keeper.Position, PeopleDays.KeepsFree)),
                _peopleDays.PaceOf(person)
            )
        )
            return;
        person.Task = () =>
        {
            if (person.Walking)
                return true;
            Loop.After(
                1,
                () =>
                {
                    if (person.Character is not null && _parties.PartyOf(person) is null)
                        _people.Replace(person);
                }
            );
            return false;
        };
    }

    TData_DisposeNPC? KeeperIn(Zone zone) =>
        zone.Placement.NPCs.Find(npc =>
            Tables.EntityNpcCommandTable.TryGetDataListById(npc.EntityID)?.Exists(static row => row.NpcCommandType == WyvernCommand)
            ?? false
        );

    /// <summary>Whether an NPC within talking range offers this service.</summary>
    bool StandsBy(Player player, int command, int parameter) =>
        player.Zone is { } zone
        && zone.Placement.NPCs.Exists(npc =>
            Geometry.Flat(npc.Position, player.Position) <= Quests.TalkRange
            && (
                Tables
                    .EntityNpcCommandTable.TryGetDataListById(npc.EntityID)
                    ?.Exists(row => row.NpcCommandType == command && row.Parameter == parameter)
                ?? false
            )
        );

    int TakeOff(Player player, int zoneId)
    {
        if (
            !player.MaySetOff
            || player.Zone is not { } zone
            || !StandsBy(player, WyvernCommand, 0)
            || Tables.ZoneFlightPathTable.TryGetData(zone.Id, zoneId) is not { } flight
        )
            return Errors.CannotGo;
        if (!_belongings.Pay(player, 1, flight.GoldCost))
            return Errors.TooPoor;
        _companions.Dismount(player);
        player.Character!.FliesTo = zoneId;
        // The hero leaves the old zone at once, so that nothing there can attack him any more.
        _zones.Disappear(player);
        _movement.Stand(player, ZoneOf(zoneId).SpawnPoint());
        _zones.GoInto(ZoneOf(zoneId), player);
        return 0;
    }

    public void CountFlight(Player player)
    {
        if (!player.Character!.Landed)
            return;
        player.Character.Landed = false;
        _quests.Count(player, ObjectiveKind.BoardWyvern, 0);
    }

    /// <summary>Puts a hero at the goal of his flight, also if he went offline during it.</summary>
    public void EndFlight(Character character)
    {
        if (character.FliesTo == 0)
            return;
        var place = ZoneOf(character.FliesTo).SpawnPoint();
        (character.Zone, character.Recent.Channel, character.X, character.Y, character.Z) = (
            character.FliesTo,
            0,
            place.X,
            place.Y,
            place.Z
        );
        (character.FliesTo, character.Landed) = (0, true);
    }
}

public sealed partial class Character
{
    /// <summary>Id of the zone that the hero is flying to; 0 if he isn't flying.</summary>
    public int FliesTo { get; set; }

    /// <summary>Whether the hero has landed and the flight wasn't counted for his quests yet.</summary>
    public bool Landed { get; set; }
}
