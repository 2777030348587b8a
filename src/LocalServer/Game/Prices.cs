using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Item prices of traders and of the market's bots. The content check uses them to prove that no trade makes money from
/// nothing.</summary>
public sealed class Prices(GameTables tables)
{
    const int Gold = 1,
        Shard = 13,
        Dust = 14,
        Gear = 14,
        Gem = 15,
        Mount = 16,
        Wing = 19;

    /// <summary>Market bots ask at least <c>Fair</c> times an item's worth, buy at once up to that price, and buy nothing above
    /// <c>MostPaid</c> times its worth. The market's fee lies between the two.</summary>
    public const double Fair = 1.2,
        MostPaid = 1.33;

    /// <summary>Chances that a meal gives a companion the "great" or "very good" multiple of its experience.</summary>
    public const double Great = 0.05,
        VeryGood = 0.1;

    public double UsualMeal =>
        1 + Great * (tables.Setting("ItemCollectionLevelUpGreat") - 1) + VeryGood * (tables.Setting("ItemCollectionLevelUpVeryGood") - 1);

    /// <summary>Share of a sale's price that the market keeps.</summary>
    public float Fee => tables.Setting("MarketSellFees");

    /// <summary>Whether goods cost Tolens, money that players get for Tolens, or real money. All of these are free, so the goods are bound
    /// for good: otherwise the market's bots would turn them into gold.</summary>
    public static bool CostsTolens(TData_Goods goods) =>
        goods.CurrencyType is BlueTolen or GoldTolen or Mileage or ContentsCoin || goods.IAPProductID is { Length: > 1 };

    /// <summary>The price that a trader pays for an item, equal to the one that the client's windows show.</summary>
    public long TraderPays(HeldItem item, long amount) =>
        tables.ItemTable.TryGetData(item.Item) is not { } row
            ? 0
            : row.ItemType switch
            {
                Gem => GemPrice(item.Item, item.Level),
                Gear => tables.EquipmentLevelTable.TryGetData(row.ItemQualityType, item.Level) is { } level
                    ? level.SellPrice + item.Sockets.Sum(socket => GemPrice(socket.Gem, socket.Level))
                    : 0,
                _ => row.SellPrice * amount,
            };

    long GemPrice(int gem, int level) =>
        tables.ItemTable.TryGetData(gem) is { } row ? tables.GemLevelTable.TryGetData(row.ItemQualityType, level)?.SellPrice ?? 0 : 0;

    /// <summary>The lowest price in gold at which any shop sells one of this item.</summary>
    long TraderAsks(int item) =>
        tables
            .GoodsTable.arrayData.Where(goods =>
                goods.ItemID == item && goods is { CurrencyType: Gold, Amount: > 0, Price: > 0, Duration: 0 }
            )
            .Select(goods => (long)LowestPriceOf(goods) / goods.Amount)
            .DefaultIfEmpty(long.MaxValue)
            .Min();

    /// <summary>A shop's price for an item of this kind, raised by the share that upgrades add to the worth of gear.</summary>
    public double TraderAsks(HeldItem item)
    {
        var price = (double)TraderAsks(item.Item);
        return tables.ItemTable.TryGetData(item.Item) is { ItemType: Gear }
            ? price * (double)(WorthOf(item) / Math.Max(1, WorthOf(new HeldItem { Item = item.Item })))
            : price;
    }

    public int LowestPriceOf(TData_Goods goods) =>
        tables.GoodsDiscountTable.TryGetData(goods.GoodsID) is { } sale ? Math.Min(goods.Price, sale.FinalPrice) : goods.Price;

    /// <summary>The lowest price that the market allows for an item.</summary>
    public long FirstPriceOf(HeldItem item)
    {
        if (tables.ItemTable.TryGetData(item.Item) is not { } row)
            return 0;
        var value = ValueOf(item, row);
        value = row.ItemType switch
        {
            Gear => Math.Ceiling(
                value
                    * (
                        (decimal)tables.Setting("MarketBasicCost")
                        + (decimal)tables.Setting("MarketEquipmentLevelRatePer1") * item.Level
                        + (decimal)tables.Setting("MarketEnchantLevelRatePer1") * item.Enchant
                    )
            ),
            >= Mount and <= Wing => value * item.Level,
            _ => value,
        };
        return (long)Math.Ceiling(value * (decimal)row.MarketBasePriceRate);
    }

    /// <summary>An item's market value from its materials and upgrades only, without the market's surcharge for levels.</summary>
    public decimal WorthOf(HeldItem item) =>
        tables.ItemTable.TryGetData(item.Item) is { } row ? Math.Ceiling(ValueOf(item, row) * (decimal)row.MarketBasePriceRate) : 0;

    decimal ValueOf(HeldItem item, TData_Item row)
    {
        long BaseOf(int id) => tables.ItemTable.TryGetData(id)?.BasePrice ?? 0;
        return row.ItemType switch
        {
            Gear => row.BasePrice
                + (tables.EquipmentLevelTable.TryGetDataListById(row.ItemQualityType) ?? [])
                    .Take(item.Level + 1)
                    .Sum(level => level.MysticShardCost * BaseOf(Shard))
                + (tables.EquipmentEnchantTable.TryGetData(item.Enchant)?.MarketVauleCost ?? 0)
                + item.Sockets.Sum(socket => BaseOf(socket.Gem)),
            Gem => row.BasePrice
                + (tables.GemLevelTable.TryGetDataListById(row.ItemQualityType) ?? [])
                    .Take(item.Level + 1)
                    .Sum(level => level.MysticDustCost * BaseOf(Dust)),
            >= Mount and <= Wing => row.BasePrice * (row.ItemQualityType + 1),
            _ => row.BasePrice,
        };
    }

    /// <summary>The price assumed for an item that nobody has sold yet, from its lowest allowed price.</summary>
    public static long FairPrice(long first) => (first * 6 + 4) / 5;
}

static class Designer
{
    /// <summary>A number from the table of design settings, or 0.</summary>
    public static float Setting(this GameTables tables, string name) =>
        Array.Find(tables.DesignerConfigTable.arrayData, row => row.Name == name)?.Value ?? 0;
}
