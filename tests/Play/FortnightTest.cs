/*
 * Plays a number of days in a row with one hero, using a new Game for each day on the same data
 * folder. Each day has five minutes of auto play, which must bring experience or a level, and then
 * the vault for as long as free entries remain. Play drives both parts and fails when nothing
 * happens for too long.
 */
using Vandor.LocalServer;

namespace Vandor.Play.Tests;

/// <summary>Two weeks of a player who comes for some minutes each day, runs a dungeon, and leaves the rest to auto play.</summary>
public sealed class FortnightTest
{
    static readonly int Days = Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") == "1" ? 14 : 2;

    [Fact]
    public void NoDayIsWasted()
    {
        const int vault = 1000;
        var home = Directory.CreateTempSubdirectory("vandor-days").FullName;
        for (var day = 0; day < Days; day++)
        {
            // Disposed at the end of each pass, so the folder is released before the next day
            // opens it. It is kept because a home is given.
            using var game = new Game(home: home);
            // Each Game starts its clock at the same date, so this offset makes the days differ:
            // day 2 is 86,400 seconds ahead.
            GameServer.Ahead = day * 86_400L;
            if (day == 0)
                game.Enter();
            else
            {
                Scenes.Load("LoginScene");
                game.Return($"day {day + 1}");
            }
            var hero = game.Hero().Character!;
            // Both kinds of experience are added, so progress in either one counts.
            var (level, experience) = (hero.Level, hero.Experience + hero.MasteryExperience);
            // The condition is never met, so this lasts the full 300 seconds; it only serves to
            // click in each frame.
            Play(
                game,
                300,
                static () =>
                {
                    Game.PlayOn();
                    return false;
                }
            );
            Assert.NotEqual((level, experience), (hero.Level, hero.Experience + hero.MasteryExperience));

            for (; DungeonLock.IsOpen(vault) && !ConstDungeon.IsOverFreeEnterCount(vault); game.Settle())
            {
                MainUIWnd.instance.SetAutoPlay(false, false);
                DungeonUIWnd.QuickStart(vault, 1);
                game.Arrive(vault, $"the vault on day {day + 1}", 60);
                Play(game, 600, static () => PopupDungeonResult.IsOpen);
                // Play also returns quietly when its time is up, so this is what proves the
                // victory.
                Assert.Contains(1, hero.Dungeons[vault].Cleared);
                game.Until(static () => GetCurrentZoneID() != vault && Globals.isEnteredZone && GetCurrentPlayer() != null, "the way back");
            }
            Assert.Empty(game.Lines.Errors);
        }
        // Reached only if no day failed, so the data of a failed run remains.
        Directory.Delete(home, recursive: true);
    }

    /// <summary>Plays until <paramref name="met"/>, and fails if auto play stands idle for half a minute.</summary>
    static void Play(Game game, double seconds, Func<bool> met)
    {
        var (place, movedAt, end) = (GetCurrentPlayerPos(), Clock.Time, Clock.Time + seconds);
        while (!met() && Clock.Time < end)
        {
            Frames.Step();
            var now = GetCurrentPlayerPos();
            // The place is renewed only on activity, so slow steps add up: 0.04 a frame passes the
            // limit in the third frame. A target, gathering or a moment before Popup also counts
            // as activity, even if he stands still.
            if (
                GetDistanceNoY(now, place) > 0.1f
                || AutoPlayUtil.instance.GetFocusEntity() != null
                || ConstQuest.mGatherObjectID != 0
                || Moment.Now < eMoment.Popup
            )
                (place, movedAt) = (now, Clock.Time);
            Assert.True(
                Clock.Time < movedAt + 30,
                $"idle in zone {GetCurrentZoneID()} at {now}\n{string.Join('\n', game.Lines.All.TakeLast(25))}"
            );
        }
    }
}
