/*
 * Compares, for each way to turn one thing into another, the lowest cost in gold with the most
 * gold that the result brings. The constructor works out the worth of a Tolen and then fills
 * _costs, on which Cost and all later checks rely. Yield looks only at selling prices and box
 * contents, never at _costs, so the two sides are found separately. Gains reports results that
 * bring more than they cost, and Losses offers that cost too much. Check runs both, adds the
 * findings of Goals and Kinds, and puts them all among the build's problems.
 */
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.ContentBuilder;

/// <summary>Checks that no player can make gold from nothing: anything bought for gold or Tolens, then sold, opened, crafted into something
/// else, levelled or enchanted, must on average bring no more than it cost. Loot and gifts cost nothing and aren't checked.</summary>
public sealed class Economy
{
    /// <summary>
    /// Gold serves as an item's number and as a type of currency or cost. Package happens to have
    /// the same value, but is compared with the type of a treasure box.
    /// </summary>
    const int Gold = 1,
        BlueTolen = 2,
        GoldTolen = 3,
        Shard = 13,
        Dust = 14,
        Package = 1;
    /// <summary>
    /// Infinity passes through sums, so one part that can't be bought makes the whole price
    /// unknown. Most checks filter it with "&lt; Unknown"; others rely on no gain being greater
    /// than infinity.
    /// </summary>
    const double Unknown = double.PositiveInfinity;

    /// <summary>The most gold that goods without a purchase limit may bring for each Tolen. Tolens are free, and traders also buy bound
    /// items.</summary>
    const double MostForTolen = 16;

    readonly GameTables _tables;
    readonly Prices _prices;
    /// <summary>
    /// Stays 0 if the shop sells no gold for Tolens; goods for Tolens then count as not for sale.
    /// </summary>
    readonly double _goldForTolen;
    /// <summary>
    /// The lowest known cost for one piece of each item. Items without a known source are missing
    /// here, and Cost gives Unknown for them. Only FindCosts writes to it.
    /// </summary>
    readonly Dictionary<int, double> _costs = [];

    /// <summary>
    /// The lists are worked out lazily while this loop runs, after the constructor has finished the
    /// costs.
    /// </summary>
    public static void Check(Build build, GameTables tables)
    {
        var economy = new Economy(tables);
        foreach (var (table, what) in economy.Gains().Concat(economy.Losses()).Concat(Goals.OutOfReach(tables)).Concat(Kinds.Gaps(tables)))
            build.Problems.Add($"tables, {table}: {what}");
    }

    /// <summary>
    /// The order matters: FindCosts prices goods and recipes through both _prices and
    /// _goldForTolen. If the shop gives 500 gold for 10 Tolens and 300 for 10, a Tolen is worth 50.
    /// </summary>
    public Economy(GameTables tables)
    {
        (_tables, _prices) = (tables, new Prices(tables));
        // A Tolen is worth the most gold that the shop gives for one.
        _goldForTolen = tables
            .GoodsTable.arrayData.Where(static goods => goods is { ItemID: Gold, CurrencyType: BlueTolen, Price: > 0 })
            .Select(static goods => (double)goods.Amount / goods.Price)
            .DefaultIfEmpty(0)
            .Max();
        FindCosts();
    }

