/*
 * Plays heroes who log out, die, fly or lose the server at a bad moment, and checks what they own
 * and where they stand afterwards. Two kinds of return are used: a second Game with the same data
 * folder is a restart that knows only what was saved, while LoginSceneChange followed by Return is
 * a new login to a server that kept running. Much of the server's state is prepared through
 * Loop.Do and read through Loop.Ask, which run the code in the server's own loop. Several tests
 * return twice, because what is given back or charged at the first return must not be repeated at
 * the second. The folder is deleted last, after the games that use it are disposed.
 */
using System.Numerics;

namespace Vandor.Play.Tests;

/// <summary>Tests of heroes who leave or lose the connection at a bad moment: when they return they must find everything that is theirs,
/// and nothing twice.</summary>
public class ReturnsTest
{
    /// <summary>
    /// Key is the item that pays for an entry once the free one is used, and the other two are
    /// zones of dungeons.
    /// </summary>
    const int Key = 25001,
        GoldMine = 2001,
        Waves = 295;

    /// <summary>
    /// Passed as Born, which affects a hero only when he is created. Later starts may pass it again
    /// without resetting him.
    /// </summary>
    static void Grown(Character hero) => (hero.Level, hero.Quest) = (12, 0);

    /// <summary>Starts a game with this data folder. The first game creates the hero, and the later ones continue with him.</summary>
    static Game Wake(DirectoryInfo home, Action<Character> born, string spares = null)
    {
        // An empty folder means that no hero was saved yet. This has to be read before the game is
        // created, since the game may write into the folder.
        var isFirst = home.GetFileSystemInfos().Length == 0;
        var game = new Game(options => options.Born = born, home: home.FullName);
        if (spares != null)
            game.SpareLine(spares);
        if (isFirst)
            game.Enter();
        else
        {
            // The hero exists already, so he comes back through the login scene. Enter is left to
            // the first game, which creates him.
            Scenes.Load("LoginScene");
            game.Return();
        }
        game.Settle();
        return game;
    }

    /// <summary>Starts a game whose hero stands among the wolves.</summary>
    static Game AmongWolves(DirectoryInfo home) =>
        Wake(
            home,
            static hero =>
            {
                (hero.Level, hero.Quest) = (30, 0);
                (hero.X, hero.Z) = (244, 338);
            },
            spares: "The test measures the time since the hero entered."
        );

    /// <summary>
    /// The pattern matches whatever Hero returns and only gives it a name for the second half. A
    /// hero counts as hunted as soon as one monster of his zone has him as its target.
    /// </summary>
    static bool IsHunted(Game game) => game.Hero() is var hero && hero.Zone.Monsters.Exists(monster => monster.Target == hero);

    /// <summary>
    /// Each row names what the hero does after 40 of calm, and how long a wolf may then take to
    /// attack. If he only waits, the calm has to run out by itself, so 40 more are allowed. Moving
    /// or using a skill ends it early, so 10 must be enough.
    /// </summary>
    [Theory]
    [InlineData("waits", 40)]
    [InlineData("moves", 10)]
    [InlineData("uses a skill", 10)]
    [InlineData("returns from a dungeon", 40)]
    public void MonstersOverlookAHeroWhoHasJustEntered(string what, int seconds)
    {
        var home = Directory.CreateTempSubdirectory("vandor-entry");
        using (var game = AmongWolves(home))
        {
            // The return from a dungeon is an entry too. The calm starts anew on arrival, so the
            // measurement below has to begin after it.
            if (what == "returns from a dungeon")
            {
                DungeonUIWnd.QuickStart(GoldMine, 1);
                game.Arrive(GoldMine, "the dungeon");
                GamePacket.instance.SendReq_LeaveDungeon();
                game.Arrive(10, "the way back");
            }
            var health = game.Hero().Health;
            game.Settle(40);
            // Health is compared as well, because a wolf might have bitten him and let go before
            // this check.
            Assert.Equal((false, health), (IsHunted(game), game.Hero().Health));
            if (what == "moves")
            {
                // A short step is enough to end the calm. The key is released again, or the hero
                // would run on while the wolves are awaited.
                game.Platform.Next.Held[(int)Engine.Key.W] = true;
                game.Settle(0.3);
                game.Platform.Next.Held[(int)Engine.Key.W] = false;
            }
            // A roll hits nobody, so a monster only attacks if it notices the hero.
            if (what == "uses a skill")
                GamePacket.instance.SendReq_SkillCast(ConstSkill._skillInfoMgr._evadeSkillId, [], false, 0);
            game.Until(
                () =>
                {
                    // The wolves roam, and none might be near enough to notice him in time.
                    game.Server.Loop.Do(() =>
                    {
                        var hero = game.Hero();
                        var wolf = hero.Zone.Monsters.MinBy(monster => Vector3.Distance(monster.Position, hero.Position));
                        // This belongs to the awaited condition, so the nearest monster is put
                        // back beside the hero at each check and can't roam away in between.
                        wolf.Position = hero.Position + new Vector3(3, 0, 0);
                    });
                    return IsHunted(game);
                },
                "a wolf's attack",
                seconds
            );
        }
        home.Delete(recursive: true);
    }

