/*
 * Checks how the game server handles packets that an ordinary player would have no reason to send.
 * Two tests walk through the request types, build each packet with MessageTable, send it through a
 * Companion and then send a second request whose answer marks the end of the first. One of them
 * fills the packets by reflection, with Fill and ValueOf calling each other for nested records;
 * the other sends them almost bare. The remaining tests send a few handmade requests and check the
 * results. Hero and monster state is prepared on the server's loop, through Ask or Do.
 */
using System.Collections;
using System.Reflection;

namespace Vandor.Play.Tests;

public partial class HostileTest
{
    /// <summary>Requests below this number are about logging in and out, and are tested elsewhere.</summary>
    const int FirstOfTheWorld = (int)MessageType.packet_req_rename_char;

    /// <summary>The client doesn't wait for answers to these.</summary>
    static readonly MessageType[] Quiet =
    [
        MessageType.packet_req_advise_quest,
        MessageType.packet_req_client_log,
        MessageType.packet_req_extend_expired_time_item,
        MessageType.packet_req_trigger_active,
    ];

    /// <summary>
    /// Compares the items of both heroes after each request, so a request that touches somebody
    /// else's item is noticed as well as one that multiplies or loses the sender's own.
    /// </summary>
    [Fact]
    public void RequestsWithAbsurdValuesChangeNothing()
    {
        using var game = new Game();
        using var victim = new Companion(game, "Ash", 1);
        using var hostile = new Companion(game, "Bryn", 2);
        Character Of(Companion companion) => game.Server.Accounts.Characters.First(hero => hero.Id == companion.Id);
        var player = game.Hero("Bryn");
        // The serials are read in the same step that gives the items: one belongs to an item the
        // other hero has in use, the other to the sender's own 30101. Real serials let a request
        // get past a mere lookup.
        var (foreign, own) = game.Server.Loop.Ask(() =>
        {
            var hero = Of(hostile);
            game.Server.Game.Of<Belongings>().Give(player, [(1, 100_000), (2, 500), (13, 500), (14, 500), (30101, 20), (11403, 1)]);
            return (Of(victim).Items.First(item => item.InUse).Serial, hero.Items.First(item => item.Item == 30101).Serial);
        });
        // Gives one line of text per item, so that a change in amount, enchantment, level or order
        // makes the whole text differ.
        string Holdings() =>
            game.Server.Loop.Ask(() =>
                string.Join(
                    '\n',
                    ((Companion[])[victim, hostile]).SelectMany(companion =>
                        Of(companion)
                            .Items.Select(item => $"{companion.Id} {item.Serial} {item.Item} x{item.Amount} +{item.Enchant} {item.Level}")
                    )
                )
            );

        var (silent, faults, before) = (new HashSet<MessageType>(), new List<string>(), Holdings());
        foreach (
            var type in Enum.GetValues<MessageType>().Where(type => (int)type >= FirstOfTheWorld && $"{type}".StartsWith("packet_req_"))
        )
        {
            if (MessageTable.Create(type) is null)
                continue;
            // A type counts as silent until one of its six packets gets an answer; a single answer
            // is enough to remove it.
            silent.Add(type);
            // The first value goes into ints, floats, strings, flags and enums, the second into
            // longs. The last two pairs thus combine absurd amounts with an item that the sender
            // really owns.
            foreach (
                var (number, serial) in ((long, long)[])
                    [(0, 0), (-1, -1), (long.MaxValue, long.MaxValue), (7_777_777, foreign), (-1, own), (long.MaxValue, own)]
            )
            {
                // Each pair needs a new packet, because Fill adds to the lists and would otherwise
                // pile up entries from the pair before.
                var request = MessageTable.Create(type);
                Fill(request, number, serial, 0);
                hostile.Say(request);
                // The server answers in order, so the answer to this second request shows that the first one was handled.
                hostile.Say(new PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM());
                var answered = false;
                game.Until(
                    () =>
                    {
                        // An answer is recognised by its number, at most three above the request:
                        // for request 500, that is 501 to 503. The marker's own answer is tested
                        // first and so never counts as an answer to the type.
                        foreach (var (heard, _) in hostile.Listen())
                            if (heard == MessageType.packet_ack_extend_expired_time_item)
                                answered = true;
                            else if ((int)heard > (int)type && (int)heard <= (int)type + 3)
                                silent.Remove(type);
                        return answered;
                    },
                    $"the end of {type}"
                );
                if (Holdings() is var after && after != before)
                {
                    // New or changed items are listed as they are now, and lines that are gone get
                    // a "- ". A stack that shrinks from 20 to 19 appears as both.
                    faults.Add(
                        $"{type} with {number}, {serial}:\n  {string.Join("\n  ", after.Split('\n').Except(before.Split('\n')).Concat(before.Split('\n').Except(after.Split('\n')).Select(line => "- " + line)))}"
                    );
                    // Later requests are compared with the changed state, so one fault isn't
                    // reported again for each request after it.
                    before = after;
                }
            }
        }
        Assert.Empty(faults);
        Assert.Empty(game.Lines.Errors);
        // Requests that have an answer with the same name must always get it.
        Assert.Empty(silent.Where(type => Enum.IsDefined(typeof(MessageType), $"{type}".Replace("_req_", "_ack_"))).Except(Quiet));
    }

