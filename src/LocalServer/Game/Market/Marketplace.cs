/*
 * Keeps the offers of heroes and bots in the saved realm and leads them from listing to payment.
 * An item leaves its seller when it is put up and lives in the offer, which is READY for ten
 * seconds and then on SALE until it is sold out, withdrawn or expired. A hero's earnings wait as a
 * count in Sold until he collects them, while bots' offers just vanish at their end. Prices of
 * heroes' sales feed the averages, which a timer rebuilds and which limit and propose new prices.
 * MarketFolk works on the same list and buys through the same Sell.
 */
using System.Text.Json.Serialization;

namespace Vandor.LocalServer;

/// <summary>Saved record of the market: its offers and recent sales.</summary>
public sealed class Market
{
    /// <summary>
    /// A hero's sold-out and expired offers stay in this list until he collects them, so code that
    /// looks for goods on sale has to check the state.
    /// </summary>
    public List<Offer> Offers { get; set; } = [];

    /// <summary>The last prices at which players' offers without gems were sold, by item, level and enchantment. Older versions stored those
    /// with gems, too, as "HeroSales", and before that also those of bots' offers, as "Sales".</summary>
    [JsonPropertyName("PlainSales")]
    public Dictionary<string, List<long>> Sales { get; set; } = [];

    /// <summary>When the market's bots last looked at all offers, on the server's clock.</summary>
    public long SeenAt { get; set; }
}

/// <summary>An offer on the market. The item's amount is what is left of it.</summary>
public sealed class Offer
{
    public long Id { get; set; }

    /// <summary>Id of the hero who sells it; 0 for the market's bots.</summary>
    public long Seller { get; set; }
    public HeldItem Item { get; set; } = new();

    /// <summary>Number of pieces sold whose price hasn't been collected yet.</summary>
    public int Sold { get; set; }
    /// <summary>
    /// Price of one piece in gold, not of the whole offer.
    /// </summary>
    public long Price { get; set; }
    /// <summary>
    /// Goes from READY to SALE, then to SOLD_OUT or EXPIRED, and becomes NONE when Remove takes the
    /// offer off the list.
    /// </summary>
    public MARKET_ITEM_STATE State { get; set; }
    /// <summary>
    /// Start of the offer's life in seconds on the server's clock. It isn't renewed when READY
    /// turns to SALE, so the waiting time counts as well.
    /// </summary>
    public long Since { get; set; }
}

/// <summary>
/// A log entry with its own copy of the numbers, so it stays readable after the offer is gone.
/// Price is the sum for all pieces of the deal, and Fee is 0 for purchases and expired offers.
/// </summary>
public sealed class Deal
{
    public long Id { get; set; }
    public MARKET_LOG_TYPE Kind { get; set; }
    public int Item { get; set; }
    public int Amount { get; set; }
    public int Price { get; set; }
    public int Fee { get; set; }
    public long At { get; set; }
}

public sealed partial class Realm
{
    public Market Market { get; set; } = new();
}

public sealed partial class Character
{
    /// <summary>The hero's past market deals, newest first.</summary>
    public List<Deal> Deals { get; set; } = [];
}

public partial class Player
{
    /// <summary>Id of the item whose offers the player has open.</summary>
    public int LooksFor;
}

static partial class Errors
{
    public const int GuestsMayNotTrade = 150030,
        WrongPrice = 150031,
        TooManyOffers = 150032,
        NotForSale = 150033,
        OfferGone = 150034,
        OwnOffer = 150035,
        TooFewCoins = 150036,
        WrongAmount = 150037,
        NothingToCollect = 150038,
        IsBound = 150039;
}

/// <summary>Server feature: the market, where heroes sell items to each other. An offer stays until it is sold or expires, and the seller
/// collects the money himself.</summary>
sealed class Marketplace : Feature
{
    readonly Belongings _belongings = null!;
    readonly Gear _gear = null!;
    readonly Items _items = null!;
    readonly MarketFolk _marketFolk = null!;

    const int MarketTicket = 132;
    const double ReadyAfter = 10;
    const int RememberedSales = 20;

    /// <summary>
    /// Average price by KeyOf, worked out from Market.Sales and not saved. A missing key means that
    /// no sale is remembered, and the readers then use the fair price.
    /// </summary>
    readonly Dictionary<string, long> _averages = [];

    public Market Market => Accounts.Realm.Market;

