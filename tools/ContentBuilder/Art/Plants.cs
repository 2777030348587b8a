/*
 * Builds trees, grass, reeds and flowers out of simple solids, in shapes that the caller passes
 * in. Tree splits its work over one shape for wood and one for leaves, while Plant needs a single
 * shape. Both take their variation from the caller's Random, so the same seed and order of calls
 * give the same plants. Leaf colours go through Loose, which stores the wind's freedom in alpha.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Trees, grass and reeds.</summary>
static class Plants
{
    static Color C(string hex) => Humans.Hex(hex);

    public static void Tree(Shape wood, Shape leaves, Vector3 at, float size, Random random, Color shade)
    {
        wood.Home();
        leaves.Home();
        // Kinds 0 to 2 are round trees and kinds 3 and 4 are tiered cones; kind 2 is round but
        // takes the darker green.
        var kind = random.Next(5);
        var lean = new Vector3((random.NextSingle() - 0.5f) * 0.5f, 0, (random.NextSingle() - 0.5f) * 0.5f) * size;
        var green = Color.Lerp(shade, C(kind < 2 ? "7fae4c" : "4f7f46"), 0.35f + random.NextSingle() * 0.4f);
        if (kind < 3)
        {
            var top = at + lean + new Vector3(0, 3.1f * size, 0);
            wood.With(C("6b5140")).Tube(at - new Vector3(0, 0.3f, 0), top, [(0, 0.34f * size), (0.15f, 0.22f * size), (1, 0.13f * size)], 6);
            for (var i = 0; i < 5; i++)
            {
                var a = i * 1.3f + random.NextSingle();
                var away = i == 0 ? 0 : 0.95f * size;
                leaves.With(Loose(green, 0.86f + i * 0.05f, 0.45f)).Rock(top + new Vector3(MathF.Cos(a) * away, (i == 0 ? 1.1f : 0.2f + random.NextSingle() * 0.6f) * size, MathF.Sin(a) * away), new Vector3(1.25f, 1, 1.25f) * size * (i == 0 ? 1.1f : 0.85f), random.Next(1000), 7, 5);
            }
        }
        else
        {
            wood.With(C("5c4636")).Tube(at - new Vector3(0, 0.3f, 0), at + new Vector3(0, 2.2f * size, 0), [(0, 0.26f * size), (1, 0.14f * size)], 6);
            // Four cones overlap up the trunk. At size 1 the lowest spans heights 1.1 to 3 with
            // radius 1.75, the top one 4.55 to 6.45 with radius 0.67. Alpha falls from 0.88 to
            // 0.58 on the way up.
            for (var i = 0; i < 4; i++) leaves.With(Loose(green, 0.74f + i * 0.1f, 0.12f + i * 0.1f)).Tube(at + new Vector3(0, (1.1f + i * 1.15f) * size, 0) + lean * i * 0.15f, at + new Vector3(0, (3 + i * 1.15f) * size, 0) + lean * i * 0.15f, [(0, (1.75f - i * 0.36f) * size), (1, 0.05f)], 7);
        }
    }

    // Alpha tells the wind how much it may move a leaf.
    static Color Loose(Color color, float light, float loose) => new(color.R * light, color.G * light, color.B * light, 1 - loose);

    public static void Plant(Shape leaves, Vector3 at, float size, Random random, bool reed)
    {
        leaves.Home();
        // The flag stays on the shape, so it is cleared before each way out. A new early return
        // has to do the same.
        leaves.LitFromAbove = true;
        var blades = reed ? 5 : 4;
        for (var i = 0; i < blades; i++)
        {
            var a = random.NextSingle() * MathF.Tau;
            var (side, height) = (new Vector3(MathF.Cos(a), 0, MathF.Sin(a)), (reed ? 1.3f : 0.42f) * size * (0.7f + random.NextSingle() * 0.6f));
            leaves.With(Loose(C(reed ? "8a9a4a" : "86b052"), 0.8f + random.NextSingle() * 0.3f, 0.3f)).Face(at + side * 0.07f, at + new Vector3(side.Z, 0, -side.X) * 0.05f + side * 0.12f, at + side * (reed ? 0.3f : 0.24f) + new Vector3(0, height, 0));
        }
        if (reed) { leaves.With(Loose(C("6b4a2f"), 1, 0.4f)).Tube(at + new Vector3(0, 1.1f * size, 0), at + new Vector3(0.03f, 1.45f * size, 0), [(0, 0.05f), (1, 0.045f)], 5); leaves.LitFromAbove = false; return; }
        leaves.LitFromAbove = false;
        if (random.Next(3) != 0) return;
        var petals = C(new[] { "f2e26b", "e88ab0", "f6f2e6", "9aa8ff" }[random.Next(4)]);
        leaves.With(Loose(petals, 1, 0.35f)).Rock(at + new Vector3(0, 0.4f * size, 0), new(0.07f, 0.05f, 0.07f), 2, 5, 3);
    }
}
