/*
 * Holds the colours, build and face of townsfolk and bandits, and turns such a record into a
 * clothed figure with something in its hand. Dressed has EmptyHanded paint the whole person into
 * one Shape, then moves to the fist and adds the tool that belongs to the look's style. Townsman
 * makes the clothes for the trunk and legs, again chosen by style. The style is a plain string
 * compared in both places, so an unknown one raises no error: it gets the default clothes and
 * empty hands.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Townsfolk and bandits. Each is one mesh, not exchangeable parts as heroes are.</summary>
static partial class Humans
{
    /// <summary>
    /// The last string of each Look is the style, which need not match the name: the bookkeeper
    /// dresses as a trader, the relicward as an elder and the mason as a smith. A style also brings
    /// its tool, so Dressed gives the mason a hammer and the relicward a staff. Styles such as
    /// "armour" and "fisher" have no case of their own in Dressed or Townsman.
    /// </summary>
    public static readonly (string Name, Look Look, Face Face, string Manner)[] Townsfolk =
    [
        (
            "elder",
            new("6a5590", "dcc078", "5a4638", "b8b8c0", 0.94f, "elder"),
            new("e6ae88", "eceae6", "5a7aa0", "crown", "long", Age: 1),
            "folk"
        ),
        ("smith", new("c9b48e", "b08048", "5a3c28", "7d848c", 1.2f, "smith"), new("c08a62", "2e2420", "6a4a2e", "short", "full"), "sturdy"),
        (
            "trader",
            new("2f8078", "e6bd5c", "6a4630", "d8b868", 0.95f, "trader"),
            new("f2b78f", "a8502c", "4a8a6a", "bun", Woman: true, Mood: 0.9f),
            "host"
        ),
        (
            "guard",
            new("35548c", "d8b04c", "4a3c34", "aab4c4", 1.08f, "guard"),
            new("e0a074", "5a3e26", "5a7a96", "cropped", "moustache", Mood: 0.15f),
            "folk"
        ),
        (
            "druid",
            new("567a44", "c4d088", "6b5536", "9aa58c", 0.92f, "druid"),
            new("c99872", "dcd8c8", "6aa04a", "long", Woman: true, Age: 0.7f, Paint: "4a7a4a"),
            "folk"
        ),
        (
            "fisher",
            new("4a6a7c", "d8c8a0", "6a5238", "8f959c", 0.98f, "fisher"),
            new("c89272", "dcdad2", "5a7aa0", "cropped", "full", Age: 0.9f),
            "sturdy"
        ),
        (
            "boy",
            new("b06a3a", "d8b070", "6a4a30", "8f959c", 0.84f, "armour"),
            new("f4bb92", "b8622c", "5a8a5a", "wild", Age: -1, Mood: 1),
            "eager"
        ),
        (
            "idler",
            new("7c6c4c", "a8842f", "4a3c30", "8f959c", 0.94f, "armour"),
            new("d2a07c", "4a3424", "6a5a3a", "tail", "short"),
            "slack"
        ),
        (
            "pedlar",
            new("8a3a34", "e6bd5c", "6a4630", "d8b868", 0.96f, "pedlar"),
            new("b8805a", "2e2420", "4a3424", "short", "moustache", Mood: 0.8f),
            "folk"
        ),
        (
            "bookkeeper",
            new("74304c", "c8ccd4", "3c3230", "d8dce4", 1.02f, "trader"),
            new("8a5a3e", "1e1a1c", "5a3a24", "tail", Woman: true, Mood: 0.7f),
            "host"
        ),
        (
            "coiner",
            new("6a5a34", "b0453a", "4a3a2c", "c8a04c", 0.9f, "fisher"),
            new("dca482", "f0ece4", "6a5a4a", "cropped", "long", Age: 1, Mood: 0.8f),
            "slack"
        ),
        (
            "winghand",
            new("2f5a8a", "e8e2d4", "5a4630", "b8b8c0", 1, "armour"),
            new("c08a62", "7a4a22", "4a7a6a", "wild", "short", Mood: 0.8f),
            "eager"
        ),
        (
            "skyward",
            new("8a6ab0", "e0d0a0", "4a3c50", "b8b8c0", 0.94f, "armour"),
            new("f0bc98", "d8b46a", "5a8ab0", "plait", Woman: true, Mood: 0.9f),
            "folk"
        ),
        (
            "steward",
            new("3c4a5c", "c8a04c", "3a3230", "b8b8c0", 1, "armour"),
            new("b07a56", "5a5450", "4a3c30", "short", "moustache", Age: 0.6f),
            "folk"
        ),
        (
            "relicward",
            new("2c6a4a", "e6bd5c", "4a3a2c", "d8b868", 1.06f, "elder"),
            new("9a6a48", "3a3230", "5a6a4a", "short", "full", Age: 0.6f),
            "folk"
        ),
        (
            "mason",
            new("b0a48c", "7a4a34", "4a3c30", "8f959c", 1.16f, "smith"),
            new("7a4e34", "26201e", "3a2a20", "cropped", "moustache"),
            "sturdy"
        ),
    ];

    /// <summary>
    /// The style "bandit" does three things: it puts the weapon in the right hand, lets the caller
    /// replace it, and adds straps, a shoulder plate and a cowl to the default clothes.
    /// </summary>
    public static readonly (Look Look, Face Face) Bandit = (
        new("7c4438", "b88a3a", "4a3a2e", "9aa0a8", 1.04f, "bandit"),
        new("cf9c76", "2a2320", "5a4a3a", "cropped", "short")
    );

    /// <summary>A guild's mercenary. The bandit's style gives him a sword in his right hand.</summary>
    public static readonly (Look Look, Face Face) HiredBlade = (
        new("38506c", "c8a04c", "3a3230", "b8c0cc", 1.08f, "bandit"),
        new("c08a62", "4a3424", "5a6a7a", "cropped", "full", Age: 0.4f)
    );

    /// <summary>A whole person in one mesh, without the tool or weapon.</summary>
    static void EmptyHanded(Shape s, Look look, Face face)
    {
        PaintHead(s, look, face);
        PaintBody(s, look, face);
        PaintHands(s, look, face);
        PaintFeet(s, look);
    }

    /// <summary>A whole person in one mesh, with the tool or weapon in hand. <paramref name="weapon"/> replaces a bandit's sword.</summary>
    public static void Dressed(Shape s, Look look, Face face, Action<Shape>? weapon = null)
    {
        // The body goes first, while the shape still works in body coordinates; the move below
        // would shift it too.
        EmptyHanded(s, look, face);
        // Townsfolk hold things in the left hand, because they gesture with the right one. Bandits fight with the right hand.
        s.Bone = look.Style == "bandit" ? "B_RightHand" : "B_LeftHand";
        // This is the hollow of the closed fist from HandInto, so a tool modelled around its own
        // origin along z passes through the fingers. Long staffs and spears are pitched by 76
        // degrees, to 14 short of upright; other tools point straight forward.
        s.Move(
            look.Style == "bandit" ? 0.28f : -0.28f,
            0.84f,
            0.02f,
            pitch: look.Style is "elder" or "pedlar" or "druid" or "guard" ? -76 : 0
        );
        // There is no default: a style not listed here keeps its hand empty.
        switch (look.Style)
        {
            case "elder":
                Weapons.Staff(s, 1.62f, 1, light: "9fd8ff");
                break;
            case "druid":
                Weapons.Staff(s, 1.62f, 1, light: "8fe05a");
                break;
            // Must stand before the plain bandit case, which would otherwise catch it and not
            // compile. The callback draws in the moved coordinates, with its grip at the origin.
            // For other styles the weapon argument is ignored.
            case "bandit" when weapon != null:
                weapon(s);
                break;
            case "bandit":
                Weapons.Sword(s, 0.5f, 1);
                break;
            case "pedlar":
                // A bundle of belongings on a stick.
                s.With(C("8a6844")).Tube(new(0, 0, -0.84f), new(0, 0.02f, 0.86f), [(0, 0.014f), (0.5f, 0.017f), (1, 0.015f)], 7);
                // The bundle sits near the upper end of the stick, which runs to z 0.86, with the
                // flared tube behind it as the knot.
                s.With(C("3f7a78"))
                    .Ball(0, 0.075f, 0.7f, 0.1f, 0.1f, 0.115f, 10, 6)
                    .With(C(look.Trim))
                    .Tube(new(0, 0.03f, 0.8f), new(0, -0.01f, 0.87f), [(0, 0.045f), (0.5f, 0.02f), (1, 0.055f)], 7)
                    .Ball(0.05f, 0.13f, 0.7f, 0.05f, 0.045f, 0.05f, 7, 4);
                break;
            case "smith":
                // The handle runs forward through the fist and the head sits across its end. The
                // bright plate lies under the head, as the striking face, and points down because
                // this tool is not pitched.
                s.With(C("7a5638")).Tube(new(0, 0, -0.09f), new(0, 0, 0.3f), [(0, 0.017f), (0.5f, 0.0155f), (1, 0.018f)], 7);
                s.With(C("5d646e"))
                    .Box(0, -0.055f, 0.31f, 0.068f, 0.1f, 0.068f, 0.92f)
                    .Box(0, 0.05f, 0.31f, 0.06f, 0.11f, 0.06f, 0.8f, 0.35f)
                    .With(C("9aa2ac"))
                    .Box(0, -0.112f, 0.31f, 0.076f, 0.016f, 0.076f, 1);
                break;
            case "guard":
                // The shaft reaches 0.84 behind the grip. Pitched by 76 degrees that is about
                // 0.815 of height, so from a fist at 0.84 its lower end stops about 0.025 above
                // the floor. The trim collar covers the joint with the spearhead at 1.03.
                s.With(C("7a5638"))
                    .Tube(new(0, 0, -0.84f), new(0, 0, 1.02f), [(0, 0.0145f), (1, 0.0145f)], 7)
                    .With(C(look.Trim))
                    .Tube(new(0, 0, 0.95f), new(0, 0, 1.04f), [(0, 0.021f), (1, 0.024f)], 7);
                Weapons.Spear(s, 1.03f);
                break;
        }
        // Leaves the fist's coordinates, so whatever is added to the shape next is placed on the
        // body again.
        s.Home();
    }

    /// <summary>
    /// Above 0 inside the bodice, and 0 on its edge. Its half-width is 0.135 down to height 1.33
    /// and then grows by 0.3 of the drop, to 0.225 at 1.03. The upper edge is 1.335 in the middle
    /// and rises to about 1.376 at the sides.
    /// </summary>
    static float Bodice(Vector3 p) =>
        MathF.Min(0.135f + MathF.Max(0, 1.33f - p.Y) * 0.3f - MathF.Abs(p.X), 1.335f + MathF.Abs(p.X) * 0.3f - p.Y);

    /// <summary>
    /// The cases share one pattern: build the solids, skin each with its neighbour as shade, hide
    /// what lies inside that neighbour, then add belts and other pieces on top. Regions are painted
    /// in order, so a later one covers an earlier one; a slightly larger area in the trim colour
    /// first leaves a border.
    /// </summary>
    static void Townsman(Shape s, Dyes dyes, Look look, Face face)
    {
        var (b, woman) = (look.Breadth, face.Woman);
        var skin = C(face.Skin);
        switch (look.Style)
        {
            case "elder" or "pedlar":
            {
                // The robe comes back as a solid, because Belt further down has to measure its
                // surface.
                var coat = Robed(s, dyes, b, woman, Color.Lerp(dyes.Trim, Color.White, 0.45f), 0.1f, 0.28f);
                Mantle(s, b, 0.26f, Color.Lerp(dyes.Cloth, C("2a1c48"), 0.5f), dyes.Trim, 0.16f);
                // A cell of 0.009, finer than the 0.0125 used for trunks, because the rolls of
                // cloth are just 0.022 thick.
                Wear(s, Cowl(Color.Lerp(dyes.Cloth, C("2a1c48"), 0.35f), 0.07f, 0.022f), 160, cell: 0.009f);
                Belt(s, coat, 1.035f, 0.04f, dyes.Leather, dyes.Trim);
                break;
            }
            case "druid":
            {
                // The robe is kept for the band round the waist, which follows its surface.
                var coat = Robed(s, dyes, b, woman, Color.Lerp(dyes.Leather, dyes.Trim, 0.35f), 0.1f, 0.27f);
                // A mantle of two layers of leaves.
                for (var i = 1; i >= 0; i--)
                    Mantle(
                        s,
                        b,
                        0.17f + i * 0.09f,
                        Color.Lerp(C("4a7a34"), C("8aa040"), i),
                        Color.Lerp(C("7aa84a"), C("d0c060"), i),
                        0.14f,
                        9,
                        0.01f * (1 - i)
                    );
                // A plain band instead of Belt, so the druid has no buckle.
                Tailor.Band(s, coat, new(0, 1.035f, 0), Vector3.UnitY, 0.035f, 0.007f, dyes.Leather, 14);
                Pouch(s, -0.13f, 0.96f, 0.1f, 0.04f, dyes.Leather, dyes.Trim);
                break;
            }
            case "trader":
            {
                var blouse = C("f0e6d2");
                // The gown's top at 1.06 overlaps the trunk, whose lowest ring is at 1.02, so no
                // gap opens at the waist.
                var (gown, trunk) = (Gown(b, dyes.Cloth, 0.12f, 0.27f, 11), Trunk(b, woman, blouse, ease: 0.005f, low: 1));
                // Gown surface more than 0.004 inside the trunk is left out. Trim covers
                // everything below 0.2, then cloth covers everything below 0.165, which leaves a
                // stripe 0.035 high above the hem.
                Skinned(gown, 0.0155f, 420, shade: trunk, hidden: p => trunk.Distance(p) < -0.004f)
                    .Region(dyes.Trim, p => 0.2f - p.Y)
                    .Region(dyes.Cloth, p => 0.165f - p.Y)
                    .Onto(s, Carry);
                // The neckline is lower in front: in the middle, skin begins at 1.375 where z is
                // 0.1 and at 1.425 where z is -0.1. The bodice comes after it, first 0.007 larger
                // in trim and then in its own colour.
                Skinned(trunk, 0.0125f, 560, shade: gown)
                    .Region(skin, p => p.Y - 1.4f - MathF.Abs(p.X) * 0.42f + p.Z * 0.25f)
                    .Region(dyes.Trim, p => Bodice(p) + 0.007f)
                    .Region(Color.Lerp(dyes.Cloth, dyes.Dark, 0.45f), Bodice)
                    .Onto(s, Carry);
                // An apron with a pocket for coins.
                Tailor.Sheet(
                    s,
                    (u, v) =>
                    {
                        // The apron bends about 41 degrees to each side and falls from 1.03 to
                        // 0.48. The sine term pushes it out by 0.02 within the first third, which
                        // carries it over the hips and the gown's folds.
                        var (sine, cosine) = MathF.SinCos(u * 0.72f);
                        var r = 0.152f + v * 0.085f + 0.02f * MathF.Sin(MathF.Min(1, v * 3) * 1.57f);
                        return new(sine * r, 1.03f - v * 0.55f + u * u * 0.03f, cosine * (r * 0.8f + 0.006f));
                    },
                    6,
                    3,
                    blouse,
                    dyes.Trim,
                    0.07f,
                    blouse,
                    By(SkirtLimb)
                );
                // The belt's height lies in the overlap of gown and trunk, so it is measured on
                // both joined together and rests on whichever is further out.
                Belt(s, new Flesh().And(gown).And(trunk), 1.035f, 0.045f, dyes.Leather, dyes.Trim);
                Pouch(s, 0.13f, 0.95f, 0.1f, 0.046f, dyes.Leather, dyes.Trim);
                Pouch(s, -0.14f, 0.96f, 0.09f, 0.036f, dyes.Dark, dyes.Trim);
                // Belt and Pouch left the bone on the hips; without this the necklace would not
                // follow the chest.
                s.Bone = Chest;
                // Seven beads, the middle one a larger red pendant. The squares bend the row up
                // and back round the neck: the outermost are at height 1.46 and z 0.069.
                for (var i = -3; i <= 3; i++)
                    s.With(i == 0 ? C("d84a4a") : dyes.Trim)
                        .Ball(
                            i * 0.018f,
                            1.413f + i * i * 0.0052f,
                            0.1f - i * i * 0.0034f,
                            i == 0 ? 0.012f : 0.007f,
                            i == 0 ? 0.015f : 0.007f,
                            0.007f,
                            6,
                            4
                        );
                break;
            }
            case "smith":
            {
                // Sleeveless is above 0 inside the shirt. For b 1.2 its half-width is about 0.176
                // at the shoulders and grows below 1.34. The neck of 0.09 puts the middle of the
                // opening at 1.4 in front; points behind z 0 pass the neck test, so the back stays
                // closed.
                var (legs, trunk, shirt) = (Legs(b, dyes.Dark, 0.008f), Trunk(b, woman, skin, ease: 0.005f, low: 1), Sleeveless(b, 0.09f));
                // The trunk is made in skin colour and the shirt painted over it, so the arms stay
                // bare. The ramp widens the shirt by up to 0.055 between 1.3 and 1.4, towards the
                // shoulders.
                Skinned(trunk, 0.0125f, 560, shade: legs).Region(dyes.Cloth, p => shirt(p) + 0.055f * Ramp(1.3f, 1.4f, p.Y)).Onto(s, Carry);
                Wear(s, legs, 220, trunk, p => trunk.Distance(p) < -0.004f);
                // Points above height 1 follow the trunk and those below follow the skirt limb, so
                // the bib stays on the chest while the lower part swings.
                Tailor.Sheet(
                    s,
                    (u, v) =>
                    {
                        // The first ramp has its limits reversed, so chest falls from 1 at v 0.2
                        // to 0 at 0.36, while hips rises from 0 to 1 between 0.3 and 0.5. The
                        // narrow bib thus turns smoothly into a lower part that wraps up to 1.05
                        // radians to each side.
                        var (chest, hips) = (Ramp(0.36f, 0.2f, v), Ramp(0.3f, 0.5f, v));
                        var (sine, cosine) = MathF.SinCos(u * (0.6f + 0.45f * hips));
                        return new(
                            sine * (0.15f + 0.03f * hips + v * 0.02f) * b,
                            1.4f - v * 0.84f,
                            cosine * (0.118f + 0.02f * chest + v * 0.055f) * b + 0.012f
                        );
                    },
                    8,
                    7,
                    dyes.Leather,
                    dyes.Dark,
                    0.04f,
                    dyes.Dark,
                    p => By(p.Y > 1 ? TrunkLimb : SkirtLimb)(p)
                );
                foreach (var x in Both)
                    Tailor.Band(s, trunk, new(x * 0.085f, 1.38f, 0), new(1, 0, 0), 0.026f, 0.007f, dyes.Dark, 14);
                // The lift is 0.03 instead of the usual 0.007, because the belt is measured on the
                // trunk but must lie outside the apron.
                Belt(s, trunk, 1.04f, 0.05f, dyes.Dark, dyes.Trim, 0.03f);
                break;
            }
            case "guard":
            {
                var (legs, trunk, skirt, plate) = (
                    Legs(b, dyes.Dark),
                    Trunk(b, woman, dyes.Cloth, ease: 0.006f, low: 1),
                    Gown(b, dyes.Cloth, 0.7f, 0.21f, 7),
                    Sleeveless(b, 0.02f)
                );
                // Trim goes on first over an area 0.01 larger at the openings and 0.015 lower at
                // the bottom, then steel covers the rest, leaving a border round the breastplate.
                // The sleeves lie outside both areas and stay cloth.
                Skinned(trunk, 0.0125f, 400, shade: skirt)
                    .Region(dyes.Trim, p => MathF.Min(plate(p) + 0.01f, p.Y - 1.085f))
                    .Region(dyes.Metal, p => MathF.Min(plate(p), p.Y - 1.1f), steel: true)
                    .Onto(s, Carry);
                // The skirt ends at 0.7 and trim covers what is below 0.735, a hem 0.035 high.
                Skinned(skirt, 0.014f, 190, shade: trunk, hidden: p => trunk.Distance(p) < -0.003f)
                    .Region(dyes.Trim, p => 0.735f - p.Y)
                    .Onto(s, Carry);
                // Legs are left out just where they are more than 0.012 inside the skirt. This
                // margin keeps them running up a little past the hem, so no gap shows from below.
                Wear(s, legs, 180, skirt, p => skirt.Distance(p) < -0.012f);
                foreach (var x in Both)
                    Pauldron(s, x, b, 0.1f, 3, dyes.Metal, dyes.Trim);
                Belt(s, new Flesh().And(skirt).And(trunk), 1.045f, 0.05f, dyes.Leather, dyes.Trim);
                // Falls 0.88 from the shoulders at 1.455, so it ends at about 0.575, below the
                // skirt's hem.
                Cape(s, b, 0.88f, 0.24f, dyes.Cloth, dyes.Trim, Color.Lerp(dyes.Cloth, Color.Black, 0.5f));
                break;
            }
            // Reached by bandits and by any style without a case above, such as "armour" or
            // "fisher".
            default:
            {
                // A bandit: faded colours and many straps.
                var (legs, trunk, skirt, vest) = (
                    Legs(b, Color.Lerp(dyes.Dark, dyes.Cloth, 0.3f)),
                    Trunk(b, woman, dyes.Cloth, ease: 0.004f, low: 1),
                    Gown(b, Color.Lerp(dyes.Cloth, dyes.Leather, 0.4f), 0.76f, 0.19f, 6),
                    Sleeveless(b)
                );
                // Sleeveless itself is the region, so the vest is leather painted on the trunk,
                // and the arms keep the cloth colour.
                Skinned(trunk, 0.0125f, 420, shade: skirt).Region(dyes.Leather, vest).Onto(s, Carry);
                Wear(s, skirt, 150, trunk, p => trunk.Distance(p) < -0.003f);
                Wear(s, legs, 170, skirt, p => skirt.Distance(p) < -0.012f);
                Belt(s, new Flesh().And(skirt).And(trunk), 1.035f, 0.05f, dyes.Dark, dyes.Metal);
                // Other styles stop here with plain clothes; what follows is for bandits.
                if (look.Style != "bandit")
                    break;
                // The two bands share a centre on the chest but tilt to opposite sides, so they
                // cross.
                foreach (var x in Both)
                    Tailor.Band(s, trunk, new(0, 1.25f, 0), new(x * 1.4f, 1, 0), 0.028f, 0.007f, dyes.Dark, 16, 0.15f);
                Pouch(s, 0.13f, 0.96f, 0.1f, 0.038f, dyes.Leather, dyes.Trim);
                // One plate set on the +x side, the side of the sword hand in Dressed, in leather
                // and without the steel finish.
                Pauldron(s, 1, b, 0.094f, 2, dyes.Leather, dyes.Metal, false);
                Wear(s, Cowl(Color.Lerp(dyes.Cloth, Color.Black, 0.25f), 0.076f, 0.026f), 180, cell: 0.009f);
                break;
            }
        }
    }
}