    /// <summary>
    /// A gain must be strictly greater than its cost, so breaking even is allowed. The "is var"
    /// patterns always match and only give a name to a value inside the condition.
    /// </summary>
    public IEnumerable<(string Table, string What)> Gains()
    {
        // PriceOf is for the whole offer, so the yield of one piece is multiplied by the amount.
        // Goods that last only for a time are left out.
        foreach (var goods in _tables.GoodsTable.arrayData)
            if (PriceOf(goods) is < Unknown and var price && goods.Duration == 0 && _tables.ItemTable.IsValidData(goods.ItemID))
                if (goods.Amount * Yield(goods.ItemID) is var gain && gain > price)
                    yield return ("Goods", $"{goods.GoodsID} costs only {price:0} gold but brings {gain:0}");
        // Here the price stays in Tolens instead of being turned into gold, and the goods count as
        // bound. An offer for 10 Tolens may bring up to 160 gold.
        foreach (var goods in _tables.GoodsTable.arrayData)
            if (Prices.CostsTolens(goods) && goods is { PurchaseLimitCount: 0, Duration: 0 } && _prices.LowestPriceOf(goods) is var tolens)
                if (goods.Amount * Yield(goods.ItemID, isBound: true) is var gain && gain > tolens * MostForTolen)
                    yield return ("Goods", $"{goods.GoodsID} has no purchase limit and turns {tolens} Tolens into {gain:0} gold");
        // Both sides are for one attempt: with a rate of 0.5, two items worth 30 each bring 30 on
        // average.
        foreach (var recipe in _tables.CraftRecipeTable.arrayData)
            if (CostOf(recipe) is < Unknown and var cost)
                if (recipe.CraftRate * recipe.ItemAmount * Yield(recipe.ItemID) is var gain && gain > cost)
                    yield return ("CraftRecipe", $"{recipe.CraftRecipeID} costs only {cost:0} gold but brings {gain:0}");
        foreach (var row in _tables.EquipmentUpgradeTable.arrayData)
            if (_tables.ItemEquipmentTable.TryGetData(row.ItemID) is { } gear)
            {
                // The gear is counted at its highest level, so the cost is that of the item, all
                // its levels and the upgrade. No test for Unknown is needed, as no gain exceeds
                // infinity.
                var cost = Cost(row.ItemID) + LevelsOf(gear, gear.MaxEquipmentLevel) + PriceOf(row);
                if (Yield(row.ResultItemID) is var gain && gain > cost)
                    yield return ("EquipmentUpgrade", $"{row.ItemID} costs only {cost:0} gold but brings {gain:0}");
            }
        foreach (var gear in _tables.ItemEquipmentTable.arrayData)
            if (Cost(gear.ItemID) is < Unknown and var plain)
            {
                // Levels and enchants are checked apart, each starting from the plain item.
                for (var level = 1; level <= gear.MaxEquipmentLevel; level++)
                    if (Yield(gear.ItemID, level) is var gain && gain > plain + LevelsOf(gear, level))
                        yield return (
                            "EquipmentLevel",
                            $"{gear.ItemID} of level {level} costs only {plain + LevelsOf(gear, level):0} gold but brings {gain:0}"
                        );
                // The index is the enchant level; entry 0 is the plain item and costs nothing
                // more.
                var sharp = Sharpening(gear);
                for (var enchant = 1; enchant < sharp.Length; enchant++)
                    if (Yield(gear.ItemID, enchant: enchant) is var gain && gain > plain + sharp[enchant])
                        yield return (
                            "EquipmentEnchant",
                            $"{gear.ItemID} +{enchant} costs only {plain + sharp[enchant]:0} gold but brings {gain:0}"
                        );
            }
        // Starts at 2, since a gem has level 1 from the beginning.
        foreach (var gem in _tables.ItemGemTable.arrayData)
            for (var level = 2; level <= gem.MaxGemLevel; level++)
                if (Cost(gem.ItemID) + DustOf(gem, level) is < Unknown and var cost && Yield(gem.ItemID, level) is var gain && gain > cost)
                    yield return ("GemLevel", $"{gem.ItemID} of level {level} costs only {cost:0} gold but brings {gain:0}");
        // Takes two gems of the highest level, with the dust for both, and the gold for combining
        // them.
        foreach (var row in _tables.GemComposeTable.arrayData)
            if (_tables.ItemGemTable.TryGetData(row.ItemID) is { } gem)
                if (
                    2 * (Cost(row.ItemID) + DustOf(gem, gem.MaxGemLevel)) + row.GoldCost is < Unknown and var cost
                    && Yield(row.ResultItemID) is var gain
                    && gain > cost
                )
                    yield return ("GemCompose", $"{row.ItemID} costs only {cost:0} gold but brings {gain:0}");
        foreach (var gain in GainsOfCompanions())
            yield return gain;
    }

