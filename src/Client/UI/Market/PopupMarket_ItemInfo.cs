namespace Vandor.Client;

/// <summary>Popup for offering an item on the market, with the amount and the price of each.</summary>
public sealed class PopupMarket_ItemInfo : BasePopup
{
    public const string Asset = "PopupMarketItemInfo";

    /// <summary>Positions that leave space for the number pad beside the popup.</summary>
    const float OwnX = -254,
        PadX = 124;

    public MarketItemFacts facts;
    public Label mTxtCurrencyPriceAverage,
        mTxtCurrencyPriceLow,
        txt_high,
        mTxtRegisterPrice,
        mTxtRegisterAmount,
        mTxtPriceTotal;
    public SceneObject mSprRegisterAmountInputLock;

    ITEM_INFO mItemInfo;
    TData_Item mItemData;
    long mItemPriceLow,
        mItemPriceHigh,
        mRegisterSetPrice,
        mRegisterSetAmount,
        mRegisterTotalPrice,
        mChosenAmount;
    bool mIsPriceChosen;

    /// <summary>Ids of my offers at the time of the request; null before it is sent.</summary>
    List<long> _offersBefore;

    public ITEM_INFO _itemInfo => mItemInfo;
    public long _registerSetPrice => mRegisterSetPrice;

    static long REGISTER_PRICE_MAX => ConstDataMgr.GetDesignerConfigLongValue("MarketRequestMaxCost", 0);
    static int REGISTER_AMOUNT_MAX => (int)ConstDataMgr.GetDesignerConfigLongValue("MarketUseItemNumberMax", 0);

    protected override void OnCreated() => Redraw.With(this, eRecord.Market, AskPrice);

    void AskPrice()
    {
        if (Owner.ActiveInHierarchy && mItemData != null)
            ConstMarket.AskPrice(mItemInfo);
    }

    public static void Offer(ITEM_INFO item)
    {
        if (PopupUIWnd.TryGetPopupUI<PopupMarket_ItemInfo>(Asset).Is(out var popup))
            popup.SetPopup_RegisterInfo(item);
    }

    /// <summary>Opens for an item, with all values reset.</summary>
    public void SetPopup_RegisterInfo(ITEM_INFO registerItemInfo)
    {
        isCreatedOrSet();
        Transform.LocalPosition = new(OwnX, 0, 0);
        PopupUIMgr.instance.OpenPopup(Owner);
        facts.Clear();
        mTxtCurrencyPriceAverage.Text = txt_high.Text = "";
        _offersBefore = null;
        (mItemPriceLow, mItemPriceHigh) = (0, REGISTER_PRICE_MAX);
        (mRegisterSetPrice, mRegisterSetAmount, mRegisterTotalPrice) = (0, 0, 0);
        (mChosenAmount, mIsPriceChosen, mItemInfo, mItemData) = (0, false, registerItemInfo, null);
        if (registerItemInfo == null || GExcelTableMgr.ItemTable.TryGetData(registerItemInfo.item_id) is not { } row)
            return;
        mItemData = row;
        facts.Show(registerItemInfo, row);
        mSprRegisterAmountInputLock.SetActive(row.MaxStackAmount < 2);
        SetPopup_RegisterFirstPrice();
        GamePacket.instance.SendReq_MarketPrice(registerItemInfo.item_id, registerItemInfo.equipment_level, registerItemInfo.enchant_level);
    }

    /// <summary>Closes only when the new offer exists: the player may cancel when he is asked for the fee.</summary>
    public override bool Lasts =>
        _offersBefore == null || ConstMarket.GetManageMarketItemList().TrueForAll(offer => _offersBefore.Contains(offer.market_item_id));

    /// <summary>Called when the server has sent the average price, or the bag has changed.</summary>
    public override void PopupRefresh()
    {
        if (mItemData == null)
            return;
        if (ConstMarket.GetMarketCurPriceInfo(mItemInfo) is { } price)
            SetPopup_RegisterCurPrice(price.current_price);
        else
            RefreshRegisterTotalPrice();
    }

    public void SetPopup_RegisterFirstPrice()
    {
        mItemPriceLow = ConstMarket.CalculateFirstPrice(mItemInfo);
        mTxtCurrencyPriceLow.Text = GUtilCore.NumberToCommaText(mItemPriceLow);
        RefreshRegisterTotalPrice();
    }

    /// <summary>Proposes the average price, unless the player has entered one.</summary>
    void SetPopup_RegisterCurPrice(long curPrice)
    {
        mTxtCurrencyPriceAverage.Text = GUtilCore.NumberToCommaText(curPrice);
        // The average price leaves out gems, so the lowest price of gear with gems may be above it.
        mItemPriceHigh = Math.Min(ConstMarket.GetMarketCurPrice_HighLow(Math.Max(curPrice, mItemPriceLow), true), REGISTER_PRICE_MAX);
        txt_high.Text = GUtilCore.NumberToCommaText(mItemPriceHigh);
        if (!mIsPriceChosen)
            mRegisterSetPrice = curPrice;
        RefreshRegisterTotalPrice();
    }

