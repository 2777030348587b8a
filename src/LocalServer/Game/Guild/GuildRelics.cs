/*
 * Guild relics are made and raised for the guild's gold and dark aether, and a member buys a
 * blessing with guild coins. BeginRelic charges the treasury and sets build_complete_time;
 * TendRelics, once that time is reached, or CraftAtOnce, for a price, hands the relic to EndRelic,
 * which raises its level. A relic has level 0 during its first making, and a remove_time of 0
 * means that it doesn't expire. TendRelics moves an expired relic from the guild's list to
 * EndedRelics, and BringBack can restore it after the clock is set back.
 */
using Vandor.GameData;

namespace Vandor.LocalServer;

public sealed partial class Character
{
    /// <summary>When the hero last bought the blessing of each guild relic.</summary>
    public Dictionary<int, long> Blessings { get; set; } = [];
}

public sealed partial class GuildBook
{
    /// <summary>Expired relics, kept until it is certain that the clock was right.</summary>
    public List<EndedRelic> EndedRelics { get; set; } = [];
}

/// <summary>
/// Ended is the remove_time the relic had, not the moment its expiry was noticed, so comparing it
/// with Stamp shows whether it expired too early.
/// </summary>
public readonly record struct EndedRelic(int Id, int Level, long Ended);

/// <summary>Server feature: guild relics, which are made in the guild's workshop. Each member can buy their blessings.</summary>
sealed class GuildRelics : Feature
{
    readonly Belongings _belongings = null!;
    readonly Buffs _buffs = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly GuildForts _guildForts = null!;
    readonly GuildOffice _guildOffice = null!;
    readonly Guilds _guilds = null!;
    readonly RunTime _runTime = null!;

    const int Basic = 1,
        Special = 2;

    public override void Answers()
    {
        // An immediate request doesn't start a relic: CraftAtOnce only finishes one that is
        // already in the making.
        _guildOffice.OnGuild<PACKET_REQ_CRAFT_GUILD_HALIDOM>(
            Right.GUILD_MEMBER_GRADE_AUTHORIZE_CRAFT_HALIDOM,
            result => new PACKET_ACK_CRAFT_GUILD_HALIDOM { result = result },
            (player, guild, request) =>
                request.immediately
                    ? CraftAtOnce(guild, request.guild_halidom_id)
                    : BeginRelic(guild, player.Character!, request.guild_halidom_id)
        );
        Routes.On<PACKET_REQ_BUY_GUILD_HALIDOM_BUFF>(
            (player, request) =>
            {
                var (character, id) = (player.Character!, request.guild_halidom_id);
                var guild = _guilds.GuildOf(player);
                // A relic in its first making has level 0 and gives no row, so no blessing. One
                // that is being raised still sells the blessing of its present level.
                var row =
                    guild is not null && RelicOf(guild, id) is { guild_halidom_level: > 0 } relic
                        ? Tables.GuildHalidom.TryGetData(id, relic.guild_halidom_level)
                        : null;
                // The order matters: Pay comes last, so a refused request costs nothing. With a
                // cooldown of 600 and a purchase at 1000, buying works again from 1600.
                var error =
                    guild is null ? Errors.NoGuild
                    : row is null
                    || player.Dead
                    || Stamp - character.Blessings.GetValueOrDefault(id) < (long)Setting("Guild_Halidom_CooldownTime")
                        ? Errors.CannotUse
                    : !_belongings.Pay(player, GuildCoin, row.GuildCoinCost) ? Errors.TooPoor
                    : 0;
                var answer = new PACKET_ACK_BUY_GUILD_HALIDOM_BUFF { result = error };
                if (error == 0)
                {
                    character.Blessings[id] = Stamp;
                    var levels = Tables.GuildHalidom.TryGetDataListById(id)!.Select(static level => level.StatusEffectID);
                    _buffs.AddBuff(character, row!.StatusEffectID, levels);
                    Accounts.Save();
                    answer.last_buy_time_guild_halidom_buff = new() { halidom_id = id, last_time = Stamp };
                }
                player.Tell(answer);
            }
        );
    }

    static GUILD_HALIDOM_INFO? RelicOf(GUILD_INFO guild, int id) =>
        guild.guild_halidom_info_list.Find(relic => relic.guild_halidom_id == id);

    /// <summary>
    /// Reads the type from the row of level 1, whatever level the relic has. An unknown id counts
    /// as not special.
    /// </summary>
    bool IsSpecial(int relic) => Tables.GuildHalidom.TryGetData(relic, 1)?.HalidomType == Special;

