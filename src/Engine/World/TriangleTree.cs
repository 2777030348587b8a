/*
 * Answers raycasts against a triangle mesh without testing each triangle. The constructor sorts
 * triangle numbers into nested groups and stores a box for each group in a flat list, with the
 * root at index 0. A raycast walks down from there, skips groups whose box the ray misses, and
 * tests triangles only in the leaves. The nearest hit so far is passed along by reference, so each
 * hit shortens the ray for the rest of the walk.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Vandor.Engine;

/// <summary>Triangles in a tree of bounding boxes, for raycasts. Only their fronts can be hit.</summary>
public sealed class TriangleTree
{
    struct Node
    {
        public Vector3 Low,
            High;
        /// <summary>
        /// In a leaf, a range of _order. In an inner node, Count is 0 and First is the index of the
        /// second child.
        /// </summary>
        public int First,
            Count;
    }

    /// <summary>
    /// Weak keys: a cached tree does not keep its mesh alive.
    /// </summary>
    static readonly ConditionalWeakTable<Mesh, TriangleTree> Known = new();

    readonly List<Node> _nodes = [];
    readonly Vector3[] _points;
    readonly int[] _triangles,
        _order;

    public static TriangleTree Of(Mesh mesh) => Known.GetValue(mesh, static m => new TriangleTree(m.Positions, m.Triangles));

    /// <summary>
    /// Keeps the arrays themselves, so points moved in place later no longer match the boxes.
    /// </summary>
    public TriangleTree(Vector3[] points, int[] triangles)
    {
        (_points, _triangles) = (points, triangles);
        _order = [.. Enumerable.Range(0, triangles.Length / 3)];
        if (_order.Length > 0)
            Build(0, _order.Length);
    }

    Vector3 Corner(int triangle, int corner) => _points[_triangles[triangle * 3 + corner]];

    Vector3 Center(int t) => (Corner(t, 0) + Corner(t, 1) + Corner(t, 2)) / 3;

    int Build(int from, int count)
    {
        var node = new Node
        {
            Low = new Vector3(float.MaxValue),
            High = new Vector3(float.MinValue),
            First = from,
            Count = count,
        };
        for (var i = from; i < from + count; i++)
        for (var k = 0; k < 3; k++)
            (node.Low, node.High) = (Vector3.Min(node.Low, Corner(_order[i], k)), Vector3.Max(node.High, Corner(_order[i], k)));
        var place = _nodes.Count;
        // Added before its children, so that the first child lands at place + 1.
        _nodes.Add(node);
        if (count <= 8)
            return place;
        var size = node.High - node.Low;
        Func<int, float> along =
            size.X >= size.Y && size.X >= size.Z ? t => Center(t).X
            : size.Y >= size.Z ? t => Center(t).Y
            : t => Center(t).Z;
        var part = _order.AsSpan(from, count).ToArray();
        Array.Sort([.. part.Select(along)], part);
        part.CopyTo(_order, from);
        // Halving by count keeps the tree shallow even if centers coincide: 20 triangles become 10
        // and 10, then four leaves of 5.
        Build(from, count / 2);
        // The first child follows its parent in the list; First is the index of the second.
        node.First = Build(from + count / 2, count - count / 2);
        node.Count = 0;
        // The list holds a copy of the struct, so the changed node must be written back.
        _nodes[place] = node;
        return place;
    }

    public bool Raycast(Vector3 origin, Vector3 direction, float length, out float distance, out Vector3 normal)
    {
        (distance, normal) = (length, default);
        if (_nodes.Count == 0)
            return false;
        return Raycast(0, origin, direction, new Ray(origin, direction).Inverse, ref distance, ref normal);
    }

    bool Raycast(int place, Vector3 origin, Vector3 direction, Vector3 inverse, ref float distance, ref Vector3 normal)
    {
        var node = _nodes[place];
        if (!Bounds.IsHit(node.Low, node.High, origin, inverse, distance))
            return false;
        if (node.Count == 0)
        {
            var first = Raycast(place + 1, origin, direction, inverse, ref distance, ref normal);
            // The second child is searched even after a hit in the first, since it may hold a
            // nearer one.
            return Raycast(node.First, origin, direction, inverse, ref distance, ref normal) | first;
        }
        var hit = false;
        for (var i = node.First; i < node.First + node.Count; i++)
        {
            var (a, b, c) = (Corner(_order[i], 0), Corner(_order[i], 1), Corner(_order[i], 2));
            var (ab, ac) = (b - a, c - a);
            var cross = Vector3.Cross(direction, ac);
            var facing = Vector3.Dot(ab, cross);
            // Triangles are wound clockwise seen from the front, in this left-handed space.
            if (facing <= 1e-9f)
                continue;
            var to = origin - a;
            // u and v are still scaled by facing, so they are compared with it rather than with 1,
            // and only t needs the division.
            var u = Vector3.Dot(to, cross);
            if (u < 0 || u > facing)
                continue;
            var q = Vector3.Cross(to, ab);
            var v = Vector3.Dot(direction, q);
            if (v < 0 || u + v > facing)
                continue;
            // Measured in lengths of direction, so it is a true distance only if direction has
            // length 1.
            var t = Vector3.Dot(ac, q) / facing;
            if (t < 0 || t >= distance)
                continue;
            (distance, normal, hit) = (t, Maths.Unit(Vector3.Cross(ab, ac)), true);
        }
        return hit;
    }
}
