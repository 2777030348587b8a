/*
 * Raises the level or the enchant level of a piece that stays the same item. Both operations build
 * on SmithWork, which keeps the selection and runs Do, SendNow and Send. TabLevelUp works with
 * Count, the number of levels bought in one request. TabEnchant needs a stone as Material:
 * GetProbability gives the chance, Aim turns it into the level reached on success, and price,
 * materials and preview are read for that level.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Smithy operation: levels up a piece of equipment with shards.</summary>
public sealed class TabLevelUp : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_LevelUp;
    /// <summary>
    /// Any value except None makes Do ask about limited duration first, which is needed because
    /// IsListed doesn't exclude such pieces.
    /// </summary>
    protected override eItemChangeType Change => eItemChangeType.Equip_LevelUp;

    /// <summary>
    /// The level must be below the maximum, so a piece that reaches it is deselected by the next
    /// Refresh.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        row.ItemType == (int)eItemType.Equipment
        && item.durability != 0
        && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } gear
        && item.equipment_level < gear.MaxEquipmentLevel;

    /// <summary>
    /// Levels still left: maximum 10 and level 7 give 3. SetCount limits Count to this but keeps at
    /// least 1, and MostPaid counts down from it until the price can be paid.
    /// </summary>
    public override int Most => Piece == null ? 0 : (Gear?.MaxEquipmentLevel ?? 0) - Piece.equipment_level;

    // The price of the target level counts for each of the levels.
    public override (int, long) Price =>
        (
            (int)eCurrencyType.Currency_MysticShard,
            Row is { } row
            && GExcelTableMgr.EquipmentLevelTable.TryGetData(row.ItemQualityType, Piece!.equipment_level + Count) is { } level
                ? (long)level.MysticShardCost * Count
                : 0
        );

    /// <summary>
    /// Preview with all chosen levels added at once.
    /// </summary>
    public override ITEM_INFO? Result => Piece is { } piece ? Copy(piece, levels: Count) : null;

    protected override void Send() => GamePacket.instance.SendReq_LevelUpEquipmentItem(Piece!.serial_number, Count);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_EquipLvUp(item, amount);

    public override bool Repeats => Most > 0;
    public override string RepeatText => GetLanguageText("UI_Smith_Again");
}

/// <summary>Smithy operation: enchants a piece of equipment with a stone. It can fail and lower the enchant level. Each failure in a row
/// increases the next chance.</summary>
public sealed class TabEnchant : SmithWork
{
    /// <summary>
    /// Highest target level for which ChanceText shows the bonus: a piece at 29 still shows it, one
    /// at 30 doesn't.
    /// </summary>
    const int LastWithBonus = 30;

    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_Enchant;
    protected override eItemChangeType Change => eItemChangeType.Equip_Enchant;
    /// <summary>
    /// The order matters: the base Take stores an item from the last list as Material, and Refresh
    /// checks the piece against the first list.
    /// </summary>
    public override eSmithList[] Lists => [eSmithList.Equipment, eSmithList.MaterialEnchant];

    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        list == eSmithList.MaterialEnchant
            ? GExcelTableMgr.ItemMaterialTable.TryGetData(item.item_id) is { MaterialType: 1 }
            : row.ItemType == (int)eItemType.Equipment
                && item.durability != 0
                && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } gear
                && item.enchant_level < gear.MaxEnchantLevel;

    /// <summary>
    /// The row is found by the level to be reached, not by the current one.
    /// </summary>
    static TData_EquipmentEnchant? LevelRow(int level) => GExcelTableMgr.EquipmentEnchantTable.TryGetData(level);

    /// <summary>Chance of success with the chosen stone, and the bonus from failures in a row, in percent.</summary>
    public void GetProbability(out float chance, out float bonus)
    {
        (chance, bonus) = (0, 0);
        // Both values stay 0 if the piece, the stone or one of their rows is missing, for example
        // before a stone is chosen.
        if (
            Piece is not { } piece
            || Material is not { } stone
            || LevelRow(piece.enchant_level + 1) is not { } row
            || GExcelTableMgr.ItemMaterialTable.TryGetData(stone.item_id) is not { } material
        )
            return;
        // Table chance 0.4 and stone parameter 1.5 give 60 percent. The value isn't limited to
        // 100, because Aim needs the part above it.
        chance = (float)Math.Round(row.SuccessChance * material.Parameter * 100, 2);
        // Grows with each failure in a row: a rate of 0.02 after 3 failures gives 6 percent.
        bonus = ConstDataMgr.GetDesignerConfigValue("Enchant_FailBonusRate", 0f) * piece.enchant_chain_fail_count * 100;
    }

    /// <summary>
    /// Level reached on success; Piece must not be null. Each full 100 percent counts as one level,
    /// with at least one and no more than the maximum allows. From level 9, 80 percent leads to 10
    /// and 250 percent to 11, or to 10 if that is the maximum. The bonus isn't counted.
    /// </summary>
    int Aim
    {
        get
        {
            GetProbability(out var chance, out _);
            return Math.Min(Gear?.MaxEnchantLevel ?? 0, Piece!.enchant_level + Math.Max(1, (int)(chance / 100)));
        }
    }

    /// <summary>
    /// Paid for the level aimed at, so a stone that gains two levels costs what the row of the
    /// second one says.
    /// </summary>
    public override (int, long) Price => (ConstItem.Gold, Piece != null && LevelRow(Aim) is { } row ? row.GoldCost : 0);

    public override IReadOnlyList<(int, int)> Materials =>
        Piece != null && Material is { } stone && LevelRow(Aim) is { } row ? [(stone.item_id, row.MaterialCost)] : [];

    protected override bool IsChosen => Piece != null && Material != null && LevelRow(Aim) != null;

    public override ITEM_INFO? Result => Piece is { } piece ? Copy(piece, enchants: Aim - piece.enchant_level) : null;

    public override string Note
    {
        get
        {
            if (Piece is not { } piece || LevelRow(piece.enchant_level + 1) == null)
                return "";
            // Shown only if success alone doesn't change the stat yet. The 0 for no visible growth
            // is dropped by the same comparison.
            var growth = GrowsAt(piece) is var grows && grows > Aim ? StringFormatKey("UI_Smith_GrowsAt", grows) : "";
            if (Material is not { } stone)
                return growth;
            var lines = new List<string> { $"{GetLanguageText("UI_Blacksmith_Common_SuccessChance")} {ChanceText}" };
            if (growth.Length > 0)
                lines.Add(growth);
            if (RiskText.Length > 0)
                lines.Add(Red(RiskText));
            if (stone.item_id == (int)ConstDataMgr.mEnchant_Hammer_Blessed)
                lines.Add(GetLanguageText("UI_Blacksmith_Enchant_KeepLevel"));
            return string.Join("\n", lines);
        }
    }

    /// <summary>Enchant level at which the main stat visibly increases. Stats are shown as integers, so on a weak piece one level may not
    /// be enough.</summary>
    int GrowsAt(ITEM_INFO piece)
    {
        ConstItem.GetEquipmentStat(piece, out var min, out var max);
        // Starts at Aim because the next success skips the levels before it. If 6 and 7 show the
        // same stat as now and 8 doesn't, the result is 8.
        for (var level = Aim; level <= Gear!.MaxEnchantLevel; level++)
        {
            ConstItem.GetEquipmentStat(Copy(piece, enchants: level - piece.enchant_level), out var nextMin, out var nextMax);
            if ((nextMin, nextMax) != (min, max))
                return level;
        }
        return 0;
    }

    public override string RiskText
    {
        get
        {
            if (Piece is not { } piece || Material is not { } stone || LevelRow(piece.enchant_level + 1) is not { } row)
                return "";
            GetProbability(out var chance, out var bonus);
            // At 100 percent or more, bonus included, failure needs no warning.
            if (chance + bonus >= 100)
                return "";
            var lines = new List<string>();
            // The blessed hammer keeps the level, and a row whose level on failure isn't lower
            // than the current one takes nothing away.
            if (stone.item_id != (int)ConstDataMgr.mEnchant_Hammer_Blessed && row.EnchantLevelOnFail < piece.enchant_level)
                lines.Add(StringFormatKey("UI_Smith_LevelOnFail", row.EnchantLevelOnFail));
            if (row.DurabilityOnFail != 0)
                lines.Add(WearText(row.DurabilityOnFail));
            return string.Join("\n", lines);
        }
    }

    public override string ChanceText
    {
        get
        {
            GetProbability(out var chance, out var bonus);
            // Good stones have a chance above 100%; each further 100% adds a level.
            return Piece is { } piece && piece.enchant_level + 1 <= LastWithBonus ? $"{chance:0.##}% (+{bonus:0.##}%)" : $"{chance:0.##}%";
        }
    }

    /// <summary>
    /// The piece is sent by serial number, but the stone by item id, as any of its kind will do.
    /// </summary>
    protected override void Send() => GamePacket.instance.SendReq_EnchantEquipmentItem(Piece!.serial_number, Material!.item_id);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_EquipEnchant(item, amount);

    /// <summary>
    /// Read after the answer, so a used-up stone, exhausted durability or the maximum level ends
    /// the offer to repeat.
    /// </summary>
    public override bool Repeats => IsChosen && Piece!.durability != 0 && Piece.enchant_level < Gear!.MaxEnchantLevel;
    public override string RepeatText => GetLanguageText("UIMinorCategory_Blacksmith_Enchant_Enchant");
}
