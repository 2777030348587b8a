namespace Vandor.LocalServer;

/// <summary>Server feature: the market's bots. They have no heroes in the world, as buyers and sellers are anonymous. They offer and buy
/// items, withdraw offers and lower prices.</summary>
sealed class MarketFolk : Feature
{
    readonly Belongings _belongings = null!;
    readonly Marketplace _marketplace = null!;

    const int UsualOffers = 150,
        CrowdedKind = 30001,
        InTheCrowd = 30,
        MostBought = 20;

    /// <summary>Most minutes without the server that are made up for. After a longer time all offers have expired anyway.</summary>
    const int MostMinutes = 3000;

    bool HasMarketFolk => Options.People > 0;

    public void OpenMarket()
    {
        foreach (var offer in _marketplace.Market.Offers)
            if (offer.State == MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY)
                offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE;
        if (HasMarketFolk)
        {
            // Makes up for the time in which the server didn't run.
            if (_marketplace.Market.SeenAt > 0)
                for (var missed = Math.Min(MostMinutes, (Stamp - _marketplace.Market.SeenAt) / 60); missed > 0; missed--)
                    LookAround(Stamp - missed * 60);
            _marketplace.Market.SeenAt = Stamp;
        }
        _marketplace.CloseOldOffers();
        _marketplace.Average();
        if (!HasMarketFolk)
            return;
        for (var have = _marketplace.Market.Offers.Count(offer => offer.Item.Item == CrowdedKind); have < InTheCrowd; have++)
            OfferSomething(CrowdedKind, Random.Next(86400));
        for (var have = _marketplace.Market.Offers.Count(offer => offer.Seller == 0); have < UsualOffers; have++)
            OfferSomething(0, Random.Next(86400));
        Loop.Every(10, Bustle);
        Loop.Every(60, () => LookAround(_marketplace.Market.SeenAt = Stamp));
    }

    /// <summary>Each minute bots consider every offer of a hero. They buy at a fair price at once, and at a higher one now and
    /// then.</summary>
    void LookAround(long at)
    {
        var life = (long)Setting("MarketMunicipalRateTimeMinute") * 60;
        foreach (
            var offer in _marketplace.Market.Offers.FindAll(offer =>
                offer.Seller != 0 && offer.State == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE && offer.Since <= at && offer.Since + life > at
            )
        )
            if (Chance(Wish(offer)))
                _marketplace.Sell(offer, Random.Next(1, (int)Math.Min(MostBought, offer.Item.Amount) + 1));
    }

    /// <summary>Chance that a bot buys an offer. The limits prevent a profit from buying an item, upgrading it and selling it to
    /// bots.</summary>
    double Wish(Offer offer)
    {
        var worth = (double)Prices.WorthOf(offer.Item);
        if (worth <= 0 || offer.Price > Prices.TraderAsks(offer.Item))
            return 0;
        if (offer.Price <= Prices.FairPrice((long)worth))
            return 1;
        var spare = Math.Max(0, Prices.MostPaid - offer.Price / worth) / (Prices.MostPaid - Prices.Fair);
        return spare * spare;
    }

    void Bustle()
    {
        // Expired offers are replaced at any time, even while nobody plays. Otherwise the market would be empty in the morning.
        var own = _marketplace.Market.Offers.FindAll(offer => offer.Seller == 0);
        var isWatched = Playing.Any(player => player is not Person);
        var deed = Random.Next(10);
        if (own.Count < UsualOffers - 10 || isWatched && deed < 4 && own.Count < UsualOffers + 10)
        {
            OfferSomething(0, 0);
            return;
        }
        if (!isWatched)
            return;
        var offer = own[Random.Next(own.Count)];
        if (deed < 7)
            _marketplace.Sell(offer, (int)offer.Item.Amount);
        else if (deed == 7)
            _marketplace.Remove(offer);
        // Prices only go down: a buyer's request contains no price, so he could pay more than he has seen.
        else if (Math.Max(Prices.FairPrice(Prices.FirstPriceOf(offer.Item)), offer.Price * 9 / 10) is var price && price < offer.Price)
        {
            offer.Price = price;
            _marketplace.TellLookers(offer);
        }
    }

    void OfferSomething(int kind, long age)
    {
        var rows = Tables.MarketItemListTable.arrayData;
        if (rows.Length == 0)
            return;
        if (kind == 0)
            kind = rows[Random.Next(rows.Length)].ItemId;
        if (Tables.ItemTable.TryGetData(kind) is not { MarketGoodsID: > 0 } row)
            return;
        var item = _belongings.Make(new Thing(kind, 1));
        item.Amount = row.MaxStackAmount > 1 ? Random.Next(1, (int)Math.Min(60, row.MaxStackAmount)) : 1;
        if (Tables.ItemEquipmentTable.TryGetData(kind) is { } gear)
        {
            item.Level = Random.Next(Math.Max(1, gear.MaxEquipmentLevel));
            item.Enchant = Chance(0.4) ? Random.Next(1, 8) : 0;
            if (gear.MaxSocketAmount > 0 && Chance(0.3))
                item.Sockets.Add(SomeSocket(row.ItemQualityType));
        }
        else if (Tables.ItemGemTable.TryGetData(kind) is { } gem)
            item.Level = Random.Next(1, gem.MaxGemLevel + 1);
        else if (item.Level > 0)
            item.Level = Random.Next(1, 4);
        var least = Prices.FairPrice(Prices.FirstPriceOf(item));
        _marketplace.Market.Offers.Add(
            new()
            {
                Id = Accounts.NewId(),
                Item = item,
                // Nobody would buy what a trader sells for less.
                Price = Math.Max(least, (long)Math.Min(least * (1 + Random.NextDouble() * 0.25), Prices.TraderAsks(item))),
                State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE,
                Since = Stamp - age,
            }
        );
    }

    HeldSocket SomeSocket(int quality)
    {
        var gems = Tables.ItemGemTable.arrayData.Where(gem => Tables.ItemTable.TryGetData(gem.ItemID)?.ItemQualityType == quality).ToList();
        return gems.Count == 0 ? new(0, GEM_TYPE.GEM_RED) : new(0, (GEM_TYPE)gems[0].GemType, gems[Random.Next(gems.Count)].ItemID, 1);
    }
}
