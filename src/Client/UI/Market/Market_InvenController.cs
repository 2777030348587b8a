/*
 * Lists what the hero can offer for sale, in two groups of tabs, and turns a click on an item into
 * its page with the sell button. Choosing a main tab sets the group, relabels the shared sub-tabs
 * and opens a kind; ItemsOf then fetches the items, and ShowInvenSorting fills the slots.
 * Collection items are picked and sorted here, the others by ConstItem. The number of a kind means
 * something only together with the current group, so the group has to be set first.
 */
namespace Vandor.Client;

/// <summary>Component that lists the hero's items that can be sold on the market.</summary>
public sealed class Market_InvenController : Component
{
    /// <summary>
    /// The order matters: the value is the position of the main tab plus one.
    /// </summary>
    public enum CurMarketInvenCategoryType
    {
        None,
        Item,
        Collection,
    }

    /// <summary>
    /// The number is an eInvenTabType in the first list below and an eCollectionType in the second.
    /// </summary>
    sealed record MarketInvenCategory(int mCategoryNum, string mCategoryName);

    /// <summary>
    /// Id of an item that IsForSale leaves out even if it passes the other tests.
    /// </summary>
    const int Untradeable = 1550000;

    /// <summary>
    /// The position in a list is the position of the sub-tab. Both lists share the same tabs, so
    /// neither may have more entries than sub_tabs has children.
    /// </summary>
    static readonly MarketInvenCategory[] mInventroyCategoryList =

        [
            new((int)eInvenTabType.Equipment, "UI_Inventory_Equipment"),
            new((int)eInvenTabType.Gem, "UI_Inventory_Gem"),
            new((int)eInvenTabType.Orb, "UIMinorCategory_Character_Orb"),
            new((int)eInvenTabType.Consumable, "UI_Inventory_Consumable"),
            new((int)eInvenTabType.Other, "UI_Inventory_Etc"),
        ],
        mCollectionCategoryList =

        [
            new((int)eCollectionType.Mount, "UISubCategory_Collection_Mount"),
            new((int)eCollectionType.Pet, "UISubCategory_Collection_Pet"),
            new((int)eCollectionType.Changeform, "UISubCategory_Collection_Changeform"),
            new((int)eCollectionType.Wing, "UISubCategory_Collection_Wing"),
            new((int)eCollectionType.Costume, "UISubCategory_Collection_Costume"),
        ];

    public TabRow main_tabs,
        sub_tabs;
    public UIScrollViewRecycle list;
    public Label txt_none;

    /// <summary>
    /// The group and the kind now shown. Refresh uses them to fill the same list again.
    /// </summary>
    CurMarketInvenCategoryType mCurCategoryType = CurMarketInvenCategoryType.Item;
    int mTabType = 1;

    MarketInvenCategory[] Categories =>
        mCurCategoryType == CurMarketInvenCategoryType.Item ? mInventroyCategoryList : mCollectionCategoryList;

    protected override void OnCreated()
    {
        main_tabs.Chose = tab => OnClickMainTab(tab + 1);
        // Categories is read at the click, so one handler serves both groups.
        sub_tabs.Chose = tab => OnClickTab(Categories[tab].mCategoryNum);
    }

    protected override void OnEnabled() => OnClickMainTab((int)CurMarketInvenCategoryType.Item);

    public void OnClickMainTab(int tabIndex)
    {
        // Set first, because Categories and ItemsOf below depend on it.
        mCurCategoryType = (CurMarketInvenCategoryType)tabIndex;
        main_tabs.Mark(tabIndex - 1);
        for (var i = 0; i < Categories.Length; i++)
            GUtil.SetUILabelText(sub_tabs.Transform.GetChild(i).Owner, "txt", GetLanguageText(Categories[i].mCategoryName));
        // The first kind that isn't empty. An ordinary hero wears all his gear, but has materials to sell.
        OnClickTab((Array.Find(Categories, kind => ItemsOf(kind.mCategoryNum).Count > 0) ?? Categories[0]).mCategoryNum);
    }

    /// <summary>
    /// Takes the number of a kind, not a position, which is why the tab to mark has to be searched
    /// for.
    /// </summary>
    public void OnClickTab(int tabIndex)
    {
        mTabType = tabIndex;
        sub_tabs.Mark(Array.FindIndex(Categories, category => category.mCategoryNum == tabIndex));
        ShowInvenSorting(tabIndex, true);
    }

    /// <summary>
    /// Keeps the scroll position, so selling an item doesn't throw the player back to the top.
    /// </summary>
    public void Refresh() => ShowInvenSorting(mTabType, false);

    /// <summary>
    /// Turns null into an empty list, so callers can count without a check.
    /// </summary>
    List<ITEM_INFO> ItemsOf(int kind) =>
        (
            mCurCategoryType == CurMarketInvenCategoryType.Item
                ? ConstItem.GetInvenTabSorting_InMarket((eInvenTabType)kind)
                : GetItemList((eCollectionType)kind, true)
        ) ?? [];

    public void ShowInvenSorting(int invenTabType, bool bReposition)
    {
        var items = ItemsOf(invenTabType);
        txt_none.Owner.SetActive(items.Count == 0);
        list.Show(
            items,
            static (cell, item) =>
                cell.Get<Market_InvenItemSlot>().SetInvenItemSlot(item, GExcelTableMgr.ItemTable.TryGetData(item.item_id), true)
        );
        if (bReposition)
            list.ResetPosition();
    }

    // ---- Collection items

