namespace Vandor.Client.Tests;

/// <summary>Base class for tests of the client without loaded content. All statics are reset before each test, and only <see cref="Steps"/>
/// moves the clock.</summary>
public abstract class ClientTest : IDisposable
{
    protected readonly SilentPlatform Platform = new();
    protected readonly LogCapture Lines = Log.Capture();
    readonly DirectoryInfo _data = Directory.CreateTempSubdirectory("vandor-test");

    protected ClientTest()
    {
        Runtime.Start(Platform, stepped: true);
        Dice.Seed(1);
        Runtime.Stepped = Rest;
        ComponentTypes.Add(typeof(GUtilCore).Assembly);
        Fonts.Regular = Fonts.Bold = Face;
        Resources.ContentFolder = Sources.FindUp("out/content");
        Device.DataFolder = _data.FullName;
        GLog.UseLog = true;
    }

    static readonly Font Face = new(File.ReadAllBytes(Sources.FindUp("content/fonts/Pretendard-Medium.ttf")));

    /// <summary>Waits until all background work is done, so that the result doesn't depend on the speed of the machine.</summary>
    protected static void Rest() => Assert.True(Background.Finish(TimeSpan.FromMinutes(1)));

    protected static void Steps(int count = 1, float seconds = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            Runtime.Step(seconds);
    }

    /// <summary>Creates a tree of nodes from paths such as "frame/title". Parts that paths have in common are created only once.</summary>
    protected static SceneObject Tree(string root, params string[] paths)
    {
        var made = new SceneObject(root);
        foreach (var path in paths)
        {
            var parent = made;
            foreach (var name in path.Split('/'))
            {
                var child = parent.Find(name);
                parent = child != null ? child : new SceneObject(name, parent.Transform);
            }
        }
        return made;
    }

    public virtual void Dispose()
    {
        Lines.Dispose();
        _data.Delete(recursive: true);
        GC.SuppressFinalize(this);
    }
}
