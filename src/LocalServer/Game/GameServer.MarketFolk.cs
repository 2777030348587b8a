using Vandor.GameData;

namespace Vandor.LocalServer;

// The market's own people. Nobody sees who sells or buys, so they need no bodies: they offer, buy, think better of it and grow cheaper.
public sealed partial class GameServer
{
    const int UsualOffers = 150,
        CrowdedKind = 30001,
        InTheCrowd = 30,
        MostBought = 20;

    /// <summary>Longer absences bring nothing more: by then every offer has run out.</summary>
    const int MostMinutes = 3000;

    bool HasMarketFolk => _game.Options.People > 0;

    void OpenMarket()
    {
        foreach (var offer in Market.Offers)
            if (offer.State == MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY)
                offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE;
        if (HasMarketFolk)
        {
            // What would have happened while nobody was here happens now.
            if (Market.SeenAt > 0)
                for (var missed = Math.Min(MostMinutes, (Stamp - Market.SeenAt) / 60); missed > 0; missed--)
                    LookAround(Stamp - missed * 60);
            Market.SeenAt = Stamp;
        }
        CloseOldOffers();
        Average();
        if (!HasMarketFolk)
            return;
        for (var have = Market.Offers.Count(offer => offer.Item.Item == CrowdedKind); have < InTheCrowd; have++)
            OfferSomething(CrowdedKind, _random.Next(86400));
        for (var have = Market.Offers.Count(offer => offer.Seller == 0); have < UsualOffers; have++)
            OfferSomething(0, _random.Next(86400));
        _game.Loop.Every(10, Bustle);
        _game.Loop.Every(60, () => LookAround(Market.SeenAt = Stamp));
    }

    /// <summary>Of each hero's offer they think once a minute: fair things they buy at once, dear ones now and then.</summary>
    void LookAround(long at)
    {
        var life = (long)Setting("MarketMunicipalRateTimeMinute") * 60;
        foreach (
            var offer in Market.Offers.FindAll(offer =>
                offer.Seller != 0 && offer.State == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE && offer.Since <= at && offer.Since + life > at
            )
        )
            if (Chance(Wish(offer)))
                Sell(offer, _random.Next(1, (int)Math.Min(MostBought, offer.Item.Amount) + 1));
    }

    /// <summary>They pay for what went into a thing, and never so much that anybody could buy it, work on it and sell it at a gain.</summary>
    double Wish(Offer offer)
    {
        var worth = (double)Prices.WorthOf(offer.Item);
        if (worth <= 0 || offer.Price > Prices.TraderAsks(offer.Item.Item))
            return 0;
        if (offer.Price <= Prices.FairPrice((long)worth))
            return 1;
        var spare = Math.Max(0, Prices.MostPaid - offer.Price / worth) / (Prices.MostPaid - Prices.Fair);
        return spare * spare;
    }

    void Bustle()
    {
        if (!Playing.Any(player => player is not Person))
            return;
        var own = Market.Offers.FindAll(offer => offer.Seller == 0);
        var deed = _random.Next(10);
        if (own.Count < UsualOffers - 10 || deed < 4 && own.Count < UsualOffers + 10)
        {
            OfferSomething(0, 0);
            return;
        }
        var offer = own[_random.Next(own.Count)];
        if (deed < 7)
            Sell(offer, (int)offer.Item.Amount);
        else if (deed == 7)
            Remove(offer);
        // Never dearer: who buys names no price, and would pay one that he hasn't seen.
        else if (Math.Max(Prices.FairPrice(Prices.FirstPriceOf(offer.Item)), offer.Price * 9 / 10) is var price && price < offer.Price)
        {
            offer.Price = price;
            TellLookers(offer);
        }
    }

    void OfferSomething(int kind, long age)
    {
        var rows = Tables.MarketItemListTable.arrayData;
        if (rows.Length == 0)
            return;
        if (kind == 0)
            kind = rows[_random.Next(rows.Length)].ItemId;
        if (Tables.ItemTable.TryGetData(kind) is not { MarketGoodsID: > 0 } row)
            return;
        var item = Make(new Thing(kind, 1));
        item.Amount = row.MaxStackAmount > 1 ? _random.Next(1, (int)Math.Min(60, row.MaxStackAmount)) : 1;
        if (Tables.ItemEquipmentTable.TryGetData(kind) is { } gear)
        {
            item.Level = _random.Next(Math.Max(1, gear.MaxEquipmentLevel));
            item.Enchant = Chance(0.4) ? _random.Next(1, 8) : 0;
            if (gear.MaxSocketAmount > 0 && Chance(0.3))
                item.Sockets.Add(SomeSocket(row.ItemQualityType));
        }
        else if (Tables.ItemGemTable.TryGetData(kind) is { } gem)
            item.Level = _random.Next(1, gem.MaxGemLevel + 1);
        else if (item.Level > 0)
            item.Level = _random.Next(1, 4);
        var least = Prices.FairPrice(Prices.FirstPriceOf(item));
        Market.Offers.Add(
            new()
            {
                Id = _game.Accounts.NewId(),
                Item = item,
                Price = least + (long)(least * _random.NextDouble() * 0.25),
                State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
                Since = Stamp - age,
            }
        );
    }

    HeldSocket SomeSocket(int quality)
    {
        var gems = Tables.ItemGemTable.arrayData.Where(gem => Tables.ItemTable.TryGetData(gem.ItemID)?.ItemQualityType == quality).ToList();
        return gems.Count == 0 ? new(0, GEM_TYPE.GEM_RED) : new(0, (GEM_TYPE)gems[0].GemType, gems[_random.Next(gems.Count)].ItemID, 1);
    }
}
