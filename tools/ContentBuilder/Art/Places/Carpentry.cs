/*
 * Extension methods that draw parts of buildings into a Shape or into the Solid shape of a Site.
 * Away is the base: it turns a quad to the right side, so Beam, Rows and Roof need not care about
 * the order of corners. Roof and Spire describe a curved surface as a function of u and v and let
 * Rows cover it, then add beams and edges. The methods on Site leave their last paint on the
 * shape, so callers set their own colour before they draw on.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Building parts: beams, boards, shingles, stones and cloth.</summary>
static class Carpentry
{
    /// <summary>
    /// Scales red, green and blue and keeps alpha. Values above 1 brighten, and the result is not
    /// limited here.
    /// </summary>
    public static Color Light(this Color color, float light) => new(color.R * light, color.G * light, color.B * light, color.A);

    /// <summary>A quad that faces away from a point.</summary>
    public static void Away(this Shape s, Vector3 from, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        // The two cross products are the normals of the triangles a, b, c and a, c, d. Their sum
        // still gives a direction when one triangle has no area, as at the tip of a spire. If it
        // points towards from, the corners are taken in reverse. They must be given in order
        // around the quad.
        if (Vector3.Dot(Vector3.Cross(b - a, c - a) + Vector3.Cross(c - a, d - a), (a + b + c + d) / 4 - from) >= 0)
            s.Face(a, b, c, d);
        else
            s.Face(a, d, c, b);
    }

    /// <summary>A squared beam. Unless it is <paramref name="free"/>, it lies on a wall and has no back. <paramref name="bow"/> bends it
    /// sideways, like grown wood.</summary>
    public static Shape Beam(this Shape s, Vector3 a, Vector3 b, float wide, float thick, Vector3 front, float bow = 0, bool free = false)
    {
        // side is the direction of the width and deep that of the thickness, towards front. front
        // may be slanted but must not run along the beam, since the cross product would then be
        // zero. The line from a to b lies in the middle of the thickness.
        var along = Maths.Unit(b - a);
        var side = Maths.Unit(Vector3.Cross(along, front));
        var deep = Vector3.Cross(side, along) * (thick / 2);
        if (Vector3.Dot(deep, front) < 0)
            deep = -deep;
        // A bent beam needs joints, so it gets three pieces. The sine is 0 at both ends, which
        // stay at a and b, and 0.87 of bow at the two joints.
        var parts = bow == 0 ? 1 : 3;
        for (var i = 0; i < parts; i++)
        {
            Vector3 On(int part) => Vector3.Lerp(a, b, (float)part / parts) + side * (bow * MathF.Sin(MathF.PI * part / parts));
            var (p, q, w, middle) = (On(i), On(i + 1), side * (wide / 2), (On(i) + On(i + 1)) / 2);
            s.Away(middle, p - w + deep, q - w + deep, q + w + deep, p + w + deep);
            s.Away(middle, p + w + deep, q + w + deep, q + w - deep, p + w - deep);
            s.Away(middle, p - w + deep, q - w + deep, q - w - deep, p - w - deep);
            // The front and the two sides are done. The back and the end caps are added just for
            // free beams, and the caps at the outer ends alone, as the inner joints are hidden.
            if (!free)
                continue;
            s.Away(middle, p - w - deep, q - w - deep, q + w - deep, p + w - deep);
            if (i == 0)
                s.Away(middle, p - w - deep, p - w + deep, p + w + deep, p + w - deep);
            if (i == parts - 1)
                s.Away(middle, q - w - deep, q - w + deep, q + w + deep, q + w - deep);
        }
        return s;
    }

    /// <summary>
    /// high is the length and not the height of the top: with from = 1 and high = 2 the post ends
    /// at y = 3.
    /// </summary>
    public static Shape Post(this Shape s, float x, float z, float high, float thick, float from = 0) =>
        s.Beam(new(x, from, z), new(x, from + high, z), thick, thick, Vector3.UnitZ, 0, true);

    /// <summary>
    /// A round pole that narrows to 85% of its thickness at b, so the order of a and b matters.
    /// </summary>
    public static Shape Pole(this Shape s, Vector3 a, Vector3 b, float thick, int sides = 6) =>
        s.Tube(a, b, [(0, thick), (1, thick * 0.85f)], sides);

    /// <summary>Rows of shingles, slates or straw on a slope. v runs from 0 at the eaves up to 1, u along the roof.</summary>
    public static void Rows(
        this Site site,
        Func<float, float, Vector3> at,
        Vector3 outward,
        int rows,
        int across,
        float thick,
        Color color,
        float ragged = 0.16f,
        float vary = 0.16f
    )
    {
        var s = site.Solid;
        // Rows uses its own low Variety and puts the caller's back at the end. The paint is not
        // put back.
        var before = s.Variety;
        s.Variety = 0.02f;
        // Coarse meshes lose single shingles from afar. These boards below them stay, so that nobody sees through the roof.
        const int boards = 4;
        s.With(color.Light(0.85f));
        for (var i = 0; i < boards * boards; i++)
        {
            // i % 4 is the column and i / 4, a whole number, the row: i = 6 gives u = 0.5 and v =
            // 0.25.
            var (u, v, step) = (i % boards / (float)boards, i / boards / (float)boards, 1f / boards);
            Vector3 a = at(u, v),
                b = at(u + step, v),
                c = at(u + step, v + step),
                d = at(u, v + step);
            var n = Maths.Unit(Vector3.Cross(b - a, c - a));
            // n has a length of 0.05 and points outwards. The boards lie that far below the
            // surface, and n * 20 puts the reference point 1 below it, so they face outwards.
            n *= Vector3.Dot(n, outward) < 0 ? -0.05f : 0.05f;
            s.Away((a + c) / 2 - n * 20, a - n, b - n, c - n, d - n);
        }
        for (var r = 0; r < rows; r++)
        for (var i = 0; i <= across; i++)
        {
            // Odd rows are shifted by half a shingle, so the joints do not line up. That is why i
            // also takes the value across: it adds the last half piece in odd rows. In even rows
            // both ends are clamped to 1 there and the empty piece is skipped.
            var shift = r % 2 == 0 ? 0 : -0.5f;
            var (u0, u1) = (Math.Clamp((i + shift) / across, 0, 1), Math.Clamp((i + 1 + shift) / across, 0, 1));
            if (u1 - u0 < 0.01f)
                continue;
            // The lower edge hangs down by a random part of ragged, and the upper one reaches 8%
            // of a row under the next. With 5 rows, row 2 starts between 0.368 and 0.4 and ends at
            // 0.616. In the lowest row v can go down to -0.04, so at must accept values below 0.
            var (v0, v1) = (Math.Max(-0.04f, (r - ragged * site.Random.NextSingle()) / rows), Math.Min(1, (r + 1.08f) / rows));
            Vector3 a = at(u0, v0),
                b = at(u1, v0),
                c = at(u1, v1),
                d = at(u0, v1);
            var n = Maths.Unit(Vector3.Cross(b - a, d - a));
            if (Vector3.Dot(n, outward) < 0)
                n = -n;
            // The lower edge is lifted by about the full thickness and the upper one by 15% of it,
            // so a shingle lies over the one below.
            var (low, high) = (n * thick * site.Chance(1 - vary, 1 + vary), n * thick * 0.15f);
            s.With(color.Light(site.Chance(0.97f - vary, 0.97f + vary)));
            s.Away(a - n, a + low, b + low, c + high, d + high);
            // This strip closes the lower edge. It darkens the paint set for the shingle just
            // before, so it must come after it.
            s.With(s.Paint.Light(0.72f)).Away((c + d) / 2, a + low, b + low, b - n * 0.02f, a - n * 0.02f);
        }
        s.Variety = before;
    }

    /// <summary>A roof over a rectangle, with its ridge along x. The ridge sags and the eaves curve outwards.</summary>
    public static void Roof(
        this Site site,
        float y,
        float width,
        float depth,
        float high,
        Color color,
        bool thatch = false,
        float sag = 0.14f
    )
    {
        var s = site.Solid;
        var half = depth / 2;
        // v runs from the eaves at 0 to the ridge at 1. The mix of v and v * v is flatter at the
        // eaves: halfway up it gives 0.445 of the height. The sag is full at the middle of the
        // ridge and a quarter of that at the eaves; the fourth power lifts just the ends, by up to
        // 0.1.
        Vector3 On(float u, float v, int side) =>
            new(
                (u - 0.5f) * width * (1 + 0.05f * v),
                y
                    + high * (0.78f * v + 0.22f * v * v)
                    - sag * MathF.Sin(MathF.PI * u) * (0.25f + 0.75f * v)
                    + MathF.Pow(2 * u - 1, 4) * 0.1f,
                side * half * (1 - v)
            );
        // The straight length of the slope sets the number of rows. With depth 4 and high 2 it is
        // 2.83: 5 rows of tiles, while straw would get 2 and is raised to the minimum of 3.
        var slope = MathF.Sqrt(half * half + high * high);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            var outward = new Vector3(0, half, side * high);
            if (thatch)
                site.Rows(
                    (u, v) => On(u, v, side),
                    outward,
                    Math.Max(3, (int)(slope / 1.1f)),
                    (int)(width / 0.24f),
                    0.2f,
                    color,
                    0.09f,
                    0.07f
                );
            else
                site.Rows((u, v) => On(u, v, side), outward, Math.Max(3, (int)(slope / 0.5f)), (int)(width / 0.52f), 0.075f, color);
            // Boards under the roof, and the ends of the rafters.
            s.With(C("5b4433"));
            // The reference point lies above the roof, so these boards face down. Four of them
            // follow the sag of the ridge.
            for (var i = 0; i < 4; i++)
                s.Away(
                    new(0, y + high * 2, side * half),
                    On(i / 4f, 0, side),
                    On((i + 1) / 4f, 0, side),
                    On((i + 1) / 4f, 1, side),
                    On(i / 4f, 1, side)
                );
            // Three pieces follow the curve at each gable, and the lowest starts 0.05 further
            // down.
            foreach (var u in (ReadOnlySpan<float>)[0.006f, 0.994f])
                for (var k = 0; k < 3; k++)
                    s.With(C("6b4d36"))
                        .Beam(On(u, k / 3f - (k == 0 ? 0.05f : 0), side), On(u, (k + 1) / 3f, side), 0.1f, 0.26f, Vector3.UnitY, 0, true);
        }
        // The cover of the ridge: tiles, or straw held by crossed rods.
        var (pieces, far) = (thatch ? (int)(width / 0.7f) : (int)(width / 0.5f), thatch ? 0.62f : 0.26f);
        for (var i = 0; i < pieces; i++)
        {
            // At v = 1 both slopes meet at z = 0, so side 1 serves for the whole ridge.
            var (a, b, up) = (On((float)i / pieces, 1, 1), On((i + 1f) / pieces, 1, 1), new Vector3(0, thatch ? 0.2f : 0.07f, 0));
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            {
                // The cover falls at 0.92 of the slope high / half, so it is a little flatter than
                // the straight roof line.
                var down = new Vector3(0, -far * high / half * 0.92f, side * far);
                s.With(color.Light((thatch ? 0.9f : 0.72f) * site.Chance(0.94f, 1.06f)))
                    .Away((a + b) / 2 - Vector3.UnitY, a + up, b + up, b + up + down, a + up + down);
                if (!thatch)
                    continue;
                // A triangle gives the straw a pointed lower end, and two crossed rods lie
                // slightly above it.
                s.Outward((a + b) / 2 - Vector3.UnitY, a + up + down, b + up + down, (a + b) / 2 + up + down * 1.35f);
                s.With(C("8a6a40"))
                    .Beam(a + up * 1.3f + down * 0.95f, b + up * 1.3f + down * 0.15f, 0.05f, 0.05f, Vector3.UnitY, 0, true)
                    .Beam(a + up * 1.3f + down * 0.15f, b + up * 1.3f + down * 0.95f, 0.05f, 0.05f, Vector3.UnitY, 0, true);
            }
        }
    }

    /// <summary>A four-sided roof that ends in a point.</summary>
    public static void Spire(this Site site, float y, float half, float high, int rows, int across, float thick, Color color)
    {
        // One side is built facing +z and turned four times. It draws just its left edge; the
        // turns supply the other three.
        foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
            site.On(
                0,
                y,
                0,
                yaw,
                () =>
                {
                    // The curve is flat at the eaves and steep at the tip: halfway up it gives
                    // 0.375 of the height.
                    static float Up(float v) => 0.5f * v + 0.5f * v * v;
                    site.Rows(
                        (u, v) => new Vector3((u - 0.5f) * 2 * half * (1 - v), high * Up(v), half * (1 - v)),
                        new(0, half, high),
                        rows,
                        across,
                        thick,
                        color
                    );
                    // The edge lies slightly outside the corner and above the shingles, so it
                    // covers the gap where two sides meet.
                    Vector3 Edge(float v) => new(-half * (1 - v) - 0.01f, high * Up(v) + thick * 0.6f, half * (1 - v) + 0.01f);
                    for (var k = 0; k < 4; k++)
                        site.Solid.With(color.Light(0.75f))
                            .Beam(Edge(k / 4f), Edge((k + 1) / 4f), 0.2f, thick + 0.05f, new(-1, 1, 1), 0, true);
                }
            );
        site.Solid.With(C("5b4433")).Box(0, y + 0.03f, 0, half * 2 - 0.08f, 0.08f, half * 2 - 0.08f);
    }

    /// <summary>A wall of stone rows along x, seen from +z. Most stones are flat, some stand out.</summary>
    public static void Masonry(this Site site, float length, float height, Color color, float stone = 0.62f, float y = 0, float taper = 0)
    {
        var s = site.Solid;
        // Rows are about 0.62 of a stone high, rounded so that they fill the height exactly. A
        // height of 3.6 with stones of 0.7 gives 8 rows.
        var rows = Math.Max(1, (int)MathF.Round(height / (stone * 0.62f)));
        for (var r = 0; r < rows; r++)
        {
            var (low, high) = (y + height * r / rows, y + height * (r + 1) / rows);
            // taper is the share of the width lost at the top. Both edges of a row are scaled, so
            // the sides stay straight.
            var (narrowLow, narrowHigh) = (1 - taper * r / rows, 1 - taper * (r + 1) / rows);
            var from = -length / 2;
            while (from < length / 2 - 0.01f)
            {
                var to = MathF.Min(length / 2, from + stone * site.Chance(0.7f, 1.35f));
                // A rest shorter than 0.35 of a stone is added to this one, so no sliver is left
                // at the end.
                if (length / 2 - to < stone * 0.35f)
                    to = length / 2;
                // About one stone in four stands out by 0.07. It gets a smaller front and four
                // slanted sides, the others a single flat quad.
                var (outer, inset) = (site.Random.Next(4) == 0 ? 0.07f : 0.02f, 0.03f);
                s.With(color.Light(site.Chance(0.82f, 1.1f)));
                Vector3 a = new(from * narrowLow, low, 0),
                    b = new(from * narrowHigh, high, 0),
                    c = new(to * narrowHigh, high, 0),
                    d = new(to * narrowLow, low, 0);
                // The corners have a fixed order that faces +z, and there is no back. A, B, E and
                // D lie in front of a, b, c and d.
                if (outer < 0.05f)
                    s.Face(d, c, b, a);
                else
                {
                    Vector3 A = a + new Vector3(inset, inset, outer),
                        B = b + new Vector3(inset, -inset, outer),
                        D = d + new Vector3(-inset, inset, outer),
                        E = c + new Vector3(-inset, -inset, outer);
                    s.Face(D, E, B, A);
                    s.Face(a, A, B, b);
                    s.Face(b, B, E, c);
                    s.Face(c, E, D, d);
                    s.Face(d, D, A, a);
                }
                from = to;
            }
        }
    }
}
