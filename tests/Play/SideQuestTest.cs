/*
 * Plays side quests through a client and a server that run in one process. A test shapes the
 * newborn hero in options.Born or DungeonTest.Start, enters the world, then taps popup buttons by
 * path or sends packets directly, and waits with Until or Settle for the client to catch up.
 * Client state sits in statics such as ConstQuest, GetMyCharInfo and PopupDialog, while the
 * server's copy of the hero is reached through game.Server.Loop. The two copies are separate, so a
 * test that writes to the server's hero in mid-game may also have to update the client by hand.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class SideQuestTest
{
    [Fact]
    public void TheTradersErrandIsAcceptedCompletedAndRewarded()
    {
        using var game = new Game();
        game.SpareLine("A disconnect would end the gathering.");
        game.Enter();
        // Walks to the NPC with entity 2003 and waits for the dialogue. First throws if that NPC
        // isn't in the entity group, so the hero must already have entered the zone.
        void Talk()
        {
            Assert.True(Nearby.Approach(LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == 2003)));
            game.Until(() => PopupDialog.IsOpen, "the trader", 120);
        }

        // New heroes aren't offered this errand.
        Talk();
        // The popup can be open before its words are there, so the wait asks for more than five
        // characters before the skip button is tapped.
        game.Until(() => Game.Text("PopupDialog/txt_dailog").Length > 5, "her words");
        game.Tap("PopupDialog/btn_skip");
        // Loaded labels include inactive ones, which is why the check also asks for
        // ActiveInHierarchy. Without it, a leftover row in a hidden list could match.
        Assert.DoesNotContain(SceneObject.FindLoaded<Label>(), label => label.Owner.ActiveInHierarchy && label.Text == "A Full Shelf");
        game.Tap("PopupDialog/btn_exit");

        // Quest 3 is marked complete twice: here in the server's data, and below in the client's
        // ConstQuest. The second step is needed because this write goes straight into the hero's
        // data.
        game.Server.Loop.Ask(() => game.Hero().Character!.CompletedQuests[3] = 1);
        ConstQuest.SetCompleteQuestInfo(
            new QUEST_COMPLETE_INFO
            {
                quest_category = QUEST_CATEGORY.MAIN,
                quest_id = 3,
                complete_time = 1,
            }
        );
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Belongings>().Give(game.Hero(), [(21001, 5)]);
        });
        // Uses one item per pass until level 3. The five items may not have reached the client on
        // the first pass: then the amount is 0, nothing is sent, and the wait ends when it becomes
        // 5. Later passes see 5, then 4, and so on. Sending at 0 would fail, since Find has no
        // item whose serial number could be read.
        while (GetCurrentLevel() < 3)
        {
            var left = ConstItem.GetItemAmount(21001, true, true, true, 0);
            if (left > 0)
                GamePacket.instance.SendReq_UseItem(
                    GetMyCharInfo()._itemList.Find(item => item.item_id == 21001).serial_number,
                    1,
                    ITEM_CONTAINER_CATEGORY.COMMON
                );
            game.Until(() => ConstItem.GetItemAmount(21001, true, true, true, 0) != left, "a lesson");
        }
        Talk();
        game.Tap("PopupDialog/btn_skip");
        game.Until(
            () => SceneObject.FindLoaded<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text == "A Full Shelf"),
            "her errand"
        );
        // The text isn't the button. The label hangs below the row, so the tap goes to the Button
        // on the label's parent.
        SceneObject
            .FindLoaded<Label>()
            .First(label => label.Owner.ActiveInHierarchy && label.Text == "A Full Shelf")
            .Owner.Transform.Parent.Owner.Get<Button>()
            .Tap();
        game.Tap("PopupDialog/btn_skip");
        game.Tap("PopupSubQuestAccept/btn_accept");
        // Checked without a wait: the dialogue must already be closed when the tap on accept
        // returns.
        Assert.False(PopupDialog.IsOpen);
        game.Until(() => ConstQuest.IsProgressQuestInfo(102), "the errand in hand");

        // Searches the client's object cache afresh on each call, so the result changes as the
        // hero moves or plants vanish. With no plant left, MinBy gives null, which the loop
        // further down tests for with Is.
        static BaseGather NearestLeaf() =>
            NetObjectMgr
                .instance.objectCaching.OfType<BaseGather>()
                .Where(thing => thing._entityId == 3101)
                .MinBy(thing => GetDistanceNoY(thing.Pos, GetCurrentPlayer().Pos));
        // The player stops gathering and starts again at once: the answer to the first request must not stop the second attempt.
        var first = NearestLeaf()._objectId;
        // The id was stored beforehand because a later call of NearestLeaf could pick another
        // plant, and the cancel and the second attempt must concern the same one.
        Assert.True(Nearby.Approach(NearestLeaf()));
        game.Until(() => Gathering.ProgressOf(first) > 0, "the first grip", 120);
        // No wait may come between the cancel and the new request. A pause would let the answer to
        // the first attempt arrive before the second starts, and the case under test would be
        // gone.
        Gathering.CancelGather();
        Gathering.SendBeginGather(first);
        // The gathering id returns to 0 when the attempt is over. A value of exactly 1 then shows
        // that the second attempt counted, and that the cancelled one didn't count as well.
        game.Until(() => ConstQuest.mGatherObjectID == 0, "the second");
        Assert.Equal(1, ConstQuest.GetQuestProgressInfo(102).quest_objective_value);

        // Counts calls of the condition below, which also does the work: on calls 0, 150, 300 and
        // so on it sends the hero to the nearest plant, unless a gathering is running. The calls
        // between leave time to walk and gather without a new order each time.
        var frame = 0;
        game.Until(
            () =>
            {
                // An attempt can fail, for example if another hero is faster. Then the next plant is chosen.
                if (frame++ % 150 == 0 && ConstQuest.mGatherObjectID == 0 && NearestLeaf().Is(out var leaf))
                    Nearby.Approach(leaf);
                return ConstQuest.GetQuestProgressInfo(102).quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED;
            },
            "six leaves",
            600
        );
        // Remembered before the reward, because the end of the test needs both signs: the quest
        // has left the progress list and the gold has grown.
        var gold = ConstItem.GetGold();
        MainUI_QuestController.instance._questNotifyList.Find(entry => entry._questProgressInfo.quest_id == 102).Owner.Get<Button>().Tap();
        game.Tap("PopupQuestComplete/btn_complete");
        game.Until(() => !ConstQuest.IsProgressQuestInfo(102) && ConstItem.GetGold() > gold, "her thanks");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheListUnfoldsTheErrandsForTheHerosLevel()
    {
        const int wilds = 20;
        using var game = new Game(static options =>
            options.Born = static hero => (hero.Level, hero.Quest, hero.CompletedQuests[23], hero.CompletedQuests[24]) = (14, 0, 1, 1)
        );
        game.Enter();
        game.Tap("MainUI_QuestNotify");
        game.Settle();
        // Rows with quest id 0 are dropped, since the zone check below looks up each remaining id
        // in the quest table.
        var offers = SceneObject.FindLoaded<SubQuestScroll>().Where(row => row.Owner.ActiveInHierarchy && row._questId != 0).ToList();
        // Needed because Assert.All passes on an empty list, so a list without offers would
        // otherwise look like a success.
        Assert.NotEmpty(offers);
        Assert.All(offers, offer => Assert.Equal(wilds, GExcelTableMgr.QuestSubTable.GetData(offer._questId).ZoneID));
    }

    [Fact]
    public void TheSmithShowsHisPoemOnlyToAFriend()
    {
        const int village = 10,
            smith = 2002,
            poem = 105;
        // Reputation starts at 99, one below the 100 that the second half of the test sets, so the
        // two halves pin the limit exactly.
        using var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.CompletedQuests[4], hero.Reputation[village]) = (10, 1, 99);
            }
        );
        game.Enter();
        void Talk()
        {
            Assert.True(Nearby.Approach(LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == smith)));
            game.Until(() => PopupDialog.IsOpen, "the smith", 120);
            game.Tap("PopupDialog/btn_skip");
        }
        static bool IsOffered() =>
            SceneObject.FindLoaded<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text == "A Verse about Iron");
        // Sends the request without using the dialogue, so the server's own refusal is tested and
        // not just the missing row. A refusal changes nothing that could be waited for, hence
        // Settle.
        void Ask()
        {
            GamePacket.instance.SendReq_AcceptQuest(new() { quest_category = QUEST_CATEGORY.SUB, quest_id = poem });
            game.Settle();
        }

        Talk();
        Assert.False(IsOffered());
        Ask();
        Assert.False(ConstQuest.IsProgressQuestInfo(poem));
        // The old dialogue has to go first. Otherwise the wait for IsOpen in the next Talk would
        // be met at once by the window that is still open.
        PopupDialog.instance.DialogClose();

        // The server decides whether the quest may be accepted, and the client has its own
        // reputation value, so both get 100.
        game.Server.Loop.Ask(() => game.Hero().Character!.Reputation[village] = 100);
        GetMyCharInfo().SetReputation(new() { zone_id = village, zone_reputation = 100 });
        Talk();
        game.Until(IsOffered, "his poem");
        Ask();
        Assert.True(ConstQuest.IsProgressQuestInfo(poem));
    }

    [Fact]
    public void BalladsWorkUntilTheHighestReputation()
    {
        const int village = 10,
            ballad = 21008,
            elder = 2001,
            night = 134;
        using var game = new Game(options =>
            options.Born = hero => (hero.Level, hero.Quest, hero.CompletedQuests[24], hero.Reputation[village]) = (20, 0, 1, 970)
        );
        game.Enter();
        BagTest.Get(game, (ballad, 5));
        // Asks to use several ballads in one request. At least one must still be in the bag,
        // because its serial number is read from the item list.
        void Sing(int times)
        {
            GamePacket.instance.SendReq_UseItem(
                GetMyCharInfo()._itemList.Find(item => item.item_id == ballad).serial_number,
                times,
                ITEM_CONTAINER_CATEGORY.COMMON
            );
            game.Settle();
        }
        Sing(5);
        // Five are requested but two are used: 970 becomes 990, then 1010, and the other three
        // stay in the bag. At 990 a ballad still works although it carries the hero past 1000; at
        // 1010 it no longer does.
        Assert.Equal((1010, 3), (GetMyCharInfo().GetReputation(village), BagTest.Held(ballad)));
        // A request for a single ballad at 1010 must change neither the reputation nor the bag.
        Sing(1);
        Assert.Equal((1010, 3), (GetMyCharInfo().GetReputation(village), BagTest.Held(ballad)));

        // Kinds of objectives that only the elder's errand has: reaching a place, and talking about it.
        void Talk()
        {
            Assert.True(Nearby.Approach(LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == elder)));
            game.Until(() => PopupDialog.IsOpen, "the elder", 120);
        }
        Talk();
        PopupDialog.instance.DialogClose();
        GamePacket.instance.SendReq_AcceptQuest(new() { quest_category = QUEST_CATEGORY.SUB, quest_id = night });
        // The fire is beside the NPC who gives the quest, so the hero has already reached the place.
        game.Until(() => ConstQuest.GetObjectiveIndex(QUEST_CATEGORY.SUB, night) == 1, "a night by the fire");
        // The first objective ended by itself, so this talk serves the second one. The hero has to
        // speak to the elder again, as the earlier dialogue was closed before the quest was
        // accepted.
        Talk();
        game.Until(
            () => Game.Text("PopupDialog/txt_dailog").StartsWith("It spat at me once.", StringComparison.Ordinal),
            "a word about it"
        );
        game.Tap("PopupDialog/btn_skip");
        game.Until(() => ConstQuest.GetQuestProgressInfo(night).quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED, "its end");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Some errands only take time. They end while auto play follows the story, or while it fights in a dungeon.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void AnErrandThatEndsDoesNotStopAutoPlay(bool inDungeon)
    {
        const int bread = 303,
            wolves = 15,
            gold = 2001;
        using var game = DungeonTest.Start(
            12,
            wolves,
            static hero =>
            {
                // Gives auto play a main quest in progress to follow in the case outside the
                // dungeon.
                hero.QuestState = QUEST_PROGRESS_TYPE.WORK;
                // Taken is the current stamp, so the errand's time starts now and it can't end
                // before auto play is running.
                hero.SideQuests.Add(
                    new()
                    {
                        Quest = bread,
                        Objective = 1,
                        State = QUEST_PROGRESS_TYPE.WORK,
                        Taken = GameServer.Stamp,
                    }
                );
            }
        );
        if (inDungeon)
        {
            DungeonUIWnd.QuickStart(gold, 1);
            game.Arrive(gold, "the dungeon");
        }
        else
            MainUIWnd.instance.SetAutoPlay(true, false);
        // Auto play must be on before the errand ends, or the test couldn't show that it survives
        // the popup.
        game.Until(MainUIWnd.instance.IsAutoPlay, "auto play", 20);
        // Moves the start of the errand back to stamp 0, so its whole duration has passed and the
        // test needn't wait for it.
        game.Server.Loop.Do(() => game.Hero().Character!.SideQuests.Single().Taken = 0);
        game.Tap("PopupQuestComplete/btn_complete");
        // Proof that the hero went on fighting after the popup: in the dungeon the run reaches its
        // result, outside the main quest's count rises above 0.
        game.Until(
            () => inDungeon ? PopupDungeonResult.IsOpen : ConstQuest.GetMainQuestProgressInfo()!.quest_objective_value > 0,
            "the next fight",
            170
        );
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Clearing the dungeon finishes the errand in the same moment, but its popup must not cover the dungeon's result.</summary>
    [Fact]
    public void AFinishedErrandWaitsForTheDungeonsResult()
    {
        const int gold = 2001,
            errand = 305;
        using var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.Quest) = (20, 0);
                hero.SideQuests.Add(
                    new()
                    {
                        Quest = errand,
                        State = QUEST_PROGRESS_TYPE.WORK,
                        Objective = 1,
                    }
                );
            }
        );
        game.Enter();
        GamePacket.instance.SendReq_QuickJoinDungeon(new() { zone_id = gold, zone_parameter = 1 });
        game.Arrive(gold);
        // Ends the run on the server without a fight. The hero's zone has a run only once the
        // dungeon is entered, so this must follow Arrive.
        game.Server.Loop.Do(() =>
            game.Server.Game.Of<RunEnds>().Complete(game.Hero().Zone!.Run!, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR)
        );
        game.Until(static () => ConstQuest.GetQuestProgressInfo(errand).quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED, "it done", 10);
        // Gives a wrongly timed popup the chance to appear. Without this pause the check below
        // could pass just because it came too early.
        game.Settle(6);
        Assert.Equal((true, false), (PopupDungeonResult.IsOpen, PopupQuestComplete.IsOpen));
        game.Tap("PopupDungeonResult/BG/btn_leave");
        game.Until(
            static () =>
            {
                // Stands inside the condition so that it is checked on each poll during the way
                // out, not only at its end.
                Assert.False(PopupQuestComplete.IsOpen);
                return GetCurrentZoneID() != gold;
            },
            "the way out"
        );
        game.Tap("PopupQuestComplete/btn_complete");
        game.Until(static () => !ConstQuest.IsProgressQuestInfo(errand), "its reward", 10);
    }

    [Fact]
    public void ATalkCountsForOneQuestOnly()
    {
        const int smith = 2002,
            poem = 105,
            door = 132;
        // Three quests ask for a talk with the smith: a main quest and two side quests.
        using var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.Quest, hero.Objective, hero.QuestState) = (10, 20, 1, QUEST_PROGRESS_TYPE.WORK);
                hero.CompletedQuests[2] = 1;
                hero.SideQuests.Add(new() { Quest = door, State = QUEST_PROGRESS_TYPE.WORK });
                hero.SideQuests.Add(
                    new()
                    {
                        Quest = poem,
                        State = QUEST_PROGRESS_TYPE.WORK,
                        Objective = 1,
                    }
                );
            }
        );
        game.Enter();
        var hero = game.Hero().Character!;
        // Each entry holds the expected words and, after that talk, the main quest's objective,
        // the poem's state and the door's objective. From (1, WORK, 0), the first talk changes
        // only the first value, the second only the poem, the third only the door.
        foreach (
            var (words, state) in ((string, (int, QUEST_PROGRESS_TYPE, int))[])
                [
                    ("My forge was lit from that fire.", (2, QUEST_PROGRESS_TYPE.WORK, 0)),
                    ("Her door sticks.", (2, QUEST_PROGRESS_TYPE.FINISHED, 0)),
                    ("Lysa asks whether you look at shelves.", (2, QUEST_PROGRESS_TYPE.FINISHED, 1)),
                ]
        )
        {
            Talk(words);
            game.Tap("PopupDialog/btn_skip");
            game.Settle();
            // Read inside the server's loop, so the three values come from the server's hero and
            // belong to the same moment.
            Assert.Equal(state, game.Server.Loop.Ask(() => (hero.Objective, Side(poem).State, Side(door).Objective)));
        }
        // A finished side quest whose reward isn't taken yet doesn't hide the smith's other offers.
        Talk("");
        game.Tap("PopupDialog/btn_skip");
        game.Until(
            () => SceneObject.FindLoaded<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text == "Ore for the Forge"),
            "his offer"
        );
        Assert.Empty(game.Lines.Errors);

        // Works on the server's list. Both quests stay in it during the test, as the finished
        // poem's reward isn't taken.
        SideQuest Side(int id) => hero.SideQuests.Find(quest => quest.Quest == id)!;
        // Waits for the expected words as well as for the window, so a dialogue that opens for the
        // wrong quest fails here, with the missing words named.
        void Talk(string words)
        {
            Assert.True(Nearby.Approach(LocalObjectMgr.instance._allEntityGroup.OfType<BaseNPC>().First(npc => npc._entityId == smith)));
            game.Until(
                () => PopupDialog.IsOpen && Game.Text("PopupDialog/txt_dailog").StartsWith(words, StringComparison.Ordinal),
                "the smith: " + words,
                120
            );
        }
    }

    [Fact]
    public void CancellingASideQuestEndsOnlyItsHunt()
    {
        const int bandits = 103,
            wolves = 107;
        using var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.Quest) = (20, 0);
                foreach (var quest in (int[])[bandits, wolves])
                    hero.SideQuests.Add(new() { Quest = quest, State = QUEST_PROGRESS_TYPE.WORK });
            }
        );
        game.SpareLine("A disconnect would end the hunt that this test starts.");
        game.Enter();
        // A tap on the quest's entry on the main screen starts the automatic hunt, here for the
        // wolves only.
        MainUI_QuestController
            .instance._questNotifyList.Find(entry => entry._questProgressInfo.quest_id == wolves)
            .Owner.Get<Button>()
            .Tap();
        // The order matters. Cancelling the bandits must leave the hunt at 107 with auto mode on;
        // cancelling the wolves then sets it to 0 and turns auto mode off. The other way round, no
        // hunt would be left for the second cancel to spare.
        foreach (var (cancelled, hunted) in ((int, int)[])[(bandits, wolves), (wolves, 0)])
        {
            QuestFollow.SendCancelQuest(cancelled);
            game.Until(() => !ConstQuest.IsProgressQuestInfo(cancelled), "the quest cancelled");
            Assert.Equal((hunted, hunted != 0), (ConstQuest.mAutoQuestID, AutoPlayMgr.instance.IsAutoMode()));
        }
    }

    /// <summary>
    /// What the hero has done with side quests before entering: none, all completed just now, all
    /// completed 86,400 seconds earlier, or as many in progress as the limit allows. Quests 1 to 24
    /// are complete in each case.
    /// </summary>
    public enum Before
    {
        Nothing,
        AllToday,
        AllYesterday,
        TooManyInHand,
    }

    [Theory]
    [InlineData(Before.Nothing, 10)]
    [InlineData(Before.AllToday, 10)]
    [InlineData(Before.AllYesterday, 10)]
    [InlineData(Before.AllYesterday, 20)]
    [InlineData(Before.TooManyInHand, 10)]
    public void NpcsAreMarkedWhileTheirQuestsCanBeAccepted(Before before, int zone)
    {
        const int hidden = 1;
        // Declared apart from the using variable because the Born callback reads the server's
        // tables through it. It stays null until the constructor returns, so Born must not run
        // earlier.
        Game game = null;
        using var _ = game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.Quest, hero.Zone) = (20, 0, zone);
                for (var quest = 1; quest <= 24; quest++)
                    hero.CompletedQuests[quest] = 1;
                // Quests that ignore the limit are added regardless, the others only while fewer
                // than ten are held. Both kinds count towards the ten: after three that ignore it,
                // only seven others fit.
                foreach (var row in game.Server.Game.Tables.QuestSubTable.arrayData)
                    if (before is Before.AllToday or Before.AllYesterday)
                        hero.CompletedQuests[row.QuestID] = GameServer.Stamp - (before == Before.AllYesterday ? 86_400 : 0);
                    else if (before == Before.TooManyInHand && (row.IsIgnoreAcquireAmount != 0 || hero.SideQuests.Count < 10))
                        hero.SideQuests.Add(new() { Quest = row.QuestID, State = QUEST_PROGRESS_TYPE.WORK });
            }
        );
        game.Enter();
        game.Settle(1.5);
        Check();
        // Daily quests are offered again from midnight on.
        Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        // Leaves time for the marks to follow the new date before they are compared again.
        game.Settle(3);
        Check();
        // So is the line below the quests on the main screen that leads to new ones.
        if (before == Before.TooManyInHand)
            Assert.False(ConstQuest.IsPossibleSubQuest());

        // Compares the client's marks with the server's rule instead of a fixed list, so it holds
        // for each case and both days. A mark that doesn't exist counts as not shown. The entity
        // id is in both tuples only so that a failure names the NPC.
        void Check()
        {
            foreach (var npc in ZoneDisposeDataMgr.instance.NPCs.Where(static npc => npc.IsVisible))
            {
                // The query is lazy: it runs inside the server's loop below, when Any walks
                // through it.
                var offers = GExcelTableMgr.QuestSubTable.arrayData.Where(row => row.GiveNpcID == npc.EntityID && row.IsHidden == hidden);
                var may = game.Server.Loop.Ask(() =>
                    offers.Any(row => game.Server.Game.Of<SideQuests>().MayTake(game.Hero(), row.QuestID, anywhere: true))
                );
                Assert.Equal((npc.EntityID, may), (npc.EntityID, QuestMarks.GetQuestMark(npc.EntityID).Is(out var mark) && mark.IsShown));
            }
        }
    }

    /// <summary>Only ten side quests can be completed a day.</summary>
    [Fact]
    public void AFinishedQuestIsMarkedWhileItCanBeCompleted()
    {
        using var game = new Game(static options =>
            options.Born = static hero =>
            {
                hero.Level = 20;
                // Quests 201 to 210 are exactly ten, so today's allowance is used up while quest
                // 103 waits to be completed.
                for (var quest = 201; quest <= 210; quest++)
                    hero.CompletedQuests[quest] = GameServer.Stamp;
                hero.SideQuests.Add(new() { Quest = 103, State = QUEST_PROGRESS_TYPE.FINISHED });
            }
        );
        game.Enter();
        Assert.False(BadgeRules.GetIsSubQuest());
        Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        // Only the clock has moved since the badge was missing, so its return comes from the new
        // day alone.
        game.Until(BadgeRules.GetIsSubQuest, "a new day", 5);
    }

    [Fact]
    public void AnErrandThatTakesTimeShowsHowLong()
    {
        const int dough = 303;
        using var game = new Game(static options => options.Born = static hero => (hero.Level, hero.Quest) = (30, 24));
        game.Enter();
        QuestFollow.SendQuestAccept(dough, QUEST_CATEGORY.SUB);
        // The errand must be in the client's progress list before the quest window opens, because
        // the window is read only once below.
        game.Until(static () => ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Count == 1, "the errand");
        GameUIWndMgr.instance.OpenWindow(eMenuType.Quest, true);
        game.Settle(0.6);
        GameUIWndMgr.TryGetWnd(eMenuType.Quest).GetAllInChildren<TabRow>().First().Choose(1);
        // The expected text is built from the same format key as the window's, so the test doesn't
        // depend on the wording. The 10 is the time left just after accepting, so no long wait may
        // be added above.
        Assert.Equal(StringFormatKey("UI_Quest_RemainTime", 10), Game.Text("Objective/spr_time/txt"));
    }
}