    /// <summary>Finds levels that cost something but give nothing: of a guild's buildings, and of gear, whose stats are shown as
    /// integers.</summary>
    IEnumerable<(string Table, string What)> LevelsForNothing()
    {
        foreach (var gear in _tables.ItemEquipmentTable.arrayData)
            if (gear is { MaxEquipmentLevel: > 0, MainStatPerEquipmentLevel: < 1 })
                yield return ("ItemEquipment", $"not every level of {gear.ItemID} raises its main stat");
        // Compares a level only with the one right before it. A level that gives the same is
        // reported only if it asks more gold or more dark aether than that one.
        foreach (var row in _tables.GuildBuildingTable.arrayData)
            if (
                row.BuildingLevel > 1
                && _tables.GuildBuildingTable.TryGetData(row.BuildingType, row.BuildingLevel - 1) is { } before
                && (row.GoldCost > before.GoldCost || row.DarkAetherCost > before.DarkAetherCost)
                && (row.Value, row.Value2) == (before.Value, before.Value2)
            )
                yield return (
                    "GuildBuilding",
                    $"{row.BuildingType} of level {row.BuildingLevel} costs more than the level before and gives the same"
                );
    }

    /// <summary>Finds qualities whose levels have different prices. Several levels at once cost as much for each as the last one for gear,
    /// and as the first one for gems, so that one of the two ways would waste the player's money.</summary>
    IEnumerable<(string Table, string What)> UnevenLevels()
    {
        // Level 0 of gear and level 1 of gems are left out, because they are where an item starts
        // and nobody pays to reach them.
        var gear = _tables
            .EquipmentLevelTable.arrayData.Where(static row => row.EquipmentLevel > 0)
            .Select(static row => (Table: "EquipmentLevel", row.ItemQualityType, Price: row.MysticShardCost));
        var gems = _tables
            .GemLevelTable.arrayData.Where(static row => row.GemLevel > 1)
            .Select(static row => (Table: "GemLevel", row.ItemQualityType, Price: row.MysticDustCost));
        // Distinct leaves one row for each different price, so a second row in a group means
        // uneven prices: 5, 5 and 8 become 5 and 8.
        foreach (var quality in gear.Concat(gems).Distinct().GroupBy(static row => (row.Table, row.ItemQualityType)))
            if (quality.Count() > 1)
                yield return (quality.Key.Table, $"the levels of quality {quality.Key.ItemQualityType} have different prices");
    }

    /// <summary>Finds ways to combine two items whose price in gold alone is higher than the market's price for the result.</summary>
    IEnumerable<(string Table, string What)> DearCombinations()
    {
        var gear = _tables.EquipmentComposeTable.arrayData.Select(static row => ("EquipmentCompose", row.ResultItemID, row.GoldCost));
        var gems = _tables.GemComposeTable.arrayData.Select(static row => ("GemCompose", row.ResultItemID, row.GoldCost));
        var companions = _tables.ItemCollectionCompoundTable.arrayData.Select(static row =>
            ("ItemCollectionCompound", row.ItemID, row.GoldCost)
        );
        // The two items used up aren't counted, so the gold alone must be dearer to be reported. A
        // result that the market doesn't sell asks for infinity and is never reported.
        foreach (var (table, item, price) in gear.Concat(gems).Concat(companions))
            if (MarketAsks(item) is var asked && price > asked)
                yield return (table, $"combining two items costs {price} gold, but the market sells the result {item} for {asked}");
    }

    /// <summary>The average cost of repairing an item of this quality, with the cheapest kit.</summary>
    double Mending(int quality)
    {
        const int mends = 2;
        // Dividing by the chance gives the average over repeated attempts: 100 gold for each try
        // at a chance of 0.5 makes 200. The gold and the number of kits follow the quality of the
        // broken item, but the chance follows the quality of the kit. A quality without a row
        // costs 0 and so is never reported.
        return _tables.EquipmentRepairTable.TryGetData(quality) is not { } row
            ? 0
            : _tables
                .ItemMaterialTable.arrayData.Where(static kit => kit.MaterialType == mends)
                .Select(kit =>
                    (row.GoldCost + Amount(kit.ItemID, row.MaterialCost))
                    / (_tables.EquipmentRepairTable.TryGetData(QualityOf(kit.ItemID))?.RepairChance ?? 0)
                )
                .DefaultIfEmpty(0)
                .Min();
    }

