/*
 * Works out an item's numbers from table values and the improvements in its record, and turns them
 * into text. GetEquipmentValue calculates the main stat, and the GetEquipmentStat overloads pass
 * its range to MainStatText. Options and gems become StatValue lines, which hold the raw number
 * next to the finished text; AddOptions and SetGemStat fill most of them. StatRow links a stat
 * number to its name and to the way it is written, as a percentage or a plain number. The item
 * records are only read.
 */
#nullable enable
using System.Globalization;

namespace Vandor.Client;

// Calculates the stats of items from the tables, and the texts for them.
public static partial class ConstItem
{
    /// <summary>
    /// Options of this type describe a passive skill through its id and level. They are handled
    /// apart because they don't go through a stat row. The set bonuses use the same number.
    /// </summary>
    const int PASSIVE_SKILL_OPTION = 2;

    static TData_CharacterStatType? StatRow(int statType) => GExcelTableMgr.CharacterStatTypeTable.TryGetData(statType);

    public static string GetStatName(STAT_TYPE stat) => StatRow((int)stat) is { } row ? GetLanguageText(row.Name) : "";

    /// <summary>
    /// Rates are stored as fractions: 0.125 becomes "12.5%", with at most three decimals, and
    /// isFloor has no effect on them. The invariant culture keeps the decimal point the same in
    /// every system language.
    /// </summary>
    public static string GetStatValue(int isRateStat, float statValue, bool isFloor) =>
        isRateStat == 1 ? (statValue * 100).ToString("0.###", CultureInfo.InvariantCulture) + "%"
        : isFloor ? GUtilCore.StatToValue(statValue)
        : statValue.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Gives null for an unknown stat, whereas GetStatName gives an empty text.
    /// </summary>
    public static string? GetStatValue(STAT_TYPE stat_type, float statValue, bool isFloor) =>
        GExcelTableMgr.CharacterStatTypeTable.GetData((int)stat_type) is { } row ? GetStatValue(row.isRateStat, statValue, isFloor) : null;

    public static bool IsRateStat(int typeNum) => StatRow(typeNum) is { isRateStat: not 0 };

    /// <summary>Range of the main stat with all improvements. Only weapons have a minimum.</summary>
    public static void GetEquipmentValue(ITEM_INFO item_info, TData_Item itemData, out float min, out float max)
    {
        // Set first, because GetAntiqueValue takes both by reference and the paths without a table
        // row leave them as they are.
        min = max = 0;
        if (itemData == null)
            return;
        if (itemData.ItemType == (int)eItemType.AntiqueEquipment)
            GetAntiqueValue(item_info, itemData, ref min, ref max);
        else if (GExcelTableMgr.ItemEquipmentTable.TryGetData(itemData.ItemID) is { } row)
        {
            var enchant = item_info.enchant_level;
            // The enchant level picks one rate, and that rate then applies to all levels, not just
            // to those above the limit. With a rate of 0.125, enchant level 2 gives 1 + 2 * 0.125
            // = 1.25.
            var bonus =
                1
                + enchant
                    * (
                        enchant <= GConsts.SPECIAL_ITEM_ENCHANT_LEVEL
                            ? ConstDataMgr.mEnchantLevel_MainStatBonusRate
                            : ConstDataMgr.mEnchantLevel_MainStatBonusRate_Over_Lv30
                    );
            // Forge levels count as additional equipment levels, weighted by a constant. Level 20
            // with forge level 3 and a weight of 2 counts as level 26.
            var level = item_info.equipment_level + item_info.forge_level * ConstDataMgr.mForgeLevel_EquipmentLevel_EvaluateRate;
            // Rounded down only once, at the end. A base of 100 with 5 per level gives 230 at
            // level 26, and a bonus of 1.25 makes that 287.5, so 287.
            var main = MathF.Floor(bonus * (row.MainStatValue + level * row.MainStatPerEquipmentLevel));
            // Other equipment has a single value, which goes into max while min stays 0. Weapons
            // take their maximum from a second pair of columns.
            if (row.EquipmentType != (int)eEquipmentType.Weapon)
                max = main;
            else
                (min, max) = (main, MathF.Floor(bonus * (row.MainStatValue2 + level * row.MainStatPerEquipmentLevel2)));
        }
    }

