namespace Vandor.Client;

/// <summary>Hit of a ray on a triangle of the level.</summary>
/// <param name="barycentricCoordinate">Position within the triangle.</param>
public readonly record struct APARaycastHit(
    float distance,
    Vector3 point,
    Vector3 normal,
    Vector2 barycentricCoordinate,
    Transform myTransform
)
{
    internal APARaycastHit(Triangle triangle, float distance, Vector2 place)
        : this(
            distance,
            triangle.pt0 + place.X * (triangle.pt1 - triangle.pt0) + place.Y * (triangle.pt2 - triangle.pt0),
            triangle.normal,
            place,
            triangle.MyTransform
        ) { }
}

/// <summary>Ray casts against the triangles of the level instead of its colliders. Triangles are hit only from the front. The ray's
/// direction must have length 1.</summary>
public static class APARaycast
{
    const float epsilon = 1e-7f;

    /// <summary>Fills the given list with the hits, nearest first. Returns true if there are any.</summary>
    public static bool RaycastAll(Ray ray, float dist, int mask, List<APARaycastHit> outRayHits)
    {
        outRayHits.Clear();
        if (!APAObjectDictionary.IsCreated() || APAObjectDictionary.instance.GetOctree() is not { } octree)
            return false;
        octree.Raycast(ray, ray.Inverse, dist, outRayHits);
        outRayHits.RemoveAll(hit => hit.myTransform == null || (mask & 1 << hit.myTransform.Owner.Layer) == 0);
        outRayHits.Sort(static (a, b) => a.distance.CompareTo(b.distance));
        return outRayHits.Count > 0;
    }

    public static bool TestIntersection(Triangle triangle, Ray ray, out float outDistance, out Vector2 outBaryCoord)
    {
        (outDistance, outBaryCoord) = (float.PositiveInfinity, default);
        var (edge1, edge2) = (triangle.pt1 - triangle.pt0, triangle.pt2 - triangle.pt0);
        var pVec = Vector3.Cross(ray.Direction, edge2);
        var det = Vector3.Dot(edge1, pVec);
        if (det < epsilon)
            return false;
        var tVec = ray.Origin - triangle.pt0;
        var u = Vector3.Dot(tVec, pVec);
        if (u < 0 || u > det)
            return false;
        var qVec = Vector3.Cross(tVec, edge1);
        var v = Vector3.Dot(ray.Direction, qVec);
        if (v < 0 || u + v > det)
            return false;
        // The triangle lies behind the ray's origin.
        if (Vector3.Dot(edge2, qVec) is var along && along < 0)
            return false;
        (outDistance, outBaryCoord) = (along / det, new Vector2(u, v) / det);
        return true;
    }
}
