using System.Globalization;
using Vandor.GameData;

namespace Vandor.LocalServer;

static partial class Errors
{
    public const int NoGoods = 134037,
        SoldOut = 134038,
        NotOfShop = 134059,
        NoSale = 134072,
        NotForCoins = 134089,
        HasAlready = 134090,
        NoTradingPost = 141243;
}

/// <summary>Saved record of purchases of one kind of goods, free pieces included.</summary>
public sealed class Purchase
{
    /// <summary>Number bought in the current limit period.</summary>
    public int Count { get; set; }
    public long Last { get; set; }

    /// <summary>When the next free piece is available.</summary>
    public long FreeFrom { get; set; }

    /// <summary>Bonus points for buying a random box, and when they expire.</summary>
    public int Points { get; set; }
    public long PointsUntil { get; set; }
}

public sealed partial class Character
{
    public Dictionary<int, Purchase> Purchases { get; set; } = [];
}

public sealed partial class GuildBook
{
    /// <summary>Purchases of all members together at the guild's trading post.</summary>
    public Dictionary<int, Purchase> Purchases { get; set; } = [];
}

/// <summary>Server feature: the shops. All goods of a request are checked first, and then either all or none are paid and
/// delivered.</summary>
sealed class Shop : Feature
{
    readonly Belongings _belongings = null!;
    readonly Campaigns _campaigns = null!;
    readonly GuildBooks _guildBooks = null!;
    readonly Guilds _guilds = null!;
    readonly Missions _missions = null!;
    readonly News _news = null!;
    readonly Skills _skills = null!;
    readonly Using _using = null!;

    public const int MissionGoods = 1,
        BonusGauge = 10;

    enum LimitPeriod
    {
        Ever,
        Day,
        Week,
        Month,
        Hours,
    }

    /// <summary>One kind of goods of a request, after its check.</summary>
    sealed record Sold(TData_Goods Goods, int Amount, Purchase Bought, Dictionary<int, Purchase> Book)
    {
        public TData_Mission? Mission { get; init; }
        public long Price { get; init; }
        public List<Thing> Things { get; init; } = [];
    }

    public override void Answers() => Routes.On<PACKET_REQ_BUY_GOODS>(BuyGoods);

    void BuyGoods(Player player, PACKET_REQ_BUY_GOODS request)
    {
        if (request.goods_list.Exists(wanted => wanted.shop_id == 0))
        {
            BuyOfWindow(player, request);
            return;
        }
        var (character, answer, sold) = (player.Character!, new PACKET_ACK_BUY_GOODS(), new List<Sold>());
        foreach (var wanted in request.goods_list)
        {
            answer.result = sold.Exists(line => line.Goods.GoodsID == wanted.goods_id) ? Errors.CannotUse : Check(player, wanted, sold);
            if (answer.result != 0)
                break;
        }
        var paid = new List<HeldItem>();
        if (answer.result == 0)
            answer.result =
                !_belongings.HasRoom(character, sold.Where(line => !IsDrawn(line.Goods)).SelectMany(line => line.Things)) ? Errors.NoRoom
                : !_belongings.Take(character, BillOf(character, sold), paid) ? Errors.TooPoor
                : 0;
        if (answer.result != 0)
        {
            player.Tell(answer);
            return;
        }
        if (paid.Count > 0)
            _belongings.TellItems(player, paid);
        foreach (var line in sold)
        {
            var changed = new List<HeldItem>();
            _belongings.Give(character, line.Things, changed);
            var shop = request.goods_list.Find(wanted => wanted.goods_id == line.Goods.GoodsID)!.shop_id;
            Count(line.Book, line.Goods, line.Bought, line.Amount);
            if (GuildShop(player, shop) is { } guild)
            {
                ShowPurchases(guild);
                _guildBooks.Write(guild, GUILD_LOG_TYPE.GUILD_LOG_BUY_SHOP_ITEM, character.Name, line.Goods.GoodsID, line.Amount);
                _guilds.TellGuild(guild, new() { guild_goods_purchase_info_list = { InfoOf(line.Goods, line.Bought) } });
                Accounts.Save();
            }
            answer.result_list.Add(
                new BUY_GOODS_RESULT
                {
                    goods_id = line.Goods.GoodsID,
                    item_list = { changed.Select(_belongings.InfoOf) },
                    purchase_info = InfoOf(line.Goods, line.Bought),
                }
            );
        }
        player.Tell(answer);
        foreach (var line in sold)
        {
            if (line.Mission is { } mission)
                BeginMission(character, mission);
            _missions.Achieve(player, Merit.Buy, line.Goods.ItemID, line.Amount);
            _missions.Achieve(player, Merit.Spend, line.Goods.CurrencyType, line.Price);
            if (IsDrawn(line.Goods))
                _news.TellJackpots(character, line.Goods.ItemID, line.Things);
            if (IsFull(line.Goods, line.Bought))
                _news.TellFullGauge(character, line.Goods.ItemID);
        }
    }

