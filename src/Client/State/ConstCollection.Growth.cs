/*
 * Previews how far food would level up a collection item, sorts collection lists, and builds the
 * texts that describe an item's stats, quality and type. PreviewGrowth returns a Growth whose
 * Level and Next can be handed to GetLevelStats to show the values side by side. The methods work
 * from the game tables and the items passed in, keep no state and change no item. Missing table
 * rows mostly lead to empty texts or neutral values.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Preview of leveling up a pet, mount or other collection item with food: the level reached and the next one, the experience
/// toward it, the cost, and whether the item reaches its maximum level.</summary>
public readonly record struct Growth(int Level, int Next, long Exp, long ExpMax, long Cost, bool CanMax)
{
    /// <summary>
    /// No experience needed means a full bar, which also avoids dividing by zero. The cast comes
    /// before the division to keep the fraction: 50 of 200 gives 0.25.
    /// </summary>
    public float Filled => ExpMax <= 0 ? 1 : Maths.Clamp01((float)Exp / ExpMax);
}

// Leveling up collection items, and the order of their lists.
public static partial class ConstCollection
{
    /// <summary>Id of an item that is left out of leveling up and combining.</summary>
    public const int Untouchable = 1550000;

    /// <summary>
    /// Adds the food's experience to what the target already holds, then pays for one level after
    /// another until the rest is too small. For example, at level 3 with 250 in total, where level
    /// 4 needs 100 and level 5 needs 200: 150 is left after level 4, so the result is level 4, next
    /// 5, with 150 of 200.
    /// </summary>
    public static Growth PreviewGrowth(ITEM_INFO target, IReadOnlyList<ITEM_INFO> food)
    {
        // Without a target, or with one at level 0, the preview is an empty bar at level 1 and
        // costs nothing.
        if (target == null || target.equipment_level == 0)
            return new(1, 1, 0, 1, 0, false);
        var (level, row) = (target.equipment_level, GExcelTableMgr.ItemCollectionTable.TryGetData(target.item_id));
        // At the maximum, 1 of 1 makes the bar full, and the cost is 0 whatever food is chosen.
        if (row != null && level >= row.MaxLevel)
            return new(level, level, 1, 1, 0, true);
        // The price per piece of food comes from the target's row, not the food's.
        var (cost, left) = ((long)(row?.GoldCost ?? 0) * food.Count, (long)target.equipment_exp);
        // Food supplies experience by its own id and level. Food without a level row adds nothing,
        // though it is still counted in the cost.
        foreach (var item in food)
            left += GExcelTableMgr.ItemCollectionLevelTable.TryGetData(item.item_id, item.equipment_level)?.SupplyExpValue ?? 0;
        if (GExcelTableMgr.ItemCollectionLevelTable.TryGetDataListById(target.item_id) is not { Count: > 0 } rows)
            return new(level, level + 1, left, 1, cost, false);
        // If the current level has no row, the index is -1: the cost becomes 0 and the walk below
        // starts at the first row.
        var now = rows.FindIndex(entry => entry.Level == level);
        if (now < 0)
            cost = 0;
        // A row's RequireExpValue is the price of reaching that row's level from the one before,
        // so the rows must be in ascending order of level.
        foreach (var next in rows.Skip(now + 1))
        {
            // Having exactly the required amount gains the level and leaves 0 toward the next.
            if (left < next.RequireExpValue)
                return new(next.Level - 1, next.Level, left, next.RequireExpValue, cost, false);
            left -= next.RequireExpValue;
        }
        // Every remaining level was paid for, so the item reaches the last row. Surplus experience
        // isn't shown, but the cost still covers all the food.
        return new(rows[^1].Level, rows[^1].Level, 1, 1, cost, true);
    }

    /// <summary>Sort order of all collection lists: items in use by slot, then locked items, items for my class, items not out on a
    /// mission; then by quality, level and battle power.</summary>
    public static int CompareItems(ITEM_INFO a, ITEM_INFO b, bool bestFirst, bool highestFirst, bool minesMissions)
    {
        // Two items in use are ordered by slot alone; the other keys and the flags don't matter.
        var (usedA, usedB) = (a.symboliclink_info_list.Count > 0, b.symboliclink_info_list.Count > 0);
        if (usedA && usedB)
            return PlaceOf(a).CompareTo(PlaceOf(b));
        // Both items must have a row in the item table from here on, as the keys below read it
        // without a null check.
        var (rowA, rowB) = (GExcelTableMgr.ItemTable.TryGetData(a.item_id), GExcelTableMgr.ItemTable.TryGetData(b.item_id));
        // The first key that isn't 0 decides. Comparing b with a puts true or the higher value
        // first: if only a is locked, false compared with true is -1 and a leads. The mission key
        // compares a with b, so items out on a mission go last.
        foreach (
            var order in (ReadOnlySpan<int>)
                [
                    usedB.CompareTo(usedA),
                    b.locked.CompareTo(a.locked),
                    IsForMyClass(rowB!.RequireClassID).CompareTo(IsForMyClass(rowA!.RequireClassID)),
                    minesMissions ? IsCollectionInDispatchMission(a).CompareTo(IsCollectionInDispatchMission(b)) : 0,
                    bestFirst ? rowB.ItemQualityType.CompareTo(rowA.ItemQualityType) : rowA.ItemQualityType.CompareTo(rowB.ItemQualityType),
                    highestFirst ? b.equipment_level.CompareTo(a.equipment_level) : a.equipment_level.CompareTo(b.equipment_level),
                ]
        )
            if (order != 0)
                return order;
        // Worked out only when the keys above tie; the stronger item comes first.
        var power = ConstItem.GetBattlePowerByItemInfo(b).CompareTo(ConstItem.GetBattlePowerByItemInfo(a));
        // Id and serial number settle the remaining ties, so the order of equal items doesn't
        // depend on the sorting algorithm.
        return power != 0 ? power
            : a.item_id != b.item_id ? a.item_id.CompareTo(b.item_id)
            : a.serial_number.CompareTo(b.serial_number);

        // Uses the first link that isn't null; with none, the item goes behind those that have a
        // slot.
        static int PlaceOf(ITEM_INFO item) => item.symboliclink_info_list.Find(static link => link != null)?.slot ?? int.MaxValue;
    }

    // ---- Stats by level

    /// <summary>Line about a stat of a collection item: icon, name, and the value now and at the previewed level.</summary>
    public readonly record struct StatLine(string Icon, string Name, string Value, string Next);

    static string RateOf(float rate) => ConstItem.GetStatValue(1, rate, false);

    /// <summary>
    /// The invariant culture keeps the decimal point the same on every device: 1.5 never becomes
    /// 1,5.
    /// </summary>
    public static string PlainOf(float value) => value.ToString(System.Globalization.CultureInfo.InvariantCulture);

    static StatLine Line(STAT_TYPE stat, float now, float next) =>
        new(
            StatTypeToSpriteName(stat),
            ConstItem.GetStatName(stat),
            ConstItem.GetStatValue(stat, now, true) ?? "",
            ConstItem.GetStatValue(stat, next, false) ?? ""
        );

    /// <summary>An item's stats at two levels, depending on its type. Empty if a level has no table row.</summary>
    public static List<StatLine> GetLevelStats(int itemId, int level, int next)
    {
        var lines = new List<StatLine>();
        // Each case needs a row for both levels; otherwise it is skipped and adds no lines. In the
        // cases, p is the row of the current level and q that of the previewed one.
        switch ((eItemType)(GExcelTableMgr.ItemTable.TryGetData(itemId)?.ItemType ?? 0))
        {
            case eItemType.Changeform
                when GExcelTableMgr.ItemChangeformLevelTable.TryGetData(itemId, level) is { } p
                    && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(itemId, next) is { } q:
                lines.Add(Line(STAT_TYPE.Damage, p.Damage, q.Damage));
                lines.Add(Line(STAT_TYPE.Armor, p.Armor, q.Armor));
                lines.Add(Line(STAT_TYPE.MaxHP, p.MaxHP, q.MaxHP));
                lines.Add(Line(STAT_TYPE.MaxMP, p.MaxMP, q.MaxMP));
                lines.Add(Line(STAT_TYPE.AttackSpeedRate, p.AtkSpdStatValue, q.AtkSpdStatValue));
                lines.Add(Line(STAT_TYPE.MoveSpeedRate, p.MovSpdStatValue, q.MovSpdStatValue));
                // Only the current level decides whether this line appears.
                if (p.GatheringSpeed > 0)
                    lines.Add(
                        new(
                            "01_icon_gatheringspeed",
                            GetLanguageText("Word_Changeform_Improving_GatheringSpeed_Growth"),
                            RateOf(p.GatheringSpeed),
                            RateOf(q.GatheringSpeed)
                        )
                    );
                break;
            case eItemType.Wing
                when GExcelTableMgr.ItemWingLevelTable.TryGetData(itemId, level) is { } p
                    && GExcelTableMgr.ItemWingLevelTable.TryGetData(itemId, next) is { } q:
                lines.Add(Line(STAT_TYPE.Damage, p.Damage, q.Damage));
                lines.Add(Line(STAT_TYPE.Armor, p.Armor, q.Armor));
                lines.Add(Line(STAT_TYPE.MaxHP, p.MaxHP, q.MaxHP));
                lines.Add(Line(STAT_TYPE.MaxMP, p.MaxMP, q.MaxMP));
                break;
            case eItemType.Pet
                when GExcelTableMgr.ItemPetLevelTable.TryGetData(itemId, level) is { } p
                    && GExcelTableMgr.ItemPetLevelTable.TryGetData(itemId, next) is { } q:
                var seconds = GetLanguageText("UI_CommonText_Sec");
                // The delay is shown as a plain number with the unit for seconds, while the two
                // bonuses below are formatted as rates.
                lines.Add(
                    new(
                        "01_icon_duration",
                        ConstItem.GetStatName(STAT_TYPE.AttackDelay),
                        PlainOf(p.AttackDelay) + seconds,
                        PlainOf(q.AttackDelay) + seconds
                    )
                );
                lines.Add(
                    new(
                        "01_icon_exp_02",
                        GetLanguageText("UI_Collection_PetSubStat_ExpBounsRate"),
                        RateOf(p.ExpBonusRate),
                        RateOf(q.ExpBonusRate)
                    )
                );
                lines.Add(
                    new(
                        "01_icon_gold_02",
                        GetLanguageText("UI_Collection_PetSubStat_GoldBounsRate"),
                        RateOf(p.GoldBonusRate),
                        RateOf(q.GoldBonusRate)
                    )
                );
                break;
            case eItemType.Mount
                when GExcelTableMgr.ItemMountLevelTable.TryGetData(itemId, level) is { } p
                    && GExcelTableMgr.ItemMountLevelTable.TryGetData(itemId, next) is { } q:
                lines.Add(
                    new(
                        StatTypeToSpriteName(STAT_TYPE.MoveSpeed),
                        ConstItem.GetStatName(STAT_TYPE.MoveSpeed),
                        StringFormatKey("UI_Collection_Speed", PlainOf(p.FixedMoveSpeed)),
                        StringFormatKey("UI_Collection_Speed", PlainOf(q.FixedMoveSpeed))
                    )
                );
                break;
        }
        // Runs after the switch for any item type, so an item can get this line even if no case
        // matched. An EquipStatType of 0 on the current level means there is no such stat.
        if (
            GExcelTableMgr.ItemCollectionLevelTable.TryGetData(itemId, level) is { EquipStatType: > 0 } now
            && GExcelTableMgr.ItemCollectionLevelTable.TryGetData(itemId, next) is { } then
        )
            lines.Add(
                new(
                    "01_icon_limited",
                    ConstItem.GetStatName((STAT_TYPE)now.EquipStatType),
                    ConstItem.GetStatValue((STAT_TYPE)now.EquipStatType, now.EquipStatValue, false) ?? "",
                    ConstItem.GetStatValue((STAT_TYPE)then.EquipStatType, then.EquipStatValue, false) ?? ""
                )
            );
        return lines;
    }

    // ---- Descriptions

    /// <summary>Sprite for what a pet does; null for anything but pets.</summary>
    public static string? GetPetTypeIcon(int itemId) =>
        (ePetType)(GExcelTableMgr.ItemPetTable.TryGetData(itemId)?.PetType ?? 0) switch
        {
            ePetType.Offensive => "01_icon_damage",
            ePetType.Defensive => "01_icon_armor",
            ePetType.Support => "01_icon_life",
            _ => null,
        };

    /// <summary>Quality and type in the colour of the quality. For food, the type of item that it levels up.</summary>
    public static string GetGradeText(ITEM_INFO item)
    {
        // Without item data or a quality row there is nothing to name, so the text is empty.
        if (
            ConstItem.GetItemData(item) is not { } row
            || GExcelTableMgr.ItemQualityTypeTable.TryGetData(row.ItemQualityType) is not { } quality
        )
            return "";
        var type = (eItemType)row.ItemType;
        // The enum member's name becomes part of the language keys below, so renaming a member
        // changes which text is looked up.
        var kind = type == eItemType.Wing ? "Wing" : type.ToString();
        // Food returns here, before the colour and quality are added.
        if (IsGrowthMaterialCollectionItem(item))
            return GetLanguageText("UI_Collection_GrowMaterial_Category_" + kind);
        // Each part brings its own trailing space, so types without one leave no double space in
        // the result.
        var manner = type switch
        {
            eItemType.Pet => (ePetType)(GExcelTableMgr.ItemPetTable.TryGetData(row.ItemID)?.PetType ?? 0) switch
            {
                ePetType.Offensive => GetLanguageText("PetType_Offensive") + " ",
                ePetType.Defensive => GetLanguageText("PetType_Defensive") + " ",
                ePetType.Support => GetLanguageText("PetType_Support") + " ",
                _ => "",
            },
            eItemType.Changeform => GetRangeText(GExcelTableMgr.ItemChangeformTable.TryGetData(row.ItemID)!) + " ",
            _ => "",
        };
        // The colour tag opens with the quality's code and is closed by [-]. Wings need the key
        // ending in "Wings", unlike the food key above, which ends in "Wing".
        return $"[{quality.ColorCode}]{GetLanguageText(quality.Name)} {manner}{GetLanguageText("CollectionType_" + (type == eItemType.Wing ? "Wings" : kind))}[-]";
    }

    /// <summary>
    /// Whether it is a battle form is tested first, so the range type is ignored for other forms. A
    /// null form or an unknown range type gives an empty text.
    /// </summary>
    public static string GetRangeText(TData_ItemChangeform form) =>
        form == null ? ""
        : form.IsBattleform == 0 ? GetLanguageText("AttackRangeType_None")
        : form.AttackRangeType == 1 ? GetLanguageText("AttackRangeType_Melee")
        : form.AttackRangeType == 2 ? GetLanguageText("AttackRangeType_Range")
        : "";
}

public enum ePetStatSubType
{
    None,
    Exp,
    Gold,
}

/// <summary>
/// The pet table's PetType number is cast to this enum, so the order of the members matters: None
/// is 0 and Support is 3. A missing row is read as 0 and thus as None.
/// </summary>
public enum ePetType
{
    None,
    Offensive,
    Defensive,
    Support,
}
