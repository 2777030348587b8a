/*
 * Answers questions about the player's collection from two sources: live state (the set list and
 * slot sizes in GetMyCharInfo(), and the collection item container) and the static game tables.
 * Kinds is the hub for types: names, link categories and the lists of registered items are looked
 * up through it. Set updates are merged into the live list by UpdateCollectionSet, and the list
 * overloads build on it. The checks for complete sets meet in HasAll, which fetches the content
 * rows of a set level and leaves it to a predicate to decide whether one row is fulfilled.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules for the collection: costumes, mounts, pets, transformations and wings; their slots, sets, shared bonuses and whether they
/// can be combined.</summary>
public static partial class ConstCollection
{
    /// <summary>
    /// An item type without an entry here isn't a collection type: the lookups then give an empty
    /// text, CONSUMPTION or null, and IsCompoundableCollectionItem gives false.
    /// </summary>
    static readonly Dictionary<eItemType, (SYMBOLICLINK_CATEGORY Category, eCollectionType Type)> Kinds = new()
    {
        [eItemType.Costume] = (SYMBOLICLINK_CATEGORY.SYMBOLICLINK_COSTUME, eCollectionType.Costume),
        [eItemType.Mount] = (SYMBOLICLINK_CATEGORY.SYMBOLICLINK_MOUNT, eCollectionType.Mount),
        [eItemType.Pet] = (SYMBOLICLINK_CATEGORY.SYMBOLICLINK_PET, eCollectionType.Pet),
        [eItemType.Changeform] = (SYMBOLICLINK_CATEGORY.SYMBOLICLINK_CHANGEFORM, eCollectionType.Changeform),
        [eItemType.Wing] = (SYMBOLICLINK_CATEGORY.SYMBOLICLINK_WING, eCollectionType.Wing),
    };

    /// <summary>
    /// Returns 0 if the item has no row in the collection table.
    /// </summary>
    public static int ItemIdToCollectionId(int itemId) => GExcelTableMgr.ItemCollectionTable.TryGetData(itemId)?.CollectionID ?? 0;

    /// <summary>
    /// Scans the table and takes the first row with that id, so it costs more than the keyed lookup
    /// in the other direction. Returns 0 if no row matches.
    /// </summary>
    public static int CollectionIdToItemId(int collectionId) =>
        GExcelTableMgr.ItemCollectionTable.dicData.Values.FirstOrDefault(row => row.CollectionID == collectionId)?.ItemID ?? 0;

    /// <summary>
    /// For an unknown type the default tuple carries eCollectionType.None, which
    /// CollectionTypeToString turns into an empty text.
    /// </summary>
    public static string ItemTypeToString(eItemType itemType) => CollectionTypeToString(Kinds.GetValueOrDefault(itemType).Type);

    /// <summary>
    /// The enum name is part of the sprite name, for example Mount gives "05_icon_mount", so
    /// renaming a member changes the sprite that is looked up.
    /// </summary>
    public static string ItemTypeToIconSprite(eItemType itemType) =>
        Kinds.ContainsKey(itemType) ? "05_icon_" + itemType.ToString().ToLowerInvariant() : "";

    /// <summary>
    /// The range test relies on the order of eCollectionType. A member added after Changeform gets
    /// an empty text until the upper bound is moved.
    /// </summary>
    public static string CollectionTypeToString(eCollectionType collectionType) =>
        collectionType is > eCollectionType.None and <= eCollectionType.Changeform
            ? GetLanguageText("UISubCategory_Collection_" + collectionType)
            : "";

    public static SYMBOLICLINK_CATEGORY ItemTypeToSymboliclinkCategory(eItemType itemType) =>
        Kinds.TryGetValue(itemType, out var kind) ? kind.Category : SYMBOLICLINK_CATEGORY.CONSUMPTION;

    public static List<COLLECTION_SET_INFO> GetCurrentCollectionSetList() => GetMyCharInfo()._collectionSetList;

    /// <summary>Applies a set's new state. Returns true if the set is new or has just become active.</summary>
    public static bool UpdateCollectionSet(COLLECTION_SET_INFO collection_set_info)
    {
        // Called on both paths, even if the update brings the same values again.
        Records.Changed(eRecord.Collection);
        if (FindSet(collection_set_info.collection_set_id) is not { } held)
        {
            // Stores the passed object itself, so later updates of this set write into it. A new
            // set counts as news even at level 0.
            GetCurrentCollectionSetList().Add(collection_set_info);
            return true;
        }
        // Must be worked out before the level is overwritten below. Going from 0 to 2 gives true,
        // from 1 to 2 false.
        var becameActive = held.collection_set_level == 0 && collection_set_info.collection_set_level > 0;
        held.collection_set_level = collection_set_info.collection_set_level;
        held.double_expiry_time = collection_set_info.double_expiry_time;
        held.is_bookmark = collection_set_info.is_bookmark;
        return becameActive;
    }

    /// <summary>Seconds for which the set's bonus stays doubled.</summary>
    public static double GetDoubledSeconds(COLLECTION_SET_INFO set) =>
        set.double_expiry_time < 1 ? 0 : Math.Max(0, GTimeMgr.TimeUntil(set.double_expiry_time).TotalSeconds);

    static COLLECTION_SET_INFO? FindSet(int id) => GetCurrentCollectionSetList().Find(set => set.collection_set_id == id);

    /// <summary>
    /// Goes through the full list, so every entry is applied; stopping at the first true result
    /// would leave the rest out.
    /// </summary>
    public static bool UpdateCollectionSet(List<COLLECTION_SET_INFO> list) => UpdateCollectionSetWithNewList(list).Count > 0;

    /// <summary>
    /// FindAll is used for its side effect too: the predicate applies each entry and keeps those
    /// that are new or newly active. The result holds the stored objects, not the received ones,
    /// and FindSet can't return null here because the entry has just been stored or found.
    /// </summary>
    public static List<COLLECTION_SET_INFO> UpdateCollectionSetWithNewList(List<COLLECTION_SET_INFO> list) =>
        [.. list.FindAll(UpdateCollectionSet).Select(set => FindSet(set.collection_set_id)!)];

    static List<ITEM_INFO> Collected => ConstItem.GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM);

    public static bool IsHaveCollectionSetContents(int itemId, int level) => Has(itemId, level, []);

    /// <summary>
    /// A higher level than required also fulfils the row, and expired items don't count. With two
    /// copies of an item, of which one is in the excluded items, the other still fulfils it.
    /// </summary>
    static bool Has(int itemId, int level, ICollection<ITEM_INFO> without) =>
        Collected.Exists(item =>
            item.item_id == itemId && item.equipment_level >= level && !ConstItem.isExpiryItem(item) && !without.Contains(item)
        );

    /// <summary>Whether a set that gives its bonus now would lose it without these items.</summary>
    public static bool IsNeededForSets(ICollection<ITEM_INFO> items) =>
        GetCurrentCollectionSetList()
            .Exists(set =>
                set.collection_set_level > 0
                && IsHaveCollectionSetContetns(set.collection_set_id, 1)
                && !HasAll(set.collection_set_id, 1, row => Has(row.ItemID, row.RequireCollectionLevel, items))
            );

    /// <summary>
    /// No level is below int.MinValue, so the level test passes for every copy, but an expired item
    /// still doesn't count.
    /// </summary>
    public static bool IsHaveCollectionSetContentsWithoutLevel(int itemId) => IsHaveCollectionSetContents(itemId, int.MinValue);

    /// <summary>
    /// The set level only selects the content rows; the level that an item needs comes from its own
    /// row.
    /// </summary>
    public static bool IsHaveCollectionSetContetns(int collectionSetId, int colectionSetLevel) =>
        HasAll(collectionSetId, colectionSetLevel, row => IsHaveCollectionSetContents(row.ItemID, row.RequireCollectionLevel));

    public static bool IsHaveCollectionSetContetnsWithoutLevel(int collectionSetId, int colectionSetLevel) =>
        HasAll(collectionSetId, colectionSetLevel, row => IsHaveCollectionSetContentsWithoutLevel(row.ItemID));

    /// <summary>
    /// TrueForAll is true for an empty list, so without the count test a set level with no rows
    /// would pass as complete.
    /// </summary>
    static bool HasAll(int setId, int setLevel, Predicate<TData_CollectionSetContents> has) =>
        GExcelTableMgr.CollectionSetContentsTable.TryGetDataList(setId, setLevel) is { Count: > 0 } rows && rows.TrueForAll(has);

    public static int GetCollectionItemSlotSize(SYMBOLICLINK_CATEGORY collectionType) =>
        GetMyCharInfo()._collectionSlotSizeList.GetValueOrDefault(collectionType);

    /// <summary>
    /// Null means that the type has no collection, so callers have to handle it.
    /// </summary>
    public static List<ITEM_INFO>? GetRegistedCollectionItemList(eItemType itemType) =>
        Kinds.TryGetValue(itemType, out var kind) ? ConstItem.GetItemInfoListBySymboliclink(kind.Category) : null;

    public static ITEM_INFO? GetRegistedCollectionItem(eItemType itemType, int slot) =>
        GetRegistedCollectionItemList(itemType)?.Find(item => item.symboliclink_info_list.Exists(link => link.slot == slot));

    /// <summary>Whether the item is in a collection slot of its type. A negative slot means any slot.</summary>
    public static bool IsRegistedCollectionItem(ITEM_INFO itemInfo, int slot) =>
        ConstItem.GetItemData(itemInfo) is { } row
        && itemInfo.symboliclink_info_list.Exists(link =>
            link.symboliclink_category == ItemTypeToSymboliclinkCategory((eItemType)row.ItemType) && (slot < 0 || link.slot == slot)
        );

    /// <summary>Sum of the bonuses from all registered items of a type, as text by stat.</summary>
    public static OrderedDictionary<int, string> GetCollectionItemBonusStat(eItemType itemType)
    {
        // Adds up numbers first and formats them at the end, because formatted texts can't be
        // summed. The stats keep the order in which the items first bring them.
        var sums = new OrderedDictionary<int, float>();
        foreach (var item in GetRegistedCollectionItemList(itemType) ?? [])
        {
            // An item at level 0 or without a collection row adds nothing.
            if (item.equipment_level <= 0 || GExcelTableMgr.ItemCollectionTable.GetData(item.item_id) is not { } row)
                continue;
            // The level is capped so that the lookup stays within the item's levels: level 12 with
            // a maximum of 10 reads the row for 10.
            if (
                GExcelTableMgr.ItemCollectionLevelTable.GetData(item.item_id, Math.Min(item.equipment_level, row.MaxLevel)) is
                { EquipStatType: > 0 } level
            )
                sums[level.EquipStatType] = sums.GetValueOrDefault(level.EquipStatType) + level.EquipStatValue;
        }
        var texts = new OrderedDictionary<int, string>();
        // A stat without a row in the type table is left out, since that row decides whether the
        // sum is shown as a rate.
        foreach (var (type, sum) in sums)
            if (GExcelTableMgr.CharacterStatTypeTable.TryGetData(type) is { } stat)
                texts.Add(type, ConstItem.GetStatValue(stat.isRateStat, sum, true));
        return texts;
    }

    /// <summary>
    /// Unlike Has, this makes no expiry check of its own.
    /// </summary>
    public static bool IsHaveCollectionItem(eItemType itemType) =>
        Collected.Exists(item => GExcelTableMgr.ItemTable.TryGetData(item.item_id)?.ItemType == (int)itemType);

    /// <summary>Whether the item is the mount, pet or transformation that my hero uses right now.</summary>
    public static bool IsCalledCollectionItem(ITEM_INFO itemInfo)
    {
        if (itemInfo == null || !GetCurrentPlayer().Is(out var me))
            return false;
        // Costumes and wings have no case here, so the answer for them is false.
        var called = (eItemType)(ConstItem.GetItemData(itemInfo)?.ItemType ?? 0) switch
        {
            eItemType.Mount => me._itemInfoVehicle,
            eItemType.Pet => me._itemInfoPet,
            eItemType.Changeform => me._itemInfoChangeform,
            _ => null,
        };
        // Compares serial numbers rather than item ids, so another copy of the same pet isn't
        // taken for the called one.
        return called != null && called.serial_number == itemInfo.serial_number;
    }

    public static bool IsCollectionInDispatchMission(ITEM_INFO iInfo) => GetMyCharInfo().IsCollectionInDispatchMission(iInfo);

    public static bool IsGrowthMaterialCollectionItem(ITEM_INFO itemInfo) =>
        GExcelTableMgr.ItemCollectionTable.TryGetData(itemInfo.item_id) is { IsGrowMaterial: > 0 };

    /// <summary>Whether the item can be combined with another: permanent, not out on a mission, at its maximum level, and with a recipe for
    /// its quality.</summary>
    public static bool IsCompoundableCollectionItem(ITEM_INFO itemInfo)
    {
        if (
            itemInfo == null
            || itemInfo.expiry_time > 0
            || IsCollectionInDispatchMission(itemInfo)
            || ConstItem.GetItemData(itemInfo) is not { ItemComposeable: not 0 } item
        )
            return false;
        var type = (eItemType)item.ItemType;
        // Costumes are decided by the flag in their own table alone; neither level nor recipe is
        // checked for them.
        if (type == eItemType.Costume)
            return GExcelTableMgr.ItemCostumeTable.GetData(item.ItemID) is { CompoundAble: > 0 };
        if (
            !Kinds.ContainsKey(type)
            || GExcelTableMgr.ItemCollectionTable.GetData(item.ItemID) is not { } row
            || itemInfo.equipment_level < row.MaxLevel
        )
            return false;
        // Second key of the recipe table: the form for transformations, 0 for the other types. It
        // is null only for a transformation without a row, and then the result is false.
        var form = type == eItemType.Changeform ? GExcelTableMgr.ItemChangeformTable.GetData(item.ItemID)?.ChangeformType : 0;
        return form != null
            && GExcelTableMgr.ItemCollectionCompoundTable.TryGetDataList(item.ItemType, form.Value) is { } compounds
            && compounds.Exists(compound => compound.CollectionGradeType == item.ItemQualityType);
    }
}

public enum eChangeformAttackRangeType
{
    NonBattle,
    Melee,
    Range,
}

public enum eChangeformType
{
    None,
    HeroChange,
    Monster,
    NPC,
    Max,
}

/// <summary>
/// The order matters: None has to stay 0, because ItemTypeToString relies on the default value, and
/// CollectionTypeToString takes Changeform as the last member.
/// </summary>
public enum eCollectionType
{
    None,
    Wing,
    Costume,
    Mount,
    Pet,
    Changeform,
}
