/*
 * Runs ConstMarket against table rows that the constructor installs anew for each test, since
 * xUnit creates an instance per test. One test computes prices from these rows alone. Another
 * loads the registered counts per kind and a list of offers, changes them through updates, and
 * reads them back filtered and sorted. The last does the same with the player's own offers and the
 * trade log. ConstMarket keeps these lists between calls, so later assertions in a test rest on
 * the calls before them.
 */
namespace Vandor.Client.Tests;

/// <summary>Tests of the market's prices, orders and lists, with tables of a few rows.</summary>
public class MarketTests : ClientTest
{
    const int Sword = 10,
        Gem = 11,
        Pony = 12,
        Cloak = 20;

    readonly GameTables _tables = new();

    public MarketTests()
    {
        GExcelTableMgr.Use(_tables);
        // The default rate of 1 leaves a price as it is, so only rows that pass another rate show
        // its effect.
        TData_Item Row(int id, eItemType type, int price, int quality = 1, float rate = 1, int place = 101) =>
            new()
            {
                ItemID = id,
                Name = "name" + id,
                ItemType = (int)type,
                ItemQualityType = quality,
                BasePrice = price,
                MarketBasePriceRate = rate,
                MarketGoodsID = place,
            };
        // The prices of the two currency rows serve as factors: the cost of levels is multiplied
        // by 2 for shards and by 3 for dust.
        _tables.ItemTable.Take(
            (TData_Item[])
                [
                    Row(13, eItemType.Currency, 2, place: 0),
                    Row(14, eItemType.Currency, 3, place: 0),
                    Row(Sword, eItemType.Equipment, 100, 3, 1.1f),
                    Row(Gem, eItemType.Gem, 50, 5),
                    Row(Pony, eItemType.Mount, 100, 0),
                    Row(Cloak, eItemType.Material, 7, 0, 0.5f),
                ]
        );
        // Levels 0 to 4 cost 10 to 14 shards. The cost of a level is the sum of the rows up to it,
        // so level 2 needs 10 + 11 + 12 = 33.
        _tables.EquipmentLevelTable.Take(
            (TData_EquipmentLevel[])
                [
                    .. Enumerable
                        .Range(0, 5)
                        .Select(level => new TData_EquipmentLevel
                        {
                            ItemQualityType = 3,
                            EquipmentLevel = level,
                            MysticShardCost = 10 + level,
                        }),
                ]
        );
        _tables.GemLevelTable.Take(
            (TData_GemLevel[])
                [
                    new()
                    {
                        ItemQualityType = 5,
                        GemLevel = 0,
                        MysticDustCost = 1,
                    },
                    new()
                    {
                        ItemQualityType = 5,
                        GemLevel = 1,
                        MysticDustCost = 4,
                    },
                ]
        );
        _tables.EquipmentEnchantTable.Take((TData_EquipmentEnchant[])[new() { EnchantLevel = 1, MarketVauleCost = 34 }]);
        // The cast to long drops the fraction, so a rate such as 0.05 is 0 in LongValue and can
        // only be read from Value. Whole numbers such as 1000 are the same in both.
        _tables.DesignerConfigTable.Take(
            (TData_DesignerConfig[])
                [
                    .. new (string Name, float Value)[]
                    {
                        ("MarketBasicCost", 1),
                        ("MarketEquipmentLevelRatePer1", 0.1f),
                        ("MarketEnchantLevelRatePer1", 0.1f),
                        ("MarketLimitMaxRate", 0.3f),
                        ("MarketBasicListNumber", 50),
                        ("MarketSellFees", 0.05f),
                        ("T_Coin_Formula_Value_1", 2),
                        ("T_Coin_Formula_Value_2", 9),
                        ("T_Coin_Formula_Value_3", 1),
                        ("MarketCoinMinAmount", 3),
                        ("MarketCoinMinGoldPrice", 1000),
                    }.Select(
                        (one, index) =>
                            new TData_DesignerConfig
                            {
                                Index = index + 1,
                                Name = one.Name,
                                Value = one.Value,
                                LongValue = (long)one.Value,
                            }
                    ),
                ]
        );
        // Cloak has the MarketGoodsID 101 but no row here, and the lists for 101 leave it out.
        // Their unsorted order is that of these rows.
        _tables.MarketItemListTable.Take(
            (TData_MarketItemlist[])
                [
                    new() { ItemId = Sword, SubCategoryID = 101 },
                    new()
                    {
                        ItemId = Gem,
                        SubCategoryID = 101,
                        RequireTicket = 1,
                    },
                    new() { ItemId = Pony, SubCategoryID = 101 },
                ]
        );
        // This comes after the tables are filled, so that the rows are there for whatever it reads
        // from them.
        ConstDataMgr.InitDictionary();
    }