    /// <summary>Finds offers that should pay but leave the player poorer: companions' missions, unbinding an item to sell it, and repairing,
    /// upgrading, combining or crafting an item that others sell for less. Potions, meals and enchanting are meant to cost, so they aren't
    /// checked.</summary>
    public IEnumerable<(string Table, string What)> Losses()
    {
        // How many times dearer than buying a repair, an upgrade or a craft may be. Missions and
        // unbinding are compared without this margin.
        const double dearest = 1.5;
        foreach (var loss in LevelsForNothing().Concat(UnevenLevels()).Concat(DearCombinations()))
            yield return loss;
        // Gear with an unknown cost is never reported, since nothing is dearer than infinity.
        foreach (var gear in _tables.ItemEquipmentTable.arrayData)
            if (Mending(QualityOf(gear.ItemID)) is var cost && cost > Cost(gear.ItemID) * dearest)
                yield return ("EquipmentRepair", $"repairing {gear.ItemID} costs {cost:0} gold, but a new one only {Cost(gear.ItemID):0}");
        // Only missions paid in gold are compared, and their reward counts at what a trader gives
        // for it, so a reward that can't be sold counts as 0.
        foreach (var mission in _tables.DispatchMission.arrayData)
            if (mission.CostType == Gold && mission.RewardAmount * TraderPays(mission.Reward) is var reward && mission.Cost > reward)
                yield return ("DispatchMission", $"{mission.MissionID} costs {mission.Cost} gold but brings only {reward:0}");
        // The best yield among the gear of each quality. If even that doesn't pay for unbinding,
        // no item of the quality does. Qualities without gear have no entry and are skipped below.
        var worth = _tables
            .ItemEquipmentTable.arrayData.GroupBy(gear => QualityOf(gear.ItemID))
            .ToDictionary(static pieces => pieces.Key, pieces => pieces.Max(gear => Yield(gear.ItemID)));
        foreach (var row in _tables.EquipmentUnbindTable.arrayData)
            if (
                worth.TryGetValue(row.ItemQualityType, out var best)
                && row.GoldCost + Amount(row.MaterialItemID, row.MaterialCost) is var cost
                && cost > best
            )
                yield return (
                    "EquipmentUnbind",
                    $"unbinding quality {row.ItemQualityType} costs {cost:0} gold, but its best item brings only {best:0}"
                );
        // The item given up counts at what it would sell for at its highest level, not at what it
        // cost as in Gains: this is what the player forgoes by upgrading it.
        foreach (var row in _tables.EquipmentUpgradeTable.arrayData)
            if (
                _tables.ItemEquipmentTable.TryGetData(row.ItemID) is { } gear
                && Yield(row.ItemID, gear.MaxEquipmentLevel) + PriceOf(row) is var cost
                && MarketAsks(row.ResultItemID) is var asked
                && cost > asked * dearest
            )
                yield return (
                    "EquipmentUpgrade",
                    $"upgrading {row.ItemID} costs {cost:0} gold, but the market sells the result for {asked}"
                );
        // Divides the cost of one attempt by the average number of items it makes. With a rate of
        // 0.5 and one item, an attempt for 100 gold means 200 for each item. The cheaper of trader
        // and market is the price to beat.
        foreach (var recipe in _tables.CraftRecipeTable.arrayData)
            if (
                CostOf(recipe) / (recipe.CraftRate * recipe.ItemAmount) is < Unknown and var cost
                && Math.Min(_prices.TraderAsks(Piece(recipe.ItemID)), MarketAsks(recipe.ItemID)) is var asked
                && cost > asked * dearest
            )
                yield return ("CraftRecipe", $"{recipe.CraftRecipeID} costs {cost:0} gold for each item, which others sell for {asked:0}");
    }

