using Vandor.GameData;

namespace Vandor.LocalServer;

static partial class Errors
{
    public const int ReceiptUsed = 134100,
        ReceiptUnknown = 134101,
        ReceiptTakenBack = 134104,
        ReceiptOfOtherGoods = 134107,
        AdvertTooEarly = 134038;
}

public sealed partial class Account
{
    /// <summary>When each advert can be watched again, by its id.</summary>
    public Dictionary<int, long> AdvertsFrom { get; set; } = [];
}

/// <summary>Server feature: delivers orders of the external store and rewards for watched adverts.</summary>
sealed class Store : Feature
{
    readonly Belongings _belongings = null!;
    readonly Mail _mail = null!;
    readonly Shop _shop = null!;

    const int AdvertWait = 1800,
        AdvertGift = 5;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_PURCHASE_GOOGLE>(Purchase);
        Routes.On<PACKET_REQ_REWARD_ADS>(RewardAdvert);
    }

    /// <summary>The goods that this product contains for the hero now; null if there are none or he has reached their limit. Undelivered
    /// orders count as bought, because every order will be delivered.</summary>
    public TData_Goods? OfferedTo(long hero, string product)
    {
        if (CharacterOf(hero) is not { } buyer || _shop.GoodsOf(product) is not { } goods)
            return null;
        var ordered = Accounts
            .Realm.Orders.Where(order =>
                order is { Delivered: false, Consumed: false, TakenBack: false } && order.Hero == hero && order.Product == product
            )
            .Select(static order => order.Ordered)
            .ToList();
        return _shop.MayOrder(buyer, goods, ordered) ? goods : null;
    }

    /// <summary>Delivers an order once, with the goods it contained when it was placed, to the hero who paid for it. If the player is on
    /// another hero, the goods are sent by mail to the buyer. If the buyer was deleted, the current hero gets them.</summary>
    void Purchase(Player player, PACKET_REQ_PURCHASE_GOOGLE request)
    {
        var answer = new PACKET_ACK_PURCHASE_GOODS { goods_id = request.goods_id };
        var order = Home.Store.Find(request.google_purchase_token);
        var row = order is null ? null : Tables.GoodsTable.TryGetData(order.Goods) ?? _shop.GoodsOf(order.Product);
        var buyer = CharacterOf(order?.Hero ?? 0) ?? player.Character!;
        var mission = row is null ? null : _shop.MissionOf(row);
        answer.result =
            order is null ? Errors.ReceiptUnknown
            : order.TakenBack ? Errors.ReceiptTakenBack
            : order.Delivered || order.Consumed ? Errors.ReceiptUsed
            : row is null || Tables.GoodsTable.TryGetData(request.goods_id)?.IAPProductID != order.Product ? Errors.ReceiptOfOtherGoods
            : mission is not null && buyer.Missions.ContainsKey(mission.MissionID) ? Errors.HasAlready
            : 0;
        if (answer.result == 0)
        {
            order!.Delivered = true;
            answer.goods_id = row!.GoodsID;
            var things = _shop.ThingsOf(buyer, row, 1, Shop.PurchaseOf(buyer.Purchases, row));
            _shop.CountOrder(buyer, row, order.Ordered);
            if (buyer == player.Character)
            {
                _belongings.Give(player, things);
                answer.item_list.AddRange(things.Select(thing => new ITEM_AMOUNT { item_id = thing.Item, amount = thing.Amount }));
                answer.purchase_info = Shop.InfoOf(row, buyer.Purchases[row.GoodsID]);
            }
            else
                foreach (var thing in things)
                    _mail.Post(buyer, LetterKind.Purchase, thing);
            if (mission is not null)
                _shop.BeginMission(buyer, mission);
            Accounts.Save();
        }
        player.Tell(answer);
    }

    public IEnumerable<ADS_INFO> AdvertsOf(Account account) =>
        Tables.ViewAds.arrayData.Select(row => new ADS_INFO
        {
            ads_index = row.Index,
            ads_remain_seconds = Math.Max(0, account.AdvertsFrom.GetValueOrDefault(row.Index) - Stamp),
        });

    public override void ClockSetBack()
    {
        foreach (var account in Accounts.All)
            NoLater(account.AdvertsFrom, AdvertWait);
    }

    void RewardAdvert(Player player, PACKET_REQ_REWARD_ADS request)
    {
        var answer = new PACKET_ACK_REWARD_ADS { ads_index = request.ads_index };
        if (!Tables.ViewAds.IsValidData(request.ads_index))
            answer.result = Errors.CannotUse;
        else if (player.Account!.AdvertsFrom.GetValueOrDefault(request.ads_index) > Stamp)
            answer.result = Errors.AdvertTooEarly;
        else
        {
            player.Account.AdvertsFrom[request.ads_index] = Stamp + AdvertWait;
            answer.remain_seconds = AdvertWait;
            _belongings.Give(player, new Thing((int)Setting("ViewAdsRewardItem") is > 0 and var gift ? gift : 1, AdvertGift));
            Accounts.Save();
        }
        player.Tell(answer);
    }
}
