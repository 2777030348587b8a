namespace Vandor.Client;

/// <summary>Panel with the items that the hero uses automatically: one HP potion, one MP potion, and other potions in the slots after
/// them.</summary>
public sealed class AutoUseController : Component
{
    static AutoUseController _instance;

    static void ResetStatics() => _instance = null;

    public static AutoUseController instance => _instance;

    public SceneObject Table;

    protected override void OnCreated() => _instance = this;

    static int PotionType(int itemId) => GExcelTableMgr.ItemPotionTable.TryGetData(itemId)?.PotionType ?? 0;

    /// <summary>Number of slots that can be filled: two for potions, and one for each other item that can be used automatically. Further
    /// ones would be paid for in vain.</summary>
    public static int FillableSlots =>
        2
        + GExcelTableMgr.ItemPotionTable.arrayData.Count(static row =>
            row is { IsAutoUse: 1, PotionType: not ((int)ePotionType.HP or (int)ePotionType.MP) }
        );

    /// <summary>Starts the selection with the items that are in automatic use now.</summary>
    public void SetAutoUseItem()
    {
        if (InvenController.instance == null)
            return;
        foreach (var item in ConstItem.GetInvenTabSorting(eInvenTabType.Consumable))
            if (AutoUseItemMgr.IsRegistered(item))
                InvenController.instance.AddBatchItemSlot(item);
        ShowAutoUseItem();
    }

    public void ShowAutoUseItem()
    {
        if (InvenController.instance == null)
            return;
        var (slots, next) = (Table.Transform, 2);
        for (var i = 0; i < slots.ChildCount; i++)
            slots.GetChild(i).Owner.Get<InvenAutoUseSlot>().SetEmpty(i);
        foreach (var item in InvenController.instance._batchList)
        {
            if (!GExcelTableMgr.ItemPotionTable.IsValidData(item.item_id))
                continue;
            var place = (ePotionType)PotionType(item.item_id) switch
            {
                ePotionType.HP => 0,
                ePotionType.MP => 1,
                _ => next++,
            };
            if (place < slots.ChildCount)
                slots.GetChild(place).Owner.Get<InvenAutoUseSlot>().SetInvenItemSlot(item);
        }
    }

    /// <summary>Whether the item can be used automatically and a slot for it is free.</summary>
    public static bool IsAutoUseItemCheck(ITEM_INFO item)
    {
        static bool IsTonic(int itemId) => (ePotionType)PotionType(itemId) is not (ePotionType.HP or ePotionType.MP);
        return GExcelTableMgr.ItemPotionTable.IsValidData(item.item_id)
            && (
                !IsTonic(item.item_id)
                || InvenController.instance._batchList.Exists(chosen => chosen.item_id == item.item_id)
                || InvenController.instance._batchList.Count(chosen => IsTonic(chosen.item_id))
                    < GetMyCharInfo()._myCharSpecificInfo._consumption_slot_size - 2
            );
    }
}

/// <summary>Slot for an item in automatic use. Locked slots can be bought one after the other.</summary>
public sealed class InvenAutoUseSlot : ItemSlotEquip
{
    int mIndex;
    long mSN;

    static int Open => GetMyCharInfo()._myCharSpecificInfo._consumption_slot_size;

    public void SetEmpty(int index)
    {
        Clear();
        (mIndex, mSN) = (index + 1, 0);
        Owner.SetActive(mIndex <= Math.Max(Open, AutoUseController.FillableSlots));
        GUtilCore.SetActive(Owner, "empty", index < 2);
        GUtilCore.SetActive(Owner, "closed", mIndex > Open + 1);
        GUtilCore.SetActive(Owner, "plus", mIndex == Open + 1);
    }

    public void SetInvenItemSlot(ITEM_INFO itemInfo)
    {
        mSN = itemInfo.serial_number;
        GUtilCore.SetActive(Owner, "empty", false);
        SetItemInfo(itemInfo, true, true);
    }

    public override void OnClick()
    {
        if (mSN != 0 && InvenController.instance != null && ConstItem.GetItemInfoBySN(mSN) is { } item)
        {
            InvenController.instance.RemoveBatchItemSlot(item);
            InvenController.instance.Refresh();
        }
        else if (mIndex == Open + 1)
            OnClick_Plus();
    }

    void OnClick_Plus()
    {
        var goods = (int)ConstDataMgr.GetDesignerConfigValue($"Goods_Function_AutoSlot_Extra{mIndex}", 0);
        if (GExcelTableMgr.GoodsTable.TryGetData(goods) is { } row)
            PopupUseSale.AskToBuy(row, 0, PopupUseSale.eOkType.Buy, 1);
    }
}