    /// <summary>The cheapest relic for a bots' guild to make or raise next; 0 if there is none. It makes one at a time, and never spends
    /// more than half of its treasury. Special relics don't last, so it saves their price for buildings.</summary>
    public int NextOf(GUILD_INFO guild)
    {
        // This limit of one at a time holds only here; BeginRelic just refuses a relic that is
        // itself in the making.
        if (guild.guild_halidom_info_list.Exists(static relic => relic.build_complete_time > 0))
            return 0;
        var purse = guild.guild_currency_info;
        // Only the row just above the present level fits: level 1 for a missing relic, level 3 for
        // one at level 2. Dark aether can rule a row out, but gold alone decides which is
        // cheapest.
        return Tables
                .GuildHalidom.arrayData.Where(row =>
                    row.HalidomType == Basic
                    && row.HalidomLevel == (RelicOf(guild, row.HalidomID)?.guild_halidom_level ?? 0) + 1
                    && MayMake(guild, row)
                    && row.GoldCost <= purse.guild_gold / 2
                    && row.DarkAetherCost <= purse.guild_dark_aether / 2
                )
                .MinBy(static row => row.GoldCost)
                ?.HalidomID
            ?? 0;
    }

    /// <summary>
    /// A basic relic needs a workshop of level 1 even if its row asks for 0. A special one needs
    /// another relic that is finished at least once and has reached the row's level.
    /// </summary>
    static bool MayMake(GUILD_INFO guild, TData_GuildHalidom row) =>
        row.HalidomType switch
        {
            Basic => GuildForts.LevelOf(guild, GUILD_BUILDING_TYPE.GUILD_BUILDING_WORK_SHOP) >= Math.Max(1, row.WorkshopLevel),
            Special => RelicOf(guild, row.ConditionHalidomID) is { guild_halidom_level: > 0 } plain
                && plain.guild_halidom_level >= row.ConditionHalidomLevel,
            _ => false,
        };

