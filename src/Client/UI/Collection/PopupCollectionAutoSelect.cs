namespace Vandor.Client;

/// <summary>What may be fed without choosing each by hand. It remembers what was allowed.</summary>
public sealed class PopupCollectionAutoSelect : ZonePopup<PopupCollectionAutoSelect>
{
    /// <summary>By quality from common to epic; by level: the first, growing, grown; and food.</summary>
    public Toggle[] qualities = [],
        levels = [];
    public Toggle material;

    static CollectionUIWnd Window => CollectionUIWnd.instance;

    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.Show();
    }

    [Callable]
    public void OnClick_AutoSelect()
    {
        if (!CollectionUIWnd.IsCreated() || !Window.Owner.ActiveInHierarchy || !Window._levelUpUI.Owner.Active)
            return;
        var panel = Window._levelUpUI;
        foreach (
            var item in Window
                ._currenctTabController.GetItemList(false)
                .OrderBy(item => ConstItem.GetItemData(item).ItemQualityType)
                .ThenBy(item => item.equipment_level)
                .ThenBy(item => item.serial_number)
        )
        {
            if (!panel.IsRegistedItem(item) && !item.locked && IsWanted(item))
                panel.SetRegistItem(item, false);
            if (panel._rgistedItemList.Count >= panel.maxRegistCount)
                break;
        }
        panel.Refresh();
        Window.UpdateScrollItems();
        CloseSelf();
    }

    bool IsWanted(ITEM_INFO item)
    {
        if (GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is not { } row)
            return false;
        if (row.IsGrowMaterial > 0 && material.Value)
            return true;
        var (quality, level) = (ConstItem.GetItemData(item).ItemQualityType, item.equipment_level);
        return quality >= 1
            && quality <= qualities.Length
            && qualities[quality - 1].Value
            && (
                levels[0].Value && level == 1
                || levels[1].Value && (level > 1 || item.equipment_exp > 0) && level < row.MaxLevel
                || levels[2].Value && level >= row.MaxLevel
            );
    }

    [Callable]
    public void OnClick_Reset()
    {
        foreach (var toggle in (IEnumerable<Toggle>)[.. qualities, .. levels, material])
            toggle.Value = false;
    }
}
