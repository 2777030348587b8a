/*
 * Shows the player's own offers with their count and limit, and starts collecting the money for
 * the sold ones. SetMarketManageList rebuilds the list from ConstMarket, both when the component
 * is enabled and on Refresh. Only enabling resets the list's position; Refresh also updates
 * _invenController.
 */
using System.Globalization;

namespace Vandor.Client;

/// <summary>Component that lists my offers and their earnings, and the items that could be sold.</summary>
public sealed class Market_ManageController : Component
{
    public UIScrollViewRecycle list;
    public Label txt_count,
        txt_limit,
        txt_none;
    public SceneObject btn_collect_all;
    public Market_InvenController _invenController;

    protected override void OnEnabled()
    {
        SetMarketManageList();
        list.ResetPosition();
    }

    [Callable]
    public void OnClick_Refresh() => Refresh();

    public void Refresh()
    {
        SetMarketManageList();
        _invenController.Refresh();
    }

    void SetMarketManageList()
    {
        var offers = ConstMarket.GetManageMarketItemList();
        txt_count.Text = offers.Count.ToString(CultureInfo.InvariantCulture);
        txt_limit.Text = $"/ {(int)ConstDataMgr.GetDesignerConfigValue("MarketSellGoodsMaxNumber", 0)}";
        txt_none.Owner.SetActive(offers.Count == 0);
        btn_collect_all.SetActive(offers.Count > 0);
        list.Show(offers, static (row, offer) => row.Get<MarketScrollItem>().SetRegistItemInfo(offer));
    }

    /// <summary>Collects the money of all sales. Unsold items are taken back one by one.</summary>
    [Callable]
    public void OnClick_CollectPaymentAll()
    {
        // An offer counts if at least one piece was sold or its state is sold out, and CanCollect
        // must agree in both cases.
        var paid = ConstMarket
            .GetManageMarketItemList()
            .FindAll(static offer =>
                ConstMarket.CanCollect(offer) && (offer.sold_amount > 0 || offer.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT)
            );
        if (paid.Count == 0)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_Market_FailCalculate", "UI_Market_NoItemCalculate");
            return;
        }
        paid.ForEach(AnalysisMgr.Event_MarketReserveCollect);
        // Two offers that earned 1200 and 300 give the text the values 2 and 1,500. The ids come
        // from the same filtered list, so they cover just the offers counted in the text.
        MarketScrollItem.AskToCollect(
            GetLanguageText("UI_Market_ReceiveAll"),
            StringFormatKey(
                "UI_Market_GoodsInfo",
                paid.Count,
                paid.Sum(ConstMarket.EarnedBy).ToString("#,##0", CultureInfo.InvariantCulture)
            ),
            paid.ConvertAll(static offer => offer.market_item_id)
        );
    }
}
