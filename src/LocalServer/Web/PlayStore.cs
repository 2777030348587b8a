using System.Security.Cryptography;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>What somebody ordered at the store: it is his until the game has used it up.</summary>
public sealed class StoreOrder
{
    public string Id { get; set; } = "";
    public string Token { get; set; } = "";
    public string Product { get; set; } = "";

    /// <summary>The goods that the product brought when it was ordered; 0 in older files.</summary>
    public int Goods { get; set; }

    /// <summary>When that was; 0 in older files.</summary>
    public long Ordered { get; set; }
    public string Owner { get; set; } = "";

    /// <summary>Who gets it; 0 where nobody is named, as in older files: then it is whoever shows the proof.</summary>
    public long Hero { get; set; }
    public bool Delivered { get; set; }
    public bool Consumed { get; set; }
    public bool TakenBack { get; set; }
}

public sealed partial class Realm
{
    public List<StoreOrder> Orders { get; set; } = [];
}

/// <summary>A store that never takes money: it knows no way to be paid. What is ordered there is proved to the game server by a token.</summary>
public sealed class PlayStore(LocalGame game)
{
    const int MostOrders = 50;

    sealed record Wish(string owner, string product, string token, long hero);

    /// <summary>Null for what isn't one of its addresses, or no sound request.</summary>
    public string? Answer(string path, string? body)
    {
        if (!path.StartsWith("/store/", StringComparison.Ordinal) || body is null)
            return null;
        Wish? wish;
        try
        {
            wish = JsonSerializer.Deserialize<Wish>(body);
        }
        catch (JsonException)
        {
            return null;
        }
        if (wish is not { owner.Length: > 0 and <= 64 })
            return null;
        return game.Loop.Ask(() =>
            path switch
            {
                "/store/owned" => JsonSerializer.Serialize(
                    new { purchases = Owned(wish.owner).Select(Tell), products = Products.Select(Tell) }
                ),
                "/store/purchase" => Order(wish) is { } order ? JsonSerializer.Serialize(Tell(order)) : null,
                "/store/consume" => Consume(wish) ? "{}" : null,
                _ => null,
            }
        );
    }

    IEnumerable<GameData.TData_Goods> Products =>
        game.Game.Tables.GoodsTable.arrayData.Where(row => row.CurrencyType == 0 && row.IAPProductID is { Length: > 0 });

    IEnumerable<StoreOrder> Owned(string owner) => game.Accounts.Realm.Orders.Where(order => order.Owner == owner && !order.Consumed);

    static object Tell(StoreOrder order) =>
        new
        {
            product_id = order.Product,
            order_id = order.Id,
            purchase_token = order.Token,
            hero = order.Hero,
        };

    // Prices are those that a true store would show; nobody pays them.
    static object Tell(GameData.TData_Goods row) =>
        new
        {
            product_id = row.IAPProductID,
            title = row.Name,
            price = "",
            currency = "",
        };

    StoreOrder? Order(Wish wish)
    {
        if (game.Game.Of<Store>().OfferedTo(wish.hero, wish.product) is not { } goods || Owned(wish.owner).Count() >= MostOrders)
            return null;
        var order = new StoreOrder
        {
            Id = "VND." + Convert.ToHexString(RandomNumberGenerator.GetBytes(8)),
            Token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24)),
            Product = wish.product,
            Goods = goods.GoodsID,
            Ordered = GameServer.Stamp,
            Owner = wish.owner,
            Hero = wish.hero,
        };
        game.Accounts.Realm.Orders.RemoveAll(old => old.Consumed);
        game.Accounts.Realm.Orders.Add(order);
        game.Accounts.Save();
        return order;
    }

    bool Consume(Wish wish)
    {
        if (game.Accounts.Realm.Orders.Find(order => order.Token == wish.token && order.Owner == wish.owner) is not { } order)
            return false;
        order.Consumed = true;
        game.Accounts.Save();
        return true;
    }

    /// <summary>For the game server: whose proof this is.</summary>
    public StoreOrder? Find(string token) => game.Accounts.Realm.Orders.Find(order => order.Token == token);
}
