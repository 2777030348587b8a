using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class GuildBook
{
    /// <summary>The guild's fort, while anybody is in it.</summary>
    [JsonIgnore]
    [Fleeting]
    public Zone? Fort;

    [JsonIgnore]
    [Fleeting]
    public DungeonRun? Raid;

    /// <summary>Whether anybody has gained something in the current raid. Then its entry isn't given back.</summary>
    public bool RaidIsUsed { get; set; }
}

/// <summary>Server feature: instances for a single guild. These are its fort, and raids that one member opens for all.</summary>
sealed class GuildFields : Feature
{
    readonly Copies _copies = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly GuildWars _guildWars = null!;
    readonly Guilds _guilds = null!;
    readonly Parties _parties = null!;
    readonly People _people = null!;
    readonly RunEnds _runEnds = null!;
    readonly Runs _runs = null!;
    readonly Stats _stats = null!;
    readonly Strikes _strikes = null!;
    readonly Zones _zones = null!;

    const int FortZone = 10000,
        InstanceGuildRaid = 7;

    public override void Answers()
    {
        Loop.Every(1, TendFields);
        Routes.On<PACKET_REQ_ENTER_GUILD_FORT>((player, _) => EnterFort(player));
        Routes.On<PACKET_REQ_LEAVE_GUILD_FORT>((player, _) => LeaveFort(player));
        Routes.On<PACKET_REQ_OPEN_GUILD_RAID>(
            (player, request) => player.Tell(new PACKET_ACK_OPEN_GUILD_RAID { result = OpenRaid(player, request.dungeon_option.zone_id) })
        );
        Routes.On<PACKET_REQ_JOIN_GUILD_RAID>(
            (player, request) => player.Tell(new PACKET_ACK_JOIN_GUILD_RAID { result = JoinRaid(player, request.zoneid) })
        );
    }

    // ---- The fort

    void EnterFort(Player player)
    {
        if (_guilds.GuildOf(player) is not { } guild || !player.MaySetOff || player.Zone is { Passes: true })
            return;
        var book = _guildBooks.BookOf(guild);
        if (book.Fort is not { Ended: false })
            book.Fort = _copies.Copy(FortZone, 1, $"{FortZone}_1");
        if (book.Fort is not { } fort)
            return;
        _copies.KeepWayBack(player);
        _zones.MoveTo(player, fort, fort.SpawnPoint(), ENTER_REASON.ENTER_DUNGEON);
    }

    public void LeaveFort(Player player)
    {
        if (player.Zone?.Id != FortZone)
            return;
        _copies.GoBack(player, ENTER_REASON.LEAVE_DUNGEON);
    }

    void TendFields()
    {
        foreach (var guild in Accounts.Guilds)
        {
            var book = _guildBooks.BookOf(guild);
            foreach (var stranger in StrangersIn(book.Fort))
                LeaveFort(stranger);
            foreach (var stranger in StrangersIn(book.Raid?.Zone))
                _runEnds.LeaveRun(stranger);
            if (book.Fort is { Players.Count: 0 } empty)
            {
                _copies.EndCopy(empty);
                book.Fort = null;
            }
            if (book.Raid is { } raid && (raid.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE || raid.Zone.Ended))
                EndRaid(guild, book, raid);

            List<Player> StrangersIn(Zone? zone) =>
                zone?.Players.FindAll(player => Guilds.MemberOf(guild, player.Character!.Id) is null) ?? [];
        }
        foreach (var match in _guildWars.War.Matches)
        foreach (var player in match.Run?.Zone.Players.ToArray() ?? [])
            if (
                match.Sides.Find(side => side.Team == match.Run!.Of(player)?.Team) is { } side
                && _guilds.GuildOf(player)?.guild_basic_info.guild_id != side.Guild
            )
                _runEnds.LeaveRun(player);
    }

    // ---- Raids

