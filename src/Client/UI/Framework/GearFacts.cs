using System.Globalization;

namespace Vandor.Client;

/// <summary>What bag and shop tell of a piece of gear: what it does, next to what I wear, and what keeps me from using it.</summary>
public static class GearFacts
{
    /// <summary>How much more it gives than what I wear in its place.</summary>
    public static float Gain(TData_ItemEquipment row) =>
        row.MainStatValue
        - (
            ConstItem.GetItemInfoByEquipmentType(row.EquipmentType) is { } worn
                ? GExcelTableMgr.ItemEquipmentTable.TryGetData(worn.item_id)?.MainStatValue ?? 0
                : 0
        );

    public static string Of(TData_ItemEquipment row, bool compares = true)
    {
        var difference = compares ? Gain(row) : 0;
        return string.Create(
            CultureInfo.InvariantCulture,
            $"[8fe08a]+{row.MainStatValue:0.#} {ConstUtil.GetLanguageText($"Stat_{(STAT_TYPE)row.MainStatType}")}[-]{(difference == 0 ? "" : difference > 0 ? $"  [8fe08a](+{difference:0.#})[-]" : $"  [ff8a7a]({difference:0.#})[-]")}"
        );
    }

    /// <summary>In red; empty when I may use it.</summary>
    public static string WhyNot(TData_Item row) =>
        ConstItem.CheckItemRequirement(row)
            ? ""
            : $"[ff8a7a]{(row.RequireClassID == 0 || row.RequireClassID == ConstUtil.GetCurrentPlayerClassId_Int() ? ConstUtil.StringFormatKey("UI_Item_Level", row.RequireLevel) : ConstItem.GetRequireClassToText(row.RequireClassID))}[-]";
}