    /// <summary>The market's price for one of these items; infinite if it never sells them.</summary>
    double MarketAsks(int item) =>
        _tables.ItemTable.TryGetData(item) is { MarketGoodsID: > 0 } ? Prices.FairPrice(_prices.FirstPriceOf(Piece(item))) : Unknown;

    /// <summary>
    /// Gold is worth itself. Items that can't be sold, or aren't in the table, bring 0. Unlike
    /// Yield, this ignores the market and the content of boxes.
    /// </summary>
    double TraderPays(int item) =>
        item == Gold ? 1
        : _tables.ItemTable.TryGetData(item) is { IsSellable: 1 } ? _prices.TraderPays(Piece(item), 1)
        : 0;

    /// <summary>The cost of this many items. An amount of 0 costs nothing, even if nobody sells the item.</summary>
    double Amount(int item, int amount) => amount > 0 ? amount * Cost(item) : 0;

    /// <summary>The price of an upgrade, without the item itself.</summary>
    double PriceOf(TData_EquipmentUpgrade row) =>
        row.GoldCost
        + Amount(row.MaterialItem, row.MaterialCost)
        + Amount(row.MaterialItem2, row.MaterialCost2)
        + Amount(row.MaterialItem3, row.MaterialCost3)
        + Amount(row.MaterialItem4, row.MaterialCost4)
        + Amount(row.MaterialItem5, row.MaterialCost5);

    /// <summary>Gains from feeding companions and from combining two companions or two costumes.</summary>
    IEnumerable<(string Table, string What)> GainsOfCompanions()
    {
        // Starts at 2, since Piece gives a companion level 1 at least and MealsOf counts the steps
        // from there.
        foreach (var companion in _tables.ItemCollectionTable.arrayData)
            for (var level = 2; level <= companion.MaxLevel; level++)
                if (Cost(companion.ItemID) + MealsOf(companion, level) is < Unknown and var cost)
                    if (Yield(companion.ItemID, level) is var gain && gain > cost)
                        yield return (
                            "ItemCollectionLevel",
                            $"{companion.ItemID} of level {level} costs only {cost:0} gold but brings {gain:0}"
                        );
        foreach (var row in _tables.ItemCollectionCompoundTable.arrayData)
        {
            // Finds the cheapest companion that fits the row, fed to its highest level. Companions
            // without a changeform count as type 0. If none fits, the cost stays Unknown and the
            // row is skipped; otherwise it is doubled, as two are combined.
            var grown = _tables
                .ItemCollectionTable.arrayData.Where(one =>
                    one.IsGrowMaterial == 0
                    && TypeOf(one.ItemID) == row.ItemType
                    && QualityOf(one.ItemID) == row.CollectionGradeType
                    && (_tables.ItemChangeformTable.TryGetData(one.ItemID)?.ChangeformType ?? 0) == row.ChangeformType
                )
                .Select(one => Cost(one.ItemID) + MealsOf(one, one.MaxLevel))
                .DefaultIfEmpty(Unknown)
                .Min();
            if (2 * grown + row.GoldCost is < Unknown and var cost && Yield(row.ItemID) is var gain && gain > cost)
                yield return ("ItemCollectionCompound", $"{row.ItemID} costs only {cost:0} gold but brings {gain:0}");
        }
        // Costumes without a known cost are dropped here, so the sum of any pair below is finite.
        var dresses = _tables.ItemCostumeTable.arrayData.Where(dress => dress.CompoundAble > 0 && Cost(dress.ItemID) < Unknown).ToList();
        // Tries pairs whose qualities add up to the row's value. The slot is asked only of the
        // main costume, and a costume may be paired with a second copy of itself.
        foreach (var row in _tables.CostumeCompoundTable.arrayData)
        foreach (var main in dresses.Where(dress => dress.CostumeEquipSlotType == row.CostumeEquipSlotType))
        foreach (var other in dresses.Where(dress => QualityOf(main.ItemID) + QualityOf(dress.ItemID) == row.CompoundValue))
            if (Cost(main.ItemID) + Cost(other.ItemID) is var cost && Yield(row.ItemID) is var gain && gain > cost)
                yield return ("CostumeCompound", $"{main.ItemID} and {other.ItemID} cost only {cost:0} gold but bring {gain:0}");
    }

