/*
 * Builds people as skinned meshes from simple solids, all placed in one standing rest pose on one
 * skeleton. The Paint methods each add one region to a Shape; Make saves them separately for the
 * playable classes, while Dressed joins them into one mesh for whole persons. A Shape carries
 * state: its Bone and the colour from With hold for what is painted next, so the order of
 * statements matters. Part turns the finished Shape into a mesh and a layout entry, and Tree
 * writes the skeleton as layout nodes.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>People: one skeleton, the parts that classes and townsfolk are put together from.</summary>
static partial class Humans
{
    /// <summary>
    /// These names tie meshes, motions and layouts together. The helpers below must spell limbs as
    /// the patterns in Bones do: Arm('L') and "Bip001 {0} UpperArm" with L both give "Bip001 L
    /// UpperArm".
    /// </summary>
    public const string Hips = "Bip001 Pelvis", Spine = "Bip001 Spine", Chest = "Bip001 Spine1", Neck = "Bip001 Neck", Head = "Bip001 Head";
    public static string Arm(char side) => $"Bip001 {side} UpperArm";
    public static string Fore(char side) => $"Bip001 {side} Forearm";
    public static string Hand(char side) => $"Bip001 {side} Hand";
    public static string Thigh(char side) => $"Bip001 {side} Thigh";
    public static string Calf(char side) => $"Bip001 {side} Calf";
    public static string Foot(char side) => $"Bip001 {side} Foot";
    public static readonly char[] Sides = ['L', 'R'];

    /// <summary>
    /// Positions are measured from the ground, not from the parent: the foot is at 0.1 although its
    /// parent, the calf, is at 0.51. The left side has negative x. Every painted solid uses these
    /// same coordinates, so moving a joint means moving the solids around it as well.
    /// </summary>
    public static readonly Skeleton Bones = new Skeleton()
        .Add(Hips, "", 0, 0.96f, 0).Add(Spine, Hips, 0, 1.1f, 0).Add(Chest, Spine, 0, 1.26f, 0).Add(Neck, Chest, 0, 1.47f, 0).Add(Head, Neck, 0, 1.55f, 0.01f)
        .Pair("Bip001 {0} UpperArm", Chest, 0.205f, 1.41f, 0).Pair("Bip001 {0} Forearm", "Bip001 {0} UpperArm", 0.25f, 1.15f, 0).Pair("Bip001 {0} Hand", "Bip001 {0} Forearm", 0.275f, 0.91f, 0.01f)
        .Add("B_LeftHand", "Bip001 L Hand", -0.28f, 0.84f, 0.02f).Add("B_RightHand", "Bip001 R Hand", 0.28f, 0.84f, 0.02f)
        .Pair("Bip001 {0} Thigh", Hips, 0.1f, 0.93f, 0).Pair("Bip001 {0} Calf", "Bip001 {0} Thigh", 0.105f, 0.51f, 0.005f).Pair("Bip001 {0} Foot", "Bip001 {0} Calf", 0.11f, 0.1f, -0.02f);

    /// <summary>
    /// A colour that can't be parsed stops the build with the faulty text as its message.
    /// </summary>
    public static Color Hex(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);

    /// <summary>How somebody is dressed: colours, breadth, and what sets him apart.</summary>
    public sealed record Look(string Skin, string Cloth, string Trim, string Leather, string Metal, float Breadth = 1, string Style = "");

    /// <summary>
    /// Classes are numbered from 1, so entry 0 is an empty place that must not be read. Style is
    /// compared as text in the Paint methods to choose extra pieces.
    /// </summary>
    public static readonly Look[] Classes =
    [
        null!,
        new("e8b896", "5b2a33", "c8973f", "3a2b2a", "aeb6c2", 0.95f, "slayer"),
        new("eec3a2", "2f4a86", "d9b65a", "4b3a55", "c3cbe0", 0.9f, "wizard"),
        new("c98f68", "6b4a30", "b5452f", "4a3424", "8f959c", 1.22f, "berserker"),
        new("e2b088", "3f6b46", "caa35c", "54402b", "a7b0a4", 0.96f, "ranger"),
    ];

    /// <summary>
    /// One row for each class, starting at 0, so class c reads row c - 1. The column is the head
    /// number, which also selects the hairstyle.
    /// </summary>
    static readonly string[][] Hair = [["2b2430", "b9532d", "e2c074"], ["f0e3c0", "3b2c5c", "7a3b24"], ["8c3a20", "22201f", "b8b4ad"], ["7a5a2e", "2f2a24", "d8a24f"]];

    /// <summary>
    /// Styles 0, 1 and 2 add their own strands over a common cap of hair. Another number, such as
    /// the guard's 3, leaves just the cap.
    /// </summary>
    public static void PaintHead(Shape s, Look look, string hair, int style)
    {
        s.Bone = Head;
        s.With(Hex(look.Skin));
        s.Ball(0, 1.67f, 0.015f, 0.135f, 0.155f, 0.14f, 12, 9);
        s.Ball(0, 1.635f, 0.15f, 0.018f, 0.024f, 0.024f, 6, 4);
        // Side is the sign of x and mirrors ear, eye and brow.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            s.With(Hex(look.Skin)).Ball(side * 0.135f, 1.66f, 0.01f, 0.02f, 0.035f, 0.025f, 6, 4);
            s.With(Hex("f7f7f2")).Ball(side * 0.052f, 1.675f, 0.128f, 0.027f, 0.024f, 0.02f, 8, 5);
            // The iris has to stand out of the white: its front is at 0.143 + 0.012 = 0.155, the
            // white's at 0.148.
            s.With(Hex("2a3a4a")).Ball(side * 0.053f, 1.674f, 0.143f, 0.014f, 0.017f, 0.012f, 8, 5);
            s.With(Hex(hair)).Box(side * 0.053f, 1.712f, 0.142f, 0.055f, 0.012f, 0.02f);
        }
        s.With(Hex("9c5a4a")).Box(0, 1.594f, 0.136f, 0.05f, 0.008f, 0.02f);
        s.With(Hex(hair));
        // The cap is larger than the skull but set back. It tops out at 1.855 over the skull's
        // 1.825, while its front stops at 0.125 and leaves the face, which reaches 0.155, free.
        s.Ball(0, 1.72f, -0.025f, 0.152f, 0.135f, 0.15f, 11, 8);
        if (style == 0) for (var i = -2; i <= 2; i++) s.Tube(new(i * 0.05f, 1.8f, 0.08f), new(i * 0.065f, 1.735f, 0.165f), [(0, 0.045f), (0.6f, 0.035f), (1, 0.006f)], 6);
        if (style == 1)
        {
            s.Tube(new(0, 1.74f, -0.13f), new(0, 1.42f, -0.2f), [(0, 0.06f), (0.25f, 0.075f), (0.7f, 0.05f), (1, 0.008f)], 7);
            for (var i = -1; i <= 1; i += 2) s.Tube(new(i * 0.12f, 1.78f, 0.06f), new(i * 0.15f, 1.58f, 0.07f), [(0, 0.045f), (0.6f, 0.03f), (1, 0.005f)], 6);
        }
        // Sines of the index scatter the tufts unevenly, yet each build gives the same hair.
        if (style == 2) for (var i = 0; i < 7; i++) s.Tube(new(MathF.Sin(i) * 0.05f, 1.78f, 0.1f - i * 0.035f), new(MathF.Sin(i * 2) * 0.09f, 1.93f - i * 0.012f, 0.09f - i * 0.05f), [(0, 0.05f), (0.5f, 0.035f), (1, 0.004f)], 6);
        if (look.Style == "slayer") s.With(Hex(look.Trim)).Tube(new(0, 1.735f, -0.01f), new(0, 1.757f, -0.01f), [(0, 0.158f), (1, 0.157f)], 12, closed: false);
        if (look.Style == "wizard")
        {
            s.With(Hex(look.Cloth)).Tube(new(0, 1.77f, -0.02f), new(0, 1.785f, -0.02f), [(0, 0.29f), (1, 0.27f)], 14);
            s.Tube(new(0, 1.78f, -0.02f), new(0.02f, 2.13f, -0.12f), [(0, 0.165f), (0.45f, 0.1f), (0.8f, 0.045f), (1, 0.01f)], 12);
            s.With(Hex(look.Trim)).Tube(new(0, 1.785f, -0.02f), new(0, 1.82f, -0.024f), [(0, 0.17f), (1, 0.162f)], 12, closed: false);
        }
        if (look.Style == "berserker")
        {
            // The beard takes the hair's colour, which must be set again because the style's
            // pieces above may have changed it.
            s.With(Hex(hair)).Ball(0, 1.575f, 0.09f, 0.1f, 0.1f, 0.075f, 9, 6);
            s.Tube(new(0, 1.55f, 0.12f), new(0, 1.42f, 0.13f), [(0, 0.05f), (0.5f, 0.04f), (1, 0.01f)], 7);
            foreach (var side in (ReadOnlySpan<int>)[-1, 1]) s.With(Hex("d9d0bd")).Tube(new(side * 0.13f, 1.78f, 0), new(side * 0.24f, 1.92f, 0.06f), [(0, 0.035f), (0.6f, 0.024f), (1, 0.004f)], 7);
        }
        if (look.Style == "ranger")
        {
            s.With(Hex(look.Cloth)).Tube(new(0, 1.46f, -0.03f), new(0, 1.85f, -0.075f), [(0, 0.15f), (0.3f, 0.19f), (0.7f, 0.178f), (1, 0.05f)], 11);
            s.With(Hex(look.Trim)).Tube(new(0.15f, 1.74f, -0.05f), new(0.21f, 1.9f, -0.2f), [(0, 0.012f), (0.5f, 0.02f), (1, 0.004f)], 5);
        }
    }

    /// <summary>
    /// Breadth widens the body but changes no heights, so all classes fit the same skeleton. The
    /// legs get thicker but keep their distance from the middle.
    /// </summary>
    public static void PaintBody(Shape s, Look look)
    {
        var b = look.Breadth;
        s.Bone = Hips;
        // Neighbouring tubes overlap so that no gap opens when a joint bends: this one ends at
        // 1.12 and the next starts at 1.08. The bone named in the call is the next one along, for
        // the end that meets it.
        s.With(Hex(look.Cloth)).Tube(new(0, 0.86f, 0), new(0, 1.12f, 0), [(0, 0.135f * b), (0.4f, 0.15f * b), (1, 0.128f * b)], 12, Spine, 0.78f);
        s.Bone = Spine;
        s.Tube(new(0, 1.08f, 0), new(0, 1.3f, 0), [(0, 0.128f * b), (0.5f, 0.14f * b), (1, 0.17f * b)], 12, Chest, 0.74f);
        s.Bone = Chest;
        // The last radius leaves out breadth, because the neck, which starts inside it at 1.45, is
        // equally thick for everyone.
        s.Tube(new(0, 1.27f, 0), new(0, 1.49f, 0), [(0, 0.168f * b), (0.35f, 0.188f * b), (0.75f, 0.16f * b), (1, 0.07f)], 12, flat: 0.72f);
        s.With(Hex(look.Skin)).Tube(new(0, 1.45f, 0), new(0, 1.57f, 0.01f), [(0, 0.06f), (1, 0.055f)], 8);
        s.Bone = Hips;
        s.With(Hex(look.Leather)).Tube(new(0, 1.0f, 0), new(0, 1.055f, 0), [(0, 0.155f * b), (1, 0.15f * b)], 12, flat: 0.82f, closed: false);
        s.With(Hex(look.Trim)).Box(0, 1.028f, 0.127f * b, 0.06f, 0.05f, 0.02f);
        foreach (var side in Sides)
        {
            var x = side == 'R' ? 1 : -1;
            s.Bone = Arm(side);
            // Bare arms are just skin colour on the same tubes: the berserker's whole arm, and for
            // the ranger only the forearm.
            s.With(Hex(look.Style is "berserker" ? look.Skin : look.Cloth)).Tube(new(x * 0.19f * b, 1.43f, 0), new(x * 0.25f * b, 1.15f, 0), [(0, 0.07f * b), (0.35f, 0.066f * b), (0.8f, 0.052f * b), (1, 0.05f * b)], 8, Fore(side));
            s.Bone = Fore(side);
            s.With(Hex(look.Style is "berserker" or "ranger" ? look.Skin : look.Cloth)).Tube(new(x * 0.25f * b, 1.16f, 0), new(x * 0.275f * b, 0.97f, 0.01f), [(0, 0.05f * b), (0.4f, 0.05f * b), (1, 0.04f * b)], 8);
            s.Bone = Thigh(side);
            s.With(Hex(look.Leather)).Tube(new(x * 0.095f, 0.94f, 0), new(x * 0.105f, 0.51f, 0.005f), [(0, 0.092f * b), (0.35f, 0.088f * b), (0.8f, 0.064f * b), (1, 0.06f * b)], 9, Calf(side));
            // The thigh was the last bone set, so the arm is chosen again; otherwise the shoulder
            // pieces would move with the leg.
            s.Bone = Arm(side);
            if (look.Style is "slayer") s.With(Hex(look.Metal)).Ball(x * 0.215f, 1.44f, 0, 0.085f, 0.06f, 0.085f, 9, 6).With(Hex(look.Trim)).Ball(x * 0.228f, 1.475f, 0, 0.03f, 0.025f, 0.06f, 7, 5);
            if (look.Style is "berserker") s.With(Hex("7d6a57")).Rock(new(x * 0.25f, 1.46f, -0.01f), new(0.13f, 0.08f, 0.13f), 3 + x, 8, 5);
        }
        // The loop ends on the right arm, so the chest must be set again for the pieces below.
        s.Bone = Chest;
        if (look.Style is "slayer")
        {
            s.With(Hex(look.Leather)).Box(0, 1.33f, 0.125f, 0.24f, 0.2f, 0.035f, 0.85f).With(Hex(look.Trim)).Box(0, 1.33f, 0.146f, 0.03f, 0.2f, 0.01f);
            s.Bone = Hips;
            s.With(Hex(look.Cloth)).Tube(new(0, 0.99f, -0.09f), new(0, 0.56f, -0.2f), [(0, 0.13f), (0.6f, 0.15f), (1, 0.12f)], 7, flat: 0.16f);
        }
        if (look.Style is "wizard")
        {
            s.Bone = Hips;
            s.With(Hex(look.Cloth)).Tube(new(0, 1.02f, 0), new(0, 0.2f, 0), [(0, 0.15f), (0.3f, 0.19f), (0.75f, 0.26f), (1, 0.3f)], 14, flat: 0.85f, closed: false);
            // The hem sits just outside the skirt: at height 0.25 the skirt's radius is about
            // 0.29, the hem's 0.294. A smaller hem would vanish inside the cloth.
            s.With(Hex(look.Trim)).Tube(new(0, 0.25f, 0), new(0, 0.19f, 0), [(0, 0.294f), (1, 0.306f)], 14, flat: 0.85f, closed: false);
            s.With(Hex(look.Trim)).Box(0, 0.75f, 0.192f, 0.07f, 0.5f, 0.012f, 0.8f);
        }
        if (look.Style is "berserker")
        {
            s.With(Hex(look.Leather)).Tube(new(-0.16f, 1.46f, 0.06f), new(0.15f, 1.08f, 0.09f), [(0, 0.03f), (1, 0.03f)], 6).With(Hex(look.Metal)).Ball(0, 1.27f, 0.155f, 0.05f, 0.05f, 0.02f, 8, 5);
            s.Bone = Hips;
            s.With(Hex("7d6a57")).Tube(new(0, 1.0f, 0), new(0, 0.7f, 0), [(0, 0.19f), (1, 0.235f)], 11, flat: 0.85f, closed: false);
        }
        if (look.Style is "ranger")
        {
            s.With(Hex(look.Leather)).Tube(new(0.14f, 1.47f, -0.14f), new(-0.1f, 1.02f, -0.16f), [(0, 0.06f), (1, 0.05f)], 8);
            // Each arrow is shifted by 0.015 sideways and 0.012 in depth, so the four stand apart
            // in the quiver.
            for (var i = 0; i < 4; i++) s.With(Hex("e9e2cf")).Tube(new(0.15f + i * 0.015f, 1.5f, -0.15f + i * 0.012f), new(0.2f + i * 0.015f, 1.61f, -0.15f + i * 0.012f), [(0, 0.008f), (1, 0.016f)], 4);
            s.With(Hex(look.Cloth)).Tube(new(0, 1.44f, -0.1f), new(0, 0.6f, -0.25f), [(0, 0.15f), (0.5f, 0.21f), (1, 0.23f)], 9, flat: 0.15f);
        }
    }

    /// <summary>
    /// Gloves follow the forearm down to the wrist and the hand bone from there. Breadth also
    /// shifts them outwards, as it does the forearms in PaintBody, so the two stay aligned.
    /// </summary>
    public static void PaintHands(Shape s, Look look)
    {
        foreach (var side in Sides)
        {
            var x = side == 'R' ? 1 : -1;
            s.Bone = Fore(side);
            s.With(Hex(look.Leather)).Tube(new(x * 0.262f * look.Breadth, 1.08f, 0.003f), new(x * 0.275f * look.Breadth, 0.925f, 0.01f), [(0, 0.058f), (0.2f, 0.052f), (1, 0.045f)], 8);
            s.With(Hex(look.Trim)).Tube(new(x * 0.262f * look.Breadth, 1.085f, 0.003f), new(x * 0.263f * look.Breadth, 1.065f, 0.003f), [(0, 0.061f), (1, 0.06f)], 8, closed: false);
            s.Bone = Hand(side);
            s.With(Hex(look.Leather)).Ball(x * 0.28f * look.Breadth, 0.865f, 0.015f, 0.04f, 0.062f, 0.05f, 8, 6);
            s.Tube(new(x * 0.265f * look.Breadth, 0.88f, 0.05f), new(x * 0.255f * look.Breadth, 0.83f, 0.075f), [(0, 0.018f), (1, 0.014f)], 5);
        }
        // His second blade never leaves the right hand.
        if (look.Style == "slayer") { s.Bone = "B_RightHand"; Weapons.Sword(s.Move(0.28f, 0.84f, 0.02f), 0.62f, 1); s.Home(); }
    }

    public static void PaintFeet(Shape s, Look look)
    {
        foreach (var side in Sides)
        {
            var x = side == 'R' ? 1 : -1;
            s.Bone = Calf(side);
            // The boot's shaft starts at 0.063 times breadth, a little more than the 0.06 at which
            // the trouser leg ends, and so covers it.
            s.With(Hex(look.Leather)).Tube(new(x * 0.105f, 0.52f, 0.005f), new(x * 0.11f, 0.1f, -0.015f), [(0, 0.063f * look.Breadth), (0.3f, 0.068f * look.Breadth), (0.8f, 0.05f), (1, 0.052f)], 9, Foot(side));
            s.With(Hex(look.Trim)).Tube(new(x * 0.105f, 0.45f, 0.003f), new(x * 0.105f, 0.42f, 0.002f), [(0, 0.074f * look.Breadth), (1, 0.073f * look.Breadth)], 9, closed: false);
            s.Bone = Foot(side);
            // The sole is centred at 0.012 and 0.024 thick, which puts its underside on the ground
            // at 0.
            s.With(Hex(look.Leather)).Ball(x * 0.112f, 0.055f, 0.035f, 0.055f, 0.058f, 0.125f, 9, 6).With(Hex("2a221d")).Box(x * 0.112f, 0.012f, 0.035f, 0.1f, 0.024f, 0.24f);
        }
    }

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_player");
        // Names follow part_class_slot_variant, with slot 1 the weapon, 2 the head, 3 the body, 4
        // the hands and 5 the feet. Only the head differs between variants; the other slots are
        // painted alike under all three numbers, so that a name exists for each.
        for (var c = 1; c <= 4; c++)
            for (var head = 0; head < 3; head++)
            {
                var look = Classes[c];
                // The lambda captures loop variables that change later. Part runs it before
                // returning, so it sees the current values.
                Part(bundle, $"part_{c}_2_{head}", s => PaintHead(s, look, Hair[c - 1][head], head));
                Part(bundle, $"part_{c}_3_{head}", s => PaintBody(s, look));
                Part(bundle, $"part_{c}_4_{head}", s => PaintHands(s, look));
                Part(bundle, $"part_{c}_5_{head}", s => PaintFeet(s, look));
                Models.Still(bundle, $"part_{c}_1_{head}", s => Weapons.Paint(s, c, 1));
            }
        Heroes(bundle);

        var folk = build.Bundle("ent_npc");
        // Saves the townsfolk's motions under the name that each person's Animator refers to,
        // ent_npc|folk.
        Folk().Save(folk, "folk", "Idle", "folk");
        Folk(folk, "elder", new("e0b793", "6d5a8c", "d8bd74", "4c3b33", "b8b8c0", 0.95f, "elder"), "e8e6e0", 1);
        Folk(folk, "smith", new("b97f5a", "8a4b2f", "c08a4a", "3c2f28", "8f959c", 1.25f, "smith"), "3a2c24", 2);
        Folk(folk, "trader", new("ecc2a0", "3f7d78", "e0b95e", "5a4030", "c8b070", 0.88f, "trader"), "a8502c", 1);
        Folk(folk, "guard", new("d8a680", "3b4f74", "c8a24c", "3a3330", "aab4c4", 1.1f, "guard"), "4a3424", 3);
        Folk(folk, "druid", new("caa17c", "55734a", "b7c77a", "5b4a33", "9aa58c", 0.9f, "druid"), "e4e0c4", 1);
    }

    /// <summary>A whole person in one mesh.</summary>
    public static void Dressed(Shape s, Look look, string hair, int style)
    {
        PaintHead(s, look, hair, style);
        PaintBody(s, look);
        PaintHands(s, look);
        PaintFeet(s, look);
        if (look.Style != "bandit") return;
        s.Bone = Head;
        s.With(Hex(look.Trim)).Tube(new(0, 1.6f, 0.012f), new(0, 1.655f, 0.012f), [(0, 0.128f), (1, 0.149f)], 11, closed: false);
        s.Bone = "B_RightHand";
        // Weapons are modelled around their own origin. Move shifts that to B_RightHand's place in
        // Bones, and Home ends the shift so that later solids land where they say.
        Weapons.Sword(s.Move(0.28f, 0.84f, 0.02f), 0.55f, 1);
        s.Home();
    }

    /// <summary>
    /// Worn over the painted legs and bound to the hips alone, so it doesn't bend with the knees.
    /// </summary>
    public static void Robe(Shape s, Look look)
    {
        s.Bone = Hips;
        s.With(Hex(look.Cloth)).Tube(new(0, 1.02f, 0), new(0, 0.22f, 0), [(0, 0.15f), (0.4f, 0.19f), (1, 0.27f)], 13, flat: 0.85f, closed: false);
        s.With(Hex(look.Trim)).Tube(new(0, 0.27f, 0), new(0, 0.21f, 0), [(0, 0.263f), (1, 0.274f)], 13, flat: 0.85f, closed: false);
    }

    public static void OldStaff(Shape s, Look look)
    {
        s.Bone = "B_RightHand";
        // The pitch of -90 turns the staff from the direction in which weapons are modelled; Home
        // undoes it along with the shift.
        Weapons.Staff(s.Move(0.28f, 0.84f, 0.02f, pitch: -90), 1.7f, look.Style == "druid" ? "8fd05a" : "9fd8ff");
        s.Home();
    }

    /// <summary>
    /// Makes the mesh first, then a layout that joins it to the skeleton and the shared motions.
    /// The layout names ent_npc outright, so the bundle passed in has to be that one.
    /// </summary>
    static void Folk(BundleWriter bundle, string name, Look look, string hair, int style)
    {
        Part(bundle, name + "_body", s =>
        {
            Dressed(s, look, hair, style);
            // Dressed leaves the bone on whatever it painted last, so the apron needs the hips set
            // here. Robe and OldStaff choose their own.
            s.Bone = Hips;
            if (look.Style is "elder" or "druid" or "trader") Robe(s, look);
            if (look.Style == "smith") s.With(Hex("5a3d28")).Box(0, 0.92f, 0.17f, 0.3f, 0.72f, 0.03f, 0.8f);
            if (look.Style == "guard")
            {
                s.Bone = Head;
                s.With(Hex(look.Metal)).Ball(0, 1.74f, -0.005f, 0.168f, 0.14f, 0.172f, 12, 8).With(Hex(look.Trim)).Box(0, 1.87f, -0.02f, 0.03f, 0.1f, 0.24f, 0.6f);
                s.Bone = Chest;
                s.With(Hex(look.Metal)).Tube(new(0, 1.14f, 0), new(0, 1.45f, 0), [(0, 0.17f), (0.5f, 0.215f), (1, 0.13f)], 12, flat: 0.78f);
            }
            if (look.Style is "elder" or "druid") OldStaff(s, look);
            // Unlike the sword and staff, the hammer and the guard's spear are painted straight at
            // the hand's coordinates and need no Move.
            if (look.Style == "smith") { s.Bone = "B_RightHand"; s.With(Hex("6b4a2f")).Tube(new(0.28f, 0.84f, 0), new(0.28f, 0.84f, 0.35f), [(0, 0.02f), (1, 0.02f)], 6).With(Hex("6d737c")).Box(0.28f, 0.84f, 0.36f, 0.09f, 0.2f, 0.09f); }
            if (look.Style == "guard") { s.Bone = "B_RightHand"; s.With(Hex("6b4a2f")).Tube(new(0.28f, 0.02f, 0.06f), new(0.28f, 2.0f, 0.06f), [(0, 0.018f), (1, 0.018f)], 6).With(Hex("c4ccd6")).Tube(new(0.28f, 2.0f, 0.06f), new(0.28f, 2.28f, 0.06f), [(0, 0.02f), (0.25f, 0.055f), (1, 0.002f)], 6, flat: 0.3f); }
        });
        // The bones start at indent 4, beneath the model node, level with the skin that uses them.
        // Changing that number would hang them from another parent.
        bundle.Add("template", name, $"Node {name}\n  Node model\n    +Animator Set=ent_npc|folk\n{Tree(Bones, 4)}    Skin body Mesh=ent_npc|{name}_body SharedMaterials=ent_common|figure\n");
    }

    /// <summary>
    /// Paints at once into a fresh Shape, so no bone, colour or shift carries over from one part to
    /// the next.
    /// </summary>
    public static void Part(BundleWriter bundle, string name, Action<Shape> paint, string bundleName = "ent_player")
    {
        var shape = new Shape(Bones) { Variety = 0.03f };
        paint(shape);
        Models.Add(bundle, shape.ToMesh(name));
        bundle.Add("template", name, $"Skin {name} Mesh={bundleName}|{name} SharedMaterials=ent_common|figure\n");
    }

    /// <summary>The bones as nodes of a layout.</summary>
    public static string Tree(Skeleton skeleton, int indent)
    {
        var text = new System.Text.StringBuilder();
        // Goes through the whole list for children of the given parent and descends into each
        // before the next, so a bone's children follow directly below it. Two more spaces mark
        // each level: the pelvis at 4, the spine at 6.
        void Write(string parent, int depth)
        {
            for (var i = 0; i < skeleton.Bones.Count; i++)
            {
                if (skeleton.Bones[i].Parent != parent) continue;
                // Layout nodes are placed relative to their parents, whereas Bones holds positions
                // from the ground.
                var at = skeleton.Local(i);
                // Commas separate the three coordinates, so the decimal sign must be a point
                // whatever the machine's language.
                text.Append(' ', depth).Append(System.Globalization.CultureInfo.InvariantCulture, $"Node \"{skeleton.Bones[i].Name}\" at={at.X:0.####},{at.Y:0.####},{at.Z:0.####}\n");
                Write(skeleton.Bones[i].Name, depth + 2);
            }
        }
        // The empty name is the parent of the root bone, so this starts the whole tree.
        Write("", indent);
        return text.ToString();
    }
}
