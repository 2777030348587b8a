/*
 * Finds the equipment set of an item, describes and counts set bonuses, switches presets, and
 * finds costumes that clash. Set membership always goes through IsPiece, and SetQualityOf builds
 * on it to let pieces of a better set in the same group count for a lesser one. Presets aren't
 * stored as lists: an item belongs to one through a link that carries the preset's number. The
 * costume rules rest on Covers, which tells whether a costume takes up a slot, be it its own or
 * another.
 */
#nullable enable
namespace Vandor.Client;

// Equipment sets, equipment presets, and costumes that exclude each other.
public static partial class ConstItem
{
    static bool IsPiece(int setId, int itemId) => GExcelTableMgr.EquipmentSetPieceTable.IsValidData(setId, itemId);

    /// <summary>
    /// A piece may belong to sets of several classes, so the class is needed to pick one. If more
    /// than one set still matches, the first in the dictionary's order is taken.
    /// </summary>
    public static TData_EquipmentSet? GetSetItemData(int itemID, int classID) =>
        GExcelTableMgr.EquipmentSetTable.dicData.Values.FirstOrDefault(row =>
            row.ClassID == classID && IsPiece(row.EquipmentSetID, itemID)
        );

    /// <summary>
    /// 0 means "no set", and GetCountEquipSetItem_fromReferenceInfo accepts it as such.
    /// </summary>
    public static int GetSetItemId_ByClassId(int itemId, int classId) => GetSetItemData(itemId, classId)?.EquipmentSetID ?? 0;

    /// <summary>
    /// The result contains the item's own set as well as the others of its group for this class. It
    /// is null, not empty, if the item has no set.
    /// </summary>
    public static List<TData_EquipmentSet>? GetSetItemList_BySetGroup(int itemId, int classId) =>
        GetSetItemData(itemId, classId) is { } set
            ?
            [
                .. GExcelTableMgr.EquipmentSetTable.dicData.Values.Where(row =>
                    row.ClassID == classId && row.EquipmentSetGroup == set.EquipmentSetGroup
                ),
            ]
            : null;

