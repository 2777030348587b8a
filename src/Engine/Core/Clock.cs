using System.Diagnostics;

namespace Vandor.Engine;

/// <summary>All clocks of the client. Tests switch to stepped time, which only <see cref="Runtime.Step"/> advances.</summary>
public static class Clock
{
    static readonly Stopwatch Watch = Stopwatch.StartNew();
    static double _steppedReal;
    static DateTime _steppedWall;
    static bool _stepped;

    /// <summary>Length of a fixed step in seconds.</summary>
    public const float FixedStep = 0.02f;
    const float LongestFrame = 1 / 3f;

    /// <summary>Frames since the start.</summary>
    public static int Frame { get; private set; }

    /// <summary>Duration of this frame in game seconds, which the time scale affects.</summary>
    public static float Delta { get; private set; }
    public static float UnscaledDelta { get; private set; }
    public static float SmoothDelta { get; private set; }

    /// <summary>Game seconds since the start. A float would become less precise than a frame after some days.</summary>
    public static double Time { get; private set; }

    public static float Scale { get; set; } = 1;

    /// <summary>Real seconds since the start. Never runs backwards, and goes on within a frame.</summary>
    public static double Real => _stepped ? _steppedReal : Watch.Elapsed.TotalSeconds;

#pragma warning disable RS0030 // The only place that reads the system clock.
    static DateTime MachineTime => DateTime.UtcNow;
#pragma warning restore RS0030

    /// <summary>The wall clock in UTC.</summary>
    public static DateTime UtcNow => _stepped ? _steppedWall : MachineTime;

    internal static void Advance(float seconds)
    {
        Frame++;
        UnscaledDelta = seconds;
        Delta = Math.Min(seconds, LongestFrame) * Scale;
        SmoothDelta = Frame == 1 ? Delta : SmoothDelta + (Delta - SmoothDelta) * 0.2f;
        Time += Delta;
        if (!_stepped)
            return;
        _steppedReal += seconds;
        _steppedWall = _steppedWall.AddSeconds(seconds);
    }

    internal static void Reset(bool stepped)
    {
        Frame = 0;
        Delta = UnscaledDelta = SmoothDelta = 0;
        Time = 0;
        Scale = 1;
        _stepped = stepped;
        _steppedReal = 0;
        _steppedWall = MachineTime;
    }

    /// <summary>Sets stepped time as if the program had been running for the given time.</summary>
    public static void SetRunning(TimeSpan time) => Time = _steppedReal = time.TotalSeconds;

    /// <summary>Sets the wall clock of stepped time.</summary>
    public static void SetUtcNow(DateTime now) => _steppedWall = now;
}
