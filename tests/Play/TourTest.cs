using System.Numerics;
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>A hero with a much higher level than the monsters visits one place after the other, and leaves all fighting to auto
/// play.</summary>
public class TourTest
{
    const int Village = 10,
        Wood = 20,
        Vault = 1000;
    const float Stay = 120,
        Patience = 30;

    // The server doesn't know heights, so on a slope the nearest ground can be beside the position.
    const float Slope = 4;

    static readonly bool IsLong = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1";

    /// <summary>Dungeons with their difficulties, hunting grounds, and guild raids. The short run visits only two of them.</summary>
    static readonly (int Zone, int Difficulty)[] Places = IsLong
        ?
        [
            (Vault, 1),
            (Vault, 2),
            (Vault, 3),
            .. new[] { 2001, 2002, 2003, 2004 }.Select(static zone => (zone, 1)),
            .. Enumerable.Range(0, 20).Where(static floor => floor % 5 is 0 or 4).Select(static floor => (3000 + floor / 5, floor + 1)),
            (4000, 1),
            (295, 1),
            .. new[] { 210, 211, 290, 291, 292, 293, 7001, 7002, Wood }.Select(static zone => (zone, 1)),
        ]
        : [(3001, 10), (7002, 1)];

    readonly HashSet<long> _met = [];
    Vector3 _place;
    double _foes;
    double _moved;

    [Fact]
    public void EveryPlaceCanBePlayedWithoutLeaks()
    {
        using var game = new Game(static options =>
        {
            // Some dungeons can't be entered alone.
            options.People = IsLong ? 60 : 0;
            options.Born = static character =>
            {
                (character.Level, character.Quest, character.CompletedQuests[24]) = (30, 0, 1);
                // A boss heals when the hero's session ends, so he must be defeated before that.
                (character.Elixirs[(int)STAT_TYPE.MaxHP], character.Elixirs[(int)STAT_TYPE.Damage]) = (20_000, 2000);
                character.Elixirs[(int)STAT_TYPE.HitRating] = 2000;
                character.Items.Find(static item => item.Item == 2).Amount = 3000;
                character.Dungeons[3000] = new() { Cleared = [.. Enumerable.Range(1, 20)] };
            };
        });
        game.Enter("Ash", 3);
        GuildTest.Found(game, "Embers");
        var (moves, memory) = (new MovementCheck(game), new List<long>());
        do
        {
            foreach (var (zone, difficulty) in Places)
            {
                var what = $"{zone}, difficulty {difficulty}";
                Go(game, zone, difficulty);
                game.Until(() => GetCurrentZoneID() == zone && Globals.isEnteredZone && GetCurrentPlayer() != null, what, 30);
                (_moved, _foes) = (Clock.Time, -1);
                _met.Clear();
                if (ConstDungeon.IsDungeon(zone) && zone is < 291 or > 293)
                    game.Until(() => Watch(game, moves, what) && PopupDungeonResult.IsOpen, $"the end of {what}", 900);
                else
                {
                    var end = Clock.Time + Stay;
                    game.Until(() => Watch(game, moves, what) && Clock.Time > end, $"the end of {what}", Stay * 2);
                    Leave(game);
                }
                game.Until(
                    () => GetCurrentZoneID() == Village && Globals.isEnteredZone && GetCurrentPlayer() != null,
                    $"home from {what}",
                    60
                );
                game.Settle();
                GameUIWndMgr.instance.CloseAllWindows();
                Assert.Empty(game.Lines.Errors);
            }
            game.Settle(5);
            memory.Add(GC.GetTotalMemory(forceFullCollection: true));
            // The number of entries a day is limited.
            Clock.SetUtcNow(Clock.UtcNow.AddDays(1));
        } while (IsLong && Clock.Time < 3600);
        Assert.InRange(memory[^1], 0, memory[0] * 1.05);
    }

    static void Go(Game game, int zone, int difficulty)
    {
        if (ConstGuild.IsGuildRaid(zone))
            ConstGuild.EnterZone(zone);
        else if (zone == Wood)
            Walk(zone);
        else if (zone == Vault && difficulty > 1)
        {
            GamePacket.instance.SendReq_SearchJoinDungeon(new() { zone_id = zone, zone_parameter = difficulty });
            game.Tap("btn_ok");
        }
        else
            ConstDungeon.QuickStartMatchingPartyCheck(zone, difficulty, 0);
    }

    static void Walk(int zone) => AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Move, zone, 0, new(300, 25, 300));

    /// <summary>Leaves the place; auto play may still be on.</summary>
    static void Leave(Game game)
    {
        if (GetCurrentZoneID() == Wood)
        {
            Walk(Village);
            return;
        }
        game.Until(() => GetCurrentPlayer().IsState_Only_IdleOrMove(), "a pause between two blows", 30);
        game.Tap("btn_leave_ground");
        game.Settle(1);
        if (SceneObject.FindActive("btnYES") != null)
            game.Tap("btnYES");
    }

    /// <summary>The server's hero, who is another one after each new sign-in; null if there is none at the moment.</summary>
    static Player HeroOf(Game game) =>
        game
            .Server.Game.Wire.Sessions.Select(static session => session.Owner)
            .OfType<Player>()
            .FirstOrDefault(static player => player.Character != null);

    /// <summary>Checks that the hero isn't stuck and that no monster stands where he can't reach it; fails otherwise. Must be called in
    /// each frame. Always returns true, so that it can be part of a condition.</summary>
    bool Watch(Game game, MovementCheck moves, string what)
    {
        moves.Look();
        // Most dungeons switch auto play on by themselves.
        if (!ConstDungeon.IsDungeon(GetCurrentZoneID()) || ConstDungeon.IsBossWaveDungeon())
            Game.PlayOn();
        if (GetCurrentPlayer() == null || !Globals.isEnteredZone || !Frames.Every(0.5))
            return true;
        var me = GetCurrentPlayer().Pos;
        var monsters = game.Server.Loop.Ask(() =>
            HeroOf(game)
                ?.Zone?.Monsters.Select(static monster =>
                    (monster.ObjectId, monster.Row.EntityID, monster.Position, monster.Health, monster.BackAt)
                )
                .ToList()
        );
        // The hero may kill a monster so soon after it has appeared that nobody sees it alive here, but then the time of its return changes.
        var foes = monsters?.Sum(static monster => monster.Health + (double.IsFinite(monster.BackAt) ? monster.BackAt : 0)) ?? 0;
        monsters?.RemoveAll(static monster => monster.Health <= 0);
        foreach (var (id, kind, place, _, _) in monsters ?? [])
            if (_met.Add(id))
                Assert.True(
                    GetDistanceNoY(GetNavPos(place), place) < Slope && Navigation.Path(me, GetNavPos(place), []) == PathStatus.Complete,
                    $"{what}: no way from {me} to {kind} at {place}"
                );
        if (foes != _foes || GetDistanceNoY(me, _place) > 1 || monsters is not { Count: > 0 })
            (_place, _foes, _moved) = (me, foes, Clock.Time);
        if (Clock.Time < _moved + Patience)
            return true;
        var (auto, target) = (AutoPlayMgr.instance, AutoPlayUtil.instance.GetFocusEntity());
        Assert.Fail(
            $"{what}: he stands at {me} and does nothing. Mode {auto.autoMode}, command {auto.currentCommand.commandType}, "
                + $"target {(target == null ? "none" : $"{target._entityId} at {target.Pos}")}, "
                + $"nearest monster {monsters.Min(monster => GetDistanceNoY(monster.Position, me)):0.0} m away"
        );
        return true;
    }
}
