#nullable enable
namespace Vandor.Client;

// My own side of the market: what I offer, and what has become of my trades.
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

    /// <summary>One that is still on sale only changes: some of it was bought meanwhile.</summary>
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

    /// <summary>The oldest first.</summary>
    public static List<MARKET_ITEM_INFO> GetManageMarketItemList() =>
        [.. GetMyCharInfo()._marketManageList.OrderBy(static entry => entry.create_time)];

    /// <summary>The newest first.</summary>
    public static List<MARKET_LOG_INFO> GetMarketLogList() =>
        [.. GetMyCharInfo()._marketLogInfoList.OrderByDescending(static entry => entry.create_time)];

    /// <summary>New entries come before the others, of which the oldest go.</summary>
    public static void SetMarketLogList(List<MARKET_LOG_INFO> logList)
    {
        SetDesignerConfigData();
        if (logList != null)
            GetMyCharInfo()._marketLogInfoList.Refill([.. logList.Concat(GetMarketLogList()).Take((int)COUNT_MAX_MARKET_LOG)]);
    }

    /// <summary>Sold, or not sold in its time: either way something waits for me.</summary>
    public static bool CanCollect(MARKET_ITEM_INFO entry) =>
        entry.state is MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT or MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED
        || entry is { state: MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE, sold_amount: > 0 };

    /// <summary>What I get for what was sold, after the market's fee.</summary>
    public static long EarnedBy(MARKET_ITEM_INFO entry) => entry.unit_price * entry.sold_amount is var sum ? sum - FeeOf(sum) : 0;

    [Badge(eBadgeType.MarketManage, eBadgeType.MenuMarket)]
    public static bool GetCanMarketReceivePayment() => GetMyCharInfo()._marketManageList.Exists(CanCollect);
}
