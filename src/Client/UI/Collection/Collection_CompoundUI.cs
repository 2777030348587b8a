/*
 * Collects a main and a second item, works out from the game tables what they would become, and
 * sends the request to combine them. CollectionUIWnd passes tapped items to SelectItem, and
 * Refresh then drops items no longer owned, finds the result and redraws slots, buttons and texts.
 * OnClick_Compound warns about losses where needed before Send goes out, and no second request is
 * sent until the first is refused or the panel is cleared. Window and panel depend on each other:
 * the window marks rows by IsRegistedItem, and the panel refreshes the window after each change.
 */
namespace Vandor.Client;

/// <summary>Component of the panel that combines two collection items into a better one, with a preview of the result.</summary>
public sealed class Collection_CompoundUI : Component
{
    /// <summary>
    /// Costumes of a higher quality than this bring a notice before they are combined.
    /// </summary>
    const int LastCommonQuality = (int)eItemQualityType.Epic;

    /// <summary>
    /// Indexed by CostumeEquipSlotType, which starts at 1, hence the empty first entry. The words
    /// end text keys and are not shown themselves.
    /// </summary>
    static readonly string[] Places = ["", "Weapon", "Head", "Body", "Hand", "Shoes", "Wing"];

    public CollectionItemSlot slot_main,
        slot_sub,
        slot_result;
    public Label txt_title,
        txt_hint_main,
        txt_hint_sub,
        txt_option_main,
        txt_option_sub,
        txt_desc,
        txt_result;
    public Button btn_compound,
        btn_compound_free;

    /// <summary>
    /// Both are set by Refresh from FindResult. A _result of 0 means there is nothing to make, and
    /// a _cost of 0 selects the free button.
    /// </summary>
    int _result,
        _cost;

    /// <summary>Whether a request is waiting for its answer.</summary>
    bool _isAsked;

    /// <summary>
    /// Quality of the main item, set and cleared together with it; the second item is measured
    /// against it.
    /// </summary>
    public int _mainGradeType { get; private set; }
    public ITEM_INFO _itemInfoMain { get; private set; }
    /// <summary>
    /// Set only while there is a main item, so a second item alone never occurs.
    /// </summary>
    public ITEM_INFO _itemInfoSub { get; private set; }

    static CollectionUIWnd Window => CollectionUIWnd.instance;

    protected override void OnCreated()
    {
        // The items are read at the time of the tap, not when the handler is set.
        slot_main.onClick = _ => DeselectItem(_itemInfoMain);
        slot_sub.onClick = _ => DeselectItem(_itemInfoSub);
    }

    protected override void OnEnabled() => Refresh();

    protected override void OnDisabled() => Forget();

    /// <summary>
    /// Also ends the wait for an answer, so a cleared panel can send again.
    /// </summary>
    void Forget() => (_itemInfoMain, _itemInfoSub, _mainGradeType, _isAsked) = (null, null, 0, false);

    /// <summary>Called when the server refused; the player may try again.</summary>
    public void Refuse()
    {
        _isAsked = false;
        if (Owner.ActiveInHierarchy)
            Refresh();
    }

    public bool IsRegistedItem(ITEM_INFO item) => item != null && (item == _itemInfoMain || item == _itemInfoSub);

    public void ResetItemSlots()
    {
        Forget();
        if (Owner.ActiveInHierarchy)
            Refresh();
    }

    static void Refuse(string text) => GameMsgCore.instance.Show_GameMsgBoxKey("UI_Collection_Button_Compound", text, eMsgBoxType.Ok);

    public void SelectItem(ITEM_INFO item)
    {
        if (item == null)
            return;
        // Obstacles the player can remove are answered with a message and come first; the checks
        // after them pass over the item silently.
        if (item.locked)
        {
            Collection_LevelUpUI.AskToUnlock(item);
            return;
        }
        if (ConstCollection.IsRegistedCollectionItem(item, -1))
        {
            Refuse("UI_Collection_Compound_Impossible_2");
            return;
        }
        if (ConstCollection.IsCalledCollectionItem(item))
        {
            Refuse("UI_Collection_Compound_Impossible_1");
            return;
        }
        if (IsRegistedItem(item) || item.item_id == ConstCollection.Untouchable || ConstItem.GetItemData(item) is not { } row)
            return;
        // Items other than costumes must be at their maximum level, and one without a row in the
        // collection table is passed over.
        if (
            row.ItemType != (int)eItemType.Costume
            && (
                GExcelTableMgr.ItemCollectionTable.TryGetData(row.ItemID) is not { } collection
                || item.equipment_level < collection.MaxLevel
            )
        )
            return;
        // The first item becomes the main one and fixes the quality: after one of quality 3,
        // another of quality 4 is ignored unless it is a costume. A further fitting item replaces
        // the second.
        if (_itemInfoMain == null)
            (_itemInfoMain, _mainGradeType) = (item, row.ItemQualityType);
        else if (row.ItemType == (int)eItemType.Costume || row.ItemQualityType == _mainGradeType)
            _itemInfoSub = item;
        Refresh();
        Window.WndRefresh(false);
    }

