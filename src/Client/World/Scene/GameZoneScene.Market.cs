/*
 * Carries market answers into ConstMarket, which holds the offers on sale, my own managed offers,
 * the categories, the log and the price info. Offers of others are set or updated as market items,
 * my own as manage items. Listing a potion also sets mDeleteItemFromMarket, which keeps its quick
 * slot from being filled again when the potion leaves the bag.
 */
namespace Vandor.Client;

// Packets about the market.
public sealed partial class GameZoneScene
{
    const int SVR_ERROR_MARKET_INVALID_ITEM_PRICE = 150031;

    static void Tell(string title, string text) => GameMsgCore.instance.Show_GameMsgBoxKey(title, text);

    void RecvAck_RegisterMarketItem(PACKET_ACK_REGISTER_MARKET_ITEM packet)
    {
        // The known price info is dropped and the popup closed, so the player must start the offer
        // anew. There is no return here, because Refused below still has to handle the code.
        if (packet.result == SVR_ERROR_MARKET_INVALID_ITEM_PRICE)
        {
            ConstMarket.ClearMarketPriceInfo();
            Screen.CloseOffer();
        }
        if (Refused(packet.result))
            return;
        // A missing item info falls back to id 0 instead of failing. For a potion, the flag stays
        // set until RecvAck_RemovedItem takes a potion out of the bag.
        if (ConstItem.GetItemData(packet.market_item_info?.item_info?.item_id ?? 0) is { ItemType: (int)eItemType.Potion })
            mDeleteItemFromMarket = true;
        Tell("UI_Market_GoodsRequest_Title", "UI_Market_GoodsRequest_Desc");
        ConstMarket.SetManageMarketItem(packet.market_item_info);
    }

    void RecvAck_BuyMarketItem(PACKET_ACK_BUY_MARKET_ITEM packet)
    {
        if (!Refused(packet.result))
        {
            Tell("UI_Market_GoodsBuy_Title", "UI_Market_GoodsBuy_Desc");
            ConstMarket.UpdateMarketItem(packet.market_item_info);
        }
        // Outside the check, so failed purchases are reported to the analysis as well.
        AnalysisMgr.Event_MarketResultBuy(packet.result == 0);
    }

    void RecvAck_CancelMarketItem(PACKET_ACK_CANCEL_MARKET_ITEM packet)
    {
        if (Refused(packet.result))
            return;
        if (packet.market_item_info?.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
            Notice("UI_Market_SoldMeanwhile");
        // The offer leaves my list whether or not the notice above was shown.
        ConstMarket.RemoveManageMarketItem(packet.market_item_info);
    }

    void RecvAck_CollectMarketPayment(PACKET_ACK_COLLECT_MARKET_PAYMENT packet)
    {
        // Collecting replaces my whole list of offers with the one sent; after a refusal the old
        // list stays.
        if (!Refused(packet.result))
            ConstMarket.SetManageMarketItemList(packet.market_item_list);
        AnalysisMgr.Event_MarketResultCollect(packet.result == 0);
    }

    void RecvAck_SaleMarketCategoryList(PACKET_ACK_SALE_MARKET_CATEGORY_LIST packet)
    {
        if (!Refused(packet.result))
            ConstMarket.SetMarketCategoryList(packet.market_category_list);
    }

    void RecvAck_SaleMarketItemList(PACKET_ACK_SALE_MARKET_ITEM_LIST packet)
    {
        if (!Refused(packet.result))
            ConstMarket.SetMarketItemInfoList(packet.market_item_list);
    }

    void RecvNtf_SaleMarketItemList(PACKET_NTF_SALE_MARKET_ITEM_LIST packet) => ConstMarket.UpdateMarketItemList(packet.market_item_list);

    void RecvAck_UpdateManagedMarketItemList(PACKET_ACK_UPDATE_MANAGED_MARKET_ITEM packet)
    {
        // Each entry is stored, but only sold-out ones are announced: two sold offers among five
        // give two messages.
        foreach (var entry in packet.market_item_list)
        {
            if (entry.state == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT)
                GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Market_SellResult_AlarmMSG"));
            ConstMarket.SetManageMarketItem(entry);
        }
    }

    void RecvAck_MarketLog(PACKET_ACK_UPDATE_MARKET_LOG packet) => ConstMarket.SetMarketLogList(packet.market_log_list);

    /// <summary>
    /// Only forgets the known price info; new info comes with the next RecvAck_MarketPrice.
    /// </summary>
    void RecvNtf_MarketPriceUpdated(PACKET_NTF_MARKET_PRICE_UPDATED packet) => ConstMarket.ClearMarketPriceInfo();

    void RecvAck_MarketPrice(PACKET_ACK_MARKET_PRICE packet)
    {
        // An accepted answer can come without a price; the stored info is then left as it is.
        if (!Refused(packet.result) && packet.market_price is { } price)
            ConstMarket.SetMarketCurPriceInfo(price);
    }
}

public partial interface IScreen
{
    /// <summary>Closes the popup for putting an item up for sale.</summary>
    void CloseOffer();
}
