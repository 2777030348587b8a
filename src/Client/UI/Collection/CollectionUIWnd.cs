/*
 * Draws the collection window from three pieces of shared state: the current tab, the chosen item
 * and the item list. Choose sets the tab and its controller; WndRefresh then rebuilds the list,
 * settles the choice and draws board, groups, list, slots and buttons, in an order that matters
 * because later steps read what earlier ones switched on or off. Whether an item is being leveled
 * up or combined is read from the active state of the two panels, and it decides where SelectItem
 * sends a tapped item. While the window is enabled, CountDown runs every second to keep remaining
 * times current.
 */
namespace Vandor.Client;

/// <summary>Window of the collection: wings, costumes, mounts, pets, transformations and the sets they form. Each has a tab; all tabs share
/// one item list.</summary>
public sealed partial class CollectionUIWnd : BaseUIWndSingletonDestroyOnLoad<CollectionUIWnd>
{
    /// <summary>The tabs in their order; the first five have the same numbers as eCollectionType.</summary>
    public enum CategoryType
    {
        /// <summary>
        /// Takes 0, so a category is one more than its place in the tab row and in controllers:
        /// Wing is 1 at place 0, Set is 6 at place 5.
        /// </summary>
        None,
        Wing,
        Costume,
        Mount,
        Pet,
        Changeform,
        Set,
        Max,
    }

    /// <summary>
    /// Slots must not exceed the children of the slots grid. The other two are heights: the list
    /// gets AreaHeight less the strips, and a strip above it takes StripOfSlots.
    /// </summary>
    const int Slots = 5,
        StripOfSlots = 82,
        AreaHeight = 570;
    /// <summary>
    /// Local Y of the list area when the strips above and below it are equally high; FitList shifts
    /// it from here.
    /// </summary>
    const float AreaMiddle = -23;

    public TabRow tabs;
    /// <summary>
    /// Must be in the order of the tabs, including one for Set, because Choose picks by category
    /// number minus one.
    /// </summary>
    public BaseCollectionTabController[] controllers = [];
    public Collection_LevelUpUI _levelUpUI;
    public Collection_CompoundUI _compoundUI;
    public SceneObject inventory,
        strip_general,
        strip_costume,
        strip_bottom,
        group_general,
        group_level_up,
        group_costume,
        group_changeform,
        empty;
    public Grid slots;
    public SceneObject area;
    public UIScrollViewRecycle list;
    public Label txt_count,
        txt_none,
        txt_empty,
        txt_empty_button,
        txt_bound,
        txt_unbelong;
    public Toggle btn_level,
        btn_quality;
    public Button btn_filter,
        btn_lock,
        btn_unbelong,
        btn_equip,
        btn_compound,
        btn_level_up,
        btn_remove,
        btn_compound_changeform,
        btn_level_up_changeform,
        btn_remove_changeform,
        btn_compound_costume,
        btn_remove_costume;

    /// <summary>
    /// The tab shown at the first opening. It outlives OnDisabled, so a reopened window returns to
    /// the tab last used.
    /// </summary>
    CategoryType mCurCollectionType = CategoryType.Mount;
    BaseCollectionTabController mCurTabController;
    ITEM_INFO mSelectItemInfo;
    /// <summary>
    /// Refilled in place by WndRefresh and handed out through _itemList as the same object, so a
    /// caller that holds it sees it change.
    /// </summary>
    readonly List<ITEM_INFO> mItemList = [];
    bool mFilter_Level = true,
        mFilter_Quality = true,
        mIsScrollItemUpdate,
        _marks;
    /// <summary>
    /// 0 shows all transformations; 1 to 3 select one kind, in the order of the labels in
    /// ShowFilters.
    /// </summary>
    int mFilter_ChangeformType;
    /// <summary>
    /// Height that FitList last applied, kept so that an unchanged layout leaves the scroll
    /// position alone.
    /// </summary>
    float _listHeight;

    public CategoryType _currentCategoryType => mCurCollectionType;
    public BaseCollectionTabController _currenctTabController => mCurTabController;
    public List<ITEM_INFO> _itemList => mItemList;
    public bool _filter_level => mFilter_Level;
    public bool _filter_quality => mFilter_Quality;
    public int _filter_ChangeformType => mFilter_ChangeformType;

