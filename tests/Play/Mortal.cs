/*
 * Runs a server and one hero's connection in a loop that ends only when the process is killed, and
 * prints what the hero was told, so that it can be compared with what the next start finds saved.
 * Main prints the prices and saved payments, opens the hero, waits for his belongings, sends him
 * to a place with Venture, and then buys, crafts and loots at random. Say must be called
 * throughout, because it prints what has arrived and also answers changes of zone. Worth converts
 * amounts of items into gold and ore with the prices that were printed.
 */
using System.Collections;

namespace Vandor.Play.Tests;

/// <summary>A server that is killed while a hero buys, crafts and loots: in the world, with a bet on a running race, in a dungeon, or in a
/// guild war. Everything that the hero's client is sent is written to the output, one entry a line: "serial item amount .", or "name amount
/// ." for payments in advance. At the start, the saved state of those payments is written as "name amount !". SuddenDeathTest starts this
/// program again and again with the same folder.</summary>
static class Mortal
{
    /// <summary>
    /// Potion is an entry of the shop and Whetstone a recipe, not the items that come out of them.
    /// Worth counts those as 20001 and 30101.
    /// </summary>
    const int Potion = 1001,
        Whetstone = 21,
        Gold = 1,
        Hide = 30001,
        Ore = 30004,
        Gloves = 11401,
        RaceCoin = 15,
        Dungeon = 2001,
        WarZone = 11000,
        TowerBuff = 11;

    static void Main(string[] args)
    {
        var life = int.Parse(args[1]);
        // Four lives share a day, and each goes to a different place. Life 6 runs 6 / 4 = 1 day
        // ahead and gets kind 6 % 4 = 2, the dungeon. The shift is set before the Game is made, so
        // that the server starts on that day.
        GameServer.Ahead = life / 4 * 86400L;
        using var game = new Game(options => (options.DataFolder, options.Born) = (args[0], hero => (hero.Level, hero.Quest) = (20, 0)));
        // Read before the hero connects, so that it shows what the last life left behind. ToList
        // runs the lazy iterators inside the server's loop; otherwise they would read its state
        // from this thread.
        foreach (
            var (name, amount) in game.Server.Loop.Ask(() => Prices(game.Server.Game.Tables).Concat(Books(game.Server.Accounts)).ToList())
        )
            Console.WriteLine($"{name} {amount} !");
        using var hero = Open(game);
        var (random, gloves) = (new Random(), 0);
        // Becomes true with the first gold that is reported and stays true. It is the sign that
        // the hero's belongings have arrived, so he must own gold.
        var isIn = false;
        // Each line ends with a dot, so that the reader can recognise one that was cut off.
        void Say()
        {
            foreach (var (_, record) in hero.Listen())
            {
                if (record is PACKET_ACK_MOVE_ZONE)
                    hero.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
                if (PromiseIn(record) is { } name)
                    Console.WriteLine($"{name} 1 .");
                // One packet may confirm a payment and carry items as well, so both are looked
                // for.
                foreach (var item in ItemsIn(record))
                {
                    isIn |= item.item_id == Gold;
                    Console.WriteLine($"{item.serial_number} {item.item_id} {item.amount} .");
                }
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
        // Comes after the first report of his belongings and before Venture makes a payment.
        Console.WriteLine("ready");
        Venture(game, hero, life % 4);
        // No round waits for the answer to its request, so the process can be killed between a
        // payment and its confirmation.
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
                // Half of all rounds loot. One in five of these gives gloves until three have been
                // chosen in this life, and the rest give hides.
                default:
                    var loot = gloves < 3 && random.Next(5) == 0 ? Gloves : Hide;
                    gloves += loot == Gloves ? 1 : 0;
                    game.Server.Loop.Post(() =>
                    {
                        // The player is looked up when the job runs, because he may have no
                        // character at that moment. The loot is then dropped.
                        if (Player(game) is { Character: not null } player)
                            game.Server.Game.Of<Belongings>().Give(player, [(loot, 1)]);
                    });
                    break;
            }
            // Gives the answer a few frames to arrive. What takes longer is printed in a later
            // round.
            for (var frame = 0; frame < 3; frame++)
            {
                Runtime.Step();
                Say();
            }
        }
    }

    /// <summary>The name of a payment in advance that this packet confirms: a bet, an entry to a dungeon, or support in a war.</summary>
    static string PromiseIn(Protocol.Record record) =>
        record switch
        {
            PACKET_ACK_PET_RACE_BETTING { result: 0 } bet => $"race-{bet.race_index}",
            PACKET_ACK_DUNGEON_ENTERCOUNT { limit_count: > 0 } => $"dungeon-{GameServer.Stamp / 86400}",
            PACKET_NTF_RESERVED_GUILD_SUPPORT { reserved_guild_buff_group_list.Count: > 0 } => "war",
            _ => null,
        };

    /// <summary>
    /// Worth asks for these names, so they must match. A purchase leaves the total unchanged: at a
    /// price of 50, three potions take 150 gold away and count as 150. Single throws unless the
    /// recipe has exactly one row for ore.
    /// </summary>
    static IEnumerable<(string Name, long Amount)> Prices(GameData.GameTables tables) =>
        [
            ("potion-gold", tables.GoodsTable.TryGetData(Potion).Price),
            ("whetstone-gold", tables.CraftRecipeTable.TryGetData(Whetstone).CostValue),
            ("whetstone-ore", tables.CraftMaterialTable.TryGetDataListById(Whetstone).Single(row => row.MaterialItemID == Ore).Amount),
        ];

