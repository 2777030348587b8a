/*
 * Lowers the triangle count of a mesh by merging the two ends of an edge again and again, cheapest
 * edge first, where the cost is mainly the squared distance to the planes of the triangles around
 * both ends. Mesh hands copies to Collapse and packs what is left, while Coarser calls Collapse
 * directly with a loss and uses the returned numbers to find existing vertices. Collapse sums the
 * planes of each point, then adds walls along open edges, and only then queues edges, because
 * costs depend on finished sums and border marks. Its local functions share and rely on the same
 * arrays, which each merge changes in place.
 */
using System.Numerics;

namespace Vandor.ContentBuilder;

/// <summary>Reduces the points of a fine mesh, beginning with those that change its shape least.</summary>
static partial class Simplify
{
    /// <summary>The sum of the squared distances to many planes, as one quadratic function.</summary>
    struct Planes
    {
        /// <summary>
        /// The upper half of a symmetric 4x4 matrix; the lower half would repeat it, so Error
        /// counts the mixed terms twice.
        /// </summary>
        double _xx,
            _xy,
            _xz,
            _xw,
            _yy,
            _yz,
            _yw,
            _zz,
            _zw,
            _ww;

        /// <summary>
        /// The normal must have length 1, or the result would not be a distance. Any point on the
        /// plane will do for the position.
        /// </summary>
        public void Add(Vector3 normal, Vector3 at, double weight)
        {
            double x = normal.X,
                y = normal.Y,
                z = normal.Z,
                w = -Vector3.Dot(normal, at);
            (_xx, _xy, _xz, _xw) = (_xx + weight * x * x, _xy + weight * x * y, _xz + weight * x * z, _xw + weight * x * w);
            (_yy, _yz, _yw, _zz, _zw, _ww) = (
                _yy + weight * y * y,
                _yz + weight * y * z,
                _yw + weight * y * w,
                _zz + weight * z * z,
                _zw + weight * z * w,
                _ww + weight * w * w
            );
        }

        public static Planes operator +(Planes a, Planes b) =>
            new()
            {
                _xx = a._xx + b._xx,
                _xy = a._xy + b._xy,
                _xz = a._xz + b._xz,
                _xw = a._xw + b._xw,
                _yy = a._yy + b._yy,
                _yz = a._yz + b._yz,
                _yw = a._yw + b._yw,
                _zz = a._zz + b._zz,
                _zw = a._zw + b._zw,
                _ww = a._ww + b._ww,
            };

        /// <summary>
        /// For the plane y = 2 with weight 1, _yy is 1, _yw is -2 and _ww is 4, so a point at y = 5
        /// gives 25 - 20 + 4 = 9, the square of its distance 3.
        /// </summary>
        public readonly double Error(Vector3 p)
        {
            double x = p.X,
                y = p.Y,
                z = p.Z;
            return _xx * x * x
                + _yy * y * y
                + _zz * z * z
                + 2 * (_xy * x * y + _xz * x * z + _yz * y * z + _xw * x + _yw * y + _zw * z)
                + _ww;
        }
    }

    /// <summary>Reduces a mesh to a number of triangles. In half of a mirrored mesh, points on the plane x = 0 stay on it. More detail is
    /// kept where <paramref name="care"/> is high.</summary>
    public static (Vector3[] Points, int[] Triangles) Mesh(
        List<Vector3> from,
        List<int> faces,
        int target,
        bool mirrored,
        Func<Vector3, float>? care
    )
    {
        // Collapse overwrites both arrays, so it gets copies and the caller's lists stay as they
        // are.
        var (points, triangles) = (from.ToArray(), faces.ToArray());
        Collapse(points, triangles, target, mirrored, care);
        var (numbers, kept, result) = (new Dictionary<int, int>(), new List<Vector3>(), new List<int>());
        for (var t = 0; t < triangles.Length / 3; t++)
        for (var c = 0; c < 3 && triangles[t * 3] >= 0; c++)
        {
            // Points are renumbered in the order of their first use, which drops those that no
            // triangle uses any more: a single remaining triangle 5, 9, 2 becomes 0, 1, 2.
            var v = triangles[t * 3 + c];
            if (!numbers.TryGetValue(v, out var number))
            {
                numbers.Add(v, number = kept.Count);
                kept.Add(points[v]);
            }
            result.Add(number);
        }
        return ([.. kept], [.. result]);
    }

