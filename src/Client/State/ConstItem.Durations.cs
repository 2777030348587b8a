#nullable enable
namespace Vandor.Client;

// Items with a limited duration.
public static partial class ConstItem
{
    static string Days(object days) => StringFormatKey("UI_DurationItem_Info_Desc_3", days);

    static string DaysAndHours(int hours) =>
        hours % 24 == 0 ? Days(hours / 24) : StringFormatKey("UI_DurationItem_Info_Desc_2", hours / 24, hours % 24);

    static TimeSpan Left(ITEM_INFO itemInfo) => GTimeMgr.TimeUntil(itemInfo.expiry_time);

    /// <summary>Time left on a ticket in the bag.</summary>
    public static TimeSpan TicketLeft(int itemId) =>
        GetItemInfoByItemId(itemId) is { } ticket && Left(ticket) is var left && left > TimeSpan.Zero ? left : TimeSpan.Zero;

    /// <summary>Text for the time left on a ticket: in days, and on the last day in hours.</summary>
    public static string GetTicketTime(TimeSpan left) =>
        left.Days > 0
            ? StringFormatKey("UI_DurationItem_Info_Desc_1", left.Days)
            : StringFormatKey("UI_DurationItem_Info_Desc_5", (int)Math.Ceiling(left.TotalHours));

    public static bool isExpiryItem(ITEM_INFO itemInfo) => itemInfo is { expiry_time: >= 1 } && Left(itemInfo) <= TimeSpan.Zero;

    /// <summary>Whether the item's duration can be extended now: it has expired or will expire soon.</summary>
    public static bool isExtendableItem(ITEM_INFO itemInfo) =>
        itemInfo != null
        && GExcelTableMgr.ItemExtendTable.IsValidData(itemInfo.item_id)
        && (
            isExpiryItem(itemInfo)
            || Left(itemInfo).TotalSeconds <= ConstDataMgr.GetDesignerConfigValue("IsExtendableTime", 0) * HOUR_TO_SECOND
        );

    public static string? GetDurationString_RemainedDuration(ITEM_INFO itemInfo)
    {
        if (itemInfo is not { expiry_time: >= 1 })
            return null;
        var left = Left(itemInfo);
        if (left <= TimeSpan.Zero)
            return GetLanguageText("UI_DurationItem_Expired");
        return Math.Round(left.TotalHours) switch
        {
            < 24 => GUtilCore.GetTimeStringHHMMSS((int)left.TotalSeconds),
            >= 24000 => Days("999+"),
            var hours => DaysAndHours((int)hours),
        };
    }

    public static string GetRemainTimeToString(double totalSeconds)
    {
        var left = TimeSpan.FromSeconds(totalSeconds);
        return left.Days != 0 ? Days(left.Days) : GUtilCore.GetTimeStringHHMMSS((int)left.TotalSeconds);
    }

    public static string? GetDurationString_GivenDurationHour(int iDuration) =>
        iDuration < 1 ? null
        : iDuration < 24 ? StringFormatKey("UI_DurationItem_Info_Desc_5", iDuration)
        : DaysAndHours(iDuration);

    public static string? GetDurationString_GivenDuration(TData_Item itemData) =>
        itemData == null ? null : GetDurationString_GivenDurationHour(itemData.Duration);

    /// <summary>Text for the longer of the box's duration and the item's own.</summary>
    public static string? GetDurationString_GivenDuration(TData_ItemTreasureBoxReward rewardData) =>
        rewardData != null && GetItemData(rewardData.RewardItemID) is { } item
            ? GetDurationString_GivenDurationHour(Math.Max(item.Duration, rewardData.Duration))
            : null;

    /// <summary>Duration in hours of a received item. The duration of the goods overrides that of the box, which overrides the item's
    /// own.</summary>
    public static int GetDurationHour(TData_Item itemData, int durationFromReward, int durationFromGoods)
    {
        if (itemData == null)
            return 0;
        var own = itemData.Duration > 0 && durationFromReward < 1 ? itemData.Duration : durationFromReward;
        return own > 0 && durationFromGoods < 1 ? own : durationFromGoods;
    }

    public static int GetDurationHour(TData_Item itemData, TData_ItemTreasureBoxReward rewardData, int durationFromGoods) =>
        GetDurationHour(itemData, rewardData?.Duration ?? 0, durationFromGoods);

    public static int GetDurationHour(TData_Item itemData, TData_ItemTreasureBoxReward rewardData, TData_Goods goodsData) =>
        GetDurationHour(itemData, rewardData, goodsData?.Duration ?? 0);

    public static int GetDurationHour(TData_Item itemData, TData_Goods goodsData) => GetDurationHour(itemData, 0, goodsData?.Duration ?? 0);
}
