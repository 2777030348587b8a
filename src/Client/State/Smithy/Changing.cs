/*
 * Smithy operations that change a single item: rerolling an option, adding magic to a costume,
 * repairing and unbinding, each as a subclass of SmithWork. The selected piece or material leads
 * to a cost row in a table, and from this row come the price, the materials and whether the
 * operation can start. Where that row is missing, the price reads 0, but IsChosen is false. Send
 * uses the selection without null checks, so IsChosen must hold before it runs. SmithOptions works
 * out the option ranges that the notes of the reroll and magic operations show.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Smithy operation: replaces an option of a piece of equipment with a random one.</summary>
public sealed class TabOptionReroll : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_OptionReroll;
    protected override eItemChangeType Change => eItemChangeType.Equip_OptionChange;

    /// <summary>
    /// Equipment with durability 0 is left out, and so is a piece without options, as it has
    /// nothing to replace.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        row.ItemType == (int)eItemType.Equipment && item.durability != 0 && item.equipment_option_list.Count > 0;

    /// <summary>
    /// Lines without an option id are dropped. A line with value 0 is still shown, but it isn't
    /// open, and IsChosen accepts only open lines, so it can't be rerolled.
    /// </summary>
    public override List<SmithChoice> Choices =>
        Piece is not { } piece
            ? []
            :
            [
                .. ConstItem
                    .GetEquipmentOptionStatList(piece, true)!
                    .Where(line => line.optionID > 0)
                    .Select(line => new SmithChoice(line.optionID, line.name, line.strValue, line.value != 0)),
            ];

    /// <summary>
    /// Depends only on the quality of the piece, not on the chosen option. It is null without a
    /// piece or without a row for its quality; the price of 0 then doesn't mean that the reroll is
    /// free, because IsChosen also requires a cost.
    /// </summary>
    TData_EquipmentOptionReroll? Cost => Row is { } row ? GExcelTableMgr.EquipmentOptionRerollTable.TryGetData(row.ItemQualityType) : null;

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);
    public override IReadOnlyList<(int, int)> Materials => Cost is { } cost ? [(cost.MaterialItemID, cost.MaterialCost)] : [];
    protected override bool IsChosen => Cost != null && Choices.Exists(choice => choice.Id == Choice && choice.IsOpen);

    /// <summary>Ranges of the possible options.</summary>
    public override string Note =>
        Piece == null ? "" : SmithOptions.RangesOf(Piece, row => row.EquipmentOptionCategoryType == Gear?.EquipmentOptionCategoryType);

    protected override void Send() => GamePacket.instance.SendReq_OptionRerollEquipmentItem(Piece!.serial_number, Choice);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_EquipOptionReroll(item, amount);

    public override bool Repeats => IsChosen;
    public override string RepeatText => GetLanguageText("UIMinorCategory_Blacksmith_ChangeStatus_OptionChange");
}

/// <summary>Smithy operation: adds magic options to a costume. Each type of dust has its own options.</summary>
public sealed class TabMagicEnhance : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_EnchantMagic;
    protected override eItemChangeType Change => eItemChangeType.Costume_Magic;
    public override eSmithList[] Lists => [eSmithList.EnchantMagic_Costume, eSmithList.EnchantMagic_Material];

    /// <summary>
    /// An item counts as dust if it has its own row in the magic table, and as a costume if its row
    /// allows at least one magic option.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        list == eSmithList.EnchantMagic_Material
            ? GExcelTableMgr.CostumeMagicEnhanceTable.IsValidData(item.item_id)
            : GExcelTableMgr.ItemCostumeTable.TryGetData(item.item_id) is { MagicEnhanceMaxCount: > 0 };

    TData_ItemCostume? Costume => Piece == null ? null : GExcelTableMgr.ItemCostumeTable.TryGetData(Piece.item_id);
    /// <summary>
    /// The dust determines the cost, unlike in the reroll, where the piece does. The costume only
    /// supplies the number of slots and the factor for the ranges.
    /// </summary>
    TData_CostumeMagicEnhance? Cost => Material == null ? null : GExcelTableMgr.CostumeMagicEnhanceTable.TryGetData(Material.item_id);

    /// <summary>Options of the costume, and its free slots, each with its number as the id.</summary>
    public override List<SmithChoice> Choices
    {
        get
        {
            var places = new List<SmithChoice>();
            if (Piece is not { } piece || Costume is not { } costume)
                return places;
            foreach (var line in ConstItem.GetEquipmentOptionStatList(piece, false)!)
                places.Add(new(line.optionID, line.name, line.strValue));
            // Free slots get their position as the id, counted after the existing options. With a
            // maximum of 3 and one option, the loop adds ids 1 and 2; a full costume gets no free
            // rows.
            while (places.Count < costume.MagicEnhanceMaxCount)
                places.Add(new(places.Count, GetLanguageText("UI_Blacksmith_MagicEnhance_Empty_Option")));
            return places;
        }
    }

    /// <summary>After a try, the new option stays chosen even if a slot is still free. The next try would replace it, so the button says
    /// that.</summary>
    public override string Caption =>
        Piece is { } piece && piece.equipment_option_list.Exists(option => option.option_id == Choice)
            ? GetLanguageText("UI_Smith_ReplaceMagic")
            : base.Caption;

    public override (int, long) Price => ((int)eCurrencyType.Currency_MagicCoin, Cost?.MagicCoinCost ?? 0);
    /// <summary>
    /// A try takes one dust, a fixed amount that doesn't come from the cost row.
    /// </summary>
    public override IReadOnlyList<(int, int)> Materials => Material is { } dust ? [(dust.item_id, 1)] : [];
    /// <summary>
    /// Choice may be the id of an existing option, which is then replaced, or the number of a free
    /// slot, so both kinds of row are accepted.
    /// </summary>
    protected override bool IsChosen => Cost != null && Choices.Exists(choice => choice.Id == Choice);

    /// <summary>
    /// The dust selects the group of options, and the costume scales their values. Without a
    /// costume row the factor is 1, which leaves them unchanged.
    /// </summary>
    public override string Note =>
        Piece != null && Cost is { } cost
            ? SmithOptions.RangesOf(
                Piece,
                row => row.EquipmentOptionGroupID == cost.EquipmentOptionGroupID,
                Costume?.BodySetCorrectionValue ?? 1
            )
            : "";

    /// <summary>
    /// The costume is identified by its serial number, but the dust by its item id. Choice goes out
    /// as it is, either an option id or a slot number.
    /// </summary>
    protected override void Send() => GamePacket.instance.SendReq_MagicEnhanceCostumeItem(Piece!.serial_number, Material!.item_id, Choice);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_CostumeMagic(item, amount);

    /// <summary>
    /// Repeating is possible only when no slot is free: with a maximum of 3, two options give false
    /// and three give true. Without a costume row the limit is int.MaxValue, so the result is
    /// false.
    /// </summary>
    public override bool Repeats => IsChosen && Piece!.equipment_option_list.Count >= (Costume?.MagicEnhanceMaxCount ?? int.MaxValue);
    public override string RepeatText => Caption;
}

/// <summary>Smithy operation: repairs a piece of equipment with a kit. The kit is used up even if the repair fails.</summary>
public sealed class TabRepair : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_Repair;
    protected override eItemChangeType Change => eItemChangeType.Equip_Repair;
    public override eSmithList[] Lists => [eSmithList.Equipment, eSmithList.MaterialEnchant];

    /// <summary>
    /// Any durability other than the maximum qualifies, so a piece with durability 0 is listed
    /// here, although the reroll leaves it out.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        list == eSmithList.MaterialEnchant
            ? GExcelTableMgr.ItemMaterialTable.TryGetData(item.item_id) is { MaterialType: 2 }
            : row.ItemType == (int)eItemType.Equipment
                && GExcelTableMgr.ItemEquipmentTable.IsValidData(item.item_id)
                && item.durability != item.max_durability;

    /// <summary>The kit stays selected for the next piece.</summary>
    public override void Refresh()
    {
        // The kit must be read before the base refresh and set after it, so that the selection
        // survives whatever the refresh does to it. If no kit was selected, null is set again.
        var kit = Material;
        base.Refresh();
        SetMaterial(kit);
    }

    /// <summary>
    /// Callers pass Piece and Material with a null-forgiving operator even when nothing is
    /// selected, so the null check is needed. The same table serves both: the row for the quality
    /// of the piece gives the costs, and the row for the quality of the kit gives the chance.
    /// </summary>
    static TData_EquipmentRepair? CostOf(ITEM_INFO item) =>
        item != null && ConstItem.GetItemData(item) is { } row ? GExcelTableMgr.EquipmentRepairTable.TryGetData(row.ItemQualityType) : null;

    // The equipment determines the cost, the kit the quality of the repair.
    public override (int, long) Price => (ConstItem.Gold, CostOf(Piece!)?.GoldCost ?? 0);

    /// <summary>
    /// The item comes from the kit and the amount from the piece. If the row for the piece says 3,
    /// the repair takes 3 of the selected kit.
    /// </summary>
    public override IReadOnlyList<(int, int)> Materials =>
        Material is { } kit && CostOf(Piece!) is { } cost ? [(kit.item_id, cost.MaterialCost)] : [];
    protected override bool IsChosen => CostOf(Piece!) != null && Material != null;

    public override ITEM_INFO? Result
    {
        get
        {
            if (Piece is not { } piece)
                return null;
            // The preview shows a successful repair. It is built through Copy, because writing to
            // Piece would change the selected item itself.
            var mended = Copy(piece);
            mended.durability = mended.max_durability;
            return mended;
        }
    }

    /// <summary>
    /// The two halves are independent: durability appears once a piece is selected, the chance once
    /// a kit is. The chance is stored as a fraction, so 0.125 is shown as 12.5%.
    /// </summary>
    public override string Note =>
        (Piece is { } piece ? $"{GetLanguageText("ItemData_Equipment_Durability")} : {piece.durability}/{piece.max_durability}" : "")
        + (
            CostOf(Material!) is { } skill
                ? $"\n{GetLanguageText("UI_Blacksmith_Repair_Chance")} {skill.RepairChance * 100:0.##}%"
                    + (skill.BasedOriginal == 1 ? "\n" + GetLanguageText("UI_Blacksmith_Repair_BasedOriginal") : "")
                : ""
        );

    /// <summary>
    /// The kit is sent by serial number, so the request names that exact stack and not just the
    /// kind of kit.
    /// </summary>
    protected override void Send() => GamePacket.instance.SendReq_RepairEquipmentItem(Piece!.serial_number, Material!.serial_number);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_EquipRepair(item, amount);
}

/// <summary>Smithy operation: makes a bound item tradable again.</summary>
public sealed class UnBelongBoard : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.UnBelong;
    public override eSmithList[] Lists => [eSmithList.Equipment, eSmithList.Collection];
    protected override bool IsForOthersToo => true;

    /// <summary>
    /// An item from either list becomes the piece, since there is no material to select; the
    /// materials follow from its quality.
    /// </summary>
    public override eSmithList Take(ITEM_INFO item, eSmithList list)
    {
        SetPiece(item);
        return list;
    }

    /// <summary>
    /// The item must be bound, but not permanently, and have no expiry time and no links in
    /// symboliclink_info_list. Durability matters only for equipment: a collection item with
    /// durability 0 is still listed.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        item.belong != BELONG_TYPE.BELONG_NONE
        && !ConstItem.IsCheckItemBelong_Permanent(item)
        && item.expiry_time < 1
        && row.ItemType != (int)eItemType.AntiqueEquipment
        && item.symboliclink_info_list.Count == 0
        && (row.ItemType != (int)eItemType.Equipment || item.durability != 0);

    TData_EquipmentUnbind? Cost => Row is { } row ? GExcelTableMgr.EquipmentUnbindTable.TryGetData(row.ItemQualityType) : null;

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);
    public override IReadOnlyList<(int, int)> Materials => Cost is { } cost ? [(cost.MaterialItemID, cost.MaterialCost)] : [];
    protected override bool IsChosen => Cost != null;
    /// <summary>
    /// IsListed doesn't check the cost, so a listed item can have a quality without an unbind row.
    /// It then can't be chosen, and this text tells the player why. Without a selected item there
    /// is no text.
    /// </summary>
    protected override string? Hindrance => Row != null && Cost == null ? GetLanguageText("UI_Smithy_NeverTraded") : null;

    public override ITEM_INFO? Result
    {
        get
        {
            if (Piece is not { } piece)
                return null;
            var freed = Copy(piece);
            freed.belong = BELONG_TYPE.BELONG_NONE;
            return freed;
        }
    }

    /// <summary>Warning that the item will be unbound. The options of a costume stay on it.</summary>
    public override string Note =>
        Piece is not { } piece ? ""
        : Row is { ItemType: (int)eItemType.Costume }
            ? $"{Red(GetLanguageText("UI_CommonText_UnbelongItem"))}\n{ConstItem.GetEquipmentOptionToString(piece)}"
        : Red(GetLanguageText("UI_CommonText_UnbelongItem"));

    /// <summary>Collection items: items in use first, then locked ones, then those for my hero's class.</summary>
    public static List<ITEM_INFO> GetItemList(bool byQuality) =>
        [
            .. ConstItem
                .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
                .OrderBy(item => item.symboliclink_info_list.FirstOrDefault()?.slot ?? int.MaxValue)
                .ThenBy(item => !item.locked)
                .ThenBy(item => ConstItem.GetItemData(item)?.RequireClassID is not { } ofClass || !IsForMyClass(ofClass))
                .ThenByDescending(item => byQuality ? ConstItem.GetItemData(item)?.ItemQualityType : item.equipment_level)
                .ThenByDescending(ConstItem.GetBattlePowerByItemInfo)
                .ThenBy(item => item.item_id)
                .ThenBy(item => item.serial_number),
        ];

    protected override void Send() => GamePacket.instance.SendReq_ReleaseBelongItem(Piece!.serial_number);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_Unbelong(item, amount);
}

/// <summary>Ranges of random options, shown before the player pays.</summary>
static class SmithOptions
{
    /// <summary>Minimum and maximum of each possible option, by stat.</summary>
    public static string RangesOf(ITEM_INFO item, Func<TData_EquipmentOption, bool> suits, float factor = 1)
    {
        // The forge level is first converted to equipment levels, and their sum to item levels.
        // With rates of 2 and 0.5, forge level 4, equipment level 10 and item level 30, the result
        // is 2 * (0.5 * 4 + 10) + 30 = 54. It decides which option rows are within reach.
        var level =
            ConstDataMgr.GetDesignerConfigValue("EquipmentLevel_ItemLevel_EvaluateRate", 0f)
                * (
                    ConstDataMgr.GetDesignerConfigValue("ForgeLevel_EquipmentLevel_EvaluateRate", 0f) * item.forge_level
                    + item.equipment_level
                )
            + (ConstItem.GetItemData(item)?.ItemLevel ?? 0);
        // A piece of equipment never has two options with the same stat.
        var held = item.equipment_option_list.ConvertAll(option =>
            GExcelTableMgr.EquipmentOptionTable.TryGetData(option.option_id)?.StatType
        );
        // Rows with the same stat merge into one range, from their lowest minimum to their highest
        // maximum: 5 to 8 and 7 to 12 become 5 to 12, and a factor of 1.5 makes that 7.5 to 18.
        // Both level limits are inclusive. Stats that the piece already has are left out,
        // including that of an option about to be replaced. If no row remains, the text is empty.
        return string.Join(
            "   ",
            GExcelTableMgr
                .EquipmentOptionTable.arrayData.Where(row =>
                    suits(row)
                    && row.IsUnique != 1
                    && !held.Contains(row.StatType)
                    && level >= row.MinEvaluateLevel
                    && level <= row.MaxEvaluateLevel
                )
                .GroupBy(row => row.StatType)
                .Select(group =>
                    (Stat: (STAT_TYPE)group.Key, Min: group.Min(row => row.MinStatValue), Max: group.Max(row => row.MaxStatValue))
                )
                .Where(range => GExcelTableMgr.CharacterStatTypeTable.IsValidData((int)range.Stat))
                .Select(range =>
                    $"{ConstItem.GetStatName(range.Stat)} "
                    + (
                        range.Min == range.Max
                            ? ConstItem.GetStatValue(range.Stat, range.Min * factor, true)
                            : $"{ConstItem.GetStatValue(range.Stat, range.Min * factor, true)} ~ {ConstItem.GetStatValue(range.Stat, range.Max * factor, true)}"
                    )
                )
        );
    }
}

/// <summary>
/// Kinds of change that the operations report through their Change property. The values follow from
/// the order, from None = 0 to Costume_Magic = 9, so an entry inserted in between renumbers those
/// after it.
/// </summary>
public enum eItemChangeType
{
    None,
    Collection_LevelUp,
    Equip_LevelUp,
    Equip_Enchant,
    Equip_OptionChange,
    Equip_Repair,
    Equip_AddGemSlot,
    Equip_ChangeGemSlot,
    Equip_EquipGem,
    Costume_Magic,
}