    [Fact]
    public void The_least_price_counts_levels_enchantment_and_gems()
    {
        // A socket is always sent, and a gem ID of 0 in it adds nothing to the price. In the first
        // case below, the factor 1.3 is 1 plus 0.1 for each of two levels and one enchantment, and
        // 1.1 is the sword's own rate.
        long PriceOf(int item, int level, int enchant = 0, int gem = 0) =>
            ConstMarket.CalculateFirstPrice(
                new()
                {
                    item_id = item,
                    equipment_level = level,
                    enchant_level = enchant,
                    socket_info_list = { new ITEM_SOCKET_INFO { item_id = gem } },
                }
            );
        // 100 + shards (10 + 11 + 12) x 2 + 34 + 50 = 250; x 1.3 = 325; x 1.1 = 357.5, rounded up without an error of floating point
        // numbers.
        Assert.Equal(358, PriceOf(Sword, 2, 1, Gem));
        // Dust costs start at level 0, so a gem of level 1 pays for both rows.
        Assert.Equal(50 + (1 + 4) * 3, PriceOf(Gem, 1));
        // A mount's base price is multiplied by its level: 100 x 3.
        Assert.Equal(300, PriceOf(Pony, 3));
        // 7 x 0.5 = 3.5, which is rounded up.
        Assert.Equal(4, PriceOf(Cloak, 0));
        // An item without a row costs 0 instead of raising an error.
        Assert.Equal(0, PriceOf(99, 0));
        // The limits lie 0.3 to either side and are both rounded up: 333 x 1.3 = 432.9 gives 433,
        // and 333 x 0.7 = 233.1 gives 234.
        Assert.Equal((433, 234), (ConstMarket.GetMarketCurPrice_HighLow(333, true), ConstMarket.GetMarketCurPrice_HighLow(333, false)));
        // A sword at 999 is below MarketCoinMinGoldPrice and yields null, not 0. The gem, whose
        // row has RequireTicket 1, gets the least amount of 3 even at a price of 10.
        Assert.Equal(
            (500, 3, (long?)null),
            (ConstMarket.CoinsFor(Sword, 5000), ConstMarket.CoinsFor(Gem, 10), ConstMarket.CoinsFor(Sword, 999))
        );
    }

    /// <summary>
    /// The creation time equals the ID, so a higher ID also means a newer offer.
    /// </summary>
    static MARKET_ITEM_INFO Offer(long id, MARKET_ITEM_STATE state, long price = 1, int sold = 0) =>
        new()
        {
            market_item_id = id,
            state = state,
            unit_price = price,
            sold_amount = sold,
            create_time = id,
            item_info = new() { item_id = Sword },
        };

