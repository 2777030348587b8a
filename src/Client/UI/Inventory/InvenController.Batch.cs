/*
 * Lets the player gather items in mBatchList and then sell, dismantle or register them for
 * automatic use. Begin switches the mode, which empties the list and shows the matching buttons.
 * Items are then added one by one through SelectScrollItem or, for sale and dismantling, by rules
 * through OnClick_Batch_Apply. Sale and dismantling pass through Ask, which checks the list again
 * before anything is sent; automatic use is sent directly. Each way ends in Begin with the common
 * mode, so the list must be read or copied before that.
 */
using System.Globalization;

namespace Vandor.Client;

// Choosing many items at once: to sell them, to dismantle them, or for automatic use.
public sealed partial class InvenController
{
    /// <summary>
    /// Kinds and Qualities are the lengths of the mark arrays. Gems is the index of gems among the
    /// kinds and must stay below Kinds.
    /// </summary>
    const int Kinds = 4,
        Gems = 3,
        Qualities = 7;

    /// <summary>Rules for choosing items automatically: what to leave out, and which kinds and qualities to take.</summary>
    sealed class BatchInfo
    {
        /// <summary>
        /// All exceptions start on and all kinds and qualities off, so applying fresh rules chooses
        /// nothing until at least one kind and one quality are marked. The order in Excepts is that
        /// of the toggle buttons.
        /// </summary>
        public readonly bool[] Excepts = [true, true, true, true],
            Kinds = new bool[InvenController.Kinds],
            Qualities = new bool[InvenController.Qualities];

        public bool mLevelUp => Excepts[0];
        public bool mEnchantExcept => Excepts[1];
        public bool mGemEquip => Excepts[2];
        public bool mRefine => Excepts[3];
    }

    public SceneObject Batch,
        Filter;
    public Button btn_sale,
        btn_decomposition;
    public Label txt_sale,
        txt_decomposition;

    readonly BatchInfo mBatchInfo_Sale = new(),
        mBatchInfo_Decomposition = new();

    /// <summary>
    /// Sale and dismantling keep separate marks, which survive a change of mode. Every mode but
    /// dismantling gets the sale rules.
    /// </summary>
    BatchInfo Rules => mBatchMode == eBatchMode.DECOMPOSITION ? mBatchInfo_Decomposition : mBatchInfo_Sale;

    long SalePrice => mBatchList.Sum(item => ConstItem.GetItemSellPrice(item.serial_number));

    /// <summary>
    /// Compares serial numbers, so another object for the same item counts as chosen too.
    /// </summary>
    public bool IsBatchItemSlot(ITEM_INFO item) => mBatchList.Exists(chosen => chosen.serial_number == item.serial_number);

    void SetBatchModeToggle(eBatchMode mode)
    {
        // Must be set before the two refreshes at the end, since the rules and the counts on the
        // tabs depend on it.
        mBatchMode = mode;
        mBatchList.Clear();
        BTN_1.SetActive(mode == eBatchMode.COMMON);
        BTN_2.SetActive(mode is eBatchMode.SALE or eBatchMode.DECOMPOSITION);
        BTN_3.SetActive(mode == eBatchMode.AUTO_USE);
        btn_sale.Owner.SetActive(mode == eBatchMode.SALE);
        btn_decomposition.Owner.SetActive(mode == eBatchMode.DECOMPOSITION);
        for (var tab = eInvenTabType.Equipment; tab < eInvenTabType.Max; tab++)
            WhyNot.Set(tabs.Transform.GetChild((int)tab - 1).Owner.Get<Button>(), CanShow(tab), "UI_Inventory_NothingForThis");
        ShowBatchRefresh();
        ShowBatchCount();
    }

    [Callable]
    public void OnClick_BTN1_BatchSale() => Begin(eBatchMode.SALE);

    [Callable]
    public void OnClick_BTN1_BatchDecomposition() => Begin(eBatchMode.DECOMPOSITION);

    [Callable]
    public void OnClick_BTN1_AutoUse() => Begin(eBatchMode.AUTO_USE);