    public override void Answers()
    {
        Routes.On<PACKET_REQ_REGISTER_MARKET_ITEM>(PutUp);
        Routes.On<PACKET_REQ_BUY_MARKET_ITEM>(BuyOffer);
        Routes.On<PACKET_REQ_CANCEL_MARKET_ITEM>(Withdraw);
        Routes.On<PACKET_REQ_COLLECT_MARKET_PAYMENT>(Collect);
        Routes.On<PACKET_REQ_SALE_MARKET_CATEGORY_LIST>(
            (player, request) =>
            {
                var answer = new PACKET_ACK_SALE_MARKET_CATEGORY_LIST();
                var counts = OffersFor(player).GroupBy(offer => offer.Item.Item).ToDictionary(kind => kind.Key, kind => kind.Count());
                foreach (var row in Tables.MarketItemListTable.arrayData)
                    if (row.SubCategoryID == request.category_id)
                        answer.market_category_list.Add(
                            new() { item_id = row.ItemId, registered_count = counts.GetValueOrDefault(row.ItemId) }
                        );
                player.Tell(answer);
            }
        );
        Routes.On<PACKET_REQ_SALE_MARKET_ITEM_LIST>(
            (player, request) =>
            {
                player.LooksFor = request.item_id;
                player.Tell(
                    new PACKET_ACK_SALE_MARKET_ITEM_LIST
                    {
                        market_item_list = { OffersFor(player).Where(offer => offer.Item.Item == request.item_id).Select(InfoOf) },
                    }
                );
            }
        );
        Routes.On<PACKET_REQ_MARKET_PRICE>(TellPrice);
        // OpenMarket puts saved offers that are still READY on sale, since PutUp's timers don't
        // outlive the server. It also calls CloseOldOffers and Average, so averages are there
        // before the first ten minutes have passed.
        Loop.Post(_marketFolk.OpenMarket);
        Loop.Every(10, CloseOldOffers);
        Loop.Every(600, Average);
    }

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot)
    {
        // Offers in every state are sent, so that the hero also sees those that were sold or
        // expired while he was away.
        snapshot.managed_market_item_list.AddRange(Market.Offers.Where(offer => offer.Seller == player.Character!.Id).Select(InfoOf));
        snapshot.market_log_list.AddRange(player.Character!.Deals.Select(InfoOf));
    }

    /// <summary>Removes a deleted hero's offers, as nobody could collect their price.</summary>
    public override void Deleting(Character hero)
    {
        // FindAll gives a list of its own, so Remove can change Market.Offers during the loop.
        foreach (var offer in Market.Offers.FindAll(offer => offer.Seller == hero.Id))
            Remove(offer);
    }

    IEnumerable<Offer> OffersFor(Player player) =>
        Market.Offers.Where(offer => offer.State == MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE && offer.Seller != player.Character!.Id);

    /// <summary>Whether the player may trade. A setting can require a linked account, so that nobody trades from guest accounts that are
    /// soon given up.</summary>
    bool MayTrade(Player player) => Setting("MarketGuestTrade") > 0 || player.Account is { Member.Length: > 0 };

    // All fields are always set, because the client reads a missing state as "none".
    MARKET_ITEM_INFO InfoOf(Offer offer) =>
        new()
        {
            market_item_id = offer.Id,
            item_info = _belongings.InfoOf(offer.Item),
            sold_amount = offer.Sold,
            unit_price = offer.Price,
            state = offer.State,
            create_time = offer.Since,
        };

    static MARKET_LOG_INFO InfoOf(Deal deal) =>
        new()
        {
            market_log_id = deal.Id,
            log_type = deal.Kind,
            item_id = deal.Item,
            amount = deal.Amount,
            price = deal.Price,
            fees = deal.Fee,
            create_time = deal.At,
        };

    // ---- Selling

    void PutUp(Player player, PACKET_REQ_REGISTER_MARKET_ITEM request)
    {
        var (character, answer) = (player.Character!, new PACKET_ACK_REGISTER_MARKET_ITEM());
        // May be null. MayPutUp turns that into an error, so below the check the item is known to
        // exist.
        var item = Belongings.Held(player, request.serial_number);
        answer.result = MayPutUp(player, item, request.amount, request.unit_price);
        if (answer.result != 0)
        {
            player.Tell(answer);
            return;
        }
        var changed = new List<HeldItem>();
        // Must be built before Lose, as it compares with the amount still held. A whole stack
        // keeps its serial number; if 5 of 20 are sold, those 5 get a new one, because the 15 that
        // stay with the hero keep the old one.
        var offer = new Offer
        {
            Id = Accounts.NewId(),
            Seller = character.Id,
            Item = item!.Copy(request.amount == item.Amount ? item.Serial : Accounts.NewId(), request.amount),
            Price = request.unit_price,
            State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY,
            Since = Stamp,
        };
        Belongings.Lose(character, item, request.amount, changed);
        Market.Offers.Add(offer);
        Accounts.Save();
        // Keep this order: the first answer explains to the client why the second one removes a potion.
        answer.market_item_info = InfoOf(offer);
        player.Tell(answer);
        _belongings.TellGone(player, changed);
        Loop.After(
            ReadyAfter,
            () =>
            {
                // The hero may have withdrawn the offer during the wait. It must not come back on
                // sale then, as he already has the item again.
                if (offer.State != MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY || !Market.Offers.Contains(offer))
                    return;
                offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE;
                Accounts.Save();
                TellSeller(offer);
            }
        );
    }

    /// <summary>
    /// Gives 0 if the item may be put up, otherwise the first error that applies. The order
    /// matters: the null check protects the checks after it, and the amount must be at least 1
    /// before the price limit is divided by it.
    /// </summary>
    int MayPutUp(Player player, HeldItem? item, int amount, long price)
    {
        if (!MayTrade(player))
            return Errors.GuestsMayNotTrade;
        if (item is null)
            return Errors.NoItem;
        if (!_items.MayGo(item) || item.InUse || item.Called || Tables.ItemTable.TryGetData(item.Item) is not { MarketGoodsID: > 0 })
            return Errors.NotForSale;
        if (item.BelongWhole != BELONG_TYPE.BELONG_NONE)
            return Errors.IsBound;
        if (_gear.IsBroken(item))
            return Errors.Broken;
        if (amount < 1 || amount > item.Amount || amount > (int)Setting("MarketUseItemNumberMax"))
            return Errors.WrongAmount;
        // Sold-out and expired offers count, too, so a hero has to collect them to get their
        // places back.
        if (Market.Offers.Count(offer => offer.Seller == player.Character!.Id) >= (int)Setting("MarketSellGoodsMaxNumber"))
            return Errors.TooManyOffers;
        // The last limit is for the whole offer, split among its pieces and rounded down: with a
        // maximum of 1000 and 3 pieces, 333 is allowed for each, which makes 999.
        return price < Prices.FirstPriceOf(item) || price > HighestPriceOf(item) || price > (long)Setting("MarketRequestMaxCost") / amount
            ? Errors.WrongPrice
            : 0;
    }

    /// <summary>
    /// Takes back offers that are READY or on SALE; sold-out and expired ones are settled by
    /// Collect.
    /// </summary>
    void Withdraw(Player player, PACKET_REQ_CANCEL_MARKET_ITEM request)
    {
        var (character, answer) = (player.Character!, new PACKET_ACK_CANCEL_MARKET_ITEM());
        if (
            Market.Offers.Find(offer => offer.Id == request.market_item_id && offer.Seller == character.Id) is not { } offer
            || offer.State is not (MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY or MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
        )
            answer.result = Errors.OfferGone;
        else
        {
            // If some pieces were sold meanwhile, their money must be collected first.
            if (offer.Sold == 0)
            {
                var changed = new List<HeldItem>();
                Remove(offer);
                _belongings.Return(character, offer.Item, changed);
                _belongings.TellItems(player, changed);
                Accounts.Save();
            }
            // After a withdrawal this carries the state NONE. If money is waiting, it shows the
            // unchanged offer with its sold amount, and the result is still 0.
            answer.market_item_info = InfoOf(offer);
        }
        player.Tell(answer);
    }

    /// <summary>
    /// Doesn't hand back the item or save: Withdraw and Collect return what is left themselves. The
    /// state is changed before the notice, since the notice carries it.
    /// </summary>
    public void Remove(Offer offer)
    {
        Market.Offers.Remove(offer);
        offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_NONE;
        TellLookers(offer);
    }

    /// <summary>
    /// Pays for the sold pieces of the requested offers and closes those that have ended. Ids of
    /// other heroes' offers or of offers with nothing to settle are passed over, and an error is
    /// given only if none remain.
    /// </summary>
    void Collect(Player player, PACKET_REQ_COLLECT_MARKET_PAYMENT request)
    {
        var (character, answer, changed) = (player.Character!, new PACKET_ACK_COLLECT_MARKET_PAYMENT(), new List<HeldItem>());
        var asked = request.market_item_id_list.ToHashSet();
        var settled = Market.Offers.FindAll(offer =>
            offer.Seller == character.Id
            && asked.Contains(offer.Id)
            && (
                offer.Sold > 0 || offer.State is MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT or MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED
            )
        );
        if (settled.Count == 0)
            answer.result = Errors.NothingToCollect;
        foreach (var offer in settled)
        {
            // With a fee of 5 %, 3 sold pieces at 100 make 300, and the hero gets 285. An expired
            // offer without sales makes 0 and pays nothing.
            var sum = offer.Price * offer.Sold;
            if (sum > 0)
                _belongings.Give(character, [(GoldItem, sum - FeeOf(sum))], changed);
            offer.Sold = 0;
            // An offer still on sale stays on the list with its count back at 0 and can go on
            // selling. Any other has ended, so its unsold pieces go back to the hero.
            if (offer.State != MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE)
            {
                if (offer.Item.Amount > 0)
                    _belongings.Return(character, offer.Item, changed);
                Remove(offer);
            }
            answer.market_item_list.Add(InfoOf(offer));
        }
        if (changed.Count > 0)
            _belongings.TellItems(player, changed);
        if (settled.Count > 0)
            Accounts.Save();
        player.Tell(answer);
    }

    /// <summary>
    /// Rounds down, in favour of the seller. Decimal keeps exact products exact: 29 % of 100 is 29,
    /// whereas a double gives slightly less and would be cut to 28.
    /// </summary>
    long FeeOf(long sum) => (long)(sum * (decimal)Prices.Fee);

    // ---- Buying

    void BuyOffer(Player player, PACKET_REQ_BUY_MARKET_ITEM request)
    {
        var (character, answer, changed) = (player.Character!, new PACKET_ACK_BUY_MARKET_ITEM(), new List<HeldItem>());
        var offer = Market.Offers.Find(offer => offer.Id == request.market_item_id);
        answer.result = MayBuy(player, offer, request.amount);
        if (answer.result == 0)
        {
            // MayBuy has just checked the gold, the coins and the room, so nothing below has to be
            // undone.
            var sum = offer!.Price * request.amount;
            _belongings.Take(character, [(GoldItem, sum), (ContentsCoin, CoinsFor(character, offer.Item.Item, sum))], changed);
            // The buyer's pieces are a copy with a new serial number, because the offer keeps its
            // own item for the pieces that are left.
            _belongings.Return(character, offer.Item.Copy(Accounts.NewId(), request.amount), changed);
            _belongings.TellItems(player, changed);
            Sell(offer, request.amount);
            Write(character, MARKET_LOG_TYPE.MARKET_LOG_TYPE_BUY, offer, request.amount, sum, 0);
            // Taken after Sell, so the buyer sees the remaining amount and, if he took the last
            // piece, SOLD_OUT.
            answer.market_item_info = InfoOf(offer);
            Accounts.Save();
        }
        player.Tell(answer);
    }

    int MayBuy(Player player, Offer? offer, int amount)
    {
        var character = player.Character!;
        if (!MayTrade(player))
            return Errors.GuestsMayNotTrade;
        // Also catches an offer that wasn't found, so the offer isn't null from here on.
        if (offer is not { State: MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE })
            return Errors.OfferGone;
        if (offer.Seller == character.Id)
            return Errors.OwnOffer;
        if (amount < 1 || amount > offer.Item.Amount)
            return Errors.WrongAmount;
        if (!_belongings.HasRoom(character, offer.Item, amount))
            return Errors.NoRoom;
        var sum = offer.Price * amount;
        return _belongings.AmountOf(character, GoldItem) < sum ? Errors.TooPoor
            : _belongings.AmountOf(character, ContentsCoin) < CoinsFor(character, offer.Item.Item, sum) ? Errors.TooFewCoins
            : 0;
    }

    /// <summary>The market's fee for a buyer. A ticket makes it free.</summary>
    long CoinsFor(Character character, int item, long sum)
    {
        if (character.Items.Exists(held => held.Item == MarketTicket && !held.HasRunOut))
            return 0;
        double price = sum;
        // The coins grow with the sum as a power. With the values 1.5, 1 and 2, a sum of 10000
        // gives 1000000 / 20000 * 2 = 100 coins. Fractions are dropped.
        var coins = (long)(
            Math.Pow(price, Setting("T_Coin_Formula_Value_1"))
            / (price * Setting("T_Coin_Formula_Value_2") + price)
            * Setting("T_Coin_Formula_Value_3")
        );
        // Items that require a ticket cost at least the minimum, however small the sum. Others are
        // free below the gold limit.
        return Tables.MarketItemListTable.TryGetData(item) is { RequireTicket: > 0 } ? Math.Max(coins, (long)Setting("MarketCoinMinAmount"))
            : sum < (long)Setting("MarketCoinMinGoldPrice") ? 0
            : coins;
    }

    /// <summary>Marks some pieces of an offer as sold, to a player or a bot.</summary>
    public void Sell(Offer offer, int amount)
    {
        // The caller must have made sure that the amount is between 1 and what is left, as it
        // isn't checked here.
        var sum = offer.Price * amount;
        // The fee is calculated from the whole sum that will be paid out, so that the rounded fees of single sales add up to it.
        var fee = FeeOf(offer.Price * (offer.Sold + amount)) - FeeOf(offer.Price * offer.Sold);
        offer.Item.Amount -= amount;
        // Raised only after the fee was worked out from the old count. At 5 %, two single pieces
        // at 30 cost 1 and then 3 - 1 = 2, together the 3 that Collect takes from 60.
        offer.Sold += amount;
        if (offer.Item.Amount <= 0)
            offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_SOLD_OUT;
        // Sales of bots' offers don't count for the average price that the client proposes, since bots ask more than they pay.
        if (offer.Seller != 0)
            RememberPrice(offer);
        // A hero's sold-out offer stays for Collect. If the seller is a bot or no longer exists,
        // nobody will collect, so the offer goes as soon as it is empty.
        if (offer.Seller != 0 && CharacterOf(offer.Seller) is { } seller)
        {
            TellSeller(offer);
            Write(seller, MARKET_LOG_TYPE.MARKET_LOG_TYPE_SELL, offer, amount, sum, fee);
            Accounts.Save();
        }
        else if (offer.Item.Amount <= 0)
            Market.Offers.Remove(offer);
        TellLookers(offer);
    }

    // ---- Prices

    void RememberPrice(Offer offer)
    {
        // Averages are kept by item, level and enchantment only, so a price with gems would count for plain gear.
        if (offer.Item.Sockets.Exists(static socket => socket.Gem > 0))
            return;
        // Starts a new list at the first sale of this kind. Each sale adds the price of one piece
        // once, whether 1 or 10 pieces were sold, and the oldest price drops out beyond the limit.
        var sales = Market.Sales.TryGetValue(KeyOf(offer.Item), out var known) ? known : Market.Sales[KeyOf(offer.Item)] = [];
        sales.Add(offer.Price);
        if (sales.Count > RememberedSales)
            sales.RemoveAt(0);
    }

    static string KeyOf(HeldItem item) => KeyOf(item.Item, item.Level, item.Enchant);

    /// <summary>
    /// These keys are saved with the sales, so another format would lose the known prices. Item
    /// 30001 without level and enchantment is "30001/0/0".
    /// </summary>
    static string KeyOf(int item, int level, int enchant) => FormattableString.Invariant($"{item}/{level}/{enchant}");

    long HighestPriceOf(HeldItem item)
    {
        // An unknown average counts as 0, so the fair price is then the base. A low average can't
        // push the limit below what the fair price allows.
        var usual = Math.Max(Prices.FairPrice(Prices.FirstPriceOf(item)), _averages.GetValueOrDefault(KeyOf(item)));
        // Cuts to one decimal before rounding up, so tiny fractions don't raise the limit: a base
        // of 101 with a rate of 0.01 gives 102.01, then 102.0 and 102, but a base of 105 with 0.5
        // gives 157.5 and 158.
        return (long)Math.Ceiling(Math.Truncate(usual * (1 + (decimal)Setting("MarketLimitMaxRate")) * 10) / 10);
    }

    public void Average()
    {
        _averages.Clear();
        // The lists are never empty, since RememberPrice adds a price as soon as it creates one;
        // Average would throw on an empty list. Halves round to the even number, so 100 and 101
        // give 100.
        foreach (var (key, sales) in Market.Sales)
            _averages[key] = (long)Math.Round(sales.Average());
        // The notice contains no prices; TellPrice answers with them when a client asks.
        foreach (var player in Playing)
            player.Tell(new PACKET_NTF_MARKET_PRICE_UPDATED());
    }

    // The answer repeats the whole request, as the client finds the price by it.
    void TellPrice(Player player, PACKET_REQ_MARKET_PRICE request)
    {
        // Gives the average of remembered sales or, without any, the fair price of a plain item
        // made up just for this question.
        var answer = new PACKET_ACK_MARKET_PRICE();
        var (item, level, enchant) = (request.item_id, request.equipment_level, request.enchant_level);
        if (Tables.ItemTable.TryGetData(item) is not { MarketGoodsID: > 0 } || level is < 0 or > 1000 || enchant is < 0 or > 1000)
            answer.result = Errors.NotForSale;
        else
            answer.market_price = new()
            {
                item_id = item,
                equipment_level = level,
                enchant_level = enchant,
                update_time = Stamp,
                current_price = _averages.TryGetValue(KeyOf(item, level, enchant), out var average)
                    ? average
                    : Prices.FairPrice(
                        Prices.FirstPriceOf(
                            new()
                            {
                                Item = item,
                                Level = level,
                                Enchant = enchant,
                            }
                        )
                    ),
            };
        player.Tell(answer);
    }

    // ---- Timers

    public override void ClockSetBack()
    {
        // An offer dated after the new time would expire too late, and until then the market's
        // bots would pass over it.
        foreach (var offer in Market.Offers)
            offer.Since = NoLater(offer.Since);
    }

    /// <summary>Closes expired offers. Their items wait for the owner to collect them.</summary>
    public void CloseOldOffers()
    {
        // The setting is in minutes, the clock in seconds: 1440 becomes 86400.
        var life = (long)Setting("MarketMunicipalRateTimeMinute") * 60;
        var old = Market.Offers.FindAll(offer =>
            offer.State is MARKET_ITEM_STATE.MARKET_ITEM_STATE_SALE or MARKET_ITEM_STATE.MARKET_ITEM_STATE_READY
            && offer.Since + life <= Stamp
        );
        foreach (var offer in old)
        {
            // Nobody could collect this offer, so it goes at once together with its item.
            if (offer.Seller == 0 || CharacterOf(offer.Seller) is not { } seller)
            {
                Remove(offer);
                continue;
            }
            // Set before the notices, which carry the state. Sold stays as it is, so Collect still
            // pays for pieces sold earlier.
            offer.State = MARKET_ITEM_STATE.MARKET_ITEM_STATE_EXPIRED;
            TellSeller(offer);
            TellLookers(offer);
            // Logs just the unsold rest, as earlier sales have their own entries.
            Write(seller, MARKET_LOG_TYPE.MARKET_LOG_TYPE_FAILED, offer, (int)offer.Item.Amount, offer.Price * offer.Item.Amount, 0);
        }
        // This runs every ten seconds, so it saves only if something has changed.
        if (old.Count > 0)
            Accounts.Save();
    }

    // ---- Notices

    void TellSeller(Offer offer) =>
        Online(offer.Seller)?.Tell(new PACKET_ACK_UPDATE_MANAGED_MARKET_ITEM { market_item_list = { InfoOf(offer) } });

    /// <summary>Sends a changed offer to the players who have this item's offers open.</summary>
    public void TellLookers(Offer offer)
    {
        // The seller is left out, as his own offers aren't in the list that he has open;
        // TellSeller keeps him informed.
        foreach (var player in Playing)
            if (player.LooksFor == offer.Item.Item && player.Character!.Id != offer.Seller)
                player.Tell(new PACKET_NTF_SALE_MARKET_ITEM_LIST { market_item_list = { InfoOf(offer) } });
    }

    /// <summary>
    /// Adds the deal to the hero's log even if he is offline; he then gets it from Entering.
    /// </summary>
    void Write(Character character, MARKET_LOG_TYPE kind, Offer offer, int amount, long price, long fee)
    {
        var deal = new Deal
        {
            Id = Accounts.NewId(),
            Kind = kind,
            Item = offer.Item.Item,
            Amount = amount,
            Price = (int)price,
            Fee = (int)fee,
            At = Stamp,
        };
        character.Deals.Insert(0, deal);
        // Entries are inserted at the front, so cutting off the end drops the oldest: with a limit
        // of 50, the 51st goes.
        var most = (int)Setting("MarketBasicListNumber");
        if (character.Deals.Count > most)
            character.Deals.RemoveRange(most, character.Deals.Count - most);
        Online(character.Id)?.Tell(new PACKET_ACK_UPDATE_MARKET_LOG { market_log_list = { InfoOf(deal) } });
    }
}
