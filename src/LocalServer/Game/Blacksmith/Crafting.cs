/*
 * Turns a player's items into others in three ways: crafting by recipe, breaking items down, and
 * swapping a relic for another item. Each handler walks a chain of checks, puts the first error
 * that applies into its answer, and makes its changes in the last branch; the answer is sent
 * either way. In Craft the payment itself is the last check, because a refusal after it would cost
 * the player the price. Exchange also raises counters on the character, which Entering sends to
 * the client when the player enters.
 */
namespace Vandor.LocalServer;

/// <summary>Server feature: crafting items by recipe, dismantling them, and exchanging relics.</summary>
sealed class Crafting : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly GuildMissions _guildMissions = null!;
    readonly Guilds _guilds = null!;
    readonly Items _items = null!;
    readonly Missions _missions = null!;
    readonly Smithy _smithy = null!;

    /// <summary>
    /// GuildRecipe is compared with a recipe's CraftType. The two limits apply to
    /// Character.Exchanges: MostExchanges to the sum over all kinds, MostExchangesOfAKind to the
    /// count of a single kind.
    /// </summary>
    const int GuildRecipe = 4,
        MostExchanges = 20,
        MostExchangesOfAKind = 3;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_CRAFT_ITEM>(Craft);
        Routes.On<PACKET_REQ_BREAK_ITEM>(Break);
        Routes.On<PACKET_REQ_EXCHANGE_EQUIPMENT_ITEM>(Exchange);
    }

    void Craft(Player player, PACKET_REQ_CRAFT_ITEM request)
    {
        var (character, answer, changed) = (player.Character!, new PACKET_ACK_CRAFT_ITEM(), new List<HeldItem>());
        var recipe = Tables.CraftRecipeTable.TryGetData(request.item_amount.item_id);
        // A recipe with MultiCraft 0 can be made once per request, any other up to 9999 times. For
        // an unknown recipe the limit means nothing, as the next check refuses it before count is
        // looked at.
        var (count, most) = (request.item_amount.amount, recipe is { MultiCraft: 0 } ? 1 : 9999);
        // A recipe without material rows is refused like an unknown one, so it can't be made for
        // its cost alone. The later branches rely on recipe and materials being set here.
        if (recipe is null || Tables.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) is not { Count: > 0 } materials)
            answer.result = Errors.NoItem;
        else if (
            count < 1
            || count > most
            || recipe.CraftType == GuildRecipe
                && !(
                    _guilds.GuildOf(character.Id) is { } guild
                    && _guildMissions.IsUnlocked(guild, GuildMissions.GuildRecipes, recipe.CraftRecipeID)
                )
            || !_gear.MayUse(player, recipe.ItemID)
        )
            answer.result = Errors.NotCraftable;
        else if (!_belongings.HasRoom(character, (recipe.ItemID, recipe.ItemAmount * count)))
            answer.result = Errors.NoRoom;
        else if (
            !_belongings.Take(
                character,
                [
                    .. _belongings.PriceIn(character, recipe.CostType, recipe.CostValue * count),
                    .. materials.Select(row => new Thing(row.MaterialItemID, row.Amount * count)
                    {
                        Level = row.CraftMaterialParmeterType == 1 ? row.MaterialParmeter : 0,
                    }),
                ],
                changed
            )
        )
            answer.result = Errors.TooPoor;
        else
        {
            // Each copy is rolled on its own. With count 10, three failures and an ItemAmount of
            // 2, made is 7: the player gets 14 items and three times the reward for failure, if
            // the recipe has one.
            var made = 0L;
            for (var n = 0; n < count; n++)
                if (Chance(recipe.CraftRate))
                    made++;
            List<Thing> result = [(recipe.ItemID, made * recipe.ItemAmount)];
            if (recipe.CraftFailRewardItem > 0)
                result.Add((recipe.CraftFailRewardItem, (count - made) * recipe.CraftFailRewardItemAmount));
            // ConvertAll runs to its end before Give is called, so MadeOf sees the list as the
            // payment left it and not the items that Give adds to it.
            _belongings.Give(character, result.ConvertAll(thing => thing.MadeOf(changed)), changed);
            _belongings.TellItems(player, changed);
            // Lists the successes alone. The reward for failures reaches the client through
            // TellItems and isn't part of this list.
            if (made > 0)
                answer.item_list.Add(new ITEM_AMOUNT { item_id = recipe.ItemID, amount = made * recipe.ItemAmount });
        }
        player.Tell(answer);
        // Runs after refusals too. The list is then empty and the sum 0, as it is when every
        // attempt has failed.
        _missions.Achieve(player, Merit.Craft, recipe?.ItemID ?? 0, answer.item_list.Sum(item => item.amount));
    }

    /// <summary>
    /// Breaks all the named items or none: one that is missing, kept back, in use or without a
    /// yield refuses the whole request before anything is turned.
    /// </summary>
    void Break(Player player, PACKET_REQ_BREAK_ITEM request)
    {
        var (character, answer, changed) = (player.Character!, new PACKET_ACK_BREAK_ITEM(), new List<HeldItem>());
        var items = request.serial_number.Select(serial => Belongings.Held(player, serial)).ToList();
        // The same serial sent twice would find the same item twice, and the loop below would turn
        // it twice. Two entries with one distinct item give 1 < 2 and are refused.
        if (items.Count == 0 || items.Contains(null) || items.Distinct().Count() < items.Count)
            answer.result = Errors.NoItem;
        else if (!items.TrueForAll(item => _items.MayGo(item!) && !item!.InUse && YieldOf(item).Any()))
            answer.result = Errors.NotBreakable;
        else
        {
            foreach (var item in items)
                _belongings.Turn(character, [item!], YieldOf(item!), changed, item!.Amount);
            answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Finds what an item breaks into. Gear and gems are looked up by quality and level, relics by
    /// category, tier and quality. If no row fits, the result is empty, which Break takes to mean
    /// that the item can't be broken.
    /// </summary>
    IEnumerable<Thing> YieldOf(HeldItem item)
    {
        var quality = _smithy.QualityOf(item.Item);
        IEnumerable<Thing> yield = KindOf(item) switch
        {
            ItemKind.Gear when Tables.EquipmentLevelTable.TryGetData(quality, item.Level) is { } row =>
            [
                (row.BreakResultItemID, row.BreakResultAmount),
                (row.BreakResultItemID2, row.BreakResultAmount2),
            ],
            ItemKind.Gem when Tables.GemLevelTable.TryGetData(quality, item.Level) is { } row =>
            [
                (row.BreakResultItemID, row.BreakResultAmount),
            ],
            ItemKind.Relic
                when Tables.ItemAntiqueEquipmentTable.TryGetData(item.Item) is { } relic
                    && Array.Find(
                        Tables.EquipmentBreakResultTable.arrayData,
                        row =>
                            (row.EquipmentCategoryType, row.ItemTier, row.ItemQualityType)
                            == (relic.EquipmentCategoryType, relic.ItemTier, quality)
                    )
                        is { } row =>
            [
                (row.ResultItem, row.ResultAmount),
                (row.ResultItem2, row.ResultAmount2),
                (row.ResultItem3, row.ResultAmount3),
            ],
            _ => [],
        };
        // Drops table columns that hold no item or no amount. Without this, Break's Any() would be
        // true for a row with nothing in it.
        return yield.Where(thing => thing.Item > 0 && thing.Amount > 0);
    }

    // ---- Relics

    void Exchange(Player player, PACKET_REQ_EXCHANGE_EQUIPMENT_ITEM request)
    {
        var (character, answer) = (player.Character!, new PACKET_ACK_EXCHANGE_EQUIPMENT_ITEM());
        var relic = Belongings.Held(player, request.serial_number);
        // The 0 is just a filler for a missing relic, which the first check refuses before kind is
        // used.
        var kind = relic is null ? 0 : _gear.SlotOf(relic.Item);
        if (relic is null || Tables.ItemAntiqueEquipmentTable.TryGetData(relic.Item) is not { ItemTier: >= 2 })
            answer.result = Errors.NoItem;
        else if (!Offered(character, relic).Contains(request.exchange_item_id))
            answer.result = Errors.NoItem;
        else if (relic.Locked || relic.InUse || relic.Expires > 0 || !_gear.MayUse(player, relic.Item))
            answer.result = Errors.CannotUse;
        else if (character.Exchanges.Values.Sum() >= MostExchanges)
            answer.result = Errors.MaxExchangeTotal;
        else if (character.Exchanges.GetValueOrDefault(kind) >= MostExchangesOfAKind)
            answer.result = Errors.MaxExchange;
        else
        {
            // Counted before the answer is built, so the client gets the new number. The third
            // exchange of a kind stores 3, and the fourth is refused because 3 >= 3.
            character.Exchanges[kind] = character.Exchanges.GetValueOrDefault(kind) + 1;
            var changed = new List<HeldItem>();
            _belongings.Turn(character, [relic], [(request.exchange_item_id, 1)], changed);
            answer.exchange_info = new ITEM_EXCHANGE_INFO { equipment_type = kind, count = character.Exchanges[kind] };
            answer.item_info.AddRange(changed.Select(_belongings.InfoOf));
        }
        player.Tell(answer);
    }

    /// <summary>Up to six items for which a relic can be exchanged, as the client's window offers them. Better relics give better
    /// items.</summary>
    IEnumerable<int> Offered(Character character, HeldItem relic)
    {
        var row = Tables.ItemTable.TryGetData(relic.Item)!;
        // Example: item level 30, two rolls of levels 5 and 7, and quality 3 give 30 + 12 + 30 =
        // 72, so results that require up to 72 qualify.
        var worth = row.ItemLevel + relic.Rolls.Sum(roll => roll.Level) + row.ItemQualityType * 10;
        // A relic open to all classes looks for results with class 0, any other for those of the
        // character's own class.
        var (kind, ofClass) = (_gear.SlotOf(relic.Item), row.RequireClassID == 0 ? 0 : character.Class);
        // Sorted before the cut, so the six with the highest requirements remain. Exchange accepts
        // no id outside this list.
        return Tables
            .AntiqueEquipmentMigrationResultTable.arrayData.Where(result =>
                (result.EquipmentType, result.ClassID) == (kind, ofClass) && result.RequireEvaluateLevel <= worth
            )
            .OrderByDescending(result => result.RequireEvaluateLevel)
            .Take(6)
            .Select(result => result.ResultItemID);
    }

    /// <summary>
    /// Adds one entry for each kind with a count. If the snapshot has no char_specific_info,
    /// nothing is added.
    /// </summary>
    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot) =>
        snapshot.char_specific_info?.item_exchange_list.AddRange(
            player.Character!.Exchanges.Select(kind => new ITEM_EXCHANGE_INFO { equipment_type = kind.Key, count = kind.Value })
        );
}

public sealed partial class Character
{
    /// <summary>Number of relics exchanged, by kind of gear.</summary>
    public Dictionary<int, int> Exchanges { get; set; } = [];
}
