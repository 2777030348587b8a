/*
 * Answers questions about a navigation mesh: which triangle lies under or near a point, how far a
 * straight walk gets, and which corners a path has. The constructor turns the triangles
 * anticlockwise, then fills the grid and finds the links, which both rely on that order and on the
 * grid's measurements. FindPath searches from triangle to triangle over the links, Pull
 * straightens the result, and Shorten tests shortcuts with Walk. Most geometry is seen from above,
 * with a Vector2 holding X and Z. Path searches share buffers, so only one may run on a graph at a
 * time.
 */
using System.Numerics;

namespace Vandor.Engine;

enum WalkResult
{
    /// <summary>
    /// The target lies in the triangle where the walk ended.
    /// </summary>
    Free,
    /// <summary>
    /// Behind the edge that the walk reached there is no linked triangle of a permitted area.
    /// </summary>
    Blocked,

    /// <summary>The walk began outside its triangle, or lost the mesh on the way. Nothing is known about the rest of the way.</summary>
    Lost,
}

/// <summary>Search structure for a navigation mesh: a grid over its triangles, and links between triangles that touch, each with the shared
/// part of their edges.</summary>
sealed class NavGraph
{
    /// <summary>
    /// Near is a distance in metres, but Rounding is compared with cross products, which grow with
    /// the edge's length: on an edge of 1 m it allows 0.1 mm, on one of 10 m only 0.01 mm.
    /// </summary>
    const float CellSize = 4,
        Near = 0.02f,
        Splinter = 0.01f,
        Rounding = 1e-4f;

    /// <summary>
    /// Way into the triangle Other. A to B is the shared stretch, in the anticlockwise direction of
    /// the triangle that owns the link, so B is on the left when leaving it. The opposite link has
    /// A and B swapped.
    /// </summary>
    readonly record struct Link(int Other, Vector2 A, Vector2 B);

    /// <summary>
    /// Three corners per triangle, anticlockwise seen from above. Number e stands for a corner and
    /// also for the edge that begins there; e / 3 is its triangle.
    /// </summary>
    readonly Vector3[] _corners;
    readonly byte[] _areas;
    /// <summary>
    /// The links of triangle t are _links[_firstLink[t]] up to, but not including,
    /// _links[_firstLink[t + 1]]. The array has one entry more than there are triangles, so this
    /// also works for the last one. _firstInCell and _inCells are built the same way.
    /// </summary>
    readonly int[] _firstLink;
    readonly Link[] _links;
    readonly int[] _firstInCell,
        _inCells;
    readonly Vector2 _origin;
    readonly int _columns,
        _rows;

    // Buffers for path searches. Instead of clearing them, a stamp tells which entries belong to the current search.
    readonly float[] _cost;
    readonly int[] _cameFrom,
        _stamp;
    readonly Vector2[] _entry;
    readonly Link[] _through;
    readonly PriorityQueue<int, float> _open = new();
    readonly List<Link> _portals = [];
    /// <summary>
    /// Incremented before each search, so the zeros in a new _stamp never count as current.
    /// </summary>
    int _search;

    public int Count => _areas.Length;