    /// <summary>
    /// The plain cast works only while Wing to Changeform keep the same numbers in both enums.
    /// None, Set and Max become eCollectionType.None.
    /// </summary>
    public static eCollectionType CategoryToCollectionType(CategoryType type) =>
        type is > CategoryType.None and < CategoryType.Set ? (eCollectionType)type : eCollectionType.None;

    /// <summary>
    /// Set has no item type of its own, so callers get None for it.
    /// </summary>
    public static eItemType CategoryToItemType(CategoryType type) =>
        type switch
        {
            CategoryType.Wing => eItemType.Wing,
            CategoryType.Costume => eItemType.Costume,
            CategoryType.Mount => eItemType.Mount,
            CategoryType.Pet => eItemType.Pet,
            CategoryType.Changeform => eItemType.Changeform,
            _ => eItemType.None,
        };

    /// <summary>Costumes and sets have pages of their own instead of a board.</summary>
    bool HasBoard => mCurCollectionType is not (CategoryType.Costume or CategoryType.Set);
    bool HasSlots => mCurCollectionType is CategoryType.Mount or CategoryType.Pet;
    bool IsFeeding => _levelUpUI.Owner.Active;
    bool IsCombining => _compoundUI.Owner.Active;

    // ---- Opening and closing

    protected override void AwakeSelf()
    {
        // Tabs count from 0 and categories from 1, so tab 2 opens Mount, which is 3.
        tabs.Chose = tab => ShowCollectionUIWnd((CategoryType)(tab + 1));
        for (var i = 0; i < Slots; i++)
        {
            // The copy is needed because the closures would otherwise share i, and each button
            // would report its value after the loop, 5.
            var slot = i;
            slots.Transform.GetChild(i).Owner.Get<Button>().Tapped.Add(() => OnClick_Slot(slot));
        }
    }

    /// <summary>
    /// The panels are closed first, so that WndRefresh sees neither leveling up nor combining and
    /// can choose an item. Choose must run before WndRefresh because it sets mCurTabController,
    /// which the refresh uses without a check.
    /// </summary>
    protected override void OnEnabled()
    {
        HidePanels();
        Choose(mCurCollectionType);
        WndRefresh(true);
        Repeat(CountDown, 1, 1);
    }

    /// <summary>
    /// Dropping the choice makes the next opening start with the first item of the list. CountDown
    /// has to be cancelled here because OnEnabled starts it anew each time.
    /// </summary>
    protected override void OnDisabled()
    {
        mSelectItemInfo = null;
        HidePanels();
        Cancel(CountDown);
        UIModelObjRenderTextureMgr.Show_UIModelObjRenderTexture_False();
    }

    protected override void OnUpdate()
    {
        // Several calls of UpdateScrollItems before an update lead to one redraw of the rows. The
        // flag is cleared before the redraw, so a request made during it is kept for the next
        // update.
        if (!mIsScrollItemUpdate)
            return;
        mIsScrollItemUpdate = false;
        list.UpdateScrollView();
    }

    /// <summary>Refreshes the remaining time of items that expire.</summary>
    void CountDown()
    {
        ShowDurationText();
        // Without an expiring item in the list, nothing else changes with time, and the redraw of
        // rows, slots and buttons is saved. Buttons are included because an item that runs out
        // while shown changes what they allow.
        if (!mItemList.Exists(static item => item.expiry_time > 0))
            return;
        UpdateScrollItems();
        ShowSlots();
        ShowButtons();
    }

    void HidePanels()
    {
        _levelUpUI.Owner.SetActive(false);
        _compoundUI.Owner.SetActive(false);
    }

    public void ShowCollectionUIWnd(CategoryType tabType)
    {
        // Compared before Choose overwrites mCurCollectionType. Asking for the current tab while
        // an item is chosen keeps that item, the scroll position and an open panel; all other
        // cases start afresh.
        var isOther = tabType != mCurCollectionType;
        var reposition = isOther || mSelectItemInfo == null;
        if (reposition)
            HidePanels();
        // WndRefresh drops only items the player no longer has, so an owned item of the previous
        // tab would stay chosen without this.
        if (isOther)
            mSelectItemInfo = null;
        Choose(tabType);
        WndRefresh(reposition);
    }

    /// <summary>
    /// Accepts Wing to Set; None would give index -1. The new controller is only selected here, not
    /// switched on, because ShowMode decides that once the list is known.
    /// </summary>
    void Choose(CategoryType type)
    {
        mCurCollectionType = type;
        tabs.Mark((int)type - 1);
        for (var i = 0; i < controllers.Length; i++)
        {
            controllers[i].InitProperty();
            if (i != (int)type - 1)
                controllers[i].SetActive(false);
        }
        mCurTabController = controllers[(int)type - 1];
    }

