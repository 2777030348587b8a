/*
 * Lets the player combine costumes on a 3D model of the hero before buying them. The chosen goods
 * IDs in mGoodsList are the state that counts, and mCurrentItemDataList is rebuilt from them at
 * each change. Clicks on a list row or a body slot change the choice through OnSelectGoods or
 * RemoveGoodsByItemID, and must be followed by Refresh, which redraws the model, the totals, the
 * slots and the rows. Disabling the board drops the choice and hides the model.
 * OnClick_PurchaseAll hands the choice to a purchase popup.
 */
namespace Vandor.Client;

/// <summary>Board for trying on costumes. The hero's 3D model wears the chosen costumes without the ones they cover, and all of them can be
/// bought together.</summary>
public sealed class ShopListBoardCostume : Component
{
    /// <summary>
    /// Slot types run from 1 to this number. ShowChoice expects a child of slots for each of them,
    /// with type 1 at child index 0.
    /// </summary>
    const int Slots = 6;

    public UIScrollViewRecycle list;
    public SceneObject slots,
        totals;
    public Button btn_purchase;

    /// <summary>
    /// Goods IDs in the order in which they were chosen. OnSelectGoods keeps them free of
    /// duplicates.
    /// </summary>
    readonly List<int> mGoodsList = [];
    List<TData_Item> mCurrentItemDataList = [];

    /// <summary>
    /// Gives null for a missing item, for an item without a costume row and for a slot type outside
    /// 1 to 6, so callers can use it as the test for a wearable costume.
    /// </summary>
    static TData_ItemCostume CostumeOf(TData_Item item) =>
        item == null ? null
        : GExcelTableMgr.ItemCostumeTable.TryGetData(item.ItemID) is { CostumeEquipSlotType: >= 1 and <= Slots } row ? row
        : null;

    /// <summary>The items that the goods contain: the item itself, or the contents of a box.</summary>
    static List<TData_Item> ItemsOf(int goodsId) =>
        GExcelTableMgr.GoodsTable.TryGetData(goodsId) is not { } goods || GExcelTableMgr.ItemTable.TryGetData(goods.ItemID) is not { } item
            ? []
        : item.ItemType != (int)eItemType.LootBox ? [item]
        :
        [
            .. (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(item.ItemID) ?? [])
                .Select(row => GExcelTableMgr.ItemTable.TryGetData(row.RewardItemID))
                .Where(row => row != null),
        ];

    protected override void OnDisabled()
    {
        mGoodsList.Clear();
        mCurrentItemDataList.Clear();
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
    }

    /// <summary>
    /// OnDisabled has emptied the choice by the time the board is enabled again, so the model
    /// starts with what the hero wears, at the default rotation.
    /// </summary>
    protected override void OnEnabled() => ShowModel(isTurned: false);

    public void ShowShopGoods(int shopId, int categoryId, bool reposition)
    {
        var goods = ConstShop.GetVisibleShopGoods(shopId, categoryId).ConvertAll(row => GExcelTableMgr.GoodsTable.TryGetData(row.GoodsID));
        ShopUIWnd.instance.SetActiveNoGoodsText(goods.Count == 0);
        list.Show(goods, (row, entry) => row.Get<ShopCostumeListItem>().SetItem(this, entry));
        if (reposition)
            list.ResetPosition();
        // The choice survives a change of category, so totals and slots are drawn from mGoodsList
        // and not from the goods just listed.
        ShowChoice();
    }

    // ---- Choosing costumes

    public bool IsSelectedGoods(int goodsId) => mGoodsList.Contains(goodsId);

    public List<TData_Item> GetCurrentItemDataList() => mCurrentItemDataList;

