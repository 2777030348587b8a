using Vandor.GameData;
using Decision = Vandor.Protocol.GUILD_WARFARE_APPLICATION_TYPE;
using Stage = Vandor.Protocol.GUILD_WARFARE_STATE_TYPE;

namespace Vandor.LocalServer;

/// <summary>Saved record of the current guild war. There is one every hour, and each guild decides whether to take part.</summary>
public sealed class GuildWar
{
    public long Id { get; set; }
    public GUILD_WARFARE_STATE_TYPE Stage { get; set; }
    public long Starts { get; set; }
    public List<GuildMatch> Matches { get; set; } = [];
}

/// <summary>A match between two guilds. The second side is missing if there was no enemy left.</summary>
public sealed partial class GuildMatch
{
    public long Id { get; set; }
    public List<GuildSide> Sides { get; set; } = [];
    public bool Over { get; set; }

    public GuildSide? Foe(GuildSide side) => Sides.Find(other => other != side);
}

public sealed class GuildSide
{
    public long Guild { get; set; }
    public int Team { get; set; }
    public List<WarBuilding> Buildings { get; set; } = [];
    public List<Warrior> Warriors { get; set; } = [];

    /// <summary>Whether the watchtower protected the guild's treasury when this war began.</summary>
    public bool IsSafe { get; set; }

    /// <summary>Gold and aether that the guild has won or lost, once the match is over.</summary>
    public long Gold { get; set; }
    public long Aether { get; set; }
    public long BonusGold { get; set; }
    public long BonusAether { get; set; }

    public int Standing => Buildings.Count(building => building.Health > 0);
    public int Score => Warriors.Sum(warrior => warrior.Score);
}

public sealed class WarBuilding
{
    public GUILD_BUILDING_TYPE Type { get; set; }
    public int Level { get; set; }
    public float Health { get; set; }
}

public sealed class Warrior
{
    public long Id { get; set; }
    public string Name { get; set; } = "";
    public int Class { get; set; }
    public int Level { get; set; }
    public int Kills { get; set; }
    public int InARow { get; set; }
    public int Deaths { get; set; }
    public int Score { get; set; }
    public List<int> Destroyed { get; set; } = [];

    /// <summary>Contribution of the member to his guild, from damage to the enemy's buildings.</summary>
    public double Contribution { get; set; }

    /// <summary>Whether the member left the battle before its end.</summary>
    public bool Left { get; set; }

    /// <summary>Whether the member has won and hasn't chosen his buff yet.</summary>
    public bool MayChoose { get; set; }
}

public sealed partial class Realm
{
    public GuildWar GuildWar { get; set; } = new();
}

/// <summary>Server feature: the cycle of guild wars: applications, pairing of guilds, battle, result (<see cref="GuildWarEnds"/>), and
/// applications again.</summary>
sealed class GuildWars : Feature
{
    readonly Belongings _belongings = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildFolk _guildFolk = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly GuildWarEnds _guildWarEnds = null!;
    readonly Guilds _guilds = null!;

    public const int VictoryBuff = 1,
        TowerBuff = 2,
        MostTowerBuffs = 3;
    const long TimeToApply = 5 * 60;

    public GuildWar War => Accounts.Realm.GuildWar;

    long MinutesOf(string setting) => (long)Setting(setting) * 60;

    long WaitingTime => MinutesOf("GuildWar_Maching_Waiting_TimeMinutes");
    public long WarTime => MinutesOf("GuildWar_Upkeep_TimeMinutes");
    long ResultTime => MinutesOf("GuildWar_Result_Delay_TimeMinutes");

    public override void Answers()
    {
        Loop.Every(1, TendWar);
        Routes.On<PACKET_REQ_APPLICATION_GUILD_WARFARE>(Decide);
        Routes.On<PACKET_REQ_GROW_GUILD_SUPPORT>(Grow);
        Routes.On<PACKET_REQ_GUILD_WARFARE_CONDITION>((player, _) => TellSides(player));
    }