    // ---- Display

    public override void WndRefresh() => WndRefresh(false);

    /// <summary>
    /// Full redraw, with isReposition also returning the list to its start. An inactive window
    /// skips it and loses nothing, since OnEnabled refreshes everything.
    /// </summary>
    public void WndRefresh(bool isReposition)
    {
        if (!Owner.ActiveInHierarchy)
            return;
        mItemList.Clear();
        if (mCurCollectionType != CategoryType.Set)
            mItemList.AddRange(mCurTabController.GetItemList(true));
        // An item that was used up or removed must not stay chosen. This comes before the next
        // step, which can then choose the first item of the list in its place.
        if (mSelectItemInfo != null && !ConstItem.IsHaveItem(mSelectItemInfo.serial_number))
            mSelectItemInfo = null;
        // Not done while a panel is open, because SelectItem would then put the first item into
        // that panel unasked. Costumes and sets have no board to fill, so nothing is chosen for
        // them either.
        if (mSelectItemInfo == null && mItemList.Count > 0 && !IsFeeding && !IsCombining && HasBoard)
            SelectItem(mItemList[0]);
        ShowMode();
        ShowGroups();
        // ShowMode may only now have switched the controller on, so it is given the item again for
        // its board.
        if (HasBoard && mSelectItemInfo != null && !IsFeeding && !IsCombining)
            mCurTabController.SelectItem(mSelectItemInfo);
        // Needs the strips as ShowGroups left them, and must come before the rows are shown in the
        // new height.
        FitList(isReposition);
        list.Show(mItemList, ShowRow);
        if (isReposition)
            list.ResetPosition();
        ShowSlots();
        // The text for an empty list serves leveling up and the costume page. Tabs with a board
        // show the page from ShowMode instead.
        txt_none.Owner.SetActive(mItemList.Count == 0 && (IsFeeding || mCurCollectionType == CategoryType.Costume && !IsCombining));
        txt_none.Text = GetLanguageText(IsFeeding ? "UI_Collection_NoFood" : "UI_Collection_Inventory_Empty_Costume");
        // The first number counts the list as shown, the second the items of the tab's type in the
        // collection container, so the two can differ.
        txt_count.Text = StringFormatKey(
            "UI_Collection_Count",
            mItemList.Count,
            ConstItem
                .GetInventoryItemList(ITEM_CONTAINER_CATEGORY.COLLECTIONITEM)
                .Count(item => ConstItem.GetItemData(item)?.ItemType == (int)CategoryToItemType(mCurCollectionType))
        );
        ShowButtons();
        if (IsFeeding)
            _levelUpUI.ShowPrice();
        if (mCurTabController.Owner.Active)
            mCurTabController.Board_Refresh();
    }

    void ShowMode()
    {
        // An open panel suppresses the empty page: having nothing left to feed or combine must not
        // cover the panel.
        var isEmpty = mItemList.Count == 0 && HasBoard && !IsFeeding && !IsCombining;
        mCurTabController.SetActive(!IsFeeding && !IsCombining && !isEmpty);
        empty.SetActive(isEmpty);
        if (!isEmpty)
            return;
        // A transformation filter that matches nothing gets its own text, as the player may well
        // own others. Otherwise the enum name is part of the text key, as in
        // UI_Collection_Inventory_Empty_Mount, so renaming a member changes the key.
        txt_empty.Text = GetLanguageText(
            mCurCollectionType == CategoryType.Changeform && mFilter_ChangeformType > 0
                ? "UI_Changeform_None"
                : "UI_Collection_Inventory_Empty_" + mCurCollectionType
        );
        txt_empty_button.Text = GetLanguageText(
            mCurCollectionType == CategoryType.Wing ? "UI_Collection_GotoMageTower_Button" : "UI_Collection_GotoShop_Button"
        );
    }

