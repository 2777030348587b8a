/*
 * Keeps loaded scene objects in dictionaries, so that they can be used again by name.
 * ObjectDatabase loads a missing object itself through Resources; GameObjectDatabase only knows
 * what AddGameObject stored before, and copies those templates for its callers. Each has one
 * shared instance, which is dropped when Statics runs ResetStatics on a restart of the engine, so
 * callers read instance anew instead of keeping it past that.
 */
namespace Vandor.Client;

/// <summary>Cache of built-in objects. Missing ones aren't cached, so they are searched again the next time.</summary>
public sealed class ObjectDatabase
{
    static ObjectDatabase mInstance;

    static void ResetStatics() => mInstance = null;

    public static ObjectDatabase instance => mInstance ??= new();

    readonly Dictionary<string, SceneObject> mObjects = [];

    public SceneObject GetGameObject(string name)
    {
        // An entry that compares equal to null is loaded again and replaced.
        if (mObjects.TryGetValue(name, out var known) && known != null)
            return known;
        var loaded = Resources.Load<SceneObject>(name);
        if (loaded != null)
            mObjects[name] = loaded;
        return loaded;
    }

    public void Clear() => mObjects.Clear();
}

/// <summary>Cache of entity templates by path. Templates that a new zone doesn't need are removed, so that they don't fill the
/// memory.</summary>
public sealed class GameObjectDatabase
{
    static GameObjectDatabase mInstance = new();

    static void ResetStatics() => mInstance = new();

    public static GameObjectDatabase instance => mInstance;

    readonly Dictionary<string, SceneObject> mTemplates = [];

    /// <summary>
    /// The first template for a path stays; a later one with the same path is ignored, as is null.
    /// </summary>
    public void AddGameObject(string path, SceneObject template)
    {
        if (template != null)
            mTemplates.TryAdd(path, template);
    }

    public SceneObject GetGameObject(string assetName) => mTemplates.GetValueOrDefault(assetName);

    public SceneObject InstantiateGameObject(string name)
    {
        var template = string.IsNullOrEmpty(name) ? null : GetGameObject(name);
        return template == null ? Missing("", string.IsNullOrEmpty(name) ? "null" : name) : Engine.Objects.Copy(template);
    }

    /// <summary>
    /// The name must not be null, because the dictionary throws on a null key; only the overload
    /// with just a name checks for it.
    /// </summary>
    public SceneObject InstantiateGameObject(string name, Vector3 position, Quaternion rotation)
    {
        var template = GetGameObject(name);
        return template == null ? Missing("2 ", name) : Engine.Objects.Copy(template, position, rotation);
    }

    public SceneObject InstantiateGameObject(string name, Transform parent)
    {
        var template = GetGameObject(name);
        return template == null ? Missing("3 ", name) : GameObjectUtils.InstantiateGameObject(template, parent);
    }

    /// <summary>
    /// The form shows in the log which overload failed: 2 is the one with a position, 3 the one
    /// with a parent.
    /// </summary>
    static SceneObject Missing(string form, string name)
    {
        Log.Warning($"GameObjectDatabase :: InstantiateGameObject {form}- Load Failed [{name}]");
        return null;
    }

    /// <summary>Removes the monsters and NPCs that the zone doesn't contain.</summary>
    public void ZoneDatabaseDelete(IEnumerable<int> placedEntities)
    {
        var used = placedEntities.Select(id => GExcelTableMgr.EntityTable.TryGetData(id)?.Prefab).ToHashSet();
        // Only paths with one of these two folder names can go; other templates stay. The keys are
        // copied first, so the loop doesn't run over the collection it changes.
        foreach (var path in mTemplates.Keys.ToArray())
            if (!used.Contains(path) && (path.Contains("Prefabs/Entity/Mob") || path.Contains("Prefabs/Entity/NPC")))
                mTemplates.Remove(path);
    }

    public void Clear() => mTemplates.Clear();
}
