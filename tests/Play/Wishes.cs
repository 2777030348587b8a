/*
 * Builds random client requests by reflection over the properties of protocol records. Make
 * creates an empty record and hands it to Fill, which asks ValueOf for a value for each property;
 * ValueOf decides by type, calls Fill again for nested records and leaves whole numbers to
 * NumberOf, which decides by the field's name. The Mood goes along unchanged, so nested fields are
 * still judged by the outer request's name and its sender. Chance comes only from the caller's
 * Random. The sender needs a Character, and heroes needs at least two entries.
 */
using System.Collections;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>Creates random requests of a client that knows the tables and the hero's items: mostly with fitting values, sometimes with
/// any.</summary>
sealed class Wishes(LocalGame server, Player[] players, Character[] heroes)
{
    /// <summary>
    /// The initializer of _known can't use this field, as C# forbids one instance field's
    /// initializer to read another. That is why it goes through the server parameter.
    /// </summary>
    readonly GameTables _tables = server.Game.Tables;

    /// <summary>Whether each list gets an entry, and no number is absurd.</summary>
    public bool IsComplete { get; init; }

    /// <summary>The entity that all packets are about; 0 for any.</summary>
    public long About { get; set; }

    /// <summary>Valid ids by a word in the field's name. The first word that fits counts.</summary>
    readonly (string Word, long[] Ids)[] _known =
    [
        ("goods", Ids(server.Game.Tables.GoodsTable, static row => row.GoodsID)),
        ("zone_parameter", [1, 2, 3]),
        ("zone", Ids(server.Game.Tables.ZoneTable, static row => row.ZoneID)),
        ("mission", Ids(server.Game.Tables.MissionTable, static row => row.MissionID)),
        (
            "quest",
            [
                .. Ids(server.Game.Tables.QuestSubTable, static row => row.QuestID),
                .. Ids(server.Game.Tables.QuestMainTable, static row => row.QuestID),
            ]
        ),
        ("skill_slot", [1, 2, 3, 4, 5, 6]),
        ("socket_index", [1, 2]),
        ("skill", Ids(server.Game.Tables.SkillTable, static row => row.SkillID)),
        ("collection_set", Ids(server.Game.Tables.CollectionSetTable, static row => row.CollectionSetID)),
        ("material", Ids(server.Game.Tables.ItemMaterialTable, static row => row.ItemID)),
        ("halidom", Ids(server.Game.Tables.GuildHalidom, static row => row.HalidomID)),
        ("buff", Ids(server.Game.Tables.GuildBuffGroupTable, static row => row.BuffGroupId)),
        ("runner", Ids(server.Game.Tables.PetRaceParticipationPet, static row => row.Link_EntityId)),
        ("mark", [0, 1, 1]),
        ("pattern", [0]),
        ("decoration", [0]),
        ("nationalflag", [0]),
    ];

    static long[] Ids<T>(TableData<T> table, Func<T, long> idOf)
        where T : class, ITableRow, new() => [.. table.arrayData.Select(idOf)];

    public Protocol.Record Make(MessageType type, Player player, Random random)
    {
        var request = MessageTable.Create(type);
        Fill(request, new(request.GetType().Name, player, random), 0);
        return request;
    }

    /// <summary>The request's name, the player who sends it, and the random generator.</summary>
    sealed record Mood(string Message, Player Player, Random Random);

    /// <summary>
    /// Sets first every property by itself, then overwrites those that must agree with each other,
    /// so the special cases have to stay below the loop.
    /// </summary>
    void Fill(Protocol.Record record, Mood mood, int depth)
    {
        foreach (var property in record.GetType().GetProperties())
            if (typeof(IList).IsAssignableFrom(property.PropertyType) && property.PropertyType.IsGenericType)
            {
                // Lists are filled in place, whether or not they have a setter. Entries take their
                // meaning from the list's name.
                var list = (IList)property.GetValue(record);
                // Next(4) gives 0 to 3 entries. A drawn 0 becomes 1 if IsComplete is set and
                // otherwise leaves the list empty.
                for (var more = Math.Max(mood.Random.Next(4), IsComplete ? 1 : 0); more > 0; more--)
                    list.Add(ValueOf(property.PropertyType.GetGenericArguments()[0], property.Name, mood, depth));
            }
            else if (property.CanWrite && !property.Name.EndsWith("Specified"))
                property.SetValue(record, ValueOf(property.PropertyType, property.Name, mood, depth));
        // These fields belong together. Independent random values would almost never be valid.
        if (record is GOODS_AMOUNT goods && mood.Random.Next(8) > 0)
        {
            // Seven times in eight, shop and goods come from the same row; otherwise the
            // independent values from the loop stay.
            var row = Any(_tables.ShopGoodsTable.arrayData, mood);
            (goods.shop_id, goods.goods_id, goods.buy_discount) = (row.ShopID, row.GoodsID, false);
        }
        else if (record is ITEM_AMOUNT some && mood.Message.Contains("CRAFT"))
            (some.item_id, some.amount) = ((int)Any(Ids(_tables.CraftRecipeTable, static row => row.CraftRecipeID), mood), 1);
        else if (
            record is PACKET_REQ_REGISTER_MARKET_ITEM sale
            && mood.Player.Character!.Items.Find(item => item.Serial == sale.serial_number) is { } item
        )
            sale.unit_price = server.Game.Prices.FirstPriceOf(item);
    }

