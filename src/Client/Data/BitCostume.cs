/*
 * Tells which slots a costume covers as a bit mask, and translates costume slot types to equipment
 * slots. Both arrays are indexed by slot type, so their entries must stay in the same order.
 */
namespace Vandor.Client;

/// <summary>Bit flags for the slots that a costume covers, and the model part for each flag.</summary>
public static class BitCostume
{
    /// <summary>
    /// Each flag is 1 shifted left by its slot type: the helm is type 2, so 1 &lt;&lt; 2 = 4.
    /// </summary>
    public const int bit_Weapon = 2,
        bit_Helm = 4,
        bit_BodyArmor = 8,
        bit_Gloves = 16,
        bit_Boots = 32,
        bit_Wing = 64,
        MAX_SLOT_TYPE = 7;

    // Flags by slot type. Type 0 isn't a slot.
    public static readonly int[] mArrayBitFlag = [0, bit_Weapon, bit_Helm, bit_BodyArmor, bit_Gloves, bit_Boots, bit_Wing];
    public static readonly eEquipSlotID[] mArrayEquipSlotId =
    [
        0,
        eEquipSlotID.Weapon,
        eEquipSlotID.Head,
        eEquipSlotID.Body,
        eEquipSlotID.Hand,
        eEquipSlotID.Feet,
        eEquipSlotID.Wing,
    ];

    public static eEquipSlotID ConvertEquipSlotId(eCostumeEquipSlotType equipSlotType) =>
        equipSlotType is > eCostumeEquipSlotType.None and < eCostumeEquipSlotType.Max
            ? mArrayEquipSlotId[(int)equipSlotType]
            : eEquipSlotID.None;

    /// <summary>
    /// A costume with only a helm and boots gives 4 | 32 = 36.
    /// </summary>
    public static int MaskOf(TData_ItemCostume costume) =>
        (costume.HasWeapon > 0 ? bit_Weapon : 0)
        | (costume.HasHelm > 0 ? bit_Helm : 0)
        | (costume.HasBodyArmor > 0 ? bit_BodyArmor : 0)
        | (costume.HasGloves > 0 ? bit_Gloves : 0)
        | (costume.HasBoots > 0 ? bit_Boots : 0)
        | (costume.HasWing > 0 ? bit_Wing : 0);
}