    public NavGraph(NavMesh mesh)
    {
        var count = mesh.Triangles.Length / 3;
        _corners = new Vector3[count * 3];
        // If the number of areas doesn't match the number of triangles, all triangles belong to
        // area 0.
        _areas = mesh.Areas.Length == count ? mesh.Areas : new byte[count];
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (var t = 0; t < count; t++)
        {
            var (a, b, c) = (
                mesh.Vertices[mesh.Triangles[t * 3]],
                mesh.Vertices[mesh.Triangles[t * 3 + 1]],
                mesh.Vertices[mesh.Triangles[t * 3 + 2]]
            );
            // A negative cross product means clockwise. Contains, Walk, the links and Pull all
            // depend on one common direction.
            if (Cross(Flat(b) - Flat(a), Flat(c) - Flat(a)) < 0)
                (b, c) = (c, b);
            (_corners[t * 3], _corners[t * 3 + 1], _corners[t * 3 + 2]) = (a, b, c);
            foreach (var p in (ReadOnlySpan<Vector3>)[a, b, c])
                (low, high) = (Vector2.Min(low, Flat(p)), Vector2.Max(high, Flat(p)));
        }
        // Without triangles, the limits are still at their extreme starting values; zero gives a
        // grid of one empty cell.
        if (count == 0)
            (low, high) = (Vector2.Zero, Vector2.Zero);
        // The margin keeps the lowest corners inside the grid. With X from 0 to 10, the origin is
        // at -0.1 and 10.1 / 4 gives 2 + 1 = 3 columns.
        _origin = low - new Vector2(0.1f);
        (_columns, _rows) = ((int)((high.X - _origin.X) / CellSize) + 1, (int)((high.Y - _origin.Y) / CellSize) + 1);
        (_firstInCell, _inCells) = FillCells(count);
        (_firstLink, _links) = FindLinks(count);
        (_cost, _cameFrom, _stamp, _entry, _through) = (
            new float[count],
            new int[count],
            new int[count],
            new Vector2[count],
            new Link[count]
        );
    }

    /// <summary>For each triangle, whether it can be reached on foot from the given one.</summary>
    public bool[] Reached(int start)
    {
        // Fills outwards over the links, whatever the areas. Triangles are marked when they are
        // pushed, so none is pushed twice. Since links exist in both directions, the result is the
        // connected part of the mesh around the start.
        var (reached, open) = (new bool[Count], new Stack<int>([start]));
        reached[start] = true;
        while (open.TryPop(out var at))
            for (var i = _firstLink[at]; i < _firstLink[at + 1]; i++)
                if (!reached[_links[i].Other])
                {
                    reached[_links[i].Other] = true;
                    open.Push(_links[i].Other);
                }
        return reached;
    }

    public static Vector2 Flat(Vector3 p) => new(p.X, p.Z);

    /// <summary>
    /// Positive if b points to the left of a, seen with X to the right and Z up. For two sides of a
    /// triangle it is twice the area.
    /// </summary>
    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    (int, int, int, int) CellsOf(Vector2 low, Vector2 high) =>
        (
            Math.Clamp((int)((low.X - _origin.X) / CellSize), 0, _columns - 1),
            Math.Clamp((int)((low.Y - _origin.Y) / CellSize), 0, _rows - 1),
            Math.Clamp((int)((high.X - _origin.X) / CellSize), 0, _columns - 1),
            Math.Clamp((int)((high.Y - _origin.Y) / CellSize), 0, _rows - 1)
        );

    (int[], int[]) FillCells(int count)
    {
        // Sorts by counting: first[cell + 1] counts the entries of a cell, and adding up turns the
        // counts into start positions. Counts of 2, 0 and 3 become 0, 2, 2, 5, so the third cell
        // owns entries 2 to 4.
        var first = new int[_columns * _rows + 1];
        var places = new List<(int Cell, int Triangle)>(count * 2);
        for (var t = 0; t < count; t++)
        {
            var (a, b, c) = (Flat(_corners[t * 3]), Flat(_corners[t * 3 + 1]), Flat(_corners[t * 3 + 2]));
            // A triangle is entered in all cells that its bounding rectangle touches, so a lookup
            // by point needs to read just one cell.
            var (low, high) = (Vector2.Min(a, Vector2.Min(b, c)), Vector2.Max(a, Vector2.Max(b, c)));
            // Leave extremely thin triangles out of the grid: an agent placed on one could be stuck, since the neighbours may be linked to
            // each other but not to it.
            if (Cross(b - a, c - a) < Splinter * Vector2.Distance(low, high))
                continue;
            var (x0, y0, x1, y1) = CellsOf(low, high);
            for (var y = y0; y <= y1; y++)
            for (var x = x0; x <= x1; x++)
                places.Add((y * _columns + x, t));
        }
        foreach (var (cell, _) in places)
            first[cell + 1]++;
        for (var i = 1; i < first.Length; i++)
            first[i] += first[i - 1];
        // Positions to write to. They advance while the entries are filled in, so first itself
        // must stay unchanged.
        var next = (int[])first.Clone();
        var all = new int[places.Count];
        foreach (var (cell, triangle) in places)
            all[next[cell]++] = triangle;
        return (first, all);
    }

