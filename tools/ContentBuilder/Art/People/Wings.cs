/*
 * Builds one skinned part per entry of Kinds, each a mirrored pair of wings fixed to the chest.
 * Make hands a painter for each kind to Humans.Parts and saves them together. Paint lays two bones
 * as tubes and spreads quills along them, and Quill adds each as a thin two-sided mesh. Tubes take
 * their bone from the Shape's Bone, while a quill's points get their hold directly.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Wings on a hero's back, between the shoulders: leaves, embers, feathers, blades, paper and ribbons.</summary>
static class Wings
{
    /// <summary>A kind of wings: rows of quills with the long ones below, their length and width, how high the wing is held, and its
    /// glow.</summary>
    sealed record Kind(
        string Root,
        string Tip,
        string Spine,
        int Quills,
        int Rows,
        float Length,
        float Wide,
        float Lift,
        float Point,
        float Glow
    );

    /// <summary>
    /// The position gives the part's name, wing_1 to wing_7, so reordering entries renames the
    /// wings. A kind needs at least two quills, as their spacing divides by Quills - 1.
    /// </summary>
    static readonly Kind[] Kinds =
    [
        new("4a7a34", "b8dc78", "6a4a2c", 6, 1, 0.6f, 0.1f, 0.1f, 0.5f, 0.05f),
        new("8a2416", "ffb04a", "3a1a16", 7, 1, 0.8f, 0.09f, 0.2f, 0.25f, 0.7f),
        new("d4daec", "ffffff", "e8d8a8", 8, 2, 1.05f, 0.085f, 0.28f, 0.75f, 0.12f),
        new("3c4258", "9ec0ff", "c8a050", 7, 1, 1.05f, 0.075f, 0.25f, 0.1f, 0.35f),
        new("f4ecd8", "fffdf4", "c8ac80", 4, 1, 0.7f, 0.17f, 0.16f, 0, 0),
        new("a0246a", "ffc4e4", "e0b040", 9, 1, 0.9f, 0.06f, 0.34f, 1, 0.1f),
        new("2a2434", "8a6ab0", "b08a48", 8, 2, 0.95f, 0.1f, 0.14f, 0.6f, 0.05f),
    ];

    public static void Make(Build build)
    {
        var parts = new Humans.Parts(build.Bundle("ent_wing"), "ent_wing");
        for (var kind = 0; kind < Kinds.Length; kind++)
        {
            var wing = Kinds[kind];
            parts.Add($"wing_{kind + 1}", shape => Paint(shape.Move(0, 1.26f, 0), wing));
        }
        parts.Save();
    }

    static void Paint(Shape shape, Kind kind)
    {
        shape.Bone = Humans.Chest;
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // The wing's shoulder, elbow and wrist, as birds have them.
            Vector3 shoulder = new(side * 0.05f, 0.06f, -0.16f),
                elbow = shoulder + new Vector3(side * 0.22f, 0.1f + kind.Lift * 0.6f, -0.12f) * kind.Length,
                wrist = elbow + new Vector3(side * 0.26f, 0.14f + kind.Lift * 0.5f, -0.02f) * kind.Length;
            shape
                .With(C(kind.Spine))
                .Tube(shoulder, elbow, [(0, 0.026f), (1, 0.021f)], 6)
                .Tube(elbow, wrist, [(0, 0.021f), (1, 0.009f)], 6);
            // Row 1, where there is one, lies 0.012 further forward, with quills 0.7 times as long
            // and 0.85 times as wide, so the long ones show below it.
            for (var row = kind.Rows - 1; row >= 0; row--)
            for (var i = 0; i < kind.Quills; i++)
            {
                // The first quill points up and out, the last one down along the back.
                var along = i / (kind.Quills - 1f);
                // Runs from 1.05 to -1.2 radians, about 60 degrees up to 69 down.
                var angle = 1.05f - along * 2.25f;
                // The roots go back from the wrist over the elbow, reached at 0.5, to the
                // shoulder.
                var root = along < 0.5f ? Vector3.Lerp(wrist, elbow, along * 2) : Vector3.Lerp(elbow, shoulder, along * 2 - 1);
                // Falls from 0.95 of the kind's length at the first quill to 0.45 at the last.
                var length = kind.Length * (0.95f - MathF.Pow(along, 1.4f) * 0.5f) * (1 - row * 0.3f);
                var way = Maths.Unit(new Vector3(side * MathF.Cos(angle), MathF.Sin(angle), -0.16f - along * 0.12f));
                Quill(shape, kind, root + new Vector3(0, 0, row * 0.012f), way, side, length, kind.Wide * (1 - row * 0.15f), row);
            }
        }
    }

    /// <summary>A feather, leaf or blade: two halves that meet at a ridge, with both sides visible.</summary>
    static void Quill(Shape shape, Kind kind, Vector3 root, Vector3 way, int side, float length, float wide, int row)
    {
        var across = Maths.Unit(Vector3.Cross(way, Vector3.UnitZ)) * side;
        // The two factors of side cancel out, so this points forward, to positive z, on both
        // wings. The ridge is raised that way by 0.012 over the edges.
        var back = Vector3.Cross(across, way) * side;
        // The quill bends a little downwards towards its tip.
        Vector3 At(float t, float half) =>
            root
            + way * length * t
            - Vector3.UnitY * t * t * length * 0.1f
            + across * half * wide * Breadth(t)
            - back * (MathF.Abs(half) * 0.012f - 0.006f);
        // The breadth starts at a quarter, swells, and falls to 0 at the tip. A higher Point keeps
        // it wide for longer: at t 0.8 it is 0.53 for a Point of 0 and 0.82 for 1.
        float Breadth(float t) =>
            t > 0.99f
                ? 0
                : (0.25f + 0.75f * MathF.Sin(MathF.PI * MathF.Min(1, t / (0.6f + kind.Point * 0.5f)) * 0.5f))
                    * MathF.Sqrt(MathF.Max(0, 1 - MathF.Pow(t, 1.5f + kind.Point * 5)));
        ReadOnlySpan<float> steps = [0, 0.4f, 0.8f, 1];
        var hold = Humans.On(Humans.Chest);
        foreach (var face in (ReadOnlySpan<int>)[-1, 1])
        {
            // Each face has points of its own, because the normals are opposite.
            var first = shape.Count;
            foreach (var t in steps)
                for (var half = -1; half <= 1; half++)
                {
                    // The tip is a single point, so a face has 3 * 3 + 1 = 10 points, with the tip
                    // at index 9.
                    if (t == 1 && half != 0)
                        continue;
                    var paint = Color.Lerp(C(kind.Root), C(kind.Tip), MathF.Min(1, t * 1.15f + row * 0.12f));
                    shape.Glow = kind.Glow * t;
                    shape.Point(
                        At(t, half),
                        (back + across * half * 0.5f * side) * face * side,
                        Color.Lerp(paint, Color.Black, half == 0 ? 0.16f : 0),
                        hold
                    );
                }
            void Triangle(int a, int b, int c)
            {
                // Side mirrors the quill and so turns its triangles over; the normals above carry
                // the same factor, so both stay in agreement.
                if (face > 0)
                    shape.Triangle(first + a, first + b, first + c);
                else
                    shape.Triangle(first + a, first + c, first + b);
            }
            for (var i = 0; i < 2; i++)
            for (var half = 0; half < 2; half++)
            {
                var a = i * 3 + half;
                Triangle(a, a + 1, a + 3);
                Triangle(a + 1, a + 4, a + 3);
            }
            // The last row, 6 to 8, closes onto the tip.
            Triangle(6, 7, 9);
            Triangle(7, 8, 9);
        }
        // Point uses the Shape's Glow, which would otherwise stay on for whatever is added next.
        shape.Glow = 0;
    }
}
