/*
 * Carries one smith result from the arriving item list to the screen in two phases.
 * SetGetItemList, behind both Open methods, stores the list, fills _before, judges success and
 * starts the animation; CallBackEffectEnd ends that phase and calls PopupRefresh, which draws the
 * cells, the lines from LinesOf and the retry offer. IsEffectBegin separates the phases: while it
 * is true, PopupRefresh draws nothing. MadeOf, IsRemade and LinesOf read _kind and _before from
 * the fields, so both must be set before these are used. A retry is handed to SmithWork.Last, and
 * its result has to come in through Open again to be shown.
 */
namespace Vandor.Client;

/// <summary>Popup that shows the result of a smith work: a hammering animation, then the item before and after, and a button to try again
/// with its price. The old state is copied from the bag before the bag changes, and the new one read when the animation ends.</summary>
public sealed class PopupBlacksmithResult : ZonePopup<PopupBlacksmithResult>
{
    /// <summary>
    /// Horizontal offsets for the paired layouts: the result cell moves to 90 when the old item
    /// stands beside it, and the close button to 214 when a retry is offered. Alone, each of them
    /// sits at 0.
    /// </summary>
    const float Aside = 90,
        BesideRetry = 214;

    public ItemSlotEquip cell,
        cell_before;
    public SceneObject lines,
        after,
        anvil,
        mObjEffect;
    public Label txt_title,
        txt_name,
        txt_note,
        txt_chance,
        txt_retry;
    public Button btn_retry,
        btn_close;
    public CurrencyValue_slot price;
    public SceneObject materials;

    readonly ITEM_INFO _before = new();
    /// <summary>
    /// A copy of the caller's list, so later changes to that list don't alter what PopupRefresh
    /// draws. The ITEM_INFO objects in it are still shared with the caller.
    /// </summary>
    List<ITEM_INFO> _items = [];
    eBlacksmithTabType2 _kind;
    /// <summary>
    /// Null for smith works, which get their title from TitleKey. A given title also switches the
    /// working text and the sound, and hides the hammering arm.
    /// </summary>
    string _title;
    /// <summary>
    /// _wasWorn records whether the item was worn when the result arrived; the note about a broken
    /// item depends on that moment, not on what is worn once the animation has ended.
    /// </summary>
    bool _isSuccess,
        _wasWorn;

    /// <summary>
    /// True from the start of the animation until it ends or is skipped. It must be false before
    /// PopupRefresh can draw anything.
    /// </summary>
    public bool IsEffectBegin { get; private set; }

    /// <summary>Call this before the bag is updated with the items, or the old state is lost.</summary>
    public static void Open(eBlacksmithTabType2 kind, List<ITEM_INFO> items)
    {
        // An empty list opens nothing, because the steps behind this call read items[0] without
        // testing the count.
        if (items.Count > 0 && Self.Is(out var popup))
            popup.SetGetItemList(kind, items);
    }

    /// <summary>For other windows that combine several items into one: they give the title, and there is no button to try again.</summary>
    public static void Open(string title, List<ITEM_INFO> items)
    {
        if (items.Count > 0 && Self.Is(out var popup))
            popup.SetGetItemList(eBlacksmithTabType2.None, items, title);
    }