    /// <summary>
    /// Returns 0 or an error code. Every check comes before Spend, so a refusal leaves the treasury
    /// and the list unchanged.
    /// </summary>
    int BeginRelic(GUILD_INFO guild, Character beginner, int id)
    {
        var relic = RelicOf(guild, id);
        var level = (relic?.guild_halidom_level ?? 0) + 1;
        if (relic is { build_complete_time: > 0 })
            return Errors.CannotUse;
        // A missing row above level 1 means the relic is at its highest level; at level 1 it means
        // the id has no relic.
        if (Tables.GuildHalidom.TryGetData(id, level) is not { } row)
            return level > 1 ? Errors.MaxLevel : Errors.CannotUse;
        if (!MayMake(guild, row))
            return Errors.CannotUse;
        if (!GuildForts.Spend(guild, row.GoldCost, row.DarkAetherCost))
            return Errors.TooPoor;
        if (relic is null)
            guild.guild_halidom_info_list.Add(
                relic = new()
                {
                    guild_halidom_id = id,
                    guild_halidom_level = 0,
                    remove_time = 0,
                }
            );
        // A MakingTime of 90 adds 5400 to Stamp. The long factor keeps the product from
        // overflowing an int.
        relic.build_complete_time = Stamp + row.MakingTime * 60L;
        _guildBooks.Write(
            guild,
            row.HalidomType == Special
                ? GUILD_LOG_TYPE.GUILD_LOG_START_SPECIAL_HALIDOM_CRAFT
                : GUILD_LOG_TYPE.GUILD_LOG_START_HALIDOM_CRAFT,
            beginner.Name,
            id,
            level
        );
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info, guild_halidom_info = relic });
        return 0;
    }

    int CraftAtOnce(GUILD_INFO guild, int id)
    {
        if (RelicOf(guild, id) is not { build_complete_time: > 0 } relic)
            return Errors.CannotUse;
        // The price depends on build_complete_time, so it must be worked out before EndRelic
        // clears it.
        if (!GuildForts.Spend(guild, _guildForts.PriceOfHaste(relic.build_complete_time, "Guild_QuickHalidom_GoldCostPerMin"), 0))
            return Errors.TooPoor;
        _guilds.TellGuild(guild, new() { guild_currency_info = guild.guild_currency_info });
        EndRelic(guild, relic);
        return 0;
    }

    void EndRelic(GUILD_INFO guild, GUILD_HALIDOM_INFO relic)
    {
        relic.guild_halidom_level++;
        relic.build_complete_time = 0;
        var special = IsSpecial(relic.guild_halidom_id);
        // Uses the row of the level just reached, so raising a special relic restarts its
        // lifetime. The minimum of 1 keeps remove_time above the current Stamp even if the row has
        // no DestructTime.
        if (special)
            relic.remove_time =
                Stamp + Math.Max(1, Tables.GuildHalidom.TryGetData(relic.guild_halidom_id, relic.guild_halidom_level)?.DestructTime ?? 0);
        _guildBooks.Write(
            guild,
            special ? GUILD_LOG_TYPE.GUILD_LOG_END_SPECIAL_HALIDOM_CRAFT : GUILD_LOG_TYPE.GUILD_LOG_END_HALIDOM_CRAFT,
            value1: relic.guild_halidom_id,
            value2: relic.guild_halidom_level
        );
        _guilds.TellGuild(guild, new() { guild_halidom_info = relic });
    }

    /// <summary>
    /// A purchase time ahead of the clock would keep the cooldown running until the clock caught up
    /// with it.
    /// </summary>
    public override void ClockSetBack(Character hero) => NoLater(hero.Blessings);

    public override void ClockSetBack()
    {
        foreach (var guild in Accounts.Guilds)
        {
            // Must come before the loop, because it can add to the list that the loop goes
            // through.
            BringBack(guild);
            foreach (var relic in guild.guild_halidom_info_list)
            {
                // The level in the making is one above the stored level, so its row has the making
                // time that bounds the wait.
                var row = Tables.GuildHalidom.TryGetData(relic.guild_halidom_id, relic.guild_halidom_level + 1);
                if (NoLater(relic.build_complete_time, (row?.MakingTime ?? 0) * 60L) is var ends && ends == relic.build_complete_time)
                    continue;
                relic.build_complete_time = ends;
                _guilds.TellGuild(guild, new() { guild_halidom_info = relic });
            }
        }
    }

    /// <summary>Restores relics that had only expired because the clock was wrong.</summary>
    void BringBack(GUILD_INFO guild)
    {
        var ended = _guildBooks.BookOf(guild).EndedRelics;
        ended.RemoveAll(relic => _runTime.IsLongPast(relic.Ended));
        // An entry with an end of 5000 returns when the clock now shows 3000, and keeps that end.
        // If the guild has made the relic again meanwhile, the newer one stays.
        foreach (var (id, level, ends) in ended.FindAll(static relic => relic.Ended > Stamp))
            if (RelicOf(guild, id) is null)
            {
                guild.guild_halidom_info_list.Add(
                    new()
                    {
                        guild_halidom_id = id,
                        guild_halidom_level = level,
                        build_complete_time = 0,
                        remove_time = ends,
                    }
                );
                _guilds.TellGuild(guild, new() { guild_halidom_info = guild.guild_halidom_info_list[^1] });
            }
        // Also drops entries that a newer relic replaced. Those whose end has passed stay, in case
        // the clock is set back further.
        ended.RemoveAll(static relic => relic.Ended > Stamp);
    }

    /// <summary>
    /// Returns whether any relic was finished or removed; it doesn't save by itself.
    /// </summary>
    public bool TendRelics(GUILD_INFO guild)
    {
        var changed = false;
        // Goes through a copy, since expired relics are removed from the list inside the loop.
        foreach (var relic in guild.guild_halidom_info_list.ToArray())
        {
            // Finishing comes before the expiry check, so a special relic whose raise is done gets
            // its new remove_time first. If the raise is still running when the relic expires, it
            // is lost with the relic.
            if (relic.build_complete_time > 0 && relic.build_complete_time <= Stamp)
            {
                EndRelic(guild, relic);
                changed = true;
            }
            if (relic.remove_time == 0 || relic.remove_time > Stamp)
                continue;
            guild.guild_halidom_info_list.Remove(relic);
            _guildBooks.BookOf(guild).EndedRelics.Add(new(relic.guild_halidom_id, relic.guild_halidom_level, relic.remove_time));
            _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_EXPIRED_HALIDOM, value1: relic.guild_halidom_id);
            _guilds.TellGuild(guild, new PACKET_NTF_REMOVE_GUILD_HALIDOM { guild_halidom_id = relic.guild_halidom_id });
            changed = true;
        }
        return changed;
    }

    /// <summary>
    /// The query is deferred, so Blessings is read when the result is enumerated.
    /// </summary>
    public static IEnumerable<LAST_BUY_TIME_GUILD_HALIDOM_BUFF> BlessingsOf(Character character) =>
        character.Blessings.Select(entry => new LAST_BUY_TIME_GUILD_HALIDOM_BUFF { halidom_id = entry.Key, last_time = entry.Value });
}