    void ShowGroups()
    {
        // A busy window hides the slots and the usual button groups, leaving the list as the
        // source of items for the panel. Only the set page has no list at all.
        var (isBusy, isCostume) = (IsFeeding || IsCombining, mCurCollectionType == CategoryType.Costume);
        inventory.SetActive(mCurCollectionType != CategoryType.Set);
        strip_general.SetActive(HasSlots && !isBusy);
        strip_costume.SetActive(isCostume);
        group_general.SetActive(!isBusy && (HasSlots || mCurCollectionType == CategoryType.Wing));
        group_level_up.SetActive(IsFeeding);
        group_costume.SetActive(isCostume && !IsCombining);
        group_changeform.SetActive(!isBusy && mCurCollectionType == CategoryType.Changeform);
        btn_filter.Owner.SetActive(mCurCollectionType == CategoryType.Changeform);
        btn_level.Owner.SetActive(!isCostume);
        ShowDurationText();
    }

    /// <summary>Fits the list between the strips above and below it.</summary>
    void FitList(bool isReposition)
    {
        // With the slot strip shown and a bottom strip of 60, height is 570 - 82 - 60 = 428, and
        // the area's Y becomes -23 + (60 - 82) * 0.5 = -34, the middle of the space left.
        float top = strip_general.Active || strip_costume.Active ? StripOfSlots : 0,
            bottom = strip_bottom.Get<Widget>().Height,
            height = AreaHeight - top - bottom;
        // Refitting resets the scroll position, so it is skipped when the height is unchanged and
        // no reposition was asked for. A changed height resets the position even without one.
        if (!inventory.Active || height == _listHeight && !isReposition)
            return;
        _listHeight = height;
        list.ResetPosition();
        area.Transform.LocalPosition = area.Transform.LocalPosition with { Y = AreaMiddle + (bottom - top) * 0.5f };
        list.Panel.ClipArea = new(0, 0, list.Panel.ClipArea.Z, height);
        if (list.backgroundTouchArea != null)
            list.backgroundTouchArea.Height = (int)height;
        list.InitializeScrollView(null, null);
    }

    /// <summary>
    /// Draws one row; the list calls it for the items it shows. The highlight compares references,
    /// and with a panel open it also marks the items lying in that panel.
    /// </summary>
    void ShowRow(SceneObject row, ITEM_INFO item)
    {
        var slot = row.Get<CollectionItemSlot>();
        slot.SetItemInfo(item, true, true);
        slot.SetSelect(
            item == mSelectItemInfo || IsFeeding && _levelUpUI.IsRegistedItem(item) || IsCombining && _compoundUI.IsRegistedItem(item)
        );
        var isCostume = mCurCollectionType == CategoryType.Costume;
        // Slot 0 is asked about first because its item gets the second flag as well, just as
        // ShowSlots gives it to cell 0. Costumes go without that flag.
        if (ConstCollection.IsRegistedCollectionItem(item, 0))
            slot.SetEquipped(true, !isCostume);
        else
            slot.SetEquipped(ConstCollection.IsRegistedCollectionItem(item, -1), false);
    }

    void ShowSlots()
    {
        if (!strip_general.Active)
            return;
        var type = CategoryToItemType(mCurCollectionType);
        // With 3 open slots, slots 0 to 2 show their item or stay empty, while 3 and 4 show the
        // plus sign and are not looked up.
        var open = ConstCollection.GetCollectionItemSlotSize(ConstCollection.ItemTypeToSymboliclinkCategory(type));
        for (var i = 0; i < Slots; i++)
        {
            var item = i < open ? ConstCollection.GetRegistedCollectionItem(type, i) : null;
            GUtilCore.SetActive(SlotAt(i), "plus", i >= open);
            var cell = CellAt(i);
            // After a double click that removed an item, the second click must not put it back.
            if (cell.Owner.Active != (item != null))
                SlotAt(i).Get<TouchArea>().ShowAnew();
            cell.Owner.SetActive(item != null);
            if (item == null)
                continue;
            cell.SetItemInfo(item, true, true);
            cell.SetEquipped(true, i == 0);
        }
    }

    SceneObject SlotAt(int slot) => slots.Transform.GetChild(slot).Owner;

    CollectionItemSlot CellAt(int slot) => GUtilCore.GetChild<CollectionItemSlot>(SlotAt(slot), "cell");

    /// <summary>
    /// Reads the plus sign that ShowSlots drew, so the answer is as recent as the last call of it.
    /// ItemIn likewise reads the drawn cell.
    /// </summary>
    bool IsShut(int slot) => strip_general.Active && GUtilCore.IsActive(SlotAt(slot), "plus");

    ITEM_INFO ItemIn(int slot) => strip_general.Active && CellAt(slot).Owner.Active ? CellAt(slot)._itemInfo : null;

