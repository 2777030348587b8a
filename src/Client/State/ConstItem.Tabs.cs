/*
 * Decides which items each bag tab shows and in what order. A tab's items are picked from the
 * hero's `_itemList` by the type in their table row, then `Sort` puts them into a new list, so the
 * stored list keeps its own order. `GetInvenTabSorting` gives the default order,
 * `GetEquipmentSort` the order for the sort button, and the market list filters the default one.
 * Equipped items are recognised through `_equipItemList`, so after a change `SetCachingItemList`
 * has to run before the equipment order is right.
 */
#nullable enable
namespace Vandor.Client;

// Tabs of the bag and the order of their items.
public static partial class ConstItem
{
    /// <summary>
    /// Types without a tab, such as Currency, Costume or Mount, give None.
    /// </summary>
    public static eInvenTabType GetInvenTabType(int itemType) =>
        (eItemType)itemType switch
        {
            eItemType.Token => eInvenTabType.Duration,
            eItemType.Consumable
            or eItemType.CollectionItem
            or eItemType.Potion
            or eItemType.Elixir
            or eItemType.SkillBook
            or eItemType.QuestStarter
            or eItemType.LootBox => eInvenTabType.Consumable,
            eItemType.AntiqueEquipment or eItemType.Equipment => eInvenTabType.Equipment,
            eItemType.Orb => eInvenTabType.Orb,
            eItemType.Material => eInvenTabType.Other,
            eItemType.Gem => eInvenTabType.Gem,
            _ => eInvenTabType.None,
        };

    /// <summary>
    /// The pattern also fails on a null row, so an item missing from the item table is left out
    /// instead of throwing.
    /// </summary>
    static bool IsEquipment(TData_Item row) => row is { ItemType: (int)eItemType.AntiqueEquipment or (int)eItemType.Equipment };

    static List<ITEM_INFO> OfType(eItemType type) => GetMyCharInfo()._itemList.FindAll(item => GetItemData(item)?.ItemType == (int)type);

    public static List<ITEM_INFO> GetEquipmentList() => GetMyCharInfo()._itemList.FindAll(item => IsEquipment(RowOf(item)!));

    public static List<ITEM_INFO> GetGemList() => OfType(eItemType.Gem);

    public static List<ITEM_INFO> GetOrbList() => OfType(eItemType.Orb);

    /// <summary>
    /// Goes through `GetInvenTabType`, so it works for any tab, including Orb in
    /// `GetEquipmentSort`.
    /// </summary>
    public static List<ITEM_INFO> GetConsumableOtherList(eInvenTabType invenTabType) =>
        GetMyCharInfo()._itemList.FindAll(item => GetItemData(item) is { } row && GetInvenTabType(row.ItemType) == invenTabType);

    // Sorts by all keys in ascending order, then by serial number.
    static List<ITEM_INFO> Sort(IEnumerable<ITEM_INFO> items, Func<ITEM_INFO, (int, int, int)> keys) =>
        [.. items.OrderBy(keys).ThenBy(item => item.serial_number)];

    /// <summary>Items of a tab in the default order: equipped items first, then those of other presets, locked ones, and those for my
    /// class.</summary>
    public static List<ITEM_INFO> GetInvenTabSorting(eInvenTabType invenTabType)
    {
        switch (invenTabType)
        {
            case eInvenTabType.Equipment:
                // Compares by reference: `_equipItemList` holds the same objects as `_itemList`,
                // and the set spares a list search for each item.
                var worn = GetMyCharInfo()._equipItemList.ToHashSet(ReferenceEqualityComparer.Instance);
                // Keys sort ascending, so the level is negated to put high levels first: an
                // equipped item of type 1 and level 40 gives (0, 1, -40) and comes before level 30
                // with (0, 1, -30).
                return Sort(
                    GetEquipmentList(),
                    item => RowOf(item) is var row ? (Group(item, row!), GetEquipmentType(row!), -row!.ItemLevel) : default
                );

                // The first match wins, so an item that is both equipped and locked is in group 0.
                // Items for another class come last.
                int Group(ITEM_INFO item, TData_Item row) =>
                    worn.Contains(item) ? 0
                    : IsRegisterEquipmentPresetNotActive(item) ? 1
                    : item.locked ? 2
                    : row.RequireClassID == GetCurrentPlayerClassId_Int() ? 3
                    : row.RequireClassID == 0 ? 4
                    : 5;
            case eInvenTabType.Gem:
                // A gem without a row in the gem table gets the largest type and so goes to the
                // end. Within a type, higher item ids come first.
                return Sort(
                    GetGemList(),
                    item => (GExcelTableMgr.ItemGemTable.GetData(item.item_id)?.GemType ?? int.MaxValue, -item.item_id, 0)
                );
            case eInvenTabType.Orb:
                return Sort(
                    GetOrbList(),
                    item => (GExcelTableMgr.ItemOrbTable.GetData(item.item_id)?.OrbType ?? int.MaxValue, -item.item_id, 0)
                );
            default:
                return Sort(GetConsumableOtherList(invenTabType), item => (item.item_id, 0, 0));
        }
    }

