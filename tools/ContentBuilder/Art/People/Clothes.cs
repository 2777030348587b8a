/*
 * Makes garments in two ways. Gown, Cowl and Fur work on Flesh solids, which the caller must still
 * skin, while Cape, Mantle, Pauldron, Belt and Pouch write finished surfaces straight into a
 * Shape. The sheets are described by a local function of u, across the cloth, and v, down it,
 * which Tailor.Sheet samples, together with a function that gives bone weights for a point.
 * Measures are in the coordinates of the standing body, so a garment fits when it gets the same
 * breadth b as the trunk under it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Garments that several classes or townsfolk share.</summary>
static partial class Humans
{
    /// <summary>Bone weights of a thing that hangs on a single limb.</summary>
    public static Func<Vector3, Hold> By(int limb) =>
        p =>
        {
            // The span is cleared because stackalloc does not promise zeroed memory. The limb must
            // be from 0 to 15, or indexing throws when the weights are first asked for.
            Span<float> limbs = stackalloc float[16];
            limbs.Clear();
            limbs[limb] = 1;
            return Carry(p, limbs);
        };

    /// <summary>A skirt with folds, from the waist down, wider at the hem.</summary>
    public static Flesh Gown(float b, Color paint, float hem, float wide, int folds = 9, float waist = 0.145f, float top = 1.06f)
    {
        var f = new Flesh { Paint = paint, Limb = SkirtLimb };
        var rings = new (float, float, float, float, float)[6];
        for (var i = 0; i < 6; i++)
        {
            // t runs from 0 at the hem to 1 at the top, so the rings go upwards.
            var t = i / 5f;
            // The width goes from wide at the hem to waist * b at the top, plus a bulge for the
            // hips that peaks at 0.03 at height 0.93. With b 0.95, wide 0.27 and hem 0.12, the top
            // ring is 0.138 plus 0.004 of remaining bulge.
            var (out_, hips) = (
                waist * b + (wide - waist * b) * MathF.Pow(1 - t, 0.9f),
                0.03f * MathF.Exp(-MathF.Pow((hem + (top - hem) * t - 0.93f) / 0.09f, 2))
            );
            // Depths are 0.84 and 0.9 of the width at the hem but 0.72 and 0.76 at the waist, so
            // the skirt turns from flat to nearly round. Folds deepen downwards, from 0.002 to
            // 0.022.
            rings[i] = (
                hem + (top - hem) * t,
                out_ + hips,
                (out_ + hips) * (0.72f + 0.12f * (1 - t)),
                (out_ + hips) * (0.76f + 0.14f * (1 - t)),
                0.002f + 0.02f * (1 - t)
            );
        }
        return f.Loft(rings, folds, 0.6f, edge: 0.01f);
    }

    /// <summary>Cloth that hangs from the shoulders down the back.</summary>
    public static void Cape(Shape s, float b, float length, float wide, Color paint, Color hem, Color inside, float off = 0.02f)
    {
        // Here v is 0 at the shoulders and 1 at the hem, and u is 0 at the spine.
        Vector3 At(float u, float v)
        {
            var fall = v * length;
            var half = (0.155f * b + (wide - 0.155f * b) * MathF.Pow(v, 0.8f));
            // Folds fade in from the shoulders and reach full depth at v 0.45, so the top edge
            // lies smooth.
            var fold = MathF.Cos(u * 8) * 0.018f * MathF.Min(1, v * 2.2f);
            // The cape bends round the shoulders above and stands off the legs below.
            var round = MathF.Cos(u * 1.25f);
            // Dividing by 0.95, about the sine of 1.25, makes u = 1 land at x = half. For b 1 the
            // middle of the back starts at z -0.138; a cape at least 0.45 long ends at -0.276 with
            // the default off.
            return new(
                MathF.Sin(u * 1.25f) / 0.95f * half,
                1.455f - fall + 0.012f * round * (1 - v),
                0.05f - round * (0.188f + 0.03f * (b - 1)) - v * 0.1f - off * MathF.Min(1, fall / 0.45f) - fold
            );
        }
        Tailor.Sheet(s, At, 11, 4, paint, hem, 0.05f, inside, By(CapeLimb));
    }

    /// <summary>A short cape round both shoulders, open in front.</summary>
    static void Mantle(Shape s, float b, float length, Color paint, Color hem, float open = 0.25f, int points = 0, float lift = 0)
    {
        // The cape's profile: along the shoulder, round it, and down.
        (float Side, float Deep, float Up)[] line =
        [
            (0.07f, 0.066f, 1.52f),
            (0.165f, 0.112f, 1.496f),
            (0.248f, 0.148f, 1.458f),
            (0.288f, 0.168f, 1.458f - length * 0.4f),
            (0.306f, 0.182f, 1.458f - length),
        ];
        // u 0 is the middle of the back and the ends stop short of the front by open radians each,
        // so the default 0.25 leaves a gap of 0.5 radians.
        Vector3 At(float u, float v)
        {
            var (sine, cosine) = MathF.SinCos(u * (MathF.PI - open));
            // Picks one of the four segments of the profile. The limit of 3 lets v = 1 use the
            // last segment with t = 1 instead of reading past the array.
            var i = Math.Min((int)(v * 4), 3);
            var t = v * 4 - i;
            var (side, deep, up) = (
                float.Lerp(line[i].Side, line[i + 1].Side, t),
                float.Lerp(line[i].Deep, line[i + 1].Deep, t),
                float.Lerp(line[i].Up, line[i + 1].Up, t)
            );
            // Raises the cloth between the points, more towards the hem, which leaves jagged tips
            // hanging; 0 points gives a plain edge.
            var jag = points > 0 ? MathF.Abs(MathF.Sin(u * points)) * 0.05f * v : 0;
            // Behind the neck and in front of it no shoulder holds the cape up, so it lies lower there.
            return new(
                sine * side * (0.4f + 0.6f * b),
                up + lift + jag - 0.03f * v * cosine * cosine,
                -0.012f - cosine * (deep + lift) + MathF.Cos(u * 16) * 0.005f * v
            );
        }
        Tailor.Sheet(s, At, 16, 3, paint, hem, 0.09f, Color.Lerp(paint, Color.Black, 0.5f), Shoulders);
        // Above the arms the cape moves with them a little.
        static Hold Shoulders(Vector3 p)
        {
            // The arm's weight grows from 0 at 0.14 from the middle to 1.6 at 0.26, against a
            // constant 1 for the trunk, so the outer cloth follows the arm without leaving the
            // body.
            Span<float> limbs = stackalloc float[16];
            limbs.Clear();
            limbs[TrunkLimb] = 1;
            limbs[ArmLimb] = Ramp(0.14f, 0.26f, MathF.Abs(p.X)) * 1.6f;
            return Carry(p, limbs);
        }
    }

    /// <summary>Shoulder armour of overlapping plates.</summary>
    public static void Pauldron(Shape s, int x, float b, float size, int plates, Color paint, Color rim, bool steel = true)
    {
        var hold = By(ArmLimb);
        // Builds from the lowest plate to the top one; with 0 plates nothing is drawn.
        for (var i = plates - 1; i >= 0; i--)
        {
            // Angles are in degrees from straight up. Each plate spans 1.35 steps, so it overlaps
            // the next by 0.35: three plates cover 8 to 47.7, 37.4 to 77.1 and 66.8 to 106.5.
            // Lower plates are 3.5% smaller each, which tucks them under the one above.
            var (from, to, radius) = (8 + i * 100f / (plates + 0.4f), 8 + (i + 1.35f) * 100f / (plates + 0.4f), size * (1 - i * 0.035f));
            Vector3 At(float u, float v)
            {
                // Points lie on a slightly stretched ball around the shoulder: u goes from back to
                // front and v from the top down the outer side.
                var (sa, ca) = MathF.SinCos(u * 1.28f);
                var (sb, cb) = MathF.SinCos((from + (to - from) * v) * Maths.DegToRad);
                return new(
                    x * (0.165f + 0.045f * (b - 1) + sb * ca * radius * 1.16f),
                    1.385f + cb * ca * radius * 1.05f,
                    sa * radius * 1.02f
                );
            }
            Tailor.Sheet(
                s,
                At,
                5,
                2,
                paint,
                rim,
                0.16f,
                Color.Lerp(paint, Color.Black, 0.6f),
                hold,
                new(x * 0.16f, 1.36f, 0),
                steel,
                false
            );
        }
    }

    /// <summary>The area of a sleeveless garment with an open neck: above 0 inside it.</summary>
    public static Func<Vector3, float> Sleeveless(float b, float neck = 0.05f) =>
        p =>
            MathF.Min(
                0.152f * (1 + (b - 1) * 0.8f) + MathF.Max(0, 1.34f - p.Y) * 0.35f - MathF.Abs(p.X),
                MathF.Max(-p.Z, 1.49f - neck - p.Y + MathF.Abs(p.X) * 1.1f)
            );

    /// <summary>
    /// The solid must cross height y in front of the body, since both the strap and the place of
    /// the buckle are measured from it.
    /// </summary>
    public static void Belt(Shape s, Flesh on, float y, float width, Color paint, Color buckle, float lift = 0.007f)
    {
        Tailor.Band(s, on, new(0, y, 0), new(0, 1, 0.06f), width, lift, paint, 18);
        // Finds the front of the cloth by walking back from z 0.25, each step 0.8 of the remaining
        // distance. With the surface at 0.12, z goes to 0.146, then to about 0.125. Max stops it
        // from moving forward again once it is inside.
        var z = 0.25f;
        for (var step = 0; step < 30; step++)
            z -= MathF.Max(0, on.Distance(new(0, y, z)) * 0.8f);
        // The bone stays on the hips after the call, so a caller that adds chest pieces must set
        // it again.
        s.Bone = Hips;
        // The smaller dark box reaches slightly further forward than the buckle, so it shows as
        // the buckle's centre.
        s.With(buckle)
            .Box(0, y, z + lift + 0.004f, width * 1.25f, width * 1.25f, 0.012f, 0.92f)
            .With(Color.Lerp(buckle, Color.Black, 0.55f))
            .Box(0, y, z + lift + 0.0085f, width * 0.72f, width * 0.72f, 0.008f, 1);
    }

    /// <summary>
    /// The sign of z decides which way the flap and clasp face. A z of 0 would leave the clasp in
    /// the middle of the bag.
    /// </summary>
    static void Pouch(Shape s, float x, float y, float z, float size, Color paint, Color clasp)
    {
        s.Bone = Hips;
        s.With(paint)
            .Ball(x, y, z, size, size * 1.05f, size * 0.62f, 8, 5)
            .With(Color.Lerp(paint, Color.Black, 0.25f))
            .Ball(x, y + size * 0.45f, z + size * 0.06f * MathF.Sign(z), size * 1.05f, size * 0.55f, size * 0.68f, 8, 4);
        s.With(clasp).Ball(x, y + size * 0.1f, z + MathF.Sign(z) * size * 0.66f, size * 0.18f, size * 0.18f, size * 0.12f, 5, 3);
    }

    /// <summary>A ring of soft cloth round the neck: a scarf, or a hood that is down.</summary>
    static Flesh Cowl(Color paint, float wide, float thick, float y = 1.49f)
    {
        var f = new Flesh
        {
            Paint = paint,
            Limb = TrunkLimb,
            Melt = 0.01f,
        };
        // Each side adds half of an upper roll and half of a wider, lower one. The halves begin
        // and end at x 0, so they close into rings at throat and nape.
        foreach (var x in Both)
        {
            f.Strand(
                [
                    new(0, y - 0.012f, wide * 0.86f),
                    new(x * wide * 0.78f, y, wide * 0.45f),
                    new(x * wide * 0.9f, y + 0.014f, -0.035f),
                    new(x * wide * 0.5f, y + 0.016f, -wide * 1.15f),
                    new(0, y + 0.014f, -wide * 1.3f),
                ],
                thick,
                thick * 1.1f,
                0.85f,
                Vector3.UnitY
            );
            f.Strand(
                [
                    new(0, y - 0.058f, wide * 1.3f),
                    new(x * wide * 0.85f, y - 0.036f, wide * 0.95f),
                    new(x * wide * 1.36f, y - 0.018f, -0.02f),
                    new(x * wide * 0.9f, y - 0.012f, -wide * 1.3f),
                    new(0, y - 0.02f, -wide * 1.65f),
                ],
                thick * 0.92f,
                thick,
                0.85f,
                Vector3.UnitY
            );
        }
        return f;
    }

    /// <summary>Tufts of fur along a line.</summary>
    static void Fur(Flesh f, ReadOnlySpan<Vector3> line, float length, float thick, int tufts, Vector3 from)
    {
        for (var i = 0; i < tufts; i++)
        {
            // Tufts sit in the middle of equal shares of the line, not on its ends: 4 tufts on 3
            // points give t 0.25, 0.75, 1.25 and 1.75. The line needs at least two points.
            var t = (i + 0.5f) / tufts * (line.Length - 1);
            var part = Math.Min((int)t, line.Length - 2);
            var root = Vector3.Lerp(line[part], line[part + 1], t - part);
            // Tufts point away from from. The remainder gives a fixed cycle of lengths, 0.85,
            // 0.97, 1.09, 0.91 and 1.03, so they look uneven but come out the same on each run.
            var out_ = Maths.Unit(root - from) * length * (0.85f + 0.3f * (i * 7 % 5 / 5f));
            f.Strand(
                [root, root + out_ * 0.6f + new Vector3(0, 0.012f, 0), root + out_ + new Vector3(0, -length * 0.45f, 0)],
                thick,
                0.003f
            );
        }
    }
}
