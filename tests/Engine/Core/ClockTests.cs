namespace Vandor.Engine.Tests;

public class ClockTests
{
    [Fact]
    public void AFrameLastsAsLongAsTheClockSays()
    {
        Runtime.Start(new SilentPlatform());
        Runtime.StepByClock();
        var (time, watch) = (Clock.Time, System.Diagnostics.Stopwatch.StartNew());
        for (var frame = 0; frame < 5; frame++) { Thread.Sleep(30 + frame * 10); Runtime.StepByClock(); }
        Assert.InRange(Clock.Time - time, watch.Elapsed.TotalSeconds * 0.5, watch.Elapsed.TotalSeconds * 1.1);
        Runtime.End();
    }
}
