/*
 * Checks chat and world notices, from the text that a player types to the lines, rooms and effects
 * that the client shows. The hero Ash plays through the real client, while Bryn is a Companion who
 * sends packets to the same server and reads what comes back. Some tests follow a message between
 * the two, and others hand lines or notices straight to the client's own code. Messages and
 * answers are read in the order of their arrival, so a test has to take out those it doesn't need.
 */
using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class TalkTest
{
    static MainUIWnd Hud => MainUIWnd.instance;

    static PACKET_NTF_CHAT Heard(Companion who) => who.Hear<PACKET_NTF_CHAT>();

    static void Say(Companion who, MESSAGE_TYPE type, string message, long target = 0) =>
        who.Say(
            new PACKET_REQ_CHAT
            {
                message_type = type,
                message = message,
                target_char_id = target,
            }
        );

    /// <summary>
    /// Sends a line and waits for the server's answer, whose result is 0 if the line was accepted.
    /// Reading it after each line keeps answers and lines matched.
    /// </summary>
    static PACKET_ACK_CHAT Answer(Companion who, MESSAGE_TYPE type, string message, long target = 0)
    {
        Say(who, type, message, target);
        return who.Hear<PACKET_ACK_CHAT>();
    }

    [Fact]
    public void ChatIsDeliveredCensoredAndLimited()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);

        // Enter opens the chat field for players nearby.
        game.Platform.Next.Held[(int)Key.Return] = true;
        game.Until(() => SceneObject.FindActive("Chat/input") != null, "the line");
        game.Platform.Next.Held[(int)Key.Return] = false;
        // The release of the key gets some frames of its own, so that Return is no longer held
        // when the line is submitted.
        Frames.Run(0.1f);
        SceneObject.FindActive("Chat/input").Get<TextInput>().Text = "Well met, swineface [ff0000]";
        SceneObject.FindActive("Chat/input").Transform.Parent.Owner.Get<HideChatController>().OnClick_SubmitChat();
        // The nine letters of the word come back as ten asterisks, so the mask doesn't reveal its
        // length. The brackets pass unchanged.
        Assert.Equal("Well met, ********** [ff0000]", Heard(bryn).message);
        game.Until(
            () => ConstSocial._allChatList.Exists(line => line.message.StartsWith("Well met", StringComparison.Ordinal)),
            "his own line"
        );
        Assert.Null(SceneObject.FindActive("Chat/input"));

        // A whisper opens a chat room of its own. Answers there reach only the other player.
        Say(bryn, MESSAGE_TYPE.MESSAGE_PERSONAL, "Psst", GetMyCharInfo()._charId);
        game.Until(() => ConstSocial._whisperRoomDic.ContainsKey(bryn.Id), "a whisper");
        ChatBoard.ShowWhisperTab(bryn.Id, "Bryn", 1, 2);
        // Takes Bryn's own whisper out of her messages, or the next check would read it in place
        // of the hero's answer.
        Heard(bryn);
        ChatBoard.instance.input.Text = "Who is there?";
        ChatBoard.instance.OnClick_SubmitChat();
        // The pattern only gives the packet a name, so that one call to Heard supplies both
        // values. It matches whatever arrives, and the default is never used.
        Assert.Equal(
            ("Who is there?", MESSAGE_TYPE.MESSAGE_PERSONAL),
            (Heard(bryn), 0) is var (line, _) ? (line.message, line.message_type) : default
        );
        game.Until(() => ConstSocial._whisperRoomDic[bryn.Id].chatInfoList.Count == 2, "both lines in the room");
        var older = StringFormatKey("UI_CommonText_SecBefore", 7);
        // The label has to be rewritten as time passes, until a line shows an age of seven
        // seconds.
        game.Until(
            () => ChatBoard.instance.list.GetAllInChildren<Label>().Any(label => label.Text == older),
            "a line that grows older",
            10
        );
        // A player who blocks whispers still sees his own ones.
        SettingUIOptions._isBlockInviteWhisper = true;
        // Keeps the interval between two lines, which would otherwise hold this whisper back in
        // the field.
        game.Settle(3);
        ChatBoard.instance.input.Text = "Leave me alone";
        ChatBoard.instance.OnClick_SubmitChat();
        game.Until(() => ConstSocial._whisperRoomDic[bryn.Id].chatInfoList.Count == 3, "his own whisper");
        SettingUIOptions._isBlockInviteWhisper = false;
        game.Settle(3);
        // The second line comes too soon after the first, so it stays in the field.
        ChatBoard.instance.input.Text = "Hello?";
        ChatBoard.instance.OnClick_SubmitChat();
        ChatBoard.instance.input.Text = "Anybody?";
        ChatBoard.instance.OnClick_SubmitChat();
        Assert.Equal("Anybody?", ChatBoard.instance.input.Text);
        // A whisper that the other player declines comes back to the field.
        game.Server.Loop.Do(() => game.Hero("Bryn").Character!.Refuses.Add(BLOCK_OPTION_TYPE.BLOCK_OPTION_TYPE_CHAT_PERSONAL));
        game.Settle(3);
        // Submits the "Anybody?" that is still in the field. The field empties at once and is
        // filled again only when the refusal arrives from the server.
        ChatBoard.instance.OnClick_SubmitChat();
        Assert.Equal("", ChatBoard.instance.input.Text);
        game.Until(static () => ChatBoard.instance.input.Text == "Anybody?", "the refused whisper");
        ChatBoard.instance.RemoveRoom(bryn.Id);
        ChatBoard.instance.OnClick_WhisperBack();
        Assert.NotNull(SceneObject.FindActive("txt_no_room"));

        // Heroes of low level can't write in the world's channel, and are told so.
        ChatBoard.instance.tabs.Choose((int)eChatBoardCategoryType.World);
        Assert.Contains("5", ChatBoard.instance.txt_ban.Text, StringComparison.Ordinal);
        ChatBoard.instance.input.Text = "Hear me";
        ChatBoard.instance.OnClick_SubmitChat();
        // The text stays in the field, so a player doesn't lose what he wrote.
        Assert.Equal("Hear me", ChatBoard.instance.input.Text);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ChatArrivesAfterLoadingAZone()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Ash");
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(hero, 20, 0));
        string[] lines = ["Are you there?", "Where are you going?"];
        foreach (var line in lines)
            Assert.Equal(0, Answer(bryn, MESSAGE_TYPE.MESSAGE_PERSONAL, line, hero.Character!.Id).result);
        // Confirms that both whispers were accepted while the hero was still between the zones.
        // Otherwise the test would only show ordinary delivery.
        Assert.False(hero.Sees);
        game.Arrive(20);
        game.Until(() => ConstSocial._whisperRoomDic.ContainsKey(bryn.Id), "her whisper", 5);
        game.Settle(1);
        // Comparing the whole list checks that no whisper is lost or doubled and that their order
        // is kept.
        Assert.Equal(lines, ConstSocial._whisperRoomDic[bryn.Id].chatInfoList.Select(static line => line.message));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void InvalidChatIsRefusedAndThenBlocked()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        // None of these may be accepted: channels that Bryn can't use, a whisper to an unknown id
        // and one to herself.
        foreach (
            var (type, target) in new[]
            {
                (MESSAGE_TYPE.MESSAGE_SYSTEM, 0),
                (MESSAGE_TYPE.MESSAGE_TEAM, 0),
                (MESSAGE_TYPE.MESSAGE_WORLD, 0),
                (MESSAGE_TYPE.MESSAGE_PARTY, 0),
                (MESSAGE_TYPE.MESSAGE_GUILD, 0),
                (MESSAGE_TYPE.MESSAGE_PROMOTE, 0),
                (MESSAGE_TYPE.MESSAGE_PERSONAL, 987654321),
                (MESSAGE_TYPE.MESSAGE_PERSONAL, bryn.Id),
            }
        )
            Assert.NotEqual(0, Answer(bryn, type, "1.1.0.1.5.0", target).result);

        Say(bryn, MESSAGE_TYPE.MESSAGE_ZONE, "\u0007\n" + new string('x', 10_000));
        // The two control characters are removed before the text is cut to 200. If it were cut
        // first, only 198 letters would remain.
        Assert.Equal(new string('x', 200), Heard(bryn).message);
        var answer = new PACKET_ACK_CHAT();
        // Only the last answer is kept, since the block has to be in force by the sixth
        // repetition.
        for (var i = 0; i < 6; i++)
            answer = Answer(bryn, MESSAGE_TYPE.MESSAGE_ZONE, "Buy!");
        Assert.True(answer.block_time > 0);
        // The block is saved, so logging in again doesn't end it.
        using var kept = game.AfterRestart();
        Assert.Equal(
            answer.block_time,
            kept.Characters.Single(static character => character.Name == "Bryn").Bars[BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_ZONE]
        );
        // The six are the long line and five of the six repetitions, so the block began with the
        // last one.
        game.Until(() => ConstSocial._chatDic[MESSAGE_TYPE.MESSAGE_ZONE].Count == 6, "what was let through");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Gives the row objects that exist at the moment, which are far fewer than the lines in the
    /// chat.
    /// </summary>
    static IEnumerable<ChatUIScrollItem> Rows(ChatUIScrollController list) =>
        list.rows.Transform.Children.Select(static row => row.Owner.Get<ChatUIScrollItem>());

    [Fact]
    public void NewChatLinesDoNotScrollAReader()
    {
        using var game = new Game();
        game.Enter();
        for (var i = 0; i < 300; i++)
            ConstSocial.AddSystemChat($"Line {i}", true);
        PopupSocialUI.ShowTab(PopupSocialUI.ChatTab);
        ChatBoard.instance.tabs.Choose((int)eChatBoardCategoryType.All);
        Frames.Run(0.5f);
        var list = ChatBoard.instance.list;
        // 300 lines are shown with at most 21 rows, so rows are reused for other lines as the list
        // scrolls.
        Assert.InRange(Rows(list).Count(), 10, 21);

        var hands = game.Platform.Next;
        var at = Camera.ForLayer(Layers.UI).WorldToScreen(list.Transform.Position);
        hands.Mouse = new(at.X, at.Y);
        // The pointer rests on the list before the button goes down, so the drag begins there. It
        // then covers 300 pixels in ten steps.
        Frames.Run(0.05f);
        hands.Held[(int)Key.Mouse0] = true;
        for (var i = 0; i < 10; i++)
        {
            hands.Mouse -= new Vector2(0, 30);
            Frames.Run(0.05f);
        }
        hands.Held[(int)Key.Mouse0] = false;
        // Lets the list come to rest, or its own motion would look like scrolling caused by the
        // new lines.
        Frames.Run(3);
        Assert.True(list.btn_bottom.Owner.Active, "no way back down");
        string[] Read() => [.. Rows(list).Select(static row => row.txt_message.Text)];
        var (place, read) = (list._scrollView.Transform.LocalPosition, Read());
        for (var i = 0; i < 10; i++)
            ConstSocial.AddSystemChat($"News {i}", true);
        Frames.Run(1);
        Assert.Equal(place, list._scrollView.Transform.LocalPosition);
        // The position alone isn't enough, because reused rows could show other lines at the same
        // place.
        Assert.Equal(string.Join('|', read), string.Join('|', Read()));
        list.OnClick_GoToBottom();
        Assert.Contains(Read(), text => text.Contains("News 9", StringComparison.Ordinal));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TipsKeepTheirInterval()
    {
        using var game = new Game();
        game.Enter();
        game.Settle(1);
        string[] Tips() => [.. ConstSocial._allChatList.Select(static line => line.message).Where(static line => line.Contains("Tip."))];
        // The object is kept in a variable because FindActive couldn't find it again while it is
        // hidden.
        var screen = SceneObject.FindActive("BOTTOM_LEFT");
        for (var film = 0; film < 3; film++)
        {
            screen.SetActive(false);
            game.Settle(1);
            screen.SetActive(true);
            game.Settle(5);
            // Hiding and showing this part of the screen must not bring the next tip early, so
            // there is still one after each round.
            Assert.Single(Tips());
        }
        game.Until(() => Tips().Length > 1, "another tip", 500);
        Assert.Distinct(Tips());
    }

    [Theory]
    [InlineData("Ash", true)]
    [InlineData("Somebody", false)]
    public void FireworksAreShownOnlyForTheNamedHero(string name, bool mine)
    {
        using var game = new Game();
        game.Enter();
        // The notice goes straight to the client's handler. Both cases differ only in the name,
        // and "Ash" is the player's own hero.
        GetWorldMsg(
            new PACKET_WORLD_NOTIFY
            {
                msg_type = WORLD_NOTIFY_TYPE.WORLD_NOTIFY_JACKPOT,
                char_name_1 = name,
                entity_id = 51001,
            }
        );
        game.Settle(2);
        Assert.Equal(
            mine,
            SceneObject
                .FindLoaded<VFXCore>()
                .Any(effect => effect.Owner.ActiveInHierarchy && effect.Owner.Name.StartsWith("Common_E_Fireworks"))
        );
    }

    [Fact]
    public void AnOldNoticeOffersNoWayToADeadBoss()
    {
        using var game = new Game();
        game.Enter();
        // Passes a notice about the first field boss to the client and returns the newest entry of
        // its log, as a player would find it there.
        static WORLD_NOTIFY_INFO Hear(WORLD_NOTIFY_TYPE type)
        {
            ConstSocial.OnRecvNtf_WorldNotice(
                new PACKET_WORLD_NOTIFY
                {
                    msg_type = type,
                    char_name_1 = "Bryn",
                    entity_id = GExcelTableMgr.ZonePermanentFieldBossTable.arrayData[0].FieldBossID,
                }
            );
            return ConstSocial.GetAllWorldNotifyLog()[^1];
        }
        bool IsOffered(WORLD_NOTIFY_INFO news)
        {
            news.OnClick(null);
            game.Settle(0.6);
            return SceneObject.FindActive("btnYES") != null;
        }
        var first = Hear(WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR);
        Hear(WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_CLEAR);
        // This check comes before the one that succeeds, because a dialog left open by that one
        // would be found here.
        Assert.False(IsOffered(first));
        Hear(WORLD_NOTIFY_TYPE.WORLD_NOTIFY_FIELD_BOSS_APPEAR);
        // The oldest entry offers the way again once the boss has reappeared. What counts is the
        // boss's present state, not the age of the notice.
        Assert.True(IsOffered(first));
    }
}
