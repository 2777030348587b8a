namespace Vandor.Engine;

/// <summary>An asset load to wait for.</summary>
public sealed class AssetLoad<T> : Wait where T : class
{
    public T? Asset { get; internal set; }
    public float Progress { get; internal set; }
    public bool Ended { get; internal set; }
    protected internal override bool Done => Ended;
}

/// <summary>What a scene is made from.</summary>
public interface ISceneTemplate
{
    /// <summary>Makes the objects as roots of the scene, which is the active one meanwhile.</summary>
    void Fill(Scene scene);
}

/// <summary>Built-in assets by path without extension, and assets of bundles by bundle, name and type. Missing gives null;
/// the same request gives the same object.</summary>
/// <remarks>Kinds: SceneObject (template), Texture, Atlas, AudioClip, Material, Mesh, AnimationSet, NavMesh, string, byte[].</remarks>
public static partial class Resources
{
    public static T? Load<T>(string path) where T : class => null;

    public static T? Load<T>(string bundle, string name) where T : class => null;

    /// <summary>Reads and unpacks on another thread; the asset is handed over at the start of a frame.</summary>
    public static AssetLoad<T> LoadLater<T>(string bundle, string name) where T : class => new() { Ended = true };

    /// <summary>Opens a bundle ahead, off the main thread.</summary>
    public static AssetLoad<Bundle> OpenLater(string bundle) => new() { Ended = true };
    public static Bundle? Open(string bundle) => null;
    public static bool IsOpen(string bundle) => false;
    /// <summary>Closes a bundle; what was taken from it stays.</summary>
    public static void Close(string bundle) { }
    /// <summary>Forgets assets that nothing refers to any more.</summary>
    public static Wait DropUnreferenced() => Wait.Until(() => true);

    internal static void PrepareScene(SceneLoad load) { }
    internal static bool SceneReady(SceneLoad load) => true;
    internal static ISceneTemplate? SceneTemplate(string name) => null;
    internal static T? FindInTemplates<T>() where T : Component => null;
    internal static void FindInTemplates<T>(List<T> found) where T : Component { }
}

/// <summary>A packed set of assets, read-only.</summary>
public sealed class Bundle
{
    public string Name { get; init; } = "";
    public IEnumerable<string> Names => [];
}
