/*
 * Hands generated packets straight to the client's session handler while one window after another
 * is open. Wishes makes a packet, Spoil changes one place in it, and new error lines that name an
 * exception are collected with the packet's text, so that one run reports them all. If a packet
 * throws the hero out of his zone, the next window starts with a new game. A second test sends
 * chosen huge numbers instead of random ones.
 */
using System.Collections;

namespace Vandor.Play.Tests;

/// <summary>Sends the client packets that no working server would send, while any window is open: in each packet, one value is
/// absurd.</summary>
public partial class HostileTest
{
    /// <summary>These packets leave the zone or the game on purpose.</summary>
    static readonly MessageType[] WaysOut =
    [
        MessageType.packet_ack_enter_char,
        MessageType.packet_ack_force_disconnect,
        MessageType.packet_ack_move_zone,
        MessageType.packet_ack_reconnect,
    ];

    /// <summary>
    /// The long run, with VANDOR_TEST_LONG set to 1, opens all the windows instead. The names are
    /// shuffled before these are taken, so they aren't simply the first in the list.
    /// </summary>
    const int WindowsOfAShortRun = 4;

    [Fact]
    public void AbsurdPacketsBreakNoWindow()
    {
        // The fixed seed makes a failure repeatable. One more call to this generator changes all
        // later choices.
        var random = new Random(11);
        var names = Windows.Names.Where(static name => !Windows.Doors.ContainsKey(name)).ToArray();
        random.Shuffle(names);
        // What remains are answers and notices that MessageTable can create, without requests.
        var types = Enum.GetValues<MessageType>()
            .Where(type => (int)type >= FirstOfTheWorld && !$"{type}".StartsWith("packet_req_") && MessageTable.Create(type) is not null)
            .Except(WaysOut)
            .ToArray();
        var faults = new List<string>();
        Game game = null;
        Player player = null;
        Wishes wishes = null;
        try
        {
            foreach (var name in Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? names : names.Take(WindowsOfAShortRun))
            {
                // A game is costly to start, so it is kept for the next window as long as the hero
                // is still in his zone. Wishes holds the server and the player, and so must be
                // renewed together with the game.
                if (game == null || !IsPlaying)
                {
                    game?.Dispose();
                    game = Heroes.Wake("master", eLanguage.en);
                    player = game.Hero("Ash");
                    wishes = new Wishes(game.Server, [player, player], [player.Character, player.Character]);
                }
                Windows.Open(game, name);
                random.Shuffle(types);
                foreach (var type in types)
                {
                    if (!IsPlaying)
                        break;
                    var news = wishes.Make(type, player, random);
                    // Nine times in ten the packet reports success, because a client that sees a
                    // refusal may not read the spoiled values at all. Spoil leaves this property
                    // alone.
                    if (news.GetType().GetProperty("result") is { } result && result.PropertyType == typeof(int) && random.Next(10) > 0)
                        result.SetValue(news, 0);
                    Spoil(news, random);
                    // Skipping this many lines afterwards leaves those that came with this packet.
                    var before = game.Lines.Errors.Count();
                    ZekoSessionMgr.instance.Handle(CONNECT_SERVER.GAME_SERVER, type, QuorinMessage.CreateQuoMessage(news, type));
                    game.Settle(0.1);
                    faults.AddRange(
                        game.Lines.Errors.Skip(before)
                            .Where(static line => line.Contains("Exception"))
                            .Select(line => $"{name}, {type}: {line}\n{Text(news)}")
                    );
                }
                if (IsPlaying)
                    Windows.CloseAll(game);
            }
        }
        finally
        {
            // The game is replaced during the loop, so a using declaration can't dispose of it.
            game?.Dispose();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Code that counted up to these numbers would never end, or fill the memory.</summary>
    [Fact]
    public void HugeNumbersInPacketsCauseNoEndlessLoop()
    {
        using var game = new Game();
        game.Enter();
        void Hear(Protocol.Record news) => GameZoneScene.instance.Handle(MessageTable.TypeOf(news), news);

        Hear(
            new PACKET_ACK_CHAR_GRADE
            {
                grade_info = new() { level = int.MaxValue, mastery_level = int.MaxValue },
            }
        );
        Hear(
            new PACKET_WORLD_NOTIFY
            {
                msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_EQUIPMENT_GET,
                char_name_1 = "Bryn",
                entity_id = GetMyCharInfo()._equipItemList[0].item_id,
                forgelevel = int.MaxValue,
            }
        );
        // Set in the client's own data, so that the storage window opens with this many slots. An
        // endless loop would show itself by the test not ending.
        GetMyCharInfo()._StorageItemContainerInfo.available_slot_size = int.MaxValue;
        Windows.Open(game, "StorageUIWnd");
        Windows.Open(game, "CharUIWnd");
        Assert.DoesNotContain(game.Lines.Errors, static line => line.Contains("Exception"));
    }

    static bool IsPlaying =>
        Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE && Globals.isEnteredZone && GetCurrentPlayer() != null;

    /// <summary>
    /// Walks through the record and the records inside it, noting one action for each possible
    /// change, and then runs just one of them. A record with one writable int and a list of two
    /// records, each with one writable int, gives five: the int, emptying the list, lengthening it,
    /// and the two inner ints. Nothing is changed during the walk, as a list must not change while
    /// it is enumerated.
    /// </summary>
    static void Spoil(Protocol.Record news, Random random)
    {
        var places = new List<Action>();
        void Look(Protocol.Record record)
        {
            foreach (var property in record.GetType().GetProperties())
                if (typeof(IList).IsAssignableFrom(property.PropertyType) && property.PropertyType.IsGenericType)
                {
                    var list = (IList)property.GetValue(record);
                    places.Add(list.Clear);
                    if (list.Count > 0)
                        places.Add(() =>
                        {
                            // Adds the same object again and again, not copies of it.
                            for (var i = 0; i < 300; i++)
                                list.Add(list[0]);
                        });
                    foreach (var inner in list.OfType<Protocol.Record>())
                        Look(inner);
                }
                else if (property.CanWrite && !property.Name.EndsWith("Specified") && property.Name != "result")
                {
                    // An inner record can be spoiled in one of its own values, or be replaced as a
                    // whole by null, which is what Wild returns for it.
                    if (property.GetValue(record) is Protocol.Record inner)
                        Look(inner);
                    places.Add(() => property.SetValue(record, Wild(property.PropertyType, random)));
                }
        }
        Look(news);
        if (places.Count > 0)
            places[random.Next(places.Count)]();
    }

    /// <summary>
    /// The values in each call share one type, which is the type that gets boxed: beside float.NaN,
    /// the 0 becomes a float too, as the property needs.
    /// </summary>
    static object Wild(Type type, Random random)
    {
        T Any<T>(params T[] values) => values[random.Next(values.Length)];

        if (type == typeof(long))
            return Any(0, -1, int.MaxValue, long.MaxValue, long.MinValue);
        if (type == typeof(int))
            return Any(0, -1, int.MaxValue, int.MinValue);
        if (type == typeof(float))
            return Any(0, -1, float.NaN, float.MaxValue, float.NegativeInfinity);
        if (type == typeof(double))
            return Any(0, -1, double.NaN, double.MaxValue, double.NegativeInfinity);
        // Besides a very long text, these are placeholders without arguments, markup that is never
        // closed, and control characters.
        if (type == typeof(string))
            return Any("", new string('x', 5000), "{0} {9} {", "[ffffff][b][url=", "\0\n\uFFFD");
        if (type == typeof(bool))
            return Any(false, true);
        if (type.IsEnum)
            return Enum.GetValues(type) is { Length: > 0 } all ? all.GetValue(random.Next(all.Length)) : 0;
        return type.IsValueType ? Activator.CreateInstance(type) : null;
    }
}
