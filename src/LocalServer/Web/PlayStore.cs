using System.Security.Cryptography;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>Saved record of an order at the store.</summary>
public sealed class StoreOrder
{
    public string Id { get; set; } = "";
    public string Token { get; set; } = "";
    public string Product { get; set; } = "";

    /// <summary>Id of the goods that the product contained when it was ordered; 0 in older files.</summary>
    public int Goods { get; set; }

    /// <summary>Time of the order; 0 in older files.</summary>
    public long Ordered { get; set; }
    public string Owner { get; set; } = "";

    /// <summary>Id of the hero who gets the goods. 0 in older files: then any hero with the order's token gets them.</summary>
    public long Hero { get; set; }
    public bool Delivered { get; set; }
    public bool Consumed { get; set; }
    public bool TakenBack { get; set; }
}

public sealed partial class Realm
{
    public List<StoreOrder> Orders { get; set; } = [];
}

/// <summary>A store for trying out purchases, which never takes money. The game server recognises an order by its token.</summary>
public sealed class PlayStore(LocalGame game)
{
    const int MostOrders = 50;

    sealed record Wish(string owner, string product, string token, long hero);

    /// <summary>The answer to a request, or null for an unknown address or an invalid request.</summary>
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

    // A real store would show its prices; this one has none.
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

    /// <summary>Finds an order by its token, for the game server.</summary>
    public StoreOrder? Find(string token) => game.Accounts.Realm.Orders.Find(order => order.Token == token);
}