    /// <summary>
    /// Only looks for some answer and for an empty error log; the result inside the answer isn't
    /// examined.
    /// </summary>
    [Fact]
    public void RequestsWithoutTheirFieldsAreRefused()
    {
        using var game = new Game();
        using var hostile = new Companion(game, "Bryn", 2);
        var faults = new List<string>();
        foreach (
            var type in Enum.GetValues<MessageType>().Where(type => (int)type >= FirstOfTheWorld && $"{type}".StartsWith("packet_req_"))
        )
        {
            if (MessageTable.Create(type) is not { } bare)
                continue;
            // This field is required, so the packet can't be written without it.
            if (bare is PACKET_REQ_REVIVE revival)
                revival.revive_option = REVIVE_OPTION.SPOT;
            // The server answers in order, so the answer to this second request shows that the first one was handled.
            hostile.Say(bare);
            hostile.Say(new PACKET_REQ_EXTEND_EXPIRED_TIME_ITEM());
            // Both flags start afresh for each type, so here every type needs its own answer
            // before the marker's.
            var (answered, isOver) = (false, false);
            game.Until(
                () =>
                {
                    foreach (var (heard, _) in hostile.Listen())
                        if (heard == MessageType.packet_ack_extend_expired_time_item)
                            isOver = true;
                        else if (heard > type && heard <= type + 3)
                            answered = true;
                    return isOver;
                },
                $"the end of {type}"
            );
            // An answer is demanded only if the enum has the matching name, as packet_ack_x for
            // packet_req_x, and the type isn't in Quiet.
            if (!answered && Enum.IsDefined(typeof(MessageType), $"{type}".Replace("_req_", "_ack_")) && !Quiet.Contains(type))
                faults.Add($"{type} has no answer");
        }
        // Joining everything into one text makes a failure show all faults and logged errors
        // together.
        Assert.Equal("", string.Join('\n', faults.Concat(game.Lines.Errors)));
    }

