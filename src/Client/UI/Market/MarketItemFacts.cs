using System.Globalization;

namespace Vandor.Client;

/// <summary>An item as the market's pages tell of it: its name and levels, what it does, and whether it would make me stronger.</summary>
public sealed class MarketItemFacts : Component
{
    const int BoosterItem = 2100310;
    const string Red = "[d80504]",
        Gray = "[adb0b4]",
        Bright = "[3be94a]",
        Better = "[70f38d]",
        Worse = "[d05546]";

    public InvenItemSlot cell;
    public Label txt_item_name,
        txt_rank_level,
        txt_item_damage,
        txt_battle_power,
        txt_repair;

    public void Clear()
    {
        cell.Clear();
        foreach (var label in (Label[])[txt_item_name, txt_rank_level, txt_item_damage, txt_battle_power, txt_repair])
            label.Text = "";
    }

    public void Show(ITEM_INFO item, TData_Item row)
    {
        var type = (eItemType)row.ItemType;
        var isGear = type is eItemType.AntiqueEquipment or eItemType.Equipment;
        cell.SetInvenItemSlot(item, row, false);
        var name = ConstItem.GetItemColorName(row);
        txt_item_name.Text = item.enchant_level >= 1 ? $"+{item.enchant_level} {name}" : name;
        txt_repair.Text =
            type == eItemType.Equipment
                ? $"{(item.durability != 0 ? Gray : Red)}{TextOf("ItemData_Equipment_Durability")} : {item.durability} / {item.max_durability}"
                : "";
        txt_rank_level.Text = Requirement(item, row, type);
        txt_item_damage.Text = isGear ? ConstItem.GetEquipmentStat(item, out _, out _) : "";
        txt_battle_power.Text = isGear ? Power(item) : "";
    }

    static string Requirement(ITEM_INFO item, TData_Item row, eItemType type)
    {
        var text =
            type is not (eItemType.AntiqueEquipment or eItemType.Equipment or eItemType.Potion or eItemType.Gem) ? ""
            : !ConstItem.CheckItemRequirement(row)
                ? row.ItemID == BoosterItem ? ""
                    : $"{Red}{ConstUtil.StringFormatKey("UI_CommonText_UsingCondition", row.RequireLevel)}[-]"
            : type switch
            {
                eItemType.AntiqueEquipment => ConstUtil.StringFormatKey("UI_Inventory_ItemInfo_ItemLevel", row.ItemLevel)
                    + (
                        GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(row.ItemID) is { } antique
                            ? ConstUtil.StringFormatKey("UI_Inventory_ItemInfo_ItemTier", antique.ItemTier)
                            : ""
                    ),
                eItemType.Equipment when GExcelTableMgr.ItemEquipmentTable.IsValidData(row.ItemID) =>
                    $"{TextOf("ItemData_Equipment_Level")} {item.equipment_level}",
                eItemType.Gem => $"{TextOf("ItemData_Gem_Level")} {item.equipment_level}",
                _ => "",
            };
        if (type != eItemType.Equipment)
            return text;
        var forged = TextOf("ItemData_Equipment_ForgeLevel_Affix");
        var rate = (int)ConstDataMgr.GetDesignerConfigValue("ForgeLevel_EquipmentLevel_EvaluateRate", 0);
        return text
            + (
                item.forge_level > 0 ? $" {Bright}(+{item.forge_level * rate}, {forged})[-]"
                : row.PlusMarkable > 0 ? $" {Bright}({forged})[-]"
                : ""
            );
    }

    static string Power(ITEM_INFO item)
    {
        var (own, gain) = (ConstItem.GetBattlePowerByItemInfo(item), ConstItem.GetBattlePowerGain(item));
        var change = gain switch
        {
            > 0 => string.Create(CultureInfo.InvariantCulture, $" ({Better}▲{gain:#,##0}[-])"),
            < 0 => string.Create(CultureInfo.InvariantCulture, $" ({Worse}▼{gain:#,##0}[-])"),
            _ => "",
        };
        return string.Create(CultureInfo.InvariantCulture, $"{Gray}{TextOf("StatType_BattlePower")} {own:#,##0}{change}");
    }
}