    /// <summary>Finds triangles whose edges touch, also if one edge is longer than the other.</summary>
    (int[], Link[]) FindLinks(int count)
    {
        var found = new List<(int From, Link Link)>(count * 3);
        var byEdge = new Dictionary<(int, int, int, int), int>(count * 3);
        // Rounds X and Z to centimetres and the height to 10 cm, with Z and height packed into one
        // number: Z = 3 and Y = 2 give 300 + 20 * 100,000 = 2,000,300. The height keeps edges on
        // different floors apart.
        static (int, int, int, int) KeyOf(Vector3 a, Vector3 b) =>
            (
                (int)MathF.Round(a.X * 100),
                (int)MathF.Round(a.Z * 100) + (int)MathF.Round(a.Y * 10) * 100_000,
                (int)MathF.Round(b.X * 100),
                (int)MathF.Round(b.Z * 100) + (int)MathF.Round(b.Y * 10) * 100_000
            );
        var single = new List<int>();
        for (var e = 0; e < count * 3; e++)
        {
            // Neighbours with the same winding run along their common edge in opposite directions,
            // hence the lookup with the ends swapped.
            var (a, b) = (_corners[e], End(e));
            // The two long edges of an extremely thin triangle have the same rounded key. Edges without a partner are compared by position
            // below.
            if (byEdge.TryGetValue(KeyOf(b, a), out var other) && other / 3 != e / 3)
            {
                // A matched edge leaves the dictionary, so a third edge at the same place can't be
                // paired with it.
                byEdge.Remove(KeyOf(b, a));
                found.Add((e / 3, new Link(other / 3, Flat(a), Flat(b))));
                found.Add((other / 3, new Link(e / 3, Flat(b), Flat(a))));
            }
            else if (!byEdge.TryAdd(KeyOf(a, b), e))
                single.Add(e);
        }
        // What remains here found no exact partner: borders of the mesh, and edges that meet
        // several shorter ones.
        single.AddRange(byEdge.Values);
        // Only edges that share a grid cell are compared, which avoids testing each edge against
        // all the others.
        var cells = new Dictionary<int, List<int>>();
        foreach (var e in single)
        {
            var (x0, y0, x1, y1) = CellsOf(Vector2.Min(Flat(_corners[e]), Flat(End(e))), Vector2.Max(Flat(_corners[e]), Flat(End(e))));
            for (var y = y0; y <= y1; y++)
            for (var x = x0; x <= x1; x++)
            {
                if (!cells.TryGetValue(y * _columns + x, out var list))
                    cells[y * _columns + x] = list = [];
                list.Add(e);
            }
        }
        // Two edges may share several cells; this set keeps them from being linked more than once.
        var met = new HashSet<(int, int)>();
        foreach (var list in cells.Values)
        foreach (var e in list)
        foreach (var o in list)
            // Link both directions as soon as one matches: Overlap may find a thin triangle's edge along a longer one, but not the reverse.
            if (e / 3 != o / 3 && Overlap(e, o) is { } stretch && met.Add((e, o)) && met.Add((o, e)))
            {
                found.Add((e / 3, new Link(o / 3, stretch.A, stretch.B)));
                found.Add((o / 3, new Link(e / 3, stretch.B, stretch.A)));
            }
        var first = new int[count + 1];
        foreach (var (from, _) in found)
            first[from + 1]++;
        for (var i = 1; i < first.Length; i++)
            first[i] += first[i - 1];
        var next = (int[])first.Clone();
        var links = new Link[found.Count];
        foreach (var (from, link) in found)
            links[next[from]++] = link;
        return (first, links);

        Vector3 End(int e) => _corners[e % 3 == 2 ? e - 2 : e + 1];

        (Vector2 A, Vector2 B)? Overlap(int e, int o)
        {
            var (a, b, c, d) = (Flat(_corners[e]), Flat(End(e)), Flat(_corners[o]), Flat(End(o)));
            var way = b - a;
            var length = way.Length();
            if (length < 0.01f)
                return null;
            way /= length;
            // Both ends of o must lie within 2 cm of the line through e, and o must run the
            // opposite way, since the triangles would otherwise be on the same side.
            if (MathF.Abs(Cross(way, c - a)) > Near || MathF.Abs(Cross(way, d - a)) > Near || Vector2.Dot(way, d - c) > 0)
                return null;
            // As o runs backwards, its end d gives the beginning of the overlap. If e goes from 0
            // to 4 and o from 3 to 1, the shared stretch is 1 to 3.
            var (from, to) = (MathF.Max(0, Vector2.Dot(way, d - a)), MathF.Min(length, Vector2.Dot(way, c - a)));
            // Rejects stretches under 5 cm, and edges more than 0.6 m apart in height at the
            // middle of the stretch; smaller steps are linked.
            if (to - from < 0.05f || MathF.Abs(Height(e / 3, a + way * (from + to) / 2) - Height(o / 3, a + way * (from + to) / 2)) > 0.6f)
                return null;
            return (a + way * from, a + way * to);
        }
    }

