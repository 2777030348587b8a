/*
 * Fills one reusable market row and handles its clicks. Each Set method goes through Begin, which
 * wipes the last use and sets the slot type; that type then decides which parts are shown and what
 * a click does. An offer is kept in mMarketItemInfo, from which the price, the collect button and
 * the popups are worked out. Requests to collect or cancel are sent from here, while clicks on the
 * row go to callbacks given by its owner.
 */
namespace Vandor.Client;

/// <summary>List row of the market: a kind of item with the number of offers, another player's offer, or one of my own.</summary>
public sealed class MarketScrollItem : Component
{
    public enum SLOT_TYPE
    {
        NONE,
        CATEGORY,
        CATEGORY_2,
        CATEGORY_3,
        BUY,
        REGISTER,
    }

    static readonly Vector3 DEFAULT_BTN_REMAIN_TIME_POSITION = new(0, 8, 0);

    public ItemSlotEquip cell;
    public Label txt_name,
        txt_option,
        txt_info,
        txt_amount,
        txt_tcoin,
        txt_waiting,
        txt_remain,
        txt_collect,
        txt_sold;
    public Sprite spr_gold,
        spr_tcoin;
    public SceneObject spr_select,
        spr_inactive;
    public Button btn_buy,
        btn_collect;

    /// <summary>
    /// Begin sets the callbacks to null, so the owner must assign them after the Set method, not
    /// before.
    /// </summary>
    public Action<int> _onClickCategory,
        _onClickCategory2;
    public Action _onClickCategory3;
    public Action<long> _onClickShowItemMarketInfo;

    SLOT_TYPE mCurSlotType;
    int mCategoryID,
        mItemID;
    /// <summary>
    /// For a kind of item this is the number of registered offers, for an offer the number of items
    /// in it.
    /// </summary>
    long mItemAmount;
    /// <summary>
    /// False only for a kind of item with no offers; such a row ignores clicks.
    /// </summary>
    bool mIsActiveSlot;
    MARKET_ITEM_INFO mMarketItemInfo;

    /// <summary>
    /// 0 when the row holds no offer.
    /// </summary>
    public long _MarketSerialNum => mMarketItemInfo?.market_item_id ?? 0;

    protected override void OnCreated() => GUtil.SetUIButtonOnClickEvent(cell.Get<Button>(), OnClick_ShowTooltip);

    /// <summary>
    /// A part that isn't assigned is skipped, so layouts may leave some out.
    /// </summary>
    static void Show(Component part, bool isShown)
    {
        if (part != null)
            part.Owner.SetActive(isShown);
    }

    /// <summary>Clears the row, because list rows are reused.</summary>
    public void Init() => Begin(SLOT_TYPE.NONE);

    /// <summary>
    /// Resets all that a previous use may have left. The optional parts start hidden, and each Set
    /// method shows only those it fills.
    /// </summary>
    void Begin(SLOT_TYPE type)
    {
        (mCurSlotType, mCategoryID, mItemID, mItemAmount, mMarketItemInfo, mIsActiveSlot) = (type, 0, 0, 0, null, true);
        (_onClickCategory, _onClickCategory2, _onClickCategory3, _onClickShowItemMarketInfo) = (null, null, null, null);
        cell.Clear();
        txt_name.Text = txt_info.Text = "";
        Show(btn_collect, type == SLOT_TYPE.REGISTER);
        Show(btn_buy, type == SLOT_TYPE.BUY);
        foreach (var part in (Component[])[txt_option, txt_amount, txt_tcoin, spr_tcoin, spr_gold, txt_waiting, txt_remain])
            Show(part, false);
        ShowSelected(false);
        GUtilCore.TrySetActive(spr_inactive, false);
    }

    public void ShowSelected(bool isSelected) => GUtilCore.TrySetActive(spr_select, isSelected);

    // ---- Row for a kind of item

    public void SetCategory2Info(MARKET_CATEGORY_INFO categoryInfo)
    {
        // Null leaves the row as it was. An unknown item id, checked after Begin, leaves it
        // cleared.
        if (categoryInfo == null)
            return;
        Begin(SLOT_TYPE.CATEGORY_2);
        if (GExcelTableMgr.ItemTable.TryGetData(categoryInfo.item_id) is not { } row)
            return;
        (mItemID, mItemAmount) = (categoryInfo.item_id, categoryInfo.registered_count);
        mIsActiveSlot = mItemAmount > 0;
        cell.SetItemData(row);
        cell.CloseItemTier();
        // Levels of 0 give the plain name, since a kind of item has no levels of its own.
        ShowName_ItemLevel_EnchantLevel(mItemID, 0, 0);
        txt_info.Text =
            $"{GetLanguageText("UI_Market_Total_Registered_Number")} : {GUtilCore.NumberToCommaText(mItemAmount)}{WhyUnfit(row)}";
        GUtilCore.TrySetActive(spr_inactive, !mIsActiveSlot);
    }

    // ---- Row for an offer

    public void SetItemInfo(MARKET_ITEM_INFO itemInfo) => SetOffer(itemInfo, SLOT_TYPE.BUY);