    /// <summary>
    /// Picks the old item in this order: the piece whose socket received a composed gem, then, for
    /// works that replace an item, an entry with amount 0 that the bag still holds, and otherwise
    /// items[0]. The serial number of that entry leads to the bag's own version, which is the state
    /// before the work.
    /// </summary>
    void SetGetItemList(eBlacksmithTabType2 kind, List<ITEM_INFO> items, string title = null)
    {
        (_kind, _items, _title) = (kind, [.. items], title);
        // If an item was replaced by a new one, the answer lists the old one with amount 0.
        var old =
            SocketedOf(items)
            ?? (items.Find(item => item.amount == 0 && ConstItem.IsHaveItem(item.serial_number)) is { } gone && IsRemade ? gone : items[0]);
        if (ConstItem.GetItemInfoBySN(old.serial_number) is { } held)
            ConstItem.CopyItem(_before, held);
        // Needs the copy above to be done first, since the serial number is taken from _before.
        _wasWorn = ConstItem.IsHaveEquipItem(_before.serial_number);
        // Success is found by comparison: with enchant_level 5 before, 6 in items[0] is a success,
        // while 5 or 4 is a failure. The value has to rise, so an unchanged one counts as failed.
        // Kinds other than these three count as successful.
        _isSuccess = kind switch
        {
            eBlacksmithTabType2.Tab_Enchant => items[0].enchant_level > _before.enchant_level,
            eBlacksmithTabType2.Tab_GemAddSocket => items[0].socket_info_list.Count > _before.socket_info_list.Count,
            eBlacksmithTabType2.Tab_Repair => items[0].durability > _before.durability,
            _ => true,
        };
        Show();
        IsEffectBegin = true;
        after.SetActive(false);
        anvil.SetActive(true);
        GUtil.SetUILabelText(anvil, "txt", GetLanguageText(title == null ? "UI_Smith_Working" : "UI_Collection_Compound_Working"));
        cell.Owner.SetActive(false);
        cell_before.Owner.SetActive(false);
        // The popup can still hold the effect of an earlier result when a retry brings the next
        // one, so the parent is emptied before a new animation goes into it.
        EffectClear();
        SoundMgr.instance.PlaySoundEffect(title == null ? "UI_Craft_Working" : "UI_Casting");
        var made = MadeOf(items);
        // Each state is passed together with the other one, because a gem in a socket can only be
        // found by comparing the two. Swapping the arguments gives the gem before and the gem
        // after.
        var (first, then) = (OnAnvil(_before, made), OnAnvil(made, _before));
        // The popup must be visible and IsEffectBegin true before this call: the callback gives up
        // on an inactive popup, and it clears the flag. If the callback ran within the call, the
        // flag would be false below and the last child would no longer be the animation, so the
        // arm is left alone then.
        CutSceneUIMgr.instance.Blacksmith_Effect(mObjEffect, first, then, _isSuccess, CallBackEffectEnd);
        // No hammer when another window combined its items (pets, for example).
        if (title != null && IsEffectBegin)
            GUtilCore.SetActive(mObjEffect.Transform.Children.Last().Owner, "arm", false);
    }

    /// <summary>Id of the item that the animation shows on the anvil: for a work on a gem, the gem itself.</summary>
    int OnAnvil(ITEM_INFO item, ITEM_INFO other) => (IsOfGem ? GemOf(item, other, out _) : item).item_id;

    /// <summary>
    /// For these works the gem is the subject, even when it sits in a piece of equipment, so the
    /// anvil, the cell and the name show the gem.
    /// </summary>
    bool IsOfGem => _kind is eBlacksmithTabType2.Tab_GemLeveUp or eBlacksmithTabType2.Tab_GemCompose;

    /// <summary>
    /// Works whose result can be another item with its own serial number. For them the old item is
    /// looked for by amount 0 and the new one by a serial number that differs from that of _before;
    /// for the rest, the same item is read before and after.
    /// </summary>
    bool IsRemade =>
        _kind
            is eBlacksmithTabType2.None
                or eBlacksmithTabType2.Tab_EquipmentUpgrade
                or eBlacksmithTabType2.Tab_EquipmentCompose
                or eBlacksmithTabType2.Tab_EquipmentExchange
                or eBlacksmithTabType2.Tab_GemCompose;

    /// <summary>A click skips the animation.</summary>
    [Callable]
    public void OnClick_EffectEnd()
    {
        // The flag falls before the stop, so a second click finds nothing left to skip.
        if (!IsEffectBegin)
            return;
        IsEffectBegin = false;
        CutSceneUIMgr.instance.Blacksmith_EffectStop();
    }

    protected override void OnDisabled()
    {
        // Closing during the animation also stops it. Should the callback still arrive, it finds
        // the popup inactive and returns, so no result sound or effect follows.
        EffectClear();
        OnClick_EffectEnd();
    }

    void EffectClear()
    {
        // Loops over a snapshot, since destroying a child may change the collection that is being
        // walked.
        foreach (var child in mObjEffect.Transform.Children.ToArray())
            GUtilCore.SafeDestroy(child.Owner);
    }

    void CallBackEffectEnd()
    {
        if (!Owner.ActiveInHierarchy)
            return;
        // Clearing comes before the result effect is loaded into the same parent, or that effect
        // would be removed as well.
        EffectClear();
        IsEffectBegin = false;
        anvil.SetActive(false);
        after.SetActive(true);
        SoundMgr.instance.PlaySoundEffect(_isSuccess ? "UI_Goodnews" : "UI_Craft_Fail");
        GUtil.SetUIEffectRenderQueue(
            GUtil.LoadUIEffect(_isSuccess ? "UI_BlacksmithResult01" : "UI_BlacksmithResult02", mObjEffect, Vector3.Zero),
            Get<Panel>()
        );
        PopupRefresh();
    }

