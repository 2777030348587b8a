using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>What things are worth to traders and to the market's people. The content check proves by it that no money comes of nothing.</summary>
public sealed class Prices(GameTables tables)
{
    const int Gold = 1,
        Shard = 13,
        Dust = 14,
        Gear = 14,
        Gem = 15,
        Mount = 16,
        Wing = 19;

    /// <summary>What the market's people ask at least and pay at once, and above what they pay nothing, by a thing's worth: between the two lies the market's fee.</summary>
    public const double Fair = 1.2,
        MostPaid = 1.33;

    /// <summary>How often a meal does a companion twice the good, or half as much again, as the designers' numbers say.</summary>
    public const double Great = 0.05,
        VeryGood = 0.1;

    public double UsualMeal =>
        1 + Great * (tables.Setting("ItemCollectionLevelUpGreat") - 1) + VeryGood * (tables.Setting("ItemCollectionLevelUpVeryGood") - 1);

    /// <summary>The market keeps this share of what a seller gets.</summary>
    public float Fee => tables.Setting("MarketSellFees");

    /// <summary>What a trader gives, as the windows say.</summary>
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

    /// <summary>For how much gold a shop sells one, on the best of its days.</summary>
    public long TraderAsks(int item) =>
        tables
            .GoodsTable.arrayData.Where(goods =>
                goods.ItemID == item && goods is { CurrencyType: Gold, Amount: > 0, Price: > 0, Duration: 0 }
            )
            .Select(goods => (long)LowestPriceOf(goods) / goods.Amount)
            .DefaultIfEmpty(long.MaxValue)
            .Min();

    public int LowestPriceOf(TData_Goods goods) =>
        tables.GoodsDiscountTable.TryGetData(goods.GoodsID) is { } sale ? Math.Min(goods.Price, sale.FinalPrice) : goods.Price;

    /// <summary>The least price that the market allows for a thing.</summary>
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

    /// <summary>The same without what the market adds for levels: only what it is made of, and what was put into it.</summary>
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

    /// <summary>What is paid for a thing before anybody has sold one.</summary>
    public static long FairPrice(long first) => (first * 6 + 4) / 5;
}

static class Designer
{
    /// <summary>What the game's designers have set, or 0.</summary>
    public static float Setting(this GameTables tables, string name) =>
        Array.Find(tables.DesignerConfigTable.arrayData, row => row.Name == name)?.Value ?? 0;
}
