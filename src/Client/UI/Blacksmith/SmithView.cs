/*
 * Draws a SmithWork and turns clicks into changes of it. Draw stores the work and fills each part
 * of the view from its properties; a click then calls Choose, SetCount or Do on that work, and
 * most handlers draw again. Changed tells the owner about choices, removed pieces and the main
 * button, but not about a new count. The handlers for the count use _work directly, so Draw must
 * have been given a work before. Two slot classes join in: one asks the view to take a piece off,
 * the other passes a clicked bag item to the smithy window.
 */
namespace Vandor.Client;

/// <summary>Component that displays any smith work: the item, the result, the choices, the materials and the button. It holds no state of
/// its own.</summary>
public sealed class SmithView : Component
{
    public ItemSlotEquip piece,
        result;
    public Label txt_piece,
        txt_piece_stat,
        txt_result,
        txt_result_stat,
        txt_note,
        txt_material,
        txt_help,
        txt_count,
        txt_do;
    public SceneObject body,
        becomes,
        choices,
        materials,
        counter;
    public Button btn_do;
    public CurrencyValue_slot price;

    SmithWork _work;

    /// <summary>
    /// Started on enabling and cancelled on disabling, so a hidden view doesn't keep updating its
    /// names.
    /// </summary>
    protected override void OnEnabled() => Repeat(UpdateMaterialNames, 1, 1);

    protected override void OnDisabled() => Cancel(UpdateMaterialNames);

    /// <summary>Refreshes the remaining time in the names of items that expire.</summary>
    void UpdateMaterialNames()
    {
        // Reads the items from the cells rather than from the work, so the names match what is
        // displayed, such as the gem or the second piece. Items without an expiry time keep their
        // text.
        foreach (var (cell, name) in ((ItemSlotEquip, Label)[])[(piece, txt_piece), (result, txt_result)])
            if (cell._itemInfo is { expiry_time: > 0 } item)
                name.Text = NameOf(item);
    }

    static string NameOf(ITEM_INFO item)
    {
        var name = ConstItem.GetItemColorName(ConstItem.GetItemData(item));
        return item.expiry_time > 0 ? $"{name} [d80504]({ConstItem.GetDurationString_RemainedDuration(item)})[-]" : name;
    }

    /// <summary>Replaces the default action of a click on a choice, which only selects it.</summary>
    public Action<SmithChoice> Tapped;

    /// <summary>Called when the player has chosen something here.</summary>
    public Action Changed;

    /// <summary>Null clears the view.</summary>
    public void Draw(SmithWork work)
    {
        // Stored even when it is null or has no piece, so that a later Draw or click doesn't act
        // on the previous work.
        _work = work;
        // Without a piece only the help text remains: body and button are hidden and the rest is
        // not filled in.
        var item = work?.Piece;
        body.SetActive(item != null);
        txt_help.Owner.SetActive(item == null);
        txt_help.Text = work == null ? "" : GetLanguageText(work.Help);
        btn_do.Owner.SetActive(item != null && work is not GemBoard2);
        if (item == null)
            return;
        // Work on a gem shows that gem here instead of the piece that holds it. The null means
        // that its stats are not compared with anything.
        Show(piece, txt_piece, txt_piece_stat, (work as GemWork)?.Gem ?? item, null);
        var made = work.Result;
        // When composing, the second item is shown in the slot of the result.
        becomes.SetActive(made != null || work is TabCompose { Material: not null });
        GUtilCore.SetActive(becomes, "arrow", made != null);
        GUtilCore.SetActive(becomes, "txt_and", made == null);
        // Only a true result is compared with the piece. A second ingredient isn't an improved
        // version of the first, and an exchange gives another item, so both pass null as the state
        // before.
        if (becomes.Active)
            Show(result, txt_result, txt_result_stat, made ?? work.Material, made == null || work is EquipmentExchangeBoard ? null : item);
        txt_note.Text = work.Note;
        ShowChoices();
        ShowMaterials();
        counter.SetActive(work.Most > 1);
        txt_count.Text = $"{work.Count} / {work.Most}";
        ShowButton();
    }

    static void Show(ItemSlotEquip cell, Label name, Label stat, ITEM_INFO item, ITEM_INFO before)
    {
        cell.SetItemInfo(item, false, true);
        name.Text = NameOf(item);
        stat.Text = ConstItem.GetItemData(item) is { ItemType: (int)eItemType.Equipment or (int)eItemType.AntiqueEquipment }
            ? SmithWork.StatText(before, item)
            : "";
    }