    // ---- The cycle

    long _tendedAt;

    void TendWar()
    {
        var (war, wasOff) = (War, Stamp > _tendedAt + OneMinute);
        _tendedAt = Stamp;
        var isMissed = wasOff && war.Stage < Stage.GUILD_WARFARE_STATE_PLAY_END && Stamp >= war.Starts + WarTime;
        // Nobody could take part in a war that ended while the server was off, so the cycle starts again. It also does after a long time without
        // an update.
        if (war.Stage == 0 || isMissed || Stamp > war.Starts + WarTime + ResultTime + OneHour)
        {
            // Matches in which members have fought end with their current state.
            foreach (var match in war.Matches)
                if (match.Sides.Exists(static side => side.Warriors.Count > 0))
                    _guildWarEnds.EndMatch(match);
            // If the war didn't come to its end, guilds without a result get back what they paid for buffs.
            if (war.Stage < Stage.GUILD_WARFARE_STATE_PLAY_END)
                foreach (var guild in Accounts.Guilds)
                    if (FightOf(guild) is not { Match.Over: true })
                        GiveBackSupport(guild);
            foreach (var match in war.Matches)
                match.Over = true;
            OpenApplications();
            return;
        }
        // If the clock was set back, the next stage would start much too late.
        var latest = war.Stage is Stage.GUILD_WARFARE_STATE_APPLICATION or Stage.GUILD_WARFARE_STATE_MATCHMAKING ? NextWar() : Stamp;
        if (war.Starts > latest)
        {
            war.Starts = latest;
            Enter(war.Stage);
        }
        switch (war.Stage)
        {
            case Stage.GUILD_WARFARE_STATE_APPLICATION when Stamp >= war.Starts - WaitingTime:
                CloseApplications();
                break;
            case Stage.GUILD_WARFARE_STATE_MATCHMAKING when Stamp >= war.Starts:
                BeginWar();
                break;
            case Stage.GUILD_WARFARE_STATE_PLAY when Stamp >= war.Starts + WarTime:
                foreach (var match in war.Matches.FindAll(static match => !match.Over))
                    _guildWarEnds.EndMatch(match);
                Enter(Stage.GUILD_WARFARE_STATE_REWARD_PROCESSING);
                break;
            case Stage.GUILD_WARFARE_STATE_PLAY_END
            or Stage.GUILD_WARFARE_STATE_REWARD_PROCESSING when Stamp >= war.Starts + WarTime + ResultTime:
                OpenApplications();
                break;
        }
    }

    /// <summary>Starts the next stage now. For tests.</summary>
    public void HurryWar()
    {
        War.Starts = War.Stage switch
        {
            Stage.GUILD_WARFARE_STATE_APPLICATION => Stamp + WaitingTime,
            Stage.GUILD_WARFARE_STATE_MATCHMAKING => Stamp,
            Stage.GUILD_WARFARE_STATE_PLAY => Stamp - WarTime,
            _ => Stamp - WarTime - ResultTime,
        };
        TendWar();
    }

    /// <summary>The next war's time: half past the hour, if at least a few minutes are left to apply.</summary>
    long NextWar() => (Stamp + WaitingTime + TimeToApply + OneHour / 2) / OneHour * OneHour + OneHour / 2;

    void OpenApplications()
    {
        var war = War;
        foreach (var side in war.Matches.SelectMany(static match => match.Sides))
        foreach (var warrior in side.Warriors)
            if (warrior.MayChoose)
                _guildWarEnds.Bless(side, warrior.Id);
        war.Id++;
        war.Matches.Clear();
        war.Starts = NextWar();
        foreach (var guild in Accounts.Guilds)
        {
            var record = guild.guild_warfare_info;
            (record.guild_warfare_application_type, record.guild_warfare_application_player_name) = (
                Decision.GUILD_WARFARE_APPLICATION_NONE,
                ""
            );
            record.reserved_guild_buff_group_list.Clear();
            TellReserved(guild);
        }
        Enter(Stage.GUILD_WARFARE_STATE_APPLICATION);
    }

