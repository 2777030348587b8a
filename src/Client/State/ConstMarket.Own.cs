#nullable enable
namespace Vandor.Client;

// My hero's offers on the market, and the log of his trades.
public static partial class ConstMarket
{
    static int PlaceOf(MARKET_ITEM_INFO info) =>
        GetMyCharInfo()._marketManageList.FindIndex(entry => info != null && entry.market_item_id == info.market_item_id);

    public static void SetManageMarketItem(MARKET_ITEM_INFO marketItemInfo)
    {
        if (marketItemInfo == null)
            return;
        if (PlaceOf(marketItemInfo) is >= 0 and var at)
            GetMyCharInfo()._marketManageList[at] = marketItemInfo;
        else
            GetMyCharInfo()._marketManageList.Add(marketItemInfo);
    }

    /// <summary>Removes an offer. If it is still on sale, only part of it was sold, and it is updated instead.</summary>
    public static void RemoveManageMarketItem(MARKET_ITEM_INFO removeMarketInfo)
    {
        if (PlaceOf(removeMarketInfo) is not (>= 0 and var at))
            return;
        if (removeMarketInfo.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
            GetMyCharInfo()._marketManageList[at] = removeMarketInfo;
        else
            GetMyCharInfo()._marketManageList.RemoveAt(at);
    }

    public static void SetManageMarketItemList(List<MARKET_ITEM_INFO> list)
    {
        foreach (var entry in list)
            if (entry is { state: MARKET_ITEM_STATE.MARKET_ITEM_STATE_NONE })
                RemoveManageMarketItem(entry);
            else
                SetManageMarketItem(entry);
    }

    /// <summary>My offers, oldest first.</summary>
    public static List<MARKET_ITEM_INFO> GetManageMarketItemList() =>
        [.. GetMyCharInfo()._marketManageList.OrderBy(static entry => entry.create_time)];

    /// <summary>My trades, newest first.</summary>
    public static List<MARKET_LOG_INFO> GetMarketLogList() =>
        [.. GetMyCharInfo()._marketLogInfoList.OrderByDescending(static entry => entry.create_time)];

    /// <summary>Adds new entries in front and drops the oldest ones above the limit.</summary>
    public static void SetMarketLogList(List<MARKET_LOG_INFO> logList)
    {
        SetDesignerConfigData();
        if (logList != null)
            GetMyCharInfo()._marketLogInfoList.Refill([.. logList.Concat(GetMarketLogList()).Take((int)COUNT_MAX_MARKET_LOG)]);
    }

    /// <summary>Whether the offer has money or unsold items to collect.</summary>
    public static bool CanCollect(MARKET_ITEM_INFO entry) =>
        entry.state is MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT or MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED
        || entry is { state: MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, sold_amount: > 0 };

    /// <summary>Earnings from the sold items, minus the market's fee.</summary>
    public static long EarnedBy(MARKET_ITEM_INFO entry) => entry.unit_price * entry.sold_amount is var sum ? sum - FeeOf(sum) : 0;

    [Badge(eBadgeType.MarketManage, eBadgeType.MenuMarket)]
    public static bool GetCanMarketReceivePayment() => GetMyCharInfo()._marketManageList.Exists(CanCollect);
}
