/*
 * Builds the visible person from a colour scheme (Look) and a Face, as meshes added to a Shape.
 * PaintBody, PaintHands and PaintFeet are separate entry points that don't call one another;
 * PaintBody picks one outfit method by the look's style. An outfit first describes each garment as
 * a Flesh, then meshes it through Skinned or Wear, passing neighbouring garments for shading and
 * to hide covered parts. Belts and straps are fitted to the same Flesh, so that must have its
 * final form first. Here x below 0 is the left side and positive z is the front.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Heroes: their faces, and the clothes that each class starts with.</summary>
static partial class Humans
{
    /// <summary>
    /// Index 0 is null, so the first look is at 1 and a loop must skip the empty entry; Faces has
    /// no such empty row. The style strings are compared literally in PaintBody and PaintHands: a
    /// changed spelling raises no error, it just lands in their default cases.
    /// </summary>
    public static readonly Look[] Classes =
    [
        null!,
        new("8a2230", "d0a044", "3a2a30", "aeb6c2", 1, "slayer"),
        new("31529e", "e6c060", "4b3a55", "c3cbe0", 0.95f, "wizard"),
        new("7a5638", "b5452f", "5a3c28", "8f959c", 1.2f, "berserker"),
        new("44733f", "caa35c", "6a4a2e", "a7b0a4", 0.98f, "ranger"),
    ];

    /// <summary>Faces by class and head. Helmets only know the head's number, so a head has the same skin and sex in all classes.</summary>
    public static readonly Face[][] Faces =
    [
        [
            new("e4a176", "2b2228", "5a7a8c", "swept", "stubble"),
            new("f2b78f", "a83a26", "4a8a5a", "tail", Woman: true),
            new("9c6642", "d8d4cc", "b07a30", "crest", "short"),
        ],
        [
            new("e4a176", "6a4526", "4a6aa0", "long"),
            new("f2b78f", "e6c270", "5a6ac8", "long", Woman: true),
            new("9c6642", "e8e4dc", "4a8a9a", "crown", "long", Age: 1),
        ],
        [
            new("e4a176", "a04a20", "4a7a6a", "wild", "full"),
            new("f2b78f", "d89a4a", "4a7aa0", "braid", Woman: true, Paint: "9a2a24"),
            new("9c6642", "1e1a1c", "7a5a30", "crest", "long", Paint: "e8e0d0"),
        ],
        [
            new("e4a176", "7a5230", "5a8a4a", "cropped", "short"),
            new("f2b78f", "5a2f1c", "6a8a3a", "braid", Woman: true),
            new("9c6642", "1e1a1c", "6a4a2a", "swept", "moustache"),
        ],
    ];

    /// <summary>The parsed colours of a <see cref="Look"/>.</summary>
    readonly record struct Dyes(Color Cloth, Color Trim, Color Leather, Color Metal, Color Dark);

    static Dyes Dye(Look look) =>
        new(C(look.Cloth), C(look.Trim), C(look.Leather), C(look.Metal), Color.Lerp(C(look.Leather), Color.Black, 0.35f));

    /// <summary>Meshes a person's body or garment. Its normals come from the round shape, so that it looks round with few
    /// triangles.</summary>
    public static Skin Skinned(
        Flesh flesh,
        float cell,
        int triangles,
        Flesh? shade = null,
        Func<Vector3, bool>? hidden = null,
        Func<Vector3, float>? care = null,
        float depth = 0.62f,
        float smooth = 0.004f,
        bool mirrored = true
    ) =>
        new(flesh)
        {
            Cell = cell,
            Triangles = triangles,
            Shade = shade,
            Hidden = hidden,
            Care = care,
            Depth = depth,
            Smooth = smooth,
            Mirrored = mirrored,
            Crease = 0.15f,
        };

    /// <summary>
    /// Shortcut for a garment in its own paint: it meshes and adds it in one go. A garment that
    /// needs colour regions or other smoothing has to call Skinned itself, because regions must be
    /// set before Onto.
    /// </summary>
    static void Wear(Shape s, Flesh flesh, int triangles, Flesh? shade = null, Func<Vector3, bool>? hidden = null, float cell = 0.013f) =>
        Skinned(flesh, cell, triangles, shade, hidden).Onto(s, Carry);

    /// <summary>
    /// The berserker gets the whole face, not just the sex, because his trunk is painted in the
    /// skin colour.
    /// </summary>
    public static void PaintBody(Shape s, Look look, Face face)
    {
        var dyes = Dye(look);
        switch (look.Style)
        {
            case "slayer":
                Slayer(s, dyes, look.Breadth, face.Woman);
                break;
            case "wizard":
                Wizard(s, dyes, look.Breadth, face.Woman);
                break;
            case "berserker":
                Berserker(s, dyes, look.Breadth, face);
                break;
            case "ranger":
                Ranger(s, dyes, look.Breadth, face.Woman);
                break;
            // Every style without a case above, such as "trader" or "smith", is dressed here
            // without an error.
            default:
                Townsman(s, dyes, look, face);
                break;
        }
    }

    static void Slayer(Shape s, Dyes dyes, float b, bool woman)
    {
        var (legs, trunk, vest, red) = (
            Legs(b, dyes.Dark),
            Trunk(b, woman, dyes.Cloth, ease: 0.004f, low: 1),
            Sleeveless(b),
            Color.Lerp(dyes.Cloth, C("ff4a3a"), 0.3f)
        );
        // The trim region is the vest grown by 0.009 and must come first: the leather then covers
        // all of it but a thin rim, which reads as an edging.
        Skinned(trunk, 0.0125f, 440, shade: legs).Region(dyes.Trim, p => vest(p) + 0.009f).Region(dyes.Leather, vest).Onto(s, Carry);
        // A negative distance is inside the trunk. Legs more than 4 mm deep are left out, and the
        // margin keeps a small overlap so that no gap opens at the seam.
        Wear(s, legs, 200, trunk, p => trunk.Distance(p) < -0.004f);
        // Coat tails, open in front.
        Tailor.Sheet(
            s,
            (u, v) =>
            {
                // With -cosine for z, u = 0 is the middle of the back. At u = 1 or -1 the angle is
                // 2.45 rad, about 140 degrees to either side, which leaves some 80 degrees open in
                // front.
                var (sine, cosine) = MathF.SinCos(u * 2.45f);
                // The radius flares from 0.155 at the waist to about 0.225 at the hem. The waves
                // are multiplied by v, so the cloth is smooth under the belt and folds only
                // further down.
                var out_ = 0.155f + v * 0.07f + MathF.Cos(u * 14) * 0.012f * v;
                // The tails are longest behind: at u = 0 they drop 0.46, to y = 0.585, and at the
                // front edges only about 0.32.
                return new(sine * out_, 1.045f - v * (0.36f + 0.1f * MathF.Cos(u * 2)), -0.004f - cosine * (out_ * 0.8f + v * 0.02f));
            },
            16,
            3,
            dyes.Cloth,
            dyes.Trim,
            0.08f,
            dyes.Dark,
            By(SkirtLimb)
        );
        Belt(s, trunk, 1.035f, 0.042f, dyes.Dark, dyes.Trim, 0.01f);
        // The vector is the normal of the strap's plane. It leans towards +x, so the strap climbs
        // to the left shoulder, where the pauldron sits.
        Tailor.Band(s, trunk, new(0, 1.24f, 0), new(1.4f, 1, 0.1f), 0.032f, 0.007f, dyes.Dark, 16, 0.15f);
        Pauldron(s, -1, b, 0.1f, 3, dyes.Metal, dyes.Trim);
        Wear(s, Cowl(red, 0.07f, 0.024f), 220, cell: 0.009f);
        // The ends of the scarf fly behind the hero: players know this class by its back.
        foreach (var x in Both)
            Tailor.Sheet(
                s,
                (u, v) =>
                    new(
                        x * (0.03f + v * 0.08f) + u * (0.03f + 0.026f * v),
                        1.475f - v * (0.66f - x * 0.07f),
                        -0.13f - MathF.Sin(v * 5 + x) * 0.02f - v * 0.13f
                    ),
                2,
                6,
                red,
                dyes.Trim,
                0.05f,
                dyes.Cloth,
                By(CapeLimb)
            );
    }

    /// <summary>A robe with wide sleeves and a front panel in another colour.</summary>
    static Flesh Robed(Shape s, Dyes dyes, float b, bool woman, Color panel, float hem = 0.13f, float wide = 0.27f)
    {
        var (gown, coat) = (Gown(b, dyes.Cloth, hem, wide, 11), Trunk(b, woman, dyes.Cloth, ease: 0.005f, low: 1));
        // The limb set here holds for all that is added afterwards, so the sleeves below follow
        // the arms. The wide softness melts them into the coat; the small one keeps the cut at the
        // cuff crisp.
        coat.On(ArmLimb);
        foreach (var x in Both)
            coat.Soft(0.03f)
                .Bone(new(x * 0.25f, 1.13f, 0), new(x * 0.277f, 0.965f, -0.012f), 0.062f, 0.086f)
                .Soft(0.004f)
                .Cut(new(x * 0.27f, 0.955f, 0), new(0, -1, 0.25f));
        // The panel lies only in front (z above 0) and widens downwards: its half width is 0.03 at
        // y = 1 and 0.054 at y = 0.2. The trim comes after it, so the 0.055 high border at the hem
        // also crosses the panel.
        Skinned(gown, 0.0155f, 380, shade: coat, hidden: p => coat.Distance(p) < -0.004f)
            .Region(panel, p => MathF.Min(p.Z, 0.03f + (1 - p.Y) * 0.03f - MathF.Abs(p.X)))
            .Region(dyes.Trim, p => hem + 0.055f - p.Y)
            .Onto(s, Carry);
        // The -1 keeps the trim off the middle of the body at any height, so only the sleeves get
        // it. At z = 0 it runs from the cut at 0.955 up to 0.99, a cuff of about 35 mm.
        Skinned(coat, 0.0125f, 420, shade: gown)
            .Region(dyes.Trim, p => MathF.Abs(p.X) > 0.168f ? 0.99f - p.Y - p.Z * 0.25f : -1)
            .Onto(s, Carry);
        // Both parts are already drawn; the union is only for measuring, so that a belt can lie on
        // whichever of the two is further out.
        return new Flesh().And(gown).And(coat);
    }

    static void Wizard(Shape s, Dyes dyes, float b, bool woman)
    {
        var coat = Robed(s, dyes, b, woman, Color.Lerp(dyes.Trim, Color.White, 0.5f));
        Mantle(s, b, 0.19f, Color.Lerp(dyes.Cloth, C("1a1440"), 0.45f), dyes.Trim, 0.12f);
        Belt(s, coat, 1.035f, 0.05f, dyes.Leather, dyes.Trim);
        Pouch(s, 0.13f, 0.95f, 0.11f, 0.04f, dyes.Leather, dyes.Trim);
    }

    static void Berserker(Shape s, Dyes dyes, float b, Face face)
    {
        var (legs, trunk) = (Legs(b, dyes.Dark, 0.01f), Trunk(b, face.Woman, C(face.Skin)));
        // Changes the trunk in place, so it must run before the trunk is meshed or a strap is
        // fitted to it. Women get a fixed 0.82 instead of the look's breadth.
        Muscles(trunk, face.Woman ? 0.82f : b);
        // The skin ends at 0.98 and the legs below start at 0.95. The 3 cm where both exist lie
        // behind the strips of hide, which hang from 1.02.
        var bare = Skinned(trunk, 0.0125f, 560, shade: legs, hidden: p => p.Y < 0.98f);
        // A chest band between y = 1.235 and 1.385. The limit on x keeps the same heights on the
        // arms bare.
        if (face.Woman)
            bare.Region(dyes.Leather, p => MathF.Abs(p.X) < 0.19f ? MathF.Min(p.Y - 1.235f, 1.385f - p.Y) : -1);
        bare.Onto(s, Carry);
        Wear(s, legs, 180, trunk, p => p.Y > 0.95f);
        foreach (var x in Both)
            Tailor.Band(s, trunk, new(0, 1.25f, 0), new(x * 1.4f, 1, 0), 0.036f, 0.008f, dyes.Leather, 16, 0.15f * b);
        // Must be set before the buckle is added, so that it moves stiffly with the chest. Its
        // depth grows with the breadth, like the trunk's: 0.125 becomes 0.15 at a breadth of 1.2.
        s.Bone = Chest;
        s.With(dyes.Metal)
            .Ball(0, 1.245f, 0.125f * b, 0.032f, 0.032f, 0.014f, 8, 4)
            .With(dyes.Trim)
            .Ball(0, 1.245f, 0.135f * b, 0.016f, 0.016f, 0.01f, 6, 4);
        Belt(s, trunk, 1.03f, 0.075f, dyes.Leather, dyes.Metal, 0.016f);
        // Strips of hide that hang separately.
        for (var i = 0; i < 9; i++)
        {
            var (angle, hide) = (i * MathF.Tau / 9, i % 2 == 0 ? dyes.Cloth : Color.Lerp(dyes.Cloth, dyes.Leather, 0.6f));
            Tailor.Sheet(
                s,
                (u, v) =>
                {
                    // Nine strips stand 40 degrees apart. A half width of 0.38 rad, about 22
                    // degrees, makes neighbours overlap at the belt; at the hem it is 0.35 rad,
                    // about 20, so they just meet.
                    var (sine, cosine) = MathF.SinCos(angle + u * (0.38f - 0.03f * v));
                    // i * 5 % 3 gives 0, 2, 1 and repeats, so the lengths run 0.34, 0.40, 0.37 and
                    // the hem looks ragged. The u * u term lifts the lower corners by up to 3 cm.
                    return new(
                        sine * (0.172f * b + v * 0.045f),
                        1.02f - v * (0.34f + i * 5 % 3 * 0.03f) + u * u * v * 0.03f,
                        cosine * (0.128f * b + v * 0.05f)
                    );
                },
                2,
                2,
                hide,
                dyes.Trim,
                0.1f,
                dyes.Dark,
                By(SkirtLimb)
            );
        }
        var fur = new Flesh { Paint = C("8d7c6a"), Melt = 0.008f };
        foreach (var x in Both)
        {
            fur.On(TrunkLimb)
                .Strand(
                    [
                        new(x * 0.02f, 1.465f, 0.1f),
                        new(x * 0.11f, 1.475f, 0.06f),
                        new(x * 0.13f, 1.505f, -0.04f),
                        new(x * 0.02f, 1.495f, -0.13f),
                    ],
                    0.038f,
                    0.047f
                );
            fur.On(ArmLimb).Ball(x * 0.205f, 1.455f, -0.01f, 0.09f, 0.05f, 0.105f, 0, 0, x * -18);
            // The arm limb set just above still holds, so these tufts move with the shoulder. The
            // tufts at the nape then switch back to the trunk.
            Fur(
                fur,
                [
                    new(x * 0.13f, 1.465f, 0.1f),
                    new(x * 0.24f, 1.455f, 0.06f),
                    new(x * 0.275f, 1.45f, -0.01f),
                    new(x * 0.23f, 1.45f, -0.08f),
                    new(x * 0.1f, 1.46f, -0.14f),
                ],
                0.1f,
                0.036f,
                8,
                new(x * 0.13f, 1.49f, -0.01f)
            );
            Fur(fur.On(TrunkLimb), [new(x * 0.1f, 1.48f, -0.13f), new(x * 0.01f, 1.47f, -0.15f)], 0.12f, 0.04f, 2, new(0, 1.54f, 0));
        }
        // Fur gets lighter outwards and downwards. At x = 0.3 and y = 1.38 the sum is 0.36, past
        // the ramp's end, so the tint has its full share of 0.8; near the neck it is 0.
        fur.Tint(C("d8ccb8"), p => Ramp(0.2f, 0.34f, MathF.Abs(p.X) + MathF.Max(0, 1.44f - p.Y)) * 0.8f);
        Wear(s, fur, 400, cell: 0.0095f);
    }

    static void Ranger(Shape s, Dyes dyes, float b, bool woman)
    {
        var (legs, trunk, tunic, vest, cloak) = (
            Legs(b, Color.Lerp(dyes.Leather, C("3a3a28"), 0.5f)),
            Trunk(b, woman, dyes.Cloth, ease: 0.004f, low: 1),
            Gown(b, dyes.Cloth, 0.76f, 0.2f, 7),
            Sleeveless(b),
            Color.Lerp(dyes.Cloth, C("1c3a24"), 0.45f)
        );
        Skinned(trunk, 0.0125f, 440, shade: tunic).Region(dyes.Leather, vest).Onto(s, Carry);
        // The trim begins 25 mm above the hem at 0.76.
        Skinned(tunic, 0.014f, 200, shade: trunk, hidden: p => trunk.Distance(p) < -0.003f)
            .Region(dyes.Trim, p => 0.785f - p.Y)
            .Onto(s, Carry);
        Wear(s, legs, 180, tunic, p => tunic.Distance(p) < -0.012f);
        // The tunic and the trunk overlap at the waist, so the belt is fitted to both together.
        Belt(s, new Flesh().And(tunic).And(trunk), 1.035f, 0.042f, dyes.Dark, dyes.Trim);
        Pouch(s, -0.125f, 0.965f, 0.1f, 0.036f, dyes.Leather, dyes.Trim);
        Tailor.Band(s, trunk, new(0, 1.25f, 0), new(-1.4f, 1, 0), 0.03f, 0.007f, dyes.Dark, 16, 0.15f);
        Cape(s, b, 0.86f, 0.25f, cloak, dyes.Trim, Color.Lerp(dyes.Cloth, Color.Black, 0.5f));
        Wear(s, Cowl(cloak, 0.078f, 0.026f), 200, cell: 0.009f);
        // The quiver lies over the cloak.
        s.Bone = Chest;
        // The second tube is the rim: it lies on the same axis, near the mouth, and is about 5 mm
        // wider than the quiver. If the quiver moves, the rim and the arrows must move too.
        s.With(dyes.Leather)
            .Tube(new(-0.1f, 1.02f, -0.24f), new(0.13f, 1.46f, -0.2f), [(0, 0.042f), (0.1f, 0.05f), (1, 0.056f)], 8)
            .With(dyes.Trim)
            .Tube(new(0.113f, 1.428f, -0.203f), new(0.126f, 1.453f, -0.201f), [(0, 0.06f), (1, 0.061f)], 8, closed: false);
        for (var i = 0; i < 5; i++)
        {
            // Steps of 1.26 rad, a fifth of a turn, put the arrows in a ring of radius 0.028, well
            // inside the mouth's 0.056. Their direction is the quiver's own, its end minus its
            // start.
            var (foot, way) = (
                new Vector3(0.13f + MathF.Cos(i * 1.26f) * 0.028f, 1.45f, -0.2f + MathF.Sin(i * 1.26f) * 0.028f),
                Maths.Unit(new Vector3(0.23f, 0.44f, 0.04f))
            );
            s.With(C(i % 2 == 0 ? "f0ead8" : "c8442e"))
                .Tube(foot, foot + way * 0.135f, [(0, 0.005f), (0.5f, 0.017f), (1, 0.011f)], 4, flat: 0.2f, closed: false);
        }
    }

    public static void PaintHands(Shape s, Look look, Face face)
    {
        // Hands follow only 60 % of the breadth: 1.2 gives 1.12, and about 1.03 for a woman.
        var (leather, trim, skin, thick) = (
            C(look.Leather),
            C(look.Trim),
            C(face.Skin),
            (face.Woman ? 0.92f : 1) * (1 + (look.Breadth - 1) * 0.6f)
        );
        // Both hands share this flesh and thus one mesh. In the switch below, true closes the hand
        // round a weapon: the right one (x above 0) for a wizard, the left for a ranger, who takes
        // the default case.
        var f = new Flesh { Melt = 0.01f };
        // The slayer holds a blade in each hand; the other classes leave one hand free.
        foreach (var x in Both)
            HandInto(
                f,
                x,
                look.Style switch
                {
                    "slayer" => true,
                    "trader" or "armour" or "fisher" => false,
                    "wizard" or "berserker" or "bandit" => x > 0,
                    _ => x < 0,
                },
                look.Style is "slayer" or "smith" or "bandit" ? leather : skin,
                thick
            );
        // The upper end never gets thinner than 0.0515, even for slim hands, while the wrist
        // scales freely. The two cuts flatten the ends at y = 1.07 and 0.925.
        var sleeve = new Flesh { Paint = leather, Limb = ArmLimb };
        foreach (var x in Both)
            sleeve
                .Soft(0.01f)
                .Bone(new(x * 0.262f, 1.08f, 0.003f), new(x * 0.273f, 0.94f, 0.009f), 0.0515f * MathF.Max(1, thick), 0.0375f * thick)
                .Soft(0.003f)
                .Cut(new(x * 0.26f, 1.07f, 0), new(0, 1, 0))
                .Cut(new(x * 0.273f, 0.925f, 0), new(0, -1, 0));
        // The arm inside the sleeve is dropped only above 0.955. The sleeve ends at 0.925, so 3 cm
        // of hand still reach into the cuff and nobody looks into an empty tube.
        Skinned(f, 0.006f, 350, smooth: 0.002f, hidden: p => p.Y > 0.955f && sleeve.Distance(p) < -0.003f).Onto(s, Carry);
        Wear(s, sleeve, 100, cell: 0.008f);
        foreach (var x in Both)
            Tailor.Band(s, sleeve, new(x * 0.2635f, 1.058f, 0.004f), Vector3.UnitY, 0.016f, 0.007f, trim, 8);
    }

    public static void PaintFeet(Shape s, Look look)
    {
        var leather = C(look.Leather);
        // The shaft is the leather darkened by 15 %. Below 0.016 it becomes the dark sole, and
        // above 0.39 the plain leather shows as a lighter top.
        Skinned(Boot(look.Breadth, Color.Lerp(leather, Color.Black, 0.15f)), 0.009f, 280)
            .Region(C("1c1614"), p => 0.016f - p.Y)
            .Region(leather, p => p.Y - 0.39f)
            .Onto(s, Carry);
    }
}
