/*
 * Builds a giant beast in three steps: a skeleton at rest, a painted mesh bound to it, and a set
 * of named motions. Bones comes first, since Paint looks up joints by the names it sets and Moves
 * hands the same skeleton to Motions. Paint meshes the body, then passes that finished body to
 * Skull and Stones, which mesh flesh of their own onto the same shape. Moves works from pose
 * functions of time and from key poses that start at Rest. Throughout, y is up, the face looks
 * along positive z, and the left side has negative x.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The Warden of the wilds: a giant with a stag's skull, antlers, and standing stones on its back. It walks on its
/// fists.</summary>
static class Keeper
{
    /// <summary>
    /// These letters go straight into the bone names, and each loop turns 'L' into x = -1 and the
    /// other letter into 1. A letter that matches no bone pair would break the lookups.
    /// </summary>
    static readonly char[] Sides = ['L', 'R'];
    /// <summary>
    /// Paints are hex strings that C turns into colours where they are used. A few shades used in
    /// one or two places are written there instead.
    /// </summary>
    const string Light = "7affd8",
        Bone = "ece2c8",
        Root = "5c4a40",
        Dark = "382e2c",
        Moss = "4f7a5a",
        Gold = "e0a83c";

    /// <summary>
    /// Positions are absolute, not offsets from the parent: the head at 1.52 hangs from the neck at
    /// 1.5. Each parent is listed before its children. Pair takes the x of one side, and {0} stands
    /// for the side letter.
    /// </summary>
    public static Skeleton Bones()
    {
        var bones = new Skeleton()
            .Add(Humans.Hips, "", 0, 0.95f, -0.36f)
            .Add(Humans.Spine, Humans.Hips, 0, 1.14f, -0.16f)
            .Add(Humans.Chest, Humans.Spine, 0, 1.34f, 0.06f)
            .Add(Humans.Neck, Humans.Chest, 0, 1.5f, 0.34f)
            .Add(Humans.Head, Humans.Neck, 0, 1.52f, 0.58f)
            .Add("Jaw", Humans.Head, 0, 1.42f, 0.62f)
            .Pair("Bip001 {0} UpperArm", Humans.Chest, 0.42f, 1.42f, 0.14f)
            .Pair("Bip001 {0} Forearm", "Bip001 {0} UpperArm", 0.64f, 0.86f, 0.12f)
            .Pair("Bip001 {0} Hand", "Bip001 {0} Forearm", 0.6f, 0.27f, 0.3f)
            .Pair("Bip001 {0} Thigh", Humans.Hips, 0.22f, 0.86f, -0.36f)
            .Pair("Bip001 {0} Calf", "Bip001 {0} Thigh", 0.3f, 0.52f, -0.2f)
            .Pair("Bip001 {0} Foot", "Bip001 {0} Calf", 0.28f, 0.2f, -0.46f);
        // Arms and legs both go into Legs, so the fists can be planted and stepped like feet. This
        // gives four chains, and the poses move them through their last bone, the hand or the
        // foot.
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            // The first vector is the fist's spot on the ground, close below the hand joint (0.6,
            // 0.27, 0.3). The second lies behind the body at z = -0.7, while the leg chain has its
            // own in front at z = 1, so elbows and knees get opposite sides.
            bones.Legs.Add(
                new(
                    $"Bip001 {side} UpperArm",
                    $"Bip001 {side} Forearm",
                    $"Bip001 {side} Hand",
                    new(x * 0.6f, 0, 0.34f),
                    new(x * 0.8f, 0, -0.7f)
                )
            );
            bones.Legs.Add(
                new($"Bip001 {side} Thigh", $"Bip001 {side} Calf", $"Bip001 {side} Foot", new(x * 0.28f, 0, -0.38f), new(x * 0.3f, 0, 1))
            );
        }
        return bones;
    }

    /// <summary>
    /// Many shapes here use fixed numbers that match the joints in Bones, while the limbs read
    /// their joints from the skeleton. Moving a joint in Bones therefore shifts the limbs but
    /// leaves the torso, moss and leaves where they are.
    /// </summary>
    public static void Paint(Shape shape, Skeleton bones)
    {
        var flesh = new Flesh();
        // Sets bone, paint and softness on the one shared flesh and returns it, so the shapes
        // chained after it take those settings. The results are dropped because the shapes collect
        // in flesh itself.
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On(Humans.Hips, Root, 0.1f).Ball(0, 0.98f, -0.36f, 0.3f, 0.28f, 0.28f);
        On(Humans.Spine, Root, 0.12f).Ball(0, 1.14f, -0.14f, 0.34f, 0.3f, 0.32f);
        On(Humans.Chest, Root, 0.12f).Ball(0, 1.36f, 0.06f, 0.46f, 0.38f, 0.38f, 18);
        On(Humans.Neck, Dark, 0.08f).Bone(new(0, 1.46f, 0.3f), new(0, 1.5f, 0.56f), 0.22f, 0.13f);
        // Moss covers the back like a cloak and hangs down in strands.
        On(Humans.Chest, Moss, 0.06f).Ball(0, 1.62f, -0.02f, 0.44f, 0.2f, 0.36f, 16);
        // A lower pad of moss, tilted by 34 and tied to the spine, so it moves with the back below
        // the chest pad.
        On(Humans.Spine, Moss, 0.08f).Ball(0, 1.36f, -0.3f, 0.34f, 0.18f, 0.3f, 34);
        for (var i = 0; i < 11; i++)
        {
            // Eleven strands fan from -1.8 to 1.8 radians. At i = 5 the angle is 0, so s = 0 and c
            // = 1 and the strand hangs straight down the middle of the back. At the ends c is
            // about -0.23, which brings those strands round to the flanks.
            var a = (i - 5) * 0.36f;
            var (s, c) = MathF.SinCos(a);
            // Strands 3 to 7 follow the spine and the outer ones the chest, so the cloak bends
            // with the part it lies on. Gold is tested first and takes 0, 3, 6 and 9; of the rest,
            // even ones are moss and odd ones darker. Odd strands also end 0.08 lower, which keeps
            // the hem uneven.
            On(
                    i is > 2 and < 8 ? Humans.Spine : Humans.Chest,
                    i % 3 == 0 ? Gold
                        : i % 2 == 0 ? Moss
                        : "3c6450",
                    0.035f
                )
                .Bone(
                    new(s * 0.4f, 1.5f - c * 0.14f, -0.06f - c * 0.3f),
                    new(s * 0.52f, 1.06f - c * 0.16f - i % 2 * 0.08f, -0.1f - c * 0.42f),
                    0.1f,
                    0.014f
                );
        }
        // A second, lower row hangs from the hips and covers the gap under the cloak. Only strands
        // 1 and 5 are gold, and odd ones end 0.09 higher, at 0.81 instead of 0.72.
        for (var i = 0; i < 9; i++)
        {
            var (s, c) = MathF.SinCos((i - 4) * 0.4f);
            On(
                    Humans.Hips,
                    i % 4 == 1 ? Gold
                        : i % 2 == 0 ? "3c6450"
                        : Moss,
                    0.04f
                )
                .Bone(new(s * 0.24f, 1.16f, -0.34f - c * 0.18f), new(s * 0.42f, 0.72f + i % 2 * 0.09f, -0.38f - c * 0.28f), 0.12f, 0.015f);
        }
        // A collar of golden leaves round the throat.
        for (var i = 0; i < 9; i++)
        {
            // Here c adds to z, so the fan opens to the front rather than the back. The absolute
            // value of s lifts both ends alike: the middle leaf drops from 1.5 to 1.14, the
            // outermost only from about 1.6 to 1.38.
            var (s, c) = MathF.SinCos((i - 4) * 0.42f);
            On(Humans.Neck, i % 2 == 0 ? Gold : "c07a2c", 0.02f)
                .Bone(
                    new(s * 0.2f, 1.5f + MathF.Abs(s) * 0.1f, 0.38f + c * 0.06f),
                    new(s * 0.36f, 1.14f + MathF.Abs(s) * 0.24f, 0.36f + c * 0.16f),
                    0.075f,
                    0.012f
                );
        }
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            // Reads rest joints from the skeleton for the current side, so the limb shapes below
            // start and end exactly on their joints.
            Vector3 Place(string bone) => bones.Place($"Bip001 {side} {bone}");
            var (arm, fore, hand, thigh, calf, foot) = (
                Place("UpperArm"),
                Place("Forearm"),
                Place("Hand"),
                Place("Thigh"),
                Place("Calf"),
                Place("Foot")
            );
            On($"Bip001 {side} UpperArm", Root, 0.08f).Ball(x * 0.46f, 1.42f, 0.12f, 0.22f, 0.22f, 0.22f).Bone(arm, fore, 0.17f, 0.115f);
            // The tilt is multiplied by x as well as the position, so the moss pads slope opposite
            // ways and the shoulders stay mirror images.
            On($"Bip001 {side} UpperArm", Moss, 0.05f).Ball(x * 0.5f, 1.57f, 0.08f, 0.22f, 0.11f, 0.22f, 0, 0, x * -24);
            // The middle strand is gold and ends 0.08 lower than its neighbours, at 1.08 instead
            // of 1.16.
            for (var i = 0; i < 3; i++)
                On($"Bip001 {side} UpperArm", i == 1 ? Gold : Moss, 0.03f)
                    .Bone(
                        new(x * 0.62f, 1.48f, -0.04f + i * 0.12f),
                        new(x * 0.74f, 1.16f - i % 2 * 0.08f, -0.08f + i * 0.14f),
                        0.075f,
                        0.012f
                    );
            // Roots wind round the forearm down to the stone in the hand.
            On($"Bip001 {side} Forearm", Root, 0.06f).Bone(fore, hand, 0.125f, 0.16f);
            // Three roots start 2.1 radians apart, close to a third of a circle, so they share out
            // the space round the arm.
            for (var i = 0; i < 3; i++)
            {
                var line = new Vector3[5];
                for (var k = 0; k < 5; k++)
                {
                    // Each step turns 0.9 radians, 3.6 from elbow to hand, or a little over half a
                    // turn. Multiplying by x winds the left arm the other way.
                    var (s, c) = MathF.SinCos(i * 2.1f + k * 0.9f * x);
                    // The five points run evenly from elbow to hand. Their distance from the
                    // middle line grows from 0.1 to 0.18, so a root starts sunk in the forearm,
                    // which is 0.125 thick there, and stands clear of it at the hand, where it is
                    // 0.16.
                    line[k] = Vector3.Lerp(fore, hand, k / 4f) + new Vector3(s, 0, c) * (0.1f + k * 0.02f);
                }
                On($"Bip001 {side} Forearm", Dark, 0.02f).Strand(line, 0.04f, 0.035f);
            }
            On($"Bip001 {side} Thigh", Root, 0.08f).Bone(thigh, calf, 0.2f, 0.13f);
            On($"Bip001 {side} Calf", Root, 0.05f).Bone(calf, foot, 0.12f, 0.075f);
            // The first piece joins the ankle to the sole, and the other two spread from it as a
            // pair of toes, to x = 0.24 and 0.32.
            On($"Bip001 {side} Foot", Dark, 0.03f)
                .Bone(foot, new(x * 0.28f, 0.09f, -0.4f), 0.072f, 0.085f)
                .Bone(new(x * 0.25f, 0.06f, -0.38f), new(x * 0.24f, 0.045f, -0.26f), 0.06f, 0.04f)
                .Bone(new(x * 0.31f, 0.06f, -0.38f), new(x * 0.32f, 0.045f, -0.26f), 0.06f, 0.04f);
        }
        shape.Bone = Humans.Hips;
        // The body must be complete before this call, as Onto turns the flesh into mesh. The last
        // argument ignores its first value and works out the hold on the bones from the limbs
        // alone.
        new Skin(flesh)
        {
            Cell = 0.028f,
            Triangles = 3200,
            Depth = 0.75f,
            Smooth = 0.012f,
        }.Onto(shape, (_, limbs) => Hold.Of(limbs));
        // The heart lies in the chest, visible only when the Warden stands up.
        var (in_, up) = (Maths.Unit(new Vector3(0, 0.45f, -1)), Maths.Unit(new Vector3(0, 1, 0.45f)));
        // Maps a flat drawing onto a tilted plane in front of the chest. The vectors in_ and up
        // are at right angles (0.45 - 0.45 = 0), so the drawing isn't skewed. Going in from (0,
        // 0.98, 0.75) until z = 0.06 raises y by 0.31 to 1.29, well inside the chest ball centred
        // at 1.36.
        Vector3 Breast(float x, float y) => new Vector3(0, 0.98f, 0.75f) + new Vector3(x, 0, 0) + up * y;
        Giants.Rune(
            shape,
            flesh,
            Humans.Chest,
            C(Light),
            0.016f,
            in_,
            [.. Giants.Spiral(default, 0.13f, 2.2f).Select(p => Breast(p.X, p.Y))]
        );
        // Three marks on each side fan outwards like ribs: they are 0.09 apart at the inner end
        // and 0.11 at the outer. They start at x = 0.17 to leave room for the spiral.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            for (var i = 0; i < 3; i++)
                Giants.Rune(
                    shape,
                    flesh,
                    Humans.Chest,
                    C(Light),
                    0.013f,
                    in_,
                    Breast(x * 0.17f, 0.08f - i * 0.09f),
                    Breast(x * 0.23f, 0.11f - i * 0.1f),
                    Breast(x * 0.3f, 0.1f - i * 0.11f)
                );
        // Both calls read the body flesh, for shading and in Stones also for hiding, so they come
        // after all of its shapes are in place.
        Skull(shape, bones, flesh);
        Stones(shape, bones, flesh);
    }

    /// <summary>
    /// The skull has its own flesh, so its bone doesn't melt into the neck and it can be meshed
    /// with smaller cells than the body.
    /// </summary>
    static void Skull(Shape shape, Skeleton bones, Flesh body)
    {
        var flesh = new Flesh();
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On(Humans.Head, Bone, 0.05f)
            .Ball(0, 1.58f, 0.64f, 0.15f, 0.13f, 0.17f)
            .Bone(new(0, 1.57f, 0.72f), new(0, 1.4f, 1.1f), 0.11f, 0.055f);
        // Tied to the Jaw bone rather than the head, so the poses that turn "Jaw" open the mouth.
        On("Jaw", "d8ccb0", 0.015f).Bone(new(0, 1.4f, 0.66f), new(0, 1.3f, 1.0f), 0.07f, 0.035f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // Brow and cheekbone sit at 1.63 and 1.49, above and below the eye socket at 1.57, and
            // so form its rim.
            On(Humans.Head, Bone, 0.03f)
                .Ball(x * 0.11f, 1.63f, 0.74f, 0.06f, 0.035f, 0.09f, 20)
                .Ball(x * 0.1f, 1.49f, 0.74f, 0.05f, 0.04f, 0.09f);
            // Antlers with many points.
            var (root, bend, high, top) = (
                new Vector3(x * 0.1f, 1.69f, 0.6f),
                new Vector3(x * 0.42f, 1.86f, 0.42f),
                new Vector3(x * 0.7f, 2.22f, 0.5f),
                new Vector3(x * 0.6f, 2.62f, 0.66f)
            );
            On(Humans.Head, "c8b088", 0.03f).Strand([root, bend, high, top], 0.06f, 0.016f);
            // Five points branch off the main beam. Two start exactly at bend and high; the other
            // three have fixed starts near the beam, so they must be moved by hand if the beam
            // changes.
            foreach (
                var (from, to, way) in (ReadOnlySpan<(Vector3, Vector3, Vector3)>)
                    [
                        (new(x * 0.26f, 1.8f, 0.49f), new(x * 0.3f, 1.98f, 0.72f), new(x * 0.24f, 2.12f, 0.8f)),
                        (bend, new(x * 0.66f, 1.9f, 0.28f), new(x * 0.8f, 2.04f, 0.26f)),
                        (new(x * 0.6f, 2.06f, 0.45f), new(x * 0.5f, 2.3f, 0.66f), new(x * 0.44f, 2.44f, 0.72f)),
                        (high, new(x * 0.9f, 2.36f, 0.44f), new(x * 0.98f, 2.54f, 0.5f)),
                        (new(x * 0.68f, 2.4f, 0.56f), new(x * 0.82f, 2.6f, 0.6f), new(x * 0.84f, 2.72f, 0.62f)),
                    ]
            )
                On(Humans.Head, "d8c8a0", 0.025f).Strand([from, to, way], 0.04f, 0.01f);
            // Strips of moss hang from the antlers, each about 0.3 long and thinning to 0.01.
            On(Humans.Head, Moss, 0.02f)
                .Bone(new(x * 0.56f, 1.98f, 0.42f), new(x * 0.58f, 1.7f, 0.4f), 0.045f, 0.01f)
                .Bone(new(x * 0.76f, 2.24f, 0.47f), new(x * 0.78f, 1.92f, 0.45f), 0.04f, 0.01f);
        }
        // Cuts the two eye sockets. Their centres must stay in step with Hollow, which darkens
        // them, and with the eye lights placed at x = 0.098.
        flesh.Soft(0.015f).Carve(-0.1f, 1.57f, 0.8f, 0.05f, 0.045f, 0.07f).Carve(0.1f, 1.57f, 0.8f, 0.05f, 0.045f, 0.07f);
        // Gives 1 at the centre of a hollow, 0 at its edge and less outside; the larger of the
        // socket and nostril values wins. Taking the absolute x lets one formula serve both sides.
        // At (-0.135, 1.57, 0.8) the socket is 0.03 / 0.06 = 0.5 from its centre, so the result is
        // 0.5. The first test rules out the antlers and the back of the skull.
        float Hollow(Vector3 p) =>
            p.Y > 1.66f || p.Z < 0.6f
                ? -1
                : MathF.Max(
                    1
                        - (
                            (new Vector3(MathF.Abs(p.X), p.Y, p.Z) - new Vector3(0.105f, 1.57f, 0.8f)) / new Vector3(0.06f, 0.048f, 0.068f)
                        ).Length(),
                    1
                        - (
                            (new Vector3(MathF.Abs(p.X), p.Y, p.Z) - new Vector3(0.022f, 1.43f, 1.13f)) / new Vector3(0.017f, 0.035f, 0.06f)
                        ).Length()
                );
        // Care gives the face three times the weight of the antlers. The limit of 1.72 lies just
        // above the top of the skull ball, 1.58 + 0.13 = 1.71.
        var skin = new Skin(flesh)
        {
            Cell = 0.02f,
            Triangles = 2100,
            Smooth = 0.008f,
            Shade = body,
            Care = p => p.Y < 1.72f ? 3 : 1,
        };
        // The region is added before Onto, so that the dark paint is known when the mesh is made.
        skin.Region(C("1a1614"), Hollow);
        shape.Bone = Humans.Head;
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        // Eyes, lanterns and teeth go straight into the shape instead of through a Skin, so they
        // keep crisp edges. Each lantern hangs about 0.1 below the tip of the second, third or
        // fourth antler point and must move with it. The lamp's top, 0.15 below the hook, overlaps
        // the end of the 0.16 string and hides the join.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            shape.With(C(Light), Humans.Head, 2).Ball(x * 0.098f, 1.57f, 0.805f, 0.026f, 0.024f, 0.026f, 7, 5);
            // Lanterns that travellers hung into the antlers.
            foreach (
                var (px, py, pz) in (ReadOnlySpan<(float, float, float)>)
                    [(0.81f, 1.95f, 0.26f), (0.45f, 2.34f, 0.71f), (0.96f, 2.44f, 0.5f)]
            )
                shape
                    .With(C(Dark))
                    .Tube(new(x * px, py, pz), new(x * px, py - 0.16f, pz), [(0, 0.005f), (1, 0.005f)], 3, closed: false)
                    .With(C(Light), glow: 1.6f)
                    .Ball(x * px, py - 0.2f, pz, 0.036f, 0.05f, 0.036f, 6, 4);
            // Five teeth a side follow the snout as it narrows and falls: from the first to the
            // last, x goes from 0.058 to 0.042, y from 1.415 to 1.343 and z from 0.84 to 1.02.
            // Glow is set to 0 because the lanterns before them use 1.6.
            for (var i = 0; i < 5; i++)
                shape
                    .With(C("f4ecd8"), glow: 0)
                    .Tube(
                        new(x * (0.058f - i * 0.004f), 1.415f - i * 0.018f, 0.84f + i * 0.045f),
                        new(x * (0.056f - i * 0.004f), 1.365f - i * 0.018f, 0.845f + i * 0.045f),
                        [(0, 0.014f), (1, 0.003f)],
                        4,
                        closed: false
                    );
        }
    }

    /// <summary>The ring of standing stones on the Warden's back.</summary>
    static void Stones(Shape shape, Skeleton bones, Flesh body)
    {
        var flesh = new Flesh();
        // One number drives both the paint and the form of a stone. The paint reads it before
        // seed++ moves it on, so stone 20 gets the first grey and 21 the second. Adding or
        // reordering stones changes the look of those that follow. The front three ride on the
        // chest and the rear two on the spine.
        var seed = 20;
        foreach (
            var (bone, x, y, z, high, pitch, roll) in (ReadOnlySpan<(string, float, float, float, float, float, float)>)
                [
                    (Humans.Chest, 0, 1.9f, -0.14f, 0.42f, -14, 0),
                    (Humans.Chest, -0.32f, 1.78f, -0.1f, 0.3f, -12, 14),
                    (Humans.Chest, 0.32f, 1.8f, -0.12f, 0.33f, -14, -12),
                    (Humans.Spine, -0.2f, 1.6f, -0.36f, 0.22f, -26, 10),
                    (Humans.Spine, 0.24f, 1.62f, -0.34f, 0.26f, -24, -8),
                ]
        )
            flesh
                .On(bones.Number(bone))
                .With(C(seed % 2 == 0 ? "8a8f98" : "9aa0a4"))
                .Soft(0.01f)
                .Stone(new(x, y, z), new(0.13f, high, 0.09f), seed++, pitch, 0, roll);
        // Each fist is a large stone with a smaller one against it. The seeds 31 and 32 are the
        // same for both hands, and the large stone is centred at z = 0.34, right above the fist's
        // ground spot in Bones.
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            flesh
                .On(bones.Number($"Bip001 {side} Hand"))
                .With(C("8a8f98"))
                .Stone(new(x * 0.6f, 0.2f, 0.34f), new(0.24f, 0.22f, 0.25f), 31)
                .With(C("767b84"))
                .Stone(new(x * 0.62f, 0.34f, 0.5f), new(0.15f, 0.11f, 0.1f), 32);
        }
        shape.Bone = Humans.Chest;
        // Mirroring is off because the stones differ in height and tilt from left to right. Hidden
        // picks out what lies more than 0.03 deep in the body: a point at -0.05 is hidden, one at
        // -0.01 is kept, so the stones still reach under the surface and leave no gap.
        new Skin(flesh)
        {
            Cell = 0.026f,
            Triangles = 900,
            Mirrored = false,
            Facets = 30,
            Shade = body,
            Hidden = p => body.Distance(p) < -0.03f,
        }.Onto(shape, (_, limbs) => Hold.Of(limbs));
        var (front, back) = (-Vector3.UnitZ, Vector3.UnitZ);
        // Carves the same signs on both faces of the stones. They are drawn on the stones' flesh,
        // not the body's.
        foreach (var way in (ReadOnlySpan<Vector3>)[front, back])
        {
            // Starts one unit out on the side the direction comes from: a way of -1 in z gives z =
            // 1, so the line runs back towards the stones.
            var z = -way.Z;
            Giants.Rune(
                shape,
                flesh,
                Humans.Chest,
                C(Light),
                0.013f,
                way,
                new(0, 2.2f, z),
                new(0, 2.08f, z),
                new(0, 1.94f, z),
                new(0, 1.84f, z)
            );
            // With the stem above, this draws a V on the tall middle stone, and the next call a
            // smaller one upside down.
            Giants.Rune(shape, flesh, Humans.Chest, C(Light), 0.012f, way, new(-0.07f, 2.12f, z), new(0, 2.04f, z), new(0.07f, 2.12f, z));
            Giants.Rune(shape, flesh, Humans.Chest, C(Light), 0.012f, way, new(-0.06f, 1.92f, z), new(0, 1.98f, z), new(0.06f, 1.92f, z));
            // A zigzag for each side stone, which stand at x = -0.32 and 0.32.
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                Giants.Rune(
                    shape,
                    flesh,
                    Humans.Chest,
                    C(Light),
                    0.012f,
                    way,
                    new(x * 0.36f, 1.98f, z),
                    new(x * 0.31f, 1.9f, z),
                    new(x * 0.36f, 1.84f, z),
                    new(x * 0.3f, 1.76f, z)
                );
        }
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            // Starts outside the fist at x = 1.3 and runs inwards, so the V lands on the outer
            // face, centred on the stone at z = 0.34.
            Giants.Rune(
                shape,
                flesh,
                $"Bip001 {side} Hand",
                C(Light),
                0.014f,
                new(-x, 0, 0),
                new(x * 1.3f, 0.27f, 0.26f),
                new(x * 1.3f, 0.14f, 0.34f),
                new(x * 1.3f, 0.27f, 0.42f)
            );
        }
    }

    // ---- Animations

    static string Hand(char side) => $"Bip001 {side} Hand";

    /// <summary>
    /// Like Hand, this must give the same name as the pairs in Bones, or the poses would not find
    /// the chain.
    /// </summary>
    static string Foot(char side) => $"Bip001 {side} Foot";

    /// <summary>
    /// The idle pose at t, from 0 to 1 over one cycle. With life at 0 the swaying stops and only
    /// the slight crouch of -0.03 and a jaw turn of 4 remain; this still form is the base of the
    /// other poses.
    /// </summary>
    static Pose Rest(float t, float life = 1)
    {
        // Every wave runs one or two whole turns per cycle, so t = 0 and t = 1 give the same pose
        // and the loop has no jump.
        var wave = t * MathF.Tau;
        // The neck pitches against the chest by the same amount, which keeps the head from nodding
        // with each breath.
        return new Pose { Root = new(MathF.Sin(wave) * 0.02f * life, -0.03f + MathF.Sin(wave * 2) * 0.012f * life, 0) }
            .Turn(Humans.Chest, MathF.Sin(wave * 2) * 2 * life, 0, MathF.Sin(wave) * 1.5f * life)
            .Turn(Humans.Neck, -MathF.Sin(wave * 2) * 2 * life, MathF.Sin(wave + 0.4f) * 9 * life)
            .Turn(Humans.Head, MathF.Sin(wave * 2 + 1) * 3 * life, MathF.Sin(wave + 0.9f) * 9 * life, MathF.Sin(wave + 1.5f) * 5 * life)
            .Turn("Jaw", 4 + MathF.Sin(wave * 2) * 3 * life);
    }

    /// <summary>Walking on the fists, with the shoulders rolling over them.</summary>
    static Pose Walk(float t, float speed, float length)
    {
        var wave = t * MathF.Tau;
        // The body sways sideways once per cycle but dips twice, once for each side's step.
        var pose = Rest(0, 0)
            .Up(MathF.Sin(wave) * 0.05f, -0.02f + MathF.Cos(wave * 2) * 0.02f, 0)
            .Turn(Humans.Hips, 0, MathF.Cos(wave) * 4, MathF.Sin(wave) * 4)
            .Turn(Humans.Chest, 2 + MathF.Cos(wave * 2) * 2, -MathF.Cos(wave + 0.6f) * 8, -MathF.Sin(wave + 0.6f) * 7)
            .Turn(Humans.Neck, 4 + MathF.Cos(wave * 2 - 0.6f) * 4, MathF.Cos(wave + 0.6f) * 6)
            .Turn(Humans.Head, 0, 0, MathF.Sin(wave + 0.9f) * 6);
        foreach (var side in Sides)
        {
            // The right side runs half a cycle after the left, and the feet are shifted by a
            // further 0.3, so the four limbs step at 0, 0.3, 0.5 and 0.8. The phase can reach 1.8,
            // so Step has to accept values above 1.
            var shift = side == 'L' ? 0 : 0.5f;
            var (hand, lift) = Legs.Step(t + shift, speed, length, 0.6f, 0.26f);
            var (foot, peel) = Legs.Step(t + shift + 0.3f, speed, length, 0.62f, 0.12f);
            // A lifted fist also swings outwards, by 0.14 of its lift, and tips as it rises. Both
            // fade to nothing when lift is back at 0.
            pose.Foot(Hand(side), (side == 'L' ? -1 : 1) * lift * 0.14f, hand.Y, hand.Z)
                .Turn(Hand(side), lift * 44)
                .Foot(Foot(side), 0, foot.Y, foot.Z)
                .Turn(Foot(side), peel * 46);
        }
        return pose;
    }

    /// <summary>Running: both fists hit the ground together, and the body swings through between them.</summary>
    static Pose Bound(float t, float speed, float length)
    {
        var wave = t * MathF.Tau;
        var pose = Rest(0, 0)
            .Up(0, 0.02f + MathF.Sin(wave + 2.4f) * 0.09f, 0)
            .Turn(Humans.Hips, MathF.Sin(wave + 2.6f) * 12)
            .Turn(Humans.Chest, MathF.Sin(wave + 3.6f) * 10)
            .Turn(Humans.Neck, -MathF.Sin(wave + 2.8f) * 14)
            .Turn(Humans.Head, MathF.Sin(wave + 4.4f) * 8)
            .Turn("Jaw", 14);
        foreach (var side in Sides)
        {
            // The right side trails by a twentieth of a cycle, so the landing isn't perfectly
            // even. The feet follow the fists by about half a cycle.
            var late = side == 'L' ? 0 : 0.05f;
            var (hand, lift) = Legs.Step(t + late, speed, length, 0.46f, 0.4f);
            var (foot, peel) = Legs.Step(t + 0.48f + late, speed, length, 0.44f, 0.22f);
            pose.Foot(Hand(side), 0, hand.Y, hand.Z)
                .Turn(Hand(side), lift * 40)
                .Foot(Foot(side), 0, foot.Y, foot.Z)
                .Turn(Foot(side), peel * 50);
        }
        return pose;
    }

    /// <summary>
    /// walk and run are the speeds the steps are made for, and hit is the time at which the blow of
    /// Attack00 must land.
    /// </summary>
    public static Motions Moves(Skeleton bones, float walk, float run, float hit)
    {
        var rest = Rest(0, 0);
        // Moves both fists from their resting spots, with a positive x taking each one outwards.
        // It changes the pose it is given and returns that same one, so pass a new pose or a copy,
        // never the shared rest.
        Pose Hands(Pose pose, float x, float y, float z, float turn = 0)
        {
            foreach (var side in Sides)
                pose.Foot(Hand(side), side == 'L' ? -x : x, y, z).Turn(Hand(side), turn);
            return pose;
        }
        // Spreads the feet like Hands does the fists, but keeps them at ground height.
        Pose Feet(Pose pose, float x, float z)
        {
            foreach (var side in Sides)
                pose.Foot(Foot(side), side == 'L' ? -x : x, 0, z);
            return pose;
        }
        // The Warden stands up to its full height, lifts its head, and brings both stones down.
        var gathers = Hands(
            Rest(0, 0).Up(0, -0.16f, -0.12f).Turn(Humans.Chest, 8).Turn(Humans.Neck, 12).Turn(Humans.Head, 14),
            0.04f,
            0,
            -0.1f
        );
        // Hips, spine and chest tip back by 64 in all while the neck bends 22 forward, so the face
        // stays on the target. The fists go up 2.6 from the ground.
        var rises = Hands(
            Rest(0, 0)
                .Up(0, 0.1f, -0.08f)
                .Turn(Humans.Hips, -42)
                .Turn(Humans.Spine, -12)
                .Turn(Humans.Chest, -10)
                .Turn(Humans.Neck, 22)
                .Turn(Humans.Head, 2)
                .Turn("Jaw", 30),
            0.1f,
            2.6f,
            -0.4f,
            -130
        );
        // Copy is needed because rises is a key of its own and the calls after it change the pose
        // they work on.
        var hangs = Hands(rises.Copy().Up(0, 0.03f, -0.05f).Turn(Humans.Spine, -4).Turn(Humans.Head, -8), -0.08f, 0.12f, -0.14f, -12);
        var slams = Hands(
            Rest(0, 0)
                .Up(0, -0.2f, 0.22f)
                .Turn(Humans.Hips, 10)
                .Turn(Humans.Chest, 14)
                .Turn(Humans.Neck, -6)
                .Turn(Humans.Head, -12)
                .Turn("Jaw", 26),
            -0.18f,
            0,
            0.42f
        );
        // The slam is keyed at 0.5 of the clip, so the clip must last hit / 0.5. With a hit of 1.2
        // it lasts 2.4, and the slam comes at 0.5 * 2.4 = 1.2. If that key moves, this divisor
        // must move with it.
        var length = hit / 0.5f;
        // Both fists stay planted, then the right one alone is shifted. The pose is lopsided, so
        // its mirror image serves as the second damage motion.
        var reels = Hands(
                Rest(0, 0)
                    .Up(-0.05f, 0, -0.1f)
                    .Turn(Humans.Chest, -8, -10, 8)
                    .Turn(Humans.Neck, -14, -18)
                    .Turn(Humans.Head, -8, -12, 16)
                    .Turn("Jaw", 22),
                0,
                0,
                0
            )
            .Foot(Hand('R'), 0.1f, 0.2f, 0.06f);
        // The half-fallen pose shared by the knockdown, the death, the stun and the spawn; a
        // change here shows in all four.
        var slumps = Hands(
            Feet(
                Rest(0, 0)
                    .Up(0, -0.34f, -0.02f)
                    .Turn(Humans.Hips, 4)
                    .Turn(Humans.Chest, 12, 0, -8)
                    .Turn(Humans.Neck, 14)
                    .Turn(Humans.Head, 10, 0, -12)
                    .Turn("Jaw", 12),
                0.08f,
                0.1f
            ),
            0.16f,
            0,
            0.1f
        );
        // Death: the Warden lies down like a hill, and the lanterns touch the grass.
        var lies = Hands(
            Feet(
                Rest(0, 0)
                    .Up(0, -0.68f, 0.04f)
                    .Turn(Humans.Hips, 2)
                    .Turn(Humans.Chest, 8, 0, -10)
                    .Turn(Humans.Neck, 26, 10)
                    .Turn(Humans.Head, 2, 0, -30)
                    .Turn("Jaw", 6),
                0.18f,
                -0.04f
            ),
            0.34f,
            0,
            0.16f
        );
        // Lowest of the key poses, with the fists 0.2 below the ground, used where Spawn begins.
        var sleeps = Hands(
            Feet(Rest(0, 0).Up(0, -0.92f, 0).Turn(Humans.Chest, 12).Turn(Humans.Neck, 20).Turn(Humans.Head, 14), 0.14f, 0),
            0.24f,
            -0.2f,
            0.1f
        );
        var calls = Hands(
            Rest(0, 0)
                .Up(0, 0.04f, -0.1f)
                .Turn(Humans.Hips, -16)
                .Turn(Humans.Chest, -8)
                .Turn(Humans.Neck, -18)
                .Turn(Humans.Head, -26)
                .Turn("Jaw", 34),
            0.06f,
            0,
            -0.08f
        );
        // Key times are shares of the clip, so in Skill01 the slam at 0.68 of 2.8 comes at about
        // 1.9. Only Attack00 stretches with hit. Walk and Run state their length twice, for the
        // clip and for the steps, and the two must agree or the feet slide. Looped clips use whole
        // turns of their waves, so they join up. Keyed clips start and end at rest, except
        // Death00, which stays on lies, and Spawn, which starts from sleeps.
        return new Motions(bones, Humans.Hips)
            .Add("Idle", 5, true, t => Rest(t))
            .Add("Walk", 1.5f, true, t => Walk(t, walk, 1.5f))
            .Add("Run", 0.95f, true, t => Bound(t, run, 0.95f))
            .Add("Turn_Left", 1, true, t => Walk(t, 0.2f, 1))
            .Same("Turn_Right", "Turn_Left")
            .Keys(
                "Attack00",
                length,
                false,
                (0, rest),
                (0.09f, gathers),
                (0.26f, rises),
                (0.41f, hangs),
                (0.5f, slams),
                (0.56f, slams.Copy().Up(0, 0.03f, 0)),
                (0.7f, slams),
                (1, rest)
            )
            .Keys(
                "Skill01",
                2.8f,
                false,
                (0, rest),
                (0.08f, gathers),
                (0.24f, rises),
                (0.5f, hangs),
                (0.61f, hangs.Copy().Up(0, 0.05f, 0)),
                (0.68f, slams),
                (0.72f, slams.Copy().Up(0, 0.03f, 0)),
                (0.86f, slams),
                (1, rest)
            )
            .Keys(
                "Skill02",
                3.2f,
                false,
                (0, rest),
                (0.1f, gathers),
                (0.24f, calls),
                (0.42f, calls.Copy().Turn(Humans.Neck, 0, 20)),
                (0.6f, calls.Copy().Turn(Humans.Neck, 0, -20)),
                (0.78f, calls),
                (0.9f, gathers),
                (1, rest)
            )
            .Keys("Damage00", 0.5f, false, (0, rest), (0.24f, reels), (1, rest))
            .Keys("Damage01", 0.5f, false, (0, rest), (0.24f, reels.Mirror()), (1, rest))
            .Keys(
                "Damage_Down",
                1.8f,
                false,
                (0, rest),
                (0.18f, reels),
                (0.4f, slumps),
                (0.62f, slumps.Copy().Turn(Humans.Head, 0, 20)),
                (1, rest)
            )
            .Keys(
                "Death00",
                2.3f,
                false,
                (0, rest),
                (0.08f, reels),
                (0.2f, calls),
                (0.34f, calls.Copy().Turn(Humans.Head, 0, 16)),
                (0.5f, slumps),
                (0.6f, slumps.Copy().Up(0, 0.04f, 0).Turn(Humans.Neck, -10)),
                (0.78f, lies),
                (0.84f, lies.Copy().Up(0, 0.02f, 0)),
                (0.9f, lies),
                (1, lies)
            )
            .Add(
                "CC_Stun",
                2.4f,
                true,
                t =>
                    slumps
                        .Copy()
                        .Up(MathF.Sin(t * MathF.Tau) * 0.06f, 0.16f, 0)
                        .Turn(Humans.Neck, MathF.Cos(t * MathF.Tau) * 8, MathF.Sin(t * MathF.Tau) * 18)
            )
            .Add(
                "CC_Paralysis",
                0.5f,
                true,
                t =>
                    gathers
                        .Copy()
                        .Up(MathF.Sin(t * MathF.Tau * 2) * 0.008f, 0.04f, 0)
                        .Turn(Humans.Head, -20, MathF.Sin(t * MathF.Tau * 2) * 3)
            )
            .Keys(
                "Spawn",
                2.4f,
                false,
                (0, sleeps),
                (0.22f, sleeps.Copy().Up(0, 0.05f, 0)),
                (0.46f, slumps),
                (0.62f, rest),
                (0.72f, calls),
                (0.86f, calls.Copy().Turn(Humans.Neck, 0, 14)),
                (1, rest)
            )
            .Keys("Idle01", 4, false, (0, rest), (0.3f, calls), (0.55f, calls.Copy().Turn(Humans.Neck, 0, 20)), (0.75f, gathers), (1, rest))
            .Same("Idle_Battle", "Idle", 1.7f);
    }
}