    /// <summary>Lines in the form "text|pieces": a set's bonuses and how many of its pieces each requires.</summary>
    public static List<string>? GetEquipmentSetOptionValueList(int itemID, int classID)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(itemID) is not { } item)
            return null;
        var set = GetSetItemId_ByClassId(itemID, classID);
        var lines = new List<string>();
        // Antiques and normal equipment keep their bonuses in separate tables. Other item types
        // add no lines, so the result is null for them.
        if ((eItemType)item.ItemType == eItemType.AntiqueEquipment)
        {
            foreach (var row in GExcelTableMgr.AntiqueEquipmentSetOptionTable.TryGetDataListById(set) ?? [])
                if (StatRow(row.StatType) is { } stat)
                    lines.Add($"{SetText(row.PieceAmount)}{StatText(stat, row.StatValue)}|{row.PieceAmount}");
        }
        else if ((eItemType)item.ItemType == eItemType.Equipment)
        {
            foreach (var row in GExcelTableMgr.EquipmentSetOptionTable.TryGetDataListById(set) ?? [])
            {
                var stat = StatRow(row.StatType);
                // Only stat bonuses need a stat row. Passive skills have to get past this check
                // without one, and the stat text below relies on it.
                if (row.EquipmentOptionType == 1 && stat == null)
                    continue;
                var text = row.EquipmentOptionType switch
                {
                    1 => $"{SetText(row.PieceAmount)} {StatText(stat!, row.StatValue)}",
                    PASSIVE_SKILL_OPTION => $"{SetText(row.PieceAmount)} {SkillText(row.PassiveSkillID, row.PassiveSkillLevel)}",
                    _ => "",
                };
                lines.Add($"{text}|{row.PieceAmount}");
            }
        }
        // Null covers both an unknown item and an item without bonuses, so callers never get an
        // empty list.
        return lines.Count > 0 ? lines : null;

        static string SetText(int pieces) => StringFormatKey("UI_Inventory_Set", pieces);
        static string StatText(TData_CharacterStatType stat, float value) =>
            $"{GetLanguageText(stat.Name)} {GetStatValue(stat.isRateStat, value, true)}";
    }

    public static bool IsWearEquipSetItem(int itemId) => GetCurrentEquipItemList().Exists(item => item.item_id == itemId);

    /// <summary>
    /// Counts worn items, not distinct pieces: two rings with the same id count as two.
    /// </summary>
    public static int GetCountEquipSetItem(int equipmentSetId) =>
        GetCurrentEquipItemList().Count(item => IsPiece(equipmentSetId, item.item_id));

    /// <summary>Whether another player's hero wears the item, judging by the equipment in his profile.</summary>
    public static bool IsTargetWearEquipSetItem_fromReferenceInfo(List<ITEM_INFO> targetReferenceInfo, int itemId) =>
        targetReferenceInfo != null && itemId >= 1 && targetReferenceInfo.Exists(item => item.item_id == itemId);

    /// <summary>
    /// Guards against a missing profile and against set id 0, which stands for "no set".
    /// </summary>
    public static int GetCountEquipSetItem_fromReferenceInfo(List<ITEM_INFO> targetReferenceInfo, int equipmentSetId) =>
        targetReferenceInfo == null || equipmentSetId < 1 ? 0 : targetReferenceInfo.Count(item => IsPiece(equipmentSetId, item.item_id));

    /// <summary>Whether one of these items is this piece of the set, or the same piece of a better set: that counts, too.</summary>
    public static bool HasPieceOrBetter(TData_EquipmentSet set, int piece, List<ITEM_INFO> worn)
    {
        // Pieces of different sets have different ids, so the slot is what makes two of them "the
        // same piece". For a helm of a quality 3 set, a worn helm of the quality 4 set in that
        // group counts, but its gloves don't.
        var slot = GExcelTableMgr.ItemEquipmentTable.TryGetData(piece)?.EquipmentType;
        return worn.Exists(item =>
            SetQualityOf(set, item) >= set.ItemQualityType
            && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id)?.EquipmentType == slot
        );
    }

    /// <summary>Whether these items give the set's bonus for this number of pieces. With enough better pieces, the better set gives its own
    /// instead.</summary>
    public static bool IsSetBonusActive(TData_EquipmentSet set, int pieces, List<ITEM_INFO> worn) =>
        worn.Count(item => SetQualityOf(set, item) >= set.ItemQualityType) >= pieces
        && worn.Count(item => SetQualityOf(set, item) > set.ItemQualityType) < pieces;

    /// <summary>Quality of the set in the same group to which the item belongs, or -1.</summary>
    static int SetQualityOf(TData_EquipmentSet set, ITEM_INFO item)
    {
        // Only sets of the same class and group are compared; the first one in table order that
        // contains the item gives the quality.
        foreach (var other in GExcelTableMgr.EquipmentSetTable.arrayData)
            if (
                other.ClassID == set.ClassID
                && other.EquipmentSetGroup == set.EquipmentSetGroup
                && IsPiece(other.EquipmentSetID, item.item_id)
            )
                return other.ItemQualityType;
        // Keeps foreign items out of both counts in IsSetBonusActive, as -1 is below the
        // qualities. Take a set of quality 3 and its bonus for 2 pieces: worn qualities 3, 4 and
        // -1 give 2 pieces that are good enough and 1 that is better, so the bonus is active. A
        // second piece of quality 4 makes 2 better ones, and the bonus is off.
        return -1;
    }

    /// <summary>Switches to another equipment preset after the server has confirmed it.</summary>
    public static void SetEquipSetActive(int activeNum)
    {
        GetMyCharInfo()._MyNetPlayerInfo.SetEquipSetActiveNum(activeNum);
        // The worn items are rebuilt from the links in the inventory, so those must be up to date
        // by now. A preset without items empties the list instead of leaving the old equipment in
        // it.
        GetMyCharInfo()._equipItemList.Refill(GetEquipSetActiveItemList(activeNum) ?? []);
    }

    /// <summary>
    /// One item can be in several presets, with a link for each. A preset without items gives null.
    /// </summary>
    public static List<ITEM_INFO>? GetEquipSetActiveItemList(int activeNum)
    {
        var items = GetCurrentItemList()
            .FindAll(item =>
                item.symboliclink_info_list.Exists(link =>
                    link.symboliclink_category == SYMBOLICLINK_CATEGORY.EQUIPMENT && link.index == activeNum
                )
            );
        return items.Count > 0 ? items : null;
    }

    /// <summary>
    /// The position is the slot type, and the first entry only fills position 0. A longer array
    /// also needs a higher limit in GetCostumeDefaultIconByType.
    /// </summary>
    static readonly string[] CostumeIcons = ["", "weapon", "helm", "armor", "gloves", "boots", "bag"];

    public static string GetCostumeDefaultIconByType(int type) => type is >= 1 and <= 6 ? "01_base_equip_" + CostumeIcons[type] : "";

    /// <summary>Costumes for a slot, or all if the index is above the last slot. Usable ones come first, and equipped ones before the
    /// rest.</summary>
    public static List<ITEM_INFO> GetCostumeItemList(int mTabIndex, bool sort) =>
        Sort(
            GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
                .Where(item =>
                    GetItemData(item) is { ItemType: (int)eItemType.Costume }
                    && GExcelTableMgr.ItemCostumeTable.TryGetData(item.item_id) is { } costume
                    && (mTabIndex > (int)eCostumeEquipSlotType.Wing || costume.CostumeEquipSlotType == mTabIndex)
                ),
            item =>
                RowOf(item) is var row
                    ? (
                        (IsForMyClass(row!.RequireClassID) ? 0 : 2) + (IsHaveCostumeItem(item.serial_number) ? 0 : 1),
                        ByQuality(row, sort),
                        item.item_id
                    )
                    : default
        );

    /// <summary>The first kind of costume of which the hero owns one.</summary>
    public static int FirstCostumes() =>
        Math.Max(1, Enumerable.Range(1, (int)eCostumeEquipSlotType.Wing).FirstOrDefault(kind => GetCostumeItemList(kind, false).Count > 0));

    /// <summary>
    /// An item is a material if the enhancement table has a row for it. Equal qualities are ordered
    /// by item id.
    /// </summary>
    public static List<ITEM_INFO> GetCostumeMagicEnhanceMaterialItemList(bool sort) =>
        Sort(
            GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COMMON)
                .Where(item => GExcelTableMgr.CostumeMagicEnhanceTable.IsValidData(item.item_id)),
            item => (RowOf(item) is { } row ? ByQuality(row, sort) : 0, item.item_id, 0)
        );

    /// <summary>
    /// The sort is ascending, so a negative quality puts the best first: -5 comes before -3.
    /// </summary>
    static int ByQuality(TData_Item row, bool highestFirst) => highestFirst ? -row.ItemQualityType : row.ItemQualityType;

    /// <summary>
    /// None and Max cover nothing, so they give false.
    /// </summary>
    public static bool Covers(TData_ItemCostume costume, eCostumeEquipSlotType slot) =>
        slot switch
        {
            eCostumeEquipSlotType.Weapon => costume.HasWeapon,
            eCostumeEquipSlotType.Helm => costume.HasHelm,
            eCostumeEquipSlotType.BodyArmor => costume.HasBodyArmor,
            eCostumeEquipSlotType.Gloves => costume.HasGloves,
            eCostumeEquipSlotType.Boots => costume.HasBoots,
            eCostumeEquipSlotType.Wing => costume.HasWing,
            _ => 0,
        } > 0;

    /// <summary>Whether the costume covers more than its own slot.</summary>
    public static bool IsSetCostume(TData_ItemCostume costume)
    {
        if (costume == null)
            return false;
        // The costume's own slot is skipped, otherwise any costume that is flagged for its own
        // slot would pass as a set.
        for (var slot = eCostumeEquipSlotType.Weapon; slot < eCostumeEquipSlotType.Max; slot++)
            if (slot != (eCostumeEquipSlotType)costume.CostumeEquipSlotType && Covers(costume, slot))
                return true;
        // A costume marked as full counts as a set even if no further slot is flagged.
        return costume.IsFull > 0;
    }

    /// <summary>Costumes that must be taken off to wear the new one.</summary>
    public static List<ITEM_INFO> GetConflictCostumeList(List<ITEM_INFO> costumeList, ITEM_INFO newCostume) =>
        Conflicts(costumeList, newCostume, item => item.item_id);

    public static List<TData_Item> GetConflictCostumeList(List<TData_Item> costumeList, TData_Item newCostume) =>
        Conflicts(costumeList, newCostume, item => item.ItemID);

    /// <summary>
    /// Shared by both overloads; idOf gets the item id from a held record or from a table row.
    /// </summary>
    static List<T> Conflicts<T>(List<T> costumes, T newCostume, Func<T, int> idOf)
        where T : class
    {
        // Something that isn't a costume has no conflicts, so the result is empty and not null.
        if (costumes == null || newCostume == null || GExcelTableMgr.ItemCostumeTable.GetData(idOf(newCostume)) is not { } added)
            return [];
        // Covering is checked in both directions. A worn body armor that includes a helm clashes
        // with a new helm only through the last condition, and the reverse case only through the
        // one before it. If the new costume is itself in the list, it is returned too, because its
        // slot is the same.
        return costumes.FindAll(item =>
            GExcelTableMgr.ItemCostumeTable.TryGetData(idOf(item)) is { } worn
            && (
                worn.CostumeEquipSlotType == added.CostumeEquipSlotType
                || Covers(added, (eCostumeEquipSlotType)worn.CostumeEquipSlotType)
                || Covers(worn, (eCostumeEquipSlotType)added.CostumeEquipSlotType)
            )
        );
    }
}

/// <summary>
/// The numbers are compared with the slot column of the costume table, so the order must stay.
/// Loops and filters use Weapon, Wing and Max as limits.
/// </summary>
public enum eCostumeEquipSlotType
{
    None,
    Weapon,
    Helm,
    BodyArmor,
    Gloves,
    Boots,
    /// <summary>
    /// The last real slot. GetCostumeItemList takes an index above it as "all slots", and
    /// FirstCostumes stops here, so a slot added after it needs both adjusted.
    /// </summary>
    Wing,
    Max,
}
