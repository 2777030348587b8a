/*
 * Fills the level-up panel of the collection window with materials that match the toggles. The
 * click walks through the items of the current tab, lets IsWanted judge them, and registers them
 * until the panel is full. Panel and window are refreshed once, after the loop.
 */
namespace Vandor.Client;

/// <summary>Popup that chooses materials for leveling up automatically, by quality and level. The settings are kept while the popup
/// exists.</summary>
public sealed class PopupCollectionAutoSelect : ZonePopup<PopupCollectionAutoSelect>
{
    /// <summary>Qualities run from common to epic. Levels are: level 1, partly leveled, and maximum level. <see cref="material"/> allows
    /// items that are only materials.</summary>
    public Toggle[] qualities = [],
        levels = [];
    public Toggle material;

    static CollectionUIWnd Window => CollectionUIWnd.instance;

    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.Show();
    }

    /// <summary>
    /// Does nothing unless the collection window is visible with its level-up panel open, because
    /// that panel receives the items.
    /// </summary>
    [Callable]
    public void OnClick_AutoSelect()
    {
        if (!CollectionUIWnd.IsCreated() || !Window.Owner.ActiveInHierarchy || !Window._levelUpUI.Owner.Active)
            return;
        var panel = Window._levelUpUI;
        // Goes from low quality and level upwards, so the least valuable items are used first. The
        // serial number makes the order of equal items fixed.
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
            // Items registered before the click count towards the limit too.
            if (panel._rgistedItemList.Count >= panel.maxRegistCount)
                break;
        }
        panel.Refresh();
        Window.UpdateScrollItems();
        CloseSelf();
        if (panel._rgistedItemList.Count == 0)
            GameMsgCore.Notice(Window._itemList.Count == 0 ? "UI_Collection_NoFood" : "UI_Collection_Auto_Nothing");
    }

    /// <summary>
    /// Growth materials pass with the material toggle alone, whatever their quality and level.
    /// Otherwise one quality toggle and one level toggle must match.
    /// </summary>
    bool IsWanted(ITEM_INFO item)
    {
        if (GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) is not { } row)
            return false;
        if (row.IsGrowMaterial > 0 && material.Value)
            return true;
        var (quality, level) = (ConstItem.GetItemData(item).ItemQualityType, item.equipment_level);
        // Quality 1 belongs to toggle 0. With a MaxLevel of 10, level 4 matches the second level
        // toggle and level 10 the third. An item at level 1 that already has experience matches
        // both the first and the second.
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
