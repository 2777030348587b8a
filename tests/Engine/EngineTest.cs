using Vandor.Engine.UI;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vandor.Engine.Tests;

/// <summary>An engine with nothing loaded and a clock that only <see cref="Steps"/> moves.</summary>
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

    static readonly Font Face = new(File.ReadAllBytes(FindUp("content/fonts/Pretendard-Medium.ttf")));

    protected static string FindUp(string path)
    {
        for (var folder = AppContext.BaseDirectory; folder is not null; folder = Path.GetDirectoryName(folder))
            if (File.Exists(Path.Combine(folder, path)))
                return Path.Combine(folder, path);
        throw new FileNotFoundException(path);
    }

    /// <summary>Waits until all that runs beside the game is done, so that nothing depends on how fast a machine is.</summary>
    protected static void Rest() => Assert.True(Vandor.Base.Background.Finish(TimeSpan.FromMinutes(1)));

    protected static void Steps(int count = 1, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            Runtime.Step(seconds);
    }

    /// <summary>What every run of some frames allocates. A collection that happens to run meanwhile counts once, a leaking frame each time.</summary>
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