    /// <summary>
    /// Height of the triangle's plane at a point, also outside the triangle. With a = (0, 0, 0), b
    /// = (4, 2, 0), c = (0, 0, 4) and the point (2, 1), the area is 16, u is 0.5 and v is 0.25, so
    /// the height is 1. Doubles limit the rounding error for thin triangles, and a triangle without
    /// area seen from above returns the height of its first corner.
    /// </summary>
    public float Height(int triangle, Vector2 point)
    {
        var (a, b, c) = (_corners[triangle * 3], _corners[triangle * 3 + 1], _corners[triangle * 3 + 2]);
        double area = ((double)b.X - a.X) * ((double)c.Z - a.Z) - ((double)b.Z - a.Z) * ((double)c.X - a.X);
        if (Math.Abs(area) < 1e-9)
            return a.Y;
        var u = (((double)point.X - a.X) * ((double)c.Z - a.Z) - ((double)point.Y - a.Z) * ((double)c.X - a.X)) / area;
        var v = (((double)b.X - a.X) * ((double)point.Y - a.Z) - ((double)b.Z - a.Z) * ((double)point.X - a.X)) / area;
        return (float)(a.Y + u * ((double)b.Y - a.Y) + v * ((double)c.Y - a.Y));
    }

    /// <summary>
    /// Inside means left of all three edges, or on them. A point on a shared edge is therefore in
    /// both triangles.
    /// </summary>
    bool Contains(int triangle, Vector2 p)
    {
        var (a, b, c) = (Flat(_corners[triangle * 3]), Flat(_corners[triangle * 3 + 1]), Flat(_corners[triangle * 3 + 2]));
        return Cross(b - a, p - a) >= -Rounding && Cross(c - b, p - b) >= -Rounding && Cross(a - c, p - c) >= -Rounding;
    }

    /// <summary>The triangle above or below a point that is nearest in height, or -1 if there is none within reach.</summary>
    public int Under(Vector3 point, float reach, int areas)
    {
        var flat = Flat(point);
        // Checked before the conversion to int, which rounds towards zero and would move points
        // just outside into the first column or row.
        if (Count == 0 || flat.X < _origin.X || flat.Y < _origin.Y)
            return -1;
        var (column, row) = ((int)((flat.X - _origin.X) / CellSize), (int)((flat.Y - _origin.Y) / CellSize));
        if (column >= _columns || row >= _rows)
            return -1;
        var (best, distance) = (-1, reach);
        var cell = row * _columns + column;
        for (var i = _firstInCell[cell]; i < _firstInCell[cell + 1]; i++)
        {
            var triangle = _inCells[i];
            // Bit n of the mask permits area n; the shift is evaluated before the &.
            if ((areas & 1 << _areas[triangle]) == 0 || !Contains(triangle, flat))
                continue;
            var away = MathF.Abs(Height(triangle, flat) - point.Y);
            if (away <= distance)
                (best, distance) = (triangle, away);
        }
        return best;
    }

