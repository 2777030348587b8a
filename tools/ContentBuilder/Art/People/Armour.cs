/*
 * Makes the meshes of wearable armour, named armour_{slot}_{tier}, where slot 2 is the helmet, 3
 * the body, 4 the gloves and 5 the boots. Make registers one painter per part and calls Save once
 * all are added. A painter blends simple solids into a Flesh, has Humans.Skinned turn it into a
 * coloured skin, and puts that on the Shape with weights from Humans.Carry. Hard details follow,
 * bound to the one bone that s.Bone names at that moment. The tier number alone decides which
 * details appear, and the look gives the colours.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>The armour that heroes find, by tier: leather, studded iron, steel, a knight's plate and royal armour.</summary>
static class Armour
{
    /// <summary>
    /// The index is the tier, so the null at 0 only fills the place and loops must start at 1. A
    /// further row would become tier 6 by itself, but would miss the details that test for tier ==
    /// 5.
    /// </summary>
    static readonly Humans.Look[] Tiers =
    [
        null!,
        new("8a6238", "b08a52", "5a3c26", "7a5632", 1.04f, "armour"),
        new("4e5648", "b09a68", "5a3c26", "7e858c", 1.04f, "armour"),
        new("5a3434", "8a6a44", "3c3430", "98a2ae", 1.05f, "armour"),
        new("2c4a86", "e0b850", "2e3040", "a4b8d4", 1.06f, "armour"),
        new("54246a", "fff0c0", "2c2034", "e0a83c", 1.08f, "armour"),
    ];

    public static void Make(Build build)
    {
        var parts = new Humans.Parts(build.Bundle("ent_armour"), "ent_armour");
        for (var tier = 1; tier < Tiers.Length; tier++)
        {
            // Copies for the lambdas: a for variable is shared by all closures, so a painter that
            // runs after the loop would read tier as 6, past the end of Tiers.
            var (look, rank) = (Tiers[tier], tier);
            Humans.OnEveryFace(
                parts,
                $"armour_2_{tier}",
                (s, face) => Humans.PaintHead(s, look, face, (shape, skull) => Helm(shape, skull, look, rank))
            );
            // Armour of the first tier looks like the clothes that a hero starts with.
            if (tier == 1)
                continue;
            parts.Add($"armour_3_{tier}", s => Plate(s, look, rank));
            parts.Add($"armour_4_{tier}", s => Gloves(s, look, rank));
            parts.Add($"armour_5_{tier}", s => Boots(s, look, rank));
        }
        parts.Save();
    }

    /// <summary>
    /// The two sides of the body, used as a factor on X: 1 is the side of the "R" bones, -1 that of
    /// the "L" bones. It is a property because a span can't be a static field.
    /// </summary>
    static ReadOnlySpan<int> Both => [-1, 1];

    /// <summary>
    /// Draws the helmet on s and returns its Flesh to Humans.PaintHead, which calls this through
    /// the lambda in Make. Tiers add to each other: cheek guards and nose guard from 3, a crest
    /// from 4; the plume belongs to 4 only, horns and gem to 5 only.
    /// </summary>
    static Flesh Helm(Shape s, Flesh skull, Humans.Look look, int tier)
    {
        var (metal, trim, steel) = (C(look.Metal), C(look.Trim), tier > 2);
        var f = new Flesh
        {
            Limb = Humans.HeadLimb,
            Paint = metal,
            Melt = 0.02f,
        };
        f.Ball(0, 1.72f, -0.016f, 0.1f, 0.104f, 0.115f);
        // All helmets have a neck guard; from the third tier on they have cheek guards, too.
        if (tier > 2)
            foreach (var x in Both)
                f.Soft(0.015f).Bone(new(x * 0.078f, 1.69f, 0.01f), new(x * 0.068f, 1.6f, 0.045f), 0.022f, 0.013f, 0.55f, new(x, 0, -0.3f));
        f.Soft(0.015f).Bone(new(0, 1.7f, -0.06f), new(0, 1.6f, -0.075f), 0.084f, 0.078f);
        // The face opening is carved after the guards are in place, so that it goes through them
        // as well. The cut then trims the lower rim along a plane that rises to the front: for
        // tier 2 it lies at 1.655 where z is -0.075 and at 1.69 where z is 0.1.
        f.Soft(0.008f)
            .Carve(0, 1.65f, 0.1f, tier > 3 ? 0.062f : 0.068f, 0.085f, 0.09f)
            .Soft(0.004f)
            .Cut(new(0, tier == 2 ? 1.67f : 1.61f, 0), new(0, -1, 0.2f));
        if (tier > 3)
            f.Soft(0.008f)
                .Strand(
                    [new(0, 1.73f, 0.1f), new(0, 1.81f, 0.065f), new(0, 1.835f, -0.016f), new(0, 1.78f, -0.11f), new(0, 1.68f, -0.145f)],
                    0.013f,
                    0.011f
                );
        if (tier == 5)
            foreach (var x in Both)
                f.Soft(0.008f)
                    .Strand(
                        [
                            new(x * 0.095f, 1.72f, 0.01f),
                            new(x * 0.15f, 1.76f, -0.02f),
                            new(x * 0.165f, 1.85f, -0.05f),
                            new(x * 0.135f, 1.93f, -0.07f),
                        ],
                        0.026f,
                        0.013f,
                        0.6f,
                        new(x, 0, 0.3f)
                    );
        // Height above a brow line that climbs slightly to the front, from 1.733 at z = -0.02 to
        // 1.745 at z = 0.1. A region covers the points where its function is positive and later
        // ones paint over earlier ones, so the last metal region leaves trim only between -0.014
        // and 0.014.
        float Brow(Vector3 p) => p.Y - 1.733f - (p.Z + 0.02f) * 0.1f;
        Humans
            .Skinned(f, 0.0075f, tier == 5 ? 360 : 270)
            .Region(metal, p => -0.014f - Brow(p), steel)
            .Region(trim, p => Brow(p) + 0.014f, tier > 3)
            .Region(metal, p => Brow(p) - 0.014f, steel)
            .Onto(s, Humans.Carry);
        s.Bone = Humans.Head;
        if (tier > 2)
            s.With(trim).Box(0, 1.717f, 0.106f, 0.013f, 0.036f, 0.01f, 1.4f);
        if (tier == 4)
            s.With(C("b8342e"))
                .Tube(new(0, 1.85f, 0.06f), new(0, 1.84f, -0.1f), [(0, 0.01f), (0.4f, 0.04f), (1, 0.045f)], 7, flat: 0.4f)
                .Tube(new(0, 1.84f, -0.1f), new(0, 1.66f, -0.24f), [(0, 0.045f), (0.5f, 0.045f), (1, 0.006f)], 7, flat: 0.4f);
        if (tier == 5)
            s.With(C("8fe0ff")).Ball(0, 1.765f, 0.104f, 0.015f, 0.022f, 0.012f, 7, 5);
        // This large ball, from y 1.725 to 2.075, joins the Flesh only after the skin is on s, so
        // the caller gets a bigger volume than the helmet that is seen.
        return f.Soft(0).Ball(0, 1.9f, 0, 0.3f, 0.175f, 0.3f);
    }

    static void Plate(Shape s, Humans.Look look, int tier)
    {
        var (b, cloth, trim, leather, metal, steel) = (look.Breadth, C(look.Cloth), C(look.Trim), C(look.Leather), C(look.Metal), tier > 2);
        var (trunk, legs, skirt, plate) = (
            Humans.Trunk(b, false, cloth, ease: 0.007f, low: 1),
            Humans.Legs(b, leather),
            Humans.Gown(b, cloth, 0.74f, 0.2f, 7),
            Humans.Sleeveless(b, 0.015f)
        );
        // Positive only inside both the sleeveless cut and the area above the lower edge, as the
        // minimum of the two. The edge dips in front and rises to the sides: 1.1175 at x = 0, z =
        // 0.15, but 1.2075 at x = 0.15, z = 0.
        float Breast(Vector3 p) => MathF.Min(plate(p), p.Y - 1.17f + MathF.Max(0, p.Z) * 0.35f - MathF.Abs(p.X) * 0.25f);
        Humans
            .Skinned(trunk, 0.0125f, 380, shade: skirt)
            .Region(trim, p => Breast(p) + 0.011f, steel)
            .Region(metal, Breast, steel)
            .Onto(s, Humans.Carry);
        // Skirt faces deeper than 0.003 inside the trunk are left out, as are leg faces deeper
        // than 0.012 inside the skirt. The margins let the layers overlap a little, so no gap
        // opens where they meet.
        Humans
            .Skinned(skirt, 0.014f, 180, shade: trunk, hidden: p => trunk.Distance(p) < -0.003f)
            .Region(trim, p => 0.765f - p.Y)
            .Onto(s, Humans.Carry);
        Humans.Skinned(legs, 0.013f, 170, shade: skirt, hidden: p => skirt.Distance(p) < -0.012f).Onto(s, Humans.Carry);
        Humans.Belt(s, new Flesh().And(skirt).And(trunk), 1.035f, 0.05f, leather, trim);
        if (tier > 2)
            foreach (var y in (ReadOnlySpan<float>)[1.085f, 1.125f])
                Tailor.Band(s, trunk, new(0, y, 0), Vector3.UnitY, 0.044f, 0.006f, metal, 11);
        // Hip plates, each on a strap of its own.
        for (var i = 0; i < 6; i++)
        {
            // The half step puts the plates at 30, 90, 150 degrees and so on, which leaves the
            // front, at angle 0, between two plates.
            var angle = (i + 0.5f) * MathF.Tau / 6;
            Tailor.Sheet(
                s,
                (u, v) =>
                {
                    // Angles count from +Z. At u = 1 a plate reaches 0.42 radians from its middle
                    // at the top (v = 0) but 0.315 at the bottom, and the u * u term lifts the
                    // lower corners by 0.05, which rounds the edge.
                    var (sine, cosine) = MathF.SinCos(angle + u * 0.42f * (1 - v * 0.25f));
                    return new(
                        sine * (0.182f * b + v * 0.062f),
                        1.015f - v * (0.2f + tier * 0.014f) + u * u * v * 0.05f,
                        cosine * (0.148f * b + v * 0.068f)
                    );
                },
                2,
                1,
                tier == 2 ? leather : metal,
                trim,
                0.14f,
                leather,
                Humans.By(Humans.SkirtLimb),
                steel: steel,
                lined: false
            );
        }
        foreach (var x in Both)
        {
            Humans.Pauldron(s, x, b, 0.088f + tier * 0.009f, Math.Min(4, tier), metal, trim, steel);
            s.Bone = x > 0 ? "Bip001 R UpperArm" : "Bip001 L UpperArm";
            if (tier == 5)
                for (var i = 0; i < 3; i++)
                    s.With(trim)
                        .Tube(
                            new(x * (0.225f + i * 0.026f), 1.505f - i * 0.026f, -0.01f),
                            new(x * (0.27f + i * 0.055f), 1.63f - i * 0.05f, -0.04f),
                            [(0, 0.018f), (0.4f, 0.014f), (1, 0.001f)],
                            5,
                            closed: false
                        );
        }
        // The loop above leaves the right upper arm as the bone; without this line the chest
        // details would swing with that arm.
        s.Bone = Humans.Chest;
        // Finds the front of the chest by walking back from z = 0.2 by 0.8 of the remaining
        // distance. On a flat surface a gap of 0.05 shrinks to 0.01, 0.002 and 0.0004, which ends
        // the loop. It has no other limit, so the trunk must lie on this line whatever the
        // breadth.
        var front = 0.2f;
        while (trunk.Distance(new(0, 1.34f, front)) is var far && far > 0.001f)
            front -= far * 0.8f;
        // Two rows of three: i % 3 - 1 gives the column and the whole-number i / 3 the row. The
        // squared column sets the outer studs back by 0.006 to follow the chest, so i = 5 lands at
        // x 0.065, y 1.35, z front - 0.002.
        if (tier == 2)
            for (var i = 0; i < 6; i++)
                s.With(trim)
                    .Ball(
                        (i % 3 - 1) * 0.065f,
                        1.27f + i / 3 * 0.08f,
                        front + 0.004f - (i % 3 - 1) * (i % 3 - 1) * 0.006f,
                        0.01f,
                        0.01f,
                        0.008f,
                        6,
                        3
                    );
        if (tier == 3)
            s.With(trim).Box(0, 1.32f, front + 0.002f, 0.018f, 0.2f, 0.014f, 0.8f);
        if (tier > 3)
        {
            s.With(trim)
                .Tube(
                    new(0, 1.25f, front - 0.006f),
                    new(0, 1.43f, front - 0.018f),
                    [(0, 0.004f), (0.45f, 0.034f), (0.6f, 0.03f), (1, 0.004f)],
                    6,
                    flat: 0.5f
                );
            s.With(C(tier == 5 ? "8fe0ff" : "5a9aff")).Ball(0, 1.34f, front + 0.01f, 0.018f, 0.026f, 0.012f, 7, 5);
            Humans.Cape(
                s,
                b,
                tier == 5 ? 1.12f : 0.8f,
                tier == 5 ? 0.3f : 0.24f,
                cloth,
                trim,
                Color.Lerp(cloth, Color.Black, 0.5f),
                0.075f
            );
        }
    }

    static void Gloves(Shape s, Humans.Look look, int tier)
    {
        var (leather, metal, trim) = (C(look.Leather), C(look.Metal), C(look.Trim));
        var (hands, cuff) = (new Flesh { Melt = 0.01f }, new Flesh { Paint = metal, Limb = Humans.ArmLimb });
        foreach (var x in Both)
        {
            Humans.HandInto(hands, x, true, leather, 1.04f);
            // Soft stays in force until it is set again, so each side starts by setting it back
            // from 0.003. The slanted plane for x = 1 passes the other cuff at about y 1.246,
            // above its top, and so trims only its own side.
            cuff.Soft(0.012f)
                .Bone(new(x * 0.261f, 1.1f, 0.003f), new(x * 0.269f, 1, 0.007f), 0.061f + tier * 0.0015f, 0.047f)
                .Bone(new(x * 0.269f, 1, 0.007f), new(x * 0.274f, 0.93f, 0.01f), 0.046f, 0.042f)
                .Soft(0.003f)
                .Cut(new(x * 0.26f, 1.09f, 0), new(x * 0.3f, 1, 0))
                .Cut(new(x * 0.273f, 0.915f, 0), new(0, -1, 0));
        }
        // The cuff ends at 0.915, but the hand is hidden only above 0.95, so that a look into the
        // open end still meets a wrist.
        Humans.Skinned(hands, 0.006f, 350, smooth: 0.002f, hidden: p => p.Y > 0.95f && cuff.Distance(p) < -0.003f).Onto(s, Humans.Carry);
        Humans
            .Skinned(cuff, 0.0085f, 130)
            .Region(metal, p => 1.068f - p.Y, tier > 2)
            .Region(trim, p => p.Y - 1.068f, tier > 3)
            .Onto(s, Humans.Carry);
        foreach (var x in Both)
        {
            s.Bone = x > 0 ? "Bip001 R Forearm" : "Bip001 L Forearm";
            if (tier > 3)
                s.With(trim)
                    .Tube(
                        new(x * 0.31f, 1.06f, 0),
                        new(x * 0.365f, 1.14f, -0.025f),
                        [(0, 0.02f), (1, 0.001f)],
                        5,
                        closed: false,
                        flat: 0.5f
                    );
        }
    }

    static void Boots(Shape s, Humans.Look look, int tier)
    {
        var (leather, metal, trim) = (C(look.Leather), C(look.Metal), C(look.Trim));
        var boot = Humans.Boot(look.Breadth, leather, 0.47f);
        foreach (var x in Both)
            boot.Soft(0.012f).Ball(x * 0.105f, 0.475f, 0.035f, 0.05f, 0.058f, 0.042f);
        // For tier 2 the metal covers only the shin, where z is above -0.01. From tier 3 on the 1
        // is larger than any height on the boot less 0.14, so the metal goes all round.
        float Greave(Vector3 p) => MathF.Min(p.Y - 0.14f, tier == 2 ? p.Z + 0.01f : 1);
        Humans
            .Skinned(boot, 0.009f, 330)
            .Region(C("1c1614"), p => 0.016f - p.Y)
            .Region(metal, Greave, tier > 2)
            .Region(trim, p => p.Y - 0.425f, tier > 3)
            .Onto(s, Humans.Carry);
    }
}