    /// <summary>
    /// A hero who returns to the fight at once gets no new calm and is hunted within 20. After ten
    /// minutes away he is treated like anyone who enters.
    /// </summary>
    [Theory, InlineData(0, true), InlineData(10, false)]
    public void SigningInAgainGivesNoRestInAFight(int minutesAway, bool isHunted)
    {
        var home = Directory.CreateTempSubdirectory("vandor-entry");
        DateTime left;
        using (var game = AmongWolves(home))
        {
            game.Until(() => IsHunted(game), "a wolf's attack");
            // The time is taken while the fight is on, so that minutesAway counts from the fight
            // and not from the start of the next game.
            left = Clock.UtcNow;
        }
        // Wake can't be used here, because the clock must be set after the game is created and
        // before the hero signs in.
        using (var game = new Game(home: home.FullName))
        {
            game.SpareLine("The test measures the time since the hero entered.");
            Clock.SetUtcNow(left.AddMinutes(minutesAway));
            Scenes.Load("LoginScene");
            game.Return();
            // This is shorter than the 40 of calm that a normal entry gives, so a hero hunted by
            // now can't have received it.
            game.Settle(20);
            Assert.Equal(isHunted, IsHunted(game));
        }
        home.Delete(recursive: true);
    }

    /// <summary>
    /// An entry counts as used once a monster has fallen. Until then a restart returns both the key
    /// and the counted entry.
    /// </summary>
    [Theory]
    [InlineData(GoldMine, false)]
    [InlineData(GoldMine, true)]
    [InlineData(Waves, true)]
    public void AnUnusedDungeonEntryIsReturnedAfterARestart(int dungeon, bool hasFelledOne)
    {
        var home = Directory.CreateTempSubdirectory("vandor-entry");
        // Each start passes the same callback, but only the first one creates a hero. If it ran
        // again, Today would fall back to 1 and hide an entry that was really used.
        Game Start() =>
            Wake(
                home,
                hero =>
                {
                    Grown(hero);
                    // The hero has used today's free entry to the dungeon.
                    hero.Dungeons[dungeon] = new() { Free = 1, Today = 1 };
                }
            );
        (long Keys, int Entries) Has(Game game) =>
            game.Server.Loop.Ask(() =>
                (
                    game.Hero().Character.Items.Where(item => item.Item == Key).Sum(item => item.Amount),
                    game.Hero().Character.Dungeons[dungeon].Today
                )
            );
        using (var game = Start())
        {
            game.Server.Loop.Do(() =>
            {
                // The key pays for the entry below, because the free one is already used up.
                game.Server.Game.Of<Belongings>().Give(game.Hero(), (Key, 1));
            });
            game.Settle();
            DungeonUIWnd.QuickStart(dungeon, 1);
            // Unlike the free entry of the wolves' test, this one costs a key, and the player has
            // to confirm that.
            game.Tap("btnYES");
            game.Arrive(dungeon, "the dungeon");
            // The key is gone and the count has risen from 1 to 2. This is the state that the
            // restart has to undo or keep.
            Assert.Equal((0, 2), Has(game));
            if (hasFelledOne)
            {
                var ash = game.Hero();
                // Looks again at each call and gives null while nothing alive is in the zone,
                // which is why the first monster is awaited before it is felled.
                LocalServer.Monster Foe() => game.Server.Loop.Ask(() => ash.Zone.Monsters.Find(static monster => !monster.Dead));
                game.Until(() => Foe() != null, "the first of them", 60);
                game.Server.Loop.Do(() =>
                {
                    // The fall is reported directly, so the result doesn't depend on how a fight
                    // goes.
                    game.Server.Game.Of<Combat>().Fall(ash, Foe());
                });
            }
        }
        // The first game ended with the hero inside the dungeon. The first start returns an unused
        // entry, giving (1, 1), and the second must find nothing left to return, or he would have
        // two keys.
        for (var start = 0; start < 2; start++)
            using (var game = Start())
            {
                Assert.Equal(10, GetCurrentZoneID());
                Assert.Equal(hasFelledOne ? (0, 2) : (1, 1), Has(game));
                Assert.Empty(game.Lines.Errors);
            }
        home.Delete(recursive: true);
    }

