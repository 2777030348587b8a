using System.Globalization;

namespace Vandor.Client;

/// <summary>Which goods a shop offers me, for how much, and how many are left.</summary>
public static class ConstShop
{
    public enum GoodsDisplayType
    {
        Small = 1,
        Large,
        Huge,
        Costume,
        Banner,
    }

    public enum RequirementResult
    {
        None,
        LimitCount,
        Rank,
    }

    const int DAILY = 1,
        PERIODIC = 4;

    static FullCharInfo My => ConstUtil.GetMyCharInfo();

    // ---- Categories. A shop without any has one row, numbered 0

    public static bool IsCategoryExist(int shopId) => !GExcelTableMgr.ShopCategoryTable.IsValidData(shopId, 0);

    public static List<TData_ShopCategory> GetVisibleCategoryList(int shopID) =>
        GExcelTableMgr.ShopCategoryTable.TryGetDataListById(shopID);

    public static int GetCategoryCount(int shopId) =>
        IsCategoryExist(shopId) && GExcelTableMgr.ShopCategoryTable.GetDataListById(shopId) is { Count: > 0 } rows
            ? rows.Max(row => row.Index)
            : 0;

    public static TData_ShopCategory GetCategoryByShortcutIdentifyKey(int identifyKey) =>
        Array.Find(GExcelTableMgr.ShopCategoryTable.arrayData, row => row.ShopShortCutValue == identifyKey);

    // ---- Goods. Those of events show only while their event runs, and no event service reaches us

    public static List<TData_ShopGoods> GetVisibleShopGoods(int shopID, int categoryID) =>
        [
            .. (GExcelTableMgr.ShopGoodsTable.TryGetDataListById(shopID) ?? [])
                .Where(row =>
                    row.BuildType == 0
                    && row.Index == categoryID
                    && GExcelTableMgr.GoodsTable.GetData(row.GoodsID) is { EventID: 0 } goods
                    && !IsCurrentServerRemovedGoods(shopID, categoryID, row.GoodsID)
                    && CheckGoodsVisible(goods)
                )
                .OrderBy(row => row.Order),
        ];

    public static bool IsCurrentServerRemovedGoods(int shopId, int categoryId, int goodsId) =>
        GExcelTableMgr
            .ServerRemovedGoodsTable.TryGetDataList(ConstUtil.GetCurrentServerId(), shopId)
            ?.Exists(row => row.Index == categoryId && row.GoodsID == goodsId)
        ?? false;

    public static bool IsCurrentServerRemovedGoods(int goodsId) =>
        GExcelTableMgr.ServerRemovedGoodsTable.TryGetDataListById(ConstUtil.GetCurrentServerId())?.Exists(row => row.GoodsID == goodsId)
        ?? false;

    public static bool CheckGoodsVisible(TData_Goods goods) =>
        (goods.ClassCondition == 0 || goods.ClassCondition == My._classId)
        && (goods.GoodsCondition <= 0 || RecordOf(goods.GoodsCondition) != null)
        && !CheckGoodsRequirementRank(goods);

    static bool IsOutsideLevel(TData_Goods goods) => My._level < goods.MinLevel || goods.MaxLevel > 0 && My._level > goods.MaxLevel;

    /// <summary>Goods paid through a store are never hidden by level.</summary>
    public static bool CheckGoodsRequirementRank(TData_Goods goods) =>
        string.IsNullOrEmpty(goods.IAPProductID) && string.IsNullOrEmpty(goods.OnestoreIAPProductID) && IsOutsideLevel(goods);

    public static RequirementResult CheckGoodsRequirement(TData_Goods goods) =>
        goods.PurchaseLimitPeriod == PERIODIC ? RequirementResult.None
        : goods.PurchaseLimitCount > 0 && GetRemainPurchaseCount(goods) == 0 ? RequirementResult.LimitCount
        : IsOutsideLevel(goods) ? RequirementResult.Rank
        : RequirementResult.None;

    // ---- What I bought

    static GOODS_PURCHASE_INFO RecordOf(int goodsId) => My._goodsPurchaseInfoList.Find(info => info.goods_id == goodsId);

    public static int GetPurchaseCount(TData_Goods goods) => RecordOf(goods.GoodsID)?.purchase_count ?? 0;

