using Vandor.Base;

namespace Vandor.Engine;

/// <summary>A loaded scene: a name and its root objects.</summary>
public sealed class Scene
{
    internal Scene(string name, int index) => (Name, Index) = (name, index);

    public string Name { get; }

    /// <summary>Place in the build order, -1 for levels from bundles.</summary>
    public int Index { get; }
    internal List<Transform> Roots { get; } = [];
}

/// <summary>A scene load to wait for; it never finishes inside the call that began it.</summary>
public sealed class SceneLoad : Wait
{
    internal SceneLoad(string name, bool alone)
    {
        Name = name;
        Alone = alone;
    }

    public string Name { get; }
    internal bool Alone { get; }

    /// <summary>What it was to join.</summary>
    internal Scene Into { get; } = Scenes.Active;
    internal Task? Reading;

    /// <summary>0 to 1.</summary>
    public float Progress { get; internal set; }
    public Scene? Scene { get; internal set; }

    /// <summary>False when there is no such scene; a load always ends.</summary>
    public bool Succeeded => Scene is not null;
    public bool Ended { get; internal set; }
    protected internal override bool Done => Ended;
}

/// <summary>Scenes by name, by next build index or from a bundle; alone or added to what is there.</summary>
public static class Scenes
{
    static readonly List<Scene> LoadedScenes = [];
    static readonly List<SceneLoad> Loads = [];

    /// <summary>Holds what survives scene changes.</summary>
    internal static Scene Lasting { get; private set; } = new("Lasting", -1);

    /// <summary>New root objects join it.</summary>
    public static Scene Active { get; private set; } = new("", -1);

    /// <summary>After the objects of a scene were created and switched on, before any is started.</summary>
    public static event Action<Scene>? SceneLoaded;

    /// <summary>The built-in scenes in their order, set by the game at start.</summary>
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
                Log.Error($"scene {load.Name}", error);
            }
            load.Progress = 1;
            load.Ended = true;
        }
    }

    static void Finish(SceneLoad load)
    {
        // A scene that was left meanwhile needs no more.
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

    /// <summary>Lets a finished tree from outside join the active scene; its hooks run now.</summary>
    internal static void Enter(SceneObject root)
    {
        Active.Roots.Add(root.Transform);
        root.SetScene(Active);
        Lifecycle.Refresh(root);
    }
}