    int TypeOf(int item) => _tables.ItemTable.TryGetData(item)?.ItemType ?? 0;

    /// <summary>The cost of feeding a companion up to a level, with the cheapest food of its kind.</summary>
    double MealsOf(TData_ItemCollection companion, int level)
    {
        // The price of one point of experience: a food for 20 gold with a fee of 10 that supplies
        // 60 points costs 0.5, if the usual meal factor is 1. Food that supplies nothing comes out
        // infinite and loses. The list can't be empty for a companion from this table, because it
        // matches its own type.
        var price = _tables
            .ItemCollectionTable.arrayData.Where(food => TypeOf(food.ItemID) == TypeOf(companion.ItemID))
            .Select(food =>
                (Cost(food.ItemID) + companion.GoldCost)
                / ((_tables.ItemCollectionLevelTable.TryGetData(food.ItemID, 1)?.SupplyExpValue ?? 0) * _prices.UsualMeal)
            )
            .Min();
        // The second argument of Range is a count, so level 4 adds up the steps 2, 3 and 4, and
        // level 1 adds none. The level must be at least 1, as a negative count throws.
        return Enumerable
                .Range(2, level - 1)
                .Sum(step => _tables.ItemCollectionLevelTable.TryGetData(companion.ItemID, step)?.RequireExpValue ?? 0) * price;
    }

    // ---- Costs

    double Cost(int item) => item == Gold ? 1 : _costs.GetValueOrDefault(item, Unknown);

    /// <summary>The price in gold. Free goods count as not for sale: they are occasional gifts.</summary>
    double PriceOf(TData_Goods goods) =>
        goods.Price <= 0 ? Unknown
        : goods.CurrencyType == Gold ? _prices.LowestPriceOf(goods)
        : goods.CurrencyType is BlueTolen or GoldTolen && goods.ItemID != Gold && _goldForTolen > 0
            ? _prices.LowestPriceOf(goods) * _goldForTolen
        : Unknown;

    /// <summary>Finds the lowest cost of each item from shops, the market's own sellers, recipes and breaking. It repeats until no cost
    /// falls any more, since one item's cost depends on others.</summary>
    void FindCosts()
    {
        // Set by Offer when a cost falls, which asks for one more round.
        bool cheaper;
        void Offer(int item, double price)
        {
            // Written as a negation so that a price that isn't a number is refused too, as any
            // comparison with it is false. The margin keeps tiny rounding differences from
            // starting round after round.
            if (!(price < Cost(item) - 0.001))
                return;
            _costs[item] = price;
            cheaper = true;
        }
        // A cost found late in a round can lower one that was worked out earlier: broken gear may
        // make a material cheaper, and with it a recipe that has already been priced.
        do
        {
            cheaper = false;
            // An offer is split over its pieces: 5 for 100 gold cost 20 each. Requiring an amount
            // above 0 avoids dividing by zero.
            foreach (var goods in _tables.GoodsTable.arrayData)
                if (goods is { Duration: 0, Amount: > 0 })
                    Offer(goods.ItemID, PriceOf(goods) / goods.Amount);
            foreach (var sold in _tables.MarketItemListTable.arrayData)
                Offer(sold.ItemId, Prices.FairPrice(_prices.FirstPriceOf(Piece(sold.ItemId))));
            // The cost of an attempt, spread over the items that it makes on average.
            foreach (var recipe in _tables.CraftRecipeTable.arrayData)
                Offer(recipe.ItemID, CostOf(recipe) / (recipe.CraftRate * recipe.ItemAmount));
            // Buying gear to break it is also a source: a piece for 300 gold that breaks into 10
            // shards offers them at 30. The row of level 0 is used, since fresh gear has had no
            // levels paid for.
            foreach (var gear in _tables.ItemEquipmentTable.arrayData)
                if (_tables.EquipmentLevelTable.TryGetData(QualityOf(gear.ItemID), 0) is { BreakResultAmount: > 0 } broken)
                    Offer(broken.BreakResultItemID, Cost(gear.ItemID) / broken.BreakResultAmount);
            // Gems start at level 1, so their breaking is read from that row.
            foreach (var gem in _tables.ItemGemTable.arrayData)
                if (_tables.GemLevelTable.TryGetData(QualityOf(gem.ItemID), 1) is { BreakResultAmount: > 0 } broken)
                    Offer(broken.BreakResultItemID, Cost(gem.ItemID) / broken.BreakResultAmount);
        } while (cheaper);
    }