    /// <summary>
    /// Antiques grow by a fixed amount per enchant level. Equipment level and forge level play no
    /// part, and the result isn't rounded here.
    /// </summary>
    static void GetAntiqueValue(ITEM_INFO item_info, TData_Item itemData, ref float min, ref float max)
    {
        var (id, enchant) = (itemData.ItemID, item_info.enchant_level);
        switch ((eEquipmentType)GetEquipmentType(itemData))
        {
            case eEquipmentType.None:
                break;
            case eEquipmentType.Weapon:
                if (GExcelTableMgr.ItemWeaponTable.TryGetData(id) is { } weapon)
                    (min, max) = (
                        weapon.MinDamage + enchant * weapon.MinDamagePerEnchantLevel,
                        weapon.MaxDamage + enchant * weapon.MaxDamagePerEnchantLevel
                    );
                break;
            // Jewelry gives health, in line with the fallback in GetMainStatName.
            case eEquipmentType.Necklace or eEquipmentType.Ring or eEquipmentType.Bracelet:
                if (GExcelTableMgr.ItemJewelryTable.TryGetData(id) is { } jewelry)
                    max = jewelry.MaxHP + enchant * jewelry.MaxHPPerEnchantLevel;
                break;
            // Slots not named above are looked up as armor, so a new kind of slot ends up here
            // unless it gets its own case.
            default:
                if (GExcelTableMgr.ItemArmorTable.TryGetData(id) is { } armor)
                    max = armor.Armor + enchant * armor.ArmorPerEnchantLevel;
                break;
        }
    }

    /// <summary>Name of an item's main stat. The equipment slot isn't enough: rings may give health or mana.</summary>
    public static string GetMainStatName(TData_Item itemData)
    {
        var slot = (eEquipmentType)GetEquipmentType(itemData);
        // For weapons the slot is enough, so the stat type in the table isn't consulted.
        if (slot == eEquipmentType.Weapon)
            return GetLanguageText("StatType_Damage");
        var isJewel = slot is eEquipmentType.Necklace or eEquipmentType.Ring or eEquipmentType.Bracelet;
        // The table row decides if there is one. Otherwise the slot does, with the same split
        // between jewelry and armor as in GetAntiqueValue.
        var stat =
            GExcelTableMgr.ItemEquipmentTable.TryGetData(itemData.ItemID) is { } row ? (STAT_TYPE)row.MainStatType
            : isJewel ? STAT_TYPE.MaxHP
            : STAT_TYPE.Armor;
        // Any stat other than health and mana is shown as armor.
        return GetLanguageText(
            stat switch
            {
                STAT_TYPE.MaxHP => "ResourceType_HP",
                STAT_TYPE.MaxMP => "StatType_MaxMP",
                _ => "StatType_Armor",
            }
        );
    }

    /// <summary>
    /// Returns the text and also hands out the numbers behind it, so a caller can compare items
    /// without calculating again.
    /// </summary>
    public static string? GetEquipmentStat(ITEM_INFO itemInfo, out float min, out float max)
    {
        var row = GetItemData(itemInfo);
        GetEquipmentValue(itemInfo, row!, out min, out max);
        return MainStatText(row!, min, max);
    }

    public static string? GetEquipmentStat(TData_Item itemData)
    {
        // A blank record stands for an item without improvements, so the text shows the base
        // values.
        GetEquipmentValue(new ITEM_INFO(), itemData, out var min, out var max);
        return MainStatText(itemData, min, max);
    }

