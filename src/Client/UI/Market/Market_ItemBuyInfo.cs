/*
 * Shows one market offer in detail and lets the player choose how many to buy before
 * PopupMarket_Buy takes over. SetMarketItemInfo fills the panel and selects the largest affordable
 * amount, while Refresh compares the shown offer with the current one and reloads it if they
 * differ. The text of input_amount is the source of the chosen amount: RefreshTotal parses it into
 * mCurSelectAmount, so code that sets an amount writes the text first. OnClick_Buy then reads that
 * field.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Panel about the chosen offer, beside the list: the item's details, its average price, and the amount to buy.</summary>
public sealed class Market_ItemBuyInfo : Component
{
    const int MostOptions = 6;

    public MarketItemFacts facts;
    public SceneObject options;
    public Label txt_average,
        txt_amount,
        txt_unit_price,
        txt_total_price,
        txt_buy_price;
    public TextInput input_amount;
    public Button btn_buy;

    MARKET_ITEM_INFO mMarketItemInfo;
    ITEM_INFO mItemInfo;
    TData_Item mItemData;
    long mCurSelectAmount;

    public ITEM_INFO _itemInfo => mItemInfo;

    protected override void OnCreated()
    {
        input_amount.Changed.Add(RefreshTotal);
        input_amount.Submitted.Add(OnDeselectBuyAmount);
    }

    public void Init()
    {
        (mMarketItemInfo, mItemInfo, mItemData) = (null, null, null);
        facts.Clear();
        foreach (var label in (Label[])[txt_average, txt_amount, txt_unit_price, txt_total_price, txt_buy_price])
            label.Text = "";
        GUtil.FillRows<StatValue>(options, [], null);
        input_amount.Text = "";
    }

    public long GetMarketItemId() => mMarketItemInfo?.market_item_id ?? -1;

    public void SetMarketItemInfo(MARKET_ITEM_INFO marketItemInfo)
    {
        if (marketItemInfo?.item_info is not { } item)
            return;
        // Clears first, so that labels the steps below may leave alone, such as the average price
        // when none is known, don't keep the previous item's text.
        Init();
        (mMarketItemInfo, mItemInfo, mItemData) = (marketItemInfo, item, GExcelTableMgr.ItemTable.TryGetData(item.item_id));
        if (mItemData == null)
            return;
        facts.Show(item, mItemData);
        GUtil.FillRows(
            options,
            [.. (ConstItem.GetEquipmentOptionStatList(item, false) ?? []).Take(MostOptions)],
            static (row, option) =>
            {
                GUtil.SetUILabelText(row, "txt_name", option.name);
                GUtil.SetUILabelText(row, "txt_value", option.strValue);
            }
        );
        txt_amount.Text = item.amount.ToString(CultureInfo.InvariantCulture);
        txt_unit_price.Text = GUtilCore.NumberToCommaText(marketItemInfo.unit_price);
        txt_total_price.Text = GUtilCore.NumberToCommaText(marketItemInfo.unit_price * item.amount);
        OnClick_AmountMax();
        SetPopup_RegisterCurPrice(ConstMarket.GetMarketCurPriceInfo(item));
    }

    /// <summary>Updates the offer, which may have been sold, partly sold or changed in price. Keeps the chosen amount as far as
    /// possible.</summary>
    public void Refresh()
    {
        if (!Owner.Active || mMarketItemInfo == null)
            return;
        if (ConstMarket.GetLastSelectedMarketItemInfo(mMarketItemInfo.market_item_id) is not { } now)
        {
            OnClick_Close();
            return;
        }
        if (now == mMarketItemInfo)
            SetPopup_RegisterCurPrice(ConstMarket.GetMarketCurPriceInfo(mItemInfo));
        else
        {
            // SetMarketItemInfo puts the largest amount into the input, so the typed text is saved
            // and restored around it. RefreshTotal then fits it to the new offer: 8 typed with 5
            // left becomes 5.
            var typed = input_amount.Text;
            SetMarketItemInfo(now);
            input_amount.Text = typed;
        }
        RefreshTotal();
    }

    void SetPopup_RegisterCurPrice(MARKET_PRICE_INFO price)
    {
        if (price != null)
            txt_average.Text = GUtilCore.NumberToCommaText(price.current_price);
    }

    // ---- Amount

    [Callable]
    public void OnClick_AmountMax()
    {
        if (mItemInfo == null)
            return;
        // At least 1, even if the hero can't pay: the price shows the reason.
        var paid = mMarketItemInfo.unit_price < 1 ? long.MaxValue : Math.Max(1, ConstItem.GetGold() / mMarketItemInfo.unit_price);
        // With 1000 gold, a unit price of 300 and 10 on offer, paid is 3 and so is the amount. A
        // price below 1 skips the division, so only the offer's amount limits it.
        mCurSelectAmount = Math.Min(mItemInfo.amount, paid);
        OnWritten();
    }

    [Callable]
    public void OnDeselectBuyAmount()
    {
        // Parses first, then writes the number back, so an empty input becomes 0 and 007 becomes
        // 7.
        RefreshTotal();
        OnWritten();
    }

    void OnWritten()
    {
        // The text must be set before RefreshTotal, which would otherwise replace the amount with
        // one parsed from the old text.
        input_amount.Text = mCurSelectAmount.ToString(CultureInfo.InvariantCulture);
        RefreshTotal();
    }

    void RefreshTotal()
    {
        if (mItemInfo == null)
            return;
        // Text that isn't a number counts as 0, and so does a negative number. Only a number above
        // the offer's amount is overwritten at once: with 20 on offer, 25 turns into 20, while an
        // emptied input stays empty for further typing.
        mCurSelectAmount = long.TryParse(input_amount.Text, CultureInfo.InvariantCulture, out var typed)
            ? Math.Clamp(typed, 0, mItemInfo.amount)
            : 0;
        if (typed > mItemInfo.amount)
            input_amount.Text = mCurSelectAmount.ToString(CultureInfo.InvariantCulture);
        var cost = mMarketItemInfo.unit_price * mCurSelectAmount;
        var canPay = ConstItem.GetGold() >= cost;
        txt_buy_price.Text = $"{(canPay ? "[ffffff]" : "[d80504]")}{GUtilCore.NumberToCommaText(cost)}[-]";
        WhyNot.Set(btn_buy, Reasons.Unpaid((int)eCurrencyType.Currency_Gold, cost));
    }

    [Callable]
    public void OnClick_Buy()
    {
        if (mMarketItemInfo != null && mCurSelectAmount > 0)
            PopupMarket_Buy.Ask(mMarketItemInfo, mCurSelectAmount);
    }

    [Callable]
    public void OnClick_Close() => Owner.SetActive(false);

    [Callable]
    public void OnClick_ItemSlot_ForPopupItemInfo()
    {
        if (mItemData != null)
            GameUtil.ShowPopupItemInfo_Market(mItemInfo, mItemData, false);
    }
}
