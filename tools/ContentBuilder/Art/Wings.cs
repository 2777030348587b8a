/*
 * Builds the wings as parts fixed to the chest bone, one pair for each entry in Kinds. Make moves
 * the shape to the height of the back and passes it to Paint, which draws an arm and a fan of flat
 * feathers on both sides. The parts are collected first and written by Save, which must come last.
 */
using System.Numerics;

namespace Vandor.ContentBuilder;

/// <summary>Wings hang on the back, between the shoulders: leaves, embers, feathers and blades.</summary>
static class Wings
{
    sealed record Kind(string Root, string Tip, int Feathers, float Length, float Breadth, float Lift);

    static readonly Kind[] Kinds =
    [
        new("4f7a3a", "a8d070", 5, 0.62f, 4.5f, 0.1f),
        new("7a2a1a", "ffa04a", 6, 0.78f, 3f, 0.2f),
        new("d8dcec", "ffffff", 8, 1.05f, 3.6f, 0.3f),
        new("4a4e5c", "c8d0e8", 7, 1.0f, 2.2f, 0.25f),
    ];

    public static void Make(Build build)
    {
        var parts = new Humans.Parts(build.Bundle("ent_wing"), "ent_wing");
        for (var kind = 0; kind < Kinds.Length; kind++)
        {
            var wing = Kinds[kind];
            // The names count from 1 in the order of Kinds, so an entry put in the middle renames
            // those after it.
            parts.Add($"wing_{kind + 1}", shape => Paint(shape.Move(0, 1.26f, 0), wing));
        }
        parts.Save();
    }

    static void Paint(Shape shape, Kind kind)
    {
        shape.Bone = Humans.Chest;
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            var shoulder = new Vector3(side * 0.05f, 0.06f, -0.15f);
            var bend = shoulder + new Vector3(side * 0.3f, 0.16f + kind.Lift, -0.1f) * kind.Length;
            shape.With(Humans.Hex(kind.Root)).Tube(shoulder, bend, [(0, 0.03f), (1, 0.02f)], 6);
            for (var i = 0; i < kind.Feathers; i++)
            {
                // The first feather points up and out, the last one down along the back.
                var along = i / (kind.Feathers - 1f);
                // Fans the feathers from 0.95 to -1.15 radians, about 54 degrees up to 66 down. At
                // least two feathers are needed, since a single one would divide 0 by 0 above.
                var angle = 0.95f - along * 2.1f;
                var root = Vector3.Lerp(bend, shoulder, along * 0.85f);
                // Feathers shorten to 55 percent towards the back: a length of 1.05 ends at about
                // 0.58.
                var length = kind.Length * (1 - along * 0.45f);
                var tip = root + new Vector3(side * MathF.Cos(angle), MathF.Sin(angle), -0.12f - along * 0.1f) * length;
                var color = Engine.Color.Lerp(Humans.Hex(kind.Root), Humans.Hex(kind.Tip), 0.35f + (1 - along) * 0.65f);
                shape.With(color).Tube(root, tip, [(0, 0.008f), (0.35f, 0.02f), (0.75f, 0.017f), (1, 0.002f)], 6, flat: kind.Breadth);
            }
        }
    }
}
