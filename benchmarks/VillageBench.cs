/*
 * Runs the real client in a window on a virtual screen and fills the village with guests that keep
 * getting new places to walk to. One frame is recorded with Tape, and its replay races against the
 * live game to show the client's own share of the time. Then the quality levels are compared, and
 * finally a crowd of 60 with one of 20. These later figures are taken relative to a bare drawing
 * loop measured right beside them, so that changes in the machine's speed largely cancel out. The
 * steps build on each other: the servers must be stopped before anything is recorded or timed.
 */
using System.Diagnostics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.Engine.Window;
using Vandor.Play.Tests;
using Vandor.Protocol;
using static Vandor.Client.ConstUtil;

namespace Vandor.Benchmarks;

/// <summary>Plays in the first village with a crowd, half of which is moving, and measures how much longer a frame takes than the graphics
/// driver alone needs for the same image.</summary>
static class VillageBench
{
    /// <summary>
    /// Rounds is also halved for the comparisons with the bare loop, which therefore take 20
    /// samples.
    /// </summary>
    const int Characters = 20,
        Many = 60,
        Rounds = 41;

    public static void Run()
    {
        using var screen = new VirtualScreen();
        // Without a window there is nothing to measure, so the reason is printed and the run ends.
        if (!RaylibPlatform.TryOpen(new WindowOptions(FrameLimit: 0), out var window, out var why))
        {
            Console.WriteLine("  " + why);
            return;
        }
        window!.Adapts = false;
        using (var game = new Game(platform: window))
        {
            game.Enter();
            var me = GetCurrentPlayer();
            // Places form a grid of five columns and four rows, 3 apart, near the player. Each
            // further group of 20 is shifted by 1 in x and z, so it doesn't stand on the one
            // before. For i = 27, x is -6 + 6 + 1 = 1 and z is 3 + 3 + 1 = 7 from the player.
            COORDINATE_INFO Place(int i) =>
                new()
                {
                    x = me.Pos.X - 6 + i % 5 * 3 + i / Characters,
                    y = me.Pos.Y,
                    z = me.Pos.Z + 3 + i % Characters / 5 * 3 + i / Characters,
                };
            BasePlayer[] guests = [];
            // Count is the total wanted, not the number to add: the loop begins after the guests
            // already there, so the second call creates only numbers 20 to 59.
            void Gather(int count)
            {
                var crowd = new SYNC_OBJECT_LIST_INFO();
                for (var i = guests.Length; i < count; i++)
                    crowd.char_sync_info.Add(
                        new()
                        {
                            object_sync_info = new() { object_id = 800_000 + i, coordinate_info = Place(i) },
                            char_essential_info = new()
                            {
                                char_id = 5000 + i,
                                name = "Guest " + i,
                                class_id = 1 + i % 4,
                            },
                            char_grade_info = new() { level = 3 },
                            creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                        }
                    );
                GameUtil.CreateSyncObjectList(crowd, eNetSyncType.Visible);
                // Entities appear over several frames. The one extra is the player's own
                // character, and the queue of announced objects must be empty as well.
                game.Until(
                    () =>
                        NetObjectMgr.instance.objectCaching.OfType<BasePlayer>().Count() == count + 1
                        && NetObjectMgr.instance.mSyncObjectGenerageMgr.Count == 0,
                    "the crowd"
                );
                // Read again from the cache, so guests includes both old and new ones but not the
                // player.
                guests = NetObjectMgr.instance.objectCaching.OfType<BasePlayer>().Where(player => player != me).ToArray();
                foreach (var guest in guests)
                    guest.RegistStatInfoList([new() { stat_type = STAT_TYPE.MoveSpeed, value = 1.5f }], false);
            }
            Gather(Characters);
            // Goes on counting through all phases, so the walking continues where it was.
            var frame = 0;
            void Live()
            {
                // Each character alternately walks and stands.
                if (++frame % 12 == 0 && guests[frame / 12 % guests.Length] is var guest)
                    guest.RecvNtf_MoveToGoalPos(
                        MOVE_MODE.MOVE_RUN,
                        guest.Pos,
                        Convert_CoordinateInfo(Place((int)(guest._objectId + frame / 240) % guests.Length)),
                        0
                    );
                Runtime.Step();
            }
            // Lets the crowd get going: one guest gets a target every 12 frames, so ten of the
            // first twenty have one after 120 frames.
            for (var i = 0; i < 120; i++)
                Live();
            // Stop the servers, since only the client's frame is to be measured.
            Runtime.Stepped = null;
            // This frame is the one that Tape.Play repeats below.
            var calls = Tape.Record(Live);
            if (Environment.GetEnvironmentVariable("VANDOR_PICTURE") is { } picture)
            {
                window!.SavePicture(picture);
                Live();
            }
            // The times come back in the order of the Add calls: 0 is the replay, 1 the game.
            var times = new Race(Rounds, 0.05).Add("drawing alone", Tape.Play).Add("the game", Live).Run("frame");
            // With 10 ms for the replay and 12 ms for the game, the share is 12 / 10 - 1 = 0.20.
            Console.WriteLine(
                $"  {calls:#,0} calls of the driver; our own share is {times[1] / times[0] - 1:0.00} of the drawing (at most 0.20)"
            );
            var bare = DrawingBench.BareLoop();
            // Ends with quality 1 chosen, so both crowds below are measured at the same level.
            CompareLevels(Live, bare);
            var few = Compare(bare, Live);
            // From here on, 60 guests share the turns, and each is sent off every 720 frames
            // instead of 240.
            Gather(Many);
            for (var i = 0; i < 120; i++)
                Live();
            Console.WriteLine($"  {Many} characters take {Compare(bare, Live) / few:0.00} times as long as {Characters} (at most 1.50)");
        }
        // The game uses the window as its platform, so it is disposed of first.
        window!.Close();
    }

