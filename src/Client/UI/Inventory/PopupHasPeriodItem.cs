/*
 * Lists the player's expiring items and runs the dialogs around them: extending, showing what was
 * extended, and confirming an improvement to an item that will run out. PopupHasPeriodItem takes
 * its items from the character info in PopupRefresh, while a repeating Tick updates the display
 * without rebuilding that list. Its extend buttons lead to PopupItemExtension.Ask, which prices
 * the items from ItemExtendTable and sends their serial numbers only after Yes. PopupConfirmPeriod
 * stands apart: callers hand it an action, which runs at once or after confirmation, depending on
 * the item. Both popups with a countdown start their timer when enabled and cancel it when
 * disabled.
 */
namespace Vandor.Client;

/// <summary>Popup that lists all items that expire, with the time left and buttons to extend or delete them.</summary>
public sealed class PopupHasPeriodItem : ZonePopup<PopupHasPeriodItem>
{
    public UIScrollViewRecycle list;
    public Button btn_all;
    public Label txt_none;

    /// <summary>
    /// Filled by PopupRefresh only. Tick leaves it alone, so an item that expires while the popup
    /// is open stays listed until the next refresh.
    /// </summary>
    List<ITEM_INFO> _items = [];

    public static void ShowPopup()
    {
        if (!Self.Is(out var popup))
            return;
        popup.Show();
        // The rows must be filled before the scroll position is reset, so that the reset applies
        // to the new content. PopupRefresh doesn't request a reset itself.
        popup.PopupRefresh();
        popup.list.ResetPosition();
    }

    public override void OpenFromMenu() => ShowPopup();

    protected override void OnEnabled() => Repeat(Tick, 1, 1);

    /// <summary>
    /// Must name the same method as Repeat in OnEnabled, or the timer would go on after the popup
    /// is disabled.
    /// </summary>
    protected override void OnDisabled() => Cancel(Tick);

    // Refreshes the time left; an item that expires can no longer be extended.
    void Tick()
    {
        list.UpdateScrollView();
        // Due depends on the current time, so the extend-all button can change although _items has
        // not.
        ShowAll();
    }

    public override void PopupRefresh()
    {
        // Tests only that an expiry time is set, not whether it has passed. Expired items
        // therefore stay in the list, where they can be deleted, and Due leaves them out of
        // extend-all.
        _items = GetMyCharInfo()._periodItemList.FindAll(item => item.expiry_time > 0);
        txt_none.Owner.SetActive(_items.Count == 0);
        list.Show(_items, Fill);
        ShowAll();
    }

    void ShowAll() => WhyNot.Set(btn_all, Due().Count > 0, "UI_Why_NothingExtended");

    /// <summary>Items that can be extended and haven't expired yet.</summary>
    List<ITEM_INFO> Due() => _items.FindAll(item => ConstItem.isExtendableItem(item) && !ConstItem.isExpiryItem(item));

    /// <summary>
    /// Rows are recycled, so set each text and button here even when the value is empty; otherwise
    /// a row could keep what it showed for another item.
    /// </summary>
    void Fill(SceneObject row, ITEM_INFO item)
    {
        var data = GExcelTableMgr.ItemTable.TryGetData(item.item_id);
        GUtilCore.GetChild<InvenItemSlot>(row, "cell").SetInvenItemSlot(item, data, true);
        GUtil.SetUILabelText(row, "txt_itemname", ConstItem.GetItemColorName(data));
        GUtil.SetUILabelText(
            row,
            "txt_remaintime",
            StringFormatKey("UI_DurationItem_Info_Desc_4", ConstItem.GetDurationString_RemainedDuration(item))
        );
        var extends = GUtilCore.GetChild<Button>(row, "btn_extension");
        WhyNot.Set(extends, Reasons.NotExtended(item));
        // The caption depends only on whether ItemExtendTable has a row for the item. The reason
        // set above is worked out separately, so an expired item with a row still gets the normal
        // caption.
        GUtil.SetUIButtonLabel(
            extends,
            GetLanguageText(
                GExcelTableMgr.ItemExtendTable.IsValidData(item.item_id)
                    ? "UI_DurationItem_ListPopup_ExtendButton"
                    : "UI_DurationItem_ListPopup_ExtendButton_Impossible"
            )
        );
        GUtil.SetUIButtonOnClickEvent(extends, () => PopupItemExtension.Ask([item]));
        // A registered collection item counts as worn, just like equipment.
        var (isWorn, isCalled, isAway) = (
            ConstItem.IsHaveEquipItem(item.serial_number) || ConstCollection.IsRegistedCollectionItem(item, -1),
            ConstCollection.IsCalledCollectionItem(item),
            GetMyCharInfo().IsCollectionInDispatchMission(item)
        );
        // Shows one status at most, in the order worn, called, away. An item that is both worn and
        // away reads "Equip"; one with none of the three gets an empty text.
        GUtil.SetUILabelText(
            row,
            "txt_status",
            !isWorn && !isCalled && !isAway
                ? ""
                : $"{GetLanguageText("UI_DurationItem_ListPopup_Status_Name")} : {GetLanguageText("UI_DurationItem_ListPopup_Status_" + (isWorn ? "Equip" : isCalled ? "Changeform" : "Mission"))}"
        );
        var remove = GUtilCore.GetChild<Button>(row, "btn_remove");
        WhyNot.Set(remove, Reasons.Kept(item));
        GUtil.SetUIButtonOnClickEvent(remove, () => Remove(item));
    }

