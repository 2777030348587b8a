/*
 * Turns the answers to purchases into updates of the record and one display of what was bought.
 * RecvAck_BuyGoods handles several goods in one answer, and RecvAck_PurchaseGoods a single one
 * that InappMgr has to accept first. Both read the gacha bonus count before and after they store
 * the purchase info and pass the difference to ShowBought.
 */
namespace Vandor.Client;

// Answers to purchases.
public sealed partial class GameZoneScene
{
    void RecvAck_BuyGoods(PACKET_ACK_BUY_GOODS packet)
    {
        // Go on after a refusal: the shop window waits for the change of the record.
        Refused(packet.result);
        Records.Changed(eRecord.Shop);
        var merged = new List<ITEM_INFO>();
        // Gold from all goods is merged into one entry, while other items stay separate. Two goods
        // with 100 and 50 gold give a single entry of 150. The first gold entry is copied into a
        // new ITEM_INFO, so that adding to it doesn't change the object in gained.
        foreach (var bought in packet.result_list)
        {
            AnalysisMgr.Event_BuyGoodsResult(bought);
            var gained = new List<ITEM_INFO>();
            ConstItem.UpdateMyItem(bought.item_list, gained);
            ConstItem.AutoRegisterPotion_fromGetItemList(gained);
            foreach (var gain in gained)
                if (gain.item_id == ConstItem.Gold && merged.Find(item => item.item_id == ConstItem.Gold) is { } purse)
                    purse.amount += gain.amount;
                else
                    merged.Add(
                        gain.item_id == ConstItem.Gold
                            ? new ITEM_INFO
                            {
                                item_id = ConstItem.Gold,
                                serial_number = gain.serial_number,
                                amount = gain.amount,
                            }
                            : gain
                    );
        }
        // Only the first goods of the answer are used for the bonus count; an empty answer uses 0.
        var first = packet.result_list is [var one, ..] ? one.goods_id : 0;
        // This has to be read before the loop stores the purchases. If the count goes from 10 to
        // 13, ShowBought gets 3.
        var before = ConstShop.GetGachaBonusCount(first);
        foreach (var bought in packet.result_list)
            GetMyCharInfo().Set_GOODS_PURCHASE_INFO(bought.purchase_info);
        ShowBought(merged, packet.result_list.ConvertAll(bought => bought.goods_id), ConstShop.GetGachaBonusCount(first) - before);
    }

    /// <summary>
    /// The table rows keep the order and number of the goods IDs.
    /// </summary>
    static void ShowBought(List<ITEM_INFO> gained, List<int> goods, int pointsMore) =>
        Screen.ShowBought(gained, goods.ConvertAll(id => GExcelTableMgr.GoodsTable.TryGetData(id)), pointsMore);

    void RecvAck_PurchaseGoods(PACKET_ACK_PURCHASE_GOODS packet)
    {
        // InappMgr sees the result first. If it returns false, Refused isn't called and nothing is
        // stored or shown.
        if (!InappMgr.instance.RecvServerVerify(packet.result) || Refused(packet.result))
            return;
        // The purchase was made by another hero of the account, who has received the items.
        if (packet.purchase_info == null && packet.item_list.Count == 0)
            return;
        // Read before the purchase info is stored, as in RecvAck_BuyGoods, or the difference below
        // would be lost.
        var before = ConstShop.GetGachaBonusCount(packet.goods_id);
        GetMyCharInfo().Set_GOODS_PURCHASE_INFO(packet.purchase_info);
        ShowBought(
            packet.item_list.ConvertAll(item => new ITEM_INFO
            {
                item_id = item.item_id,
                amount = item.amount,
                serial_number = item.serial_number,
            }),
            [packet.goods_id],
            ConstShop.GetGachaBonusCount(packet.goods_id) - before
        );
        AnalysisMgr.Event_PurchaseGoodsResult(packet.goods_id, packet.item_list);
    }

    void RecvAck_ExchangeContentsCoin(PACKET_ACK_EXCHANGE_CONTENTS_COIN packet) => Refused(packet.result);
}

public partial interface IScreen
{
    /// <summary>Shows the bought items: as cards to turn over if a random box was opened, otherwise all at once.</summary>
    void ShowBought(List<ITEM_INFO> gained, List<TData_Goods> goods, int pointsMore);
}