    void CloseApplications()
    {
        // Guilds that haven't decided by now don't take part.
        foreach (var guild in Accounts.Guilds)
            if (guild.guild_warfare_info.guild_warfare_application_type == Decision.GUILD_WARFARE_APPLICATION_NONE)
                guild.guild_warfare_info.guild_warfare_application_type = Decision.GUILD_WARFARE_APPLICATION_NOTHING;
        Enter(Stage.GUILD_WARFARE_STATE_MATCHMAKING);
    }

    void BeginWar()
    {
        // Guilds are paired in the order of their levels.
        var armies = Accounts
            .Guilds.OrderByDescending(guild => guild.guild_basic_info.guild_level)
            .ThenByDescending(guild => guild.guild_basic_info.guild_exp)
            .Where(guild => guild.guild_warfare_info.guild_warfare_application_type == Decision.GUILD_WARFARE_APPLICATION_TRUE)
            .Select(SideOf)
            .ToList();
        // With an odd number of guilds, the one without an enemy should have no players. That is a victory for the guild with the fewest.
        // Otherwise the same guild would always win, and lead the ranking without a fight.
        if (armies.Count % 2 == 1 && armies.Where(army => !_guildFolk.HasHeroes(army)).MinBy(WinsOf) is { } idle)
        {
            armies.Remove(idle);
            armies.Add(idle);
        }
        foreach (var pair in armies.Chunk(2))
        {
            var match = new GuildMatch { Id = Accounts.NewId(), Sides = [.. pair] };
            for (var i = 0; i < pair.Length; i++)
                pair[i].Team = i + 1;
            War.Matches.Add(match);
            if (pair.Length == 1)
                _guildWarEnds.WinByDefault(match);
        }
        Enter(Stage.GUILD_WARFARE_STATE_PLAY);
    }

    int WinsOf(GuildSide side) => _guilds.GuildBy(side.Guild)?.guild_warfare_info.win_count ?? 0;

    GuildSide SideOf(GUILD_INFO guild) =>
        new()
        {
            Guild = guild.guild_basic_info.guild_id,
            IsSafe = _guildBooks.BookOf(guild).SafeUntil > War.Starts,
            Buildings =
            [
                .. guild
                    .guild_building_info_list.Where(building => building.guild_building_level > 0)
                    .Select(building => new WarBuilding
                    {
                        Type = building.guild_building_type,
                        Level = building.guild_building_level,
                        Health = HealthOf(building.guild_building_type, building.guild_building_level),
                    }),
            ],
        };

    public float HealthOf(GUILD_BUILDING_TYPE type, int level) => MonsterOf(type, level)?.MaxHP ?? 0;

    public TData_EntityMonster? MonsterOf(GUILD_BUILDING_TYPE type, int level) =>
        Tables.GuildBuildingLevelTable.TryGetData((int)type, level) is { } row ? Tables.EntityMonsterTable.TryGetData(row.EntityID) : null;

    /// <summary>Starts a stage for all guilds.</summary>
    void Enter(Stage stage)
    {
        War.Stage = stage;
        foreach (var guild in Accounts.Guilds)
        {
            JoinCycle(guild);
            _guilds.TellGuild(guild, new() { guild_warfare_info = guild.guild_warfare_info });
        }
        Accounts.Save();
    }

