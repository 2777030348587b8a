/*
 * Builds the wearable meshes of four armour ranks and puts them into the bundle ent_armour. Make
 * goes through the ranks and hands Humans.Part a painter for each piece: Helm, Plate, Gloves or
 * Boots. A painter first lets Humans paint that region of the body, then adds metal and trim to
 * the same Shape, with more ornament at the higher ranks. Bone and colour are state of that Shape,
 * so each must be set before the forms it is meant for.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>What heroes find and wear over their own clothes: studded leather, steel, a knight's plate, and what kings wore.</summary>
static class Armour
{
    /// <summary>
    /// The index is the rank, which also goes into the part's name. Ranks 0 and 1 are null, so the
    /// loop in Make must start at 2.
    /// </summary>
    static readonly Humans.Look[] Tiers =
    [
        null!, null!,
        new("e2b48e", "6a5238", "b08a4a", "4a3424", "8a7458", 1.04f, "armour"),
        new("e2b48e", "4a5260", "9aa4b0", "3c3430", "a8b0ba", 1.06f, "armour"),
        new("e2b48e", "2c4a7a", "d8b45a", "3a3340", "c8d4e4", 1.08f, "armour"),
        new("e2b48e", "4a2a66", "ffd27a", "2c2434", "f0dca0", 1.1f, "armour"),
    ];
    /// <summary>
    /// Indexed by head, so it needs an entry for each of the three heads that Make counts through.
    /// </summary>
    static readonly string[] Hair = ["3b2b24", "6a4a2a", "2a2630"];

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_armour");
        for (var tier = 2; tier < Tiers.Length; tier++)
        {
            // Copies for the lambdas: a for loop has one variable for all its rounds, so a lambda
            // that ran later would see a later tier or head.
            var (look, rank) = (Tiers[tier], tier);
            for (var head = 0; head < 3; head++)
            {
                var style = head;
                Humans.Part(bundle, $"armour_2_{tier}_{head}", s => Helm(s, look, rank, style), "ent_armour");
            }
            Humans.Part(bundle, $"armour_3_{tier}", s => Plate(s, look, rank), "ent_armour");
            Humans.Part(bundle, $"armour_4_{tier}", s => Gloves(s, look, rank), "ent_armour");
            Humans.Part(bundle, $"armour_5_{tier}", s => Boots(s, look, rank), "ent_armour");
        }
    }

    static Color Of(string color) => Humans.Hex(color);

    static void Helm(Shape s, Humans.Look look, int tier, int head)
    {
        Humans.PaintHead(s, look, Hair[head], 3);
        s.Bone = Humans.Head;
        s.With(Of(look.Metal)).Ball(0, 1.745f, -0.012f, 0.17f, 0.142f, 0.172f, 13, 9);
        s.With(Of(look.Trim)).Tube(new(0, 1.72f, -0.01f), new(0, 1.748f, -0.01f), [(0, 0.174f), (1, 0.173f)], 14, closed: false);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // Cheeks, then what tells the ranks apart.
            if (tier >= 3) s.With(Of(look.Metal)).Box(side * 0.135f, 1.63f, 0.03f, 0.03f, 0.17f, 0.16f, 0.9f);
            if (tier == 5) s.With(Of(look.Trim)).Tube(new(side * 0.15f, 1.76f, 0.02f), new(side * 0.29f, 1.96f, -0.06f), [(0, 0.034f), (0.5f, 0.03f), (1, 0.003f)], 6, flat: 0.5f);
        }
        if (tier >= 3) s.With(Of(look.Trim)).Box(0, 1.7f, 0.158f, 0.022f, 0.1f, 0.025f);
        // Ranks 4 and 5 are compared with ==, so rank 5 has horns and a jewel instead of this
        // plume, while cheeks and nose guard stay from rank 3 up.
        if (tier == 4) s.With(Of("b03a3a")).Tube(new(0, 1.87f, 0.05f), new(0, 1.8f, -0.28f), [(0, 0.02f), (0.3f, 0.06f), (0.8f, 0.045f), (1, 0.008f)], 7, flat: 0.5f);
        if (tier == 5) s.With(Of("8fd8ff")).Ball(0, 1.79f, 0.165f, 0.024f, 0.032f, 0.016f, 6, 4);
    }

    static void Plate(Shape s, Humans.Look look, int tier)
    {
        Humans.PaintBody(s, look);
        var b = look.Breadth;
        s.Bone = Humans.Chest;
        // Breadth widens the rings except the last, so the neck opening keeps its 0.115 for a
        // broad look too.
        s.With(Of(look.Metal)).Tube(new(0, 1.16f, 0.004f), new(0, 1.46f, 0), [(0, 0.165f * b), (0.45f, 0.205f * b), (0.8f, 0.17f * b), (1, 0.115f)], 13, flat: 0.77f);
        s.With(Of(look.Trim)).Tube(new(0, 1.155f, 0.004f), new(0, 1.185f, 0.004f), [(0, 0.17f * b), (1, 0.176f * b)], 13, flat: 0.78f, closed: false);
        // Six studs in two rows: i % 3 - 1 gives the columns -1, 0 and 1, the whole-number i / 3
        // the rows. Stud 5 sits at x 0.07, y 1.36.
        if (tier == 2) for (var i = 0; i < 6; i++) s.With(Of(look.Trim)).Ball((i % 3 - 1) * 0.07f, 1.27f + i / 3 * 0.09f, 0.152f, 0.013f, 0.013f, 0.01f, 6, 4);
        if (tier >= 4) s.With(Of(look.Trim)).Box(0, 1.33f, 0.158f, 0.05f, 0.13f, 0.02f, 0.3f).Box(0, 1.36f, 0.156f, 0.15f, 0.025f, 0.018f);
        s.Bone = Humans.Hips;
        for (var i = 0; i < 5; i++)
        {
            // Five plates fan across the front, from -1.24 to 1.24 radians.
            var angle = (i - 2) * 0.62f;
            var way = new Vector3(MathF.Sin(angle) * 0.17f * b, 0, MathF.Cos(angle) * 0.14f * b);
            // The vector way has no height, so scaling it by 1.25 only flares the lower edge
            // outwards, and the added vector alone sets its height of 0.72.
            s.With(Of(tier == 2 ? look.Leather : look.Metal)).Tube(way with { Y = 0.99f }, way * 1.25f + new Vector3(0, 0.72f, 0), [(0, 0.05f), (0.7f, 0.055f), (1, 0.02f)], 6, flat: 0.3f);
        }
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            s.Bone = side > 0 ? "Bip001 R UpperArm" : "Bip001 L UpperArm";
            // Shoulders grow with the rank, from a radius of 0.099 at 2 to 0.135 at 5.
            var size = 0.075f + tier * 0.012f;
            s.With(Of(look.Metal)).Ball(side * 0.225f * b, 1.445f, 0, size, size * 0.72f, size * 1.05f, 10, 7);
            if (tier >= 4) s.With(Of(look.Trim)).Tube(new(side * 0.225f * b, 1.47f, 0), new(side * 0.35f * b, 1.5f + tier * 0.012f, 0), [(0, 0.045f), (1, 0.003f)], 6);
            s.With(Of(look.Trim)).Ball(side * 0.235f * b, 1.4f, 0, size * 0.95f, 0.02f, size, 10, 5);
        }
        if (tier != 5) return;
        s.Bone = Humans.Chest;
        // The cape's hem follows the last 0.04 of the cloth's height. The cloth's radius is about
        // 0.265 there, so the hem's 0.268 and its greater flat keep it outside.
        s.With(Of(look.Cloth)).Tube(new(0, 1.45f, -0.11f), new(0, 0.5f, -0.3f), [(0, 0.15f), (0.4f, 0.2f), (1, 0.27f)], 9, flat: 0.13f).With(Of(look.Trim)).Tube(new(0, 0.54f, -0.292f), new(0, 0.5f, -0.3f), [(0, 0.268f), (1, 0.274f)], 9, flat: 0.15f);
    }

    static void Gloves(Shape s, Humans.Look look, int tier)
    {
        Humans.PaintHands(s, look);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            s.Bone = side > 0 ? "Bip001 R Forearm" : "Bip001 L Forearm";
            // Only the ring near the elbow grows with the rank, 0.07 at 2 and 0.076 at 5; the
            // wrist keeps its size.
            s.With(Of(look.Metal)).Tube(new(side * 0.262f, 1.1f, 0.003f), new(side * 0.278f, 0.94f, 0.01f), [(0, 0.066f + tier * 0.002f), (0.3f, 0.06f), (1, 0.049f)], 9);
            if (tier >= 4) s.With(Of(look.Trim)).Tube(new(side * 0.285f, 1.07f, 0), new(side * 0.37f, 1.13f, -0.03f), [(0, 0.025f), (1, 0.002f)], 5);
        }
    }

    static void Boots(Shape s, Humans.Look look, int tier)
    {
        Humans.PaintFeet(s, look);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            s.Bone = side > 0 ? "Bip001 R Calf" : "Bip001 L Calf";
            s.With(Of(look.Metal)).Tube(new(side * 0.106f, 0.47f, 0.01f), new(side * 0.11f, 0.14f, 0), [(0, 0.079f), (0.4f, 0.074f), (1, 0.058f)], 9);
            if (tier >= 3) s.With(Of(look.Trim)).Ball(side * 0.105f, 0.5f, 0.05f, 0.05f, 0.055f, 0.04f, 8, 5);
        }
    }
}