    void ShowChoices()
    {
        var rows = _work.Choices;
        choices.SetActive(rows.Count > 0);
        // Without choices, the note gets their space and a larger font.
        txt_note.Transform.LocalPosition = new(0, rows.Count > 0 ? -142 : 0, 0);
        txt_note.Height = rows.Count > 0 ? 60 : 170;
        txt_note.FontSize = rows.Count > 0 ? 15 : 18;
        GUtil.FillRows(
            choices,
            rows,
            (row, choice) =>
            {
                GUtil.SetUILabelText(row, "txt_name", choice.Name);
                GUtil.SetUILabelText(row, "txt_value", choice.Value);
                var item = GExcelTableMgr.ItemTable.TryGetData(choice.Item);
                var colour = GExcelTableMgr.GemTypeTable.TryGetData((int)choice.Socket);
                // On a GemBoard2 the socket sprite is also shown without a colour, as a plus sign
                // for an open choice or as a closed socket.
                GUtilCore.SetActive(row, "spr_socket", colour != null || _work is GemBoard2);
                GUtilCore.SetActive(row, "spr_item", item != null);
                GUtilCore.SetActive(row, "spr_match", choice.Matches);
                // The side button has two uses that exclude each other: a choice with a socket
                // colour offers recolouring, except while recolouring is the current work, and a
                // choice without one offers the set info if its item belongs to a set for the
                // hero's class.
                var isOfSet = colour == null && ConstItem.GetSetItemData(choice.Item, GetCurrentPlayerClassId_Int()) != null;
                var side = GUtilCore.GetChild<Button>(row, "btn_side");
                side.Owner.SetActive(colour != null && _work is not SocketColouring || isOfSet);
                GUtil.SetUIButtonLabel(side, GetLanguageText(isOfSet ? "UI_Smith_SetOf" : "UI_Smith_Recolour"));
                if (colour != null)
                    GUtil.SetUISpriteAtlasSpr(row, "spr_socket", colour.SocketAtlas, colour.SocketSprite);
                else if (_work is GemBoard2)
                    GUtil.SetUISpriteAtlasSpr(row, "spr_socket", "MainUI_Atlas2", choice.IsOpen ? "04_socket_plus" : "04_socket_non");
                if (item != null)
                    GUtil.SetUISpriteAtlasSpr(row, "spr_item", item.IconAtlas, item.IconSprite);
                var button = row.Get<Button>();
                WhyNot.Set(button, choice.IsOpen, "UI_Blacksmith_Gem_Socket_Unusable");
                button.NormalSprite = choice.Id == _work.Choice ? "row_on" : "row";
                GUtil.SetUIButtonOnClickEvent(button, () => Tap(choice));
                GUtil.SetUIButtonOnClickEvent(
                    side,
                    () =>
                    {
                        // isOfSet and choice are those from the time of drawing, while _work is
                        // read at the click.
                        if (!isOfSet)
                            PopupGemSocketChange.Open(_work.Piece, choice.Id);
                        else if (PopupUIWnd.TryGetPopupUI<PopupSetItemInfo>(nameof(PopupSetItemInfo)).Is(out var set))
                            set.SetInfo(choice.Item, GetCurrentPlayerClassId_Int());
                    }
                );
            }
        );
    }

    void Tap(SmithChoice choice)
    {
        // A handler in Tapped takes over completely: the work isn't changed, nothing is redrawn
        // and Changed isn't raised here.
        if (Tapped != null)
        {
            Tapped(choice);
            return;
        }
        _work.Choose(choice.Id);
        Draw(_work);
        Changed?.Invoke();
    }

    /// <summary>Removes a clicked piece from those to be combined. Returns false for any other work.</summary>
    public bool TakeOff(ITEM_INFO item)
    {
        if (_work is not TabCompose pair)
            return false;
        // The view isn't redrawn here, so whoever listens to Changed has to call Draw for the slot
        // to become empty.
        pair.TakeOff(item);
        Changed?.Invoke();
        return true;
    }

    void ShowMaterials()
    {
        // A single material leaves enough space for its name.
        txt_material.Text = _work.Materials is [var only] ? ConstItem.GetItemColorName(ConstItem.GetItemData(only.Item)) : "";
        GUtil.FillRows(
            materials,
            _work.Materials,
            (row, need) =>
            {
                var cell = row.Get<ItemSlotEquip>();
                // A shortage colours the owned amount: 3 of 5 gives "[ff8a7a]3/5", while 5 of 5
                // has no colour tag.
                var owned = _work.Owned(need.Item);
                cell.SetItemID(need.Item, 1);
                cell.SetItemCountText($"{(owned < need.Needed ? "[ff8a7a]" : "")}{GUtilCore.NumberToCommaText(owned)}/{need.Needed}");
            }
        );
    }

    void ShowButton()
    {
        txt_do.Text = _work.Caption;
        // A work without a price hides the price, and the caption moves from 14 down to 0 to fill
        // the button.
        price.Owner.SetActive(_work.Price.Cost > 0);
        txt_do.Transform.LocalPosition = new(0, _work.Price.Cost > 0 ? 14 : 0, 0);
        price.SetPrice(_work.Price.Currency, _work.Price.Cost);
        GUtil.SetGoldButton(btn_do, _work.IsReady);
        WhyNot.Tell(btn_do, _work.WhyNot);
    }

    [Callable]
    public void OnClick_Count(int more)
    {
        _work.SetCount(_work.Count + more);
        Draw(_work);
    }

    [Callable]
    public void OnClick_Most()
    {
        // Takes MostPaid, whereas the text beside the counter shows Most, so the chosen count can
        // stay below the displayed limit.
        _work.SetCount(_work.MostPaid);
        Draw(_work);
    }

    [Callable]
    public void OnClick_Number() =>
        PopupNumberPad.Ask(
            _work.Count,
            1,
            _work.MostPaid,
            count =>
            {
                _work.SetCount((int)count);
                Draw(_work);
            }
        );

    [Callable]
    public void OnClick_Do()
    {
        // Doesn't draw the outcome; updating the view is left to the listener of Changed.
        _work?.Do();
        Changed?.Invoke();
    }
}

/// <summary>Slot for a chosen item. A click removes a piece that would be combined; any other shows its tip.</summary>
public sealed class UpgradeItemSlot : ItemSlotEquip
{
    public override void OnClick()
    {
        // The tests run from left to right, so TakeOff is only tried with an item and a view. When
        // it returns true the click is used up and the tip stays closed.
        if (mItemInfo == null || !GetInParents<SmithView>().Is(out var view) || !view.TakeOff(mItemInfo))
            base.OnClick();
    }
}

/// <summary>Slot in the smithy's item list; a click chooses the item for the current work.</summary>
public sealed class BlacksmithItemSlot : InvenItemSlot
{
    public override void OnClick()
    {
        if (BlacksmithUIWnd2.instance.Is(out var window) && mItemInfo != null)
            window.SelectScrollItem(mItemInfo);
    }
}
