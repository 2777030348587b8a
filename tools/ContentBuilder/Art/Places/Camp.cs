/*
 * Draws the props of camps and ruins into a site. Paint is the way in: it picks a prop by its
 * kind, reads the optional values, lets a helper draw around the site's origin and then blocks the
 * ground the prop stands on. Helpers put geometry into the site's Solid, Cloth and Glow shapes,
 * and site.On moves or turns what its callback draws. Paint set by With stays on a shape until the
 * next With, so the order of the drawing calls matters. Sizes in the helpers and in the Block
 * calls are separate numbers and have to be changed together.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Things of the bandits' camps, and old ruins.</summary>
static class Camp
{
    /// <summary>
    /// Light returns a new colour, so the helpers can shade these shared ones without changing
    /// them.
    /// </summary>
    static readonly Color Dark = C("5a4030"),
        Stone = C("a3a298"),
        Moss = C("6a8f4a");

    /// <summary>
    /// Returns false for an unknown kind, before anything is drawn or blocked. "lit", "bare" and
    /// "snow" count as set as soon as the key exists, whatever its value, so "snow" with the value
    /// "false" still brings snow.
    /// </summary>
    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        switch (kind)
        {
            case "tent":
                Tent(site, values.GetValueOrDefault("cloth", "b89a6c"));
                if (values.ContainsKey("lit"))
                    Goods.Lantern(site, 0, 1.7f, 1.3f);
                site.Block(0, 0, 3, 3.6f, 2);
                break;
            case "fire":
                Fire(site);
                site.Block(0, 0, 1.5f, 1.5f, 1);
                break;
            case "logs":
                Seat(site);
                site.Block(0, 0, 1.9f, 0.5f, 1);
                break;
            case "lookout":
                Lookout(site);
                site.Block(0, 0, 2.3f, 2.3f, 3);
                break;
            case "spikes":
                Spikes(site);
                site.Block(0, 0, 3, 0.9f, 1);
                break;
            case "totem":
                Totem(site);
                site.Block(0, 0, 0.4f, 0.4f, 1);
                break;
            case "weapons":
                Goods.WeaponRack(site);
                site.Block(0, 0, 1.9f, 0.6f, 1);
                break;
            case "ruin":
                Column(site, values.GetValueOrDefault("high", "4.2"));
                site.Block(0, 0, 1.5f, 1.5f, 2);
                break;
            case "arch":
                Arch(site);
                // The two feet are blocked one by one, which leaves the way through the middle
                // open.
                site.Block(-2, 0, 1.3f, 1.3f, 2).Block(2, 0, 1.3f, 1.3f, 2);
                break;
            case "rubble":
                Fallen(site);
                site.Block(0.2f, 0, 3.2f, 1.1f, 1);
                break;
            case "altar":
                Altar(site, values.ContainsKey("bare"), values.ContainsKey("snow"));
                site.Block(0, 0, 2.9f, 2.1f, 2);
                break;
            case "palisade":
                // The width given to Logs is also the first size in the Block call below; change
                // both. The thorns do the same.
                Barriers.Logs(site.Solid, 4.2f);
                site.Block(0, 0, 4.2f, 0.7f, 2);
                break;
            case "thorns":
                Barriers.Thorns(site.Solid, 4.2f);
                site.Block(0, 0, 4.2f, 0.7f, 2);
                break;
            default:
                return false;
        }
        return true;
    }

    // ---- Bandits

    static void Tent(Site site, string cloth)
    {
        // The width is halved because both slopes are mirrored around x = 0; the ridge runs along
        // z from -deep to deep.
        const float half = 1.55f,
            high = 2.35f,
            deep = 1.75f;
        var (s, color) = (site.Solid, C(cloth));
        // Two poles cross at each end of the tent. Each leans from x = 1.6 to 0.22 beyond the
        // middle, so the pair meets at about y = 2.32, just under the ridge beam at 2.35, and its
        // tips stick out above.
        foreach (var z in (ReadOnlySpan<int>)[-1, 1])
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(Dark)
                .Beam(
                    new(x * (half + 0.05f), -0.1f, z * deep),
                    new(-x * 0.22f, high + 0.3f, z * deep),
                    0.09f,
                    0.09f,
                    Vector3.UnitZ,
                    0,
                    true
                );
        s.With(Dark).Beam(new(0, high, -deep - 0.3f), new(0, high, deep + 0.3f), 0.1f, 0.1f, Vector3.UnitY, 0, true);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            // A point on one slope: u runs along the tent and v from the ridge at 0 to the ground
            // at 1. The sine of v pulls the cloth inwards between its edges, so at v = 0.5 x is
            // about 0.66 instead of the straight 0.78, while ridge and hem keep their places. The
            // sine of u lets the ridge sag by 0.12 in the middle.
            Vector3 On(float u, float v) =>
                new(
                    side * half * v * (1.12f - 0.12f * v) - side * MathF.Sin(v * MathF.PI) * 0.16f,
                    high * (1 - v) + 0.03f - MathF.Sin(u * MathF.PI) * 0.12f * (1 - v * 0.5f),
                    (u - 0.5f) * 2 * deep * 1.02f
                );
            site.Cloth.Sheet(
                6,
                5,
                On,
                (u, v) =>
                    (v > 0.35f && v < 0.75f && MathF.Abs(u - 0.6f) < 0.14f && side > 0 ? C("8a6a58") : color).Light(
                        0.86f + 0.16f * MathF.Sin(u * 17 + side) + 0.08f * (1 - v)
                    ),
                (_, v) => 0.04f + MathF.Sin(v * MathF.PI) * 0.1f
            );
            // The tent's flaps are tied back.
            site.Cloth.Sheet(
                3,
                4,
                (u, v) =>
                    new(side * (half * v * (1 - u * 0.55f * v) + 0.02f), high * (1 - v) + 0.02f, deep * 1.02f + MathF.Sin(u * 6) * 0.07f),
                (u, _) => color.Light(0.8f + u * 0.1f),
                (u, _) => u * 0.2f
            );
            // Three ropes hold each side, at the front, the middle and the back. The factor 1.1
            // spreads the outer ones a little further along z.
            for (var k = 0; k < 3; k++)
                s.With(C("c8b48c"))
                    .Beam(
                        new(side * half, 0.2f, (k - 1) * deep),
                        new(side * (half + 0.6f), 0, (k - 1) * deep * 1.1f),
                        0.025f,
                        0.025f,
                        Vector3.UnitY,
                        0,
                        true
                    );
        }
        // The back wall is a triangle: the width is multiplied by v, so the top points all meet at
        // the ridge.
        site.Cloth.Sheet(
            4,
            4,
            (u, v) => new((u - 0.5f) * 2 * half * v, high * (1 - v), -deep),
            (_, _) => color.Light(0.72f),
            (_, _) => 0.02f
        );
        s.With(C("7a3a34"))
            .Box(0.3f, 0.1f, -0.3f, 0.8f, 0.14f, 2, 0.95f)
            .With(C("d8c8a0"))
            .Tube(new(-0.05f, 0.24f, -1.15f), new(0.65f, 0.24f, -1.15f), [(0, 0.13f), (1, 0.13f)], 7);
    }

    static void Fire(Site site)
    {
        var s = site.Solid;
        // Eleven stones at a step of Tau / 11 close the ring without a gap.
        for (var i = 0; i < 11; i++)
        {
            var a = i * MathF.Tau / 11;
            s.With(C("86827a").Light(site.Chance(0.75f, 1.1f)))
                .Rock(new(MathF.Cos(a) * 0.72f, 0.1f, MathF.Sin(a) * 0.72f), new(0.21f, 0.17f, 0.18f), i, 6, 4);
        }
        // 1.05 is close to Tau / 6, so the six logs go once around. Their upper ends lie 0.08
        // beyond the middle, on the far side, which makes them cross and lean on each other.
        for (var i = 0; i < 6; i++)
        {
            var a = i * 1.05f;
            s.With(C("4a3526").Light(site.Chance(0.7f, 1.2f)))
                .Tube(
                    new(MathF.Cos(a) * 0.5f, 0.06f, MathF.Sin(a) * 0.5f),
                    new(-MathF.Cos(a) * 0.08f, 0.5f, -MathF.Sin(a) * 0.08f),
                    [(0, 0.08f), (1, 0.05f)],
                    5
                );
        }
        // The embers go into the Glow shape, in two colours by turns, and stay within 0.3 of the
        // middle, inside the ring of stones at 0.72.
        for (var i = 0; i < 8; i++)
            site.Glow.With(C(i % 2 == 0 ? "ff7a2a" : "ffb44a"))
                .Rock(new(site.Chance(-0.3f, 0.3f), 0.07f, site.Chance(-0.3f, 0.3f)), new(0.12f, 0.07f, 0.12f), i, 5, 3);
        Pot(s);
        site.Fire(0, 0.2f, 0, 1.1f);
        site.Smoke(0, 1.5f, 0, 0.8f);
    }

    /// <summary>A pot of soup on the frame that holds it over a fire.</summary>
    internal static void Pot(Shape s)
    {
        // Two poles on each side start 0.5 apart in z and meet at y = 1.5, a little above the bar
        // that they carry.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(Dark)
                .Pole(new(x * 0.98f, -0.1f, 0.25f), new(x * 0.94f, 1.5f, 0), 0.045f, 5)
                .Pole(new(x * 0.98f, -0.1f, -0.25f), new(x * 0.94f, 1.5f, 0), 0.045f, 5);
        // The bar has no With of its own and takes the Dark that the loop left. The soup is a thin
        // disc with a radius of 0.21, just below the rim and narrower than the pot there, so it
        // does not show through the side.
        s.Pole(new(-1.1f, 1.42f, 0), new(1.1f, 1.42f, 0), 0.035f, 5)
            .With(C("34343a"))
            .Beam(new(0, 1.42f, 0), new(0, 1.05f, 0), 0.02f, 0.02f, Vector3.UnitZ, 0, true)
            .Tube(new(0, 0.72f, 0), new(0, 1.06f, 0), [(0, 0.16f), (0.35f, 0.25f), (0.8f, 0.23f), (1, 0.26f)], 9)
            .With(C("a8763a"))
            .Tube(new(0, 0.98f, 0), new(0, 1.02f, 0), [(0, 0.21f), (1, 0.21f)], 9);
    }

    /// <summary>
    /// Pale discs at both ends show the cut wood. They are a little narrower than the log and stick
    /// out by 0.02, so the ends of the log do not hide them.
    /// </summary>
    static void Seat(Site site) =>
        site
            .Solid.With(C("6b4f3a"))
            .Tube(new(-0.95f, 0.22f, 0), new(0.95f, 0.24f, 0.05f), [(0, 0.25f), (0.5f, 0.23f), (1, 0.24f)], 8)
            .With(C("c8a070"))
            .Tube(new(0.93f, 0.24f, 0.05f), new(0.97f, 0.24f, 0.05f), [(0, 0.22f), (1, 0.22f)], 8)
            .Tube(new(-0.97f, 0.22f, 0), new(-0.93f, 0.22f, 0), [(0, 0.22f), (1, 0.22f)], 8);

    static void Lookout(Site site)
    {
        var s = site.Solid;
        foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)])
            s.With(Dark).Pole(new(x * 1.15f, -0.3f, z * 1.15f), new(x * 0.9f, 6.1f, z * 0.9f), 0.13f);
        // One side is drawn as seen from +z and repeated at four turns. The planks draw new
        // chances at each turn, so the sides differ slightly.
        foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
            site.On(
                0,
                0,
                0,
                yaw,
                () =>
                {
                    // The second brace lies 0.03 further out, so the crossing beams do not share a
                    // plane and flicker.
                    s.With(Dark.Light(1.15f))
                        .Beam(new(-1.1f, 0.5f, 1.1f), new(0.95f, 3.4f, 1), 0.1f, 0.1f, Vector3.UnitZ, 0, true)
                        .Beam(new(1.1f, 0.5f, 1.13f), new(-0.95f, 3.4f, 1.03f), 0.1f, 0.1f, Vector3.UnitZ, 0, true);
                    // Planks 0.36 wide at steps of 0.4 leave gaps of 0.04 between them.
                    for (var i = 0; i < 6; i++)
                        s.With(C("7d5f42").Light(site.Chance(0.75f, 1.1f)))
                            .Beam(
                                new(-1 + i * 0.4f, 3.5f, 1.12f),
                                new(-1 + i * 0.4f, 4.45f + site.Chance(-0.08f, 0.08f), 1.12f),
                                0.36f,
                                0.07f,
                                Vector3.UnitZ,
                                0,
                                true
                            );
                }
            );
        site.Spire(5.9f, 1.55f, 1.35f, 3, 6, 0.12f, C("a88a54"));
        s.With(C("7d5f42")).Box(0, 3.5f, 0, 2.3f, 0.12f, 2.3f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(Dark).Beam(new(x * 0.28f, 0, 1.75f), new(x * 0.25f, 3.6f, 1.25f), 0.07f, 0.07f, Vector3.UnitX, 0, true);
        // Eight rungs follow the slope of the rails, which come in by 0.5 over a height of 3.6, or
        // about 0.055 for each step of 0.4. If the rails move, this number must change too. The
        // rungs use the Dark set for the rails.
        for (var i = 1; i < 9; i++)
            s.Beam(new(-0.3f, i * 0.4f, 1.75f - i * 0.055f), new(0.3f, i * 0.4f, 1.75f - i * 0.055f), 0.05f, 0.05f, Vector3.UnitZ, 0, true);
        site.On(0, 4.4f, 1.2f, 0, () => Goods.Cloth(site, 0.9f, 1.5f, "7a2a2a", false));
    }

    static void Spikes(Site site)
    {
        site.Solid.With(Dark).Pole(new(-1.5f, 0.45f, 0), new(1.5f, 0.5f, 0), 0.1f);
        // Even stakes lean one way and odd ones the other. They pass z = 0 at a height of about
        // 0.57, so the crossings rest on the pole that runs along x.
        for (var i = 0; i < 7; i++)
            site.Solid.With(C("8a6a4a").Light(site.Chance(0.8f, 1.1f)))
                .Tube(
                    new(-1.3f + i * 0.43f, 0, i % 2 == 0 ? 0.5f : -0.5f),
                    new(-1.3f + i * 0.43f, 1.25f, i % 2 == 0 ? -0.6f : 0.6f),
                    [(0, 0.075f), (0.8f, 0.065f), (1, 0.005f)],
                    5
                );
    }

    static void Totem(Site site)
    {
        var s = site
            .Solid.With(Dark)
            .Pole(new(0, -0.3f, 0), new(0.05f, 3.2f, 0), 0.09f)
            .Pole(new(-0.55f, 2.7f, 0), new(0.55f, 2.78f, 0), 0.05f);
        // The skull, its eyes and its horns are centred on x = 0.05, where the leaning pole ends,
        // and not on 0.
        s.With(C("e8e0cc"))
            .Ball(0.05f, 3.35f, 0.02f, 0.19f, 0.2f, 0.22f, 8, 6)
            .Box(0.05f, 3.18f, 0.12f, 0.2f, 0.14f, 0.16f)
            .With(C("2a2220"))
            .Ball(-0.03f, 3.36f, 0.2f, 0.05f, 0.06f, 0.05f, 5, 4)
            .Ball(0.13f, 3.36f, 0.2f, 0.05f, 0.06f, 0.05f, 5, 4);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(C("d8ccb0")).Tube(new(0.05f + x * 0.16f, 3.45f, 0), new(0.05f + x * 0.42f, 3.75f, 0), [(0, 0.06f), (1, 0.01f)], 5);
        site.On(0, 2.68f, 0.06f, 0, () => Goods.Cloth(site, 0.85f, 1.4f, "7a2a2a", false));
    }

    // ---- Ruins

    static void Column(Site site, string text)
    {
        // The number comes as text with a decimal point. The invariant culture reads "4.2" the
        // same on any machine; text that is not a number throws.
        var high = float.Parse(text, System.Globalization.CultureInfo.InvariantCulture);
        var s = site.Solid;
        s.With(Stone.Light(0.92f)).Box(0, 0, 0, 1.7f, 0.5f, 1.7f, 0.97f).With(Stone).Box(0, 0.37f, 0, 1.36f, 0.26f, 1.36f, 0.9f);
        // The shaft starts at y = 0.5, on top of the two base blocks. One random lean serves the
        // whole column, so that it tilts in one direction.
        var (at, lean) = (Vector3.UnitY * 0.5f, new Vector3(site.Chance(-0.04f, 0.04f), 0, site.Chance(-0.04f, 0.04f)));
        // Fluted drums on top of each other, the upper ones shifted.
        for (var drum = 0; at.Y < high; drum++)
        {
            var (top, color) = (
                at + new Vector3(0, MathF.Min(0.95f, high - at.Y + 0.1f), 0) + lean * drum,
                Stone.Light(site.Chance(0.9f, 1.08f))
            );
            for (var i = 0; i < 14; i++)
            {
                // Odd corners lie at 0.9 of the radius, which makes the grooves. The number of
                // corners must stay even: corner 14 has to fall on corner 0 to close the ring.
                // Adding drum to the angle turns each drum by one radian, so the grooves do not
                // line up.
                Vector3 On(Vector3 middle, int k, float wide) =>
                    middle
                    + new Vector3(MathF.Cos(k * MathF.Tau / 14 + drum), 0, MathF.Sin(k * MathF.Tau / 14 + drum))
                        * wide
                        * (k % 2 == 0 ? 1 : 0.9f);
                s.With(color.Light(i % 2 == 0 ? 1 : 0.94f))
                    .Away((at + top) / 2, On(at, i, 0.5f), On(at, i + 1, 0.5f), On(top, i + 1, 0.475f), On(top, i, 0.475f));
                // A fan of triangles closes the top, which shows where the drum above is shifted
                // or where there is none.
                s.Outward(at, top, On(top, i, 0.475f), On(top, i + 1, 0.475f));
            }
            at = top;
        }
        // A column above 4 still has its capital, and the default of 4.2 is one of these. Lower
        // ones end in a broken stone. Both sit on at, which includes the lean.
        if (high > 4)
            s.With(Stone.Light(1.06f)).Box(at.X, at.Y + 0.12f, at.Z, 1, 0.3f, 1, 1.3f).Box(at.X, at.Y + 0.36f, at.Z, 1.45f, 0.2f, 1.45f);
        else
            s.With(Stone.Light(0.95f)).Rock(at + new Vector3(0.1f, 0.02f, 0), new(0.4f, 0.25f, 0.38f), 4, 7, 4);
        s.With(Stone.Light(0.85f))
            .Rock(new(1.25f, 0.15f, 0.5f), new(0.42f, 0.32f, 0.36f), 5)
            .Rock(new(0.95f, 0.08f, 1), new(0.24f, 0.18f, 0.26f), 8);
        Green(site, 0, 0.5f, 0, 0.7f, 9);
        // The vine gets the height that was reached, not the one asked for, so it ends near the
        // real top.
        Vine(site, at.Y);
    }

    /// <summary>
    /// Scatters flat clumps of moss on a surface at height y, within reach of x and z.
    /// </summary>
    static void Green(Site site, float x, float y, float z, float reach, int amount)
    {
        for (var i = 0; i < amount; i++)
        {
            // 2.4 radians is about the golden angle, so the clumps spread around without forming
            // rows, whatever the amount.
            var a = i * 2.4f;
            site.Solid.With(Moss.Light(site.Chance(0.8f, 1.15f)))
                .Rock(
                    new(x + MathF.Cos(a) * reach * site.Chance(0.6f, 1), y, z + MathF.Sin(a) * reach * site.Chance(0.6f, 1)),
                    new(site.Chance(0.12f, 0.24f), 0.06f, site.Chance(0.12f, 0.22f)),
                    i,
                    6,
                    3
                );
        }
    }

    /// <summary>
    /// Winds leaves around a column from y = 0.5 up to a little below its top.
    /// </summary>
    static void Vine(Site site, float high)
    {
        // Eleven leaves per unit of height: 4.3 gives 48. The turn grows by 0.13 for each leaf, so
        // these go around almost once.
        for (var i = 0; i < high * 11; i++)
        {
            var (up, turn, size) = (i / (high * 11), i * 0.13f + 1, site.Chance(0.1f, 0.17f));
            // n points out of the column and side runs along its surface. The distance of about
            // 0.53 keeps the leaves just outside the shaft's radius of 0.5.
            var n = new Vector3(MathF.Cos(turn), 0, MathF.Sin(turn));
            Vector3 side = new(n.Z, 0, -n.X),
                at = n * (0.53f - up * 0.02f) + new Vector3(0, 0.5f + up * (high - 0.6f), 0) + side * site.Chance(-0.16f, 0.16f);
            site.Cloth.With(C(i % 2 == 0 ? "5f8f42" : "4c7a3a").Light(site.Chance(0.85f, 1.15f)) with { A = 0.95f })
                .Face(
                    at + side * size,
                    at + new Vector3(0, size, 0) + n * 0.07f,
                    at - side * size,
                    at - new Vector3(0, size * 1.2f, 0) + n * 0.05f
                );
        }
    }

    static void Arch(Site site)
    {
        var s = site.Solid;
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // The outer On puts the middle of the pillar in place and turns it; the inner one then
            // moves 0.55 along the turned z. That is half of the wall's length of 1.1, so the four
            // walls meet at the corners of a square.
            foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
                site.On(x * 2, -0.3f, 0, yaw, () => site.On(0, 0, 0.55f, 0, () => site.Masonry(1.1f, 3.6f, Stone, 0.7f)));
            s.With(Stone.Light(1.08f)).Box(x * 2, 3.4f, 0, 1.4f, 0.24f, 1.4f);
            Green(site, x * 2, 3.54f, 0, 0.5f, 5);
        }
        // An arch of stones, one of which has fallen out.
        for (var i = 0; i < 6; i++)
            if (i != 4)
            {
                // The half circle is split into six parts of 30 degrees, and a is the middle of a
                // part: 165 degrees for the first stone, 15 for the last. The gap at i = 4 lies at
                // 45 degrees, on the right. Turning by a - 90 degrees keeps a stone at the top
                // upright and points the others away from the middle.
                var a = MathF.PI - (i + 0.5f) * MathF.PI / 6;
                site.On(
                    MathF.Cos(a) * 2,
                    3.5f + MathF.Sin(a) * 1.9f,
                    0,
                    0,
                    () => s.With(Stone.Light(site.Chance(0.88f, 1.08f))).Box(0, 0, 0, 0.98f, 0.72f, 0.95f, 1.12f),
                    1,
                    0,
                    a * Maths.RadToDeg - 90
                );
            }
        s.With(Stone.Light(0.9f))
            .Rock(new(0.9f, 0.2f, 1.5f), new(0.6f, 0.4f, 0.5f), 7)
            .Rock(new(-0.3f, 0.1f, 2), new(0.3f, 0.22f, 0.3f), 9);
    }

    static void Fallen(Site site)
    {
        var s = site.Solid;
        // Three drums lie in a row, 1 long at steps of 1.12. Their middle is at 0.38 with a radius
        // near 0.5, so they are sunk into the ground. The moss below sits at 0.84, just under
        // their tops.
        for (var i = 0; i < 3; i++)
            site.On(
                -1.1f + i * 1.12f,
                0.38f,
                i % 2 * 0.12f,
                site.Chance(-9, 9),
                () => s.With(Stone.Light(site.Chance(0.85f, 1.05f))).Tube(new(-0.5f, 0, 0), new(0.5f, 0, 0), [(0, 0.5f), (1, 0.48f)], 10)
            );
        s.With(Stone.Light(0.85f)).Rock(new(1.9f, 0.15f, 0.5f), new(0.45f, 0.32f, 0.4f), 3);
        Green(site, 0, 0.84f, 0, 0.8f, 6);
    }

    /// <summary>
    /// Builds the altar from four blocks on top of each other. bare leaves out the crystals, while
    /// the runes, the light and the particles stay; snow adds the white cover and the dark hollow.
    /// </summary>
    static void Altar(Site site, bool bare, bool snow)
    {
        var s = site.Solid;
        s.With(Stone.Light(0.86f))
            .Box(0, 0.05f, 0, 3.3f, 0.5f, 2.5f, 0.97f)
            .With(Stone.Light(0.95f))
            .Box(0, 0.42f, 0, 2.6f, 0.26f, 1.8f, 0.97f)
            .With(Stone)
            .Box(0, 0.86f, 0, 1.7f, 0.66f, 1, 0.9f)
            .With(Stone.Light(1.1f))
            .Box(0, 1.28f, 0, 2.25f, 0.2f, 1.35f);
        // Glowing runes along both sides of the slab.
        for (var i = 0; i < 7; i++)
            foreach (var z in (ReadOnlySpan<int>)[-1, 1])
                site.On(
                    -0.9f + i * 0.3f,
                    1.28f,
                    z * 0.69f,
                    z > 0 ? 0 : 180,
                    () =>
                    {
                        site.Glow.With(C("7fe0ff")).Box(0, 0, 0, 0.03f, 0.13f, 0.02f).Box(0.04f, i % 2 * 0.05f, 0, 0.08f, 0.025f, 0.02f);
                    }
                );
        if (snow)
        {
            // Snow lies on the slab, except in the hollow that once held a heart.
            s.With(C("f0f4f8")).Rock(new(0, 1.38f, 0), new(1.1f, 0.11f, 0.66f), 3, 12, 5);
            s.With(C("f0f4f8")).Rock(new(0, 0.55f, 0.72f), new(1.1f, 0.08f, 0.2f), 5).Rock(new(0, 0.3f, 1.05f), new(1.4f, 0.08f, 0.2f), 6);
            // The dark ball reaches y = 1.52 and the snow 1.49, so the hollow shows through the
            // cover.
            s.With(Stone.Light(0.55f)).Ball(0, 1.46f, 0, 0.34f, 0.06f, 0.28f, 11, 5);
        }
        // default is an empty span here, so a bare altar skips the loop. Otherwise a tall crystal
        // stands in the middle and two smaller ones lean outwards; their thickness grows with
        // their height.
        foreach (
            var (x, y, z, high, lean) in bare
                ? default
                : (ReadOnlySpan<(float, float, float, float, float)>)
                    [(0, 1.75f, 0, 1.15f, 0), (-0.45f, 1.4f, 0.1f, 0.55f, -0.16f), (0.42f, 1.4f, -0.1f, 0.62f, 0.18f)]
        )
            site.Glow.With(C("6ad4ff"))
                .Tube(new(x, y, z), new(x + lean, y + high, z), [(0, 0.02f), (0.35f, 0.19f * high + 0.04f), (1, 0.005f)], 6);
        // Three candles stand at each end of the slab, with their feet on its top at 1.38. The
        // middle one is 0.08 taller.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            for (var i = 0; i < 3; i++)
                s.With(C("efe6d2"))
                    .Tube(
                        new(x * (0.8f + i * 0.1f), 1.38f, i * 0.2f - 0.2f),
                        new(x * (0.8f + i * 0.1f), 1.5f + i % 2 * 0.08f, i * 0.2f - 0.2f),
                        [(0, 0.045f), (1, 0.04f)],
                        6
                    );
        Green(site, 0, 0.31f, 0, 1.3f, 10);
        site.Shine(0, 2, 0, 3, "4ab0ff");
        site.Hang(
            0,
            1.5f,
            0,
            "Particles",
            "Loop=true Shape=Circle Radius=0.9 StartSpeed=0.03 Gravity=-0.25 Life=3 Rate=7 StartSize=0.09 EndSize=0.02 StartColor=8fe4ffff EndColor=4aa8ff00"
        );
    }
}
