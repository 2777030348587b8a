using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Text;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>An asset being loaded, which routines can wait for.</summary>
public sealed class AssetLoad<T> : Wait
    where T : class
{
    internal Task<T?>? Task;
    public T? Asset => Task is { IsCompletedSuccessfully: true } task ? task.Result : null;
    public float Progress => Ended ? 1 : 0;
    public bool Ended => Task is null || Task.IsCompleted;
    protected internal override bool Done => Ended;
}

/// <summary>Describes how assets of one type are read from a bundle.</summary>
public sealed record AssetKind(string Name, Type Type, Func<byte[], string, object> Read);

/// <summary>Loader and cache of assets: built-in ones by path without extension, others by bundle and name. A missing asset gives null; the
/// same request gives the same object. Safe on any thread.</summary>
public static partial class Resources
{
    const string BuiltInBundle = "resources";

    static readonly ConcurrentDictionary<Type, AssetKind> Kinds = new();
    static readonly ConcurrentDictionary<string, Bundle?> Bundles = new();
    static readonly ConcurrentDictionary<(string Bundle, string Name, Type Type), Lazy<object?>> Loaded = new();
    static readonly ConcurrentDictionary<(string Bundle, string Name, Type Type), WeakReference> Left = new();

    /// <summary>The content shipped beside the program.</summary>
    public static string ContentFolder { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Folder of downloaded bundles, which take precedence over the shipped ones.</summary>
    public static string DownloadFolder => Path.Combine(Device.DataFolder, "AssetBundles");

    static Resources()
    {
        AddKind("template", (bytes, source) => Layouts.Parse(Encoding.UTF8.GetString(bytes), source));
        AddKind("text", static (bytes, _) => Encoding.UTF8.GetString(bytes));
        AddKind("bytes", static (bytes, _) => bytes);
        AddKind("bytes", static (bytes, _) => new RawData(bytes));
        AddKind("texture", AssetFiles.ReadTexture);
        AddKind("atlas", AssetFiles.ReadAtlas);
        AddKind("mesh", AssetFiles.ReadMesh);
        AddKind("material", static (bytes, source) => AssetFiles.ReadMaterial(Encoding.UTF8.GetString(bytes), source));
        AddKind("audio", AssetFiles.ReadAudio);
        AddKind("animation", AnimationFiles.ReadSet);
        AddKind("navmesh", static (bytes, _) => NavMesh.Read(bytes));
        Runtime.OnStart(Reset);
    }

    /// <summary>Registers an asset type of the game. The type calls this in its static constructor.</summary>
    public static void AddKind<T>(string name, Func<byte[], string, T> read)
        where T : class => Kinds[typeof(T)] = new AssetKind(name, typeof(T), read);

    static void Reset()
    {
        Loaded.Clear();
        Left.Clear();
        foreach (var bundle in Bundles.Values)
            bundle?.Dispose();
        Bundles.Clear();
    }

    /// <summary>Returns the variant to use of a bundle that exists only as "name.variant" files, one for each language.</summary>
    public static Func<string, string>? VariantOf { get; set; }

    /// <summary>Joins a name from outside the program to a folder. Returns null if the name is absolute or leads out of the
    /// folder.</summary>
    public static string? SafePath(string folder, string name)
    {
        if (string.IsNullOrWhiteSpace(name) || Path.IsPathRooted(name) || name.AsSpan().IndexOfAny('\0', ':') >= 0)
            return null;
        foreach (var part in name.Split('/', '\\'))
            if (part is ".." or "." or "")
                return null;
        return Path.Combine(folder, name);
    }

    public static Bundle? Open(string bundle) =>
        Bundles.GetOrAdd(
            bundle.ToLowerInvariant(),
            static name =>
            {
                foreach (var folder in new[] { DownloadFolder, Path.Combine(ContentFolder, "bundles") })
                {
                    var path = SafePath(folder, name);
                    if (path is null)
                    {
                        Log.Error($"'{name}' isn't a valid bundle name.");
                        return null;
                    }
                    if (!File.Exists(path) && VariantOf is not null)
                        path += "." + VariantOf(name);
                    if (!File.Exists(path))
                        continue;
                    try
                    {
                        return Bundle.Open(path);
                    }
                    catch (Exception error) when (error is InvalidDataException or IOException or UnauthorizedAccessException)
                    {
                        Log.Error($"The bundle {path} can't be read: {error.Message}");
                    }
                }
                return null;
            }
        );

    public static bool IsOpen(string bundle) => Bundles.TryGetValue(bundle.ToLowerInvariant(), out var found) && found is not null;

    /// <summary>Closes the bundle of a file that is about to be replaced. Its assets are then read again from the new file, and so are all
    /// templates, since any of them may refer to the bundle.</summary>
    public static void Renew(string file)
    {
        var bundle = file.Split('.')[0].ToLowerInvariant();
        Close(bundle);
        foreach (var key in Left.Keys)
            if (key.Bundle == bundle)
                Left.TryRemove(key, out _);
        ForgetTemplates();
    }

    /// <summary>Call when the language has changed: other variants of bundles and other texts in templates are needed from now
    /// on.</summary>
    public static void RenewForms()
    {
        foreach (var bundle in Bundles.Values)
            if (bundle is not null && bundle.Name.Contains('.'))
                Renew(bundle.Name);
        ForgetTemplates();
    }

    /// <summary>Closes a bundle. Assets already loaded from it stay valid.</summary>
    public static void Close(string bundle)
    {
        bundle = bundle.ToLowerInvariant();
        foreach (var (key, asset) in Loaded)
            if (key.Bundle == bundle && Loaded.TryRemove(key, out _) && asset.IsValueCreated && asset.Value is { } value)
                Left[key] = new WeakReference(value);
        if (Bundles.TryRemove(bundle, out var open))
            open?.Dispose();
    }

    static void ForgetTemplates()
    {
        foreach (var key in Loaded.Keys)
            if (key.Type == typeof(SceneObject))
                Loaded.TryRemove(key, out _);
        foreach (var key in Left.Keys)
            if (key.Type == typeof(SceneObject))
                Left.TryRemove(key, out _);
    }

    /// <summary>Drops cached assets of closed bundles that nothing refers to any more, and textures of open bundles as well: they take the
    /// most memory, and many are shown only once. The platform frees its copies of them soon after.</summary>
    public static Wait DropUnreferenced()
    {
        foreach (var (key, asset) in Loaded)
            if (key.Type == typeof(Texture) && asset is { IsValueCreated: true, Value: { } picture })
            {
                Left[key] = new WeakReference(picture);
                Loaded.TryRemove(key, out _);
            }
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        foreach (var (key, asset) in Left)
            if (!asset.IsAlive)
                Left.TryRemove(key, out _);
        return Wait.Until(static () => true);
    }

    public static T? Load<T>(string path)
        where T : class => Load<T>(BuiltInBundle, path);

    public static T? Load<T>(string bundle, string name)
        where T : class => (T?)Load(bundle, name, typeof(T));

    static object? Load(string bundle, string name, Type type)
    {
        var key = (bundle.ToLowerInvariant(), name.ToLowerInvariant(), type);
        if (Left.TryRemove(key, out var left) && left.Target is { } alive)
            Loaded.TryAdd(key, new Lazy<object?>(alive));
        return Loaded.GetOrAdd(key, static key => new Lazy<object?>(() => Read(key.Bundle, key.Name, key.Type))).Value;
    }

    static object? Read(string bundle, string name, Type type)
    {
        if (!Kinds.ContainsKey(type))
            RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        if (!Kinds.TryGetValue(type, out var kind))
            throw new ArgumentException($"{type.Name} isn't an asset type");
        try
        {
            return BytesOf(bundle, kind.Name, name) is { } bytes ? kind.Read(bytes, $"{bundle}|{name}") : null;
        }
        catch (Exception error)
            when (error is InvalidDataException or IOException or FormatException or ArgumentException or IndexOutOfRangeException)
        {
            Log.Error($"{bundle}|{name} can't be read: {error.Message}");
            return null;
        }
    }

    // Another thread may close the bundle during the read because a newer file has arrived. Then the newer one is opened and read.
    static byte[]? BytesOf(string bundle, string kind, string name)
    {
        var open = Open(bundle);
        try
        {
            return open?.Read(kind, name);
        }
        catch (ObjectDisposedException) when (Open(bundle) != open)
        {
            return BytesOf(bundle, kind, name);
        }
    }

    public static bool Has<T>(string bundle, string name)
        where T : class => Open(bundle)?.Contains(Kinds[typeof(T)].Name, name) ?? false;

    /// <summary>Loads an asset on another thread. Wait for the result in a routine, or read its asset later.</summary>
    public static AssetLoad<T> LoadLater<T>(string bundle, string name)
        where T : class => new() { Task = Background.Run(() => Load<T>(bundle, name)) };

    /// <summary>Loads the asset of a text reference: "bundle|name", or the path of a built-in one.</summary>
    public static object? LoadReference(string reference, Type type)
    {
        var bar = reference.IndexOf('|');
        var (bundle, name) = bar < 0 ? (BuiltInBundle, reference) : (reference[..bar], reference[(bar + 1)..]);
        return Load(bundle, name, type);
    }

    // A scene is a template: either a built-in one, or one in a bundle of the same name.
    static string BundleOfScene(string name) => Open(BuiltInBundle)?.Contains("template", "Scenes/" + name) == true ? BuiltInBundle : name;

    internal static void PrepareScene(SceneLoad load) => load.Reading = Background.Run(() => SceneTemplate(load.Name));

    internal static bool SceneReady(SceneLoad load) => load.Reading!.IsCompleted;

    internal static SceneObject? SceneTemplate(string name)
    {
        var bundle = BundleOfScene(name);
        return Load<SceneObject>(bundle, bundle == BuiltInBundle ? "Scenes/" + name : name);
    }

    internal static IEnumerable<SceneObject> LoadedTemplates =>
        Loaded
            .Values.Where(asset => asset.IsValueCreated)
            .Select(asset => asset.Value)
            .OfType<SceneObject>()
            .Where(template => !template.Destroyed);

    internal static T? FindInTemplates<T>()
        where T : Component
    {
        foreach (var template in LoadedTemplates)
            if (template.GetInChildren<T>(inactive: true) is { } found)
                return found;
        return null;
    }

    internal static void FindInTemplates<T>(List<T> found)
        where T : Component
    {
        foreach (var template in LoadedTemplates)
            template.GetAllInChildren(found, inactive: true);
    }

    /// <summary>Puts an asset into the cache in place of the file's, for tests and for templates built by code.</summary>
    public static void Provide<T>(string bundle, string name, T asset)
        where T : class => Loaded[(bundle.ToLowerInvariant(), name.ToLowerInvariant(), typeof(T))] = new Lazy<object?>(asset);
}