    /// <summary>
    /// The order matters: the toggle empties the list, so the items already in automatic use can
    /// only be put in after it. A tab that can't be shown in the new mode gives way to equipment.
    /// </summary>
    void Begin(eBatchMode mode)
    {
        SetBatchModeToggle(mode);
        if (!CanShow(Tab))
            Tab = eInvenTabType.Equipment;
        if (mode == eBatchMode.AUTO_USE && AutoUseController.instance != null)
            AutoUseController.instance.SetAutoUseItem();
        ShowInvenSorting(bReposition: false);
    }

    [Callable]
    public void OnClick_BTN2_Cancel() => Begin(eBatchMode.COMMON);

    // ---- Choosing items one by one

    public void SelectScrollItem(InvenItemSlot slot)
    {
        // A slot may outlive its item, so the item is looked up again by serial number and a slot
        // without one is ignored.
        if (
            !slot._isValid
            || ConstItem.GetItemInfoBySN(slot._sn) is not { } item
            || GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { } row
        )
            return;
        if (mBatchMode == eBatchMode.COMMON)
        {
            GameUtil.ShowPopupItemInfo(item, row, true);
            return;
        }
        // A second click takes the item out again, without asking whether it could be chosen.
        if (IsBatchItemSlot(item))
            RemoveBatchItemSlot(item);
        else if (WhyNotChosen(item, row) is { } why)
        {
            GameMsgCore.instance.Show_GameMsgNotice(why);
            return;
        }
        else
        {
            // Only after the item has passed the checks does it push out the one it replaces; a
            // refused item leaves the selection as it was.
            if (mBatchMode == eBatchMode.AUTO_USE)
                AutoUseSameItemCheck(item, row);
            mBatchList.Add(item);
        }
        ShowBatchCount();
        mInvenScrollView.UpdateScrollView();
        if (AutoUseController.instance != null)
            AutoUseController.instance.ShowAutoUseItem();
    }

    /// <summary>Why the item can't be chosen in the present mode; null if it can.</summary>
    string WhyNotChosen(ITEM_INFO item, TData_Item row) =>
        mBatchMode == eBatchMode.AUTO_USE
            ? item.locked
                ? GetLanguageText("UI_Why_Locked")
                : !ConstItem.IsItemPotionTable(row) || !ConstItem.IsAutoUse_ItemPotionTable(row)
                    ? GetLanguageText("UI_Why_NotAutomatic")
                    : ConstItem.WhyUnfit(row) ?? (AutoUseController.IsAutoUseItemCheck(item) ? null : GetLanguageText("UI_Why_NoSlotLeft"))
            : WhyKept(item)
                ?? (
                    mBatchMode == eBatchMode.SALE && row.IsSellable == 0 || row.SellPrice == 0
                        ? GetLanguageText(mBatchMode == eBatchMode.SALE ? "UI_Why_NotSold" : "SVR_ERROR_ITEM_NOT_DISASSEMBLE")
                        : null
                );

    /// <summary>Why the item can be neither sold nor dismantled: it is in use, locked, or has an expiry date. Null if it can.</summary>
    static string WhyKept(ITEM_INFO item) => Reasons.Kept(item) ?? (item.expiry_time > 0 ? GetLanguageText("UI_Why_RunsOut") : null);

    /// <summary>Removes the item that the new one replaces: only one HP potion, one MP potion, and one stack of any other item can be in
    /// automatic use.</summary>
    void AutoUseSameItemCheck(ITEM_INFO item, TData_Item row)
    {
        var isPotion = ConstItem.IsItemPotion(row);
        var type = GExcelTableMgr.ItemPotionTable.TryGetData(item.item_id)?.PotionType;
        // A second HP potion matches the first by potion type, even with another item id; anything
        // that isn't a potion matches only its own id.
        var same = mBatchList.Find(chosen =>
            isPotion ? GExcelTableMgr.ItemPotionTable.TryGetData(chosen.item_id)?.PotionType == type : chosen.item_id == item.item_id
        );
        if (same != null)
            mBatchList.Remove(same);
    }

    /// <summary>
    /// Updates the counts but not the item list; callers refresh that themselves.
    /// </summary>
    public void RemoveBatchItemSlot(ITEM_INFO item)
    {
        mBatchList.RemoveAll(chosen => chosen.serial_number == item.serial_number);
        ShowBatchCount();
    }

