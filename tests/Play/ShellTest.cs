/*
 * Plays the client against a local server and checks how windows, popups, message boxes, notices
 * and keys get along. A test builds its own Game, enters, acts through taps, key presses or direct
 * calls to the managers, and lets frames pass with Settle, Until or Runtime.Step before it
 * asserts. What is open lives in shared managers such as GameUIWndMgr and PopupUIMgr, so the steps
 * of a test build on each other: a window or notice left over from one step changes what the next
 * one sees. AreApart compares the places of widgets on the screen, while Shows and Press cover
 * presence and keys.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Tests of the basis of all windows: menu, locks, red dots, keys, questions and banners.</summary>
public class ShellTest
{
    /// <summary>
    /// Read anew at each use, so a test gets the manager of its own game and not one kept from an
    /// earlier test.
    /// </summary>
    static GameUIWndMgr Windows => GameUIWndMgr.instance;

    static bool Shows(string path) => SceneObject.FindActive(path) != null;

    /// <summary>
    /// Holds the key during one step and releases it during a second. Without the step after the
    /// release, two presses of the same key in a row, as with Key.I below, would look like one long
    /// press.
    /// </summary>
    internal static void Press(Game game, Key key)
    {
        game.Platform.Next.Held[(int)key] = true;
        Runtime.Step();
        game.Platform.Next.Held[(int)key] = false;
        Runtime.Step();
    }

    [Fact]
    public void WindowsUnlockByLevelAndTheBackKeyClosesThem()
    {
        using var game = new Game();
        game.Enter();

        // A locked window says what it requires, when its lock is clicked and when its key is pressed.
        game.Tap("btn_menu");
        game.Tap("btn_menu_skills/spr_lock");
        Assert.Equal(StringFormatKey("UI_Menu_ToolTip_RequiredLevel", 2), Game.Text("PopupMenuLockTooltip/Tooltip/lines/txt_level"));
        Assert.False(Shows("PopupMenuLockTooltip/Tooltip/lines/txt_quest"));
        PopupUIMgr.instance.ClosePopup();
        // The menu is closed first, so that the next check is about the key alone.
        MainUIWnd.instance.MainMenuOpen(false);
        Press(game, Key.K);
        Assert.False(Windows._isStackExist);

        // The experience is granted inside the server's loop, where the hero's state belongs. The
        // client learns of the new level later, which is why the test then waits instead of
        // asserting at once.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Levels>().GainExperience(game.Hero(), 100_000);
        });
        game.Until(() => GetCurrentLevel() >= 5, "a higher level");

        // Newly unlocked windows are announced once. They have a red dot only if something is waiting there.
        game.Tap("btn_menu");
        Assert.False(Shows("btn_menu_storage/spr_badge"));
        game.Tap("btn_menu_skills");
        Assert.True(Windows.IsWindows(eMenuType.Skill) && Shows("PopupTopMenu/Top"));
        Assert.Equal(GetLanguageText("UICategory_Skill"), Game.Text("PopupTopMenu/Top/spr_top_wnd/txt_title_name"));
        // The key of another window opens that window above this one, and pressed again returns to it. The window's own key closes it.
        Press(game, Key.I);
        Assert.True(Windows.IsWindows(eMenuType.Inventory));
        Press(game, Key.I);
        Assert.True(Windows.IsWindows(eMenuType.Skill));
        Press(game, Key.K);
        // Both must be false: no window is left on the stack, and the world behind the windows
        // runs again. WorldRests is checked with the bag open further down, where it must be true.
        Assert.False(Windows._isStackExist || Camera.WorldRests);

        // The player goes from the bag to the shop that sells gold, and back.
        Press(game, Key.I);
        game.Tap("PopupTopMenu/Top/spr_top_wnd/Goods_0/btn_plus");
        // IsWindows tells which window is on top. The bag remains beneath the shop, since btn_back
        // returns to it.
        Assert.True(Windows.IsWindows(eMenuType.Shop) && !Windows.IsWindows(eMenuType.Inventory));
        game.Tap("PopupTopMenu/Top/spr_top_wnd/btn_back");
        Assert.True(Windows.IsWindows(eMenuType.Inventory) && Camera.WorldRests);
        // The list of currencies lies above the bag, so the back key closes it first.
        game.Tap("btn_currency_info");
        game.Settle(0.6);
        Press(game, Key.Escape);
        Assert.True(Windows.IsWindows(eMenuType.Inventory) && !Shows("spread_currency_object"));
        // The back key also ends the selection of items to sell before it closes the bag.
        game.Tap("btn_batch_sale");
        game.Settle(0.6);
        Press(game, Key.Escape);
        // One press of Escape may undo only one thing: the batch mode is back at COMMON, but the
        // bag is still on top.
        Assert.True(Windows.IsWindows(eMenuType.Inventory) && InvenController.instance.mBatchMode == InvenController.eBatchMode.COMMON);
        game.Tap("PopupTopMenu/Top/spr_top_wnd/btn_back");
        Assert.False(Windows._isStackExist || Camera.WorldRests);

        // Panels of the main screen are closed first, too, before the client asks whether to leave the game.
        game.Tap("btn_social");
        Assert.True(MainUIWnd.instance.Social._isShowUISocial);
        Press(game, Key.Escape);
        // btnYES would belong to the question about leaving the game. It must not appear, because
        // this press was already used up by the social panel.
        Assert.False(MainUIWnd.instance.Social._isShowUISocial || Shows("btnYES"));

        // Every menu entry opens a window or says why it doesn't.
        foreach (var menu in Enum.GetValues<eMenuType>())
        {
            // Calls the menu's handler directly, so entries are reached whether or not their
            // button can be tapped. Windows and popups are closed after each one, so that the next
            // starts from an empty screen.
            MainUIWnd.instance.OnClick_RootMenu(menu);
            Runtime.Step();
            Windows.CloseAllWindows();
            PopupUIMgr.instance.CloseAllPopup();
        }
        // The loop asserts nothing itself. An entry that fails without an exception is noticed
        // here, through the errors logged since the game began.
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Covers both sides of an open question: keys for walking and for windows do nothing, while
    /// Escape and Return go to the question itself.
    /// </summary>
    [Fact]
    public void QuestionsBlockKeysAndEnterAnswersThem()
    {
        using var game = new Game();
        game.Enter();
        game.Settle(1);
        ReConnectUIMgr.instance.OnClick_BackButton();
        game.Settle(0.6);
        // Noted while the question is already open, so a hero who moves afterwards can only have
        // been moved by the W key. The limit of 0.05 leaves room for tiny shifts, and height is
        // ignored.
        var place = GetCurrentPlayer().Pos;
        game.Platform.Next.Held[(int)Key.W] = true;
        game.Settle(0.5);
        game.Platform.Next.Held[(int)Key.W] = false;
        Press(game, Key.C);
        Assert.InRange(GetDistanceNoY(place, GetCurrentPlayer().Pos), 0, 0.05f);
        Press(game, Key.Escape);
        Assert.False(MsgBox.instance.IsActive() || PopupUIMgr.instance.TakesKeys);

        // Counts agreements from both kinds of box. Ask calls back only for a yes, and the
        // currency box adds 1 only if isYes is true, so 2 means that Return agreed once in each.
        var agreed = 0;
        GameMsgCore.Ask("", "", () => agreed++);
        game.Settle(0.6);
        Press(game, Key.Return);
        PopupCurrencyMsgBox.ShowPopup("", "", "", eMsgBoxType.YesNo, null, (_, isYes) => agreed += isYes ? 1 : 0);
        game.Settle(0.6);
        Press(game, Key.Return);
        Assert.Equal(2, agreed);
    }

    /// <summary>The hero walks to and fro while another notice is shown.</summary>
    [Fact]
    public void TheNameOfThePlaceWhereTheHeroIsComesLast()
    {
        using var game = new Game();
        game.SpareLine("The notices last only seconds, and a disconnect covers them.");
        game.Enter();
        game.Settle(1);
        var notices = PopupUIWnd.instance._popupMessage;
        // Entering the game shows notices of its own. They must be gone, or their names would end
        // up in the list below.
        game.Until(() => !notices.IsPresenting, "an empty screen");
        // The level-up notice takes the screen first, so the three names after it have to wait
        // together. Only while they wait can the second \"The Hollow\" replace the first.
        notices.UINotify(eNotifyType.LEVEL_UP, "");
        foreach (var place in (string[])["The Hollow", "The Lake", "The Hollow"])
            notices.UINotify(eNotifyType.ZONE, place);
        // Collects the names in the order in which they appear. The condition below runs again and
        // again while a name is visible, so a name is added only if it differs from the last one.
        var names = new List<string>();
        game.Until(
            () =>
            {
                // The pattern \"is var name\" matches whatever the text is. It only gives the text
                // a name, so the lookup of the active object alone decides whether there is
                // something to read.
                if (SceneObject.FindActive("PopupMessage/spr_zone") != null && Game.Text("spr_zone/txt_zone") is var name)
                    if (names.LastOrDefault() != name)
                        names.Add(name);
                return !notices.IsPresenting;
            },
            "the last notice",
            20
        );
        // Of Hollow, Lake, Hollow, the first is dropped: a name that is announced again moves to
        // the end, and the last one shown is where the hero is.
        Assert.Equal(["The Lake", "The Hollow"], names);
    }

    [Fact]
    public void NoticesDoNotOverlapOrCoverTitles()
    {
        using var game = new Game();
        game.SpareLine("The notices last only seconds, and a disconnect covers them.");
        game.Enter();
        game.Settle(1);
        var notices = PopupUIWnd.instance._popupMessage;
        game.Until(() => !notices.IsPresenting, "an empty screen");
        // Sixty seconds keep the invitation on the screen through the checks that follow, which
        // measure it again and again. It goes only when btn_cancel is tapped.
        notices.UINotifyBanner(eNotifyType.BANNER_CANCEL_OK, eBannerVoteType.InviteParty, "party", agreeSecond: 60);
        notices.UINotify(eNotifyType.ZONE, "Aldermoor");
        GameMsgCore.instance.Show_RollingText("The keep of the others burns");
        GameMsgCore.instance.Show_GameMsgText("The war begins");
        GameMsgCore.instance.Show_GameMsgText("Merle has joined the guild.");
        GameMsgCore.instance.Show_GameMsgNotice("The party has changed.");
        game.Settle(1);
        // Also checks presence: if nothing active lies at the path, there is no widget to measure
        // and the test fails.
        static Widget At(string path) => SceneObject.FindActive(path).Get<Widget>();
        // Single demands exactly one label with this text, so a line that is missing or shown
        // twice fails as well.
        static Widget Line(string text) =>
            SceneObject.FindActive("PopupMessage/mission_msg").GetAllInChildren<Label>().Single(line => line.Text == text);
        AreApart(
            At("banner_msg/back"),
            At("rolling_msg/spr_bg"),
            Line("The war begins"),
            Line("Merle has joined the guild."),
            At("spr_zone/txt_zone"),
            At("system_msg/txt_msg")
        );
        // The name of a place disappears when a popup or window opens.
        foreach (var open in (Action[])[() => MainUIWnd.instance.OpenPopup("PopupMail"), () => Windows.OpenWindow(eMenuType.Market, true)])
        {
            PopupUIMgr.instance.CloseAllPopup();
            // IsPresenting doesn't count the invitation, which is still measured after this wait.
            // It covers the passing notices, such as the name of a place.
            game.Until(() => !notices.IsPresenting, "the end of the banner");
            notices.UINotify(eNotifyType.ZONE, "The Village Square");
            game.Settle(0.5);
            Assert.True(SceneObject.FindActive("PopupMessage/spr_zone") != null);
            open();
            // So little time passes that the name must have gone because something opened, and not
            // because its own time was up.
            game.Settle(0.1);
            Assert.Null(SceneObject.FindActive("PopupMessage/spr_zone"));
        }
        // For each window, the leftmost currency that notices in the top bar don't cover. The long title of the collection leaves them less
        // space.
        foreach (var (menu, currency) in ((eMenuType, int)[])[(eMenuType.Market, 1), (eMenuType.Collection, 0), (eMenuType.Inventory, 2)])
        {
            Windows.OpenWindow(menu, true);
            game.Until(() => !notices.IsPresenting, "the end of the banner");
            GameMsgCore.instance.Show_RollingText("The keep burns");
            GameMsgCore.instance.Show_GameMsgText($"Sold at the {menu}");
            GameMsgCore.instance.Show_GameMsgNotice("The party has changed.");
            notices.UINotify(eNotifyType.NOTIFY_MSG, "A giant has been seen");
            game.Settle(1);
            AreApart(
                At("banner_msg/back"),
                At("rolling_msg/spr_bg"),
                Line($"Sold at the {menu}"),
                At("spr_notify/txt_notify"),
                At("system_msg/txt_msg"),
                At("spr_top_wnd/txt_title_name"),
                At($"spr_top_wnd/Goods_{currency}/txt_value")
            );
            // The parts of the banner are compared among themselves and not in the list above,
            // because they lie on banner_msg/back and would count as overlapping it.
            AreApart(At("banner_msg/txt_msg"), At("banner_msg/txt_timer"), At("banner_msg/btn_ok"), At("banner_msg/btn_cancel"));
        }
        game.Tap("banner_msg/btn_cancel");
        Windows.CloseAllWindows();
        game.Until(() => !notices.IsPresenting, "the end of the banner");
        // The highest popups leave room for only two lines.
        MainUIWnd.instance.OpenPopup("PopupSocialUI");
        foreach (var line in (string[])["One", "Two", "Three"])
            GameMsgCore.instance.Show_GameMsgText(line);
        notices.UINotify(eNotifyType.NOTIFY_MSG, "A third giant");
        game.Settle(1);
        // The oldest of the three lines has given way. Its label still exists, or Line would fail,
        // but it is fully transparent, so it is left out of the comparison that follows.
        Assert.Equal(0, Line("One").Alpha);
        AreApart(Line("Two"), Line("Three"), At("spr_notify/txt_notify"), At("PopupSocialUI/popup/frame/txt_title"));
        PopupUIMgr.instance.CloseAllPopup();

        // During a dialogue, neither notices nor invitations are shown.
        Windows.CloseAllWindows();
        PopupDialog.instance.CallDialog(2001, 9001);
        game.Until(() => PopupDialog.IsOpen, "a talk");
        notices.UINotify(eNotifyType.NOTIFY_MSG, "A giant has fallen");
        var answers = 0;
        // The invitation would answer itself after 0.8 seconds, and the test waits for 1. That
        // there is still no answer shows that its time doesn't run during the dialogue.
        notices.UINotifyBanner(eNotifyType.BANNER_CANCEL_OK, eBannerVoteType.InviteParty, "unseen", (_, _) => answers++, agreeSecond: 0.8f);
        game.Settle(1);
        Assert.Equal(0, answers);
        foreach (var news in (string[])["rolling_msg", "spr_notify"])
            Assert.False(Shows("PopupMessage/" + news));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Compares each pair once, since j stays below i: six widgets make 15 comparisons. The message
    /// names both widgets and their areas, so a failure shows what has to move.
    /// </summary>
    static void AreApart(params Widget[] parts)
    {
        for (var i = 0; i < parts.Length; i++)
        for (var j = 0; j < i; j++)
        {
            var (a, b) = (AreaOf(parts[i]), AreaOf(parts[j]));
            // X and Y are the low corner, Z and W the high one. The comparisons are strict, so
            // widgets that only touch are apart: with a from 0 to 10 and b from 10 to 20, b.X <
            // a.Z is false.
            Assert.False(
                a.X < b.Z && b.X < a.Z && a.Y < b.W && b.Y < a.W,
                $"{parts[i].Owner.Path} {a} lies over {parts[j].Owner.Path} {b}"
            );
        }

        static System.Numerics.Vector4 AreaOf(Widget widget)
        {
            // For a label only the printed text counts, because its box may be much larger than
            // the words in it.
            var area = widget is Label label ? label.PrintedArea : widget.LocalArea;
            // Two opposite corners are enough only as long as the widget is neither rotated nor
            // mirrored in the world.
            var (low, high) = (
                widget.Transform.LocalToWorld(new(area.X, area.Y, 0)),
                widget.Transform.LocalToWorld(new(area.Z, area.W, 0))
            );
            return new(low.X, low.Y, high.X, high.Y);
        }
    }

    [Fact]
    public void QuestionsAreShownOneAfterAnother()
    {
        using var game = new Game();
        game.Enter();
        var heard = new List<string>();
        // Builds a callback that writes down who was answered and how, such as \"first True\", so
        // one list shows the order and the number of the answers.
        GameMsgCore.CALLBACK Hear(string who) => (_, isYes) => heard.Add($"{who} {isYes}");

        GameMsgCore.instance.Show_GameMsgBox("A", "first", eMsgBoxType.YesNo, Hear("first"));
        GameMsgCore.instance.Show_GameMsgBox("B", "second", eMsgBoxType.Ok, Hear("second"));
        Assert.Equal("first", Game.Text("MsgBox(Clone)/TEXT/msg"));
        Press(game, Key.I);
        Assert.False(Windows._isStackExist);
        game.Tap("btnYES");
        Assert.Equal(["first True"], heard);
        Assert.Equal("second", Game.Text("MsgBox(Clone)/TEXT/msg"));
        // If another popup replaces a message whose callback is still open, the message returns.
        PopupUIMgr.instance.CloseAllPopup();
        // Closing the popups is no answer: the second question's callback hasn't run, so the list
        // still holds only the first.
        Assert.Single(heard);
        game.Tap("btnOK");
        Assert.Equal(["first True", "second True"], heard);
        heard.Clear();

        var banner = PopupUIWnd.instance._popupMessage;
        // The name of the zone is shown in the same place, also again after a message box.
        game.Settle(0.1);
        game.Until(() => !banner.IsPresenting, "an empty screen");
        Callback_OnClickVote Vote(string who) => (isYes, serial) => heard.Add($"{who} {isYes} {serial}");
        banner.UINotifyBanner(eNotifyType.BANNER_CANCEL_OK, eBannerVoteType.InviteParty, "party", Vote("party"), agreeSecond: 20);
        banner.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.Dungeon,
            "dungeon",
            Vote("dungeon"),
            agreeSecond: 0.6f,
            voteSerialNum: 7
        );
        // Carries the same serial number as the request before it, so it is dropped. With
        // \"party\" on the screen and \"dungeon\" waiting, the counter shows 1 and not 2.
        banner.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.Dungeon,
            "again",
            Vote("again"),
            agreeSecond: 9,
            voteSerialNum: 7
        );
        Assert.Equal("1", Game.Text("banner_msg/count/txt_count"));
        game.Tap("banner_msg/btn_cancel");
        Assert.Equal("dungeon", Game.Text("banner_msg/txt_msg"));
        game.Until(() => heard.Count == 2, "the end of its time");
        // The party was refused by the tap and has the default serial 0. The dungeon vote ran out
        // after 0.6 seconds, which counts as agreement.
        Assert.Equal(["party False 0", "dungeon True 7"], heard);
        Assert.False(Shows("banner_msg"));

        // The end of a vote closes only its own banner.
        banner.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.Dungeon,
            "vote",
            Vote("vote"),
            agreeSecond: 20,
            voteSerialNum: 8
        );
        banner.UINotifyBanner(eNotifyType.BANNER_CANCEL_OK, eBannerVoteType.InviteGuild, "guild", Vote("guild"), agreeSecond: 20);
        banner.UINotifyBanner(
            eNotifyType.BANNER_CANCEL_OK,
            eBannerVoteType.Dungeon,
            "next",
            Vote("next"),
            agreeSecond: 20,
            voteSerialNum: 9
        );
        // Two calls for the two votes, 8 and 9. The invitation between them must survive both, and
        // \"next\" must not turn up once the guild has been answered.
        banner.UINotifyVoteEnd();
        banner.UINotifyVoteEnd();
        Assert.Equal("guild", Game.Text("banner_msg/txt_msg"));
        // The banner has a countdown, so no popup may cover it.
        MainUIWnd.instance.OpenPopup("PopupMail");
        game.Settle(0.1);
        int PlaceOf(string panel) => SceneObject.FindActive(panel).Get<Panel>().Place;
        // Place is the drawing order, and the + 1 demands that the banner lies strictly above the
        // popup. The upper limit is simply open.
        Assert.InRange(PlaceOf("banner_msg"), PlaceOf("PopupMail") + 1, int.MaxValue);
        PopupUIMgr.instance.ClosePopup();
        game.Tap("banner_msg/btn_ok");
        Assert.Equal("guild True 0", heard[^1]);
        Assert.False(Shows("banner_msg"));
        Assert.Empty(game.Lines.Errors);

        // If the banner doesn't exist, the request is declined at once.
        Objects.Destroy(banner.GetInChildren<BannerMsg>(inactive: true).Owner);
        game.Settle(0.1);
        banner.UINotifyBanner(eNotifyType.BANNER_CANCEL_OK, eBannerVoteType.InviteParty, "lost", Vote("lost"), agreeSecond: 20);
        // No frame passes between the request and this check, so the refusal must come from within
        // the call itself.
        Assert.Equal("lost False 0", heard[^1]);
    }
}
