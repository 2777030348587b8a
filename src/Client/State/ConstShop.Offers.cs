/*
 * Works out what a shop can highlight beyond normal sales: goods that are free now, goods of
 * running campaigns, and the bonus gauge of random boxes. Free offers read my hero's own purchase
 * records, while bonus points follow the shop in _curShopID and come from the guild's records when
 * that is the guild shop. RefreshActiveShopCampaign fills the campaign goods and the bonus event's
 * start and end; the getters only read what its last call stored, so it has to run before them.
 */
#nullable enable
namespace Vandor.Client;

// Free offers, event campaigns, and the bonus points of random boxes.
public static partial class ConstShop
{
    public const int GACHA_BONUS_MAX = 10;

    /// <summary>
    /// MainKind is compared with ShopType, the other two with IsRandomBoxType, so the equal values
    /// don't clash.
    /// </summary>
    const int MainKind = 1,
        EquipmentBox = 1,
        CollectionBox = 2;

    /// <summary>
    /// RefreshActiveShopCampaign refills this same list and hands it out, so a caller that keeps
    /// the result sees it change at the next refresh.
    /// </summary>
    static List<int> mListActiveShopCampaign = [];

    public static DateTime _GachaBonusEventStartTime { get; private set; }
    public static DateTime _GachaBonusEventExpireTime { get; private set; }

    static void ResetStatics() =>
        (mListActiveShopCampaign, _GachaBonusEventStartTime, _GachaBonusEventExpireTime, _curShopID) = ([], default, default, MainShop);

    // ---- Free offers

    /// <summary>Number of free items left. Paid purchases count as well.</summary>
    public static int GetRemainFreeOfferCount(TData_Goods goods) =>
        goods.FreeOfferCount < 1 ? 0 : goods.FreeOfferCount - (RecordOf(goods.GoodsID)?.purchase_count ?? 0);

    /// <summary>Seconds until the next free item.</summary>
    public static int GetRemainFreeOfferTime(TData_Goods goods) =>
        goods is { FreeOfferCount: > 0, FreeOfferInterval: > 0 }
        && RecordOf(goods.GoodsID) is { } record
        && GetMyCharInfo()._goodsFreeOfferTimePivotDic.TryGetValue(goods.GoodsID, out var since)
            ? (int)Math.Ceiling(record.free_remain_time - (Clock.Real - since))
            : 0;

    /// <summary>
    /// The time drops below zero once the wait is over, hence the test for less than 1. With a wait
    /// of 60 seconds and 75 passed it is -15, and the item is free. Goods without a record have no
    /// wait.
    /// </summary>
    public static bool CheckFreeOfferGoods(TData_Goods goods) => GetRemainFreeOfferCount(goods) > 0 && GetRemainFreeOfferTime(goods) < 1;

    public static bool CheckFreeOfferGoods(int shopID, int categoryID) =>
        (GExcelTableMgr.ShopGoodsTable.TryGetDataListById(shopID) ?? []).Exists(row =>
            row.BuildType == 0
            && row.Index == categoryID
            && !IsCurrentServerRemovedGoods(shopID, categoryID, row.GoodsID)
            && GExcelTableMgr.GoodsTable.GetData(row.GoodsID) is { } goods
            && CheckFreeOfferGoods(goods)
        );

    /// <summary>
    /// Categories count from 1. A shop without them yields 0 here and keeps its goods under index
    /// 0.
    /// </summary>
    public static bool CheckFreeOfferGoods(int shopID) =>
        GetCategoryCount(shopID) is var count and > 0
            ? Enumerable.Range(1, count).Any(category => CheckFreeOfferGoods(shopID, category))
            : CheckFreeOfferGoods(shopID, 0);

    [Badge(eBadgeType.MenuShop)]
    public static bool IsAnythingFree() =>
        Array.Exists(GExcelTableMgr.ShopTable.arrayData, shop => shop.ShopType == MainKind && CheckFreeOfferGoods(shop.ShopID));