    public static List<ITEM_INFO> GetItemList(eCollectionType collectionType, bool sort)
    {
        // FindAll makes a new list, so the inventory's own list keeps its content and order.
        var items = ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM).FindAll(item => IsForSale(item, collectionType));
        return sort ? Sorted(items) : items;
    }

    /// <summary>
    /// Tests whether a collection item may be listed under the given kind. The first block rejects
    /// items that expire, lack a row in the item table, are bound, or belong to another kind.
    /// Costumes then have their own test, and the rest must also be free of links, missions and
    /// calls.
    /// </summary>
    static bool IsForSale(ITEM_INFO item, eCollectionType kind)
    {
        if (
            item.expiry_time > 0
            || GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { ItemBelongType: not 2 } row
            || item.belong == BELONG_TYPE.BELONG_PERMANENT
            || (eItemType)row.ItemType switch
            {
                eItemType.Costume => kind != eCollectionType.Costume,
                eItemType.Wing => kind != eCollectionType.Wing,
                eItemType.Changeform => kind != eCollectionType.Changeform,
                eItemType.Pet => kind != eCollectionType.Pet,
                eItemType.Mount => kind != eCollectionType.Mount,
                _ => false,
            }
        )
            return false;
        // Costumes leave here, so the tests below don't apply to them, including the one for
        // linked slots.
        if (row.ItemType == (int)eItemType.Costume)
            return GExcelTableMgr.ItemCostumeTable.IsValidData(item.item_id) && !ConstCollection.IsRegistedCollectionItem(item, -1);
        return GExcelTableMgr.ItemCollectionTable.IsValidData(item.item_id)
            && (row.ItemType != (int)eItemType.Changeform || GExcelTableMgr.ItemChangeformTable.IsValidData(item.item_id))
            && item.item_id != Untradeable
            && !ConstCollection.IsCollectionInDispatchMission(item)
            && item.symboliclink_info_list.Count == 0
            && !ConstCollection.IsCalledCollectionItem(item);
    }

    /// <summary>
    /// Linked items come first by slot, since those without a link get the highest possible number:
    /// slot 2, slot 5, then the unlinked. A descending sort puts true first, so locked items and
    /// those for the hero's class lead, while the ascending one puts items on a mission last. Id
    /// and serial number settle what is still equal.
    /// </summary>
    static List<ITEM_INFO> Sorted(List<ITEM_INFO> items)
    {
        return
        [
            .. items
                .OrderBy(static item => item.symboliclink_info_list.Count == 0 ? int.MaxValue : item.symboliclink_info_list[0].slot)
                .ThenByDescending(static item => item.locked)
                .ThenByDescending(static item => IsForMyClass(ConstItem.GetItemData(item).RequireClassID))
                .ThenBy(static item => ConstCollection.IsCollectionInDispatchMission(item))
                .ThenByDescending(static item => ConstItem.GetItemData(item).ItemQualityType)
                .ThenByDescending(ConstItem.GetBattlePowerByItemInfo)
                .ThenBy(static item => item.item_id)
                .ThenBy(static item => item.serial_number),
        ];
    }
}

/// <summary>Slot for an item that the hero could sell. A click shows its average price and the button to sell it.</summary>
public sealed class Market_InvenItemSlot : InvenItemSlot
{
    Sprite mSprBelonged;

    public override void CreateUI()
    {
        if (mIsCreated)
            return;
        base.CreateUI();
        mSprBelonged = Part<Sprite>("spr_belonged");
    }

    public override void SetInvenItemSlot(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        base.SetInvenItemSlot(itemInfo, itemData, isMyItem);
        // The mark also appears on equipment with durability below 1, which can't be sold until it
        // is repaired. An empty slot hides it.
        Show(
            mSprBelonged,
            itemInfo != null
                && itemData != null
                && (ConstItem.IsCheckItemBelong(itemInfo) || itemData.ItemType == (int)eItemType.Equipment && itemInfo.durability < 1)
        );
    }

    public override void OnClick()
    {
        if (mItemData == null || mItemInfo == null || AutoUseItemMgr.IsAutoUseItemList(_sn))
            return;
        // The lock is tested before the durability, so a locked and broken item shows the message
        // and doesn't lead to the repair tab.
        if (mItemInfo.locked)
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_Market_LockItem_Title", "UI_Market_LockItem_MSGDetail");
        else if (mItemData.ItemType == (int)eItemType.Equipment && mItemInfo.durability <= 0)
            BlacksmithUIWnd2.SetToggleBtn(eBlacksmithTabType2.Tab_Repair, _sn);
        else
            ShowPage();
    }

    /// <summary>
    /// The page has to be opened before its popup is looked up to add the sell button. Collection
    /// items use a different popup from the others, so the two cases part here.
    /// </summary>
    void ShowPage()
    {
        ConstMarket.AskPrice(mItemInfo);
        GameUtil.ShowPopupItemInfo(mItemInfo, mItemData, false);
        if (ConstItem.GetCollectionType(mItemInfo.item_id) != eCollectionType.None)
        {
            if (PopupUIWnd.TryGetPopupUI<PopupCollectionInfo>(nameof(PopupCollectionInfo)).Is(out var companion))
                companion.ShowMarketBtn();
            return;
        }
        // Called before the sell button is shown, and only for items outside the collection.
        GameUtil.ShowPopupItemInfoRightBtnList(false);
        if (PopupUIWnd.TryGetPopupUI<PopupItemInfo>(nameof(PopupItemInfo)).Is(out var page))
            page.ShowMarketBtn();
    }
}
