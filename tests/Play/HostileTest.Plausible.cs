/*
 * Lets two heroes send thousands of random requests to one server and checks its saved data after
 * each. A request is made and handled inside the server's loop; Estate then looks for broken
 * rules, and the packets noted in told show whether the request was answered. After every 50
 * requests the companions' received answers are compared with the noted changes, because a refused
 * request must not change what a hero owns. The lists said and done cover one such batch and are
 * emptied together.
 */
using System.Collections;
using System.Numerics;
using System.Reflection;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Two heroes send random requests with existing items and possible amounts, at any moment.</summary>
public partial class HostileTest
{
    /// <summary>
    /// Both numbers are multiples of 50, so the last batch is compared with its answers too.
    /// </summary>
    static readonly int Amount = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 100_000 : 6_000;

    /// <summary>These requests delete a hero or an account on purpose.</summary>
    static readonly MessageType[] Farewells = [MessageType.packet_req_delete_char, MessageType.packet_req_delete_provider_game];

    [Fact]
    public void RandomValidRequestsKeepAllItemsConsistent()
    {
        // FaultIn accepts no level above 20, so a higher level here needs a change there.
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 0));
        game.SpareLine("The test matches answers with requests by their order, so they must arrive in time.");
        using var ash = new Companion(game, "Ash", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var (server, companions) = (game.Server.Game, (Companion[])[ash, bryn]);
        var players = (Player[])[game.Hero("Ash"), game.Hero("Bryn")];
        // Kept separately, because a player's Character is null while he is out of the world, and
        // his hero's id is needed to enter again.
        var heroes = players.Select(player => player.Character!).ToArray();
        var (random, wishes, estate) = (new Random(7), new Wishes(game.Server, players, heroes), new Estate(game.Server, players, heroes));
        var types = Enum.GetValues<MessageType>()
            .Where(type => (int)type >= FirstOfTheWorld && $"{type}".StartsWith("packet_req_") && MessageTable.Create(type) is not null)
            .Except(Farewells)
            .ToList();
        var (said, done) = (new List<string>(), new List<(int Who, string Type, int Said, string Change)>());
        var (telling, told, silent) = (server.Wire.Telling, new List<(object To, MessageType Type)>(), new SortedSet<MessageType>());
        // Notes each packet and still passes it on to the former handler, so that the companions
        // get their answers.
        server.Wire.Telling = (session, type) =>
        {
            told.Add((session, type));
            telling(session, type);
        };
        for (var i = 0; i < Amount; i++)
        {
            var who = random.Next(2);
            var type = types[random.Next(types.Count)];
            var fault = game.Server.Loop.Ask(() =>
            {
                var player = players[who];
                // The gifts come before the holdings are first read, and so don't count as a
                // change made by the request.
                if (i % 100 == 0)
                    foreach (var one in players.Where(one => one.Character is not null))
                        Supply(game, one, random);
                // The order matters: a player without a hero must enter first, and one who is in a
                // zone but doesn't see it yet must report that he is ready. A dead hero revives in
                // about one of four turns and otherwise sends random requests, as the living do.
                var request =
                    player.Character is null ? new PACKET_REQ_ENTER_CHAR { char_id = heroes[who].Id }
                    : player is { Zone: not null, Sees: false } ? new PACKET_REQ_CLIENT_STATE_PLAYABLE()
                    : player.Dead && random.Next(4) == 0 ? new PACKET_REQ_REVIVE { revive_option = REVIVE_OPTION.STAND }
                    : wishes.Make(type, player, random);
                said.Add($"{heroes[who].Name}: {Text(request)}");
                // Taken from the request itself, because one of the special cases above may have
                // replaced the random type.
                var (number, before) = (MessageTable.TypeOf(request), estate.Holdings(who));
                told.Clear();
                server.Wire.Received(player.Session!, (int)number, QuorinMessage.CreateQuoMessage(request, number));
                // The answer must have gone to this player's session while the request was being
                // handled. Types without one are collected, so that the test names them all at the
                // end.
                if (
                    !Requests.IsFree(number, request)
                    && !told.Exists(answer => answer.To == player.Session && Requests.IsAnsweredBy(number, answer.Type))
                )
                    silent.Add(number);
                // The name is turned into that of the answer, such as packet_ack_x for
                // packet_req_x, which is how PaidFor finds it. The count is the request's place in
                // said, starting from 1.
                done.Add((who, $"{number}".Replace("_req_", "_ack_"), said.Count, Change(before, estate.Holdings(who))));
                return estate.FaultIn();
            });
            // The answers need a moment to reach the companions before they can be compared. Then
            // the server's time moves on by 1, or by 30 in about one of twenty batches.
            if (i % 50 == 49)
            {
                game.Settle(0.05);
                fault ??= PaidFor(companions, done);
                game.Server.Loop.Advance(random.Next(20) == 0 ? 30 : 1);
            }
            // A batch has at most 50 requests, so the last 60 are all of them, and the line named
            // by PaidFor can be counted from the top.
            if (fault is not null || game.Lines.Errors.Any())
                Assert.Fail($"Request {i}: {fault}\n{string.Join('\n', game.Lines.Errors)}\n{string.Join('\n', said.TakeLast(60))}");
            if (i % 50 == 49)
                (said, done) = ([], []);
        }
        // The client holds back further requests until the answer comes, so a request without an answer would block it.
        Assert.True(silent.Count == 0, $"Name in Requests what answers these, also when they are refused: {string.Join(", ", silent)}");
    }

    /// <summary>
    /// Compares two texts from Holdings line by line. If a stack shrinks from x3 to x2, the result
    /// has the old line after a minus sign and then the new line. Null means that nothing changed.
    /// </summary>
    static string Change(string before, string after) =>
        before == after
            ? null
            : string.Join(
                "; ",
                before
                    .Split('\n')
                    .Except(after.Split('\n'))
                    .Select(line => "- " + line)
                    .Concat(after.Split('\n').Except(before.Split('\n')))
            );

    /// <summary>Describes the first refused request that changed anything, or returns null.</summary>
    static string PaidFor(Companion[] companions, List<(int Who, string Type, int Said, string Change)> done)
    {
        for (var who = 0; who < companions.Length; who++)
        {
            // Keyed by the type's name, as in done. A type that was not received gives an empty
            // group, whose count can't match, so it is passed over.
            var answers = companions[who].Listen().ToLookup(told => $"{told.Type}", told => told.Record);
            foreach (var kind in done.Where(one => one.Who == who).GroupBy(one => one.Type))
                // If the same packet is also sent as a notice, answers can't be matched with requests.
                if (answers[kind.Key].Count() == kind.Count())
                    foreach (var (asked, answer) in kind.Zip(answers[kind.Key]))
                        if (
                            asked.Change is not null
                            && answer.GetType().GetProperty("result")?.GetValue(answer) is int and not 0 and var result
                        )
                            return $"{asked.Type} was refused by {result}, line {asked.Said}, and yet: {asked.Change}";
        }
        return null;
    }

    /// <summary>Gives the hero currencies, stones, an item with sockets and some random items. Some others are removed to make
    /// room.</summary>
    static void Supply(Game game, Player player, Random random)
    {
        // Must run in the server's loop, as it changes the hero's items directly.
        var (tables, items) = (game.Server.Game.Tables, player.Character!.Items);
        int Any<T>(TableData<T> table, Func<T, int> idOf)
            where T : class, ITableRow, new() => idOf(table.arrayData[random.Next(table.arrayData.Length)]);

        // About a quarter of the items that are neither in use nor called are removed. The
        // currencies and stones given below have ids up to 16 and are spared.
        items.RemoveAll(item => item is { Item: > 16, InUse: false, Called: false } && random.Next(4) == 0);
        var things = new List<Thing> { (1, 5_000), (2, 50), (4, 20), (13, 200), (14, 200), (16, 20) };
        for (var i = 0; i < 4; i++)
            things.AddRange([
                (Any(tables.ItemTable, static row => row.ItemID), 3),
                (Any(tables.ItemMaterialTable, static row => row.ItemID), 20),
                (Any(tables.ItemGemTable, static row => row.ItemID), 1),
                (Any(tables.ItemEquipmentTable, static row => row.ItemID), 1),
            ]);
        game.Server.Game.Of<Belongings>().Give(player, things);
        // Comes after the gifts, so that new gear gets sockets too. Two empty ones are added just
        // where the table allows at least two, which keeps within the limit that FaultIn checks.
        foreach (var item in items)
            if (tables.ItemEquipmentTable.TryGetData(item.Item) is { MaxSocketAmount: > 1 } && item.Sockets.Count == 0)
                item.Sockets.AddRange([new(1, GEM_TYPE.GEM_NONE), new(2, GEM_TYPE.GEM_NONE)]);
    }

    /// <summary>
    /// Prints the properties that the record's own type declares, without inherited ones. The
    /// outermost record has depth 0, and records at depth 4 are shortened to dots.
    /// </summary>
    static string Text(Protocol.Record record, int depth = 0) =>
        record is null ? "null"
        : depth > 3 ? "..."
        : $"{record.GetType().Name} {{ {string.Join(", ", record.GetType().GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly).Where(property => !property.Name.EndsWith("Specified") && property.Name != "TypeKey").Select(property => $"{property.Name} = {Text(property.GetValue(record), depth + 1)}"))} }}";

    /// <summary>
    /// Called for property values, whose type is known just at run time; records go back to the
    /// other overload. A string must be tested before IEnumerable, or it would be printed as a list
    /// of characters.
    /// </summary>
    static string Text(object value, int depth) =>
        value switch
        {
            Protocol.Record record => Text(record, depth),
            string text => text,
            IEnumerable list => $"[{string.Join(", ", list.Cast<object>().Select(one => Text(one, depth)))}]",
            _ => $"{value}",
        };

    /// <summary>The saved data of the two heroes and the server, and the conditions that must hold after any request.</summary>
    sealed class Estate(LocalGame server, Player[] players, Character[] heroes)
    {
        readonly GameTables _tables = server.Game.Tables;

        /// <summary>All items in bags, letters, storages and market offers. Each may exist only once.</summary>
        public IEnumerable<HeldItem> Things() =>
            heroes
                .SelectMany(hero => hero.Items.Concat(hero.Mail.Select(letter => letter.Returned).OfType<HeldItem>()))
                .Concat(server.Accounts.All.SelectMany(account => account.Storage))
                .Concat(server.Accounts.Realm.Market.Offers.Select(offer => offer.Item));

        /// <summary>
        /// One line for each item in the hero's bag and his account's storage. Letters and market
        /// offers are left out, so an item sent there shows up as a lost line.
        /// </summary>
        public string Holdings(int who) =>
            string.Join(
                '\n',
                heroes[who]
                    .Items.Concat(players[who].Account?.Storage ?? [])
                    .Select(item =>
                        $"{item.Serial} {item.Item} x{item.Amount} +{item.Enchant} {item.Level} {item.Durability} {item.Sockets.Count}"
                    )
            );

        /// <summary>
        /// Returns a description of the first broken rule, or null if all hold. The items come
        /// first, because the count of bag places relies on each item having a row in the table.
        /// </summary>
        public string FaultIn()
        {
            var serials = new HashSet<long>();
            foreach (var thing in Things())
            {
                // An item that was copied instead of moved, for example left in the bag when it is
                // offered on the market, is found here.
                if (!serials.Add(thing.Serial))
                    return $"{thing.Item} lies in two places, by the serial {thing.Serial}";
                if (_tables.ItemTable.TryGetData(thing.Item) is not { } row)
                    return $"there is no item {thing.Item}";
                var gear = _tables.ItemEquipmentTable.TryGetData(thing.Item);
                // A stack limit of 0 in the table still allows one piece. The limits for
                // enchantment, level and sockets apply just to gear.
                if (
                    thing.Amount < 0
                    || thing.Amount > Math.Max(1, row.MaxStackAmount)
                    || thing.Enchant < 0
                    || thing.Level < 0
                    || thing.Durability < 0
                    || thing.Durability > thing.MaxDurability
                    || gear is not null
                        && (
                            thing.Enchant > gear.MaxEnchantLevel
                            || thing.Level > gear.MaxEquipmentLevel
                            || thing.Sockets.Count > gear.MaxSocketAmount
                        )
                )
                    return $"{row.Name} can't be x{thing.Amount} +{thing.Enchant} level {thing.Level} {thing.Durability}/{thing.MaxDurability}";
            }
            foreach (var hero in heroes)
            {
                // Counts just the items whose type belongs in the common container; others take
                // none of these places.
                var bag = hero.Items.Count(item =>
                    _tables.ItemTypeTable.TryGetData(_tables.ItemTable.TryGetData(item.Item)!.ItemType)?.ItemContainerType
                    == (int)ITEM_CONTAINER_CATEGORY.COMMON
                );
                var places = _tables.ItemContainerTypeTable.TryGetData((int)ITEM_CONTAINER_CATEGORY.COMMON)!;
                // With 30 places by default and 10 bought, 41 things would be too many. The places
                // themselves must not exceed the table's maximum either.
                if (
                    bag > places.DefaultSlotAmount + hero.BoughtBagSlots
                    || places.DefaultSlotAmount + hero.BoughtBagSlots > places.MaxSlotAmount
                )
                    return $"{hero.Name} has {bag} things in {places.DefaultSlotAmount + hero.BoughtBagSlots} places";
                // One item may cover several places, so the places of all worn gear are put
                // together, and none may occur twice.
                foreach (
                    var worn in hero
                        .Items.Where(item => _tables.ItemEquipmentTable.IsValidData(item.Item))
                        .SelectMany(item => item.Places)
                        .GroupBy(place => place)
                )
                    if (worn.Count() > 1)
                        return $"{hero.Name} wears {worn.Count()} things in place {worn.Key}";
                if (
                    hero.Experience < 0
                    || hero.Level is < 1 or > 20
                    || hero.Skills.Values.Any(level => level < 1)
                    || hero.MasteryPoints.Values.Any(points => points < 0)
                )
                    return $"{hero.Name} has unlearnt: level {hero.Level}, {hero.Experience}";
                if (server.Accounts.Guilds.Count(guild => guild.guild_member_info_list.Exists(member => member.char_id == hero.Id)) > 1)
                    return $"{hero.Name} is in two guilds";
            }
            // A guild must not outlive its last member.
            foreach (var guild in server.Accounts.Guilds)
                if (
                    guild.guild_currency_info.guild_gold < 0
                    || guild.guild_currency_info.guild_dark_aether < 0
                    || guild.guild_member_info_list.Count == 0
                )
                    return $"{guild.guild_basic_info.guild_name} owes {guild.guild_currency_info.guild_gold}";
            // One sum is enough to test all these numbers, since a single NaN or infinity makes
            // the whole sum not finite. Health may exceed its maximum by up to 1.
            foreach (var player in players.Where(player => player.Character is not null))
                if (
                    !float.IsFinite(player.Position.Length() + player.Goal.Length() + player.Health + player.Mana + player.MaxHealth)
                    || player.Health > player.MaxHealth + 1
                )
                    return $"{player.Character!.Name} stands at {player.Position} with {player.Health} of {player.MaxHealth}";
            return null;
        }
    }
}