    public void DeselectItem(ITEM_INFO item)
    {
        // Taking out the main item empties both places, because the second was accepted for the
        // main one's quality. The window's choice goes too, as it mirrors the main item.
        if (item == _itemInfoMain)
        {
            Forget();
            Window.ResetSelectedItem();
        }
        else
            _itemInfoSub = null;
        Refresh();
        Window.WndRefresh(false);
        Window.UpdateScrollItems();
    }

    // ---- The result

    /// <summary>Item id and price of the result; 0 if the two items can't be combined. Two costumes don't become one of themselves.</summary>
    (int Item, int Cost) FindResult()
    {
        if (ConstItem.GetItemData(_itemInfoMain) is not { } main || ConstItem.GetItemData(_itemInfoSub) is not { } sub)
            return default;
        // Costumes are looked up by the sum of both qualities and the main item's place: 2 and 3
        // give row 5. The place of the second has no influence, and combining them is free.
        if (main.ItemType == (int)eItemType.Costume)
            return
                GExcelTableMgr.ItemCostumeTable.TryGetData(main.ItemID) is { } costume
                && GExcelTableMgr.CostumeCompoundTable.TryGetData(_mainGradeType + sub.ItemQualityType, costume.CostumeEquipSlotType)
                    is { } sewn
                && sewn.ItemID != main.ItemID
                && sewn.ItemID != sub.ItemID
                ? (sewn.ItemID, 0)
                : default;
        // Stays 0 for items that are not transformations. Only the main item's quality is needed
        // below, as SelectItem let in a second of the same one.
        var form = GExcelTableMgr.ItemChangeformTable.TryGetData(main.ItemID)?.ChangeformType ?? 0;
        return
            GExcelTableMgr.ItemCollectionCompoundTable.TryGetDataList(main.ItemType, form) is { } rows
            && rows.Find(row => row.CollectionGradeType == _mainGradeType) is { } made
            ? (made.ItemID, made.GoldCost)
            : default;
    }

    public void Refresh()
    {
        // After a successful combining the used items are gone from the inventory, and Forget then
        // clears the panel and the wait together. This must come before FindResult, which would
        // otherwise work with them.
        if (_itemInfoMain != null && !ConstItem.IsHaveItem(_itemInfoMain.serial_number))
            Forget();
        if (_itemInfoSub != null && !ConstItem.IsHaveItem(_itemInfoSub.serial_number))
            _itemInfoSub = null;
        (_result, _cost) = FindResult();
        Fill(slot_main, _itemInfoMain);
        Fill(slot_sub, _itemInfoSub);
        slot_result.Clear();
        if (_result != 0)
            slot_result.SetItemID(_result, 1);
        // Without a result the cost is 0 too, so the free button is the one that shows, disabled
        // with its reason.
        btn_compound.Owner.SetActive(_cost > 0);
        btn_compound_free.Owner.SetActive(_cost < 1);
        // Checking the second item is enough for the hint to choose two, since it can't be there
        // without the main one.
        WhyNot.Set(
            btn_compound_free,
            _result != 0 && !_isAsked,
            _isAsked ? "UI_Why_Asked"
                : _itemInfoSub == null ? "UI_Collection_ChooseTwo"
                : "UI_Collection_NothingBetter"
        );
        if (_cost > 0)
            GUtil.SetUIButtonCurrency(btn_compound, (int)eCurrencyType.Currency_Gold, _cost, changeLabelColor: true);
        WhyNot.Set(btn_compound, !_isAsked, "UI_Why_Asked");
        ShowTexts();
    }

    static void Fill(CollectionItemSlot slot, ITEM_INFO item)
    {
        if (item == null)
            slot.Clear();
        else
            slot.SetItemInfo(item, true, true);
    }

