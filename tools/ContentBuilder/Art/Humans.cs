using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>People: one skeleton, the parts that classes and townsfolk are put together from, and how they move.</summary>
static class Humans
{
    public const string Hips = "Bip001 Pelvis", Spine = "Bip001 Spine", Chest = "Bip001 Spine1", Neck = "Bip001 Neck", Head = "Bip001 Head";
    static string Arm(char side) => $"Bip001 {side} UpperArm";
    static string Fore(char side) => $"Bip001 {side} Forearm";
    static string Hand(char side) => $"Bip001 {side} Hand";
    static string Thigh(char side) => $"Bip001 {side} Thigh";
    static string Calf(char side) => $"Bip001 {side} Calf";
    static string Foot(char side) => $"Bip001 {side} Foot";
    static readonly char[] Sides = ['L', 'R'];

    public static readonly Skeleton Bones = new Skeleton()
        .Add(Hips, "", 0, 0.96f, 0).Add(Spine, Hips, 0, 1.1f, 0).Add(Chest, Spine, 0, 1.26f, 0).Add(Neck, Chest, 0, 1.47f, 0).Add(Head, Neck, 0, 1.55f, 0.01f)
        .Pair("Bip001 {0} UpperArm", Chest, 0.205f, 1.41f, 0).Pair("Bip001 {0} Forearm", "Bip001 {0} UpperArm", 0.25f, 1.15f, 0).Pair("Bip001 {0} Hand", "Bip001 {0} Forearm", 0.275f, 0.91f, 0.01f)
        .Add("B_LeftHand", "Bip001 L Hand", -0.28f, 0.84f, 0.02f).Add("B_RightHand", "Bip001 R Hand", 0.28f, 0.84f, 0.02f)
        .Pair("Bip001 {0} Thigh", Hips, 0.1f, 0.93f, 0).Pair("Bip001 {0} Calf", "Bip001 {0} Thigh", 0.105f, 0.51f, 0.005f).Pair("Bip001 {0} Foot", "Bip001 {0} Calf", 0.11f, 0.1f, -0.02f);

    public static Color Hex(string text) => Color.TryParse(text, out var color) ? color : throw new FormatException(text);

    /// <summary>How somebody is dressed: colours, breadth, and what sets him apart.</summary>
    public sealed record Look(string Skin, string Cloth, string Trim, string Leather, string Metal, float Breadth = 1, string Style = "");

    public static readonly Look[] Classes =
    [
        null!,
        new("e8b896", "5b2a33", "c8973f", "3a2b2a", "aeb6c2", 0.95f, "slayer"),
        new("eec3a2", "2f4a86", "d9b65a", "4b3a55", "c3cbe0", 0.9f, "wizard"),
        new("c98f68", "6b4a30", "b5452f", "4a3424", "8f959c", 1.22f, "berserker"),
        new("e2b088", "3f6b46", "caa35c", "54402b", "a7b0a4", 0.96f, "ranger"),
    ];

    static readonly string[][] Hair = [["2b2430", "b9532d", "e2c074"], ["f0e3c0", "3b2c5c", "7a3b24"], ["8c3a20", "22201f", "b8b4ad"], ["7a5a2e", "2f2a24", "d8a24f"]];

    public static void PaintHead(Shape s, Look look, string hair, int style)
    {
        s.Bone = Head;
        s.With(Hex(look.Skin));
        s.Ball(0, 1.67f, 0.015f, 0.135f, 0.155f, 0.14f, 12, 9);
        s.Ball(0, 1.635f, 0.15f, 0.018f, 0.024f, 0.024f, 6, 4);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            s.With(Hex(look.Skin)).Ball(side * 0.135f, 1.66f, 0.01f, 0.02f, 0.035f, 0.025f, 6, 4);
            s.With(Hex("f7f7f2")).Ball(side * 0.052f, 1.675f, 0.128f, 0.027f, 0.024f, 0.02f, 8, 5);
            s.With(Hex("2a3a4a")).Ball(side * 0.053f, 1.674f, 0.143f, 0.014f, 0.017f, 0.012f, 8, 5);
            s.With(Hex(hair)).Box(side * 0.053f, 1.712f, 0.142f, 0.055f, 0.012f, 0.02f);
        }
        s.With(Hex("9c5a4a")).Box(0, 1.594f, 0.136f, 0.05f, 0.008f, 0.02f);
        s.With(Hex(hair));
        s.Ball(0, 1.72f, -0.025f, 0.152f, 0.135f, 0.15f, 11, 8);
        if (style == 0) for (var i = -2; i <= 2; i++) s.Tube(new(i * 0.05f, 1.8f, 0.08f), new(i * 0.065f, 1.735f, 0.165f), [(0, 0.045f), (0.6f, 0.035f), (1, 0.006f)], 6);
        if (style == 1)
        {
            s.Tube(new(0, 1.74f, -0.13f), new(0, 1.42f, -0.2f), [(0, 0.06f), (0.25f, 0.075f), (0.7f, 0.05f), (1, 0.008f)], 7);
            for (var i = -1; i <= 1; i += 2) s.Tube(new(i * 0.12f, 1.78f, 0.06f), new(i * 0.15f, 1.58f, 0.07f), [(0, 0.045f), (0.6f, 0.03f), (1, 0.005f)], 6);
        }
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

