/*
 * Builds the goods, furniture, tools, cloths and gates that stand around the houses. Paint picks a
 * builder by the kind's name and gives site.Block a footprint; the public builders can also be
 * called directly. Site.On runs a callback in a moved and turned frame, and shapes fetched before
 * the call draw in that frame too. Gates, doors and their bell are hung as node text that refers
 * to meshes and animations by name, and MakeWings and MakeBell put those into a bundle. Names,
 * hinge distances and clip names in the text must match what these two make.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Goods, furniture and tools that stand in front of the houses.</summary>
static class Goods
{
    /// <summary>
    /// Base colours shared by the builders, which vary them with Light, so a change here shows in
    /// nearly everything below.
    /// </summary>
    static readonly Color Wood = C("8a6646"),
        Dark = C("5c4230"),
        Iron = C("50535a");

    /// <summary>
    /// Draws the thing named by kind and returns true, or draws nothing and returns false for an
    /// unknown kind. Missing values fall back to defaults. Gate and Ropes block the ground under
    /// their own pillars and poles, so that people can pass between them; doors get no footprint at
    /// all.
    /// </summary>
    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        switch (kind)
        {
            case "well":
                Well(site);
                site.Block(0, 0, 2.3f, 2.3f, 1);
                break;
            case "stall":
                Stall(site, values.GetValueOrDefault("cloth", "c8584a"), values.GetValueOrDefault("wares", "fruit"));
                site.Block(0, 0, 3, 1.7f, 1);
                break;
            case "lamp":
                Lamp(site);
                site.Block(0, 0, 0.3f, 0.3f, 1);
                break;
            case "banner":
                Banner(site, values.GetValueOrDefault("cloth", "2f5a7a"));
                site.Block(0, 0, 0.4f, 0.4f, 1);
                break;
            case "gate":
                Gate(site, values.GetValueOrDefault("cloth", "2f5a7a"));
                break;
            case "doors":
                Doors(site);
                break;
            case "cart":
                Cart(site);
                // The footprint is moved 0.3 forward, from z = -1.2 to 1.8, so that it covers the
                // body and the near part of the shafts.
                site.Block(0, 0.3f, 1.8f, 3, 1);
                break;
            case "crates":
                Crates(site);
                site.Block(0, 0, 2, 1.6f, 1);
                break;
            case "barrels":
                // Three barrels and a heap of sacks share one footprint, whose centre is moved to
                // the middle of the group.
                Barrel(site, -0.4f, 0);
                Barrel(site, 0.36f, 0.1f);
                Barrel(site, 0, -0.66f);
                Sacks(site, 0.9f, -0.5f);
                site.Block(0.2f, -0.2f, 1.9f, 1.4f, 1);
                break;
            case "sacks":
                Sacks(site, 0, 0);
                Basket(site, 0.8f, 0.3f, "d89a3a");
                site.Block(0.3f, 0, 1.7f, 0.9f, 1);
                break;
            case "table":
                Table(site);
                site.Block(0, 0, 2, 1.5f, 1);
                break;
            case "bench":
                Bench(site, 1.6f);
                site.Block(0, 0, 1.6f, 0.5f, 1);
                break;
            case "woodpile":
                Logs(site, 2.4f);
                site.Block(0, 0, 2.4f, 0.8f, 1);
                break;
            case "signpost":
                SignPost(site);
                site.Block(0, 0, 0.3f, 0.3f, 1);
                break;
            case "board":
                Board(site);
                site.Block(0, 0, 1.9f, 0.4f, 1);
                break;
            case "ropes":
                // Reads the length with a decimal point whatever the machine's language is; text
                // that isn't a number throws.
                Ropes(site, float.Parse(values.GetValueOrDefault("long", "9"), System.Globalization.CultureInfo.InvariantCulture));
                break;
            default:
                return false;
        }
        return true;
    }

    // ---- Small things

    public static void Barrel(Site site, float x, float z, float y = 0)
    {
        // The staves are an open tube that is widest in the middle. The hoops are slightly wider
        // than the wood at their height, such as 0.338 against about 0.32 at the lower edge, so
        // they stand out from it.
        site.Solid.With(Wood.Light(site.Chance(0.85f, 1.1f)))
            .Tube(
                new(x, y, z),
                new(x, y + 0.88f, z),
                [(0, 0.27f), (0.25f, 0.335f), (0.5f, 0.355f), (0.75f, 0.335f), (1, 0.27f)],
                10,
                closed: false
            )
            .With(Iron)
            .Tube(new(x, y + 0.17f, z), new(x, y + 0.25f, z), [(0, 0.338f), (1, 0.35f)], 10, closed: false)
            .Tube(new(x, y + 0.63f, z), new(x, y + 0.71f, z), [(0, 0.35f), (1, 0.338f)], 10, closed: false);
        // Bulge belongs to the shared Solid shape, so it is set to zero for the lid and then put
        // back. Without that, whatever is drawn next would lose its bulge. The lid lies at 0.8,
        // below the rim at 0.88, and so the barrel has an edge.
        var bulge = site.Solid.Bulge;
        site.Solid.Bulge = 0;
        site.Solid.With(Wood.Light(0.7f)).Tube(new(x, y + 0.8f, z), new(x, y + 0.83f, z), [(0, 0.27f), (1, 0.28f)], 10);
        site.Solid.Bulge = bulge;
    }

    /// <summary>
    /// Draws a crate that stands on y, not one centred on it: inside the frame the floor is 0 and
    /// the top is size. That is why a crate can be stacked by passing the height of the one below.
    /// </summary>
    public static void Crate(Site site, float x, float y, float z, float size, float yaw) =>
        site.On(
            x,
            y,
            z,
            yaw,
            () =>
            {
                var (s, h) = (site.Solid, size / 2);
                s.With(Wood.Light(site.Chance(0.85f, 1.05f))).Box(0, h, 0, size * 0.94f, size * 0.94f, size * 0.94f);
                // One side is drawn four times in turned frames. The turns are nested in the
                // crate's own yaw, so the two add up.
                foreach (var turn in (ReadOnlySpan<float>)[0, 90, 180, 270])
                    site.On(
                        0,
                        0,
                        0,
                        turn,
                        () =>
                        {
                            s.With(Wood.Light(0.72f));
                            // One k serves both pairs of battens: uprights at the left and right,
                            // and crossbars at 0.05 from the bottom and the top. The crossbars lie
                            // 0.01 further out than the uprights, so their faces don't fall in one
                            // plane and flicker.
                            foreach (var k in (ReadOnlySpan<int>)[-1, 1])
                                s.Beam(
                                        new(k * (h - 0.05f), 0, h - 0.02f),
                                        new(k * (h - 0.05f), size, h - 0.02f),
                                        0.1f,
                                        0.06f,
                                        Vector3.UnitZ
                                    )
                                    .Beam(
                                        new(-h, h + k * (h - 0.05f), h - 0.01f),
                                        new(h, h + k * (h - 0.05f), h - 0.01f),
                                        0.1f,
                                        0.06f,
                                        Vector3.UnitZ
                                    );
                            // The diagonal is thinner than the uprights, so where they cross at
                            // the corners it stays behind them.
                            s.Beam(new(-h, 0.05f, h - 0.02f), new(h, size - 0.05f, h - 0.02f), 0.09f, 0.04f, Vector3.UnitZ);
                        }
                    );
            }
        );

    static void Crates(Site site)
    {
        // The third crate stands at 0.85, which is the size of the first one below it. Change both
        // together.
        Crate(site, -0.5f, 0, 0, 0.85f, 8);
        Crate(site, 0.48f, 0, 0.15f, 0.72f, -14);
        Crate(site, -0.3f, 0.85f, 0.02f, 0.6f, 30);
        Barrel(site, 0.6f, -0.6f);
    }

    /// <summary>
    /// Three sacks around (x, z). The radius narrows to 0.09 at 0.82 of the height and widens again
    /// above, which makes the tied neck. The lean moves the top sideways while the foot stays in
    /// place.
    /// </summary>
    public static void Sacks(Site site, float x, float z)
    {
        foreach (
            var (dx, dz, y, lean) in (ReadOnlySpan<(float, float, float, float)>)
                [(-0.3f, 0, 0, 0.1f), (0.3f, 0.06f, 0, -0.08f), (0, 0.34f, 0, 0.05f)]
        )
            site.Solid.With(C("c8b084").Light(site.Chance(0.85f, 1.08f)))
                .Tube(
                    new(x + dx, y, z + dz),
                    new(x + dx + lean, y + 0.72f, z + dz),
                    [(0, 0.26f), (0.25f, 0.31f), (0.6f, 0.25f), (0.82f, 0.09f), (1, 0.16f)],
                    8
                );
    }

    /// <summary>
    /// Draws a basket with its foot at y. The size scales the basket and its fruit but not the
    /// position, so a stall can put smaller ones on its counter.
    /// </summary>
    public static void Basket(Site site, float x, float z, string fruit, float y = 0, float size = 1)
    {
        site.Solid.With(C("b08a54"))
            .Tube(new(x, y, z), new(x, y + 0.3f * size, z), [(0, 0.22f * size), (0.85f, 0.3f * size), (1, 0.32f * size)], 9);
        // Six fruits lie in a ring, 60 degrees apart. The seventh has no distance from the middle
        // and lies higher, on top of them.
        for (var i = 0; i < 7; i++)
        {
            var (a, far) = (i * MathF.Tau / 6, i == 6 ? 0 : 0.17f * size);
            site.Solid.With(C(fruit).Light(site.Chance(0.85f, 1.12f)))
                .Ball(
                    x + MathF.Cos(a) * far,
                    y + (i == 6 ? 0.4f : 0.33f) * size,
                    z + MathF.Sin(a) * far,
                    0.1f * size,
                    0.1f * size,
                    0.1f * size,
                    6,
                    4
                );
        }
    }

    /// <summary>
    /// Draws a lantern around (x, y, z), the middle of its glass, and adds a light at the same
    /// point. The cap reaches about 0.21 above that point, so callers have to hang it lower than
    /// the hook or rope.
    /// </summary>
    public static void Lantern(Site site, float x, float y, float z)
    {
        site.Glow.With(C("ffd27a")).Box(x, y, z, 0.17f, 0.24f, 0.17f, 0.85f);
        site.Lamp(x, y, z, 3.4f);
        site.Solid.With(Iron.Light(0.7f)).Box(x, y + 0.16f, z, 0.28f, 0.1f, 0.28f, 0.35f).Box(x, y - 0.14f, z, 0.22f, 0.04f, 0.22f);
        // Four thin bars at the corners lean in slightly, from 0.09 at the bottom to 0.08 at the
        // top.
        foreach (var (a, b) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)])
            site.Solid.Beam(
                new(x + a * 0.09f, y - 0.12f, z + b * 0.09f),
                new(x + a * 0.08f, y + 0.12f, z + b * 0.08f),
                0.025f,
                0.025f,
                Vector3.UnitZ,
                0,
                true
            );
    }

    static void Lamp(Site site)
    {
        var s = site
            .Solid.With(C("77736c"))
            .Box(0, 0.1f, 0, 0.42f, 0.3f, 0.42f, 0.8f)
            .With(Dark)
            .Beam(new(0, 0, 0), new(0.03f, 2.75f, 0), 0.15f, 0.15f, Vector3.UnitZ, 0.04f, true);
        // The arm is held by a slanting brace, and a short hook drops from it to 2.42. The
        // lantern's cap spans 2.35 to 2.45 when its middle is at 2.24, so the hook ends inside the
        // cap.
        s.Beam(new(-0.15f, 2.6f, 0), new(0.72f, 2.66f, 0), 0.1f, 0.1f, Vector3.UnitZ, 0, true)
            .Beam(new(0, 2.1f, 0), new(0.42f, 2.62f, 0), 0.08f, 0.08f, Vector3.UnitZ, 0.05f, true)
            .With(Iron)
            .Beam(new(0.58f, 2.62f, 0), new(0.58f, 2.42f, 0), 0.025f, 0.025f, Vector3.UnitZ, 0, true);
        Lantern(site, 0.58f, 2.24f, 0);
    }

    public static void Bench(Site site, float wide)
    {
        // The last With sets the colour for the legs in the loop, which don't set one themselves.
        site.Solid.With(Wood).Box(0, 0.45f, 0, wide, 0.08f, 0.38f).With(Dark);
        // The legs stand 0.2 in from the ends: at 0.6 either side for a bench 1.6 wide.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            site.Solid.Box(x * (wide / 2 - 0.2f), 0.2f, 0, 0.1f, 0.42f, 0.32f);
    }

    public static void Table(Site site)
    {
        var s = site.Solid;
        // Three planks 0.25 deep lie 0.27 apart, which leaves narrow gaps between them.
        for (var i = 0; i < 3; i++)
            s.With(Wood.Light(0.95f + i % 2 * 0.1f)).Box(0, 0.78f, -0.27f + i * 0.27f, 1.8f, 0.07f, 0.25f);
        s.With(Dark);
        // Two beams cross at either end. They lean in opposite directions along z and meet the top
        // at 0.76.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Beam(new(x * 0.65f, 0, -0.3f), new(x * 0.65f, 0.76f, 0.25f), 0.09f, 0.09f, Vector3.UnitX, 0, true)
                .Beam(new(x * 0.65f, 0, 0.3f), new(x * 0.65f, 0.76f, -0.25f), 0.09f, 0.09f, Vector3.UnitX, 0, true);
        // The benches draw into the same Solid and leave it dark, so what follows has to set its
        // colour again.
        site.On(0, 0, 0.75f, 0, () => Bench(site, 1.7f)).On(0, 0, -0.75f, 0, () => Bench(site, 1.7f));
        // The cups and the plate start at 0.81, a hair inside the table top at 0.815, so no gap
        // shows under them.
        foreach (var (x, z) in (ReadOnlySpan<(float, float)>)[(-0.5f, 0.12f), (0.3f, -0.15f)])
            s.With(C("9a7a52"))
                .Tube(new(x, 0.81f, z), new(x, 1, z), [(0, 0.07f), (1, 0.065f)], 7)
                .With(C("f6f0e0"))
                .Ball(x, 1.01f, z, 0.065f, 0.04f, 0.065f, 6, 3);
        s.With(C("d8c8a8"))
            .Tube(new(0, 0.81f, 0.02f), new(0, 0.84f, 0.02f), [(0, 0.17f), (1, 0.2f)], 9)
            .With(C("b87a3a"))
            .Ball(0, 0.9f, 0.02f, 0.14f, 0.09f, 0.1f, 7, 4);
    }

    public static void Logs(Site site, float wide)
    {
        // The width is cut down to whole logs of 0.27: 2.4 gives 8 in the bottom row, then 7, 6
        // and 5, or 26 in all. A width below 0.27 gives none.
        var across = (int)(wide / 0.27f);
        for (var row = 0; row < 4; row++)
        for (var i = 0; i < across - row; i++)
        {
            // A row is shifted by half a log against the one below and rises by 0.225, less than
            // the 0.26 a log is thick, so the logs lie in the hollows.
            var (x, y) = ((i + row * 0.5f + 0.5f) * 0.27f - wide / 2, 0.13f + row * 0.225f);
            site.Solid.With(C("6b4f3a").Light(site.Chance(0.8f, 1.1f)))
                .Tube(new(x, y, -0.38f), new(x, y, 0.38f + site.Chance(-0.05f, 0.05f)), [(0, 0.13f), (1, 0.13f)], 6, closed: false)
                .With(C("d8b484").Light(site.Chance(0.85f, 1.05f)))
                .Tube(new(x, y, 0.34f), new(x, y, 0.37f), [(0, 0.12f), (1, 0.12f)], 6);
        }
    }

    // ---- At the smithy

    public static void Anvil(Site site) =>
        site
            .Solid.With(Dark)
            .Tube(Vector3.Zero, new(0, 0.55f, 0), [(0, 0.36f), (1, 0.32f)], 9)
            .With(Iron)
            .Box(0, 0.62f, 0, 0.4f, 0.14f, 0.3f, 0.7f)
            .Box(0, 0.75f, 0, 0.24f, 0.16f, 0.2f)
            .Box(0, 0.9f, 0, 0.7f, 0.17f, 0.28f, 1.08f)
            .Tube(new(0.36f, 0.92f, 0), new(0.72f, 0.95f, 0), [(0, 0.1f), (1, 0.02f)], 6)
            .With(Wood)
            .Beam(new(-0.2f, 1.02f, 0.05f), new(0.3f, 1.02f, -0.1f), 0.05f, 0.05f, Vector3.UnitY, 0, true)
            .With(Iron.Light(1.3f))
            .Box(-0.22f, 1.04f, 0.06f, 0.12f, 0.12f, 0.26f);

    /// <summary>
    /// A workbench with a rail behind it, on which five tools hang.
    /// </summary>
    public static void ToolRack(Site site)
    {
        var s = site.Solid.With(Wood).Box(0, 0.8f, 0, 1.5f, 0.1f, 0.7f).With(Dark);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Box(x * 0.62f, 0.4f, 0, 0.1f, 0.8f, 0.6f);
        s.With(Dark).Beam(new(-0.8f, 1.9f, -0.42f), new(0.8f, 1.9f, -0.42f), 0.1f, 0.08f, Vector3.UnitZ, 0, true);
        // The handles end at the height of the rail, 0.06 in front of it. The heads are by turns
        // 0.1 and 0.2 wide, so the tools don't look alike.
        for (var i = 0; i < 5; i++)
            s.With(Wood.Light(1.1f))
                .Beam(new(-0.6f + i * 0.3f, 1.35f, -0.36f), new(-0.6f + i * 0.3f, 1.9f, -0.36f), 0.04f, 0.04f, Vector3.UnitZ, 0, true)
                .With(Iron.Light(1.2f))
                .Box(-0.6f + i * 0.3f, 1.35f, -0.35f, 0.1f + i % 2 * 0.1f, 0.14f, 0.08f);
        s.With(C("a8adb6")).Box(-0.2f, 0.88f, 0, 0.7f, 0.04f, 0.09f).With(C("8a3a32")).Box(0.3f, 0.88f, 0.1f, 0.25f, 0.05f, 0.06f);
    }

    /// <summary>
    /// An open box of four boards with water in it. The water ends at 0.5, below the rim at 0.57.
    /// </summary>
    public static void Trough(Site site)
    {
        var s = site.Solid.With(Wood.Light(0.85f));
        // The loop variable is used twice: as the side along z for the long boards and as the side
        // along x for the short ones.
        foreach (var z in (ReadOnlySpan<int>)[-1, 1])
            s.Box(0, 0.32f, z * 0.3f, 1.9f, 0.5f, 0.08f).Box(z * 0.92f, 0.32f, 0, 0.08f, 0.5f, 0.6f);
        s.With(C("4a8aa8")).Box(0, 0.3f, 0, 1.8f, 0.4f, 0.54f);
    }

    /// <summary>
    /// Two leaning posts with two rails, and five swords that rest against them with the hilt up.
    /// </summary>
    public static void WeaponRack(Site site)
    {
        var s = site.Solid.With(Dark);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Beam(new(x * 0.85f, 0, 0.2f), new(x * 0.85f, 1.25f, -0.12f), 0.1f, 0.1f, Vector3.UnitX, 0, true);
        s.Beam(new(-0.95f, 1.1f, -0.08f), new(0.95f, 1.1f, -0.08f), 0.09f, 0.09f, Vector3.UnitZ, 0, true)
            .Beam(new(-0.95f, 0.3f, 0.14f), new(0.95f, 0.3f, 0.14f), 0.09f, 0.09f, Vector3.UnitZ, 0, true);
        // The last argument, -14, follows the lean of the posts, which go back 0.32 over a height
        // of 1.25, or about 14 degrees. If the posts change, the swords no longer lie along the
        // rack.
        for (var i = 0; i < 5; i++)
            site.On(
                -0.64f + i * 0.32f,
                0.3f,
                0.24f,
                0,
                () =>
                {
                    // The sword is drawn from the tip at y = -0.2 up to the knob at 1.28, so it
                    // stands on its point.
                    s.With(C("8f97a4"))
                        .Beam(new(0, -0.2f, 0), new(0, 1, 0), 0.085f, 0.03f, Vector3.UnitZ, 0, true)
                        .With(C("d8b25a"))
                        .Box(0, 1, 0, 0.28f, 0.05f, 0.06f)
                        .With(C("5a3a2a"))
                        .Box(0, 1.14f, 0, 0.05f, 0.24f, 0.05f)
                        .With(C("d8b25a"))
                        .Ball(0, 1.28f, 0, 0.045f, 0.045f, 0.045f, 6, 4);
                },
                1,
                -14
            );
    }

    /// <summary>
    /// Two pairs of legs meet at 0.72, the height of the axle. The stone has a radius of 0.4 around
    /// it and so stays 0.32 above the ground. The three heights belong together.
    /// </summary>
    public static void Grindstone(Site site)
    {
        var s = site.Solid.With(Dark);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Beam(new(x * 0.22f, 0, -0.35f), new(x * 0.22f, 0.72f, 0), 0.08f, 0.08f, Vector3.UnitX, 0, true)
                .Beam(new(x * 0.22f, 0, 0.35f), new(x * 0.22f, 0.72f, 0), 0.08f, 0.08f, Vector3.UnitX, 0, true);
        s.With(C("a8a49a"))
            .Tube(new(-0.09f, 0.72f, 0), new(0.09f, 0.72f, 0), [(0, 0.4f), (1, 0.4f)], 12)
            .With(Iron)
            .Beam(new(-0.4f, 0.72f, 0), new(0.4f, 0.72f, 0), 0.05f, 0.05f, Vector3.UnitY, 0, true);
    }

    // ---- Cloth

    /// <summary>A banner that hangs down from y = 0; its crest is the village's alder in gold.</summary>
    public static void Cloth(Site site, float wide, float high, string color, bool crest)
    {
        // Maps u (0 to 1 across) and v (0 to 1 down) to a point on the cloth. It narrows by 6
        // percent towards the bottom, and its waves grow downward. With a crest the lower corners
        // are pulled up by 11 percent: a banner 2 high ends at -2 in the middle and -1.78 at the
        // corners, which gives it a point.
        Vector3 At(float u, float v) =>
            new(
                (u - 0.5f) * wide * (1 - 0.06f * v),
                -v * high * (1 - 0.11f * MathF.Abs(2 * u - 1) * v * (crest ? 1 : 0)),
                MathF.Sin(u * 9.4f + v * 1.5f) * 0.07f * (0.3f + v) * wide
            );
        // Zero at the upper edge, where the cloth is fastened, and 0.55 at the lower. The crest
        // below uses it too, so that it gets the same value as the cloth behind it.
        float Free(float u, float v) => v * 0.55f;
        Color gold = C("f0c860"),
            cloth = C(color);
        // The hems at the top and bottom are gold. Elsewhere the light follows the same wave as
        // At, shifted by 1.2, so that the shading runs along the folds.
        site.Cloth.Sheet(
            8,
            6,
            At,
            (u, v) => v > 0.9f || v < 0.04f ? gold : cloth.Light(0.88f + 0.2f * MathF.Sin(u * 9.4f + v * 1.5f + 1.2f)),
            Free
        );
        if (!crest)
            return;
        // The crest is drawn twice, 0.025 in front of the cloth and 0.025 behind it, so it shows
        // from both sides. It goes through At, so it bends with the folds.
        foreach (var z in (ReadOnlySpan<float>)[0.025f, -0.025f])
        {
            // Turns the unit square into a diamond around (u, v): the corner (0, 0) goes to the
            // top, (1, 0) to the right, (1, 1) to the bottom and (0, 1) to the left. The factor
            // wide / high makes it as tall as it is broad: size 0.2 on a cloth of 1 by 2 reaches
            // 0.2 each way.
            void Leaf(float u, float v, float size) =>
                site.Cloth.Sheet(
                    1,
                    1,
                    (a, b) => At(u + (a - b) * size, v + (a + b - 1) * size * wide / high) + new Vector3(0, 0, z),
                    (_, _) => gold,
                    (a, b) => Free(u, v + (a + b - 1) * size * wide / high)
                );
            Leaf(0.5f, 0.3f, 0.2f);
            Leaf(0.34f, 0.4f, 0.14f);
            Leaf(0.66f, 0.4f, 0.14f);
            // The trunk, 0.08 of the width, runs from the middle of the leaves down to 0.62, where
            // the flat bar below begins.
            site.Cloth.Sheet(
                1,
                1,
                (a, b) => At(0.46f + a * 0.08f, 0.4f + b * 0.22f) + new Vector3(0, 0, z),
                (_, _) => gold,
                (a, b) => Free(0.5f, 0.4f + b * 0.22f)
            );
            site.Cloth.Sheet(
                1,
                1,
                (a, b) => At(0.28f + a * 0.44f, 0.62f + b * 0.035f) + new Vector3(0, 0, z),
                (_, _) => gold,
                (a, b) => Free(0.5f, 0.62f)
            );
        }
    }

    /// <summary>
    /// A pole on a stone foot with a crossbar. The bar is 1.16 long for a cloth 1 wide.
    /// </summary>
    static void Banner(Site site, string cloth)
    {
        site.Solid.With(C("77736c"))
            .Box(0, 0.1f, 0, 0.5f, 0.4f, 0.5f, 0.8f)
            .With(Dark)
            .Pole(Vector3.Zero, new(0, 4.3f, 0), 0.07f)
            .Pole(new(-0.58f, 3.95f, 0.1f), new(0.58f, 3.95f, 0.1f), 0.035f)
            .With(C("f0c860"))
            .Ball(0, 4.4f, 0, 0.1f, 0.13f, 0.1f, 7, 5);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            site.Solid.Ball(x * 0.6f, 3.95f, 0.1f, 0.06f, 0.06f, 0.06f, 6, 4);
        // The cloth hangs from just under the bar and slightly in front of it, so that neither the
        // bar nor the pole pokes through its upper edge.
        site.On(0, 3.92f, 0.14f, 0, () => Cloth(site, 1, 2, cloth, true));
    }

    /// <summary>The village gate: two pillars at a road, joined by a beam with banners.</summary>
    static void Gate(Site site, string cloth)
    {
        // Distance from the middle of the road to the middle of a pillar. Beam, braces, lanterns,
        // banners and roof are placed from it, but Hinge is a number of its own and must be
        // adapted by hand.
        const float half = 2.9f;
        var s = site.Solid;
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // Four walls make a pillar. The outer frame turns to a side and the inner one then
            // moves 0.5 out along it; in the other order the walls would not face away from the
            // centre. The pillar starts 0.3 below the ground.
            foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
                site.On(x * half, -0.3f, 0, yaw, () => site.On(0, 0, 0.5f, 0, () => site.Masonry(1, 2, C("9a958a"), 0.5f)));
            s.With(C("aaa598"))
                .Box(x * half, 1.78f, 0, 1.24f, 0.18f, 1.24f, 0.9f)
                .With(Dark.Light(1.15f))
                .Post(x * half, 0, 2.9f, 0.3f, 1.8f)
                .Beam(new(x * half, 3.4f, 0), new(x * (half - 1), 4.4f, 0), 0.18f, 0.18f, Vector3.UnitZ, x * 0.1f, true);
            // The banner, 1.9 high, ends at 2.05, above the capstone at 1.87. Blocking just the
            // pillars leaves 4.7 of the road open between them.
            site.On(x * half, 3.95f, 0.24f, 0, () => Cloth(site, 0.85f, 1.9f, cloth, true)).Block(x * half, 0, 1.1f, 1.1f, 2);
            Lantern(site, x * (half - 1.3f), 3.9f, 0);
            s.With(Iron).Beam(new(x * (half - 1.3f), 4.05f, 0), new(x * (half - 1.3f), 4.5f, 0), 0.025f, 0.025f, Vector3.UnitZ, 0, true);
        }
        s.With(Dark.Light(1.15f)).Beam(new(-half - 0.5f, 4.5f, 0), new(half + 0.5f, 4.5f, 0), 0.3f, 0.28f, Vector3.UnitZ, 0.14f, true);
        site.On(0, 4.62f, 0, 0, () => site.Roof(0, half * 2 + 1.5f, 1.3f, 0.55f, C("a8523c"), false, -0.1f));
        // The indentation of this text is the tree of nodes. The trigger at the top names its
        // targets: targetAnimation=wings, and bell and pennants in ControlAnimationList, which are
        // the nodes further down. Ring is the clip that MakeBell makes, and durationTime=6 equals
        // its length. The five moments of the bell's sound are the turning points of its swing, as
        // worked out in Dying.
        site.Hang(
            0,
            0,
            0,
            "Node gate",
            "layer=12",
            "    +BoxCollider Center=0,2,0 Size=18,9,18 IsTrigger=true\n    +MapObjectAnimationVolume targetAnimation=wings\n"
                + "    +CustomControlAnimations linkVolumeObject=. isStartEnterVolume=true durationTime=6 enterAnimationClip=Ring ControlAnimationList=bell,pennants\n"
                + "    Node bell at=0,4.36,0 layer=0\n      +Animator Set=ent_common|bell\n      +MapObjectSound soundKey=Gate_Bell\n"
                + "      +MecanimEventData animatorController=ent_common|bell Moments=\"Ring 0.05 Play; Ring 0.15 Play; Ring 0.25 Play; Ring 0.35 Play; Ring 0.45 Play\"\n"
                + "      +MecanimEventSetupHelper dataSource=.\n      +MecanimEventEmitter animator=.\n      Mesh bronze Mesh=ent_common|gate_bell SharedMaterials=ent_common|plain\n"
                + "    Node pennants at=0,4.36,0 layer=0\n      +Animator Set=ent_common|pennants\n"
                + string.Concat(
                    new[] { ("west", -0.95f), ("east", 0.95f) }.Select(side =>
                        FormattableString.Invariant(
                            $"      Mesh {side.Item1} at={side.Item2},0,0 Mesh=ent_common|pennant SharedMaterials=ent_common|plain\n"
                        )
                    )
                )
                + "    Node wings layer=0\n      +Animator Set=ent_common|wings\n"
                + Hung("gate_wing", Hinge)
        );
    }

    /// <summary>
    /// Distance from the middle to the outer edge of a leaf. Both the skeleton in Leaves and the
    /// nodes in Hung need the same value, or the leaves would stand in one place in the scene and
    /// in another in the animation.
    /// </summary>
    const float Hinge = 2.3f,
        DoorHinge = 1.42f;

    /// <summary>Makes the moving leaves of gates and doors. Gates stand ajar, so that townsfolk can pass, and open wide for a hero; doors
    /// are shut at first.</summary>
    public static void MakeWings(BundleWriter bundle)
    {
        // Angles in degrees away from shut: at rest the gate's leaves are turned by 62, and by 104
        // when open.
        const float ajar = 62,
            wide = 104;
        var s = new Shape { Variety = 0.05f };
        // The slats are modelled from x = 0, the hinge, towards positive x, since the animation
        // turns the leaf about its origin. A sine over i gives the upper edge its curve.
        for (var i = 0; i < 8; i++)
            s.With(C("7d5f42"))
                .Beam(
                    new(0.16f + i * 0.26f, 0.12f, 0),
                    new(0.16f + i * 0.26f, 1.25f + MathF.Sin(i * 0.45f) * 0.22f, 0),
                    0.2f,
                    0.05f,
                    Vector3.UnitZ,
                    0,
                    true
                );
        foreach (var y in (ReadOnlySpan<float>)[0.38f, 1.02f])
            s.With(Dark.Light(1.15f)).Beam(new(0, y, -0.05f), new(2.1f, y, -0.05f), 0.12f, 0.06f, Vector3.UnitZ, 0, true);
        // The mesh and the animation are looked up by these names under ent_common in the node
        // text of Gate, so the bundle passed in has to be that one.
        Models.Add(bundle, s.ToMesh("gate_wing"));
        Leaves(bundle, "wings", Hinge, ajar, wide);

        // A heavy door that stands shut.
        var door = new Shape { Variety = 0.07f };
        // The planks get 0.09 higher from the hinge to the middle, from 3.1 to 3.46, so the two
        // leaves together form a peak. A leaf ends at 1.35, just short of the middle, with its
        // hinge at 1.42.
        for (var i = 0; i < 5; i++)
            door.With(C("6a5038"))
                .Beam(new(0.14f + i * 0.27f, 0.06f, 0), new(0.14f + i * 0.27f, 3.1f + i * 0.09f, 0), 0.26f, 0.09f, Vector3.UnitZ, 0, true);
        // The bars are thicker than the planks and so show on both faces. That matters because the
        // right leaf is the same mesh turned around, and shows its other face.
        foreach (var y in (ReadOnlySpan<float>)[0.5f, 1.7f, 2.8f])
            door.With(Iron).Beam(new(0, y, 0), new(1.3f, y, 0), 0.13f, 0.13f, Vector3.UnitZ, 0, true);
        door.With(Iron.Light(1.2f)).Ball(1.2f, 1.35f, 0, 0.06f, 0.06f, 0.12f, 7, 4);
        Models.Add(bundle, door.ToMesh("door_leaf"));
        // At rest the angle is 0, so the doors are shut, unlike the gate.
        Leaves(bundle, "doors", DoorHinge, 0, 102);
    }

    /// <summary>Animations of two leaves that turn about their outer edges.</summary>
    static void Leaves(BundleWriter bundle, string name, float hinge, float rest, float wide)
    {
        // The bones are called left and right like the nodes from Hung, and sit at the same two
        // hinges.
        var leaves = new Skeleton().Add("left", "", -hinge, 0, 0).Add("right", "", hinge, 0, 0);
        // Both leaves use one mesh that points to positive x. The left turns by the angle, the
        // right by 180 minus it, so the two mirror each other: 0 makes both point to the middle,
        // and 62 gives 62 and 118.
        Pose Turned(float by) => new Pose().Turn("left", 0, by).Turn("right", 0, 180 - by).Up(0, 0, 0);
        // The clips join without a jump: Open starts at the pose of Idle, and Close starts where
        // Open ends. Both swing a little too far and settle: the gate opens from 62 to 108 and
        // back to 104, and closes to 59 and then 62.
        new Motions(leaves, "left")
            .Add("Idle", 1, true, _ => Turned(rest))
            .Keys("Open", 1.3f, false, (0, Turned(rest)), (0.75f, Turned(wide + 4)), (1, Turned(wide)))
            .Keys("Close", 1.8f, false, (0, Turned(wide)), (0.8f, Turned(rest - 3)), (1, Turned(rest)))
            .Save(bundle, name, "Idle", name);
    }

    /// <summary>The two leaves as nodes below the animated node.</summary>
    static string Hung(string mesh, float hinge) =>
        string.Concat(
            new[] { ("left", -hinge), ("right", hinge) }.Select(leaf =>
                FormattableString.Invariant(
                    $"      Mesh {leaf.Item1} at={leaf.Item2},0,0 Mesh=ent_common|{mesh} SharedMaterials=ent_common|plain\n"
                )
            )
        );

    /// <summary>Doors that are shut until the first hero comes, and then stay open.</summary>
    static void Doors(Site site) =>
        site.Hang(
            0,
            0,
            0,
            "Node doors",
            "layer=12",
            "    +BoxCollider Center=0,2,0 Size=8,9,17 IsTrigger=true\n    +CustomTrigger m_Type=OpenDoor boxCollider=.\n"
                + "    Node leaves layer=0\n      +Animator Set=ent_common|doors\n      +MapObjectSound soundKey=Beast_Creak\n"
                + "      +MecanimEventData animatorController=ent_common|doors Moments=\"Open 0 Play\"\n"
                + "      +MecanimEventSetupHelper dataSource=.\n      +MecanimEventEmitter animator=.\n"
                + Hung("door_leaf", DoorHinge)
        );

    /// <summary>A bell and two pennants over a gate. They swing when the gate opens, and come to rest by themselves.</summary>
    public static void MakeBell(BundleWriter bundle)
    {
        // Seconds and full swings of the clip Ring. The duration and the moments of the sound in
        // Gate are written out there as plain numbers and have to be changed by hand.
        const float length = 6,
            swings = 5;
        // A sine that fades out, with time from 0 to 1 over the clip. Its turning points are at
        // 0.05, 0.15, 0.25 and so on: for strength 52 the first is about 44 degrees and the fifth
        // about 12. Swings has to be whole, so that the sine is back at zero when the clip ends
        // and Idle takes over.
        static float Dying(float time, float strength) => strength * MathF.Sin(time * MathF.Tau * swings) * MathF.Exp(-3.2f * time);
        // The bell hangs down from y = 0, because it turns about its origin. The clapper is part
        // of the same mesh and so swings along with it.
        var bell = new Shape()
            .With(C("5c4230"))
            .Box(0, 0, 0, 0.34f, 0.09f, 0.12f)
            .With(C("c89a4a"))
            .Tube(
                new(0, -0.5f, 0),
                new(0, -0.04f, 0),
                [(0, 0.245f), (0.06f, 0.235f), (0.3f, 0.17f), (0.7f, 0.14f), (0.92f, 0.1f), (1, 0.03f)],
                14
            )
            .With(Iron)
            .Tube(new(0, -0.58f, 0), new(0, -0.2f, 0), [(0, 0.045f), (0.2f, 0.05f), (0.3f, 0.015f), (1, 0.015f)], 7);
        Models.Add(bundle, bell.ToMesh("gate_bell"));
        new Motions(new Skeleton().Add("bronze", "", 0, 0, 0), "bronze")
            .Add("Idle", 1, true, _ => new Pose())
            .Add("Ring", length, false, time => new Pose().Turn("bronze", Dying(time, 52)))
            .Save(bundle, "bell", "Idle", "bell");

        var pennant = new Shape();
        // A pennant is made of single faces, so it is drawn once for each side. Changing the sign
        // of x along with z reverses the order of the corners, which turns the second face the
        // other way.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            pennant
                .With(C("b8423a"))
                .Face(new(-0.16f * side, 0, -0.005f * side), new(0.16f * side, 0, -0.005f * side), new(0, -0.85f, -0.005f * side));
            // The small gold triangle lies at 0.009, outside the red one at 0.005, so the two
            // don't flicker.
            pennant
                .With(C("f0c860"))
                .Face(
                    new(-0.07f * side, -0.08f, -0.009f * side),
                    new(0.07f * side, -0.08f, -0.009f * side),
                    new(0, -0.42f, -0.009f * side)
                );
        }
        Models.Add(bundle, pennant.ToMesh("pennant"));
        // The names and the places at 0.95 either side must match the two pennant nodes in Gate.
        // The strengths differ a little, so that the pennants don't move as one.
        new Motions(new Skeleton().Add("west", "", -0.95f, 0, 0).Add("east", "", 0.95f, 0, 0), "west")
            .Add("Idle", 1, true, _ => new Pose())
            .Add(
                "Ring",
                length,
                false,
                time => new Pose().Turn("west", Dying(time, 34), 0, Dying(time, 12)).Turn("east", Dying(time, 30), 0, -Dying(time, 14))
            )
            .Save(bundle, "pennants", "Idle", "pennants");
    }

    /// <summary>A rope along x with lanterns and pennants.</summary>
    static void Ropes(Site site, float length)
    {
        // A point on the rope for t from 0 to 1. It hangs at 4 by the poles and sags to 3.15 in
        // the middle.
        Vector3 On(float t) => new((t - 0.5f) * length, 4 - MathF.Sin(t * MathF.PI) * 0.85f, 0);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            site.Solid.With(Dark)
                .Pole(new(x * length / 2, -0.2f, 0), new(x * length / 2, 4.2f, 0), 0.08f)
                .With(C("f0c860"))
                .Ball(x * length / 2, 4.25f, 0, 0.09f, 0.09f, 0.09f, 6, 4);
            site.Block(x * length / 2, 0, 0.3f, 0.3f, 1);
        }
        // Ten straight pieces follow the curve. Dividing by 10f matters: with whole numbers every
        // t below 10 would be 0.
        for (var i = 0; i < 10; i++)
            site.Solid.With(C("6a5a44")).Tube(On(i / 10f), On((i + 1) / 10f), [(0, 0.018f), (1, 0.018f)], 3, closed: false);
        // One place every 0.5: length 9 gives 18. The loop leaves out both ends, where the poles
        // are, and a rope shorter than 1 gets nothing hung on it.
        var flags = (int)(length / 0.5f);
        for (var i = 1; i < flags; i++)
        {
            var at = On((float)i / flags);
            // Every fifth place holds a lantern instead of a pennant: 3, 8 and 13 for length 9. It
            // hangs 0.3 below the rope to leave room for its cap.
            if (i % 5 == 3)
            {
                Lantern(site, at.X, at.Y - 0.3f, 0);
                continue;
            }
            site.Cloth.With(C(new[] { "d8584a", "f0c860", "4a88a8", "efe6d2" }[i % 4]) with { A = 0.6f })
                .Face(at + new Vector3(-0.14f, 0, 0), at + new Vector3(0.14f, 0, 0), at + new Vector3(0, -0.36f, 0.03f));
        }
    }

    // ---- On the square

    static void Well(Site site)
    {
        var s = site.Solid;
        // Twelve stones, 30 degrees apart, make a ring. At a distance of 0.97 that needs 2 * 0.97
        // * tan(15°), or 0.52, which is the width of a stone. The middle row is turned by half a
        // stone to break the joints.
        for (var row = 0; row < 3; row++)
        for (var i = 0; i < 12; i++)
            site.On(
                0,
                row * 0.29f - 0.05f,
                0,
                (i + row % 2 * 0.5f) * 30,
                () => s.With(C("9a958a").Light(site.Chance(0.8f, 1.12f))).Box(0, 0.15f, 0.97f, 0.52f, 0.29f, 0.34f, 0.96f)
            );
        // The rim is turned by 15 degrees against the uppermost row, which isn't turned itself, so
        // the joints are broken here too.
        for (var i = 0; i < 12; i++)
            site.On(
                0,
                0.82f,
                0,
                i * 30 + 15,
                () => s.With(C("b0aa9c").Light(site.Chance(0.9f, 1.06f))).Box(0, 0.06f, 0.97f, 0.56f, 0.13f, 0.46f, 0.94f)
            );
        // The water has a radius of 0.86, while the inner face of the wall is at 0.8, so its edge
        // is hidden in the stones.
        s.With(C("2c5a70")).Tube(new(0, 0.3f, 0), new(0, 0.42f, 0), [(0, 0.86f), (1, 0.86f)], 12);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(C("6a4a34"))
                .Post(x * 0.98f, 0, 2.5f, 0.17f)
                .Beam(new(x * 0.98f, 1.9f, 0), new(x * 0.98f, 2.45f, 0.6f), 0.1f, 0.1f, Vector3.UnitX, 0, true)
                .Beam(new(x * 0.98f, 1.9f, 0), new(x * 0.98f, 2.45f, -0.6f), 0.1f, 0.1f, Vector3.UnitX, 0, true);
        site.Roof(2.35f, 2.9f, 2.1f, 1.15f, C("a8523c"), false, 0.07f);
        // The winding beam, the coil and the crank share the axis at 1.85. The rope hangs 0.12 in
        // front of it and ends at 1.2, inside the first bucket below, which reaches from 0.98 to
        // 1.28.
        s.With(Wood)
            .Tube(new(-1.05f, 1.85f, 0), new(1.05f, 1.85f, 0), [(0, 0.09f), (1, 0.09f)], 8)
            .With(C("c8b084"))
            .Tube(new(-0.2f, 1.85f, 0), new(0.2f, 1.85f, 0), [(0, 0.13f), (1, 0.13f)], 8)
            .Tube(new(0, 1.2f, 0.12f), new(0, 1.85f, 0.12f), [(0, 0.018f), (1, 0.018f)], 4);
        s.With(Iron)
            .Beam(new(1.12f, 1.85f, 0), new(1.12f, 1.5f, 0.12f), 0.05f, 0.05f, Vector3.UnitX, 0, true)
            .Beam(new(1.12f, 1.5f, 0.12f), new(1.4f, 1.5f, 0.12f), 0.05f, 0.05f, Vector3.UnitY, 0, true);
        Bucket(site, 0, 0.98f, 0.12f);
        Bucket(site, -1.35f, 0, 0.5f);
    }

    /// <summary>
    /// Draws a bucket with its foot at (x, y, z). The water's edge is narrower than the wood and
    /// the hoop is wider, so neither is lost in the other.
    /// </summary>
    static void Bucket(Site site, float x, float y, float z) =>
        site
            .Solid.With(Wood)
            .Tube(new(x, y, z), new(x, y + 0.3f, z), [(0, 0.14f), (1, 0.18f)], 8, closed: false)
            .With(C("4a8aa8"))
            .Tube(new(x, y + 0.2f, z), new(x, y + 0.24f, z), [(0, 0.15f), (1, 0.15f)], 8)
            .With(Iron)
            .Tube(new(x, y + 0.12f, z), new(x, y + 0.16f, z), [(0, 0.165f), (1, 0.17f)], 8, closed: false);

    /// <summary>
    /// Posts, a counter, a striped awning and the chosen wares. An unknown kind of wares gives
    /// fruit.
    /// </summary>
    static void Stall(Site site, string cloth, string wares)
    {
        var s = site.Solid;
        // The back posts are taller than the front ones, 2.75 against 2.15, so the awning slopes
        // down towards the customers.
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(C("7a5940"))
                .Post(x * 1.35f, 0.72f, 2.15f, 0.11f)
                .Post(x * 1.35f, -0.72f, 2.75f, 0.11f)
                .Beam(new(x * 1.35f, 2.7f, -0.8f), new(x * 1.35f, 2.1f, 0.85f), 0.09f, 0.09f, Vector3.UnitY, 0, true);
        for (var i = 0; i < 3; i++)
            s.With(Wood.Light(0.94f + i % 2 * 0.12f)).Box(0, 0.92f, 0.05f + i * 0.3f, 2.9f, 0.07f, 0.28f);
        // i * 3 % 4 runs 0, 3, 2, 1 and starts again, so neighbouring boards get different shades.
        for (var i = 0; i < 8; i++)
            s.With(Wood.Light(0.7f + i * 3 % 4 * 0.07f)).Box(-1.19f + i * 0.34f, 0.45f, 0.72f, 0.32f, 0.88f, 0.05f);
        // Striped cloth with a wavy edge.
        Color red = C(cloth),
            white = C("f4ecd8");
        // A point on the awning: u runs across, v from the back (2.86 high) to the front (2.12
        // high at the sides). The first sine lets the front edge sag in the middle, the second
        // lets the cloth sag between back and front.
        Vector3 Top(float u, float v) =>
            new(
                (u - 0.5f) * 3.2f,
                2.86f - v * 0.74f - MathF.Sin(u * MathF.PI) * 0.1f * v - MathF.Sin(v * MathF.PI) * 0.1f,
                -0.95f + v * 2.05f
            );
        // Ten columns for ten stripes, so a colour changes just where a column ends.
        site.Cloth.Sheet(10, 4, Top, (u, _) => (int)(u * 10) % 2 == 0 ? red : white, (u, v) => 0.05f + 0.1f * v);
        // The hanging edge starts on the awning's front, at Top(u, 1), and with the same last
        // value, 0.15, so the two stay joined. It is 0.2 long between two stripes and 0.3 in the
        // middle of one. That takes 20 columns, because with ten the corners would fall where the
        // sine is zero and the waves would vanish.
        site.Cloth.Sheet(
            20,
            1,
            (u, v) => Top(u, 1) + new Vector3(0, -v * (0.2f + 0.1f * MathF.Abs(MathF.Sin(u * MathF.PI * 10))), 0.02f),
            (u, _) => (int)(u * 10) % 2 == 0 ? red : white,
            (_, v) => 0.15f + v * 0.4f
        );
        switch (wares)
        {
            case "potions":
                // The bottles stand in three staggered rows on the counter, whose top is at about
                // 0.955.
                for (var i = 0; i < 11; i++)
                {
                    var (x, z) = (-1.25f + i * 0.25f, 0.2f + i % 3 * 0.2f);
                    s.With(C(new[] { "d8483a", "4a88d8", "6ac05a", "c88ae0" }[i % 4]))
                        .Tube(new(x, 0.96f, z), new(x, 1.24f, z), [(0, 0.07f), (0.25f, 0.095f), (0.6f, 0.05f), (1, 0.035f)], 7)
                        .With(C("b08a54"))
                        .Box(x, 1.27f, z, 0.06f, 0.06f, 0.06f);
                }
                Crate(site, 0.7f, 0, -0.1f, 0.6f, 12);
                Basket(site, 1.75f, 0.5f, "6a9a4a");
                break;
            case "bread":
                for (var i = 0; i < 9; i++)
                    s.With(C("c88a44").Light(site.Chance(0.85f, 1.15f)))
                        .Ball(-1.15f + i * 0.29f, 1.04f, 0.25f + i % 2 * 0.28f, 0.17f, 0.09f, 0.1f, 7, 4);
                s.With(C("f0c860")).Tube(new(0.9f, 0.96f, 0.2f), new(0.9f, 1.12f, 0.2f), [(0, 0.22f), (1, 0.22f)], 10);
                Sacks(site, -1.9f, 0.3f);
                break;
            case "cloth":
                for (var i = 0; i < 7; i++)
                    s.With(C(new[] { "b8484a", "4a78a8", "d8a84a", "6a8a5a", "8a5a8a" }[i % 5]))
                        .Tube(new(-1.1f + i * 0.36f, 1.06f, 0), new(-1.1f + i * 0.36f, 1.06f, 0.75f), [(0, 0.12f), (1, 0.12f)], 8);
                // The outer frame is the upper left corner at the back of the stall, and both
                // cloths are placed from there, at x = -0.75 and 0.35.
                site.On(
                    -1.35f,
                    2.1f,
                    -0.76f,
                    0,
                    () =>
                        site.On(0.6f, 0, 0, 0, () => Cloth(site, 0.8f, 1.3f, "8a4a6a", false))
                            .On(1.7f, 0, 0, 0, () => Cloth(site, 0.8f, 1.2f, "4a7a6a", false))
                );
                break;
            default:
                // The goods on the counter are slightly smaller and stand at 0.94, just inside the
                // planks; the basket and the crate below stand on the ground beside the stall.
                foreach (
                    var (x, fruit) in (ReadOnlySpan<(float, string)>)
                        [(-1.05f, "c8402e"), (-0.35f, "e0a030"), (0.35f, "7aa83a"), (1.05f, "d8703a")]
                )
                    Basket(site, x, 0.36f, fruit, 0.94f, 0.95f);
                Basket(site, -1.8f, 0.55f, "c8402e");
                Crate(site, 1.85f, 0, 0.2f, 0.55f, 14);
                break;
        }
    }

    /// <summary>
    /// The body rests on one axle, with the shafts pointing along positive z and straw on top.
    /// </summary>
    static void Cart(Site site)
    {
        var s = site.Solid;
        for (var i = 0; i < 5; i++)
            s.With(Wood.Light(0.85f + i * 3 % 4 * 0.08f)).Box(-0.52f + i * 0.26f, 0.85f, 0, 0.25f, 0.07f, 2.3f);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
        {
            // The two side boards lean outward to the front, from 0.7 to 0.76, and the three posts
            // after them hold them from outside.
            for (var i = 0; i < 2; i++)
                s.With(Wood.Light(0.9f + i * 0.1f))
                    .Beam(
                        new(x * 0.7f, 1.02f + i * 0.22f, -1.15f),
                        new(x * 0.76f, 1.02f + i * 0.22f, 1.15f),
                        0.18f,
                        0.05f,
                        Vector3.UnitX,
                        0,
                        true
                    );
            for (var i = 0; i < 3; i++)
                s.With(Dark).Beam(new(x * 0.76f, 0.8f, -1 + i), new(x * 0.84f, 1.45f, -1 + i), 0.08f, 0.08f, Vector3.UnitX, 0, true);
            s.With(Dark).Beam(new(x * 0.45f, 0.78f, 1), new(x * 0.4f, 0.5f, 2.7f), 0.09f, 0.09f, Vector3.UnitX, 0, true);
            // The wheel's middle is as high as its radius, 0.58, so it stands on the ground. The
            // axle below uses the same height and the same z.
            Wheel(site, x * 0.95f, 0.58f, -0.15f, 0.58f);
        }
        s.With(Dark)
            .Beam(new(-1, 0.58f, -0.15f), new(1, 0.58f, -0.15f), 0.1f, 0.1f, Vector3.UnitY, 0, true)
            .With(Wood)
            .Box(0, 1.1f, -1.15f, 1.4f, 0.4f, 0.06f);
        for (var i = 0; i < 5; i++)
            s.With(C("d8b860").Light(site.Chance(0.85f, 1.1f)))
                .Rock(new(site.Chance(-0.25f, 0.25f), 1.1f + i % 2 * 0.2f, -0.8f + i * 0.38f), new(0.5f, 0.32f, 0.42f), i + 3, 7, 4);
    }

    /// <summary>
    /// The wheel is drawn flat in x and y and then turned by 90 degrees, so that it rolls along z.
    /// </summary>
    static void Wheel(Site site, float x, float y, float z, float size) =>
        site.On(
            x,
            y,
            z,
            90,
            () =>
            {
                for (var i = 0; i < 10; i++)
                {
                    // Corner number step of a ten-sided rim. Step 10 falls on step 0 again, so the
                    // last piece closes the ring.
                    Vector3 On(int step, float far) =>
                        new(MathF.Cos(step * MathF.Tau / 10) * size * far, MathF.Sin(step * MathF.Tau / 10) * size * far, 0);
                    site.Solid.With(Dark).Beam(On(i, 0.93f), On(i + 1, 0.93f), 0.1f, 0.09f, Vector3.UnitZ, 0, true);
                    // A spoke goes to every second corner, five in all.
                    if (i % 2 == 0)
                        site.Solid.With(Wood.Light(0.85f)).Beam(Vector3.Zero, On(i, 0.9f), 0.06f, 0.05f, Vector3.UnitZ, 0, true);
                }
                site.Solid.With(Iron).Tube(new(0, 0, -0.1f), new(0, 0, 0.1f), [(0, 0.1f), (1, 0.1f)], 7);
            }
        );

    static void SignPost(Site site)
    {
        var s = site.Solid.With(Dark).Beam(Vector3.Zero, new(0.04f, 2.5f, 0), 0.16f, 0.16f, Vector3.UnitZ, 0.03f, true);
        // The frame stands on the post's axis and the board is drawn 0.55 to the side, so yaw
        // swings it around the post like a pointing arm. The upper two point in opposite
        // directions.
        foreach (
            var (y, yaw, color) in (ReadOnlySpan<(float, float, string)>)
                [(2.15f, 20, "b08a5c"), (1.8f, 200, "a07a50"), (1.45f, 105, "b8946a")]
        )
            site.On(
                0,
                y,
                0,
                yaw,
                () =>
                {
                    s.With(C(color)).Box(0.55f, 0, 0.1f, 0.95f, 0.24f, 0.05f);
                    s.Face(new(1.02f, 0.12f, 0.125f), new(1.22f, 0, 0.125f), new(1.02f, -0.12f, 0.125f));
                    s.Face(new(1.02f, -0.12f, 0.075f), new(1.22f, 0, 0.075f), new(1.02f, 0.12f, 0.075f));
                }
            );
    }

    /// <summary>The notice board, under a small roof.</summary>
    static void Board(Site site)
    {
        var s = site.Solid;
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.With(Dark).Post(x * 0.85f, 0, 2, 0.14f);
        // Four planks 0.27 high in steps of 0.28 fill the board from about 0.72 to 1.83, under the
        // roof at 1.95.
        for (var i = 0; i < 4; i++)
            s.With(Wood.Light(0.85f + i % 2 * 0.12f)).Box(0, 0.85f + i * 0.28f, 0, 1.6f, 0.27f, 0.06f);
        site.Roof(1.95f, 2.2f, 0.7f, 0.35f, C("a8523c"), false, 0.02f);
        // Six notes in three columns and two rows. i / 3 is a division of whole numbers, so it
        // gives 0 for the first three and 1 for the rest, at heights 1.55 and 1.05. They touch the
        // board's front at 0.03, and the last argument tilts them by up to 7 degrees either way.
        for (var i = 0; i < 6; i++)
            site.On(
                -0.55f + i % 3 * 0.53f,
                1.55f - i / 3 * 0.5f,
                0.04f,
                0,
                () =>
                {
                    s.With(C(i % 2 == 0 ? "f0e6cc" : "e0d0a8"))
                        .Box(0, 0, 0, 0.32f, 0.38f, 0.02f)
                        .With(C("a83a3a"))
                        .Box(0, 0.15f, 0.015f, 0.04f, 0.04f, 0.03f);
                },
                1,
                0,
                site.Chance(-7, 7)
            );
    }
}