    /// <summary>
    /// Changes the choice but draws nothing; the caller has to call Refresh. Goods without any
    /// wearable costume are ignored, and selecting goods twice leaves a single entry.
    /// </summary>
    public void OnSelectGoods(int goodsId, bool select)
    {
        if (select && !mGoodsList.Contains(goodsId))
        {
            var dress = ItemsOf(goodsId).FindAll(item => CostumeOf(item) != null);
            if (dress.Count == 0)
                return;
            // ToList finds all conflicts before the first removal. Without it the lazy query would
            // go on reading mCurrentItemDataList while RemoveGoodsByItemID replaces it. When two
            // conflicting items belong to the same goods, the second removal finds nothing and
            // does no harm.
            foreach (var other in dress.SelectMany(item => ConstItem.GetConflictCostumeList(mCurrentItemDataList, item)).ToList())
                RemoveGoodsByItemID(other.ItemID);
            mGoodsList.Add(goodsId);
        }
        else if (!select)
            mGoodsList.Remove(goodsId);
        // Rebuilt as a whole, because one box can bring several items and they must come and go
        // together.
        mCurrentItemDataList = [.. mGoodsList.SelectMany(ItemsOf)];
    }

    /// <summary>
    /// Takes off the whole goods that contain the item. For a box with a helmet and gloves,
    /// removing the helmet removes the gloves too.
    /// </summary>
    public void RemoveGoodsByItemID(int itemId)
    {
        var goods = mGoodsList.Find(id => ItemsOf(id).Exists(item => item.ItemID == itemId));
        // Find returns 0 if no chosen goods contain the item, so 0 means that there is nothing to
        // remove.
        if (goods > 0)
            OnSelectGoods(goods, false);
    }

    /// <summary>Deselects bought goods, so that the model shows what the hero really wears.</summary>
    public void RemoveBought(List<TData_Goods> goods)
    {
        foreach (var bought in goods)
            if (bought != null && IsSelectedGoods(bought.GoodsID))
                OnSelectGoods(bought.GoodsID, false);
        // Refresh would bring up the model, which must not happen while the board is hidden.
        if (Owner.ActiveInHierarchy)
            Refresh();
    }

    /// <summary>
    /// Keeps the rotation that the player gave the model. Rows are updated in place through the
    /// list's current view items, without showing the list anew.
    /// </summary>
    public void Refresh()
    {
        ShowModel(isTurned: true);
        ShowChoice();
        foreach (var node in list.GetListViewItemList())
            node.Row.Get<ShopCostumeListItem>().Refresh();
    }

    // ---- Display

    void ShowModel(bool isTurned)
    {
        var my = GetMyCharInfo();
        // A copy, so that putting costumes on and off below doesn't touch the list that ConstItem
        // returned.
        var worn = new List<ITEM_INFO>(ConstItem.GetCurrentCostumeItemList());
        foreach (var item in mCurrentItemDataList)
        {
            var added = new ITEM_INFO { item_id = item.ItemID };
            // Each tried-on item first pushes out what it conflicts with, including items added in
            // earlier rounds of this loop. The later choice therefore wins.
            foreach (var off in ConstItem.GetConflictCostumeList(worn, added))
                worn.Remove(off);
            worn.Add(added);
        }
        // The hero's own face and helmet settings, but costumes are shown even if he hides them elsewhere.
        var look = new ModelCustomSet();
        look.Set(my._headType, my._hideHelmet, my._hideWing, false, false);
        // Read before the model is shown and loaded again, so that the old rotation can be
        // restored at the end.
        var turned = UIModelObjRenderTextureMgr.GetUIModelRotation();
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture(
            ConstUIModelTexPos.Key_UICameraPosDefault,
            new(ConstUIModelTexPos.Key_Pos_ShopCostume, my._classId)
        );
        UIModelObjRenderTextureMgr.LoadMyUICharModel(
            ConstModelObj.NewPartFullSet(
                my._classId,
                ConstItem.GetCurrentEquipItemList(),
                [ConstCollection.GetRegistedCollectionItem(eItemType.Wing, 0)],
                look,
                worn,
                false
            )
        );
        UIModelObjRenderTextureMgr.SetUIModelRotation(isTurned ? turned : ConstUIModelTexPos.Key_UIModelRotCharEquip);
    }