    /// <summary>
    /// Neither checks whether the item may be chosen nor updates the counts. AutoUseController uses
    /// it for items that are already registered.
    /// </summary>
    public void AddBatchItemSlot(ITEM_INFO item)
    {
        if (!IsBatchItemSlot(item))
            mBatchList.Add(item);
    }

    void ShowBatchCount()
    {
        var amount = mBatchList.Count > 0 ? $"({mBatchList.Count})" : "";
        // The invariant culture fixes the comma as separator: 1234567 becomes 1,234,567. An empty
        // list shows no count and the price 0.
        txt_sale.Text = string.Create(CultureInfo.InvariantCulture, $"{GetLanguageText("UI_CommonText_Sell")}{amount}  {SalePrice:#,##0}");
        txt_decomposition.Text = GetLanguageText("UI_Inventory_ItemInfo_Disassemble") + amount;
        foreach (var button in (ReadOnlySpan<Button>)[btn_sale, btn_decomposition])
            WhyNot.Set(button, mBatchList.Count > 0, "UI_Why_ChooseFirst");
        for (var tab = eInvenTabType.Equipment; tab < eInvenTabType.Duration; tab++)
        {
            // Tabs show counts only while selling or dismantling; in other modes the 0 clears what
            // an earlier mode left.
            var count = mBatchMode is eBatchMode.SALE or eBatchMode.DECOMPOSITION
                ? mBatchList.Count(item => ConstItem.GetInvenTabType(ConstItem.GetItemData(item).ItemType) == tab)
                : 0;
            GUtil.SetUILabelText(tabs.Transform.GetChild((int)tab - 1).Owner, "txt_tab_count", count == 0 ? "" : $"{count}");
        }
    }

    // ---- Choosing items by kind and quality

    void ShowBatchRefresh()
    {
        // Button numbers start at 1 and indexes at 0: marks[2] of the qualities belongs to
        // btn_quality_03. The batch panel needs a button for each entry.
        void Mark(string name, bool[] marks)
        {
            for (var i = 0; i < marks.Length; i++)
                GUtilCore.GetChild<Button>(Batch, $"{name}_0{i + 1}").NormalSprite = marks[i] ? "tab_on" : "tab";
        }
        Mark("btn_toggle", Rules.Excepts);
        Mark("btn_equip", Rules.Kinds);
        Mark("btn_quality", Rules.Qualities);
    }

    /// <summary>
    /// Takes the button's number, so 3 flips marks[2]. Changes only the rules; the chosen items
    /// stay until Apply.
    /// </summary>
    void Flip(bool[] marks, int number)
    {
        marks[number - 1] = !marks[number - 1];
        ShowBatchRefresh();
    }

    [Callable]
    public void OnClick_Batch_Toggle(int number) => Flip(Rules.Excepts, number);

    [Callable]
    public void OnClick_Batch_Equip(int equipCategoryType) => Flip(Rules.Kinds, equipCategoryType);

    [Callable]
    public void OnClick_Batch_Quality(int quality) => Flip(Rules.Qualities, quality);

    [Callable]
    public void OnClick_Batch_Apply()
    {
        // The rules replace the whole selection, including items picked by hand.
        mBatchList.Clear();
        foreach (var item in ConstItem.GetInvenTabSorting(eInvenTabType.Equipment).Concat(ConstItem.GetInvenTabSorting(eInvenTabType.Gem)))
            if (ConstItem.GetItemData(item) is { } row && Fits(item, row, Rules))
                mBatchList.Add(item);
        if (mBatchList.Count == 0)
            GameMsgCore.Notice("UI_Inven_Batch_None");
        ShowBatchCount();
        mInvenScrollView.UpdateScrollView();
    }

    bool Fits(ITEM_INFO item, TData_Item row, BatchInfo rules)
    {
        // Equipment category 1 becomes index 0, while gems take their fixed index. A category of 0
        // becomes -1, which the range test below rejects.
        var kind = row.ItemType == (int)eItemType.Gem ? Gems : ConstItem.GetEquipmentCategoryType(item.item_id) - 1;
        // Gems start at level 1.
        var unraised = kind == Gems ? 1 : 0;
        // The conditions run from left to right, so both range tests must stay ahead of the array
        // lookups they protect. With the enchant exception on, an item at enchant level 3 is left
        // out whatever its kind and quality.
        return WhyKept(item) == null
            && !(rules.mLevelUp && item.equipment_level > unraised)
            && !(rules.mEnchantExcept && item.enchant_level > 0)
            && !(rules.mGemEquip && ConstItem.HasGem(item))
            && !(rules.mRefine && (item.forge_level > 0 || row.PlusMarkable > 0))
            && (mBatchMode != eBatchMode.SALE || row.IsSellable == 1)
            && kind is >= 0 and < Kinds
            && rules.Kinds[kind]
            && row.ItemQualityType is >= 0 and < Qualities
            && rules.Qualities[row.ItemQualityType];
    }