    /// <summary>
    /// Tries straight up and down first, then searches rings of grid cells around the point.
    /// Without a result it returns -1 and found is infinite. The limit is inclusive for the
    /// vertical search but exclusive for the rings.
    /// </summary>
    public int Nearest(Vector3 point, float reach, int areas, out Vector3 found)
    {
        var triangle = Under(point, reach, areas);
        if (triangle >= 0)
        {
            // Above or below the mesh, only the height changes.
            found = point with
            {
                Y = Height(triangle, Flat(point)),
            };
            return triangle;
        }
        found = new Vector3(float.PositiveInfinity);
        if (Count == 0)
            return -1;
        // The distance is squared from here on. It shrinks with each better triangle and so also
        // ends the search sooner.
        var (best, distance) = (-1, reach * reach);
        // The point may be outside the grid, so the cell numbers are rounded down and not clamped;
        // outermost is then the last ring that still touches the grid.
        var center = ((int)MathF.Floor((point.X - _origin.X) / CellSize), (int)MathF.Floor((point.Z - _origin.Y) / CellSize));
        var (cx, cy) = center;
        var outermost = Math.Max(Math.Max(Math.Abs(cx), Math.Abs(cx - _columns + 1)), Math.Max(Math.Abs(cy), Math.Abs(cy - _rows + 1)));
        for (var ring = 0; ring <= outermost; ring++)
        {
            // Cells of this ring are at least this far away horizontally. With a reach of 5 and
            // nothing found, ring 2 is searched (4 m) but ring 3 isn't (8 m).
            var ringDistance = MathF.Max(0, (ring - 1) * CellSize);
            if (ringDistance * ringDistance > distance)
                break;
            for (var y = Math.Max(0, cy - ring); y <= Math.Min(_rows - 1, cy + ring); y++)
            {
                // The top and bottom rows of a ring are visited whole, the rows between them only
                // at both ends, because earlier rings covered the inside.
                var whole = Math.Abs(y - cy) == ring;
                for (var x = cx - ring; x <= cx + ring; x += whole || ring == 0 ? 1 : ring * 2)
                {
                    // As an unsigned number, a negative column is huge, so one comparison checks
                    // both limits.
                    if ((uint)x >= (uint)_columns)
                        continue;
                    var cell = y * _columns + x;
                    for (var i = _firstInCell[cell]; i < _firstInCell[cell + 1]; i++)
                    {
                        if ((areas & 1 << _areas[_inCells[i]]) == 0)
                            continue;
                        var near = Closest(_inCells[i], point);
                        var away = Vector3.DistanceSquared(near, point);
                        if (away < distance)
                            (best, distance, found) = (_inCells[i], away, near);
                    }
                }
            }
        }
        return best;
    }

    /// <summary>
    /// Nearest point in space, not seen from above: the foot of the perpendicular if it falls
    /// inside the triangle, otherwise the best point on the three edges.
    /// </summary>
    Vector3 Closest(int triangle, Vector3 p)
    {
        var (a, b, c) = (_corners[triangle * 3], _corners[triangle * 3 + 1], _corners[triangle * 3 + 2]);
        var normal = Vector3.Cross(b - a, c - a);
        var over = p - normal * (Vector3.Dot(p - a, normal) / MathF.Max(1e-12f, normal.LengthSquared()));
        if (
            Vector3.Dot(Vector3.Cross(b - a, over - a), normal) >= 0
            && Vector3.Dot(Vector3.Cross(c - b, over - b), normal) >= 0
            && Vector3.Dot(Vector3.Cross(a - c, over - c), normal) >= 0
        )
            return over;
        var (ab, bc, ca) = (OnEdge(a, b), OnEdge(b, c), OnEdge(c, a));
        var (dab, dbc, dca) = (Vector3.DistanceSquared(ab, p), Vector3.DistanceSquared(bc, p), Vector3.DistanceSquared(ca, p));
        return dab <= dbc && dab <= dca ? ab
            : dbc <= dca ? bc
            : ca;

        Vector3 OnEdge(Vector3 from, Vector3 to)
        {
            var way = to - from;
            return from + way * Maths.Clamp01(Vector3.Dot(p - from, way) / MathF.Max(1e-12f, way.LengthSquared()));
        }
    }

