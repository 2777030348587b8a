/*
 * Runs quest, dialogue, cutscene and auto-play scenarios against a whole game, with its client and
 * its server in one process. A test creates a `Game`, may shape the hero through `options.Born`,
 * and calls `Enter` before it touches the world. It then acts through the client's static
 * singletons or by taps, clicks and held keys, while changes to the server's state go through
 * `game.Server.Loop`. `Until` waits for a condition and `Settle` lets time pass, so results are
 * checked only after both sides have had time to react. Many tests end by requiring that
 * `game.Lines.Errors` is empty.
 */
using System.Numerics;
using Vandor.GameData;

namespace Vandor.Play.Tests;

/// <summary>
/// Client progress and server progress are separate objects. A test that writes only to the
/// client's list checks display alone; one that needs the server to count something must put both
/// sides in the same state.
/// </summary>
public class QuestTest
{
    /// <summary>
    /// Looked up at each use instead of being kept in a field, so a test gets the controller of the
    /// game that is running now.
    /// </summary>
    static MainUI_QuestController Quests => MainUI_QuestController.instance;

    /// <summary>
    /// `entry` is a position in the notify list, not a quest id, and the list may hold inactive
    /// rows too. What a position shows depends on the last `Refresh`.
    /// </summary>
    static string Read(int entry, string label) => Quests._questNotifyList[entry].Owner.Find(label).Get<Label>().Text;

    static string Icon(int entry) => Quests._questNotifyList[entry].Owner.Find("spr_quest_icon").Get<Sprite>().SpriteName;

    /// <summary>
    /// Builds progress that exists only on the client. Without `branches` the branch list stays
    /// empty; with ids in it, a CLOSED quest is shown as a choice between them instead of as a
    /// locked quest.
    /// </summary>
    static QUEST_PROGRESS_INFO Quest(QUEST_CATEGORY category, int id, QUEST_PROGRESS_TYPE state, params int[] branches)
    {
        var info = new QUEST_PROGRESS_INFO
        {
            quest_category = category,
            quest_id = id,
            quest_progress_type = state,
            quest_objective_index = 0,
            quest_objective_value = 2,
        };
        info.branch_quest_list.AddRange(branches);
        return info;
    }

    /// <summary>
    /// Three finished quests queue three popups. The first is paid through its popup, the second
    /// while its popup still waits, and the third while its popup is open, so each way of claiming
    /// is tried against the queue.
    /// </summary>
    [Fact]
    public void QuestRewardsArePaidAsShownAndOnce()
    {
        // The order matters: the popups are requested in this order, so 102 is shown first, 107
        // waits behind it and 108 comes last.
        int[] quests = [102, 107, 108];
        using var game = new Game(options =>
            options.Born = hero =>
            {
                hero.Level = 12;
                foreach (var quest in quests)
                {
                    hero.SideQuests.Add(new SideQuest { Quest = quest, State = QUEST_PROGRESS_TYPE.FINISHED });
                    // Marks a step as paid already. The gold check below expects exactly the
                    // quest's own reward, and an outstanding step payment would spoil that sum.
                    hero.PaidSteps[quest] = 1;
                }
            }
        );
        game.Enter();
        foreach (var quest in quests)
            Screen.ShowQuestComplete(quest);
        string Shown() => Game.Text("PopupQuestComplete/txt_quest_name");
        string NameOf(int quest) => GetLanguageText(GExcelTableMgr.QuestTable.TryGetData(quest).Name);

        // The reward of a quest whose popup is still waiting is taken in the quest window instead.
        QuestFollow.SendQuestComplete(quests[1], QUEST_CATEGORY.SUB, false);
        game.Until(() => !ConstQuest.IsProgressQuestInfo(quests[1]), "its reward");
        game.Settle(0.6);
        // Read only after the reward of 107 has arrived, so that the difference measured below
        // comes from 102 alone.
        var gold = ConstItem.GetGold();
        Assert.Equal(NameOf(quests[0]), Shown());
        game.Tap("PopupQuestComplete/btn_complete");
        game.Until(
            () => ConstItem.GetGold() == gold + GExcelTableMgr.QuestTable.TryGetData(quests[0]).RewardGold,
            "the reward that he read of"
        );
        // The title goes from 102 straight to 108, because 107 was paid while it waited and must
        // have left the queue.
        Assert.Equal(NameOf(quests[2]), Shown());

        // If the reward is taken in the quest window while the quest's popup is open, the popup closes.
        QuestFollow.SendQuestComplete(quests[2], QUEST_CATEGORY.SUB, false);
        game.Until(() => SceneObject.FindActive("PopupQuestComplete") == null, "nothing that was paid already");
    }