    static string? MainStatText(TData_Item itemData, float min, float max)
    {
        var slot = GetEquipmentType(itemData);
        // Items outside the equipment slots have no main stat and give null. Only weapons show a
        // range.
        return slot is <= 0 or >= (int)eEquipmentType.Max ? null
            : slot == (int)eEquipmentType.Weapon
                ? $"{GetMainStatName(itemData)}  {GUtilCore.StatToValue(min)} - {GUtilCore.StatToValue(max)}"
            : $"{GetMainStatName(itemData)}  {GUtilCore.StatToValue(max)}";
    }

    /// <summary>
    /// Trimming removes the space that remains if the description or the passive text is empty. An
    /// unknown skill gives an empty text.
    /// </summary>
    static string SkillText(int skillId, int level) =>
        GExcelTableMgr.SkillTable.TryGetData(skillId) is { } skill
            ? $"{GetLanguageText(skill.Descriptions)} {ConstSkill.GetPassiveText(skillId, level)}".Trim()
            : "";

    /// <summary>Lines for an item's options. For a reroll, unique options have the value 0, because they can't be rerolled.</summary>
    public static List<StatValue>? GetEquipmentOptionStatList(ITEM_INFO item_info, bool bOptionReroll)
    {
        // No record gives null, but a record without an item row gives an empty list. Callers have
        // to expect both.
        if (item_info == null)
            return null;
        var lines = new List<StatValue>();
        if (GetItemData(item_info) is not { } item)
            return lines;
        switch ((eItemType)item.ItemType)
        {
            case eItemType.Equipment:
                AddOptions(item_info, bOptionReroll, lines);
                // The preview shows what the Mythic version would add, so an item that already is
                // Mythic doesn't get one.
                if (item.ItemQualityType != (int)eItemQualityType.Mythic)
                    AddMythicPreview(item, lines);
                break;
            case eItemType.Costume:
                // Costumes ignore the reroll flag, so their unique options keep their values.
                AddOptions(item_info, false, lines);
                break;
            case eItemType.AntiqueEquipment:
                // Antique options carry their stat and value in the record itself, so no option
                // table is needed and optionID stays unset.
                foreach (var option in item_info.antique_equipment_option_list)
                    if (StatRow((int)option.stat_type) is { } stat)
                        lines.Add(
                            new()
                            {
                                statType = stat.Index,
                                name = GetLanguageText(stat.Name),
                                value = option.value,
                                strValue = GetStatValue(stat.isRateStat, option.value, true),
                            }
                        );
                break;
        }
        return lines;
    }

    static void AddOptions(ITEM_INFO item_info, bool bOptionReroll, List<StatValue> lines)
    {
        foreach (var option in item_info.equipment_option_list)
        {
            if (GExcelTableMgr.EquipmentOptionTable.TryGetData(option.option_id) is not { } row)
                continue;
            var line = new StatValue { optionID = option.option_id };
            // A skill line has only an option id and a name; its stat and values stay unset. It is
            // added even if the skill has no text.
            if (row.EquipmentOptionType == PASSIVE_SKILL_OPTION)
            {
                if (SkillText(row.PassiveSkillID, row.PassiveSkillLevel) is { Length: > 0 } text)
                    line.name = BBC_COLOR_ORANGE + text;
            }
            else
            {
                // Unlike a skill, a stat option is left out entirely if its stat is unknown.
                if (StatRow(row.StatType) is not { } stat)
                    continue;
                var unique = row.IsUnique == 1;
                line.statType = row.StatType;
                line.name = (unique ? BBC_COLOR_ORANGE : "") + GetLanguageText(stat.Name);
                line.strValue = GetStatValue(stat.isRateStat, option.value, true);
                // Only the number is set to 0. The text in strValue still shows the real value, so
                // code that looks for options to reroll must read value.
                line.value = unique && bOptionReroll ? 0 : option.value;
            }
            lines.Add(line);
        }
    }