    /// <summary>The piece of equipment in whose socket a gem was composed; null for loose gems and other works.</summary>
    ITEM_INFO SocketedOf(List<ITEM_INFO> items) =>
        _kind == eBlacksmithTabType2.Tab_GemCompose ? items.Find(static item => item.socket_info_list.Count > 0) : null;

    /// <summary>The item that the work produced, among all the items that the server sent.</summary>
    ITEM_INFO MadeOf(List<ITEM_INFO> items) =>
        SocketedOf(items)
        ?? (IsRemade ? items.Find(item => item.amount > 0 && item.serial_number != _before.serial_number && IsMade(item)) : null)
        ?? items[0];

    public override void PopupRefresh()
    {
        if (IsEffectBegin || _items.Count == 0)
            return;
        var made = MadeOf(_items);
        // Prefers the bag's current version of the item, looked up by serial number; the entry
        // from the list serves only when the bag doesn't have it.
        var now = ConstItem.GetItemInfoBySN(made.serial_number) ?? made;
        txt_title.Text = _title ?? GetLanguageText(TitleKey);
        txt_title.Color = _isSuccess ? new Color(1, 0.91f, 0.69f) : COLOR_RED;
        var shown = IsOfGem ? GemOf(now, _before, out _) : now;
        ShowCells(shown);
        txt_name.Text = ConstItem.GetItemColorName(ConstItem.GetItemData(shown));
        // A pair with an empty After is a line without a comparison: its Before goes to txt_alone
        // and the arrow is hidden. Any other pair fills txt_before and txt_after around the arrow.
        GUtil.FillRows(
            lines,
            [.. LinesOf(now)],
            (row, line) =>
            {
                var changes = line.After.Length > 0;
                GUtil.SetUILabelText(row, "txt_alone", changes ? "" : line.Before);
                GUtil.SetUILabelText(row, "txt_before", changes ? line.Before : "");
                GUtil.SetUILabelText(row, "txt_after", line.After);
                GUtilCore.SetActive(row, "spr_arrow", changes);
            }
        );
        // All three conditions are needed: the work failed, the item was worn when the result
        // came, and its durability is now 0.
        txt_note.Text = !_isSuccess && _wasWorn && now.durability == 0 ? GetLanguageText("UI_Smith_Broken") : "";
        ShowRetry();
    }