    /// <summary>Walks in a straight line over the mesh, from a point in the given triangle. <paramref name="end"/> is the last point that
    /// is known to be walkable. If an edge blocks the way, <paramref name="edge"/> is its direction.</summary>
    public WalkResult Walk(ref int triangle, Vector2 from, Vector2 to, int areas, out Vector2 end, out Vector2 edge)
    {
        (end, edge) = (from, default);
        var way = to - from;
        var reached = 0f;
        // From outside a triangle, its edges stop nothing.
        for (var steps = 0; steps < 10_000 && Touches(triangle, end); steps++)
        {
            // The triangle is passed by reference and moves along with the walk, so after Free it
            // is the one that contains the target.
            if (Contains(triangle, to))
            {
                end = to;
                return WalkResult.Free;
            }
            var (exit, side) = (float.MaxValue, -1);
            for (var i = 0; i < 3; i++)
            {
                var (a, b) = (Flat(_corners[triangle * 3 + i]), Flat(_corners[triangle * 3 + (i + 1) % 3]));
                var along = b - a;
                // Only edges with the target on their outer side can be crossed on the way there.
                if (Cross(along, to - a) >= -Rounding)
                    continue;
                // Rounding may have put the walk just beyond this edge already. Then it leaves the triangle at once.
                var inside = Cross(along, from - a);
                // Fraction of the whole way, measured from its beginning and not from the current
                // triangle. If the start is 3 inside the edge and the target 1 beyond it, t is 3 /
                // (3 + 1) = 0.75. The smallest t is the edge crossed first.
                var t = inside > 0 ? inside / (inside - Cross(along, to - a)) : 0;
                if (t < exit)
                    (exit, side) = (t, i);
            }
            // Rounding can yield an exit before the previous one; the walk must not go backwards.
            reached = MathF.Max(reached, exit);
            end = from + way * reached;
            var (start, stop) = (Flat(_corners[triangle * 3 + side]), Flat(_corners[triangle * 3 + (side + 1) % 3]));
            var next = Across(triangle, start, stop, end, areas);
            if (next < 0)
            {
                edge = Maths.Unit(stop - start);
                return WalkResult.Blocked;
            }
            triangle = next;
        }
        return WalkResult.Lost;
    }

    /// <summary>Whether a point lies in the triangle or right beside it.</summary>
    bool Touches(int triangle, Vector2 p) => Contains(triangle, p) || Vector2.DistanceSquared(Within(triangle, p), p) <= 4 * Near * Near;

    /// <summary>The point of the triangle that is nearest to this one, seen from above.</summary>
    public Vector2 Within(int triangle, Vector2 p)
    {
        if (Contains(triangle, p))
            return p;
        var (best, distance) = (p, float.MaxValue);
        for (var i = 0; i < 3; i++)
        {
            var a = Flat(_corners[triangle * 3 + i]);
            var along = Flat(_corners[triangle * 3 + (i + 1) % 3]) - a;
            // The lower limit avoids dividing by zero for an edge without length.
            var near = a + along * Maths.Clamp01(Vector2.Dot(p - a, along) / MathF.Max(1e-12f, along.LengthSquared()));
            if (Vector2.DistanceSquared(near, p) is var away && away < distance)
                (best, distance) = (near, away);
        }
        return best;
    }