    [Fact]
    public void AnInterruptedMatchIsLost()
    {
        const int ring = 5000;
        var home = Directory.CreateTempSubdirectory("vandor-broken");
        using (var game = Wake(home, Grown))
            game.Server.Loop.Do(() =>
            {
                // Writes an entry to the arena as if the server had stopped during a match. Day is
                // the number of whole days in Stamp, which counts seconds.
                var ash = game.Hero().Character;
                (ash.Arena.Points, ash.Entry) = (100, new PaidEntry { Zone = ring, Day = GameServer.Stamp / 86400 });
            });
        // The lost match costs 10 of the 100 points and counts as one match. The second start
        // would show 80 and 2 if the entry were settled again.
        for (var start = 0; start < 2; start++)
            using (var game = Wake(home, Grown))
                Assert.Equal((90, 1), (game.Hero().Character.Arena.Points, game.Hero().Character.Arena.Matches));
        home.Delete(recursive: true);
    }

    [Fact]
    public void ADeadHeroIsStillDeadAfterANewLogin()
    {
        var home = Directory.CreateTempSubdirectory("vandor-fallen");
        using (var game = Wake(home, Grown))
        {
            var ash = game.Hero();
            game.Server.Loop.Do(() =>
            {
                // Death is caused directly, so no monster has to win a fight first.
                game.Server.Game.Of<Zones>().Die(ash, ash);
            });
            game.Until(() => PopupRevival.IsOpen, "the question how to rise");
            // Back to the login scene while the same server runs on. The saved data isn't tested
            // until the next game.
            ReConnectUIMgr.instance.LoginSceneChange();
            game.Return("him again", also: static () => PopupRevival.IsOpen);
            // Server and client must agree. Otherwise the hero could walk about on the screen
            // while the server treats him as dead.
            Assert.True(game.Hero().Dead && GetCurrentPlayer().IsDead());
        }
        // This server knows the hero only from the folder, so his death must have been saved. He
        // rises here, and the third game shows that this was saved too.
        using (var game = Wake(home, Grown))
        {
            game.Until(() => PopupRevival.IsOpen, "the question how to rise, after a new start");
            game.Tap("btn_camp");
            game.Until(() => !GetCurrentPlayer().IsDead() && !game.Hero().Dead, "him on his feet");
        }
        using (var game = Wake(home, Grown))
        {
            game.Settle(4);
            Assert.False(game.Hero().Dead || PopupRevival.IsOpen);
            Assert.Empty(game.Lines.Errors);
        }
        home.Delete(recursive: true);
    }

    [Fact]
    public void CoolDownsContinueWhileTheHeroIsAway()
    {
        var home = Directory.CreateTempSubdirectory("vandor-rest");
        var skill = 0;
        const string brief = "A skill rests only for seconds.";
        void Rests(Game game)
        {
            // The upper limit matters as much as the lower one: a time converted wrongly between
            // server and client could leave a rest far longer than the skill has.
            Assert.InRange(ConstSkill.GetSkillInfo(skill).GetRemainCoolTime(), 1, 100);
            Assert.True(game.Hero().ReadyAt[skill] > game.Server.Loop.Now);
        }
        using (var game = Wake(home, Grown, brief))
        {
            // A skill without a row counts as 0, so MaxBy finds the one with the longest rest.
            // That leaves the most time for the returns before it is over.
            static float Rest(int skill) => GExcelTableMgr.SkillActiveTable.TryGetData(skill)?.CooldownTime ?? 0;
            skill = game.Hero().Character.Skills.Keys.MaxBy(Rest);
            // The full rest is entered without casting the skill, in the time of the server's
            // loop, with which Rests compares it.
            game.Server.Loop.Ask(() => game.Hero().ReadyAt[skill] = game.Server.Loop.Now + Rest(skill));
            ReConnectUIMgr.instance.LoginSceneChange();
            game.Return();
            game.Settle(0.5);
            Rests(game);
        }
        // The same check after a restart, where the rest must come from the saved data.
        using (var game = Wake(home, Grown, brief))
            Rests(game);
        home.Delete(recursive: true);
    }