    public static void Remove(ITEM_INFO item) =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_CommonText_Delete",
            "UI_DurationItem_WarningPopup_Delete_1",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                // The item is looked up again after Yes because it may have changed or gone while
                // the question was open. The request takes amount and container from the fresh
                // entry and so removes the whole stack; if the item is gone, nothing is sent.
                if (isYes && ConstItem.GetItemInfoBySN(item.serial_number) is { } held)
                    GamePacket.instance.SendReq_RemoveItem([
                        new()
                        {
                            serial_number = held.serial_number,
                            amount = held.amount,
                            item_container_category = held.item_container_category,
                        },
                    ]);
            }
        );

    [Callable]
    public void OnClick_AllExtension()
    {
        // Due is worked out anew on the click, since an item may have expired after the last Tick.
        // An empty result does nothing.
        if (Due() is { Count: > 0 } due)
            PopupItemExtension.Ask(due);
    }

    [Callable]
    public void OnClick_Close() => CloseSelf();
}

/// <summary>Popup that asks whether to extend items, with the duration and the price.</summary>
public sealed class PopupItemExtension : BasePopup
{
    public Label txt_msg;
    public SceneObject Currency;

    /// <summary>
    /// Serial numbers to send on Yes. OnClick_Yes empties it, so a second click sends nothing.
    /// </summary>
    List<long> mListSerial = [];
    /// <summary>
    /// One total per currency, set by SetData and used both for display and for the payment check.
    /// </summary>
    List<(int Currency, long Price)> _prices = [];

    public static void Ask(List<ITEM_INFO> items)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupItemExtension>(nameof(PopupItemExtension)).Is(out var popup))
            popup.SetData(items);
    }

    public void SetData(ITEM_INFO itemInfo) => SetData([itemInfo]);

    public void SetData(List<ITEM_INFO> items)
    {
        // ConvertAll keeps the order, so rows[i] belongs to items[i]; an item without a row gives
        // null.
        var rows = items.ConvertAll(item => GExcelTableMgr.ItemExtendTable.TryGetData(item.item_id));
        // One item without a row rejects the whole request. With three items of which one has no
        // row, the popup doesn't open and the stored serials and prices stay as they were.
        if (rows.Count == 0 || rows.Contains(null))
            return;
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        mListSerial = items.ConvertAll(item => item.serial_number);
        txt_msg.Text =
            items.Count > 1
                ? StringFormatKey("UI_DurationItem_ExtendPopup_All", items.Count)
                : StringFormatKey(
                    "UI_DurationItem_ExtendPopup",
                    ConstItem.GetItemColorName(ConstItem.GetItemData(items[0])),
                    $"[3DAEEE]{ConstItem.GetDurationString_GivenDurationHour(rows[0].Duration)}[-]"
                );
        // Adds up the costs by currency, as long values. Costs of 100 and 50 in currency 1 and 30
        // in currency 2 become (1, 150) and (2, 30).
        _prices = [.. rows.GroupBy(row => row.CurrencyType).Select(group => (group.Key, group.Sum(row => (long)row.ExtendCost)))];
        PopupRefresh();
    }

    /// <summary>
    /// Only draws _prices and doesn't recalculate them, so SetData must fill the list first.
    /// </summary>
    public override void PopupRefresh() =>
        GUtil.FillRows(
            Currency,
            _prices,
            static (row, sum) => row.Get<CurrencyValue_slot>().SetPrice(sum.Currency, sum.Price, isShop: true)
        );

    [Callable]
    public void OnClick_Yes()
    {
        // Takes the serials and clears the field before anything else, so that each set is sent
        // once at most.
        var serials = mListSerial;
        mListSerial = [];
        CloseSelf();
        // The count needs its own test, because TrueForAll is true for an empty list. If a single
        // currency total can't be paid, nothing is sent for any item, and the popup is already
        // closed.
        if (serials.Count == 0 || !_prices.TrueForAll(static sum => CanPay(sum.Currency, sum.Price)))
            return;
        GamePacket.instance.SendReq_Extend_Expired_Time_Item(serials);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClick_No() => CloseSelf();
}

/// <summary>Popup that lists the items that were extended.</summary>
public sealed class PopupItemExtensionResult : BasePopup
{
    public UIScrollViewRecycle list;

