/*
 * Builds the boar and the wolf: a skeleton, a mesh and a set of clips for each. Boar and Wolf
 * first gather soft, bone-bound lumps in a Flesh, then lay a Skin over it onto the shape, and last
 * add small hard parts such as eyes directly. Gorse and Briars put plants on a shape at positions
 * that fit those bodies. BoarMoves and WolfMoves start from the clips FourLegs.Moves gives and add
 * attacks and idles of their own. Bone names are strings, and the positions painted here follow
 * the joints given to FourLegs.Bones, so the two must change together.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Boars and wolves, as wild monsters, mounts and pets.</summary>
static class Wild
{
    // ---- The boar: heavy in front, with bristles along the back

    public static Skeleton BoarBones() =>
        FourLegs.Bones(
            new(0, 0.72f, -0.12f),
            new(0, 0.8f, 0.2f),
            new(0, 0.82f, 0.46f),
            new(0, 0.74f, 0.66f),
            new(0, 0.58f, 0.76f),
            new(0.15f, 0.96f, 0.62f),
            new(0, 0.86f, -0.74f),
            new(0, 0.72f, -0.84f),
            [new(0.2f, 0.6f, 0.34f), new(0.2f, 0.32f, 0.33f), new(0.2f, 0.11f, 0.32f), new(0.2f, 0, 0.37f)],
            [new(0.17f, 0.66f, -0.48f), new(0.18f, 0.42f, -0.4f), new(0.18f, 0.2f, -0.58f), new(0.18f, 0, -0.53f)]
        );

    /// <summary>
    /// All six values are hex colours of the same type, so a swapped pair still compiles and only
    /// shows as a wrongly painted boar.
    /// </summary>
    public sealed record Hide(string Back, string Flank, string Comb, string Snout, string Legs, string Eyes);

    public static readonly Hide Brown = new("5c3822", "8a5a34", "2a1b15", "a8745a", "3a261c", "ffb03a");

    /// <summary>
    /// Lumps go into the flesh first, tints recolour them, and the skin is made from the result.
    /// The eyes and nostrils come after the skin, since they are too small and sharp to be melted
    /// into it.
    /// </summary>
    public static void Boar(Shape shape, Skeleton bones, Hide hide, int triangles = 2350)
    {
        var flesh = new Flesh();
        // Every call adds to the one flesh, and the shapes chained after it share its bone, colour
        // and softness. Big masses use a melt near 0.1 to flow together; the hooves use 0.02 to
        // keep their edges.
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On("Body", hide.Back, 0.1f).Ball(0, 0.72f, -0.46f, 0.25f, 0.27f, 0.3f).Ball(0, 0.67f, -0.12f, 0.3f, 0.31f, 0.36f);
        On("Chest", hide.Back, 0.12f).Ball(0, 0.84f, 0.18f, 0.31f, 0.38f, 0.34f).Ball(0, 0.62f, 0.3f, 0.25f, 0.24f, 0.24f);
        On("Neck", hide.Back, 0.1f).Bone(new(0, 0.84f, 0.4f), new(0, 0.78f, 0.6f), 0.28f, 0.21f);
        On("Head", hide.Flank, 0.07f).Ball(0, 0.77f, 0.7f, 0.18f, 0.18f, 0.2f);
        On("Head", hide.Snout, 0.06f).Bone(new(0, 0.7f, 0.8f), new(0, 0.58f, 1.08f), 0.13f, 0.085f);
        // The snout's end is a short, almost straight piece, 0.09 to 0.088 in radius, and its tiny
        // melt of 0.012 keeps the rim crisp against the rest of the snout.
        On("Head", "d89a86", 0.012f).Bone(new(0, 0.575f, 1.1f), new(0, 0.565f, 1.135f), 0.09f, 0.088f);
        On("Jaw", hide.Snout, 0.03f).Bone(new(0, 0.6f, 0.76f), new(0, 0.5f, 1.0f), 0.1f, 0.055f);
        On("Tail", hide.Back, 0.02f).Strand([new(0, 0.86f, -0.7f), new(0, 0.82f, -0.8f), new(0, 0.7f, -0.85f)], 0.03f, 0.02f);
        On("Tail Tip", hide.Comb, 0.02f).Bone(new(0, 0.7f, -0.85f), new(0, 0.56f, -0.86f), 0.045f, 0.012f);
        // Rough tufts of bristles from the brow over the back, leaning backwards and to either side.
        for (var i = 0; i < 14; i++)
        {
            // Dividing by 13, one less than the count, makes s run from exactly 0 at the brow to 1
            // at the rump.
            var s = i / 13f;
            // The tufts go from z 0.74 back to -0.46. The sine follows the arch of the back:
            // height is about 0.99 at the brow, 1.16 near the middle and 0.97 at the end.
            var (z, y) = (0.74f - s * 1.2f, 0.9f + MathF.Sin(s * MathF.PI * 0.8f + 0.35f) * 0.26f);
            // The product is taken before the remainder, so i * 7 % 3 gives 0, 1, 2 in turn and
            // adds 0, 0.025 or 0.05 to the height. Lean is -0.035 for even tufts and +0.035 for
            // odd ones.
            var (tall, lean) = (0.08f + MathF.Sin(s * MathF.PI) * 0.12f + i * 7 % 3 * 0.025f, (i % 2 * 2 - 1) * 0.035f);
            // A tuft must hang on the bone beneath it, or it would tear away when the neck bends.
            // With 14 tufts the split is 0 to 1 on Head, 2 to 4 on Neck, 5 to 9 on Chest and 10 to
            // 13 on Body.
            On(
                    s < 0.15f ? "Head"
                        : s < 0.35f ? "Neck"
                        : s < 0.75f ? "Chest"
                        : "Body",
                    hide.Comb,
                    0.05f
                )
                .Bone(new(lean * 0.3f, y - 0.07f, z), new(lean, y + tall, z - 0.15f - s * 0.08f), 0.08f, 0.014f, 0.6f, Vector3.UnitX);
        }
        // Multiplying each sideways position by x mirrors the part, so one set of numbers serves
        // both sides. Negative x is the left, and the side letter must match the bone names.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            var side = x < 0 ? "L" : "R";
            On("Head", hide.Back, 0.03f).Ball(x * 0.1f, 0.84f, 0.83f, 0.07f, 0.04f, 0.09f, 24);
            On("Head", hide.Comb, 0.03f).Bone(new(x * 0.14f, 0.7f, 0.68f), new(x * 0.25f, 0.56f, 0.6f), 0.08f, 0.012f, 0.6f, Vector3.UnitX);
            On("Ear " + side, hide.Back, 0.03f).Bone(new(x * 0.13f, 0.9f, 0.64f), new(x * 0.23f, 1.08f, 0.58f), 0.07f, 0.015f, 0.4f);
            // The tusk curves outward and then up, thinning from 0.036 to 0.008. It is held by
            // Head and not by Jaw, so it stays still when the mouth opens.
            On("Head", "f6ecd2", 0.015f)
                .Strand([new(x * 0.08f, 0.55f, 0.96f), new(x * 0.17f, 0.57f, 1.02f), new(x * 0.2f, 0.72f, 1.03f)], 0.036f, 0.008f);
            // Each leg piece ends where the next begins, for example both at height 0.34 here, so
            // that the knee stays closed. The joints lie close to those in BoarBones; moving one
            // without the other makes the leg bend in the wrong place.
            On("Fore " + side, hide.Flank, 0.08f).Bone(new(x * 0.2f, 0.68f, 0.3f), new(x * 0.2f, 0.34f, 0.33f), 0.15f, 0.075f);
            On("ForeShin " + side, hide.Legs, 0.04f).Bone(new(x * 0.2f, 0.34f, 0.33f), new(x * 0.2f, 0.11f, 0.32f), 0.072f, 0.052f);
            On("ForeFoot " + side, "1c1512", 0.02f).Bone(new(x * 0.2f, 0.1f, 0.32f), new(x * 0.2f, 0.045f, 0.35f), 0.05f, 0.062f);
            On("Hind " + side, hide.Flank, 0.09f).Bone(new(x * 0.16f, 0.68f, -0.46f), new(x * 0.18f, 0.42f, -0.41f), 0.18f, 0.09f);
            On("HindShin " + side, hide.Legs, 0.05f).Bone(new(x * 0.18f, 0.42f, -0.41f), new(x * 0.18f, 0.2f, -0.58f), 0.085f, 0.05f);
            On("HindFoot " + side, hide.Legs, 0.03f).Bone(new(x * 0.18f, 0.2f, -0.58f), new(x * 0.18f, 0.08f, -0.55f), 0.05f, 0.045f);
            On("HindFoot " + side, "1c1512", 0.02f).Bone(new(x * 0.18f, 0.07f, -0.55f), new(x * 0.18f, 0.045f, -0.52f), 0.05f, 0.062f);
        }
        // Tints change colour without adding bulk. The flank colour is centred low, at height 0.5,
        // and the comb colour at 1.25, above the back, so the coat darkens upwards.
        flesh.Tint(C(hide.Flank), 0, 0.5f, 0.05f, 0.6f, 0.34f, 0.75f, 0.85f).Tint(C(hide.Comb), 0, 1.25f, 0.1f, 0.3f, 0.32f, 0.8f, 0.7f);
        // Care weighs points ahead of z 0.6 three times as much as the rest, which favours the
        // head and snout when the triangles are shared out. A smaller Cell means finer sampling
        // and more work.
        var skin = new Skin(flesh)
        {
            Cell = 0.022f,
            Triangles = triangles,
            Care = p => p.Z > 0.6f ? 3 : 1,
            Smooth = 0.012f,
        };
        shape.Bone = "Body";
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        // The bone set on the shape stays in force until it is changed, so it must be Head before
        // the eyes and nostrils are drawn or they would stay behind when the head turns.
        shape.Bone = "Head";
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // The glowing ball must reach past the dark one to be seen: 0.86 + 0.018 is 0.878,
            // against 0.84 + 0.034, which is 0.874. Shift or resize them together.
            shape
                .With(C("140c0a"))
                .Ball(x * 0.115f, 0.795f, 0.84f, 0.034f, 0.03f, 0.034f, 6, 4)
                .With(C(hide.Eyes), glow: 0.9f)
                .Ball(x * 0.127f, 0.797f, 0.86f, 0.018f, 0.016f, 0.018f, 5, 4);
            shape.With(C("6a3a30")).Ball(x * 0.034f, 0.575f, 1.22f, 0.018f, 0.024f, 0.01f, 5, 3);
        }
    }

    /// <summary>Gorse: an old boar with a thorny, blossoming bush growing on it.</summary>
    public static void Gorse(Shape shape)
    {
        // Four clumps step back along the spine, swapping sides by 0.06. The squared term lowers
        // them ever faster: 1.16, 1.138, 1.072, 0.962. The last one lies over the rump and so is
        // held by Body.
        for (var i = 0; i < 4; i++)
        {
            var (x, y, z) = (i % 2 * 0.12f - 0.06f, 1.16f - i * i * 0.022f, 0.3f - i * 0.21f);
            shape.Bone = i < 3 ? "Chest" : "Body";
            Giants.Leaves(shape, new(x, y, z), new(0.25f, 0.16f, 0.17f), 22, 0.2f, 40 + i, "4f7a2c", "6a9a38", "3c6024");
            for (var k = 0; k < 6; k++)
            {
                // Six steps of 1.05 radians are just over a full turn, so the blossoms ring the
                // clump evenly. Adding i turns each clump's ring by one radian, so they do not
                // line up.
                var (s, c) = MathF.SinCos(k * 1.05f + i);
                shape
                    .With(C("ffd42a"), glow: 0.25f)
                    .Ball(x + s * 0.2f, y + 0.11f + k % 2 * 0.05f, z + c * 0.14f, 0.038f, 0.03f, 0.038f, 5, 3);
            }
        }
        // The blossoms leave a glow of 0.25 set on the shape, which would light whatever is drawn
        // next.
        shape.Glow = 0;
    }

    /// <summary>
    /// Named poses are built first and then placed on timelines, where times are fractions of the
    /// clip's length. Copy makes a variant without touching the pose it comes from, which is used
    /// as a key itself.
    /// </summary>
    public static Motions BoarMoves(Skeleton bones, Gait gait)
    {
        var rest = FourLegs.Rest(0);
        // The boar lowers its tusks, scrapes the earth, and throws its head up.
        var scrape = FourLegs
            .Rest(0, 0)
            .Up(0, -0.02f, -0.18f)
            .Turn("Body", 3)
            .Turn("Chest", 3)
            .Turn("Neck", 10, 0)
            .Turn("Head", 14)
            .Foot("ForeFoot R", 0, 0.03f, -0.26f)
            .Turn("ForeFoot R", 60)
            .Turn("Ear L", 30)
            .Turn("Ear R", 30)
            .Turn("Tail", -40);
        // The right forefoot swings from 0.26 behind to 0.24 ahead and 0.1 up. Going from lift to
        // scrape and back gives the pawing.
        var lift = scrape.Copy().Up(0, -0.01f, -0.05f).Foot("ForeFoot R", 0, 0.1f, 0.24f);
        // The body goes forward by 0.34 and the left forefoot by the same amount, with the moved
        // feet at height 0, so the boar drives ahead with its feet on the ground.
        var rams = FourLegs
            .Rest(0, 0)
            .Up(0, 0.02f, 0.34f)
            .Turn("Body", 2)
            .Turn("Neck", 10)
            .Turn("Head", 8)
            .Foot("ForeFoot L", 0, 0, 0.34f)
            .Foot("ForeFoot R", 0, 0, 0.2f)
            .Foot("HindFoot L", 0, 0, 0.16f);
        var tosses = rams.Copy().Up(0, 0.04f, 0.06f).Turn("Body", -8).Turn("Neck", -36, 10).Turn("Head", -32, 0, 14).Turn("Jaw", 18);
        var roots = FourLegs.Rest(0.2f, 0).Up(0, -0.06f, 0.04f).Turn("Chest", 8).Turn("Neck", 30, -8).Turn("Head", 12);
        // Two neighbouring keys with the same pose make a hold: in Attack00 the toss stays from
        // 0.5 to 0.64, about 0.53 to 0.67 seconds of 1.05. Skill01 paws three times before the
        // same charge. The keyed clips begin and end at rest so that they join others cleanly.
        // Idle_Battle reuses Idle, which has to come from FourLegs.Moves, as it is not added here.
        return FourLegs
            .Moves(bones, gait, 0.3f)
            .Keys(
                "Attack00",
                1.05f,
                false,
                (0, rest),
                (0.12f, lift),
                (0.25f, scrape),
                (0.32f, scrape),
                (0.42f, rams),
                (0.5f, tosses),
                (0.64f, tosses),
                (1, rest)
            )
            .Keys(
                "Skill01",
                2,
                false,
                (0, rest),
                (0.08f, lift),
                (0.16f, scrape),
                (0.24f, lift),
                (0.32f, scrape),
                (0.4f, lift),
                (0.5f, scrape),
                (0.58f, rams),
                (0.68f, rams),
                (0.74f, tosses),
                (0.84f, tosses),
                (1, rest)
            )
            .Add("Idle02", 13, false, t => FourLegs.Sleep(bones, t, 0.3f))
            .Keys(
                "Idle01",
                5.6f,
                false,
                (0, rest),
                (0.1f, roots),
                (0.16f, roots.Copy().Turn("Head", -14, 12)),
                (0.22f, roots.Copy().Turn("Neck", 0, 16)),
                (0.28f, roots.Copy().Turn("Head", -14, -10)),
                (0.34f, roots),
                (0.4f, roots.Copy().Turn("Neck", -5, -14)),
                (0.46f, roots.Copy().Turn("Head", -12, 8)),
                (0.53f, roots.Copy().Up(0, 0, 0.03f)),
                (0.68f, FourLegs.Rest(0).Turn("Neck", -20, 14).Turn("Head", -8, 0, 16).Turn("Jaw", 14)),
                (0.76f, FourLegs.Rest(0).Turn("Neck", -20, -14).Turn("Head", -8, 0, -16)),
                (1, rest)
            )
            .Same("Idle_Battle", "Idle", 1.6f);
    }

    // ---- The wolf: a ruff, a long jaw, and restless legs

    public static Skeleton WolfBones() =>
        FourLegs.Bones(
            new(0, 0.86f, -0.1f),
            new(0, 0.88f, 0.22f),
            new(0, 0.9f, 0.42f),
            new(0, 1.01f, 0.68f),
            new(0, 0.95f, 0.76f),
            new(0.075f, 1.13f, 0.65f),
            new(0, 0.92f, -0.54f),
            new(0, 0.72f, -0.78f),
            [new(0.12f, 0.72f, 0.27f), new(0.125f, 0.38f, 0.27f), new(0.125f, 0.1f, 0.25f), new(0.125f, 0, 0.3f)],
            [new(0.11f, 0.8f, -0.4f), new(0.125f, 0.52f, -0.31f), new(0.125f, 0.28f, -0.54f), new(0.125f, 0, -0.48f)]
        );

    public sealed record Fur(string Back, string Flank, string Pale, string Dark, string Eyes);

    public static readonly Fur Grey = new("4d5562", "7c8796", "d6d3c8", "2c3038", "ffc23a");

    /// <summary>
    /// Takes the same route as Boar, from flesh to tints to skin to hard details, with a finer cell
    /// and a larger default triangle count for the thinner limbs and muzzle.
    /// </summary>
    public static void Wolf(Shape shape, Skeleton bones, Fur fur, int triangles = 2700)
    {
        var flesh = new Flesh();
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On("Body", fur.Flank, 0.1f).Ball(0, 0.87f, -0.38f, 0.15f, 0.18f, 0.22f).Ball(0, 0.82f, -0.1f, 0.16f, 0.19f, 0.3f);
        On("Chest", fur.Flank, 0.1f).Ball(0, 0.82f, 0.18f, 0.2f, 0.27f, 0.27f);
        On("Neck", fur.Flank, 0.1f).Bone(new(0, 0.9f, 0.32f), new(0, 0.99f, 0.62f), 0.22f, 0.14f);
        On("Head", fur.Flank, 0.05f).Ball(0, 1.030f, 0.700f, 0.125f, 0.12f, 0.14f);
        On("Head", fur.Pale, 0.05f).Bone(new(0, 1.000f, 0.780f), new(0, 0.970f, 1.030f), 0.078f, 0.042f);
        On("Head", "15161a", 0.015f).Ball(0, 0.988f, 1.070f, 0.032f, 0.026f, 0.026f);
        On("Jaw", fur.Pale, 0.02f).Bone(new(0, 0.930f, 0.760f), new(0, 0.900f, 0.970f), 0.055f, 0.03f);
        // The tail swells from 0.055 to 0.1, and the tip starts at that same 0.1 before it thins
        // out, so the brush has no step where the two bones meet.
        On("Tail", fur.Back, 0.05f).Bone(new(0, 0.92f, -0.5f), new(0, 0.76f, -0.74f), 0.055f, 0.1f);
        On("Tail Tip", fur.Dark, 0.06f).Bone(new(0, 0.74f, -0.76f), new(0, 0.46f, -0.92f), 0.1f, 0.015f);
        // Five dark tufts run down the neck onto the chest and lie flatter as they go: the first
        // rises 0.11 over 0.14 backwards, the last only 0.038 over 0.22.
        for (var i = 0; i < 5; i++)
            On(i < 2 ? "Neck" : "Chest", fur.Dark, 0.04f)
                .Bone(
                    new(0, 1.1f - i * 0.012f, 0.48f - i * 0.11f),
                    new(0, 1.21f - i * 0.03f, 0.34f - i * 0.13f),
                    0.075f,
                    0.014f,
                    0.7f,
                    Vector3.UnitX
                );
        // The ruff hangs round the throat in locks.
        On("Chest", fur.Pale, 0.04f).Bone(new(0, 0.86f, 0.42f), new(0, 0.6f, 0.42f), 0.1f, 0.015f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            var side = x < 0 ? "L" : "R";
            // Three locks on each side, the lower ones shorter in reach and set further forward at
            // the tip, wrap the ruff towards the throat. The top one takes the flank colour to
            // blend with the neck.
            for (var i = 0; i < 3; i++)
                On("Neck", i == 0 ? fur.Flank : fur.Pale, 0.035f)
                    .Bone(
                        new(x * 0.12f, 0.99f - i * 0.07f, 0.54f),
                        new(x * (0.27f - i * 0.03f), 0.83f - i * 0.09f, 0.33f + i * 0.05f),
                        0.085f,
                        0.014f
                    );
            On("Head", fur.Pale, 0.03f).Bone(new(x * 0.07f, 0.990f, 0.700f), new(x * 0.2f, 0.910f, 0.610f), 0.06f, 0.012f);
            On("Head", fur.Back, 0.025f).Bone(new(x * 0.04f, 1.070f, 0.810f), new(x * 0.09f, 1.100f, 0.730f), 0.03f, 0.04f);
            On("Ear " + side, fur.Dark, 0.02f).Bone(new(x * 0.075f, 1.110f, 0.660f), new(x * 0.105f, 1.290f, 0.620f), 0.055f, 0.01f, 0.5f);
            On("Fore " + side, fur.Flank, 0.07f).Bone(new(x * 0.11f, 0.8f, 0.22f), new(x * 0.125f, 0.4f, 0.27f), 0.12f, 0.052f);
            On("ForeShin " + side, fur.Pale, 0.03f).Bone(new(x * 0.125f, 0.4f, 0.27f), new(x * 0.125f, 0.1f, 0.25f), 0.056f, 0.046f);
            On("ForeFoot " + side, fur.Pale, 0.02f).Bone(new(x * 0.125f, 0.07f, 0.25f), new(x * 0.13f, 0.045f, 0.335f), 0.048f, 0.058f);
            On("Hind " + side, fur.Flank, 0.08f).Bone(new(x * 0.1f, 0.82f, -0.38f), new(x * 0.125f, 0.54f, -0.31f), 0.14f, 0.07f);
            On("HindShin " + side, fur.Flank, 0.04f).Bone(new(x * 0.125f, 0.52f, -0.31f), new(x * 0.125f, 0.28f, -0.54f), 0.065f, 0.038f);
            // The chained second piece is the paw. It shares the bone, colour and melt of the
            // first, so it turns with the foot.
            On("HindFoot " + side, fur.Pale, 0.02f)
                .Bone(new(x * 0.125f, 0.28f, -0.54f), new(x * 0.125f, 0.07f, -0.51f), 0.038f, 0.036f)
                .Bone(new(x * 0.125f, 0.05f, -0.5f), new(x * 0.13f, 0.045f, -0.425f), 0.045f, 0.055f);
        }
        flesh.Tint(C(fur.Back), 0, 1.16f, -0.05f, 0.26f, 0.32f, 0.85f, 1, 0.3f).Tint(C(fur.Pale), 0, 0.58f, 0, 0.16f, 0.2f, 0.6f, 0.8f);
        var skin = new Skin(flesh)
        {
            Cell = 0.019f,
            Triangles = triangles,
            Care = p => p.Z > 0.5f ? 3 : 1,
            Smooth = 0.01f,
        };
        shape.Bone = "Body";
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        shape.Bone = "Head";
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape
                .With(C("0c0c10"))
                .Ball(x * 0.068f, 1.035f, 0.815f, 0.028f, 0.022f, 0.03f, 6, 4)
                .With(C(fur.Eyes), glow: 1)
                .Ball(x * 0.075f, 1.037f, 0.832f, 0.017f, 0.014f, 0.016f, 5, 4);
        // The teeth belong to Jaw so that they drop with it when the mouth opens. They point up
        // from the lower jaw, and their open ends save triangles.
        shape.Bone = "Jaw";
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape
                .With(C("f4efe2"))
                .Tube(new(x * 0.022f, 0.910f, 0.950f), new(x * 0.024f, 0.965f, 0.965f), [(0, 0.01f), (1, 0.001f)], 3, closed: false);
        // The eyes set a glow of 1 on the shape, and it must not carry over to later parts.
        shape.Glow = 0;
    }

    /// <summary>Thorns that grow through the wolf's fur.</summary>
    public static void Briars(Shape shape)
    {
        for (var i = 0; i < 12; i++)
        {
            // Whole-number division puts thorns in pairs: 0 and 1 share z 0.36, 2 and 3 share
            // 0.21, down to -0.39 for the last two. Within a pair the side is -1, then 1. Writing
            // i / 2f would break the pairs.
            var (side, z) = (i % 2 * 2 - 1, 0.36f - i / 2 * 0.15f);
            // The first three pairs have z above 0 and follow Chest; the others follow Body. Roots
            // start inside the trunk, and the remainders vary reach and height so that the thorns
            // look grown.
            shape
                .With(C(i % 3 == 0 ? "b83a4a" : "3a2a24"), z > 0 ? "Chest" : "Body")
                .Tube(
                    new(side * 0.08f, 0.98f, z),
                    new(side * (0.19f + i % 3 * 0.03f), 1.2f + i % 2 * 0.05f, z - 0.12f),
                    [(0, 0.026f), (1, 0.002f)],
                    4,
                    closed: false
                );
        }
    }

    public static Motions WolfMoves(Skeleton bones, Gait gait)
    {
        var rest = FourLegs.Rest(0);
        // The wolf crouches, shows its teeth, and leaps at the throat.
        var snarls = FourLegs
            .Rest(0, 0)
            .Up(0, -0.2f, -0.22f)
            .Turn("Body", 5)
            .Turn("Neck", 16)
            .Turn("Head", -14)
            .Turn("Jaw", 16)
            .Turn("Ear L", 40)
            .Turn("Ear R", 40)
            .Turn("Tail", -34);
        // Both forefeet leave the ground, 0.34 and 0.3 up, while the body tips back and the jaw
        // opens wide. The bite that follows sets them down again at height 0, further forward.
        var springs = FourLegs
            .Rest(0, 0)
            .Up(0, 0.1f, 0.3f)
            .Turn("Body", -16)
            .Turn("Neck", -4)
            .Turn("Head", -6)
            .Turn("Jaw", 38)
            .Foot("ForeFoot L", 0, 0.34f, 0.44f)
            .Foot("ForeFoot R", 0, 0.3f, 0.34f)
            .Turn("ForeFoot L", 20)
            .Turn("ForeFoot R", 30)
            .Turn("Tail", -20);
        var bites = FourLegs
            .Rest(0, 0)
            .Up(0, -0.04f, 0.46f)
            .Turn("Body", 4)
            .Turn("Neck", 16)
            .Turn("Head", 4, 0, 16)
            .Turn("Jaw", 0)
            .Foot("ForeFoot L", 0, 0, 0.46f)
            .Foot("ForeFoot R", 0, 0, 0.34f)
            .Foot("HindFoot L", 0, 0, 0.2f);
        var howls = FourLegs
            .Rest(0, 0)
            .Up(0, -0.04f, -0.06f)
            .Turn("Body", -5)
            .Turn("Neck", -34)
            .Turn("Head", -40)
            .Turn("Jaw", 20)
            .Turn("Tail", 14)
            .Turn("Ear L", 30)
            .Turn("Ear R", 30);
        var sniffs = FourLegs.Rest(0, 0).Up(0, -0.05f, 0.04f).Turn("Chest", 8).Turn("Neck", 44, 14).Turn("Head", -6).Turn("Tail", 10);
        // Attack00 lasts one second, so its key times are also seconds: a crouch that sinks slowly
        // from 0.2 to 0.31, a leap at 0.42, the bite at 0.49, then two shakes of the head to
        // opposite sides. In Idle01 the howl runs from 0.62 to 0.82 of six seconds, about 3.7 to
        // 4.9.
        return FourLegs
            .Moves(bones, gait, 0.2f)
            .Keys(
                "Attack00",
                1,
                false,
                (0, rest),
                (0.2f, snarls),
                (0.31f, snarls.Copy().Up(0, -0.02f, -0.03f)),
                (0.42f, springs),
                (0.49f, bites),
                (0.56f, bites.Copy().Turn("Head", 0, 16, -30)),
                (0.64f, bites.Copy().Turn("Head", 0, -16, 0)),
                (1, rest)
            )
            .Add("Idle02", 13, false, t => FourLegs.Sleep(bones, t, 0.2f))
            .Keys(
                "Idle01",
                6,
                false,
                (0, rest),
                (0.09f, sniffs),
                (0.16f, sniffs.Copy().Turn("Head", -8, 10)),
                (0.23f, sniffs.Copy().Turn("Neck", 0, -30)),
                (0.3f, sniffs.Copy().Turn("Neck", 0, -30).Turn("Head", -8)),
                (0.38f, FourLegs.Rest(0, 0).Turn("Neck", -12, 30).Turn("Ear L", -10).Turn("Ear R", -10)),
                (0.5f, FourLegs.Rest(0, 0).Turn("Neck", -12, 34)),
                (0.62f, howls),
                (0.82f, howls.Copy().Turn("Neck", -4, 6)),
                (1, rest)
            )
            .Same("Idle_Battle", "Idle", 1.6f);
    }
}