    /// <summary>
    /// The names must be formed as in PromiseIn, so that a confirmed payment can be found again
    /// among the saved ones.
    /// </summary>
    static IEnumerable<(string Name, long Amount)> Books(AccountStore store)
    {
        var (race, hero) = (store.Realm.Race, store.Characters.FirstOrDefault(hero => hero.Name == "Ash"));
        // In the first life there is no hero yet, and so no payments to list.
        if (hero == null)
            yield break;
        // The race may have ended between the bet and the kill, and the stakes then belong to the
        // previous index. With Index 8, race-8 counts Stakes and race-7 counts LastStakes.
        foreach (var (index, stakes) in ((int, List<Stake>)[])[(race.Index, race.Stakes), (race.Index - 1, race.LastStakes)])
            yield return ($"race-{index}", stakes.Count(stake => stake.Character == hero.Id));
        foreach (var record in hero.Dungeons.Values)
            yield return ($"dungeon-{hero.CountedOn}", record.Today);
        yield return ("war", store.Guilds.Sum(guild => guild.guild_warfare_info.reserved_guild_buff_group_list.Count));
    }

    /// <summary>Brings the hero to the place where the process will be killed.</summary>
    static void Venture(Game game, Companion hero, int kind)
    {
        var server = game.Server;
        // Kind 0 has no case: the hero stays in the world.
        switch (kind)
        {
            case 1:
                // Lets the previous race end first, if it is still running.
                server.Loop.Advance(300);
                hero.Say(
                    new PACKET_REQ_PET_RACE_BETTING
                    {
                        race_index = server.Accounts.Realm.Race.Index,
                        runner_id = server.Accounts.Realm.Race.Racers[0].Id,
                        betting_coin_tcoin = 10,
                    }
                );
                // Lets the bet go out before the race is started.
                Runtime.Step();
                server.Game.Of<PetRaces>().RaceIn(0);
                break;
            case 2:
                hero.Say(
                    new PACKET_REQ_QUICK_JOIN_DUNGEON
                    {
                        dungeon_option = new() { zone_id = Dungeon, zone_parameter = 1 },
                    }
                );
                break;
            case 3:
                // The phases must come in this order: support is applied for in the first, and the
                // step below lets that request go out before the war moves on to the phase in
                // which the zone is joined.
                GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_APPLICATION);
                hero.Say(
                    new PACKET_REQ_APPLICATION_GUILD_WARFARE
                    {
                        guild_warfare_application_type = GUILD_WARFARE_APPLICATION_TYPE.GUILD_WARFARE_APPLICATION_TRUE,
                        buff_group_id_list = { TowerBuff },
                    }
                );
                Runtime.Step();
                GuildWarTest.Hurry(game, war => war.guild_warfare_state == GUILD_WARFARE_STATE_TYPE.GUILD_WARFARE_STATE_PLAY);
                hero.Say(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = WarZone });
                break;
        }
    }

    /// <summary>
    /// The program connects one hero, so the first player is his. The result is null while no
    /// session has one.
    /// </summary>
    static Player Player(Game game) => game.Server.Game.Wire.Sessions.Select(session => session.Owner).OfType<Player>().FirstOrDefault();

    static Companion Open(Game game)
    {
        var (account, hero) = game.Server.Loop.Ask(() =>
            game.Server.Accounts.All.Where(one => one.Characters.Count > 0).Select(one => (one.Id, one.Characters[0].Id)).FirstOrDefault()
        );
        // An account with a character exists in all but the first life, and its hero is used again
        // with what he has. Otherwise the lookup gives nulls, and a new hero is equipped below.
        if (account != null)
            return new Companion(game, account, hero);
        var companion = new Companion(game, "Ash", 1);
        void Give(params Thing[] things) =>
            game.Server.Loop.Do(() =>
            {
                game.Server.Game.Of<Belongings>().Give(Player(game), things);
            });
        Give((Gold, 10_000));
        companion.Ask<PACKET_ACK_CREATE_GUILD>(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = "Embers",
                guild_mark_info = new() { main_guild_mark_id = 1 },
            }
        );
        // Ask has waited for the guild's confirmation, so Single finds it here. It would throw if
        // there were none.
        game.Server.Loop.Ask(() => game.Server.Accounts.Guilds.Single().guild_currency_info.guild_gold = 1_000_000);
        Give((Gold, 1_000_000), (Ore, 9000), (RaceCoin, 1000));
        return companion;
    }

    /// <summary>The gold and ore that the hero has, including the price of the potions and whetstones made from them.</summary>
    public static (long Gold, long Ore) Worth(Func<int, long> amount, Func<string, long> price) =>
        (
            amount(Gold) + amount(20001) * price("potion-gold") + amount(30101) * price("whetstone-gold"),
            amount(Ore) + amount(30101) * price("whetstone-ore")
        );

    /// <summary>
    /// Searches packets by reflection, so a new type of packet needs no entry here. ITEM_INFO is
    /// tested first, so that it is returned and not searched itself. A null property ends in the
    /// last case and gives nothing.
    /// </summary>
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