    bool IsFree(int slot) => !IsShut(slot) && ItemIn(slot) == null;

    /// <summary>
    /// Sets which buttons show and which can be used. A disabled button carries the reason; null
    /// stands for no objection, and the first reason found wins, so the order of the checks decides
    /// what the player reads.
    /// </summary>
    void ShowButtons()
    {
        var item = mSelectItemInfo;
        var (isSome, isAny) = (item != null, mItemList.Count > 0);
        var row = ConstItem.GetItemData(item);
        var collection = isSome ? GExcelTableMgr.ItemCollectionTable.TryGetData(item.item_id) : null;
        var isCostume = mCurCollectionType == CategoryType.Costume;
        var (isUsed, isLocked, runsOut) = (
            isSome && ConstCollection.IsRegistedCollectionItem(item, -1),
            item is { locked: true },
            item is { expiry_time: > 0 }
        );
        // Costumes have no level to reach and count as grown once chosen. Others must reach
        // MaxLevel: with a maximum of 10, level 9 blocks combining and level 10 blocks leveling
        // up.
        var isGrown = isCostume ? isSome : collection != null && item.equipment_level >= collection.MaxLevel;
        var isFood = !isCostume && collection is { IsGrowMaterial: > 0 };
        var none = isSome && isAny ? null : "UI_Why_ChooseFirst";
        // Already a text, not a key like the other reasons, which is why the remove buttons go
        // through Set and not Say.
        var kept = isSome ? Reasons.Kept(item) : GetLanguageText(none);
        // Shown only for items that run out, while the combine buttons below show only for those
        // that don't, so the two kinds never appear together.
        foreach (var button in (ReadOnlySpan<Button>)[btn_remove, btn_remove_changeform, btn_remove_costume])
            Set(button, runsOut, "btn_light_pink", kept);
        var food = none ?? (isFood ? "UI_Collection_GrowMaterial_Equip_Hint" : null);
        var single =
            food
            ?? (
                !isGrown ? "UI_Collection_NotGrown"
                : ConstCollection.IsCompoundableCollectionItem(item) ? null
                : ConstCollection.IsCollectionInDispatchMission(item) ? "UI_Why_Away"
                : "UI_Why_NeverCombined"
            );
        Say(btn_compound, !runsOut, "btn_light_gray", single);
        Say(btn_compound_changeform, !runsOut, "btn_light_blue", single);
        Say(btn_compound_costume, !runsOut, "btn_light_gray", single);
        // Expiry is checked before absence, so an expired item that is also away is reported as
        // expired.
        var over =
            ConstItem.isExpiryItem(item) ? "UI_DurationItem_Expired"
            : isSome && ConstCollection.IsCollectionInDispatchMission(item) ? "UI_Why_Away"
            : null;
        foreach (var button in (ReadOnlySpan<Button>)[btn_level_up, btn_level_up_changeform])
            Say(button, true, "btn_light_gray", food ?? (isGrown ? "UI_Collection_Grown" : over));
        Say(btn_lock, HasBoard && none == null && !IsFeeding && !IsCombining, "btn_light_pink");
        GUtil.SetUIButtonLabel(btn_lock, GetLanguageText(isLocked ? "UI_ItemLock_Unlock" : "UI_ItemLock_Lock"));
        GUtil.SetUISprite(btn_lock.Owner, "spr_icon", isLocked ? "03_icon_unlock" : "03_icon_lock");
        // Fitness is checked only for putting an item on; one in use can be taken off even if it
        // no longer fits. The remaining reasons apply to both directions.
        Set(
            btn_equip,
            true,
            isUsed ? "btn_light_gray" : "btn_light_blue",
            (row == null || isUsed ? null : ConstItem.WhyUnfit(row)) ?? ((food ?? over) is { } key ? GetLanguageText(key) : null)
        );
        GUtil.SetUIButtonLabel(
            btn_equip,
            GetLanguageText(isUsed ? "UI_Inventory_ItemInfo_Equipment_UnEquip" : "UI_Inventory_ItemInfo_Equipment_Equip")
        );
        ShowFilters();

        static void Say(Button button, bool isShown, string sprite, string key = null) =>
            Set(button, isShown, sprite, key == null ? null : GetLanguageText(key));

        // A reason overrides the given sprite with the gray one, and passing null to WhyNot goes
        // with an enabled button.
        static void Set(Button button, bool isShown, string sprite, string why)
        {
            button.Owner.SetActive(isShown);
            GUtil.SetUIButtonEnable(button, why == null, why == null ? sprite : "btn_light_darkgray");
            WhyNot.Set(button, why);
        }
    }

