/*
 * Gives heroes a stat bonus for holding all companions of a set, and lets them raise, double and
 * bookmark sets. ReviewSets compares the saved records with the hero's items and reports what
 * changed; LookThroughSets runs it, then sends the new strength and the changed sets. Requests to
 * raise or double start with LookThroughSets, so they work on current records. InfoOfSet describes
 * a set to the client and also notes the doubling as shown, which keeps ReviewSets from reporting
 * it again. Active and IsShownDoubled aren't saved, so Entering sets them anew when a hero enters.
 */
using System.Text.Json.Serialization;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Saved record of a hero's progress with a collection set.</summary>
public sealed class HeldSet
{
    /// <summary>Level of the set. It never falls, even if a companion of the set is gone.</summary>
    public int Level { get; set; }
    /// <summary>
    /// Picks the sets that a request to double several sets covers when it doesn't ask for all of
    /// them.
    /// </summary>
    public bool Bookmark { get; set; }

    /// <summary>Until when the set's bonus is doubled, on the server's clock; 0 if it isn't.</summary>
    public long DoubledUntil { get; set; }

    /// <summary>
    /// The doubling is over in the very second that DoubledUntil names. DoubledUntil itself can
    /// keep a past time until ReviewSets clears it, so ask this instead of comparing it with 0.
    /// </summary>
    [JsonIgnore]
    public bool IsDoubled => DoubledUntil > GameServer.Stamp;

    /// <summary>Whether the client was told that the bonus is doubled.</summary>
    [JsonIgnore]
    public bool IsShownDoubled { get; set; }

    /// <summary>The level whose bonus the set gives: its own, or 0 while a companion of the first level is missing.</summary>
    [JsonIgnore]
    public int Active { get; set; }
}

public sealed partial class Character
{
    /// <summary>
    /// Records by CollectionSetID. A set without a record hasn't been reached; one with a record
    /// can still be at level 0, because bookmarking creates a record too.
    /// </summary>
    public Dictionary<int, HeldSet> CollectionSets { get; set; } = [];
}

/// <summary>Server feature: collection sets. A hero who has all companions of a set gets a stat bonus.</summary>
sealed class CollectionSets : Feature
{
    readonly Belongings _belongings = null!;
    readonly RunTime _runTime = null!;
    readonly Stats _stats = null!;

