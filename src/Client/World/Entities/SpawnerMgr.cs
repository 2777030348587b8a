/*
 * Keeps hidden copies of scene objects under a key, so that showing a character, effect or widget
 * can reuse one. Register makes an ObjectCache with its own copy of the template and fills it;
 * Spawn and GetGameObject ask that cache for a free copy, mark it as handed out and switch it on,
 * and DeSpawn hides it again. The shared record is mActivateCachedObject: an object without an
 * entry there is destroyed on return. The component must exist before a pool is registered,
 * because ObjectCache reports its copies to SpawnerMgr.instance. On a zone change SpawnZoneInit
 * shrinks or removes the pools.
 */
namespace Vandor.Client;

/// <summary>Manager of the object pools: hands out copies of templates by name and takes them back for reuse.</summary>
public sealed class SpawnerMgr : Component
{
    readonly Dictionary<string, ObjectCache> _caches = [];
    /// <summary>
    /// True while a pooled copy is handed out, false while it is parked. The presence of the key
    /// alone tells DeSpawn to park the object instead of destroying it.
    /// </summary>
    readonly Dictionary<SceneObject, bool> mActivateCachedObject = [];
    readonly Dictionary<SceneObject, ObjectCache> mReferenceCachedObject = [];
    readonly List<SceneObject> tempActivatedUI_WhileLoadScene = [];
    Transform mTransSource;
    bool bIsInitSpawn;

    static bool mIsQuit;
    public static SpawnerMgr instance { get; private set; }

    static void ResetStatics() => (instance, mIsQuit) = (null, false);

    protected override void OnCreated()
    {
        if (instance != null)
        {
            GLog.Log("* SpawnerMgr 삭제 : 중복생성 되어 있슴");
            GUtilCore.SafeDestroy(Owner);
            return;
        }
        instance = this;
        mTransSource = new SceneObject("Source", Transform).Transform;
        mTransSource.Owner.SetActive(false);
    }

    protected override void OnEnabled() => mIsQuit = false;

    protected override void OnQuit() => mIsQuit = true;

    protected override void OnDestroyed()
    {
        // A duplicate that OnCreated rejected ends here and must not reset the instance that is in
        // use. Clear runs before the reset below, because Drop reaches the records through
        // instance.
        if (instance != this && instance != null)
            return;
        Clear();
        instance = null;
    }

    // Effects are spawned very often under the same few names, so their keys are built once.
    readonly Dictionary<(string Bundle, string Asset), string> _keys = [];

    string KeyOf(string bundleName, string assetName)
    {
        if (!_keys.TryGetValue((bundleName, assetName), out var key))
            _keys.Add((bundleName, assetName), key = $"{bundleName ?? ""}_{GUtilCore.AssetPathNameOnly(assetName)}");
        return key;
    }

    // ---- Pools

    public bool Register(
        string entityID,
        SceneObject template,
        int cacheSize,
        ObjectCache.eSpawnType spawnType,
        ObjectCache.Type type = ObjectCache.Type.Recycle,
        SceneObject root = null,
        bool bCache = false
    )
    {
        if (template == null)
            return false;
        // A second registration under the same ID keeps the first pool; its template, size and
        // types are ignored. The result is true all the same, so it means that the pool exists,
        // not that it was made now.
        if (_caches.ContainsKey(entityID))
            return true;
        // The parent is inactive, so the components of the copied template never start.
        var own = Engine.Objects.Copy(template, mTransSource);
        own.Name = template.Name;
        own.SetActive(false);
        var cache = new ObjectCache(own, root, cacheSize, spawnType, type, bCache);
        _caches.Add(entityID, cache);
        cache.Generate();
        return true;
    }

    public bool IsSpawn(string templateName) => !string.IsNullOrEmpty(templateName) && _caches.ContainsKey(templateName);

