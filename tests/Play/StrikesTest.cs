using System.Numerics;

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
                for (var i = 0; i < 10; i++) server.Strike(player.Zone, monster, player, 50001);
                return 1e6f - player.Health;
            }
            Assert.True(Hurt(2, 0) > 0);
            Assert.Equal(0, Hurt(2, player.Character.Class * 100 + 99));
            Assert.Equal(0, Hurt(6, 0));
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
        int Helpers(float health) => game.Server.Loop.Ask(() =>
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
}
