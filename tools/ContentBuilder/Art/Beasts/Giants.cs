/*
 * Builds the skeleton shared by the giants and the meshes of two of them, a golem and a treant.
 * Golem and Treant work alike: they gather soft volumes in a Flesh, each tied to a bone and a
 * colour, wrap them in a Skin that is put onto the Shape, and then add small parts such as eyes,
 * runes and leaves straight to the Shape. The Shape keeps a current bone and glow between calls,
 * so the order of these last steps matters. Rune, Spiral and Leaves are public helpers that work
 * on any Shape.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Meshes and skeleton of the giants: broad, long-armed and slow.</summary>
static class Giants
{
    static readonly char[] Sides = ['L', 'R'];

    /// <summary>The giants' skeleton, with broad shoulders and hands that reach to the knees. The bones have the same names as people's,
    /// because effects look for them.</summary>
    public static Skeleton Bones(float legs = 0.8f, float breadth = 1, float foot = 0.24f)
    {
        // Heights hang on legs, so longer legs lift the whole upper body; breadth widens only the
        // arms, and foot sets how far apart the feet stand. With legs at 0.8 the hips are at 0.88,
        // the hands at 0.7 and the knees at 0.424. The ankles stay at 0.13.
        var bones = new Skeleton()
            .Add(Humans.Hips, "", 0, legs + 0.08f, 0)
            .Add(Humans.Spine, Humans.Hips, 0, legs + 0.24f, 0)
            .Add(Humans.Chest, Humans.Spine, 0, legs + 0.44f, 0)
            .Add(Humans.Neck, Humans.Chest, 0, legs + 0.76f, 0.08f)
            .Add(Humans.Head, Humans.Neck, 0, legs + 0.84f, 0.14f)
            .Pair("Bip001 {0} UpperArm", Humans.Chest, 0.42f * breadth, legs + 0.66f, 0.02f)
            .Pair("Bip001 {0} Forearm", "Bip001 {0} UpperArm", 0.58f * breadth, legs + 0.3f, 0)
            .Pair("Bip001 {0} Hand", "Bip001 {0} Forearm", 0.62f * breadth, legs - 0.1f, 0.06f)
            .Pair("Bip001 {0} Thigh", Humans.Hips, 0.19f, legs, 0)
            .Pair("Bip001 {0} Calf", "Bip001 {0} Thigh", foot - 0.01f, legs * 0.53f, 0.04f)
            .Pair("Bip001 {0} Foot", "Bip001 {0} Calf", foot, 0.13f, -0.02f);
        // The sole lies under the ankle at height 0, a bit forward. The last vector points ahead
        // and slightly outwards, with its X negated for the left leg like that of the sole.
        foreach (var side in Sides)
            bones.Legs.Add(
                new(
                    $"Bip001 {side} Thigh",
                    $"Bip001 {side} Calf",
                    $"Bip001 {side} Foot",
                    new(side == 'L' ? -foot : foot, 0, 0.05f),
                    new(side == 'L' ? -0.25f : 0.25f, 0, 1)
                )
            );
        return bones;
    }

    // ---- The golem: a piece of a hill, with grass and a tree on it

    /// <summary>A golem's colours. Without a colour for blossoms its tree is dead; without one for wood it has no tree.</summary>
    public sealed record Rock(
        string Light,
        string Stone,
        string Dark,
        string Turf,
        string Heart,
        string Wood,
        string Blossom,
        string Bright
    );

    public static readonly Rock Hill = new("a39a8c", "8a8278", "6a635e", "6f9a3c", "ffb040", "5a4030", "f4a0b8", "ffd0dc");

    /// <summary>
    /// Takes only bone numbers from the skeleton. The stones have fixed places that fit the default
    /// measures of Bones, so a skeleton with other legs would not move them.
    /// </summary>
    public static void Golem(Shape shape, Skeleton bones, Rock rock, int triangles = 3400)
    {
        var flesh = new Flesh();
        // Goes up with each stone, so no two stones share a seed: trunk and head take 3 to 10, the
        // left limbs 11 to 18, the right ones 19 to 26. A stone put in between changes the seeds
        // of all that follow.
        var seed = 3;
        // Sets bone, colour and softness for the volumes chained after it, so each new part has to
        // start with it.
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        void Stone(
            string bone,
            string paint,
            float x,
            float y,
            float z,
            float rx,
            float ry,
            float rz,
            float pitch = 0,
            float yaw = 0,
            float roll = 0
        ) => On(bone, paint, 0.02f).Stone(new(x, y, z), new(rx, ry, rz), seed++, pitch, yaw, roll);
        var (light, stone, dark) = (rock.Light, rock.Stone, rock.Dark);
        Stone(Humans.Hips, stone, 0, 0.86f, 0, 0.32f, 0.2f, 0.26f);
        Stone(Humans.Spine, dark, 0, 1.04f, 0, 0.27f, 0.2f, 0.24f);
        Stone(Humans.Chest, light, 0, 1.34f, -0.02f, 0.5f, 0.36f, 0.37f, 10);
        Stone(Humans.Chest, stone, 0.2f, 1.56f, -0.16f, 0.3f, 0.2f, 0.28f);
        Stone(Humans.Chest, stone, -0.22f, 1.54f, -0.14f, 0.28f, 0.2f, 0.26f);
        Stone(Humans.Head, light, 0, 1.62f, 0.24f, 0.17f, 0.16f, 0.18f, 8);
        Stone(Humans.Head, stone, 0, 1.725f, 0.3f, 0.18f, 0.06f, 0.14f, 14);
        Stone(Humans.Head, stone, 0, 1.52f, 0.33f, 0.13f, 0.07f, 0.11f);
        foreach (var side in Sides)
        {
            // Mirrors places and rolls for the left side. The stones themselves still differ, as
            // their seeds do, which is why the skin below is not mirrored.
            var x = side == 'L' ? -1 : 1;
            Stone($"Bip001 {side} UpperArm", light, x * 0.52f, 1.46f, 0, 0.24f, 0.22f, 0.24f, 0, 0, x * -16);
            Stone($"Bip001 {side} UpperArm", dark, x * 0.57f, 1.2f, 0, 0.14f, 0.18f, 0.14f);
            Stone($"Bip001 {side} Forearm", stone, x * 0.66f, 0.92f, 0.03f, 0.2f, 0.26f, 0.2f);
            Stone($"Bip001 {side} Hand", light, x * 0.72f, 0.57f, 0.08f, 0.21f, 0.19f, 0.22f);
            Stone($"Bip001 {side} Hand", dark, x * 0.64f, 0.56f, 0.27f, 0.1f, 0.12f, 0.09f);
            Stone($"Bip001 {side} Thigh", stone, x * 0.21f, 0.64f, 0.02f, 0.16f, 0.2f, 0.18f);
            Stone($"Bip001 {side} Calf", dark, x * 0.24f, 0.34f, 0.03f, 0.15f, 0.2f, 0.16f);
            Stone($"Bip001 {side} Foot", stone, x * 0.24f, 0.1f, 0.08f, 0.2f, 0.12f, 0.25f);
            // Grass on the shoulders, hanging over their edges.
            On($"Bip001 {side} UpperArm", rock.Turf, 0.05f).Ball(x * 0.53f, 1.63f, 0, 0.2f, 0.07f, 0.2f, 0, 0, x * -16);
        }
        On(Humans.Chest, rock.Turf, 0.04f)
            .Ball(0.04f, 1.7f, -0.18f, 0.4f, 0.1f, 0.26f, -8)
            .Ball(-0.28f, 1.64f, -0.04f, 0.16f, 0.07f, 0.16f);
        // Nine tufts of turf hang down the back, thinning from 0.06 to 0.01. The remainders of i
        // vary their ends in a pattern: the first three reach down to 1.46, 1.41 and 1.36, then it
        // starts again.
        for (var i = 0; i < 9; i++)
            On(Humans.Chest, rock.Turf, 0.02f)
                .Bone(
                    new(-0.36f + i * 0.09f, 1.68f, -0.36f + i % 3 * 0.03f),
                    new(-0.4f + i * 0.1f, 1.46f - i % 3 * 0.05f, -0.5f + i % 2 * 0.03f),
                    0.06f,
                    0.01f
                );
        // Care is 4 in a box around the face and 1 elsewhere. The box is in fixed coordinates, so
        // it must move along if the head stones do.
        var skin = new Skin(flesh)
        {
            Cell = 0.026f,
            Triangles = triangles,
            Mirrored = false,
            Facets = 32,
            Depth = 0.75f,
            Care = p => p.Z > 0.14f && p.Y > 1.5f && MathF.Abs(p.X) < 0.3f ? 4 : 1,
        };
        shape.Bone = Humans.Hips;
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        // The eyes name no bone of their own, so the shape's bone has to be the head before they
        // are added.
        shape.Bone = Humans.Head;
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape.With(C(rock.Heart), glow: 1.6f).Ball(x * 0.07f, 1.64f, 0.405f, 0.038f, 0.024f, 0.03f, 7, 5);
        // Runes are laid on by measuring the distance to the flesh, so they come after all stones
        // and turf. Their points start at Z = 0.8, well in front of the chest, and travel
        // backwards onto it.
        Rune(shape, flesh, Humans.Chest, C(rock.Heart), 0.013f, -Vector3.UnitZ, Spiral(new(0, 1.27f, 0.8f), 0.15f, 2.3f));
        Rune(
            shape,
            flesh,
            Humans.Chest,
            C(rock.Heart),
            0.012f,
            -Vector3.UnitZ,
            new(-0.16f, 1.3f, 0.8f),
            new(-0.23f, 1.36f, 0.8f),
            new(-0.27f, 1.34f, 0.8f),
            new(-0.34f, 1.42f, 0.8f)
        );
        Rune(
            shape,
            flesh,
            Humans.Chest,
            C(rock.Heart),
            0.012f,
            -Vector3.UnitZ,
            new(0.14f, 1.2f, 0.8f),
            new(0.2f, 1.15f, 0.8f),
            new(0.26f, 1.17f, 0.8f),
            new(0.3f, 1.1f, 0.8f)
        );
        // Comes last because each rune ends by setting the glow to 0; the tree is then drawn
        // without it.
        if (rock.Wood.Length > 0)
            Tree(shape, new(0.16f, 1.72f, -0.22f), rock);
    }

    /// <summary>A glowing line on a body. Its points are projected onto the surface from outside, along a direction.</summary>
    public static void Rune(
        Shape shape,
        Flesh flesh,
        string bone,
        Color paint,
        float width,
        Vector3 way,
        params ReadOnlySpan<Vector3> points
    )
    {
        shape.With(paint, bone, 1.5f);
        // Down adds multiples of way as distances, so it must have length 1.
        way = Maths.Unit(way);
        // Walks from the point along way until it is within 0.003 of the surface, then steps back
        // by 0.012 so that the line stands clear of the body.
        Vector3 Down(Vector3 at)
        {
            // Each step covers 80% of the distance left, at least 0.002: from 0.45 away the first
            // step is 0.36. After 40 steps it stops wherever it is, so a point that misses the
            // body still gets an end.
            for (var i = 0; i < 40 && flesh.Distance(at) is var far && far > 0.003f; i++)
                at += way * MathF.Max(far * 0.8f, 0.002f);
            return at - way * 0.012f;
        }
        var (before, left, right) = (default(Vector3), default(Vector3), default(Vector3));
        for (var i = 0; i < points.Length; i++)
        {
            // The direction runs from the point before to the one after, which smooths the
            // corners. At both ends the index is held inside the list, so only one neighbour
            // counts there.
            var along = Maths.Unit(points[Math.Min(i + 1, points.Length - 1)] - points[Math.Max(0, i - 1)]);
            // The line gets thinner towards its ends.
            var side = Vector3.Cross(along, way) * width * MathF.Min(1, 0.35f + MathF.Min(i, points.Length - 1 - i) * 0.4f);
            // Both edges are projected by themselves, so the strip follows the curve of the body
            // across its width too. width is half the full breadth: with four points and 0.012 the
            // half breadths are 0.0042, 0.009, 0.009 and 0.0042.
            var (a, b) = (Down(points[i] - side), Down(points[i] + side));
            // Two triangles join this pair of edge points to the last one, so a single point draws
            // nothing. The point one unit further along way lies behind the strip and tells
            // Outward which side is the inner one.
            if (i > 0)
                shape.Outward(before + way, left, right, b).Outward(before + way, left, b, a);
            (before, left, right) = (points[i], a, b);
        }
        // Otherwise the glow would stay on for whatever is added to the shape next.
        shape.Glow = 0;
    }

    /// <summary>
    /// Points of a flat spiral at the depth of middle, about ten per turn, from 12% of the radius
    /// out to all of it. With 2.3 turns and a radius of 0.15 there are 24 points, from 0.018 to
    /// 0.15 away from the middle. turns must be above 0, because it is divided by.
    /// </summary>
    public static Vector3[] Spiral(Vector3 middle, float radius, float turns) =>
        [
            .. Enumerable
                .Range(0, (int)(turns * 10) + 1)
                .Select(i => i / (turns * 10f))
                .Select(s =>
                    middle
                    + new Vector3(MathF.Cos(s * turns * MathF.Tau), MathF.Sin(s * turns * MathF.Tau), 0) * radius * (0.12f + s * 0.88f)
                ),
        ];

    /// <summary>A small tree, bent by the wind.</summary>
    static void Tree(Shape shape, Vector3 at, Rock rock)
    {
        // The tree grows on the golem's back, so it has to follow the chest.
        shape.Bone = Humans.Chest;
        var (middle, top) = (at + new Vector3(0.06f, 0.24f, -0.05f), at + new Vector3(-0.04f, 0.46f, -0.12f));
        // The two trunk pieces meet at middle with the same radius, 0.036, so the bend shows no
        // step.
        shape
            .With(C(rock.Wood))
            .Tube(at, middle, [(0, 0.055f), (1, 0.036f)], 6, closed: false)
            .Tube(middle, top, [(0, 0.036f), (1, 0.02f)], 6, closed: false)
            .Tube(middle, middle + new Vector3(0.2f, 0.14f, 0.02f), [(0, 0.024f), (1, 0.01f)], 5, closed: false);
        if (rock.Blossom.Length == 0)
        {
            foreach (
                var (x, y, z) in (ReadOnlySpan<(float, float, float)>)[(-0.2f, 0.16f, 0.02f), (0.16f, 0.22f, -0.02f), (-0.04f, 0.3f, -0.1f)]
            )
                shape.Tube(top, top + new Vector3(x, y, z), [(0, 0.022f), (1, 0.003f)], 4, closed: false);
            return;
        }
        // seed does two jobs: it shapes the blob, and its parity picks the colour, Blossom for 1
        // and 3, Bright for 2 and 4.
        foreach (
            var (x, y, z, r, seed) in (ReadOnlySpan<(float, float, float, float, int)>)
                [
                    (0, 0.08f, 0, 0.21f, 1),
                    (-0.2f, -0.02f, 0.03f, 0.15f, 2),
                    (0.24f, -0.12f, 0.06f, 0.16f, 3),
                    (0.06f, -0.02f, -0.17f, 0.15f, 4),
                ]
        )
            shape.With(C(seed % 2 == 0 ? rock.Bright : rock.Blossom)).Rock(top + new Vector3(x, y, z), new(r, r * 0.72f, r), seed, 7, 5);
    }

    /// <summary>A clump of pointed leaves that hang outwards.</summary>
    public static void Leaves(
        Shape shape,
        Vector3 middle,
        Vector3 radius,
        int amount,
        float size,
        int seed,
        params ReadOnlySpan<string> paints
    )
    {
        // A fixed seed gives the same leaves in every build. Each leaf draws two numbers, first
        // for its angle and then for its length; another draw in between would change all later
        // leaves.
        var random = new Random(seed);
        for (var i = 0; i < amount; i++)
        {
            // y goes in even steps from almost 1 down to about -0.7, which leaves the underside
            // bare: with 28 leaves from 0.97 to -0.67. Turning by 2.39996 radians, the golden
            // angle of about 137.5 degrees, keeps leaves from lining up, and the random part hides
            // the pattern.
            var (y, around) = (1 - (i + 0.5f) * 1.7f / amount, i * 2.39996f + random.NextSingle());
            var (s, c) = MathF.SinCos(around);
            var way = new Vector3(s * MathF.Sqrt(1 - y * y), y, c * MathF.Sqrt(1 - y * y));
            // Leaves overlap like shingles, with their tips standing off.
            var at = middle + way * radius * 0.94f;
            // The first two terms are straight down with its part along way removed, so the leaf
            // hangs along the surface. At the very top they come to almost nothing, and the
            // outward term then gives the leaf its direction.
            var down = Maths.Unit(way * way.Y - Vector3.UnitY + new Vector3(s, 0, c) * 0.3f);
            // Length and direction in one vector, 0.8 to 1.25 times size long and tilted a little
            // away from the clump.
            var to = Maths.Unit(down + way * 0.28f) * size * (0.8f + random.NextSingle() * 0.45f);
            // Half the leaf's breadth, across its length. The small offset keeps the cross product
            // from vanishing if the leaf should point straight along way.
            var side = Maths.Unit(Vector3.Cross(to, way + new Vector3(0.01f, 0, 0.02f))) * size * 0.36f;
            // Moves the stem back by 45% of the length, so the widest part of the leaf lies over
            // its place on the clump.
            at += way * size * 0.1f - to * 0.45f;
            // Colours take turns, so at least one paint is needed as soon as amount is above 0.
            shape.With(C(paints[i % paints.Length]));
            var (tip, left, right) = (
                at + to + way * size * 0.12f,
                at + to * 0.45f - side + way * 0.03f,
                at + to * 0.45f + side + way * 0.03f
            );
            // side can come out either way round. If the corners already turn so that the face
            // looks outwards they are used as they are, otherwise left and right are swapped.
            if (Vector3.Dot(Vector3.Cross(left - at, tip - at), way) > 0)
                shape.Face(at, left, tip, right);
            else
                shape.Face(at, right, tip, left);
        }
    }

    // ---- The treant: an old trunk with a face and autumn leaves

    public sealed record Wood(string Bark, string Dark, string Moss, string Eyes, string[] Leaves);

    public static readonly Wood Autumn = new("75563e", "47342a", "7a9a48", "d8ff6a", ["d8642a", "f0963a", "b8402a", "e8b04a"]);

    /// <summary>
    /// Arms and legs run between the skeleton's own places, while trunk, head, shoulders and crown
    /// have fixed coordinates. A skeleton with other measures moves the limbs but not the trunk, so
    /// both must be changed together.
    /// </summary>
    public static void Treant(Shape shape, Skeleton bones, Wood wood)
    {
        var flesh = new Flesh();
        Flesh On(string bone, string paint, float melt) => flesh.On(bones.Number(bone)).With(C(paint)).Soft(melt);
        On(Humans.Hips, wood.Bark, 0.05f)
            .Loft([(0.66f, 0.2f, 0.19f, 0.2f, 0.012f), (0.84f, 0.26f, 0.23f, 0.25f, 0.02f), (1.06f, 0.22f, 0.2f, 0.21f, 0.015f)], 9);
        On(Humans.Chest, wood.Bark, 0.06f)
            .Loft(
                [(0.98f, 0.22f, 0.2f, 0.21f, 0.012f), (1.2f, 0.27f, 0.23f, 0.25f, 0.022f), (1.46f, 0.3f, 0.26f, 0.27f, 0.025f)],
                10,
                0.6f
            );
        On(Humans.Head, wood.Bark, 0.05f)
            .Loft([(1.4f, 0.28f, 0.26f, 0.26f, 0.02f), (1.66f, 0.25f, 0.25f, 0.24f, 0.022f), (1.9f, 0.27f, 0.24f, 0.25f, 0.04f)], 8, 1.1f);
        // A heavy brow, a broken nose, and a mouth like a crack.
        On(Humans.Head, wood.Dark, 0.03f)
            .Bone(new(-0.2f, 1.79f, 0.18f), new(0, 1.72f, 0.29f), 0.05f, 0.045f)
            .Bone(new(0.2f, 1.77f, 0.18f), new(0, 1.72f, 0.29f), 0.05f, 0.045f);
        On(Humans.Head, wood.Bark, 0.03f).Bone(new(0, 1.72f, 0.27f), new(0.02f, 1.55f, 0.37f), 0.04f, 0.05f);
        // The hollows for mouth and eyes have the same centres as Mouth and Eyes below, 1.45 and
        // 1.66 high, and the glowing eyes sit in them. Moving one means moving all three.
        flesh
            .Soft(0.02f)
            .Carve(0, 1.45f, 0.32f, 0.15f, 0.06f, 0.12f)
            .Carve(-0.1f, 1.66f, 0.29f, 0.055f, 0.045f, 0.08f)
            .Carve(0.1f, 1.66f, 0.29f, 0.055f, 0.045f, 0.08f);
        // Broken branches stand up like horns.
        On(Humans.Head, wood.Dark, 0.04f)
            .Strand([new(-0.16f, 1.82f, 0), new(-0.36f, 2.02f, 0.02f), new(-0.42f, 2.3f, 0.06f)], 0.075f, 0.02f)
            .Strand([new(-0.36f, 2.02f, 0.02f), new(-0.54f, 2.1f, 0.08f)], 0.04f, 0.012f)
            .Strand([new(0.17f, 1.82f, -0.02f), new(0.33f, 2.06f, -0.02f), new(0.3f, 2.26f, 0.02f)], 0.07f, 0.022f)
            .Strand([new(0.32f, 2.05f, -0.02f), new(0.52f, 2.14f, 0.04f)], 0.036f, 0.012f);
        // A solid crown under the leaves. The four clumps at the end have the same middles, 0.02
        // higher, and are 0.03 to 0.04 larger, so no gap between the leaves shows through. It
        // needs at least one leaf colour.
        On(Humans.Head, wood.Leaves[0], 0.05f)
            .Ball(0.02f, 2.12f, -0.1f, 0.3f, 0.19f, 0.26f)
            .Ball(-0.3f, 2.0f, -0.16f, 0.2f, 0.14f, 0.18f)
            .Ball(0.32f, 2.02f, -0.14f, 0.21f, 0.15f, 0.19f)
            .Ball(0.04f, 1.94f, -0.34f, 0.22f, 0.17f, 0.16f);
        foreach (var side in Sides)
        {
            var x = side == 'L' ? -1 : 1;
            // These places already carry their side's sign, so x is needed only for fixed
            // coordinates and offsets.
            var (arm, fore, hand, thigh, calf, foot) = (
                bones.Place($"Bip001 {side} UpperArm"),
                bones.Place($"Bip001 {side} Forearm"),
                bones.Place($"Bip001 {side} Hand"),
                bones.Place($"Bip001 {side} Thigh"),
                bones.Place($"Bip001 {side} Calf"),
                bones.Place($"Bip001 {side} Foot")
            );
            On($"Bip001 {side} UpperArm", wood.Bark, 0.05f)
                .Bone(new(x * 0.24f, 1.4f, 0), arm, 0.12f, 0.11f)
                .Bone(arm, fore, 0.1f, 0.07f)
                .Soft(0.09f)
                .With(C(wood.Moss))
                .Ball(x * 0.36f, 1.5f, 0, 0.13f, 0.06f, 0.13f, 0, 0, x * -24);
            On($"Bip001 {side} Forearm", wood.Bark, 0.04f)
                .Bone(fore, hand, 0.075f, 0.11f)
                .With(C(wood.Dark))
                .Bone(fore, fore + new Vector3(x * 0.1f, -0.02f, -0.16f), 0.045f, 0.012f);
            // Three fingers side by side along Z. The middle one (i = 0) bows out by 0.05, the
            // outer ones by 0.03, and all tips curl back towards the body.
            for (var i = -1; i <= 1; i++)
                On($"Bip001 {side} Hand", wood.Dark, 0.025f)
                    .Strand(
                        [
                            hand + new Vector3(0, 0.02f, i * 0.05f),
                            hand + new Vector3(x * (0.05f - MathF.Abs(i) * 0.02f), -0.16f, i * 0.1f + 0.02f),
                            hand + new Vector3(x * -0.02f, -0.32f, i * 0.12f + 0.06f),
                        ],
                        0.05f,
                        0.012f
                    );
            On($"Bip001 {side} Thigh", wood.Bark, 0.05f).Bone(thigh, calf, 0.13f, 0.1f);
            On($"Bip001 {side} Calf", wood.Bark, 0.04f).Bone(calf, foot, 0.1f, 0.115f);
            for (var i = 0; i < 4; i++)
            {
                // Four roots, each a little less than a quarter turn from the last, starting at
                // 0.5 radians so that none points straight ahead. They start at the ankle and end
                // 0.015 above the ground.
                var (s, c) = MathF.SinCos(0.5f + i * 1.55f);
                On($"Bip001 {side} Foot", wood.Dark, 0.04f)
                    .Strand(
                        [foot, new(foot.X + s * 0.13f, 0.07f, 0.02f + c * 0.14f), new(foot.X + s * 0.25f, 0.015f, 0.03f + c * 0.27f)],
                        0.09f,
                        0.014f
                    );
            }
        }
        // 1 in the middle of an eye, 0 on its edge and negative outside: 0.029 beside the middle
        // gives 1 - 0.029 / 0.058 = 0.5. The absolute X covers both eyes, and the test on Z keeps
        // the back of the head free.
        static float Eyes(Vector3 p) =>
            p.Z < 0.1f ? -1 : 1 - new Vector2((MathF.Abs(p.X) - 0.1f) / 0.058f, (p.Y - 1.66f) / 0.046f).Length();
        // Works like Eyes, but the middle line rises by up to 0.018 in a row of arches, which
        // makes the edge jagged: at X = 0 it lies at 1.45, at X = 0.046 at 1.468.
        static float Mouth(Vector3 p) =>
            p.Z < 0.1f ? -1 : 1 - new Vector2(p.X / 0.15f, (p.Y - 1.45f - MathF.Abs(MathF.Sin(p.X * 34)) * 0.018f) / 0.058f).Length();
        var skin = new Skin(flesh)
        {
            Cell = 0.024f,
            Triangles = 1850,
            Mirrored = false,
            Depth = 0.75f,
            Smooth = 0.01f,
            Care = p => p.Z > 0.14f && p.Y > 1.36f && p.Y < 1.76f ? 14 : 1,
        };
        // Both regions are given before Onto, which puts the finished skin on the shape.
        skin.Region(C("1c1410"), Eyes).Region(C("1c1410"), Mouth);
        shape.Bone = Humans.Hips;
        skin.Onto(shape, (_, limbs) => Hold.Of(limbs));
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            shape.With(C(wood.Eyes), Humans.Head, 1.5f).Ball(x * 0.1f, 1.66f, 0.245f, 0.03f, 0.026f, 0.02f, 7, 5);
        // The leaves come next and must not glow like the eyes.
        shape.Glow = 0;
        // amount is also the seed. The four amounts differ, so each clump gets its own scatter;
        // equal ones would repeat it. Leaves names no bone, so the clumps rely on the head, which
        // the eyes have just set.
        foreach (
            var (x, y, z, rx, ry, rz, amount) in (ReadOnlySpan<(float, float, float, float, float, float, int)>)
                [
                    (0.02f, 2.14f, -0.1f, 0.34f, 0.22f, 0.3f, 46),
                    (-0.3f, 2.02f, -0.16f, 0.24f, 0.17f, 0.22f, 28),
                    (0.32f, 2.04f, -0.14f, 0.25f, 0.18f, 0.23f, 29),
                    (0.04f, 1.96f, -0.34f, 0.26f, 0.2f, 0.2f, 27),
                ]
        )
            Leaves(shape, new(x, y, z), new(rx, ry, rz), amount, 0.25f, amount, wood.Leaves);
    }
}