    /// <summary>The neighbour behind a point of an edge, or -1. An edge may have several.</summary>
    int Across(int triangle, Vector2 start, Vector2 stop, Vector2 point, int areas)
    {
        var along = Maths.Unit(stop - start);
        // Starting at Near lets the point lie up to 2 cm beyond the end of a stretch, so that the
        // walk doesn't stop at the joint between two neighbours.
        var (best, distance) = (-1, Near);
        for (var i = _firstLink[triangle]; i < _firstLink[triangle + 1]; i++)
        {
            var link = _links[i];
            // Keeps links to permitted areas that lie along this edge; links over the triangle's
            // other two edges fail the tests of distance or direction.
            if (
                (areas & 1 << _areas[link.Other]) == 0
                || MathF.Abs(Cross(along, link.A - start)) > Near
                || MathF.Abs(Cross(along, link.B - start)) > Near
                || Vector2.Dot(along, link.B - link.A) <= 0
            )
                continue;
            // Negative inside the stretch, positive beyond its ends. For a stretch from 1 to 3 and
            // a point at 1.5 it is -0.5. The smallest value wins, which is the neighbour that the
            // point is deepest in.
            var beside = MathF.Max(Vector2.Dot(along, link.A - point), Vector2.Dot(along, point - link.B));
            if (beside <= distance)
                (best, distance) = (link.Other, beside);
        }
        return best;
    }

    /// <summary>Finds the corner points of a path from start to goal, or to the reachable point nearest to the goal.</summary>
    public PathStatus FindPath(int start, Vector3 from, int goal, Vector3 to, int areas, List<Vector3> corners)
    {
        // An A* search, where the cost is the length of the line through the entry points and the
        // estimate adds the straight distance to the goal. The start must be a valid triangle; a
        // goal that is never reached, such as -1, gives a partial path.
        corners.Clear();
        _search++;
        // The previous search may have stopped with entries left.
        _open.Clear();
        var target = Flat(to);
        (_cost[start], _stamp[start], _cameFrom[start], _entry[start]) = (0, _search, -1, Flat(from));
        _open.Enqueue(start, 0);
        var (nearest, nearestAway) = (start, Vector2.Distance(Flat(from), target));
        while (_open.TryDequeue(out var triangle, out var estimate))
        {
            if (triangle == goal)
            {
                nearest = goal;
                break;
            }
            var away = Vector2.Distance(_entry[triangle], target);
            // The queue can't change a priority, so a triangle is queued again when a cheaper way
            // to it is found. This skips the outdated entry.
            if (estimate > _cost[triangle] + away + 0.01f)
                continue;
            // Remembers the triangle entered closest to the target, as the destination if the goal
            // can't be reached.
            if (away < nearestAway)
                (nearest, nearestAway) = (triangle, away);
            for (var i = _firstLink[triangle]; i < _firstLink[triangle + 1]; i++)
            {
                var link = _links[i];
                if ((areas & 1 << _areas[link.Other]) == 0)
                    continue;
                // Enter the next triangle where the straight line to the goal crosses the shared edge, or at the nearest end of that edge.
                var along = link.B - link.A;
                // Projects a point one tenth of the way to the target onto the shared stretch, and
                // keeps 10% away from its ends. From (2, 5) towards (42, -5) that point is (6, 4),
                // so a stretch from (0, 0) to (10, 0) is entered at 0.6, that is (6, 0).
                var entry =
                    link.A
                    + along
                        * Math.Clamp(
                            Vector2.Dot(_entry[triangle] + (target - _entry[triangle]) * 0.1f - link.A, along)
                                / MathF.Max(1e-6f, along.LengthSquared()),
                            0.1f,
                            0.9f
                        );
                var cost = _cost[triangle] + Vector2.Distance(_entry[triangle], entry);
                if (_stamp[link.Other] == _search && _cost[link.Other] <= cost)
                    continue;
                (_cost[link.Other], _stamp[link.Other], _cameFrom[link.Other], _entry[link.Other], _through[link.Other]) = (
                    cost,
                    _search,
                    triangle,
                    entry,
                    link
                );
                _open.Enqueue(link.Other, cost + Vector2.Distance(entry, target));
            }
        }
        var complete = nearest == goal;
        if (!complete)
            target = Flat(Closest(nearest, to));
        _portals.Clear();
        // Follows the search backwards. The start has cost 0, which nothing can undercut, so its
        // -1 stays and ends the loop.
        for (var t = nearest; _cameFrom[t] >= 0; t = _cameFrom[t])
            _portals.Add(_through[t]);
        _portals.Reverse();
        Pull(Flat(from), target, corners, start, nearest);
        // Pull takes heights from the mesh; the ends get the exact points that were asked for.
        corners[0] = from;
        if (complete)
            corners[^1] = to;
        Shorten(start, areas, corners);
        return complete ? PathStatus.Complete : PathStatus.Partial;
    }

