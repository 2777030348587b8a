using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Makes the mesh of a <see cref="Flesh"/>, with a limited number of triangles, sharp borders between colours, and soft shade in
/// creases.</summary>
sealed class Skin(Flesh flesh)
{
    /// <summary>The width of the grid's cells in metres. Smaller details are lost.</summary>
    public float Cell = 0.009f;
    public int Triangles = 600;
    public bool Mirrored = true;

    /// <summary>Parts that lie under something else and need no mesh.</summary>
    public Func<Vector3, bool>? Hidden;

    /// <summary>Where to keep more detail than elsewhere.</summary>
    public Func<Vector3, float>? Care;

    /// <summary>How strongly each point glows.</summary>
    public Func<Vector3, float>? Glow;

    /// <summary>For broken stone: the angle in degrees from which two faces meet in a sharp edge; 0 for never.</summary>
    public float Facets;

    /// <summary>Another body that casts shade on this one.</summary>
    public Flesh? Shade;

    /// <summary>How dark creases are, and the radius over which normals are smoothed.</summary>
    public float Depth = 0.62f,
        Smooth = 0.004f;

    /// <summary>How much red remains in the shade; living skin has more.</summary>
    public float Warmth = 0.14f;

    /// <summary>The smallest cosine between a vertex's normal and its face; 1 gives flat faces.</summary>
    public float Crease = 0.4f;

    readonly List<(Func<Vector3, float> Inside, Color Paint, bool Steel)> _regions = [];

    /// <summary>Paints the area where a function is above 0, with a sharp border.</summary>
    public Skin Region(Color paint, Func<Vector3, float> inside, bool steel = false)
    {
        _regions.Add((inside, paint, steel));
        return this;
    }

    /// <summary>The brightness of steel, which reflects the bright sky, the dark ground, and the horizon between them.</summary>
    public static float Gleam(Vector3 normal) =>
        0.62f + 0.3f * Math.Clamp(normal.Y * 0.8f + 0.5f, 0, 1) + 0.26f * MathF.Exp(-MathF.Pow((normal.Y - 0.22f) / 0.16f, 2));

    public void Onto(Shape shape, Func<Vector3, ReadOnlySpan<float>, Hold> hold)
    {
        var (fine, squares) = flesh.Surface(Cell, Mirrored, Hidden);
        var (half, corners) = Simplify.Mesh(fine, squares, Mirrored ? Triangles / 2 : Triangles, Mirrored, Care);
        var rough = half.ToArray();
        for (var i = 0; i < half.Length; i++)
        for (var step = 0; step < 2; step++)
        {
            var slope = flesh.Slope(half[i], 0.002f);
            var moved = half[i] - slope * (Math.Clamp(flesh.Distance(half[i]), -0.01f, 0.01f) / MathF.Max(0.3f, slope.LengthSquared()));
            half[i] = Mirrored && half[i].X == 0 ? moved with { X = 0 } : moved;
        }
        // Points move onto the surface, except where that would flip a triangle.
        for (var i = 0; i < corners.Length; i += 3)
        {
            var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
            if (
                Vector3.Dot(Vector3.Cross(half[b] - half[a], half[c] - half[a]), Vector3.Cross(rough[b] - rough[a], rough[c] - rough[a]))
                <= 0
            )
                (half[a], half[b], half[c]) = (rough[a], rough[b], rough[c]);
        }
        List<Vector3> points = [.. half];
        List<(int A, int B, int C, int Region)> triangles = [];
        for (var i = 0; i < corners.Length; i += 3)
            triangles.Add((corners[i], corners[i + 1], corners[i + 2], -1));
        if (Mirrored)
        {
            var other = new int[half.Length];
            for (var i = 0; i < half.Length; i++)
                if (half[i].X == 0)
                    other[i] = i;
                else
                {
                    other[i] = points.Count;
                    points.Add(half[i] with { X = -half[i].X });
                }
            for (var i = 0; i < corners.Length; i += 3)
                triangles.Add((other[corners[i]], other[corners[i + 2]], other[corners[i + 1]], -1));
        }
        for (var region = 0; region < _regions.Count; region++)
            triangles = Split(points, triangles, region);

        var numbers = new Dictionary<(int, int), (int Number, Vector3 Normal, Color Paint, Hold Hold)>();
        var (sides, leans) = Facets > 0 ? Sides(points, triangles) : ([], []);
        Span<float> limbs = stackalloc float[64];
        Span<int> made = stackalloc int[3];
        for (var i = 0; i < triangles.Count; i++)
        {
            var (a, b, c, region) = triangles[i];
            var face = Maths.Unit(Vector3.Cross(points[b] - points[a], points[c] - points[a]));
            var corner = 0;
            foreach (var v in (ReadOnlySpan<int>)[a, b, c])
            {
                var key = (v, Facets > 0 ? sides[i * 3 + corner] : region);
                if (!numbers.TryGetValue(key, out var point))
                {
                    limbs.Clear();
                    shape.Glow = Glow?.Invoke(points[v]) ?? 0;
                    var normal = Maths.Unit(Facets > 0 ? leans[v][sides[i * 3 + corner]] : flesh.Slope(points[v], Smooth));
                    var paint = flesh.Describe(points[v], limbs);
                    paint = Lit(region < 0 ? paint : _regions[region].Paint, points[v], normal, region >= 0 && _regions[region].Steel);
                    var held = hold(points[v], limbs);
                    numbers.Add(key, point = (shape.Point(points[v], normal, paint, held), normal, paint, held));
                }
                // Where the surface turns sharply, a face gets vertices of its own, or it would be lit from behind.
                var facing = Vector3.Dot(point.Normal, face);
                made[corner++] =
                    facing > Crease
                        ? point.Number
                        : shape.Point(points[v], Maths.Unit(point.Normal + face * (0.6f + Crease - facing)), point.Paint, point.Hold);
            }
            shape.Triangle(made[0], made[1], made[2]);
        }
    }