    /// <summary>
    /// The cost of one attempt, whether or not it succeeds; callers divide by the rate or multiply
    /// the gain by it. What a failure leaves counts at its selling value: 100 gold, a rate of 0.8
    /// and a leftover of two items worth 10 each make 100 - 0.2 * 2 * 10 = 96.
    /// </summary>
    double CostOf(TData_CraftRecipe recipe)
    {
        var cost =
            recipe.CostType == Gold ? recipe.CostValue
            : recipe.CostType == BlueTolen ? recipe.CostValue * _goldForTolen
            : Unknown;
        // A recipe without materials has no list and costs only its price. One material that can't
        // be had makes the whole recipe Unknown.
        foreach (var row in _tables.CraftMaterialTable.TryGetDataListById(recipe.CraftRecipeID) ?? [])
            cost += row.Amount * Cost(row.MaterialItemID);
        // The item that a failed attempt leaves lowers the cost.
        return recipe.CraftFailRewardItem > 0
            ? cost - (1 - recipe.CraftRate) * recipe.CraftFailRewardItemAmount * Yield(recipe.CraftFailRewardItem)
            : cost;
    }

    /// <summary>
    /// The total from level 0 up to this level, not the price of the last step. A level without a
    /// row adds nothing.
    /// </summary>
    double LevelsOf(TData_ItemEquipment gear, int level) =>
        Enumerable.Range(1, level).Sum(step => _tables.EquipmentLevelTable.TryGetData(QualityOf(gear.ItemID), step)?.MysticShardCost ?? 0)
        * Cost(Shard);

    /// <summary>
    /// Like LevelsOf, but the steps begin at 2, so a gem of level 1 needs no dust.
    /// </summary>
    double DustOf(TData_ItemGem gem, int level) =>
        Enumerable.Range(2, level - 1).Sum(step => _tables.GemLevelTable.TryGetData(QualityOf(gem.ItemID), step)?.MysticDustCost ?? 0)
        * Cost(Dust);

    /// <summary>The average cost of each enchant level, with the cheapest stone for each step. A failed attempt lowers the level.</summary>
    double[] Sharpening(TData_ItemEquipment gear)
    {
        const int sharpens = 1;
        // Has one entry more than the highest enchant, so that the level itself is the index. Each
        // entry builds on lower ones, so the loop must go upwards.
        var costs = new double[gear.MaxEnchantLevel + 1];
        for (var level = 1; level < costs.Length; level++)
        {
            // Without a row the level stays Unknown, and no gain is reported for it.
            costs[level] = Unknown;
            if (_tables.EquipmentEnchantTable.TryGetData(level) is not { } row)
                continue;
            foreach (var stone in _tables.ItemMaterialTable.arrayData.Where(stone => stone.MaterialType == sharpens))
            {
                // The product may exceed 1. The double step is therefore tested before the cap
                // below, and on the row of the level before, since that attempt starts two levels
                // down.
                var chance = row.SuccessChance * stone.Parameter;
                var from = level - 1;
                // A stone whose chance covers two levels raises the item by two at once.
                if (
                    level > 1
                    && _tables.EquipmentEnchantTable.TryGetData(level - 1) is { } lower
                    && lower.SuccessChance * stone.Parameter >= 2
                )
                    (from, chance) = (level - 2, 1);
                chance = Math.Min(1, chance);
                // Keeps the level after a failure between 0 and the starting level, so that a
                // failure never counts as progress and the index stays valid.
                var fallsTo = Math.Clamp(row.EnchantLevelOnFail, 0, from);
                var attempt = row.GoldCost + row.MaterialCost * Cost(stone.ItemID);
                // After a failure the lost levels must be paid for again before the next try. With
                // 100 for the starting level, 40 for the one it falls to, 30 for an attempt and a
                // chance of 0.5, the step costs (30 + 0.5 * 60) / 0.5 = 120, and the total is 220.
                // The cheapest stone wins.
                costs[level] = Math.Min(costs[level], costs[from] + (attempt + (1 - chance) * (costs[from] - costs[fallsTo])) / chance);
            }
        }
        return costs;
    }

