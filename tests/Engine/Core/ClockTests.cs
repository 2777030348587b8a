using System.Diagnostics;

namespace Vandor.Engine.Tests;

public class ClockTests
{
    [Fact]
    public void AFrameLastsAsLongAsTheClockSays()
    {
        var watch = Stopwatch.StartNew();
        Runtime.Start(new SilentPlatform());
        for (var frame = 0; frame < 6; frame++)
        {
            Runtime.StepByClock();
            Thread.Sleep(50);
        }
        Runtime.StepByClock();
        // A frame that takes no time still counts a little, hence the tolerance.
        Assert.InRange(Clock.Time, 0.29f, watch.Elapsed.TotalSeconds + 0.001);
        Runtime.End();
    }
}
