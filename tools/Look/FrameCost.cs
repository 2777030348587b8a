namespace Vandor.Look;

/// <summary>Measures the processor time of a frame on all cores. Other programs can only increase it, so the minimum of many short
/// measurements is the most reliable.</summary>
static class FrameCost
{
    const int Tries = 12,
        Frames = 5;

    public static string Measure(float step)
    {
        var times = new double[Tries];
        for (var i = 0; i < Tries; i++)
        {
            var before = Environment.CpuUsage.TotalTime;
            for (var frame = 0; frame < Frames; frame++)
                Runtime.Step(step);
            times[i] = (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / Frames;
        }
        Array.Sort(times);
        return $"{times[Tries / 2]:0.0} ms a frame, at least {times[0]:0.0}";
    }
}