    public static void PaintBody(Shape s, Look look)
    {
        var b = look.Breadth;
        s.Bone = Hips;
        s.With(Hex(look.Cloth)).Tube(new(0, 0.86f, 0), new(0, 1.12f, 0), [(0, 0.135f * b), (0.4f, 0.15f * b), (1, 0.128f * b)], 12, Spine, 0.78f);
        s.Bone = Spine;
        s.Tube(new(0, 1.08f, 0), new(0, 1.3f, 0), [(0, 0.128f * b), (0.5f, 0.14f * b), (1, 0.17f * b)], 12, Chest, 0.74f);
        s.Bone = Chest;
        s.Tube(new(0, 1.27f, 0), new(0, 1.49f, 0), [(0, 0.168f * b), (0.35f, 0.188f * b), (0.75f, 0.16f * b), (1, 0.07f)], 12, flat: 0.72f);
        s.With(Hex(look.Skin)).Tube(new(0, 1.45f, 0), new(0, 1.57f, 0.01f), [(0, 0.06f), (1, 0.055f)], 8);
        s.Bone = Hips;
        s.With(Hex(look.Leather)).Tube(new(0, 1.0f, 0), new(0, 1.055f, 0), [(0, 0.155f * b), (1, 0.15f * b)], 12, flat: 0.82f, closed: false);
        s.With(Hex(look.Trim)).Box(0, 1.028f, 0.127f * b, 0.06f, 0.05f, 0.02f);
        foreach (var side in Sides)
        {
            var x = side == 'R' ? 1 : -1;
            s.Bone = Arm(side);
            s.With(Hex(look.Style is "berserker" ? look.Skin : look.Cloth)).Tube(new(x * 0.19f * b, 1.43f, 0), new(x * 0.25f * b, 1.15f, 0), [(0, 0.07f * b), (0.35f, 0.066f * b), (0.8f, 0.052f * b), (1, 0.05f * b)], 8, Fore(side));
            s.Bone = Fore(side);
            s.With(Hex(look.Style is "berserker" or "ranger" ? look.Skin : look.Cloth)).Tube(new(x * 0.25f * b, 1.16f, 0), new(x * 0.275f * b, 0.97f, 0.01f), [(0, 0.05f * b), (0.4f, 0.05f * b), (1, 0.04f * b)], 8);
            s.Bone = Thigh(side);
            s.With(Hex(look.Leather)).Tube(new(x * 0.095f, 0.94f, 0), new(x * 0.105f, 0.51f, 0.005f), [(0, 0.092f * b), (0.35f, 0.088f * b), (0.8f, 0.064f * b), (1, 0.06f * b)], 9, Calf(side));
            s.Bone = Arm(side);
            if (look.Style is "slayer") s.With(Hex(look.Metal)).Ball(x * 0.215f, 1.44f, 0, 0.085f, 0.06f, 0.085f, 9, 6).With(Hex(look.Trim)).Ball(x * 0.228f, 1.475f, 0, 0.03f, 0.025f, 0.06f, 7, 5);
            if (look.Style is "berserker") s.With(Hex("7d6a57")).Rock(new(x * 0.25f, 1.46f, -0.01f), new(0.13f, 0.08f, 0.13f), 3 + x, 8, 5);
        }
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
            for (var i = 0; i < 4; i++) s.With(Hex("e9e2cf")).Tube(new(0.15f + i * 0.015f, 1.5f, -0.15f + i * 0.012f), new(0.2f + i * 0.015f, 1.61f, -0.15f + i * 0.012f), [(0, 0.008f), (1, 0.016f)], 4);
            s.With(Hex(look.Cloth)).Tube(new(0, 1.44f, -0.1f), new(0, 0.6f, -0.25f), [(0, 0.15f), (0.5f, 0.21f), (1, 0.23f)], 9, flat: 0.15f);
        }
    }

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
            s.With(Hex(look.Leather)).Tube(new(x * 0.105f, 0.52f, 0.005f), new(x * 0.11f, 0.1f, -0.015f), [(0, 0.063f * look.Breadth), (0.3f, 0.068f * look.Breadth), (0.8f, 0.05f), (1, 0.052f)], 9, Foot(side));
            s.With(Hex(look.Trim)).Tube(new(x * 0.105f, 0.45f, 0.003f), new(x * 0.105f, 0.42f, 0.002f), [(0, 0.074f * look.Breadth), (1, 0.073f * look.Breadth)], 9, closed: false);
            s.Bone = Foot(side);
            s.With(Hex(look.Leather)).Ball(x * 0.112f, 0.055f, 0.035f, 0.055f, 0.058f, 0.125f, 9, 6).With(Hex("2a221d")).Box(x * 0.112f, 0.012f, 0.035f, 0.1f, 0.024f, 0.24f);
        }
    }

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_player");
        for (var c = 1; c <= 4; c++)
            for (var head = 0; head < 3; head++)
            {
                var look = Classes[c];
                Part(bundle, $"part_{c}_2_{head}", s => PaintHead(s, look, Hair[c - 1][head], head));
                Part(bundle, $"part_{c}_3_{head}", s => PaintBody(s, look));
                Part(bundle, $"part_{c}_4_{head}", s => PaintHands(s, look));
                Part(bundle, $"part_{c}_5_{head}", s => PaintFeet(s, look));
                Models.Still(bundle, $"part_{c}_1_{head}", s => Weapons.Paint(s, c, 1));
            }
        var moves = Moves(playable: true);
        moves.Save(bundle, "player", "Idle", "player");
        for (var c = 1; c <= 4; c++) bundle.Add("template", $"player_{c}", $"Node player_{c}\n  Node model\n    +Animator Set=ent_player|player\n{Tree(Bones, 4)}");

        var folk = build.Bundle("ent_npc");
        Moves(playable: false).Save(folk, "folk", "Idle", "folk");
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
        Weapons.Sword(s.Move(0.28f, 0.84f, 0.02f), 0.55f, 1);
        s.Home();
    }

    public static void Robe(Shape s, Look look)
    {
        s.Bone = Hips;
        s.With(Hex(look.Cloth)).Tube(new(0, 1.02f, 0), new(0, 0.22f, 0), [(0, 0.15f), (0.4f, 0.19f), (1, 0.27f)], 13, flat: 0.85f, closed: false);
        s.With(Hex(look.Trim)).Tube(new(0, 0.27f, 0), new(0, 0.21f, 0), [(0, 0.263f), (1, 0.274f)], 13, flat: 0.85f, closed: false);
    }

    public static void OldStaff(Shape s, Look look)
    {
        s.Bone = "B_RightHand";
        Weapons.Staff(s.Move(0.28f, 0.84f, 0.02f, pitch: -90), 1.7f, look.Style == "druid" ? "8fd05a" : "9fd8ff");
        s.Home();
    }

    static void Folk(BundleWriter bundle, string name, Look look, string hair, int style)
    {
        Part(bundle, name + "_body", s =>
        {
            Dressed(s, look, hair, style);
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
            if (look.Style == "smith") { s.Bone = "B_RightHand"; s.With(Hex("6b4a2f")).Tube(new(0.28f, 0.84f, 0), new(0.28f, 0.84f, 0.35f), [(0, 0.02f), (1, 0.02f)], 6).With(Hex("6d737c")).Box(0.28f, 0.84f, 0.36f, 0.09f, 0.2f, 0.09f); }
            if (look.Style == "guard") { s.Bone = "B_RightHand"; s.With(Hex("6b4a2f")).Tube(new(0.28f, 0.02f, 0.06f), new(0.28f, 2.0f, 0.06f), [(0, 0.018f), (1, 0.018f)], 6).With(Hex("c4ccd6")).Tube(new(0.28f, 2.0f, 0.06f), new(0.28f, 2.28f, 0.06f), [(0, 0.02f), (0.25f, 0.055f), (1, 0.002f)], 6, flat: 0.3f); }
        });
        bundle.Add("template", name, $"Node {name}\n  Node model\n    +Animator Set=ent_npc|folk\n{Tree(Bones, 4)}    Skin body Mesh=ent_npc|{name}_body SharedMaterials=ent_common|figure\n");
    }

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
        void Write(string parent, int depth)
        {
            for (var i = 0; i < skeleton.Bones.Count; i++)
            {
                if (skeleton.Bones[i].Parent != parent) continue;
                var at = skeleton.Local(i);
                text.Append(' ', depth).Append(System.Globalization.CultureInfo.InvariantCulture, $"Node \"{skeleton.Bones[i].Name}\" at={at.X:0.####},{at.Y:0.####},{at.Z:0.####}\n");
                Write(skeleton.Bones[i].Name, depth + 2);
            }
        }
        Write("", indent);
        return text.ToString();
    }

    // ---- Movement. Positive pitch leans or swings back below a joint's own height; negative brings a limb forward.

    static Pose Stand(float breath = 0) => new Pose { Root = new(0, -0.012f + breath * 0.006f, 0) }
        .Turn(Arm('L'), 6, 0, -9).Turn(Arm('R'), 6, 0, 9).Turn(Fore('L'), -22).Turn(Fore('R'), -22).Turn(Chest, breath * 1.5f).Turn(Head, -breath)
        .Turn(Thigh('L'), -3, 0, -3).Turn(Thigh('R'), -3, 0, 3).Turn(Calf('L'), 6).Turn(Calf('R'), 6).Turn(Foot('L'), -3).Turn(Foot('R'), -3);

    static Pose Ready(float breath = 0) => new Pose { Root = new(0, -0.07f + breath * 0.008f, 0) }
        .Turn(Hips, 0, -18).Turn(Spine, 8, 6).Turn(Chest, 6 + breath * 2, 8).Turn(Head, -10, 4)
        .Turn(Arm('L'), -32, 0, -18).Turn(Arm('R'), -22, 0, 22).Turn(Fore('L'), -62).Turn(Fore('R'), -58)
        .Turn(Thigh('L'), -32, 0, -8).Turn(Thigh('R'), 10, 14, 10).Turn(Calf('L'), 38).Turn(Calf('R'), 26).Turn(Foot('L'), -6).Turn(Foot('R'), -30);

    static Pose Stride(float t, float swing, float knee, float lean, float arms, float bob, bool armed)
    {
        var phase = t * MathF.Tau;
        var pose = new Pose { Root = new(0, -0.035f + MathF.Abs(MathF.Sin(phase)) * bob - bob * 0.5f, 0) };
        pose.Turn(Hips, lean * 0.3f, MathF.Sin(phase) * 7, MathF.Cos(phase) * 2.5f).Turn(Spine, lean * 0.4f, -MathF.Sin(phase) * 6).Turn(Chest, lean * 0.3f, -MathF.Sin(phase) * 8).Turn(Head, -lean * 0.8f, MathF.Sin(phase) * 5);
        foreach (var side in Sides)
        {
            var p = side == 'L' ? phase : phase + MathF.PI;
            var forward = MathF.Sin(p);
            // The knee folds while the leg comes forward.
            var fold = MathF.Max(0, MathF.Cos(p)) * knee + 8;
            pose.Turn(Thigh(side), -forward * swing - knee * 0.1f).Turn(Calf(side), fold).Turn(Foot(side), forward * 14 - fold * 0.12f);
            var opposite = -forward;
            if (armed && side == 'R') pose.Turn(Arm(side), 18 - opposite * arms * 0.4f, 0, 14).Turn(Fore(side), -52 - opposite * 8);
            else pose.Turn(Arm(side), -opposite * arms, 0, side == 'L' ? -9 : 9).Turn(Fore(side), -45 - MathF.Max(0, opposite) * 30);
        }
        return pose;
    }

    /// <summary>One arm's cut: drawn back, through, and out, with hips and chest behind it.</summary>
    static (float, Pose)[] Cut(char side, float from, float to, float height, float step)
    {
        var s = side == 'R' ? 1 : -1;
        var other = side == 'R' ? 'L' : 'R';
        Pose Strike(float turn, float arm, float fore, float down, float lunge) => Ready()
            .Turn(Chest, down, turn * 0.6f).Turn(Spine, down * 0.6f, turn * 0.4f).Turn(Hips, 0, turn * 0.25f)
            .Turn(Arm(side), arm, 0, s * (from > 0 ? 20 : 5)).Turn(Fore(side), fore).Turn(Arm(other), 14).Turn(Thigh('L'), -lunge).Turn(Calf('L'), lunge * 0.5f).Turn(Thigh('R'), lunge * 0.6f);
        return [(0, Ready()), (0.22f, Strike(s * from, -height, -20, -6, 0)), (0.42f, Strike(-s * to, -62, 48, 14, step)), (0.6f, Strike(-s * to * 1.15f, -36, 40, 12, step)), (1, Ready())];
    }

    static (float, Pose)[] Spin(float turns)
    {
        Pose Turned(float yaw, float low) => Ready().Turn(Hips, 0, yaw).Turn(Arm('L'), -50, 0, -60).Turn(Arm('R'), -50, 0, 60).Turn(Fore('L'), 45).Turn(Fore('R'), 45).Turn(Chest, low);
        return [(0, Ready()), (0.2f, Turned(-40, 12)), (0.7f, Turned(360 * turns, 4)), (1, Ready().Turn(Hips, 0, 360 * turns))];
    }

    static (float, Pose)[] Raise(float both)
    {
        var up = Ready().Turn(Arm('R'), -120, 0, 10).Turn(Fore('R'), 40).Turn(Arm('L'), -120 * both, 0, -10).Turn(Fore('L'), 40 * both).Turn(Chest, -16).Turn(Head, -14);
        var down = Ready().Turn(Arm('R'), -45, 0, 0).Turn(Fore('R'), 50).Turn(Arm('L'), -45 * both).Turn(Fore('L'), 50 * both).Turn(Chest, 22).Turn(Spine, 10).Turn(Thigh('L'), -16).Turn(Calf('L'), 14);
        return [(0, Ready()), (0.3f, up), (0.45f, down), (0.7f, down), (1, Ready())];
    }

    static Pose Fallen => new Pose { Root = new(0, -0.82f, -0.1f) }.Turn(Hips, -86, 12).Turn(Arm('L'), -20, 0, -60).Turn(Arm('R'), -10, 0, 70).Turn(Thigh('L'), -14, 0, -12).Turn(Thigh('R'), -4, 0, 14).Turn(Calf('L'), 34).Turn(Head, 6, 24);

    /// <summary>What enemies on two legs do; heavy ones take their time.</summary>
    public static Motions Brute(float weight)
    {
        var fist = Cut('R', 60, 46, 110, 16);
        return new Motions(Bones, Hips).Add("Idle", 2.2f * weight, true, t => Ready(MathF.Sin(t * MathF.Tau))).Add("Walk", 1.05f * weight, true, t => Stride(t, 24, 34, 6, 18, 0.03f, false)).Add("Run", 0.66f * weight, true, t => Stride(t, 40, 74, 14, 36, 0.06f, true))
            .Keys("Attack00", 1, false, weight > 1.2f ? Raise(1) : fist).Keys("Damage00", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -16, 16).Turn(Head, -10)), (1, Ready())).Same("Damage01", "Damage00").Same("Damage_Down", "Damage00", 0.6f)
            .Keys("Death00", 1.3f, false, (0, Ready()), (0.7f, Fallen), (1, Fallen)).Keys("Spawn", 0.8f, false, (0, Fallen), (1, Ready())).Same("Idle_Battle", "Idle", 1.3f);
    }

    /// <summary>What a hero in another body does besides.</summary>
    public static Motions Guise(float weight)
    {
        var (crouch, leap) = (Ready().Turn(Thigh('L'), -30).Turn(Thigh('R'), -40).Turn(Calf('L'), 50).Turn(Calf('R'), 56).Turn(Chest, 16), Stand().Turn(Thigh('L'), -52).Turn(Calf('L'), 74).Turn(Thigh('R'), -12).Turn(Calf('R'), 44).Turn(Arm('L'), -60, 0, -20).Turn(Arm('R'), -60, 0, 20));
        (crouch.Root, leap.Root) = (new(0, -0.2f, 0), new(0, 0.55f, 0));
        return Brute(weight).Keys("Jump", 0.9f * weight, false, (0, Ready()), (0.2f, crouch), (0.5f, leap), (0.85f, crouch), (1, Ready())).Same("BattleJump", "Jump")
            .Add("Gather", 1.5f, true, t => Ready().Turn(Chest, 34).Turn(Spine, 16).Turn(Arm('R'), -50 + MathF.Sin(t * MathF.Tau) * 14).Turn(Head, 6)).Add("CC_Stun", 1.6f, true, t => Stand().Turn(Head, 18, MathF.Sin(t * MathF.Tau) * 16)).Same("CC_Paralysis", "CC_Stun");
    }

    static Motions Moves(bool playable)
    {
        var m = new Motions(Bones, Hips);
        m.Add("Idle", 3.2f, true, t => Stand(MathF.Sin(t * MathF.Tau)));
        m.Keys("Talk01", 3, true, (0, Stand()), (0.2f, Stand().Turn(Arm('R'), -38, 0, 8).Turn(Fore('R'), -40).Turn(Head, 4, -6)), (0.45f, Stand().Turn(Arm('R'), -30, 0, 20).Turn(Fore('R'), -30).Turn(Head, -4, 6)), (0.7f, Stand().Turn(Arm('L'), -30, 0, -14).Turn(Fore('L'), -40).Turn(Head, 5)), (1, Stand()));
        m.Same("Talk", "Talk01");
        m.Keys("IdleAction", 4, false, (0, Stand()), (0.25f, Stand().Turn(Head, 0, 34).Turn(Chest, 0, 12)), (0.6f, Stand().Turn(Head, 0, -34).Turn(Chest, 0, -12)), (1, Stand()));
        m.Same("Idle01", "IdleAction");
        m.Add("Walk", 1.05f, true, t => Stride(t, 24, 34, 3, 20, 0.025f, false));
        if (!playable) return m.Same("Run", "Walk", 1.5f);
        m.Add("Idle_Battle", 1.8f, true, t => Ready(MathF.Sin(t * MathF.Tau)));
        m.Add("Run", 0.66f, true, t => Stride(t, 42, 84, 12, 44, 0.07f, false));
        m.Add("BattleRun", 0.62f, true, t => Stride(t, 42, 84, 18, 40, 0.06f, true));
        m.Add("FastRun", 0.52f, true, t => Stride(t, 50, 98, 24, 52, 0.08f, false));
        m.Same("NFastRun", "FastRun");
        var leap = Stand().Turn(Thigh('L'), -52).Turn(Calf('L'), 74).Turn(Thigh('R'), -12).Turn(Calf('R'), 44).Turn(Arm('L'), -60, 0, -20).Turn(Arm('R'), -60, 0, 20);
        leap.Root = new(0, 0.65f, 0);
        var crouch = Stand().Turn(Thigh('L'), -50).Turn(Thigh('R'), -50).Turn(Calf('L'), 82).Turn(Calf('R'), 82).Turn(Chest, 20).Turn(Arm('L'), 30).Turn(Arm('R'), 30);
        crouch.Root = new(0, -0.2f, 0);
        m.Keys("Jump", 0.8f, false, (0, Stand()), (0.15f, crouch), (0.5f, leap), (0.85f, crouch), (1, Stand()));
        m.Same("BattleJump", "Jump");
        m.Keys("Attack00", 0.72f, false, Cut('R', 55, 50, 95, 10)).Keys("Attack01", 0.72f, false, Cut('L', 55, 50, 95, 14)).Keys("Attack02", 0.76f, false, Cut('R', -40, -45, 60, 18)).Keys("Attack03", 0.95f, false, Raise(1));
        m.Keys("Skill01", 1, false, Cut('R', 75, 65, 120, 24)).Keys("Skill02", 1, false, Spin(1));
        var dash = Ready().Turn(Spine, 24).Turn(Arm('L'), 60).Turn(Arm('R'), -60).Turn(Fore('R'), 50).Turn(Thigh('L'), -46).Turn(Thigh('R'), 38);
        m.Keys("Skill03", 1.1f, false, (0, Ready()), (0.12f, crouch), (0.4f, dash), (0.6f, dash), (1, Ready()));
        m.Keys("Skill04", 1.2f, false, Raise(1)).Keys("Skill05", 1.25f, false, Spin(2)).Keys("Skill06", 1.4f, false, [.. Raise(1).Select(key => (key.Item1, key.Item2))]);
        var roll = new Pose { Root = new(0, -0.45f, 0) }.Turn(Hips, 180).Turn(Spine, 40).Turn(Chest, 30).Turn(Thigh('L'), -110).Turn(Thigh('R'), -110).Turn(Calf('L'), 120).Turn(Calf('R'), 120).Turn(Arm('L'), -60).Turn(Arm('R'), -60);
        m.Keys("Evade", 0.55f, false, (0, crouch), (0.5f, roll), (1, Ready().Turn(Hips, 360)));
        m.Keys("Evade_Back", 0.5f, false, (0, crouch), (0.5f, leap), (1, Ready()));
        m.Keys("Damage00", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -16, 16).Turn(Head, -10)), (1, Ready())).Keys("Damage01", 0.42f, false, (0, Ready()), (0.25f, Ready().Turn(Chest, -12, -18).Turn(Head, -8)), (1, Ready()));
        m.Keys("Damage_Down", 1.4f, false, (0, Ready()), (0.25f, Fallen), (0.65f, Fallen), (0.85f, crouch), (1, Ready()));
        var kneel = Stand().Turn(Thigh('L'), -70).Turn(Calf('L'), 96).Turn(Thigh('R'), 12).Turn(Calf('R'), 78).Turn(Chest, 26);
        kneel.Root = new(0, -0.42f, 0);
        m.Keys("Death00", 1.5f, false, (0, Ready()), (0.35f, kneel), (0.75f, Fallen), (1, Fallen));
        m.Add("CC_Stun", 1.6f, true, t => Stand().Turn(Head, 18, MathF.Sin(t * MathF.Tau) * 16).Turn(Chest, 12, 0, MathF.Sin(t * MathF.Tau) * 4)).Same("CC_Paralysis", "CC_Stun");
        m.Add("Gather", 1.3f, true, t => Pose.Blend(kneel, kneel, 0).Turn(Arm('L'), 0).Turn(Arm('R'), -50 + MathF.Sin(t * MathF.Tau) * 14, 0, 4).Turn(Head, 16));
        m.Add("Channel_Change", 2, true, t => Stand().Turn(Arm('L'), -70, 0, -24).Turn(Arm('R'), -70, 0, 24).Turn(Head, -14 + MathF.Sin(t * MathF.Tau) * 3));
        m.Add("SelectIdle", 3, true, t => Ready(MathF.Sin(t * MathF.Tau)).Turn(Hips, 0, 14).Turn(Head, 4, -8)).Same("SelectChar", "SelectIdle");
        m.Keys("SelectAction", 2.2f, false, (0, Ready()), (0.2f, Cut('R', 60, 50, 110, 14)[1].Item2), (0.32f, Cut('R', 60, 50, 110, 14)[2].Item2), (0.5f, Spin(1)[1].Item2), (0.75f, Raise(1)[1].Item2), (1, Ready()));
        m.Keys("StartAction", 2.4f, false, (0, crouch), (0.2f, leap), (0.4f, Cut('R', 60, 50, 110, 14)[2].Item2), (0.6f, Cut('L', 60, 50, 110, 14)[2].Item2), (0.8f, Raise(1)[1].Item2), (1, Ready()));
        m.Add("Vehicle_Idle", 2, true, t => Stand(MathF.Sin(t * MathF.Tau)).Turn(Thigh('L'), -62, 0, -26).Turn(Thigh('R'), -62, 0, 26).Turn(Calf('L'), 62).Turn(Calf('R'), 62).Turn(Arm('L'), -30).Turn(Arm('R'), -30));
        m.Same("Vehicle_Run", "Vehicle_Idle", 2).Same("Vehicle_IdleAction", "Vehicle_Idle");
        m.Add("SocialHello", 2, false, t => Stand().Turn(Arm('R'), -130 * MathF.Sin(MathF.Min(1, t * 4) * MathF.PI / 2) * (t > 0.85f ? (1 - t) / 0.15f : 1), 0, 20 + MathF.Sin(t * 24) * 12));
        return m;
    }
}