    /// <summary>
    /// Gives null for an empty or unregistered name. The lookup uses the reduced name, so the pool
    /// must be registered under what AssetPathNameOnly returns.
    /// </summary>
    public SceneObject Spawn(string templateName, Vector3 pos)
    {
        if (string.IsNullOrEmpty(templateName) || !_caches.TryGetValue(GUtilCore.AssetPathNameOnly(templateName), out var cache))
            return null;
        var found = cache.GetNextObject();
        // The pool is full: create a copy that is destroyed after use.
        if (found == null)
            found = cache.CreateObject(false);
        else
            mActivateCachedObject[found] = true;
        found.Transform.LocalPosition = pos;
        found.SetActive(true);
        return found;
    }

    /// <summary>Hands out an effect from a bundle. Its pool is created on first use and grows as needed.</summary>
    public SceneObject GetGameObject(string bundleName, string assetName)
    {
        if (string.IsNullOrEmpty(assetName))
            return null;
        var key = KeyOf(bundleName, assetName);
        if (!_caches.TryGetValue(key, out var cache))
        {
            var template = Resources.Load<SceneObject>(bundleName, GUtilCore.AssetPathNameOnly(assetName));
            if (template == null)
            {
                GLog.Log("[SpawnerMgr] Spawner Object Is Null!!!");
                return null;
            }
            // An effect whose VFXCore turns pooling off gets no cache, so each request comes back
            // here and makes a new copy. A template without VFXCore is pooled.
            if (template.Get<VFXCore>().Is(out var core) && !core.usePool)
                return Loose(template);
            // The pool starts with one copy. With FixedLimit and bCache it doesn't take an effect
            // back from its user: if that copy is busy, the next request raises the size to 2 and
            // gets a second.
            Register(
                key,
                template,
                1,
                ObjectCache.eSpawnType.Effect,
                ObjectCache.Type.FixedLimit,
                BattleInfoMgr.instance.EtcRoot,
                bCache: true
            );
            cache = _caches[key];
        }
        var found = cache.GetNextObject();
        if (found == null)
        {
            GLog.Log("[SpawnerMgr] Spawner Object Is Null!!!");
            return null;
        }
        found.SetActive(true);
        mActivateCachedObject[found] = true;
        return found;
    }

    static SceneObject Loose(SceneObject template)
    {
        var copy = GUtilCore.NewPrefabGameObj(template, BattleInfoMgr.instance.EtcRoot);
        copy.Get<VFXCore>().usePool = false;
        copy.SetActive(true);
        return copy;
    }

    /// <summary>
    /// Also destroys copies that are still in use, since ObjectCache.Clear drops the whole list.
    /// The next GetGameObject for this pair loads the template and builds the pool anew.
    /// </summary>
    public void RemoveGameObject(string bundleName, string assetName)
    {
        if (_caches.Remove(KeyOf(bundleName, assetName), out var cache))
            cache.Clear();
    }

    internal bool IsHandedOut(SceneObject obj) => mActivateCachedObject.GetValueOrDefault(obj);

    // ---- Returning copies

    public static void DeSpawn(SceneObject obj, bool reAttachRoot = false)
    {
        // An object that is being destroyed with its parent can't be reused.
        if (obj == null || obj.IsLeaving || instance == null)
            return;
        // Single-use copies and objects from elsewhere have no entry and are destroyed; while the
        // client quits, pooled ones are too.
        if (mIsQuit || !instance.mActivateCachedObject.ContainsKey(obj))
        {
            instance.mReferenceCachedObject.Remove(obj);
            GUtilCore.SafeDestroy(obj);
        }
        else
            instance.Park(obj, reAttachRoot);
    }