    public void SetRegistItemInfo(MARKET_ITEM_INFO itemInfo)
    {
        // Without a stored offer, the steps below would read from null.
        if (!SetOffer(itemInfo, SLOT_TYPE.REGISTER))
            return;
        var left = ConstMarket.GetMarketItemRemainTime(itemInfo.create_time);
        // Only a negative rest counts as expired; 0 is still shown as a time.
        txt_remain.Text = left < 0 ? GetLanguageText("UI_Market_SellGoodsCondition_SalesExpiration") : ChangeTimeSecToTwoString(left);
        SetBtnCollectName();
    }

    /// <summary>
    /// Returns true only when the row has been filled. A missing offer or an item id of 0 or less
    /// changes nothing, while an item without a table row leaves the row cleared.
    /// </summary>
    bool SetOffer(MARKET_ITEM_INFO offer, SLOT_TYPE type)
    {
        if (offer?.item_info is not { item_id: > 0 } item)
            return false;
        Begin(type);
        if (GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { } row)
            return false;
        (mMarketItemInfo, mItemID, mItemAmount) = (offer, item.item_id, item.amount);
        cell.SetItemInfo(item, true, false);
        if (txt_option != null && row.ItemType == (int)eItemType.Costume)
        {
            Show(txt_option, true);
            txt_option.Text = ConstItem.GetEquipmentOptionToString(item);
        }
        ShowName_ItemLevel_EnchantLevel(mItemID, item.equipment_level, item.enchant_level);
        SetItemAmount(row);
        return true;
    }

    /// <summary>
    /// Levels below 1 are left out. With enchant level 3 and equipment level 12 the text is "+3
    /// name (Lv. 12)".
    /// </summary>
    void ShowName_ItemLevel_EnchantLevel(int itemID, int eqLevel, int enchantLevel)
    {
        var name = ConstItem.GetItemColorName(GExcelTableMgr.ItemTable.TryGetData(itemID));
        if (enchantLevel >= 1)
            name = $"+{enchantLevel} {name}";
        txt_name.Text = eqLevel >= 1 ? $"{name} (Lv. {eqLevel})" : name;
    }

    /// <summary>Reason why my hero can't use the item. The level in its name only says how far it was raised.</summary>
    public static string WhyUnfit(TData_Item row) => ConstItem.WhyUnfit(row) is { } why ? $"   [ff8a7a]{why}[-]" : "";

    /// <summary>
    /// Needs mMarketItemInfo, mItemAmount and mCurSlotType to be set already. My own offers show
    /// amount and unit price and stop there; other players' offers also show coins and the reason
    /// why my hero can't use the item.
    /// </summary>
    void SetItemAmount(TData_Item row)
    {
        var price = mMarketItemInfo.unit_price;
        var each = GetLanguageText("UI_Market_Total_Registered_PerSingle");
        if (mCurSlotType == SLOT_TYPE.REGISTER)
        {
            txt_info.Text = StringFormatKey("UI_Market_SellAmount", GUtilCore.NumberToCommaText(mItemAmount));
            Show(txt_amount, true);
            txt_amount.Text = $"{each} : {GUtilCore.NumberToCommaText(price)}{GetLanguageText("UI_Market_Gold")}";
            return;
        }
        Show(spr_gold, true);
        var sum = price * mItemAmount;
        // Stackable items show the sum first: 20 pieces at 50 read as 1,000 with 50 for each in
        // brackets. Equipment shows the bare price, and other single items add a note that they
        // are single.
        txt_info.Text =
            row.MaxStackAmount >= 2
                ? $"{GUtilCore.NumberToCommaText(sum)} ({each} {GUtilCore.NumberToCommaText(price)}{GetLanguageText("UI_Market_Gold")})"
            : row.ItemType == (int)eItemType.Equipment ? GUtilCore.NumberToCommaText(price)
            : $"{GUtilCore.NumberToCommaText(price)} ({GetLanguageText("UI_Market_Total_Registered_Single")})";
        txt_info.Text += WhyUnfit(row);
        // Null means that there is no price in coins, and then both the sprite and the label stay
        // hidden.
        var coins = ConstMarket.CoinsFor(mItemID, sum);
        Show(spr_tcoin, coins != null);
        Show(txt_tcoin, coins != null);
        if (coins is { } fee)
            txt_tcoin.Text = $"[ffffff]{GUtilCore.NumberToCommaText(fee)}";
    }

    // ---- Buttons on my own offers

