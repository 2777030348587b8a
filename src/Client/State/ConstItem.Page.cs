#nullable enable
namespace Vandor.Client;

// The lines that every page about an item has in common.
public static partial class ConstItem
{
    const int BoosterItem = 2100310;

    public static string GetPageName(ITEM_INFO item, TData_Item row) =>
        item.enchant_level >= 1 ? $"+{item.enchant_level} {GetItemColorName(row)}" : GetItemColorName(row);

    public static string GetDurabilityText(ITEM_INFO item) =>
        $"{(item.durability != 0 ? BBC_COLOR_LIGHTGRAY : BBC_COLOR_RED)}{GetLanguageText("ItemData_Equipment_Durability")} : {item.durability} / {item.max_durability}";

    /// <summary>For whom it is too early: from which level on it can be used.</summary>
    public static string GetLevelCondition(TData_Item row) =>
        row.ItemID == BoosterItem
            ? ""
            : $"{BBC_COLOR_RED}{StringFormatKey("UI_CommonText_UsingCondition", GUtilCore.GetShowLevel(row.RequireLevel))}[-]";

    /// <summary>The level of the piece itself, as its kind counts it; nothing before it has been raised.</summary>
    public static string GetLevelText(ITEM_INFO item, TData_Item row) =>
        (eItemType)row.ItemType switch
        {
            eItemType.AntiqueEquipment => StringFormatKey("UI_Inventory_ItemInfo_ItemLevel", row.ItemLevel)
                + (
                    GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(row.ItemID) is { } antique
                        ? StringFormatKey("UI_Inventory_ItemInfo_ItemTier", antique.ItemTier)
                        : ""
                ),
            eItemType.Equipment when item.equipment_level > 0 => $"{GetLanguageText("ItemData_Equipment_Level")} {item.equipment_level}",
            eItemType.Gem when item.equipment_level > 0 => $"{GetLanguageText("ItemData_Gem_Level")} {item.equipment_level}",
            _ => "",
        };

    /// <summary>A plus for each step of forging, as many as fit beside a quality.</summary>
    public static string Pluses(int steps)
    {
        const int most = 10;
        return new('+', Math.Clamp(steps, 0, most));
    }

    /// <summary>What forging has added to the level; of a kind that is forged from the first, only that it is.</summary>
    public static string GetForgeText(ITEM_INFO item, TData_Item row)
    {
        if (row.ItemType != (int)eItemType.Equipment || item.forge_level <= 0 && row.PlusMarkable <= 0)
            return "";
        var added = item.forge_level > 0 ? $"+{item.forge_level * (int)ConstDataMgr.mForgeLevel_EquipmentLevel_EvaluateRate}, " : "";
        return $" [3be94a]({added}{GetLanguageText("ItemData_Equipment_ForgeLevel_Affix")})[-]";
    }

    /// <summary>What something is, and in numbers what it does to whoever uses it up.</summary>
    public static string GetDescription(TData_Item row) => Describe(row.Descriptions, row.ItemID);

    /// <summary>The words of a goods for the thing that it brings.</summary>
    public static string GetDescription(TData_Goods goods) => Describe(goods.Descriptions, goods.ItemID);

    static string Describe(string words, int itemId) =>
        GetUseText(itemId) is { Length: > 0 } use ? $"{GetLanguageText(words)}\n{BBC_COLOR_GREEN}{use}[-]" : GetLanguageText(words);

    static string GetUseText(int itemId)
    {
        if (GExcelTableMgr.ItemElixirStatTable.TryGetDataListById(itemId) is { Count: > 0 } stats)
            return string.Join(
                ", ",
                stats.Select(stat =>
                    $"{GetStatName((STAT_TYPE)stat.StatType)} +{stat.MinStatValue}"
                    + (stat.MaxStatValue > stat.MinStatValue ? $" ~ {stat.MaxStatValue}" : "")
                )
            );
        if (GExcelTableMgr.ItemPotionTable.TryGetData(itemId) is { StatusEffectID: > 0 } potion)
            return GExcelTableMgr.StatusEffectTable.TryGetData(potion.StatusEffectID) is { } effect
                ? GameUtil.GetBuffInfoDescription(effect, 1)
                : "";
        return GExcelTableMgr.ItemConsumable.TryGetData(itemId) is not { } row
            ? ""
            : (eConsumableType)row.ConsumableType switch
            {
                eConsumableType.Experence => $"{GetLanguageText("UI_Char_Exp")} +{GUtilCore.NumberToCommaText(row.Parameter)}",
                eConsumableType.Reputation => $"{GetLanguageText("UI_Char_Tab_Region")} +{row.Parameter}",
                _ => "",
            };
    }

    /// <summary>Its battle power, and how much more or less than what I wear it would give.</summary>
    public static string GetBattlePowerText(ITEM_INFO item)
    {
        var gain = GetBattlePowerGain(item);
        var change =
            gain == 0 ? ""
            : gain > 0 ? $" ({BBC_COLOR_GREEN}▲{GUtilCore.NumberToCommaText(gain)}[-])"
            : $" ({BBC_COLOR_LIGHTRED}▼{GUtilCore.NumberToCommaText(-gain)}[-])";
        return $"{BBC_COLOR_LIGHTGRAY}{GetLanguageText("StatType_BattlePower")} {GUtilCore.NumberToCommaText(GetBattlePowerByItemInfo(item))}{change}";
    }
}
