using System.Globalization;

namespace Vandor.Client;

/// <summary>What bag and shop tell of a piece of gear: what it does, next to what I wear, and what keeps me from using it.</summary>
public static class GearFacts
{
    public static string Of(TData_ItemEquipment row, bool compares = true)
    {
        var difference = compares ? ConstItem.GetBattlePowerGain(new() { item_id = row.ItemID }) : 0;
        return string.Create(
            CultureInfo.InvariantCulture,
            $"[8fe08a]+{row.MainStatValue:0.#} {ConstUtil.GetLanguageText($"Stat_{(STAT_TYPE)row.MainStatType}")}[-]{(difference == 0 ? "" : difference > 0 ? $"  [8fe08a]▲{difference}[-]" : $"  [ff8a7a]▼{-difference}[-]")}"
        );
    }

    /// <summary>In red; empty when I may use it.</summary>
    public static string WhyNot(TData_Item row) =>
        ConstItem.CheckItemRequirement(row)
            ? ""
            : $"[ff8a7a]{(row.RequireClassID == 0 || row.RequireClassID == ConstUtil.GetCurrentPlayerClassId_Int() ? ConstUtil.StringFormatKey("UI_Item_Level", row.RequireLevel) : ConstItem.GetRequireClassToText(row.RequireClassID))}[-]";
}
