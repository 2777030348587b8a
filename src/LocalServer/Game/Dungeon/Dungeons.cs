/*
 * Decides whether a hero may enter a dungeon, charges for the entry, starts the run and keeps the
 * day's counts. QuickStart and SweepDungeon both begin with MayEnter, which returns 0 or an error
 * code and charges nothing. After that QuickStart hands over to the arena, the runs or a party
 * vote, while SweepDungeon pays with PayEntry and gives the reward of PrizeOf at once. They share
 * the DungeonRecord that RecordOf keeps per hero and dungeon: PayEntry raises its counts, PrizeOf
 * marks the daily item, and TurnDay clears both.
 */
using System.Globalization;
using Vandor.GameData;

namespace Vandor.LocalServer;

static partial class Errors
{
    /// <summary>
    /// Refusals that are returned in place of 0 and reach the client unchanged in a packet's result
    /// field.
    /// </summary>
    public const int NoMoreToday = 139007,
        StoryTooShort = 139031,
        WrongLevel = 139032,
        TooHard = 139033,
        EnoughCrystals = 139034,
        SomebodyAway = 139035,
        SomebodyPoor = 139036,
        PartyTooLarge = 139037;
}

/// <summary>Server feature: entering dungeons. Conditions, price, number of entries a day, and completing a known dungeon without playing
/// it.</summary>
sealed class Dungeons : Feature
{
    readonly Arena _arena = null!;
    readonly Belongings _belongings = null!;
    readonly Grounds _grounds = null!;
    readonly Levels _levels = null!;
    readonly Matching _matching = null!;
    readonly Missions _missions = null!;
    readonly Parties _parties = null!;
    readonly Runs _runs = null!;