    /// <summary>
    /// Each handler adds the set's info only if the result is 0. After a refusal the id may be
    /// unknown, and InfoOfSet would create a record for it in the hero's save.
    /// </summary>
    public override void Answers()
    {
        Routes.On<PACKET_REQ_COLLECTION_SET_LEVEL_UP>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_COLLECTION_SET_LEVEL_UP { result = RaiseSet(player, request.collection_set_id) };
                if (answer.result == 0)
                    answer.collection_set_info = InfoOfSet(player.Character!, request.collection_set_id);
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_COLLECTION_SET_DOUBLE>(
            (player, request) =>
            {
                // This may lift a newly completed set to level 1, so that there is a bonus to
                // double, and brings Active up to date for the answer.
                LookThroughSets(player);
                var answer = new PACKET_ACK_COLLECTION_SET_DOUBLE();
                // The set only has to be complete at its first level, whatever level it has
                // reached. A doubling that still runs can't be extended.
                if (SetFor(player.Character!, request.collection_set_id) is not { } row)
                    answer.result = SetErrors.Unknown;
                else if (!IsComplete(player.Character!, row.CollectionSetID, 1))
                    answer.result = SetErrors.NotComplete;
                else if (SetOf(player.Character!, row.CollectionSetID).IsDoubled)
                    answer.result = SetErrors.Doubled;
                else
                    answer.result = Double(player, [row]);
                if (answer.result == 0)
                    answer.collection_set_info = InfoOfSet(player.Character!, request.collection_set_id);
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_COLLECTION_SET_DOUBLES>(
            (player, request) =>
            {
                LookThroughSets(player);
                var character = player.Character!;
                // The list must be made before paying. If the filter ran again for the answer, the
                // sets just doubled would fail the IsDoubled check and be left out.
                var rows = SetsFor(character)
                    .Where(row =>
                        row.DoubleStatCost > 0
                        && IsComplete(character, row.CollectionSetID, 1)
                        && !SetOf(character, row.CollectionSetID).IsDoubled
                        && (
                            request.collection_set_double_type == COLLECTION_SET_DOUBLE_TYPE.COLLECTION_SET_DOUBLE_ALL
                            || SetOf(character, row.CollectionSetID).Bookmark
                        )
                    )
                    .ToList();
                // The sets are paid for together: the answer either lists all chosen sets or
                // reports an error for the whole request.
                var answer = new PACKET_ACK_COLLECTION_SET_DOUBLES
                {
                    collection_set_double_type = request.collection_set_double_type,
                    result = rows.Count == 0 ? SetErrors.CannotDouble : Double(player, rows),
                };
                if (answer.result == 0)
                    answer.collection_set_info_list.AddRange(rows.Select(row => InfoOfSet(character, row.CollectionSetID)));
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_ADD_COLLECTION_SET_BOOKMARK>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_ADD_COLLECTION_SET_BOOKMARK { result = BookmarkSet(player, request.collection_set_id, true) };
                if (answer.result == 0)
                    answer.collection_set_info = InfoOfSet(player.Character!, request.collection_set_id);
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_REMOVE_COLLECTION_SET_BOOKMARK>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_REMOVE_COLLECTION_SET_BOOKMARK
                {
                    result = BookmarkSet(player, request.collection_set_id, false),
                };
                if (answer.result == 0)
                    answer.collection_set_info = InfoOfSet(player.Character!, request.collection_set_id);
                player.Tell(answer);
            }
        );
    }

    /// <summary>
    /// Sets for other classes are left out, so a request for one of them is answered as if the set
    /// didn't exist. A RequireClassID of 0 admits every class.
    /// </summary>
    IEnumerable<TData_CollectionSet> SetsFor(Character character) =>
        Tables.CollectionSetTable.arrayData.Where(row => row.RequireClassID == 0 || row.RequireClassID == character.Class);

    TData_CollectionSet? SetFor(Character character, int set) => SetsFor(character).FirstOrDefault(row => row.CollectionSetID == set);

    /// <summary>
    /// Creates the record if there is none. Check ids from requests with SetFor first, and don't
    /// call this while going through CollectionSets, as it may add to it.
    /// </summary>
    static HeldSet SetOf(Character character, int set)
    {
        if (!character.CollectionSets.TryGetValue(set, out var held))
            character.CollectionSets.Add(set, held = new HeldSet());
        return held;
    }

    static COLLECTION_SET_INFO InfoOfSet(Character character, int set)
    {
        var held = SetOf(character, set);
        // What is sent now counts as shown. ReviewSets then reports the set again only when the
        // doubling begins or ends after this.
        held.IsShownDoubled = held.IsDoubled;
        return new COLLECTION_SET_INFO
        {
            collection_set_id = set,
            collection_set_level = held.Level,
            is_bookmark = held.Bookmark,
            double_expiry_time = held.IsDoubled ? held.DoubledUntil : 0,
            collection_active_level = held.Active,
        };
    }

    // ---- Whether a set is complete

    /// <summary>Whether the hero has all companions for this level. Expired ones don't count.</summary>
    bool IsComplete(Character character, int set, int level) =>
        Tables.CollectionSetContentsTable.TryGetDataList(set, level) is { Count: > 0 } rows
        && rows.TrueForAll(row =>
            character.Items.Exists(item =>
                item.Item == row.ItemID && item.Amount > 0 && item.Level >= row.RequireCollectionLevel && !item.HasRunOut
            )
        );

    /// <summary>The level whose bonus a set gives. As the client shows it, a set that is complete at its first level gives the bonus of the
    /// level that it has reached.</summary>
    int ActiveLevel(Character character, int set, HeldSet held) => IsComplete(character, set, 1) ? held.Level : 0;

    /// <summary>
    /// Works out the level from the items instead of using Active, so the sum is right even before
    /// a review has run. Only the options of that one level count, not those of the levels below
    /// it. An option worth 50 adds 100 while the set is doubled.
    /// </summary>
    public override void Strengthen(Character character, Strength sum)
    {
        foreach (var (set, held) in character.CollectionSets)
            if (held.Level > 0 && ActiveLevel(character, set, held) is > 0 and var level)
                foreach (var option in Tables.CollectionSetOptionTable.TryGetDataList(set, level) ?? [])
                    sum.Add(option.StatType, option.StatValue * (held.IsDoubled ? 2 : 1));
    }

    /// <summary>Updates all sets, and returns the ids of those that have changed. The first level is reached automatically.</summary>
    List<int> ReviewSets(Character character)
    {
        var changed = new List<int>();
        foreach (var row in SetsFor(character))
        {
            var set = row.CollectionSetID;
            // A record at level 0 counts like a missing one, so a set that was bookmarked early
            // still reaches level 1 by itself.
            var rises = (!character.CollectionSets.TryGetValue(set, out var held) || held.Level == 0) && IsComplete(character, set, 1);
            // Sets that the hero hasn't completed get no record here, which keeps them out of the
            // save.
            if (held is null && !rises)
                continue;
            held ??= SetOf(character, set);
            // Cleared before the comparison below, so a doubling that is dropped here is still
            // noticed as ended.
            if (_runTime.IsLongPast(held.DoubledUntil))
                held.DoubledUntil = 0;
            if (rises)
                held.Level = 1;
            // Must follow the rise to level 1, or a new set would start without its bonus. If a
            // set of level 3 loses a companion, this gives 0 while Level stays 3; once the
            // companion is back, it gives 3 again.
            var active = ActiveLevel(character, set, held);
            if (rises || held.IsDoubled != held.IsShownDoubled || active != held.Active)
                changed.Add(set);
            held.Active = active;
        }
        return changed;
    }

    /// <summary>
    /// Call this after anything that may change which companions a hero has or their levels. It
    /// sends nothing if no set has changed, so it can be called often.
    /// </summary>
    public void LookThroughSets(Player player)
    {
        if (player is Person || ReviewSets(player.Character!) is not { Count: > 0 } changed)
            return;
        _stats.TellStrength(player);
        player.Tell(
            new PACKET_ACK_COLLECTION_SET { collection_set_info_list = { changed.Select(set => InfoOfSet(player.Character!, set)) } }
        );
    }

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot)
    {
        var character = player.Character!;
        foreach (var row in SetsFor(character))
            if (character.CollectionSets.TryGetValue(row.CollectionSetID, out var held))
            {
                // Active isn't saved and would be 0 here. It has to be set before InfoOfSet copies
                // it into the snapshot, and it also keeps the next review from reporting each set
                // as changed.
                held.Active = ActiveLevel(character, row.CollectionSetID, held);
                snapshot.collection_set_info_list.Add(InfoOfSet(character, row.CollectionSetID));
            }
    }

    // ---- Requests

    int RaiseSet(Player player, int set)
    {
        var character = player.Character!;
        // The first level can't be bought: the review grants it if the set is complete, and a set
        // still at 0 afterwards is refused below.
        LookThroughSets(player);
        if (SetFor(character, set) is null)
            return SetErrors.Unknown;
        var held = SetOf(character, set);
        if (held.Level < 1)
            return SetErrors.NotComplete;
        // The cost row belongs to the level to be reached: a set at level 2 needs the row for 3.
        // If there is none, the set is at its highest level.
        if (Tables.CollectionSetLevelCostTable.TryGetData(set, held.Level + 1) is not { } cost)
            return SetErrors.MaxLevel;
        if (!IsComplete(character, set, held.Level + 1))
            return SetErrors.ItemLevel;
        // Paying comes last, so a refused request costs nothing.
        if (!_belongings.Pay(player, cost.CurrencyType, cost.SetLevelUpCost))
            return Errors.TooPoor;
        // Active rises along with Level, so the next review doesn't report a change that the
        // answer already carries.
        held.Active = ++held.Level;
        _stats.TellStrength(player);
        return 0;
    }

    /// <summary>Doubles the bonus of all these sets, or of none if the hero can't pay.</summary>
    int Double(Player player, List<TData_CollectionSet> rows)
    {
        var character = player.Character!;
        // Costs are added up per currency first. Two sets at 100 and 150 of the same currency make
        // one price of 250, and Take gets the prices of all currencies in one call.
        var price = rows.GroupBy(row => row.CurrencyType)
            .SelectMany(same => _belongings.PriceIn(character, same.Key, same.Sum(row => (long)row.DoubleStatCost)));
        if (!_belongings.Take(player, price))
            return Errors.TooPoor;
        // DoubleStatTime is in hours and the clock in seconds: 24 gives 86400. The long factor
        // keeps the product from overflowing an int.
        foreach (var row in rows)
            SetOf(character, row.CollectionSetID).DoubledUntil = Stamp + row.DoubleStatTime * 3600L;
        _stats.TellStrength(player);
        return 0;
    }

    int BookmarkSet(Player player, int set, bool marked)
    {
        if (SetFor(player.Character!, set) is null)
            return SetErrors.Unknown;
        // Works for sets that the hero hasn't completed too; their new record stays at level 0
        // until ReviewSets raises it.
        SetOf(player.Character!, set).Bookmark = marked;
        return 0;
    }
}

/// <summary>
/// Results sent to the client; 0 means success. ItemLevel is also the answer if a companion needed
/// for the next level is missing altogether.
/// </summary>
static class SetErrors
{
    public const int Unknown = 141600,
        NotComplete = 141601,
        ItemLevel = 141602,
        Doubled = 141603,
        MaxLevel = 141604,
        CannotDouble = 141606;
}