    /// <summary>
    /// Average seconds of a frame over four in a row, which evens out single slow ones.
    /// </summary>
    static double FramesOf(Action frame)
    {
        const int frames = 4;
        var watch = Stopwatch.StartNew();
        for (var i = 0; i < frames; i++)
            frame();
        return watch.Elapsed.TotalSeconds / frames;
    }

    /// <summary>
    /// For an even number of times this is the upper of the two middle ones, such as index 10 of
    /// 20. The list must not be empty: the pattern matches in any case, so the 0 is no fallback.
    /// </summary>
    static double Median(IEnumerable<double> times) => times.Order().ToArray() is var sorted ? sorted[sorted.Length / 2] : 0;

    /// <summary>Time of a frame relative to the plain loop.</summary>
    static double Compare(Action bare, Action live) =>
        Median(Enumerable.Range(0, Rounds / 2).Select(_ => FramesOf(live) / FramesOf(bare)).ToArray());

    /// <summary>Measures the cost of each quality level.</summary>
    static void CompareLevels(Action live, Action bare)
    {
        const int levels = 4,
            warm = 4;
        // One list for each level, and a last one for the bare loop.
        var times = Enumerable.Range(0, levels + 1).Select(_ => new List<double>()).ToArray();
        for (var round = 0; round < Rounds / 2; round++)
        {
            // Each round visits all levels, so a slow phase of the machine affects them alike.
            for (var level = 0; level < levels; level++)
            {
                Choose(level);
                // The first frames after a change of level aren't measured, as they may include
                // the work of switching.
                for (var i = 0; i < warm; i++)
                    live();
                times[level].Add(FramesOf(live));
            }
            times[levels].Add(FramesOf(bare));
        }
        Choose(1);
        var medians = times.Select(Median).ToArray();
        for (var level = 0; level < levels; level++)
            Console.WriteLine(
                $"  quality {level}: {medians[level] * 1e3:0.0} ms, {medians[level] / medians[levels]:0.00} times the bare loop"
            );
    }

    /// <summary>
    /// Levels 0 and 1 differ only in the quality option. Level 2 adds color grading and HDR, and
    /// level 3 antialiasing as well.
    /// </summary>
    static void Choose(int level)
    {
        SettingUIOptions.SetValue(SettingUIOptions.GRAPHIC_QUALITY, level);
        SettingUIOptions._isColorGrading = SettingUIOptions._isGraphicHDR = level > 1;
        SettingUIOptions._isAntialiasing = level > 2;
    }
}
