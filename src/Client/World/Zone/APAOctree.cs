namespace Vandor.Client;

/// <summary>Node of an octree: a box with the triangles that cross its center planes, and eight smaller boxes for the others.</summary>
public sealed class APAOctree
{
    readonly Vector3 _low,
        _high;

    public Bounds mOctreeBounds { get; }
    public APAOctree mParentOctree { get; private set; }
    public List<Triangle> mTriangles { get; } = [];
    public APAOctree[] mChildren { get; private set; } = [];

    public APAOctree(Bounds bounds, int generations)
        : this(bounds, null, generations + 1) { }

    APAOctree(Bounds bounds, APAOctree parent, int generations)
    {
        (mOctreeBounds, mParentOctree, _low, _high) = (bounds, parent, bounds.Min, bounds.Max);
        if (generations > 0)
            mChildren =
            [
                .. Enumerable
                    .Range(0, 8)
                    .Select(i => new APAOctree(
                        new(bounds.Center + bounds.Extents / 2 * Side(i), bounds.Extents / 2),
                        this,
                        generations - 1
                    )),
            ];
    }

    // Direction from the center of the box to that of a child. The index's bits 4, 2 and 1 stand for the negative side of X, Y and Z.
    static Vector3 Side(int child) => new((child & 4) == 0 ? 1 : -1, (child & 2) == 0 ? 1 : -1, (child & 1) == 0 ? 1 : -1);

    /// <summary>The smallest box that contains the whole triangle. A triangle outside of the octree goes to the nearest box.</summary>
    public APAOctree IndexTriangle(Triangle triangle)
    {
        var (min, max) = (
            Vector3.Min(Vector3.Min(triangle.pt0, triangle.pt1), triangle.pt2),
            Vector3.Max(Vector3.Max(triangle.pt0, triangle.pt1), triangle.pt2)
        );
        var at = this;
        while (at.mChildren.Length > 0)
        {
            var center = at.mOctreeBounds.Center;
            if (max.X >= center.X && min.X < center.X || max.Y >= center.Y && min.Y < center.Y || max.Z >= center.Z && min.Z < center.Z)
                return at;
            at = at.mChildren[(min.X < center.X ? 4 : 0) + (min.Y < center.Y ? 2 : 0) + (min.Z < center.Z ? 1 : 0)];
        }
        return at;
    }

    public void AddTriangle(Triangle t) => mTriangles.Add(t);

    public bool ContainsTriangle(Triangle triangle) =>
        mOctreeBounds.Contains(triangle.pt0) && mOctreeBounds.Contains(triangle.pt1) && mOctreeBounds.Contains(triangle.pt2);

    public int GetTriangleCount() => mTriangles.Count + mChildren.Sum(child => child.GetTriangleCount());

    public void Clear() => GLog.Log("Total Nodes Cleared: " + Empty());

    int Empty()
    {
        var count = 1 + mChildren.Sum(child => child.Empty());
        mTriangles.Clear();
        (mChildren, mParentOctree) = ([], null);
        return count;
    }

    /// <summary>Adds the triangles that the ray hits. Boxes that it misses are skipped together with their children.</summary>
    internal void Raycast(Ray ray, Vector3 inverse, float dist, List<APARaycastHit> hits)
    {
        if (!Bounds.IsHit(_low, _high, ray.Origin, inverse, dist))
            return;
        foreach (var triangle in mTriangles)
            if (APARaycast.TestIntersection(triangle, ray, out var distance, out var place) && distance <= dist)
                hits.Add(new(triangle, distance, place));
        foreach (var child in mChildren)
            child.Raycast(ray, inverse, dist, hits);
    }
}

/// <summary>Component that defines the area of a level in which rays can hit the ground.</summary>
public sealed class APAOctreeArea : Component
{
    public int OCTREE_DEPTH = 2;
    public Vector3 Center,
        Extents;
    APAOctree mOctree;

    public void CreateOctree() => mOctree ??= new APAOctree(new(Center, Extents), OCTREE_DEPTH);

    public APAOctree GetOctree() => mOctree;

    public void Clear()
    {
        mOctree?.Clear();
        mOctree = null;
    }
}

public enum eCullDistanceType
{
    Near,
    Mid,
    Far,
    Far2,
    NoCull,
}

public enum eCullType
{
    Renderer,
    Collider,
    Particle,
}