    public override void TurnDay(GUILD_INFO guild, Turn turn)
    {
        foreach (var raid in guild.guild_raid_info_list)
        {
            raid.enterance_count = 0;
            _guilds.TellGuild(guild, new() { guild_raid_info = raid });
        }
    }

    GUILD_RAID_INFO RaidOf(GUILD_INFO guild, int zone)
    {
        if (guild.guild_raid_info_list.Find(raid => raid.zone_id == zone) is not { } info)
            guild.guild_raid_info_list.Add(info = new GUILD_RAID_INFO { zone_id = zone, enterance_count = 0 });
        return info;
    }

    /// <summary>Id of the hardest raid for this level; 0 if there is none.</summary>
    public int RaidFor(int level) =>
        Tables
            .ZoneInstanceTable.arrayData.Where(static kind => kind.InstanceType == InstanceGuildRaid)
            .Select(kind => Tables.ZoneInstanceDifficultyTable.TryGetData(kind.ZoneID, 1))
            .Where(row => row?.Level <= level)
            .MaxBy(static row => row!.Level)
            ?.ZoneID
        ?? 0;

    int OpenRaid(Player player, int zone)
    {
        if (_guildOffice.Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_REQUEST_GUILD_RAID, out var guild) is not 0 and var refusal)
            return refusal;
        if (
            Tables.ZoneInstanceTable.TryGetData(zone) is not { InstanceType: InstanceGuildRaid } kind
            || Tables.ZoneInstanceDifficultyTable.TryGetData(zone, 1) is not { } row
            || _guildBooks.BookOf(guild).Raid is not null
        )
            return Errors.CannotGo;
        var info = RaidOf(guild, zone);
        if (info.enterance_count >= kind.DailyFreeEnterCount)
            return Errors.NoMoreToday;
        if (MayRaid(player, row) is not 0 and var reason)
            return reason;
        if (_runs.BeginRun(kind, row) is not { } run)
            return Errors.CannotGo;
        info.enterance_count++;
        (info.serial_number, info.char_id, info.open_time) = (Accounts.NewId(), player.Character!.Id, Stamp);
        info.dungeon_status = DUNGEON_STATUS.DUNGEON_STATUS_OPEN;
        (_guildBooks.BookOf(guild).Raid, _guildBooks.BookOf(guild).RaidIsUsed) = (run, false);
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_RAID_CREATE, player.Character.Name, zone);
        _runs.EnterRun(run, player, 1);
        foreach (var fellow in Fighters(guild, player).Take(3))
            _runs.EnterRun(run, fellow, 1);
        _guilds.TellGuild(guild, new() { guild_raid_info = info });
        Accounts.Save();
        return 0;
    }

    /// <summary>Ends a raid that broke off. Its entry is given back, unless somebody had already gained something.</summary>
    public static void BreakOff(GuildBook book, GUILD_RAID_INFO raid) =>
        (raid.serial_number, raid.enterance_count) = (0, Math.Max(0, raid.enterance_count - (book.RaidIsUsed ? 0 : 1)));

    static int MayRaid(Player player, TData_ZoneInstanceDifficulty row) =>
        !player.MaySetOff || player.Zone is { Run: not null } ? Errors.CannotGo
        : player.Character!.Level < row.MinEnterLevel ? Errors.WrongLevel
        : 0;

    int JoinRaid(Player player, int zone)
    {
        if (
            _guilds.GuildOf(player) is not { } guild
            || _guildBooks.BookOf(guild).Raid is not { } run
            || run.Zone.Id != zone
            || run.Status == DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE
            || run.Zone.Ended
        )
            return Errors.CannotGo;
        if (run.Members.Count(static member => !member.Left) >= run.Row.MaxPlayer)
            return Errors.Full;
        if (MayRaid(player, run.Row) is not 0 and var reason)
            return reason;
        // A member who has left may return. His old entry is replaced.
        run.Members.RemoveAll(member => member.Id == player.Character!.Id);
        _runs.EnterRun(run, player, 1);
        return 0;
    }

    void EndRaid(GUILD_INFO guild, GuildBook book, DungeonRun raid)
    {
        book.Raid = null;
        var info = RaidOf(guild, raid.Zone.Id);
        // If only bots took part, the raid counts as won, but its entry is given back so that the players have it left.
        var isFolks = raid.Members.TrueForAll(member => _people.Selves.ContainsKey(member.Id));
        // If the raid isn't completed while heroes still belong to it, it broke off.
        if (isFolks || raid.Status != DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE && _runEnds.HeroesOf(raid).Any())
            BreakOff(book, info);
        (info.serial_number, info.dungeon_status) = (0, DUNGEON_STATUS.DUNGEON_STATUS_COMPLETE);
        var won = isFolks || raid.Main is { State: QUEST_PROGRESS_TYPE.FINISHED };
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_RAID_COMPLETE, value1: raid.Zone.Id, value2: won ? 1 : 0);
        if (won)
            foreach (var member in raid.Members)
                _guildBooks.Contribute(guild, member.Id, 30);
        _guilds.TellGuild(guild, new() { guild_raid_info = info });
        Accounts.Save();
    }

    // ---- Bots in raids and guild wars

    /// <summary>A guild's bots who are online and free to fight. With a hero given, those closest to his battle power come first. Levels
    /// don't matter, as a guild has few bots online.</summary>
    public List<Person> Fighters(GUILD_INFO guild, Player? hero = null)
    {
        var free = guild.guild_member_info_list.Select(member => Online(member.char_id)).OfType<Person>().Where(IsFree);
        return [.. hero is null ? free : free.OrderBy(person => Math.Abs(PowerOf(person) - PowerOf(hero)))];

        static float PowerOf(Player player) => player.Stats[STAT_TYPE.BattlePower];
    }

    bool IsFree(Person person) => person is { Dead: false, Zone.Passes: false } && _parties.PartyOf(person) is null;

    /// <summary>Finds the guild's bot whose battle power is closest to <paramref name="power"/> and at most <paramref name="most"/>. An
    /// offline bot comes online for this run only.</summary>
    public Person? Recruit(GUILD_INFO guild, int lowestLevel, float power, float most)
    {
        var recruit = _people
            .All.FindAll(person =>
                person.Self.Level >= lowestLevel
                && Guilds.MemberOf(guild, person.Self.Id) is not null
                // A renegade who is offline was killed, and comes back to his zone by himself.
                && (person.Character is null ? !PeopleFights.IsOutlaw(person) : IsFree(person))
            )
            .Select(person => (Person: person, Power: _stats.PowerOf(person.Self)))
            .Where(one => one.Power <= most)
            .OrderBy(one => Math.Abs(one.Power - power))
            .FirstOrDefault()
            .Person;
        if (recruit is { Character: null })
        {
            _people.Come(recruit, (recruit.Row.Zone, 0));
            recruit.LeavesAfterRun = true;
        }
        return recruit;
    }

    /// <summary>All enemies that a bot can attack.</summary>
    public IEnumerable<Creature> FoesOf(Person person, Zone zone) =>
        zone
            .Players.Where(other => _strikes.AreFoes(person, other))
            .Concat<Creature>(zone.Monsters.Where(monster => !monster.Dead && !GuildBattles.IsOwn(person, monster)));

    /// <summary>The enemy that a bot attacks next: the nearest one, with a preference for heroes with little health. Buildings come before
    /// heroes farther away, as the war would otherwise never end.</summary>
    public Creature? NearestFoe(Person person, Zone zone) =>
        FoesOf(person, zone)
            .MinBy(foe =>
                Geometry.Flat(foe.Position, person.Position) + (foe is Monster { Building: not null } ? 5 : 8 * foe.Health / foe.MaxHealth)
            );
}
