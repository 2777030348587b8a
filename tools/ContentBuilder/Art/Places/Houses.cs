/*
 * Turns a house kind and optional colours into geometry on a shared Site. Paint packs the colours
 * into a Look and hands it to one whole-house method, which stacks walls, gables, roof and extras
 * from the part methods. Parts are written around their own origin, mostly facing +z, and site.On
 * sets that small frame in place, often several deep. The site's shapes and random draws are
 * shared, so reordering calls changes what later parts draw. Make works apart from this: it fills
 * ent_common with the meshes sails and flock, which Mill and Hall hang by name.
 */
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Timber-framed houses. A wall is a string with a letter for each bay: w a window, d a door, / \ x braces, - a rail, . nothing, s
/// stone.</summary>
static class Houses
{
    /// <summary>
    /// The colours that the part methods share. House kinds adjust it through with, which copies
    /// the record, so a change made for one part does not leak into the others.
    /// </summary>
    sealed record Look(Color Plaster, Color Timber, Color Roof, Color Shutters, bool Thatch = false)
    {
        /// <summary>
        /// Not a constructor parameter, so Paint offers no key for it and the house kinds start
        /// from the same grey. Parts vary it through Light instead, and a with copy carries it
        /// along.
        /// </summary>
        public Color Stone = C("8f8a80");
    }

