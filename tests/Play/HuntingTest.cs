using System.Text;
using Vandor.LocalServer;
using Monster = Vandor.LocalServer.Monster;

namespace Vandor.Play.Tests;

/// <summary>Test that auto battle can be left on for long. The results are written to out/fights.</summary>
public class HuntingTest
{
    const int Period = 300;

    // Nothing in this test needs the frames of a smooth game, and it runs for hours of game time.
    const float Frame = 1 / 15f;

    /// <summary>A near and a far fighter.</summary>
    public static TheoryData<int> Heroes => FightsTest.IsLong ? [3, 4] : [4];

    /// <summary>Auto battle stays on for 20 minutes in each place where many monsters respawn quickly. In the last five minutes it must
    /// still kill at least half as many as in the first.</summary>
    [Theory, MemberData(nameof(Heroes))]
    public void AutoBattleNeverRunsOutOfMonsters(int hero)
    {
        // So much health that the hero survives hours of fights, in which his gear wears out.
        using var game = new Game(static options => options.Born = static born => born.Elixirs[(int)STAT_TYPE.MaxHP] = 50_000);
        game.SpareLine("The test counts on every minute of the fight.");
        game.Enter("Ash", hero);
        var (server, player, table, ranDry) = (game.Server.Game, game.Hero(), new StringBuilder(), false);
        var grounds = (
            from zone in (int[])[10, 20, 210, 211, 291, 292, 293]
            from spawn in server.ZoneOf(zone).Placement.MOBs
            where spawn is { AutoRespwan: true, SpawnMax: >= 5, SpawnInterval: < 60 }
            let level = server.Tables.EntityMonsterTable.TryGetData(spawn.EntityID)!.Level
            orderby level
            select (Zone: zone, Spawn: spawn, Level: level)
        ).ToList();
        foreach (var (zone, spawn, level) in FightsTest.IsLong ? grounds : grounds[..1])
        {
            FightsTest.Grow(game, Math.Max(player.Character!.Level, level));
            game.Server.Loop.Do(() => server.Of<Zones>().MoveTo(player, server.ZoneOf(zone), spawn.Position));
            game.Settle(1);
            game.Arrive(zone);
            game.Settle(3);
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
            var (returns, kills) = (new Dictionary<Monster, double>(), new int[4]);
            for (var second = 0; second < kills.Length * Period; second++)
            {
                for (var passed = 0f; passed < 1; passed += Frame)
                    Runtime.Step(Frame);
                foreach (var monster in player.Zone!.Monsters)
                    if (monster.Dead && returns.GetValueOrDefault(monster) != monster.BackAt)
                    {
                        returns[monster] = monster.BackAt;
                        kills[second / Period]++;
                    }
            }
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(false);
            table.AppendLine($"zone {zone, 3} {spawn.DisposeID} level {player.Character.Level, 2} kills {string.Join(' ', kills)}");
            FightsTest.Write($"grounds{hero}.txt", table);
            ranDry |= kills[^1] <= kills[0] / 2;
        }
        Assert.False(ranDry, table.ToString());
    }

    /// <summary>Auto battle searches only near the hero, so some monsters must stand near the entrance. None may come so close that it
    /// attacks a hero who has just arrived or revived there.</summary>
    [Fact]
    public void AutoBattleBeginsAtTheEntrance()
    {
        using var game = new Game(static options => options.Born = static born => born.Level = 20);
        game.Enter();
        var player = game.Hero();
        foreach (var ground in (int[])[210, 211, 291, 292, 293])
        {
            game.Server.Loop.Do(() => game.Server.Game.Of<Grounds>().GoOut(player, ground));
            game.Arrive(ground);
            game.Settle(1);
            var zone = game.Server.Game.ZoneOf(ground);
            foreach (var spawn in zone.Placement.MOBs)
            {
                var row = game.Server.Game.Tables.EntityMonsterTable.TryGetData(spawn.EntityID)!;
                var nearest = Geometry.Flat(spawn.Position, zone.SpawnPoint()) - spawn.SpawnRadius - row.WanderingRadius;
                Assert.True(nearest > row.DetectRange, $"{ground}: {nearest} m away");
            }
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(true);
            game.Until(() => GetCurrentPlayer().IsState_Attack(), $"a fight in {ground}", 20);
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AutoBattle(false);
        }
    }
}