    /// <summary>Groups the faces around each point: those with similar directions share a vertex and its normal.</summary>
    (int[] Sides, List<Vector3>[] Leans) Sides(List<Vector3> points, List<(int A, int B, int C, int Region)> triangles)
    {
        var (sides, leans, limit) = (
            new int[triangles.Count * 3],
            points.Select(_ => new List<Vector3>()).ToArray(),
            MathF.Cos(Facets * Maths.DegToRad)
        );
        for (var i = 0; i < sides.Length; i++)
        {
            var (a, b, c, _) = triangles[i / 3];
            var (known, flat) = (
                leans[
                    i % 3 == 0 ? a
                    : i % 3 == 1 ? b
                    : c
                ],
                Vector3.Cross(points[b] - points[a], points[c] - points[a])
            );
            sides[i] = known.FindIndex(lean => Vector3.Dot(Maths.Unit(lean), Maths.Unit(flat)) > limit);
            if (sides[i] >= 0)
                known[sides[i]] += flat;
            else
            {
                sides[i] = known.Count;
                known.Add(flat);
            }
        }
        return (sides, leans);
    }

    Color Lit(Color paint, Vector3 at, Vector3 normal, bool steel)
    {
        var shade = 0f;
        foreach (var (far, share) in (ReadOnlySpan<(float, float)>)[(0.014f, 0.3f), (0.035f, 0.35f), (0.08f, 0.35f)])
        {
            var free = flesh.Distance(at + normal * far);
            if (Shade is not null)
                free = MathF.Min(free, Shade.Distance(at + normal * far) + 0.006f);
            shade += share * Math.Clamp(1 - free / far, 0, 1.2f);
        }
        shade = Depth * MathF.Min(1, shade * 1.25f);
        var light = steel ? Gleam(normal) : 1 + 0.07f * normal.Y;
        // Shade is warmer than light.
        return new(
            MathF.Min(1, paint.R * light * (1 - shade * (1 - Warmth))),
            MathF.Min(1, paint.G * light * (1 - shade)),
            MathF.Min(1, paint.B * light * (1 - shade * 0.95f)),
            1
        );
    }

    List<(int, int, int, int)> Split(List<Vector3> points, List<(int A, int B, int C, int Region)> triangles, int region)
    {
        var inside = _regions[region].Inside;
        var values = points.Select(inside).ToList();
        var cuts = new Dictionary<(int, int), int>();
        var result = new List<(int, int, int, int)>(triangles.Count);
        // Points close to the border are moved onto it, to avoid very thin triangles.
        foreach (var (a, b, c, _) in triangles)
        foreach (var (from, to) in (ReadOnlySpan<(int, int)>)[(a, b), (b, c), (c, a), (b, a), (c, b), (a, c)])
            if (values[from] * values[to] < 0 && MathF.Abs(values[from]) < 0.12f * MathF.Abs(values[from] - values[to]))
                values[from] = 0;
        int Cut(int a, int b)
        {
            var key = (Math.Min(a, b), Math.Max(a, b));
            if (cuts.TryGetValue(key, out var number))
                return number;
            var (from, to, low, high) = (points[key.Item1], points[key.Item2], values[key.Item1], values[key.Item2]);
            for (var i = 0; i < 8; i++)
            {
                var middle = (from + to) / 2;
                if (inside(middle) is var value && value < 0 == low < 0)
                    (from, low) = (middle, value);
                else
                    (to, high) = (middle, value);
            }
            cuts.Add(key, points.Count);
            points.Add((from + to) / 2);
            values.Add(0);
            return points.Count - 1;
        }
        foreach (var (a, b, c, old) in triangles)
        {
            if (values[a] <= 0 && values[b] <= 0 && values[c] <= 0)
            {
                result.Add((a, b, c, old));
                continue;
            }
            if (values[a] >= 0 && values[b] >= 0 && values[c] >= 0)
            {
                result.Add((a, b, c, region));
                continue;
            }
            // The triangle's corners and its crossings with the border, in order, form a polygon on each side.
            List<int> within = [],
                without = [];
            foreach (var (v, next) in (ReadOnlySpan<(int, int)>)[(a, b), (b, c), (c, a)])
            {
                if (values[v] >= 0)
                    within.Add(v);
                if (values[v] <= 0)
                    without.Add(v);
                if (values[v] * values[next] < 0)
                {
                    var cut = Cut(v, next);
                    within.Add(cut);
                    without.Add(cut);
                }
            }
            for (var i = 2; i < within.Count; i++)
                result.Add((within[0], within[i - 1], within[i], region));
            for (var i = 2; i < without.Count; i++)
                result.Add((without[0], without[i - 1], without[i], old));
        }
        return result;
    }
}
