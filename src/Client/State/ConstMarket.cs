/*
 * Holds the market's shared state and does its arithmetic: minimum prices, price limits, fees,
 * coins and remaining time. Settings come from the tables through SetDesignerConfigData, which the
 * methods that use the stored settings call first, so no separate start-up call is needed. Current
 * prices are cached per item, equipment level and enchant level, and AskPrice sends a request when
 * that cache has no entry. The name search needs SetDataMarketSearchItemList to run before
 * GetDataMarketSearchItemList. ForgetHero drops the lists and prices but leaves the settings in
 * place.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules for the player market: what can be traded, prices and fees, and the last lists from the server.</summary>
public static partial class ConstMarket
{
    /// <summary>
    /// The name is a text key that is translated during the search, so the list needn't be rebuilt
    /// for another language.
    /// </summary>
    public sealed record MARKET_SEARCH_ITEM_INFO(int item_id, string item_name);

    public sealed record MARKET_CATEGORY_INFO_ITEMLEVEL(int item_id, int item_count, int item_level);

    /// <summary>
    /// Null means "not built yet", and that is what makes SetDataMarketSearchItemList build it.
    /// </summary>
    public static List<MARKET_SEARCH_ITEM_INFO>? mMarketSearchItemInfoList { get; private set; }
    public static List<MARKET_CATEGORY_INFO> mMarketCategoryInfoList { get; private set; } = [];
    public static List<MARKET_ITEM_INFO> mMarketItemInfoList { get; private set; } = [];
    public static List<MARKET_PRICE_INFO> mMarketCurPriceInfoList { get; } = [];

    /// <summary>
    /// Base prices of items 13 and 14, which turn the shard and dust costs of levels into a price.
    /// </summary>
    [Lasting("From the tables, whenever they are loaded.")]
    static int CURRENCY_MYSTICSHARD_PRICE,
        CURRENCY_MYSTICDUST_PRICE;

    /// <summary>
    /// These stay 0 until SetDesignerConfigData has run. ITEM_END_DATE_GAP is in minutes.
    /// </summary>
    [Lasting("From the tables, whenever they are loaded.")]
    static float MARKET_BASIC_COST,
        MARKET_EQUIPMENT_LEVEL_RATE_PER_1,
        MARKET_ENCHANT_LEVEL_RATE_PER1,
        COUNT_MAX_MARKET_LOG,
        ITEM_END_DATE_GAP,
        PRICE_HIGH_LOW_RATE;

    static void ForgetHero()
    {
        // Back to null rather than empty, or the search list would count as built and stay without
        // entries.
        mMarketSearchItemInfoList = null;
        (mMarketCategoryInfoList, mMarketItemInfoList) = ([], []);
        mMarketCurPriceInfoList.Clear();
    }

    static float Designed(string name) => ConstDataMgr.GetDesignerConfigValue(name, 0);

    public static void SetDesignerConfigData()
    {
        // One positive value is enough to count as loaded, so later calls cost almost nothing.
        // While all four are 0, each call reads the tables again.
        if (
            CURRENCY_MYSTICSHARD_PRICE > 0
            || MARKET_BASIC_COST > 0
            || MARKET_EQUIPMENT_LEVEL_RATE_PER_1 > 0
            || MARKET_ENCHANT_LEVEL_RATE_PER1 > 0
        )
            return;
        (CURRENCY_MYSTICSHARD_PRICE, CURRENCY_MYSTICDUST_PRICE) = (BasePriceOf(13), BasePriceOf(14));
        MARKET_BASIC_COST = Designed("MarketBasicCost");
        MARKET_EQUIPMENT_LEVEL_RATE_PER_1 = Designed("MarketEquipmentLevelRatePer1");
        MARKET_ENCHANT_LEVEL_RATE_PER1 = Designed("MarketEnchantLevelRatePer1");
        COUNT_MAX_MARKET_LOG = Designed("MarketBasicListNumber");
        ITEM_END_DATE_GAP = Designed("MarketMunicipalRateTimeMinute");
        PRICE_HIGH_LOW_RATE = Designed("MarketLimitMaxRate");
    }

    // ---- Search by name

    public static void SetDataMarketSearchItemList() =>
        mMarketSearchItemInfoList ??= [
            .. GExcelTableMgr
                .ItemTable.arrayData.Where(static row => row.MarketGoodsID >= 1)
                .Select(static row => new MARKET_SEARCH_ITEM_INFO(row.ItemID, row.Name)),
        ];

    /// <summary>Items whose name contains the text, or null.</summary>
    public static List<MARKET_SEARCH_ITEM_INFO>? GetDataMarketSearchItemList(string itemName)
    {
        // An empty search text is contained in every name and therefore finds all items.
        var found = mMarketSearchItemInfoList!.FindAll(entry =>
            GetLanguageText(entry.item_name).Contains(itemName, StringComparison.OrdinalIgnoreCase)
        );
        return found.Count > 0 ? found : null;
    }

    // ---- Current prices

    public static MARKET_PRICE_INFO? GetMarketCurPriceInfo(int itemID, int eqLevel, int enchantLevel) =>
        mMarketCurPriceInfoList.Find(price =>
            price.item_id == itemID && price.equipment_level == eqLevel && price.enchant_level == enchantLevel
        );

    /// <summary>
    /// All three values must match: the same sword at enchant levels 3 and 4 has two separate
    /// prices.
    /// </summary>
    public static MARKET_PRICE_INFO? GetMarketCurPriceInfo(ITEM_INFO item) =>
        GetMarketCurPriceInfo(item.item_id, item.equipment_level, item.enchant_level);

    public static void SetMarketCurPriceInfo(MARKET_PRICE_INFO curPriceInfo)
    {
        // A known entry is changed in place, so there is at most one per combination and anyone
        // who holds it sees the new price.
        if (GetMarketCurPriceInfo(curPriceInfo.item_id, curPriceInfo.equipment_level, curPriceInfo.enchant_level) is { } known)
            known.current_price = curPriceInfo.current_price;
        else
            mMarketCurPriceInfoList.Add(curPriceInfo);
    }

    public static void ClearMarketPriceInfo()
    {
        // The list is emptied before the change is reported, so that a reader who reacts to the
        // report finds no old prices.
        mMarketCurPriceInfoList.Clear();
        Records.Changed(eRecord.Market);
    }

    /// <summary>Requests the average price of an item, unless it is known already.</summary>
    public static void AskPrice(ITEM_INFO item)
    {
        if (GetMarketCurPriceInfo(item) == null)
            GamePacket.instance.SendReq_MarketPrice(item.item_id, item.equipment_level, item.enchant_level);
    }

    // ---- Price limits

    static int BasePriceOf(int itemId) => GExcelTableMgr.ItemTable.TryGetData(itemId)?.BasePrice ?? 0;

    /// <summary>Minimum price for selling an item, or 0 if the tables don't allow it to be calculated. It is calculated in decimals, so
    /// that rates count exactly as the designers wrote them.</summary>
    public static long CalculateFirstPrice(ITEM_INFO itemInfo)
    {
        SetDesignerConfigData();
        if (GExcelTableMgr.ItemTable.TryGetData(itemInfo.item_id) is not { } row)
            return 0;
        var (level, enchant) = (itemInfo.equipment_level, itemInfo.enchant_level);
        // Item types without a case below keep the plain base price, and just the rate at the end
        // applies to them.
        decimal value = row.BasePrice;
        switch ((eItemType)row.ItemType)
        {
            case eItemType.Mount or eItemType.Pet or eItemType.Changeform or eItemType.Wing:
                // Base price 100, quality 2 and level 3 give 100 * 3 * 3 = 900, while level 0
                // gives 0. The 1L makes the product a long, so it can't overflow an int.
                value *= (row.ItemQualityType + 1L) * level;
                break;
            case eItemType.Gem:
                if (GExcelTableMgr.GemLevelTable.TryGetDataListById(row.ItemQualityType) is not { Count: > 0 } polish)
                    return 0;
                // Costs add up from the first row through the item's level, so the rows must be in
                // level order, starting with level 0. Level 2 with costs 0, 5 and 10 and a dust
                // price of 20 adds 300.
                value += polish.Take(level + 1).Sum(step => (long)step.MysticDustCost * CURRENCY_MYSTICDUST_PRICE);
                break;
            case eItemType.Equipment:
                if (GExcelTableMgr.EquipmentLevelTable.TryGetDataListById(row.ItemQualityType) is not { Count: > 0 } steps)
                    return 0;
                value += steps.Take(level + 1).Sum(step => (long)step.MysticShardCost * CURRENCY_MYSTICSHARD_PRICE);
                value += GExcelTableMgr.EquipmentEnchantTable.TryGetData(enchant)?.MarketVauleCost ?? 0;
                // Socketed items count with their plain base price, and a socket whose item has no
                // table row adds 0.
                value += itemInfo.socket_info_list.Sum(socket => (long)BasePriceOf(socket.item_id));
                // The rates form one factor for the whole sum. With rates 0.5, 0.1 and 0.2, level
                // 3 and enchant 2 give 0.5 + 0.3 + 0.4 = 1.2, so 1001 becomes 1201.2 and then
                // 1202. This rounding comes before the item's own rate, and moving it can change
                // the result.
                value = Math.Ceiling(
                    value
                        * (
                            (decimal)MARKET_BASIC_COST
                            + (decimal)MARKET_EQUIPMENT_LEVEL_RATE_PER_1 * level
                            + (decimal)MARKET_ENCHANT_LEVEL_RATE_PER1 * enchant
                        )
                );
                break;
        }
        return (long)Math.Ceiling(value * (decimal)row.MarketBasePriceRate);
    }

    public static long GetMarketCurPrice_HighLow(long curPrice, bool isHigh)
    {
        SetDesignerConfigData();
        var rate = (decimal)PRICE_HIGH_LOW_RATE;
        // Digits after the first decimal are cut before rounding up, so a tiny excess doesn't
        // raise the limit. With price 101 and rate 0.05, the upper limit 106.05 becomes 106.0 and
        // then 106, and the lower one 95.95 becomes 95.9 and then 96.
        return (long)Math.Ceiling(Math.Truncate(curPrice * (isHigh ? 1 + rate : 1 - rate) * 10) / 10);
    }

    /// <summary>Seconds until an offer ends; negative once it has ended.</summary>
    public static int GetMarketItemRemainTime(long createTime)
    {
        SetDesignerConfigData();
        // Both times are server times, so the clock of the player's device plays no part. The cast
        // cuts fractions, so half a second left gives 0.
        return (int)(GTimeMgr.CalcDateTime_SVR(createTime, false).AddMinutes(ITEM_END_DATE_GAP) - GTimeMgr.GetNow_Server()).TotalSeconds;
    }

    // ---- Fees

    /// <summary>Fee that the market keeps from a seller's earnings.</summary>
    public static long FeeOf(long sum) => (long)(sum * (decimal)Designed("MarketSellFees"));

    /// <summary>Coins that the buyer pays for a purchase, or null if it costs none.</summary>
    public static long? CoinsFor(int itemId, long sum)
    {
        double price = sum;
        var row = GExcelTableMgr.MarketItemListTable.TryGetData(itemId);
        // A missing row is logged but doesn't stop the calculation: the item is then treated as
        // one that needs no ticket.
        if (row == null)
            GLog.LogError($"TData_MarketItemlist is null :: ItemID : {itemId}");
        // The check for 0 also prevents a division by zero. With formula values 2, 1 and 0.5, a
        // sum of 100 gives 10000 / 200 * 0.5 = 25 coins, and fractions are cut.
        var coins =
            sum <= 0
                ? 0
                : (long)(
                    Math.Pow(price, Designed("T_Coin_Formula_Value_1"))
                    / (price * Designed("T_Coin_Formula_Value_2") + price)
                    * Designed("T_Coin_Formula_Value_3")
                );
        // Items that require a ticket cost at least the minimum and never give null: with a
        // minimum of 10, 3 coins become 10. Others give null below the gold threshold, so with a
        // threshold of 1000, a sum of 999 costs no coins.
        return row is { RequireTicket: > 0 } ? Math.Max(coins, (long)Designed("MarketCoinMinAmount"))
            : sum < (long)Designed("MarketCoinMinGoldPrice") ? null
            : coins;
    }

    /// <summary>Whether a ticket makes purchases free of coins. A ticket in its last minute doesn't count, because it may expire before the
    /// player clicks.</summary>
    public static bool IsFreeOfCoins => TicketLeft.TotalMinutes >= 1;

    public const int ITEM_ID_MARKET_TICKET = 132,
        ITEM_ID_TCOIN = 15,
        ITEM_ID_GOLD = 1;

    /// <summary>Time left on the ticket that makes purchases free of coins.</summary>
    public static TimeSpan TicketLeft => ConstItem.TicketLeft(ITEM_ID_MARKET_TICKET);

    /// <summary>Whether the player can trade. For guests, a setting of the server decides.</summary>
    public static bool MayITrade => GetMyUserInfo().SelectProvide != SERVICE_PROVIDER.GUEST || Designed("MarketGuestTrade") > 0;
}
