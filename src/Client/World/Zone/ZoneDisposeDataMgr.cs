namespace Vandor.Client;

/// <summary>What the zone's placement file puts where, and what of it stands now.</summary>
public sealed class ZoneDisposeDataMgr : MonoSingleton<ZoneDisposeDataMgr>
{
    Placement mPlacement = new();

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
        if (Resources.Load<byte[]>("disposedata", GUtilCore.AssetPathNameOnly(path)) is not { } file) return false;
        try { mPlacement = Placement.Read(file, path); }
        catch (InvalidDataException error) { GLog.LogError($"{path}: {error.Message}"); return false; }
        return true;
    }

    /// <summary>Gets ready whatever the zone will need, places what always stands there, and tells when that is done.</summary>
    public void PreLoadZoneData(int zoneID, Action callBack)
    {
        if (FieldBox == null) GLog.LogWarning("(mDisposeFieldBox == null)");
        else if (FieldBox.ZoneID != zoneID) GLog.LogWarning($"[mDisposeFieldBox.ZoneID != zoneID] => [{FieldBox.ZoneID} != {zoneID}]");
        BattleInfoMgr.instance.SetLevelRoot();
        if (callBack != null) SpawnerMgr.instance.SpawnZoneInit();
        InitDisposeObject();
        IsPreloadComplete = true;
        callBack?.Invoke();
    }

    void InitDisposeObject()
    {
        foreach (var row in SafetyZones)
            if (!row.IsVisible) (row.Placed, row.IsVisible) = (BaseSafetyZone.New(row), true);
    }

    /// <summary>Everything that was placed goes, and the lists are empty.</summary>
    public void DeSpawnLocalObjectsCaching()
    {
        foreach (var row in NPCs.Concat<TData_DisposeBase>(Portals)) if (row.Placed is BaseEntity entity && entity != null) entity.DespawnEntity();
        foreach (var row in SafetyZones) if (row.Placed is BaseSafetyZone area && area != null) Engine.Objects.Destroy(area.Owner);
        ClearAll();
    }

    // ---- Where things are

    TData_DisposeBase Find(eEntityType entityType, int entityId) => entityType switch
    {
        eEntityType.NPC => NPCs.Find(row => row.EntityID == entityId),
        eEntityType.Monster => MOBs.Find(row => row.EntityID == entityId && row.IsDefaultMonster) ?? MOBs.FindLast(row => row.EntityID == entityId),
        eEntityType.Gather => Gathers.Find(row => row.EntityID == entityId),
        eEntityType.QuestTrigger => QuestTriggers.Find(row => row.EntityID == entityId),
        eEntityType.Portal => Portals.Find(row => row.TargetZoneID == entityId),
        eEntityType.Trigger => Triggers.Find(row => row.EntityID == entityId),
        _ => null,
    };

    /// <summary>Nowhere is the zero point. For a gate the number is that of the zone behind it.</summary>
    public Vector3 GetZoneDisposePos(eEntityType entityType, int entityId) => Find(entityType, entityId)?.Position ?? default;

    public Vector3 GetZoneDisposePosFront(eEntityType entityType, int entityId, float range)
    {
        var row = entityType == eEntityType.Monster ? MOBs.Find(row => row.EntityID == entityId) : Find(entityType, entityId);
        return row == null ? new(0, 0, range) : row.Position + Vector3.Transform(new(0, 0, range), row.Rotation);
    }

    public Quaternion GetSpawnPointRotation(Vector3 pos)
    {
        var (nearest, way) = (ConstUtil.IsGuildWarZone() ? 15f : 10f, Quaternion.Identity);
        foreach (var row in SpawnPoints)
            if (Vector3.Distance(row.Position, pos) is var away && away < nearest) (nearest, way) = (away, row.Rotation);
        return way;
    }

    public Quaternion GetMonsterRotation(int entityId) => MOBs.Find(row => row.EntityID == entityId)?.Rotation ?? Quaternion.Identity;

    /// <summary>What he does in green, and who he is.</summary>
    public static string GetNPCHUDName(int entityId) => GExcelTableMgr.EntityTable.GetData(entityId, out var row)
        ? $"[00ff00]{ConstUtil.GetLanguageText(row.Title)}\n[ffffff]{ConstUtil.GetLanguageText(row.Name)}" : "[ffffff]NPC 아냐";
}