    // ---- Campaigns

    /// <summary>Ids of the goods of all campaigns that are running now.</summary>
    public static List<int> RefreshActiveShopCampaign()
    {
        mListActiveShopCampaign.Clear();
        (_GachaBonusEventStartTime, _GachaBonusEventExpireTime) = (default, default);
        // Taken once, so that all campaigns are judged at the same moment.
        var now = GTimeMgr.GetNow_Server();
        foreach (var campaign in UserDataMgr.myUserInfo._eventCampaignList ?? [])
        {
            var (from, until) = (
                GTimeMgr.CalcDateTime_SVR(campaign.date_from, false),
                GTimeMgr.CalcDateTime_SVR(campaign.date_until, false)
            );
            // The bonus event is stored even if it isn't running, because IsGachaBonusEvent
            // compares the times itself. With several such campaigns the last one in the list
            // wins.
            if (campaign.campaign_type == CAMPAIGN_TYPE.CAMPAIGN_GOODS_MILEAGE_EVENT)
                (_GachaBonusEventStartTime, _GachaBonusEventExpireTime) = (from, until);
            else if (campaign.campaign_type == CAMPAIGN_TYPE.CAMPAIGN_GOODS_EVENT && from <= now && now < until)
                mListActiveShopCampaign.AddRange(campaign.goods_ids);
        }
        return mListActiveShopCampaign;
    }

    public static List<int> GetActiveShopCampaign() => mListActiveShopCampaign;

    // ---- Bonus points of random boxes

    public static bool IsGachaBonusEvent() =>
        GTimeMgr.GetNow_Server() is var now && _GachaBonusEventStartTime <= now && now < _GachaBonusEventExpireTime;

    /// <summary>
    /// Looking up the record first runs the daily refresh, which sets expired points to 0.
    /// </summary>
    public static int GetGachaBonusCount(int goodsID) => SharedRecordOf(goodsID)?.mileage_point ?? 0;

    /// <summary>Filled steps of the bonus gauge. A full gauge stays full until the next draw.</summary>
    public static int GetGachaBonusGauge(int goodsID) =>
        GetGachaBonusCount(goodsID) is var count and > 0 ? (count - 1) % GACHA_BONUS_MAX + 1 : 0;

    /// <summary>Whether the next draw gets the bonus for a full gauge.</summary>
    public static bool IsGachaBonusFull(TData_Goods goods) =>
        goods.GachaBonus > 0 && IsGachaBonusEvent() && GetGachaBonusGauge(goods.GoodsID) >= GACHA_BONUS_MAX;

    public static int GetGachaBonusRate(int goodsID) => Math.Max(0, GExcelTableMgr.GoodsTable.TryGetData(goodsID)?.GachaBonus ?? 0);

    public static string GetGachaBonusGradeType(int goodsID) =>
        GExcelTableMgr.GoodsTable.TryGetData(goodsID)?.IsRandomBoxType switch
        {
            EquipmentBox => GetLanguageText("UI_GachaBonus_Equipment_Rate_5"),
            CollectionBox => GetLanguageText("UI_GachaBonus_Collection_Rate_5"),
            _ => "",
        };

    /// <summary>Time when the bonus points expire; at the latest when the campaign ends.</summary>
    public static DateTime GetGachaBonusPaybackExpireTime(int goodsID)
    {
        // Without a record or an expiry time in it, the result is the default date.
        if (SharedRecordOf(goodsID) is not { mileage_remain_timeSpecified: true } record)
            return default;
        var until = GTimeMgr.CalcDateTime_SVR(record.mileage_remain_time, false);
        // The campaign's end is the default date while no bonus event is stored, and then that
        // earlier date is returned.
        return until < _GachaBonusEventExpireTime ? until : _GachaBonusEventExpireTime;
    }
}
