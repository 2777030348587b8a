using System.Collections;

namespace Vandor.Play.Tests;

/// <summary>
/// A server that is killed while somebody buys, crafts and loots on it. What his game hears goes to the output, line by line: "serial item
/// amount .". SuddenDeathTest starts it, again and again on the same folder.
/// </summary>
static class Mortal
{
    const int Potion = 1001,
        Whetstone = 21,
        Gold = 1,
        Hide = 30001,
        Ore = 30004,
        Gloves = 11401;

    static void Main(string[] folders)
    {
        using var game = new Game(options => options.DataFolder = folders[0]);
        using var hero = Open(game);
        var (random, gloves) = (new Random(), 0);
        var isIn = false;
        // Each line ends in a dot, so that one cut off is known.
        void Say()
        {
            foreach (var (_, record) in hero.Listen())
            foreach (var item in ItemsIn(record))
            {
                isIn |= item.item_id == Gold;
                Console.WriteLine($"{item.serial_number} {item.item_id} {item.amount} .");
            }
        }
        game.Until(
            () =>
            {
                Say();
                return isIn;
            },
            "what he has"
        );
        Console.WriteLine("ready");
        while (true)
        {
            switch (random.Next(4))
            {
                case 0:
                    var buy = new PACKET_REQ_BUY_GOODS
                    {
                        goods_list =
                        {
                            new GOODS_AMOUNT
                            {
                                goods_id = Potion,
                                amount = random.Next(1, 4),
                                shop_id = 1,
                            },
                        },
                    };
                    hero.Say(buy);
                    break;
                case 1:
                    var craft = new PACKET_REQ_CRAFT_ITEM
                    {
                        item_amount = new ITEM_AMOUNT { item_id = Whetstone, amount = random.Next(1, 4) },
                    };
                    hero.Say(craft);
                    break;
                default:
                    var loot = gloves < 3 && random.Next(5) == 0 ? Gloves : Hide;
                    gloves += loot == Gloves ? 1 : 0;
                    game.Server.Loop.Post(() =>
                    {
                        if (Player(game) is { Character: not null } player)
                            game.Server.Game.Give(player, [(loot, 1)]);
                    });
                    break;
            }
            for (var frame = 0; frame < 3; frame++)
            {
                Runtime.Step();
                Say();
            }
        }
    }

    static Player Player(Game game) => game.Server.Game.Wire.Sessions.Select(session => session.Owner).OfType<Player>().FirstOrDefault();

    static Companion Open(Game game)
    {
        var (account, hero) = game.Server.Loop.Ask(() =>
            game.Server.Accounts.All.Where(one => one.Characters.Count > 0).Select(one => (one.Id, one.Characters[0].Id)).FirstOrDefault()
        );
        if (account != null)
            return new Companion(game, account, hero);
        var companion = new Companion(game, "Ash", 1);
        game.Server.Loop.Ask(() =>
        {
            game.Server.Game.Give(Player(game), [(Ore, 9000), (Gold, 1_000_000)]);
            return true;
        });
        return companion;
    }

    /// <summary>What gold and ore there is, and what there was before some of them became potions and whetstones.</summary>
    public static (long Gold, long Ore) Worth(Func<int, long> amount) =>
        (amount(Gold) + amount(20001) * 25 + amount(30101) * 20, amount(Ore) + amount(30101) * 2);

    static IEnumerable<ITEM_INFO> ItemsIn(object value) =>
        value switch
        {
            ITEM_INFO item => [item],
            Protocol.Record record => record
                .GetType()
                .GetProperties()
                .Where(property =>
                    typeof(Protocol.Record).IsAssignableFrom(property.PropertyType) || typeof(IList).IsAssignableFrom(property.PropertyType)
                )
                .SelectMany(property => ItemsIn(property.GetValue(record))),
            IList list => list.Cast<object>().SelectMany(ItemsIn),
            _ => [],
        };
}