    /// <summary>-1 without a limit.</summary>
    public static int GetRemainPurchaseCount(TData_Goods goods) =>
        goods.PurchaseLimitCount < 1 ? -1 : Math.Max(0, goods.PurchaseLimitCount - GetPurchaseCount(goods));

    static DateTime EndOf(GOODS_PURCHASE_INFO record, TData_Goods goods) =>
        GTimeMgr.CalcDateTime_SVR(record.purchase_time, false).AddHours(goods.PurchaseLimitHour);

    public static long GetPeriodicGoodsRemainTimeSec(TData_Goods goods)
    {
        if (goods.PurchaseLimitPeriod != PERIODIC || RecordOf(goods.GoodsID) is not { purchase_time: > 0 } record)
            return 0;
        var left = EndOf(record, goods) - GTimeMgr.GetNow_Server();
        if (left >= TimeSpan.Zero)
            return (long)left.TotalSeconds;
        record.purchase_time = record.purchase_count = 0;
        return 0;
    }

    /// <summary>Daily limits begin anew with the first visit of a day.</summary>
    public static void DailyShopCountRefresh()
    {
        var now = GTimeMgr.GetNow_Server();
        if (new DateTime(InGameTimeMgr.instance._shopRefreshTime).Date == now.Date)
            return;
        foreach (var record in My._goodsPurchaseInfoList)
            if (record.purchase_countSpecified && GExcelTableMgr.GoodsTable.TryGetData(record.goods_id) is { PurchaseLimitPeriod: DAILY })
                record.purchase_count = 0;
        InGameTimeMgr.instance.SetShopRefreshTime(now.Ticks);
    }

    public static void DateShopCountRefresh()
    {
        foreach (var record in My._goodsPurchaseInfoList)
            if (GExcelTableMgr.GoodsTable.TryGetData(record.goods_id) is { } goods)
                GetPeriodicGoodsRemainTimeSec(goods);
    }

    // ---- Prices

    /// <summary>Whether a sale runs now, and for how many seconds more. It may hold only on some days of the month or the week.</summary>
    public static bool IsShowSaleMark(int goodsId, out int remainSec)
    {
        remainSec = 0;
        var now = GTimeMgr.GetNow_Server();
        if (
            GExcelTableMgr.GoodsDiscountTable.TryGetData(goodsId) is not { } row
            || !DateTime.TryParse(row.DiscountStart, CultureInfo.InvariantCulture, out var start)
            || !DateTime.TryParse(row.DiscountEnd, CultureInfo.InvariantCulture, out var end)
            || now < start
            || now > end
        )
            return false;
        var (isSale, lastDay) = (eGoodsDiscountType)row.DiscountType switch
        {
            eGoodsDiscountType.LimitedDiscount => (true, end),
            eGoodsDiscountType.MonthlyDiscount => (
                row.DateStart <= now.Day && now.Day <= row.DateEnd,
                now.Date.AddDays(row.DateEnd - now.Day + 1).AddSeconds(-1)
            ),
            eGoodsDiscountType.WeeklyDiscount => (
                IsSaleDay(row, (int)now.DayOfWeek),
                now.Date.AddDays((row.DateStart < row.DateEnd ? row.DateEnd : row.DateEnd + 7) - (int)now.DayOfWeek + 1).AddSeconds(-1)
            ),
            _ => (false, now),
        };
        remainSec = (int)Math.Clamp(((lastDay < end ? lastDay : end) - now).TotalSeconds, 0, int.MaxValue);
        return isSale;
    }

    static bool IsSaleDay(TData_GoodsDiscount row, int day) =>
        row.DateStart < row.DateEnd ? day >= row.DateStart && day <= row.DateEnd : day >= row.DateStart || day <= row.DateEnd;

    public static int PriceOf(TData_Goods goods) =>
        IsShowSaleMark(goods.GoodsID, out _) ? GExcelTableMgr.GoodsDiscountTable.TryGetData(goods.GoodsID).FinalPrice : goods.Price;

    public static string GetPriceText(int price) => price.ToString("n0", CultureInfo.InvariantCulture);

    public static void SetCurrencyTypeIcon(Sprite sprite, int currencyType)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(currencyType) is { } row)
            GUtil.SetUISpriteAtlasSpr(sprite, row.IconAtlas, row.IconSprite);
    }
}
