namespace Vandor.Client;

/// <summary>Which gates lead from one zone to another.</summary>
public static class ZoneFind
{
    static readonly Dictionary<int, List<TData_DisposePortal>> Gates = [];
    static void ResetStatics() => Gates.Clear();

    /// <summary>The gates out of a zone; read once.</summary>
    public static List<TData_DisposePortal> GetPortals(int zoneId)
    {
        if (Gates.TryGetValue(zoneId, out var known)) return known;
        var found = new List<TData_DisposePortal>();
        if (GExcelTableMgr.ZoneTable.TryGetData(zoneId) is { } row && Resources.Load<byte[]>("disposedata", ConstDungeon.GetZoneDisposeFileName(zoneId)) is { } file)
        {
            try { found.AddRange(Placement.Read(file, row.Prefab).Portals); }
            catch (InvalidDataException error) { GLog.LogError($"The placement of zone {zoneId}: {error.Message}"); }
        }
        return Gates[zoneId] = found;
    }

    /// <summary>The zones after the first, the goal last; null when no way leads there.</summary>
    public static List<int> GetZonePathList(int from, int to)
    {
        var (cameFrom, open) = (new Dictionary<int, int> { [from] = 0 }, new Queue<int>([from]));
        while (open.TryDequeue(out var zone))
        {
            if (zone == to)
            {
                var path = new List<int>();
                for (; zone != from; zone = cameFrom[zone]) path.Insert(0, zone);
                return path;
            }
            foreach (var gate in GetPortals(zone)) if (cameFrom.TryAdd(gate.TargetZoneID, zone)) open.Enqueue(gate.TargetZoneID);
        }
        return null;
    }
}