    // Items of one kind have consecutive ids, ordered by quality.
    static void AddMythicPreview(TData_Item item, List<StatValue> lines)
    {
        // Taking off the quality gives the start of the group: id 5003 with quality 3 leads to
        // 5000, and adding the number of Mythic gives the Mythic item.
        var mythic = GExcelTableMgr.ItemEquipmentTable.TryGetData(item.ItemID - item.ItemQualityType + (int)eItemQualityType.Mythic);
        // No preview if the group has no Mythic equipment or that item has no known fixed option.
        if (mythic == null || GExcelTableMgr.EquipmentOptionTable.TryGetData(mythic.FixedOptionID) is not { } option)
            return;
        var text =
            option.EquipmentOptionType == PASSIVE_SKILL_OPTION
                ? SkillText(option.PassiveSkillID, option.PassiveSkillLevel)
                : GetStatName((STAT_TYPE)option.StatType);
        lines.Add(new() { name = StringFormatKey("UI_Inventory_FixedOption_Preview", text) });
    }

    /// <summary>
    /// Formats the raw values again with plain stat names, so the colour codes in the lines don't
    /// get into the text. Lines without a known stat are left out.
    /// </summary>
    public static string GetEquipmentOptionToString(ITEM_INFO itemInfo)
    {
        var text = "";
        var lines = GetEquipmentOptionStatList(itemInfo, false) ?? [];
        for (var i = 0; i < lines.Count; i++)
            if (StatRow(lines[i].statType) is { } stat)
                text += $"{(i > 0 ? "\n" : "")}{GetLanguageText(stat.Name)} {GetStatValue(stat.isRateStat, lines[i].value, true)}";
        return text;
    }

    /// <summary>Bonus of a socket in a category of equipment. A gem gives more in a socket of its own colour.</summary>
    public static StatValue GetGemStat(int optionCategoryType, ITEM_SOCKET_INFO socket_info)
    {
        var line = new StatValue { gemSocketType = socket_info.gem_type };
        // Without a known gem the line names the empty socket and its colour, and its value stays
        // unset.
        if (GExcelTableMgr.ItemGemTable.TryGetData(socket_info.item_id) is not { } gem)
        {
            if (GExcelTableMgr.GemTypeTable.TryGetData((int)socket_info.gem_type) is { } color)
                line.name = $"{GetLanguageText("UI_Gem_EmptySlot")} ({GetLanguageText(color.ColorName)})";
            return line;
        }
        // The same gem can give another stat in another category of equipment. Without a row for
        // the category the line holds only the socket's type.
        if (GExcelTableMgr.ItemGemStatTable.GetData(gem.ItemID, optionCategoryType) is { } row)
            SetGemStat(
                line,
                row,
                socket_info.item_level,
                gem.GemType == (int)socket_info.gem_type ? 1 + ConstDataMgr.mGem_SameSockBonusRate : 1
            );
        return line;
    }

    /// <summary>
    /// Fills the line it is given and returns the same object, so the socket type that GetGemStat
    /// has set before is kept.
    /// </summary>
    static StatValue SetGemStat(StatValue line, TData_ItemGemStat row, int gemLevel, float bonus)
    {
        line.itemID = row.ItemID;
        line.statType = row.StatType;
        line.name = GetStatName((STAT_TYPE)row.StatType);
        // Level and base are added before the colour bonus, and rounding comes last: (10 + 5 * 3)
        // * 1.25 = 31.25 gives 31.
        line.value = MathF.Floor((row.StatValue + row.StatValuePerGemLevel * gemLevel) * bonus);
        // Written from the rounded value, so text and number agree. An unknown stat is written as
        // a plain number.
        line.strValue = GetStatValue(StatRow(row.StatType)?.isRateStat ?? 0, line.value, true);
        return line;
    }