    // ---- Yields

    int QualityOf(int item) => _tables.ItemTable.TryGetData(item)?.ItemQualityType ?? 0;

    /// <summary>
    /// Describes a single piece for the price formulas. Gems and companions have no level 0, so
    /// they are raised to 1 when the caller gives none.
    /// </summary>
    HeldItem Piece(int item, int level = 0, int enchant = 0) =>
        new()
        {
            Item = item,
            Amount = 1,
            Level = Math.Max(level, _tables.ItemGemTable.IsValidData(item) || _tables.ItemCollectionTable.IsValidData(item) ? 1 : 0),
            Enchant = enchant,
        };

    /// <summary>The most gold that an item brings, sold as it is or opened. A bound item can only be sold to a trader.</summary>
    double Yield(int item, int level = 0, int enchant = 0, bool isBound = false)
    {
        // Without this, gold as a reward or as goods would be looked up like an ordinary item.
        if (item == Gold)
            return 1;
        if (_tables.ItemTable.TryGetData(item) is not { } row)
            return 0;
        var piece = Piece(item, level, enchant);
        // Being bound doesn't matter to a trader, so this applies in both cases.
        var best = row.IsSellable == 1 ? _prices.TraderPays(piece, 1) : 0.0;
        // On the market an item brings no more than a trader would ask for it, nor more than the
        // cap on its worth, and the fee is taken off: with 200 and 150 and a fee of 0.1, the
        // seller gets 135.
        if (row.MarketGoodsID > 0 && row.ItemBelongType != 2 && !isBound)
            best = Math.Max(
                best,
                Math.Min(_prices.TraderAsks(piece), (double)_prices.WorthOf(piece) * Prices.MostPaid) * (1 - _prices.Fee)
            );
        // A box is worth the better of selling it closed and opening it. Inside calls Yield for
        // each reward, so boxes within boxes are followed, and being bound passes on to their
        // content.
        return _tables.ItemTreasureBoxTable.TryGetData(item) is { } box ? Math.Max(best, Inside(box, isBound)) : best;
    }

    /// <summary>The average value of a box's content, for the class that gets the most from it.</summary>
    double Inside(TData_ItemTreasureBox box, bool isBound)
    {
        var rows = _tables.ItemTreasureBoxRewardTable.TryGetDataListById(box.ItemID) ?? [];
        return _tables
            .ClassTable.arrayData.Select(one => one.ClassID)
            .DefaultIfEmpty(0)
            .Max(hero =>
            {
                // Rows of class 0 are for everyone. If the class table is empty, only these rows
                // count.
                var inside = rows.FindAll(row => row.ClassID == 0 || row.ClassID == hero);
                // Rewards that last only for a time can't be turned into gold here and count as 0.
                // From 1 to 3 pieces count as 2.
                double ValueOf(TData_ItemTreasureBoxReward row) =>
                    row.Duration > 0 ? 0 : (row.MinAmount + row.MaxAmount) / 2.0 * Yield(row.RewardItemID, isBound: isBound);
                // A package gives all its rows, so their values are added. Other boxes are
                // averaged by weight: weights 3 and 1 with values 10 and 50 make (30 + 50) / 4 =
                // 20. The lower limit of 1 avoids dividing by zero when there are no rows or
                // weights.
                return box.TreasureBoxType == Package
                    ? inside.Sum(ValueOf)
                    : inside.Sum(row => row.Weight * ValueOf(row)) / Math.Max(1, inside.Sum(row => row.Weight));
            });
    }
}