    void ShowFilters()
    {
        // True only while the toggles are written here, so that a change caused by this code can
        // be told from one made by the player.
        _marks = true;
        (btn_level.Value, btn_quality.Value) = (mFilter_Level, mFilter_Quality);
        _marks = false;
        GUtil.SetUISprite(btn_level.Owner, "arrow", mFilter_Level ? "17_btn_list_down" : "17_btn_list_up");
        GUtil.SetUISprite(btn_quality.Owner, "arrow", mFilter_Quality ? "17_btn_list_down" : "17_btn_list_up");
        btn_filter.NormalSprite = mFilter_ChangeformType == 0 ? "btn_light_gray" : "btn_light_orange";
        GUtil.SetUIButtonLabel(
            btn_filter,
            GetLanguageText(
                mFilter_ChangeformType switch
                {
                    1 => "Word_Changeform_Improving_Hero",
                    2 => "Word_Changeform_Improving_Monster",
                    3 => "Word_Changeform_Improving_NPC",
                    _ => "Word_Changeform_Improving_All",
                }
            )
        );
    }

    /// <summary>Shows whether the chosen item is bound, or how long it lasts.</summary>
    void ShowDurationText()
    {
        var item = mSelectItemInfo;
        var isShown = item != null && HasBoard && !IsFeeding && !IsCombining;
        // The button and the label exclude each other: a remaining time shows the button with that
        // time, even on a bound item, and the label needs expiry_time below 1.
        btn_unbelong.Owner.SetActive(isShown && (item.expiry_time > 0 || item.belong == BELONG_TYPE.BELONG_GENERAL));
        txt_bound.Owner.SetActive(isShown && item.expiry_time < 1 && item.belong == BELONG_TYPE.BELONG_PERMANENT);
        txt_bound.Text = GetLanguageText("UI_CommonText_UnbelongItemForever");
        txt_unbelong.Text =
            isShown && item.expiry_time > 0
                ? ConstItem.GetDurationString_RemainedDuration(item)
                : GetLanguageText("UIMinorCategory_Blacksmith_Unbind");
    }

    // ---- Choosing items

    /// <summary>Chooses an item; while the panel for leveling up or combining is open, the item goes there.</summary>
    public void SelectItem(ITEM_INFO item)
    {
        if (item == null)
            return;
        if (IsFeeding)
        {
            // The panel may turn the item down, so the choice is copied back from what it holds.
            // When combining, that is the main item, even if the tap filled the second place.
            _levelUpUI.SelectItem(item);
            mSelectItemInfo = _levelUpUI._itemInfo;
        }
        else if (IsCombining)
        {
            _compoundUI.SelectItem(item);
            mSelectItemInfo = _compoundUI._itemInfoMain;
        }
        else
        {
            // Choosing the same item again, as a refresh may do, leaves a running effect alone.
            if (item != mSelectItemInfo)
                _levelUpUI.RemoveMaxLevelEffect();
            mSelectItemInfo = item;
            mCurTabController.SelectItem(item);
            ShowDurationText();
        }
        UpdateScrollItems();
        ShowButtons();
    }

    public void SelectItemByIndex(int index)
    {
        if (index >= 0 && index < mItemList.Count)
            SelectItem(mItemList[index]);
    }

    /// <summary>
    /// Only clears the field; the caller has to refresh the window for it to show.
    /// </summary>
    public void ResetSelectedItem() => mSelectItemInfo = null;

    public void UpdateScrollItems() => mIsScrollItemUpdate = true;

    public void PlayUnlockSlotEffect(SYMBOLICLINK_CATEGORY category, int slot_size)
    {
        // slot_size is the number of slots after the unlocking, so 3 plays the effect on index 2.
        // Another category is ignored, because the slots on screen belong to the current tab.
        if (
            slot_size is < 1 or > Slots
            || category != ConstCollection.ItemTypeToSymboliclinkCategory(CategoryToItemType(mCurCollectionType))
        )
            return;
        UIEffects.Play("UI_Item_SlotUpgrade_Light", SlotAt(slot_size - 1), Vector3.Zero, Get<Panel>());
        UIEffects.Play("UI_Item_Upgrade_Select", SlotAt(slot_size - 1), Vector3.Zero, Get<Panel>(), 0.5f);
    }
}