    /// <summary>Checks one kind of goods. Returns an error, or 0 after adding it to <paramref name="sold"/>.</summary>
    int Check(Player player, GOODS_AMOUNT wanted, List<Sold> sold)
    {
        var (character, amount) = (player.Character!, wanted.amount == 0 ? 1 : wanted.amount);
        if (Tables.GoodsTable.TryGetData(wanted.goods_id) is not { } goods)
            return Errors.NoGoods;
        if (goods.CurrencyType == 0)
            return Errors.NotForCoins;
        if (!Offers(wanted.shop_id, goods))
            return Errors.NotOfShop;
        var guild = GuildShop(player, wanted.shop_id);
        if (guild is null && Array.Exists(Tables.GuildBuildingTable.arrayData, row => IsTradingPost(row, wanted.shop_id)))
            return Errors.NoTradingPost;
        if (
            amount < 1
            || amount > (goods.IsBulkBuyable == 1 ? Math.Max(1, goods.MaxPurchaseCount) : 1)
            || goods.ClassCondition != 0 && goods.ClassCondition != character.Class
            || character.Level < goods.MinLevel
            || goods.MaxLevel > 0 && character.Level > goods.MaxLevel
            || goods.GoodsCondition > 0 && !character.Purchases.ContainsKey(goods.GoodsCondition)
        )
            return Errors.CannotUse;
        var book = guild is null ? character.Purchases : _guildBooks.BookOf(guild).Purchases;
        var bought = PurchaseOf(book, goods);
        var isPeriodic = goods.PurchaseLimitPeriod == (int)LimitPeriod.Hours;
        if (isPeriodic ? bought.Count > 0 || amount > 1 : goods.PurchaseLimitCount > 0 && bought.Count + amount > goods.PurchaseLimitCount)
            return Errors.SoldOut;
        if (IsOwnedForGood(character, goods))
            return Errors.HasAlready;
        if (wanted.buy_discount && !IsOnSale(goods))
            return Errors.NoSale;
        TData_Mission? mission = null;
        if (goods.GoodsType == MissionGoods)
        {
            if (MissionOf(goods) is not { } opened)
                return Errors.NoGoods;
            if (character.Missions.ContainsKey(opened.MissionID))
                return Errors.HasAlready;
            mission = opened;
        }
        else if (!Tables.ItemTable.IsValidData(goods.ItemID))
            return Errors.NoGoods;
        // Free pieces can only be taken one at a time.
        var isFree = goods.FreeOfferCount > bought.Count && bought.FreeFrom <= Stamp;
        if (isFree && amount > 1)
            return Errors.CannotUse;
        // Checked before the prize is drawn: a refusal that depended on it would let the player draw again for free.
        if (
            IsDrawn(goods)
            && InsideFor(character, goods.ItemID)
                .Exists(row => _belongings.FreeIn(character, _belongings.ContainerOf(row.RewardItemID)) < (long)goods.Amount * amount)
        )
            return Errors.NoRoom;
        sold.Add(
            new(goods, amount, bought, book)
            {
                Mission = mission,
                Price = isFree ? 0 : (long)PriceOf(goods) * amount,
                Things = ThingsOf(character, goods, amount, bought),
            }
        );
        return 0;
    }