    [Fact]
    public void Kinds_are_listed_and_ordered_as_the_player_wants()
    {
        ConstMarket.SetMarketCategoryList([new() { item_id = Gem, registered_count = 2 }, new() { item_id = Sword }]);
        int[] Ids(IEnumerable<MARKET_CATEGORY_INFO> lines) => [.. lines.Select(line => line.item_id)];
        // With true, only kinds with a registered count above 0 remain. With false, the kinds that
        // the server did not mention are listed too.
        Assert.Equal([Gem], Ids(ConstMarket.GetCurrentSelectCategoryList(101, true)));
        Assert.Equal([Sword, Gem, Pony], Ids(ConstMarket.GetCurrentSelectCategoryList(101, false)));
        // A category without any rows gives null, whereas one whose kinds have all sold out gives
        // an empty list, as the end of this test shows.
        Assert.Null(ConstMarket.GetCurrentSelectCategoryList(102, true));
        List<MARKET_CATEGORY_INFO> All() => ConstMarket.GetCurrentSelectCategoryList(101, false);
        // The qualities are 5 for the gem, 3 for the sword and 0 for the pony; false puts the
        // highest first.
        Assert.Equal([Gem, Sword, Pony], Ids(ConstMarket.GetCurrentSelectItemList_SortByGrade(All(), false)));
        Assert.Equal([Pony, Sword, Gem], Ids(ConstMarket.GetCurrentSelectItemList_SortByGrade(All(), true)));
        var none = new List<MARKET_CATEGORY_INFO>();
        // Class 0 means no filter, and the caller gets its own list back, not a copy.
        Assert.Same(none, ConstMarket.GetFilteredClass_MakretCategoryList(0, none));
        // Items for all classes stay in the list of each class.
        _tables.ItemTable.TryGetData(Sword).RequireClassID = (int)ePlayerClassId.Slayer;
        Assert.Equal([Gem, Pony], Ids(ConstMarket.GetFilteredClass_MakretCategoryList(ePlayerClassId.Wizard, All())));

        // The position in the array becomes the offer's ID, so offers 0 and 2 share the price 5.
        ConstMarket.SetMarketItemInfoList([
            .. ((long[])[5, 3, 5]).Select((price, at) => Offer(at, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, price)),
        ]);
        // Offer 1 is known and takes the new price 9. Offer 7 is not in the list, and an update
        // must not add it.
        ConstMarket.UpdateMarketItemList([
            Offer(1, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, 9),
            Offer(7, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE),
        ]);
        long[] Falling() =>
            [.. ConstMarket.GetCurrentSelectItemList_ByLast(new(SORT_OPTION.PRICE, false)).Select(offer => offer.market_item_id)];
        Assert.Equal([1, 0, 2], Falling());
        ConstMarket.SetMarketCategoryList([new() { item_id = Sword, registered_count = 1 }]);
        // Selling out removes the offer and also lowers the registered count of its kind, here
        // from 1 to 0.
        ConstMarket.UpdateMarketItem(Offer(0, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT));
        Assert.Equal([1, 2], Falling());
        Assert.Empty(ConstMarket.GetCurrentSelectCategoryList(101, true));
    }

    [Fact]
    public void My_offers_and_trades_follow_the_servers_packets()
    {
        ConstMarket.SetManageMarketItem(Offer(1, MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY));
        // The second call has the same ID and replaces the first entry instead of adding another.
        ConstMarket.SetManageMarketItem(Offer(1, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE));
        ConstMarket.SetManageMarketItem(Offer(2, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE));
        Assert.False(ConstMarket.GetCanMarketReceivePayment());
        // A part of the offer was sold before it could be withdrawn.
        ConstMarket.RemoveManageMarketItem(Offer(1, MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, 1000, 3));
        // Withdrawing offer 1 keeps it in the list, because the money for its three sold pieces is
        // still to be collected.
        Assert.True(ConstMarket.GetCanMarketReceivePayment());
        // 3 x 1000 less the fee of 0.05 is 2850.
        Assert.Equal(2850, ConstMarket.EarnedBy(ConstMarket.GetManageMarketItemList()[0]));
        // The packet is merged into the list: the state NONE takes offer 1 out, and offer 2 stays
        // although the packet does not name it.
        ConstMarket.SetManageMarketItemList([Offer(1, MARKET_ITEM_STATE.MARKET_ITEM_STATE_NONE)]);
        Assert.Equal(2, ConstMarket.GetManageMarketItemList().Single().market_item_id);

        static List<MARKET_LOG_INFO> Logs(int from, int count) =>
            [.. Enumerable.Range(from, count).Select(id => new MARKET_LOG_INFO { market_log_id = id, create_time = id })];
        ConstMarket.SetMarketLogList(Logs(1, 48));
        ConstMarket.SetMarketLogList(Logs(49, 5));
        // Of the 53 entries the oldest three are dropped, which leaves 53 down to 4 with the
        // newest first.
        Assert.Equal(Enumerable.Range(4, 50).Reverse(), ConstMarket.GetMarketLogList().Select(log => (int)log.market_log_id));
    }
}
