/*
 * Plays dungeons from start to end against a local server and checks both sides: what the screen
 * and client state show, and what the server has stored. Each test gets its own game from Start,
 * which prepares a hero and enters the world, and disposes it at the end. From there a test taps
 * buttons or calls client code, waits with Until or Arrive because answers come later, and then
 * asserts. Server objects are reached through the server's Loop, by Ask for a value and Do for an
 * action. Most tests end by requiring an empty error log, which covers the whole run.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class DungeonTest
{
    /// <summary>Starts a hero at this point of the story, with suitable equipment.</summary>
    internal static Game Start(int level, int quest, Action<Character> more = null, int people = 0)
    {
        // The caller owns the returned game and must dispose it, which the tests do with a using
        // declaration.
        var game = new Game(options =>
        {
            options.People = people;
            options.Born = character =>
            {
                (character.Level, character.Quest, character.Objective) = (level, quest, 0);
                // Give the hero equipment of the tier that his level allows.
                var tier = Math.Clamp((level + 7) / 5, 1, 5);
                // Integer division gives tiers in steps of five levels: level 6 gives 13 / 5 = 2,
                // level 12 gives 19 / 5 = 3, level 18 gives 25 / 5 = 5. The clamp keeps the number
                // within 1 to 5. This loop changes items the hero already has, in place; the next
                // one adds new ones.
                foreach (var item in character.Items)
                    if (item.Item is 2 or 20001)
                        item.Amount = 300;
                    else if (item.Item == 10301)
                        (item.Item, item.Enchant) = (10300 + tier, 5);
                // The kind serves as serial and slot and is also part of the item number. At tier
                // 3, kind 2 becomes 11203 and kind 10 becomes 12003, so the numbers don't overlap
                // between kinds.
                foreach (var kind in (int[])[2, 3, 4, 5, 10])
                    character.Items.Add(
                        new()
                        {
                            Serial = kind,
                            Item = 11000 + kind * 100 + tier,
                            Amount = 1,
                            Slot = kind,
                            Durability = 100,
                            MaxDurability = 100,
                        }
                    );
                // Runs last, so a test can override whatever was set above, and before the hero
                // enters, so the world already sees the changes.
                more?.Invoke(character);
            };
        });
        game.Enter("Ash", 3);
        return game;
    }

    static void OpenDungeons(Game game, string kind)
    {
        game.Tap("btn_menu");
        game.Tap("btn_menu_dungeon");
        game.Tap(kind);
        // The window opens some time after the tap. The null check must come first, because the
        // instance may not exist yet when the condition is first tried.
        game.Until(() => DungeonUIWnd.instance != null && DungeonUIWnd.instance.Owner.ActiveInHierarchy, "the dungeon window");
    }

    /// <summary>
    /// A zone without an entry yields an empty record that isn't stored, so asserts can compare
    /// with zeros without a null check and without changing the hero.
    /// </summary>
    static DungeonRecord Record(Game game, int zone) =>
        game.Server.Loop.Ask(() => game.Hero().Character!.Dungeons.GetValueOrDefault(zone) ?? new DungeonRecord());

    /// <summary>
    /// Gold is the item numbered 1 in the hero's list on the server. A hero without such an item
    /// makes this throw instead of returning zero.
    /// </summary>
    static long Gold(Game game) => game.Server.Loop.Ask(() => game.Hero().Character!.Items.Find(item => item.Item == 1)!.Amount);

    [Fact]
    public void ADailyDungeonIsFoundEnteredWonAndLeft()
    {
        using var game = Start(12, 9);
        // Both values must be taken before the dungeon: one is the place he has to return to, the
        // other the base for measuring the reward.
        var (home, gold) = (GetCurrentZoneID(), Gold(game));
        OpenDungeons(game, "btn_daily");
        game.Tap("Daily/Board/btn_quick_start");
        // Both conditions are needed: the zone number has already changed while the loading
        // picture is still up, and only then can its texture be compared.
        game.Until(() => GetCurrentZoneID() == 2001 && LoadingUIMgr.instance._isLoading, "the way there");
        Assert.Equal(ConstDungeon.GetPicture(2001), SceneObject.FindActive("LoadingPanel/tex_bg").Get<Picture>().Texture.Name);
        game.Arrive(2001, "the dungeon");
        // The world boss's button must not be shown here.
        Assert.True(SceneObject.FindActive("btn_boss") == null);
        // A menu entry that is locked only here says so.
        game.Tap("btn_menu");
        game.Tap("btn_menu_dungeon/spr_lock");
        Assert.Equal(GetLanguageText("UI_Menu_ToolTip_ClosedHere"), Game.Text("PopupMenuLockTooltip/Tooltip/lines/txt_level"));
        PopupUIMgr.instance.ClosePopup();
        MainUIWnd.instance.MainMenuOpen(false);
        // After the countdown the hero fights by himself until all monsters are dead.
        game.Until(() => PopupDungeonResult.IsOpen, "the result", 200);
        // A banner would cover the result, so it waits until he is back.
        static bool IsTold() => Game.Text("spr_achievement/font_label").Length > 0;
        // The mission comes from the first row of the table, so the test isn't tied to a
        // particular number.
        var trophy = $"{GExcelTableMgr.MissionTable.arrayData[0].MissionID},0,0";
        PopupUIWnd.instance._popupMessage.UINotify(eNotifyType.ACHIEVEMENT, trophy);
        Assert.True(ConstDungeon.mMyTeamMemberList.Count == 1);
        game.Until(() => Game.Text("PopupDungeonResult/pages/Result/figures/figure_1/txt_value").Length > 0, "its figures", 12);
        // The reward may arrive after the figures are shown, so the server's amount is polled
        // instead of read once.
        game.Until(() => Gold(game) > gold + 1500, "the reward", 12);
        // One victory counts as one free entry and one entry today. Rewarded stays false here; the
        // sweep test names 2002, 2003 and 2004 as the daily dungeons with a reward, and 2001 isn't
        // among them.
        Assert.Equal((1, 1, false), (Record(game, 2001).Free, Record(game, 2001).Today, Record(game, 2001).Rewarded));
        // This has to be checked before leaving, while the result is still open; the same
        // condition must become true once he is home.
        Assert.False(IsTold());
        game.Tap("PopupDungeonResult/BG/btn_leave");
        game.Arrive(home, "the way back");
        game.Until(IsTold, "the achievement", 10);
        game.Until(() => DungeonUIWnd.instance != null && DungeonUIWnd.instance.Owner.ActiveInHierarchy, "the window again");
        Assert.True(DungeonUIWnd.instance.Controller is DailyDungeonController);
        Assert.Equal(1, ConstDungeon.GetDungeonDaiyEnterCount(2001));
        Assert.Equal(0, GetMyCharInfo()._MyNetObjectInfo._teamId);
        // The server removes the dungeon's copy some time after the hero has left, so this is
        // waited for too.
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.Of<Copies>().All.Count) == 0, "the end of the copy");
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>Auto play must finish dungeons with monsters, combos, timed rounds, ore, and a path with a cutscene and a boss.</summary>
    [Fact]
    public void AutoPlayCompletesEveryKindOfDungeon()
    {
        using var game = Start(18, 20);
        // All five runs share one session, so anything left over from one run is carried into the
        // next.
        foreach (var zone in new[] { 1000, 2002, 2003, 2004, 3000 })
        {
            DungeonUIWnd.QuickStart(zone, 1);
            game.Arrive(zone, "dungeon " + zone);
            if (zone == 1000)
            {
                // The hero must be past 320 before monsters behind 310 are counted. The gap of ten
                // keeps those he is still fighting out of the count.
                game.Until(() => GetCurrentPlayerPos().Z > 320, "the vault's third ring", 200);
                // The hero may miss some of the four monsters on his way, if they walk off behind him.
                Assert.InRange(
                    game.Server.Loop.Ask(() => game.Hero().Zone!.Monsters.Count(foe => !foe.Dead && foe.Position.Z < 310)),
                    0,
                    2
                );
            }
            if (zone == 2003)
            {
                // Its clock is beside the task, and moves when the panel is folded.
                var panel = SceneObject.FindAny<MainUI_QuestTab>();
                // The first call folds the panel and the second unfolds it again, so the remaining
                // runs start with the panel as it was.
                panel.OnClick_Fold();
                game.Until(static () => SceneObject.FindActive("ExitTime/txt_finished_time") != null, "the time left", 20);
                panel.OnClick_Fold();
            }
            game.Until(() => PopupDungeonResult.IsOpen, "the end of " + zone, 400);
            // Cleared lists the difficulties that were won, so the 1 here is the one passed to
            // QuickStart.
            Assert.Contains(1, Record(game, zone).Cleared);
            // Nobody taps the leave button here, so this also checks that the hero is brought back
            // without it.
            game.Arrive(10, "the way back from " + zone);
            game.Settle();
            // A dungeon window may open again after the return; closing it keeps it from lying
            // over the next run.
            GameUIWndMgr.instance.CloseAllWindows();
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The previous fight may end where the next task begins.</summary>
    [Fact]
    public void StandingAtTheNextGoalCompletesItAtOnce()
    {
        using var game = Start(18, 20);
        DungeonUIWnd.QuickStart(1000, 1);
        game.Arrive(1000, "the vault");
        game.Until(() => MyDungeon.mDungeonState == eDungeonState.START, "the start", 20);
        // With auto play on, the hero would walk away from the spot where he is about to be put.
        MainUIWnd.instance.SetAutoPlay(false, false);
        GetCurrentPlayer().SetEntityPosImmediately(GetNavPos(new(300, 35, 380)));
        // The position is read back from the client and given to the server, so both hold the same
        // place. Setting Goal as well leaves the server no older destination to walk him to.
        var place = GetCurrentPlayer().Pos;
        game.Server.Loop.Ask(() => game.Hero().Position = game.Hero().Goal = place);
        game.Settle();
        // This condition also acts: every poll kills the monsters that are alive at that moment,
        // so those that appear later fall at a later poll.
        game.Until(
            () =>
            {
                game.Server.Loop.Do(() =>
                {
                    var hero = game.Hero();
                    // FindAll returns a new list, so the loop isn't disturbed if a fall changes
                    // the zone's own list.
                    foreach (var foe in hero.Zone.Monsters.FindAll(static foe => !foe.Dead))
                    {
                        foe.Health = 0;
                        game.Server.Game.Of<Combat>().Fall(hero, foe);
                    }
                });
                // While there is no main quest the pattern is simply false. Index 3 is the first
                // that passes.
                return MyDungeon.MainQuest is { dungeon_quest_objective_index: > 2 };
            },
            "what comes after the way there",
            20
        );
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ARaidIsWonByAPartyAndLostAlone()
    {
        // The 60 people are the bots from which the raid party is filled.
        using var game = Start(20, 24, people: 60);
        DungeonUIWnd.OpenAt(4, 4000, 0);
        game.Tap("btn_dungeon_wait");
        game.Tap("tab_raid");
        game.Tap("btn_find");
        game.Tap("btn_ok");
        game.Arrive(4000, "the raid");
        // The count includes the hero, so four means three companions.
        game.Until(() => ConstDungeon.GetDungeonTeamMemberCount() == 4, "three companions", 20);
        game.Until(() => PopupDungeonResult.IsOpen, "the result", 600);
        Assert.Contains(1, Record(game, 4000).Cleared);
        // At least two members must have done damage, so the hero can't have won alone while the
        // others stood by.
        Assert.True(ConstDungeon.GetRaidRankList().Count(member => member.make_damage > 0) >= 2);
        // During the raid the bots have drunk potions, as players would.
        const int potion = 20011;
        Assert.True(
            game.Server.Loop.Ask(() =>
                game
                    .Server.Game.Of<People>()
                    .All.Exists(person => person.Self.Items.Exists(static item => item is { Item: potion, Amount: < 99 }))
            )
        );
        game.Arrive(10, "the way back");
        // One chest is the daily reward; the other lies in the dungeon each time.
        const int chest = 24008;
        Assert.Equal(2, ConstItem.GetItemAmount(chest, true, true, true, 0));

        // QuickStart skips the search for a party used above, so after the confirmation he goes in
        // alone and is expected to die.
        DungeonUIWnd.QuickStart(4000, 1);
        game.Tap("btnYES");
        game.Arrive(4000, "the raid again");
        game.Until(() => GetCurrentPlayer().Is(out var me) && me.IsDead(), "his fall", 300);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void UnlockedDungeonsStayOpenAfterTheStory()
    {
        // Quest 0 means no current quest would open these dungeons; only the completed quest 24
        // can.
        using var game = Start(20, 0, static character => character.CompletedQuests[24] = 1);
        Assert.True(DungeonLock.IsOpen(4000) && DungeonLock.IsOpen(3000));
        OpenDungeons(game, "btn_daily");
        game.Tap("Daily/Board/btn_quick_start");
        game.Arrive(2001, "the dungeon");
        Assert.Empty(game.Lines.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AHarderDifficultyAsksForTheOneBelow(bool hasCleared)
    {
        using var game = Start(
            20,
            0,
            character =>
            {
                character.CompletedQuests[24] = 1;
                // Winning difficulty 1 is what opens difficulty 2. Rewarded is set as well, so the
                // last assert sees a hero who already has today's reward.
                if (hasCleared)
                    character.Dungeons[1000] = new() { Cleared = [1], Rewarded = true };
            }
        );
        DungeonUIWnd.OpenAt(1, 1000, 2);
        game.Settle(0.6);
        // WhyNot holds the reason the button refuses, and null means that it doesn't. Without the
        // earlier victory the reason is expected, with it null.
        Assert.Equal(
            hasCleared ? null : GetLanguageText("SVR_ERROR_DUNGEON_DIFFICULTY"),
            SceneObject.FindActive("Scenario/Board/btn_dungeon_search").Get<WhyNot>().Words
        );
        // Only the item is limited to one a day; experience and gold are paid for every victory.
        Assert.Equal(
            GUtilCore.NumberToCommaText(GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(1000, 2).RewardExp),
            Game.Text("Scenario/Board/Exp/txt_value")
        );
    }

    [Fact]
    public void ADungeonEndsByTimeByLeavingAndByADisconnect()
    {
        using var game = Start(6, 9);
        // Waits for the run to start, not just for the arrival, because the steps after it rely on
        // a running clock and a list of tasks.
        void Enter(int zone)
        {
            DungeonUIWnd.QuickStart(zone, 1);
            game.Arrive(zone, "dungeon " + zone);
            game.Until(() => MyDungeon.mDungeonState == eDungeonState.START, "the start", 20);
        }

        Enter(2002);
        // Without auto play the hero doesn't fight, so the run can only end by its time.
        MainUIWnd.instance.SetAutoPlay(false, false);
        game.Until(() => PopupDungeonResult.IsOpen, "the end of time", 150);
        Assert.DoesNotContain(1, Record(game, 2002).Cleared);
        // A lost run doesn't show the title for a completed one.
        game.Until(() => Game.Text("PopupDungeonResult/BG/txt_title") == "The Patient Post", "its title", 8);
        PopupUIWnd.TryGetPopupUI<PopupDungeonResult>("PopupDungeonResult").OnClick_LeaveDungeon();
        game.Arrive(10, "the way back");

        Enter(2004);
        // The number of tasks is remembered before the connection is cut. Finding the same number
        // afterwards shows that the client got the run's tasks back.
        var tasks = MyDungeon._dungeonQuestProgressList.Count;
        game.Server.Game.Wire.CutAll();
        game.Until(
            () => !Globals.isReconnect && MyDungeon._dungeonQuestProgressList.Count == tasks && Globals.isEnteredZone,
            "the same run again"
        );
        Assert.Equal(2004, GetCurrentZoneID());
        MainUI_DungeonQuestController.instance.OnClick_DungeonCommonExit();
        game.Tap("btnYES");
        game.Arrive(10, "outside");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ASweepCostsThePriceInItsQuestion()
    {
        const int Zone = 2002;
        using var game = Start(
            12,
            20,
            static hero =>
            {
                // The sweep below is for difficulty 1, which this record marks as won.
                hero.Dungeons.Add(Zone, new DungeonRecord { Cleared = [1] });
                // The other daily dungeons with a reward have given it already.
                foreach (var other in (int[])[2003, 2004])
                    hero.Dungeons.Add(other, new DungeonRecord { Rewarded = true });
            }
        );
        var kind = GExcelTableMgr.ZoneInstanceTable.TryGetData(Zone);
        // The item numbers come from the table, so the test follows whatever price is set there.
        var (sweep, key) = (kind.SuppressionItemID, kind.EnterItemID);
        // Unlike Gold, this asks the client's own item data, so waiting on it also waits until the
        // server's gift has reached the client.
        long Held(int item) => ConstItem.GetItemAmount(item, true, true, true, 0);
        void Do(Action<Player> action) =>
            game.Server.Loop.Do(() =>
            {
                action(game.Hero());
            });
        Do(hero =>
        {
            game.Server.Game.Of<Belongings>().Give(hero, [(sweep, 2)]);
            // Nine entries against a limit of one make the client believe the free entries are
            // used up. Only the message is sent; the hero's record on the server isn't touched.
            hero.Tell(
                new PACKET_ACK_DUNGEON_ENTERCOUNT
                {
                    zone_id = Zone,
                    change_count = 9,
                    limit_count = 1,
                }
            );
        });
        game.Until(() => Held(sweep) == 2 && ConstDungeon.IsOverFreeEnterCount(Zone), "what it takes", 5);

        // The menu of all dungeons has a red dot as long as a daily reward is left.
        bool IsMarked()
        {
            MainUIWnd.instance.OnClick_RootMenu(eMenuType.Dungeon);
            var dot = SceneObject.FindActive("PopupDungeonSelect/popup/frame/btn_daily/spr_badge");
            PopupUIMgr.instance.ClosePopup();
            return dot != null;
        }
        // Dungeons 2003 and 2004 were marked as rewarded at the start, so the dot now depends on
        // 2002 alone.
        Assert.True(IsMarked());

        // The player is asked to pay with currency and finds a key before he says yes: then he is asked again.
        DungeonUIWnd.ClickSweepBtn(Zone, 1);
        game.Until(() => SceneObject.FindActive("btnYES") != null, "the question", 5);
        Do(hero => game.Server.Game.Of<Belongings>().Give(hero, [(key, 1)]));
        // The client must know of the key before yes is tapped, or the price would not have
        // changed from its point of view.
        game.Until(() => Held(key) == 1, "a key", 5);
        game.Tap("btnYES");
        game.Settle(0.5);
        // The first yes must spend nothing: both sweep items are still there. The second yes takes
        // one, leaving 2 - 1 = 1.
        Assert.Equal(2, Held(sweep));
        game.Tap("btnYES");
        game.Until(() => Held(sweep) == 1 && ConstDungeon.IsDailyCleared(Zone), "its reward", 5);
        PopupUIMgr.instance.CloseAllPopup();
        Assert.False(IsMarked());
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void ARewardMissingInTheResultIsShownAsANewItem()
    {
        using var game = Start(12, 20);
        var mission = ConstDungeon.GetZoneFirstClearMissionId(1000);
        game.Server.Loop.Do(() =>
        {
            var hero = game.Hero();
            // The server's count is set before the client is told, so both agree. No dungeon was
            // played, so there is no result window that could show the reward.
            hero.Character!.Missions[mission] = new MissionCount { Value = 1 };
            hero.Tell(
                new PACKET_ACK_MISSION_INFO
                {
                    mission_info = new() { mission_id = mission, objective_value = 1 },
                }
            );
        });
        game.Until(() => SceneObject.FindAll<UIItemNotify>().Any(find => find.Owner.ActiveInHierarchy), "the gift", 10);
        Assert.True(ConstDungeon.IsFirstCleared(1000, 1));
    }

    [Fact]
    public void ADungeonRunNeedsNoWindow()
    {
        using var game = Start(6, 9);
        // Both objects are destroyed before the run, so any step of it that relied on them would
        // fail to reach the end.
        GUtilCore.SafeDestroy(MainUI_DungeonQuestController.instance.Owner);
        GUtilCore.SafeDestroy(PopupUIWnd.instance.Owner);
        DungeonUIWnd.QuickStart(2002, 1);
        game.Arrive(2002, "the dungeon");
        game.Until(() => MyDungeon.mDungeonState == eDungeonState.START && MyDungeon.RemainTime > 0, "the start", 20);
        Assert.True(BattleInfoMgr.instance.IsAutoPlay());
        // With the popups gone there is no leave button, so the return has to happen without one.
        game.Arrive(10, "the end and the way back", 240);
    }

    [Fact]
    public void TheCrystalMineIsEnteredAndLeftByButtonsOfTheMainScreen()
    {
        using var game = Start(14, 20);
        // The button is shown only to heroes who can enter.
        foreach (var level in (int[])[9, 14])
        {
            GetMyCharInfo()._MyNetObjectInfo.SetLevel(level);
            ConstDungeon.SetCrystalMineStatus(CRYSTAL_MINE_EVENT.EVENT_CRYSTAL_BEGIN, 300);
            ConstDungeon.SetCrystalNoticeOnce(false);
            Assert.Equal(level == 14, SceneObject.FindActive("btn_crystal") != null);
        }
        game.Tap("btn_crystal");
        game.Arrive(290, "the mine");
        game.Until(() => Game.Text("Crystals/txt_crystals").Contains("10"), "how many are left");
        // Players take this line for a quest: a click on it must not send the hero to the ground behind it.
        game.Until(() => !LoadingUIMgr.instance._isLoading, "the end of the loading picture");
        game.Settle();
        game.Click("Crystals/back");
        // Asks which object lies under the mouse after the click. It must be the line's own
        // background; if nothing were hit, the null would fail the comparison.
        Assert.Equal(SceneObject.FindActive("Crystals/back"), Events.Pick(game.Platform.Next.Mouse, out _)?.Owner);
        game.Tap("btn_leave_ground");
        game.Arrive(10, "outside");
        game.Until(() => SceneObject.FindActive("btn_leave_ground") == null, "no way out where none is needed");
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AMarkInTheCrystalMineLeadsToItsOwnCrystal()
    {
        using var game = Start(14, 20);
        game.SpareLine("A disconnect would end the gathering.");
        // Shows the button directly, where the test above gets it by announcing the event.
        MainUIWnd.instance._mMinimapUI_BtnGrid.SetActiveBtn(eMainUI_BtnGridType.Elite_Crystal, true);
        game.Tap("btn_crystal");
        game.Arrive(290, "the mine");
        game.Until(() => NetObjectMgr.instance.objectCaching.OfType<BaseGather>().Count() > 1, "the crystals");
        var start = GetCurrentPlayerPos();
        // The farthest crystal is chosen, ignoring height, so a hero who just took the nearest one
        // would fail the distance check. That is why more than one crystal must have appeared
        // first.
        var chosen = NetObjectMgr.instance.objectCaching.OfType<BaseGather>().MaxBy(crystal => GetDistanceNoY(crystal.Pos, start));
        // Auto battle must not lead him from the crystal to the wolves near it.
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
        ZoneMapController.GoHere(eMinimapIconType.Gather, chosen._entityId, chosen._objectId, chosen.Pos);
        game.Until(() => GetCurrentPlayer().IsState_Gather(), "work on a crystal", 30);
        Assert.InRange(GetDistanceNoY(chosen.Pos, GetCurrentPlayerPos()), 0, 2);
        // The counter starts at 10, so a 9 appears once one crystal has been gathered.
        game.Until(() => Game.Text("Crystals/txt_crystals").Contains('9'), "the crystal", 5);
    }

    [Fact]
    public void InvalidDungeonRequestsGainNothing()
    {
        using var game = Start(6, 9);
        // The sum covers the amounts of all items, gold included. Comparing gold separately also
        // notices an exchange of gold for the same amount of something else.
        var (gold, before) = (Gold(game), game.Server.Loop.Ask(() => game.Hero().Character!.Items.Sum(item => item.Amount)));
        var packets = GamePacket.instance;
        // Among these are difficulties 99 and -1, and difficulty 2 of dungeon 1000 for a hero who
        // hasn't won difficulty 1.
        foreach (var (zone, difficulty) in new[] { (2001, 99), (2001, -1), (1000, 2), (3000, 2), (4000, 1), (6000, 1), (12345, 1) })
            packets.SendReq_QuickJoinDungeon(new INSTANCE_ZONE_OPTION { zone_id = zone, zone_parameter = difficulty });
        packets.SendReq_SweepDungeonReward(2001, 1);
        packets.SendReq_LeaveDungeon();
        packets.SendReq_VoteJoinDungeon(true, 77);
        packets.SendReq_RewardMission(901);
        packets.SendReq_MoveEliteDungeon(210);
        packets.SendReq_LeavePhaseChange();
        packets.SendReq_StartDispatchMission(1, 1, [1, 1, 1]);
        packets.SendReq_RewardDispatchMission(1);
        packets.SendReq_SweepQuest(new QUEST_INFO { quest_category = QUEST_CATEGORY.SUB, quest_id = 304 });
        // Gives the server time to handle the requests; checked any earlier, the values would be
        // unchanged simply because nothing had happened yet.
        game.Settle();
        Assert.Equal(10, GetCurrentZoneID());
        Assert.Equal((gold, before), (Gold(game), game.Server.Loop.Ask(() => game.Hero().Character!.Items.Sum(item => item.Amount))));
        // Record returns an empty record for an unvisited zone, so zero holds whether or not an
        // entry exists.
        Assert.Equal(0, Record(game, 2001).Today);
        Assert.Equal(0, game.Server.Loop.Ask(() => game.Server.Game.Of<Copies>().All.Count));
    }
}
