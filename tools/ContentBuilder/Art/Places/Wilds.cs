/*
 * Builds standing stones, crystals, webs, a cloak, a cocoon, a dug hole and shovels on a Site.
 * Paint picks the painter by kind and reads its few options, and Props.Paint goes on to the pier
 * when it returns false. Painters put firm things into Solid, thin ones into Cloth and shining
 * ones into Glow, and use Site.On to tilt a part as a whole. Random numbers come from the site in
 * a fixed order, so an additional draw changes what is painted after it.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Objects of the Thornwilds: old stones, crystals and webs.</summary>
static class Wilds
{
    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        switch (kind)
        {
            // The invariant culture reads "3.5" alike on each machine; text that isn't a number
            // throws. Menhir adds its own block, because the size depends on the height.
            case "menhir":
                Menhir(
                    site,
                    float.Parse(values.GetValueOrDefault("high", "4"), System.Globalization.CultureInfo.InvariantCulture),
                    C(values.GetValueOrDefault("runes", "58d8c8"))
                );
                return true;
            case "web":
                Web(site);
                return true;
            case "crystals":
                Crystals(site, C(values.GetValueOrDefault("paint", "6ad4ff")));
                site.Block(0, 0, 2, 1.8f, 2);
                return true;
            case "cloak":
                Cloak(site);
                return true;
            case "cocoon":
                Cocoon(site);
                site.Block(0, 0, 1, 1, 2);
                return true;
            case "dig":
                Dig(site);
                // The block covers the heap beside the hole, not the hole.
                site.Block(0.9f, 0.9f, 1.7f, 1.4f, 1);
                return true;
            case "shovels":
                // Four shovels in a row, from x -0.34 to 0.68, that lean by -7, -3, 1 and 5
                // degrees.
                for (var i = -1; i < 3; i++)
                    Shovel(site, i * 0.34f, 0, 0.05f, i * 4 - 3);
                return true;
            default:
                return false;
        }
    }

    /// <summary>A standing stone that leans a little, with glowing runes.</summary>
    static void Menhir(Site site, float high, Color runes) =>
        site.On(
            0,
            0,
            0,
            0,
            () =>
            {
                var s = site.Solid;
                // Measures grow with the height: a stone of 4 has a radius of 0.96 at its foot and
                // 0.2 at its tip. The foot starts 0.6 below the ground, so no gap opens on the
                // side that the tilt lifts.
                s.With(C("6f7274"))
                    .Tube(
                        new(0, -0.6f, 0),
                        new(0, high, 0),
                        [(0, high * 0.24f), (0.35f, high * 0.22f), (0.72f, high * 0.19f), (0.93f, high * 0.13f), (1, high * 0.05f)],
                        6,
                        flat: 0.55f
                    );
                s.With(C("5d7444"))
                    .Rock(new(0.1f, 0.15f, high * 0.1f), new(high * 0.26f, 0.3f, high * 0.2f), 3)
                    .Rock(new(0, high * 0.93f, 0), new(high * 0.14f, high * 0.06f, high * 0.1f), 5);
                for (var i = 0; i < 3; i++)
                {
                    var up = high * (0.42f + i * 0.14f);
                    foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                    {
                        // The runes move inwards as the stone tapers: for a height of 4 they are
                        // 0.5, 0.476 and 0.452 from the axis, on both faces.
                        var face = side * high * (0.125f - i * 0.006f);
                        site.Glow.With(runes)
                            .Box(0, up, face, 0.05f, high * 0.09f, 0.04f)
                            .Box(i % 2 == 0 ? 0.12f : -0.12f, up + high * 0.02f, face, 0.2f, 0.045f, 0.04f);
                    }
                }
                // Added within On, so its centre follows the tilt, though the box itself stays
                // upright.
                site.Block(0, 0, high * 0.42f, high * 0.26f, high);
            },
            roll: site.Chance(-7, 7),
            pitch: site.Chance(-5, 5)
        );

    /// <summary>Crystals that grow from one root, the longest in the middle, with glowing tips.</summary>
    static void Crystals(Site site, Color paint)
    {
        const int Sides = 6,
            Around = 7;
        // Runs once more than there are crystals in the ring: the last pass, i == Around, makes
        // the tall one in the middle.
        for (var i = 0; i <= Around; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.Tau / Around);
            // Lean is a share of the height. A crystal of the ring that is 2 high has its tip 1
            // further out than its foot, while the middle one tips just 0.34, towards the front.
            var (high, wide, lean) = i == Around ? (3.4f, 0.42f, 0.1f) : (site.Chance(0.9f, 2.3f), site.Chance(0.17f, 0.3f), 0.5f);
            var foot = i == Around ? Vector3.Zero : new Vector3(sine * 0.6f, 0, cosine * 0.6f);
            var tip = foot + new Vector3(sine * lean * high, high, cosine * lean * high);
            site.Solid.With(paint.Light(site.Chance(0.55f, 0.85f)))
                .Tube(foot - new Vector3(0, 0.3f, 0), tip, [(0, wide * 0.8f), (0.7f, wide), (1, 0.01f)], Sides);
            // The glowing shell starts inside the crystal and comes out as that tapers. In the
            // middle one, a fifth along the shell, its radius is 0.92 of the width against about
            // 0.83 for the crystal. The factor 1.01 puts its end beyond the tip.
            site.Glow.With(paint)
                .Tube(Vector3.Lerp(foot, tip, 0.66f), tip * 1.01f, [(0, wide * 0.9f), (0.2f, wide * 0.92f), (1, 0.01f)], Sides);
        }
        site.Solid.With(C("4c5660")).Rock(new(0, 0, 0), new(1.1f, 0.4f, 1), 5);
        site.Shine(0, 1.6f, 0, 6, "4ab0ff");
    }

    /// <summary>The Warden's winter cloak in a web. The part over the heart is missing.</summary>
    static void Cloak(Site site)
    {
        var s = site.Cloth;
        for (var i = 0; i < 9; i++)
        {
            // Strips are 0.01 wider than their distance, so no slits open between them.
            var (x, wide) = ((i - 4) * 0.3f, 0.31f);
            void Strip(float top, float low, string paint)
            {
                s.With(C(paint));
                Vector3 At(float side, float y) =>
                    new((x + side * wide / 2) * (1.45f - y * 0.16f), y, 0.08f + 0.05f * MathF.Sin(i * 1.7f + y));
                // Two triangles make the strip. At scales x by the height, from about 1.27 at a
                // hem of 1.1 to 0.71 at 4.6, which draws the cloak together at the shoulders, and
                // gives each strip its own wave in depth.
                s.Face(At(-1, low), At(-1, top), At(1, top));
                s.Face(At(-1, low), At(1, top), At(1, low));
            }
            var (color, hem) = (
                i % 3 == 1 ? "e0a83c"
                : i % 2 == 0 ? "4f7a5a"
                : "3c6450",
                1.1f + i % 2 * 0.16f
            );
            // These two strips are painted in two pieces, which leaves the hole between 3.2 and
            // 3.85.
            if (i is 5 or 6)
            {
                Strip(4.6f, 3.85f, color);
                Strip(3.2f, hem, color);
            }
            else
                Strip(4.6f - MathF.Abs(i - 4) * 0.07f, hem, color);
        }
    }

    /// <summary>A victim wrapped in a spider's threads.</summary>
    static void Cocoon(Site site)
    {
        var (s, lean) = (site.Solid, site.Chance(-8, 8));
        site.On(
            0,
            0,
            0,
            0,
            () =>
            {
                s.With(C("d8dedc"))
                    .Ball(0, 0.95f, 0, 0.42f, 0.98f, 0.4f, 9, 8)
                    .With(C("c4ccca"))
                    .Ball(0.02f, 1.72f, 0.03f, 0.26f, 0.3f, 0.26f, 8, 6)
                    .With(C("eef2f0"));
                // The bands take the colour of the last With above. They slant less towards the
                // top: the first rises by 0.15 from left to right, the last by 0.07.
                for (var i = 0; i < 5; i++)
                    s.Tube(
                        new(-0.4f, 0.45f + i * 0.26f, 0.12f),
                        new(0.4f, 0.6f + i * 0.24f, 0.14f),
                        [(0, 0.02f), (0.5f, 0.045f), (1, 0.02f)],
                        4
                    );
            },
            roll: lean
        );
        // Painted outside On, so the threads stay on the ground however the body leans. Each is a
        // thin triangle, 0.05 wide at the ground, that ends in a point at a height of 1.6.
        site.Cloth.With(C("e8eeec"));
        for (var i = 0; i < 6; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * 1.05f);
            site.Cloth.Leaf(
                new(sine * 1.3f, 0.02f, cosine * 1.3f),
                new(sine * 1.3f + 0.05f, 0.02f, cosine * 1.3f),
                new(sine * 0.2f, 1.6f, cosine * 0.2f),
                Vector3.UnitY,
                1,
                1,
                0
            );
        }
    }

    /// <summary>A dug hole with a heap of earth and an abandoned shovel.</summary>
    static void Dig(Site site)
    {
        var s = site.Solid;
        // The hole is a dark disc just above the ground, which isn't cut open. The last With sets
        // the colour for the stones of the loop, which hide the rim of the disc.
        s.With(C("2a2018")).Tube(new(0, -0.3f, 0), new(0, 0.07f, 0), [(0, 1.1f), (1, 1.15f)], 11).With(C("5a4632"));
        for (var i = 0; i < 9; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * 0.7f);
            s.Rock(new(sine * 1.2f, 0.05f, cosine * 1.2f), new(0.3f, 0.16f, 0.28f), i);
        }
        s.With(C("6a5238"))
            .Rock(new(1, 0.2f, 1), new(0.95f, 0.62f, 0.8f), 12)
            .With(C("7a6044"))
            .Rock(new(1.5f, 0.1f, 0.5f), new(0.5f, 0.3f, 0.45f), 14);
        // At this spot the heap is about 0.78 high, so a foot at 0.62 buries the blade.
        Shovel(site, 0.7f, 0.9f, 0.62f, 14);
    }

    /// <summary>
    /// The foot is the height at which blade and handle meet, and the shovel tilts around it. The
    /// blade reaches 0.22 below, so a foot of 0.05 still sticks in the ground.
    /// </summary>
    static void Shovel(Site site, float x, float z, float foot, float lean) =>
        site.On(
            x,
            foot,
            z,
            0,
            () =>
                site
                    .Solid.With(C("9aa0a8"))
                    .Box(0, -0.05f, 0, 0.24f, 0.34f, 0.04f, 1.15f)
                    .With(C("8a6844"))
                    .Tube(new(0, 0.1f, 0), new(0, 1.15f, 0), [(0, 0.025f), (1, 0.025f)], 6)
                    .Box(0, 1.17f, 0, 0.2f, 0.05f, 0.05f),
            roll: lean
        );

    static void Web(Site site)
    {
        const int spokes = 9,
            rings = 5;
        var s = site.Cloth.With(C("dfe6ea"));
        // ToArray is needed because the query draws random numbers: running it again for each use
        // would give other ends, and the threads wouldn't meet.
        var ends = Enumerable
            .Range(0, spokes)
            .Select(i =>
            {
                // Spokes are 40 degrees apart and shift by less than 9, so they keep their order
                // and neighbours can be joined without crossings.
                var a = i * MathF.Tau / spokes + site.Chance(-0.15f, 0.15f);
                return new Vector3(MathF.Cos(a), MathF.Sin(a), 0) * site.Chance(1.5f, 2.1f);
            })
            .ToArray();
        var middle = new Vector3(0, 2, 0);
        void Thread(Vector3 a, Vector3 b)
        {
            // The side lies in the plane of the web, at a right angle to the thread. A thread is
            // 0.028 wide at its start and runs to a point, so its two ends must differ.
            var side = Maths.Unit(Vector3.Cross(b - a, Vector3.UnitZ)) * 0.014f;
            s.Leaf(a - side, a + side, b, Vector3.UnitY, 1, 1, 0);
        }
        for (var i = 0; i < spokes; i++)
        {
            Thread(middle + ends[i], middle);
            // Rings lie at 1/6 to 5/6 of the spokes, so the outer ends stand free like anchors.
            // The remainder joins the last spoke to the first.
            for (var ring = 1; ring <= rings; ring++)
                Thread(middle + ends[i] * ring / (rings + 1f), middle + ends[(i + 1) % spokes] * ring / (rings + 1f));
        }
    }
}