    /// <summary>
    /// Returns false for an unknown kind before anything is drawn, so the caller can try the name
    /// elsewhere. The four common colours are parsed before the switch, whatever the kind.
    /// </summary>
    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        // The fallback serves only when the key is missing. A key that is present with an empty
        // value passes that empty text on to C.
        Color Own(string key, string otherwise) => C(values.GetValueOrDefault(key, otherwise));
        var look = new Look(Own("plaster", "ecdfc2"), Own("timber", "6a4a34"), Own("roof", "a8523c"), Own("shutters", "4f7a6a"));
        switch (kind)
        {
            case "house":
                House(site, look);
                break;
            case "cottage":
                // Roof is asked for again because look.Roof already holds the common fallback and
                // no longer tells whether the caller chose it. Asking again lets a given roof
                // colour win and otherwise takes this kind's own. Thatch here reaches the dormer
                // through look.Thatch, while Cottage passes true to its main roof itself, so keep
                // the two in step.
                Cottage(site, look with { Thatch = true, Roof = Own("roof", "b4955c") });
                break;
            case "inn":
                Inn(site, look);
                break;
            case "hall":
                Hall(site, look with { Roof = Own("roof", "4f6a84") });
                break;
            case "smithy":
                Smithy(site, look with { Roof = Own("roof", "6a6f78"), Plaster = Own("plaster", "cbbfa8") });
                break;
            case "barn":
                Barn(site, look with { Roof = Own("roof", "a88c58"), Thatch = true });
                break;
            case "mill":
                Mill(site, look);
                break;
            default:
                return false;
        }
        return true;
    }

    // ---- Parts of houses

    static void Window(Site site, Look look, float wide = 0.8f, float high = 0.95f, bool shutters = true, bool flowers = true)
    {
        // The origin is the centre of the opening, and w and h are half sizes. Depth is layered to
        // keep faces from coinciding: pane at 0.03, glazing bars at 0.05, side frame at 0.06, head
        // at 0.08 and sill at 0.1.
        var (s, w, h) = (site.Solid, wide / 2, high / 2);
        // The pane goes to the Glow shape rather than to Solid. The first argument, -UnitZ, is a
        // point behind the pane, which tells which way the face must look.
        site.Glow.With(C("ffc766")).Away(-Vector3.UnitZ, new(-w, -h, 0.03f), new(-w, h, 0.03f), new(w, h, 0.03f), new(w, -h, 0.03f));
        site.Lamp(0, 0, 0.3f, 2.4f);
        s.With(look.Timber);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Beam(new(x * w, -h, 0.06f), new(x * w, h, 0.06f), 0.1f, 0.14f, Vector3.UnitZ);
        // Head and sill run 0.12 and 0.14 past the opening on each side, so they cover the ends of
        // the upright frame pieces drawn just before.
        s.Beam(new(-w - 0.12f, h, 0.08f), new(w + 0.12f, h, 0.08f), 0.14f, 0.2f, Vector3.UnitZ, 0, true)
            .Beam(new(-w - 0.14f, -h, 0.1f), new(w + 0.14f, -h, 0.1f), 0.09f, 0.26f, Vector3.UnitZ, 0, true);
        s.With(look.Timber.Light(0.8f))
            .Beam(new(0, -h, 0.05f), new(0, h, 0.05f), 0.045f, 0.05f, Vector3.UnitZ)
            .Beam(new(-w, h * 0.25f, 0.05f), new(w, h * 0.25f, 0.05f), 0.045f, 0.05f, Vector3.UnitZ);
        // Each shutter gets a frame at its hinge, 0.07 outside the opening, and its boards run
        // outwards from there. The sign of x mirrors both the boards and the turn: the right one
        // turns by -8 to -24 degrees, the left by 8 to 24, so both swing their outer edge away
        // from the wall. The angle is drawn once for each shutter.
        if (shutters)
            foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                site.On(
                    x * (w + 0.07f),
                    0,
                    0.08f,
                    x * -site.Chance(8, 24),
                    () =>
                    {
                        // Two boards, 0.18 wide, centred at 0.1 and 0.29, span 0.01 to 0.19 and
                        // 0.20 to 0.38, which leaves a gap of 0.01. The two battens that follow
                        // reach from 0.02 to 0.38 to tie them together.
                        for (var i = 0; i < 2; i++)
                            s.With(look.Shutters.Light(i == 0 ? 1 : 0.88f)).Box(x * (0.1f + i * 0.19f), 0, 0, 0.18f, high, 0.05f);
                        s.With(look.Shutters.Light(0.75f))
                            .Beam(new(x * 0.02f, h * 0.6f, 0.04f), new(x * 0.38f, h * 0.6f, 0.04f), 0.07f, 0.04f, Vector3.UnitZ)
                            .Beam(new(x * 0.02f, -h * 0.6f, 0.04f), new(x * 0.38f, -h * 0.6f, 0.04f), 0.07f, 0.04f, Vector3.UnitZ);
                    }
                );
        // Ends the method for plain windows, so a detail meant for all windows belongs above this
        // line.
        if (!flowers)
            return;
        // The box is 0.2 high around -h - 0.16, so its top is at -h - 0.06, the height at which
        // the flowers are planted. Move both together.
        s.With(look.Timber.Light(1.2f)).Box(0, -h - 0.16f, 0.24f, wide + 0.1f, 0.2f, 0.22f);
        Garden.Flowers(site, 0, -h - 0.06f, 0.24f, wide, 0.2f, 5, 0.75f);
    }

    /// <summary>
    /// The origin is the middle of the threshold, with the door facing +z. An empty paint means the
    /// colour of the shutters. The size does not adapt to the wall: with the default width, the
    /// lintel spans 1.49 in all.
    /// </summary>
    static void Door(Site site, Look look, float wide = 1.05f, float high = 2, string paint = "")
    {
        var (s, w) = (site.Solid, wide / 2);
        var color = paint.Length > 0 ? C(paint) : look.Shutters;
        // Five planks side by side. The step i * 3 % 5 gives 0, 3, 1, 4, 2, so the shades run
        // 0.78, 0.99, 0.85, 1.06, 0.92 and neighbours differ clearly without a random draw.
        for (var i = 0; i < 5; i++)
            s.With(color.Light(0.78f + i * 3 % 5 * 0.07f))
                .Away(
                    -Vector3.UnitZ,
                    new(-w + i * wide / 5, 0, 0.05f),
                    new(-w + i * wide / 5, high, 0.05f),
                    new(-w + (i + 1) * wide / 5, high, 0.05f),
                    new(-w + (i + 1) * wide / 5, 0, 0.05f)
                );
        s.With(C("3c3a3c"));
        // The iron straps start at the left edge and stop at half of the right side. The knob sits
        // at 0.7 of the right side, beyond their ends, so the door reads as hinged on the left.
        foreach (var y in (ReadOnlySpan<float>)[0.35f, high - 0.35f])
            s.Beam(new(-w, y, 0.07f), new(w * 0.5f, y, 0.07f), 0.08f, 0.04f, Vector3.UnitZ);
        s.With(C("d8b25a")).Ball(w * 0.7f, high * 0.5f, 0.11f, 0.05f, 0.05f, 0.05f, 6, 4);
        s.With(look.Timber);
        foreach (var x in (ReadOnlySpan<int>)[-1, 1])
            s.Beam(new(x * (w + 0.05f), -0.05f, 0.08f), new(x * (w + 0.05f), high, 0.08f), 0.17f, 0.2f, Vector3.UnitZ);
        // Two beams meet in the middle, 0.09 higher than at their ends, which gives the lintel a
        // slight peak.
        s.Beam(new(-w - 0.22f, high + 0.06f, 0.1f), new(0, high + 0.15f, 0.1f), 0.2f, 0.24f, Vector3.UnitZ, 0, true)
            .Beam(new(0, high + 0.15f, 0.1f), new(w + 0.22f, high + 0.06f, 0.1f), 0.2f, 0.24f, Vector3.UnitZ, 0, true);
    }

    /// <summary>One wall of one floor, along x and seen from +z.</summary>
    static void Side(Site site, Look look, float length, float height, string bays)
    {
        // The bays share the length evenly: "wdw" over 5.8 makes bays of about 1.93. The string
        // needs at least one letter, because the length is divided by its count.
        var (s, bay) = (site.Solid, length / bays.Length);
        for (var i = 0; i < bays.Length; i++)
        {
            // The centre of the bay, counted from the wall's left end as seen from outside. For
            // "wdw" over 5.8 the centres are about -1.93, 0 and 1.93.
            var (x, kind) = (-length / 2 + (i + 0.5f) * bay, bays[i]);
            // A stone bay takes masonry in place of plaster and timber pattern, hence the
            // continue. The posts and the top beam are drawn after the loop and still frame it.
            if (kind == 's')
            {
                site.On(x, 0, 0, 0, () => site.Masonry(bay, height, look.Stone, 0.6f));
                continue;
            }
            // Plaster is darker and stained towards the ground.
            ReadOnlySpan<float> heights = [0, 0.16f, 0.8f, 1];
            // Each bay is six patches, three rows by two halves, and each patch draws its own
            // shade so that the wall looks uneven. Only the lowest row, up to 16 % of the height,
            // is darkened by 0.9, to between 0.855 and 0.918.
            for (var r = 0; r < 3; r++)
            for (var half = 0; half < 2; half++)
            {
                // Half 0 runs from the bay's left edge to its centre, half 1 from the centre to
                // the right edge.
                var (a, b) = (x + (half - 1) * bay / 2, x + half * bay / 2);
                s.With(look.Plaster.Light(site.Chance(0.95f, 1.02f) * (r == 0 ? 0.9f : 1)))
                    .Away(
                        -Vector3.UnitZ,
                        new(a, heights[r] * height, 0),
                        new(a, heights[r + 1] * height, 0),
                        new(b, heights[r + 1] * height, 0),
                        new(b, heights[r] * height, 0)
                    );
            }
            s.With(look.Timber.Light(0.94f));
            // The left and right edges of the bay, between which braces and rails run.
            var (l, t) = (x - bay / 2, x + bay / 2);
            // An x bay passes this test and the next one, so it gets both braces. The second lies
            // 0.005 further out, which keeps the two front faces from coinciding where they cross.
            if (kind is '/' or 'x')
                s.Beam(new(l, 0.05f, 0.03f), new(t, height, 0.03f), 0.15f, 0.09f, Vector3.UnitZ, site.Chance(-0.12f, 0.12f));
            if (kind is '\\' or 'x')
                s.Beam(new(l, height, 0.035f), new(t, 0.05f, 0.035f), 0.15f, 0.09f, Vector3.UnitZ, site.Chance(-0.12f, 0.12f));
            if (kind is '-')
                s.Beam(new(l, height * 0.52f, 0.03f), new(t, height * 0.5f, 0.03f), 0.15f, 0.09f, Vector3.UnitZ, 0.03f);
            // Window sizes follow the bay, up to a limit. In a bay of 1.93 the width stops at 0.85
            // and shutters fit; in the inn's upper front, 9.6 over seven bays is 1.37, so the
            // window is 0.75 wide and has none. Shutters reach 0.45 beyond the opening, which
            // narrow bays have no room for. Flowers keep their default and are drawn in both
            // cases.
            if (kind == 'w')
                site.On(
                    x,
                    height * 0.56f,
                    0.02f,
                    0,
                    () => Window(site, look, MathF.Min(0.85f, bay * 0.55f), MathF.Min(1, height * 0.42f), bay > 1.45f)
                );
            // The door keeps its default size in any bay. Its lintel is 1.49 wide and 2.15 high at
            // the middle of the peak, so put d only where the bay and the floor leave that much
            // room.
            if (kind == 'd')
                site.On(x, 0, 0.02f, 0, () => Door(site, look));
        }
        s.With(look.Timber);
        // There is one post more than bays, since both ends have one, and each hides the seam
        // between two bays. The posts at the ends are thicker and are not bent, so that the walls
        // meeting at a corner close neatly. The tops lean by up to 0.03 everywhere.
        for (var i = 0; i <= bays.Length; i++)
        {
            var (x, edge) = (-length / 2 + i * bay, i == 0 || i == bays.Length);
            s.Beam(
                new(x, 0, 0.04f),
                new(x + site.Chance(-0.03f, 0.03f), height, 0.04f),
                edge ? 0.28f : 0.17f,
                edge ? 0.2f : 0.12f,
                Vector3.UnitZ,
                edge ? 0 : site.Chance(-0.05f, 0.05f)
            );
        }
        // Runs 0.1 past both ends, to meet the top beam of the adjoining wall at the corner.
        s.Beam(
            new(-length / 2 - 0.1f, height - 0.06f, 0.05f),
            new(length / 2 + 0.1f, height - 0.1f, 0.05f),
            0.2f,
            0.18f,
            Vector3.UnitZ,
            0,
            true
        );
        // A sill beam would cross the doorway at ankle height, so a wall with a door goes without
        // one along its whole length.
        if (!bays.Contains('d'))
            s.Beam(new(-length / 2, 0.08f, 0.05f), new(length / 2, 0.08f, 0.05f), 0.18f, 0.15f, Vector3.UnitZ);
    }

    /// <summary>A floor with its front, right, back and left walls.</summary>
    static void Floor(
        Site site,
        Look look,
        float y,
        float width,
        float depth,
        float height,
        string front,
        string right,
        string back,
        string left
    )
    {
        // Each wall is moved to its edge and turned until its local +z points outwards. The
        // strings therefore read from left to right as seen from outside, also for the back. Right
        // and left walls take the depth as their length. The order front, right, back, left also
        // decides which random values each wall gets.
        site.On(0, y, depth / 2, 0, () => Side(site, look, width, height, front))
            .On(width / 2, y, 0, 90, () => Side(site, look, depth, height, right))
            .On(0, y, -depth / 2, 180, () => Side(site, look, width, height, back))
            .On(-width / 2, y, 0, 270, () => Side(site, look, depth, height, left));
    }

    static void Foundation(Site site, Look look, float width, float depth, float high)
    {
        // The four faces stand 0.1 outside the house walls and are 0.2 longer, so they meet at the
        // corners. They start 0.35 below the ground and end exactly at high: with 0.42 the masonry
        // is 0.77 tall. The buried part hides the lower edge where the ground dips.
        foreach (
            var (x, z, yaw, length) in (ReadOnlySpan<(float, float, float, float)>)
                [
                    (0, depth / 2 + 0.1f, 0, width + 0.2f),
                    (width / 2 + 0.1f, 0, 90, depth + 0.2f),
                    (0, -depth / 2 - 0.1f, 180, width + 0.2f),
                    (-width / 2 - 0.1f, 0, 270, depth + 0.2f),
                ]
        )
            site.On(x, -0.35f, z, yaw, () => site.Masonry(length, high + 0.35f, look.Stone, 0.7f));
        // Closes the top at high, which shows as a ledge of 0.1 around the walls. The reference
        // point at the origin lies below the slab, so the face looks up.
        site.Solid.With(look.Stone.Light(0.9f))
            .Away(
                Vector3.Zero,
                new(-width / 2 - 0.1f, high, -depth / 2 - 0.1f),
                new(-width / 2 - 0.1f, high, depth / 2 + 0.1f),
                new(width / 2 + 0.1f, high, depth / 2 + 0.1f),
                new(width / 2 + 0.1f, high, -depth / 2 - 0.1f)
            );
    }

    /// <summary>The walls below the two ends of a roof.</summary>
    static void Gables(Site site, Look look, float y, float width, float depth, float high, bool window = true)
    {
        // One gable stands at each end of the width, turned by 90 or -90 degrees to look outwards.
        // Within that frame the base runs along the house's depth.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            site.On(
                side * (width / 2),
                y,
                0,
                side * 90,
                () =>
                {
                    // The outline has a knee at 0.46 of up and a peak at 0.92 of up. A straight
                    // side would be half as wide at the knee; 0.45 bends the outline inwards. With
                    // high 3.1, up is 2.88, the knee lies at 1.33 and the peak at 2.65.
                    var (s, half, up) = (site.Solid, depth / 2, high * 0.93f);
                    // The gable stays below the roof's curve.
                    s.With(look.Plaster)
                        .Away(
                            -Vector3.UnitZ,
                            new(-half, 0, 0),
                            new(-half * 0.45f, up * 0.46f, 0),
                            new(half * 0.45f, up * 0.46f, 0),
                            new(half, 0, 0)
                        );
                    // The peak is given twice because this call passes four corners, which turns
                    // the upper piece into a triangle.
                    s.With(look.Plaster.Light(0.95f))
                        .Away(
                            -Vector3.UnitZ,
                            new(-half * 0.45f, up * 0.46f, 0),
                            new(0, up * 0.92f, 0),
                            new(0, up * 0.92f, 0),
                            new(half * 0.45f, up * 0.46f, 0)
                        );
                    s.With(look.Timber)
                        .Beam(new(-half * 0.46f, up * 0.46f, 0.04f), new(half * 0.46f, up * 0.46f, 0.04f), 0.16f, 0.12f, Vector3.UnitZ)
                        .Beam(new(0, up * 0.46f, 0.04f), new(0, up * 0.92f, 0.04f), 0.16f, 0.12f, Vector3.UnitZ);
                    // The upright studs stand at 0.42 of the half width, just inside the knee at
                    // 0.45. The braces lean from 0.8 of the half width in to the studs, and x
                    // mirrors both their place and their bend.
                    foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                        s.Beam(new(x * half * 0.42f, 0, 0.04f), new(x * half * 0.42f, up * 0.5f, 0.04f), 0.15f, 0.11f, Vector3.UnitZ)
                            .Beam(
                                new(x * half * 0.8f, 0, 0.035f),
                                new(x * half * 0.42f, up * 0.4f, 0.035f),
                                0.12f,
                                0.09f,
                                Vector3.UnitZ,
                                x * 0.08f
                            );
                    // The centre, 0.23 of up, is halfway between the base and the cross beam at
                    // 0.46. The window is small and has neither shutters nor flowers.
                    if (window)
                        site.On(0, up * 0.23f, 0.02f, 0, () => Window(site, look, 0.55f, 0.6f, false, false));
                }
            );
    }

    /// <summary>
    /// Both from and top are heights in the caller's frame, not a length: the shaft is top - from
    /// tall. A chimney that comes through a roof starts below the slope to leave no gap, and one
    /// that stands against a wall starts below the ground.
    /// </summary>
    static void Chimney(Site site, Look look, float x, float z, float from, float top, float wide = 0.8f)
    {
        // The outer frame turns around the chimney's axis and the inner one steps out by half the
        // width along the turned z, so one piece of masonry serves for all four faces.
        foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
            site.On(
                x,
                from,
                z,
                yaw,
                () => site.On(0, 0, wide / 2, 0, () => site.Masonry(wide, top - from, look.Stone.Light(0.92f), 0.42f))
            );
        // The slab covers the shaft, the pot starts inside the slab, and a dark disc ends 0.01
        // above the pot to look like its opening. Tube takes pairs of a fraction along its length
        // and a radius.
        site.Solid.With(look.Stone.Light(0.75f))
            .Box(x, top + 0.07f, z, wide + 0.2f, 0.14f, wide + 0.2f)
            .With(C("a8644a"))
            .Tube(new(x, top + 0.1f, z), new(x, top + 0.55f, z), [(0, 0.2f), (0.85f, 0.16f), (1, 0.2f)], 8)
            .With(C("2a2624"))
            .Tube(new(x, top + 0.5f, z), new(x, top + 0.56f, z), [(0, 0.13f), (1, 0.13f)], 8);
        site.Smoke(x, top + 0.6f, z);
    }

    /// <summary>A dormer window in the roof's slope towards +z.</summary>
    static void Dormer(Site site, Look look, float x, float y, float z, float deep) =>
        site.On(
            x,
            y,
            z,
            0,
            () =>
            {
                // The origin is the foot of the front, which is 1.24 wide and 1.05 high with a
                // peak at 1.6. The rest runs back by deep towards -z, into the main roof.
                var s = site.Solid;
                s.With(look.Plaster).Away(-Vector3.UnitZ, new(-0.62f, 0, 0), new(-0.62f, 1.05f, 0), new(0.62f, 1.05f, 0), new(0.62f, 0, 0));
                s.Outward(-Vector3.UnitZ, new(-0.62f, 1.05f, 0), new(0, 1.6f, 0), new(0.62f, 1.05f, 0));
                foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                {
                    // The cheeks are triangles: only the upper edge reaches back, because the main
                    // roof's slope covers what would lie below. A deep that is too short for the
                    // slope leaves an opening behind them.
                    s.With(look.Plaster.Light(0.92f))
                        .Outward(Vector3.Zero, new(side * 0.62f, 0, 0), new(side * 0.62f, 1.05f, 0), new(side * 0.62f, 1.05f, -deep));
                    s.With(look.Timber).Beam(new(side * 0.6f, 0, 0.03f), new(side * 0.6f, 1.05f, 0.03f), 0.14f, 0.12f, Vector3.UnitZ);
                }
                // The small roof is turned by 90 degrees so that its ridge runs front to back. Its
                // length of deep + 0.3 around -deep / 2 + 0.15 covers z from -deep to 0.3, a small
                // overhang above the window.
                site.On(0, 0.55f, 0.02f, 0, () => Window(site, look, 0.65f, 0.7f, false, false))
                    .On(0, 1, -deep / 2 + 0.15f, 90, () => site.Roof(0, deep + 0.3f, 1.75f, 0.78f, look.Roof, look.Thatch, 0.02f));
            }
        );

    /// <summary>
    /// Here high is the height of the threshold and z the face that the flight starts from. The
    /// steps descend towards +z.
    /// </summary>
    static void Steps(Site site, Look look, float z, float high, float wide = 1.6f, float x = 0)
    {
        // About one step for each 0.2 of height, and never fewer than one: 0.42 gives 2.1, so two
        // steps.
        var count = Math.Max(1, (int)MathF.Round(high / 0.2f));
        // The top of step i works out at high * (1 - i / count). For 0.42 the tops are at 0.42 and
        // 0.21, and the boxes reach down to 0 and -0.21. Each step starts 0.3 further out but is
        // 0.36 deep, so they overlap by 0.06, and each is 0.14 wider than the one above.
        for (var i = 0; i < count; i++)
            site.Solid.With(look.Stone.Light(1.08f - i % 2 * 0.08f))
                .Box(
                    x,
                    high * (1 - (i + 0.5f) / count) - high * 0.25f,
                    z + 0.18f + i * 0.3f,
                    wide + i * 0.14f,
                    high / count + high * 0.5f,
                    0.36f
                );
    }

    /// <summary>Ivy on a wall: a net of stems, thick at the bottom and thin at the top.</summary>
    public static void Ivy(Site site, float x, float z, float yaw, float wide, float high) =>
        site.On(
            x,
            0,
            z,
            yaw,
            () =>
            {
                // The number of leaves follows the width alone: 2.2 gives 75. A taller patch
                // spreads the same leaves more thinly.
                for (var i = 0; i < 34 * wide; i++)
                {
                    var up = site.Random.NextSingle();
                    // The strip narrows from its full width at the ground to 45 % at the top. The
                    // sine shifts leaves at one height by the same amount, up to 0.2, so the whole
                    // strip winds instead of scattering.
                    var (u, v) = ((site.Random.NextSingle() - 0.5f) * wide * (1 - up * 0.55f) + MathF.Sin(up * 6) * 0.2f, up * high);
                    site.Cloth.With(
                        C(
                                i % 3 == 0 ? "4f7a3a"
                                : i % 3 == 1 ? "5f8f42"
                                : "3f6a38"
                            )
                            .Light(site.Chance(0.85f, 1.15f)) with
                        {
                            A = 0.93f,
                        }
                    );
                    // P draws a new depth on each call, so the four corners of a leaf lie at
                    // different distances from the wall and the leaf is tilted.
                    var (a, size) = (site.Random.NextSingle() * 6, site.Chance(0.13f, 0.22f));
                    Vector3 P(float turn, float far) =>
                        new(
                            u + MathF.Cos(a + turn) * size * far,
                            v + MathF.Sin(a + turn) * size * far,
                            0.1f + site.Random.NextSingle() * 0.12f
                        );
                    // The angles go once around in near quarter turns, which keeps the outline
                    // from crossing itself. The first corner reaches out further and forms the
                    // tip.
                    site.Cloth.Face(P(0, 1.2f), P(1.6f, 0.8f), P(3.1f, 0.9f), P(4.7f, 0.8f));
                }
            }
        );

    /// <summary>
    /// The point x, y, z is where the bracket leaves the wall, and the arm runs 1.3 towards +z. The
    /// picture is called twice, once for each face, so it should only draw into the shape it is
    /// given.
    /// </summary>
    static void Sign(Site site, Look look, float x, float y, float z, string board, Action<Shape> picture)
    {
        var s = site.Solid;
        s.With(C("3c3a3c"))
            .Beam(new(x, y, z), new(x, y, z + 1.3f), 0.06f, 0.06f, Vector3.UnitX, 0, true)
            .Beam(new(x, y - 0.5f, z), new(x, y, z + 0.6f), 0.05f, 0.05f, Vector3.UnitX, 0, true);
        // The hangers drop 0.2 from the arm, while the board's frame begins 0.17 below it, so they
        // end inside the wood.
        foreach (var far in (ReadOnlySpan<float>)[0.5f, 1.1f])
            s.Beam(new(x, y, z + far), new(x, y - 0.2f, z + far), 0.03f, 0.03f, Vector3.UnitX, 0, true);
        // The painted board is 0.02 thicker than its frame and shows 0.01 in front on each side.
        // It is smaller by 0.07 at each edge, which leaves the frame as a border.
        s.With(look.Timber).Box(x, y - 0.6f, z + 0.8f, 0.08f, 0.86f, 0.96f).With(C(board)).Box(x, y - 0.6f, z + 0.8f, 0.1f, 0.72f, 0.82f);
        // The board lies across x, so turns of 90 and 270 degrees face its two sides. The step of
        // 0.05 is half the board's thickness and puts the picture's z = 0 on the painted surface.
        foreach (var yaw in (ReadOnlySpan<int>)[90, 270])
            site.On(x, y - 0.6f, z + 0.8f, yaw, () => site.On(0, 0, 0.05f, 0, () => picture(s)));
    }

    // ---- Whole houses

    static void House(Site site, Look look)
    {
        const float w = 5.8f,
            d = 4.7f,
            foot = 0.42f;
        Foundation(site, look, w, d, foot);
        // The heights build on each other: the lower floor ends at foot + 2.35, the jetty fills
        // the next 0.1, the upper floor runs from foot + 2.45 to foot + 4.4, and the gables start
        // there. Change one height and the calls after it must follow.
        Floor(site, look, foot, w, d, 2.35f, "wdw", "/w", "-w-", "w\\");
        Jetty(site, look, foot + 2.35f, w, d, 0.36f);
        Floor(site, look, foot + 2.45f, w + 0.7f, d + 0.7f, 1.95f, "/w-w\\", "\\w/", "/ww\\", "/w\\");
        Gables(site, look, foot + 4.4f, w + 0.7f, d + 0.7f, 3.1f);
        // The roof starts 0.15 below the top of the walls, so its eaves hang over them. It is 1
        // wider and deeper than the upper floor, an overhang of 0.5 on each side.
        site.Roof(foot + 4.25f, w + 1.7f, d + 1.7f, 3.35f, look.Roof);
        Chimney(site, look, -w * 0.28f, -0.9f, 5.6f, 8.7f);
        Steps(site, look, d / 2 + 0.1f, foot);
        Ivy(site, w / 2 + 0.1f, 0.6f, 90, 2.2f, 3.4f);
        Goods.Barrel(site, -w / 2 + 0.7f, d / 2 + 0.6f);
        // The last two numbers repeat the base and rise given to site.Roof, and must change with
        // them. The other houses that call Hide keep to the same rule.
        site.Hide(w, d, foot + 4.25f, 3.35f);
        site.Block(0, 0, w + 0.4f, d + 0.4f, 6.2f);
    }

    /// <summary>An upper floor that overhangs the lower one, resting on the ends of its beams.</summary>
    static void Jetty(Site site, Look look, float y, float w, float d, float far)
    {
        var s = site.Solid;
        // Beam ends show at the front and back only, seven on each side, spread evenly from -w / 2
        // to w / 2. They reach 0.12 beyond far, so they stick out under the upper wall.
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            for (var i = 0; i <= 6; i++)
            {
                var x = (i / 6f - 0.5f) * w;
                s.With(look.Timber.Light(0.85f))
                    .Beam(
                        new(x, y + 0.02f, side * d / 2),
                        new(x, y + 0.02f, side * (d / 2 + far + 0.12f)),
                        0.17f,
                        0.2f,
                        Vector3.UnitY,
                        0,
                        true
                    );
            }
        // Closes the underside of the overhang. Its edge stays 0.03 inside far: for the house that
        // is 0.33, just behind the upper wall at 0.35.
        s.With(look.Timber.Light(0.7f)).Box(0, y + 0.04f, 0, w + far * 2 - 0.06f, 0.18f, d + far * 2 - 0.06f);
    }

    static void Cottage(Site site, Look look)
    {
        const float w = 6.4f,
            d = 4.9f,
            foot = 0.35f;
        Foundation(site, look, w, d, foot);
        // The left wall is all stone because the chimney stands against it outside. The walls end
        // at foot + 2.3, and gables and roof begin a little lower to overlap them.
        Floor(site, look, foot, w, d, 2.3f, "wdw/", "\\w/", "-w-", "sss");
        Gables(site, look, foot + 2.25f, w, d, 3.1f);
        site.Roof(foot + 1.95f, w + 1.5f, d + 1.9f, 3.55f, look.Roof, true, 0.24f);
        Dormer(site, look, 1.5f, foot + 2.75f, d / 2 - 0.35f, 1.7f);
        Chimney(site, look, -w / 2 - 0.3f, 0, -0.3f, 7, 0.95f);
        // The door is the second of four bays in "wdw/", so its centre is -w / 2 + 1.5 * w / 4,
        // which is -w / 8. The steps must follow if the door moves to another bay.
        Steps(site, look, d / 2 + 0.1f, foot, 1.5f, -w / 8);
        Ivy(site, w / 2 + 0.1f, -0.4f, 90, 2.4f, 2.7f);
        site.On(w / 2 - 1, 0, d / 2 + 0.45f, 0, () => Goods.Bench(site, 1.5f)).On(0, 0, -d / 2 - 0.6f, 180, () => Goods.Logs(site, 2.6f));
        site.Hide(w, d, foot + 1.95f, 3.55f);
        site.Block(0, 0, w + 0.4f, d + 0.4f, 5.4f);
    }

    static void Inn(Site site, Look look)
    {
        const float w = 8.8f,
            d = 6,
            foot = 0.4f;
        Foundation(site, look, w, d, foot);
        Floor(site, look, foot, w, d, 2.7f, "swdws", "sws", "s-w-s", "sws");
        Jetty(site, look, foot + 2.7f, w, d, 0.4f);
        // This floor is 0.8 larger, so its front stands 0.4 before the lower wall, matching the
        // jetty's far. The sign hangs from that front at d / 2 + 0.4.
        Floor(site, look, foot + 2.8f, w + 0.8f, d + 0.8f, 2.15f, "/w-w-w\\", "\\w-/", "/w-w\\", "/-w\\");
        Gables(site, look, foot + 4.95f, w + 0.8f, d + 0.8f, 3.7f);
        site.Roof(foot + 4.75f, w + 2, d + 2, 4, look.Roof, false, 0.2f);
        foreach (var x in (ReadOnlySpan<float>)[-2.3f, 2.3f])
            Dormer(site, look, x, foot + 5.7f, d / 2 - 0.15f, 2.2f);
        Chimney(site, look, w * 0.3f, -1, 6.4f, 10.2f, 0.95f);
        Chimney(site, look, -w * 0.36f, -0.8f, 6.4f, 9.8f);
        Steps(site, look, d / 2 + 0.1f, foot, 2);
        Sign(
            site,
            look,
            -1.75f,
            foot + 3.3f,
            d / 2 + 0.4f,
            "2f5a7a",
            s =>
            {
                // The inn's sign: an overflowing mug.
                s.With(C("e0b95e"))
                    .Box(-0.04f, -0.05f, 0, 0.28f, 0.34f, 0.04f)
                    .Box(0.17f, -0.05f, 0, 0.07f, 0.2f, 0.03f)
                    .With(C("f6f0e0"))
                    .Ball(-0.04f, 0.15f, 0, 0.18f, 0.08f, 0.04f, 8, 4);
            }
        );
        foreach (var x in (ReadOnlySpan<float>)[-0.95f, 0.95f])
            Goods.Lantern(site, x, foot + 2.1f, d / 2 + 0.32f);
        Ivy(site, -w / 2 + 0.6f, d / 2 + 0.1f, 0, 1.5f, 4.4f);
        site.On(2.9f, 0, d / 2 + 1.5f, 8, () => Goods.Table(site))
            .On(
                -w / 2 + 0.5f,
                0,
                d / 2 + 0.8f,
                0,
                () =>
                {
                    Goods.Barrel(site, 0, 0);
                    Goods.Barrel(site, 0.72f, 0.1f);
                    Goods.Barrel(site, 0.35f, 0.05f, 0.86f);
                }
            );
        site.Hide(w, d, foot + 4.75f, 4);
        // The second block repeats the place and turn of the table, and the third is centred
        // between the barrels at -w / 2 + 0.5 and 0.72 further on. Move the goods and their blocks
        // together.
        site.Block(0, 0, w + 0.4f, d + 0.4f, 7).Block(2.9f, d / 2 + 1.5f, 2, 1.5f, 1, 8).Block(-w / 2 + 0.85f, d / 2 + 0.7f, 1.5f, 0.8f, 1);
    }

    /// <summary>The village hall. Its tower is a landmark that players see from afar.</summary>
    static void Hall(Site site, Look look)
    {
        const float w = 9,
            d = 6,
            foot = 0.5f,
            t = 3.4f,
            high = 9.6f;
        var s = site.Solid;
        var slate = look.Roof;
        Foundation(site, look, w, d, foot);
        // The hall's own walls have no d, because the entrance is in the tower.
        Floor(site, look, foot, w, d, 3.3f, "swsws", "s-s", "swsws", "sws");
        Gables(site, look, foot + 3.3f, w, d, 4);
        site.Roof(foot + 3.1f, w + 1.3f, d + 1.6f, 4.3f, slate, false, 0.1f);
        // The tower stands in front of the hall's eastern end.
        site.On(
            w / 2 - 1.1f,
            0,
            d / 2 + 0.7f,
            0,
            () =>
            {
                // Each tower face is drawn in a frame that starts 0.3 below the ground, so heights
                // inside it read 0.3 too large: the masonry of high + 0.3 ends at high. The same
                // details, window included, appear on all four faces.
                foreach (var yaw in (ReadOnlySpan<float>)[0, 90, 180, 270])
                    site.On(
                        0,
                        0,
                        0,
                        yaw,
                        () =>
                            site.On(
                                0,
                                -0.3f,
                                t / 2,
                                0,
                                () =>
                                {
                                    site.Masonry(t, high + 0.3f, look.Stone.Light(1.08f), 0.78f);
                                    // Corner stones alternate between widths of 0.42 and 0.58. The
                                    // shift of i % 2 * 0.08 makes up for it, so the outer edges of
                                    // both line up at t / 2 + 0.04.
                                    foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                                        for (var i = 0; i < 8; i++)
                                            s.With(look.Stone.Light(i % 2 == 0 ? 1.2f : 1.08f))
                                                .Box(
                                                    x * (t / 2 - 0.17f - i % 2 * 0.08f),
                                                    0.6f + i * 1.2f,
                                                    0.02f,
                                                    0.42f + i % 2 * 0.16f,
                                                    0.56f,
                                                    0.14f
                                                );
                                    s.With(look.Stone.Light(1.2f))
                                        .Beam(
                                            new(-t / 2 - 0.15f, 6.6f, 0.06f),
                                            new(t / 2 + 0.15f, 6.6f, 0.06f),
                                            0.22f,
                                            0.24f,
                                            Vector3.UnitZ,
                                            0,
                                            true
                                        )
                                        .Beam(
                                            new(-t / 2 - 0.2f, high + 0.3f, 0.08f),
                                            new(t / 2 + 0.2f, high + 0.3f, 0.08f),
                                            0.3f,
                                            0.34f,
                                            Vector3.UnitZ,
                                            0,
                                            true
                                        );
                                    site.On(0, 5.2f, 0.03f, 0, () => Window(site, look, 0.5f, 1.3f, false, false));
                                }
                            )
                    );
                site.On(0, foot, t / 2 + 0.02f, 0, () => Door(site, look, 1.3f, 2.3f, "7a4a34"));
                Steps(site, look, t / 2, foot, 2.2f);
                site.On(
                    0,
                    4,
                    t / 2 + 0.06f,
                    0,
                    () =>
                    {
                        // The clock: a golden hand on a blue face.
                        s.Bulge = 0;
                        s.With(look.Stone.Light(1.25f))
                            .Tube(Vector3.Zero, new(0, 0, 0.1f), [(0, 0.78f), (1, 0.74f)], 16)
                            .With(C("2f5a7a"))
                            .Tube(new(0, 0, 0.1f), new(0, 0, 0.13f), [(0, 0.62f), (1, 0.62f)], 16)
                            .With(C("f0c860"));
                        // Sine for x and cosine for y put the first mark at the top and go
                        // clockwise in steps of 30 degrees, at 0.52 inside the blue disc's radius
                        // of 0.62.
                        for (var i = 0; i < 12; i++)
                            s.Box(MathF.Sin(i * MathF.Tau / 12) * 0.52f, MathF.Cos(i * MathF.Tau / 12) * 0.52f, 0.14f, 0.07f, 0.07f, 0.04f);
                        s.Beam(Vector3.UnitZ * 0.15f, new(0.16f, 0.4f, 0.15f), 0.06f, 0.03f, Vector3.UnitZ, 0, true)
                            .Beam(Vector3.UnitZ * 0.15f, new(0.28f, -0.1f, 0.15f), 0.07f, 0.03f, Vector3.UnitZ, 0, true);
                        // Bulge stays set on the shared shape, so it has to be put back after the
                        // clock's crisp faces, or everything drawn later would be flat-edged too.
                        // This is a fixed number, not the value found on entry.
                        s.Bulge = 0.25f;
                    }
                );
                // The bell hangs between posts, under a spire.
                foreach (var (x, z) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (-1, 1), (1, 1)])
                    s.With(look.Timber)
                        .Post(x * 1.35f, z * 1.35f, 2.2f, 0.3f, high)
                        .Beam(
                            new(x * 1.35f, high + 1.3f, z * 1.35f),
                            new(x * 0.5f, high + 2.1f, z * 1.35f),
                            0.14f,
                            0.14f,
                            Vector3.UnitZ,
                            0,
                            true
                        )
                        .Beam(
                            new(x * 1.35f, high + 1.3f, z * 1.35f),
                            new(x * 1.35f, high + 2.1f, z * 0.5f),
                            0.14f,
                            0.14f,
                            Vector3.UnitX,
                            0,
                            true
                        );
                // The beam's underside is at high + 1.85, exactly where the bell's top ends. The
                // profile goes from a mouth of 0.55 to 0.1 at the top.
                s.With(look.Timber)
                    .Beam(new(-1.4f, high + 1.95f, 0), new(1.4f, high + 1.95f, 0), 0.2f, 0.2f, Vector3.UnitY, 0, true)
                    .With(C("d8a04a"))
                    .Tube(new(0, high + 0.75f, 0), new(0, high + 1.85f, 0), [(0, 0.55f), (0.12f, 0.46f), (0.7f, 0.3f), (1, 0.1f)], 12);
                s.With(look.Timber.Light(0.7f)).Box(0, high + 2.22f, 0, 3.3f, 0.1f, 3.3f);
                site.Spire(high + 2.15f, 2.15f, 5.2f, 9, 7, 0.09f, slate);
                s.With(C("f0c860"))
                    .Tube(new(0, high + 7.1f, 0), new(0, high + 8.5f, 0), [(0, 0.07f), (1, 0.02f)], 5)
                    .Ball(0, high + 7.4f, 0, 0.2f, 0.2f, 0.2f, 8, 5)
                    .Beam(new(-0.5f, high + 8, 0), new(0.5f, high + 8, 0), 0.2f, 0.03f, Vector3.UnitZ, 0, true);
                // Still inside the tower's frame, so this block and the flock are centred on the
                // tower and move with it.
                site.Block(0, 0, t, t, high);
                // The text finds the mesh by bundle and name, ent_common and flock, as added by
                // Make. Renaming it in one place only breaks the link.
                site.Hang(
                    0,
                    high + 3.5f,
                    0,
                    "Node birds",
                    "",
                    "    Mesh flock Mesh=ent_common|flock SharedMaterials=ent_common|plain CastsShadow=false\n      +AutoRotate rotSpeed=13.85\n"
                );
            }
        );
        // The two cloths hang at x = -3.3 and 0.1, within the first and third bays of "swsws",
        // which are stone, and so leave the windows free.
        for (var i = 0; i < 2; i++)
            site.On(-w / 2 + 1.2f + i * 3.4f, foot + 3.1f, d / 2 + 0.2f, 0, () => Goods.Cloth(site, 0.8f, 2, "2f5a7a", true));
        site.Hide(w, d, foot + 3.1f, 4.3f, front: 1.8f, top: 8);
        site.Block(0, 0, w + 0.4f, d + 0.4f, 6);
    }

    /// <summary>The smithy: a stone back, open to the street.</summary>
    static void Smithy(Site site, Look look)
    {
        const float w = 6.6f,
            d = 4.4f;
        var s = site.Solid;
        s.With(look.Stone.Light(0.75f)).Box(0, -0.12f, 0, w + 0.5f, 0.34f, d + 0.5f);
        // Masonry shows one side, and the open front lets the inside be seen, so each wall is a
        // pair of faces 0.3 apart. The left wall covers only the rear half, from -d / 2 to 0.
        foreach (
            var (x, z, yaw, length) in (ReadOnlySpan<(float, float, float, float)>)
                [(0, -d / 2, 180, w), (0, -d / 2 + 0.3f, 0, w), (-w / 2, -d / 4, 270, d / 2), (-w / 2 + 0.3f, -d / 4, 90, d / 2)]
        )
            site.On(x, 0, z, yaw, () => site.Masonry(length, 2.8f, look.Stone, 0.62f));
        foreach (var x in (ReadOnlySpan<float>)[-w / 2 + 0.1f, 0, w / 2 - 0.1f])
        {
            s.With(look.Timber).Post(x, d / 2 - 0.1f, 2.8f, 0.26f);
            // Braces are kept only where they point into the building. With w / 2 at 3.3, the post
            // at -3.2 has a brace to the right (2.2) but none to the left (4.2), and the middle
            // post has both.
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                if (MathF.Abs(x + side) < w / 2)
                    s.Beam(new(x, 2, d / 2 - 0.1f), new(x + side * 0.75f, 2.75f, d / 2 - 0.1f), 0.15f, 0.15f, Vector3.UnitZ, 0.06f, true);
        }
        s.With(look.Timber)
            .Post(w / 2 - 0.1f, -d / 2 + 0.1f, 2.8f, 0.26f)
            .Beam(new(-w / 2 - 0.3f, 2.85f, d / 2 - 0.1f), new(w / 2 + 0.3f, 2.85f, d / 2 - 0.1f), 0.24f, 0.24f, Vector3.UnitZ, 0, true)
            .Beam(new(w / 2 - 0.1f, 2.85f, -d / 2), new(w / 2 - 0.1f, 2.85f, d / 2), 0.22f, 0.22f, Vector3.UnitX, 0, true);
        Gables(site, look, 2.9f, w, d, 2.5f, false);
        site.Roof(2.75f, w + 1.5f, d + 1.9f, 2.9f, look.Roof, false, 0.2f);
        // The hearth with its hood and fire.
        site.On(
            -1.5f,
            0,
            -d / 2 + 1.05f,
            0,
            () =>
            {
                // The hearth has a front and two sides but no back face, since its rear is close
                // to the stone wall.
                foreach (
                    var (x, z, yaw, length) in (ReadOnlySpan<(float, float, float, float)>)
                        [(0, 0.65f, 0, 1.9f), (0.95f, 0, 90, 1.3f), (-0.95f, 0, 270, 1.3f)]
                )
                    site.On(x, 0, z, yaw, () => site.Masonry(length, 0.85f, look.Stone.Light(0.8f), 0.5f));
                s.With(C("3a3432"))
                    .Away(
                        Vector3.Zero,
                        new(-0.95f, 0.85f, -0.65f),
                        new(-0.95f, 0.85f, 0.65f),
                        new(0.95f, 0.85f, 0.65f),
                        new(0.95f, 0.85f, -0.65f)
                    );
                // Every third lump is dark and goes to Solid; the others glow in two colours
                // through the Glow shape. Fourteen lumps make five dark, five orange and four
                // yellow.
                for (var i = 0; i < 14; i++)
                    (i % 3 == 0 ? s.With(C("3a302c")) : site.Glow.With(C(i % 3 == 1 ? "ff7a2a" : "ffb84a"))).Rock(
                        new(site.Chance(-0.6f, 0.6f), 0.88f, site.Chance(-0.4f, 0.4f)),
                        new(0.16f, 0.11f, 0.15f),
                        i,
                        5,
                        3
                    );
                s.With(look.Stone.Light(0.7f)).Box(0, 2.35f, -0.1f, 1.9f, 0.9f, 1.2f, 0.5f);
                site.Fire(0, 0.95f, 0, 0.8f);
            }
        );
        // The chimney is centred over the hood, which lies 0.1 behind the hearth's centre at -d /
        // 2 + 1.05. It starts at 2.7, just inside the hood's top at 2.8.
        Chimney(site, look, -1.5f, -d / 2 + 0.95f, 2.7f, 6.8f, 0.95f);
        site.On(1.1f, 0, 0.5f, 20, () => Goods.Anvil(site))
            .On(2.3f, 0, -1.4f, 0, () => Goods.ToolRack(site))
            .On(w / 2 + 0.75f, 0, 0.6f, 90, () => Goods.Trough(site))
            .On(-w / 2 + 0.75f, 0, d / 2 + 0.7f, 10, () => Goods.WeaponRack(site))
            .On(w / 2 - 0.4f, 0, d / 2 + 0.9f, -30, () => Goods.Grindstone(site));
        Sign(
            site,
            look,
            0.2f,
            3.1f,
            d / 2 + 0.1f,
            "4a4a50",
            p =>
                p.With(C("e0b95e"))
                    .Box(0, 0.12f, 0, 0.4f, 0.14f, 0.04f, 1.3f)
                    .Box(0, -0.02f, 0, 0.14f, 0.16f, 0.04f)
                    .Box(0, -0.16f, 0, 0.3f, 0.1f, 0.04f)
        );
        // The trough, weapon rack and grindstone stand outside the main block and have their own,
        // with the places and turns used above. The trough is turned by 90 degrees, which is
        // written here as swapped sizes, 0.8 by 2.
        site.Block(0, 0, w + 0.3f, d + 0.3f, 4.2f)
            .Block(w / 2 + 0.75f, 0.6f, 0.8f, 2, 1)
            .Block(-w / 2 + 0.75f, d / 2 + 0.7f, 1.8f, 0.6f, 1, 10)
            .Block(w / 2 - 0.4f, d / 2 + 0.9f, 1, 0.8f, 1, -30);
    }

    static void Barn(Site site, Look look)
    {
        const float w = 7,
            d = 5.2f,
            h = 2.9f;
        var s = site.Solid;
        Foundation(site, look, w, d, 0.25f);
        foreach (
            var (x, z, yaw, length) in (ReadOnlySpan<(float, float, float, float)>)
                [(0, d / 2, 0, w), (w / 2, 0, 90, d), (0, -d / 2, 180, w), (-w / 2, 0, 270, d)]
        )
            site.On(
                x,
                0.25f,
                z,
                yaw,
                () =>
                {
                    // Rounding down keeps boards at least 0.36 apart, and they then stretch to
                    // fill the wall: 7 gives 19 boards spaced 0.368, each 0.02 narrower to leave a
                    // gap.
                    var boards = (int)(length / 0.36f);
                    for (var i = 0; i < boards; i++)
                        s.With(C("94623e").Light(site.Chance(0.78f, 1.1f)))
                            .Beam(
                                new((i + 0.5f) * length / boards - length / 2, 0, 0),
                                new((i + 0.5f) * length / boards - length / 2, h, 0),
                                length / boards - 0.02f,
                                site.Chance(0.04f, 0.1f),
                                Vector3.UnitZ
                            );
                    s.With(look.Timber);
                    foreach (var side in (ReadOnlySpan<int>)[-1, 1])
                        s.Beam(new(side * length / 2, 0, 0.05f), new(side * length / 2, h, 0.05f), 0.26f, 0.2f, Vector3.UnitZ);
                    s.Beam(new(-length / 2, h * 0.5f, 0.07f), new(length / 2, h * 0.48f, 0.07f), 0.16f, 0.1f, Vector3.UnitZ);
                }
            );
        site.On(
            0,
            0.2f,
            d / 2 + 0.1f,
            0,
            () =>
            {
                // Two mirrored leaves, each 1.54 wide around 0.8, leave a gap of 0.06 in the
                // middle. The white bars lie at 0.07, in front of the leaf's face at 0.05.
                foreach (var x in (ReadOnlySpan<int>)[-1, 1])
                    s.With(C("a8503c"))
                        .Box(x * 0.8f, 1.2f, 0, 1.54f, 2.4f, 0.1f)
                        .With(C("ecdfc2"))
                        .Beam(new(x * 0.12f, 0.15f, 0.07f), new(x * 1.48f, 2.25f, 0.07f), 0.13f, 0.05f, Vector3.UnitZ)
                        .Beam(new(x * 0.06f, 2.3f, 0.07f), new(x * 1.54f, 2.3f, 0.07f), 0.13f, 0.05f, Vector3.UnitZ)
                        .Beam(new(x * 0.06f, 0.1f, 0.07f), new(x * 1.54f, 0.1f, 0.07f), 0.13f, 0.05f, Vector3.UnitZ);
            }
        );
        // The gables use the plaster colour, so a copy of the look with the boards' brown makes
        // them match the walls.
        Gables(site, look with { Plaster = C("94623e") }, 0.25f + h, w, d, 3, false);
        site.Roof(h, w + 1.4f, d + 1.8f, 3.4f, look.Roof, true, 0.28f);
        site.Hide(w, d, h, 3.4f);
        site.Block(0, 0, w + 0.4f, d + 0.4f, 5.5f);
    }

    /// <summary>A windmill: its sails turn towards +z.</summary>
    static void Mill(Site site, Look look)
    {
        const int sides = 8;
        const float low = 2.9f,
            top = 1.9f,
            stone = 2.6f,
            high = 8.2f;
        var s = site.Solid;
        // The distance from the axis to the middle of a face, not to a corner. It goes from 2.9 at
        // the ground to 1.9 at the top; at 2.6 it is about 2.58.
        float Wide(float y) => Maths.Lerp(low, top, y / high);
        for (var i = 0; i < sides; i++)
            site.On(
                0,
                0,
                0,
                i * 360f / sides,
                () =>
                {
                    // In a regular polygon this factor turns that distance into the width of a
                    // face. For eight sides it is about 0.83, so 2.9 gives faces about 2.4 wide.
                    var side = 2 * MathF.Tan(MathF.PI / sides);
                    site.On(0, -0.8f, Wide(0) + 0.05f, 0, () => site.Masonry((Wide(0) + 0.05f) * side, stone + 0.8f, look.Stone, 0.7f));
                    // The surface is a function of u across and v upwards, both from 0 to 1, and
                    // it narrows with Wide. The factor 1.02 makes neighbouring faces overlap
                    // slightly at the corners.
                    site.Rows(
                        (u, v) =>
                            new Vector3(
                                (u - 0.5f) * Wide(stone + v * (high - stone)) * side * 1.02f,
                                stone + v * (high - stone),
                                Wide(stone + v * (high - stone)) + 0.05f
                            ),
                        Vector3.UnitZ,
                        9,
                        4,
                        0.05f,
                        C("8a6a4c")
                    );
                    // Windows go on faces 2, 4 and 6, to the right, back and left. Face 0 is left
                    // free for the door and the sails.
                    if (i % 2 == 0 && i > 0)
                        site.On(0, 4.8f, Wide(4.8f) + 0.1f, 0, () => Window(site, look, 0.6f, 0.8f, false, false));
                    // The cap closes to a point as 1 - v reaches 0. Halfway up it is already 1.38
                    // high out of 2.4, more than half, so its sides bulge outwards.
                    site.Rows(
                        (u, v) =>
                            new Vector3(
                                (u - 0.5f) * (top + 0.5f) * (1 - v) * side,
                                high + 2.4f * v * (1.3f - 0.3f * v),
                                (top + 0.5f) * (1 - v)
                            ),
                        new(0, 1, 1),
                        5,
                        3,
                        0.07f,
                        look.Roof
                    );
                    // The underside of the eaves, seen from the ground. The reference point lies
                    // above it, at high + 5, so the face looks down.
                    s.With(look.Timber.Light(0.6f))
                        .Outward(
                            new(0, high + 5, 0),
                            new(0, high + 0.02f, 0),
                            new(-(top + 0.5f) * side / 2, high, top + 0.5f),
                            new((top + 0.5f) * side / 2, high, top + 0.5f)
                        );
                }
            );
        site.On(0, 0, Wide(0) + 0.02f, 0, () => Door(site, look, 1.1f, 2));
        // The axle reaches top + 1.5 and the sails hang at top + 1.3, so its end passes through
        // their hub. Both use the height high - 0.9 and must keep it in common.
        s.With(look.Timber).Beam(new(0, high - 0.9f, 0), new(0, high - 0.9f, top + 1.5f), 0.3f, 0.3f, Vector3.UnitY, 0, true);
        site.Hang(
            0,
            high - 0.9f,
            top + 1.3f,
            "Node mill",
            "",
            "    Mesh sails Mesh=ent_common|sails SharedMaterials=ent_common|plain\n      +TweenRotation To=0,0,360 Duration=22 Easing=Linear Style=Loop\n"
        );
        // This ring covers the step where the stone, 2.95 from the axis, ends and the narrower
        // boards begin at about 2.63. The stone's corners lie at about 3.19, so the radius has to
        // be larger than that.
        s.With(look.Timber).Tube(new(0, stone - 0.1f, 0), new(0, stone + 0.12f, 0), [(0, low + 0.35f), (1, low + 0.3f)], sides);
        Goods.Sacks(site, 1.9f, low + 0.3f);
        // Two squares, the second turned by 45 degrees, come close to the eight-sided foot. The
        // turned one is only 1 high, while the first goes up to the top.
        site.Block(0, 0, 5, 5, high).Block(0, 0, 5, 5, 1, 45);
    }

    /// <summary>
    /// Adds the meshes that placed houses refer to by name, so the names here and in the texts of
    /// Mill and Hall must agree. It draws nothing on a site.
    /// </summary>
    public static void Make(Build build)
    {
        var s = new Shape { Variety = 0.04f };
        for (var i = 0; i < 4; i++)
        {
            // Each Move sets the whole frame, so the arms lie at 20, 110, 200 and 290 degrees
            // around z. The mesh turns around its origin, which is where the arms meet. The tips
            // are about 5.4 away, less than the axle's height of 7.3, so they clear the ground.
            s.Move(0, 0, 0, 0, 0, i * 90 + 20).With(C("6a4a34")).Beam(Vector3.Zero, new(0, 5.4f, 0), 0.18f, 0.16f, Vector3.UnitZ, 0, true);
            for (var k = 0; k < 7; k++)
                s.With(C("7d5f42"))
                    .Beam(new(-0.15f, 1.1f + k * 0.68f, 0), new(1.15f, 1.1f + k * 0.68f, 0), 0.07f, 0.07f, Vector3.UnitZ, 0, true);
            s.Beam(new(1.15f, 1, 0), new(1.15f, 5.3f, 0), 0.07f, 0.07f, Vector3.UnitZ, 0, true)
                .With(C("efe4c8"))
                .Box(0.6f, 3.15f, -0.04f, 0.95f, 4.1f, 0.03f);
        }
        // Home leaves the last arm's frame before the hub is laid along z, the axis that the sails
        // turn around.
        s.Home().With(C("4a3424")).Tube(new(0, 0, -0.3f), new(0, 0, 0.35f), [(0, 0.3f), (1, 0.24f)], 8);
        Models.Add(build.Bundle("ent_common"), s.ToMesh("sails"));

        Goods.MakeWings(build.Bundle("ent_common"));
        Goods.MakeBell(build.Bundle("ent_common"));

        // Doves that circle the house, each on its own path.
        var doves = new Shape();
        // One mesh holds all seven birds, so they turn together and keep their distances. The
        // radius cycles through 7, 9 and 11, and the height step i * 37 % 5 gives 0, 2, 4, 1, 3,
        // 0, 2, which looks irregular yet is the same in each build. The yaw of 180 minus the
        // angle lays each body along its circle.
        for (var i = 0; i < 7; i++)
        {
            doves
                .Move(
                    MathF.Cos(i * 0.55f) * (7 + i % 3 * 2),
                    i * 37 % 5 * 0.8f,
                    MathF.Sin(i * 0.55f) * (7 + i % 3 * 2),
                    180 - i * 0.55f * Maths.RadToDeg,
                    0,
                    16
                )
                .With(C("f0ece4"))
                .Ball(0, 0, 0, 0.06f, 0.06f, 0.17f, 6, 4);
            // Each wing is drawn twice, light from above and grey from below. The reference point
            // at -up lies on the other side of the wing, which turns each face the right way.
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            foreach (var up in (ReadOnlySpan<int>)[-1, 1])
                doves
                    .With(C(up > 0 ? "f4f0e8" : "c8c8cc"))
                    .Outward(
                        new(side * 0.2f, -up, 0),
                        new(0, 0.03f, 0.09f),
                        new(side * 0.42f, 0.1f + i % 3 * 0.07f, -0.02f),
                        new(0, 0.03f, -0.1f)
                    );
        }
        Models.Add(build.Bundle("ent_common"), doves.ToMesh("flock"));
    }
}