/// <summary>What is held. Grips lie at the origin, blades point forward.</summary>
static class Weapons
{
    static readonly string[] Steel = ["", "b4bcc6", "c9d3de", "9fd3ff", "d4a8ff", "ffd27a"];
    static readonly string[] Grip = ["", "5a4030", "6b3a2e", "2f3f5c", "43285c", "6b2a1c"];

    public static void Sword(Shape s, float length, int tier)
    {
        s.With(Humans.Hex(Grip[tier])).Tube(new(0, 0, -0.09f), new(0, 0, 0.07f), [(0, 0.018f), (1, 0.016f)], 6);
        s.With(Humans.Hex("c8973f")).Box(0, 0, 0.08f, 0.04f, 0.15f, 0.025f).Ball(0, 0, -0.1f, 0.024f, 0.024f, 0.024f, 6, 4);
        s.With(Humans.Hex(Steel[tier])).Tube(new(0, 0, 0.09f), new(0, 0.03f, 0.09f + length), [(0, 0.036f), (0.8f, 0.03f), (1, 0.002f)], 6, flat: 0.25f);
    }

    public static void Staff(Shape s, float length, string glow)
    {
        s.With(Humans.Hex("6b4a34")).Tube(new(0, 0, -length * 0.45f), new(0, 0, length * 0.5f), [(0, 0.018f), (0.5f, 0.022f), (1, 0.026f)], 7);
        s.With(Humans.Hex("c8a24c")).Tube(new(0, 0, length * 0.46f), new(0, 0, length * 0.5f), [(0, 0.05f), (1, 0.035f)], 7);
        for (var i = 0; i < 3; i++)
        {
            var (x, y) = (MathF.Cos(i * 2.1f) * 0.06f, MathF.Sin(i * 2.1f) * 0.06f);
            s.Tube(new(x * 0.4f, y * 0.4f, length * 0.5f), new(x, y, length * 0.5f + 0.14f), [(0, 0.016f), (0.6f, 0.014f), (1, 0.003f)], 5);
        }
        s.With(Humans.Hex(glow)).Ball(0, 0, length * 0.5f + 0.08f, 0.05f, 0.05f, 0.065f, 8, 6);
    }

