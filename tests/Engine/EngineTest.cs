using Vandor.Engine.UI;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vandor.Engine.Tests;

/// <summary>Base class for tests of the engine without loaded content. Only <see cref="Steps"/> moves the clock.</summary>
public abstract class EngineTest : IDisposable
{
    protected readonly SilentPlatform Platform = new();
    protected readonly Vandor.Base.LogCapture Lines = Vandor.Base.Log.Capture();

    protected EngineTest()
    {
        Runtime.Start(Platform, stepped: true);
        Runtime.Stepped = Rest;
        ComponentTypes.Add(typeof(EngineTest).Assembly);
        Fonts.Regular = Fonts.Bold = Face;
    }

    static readonly Font Face = new(File.ReadAllBytes(Sources.FindUp("content/fonts/Pretendard-Medium.ttf")));

    /// <summary>Waits until all background work is done, so that the result doesn't depend on the speed of the machine.</summary>
    protected static void Rest() => Assert.True(Vandor.Base.Background.Finish(TimeSpan.FromMinutes(1)));

    protected static void Steps(int count = 1, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            Runtime.Step(seconds);
    }

    /// <summary>The least number of bytes allocated in three runs of so many frames. A garbage collection raises only one of them, a leak
    /// all three.</summary>
    protected static long AllocatedInSteps(int count)
    {
        var least = long.MaxValue;
        for (var i = 0; i < 3; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Steps(count);
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }

    public void Dispose()
    {
        Lines.Dispose();
        GC.SuppressFinalize(this);
    }
}
