/*
 * Builds plants, animals and garden fittings out of simple shapes. Paint picks a builder by the
 * kind's name, hands it sizes read from text, and for solid things also gives site.Block a
 * footprint. The builders add to the site's shared shapes (Solid, Cloth and Glow) and use Hang for
 * particle effects written as node text. A colour set by With stays on its shape until the next
 * With, so a builder sets its own before it draws. Small differences come from site.Random and
 * site.Chance, so an added, removed or moved draw can change what is drawn later.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Plants and animals around the houses.</summary>
static class Garden
{
    /// <summary>
    /// Colours of blossoms in hex. Flowers picks by Petals.Length, so the list may grow, but a new
    /// length also changes which colours existing beds get.
    /// </summary>
    static readonly string[] Petals = ["e8484a", "f2d24a", "f0a0c8", "f8f2e4", "a080e0", "f08a3a"];

    /// <summary>
    /// Draws the thing named by kind at the site's origin and returns true. For an unknown kind it
    /// draws nothing and returns false, so that the caller can look elsewhere. The size given to
    /// Block repeats numbers from the builder and has to change along with them.
    /// </summary>
    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        // Reads a size with a decimal point whatever the machine's language is. A missing key
        // gives the default, but text that isn't a number throws and stops the build.
        float Number(string key, float otherwise) =>
            values.TryGetValue(key, out var text) ? float.Parse(text, System.Globalization.CultureInfo.InvariantCulture) : otherwise;
        switch (kind)
        {
            case "oak":
                Oak(site);
                // Two squares of the same size, the second with 45 as its last argument, fit the
                // round bench better than one square.
                site.Block(0, 0, 3, 3, 1).Block(0, 0, 3, 3, 1, 45);
                break;
            case "bed":
                Bed(site, Number("long", 3));
                site.Block(0, 0, Number("long", 3), 1, 1);
                break;
            case "patch":
                Patch(site, Number("long", 5), (int)Number("rows", 4));
                // Matches the row spacing of 0.85 in Patch, with 0.4 to spare: the defaults give
                // 5.4 by 3.8. Both lines cut "rows" down to an integer, so 4.7 means four rows in
                // both.
                site.Block(0, 0, Number("long", 5) + 0.4f, (int)Number("rows", 4) * 0.85f + 0.4f, 1);
                break;
            case "hives":
                Hives(site);
                site.Block(0, 0, 3, 1, 1);
                break;
            case "laundry":
                Laundry(site);
                site.Block(0, 0, 4.4f, 0.3f, 1);
                break;
            case "henhouse":
                HenHouse(site);
                site.Block(0, 0, 2, 1.8f, 2);
                break;
            case "hay":
                Hay(site);
                site.Block(0, 0, 1.9f, 1.9f, 1);
                break;
            case "paving":
                // The mere presence of "whole" counts, not its value: even "whole" set to "false"
                // gives paving without gaps.
                Paving(site, Number("radius", 8), C(values.GetValueOrDefault("color", "a79e8c")), values.ContainsKey("whole"));
                break;
            case "steps":
                Steps(site, Number("long", 6));
                break;
            case "wall":
                Wall(site, Number("long", 5));
                site.Block(0, 0, Number("long", 5), 0.6f, 1);
                break;
            case "candles":
                Candles(site);
                break;
            case "butterflies":
                // The particles don't play on start. The volume refers to them by
                // goParticle=wings, so that name and the name of the Particles node have to stay
                // the same.
                site.Hang(
                    0,
                    1.1f,
                    0,
                    "Node butterflies",
                    "layer=12",
                    "    +BoxCollider Size=50,30,50 IsTrigger=true\n    +MapParticleVolume goParticle=wings\n    Particles wings layer=0 PlayOnStart=false Loop=true Additive=false Shape=Box BoxSize=6,1.2,6 StartSpeed=0.25 Life=7 Rate=1.2 Spin=160 StartSize=0.1 EndSize=0.09 StartColor=fff4b0ff EndColor=ffffffaa\n"
                );
                break;
            default:
                return false;
        }
        return true;
    }

    /// <summary>A small rectangle of leaves with blossoms on them.</summary>
    public static void Flowers(Site site, float x, float y, float z, float wide, float deep, int amount, float size = 1)
    {
        var s = site.Cloth;
        for (var i = 0; i < amount; i++)
        {
            // Spreads the plants evenly along x and by chance along z. With amount 4 and wide 2
            // they stand at -0.75, -0.25, 0.25 and 0.75. An amount of zero skips the loop, so
            // there is no division by zero.
            var at = new Vector3(x + ((i + 0.5f) / amount - 0.5f) * wide, y, z + site.Chance(-0.5f, 0.5f) * deep);
            var high = size * site.Chance(0.2f, 0.34f);
            for (var k = 0; k < 3; k++)
            {
                // 2.1 radians is about a third of a turn, so the three leaves point away from each
                // other; adding i turns the next plant differently.
                var a = k * 2.1f + i;
                var side = new Vector3(MathF.Cos(a), 0, MathF.Sin(a));
                s.With(C("5f8f42").Light(site.Chance(0.8f, 1.15f)) with { A = 0.9f })
                    .Face(
                        at,
                        at + side * 0.13f * size + new Vector3(0, high * 0.7f, 0),
                        at + new Vector3(side.Z, 0, -side.X) * 0.11f * size + new Vector3(0, high * 0.5f, 0)
                    );
            }
            // The blossom sits at the full height drawn above, while the leaves end at 0.7 of it,
            // so it stays clear of them.
            s.With(C(Petals[site.Random.Next(Petals.Length)]) with { A = 0.88f })
                .Rock(at + new Vector3(0, high, 0), new Vector3(0.085f, 0.06f, 0.085f) * size, i, 5, 3);
        }
    }

    /// <summary>The old oak in the middle of the village, with a bench around it.</summary>
    static void Oak(Site site)
    {
        var (s, leaves) = (site.Solid, site.Cloth);
        // The heart is the middle of the crown. Clump and Frills both get it as their common
        // centre for the leaves of the whole tree.
        var (bark, heart) = (C("6e5440"), new Vector3(0, 4.6f, 0));
        // The pairs give the place along the trunk and the radius there: 1.05 at the foot, 0.5 at
        // the top. The foot starts 0.4 below the ground, and the top leans to x = 0.25, where the
        // branches have to begin.
        s.With(bark)
            .Tube(new(0, -0.4f, 0), new(0.25f, 3.4f, 0.1f), [(0, 1.05f), (0.12f, 0.8f), (0.3f, 0.6f), (0.7f, 0.52f), (1, 0.5f)], 11);
        // Six roots, 60 degrees apart, run from inside the trunk at a height of 0.7 down to 0.15
        // below the ground.
        for (var i = 0; i < 6; i++)
        {
            var a = i * MathF.Tau / 6 + 0.3f;
            s.With(bark.Light(site.Chance(0.85f, 1.05f)))
                .Tube(
                    new(MathF.Cos(a) * 0.45f, 0.7f, MathF.Sin(a) * 0.45f),
                    new(MathF.Cos(a) * 1.35f, -0.15f, MathF.Sin(a) * 1.35f),
                    [(0, 0.3f), (1, 0.08f)],
                    6
                );
        }
        for (var i = 0; i < 7; i++)
        {
            // Branch 0 goes nearly straight up, to 6.8 at 0.4 from the middle, and fills the top.
            // The others reach out 2.5 to 3.5 and end at 5, 5.9 or 6.8. Steps of 2.4 radians
            // (about 137 degrees) keep neighbours in the list far apart around the trunk.
            var (a, far, up) = (i * 2.4f, i == 0 ? 0.4f : 2.5f + i % 3 * 0.5f, 5 + i % 3 * 0.9f + (i == 0 ? 1.8f : 0));
            var (fork, tip) = (
                new Vector3(0.25f + MathF.Cos(a) * far * 0.4f, 4 + i % 2 * 0.5f, 0.1f + MathF.Sin(a) * far * 0.4f),
                new Vector3(MathF.Cos(a) * far, up, MathF.Sin(a) * far)
            );
            // The branch begins at 3.1, inside the trunk, which ends at 3.4, so the joint is
            // hidden. Both parts have a radius of 0.2 at the fork.
            s.With(bark).Tube(new(0.25f, 3.1f, 0.1f), fork, [(0, 0.34f), (1, 0.2f)], 7).Tube(fork, tip, [(0, 0.2f), (1, 0.08f)], 6);
            // One colour is drawn per branch, before the inner loop, so its five clumps match
            // while the branches differ.
            leaves.With(Color.Lerp(C("55803a"), C("86a548"), site.Random.NextSingle()));
            for (var k = 0; k < 5; k++)
            {
                // The clumps wind upward around the tip, from 0.2 below it to 1.24 above. Clump
                // and Frills share the same place and size, so that the loose leaves fit the clump
                // they cover.
                var (at, wide) = (
                    tip + new Vector3(MathF.Cos(k * 1.9f + i) * 1.15f, k * 0.36f - 0.2f, MathF.Sin(k * 1.9f + i) * 1.15f),
                    new Vector3(1.15f, 0.85f, 1.15f) * site.Chance(0.8f, 1.15f)
                );
                leaves.Clump(at, wide, heart, 0.35f, site.Random, 7, 4).Frills(at, wide, heart, 22, 0.42f, 0.5f, site.Random);
            }
        }
        // Eight equal pieces, turned by 45 degrees each, close the ring around the trunk.
        for (var i = 0; i < 8; i++)
            site.On(
                0,
                0,
                0,
                i * 45,
                () =>
                {
                    // The half widths follow from the eight sides: 1.5 * tan(22.5°) is 0.62 on the
                    // inner edge and 1.92 * tan(22.5°) is 0.79 on the outer, so neighbouring seats
                    // meet. If a distance changes, its half width must change too.
                    site.Solid.With(C("9a7450").Light(site.Chance(0.88f, 1.08f)))
                        .Away(
                            new(0, 0, 1.5f),
                            new(-0.62f, 0.5f, 1.5f),
                            new(0.62f, 0.5f, 1.5f),
                            new(0.79f, 0.5f, 1.92f),
                            new(-0.79f, 0.5f, 1.92f)
                        );
                    site.Solid.With(C("7a5a3e"))
                        .Beam(new(-0.79f, 0.45f, 1.92f), new(0.79f, 0.45f, 1.92f), 0.1f, 0.05f, Vector3.UnitZ, 0, true)
                        .Post(0.6f, 1.7f, 0.48f, 0.1f);
                }
            );
    }

    /// <summary>Decorations that turn a fir of the same size into a midwinter tree.</summary>
    static void Candles(Site site)
    {
        // "ffd86a" stands here twice, so 24 of the 60 candles are gold.
        ReadOnlySpan<string> colors = ["ffd86a", "ff8a5a", "8ae0ff", "ffd86a", "b0ff9a"];
        const int Amount = 60;
        for (var i = 0; i < Amount; i++)
        {
            // Climbs from 0 to just under 1. The candles wind up the tree from 1.83 away at a
            // height of 1 to about 0.11 away at 6.5, in some eight and a half turns.
            var up = i / (float)Amount;
            var (sine, cosine) = MathF.SinCos(i * 0.9f);
            var away = 1.75f * (1 - up) + 0.08f;
            site.Glow.With(C(colors[i % colors.Length])).Ball(sine * away, 1 + up * 5.6f, cosine * away, 0.05f, 0.07f, 0.05f, 6, 4);
        }
        // A single light stands for the whole tree; the candles themselves are only drawn in Glow.
        site.Shine(0, 2, 0, 9, "ffc060");
    }

    /// <summary>
    /// A box of earth with a border of stones along both long sides and three rows of flowers. The
    /// default length of 3 gives 16 stones and 27 flowers.
    /// </summary>
    static void Bed(Site site, float length)
    {
        var s = site.Solid.With(C("5c4432")).Box(0, 0.06f, 0, length - 0.2f, 0.2f, 0.8f, 0.96f);
        // A stone stands every 0.38, starting half a step in from the end: for length 3 that is
        // eight a side, from -1.31 to 1.35.
        for (var i = 0; i < length / 0.38f; i++)
            foreach (var z in (ReadOnlySpan<int>)[-1, 1])
                s.With(C("a8a294").Light(site.Chance(0.8f, 1.1f)))
                    .Rock(new(-length / 2 + 0.19f + i * 0.38f, 0.08f, z * 0.46f), new(0.22f, 0.15f, 0.14f), i + z, 5, 3);
        // The cast rounds down: length 3 gives 9 flowers a row. They stray at most 0.075 from
        // their row, so they stay on the earth, which is 0.8 deep.
        foreach (var z in (ReadOnlySpan<float>)[-0.22f, 0.02f, 0.25f])
            Flowers(site, 0, 0.14f, z, length - 0.3f, 0.15f, (int)(length * 3.2f), 1.25f);
    }

    /// <summary>A vegetable patch with rows of cabbages, beans on poles and pumpkins.</summary>
    static void Patch(Site site, float length, int rows)
    {
        for (var r = 0; r < rows; r++)
        {
            // Centres the rows on z = 0: four rows lie at -1.275, -0.425, 0.425 and 1.275.
            var z = (r - (rows - 1) / 2f) * 0.85f;
            site.Solid.With(C("6a4e38").Light(site.Chance(0.9f, 1.05f))).Box(0, 0.05f, z, length, 0.22f, 0.55f, 0.97f, 0.5f);
            // Leaves room at both ends: length 5 gives eight plants from x = -2.1 to 2.1. A length
            // of 0.6 or less gives bare earth.
            for (var i = 0; i < length / 0.6f - 1; i++)
            {
                var x = -length / 2 + 0.4f + i * 0.6f;
                // The crops repeat after four rows: cabbages, beans, pumpkins, flowers, so a fifth
                // row is cabbages again.
                switch (r % 4)
                {
                    case 0:
                        site.Cloth.With(C("8fbf6a").Light(site.Chance(0.9f, 1.1f)) with { A = 0.97f })
                            .Rock(new(x, 0.3f, z), new(0.17f, 0.16f, 0.17f), i, 6, 4);
                        // 1.257 is a fifth of a full turn, so five outer leaves close around the
                        // head.
                        for (var k = 0; k < 5; k++)
                        {
                            var (a, b) = (k * 1.257f, (k + 1) * 1.257f);
                            site.Cloth.With(C("5f9a4a").Light(site.Chance(0.85f, 1.1f)) with { A = 0.96f })
                                .Face(
                                    new(x, 0.17f, z),
                                    new(x + MathF.Cos(a) * 0.32f, 0.32f, z + MathF.Sin(a) * 0.32f),
                                    new(x + MathF.Cos(b) * 0.32f, 0.3f, z + MathF.Sin(b) * 0.32f)
                                );
                        }
                        break;
                    case 1:
                        site.Solid.With(C("9a7a52")).Beam(new(x, 0, z), new(x + 0.05f, 1.5f, z), 0.04f, 0.04f, Vector3.UnitZ, 0, true);
                        // Six clumps climb the pole from 0.3 to 1.3. The third and sixth are small
                        // and red, the others are larger and green.
                        for (var k = 0; k < 6; k++)
                        {
                            var y = 0.3f + k * 0.2f;
                            site.Cloth.With(C(k % 3 == 2 ? "d8483a" : "5a9440") with { A = 0.92f })
                                .Rock(
                                    new(x + MathF.Cos(k * 2.4f) * 0.1f, y, z + MathF.Sin(k * 2.4f) * 0.1f),
                                    k % 3 == 2 ? new(0.06f, 0.06f, 0.06f) : new(0.15f, 0.12f, 0.15f),
                                    i + k,
                                    5,
                                    3
                                );
                        }
                        break;
                    case 2:
                        // A pumpkin lies at every second place, 1.2 apart, while the leaves below
                        // are drawn at all of them and fill the gaps.
                        if (i % 2 == 0)
                            site.Solid.With(C("e0802e").Light(site.Chance(0.85f, 1.1f)))
                                .Ball(x, 0.28f, z, 0.22f, 0.17f, 0.22f, 8, 5)
                                .With(C("5a7a3a"))
                                .Box(x, 0.47f, z, 0.05f, 0.09f, 0.05f);
                        for (var k = 0; k < 4; k++)
                        {
                            var a = k * 1.57f + i;
                            site.Cloth.With(C("5a8f44") with { A = 0.95f })
                                .Face(
                                    new(x + 0.2f, 0.16f, z),
                                    new(x + 0.2f + MathF.Cos(a) * 0.3f, 0.3f, z + MathF.Sin(a) * 0.3f),
                                    new(x + 0.2f + MathF.Cos(a + 1) * 0.26f, 0.26f, z + MathF.Sin(a + 1) * 0.26f)
                                );
                        }
                        break;
                    default:
                        Flowers(site, x, 0.14f, z, 0.5f, 0.3f, 3, 1.1f);
                        break;
                }
            }
        }
    }

    /// <summary>
    /// Three straw hives on a shelf with three legs, and a box of flying specks in front of them.
    /// </summary>
    static void Hives(Site site)
    {
        site.Solid.With(C("7d5f42")).Box(0, 0.42f, 0, 2.9f, 0.09f, 0.7f);
        foreach (var x in (ReadOnlySpan<float>)[-1.25f, 0, 1.25f])
            site.Solid.With(C("5c4230")).Box(x, 0.2f, 0, 0.12f, 0.42f, 0.5f);
        foreach (var x in (ReadOnlySpan<float>)[-0.95f, 0, 0.95f])
        {
            // Five rings make a dome. They rise by 0.15 but are 0.16 high, so they overlap without
            // a gap. The radius shrinks with the square of i, slowly at first, then quickly; a
            // sixth ring would get a negative radius at its top.
            for (var i = 0; i < 5; i++)
                site.Solid.With(C("d8b060").Light(i % 2 == 0 ? 1 : 0.88f))
                    .Tube(
                        new(x, 0.46f + i * 0.15f, 0),
                        new(x, 0.62f + i * 0.15f, 0),
                        [(0, 0.3f - i * i * 0.012f), (0.5f, 0.33f - i * i * 0.014f), (1, 0.29f - i * i * 0.014f)],
                        9
                    );
            site.Solid.With(C("3a2a1c")).Ball(x, 0.58f, 0.3f, 0.07f, 0.05f, 0.05f, 6, 4);
        }
        site.Hang(
            0,
            1,
            0.4f,
            "Particles",
            "Loop=true Additive=false Shape=Box BoxSize=3,0.8,1.4 StartSpeed=0.5 SpeedSpread=1 Drag=0.4 Life=1.6 Rate=9 StartSize=0.035 EndSize=0.035 StartColor=4a3410ff EndColor=4a3410ff"
        );
    }

    /// <summary>
    /// Two posts with a line between them and four cloths on it.
    /// </summary>
    static void Laundry(Site site)
    {
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            site.Solid.With(C("6b5040"))
                .Pole(new(x * 2.1f, -0.2f, 0), new(x * 2.15f, 2.1f, 0), 0.07f)
                .Beam(new(x * 2.15f, 1.95f, -0.35f), new(x * 2.15f, 1.95f, 0.35f), 0.07f, 0.07f, Vector3.UnitY, 0, true);
        site.Solid.With(C("d8ccb0")).Beam(new(-2.1f, 1.95f, 0), new(2.1f, 1.95f, 0), 0.02f, 0.02f, Vector3.UnitZ, 0.05f, true);
        // The tuples are place, width, height and colour. The widths leave gaps of 0.15 to 0.2
        // between neighbours, so check both sides when you move or widen one. Goods.Cloth hangs
        // down from its origin, which is put just below the line at 1.95.
        foreach (
            var (x, wide, high, color) in (ReadOnlySpan<(float, float, float, string)>)
                [(-1.45f, 0.9f, 1.25f, "f4ecd8"), (-0.5f, 0.6f, 0.8f, "a8c4d8"), (0.3f, 0.7f, 0.95f, "d8a08a"), (1.3f, 1, 1.2f, "f8f4e8")]
        )
            site.On(x, 1.92f, 0, 0, () => Goods.Cloth(site, wide, high, color, false));
    }

    /// <summary>
    /// A shed on four legs with a ramp, and three hens in front of it, outside the blocked ground.
    /// </summary>
    static void HenHouse(Site site)
    {
        var s = site.Solid;
        foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)])
            s.With(C("5c4230")).Post(x * 0.7f, z * 0.55f, 0.7f, 0.11f);
        // Boards 0.2 high in steps of 0.2 fill the wall from 0.62 to 1.62, just past the foot of
        // the roof at 1.6.
        for (var i = 0; i < 5; i++)
            s.With(C("a8684a").Light(0.85f + i % 2 * 0.14f)).Box(0, 0.72f + i * 0.2f, 0, 1.6f, 0.2f, 1.3f);
        // The dark opening reaches z = 0.66 while the wall ends at 0.65, so it shows in front of
        // the boards. The ramp starts there and meets the ground at z = 1.6.
        s.With(C("2c2018"))
            .Box(0.35f, 0.95f, 0.63f, 0.42f, 0.55f, 0.06f)
            .With(C("7d5f42"))
            .Beam(new(0.35f, 0.68f, 0.68f), new(0.35f, 0, 1.6f), 0.36f, 0.05f, Vector3.UnitY, 0, true);
        site.Roof(1.6f, 2.1f, 1.9f, 0.8f, C("c2a05e"), true, 0.05f);
        // A hen is modelled once, looking along z with its feet at y = 0; place, yaw and colour
        // come from the tuple.
        foreach (
            var (x, z, yaw, color) in (ReadOnlySpan<(float, float, float, string)>)
                [(1.4f, 1.5f, 40, "f4ecd8"), (-0.5f, 1.6f, 200, "b8703a"), (0.9f, 2.3f, 290, "e8dcc0")]
        )
            site.On(
                x,
                0,
                z,
                yaw,
                () =>
                {
                    s.With(C(color))
                        .Ball(0, 0.26f, 0, 0.13f, 0.13f, 0.19f, 8, 5)
                        .Tube(new(0, 0.3f, 0.12f), new(0, 0.47f, 0.2f), [(0, 0.09f), (1, 0.06f)], 6)
                        .Ball(0, 0.49f, 0.21f, 0.065f, 0.065f, 0.07f, 6, 4)
                        .Tube(new(0, 0.3f, -0.12f), new(0, 0.45f, -0.3f), [(0, 0.1f), (1, 0.03f)], 5);
                    s.With(C("d8382e"))
                        .Box(0, 0.57f, 0.21f, 0.02f, 0.07f, 0.1f)
                        .With(C("e8a030"))
                        .Box(0, 0.48f, 0.3f, 0.03f, 0.03f, 0.07f)
                        .Box(-0.05f, 0.08f, 0, 0.02f, 0.16f, 0.02f)
                        .Box(0.05f, 0.08f, 0, 0.02f, 0.16f, 0.02f);
                }
            );
    }

    /// <summary>
    /// Five overlapping rings form the stack: they rise by 0.36 and are 0.5 high. The radii shrink
    /// with the square of i, down to 0.06 at the very top; a sixth ring would make them negative.
    /// </summary>
    static void Hay(Site site)
    {
        for (var i = 0; i < 5; i++)
            site.Solid.With(C("dcb85c").Light(0.86f + i * 0.05f))
                .Tube(
                    new(0, i * 0.36f, 0),
                    new(0, i * 0.36f + 0.5f, 0),
                    [(0, 1.05f - i * i * 0.045f), (0.5f, 1 - i * i * 0.05f), (1, 0.7f - i * i * 0.04f)],
                    10
                );
        site.Solid.With(C("7d5f42")).Pole(new(0, 1.5f, 0), new(0.05f, 2.5f, 0), 0.04f);
        // There is no With here, so this leaning pole keeps the brown of the pole before it.
        site.Solid.Beam(new(1.15f, 0, 0.4f), new(0.6f, 1.5f, 0.2f), 0.05f, 0.05f, Vector3.UnitZ, 0, true);
    }

    /// <summary>Rings of paving stones around a middle, with earth over the outer ones.</summary>
    static void Paving(Site site, float radius, Color stone, bool whole)
    {
        var s = site.Solid;
        // Rings are 0.62 wide. Radius 8 gives 13 of them, the last ending at 8.01. A radius of
        // zero gives none, so the division by radius below isn't reached.
        for (var ring = 0; ring * 0.62f < radius; ring++)
        {
            var (inner, outer) = (ring * 0.62f, (ring + 1) * 0.62f - 0.05f);
            // Stones are about 0.78 long on their outer edge: ring 1 ends at 1.19 and gets 9. The
            // middle would get 4 by that rule and has 5 instead.
            var stones = ring == 0 ? 5 : (int)(MathF.Tau * outer / 0.78f);
            for (var i = 0; i < stones; i++)
            {
                // The chance of a gap is zero up to 0.55 of the radius and then grows: for radius
                // 8 it is 0.14 in ring 8 and 0.76 in ring 12. With whole set, no number is drawn
                // here, so the later draws differ too.
                if (!whole && site.Random.NextSingle() < (inner / radius - 0.55f) * 2)
                    continue;
                // A stone fills 0.93 of its share, which leaves a joint. The shift of 0.37 per
                // ring keeps joints from lining up, and one height for all corners keeps the stone
                // flat.
                var (from, to, up) = (
                    (i + ring * 0.37f) * MathF.Tau / stones,
                    (i + 0.93f + ring * 0.37f) * MathF.Tau / stones,
                    site.Chance(0.02f, 0.05f)
                );
                Vector3 On(float angle, float far) => new(MathF.Cos(angle) * far, up, MathF.Sin(angle) * far);
                var (cut, mid) = (site.Chance(0, 0.07f), (from + to) / 2);
                s.With(Color.Lerp(stone, C("98948c"), site.Random.NextSingle()).Light(site.Chance(0.9f, 1.06f)));
                // The corners run from the larger angle to the smaller, which makes the face look
                // up, as in Steps. The other order would turn it towards the ground.
                s.Face(
                    On(to, inner + cut),
                    On(to, outer - cut),
                    On(mid, outer),
                    On(from, outer - site.Chance(0, 0.07f)),
                    On(from, inner + cut)
                );
            }
        }
    }

    /// <summary>A path of flat stones to a door, along z.</summary>
    static void Steps(Site site, float length)
    {
        // A stone every 0.72 from z = 0.3: length 6 gives eight, the last at 5.34.
        for (var z = 0.3f; z < length; z += 0.72f)
        {
            var (x, size, turn) = (site.Chance(-0.18f, 0.18f), site.Chance(0.38f, 0.5f), site.Random.NextSingle());
            // Six corners, 1.047 radians (60 degrees) apart, lie by turns at 0.85 and 1.1 of the
            // size, so the stone looks rough. The minus sign makes the face look up.
            Vector3 On(int k) =>
                new(
                    x + MathF.Cos(-k * 1.047f + turn) * size * (0.85f + k % 2 * 0.25f),
                    0.035f,
                    z + MathF.Sin(-k * 1.047f + turn) * size * 0.72f
                );
            site.Solid.With(C("aaa292").Light(site.Chance(0.88f, 1.08f))).Face(On(0), On(1), On(2), On(3), On(4), On(5));
        }
    }

    /// <summary>A wall of field stones without mortar, along x.</summary>
    static void Wall(Site site, float length)
    {
        // Three rows of stones 0.46 apart. The middle row is shifted by 0.2 to break the joints,
        // and higher rows are a little thinner. Length 5 gives 11 stones a row.
        for (var row = 0; row < 3; row++)
        for (var x = -length / 2 + (row % 2) * 0.2f; x < length / 2 - 0.1f; x += 0.46f)
            site.Solid.With(C(site.Random.Next(5) == 0 ? "7f8a6a" : "9a958a").Light(site.Chance(0.8f, 1.1f)))
                .Rock(
                    new(x + 0.23f, 0.12f + row * 0.27f, site.Chance(-0.05f, 0.05f)),
                    new(0.3f, 0.2f, 0.3f - row * 0.03f),
                    (int)(x * 10) + row,
                    6,
                    4
                );
    }
}
