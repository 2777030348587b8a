#nullable enable
using System.Globalization;

namespace Vandor.Client;

/// <summary>Rules for the shops: which goods are offered to my hero, prices, and purchase limits.</summary>
public static partial class ConstShop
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
        WEEKLY = 2,
        MONTHLY = 3,
        PERIODIC = 4;

    // ---- Categories. A shop without categories has a single row with index 0

    public static bool IsCategoryExist(int shopId) => !GExcelTableMgr.ShopCategoryTable.IsValidData(shopId, 0);

    public static List<TData_ShopCategory>? GetVisibleCategoryList(int shopID) =>
        GExcelTableMgr.ShopCategoryTable.TryGetDataListById(shopID);

    public static int GetCategoryCount(int shopId) =>
        IsCategoryExist(shopId) && GExcelTableMgr.ShopCategoryTable.GetDataListById(shopId) is { Count: > 0 } rows
            ? rows.Max(row => row.Index)
            : 0;

    public static TData_ShopCategory? GetCategoryByShortcutIdentifyKey(int identifyKey) =>
        Array.Find(GExcelTableMgr.ShopCategoryTable.arrayData, row => row.ShopShortCutValue == identifyKey);

    // ---- Goods

    /// <summary>Goods of a category in their order. During a campaign, its goods replace normal ones or are added.</summary>
    public static List<TData_ShopGoods> GetVisibleShopGoods(int shopID, int categoryID)
    {
        var campaign = RefreshActiveShopCampaign();
        var offered = RowsOf(shopID, categoryID)
            .Select(row => (Row: row, Goods: GExcelTableMgr.GoodsTable.GetData(row.GoodsID)))
            .Where(entry => entry.Goods != null && CheckGoodsVisible(entry.Goods))
            .ToList();
        var shown = offered.Where(entry => entry.Goods!.EventID == 0).Select(entry => entry.Row).ToList();
        foreach (var (row, goods) in offered)
        {
            if (goods!.EventID == 0 || !campaign.Contains(goods.GoodsID))
                continue;
            var plain = goods.EventID > 0 ? shown.FindIndex(other => other.GoodsID == goods.EventID) : -1;
            if (plain >= 0)
                shown[plain] = row;
            else
                shown.Add(row);
        }
        return [.. shown.OrderBy(row => row.Order)];
    }

    static IEnumerable<TData_ShopGoods> RowsOf(int shopID, int categoryID) =>
        (GExcelTableMgr.ShopGoodsTable.TryGetDataListById(shopID) ?? []).Where(row =>
            row.BuildType == 0 && row.Index == categoryID && !IsCurrentServerRemovedGoods(shopID, categoryID, row.GoodsID)
        );

    /// <summary>The next level at which the category offers more to my hero, or null.</summary>
    public static int? NextLevelOf(int shopID, int categoryID) =>
        RowsOf(shopID, categoryID)
            .Select(row => GExcelTableMgr.GoodsTable.TryGetData(row.GoodsID))
            .Where(goods => goods is { EventID: 0, GoodsCondition: <= 0 } && IsForMyClass(goods.ClassCondition))
            .Min(goods => goods!.MinLevel > GetMyCharInfo()._level ? goods.MinLevel : (int?)null);

    public static bool IsCurrentServerRemovedGoods(int shopId, int categoryId, int goodsId) =>
        GExcelTableMgr
            .ServerRemovedGoodsTable.TryGetDataList(GetCurrentServerId(), shopId)
            ?.Exists(row => row.Index == categoryId && row.GoodsID == goodsId)
        ?? false;

    public static bool IsCurrentServerRemovedGoods(int goodsId) =>
        GExcelTableMgr.ServerRemovedGoodsTable.TryGetDataListById(GetCurrentServerId())?.Exists(row => row.GoodsID == goodsId) ?? false;

    public static bool CheckGoodsVisible(TData_Goods goods) =>
        IsForMyClass(goods.ClassCondition)
        && (goods.GoodsCondition <= 0 || RecordOf(goods.GoodsCondition) != null)
        && !CheckGoodsRequirementRank(goods);

    static bool IsOutsideLevel(TData_Goods goods) =>
        GetMyCharInfo()._level < goods.MinLevel || goods.MaxLevel > 0 && GetMyCharInfo()._level > goods.MaxLevel;

    /// <summary>Whether the goods are hidden because of the hero's level. Goods paid with real money never are.</summary>
    public static bool CheckGoodsRequirementRank(TData_Goods goods) =>
        string.IsNullOrEmpty(goods.IAPProductID) && string.IsNullOrEmpty(goods.OnestoreIAPProductID) && IsOutsideLevel(goods);

    /// <summary>Whether my hero has no use for the goods, because he owns the same item without an expiry date: a ticket that works while he
    /// has it, or something to rent of which he can only wear one.</summary>
    public static bool IsOwnedForGood(TData_Goods goods) =>
        GExcelTableMgr.ItemTable.TryGetData(goods.ItemID) is { } row
        && (
            row is { ItemType: (int)eItemType.Token, MaxStackAmount: <= 1 }
            || goods.Duration > 0 && (eItemType)row.ItemType is eItemType.Costume or eItemType.Changeform or eItemType.Wing
        )
        && ConstItem.GetCurrentItemList().Exists(item => item.item_id == goods.ItemID && item.expiry_time < 1);

    public static RequirementResult CheckGoodsRequirement(TData_Goods goods) =>
        IsOwnedForGood(goods) ? RequirementResult.LimitCount
        : goods.PurchaseLimitPeriod == PERIODIC ? RequirementResult.None
        : goods.PurchaseLimitCount > 0 && GetRemainPurchaseCount(goods) == 0 ? RequirementResult.LimitCount
        : IsOutsideLevel(goods) ? RequirementResult.Rank
        : RequirementResult.None;

    // ---- Purchases

    static GOODS_PURCHASE_INFO? RecordOf(int goodsId) => RecordOf(goodsId, GetMyCharInfo()._goodsPurchaseInfoList);

    static GOODS_PURCHASE_INFO? RecordOf(int goodsId, List<GOODS_PURCHASE_INFO> book)
    {
        DailyShopCountRefresh();
        return book?.Find(info => info.goods_id == goodsId);
    }

    public const int MainShop = 1;

    /// <summary>Shop that the window shows.</summary>
    public static int _curShopID = MainShop;

    /// <summary>The shop of my guild's trading post at its present level.</summary>
    public static int? GuildShopID =>
        ConstGuild.GetGuildBuildingInfo(GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST) is { } post
            ? GExcelTableMgr.GuildBuildingTable.TryGetData((int)post.guild_building_type, post.guild_building_level)?.Value
            : null;

    /// <summary>Whether the shop is the guild's trading post, where all members share the limits.</summary>
    public static bool IsGuildShop() => _curShopID == GuildShopID;

    static GOODS_PURCHASE_INFO? SharedRecordOf(int goodsId) =>
        RecordOf(
            goodsId,
            IsGuildShop() ? GetMyCharInfo()._guildInfo?.guild_goods_purchase_info_list ?? [] : GetMyCharInfo()._goodsPurchaseInfoList
        );

    public static int GetPurchaseCount(TData_Goods goods) => SharedRecordOf(goods.GoodsID)?.purchase_count ?? 0;

    /// <summary>Purchases left, or -1 without a limit.</summary>
    public static int GetRemainPurchaseCount(TData_Goods goods) =>
        goods.PurchaseLimitCount < 1 ? -1 : Math.Max(0, goods.PurchaseLimitCount - GetPurchaseCount(goods));

    static DateTime EndOf(GOODS_PURCHASE_INFO record, TData_Goods goods) =>
        GTimeMgr.CalcDateTime_SVR(record.purchase_time, false).AddHours(goods.PurchaseLimitHour);

    public static long GetPeriodicGoodsRemainTimeSec(TData_Goods goods)
    {
        if (goods.PurchaseLimitPeriod != PERIODIC || SharedRecordOf(goods.GoodsID) is not { purchase_time: > 0 } record)
            return 0;
        // If the purchase time lies in the future because a clock was wrong, use the present time.
        record.purchase_time -= Math.Max(0, GTimeMgr.SecondsUntil(record.purchase_time));
        var left = EndOf(record, goods) - GTimeMgr.GetNow_Server();
        if (left >= TimeSpan.Zero)
            return (long)left.TotalSeconds;
        record.purchase_time = record.purchase_count = 0;
        return 0;
    }

    /// <summary>Resets the daily, weekly and monthly purchase limits when the day has changed since the last call.</summary>
    public static void DailyShopCountRefresh()
    {
        var (now, then) = (GTimeMgr.GetNow_Server(), new DateTime(InGameTimeMgr.instance._shopRefreshTime));
        if (then.Date == now.Date)
            return;
        foreach (
            var record in GetMyCharInfo()._goodsPurchaseInfoList.Concat(GetMyCharInfo()._guildInfo?.guild_goods_purchase_info_list ?? [])
        )
        {
            var isOver = GExcelTableMgr.GoodsTable.TryGetData(record.goods_id)?.PurchaseLimitPeriod switch
            {
                DAILY => true,
                WEEKLY => MondayOf(now) != MondayOf(then),
                MONTHLY => (now.Year, now.Month) != (then.Year, then.Month),
                _ => false,
            };
            if (isOver && record.purchase_countSpecified)
                record.purchase_count = 0;
            // Bonus points expire with their campaign, which also ends at midnight.
            if (record.mileage_remain_timeSpecified && GTimeMgr.CalcDateTime_SVR(record.mileage_remain_time, false) <= now)
                record.mileage_point = 0;
        }
        InGameTimeMgr.instance.SetShopRefreshTime(now.Ticks);
    }

    static DateTime MondayOf(DateTime day) => day.Date.AddDays(-((int)day.DayOfWeek + 6) % 7);

    public static void DateShopCountRefresh()
    {
        foreach (var record in GetMyCharInfo()._goodsPurchaseInfoList)
            if (GExcelTableMgr.GoodsTable.TryGetData(record.goods_id) is { } goods)
                GetPeriodicGoodsRemainTimeSec(goods);
    }

    // ---- Missions that are bought

    public static int TryGetMissionID(int goodsID) => GExcelTableMgr.MissionPurchaseTable.TryGetData(goodsID)?.MissionID ?? 0;

    /// <summary>First purchased mission with a reward to claim, or null.</summary>
    public static TData_MissionPurchase? IsRewardableMissionExist() =>
        Array.Find(
            GExcelTableMgr.MissionPurchaseTable.arrayData,
            row =>
                ConstQuest.GetMissionInfoByMissionID(row.MissionID) is { } mission
                && GExcelTableMgr.MissionPhaseTable.TryGetDataListById(row.MissionID) is { } phases
                && phases.Skip(mission.phase_index).Any(phase => mission.objective_value >= phase.ObjectiveValue)
        );

    public static int IsRewardableMissionExist_MissionID() => IsRewardableMissionExist()?.MissionID ?? 0;

    public static bool IsCompletedMissionPurchase(int missionId) =>
        ConstQuest.GetMissionInfoByMissionID(missionId) is { } mission
        && GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionId) is { Count: > 0 } phases
        && mission.phase_index >= phases[^1].Index;

    // ---- Prices

    /// <summary>Whether the item is on sale now, and the seconds left. A sale may be limited to days of the month or of the week.</summary>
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
                // A sale until the 31st has no last day in shorter months, so show no time left.
                row.DateEnd > DateTime.DaysInMonth(now.Year, now.Month)
                    ? now
                    : now.Date.AddDays(row.DateEnd - now.Day + 1).AddSeconds(-1)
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

    static readonly string[] Days = ["Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"];

    public static string GetStrDayOfWeek(int day) => day is >= 0 and < 7 ? GetLanguageText("UI_Shop_DiscountDay_" + Days[day]) : "";

    /// <summary>Days of a weekly sale, with Saturday and Sunday at the end.</summary>
    public static string GetDiscountDayOfWeeks(int goodsId)
    {
        if (GExcelTableMgr.GoodsDiscountTable.TryGetData(goodsId) is not { } row)
            return "";
        var days = Enumerable.Range(0, 7).Where(day => IsSaleDay(row, day)).ToList();
        if (days.Contains(0) && days.Contains(6))
        {
            days.Remove(0);
            days.Add(0);
        }
        return string.Join(", ", days.Select(GetStrDayOfWeek));
    }

    public static int PriceOf(TData_Goods goods) =>
        IsShowSaleMark(goods.GoodsID, out _) ? GExcelTableMgr.GoodsDiscountTable.TryGetData(goods.GoodsID)!.FinalPrice : goods.Price;

    public static string GetPriceText(long price) => price.ToString("n0", CultureInfo.InvariantCulture);

    public static void SetCurrencyTypeIcon(Sprite sprite, int currencyType)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(currencyType) is { } row)
            GUtil.SetUISpriteAtlasSpr(sprite, row.IconAtlas, row.IconSprite);
    }
}

public enum eGoodsDiscountType
{
    LimitedDiscount,
    MonthlyDiscount,
    WeeklyDiscount,
}

public enum eShoopIdType
{
    None,
    Home,
    Equipment,
    Collection,
    Consumable,
    Material,
    Special,
    Costume,
    Max,
}
