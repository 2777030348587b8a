/*
 * Builds the training dummy's skeleton, mesh and animation clips. Paint draws in the same
 * coordinates as Bones, so the crossbar at height 1.36 lies on the Arms joint and spins in place.
 * The bone names are plain strings shared by Bones, Paint and Lean, so a rename must reach them
 * together. Moves takes its poses from Lean, in which the arms and head follow the post as its
 * children.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The training dummy: a straw-covered post that shakes and swings its arms when hit, and never falls.</summary>
static class TrainingPost
{
    public static Skeleton Bones() =>
        new Skeleton()
            .Add("Foot", "", 0, 0, 0)
            .Add("Post", "Foot", 0, 0.12f, 0)
            .Add("Arms", "Post", 0, 1.36f, 0)
            .Add("Head", "Post", 0, 1.62f, 0);

    public static void Paint(Shape shape, Skeleton bones)
    {
        var (wood, dark, straw, rope) = (C("8a6646"), C("5c4230"), C("d8b45a"), C("7a5a38"));
        // Stones that hold the post in the ground.
        for (var i = 0; i < 7; i++)
        {
            // Seven steps of 0.9 radians make 6.3, close to a full turn of 6.283, so the stones
            // stand almost evenly.
            var (s, c) = MathF.SinCos(i * 0.9f);
            shape.With(C(i % 2 == 0 ? "8d9096" : "787b82"), "Foot").Rock(new(s * 0.3f, 0.06f, c * 0.3f), new(0.15f, 0.12f, 0.14f), i + 3);
        }
        shape.With(wood, "Post").Tube(new(0, 0, 0), new(0, 1.72f, 0), [(0, 0.13f), (1, 0.1f)], 9);
        // Straw tied round the post, worn by many blades.
        shape
            .With(straw, "Post")
            .Tube(new(0, 0.52f, 0), new(0, 1.5f, 0), [(0, 0.33f), (0.12f, 0.3f), (0.48f, 0.23f), (0.84f, 0.31f), (1, 0.2f)], 14);
        // Each rope must be wider than the straw at its height or it sinks in. At 0.7 the straw is
        // 18% along its length with a radius near 0.288, so the rope starts at 0.305.
        foreach (var (y, wide) in (ReadOnlySpan<(float, float)>)[(0.7f, 0.305f), (1, 0.24f), (1.28f, 0.31f)])
            shape.With(rope).Tube(new(0, y - 0.025f, 0), new(0, y + 0.025f, 0), [(0, wide), (0.5f, wide + 0.015f), (1, wide)], 14);
        for (var i = 0; i < 22; i++)
        {
            var (s, c) = MathF.SinCos(i * 2.4f);
            // Even wisps hang from the bottom edge and odd ones stand up from the top. Both start
            // just inside the straw, which hides their roots.
            var (y, out_) = (i % 2 == 0 ? 0.54f : 1.46f, i % 2 == 0 ? 0.3f : 0.2f);
            shape
                .With(C(i % 3 == 0 ? "e8cc7a" : "c49a44"))
                .Tube(
                    new(s * out_, y, c * out_),
                    new(s * (out_ + 0.1f), y + (i % 2 == 0 ? -0.14f : 0.1f), c * (out_ + 0.1f)),
                    [(0, 0.028f), (1, 0.006f)],
                    4
                );
        }
        // The target: flat rings, each a little in front of the last.
        shape.Bulge = 0;
        // The rings share a back at 0.2, but their fronts run 0.285, 0.293, 0.301, 0.309 as they
        // shrink, so no two faces lie in one plane and flicker.
        for (var i = 0; i < 4; i++)
            shape
                .With(C(i % 2 == 0 ? "f0e6d0" : "b8423a"))
                .Tube(new(0, 1.13f, 0.2f), new(0, 1.13f, 0.285f + i * 0.008f), [(0, 0.17f - i * 0.045f), (1, 0.17f - i * 0.045f)], 16);
        // The swinging arms: one with a shield, one with a stick.
        shape
            .With(wood, "Arms")
            .Tube(new(-0.78f, 1.36f, 0), new(0.78f, 1.36f, 0), [(0, 0.05f), (0.5f, 0.06f), (1, 0.05f)], 8)
            .With(C("3a5a86"))
            .Tube(new(0.62f, 1.3f, 0.06f), new(0.62f, 1.3f, 0.13f), [(0, 0.29f), (1, 0.27f)], 14)
            .With(C("d8b060"))
            .Ball(0.62f, 1.3f, 0.14f, 0.07f, 0.07f, 0.05f)
            .With(dark)
            .Tube(new(-0.7f, 1.16f, 0.02f), new(-0.7f, 2, 0.16f), [(0, 0.035f), (1, 0.028f)], 7)
            .Box(-0.7f, 1.43f, 0.06f, 0.26f, 0.05f, 0.05f);
        // The head: a sack with a sleeping face, under a kettle.
        shape
            .With(C("cdb890"), "Head")
            .Ball(0, 1.84f, 0, 0.2f, 0.23f, 0.19f, 12, 9)
            .With(rope)
            .Tube(new(0, 1.64f, 0), new(0, 1.68f, 0), [(0, 0.13f), (1, 0.13f)], 10)
            .With(C("8f97a0"))
            .Tube(new(0, 1.9f, 0), new(0, 2.12f, 0), [(0, 0.235f), (0.1f, 0.225f), (0.7f, 0.2f), (1, 0.08f)], 14)
            .With(C("6a7078"))
            .Tube(new(0, 1.885f, 0), new(0, 1.92f, 0), [(0, 0.27f), (1, 0.27f)], 14);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape.With(C("3a2c24")).Box(x * 0.075f, 1.82f, 0.186f, 0.07f, 0.014f, 0.02f);
        // The mouth sits further back than the eyes because the sack curves away below its middle.
        shape.With(C("3a2c24")).Box(0, 1.74f, 0.165f, 0.09f, 0.014f, 0.02f);
    }

    /// <summary>
    /// The head turns back by 0.6 of the post's lean, so it keeps about 40% of it: at -13 it gets
    /// +7.8 and stays more upright.
    /// </summary>
    static Pose Lean(float ahead, float aside = 0, float round = 0) =>
        new Pose().Turn("Post", ahead, 0, aside).Turn("Arms", 0, round).Turn("Head", ahead * -0.6f, round * 0.12f, aside * -0.6f);

    public static Motions Moves(Skeleton bones)
    {
        var rest = Lean(0);
        // The arms end at 360 degrees, the same direction as at rest. A side of -1 mirrors the
        // spin and sideways lean, but not the backward jolt.
        Motions Struck(Motions moves, string name, float side) =>
            moves.Keys(
                name,
                0.7f,
                false,
                (0, rest),
                (0.14f, Lean(-13, side * 5, side * 60)),
                (0.36f, Lean(7, side * -3, side * 200)),
                (0.58f, Lean(-4, side * 1.5f, side * 310)),
                (0.8f, Lean(1.5f, 0, side * 352)),
                (1, Lean(0, 0, side * 360))
            );
        // Each sine covers one whole period, so the loop closes without a jump.
        var moves = new Motions(bones, "Foot").Add(
            "Idle",
            3.2f,
            true,
            t => Lean(MathF.Sin(t * MathF.Tau) * 0.6f, MathF.Sin(t * MathF.Tau + 1) * 0.6f, MathF.Sin(t * MathF.Tau) * 5)
        );
        // The result is dropped, so this relies on Keys adding the clips to moves itself.
        Struck(Struck(moves, "Damage00", 1), "Damage01", -1);
        // A post cannot walk, so movement names reuse Idle. Death00 does tip it over: to -88
        // degrees, a small bounce to -82, then down again.
        return moves
            .Same("Idle_Battle", "Idle")
            .Same("Walk", "Idle")
            .Same("Run", "Idle")
            .Same("Turn_Left", "Idle")
            .Same("Turn_Right", "Idle")
            .Same("CC_Stun", "Idle")
            .Same("CC_Paralysis", "Idle")
            .Same("Attack00", "Damage00")
            .Same("Damage_Down", "Damage00")
            .Keys("Spawn", 0.8f, false, (0, Lean(-20)), (0.5f, Lean(5)), (1, rest))
            .Keys("Death00", 1.2f, false, (0, rest), (0.5f, Lean(-60)), (0.7f, Lean(-88)), (0.8f, Lean(-82)), (1, Lean(-88)));
    }
}
