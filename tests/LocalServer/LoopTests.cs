/*
 * Runs callbacks on a stepped ServerLoop, some of which throw, and checks the order in which the
 * others still run and the lines that the failures leave in the log.
 */
using Vandor.Base;
using Vandor.LocalServer.Wire;

namespace Vandor.LocalServer.Tests;

public class LoopTests
{
    [Fact]
    public void AFailingCallbackIsLoggedAndStopsNoOther()
    {
        using var lines = Log.Capture();
        using var loop = new ServerLoop("test", stepped: true);
        var done = new List<string>();
        void Fail() => throw new InvalidOperationException("this one");
        loop.Every(1, Fail);
        loop.Every(1, () => done.Add("timer"));
        loop.Post(() =>
        {
            loop.AtEnd(Fail);
            loop.AtEnd(() => done.Add("end"));
            throw new InvalidOperationException("that one");
        });
        loop.Advance(3);
        Assert.Equal(["end", "timer", "timer", "timer"], done);
        // Other tests write to the log at the same time.
        var mine = lines.Errors.Where(line => line.Contains(nameof(AFailingCallbackIsLoggedAndStopsNoOther))).ToList();
        // One line comes from the posted callback, which leaves two for Fail, registered once as a
        // timer and once for the end.
        Assert.Equal((3, 1), (mine.Count, mine.Count(line => line.Contains("that one"))));
    }
}
