/*
 * Runs the places that belong to one guild, its fort and its raid, and picks fighters and foes for
 * the server's own people. GuildBook holds at most one fort and one raid for each guild; both are
 * made on demand. TendFields, called by the loop, sends out whoever isn't a member, ends an empty
 * fort and hands a finished raid to EndRaid. OpenRaid starts and counts a raid, and JoinRaid lets
 * others into the one that is running. The count for the day has to be read through RaidOf, which
 * resets it.
 */
using System.Numerics;
using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class GuildBook
{
    /// <summary>Where its members meet, as long as somebody is there.</summary>
    [JsonIgnore]
    public Zone? Fort;

    /// <summary>
    /// Null means that the guild may open a raid. It isn't saved, so it is null again after a
    /// restart, like the fort.
    /// </summary>
    [JsonIgnore]
    public DungeonRun? Raid;

    /// <summary>The day for which raids were counted.</summary>
    public long RaidDay { get; set; }
}

// Places that only one guild enters: its fort, and a raid that one member opens for all.
public sealed partial class GameServer
{
    const int FortZone = 10000,
        InstanceGuildRaid = 7;

    void RouteGuildFields()
    {
        _game.Loop.Every(1, TendFields);
        _routes.On<PACKET_REQ_ENTER_GUILD_FORT>((player, _) => EnterFort(player));
        _routes.On<PACKET_REQ_LEAVE_GUILD_FORT>((player, _) => LeaveFort(player));
        _routes.On<PACKET_REQ_OPEN_GUILD_RAID>(
            (player, request) => player.Tell(new PACKET_ACK_OPEN_GUILD_RAID { result = OpenRaid(player, request.dungeon_option.zone_id) })
        );
        _routes.On<PACKET_REQ_JOIN_GUILD_RAID>(
            (player, request) => player.Tell(new PACKET_ACK_JOIN_GUILD_RAID { result = JoinRaid(player, request.zoneid) })
        );
    }

    // ---- The fort

    void EnterFort(Player player)
    {
        // A refusal is silent: no packet tells him why he stays where he is.
        if (GuildOf(player) is not { } guild || player.Dead || player.Zone is null or { Passes: true })
            return;
        var book = BookOf(guild);
        // A new copy is made only if there is none or the old one has ended; otherwise all members
        // share the one that stands.
        if (book.Fort is not { Ended: false })
            book.Fort = Copy(FortZone, 1, $"{FortZone}_1");
        // Copy can come back with nothing, and then nobody is moved.
        if (book.Fort is not { } fort)
            return;
        // Has to come before the move, while he still stands at the place to which LeaveFort will
        // bring him back.
        KeepWayBack(player);
        MoveTo(player, fort, fort.SpawnPoint(), ENTER_REASON.ENTER_DUNGEON);
    }

    void LeaveFort(Player player)
    {
        // Does nothing outside a fort, so a request from elsewhere can't use it as a way to
        // travel.
        if (player.Zone?.Id != FortZone)
            return;
        GoBack(player, ENTER_REASON.LEAVE_DUNGEON);
    }

    void TendFields()
    {
        foreach (var guild in _game.Accounts.Guilds)
        {
            var book = BookOf(guild);
            foreach (var stranger in StrangersIn(book.Fort))
                LeaveFort(stranger);
            foreach (var stranger in StrangersIn(book.Raid?.Zone))
                LeaveRun(stranger);
            // Comes after the strangers were sent out, so a fort that held nobody else can end in
            // the same round.
            if (book.Fort is { Players.Count: 0 } empty)
            {
                EndCopy(empty);
                book.Fort = null;
            }
            if (book.Raid is { } raid && (raid.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE || raid.Zone.Ended))
                EndRaid(guild, book, raid);

            // FindAll gives a list of its own, so players can leave the zone while the loops above
            // go through it. Without a zone the list is empty.
            List<Player> StrangersIn(Zone? zone) => zone?.Players.FindAll(player => MemberOf(guild, player.Character!.Id) is null) ?? [];
        }
        // Sends out of a war whoever no longer belongs to the guild for whose team he stands, also
        // if he has no guild at all. A player whose team matches no side is left alone. The copy
        // made by ToArray lets them leave during the loop.
        foreach (var match in War.Matches)
        foreach (var player in match.Run?.Zone.Players.ToArray() ?? [])
            if (
                match.Sides.Find(side => side.Team == match.Run!.Of(player)?.Team) is { } side
                && GuildOf(player)?.guild_basic_info.guild_id != side.Guild
            )
                LeaveRun(player);
    }

    // ---- Raids

    GUILD_RAID_INFO RaidOf(GUILD_INFO guild, int zone)
    {
        // The first call on a new day sets the counts of all this guild's raids to 0, so nothing
        // has to happen at midnight. A zone without an entry gets one, so the result is never
        // null.
        var book = BookOf(guild);
        if (book.RaidDay != DayOf(Stamp))
        {
            book.RaidDay = DayOf(Stamp);
            foreach (var old in guild.guild_raid_info_list)
                old.enterance_count = 0;
        }
        if (guild.guild_raid_info_list.Find(raid => raid.zone_id == zone) is not { } info)
            guild.guild_raid_info_list.Add(info = new GUILD_RAID_INFO { zone_id = zone, enterance_count = 0 });
        return info;
    }

