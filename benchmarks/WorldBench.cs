/*
 * Measures the client's work for a zone full of players and monsters on a silent platform, with no
 * server: the entities and their actions are made up here. Measure sets up the runtime, tables,
 * scene and crowd, lets them run for a while and then times 600 frames. Run calls it with the
 * normal and the doubled crowd and prints the ratio, which shows how the cost grows with the
 * number of entities. Seeds, places and actions follow from fixed numbers, so that runs can be
 * compared.
 */
using System.Diagnostics;
using System.Numerics;
using Vandor.Client;
using Vandor.Engine;
using Vandor.GameData;
using Vandor.Protocol;

namespace Vandor.Benchmarks;

/// <summary>Measures a frame of a zone in which everyone walks and fights, without drawing, and then with twice as many entities.</summary>
static class WorldBench
{
    const int Players = 50,
        Monsters = 100,
        Frames = 600;

    public static void Run()
    {
        // The first run isn't measured: the compiler still optimizes the code.
        Measure(1);
        // Only the normal crowd's memory is reported; for the doubled one, the time is enough.
        var (one, bytes) = Measure(1);
        var (two, _) = Measure(2);
        Console.WriteLine(
            $"  {Players} players, {Monsters} monsters  {one * 1e3:0.00} ms a frame, {bytes:#,0} B; twice as many {two / one:0.00}x (at most 2.3x)"
        );
    }

    /// <summary>
    /// Times multiplies both players and monsters. Returns the seconds of a fast frame and the
    /// average bytes allocated in a frame.
    /// </summary>
    static (double Seconds, long Bytes) Measure(int times)
    {
        Runtime.Start(new SilentPlatform(), stepped: true);
        Dice.Seed(3);
        Resources.ContentFolder = Path.GetFullPath("out/content");
        ComponentTypes.Add(typeof(NetObjectMgr).Assembly);
        var tables = new GameTables();
        // Texts aren't needed here, so the tables whose names start with "Locale" are left out.
        new TableLoad(
            [.. tables.GetTableList().Where(table => !table.Asset.StartsWith("Locale", StringComparison.Ordinal))],
            new TableFiles((asset, _) => Read(asset), "en"),
            bundle: true
        ).Finish();
        if (Read(tables.ClassTable.Asset) is { } classes)
            tables.ClassTable.Take(tables.ClassTable.ReadRows(classes));
        // The tables must be filled and in use before the scene and the entities, which may look
        // things up in them.
        GExcelTableMgr.Use(tables);
        var level = Scenes.Load("zone_aldermoor");
        while (!level.Ended)
            Runtime.Step();

        // Players get ids from 1 and monsters from 10,000, so they stay apart: even the doubled
        // crowd has only 100 players.
        var crowd = new SYNC_OBJECT_LIST_INFO();
        for (var i = 0; i < Players * times; i++)
            crowd.char_sync_info.Add(
                new()
                {
                    object_sync_info = At(1 + i),
                    char_essential_info = new()
                    {
                        char_id = i,
                        name = "Hero",
                        class_id = 1 + i % 4,
                    },
                    char_grade_info = new() { level = 5 },
                    creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                }
            );
        for (var i = 0; i < Monsters * times; i++)
            crowd.monster_sync_info.Add(
                new()
                {
                    object_sync_info = At(10_000 + i),
                    monster_id = 1001 + i % 7,
                    creature_state_info = new() { creature_state = CREATURE_STATE.IDLE },
                }
            );
        new SceneObject("pools").Add<SpawnerMgr>();
        GameUtil.CreateSyncObjectList(crowd, eNetSyncType.Visible);
        // Creates one announced entity, then runs a frame, until the queue is empty, so that no
        // creation falls into the measured frames.
        for (var announced = NetObjectMgr.instance.mSyncObjectGenerageMgr; announced.Count > 0; Runtime.Step())
            announced.GenerateOneSyncObj();
        var everybody = NetObjectMgr.instance.objectCaching.OfType<BaseAIEntity>().ToArray();
        foreach (var body in everybody)
            body.RegistStatInfoList([new() { stat_type = STAT_TYPE.MoveSpeed, value = 4 }], false);

        // Not measured. 400 frames are more than three rounds of 120, so each entity has both
        // walked and attacked before the timing starts.
        for (var frame = 0; frame < 400; frame++)
            Live(everybody, frame);
        // Allocated before the counter is read, so that it doesn't count as memory of the frames.
        var spent = new double[Frames];
        // Counts this thread only; what other threads allocate is not in the result.
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var frame = 0; frame < Frames; frame++)
        {
            var since = Stopwatch.GetTimestamp();
            Live(everybody, frame);
            spent[frame] = Stopwatch.GetElapsedTime(since).TotalSeconds;
        }
        // Taken before the times are sorted below, since sorting allocates too.
        var bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        // Use one of the fastest frames, which other programs didn't disturb.
        return (spent.Order().ElementAt(Frames / 10), bytes);
    }

    /// <summary>
    /// Null for a missing file. The path is relative, so the benchmark must be started from the
    /// folder that contains "out".
    /// </summary>
    static byte[]? Read(string asset) =>
        File.Exists(Path.Combine("out/content/server", asset)) ? File.ReadAllBytes(Path.Combine("out/content/server", asset)) : null;

    /// <summary>
    /// Spreads the entities over a square from 270 to 329 in x and z. 7 and 13 share no factor with
    /// 60, so 60 ids in a row all get different places. Id 9 gives x = 270 + 63 % 60 = 273 and z =
    /// 270 + 117 % 60 = 327.
    /// </summary>
    static OBJECT_SYNC_INFO At(long id) =>
        new()
        {
            object_id = id,
            coordinate_info = new()
            {
                x = 270 + id * 7 % 60,
                y = 21,
                z = 270 + id * 13 % 60,
            },
        };

    // Every entity gets a new action every two seconds: half of them walk, half of them attack.
    static void Live(BaseAIEntity[] everybody, int frame)
    {
        // Spreads the orders over 120 frames, so that no single frame has to handle them all. With
        // 150 entities, frame 5 serves numbers 5 and 125. Number 5 attacks then, as 5 + 0 is odd,
        // and walks in frame 125, as 5 + 1 is even.
        for (var i = frame % 120; i < everybody.Length; i += 120)
            if ((i + frame / 120) % 2 == 0)
                everybody[i]
                    .RecvNtf_MoveToGoalPos(
                        MOVE_MODE.MOVE_RUN,
                        everybody[i].Pos,
                        new(270 + (i * 31 + frame) % 60, 21, 270 + (i * 17 + frame) % 60),
                        0
                    );
            else
                everybody[i]
                    .RecvNtf_SkillCast(
                        everybody[i] is BasePlayer ? everybody[i]._netObjectInfo._classId * 100 : 5001,
                        0,
                        Vector3.UnitX,
                        default,
                        null,
                        0
                    );
        // The frame itself, which carries out the orders just given; both are part of the measured
        // time.
        Runtime.Step();
    }
}
