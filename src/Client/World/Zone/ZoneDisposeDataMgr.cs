namespace Vandor.Client;

/// <summary>What the zone's placement file puts where: read, made ready while the loading screen is up, and kept for whoever asks.</summary>
public sealed partial class ZoneDisposeDataMgr : MonoSingleton<ZoneDisposeDataMgr>
{
    const int LimitSpawnMax = 3;
    const float CallBackAfter = 0.05f;

    Placement mPlacement = new();
    Action _whenReady;

    public bool IsPreloadComplete { get; private set; }

    /// <summary>From how far one sees the zone's townsfolk and gates.</summary>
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

    public void ClearAll() => (IsPreloadComplete, mPlacement) = (false, new());

    /// <summary>A file that can't be read leaves the zone without what it places.</summary>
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

    // ---- Made ready

    /// <summary>How many copies of something the zone will need at once.</summary>
    public readonly record struct PreLoadRef(int entityID, eEntityType eType, int spawnMaxCount);

    /// <summary>Readies templates, places what always stands there, and tells when that is done. It always is: what is missing or wrong costs only itself.</summary>
    public void PreLoadZoneData(int zoneID, Action callBack)
    {
        // Only the newest entry is told, and one that nobody waits for leaves the others waiting.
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
            // Another zone's places would stand in the air here.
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

    /// <summary>One entry for each entity, however often it is placed; the first kind that names it decides.</summary>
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
