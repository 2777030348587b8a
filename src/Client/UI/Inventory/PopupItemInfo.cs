/*
 * Shows one item's details and decides which parts of the window are visible for it. SetItemInfo
 * and SetItemInfo_Storage both go through Take, which opens the popup, stores the item in the
 * fields and fills the texts; each then arranges its own buttons and amount field. ShowMarketBtn
 * works on a popup that is already filled, because it reads the stored item and only swaps the
 * price and the bottom buttons. PopupRefresh later renews what can change while the popup is open.
 * The subclass for the equipped item reuses Take with its own place and size.
 */
namespace Vandor.Client;

/// <summary>Popup about an item: its details and the buttons for everything that can be done with it.</summary>
public partial class PopupItemInfo : BasePopup
{
    const int WIDTH_BG_EQUIPMENT = 714,
        WIDTH_BG_ETC = 555,
        BottomY = -294,
        BottomStep = 170,
        CornerMargin = 28;

    public Sprite spr_wnd_01,
        spr_wnd_02;
    public SceneObject TOP,
        CENTER,
        BTN,
        RIGHT_BTN,
        unit_price;

    /// <summary>Null in the popup about the equipped item, which closes together with this one.</summary>
    public SceneObject btn_close;

    Label mTxtItemName,
        mTxtItemRankLevel,
        mTxtItemDamage,
        mTxtBattlePower,
        mTxtRepair,
        mTxtBelong;
    protected InvenItemSlot mInvenItemSlot;
    ItemInfo_StatList mItemInfo_StatList;
    /// <summary>
    /// Indexed by eBtnType. CreateUI fills it from Equip up to, but not including, End.
    /// </summary>
    readonly Button[] mBtnType = new Button[(int)eBtnType.End];
    UIMultipleIntInput m_AmountController;

    protected long mSN;
    protected bool mIsMyItem = true;
    /// <summary>
    /// Set by ShowMarketBtn and cleared by Take, so every opening starts outside the market. While
    /// it is true, the price is looked up and PopupRefresh leaves the bottom buttons alone.
    /// </summary>
    bool _isForMarket;
    protected TData_Item mItemData;
    protected ITEM_INFO mItemInfo;

    /// <summary>Equipment with which the item's set is compared: that of the hero who owns the item. Null for an item in my bag.</summary>
    public List<ITEM_INFO> Worn { get; set; }

    public long _sn => mSN;
    public ITEM_INFO _itemInfo => mItemInfo;

    protected void CreateUI()
    {
        // Only the first call gets past this check, so the children are looked up once.
        // ShowRightBtnList calls CreateUI too, and so doesn't depend on Take having run.
        if (isCreatedOrSet())
            return;
        T Of<T>(SceneObject part, string path)
            where T : Component => GUtilCore.GetChild<T>(part, path);
        (mTxtItemName, mTxtItemRankLevel) = (Of<Label>(TOP, "txt_item_name"), Of<Label>(TOP, "txt_rank_level"));
        (mTxtItemDamage, mTxtBattlePower) = (Of<Label>(TOP, "txt_item_damage"), Of<Label>(TOP, "txt_battle_power"));
        (mTxtRepair, mTxtBelong) = (Of<Label>(TOP, "txt_repair"), Of<Label>(TOP, "txt_belong"));
        mInvenItemSlot = Of<InvenItemSlot>(TOP, "InvenItemSlot");
        mItemInfo_StatList = Of<ItemInfo_StatList>(CENTER, "StatList");
        m_AmountController = Of<UIMultipleIntInput>(CENTER, "AmountController");
        // The child's name is built from the entry of Names at the same index, so Names has to
        // keep the order of eBtnType.
        for (var type = eBtnType.Equip; type < eBtnType.End; type++)
            mBtnType[(int)type] = Of<Button>(BTN, "btn_" + Names[(int)type]);
    }

    /// <summary>
    /// The name text contains the time the item has left, so it is written anew on a timer while
    /// the popup is enabled. The timer can fire before an item is set, which is why ShowName
    /// returns on null.
    /// </summary>
    protected override void OnEnabled() => Repeat(ShowName, 1, 1);

    protected override void OnDisabled() => Cancel(ShowName);

    // ---- Opening

    public virtual void SetItemInfo(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        // Has to come first: IsGear on the next line reads mItemData, which Take stores.
        Take(itemInfo, itemData, isMyItem);
        ShowRightBtnList(isMyItem && IsGear);
        ShowBtnText();
        SetRightBtnName();
        ShowAmountController(false);
    }

