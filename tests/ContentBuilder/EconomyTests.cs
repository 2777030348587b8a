/*
 * Checks which prices Economy reports in small tables made by hand: Gains lists ways to earn gold
 * from bought things, Losses lists work that costs more than it is worth. The constructor fills
 * the items that the tests share, and each test adds the rows for its own case. xUnit creates a
 * new instance for each case, so no rows leak from one to the next. Economy is created last, when
 * the tables are full. One test asks Goals instead, whether a mission can be completed at all.
 */
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.ContentBuilder.Tests;

public class EconomyTests
{
    const int Gold = 1,
        Hide = 30,
        Boots = 31,
        WornBoots = 32,
        MarketBoots = 33,
        Sack = 40;

    readonly GameTables _tables = new();

    /// <summary>
    /// The first row has its own parameter because a lone new() in the place of the params array
    /// would be taken for the array itself. For the same reason a call with exactly two rows must
    /// name the type of the second one.
    /// </summary>
    static void Fill<T>(TableData<T> table, T first, params T[] others)
        where T : class, ITableRow, new() => table.Take((T[])[first, .. others]);

    /// <summary>Traders buy a hide for 60 gold and boots for 100. A sack contains two hides on average. The market's boots, into which worn
    /// ones can be upgraded, bring some 160 gold there and cost 180.</summary>
    public EconomyTests()
    {
        static TData_Item Sellable(int id, int price) =>
            new()
            {
                ItemID = id,
                IsSellable = 1,
                SellPrice = price,
            };
        Fill(
            _tables.ItemTable,
            new() { ItemID = Gold },
            Sellable(Hide, 60),
            Sellable(Boots, 100),
            new() { ItemID = WornBoots, ItemType = 14 },
            new()
            {
                ItemID = MarketBoots,
                ItemType = 14,
                ItemQualityType = 2,
                BasePrice = 150,
                MarketGoodsID = 204,
                MarketBasePriceRate = 1,
            },
            new() { ItemID = Sack }
        );
        Fill(_tables.DesignerConfigTable, new() { Name = "MarketBasicCost", Value = 1 });
        Fill(_tables.ItemEquipmentTable, new() { ItemID = WornBoots }, new TData_ItemEquipment { ItemID = MarketBoots });
        Fill(_tables.ItemTreasureBoxTable, new() { ItemID = Sack });
        // As the sack's only reward, this row is certain to be drawn. Its average of (1 + 3) / 2 =
        // 2 hides makes a sack worth 2 * 60 = 120 gold, the limit used in the tests below.
        Fill(
            _tables.ItemTreasureBoxRewardTable,
            new()
            {
                ItemID = Sack,
                RewardItemID = Hide,
                MinAmount = 1,
                MaxAmount = 3,
                Weight = 1,
            }
        );
    }

    /// <summary>Offers an item as goods 7.</summary>
    void Offer(int item, int price, int amount = 1) =>
        Fill(
            _tables.GoodsTable,
            new()
            {
                GoodsID = 7,
                ItemID = item,
                CurrencyType = Gold,
                Price = price,
                Amount = amount,
            }
        );

    /// <summary>
    /// A price equal to the proceeds is accepted, one gold less is not. The whole amount counts:
    /// ten hides bring 10 * 60 = 600, so 500 is too cheap.
    /// </summary>
    [Theory]
    [InlineData(Hide, 60, 1, null)]
    [InlineData(Hide, 59, 1, "costs only 59 gold but brings 60")]
    [InlineData(Hide, 500, 10, "costs only 500 gold but brings 600")]
    [InlineData(Sack, 120, 1, null)]
    [InlineData(Sack, 100, 1, "costs only 100 gold but brings 120")]
    public void OpeningBoughtItemsBringsNoProfit(int item, int price, int amount, string? gain)
    {
        Offer(item, price, amount);
        // Each gain is a pair of table name and message, and the message starts with the GoodsID,
        // 7.
        Assert.Equal(gain is null ? [] : [("Goods", $"7 {gain}")], new Economy(_tables).Gains());
    }