    /// <summary>Removes corners that can be bypassed in a straight line: the search runs from triangle to triangle and doesn't notice
    /// them.</summary>
    void Shorten(int start, int areas, List<Vector3> corners)
    {
        for (var i = 0; i + 2 < corners.Count; i++)
        {
            var triangle = i == 0 ? start : Nearest(corners[i], 1, areas, out _);
            // Tries the farthest corner first. If corner 3 can be reached directly from corner 0,
            // corners 1 and 2 are removed.
            for (var far = corners.Count - 1; triangle >= 0 && far > i + 1; far--)
            {
                // Walk changes the triangle, and the next attempt needs the original one.
                var there = triangle;
                if (Walk(ref there, Flat(corners[i]), Flat(corners[far]), areas, out _, out _) != WalkResult.Free)
                    continue;
                corners.RemoveRange(i + 1, far - i - 1);
                break;
            }
        }
        // Merges corners less than 1 mm apart by removing the earlier one. The first corner is
        // never removed, and the last one stays too, so a path keeps at least two.
        for (var i = corners.Count - 1; i > 1; i--)
            if (Vector3.DistanceSquared(corners[i], corners[i - 1]) < 1e-6f)
                corners.RemoveAt(i - 1);
    }

    /// <summary>Straightens the path through the shared edges of its triangles, so that it bends only at corners.</summary>
    void Pull(Vector2 from, Vector2 to, List<Vector3> corners, int start, int goal)
    {
        void Add(Vector2 point, int triangle) => corners.Add(new Vector3(point.X, Height(triangle, point), point.Y));
        Add(from, start);
        // Keeps a funnel from the apex through the shared edges passed so far, bounded by left and
        // right. Each edge can narrow it. When one side would cross the other, the other side's
        // point becomes a corner and the new apex. From (0, 0) through an edge with right (2, -1)
        // and left (2, 1) to (3, 5), the target lies left of the left side, so the path bends at
        // (2, 1).
        var (apex, left, right) = (from, from, from);
        var (leftAt, rightAt) = (0, 0);
        // The target counts as a last edge without width, hence <= instead of <.
        for (var i = 0; i <= _portals.Count; i++)
        {
            // Triangles are wound anticlockwise seen from above, so the end of each shared edge is always on the left.
            var (newLeft, newRight) = i < _portals.Count ? (_portals[i].B, _portals[i].A) : (to, to);
            // The new right point isn't outside the funnel, so it may narrow it. An apex equal to
            // right means that the side has not opened yet.
            if (Cross(right - apex, newRight - apex) >= 0)
            {
                if (apex == right || Cross(left - apex, newRight - apex) < 0)
                    (right, rightAt) = (newRight, i);
                else
                {
                    // The height comes from the triangle behind the edge that supplied the corner.
                    // The loop then resumes after that edge, because later edges must be judged
                    // again from the new apex.
                    Add(left, leftAt < _portals.Count ? _portals[leftAt].Other : goal);
                    (apex, i) = (left, leftAt);
                    (left, right, rightAt) = (apex, apex, leftAt);
                    continue;
                }
            }
            // The same for the left side, with the signs reversed.
            if (Cross(left - apex, newLeft - apex) <= 0)
            {
                if (apex == left || Cross(right - apex, newLeft - apex) > 0)
                    (left, leftAt) = (newLeft, i);
                else
                {
                    Add(right, rightAt < _portals.Count ? _portals[rightAt].Other : goal);
                    (apex, i) = (right, rightAt);
                    (left, right, leftAt) = (apex, apex, rightAt);
                }
            }
        }
        Add(to, goal);
    }
}