    /// <summary>Keeps price and amount within their limits, and shows the total. All changes of them go through this method.</summary>
    void RefreshRegisterTotalPrice()
    {
        mRegisterSetPrice = Math.Min(Math.Max(mRegisterSetPrice, mItemPriceLow), REGISTER_PRICE_MAX);
        var most = GetRegisterAmountMax(true);
        mRegisterSetAmount = Math.Max(1, mChosenAmount > 0 ? Math.Min(mChosenAmount, most) : most);
        mRegisterTotalPrice = mRegisterSetPrice * mRegisterSetAmount;
        mTxtRegisterPrice.Text = GUtilCore.NumberToCommaText(mRegisterSetPrice);
        mTxtRegisterAmount.Text = GUtilCore.NumberToCommaText(mRegisterSetAmount);
        mTxtPriceTotal.Text = GUtilCore.NumberToCommaText(mRegisterTotalPrice);
    }

    /// <summary>The largest amount for an offer: limited by the stack, by the market, and by the maximum total price.</summary>
    public long GetRegisterAmountMax(bool bIsPricePerAmount)
    {
        if (mItemData == null || ConstItem.GetItemInfoBySN(mItemInfo.serial_number) is not { } held)
            return 0;
        if (mItemData.MaxStackAmount == 1)
            return Math.Min(held.amount, 1);
        var most = Math.Min(held.amount, REGISTER_AMOUNT_MAX);
        return bIsPricePerAmount && mRegisterSetPrice > 0 ? Math.Min(most, REGISTER_PRICE_MAX / mRegisterSetPrice) : most;
    }

    // ---- Entering price and amount

    /// <summary>The number pad accepts no price above the highest allowed one, because the server would refuse the offer.</summary>
    [Callable]
    public void OnClick_RegistPrice()
    {
        PopupNumberPad.Accept();
        PopupNumberPad.Ask(mRegisterSetPrice, mItemPriceLow, mItemPriceHigh, OnCallback_ReceivePrice, PadX);
    }

    public void OnCallback_ReceivePrice(long price)
    {
        var before = mRegisterSetAmount;
        (mRegisterSetPrice, mIsPriceChosen) = (price, true);
        RefreshRegisterTotalPrice();
        if (mRegisterSetAmount != before)
            GameMsgCore.instance.Show_GameMsgBox(
                GetLanguageText("UI_System_Notice"),
                GetLanguageText("UI_Popup_MarketRegistration_MaxGold_ErrorMsg"),
                eMsgBoxType.Ok,
                null
            );
    }

    [Callable]
    public void OnClick_RegistAmount()
    {
        PopupNumberPad.Accept();
        var most = Math.Max(1, GetRegisterAmountMax(true));
        PopupNumberPad.Ask(most, 1, most, OnCallback_ReceiveAmount, PadX);
    }

    public void OnCallback_ReceiveAmount(long amount)
    {
        mChosenAmount = amount;
        RefreshRegisterTotalPrice();
    }

    [Callable]
    public void OnClick_RegisterAmountMax()
    {
        PopupNumberPad.Accept();
        OnCallback_ReceiveAmount(0);
    }

    // ---- Confirming

    [Callable]
    public void OnClick_Ok()
    {
        if (mItemData == null)
            return;
        PopupNumberPad.Accept();
        if (ConstMarket.GetManageMarketItemList().Count >= (int)ConstDataMgr.GetDesignerConfigValue("MarketSellGoodsMaxNumber", 0))
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_Market_RegisteredGoods", "SVR_ERROR_MARKET_MAX_ITEM_AMOUNT");
            return;
        }
        var (serial, amount, price) = (mItemInfo.serial_number, mRegisterSetAmount, mRegisterSetPrice);
        var fee = (int)((decimal)ConstDataMgr.GetDesignerConfigValue("MarketSellFees", 0) * 100);
        GameMsgCore.Ask(
            GetLanguageText("UI_Market_RegisteredGoods"),
            StringFormatKey("UI_Market_TradegoodSellPopup_RegistrationMsg", fee),
            () =>
            {
                _offersBefore = [.. ConstMarket.GetManageMarketItemList().Select(static offer => offer.market_item_id)];
                GamePacket.instance.SendReq_RegisterMarketItem(serial, amount, price);
            }
        );
    }

    [Callable]
    public void OnClick_Cancel() => PopupUIMgr.instance.ClosePopup(Owner);

    protected override void OnDisabled() => PopupNumberPad.Dismiss();

    [Callable]
    public void OnClick_ShowTooltip()
    {
        if (mItemData != null)
            GameUtil.ShowPopupItemInfo(mItemInfo, mItemData, false);
    }
}