    /// <summary>
    /// What counts is the gold per token. A hide for 4 tokens brings 60 / 4 = 15 each and passes,
    /// for 3 it brings 20 and is refused, unless a purchase limit is set. A sack for 7 brings 120 /
    /// 7, about 17, and is refused too.
    /// </summary>
    [Theory]
    [InlineData(Hide, 2, 4, 0, false)]
    [InlineData(Hide, 2, 3, 0, true)]
    [InlineData(Hide, 2, 3, 1, false)]
    [InlineData(Sack, 15, 7, 0, true)]
    [InlineData(MarketBoots, 2, 1, 0, false)]
    public void UnlimitedGoodsForTolensBringLittleGold(int item, int currency, int price, int limit, bool isRefused)
    {
        Offer(item, price);
        var goods = _tables.GoodsTable.arrayData[0];
        (goods.CurrencyType, goods.PurchaseLimitCount) = (currency, limit);
        Assert.Equal(isRefused, new Economy(_tables).Gains().Any());
    }

    /// <summary>
    /// Boots sell for 100. With a hide for 80, a fee of 100 makes 180 and brings no profit, while a
    /// fee of 10 makes 90 and does. At a chance of one half the same 90 bring only 50 on average.
    /// </summary>
    [Theory]
    [InlineData(1, 100, false)]
    [InlineData(1, 10, true)]
    [InlineData(0.5f, 10, false)]
    public void CraftingFromBoughtItemsBringsNoProfit(float chance, int cost, bool gains)
    {
        // At 80 the hide costs more than the 60 it brings, so the goods themselves are no gain and
        // only the recipe can be reported.
        Offer(Hide, 80);
        Fill(
            _tables.CraftRecipeTable,
            new()
            {
                CraftRecipeID = 3,
                ItemID = Boots,
                ItemAmount = 1,
                CraftRate = chance,
                CostType = Gold,
                CostValue = cost,
            }
        );
        Fill(
            _tables.CraftMaterialTable,
            new()
            {
                CraftRecipeID = 3,
                MaterialItemID = Hide,
                Amount = 1,
            }
        );
        Assert.Equal(gains, new Economy(_tables).Gains().Any());
    }

    /// <summary>
    /// Crafting may cost up to one and a half times the shop's price: 150 * 1.5 = 225. Failures are
    /// counted in, so a fee of 113 at a chance of one half means 226 for each finished pair and is
    /// refused.
    /// </summary>
    [Theory]
    [InlineData(1, 225, false)]
    [InlineData(1, 226, true)]
    [InlineData(0.5f, 113, true)]
    public void CraftingCostsLittleMoreThanBuying(float chance, int cost, bool isRefused)
    {
        Offer(Boots, 150);
        Fill(
            _tables.CraftRecipeTable,
            new()
            {
                ItemID = Boots,
                ItemAmount = 1,
                CraftRate = chance,
                CostType = Gold,
                CostValue = cost,
            }
        );
        Assert.Equal(isRefused, new Economy(_tables).Losses().Any());
    }

    /// <summary>
    /// The mission's two hides bring 120, so a cost of 121 is a loss. Unbinding is compared for
    /// quality 2, that of the market boots, and passes at 150 but not at 200. The upgrade may cost
    /// 200, somewhat more than the 180 for which its result can be bought, but not 300.
    /// </summary>
    [Theory]
    [InlineData(120, 150, 200, null)]
    [InlineData(121, 0, 0, "DispatchMission")]
    [InlineData(0, 200, 0, "EquipmentUnbind")]
    [InlineData(0, 0, 300, "EquipmentUpgrade")]
    public void MissionsUnbindingAndUpgradesCostNoMoreThanTheyBring(int mission, int unbinding, int upgrade, string? loses)
    {
        Fill(
            _tables.DispatchMission,
            new()
            {
                MissionID = 1,
                CostType = Gold,
                Cost = mission,
                Reward = Hide,
                RewardAmount = 2,
            }
        );
        Fill(_tables.EquipmentUnbindTable, new() { ItemQualityType = 2, GoldCost = unbinding });
        Fill(
            _tables.EquipmentUpgradeTable,
            new()
            {
                ItemID = WornBoots,
                ResultItemID = MarketBoots,
                GoldCost = upgrade,
            }
        );
        // The whole list is compared, so a case also fails if a second table is reported beside
        // the expected one.
        Assert.Equal(loses is null ? [] : [loses], new Economy(_tables).Losses().Select(static loss => loss.Table));
    }

