/*
 * Keeps a book for each guild in the realm's data, with its event log, and turns members'
 * contributions into guild experience and levels. Other features call Write and Contribute; both
 * reach the book through BookOf, which creates it on first use, and clients read the log back in
 * pages. A loop tends forts and relics and saves when something changed, while the change of day
 * resets contributions and may replace a master who has long been away.
 */
namespace Vandor.LocalServer;

/// <summary>Saved record of a guild's data that isn't part of the info for its members.</summary>
public sealed partial class GuildBook
{
    /// <summary>
    /// Oldest first: Write appends at the end and drops from the front, and the log request reads
    /// it backwards.
    /// </summary>
    public List<GuildEvent> Events { get; set; } = [];

    /// <summary>The day of the guild's last change of day.</summary>
    public long Day { get; set; }

    /// <summary>The hour up to which the output of foundry and refinery was added.</summary>
    public long Hour { get; set; }
}

public sealed class GuildEvent
{
    /// <summary>
    /// Also the paging key: a client asks for entries with a smaller id than this one.
    /// </summary>
    public long Id { get; set; }
    public GUILD_LOG_TYPE Type { get; set; }
    public long Time { get; set; }
    public string Name { get; set; } = "";
    public string Target { get; set; } = "";
    /// <summary>
    /// The meaning of both values depends on Type. A completed raid stores its zone id here and 1
    /// or 0 for won in Value2; a level increase stores the new level here.
    /// </summary>
    public long Value1 { get; set; }
    public long Value2 { get; set; }
}

public sealed partial class Realm
{
    public Dictionary<long, GuildBook> GuildBooks { get; set; } = [];
}

/// <summary>Server feature: the log of each guild, and the contributions of its members.</summary>
sealed class GuildBooks : Feature
{
    readonly GuildForts _guildForts = null!;
    readonly GuildRelics _guildRelics = null!;
    readonly Guilds _guilds = null!;
    readonly RunTime _runTime = null!;

    const int EventsPerPage = 20,
        MostEvents = 400;

