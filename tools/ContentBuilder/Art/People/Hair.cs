/*
 * Builds the hair and beard geometry of a human head, with the style picked by the strings in the
 * face's Locks and Beard. Bulk and Beard return soft volumes, while PaintHair writes into a Shape:
 * first the bulk it is handed, then single locks through Comb, and last the solid knots and
 * plaits. The locks are thin ribbons along curves through a few hand-placed points, given as scalp
 * angles or as head coordinates. All these numbers assume one fixed head, centred near (0, 1.705,
 * -0.014) and facing +Z, so a change to the skull's size or place means changing them too.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Hair and beards, made of overlapping locks.</summary>
static partial class Humans
{
    /// <summary>
    /// Mirrors a part to both sides of the head: the sign multiplies an x coordinate or an angle
    /// round the scalp.
    /// </summary>
    static readonly int[] Both = [-1, 1];

    /// <summary>A point on the scalp. <paramref name="around"/> counts degrees from the face to the right, <paramref name="up"/> degrees up
    /// from the ears, and <paramref name="off"/> is the distance from the skin.</summary>
    static Vector3 Scalp(float around, float up, float off = 0)
    {
        // The scalp is an ellipsoid, and off lengthens its three radii alike. Angle 0, 0 gives the
        // point (0, 1.705, 0.084) at the front, and 90 degrees around lies on +X. An up above 90
        // goes over the crown and down the back, because cu turns negative; the crest relies on
        // this.
        var ((sa, ca), (su, cu)) = (MathF.SinCos(around * Maths.DegToRad), MathF.SinCos(up * Maths.DegToRad));
        return new Vector3(0, 1.705f, -0.014f) + new Vector3(sa * cu * (0.08f + off), su * (0.095f + off), ca * cu * (0.098f + off));
    }

    /// <summary>Lays locks on a head. Each lock has a ridge that catches the light, and darker sides.</summary>
    /// <param name="helmet">A hat or helmet that presses the hair down: only the ends of the locks show below it.</param>
    sealed class Comb(Shape s, Flesh skull, Color paint, Func<Vector3, bool> covered, Flesh? helmet)
    {
        /// <summary>
        /// Segments along a lock, however many points it is given. A lock of six points therefore
        /// has a row of vertices exactly at each of them, while other counts are sampled in
        /// between.
        /// </summary>
        const int Rows = 5;
        /// <summary>
        /// Counts only the locks that are really drawn, as skipped ones return before it grows. It
        /// drives the change of shade from lock to lock.
        /// </summary>
        int _locks;

        public void Lock(float wide, float thick, params ReadOnlySpan<Vector3> points)
        {
            // The points arrive as a span, which a local function that is turned into a delegate
            // can't capture, so they are copied to an array. At least two are needed.
            var line = points.ToArray();
            Vector3 At(float t)
            {
                // Picks the stretch between two points and the fraction within it. With four
                // points, t = 0.5 gives 1.5, so stretch 1 at fraction 0.5. The Min keeps t = 1 on
                // the last stretch at fraction 1, and at either end the outer point stands in for
                // its missing neighbour.
                var part = Math.Min((int)(t * (line.Length - 1)), line.Length - 2);
                return Maths.Curve(
                    line[Math.Max(0, part - 1)],
                    line[part],
                    line[part + 1],
                    line[Math.Min(line.Length - 1, part + 2)],
                    t * (line.Length - 1) - part
                );
            }
            // A lock is dropped only if all six sampled points are covered; one bare point keeps
            // the whole lock.
            if (Enumerable.Range(0, Rows + 1).All(row => covered(At((float)row / Rows))))
                return;
            if ((helmet is null ? At : Below(helmet, At)) is not { } free)
                return;
            // Multiplying by 3 modulo 5 gives the steps 0, 3, 1, 4, 2, so the shades run 0.93,
            // 1.05, 0.97, 1.09, 1.01 and repeat. Locks drawn one after the other differ by at
            // least 0.08 and stay distinct where they overlap.
            var shade = 0.93f + _locks++ * 3 % 5 * 0.04f;
            Side(free, wide, thick, shade, false);
            // A lock that hangs free is also seen from the inside, from in front of the face.
            if (skull.Distance(free(1)) > 0.03f)
                Side(free, wide, thick, shade * 0.8f, true);
        }

        /// <summary>The part of a lock that hangs out below a helmet's rim; null if that part is too short.</summary>
        static Func<float, Vector3>? Below(Flesh helmet, Func<float, Vector3> strand)
        {
            // In order: how close to the helmet still counts as under it, the height above which
            // hair counts as hidden whatever its distance, and the smallest share of the lock that
            // must remain to be worth drawing.
            const float near = 0.014f,
                nape = 1.64f,
                least = 0.22f;
            // Ends as the last sampled t that is still above the nape or close to the helmet. A
            // lock that comes out and touches the helmet again lower down is thus cut at the later
            // place.
            var rim = 0f;
            for (var t = 0f; t <= 1; t += 0.02f)
                if (strand(t).Y > nape || helmet.Distance(strand(t)) < near)
                    rim = t;
            if (rim > 1 - least)
                return null;
            // Draws the cut end inwards, so that it starts inside the helmet and not in a gap
            // under the rim. Each step goes 5% of the way towards the middle of the head, until
            // the point is 0.006 deep or 30 steps are done.
            var (start, pressed) = (strand(rim), strand(rim));
            for (var step = 0; step < 30 && helmet.Distance(pressed) > -0.006f; step++)
                pressed = Vector3.Lerp(pressed, new(0, pressed.Y + 0.003f, -0.02f), 0.05f);
            // Stretches what is left over the full range of t: with rim = 0.5, t = 0.5 reads the
            // strand at 0.75. The inward shift is whole at the top and fades out by t = 0.6, so
            // the tips hang where they would without a helmet.
            return t => strand(rim + (1 - rim) * t) + (pressed - start) * Ramp(0.6f, 0, t);
        }

        /// <summary>
        /// Adds one face of a lock as a strip of 6 rows by 3 points: left edge, ridge and right
        /// edge, 18 points and 20 triangles. The width given is half the full one, as it is
        /// measured from the ridge to each edge.
        /// </summary>
        void Side(Func<float, Vector3> line, float wide, float thick, float shade, bool within)
        {
            // The index of the strip's first point must be read before any point is added, since
            // the triangles below count from it.
            var (hold, first) = (By(HeadLimb), s.Count);
            s.Glow = 0;
            for (var row = 0; row <= Rows; row++)
            {
                var t = (float)row / Rows;
                // The direction comes from two points 0.06 before and after t, held within the
                // lock, so at the root and the tip it is taken from one side only.
                var (at, way) = (line(t), Maths.Unit(line(MathF.Min(1, t + 0.06f)) - line(MathF.Max(0, t - 0.06f))));
                var out_ = Maths.Unit(skull.Slope(at, 0.012f));
                // Lifts the centre line to at least 0.004 off the skull. Points further out stay,
                // and those inside are pushed out, so the hand-placed curves need not follow the
                // skull exactly.
                at += out_ * MathF.Max(0, 0.004f - skull.Distance(at));
                var side = Maths.Unit(Vector3.Cross(way, out_));
                // Share of the full width: 0.62 at the root, 1 at t = 0.35, then 0.79 at t = 0.8
                // and 0.1 at the tip. Both branches give 1 at 0.35, so the outline has no step
                // there. The inner Max keeps rounding from passing a negative base to Pow, which
                // would give NaN.
                var broad =
                    t < 0.35f
                        ? 0.62f + 0.38f * Ramp(0, 0.35f, t)
                        : MathF.Pow(MathF.Max(0, 1 - MathF.Pow((t - 0.35f) / 0.65f, 3)), 0.65f) * 0.9f + 0.1f;
                // Beside the face, hair is lit as if it faced forward, or its rims would turn grey.
                var ahead = Vector3.UnitZ * (0.8f * Ramp(-0.06f, 0.02f, at.Z));
                // A ring of highlights lies round the crown.
                var shine = within ? 0 : MathF.Exp(-MathF.Pow((out_.Y - 0.55f) / 0.2f, 2));
                for (var edge = -1; edge <= 1; edge++)
                {
                    // The ridge stands off the centre line by up to the full thickness and
                    // flattens towards the tip, while the edges stay on the line. The inner face
                    // sinks its ridge a little instead and is 8% narrower, so that it doesn't show
                    // past the outer one.
                    var place =
                        at
                        + out_
                            * (
                                edge != 0 ? 0
                                : within ? thick * -0.3f
                                : thick * (0.4f + 0.6f * broad)
                            )
                        - side * (edge * wide * broad * (within ? 0.92f : 1));
                    // Tucks edges near the head down by 80% of the way to 0.0025 above the skin:
                    // an edge 0.0125 away ends at 0.0045. An edge that lies deeper than that moves
                    // outwards. From 0.03 on the lock hangs free and keeps its shape.
                    if (edge != 0 && skull.Distance(place) is var far && far < 0.03f)
                        place -= Maths.Unit(skull.Slope(place, 0.01f)) * (far - 0.0025f) * 0.8f;
                    // The ridge is brighter than the edges and gains more from the highlight. The
                    // last factor darkens the root to 0.84 and reaches 1.04 at t = 0.4. The
                    // product can pass 1, which is why each colour channel is capped below.
                    var light =
                        shade * (edge == 0 ? 1.05f + 0.3f * shine : 0.72f + 0.12f * shine) * (0.84f + 0.2f * MathF.Min(1, t * 2.5f));
                    // The outer normals lean towards their own edge, which makes the flat strip
                    // look rounded. The inner face takes normals turned to +Z, as it is seen from
                    // the front.
                    s.Point(
                        place,
                        Maths.Unit((within ? Vector3.UnitZ - out_ * 0.6f : out_ + ahead) - side * (edge * 0.3f)),
                        new(MathF.Min(1, paint.R * light), MathF.Min(1, paint.G * light), MathF.Min(1, paint.B * light), 1),
                        hold(place)
                    );
                }
            }
            for (var row = 0; row < Rows; row++)
            for (var half = 0; half < 2; half++)
            {
                // Here a is a point in this row and b the one below it in the next. The inner face
                // swaps the last two corners of each triangle, which reverses the winding so that
                // it faces the other way.
                var (a, b) = (first + row * 3 + half, first + row * 3 + half + 3);
                s.Triangle(a, within ? a + 1 : b, within ? b : a + 1);
                s.Triangle(a + 1, within ? b + 1 : b, within ? b : b + 1);
            }
        }
    }

    /// <summary>The base volume of the hair, on which the locks lie. It starts at the hairline.</summary>
    static Flesh? Bulk(Face face)
    {
        // A crest has shaved sides, so it gets no base volume and consists of locks alone.
        if (face.Locks is "bald" or "crest")
            return null;
        var f = new Flesh { Limb = HeadLimb, Paint = Mix(face.Hair, "120a10", 0.22f) };
        f.Ball(0, 1.7185f, -0.0222f, 0.087f, 0.0945f, 0.1045f).Ball(0, 1.65f, -0.052f, 0.069f, 0.062f, 0.057f);
        foreach (var x in Both)
            f.Soft(0.006f).Carve(x * 0.1f, 1.645f, 0.012f, 0.03f, 0.036f, 0.036f);
        // Long hair needs volume below the skull too, from the nape down to the shoulders, or gaps
        // would show between the hanging locks.
        if (face.Locks == "long")
            f.Soft(0.02f).Bone(new(0, 1.64f, -0.062f), new(0, 1.44f, -0.1f), 0.09f, 0.078f, 0.45f);
        // Takes away the top and cuts along a plane across the head, which leaves the volume for
        // the ring of hair that the crown's locks grow from.
        if (face.Locks == "crown")
            f.Soft(0.004f).Carve(0, 1.8f, -0.005f, 0.09f, 0.062f, 0.12f).Soft(0).Cut(new(0, 0, 0.018f), Vector3.UnitZ);
        return f;
    }

    /// <summary>
    /// Puts the hair of the head into the shape. The bulk may be null, and a style that the switch
    /// doesn't know gets the bulk and no locks.
    /// </summary>
    static void PaintHair(Shape s, Flesh skull, Flesh? bulk, Face face, Func<Vector3, bool> covered, Flesh? helmet)
    {
        if (face.Locks == "bald")
            return;
        // Comes before the test for cropped hair, so a cropped head under a hood still gets its
        // bulk. What lies inside the skull or is covered is left out.
        if (bulk is not null)
            Skinned(bulk, 0.0085f, face.Locks == "long" ? 220 : 170, shade: skull, hidden: p => skull.Distance(p) < -0.001f || covered(p))
                .Onto(s, Carry);
        // Cropped hair needs no locks below a helmet or a hood: none would be seen.
        if (face.Locks == "cropped" && covered(Scalp(0, 70)))
            return;
        var comb = new Comb(s, skull, C(face.Hair), covered, helmet);
        // Gathers the round parts, such as knots and plaits, while the locks go straight into the
        // shape. It is turned into a mesh once, after the switch.
        var solid = new Flesh
        {
            Paint = C(face.Hair),
            Limb = HeadLimb,
            Melt = 0.006f,
        };
        // Locks at the sides and the back, from the crown to the ends of the hair.
        void Sides(float off, float low, float from = 62)
        {
            // One lock down the middle of the back, then three pairs that reach less far down the
            // nearer they are to the face. The pair behind the ear stops at -24 degrees even if
            // low is deeper, and the front pair ends at -4, close to the skin.
            comb.Lock(0.036f, 0.008f, Scalp(180, from, off), Scalp(180, 15, off), Scalp(180, low, off * 0.8f));
            foreach (var x in Both)
            {
                comb.Lock(0.034f, 0.008f, Scalp(x * 142, from, off), Scalp(x * 146, 15, off), Scalp(x * 150, low, off * 0.8f));
                comb.Lock(
                    0.032f,
                    0.008f,
                    Scalp(x * 106, from, off),
                    Scalp(x * 112, 18, off),
                    Scalp(x * 118, MathF.Max(low, -24), off * 0.7f)
                );
                comb.Lock(0.026f, 0.007f, Scalp(x * 72, from - 4, off), Scalp(x * 77, 26, off), Scalp(x * 79, -4, 0.002f));
            }
        }
        // Locks from a parting, over the temple and past the ear.
        void Parted(float part, float off)
        {
            // The two locks start on either side of the parting and cross it by a few degrees, so
            // no skin shows between them. With a parting at -14 they end at 64 and -98 degrees,
            // which makes the hair lie unevenly.
            comb.Lock(
                0.026f,
                0.01f,
                Scalp(part, 66, off * 0.6f),
                Scalp(part + 30, 52, off),
                Scalp(part + 58, 28, off),
                Scalp(part + 78, -2, off * 0.7f)
            );
            comb.Lock(
                0.026f,
                0.01f,
                Scalp(part - 6, 66, off * 0.6f),
                Scalp(part - 38, 52, off),
                Scalp(part - 66, 28, off),
                Scalp(part - 84, -2, off * 0.7f)
            );
        }
        // A point on top of the head, above the curve of the crown.
        static Vector3 Top(float x, float z, float off) =>
            new(
                x,
                1.712f + 0.09f * MathF.Sqrt(MathF.Max(0, 1 - x * x / 0.0064f - (z + 0.014f) * (z + 0.014f) / 0.0096f)) + off,
                z + off * 0.4f
            );
        void Plait(Vector3 from, Vector3 to, float thick, int knots)
        {
            for (var i = 0; i < knots; i++)
            {
                // Puts the beads alternately left and right of the line, tilted to match, so that
                // they read as woven strands. With 7 knots the last is 0.66 of the first in size.
                // At least two knots are needed, as the position divides by knots - 1.
                var (at, size, turn) = (Vector3.Lerp(from, to, (float)i / (knots - 1)), thick * (1 - 0.4f * i / knots), i % 2 * 2 - 1);
                solid.Ball(at.X + turn * thick * 0.3f, at.Y, at.Z, size, size * 1.3f, size * 0.9f, 0, 0, turn * 28);
            }
        }
        switch (face.Locks)
        {
            case "cropped":
                Sides(0.005f, -34);
                // Seven short locks from the back of the crown to the forehead. The terms with i *
                // i lower the outer ones to follow the round of the head.
                for (var i = -3; i <= 3; i++)
                    comb.Lock(
                        0.019f,
                        0.005f,
                        new(i * 0.014f, 1.802f - i * i * 0.0012f, -0.045f),
                        new(i * 0.018f, 1.811f - i * i * 0.0025f, 0.015f),
                        new(i * 0.0195f + 0.004f, 1.764f - i * i * 0.002f, 0.08f - i * i * 0.0017f)
                    );
                break;
            case "short":
                Sides(0.008f, -36);
                foreach (var x in Both)
                    comb.Lock(0.022f, 0.006f, Scalp(x * 44, 78, 0.01f), Scalp(x * 58, 52, 0.012f), Scalp(x * 62, 22, 0.003f));
                // Brushed up from a parting and over to one side.
                for (var i = 0; i < 8; i++)
                {
                    // Here a runs from 0 to 1 across the eight locks and moves their roots from
                    // -66 to -30 degrees. Every second lock is 0.004 higher, so neighbours overlap
                    // and don't merge into one sheet.
                    var (a, b) = (i / 7f, i % 2 * 0.004f);
                    comb.Lock(
                        0.02f,
                        0.006f,
                        Scalp(-66 + a * 36, 72 - a * 6, 0.008f),
                        Top(-0.04f + a * 0.084f, 0.012f, 0.017f + b),
                        Top(-0.032f + a * 0.094f, 0.052f - a * 0.01f, 0.02f + b),
                        Top(-0.014f + a * 0.086f, 0.078f - a * 0.022f, 0.004f + b)
                    );
                }
                break;
            case "swept":
                // Combed back, longer at the nape.
                foreach (var x in Both)
                {
                    comb.Lock(
                        0.028f,
                        0.008f,
                        Scalp(x * 58, 30, 0.002f),
                        Scalp(x * 84, 32, 0.01f),
                        Scalp(x * 118, 12, 0.014f),
                        Scalp(x * 142, -32, 0.02f)
                    );
                    comb.Lock(
                        0.022f,
                        0.006f,
                        Scalp(x * 66, 12, 0.002f),
                        Scalp(x * 92, 12, 0.008f),
                        Scalp(x * 118, -6, 0.01f),
                        Scalp(x * 130, -34, 0.012f)
                    );
                    comb.Lock(0.03f, 0.008f, Scalp(x * 150, 40, 0.012f), Scalp(x * 158, -6, 0.018f), Scalp(x * 160, -48, 0.026f));
                }
                // Runs from the forehead over the crown to the nape. The odd locks lie higher and
                // end lower; i & 1 is 1 for negative odd numbers too, where i % 2 would give -1
                // and upset the symmetry.
                for (var i = -3; i <= 3; i++)
                    comb.Lock(
                        0.02f,
                        0.007f,
                        new(i * 0.0145f, 1.76f - i * i * 0.0022f, 0.084f - i * i * 0.0016f),
                        Top(i * 0.0175f, 0.045f, 0.018f + (i & 1) * 0.004f),
                        Top(i * 0.021f, -0.045f, 0.014f),
                        new(i * 0.02f, 1.73f, -0.128f),
                        new(i * 0.017f, 1.62f - (i & 1) * 0.015f, -0.135f)
                    );
                break;
            case "tail":
                // Tied up high, with a fringe to one side.
                foreach (var x in Both)
                {
                    // This pair and the next two run from the hairline to nearly the same point at
                    // the back of the head, where the knot hides their ends.
                    comb.Lock(
                        0.028f,
                        0.008f,
                        Scalp(x * 20, 40, 0.003f),
                        Scalp(x * 40, 66, 0.008f),
                        Scalp(x * 130, 62, 0.01f),
                        new(x * 0.01f, 1.778f, -0.112f)
                    );
                    comb.Lock(
                        0.03f,
                        0.008f,
                        Scalp(x * 62, 18, 0.003f),
                        Scalp(x * 92, 34, 0.008f),
                        Scalp(x * 130, 42, 0.01f),
                        new(x * 0.01f, 1.772f, -0.114f)
                    );
                    comb.Lock(
                        0.03f,
                        0.008f,
                        Scalp(x * 118, -22, 0.002f),
                        Scalp(x * 130, 8, 0.007f),
                        Scalp(x * 148, 30, 0.01f),
                        new(x * 0.006f, 1.765f, -0.116f)
                    );
                    // Hangs loose in front of the ear and isn't gathered into the tail.
                    comb.Lock(
                        0.015f,
                        0.007f,
                        Scalp(x * 30, 50, 0.008f),
                        Scalp(x * 60, 26, 0.015f),
                        Scalp(x * 70, -12, 0.02f),
                        Scalp(x * 66, -52, 0.022f)
                    );
                }
                comb.Lock(0.03f, 0.008f, Scalp(180, -34, 0.002f), Scalp(180, 0, 0.007f), Scalp(180, 34, 0.01f));
                // The three locks share one root at -24 degrees and fan out, with tips at 26, 41
                // and 56 degrees, each a little lower than the one before.
                for (var i = 0; i < 3; i++)
                    comb.Lock(
                        0.02f,
                        0.01f,
                        Scalp(-24, 62, 0.006f),
                        Scalp(-8 + i * 14, 58, 0.014f),
                        Scalp(12 + i * 16, 42 - i * 2, 0.013f),
                        Scalp(26 + i * 15, 22 - i * 4, 0.008f)
                    );
                solid.Ball(0, 1.776f, -0.122f, 0.022f, 0.022f, 0.02f);
                // The tail itself, rooted in the knot. The tips of the pair differ in height by
                // 0.03, so the end doesn't look cut straight.
                foreach (var x in Both)
                    comb.Lock(
                        0.028f,
                        0.014f,
                        new(x * 0.004f, 1.79f, -0.125f),
                        new(x * 0.018f, 1.79f, -0.185f),
                        new(x * 0.026f, 1.68f, -0.225f),
                        new(x * 0.016f, 1.52f + x * 0.015f, -0.2f)
                    );
                comb.Lock(0.034f, 0.018f, new(0, 1.795f, -0.12f), new(0, 1.8f, -0.19f), new(0, 1.66f, -0.245f), new(0, 1.46f, -0.215f));
                comb.Lock(0.026f, 0.012f, new(0, 1.77f, -0.13f), new(0, 1.74f, -0.17f), new(0, 1.62f, -0.185f), new(0, 1.52f, -0.175f));
                break;
            case "long":
                // Parted, falling over the shoulders.
                foreach (var x in Both)
                {
                    // Below the head the points are plain coordinates, since the scalp's ellipsoid
                    // curves back in under the jaw and can't describe hair that falls on the
                    // shoulders.
                    comb.Lock(
                        0.036f,
                        0.012f,
                        Scalp(x * 8, 74, 0.008f),
                        Scalp(x * 58, 46, 0.014f),
                        Scalp(x * 80, 6, 0.019f),
                        new(x * 0.1f, 1.56f, 0.016f),
                        new(x * 0.088f, 1.47f, 0.05f),
                        new(x * 0.1f, 1.4f, 0.085f)
                    );
                    comb.Lock(
                        0.028f,
                        0.011f,
                        Scalp(x * 6, 66, 0.006f),
                        Scalp(x * 36, 46, 0.012f),
                        Scalp(x * 67, 12, 0.016f),
                        new(x * 0.092f, 1.61f, 0.036f),
                        new(x * 0.078f, 1.53f, 0.062f),
                        new(x * 0.088f, 1.47f, 0.09f)
                    );
                    comb.Lock(
                        0.042f,
                        0.013f,
                        Scalp(x * 60, 78, 0.01f),
                        Scalp(x * 98, 40, 0.016f),
                        Scalp(x * 106, 0, 0.022f),
                        new(x * 0.098f, 1.55f, -0.05f),
                        new(x * 0.096f, 1.38f, -0.085f)
                    );
                    comb.Lock(
                        0.044f,
                        0.013f,
                        Scalp(x * 120, 70, 0.01f),
                        Scalp(x * 144, 30, 0.018f),
                        Scalp(x * 148, -12, 0.026f),
                        new(x * 0.06f, 1.5f, -0.14f),
                        new(x * 0.058f, 1.34f, -0.165f)
                    );
                }
                comb.Lock(
                    0.046f,
                    0.014f,
                    Scalp(180, 66, 0.012f),
                    Scalp(180, 20, 0.022f),
                    new(0, 1.6f, -0.138f),
                    new(0, 1.46f, -0.16f),
                    new(0, 1.3f, -0.185f)
                );
                break;
            case "braid" or "plait":
                Sides(0.007f, -36);
                Parted(face.Locks == "braid" ? -14 : 0, 0.012f);
                if (face.Locks == "braid")
                    foreach (var x in Both)
                        comb.Lock(
                            0.015f,
                            0.007f,
                            Scalp(x * 22, 56, 0.01f),
                            Scalp(x * 56, 30, 0.016f),
                            Scalp(x * 69, -8, 0.019f),
                            Scalp(x * 66, -46, 0.019f)
                        );
                // Hangs from the nape down the back and goes into the solid, not the comb.
                Plait(new(0, 1.645f, -0.122f), new(0, 1.4f, -0.178f), 0.026f, 7);
                break;
            case "wild":
                // An uncombed mop.
                for (var ring = 0; ring < 3; ring++)
                for (var i = 0; i < 9; i++)
                {
                    // Three rings of nine locks, 40 degrees apart. Each ring starts 24 degrees
                    // higher than the last and is turned by 17, so its locks fall between those
                    // below.
                    var (around, up) = (i * 40f + ring * 17, 22 + ring * 24f);
                    // The remainder brings the angle into -180 to 180, so 320 counts as -40 and
                    // lies before the face. There the lowest ring is left out and the others fall
                    // less: a lock of the middle ring ends at 12 or 20 degrees, where the longer
                    // fall would take it below 0 and over the eyes.
                    var before = MathF.Abs(MathF.IEEERemainder(around, 360)) < 58;
                    if (before && ring == 0)
                        continue;
                    comb.Lock(
                        0.03f,
                        0.009f,
                        Scalp(around - 14, up + 26, 0.008f),
                        Scalp(around, up, 0.018f + ring * 0.003f),
                        Scalp(around + 10 + i % 3 * 5, up - (before ? 20 : 36), 0.013f),
                        Scalp(around + 26, up - (before ? 34 : 56) + i % 2 * 8, 0.022f)
                    );
                }
                break;
            case "crest":
                // Shaved at the sides.
                for (var i = 0; i < 7; i++)
                {
                    // The roots climb from 42 degrees over the crown to 168, low on the back of
                    // the head, and the crest gets lower on the way. A lock spans 26 degrees and
                    // the next starts after 21, so they overlap. Each pair leans together into one
                    // ridge.
                    var (up, high) = (42 + i * 21f, 0.036f - i * 0.002f);
                    foreach (var x in Both)
                        comb.Lock(
                            0.024f,
                            0.01f,
                            Scalp(0, up, 0) + new Vector3(x * 0.022f, 0, 0),
                            Scalp(0, up + 8, high * 0.8f) + new Vector3(x * 0.02f, 0, 0),
                            Scalp(0, up + 26, high * 1.1f) + new Vector3(x * 0.008f, 0, 0)
                        );
                }
                break;
            case "crown":
                // Bald on top, long around.
                for (var i = 0; i < 4; i++)
                    foreach (var x in Both)
                    {
                        // Four locks a side, at 78 to 159 degrees. The tips end at heights 1.44,
                        // 1.45, 1.40 and 1.41, which gives a ragged edge.
                        var (around, falls) = (78 + i * 27f, 0.44f - i * 0.02f + i % 2 * 0.03f);
                        // The last two points keep the x and z of this one but for small shifts,
                        // so the hair falls nearly straight down from it. The front two locks curl
                        // forwards at the tip and the back two backwards.
                        var foot = Scalp(x * (around + 3), -34, 0.03f);
                        comb.Lock(
                            0.03f,
                            0.011f,
                            Scalp(x * around, 36, 0.001f),
                            Scalp(x * (around + 6), 6, 0.017f),
                            foot,
                            foot with { Y = 1.06f + falls } + new Vector3(x * -0.012f, 0, i < 2 ? -0.008f : -0.014f),
                            foot with { Y = 1 + falls } + new Vector3(x * 0.014f, 0, i < 2 ? 0.03f : -0.034f)
                        );
                    }
                comb.Lock(0.034f, 0.011f, Scalp(180, 36, 0.001f), Scalp(180, 0, 0.014f), new(0, 1.6f, -0.125f), new(0, 1.44f, -0.145f));
                break;
            case "bun":
                foreach (var x in Both)
                {
                    // The shift by -12 puts the parting off the middle: the roots lie at -6 and
                    // -18 degrees.
                    comb.Lock(
                        0.03f,
                        0.01f,
                        Scalp(x * 6 - 12, 62, 0.004f),
                        Scalp(x * 48, 50, 0.013f),
                        Scalp(x * 104, 34, 0.012f),
                        new(x * 0.012f, 1.755f, -0.112f)
                    );
                    comb.Lock(
                        0.028f,
                        0.008f,
                        Scalp(x * 66, 14, 0.003f),
                        Scalp(x * 92, 18, 0.009f),
                        Scalp(x * 134, 24, 0.01f),
                        new(x * 0.01f, 1.745f, -0.114f)
                    );
                    comb.Lock(
                        0.034f,
                        0.008f,
                        Scalp(x * 60, 80, 0.008f),
                        Scalp(x * 120, 64, 0.01f),
                        Scalp(x * 150, 50, 0.01f),
                        new(x * 0.01f, 1.76f, -0.112f)
                    );
                    comb.Lock(0.032f, 0.008f, Scalp(x * 122, -26, 0.002f), Scalp(x * 136, 2, 0.008f), Scalp(x * 156, 24, 0.01f));
                    comb.Lock(0.012f, 0.006f, Scalp(x * 56, 28, 0.008f), Scalp(x * 70, -6, 0.018f), Scalp(x * 66, -46, 0.018f));
                }
                comb.Lock(0.03f, 0.008f, Scalp(180, -34, 0.002f), Scalp(180, 0, 0.008f), Scalp(180, 28, 0.01f));
                solid.Ball(0, 1.768f, -0.132f, 0.038f, 0.036f, 0.03f);
                // Winds three locks round the bun. They start 2.1 radians apart, about a third of
                // a turn, and each goes round by 2 radians while it moves back and inwards, so
                // together they close the ring.
                for (var i = 0; i < 3; i++)
                {
                    var (sine, cosine) = MathF.SinCos(i * 2.1f);
                    comb.Lock(
                        0.016f,
                        0.012f,
                        new(sine * 0.03f, 1.768f + cosine * 0.03f, -0.125f),
                        new(MathF.Sin(i * 2.1f + 0.9f) * 0.034f, 1.768f + MathF.Cos(i * 2.1f + 0.9f) * 0.034f, -0.155f),
                        new(MathF.Sin(i * 2.1f + 2) * 0.02f, 1.768f + MathF.Cos(i * 2.1f + 2) * 0.02f, -0.168f)
                    );
                }
                break;
        }
        // Only some styles add balls to the solid, and those lie far above height 0, so this test
        // tells whether there is anything to turn into a mesh.
        if (solid.High.Y > 0)
            Skinned(solid, 0.0062f, 150, shade: skull, hidden: p => skull.Distance(p) < -0.005f || covered(p)).Onto(s, Carry);
    }

    /// <summary>
    /// Returns the beard as a volume for the caller to turn into a mesh, or null if there is none
    /// to build. Stubble counts as none here.
    /// </summary>
    static Flesh? Beard(Face face)
    {
        if (face.Beard is "" or "stubble")
            return null;
        var f = new Flesh
        {
            Paint = C(face.Hair),
            Limb = HeadLimb,
            Melt = 0.008f,
        };
        void Lock(float from, float to, params ReadOnlySpan<Vector3> points) => f.Strand(points, from, to, 0.65f, Vector3.UnitZ, 0.004f);
        // How far the beard hangs below the chin. Any other value, such as a moustache alone,
        // gives 0 and skips the jaw and chin below.
        var length = face.Beard switch
        {
            "short" => 0.02f,
            "full" => 0.07f,
            "long" => 0.2f,
            _ => 0,
        };
        if (length > 0)
        {
            foreach (var x in Both)
            {
                f.Soft(0.012f)
                    .Strand(
                        [
                            new(x * 0.074f, 1.69f, 0.014f),
                            new(x * 0.072f, 1.652f, 0.026f),
                            new(x * 0.063f, 1.606f, 0.042f),
                            new(x * 0.036f, 1.576f, 0.07f),
                            new(0, 1.568f, 0.08f),
                        ],
                        0.006f,
                        0.018f
                    );
                f.Soft(0.006f);
                // The locks get shorter away from the middle and draw together, which brings the
                // beard to a point. For a long one the tips lie at 1.356, 1.388 and 1.42.
                for (var i = 0; i < 3; i++)
                    Lock(
                        0.019f - i * 0.002f,
                        0.004f,
                        new(x * (0.012f + i * 0.02f), 1.58f + i * 0.008f, 0.08f - i * 0.014f),
                        new(x * (0.012f + i * 0.02f), 1.56f - length * 0.5f + i * 0.01f, 0.096f - i * 0.014f),
                        new(x * (0.006f + i * 0.01f), 1.556f - length * (1 - i * 0.16f), 0.098f - i * 0.006f)
                    );
            }
            f.Soft(0.01f).Ball(0, 1.584f, 0.084f, 0.018f, 0.0085f, 0.012f);
        }
        // The moustache parts over the mouth.
        var hang = face.Beard == "moustache" ? 0.05f : 0.022f;
        // Each beard that gets this far has a moustache. On its own it hangs down to 1.554, beside
        // a beard only to 1.582.
        foreach (var x in Both)
            f.Soft(0.005f)
                .Strand(
                    [
                        new(x * 0.004f, 1.6205f, 0.1f),
                        new(x * 0.021f, 1.6165f, 0.095f),
                        new(x * 0.036f, 1.604f, 0.079f),
                        new(x * 0.041f, 1.604f - hang, 0.074f),
                    ],
                    0.0072f,
                    0.003f,
                    belly: 0.003f
                );
        // Lightens the hair towards the tips: nothing above 1.56, then more with depth up to 0.6
        // at 1.46. A short beard, whose tips lie at 1.536, gets about 0.14 at most.
        f.Tint(Mix(face.Hair, "fff0d0", 0.25f), p => Math.Clamp((1.56f - p.Y) * 6, 0, 0.6f));
        return f;
    }
}
