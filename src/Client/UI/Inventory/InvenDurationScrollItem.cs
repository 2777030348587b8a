/*
 * Shows one expiring item and keeps its remaining time current while the row is enabled.
 * SetInvenDuration stores the item and fills in the fixed texts; ShowText, called there and by the
 * repeating timer, renews only the time, which it gets from Left.
 */
namespace Vandor.Client;

/// <summary>List row for an item that expires, with the time left.</summary>
public sealed class InvenDurationScrollItem : Component
{
    ITEM_INFO _item;

    protected override void OnEnabled() => Repeat(ShowText, 1, 1);

    protected override void OnDisabled() => Cancel(ShowText);

    public void SetInvenDuration(ITEM_INFO itemInfo)
    {
        _item = itemInfo;
        if (GExcelTableMgr.ItemTable.TryGetData(itemInfo.item_id) is not { } row)
            return;
        GUtilCore.GetChild<ItemSlotEquip>(Owner, "cell").SetItemInfo(itemInfo, true, true);
        GUtil.SetUILabelText(Owner, "txt_name", ConstItem.GetItemColorName(row));
        GUtil.SetUILabelText(Owner, "txt_desc", GetLanguageText(row.Descriptions));
        ShowText();
    }

    void ShowText()
    {
        // The timer starts when the row is enabled, which can be before it has been given an item.
        if (_item == null)
            return;
        GUtil.SetUILabelText(
            Owner,
            "txt_lift_time",
            _item.expiry_time < 1 ? "" : $"[ffc100]{GetLanguageText("UI_CommonText_RemainTime")}\n{Left}[-]"
        );
    }

    /// <summary>Time left in its largest unit only. The item's page tells it exactly.</summary>
    string Left
    {
        get
        {
            // Days and hours are cut off but minutes are rounded: 47 hours show as 1 day, and 100
            // seconds, or 1.67 minutes, as 2 minutes. Anything under a minute shows 1 with its own
            // caption.
            var left = GTimeMgr.TimeUntil(_item.expiry_time);
            return left <= TimeSpan.Zero ? GetLanguageText("UI_DurationItem_Expired")
                : left.Days > 0 ? left.Days + GetLanguageText("UI_CommonText_Day")
                : left.Hours > 0 ? left.Hours + GetLanguageText("UI_CommonText_Hour")
                : left.TotalMinutes >= 1 ? Math.Round(left.TotalMinutes) + GetLanguageText("UI_CommonText_Min")
                : 1 + GetLanguageText("UI_CommonText_Under_Min");
        }
    }
}