    /// <summary>
    /// Draws the totals, the purchase button and the six slots from the current choice. The button
    /// is enabled as soon as one goods is chosen; whether the hero can pay is left to the popups.
    /// </summary>
    void ShowChoice()
    {
        var goods = mGoodsList.ConvertAll(id => GExcelTableMgr.GoodsTable.TryGetData(id));
        ShopPopupPurchaseList.ShowTotals(totals, goods);
        GUtil.SetUIButtonEnable(btn_purchase, goods.Count > 0, goods.Count > 0 ? "btn_light_blue" : "btn_light_darkgray");
        WhyNot.Set(btn_purchase, goods.Count > 0, "UI_Why_ChooseFirst");
        for (var type = 1; type <= Slots; type++)
        {
            // A slot is marked as covered only by a costume whose own slot is another one. A
            // costume of slot type 3 with HasHelm above 0 marks slot 2, but not slot 3, where it
            // is shown itself.
            var slot = slots.Transform.GetChild(type - 1).Owner;
            slot.Get<ShopCostumeItemSlot>()
                .SetItem(
                    this,
                    type,
                    mCurrentItemDataList.Find(item => CostumeOf(item)?.CostumeEquipSlotType == type),
                    mCurrentItemDataList.Exists(item => CostumeOf(item) is { } row && row.CostumeEquipSlotType != type && Covers(row, type))
                );
        }
    }

    /// <summary>
    /// The last case stands for type 6, since ShowChoice passes only 1 to 6.
    /// </summary>
    static bool Covers(TData_ItemCostume row, int type) =>
        (
            type switch
            {
                1 => row.HasWeapon,
                2 => row.HasHelm,
                3 => row.HasBodyArmor,
                4 => row.HasGloves,
                5 => row.HasBoots,
                _ => row.HasWing,
            }
        ) > 0;

    [Callable]
    public void OnClick_PurchaseAll()
    {
        var goods = mGoodsList.ConvertAll(id => GExcelTableMgr.GoodsTable.TryGetData(id));
        // A single goods goes through the normal purchase popup, several go through the list popup
        // with the total price. With nothing chosen, nothing happens.
        if (goods.Count == 1)
            ShopUIWnd.instance.SetPopupPurchase(goods[0]);
        else if (goods.Count > 1 && PopupUIWnd.TryGetPopupUI<ShopPopupPurchaseList>("PopupPurchaseList").Is(out var popup))
            popup.SetPopupPurchase(goods);
    }
}

/// <summary>List row for a costume; a click puts it on the model or takes it off.</summary>
public sealed class ShopCostumeListItem : Component
{
    public ItemSlotEquip cell;
    public GoodsView view;
    public SceneObject chosen;

    ShopListBoardCostume _board;
    TData_Goods mGoodsTable;

    public void SetItem(ShopListBoardCostume board, TData_Goods goods)
    {
        (_board, mGoodsTable) = (board, goods);
        // The list reuses its rows, so the cell is cleared of the previous goods first.
        cell.Clear();
        cell.SetGoodsData(goods);
        view.Show(goods);
        Refresh();
    }

    public void Refresh()
    {
        var isChosen = _board.IsSelectedGoods(mGoodsTable.GoodsID);
        Get<Button>().NormalSprite = isChosen ? "row_on" : "row";
        chosen.SetActive(isChosen);
    }

    [Callable]
    public void OnClick()
    {
        // Goods whose purchase limit is reached can't be toggled, so they never get into the
        // choice by a click here.
        if (ConstShop.CheckGoodsRequirement(mGoodsTable) == ConstShop.RequirementResult.LimitCount)
            return;
        _board.OnSelectGoods(mGoodsTable.GoodsID, !_board.IsSelectedGoods(mGoodsTable.GoodsID));
        _board.Refresh();
    }
}

/// <summary>Slot for a part of the body, with the costume tried on there or a mark that another one covers it. A click takes the costume
/// off.</summary>
public sealed class ShopCostumeItemSlot : Component
{
    public ItemSlotEquip cell;
    public SceneObject covered;

    ShopListBoardCostume _board;
    /// <summary>
    /// ID of the item tried on in this slot, or 0 for an empty slot, where a click does nothing.
    /// </summary>
    int _item;

    public void SetItem(ShopListBoardCostume board, int type, TData_Item item, bool isCovered)
    {
        (_board, _item) = (board, item?.ItemID ?? 0);
        cell.Clear();
        if (item != null)
            cell.SetItemData(item);
        else
            cell.SetIcon("MainUI_Atlas2", ConstItem.GetCostumeDefaultIconByType(type));
        covered.SetActive(isCovered);
    }

    [Callable]
    public void OnClick()
    {
        if (_item == 0)
            return;
        _board.RemoveGoodsByItemID(_item);
        _board.Refresh();
    }
}
