/*
 * Exchanges blue tolens for contents coins and back. Open and OpenFromMenu both lead to
 * SetPopupPurchase, which wires the tabs and the number input, shows the popup and chooses the
 * buying tab. A tab click sets mCurState and resets the count, a change of the input sets
 * mPurchaseCount, and both end in ShowPopup, which redraws everything from these two fields.
 * OnClick_Exchange sends the same two fields to the server and closes the popup.
 */
namespace Vandor.Client;

/// <summary>Popup for exchanging tolens for the coins used in the market and the pet race, and back.</summary>
public sealed class PopupTokenExchange : ZonePopup<PopupTokenExchange>
{
    enum EXCHANGE_STATE
    {
        /// <summary>
        /// The values double as tab indexes, since OnClick_MainTab casts the chosen tab number to
        /// this enum. The order must match the tabs.
        /// </summary>
        BUY_TOKEN,
        SELL_TOKEN,
    }

    const int mMaxPurchasable = 30;
    const int Tolen = (int)eCurrencyType.Currency_BlueTolen,
        Coin = (int)eCurrencyType.Currency_ContentsCoin;

    public UIMultipleIntInput mMultipleIntInput;
    public TabRow tabs;
    public SceneObject held,
        from,
        to,
        use,
        get;
    public Button btn_exchange;

    EXCHANGE_STATE mCurState;
    int mPurchaseCount = 1;

    static float EXCHANGE_TOKEN_RATE => ConstDataMgr.GetDesignerConfigValue("ExchangeCost_Bluetolen_PerContentsToken", 0);

    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.SetPopupPurchase();
    }

    public override void OpenFromMenu() => SetPopupPurchase();

    public void SetPopupPurchase()
    {
        if (!isCreatedOrSet())
        {
            tabs.Chose = OnClick_MainTab;
            mMultipleIntInput.onValueChanged = count =>
            {
                mPurchaseCount = count;
                ShowPopup();
            };
        }
        Show();
        tabs.Choose((int)EXCHANGE_STATE.BUY_TOKEN);
    }

    public void OnClick_MainTab(int selectNum)
    {
        (mCurState, mPurchaseCount) = ((EXCHANGE_STATE)selectNum, 1);
        mMultipleIntInput.SetMinMax(1, mMaxPurchasable);
        // The count goes back to 1 in the field and in the input alike. ShowPopup follows
        // explicitly, so the new direction is drawn even if the input reports no change.
        mMultipleIntInput.SetValue(1);
        ShowPopup();
    }

    public override void PopupRefresh() => ShowPopup();

    public void ShowPopup()
    {
        var isBuying = mCurState == EXCHANGE_STATE.BUY_TOKEN;
        // The rate is truncated for display, but the total is truncated only after multiplying. A
        // rate of 2.5 and a count of 3 show 2 per coin and 7 in total.
        var (rate, tolens) = ((long)EXCHANGE_TOKEN_RATE, (long)(EXCHANGE_TOKEN_RATE * mPurchaseCount));
        var (paid, gained) = isBuying ? (Tolen, Coin) : (Coin, Tolen);
        Write(held, paid, ConstUtil.GetCurrency(paid, true));
        Write(from, paid, isBuying ? rate : 1);
        Write(to, gained, isBuying ? 1 : rate, isGain: true);
        Write(use, paid, isBuying ? tolens : mPurchaseCount);
        Write(get, gained, isBuying ? mPurchaseCount : tolens, isGain: true);
        var why = Reasons.Unpaid(paid, isBuying ? tolens : mPurchaseCount);
        GUtil.SetUIButtonEnable(btn_exchange, why == null, why == null ? "btn_light_blue" : "btn_light_darkgray");
        WhyNot.Set(btn_exchange, why);
    }

    /// <summary>Shows an amount of a currency. Tolens of both kinds pay for coins, but coins bring only blue ones.</summary>
    static void Write(SceneObject row, int currency, long amount, bool isGain = false)
    {
        var icon = GUtilCore.GetChild<Sprite>(row, "spr_icon");
        if (isGain)
            ConstShop.SetCurrencyTypeIcon(icon, currency);
        else
            GUtil.SetUICurrencyIcon(icon, currency);
        GUtil.SetUILabelText(row, "txt_value", GUtilCore.NumberToCommaText(amount));
    }

    [Callable]
    public void OnClick_Plus() => mMultipleIntInput.SetValue(mPurchaseCount + 1);

    [Callable]
    public void OnClick_Minus() => mMultipleIntInput.SetValue(mPurchaseCount - 1);

    [Callable]
    public void OnClick_Max()
    {
        // Math.Max keeps the divisor at 1 or more when the configured rate is below 1. With a rate
        // of 10, a balance of 95 gives 9, a balance of 0 is raised to 1, and 1000 is cut to 30.
        var (paid, price) = mCurState == EXCHANGE_STATE.BUY_TOKEN ? (Tolen, Math.Max(1, (long)EXCHANGE_TOKEN_RATE)) : (Coin, 1);
        mMultipleIntInput.SetValue((int)Math.Clamp(ConstUtil.GetCurrency(paid, true) / price, 1, mMaxPurchasable));
    }

    [Callable]
    public void OnClick_Exchange()
    {
        GamePacket.instance.SendReq_ExchangeContentsCoin(mCurState == EXCHANGE_STATE.SELL_TOKEN, mPurchaseCount);
        CloseSelf();
    }
}
