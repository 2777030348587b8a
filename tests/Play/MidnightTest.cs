/*
 * Lets days and weeks end while heroes are online, away, in a dungeon, in flight or at the login,
 * and checks what is paid, reset and shown. Time is moved either by GameServer.Ahead, which is
 * counted in seconds, or by setting Clock to just before 15:00 UTC, when the new day begins. The
 * server notices the new day while it runs, so the tests wait for a visible sign of it before they
 * compare. Amounts in letters are compared with the tables or with a count taken before, because
 * other letters may arrive as well.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests of the end of a day or a week, for heroes who are online and offline: nothing earned may be lost, and old counts must be
/// reset.</summary>
public sealed class MidnightTest
{
    /// <summary>
    /// The guild mission's id, the item id of the arena's reward, and the length of a day in
    /// seconds.
    /// </summary>
    const int GuildGoal = 611,
        Contribution = 10,
        Day = 86_400;

    /// <summary>
    /// Adds up what all letters bring of one item, whether it came in one letter or in several.
    /// </summary>
    static long InLetters(Character hero, int item) => hero.Mail.Where(letter => letter.Item == item).Sum(letter => letter.Amount);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void UnclaimedRewardsAreSentByMail(bool isAway)
    {
        using var game = new Game();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn").Character!;
        var tables = game.Server.Game.Tables;
        // Takes any daily mission from the table outside three categories, so the test doesn't
        // depend on a certain id.
        var daily = tables.MissionTable.arrayData.First(row => row is { MissionResetType: 1, MissionCategoryType: not (5 or 6 or 8) });
        var owed = tables.MissionPhaseTable.TryGetDataListById(daily.MissionID)!;
        game.Server.Loop.Do(() =>
        {
            // The value of the last phase reaches the earlier ones too, and nothing has been
            // claimed, so all phases are owed.
            hero.Missions[daily.MissionID] = new() { Value = owed[^1].ObjectiveValue, Since = GameServer.Stamp };
            (hero.Arena.Points, hero.Arena.Matches, hero.Arena.WinsToday) = (600, 3, 1);
        });
        if (isAway)
        {
            // The hero leaves early here. The wait makes sure that the server has really let him
            // go before the day ends. Otherwise the case would be the same as the one online.
            bryn.Dispose();
            game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.PlayerCount == 0), "that he is gone", 60);
        }
        GameServer.Ahead += Day;
        // The wins of the day go back to 0 when the day has turned, which makes them a sign that
        // the rewards can be checked.
        game.Until(() => game.Server.Loop.Ask(() => hero.Arena.WinsToday == 0), "the new day");

        // At the end of the day the hero is sent the rewards of both tiers that his points have reached.
        Assert.Equal(30, InLetters(hero, Contribution));
        // Phases may share a reward, so their amounts are added up by item. Only a lower limit is
        // checked, because other letters can bring the same item.
        foreach (var phase in owed.GroupBy(phase => phase.RewardItemID))
            Assert.InRange(InLetters(hero, phase.Key), phase.Sum(one => one.RewardAmount), long.MaxValue);
        Assert.Equal((0L, 0), (hero.Missions[daily.MissionID].Value, hero.Missions[daily.MissionID].Phase));

        // The rewards are sent only once. The next day brings just the gift for being online.
        var letters = hero.Mail.Count;
        GameServer.Ahead += Day;
        game.Settle(3);
        // A hero who is away gets nothing more, one who is online gets one letter. A second
        // payment of the old rewards would raise the number further.
        Assert.Equal(letters + (isAway ? 0 : 1), hero.Mail.Count);
    }

    /// <summary>A raid won after midnight brings the old day's reward, and the new day's can still be earned.</summary>
    [Fact]
    public void ARaidAcrossMidnightKeepsTheNewDaysReward()
    {
        const int raid = 4000;
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (30, 0));
        using var bryn = new Companion(game, "Bryn", 2);
        var (hero, tables) = (game.Hero("Bryn"), game.Server.Game.Tables);
        var row = tables.ZoneInstanceDifficultyTable.TryGetData(raid, 1)!;
        hero.Character!.Dungeons[raid] = new() { Cleared = { 1 } };
        // Begins the run and enters it in one step on the server, without the client's windows, so
        // the test decides exactly on which day it starts.
        DungeonRun Begin() =>
            game.Server.Loop.Ask(() =>
            {
                var run = game.Server.Game.Of<Runs>().BeginRun(tables.ZoneInstanceTable.TryGetData(raid)!, row)!;
                game.Server.Game.Of<Runs>().EnterRun(run, hero, 1);
                return run;
            });
        // Returns what the completion alone has brought, as the difference of the amounts before
        // and after it. The hero then leaves, so that the next run can begin.
        int Win(DungeonRun run) =>
            game.Server.Loop.Ask(() =>
            {
                var before = game.Server.Game.Of<Belongings>().AmountOf(hero.Character, row.RewardItemID);
                game.Server.Game.Of<RunEnds>().Complete(run, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR);
                var gained = game.Server.Game.Of<Belongings>().AmountOf(hero.Character, row.RewardItemID) - before;
                game.Server.Game.Of<RunEnds>().LeaveRun(hero);
                return (int)gained;
            });
        var run = Begin();
        GameServer.Ahead += Day;
        game.Settle(2);
        // The elements are worked out from left to right, so the runs happen in this order. The
        // one begun before midnight pays for the old day, the next one for the new day, and the
        // third finds that reward used up.
        Assert.Equal([row.RewardItemAmount, row.RewardItemAmount, 0], new[] { Win(run), Win(Begin()), Win(Begin()) });
    }

    /// <summary>
    /// One hero's data makes his new day fail. The other hero's counts must be cleared all the
    /// same.
    /// </summary>
    [Fact]
    public void ADamagedHeroDoesNotStopTheNewDayForOthers()
    {
        using var game = new Game();
        using var bryn = new Companion(game, "Bryn", 2);
        using var cara = new Companion(game, "Cara", 1);
        var (broken, sound) = (game.Hero("Bryn").Character!, game.Hero("Cara").Character!);
        // Bryn has no arena record, which the new day needs, and Cara has a count that shows
        // whether her day was turned.
        game.Server.Loop.Do(() => (broken.Arena, sound.Counts["Crystals"]) = (null!, 7));
        GameServer.Ahead += Day;
        game.Until(() => game.Server.Loop.Ask(() => sound.Counts.Count == 0), "the new day", 10);
        // The record is put back before the companions and the game are closed at the end of the
        // method.
        game.Server.Loop.Do(() => broken.Arena = new());
    }

    /// <summary>
    /// A guild with a reached goal and used raid entries passes the end of a week. Its member, its
    /// chest and its raid must all get their due.
    /// </summary>
    [Fact]
    public void AGuildsWeekEndsForAllMembers()
    {
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 0));
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn").Character!;
        // Pays for the founding of the guild.
        game.Server.Loop.Do(() => game.Server.Game.Of<Belongings>().Give(game.Hero("Bryn"), (1, 500_000), (2, 5000)));
        Assert.Equal(
            0,
            bryn.Ask<PACKET_ACK_CREATE_GUILD>(
                new PACKET_REQ_CREATE_GUILD
                {
                    guild_name = "Embers",
                    guild_mark_info = new() { main_guild_mark_id = 1 },
                }
            ).result
        );
        var guild = game.Server.Accounts.Guilds.Single();
        game.Server.Loop.Do(() =>
        {
            // The goal's progress is written straight into the guild's book, as if the members had
            // worked for it this week.
            game.Server.Accounts.Realm.GuildBooks.Values.Single().Missions[GuildGoal] = new() { Value = 400, Since = GameServer.Stamp };
            guild.guild_raid_info_list.Add(new GUILD_RAID_INFO { zone_id = 7001, enterance_count = 2 });
        });
        // Both amounts are noted first, so that only what the end of the week adds is compared.
        var (coins, chest) = (InLetters(hero, 8), guild.guild_currency_info.guild_gold);
        // Seven days cross the end of a week, whatever weekday the test starts on.
        GameServer.Ahead += 7 * Day;
        // Reads the packets that the companion receives until one says that the entries of raid
        // 7001 are back at 0. The server must send this by itself, without being asked.
        game.Until(
            () =>
                bryn.Listen()
                    .Any(told =>
                        told.Record is PACKET_NTF_GUILD_SYNC_INFO { guild_sync_info.guild_raid_info: { enterance_count: 0, zone_id: 7001 } }
                    ),
            "that it may raid again"
        );
        game.Settle(2);
        Assert.Equal(30, InLetters(hero, 8) - coins);
        Assert.Equal(3000, guild.guild_currency_info.guild_gold - chest);
    }

    /// <summary>
    /// A client that stays online can't know that the server has reset its counts, so it has to be
    /// told.
    /// </summary>
    [Fact]
    public void OnlinePlayersAreSentTheNewDaysCounts()
    {
        using var game = new Game();
        using var bryn = new Companion(game, "Bryn", 2);
        var hero = game.Hero("Bryn").Character!;
        game.Server.Loop.Do(() => (hero.Counts["Revives"], hero.Counts["Crystals"]) = (5, 7));
        // Asks for the counts before midnight, to be sure that both fields really carry the
        // numbers that were just set.
        var told = bryn.Ask<PACKET_ACK_ENTER_CHAR>(new PACKET_REQ_ENTER_CHAR { char_id = bryn.Id }).char_specific_info;
        Assert.Equal((5, 7), (told.daily_instant_revive, told.daily_crystal_mine));
        GameServer.Ahead += Day;
        game.Until(
            () =>
                bryn.Listen()
                    .Any(one =>
                        one.Record is PACKET_ACK_CHAR_SPECIFIC { specific_info: { daily_instant_reviveSpecified: true } now }
                        && (now.daily_instant_revive, now.daily_crystal_mineSpecified, now.daily_crystal_mine) == (0, true, 0)
                    ),
            "today's counts"
        );
    }

    /// <summary>A dead hero can't close this popup and open it again, so it must show the new day's number by itself.</summary>
    [Fact]
    public void TheRevivalPopupShowsTheNewDaysFreeRevivals()
    {
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 0));
        game.Enter();
        var ash = game.Hero();
        game.Server.Loop.Do(() =>
        {
            // Five revivals use up the free ones. DayTurned then sends the counts to the client,
            // which would otherwise still show the old number when the popup opens.
            ash.Character!.Counts["Revives"] = 5;
            game.Server.Game.Of<Counts>().DayTurned(ash);
            game.Server.Game.Of<Zones>().Die(ash, ash);
        });
        game.Until(() => PopupRevival.IsOpen, "the question how to rise");
        Assert.DoesNotContain("5/5", Game.Text("PopupRevival/btn_here/txt"));
        // One second before 15:00 UTC, so the new day begins while the popup is open during the
        // next three seconds.
        Clock.SetUtcNow(Clock.UtcNow.Date.AddHours(15).AddSeconds(-1));
        game.Settle(3);
        Assert.Contains("5/5", Game.Text("PopupRevival/btn_here/txt"));
        game.Tap("btn_here");
        game.Until(() => !ash.Dead, "him on his feet");
        // The count started again at 0 and this revival is the first of the new day. If it hadn't
        // been reset, it would be 6.
        Assert.Equal(1, ash.Character!.Counts["Revives"]);
    }

    /// <summary>The client resets the shop's daily counts only when it is asked for a limit. By then, another member may have bought
    /// something on the new day.</summary>
    [Fact]
    public void GuildPurchasesCountForTheRightDay()
    {
        using var game = new Game();
        game.Enter();
        var goods = GExcelTableMgr.GoodsTable.arrayData.First(static row => row.PurchaseLimitPeriod == 1).GoodsID;
        // Plays the part of the server's message: it replaces the guild's record in the client
        // with one that holds a single purchase count.
        void Told(int count) =>
            GetMyCharInfo()
                .SetGuildInfo(
                    new GUILD_SYNC_INFO
                    {
                        guild_goods_purchase_info_list =
                        {
                            new GOODS_PURCHASE_INFO { goods_id = goods, purchase_count = count },
                        },
                    }
                );
        // The reset happens in this refresh, and not when the clock moves, so the count must be
        // read after it.
        int Shown()
        {
            ConstShop.DailyShopCountRefresh();
            return GetMyCharInfo()._guildInfo.guild_goods_purchase_info_list.Single().purchase_count;
        }
        Told(3);
        Assert.Equal(3, Shown());
        Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        // The message of the new day comes before the first refresh of that day. The 1 is already
        // today's count, and the refresh must leave it alone.
        Told(1);
        Assert.Equal(1, Shown());
        Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        // No message came on the third day, so the count of the day before has to be cleared by
        // the refresh.
        Assert.Equal(0, Shown());
    }

    /// <summary>Heroes often hunt there overnight, and the ground's errand isn't on the quest board.</summary>
    [Fact]
    public void AHeroInAHuntingGroundGetsTheNewDaysErrand()
    {
        const int ground = 210,
            errand = 301;
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 0));
        // Kept outside the block, because the same hero logs in again after his first connection
        // has been closed.
        var (account, id) = ("", 0L);
        Character hero;
        void UntilAsked(string when) =>
            game.Until(() => game.Server.Loop.Ask(() => hero.SideQuests.Exists(static quest => quest.Quest == errand)), when, 10);
        // Marks the errand as done at the server's present time. It may then come back only with
        // the next day, which is what the following wait looks for.
        void Finish() =>
            game.Server.Loop.Do(() =>
            {
                hero.SideQuests.Clear();
                hero.CompletedQuests[errand] = GameServer.Stamp;
            });
        using (var bryn = new Companion(game, "Bryn", 2))
        {
            (account, id, hero) = (game.Hero("Bryn").Account!.Id, bryn.Id, game.Hero("Bryn").Character!);
            Assert.Equal(0, bryn.Ask<PACKET_ACK_MOVE_ELITE_DUNGEON>(new PACKET_REQ_MOVE_ELITE_DUNGEON { zoneid = ground }).result);
            // The client reports that it has finished loading and the hero can be played. After
            // that the test expects the first errand.
            bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
            UntilAsked("the first errand");
            Finish();
            GameServer.Ahead += Day;
            UntilAsked("one for the new day");
            Finish();
        }
        // He must be gone before the day ends, so that the last errand is given at his return and
        // not while he is still in the hunting ground.
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.PlayerCount == 0), "that he is gone", 60);
        GameServer.Ahead += Day;
        using var again = new Companion(game, account, id);
        UntilAsked("one after a night away");
    }

    /// <summary>
    /// Two heroes who are friends of each other stay online past midnight, and both must be given
    /// the points.
    /// </summary>
    [Fact]
    public void FriendsOnlineAtMidnightGetTheNewDaysGift()
    {
        const int points = 6;
        using var game = new Game();
        using var cara = new Companion(game, "Cara", 1);
        using var bryn = new Companion(game, "Bryn", 2);
        var heroes = new[] { game.Hero("Cara").Character!, game.Hero("Bryn").Character! };
        long[] Have() => [.. heroes.Select(hero => game.Server.Loop.Ask(() => game.Server.Game.Of<Belongings>().AmountOf(hero, points)))];
        // The friendship is entered on both sides, since each hero has a list of his own.
        game.Server.Loop.Do(() => heroes[0].Friends[heroes[1].Id] = heroes[1].Friends[heroes[0].Id] = FRIEND_INFO.FRIEND_STATE.FRIEND);
        var before = Have();
        GameServer.Ahead += Day;
        game.Settle(2);
        // Each hero has one friend, so each gets one gift of 10 points.
        Assert.Equal([before[0] + 10, before[1] + 10], Have());
    }

    /// <summary>
    /// The first start prepares a hero and his guild and ends. The second comes eight days later
    /// and must settle the week, and the third comes at the same time and must not settle it again.
    /// </summary>
    [Fact]
    public void AWeekThatEndedWhileTheServerWasOffEndsAtItsStart()
    {
        var home = Directory.CreateTempSubdirectory("vandor-week").FullName;
        // Looks for the hero in the game that is passed in, because each start loads its own
        // objects from the folder.
        static Character Bryn(Game game) => game.Server.Accounts.Characters.Single();
        long letters = 0;
        for (var start = 0; start < 3; start++)
            using (
                var game = new Game(
                    options =>
                    {
                        options.Born = static hero => (hero.Level, hero.Quest) = (20, 0);
                        // Ahead is static and outlives a single game, so each start sets it
                        // outright. Eight days are enough to pass the end of a week.
                        GameServer.Ahead = start > 0 ? 8 * Day : 0;
                    },
                    home: home
                )
            )
            {
                if (start == 0)
                {
                    using var bryn = new Companion(game, "Bryn", 2);
                    game.Server.Loop.Do(() =>
                    {
                        var hero = Bryn(game);
                        hero.Arena = new() { Points = 600, WinsToday = 1 };
                        var guild = game.Server.Game.Of<Guilds>().Found("Embers", new() { main_guild_mark_id = 1 }, true, hero);
                        guild.guild_member_info_list.Single().weekly_contribution = 50;
                        game.Server.Game.Of<GuildBooks>().BookOf(guild).Missions[GuildGoal] = new()
                        {
                            Value = 400,
                            Since = GameServer.Stamp,
                        };
                    });
                    // Counted after all preparations, so that what comes later is due to the
                    // missed week.
                    letters = Bryn(game).Mail.Count;
                    continue;
                }
                game.Settle(2);
                var member = game.Server.Accounts.Guilds.Single().guild_member_info_list.Single();
                // 30 pieces for the guild's goal and 30 for the arena's points. The third start
                // expects the same numbers, so a second payment would be noticed.
                Assert.Equal((30, 30), (InLetters(Bryn(game), 8), InLetters(Bryn(game), Contribution)));
                // The contribution of the ended week moves to the week before, and the new one
                // starts at 0. Moving it twice would lose the 50.
                Assert.Equal((50, 0), (member.last_week_contribution, member.weekly_contribution));
                Assert.Equal((0, 600), (Bryn(game).Arena.WinsToday, Bryn(game).Arena.Points));
                // The fourth letter is the gift for being online.
                Assert.Equal(letters + 4, Bryn(game).Mail.Count);
            }
        // The folder can go only after the last game has been closed, since all three starts use
        // it.
        Directory.Delete(home, recursive: true);
    }

    [Fact]
    public void WeeklyEventsChangeAtMidnightForAPlayerAtTheListOfHeroes()
    {
        using var game = new Game();
        game.Enter();
        // Refreshes the campaigns before it answers. The lines that call it also count the
        // campaigns afterwards, and so rely on this refresh.
        bool IsBonus()
        {
            ConstShop.RefreshActiveShopCampaign();
            return ConstShop.IsGachaBonusEvent();
        }
        // Boxes give bonus points until Wednesday. Event goods are sold from Thursday on.
        Assert.Equal((true, 0), (IsBonus(), ConstShop.GetActiveShopCampaign().Count));
        // Takes the client out of the world as far as the list of heroes, so that no hero is in
        // play when the day changes.
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Tap("touchScreen");
        game.Until(() => SceneObject.FindActive("SLOT_PLAYER") != null, "the list of heroes");
        Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        // The server notices the new day while nobody plays.
        game.Settle(3);
        // Goes back into the game, where the client must now know the events of the new day.
        game.Return();
        game.Settle();
        Assert.False(IsBonus());
        Assert.NotEmpty(ConstShop.GetActiveShopCampaign());
    }

    /// <summary>The end of the day must not disturb anything that is going on; only the daily counts change.</summary>
    [Fact]
    public void MidnightDisturbsNoDialogDungeonFlightOrLogin()
    {
        const int mine = 2001,
            wilds = 20,
            keeper = 2021,
            greeting = 9001;
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (20, 0));
        game.Enter();
        // Sets the clock to one second before the next midnight at UTC+9 and runs past it. At
        // 10:00 UTC it is 19:00 there, so 14:59:59 UTC of the same date is used. At 16:00 UTC the
        // next day has begun there, so it is 14:59:59 UTC of the next date. The clock thus moves
        // forward, however often this is called.
        void Midnight()
        {
            var today = Clock.UtcNow.AddHours(9).Date;
            Clock.SetUtcNow(DateTime.SpecifyKind(today.AddHours(15).AddSeconds(-1), DateTimeKind.Utc));
            game.Settle(3);
        }
        var ash = game.Hero();
        DungeonRecord Visits() => ash.Character!.Dungeons[mine];

        PopupDialog.instance.CallDialog(0, greeting);
        game.Settle(3);
        Midnight();
        Assert.True(PopupDialog.IsOpen);
        PopupDialog.instance.DialogClose();
        game.Settle(3);

        GamePacket.instance.SendReq_QuickJoinDungeon(new() { zone_id = mine, zone_parameter = 1 });
        game.Arrive(mine, "the dungeon");
        Assert.Equal(1, Visits().Today);
        Midnight();
        // The hero stays in the dungeon, and only the client's count of today's visits goes back
        // to 0.
        Assert.Equal((mine, 0), (GetCurrentZoneID(), ConstDungeon.GetDungeonDaiyEnterCount(mine)));
        game.Server.Loop.Do(() => game.Server.Game.Of<RunEnds>().Complete(ash.Zone!.Run!, DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR));
        game.Settle(2);
        GamePacket.instance.SendReq_LeaveDungeon();
        game.Arrive(10, "the village");
        game.Settle(2);
        // The visit was counted on the day on which it began. Completing and leaving it after
        // midnight must not use up anything of the new day.
        Assert.Equal((0, 0), (Visits().Today, Visits().Free));

        // Puts the hero where the keeper stands before he asks for the flight. The goal is set
        // too, so that he doesn't walk away again.
        game.Server.Loop.Do(() => ash.Position = ash.Goal = ash.Zone!.Placement.NPCs.Find(static npc => npc.EntityID == keeper)!.Position);
        GamePacket.instance.SendReq_RideWyvern(wilds, true);
        game.Until(() => CutSceneUIMgr.mIsRideWyvern, "the take-off");
        Midnight();
        game.Arrive(wilds, "the wilds");

        // Another client logs in with this hero. The first one returns as far as the list of heroes.
        using var other = new Companion(game, ash.Account!.Id, ash.Character!.Id);
        other.Hear<PACKET_ACK_ENTERED_ZONE>();
        ReConnectUIMgr.instance.LoginSceneChange();
        // Several notices and the title screen can lie in between, in no fixed order. So three
        // times a second whichever of the two buttons is there and can be used is tapped, until
        // the list of heroes exists.
        game.Until(
            () =>
            {
                if (Frames.Every(1 / 3.0) && CharSelectWnd.instance == null)
                    foreach (var path in (string[])["btnOK", "touchScreen"])
                        if (SceneObject.FindActive(path).Is(out var found) && found.Get<Button>() is { Interactable: true } button)
                            button.Tap();
                return CharSelectWnd.instance != null;
            },
            "the list of heroes"
        );
        game.Settle(2);
        Midnight();
        game.Return();
        game.Settle();
        // The hero comes back where his flight ended, although a day has ended while he was at the
        // list.
        Assert.Equal(wilds, GetCurrentZoneID());
        Assert.Empty(game.Lines.Errors);
    }
}