    /// <summary>Merges points until few enough triangles are left; removed triangles become -1. With <paramref name="loss"/>, which returns
    /// the additional cost of a merge, points don't move: one takes the place of the other.</summary>
    /// <returns>For each point, the number of the point that replaces it.</returns>
    static int[] Collapse(
        Vector3[] points,
        int[] triangles,
        int target,
        bool mirrored,
        Func<Vector3, float>? care,
        Func<int, int, double>? loss = null
    )
    {
        var (left, places) = (triangles.Length / 3, Enumerable.Range(0, points.Length).ToArray());
        // For each point, the triangles that use it. Each triangle must have three different
        // points, or it would be listed twice at one of them.
        var around = new List<int>[points.Length];
        for (var i = 0; i < around.Length; i++)
            around[i] = new(8);
        for (var i = 0; i < triangles.Length; i++)
            around[triangles[i]].Add(i / 3);
        var planes = new Planes[points.Length];
        Vector3 Cross(int t) =>
            Vector3.Cross(points[triangles[t * 3 + 1]] - points[triangles[t * 3]], points[triangles[t * 3 + 2]] - points[triangles[t * 3]]);
        for (var t = 0; t < left; t++)
        {
            var cross = Cross(t);
            var area = cross.Length();
            if (area < 1e-12f)
                continue;
            // If points don't move, small faces weigh as much as large ones, so that eyes and hems last.
            for (var c = 0; c < 3; c++)
            {
                var at = triangles[t * 3 + c];
                planes[at].Add(cross / area, points[at], loss is not null ? 1 : area * (care?.Invoke(points[at]) ?? 1));
            }
        }
        bool Middle(int v) => mirrored && points[v].X == 0;
        // Counts the triangles at the edge between two points: 1 means an open edge, 0 that they
        // aren't joined.
        int Shared(int a, int b)
        {
            var count = 0;
            foreach (var t in around[a])
                if (triangles[t * 3] == b || triangles[t * 3 + 1] == b || triangles[t * 3 + 2] == b)
                    count++;
            return count;
        }

        var border = new bool[points.Length];
        for (var t = 0; t < left; t++)
        for (var c = 0; c < 3; c++)
        {
            var (a, b) = (triangles[t * 3 + c], triangles[t * 3 + (c + 1) % 3]);
            if (Shared(a, b) != 1 || Middle(a) && Middle(b))
                continue;
            border[a] = border[b] = true;
            // A plane through the open edge, at right angles to its triangle. Without it, points
            // could slide inwards across a flat surface at no cost and the outline would shrink.
            var wall = Vector3.Cross(points[b] - points[a], Cross(t));
            if (wall.Length() is var length and > 1e-12f)
            {
                var weight = loss is null ? 1e-4 : 1;
                planes[a].Add(wall / length, points[a], weight);
                planes[b].Add(wall / length, points[a], weight);
            }
        }

        var queue = new PriorityQueue<(int A, int B, int Stamp, Vector3 At), double>();
        var stamps = new int[points.Length];
        void Offer(int a, int b)
        {
            var (middleA, middleB) = (Middle(a), Middle(b));
            // Two points of the middle or of a border may merge only along an open edge. Merging
            // them across the surface would pinch it together.
            if ((middleA && middleB || border[a] && border[b]) && Shared(a, b) != 1)
                return;
            var sum = planes[a] + planes[b];
            var (best, least) = (default(Vector3), double.MaxValue);
            for (var i = 0; i <= 4; i++)
            {
                // If just one end lies on the middle or a border, only its own position is tried.
                // If the two rules demand different ends, no position is left and the edge isn't
                // queued.
                if (middleA != middleB && i != (middleA ? 0 : 4) || border[a] != border[b] && i != (border[a] ? 0 : 4))
                    continue;
                if (loss is not null && i is not (0 or 4))
                    continue;
                var at = Vector3.Lerp(points[a], points[b], i / 4f);
                // Rounding can make the sum slightly negative. The loss takes the point that stays
                // first, and goes through places because a number may by now stand for another
                // original point.
                var error =
                    Math.Max(0, sum.Error(at))
                    + (
                        loss is null ? 0
                        : i == 0 ? loss(places[a], places[b])
                        : loss(places[b], places[a])
                    );
                if (error < least)
                    (best, least) = (at, error);
            }
            var stretch = Vector3.DistanceSquared(points[a], points[b]);
            // The small extra cost grows with the fourth power of the length, so on flat surfaces,
            // where errors are near zero, short edges go first.
            if (least < double.MaxValue)
                queue.Enqueue((a, b, stamps[a] + stamps[b], best), least + stretch * stretch * 1e-3);
        }
        void OfferAll(int v, bool all)
        {
            foreach (var t in around[v])
                for (var c = 0; c < 3; c++)
                    if (triangles[t * 3 + c] is var other && other != v && (all || other > v))
                        Offer(Math.Min(v, other), Math.Max(v, other));
        }
        for (var v = 0; v < points.Length; v++)
            OfferAll(v, false);

        // Whether moving a point would tilt one of its triangles by more than about 75 degrees, as
        // when it flips over. Triangles that also contain the other point are skipped, since the
        // merge removes them.
        bool Turns(int v, int other, Vector3 at)
        {
            foreach (var t in around[v])
            {
                var (a, b, c) = (triangles[t * 3], triangles[t * 3 + 1], triangles[t * 3 + 2]);
                if (a == other || b == other || c == other)
                    continue;
                var before = Cross(t);
                var (pa, pb, pc) = (a == v ? at : points[a], b == v ? at : points[b], c == v ? at : points[c]);
                var after = Vector3.Cross(pb - pa, pc - pa);
                if (Vector3.Dot(before, after) < 0.25f * before.Length() * after.Length())
                    return true;
            }
            return false;
        }
        var (seen, look) = (new int[points.Length], 0);
        // Counts the different points joined to both a and b. Raising the mark on each call saves
        // clearing the array, and resetting an entry to 0 keeps it from being counted twice.
        int Neighbours(int a, int b)
        {
            look++;
            foreach (var t in around[a])
                for (var c = 0; c < 3; c++)
                    seen[triangles[t * 3 + c]] = look;
            seen[a] = seen[b] = 0;
            var count = 0;
            foreach (var t in around[b])
                for (var c = 0; c < 3; c++)
                {
                    ref var other = ref seen[triangles[t * 3 + c]];
                    if (other != look)
                        continue;
                    other = 0;
                    count++;
                }
            return count;
        }
        // A merge inside the surface removes two triangles, so the result can fall one below the
        // target. It stays above it if the queue runs out first.
        while (left > target && queue.TryDequeue(out var next, out _))
        {
            var (a, b, stamp, at) = next;
            // Stamps only grow, so an equal sum means that neither point has changed since the
            // offer. Outdated offers stay in the queue and are dropped here.
            if (around[a].Count == 0 || around[b].Count == 0 || stamps[a] + stamps[b] != stamp)
                continue;
            // An inner edge with two triangles must have exactly two common neighbours. A third
            // would leave triangles folded onto each other after the merge.
            if (Shared(a, b) is var shared && (shared == 0 || Neighbours(a, b) != shared) || Turns(a, b, at) || Turns(b, a, at))
                continue;
            // Only numbers still used in the triangles have a valid entry here; that of b is not
            // updated when it disappears.
            if (at == points[b])
                places[a] = places[b];
            points[a] = at;
            planes[a] += planes[b];
            border[a] |= border[b];
            // Goes through a copy, because removing a triangle also changes the list of b.
            foreach (var t in around[b].ToArray())
            {
                if (triangles[t * 3] == a || triangles[t * 3 + 1] == a || triangles[t * 3 + 2] == a)
                {
                    for (var c = 0; c < 3; c++)
                        around[triangles[t * 3 + c]].Remove(t);
                    triangles[t * 3] = -1;
                    left--;
                    continue;
                }
                for (var c = 0; c < 3; c++)
                    if (triangles[t * 3 + c] == b)
                        triangles[t * 3 + c] = a;
                around[a].Add(t);
            }
            around[b].Clear();
            stamps[a]++;
            // The merge changed the planes of a, so all its edges get new costs. This also gives
            // edges rejected earlier another chance.
            OfferAll(a, true);
        }
        return places;
    }
}