    // ---- Selling, dismantling, automatic use

    [Callable]
    public void OnClick_BTN2_Sale()
    {
        // A selection worth nothing in total isn't offered for sale.
        if (mBatchMode == eBatchMode.SALE && SalePrice > 0)
            Ask("UI_Inventory_SellWarning", "UI_Inventory_SellConfirm", 1, () => SalePrice, Sell);
    }

    [Callable]
    public void OnClick_BTN2_Decomposition()
    {
        if (mBatchMode == eBatchMode.DECOMPOSITION && mBatchList.Count > 0)
            Ask("UI_Inventory_EquipmentDisassembleWarning", "UI_Inventory_EquipmentDisassembleConfirm", 0, static () => 0, Break);
    }

    /// <summary>
    /// Gives Terms.Ask three steps: work out the count and price, put the question, and act. The
    /// price comes as a function because it has to be computed after the list has been cleaned.
    /// </summary>
    void Ask(string warning, string question, int itemId, Func<long> price, Action<List<ITEM_INFO>> act) =>
        Terms.Ask(
            // While the confirmation is open, an item may be locked, equipped or sold, and a stack may grow.
            () =>
            {
                // Looks at the item as it is held now, not at the chosen object, which may be out
                // of date. Must come before price(), which sums up what is left.
                mBatchList.RemoveAll(item => ConstItem.GetItemInfoBySN(item.serial_number) is not { } held || WhyKept(held) != null);
                return (mBatchList.Count, price());
            },
            (terms, yes) =>
            {
                ShowBatchCount();
                // Nothing is left to ask about, and Max below would throw on an empty list.
                if (terms.Count == 0)
                    return;
                var best = mBatchList.Max(item => ConstItem.GetItemData(item)?.ItemQualityType ?? 0);
                // The strongest quality decides the text: above Uncommon the warning names that
                // quality, otherwise the plain question appears. Notes about worked-on items and
                // gems come before either.
                GameMsgCore.Ask(
                    GetLanguageText("UI_System_Notice"),
                    (mBatchList.Exists(ConstItem.IsWorkedOn) ? PopupItemInfo.Warn("UI_Inventory_SomeWorkedOn") : "")
                        + (mBatchList.Exists(ConstItem.HasGem) ? PopupItemInfo.Warn("UI_Inventory_SomeHaveGems") : "")
                        + (
                            best > (int)eItemQualityType.Uncommon
                                ? StringFormatKey(warning, ConstItem.ItemQualityToStringKOR(best))
                                : GetLanguageText(question)
                        ),
                    yes,
                    itemId,
                    terms.Item2
                );
            },
            () =>
            {
                // Hands over a copy, since Begin empties mBatchList right after.
                act([.. mBatchList]);
                Begin(eBatchMode.COMMON);
            }
        );

    /// <summary>
    /// Sells each chosen stack whole, with the amount stored in the chosen object.
    /// </summary>
    static void Sell(List<ITEM_INFO> chosen)
    {
        GamePacket.instance.SendReq_SellItem(
            chosen.ConvertAll(item => new ITEM_AMOUNT
            {
                serial_number = item.serial_number,
                item_id = item.item_id,
                amount = item.amount,
                item_container_category = item.item_container_category,
            })
        );
        Unanswered.ShowWait();
    }

    static void Break(List<ITEM_INFO> chosen)
    {
        GamePacket.instance.SendReq_BreakItem(chosen.ConvertAll(item => item.serial_number));
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClick_BTN3_Use()
    {
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
        // Sends the complete selection, even an empty one, and must do so before Begin empties the
        // list.
        GamePacket.instance.SendReq_SyncConsumptionItem(mBatchList.ConvertAll(item => item.serial_number));
        Begin(eBatchMode.COMMON);
    }
}
