/*
 * Checks that the client copes when one optional part of a packet is missing. Try makes a whole
 * packet, and for each entry of Omissions reads a new copy from its bytes, leaves out that one
 * part and hands the copy to the client. In the first round each type arrives on the main screen
 * and is about the player himself; in the second the types are shared out among open windows and
 * are about another player. Exceptions are collected until the end, but a lost hero ends the test
 * at once.
 */
using System.Collections;

namespace Vandor.Play.Tests;

/// <summary>Sends the client packets that other servers may send: complete but for one optional field, record or list.</summary>
public partial class HostileTest
{
    /// <summary>Windows that are open during the second round, each for an equal share of the packets.</summary>
    static readonly string[] OpenMeanwhile = ["PopupSocialUI", "CharUIWnd", "DungeonUIWnd", "QuestUIWnd", "MarketUIWnd", "GuildUIWnd"];

    [Fact]
    public void PacketsWithoutAnOptionalFieldBreakNothing()
    {
        using var game = Heroes.Wake("master", eLanguage.en);
        game.SpareLine("The test hands the packets to the client itself.");
        var (player, random, faults) = (game.Hero("Ash"), new Random(5), new List<string>());
        var wishes = new Wishes(game.Server, [player, player], [player.Character, player.Character]) { IsComplete = true };
        var types = Enum.GetValues<MessageType>()
            .Where(type => (int)type >= FirstOfTheWorld && !$"{type}".StartsWith("packet_req_") && MessageTable.Create(type) is not null)
            .Except(WaysOut)
            .ToArray();
        // A missing place must not be read as the zone's corner.
        static bool IsLost(BaseEntity hero) => hero != null && hero.Pos.X < 5 && hero.Pos.Z < 5;

        // The entity is the one that the packet should be about; for null, the id is 0. The result
        // is set to 0, so that the client goes on to read the rest.
        void Try(string window, MessageType type, BaseEntity about)
        {
            wishes.About = about == null ? 0 : about._objectId;
            var whole = wishes.Make(type, player, random);
            if (whole.GetType().GetProperty("result") is { } result && result.PropertyType == typeof(int))
                result.SetValue(whole, 0);
            // An omission can't be undone, so these bytes serve as the pattern for a fresh copy in
            // each turn.
            var bytes = whole.ToBytes();
            // The same index means the same part in each copy, because all copies are read from
            // the same bytes. With three omissions, three packets are sent, each lacking another
            // part.
            for (var (i, count) = (0, Omissions(whole).Count); i < count; i++)
            {
                var partial = MessageTable.Create(type);
                var reader = new WireReader(bytes);
                partial.Read(ref reader);
                var (what, omit) = Omissions(partial)[i];
                omit();
                var before = game.Lines.Errors.Count();
                ZekoSessionMgr.instance.Handle(CONNECT_SERVER.GAME_SERVER, type, QuorinMessage.CreateQuoMessage(partial, type));
                // Don't wait for the entities of other packets, which are created one in each frame.
                while (GameZoneScenePacketMgr.instance.mGameZonePacketList.TryDequeue(out var waiting))
                    GameZoneScene.instance.Handle(waiting.msgType, waiting.body);
                Frames.Step();
                // An exception is a fault in any case. That something was ignored counts just when
                // the missing part is inside a list entry; a packet that lacks a part elsewhere
                // may be ignored.
                faults.AddRange(
                    game.Lines.Errors.Skip(before)
                        .Where(line => line.Contains("Exception") || line.Contains("was ignored") && what.Contains("[0]"))
                        .Select(line => $"{type} without {what}, {window}: {line}")
                );
                // Later packets would prove nothing without the hero, so the test stops here and
                // also shows the faults found so far.
                if (!IsPlaying || IsLost(GetCurrentPlayer()) || IsLost(about))
                    Assert.Fail($"A hero was lost by {type} without {what}, {window}\n{string.Join('\n', faults)}");
            }
        }

        // Searched for again before each packet, since an earlier one may have removed that
        // player.
        static BaseEntity Another() =>
            NetObjectMgr.instance.objectCaching.Find(static one => one is BasePlayer && one != GetCurrentPlayer());

        foreach (var type in types)
            Try("main screen", type, GetCurrentPlayer());
        foreach (var (turn, window) in OpenMeanwhile.Index())
        {
            Windows.Open(game, window);
            // With six windows, the first gets the types 0, 6, 12 and so on, the second 1, 7, 13,
            // so that each type comes once in this round.
            for (var i = turn; i < types.Length; i += OpenMeanwhile.Length)
                Try(window, types[i], Another());
            Windows.CloseAll(game);
        }
        game.Settle();
        // After all these packets, the client must still be able to open a window.
        Assert.NotNull(Windows.Open(game, "CharUIWnd"));
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Lists what may be missing in the record and in the records inside it.</summary>
    static List<(string What, Action Omit)> Omissions(Protocol.Record record)
    {
        // A record with an optional number a and a list b of records with an optional c gives the
        // entries a, b and b[0].c. Just the first record of a list is searched. Arrays and empty
        // lists are passed over.
        var found = new List<(string, Action)>();
        void Look(Protocol.Record within, string path)
        {
            foreach (var property in within.GetType().GetProperties())
                if (property.Name.EndsWith("Specified"))
                    found.Add((path + property.Name[..^"Specified".Length], () => property.SetValue(within, false)));
                else if (property.GetValue(within) is IList { IsFixedSize: false, Count: > 0 } list)
                {
                    found.Add((path + property.Name, list.Clear));
                    if (list[0] is Protocol.Record first)
                        Look(first, $"{path}{property.Name}[0].");
                }
                else if (property.CanWrite && property.GetValue(within) is Protocol.Record inner)
                {
                    found.Add((path + property.Name, () => property.SetValue(within, null)));
                    Look(inner, $"{path}{property.Name}.");
                }
        }
        Look(record, "");
        return found;
    }
}
