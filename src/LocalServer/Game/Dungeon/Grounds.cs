using System.Numerics;

namespace Vandor.LocalServer;

/// <summary>Server feature: hunting grounds and event zones, which all players share and leave by a button.</summary>
sealed class Grounds : Feature
{
    readonly Arena _arena = null!;
    readonly Copies _copies = null!;
    readonly Dungeons _dungeons = null!;
    readonly RunEnds _runEnds = null!;
    readonly SideQuests _sideQuests = null!;
    readonly Zones _zones = null!;

    const double CastLasts = 4;

    public override void Answers() =>
        Routes.On<PACKET_REQ_MOVE_ELITE_DUNGEON>(
            (player, request) =>
            {
                var result = MayGoOut(player, request.zoneid);
                player.Tell(new PACKET_ACK_MOVE_ELITE_DUNGEON { result = result, zoneid = request.zoneid });
                if (result == 0)
                    GoOut(player, request.zoneid);
            }
        );

    /// <summary>Whether a zone is a hunting ground or event zone, which is left by a button to where the hero came from.</summary>
    public bool IsGround(int zone) => zone == PetRaces.RaceZone || Tables.ZoneEliteDungeonTable.IsValidData(zone);

    public int MayGoOut(Player player, int zone)
    {
        if (!IsGround(zone) || !player.MaySetOff || player.Zone is { Passes: true } || player.Zone!.Id == zone)
            return Errors.CannotGo;
        // The zone of the pet race has no conditions.
        if (Tables.ZoneEliteDungeonTable.TryGetData(zone) is not { } ground)
            return 0;
        if (!_dungeons.IsUnlocked(player.Character!, zone))
            return Errors.StoryTooShort;
        if (player.Character!.Level < ground.MinEnterLevel || player.Character.Level > ground.MaxEnterLevel)
            return Errors.WrongLevel;
        // Event zones have the same entry price as dungeons.
        return Tables.ZoneInstanceTable.IsValidData(zone) ? _dungeons.MayEnter(player, zone, 1) : 0;
    }

    /// <summary>Whether the player may teleport to a zone. A hunting ground has the same conditions as at its entrance, and the entry must
    /// be free, since teleporting doesn't show its price.</summary>
    public int MayJumpTo(Player player, int zone) =>
        zone == player.Zone?.Id || !IsGround(zone) ? 0
        : MayGoOut(player, zone) is not 0 and var refusal ? refusal
        : Tables.ZoneInstanceTable.TryGetData(zone) is { } kind
        && _dungeons.RecordOf(player.Character!, zone).Free >= kind.DailyFreeEnterCount
            ? Errors.CannotGo
        : 0;

    public void GoOut(Player player, int zone, Vector3? place = null)
    {
        if (Tables.ZoneInstanceTable.TryGetData(zone) is { } kind && Tables.ZoneInstanceDifficultyTable.TryGetData(zone, 1) is { } row)
            _dungeons.PayEntry(player, kind, row);
        _copies.KeepWayBack(player, toGround: true);
        _zones.MoveTo(player, ZoneOf(zone), place ?? ZoneOf(zone).SpawnPoint(), ENTER_REASON.ENTER_DUNGEON);
    }

    /// <summary>Gives a hero in a hunting ground its daily quest, which he can't get anywhere else. He may stay there over midnight, or log
    /// out and come back the next day.</summary>
    public void GiveErrand(Player player)
    {
        if (
            player is not Person
            && player.Zone is { } zone
            && Tables.ZoneEliteDungeonTable.TryGetData(zone.Id) is { OwnSubQuestID: > 0 and var errand }
            && _sideQuests.MayTake(player, errand, anywhere: true)
        )
            _sideQuests.TakeSideQuest(player, errand, anywhere: true);
    }

    public override void DayTurned(Player player) => GiveErrand(player);

    // ---- Moving after a cast time

    /// <summary>Starts the cast for moving to or from a hunting ground or dungeon. Returns 0 or an error.</summary>
    public int CastWay(Player player, PACKET_REQ_CAST_MOVE_INSTANCE request)
    {
        if (
            Tables.ZoneInstanceTable.TryGetData(request.zone_id) is { InstanceType: InstanceKind.Arena }
            && _arena.AskForMatch(player, request.target_player_id) is not 0 and var refusal
        )
            return refusal;
        var leaves = request.type == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON;
        var result = leaves
            ? player is { Dead: false, Zone: { } zone } && Tables.ZoneEliteDungeonTable.IsValidData(zone.Id)
                ? 0
                : Errors.CannotGo
            : Tables.ZoneEliteDungeonTable.IsValidData(request.zone_id)
                ? MayGoOut(player, request.zone_id)
                : _dungeons.MayEnter(player, request.zone_id, Math.Max(1, request.zone_parameter));
        if (result == 0)
            player.Summons = (request.type, request.zone_id, Math.Max(1, request.zone_parameter), Now + CastLasts - 1);
        return result;
    }

    /// <summary>The cast is over: moves the player. Returns 0 or an error.</summary>
    public int EndWay(Player player, CAST_INSTANCE_MOVE_TYPE type)
    {
        var (begun, zone, parameter, from) = player.Summons;
        player.Summons = default;
        if (begun != type || from == 0 || Now < from || player.Dead || player.Zone is null)
            return Errors.CannotGo;
        if (type == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON)
        {
            // The player's party may have taken him to another zone meanwhile.
            if (!Tables.ZoneEliteDungeonTable.IsValidData(player.Zone.Id))
                return Errors.CannotGo;
            Loop.AtEnd(() => _runEnds.LeaveRun(player));
            return 0;
        }
        if (!Tables.ZoneEliteDungeonTable.IsValidData(zone))
            return _dungeons.QuickStart(player, zone, parameter);
        var result = MayGoOut(player, zone);
        if (result == 0)
            Loop.AtEnd(() => GoOut(player, zone));
        return result;
    }
}

public partial class Player
{
    /// <summary>Where the player is about to go, and the earliest time for it.</summary>
    public (CAST_INSTANCE_MOVE_TYPE Type, int Zone, int Parameter, double From) Summons;
}
