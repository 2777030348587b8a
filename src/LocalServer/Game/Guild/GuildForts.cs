/*
 * Runs a guild's fort: it starts and finishes the construction and repair of buildings, and moves
 * what the foundry and the refinery produce into the treasury. Requests arrive through the
 * handlers that Answers registers, while TendFort finishes work whose time has come and lays up
 * output when a new hour has begun. A completion time of 0 means that no such work is running;
 * EndBuilding and EndRepair restore it, whether the work was paid off or waited for. Changes are
 * made on the shared GUILD_INFO first and then told to the members.
 */
using Vandor.GameData;
using Building = Vandor.Protocol.GUILD_BUILDING_TYPE;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>When the hero last collected the foundry's gold and the refinery's aether.</summary>
    public long GoldHarvested { get; set; }
    public long AetherHarvested { get; set; }
}

public sealed partial class GuildBook
{
    /// <summary>Until this time the watchtower protects the treasury in wars.</summary>
    public long SafeUntil { get; set; }
}

/// <summary>Server feature: a guild's fort. Its buildings are built, repaired and harvested there, and paid for from the guild's
/// treasury.</summary>
sealed class GuildForts : Feature
{
    readonly Belongings _belongings = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly Guilds _guilds = null!;

    public override void Answers()
    {
        // OnGuild has checked the right before the lambda runs, and it saves and replies
        // afterwards. The war check stands here and not in BeginBuilding, so another caller has to
        // make it first, as NextOf does.
        _guildOffice.OnGuild<PACKET_REQ_BUILD_GUILD_BUILDING>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_MANAGE_FORT,
            result => new PACKET_ACK_BUILD_GUILD_BUILDING { result = result },
            (player, guild, request) =>
                IsWarNear(guild) ? Errors.CannotUse
                : request.immediately ? BuildAtOnce(guild, request.guild_building_type)
                : BeginBuilding(guild, player.Character!, request.guild_building_type)
        );
        _guildOffice.OnGuild<PACKET_REQ_REPAIR_GUILD_BUILDING>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_MANAGE_FORT,
            result => new PACKET_ACK_REPAIR_GUILD_BUILDING { result = result },
            (player, guild, request) =>
            {
                if (BuildingOf(guild, request.guild_building_type) is not { repair_complete_time: > 0 } building)
                    return Errors.CannotUse;
                // The player pays for this from his own belongings, while construction is paid
                // through Spend from the treasury. So EndRepair has no new guild balance to send.
                if (!_belongings.Pay(player, 1, PriceOfHaste(building.repair_complete_time, "Guild_QuickRepair_GoldCostPerMin")))
                    return Errors.TooPoor;
                EndRepair(guild, building);
                return 0;
            }
        );
        // Harvesting needs membership but no right, so Harvest has to find the guild, save and
        // reply by itself.
        Routes.On<PACKET_REQ_HARVEST_GUILD_CURRENCY>(Harvest);
    }

    public static GUILD_BUILDING_INFO? BuildingOf(GUILD_INFO guild, Building type) =>
        guild.guild_building_info_list.Find(building => building.guild_building_type == type);

    public static int LevelOf(GUILD_INFO guild, Building type) => BuildingOf(guild, type)?.guild_building_level ?? 0;

    /// <summary>
    /// The times are compared with 0 and not with the clock, so work that is due stays busy until
    /// TendFort finishes it.
    /// </summary>
    static bool IsBusy(GUILD_BUILDING_INFO building) => building.build_complete_time > 0 || building.repair_complete_time > 0;

    /// <summary>
    /// Relies on the order of the enum: matchmaking and the states numbered after it count as war.
    /// </summary>
    public static bool IsWarNear(GUILD_INFO guild) =>
        guild.guild_warfare_info.guild_warfare_state >= GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_MATCHMAKING;

    /// <summary>Checks and pays a price in one step, so that two requests can't spend the same money.</summary>
    public static bool Spend(GUILD_INFO guild, long gold, long aether)
    {
        // Both balances are checked before either is reduced: with 100 gold and 5 aether, a price
        // of 80 and 10 takes nothing. Negative prices are refused, as subtracting them would add
        // money. Callers have to tell the members.
        var purse = guild.guild_currency_info;
        if (gold < 0 || aether < 0 || purse.guild_gold < gold || purse.guild_dark_aether < aether)
            return false;
        purse.guild_gold -= gold;
        purse.guild_dark_aether -= aether;
        return true;
    }

    /// <summary>Price for finishing something at once. A minute that has begun counts as a whole one, as in the client.</summary>
    public long PriceOfHaste(long end, string setting) => (Math.Max(0, end - Stamp) + 59) / 60 * (long)Setting(setting);

    /// <summary>Returns why a building can't be upgraded, apart from its price; 0 if it can.</summary>
    int MayBuild(GUILD_INFO guild, Building type, out TData_GuildBuilding next)
    {
        var building = BuildingOf(guild, type);
        // The row is that of the level to be reached: a missing building asks for level 1, one at
        // level 3 for level 4. It can be null when an error is returned, so callers may use it
        // only after a 0.
        var level = (building?.guild_building_level ?? 0) + 1;
        next = Tables.GuildBuildingTable.TryGetData((int)type, level)!;
        if (building is not null && IsBusy(building))
            return Errors.CannotUse;
        // No row above level 1 means that the last level has been reached; no row for level 1
        // means that this type can't be built.
        if (next is null)
            return level > 1 ? Errors.MaxLevel : Errors.CannotUse;
        var reached = next.ConditionType == 0 ? guild.guild_basic_info.guild_level : LevelOf(guild, (Building)next.ConditionType);
        return reached < next.ConditionLevel ? Errors.CannotUse : 0;
    }

    /// <summary>The cheapest building for a bots' guild to upgrade next. It builds one at a time, and never spends more than half of its
    /// treasury.</summary>
    public Building? NextOf(GUILD_INFO guild)
    {
        if (IsWarNear(guild) || guild.guild_building_info_list.Exists(IsBusy))
            return null;
        var (purse, best) = (guild.guild_currency_info, (TData_GuildBuilding?)null);
        // Both costs must fit into half of the balance, but gold alone decides which is cheapest,
        // and on a tie the earlier row stays. With 1000 gold, a cost of 500 still qualifies and
        // 501 doesn't.
        foreach (var kind in Tables.GuildBuildingMainTable.arrayData)
            if (
                MayBuild(guild, (Building)kind.GuildBuildingID, out var next) == 0
                && next.GoldCost <= purse.guild_gold / 2
                && next.DarkAetherCost <= purse.guild_dark_aether / 2
                && (best is null || next.GoldCost < best.GoldCost)
            )
                best = next;
        return (Building?)best?.BuildingType;
    }

    int BeginBuilding(GUILD_INFO guild, Character beginner, Building type)
    {
        if (MayBuild(guild, type, out var row) is not 0 and var hindrance)
            return hindrance;
        if (!Spend(guild, row.GoldCost, row.DarkAetherCost))
            return Errors.TooPoor;
        // A first construction adds the entry at level 0, so LevelOf answers 0 until EndBuilding
        // raises it to 1.
        var building = BuildingOf(guild, type);
        if (building is null)
            guild.guild_building_info_list.Add(
                building = new()
                {
                    guild_building_type = type,
                    guild_building_level = 0,
                    repair_complete_time = 0,
                }
            );
        // BuildTime is in minutes and Stamp in seconds: a BuildTime of 30 ends 1800 seconds from
        // now.
        building.build_complete_time = Stamp + row.BuildTime * 60L;
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_START_BUILD, value1: (long)type, value2: row.BuildingLevel);
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info, guild_building_info = building });
        _guildBooks.Contribute(
            guild,
            beginner.Id,
            row.BuildTime * (Tables.GuildBuildingMainTable.TryGetData((int)type)?.AddContributionPerMinute ?? 0)
        );
        return 0;
    }

    int BuildAtOnce(GUILD_INFO guild, Building type)
    {
        if (BuildingOf(guild, type) is not { build_complete_time: > 0 } building)
            return Errors.CannotUse;
        if (!Spend(guild, PriceOfHaste(building.build_complete_time, "Guild_QuickBuilding_GoldCostPerMin"), 0))
            return Errors.TooPoor;
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info });
        EndBuilding(guild, building);
        return 0;
    }

    void EndBuilding(GUILD_INFO guild, GUILD_BUILDING_INFO building)
    {
        // BuildAtOnce and TendFort both end here. Clearing the time marks the work as done; if it
        // stayed, TendFort would raise the level again on its next call.
        building.guild_building_level++;
        building.build_complete_time = 0;
        _guildBooks.Write(
            guild,
            GUILD_LOG_TYPE.GUILD_LOG_END_BUILD,
            value1: (long)building.guild_building_type,
            value2: building.guild_building_level
        );
        _guilds.TellGuild(guild, new() { guild_building_info = building });
        _guilds.TellGuild(guild, new PACKET_ACK_BADGE_GUILD_BUILDING_COMPLETE());
    }

    /// <summary>Seconds for which the watchtower protects the treasury after a lost war.</summary>
    long PeaceOf(GUILD_INFO guild) =>
        LevelOf(guild, Building.GUILD_BUILDING_GUARDIAN_TOWER) is > 0 and var level
        && Tables.GuildBuildingTable.TryGetData((int)Building.GUILD_BUILDING_GUARDIAN_TOWER, level) is { } row
            ? row.Value * 60L
            : 0;

    public void BeginPeace(GUILD_INFO guild) => _guildBooks.BookOf(guild).SafeUntil = Stamp + PeaceOf(guild);

    /// <summary>Starts the repair of a building that was damaged in a war. It finishes by itself after some time.</summary>
    public void BeginRepair(GUILD_INFO guild, GUILD_BUILDING_INFO building)
    {
        var row = Tables.GuildBuildingTable.TryGetData((int)building.guild_building_type, building.guild_building_level);
        // A repair already running keeps its end time. A construction may be running as well; the
        // two times are independent, and TendFort checks each.
        if (building.repair_complete_time > 0 || row is null)
            return;
        building.repair_complete_time = Stamp + Math.Max(1, row.RepairTime) * 60L;
        _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_START_REPAIR_BUILDING, value1: (long)building.guild_building_type);
        _guilds.TellGuild(guild, new() { guild_building_info = building });
    }

    void EndRepair(GUILD_INFO guild, GUILD_BUILDING_INFO building)
    {
        // The time is cleared before the search, or the building would find itself. The log gets
        // one entry when the last repair is done, not one for each building.
        building.repair_complete_time = 0;
        if (!guild.guild_building_info_list.Exists(other => other.repair_complete_time > 0))
            _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_END_REPAIRBUILDING, guild.guild_basic_info.guild_name);
        _guilds.TellGuild(guild, new() { guild_building_info = building });
    }

    /// <summary>Moves a building's whole output to the treasury. The player who collects it gets some coins.</summary>
    void Harvest(Player player, PACKET_REQ_HARVEST_GUILD_CURRENCY request)
    {
        var (character, type) = (player.Character!, request.guild_building_type);
        var gold = type == Building.GUILD_BUILDING_GOLD_FOUNDRY;
        var guild = _guilds.GuildOf(player);
        var building = guild is null ? null : BuildingOf(guild, type);
        // The cases are tried in order, so a missing guild is reported first. The day's wait is
        // kept for each hero and currency: after collecting gold he can still collect aether at
        // once.
        var error =
            guild is null ? Errors.NoGuild
            : !gold && type != Building.GUILD_BUILDING_AETHER_REFINERY
            || building is not { guild_building_level: > 0 }
            || IsBusy(building)
            || Stamp - (gold ? character.GoldHarvested : character.AetherHarvested) < OneDay
                ? Errors.CannotUse
            : 0;
        var answer = new PACKET_ACK_HARVEST_GUILD_CURRENCY { result = error };
        if (error == 0)
        {
            var purse = guild!.guild_currency_info;
            if (gold)
            {
                // The right side of the assignment is evaluated first, so the stock is read before
                // it's cleared: 500 and 70 become 570 and 0.
                character.GoldHarvested = Stamp;
                (purse.guild_gold, purse.guild_gold_harvest_amount) = (purse.guild_gold + purse.guild_gold_harvest_amount, 0);
            }
            else
            {
                character.AetherHarvested = Stamp;
                (purse.guild_dark_aether, purse.guild_aether_harvest_amount) = (
                    purse.guild_dark_aether + purse.guild_aether_harvest_amount,
                    0
                );
            }
            var coins = Tables.GuildBuildingTable.TryGetData((int)type, building!.guild_building_level)?.Value2 ?? 0;
            player.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = HarvestsOf(character) });
            _belongings.Give(player, [(GuildCoin, coins)]);
            Accounts.Save();
            _guilds.TellGuild(guild, new() { guild_currency_info = purse });
            answer.item_amount = new() { item_id = GuildCoin, amount = coins };
        }
        player.Tell(answer);
    }

    static CHAR_SPECIFIC_INFO HarvestsOf(Character character) =>
        new() { last_guild_gold_harvest_time = character.GoldHarvested, last_guild_aether_harvest_time = character.AetherHarvested };

    public override void ClockSetBack(Character hero)
    {
        // A harvest time in the future would make the hero wait for longer than a day. Heroes
        // without one are left alone and get no message.
        if (Math.Max(hero.GoldHarvested, hero.AetherHarvested) <= Stamp)
            return;
        (hero.GoldHarvested, hero.AetherHarvested) = (NoLater(hero.GoldHarvested), NoLater(hero.AetherHarvested));
        Online(hero.Id)?.Tell(new PACKET_ACK_CHAR_SPECIFIC { specific_info = HarvestsOf(hero) });
    }

    public override void ClockSetBack()
    {
        foreach (var guild in Accounts.Guilds)
            _guildBooks.BookOf(guild).SafeUntil = NoLater(_guildBooks.BookOf(guild).SafeUntil, PeaceOf(guild));
        foreach (var guild in Accounts.Guilds)
        foreach (var building in guild.guild_building_info_list)
        {
            // A construction is timed by the row of the level it leads to and a repair by that of
            // the present level, the same rows that BeginBuilding and BeginRepair use.
            TData_GuildBuilding? RowOf(int level) => Tables.GuildBuildingTable.TryGetData((int)building.guild_building_type, level);
            var before = (building.build_complete_time, building.repair_complete_time);
            var now = (
                NoLater(building.build_complete_time, (RowOf(building.guild_building_level + 1)?.BuildTime ?? 0) * 60L),
                NoLater(building.repair_complete_time, (RowOf(building.guild_building_level)?.RepairTime ?? 0) * 60L)
            );
            if (now == before)
                continue;
            (building.build_complete_time, building.repair_complete_time) = now;
            _guilds.TellGuild(guild, new() { guild_building_info = building });
        }
    }

    /// <summary>
    /// Returns true if work was finished or a new hour was counted. Due work is finished first, so
    /// a building completed in this call already produces at its new level when the output is laid
    /// up below.
    /// </summary>
    public bool TendFort(GUILD_INFO guild, GuildBook book)
    {
        var changed = false;
        foreach (var building in guild.guild_building_info_list)
        {
            if (building.build_complete_time > 0 && building.build_complete_time <= Stamp)
            {
                EndBuilding(guild, building);
                changed = true;
            }
            if (building.repair_complete_time > 0 && building.repair_complete_time <= Stamp)
            {
                EndRepair(guild, building);
                changed = true;
            }
        }
        if (Stamp / OneHour == book.Hour)
            return changed;
        // A clock that was set back gives a negative difference, which becomes 0 hours. A long
        // absence counts as 24 hours, the most that can be stored.
        var hours = Math.Clamp(Stamp / OneHour - book.Hour, 0, 24);
        book.Hour = Stamp / OneHour;
        var purse = guild.guild_currency_info;
        // With a Value of 100 the limit is 2400: a stock of 2300 and 3 hours give min(2600, 2400)
        // = 2400. The outer Math.Max keeps a stock already above the limit, so 3000 stays 3000.
        purse.guild_gold_harvest_amount = Laid(Building.GUILD_BUILDING_GOLD_FOUNDRY, purse.guild_gold_harvest_amount);
        purse.guild_aether_harvest_amount = Laid(Building.GUILD_BUILDING_AETHER_REFINERY, purse.guild_aether_harvest_amount);
        _guilds.TellGuild(guild, new() { guild_currency_info = purse });
        return true;

        // A building stores the output of one day at most, and produces nothing while it is built or repaired.
        long Laid(Building type, long lies) =>
            BuildingOf(guild, type) is { guild_building_level: > 0 } building
            && !IsBusy(building)
            && Tables.GuildBuildingTable.TryGetData((int)type, building.guild_building_level) is { } row
                ? Math.Max(lies, Math.Min(lies + row.Value * hours, row.Value * 24L))
                : lies;
    }
}