    /// <summary>Whether the hero has no use for the goods, because he owns the same item without an expiry date: a ticket that works while he
    /// has it, or something to rent of which he can only wear one.</summary>
    bool IsOwnedForGood(Character character, TData_Goods goods) =>
        Tables.ItemTable.TryGetData(goods.ItemID) is { } row
        && (
            row is { ItemType: ItemKind.Token, MaxStackAmount: <= 1 }
            || goods.Duration > 0 && row.ItemType is ItemKind.Costume or ItemKind.Shape or ItemKind.Wing
        )
        && character.Items.Exists(item => item.Item == goods.ItemID && item.Expires == 0);

    /// <summary>Whether the goods are a box that is opened at once. A prize that doesn't fit into the bag comes by mail.</summary>
    static bool IsDrawn(TData_Goods goods) => goods.IsRandomBoxResult is 1 or 2;

    Thing[] BillOf(Character character, List<Sold> sold) =>
        [
            .. sold.GroupBy(line => line.Goods.CurrencyType)
                .SelectMany(one => _belongings.PriceIn(character, one.Key, one.Sum(line => line.Price))),
        ];

    // ---- Offers and prices

    /// <summary>Whether a shop sells these goods. Goods without a shop are sold directly by windows, and each has an entry in the table of
    /// design settings.</summary>
    bool Offers(int shopId, TData_Goods goods) =>
        shopId == 0
            ? Array.Exists(
                Tables.DesignerConfigTable.arrayData,
                row => row.LongValue == goods.GoodsID && row.Name.StartsWith("Goods_", StringComparison.Ordinal)
            )
            : (Tables.ShopGoodsTable.TryGetDataListById(shopId) ?? []).Exists(row =>
                row.GoodsID == goods.GoodsID
                && row.BuildType == 0
                && !Array.Exists(
                    Tables.ServerRemovedGoodsTable.arrayData,
                    gone => gone.ShopID == shopId && gone.Index == row.Index && gone.GoodsID == row.GoodsID
                )
            ) && (goods.EventID == 0 || _campaigns.GoodsOfEvent.Contains(goods.GoodsID));

    static bool IsTradingPost(TData_GuildBuilding row, int shop) =>
        row.BuildingType == (int)GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST && row.Value == shop;

    /// <summary>The player's guild, if its trading post has reached the level of this shop. Shops of lower levels count too, as a member may
    /// have had one open during the upgrade.</summary>
    GUILD_INFO? GuildShop(Player player, int shop) =>
        _guilds.GuildOf(player) is { } guild
        && Array.Exists(
            Tables.GuildBuildingTable.arrayData,
            row =>
                IsTradingPost(row, shop) && row.BuildingLevel <= GuildForts.LevelOf(guild, GUILD_BUILDING_TYPE.GUILD_BUILDING_TRADING_POST)
        )
            ? guild
            : null;

    /// <summary>Whether the goods are on sale now: always, or on certain days of the month or week.</summary>
    bool IsOnSale(TData_Goods goods)
    {
        const int monthly = 1,
            weekly = 2;
        if (
            Tables.GoodsDiscountTable.TryGetData(goods.GoodsID) is not { } sale
            || !DateTime.TryParse(sale.DiscountStart, CultureInfo.InvariantCulture, out var start)
            || !DateTime.TryParse(sale.DiscountEnd, CultureInfo.InvariantCulture, out var end)
            || Clock < start
            || Clock > end
        )
            return false;
        var day = sale.DiscountType == weekly ? (int)Clock.DayOfWeek : Clock.Day;
        return sale.DiscountType switch
        {
            0 => true,
            monthly => sale.DateStart <= day && day <= sale.DateEnd,
            weekly when sale.DateStart < sale.DateEnd => sale.DateStart <= day && day <= sale.DateEnd,
            weekly => sale.DateStart <= day || day <= sale.DateEnd,
            _ => false,
        };
    }