    [Fact]
    public void APaidFlightAlwaysArrives()
    {
        const int wilds = 20,
            keeper = 2021,
            errand = 121;
        using var game = new Game(options =>
            options.Born = static hero =>
            {
                Grown(hero);
                // The arrival must complete this quest even though the hero is offline for part of
                // the flight. Its gold is part of the sum checked at the end.
                hero.SideQuests.Add(
                    new()
                    {
                        Quest = errand,
                        Objective = GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(errand)[0].ObjectiveIndex,
                        State = QUEST_PROGRESS_TYPE.WORK,
                    }
                );
            }
        );
        game.Enter();
        var ash = game.Hero();
        var gold = ConstItem.GetGold();
        var foe = game.Server.Loop.Ask(() =>
        {
            // The goal is set together with the position, or the hero would walk back to where he
            // was heading.
            ash.Position = ash.Goal = ash.Zone.Placement.NPCs.Find(static npc => npc.EntityID == keeper).Position;
            // The monster must be alive and able to do damage, or surviving its blows would prove
            // nothing.
            return ash.Zone.Monsters.Find(static monster => !monster.Dead && monster.Row.MaxDamage > 0);
        });
        GamePacket.instance.SendReq_RideWyvern(wilds, true);
        game.Until(() => CutSceneUIMgr.mIsRideWyvern, "the take-off");
        // A monster that was attacking him can't reach him in the air.
        game.Server.Loop.Do(() =>
        {
            (foe.Position, foe.Home, foe.Target, ash.Health) = (ash.Position, ash.Position, ash, 1);
        });
        // With a health of 1 a single hit would kill him. Twenty blows are struck because one
        // alone might miss.
        for (var blow = 0; blow < 20; blow++)
            game.Server.Loop.Do(() =>
            {
                game.Server.Game.Of<Monsters>().Strike(foe.Zone, foe, ash, 50001);
            });
        // A request from before the flight can't take him out of it.
        GamePacket.instance.SendReq_QuickJoinDungeon(new() { zone_id = GoldMine, zone_parameter = 1 });
        game.Settle();
        // He lives, and the request for the dungeon has left no trace among his entries.
        Assert.Equal((false, 0), (ash.Dead, ash.Character.Dungeons.Count));
        // He logs out during the flight. On his return he must stand at the destination and not
        // where he took off.
        ReConnectUIMgr.instance.LoginSceneChange();
        game.Return();
        game.Settle();
        var reward = GExcelTableMgr.QuestObjectiveTable.TryGetDataListById(errand)[0].RewardGold;
        // The fare of 50 is taken once and the reward of the quest is added once, both counted
        // from the gold before the flight.
        Assert.Equal((wilds, gold - 50 + reward), (GetCurrentZoneID(), ConstItem.GetGold()));
        Assert.Equal(QUEST_PROGRESS_TYPE.FINISHED, game.Hero().Character.SideQuests.Single().State);
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void OfflineMembersGetTheirShareOfAVictory()
    {
        const int Raid = 4000,
            Nameless = 1035;
        using var game = new Game(options => options.Born = static hero => (hero.Level, hero.Quest) = (18, 0));
        game.Enter();
        // Bryn is a second player who only exchanges packets. She leads the party, so the raid
        // goes on when the client's hero leaves.
        using var bryn = new Companion(game, "Bryn", 2);
        bryn.Say(new PACKET_REQ_INVITE_PARTY { target_char_name = "Ash" });
        game.Tap("banner_msg/btn_ok");
        game.Until(ConstParty.IsParty, "a party");
        bryn.Say(
            new PACKET_REQ_QUICK_JOIN_DUNGEON
            {
                dungeon_option = new() { zone_id = Raid, zone_parameter = 1 },
            }
        );
        game.Tap("btn_ok");
        bryn.Hear<PACKET_ACK_MOVE_ZONE>();
        bryn.Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        game.Arrive(Raid, "the raid");
        // Ash is kept as a character and Bryn as a player, because Ash will be offline during the
        // fight. The test relies on his character remaining the same object through the later
        // logins.
        var (ash, leader) = (game.Hero("Ash").Character, game.Hero("Bryn"));
        ReConnectUIMgr.instance.LoginSceneChange();
        LocalServer.Monster Foe() => leader.Zone.Monsters.Find(monster => monster.Row.EntityID == Nameless && !monster.Dead);
        // One remaining player means that Ash is really gone. The foe must not fall earlier, or he
        // would get his share as a present member.
        game.Until(() => game.Server.Loop.Ask(() => game.Server.Game.PlayerCount == 1 && Foe() != null), "the foe, without Ash", 100);
        var (experience, mails) = (ash.Experience, ash.Mail.Count);
        game.Server.Loop.Do(() =>
        {
            game.Server.Game.Of<Combat>().Fall(leader, Foe());
        });
        var row = GExcelTableMgr.ZoneInstanceDifficultyTable.TryGetData(Raid, 1);
        // The first login must show the share, and the second must show exactly the same, neither
        // lost nor given again.
        for (var time = 0; time < 2; time++)
        {
            game.Return();
            game.Settle();
            // Skips the letters he had before the victory. The order is checked too: first the
            // gold, which is item 1, then the item of the reward.
            Assert.Equal(
                [(1, row.RewardGold), (row.RewardItemID, row.RewardItemAmount)],
                ash.Mail.Skip(mails).Select(letter => (letter.Item, (int)letter.Amount))
            );
            Assert.Equal((experience + row.RewardExp, 1), (ash.Experience, ash.Dungeons[Raid].Today));
            Assert.Equal(10, GetCurrentZoneID());
            ReConnectUIMgr.instance.LoginSceneChange();
        }
        Assert.Empty(game.Lines.Errors);
    }
}
