namespace Vandor.Client;

// What the market answers, and what happens there while I look on.
public sealed partial class GameZoneScene
{
    const int SVR_ERROR_MARKET_INVALID_ITEM_PRICE = 150031;

    static Market_BuyController BuyPart => MarketUIWnd.IsCreated() ? MarketUIWnd.instance._buyController : null;

    static void Tell(string title, string text) => GameMsgCore.instance.Show_GameMsgBoxKey(title, text);

    void RecvAck_RegisterMarketItem(PACKET_ACK_REGISTER_MARKET_ITEM packet)
    {
        if (packet.result == SVR_ERROR_MARKET_INVALID_ITEM_PRICE)
        {
            ConstMarket.ClearMarketPriceInfo();
            PopupUIMgr.instance.ClosePopup(PopupUIWnd.Existing(PopupMarket_ItemInfo.Asset));
        }
        if (Refused(packet.result))
            return;
        if (ConstItem.GetItemData(packet.market_item_info?.item_info?.item_id ?? 0) is { ItemType: (int)eItemType.Potion })
            mDeleteItemFromMarket = true;
        Tell("UI_Market_GoodsRequest_Title", "UI_Market_GoodsRequest_Desc");
        ConstMarket.SetManageMarketItem(packet.market_item_info);
        RefreshMarket();
    }

    void RecvAck_BuyMarketItem(PACKET_ACK_BUY_MARKET_ITEM packet)
    {
        if (!Refused(packet.result))
        {
            Tell("UI_Market_GoodsBuy_Title", "UI_Market_GoodsBuy_Desc");
            ConstMarket.UpdateMarketItem(packet.market_item_info);
            RefreshMarket();
        }
        AnalysisMgr.Event_MarketResultBuy(packet.result == 0);
    }

    void RecvAck_CancelMarketItem(PACKET_ACK_CANCEL_MARKET_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        ConstMarket.RemoveManageMarketItem(packet.market_item_info);
        RefreshMarket();
    }

    void RecvAck_CollectMarketPayment(PACKET_ACK_COLLECT_MARKET_PAYMENT packet)
    {
        if (!Refused(packet.result))
        {
            ConstMarket.SetManageMarketItemList(packet.market_item_list);
            RefreshMarket();
        }
        AnalysisMgr.Event_MarketResultCollect(packet.result == 0);
    }

    void RecvAck_SaleMarketCategoryList(PACKET_ACK_SALE_MARKET_CATEGORY_LIST packet)
    {
        if (Refused(packet.result))
            return;
        ConstMarket.SetMarketCategoryList(packet.market_category_list);
        if (BuyPart.Is(out var buying))
            buying.RefreshCategoryList_2();
    }

    void RecvAck_SaleMarketItemList(PACKET_ACK_SALE_MARKET_ITEM_LIST packet)
    {
        if (Refused(packet.result))
            return;
        ConstMarket.SetMarketItemInfoList(packet.market_item_list);
        if (BuyPart.Is(out var buying))
            buying.RefreshItemList();
    }

    void RecvNtf_SaleMarketItemList(PACKET_NTF_SALE_MARKET_ITEM_LIST packet)
    {
        ConstMarket.UpdateMarketItemList(packet.market_item_list);
        if (BuyPart.Is(out var buying))
            buying.Refresh();
        RefreshPopup(PopupMarket_Buy.Asset);
    }

    void RecvAck_UpdateManagedMarketItemList(PACKET_ACK_UPDATE_MANAGED_MARKET_ITEM packet)
    {
        foreach (var entry in packet.market_item_list)
        {
            if (entry.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT)
                GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Market_SellResult_AlarmMSG"));
            ConstMarket.SetManageMarketItem(entry);
        }
        RefreshMarket();
    }

    void RecvAck_MarketLog(PACKET_ACK_UPDATE_MARKET_LOG packet)
    {
        ConstMarket.SetMarketLogList(packet.market_log_list);
        RefreshMarket();
    }

    void RecvNtf_MarketPriceUpdated(PACKET_NTF_MARKET_PRICE_UPDATED packet) => ConstMarket.ClearMarketPriceInfo();

    /// <summary>An answer may come late: only what still shows that very thing takes it.</summary>
    void RecvAck_MarketPrice(PACKET_ACK_MARKET_PRICE packet)
    {
        if (Refused(packet.result) || packet.market_price is not { } price)
            return;
        ConstMarket.SetMarketCurPriceInfo(price);
        if (!MarketUIWnd.IsCreated())
            return;
        if (
            PopupOf<PopupMarket_ItemInfo>(PopupMarket_ItemInfo.Asset).Is(out var selling) && ConstMarket.IsPriceOf(price, selling._itemInfo)
        )
            selling.SetPopup_RegisterCurPrice(price.current_price);
        if (PopupOf<PopupItemInfo>(nameof(PopupItemInfo)).Is(out var page) && ConstMarket.IsPriceOf(price, page._itemInfo))
            page.ShowItemPriceAverage(price);
        if (
            PopupOf<PopupCollectionInfo>(nameof(PopupCollectionInfo)).Is(out var companion)
            && ConstMarket.IsPriceOf(price, companion._itemInfo)
        )
            companion.ShowItemPriceAverage(price);
        if (BuyPart.Is(out var buying) && ConstMarket.IsPriceOf(price, buying._itemBuyInfo._itemInfo))
            buying._itemBuyInfo.SetPopup_RegisterCurPrice(price.current_price);
    }

    static T PopupOf<T>(string name)
        where T : Component => PopupUIWnd.Existing(name).Is(out var popup) && popup.Active ? popup.Get<T>() : null;

    static void RefreshMarket()
    {
        RefreshWindows(eMenuType.Market);
        BadgeUIMgr2.instance.UpdateMainMenuBadge();
    }
}