    public int PriceOf(TData_Goods goods) =>
        IsOnSale(goods) ? Tables.GoodsDiscountTable.TryGetData(goods.GoodsID)!.FinalPrice : goods.Price;

    // ---- Delivery

    static bool IsFull(TData_Goods goods, Purchase bought) =>
        goods.GachaBonus > 0 && Campaigns.BonusUntil > 0 && bought.Points > 0 && bought.Points % BonusGauge == 0;

    public List<Thing> ThingsOf(Character character, TData_Goods goods, int amount, Purchase bought)
    {
        var things = new List<Thing>();
        if (goods.GoodsType == MissionGoods) { }
        else if (IsDrawn(goods))
        {
            var isFever = IsFull(goods, bought);
            for (var box = 0L; box < (long)goods.Amount * amount; box++)
                if (Draw(character, goods.ItemID, isFever) is { } row)
                    things.Add(goods.IsRandomBoxResult == 2 ? Grown(row) : _using.Inside(row));
        }
        else
            things.Add(new Thing(goods.ItemID, (long)goods.Amount * amount) { Hours = goods.Duration });
        if (goods.BonusAmount > 0)
            things.Add((goods.BonusItemID, (long)goods.BonusAmount * amount));
        return Prices.CostsTolens(goods) ? things.ConvertAll(static thing => thing with { Belong = BELONG_TYPE.BELONG_PERMANENT }) : things;
    }

    public List<TData_ItemTreasureBoxReward> InsideFor(Character character, int box) =>
        (Tables.ItemTreasureBoxRewardTable.TryGetDataListById(box) ?? []).FindAll(row =>
            row.ClassID == 0 || row.ClassID == character.Class
        );

    public TData_ItemTreasureBoxReward? Draw(Character character, int box, bool isFever = false)
    {
        var inside = InsideFor(character, box);
        int Weight(TData_ItemTreasureBoxReward row) => isFever && row.FeverWeight > 0 ? row.FeverWeight : row.Weight;
        var draw = Random.Next(Math.Max(1, inside.Sum(Weight)));
        return inside.Find(row => (draw -= Weight(row)) < 0);
    }

    /// <summary>An item with random levels, up to the highest that its kind can have.</summary>
    Thing Grown(TData_ItemTreasureBoxReward row)
    {
        var gear = Tables.ItemEquipmentTable.TryGetData(row.RewardItemID);
        int Roll(int most) => Math.Min(most, Random.Next(row.EnchantMin, Math.Max(row.EnchantMin, row.EnchantMax) + 1));
        return _using.Inside(row) with
        {
            Enchant = Roll(gear?.MaxEnchantLevel ?? 0),
            Level = Roll(gear?.MaxEquipmentLevel ?? Tables.ItemCollectionTable.TryGetData(row.RewardItemID)?.MaxLevel ?? 0),
        };
    }

    /// <summary>The goods that a store product currently contains. Goods of a running event replace the usual ones of the same
    /// product.</summary>
    public TData_Goods? GoodsOf(string product)
    {
        var rows = Array.FindAll(
            Tables.GoodsTable.arrayData,
            row => row is { CurrencyType: 0, IAPProductID.Length: > 0 } && row.IAPProductID == product
        );
        return Array.Find(rows, row => _campaigns.GoodsOfEvent.Contains(row.GoodsID))
            ?? Array.Find(rows, row => row.EventID == 0)
            ?? rows.FirstOrDefault();
    }

    // ---- Missions that must be bought

    public TData_Mission? MissionOf(TData_Goods goods) =>
        goods.GoodsType == MissionGoods && Tables.MissionPurchaseTable.TryGetData(goods.GoodsID) is { } row
            ? Tables.MissionTable.TryGetData(row.MissionID)
            : null;

