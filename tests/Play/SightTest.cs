/*
 * Runs a client and a server together and compares what the client's objects show with what the
 * server holds. Each test creates a Game, enters a zone, and changes the server's records inside
 * Loop.Do or Loop.Ask, so that the change runs on the server's own loop. It then lets the game run
 * with Until or Settle before it reads NetObjectMgr or the current player. Without that wait the
 * client couldn't have heard of the change yet.
 */
namespace Vandor.Play.Tests;

/// <summary>Tests that the client shows the server's state, including what has changed while the zone was loading.</summary>
public sealed class SightTest
{
    /// <summary>
    /// Covers both directions in the gap between hearing of a zone and seeing it: one monster dies
    /// and a dead one comes back. The second round repeats this in another channel of the same
    /// zone, where the zone's id doesn't change.
    /// </summary>
    [Fact]
    public void DeathsDuringLoadingAreShown()
    {
        using var game = new Game();
        game.Enter();
        var (hero, monsters) = (game.Hero(), game.Server.Game.Of<Monsters>());
        (Monster Falls, Monster Rises) Between(Zone zone)
        {
            // Needs at least two living monsters that can do damage. The first stays alive for
            // now, the second is made dead before the hero moves.
            var foes = zone.Monsters.FindAll(static monster => !monster.Dead && monster.Row.MaxDamage > 0);
            // This monster is dead, and the client hasn't been sent it yet.
            (foes[1].Health, foes[1].BackAt) = (0, double.PositiveInfinity);
            return (foes[0], foes[1]);
        }

        // The hero enters another zone by a gate, and then another channel of it.
        foreach (var (id, channel) in new[] { (20, 0), (20, 1) })
        {
            var zone = game.Server.Loop.Ask(() => game.Server.Game.ZoneOf(id, channel));
            var (falls, rises) = game.Server.Loop.Ask(() => Between(zone));
            game.Server.Loop.Do(() => game.Server.Game.Of<Zones>().MoveTo(hero, zone, zone.SpawnPoint()));
            // The monsters must change while this state lasts. A change after Sees has turned true
            // would only test the ordinary notices.
            game.Until(() => game.Server.Loop.Ask(() => hero is { Hears: true, Sees: false }), "the list of those who are there");
            game.Server.Loop.Do(() =>
            {
                falls.Health = 0;
                game.Server.Game.Of<Combat>().Fall(hero, falls);
                // An infinite time keeps the fallen monster from coming back before the assertion.
                falls.BackAt = double.PositiveInfinity;
                // A return time of 0 is already past, so the direct call of Think revives the
                // monster in this same step.
                rises.BackAt = 0;
                monsters.Think(zone, rises);
            });
            game.Until(() => hero.Sees && Globals.isEnteredZone, "the zone");
            game.Settle(8);
            // A client that has no such entity passes too. The risen monster below has to exist
            // and be alive.
            Assert.False(NetObjectMgr.instance.FindEntityFromAllObjects(falls.ObjectId).Is(out var fallen) && fallen.IsAlive());
            Assert.True(NetObjectMgr.instance.FindEntityFromAllObjects(rises.ObjectId).Is(out var risen) && risen.IsAlive());
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>
    /// The client learns of a stale target only by attacking it. One target is still known to the
    /// server but dead, the other has an id that the server no longer finds.
    /// </summary>
    [Fact]
    public void AttackingAMissingMonsterRemovesItFromTheClient()
    {
        const int blow = 100;
        using var game = new Game();
        game.Enter();
        var hero = game.Hero();
        var foes = game.Server.Loop.Ask(() => hero.Zone!.Monsters.FindAll(static monster => !monster.Dead && monster.Row.MaxDamage > 0));
        // The ids are copied first, because one of the monsters gets a new ObjectId below while
        // the client goes on using the old one.
        long[] shown = [foes[0].ObjectId, foes[1].ObjectId];
        Assert.All(shown, id => Assert.True(NetObjectMgr.instance.FindEntityFromAllObjects(id).IsAlive()));
        // The server kills one monster and removes another without telling the client.
        game.Server.Loop.Do(() =>
        {
            (foes[0].Health, foes[0].BackAt) = (0, double.PositiveInfinity);
            foes[1].ObjectId = game.Server.Game.NewObject();
        });
        foreach (var id in shown)
        {
            GamePacket.instance.SendReq_SkillCast(blow, [id], false, 0);
            GamePacket.instance.SendReq_SkillFire(blow, GetCurrentPlayer().Pos, [id]);
            game.Settle(8);
            // Either outcome is accepted: the entity is gone, or it is still there but dead.
            Assert.False(NetObjectMgr.instance.FindEntityFromAllObjects(id).Is(out var ghost) && ghost.IsAlive());
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>The client sends the position of a running hero only every few seconds.</summary>
    [Fact]
    public void ARunningHeroIsSeenAndRevivedWhereHeIs()
    {
        using var game = new Game();
        game.SpareLine("The test compares positions, and a disconnect would end the run.");
        game.Enter();
        var (hero, me, zones) = (game.Hero(), GetCurrentPlayer(), game.Server.Game.Of<Zones>());
        MyNavMgr.instance.NavBegin(me.Pos - new System.Numerics.Vector3(0, 0, 25), false);
        game.Settle(2.5);
        // The server has to work out where the hero is by now, since the last position sent may be
        // old.
        var seen = Convert_CoordinateInfo(game.Server.Loop.Ask(() => zones.Seen(hero)).object_sync_info.coordinate_info);
        Assert.InRange(GetDistanceNoY(seen, me.Pos), 0, 1);
        game.Server.Loop.Do(() => zones.Die(hero, hero.Zone!.Monsters[0]));
        game.Until(me.IsDead, "his death", 5);
        // Remembers the place of death, because me.Pos goes on changing with the hero.
        var lies = me.Pos;
        GamePacket.instance.SendReq_ReviveMyChar(REVIVE_OPTION.STAND);
        game.Until(() => !me.IsDead(), "his revival", 5);
        Assert.InRange(GetDistanceNoY(lies, me.Pos), 0, 1);
    }

    [Fact]
    public void ChangesOfOtherHeroesAreShown()
    {
        const int paper = 21011;
        // These points give the heroes a renegade's name colour, which the renaming below must
        // keep.
        using var game = new Game(static options => options.Born = static hero => (hero.PkPoints, hero.Bounty) = (-100, 10));
        game.SpareLine("A disconnect would end the run that this test watches.");
        game.Enter();
        using var bryn = new Companion(game, "Bryn", 1);
        game.Until(() => NetObjectMgr.instance.GetPlayerByCharId(bryn.Id) != null, "Bryn");
        var (player, shown) = (game.Hero("Bryn"), NetObjectMgr.instance.GetPlayerByCharId(bryn.Id));

        // The notice of a stop arrives when she has run past that place here. She must not turn around for it.
        bryn.Say(
            new PACKET_REQ_MOVE_TO_GOAL_COORDINATE
            {
                current_coordinate_info = Convert_CoordinateInfo(shown.Pos),
                goal_coordinate_info = Convert_CoordinateInfo(shown.Pos - new System.Numerics.Vector3(0, 0, 30)),
                move_mode = MOVE_MODE.MOVE_RUN,
            }
        );
        game.Settle(1.5);
        // She runs towards lower z, so adding 0.4 puts the stop behind her: at z = 10 the notice
        // names 10.4.
        var (ahead, passed) = (shown.Forward, shown.Pos + new System.Numerics.Vector3(0, 0, 0.4f));
        bryn.Say(new PACKET_REQ_MOVE_STOP { current_coordinate_info = Convert_CoordinateInfo(passed) });
        game.Until(shown.IsState_Idle, "her stop", 2);
        // A dot product above 0.99 allows a turn of about 8 degrees. Turning round would give
        // about -1.
        Assert.True(System.Numerics.Vector3.Dot(ahead, shown.Forward) > 0.99f, $"{ahead} {shown.Forward}");

        // The health bar shows a share of her highest health. The name keeps its colour, which marks renegades.
        game.Server.Loop.Do(() =>
        {
            player.Character!.Elixirs[(int)STAT_TYPE.MaxHP] = 500;
            game.Server.Game.Of<Stats>().TellStrength(player);
            game.Server.Game.Of<Belongings>().Give(player, (paper, 1));
        });
        game.Until(() => shown._hpMax == (int)player.MaxHealth, "her new health", 5);
        // The first eight characters of the label are its colour prefix; the rest is the name.
        var colour = Name()[..8];
        bryn.Say(new PACKET_REQ_RENAME_CHAR_BY_ITEM { item_id = paper, new_name = "Cara" });
        game.Until(() => Name().EndsWith("Cara", StringComparison.Ordinal), "her new name", 5);
        Assert.Equal($"{colour}Cara", Name());
        Assert.Empty(game.Lines.Errors);

        string Name() => shown._nameHUD.Owner.GetAllInChildren<Label>().First(static label => label.Owner.ActiveInHierarchy).Text;
    }
}