    void Park(SceneObject obj, bool reAttachRoot)
    {
        if (obj.Active)
            obj.SetActive(false);
        // The copy goes back to its root only if the caller asks, no level is loading, its maker
        // has an active root and it has a parent now. Otherwise it is parked under its present
        // parent.
        if (
            reAttachRoot
            && !LoadLevelMgr.IsLoading
            && mReferenceCachedObject.TryGetValue(obj, out var maker)
            && maker._root != null
            && obj.Transform.Parent != null
            && maker._root.ActiveInHierarchy
        )
            obj.Transform.SetParent(maker._root.Transform, keepWorld: false);
        obj.Transform.LocalPosition = TEMP_SPAWN_POS;
        mActivateCachedObject[obj] = false;
    }

    internal void AddReferenceInfo(SceneObject obj, ObjectCache maker, bool kept)
    {
        mReferenceCachedObject.TryAdd(obj, maker);
        if (kept)
            mActivateCachedObject.TryAdd(obj, false);
    }

    internal void RemoveReferenceInfo(SceneObject obj)
    {
        mReferenceCachedObject.Remove(obj);
        mActivateCachedObject.Remove(obj);
    }

    // ---- Changing the zone

    /// <summary>Prepares the pools for a new zone: those of widgets stay and shrink to their registered size, those of entities and effects
    /// are removed.</summary>
    public void SpawnZoneInit()
    {
        GLog.Log("----------------------- SpawnZoneInit");
        bIsInitSpawn = true;
        tempActivatedUI_WhileLoadScene.Clear();
        foreach (var key in _caches.Keys.ToArray())
            if (_caches[key]._eSpawnType == ObjectCache.eSpawnType.UI)
                _caches[key].OriginalCacheSize(true);
            else
            {
                _caches[key].Clear();
                _caches.Remove(key);
            }
        // OriginalCacheSize switched these widgets off without DeSpawn, so their entries still say
        // handed out; here they are set to parked.
        foreach (var obj in tempActivatedUI_WhileLoadScene)
            mActivateCachedObject[obj] = false;
        tempActivatedUI_WhileLoadScene.Clear();
        bIsInitSpawn = false;
    }

    public void AddTempActivatedObject(SceneObject obj)
    {
        if (bIsInitSpawn)
            tempActivatedUI_WhileLoadScene.Add(obj);
    }

    public void Clear()
    {
        foreach (var cache in _caches.Values)
            cache.Clear();
        _caches.Clear();
        mActivateCachedObject.Clear();
        mReferenceCachedObject.Clear();
    }
}