    /// <summary>Whether the hero has this mission. One that must be bought counts nothing before.</summary>
    public static bool HasMission(Character character, TData_Mission row) =>
        row.MissionCategoryType != Missions.PurchasedMission || character.Missions.ContainsKey(row.MissionID);

    public void BeginMission(Character character, TData_Mission row)
    {
        var count = Missions.CountOf(character, row);
        if (row.MissionObjectiveType == (int)Merit.Level)
            count.Value = character.Level;
        Online(character.Id)?.Tell(new PACKET_ACK_MISSION_INFO { mission_info = Missions.InfoOf(row.MissionID, count) });
    }

    // ---- Purchase limits

    public static Purchase PurchaseOf(Dictionary<int, Purchase> book, TData_Goods goods)
    {
        if (!book.TryGetValue(goods.GoodsID, out var bought))
            return new();
        if (IsOver(goods, bought.Last))
            bought.Count = 0;
        if (bought.PointsUntil <= Stamp)
            bought.Points = 0;
        return bought;
    }

    /// <summary>Whether the goods' limit period has ended since this time.</summary>
    static bool IsOver(TData_Goods goods, long then) =>
        (LimitPeriod)goods.PurchaseLimitPeriod switch
        {
            LimitPeriod.Day => DayOf(Stamp) != DayOf(then),
            LimitPeriod.Week => WeekOf(DayOf(Stamp)) != WeekOf(DayOf(then)),
            LimitPeriod.Month => MonthOf(Stamp) != MonthOf(then),
            LimitPeriod.Hours => Stamp >= then + goods.PurchaseLimitHour * 3600L,
            _ => false,
        };

    public override void ClockSetBack(Character hero) => ClockSetBack(hero.Purchases);

    public override void ClockSetBack()
    {
        foreach (var guild in Accounts.Guilds)
            ClockSetBack(_guildBooks.BookOf(guild).Purchases);
    }

    void ClockSetBack(Dictionary<int, Purchase> book)
    {
        foreach (var (id, bought) in book)
            (bought.Last, bought.FreeFrom) = (
                NoLater(bought.Last),
                NoLater(bought.FreeFrom, Tables.GoodsTable.TryGetData(id)?.FreeOfferInterval ?? 0)
            );
    }

    static int MonthOf(long stamp) => DateTimeOffset.FromUnixTimeSeconds(stamp) is var date ? date.Year * 12 + date.Month : 0;

    /// <summary>Whether the hero may order one more at the store. <paramref name="ordered"/> has the times of his orders that aren't
    /// delivered yet, which count as bought.</summary>
    public bool MayOrder(Character character, TData_Goods goods, List<long> ordered) =>
        (goods.LevelLimitedSale == 0 || character.Level >= goods.MinLevel && (goods.MaxLevel <= 0 || character.Level <= goods.MaxLevel))
        && (MissionOf(goods) is not { } mission || ordered.Count == 0 && !character.Missions.ContainsKey(mission.MissionID))
        && (
            goods.PurchaseLimitCount <= 0
            || PurchaseOf(character.Purchases, goods).Count + ordered.Count(then => then == 0 || !IsOver(goods, then))
                < goods.PurchaseLimitCount
        );

    /// <summary>Counts a delivered order. One from an earlier limit period doesn't count towards the current limit.</summary>
    public void CountOrder(Character character, TData_Goods goods, long ordered)
    {
        var bought = PurchaseOf(character.Purchases, goods);
        if (ordered > 0 && IsOver(goods, ordered))
            character.Purchases[goods.GoodsID] = bought;
        else
            Count(character.Purchases, goods, bought, 1);
    }

    void Count(Dictionary<int, Purchase> book, TData_Goods goods, Purchase bought, int amount)
    {
        book[goods.GoodsID] = bought;
        (bought.Count, bought.Last) = (bought.Count + amount, Stamp);
        if (goods.FreeOfferInterval > 0)
            bought.FreeFrom = Stamp + goods.FreeOfferInterval;
        if (goods.GachaBonus > 0 && Campaigns.BonusUntil > 0)
            (bought.Points, bought.PointsUntil) = (bought.Points + 1, Campaigns.BonusUntil);
    }

