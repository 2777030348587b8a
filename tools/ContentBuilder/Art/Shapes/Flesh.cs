/*
 * Models a body as an ordered list of distance functions and turns it into a triangle mesh; Hold
 * packs the bones of a vertex. With, Soft and On choose the paint, blend and limb that Put stores
 * with the solids added after them. Join folds the list into one distance, in which a carving only
 * cuts what came before it, so the order of calls shapes the body. Surface samples that distance
 * on a grid and meshes its zero level, while Distance, Slope and Describe answer for single
 * points.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>A vertex's bones (four at most) and their weights.</summary>
readonly record struct Hold(uint Bones, Vector4 Shares)
{
    /// <summary>
    /// Keeps the three largest shares above 0.02 and scales them to a sum of 1; the fourth place
    /// stays bone 0 with share 0. Shares of 0.1, 0.6, 0.01 and 0.3 give bones 1, 3 and 0, packed as
    /// 1 | 3 &lt;&lt; 8 = 769. At least one share must pass 0.02, or the division is 0 / 0, and
    /// bone numbers must stay below 256 to fit their eight bits.
    /// </summary>
    public static Hold Of(ReadOnlySpan<float> shares)
    {
        Span<int> best = stackalloc int[3];
        best.Fill(-1);
        // A bone that beats a slot takes it, and the one pushed out tries the next slot. On a tie
        // the earlier bone stays in front.
        for (var i = 0; i < shares.Length; i++)
        for (var (slot, bone) = (0, i); slot < best.Length && shares[i] > 0.02f; slot++)
            if (best[slot] < 0 || shares[bone] > shares[best[slot]])
            {
                (best[slot], bone) = (bone, best[slot]);
                if (bone < 0)
                    break;
            }
        Vector4 found = default;
        for (var i = 0; i < best.Length; i++)
            found[i] = best[i] < 0 ? 0 : shares[best[i]];
        return new(
            (uint)(Math.Max(0, best[0]) | Math.Max(0, best[1]) << 8 | Math.Max(0, best[2]) << 16),
            found / (found.X + found.Y + found.Z)
        );
    }
}

/// <summary>A body described by the distance to its surface. It is made of solids that blend into each other, as a shoulder does into its
/// arm. <see cref="Skin"/> makes its mesh.</summary>
sealed class Flesh
{
    /// <summary>
    /// Center and Reach form a ball that lets Join skip the solid without calling Distance. The
    /// ball must enclose the solid, or parts of it go missing.
    /// </summary>
    readonly record struct Solid(Func<Vector3, float> Distance, Vector3 Center, float Reach, float Melt, int Kind, Color Paint, int Limb);

    readonly record struct Stain(Func<Vector3, float> Share, Color Paint);

    const int Adds = 0,
        Carves = 1;
    readonly List<Solid> _solids = [];
    readonly List<Stain> _stains = [];

    public Color Paint = Color.White;

    /// <summary>How far the next solids blend into the earlier ones, in metres.</summary>
    public float Melt = 0.02f;

    /// <summary>The limb that the next solids belong to.</summary>
    public int Limb;
    /// <summary>
    /// The bounds start inside out, so the first solid sets both corners.
    /// </summary>
    public Vector3 Low = new(float.MaxValue),
        High = new(float.MinValue);

    public Flesh With(Color paint)
    {
        Paint = paint;
        return this;
    }

    public Flesh Soft(float melt)
    {
        Melt = melt;
        return this;
    }

    public Flesh On(int limb)
    {
        Limb = limb;
        return this;
    }

    /// <summary>
    /// Adds a solid with the settings in force. Two solids at equal distance bulge by a quarter of
    /// Melt, 0.005 for 0.02, which the margin of 0.4 covers. A carving only takes away, so it
    /// leaves the bounds alone.
    /// </summary>
    Flesh Put(Func<Vector3, float> distance, Vector3 low, Vector3 high, int kind = Adds)
    {
        // Distance would otherwise go on using the cached array, without the new solid.
        _all = null;
        _solids.Add(new(distance, (low + high) / 2, Vector3.Distance(low, high) / 2, Melt, kind, Paint, Limb));
        // Solids swell where they blend, so the bounds need a margin.
        if (kind == Adds)
            (Low, High) = (Vector3.Min(Low, low - new Vector3(Melt * 0.4f)), Vector3.Max(High, high + new Vector3(Melt * 0.4f)));
        return this;
    }

    /// <summary>Two balls and the hull between them. A flat one is thinner in one direction.</summary>
    static Func<Vector3, float> Limbs(Vector3 a, Vector3 b, float ra, float rb, Vector3 thin, float flat)
    {
        // Avoids a division by zero when both ends coincide; the result is then about a ball of
        // the larger radius.
        var length = MathF.Max(1e-4f, Vector3.Distance(a, b));
        var way = (b - a) / length;
        var slope = Math.Clamp((ra - rb) / length, -0.95f, 0.95f);
        // The nearest point on a tapered side isn't straight across the axis but shifted towards
        // the thick end. Radii 0.3 and 0.1 over a length of 0.4 give slope 0.5 and lean 0.577, so
        // a point 0.2 off the axis is measured from 0.115 nearer to a.
        var lean = slope / MathF.Sqrt(1 - slope * slope);
        return p =>
        {
            // Below 1, flat stretches space along thin by 1 / flat, which thins the solid by that
            // factor. So flat must be above 0 and thin must have length 1.
            var from = p - a;
            if (flat < 1)
                from += thin * Vector3.Dot(from, thin) * (1 / flat - 1);
            var along = Vector3.Dot(from, way);
            var across = MathF.Sqrt(MathF.Max(0, from.LengthSquared() - along * along));
            var at = Math.Clamp(along - across * lean, 0, length);
            var out_ = from - way * at;
            var far = MathF.Max(1e-5f, out_.Length());
            var distance = far - (ra + (rb - ra) * at / length);
            if (flat >= 1)
                return distance;
            // Stretched space overstates distances along thin, so they are divided by the stretch
            // in this direction: 2 for flat 0.5, straight along thin.
            var tilt = Vector3.Dot(out_, thin) / far;
            return distance / MathF.Sqrt(1 - tilt * tilt + tilt * tilt / (flat * flat));
        };
    }

    /// <summary>Adds all solids of another body.</summary>
    public Flesh And(Flesh other)
    {
        // Carvings of the other body now come after this body's solids and cut them too. Its
        // stains are not taken over.
        _all = null;
        _solids.AddRange(other._solids);
        (Low, High) = (Vector3.Min(Low, other.Low), Vector3.Max(High, other.High));
        return this;
    }

    public Flesh Bone(Vector3 a, Vector3 b, float ra, float rb, float flat = 1, Vector3 thin = default)
    {
        thin = thin == default ? Vector3.UnitZ : Maths.Unit(thin);
        var (ca, cb) = (new Vector3(ra), new Vector3(rb));
        return Put(Limbs(a, b, ra, rb, thin, flat), Vector3.Min(a - ca, b - cb), Vector3.Max(a + ca, b + cb));
    }

    /// <summary>A tapering line through points, for locks of hair, horns and fingers.</summary>
    public Flesh Strand(ReadOnlySpan<Vector3> points, float from, float to, float flat = 1, Vector3 thin = default, float belly = 0)
    {
        const int steps = 3;
        // Each gap between points becomes three bones, so four points give nine, and i = 4 is part
        // 1 at t = 1/3. A single point adds nothing.
        var count = (points.Length - 1) * steps;
        var (before, radius) = (points[0], from);
        for (var i = 1; i <= count; i++)
        {
            var (part, t) = ((i - 1) / steps, ((i - 1) % steps + 1f) / steps);
            var at = Maths.Curve(
                points[Math.Max(0, part - 1)],
                points[part],
                points[part + 1],
                points[Math.Min(points.Length - 1, part + 2)],
                t
            );
            // The belly adds its full amount halfway along and nothing at the ends. Each bone
            // starts with the radius at which the last one ended, so the outline has no steps.
            var next = from + (to - from) * i / count + belly * MathF.Sin(MathF.PI * i / count);
            Bone(before, at, radius, next, flat, thin);
            (before, radius) = (at, next);
        }
        return this;
    }

    static Func<Vector3, float> Egg(Vector3 center, Vector3 radius, Quaternion turn) =>
        p =>
        {
            // Turns the point into the egg's own frame and scales it so that the surface lies at
            // length 1.
            var q = Vector3.Transform(p - center, Quaternion.Conjugate(turn)) / radius;
            var (k, slope) = (q.Length(), (q / radius).Length());
            // Dividing by the slope turns the scaled length back into metres. For a ball this is
            // exactly the distance to the centre minus the radius; for other eggs the sign is
            // right and the amount an estimate. At the centre the slope is 0, so the smallest
            // radius is used.
            return slope < 1e-4f ? -MathF.Min(radius.X, MathF.Min(radius.Y, radius.Z)) : k * (k - 1) / slope;
        };

    public Flesh Ball(float x, float y, float z, float rx, float ry, float rz, float pitch = 0, float yaw = 0, float roll = 0)
    {
        var (center, radius) = (new Vector3(x, y, z), new Vector3(rx, ry, rz));
        var turn = Maths.Euler(pitch, yaw, roll);
        // However it is turned, an egg stays within the ball of its longest radius.
        var reach = pitch == 0 && yaw == 0 && roll == 0 ? radius : new Vector3(MathF.Max(rx, MathF.Max(ry, rz)));
        return Put(Egg(center, radius, turn), center - reach, center + reach);
    }

    /// <summary>A rock with flat sides. Each seed gives another shape.</summary>
    public Flesh Stone(Vector3 center, Vector3 radius, int seed, float pitch = 0, float yaw = 0, float roll = 0)
    {
        // The seed fixes the draws, so changing their order or number changes the shape of
        // existing stones.
        var (random, turn) = (new Random(seed), Quaternion.Conjugate(Maths.Euler(pitch, yaw, roll)));
        var sides = new (Vector3 Way, float Far)[15];
        for (var i = 0; i < sides.Length; i++)
        {
            // The directions of the sides: spread evenly over a ball, then shifted at random.
            var (y, around) = (1 - (i + 0.5f) * 2 / sides.Length, i * 2.39996f + random.NextSingle() * 0.7f);
            var (s, c) = MathF.SinCos(around);
            var way = Maths.Unit(new Vector3(s * MathF.Sqrt(1 - y * y), y, c * MathF.Sqrt(1 - y * y)) / radius);
            // The length is how far out a plane facing this way touches the egg. Taking 0.78 to
            // 0.95 of it moves the side inwards, so it cuts a flat face.
            sides[i] = (way, (way * radius).Length() * (0.78f + random.NextSingle() * 0.17f));
        }
        var reach = new Vector3(MathF.Max(radius.X, MathF.Max(radius.Y, radius.Z)) * 1.25f);
        return Put(
            p =>
            {
                var (q, far) = (Vector3.Transform(p - center, turn), float.MinValue);
                foreach (var (way, at) in sides)
                    far = MathF.Max(far, Vector3.Dot(q, way) - at);
                // A point is inside only when it lies behind all sides, so the largest plane
                // distance counts.
                return far;
            },
            center - reach,
            center + reach
        );
    }

    /// <summary>Removes a ball from the body.</summary>
    public Flesh Carve(float x, float y, float z, float rx, float ry, float rz, float pitch = 0, float yaw = 0, float roll = 0)
    {
        var center = new Vector3(x, y, z);
        return Put(
            Egg(center, new(rx, ry, rz), Maths.Euler(pitch, yaw, roll)),
            center - new Vector3(MathF.Max(rx, MathF.Max(ry, rz))),
            center + new Vector3(MathF.Max(rx, MathF.Max(ry, rz))),
            Carves
        );
    }

    /// <summary>Removes everything in front of a plane.</summary>
    public Flesh Cut(Vector3 at, Vector3 way)
    {
        way = Maths.Unit(way);
        // The value is negative on the side that way points to, and Join removes that side. The
        // box gives a Reach of 15.6, so the cut is only certain to act that far from at.
        return Put(p => Vector3.Dot(at - p, way), at - new Vector3(9), at + new Vector3(9), Carves);
    }

    /// <summary>A solid made of rings from bottom to top, for garments and turned objects. Each ring has its height, half its width, its
    /// extent in front and behind, and the depth of the folds that run down the solid.</summary>
    public Flesh Loft(
        ReadOnlySpan<(float Y, float Width, float Front, float Back, float Fold)> rings,
        int folds = 0,
        float turn = 0,
        Vector3 at = default,
        float edge = 0.008f,
        float square = 2
    )
    {
        // The function below can't capture a span, so it gets a copy. It needs at least two rings
        // with rising heights, since t divides by their difference.
        var rows = rings.ToArray();
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var (y, width, front, back, fold) in rows)
            (low, high) = (
                Vector3.Min(low, at + new Vector3(-width - fold, y, -back - fold)),
                Vector3.Max(high, at + new Vector3(width + fold, y, front + fold))
            );
        return Put(
            p =>
            {
                p -= at;
                var (bottom, top) = (rows[0].Y, rows[^1].Y);
                // Beyond the ends the nearest end ring counts. With rings at 0, 0.5 and 1, a
                // height of 0.7 gives i = 1 and t = 0.4.
                var y = Math.Clamp(p.Y, bottom, top);
                var i = 0;
                while (i < rows.Length - 2 && rows[i + 1].Y < y)
                    i++;
                var t = (y - rows[i].Y) / (rows[i + 1].Y - rows[i].Y);
                var (a, b, c, d) = (rows[Math.Max(0, i - 1)], rows[i], rows[i + 1], rows[Math.Min(rows.Length - 1, i + 2)]);
                var ring = Maths.Curve(
                    new(a.Width, a.Front, a.Back),
                    new(b.Width, b.Front, b.Back),
                    new(c.Width, c.Front, c.Back),
                    new(d.Width, d.Front, d.Back),
                    t
                );
                var depth = p.Z > 0 ? ring.Y : ring.Z;
                if (folds > 0)
                {
                    // A wave round the ring moves the outline in and out by the fold depth. It
                    // meets itself at the back because folds is a whole number.
                    var fold = (b.Fold + (c.Fold - b.Fold) * t) * MathF.Sin(MathF.Atan2(p.X / ring.X, p.Z / depth) * folds + turn);
                    (ring.X, depth) = (ring.X + fold, depth + fold);
                }
                var (u, v) = (MathF.Abs(p.X) / ring.X, MathF.Abs(p.Z) / depth);
                // A square of 2 gives an ellipse, and larger values come closer to a rectangle.
                var k = square == 2 ? MathF.Sqrt(u * u + v * v) : MathF.Pow(MathF.Pow(u, square) + MathF.Pow(v, square), 1 / square);
                var slope = MathF.Sqrt(u * u / (ring.X * ring.X) + v * v / (depth * depth));
                var side = slope < 1e-4f ? -MathF.Min(ring.X, depth) : k * (k - 1) / slope;
                var end = MathF.Max(bottom - p.Y, p.Y - top);
                // The edge between the side and an end is rounded.
                var (sx, sy) = (MathF.Max(0, side + edge), MathF.Max(0, end + edge));
                // Away from the edge this equals the larger of side and end. Where both are 0 it
                // gives 0.0033 for an edge of 0.008, so the sharp corner falls outside.
                return MathF.Min(MathF.Max(side, end), -edge) + MathF.Sqrt(sx * sx + sy * sy);
            },
            low,
            high
        );
    }

    /// <summary>Tints the surface within a ball, fading towards its edge.</summary>
    public Flesh Tint(Color paint, float x, float y, float z, float rx, float ry, float rz, float strength = 1, float hard = 0)
    {
        var (center, radius) = (new Vector3(x, y, z), new Vector3(rx, ry, rz));
        // The share is full up to hard of the radius and then falls to 0 at the rim: with hard
        // 0.5, 0.75 of the way out gets half the strength. So hard must stay below 1.
        return Tint(paint, p => strength * Math.Clamp((1 - ((p - center) / radius).Length()) / (1 - hard), 0, 1));
    }

    public Flesh Tint(Color paint, Func<Vector3, float> share)
    {
        _stains.Add(new(share, paint));
        return this;
    }

    /// <summary>
    /// Folds the solids in list order into one distance; an empty list gives 1000, far outside.
    /// </summary>
    float Join(ReadOnlySpan<Solid> solids, Vector3 p)
    {
        var all = 1e3f;
        foreach (ref readonly var solid in solids)
        {
            // Solids that are too far away to change the result are skipped.
            var least = Vector3.Distance(p, solid.Center) - solid.Reach;
            if (least > (solid.Kind == Carves ? -all : all) + solid.Melt)
                continue;
            var d = solid.Distance(p);
            if (solid.Kind == Carves)
            {
                var near = MathF.Max(0, solid.Melt - MathF.Abs(all + d));
                all = MathF.Max(all, -d) + (solid.Melt > 0 ? near * near / (solid.Melt * 4) : 0);
            }
            else
            {
                // The smaller distance wins, lowered where both differ by less than Melt. With
                // both at 0 and Melt 0.02 the result is -0.005, which fills the crease. Carving
                // mirrors this with the larger value and a raised result.
                var near = MathF.Max(0, solid.Melt - MathF.Abs(all - d));
                all = MathF.Min(all, d) - (solid.Melt > 0 ? near * near / (solid.Melt * 4) : 0);
            }
        }
        return all;
    }

    /// <summary>
    /// A copy of _solids that Distance makes on demand; whatever changes the list must reset it to
    /// null.
    /// </summary>
    Solid[]? _all;

    /// <summary>The distance from a point to the surface; negative inside the body.</summary>
    public float Distance(Vector3 p) => Join(_all ??= [.. _solids], p);

    /// <summary>
    /// Points out of the body, since the distance grows that way. It isn't scaled to length 1 and
    /// costs six calls of Distance.
    /// </summary>
    public Vector3 Slope(Vector3 p, float step) =>
        new Vector3(
            Distance(p + Vector3.UnitX * step) - Distance(p - Vector3.UnitX * step),
            Distance(p + Vector3.UnitY * step) - Distance(p - Vector3.UnitY * step),
            Distance(p + Vector3.UnitZ * step) - Distance(p - Vector3.UnitZ * step)
        ) / (2 * step);

    /// <summary>The colour and limbs of a point, blended from the nearest solids.</summary>
    public Color Describe(Vector3 p, Span<float> limbs)
    {
        // The limbs span needs a place for each limb number in use. Values already in it are kept
        // when larger, so the caller clears it first. The body must have a solid, or the colour is
        // 0 / 0.
        Span<float> far = stackalloc float[_solids.Count];
        var nearest = float.MaxValue;
        for (var i = 0; i < far.Length; i++)
        {
            var solid = _solids[i];
            // Carvings and solids more than 0.06 away get no weight. If that rules out all of
            // them, each difference below is 0 and all solids count equally.
            far[i] = solid.Kind != Adds || Vector3.Distance(p, solid.Center) - solid.Reach > 0.06f ? float.MaxValue : solid.Distance(p);
            nearest = MathF.Min(nearest, far[i]);
        }
        var (color, sum) = (Vector4.Zero, 0f);
        for (var i = 0; i < far.Length; i++)
        {
            var paint = _solids[i].Paint;
            // A solid 0.01 behind the nearest one keeps 0.03 of its weight for colour but 0.55 for
            // limbs, so paint changes sharply while limbs pass softly into each other.
            var sharp = MathF.Exp((nearest - far[i]) * 350);
            color += new Vector4(paint.R, paint.G, paint.B, 1) * sharp;
            sum += sharp;
            limbs[_solids[i].Limb] = MathF.Max(limbs[_solids[i].Limb], MathF.Exp((nearest - far[i]) * 60));
        }
        color /= sum;
        var found = new Color(color.X, color.Y, color.Z, 1);
        // Stains lie over each other in the order they were added.
        foreach (var stain in _stains)
            found = Color.Lerp(found, stain.Paint, Math.Clamp(stain.Share(p), 0, 1));
        return found;
    }

    /// <summary>A mesh of quads round the surface, one for each edge of the grid that crosses it. Of a mirrored body only the right half is
    /// made; its middle column lies on the mirror plane.</summary>
    public (List<Vector3> Points, List<int> Triangles) Surface(float cell, bool mirrored, Func<Vector3, bool>? hidden)
    {
        const int block = 6;
        var start = Low - new Vector3(cell * 2);
        // Puts the mirror plane through the middle of the first column of cells, whose points
        // Point then moves onto it.
        if (mirrored)
            start.X = -cell / 2;
        var size = High + new Vector3(cell * 2) - start;
        int Blocks(float length) => (int)(length / (cell * block)) + 1;
        var (bx, by, bz) = (Blocks(size.X), Blocks(size.Y), Blocks(size.Z));
        var (nx, ny, nz) = (bx * block + 1, by * block + 1, bz * block + 1);
        var values = new float[nx * ny * nz];
        // Blocks that are skipped below keep this 1 and so count as outside.
        Array.Fill(values, 1f);
        int At(int x, int y, int z) => (z * ny + y) * nx + x;
        Vector3 Place(int x, int y, int z) => start + new Vector3(x, y, z) * cell;
        var solids = _solids.ToArray();
        var near = new Solid[solids.Length];
        // Half the diagonal of a cube is 0.866 of its side, so this ball round the middle covers
        // the block.
        var reach = cell * block * 0.87f;
        for (var z = 0; z < bz; z++)
        for (var y = 0; y < by; y++)
        for (var x = 0; x < bx; x++)
        {
            var middle = Place(x * block, y * block, z * block) + new Vector3(cell * block / 2);
            var far = Join(solids, middle);
            // No surface can be this near unless the block itself reaches 1 m from its middle, so
            // cell must stay below about 0.19.
            if (far > 1)
                continue;
            var amount = 0;
            // Keeps only solids that can touch a surface within this block, in their old order,
            // because carvings depend on it.
            foreach (var solid in solids)
                if (Vector3.Distance(middle, solid.Center) - solid.Reach < reach + solid.Melt + MathF.Max(0, far))
                    near[amount++] = solid;
            var some = near.AsSpan(0, amount);
            // So far from the surface the whole block lies on one side, and only the sign matters
            // to the mesh, so one value serves all its corners.
            var skip = MathF.Abs(far) > reach * 1.4f;
            for (var k = 0; k <= block; k++)
            for (var j = 0; j <= block; j++)
            for (var i = 0; i <= block; i++)
                values[At(x * block + i, y * block + j, z * block + k)] = skip
                    ? far
                    : Join(some, Place(x * block + i, y * block + j, z * block + k));
        }

        List<Vector3> points = [];
        List<bool> under = [];
        List<int> triangles = [];
        var numbers = new Dictionary<int, int>();
        // Gives the one mesh point of a cell, the mean of the places where the surface crosses its
        // twelve edges. Neighbouring squares share it through numbers.
        int Point(int x, int y, int z)
        {
            if (numbers.TryGetValue(At(x, y, z), out var number))
                return number;
            var (sum, count) = (Vector3.Zero, 0);
            void Cross(int ax, int ay, int az, int cx, int cy, int cz)
            {
                var (a, b) = (values[At(x + ax, y + ay, z + az)], values[At(x + cx, y + cy, z + cz)]);
                if (a < 0 == b < 0)
                    return;
                // Finds where the value passes 0 along the edge: -0.002 and 0.006 cross at 0.25.
                // The signs differ here, so a - b isn't 0.
                sum += Vector3.Lerp(new(ax, ay, az), new(cx, cy, cz), a / (a - b));
                count++;
            }
            for (var i = 0; i < 4; i++)
            {
                var (u, v) = (i & 1, i >> 1);
                Cross(0, u, v, 1, u, v);
                Cross(u, 0, v, u, 1, v);
                Cross(u, v, 0, u, v, 1);
            }
            var at = start + (new Vector3(x, y, z) + sum / Math.Max(1, count)) * cell;
            // Points exactly on the plane let the mirrored half join without a gap.
            if (mirrored && x == 0)
                at.X = 0;
            numbers.Add(At(x, y, z), points.Count);
            points.Add(at);
            under.Add(hidden is not null && hidden(at));
            return points.Count - 1;
        }
        void Square(int a, int b, int c, int d, bool turned)
        {
            // A square goes only when all four corners are hidden, so the visible part keeps its
            // border.
            if (under[a] && under[b] && under[c] && under[d])
                return;
            // Turning the order keeps the front of the square facing out of the body. The split
            // below then takes the shorter diagonal.
            if (turned)
                (b, d) = (d, b);
            triangles.AddRange(
                Vector3.DistanceSquared(points[a], points[c]) <= Vector3.DistanceSquared(points[b], points[d])
                    ? [a, b, c, a, c, d]
                    : [a, b, d, b, c, d]
            );
        }
        // Each grid edge needs cells on both sides, so the outermost layer is left out; the margin
        // of two cells round the bounds keeps the surface away from it.
        for (var z = 1; z < nz - 1; z++)
        for (var y = 1; y < ny - 1; y++)
        for (var x = 1; x < nx - 1; x++)
        {
            var inside = values[At(x, y, z)] < 0;
            if (inside != values[At(x + 1, y, z)] < 0)
                Square(Point(x, y - 1, z - 1), Point(x, y, z - 1), Point(x, y, z), Point(x, y - 1, z), !inside);
            if (inside != values[At(x, y + 1, z)] < 0)
                Square(Point(x - 1, y, z - 1), Point(x - 1, y, z), Point(x, y, z), Point(x, y, z - 1), !inside);
            if (inside != values[At(x, y, z + 1)] < 0)
                Square(Point(x - 1, y - 1, z), Point(x, y - 1, z), Point(x, y, z), Point(x - 1, y, z), !inside);
        }
        // Points that belong only to hidden squares or dropped pieces stay in the list, so that
        // the triangle numbers remain valid.
        return (points, Whole(points.Count, triangles));
    }

    /// <summary>Drops the tiny separate pieces that remain of tips thinner than the grid.</summary>
    static List<int> Whole(int points, List<int> triangles)
    {
        // Each point leads to another of its piece, up to one that leads to itself and stands for
        // the whole piece.
        var (lead, size) = (new int[points], new int[points]);
        for (var i = 0; i < points; i++)
            lead[i] = i;
        int Find(int v)
        {
            while (lead[v] != v)
                v = lead[v] = lead[lead[v]];
            return v;
        }
        // All three Find results are taken before either write, so both leads end at the third
        // corner's and no loop can form.
        for (var i = 0; i < triangles.Count; i += 3)
            (lead[Find(triangles[i])], lead[Find(triangles[i + 1])]) = (Find(triangles[i + 2]), Find(triangles[i + 2]));
        for (var i = 0; i < triangles.Count; i += 3)
            size[Find(triangles[i])]++;
        var whole = new List<int>(triangles.Count);
        // Pieces under 40 triangles, or 20 squares, are dropped whatever their size in metres. A
        // body that small as a whole disappears too.
        for (var i = 0; i < triangles.Count; i += 3)
            if (size[Find(triangles[i])] >= 40)
                whole.AddRange([triangles[i], triangles[i + 1], triangles[i + 2]]);
        return whole;
    }
}
