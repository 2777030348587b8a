using Vandor.Base;

namespace Vandor.Engine;

/// <summary>A loaded scene: a name and its root objects.</summary>
public sealed class Scene
{
    internal Scene(string name, int index) => (Name, Index) = (name, index);

    public string Name { get; }

    /// <summary>Position in the build order, or -1 for levels from bundles.</summary>
    public int Index { get; }
    internal List<Transform> Roots { get; } = [];
}

/// <summary>A scene being loaded, which routines can wait for. It never finishes within the call that started it.</summary>
public sealed class SceneLoad : Wait
{
    internal SceneLoad(string name, bool alone)
    {
        Name = name;
        Alone = alone;
    }

    public string Name { get; }
    internal bool Alone { get; }

    /// <summary>The active scene when the load began; an added scene is dropped if this one has been left since.</summary>
    internal Scene Into { get; } = Scenes.Active;
    internal Task? Reading;

    /// <summary>Progress of the load from 0 to 1.</summary>
    public float Progress { get; internal set; }
    public Scene? Scene { get; internal set; }

    /// <summary>Whether the scene was found. A load always ends, even if it fails.</summary>
    public bool Succeeded => Scene is not null;
    public bool Ended { get; internal set; }
    protected internal override bool Done => Ended;
}

/// <summary>Loads scenes by name, by the next build index or from a bundle, either in place of the loaded ones or in addition to
/// them.</summary>
public static class Scenes
{
    static readonly List<Scene> LoadedScenes = [];
    static readonly List<SceneLoad> Loads = [];

    /// <summary>Scene that holds the objects that survive scene changes.</summary>
    internal static Scene Lasting { get; private set; } = new("Lasting", -1);

    /// <summary>The scene that new root objects are added to.</summary>
    public static Scene Active { get; private set; } = new("", -1);

    /// <summary>Raised after the objects of a scene were created and activated, but before any of them is started.</summary>
    public static event Action<Scene>? SceneLoaded;

    /// <summary>Names of the built-in scenes in build order; set by the game at startup.</summary>
    public static IReadOnlyList<string> BuildOrder { get; set; } = [];

    internal static void Reset()
    {
        LoadedScenes.Clear();
        Loads.Clear();
        Lasting = new Scene("Lasting", -1);
        Active = new Scene("Empty", -1);
        LoadedScenes.Add(Active);
        SceneLoaded = null;
    }

    public static SceneLoad Load(string name) => Begin(name, alone: true);

    public static SceneLoad Add(string name) => Begin(name, alone: false);

    static SceneLoad Begin(string name, bool alone)
    {
        var load = new SceneLoad(name, alone);
        Loads.Add(load);
        Resources.PrepareScene(load);
        return load;
    }

    public static bool SetActive(Scene scene)
    {
        if (!LoadedScenes.Contains(scene))
            return false;
        Active = scene;
        return true;
    }

    public static Scene? Get(string name) => LoadedScenes.Find(scene => scene.Name == name);

    internal static void FinishLoads()
    {
        for (var i = 0; i < Loads.Count; i++)
        {
            var load = Loads[i];
            if (!Resources.SceneReady(load))
                continue;
            Loads.RemoveAt(i--);
            try
            {
                Finish(load);
            }
            catch (Exception error)
            {
                Log.Error($"Error while loading the scene {load.Name}", error);
            }
            load.Progress = 1;
            load.Ended = true;
        }
    }

    static void Finish(SceneLoad load)
    {
        // The scene that this one was to be added to has been left meanwhile.
        if (!load.Alone && !LoadedScenes.Contains(load.Into))
            return;
        var template = Resources.SceneTemplate(load.Name);
        if (template is null)
        {
            Log.Error($"There is no scene named '{load.Name}'.");
            return;
        }
        var scene = new Scene(load.Name, BuildOrder.IndexOf(load.Name));
        if (load.Alone)
        {
            foreach (var old in LoadedScenes.ToArray())
                Unload(old);
            LoadedScenes.Clear();
        }
        LoadedScenes.Add(scene);
        var former = Active;
        Active = scene;
        foreach (var root in template.Transform.Children)
            Copying.Copy(root.Owner, null, null, null, root.Owner.Name);
        if (!load.Alone)
            Active = former;
        load.Scene = scene;
        SceneLoaded?.Invoke(scene);
    }

    static int IndexOf(this IReadOnlyList<string> names, string name)
    {
        for (var i = 0; i < names.Count; i++)
            if (names[i] == name)
                return i;
        return -1;
    }

    static void Unload(Scene scene)
    {
        while (scene.Roots.Count > 0)
            Lifecycle.DestroyNow(scene.Roots[^1].Owner);
    }

    internal static void DestroyAll()
    {
        foreach (var scene in LoadedScenes)
            Unload(scene);
        Unload(Lasting);
    }

    /// <summary>Adds a finished tree from outside any scene to the active scene. Its hooks run within this call.</summary>
    internal static void Enter(SceneObject root)
    {
        Active.Roots.Add(root.Transform);
        root.SetScene(Active);
        Lifecycle.Refresh(root);
    }
}