    /// <summary>Bonuses of a gem for each category of equipment.</summary>
    public static List<StatValue> GetGemStatList(ITEM_SOCKET_INFO socket_info, int itemId, int gemLevel)
    {
        if (GExcelTableMgr.ItemTable.TryGetData(itemId) is not { ItemType: (int)eItemType.Gem })
            return [];
        // One line for each category in the table. With a socket, the gem, level and colour in it
        // determine the values, and itemId only selects the categories; without one, gemLevel is
        // used and there is no colour bonus.
        return
        [
            .. (GExcelTableMgr.ItemGemStatTable.TryGetDataListById(itemId) ?? []).Select(row =>
                socket_info != null ? GetGemStat(row.OptionCategoryType, socket_info) : SetGemStat(new(), row, gemLevel, 1)
            ),
        ];
    }

    /// <summary>Bonuses of a gem, or of all gems in a piece of equipment.</summary>
    public static List<StatValue> GetGemStatList(ITEM_INFO item_info, ITEM_SOCKET_INFO socket_info)
    {
        var row = item_info == null ? null : GExcelTableMgr.ItemTable.TryGetData(item_info.item_id);
        // A loose gem keeps its level in equipment_level, while a gem in a socket has it in
        // item_level.
        if (row is { ItemType: (int)eItemType.Gem })
            return GetGemStatList(socket_info, item_info!.item_id, item_info.equipment_level);
        // Empty sockets get a line as well, so the lines match the sockets in number and order.
        return row is { ItemType: (int)eItemType.Equipment } && GExcelTableMgr.ItemEquipmentTable.TryGetData(row.ItemID) is { } equipment
            ? [.. item_info!.socket_info_list.Select(socket => GetGemStat(equipment.EquipmentOptionCategoryType, socket))]
            : [];
    }

    public static void GetOrbStat(TData_Item itemData, out string name, out string strValue, out float value)
    {
        (name, strValue, value) = ("", "", 0);
        // Both rows must exist, otherwise the texts stay empty and the value 0. The value is the
        // raw number, a fraction for rates.
        if (GExcelTableMgr.ItemOrbTable.GetData(itemData.ItemID) is { } orb && StatRow(orb.StatType) is { } stat)
            (name, strValue, value) = (GetLanguageText(stat.Name), GetStatValue(stat.isRateStat, orb.StatValue, true), orb.StatValue);
    }

    public static int GetEquipmentType(int itemId) => GetEquipmentType(GExcelTableMgr.ItemTable.TryGetData(itemId)!);

    /// <summary>
    /// This is not the option category by which GetGemStatList picks gem bonuses. Items other than
    /// equipment and antiques give 0.
    /// </summary>
    public static int GetEquipmentCategoryType(int itemId) =>
        (eItemType)(GetItemData(itemId)?.ItemType ?? 0) switch
        {
            eItemType.AntiqueEquipment => GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(itemId)?.EquipmentCategoryType ?? 0,
            eItemType.Equipment => GExcelTableMgr.ItemEquipmentTable.TryGetData(itemId)?.EquipmentCategoryType ?? 0,
            _ => 0,
        };

    /// <summary>
    /// Two options give a text such as "(12, 3.50), (15, 0.20), ", including the separator at the
    /// end. The invariant culture keeps a decimal comma from being mistaken for the separator.
    /// </summary>
    public static string GetItemOptionString(ITEM_INFO itemInfo) =>
        itemInfo == null
            ? ""
            : string.Concat(
                itemInfo.equipment_option_list.Select(option =>
                    string.Create(CultureInfo.InvariantCulture, $"({option.option_id}, {option.value:F2}), ")
                )
            );

    /// <summary>
    /// Empty sockets are listed, too, and the text also ends with a separator.
    /// </summary>
    public static string GetEquipGemString(ITEM_INFO itemInfo) =>
        itemInfo == null
            ? ""
            : string.Concat(
                itemInfo.socket_info_list.Select(socket =>
                    $"slot {socket.index} : ({socket.gem_type}, {socket.item_id}, {socket.item_level}), "
                )
            );
}
