/*
 * Answers questions about one item by joining the record that a hero holds with the item's table
 * rows: may it be used, does it fit into the bag, what is it worth, can it be combined. The
 * GetItemData overloads for a record and a serial number end in the one for an item id, and a
 * missing item travels through them as null. Requirement checks build on IsWithinLevel and the
 * token, room checks on GetMaxInvenCapacity. Apart from CopyItem, which overwrites the record it
 * is given, the methods here only read.
 */
#nullable enable
namespace Vandor.Client;

// Rules about single items: requirements, names, levels and prices.
public static partial class ConstItem
{
    public const int MAX_INVEN_COUNT = 160;
    /// <summary>
    /// Owning this item is what IsItemToken tests, and CheckItemRequirement then skips the level
    /// range but not the class.
    /// </summary>
    const int TOKEN_ITEM = 110;

    /// <summary>
    /// Ids below 1 mean "no item", as in an empty gem socket, so they give null without a table
    /// lookup.
    /// </summary>
    public static TData_Item? GetItemData(int itemId) => itemId < 1 ? null : GExcelTableMgr.ItemTable.GetData(itemId);

    public static TData_Item? GetItemData(ITEM_INFO item) => item == null ? null : GetItemData(item.item_id);

    /// <summary>
    /// The lookup by serial number may find nothing. The overload for records accepts null, so the
    /// exclamation mark only quiets the compiler.
    /// </summary>
    public static TData_Item? GetItemData(long sn) => GetItemData(GetItemInfoBySN(sn)!);

    public static bool IsEquipmentType(int itemId) => GExcelTableMgr.ItemTable.TryGetData(itemId) is { ItemType: (int)eItemType.Equipment };

    /// <summary>
    /// If several containers have the category, the last one decides. Without a container the
    /// capacity is 0, and IsInvenFull then reports full even for an empty list.
    /// </summary>
    public static int GetMaxInvenCapacity(ITEM_CONTAINER_CATEGORY containerCategory) =>
        GetMyCharInfo()
            ._itemContainerList.FindLast(container => container.item_container_category == containerCategory)
            ?.available_slot_size
        ?? 0;

    /// <summary>
    /// Compares occupied slots, not amounts: a full bag may still have room on existing stacks,
    /// which GetRoomFor takes into account.
    /// </summary>
    public static bool IsInvenFull(ITEM_CONTAINER_CATEGORY containerCategory) =>
        GetInventoryItemList(containerCategory).Count >= GetMaxInvenCapacity(containerCategory);

    public static bool IsInventoryFull(ITEM_CONTAINER_CATEGORY containerCategory) => IsInvenFull(containerCategory);