    void ShowTexts()
    {
        var type = Window._currentCategoryType;
        var isCostume = type == CollectionUIWnd.CategoryType.Costume;
        // The name of the category is part of the key, as in UI_Collection_Compound_Pet, so the
        // enum names must match the text table.
        var key = isCostume ? "UI_Costume_Compound" : "UI_Collection_Compound_" + type;
        txt_title.Text = GetLanguageText(isCostume ? key + "_Title" : key);
        txt_hint_main.Text = _itemInfoMain != null ? "" : GetLanguageText(key + (isCostume ? "_Material_Main" : "_Select"));
        txt_hint_sub.Text = _itemInfoSub != null ? "" : GetLanguageText(key + (isCostume ? "_Material_Sub" : "_Select"));
        txt_desc.Text = isCostume
            ? $"{GetLanguageText(key + "_SubTip_0")}\n{GetLanguageText(key + "_SubTip_1")}"
            : $"{GetLanguageText(key + "_Description1")}\n{GetLanguageText(key + "_Description2")}";
        txt_option_main.Text = isCostume && _itemInfoMain != null ? ConstItem.GetEquipmentOptionToString(_itemInfoMain) : "";
        txt_option_sub.Text = isCostume && _itemInfoSub != null ? ConstItem.GetEquipmentOptionToString(_itemInfoSub) : "";
        txt_result.Text = isCostume ? CostumeText() : ResultText(key, type);
    }

    string CostumeText() =>
        _itemInfoMain != null
        && GExcelTableMgr.ItemCostumeTable.TryGetData(_itemInfoMain.item_id) is { CostumeEquipSlotType: >= 1 and <= 6 } costume
            ? GetLanguageText("UI_Costume_Compound_Result_Desc_" + Places[costume.CostumeEquipSlotType])
            : "-";

    string ResultText(string key, CollectionUIWnd.CategoryType type)
    {
        if (_result == 0)
            return "-";
        var quality =
            GExcelTableMgr.ItemTable.TryGetData(_result) is { } row
            && GExcelTableMgr.ItemQualityTypeTable.TryGetData(row.ItemQualityType) is { } grade
                ? $"[{grade.ColorCode}]{GetLanguageText(grade.Name)}[-]"
                : "-";
        if (type != CollectionUIWnd.CategoryType.Changeform)
            return StringFormatKey(key + "_Result", quality);
        // A result other than 0 requires both items, so _itemInfoMain can't be null here.
        return GExcelTableMgr.ItemChangeformTable.TryGetData(_itemInfoMain.item_id) is { ChangeformType: >= 1 and <= 3 } form
            ? StringFormatKey(key + "_Result" + form.ChangeformType, quality)
            : "-";
    }

    // ---- Combining

    [Callable]
    public void OnClick_Close()
    {
        // Closed before the refresh, so that the window no longer counts as combining and brings
        // its board back.
        Owner.SetActive(false);
        Window.WndRefresh(true);
    }

    [Callable]
    public void OnClick_Compound()
    {
        if (_itemInfoMain == null || _itemInfoSub == null || _result == 0)
            return;
        // Checked before any question is asked, so the player doesn't confirm something that can't
        // be paid.
        if (!ConstUtil.CanPay(eCurrencyType.Currency_Gold, _cost))
            return;
        // Each thing the player could regret adds a line. If there are none, the request goes out
        // at once; otherwise all lines share one question, and Send runs through it.
        var notices = new List<string>();
        ITEM_INFO[] both = [_itemInfoMain, _itemInfoSub];
        if (ConstCollection.IsNeededForSets(both))
            notices.Add(GetLanguageText("UI_CollectionSet_Needed"));
        if (ConstItem.GetItemData(_itemInfoMain) is { ItemType: (int)eItemType.Costume })
        {
            if (Array.Exists(both, item => ConstItem.GetItemData(item)?.ItemQualityType > LastCommonQuality))
                notices.Add(GetLanguageText("UI_Costume_Compound_Legend_Notice"));
            if (Array.Exists(both, item => item.equipment_option_list.Count > 0))
                notices.Add(GetLanguageText("UI_Costume_Compound_MagicEnhance_Notice"));
        }
        if (notices.Count == 0)
        {
            Send();
            return;
        }
        notices.Add(GetLanguageText("UI_Costume_Compound_Question_Continue"));
        GameMsgCore.Ask(txt_title.Text, string.Join("\n", notices), Send);
    }

    void Send()
    {
        // Checked again because the panel may have been cleared, or a request sent, while the
        // question was open.
        if (_itemInfoMain == null || _itemInfoSub == null || _isAsked)
            return;
        if (_cost > 0)
            AnalysisMgr.Event_Collection_Compound((int)eCurrencyType.Currency_Gold, _cost);
        GamePacket.instance.SendReq_CompoundCollectionItem(_itemInfoMain.serial_number, _itemInfoSub.serial_number);
        // Set before Refresh, which then disables both buttons until Refuse or Forget clears it.
        _isAsked = true;
        Refresh();
    }
}
