/*
 * Fills the cell and five labels from an item and its table row, or empties them. Show sets every
 * label, with an empty text where the type has none, so no Clear is needed between two items. The
 * cell and labels are used without null checks and must be assigned.
 */
namespace Vandor.Client;

/// <summary>Component with an item's details for the market: name, levels, stats, and whether it beats the equipped item.</summary>
public sealed class MarketItemFacts : Component
{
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
        txt_item_name.Text = ConstItem.GetPageName(item, row);
        txt_repair.Text = type == eItemType.Equipment ? ConstItem.GetDurabilityText(item) : "";
        txt_rank_level.Text = Requirement(item, row, type);
        txt_item_damage.Text = isGear ? ConstItem.GetEquipmentStat(item, out _, out _) : "";
        txt_battle_power.Text = isGear ? ConstItem.GetBattlePowerText(item) : "";
    }

    /// <summary>
    /// Only gear, potions and gems get a level text, and which one depends on CheckItemRequirement.
    /// The forge text is added in each case, so for a costume it is the whole result.
    /// </summary>
    static string Requirement(ITEM_INFO item, TData_Item row, eItemType type)
    {
        var text =
            type is not (eItemType.AntiqueEquipment or eItemType.Equipment or eItemType.Potion or eItemType.Gem) ? ""
            : ConstItem.CheckItemRequirement(row) ? ConstItem.GetLevelText(item, row)
            : ConstItem.GetLevelCondition(row);
        return text + ConstItem.GetForgeText(item, row);
    }
}
