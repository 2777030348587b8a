/*
 * Shapes the bare head as one blended volume and lays the features on it as thin strips. Skull
 * takes its proportions from Softness and Years, and PaintFace and PaintEye use the same two
 * numbers, so that the features fit the head. Both describe strips as lines and hand them to Lay,
 * which finds the skin under each point with OnFace and joins the points with triangles. Strips
 * overlap, and their lift from the skin decides which lies in front. Points that move are shared
 * between the head bone and one other bone.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Faces: one skull that is shaped by sex and age. Eyes, brows and mouth are separate pieces on it, each moved by a bone of its
/// own.</summary>
static partial class Humans
{
    /// <summary>A person's face and hair, whatever the clothes. Age runs from -1 (a child) to 1, Mood from stern to merry.</summary>
    public sealed record Face(
        string Skin,
        string Hair,
        string Eyes,
        string Locks = "short",
        string Beard = "",
        bool Woman = false,
        float Age = 0,
        string Paint = "",
        float Mood = 0.5f
    );

    /// <summary>
    /// A share of 0 gives the first colour and 1 the second.
    /// </summary>
    static Color Mix(string a, string b, float share) => Color.Lerp(C(a), C(b), share);

    /// <summary>
    /// Measured before the head is scaled, like the other numbers of the face. The sockets and
    /// eyebrows have heights of their own in Skull and PaintEye, so they don't follow when
    /// EyeHeight changes.
    /// </summary>
    const float EyeSide = 0.0345f,
        EyeHeight = 1.667f,
        MouthHeight = 1.6045f;

    /// <summary>How far an eyelid can come down, in metres.</summary>
    const float Wink = 0.034f;

    /// <summary>Scale of the head. Heads are larger than in nature, children's most of all, because players look at faces.</summary>
    static float HeadSize(Face face) => face.Age < 0 ? 1.32f : 1.16f;

    /// <summary>How soft and round a face is, from 0 to 1: women's and children's faces are softer.</summary>
    static float Softness(Face face) => face.Woman ? 1 : Math.Clamp(-face.Age, 0, 1);

    /// <summary>
    /// Children count as 0 here; their age acts through Softness and HeadSize.
    /// </summary>
    static float Years(Face face) => MathF.Max(0, face.Age);

    /// <summary>The bare head, with the neck down to where a collar hides it.</summary>
    static Flesh Skull(Face face)
    {
        var (soft, old) = (Softness(face), Years(face));
        // Blends between a hard and a soft face. The chin is 0.025 wide for a man and 0.02 for a
        // woman; a boy of age -0.5 has softness 0.5 and gets 0.0225.
        float By(float hard, float gentle) => hard + (gentle - hard) * soft;
        var f = new Flesh
        {
            Paint = C(face.Skin),
            Melt = 0.03f,
            Limb = HeadLimb,
        };
        f.Ball(0, 1.712f, -0.014f, 0.08f, 0.09f, 0.098f);
        f.Ball(0, 1.652f, 0.022f, By(0.066f, 0.0645f), 0.076f, 0.064f);
        // Jaw, chin, cheeks.
        f.Soft(0.03f).Ball(0, By(1.574f, 1.579f), By(0.066f, 0.063f), By(0.025f, 0.02f), 0.016f, 0.02f);
        // The order within a side matters: the socket is carved out of the finished cheek, and the
        // ball of the eyelid is set into it afterwards. Carved later, the socket would cut into
        // the eyelid.
        foreach (var x in Both)
        {
            f.Soft(0.035f).Ball(x * By(0.044f, 0.034f), 1.605f, 0.02f, By(0.0185f, 0.02f), 0.025f, 0.032f);
            f.Soft(0.03f)
                .Ball(
                    x * By(0.041f, 0.037f),
                    By(1.632f, 1.636f),
                    0.054f,
                    By(0.022f, 0.0265f),
                    By(0.02f, 0.023f),
                    By(0.022f, 0.026f) - old * 0.003f
                );
            // Sockets, with the eyelids over them.
            f.Soft(0.018f).Carve(x * 0.036f, 1.67f, 0.104f, 0.023f, 0.015f, 0.016f);
            f.Soft(0.006f).Ball(x * EyeSide, EyeHeight, 0.0665f, 0.0215f, 0.0205f, 0.0155f);
        }
        // A ridge above the eyes, for men and for boys older than -0.5 on the scale of ages.
        if (soft < 0.5f)
            f.Soft(0.014f)
                .Bone(new(-0.04f, 1.696f, 0.074f), new(0, 1.694f, 0.083f), 0.008f, 0.0095f)
                .Bone(new(0, 1.694f, 0.083f), new(0.04f, 1.696f, 0.074f), 0.0095f, 0.008f);
        // A short nose with a round tip.
        var nose = By(1.05f, 0.72f) + old * 0.25f;
        // The number nose scales length and thickness together: 1.05 for a man, 0.72 for a woman,
        // and up to 0.25 more with age. The upper end keeps its thickness, so that the nose joins
        // the brow in the same way on everyone.
        f.Soft(0.014f).Bone(new(0, 1.682f, 0.084f), new(0, 1.64f, 0.095f + 0.006f * nose), 0.0055f, 0.0075f * nose);
        f.Soft(0.006f).Ball(0, 1.6345f + soft * 0.002f, 0.101f + 0.007f * nose, 0.0108f * nose, 0.0092f * nose, 0.0098f);
        foreach (var x in Both)
            f.Soft(0.005f).Ball(x * 0.0115f * nose, 1.632f + soft * 0.0015f, 0.0965f, 0.0068f, 0.006f, 0.0085f);
        // The mouth protrudes a little, the lips a little more.
        f.Soft(0.024f).Ball(0, MouthHeight - 0.008f, 0.066f, 0.027f, 0.026f, 0.0215f);
        f.Soft(0.005f)
            .Ball(0, MouthHeight + 0.004f, 0.0868f, By(0.017f, 0.0145f), 0.0042f, 0.0052f)
            .Ball(0, MouthHeight - 0.0055f, 0.0862f, By(0.0145f, 0.0125f), By(0.0045f, 0.0052f), 0.006f);
        foreach (var x in Both)
            f.Soft(0.008f).Ball(x * 0.083f, 1.658f, -0.004f, 0.009f, 0.024f, 0.016f, 10, x * 24, x * -8);
        // The neck belongs to another limb, so it comes after all shapes of the head, which keep
        // HeadLimb.
        f.Soft(0.016f).On(NeckLimb).Bone(new(0, 1.43f, -0.03f), new(0, 1.6f, -0.024f), By(0.046f, 0.035f), By(0.043f, 0.0315f));
        // Reddish cheeks, and shade in the eye sockets.
        foreach (var x in Both)
            f.Tint(Mix(face.Skin, "ff5a48", 0.42f), x * 0.046f, 1.634f, 0.066f, 0.03f, 0.022f, 0.045f, By(0.5f, 0.8f));
        // Two ramps multiplied make a band around the chin: full strength from 1.57 to 1.585,
        // fading out at 1.54 and 1.625.
        f.Tint(Mix(face.Skin, "ff6a48", 0.3f), p => Ramp(1.625f, 1.585f, p.Y) * Ramp(1.54f, 1.57f, p.Y) * 0.7f);
        f.Tint(Mix(face.Skin, "ff5a48", 0.34f), 0, 1.634f, 0.115f, 0.02f, 0.015f, 0.024f, 0.75f);
        f.Tint(Mix(face.Skin, "8a4038", 0.3f), 0, 1.672f, 0.09f, 0.075f, 0.018f, 0.06f, 0.35f);
        f.Tint(Mix(face.Skin, "7a3a34", 0.4f), 0, 1.622f, 0.104f, 0.016f, 0.008f, 0.02f, 0.7f);
        // Stubble is only colour on the skin. Its upper limit rises towards the sides, by 14 mm at
        // 4 cm from the middle, so that it runs up the cheeks and leaves the mouth clear. It fades
        // out towards the back of the jaw.
        if (face.Beard == "stubble")
            f.Tint(
                Mix(face.Skin, face.Hair, 0.5f),
                p => 0.3f * Ramp(1.625f, 1.6f, p.Y + MathF.Abs(p.X) * -0.35f) * Ramp(1.55f, 1.565f, p.Y) * Ramp(0, 0.03f, p.Z)
            );
        return f;
    }

    // ---- Moving parts of a face

    /// <summary>How far a point (on chin, lower lip or beard) moves with the jaw.</summary>
    static float JawShare(Vector3 p) =>
        Ramp(MouthHeight + 0.006f, MouthHeight - 0.01f, p.Y) * Ramp(0.02f, 0.055f, p.Z) * Ramp(0.07f, 0.035f, MathF.Abs(p.X));

    /// <summary>
    /// Strongest, at 0.75, around the corners of the mouth: 3 cm to the side and 6 mm above
    /// MouthHeight. It falls off as a bell curve, so 13 mm further to the side about 0.28 is left.
    /// Behind z 0.02 it is zero.
    /// </summary>
    static float SmileShare(Vector3 p) =>
        0.75f
        * MathF.Exp(-MathF.Pow((MathF.Abs(p.X) - 0.03f) / 0.013f, 2) - MathF.Pow((p.Y - MouthHeight - 0.006f) / 0.014f, 2))
        * Ramp(0.02f, 0.05f, p.Z);

    /// <summary>
    /// The head takes what the named bone leaves, so the two shares add up to 1. The bone must not
    /// be Head itself, since both shares would be written to the same place.
    /// </summary>
    static Hold By(string bone, float share)
    {
        Span<float> bones = stackalloc float[Bones.Bones.Count];
        (bones[Bones.Number(Head)], bones[Bones.Number(bone)]) = (1 - share, share);
        return Hold.Of(bones);
    }

    /// <summary>The bone that moves a line of a face, and its share at each position across the face.</summary>
    readonly record struct Pull(string Bone, Func<float, float> Share);

    /// <summary>A line across a face: its height at each position, its distance from the skin, its colour, and the bone that moves
    /// it.</summary>
    readonly record struct Line(Func<float, float> Height, float Lift, Color Paint, Pull? Pull = null);

    static Vector3 OnFace(Flesh on, float x, float y, float lift, out Vector3 normal)
    {
        // Starts in front of the longest nose and moves straight back, so x and y stay as asked
        // until the lift. A step is only 0.8 of the distance, because distances in blended shapes
        // aren't exact and a full step could pass the surface. Over flat skin 10 cm away, 20, 4,
        // 0.8 and 0.16 mm remain after four steps, and the loop ends below 0.2 mm.
        var at = new Vector3(x, y, 0.17f);
        for (var step = 0; step < 24 && on.Distance(at) is var far && far > 0.0002f; step++)
            at.Z -= far * 0.8f;
        // The slope is taken over 6 mm, which evens out small bumps in the shading of the strips.
        normal = Maths.Unit(on.Slope(at, 0.006f));
        return at + normal * lift;
    }

    /// <summary>Fills the space between lines on a face with their colours. The lines come from the lowest up.</summary>
    static void Lay(Shape s, Flesh on, float from, float to, int columns, params ReadOnlySpan<Line> lines)
    {
        // The index of the first new point is taken before any is added, since the triangles below
        // count from it.
        var (first, count) = (s.Count, lines.Length);
        s.Glow = 0;
        for (var i = 0; i <= columns; i++)
        {
            var x = from + (to - from) * i / columns;
            foreach (var line in lines)
            {
                var at = OnFace(on, x, line.Height(x), line.Lift, out var normal);
                // Lines without a pull stay fixed to the head. A strip between a fixed and a
                // moving line therefore stretches, which is how lips part and eyelids close.
                s.Point(at, normal, line.Paint, line.Pull is { } pull ? By(pull.Bone, pull.Share(x)) : On(Head));
            }
        }
        for (var i = 0; i < columns; i++)
        for (var j = 0; j + 1 < count; j++)
        {
            // Points are stored column by column, so the neighbour in the next column is count
            // further on. With 8 columns and 2 lines there are 18 points and 16 triangles.
            var (a, b) = (first + i * count + j, first + (i + 1) * count + j);
            // On the side where x is negative, strips run from the nose outwards with falling x.
            // Swapping the columns keeps their triangles facing forwards.
            if (to < from)
                (a, b) = (b, a);
            s.Triangle(a, b, a + 1);
            s.Triangle(a + 1, b, b + 1);
        }
    }

    static void PaintFace(Shape s, Flesh skull, Face face)
    {
        var (soft, old, mood) = (Softness(face), Years(face), face.Mood);
        float By(float hard, float gentle) => hard + (gentle - hard) * soft;
        var (skin, dark) = (C(face.Skin), Mix(face.Skin, "2a1512", 0.72f));
        foreach (var x in Both)
            PaintEye(s, skull, face, x);

        // Face paint: three strokes below a man's eye, two on each of a woman's cheeks.
        if (face.Paint.Length > 0)
            foreach (var x in Both)
                for (var i = 0; i < 3; i++)
                {
                    if (face.Woman ? i == 2 : x < 0)
                        continue;
                    // Each stroke further out starts 5 mm higher, while all end at 1.649, so they
                    // are 30, 25 and 20 mm long.
                    var (low, at) = (1.619f + i * 0.005f, 0.026f + i * 0.0115f);
                    Lay(
                        s,
                        skull,
                        x * at,
                        x * (at + 0.0065f),
                        1,
                        new(_ => low, 0.0018f, C(face.Paint)),
                        new(_ => 1.649f, 0.0018f, C(face.Paint))
                    );
                }
        // Wrinkles of old people: from the nose to the corners of the mouth, and across the forehead.
        if (old > 0.5f)
        {
            // A wrinkle is a strip of three lines: the dark one in the middle, with the colour of
            // the skin on both sides, so that it fades out without an edge.
            var crease = Mix(face.Skin, "6a3028", 0.3f);
            foreach (var x in Both)
                Lay(
                    s,
                    skull,
                    x * 0.019f,
                    x * 0.036f,
                    3,
                    new(at => 1.634f - (MathF.Abs(at) - 0.019f) * 1.5f, 0.0008f, skin),
                    new(at => 1.6355f - (MathF.Abs(at) - 0.019f) * 1.42f, 0.0012f, crease),
                    new(at => 1.6385f - (MathF.Abs(at) - 0.019f) * 1.35f, 0.0008f, skin)
                );
            for (var i = 0; i < 2; i++)
            {
                // Both wrinkles bend down towards the temples, by 2 mm at their ends.
                var y = 1.716f + i * 0.01f;
                Lay(
                    s,
                    skull,
                    -0.032f,
                    0.032f,
                    4,
                    new(at => y - at * at * 2, 0.0008f, skin),
                    new(at => y + 0.0014f - at * at * 2, 0.0012f, crease),
                    new(at => y + 0.0034f - at * at * 2, 0.0008f, skin)
                );
            }
        }

        // The mouth: two lips that part, with teeth and darkness between them.
        var (lip, wide, full) = (
            Mix(face.Skin, soft > 0.5f && face.Age >= 0 ? "c02c3c" : "a04438", face.Woman ? 0.6f : 0.46f),
            By(0.0265f, 0.0225f),
            face.Woman ? 1f : 0.62f
        );
        // The line where the lips meet, a parabola whose corners rise with the mood: 1.2 mm when
        // stern, 3.7 mm at 0.5 and 6.2 mm when merry.
        float Mouth(float at) => MouthHeight + MathF.Pow(at / wide, 2) * (0.0012f + 0.005f * mood);
        // Half an ellipse: 1 in the middle, 0 at the corners. The maximum keeps the root from a
        // negative number if rounding takes a position just past a corner.
        float Taper(float at) => MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(at / wide, 2)));
        Pull jaw = new(Jaw, at => 0.94f * Taper(at)),
            smile = new(Smile, at => MathF.Pow(at / wide, 4));
        var inside = C("4a1218");
        // The dark inside is only 0.2 mm high while the mouth is closed. Its lower line goes with
        // the jaw and its upper line stays, so it opens with the lips.
        Lay(s, skull, -wide, wide, 8, new(Mouth, 0.001f, inside, jaw), new(at => Mouth(at) + 0.0002f, 0.001f, inside));
        // The teeth lie 0.3 mm in front of the darkness. Their lower edge takes 0.42 of the jaw's
        // movement against 0.94 for the lip, so they fill rather less than the upper half of an
        // open mouth.
        Lay(
            s,
            skull,
            -wide * 0.72f,
            wide * 0.72f,
            4,
            new(Mouth, 0.0013f, C("f4ece2"), new(Jaw, at => 0.42f * Taper(at / 0.72f))),
            new(at => Mouth(at) + 0.0002f, 0.0013f, C("d8ccc4"))
        );
        Lay(
            s,
            skull,
            -wide,
            wide,
            8,
            new(at => Mouth(at) - Taper(at) * (0.0035f + 0.0055f * full), 0.0008f, Color.Lerp(lip, skin, 0.55f), jaw),
            new(at => Mouth(at) - Taper(at) * 0.003f, 0.0014f, Color.Lerp(lip, C("ffb0a0"), 0.25f), jaw),
            new(Mouth, 0.0016f, lip, jaw)
        );
        // The upper lip doesn't follow the jaw; only its lower edge is pulled by the smile, most
        // at the corners. The bell curve takes 35% off its height in the middle, which makes the
        // dip there.
        Lay(
            s,
            skull,
            -wide,
            wide,
            8,
            new(at => Mouth(at) - 0.0004f, 0.0018f, Color.Lerp(lip, dark, 0.4f), smile),
            new(
                at => Mouth(at) + Taper(at) * (0.0026f + 0.0036f * full) * (1 - 0.35f * MathF.Exp(-MathF.Pow(at / 0.0045f, 2))),
                0.0011f,
                Color.Lerp(lip, skin, face.Woman ? 0.2f : 0.5f)
            )
        );
        Lay(
            s,
            skull,
            -wide * 1.08f,
            wide * 1.08f,
            8,
            new(at => Mouth(at) - 0.0009f, 0.0021f, dark, smile),
            new(at => Mouth(at) + 0.0005f, 0.0021f, dark, smile)
        );
    }

    static void PaintEye(Shape s, Flesh skull, Face face, int x)
    {
        var (soft, old, woman) = (Softness(face), Years(face), face.Woman);
        float By(float hard, float gentle) => hard + (gentle - hard) * soft;
        var (skin, dark, y) = (C(face.Skin), Mix(face.Skin, "2a1512", 0.72f), EyeHeight);
        var (inner, outer) = (0.0158f, By(0.0525f, 0.054f));
        // Position across the eye, 0 at the nose and 1 at the temple, equal for both eyes. It is
        // limited because lids and lashes run a little past the corners.
        float Along(float at) => Math.Clamp((MathF.Abs(at) - inner) / (outer - inner), 0, 1);
        // The curve of a lid, zero at both corners. A skew below 1 moves its peak towards the
        // nose: 0.82 puts it at 43% of the way, 1.15 at 55%. The maximum is needed because the
        // sine of MathF.PI is slightly negative, and a broken power of that isn't a number.
        float Arc(float at, float skew) => MathF.Pow(MathF.Max(0, MathF.Sin(MathF.PI * MathF.Pow(Along(at), skew))), 0.62f);
        var (rise, sink) = (By(0.0105f, 0.014f) - old * 0.0026f, By(0.0084f, 0.0096f));
        // Lifts the outer corner and lowers the inner one, more on soft faces. Age lets the outer
        // corner sag: for a man of age 1 it ends 2.5 mm below the eye's height.
        float Tilt(float at) => (Along(at) - 0.5f) * By(0.001f, 0.0035f) - old * Along(at) * 0.003f;
        float Upper(float at) => y + Tilt(at) + Arc(at, 0.82f) * rise;
        float Lower(float at) => y + Tilt(at) - Arc(at, 1.15f) * sink;
        Pull gaze = new(Eyes, _ => 1);
        Lay(
            s,
            skull,
            x * inner,
            x * outer,
            7,
            new(Lower, 0.0007f, C("efe6e0"), gaze),
            new(at => (Lower(at) + Upper(at)) / 2, 0.0007f, C("fbf8f4"), gaze),
            new(Upper, 0.0007f, C("b4aab0"), gaze)
        );

        // The iris is darker at the top, where the eyelid shades it.
        var (middle, radius, first) = (x * (EyeSide - 0.0006f), By(0.0102f, 0.0118f), s.Count);
        // The class name is needed, because the local By for two numbers hides the one that makes
        // a Hold.
        var look = Humans.By(Eyes, 1);
        // Distances are shares of the iris radius. The first two rings lie close together, so the
        // pupil gets a sharp edge, while the colours further out blend gradually.
        ReadOnlySpan<(float Far, Color Below, Color Above)> rings =
        [
            (0.44f, C("0e0a10"), C("0e0a10")),
            (0.46f, Mix(face.Eyes, "ffffff", 0.3f), Mix(face.Eyes, "101018", 0.4f)),
            (0.82f, Mix(face.Eyes, "ffffff", 0.12f), Mix(face.Eyes, "101018", 0.55f)),
            (1, Mix(face.Eyes, "0c0a10", 0.62f), Mix(face.Eyes, "0c0a10", 0.82f)),
        ];
        const int sides = 12;
        void Spot(float far, float angle, Color paint, float lift)
        {
            var at = middle + MathF.Sin(angle) * far;
            // The height is held between the lids, so the iris never spills onto the skin; points
            // beyond a lid gather along its edge. Upper can't be below Lower, since both arcs are
            // zero or more.
            var place = OnFace(skull, at, Math.Clamp(y + 0.0012f + MathF.Cos(angle) * far, Lower(at), Upper(at)), lift, out var normal);
            s.Point(place, normal, paint, look);
        }
        Spot(0, 0, rings[0].Below, 0.0016f);
        foreach (var (far, below, above) in rings)
            for (var i = 0; i < sides; i++)
                Spot(
                    far * radius,
                    i * MathF.Tau / sides,
                    Color.Lerp(below, above, 0.5f + 0.5f * MathF.Cos(i * MathF.Tau / sides)),
                    0.0016f
                );
        // The centre is point first, and each ring of 12 follows it. That makes 12 triangles
        // around the centre and 24 between each pair of rings. The angle runs the same way in both
        // eyes, so nothing has to be swapped as in Lay.
        for (var i = 0; i < sides; i++)
        {
            var next = (i + 1) % sides;
            s.Triangle(first, first + 1 + next, first + 1 + i);
            for (var ring = 0; ring < 3; ring++)
            {
                var (a, b) = (first + 1 + ring * sides + i, first + 1 + ring * sides + next);
                s.Triangle(a, b, a + sides);
                s.Triangle(a + sides, b, b + sides);
            }
        }
        // Highlights lie on the same side of both eyes, since they come from the same light.
        foreach (var (side, up, size) in (ReadOnlySpan<(float, float, float)>)[(-0.0034f, 0.0048f, 0.0028f), (0.0032f, -0.0034f, 0.0014f)])
        {
            first = s.Count;
            for (var i = 0; i < 6; i++)
                s.Point(
                    OnFace(
                        skull,
                        middle + side + MathF.Sin(i * MathF.Tau / 6) * size,
                        y + up + MathF.Cos(i * MathF.Tau / 6) * size,
                        0.0021f,
                        out var normal
                    ),
                    normal,
                    size > 0.002f ? Color.White : Mix(face.Eyes, "ffffff", 0.75f),
                    look
                );
            // A fan from the first of the six points, so four triangles fill the highlight without
            // a point in its centre.
            for (var i = 2; i < 6; i++)
                s.Triangle(first, first + i, first + i - 1);
        }

        // Share of the eyelid's full movement that closes the eye at a position across it. It depends on the height of the opening there.
        float Falls(float at) => (Upper(at) - Lower(at) + 0.0014f) * HeadSize(face) / Wink;
        // The opening is scaled with the head but Wink isn't, hence HeadSize in Falls. A man's lid
        // needs about 0.69 of the full movement in the middle of the eye, a woman's 0.85. The
        // crease above it goes half as far, and the skin further up stays.
        Pull whole = new(Lids, Falls),
            half = new(Lids, at => 0.5f * Falls(at));
        var (lid, lash) = (Mix(face.Skin, woman ? "a0485a" : "7a3a2c", woman ? 0.32f : 0.2f), C(woman ? "1c1216" : "2e1d1a"));
        var wing = woman ? 0.0045f : 0.001f;
        Lay(
            s,
            skull,
            x * (inner + 0.001f),
            x * (outer + 0.001f),
            7,
            new(Upper, 0.0024f, lid, whole),
            new(at => Upper(at) + 0.0018f * Arc(at, 0.9f), 0.0026f, Color.Lerp(lid, skin, 0.4f), half),
            new(at => Upper(at) + 0.0046f * Arc(at, 0.9f), 0.0008f, Mix(face.Skin, "5a2a22", 0.34f)),
            new(at => Upper(at) + 0.0068f * Arc(at, 0.9f), 0.0006f, skin)
        );
        // Lashes move exactly with the edge of the lid and lie in front of it. They grow thicker
        // outwards, and a woman's run 4.5 mm past the corner.
        Lay(
            s,
            skull,
            x * (inner - 0.001f),
            x * (outer + wing),
            8,
            new(at => Upper(at) - 0.0009f, 0.0029f, lash, whole),
            new(at => Upper(at) + 0.0009f + Along(at) * (woman ? 0.0026f : 0.0008f), 0.0033f, lash, whole)
        );
        Lay(
            s,
            skull,
            x * (inner + 0.004f),
            x * outer,
            5,
            new(at => Lower(at) - 0.0012f - old * 0.0012f, 0.0009f, Mix(face.Skin, "6a3028", 0.16f)),
            new(at => Lower(at) + 0.0003f, 0.0015f, Mix(face.Skin, "4a201c", 0.5f))
        );

        // Eyebrows, thicker near the nose.
        var (from, to, thick) = (0.0125f, By(0.0585f, 0.0565f), By(0.0078f, 0.0048f) + old * 0.0025f);
        // Runs from 0 at the nose to 1 at the outer end. It isn't limited, so the functions of the
        // eyebrow are only for positions between from and to.
        float Way(float at) => (MathF.Abs(at) - from) / (to - from);
        float Brow(float at)
        {
            // An arch with its peak at roughly 60% of the way and a falling tail. Mood moves the
            // inner end only: 3 mm down when stern, 3 mm up when merry.
            var t = Way(at);
            return By(1.6905f, 1.6935f)
                + MathF.Sin(MathF.Min(1, t * 1.1f) * 2.3f) * By(0.0035f, 0.0045f)
                - t * t * 0.005f
                + (face.Mood - 0.5f) * 0.006f * (1 - t);
        }
        float Thick(float at)
        {
            var t = Way(at);
            // Starts at 60% of the thickness, is about full at 16% of the way and thins to 15% at
            // the outer end.
            return thick * MathF.Min(1, 0.6f + t * 2.5f) * (1 - 0.85f * t * t * t);
        }
        // The inner end follows the bone fully and the outer end by half, so a frown tilts the
        // eyebrow as well as moving it.
        Pull frown = new(Brows, at => 1 - 0.5f * Way(at));
        var hair = Mix(face.Hair, "1a1010", old > 0.5f ? 0.1f : 0.35f);
        // The middle line stands 2.4 mm further out than the edges, which gives the eyebrow a
        // rounded body.
        Lay(
            s,
            skull,
            x * from,
            x * to,
            6,
            new(Brow, 0.0012f, Color.Lerp(hair, Color.Black, 0.25f), frown),
            new(at => Brow(at) + Thick(at) * 0.55f, 0.0036f, hair, frown),
            new(at => Brow(at) + Thick(at), 0.0012f, Color.Lerp(hair, Color.White, 0.08f), frown)
        );
    }
}