    void SetBtnCollectName()
    {
        var (state, sold) = (mMarketItemInfo.state, mMarketItemInfo.sold_amount);
        // Begin has already shown the button, and in this state it stays as it is.
        if (state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_NONE)
            return;
        var isReady = state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY;
        // A waiting text takes the place of the button while the offer is being made ready.
        Show(txt_waiting, isReady);
        Show(btn_collect, !isReady);
        Show(txt_remain, state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE);
        // An offer on sale or expired has its own caption only while nothing was sold. With 3
        // sold, both fall to the last case, which offers to settle the payment.
        var (caption, sprite) = state switch
        {
            MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE when sold == 0 => ("UI_Market_TradegoodBuyPopup_Cancel", "btn_light_orange"),
            MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT => ("UI_Market_Soldout", "btn_light_blue"),
            MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED when sold == 0 => ("UI_Market_RegisteredDateOver", "btn_light_red"),
            _ => ("UI_Market_SellGoodsCondition_Calculate", "btn_light_blue"),
        };
        // A sold out offer shows its count whatever the number is. The caption is then shifted by
        // 8 to share the button with the second line.
        var showsSold = sold > 0 || state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT;
        btn_collect.NormalSprite = sprite;
        txt_collect.Text = isReady ? "" : GetLanguageText(caption);
        txt_collect.Transform.LocalPosition = showsSold ? DEFAULT_BTN_REMAIN_TIME_POSITION : Vector3.Zero;
        Show(txt_sold, showsSold);
        txt_sold.Text = showsSold ? $"({StringFormatKey("UI_CommonText_Count", sold)})" : "";
    }

    [Callable]
    public void OnClick_CollectPayment()
    {
        if (mMarketItemInfo is not { } offer)
            return;
        // An offer that can't be collected can at most be cancelled, and only while on sale. In
        // other states the click does nothing.
        if (!ConstMarket.CanCollect(offer))
        {
            if (offer.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
                GameMsgCore.Ask(
                    GetLanguageText("UI_Market_RegistrationCancelPopup_Title"),
                    GetLanguageText("UI_Market_RegistrationCancelPopup_Desc"),
                    () => GamePacket.instance.SendReq_CancelMarketItem(offer.market_item_id)
                );
            return;
        }
        AnalysisMgr.Event_MarketReserveCollect(offer);
        // Nothing was sold: the item is returned without asking.
        if (offer.sold_amount == 0)
        {
            GamePacket.instance.SendReq_CollectMarketPayment([offer.market_item_id]);
            return;
        }
        // Something was sold, so the player first sees the amount and the earnings and must agree.
        AskToCollect(
            GetLanguageText("UI_Market_SellGoodsCondition_Calculate"),
            StringFormatKey(
                "UI_Market_SellItemInfo",
                GUtilCore.NumberToCommaText(offer.sold_amount),
                GUtilCore.NumberToCommaText(ConstMarket.EarnedBy(offer))
            ),
            [offer.market_item_id]
        );
    }

    /// <summary>
    /// Takes a list, so several offers can be collected with one question. The list is read only
    /// when the player answers, so don't change it while the box is open. A no sends nothing but
    /// the analysis event.
    /// </summary>
    public static void AskToCollect(string title, string text, List<long> offers) =>
        GameMsgCore.instance.Show_GameMsgBox(
            title,
            text,
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    GamePacket.instance.SendReq_CollectMarketPayment(offers);
                else
                    AnalysisMgr.Event_MarketResultCollect(false);
            }
        );

    // ---- Buttons on other players' offers

    [Callable]
    public void OnClick_Buy()
    {
        if (mMarketItemInfo != null)
            PopupMarket_Buy.Ask(mMarketItemInfo);
    }

    [Callable]
    public void OnClick()
    {
        // Empty rows and kinds without offers return before the sound and before the search
        // results are cleared.
        if (mCurSlotType == SLOT_TYPE.NONE || !mIsActiveSlot)
            return;
        switch (mCurSlotType)
        {
            case SLOT_TYPE.CATEGORY:
                _onClickCategory?.Invoke(mCategoryID);
                break;
            case SLOT_TYPE.CATEGORY_2:
                _onClickCategory2?.Invoke(mItemID);
                break;
            case SLOT_TYPE.CATEGORY_3:
                _onClickCategory3?.Invoke();
                break;
            case SLOT_TYPE.BUY:
                // Passes the offer's serial number, while rows for kinds of items pass an item id.
                _onClickShowItemMarketInfo?.Invoke(_MarketSerialNum);
                break;
        }
        // Runs after the callback, for each slot type that gets this far. The check avoids
        // reaching for a window that hasn't been created.
        if (MarketUIWnd.IsCreated())
            MarketUIWnd.instance._buyController.ClearSearchResultList();
        SoundMgr.instance.PlaySoundEffect("UI_ButtonClick");
    }

    /// <summary>Opens the popup about the item; another player's offer is compared with my hero's equipped item.</summary>
    [Callable]
    public void OnClick_ShowTooltip()
    {
        // Rows for a kind of item hold no offer, so their click is left to the cell, which knows
        // the item from SetItemData.
        if (mMarketItemInfo?.item_info is not { } item || GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { } row)
        {
            cell.OnClick();
            return;
        }
        if (mCurSlotType == SLOT_TYPE.BUY)
            GameUtil.ShowPopupItemInfo_Market(item, row, false);
        else
            GameUtil.ShowPopupItemInfo(item, row, false);
        GameUtil.ShowPopupItemInfoRightBtnList(false);
    }
}