    public void SetPopupUI(List<ITEM_INFO> lstItemInfo)
    {
        isCreatedOrSet();
        PopupUIMgr.instance.OpenPopup(Owner);
        list.Show(
            lstItemInfo,
            static (row, item) =>
            {
                var slot = GUtilCore.GetChild<ItemSlotEquip>(row, "cell");
                // Rows are reused, so the slot is emptied before it gets the next item.
                slot.Clear();
                slot.SetItemID(item.item_id, 1);
                GUtil.SetUILabelText(row, "txt_item_name", ConstItem.GetItemColorName(ConstItem.GetItemData(item)));
                // Shows the time added according to the table, not the time the item has left.
                // Without a table row the duration counts as 0.
                GUtil.SetUILabelText(
                    row,
                    "txt_more",
                    "+"
                        + ConstItem.GetDurationString_GivenDurationHour(
                            GExcelTableMgr.ItemExtendTable.TryGetData(item.item_id)?.Duration ?? 0
                        )
                );
            }
        );
        list.ResetPosition();
    }

    [Callable]
    public void OnClick_Ok() => CloseSelf();
}

/// <summary>Popup that asks for confirmation before the player improves an item that will expire.</summary>
public sealed class PopupConfirmPeriod : BasePopup
{
    /// <summary>
    /// Step is the language key of the action's name, and Warning is the middle of the message key:
    /// "Levelup" gives "UI_DurationItem_WarningPopup_Levelup_1". A change type without an entry
    /// still opens the popup, but with empty title and message.
    /// </summary>
    static readonly Dictionary<eItemChangeType, (string Step, string Warning)> Words = new()
    {
        [eItemChangeType.Collection_LevelUp] = ("UIMinorCategory_Blacksmith_Enchant_LevelUp", "Levelup"),
        [eItemChangeType.Equip_LevelUp] = ("UIMinorCategory_Blacksmith_Enchant_LevelUp", "Levelup"),
        [eItemChangeType.Equip_Enchant] = ("UISubCategory_Blacksmith_Enchant", "Enchant"),
        [eItemChangeType.Equip_OptionChange] = ("UIMinorCategory_Blacksmith_ChangeStatus_OptionChange", "OptionChange"),
        [eItemChangeType.Equip_Repair] = ("UIMinorCategory_Blacksmith_ChangeStatus_Repair", "Repair"),
        [eItemChangeType.Equip_AddGemSlot] = ("UI_Blacksmith_Gem_AddSocket_Title", "AddGemSlot"),
        [eItemChangeType.Equip_ChangeGemSlot] = ("UI_Blacksmith_Gem_SocketColorChange_Title", "ChangeGemSlot"),
        [eItemChangeType.Equip_EquipGem] = ("UI_Blacksmith_Gem_GemInfo_AddGem", "EquipGem"),
        [eItemChangeType.Costume_Magic] = ("UIMinorCategory_Blacksmith_ChangeStatus_MagicEnhance", "MagicEnhance"),
    };

    public Label title,
        msg,
        timer;

    ITEM_INFO mTargetItem;
    /// <summary>
    /// Runs on confirmation only. Both buttons clear it, so one question can't run it twice.
    /// </summary>
    Action mCbConfirm;

    protected override void OnEnabled() => Repeat(RefreshTimerLabel, 1, 1);

    protected override void OnDisabled() => Cancel(RefreshTimerLabel);

    /// <summary>Asks only if the item expires; otherwise calls <paramref name="confirmed"/> at once.</summary>
    public static void Ask(eItemChangeType changeType, ITEM_INFO item, Action confirmed)
    {
        // A null item, an item without an expiry time and a popup that can't be obtained all lead
        // to the direct call of confirmed below.
        if (item is { expiry_time: > 0 } && PopupUIWnd.TryGetPopupUI<PopupConfirmPeriod>(nameof(PopupConfirmPeriod)).Is(out var popup))
        {
            popup.SetData(changeType, item, confirmed);
            PopupUIMgr.instance.OpenPopup(popup.Owner);
        }
        else
            confirmed();
    }

    public void SetData(eItemChangeType changeType, ITEM_INFO targetItem, Action cbOnConfirm)
    {
        isCreatedOrSet();
        (mTargetItem, mCbConfirm) = (targetItem, cbOnConfirm);
        // Cleared first because the lookup below can fail, which would leave the previous item's
        // texts on show.
        title.Text = msg.Text = "";
        if (ConstItem.GetItemData(targetItem) is { } row && Words.TryGetValue(changeType, out var words))
        {
            title.Text = StringFormatKey("UI_DurationItem_WarningPopup_Title", GetLanguageText(words.Step));
            msg.Text = StringFormatKey($"UI_DurationItem_WarningPopup_{words.Warning}_1", ConstItem.GetItemColorName(row));
        }
        // Fills the label at once instead of leaving it to the first run of the timer.
        RefreshTimerLabel();
    }

    void RefreshTimerLabel() =>
        timer.Text =
            mTargetItem == null
                ? ""
                : StringFormatKey("UI_DurationItem_Info_Desc_4", ConstItem.GetDurationString_RemainedDuration(mTargetItem));

    [Callable]
    public void OnClickConfirm()
    {
        var confirmed = mCbConfirm;
        // Cleared before the call: the action may itself call Ask and store a new callback, which
        // clearing afterwards would wipe out.
        mCbConfirm = null;
        CloseSelf();
        confirmed?.Invoke();
    }

    [Callable]
    public void OnClickCancel()
    {
        (mTargetItem, mCbConfirm) = (null, null);
        CloseSelf();
    }
}