    public static void Paint(Shape s, int c, int tier, Vector3 grip = default)
    {
        s.Move(grip.X, grip.Y, grip.Z);
        switch (c)
        {
            case 1: Sword(s, 0.62f + tier * 0.04f, tier); break;
            case 2: Staff(s.Move(grip.X, grip.Y, grip.Z, pitch: -62), 1.5f + tier * 0.04f, new[] { "", "7fd4ff", "7fffcb", "9f8cff", "ff8cd0", "ffcf5a" }[tier]); break;
            case 3:
                s.Move(grip.X, grip.Y, grip.Z, pitch: -34);
                s.With(Humans.Hex("5a4030")).Tube(new(0, 0, -0.35f), new(0, 0, 0.85f), [(0, 0.022f), (1, 0.024f)], 7);
                s.With(Humans.Hex(Steel[tier])).Box(0, 0.16f, 0.74f, 0.035f, 0.22f + tier * 0.02f, 0.2f, 0.6f, 1.9f).With(Humans.Hex("c8973f")).Box(0, 0, 0.74f, 0.06f, 0.12f, 0.2f);
                s.With(Humans.Hex(Steel[tier])).Box(0, -0.13f, 0.74f, 0.03f, 0.14f, 0.12f, 1, 0.4f);
                break;
            case 4:
                s.With(Humans.Hex(new[] { "", "7a5430", "8a3f2c", "3f6b58", "5c3f7a", "b08a3a" }[tier]));
                for (var i = -5; i < 5; i++)
                {
                    Vector3 P(int k) => new(0, k * 0.13f, 0.1f - k * k * 0.0105f);
                    s.Tube(P(i), P(i + 1), [(0, 0.022f - MathF.Abs(i) * 0.002f), (1, 0.022f - MathF.Abs(i + 1) * 0.002f)], 6);
                }
                s.With(Humans.Hex("e8e2d0")).Tube(new(0, -0.65f, -0.162f), new(0, 0.65f, -0.162f), [(0, 0.003f), (1, 0.003f)], 4);
                break;
        }
        s.Home();
    }

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_weapon");
        for (var c = 1; c <= 4; c++) for (var tier = 1; tier <= 5; tier++) { var (kind, rank) = (c, tier); Models.Still(bundle, $"weapon_{c}_{tier}", s => Paint(s, kind, rank), "ent_weapon"); }
    }
}
