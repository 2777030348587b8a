/*
 * Loads the triangles of the scene's terrain meshes into the octree against which APARaycast tests
 * its rays. Init drops the old tree, then takes the area component found in the scene or builds
 * one from the zone's settings row. Both ways end in Fill, which creates the tree and starts the
 * routine that loads it. GetOctree already hands out the tree while that routine runs, so early
 * rays can miss ground that isn't indexed yet. Clear stops the routine before it empties the tree,
 * because both work on the same nodes.
 */
namespace Vandor.Client;

/// <summary>Manager of an octree with the triangles of the level's ground and walls, by which a click finds the position that it points at.
/// It is filled over several frames.</summary>
public sealed class APAObjectDictionary : MonoSingletonDestroyOnLoad<APAObjectDictionary>
{
    const int TrianglesPerFrame = 2000;

    APAOctreeArea mOctreeArea;

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    protected override void OnDestroySelf() => Clear();

    /// <summary>Fills the octree for a new level, for the area that is set in the level or else in the zone's settings.</summary>
    public void Init()
    {
        Clear();
        if (SceneObject.FindAny<APAOctreeArea>().Is(out var area))
            Fill(area);
        else
            CreateOctreeByTable(GetCurrentZoneID());
    }

    public bool CreateOctreeByTable(int zoneID)
    {
        if (
            mOctreeArea != null
            || SceneObject.FindAny<APAOctreeArea>() != null
            || !GExcelTableMgr.ZoneSettingTable.GetData(zoneID, out var row)
        )
            return false;
        var area = new SceneObject("APAOctreeArea", Transform).Add<APAOctreeArea>();
        (area.Center, area.Extents) = (
            new(row.APAOctreeArea_Center_X, row.APAOctreeArea_Center_Y, row.APAOctreeArea_Center_Z),
            new(row.APAOctreeArea_Extent_X, row.APAOctreeArea_Extent_Y, row.APAOctreeArea_Extent_Z)
        );
        // Center and Extents must be set by now, because CreateOctree takes the size of the root
        // box from them.
        Fill(area);
        return true;
    }

    public APAOctree GetOctree() => mOctreeArea == null ? null : mOctreeArea.GetOctree();

    public void Clear()
    {
        StopAllRoutines();
        if (mOctreeArea == null)
            return;
        mOctreeArea.Clear();
        // Only an area made by CreateOctreeByTable hangs under this manager; the level's own
        // stays, emptied. Init searches for an area right after this, so the made one must be gone
        // at once.
        if (mOctreeArea.Transform.Parent == Transform)
            Engine.Objects.DestroyNow(mOctreeArea.Owner);
        mOctreeArea = null;
    }

    void Fill(APAOctreeArea area)
    {
        mOctreeArea = area;
        area.CreateOctree();
        StartRoutine(Fill(area.GetOctree()));
    }

    static IEnumerator Fill(APAOctree octree)
    {
        var since = 0;
        foreach (var renderer in SceneObject.FindAll<MeshRenderer>())
        {
            if (
                renderer == null
                || renderer is SkinnedRenderer
                || renderer.Mesh is not { } mesh
                || renderer.Owner.Layer is not (GLayers.Terrain or GLayers.HideObejct)
            )
                continue;
            var (points, corners) = (mesh.Positions, mesh.Triangles);
            for (var i = 0; i < corners.Length; i += 3)
            {
                var triangle = new Triangle(points[corners[i]], points[corners[i + 1]], points[corners[i + 2]], renderer.Transform);
                octree.IndexTriangle(triangle).AddTriangle(triangle);
            }
            // Counted after each whole mesh, so a mesh is never split: 1500 and then 600 triangles
            // make 2100, and the routine waits a frame.
            if ((since += corners.Length / 3) < TrianglesPerFrame)
                continue;
            since = 0;
            yield return null;
        }
    }
}
