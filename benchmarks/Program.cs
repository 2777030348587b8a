/*
 * Lists the benchmarks and runs those whose title contains the first argument, or all without one.
 * A single match runs in this process; several are each started as a child process.
 */
using System.Diagnostics;
using Vandor.Benchmarks;

(string Title, Action Run)[] benches =
[
    ("protocol: character entry with 300 items", ProtocolBench.Run),
    ("tables: full load", TableBench.Run),
    ("session: 100,000 small messages each way", SessionBench.Run),
    ("items: a change in a bag of 300", ItemBench.Run),
    ("keeping: a loot event of a hero with 120 items", KeepingBench.Run),
    ("drawing: 100 animated characters, ground, 300 widgets and 100 lines of text", DrawingBench.Run),
    ("village: a frame with 20 characters in view, against its drawing alone", VillageBench.Run),
    ("frames: 2,000 objects and 100 state players", EngineBench.Frames),
    ("start: to the title, and into the village", StartBench.Run),
    ("zone: a frame of 50 players and 100 monsters", WorldBench.Run),
    ("navigation: nearest point on 600 m of ground", EngineBench.Nearest),
];

var chosen = benches.Where(bench => args.Length == 0 || bench.Title.Contains(args[0], StringComparison.OrdinalIgnoreCase)).ToArray();
if (chosen is [var (title, run)])
{
    Console.WriteLine(title);
    run();
    return 0;
}

// Run each benchmark in its own process, so that none influences the next.
var failed = 0;
foreach (var bench in chosen)
{
    // The child gets the full title, which must match only itself: a title contained in another
    // would select two and start children without end. The assembly's path comes first because the
    // dotnet host expects it there.
    using var alone = Process.Start(Environment.ProcessPath!, [System.Reflection.Assembly.GetEntryAssembly()!.Location, bench.Title]);
    alone.WaitForExit();
    if (alone.ExitCode == 0)
        continue;
    // A failure doesn't stop the remaining benchmarks; it only makes the final exit code 1.
    Console.WriteLine($"  ended with {alone.ExitCode}");
    failed = 1;
}
return failed;
