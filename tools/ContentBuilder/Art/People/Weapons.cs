/*
 * Builds swords, staves, axes, bows and a spear's head as meshes, by adding tubes, balls, gems and
 * flat plates to the Shape passed in. Make is the entry for the bundle: for each of five tiers it
 * registers a pair of swords as a skinned part and the other three kinds as still models. Both
 * routes go through Paint, which sets the pose of the grip, runs the kind's method and calls Home.
 * The kinds share Blade, Plate, Gem and Hilt, where z runs along the weapon, y is a blade's height
 * and x its thickness. Colour and glow are state of the Shape, so With comes before each piece.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Weapons and other things in hands. The grip is at the origin, and blades point forward. Weapons of higher tiers have more parts
/// that glow.</summary>
static class Weapons
{
    /// <summary>The colours of a tier: steel, its edge, the fittings, the grip, and the gems.</summary>
    sealed record Metal(string Steel, string Edge, string Gold, string Grip, string Gem);

    /// <summary>
    /// Indexed by the tier itself, 1 to 5. Entry 0 only fills the gap: tier 0 would yield a null
    /// Metal that fails on first use, and tier 6 is out of range.
    /// </summary>
    static readonly Metal[] Tiers =
    [
        null!,
        new("8e959e", "d8dee4", "8a6a3c", "5a4030", "9fb8c8"),
        new("a4b0bc", "eef4f8", "c08a3c", "6b2f26", "ff7a4a"),
        new("6f9cc4", "d4f2ff", "d8dce8", "27365c", "6fe0ff"),
        new("6a5a8e", "e4ccff", "c8a0e8", "2c1c40", "d070ff"),
        new("d8a440", "fff4c0", "fff0b8", "7a1f1c", "ffd24a"),
    ];

    /// <summary>How strongly a gem glows.</summary>
    const float Shine = 0.9f;

    /// <summary>A quad that faces the direction of <paramref name="out_"/>.</summary>
    static void Quad(Shape s, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 out_)
    {
        // The cross products of triangles a, b, c and a, c, d are added, so if one has no area, as
        // at a blade's tip, the other still decides. Callers may thus pass the corners in either
        // order, which mirrored pieces rely on.
        if (Vector3.Dot(Vector3.Cross(b - a, c - a) + Vector3.Cross(c - a, d - a), out_) >= 0)
            s.Face(a, b, c, d);
        else
            s.Face(a, d, c, b);
    }

    /// <summary>A blade with a groove. Its rows run from the guard to the tip, each with its extent up and down.</summary>
    static void Blade(
        Shape s,
        ReadOnlySpan<(float Z, float Up, float Down)> rows,
        float thick,
        Color steel,
        Color edge,
        Color core,
        float wide = 0.4f,
        float light = 0
    )
    {
        // Each pair of neighbouring rows gives two flanks of three strips: upper edge, groove,
        // lower edge. The rows have to run in order of z, or the blade folds back over itself;
        // fewer than two rows draw nothing.
        for (var i = 0; i + 1 < rows.Length; i++)
        {
            var (a, b) = (rows[i], rows[i + 1]);
            // Where a blade is less than 1/24 high, about 0.042, its thickness shrinks in
            // proportion, so that tips end thin. The spear's first row is 0.024 high: 0.024 * 24 =
            // 0.576, and 0.576 * 0.009 gives 0.0052.
            var (ta, tb) = (thick * MathF.Min(1, (a.Up + a.Down) * 24), thick * MathF.Min(1, (b.Up + b.Down) * 24));
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            {
                // A share of 1 or -1 lies on the rim, where x is 0, so that both flanks meet in
                // one sharp line. Down counts downwards, so a negative Down lifts the lower edge
                // above the axis: the tip of the sword's tier 3, with 0.5w and -0.4w, spans y from
                // 0.4w to 0.5w.
                Vector3 P((float Z, float Up, float Down) row, float t, float share) =>
                    new(x * (MathF.Abs(share) > 0.9f ? 0 : t), share > 0 ? row.Up * share : row.Down * share, row.Z);
                var side = new Vector3(x, 0, 0);
                Quad(s.With(edge), P(a, ta, 1), P(b, tb, 1), P(b, tb, wide), P(a, ta, wide), side);
                // A core in the steel's own colour counts as no groove, so light is ignored for
                // it.
                Quad(s.With(core, glow: core == steel ? 0 : light), P(a, ta, wide), P(b, tb, wide), P(b, tb, -wide), P(a, ta, -wide), side);
                Quad(s.With(edge), P(a, ta, -wide), P(b, tb, -wide), P(b, tb, -1), P(a, ta, -1), side);
            }
        }
    }

    /// <summary>A flat piece with sharp rims: an axe blade, a wing of a guard, a leaf. Its outline lies in the plane of z and y.</summary>
    static void Plate(
        Shape s,
        Vector2 center,
        ReadOnlySpan<Vector2> rim,
        float thick,
        float inset,
        Color face,
        Color edge,
        float x = 0,
        float glow = 0
    )
    {
        // On both sides, each edge of the rim gives a bevel up to a smaller outline and a triangle
        // from there to the center. The center has to see the whole rim in straight lines, or
        // triangles overlap. The modulo joins the last point to the first, so callers don't repeat
        // it.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            for (var i = 0; i < rim.Length; i++)
            {
                var (a, b) = (rim[i], rim[(i + 1) % rim.Length]);
                // An inset of 0 keeps the inner outline on the rim and 1 pulls it into the center.
                // With 0.36, a rim point 0.1 away from the center moves in by 0.036.
                var (ia, ib) = (Vector2.Lerp(a, center, inset), Vector2.Lerp(b, center, inset));
                Vector3 P(Vector2 p, float t) => new(x + side * t, p.Y, p.X);
                Quad(s.With(edge, glow: glow), P(a, 0), P(b, 0), P(ib, thick), P(ia, thick), new(side, 0, 0));
                s.With(face, glow: glow);
                // Callers mirror an outline by passing y as 1 and -1, which reverses its direction
                // of travel. The order of the corners is therefore chosen by a test and not fixed.
                if (Vector3.Dot(Vector3.Cross(P(ib, thick) - P(ia, thick), P(center, thick) - P(ia, thick)), new(side, 0, 0)) > 0)
                    s.Face(P(ia, thick), P(ib, thick), P(center, thick));
                else
                    s.Face(P(ib, thick), P(ia, thick), P(center, thick));
            }
    }

    /// <summary>
    /// Two six-sided pyramids on a shared hexagon, the rear one 0.7 times as long. The sword's
    /// pommel at z -0.105 with a length of 0.024 reaches forward to -0.081, just inside the grip
    /// that starts at -0.085. The glow set here stays on the Shape, so the next piece needs its own
    /// With.
    /// </summary>
    static void Gem(Shape s, Vector3 at, float size, float length, Color paint)
    {
        s.With(paint, glow: Shine);
        for (var i = 0; i < 6; i++)
        {
            Vector3 P(int k) => at + new Vector3(MathF.Cos(k * MathF.Tau / 6) * size, MathF.Sin(k * MathF.Tau / 6) * size, 0);
            s.Outward(at, P(i), P(i + 1), at + new Vector3(0, 0, length));
            s.Outward(at, P(i), P(i + 1), at - new Vector3(0, 0, length * 0.7f));
        }
    }

    /// <summary>
    /// The grip swells in the middle to 1.08 times its thickness, and the rings' 1.16 keeps them
    /// outside it everywhere. They sit at 20, 50 and 80 percent of the length: for the sword, from
    /// -0.085 to 0.06, that is z -0.056, -0.0125 and 0.031.
    /// </summary>
    static void Hilt(Shape s, Metal m, float from, float to, float thick)
    {
        s.With(C(m.Grip)).Tube(new(0, 0, from), new(0, 0, to), [(0, thick * 0.92f), (0.5f, thick * 1.08f), (1, thick * 0.95f)], 7);
        for (var i = 0; i < 3; i++)
        {
            var z = from + (to - from) * (0.2f + i * 0.3f);
            s.With(C(m.Gold)).Tube(new(0, 0, z), new(0, 0, z + 0.007f), [(0, thick * 1.16f), (1, thick * 1.16f)], 7, closed: false);
        }
    }

    /// <summary>
    /// Length counts from z 0.1, so the tip is at 0.1 + length. The blade itself starts at 0.095,
    /// behind the guard's front end at 0.098 or 0.11, so that no gap shows between them.
    /// </summary>
    public static void Sword(Shape s, float length, int tier)
    {
        var m = Tiers[tier];
        var (steel, edge, gold) = (C(m.Steel), C(m.Edge), C(m.Gold));
        Hilt(s, m, -0.085f, 0.06f, 0.0155f);
        Gem(s, new(0, 0, -0.105f), 0.019f + tier * 0.001f, 0.024f, C(tier > 1 ? m.Gem : m.Gold));
        // The guard's wings grow with the tier.
        var wing = 0.062f + tier * 0.008f;
        // Both wings' outlines start and end at y 0, so the two plates meet along the middle of
        // the guard.
        foreach (var y in (ReadOnlySpan<int>)[-1, 1])
            Plate(
                s,
                new(0.078f, y * wing * 0.45f),
                tier < 3
                    ? [new(0.062f, 0), new(0.066f, y * wing), new(0.09f, y * wing * 1.05f), new(0.098f, 0)]
                    :
                    [
                        new(0.06f, 0),
                        new(0.07f, y * wing * 0.7f),
                        new(0.05f, y * wing * 1.2f),
                        new(0.12f, y * wing * 1.3f),
                        new(0.1f, y * wing * 0.6f),
                        new(0.11f, 0),
                    ],
                0.012f,
                0.45f,
                gold,
                Color.Lerp(gold, Color.White, 0.3f)
            );
        // The balls' middle at 0.013 is just beyond the guard's half thickness of 0.012, so they
        // stand out on both sides.
        if (tier > 1)
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                s.With(C(m.Gem), glow: Shine).Ball(x * 0.013f, 0, 0.08f, 0.007f, 0.013f, 0.013f, 6, 4);
        // w is half the blade's height, 0.0295 at tier 1 and 0.0395 at tier 5. The first rows
        // below have fixed positions while the later ones scale with length, so a short blade
        // would put them out of order: tier 5 needs a length above 0.3, as 0.1 + 0.3 * 0.4 is
        // already 0.22.
        var (w, tip) = (0.027f + tier * 0.0025f, 0.1f + length);
        (float, float, float)[] rows = tier switch
        {
            1 =>
            [
                (0.095f, w, w),
                (0.1f + length * 0.55f, w * 0.98f, w * 0.92f),
                (0.1f + length * 0.86f, w * 0.85f, w * 0.7f),
                (tip, w * 0.1f, 0),
            ],
            2 =>
            [
                (0.095f, w * 0.8f, w * 0.8f),
                (0.15f, w * 1.05f, w * 1.05f),
                (0.1f + length * 0.5f, w * 0.85f, w * 0.85f),
                (0.1f + length * 0.75f, w * 1.1f, w * 1.05f),
                (tip, 0, 0),
            ],
            3 =>
            [
                (0.095f, w * 0.8f, w * 0.8f),
                (0.16f, w * 1.5f, w * 1.1f),
                (0.2f, w * 0.85f, w * 0.9f),
                (0.1f + length * 0.6f, w * 0.95f, w),
                (0.1f + length * 0.8f, w * 1.2f, w * 0.85f),
                (tip, w * 0.5f, -w * 0.4f),
            ],
            4 =>
            [
                (0.095f, w * 0.8f, w * 0.8f),
                (0.17f, w * 1.2f, w * 1.6f),
                (0.2f, w * 0.8f, w * 0.85f),
                (0.1f + length * 0.42f, w, w * 1.25f),
                (0.1f + length * 0.46f, w, w * 0.8f),
                (0.1f + length * 0.72f, w * 1.15f, w * 1.25f),
                (0.1f + length * 0.76f, w * 1.1f, w * 0.8f),
                (tip, w * 0.9f, -w * 0.8f),
            ],
            _ =>
            [
                (0.095f, w * 0.9f, w * 0.9f),
                (0.16f, w * 1.55f, w * 1.55f),
                (0.22f, w * 0.8f, w * 0.8f),
                (0.1f + length * 0.4f, w * 1.15f, w * 1.15f),
                (0.1f + length * 0.6f, w * 0.85f, w * 0.85f),
                (0.1f + length * 0.78f, w * 1.25f, w * 1.25f),
                (tip, 0, 0),
            ],
        };
        // From tier 3 on the groove is narrow, a fifth of the height, and glows in the gem's
        // colour. Below that it takes two fifths: plain steel at tier 1, steel darkened by a
        // quarter at tier 2.
        Blade(
            s,
            rows,
            0.0085f,
            steel,
            edge,
            tier > 2 ? C(m.Gem) : Color.Lerp(steel, Color.Black, tier == 1 ? 0 : 0.25f),
            tier > 2 ? 0.2f : 0.4f,
            tier > 2 ? Shine : 0
        );
    }

    /// <summary>
    /// The grip is at z 0 and the wood runs from -0.48 to 0.5 of the length, with the stone and its
    /// holder beyond that. A light replaces the colour of the tier's gems; null keeps it.
    /// </summary>
    public static void Staff(Shape s, float length, int tier, string? light = null)
    {
        var m = Tiers[tier];
        var (gold, top, gem) = (C(m.Gold), length * 0.5f, C(light ?? m.Gem));
        var wood = tier < 4 ? C("7a5638") : C(m.Grip);
        // The staff is grown wood, so it bends a little along its length.
        Vector3 At(float z) => new(MathF.Sin(z * 7) * 0.007f, MathF.Cos(z * 5.3f) * 0.008f, z);
        for (var i = 0; i < 6; i++)
        {
            // Each piece ends at the position and radius where the next one starts, so the bent
            // staff has no steps. The last one ends at -0.48 + 0.98 = 0.5 of the length, which is
            // top. Only the two outer pieces are closed, since the other ends are hidden.
            var (a, b) = (-length * 0.48f + length * 0.98f * i / 6, -length * 0.48f + length * 0.98f * (i + 1) / 6);
            s.With(Color.Lerp(wood, Color.Black, i % 2 * 0.08f))
                .Tube(At(a), At(b), [(0, 0.0145f + i * 0.0014f), (1, 0.0145f + (i + 1) * 0.0014f)], 6, closed: i is 0 or 5);
        }
        s.With(C(m.Grip)).Tube(new(0, 0, -0.09f), new(0, 0, 0.09f), [(0, 0.021f), (1, 0.022f)], 7);
        // The rings are placed through At, so they follow the bend of the wood: two at the ends of
        // the grip, one just below the top.
        foreach (var z in (ReadOnlySpan<float>)[-0.1f, 0.1f, top - 0.05f])
            s.With(gold).Tube(At(z - 0.01f), At(z + 0.01f), [(0, 0.026f), (1, 0.026f)], 7);
        var size = 0.03f + tier * 0.004f;
        // The stone keeps clear of the wood: at tier 1 its middle is 0.108 above top, and its rear
        // point reaches back 0.034 * 1.9 * 0.7 = 0.045.
        var heart = new Vector3(0, 0, top + 0.1f + tier * 0.008f);
        Gem(s, heart, size, size * 1.9f, gem);
        if (tier == 1)
            for (var i = 0; i < 3; i++)
            {
                // Roots hold the stone.
                var way = new Vector3(MathF.Cos(i * 2.1f), MathF.Sin(i * 2.1f), 0);
                // Each root leans out to a radius of 0.052, past the stone's 0.034, then closes in
                // to 0.02 at 0.175 above top, just beyond the stone's front point at about 0.173.
                s.With(wood)
                    .Tube(At(top - 0.01f), way * 0.052f + new Vector3(0, 0, top + 0.07f), [(0, 0.019f), (1, 0.012f)], 5)
                    .Tube(
                        way * 0.052f + new Vector3(0, 0, top + 0.07f),
                        way * 0.02f + new Vector3(0, 0, top + 0.175f),
                        [(0, 0.012f), (1, 0.003f)],
                        5
                    );
            }
        else
            foreach (var y in (ReadOnlySpan<int>)[-1, 1])
            {
                // Two mirrored arcs of four plates form a crescent round the stone. Its radius
                // grows from 0.087 at tier 2 to 0.12 at tier 5.
                var r = 0.065f + tier * 0.011f;
                Vector2 P(float angle, float radius) => new(heart.Z + MathF.Cos(angle) * radius, y * MathF.Sin(angle) * radius);
                for (var i = 0; i < 4; i++)
                {
                    // Angles count from straight ahead, so the arc starts behind the stone at pi.
                    // Four steps of 0.58 end it at about 0.82, or 47 degrees, which leaves the
                    // front open.
                    var (a, b) = (MathF.PI - i * 0.58f, MathF.PI - (i + 1) * 0.58f);
                    // next equals the thick of the following plate, so the arc tapers without
                    // steps. The last plate would end at 0.007 by that rule and gets 0.002
                    // instead, for a pointed horn.
                    var (thick, next) = (0.021f - i * 0.0035f, i == 3 ? 0.002f : 0.021f - (i + 1) * 0.0035f);
                    Plate(
                        s,
                        (P(a, r) + P(b, r)) / 2,
                        [P(a, r - thick), P(a, r + thick), P(b, r + next), P(b, r - next)],
                        0.013f,
                        0.4f,
                        gold,
                        Color.Lerp(gold, Color.White, 0.3f)
                    );
                    // Rays on the highest tiers, thorns on the others.
                    if (tier > 3 && i > 0 || tier == 3 && i == 2)
                        Plate(
                            s,
                            P(a, r * 1.25f),
                            [P(a + 0.13f, r), P(a, r * (1.5f + tier * 0.05f)), P(a - 0.13f, r)],
                            0.009f,
                            0.5f,
                            tier == 5 ? gem : gold,
                            Color.Lerp(gold, Color.White, 0.4f),
                            0,
                            tier == 5 ? Shine : 0
                        );
                }
            }
        // Small gems circle the stone: 2, 4 and 6 of them at tiers 3, 4 and 5. For tiers 1 and 2
        // the count is -2 and 0, so the loop doesn't run and the division in it never meets a
        // zero.
        for (var i = 0; i < (tier - 2) * 2; i++)
        {
            var a = i * MathF.Tau / ((tier - 2) * 2);
            Gem(s, heart + new Vector3(MathF.Cos(a) * 0.075f, MathF.Sin(a) * 0.03f, 0.03f + i % 2 * 0.05f), 0.009f, 0.02f, gem);
        }
    }

    /// <summary>
    /// Only the head, 0.27 long from the z given; the caller supplies the shaft. It has the steel
    /// of tier 2 whatever the bearer's tier, and the core equals the steel, so nothing glows.
    /// </summary>
    public static void Spear(Shape s, float from) =>
        Blade(
            s,
            [(from, 0.012f, 0.012f), (from + 0.06f, 0.042f, 0.042f), (from + 0.27f, 0, 0)],
            0.009f,
            C(Tiers[2].Steel),
            C(Tiers[2].Edge),
            C(Tiers[2].Steel)
        );

    /// <summary>
    /// The shaft has the same length at each tier; only the head and the spike in front of it grow.
    /// </summary>
    static void Axe(Shape s, int tier)
    {
        var m = Tiers[tier];
        var (steel, edge, gold) = (C(m.Steel), C(m.Edge), C(m.Gold));
        s.With(C("6b4a32")).Tube(new(0, 0, -0.42f), new(0, 0, 0.66f), [(0, 0.019f), (0.5f, 0.0175f), (1, 0.021f)], 7);
        Hilt(s, m, -0.14f, 0.12f, 0.02f);
        s.With(gold)
            .Tube(new(0, 0, -0.45f), new(0, 0, -0.4f), [(0, 0.017f), (0.5f, 0.028f), (1, 0.024f)], 7)
            .Box(0, 0, 0.55f, 0.055f, 0.062f, 0.15f, 0.86f)
            .Tube(new(0, 0, 0.62f), new(0, 0, 0.7f + tier * 0.014f), [(0, 0.026f), (1, 0.002f)], 6);
        var size = 0.9f + tier * 0.075f;
        // Scales the head about its socket at z 0.55, by 0.975 at tier 1 up to 1.275 at tier 5, so
        // the outlines below are written relative to that point.
        Vector2 P(float z, float y) => new(0.55f + z * size, y * size);
        void Bit(int y)
        {
            Vector2[] rim = tier switch
            {
                1 or 2 =>
                [
                    P(-0.045f, y * 0.02f),
                    P(-0.06f, y * 0.09f),
                    P(-0.15f, y * 0.2f),
                    P(-0.06f, y * 0.235f),
                    P(0.04f, y * 0.24f),
                    P(0.125f, y * 0.215f),
                    P(0.07f, y * 0.1f),
                    P(0.045f, y * 0.02f),
                ],
                3 =>
                [
                    P(-0.045f, y * 0.02f),
                    P(-0.05f, y * 0.1f),
                    P(-0.2f, y * 0.17f),
                    P(-0.11f, y * 0.235f),
                    P(0.01f, y * 0.255f),
                    P(0.12f, y * 0.23f),
                    P(0.19f, y * 0.16f),
                    P(0.06f, y * 0.1f),
                    P(0.045f, y * 0.02f),
                ],
                _ =>
                [
                    P(-0.045f, y * 0.02f),
                    P(-0.05f, y * 0.09f),
                    P(-0.12f, y * 0.12f),
                    P(-0.24f, y * 0.14f),
                    P(-0.14f, y * 0.235f),
                    P(-0.05f, y * 0.245f),
                    P(-0.02f, y * 0.29f),
                    P(0.03f, y * 0.25f),
                    P(0.13f, y * 0.235f),
                    P(0.23f, y * 0.13f),
                    P(0.11f, y * 0.12f),
                    P(0.05f, y * 0.09f),
                    P(0.045f, y * 0.02f),
                ],
            };
            Plate(s, P(0, y * 0.1f), rim, 0.016f, 0.36f, steel, edge);
            // The inlay's plane at 0.0165 lies just outside the steel's face at 0.016, so the two
            // surfaces don't coincide and flicker.
            if (tier > 2)
                foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                    Plate(
                        s,
                        P(0, y * 0.125f),
                        [P(-0.05f, y * 0.14f), P(0, y * 0.18f), P(0.05f, y * 0.14f), P(0, y * 0.07f)],
                        0.003f,
                        0.5f,
                        C(m.Gem),
                        C(m.Gem),
                        x * 0.0165f,
                        Shine
                    );
        }
        Bit(1);
        // Tier 1 has a single bit with a short spike opposite it; higher tiers mirror the bit
        // instead.
        if (tier > 1)
            Bit(-1);
        else
            Plate(
                s,
                P(0, -0.06f),
                [P(-0.03f, -0.02f), P(-0.035f, -0.08f), P(0, -0.14f), P(0.035f, -0.08f), P(0.03f, -0.02f)],
                0.018f,
                0.4f,
                steel,
                edge
            );
        if (tier > 1)
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                s.With(C(m.Gem), glow: Shine).Ball(x * 0.028f, 0, 0.55f, 0.01f, 0.019f, 0.026f, 6, 4);
    }

    /// <summary>
    /// The bow stands along y with the string behind the grip, at negative z. Each pass of the loop
    /// draws one limb with its half of the string.
    /// </summary>
    static void Bow(Shape s, int tier)
    {
        var m = Tiers[tier];
        // The wood has colours of its own, in the order of the tiers. The first entry only keeps
        // the index equal to the tier.
        var (wood, gold) = (C(new[] { "", "8a5c34", "9a4a2c", "4f7a86", "5c3f7a", "e0b048" }[tier]), C(m.Gold));
        s.With(C(m.Grip)).Tube(new(0, -0.075f, 0.004f), new(0, 0.075f, 0.004f), [(0, 0.0185f), (0.5f, 0.02f), (1, 0.0185f)], 7);
        foreach (var y in (ReadOnlySpan<int>)[-1, 1])
        {
            // A limb of the bow bends back first, then forward again at the tips.
            Vector3[] line =
            [
                new(0, y * 0.07f, 0.004f),
                new(0, y * 0.2f, 0.03f),
                new(0, y * 0.38f, -0.02f),
                new(0, y * 0.55f, -0.12f),
                new(0, y * 0.66f, -0.16f),
                new(0, y * 0.735f, -0.13f),
            ];
            // Five pieces taper from 0.0235 to 0.0085, each starting with the radius at which the
            // one before ended. Only the last is closed, as it forms the visible tip.
            for (var i = 0; i + 1 < line.Length; i++)
                s.With(Color.Lerp(wood, Color.White, i * 0.05f))
                    .Tube(
                        line[i],
                        line[i + 1],
                        [(0, 0.0235f - i * 0.003f), (1, 0.0235f - (i + 1) * 0.003f)],
                        6,
                        flat: 0.75f,
                        closed: i == 4
                    );
            s.With(gold)
                .Tube(new(0, y * 0.075f, 0.004f), new(0, y * 0.1f, 0.01f), [(0, 0.025f), (1, 0.025f)], 7)
                .Tube(line[4], line[4] + (line[4] - line[3]) * 0.12f, [(0, 0.014f), (1, 0.014f)], 6);
            // Both halves of the string start at the same point behind the grip, so they join
            // there. They are tied to the last point but one, which leaves the limb's tip free.
            s.With(C(tier > 3 ? m.Edge : "ece6d4")).Tube(new(0, 0, -0.165f), line[4], [(0, 0.0028f), (1, 0.0028f)], 4, closed: false);
            Vector2 P(float z, float up) => new(z, y * up);
            // Blades along the limbs, arranged like feathers.
            for (var i = 0; i < tier - 1; i++)
            {
                // One blade at tier 2 up to four at tier 5. The topmost then starts at 0.13 + 3 *
                // 0.105 = 0.445 and asks Limb for 0.53, still within the limb; more or longer
                // blades must keep to that.
                var (at, reach) = (0.13f + i * 0.105f, 0.03f + tier * 0.005f - i * 0.002f);
                float Limb(float up)
                {
                    // Finds the piece of the limb at this height and interpolates its z. For 0.13
                    // that is the first piece, (0.13 - 0.07) / 0.13 = 0.46 of the way from 0.004
                    // to 0.03, so 0.016. A height above 0.735 would run past the end of line.
                    var k = 0;
                    while (MathF.Abs(line[k + 1].Y) < up)
                        k++;
                    return float.Lerp(line[k].Z, line[k + 1].Z, (up - MathF.Abs(line[k].Y)) / MathF.Abs(line[k + 1].Y - line[k].Y));
                }
                var z = Limb(at);
                Plate(
                    s,
                    P(z + reach * 0.3f, at + 0.06f),
                    [
                        P(z - 0.005f, at),
                        P(z + reach * 0.8f, at + 0.055f),
                        P(z + reach, at + 0.15f + tier * 0.005f),
                        P(Limb(at + 0.085f) - 0.005f, at + 0.085f),
                    ],
                    0.0075f,
                    0.4f,
                    tier < 3 ? gold : C(m.Steel),
                    tier < 3 ? Color.Lerp(gold, Color.White, 0.35f) : C(m.Edge)
                );
            }
            if (tier > 2)
                Gem(s, new(0, y * 0.17f, 0.045f), 0.012f, 0.026f, C(m.Gem));
        }
        // Lies on the middle plane, so it is drawn once, outside the mirrored loop.
        if (tier > 1)
            Gem(s, new(0, 0, 0.024f), 0.014f, 0.016f, C(m.Gem));
    }

    /// <summary>
    /// Draws kind c, 1 to 4, with its grip at the point given; any other c draws nothing. The pose
    /// has to be set before the weapon is drawn, and Home follows in all cases so that it doesn't
    /// carry over to the next piece.
    /// </summary>
    public static void Paint(Shape s, int c, int tier, Vector3 grip = default)
    {
        // This local method hides the type Hold, which elsewhere ties points to bones.
        void Hold(float pitch) => s.Move(grip.X, grip.Y, grip.Z, pitch: pitch);
        switch (c)
        {
            case 1:
                Hold(0);
                Sword(s, 0.6f + tier * 0.04f, tier);
                break;
            case 2:
                Hold(-62);
                Staff(s, 1.5f + tier * 0.03f, tier);
                break;
            case 3:
                Hold(-34);
                Axe(s, tier);
                break;
            case 4:
                Hold(0);
                Bow(s, tier);
                break;
        }
        s.Home();
    }

    /// <summary>The slayer's two blades. They are skinned to the hands' bones, because other weapons hang on a single bone.</summary>
    public static void Pair(Shape s, int tier)
    {
        foreach (var (bone, x) in (ReadOnlySpan<(string, float)>)[("B_LeftHand", -0.28f), ("B_RightHand", 0.28f)])
        {
            // Set before Paint, so that all pieces of this sword go to its hand. The Shape keeps
            // the right hand's bone after the loop.
            s.Bone = bone;
            Paint(s, 1, tier, new(x, 0.84f, 0.02f));
        }
    }

    public static void Make(Build build)
    {
        var bundle = build.Bundle("ent_weapon");
        var pairs = new Humans.Parts(bundle, "ent_weapon", "steel");
        for (var tier = 1; tier <= 5; tier++)
        {
            // A for loop has one variable for all its rounds. The lambdas get a copy, or one that
            // runs after the loop would see tier 6 and miss the table; kind below does the same
            // for c.
            var rank = tier;
            pairs.Add($"weapon_1_{tier}", s => Pair(s, rank));
            for (var c = 2; c <= 4; c++)
            {
                var kind = c;
                Models.Still(bundle, $"weapon_{c}_{tier}", s => Paint(s, kind, rank), "ent_weapon", "steel");
            }
        }
        // Comes last, once the pairs of all tiers have been added.
        pairs.Save();
    }
}