    /// <summary>Items of a tab in the order that the player chose with the sort button.</summary>
    public static List<ITEM_INFO> GetEquipmentSort(eInvenTabType invenTabType, eEquipSortType sortType)
    {
        // Any value other than Quality selects the other order: battle power for equipment, gem
        // type for gems, item id for the remaining tabs.
        var byQuality = sortType == eEquipSortType.Quality;
        switch (invenTabType)
        {
            case eInvenTabType.Equipment:
                var worn = GetMyCharInfo()._equipItemList.ToHashSet(ReferenceEqualityComparer.Instance);
                return Sort(
                    GetEquipmentList(),
                    item =>
                    {
                        var row = RowOf(item);
                        // Equipped items ignore the chosen sort: they stay on top, by equipment
                        // type and then by falling quality.
                        if (worn.Contains(item))
                            return (0, GetEquipmentType(row!), -row!.ItemQualityType);
                        var group =
                            item.locked ? 1
                            : IsForMyClass(row!.RequireClassID) ? 2
                            : 3;
                        // Negated so that the best comes first: quality 5 gives -5, which sorts
                        // before -3.
                        return (group, byQuality ? -row!.ItemQualityType : -GetBattlePowerByItemInfo(item), 0);
                    }
                );
            case eInvenTabType.Gem:
                // Gems without a gem row are dropped here, because the key below reads `GemType`
                // without a null check. By quality, the first key is 0 for all gems, so quality
                // alone decides before the serial number.
                return Sort(
                    GetGemList().Where(item => GExcelTableMgr.ItemGemTable.GetData(item.item_id) != null),
                    item =>
                        (byQuality ? 0 : GExcelTableMgr.ItemGemTable.TryGetData(item.item_id)!.GemType, -RowOf(item)!.ItemQualityType, 0)
                );
            default:
                return Sort(GetConsumableOtherList(invenTabType), item => (byQuality ? 0 : item.item_id, -RowOf(item)!.ItemQualityType, 0));
        }
    }

    /// <summary>Items of a tab that can be sold on the market; null if there are none.</summary>
    public static List<ITEM_INFO>? GetInvenTabSorting_InMarket(eInvenTabType invenTabType)
    {
        // Keeps the default order. An item must have no time limit, no link to a slot or preset, a
        // market id in its row, and must not be bound permanently, either by its row (type 2) or
        // by itself.
        var list = GetInvenTabSorting(invenTabType)
            .FindAll(item =>
                item.expiry_time <= 0
                && item.symboliclink_info_list.Count == 0
                && !IsHaveEquipItem(item.serial_number)
                && RowOf(item) is { MarketGoodsID: not 0, ItemBelongType: not 2 }
                && item.belong != BELONG_TYPE.BELONG_PERMANENT
            );
        return list.Count > 0 ? list : null;
    }

    public static string GetItemColorName(TData_Item itemData)
    {
        if (itemData == null)
            return "";
        // An unknown quality falls back to white, giving for example "[ffffff]Name[-]".
        var color = GExcelTableMgr.ItemQualityTypeTable.GetData(itemData.ItemQualityType)?.ColorCode ?? "ffffff";
        return $"[{color}]{GetLanguageText(itemData.Name)}[-]";
    }

    /// <summary>
    /// The name of the enum member becomes part of the text key, so renaming a member changes which
    /// text is found.
    /// </summary>
    public static string GetRequireClassToText(int requireClass) =>
        requireClass is >= 1 and <= 4 ? GetLanguageText("UI_Inventory_" + (ePlayerClassId)requireClass) : "";

    /// <summary>
    /// Scans the goods table from the start and takes the first match; 0 means that no goods row
    /// has this item.
    /// </summary>
    public static int GetGoodsId_FromItemTreasureBox(int itemId) =>
        GExcelTableMgr.GoodsTable.dicData.Values.FirstOrDefault(row => row.ItemID == itemId)?.GoodsID ?? 0;
}

public enum eEquipSortType
{
    None,
    Quality,
    BattlePower,
    Level,
}

public enum eInvenTabType
{
    None,
    Equipment,
    Gem,
    Orb,
    Consumable,
    Other,
    Duration,
    Max,
}
