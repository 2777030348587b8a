/*
 * Builds a slime: a skeleton of three stacked bones, a painted mesh with a face, two things to
 * wear on the head, and its animation clips. Bones comes first, since Paint looks up bone numbers
 * in that skeleton and Moves makes its Motions from it. Paint melts balls into one Flesh, turns
 * that into a skin on the shape and then sets eyes and teeth on it. Lily and Sprout add to a shape
 * afterwards and hang on the Crown bone, so they follow the head. The clips take their poses from
 * Press, which ties width to height, and Hops uses it for both gaits.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Slimes, which move by hopping. They keep their volume: a flattened slime gets wider.</summary>
static class Slimes
{
    public static Skeleton Bones()
    {
        // Places are measured from the ground and not from the parent: Crown stands at 0.84, near
        // the top of the body, where the hats begin. Paint, Press and the hats use these names, so
        // a renamed bone must be renamed there too.
        var bones = new Skeleton().Add("Body", "", 0, 0, 0).Add("Top", "Body", 0, 0.5f, 0).Add("Crown", "Top", 0, 0.84f, -0.04f);
        bones.Soft.Add("Body");
        bones.Soft.Add("Top");
        return bones;
    }

    /// <summary>
    /// Six-digit hex colours. Body colours the flesh itself, Deep is tinted over the base, and
    /// Light over the top and the bubbles.
    /// </summary>
    public sealed record Jelly(string Deep, string Body, string Light);

    public static Shape Paint(Shape shape, Skeleton bones, Jelly jelly)
    {
        var flesh = new Flesh();
        // Picks bone, colour and softness on the one shared flesh, and they hold for what is added
        // next. The return value only serves to chain calls, as the flesh itself gathers the
        // parts.
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On("Body", jelly.Body, 0.12f).Ball(0, 0.26f, 0, 0.52f, 0.3f, 0.48f).Ball(0, 0.1f, 0, 0.58f, 0.13f, 0.54f);
        On("Top", jelly.Body, 0.2f).Ball(0, 0.56f, -0.02f, 0.36f, 0.3f, 0.34f);
        // Bulges around the foot, where the slime spreads on the ground.
        for (var i = 0; i < 7; i++)
        {
            // A step of 0.9 radians is almost a seventh of a turn (0.898), so the seven bulges
            // form an even ring. The ring is slightly narrower in depth (0.5) than in width
            // (0.54), like the body.
            var (s, c) = MathF.SinCos(i * 0.9f + 0.5f);
            On("Body", jelly.Body, 0.08f).Ball(s * 0.54f, 0.06f, c * 0.5f, 0.13f, 0.07f, 0.13f);
        }
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            On("Body", jelly.Body, 0.08f).Ball(x * 0.46f, 0.34f, 0.12f, 0.12f, 0.09f, 0.12f);
        // Hollows out the mouth. The second region of the skin paints the same spot dark, so the
        // two must be moved together.
        flesh.Soft(0.02f).With(C("23304a")).Carve(0, 0.27f, 0.52f, 0.15f, 0.055f, 0.1f);
        flesh
            .Tint(C(jelly.Deep), 0, 0.02f, 0, 0.9f, 0.34f, 0.9f, 0.9f)
            .Tint(C(jelly.Light), -0.14f, 0.86f, 0.16f, 0.36f, 0.34f, 0.36f, 0.85f);
        // Bubbles and swallowed things inside the body.
        foreach (
            var (x, y, z, r) in (ReadOnlySpan<(float, float, float, float)>)
                [
                    (0.44f, 0.36f, -0.18f, 0.09f),
                    (-0.4f, 0.42f, -0.14f, 0.07f),
                    (0.2f, 0.5f, -0.36f, 0.1f),
                    (-0.16f, 0.3f, -0.48f, 0.08f),
                    (0.3f, 0.62f, 0.14f, 0.06f),
                ]
        )
            flesh.Tint(C(jelly.Light), x, y, z, r, r, r, 0.8f, 0.3f);
        // The glow grows with height, from 0.1 at the ground to 0.24 at a height of 1 and above.
        var skin = new Skin(flesh)
        {
            Cell = 0.026f,
            Triangles = 900,
            Depth = 0.4f,
            Smooth = 0.012f,
            Glow = p => 0.1f + 0.14f * Maths.Clamp01(p.Y),
        };
        // A region covers the points where its function is above zero. The first is a highlight:
        // stretching Y by 1.5 before measuring makes it a flattened ball around a height of 1.11 /
        // 1.5 = 0.74, 0.062 wide to each side but only 0.041 up and down. The second is the
        // ellipse of the mouth; without the test on Z it would run through the body and show on
        // the back as well.
        skin.Region(C("ffffff"), p => 0.062f - Vector3.Distance(p * new Vector3(1, 1.5f, 1), new Vector3(-0.2f, 1.11f, 0.26f)))
            .Region(C("24283e"), p => p.Z > 0.3f ? 1 - new Vector2(p.X / 0.125f, (p.Y - 0.275f) / 0.05f).Length() : -1);
        shape.Bone = "Body";
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // White, pupil and glint are stacked by depth: their fronts lie at Z 0.435, 0.45 and
            // 0.454. If one is moved or resized, this order must hold or the layer behind covers
            // it.
            shape
                .With(C("fdfdf6"), "Top", 0.15f)
                .Ball(x * 0.155f, 0.46f, 0.375f, 0.098f, 0.115f, 0.06f, 10, 7)
                .With(C("14203a"))
                .Ball(x * 0.145f, 0.455f, 0.425f, 0.052f, 0.072f, 0.025f, 9, 6);
            // The shift of -0.02 isn't multiplied by x, so the glint sits on the same side in both
            // eyes, as if from one light.
            shape.With(Color.White, glow: 0.6f).Ball(x * 0.145f - 0.02f, 0.49f, 0.446f, 0.016f, 0.02f, 0.008f, 5, 4);
        }
        shape
            .With(C("fdfdf6"), "Body")
            .Box(-0.05f, 0.297f, 0.475f, 0.034f, 0.03f, 0.02f, 0.5f)
            .Box(0.055f, 0.297f, 0.475f, 0.03f, 0.026f, 0.02f, 0.5f);
        return shape;
    }

    /// <summary>A water lily with its leaf, worn as a hat.</summary>
    public static void Lily(Shape shape)
    {
        // Move makes the coordinates below relative to a tilted point on top of the head, and Home
        // at the end leaves that frame. Parts of the hat must stay between the two.
        shape.With(C("3f8a3a"), "Crown").Move(0.02f, 0.85f, -0.05f, pitch: -9, roll: 7);
        const int sides = 13;
        // The points cover only 0.88 of a turn, which leaves a notch of about 43 degrees in the
        // leaf. There is one point more than there are sides, because each side also reads rim[i +
        // 1]. The sine of i makes the edge wavy.
        var rim = Enumerable
            .Range(0, sides + 1)
            .Select(i =>
                (0.35f + i * 0.88f / sides * MathF.Tau) is var a
                    ? new Vector3(MathF.Sin(a) * 0.33f, 0.025f + MathF.Sin(i * 2.1f) * 0.012f, MathF.Cos(a) * 0.33f)
                    : default
            )
            .ToArray();
        for (var i = 0; i < sides; i++)
        {
            shape.With(C(i % 2 == 0 ? "4a9a40" : "3f8a3a"));
            shape.Face(new Vector3(0, 0.02f, 0), rim[i], rim[i + 1]);
            shape.With(C("2f6a34"));
            // The underside lists the rim points in reverse so that it faces the other way, and
            // its middle lies 0.04 lower. With one face alone, the leaf could vanish when seen
            // from the other side.
            shape.Face(new Vector3(0, -0.02f, 0), rim[i + 1], rim[i]);
        }
        for (var ring = 0; ring < 2; ring++)
        for (var i = 0; i < 6; i++)
        {
            // The second ring is turned by half a petal, 30 degrees, so its petals stand in the
            // gaps of the first. It is also narrower and higher (0.10 out and 0.15 up, against
            // 0.15 and 0.09), which makes the flower look half open.
            var a = (i + ring * 0.5f) * MathF.Tau / 6;
            var (s, c) = MathF.SinCos(a);
            var (wide, high) = (0.15f - ring * 0.05f, 0.09f + ring * 0.06f);
            shape
                .With(C(ring == 0 ? "ff9ac4" : "ffd0e2"), glow: 0.12f)
                .Tube(
                    new(0.08f + s * 0.02f, 0.02f, c * 0.02f - 0.06f),
                    new(0.08f + s * wide, 0.02f + high, c * wide - 0.06f),
                    [(0, 0.02f), (0.55f, 0.05f), (1, 0.004f)],
                    4,
                    flat: 0.4f,
                    closed: false
                );
        }
        shape.With(C("ffd24a"), glow: 0.3f).Ball(0.08f, 0.07f, -0.06f, 0.035f, 0.04f, 0.035f, 6, 4).Home();
        shape.Glow = 0;
    }

    /// <summary>
    /// Unlike the lily, this is placed straight in the space of the body. The leaves start at 0.98,
    /// a little below the stem's end at 1.0, so that no gap shows.
    /// </summary>
    public static void Sprout(Shape shape)
    {
        shape.With(C("6fae4a"), "Crown").Tube(new(0, 0.82f, -0.02f), new(0.03f, 1.0f, -0.02f), [(0, 0.022f), (1, 0.015f)], 5);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape
                .With(C("8fd05a"))
                .Tube(
                    new(0.03f, 0.98f, -0.02f),
                    new(0.03f + x * 0.26f, 1.1f, 0.02f),
                    [(0, 0.01f), (0.5f, 0.09f), (1, 0.005f)],
                    7,
                    flat: 0.3f
                );
    }

    /// <summary>
    /// Makes a new pose on each call, so a caller may change the result. The argument by is the
    /// change in height as a share, 0 being rest, and must stay above -1 for the root to exist.
    /// Leaning bends Top fully and Body by 0.4 of it, in degrees.
    /// </summary>
    static Pose Press(float by, float up = 0, float ahead = 0, float lean = 0)
    {
        // Solves (1 + wide)² × (1 + by) = 1. For by = -0.34 the slime gets 1 / √0.66 - 1 = 0.23
        // wider. From about -0.65 down the limit of 0.7 takes over, so the flattest poses do lose
        // volume instead of spreading without end.
        var wide = MathF.Min(0.7f, 1 / MathF.Sqrt(1 + by) - 1);
        return new Pose { Root = new(0, up, ahead) }
            .Size("Body", wide, by, wide)
            .Turn("Top", lean)
            .Turn("Body", lean * 0.4f)
            .Turn("Crown", by * 20);
    }

    /// <summary>A hopping clip. The slime moves forward only while it is in the air, so that it doesn't slide on the ground.</summary>
    static Motions Hops(Motions moves, string name, float speed, float length, float high) =>
        moves.Add(
            name,
            length,
            true,
            t =>
            {
                const float stands = 0.42f;
                // Half the way the body travels during the time on the ground. At speed 1 and
                // length 0.85 it is 0.1785, so the root slides back 0.357 in 0.357 seconds, which
                // cancels the forward movement exactly.
                var back = speed * length * stands / 2;
                if (t < stands)
                {
                    var s = t / stands;
                    return Press(
                        -0.34f * MathF.Sin(s * MathF.PI) + 0.16f * (1 - MathF.Sin(s * MathF.PI)),
                        0,
                        back - s * back * 2,
                        -10 + s * 26
                    );
                }
                // The flight begins and ends with the values of the ground phase: height 0.16,
                // lean 16 then -10, offset -back then back. Change one side only and the slime
                // jerks at take-off or landing.
                var air = (t - stands) / (1 - stands);
                return Press(
                    0.16f + 0.1f * MathF.Sin(air * MathF.PI),
                    MathF.Sin(air * MathF.PI) * high,
                    -back + air * back * 2,
                    16 - air * 26
                );
            }
        );

    /// <summary>
    /// The speeds walk and run are in units per second and must match how fast the creature is
    /// really moved, or it slides.
    /// </summary>
    public static Motions Moves(Skeleton bones, float walk, float run)
    {
        var rest = Press(0);
        var (flat, puddle) = (Press(-0.42f), Press(-0.9f));
        var sunk = Press(-0.86f).Size("Top", -0.1f, -0.5f, -0.1f);
        // Both final poses of Death00 shift the Crown equally, so what is worn there doesn't slip
        // between them. Press made these poses anew, so no other clip is touched.
        puddle.Shifts["Crown"] = new(0.1f, 0.1f, 0.12f);
        sunk.Shifts["Crown"] = new(0.1f, 0.1f, 0.12f);
        // Waves in looping clips run a whole number of times per clip, so the end meets the start.
        // The Crown trails the body by a phase of 0.8.
        var moves = new Motions(bones, "Body").Add(
            "Idle",
            2.4f,
            true,
            t =>
                Press(MathF.Sin(t * MathF.Tau * 2) * 0.055f, 0, 0, MathF.Sin(t * MathF.Tau) * 3)
                    .Turn("Top", 0, MathF.Sin(t * MathF.Tau) * 7, MathF.Sin(t * MathF.Tau + 1) * 3)
                    .Turn("Crown", MathF.Sin(t * MathF.Tau * 2 - 0.8f) * 5, 0, MathF.Sin(t * MathF.Tau) * 6)
        );
        Hops(moves, "Walk", walk, 0.85f, 0.16f);
        Hops(moves, "Run", run, 0.56f, 0.34f);
        // Key times are shares of the clip's length: in Attack00 the leap at 0.37 comes after 0.39
        // seconds. Idle01 ends on a Body turn of 360 and not on rest, which looks the same but
        // keeps the slime from spinning back. Death00 ends on the puddle, so the body stays down.
        return moves
            .Add("Turn_Left", 0.5f, true, t => Press(-0.14f * MathF.Sin(t * MathF.PI), 0.05f * MathF.Sin(t * MathF.PI)))
            .Same("Turn_Right", "Turn_Left")
            // The slime flattens for a moment, then throws itself forward.
            .Keys(
                "Attack00",
                1.05f,
                false,
                (0, rest),
                (0.2f, flat),
                (0.3f, Press(-0.46f, 0, -0.1f, -14)),
                (0.37f, Press(0.34f, 0.42f, 0.3f, 10)),
                (0.44f, Press(-0.36f, 0, 0.72f, 20)),
                (0.52f, Press(0.16f, 0.02f, 0.66f)),
                (0.74f, Press(0.1f, 0.2f, 0.3f)),
                (0.86f, Press(-0.2f)),
                (0.94f, Press(0.06f)),
                (1, rest)
            )
            .Keys(
                "Damage00",
                0.45f,
                false,
                (0, rest),
                (0.18f, Press(-0.24f, 0, -0.08f, -26).Turn("Top", 0, 0, 18)),
                (0.5f, Press(0.12f, 0, 0, 12).Turn("Top", 0, 0, -9)),
                (1, rest)
            )
            .Keys(
                "Damage01",
                0.45f,
                false,
                (0, rest),
                (0.18f, Press(-0.24f, 0, -0.08f, -26).Turn("Top", 0, 0, -18)),
                (0.5f, Press(0.12f, 0, 0, 12).Turn("Top", 0, 0, 9)),
                (1, rest)
            )
            .Keys(
                "Damage_Down",
                1.3f,
                false,
                (0, rest),
                (0.14f, Press(0.2f, 0.4f, -0.3f, -30)),
                (0.3f, Press(-0.66f, 0, -0.3f)),
                (0.55f, Press(-0.6f, 0, -0.3f)),
                (0.75f, Press(0.22f, 0.05f, -0.15f)),
                (0.88f, Press(-0.12f)),
                (1, rest)
            )
            .Keys(
                "Death00",
                1.1f,
                false,
                (0, rest),
                (0.14f, Press(-0.3f)),
                (0.32f, Press(0.5f, 0.12f)),
                (0.46f, Press(-0.72f)),
                (0.56f, Press(-0.5f)),
                (0.72f, sunk),
                (1, puddle)
            )
            .Add(
                "CC_Stun",
                1.6f,
                true,
                t =>
                    Press(-0.14f + MathF.Sin(t * MathF.Tau * 2) * 0.05f)
                        .Turn("Top", MathF.Cos(t * MathF.Tau) * 14, 0, MathF.Sin(t * MathF.Tau) * 14)
                        .Turn("Crown", 0, t * 360)
            )
            .Add(
                "CC_Paralysis",
                0.4f,
                true,
                t => Press(0.1f + MathF.Sin(t * MathF.Tau * 2) * 0.03f, 0, MathF.Sin(t * MathF.Tau * 2) * 0.008f)
            )
            .Keys(
                "Spawn",
                0.9f,
                false,
                (0, Press(-0.94f)),
                (0.3f, Press(-0.8f)),
                (0.55f, Press(0.4f, 0.16f)),
                (0.72f, Press(-0.26f)),
                (0.86f, Press(0.1f)),
                (1, rest)
            )
            .Keys(
                "Idle01",
                2.2f,
                false,
                (0, rest),
                (0.18f, Press(-0.3f)),
                (0.34f, Press(0.26f, 0.5f).Turn("Body", 0, 180)),
                (0.5f, Press(-0.3f).Turn("Body", 0, 360)),
                (0.62f, Press(0.14f).Turn("Body", 0, 360)),
                (0.74f, Press(-0.08f).Turn("Body", 0, 360)),
                (1, Press(0).Turn("Body", 0, 360))
            )
            .Keys("Jump", 0.9f, false, (0, rest), (0.2f, flat), (0.5f, Press(0.2f, 0.6f)), (0.85f, Press(-0.3f)), (1, rest))
            .Same("Idle_Battle", "Idle", 1.6f);
    }
}