    public override void Answers()
    {
        Loop.Every(1, TendGuilds);
        // An id of 0 starts at the newest entry, any other id continues with older ones. The
        // filter runs before Take, so 45 matching entries arrive as 20, 20 and 5.
        Routes.On<PACKET_REQ_GUILD_LOG>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_GUILD_LOG { guild_log_group_type = request.guild_log_group_type };
                // A player who has just left his guild may have sent the request before. That isn't an error.
                if (_guilds.GuildOf(player) is { } guild)
                    answer.guild_log_info_list.AddRange(
                        BookOf(guild)
                            .Events.AsEnumerable()
                            .Reverse()
                            .Where(entry =>
                                (request.guild_log_id == 0 || entry.Id < request.guild_log_id)
                                && (
                                    request.guild_log_group_type == GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_ALL
                                    || GroupOf(entry.Type) == request.guild_log_group_type
                                )
                            )
                            .Take(EventsPerPage)
                            .Select(InfoOf)
                    );
                player.Tell(answer);
            }
        );
    }

    public GuildBook BookOf(GUILD_INFO guild)
    {
        var books = Accounts.Realm.GuildBooks;
        // A new book starts at the current day and hour, not at 0, so that no time before its
        // creation counts as elapsed.
        if (!books.TryGetValue(guild.guild_basic_info.guild_id, out var book))
            books.Add(guild.guild_basic_info.guild_id, book = new() { Day = Stamp / OneDay, Hour = Stamp / OneHour });
        return book;
    }

    /// <summary>
    /// Changes only memory; saving is left to the caller.
    /// </summary>
    public void Write(GUILD_INFO guild, GUILD_LOG_TYPE type, string name = "", long value1 = 0, long value2 = 0, string target = "")
    {
        var events = BookOf(guild).Events;
        events.Add(
            new()
            {
                Id = Accounts.NewId(),
                Type = type,
                Time = Stamp,
                Name = name,
                Target = target,
                Value1 = value1,
                Value2 = value2,
            }
        );
        // One entry is added per call, so removing one is enough to hold the limit, which all log
        // groups share.
        if (events.Count > MostEvents)
            events.RemoveAt(0);
    }

    static GUILD_LOG_INFO InfoOf(GuildEvent entry) =>
        new()
        {
            log_id = entry.Id,
            log_group_type = GroupOf(entry.Type),
            log_type = entry.Type,
            create_time = entry.Time,
            name = entry.Name,
            target_name = entry.Target,
            value_1 = entry.Value1,
            value_2 = entry.Value2,
        };

    /// <summary>
    /// The order of the arms matters: 14, 15 and 17 are taken out before "&lt;= 19", which leaves
    /// 11 to 13, 16, 18 and 19 for activity. From 27 on, everything is warfare.
    /// </summary>
    static GUILD_LOG_GROUP_TYPE GroupOf(GUILD_LOG_TYPE type) =>
        (int)type switch
        {
            <= 3 or 25 or 26 => GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_GROW,
            (>= 4 and <= 10) or 14 or 15 or 17 => GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_MANAGEMENT,
            <= 19 => GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_ACTIVITY,
            <= 24 => GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_FUNCTIOLITY,
            _ => GUILD_LOG_GROUP_TYPE.GUILD_LOG_GROUP_GUILD_WARFARE,
        };

    /// <summary>Adds a member's contribution, which also counts as experience for the guild.</summary>
    public void Contribute(GUILD_INFO guild, long charId, double points)
    {
        if (Guilds.MemberOf(guild, charId) is not { } member || points < 1)
            return;
        // Fractions are dropped, so 2.9 points count as 2.
        var more = (int)Math.Min(points, int.MaxValue / 4);
        member.daily_contribution = Sum(member.daily_contribution, more);
        member.weekly_contribution = Sum(member.weekly_contribution, more);
        member.total_contribution = Sum(member.total_contribution, more);
        var basics = guild.guild_basic_info;
        basics.guild_exp += more;
        // One contribution can raise several levels. If the levels need 100 and then 200, 350
        // experience leaves 50 after two rises. At the last level the loop stops and experience
        // just accumulates.
        while (
            Tables.GuildLevel.TryGetData(basics.guild_level) is { RequireExp: > 0 } row
            && basics.guild_exp >= row.RequireExp
            && Tables.GuildLevel.IsValidData(basics.guild_level + 1)
        )
        {
            basics.guild_exp -= row.RequireExp;
            basics.guild_level++;
            Write(guild, GUILD_LOG_TYPE.GUILD_LOG_INCREASE_LEVEL, value1: basics.guild_level);
        }
        _guilds.TellGuild(
            guild,
            new()
            {
                guild_basic_info = basics,
                guild_member_info_list = { member },
                guild_currency_info = guild.guild_currency_info,
            }
        );

        // Adds as long, so that a full counter stays at int.MaxValue instead of turning negative.
        static int Sum(int a, int b) => (int)Math.Min((long)a + b, int.MaxValue);
    }

    public const long LongAway = 30 * OneDay;

    /// <summary>Regular updates of all guilds, such as finished buildings.</summary>
    void TendGuilds()
    {
        var changed = false;
        foreach (var guild in Accounts.Guilds.ToArray())
        {
            var book = BookOf(guild);
            // The single | runs both calls for each guild; with || a changed fort would skip the
            // relics.
            changed |= _guildForts.TendFort(guild, book) | _guildRelics.TendRelics(guild);
        }
        if (changed)
            Accounts.Save();
    }

    public override void TurnDay(GUILD_INFO guild, Turn turn)
    {
        foreach (var member in guild.guild_member_info_list)
        {
            member.daily_contribution = 0;
            // The right side is read before anything is assigned, so 70 weekly points move to last
            // week before the reset. If IsNextWeek is false, last week becomes 0 too.
            if (turn.IsNewWeek)
                (member.last_week_contribution, member.weekly_contribution) = (turn.IsNextWeek ? member.weekly_contribution : 0, 0);
        }
        _guilds.TellGuild(guild, new() { guild_member_info_list = { guild.guild_member_info_list } });
        // The heir is looked up only once the master counts as away and others remain. An heir who
        // is away as well leaves the master in place.
        if (
            Guilds.MemberOf(guild, guild.guild_basic_info.guild_master_char_id) is { } master
            && StaysAway(master)
            && _runTime.IsLongPast(master.logout_time + LongAway)
            && guild.guild_member_info_list.Count > 1
            && _guilds.HeirOf(guild) is var heir
            && !StaysAway(heir)
        )
            _guilds.Crown(guild, heir, GUILD_MASTER_DELEGATION_TYPE.GUILD_MASTER_DELEGATION_NOT_JOIN);
    }

    /// <summary>
    /// A logout time of 0 never counts as away, nor does an absence of exactly 30 days.
    /// </summary>
    public bool StaysAway(GUILD_MEMBER_INFO member) =>
        !_guilds.Known(member).online && member.logout_time > 0 && Stamp - member.logout_time > LongAway;
}