    /// <summary>Id under which the tower's floors are counted as one dungeon, though they are in four zones.</summary>
    const int Tower = 3000;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_QUICK_JOIN_DUNGEON>(QuickStart);
        Routes.On<PACKET_REQ_SWEEP_DUNGEON_REWARD>(SweepDungeon);
    }

    /// <summary>
    /// Cleared is kept, since it opens the next difficulty and allows sweeping. Only the day's
    /// counts and the reward mark start again.
    /// </summary>
    public override void TurnDay(Character hero, Turn turn, List<Thing> unclaimed)
    {
        foreach (var record in hero.Dungeons.Values)
            (record.Free, record.Today, record.Rewarded) = (0, 0, false);
    }

    /// <summary>
    /// Sends the counts as they stand, so the client sees zeros only if TurnDay has already run for
    /// this hero. Keys added by RecordOf went through RecordZone before, so looking them up again
    /// adds nothing to the dictionary while it is being enumerated.
    /// </summary>
    public override void DayTurned(Player player)
    {
        foreach (var zone in player.Character!.Dungeons.Keys)
            TellEntries(player, zone);
    }

    /// <summary>
    /// Every access to a record has to use this id. Otherwise each tower zone would get counts and
    /// cleared floors of its own.
    /// </summary>
    public int RecordZone(int zone) => Tables.ZoneInstanceTable.TryGetData(zone) is { InstanceType: InstanceKind.Tower } ? Tower : zone;

    /// <summary>
    /// Creates the record if it is missing, so callers never get null, but even a mere check such
    /// as MayEnter can add an empty record to the hero.
    /// </summary>
    public DungeonRecord RecordOf(Character character, int zone)
    {
        zone = RecordZone(zone);
        if (!character.Dungeons.TryGetValue(zone, out var record))
            character.Dungeons.Add(zone, record = new DungeonRecord());
        return record;
    }

    /// <summary>
    /// Zones that are no longer in the table are left out, which the lookup of the daily limit
    /// below relies on. The keys are copied first because RecordOf may add to the dictionary.
    /// </summary>
    public List<DUNGEON_COMPLETE_INFO> DungeonsOf(Character character) =>
        [
            .. character
                .Dungeons.Keys.ToArray()
                .Where(zone => Tables.ZoneInstanceTable.IsValidData(zone))
                .Select(zone =>
                {
                    var record = RecordOf(character, zone);
                    return new DUNGEON_COMPLETE_INFO
                    {
                        zone_id = zone,
                        enterance_count = record.Free,
                        daiy_enterance_count = record.Today,
                        limit_daiy_enterance_count = Tables.ZoneInstanceTable.TryGetData(zone)!.DailyMaxEnterCount,
                        daily_reward_complete = record.Rewarded,
                        complete_info_list =
                        {
                            record.Cleared.Select(step => new DUNGEON_COMPLETE { difficulty = step, clear_second = 0 }),
                        },
                    };
                }),
        ];

    /// <summary>
    /// Any tower zone may be passed, but the client is told the shared id. limit_count carries the
    /// number of entries made today, not the table's limit.
    /// </summary>
    public void TellEntries(Player player, int zone)
    {
        var record = RecordOf(player.Character!, zone);
        player.Tell(
            new PACKET_ACK_DUNGEON_ENTERCOUNT
            {
                zone_id = RecordZone(zone),
                old_count = record.Free,
                change_count = record.Free,
                limit_count = record.Today,
                daily_reward_complete = record.Rewarded,
            }
        );
    }

    // ---- Conditions for entering

    public bool IsUnlocked(Character character, int zone) =>
        Tables.ZoneUnlockQuestTable.TryGetData(zone, character.Class) is not { } row
        // A hero who has finished the story has no main quest any more.
        || character.Quest == 0
        || character.Quest > row.UnlockQuestID
        || character.Quest == row.UnlockQuestID && character.Objective > row.UnLockQuestObjID;

    /// <summary>
    /// The clock is read only once, so that weekday and time can't come from two different days
    /// around midnight.
    /// </summary>
    static bool IsOpen(TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
    {
        var now = Clock;
        var today = now.DayOfWeek switch
        {
            DayOfWeek.Monday => row.IsMondayEnterable,
            DayOfWeek.Tuesday => row.IsTuesdayEnterable,
            DayOfWeek.Wednesday => row.IsWednesdayEnterable,
            DayOfWeek.Thursday => row.IsThursdayEnterable,
            DayOfWeek.Friday => row.IsFridayEnterable,
            DayOfWeek.Saturday => row.IsSaturdayEnterable,
            _ => row.IsSundayEnterable,
        };
        // A time that can't be parsed sets no limit. The closing minute still counts: with an end
        // of 22:00, 22:00:59 is open and 22:01 is closed. 23:59 needs its own case, because adding
        // a minute wraps to 00:00 and no time is earlier than that. The start must not be later
        // than the end, as both limits have to hold at once.
        return today != 0
            && (!TimeOnly.TryParse(kind.EnterStartTime, CultureInfo.InvariantCulture, out var from) || TimeOnly.FromDateTime(now) >= from)
            && (
                !TimeOnly.TryParse(kind.EnterEndTime, CultureInfo.InvariantCulture, out var until)
                || TimeOnly.FromDateTime(now) < until.AddMinutes(1)
                || until == new TimeOnly(23, 59)
            );
    }

    /// <summary>
    /// Returns 0 or the first refusal. A result of 0 also guarantees that both table rows exist,
    /// and callers look them up again without a check. It reserves nothing, so the price is only
    /// taken by a later PayEntry.
    /// </summary>
    public int MayEnter(Player player, int zone, int difficulty)
    {
        var character = player.Character!;
        if (
            Tables.ZoneInstanceTable.TryGetData(zone) is not { } kind
            || Tables.ZoneInstanceDifficultyTable.TryGetData(zone, difficulty) is not { } row
            || !player.MaySetOff
            || player.Zone is { Passes: true }
            || !IsOpen(kind, row)
        )
            return Errors.CannotGo;
        // Persons skip the story here, and after the level check also difficulty, daily limit and
        // price, so no record is created for them.
        if (player is not Person && !IsUnlocked(character, zone))
            return Errors.StoryTooShort;
        if (character.Level < row.MinEnterLevel || character.Level > row.MaxEnterLevel)
            return Errors.WrongLevel;
        if (player is Person)
            return 0;
        var record = RecordOf(character, zone);
        // Difficulty 3 needs a clear of 2, and difficulty 1 is always open. Battlefields have no
        // such ladder.
        if (difficulty > 1 && kind.InstanceType != InstanceKind.BattleField && !record.Cleared.Contains(difficulty - 1))
            return Errors.TooHard;
        if (record.Today >= kind.DailyMaxEnterCount)
            return Errors.NoMoreToday;
        return CanPayEntry(character, kind, row) ? 0 : Errors.TooPoor;
    }

    // ---- Price of an entry: a few are free each day, then it takes a key, then money

    bool CanPayEntry(Character character, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row) =>
        RecordOf(character, kind.ZoneID).Free < kind.DailyFreeEnterCount
        || kind.EnterItemID > 0 && _belongings.AmountOf(character, kind.EnterItemID) > 0
        || _belongings.Wealth(character, row.DungeonEnterCostType) >= row.DungeonEnterCostAmount;

    /// <summary>Takes the price of an entry and returns what was paid. Null if entering costs nothing and isn't counted.</summary>
    public PaidEntry? PayEntry(Player player, TData_ZoneInstance kind, TData_ZoneInstanceDifficulty row)
    {
        if (player is Person || kind.InstanceType == InstanceKind.Duel)
            return null;
        var (character, record) = (player.Character!, RecordOf(player.Character!, kind.ZoneID));
        // IsFree must be worked out before the counts go up. With two free entries a day, the
        // first two see Free at 0 and 1; the third sees 2 and is paid for, leaving Today at 3 and
        // Free at 2.
        var entry = new PaidEntry
        {
            Zone = kind.ZoneID,
            Day = DayOf(Stamp),
            IsFree = record.Free < kind.DailyFreeEnterCount,
        };
        record.Today++;
        if (entry.IsFree)
            record.Free++;
        else
        {
            // The key is preferred to money, in the same order as in CanPayEntry. The two must
            // stay alike, or a hero could be let in for a price that isn't the one taken.
            Thing[] price =
                kind.EnterItemID > 0 && _belongings.AmountOf(character, kind.EnterItemID) > 0
                    ? [(kind.EnterItemID, 1)]
                    : _belongings.PriceIn(character, row.DungeonEnterCostType, row.DungeonEnterCostAmount);
            var paid = new List<HeldItem>();
            if (_belongings.Take(character, price, paid))
            {
                _belongings.TellItems(player, paid);
                entry.Price.AddRange(price.Select(thing => thing.MadeOf(paid)));
            }
        }
        TellEntries(player, kind.ZoneID);
        // Missions count all tower zones under the shared id too.
        _missions.Achieve(player, Merit.EnterDungeon, RecordZone(kind.ZoneID));
        return entry;
    }

    // ---- Entering without searching for a group

    void QuickStart(Player player, PACKET_REQ_QUICK_JOIN_DUNGEON request)
    {
        // The run or vote is begun while the answer is being built, so the answer is told only
        // afterwards.
        var (zone, difficulty) = (request.dungeon_option.zone_id, request.dungeon_option.zone_parameter);
        player.Tell(
            new PACKET_ACK_ENTER_DUNGEON { result = QuickStart(player, zone, difficulty), dungeon_option = request.dungeon_option }
        );
    }

    /// <summary>
    /// Also called when a cast to a dungeon ends. Returns 0 once a run or a party vote has been
    /// begun; for an arena the result is that of BeginMatch.
    /// </summary>
    public int QuickStart(Player player, int zone, int difficulty)
    {
        if (MayEnter(player, zone, difficulty) is not 0 and var refusal)
            return refusal;
        // All players share a hunting ground, so no run is started there.
        if (_grounds.IsGround(zone))
            return Errors.CannotGo;
        var (kind, row) = (Tables.ZoneInstanceTable.TryGetData(zone)!, Tables.ZoneInstanceDifficultyTable.TryGetData(zone, difficulty)!);
        if (kind.InstanceType is InstanceKind.Arena or InstanceKind.Duel)
            return kind.InstanceType == InstanceKind.Arena ? _arena.BeginMatch(player, kind, row) : Errors.NoRight;
        var party = _parties.PartyOf(player);
        // Only ordinary dungeons above the first difficulty demand a party. Other kinds can be
        // entered alone even if they have room for several.
        var needsParty = kind.InstanceType == InstanceKind.Dungeon && difficulty > 1;
        if (
            // These have requests of their own.
            kind.InstanceType
                is InstanceKind.BattleField
                    or InstanceKind.GuildRaid
                    or InstanceKind.GuildFort
                    or InstanceKind.GuildWar
            || needsParty && party is null
            || party is not null && row.MaxPlayer > 1 && _parties.LedBy(player) is null
        )
            return Errors.NoRight;
        // In a dungeon for one, a party member goes in alone and needn't be the leader.
        if (row.MaxPlayer <= 1 || party is null)
        {
            _runs.EnterRun([player], kind, row);
            return 0;
        }
        // Members who are offline count here, although only those online are asked to vote. A
        // party of five with one offline is therefore refused where four may enter.
        if (party.Members.Count > row.MaxPlayer)
            return Errors.PartyTooLarge;
        _matching.BeginVote(kind, row, [.. party.Members.Select(Online).OfType<Player>()], player);
        return 0;
    }

    // ---- Completing a known dungeon without playing it

    void SweepDungeon(Player player, PACKET_REQ_SWEEP_DUNGEON_REWARD request)
    {
        var answer = new PACKET_ACK_SWEEP_DUNGEON_REWARD { zone_id = request.zone_id, zone_parameter = request.zone_parameter };
        var character = player.Character!;
        answer.result = MayEnter(player, request.zone_id, request.zone_parameter);
        if (answer.result == 0)
        {
            var (kind, row, record) = (
                Tables.ZoneInstanceTable.TryGetData(request.zone_id)!,
                Tables.ZoneInstanceDifficultyTable.TryGetData(request.zone_id, request.zone_parameter)!,
                RecordOf(character, request.zone_id)
            );
            // Only dungeons for exactly one player can be swept, at a difficulty already cleared
            // and before the day's reward was had. The item is paid in the last condition, so a
            // request refused here costs nothing.
            if (row.MaxPlayer != 1 || record.Rewarded || !record.Cleared.Contains(request.zone_parameter))
                answer.result = Errors.CannotGo;
            else if (kind.SuppressionItemID == 0 || !_belongings.Pay(player, kind.SuppressionItemID, 1))
                answer.result = Errors.NoItem;
            else
            {
                // A sweep counts as an entry and costs its normal price on top of the item.
                PayEntry(player, kind, row);
                (answer.zone_id, answer.exp, answer.gold) = (RecordZone(kind.ZoneID), row.RewardExp, row.RewardGold);
                // Must come before Rewarded is set, or PrizeOf would leave out the item.
                var prize = PrizeOf(character, kind, row, firstClear: false);
                // PrizeOf marks only dungeons that give an item.
                record.Rewarded = true;
                _belongings.Give(player, prize);
                _levels.GainExperience(player, row.RewardExp);
                answer.reward_item_list.AddRange(ThingsIn(prize));
                // PayEntry has already sent the counts, but before the reward was marked.
                TellEntries(player, kind.ZoneID);
            }
        }
        player.Tell(answer);
    }

    /// <summary>The reward for clearing a difficulty: gold and an item. The item is given only once a day, and not together with a gift for
    /// the first clear. A hero who entered before midnight gets the old day's item, and can still earn the new day's.</summary>
    public List<Thing> PrizeOf(
        Character character,
        TData_ZoneInstance kind,
        TData_ZoneInstanceDifficulty row,
        bool firstClear,
        DungeonMember? member = null,
        bool isWon = true
    )
    {
        var record = RecordOf(character, kind.ZoneID);
        // Without a member, as in a sweep, the entry counts as today's. So whenever this is false
        // there is a member, whose own mark is used below.
        var isOfToday = member is null || member.Entered.Day == DayOf(Stamp);
        List<Thing> prize = [(GoldItem, GoldOf(row, isWon))];
        // A hero who entered yesterday without a reward and wins at 00:10 gets the item, while
        // today's mark stays false and he can earn another. A first clear skips this block and
        // leaves the mark as it was. An amount of 0 in the table still gives one item.
        if (!firstClear && !(isOfToday ? record.Rewarded : member!.Entered.IsRewarded) && row.RewardItemID > 0)
        {
            prize.Add((row.RewardItemID, Math.Max(1, row.RewardItemAmount)));
            record.Rewarded |= isOfToday;
        }
        return prize;
    }

    /// <summary>Gold for a run. On a battlefield the losers get a quarter of it, so that nobody earns much by just standing
    /// there.</summary>
    public static int GoldOf(TData_ZoneInstanceDifficulty row, bool isWon) => isWon ? row.RewardGold : row.RewardGold / 4;

    /// <summary>The items of a reward without its gold, which has a field of its own in the packet.</summary>
    public static IEnumerable<ITEM_AMOUNT> ThingsIn(IEnumerable<Thing> prize) =>
        prize
            .Where(static thing => thing.Item != GoldItem)
            .Select(static thing => new ITEM_AMOUNT { item_id = thing.Item, amount = thing.Amount });
}