/// <summary>Pool with the copies of one template.</summary>
public sealed class ObjectCache(
    SceneObject template,
    SceneObject root,
    int size,
    ObjectCache.eSpawnType spawnType,
    ObjectCache.Type type,
    bool grows
)
{
    /// <summary>Behavior when all copies are in use: Recycle takes one back, FixedLimit hands out none.</summary>
    public enum Type
    {
        Recycle,
        FixedLimit,
    }

    public enum eSpawnType
    {
        None,
        CharModel,
        Effect,
        UI,
    }

    readonly List<SceneObject> _lstObjects = [];
    readonly int _originalCacheSize = size;
    int _cacheSize = size,
        _lastCachedIndex;

    public SceneObject _root => root;
    public SceneObject _template => template;
    public eSpawnType _eSpawnType => spawnType;

    public void Generate()
    {
        for (var i = 0; i < _cacheSize; i++)
            CreateObject(true);
    }

    public SceneObject CreateObject(bool bAddList)
    {
        // The number is the length of the list before the copy joins it: the first is _000, and
        // single-use copies of a full pool of three all end in _003.
        var copy = GUtilCore.NewPrefabGameObj(template, root, $"{template.Name}_{_lstObjects.Count:000}");
        copy.SetActive(false);
        copy.Transform.LocalScale = Vector3.One;
        copy.Transform.LocalPosition = TEMP_SPAWN_POS;
        if (bAddList)
            _lstObjects.Add(copy);
        SpawnerMgr.instance.AddReferenceInfo(copy, this, bAddList);
        return copy;
    }

    /// <summary>Goes through the copies in turn, so that the one returned last is reused last.</summary>
    public SceneObject GetNextObject()
    {
        SceneObject last = null;
        for (var left = _cacheSize; left > 0 && _lstObjects.Count > 0; left--)
        {
            if (_lastCachedIndex >= _lstObjects.Count)
                _lastCachedIndex = 0;
            last = _lstObjects[_lastCachedIndex];
            if (last == null)
            {
                GLog.Log("[SpawnerMgr] Pool Object is Null !! " + (template == null ? "" : template.Name));
                _lstObjects.RemoveAt(_lastCachedIndex);
                SpawnerMgr.instance.RemoveReferenceInfo(last);
                // The list and the size shrink together. The next copy has moved into this index,
                // so it stays, unless the last one was removed: with size 3 and index 2 the size
                // becomes 2 and the index returns to 0.
                if (_lastCachedIndex >= --_cacheSize)
                    _lastCachedIndex = 0;
                continue;
            }
            _lastCachedIndex = (_lastCachedIndex + 1) % Math.Max(1, _cacheSize);
            // An entity can be inactive while in use, for example a trigger that isn't armed yet: it isn't free.
            if (!last.Active && (spawnType != eSpawnType.CharModel || !SpawnerMgr.instance.IsHandedOut(last)))
                return last;
        }
        if (type == Type.FixedLimit)
        {
            // Returning null here makes Spawn create a single-use copy; a growing pool adds a
            // lasting one instead.
            if (!grows)
                return null;
            _cacheSize++;
            return CreateObject(true);
        }
        // For Recycle: after a full turn without removals the index is back where the search
        // began, and the copy there is taken from its user. DeSpawn hides it first, so that the
        // caller's SetActive(true) is a real change of state. With an empty list the result is
        // null and Spawn makes a copy.
        if (_lastCachedIndex < _lstObjects.Count)
        {
            last = _lstObjects[_lastCachedIndex];
            SpawnerMgr.DeSpawn(last);
        }
        return last;
    }

    public void OriginalCacheSize(bool bKeepObjectWhileLoadingScene)
    {
        // Runs backwards so that RemoveAt doesn't shift the entries still to be visited. With a
        // registered size of 2 and 5 copies, 4, 3 and 2 are destroyed, while 1 and 0 are hidden
        // and kept.
        for (var i = _lstObjects.Count - 1; i >= 0; i--)
        {
            var copy = _lstObjects[i];
            if (i < _originalCacheSize && copy != null)
            {
                copy.Transform.LocalPosition = TEMP_SPAWN_POS;
                if (!copy.Active)
                    continue;
                if (bKeepObjectWhileLoadingScene)
                    SpawnerMgr.instance.AddTempActivatedObject(copy);
                copy.SetActive(false);
                continue;
            }
            Drop(copy);
            _lstObjects.RemoveAt(i);
        }
        (_lastCachedIndex, _cacheSize) = (0, _originalCacheSize);
    }

    static void Drop(SceneObject copy)
    {
        if (SpawnerMgr.instance != null)
            SpawnerMgr.instance.RemoveReferenceInfo(copy);
        GUtilCore.SafeDestroy(copy);
    }

    /// <summary>
    /// After this the cache can't be used again, because the template is destroyed as well; callers
    /// remove it from _caches.
    /// </summary>
    public void Clear()
    {
        foreach (var copy in _lstObjects)
            Drop(copy);
        _lstObjects.Clear();
        GUtilCore.SafeDestroy(template);
    }
}

public enum eCompletedEventType
{
    None,
    RemoveBlock,
    ContinueMission,
    CutScene,
    DungeonClear,
    CustomEvent,
}

public enum eMissionMobSpawnType
{
    None,
    EachSpawn,
    AfterPhaseDeath,
}

public enum eMissionState
{
    NONE,
    Ready,
    Playing,
    Complete,
    Fail,
}

public enum eMissionType
{
    None,
    KillAll,
    KillLimit,
    KillTarget,
    TimeOut,
}
