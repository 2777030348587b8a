/*
 * Lets the player set a count for one offer, shows the gold price and coin fee for it, and sends
 * the purchase. Ask checks the gold, opens the popup through SetPopupMarketBuy and then lowers the
 * count if fewer were wanted. Later count changes go through mMultipleIntInput, whose callback
 * stores the count and redraws with ShowPopup. PopupRefresh follows changes of the offer until
 * OnClick_Buy clears mMarketItemInfo.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Popup that asks how many items of an offer to buy, with the price in gold and the fee in coins.</summary>
public sealed class PopupMarket_Buy : BasePopup
{
    public const string Asset = "PopupMarketBuy";

    public UIMultipleIntInput mMultipleIntInput;
    public ItemSlotEquip mItemSlotEquip;
    public Label mTxtItemName,
        mTxtPrice,
        mTxtPrice_TCoin;
    public SceneObject mSprCurrencyBG_TCoin,
        mSprLock;
    public Button btn_ok;

    MARKET_ITEM_INFO mMarketItemInfo;
    int mPurchaseCount = 1,
        mPurchaseCountMax = 30;
    long mMaxPurchasable = 30,
        mTotalPrice;
    /// <summary>
    /// Whether the fee was waived when last drawn; OnClick_Buy hands it to Terms.Hold together with
    /// the current state.
    /// </summary>
    bool _isFreeOfCoins;

    /// <summary>Opens only if the hero can pay for at least one item.</summary>
    public static void Ask(MARKET_ITEM_INFO offer, long amount = long.MaxValue)
    {
        if (
            ConstUtil.CanPay(ConstMarket.ITEM_ID_GOLD, offer.unit_price)
            && PopupUIWnd.TryGetPopupUI<PopupMarket_Buy>(Asset).Is(out var popup)
        )
        {
            popup.SetPopupMarketBuy(offer);
            // The count already stands at its maximum, so only a smaller amount matters: with a
            // maximum of 12, 5 is taken over and 15 leaves 12.
            if (amount < popup.mPurchaseCountMax)
                popup.mMultipleIntInput.SetValue((int)amount);
        }
    }

    public void SetPopupMarketBuy(MARKET_ITEM_INFO marketItemInfo)
    {
        if (!isCreatedOrSet())
            mMultipleIntInput.onValueChanged = count =>
            {
                mPurchaseCount = count;
                RefreshPopup();
            };
        PopupUIMgr.instance.OpenPopup(Owner);
        SetOffer(marketItemInfo);
        // Set directly too, so that ShowPopup has the right count even if the input reports no
        // change.
        mPurchaseCount = mPurchaseCountMax;
        mMultipleIntInput.SetValue(mPurchaseCountMax);
        ShowPopup();
    }

    void SetOffer(MARKET_ITEM_INFO offer)
    {
        mMarketItemInfo = offer;
        mMaxPurchasable = offer.unit_price == 0 ? 0 : ConstItem.GetGold() / offer.unit_price;
        // 20 on offer, 5000 gold and a price of 400 give 12. The inner Max keeps the upper bound
        // at 1 or more, because Math.Clamp throws if it lies below the lower one, as it would with
        // a price of 0.
        mPurchaseCountMax = (int)Math.Clamp(offer.item_info?.amount ?? 1, 1, Math.Max(1, mMaxPurchasable));
        mMultipleIntInput.SetMinMax(1, mPurchaseCountMax);
    }

    public void RefreshPopup()
    {
        if (Owner.Active)
            ShowPopup();
    }

    // Another player may have bought from the offer, or its price may have changed, while the popup is open.
    public override void PopupRefresh()
    {
        if (mMarketItemInfo == null)
            return;
        if (ConstMarket.GetLastSelectedMarketItemInfo(mMarketItemInfo.market_item_id) is not { } now)
            CloseSelf();
        else if (now != mMarketItemInfo)
        {
            SetOffer(now);
            mMultipleIntInput.SetValue(Math.Min(mPurchaseCount, mPurchaseCountMax));
            ShowPopup();
        }
    }

    public void ShowPopup()
    {
        if (mMarketItemInfo?.item_info == null)
            return;
        ShowItemData();
        mTotalPrice = mPurchaseCount * mMarketItemInfo.unit_price;
        mTxtPrice.Text = mTotalPrice.ToString("#,##0", CultureInfo.InvariantCulture);
        var coins = ConstMarket.CoinsFor(mMarketItemInfo.item_info.item_id, mTotalPrice);
        mSprCurrencyBG_TCoin.SetActive(coins != null);
        _isFreeOfCoins = ConstMarket.IsFreeOfCoins;
        var unpaid = _isFreeOfCoins ? null : Reasons.Unpaid(ConstMarket.ITEM_ID_TCOIN, coins ?? 0);
        WhyNot.Set(btn_ok, unpaid);
        GUtil.SetUILabelColor(mTxtPrice_TCoin, unpaid == null);
        if (coins is not { } fee)
            return;
        var text = fee.ToString("#,##0", CultureInfo.InvariantCulture);
        mTxtPrice_TCoin.Text = _isFreeOfCoins ? $"{text} ({GetLanguageText("UI_Market_Button_Free")})" : text;
    }

    public void ShowItemData()
    {
        var item = mMarketItemInfo.item_info;
        if (GExcelTableMgr.ItemTable.TryGetData(item.item_id) is not { } row)
            return;
        mSprLock.SetActive(row.MaxStackAmount <= 1 || item.amount < 2);
        mTxtItemName.Text = GetLanguageText(row.Name);
        mItemSlotEquip.SetItemInfo(item, true, false);
    }

    [Callable]
    public void OnClick_Buy()
    {
        if (mMarketItemInfo is not { } offer || !Terms.Hold(_isFreeOfCoins, ConstMarket.IsFreeOfCoins, ShowPopup))
            return;
        // Cleared before the request, so a second click or a PopupRefresh returns at once instead
        // of acting on the same offer again; the local variable still holds it for the lines
        // below.
        mMarketItemInfo = null;
        // Gold is checked again because it may have fallen since the popup was drawn; without
        // enough, the popup closes and sends nothing.
        if (ConstUtil.CanPay(ConstMarket.ITEM_ID_GOLD, mTotalPrice))
        {
            AnalysisMgr.Event_MarketReserveBuy(offer, mPurchaseCount);
            GamePacket.instance.SendReq_BuyMarketItem(offer.market_item_id, mPurchaseCount);
        }
        CloseSelf();
    }

    [Callable]
    public void OnClickCancel() => CloseSelf();

    [Callable]
    public void OnClick_Plus() => mMultipleIntInput.SetValue(mPurchaseCount + 1);

    [Callable]
    public void OnClick_Minus() => mMultipleIntInput.SetValue(mPurchaseCount - 1);
}