    object ValueOf(Type type, string name, Mood mood, int depth)
    {
        var random = mood.Random;
        if (type == typeof(long))
            return NumberOf(name, mood);
        // Clamping keeps extremes extreme: long.MinValue becomes int.MinValue, while a bare cast
        // would turn it into 0.
        if (type == typeof(int))
            return (int)Math.Clamp(NumberOf(name, mood), int.MinValue, int.MaxValue);
        if (type == typeof(float) || type == typeof(double))
        {
            var at = mood.Player.Position;
            var place = name switch
            {
                "x" => at.X,
                "y" => at.Y,
                "z" => at.Z,
                _ => 1,
            };
            // Shifts by a whole number from -5 to 5: an x of 12.5 gives 7.5 to 17.5, and a field
            // that is no coordinate gets -4 to 6. The result is boxed as the exact type because a
            // typed list refuses any other.
            return Convert.ChangeType(place + random.Next(-5, 6), type);
        }
        if (type == typeof(string))
            return name.Contains("char") ? heroes[random.Next(2)].Name : $"Word{(char)('a' + random.Next(26))}";
        if (type == typeof(bool))
            return random.Next(2) == 0;
        if (type.IsEnum)
            return Enum.GetValues(type) is { Length: > 0 } values ? values.GetValue(random.Next(values.Length)) : 0;
        if (typeof(Protocol.Record).IsAssignableFrom(type))
        {
            var inner = (Protocol.Record)Activator.CreateInstance(type);
            // Ends the recursion for records that contain their own kind. Those at depth 1 to 4
            // are filled; one below that is created but left as it is.
            if (depth < 4)
                Fill(inner, mood, depth + 1);
            return inner;
        }
        return type.IsValueType ? Activator.CreateInstance(type) : null;
    }

    /// <summary>
    /// The first matching test wins, so special names must stay above general ones: "mail_serial"
    /// gets the serial of a letter only because "mail" is tested before "serial".
    /// </summary>
    long NumberOf(string name, Mood mood)
    {
        var (random, self) = (mood.Random, mood.Player.Character!);
        // One number in 60 ignores its field's meaning. IsComplete rules this out.
        if (!IsComplete && random.Next(60) == 0)
            return Any([-1, 0, int.MaxValue, long.MinValue], mood);
        if (name.Contains("market_item_id"))
            return Any([.. server.Accounts.Realm.Market.Offers.Select(offer => offer.Id)], mood);
        if (name.Contains("mail"))
            return Any([.. self.Mail.Concat(mood.Player.Account!.Mail).Select(letter => letter.Serial)], mood);
        // If no piece fits, Any returns null and the serial becomes 1.
        if (name.Contains("serial"))
            return Any([.. PiecesFor(name, mood)], mood)?.Serial ?? 1;
        if (name.Contains("char") || name.Contains("player"))
            return heroes[random.Next(2)].Id;
        if (name.Contains("object") && About != 0)
            return About;
        if (name.Contains("object"))
            return Any(
                [.. players.Select(one => one.ObjectId), .. mood.Player.Zone?.Monsters.Select(monster => monster.ObjectId) ?? []],
                mood
            );
        if (name.Contains("guild_id"))
            return Any([.. server.Accounts.Guilds.Select(guild => guild.guild_basic_info.guild_id)], mood);
        if (name.Contains("mission") && mood.Message.Contains("DISPATCH"))
            return Any(Ids(_tables.DispatchMission, static row => row.MissionID), mood);
        if (name == "race_index")
            return server.Accounts.Realm.Race.Index;
        if (name.StartsWith("betting"))
            return random.Next(3) * 100;
        if (name == "item_id")
            return Any(self.Items, mood).Item;
        // The inner draw picks the limit: one time in four the result is 1 to 999, otherwise 1 to
        // 3.
        if (name.Contains("amount") || name.Contains("price") || name.Contains("count"))
            return random.Next(1, random.Next(4) == 0 ? 1000 : 4);
        // Order matters here too: "skill_slot" stands before "skill", which it contains. An id
        // listed twice, like 1 for "mark", is drawn twice as often.
        foreach (var (word, ids) in _known)
            if (name.Contains(word))
                return Any(ids, mood);
        return random.Next(5);
    }

    /// <summary>
    /// Narrows the items down to those that suit the request. The result may be empty.
    /// </summary>
    IEnumerable<HeldItem> PiecesFor(string name, Mood mood)
    {
        var (mine, message) = (mood.Player.Character!.Items, mood.Message);
        // One time in eight the piece may belong to any of the heroes and be of any kind, so
        // requests also name items that the sender doesn't hold.
        if (mood.Random.Next(8) == 0)
            return heroes.SelectMany(hero => hero.Items);
        if (message.Contains("STORAGE") && mood.Random.Next(2) == 0)
            return mood.Player.Account!.Storage;
        // The field's name goes before the message: a "gem" field in an EQUIPMENT request gets a
        // gem.
        Func<int, bool> fits =
            name.Contains("gem") || message.Contains("GEM_ITEM") ? _tables.ItemGemTable.IsValidData
            : message.Contains("COSTUME") ? _tables.ItemCostumeTable.IsValidData
            : message.Contains("COLLECTION") || message.Contains("DISPATCH") ? _tables.ItemCollectionTable.IsValidData
            : message.Contains("EQUIPMENT") ? _tables.ItemEquipmentTable.IsValidData
            : static item => item > 16;
        return mine.Where(item => fits(item.Item));
    }

    /// <summary>
    /// Returns null or 0 for an empty list, so callers that read a member of the result need a
    /// filled list or a null check.
    /// </summary>
    static T Any<T>(IReadOnlyList<T> among, Mood mood) => among.Count == 0 ? default : among[mood.Random.Next(among.Count)];
}
