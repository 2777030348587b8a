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
        if (_item == null)
            return;
        var left = ConstItem.GetDurationString_RemainedDuration(_item);
        GUtil.SetUILabelText(
            Owner,
            "txt_lift_time",
            string.IsNullOrEmpty(left) ? "" : $"[ffc100]{GetLanguageText("UI_Inven_TimeLeft")}\n{left}[-]"
        );
    }
}