    /// <summary>
    /// Gives 0 or the error for the player. The raid is counted only once BeginRun has given a run,
    /// so a refusal costs the guild none of its entries for the day.
    /// </summary>
    int OpenRaid(Player player, int zone)
    {
        if (Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_REQUEST_GUILD_RAID, out var guild) is not 0 and var refusal)
            return refusal;
        // The zone must be a guild raid and have a row for difficulty 1, the only one used here,
        // and the guild may have no other raid running.
        if (
            Tables.ZoneInstanceTable.TryGetData(zone) is not { InstanceType: InstanceGuildRaid } kind
            || Tables.ZoneInstanceDifficultyTable.TryGetData(zone, 1) is not { } row
            || BookOf(guild).Raid is not null
        )
            return Errors.CannotGo;
        var info = RaidOf(guild, zone);
        if (info.enterance_count >= kind.DailyFreeEnterCount)
            return Errors.NoMoreToday;
        if (MayRaid(player, row) is not 0 and var reason)
            return reason;
        if (BeginRun(kind, row) is not { } run)
            return Errors.CannotGo;
        info.enterance_count++;
        (info.serial_number, info.char_id, info.open_time) = (_game.Accounts.NewId(), player.Character!.Id, Stamp);
        info.dungeon_status = DUNGEON_STATUS.DUNGEON_STATUS_OPEN;
        BookOf(guild).Raid = run;
        Write(guild, GUILD_LOG_TYPE.GUILD_LOG_RAID_CREATE, player.Character.Name, zone);
        EnterRun(run, player, 1);
        // Up to three of the guild's own people who are free come along on the same team, those
        // nearest to the opener's level first.
        foreach (var fellow in Fighters(guild, player.Character.Level).Take(3))
            EnterRun(run, fellow, 1);
        TellGuild(guild, new() { guild_raid_info = info });
        _game.Accounts.Save();
        return 0;
    }

    /// <summary>A raid that was broken off doesn't count.</summary>
    static void GiveBack(GUILD_RAID_INFO raid) => (raid.serial_number, raid.enterance_count) = (0, Math.Max(0, raid.enterance_count - 1));

    /// <summary>
    /// 0 means that he may go. The dead, those without a zone and those already in a run are
    /// refused before the level is looked at.
    /// </summary>
    static int MayRaid(Player player, TData_ZoneInstanceDifficulty row) =>
        player.Dead || player.Zone is null or { Run: not null } ? Errors.CannotGo
        : player.Character!.Level < row.MinEnterLevel ? Errors.WrongLevel
        : 0;

    int JoinRaid(Player player, int zone)
    {
        // Whoever was in this raid once can't join it again, even if he has left. His place is
        // free for another, though, for the count below passes over those who left.
        if (
            GuildOf(player) is not { } guild
            || BookOf(guild).Raid is not { } run
            || run.Zone.Id != zone
            || run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE
            || run.Members.Exists(member => member.Id == player.Character!.Id)
        )
            return Errors.CannotGo;
        if (run.Members.Count(static member => !member.Left) >= run.Row.MaxPlayer)
            return Errors.Full;
        if (MayRaid(player, run.Row) is not 0 and var reason)
            return reason;
        EnterRun(run, player, 1);
        return 0;
    }

    void EndRaid(GUILD_INFO guild, GuildBook book, DungeonRun raid)
    {
        // Cleared first, so that the next round of TendFields doesn't end the same raid again and
        // the guild can open another.
        book.Raid = null;
        // If the day has turned since the raid was opened, this sets the count to 0. GiveBack then
        // keeps it from falling below that.
        var info = RaidOf(guild, raid.Zone.Id);
        // It broke off if nobody saw its end though somebody wanted to.
        if (raid.Status != DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE && HeroesOf(raid).Any())
            GiveBack(info);
        (info.serial_number, info.dungeon_status) = (0, DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE);
        // A completed run isn't yet a won one: the main goal must be finished. Only then do the
        // members get their 30, those who left early among them.
        var won = raid.Main is { State: QUEST_PROGRESS_TYPE.FINISHED };
        Write(guild, GUILD_LOG_TYPE.GUILD_LOG_RAID_COMPLETE, value1: raid.Zone.Id, value2: won ? 1 : 0);
        if (won)
            foreach (var member in raid.Members)
                Contribute(guild, member.Id, 30);
        TellGuild(guild, new() { guild_raid_info = info });
        _game.Accounts.Save();
    }

    // ---- The server's people at the side of the heroes, and against them

    /// <summary>Those of a guild's own people who are free to fight, the most even first.</summary>
    List<Person> Fighters(GUILD_INFO guild, int level) =>
        [
            .. guild
                .guild_member_info_list.Select(member => Online(member.char_id))
                .OfType<Person>()
                .Where(person => person is { Dead: false, Zone.Passes: false } && PartyOf(person) is null)
                .OrderBy(person => Math.Abs(person.Self.Level - level)),
        ];

    /// <summary>Whatever stands against him in a war, and rather heroes than walls.</summary>
    Creature? NearestFoe(Person person, Zone zone) =>
        zone
            .Players.Where(other => AreFoes(person, other))
            .Concat<Creature>(zone.Monsters.Where(monster => !monster.Dead && !IsOwn(person, monster)))
            .MinBy(foe => Geometry.Flat(foe.Position, person.Position) + (foe is Monster ? 15 : 0));
}