    protected void Take(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        CreateUI();
        PopupUIMgr.instance.OpenPopup(Owner);
        (mSN, mItemInfo, mItemData, mIsMyItem, _isForMarket) = (itemInfo.serial_number, itemInfo, itemData, isMyItem, false);
        // _isForMarket was cleared just above, so this hides a price left over from a market view.
        ShowItemPriceAverage();
        mInvenItemSlot.SetInvenItemSlot(itemInfo, itemData, isMyItem);
        ShowName();
        ShowRequire();
        ShowDamage();
        ShowBattlePower();
        ShowBelong();
        // Worn is read here, so a caller that wants the comparison has to set it before opening
        // the popup.
        mItemInfo_StatList.SetStatList(itemInfo, isMyItem, Worn);
    }

    /// <summary>Opens with a button to move the item between bag and storage, and a field for the amount.</summary>
    public void SetItemInfo_Storage(ITEM_INFO itemInfo, TData_Item itemData, bool isPush)
    {
        // Passed as not mine even if it is, so that PopupRefresh neither closes the popup when the
        // item isn't in the bag nor reaches RefreshBtns, which deals with the ordinary buttons.
        Take(itemInfo, itemData, false);
        ShowRightBtnList(false);
        InitBottomBtnList();
        Show(eBtnType.Storage_Push, isPush);
        Show(eBtnType.Storage_Pull, !isPush);
        RepositionBottomBtnList();
        // Both conditions are needed: a stackable item of which only one is left hides the field,
        // and Amount then gives 1.
        ShowAmountController(itemData.MaxStackAmount > 1 && itemInfo.amount > 1);
    }

    public void ShowRightBtnList(bool isShowRightBtnList)
    {
        CreateUI();
        spr_wnd_01.Width = isShowRightBtnList ? WIDTH_BG_EQUIPMENT : WIDTH_BG_ETC;
        RIGHT_BTN.SetActive(isShowRightBtnList);
        // The close button follows the right edge, so the width has to be set before. With the
        // background at X 0 it lands at 714 - 28 = 686 beside the right buttons, and at 555 - 28 =
        // 527 without them.
        if (btn_close != null)
            btn_close.Transform.LocalPosition = btn_close.Transform.LocalPosition with
            {
                X = spr_wnd_01.Transform.LocalPosition.X + spr_wnd_01.Width - CornerMargin,
            };
    }

    void ShowItemPriceAverage()
    {
        // Null outside the market, and also when the market has no price for the item; both hide
        // the price.
        var price = _isForMarket ? ConstMarket.GetMarketCurPriceInfo(mItemInfo) : null;
        GUtilCore.TrySetActive(unit_price, price != null);
        if (price != null)
            GUtil.SetUILabelText(unit_price, "txt_price", GUtilCore.NumberToCommaText(price.current_price));
    }

    /// <summary>Shows the item's average price on the market and the button to sell it there.</summary>
    public void ShowMarketBtn()
    {
        // Set before the price is shown, because ShowItemPriceAverage hides the price while this
        // is false.
        _isForMarket = true;
        ShowItemPriceAverage();
        InitBottomBtnList();
        Show(ConstItem.IsCheckItemBelong(mItemInfo) ? eBtnType.UnBelong : eBtnType.RegistMarket, true);
        RepositionBottomBtnList();
    }

    public override void PopupRefresh()
    {
        if (mItemInfo == null)
            return;
        // The item may have left the bag since the popup opened.
        if (mIsMyItem && !ConstItem.IsHaveItem(mSN))
        {
            OnClick_Close();
            return;
        }
        SetRightBtnName();
        ShowItemPriceAverage();
        ShowBattlePower();
        // Storage popups, other heroes' items and the market view stop here and keep the bottom
        // buttons they were opened with.
        if (!mIsMyItem || _isForMarket)
            return;
        ShowRequire();
        RefreshBtns();
    }

    [Callable]
    public void OnClick_Close()
    {
        CloseSelf();
        // The registered name is spelled with a small "e", unlike the class PopupItemInfo_Equiped,
        // so nameof would give a different string.
        if (PopupUIWnd.Existing("PopupItemInfo_equiped").Is(out var other))
            PopupUIMgr.instance.ClosePopup(other);
    }

    // ---- Texts

    bool IsGear => (eItemType)mItemData.ItemType is eItemType.AntiqueEquipment or eItemType.Equipment;

    public void ShowName()
    {
        if (mItemInfo == null)
            return;
        var name = ConstItem.GetPageName(mItemInfo, mItemData);
        var left = ConstItem.GetDurationString_RemainedDuration(mItemInfo);
        mTxtItemName.Text = string.IsNullOrEmpty(left) ? name : $"{name} {BBC_COLOR_RED}({left})[-]";
        // Narrower than IsGear: antique equipment shows no durability. My own item shows it even
        // at 0, another's only above 0.
        var shows = mItemData.ItemType == (int)eItemType.Equipment && (mIsMyItem || mItemInfo.durability > 0);
        mTxtRepair.Owner.SetActive(shows);
        if (shows)
            mTxtRepair.Text = ConstItem.GetDurabilityText(mItemInfo);
    }

