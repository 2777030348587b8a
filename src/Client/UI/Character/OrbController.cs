/*
 * Draws the page for one orb kind, _orbTabType, and sends the requests to attach or detach an orb
 * and to buy a slot. Refresh is the hub: it settles the kind, then rebuilds the tabs, the slots,
 * the summed stat, the chosen orb and the list of matching orbs in the bag. A click on a tab or an
 * orb changes _orbTabType or mSelectOrbSN and calls Refresh again. A click on a slot's button
 * leaves both fields alone and leads to a request, a question or a notice.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component of the orb page: ten kinds of orbs with four slots each, and the orbs in the bag that fit.</summary>
public sealed class OrbController : Component
{
    /// <summary>
    /// Slots count from 1, so this is also the highest slot number. Refresh lists the same numbers
    /// for its rows, and both must change together.
    /// </summary>
    const int Places = 4;

    public SceneObject tabs,
        slots;
    public UIScrollViewRecycle list;
    public Label txt_main,
        txt_none,
        txt_name,
        txt_stat,
        txt_help;
    public Sprite spr_orb;
    public StatBaseInfo mStatBaseInfo;

    /// <summary>
    /// Only the serial number is kept, and the item is looked up again on each draw and click. A
    /// lookup that finds nothing counts as no choice.
    /// </summary>
    long mSelectOrbSN;

    /// <summary>
    /// CharUIWnd.Open may set this before the page is drawn. A value without a row in OrbTypeTable
    /// is replaced at the start of Refresh.
    /// </summary>
    public int _orbTabType { get; set; }

    ORB_INFO.ORB_TYPE Type => (ORB_INFO.ORB_TYPE)_orbTabType;

    static TData_ItemOrb OrbOf(ITEM_INFO item) => GExcelTableMgr.ItemOrbTable.TryGetData(item.item_id);

    public void Refresh()
    {
        // A valid kind is kept, so the player's tab survives a refresh. Otherwise the kind of the
        // first orb in the bag is taken, or the lowest table key if the bag has no orb or its
        // first one has no orb row.
        if (!GExcelTableMgr.OrbTypeTable.IsValidData(_orbTabType))
            _orbTabType =
                ConstItem.GetInvenTabSorting(eInvenTabType.Orb) is [var first, ..] && OrbOf(first) is { } orb
                    ? orb.OrbType
                    : GExcelTableMgr.OrbTypeTable.dicData.Keys.Min();
        GUtil.FillRows(
            tabs,
            [.. GExcelTableMgr.OrbTypeTable.dicData.Values.OrderBy(row => row.Index)],
            (tab, row) =>
            {
                GUtil.SetUILabelText(tab, "txt", GetLanguageText(row.Name));
                // Index is compared with _orbTabType, which was checked above as a table key, so a
                // row's Index and its key must be the same number.
                tab.Get<Button>().NormalSprite = row.Index == _orbTabType ? "tab_on" : "tab";
                GUtilCore.GetChild<UIBadge>(tab, "spr_badge").ShowBadge(BadgeRules.IsEquipOrbAndSlot((ORB_INFO.ORB_TYPE)row.Index));
                GUtil.SetUIButtonOnClickEvent(
                    tab.Get<Button>(),
                    () =>
                    {
                        _orbTabType = row.Index;
                        Refresh();
                    }
                );
            }
        );
        GUtil.FillRows(slots, [1, 2, 3, 4], FillPlace);
        ShowMainStat();
        mStatBaseInfo.UpdateMyPlayerStat();
        // An item without an orb row drops out here too, because null never equals the kind.
        var orbs = ConstItem.GetInvenTabSorting(eInvenTabType.Orb).FindAll(item => OrbOf(item)?.OrbType == _orbTabType);
        ShowChosen();
        txt_none.Owner.SetActive(orbs.Count == 0);
        list.Show(
            orbs,
            (cell, item) =>
            {
                cell.Get<InvenItemSlot>().SetInvenItemSlot(item, null, true);
                // Set for each cell, true or false, so that the mark leaves the cell of the orb
                // chosen before.
                GUtilCore.SetActive(cell, "chosen", item.serial_number == mSelectOrbSN);
                GUtil.SetUIButtonOnClickEvent(
                    cell.Get<Button>(),
                    () =>
                    {
                        mSelectOrbSN = item.serial_number;
                        Refresh();
                    }
                );
            }
        );
    }

    /// <summary>Shows the chosen orb, which stays chosen when the player switches to another kind.</summary>
    void ShowChosen()
    {
        // Looked up in the whole inventory data rather than in the filtered list, which is why the
        // choice can belong to a kind other than the one on the page.
        var item = ConstItem.GetItemData(mSelectOrbSN);
        txt_help.Owner.SetActive(item == null);
        spr_orb.Owner.SetActive(item != null);
        (txt_name.Text, txt_stat.Text) = ("", "");
        if (item == null)
            return;
        GUtil.SetUISpriteAtlasSpr(spr_orb, item.IconAtlas, item.IconSprite);
        txt_name.Text = ConstItem.GetItemColorName(item);
        ConstItem.GetOrbStat(item, out var name, out var value, out _);
        txt_stat.Text = $"{name}  +{value}";
    }

    /// <summary>The orb's stat, or "inactive" for an orb in a slot of another kind, which has no effect.</summary>
    static string StatOf(int itemId, int type)
    {
        if (GExcelTableMgr.ItemOrbTable.TryGetData(itemId) is not { } orb || orb.OrbType != type)
            return GetLanguageText("UI_Gem_Deactivation");
        ConstItem.GetOrbStat(GExcelTableMgr.ItemTable.TryGetData(itemId), out var name, out var value, out _);
        return $"{name}  +{value}";
    }

    void ShowMainStat()
    {
        // An orb of another kind adds 0, in line with StatOf, which calls it inactive. Matching
        // orbs of 10 and 15 beside a foreign one of 20 give 25.
        var sum = ConstGem
            .GetOrbListByType(Type)
            .Sum(orb => GExcelTableMgr.ItemOrbTable.TryGetData(orb.item_id) is { } row && row.OrbType == _orbTabType ? row.StatValue : 0);
        txt_main.Text =
            GExcelTableMgr.OrbTypeTable.TryGetData(_orbTabType) is { } type
            && GExcelTableMgr.CharacterStatTypeTable.TryGetData(type.StatType) is { } stat
                ? $"{GetLanguageText(stat.Name)}  +{ConstItem.GetStatValue(stat.isRateStat, sum, false)}"
                : "";
    }

    void FillPlace(SceneObject row, int place)
    {
        // Three states follow from orb and item. No orb record means the slot isn't bought, a
        // record without an item means it is bought but empty, and both together mean it is
        // filled.
        var orb = ConstGem.GetOrbInfoByType(Type, place);
        var item = orb == null ? null : GExcelTableMgr.ItemTable.TryGetData(orb.item_id);
        // Marks the slot to buy next: this one has no record, and IsHaveOrb holds for each lower
        // one. For place 1 the range is empty and All gives true, so the first slot has no
        // condition; for place 3, slots 1 and 2 are checked.
        var isNext = orb == null && Enumerable.Range(1, place - 1).All(before => ConstGem.IsHaveOrb(Type, before));
        var slot = GUtilCore.GetChild<ItemSlotEquip>(row, "cell");
        slot.SetItemData(item);
        GUtilCore.SetActive(row, "spr_lock", orb == null);
        GUtil.SetUILabelText(
            row,
            "txt_name",
            item == null ? $"[8a8f99]{GetLanguageText("UI_Gem_EmptySlot")}[-]" : ConstItem.GetItemColorName(item)
        );
        GUtil.SetUILabelText(
            row,
            "txt_stat",
            orb == null ? GetLanguageText("UI_Gem_Deactivation")
                : item == null ? GetLanguageText("UI_Gem_Possible")
                : StatOf(orb.item_id, _orbTabType)
        );
        // The cost falls back to 0 when the table has no further row. That price isn't seen,
        // because the next line hides the button of an unbought slot in that case.
        var (button, cost) = (GUtilCore.GetChild<Button>(row, "btn"), NextPlace()?.GoldCost ?? 0);
        // The && binds first: a bought slot keeps its button in any case, an unbought one needs to
        // be next in order and to have a price row.
        button.Owner.SetActive(orb != null || isNext && NextPlace() != null);
        // Among the visible buttons, only that of an empty bought slot depends on the chosen orb.
        // Detaching and buying need no choice, so they get null.
        WhyNot.Set(button, item != null || isNext ? null : WhyNotAttached());
        GUtil.SetUIButtonLabel(
            button,
            orb == null
                    ? string.Create(
                        CultureInfo.InvariantCulture,
                        $"{GetLanguageText("UI_CommonText_Buy")}  {cost:#,##0} {GetLanguageText(ConstItem.GetItemData(ConstItem.Gold)?.Name)}"
                    )
                : item == null ? GetLanguageText("UI_Inventory_ItemInfo_Equipment_Equip")
                : GetLanguageText("UI_Inventory_ItemInfo_Equipment_UnEquip")
        );
        GUtil.SetUIButtonOnClickEvent(
            button,
            () =>
            {
                // The same order of tests as for the label above, so that the button does what it
                // says.
                if (orb == null)
                    OnClick_AddOrbSlot(place);
                else if (item == null)
                    Attach(place);
                else
                    Detach(orb);
            }
        );
    }

    /// <summary>
    /// The table is keyed by slot number: with two slots counted for this kind, row 3 is read. Null
    /// means there is no further slot to buy.
    /// </summary>
    TData_OrbEquipSlotAdd NextPlace() => GExcelTableMgr.OrbEquipSlotAddTable.TryGetData(ConstGem.GetOrbInfoCountByType(Type) + 1);

    /// <summary>Why the chosen orb can't be equipped; null if it can.</summary>
    string WhyNotAttached() =>
        ConstItem.GetItemInfoBySN(mSelectOrbSN) is { } item && ConstItem.GetItemData(item) is { } row && OrbOf(item)?.OrbType == _orbTabType
            ? ConstItem.WhyUnfit(row)
            : GetLanguageText("UI_Gem_NoOrb");

    void Attach(int place)
    {
        // Checked again at the click, since the choice may no longer hold. A null answer also
        // proves that GetItemInfoBySN found the orb, which the request below relies on when it
        // reads item_id.
        if (WhyNotAttached() != null)
            return;
        GamePacket.instance.SendReq_AttachOrbItem(
            mSelectOrbSN,
            new()
            {
                orb_type = Type,
                slot = place,
                item_id = ConstItem.GetItemInfoBySN(mSelectOrbSN).item_id,
            }
        );
        Unanswered.ShowWait();
    }

    static void Detach(ORB_INFO orb)
    {
        // A detached orb needs room in the bag, so a full one leads to a notice instead of a
        // request.
        if (ConstItem.IsInvenFull(ITEM_CONTAINER_CATEGORY.COMMON))
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_System_Notice", "GameMsgNotice_InventoryFull_Cancel");
        else
            GamePacket.instance.SendReq_DetachOrbItem(orb);
    }

    public void OnClick_AddOrbSlot(int place)
    {
        if (place > Places || NextPlace() is not { } next)
            return;
        // Copied because Type follows _orbTabType, which can change while the box is open. The
        // answer must buy a slot of the kind the player was asked about.
        var type = Type;
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_Character_Orb_BuySlot_Title"),
            StringFormatKey("UI_Character_Orb_BuySlot_Content", place),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                // Gold is checked only after a yes, against the price read when the box was
                // opened.
                if (isYes && ConstUtil.CanPay(eCurrencyType.Currency_Gold, next.GoldCost))
                    GamePacket.instance.SendReq_AddOrbSlot(new() { orb_type = type, slot = place });
            },
            (int)eCurrencyType.Currency_Gold,
            next.GoldCost
        );
    }
}