    /// <summary>How many more of an item fit into the bag or the collection, on existing stacks and in free slots.</summary>
    public static long GetRoomFor(int itemId)
    {
        const int forGood = 2;
        // Unknown items and items stored outside these two containers have no limit here. The
        // result is then the largest long, so a caller must compare with it and not add to it.
        if (
            GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } row
            || GExcelTableMgr.ItemTypeTable.TryGetData(row.ItemType)
                is not { ItemContainerType: (int)ITEM_CONTAINER_CATEGORY.COMMON or (int)ITEM_CONTAINER_CATEGORY.COLLECTIONITEM } type
        )
            return long.MaxValue;
        var container = (ITEM_CONTAINER_CATEGORY)type.ItemContainerType;
        // A stack size of 0 in the table counts as 1, otherwise free slots would hold nothing.
        var (held, most) = (GetInventoryItemList(container), Math.Max(1, row.MaxStackAmount));
        // The binding that a new item is expected to have. Only stacks with the same binding are
        // counted as able to take more.
        var belong = row.ItemBelongType == forGood ? BELONG_TYPE.BELONG_PERMANENT : BELONG_TYPE.BELONG_NONE;
        // With 100 slots, 98 of them used, stacks of 50 and one matching stack of 30, the result
        // is 2 * 50 + 20 = 120. Stacks with an expiry time don't count. More items than slots
        // count as no free slot, and the cast to long comes before the multiplication so that it
        // can't overflow an int.
        return (long)Math.Max(0, GetMaxInvenCapacity(container) - held.Count) * most
            + held.FindAll(item => item.item_id == itemId && item.expiry_time < 1 && item.belong == belong).Sum(item => most - item.amount);
    }

    /// <summary>
    /// Both limits are inclusive: a range of 10 to 20 fits heroes of level 10 and of level 20.
    /// </summary>
    static bool IsWithinLevel(TData_Item row) => row.RequireLevel <= GetCurrentLevel() && GetCurrentLevel() <= row.MaxRequireLevel;

    /// <summary>Whether my hero's class and level fit the item. A special token waives the level.</summary>
    public static bool CheckItemRequirement(TData_Item itemData) =>
        IsForMyClass(itemData.RequireClassID) && (IsItemToken() || IsWithinLevel(itemData));

    /// <summary>Reason why my hero can't use the item, or null.</summary>
    public static string? WhyUnfit(TData_Item itemData) =>
        CheckItemRequirement(itemData) ? null
        : IsForMyClass(itemData.RequireClassID) ? StringFormatKey("UI_Item_Level", itemData.RequireLevel)
        : GetLanguageText("UI_Collection_NotMyClass");

    public static bool IsItemToken() => IsHaveItem(TOKEN_ITEM);

    /// <summary>
    /// True only when the level is the obstacle: the class fits, yet the requirement fails, so the
    /// level is out of range and there is no token.
    /// </summary>
    public static bool IsShowLockText(TData_Item itemData) =>
        IsForMyClass(itemData.RequireClassID) && !CheckItemRequirement(itemData) && IsEquipment(itemData);

    /// <summary>Level that is shown on the item.</summary>
    public static int GetEquipmentLevel(ITEM_INFO itemInfo) =>
        (eItemType)(GetItemData(itemInfo)?.ItemType ?? 0) switch
        {
            eItemType.AntiqueEquipment => itemInfo.antique_equipment_option_list.Aggregate(0, static (sum, option) => sum + option.level),
            eItemType.Equipment or eItemType.Gem or eItemType.Mount or eItemType.Pet or eItemType.Changeform or eItemType.Wing =>
                itemInfo.equipment_level,
            _ => 0,
        };

    /// <summary>Whether the item was leveled up, enchanted or forged. Equipment starts at level 0, everything else at level 1.</summary>
    public static bool IsWorkedOn(ITEM_INFO item) =>
        item.enchant_level > 0 || item.forge_level > 0 || item.equipment_level > (IsEquipmentType(item.item_id) ? 0 : 1);

    /// <summary>Whether equipment has no durability left. Antiques don't wear out.</summary>
    public static bool IsBroken(ITEM_INFO item) => item.durability == 0 && IsEquipmentType(item.item_id);

    public static bool HasGem(ITEM_INFO item) => item.socket_info_list.Exists(socket => socket.item_id > 0);

    /// <summary>
    /// The table is keyed by craft type first and item second. 0 means that there is no upgrade.
    /// </summary>
    public static int GetEquipmentUpgradeItemId(int itemId, int craftType) =>
        GExcelTableMgr.AntiqueEquipmentUpgradeTable.TryGetData(craftType, itemId)?.ResultItemID ?? 0;

    public static string ItemQualityTypeSprName(TData_Item itemData) => "03_item_bg_0" + itemData.ItemQualityType;

    public static string ItemQualityTypeToStringENG(TData_Item itemData, bool bIgnoreColorCode) =>
        itemData == null || GExcelTableMgr.ItemQualityTypeTable.GetData(itemData.ItemQualityType) is not { } row ? ""
        : bIgnoreColorCode ? row.QualityLetter
        : $"[{row.ColorCode}]{row.QualityLetter}";

    /// <summary>
    /// The name of the enum member becomes part of the text key, so renaming a member changes which
    /// text is looked up.
    /// </summary>
    public static string ItemQualityToStringKOR(int itemQualityType) =>
        itemQualityType is >= 0 and < (int)eItemQualityType.Max
            ? GetLanguageText("ItemQualityType_" + (eItemQualityType)itemQualityType)
            : "";

    /// <summary>Copies an item's fields, to keep its state from before a change.</summary>
    public static void CopyItem(ITEM_INFO tempItem, ITEM_INFO item_info)
    {
        // Without a source the target keeps its former values; it isn't cleared.
        if (item_info == null)
            return;
        // Fields are copied one by one, so a field added to ITEM_INFO is kept only if it is added
        // here, too.
        tempItem.serial_number = item_info.serial_number;
        tempItem.amount = item_info.amount;
        tempItem.belong = item_info.belong;
        tempItem.durability = item_info.durability;
        tempItem.enchant_chain_fail_count = item_info.enchant_chain_fail_count;
        tempItem.enchant_level = item_info.enchant_level;
        tempItem.equipment_exp = item_info.equipment_exp;
        tempItem.equipment_level = item_info.equipment_level;
        tempItem.equipment_option_sync = item_info.equipment_option_sync;
        tempItem.expiry_time = item_info.expiry_time;
        tempItem.forge_level = item_info.forge_level;
        tempItem.item_container_category = item_info.item_container_category;
        tempItem.item_id = item_info.item_id;
        tempItem.locked = item_info.locked;
        tempItem.max_durability = item_info.max_durability;
        tempItem.symboliclink_info_sync = item_info.symboliclink_info_sync;
        // Lists are refilled instead of assigned, so the copy keeps list objects of its own.
        tempItem.antique_equipment_option_list.Refill(item_info.antique_equipment_option_list);
        tempItem.socket_info_list.Refill(item_info.socket_info_list);
        tempItem.symboliclink_info_list.Refill(item_info.symboliclink_info_list);
        tempItem.equipment_option_list.Refill(item_info.equipment_option_list);
    }

    /// <summary>Makes an item record for windows that show an item which no hero owns.</summary>
    public static ITEM_INFO CreateDummyInfo(int itemId, int equipmentLevel) => new() { item_id = itemId, equipment_level = equipmentLevel };

    /// <summary>
    /// Gems and equipment are priced by quality and level, other items by amount. An unknown serial
    /// number gives 0.
    /// </summary>
    public static long GetItemSellPrice(long sn)
    {
        if (GetItemInfoBySN(sn) is not { } item || RowOf(item) is not { } row)
            return 0;
        switch ((eItemType)row.ItemType)
        {
            case eItemType.Gem:
                return GemPrice(row, item.equipment_level);
            case eItemType.Equipment:
                if (GExcelTableMgr.EquipmentLevelTable.TryGetData(row.ItemQualityType, item.equipment_level) is not { } level)
                    return 0;
                // Gems in the sockets add their own price. An empty socket has no item row, and
                // GemPrice turns that into 0.
                return level.SellPrice + item.socket_info_list.Sum(socket => GemPrice(GetItemData(socket.item_id)!, socket.item_level));
            default:
                // The fraction is dropped after multiplying, so 3 items at 0.5 give 1 and not 0.
                return (long)(item.amount * (decimal)row.SellPrice);
        }

        static long GemPrice(TData_Item gem, int level) =>
            gem == null ? 0 : GExcelTableMgr.GemLevelTable.TryGetData(gem.ItemQualityType, level)?.SellPrice ?? 0;
    }

    /// <summary>
    /// The first table that contains the id decides, so the order matters if an id is in more than
    /// one.
    /// </summary>
    public static eCollectionType GetCollectionType(int itemID) =>
        GExcelTableMgr.ItemCostumeTable.IsValidData(itemID) ? eCollectionType.Costume
        : GExcelTableMgr.ItemWingTable.IsValidData(itemID) ? eCollectionType.Wing
        : GExcelTableMgr.ItemChangeformTable.IsValidData(itemID) ? eCollectionType.Changeform
        : GExcelTableMgr.ItemPetTable.IsValidData(itemID) ? eCollectionType.Pet
        : GExcelTableMgr.ItemMountTable.IsValidData(itemID) ? eCollectionType.Mount
        : eCollectionType.None;

    /// <summary>Whether two pieces of equipment can be combined into one.</summary>
    public static bool IsEquipmentSame(ITEM_INFO main_item_info, ITEM_INFO sub_item_info)
    {
        // A piece can't be combined with itself, hence the check of the serial numbers.
        if (main_item_info == null || sub_item_info == null || main_item_info.serial_number == sub_item_info.serial_number)
            return false;
        // Slot, quality and level must match, but the item ids may differ.
        return GetItemData(main_item_info) is { ItemType: (int)eItemType.Equipment } main
            && GetItemData(sub_item_info) is { ItemType: (int)eItemType.Equipment } sub
            && GetEquipmentType(main) == GetEquipmentType(sub)
            && main.ItemQualityType == sub.ItemQualityType
            && main_item_info.equipment_level == sub_item_info.equipment_level;
    }

    /// <summary>Whether the bag holds another piece at its maximum level that can be combined with this one.</summary>
    public static bool IsEquipmentSame(ITEM_INFO main_item_info) =>
        GetEquipmentList()
            .Exists(item =>
                item.durability != 0
                && RowOf(item) is { ItemQualityType: not (int)eItemQualityType.Mythic }
                && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } row
                && item.equipment_level >= row.MaxEquipmentLevel
                && IsEquipmentSame(main_item_info, item)
            );
}
