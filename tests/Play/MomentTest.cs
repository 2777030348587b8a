/*
 * Opens something that occupies the screen, lets something else begin on top of it, and checks
 * what is shown, what waits and which keys get through. Begins holds the openers, each under the
 * moment it must produce. Comes holds the events that interrupt them, and End brings the client
 * back to plain play, so that one game can go through many pairs. Each test makes its own Game,
 * enters the world, then acts and lets the game run with Settle or Until before it reads the
 * state. That state sits in global singletons, so a step has to close what it opened before a
 * later step can rely on an empty screen.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of everything that can begin while something else occupies the screen: nothing may be covered or lost, and no key may
/// reach the world.</summary>
public sealed class MomentTest
{
    /// <summary>
    /// Village and Wilds are zones, Film is a key of EntityTable and Elder a key of EntityNpcTable.
    /// The game data must contain these rows.
    /// </summary>
    const int Village = 10,
        Wilds = 20,
        Film = 4002,
        Elder = 2001;

    /// <summary>
    /// EveryPairOfMomentsWorksTogether expects the moment in the key to hold 0.3 seconds after its
    /// action. Fight needs no enemy: a fresh time of the last attack or hit is enough, and End
    /// resets it. Play has nothing to open, but stays in the list so that each event is also tried
    /// on a free screen.
    /// </summary>
    static readonly Dictionary<eMoment, Action> Begins = new()
    {
        [eMoment.Film] = static () => CutSceneUIMgr.instance.Entity_CutSceneStart(GExcelTableMgr.EntityTable.TryGetData(Film), Film),
        // The server doesn't know of a flight that only the client has started. It refuses to end it in the other zone, and the hero is
        // back on the ground.
        [eMoment.Flight] = static () => CutSceneUIMgr.instance.TakeWyvern(true, Wilds),
        [eMoment.Picture] = static () => MainUIWnd.instance.OnClickScreenShotMode(),
        [eMoment.Talk] = static () =>
            PopupDialog.instance.CallDialog(Elder, GExcelTableMgr.EntityNpcTable.TryGetData(Elder).DefaultDialogID),
        [eMoment.Popup] = static () => MainUIWnd.instance.OpenPopup("PopupMail"),
        [eMoment.Window] = static () => MainUIWnd.instance.OpenMenu(eMenuType.Inventory),
        [eMoment.Menu] = static () => MainUIWnd.instance.MainMenuOpen(true),
        [eMoment.Fight] = static () => GetCurrentPlayer().MyPlayerController.mLastAttackOrHitTime = Clock.Real,
        [eMoment.Play] = static () => { },
    };

    /// <summary>Events that the server, the story or a monster can begin at any moment.</summary>
    static readonly Dictionary<string, Action<Game>> Comes = new()
    {
        ["Film"] = static _ => Begins[eMoment.Film](),
        ["Flight"] = static _ => Begins[eMoment.Flight](),
        ["Talk"] = static _ => Begins[eMoment.Talk](),
        ["Fight"] = static _ => Begins[eMoment.Fight](),
        ["Journey"] = Travel,
        ["Death"] = Die,
    };

    /// <summary>
    /// Picks a zone in which the hero isn't: Village if he is in Wilds, and Wilds from anywhere
    /// else.
    /// </summary>
    static void Travel(Game game)
    {
        var zone = GetCurrentZoneID() == Wilds ? Village : Wilds;
        // The server has to know the destination before the request arrives. That is the
        // difference from the flight in Begins: this one really ends in the other zone.
        game.Server.Loop.Ask(() => game.Hero().Character!.FliesTo = zone);
        GamePacket.instance.SendReq_RideWyvern(zone, false);
    }

    /// <summary>
    /// The killer is the first monster of the hero's zone, so the zone must have one: First throws
    /// on an empty list.
    /// </summary>
    static void Die(Game game) =>
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Zones>().Die(game.Hero(), game.Hero().Zone!.Monsters.First());
        });

    /// <summary>
    /// The condition does the work itself: each pass closes what it finds, and the passes repeat
    /// because closing one thing can bring back another that was waiting behind it.
    /// </summary>
    static void End(Game game)
    {
        game.Until(
            () =>
            {
                // There may be no player during a change of zone, and the last steps of a pass
                // need one, so the pass is given up and the next one tries again.
                if (!Globals.isEnteredZone || GetCurrentPlayer() == null)
                    return false;
                // The hero must be revived by the button, not just rid of the popup, because the
                // pass only succeeds with a living hero. This comes before the general ClosePopup
                // below, since the revival popup counts as eMoment.Popup too.
                if (PopupRevival.IsOpen)
                    SceneObject.FindActive("PopupRevival/btn_camp").Get<Button>().Tap();
                if (PopupCutScene.IsOpen)
                    CutSceneUIMgr.instance.OnClick_SkipBtn();
                if (PopupDialog.IsOpen)
                    PopupDialog.instance.DialogClose();
                if (PopupScreenShot.IsOpen)
                    SceneObject.FindActive("PopupScreenShot").Get<PopupScreenShot>().OnClickClose();
                if (Moment.Holds(eMoment.Popup))
                    PopupUIMgr.instance.ClosePopup();
                if (Moment.Holds(eMoment.Window))
                    GameUIWndMgr.instance.CloseWindow();
                if (Moment.Holds(eMoment.Menu))
                    MainUIWnd.instance.MainMenuOpen(false);
                // No window belongs to a fight, so it is ended through its time. A hit that
                // arrives between two passes is wiped out by the next one.
                GetCurrentPlayer().MyPlayerController.mLastAttackOrHitTime = 0;
                // A dialogue that was requested but hasn't opened leaves the screen looking empty.
                // Without IsPending it could open in the middle of the next pair.
                return Moment.Now == eMoment.Play && !IsPending && GetCurrentPlayer().IsAlive();
            },
            "an empty screen",
            60
        );
        // The condition above doesn't look at the main window, so one that was hidden and not
        // brought back is caught here.
        Assert.True(MainUIWnd.instance.Owner.ActiveInHierarchy, "The main screen stayed away.");
    }

    /// <summary>
    /// Gives the origin while there is no player, instead of failing. Two readings can only be
    /// compared if the player was there both times.
    /// </summary>
    static System.Numerics.Vector3 PlaceNow => GetCurrentPlayer().Is(out var me) ? me.Pos : default;

    // Whether a dialogue was requested and hasn't opened yet.
    static bool IsPending => PopupDialog.instance.IsPending(PopupDialog.instance.SleepCallDialog);

    /// <summary>
    /// The keys stay down until a second call releases them. The game has to run between the two
    /// calls, or it sees no key press.
    /// </summary>
    static void Hold(Game game, bool held, params Key[] keys)
    {
        foreach (var key in keys)
            game.Platform.Next.Held[(int)key] = held;
    }

    [Fact]
    public void KeysAndGamepadDoNothingBehindWindowsAndDuringPowerSaving()
    {
        const int slot = 2;
        const Key skill = Key.Pad0 + 1;
        using var game = new Game();
        game.Enter();
        game.Platform.Next.Pads = ["Gamepad"];
        var answers = 0;
        foreach (
            var (begin, end) in ((Action, Action)[])
                [
                    (Begins[eMoment.Window], static () => GameUIWndMgr.instance.CloseWindow()),
                    (static () => PowerSavingMgr.instance.SetSavingMode(true), static () => PowerSavingMgr.instance.Stop()),
                ]
        )
        {
            begin();
            game.Settle(0.5);
            // Both keys are held at once, and the check below looks for the effect of each: the
            // skill slot for one, auto play for the other.
            Hold(game, true, skill, Key.G);
            game.Settle(0.2);
            Assert.False(MyJoystickMgr.IsSkillSlotButtonPressed(slot) || AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay());
            // Released before the cover goes away, because a key that is still down would then
            // reach the world rightfully.
            Hold(game, false, skill, Key.G);
            game.Settle(0.1);
            end();
            game.Settle(0.5);
        }
        PowerSavingMgr.instance.SetSavingMode(true);
        // Return would answer this question if it got through, and the callback would raise
        // answers. It has to stay 0 while power saving lies over the question.
        GameMsgCore.Ask("", "Leave?", () => answers++);
        game.Settle();
        Hold(game, true, Key.Return);
        game.Settle(0.2);
        Hold(game, false, Key.Return);
        Assert.Equal(0, answers);
        PowerSavingMgr.instance.Stop();
        PopupUIMgr.instance.ClosePopup();
        game.Settle(0.5);
        // The same key on a free screen must trigger the skill. This shows that the silence before
        // came from the covers and not from a wrong key.
        Hold(game, true, skill);
        game.Until(static () => MyJoystickMgr.IsSkillSlotButtonPressed(slot) || GetCurrentPlayer().IsState_Attack(), "the skill", 2);
    }

    /// <summary>
    /// Mismatches are collected in faults, each with the name of its pair, so that one run can
    /// report several of them.
    /// </summary>
    [Fact]
    public void EveryPairOfMomentsWorksTogether()
    {
        // The countdown of the invitation goes on while it waits, so this must be longer than a
        // pair occupies the screen, including the limit of 60 in End.
        const int Patience = 120;
        using var game = new Game();
        game.SpareLine("A disconnect would end cutscenes, whose length this test measures.");
        game.Enter();
        var notices = PopupUIWnd.instance._popupMessage;
        var answers = 0;
        var faults = new List<string>();
        foreach (var first in Begins.Keys)
        foreach (var (second, comes) in Comes)
        {
            // The name of the moment is compared with the text key. This skips Film, Flight, Talk
            // and Fight against themselves, so 9 × 6 − 4 = 50 pairs remain.
            if (first.ToString() == second)
                continue;
            End(game);
            var pair = $"{second} during {first}: ";
            Begins[first]();
            game.Settle(0.3);
            // If the first never opened, the rest would only test the second on a free screen and
            // could pass for the wrong reason.
            if (!Moment.Holds(first))
                faults.Add(pair + "the first never began");
            comes(game);
            game.Settle(0.3);
            // A notice and an invitation arrive while the screen is occupied.
            var asked = answers;
            // The name of the pair serves as the text, so that an invitation left over from an
            // earlier pair can be recognised below.
            notices.UINotify(eNotifyType.ZONE, pair);
            var until = Clock.Real + Patience;
            notices.UINotifyBanner(
                eNotifyType.BANNER_CANCEL_OK,
                eBannerVoteType.InviteParty,
                pair,
                (_, _) => answers++,
                agreeSecond: Patience
            );
            var place = PlaceNow;
            // In a dialogue, the space bar shows the next line.
            Key[] keys = Moment.Holds(eMoment.Talk) ? [Key.W, Key.G] : [Key.W, Key.G, Key.Space];
            Hold(game, true, keys);
            game.Settle(0.3);
            Hold(game, false, keys);
            game.Settle(0.1);
            // Relies on the order of eMoment: over the values up to Talk, no notice may lie. A new
            // value in the wrong place would change what is checked here. It has to be read before
            // End clears the screen.
            var covers = Moment.Now <= eMoment.Talk;
            // A key got through if the hero moved more than 0.05, height aside, or if auto play is
            // on. Pairs whose moment allows walking are not judged.
            if (
                !Moment.Allows(eAllowed.WalkKeys)
                // A teleport changes the hero's position without a key.
                && second != "Journey"
                && (GetDistanceNoY(place, PlaceNow) > 0.05f || AutoPlayMgr.instance._autoBtnMgr.IsAutoPlay())
            )
                faults.Add(pair + "a key reached the world");
            if (covers && (notices.IsPresenting || SceneObject.FindActive("PopupMessage/banner_msg") != null))
                faults.Add(pair + "something lies over it");
            // Where keys are allowed, G may have started auto play, which would carry the hero
            // into the next pair.
            AutoPlayMgr.instance.CancelAutoMode();
            End(game);
            // Invitations during a flight are dropped. All others are shown afterwards, with the rest of their time.
            if (first == eMoment.Flight || second == "Flight")
            {
                // Clears both kinds of message here, because the code that answers the invitation
                // is skipped and a leftover would disturb the next pair.
                game.Until(() => !notices.IsPresenting, "the last notice");
                notices.UINotifyBannerClose();
                continue;
            }
            game.Until(() => SceneObject.FindActive("PopupMessage/banner_msg") != null, pair + "the invitation", 20);
            if (Game.Text("banner_msg/txt_msg") != pair)
                faults.Add(pair + "another invitation: " + Game.Text("banner_msg/txt_msg"));
            game.Settle(0.1);
            // The timer shows whole seconds, such as "87s", hence the tolerance of 1. If 33
            // seconds have passed since the invitation came, 87 of the 120 must be left.
            if (Math.Abs(int.Parse(Game.Text("banner_msg/txt_timer").TrimEnd('s')) - (until - Clock.Real)) > 1)
                faults.Add(pair + "the invitation has another time left: " + Game.Text("banner_msg/txt_timer"));
            game.Tap("banner_msg/btn_cancel");
            // The callback counts a yes and a no alike, so a tap on cancel is enough. The counter
            // runs through all pairs, which is why it is compared with its value before this
            // invitation.
            if (answers != asked + 1)
                faults.Add(pair + "the invitation got no answer");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Other questions wait for the end of the dialogue, but a vote would be over by then.</summary>
    [Fact]
    public void AVoteCanBeAnsweredDuringADialogue()
    {
        using var game = new Game();
        game.Enter();
        Begins[eMoment.Talk]();
        game.Settle();
        var answers = new List<string>();
        // The invitation comes first, so the test also shows that a question that has to wait
        // doesn't block the vote behind it. The click must therefore answer the dungeon vote.
        foreach (var (type, vote) in ((eBannerVoteType, long)[])[(eBannerVoteType.InviteParty, 0), (eBannerVoteType.Dungeon, 7)])
            PopupUIWnd.instance._popupMessage.UINotifyBanner(
                eNotifyType.BANNER_CANCEL_OK,
                type,
                "",
                (isYes, _) => answers.Add($"{type} {isYes}"),
                agreeSecond: 20,
                voteSerialNum: vote
            );
        game.Settle(1);
        game.Click("banner_msg/btn_ok");
        Assert.Equal(["Dungeon True"], answers);
        Assert.True(Moment.Holds(eMoment.Talk) && SceneObject.FindActive("PopupMessage/banner_msg") == null);
    }

    /// <summary>
    /// The steps share one game and depend on their order: heard grows through the first two, and
    /// the broken connection comes last because it ends the session.
    /// </summary>
    [Fact]
    public void ImportantPopupsReturnAndHeroDataIsReset()
    {
        using var game = new Game();
        game.SpareLine("The test measures how long notices stay, and breaks the connection itself.");
        game.Enter();
        game.Until(() => Moment.Now != eMoment.Loading, "the end of the loading screen");

        // The back key answers No to a question, and OK to a message.
        var heard = new List<bool>();
        foreach (var type in (eMsgBoxType[])[eMsgBoxType.YesNo, eMsgBoxType.Ok])
        {
            GameMsgCore.instance.Show_SystemMsgBox("", "", type, (_, isYes) => heard.Add(isYes));
            PopupUIMgr.instance.ClosePopup();
        }
        Assert.Equal([false, true], heard);

        // The callback at the end of a film is called even if something else closes the film.
        PopupUIWnd.TryGetPopupUI<PopupFilm>(nameof(PopupFilm)).Play(heard.Add);
        Assert.Equal(eMoment.Film, Moment.Now);
        PopupUIMgr.instance.CloseAllPopup();
        // The last false comes from the film, which CloseAllPopup ended early.
        Assert.Equal([false, true, false], heard);

        // The popup with new items returns until the player has closed it, and a notice that arrived during a cutscene is shown after it.
        PopupGetItem.Show([new() { item_id = 30001, amount = 3 }]);
        Begins[eMoment.Film]();
        Assert.Null(SceneObject.FindActive("PopupGetItem"));
        GameMsgCore.instance.Show_GameMsgNotice("Told meanwhile");
        game.Until(() => Moment.Now != eMoment.Film, "the end of the scene", 120);
        Assert.Equal("Told meanwhile", Game.Text("system_msg/txt_msg"));
        game.Until(() => SceneObject.FindActive("PopupGetItem") != null, "what he got", 5);
        game.Tap("PopupGetItem/BTN/btn_ok");
        // This wait also leaves time to see that the popup stays closed once the player himself
        // has closed it.
        game.Until(() => SceneObject.FindActive("system_msg") == null, "the end of the line", 5);
        Assert.Null(SceneObject.FindActive("PopupGetItem"));

        // Notices appear at once, in front of any window or popup, and stay for their usual time.
        var notices = PopupUIWnd.instance._popupMessage;
        game.Until(() => !notices.IsPresenting, "an empty screen", 10);
        notices.UINotify(eNotifyType.SYSTEM_MSG, "Refused");
        notices.UINotify(eNotifyType.MISSION_MSG, "Boars (1/5)");
        game.Settle(1);
        Begins[eMoment.Window]();
        Begins[eMoment.Popup]();
        notices.UINotify(eNotifyType.PK_MSG, "Wanted");
        notices.UINotify(eNotifyType.NOTIFY_MSG, "A giant");
        notices.UINotify(eNotifyType.NOTIFY_MSG, "Another giant");
        // The first two notices are now 3.5 seconds old and must still be there. The second giant
        // waits for the first, because both use the same line.
        game.Settle(2.5);
        foreach (
            var (path, text) in ((string, string)[])
                [
                    ("system_msg/txt_msg", "Refused"),
                    ("mission_msg/txt_msg1", "Boars (1/5)"),
                    ("spr_pk/txt_pk", "Wanted"),
                    ("spr_notify/txt_notify", "A giant"),
                ]
        )
        {
            Assert.Equal(text, Game.Text(path));
            var panel = SceneObject.FindActive(path).GetInParents<Panel>();
            // A higher Place lies further in front, so each notice must exceed PopupMail.
            Assert.True(panel.Place > SceneObject.FindActive("PopupMail").Get<Panel>().Place, path);
        }
        game.Until(() => Game.Text("spr_notify/txt_notify") == "Another giant", "the next one", 5);
        // The system message is the oldest and has run out by now: the popups in front of the
        // world didn't prolong it.
        Assert.Null(SceneObject.FindActive("PopupMessage/system_msg"));
        PopupUIMgr.instance.CloseAllPopup();
        GameUIWndMgr.instance.CloseWindow();

        // A cutscene that begins now must not take the revival popup away for good.
        Die(game);
        game.Until(() => PopupRevival.IsOpen, "the question");
        Begins[eMoment.Film]();
        Assert.False(PopupRevival.IsOpen);
        game.Until(() => PopupRevival.IsOpen && Moment.Now == eMoment.Popup, "the question again", 5);
        game.Tap("PopupRevival/btn_camp");
        game.Until(() => !GetCurrentPlayer().IsDead() && !PopupRevival.IsOpen, "life");
        // Leaves time to see that the popup doesn't return a second time, now that the hero is
        // alive.
        game.Settle(1);
        Assert.False(PopupRevival.IsOpen);

        // These values are static and would survive a change to the title screen. Each gets a
        // value that can be recognised, and none may be left after the return.
        ConstDungeon.mDungeonSearchingList[Wilds] = [1];
        ConstGuild.SetRequestedGuildList([7]);
        ConstParty.IsPartyLeaderCastMove = true;
        // Break the connection first, so that this request never reaches the server.
        game.Server.Game.Wire.CutAll();
        GamePacket.instance.SendReq_CharLookHideHelmet(true);
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Until(() => MainUIWnd.instance == null, "the title");
        game.Return();
        Assert.Empty(ConstDungeon.mDungeonSearchingList);
        Assert.False(ConstGuild.IsRequestedGuild(7));
        Assert.False(ConstParty.IsPartyLeaderCastMove);
        // GamePacket keeps a value of its own, and the server never heard of the request above.
        // After the new login it must agree with the hero's data again.
        Assert.Equal(GetMyCharInfo()._hideHelmet, GamePacket.instance.HidesHelmet);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The second notice is still queued when the dialogue opens. The first may roll to its end,
    /// and then even the bar must be gone until the dialogue closes.
    /// </summary>
    [Fact]
    public void WaitingNoticesShowNoEmptyBackgroundDuringADialog()
    {
        using var game = new Game();
        game.Enter();
        game.Settle(1);
        static bool Rolls() => SceneObject.FindActive("rolling_msg") != null;
        foreach (var text in (string[])["The war begins", "The war is over"])
            PopupUIWnd.instance._popupMessage.UINotify(eNotifyType.ROLLING_MSG, text);
        game.Until(Rolls, "the first one");
        Begins[eMoment.Talk]();
        game.Until(() => !Rolls(), "its end", 30);
        // Without the dialogue, the second notice would follow the first, so the bar is looked at
        // again after a pause.
        game.Settle(1);
        Assert.False(Rolls());
        PopupDialog.instance.DialogClose();
        game.Until(Rolls, "the second one", 5);
    }

    /// <summary>
    /// All three notices arrive during the dialogue, which then lasts another 61 seconds. By then a
    /// level gained is still true, but the other two are old news, so nothing may follow the
    /// level-up.
    /// </summary>
    [Fact]
    public void ALongDialogHoldsBackOnlyWhatStaysTrue()
    {
        using var game = new Game();
        game.Enter();
        game.Settle(5);
        Begins[eMoment.Talk]();
        game.Settle(1);
        foreach (var type in (eNotifyType[])[eNotifyType.NOTIFY_MSG, eNotifyType.ZONE, eNotifyType.LEVEL_UP])
            PopupUIWnd.instance._popupMessage.UINotify(type, "The race begins");
        game.Settle(61);
        PopupUIMgr.instance.CloseAllPopup();
        game.Settle(0.5);
        Assert.True(SceneObject.FindActive("spr_level_up") != null);
        game.Until(() => !PopupUIWnd.instance._popupMessage.IsPresenting, "its end", 5);
        game.Settle(0.5);
        Assert.False(PopupUIWnd.instance._popupMessage.IsPresenting);
    }
}
