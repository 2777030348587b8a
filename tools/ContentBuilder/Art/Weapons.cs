/*
 * Models the held weapons, one for each of four classes and five tiers, into the bundle
 * "ent_weapon". Make goes through the pairs and hands Models.Still a callback to Paint, which
 * moves the shape to the grip, draws the weapon of that class and sends the shape home. The tier
 * picks the colours and also adds a little size. Sword and Staff can be called alone, but then the
 * caller has to place the shape.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>What is held. Grips lie at the origin, blades point forward.</summary>
static class Weapons
{
    /// <summary>
    /// Colours by tier. Tiers count from 1, so entry 0 is only a filler, and a sixth tier needs a
    /// new entry in each of these lists.
    /// </summary>
    static readonly string[] Steel = ["", "b4bcc6", "c9d3de", "9fd3ff", "d4a8ff", "ffd27a"];
    static readonly string[] Grip = ["", "5a4030", "6b3a2e", "2f3f5c", "43285c", "6b2a1c"];

    public static void Sword(Shape s, float length, int tier)
    {
        s.With(Humans.Hex(Grip[tier])).Tube(new(0, 0, -0.09f), new(0, 0, 0.07f), [(0, 0.018f), (1, 0.016f)], 6);
        s.With(Humans.Hex("c8973f")).Box(0, 0, 0.08f, 0.04f, 0.15f, 0.025f).Ball(0, 0, -0.1f, 0.024f, 0.024f, 0.024f, 6, 4);
        s.With(Humans.Hex(Steel[tier])).Tube(new(0, 0, 0.09f), new(0, 0.03f, 0.09f + length), [(0, 0.036f), (0.8f, 0.03f), (1, 0.002f)], 6, flat: 0.25f);
    }

    /// <summary>
    /// The shaft reaches 0.45 of the length behind the grip and 0.5 before it, so the hand holds it
    /// a little behind the middle.
    /// </summary>
    public static void Staff(Shape s, float length, string glow)
    {
        s.With(Humans.Hex("6b4a34")).Tube(new(0, 0, -length * 0.45f), new(0, 0, length * 0.5f), [(0, 0.018f), (0.5f, 0.022f), (1, 0.026f)], 7);
        s.With(Humans.Hex("c8a24c")).Tube(new(0, 0, length * 0.46f), new(0, 0, length * 0.5f), [(0, 0.05f), (1, 0.035f)], 7);
        // Steps of 2.1 radians are about a third of a circle, so the three prongs stand evenly
        // around the glowing ball.
        for (var i = 0; i < 3; i++)
        {
            var (x, y) = (MathF.Cos(i * 2.1f) * 0.06f, MathF.Sin(i * 2.1f) * 0.06f);
            s.Tube(new(x * 0.4f, y * 0.4f, length * 0.5f), new(x, y, length * 0.5f + 0.14f), [(0, 0.016f), (0.6f, 0.014f), (1, 0.003f)], 5);
        }
        s.With(Humans.Hex(glow)).Ball(0, 0, length * 0.5f + 0.08f, 0.05f, 0.05f, 0.065f, 8, 6);
    }

    /// <summary>
    /// A class other than 1 to 4 draws nothing. The poses with a pitch pass the grip again, so a
    /// change to the grip must reach those calls too.
    /// </summary>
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
                    // Points on a parabola: k = 0 lies at z = 0.1, and k = 5 or -5 at y = 0.65 or
                    // -0.65 and z = -0.1625, which is where the string below is tied.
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
        // The copies are needed because a for loop has one variable for all its rounds: a callback
        // that ran later would otherwise see the final values.
        for (var c = 1; c <= 4; c++) for (var tier = 1; tier <= 5; tier++) { var (kind, rank) = (c, tier); Models.Still(bundle, $"weapon_{c}_{tier}", s => Paint(s, kind, rank), "ent_weapon"); }
    }
}
