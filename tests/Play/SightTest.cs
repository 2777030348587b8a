namespace Vandor.Play.Tests;

/// <summary>Tests that the client shows the server's state, including what has changed while the zone was loading.</summary>
public sealed class SightTest
{
    [Fact]
    public void DeathsDuringLoadingAreShown()
    {
        using var game = new Game();
        game.Enter();
        var (hero, monsters) = (game.Hero(), game.Server.Game.Of<Monsters>());
        (Monster Falls, Monster Rises) Between(Zone zone)
        {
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
            game.Until(() => game.Server.Loop.Ask(() => hero is { Hears: true, Sees: false }), "the list of those who are there");
            game.Server.Loop.Do(() =>
            {
                falls.Health = 0;
                game.Server.Game.Of<Combat>().Fall(hero, falls);
                falls.BackAt = double.PositiveInfinity;
                rises.BackAt = 0;
                monsters.Think(zone, rises);
            });
            game.Until(() => hero.Sees && Globals.isEnteredZone, "the zone");
            game.Settle(8);
            Assert.False(NetObjectMgr.instance.FindEntityFromAllObjects(falls.ObjectId).Is(out var fallen) && fallen.IsAlive());
            Assert.True(NetObjectMgr.instance.FindEntityFromAllObjects(rises.ObjectId).Is(out var risen) && risen.IsAlive());
        }
        Assert.Empty(game.Lines.Errors);
    }

    [Fact]
    public void AttackingAMissingMonsterRemovesItFromTheClient()
    {
        const int blow = 100;
        using var game = new Game();
        game.Enter();
        var hero = game.Hero();
        var foes = game.Server.Loop.Ask(() => hero.Zone!.Monsters.FindAll(static monster => !monster.Dead && monster.Row.MaxDamage > 0));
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
            Assert.False(NetObjectMgr.instance.FindEntityFromAllObjects(id).Is(out var ghost) && ghost.IsAlive());
        }
        Assert.Empty(game.Lines.Errors);
    }
}