    /// <summary>
    /// The hero starts at the given step. A hero with a record of paid steps gets only the step he
    /// finishes now; one without a record also gets the earlier steps that were never paid.
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, false)]
    [InlineData(1, true)] // began the quest before steps were paid
    public void EachStepOfAQuestIsPaidOnce(int step, bool old)
    {
        const int verse = 105;
        using var game = new Game(options =>
            options.Born = hero =>
            {
                (hero.Level, hero.CompletedQuests[4], hero.Reputation[10], hero.Quest) = (20, 1, 100, 0);
                hero.SideQuests.Add(
                    new()
                    {
                        Quest = verse,
                        State = QUEST_PROGRESS_TYPE.WORK,
                        Objective = step,
                    }
                );
                // A missing entry, not a zero, is what marks the hero who began before steps were
                // paid.
                if (!old)
                    hero.PaidSteps[verse] = step;
            }
        );
        game.Enter();
        // The gold is read before anything is counted, so all later sums are totals since this
        // moment.
        var (hero, before) = (game.Hero(), ConstItem.GetGold());
        var steps = GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(verse);
        // If a step's reward were zero, a missing or a double payment would not change the sum and
        // the test would pass for nothing.
        Assert.All(steps, static row => Assert.True(row.RewardExp > 0 && row.RewardGold > 0));
        // Waits first, so that a payment made on the server can reach the client's gold. The
        // result is the total since the start, not since the previous call, which is why `paid` is
        // accumulated too.
        long Gained()
        {
            game.Settle();
            return ConstItem.GetGold() - before;
        }
        // Counts the talk directly on the server's loop, without walking or a dialogue. The person
        // to talk to is taken from the step's own row, so the count matches that step.
        void Talk(int at) =>
            game.Server.Loop.Do(() => game.Server.Game.Of<Quests>().Count(hero, ObjectiveKind.Talk, steps[at].ParameterValue2));

        Talk(step);
        // For step 1 with a record, `Take(2).Skip(1)` leaves the second step alone. Without a
        // record `Skip(0)` keeps both, so the first step is paid late together with the second.
        // For step 0 only the first remains.
        var paid = steps.Take(step + 1).Skip(old ? 0 : step).Sum(static row => row.RewardGold);
        Assert.Equal(paid, Gained());
        // A cancelled quest doesn't pay its steps again.
        if (step == 0)
        {
            QuestFollow.SendCancelQuest(verse);
            game.Until(() => !ConstQuest.IsProgressQuestInfo(verse), "the quest cancelled");
            game.Server.Loop.Do(() => game.Server.Game.Of<SideQuests>().TakeSideQuest(hero, verse, anywhere: true));
            // The quest was taken anew and begins at its first step again. Finishing that step a
            // second time must leave the total as it was, while the second step, not reached
            // before, still pays.
            Talk(0);
            Assert.Equal(paid, Gained());
            Talk(1);
            paid += steps[1].RewardGold;
        }
        // Both steps have been counted by now in each case: the cases that start at 1 did so with
        // their first talk, the other one in the branch above.
        QuestFollow.SendQuestComplete(verse, QUEST_CATEGORY.SUB, false);
        Assert.Equal(paid + GExcelTableMgr.QuestTable.TryGetData(verse).RewardGold, Gained());
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Each case gives the last finished story quest and the one expected next. After 24 there is
    /// none, 18 leads to 19, and 20 leads to 22, because 21 must not be offered once its
    /// alternative is done.
    /// </summary>
    [Theory]
    [InlineData(24, 0)]
    [InlineData(18, 19)]
    [InlineData(20, 22)] // 21 is the alternative to 20
    public void AFinishedStoryContinuesWithNewQuests(int last, int next)
    {
        // A `Quest` of 0 leaves the hero without a current story quest, so entering the game has
        // to find the next one from the completed quests.
        using var game = new Game(options =>
            options.Born = hero => (hero.Quest, hero.CompletedQuests[last], hero.CompletedQuests[102]) = (0, 1, 1)
        );
        game.Enter();
        // No progress entry is read as 0, which is what the case of quest 24 expects.
        Assert.Equal(next, ConstQuest.GetMainQuestProgressInfo()?.quest_id ?? 0);
    }

    /// <summary>
    /// Checks two things about opening the window: the list is scrolled to the hero's step, and the
    /// tab chosen last is chosen again after closing.
    /// </summary>
    [Fact]
    public void TheQuestWindowOpensAtTheCurrentStepAndTheLastTab()
    {
        const int lastStep = 3;
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest, hero.Objective) = (12, 13, lastStep));
        game.Enter();
        void Open()
        {
            MainUIWnd.instance.OnClick_RootMenu(eMenuType.Quest);
            game.Settle(0.6);
        }

        Open();
        var text = GetLanguageText(GExcelTableMgr.QuestObjectiveTable.TryGetData(13, lastStep).Descriptions);
        // `FindLoaded` also returns rows that are not shown, hence the filter. The row's text may
        // have something in front of the description, so only its end is compared. `Single` fails
        // if no row or more than one matches.
        var step = SceneObject.FindLoaded<MainQuestScroll>().Single(row => row.Owner.ActiveInHierarchy && row.txt_step.Text.EndsWith(text));
        // An active row may still lie outside the scrolled area. Asking the panel whether it sees
        // the position proves that the list was moved to the step.
        Assert.True(SceneObject.FindActive("Story/story").Get<Panel>().Sees(step.Transform.Position));
        game.Tap("btn_tab_sub_quest");
        GameUIWndMgr.instance.CloseWindow();
        Open();
        // Tab positions count from 0 while the constant is one higher, so 1 is subtracted.
        Assert.Equal(QuestUIWnd.SubQuest - 1, QuestUIWnd.instance.tabs.Chosen);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void TheSmithsGiftIsEnchanted()
    {
        const int westRoad = 8;
        using var game = new Game(options =>
            options.Born = hero => (hero.Quest, hero.QuestState) = (westRoad, QUEST_PROGRESS_TYPE.FINISHED)
        );
        game.Enter();
        QuestFollow.SendQuestComplete(westRoad, QUEST_CATEGORY.MAIN, false);
        // The items are read on the server's loop because they belong to the server's hero. The
        // wait allows for the time between sending the request and the reward.
        game.Until(() => game.Server.Loop.Ask(() => game.Hero().Character!.Items.Exists(item => item.Enchant == 4)), "his weapon", 5);
    }

    /// <summary>
    /// Works mostly with invented client progress to check the rows, then puts the real story quest
    /// back, because following it needs a quest that both sides know.
    /// </summary>
    [Fact]
    public void TheQuestListShowsProgressAndAClickFollowsAQuest()
    {
        using var game = new Game();
        game.Enter();
        // Kept before the list is refilled, since refilling drops the entry that the second half
        // of the test needs.
        var story = ConstQuest.GetMainQuestProgressInfo();
        ConstQuest
            .GetProgressQuestList()
            .Refill([
                Quest(QUEST_CATEGORY.SUB, 201, QUEST_PROGRESS_TYPE.WORK),
                Quest(QUEST_CATEGORY.SUB, 102, QUEST_PROGRESS_TYPE.WORK),
                Quest(QUEST_CATEGORY.SUB, 101, QUEST_PROGRESS_TYPE.FINISHED),
                Quest(QUEST_CATEGORY.MAIN, 10, QUEST_PROGRESS_TYPE.CLOSED),
            ]);
        // The quests go in as 201, 102, 101, 10 and must come out as 10, 101, 102, 201, so the
        // order is the controller's work and not that of the list.
        Quests.Refresh(true);
        Assert.Equal(
            [10, 101, 102, 201],
            Quests._questNotifyList.Where(entry => entry.Owner.Active).Select(entry => entry._questProgressInfo.quest_id)
        );
        // Row 0 is the CLOSED story quest 10, which shows the level it needs in red and the icon
        // for a quest that can't be begun. Row 1 is 101, already FINISHED.
        Assert.Equal(("[d80504]Lv.5", "00_quest_icon_impossibility", "00_quest_icon_complete"), (Read(0, "txt_desc"), Icon(0), Icon(1)));

        // The state is CLOSED as for quest 10 above, but the two branches change the row: it
        // invites a choice, and a tap opens the popup for it.
        ConstQuest.GetProgressQuestList().Refill([Quest(QUEST_CATEGORY.MAIN, 1, QUEST_PROGRESS_TYPE.CLOSED, 1, 2)]);
        Quests.Refresh(true);
        Assert.Equal(
            ("[70f38d]Story: Two ways[-]", "Two roads lie open.", "00_quest_icon_wait"),
            (Read(0, "txt_title"), Read(0, "txt_desc"), Icon(0))
        );
        Quests._questNotifyList[0].Owner.Get<Button>().Tap();
        game.Until(() => PopupQuestDiverge.IsOpen, "the choice");
        Assert.Equal("1-2. Trampled Fields", Game.Text("PopupQuestDiverge/RIGHT/txt_quest_name"));
        PopupQuestDiverge.Close();

        var me = GetCurrentPlayer();
        me.SetEntityPosImmediately(GetNavPos(new(298, 25, 388)));
        // Read back after the move, so that the server gets the position where the client really
        // put the hero. He must be far enough from the elder to be still walking while the clicks
        // below are checked.
        var far = me.Pos;
        game.Server.Loop.Do(() =>
        {
            game.Hero().Position = far;
        });
        ConstQuest.GetProgressQuestList().Refill([story]);
        Quests.Refresh(true);
        Assert.Equal(("[ffc100]Story: A New Face[-]", "Click to walk to Elder Maren (0/1)"), (Read(0, "txt_title"), Read(0, "txt_desc")));
        // The second click of a double click has no effect. The next click stops the hero, and one more sends him on.
        game.Settle(0.6);
        // If the second click counted, it would stop the hero just as the later single click does,
        // and the check for auto mode would fail.
        game.Click("MainUI_QuestNotify", times: 2);
        Assert.True(
            AutoPlayMgr.instance.IsAutoMode(eAutoMode.Quest) && ConstQuest.mAutoQuestID == 1 && ConstQuest.mAutoQuestTargetID == 2001
        );
        // The pause separates this click from the double click. Without it, it could be ignored as
        // a repeated one.
        game.Settle(0.6);
        game.Click("MainUI_QuestNotify");
        // Stopping must clear the followed quest as well as the mode; either one left behind fails
        // the test.
        Assert.False(AutoPlayMgr.instance.IsAutoMode() || ConstQuest.mAutoQuestID != 0);
        game.Settle(0.6);
        game.Click("MainUI_QuestNotify");
        Assert.True(AutoPlayMgr.instance.IsAutoMode(eAutoMode.Quest));
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>In the village, auto battle finds nobody. Around it, it would bring a grown hero next to nothing.</summary>
    [Theory]
    [InlineData(6, "Aldermoor.")]
    [InlineData(10, "The Thornwilds.")]
    public void WithoutAQuestQuestPlayNamesTheZoneForTheHerosLevel(int level, string zone)
    {
        // With quest 24 done and no current quest there is no story left to follow, so auto play
        // has to fall back on its advice for the hero's level.
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.Quest, hero.CompletedQuests[24]) = (level, 0, 1));
        game.Enter();
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.EndsWith(zone, Game.Text("system_msg/txt_msg"));
    }

    /// <summary>
    /// Auto play must find its quest in the progress list, not in the rows on the screen. The rows
    /// are destroyed first, then auto play is tried with an empty list and with the old one.
    /// </summary>
    [Fact]
    public void FollowingAQuestNeedsNoQuestList()
    {
        using var game = new Game();
        game.Enter();
        GUtilCore.SafeDestroy(MainUI_QuestController.instance.Owner);
        var quests = ConstQuest.GetProgressQuestList();
        // A copy is needed because `quests` is the client's own list, and clearing it would lose
        // the entry that is put back later.
        var taken = quests.ToList();
        quests.Clear();
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.False(MainUIWnd.instance.IsAutoPlay());
        // Only the beginning is compared, because the message goes on with the name of a zone.
        Assert.StartsWith(GetLanguageText("UI_Auto_NoQuest_Left"), Game.Text("system_msg/txt_msg"), StringComparison.Ordinal);
        quests.AddRange(taken);
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.Equal(1, ConstQuest.mAutoQuestID);
        game.Until(() => PopupDialog.IsOpen, "the elder, found by himself", 60);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ADialogClosesWindowsButWaitsWhileThePlayerTypes()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.SetAutoPlay(true, false);
        // The window and the menu are opened while the hero is already walking to the elder, so
        // they are in the way when his arrival opens the dialogue.
        GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
        MainUIWnd.instance.MainMenuOpen(true);
        game.Until(() => PopupDialog.IsOpen, "the elder's words", 60);
        Assert.False(GameUIWndMgr.instance._isStackExist || MainUIWnd.instance.IsMainMenuOpen);
        PopupDialog.instance.DialogClose();

        PopupSocialUI.ShowTab(PopupSocialUI.ChatTab);
        // The first tab shows all channels, and nobody can write there.
        ChatBoard.instance.tabs.Choose((int)eChatBoardCategoryType.Zone);
        Assert.False(ChatBoard.instance._isChatBan);
        // Focus in the input field is what counts as typing. The dialogue is called once, has to
        // stay pending for the two seconds below, and must open without a second call when the
        // focus is gone.
        ChatBoard.instance.input.Focused = true;
        PopupDialog.instance.CallDialog(2001, 9001);
        game.Settle(2);
        Assert.True(ChatBoard.instance.ActiveAndEnabled && !PopupDialog.IsOpen);
        ChatBoard.instance.input.Focused = false;
        game.Until(() => PopupDialog.IsOpen, "what she has to say", 5);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Sets story quest 2 on the server and in the client's progress before auto play begins. With
    /// only one side changed, the client would follow a quest that the server doesn't count.
    /// </summary>
    static void FollowToTheLookout(Game game)
    {
        game.Enter();
        var (hero, story) = (game.Hero(), ConstQuest.GetMainQuestProgressInfo());
        // `Ask` returns a result, so the server has the new state before the client starts to act
        // on it.
        game.Server.Loop.Ask(() => (hero.Character.Quest, hero.Character.QuestState) = (2, QUEST_PROGRESS_TYPE.WORK));
        (story.quest_id, story.quest_progress_type) = (2, QUEST_PROGRESS_TYPE.WORK);
        MainUIWnd.instance.SetAutoPlay(true, true);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void AutoPlayContinuesAfterACutScene(bool savesPower)
    {
        using var game = new Game();
        FollowToTheLookout(game);
        if (savesPower)
        {
            // The scene waits until the player can see it.
            PowerSavingMgr.instance.SetSavingMode(true);
            // The objective moves from 0 to 1 when the hero reaches the lookout. That shows he has
            // arrived, so a scene that hasn't begun is really being held back.
            game.Until(() => ConstQuest.GetMainQuestProgressInfo().quest_objective_index == 1, "the lookout", 60);
            game.Settle(3);
            Assert.False(CutSceneUIMgr.mIsCutScene);
            // If the hero has died meanwhile, it also waits for that.
            var hero = game.Hero();
            game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().Die(hero, hero.Zone.Monsters[0]));
            game.Until(() => GetCurrentPlayer().IsDead(), "his death");
            // The screen can be seen again, but the hero is dead, so the second reason to wait
            // must hold without the first.
            PowerSavingMgr.instance.SetSavingMode(false);
            Assert.False(CutSceneUIMgr.mIsCutScene);
            game.Tap("btn_camp");
            game.Until(() => !GetCurrentPlayer().IsDead(), "his feet again");
            // After the return to the camp the test turns auto play on again, and he has to walk
            // back to where the scene begins.
            MainUIWnd.instance.SetAutoPlay(true, true);
        }
        game.Until(() => CutSceneUIMgr.mIsCutScene, "the lookout and its scene", 60);
        // Index 2 is the objective after the scene, and a value above 0 means that something has
        // been counted for it. He can get there only if auto play went on after the scene.
        game.Until(() => ConstQuest.GetMainQuestProgressInfo() is { quest_objective_index: 2, quest_objective_value: > 0 }, "a boar", 90);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// Puts both sides at objective 1 of quest 2, where the scene is the next thing to do. Auto
    /// play then starts it within the same call, so the state is checked without waiting. The zone
    /// camera must have given up control by then.
    /// </summary>
    static void BeginScene(Game game)
    {
        game.SpareLine("A disconnect would end the cutscene that this test starts.");
        game.Enter();
        var hero = game.Hero();
        game.Server.Loop.Ask(() =>
            (hero.Character.Quest, hero.Character.Objective, hero.Character.Progress, hero.Character.QuestState) = (
                2,
                1,
                0,
                QUEST_PROGRESS_TYPE.WORK
            )
        );
        var story = ConstQuest.GetMainQuestProgressInfo();
        (story.quest_id, story.quest_objective_index, story.quest_objective_value, story.quest_progress_type) = (
            2,
            1,
            0,
            QUEST_PROGRESS_TYPE.WORK
        );
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.True(CutSceneUIMgr.mIsCutScene && PopupCutScene.IsOpen && !ZoneCameraMgr._mgr.IsHandlingCam);
    }

    /// <summary>
    /// Unlike a revival in the camp, one on the spot must leave auto play running: the test never
    /// turns it on again and expects the same quest and mode as before the death.
    /// </summary>
    [Fact]
    public void AutoPlayContinuesAfterARevivalOnTheSpot()
    {
        using var game = new Game();
        game.Enter();
        MainUIWnd.instance.SetAutoPlay(true, false);
        var quest = ConstQuest.mAutoQuestID;
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Zones>().Die(game.Hero(), game.Hero().Zone.Monsters[0]);
        });
        game.Tap("PopupRevival/btn_here");
        game.Until(() => !GetCurrentPlayer().IsDead(), "life");
        Assert.Equal((quest, eAutoMode.Quest), (ConstQuest.mAutoQuestID, AutoPlayMgr.instance.autoMode));
    }

    [Fact]
    public void ACutSceneIsNotRepeatedBeforeTheServerAnswers()
    {
        using var game = new Game();
        BeginScene(game);
        CutSceneUIMgr.instance.OnClick_SkipBtn();
        // Must follow the skip at once, with no wait between. The client's objective is still the
        // scene until the server answers, so auto play could choose the same scene again.
        MainUIWnd.instance.SetAutoPlay(true, false);
        Assert.False(CutSceneUIMgr.mIsCutScene);
        game.Until(() => ConstQuest.GetMainQuestProgressInfo().quest_objective_index == 2, "the server's answer", 5);
        Assert.False(CutSceneUIMgr.mIsCutScene);
    }

    [Fact]
    public void ACutSceneShowsItsSubtitlesAndTheStoryContinues()
    {
        using var game = new Game();
        BeginScene(game);
        // Filled each time `Until` tests its condition. A subtitle that stays for many checks is
        // kept once, and the length limit below leaves out empty or short text.
        var seen = new HashSet<string>();
        game.Until(
            () =>
            {
                seen.Add(Game.Text("PopupCutScene/txt_subtitle"));
                return ConstQuest.GetMainQuestProgressInfo().quest_objective_index == 2;
            },
            "the end of the scene",
            40
        );
        Assert.Equal(4, seen.Count(text => text.Length > 20));
        // The end of the scene must undo what its beginning did: the popup is gone, the zone
        // camera has control again and the main window is back.
        Assert.True(!PopupCutScene.IsOpen && ZoneCameraMgr._mgr.IsHandlingCam && MainUIWnd.instance.Owner.ActiveInHierarchy);
        game.Until(() => AutoPlayMgr.instance.IsAutoMode(eAutoMode.Quest), "him going on by himself", 5);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void SkippingADialogStillShowsItsReward()
    {
        using var game = new Game();
        game.Enter();
        Quests._questNotifyList[0].Owner.Get<Button>().Tap();
        game.Until(() => PopupDialog.IsOpen, "the elder's talk", 60);
        game.Platform.Next.Pads = ["Gamepad"];
        // Each round holds the key for 0.1 seconds and releases it for 0.25, so the game sees
        // separate presses. The 21 rounds below take about 7 seconds.
        void Talk(Key key, int lines)
        {
            for (var i = 0; i < lines; i++)
            {
                game.Platform.Next.Held[(int)key] = true;
                game.Settle(0.1);
                game.Platform.Next.Held[(int)key] = false;
                game.Settle(0.25);
            }
        }
        var line = PopupDialog.instance.txt_dailog.Text;
        Talk(Key.Pad0, 4);
        Assert.NotEqual(line, PopupDialog.instance.txt_dailog.Text);
        // The presses must carry the talk through to its end and leave the reward popup open
        // instead of closing it along with the dialogue.
        Talk(Key.F, 21);
        Assert.True(PopupQuestComplete.IsOpen && !PopupDialog.IsOpen);

        // The banner for a new level doesn't cover the reward.
        PopupUIWnd.instance._popupMessage.UINotify(eNotifyType.LEVEL_UP, "");
        game.Settle(0.5);
        Assert.Null(SceneObject.FindActive("spr_level_up"));

        // Another dialogue opens while the popup for the finished quest is shown.
        PopupDialog.instance.CallDialog(2001, 9001);
        game.Until(() => PopupDialog.IsOpen, "another talk", 5);
        // The second dialogue may hide the reward but not discard it: the popup has to return once
        // that dialogue is closed.
        Assert.False(PopupQuestComplete.IsOpen);
        PopupDialog.instance.DialogClose();
        game.Until(() => PopupQuestComplete.IsOpen, "the reward again", 5);
        game.Settle(0.6);
        game.Tap("PopupQuestComplete/btn_complete");
        // This is the same banner that had to be missing while the reward was open; with the
        // reward taken, nothing holds it back.
        game.Until(() => SceneObject.FindActive("spr_level_up") != null, "the banner", 15);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AGamepadTalksAndTakesTheReward()
    {
        using var game = new Game();
        game.Enter();
        var quest = ConstQuest.GetMainQuestProgressInfo().quest_id;
        // A changed quest id is the proof of success, since talking alone would not be enough: the
        // reward must be taken with the same button before the next quest begins.
        PressPadBeside(game, 2001, () => ConstQuest.GetMainQuestProgressInfo().quest_id != quest);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Hesk waits where wolves roam.</summary>
    [Fact]
    public void AGamepadTalksAlthoughEnemiesAreNear()
    {
        using var game = new Game();
        game.Enter();
        PressPadBeside(game, 2006, static () => Moment.Holds(eMoment.Talk));
    }

    /// <summary>
    /// Puts the hero 2 units beside the person and presses the pad's button until `done` holds.
    /// There are at most 30 presses of 0.7 seconds each, about 21 seconds in all, and none if it
    /// holds from the start.
    /// </summary>
    static void PressPadBeside(Game game, int person, Func<bool> done)
    {
        game.Settle(3);
        game.Platform.Next.Pads = ["Gamepad"];
        var place = ZoneDisposeDataMgr.instance.NPCs.Find(row => row.EntityID == person).Position;
        GetCurrentPlayer().SetEntityPosImmediately(GetNavPos(place + new Vector3(2, 0, 0)));
        game.Settle(1);
        for (var i = 0; i < 30 && !done(); i++)
        {
            game.Platform.Next.Held[(int)Key.Pad0] = true;
            game.Settle(0.1);
            game.Platform.Next.Held[(int)Key.Pad0] = false;
            game.Settle(0.6);
        }
        // The loop also ends when its presses are used up, so the condition is checked once more.
        Assert.True(done());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASecondClickOnSkipDoesNotSendTheHeroAway(bool isCutscene)
    {
        const int movie = 4001;
        using var game = new Game();
        game.SpareLine("A disconnect would end the cutscene.");
        game.Enter();
        game.Settle(5);
        GameUIWndMgr.instance.CloseAllWindows();
        if (isCutscene)
            CutSceneUIMgr.instance.Entity_CutSceneStart(GExcelTableMgr.EntityTable.TryGetData(movie), movie);
        else
            PopupDialog.instance.CallDialog(2007, 9007);
        // One check serves both cases, so the steps below are the same for a cutscene and a
        // dialogue.
        bool IsOpen() => isCutscene ? PopupCutScene.IsOpen : PopupDialog.IsOpen;
        game.Until(IsOpen, "something to skip", 5);
        game.Settle(1);
        // Clicks again only while the thing is still open, so no click made here can land on what
        // lies behind it.
        for (var i = 0; i < 3 && IsOpen(); i++)
            game.Click(isCutscene ? "PopupCutScene/btn_skip" : "PopupDialog/btn_skip");
        Assert.False(IsOpen());
        // The pointer is now over the minimap.
        game.Settle(0.7);
        for (var i = 0; i < 2; i++)
        {
            // The button is down in the first round and up in the second, which makes one click.
            // It is given as raw input, not aimed at a named object, so it hits whatever is now
            // under the pointer.
            game.Platform.Next.Held[(int)Key.Mouse0] = i == 0;
            game.Settle(0.06);
        }
        game.Settle(0.1);
        Assert.False(AutoPlayMgr.instance.IsAutoMode());
    }

    [Fact]
    public void TheBackKeyEndsADialogAndCompletesItsObjective()
    {
        using var game = new Game();
        game.SpareLine("The test checks lip movement that lasts only a second.");
        game.Enter();
        PopupDialog.instance.CallDialog(2001, 9001);
        game.Until(() => PopupDialog.IsOpen, "the elder's greeting");
        // The player presses the key to roll just as the dialogue opens: that must not skip the greeting.
        game.Platform.Next.Held[(int)Key.Space] = true;
        game.Settle(0.1);
        game.Platform.Next.Held[(int)Key.Space] = false;
        // Had the key skipped the greeting, the window with the person's functions would be
        // showing already.
        Assert.False(PopupDialog.instance.spr_npc_function_wnd.Owner.Active);
        var elder = PopupDialog.instance.stage.GetInChildren<Animator>();
        game.Until(() => elder.Current(layer: 1).Is("Speak"), "his lips to move");
        // Notices about loot are moved off the screen during a dialogue.
        Assert.True(PopupUIWnd.instance._popupMessageSub.GetInChildren<NotifyLines>().Transform.LocalPosition.X < -1000);
        // Other notices wait until the speaker has finished.
        GameMsgCore.instance.Show_GameMsgText("The war begins");
        game.Until(() => elder.Current(layer: 1).Is("Calm"), "the end of his line");
        Assert.Null(SceneObject.FindActive("mission_msg/txt_msg1"));
        PopupUIMgr.instance.ClosePopup();
        Assert.True(!PopupDialog.IsOpen && Camera.Main.Enabled);
        game.Until(() => Game.Text("mission_msg/txt_msg1") == "The war begins", "the line", 5);
        game.Until(
            () =>
            {
                Game.PlayOn();
                return PopupDialog.IsOpen;
            },
            "the elder's errand",
            60
        );
        // Closes the dialogue before its lines have been read, and the objective must still be
        // finished.
        PopupUIMgr.instance.ClosePopup();
        game.Until(() => ConstQuest.GetMainQuestProgressInfo().quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED, "that he was heard");

        // A dialogue without lines must close, not leave the screen dark.
        PopupDialog.instance.CallDialog(2001, 12345);
        // `IsOpen` is false before the call has been handled too, so it proves nothing by itself.
        // The test first waits until no call is pending and the missing id has been logged.
        game.Until(
            () =>
                !PopupDialog.instance.IsPending("SleepCallDialog") && game.Lines.All.Any(line => line.Contains("dialogId is not : 12345")),
            "its end"
        );
        Assert.True(!PopupDialog.IsOpen && Camera.Main.Enabled);
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The same rule is checked for a story quest and a side quest: a talk that the server doesn't
    /// count has to be repeated without help from the player.
    /// </summary>
    [Theory, InlineData(1, 2001), InlineData(105, 2003)]
    public void AutoPlayRepeatsATalkThatWasTooFarAway(int quest, int npc)
    {
        using var game = new Game(static options =>
            options.Born = static hero =>
            {
                (hero.Level, hero.QuestState) = (3, QUEST_PROGRESS_TYPE.WORK);
                hero.SideQuests.Add(new() { Quest = 105, State = QUEST_PROGRESS_TYPE.WORK });
            }
        );
        game.SpareLine("A disconnect would end auto play.");
        game.Enter();
        var progress = ConstQuest.GetQuestProgressInfo(quest);
        // Either sign will do. A quest with further objectives moves on from index 0, while one
        // whose last objective is done becomes FINISHED.
        bool HasCounted() => progress.quest_objective_index > 0 || progress.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED;
        QuestFollow.SetAutoQuestID(progress);
        game.Until(() => PopupDialog.IsOpen, "the dialogue", 60);
        // The server moves the hero away while the player reads.
        var away = GetNavPos(GetCurrentPlayer().Pos + new Vector3(0, 0, -25));
        // The server's position and the client's are changed together. The hero now stands 25
        // units off on both sides when the dialogue ends, which is too far for the talk to count.
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Movement>().Stand(game.Hero(), away);
            game.Hero().Tell(new PACKET_ACK_WARP_POSITION { current_coordinate_info = away.ToRecord() });
        });
        game.Settle(0.6);
        game.Tap("PopupDialog/btn_skip");
        game.Settle(0.5);
        Assert.False(PopupDialog.IsOpen || HasCounted());
        game.Until(() => PopupDialog.IsOpen, "the dialogue again", 30);
        // The dialogue must have opened again because he walked back, so he has to be within 3
        // units of the person.
        Assert.True(IsInnerDistance(GetCurrentPlayer().Pos, ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.NPC, npc), 3));
        game.Tap("PopupDialog/btn_skip");
        game.Until(HasCounted, "the talk to count", 5);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void VoicesFollowTheirVolumeAndEndWithTheLine()
    {
        using var game = new Game();
        game.Enter();
        // Gives null if no voice is playing, and throws if two play at once, so a line that talks
        // over the one before it fails as well.
        static AudioSource Voice() =>
            SoundMgr
                .instance.Owner.GetAll<AudioSource>()
                .SingleOrDefault(static source => source.Playing && source.Clip.Name.StartsWith("voice_", StringComparison.Ordinal));
        PopupDialog.instance.CallDialog(2001, 101);
        game.Until(() => PopupDialog.IsOpen, "the elder");
        SoundMgr.VOCVolume = 0.25f;
        // The volume is changed while the clip is playing and must take effect on it at once,
        // multiplied by the main volume.
        Assert.Equal(0.25f * SoundMgr.MAINVolume, Voice().Volume);
        // The first call only silences the current voice; the second one starts the voice of the
        // next line.
        PopupDialog.instance.OnClick_Next();
        Assert.Null(Voice());
        PopupDialog.instance.OnClick_Next();
        Assert.NotNull(Voice());
        PopupDialog.instance.DialogClose();
        Assert.Null(Voice());
    }

    /// <summary>
    /// The test never closes the dialogue itself, so the button for the revival must become usable
    /// although the hero died while it was open.
    /// </summary>
    [Fact]
    public void DyingDuringADialogStillOffersARevival()
    {
        using var game = new Game();
        game.Enter();
        PopupDialog.instance.CallDialog(2001, 9001);
        game.Until(() => PopupDialog.IsOpen, "the elder's greeting");
        game.Server.Loop.Do(() =>
        {
            var player = game.Hero();
            game.Server.Game.Of<Zones>().Die(player, player.Zone!.Monsters.First());
        });
        game.Tap("btn_camp");
        game.Until(() => !GetCurrentPlayer().IsDead(), "life");
        Assert.Empty(game.Lines.Errors);
    }
}