    /// <summary>
    /// The first case passes in all respects, and each other case spoils one value. Growth of 0.8
    /// per level is too little, and 18 shards for the second level are too many after 16 for the
    /// first. Combining may cost 180 but not 181, mending 225 but not 226, where 225 is one and a
    /// half times the shop's 150.
    /// </summary>
    [Theory]
    [InlineData(1, 16, 180, 225, null)]
    [InlineData(0.8f, 16, 0, 0, "ItemEquipment")]
    [InlineData(1, 18, 0, 0, "EquipmentLevel")]
    [InlineData(1, 16, 181, 0, "EquipmentCompose")]
    [InlineData(1, 16, 0, 226, "EquipmentRepair")]
    public void TheSmithsWorkIsWorthItsPrice(float growth, int secondLevel, int combining, int mending, string? loses)
    {
        const int kit = 50;
        Offer(MarketBoots, 150);
        Fill(
            _tables.ItemEquipmentTable,
            new()
            {
                ItemID = MarketBoots,
                MaxEquipmentLevel = 2,
                MainStatPerEquipmentLevel = growth,
            }
        );
        Fill(
            _tables.EquipmentLevelTable,
            new() { ItemQualityType = 2 },
            new()
            {
                ItemQualityType = 2,
                EquipmentLevel = 1,
                MysticShardCost = 16,
            },
            new()
            {
                ItemQualityType = 2,
                EquipmentLevel = 2,
                MysticShardCost = secondLevel,
            }
        );
        Fill(_tables.EquipmentComposeTable, new() { ResultItemID = MarketBoots, GoldCost = combining });
        Fill(_tables.ItemMaterialTable, new() { ItemID = kit, MaterialType = 2 });
        Fill(
            _tables.EquipmentRepairTable,
            new() { RepairChance = 1 },
            new TData_EquipmentRepair { ItemQualityType = 2, GoldCost = mending }
        );
        Assert.Equal(loses is null ? [] : [loses], new Economy(_tables).Losses().Select(static loss => loss.Table));
    }

    [Theory, InlineData(2, false), InlineData(3, true)]
    public void MissionsNeedNoMoreStoryQuestsThanExist(int asked, bool isTooMuch)
    {
        static TData_ChapterMainQuest Quest(int id, int order) =>
            new()
            {
                ChapterID = 1,
                ClassID = 1,
                Order = order,
                QuestID = id,
            };
        // The last two quests are alternatives: a hero can do only one of them.
        Fill(_tables.ChapterMainQuestTable, Quest(1, 1), Quest(2, 2), Quest(3, 2));
        // The quests that one hero can do are counted by their Order, not by their rows. Three
        // rows with two different orders allow 2, so a phase that asks for 3 is out of reach.
        Fill(_tables.MissionTable, new() { MissionID = 2, MissionObjectiveType = (int)Merit.MainQuest });
        Fill(
            _tables.MissionPhaseTable,
            new()
            {
                MissionID = 2,
                Index = 1,
                ObjectiveValue = asked,
            }
        );
        Assert.Equal(isTooMuch, Goals.OutOfReach(_tables).Any());
    }

    /// <summary>
    /// Level 1 costs 1000 and gives 95. A level 2 for 2000 must raise at least one of the two
    /// values, so 96 passes, and so does 95 with a second value of 5. At an unchanged cost of 1000
    /// equal values are accepted.
    /// </summary>
    [Theory]
    [InlineData(2000, 95, 0, true)]
    [InlineData(2000, 96, 0, false)]
    [InlineData(2000, 95, 5, false)]
    [InlineData(1000, 95, 0, false)]
    public void AHigherLevelOfAGuildsBuildingGivesMoreForMoreGold(int cost, int value, int value2, bool isRefused)
    {
        static TData_GuildBuilding Level(int level, int cost, int value, int value2 = 0) =>
            new()
            {
                BuildingType = 8,
                BuildingLevel = level,
                GoldCost = cost,
                Value = value,
                Value2 = value2,
            };
        Fill(_tables.GuildBuildingTable, Level(1, 1000, 95), Level(2, cost, value, value2));
        Assert.Equal(isRefused, new Economy(_tables).Losses().Any());
    }
}
