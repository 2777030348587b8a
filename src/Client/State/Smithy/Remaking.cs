/*
 * Turns finished equipment or antiques into other items, as three operations built on SmithWork.
 * The base stores the serial numbers of the chosen items, and the classes here look up table rows
 * from them again at each read, so price, materials, result and hindrance follow the current bag.
 * Clicks reach Take, the window reads Note, Price and Result, and Do leads through SendNow to Send
 * once IsReady and CanPay hold. TabCompose needs a second piece, and EquipmentExchangeBoard needs
 * an entry of its computed Choices. TabCompose also borrows the test for finished equipment from
 * TabUpgrade.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Smithy operation: upgrades a piece of equipment at its maximum level to a better one, which keeps enchants, forge levels and
/// gems.</summary>
public sealed class TabUpgrade : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_EquipmentUpgrade;

    /// <summary>
    /// Needs an upgrade row besides the finished state. Refresh applies the same test to the chosen
    /// piece, so a piece that stops meeting it is deselected.
    /// </summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        IsFinished(item, row) && GExcelTableMgr.EquipmentUpgradeTable.IsValidData(item.item_id);

    /// <summary>
    /// Shared with TabCompose. Only items without an expiry time pass, which is why Change can stay
    /// None here and Do asks no question about limited duration. A level above the maximum counts
    /// as finished too.
    /// </summary>
    public static bool IsFinished(ITEM_INFO item, TData_Item row) =>
        row.ItemType == (int)eItemType.Equipment
        && item.durability != 0
        && item.expiry_time < 1
        && row.ItemQualityType != (int)eItemQualityType.Mythic
        && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } gear
        && item.equipment_level >= gear.MaxEquipmentLevel;

    /// <summary>
    /// Null without a piece or without a row for its id; the members below then fall back to no
    /// cost, no materials and no result.
    /// </summary>
    TData_EquipmentUpgrade? Upgrade => Piece == null ? null : GExcelTableMgr.EquipmentUpgradeTable.TryGetData(Piece.item_id);

    public override (int, long) Price => (ConstItem.Gold, Upgrade?.GoldCost ?? 0);

    /// <summary>
    /// The row has five fixed slots. Those whose id isn't in ItemTable are dropped, or HasMaterials
    /// would ask for an item that doesn't exist: with three valid ids, three entries remain. The
    /// "is var all" pattern always matches and only gives the array a name.
    /// </summary>
    public override IReadOnlyList<(int, int)> Materials =>
        Upgrade is not { } row
            ? []
            :
            [
                .. ((int, int)[])
                    [
                        (row.MaterialItem, row.MaterialCost),
                        (row.MaterialItem2, row.MaterialCost2),
                        (row.MaterialItem3, row.MaterialCost3),
                        (row.MaterialItem4, row.MaterialCost4),
                        (row.MaterialItem5, row.MaterialCost5),
                    ]
                    is var all
                    ? all.Where(need => GExcelTableMgr.ItemTable.IsValidData(need.Item1))
                    : [],
            ];
    protected override bool IsChosen => Upgrade != null;
    /// <summary>
    /// Checks the result instead of the piece, because the hero must be able to use what comes out.
    /// </summary>
    protected override string? Hindrance => Upgrade is { } row ? WhyUnfit(row.ResultItemID) : null;

    public override ITEM_INFO? Result
    {
        get
        {
            if (Piece is not { } piece || Upgrade is not { } row)
                return null;
            // The preview changes a copy and not the piece from the bag. Only id, level and
            // options are set anew; the enchant level is left as copied.
            var made = Copy(piece);
            (made.item_id, made.equipment_level) = (row.ResultItemID, 0);
            // The old options don't belong to the new item. What it gets instead is described in
            // Note by OptionText.
            made.equipment_option_list.Clear();
            return made;
        }
    }

    public override string Note =>
        Hindrance is { } why ? Obstacle(why)
        : Upgrade is { } row ? OptionText(row.ResultItemID)
        : "";

    /// <summary>
    /// Describes the option of the result in three ways: random if there is no fixed option row but
    /// a number of options, a skill text if the fixed option is unique, otherwise a stat with its
    /// minimum value.
    /// </summary>
    static string OptionText(int result)
    {
        if (GExcelTableMgr.ItemEquipmentTable.TryGetData(result) is not { } gear)
            return "";
        if (GExcelTableMgr.EquipmentOptionTable.TryGetData(gear.FixedOptionID) is not { } option)
            return gear.OptionAmount != 0 ? GetLanguageText("UI_Blacksmith_EquipUpgrade_RandomOption") : "";
        var own = GetLanguageText("UI_Blacksmith_EquipUpgrade_UniqueOption");
        // A unique option takes its text from the passive skill, so the stat lookup below is only
        // for the others.
        if (option.IsUnique == 1)
            return GExcelTableMgr.SkillTable.TryGetData(option.PassiveSkillID) is { } skill
                ? $"{own} : {GetLanguageText(skill.Descriptions)}"
                : "";
        return GExcelTableMgr.CharacterStatTypeTable.TryGetData(option.StatType) is { } stat
            ? $"{own} : {GetLanguageText(stat.Name)} {ConstItem.GetStatValue(stat.isRateStat, option.MinStatValue, true)}"
            : "";
    }

    /// <summary>
    /// Piece can't be null here: SendNow requires IsReady, which requires an Upgrade row, and that
    /// is read from Piece.
    /// </summary>
    protected override void Send() => GamePacket.instance.SendReq_UpgradeEquipmentItem(Piece!.serial_number);

    /// <summary>
    /// SendNow calls this before Send, once with the currency and its cost and once for each
    /// material.
    /// </summary>
    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_Upgrade(item, amount);
}

/// <summary>Smithy operation: combines two equal pieces of equipment at their maximum level into one of the next quality.</summary>
public sealed class TabCompose : SmithWork
{
    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_EquipmentCompose;

    /// <summary>After the first piece is chosen, only matching ones are listed.</summary>
    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        TabUpgrade.IsFinished(item, row)
        && row.ItemComposeable != 0
        && (Piece == null || item.serial_number == Piece.serial_number || ConstItem.IsEquipmentSame(Piece, item));

    /// <summary>
    /// Both pieces come from the same list, so the base version would replace the first piece at
    /// each click. Here the first click sets the piece, a later one sets the material, and a piece
    /// that doesn't match is ignored.
    /// </summary>
    public override eSmithList Take(ITEM_INFO item, eSmithList list)
    {
        if (Piece == null)
            SetPiece(item);
        else if (ConstItem.IsEquipmentSame(Piece, item))
            SetMaterial(item);
        return list;
    }

    /// <summary>Removes one of the chosen pieces; without the first one, both.</summary>
    public void TakeOff(ITEM_INFO item)
    {
        // The second piece was chosen to match the first, so it can't stay without it.
        if (item.serial_number == Piece?.serial_number)
            Clear();
        else
            SetMaterial(null);
    }

    /// <summary>
    /// Found by equipment type and quality of the first piece. Null means that this combination has
    /// no recipe, which Hindrance reports.
    /// </summary>
    TData_EquipmentCompose? Cost =>
        Row is { } row && Gear is { } gear
            ? GExcelTableMgr.EquipmentComposeTable.TryGetData(gear.EquipmentType, row.ItemQualityType)
            : null;

    public override (int, long) Price => (ConstItem.Gold, Cost?.GoldCost ?? 0);
    protected override bool IsChosen => Cost != null && Material != null;

    /// <summary>The second piece is used up, so it must not be locked or contain gems.</summary>
    protected override string? Hindrance =>
        Piece == null ? null
        : Cost is not { } cost ? GetLanguageText("UI_Why_NeverCombined")
        : WhyUnfit(cost.ResultItemID) is { } unfit ? unfit
        : Material is not { } second ? null
        : second.locked ? GetLanguageText("UI_Smith_SecondLocked")
        : ConstItem.HasGem(second) ? GetLanguageText("UI_Smith_GemInSecond")
        : null;

    public override string Note => Hindrance is { } why ? Obstacle(why) : "";

    public override void Do()
    {
        // The base handles both refusals: it returns silently if not ready, and shows the message
        // about missing currency if the player can't pay.
        if (!IsReady || !CanPay)
        {
            base.Do();
            return;
        }
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UIMinorCategory_Blacksmith_Upgrade_Compose",
            "UIMinorCategory_Blacksmith_Upgrade_Compose_Confirm",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                // The bag may have changed while the box was open, so readiness is tested again.
                if (isYes && IsReady)
                    SendNow();
            }
        );
    }

    protected override void Send() => GamePacket.instance.SendReq_ComposeEquipmentItem(Piece!.serial_number, Material!.serial_number);

    protected override void Analyse(int item, int amount) => AnalysisMgr.Event_Blacksmith_Compose(item, amount);
}

/// <summary>Smithy operation: exchanges antiques for new equipment, with a limit for each type and for all together.</summary>
public sealed class EquipmentExchangeBoard : SmithWork
{
    /// <summary>
    /// Reaching a limit already blocks: with 3 exchanges of one type, the fourth is refused.
    /// </summary>
    public const int MostInAll = 20,
        MostOfAKind = 3;
    const int Offers = 6;

    public override eBlacksmithTabType2 Kind => eBlacksmithTabType2.Tab_EquipmentExchange;

    protected override bool IsListed(ITEM_INFO item, TData_Item row, eSmithList list) =>
        row.ItemType == (int)eItemType.AntiqueEquipment
        && row.ItemQualityType != (int)eItemQualityType.Common
        && GExcelTableMgr.ItemAntiqueEquipmentTable.TryGetData(row.ItemID) is { ItemTier: >= 2 };

    /// <summary>
    /// Computed again at each read from the antique, so the offers change with the piece.
    /// </summary>
    public override List<SmithChoice> Choices
    {
        get
        {
            if (Piece is not { } piece || Row is not { } row)
                return [];
            // Value that decides which results are offered. Item level 50, equipment level 5 and
            // quality 3 give 50 + 5 + 30 = 85, so a result that requires 85 is offered and one
            // that requires 90 isn't.
            var worth = row.ItemLevel + ConstItem.GetEquipmentLevel(piece) + row.ItemQualityType * 10;
            // For an antique without a class, 0 is compared with ClassID for equality, so only
            // results without a class match.
            var ofClass = row.RequireClassID != 0 ? GetCurrentPlayerClassId_Int() : 0;
            // Sorting comes before Take, so the offers with the highest requirement remain.
            // Missing items are removed after it, which can leave fewer than six.
            return
            [
                .. GExcelTableMgr
                    .AntiqueEquipmentMigrationResultTable.arrayData.Where(result =>
                        (result.EquipmentType, result.ClassID) == (ConstItem.GetEquipmentType(piece.item_id), ofClass)
                        && result.RequireEvaluateLevel <= worth
                    )
                    .OrderByDescending(result => result.RequireEvaluateLevel)
                    .Take(Offers)
                    .Select(result => GExcelTableMgr.ItemTable.TryGetData(result.ResultItemID))
                    .Where(made => made != null)
                    .Select(made => new SmithChoice(made!.ItemID, ConstItem.GetItemColorName(made), ConstItem.GetEquipmentStat(made)!)
                    {
                        Item = made.ItemID,
                    }),
            ];
        }
    }

    /// <summary>
    /// 0 also stands for the total in GetItemExchangeInfoCount, so callers must rule out a missing
    /// piece before they read the count as that of a type.
    /// </summary>
    int KindOfPiece => Piece == null ? 0 : ConstItem.GetEquipmentType(Piece.item_id);

    /// <summary>
    /// The id must be among the current offers, because these depend on the piece and on the class
    /// of the player.
    /// </summary>
    protected override bool IsChosen => Choices.Exists(choice => choice.Id == Choice);

    protected override string? Hindrance =>
        Piece == null ? null
        : GameUtil.GetItemExchangeInfoCount(0) >= MostInAll ? GetLanguageText("SVR_ERROR_ITEM_MAX_EXCHANGE_TOTAL")
        : GameUtil.GetItemExchangeInfoCount(KindOfPiece) >= MostOfAKind ? GetLanguageText("SVR_ERROR_ITEM_MAX_EXCHANGE")
        : null;

    /// <summary>
    /// A bare item with only id and amount, since nothing of the antique is carried over.
    /// </summary>
    public override ITEM_INFO? Result =>
        Choices.Exists(choice => choice.Id == Choice) ? new ITEM_INFO { item_id = Choice, amount = 1 } : null;

    public override string Note
    {
        get
        {
            var total = GameUtil.GetItemExchangeInfoCount(0);
            var text = Count(total, MostInAll, GetLanguageText("UI_Blacksmith_Exchange_TotalExchangeNumber"));
            // Without a piece there is normally no row for type 0, and only the total is shown.
            if (GExcelTableMgr.EquipmentTypeTable.TryGetData(KindOfPiece) is { } kind)
                text +=
                    "\n"
                    + Count(
                        GameUtil.GetItemExchangeInfoCount(KindOfPiece),
                        MostOfAKind,
                        $"{GetLanguageText(kind.Name)} {GetLanguageText("UI_Blacksmith_Exchange_TypeExchangeNumber")}"
                    );
            return Result == null ? text : $"{text}\n{GetEquipmentOption(Choice)}";

            // The colour changes as soon as the limit is reached: 2 / 3 still has the normal one,
            // 3 / 3 the red one.
            static string Count(int count, int most, string name) =>
                $"[{(count >= most ? "d80504" : "64f077")}]{name}    {count} / {most}[-]";
        }
    }

    /// <summary>Number of options that the new equipment has, and the option of its mythic version.</summary>
    static string GetEquipmentOption(int resultItemID)
    {
        if (GExcelTableMgr.ItemEquipmentTable.TryGetData(resultItemID) is not { } gear)
            return "";
        var text = StringFormatKey("UI_Common_ItemToolTip_OptionSocketAmount", gear.OptionAmount);
        // The id of the mythic version is calculated, which relies on the ids of one item
        // following its quality values. If Mythic were 6, id 1203 with quality 3 would lead to
        // 1203 - 3 + 6 = 1206. The preview is added only if that item has a unique option with a
        // known skill.
        return
            ConstItem.GetItemData(resultItemID) is { ItemQualityType: not (int)eItemQualityType.Mythic } row
            && GExcelTableMgr.ItemEquipmentTable.TryGetData(resultItemID - row.ItemQualityType + (int)eItemQualityType.Mythic) is { } mythic
            && GExcelTableMgr.EquipmentOptionTable.TryGetData(mythic.FixedOptionID) is { IsUnique: 1 } own
            && GExcelTableMgr.SkillTable.TryGetData(own.PassiveSkillID) is { } skill
            ? $"{text} [adb0b4]({StringFormatKey("UI_Inventory_FixedOption_Preview", GetLanguageText(skill.Descriptions))})[-]"
            : text;
    }

    protected override void Send() => GamePacket.instance.SendReq_ExchangeEquipmentItem(Piece!.serial_number, Choice);
}
