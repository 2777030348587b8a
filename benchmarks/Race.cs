using System.Diagnostics;

namespace Vandor.Benchmarks;

/// <summary>Measures several candidates in turns, so that changes in the machine's speed affect all of them alike.</summary>
sealed class Race(int rounds = 21, double secondsEach = 0.02)
{
    readonly List<(string Name, Action Run)> _ways = [];

    public Race Add(string name, Action run)
    {
        _ways.Add((name, run));
        return this;
    }

    /// <summary>Prints each candidate's median time, its ratio to the first one and the bytes that it allocates. Returns the medians in
    /// seconds.</summary>
    public double[] Run(string what)
    {
        var times = _ways.Select(_ => new List<double>()).ToArray();
        var counts = new int[_ways.Count];
        for (var i = 0; i < _ways.Count; i++)
        {
            for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < 0.3; )
                _ways[i].Run();
            var once = Stopwatch.StartNew();
            _ways[i].Run();
            counts[i] = (int)Math.Clamp(secondsEach / Math.Max(once.Elapsed.TotalSeconds, 1e-9), 1, 1_000_000);
        }
        for (var round = 0; round < rounds; round++)
        for (var i = 0; i < _ways.Count; i++)
        {
            var watch = Stopwatch.StartNew();
            for (var n = 0; n < counts[i]; n++)
                _ways[i].Run();
            times[i].Add(watch.Elapsed.TotalSeconds / counts[i]);
        }
        var medians = times.Select(list => list.Order().ElementAt(list.Count / 2)).ToArray();
        for (var i = 0; i < _ways.Count; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            _ways[i].Run();
            var bytes = GC.GetAllocatedBytesForCurrentThread() - before;
            Console.WriteLine($"  {what, -10} {_ways[i].Name, -28} {Time(medians[i]), 10}  {medians[i] / medians[0]:0.00}x  {bytes:#,0} B");
        }
        return medians;
    }

    static string Time(double seconds) =>
        seconds >= 1e-3 ? $"{seconds * 1e3:0.00} ms"
        : seconds >= 1e-6 ? $"{seconds * 1e6:0.0} us"
        : $"{seconds * 1e9:0} ns";
}
