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
}
