namespace Vandor.Client;

/// <summary>Search for the zones on the way from one zone to another.</summary>
public sealed class ZoneFind : MonoSingletonDestroyOnLoad<ZoneFind>
{
    Graph mGraph;

    protected override void AwakeSelf() => Init();

    public void Init()
    {
        if (mGraph != null)
            return;
        mGraph = new();
        foreach (var row in GExcelTableMgr.ZonePermanentTable.arrayData)
            if (row.IsWorldMap > 0 && mGraph.findNode(row.ZoneID) == null)
                mGraph.AddNode(row.ZoneID);
        foreach (var zone in mGraph.nodes)
        foreach (var link in GExcelTableMgr.ZonePermanentLinkTable.GetDataListById(zone.id) ?? [])
            mGraph.AddEdge(link.ZoneID, link.LinkZoneID);
    }

    /// <summary>The zones to cross, without the present one and with the goal as the last. Empty if no way leads there.</summary>
    public List<int> GetZonePathList(int currentZoneId, int pathZoneId)
    {
        Init();
        return mGraph.AStar(currentZoneId, pathZoneId) ? [.. mGraph.pathList.Skip(1).Select(node => node.id)] : [];
    }
}
