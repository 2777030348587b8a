/*
 * Models the body below the neck as Flesh, a soft solid assembled from lofts, bones, balls and
 * strands. The builder keeps its current softness, limb and paint between calls, so the order of
 * the calls matters. Trunk, Legs and Boot each return a new Flesh, while Muscles and HandInto add
 * to one the caller passes in. All share one standing pose: y is height above the floor, +z is the
 * front and x carries the sign of the side. Parts are not attached to each other; they meet
 * because their coordinates agree at hips, wrists and boot tops.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Bodies below the neck: trunk and arms, hands, legs and boots. Garments take their shape from them.</summary>
static partial class Humans
{
    /// <summary>Trunk and arms. <paramref name="ease"/> is the distance between cloth and body.</summary>
    public static Flesh Trunk(float b, bool woman, Color paint, Color? sleeves = null, float ease = 0, float low = 0.83f)
    {
        // The solid starts on the trunk limb; the loop below switches to the arm limb and back for
        // each side.
        var f = new Flesh
        {
            Paint = paint,
            Limb = TrunkLimb,
            Melt = 0.035f,
        };
        // Breadth takes effect gradually between heights 0.95 and 1.35, so the hips keep one size
        // for all builds and still fit Legs. Ease is added before scaling: at y 1.39 a man with b
        // 1.2 and ease 0.005 gets (0.168 + 0.005) * 1.2 = 0.2076.
        float W(float y, float width) => (width + ease) * (1 + (b - 1) * Ramp(0.95f, 1.35f, y));
        (float, float, float, float, float)[] rings = woman
            ?
            [
                (0.83f, 0.135f, 0.085f, 0.105f, 0),
                (0.93f, 0.158f, 0.098f, 0.122f, 0),
                (1.02f, 0.138f, 0.096f, 0.1f, 0),
                (1.1f, 0.114f, 0.086f, 0.078f, 0),
                (1.2f, 0.122f, 0.095f, 0.084f, 0),
                (1.31f, 0.142f, 0.102f, 0.098f, 0),
                (1.39f, 0.138f, 0.09f, 0.098f, 0),
                (1.44f, 0.1f, 0.068f, 0.086f, 0),
                (1.48f, 0.056f, 0.046f, 0.066f, 0),
            ]
            :
            [
                (0.83f, 0.14f, 0.09f, 0.1f, 0),
                (0.93f, 0.156f, 0.102f, 0.116f, 0),
                (1.02f, 0.145f, 0.103f, 0.1f, 0),
                (1.1f, 0.138f, 0.102f, 0.088f, 0),
                (1.2f, 0.15f, 0.11f, 0.098f, 0),
                (1.31f, 0.172f, 0.122f, 0.114f, 0),
                (1.39f, 0.168f, 0.108f, 0.114f, 0),
                (1.44f, 0.122f, 0.078f, 0.1f, 0),
                (1.48f, 0.068f, 0.054f, 0.078f, 0),
            ];
        // Rings under low are dropped, so a trunk made with low 1 begins at the 1.02 ring and
        // leaves the hips to a skirt or legs. A low above 1.48 would leave no rings.
        f.Loft(
            [.. rings.Where(r => r.Item1 >= low).Select(r => (r.Item1, W(r.Item1, r.Item2), W(r.Item1, r.Item3), W(r.Item1, r.Item4), 0f))],
            edge: 0.02f
        );
        // Arms react more strongly to breadth than the trunk does: b 1.2 gives a man 1.26 and a
        // woman 0.8 * 1.26 = 1.008.
        var thick = (woman ? 0.8f : 1) * (1 + (b - 1) * 1.3f);
        foreach (var x in Both)
        {
            // Needed on the second side, because the first pass ends on the arm limb and the chest
            // would otherwise move with the arm.
            f.On(TrunkLimb);
            if (woman)
                f.Soft(0.03f).Ball(x * 0.056f, 1.315f, 0.078f + ease, 0.052f, 0.05f, 0.044f);
            else
                f.Soft(0.035f).Ball(x * 0.075f * b, 1.345f, 0.074f * b + ease, 0.075f * b, 0.055f, 0.045f, 0, 0, x * 12);
            // Slopes from the base of the neck out to the shoulder, filling the corner between the
            // loft and the arm.
            f.Soft(0.04f).Bone(new(x * 0.03f, 1.488f, -0.028f), new(x * 0.15f * b, 1.435f, -0.012f), 0.036f * b + ease, 0.042f * b + ease);
            // From here on the shapes belong to the arm and take the sleeve colour. The shoulder
            // moves outwards with b, but the arm below it keeps fixed x positions so that it still
            // ends at the hand.
            f.On(ArmLimb)
                .With(sleeves ?? paint)
                .Soft(0.045f)
                .Ball(
                    x * (0.192f + (b - 1) * 0.12f),
                    1.398f,
                    -0.003f,
                    0.058f * thick + ease,
                    0.072f * thick + ease,
                    0.06f * thick + ease,
                    0,
                    0,
                    x * 12
                );
            f.Soft(0.03f).Bone(new(x * 0.212f, 1.36f, 0), new(x * 0.248f, 1.155f, 0), 0.05f * thick + ease, 0.0385f * thick + ease);
            f.Soft(0.03f).Ball(x * 0.232f, 1.275f, 0.012f, 0.043f * thick + ease, 0.07f, 0.048f * thick + ease);
            // The forearm stops at (0.27, 0.965, 0.008), next to where HandInto starts its wrist;
            // move one and the other must follow. Its swelling is capped at 1.12, so a man's 1.26
            // does not reach the wrist.
            f.Soft(0.02f)
                .Bone(
                    new(x * 0.25f, 1.15f, -0.002f),
                    new(x * 0.27f, 0.965f, 0.008f),
                    0.038f * MathF.Min(1.12f, thick) + ease,
                    0.029f + ease
                );
            // Restores the body colour, or the second side's chest would be painted as sleeve.
            f.With(paint);
        }
        return f;
    }

    /// <summary>Muscles of a bare belly.</summary>
    static Flesh Muscles(Flesh f, float b)
    {
        // Adds to the caller's solid and leaves it on the trunk limb with softness 0.012. That low
        // value keeps the muscles distinct instead of melting them into the belly.
        f.On(TrunkLimb).Soft(0.012f);
        foreach (var x in Both)
        {
            // Three rows at heights 1.1, 1.156 and 1.212, each set slightly further forward than
            // the one below.
            for (var i = 0; i < 3; i++)
                f.Ball(x * 0.032f * b, 1.1f + i * 0.056f, (0.082f + i * 0.006f) * b, 0.031f * b, 0.027f, 0.028f * b);
            f.Soft(0.02f).Ball(x * 0.105f * b, 1.17f, 0.04f * b, 0.036f * b, 0.075f, 0.055f * b, 0, 0, x * -10).Soft(0.012f);
            f.Soft(0.03f).Ball(x * 0.085f * b, 1.36f, -0.085f * b, 0.07f * b, 0.085f, 0.035f * b, 0, 0, x * 16).Soft(0.012f);
        }
        return f;
    }

    /// <summary>Legs in trousers, which end inside the boots.</summary>
    public static Flesh Legs(float b, Color paint, float ease = 0.004f, float end = 0.38f)
    {
        var f = new Flesh
        {
            Paint = paint,
            Limb = LegLimb,
            Melt = 0.03f,
        };
        // Legs follow breadth at 0.6 of its strength: b 1.2 gives 1.12.
        var thick = 1 + (b - 1) * 0.6f;
        // The hips ignore b, as the lower rings of Trunk do, so both fit at any breadth.
        f.Loft([
            (0.85f, 0.142f + ease, 0.095f, 0.108f, 0),
            (0.93f, 0.156f + ease, 0.102f + ease, 0.118f + ease, 0),
            (1.0f, 0.147f + ease, 0.103f + ease, 0.106f + ease, 0),
            (1.04f, 0.142f + ease, 0.1f + ease, 0.098f + ease, 0),
        ]);
        foreach (var x in Both)
        {
            f.Soft(0.03f).Bone(new(x * 0.088f, 0.9f, 0.002f), new(x * 0.104f, 0.54f, 0.01f), 0.08f * thick + ease, 0.052f * thick + ease);
            // The lower end has no ease and its swelling stops at 1.06, which keeps it within the
            // boot: at b 1.2 it is 0.053 thick against about 0.068 for Boot. Keep end below the
            // boot's top.
            f.Soft(0.02f)
                .Bone(new(x * 0.104f, 0.53f, 0.012f), new(x * 0.107f, end, 0), 0.05f * thick + ease, 0.05f * MathF.Min(thick, 1.06f));
        }
        return f;
    }

    /// <summary>A hand and its wrist. A closed hand grips a shaft that points forward.</summary>
    public static void HandInto(Flesh f, int x, bool closed, Color paint, float thick = 1)
    {
        // Changes the limb, paint and softness of the caller's solid and does not restore them.
        f.On(ArmLimb).With(paint).Soft(0.012f);
        f.Bone(new(x * 0.272f, 0.96f, 0.009f), new(x * 0.277f, 0.905f, 0.01f), 0.03f * thick, 0.026f * thick, 0.85f, Vector3.UnitX);
        f.Bone(new(x * 0.284f, 0.9f, 0.012f), new(x * 0.302f, 0.86f, 0.018f), 0.03f * thick, 0.037f * thick, 0.5f, Vector3.UnitX);
        for (var i = 0; i < 4; i++)
        {
            // Fingers run from front to back at z 0.05, 0.0285, 0.007 and -0.0145; the last is a
            // little thinner.
            var z = 0.05f - i * 0.0215f;
            var r = (i == 3 ? 0.0098f : 0.0112f) * thick;
            // Very low softness, so neighbouring fingers do not fuse into a mitten.
            f.Soft(0.004f);
            // A closed finger keeps one z and curls in the x-y plane, leaving a hollow along z
            // near x 0.28, y 0.84, where Dressed puts the grip. An open finger hangs down, and the
            // first and last end 0.007 higher, so they look shorter.
            if (closed)
                f.Strand(
                    [
                        new(x * 0.307f, 0.85f, z),
                        new(x * 0.302f, 0.818f, z),
                        new(x * 0.278f, 0.81f, z),
                        new(x * 0.257f, 0.826f, z),
                        new(x * 0.259f, 0.848f, z),
                    ],
                    r * 1.08f,
                    r * 0.85f
                );
            else
                f.Strand(
                    [
                        new(x * 0.306f, 0.85f, z * 0.95f),
                        new(x * 0.307f, 0.82f, z * 0.92f),
                        new(x * 0.3f, 0.792f + i % 3 * 0.002f, z * 0.88f + 0.004f),
                        new(x * 0.286f, 0.774f + (i is 0 or 3 ? 0.007f : 0), z * 0.84f + 0.008f),
                    ],
                    r * 1.05f,
                    r * 0.75f
                );
        }
        f.Soft(0.008f);
        // The thumb lies across the front of the hollow when closed and hangs beside the fingers
        // when open.
        if (closed)
            f.Strand(
                [
                    new(x * 0.288f, 0.892f, 0.034f),
                    new(x * 0.268f, 0.87f, 0.056f),
                    new(x * 0.254f, 0.845f, 0.052f),
                    new(x * 0.262f, 0.826f, 0.038f),
                ],
                0.0155f * thick,
                0.0105f * thick
            );
        else
            f.Strand(
                [new(x * 0.286f, 0.892f, 0.034f), new(x * 0.276f, 0.864f, 0.058f), new(x * 0.272f, 0.838f, 0.066f)],
                0.0155f * thick,
                0.0102f * thick
            );
    }

    /// <summary>A boot, from below the knee to the toe.</summary>
    public static Flesh Boot(float b, Color paint, float top = 0.45f)
    {
        var f = new Flesh
        {
            Paint = paint,
            Limb = LegLimb,
            Melt = 0.025f,
        };
        // Boots follow breadth least of all: b 1.2 gives 1.09.
        var thick = 1 + (b - 1) * 0.45f;
        foreach (var x in Both)
        {
            f.Soft(0.02f).Bone(new(x * 0.106f, top, 0.002f), new(x * 0.108f, 0.31f, -0.006f), 0.062f * thick, 0.061f * thick);
            f.Bone(new(x * 0.108f, 0.31f, -0.006f), new(x * 0.11f, 0.1f, -0.022f), 0.06f * thick, 0.043f * thick);
            f.Soft(0.03f).Ball(x * 0.11f, 0.045f, -0.04f, 0.039f * thick, 0.05f, 0.042f);
            f.Bone(new(x * 0.111f, 0.075f, -0.01f), new(x * 0.12f, 0.034f, 0.105f), 0.044f * thick, 0.036f * thick);
            f.Soft(0.015f).Ball(x * 0.119f, 0.03f, 0.115f, 0.042f * thick, 0.03f, 0.045f);
        }
        // Both cuts come after the two boots are built. The first flattens the sole at 0.002,
        // since the heel ball reaches down to -0.005; the second trims the rounded end of the
        // shaft level with top.
        f.Soft(0).Cut(new(0, 0.002f, 0), -Vector3.UnitY);
        f.Soft(0.004f).Cut(new(0, top, 0), Vector3.UnitY);
        return f;
    }
}
