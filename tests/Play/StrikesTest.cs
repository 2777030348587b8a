/*
 * Checks combat between heroes and monsters with a game client and its server running together. A
 * test creates its own Game, enters it, and reaches into the server's state through Loop.Do or
 * Loop.Ask, the latter handing a result back. From there it either calls the combat code directly
 * and reads the health at once, or lets time pass with Settle or Until and then looks at the
 * server or the client. Positions, health, targets and casts are overwritten beforehand, so that
 * the condition under test decides the outcome. Entering comes first, because the hero and his
 * zone are looked up afterwards.
 */
using System.Numerics;
using Vandor.GameData;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class StrikesTest
{
    /// <summary>
    /// The same ten strikes are measured near the hero, near him while he rolls, and from too far
    /// away. Each later case differs from the first in one condition, so a zero points to that
    /// condition.
    /// </summary>
    [Fact]
    public void AttacksMissHeroesWhoLeftOrRoll()
    {
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Ask(() =>
        {
            var server = game.Server.Game;
            var player = game.Hero();
            var monster = player.Zone.Monsters.First();
            // Returns the health lost to ten strikes. A million points keep the hero alive
            // throughout, and a float of that size still moves in steps of 0.0625, so ordinary
            // damage shows. The cast is stamped with the server's present time and so counts as
            // just begun.
            float Hurt(float away, int cast)
            {
                (player.MaxHealth, player.Health, player.Cast) = (1e6f, 1e6f, (cast, 0, 0, game.Server.Loop.Now));
                monster.Position = player.Position + new Vector3(away, 0, 0);
                for (var i = 0; i < 10; i++)
                    server.Of<Monsters>().Strike(player.Zone, monster, player, 50001);
                return 1e6f - player.Health;
            }
            Assert.True(Hurt(2, 0) > 0);
            // For a hero of class 1 this cast is 199, the roll. The monster is 2 away as before,
            // so only the roll explains the zero.
            Assert.Equal(0, Hurt(2, player.Character.Class * 100 + 99));
            Assert.Equal(0, Hurt(6, 0));

            // An attack on a position hits every hero there, but none beside the attacker.
            float Falls(float aside)
            {
                (player.Health, player.Cast) = (1e6f, default);
                monster.Position = player.Position + new Vector3(2, 0, 0);
                for (var i = 0; i < 10; i++)
                    server.Of<Monsters>().Strike(player.Zone, monster, player, 50004, player.Position + new Vector3(aside, 0, 0));
                return 1e6f - player.Health;
            }
            Assert.True(Falls(2) > 0);
            // The attack lands 4 from the hero, while the monster still stands 2 from him. The
            // zero shows that the place of the attack counts, not the nearness of the attacker.
            Assert.Equal(0, Falls(4));
            return true;
        });
    }

    /// <summary>
    /// The request names a skill and a target but no position, so the server has to take the place
    /// of the mark from the target. A distance of 12 works for both skills, while 40 is too far for
    /// 402.
    /// </summary>
    [Theory]
    [InlineData(202, 12, true)]
    [InlineData(402, 12, true)]
    [InlineData(402, 40, false)]
    public void AGroundMarkIsPlacedAtATargetInRange(int skill, float away, bool isHurt)
    {
        using var game = new Game();
        game.Enter();
        var target = game.Server.Loop.Ask(() =>
        {
            var player = game.Hero();
            var monster = player.Zone.Monsters.First(static monster => monster is { Dead: false, Row.MaxDamage: > 0 });
            // A monster that walks would leave the mark.
            (monster.Position, monster.HeldUntil) = (player.Position + new Vector3(away, 0, 0), double.PositiveInfinity);
            game.Server.Game.Of<Volumes>().LeaveMark(player.Zone, player, new() { skill_id = skill, target_list = { monster.ObjectId } });
            return monster;
        });
        // The case out of range waits just as long as the others, or its zero would prove nothing.
        game.Settle(3);
        Assert.Equal(isHurt, target.HurtBy(game.Hero()) > 0);
    }

    /// <summary>
    /// The same Monster object is watched from death to return, so a respawn has to revive this
    /// object and not replace it with a new one.
    /// </summary>
    [Fact]
    public void AMonsterRespawnsWhereItStood()
    {
        using var game = new Game();
        game.Enter();
        var (monster, home) = game.Server.Loop.Ask(() =>
        {
            var monster = game.Hero().Zone.Monsters[0];
            // No death routine is called. Zero health alone has to make the running server bring
            // the monster back.
            monster.Health = 0;
            return (monster, monster.Home);
        });
        game.Until(() => !monster.Dead, "its return", 5);
        // Home is compared instead of Position, which changes as soon as the monster walks.
        Assert.Equal(home, monster.Home);
    }

    [Fact]
    public void AMonsterRecoversIfTheHeroRevivesElsewhere()
    {
        using var game = new Game();
        game.Enter();
        // Returns the share of health left to the monster after the hero died by it and rose
        // again. Each call first puts the monster back to half its health, with the hero as its
        // target, so the second call doesn't depend on the first.
        float Left(REVIVE_OPTION option)
        {
            var foe = game.Server.Loop.Ask(() =>
            {
                var player = game.Hero();
                var monster = player.Zone.Monsters.First(static monster => monster.Feats.Length > 0);
                (monster.Health, monster.Target, monster.Hurt[player.Character.Id]) = (monster.MaxHealth / 2, player, 100);
                game.Server.Game.Of<Zones>().Die(player, monster);
                return monster;
            });
            // The monster spends two seconds with its victim dead. If the death alone healed it,
            // the STAND case would end above 0.5.
            game.Settle(2);
            GamePacket.instance.SendReq_ReviveMyChar(option);
            game.Until(() => !game.Hero().Dead, "his rising");
            return foe.Health / foe.MaxHealth;
        }
        // STAND is the case in which the monster keeps its wound, SPOT the revival elsewhere that
        // heals it. Halving is exact in floating point, so plain equality works.
        Assert.Equal(0.5f, Left(REVIVE_OPTION.STAND));
        Assert.Equal(1, Left(REVIVE_OPTION.SPOT));
    }

    /// <summary>
    /// The last argument of Land is the radius, 6: a place 5 from the hero reaches him and one 7
    /// away doesn't. The monster's own position isn't set, since the given place decides.
    /// </summary>
    [Fact]
    public void AMarkedAttackHitsExactlyItsMark()
    {
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Ask(() =>
        {
            var player = game.Hero();
            var monster = player.Zone.Monsters.First(monster => monster.Feats.Length > 0);
            (monster.Health, player.Mode) = (monster.MaxHealth, MOVE_MODE.MOVE_STOP);
            float Hurt(float away, int cast)
            {
                (player.MaxHealth, player.Health, player.Cast) = (1e6f, 1e6f, (cast, 0, 0, game.Server.Loop.Now));
                game.Server.Game.Of<Feats>().Land(player.Zone, monster, 5013, 50013, player.Position + new Vector3(away, 0, 0), 6);
                return 1e6f - player.Health;
            }
            Assert.True(Hurt(5, 0) > 0);
            Assert.Equal(0, Hurt(5, player.Character.Class * 100 + 99));
            Assert.Equal(0, Hurt(7, 0));
            // The distance of 5 did hurt in the first case, so this zero comes from the monster
            // being dead.
            monster.Health = 0;
            Assert.Equal(0, Hurt(5, 0));
            return true;
        });
    }

    [Theory, InlineData(0, false), InlineData(-100, true)]
    public void TheWatchFightsOnlyRenegades(float pkPoints, bool fights)
    {
        // Born sets the level and the points as the hero is created, so he already has them when
        // he enters the game.
        using var game = new Game(options => options.Born = hero => (hero.Level, hero.PkPoints) = (20, pkPoints));
        game.Enter();
        game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(game.Hero(), game.Server.Game.ZoneOf(20), new(360, 0, 264)));
        game.Arrive(20);
        // The hero's zone is read only after the move, or the guards would be sought in the zone
        // he came from.
        var hero = game.Hero();
        var watch = hero.Zone.Monsters.FindAll(static monster => monster.Row.EntityID == 1036);
        // An attack can be waited for, here up to 20 seconds. The lack of one can't, so the other
        // case lets a fixed time pass and then looks.
        if (fights)
            game.Until(() => watch.Exists(guard => guard.Target == hero), "the attack of the watch", 20);
        else
            game.Settle(4);
        Assert.Equal(fights, watch.Exists(guard => guard.Target == hero));
        // Auto battle leaves the choice of targets to the client. It must turn on the guards who
        // attack the hero, and pass them over if they leave him alone.
        AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
        if (fights)
        {
            game.Until(() => watch.Exists(guard => guard.HurtBy(hero) > 0), "his defence", 20);
            return;
        }
        game.Settle(6);
        Assert.DoesNotContain(watch, guard => guard.HurtBy(hero) > 0);
        // A hero who isn't in a PK mode can't strike them by a request either.
        game.Server.Loop.Do(() => hero.Position = watch[0].Position);
        // These requests go past the client's own choice of targets. The hero stands on the guard,
        // so distance can't be what keeps the guard unhurt.
        GamePacket.instance.SendReq_SkillCast(100, null, false, 0);
        GamePacket.instance.SendReq_SkillFire(100, default, [watch[0].ObjectId]);
        game.Settle(0.5);
        // An empty list would have thrown at watch[0], so the checks above can't have passed
        // merely for lack of guards.
        Assert.Equal(watch[0].MaxHealth, watch[0].Health);
    }

    [Fact]
    public void APlayerIsWarnedIfMonstersHurtHisHeroBehindAWindow()
    {
        using var game = new Game();
        game.Enter();
        GameUIWndMgr.instance.OpenWindow(eMenuType.Inventory, true);
        game.Settle(6);
        game.Server.Loop.Do(() =>
        {
            var hero = game.Hero();
            var monster = hero.Zone.Monsters.First(static monster => !monster.Dead && monster.Row.MonsterGradeType == 1);
            (hero.Health, monster.Position) = (hero.MaxHealth * 0.6f, hero.Position);
            for (var i = 0; i < 5; i++)
                game.Server.Game.Of<Monsters>().Strike(hero.Zone, monster, hero, 50001);
        });
        // The text is looked up in the language table, so the test doesn't depend on the wording.
        // Inactive labels are skipped, because the player wouldn't see them.
        var warning = GetLanguageText("Curse_Prey_Notice");
        game.Until(
            () => SceneObject.FindAll<Label>().Any(label => label.Owner.ActiveInHierarchy && label.Text == warning),
            "the warning",
            3
        );
    }

    /// <summary>
    /// Bryn's connection proves that the attack has begun. Only after she has heard the cast does
    /// it mean anything that Ash sees no message.
    /// </summary>
    [Fact]
    public void OnlyNearbyHeroesAreWarnedOfABoss()
    {
        using var game = new Game();
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 2);
        void Threaten(string name, float away) =>
            game.Server.Loop.Do(() =>
            {
                var (hero, victim) = (game.Hero("Ash"), game.Hero(name));
                var monster = hero.Zone.Monsters.First(monster => monster.Feats.Length > 0);
                // Goal moves along with Position, or the hero would walk on to his old goal. If
                // Ash is the victim, both names mean the same hero and a distance of 0 leaves him
                // in place.
                victim.Position = victim.Goal = hero.Position + new Vector3(away, 0, 0);
                monster.Position = victim.Position;
                game.Server.Game.Of<Feats>().Perform(hero.Zone, monster, victim, GExcelTableMgr.SkillActiveTable.TryGetData(5013));
            });
        Threaten("Bryn", 60);
        Assert.Equal(5013, bryn.Hear<PACKET_NTF_SKILL_CAST>().skill_id);
        game.Settle(0.5);
        Assert.Null(SceneObject.FindActive("battle_msg"));
        Threaten("Ash", 0);
        game.Until(() => SceneObject.FindActive("battle_msg") != null, "the warning", 3);
        // Once these marks are gone, the next one appears even for a player who has hidden all effects.
        game.Settle(6);
        SettingUIOptions._showViewEffect = (int)eSettingShowVFX.AllOff;
        Threaten("Ash", 0);
        game.Until(() => SceneObject.FindAll<DynamicVolume>().Any(static mark => mark.Owner.ActiveInHierarchy), "the mark", 3);
    }

    /// <summary>
    /// The hero dies with a goal 30 away and in running mode. If these outlived his death, the
    /// server could take him for a runner who is somewhere else, and the strikes at the end would
    /// miss.
    /// </summary>
    [Fact]
    public void AHeroWhoDiedRunningCanBeHitAfterHisRevival()
    {
        using var game = new Game();
        game.Enter();
        var player = game.Hero();
        game.Server.Loop.Do(() =>
        {
            (player.Goal, player.Mode) = (player.Position + new Vector3(30, 0, 0), MOVE_MODE.MOVE_RUN);
            game.Server.Game.Of<Zones>().Die(player, player.Zone.Monsters[0]);
        });
        game.Tap("btn_camp");
        // This waits for the client to see him alive, while the strikes below use the server's
        // position and health.
        game.Until(() => !GetCurrentPlayer().IsDead(), "he is up");
        game.Settle(3);
        game.Server.Loop.Do(() =>
        {
            var monster = player.Zone.Monsters[0];
            (player.MaxHealth, player.Health) = (1e6f, 1e6f);
            monster.Position = player.Position + new Vector3(2, 0, 0);
            for (var i = 0; i < 10; i++)
                game.Server.Game.Of<Monsters>().Strike(player.Zone, monster, player, 50001);
            Assert.True(player.Health < 1e6f);
        });
    }

    [Fact]
    public void BossesFollowFartherThanOtherMonsters()
    {
        using var game = new Game();
        game.SpareLine("The test checks the positions a moment after an event, which a disconnect would delay.");
        game.Enter();
        var player = game.Hero();
        var (great, plain) = game.Server.Loop.Ask(() =>
        {
            // Moves the monster's home away instead of leading the monster along, so that the
            // distance of 45 is reached at once. Grade 4 must keep its target at this distance and
            // grade 1 must drop it.
            Monster Lure(int grade)
            {
                var monster = player.Zone.Monsters.First(monster => !monster.Dead && monster.Row.MonsterGradeType == grade);
                (monster.Position, monster.Home, monster.Target) = (player.Position, player.Position + new Vector3(45, 0, 0), player);
                return monster;
            }
            return (Lure(4), Lure(1));
        });
        game.Settle(0.2);
        Assert.Equal((player, null), (great.Target, plain.Target));
    }

    /// <summary>
    /// At 25 from home, a monster of grade 1 keeps a hero who cast just now, but gives up on one
    /// whose last cast was six seconds ago.
    /// </summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(6, false)]
    public void AMonsterFollowsFarOnlyAHeroWhoFightsBack(double sinceHisAttack, bool follows)
    {
        using var game = new Game();
        game.SpareLine("The test checks the target a moment after an event, which a disconnect would delay.");
        game.Enter();
        var player = game.Hero();
        var monster = game.Server.Loop.Ask(() =>
        {
            // Puts the last cast into the past: at a server time of 100, a value of 6 gives 94.
            player.Cast.At = game.Server.Loop.Now - sinceHisAttack;
            var monster = player.Zone.Monsters.First(monster => !monster.Dead && monster.Row.MonsterGradeType == 1);
            (monster.Position, monster.Home, monster.Target) = (player.Position, player.Position + new Vector3(25, 0, 0), player);
            return monster;
        });
        game.Settle(0.2);
        Assert.Equal(follows ? player : null, monster.Target);
    }

    [Fact]
    public void AMonsterAttackedFromBeyondItsRangeReturnsHome()
    {
        using var game = new Game();
        game.Enter();
        var player = game.Hero();
        var golem = game.Server.Loop.Ask(() =>
        {
            var great = player.Zone.Monsters.First(monster => !monster.Dead && monster.Row.MonsterGradeType == 4);
            (player.MaxHealth, player.Health) = (1e6f, 1e6f);
            // The two stand about 6.4 apart, 4 along X and 5 along Z. Goal is set as well, so that
            // the hero stays there.
            player.Position = player.Goal = new(372, 22, 334);
            great.Position = new(376, 22, 339);
            return great;
        });
        // Each poll sets a missing target again and then measures the way home, both inside the
        // server loop. The poll that succeeds has therefore also left the golem with a target for
        // the next check.
        game.Until(
            () =>
                game.Server.Loop.Ask(() =>
                {
                    // Stands for another attack by the player, which makes the golem target him again.
                    golem.Target ??= player;
                    return Vector3.Distance(golem.Position, golem.Home) < 6;
                }),
            "the golem at home",
            30
        );
        game.Until(() => golem.Target == player && golem.Walking, "him turning on whoever goes on shooting", 10);
    }

    /// <summary>
    /// With an HPSteal of 2, the hero must get back twice the damage he deals: after 40 points of
    /// damage he rises from 150 to 230.
    /// </summary>
    [Fact]
    public void LifeStealHealsByTheDamageDealt()
    {
        using var game = new Game();
        game.SpareLine("The test needs the exact health, and the hero regenerates during a disconnect.");
        game.Enter();
        var (hero, attack) = (game.Hero(), 100);
        var prey = game.Server.Loop.Ask(() =>
        {
            var monster = hero.Zone.Monsters.First(monster => monster.Row.MonsterGradeType > 2);
            (monster.HeldUntil, monster.Health, hero.Position) = (double.PositiveInfinity, monster.MaxHealth, monster.Position);
            hero.Stats[STAT_TYPE.HPSteal] = 2;
            return monster;
        });
        // One attack may do no damage, so up to 30 are tried until the prey is hurt. Health
        // returns to 150 each time, which keeps earlier regeneration out of the sum.
        for (var i = 0; i < 30 && prey.Health == prey.MaxHealth; i++)
        {
            game.Server.Loop.Ask(() => hero.Health = 150);
            GamePacket.instance.SendReq_SkillCast(attack, null, false, 0);
            GamePacket.instance.SendReq_SkillFire(attack, default, [prey.ObjectId]);
            game.Settle(0.1);
        }
        Assert.True(prey.Health < prey.MaxHealth);
        // What remains after subtracting 150 and twice the damage should be close to zero. Up to 5
        // points are tolerated on top, but healing too little fails.
        Assert.InRange(hero.Health - 150 - 2 * (prey.MaxHealth - prey.Health), 0, 5);
        game.Until(() => (int)hero.Health == (int)GetMyCharInfo().GetStatValue(STAT_TYPE.HP), "his game knows");
    }

    [Fact]
    public void PoisonDamageContinuesAfterTheAttack()
    {
        // The same number names the attack passed to Strike and the buff that the client shows
        // afterwards.
        const int bite = 50008;
        using var game = new Game();
        game.SpareLine("The test needs the exact health, and the hero regenerates during a disconnect.");
        game.Enter();
        var hero = game.Hero();
        game.Server.Loop.Do(() =>
        {
            var monster = hero.Zone.Monsters.First(monster => monster.Row.MonsterGradeType > 2);
            (monster.Position, hero.Stats[STAT_TYPE.DodgeRating]) = (hero.Position, 0);
            // A bite doesn't have to leave its venom, so it is repeated until a buff appears, at
            // most 100 times. Health is reset for each bite, so failed tries don't wear the hero
            // down.
            for (var i = 0; i < 100 && hero.Character.Buffs.Count == 0; i++)
            {
                (hero.MaxHealth, hero.Health) = (900, 900);
                game.Server.Game.Of<Monsters>().Strike(hero.Zone, monster, hero, bite);
            }
            monster.HeldUntil = double.PositiveInfinity;
        });
        game.Until(() => ConstItem.IsHaveBuff(bite), "the venom");
        var after = new List<float>();
        // Each value is taken before the wait, so after[0] is the health at once and after[3] the
        // health about three seconds later.
        for (var i = 0; i < 9; i++)
        {
            after.Add(hero.Health);
            game.Settle(1);
        }
        // More than 9 points must be lost between these two values, for example from 880 to below
        // 871.
        Assert.True(after[3] < after[0] - 9, string.Join(' ', after));
        // Rising health at the end shows that the venom has stopped and the hero recovers again.
        Assert.True(after[8] > after[7], string.Join(' ', after));
        Assert.False(ConstItem.IsHaveBuff(bite));
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void MovementThroughMonstersIsSentToTheServer()
    {
        using var game = new Game();
        game.SpareLine("The test compares positions at once, and steps during a disconnect are sent with the next movement.");
        game.Enter();
        var (hero, me) = (game.Hero(), GetCurrentPlayer());
        var beast = NetObjectMgr.instance.objectCaching.First(entity => entity._entityType == eEntityType.Monster);
        game.Server.Loop.Do(() =>
        {
            foreach (var monster in hero.Zone.Monsters)
                monster.HeldUntil = double.PositiveInfinity;
        });
        me.SetEntityPosImmediately(beast.Pos);
        game.Settle(0.5);
        // Five steps of 0.1, one per frame, lead out of the monster's position, 0.5 in all.
        for (var i = 0; i < 5; i++)
        {
            me.SetEntityPos(me.Pos + new Vector3(0.1f, 0, 0));
            Frames.Step();
        }
        game.Settle(0.3);
        // Height is left out of the comparison. A server that had missed all five steps would be
        // 0.5 behind, twice the tolerance.
        Assert.InRange(Vector3.Distance(me.Pos with { Y = 0 }, hero.Position with { Y = 0 }), 0, 0.25f);
    }

    [Fact]
    public void RollingInterruptsAnAttackAtAnyMoment()
    {
        using var game = new Game();
        game.Enter();
        var (hero, me, leap) = (game.Hero(), GetCurrentPlayer(), ConstSkill._skillInfoMgr._evadeSkillId);
        me.SetEntityPosImmediately(GetNavPos(new(345, 60, 300)));
        game.Settle(0.5);
        // Tries 13 moments, from 2 to 50 frames into the attack.
        for (var frames = 2; frames < 52; frames += 4)
        {
            Assert.True(me.MyPlayerController.PlayActSequence_Skill(100, 0));
            for (var i = 0; i < frames; i++)
                Frames.Step();
            PlayerInput.Evade();
            game.Until(() => me.MyPlayerController._netSkillInfo._skillId == leap, $"a leap after {frames} frames", 0.35);
            // The server and the client each keep a cooldown for the roll. Both are cleared before
            // the next round, or the roll could be refused there for a reason that isn't tested.
            game.Server.Loop.Ask(() => hero.ReadyAt.Remove(leap));
            game.Until(() => me.IsState_Idle(), "his feet");
            ConstSkill._skillInfoMgr.LastCastTimeClear(leap);
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void RollingOutOfAMarkAvoidsTheAttack()
    {
        using var game = new Game();
        game.Enter();
        var (hero, me) = (game.Hero(), GetCurrentPlayer());
        me.SetEntityPosImmediately(GetNavPos(new(345, 60, 300)));
        game.Settle(0.5);
        var start = me.Pos;
        Assert.True(me.MyPlayerController.PlayActSequence_Skill(ConstSkill._skillInfoMgr._evadeSkillId, 0));
        // Being 4.5 away from a mark with a radius of 2.3 leaves about 2.2 by which the server's
        // position may lag behind the client's.
        game.Until(() => GetDistanceNoY(me.Pos, start) > 4.5f, "he is away", 0.5);
        game.Server.Loop.Ask(() =>
        {
            var monster = hero.Zone.Monsters.First(monster => !monster.Dead && monster.Feats.Length > 0);
            float Hurt(Vector3 place)
            {
                // Rolling and armour must not protect the hero in this measurement.
                (hero.MaxHealth, hero.Health, hero.Cast) = (1e6f, 1e6f, default);
                game.Server.Game.Of<Feats>().Land(hero.Zone, monster, 5014, 50014, place, 2.3f);
                return 1e6f - hero.Health;
            }
            Assert.Equal(0, Hurt(start));
            // The same attack must hit at the place where the client shows him. So the zero before
            // came from his movement, and both sides agree on where he is.
            Assert.True(Hurt(me.Pos) > 0);
            return true;
        });
    }

    [Fact]
    public void AKillingAttackIsShownEvenIfTheDeathArrivesFirst()
    {
        using var game = new Game();
        game.Enter();
        var (me, prey) = (
            GetCurrentPlayer(),
            NetObjectMgr.instance.objectCaching.OfType<BaseAIEntity>().First(one => one._entityType == eEntityType.Monster)
        );
        // Only the client is tested: the monster's entity is told of its death first and of the
        // killing hit after it. The damage of 4321 is unusual enough to recognise its label.
        prey.RecvNtf_ObjectDead(me._objectId);
        prey.OnHitBySkillFire(
            new()
            {
                object_id = prey._objectId,
                damage = 4321,
                current_hp = 0,
            },
            me._objectId,
            0,
            []
        );
        Assert.Contains(SceneObject.FindAll<DamageHUD>(), static number => number.mTxtLable.Text == "4321");
    }

    [Fact]
    public void AWeakenedCaptainCallsForHelp()
    {
        using var game = new Game();
        game.Enter();
        int Helpers(float health) =>
            game.Server.Loop.Ask(() =>
            {
                var (server, player) = (game.Server.Game, game.Hero());
                var captain = player.Zone.Monsters.Single(monster => monster.Spawn.DisposeID == 322);
                captain.Health = captain.MaxHealth * health;
                server.Of<Feats>().Weakened(captain);
                // A finite BackAt marks a helper whose coming is scheduled, so the helpers are
                // counted without waiting for them.
                return player.Zone.Monsters.Count(monster => monster.Spawn.DisposeID == 331 && !double.IsInfinity(monster.BackAt));
            });
        // The call without effect comes first, because helpers called by the other would still be
        // counted. At 0.8 of its health the captain calls nobody, at 0.7 it calls two.
        Assert.Equal(0, Helpers(0.8f));
        Assert.Equal(2, Helpers(0.7f));
    }

    [Fact]
    public void MonstersSurroundTheirTarget()
    {
        using var game = new Game();
        game.Enter();
        var (hero, pack) = (game.Hero(), new List<Monster>());
        game.Server.Loop.Do(() =>
        {
            (hero.MaxHealth, hero.Health) = (1e6f, 1e6f);
            foreach (var hunter in hero.Zone.Monsters.Where(monster => !monster.Dead && monster.Row.EntityID == 1003).Take(4))
            {
                // The four start in a tight row, at 0, 0.2, 0.4 and 0.6 along Z. Their home moves
                // with them, so that its distance doesn't call them back.
                hunter.Position = hunter.Home = hero.Position + new Vector3(7, 0, pack.Count * 0.2f);
                hunter.Way.Clear();
                hunter.Target = hero;
                pack.Add(hunter);
            }
        });
        // Lets ten seconds pass on the server in steps of 0.1.
        for (var i = 0; i < 100; i++)
            game.Server.Loop.Advance(0.1);
        var places = game.Server.Loop.Ask(() => pack.ConvertAll(hunter => hunter.Position - hero.Position));
        Assert.Equal(4, places.Count);
        Assert.All(places, place => Assert.InRange(new Vector2(place.X, place.Z).Length(), 0, 2.5f));
        // Compares the six pairs. Neighbours began 0.2 apart, so more than 1 between them shows
        // that they spread out.
        for (var i = 0; i < 4; i++)
        for (var j = 0; j < i; j++)
            Assert.True(Vector3.Distance(places[i], places[j]) > 1, $"{places[i]} and {places[j]}");
    }

    [Fact]
    public void TheUltimateSkillIsVisibleWithoutTheWorld()
    {
        using var game = new Game();
        game.Enter();
        // Gives the hero rage, a recent fight and the skill itself. TryAdd keeps a skill he
        // already has, so its result doesn't matter and is discarded.
        game.Server.Loop.Ask(() =>
            (game.Hero().Rage, game.Hero().Recent.FoughtAt, _) = (100, game.Server.Loop.Now, game.Hero().Character.Skills.TryAdd(106, 1))
        );
        var me = GetCurrentPlayer();
        // Put the hero in front of a hill, which the camera then has in view.
        me.SetEntityPosImmediately(GetNavPos(new(345, 60, 300)));
        me.EulerAngles = new(0, 40, 0);
        Assert.True(me.MyPlayerController.PlayActSequence_Skill(106, 0));
        ParticleSystem[] lights = [];
        // Effects are looked for from the 19th frame on, within at most 72. The loop stops at the
        // frame in which they appear, so the camera is checked at that moment.
        for (var i = 0; i < 72 && lights.Length == 0; i++)
        {
            Frames.Step();
            if (i > 17)
                lights = me.GetAllInChildren<ParticleSystem>();
        }
        var (view, at) = (Camera.Main, Camera.Main.WorldToScreen(me.ChestPos));
        // Z must be positive because a point behind the camera could also have X and Y inside the
        // picture.
        Assert.True(
            ZoneCameraCore.instance._isHideMap && at.Z > 0 && at.X > 0 && at.X < view.PixelWidth && at.Y > 0 && at.Y < view.PixelHeight,
            $"{at}"
        );
        Assert.True(lights.Length > 0, $"{me.GetFSMState()} {string.Join('\n', game.Lines.All.TakeLast(9))}");
        // The shift binds tighter than the &, so layer 5 tests the bit of value 32. Assert.All
        // passes on an empty array, which is why the length is checked before.
        Assert.All(lights, light => Assert.NotEqual(0, view.Mask & 1 << light.Owner.Layer));
    }
}
