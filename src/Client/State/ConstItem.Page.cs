#nullable enable
namespace Vandor.Client;

// Text lines that all item windows share.
public static partial class ConstItem
{
    const int BoosterItem = 2100310;

    public static string GetPageName(ITEM_INFO item, TData_Item row) =>
        item.enchant_level >= 1 ? $"+{item.enchant_level} {GetItemColorName(row)}" : GetItemColorName(row);

    public static string GetDurabilityText(ITEM_INFO item) =>
        $"{(item.durability != 0 ? BBC_COLOR_LIGHTGRAY : BBC_COLOR_RED)}{GetLanguageText("ItemData_Equipment_Durability")} : {item.durability} / {item.max_durability}";

    /// <summary>Red line with the level from which the item can be used.</summary>
    public static string GetLevelCondition(TData_Item row) =>
        row.ItemID == BoosterItem
            ? ""
            : $"{BBC_COLOR_RED}{StringFormatKey("UI_CommonText_UsingCondition", GUtilCore.GetShowLevel(row.RequireLevel))}[-]";

    /// <summary>Text for the item's level, depending on its type; empty if it has never been leveled up.</summary>
    public static string GetLevelText(ITEM_INFO item, TData_Item row) =>
        (eItemType)row.ItemType switch
        {
            eItemType.AntiqueEquipment => StringFormatKey("UI_Inventory_ItemInfo_ItemLevel", row.ItemLevel)
                + (
                    GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(row.ItemID) is { } antique
                        ? " " + StringFormatKey("UI_Inventory_ItemInfo_ItemTier", antique.ItemTier)
                        : ""
                ),
            eItemType.Equipment when item.equipment_level > 0 => $"{GetLanguageText("ItemData_Equipment_Level")} {item.equipment_level}",
            eItemType.Gem when item.equipment_level > 0 => $"{GetLanguageText("ItemData_Gem_Level")} {item.equipment_level}",
            _ => "",
        };

    /// <summary>One plus sign for each forge level, limited to the space beside the quality.</summary>
    public static string Pluses(int steps)
    {
        const int most = 10;
        return new('+', Math.Clamp(steps, 0, most));
    }

    /// <summary>Suffix for forged equipment with the levels that forging added. Item types that are forged from the start get the suffix
    /// without a number.</summary>
    public static string GetForgeText(ITEM_INFO item, TData_Item row)
    {
        if (row.ItemType != (int)eItemType.Equipment || item.forge_level <= 0 && row.PlusMarkable <= 0)
            return "";
        var added = item.forge_level > 0 ? $"+{item.forge_level * (int)ConstDataMgr.mForgeLevel_EquipmentLevel_EvaluateRate}, " : "";
        return $" [3be94a]({added}{GetLanguageText("ItemData_Equipment_ForgeLevel_Affix")})[-]";
    }

    /// <summary>An item's description, followed by the effects of using it.</summary>
    public static string GetDescription(TData_Item row) => Describe(row.Descriptions, row.ItemID);

    /// <summary>A shop item's description, followed by the effects of using the item, or by a gem's bonuses.</summary>
    public static string GetDescription(TData_Goods goods)
    {
        var words = Describe(goods.Descriptions, goods.ItemID);
        return GetGemStatList(null!, goods.ItemID, 1) is { Count: > 0 } stats
            ? $"{words}\n{BBC_COLOR_GREEN}{GemWork.StatsText(stats)}[-]"
            : words;
    }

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

    /// <summary>The item's battle power, and the difference to the equipped item.</summary>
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