    /// <summary>Requests that the client never sends, from a hero who could otherwise do all of this.</summary>
    [Fact]
    public void ForgedRequestsAreRefused()
    {
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (30, 0));
        using var hostile = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var hero = player.Character;
        // With 5 points at hand, naming a stat of value 1 twice is not refused merely because
        // there are no points.
        game.Server.Loop.Do(() => (hero.MasteryLevel, hero.MasteryPoints[1]) = (10, 5));
        var damage = new STAT_POINT_INFO { stat_type = STAT_TYPE.Damage, value = 1 };
        int EnterAtOnce(int zone) =>
            hostile
                .Ask<PACKET_ACK_ENTER_DUNGEON>(
                    new PACKET_REQ_QUICK_JOIN_DUNGEON
                    {
                        dungeon_option = new() { zone_id = zone, zone_parameter = 1 },
                    }
                )
                .result;
        // The requests are wrapped in functions so that each is sent only when its turn comes,
        // after the state left by the one before has been checked.
        foreach (
            var (what, ask) in new (string, Func<int>)[]
            {
                (
                    "a stat named twice",
                    () =>
                        hostile
                            .Ask<PACKET_ACK_MASTERY_STAT_UP>(new PACKET_REQ_MASTERY_STAT_UP { stat_point_list = { damage, damage } })
                            .result
                ),
                ("a guild raid", () => EnterAtOnce(7001)),
                ("the guild fort", () => EnterAtOnce(10000)),
                ("a guild war", () => EnterAtOnce(11000)),
                ("a battlefield", () => EnterAtOnce(6000)),
            }
        )
        {
            Assert.True(ask() != 0, what);
            // A refusal must also leave no trace: the hero is still in zone 10, with his 5 points
            // and no stats bought.
            Assert.Equal((10, 5, 0), (player.Zone.Id, hero.MasteryPoints[1], hero.MasteryStats.Count));
        }
    }

    [Fact]
    public void ASkillHitsNoMoreTargetsThanItMay()
    {
        const int bolt = 200;
        using var game = new Game();
        using var ash = new Companion(game, "Ash", 1);
        using var hostile = new Companion(game, "Bryn", 2);
        var player = game.Hero("Bryn");
        var foes = game.Server.Loop.Ask(() =>
        {
            var near = player.Zone.Monsters.FindAll(static monster => !monster.Dead).Take(3).ToList();
            // The monsters are put where the hero stands, so distance can't be the reason that
            // some of them aren't hit.
            near.ForEach(monster => monster.Position = player.Position);
            return near.Select(static monster => monster.ObjectId).ToList();
        });
        var cast = new PACKET_REQ_SKILL_CAST { skill_id = bolt };
        // Names the same three monsters a hundred times, which makes up to 300 entries.
        cast.target_list.AddRange(Enumerable.Repeat(foes, 100).SelectMany(static all => all));
        Assert.Equal(0, hostile.Ask<PACKET_ACK_SKILL_CAST>(cast).result);
        // Looks at what the other player is told about the cast: the long list must have been cut
        // to 50 entries or fewer, but not emptied.
        Assert.InRange(ash.Hear<PACKET_NTF_SKILL_CAST>().target_list.Count, 1, 50);
        var fire = new PACKET_REQ_SKILL_FIRE { skill_id = bolt };
        fire.target_list.AddRange(foes);
        // Three different targets are named, yet only one result may come back.
        Assert.Single(hostile.Ask<PACKET_ACK_SKILL_FIRE>(fire).result_list);
    }

    /// <summary>
    /// Lists are extended in place with two entries of equal content, which also tries duplicates.
    /// Arrays aren't generic, so they take the second branch, where ValueOf gives null.
    /// </summary>
    static void Fill(Protocol.Record record, long number, long serial, int depth)
    {
        foreach (var property in record.GetType().GetProperties())
            if (typeof(IList).IsAssignableFrom(property.PropertyType) && property.PropertyType.IsGenericType)
            {
                var list = (IList)property.GetValue(record);
                for (var twice = 0; twice < 2; twice++)
                    list.Add(ValueOf(property.PropertyType.GetGenericArguments()[0], number, serial, depth));
            }
            else if (property.CanWrite && !property.Name.EndsWith("Specified"))
                property.SetValue(record, ValueOf(property.PropertyType, number, serial, depth));
    }

    /// <summary>
    /// Chooses a value by the property's type. Types without a case of their own get their default
    /// at the end: zero for value types, null for the others.
    /// </summary>
    static object ValueOf(Type type, long number, long serial, int depth)
    {
        if (type == typeof(long))
            return serial;
        // Clamping keeps the extremes: long.MaxValue becomes 2147483647, whereas a plain cast
        // would turn it into -1.
        if (type == typeof(int))
            return (int)Math.Clamp(number, int.MinValue, int.MaxValue);
        // The largest number stands for NaN here, which fails every ordinary range comparison.
        if (type == typeof(float))
            return number == long.MaxValue ? float.NaN : number;
        if (type == typeof(double))
            return number == long.MaxValue ? double.NaN : number;
        if (type == typeof(string))
            return number == 0 ? "" : new string('x', 300);
        if (type == typeof(bool))
            return number != 0;
        // Takes the first defined value for 0 and the last one otherwise, so enums stay within
        // their defined values.
        if (type.IsEnum)
            return Enum.GetValues(type) is { Length: > 0 } values ? values.GetValue(number == 0 ? 0 : values.Length - 1) : 0;
        if (typeof(Protocol.Record).IsAssignableFrom(type))
        {
            var inner = (Protocol.Record)Activator.CreateInstance(type);
            // Stops records that contain their own type from recursing forever. The packet itself
            // is depth 0, records down to depth 4 are filled, and those below stay empty.
            if (depth < 4)
                Fill(inner, number, serial, depth + 1);
            return inner;
        }
        return type.IsValueType ? Activator.CreateInstance(type) : null;
    }
}