    void ShowRequire()
    {
        var type = (eItemType)mItemData.ItemType;
        // The required level is shown for every kind of item that my hero can't use yet.
        var shows =
            type is eItemType.AntiqueEquipment or eItemType.Equipment or eItemType.Potion or eItemType.Gem
            || mIsMyItem && !ConstItem.CheckItemRequirement(mItemData);
        mTxtItemRankLevel.Owner.SetActive(shows);
        if (!shows)
            return;
        var (meets, level) = (ConstItem.CheckItemRequirement(mItemData), ConstItem.GetLevelText(mItemInfo, mItemData));
        var cannot = ConstItem.GetLevelCondition(mItemData);
        // The first match wins. My item for another class shows just that class in red, whatever
        // the level; otherwise my item shows its level, or the unmet condition. Another's gear
        // shows its level even if my hero can't use it, and another's potion or gem stays blank
        // unless a condition is unmet. The forge text is appended in every case.
        var text =
            mIsMyItem && !IsForMyClass(mItemData.RequireClassID)
                ? $"{BBC_COLOR_RED}{ConstItem.GetRequireClassToText(mItemData.RequireClassID)}[-]"
            : mIsMyItem ? (meets ? level : cannot)
            : IsGear ? level
            : meets ? ""
            : cannot;
        mTxtItemRankLevel.Text = text + ConstItem.GetForgeText(mItemInfo, mItemData);
    }

    void ShowDamage()
    {
        mTxtItemDamage.Owner.SetActive(IsGear);
        if (IsGear)
            mTxtItemDamage.Text = ConstItem.GetEquipmentStat(mItemInfo, out _, out _);
    }

    void ShowBattlePower()
    {
        mTxtBattlePower.Owner.SetActive(IsGear);
        if (IsGear)
            mTxtBattlePower.Text = ConstItem.GetBattlePowerText(mItemInfo);
    }

    void ShowBelong()
    {
        mTxtBelong.Owner.SetActive(mItemInfo.belong != BELONG_TYPE.BELONG_NONE);
        // The order matters: ItemBelongType 2 reads as bound forever before tradability is even
        // checked. With BELONG_NONE a text is still written, but its label is hidden.
        mTxtBelong.Text =
            mItemData.ItemBelongType == 2 ? GetLanguageText("UI_CommonText_UnbelongItemForever")
            : !ConstItem.IsCheckTradeAble(mItemInfo) ? GetLanguageText("UI_CommonText_ImpossibleTradeItem")
            : mItemInfo.belong == BELONG_TYPE.BELONG_PERMANENT ? GetLanguageText("UI_CommonText_UnbelongItemForever")
            : GetLanguageText("UI_CommonText_UnbelongItem");
    }

    // ---- Amount

    public void ShowAmountController(bool bEnable)
    {
        m_AmountController.Owner.SetActive(bEnable);
        if (!bEnable)
            return;
        // Limited before the cast, since a larger amount would wrap: 3,000,000,000 becomes
        // 2,147,483,647 and not a negative number.
        m_AmountController.SetMinMax(1, (int)Math.Min(int.MaxValue, mItemInfo.amount));
        m_AmountController.SetValue(1);
    }

    /// <summary>
    /// A hidden field may still hold the number of an earlier item, so it counts as 1.
    /// </summary>
    int Amount => m_AmountController.Owner.Active ? m_AmountController.value : 1;

    [Callable]
    public void OnClickAmountPlus() => m_AmountController.SetValue(m_AmountController.value + 1);

    [Callable]
    public void OnClickAmountMinus() => m_AmountController.SetValue(m_AmountController.value - 1);

    [Callable]
    public void OnClickAmountMax() => m_AmountController.SetValue(m_AmountController.max);
}

/// <summary>Popup about the equipped item, shown beside the item that could replace it.</summary>
public sealed class PopupItemInfo_Equiped : PopupItemInfo
{
    public override void SetItemInfo(ITEM_INFO itemInfo, TData_Item itemData, bool isMyItem)
    {
        Take(itemInfo, itemData, isMyItem);
        // Smaller, and as far left as the narrowest screen allows.
        Transform.LocalPosition = new(-386, 26, 0);
        OpenMotion.Play(Owner, 0.9f);
        ShowBtnText();
        ShowAmountController(false);
        // Hidden even for my own gear, for which the base class would show them.
        ShowRightBtnList(false);
    }

    /// <summary>The back key closes both popups.</summary>
    public override void Back()
    {
        // Closing goes through the other popup, whose OnClick_Close closes itself and then this
        // one. Without an active one, only this popup reacts.
        if (PopupUIWnd.Existing(nameof(PopupItemInfo)).Is(out var page) && page.Active)
            page.Get<PopupItemInfo>().OnClick_Close();
        else
            base.Back();
    }
}