    /// <summary>Sets a guild's war info to the current stage. If its own match is already decided, it shows the result before the
    /// others.</summary>
    public void JoinCycle(GUILD_INFO guild)
    {
        var record = guild.guild_warfare_info;
        var isDecided = War.Stage == Stage.GUILD_WARFARE_STATE_PLAY && FightOf(guild) is { Match: { Over: true, Sides.Count: 2 } };
        (record.guild_warfare_state, record.guild_warfare_id, record.guild_warfare_start_time) = (
            isDecided ? Stage.GUILD_WARFARE_STATE_PLAY_END : War.Stage,
            War.Id,
            War.Starts
        );
        // Fields that were never set aren't sent, and the client would keep their old values.
        record.guild_warfare_application_typeSpecified = record.win_countSpecified = record.lose_countSpecified = true;
        record.guild_warfare_complete_idSpecified = record.guild_warfare_complete_typeSpecified = true;
    }

    public (GuildMatch Match, GuildSide Side)? FightOf(GUILD_INFO guild)
    {
        foreach (var match in War.Matches)
            if (match.Sides.Find(side => side.Guild == guild.guild_basic_info.guild_id) is { } side)
                return (match, side);
        return null;
    }

    // ---- Applying

    void Decide(Player player, PACKET_REQ_APPLICATION_GUILD_WARFARE request)
    {
        var error = Apply(player, request, out var guild);
        var answer = new PACKET_ACK_APPLICATION_GUILD_WARFARE
        {
            result = error,
            guild_warfare_application_type = request.guild_warfare_application_type,
        };
        answer.buff_group_id_list.AddRange(request.buff_group_id_list);
        player.Tell(answer);
        if (error != 0)
            return;
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info, guild_warfare_info = guild.guild_warfare_info });
        TellReserved(guild);
    }

    /// <summary>Records whether the guild takes part and reserves its buffs. Returns an error if it may not.</summary>
    int Apply(Player player, PACKET_REQ_APPLICATION_GUILD_WARFARE request, out GUILD_INFO guild)
    {
        var error = _guildOffice.Holding(player, Right.GUILD_MEMBER_GRADE_AUTHORIZE_APPLICATION_GUILD_WARFARE, out guild);
        if (error != 0)
            return error;
        var wanted = new List<GUILD_SUPPORT_INFO>();
        foreach (var id in request.buff_group_id_list.Distinct())
            if (guild.guild_support_info_list.Find(buff => buff.buff_id == id) is { } buff && KindOf(buff) == TowerBuff)
                wanted.Add(buff);
            else
                return Errors.CannotUse;
        if (War.Stage != Stage.GUILD_WARFARE_STATE_APPLICATION)
            return Errors.ApplicationsClosed;
        var most = request.guild_warfare_application_type switch
        {
            Decision.GUILD_WARFARE_APPLICATION_TRUE => MostTowerBuffs,
            Decision.GUILD_WARFARE_APPLICATION_FALSE => 0,
            _ => -1,
        };
        if (wanted.Count > most)
            return Errors.CannotUse;
        var record = guild.guild_warfare_info;
        // The price of the buffs that were reserved before is given back.
        if (!Spend(guild, wanted.Sum(PriceOf) - record.reserved_guild_buff_group_list.Sum(PriceOf)))
            return Errors.TooPoor;
        record.reserved_guild_buff_group_list.Clear();
        // Copied with their current level: buffs may grow until the war, but are given back at the price that was paid.
        record.reserved_guild_buff_group_list.AddRange(
            wanted.Select(buff => new GUILD_SUPPORT_INFO
            {
                buff_id = buff.buff_id,
                exp = buff.exp,
                level = buff.level,
            })
        );
        (record.guild_warfare_application_type, record.guild_warfare_application_player_name) = (
            request.guild_warfare_application_type,
            player.Character!.Name
        );
        Accounts.Save();
        return 0;
    }

    /// <summary>Takes gold from the treasury. A negative amount is given back.</summary>
    static bool Spend(GUILD_INFO guild, long gold)
    {
        if (guild.guild_currency_info.guild_gold < gold)
            return false;
        guild.guild_currency_info.guild_gold -= gold;
        return true;
    }

    /// <summary>Gives back the price of reserved buffs for a war that nobody fought.</summary>
    public void GiveBackSupport(GUILD_INFO guild)
    {
        Spend(guild, -guild.guild_warfare_info.reserved_guild_buff_group_list.Sum(PriceOf));
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info });
    }

    public int KindOf(GUILD_SUPPORT_INFO buff) => Tables.GuildBuffGroupTable.TryGetData(buff.buff_id)?.BuffType ?? 0;

    long PriceOf(GUILD_SUPPORT_INFO buff) => Tables.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level)?.UseNumberCast ?? 0;

    void TellReserved(GUILD_INFO guild) =>
        _guilds.TellGuild(
            guild,
            new PACKET_NTF_RESERVED_GUILD_SUPPORT
            {
                reserved_guild_buff_group_list = { guild.guild_warfare_info.reserved_guild_buff_group_list },
            }
        );

    // ---- Buffs that grow

    void Grow(Player player, PACKET_REQ_GROW_GUILD_SUPPORT request)
    {
        var guild = _guilds.GuildOf(player);
        var buff = guild?.guild_support_info_list.Find(held => held.buff_id == request.buff_group_id);
        var row = buff is null ? null : Tables.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level);
        var error =
            guild is null ? Errors.NoGuild
            : buff is null || row is null || request.add_exp < 1 ? Errors.CannotUse
            : request.add_exp > RoomToGrow(buff) ? Errors.MaxLevel
            : !_belongings.Pay(player, row.UseItemIdPerExp, request.add_exp * row.UseNumberPerExp) ? Errors.TooPoor
            : 0;
        if (error == 0)
        {
            buff!.exp += request.add_exp;
            while (
                Tables.GuildBuffGroupLevelTable.TryGetData(buff.buff_id, buff.level + 1) is { LevelUpExp: > 0 } next
                && buff.exp >= next.LevelUpExp
            )
            {
                buff.exp -= next.LevelUpExp;
                buff.level++;
            }
            _guilds.TellGuild(guild!, new() { guild_support_info_list = { buff } });
            _guildBooks.Contribute(guild!, player.Character!.Id, request.add_exp * (double)row!.UpgradeContributionPerExp);
            Accounts.Save();
        }
        player.Tell(
            new PACKET_ACK_GROW_GUILD_SUPPORT
            {
                result = error,
                buff_group_id = request.buff_group_id,
                add_exp = request.add_exp,
            }
        );
    }

    long RoomToGrow(GUILD_SUPPORT_INFO buff) =>
        (Tables.GuildBuffGroupLevelTable.TryGetDataListById(buff.buff_id) ?? [])
            .Where(row => row.BuffLevel > buff.level)
            .Sum(row => (long)row.LevelUpExp) - buff.exp;

    // ---- Information about both sides

    void TellSides(Player player)
    {
        var answer = new PACKET_ACK_GUILD_WARFARE_CONDITION();
        if (_guilds.GuildOf(player) is not { } guild)
            answer.result = Errors.NoGuild;
        else
        {
            var fight = FightOf(guild);
            var side = fight?.Side ?? SideOf(guild);
            var foe = fight?.Match.Foe(side);
            answer.win_by_default = fight is { Match.Sides.Count: 1 };
            answer.my_guild_warfare_condition_info = ConditionOf(guild, side, foe, fight?.Match.Over ?? false);
            if (foe is not null && _guilds.GuildBy(foe.Guild) is { } enemy)
                answer.target_guild_warfare_condition_info = ConditionOf(enemy, foe, side, fight!.Value.Match.Over);
        }
        player.Tell(answer);
    }

    /// <summary>A side's info for the client. During the war it has the possible wins and losses, afterwards the actual ones.</summary>
    GUILD_WARFARE_CONDITION_INFO ConditionOf(GUILD_INFO guild, GuildSide side, GuildSide? foe, bool over)
    {
        var info = new GUILD_WARFARE_CONDITION_INFO
        {
            guild_basic_info = guild.guild_basic_info,
            guild_mark_info = guild.guild_mark_info,
            // From these amounts the client calculates what can be plundered.
            guild_currency_info = side.IsSafe
                ? new()
                {
                    guild_gold = 0,
                    guild_dark_aether = 0,
                    guild_gold_harvest_amount = 0,
                    guild_aether_harvest_amount = 0,
                }
                : guild.guild_currency_info,
            win_count = guild.guild_warfare_info.win_count,
            lose_count = guild.guild_warfare_info.lose_count,
            join_guild_member_count = side.Warriors.Count,
            score = side.Score,
        };
        info.guild_buff_group_list.AddRange(guild.guild_warfare_info.reserved_guild_buff_group_list);
        foreach (var building in side.Buildings)
            info.guild_building_info_list.Add(
                new()
                {
                    guild_building_type = building.Type,
                    guild_building_level = building.Level,
                    stat_info_list = { Stats.InfoOf(STAT_TYPE.HP, building.Health) },
                }
            );
        if (over)
        {
            (info.reward_gold, info.reward_dark_aether) = (Math.Max(0, side.Gold), Math.Max(0, side.Aether));
            (info.perfect_kill_reward_gold, info.perfect_kill_reward_dark_aether) = (side.BonusGold, side.BonusAether);
            (info.lose_gold, info.lose_dark_aether) = (Math.Max(0, -side.Gold), Math.Max(0, -side.Aether));
            return info;
        }
        (info.lose_gold, info.lose_dark_aether) = WorthOf(side);
        if (foe is not null && _guilds.GuildBy(foe.Guild) is { } enemy)
        {
            (info.reward_gold, info.reward_dark_aether) = WorthOf(foe);
            (info.perfect_kill_reward_gold, info.perfect_kill_reward_dark_aether) = PlunderOf(enemy, foe);
        }
        return info;
    }

    public (long Gold, long Aether) WorthOf(GuildSide side)
    {
        if (side.IsSafe)
            return default;
        var rows = side
            .Buildings.Select(building => Tables.GuildBuildingLevelTable.TryGetData((int)building.Type, building.Level))
            .ToList();
        return (rows.Sum(row => row?.GuildWarGuildGoldBasicReward ?? 0L), rows.Sum(row => row?.GuildWarDarkAetherBasicReward ?? 0L));
    }

    /// <summary>The part of a guild's treasury that can be lost. The bank protects the rest. Like the client, this counts a guild without a
    /// bank as one with a bank of the first level.</summary>
    public (long Gold, long Aether) OpenOf(GUILD_INFO guild)
    {
        var bank = Tables.GuildBuildingLevelTable.TryGetData(
            (int)GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK,
            Math.Max(1, GuildForts.LevelOf(guild, GUILD_BUILDING_TYPE.GUILD_BUILDING_BANK))
        );
        var purse = guild.guild_currency_info;
        return (Math.Max(0, purse.guild_gold - (bank?.Value ?? 0)), Math.Max(0, purse.guild_dark_aether - (bank?.Value2 ?? 0)));
    }

    /// <summary>The bonus for destroying all buildings: each has its share of the unprotected treasury and of the output that wasn't
    /// collected.</summary>
    public (long Gold, long Aether) PlunderOf(GUILD_INFO guild, GuildSide side)
    {
        if (side.IsSafe)
            return default;
        var (open, purse) = (OpenOf(guild), guild.guild_currency_info);
        var (gold, aether) = (0L, 0L);
        foreach (var building in side.Buildings)
            if (Tables.GuildBuildingMainTable.TryGetData((int)building.Type) is { } row)
            {
                gold += (long)MathF.Ceiling(row.GuildGoldPillageRate * (purse.guild_gold_harvest_amount + open.Gold));
                aether += (long)MathF.Ceiling(row.DarkAetherPillageRate * (purse.guild_aether_harvest_amount + open.Aether));
            }
        return (gold, aether);
    }
}
