using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

public class StrikesTest
{
    [Fact]
    public void ABlowMissesWhoLeftOrRolls()
    {
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Ask(() =>
        {
            var server = game.Server.Game;
            var player = game.Hero();
            var monster = player.Zone.Monsters.First();
            float Hurt(float away, int cast)
            {
                (player.MaxHealth, player.Health, player.Cast) = (1e6f, 1e6f, (cast, 0, 0, game.Server.Loop.Now));
                monster.Position = player.Position + new Vector3(away, 0, 0);
                for (var i = 0; i < 10; i++)
                    server.Strike(player.Zone, monster, player, 50001);
                return 1e6f - player.Health;
            }
            Assert.True(Hurt(2, 0) > 0);
            Assert.Equal(0, Hurt(2, player.Character.Class * 100 + 99));
            Assert.Equal(0, Hurt(6, 0));

            // One that is aimed at a place hits whoever stands there, and nobody beside its striker.
            float Falls(float aside)
            {
                (player.Health, player.Cast) = (1e6f, default);
                monster.Position = player.Position + new Vector3(2, 0, 0);
                for (var i = 0; i < 10; i++)
                    server.Strike(player.Zone, monster, player, 50004, player.Position + new Vector3(aside, 0, 0));
                return 1e6f - player.Health;
            }
            Assert.True(Falls(2) > 0);
            Assert.Equal(0, Falls(4));
            return true;
        });
    }

    [Fact]
    public void AGreatBlowIsTheMarkThatItFills()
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
                game.Server.Game.Land(player.Zone, monster, 5013, 50013, player.Position + new Vector3(away, 0, 0), 6);
                return 1e6f - player.Health;
            }
            Assert.True(Hurt(5, 0) > 0);
            Assert.Equal(0, Hurt(5, player.Character.Class * 100 + 99));
            Assert.Equal(0, Hurt(7, 0));
            monster.Health = 0;
            Assert.Equal(0, Hurt(5, 0));
            return true;
        });
    }

    [Fact]
    public void TheWeakCallForHelp()
    {
        using var game = new Game();
        game.Enter();
        int Helpers(float health) =>
            game.Server.Loop.Ask(() =>
            {
                var (server, player) = (game.Server.Game, game.Hero());
                var captain = player.Zone.Monsters.Single(monster => monster.Spawn.DisposeID == 322);
                captain.Health = captain.MaxHealth * health;
                server.Weakened(captain);
                return player.Zone.Monsters.Count(monster => monster.Spawn.DisposeID == 331 && !double.IsInfinity(monster.BackAt));
            });
        Assert.Equal(0, Helpers(0.6f));
        Assert.Equal(2, Helpers(0.4f));
    }

    [Fact]
    public void HuntersStandRoundTheirPrey()
    {
        using var game = new Game();
        game.Enter();
        var (hero, pack) = (game.Hero(), new List<Monster>());
        game.Server.Loop.Ask(() =>
        {
            (hero.MaxHealth, hero.Health) = (1e6f, 1e6f);
            foreach (var hunter in hero.Zone.Monsters.Where(monster => !monster.Dead && monster.Row.EntityID == 1003).Take(4))
            {
                hunter.Position = hunter.Home = hero.Position + new Vector3(7, 0, pack.Count * 0.2f);
                hunter.Way.Clear();
                hunter.Target = hero;
                pack.Add(hunter);
            }
            return true;
        });
        for (var i = 0; i < 100; i++)
            game.Server.Loop.Advance(0.1);
        var places = game.Server.Loop.Ask(() => pack.ConvertAll(hunter => hunter.Position - hero.Position));
        Assert.Equal(4, places.Count);
        Assert.All(places, place => Assert.InRange(new Vector2(place.X, place.Z).Length(), 0, 2.5f));
        for (var i = 0; i < 4; i++)
        for (var j = 0; j < i; j++)
            Assert.True(Vector3.Distance(places[i], places[j]) > 1, $"{places[i]} and {places[j]}");
    }

    [Fact]
    public void TheGreatestSkillIsSeenThoughTheMapIsNot()
    {
        using var game = new Game();
        game.Enter();
        game.Server.Loop.Ask(() =>
            (game.Hero().Rage, game.Hero().FoughtAt, _) = (100, game.Server.Loop.Now, game.Hero().Character.Skills.TryAdd(106, 1))
        );
        var me = ConstUtil.GetCurrentPlayer();
        // A hill lies behind whom the camera looks at.
        me.SetEntityPosImmediately(ConstUtil.GetNavPos(new(345, 60, 300)));
        me.EulerAngles = new(0, 40, 0);
        Assert.True(me.MyPlayerController.PlayActSequence_Skill(106, 0));
        ParticleSystem[] lights = [];
        for (var i = 0; i < 36 && lights.Length == 0; i++)
        {
            Runtime.Step(1 / 30f);
            if (i > 8)
                lights = me.GetAllInChildren<ParticleSystem>();
        }
        var (view, at) = (Camera.Main, Camera.Main.WorldToScreen(me.ChestPos));
        Assert.True(
            ZoneCameraCore.instance._isHideMap && at.Z > 0 && at.X > 0 && at.X < view.PixelWidth && at.Y > 0 && at.Y < view.PixelHeight,
            $"{at}"
        );
        Assert.True(lights.Length > 0, $"{me.GetFSMState()} {string.Join('\n', game.Lines.All.TakeLast(9))}");
        Assert.All(lights, light => Assert.NotEqual(0, view.Mask & 1 << light.Owner.Layer));
    }
}
