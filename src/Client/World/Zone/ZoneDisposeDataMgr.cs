namespace Vandor.Client;

/// <summary>Manager of the zone's placement file: reads it, prepares the entities while the zone loads, and keeps the rows.</summary>
public sealed partial class ZoneDisposeDataMgr : MonoSingleton<ZoneDisposeDataMgr>
{
    const int LimitSpawnMax = 3;
    const float CallBackAfter = 0.05f;

    Placement mPlacement = new();
    Action _whenReady;

    public bool IsPreloadComplete { get; private set; }

    /// <summary>Distance at which placed NPCs and gates appear.</summary>
    public float CheckDistance { get; set; }

    public TData_DisposeFieldBox FieldBox => mPlacement.FieldBox;
    public List<TData_DisposeNPC> NPCs => mPlacement.NPCs;
    public List<TData_DisposeMob> MOBs => mPlacement.MOBs;
    public List<TData_DisposeGather> Gathers => mPlacement.Gathers;
    public List<TData_DisposeSpawnPoint> SpawnPoints => mPlacement.SpawnPoints;
    public List<TData_DisposeQuestTrigger> QuestTriggers => mPlacement.QuestTriggers;
    public List<TData_DisposePortal> Portals => mPlacement.Portals;
    public List<TData_DisposeTrigger> Triggers => mPlacement.Triggers;
    public List<TData_DisposeSafetyVolume> SafetyZones => mPlacement.SafetyZones;
    public List<TData_DisposeNavBlockingVolume> NavBlockingVolumes => mPlacement.NavBlockingVolumes;

    /// <summary>Spot numbers of monsters that appear only when a trigger calls them.</summary>
    public HashSet<int> Ambushes => mPlacement.Ambushes();

    public void ClearAll() => (IsPreloadComplete, mPlacement) = (false, new());

    /// <summary>Reads the placement file. If it is invalid, the zone has no placed entities.</summary>
    public bool LoadData(string path)
    {
        ClearAll();
        if (Resources.Load<byte[]>("disposedata", GUtilCore.AssetPathNameOnly(path)) is not { } file)
            return false;
        try
        {
            mPlacement = Placement.Read(file, path);
        }
        catch (InvalidDataException error)
        {
            GLog.LogError($"{path}: {error.Message}");
            return false;
        }
        return true;
    }

    // ---- Preloading

    /// <summary>How many copies of an entity the zone needs at once.</summary>
    public readonly record struct PreLoadRef(int entityID, eEntityType eType, int spawnMaxCount);

    /// <summary>Prepares the templates, creates the permanent entities and then calls <paramref name="callBack"/>. It is always called:
    /// missing or invalid data is skipped.</summary>
    public void PreLoadZoneData(int zoneID, Action callBack)
    {
        // Only the newest callback is called. A call without one keeps the callback that is still waiting.
        StopAllRoutines();
        _whenReady = callBack ?? _whenReady;
        BattleInfoMgr.instance.SetLevelRoot();
        if (callBack != null)
        {
            SpawnerMgr.instance.SpawnZoneInit();
            GameObjectDatabase.instance.Clear();
        }
        if (FieldBox == null)
            GLog.LogWarning("(mDisposeFieldBox == null)");
        else if (FieldBox.ZoneID != zoneID)
        {
            // The file belongs to another zone, so its positions would be wrong here.
            GLog.LogWarning($"[mDisposeFieldBox.ZoneID != zoneID] => [{FieldBox.ZoneID} != {zoneID}]");
            ClearAll();
        }
        else
            foreach (var needed in CreatePreLoadPool())
                PreLoad(needed);
        StartRoutine(Co_CheckPreLoadComplete());
    }

    static void PreLoad(PreLoadRef needed)
    {
        if (!GExcelTableMgr.EntityTable.TryGetData(needed.entityID, out var row))
            GLog.LogError($"ZoneDataManager::PreLoadZoneData() -- [GetGameObject() return null][entityID : {needed.entityID}]");
        else
            GameUtilCore.PreparePool(row, RootOf(needed.eType), needed.spawnMaxCount);
    }

    static eEntityObjectRoot RootOf(eEntityType type) =>
        type switch
        {
            eEntityType.Monster => eEntityObjectRoot.Monsters,
            eEntityType.NPC => eEntityObjectRoot.NPCs,
            eEntityType.Portal => eEntityObjectRoot.Props,
            eEntityType.Gather => eEntityObjectRoot.Gather,
            eEntityType.QuestTrigger => eEntityObjectRoot.QuestTrigger,
            eEntityType.Trigger => eEntityObjectRoot.Trigger,
            eEntityType.SafetyVolume => eEntityObjectRoot.SafetyVolume,
            eEntityType.NavBlockingVolume => eEntityObjectRoot.NavBlockingVolume,
            _ => eEntityObjectRoot.Etc,
        };

    /// <summary>Lists each entity once, however often it is placed. If several types name it, the first one counts.</summary>
    public List<PreLoadRef> CreatePreLoadPool()
    {
        var needed = new List<PreLoadRef>();
        foreach (
            var rows in (IEnumerable<TData_DisposeBase>[])
                [MOBs, NPCs, Gathers, Portals, Triggers, NavBlockingVolumes, SafetyZones, QuestTriggers]
        )
        foreach (var row in rows)
            if (!needed.Exists(known => known.entityID == row.EntityID))
                needed.Add(new(row.EntityID, row.EntityType, Math.Min(LimitSpawnMax, GetDisposedCount(row.EntityType, row.EntityID))));
        return needed;
    }

    public int GetDisposedCount(eEntityType eType, int ID)
    {
        return eType switch
        {
            eEntityType.NPC => Most(NPCs, row => row.SpawnMax),
            eEntityType.Monster => Most(MOBs, row => row.SpawnMax),
            eEntityType.Gather => Most(Gathers, row => row.SpawnMax),
            eEntityType.QuestTrigger => Most(QuestTriggers),
            eEntityType.Portal => Most(Portals),
            eEntityType.Trigger => Most(Triggers),
            eEntityType.SafetyVolume => Most(SafetyZones),
            eEntityType.NavBlockingVolume => Most(NavBlockingVolumes),
            _ => 0,
        };

        int Most<T>(List<T> rows, Func<T, int> atOnce = null)
            where T : TData_DisposeBase
        {
            var (count, most) = (0, 0);
            foreach (var row in rows)
                if (row.EntityID == ID)
                    (count, most) = (count + 1, Math.Max(most, atOnce?.Invoke(row) ?? 0));
            return Math.Max(count, most);
        }
    }

    IEnumerator Co_CheckPreLoadComplete()
    {
        IsPreloadComplete = true;
        yield return null;
        InitDisposeObject();
        yield return Wait.Seconds(CallBackAfter);
        var ready = _whenReady;
        _whenReady = null;
        ready?.Invoke();
    }
}
