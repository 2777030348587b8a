/*
 * Checks the gifts of the event window and the tutorials, with the client playing against a local
 * server. Several tests move the clock forward or give the newborn hero a past, so that days of
 * waiting pass in seconds. A gift is followed through its mission, which Count reads from the
 * client: objective_value rises as gifts are earned and phase_index as they are taken. Tests of
 * tutorials and of windows that open by themselves set SeesLessons. Popups are closed between
 * steps where they could lie over what is tapped next.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of the gifts for days, minutes and rest, and of tutorials.</summary>
public class EventsTest
{
    const int Weekly = 20010,
        PlayTime = 20070;

    /// <summary>
    /// A mission that the client doesn't know yet is read as a blank record, so the conditions that
    /// poll it can run before the server has sent it.
    /// </summary>
    static MISSION_INFO Count(int mission) => ConstQuest.GetMissionInfoByMissionID(mission) ?? new();

    [Fact]
    public void EachDayBringsOneGift()
    {
        using var game = new Game(options => options.Born = hero => hero.Level = 5) { SeesLessons = true };
        game.Enter();
        game.Until(() => EventUIWnd2.instance != null && EventUIWnd2.instance.ActiveAndEnabled, "the events, which open by themselves");
        // On each day the value must reach the day's number before the gift is requested. The
        // first day is the one on which the hero enters, so the clock moves on by 86,400 seconds
        // only from the second.
        for (var day = 1; day <= 14; day++)
        {
            if (day > 1)
                GameServer.Ahead += 86_400;
            game.Until(() => Count(Weekly).objective_value == day, $"day {day}", 30);
            // Each day brings one gift, even if a client sends the request many times without waiting for the answer.
            for (var i = 0; i < 20; i++)
                GamePacket.SendReq_Packet(MessageType.packet_req_reward_mission, new PACKET_REQ_REWARD_MISSION { mission_id = Weekly });
            // The wait ends as soon as one request has succeeded. Settle leaves time for the
            // answers to the others, and the assertion after it would notice a second gift.
            game.Until(() => Count(Weekly).phase_index == day, $"the gift of day {day}");
            game.Settle();
            Assert.Equal(day, Count(Weekly).phase_index);
            PopupUIMgr.instance.CloseAllPopup();
        }
        // The gifts of the third and the tenth day are two and four notes.
        Assert.Equal(6, BagTest.Held(21001));
        if (!GameUIWndMgr.instance.IsWindows(eMenuType.Event))
            GameUIWndMgr.instance.OpenWindow(eMenuType.Event, true);
        game.Settle();
        var slots = SceneObject.FindActive("Tab_week/slot_container").GetAllInChildren<EventSlotItem>();
        // Fourteen gifts were taken but seven slots are marked, because the window shows one week
        // at a time and this is the second.
        Assert.Equal(7, slots.Count(slot => slot._isReceived));
        // The fifteenth day doesn't count on to 15. The board starts again with one day earned and
        // nothing taken.
        GameServer.Ahead += 86_400;
        game.Until(() => Count(Weekly) is { objective_value: 1, phase_index: 0 }, "the first day of the next board", 30);
    }

    [Fact]
    public void TheGiftsDontOpenWhileEnemiesAreNear()
    {
        // The hero wakes up among wolves, and couldn't defend himself behind the window.
        using var game = new Game(static options =>
            options.Born = static hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (5, 10, 243, 25, 322)
        )
        {
            SeesLessons = true,
        };
        game.Enter();
        // The window could also open late, so one look right after entering would prove little. It
        // is checked five times, a second apart.
        for (var second = 0; second < 5; second++)
        {
            game.Settle(1);
            Assert.False(GameUIWndMgr.instance.IsWindows(eMenuType.Event));
        }
        // The walk leads away from the wolves. That the window then opens without being asked
        // shows that it was put off and not dropped.
        AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, 10, 0, new(305, 25, 305));
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.Event), "the gifts, in the village", 60);
    }

    /// <summary>Boars attack nobody, and auto battle goes on behind the window.</summary>
    [Theory]
    [InlineData(356, 312, false)]
    [InlineData(243, 322, true)]
    public void TheGiftsOpenWhereAHeroCanHunt(int x, int z, bool hunts)
    {
        // Both places are in zone 10. The second is the spot among the wolves from the test above,
        // where the window stays shut for a hero who doesn't hunt.
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Zone, hero.X, hero.Y, hero.Z) = (5, 10, x, 25, z))
        {
            SeesLessons = true,
        };
        game.Enter();
        // This has to come before the wait, since auto battle is what lets the window open among
        // the wolves.
        MainUIWnd.instance.SetAutoBattle(hunts);
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.Event), "the gifts", 10);
    }

    [Fact]
    public void TheHighlightedGiftIsTheOneThatAClickTakes()
    {
        // The record says that one day was earned a day ago and nothing was taken. Entering today
        // raises the value to 2, which leaves two gifts waiting.
        using var game = new Game(static options =>
            options.Born = static hero => hero.Missions[Weekly] = new() { Value = 1, Since = GameServer.Stamp - 86_400 }
        );
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Event, true);
        game.Until(() => Count(Weekly).objective_value == 2, "two days without a gift taken");
        var gold = ConstItem.GetGold();
        for (var taken = 0; taken < 2; taken++)
        {
            // The slots are searched anew in each round, because the highlight moves on after a
            // gift is taken.
            var shines = SceneObject
                .FindActive("Tab_week/slot_container")
                .GetAllInChildren<EventSlotItem>()
                .Where(slot => slot.Owner.Find("spr_active").Active)
                .ToList();
            // The index counts from 0, so the first round expects slot 0 and the second slot 1.
            // The whole list is compared, so two shining slots would fail too.
            Assert.Equal([taken], shines.Select(slot => slot._index));
            shines[0].Owner.Find("hit").Get<Button>().Tap();
            game.Until(() => Count(Weekly).phase_index == taken + 1, "its gift");
            game.Settle();
            PopupUIMgr.instance.CloseAllPopup();
        }
        // The gold is compared once after both rounds, so 1500 is the sum of the two gifts.
        Assert.Equal(gold + 1500, ConstItem.GetGold());
    }

    [Fact]
    public void TheEveningGiftComesOnceADayAcrossMidnight()
    {
        const int byDay = 20081,
            byNight = 20082,
            sack = 24001;
        using var game = new Game();
        game.Enter();
        game.Until(() => Count(byDay).objective_value == 1, "the gift for being here now", 20);
        var today = GTimeMgr.GetNow_Server().Date;
        // Hours are given in server time, which is nine hours ahead of UTC. At(1, 23.5) sets 14:30
        // UTC on the next day, and At(2, 0.5) sets 15:30 UTC on that same UTC day, although the
        // server's date has changed in between.
        void At(int day, double hour) => Clock.SetUtcNow(today.AddDays(day).AddHours(hour - 9));
        // Waits until the gift is earned and not yet taken, then requests it twice. The second
        // request must bring nothing, which the callers check by counting the sacks.
        void TakeTwice(int gift)
        {
            game.Until(() => Count(gift) is { objective_value: 1, phase_index: 0 }, "a gift for being here", 130);
            for (var time = 0; time < 2; time++)
                GamePacket.SendReq_Packet(MessageType.packet_req_reward_mission, new PACKET_REQ_REWARD_MISSION { mission_id = gift });
            game.Settle();
            PopupUIMgr.instance.CloseAllPopup();
        }
        long Sacks() => ConstItem.GetItemAmount(sack, true, true, true, 0);
        At(1, 23.5);
        TakeTwice(byNight);
        // Two requests brought one sack. The daytime gift, earned on the day before, is back at 0
        // because a new day has begun.
        Assert.Equal((1, 0), (Sacks(), Count(byDay).objective_value));
        // Only an hour has passed, but midnight lies in between, so the same gift can be earned
        // again and the sacks become two.
        At(2, 0.5);
        TakeTwice(byNight);
        Assert.Equal(2, Sacks());
        At(2, 12);
        TakeTwice(byDay);
        // The evening of the same day brings no second gift.
        At(2, 20);
        // More than a minute goes by before the request, so that it isn't refused merely for
        // coming too early.
        game.Settle(65);
        GamePacket.SendReq_Packet(MessageType.packet_req_reward_mission, new PACKET_REQ_REWARD_MISSION { mission_id = byNight });
        game.Settle();
        Assert.Equal(2, Sacks());
    }

    [Fact]
    public void TheReturnEventEndsWhileItsWindowIsOpen()
    {
        // Forty days without a login make the hero a returning one, which brings up the extra tab.
        using var game = new Game(static options => options.Born = static hero => hero.LastLogout = GameServer.Stamp - 40 * 86400);
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Event, true);
        game.Until(() => SceneObject.FindActive("Tab_comback") != null, "his welcome");
        // The window stays open while the clock jumps by fourteen days, so the tabs have to change
        // by themselves and not only when the window is opened again.
        Clock.SetUtcNow(Clock.UtcNow.AddDays(14));
        game.Until(
            () => SceneObject.FindActive("Tab_week") != null && SceneObject.FindActive("Tab_comback") == null,
            "the ordinary days",
            15
        );
    }

    [Fact]
    public void TheEventWindowOpensOnTheWeekAndTooltipsCoverNoGift()
    {
        const int monthly = 20030;
        using var game = new Game();
        game.Enter();
        game.Until(() => Count(Weekly).objective_value > 0 && Count(monthly).objective_value > 0, "the first day");
        // Only the weekly gift is taken and the monthly one is left waiting. The window must open
        // on the week all the same.
        GamePacket.instance.SendReq_RewardMission(Weekly);
        game.Until(() => Count(Weekly).phase_index == 1, "its gift");
        game.Settle();
        PopupUIMgr.instance.CloseAllPopup();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Event, true);
        game.Settle(0.6);
        var slots = SceneObject.FindActive("Tab_week/slot_container").GetAllInChildren<EventSlotItem>();
        // A click on the first slot brings up the tooltip, which could lie over its neighbour.
        slots[0].OnClick_Slot();
        game.Settle(0.6);
        var card = SceneObject.FindActive("PopupTooltip/Tooltip");
        Assert.NotNull(card);
        // Pick returns what a click at the centre of the second slot would hit. That is the slot's
        // click area, one level below the slot, so its parent is compared. A card lying over it
        // would be returned instead.
        var at = Camera.ForLayer(Layers.UI).WorldToScreen(slots[1].Transform.Position);
        Assert.Equal(slots[1].Owner, Events.Pick(new(at.X, at.Y), out _).Transform.Parent.Owner);
    }

    [Fact]
    public void PlayTimeAndRestAreRewarded()
    {
        // This makes a rest of 13 hours and 25 minutes. The 13 full hours are paid, and the
        // remaining 1500 seconds are the least that may be left afterwards.
        using var game = new Game(options =>
            options.Born = hero => (hero.Level, hero.LastLogout) = (12, GameServer.Stamp - 13 * 3600 - 1500)
        );
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Event, true);
        game.Tap("btn_Tab_extra");
        static bool IsMarked() => SceneObject.FindActive("btn_Tab_extra/spr_badge") != null;
        Assert.True(IsMarked());
        var gold = ConstItem.GetCurrency(1);
        game.Tap("btn_get_reward");
        // Thirteen hours at the second rank pay this much gold, and twelve hours also bring a chest.
        game.Until(() => ConstItem.GetCurrency(1) == gold + 13 * 200, "what rest has earned");
        Assert.Contains(ConstItem.GetCurrentItemList(), item => item.item_id == 24001);
        Assert.False(IsMarked());
        // No full hour is left after the first reward, so asking for the double one must pay
        // nothing.
        GamePacket.instance.SendReq_RestReward(PACKET_REQ_REST_REWARD.TAKING_TYPE.DOUBLE);
        game.Settle();
        Assert.Equal(gold + 13 * 200, ConstItem.GetCurrency(1));
        // The minutes of an unfinished hour are kept for the next reward.
        Assert.InRange(GetMyCharInfo()._myCharSpecificInfo._restSeconds, 1500, 3599);
        // The mission counts seconds, so a minute of play is a value of 60.
        game.Until(() => Count(PlayTime).objective_value >= 60, "a minute", 90);
    }

    /// <summary>
    /// Clicks with the mouse at the centre of the object. The path only gives the place: the click
    /// goes to whatever lies on top there. The button is released, pressed and released again, with
    /// time in between for the client to notice each change.
    /// </summary>
    static void Click(Game game, string path)
    {
        var at = Camera.ForLayer(Layers.UI).WorldToScreen(SceneObject.FindActive(path).Transform.Position);
        var hands = game.Platform.Next;
        hands.Mouse = new(at.X, at.Y);
        foreach (var held in (bool[])[false, true, false])
        {
            hands.Held[(int)Key.Mouse0] = held;
            game.Settle(0.1);
        }
        game.Settle(0.5);
    }

    [Fact]
    public void TheMenuStaysOpenDuringItsTutorial()
    {
        using var game = new Game() { SeesLessons = true };
        game.Enter();
        // A quest can end while the menu is open. The tutorial's first click must still open it.
        game.Tap("btn_menu");
        GamePacket.instance.SendReq_TutorialItem(18);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        game.Settle();
        // The frame lies over the menu button, and the menu is already open. A plain press could
        // close it, so the next assertion looks for an open menu.
        Click(game, "PopupTutorial2/Panel/spr_focus");
        Assert.True(MainUIWnd.instance.IsMainMenuOpen);
        // The frame has moved on to an entry of the menu, and this click must open the map.
        Click(game, "PopupTutorial2/Panel/spr_focus");
        Assert.True(SceneObject.FindActive("MinimapUIWnd") != null);
    }

    [Fact]
    public void TheFirstQuestTeachesHowToFight()
    {
        // At this level the daily gifts open by themselves, but not during a tutorial.
        using var game = new Game(static options =>
            options.Born = static hero => (hero.Level, hero.QuestState) = (2, QUEST_PROGRESS_TYPE.FINISHED)
        )
        {
            SeesLessons = true,
        };
        game.Enter();
        // The potions are counted before the quest is handed in, so the 5 at the end include
        // whatever the quest and its tutorial give together.
        var potions = ConstItem.GetItemAmount(20001, true, true, true, 0);
        QuestFollow.SendQuestComplete(1, QUEST_CATEGORY.MAIN, false);
        game.Until(PopupTutorial2.IsTutorial, "a question with the answer", 1);
        // A click beside the question doesn't send the hero away.
        game.Platform.Next.Mouse = new(300, 300);
        // The last step releases the button, so that it isn't still held during the taps that
        // follow.
        foreach (var held in (bool[])[false, true, false])
        {
            game.Platform.Next.Held[(int)Key.Mouse0] = held;
            game.Settle(0.1);
        }
        Assert.False(MyNavMgr.instance.isNavRun);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        foreach (var shown in (string[])["skill_1", "btn_potion_1", "btn_auto", "btn_bag"])
        {
            game.Settle(0.6);
            Assert.False(Moment.Holds(eMoment.Window));
            // The middle of the button must lie within half the frame's width and height from the
            // frame's centre. With a centre at 10 and an extent of 2, a button at 11.5 passes and
            // one at 12 fails.
            var frame = SceneObject.FindActive("PopupTutorial2/Panel/spr_focus").Get<TouchArea>().WorldBounds;
            var place = SceneObject.FindActive(shown).Transform.Position;
            Assert.True(
                MathF.Abs(place.X - frame.Center.X) < frame.Extents.X && MathF.Abs(place.Y - frame.Center.Y) < frame.Extents.Y,
                $"{shown} lies outside the frame"
            );
            // One tap leads on to the next of the four buttons, and after the last one no tutorial
            // may be left.
            game.Tap("boxcollider_05");
        }
        Assert.False(PopupTutorial2.IsTutorial());
        Assert.Equal(potions + 5, ConstItem.GetItemAmount(20001, true, true, true, 0));
        // The window opens only now, which shows that the tutorial held it back without cancelling
        // it.
        game.Until(() => GameUIWndMgr.instance.IsWindows(eMenuType.Event), "the daily gifts", 5);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TutorialsDoWhatTheySay()
    {
        const int boots = 11501,
            ofFinds = 2;
        using var game = new Game(static options => options.Born = static hero => hero.Level = 4) { SeesLessons = true };
        game.SpareLine("After a disconnect, the popup with the daily gifts could cover the found item before its tutorial starts.");
        game.Enter();
        // The tutorial about found items: one click equips the offered item, and the offer must stay until then.
        BagTest.Get(game, (boots, 1));
        GamePacket.instance.SendReq_TutorialItem(ofFinds);
        // This wait is the real trial of the offer. If it closed by itself in these fifteen
        // seconds, the tap on the frame would have nothing to equip.
        game.Settle(15);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        game.Tap("PopupTutorial2/Panel/spr_focus");
        game.Until(() => BagTest.Wears(boots), "the boots on his feet");

        // The tutorial about crafting: its last button must be there even if the hero has no materials.
        GamePacket.instance.SendReq_TutorialItem(9);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        // Each tap presses the button inside the frame, and the third one arrives at a recipe.
        for (var step = 0; step < 3; step++)
            game.Tap("PopupTutorial2/Panel/spr_focus");
        game.Until(() => SceneObject.FindActive("btn_craft") != null, "a recipe");
        game.Settle();
        game.Tap("boxcollider_05");
        Assert.True(SceneObject.FindActive("btn_craft") != null);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ATutorialUsesRealButtonsAndEnds()
    {
        using var game = new Game() { SeesLessons = true };
        game.Enter();
        GamePacket.instance.SendReq_TutorialItem(1);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        // The tap must reach the real button under the frame, which the opened bag proves.
        game.Tap("PopupTutorial2/Panel/spr_focus");
        game.Until(() => SceneObject.FindActive("InventoryUIWnd") != null, "the bag");
        game.Settle();
        game.Tap("boxcollider_05");
        game.Tap("PopupTutorial2/Panel/spr_focus");
        game.Until(() => !PopupTutorial2.IsTutorial(), "its end");
        // The last tap on the frame pressed a real button as well, so the bag is closed again when
        // the tutorial ends.
        Assert.True(SceneObject.FindActive("InventoryUIWnd") == null);

        // If the button that a tutorial points to doesn't exist, the tutorial says so and ends.
        GamePacket.instance.SendReq_TutorialItem(3);
        game.Tap("PopupTutorial2/MsgBox/btn_ok");
        // The button is hidden only after the question was answered, so the tutorial has already
        // begun when it finds nothing to point to.
        SceneObject.FindActive("btn_menu").SetActive(false);
        game.Tap("PopupTutorial2/Panel/spr_focus");
        Assert.False(PopupTutorial2.IsTutorial());
        PopupUIMgr.instance.CloseAllPopup();

        // The back key ends any tutorial. A tutorial's reward is given only the first time.
        var gold = ConstItem.GetGold();
        foreach (var lesson in (int[])[3, 5])
        {
            GamePacket.instance.SendReq_TutorialItem(lesson);
            game.Until(PopupTutorial2.IsTutorial, "another question", 1);
            Assert.True(PopupUIMgr.instance.ClosePopup());
            Assert.False(PopupTutorial2.IsTutorial());
        }
        // The gold was read before the loop, so this covers both tutorials at once.
        Assert.Equal(gold, ConstItem.GetGold());
        // Number 999 must start nothing. Settle gives an answer time to arrive before the check.
        GamePacket.instance.SendReq_TutorialItem(999);
        game.Settle();
        Assert.False(PopupTutorial2.IsTutorial());
    }
}
