/*
 * Buys several goods with one request after showing them with their bonus and their total price by
 * currency. SetPopupPurchase copies the goods and opens the popup, and PopupRefresh draws the
 * rows, the warning and the totals and notes the totals as text. OnClick_Purchase compares that
 * text with totals computed anew, checks each currency against the balance and sends the request.
 * ShowTotals and TotalsOf are static, so the costume board shows its running total with the same
 * code.
 */
namespace Vandor.Client;

/// <summary>Popup for buying several goods at once, with their total price.</summary>
public sealed class ShopPopupPurchaseList : BasePopup
{
    public UIScrollViewRecycle list;
    public SceneObject totals,
        bonus;
    public Label txt_warning;

    /// <summary>
    /// An own copy, so later changes to the caller's list don't alter what is being confirmed.
    /// </summary>
    TData_Goods[] mGoodsDataArray = [];
    /// <summary>
    /// The totals as last drawn. PopupRefresh must set this whenever it calls ShowTotals, or the
    /// check in OnClick_Purchase would compare with a price that the player didn't see.
    /// </summary>
    string _shownTotals = "";

    public void SetPopupPurchase(List<TData_Goods> goods)
    {
        isCreatedOrSet();
        mGoodsDataArray = [.. goods];
        PopupUIMgr.instance.OpenPopup(Owner);
        PopupRefresh();
        list.ResetPosition();
    }

    public override void PopupRefresh()
    {
        list.Show(
            mGoodsDataArray,
            (row, goods) =>
            {
                var cell = GUtilCore.GetChild<ItemSlotEquip>(row, "cell");
                cell.Clear();
                cell.SetGoodsData(goods);
                var name = GetLanguageText(goods.Name);
                GUtil.SetUILabelText(
                    row,
                    "txt_name",
                    ShopPopupPurchase.IsOwned(goods) ? $"{name} ({GetLanguageText("UI_CommonText_Own")})" : name
                );
            }
        );
        // One lasting costume among the goods is enough for the warning.
        txt_warning.Text = Array.Exists(mGoodsDataArray, ShopPopupPurchase.HasLastingDress)
            ? GetLanguageText("UI_Costume_Shop_Compound_ImPossible_Tip")
            : "";
        ShowTotals(totals, mGoodsDataArray);
        _shownTotals = string.Join(' ', TotalsOf(mGoodsDataArray));
        ShowBonus();
    }

    void ShowBonus()
    {
        // Added up as long, since a sum of int values could overflow.
        var all = mGoodsDataArray.Sum(goods => (long)goods.BonusAmount);
        bonus.SetActive(all > 0);
        // Without this return, FindLast would find no goods with a bonus and give null.
        if (all == 0)
            return;
        ConstShop.SetCurrencyTypeIcon(
            GUtilCore.GetChild<Sprite>(bonus, "spr_icon"),
            Array.FindLast(mGoodsDataArray, goods => goods.BonusAmount > 0).BonusItemID
        );
        GUtil.SetUILabelText(bonus, "txt_value", " + " + GUtilCore.NumberToCommaText(all));
    }

    // ---- Totals

    /// <summary>Total price by currency, the rarest currency first.</summary>
    public static List<(int Currency, long Price)> TotalsOf(IEnumerable<TData_Goods> goods) =>
        [
            .. goods
                .Where(entry => !GoodsView.IsForMoney(entry))
                .GroupBy(entry => entry.CurrencyType)
                .OrderByDescending(group => group.Key)
                .Select(group => (group.Key, group.Sum(entry => GoodsView.PriceOf(entry, 1)))),
        ];

    /// <summary>
    /// Draws a row per currency. Prices of 100 and 50 in currency 2 and 30 in currency 5 give the
    /// rows 30 and 150, in that order, because the higher currency number comes first. A total
    /// above the balance is drawn in red. Goods sold for money don't count.
    /// </summary>
    public static void ShowTotals(SceneObject rows, IEnumerable<TData_Goods> goods) =>
        GUtil.FillRows(
            rows,
            TotalsOf(goods),
            (row, total) =>
            {
                GUtil.SetUICurrencyIcon(GUtilCore.GetChild<Sprite>(row, "spr_icon"), total.Currency);
                var label = GUtilCore.GetChild<Label>(row, "txt_value");
                label.Text = GUtilCore.NumberToCommaText(total.Price);
                label.Color = CanPay(total) ? COLOR_WHITE : COLOR_LIGHTRED;
            }
        );

    static bool CanPay((int Currency, long Price) total) => ConstUtil.GetCurrency(total.Currency, true) >= total.Price;

    [Callable]
    public void OnClick_Purchase()
    {
        if (!Terms.Hold(_shownTotals, string.Join(' ', TotalsOf(mGoodsDataArray)), PopupRefresh))
            return;
        // Find gives a default pair with Currency 0 if every total can be paid, which is why the
        // test below is for a currency above 0.
        var missing = TotalsOf(mGoodsDataArray).Find(total => !CanPay(total));
        // Closes in either case, before the message about the missing currency or the request.
        CloseSelf();
        if (missing.Currency > 0)
        {
            GameMsgCore.Show_Msg_CurrenyInsufficient(missing.Currency);
            return;
        }
        // One entry per goods, all in a single request. The amount is 1 for goods with
        // IsBulkBuyable above 0 and 0 for the others.
        GamePacket.instance.SendReq_BuyGoods([
            .. mGoodsDataArray.Select(goods => new GOODS_AMOUNT
            {
                goods_id = goods.GoodsID,
                shop_id = ConstShop._curShopID,
                amount = goods.IsBulkBuyable > 0 ? 1 : 0,
                buy_discount = ConstShop.IsShowSaleMark(goods.GoodsID, out _),
            }),
        ]);
        Unanswered.ShowWait();
    }

    [Callable]
    public void OnClick_Terms() => PopupTerms.Open(PopupTerms.eTermsType.Withdraw);
}
