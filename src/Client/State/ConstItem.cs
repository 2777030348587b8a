/*
 * Answers questions about the hero's items: which are owned, equipped, linked to a slot, bound or
 * tradable, and how many there are. Lookups by serial number use `_itemDic`, those by item id go
 * through the index of `ItemsOf`, and those by slot or link search the lists. What an item is
 * comes from its table row, found by `RowOf`, while its state comes from the `ITEM_INFO` itself.
 * Answers about equipped items and costumes depend on `SetCachingItemList` having run after the
 * last change.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules about the items that my hero owns.</summary>
public static partial class ConstItem
{
    /// <summary>
    /// Currencies are items whose id is the currency type, so this can be used wherever an item id
    /// is expected.
    /// </summary>
    public const int Gold = (int)eCurrencyType.Currency_Gold;

    /// <summary>
    /// This is the live list, not a copy. Adding or removing here would bypass `_itemDic` and the
    /// index by id; use `UpdateMyItem` instead.
    /// </summary>
    public static List<ITEM_INFO> GetCurrentItemList() => GetMyCharInfo()._itemList;

    public static Dictionary<long, ITEM_INFO> GetCurrentItemDic() => GetMyCharInfo()._itemDic;

    public static List<ITEM_INFO> GetCurrentEquipItemList() => GetMyCharInfo()._equipItemList;

    public static List<ITEM_INFO> GetCurrentCostumeItemList() => GetMyCharInfo()._costumeItemList;

    /// <summary>
    /// Builds a new list, so the caller may change it. Entries with item id 0 are skipped.
    /// </summary>
    public static List<int> GetCurrentPlayerModelPartItemIdList() =>
        [.. GetMyCharInfo()._equipItemList.Where(item => item.item_id != 0).Select(item => item.item_id)];

    public static List<ITEM_INFO> GetInventoryItemList(ITEM_CONTAINER_CATEGORY containerCategory) =>
        GetMyCharInfo()._itemList.FindAll(item => item.item_container_category == containerCategory);

    public static ITEM_INFO? GetItemInfoBySN(long sn) => GetMyCharInfo()._itemDic.GetValueOrDefault(sn);

    /// <summary>
    /// With several stacks of the same id, this is the one that comes first in `_itemList`.
    /// </summary>
    public static ITEM_INFO? GetItemInfoByItemId(int itemId) => ItemsOf(itemId) is { Count: > 0 } items ? items[0] : null;

    /// <summary>
    /// Finds only items of the active equipment set; an item that is only in another preset gives
    /// null.
    /// </summary>
    public static ITEM_INFO? GetEquipItemInfoBySN(long sn) => GetMyCharInfo()._equipItemList.Find(item => item.serial_number == sn);

    public static ITEM_INFO? GetCostumeItemInfoBySN(long sn) => GetMyCharInfo()._costumeItemList.Find(item => item.serial_number == sn);

    public static ITEM_INFO? GetHPItemInfo() => GetPotion(1);

    public static ITEM_INFO? GetMPItemInfo() => GetPotion(2);

    /// <summary>
    /// Looks only at the first link of an item. The list pattern also rejects an item without
    /// links, so no count check is needed.
    /// </summary>
    static ITEM_INFO? GetPotion(int slot) =>
        GetMyCharInfo()
            ._itemList.Find(item =>
                item.symboliclink_info_list is [{ symboliclink_category: SYMBOLICLINK_CATEGORY.CONSUMPTION } link, ..] && link.slot == slot
            );

    public static bool IsHaveItem(long sn) => GetMyCharInfo()._itemDic.ContainsKey(sn);

    /// <summary>
    /// The argument type picks the overload: an int is an item id, a long is a serial number. A
    /// serial number held in an int would be looked up as an item id.
    /// </summary>
    public static bool IsHaveItem(int itemId) => ItemsOf(itemId).Count > 0;

    /// <summary>
    /// Covers the active equipment set and costumes. A link to another preset or a potion slot does
    /// not count.
    /// </summary>
    public static bool IsHaveEquipItem(long sn) => GetEquipItemInfoBySN(sn) != null || IsHaveCostumeItem(sn);

    public static bool IsHaveCostumeItem(long sn) => GetCostumeItemInfoBySN(sn) != null;

    /// <summary>Number of items whose use as material is no loss: not locked, equipped or improved, and without gems. Equipment is never
    /// stacked.</summary>
    public static int GetCraftableEquipMaterialCount(int item_id) =>
        ItemsOf(item_id)
            .Count(item =>
                item is { locked: false, enchant_level: <= 0, forge_level: <= 0, equipment_level: <= 0, symboliclink_info_list.Count: 0 }
                && !HasGem(item)
            );

    public static bool IsSymboliclinkInfo(long sn, SYMBOLICLINK_CATEGORY category) =>
        GetItemInfoBySN(sn) is { } item && item.symboliclink_info_list.Exists(link => link.symboliclink_category == category);

    /// <summary>
    /// An item is returned once per matching link, so equipment that is in two presets appears
    /// twice.
    /// </summary>
    public static List<ITEM_INFO> GetItemInfoListBySymboliclink(SYMBOLICLINK_CATEGORY category) =>
        [
            .. GetMyCharInfo()
                ._itemList.SelectMany(item =>
                    item.symboliclink_info_list.Where(link => link.symboliclink_category == category).Select(_ => item)
                ),
        ];

    /// <summary>
    /// One link to another preset is enough, even if the item is also in the active one: with set 0
    /// active, links to 0 and 2 give true. That is why the bag order tests for equipped items
    /// first.
    /// </summary>
    public static bool IsRegisterEquipmentPresetNotActive(ITEM_INFO info) =>
        info.symboliclink_info_list.Exists(link =>
            link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT
            && link.index >= 0
            && link.index != GetMyCharInfo()._MyNetPlayerInfo._equipSetActiveNum
        );

    /// <summary>
    /// True for a link of any category, including costume and potion slots.
    /// </summary>
    public static bool IsRegisterEquipmentPreset(long sn) => GetItemInfoBySN(sn) is { symboliclink_info_list.Count: > 0 };

    /// <summary>
    /// Looks only at the table row. `GetInvenTabSorting_InMarket` also checks the state of the item
    /// itself, such as its expiry time and binding.
    /// </summary>
    public static bool IsCheckTradeAble(ITEM_INFO itemInfo) => RowOf(itemInfo) is { MarketGoodsID: not 0 };

    /// <summary>
    /// An item is bound either by its kind (type 2 in the table) or by its own state. Without a
    /// table row the answer is false.
    /// </summary>
    public static bool IsCheckItemBelong(ITEM_INFO itemInfo) =>
        RowOf(itemInfo) is { } row && (row.ItemBelongType == 2 || itemInfo.belong > 0);

    /// <summary>
    /// Stricter than `IsCheckItemBelong`: of the item's own states, only the permanent one counts.
    /// </summary>
    public static bool IsCheckItemBelong_Permanent(ITEM_INFO itemInfo) =>
        RowOf(itemInfo) is { } row && (row.ItemBelongType == 2 || itemInfo.belong == BELONG_TYPE.BELONG_PERMANENT);

    /// <summary>
    /// Gives null for a null item, so callers can match on the row without checking the item first.
    /// </summary>
    static TData_Item? RowOf(ITEM_INFO itemInfo) => itemInfo == null ? null : GExcelTableMgr.ItemTable.TryGetData(itemInfo.item_id);

    /// <summary>Amount of a currency. Currencies are stored as items whose id is the currency type.</summary>
    public static long GetCurrency(int currencyType)
    {
        // A currency may be spread over several items, so stacks of 300 and 50 give 350. None at
        // all gives 0.
        var sum = 0L;
        foreach (var item in ItemsOf(currencyType))
            sum += item.amount;
        return sum;
    }

    public static long GetCurrency(eCurrencyType currencyType) => GetCurrency((int)currencyType);

    public static long GetGold() => GetCurrency(eCurrencyType.Currency_Gold);

    public static long GetItemAmount(long sn) => GetItemInfoBySN(sn)?.amount ?? 0;

    /// <summary>Amount of an item that my hero owns. The level is the equipment level; 0 counts all levels.</summary>
    public static long GetItemAmount(
        int itemId,
        bool includePeriodItem,
        bool includeEquippedItem,
        bool includeLockedItem,
        int enchantLevel
    ) =>
        Sum(
            itemId,
            includePeriodItem,
            includeEquippedItem,
            includeLockedItem,
            item => enchantLevel < 1 || item.equipment_level == enchantLevel
        );

    /// <summary>
    /// Counts this level and above, while `GetItemAmount` wants the exact level. With single items
    /// of levels 0, 3 and 5, a level of 3 gives 2 here and 1 there.
    /// </summary>
    public static long GetItemAmountWithLv(
        int itemId,
        bool includePeriodItem,
        bool includeEquippedItem,
        bool includeLockedItem,
        int requireLevel
    ) => Sum(itemId, includePeriodItem, includeEquippedItem, includeLockedItem, item => item.equipment_level >= requireLevel);

    /// <summary>
    /// A flag that is true lets such items in; it does not demand them. Without `equipped`, an item
    /// with any link is left out, even if the link belongs to an inactive preset.
    /// </summary>
    static long Sum(int itemId, bool period, bool equipped, bool locked, Predicate<ITEM_INFO> level) =>
        ItemsOf(itemId)
            .Where(item =>
                (period || item.expiry_time < 1)
                && (equipped || item.symboliclink_info_list.Count == 0)
                && (locked || !item.locked)
                && level(item)
            )
            .Sum(item => item.amount);

    /// <summary>
    /// Compares the slot of the first link, not the equipment type from the item table.
    /// </summary>
    public static ITEM_INFO? GetItemInfoByEquipmentType(int equipmentType) =>
        GetMyCharInfo()
            ._equipItemList.Find(item =>
                item.symboliclink_info_list is [{ symboliclink_category: SYMBOLICLINK_CATEGORY.EQUIPMENT } link, ..]
                && link.slot == equipmentType
            );

    /// <summary>
    /// None gives an empty list. Without that check it would match everything that is not
    /// equipment, because `GetEquipmentType` returns 0 for it.
    /// </summary>
    public static List<ITEM_INFO> GetItemListByEquipmentType(eEquipmentType equipmentType) =>
        GetMyCharInfo()
            ._itemList.FindAll(item =>
                GetEquipmentType(GExcelTableMgr.ItemTable.GetData(item.item_id)!) == (int)equipmentType
                && equipmentType != eEquipmentType.None
            );

    /// <summary>
    /// The two kinds of equipment have separate tables, both keyed by item id. A null item, another
    /// kind of item and a missing row all give 0, which is `eEquipmentType.None`.
    /// </summary>
    public static int GetEquipmentType(TData_Item itemData) =>
        (eItemType)(itemData?.ItemType ?? 0) switch
        {
            eItemType.AntiqueEquipment => GExcelTableMgr.ItemAntiqueEquipmentTable.GetData(itemData!.ItemID)?.EquipmentType ?? 0,
            eItemType.Equipment => GExcelTableMgr.ItemEquipmentTable.GetData(itemData!.ItemID)?.EquipmentType ?? 0,
            _ => 0,
        };

    /// <summary>Possible contents of a box for my hero's class.</summary>
    public static IEnumerable<TData_ItemTreasureBoxReward> GetBoxContents(int boxId) =>
        (GExcelTableMgr.ItemTreasureBoxRewardTable.TryGetDataListById(boxId) ?? []).Where(static row => IsForMyClass(row.ClassID));

    /// <summary>Items to show for a reward: the item itself, or the possible contents of a box with their guaranteed amounts.</summary>
    public static List<ITEM_AMOUNT> GetShownReward(int itemId, int amount) =>
        GExcelTableMgr.ItemTable.TryGetData(itemId) is not { } item ? []
        : item.ItemType != (int)eItemType.LootBox ? [new() { item_id = itemId, amount = Math.Max(1, amount) }]
        :
        [
            .. GetBoxContents(itemId)
                .Select(static row => new ITEM_AMOUNT
                {
                    item_id = row.RewardItemID,
                    amount = row.MinAmount == row.MaxAmount ? row.MaxAmount : 1,
                }),
        ];
}

public enum eConsumableType
{
    None,
    Experence,
    RankUp,
    ItemSlot,
    SkillSlot,
    AlignmentPoint,
    Reputation,
    GuildExperence,
    InitialSkillLevel,
    PotionSlot,
    SkillSwitchGroupSlot,
    RenameCharacter,
}

/// <summary>
/// The values double as item ids in `GetCurrency`, so renumbering a member would make it count a
/// different item.
/// </summary>
public enum eCurrencyType
{
    None,
    Currency_Gold,
    Currency_BlueTolen,
    Currency_GoldTolen,
    Currency_Aether,
    Currency_Shop_Mileage,
    Currency_Friend_Point,
    Currency_Bounty_Coin,
    Currency_Guild_Coin,
    /// <summary>
    /// Set explicitly because 9 is unused; counting on from the line above would give 9. The same
    /// goes for 13 below, which skips 12.
    /// </summary>
    Currency_Lawful_Coin = 10,
    Currency_Chaotic_Coin,
    Currency_MysticShard = 13,
    Currency_MysticDust,
    Currency_ContentsCoin,
    Currency_MagicCoin,
}

/// <summary>
/// Compared by number with the `EquipmentType` column of the equipment tables, so the order
/// matters: Weapon is 1 and Belt is 10.
/// </summary>
public enum eEquipmentType
{
    None,
    Weapon,
    Helm,
    Armor,
    Gloves,
    Boots,
    Necklace,
    Ring,
    Bracelet,
    Earring,
    Belt,
    Max,
}

public enum eItemQualityType
{
    Poor,
    Common,
    Uncommon,
    Rare,
    Epic,
    Legendary,
    Mythic,
    Max,
}

/// <summary>
/// The `ItemType` column of the item table is cast to this enum. A member inserted in the middle
/// would shift the later ones, such as Equipment (14) and Gem (15), and put items into wrong tabs.
/// </summary>
public enum eItemType
{
    None,
    Currency,
    Token,
    Consumable,
    AntiqueEquipment,
    CollectionItem,
    Orb,
    Potion,
    Elixir,
    SkillBook,
    QuestStarter,
    Material,
    LootBox,
    Costume,
    Equipment,
    Gem,
    Mount,
    Pet,
    Changeform,
    Wing,
}