    bool IsMade(ITEM_INFO item) =>
        _kind == eBlacksmithTabType2.None
            // The list also contains the changed amount of gold, perhaps before the new item.
            ? item.amount == 1
            : ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Equipment or (int)eItemType.Gem };

    /// <summary>Shows the resulting item; if it replaced another one, both are shown side by side.</summary>
    void ShowCells(ITEM_INFO now)
    {
        // Composing a gem is a remake too, but only the resulting gem is shown, without the old
        // item beside it.
        var isOther = now != null && _kind != eBlacksmithTabType2.Tab_GemCompose && IsRemade;
        cell.Owner.SetActive(true);
        cell_before.Owner.SetActive(isOther);
        cell.Transform.LocalPosition = new(isOther ? Aside : 0, cell.Transform.LocalPosition.Y, 0);
        if (isOther)
            cell_before.SetItemInfo(_before, false, true);
        if (now != null)
            cell.SetItemInfo(now, false, true);
    }

    /// <summary>
    /// Either is used for the same three kinds that _isSuccess can judge as failed. A kind without
    /// its own entry gets the exchange title, unless _title replaces it.
    /// </summary>
    string TitleKey =>
        _kind switch
        {
            eBlacksmithTabType2.UnBelong => "UI_Blacksmith_Unbind_Result_Title",
            eBlacksmithTabType2.Tab_LevelUp => "UI_Blacksmith_LevelUp_Result_Title",
            eBlacksmithTabType2.Tab_Enchant => Either("UI_Blacksmith_Enchant_Result_Title"),
            eBlacksmithTabType2.Tab_OptionReroll => "UI_Blacksmith_OptionChange_Result_Title",
            eBlacksmithTabType2.Tab_Repair => Either("UI_Blacksmith_Repair_Result_Title"),
            eBlacksmithTabType2.Tab_GemAddSocket => Either("UI_Blacksmith_Gem_AddSocket_Result_Title"),
            eBlacksmithTabType2.Tab_GemSocketChange => "UI_Blacksmith_Gem_SocketColorChange_Result_Title",
            eBlacksmithTabType2.Tab_GemLeveUp => "UI_Blacksmith_Gem_GemLevelUp_Result_Title",
            eBlacksmithTabType2.Tab_GemCompose => "UI_Blacksmith_Gem_GemCompose_Result_Title",
            eBlacksmithTabType2.Tab_EquipmentUpgrade => "UI_Blacksmith_EquipUpgrade_Result_Title",
            eBlacksmithTabType2.Tab_EquipmentCompose => "UI_Blacksmith_EquipCompose_Result_Title",
            eBlacksmithTabType2.Tab_EnchantMagic => "UI_Blacksmith_MagicEnhance_Result_Title",
            _ => "UI_Blacksmith_Exchange_Result_Title",
        };

    /// <summary>
    /// A failed repair, for example, turns UI_Blacksmith_Repair_Result_Title into
    /// UI_Blacksmith_Repair_Result_Title_Fail, so both keys must exist in the language table.
    /// </summary>
    string Either(string key) => _isSuccess ? key : key + "_Fail";

    // ---- Before and after

    IEnumerable<(string Before, string After)> LinesOf(ITEM_INFO now)
    {
        var durability = $"{GetLanguageText("ItemData_Equipment_Durability")} : {_before.durability}";
        switch (_kind)
        {
            case eBlacksmithTabType2.Tab_LevelUp:
                yield return (
                    $"{GetLanguageText("ItemData_Equipment_Level")} +{_before.equipment_level}",
                    Changed(now.equipment_level, _before.equipment_level)
                );
                yield return StatLine(now);
                break;
            case eBlacksmithTabType2.Tab_Enchant:
                yield return (
                    $"{GetLanguageText("UI_Enchant_Level")} +{_before.enchant_level}",
                    Changed(now.enchant_level, _before.enchant_level)
                );
                yield return StatLine(now);
                if (!_isSuccess)
                    yield return (durability, Changed(now.durability, _before.durability, ""));
                break;
            case eBlacksmithTabType2.Tab_OptionReroll or eBlacksmithTabType2.Tab_EnchantMagic:
                // Finds the option that was swapped, by ID: with IDs 3 and 7 before and 3 and 9
                // now, the line shows 7 and then 9. IDs of 0 or less are ignored. If no ID differs
                // on a side, Find gives null and OptionText writes the text for an empty option.
                var (old, fresh) = (ConstItem.GetEquipmentOptionStatList(_before, false), ConstItem.GetEquipmentOptionStatList(now, false));
                yield return (
                    OptionText(old.Find(line => line.optionID > 0 && !fresh.Exists(other => other.optionID == line.optionID))),
                    "[01c8ff]"
                        + OptionText(fresh.Find(line => line.optionID > 0 && !old.Exists(other => other.optionID == line.optionID)))
                        + "[-]"
                );
                break;
            case eBlacksmithTabType2.Tab_Repair:
                yield return (durability, Changed(now.durability, _before.durability, ""));
                break;
            case eBlacksmithTabType2.Tab_GemAddSocket when !_isSuccess:
                yield return (durability, Changed(now.durability, _before.durability, ""));
                break;
            case eBlacksmithTabType2.Tab_GemAddSocket or eBlacksmithTabType2.Tab_GemSocketChange:
                // Sockets are matched by index, not by position in the list. A socket that didn't
                // exist before has no partner, so its colour is null, which differs from the new
                // one and is shown as "-".
                foreach (var socket in now.socket_info_list)
                    if (_before.socket_info_list.Find(other => other.index == socket.index)?.gem_type != socket.gem_type)
                        yield return (
                            ColourOf(_before.socket_info_list.Find(other => other.index == socket.index)?.gem_type),
                            ColourOf(socket.gem_type)
                        );
                break;
            case eBlacksmithTabType2.Tab_GemLeveUp or eBlacksmithTabType2.Tab_GemCompose:
                // One call per direction: the first gives the gem as it was, the second as it is
                // now. The stat lines below are paired by position, and Zip stops at the end of
                // the shorter list.
                var (was, gem) = (GemOf(_before, now, out var socketBefore), GemOf(now, _before, out var socketNow));
                yield return (GemText(was), GemText(gem));
                foreach (
                    var (before, after) in ConstItem
                        .GetGemStatList(socketBefore, was.item_id, was.equipment_level)
                        .Zip(ConstItem.GetGemStatList(socketNow, gem.item_id, gem.equipment_level))
                )
                    yield return ($"{before.name} {before.strValue}", $"[01c8ff]{after.name} {after.strValue}[-]");
                break;
            case eBlacksmithTabType2.UnBelong:
                yield return (StringFormatKey("UI_Unbelong_ResultDescription", GetLanguageText(ConstItem.GetItemData(now)?.Name)), "");
                break;
            case eBlacksmithTabType2.None:
                break;
            default:
                yield return (ConstItem.GetEquipmentStat(_before, out _, out _) ?? "", ConstItem.GetEquipmentStat(now, out _, out _) ?? "");
                foreach (var line in ConstItem.GetEquipmentOptionStatList(now, false).Where(line => line.optionID > 0))
                    yield return ($"{line.name} {line.strValue}", "");
                break;
        }
    }

    /// <summary>
    /// Blue for a rise, white for no change, red for a fall: 6 after 5 gives "[01c8ff]+6[-]".
    /// Durability passes an empty sign, as it is an amount and not a bonus. The text is never
    /// empty, so such lines always get the arrow.
    /// </summary>
    static string Changed(int now, int before, string sign = "+") =>
        $"[{(now > before ? "01c8ff" : now == before ? "ffffff" : "d80504")}]{sign}{now}[-]";

    (string, string) StatLine(ITEM_INFO now) =>
        (ConstItem.GetEquipmentStat(_before, out _, out _) ?? "", ConstItem.GetEquipmentStat(now, out _, out _) ?? "");

    static string OptionText(StatValue line) =>
        line == null ? GetLanguageText("UI_Blacksmith_MagicEnhance_Empty_Option") : $"{line.name} {line.strValue}";

    static string ColourOf(GEM_TYPE? colour) =>
        colour is { } type && GExcelTableMgr.GemTypeTable.TryGetData((int)type) is { } row ? GetLanguageText(row.ColorName) : "-";

    static string GemText(ITEM_INFO gem) =>
        GExcelTableMgr.ItemTable.TryGetData(gem.item_id) is { } row ? $"{ConstItem.GetItemColorName(row)} Lv.{gem.equipment_level}" : "-";

    /// <summary>The gem itself, or the gem in the socket that differs between the two states.</summary>
    static ITEM_INFO GemOf(ITEM_INFO item, ITEM_INFO other, out ITEM_SOCKET_INFO socket)
    {
        // Loose gems have no sockets and are returned as they are, with socket null. Otherwise the
        // socket is taken whose partner with the same index holds another gem or level: if socket
        // 1 went from level 2 to 3, the new state gives 3 and the old one 2. Sockets missing on
        // the other side are passed over, and without a difference the first one is used.
        socket = null;
        if (item.socket_info_list.Count == 0)
            return item;
        socket =
            item.socket_info_list.Find(one =>
                other.socket_info_list.Find(two => two.index == one.index) is { } same
                && (same.item_id, same.item_level) != (one.item_id, one.item_level)
            ) ?? item.socket_info_list[0];
        // A stand-alone item with only the ID and the level filled in; the level goes into
        // equipment_level, where GemText and the stat lines read it. It has no serial number to
        // look up in the bag.
        return new ITEM_INFO { item_id = socket.item_id, equipment_level = socket.item_level };
    }

    // ---- Trying again

    void ShowRetry()
    {
        var work = SmithWork.Last;
        // The last work must be of the kind shown here, or the button would repeat something else.
        // Its readiness and price are tested at this moment, after the first try has used up its
        // materials.
        var offers = work != null && work.Kind == _kind && work.Repeats && work.IsReady && work.CanPay;
        btn_retry.Owner.SetActive(offers);
        materials.SetActive(offers);
        btn_close.Transform.LocalPosition = new(offers ? BesideRetry : 0, btn_close.Transform.LocalPosition.Y, 0);
        txt_chance.Text =
            offers && work.ChanceText.Length > 0
                ? $"{GetLanguageText("UI_Blacksmith_Common_SuccessChance")} {work.ChanceText}"
                    + (work.RiskText.Length > 0 ? $"\n{BBC_COLOR_LIGHTRED}{work.RiskText}[-]" : "")
                : "";
        if (!offers)
            return;
        // Undoes the lock that OnClick_Retry sets.
        btn_retry.Interactable = true;
        txt_retry.Text = work.RepeatText;
        price.SetData(new(work.Price.Currency, (int)work.Price.Cost));
        GUtil.FillRows(
            materials,
            work.Materials,
            (row, need) =>
            {
                row.Get<ItemSlotEquip>().SetItemID(need.Item, 1);
                row.Get<ItemSlotEquip>().SetItemCountText($"{work.Owned(need.Item)}/{need.Needed}");
            }
        );
    }

    [Callable]
    public void OnClick_Retry()
    {
        if (!btn_retry.Interactable || SmithWork.Last is not { } work)
            return;
        // One click is one try; the next result enables the button again.
        btn_retry.Interactable = false;
        work.Repeat();
    }
}