    /// <summary>A purchase as a packet record. All fields that matter are set, as the client keeps the old value of a missing
    /// one.</summary>
    public static GOODS_PURCHASE_INFO InfoOf(TData_Goods goods, Purchase bought)
    {
        var info = new GOODS_PURCHASE_INFO { goods_id = goods.GoodsID, purchase_count = bought.Count };
        if (goods.FreeOfferInterval > 0)
            info.free_remain_time = (int)Math.Max(0, bought.FreeFrom - Stamp);
        if (goods.PurchaseLimitPeriod == (int)LimitPeriod.Hours)
            info.purchase_time = bought.Count > 0 ? bought.Last : 0;
        if (goods.GachaBonus > 0)
            (info.mileage_point, info.mileage_remain_time) = (bought.Points, bought.PointsUntil);
        return info;
    }

    public override void Entering(Player player, PACKET_ACK_ENTER_CHAR snapshot)
    {
        foreach (var id in player.Character!.Purchases.Keys)
            if (Tables.GoodsTable.TryGetData(id) is { } goods)
                snapshot.goods_purchase_list.Add(InfoOf(goods, PurchaseOf(player.Character.Purchases, goods)));
    }

    /// <summary>Updates the purchases in the guild's info for its members.</summary>
    public void ShowPurchases(GUILD_INFO guild)
    {
        guild.guild_goods_purchase_info_list.Clear();
        foreach (var id in _guildBooks.BookOf(guild).Purchases.Keys)
            if (Tables.GoodsTable.TryGetData(id) is { } goods)
                guild.guild_goods_purchase_info_list.Add(InfoOf(goods, PurchaseOf(_guildBooks.BookOf(guild).Purchases, goods)));
    }

    // ---- Goods sold directly by windows: skill slots, and slots for bag and storage

    void BuyOfWindow(Player player, PACKET_REQ_BUY_GOODS request)
    {
        var (character, answer, grown) = (player.Character!, new PACKET_ACK_BUY_GOODS(), new List<PACKET_ACK_USE_ITEM>());
        // All goods are checked before the first is paid.
        if (
            !request.goods_list.TrueForAll(wanted =>
                wanted.shop_id == 0 && Tables.GoodsTable.TryGetData(wanted.goods_id) is { CurrencyType: not 0 } goods && Offers(0, goods)
            )
        )
        {
            player.Tell(new PACKET_ACK_BUY_GOODS { result = Errors.NoGoods });
            return;
        }
        foreach (var wanted in request.goods_list)
        {
            var goods = Tables.GoodsTable.TryGetData(wanted.goods_id)!;
            if (_skills.BuySkillRoom(player, goods) is { } done)
                answer.result = done;
            else
            {
                var amount = wanted.amountSpecified ? wanted.amount : 1;
                var room = new Thing(goods.ItemID, (long)goods.Amount * amount);
                answer.result =
                    amount < 1
                    || amount > (goods.IsBulkBuyable == 1 ? Math.Max(1, goods.MaxPurchaseCount) : 1)
                    || character.Level < goods.MinLevel
                    || !_using.MayGrow(character, room)
                        ? Errors.CannotUse
                    : !_belongings.Pay(player, goods.CurrencyType, (long)PriceOf(goods) * amount) ? Errors.TooPoor
                    : 0;
                if (answer.result == 0)
                {
                    // Added at once, because the next item of the request is checked against the new size.
                    grown.Add(new() { use_item_id = room.Item });
                    _using.Grow(character, room, grown[^1]);
                    continue;
                }
            }
            if (answer.result != 0)
                break;
            answer.result_list.Add(new BUY_GOODS_RESULT { goods_id = wanted.goods_id });
        }
        player.Tell(answer);
        foreach (var use in grown)
            player.Tell(use);
    }
}
