/*
 * Moves items between the bag and the shared storage, mirrors the storage's contents, and works
 * out its size, expansion price and sort order. Moving only sends a request; the local list
 * changes when UpdateMyStorage is given item records. InventoryCategorize_Setup must run before
 * the tabs are looked up, because it fills the dictionary that GetCategorizeNode reads.
 * ResetStatics drops that tree again, while the stored items themselves belong to the character
 * info.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules for the storage that all heroes of the account share, and the tabs of its window.</summary>
public static class ConstStorage
{
    public const string strStorageExpandGoodsID_Key = "Goods_Function_StorageSlot";
    /// <summary>
    /// Used for a missing item or a type without a sorting row, which puts it behind types with a
    /// smaller SortOrder.
    /// </summary>
    const int UNSORTED = 99;

    public static StorageInventoryCategorizeNode? InventoryCategorizeRootNode { get; private set; }
    public static Dictionary<int, StorageInventoryCategorizeNode> InventoryCategorizeTotal { get; private set; } = [];

    static void ResetStatics() => (InventoryCategorizeRootNode, InventoryCategorizeTotal) = (null, []);

    /// <summary>Builds the tree of tabs. The table lists each row after its parent.</summary>
    public static void InventoryCategorize_Setup()
    {
        // The root is registered under 0, so rows whose ParentIndex is 0 become its direct
        // children.
        InventoryCategorizeTotal = new() { [0] = InventoryCategorizeRootNode = new() };
        foreach (var row in GExcelTableMgr.StorageCategoryTable.dicData.Values)
        {
            var node = new StorageInventoryCategorizeNode(row);
            // Linking looks the parent up among the nodes registered so far, which is why the
            // table's order matters: a row ahead of its parent would stay without one.
            InventoryCategorize_LinkParent(node);
            // TryAdd keeps the first node for an index, so a repeated index neither throws nor
            // replaces it.
            InventoryCategorizeTotal.TryAdd(row.Index, node);
        }
    }

    public static void InventoryCategorize_LinkParent(StorageInventoryCategorizeNode node)
    {
        // Needs a node made from a table row, since it reads TableData. A node whose parent is
        // unknown is left unlinked.
        if (GetCategorizeNode(node.TableData!.ParentIndex) is not { } parent)
            return;
        // Filter nodes are kept apart from the ordinary child tabs, so walking Child doesn't meet
        // them.
        node.Parent = parent;
        (node.Depth == eStorageInventoryCategoryDepth.Filter ? parent.Filter : parent.Child).Add(node);
    }

    public static TData_StorageCategory? GetCategorizeTable(int index) => GExcelTableMgr.StorageCategoryTable.TryGetData(index);

    public static StorageInventoryCategorizeNode? GetCategorizeNode(int index) => InventoryCategorizeTotal.GetValueOrDefault(index);

    public static List<ITEM_INFO> GetListStored() => GetMyCharInfo()._StorageItemList;

    public static ITEM_INFO? GetStoredItemInfoBySN(long serial) => GetListStored().Find(item => item.serial_number == serial);

    public static bool IsStoredItem(long serial) => GetStoredItemInfoBySN(serial) != null;

    /// <summary>
    /// The amount is passed on as given, without comparing it with what the item holds.
    /// </summary>
    public static ITEM_AMOUNT? GetPacketItemAmount(ITEM_INFO item, long amount) =>
        item == null ? null : new() { serial_number = item.serial_number, amount = amount };

    /// <summary>Moves an item from the bag into the storage.</summary>
    public static void Func_PushItem(long serial, long amount) =>
        Move(false, GetPacketItemAmount(ConstItem.GetItemInfoBySN(serial)!, amount)!);

    /// <summary>Moves an item from the storage into the bag.</summary>
    public static void Func_PullItem(long serial, long amount) => Move(true, GetPacketItemAmount(GetStoredItemInfoBySN(serial)!, amount)!);

    static void Move(bool isPulling, ITEM_AMOUNT item)
    {
        // An unknown serial number arrives here as null by way of GetPacketItemAmount, and then
        // nothing is sent.
        if (item != null)
            GamePacket.instance.SendReq_MoveItemStorage(isPulling, [item]);
    }

    public static void Func_PushItem_List(IEnumerable<ITEM_INFO> items) => GamePacket.instance.SendReq_MoveItemStorage(false, Whole(items));

    public static void Func_PullItem_List(IEnumerable<ITEM_INFO> items) => GamePacket.instance.SendReq_MoveItemStorage(true, Whole(items));

    /// <summary>
    /// Takes the full amount of each item. Entries must not be null, because item.amount is read
    /// before GetPacketItemAmount could check.
    /// </summary>
    static List<ITEM_AMOUNT> Whole(IEnumerable<ITEM_INFO> items) => [.. items.Select(item => GetPacketItemAmount(item, item.amount)!)];

    public static void UpdateMyStorage(List<ITEM_INFO> list)
    {
        // A null list counts as empty.
        foreach (var item in list ?? [])
            UpdateMyStorage(item);
    }

    public static void UpdateMyStorage(ITEM_INFO item)
    {
        if (item == null)
            return;
        var held = GetStoredItemInfoBySN(item.serial_number);
        // Only an amount that was actually sent can remove an item: a stated 0 deletes the record,
        // while a record without an amount is an ordinary update.
        if (item.amountSpecified && item.amount < 1)
        {
            if (held != null)
                GetListStored().Remove(held);
            return;
        }
        // A new item is added as a blank record and filled below. A known one is updated in place,
        // so references to it stay valid.
        if (held == null)
            GetListStored().Add(held = new());
        ConstItem.UpdateItem(held, item);
    }

    /// <summary>
    /// Keeps the size between 0 and the maximum: 60 slots with a maximum of 50 give 50. The inner
    /// Math.Max is there because Math.Clamp throws if the upper bound is below the lower.
    /// </summary>
    public static int GetCapacity() =>
        Math.Clamp(GetMyCharInfo()._StorageItemContainerInfo.available_slot_size, 0, Math.Max(0, GetMaxCapacity()));

    public static int GetMaxCapacity() => (int)ConstDataMgr.GetDesignerConfigValue("StorageSlotMax", 50);

    public static int GetMinCapacity() => (int)ConstDataMgr.GetDesignerConfigValue("StorageSlotMin", 10);

    public static bool IsCapcityMax() => GetCapacity() >= GetMaxCapacity();

    /// <summary>
    /// Null if the configured id has no goods row; the cost and amount getters below then give 0.
    /// </summary>
    public static TData_Goods? GetExpandGoods() =>
        GExcelTableMgr.GoodsTable.GetData((int)ConstDataMgr.GetDesignerConfigValue(strStorageExpandGoodsID_Key, 0));

    /// <summary>Asks the player how many slots to buy, within the limit and what can be paid.</summary>
    public static void Func_ExpandStorage() => GameUtil.Expand(strStorageExpandGoodsID_Key, GetMaxCapacity() - GetCapacity());

    public static int GetExpandCostId() => GetExpandGoods()?.CurrencyType ?? 0;

    public static long GetExpandCostAmount() => GetExpandGoods()?.Price ?? 0;

    public static int GetExpandingCapacity() => GetExpandGoods()?.Amount ?? 0;

    /// <summary>
    /// An item id without a table row passes null to the overload below, which also answers 99.
    /// </summary>
    public static int GetSortOrder_ItemType(ITEM_INFO item) =>
        item == null ? UNSORTED : GetSortOrder_ItemType(GExcelTableMgr.ItemTable.TryGetData(item.item_id)!);

    /// <summary>
    /// The order is looked up by item type, so items of one type share the same value and need
    /// another criterion to be ordered among themselves.
    /// </summary>
    public static int GetSortOrder_ItemType(TData_Item item) =>
        item == null ? UNSORTED : GExcelTableMgr.StorageSorting.TryGetData(item.ItemType)?.SortOrder ?? UNSORTED;
}

// Which items can be stored.
public static partial class ConstItem
{
    /// <summary>Items that can be stored: not permanently bound, equipped or in use.</summary>
    public static List<ITEM_INFO> GetCurrentStorableItemList() =>
        GetMyCharInfo()
            ._itemList.FindAll(item =>
                item != null
                && RowOf(item) is { } row
                && !IsCheckItemBelong_Permanent(item)
                && (eItemType)row.ItemType switch
                {
                    eItemType.AntiqueEquipment or eItemType.Currency => false,
                    eItemType.CollectionItem
                    or eItemType.Costume
                    or eItemType.Mount
                    or eItemType.Pet
                    or eItemType.Changeform
                    or eItemType.Wing => !ConstCollection.IsRegistedCollectionItem(item, -1)
                        && !ConstCollection.IsCollectionInDispatchMission(item)
                        && !ConstCollection.IsCalledCollectionItem(item),
                    eItemType.Potion => !item.symboliclink_info_list.Exists(link =>
                        link.symboliclink_category == SYMBOLICLINK_CATEGORY.CONSUMPTION
                    ),
                    eItemType.Equipment => !IsHaveEquipItem(item.serial_number) && !IsRegisterEquipmentPresetNotActive(item),
                    _ => true,
                }
            );
}
