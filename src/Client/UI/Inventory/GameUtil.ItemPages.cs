/*
 * Chooses and fills the popup that describes an item. Costumes and collection items have popups of
 * their own; the rest go through Show, which fills the main page and may put the worn item beside
 * it. The pages are shared, so each call has to undo the position and the worn list that the last
 * one left.
 */
namespace Vandor.Client;

// Opens the popup about an item, with the equipped item of the same kind beside it for comparison.
public sealed partial class GameUtil
{
    const int BesideWorn = 130;

    static PopupItemInfo Page => PopupUIWnd.TryGetPopupUI<PopupItemInfo>(nameof(PopupItemInfo));

    public static void ShowPopupItemInfo(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem, List<ITEM_INFO> worn = null)
    {
        if (itemInfo == null || itemData == null || PopupUIWnd.instance == null)
            return;
        var collection = ConstItem.GetCollectionType(itemInfo.item_id);
        // Tested before the collection, so my own costume opens the costume popup even if it also
        // belongs to a collection.
        if (itemData.ItemType == (int)eItemType.Costume)
        {
            if (!isMyItem)
                PopupCollectionInfo.Open(itemInfo);
            else if (PopupUIWnd.TryGetPopupUI<PopupCostumeInfo>(nameof(PopupCostumeInfo)).Is(out var costume))
                costume.SetItem(itemInfo);
        }
        else if (collection != 0)
            PopupCollectionInfo.Open(itemInfo);
        else
            Show(itemInfo, itemData, isMyItem, isMyItem, worn);
    }

    /// <summary>For the market: other players' items are compared with the equipped one, too.</summary>
    public static void ShowPopupItemInfo_Market(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        if (itemInfo != null && itemData != null)
            Show(itemInfo, itemData, isMyItem, true);
    }

    static void Show(ITEM_INFO item, TData_Item row, bool isMine, bool compares, List<ITEM_INFO> worn = null)
    {
        if (!Page.Is(out var page))
            return;
        // Set on every call, also to null, so that a list left by the storage page doesn't stay.
        page.Worn = worn;
        page.SetItemInfo(item, row, isMine);
        page.Transform.LocalPosition = Vector3.Zero;
        // Spelled out because the popup's name has a small e where the class name has a capital
        // one.
        if (!PopupUIWnd.TryGetPopupUI<PopupItemInfo_Equiped>("PopupItemInfo_equiped").Is(out var other))
            return;
        // Compares only with a different item, known by its serial number: looking at the worn
        // piece itself opens no second page. In every other case the second page is closed, as it
        // may be open from the item before.
        if (
            compares
            && ConstItem.IsEquipmentType(item.item_id)
            && ConstItem.GetItemInfoByEquipmentType(ConstItem.GetEquipmentType(item.item_id)) is { } mine
            && mine.serial_number != item.serial_number
            && GExcelTableMgr.ItemTable.TryGetData(mine.item_id) is { } mineRow
        )
        {
            other.SetItemInfo(mine, mineRow, true);
            page.Transform.LocalPosition = new(BesideWorn, 0, 0);
        }
        else
            PopupUIMgr.instance.ClosePopup(other.Owner);
    }

    public static void ShowPopupItemInfo_Storage(ITEM_INFO itemInfo, TData_Item itemData, bool isPush)
    {
        if (itemInfo == null || itemData == null || !Page.Is(out var page))
            return;
        // Storage always passes the worn items along and leaves the comparison page as it is.
        page.Worn = ConstItem.GetCurrentEquipItemList();
        page.SetItemInfo_Storage(itemInfo, itemData, isPush);
        page.Transform.LocalPosition = Vector3.Zero;
    }

    public static void ShowPopupItemInfoRightBtnList(bool isShow)
    {
        if (Page.Is(out var page))
            page.ShowRightBtnList(isShow);
    }
}
