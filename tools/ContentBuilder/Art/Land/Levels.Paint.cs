/*
 * Paints the ground of a level and writes what follows from it: the ground texture with its
 * material, the map picture and a bitmap of ground kinds. Paint first has Shades collect shadow
 * and leaves around the blockers, then colours the rows in parallel through PaintAt, adds the
 * dots, and lets OnMap draw the objects over the map. PaintAt depends only on its arguments and
 * the level's fields, so the hills beyond the zone can use it too. Waters, snows, roads, blockers
 * and dots must be complete before Paint starts. Texture arrays share the index row * Texels +
 * column, with rows counted along z from Low.
 */
using System.Buffers.Binary;
using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

// The ground's colours: one texture for the whole level, whose alpha is the density of the grass. The zone's map is made from it, too.
sealed partial class Level
{
    const int Texels = 1024;

    static readonly Color Sand = C("c2ae84"),
        Mud = C("6f5f48"),
        Litter = C("6a5a3a"),
        White = C("d3dce8");

    /// <summary>Pebbles and slabs, each within a cell of its own: the share of a stone at this point, and its brightness.</summary>
    static (float Share, float Light) Pebble(float x, float z, float cell, float rarity)
    {
        // Only the point's own cell is looked at, so a stone must not reach beyond it. With hashes
        // from 0 to 1, the radius is at most 0.36 of a cell and the centre shifts by at most 0.14,
        // which adds up to just half a cell.
        var (i, j) = ((int)MathF.Floor(x / cell), (int)MathF.Floor(z / cell));
        // A higher rarity leaves more cells empty; the default result has a share of 0, so it
        // doesn't tint anything.
        if (Hash(i * 3 + 11, j) < rarity)
            return default;
        var radius = cell * (0.2f + 0.16f * Hash(i, j * 5 + 3));
        var center = new Vector2((i + 0.5f + (Hash(i + 7, j) - 0.5f) * 0.28f) * cell, (j + 0.5f + (Hash(i, j + 9) - 0.5f) * 0.28f) * cell);
        var away = new Vector2(x, z) - center;
        return (1 - Smooth(0.72f, 1, away.Length() / radius), 0.86f + Hash(i + 1, j + 4) * 0.22f + (away.X + away.Y) / radius * -0.1f);
    }

    (Color Color, float Grass) PaintAt(float x, float z, float height, float steep)
    {
        // The layers go on in order, each over the ones before: meadow, worn earth and pebbles,
        // shores, bare rock, snow. Each also scales the grass down, so grass lost to one layer
        // isn't won back by a later one.
        var p = new Vector2(x, z);
        var (wide, patch, fine) = (Noise(x * 0.035f + 40, z * 0.035f), Noise(x * 0.13f, z * 0.13f + 11), Noise(x * 0.9f, z * 0.9f));
        var color = Color.Lerp(_paints[0], _paints[1], Smooth(0.3f, 0.75f, wide * 0.65f + patch * 0.35f));
        color = Color.Lerp(
            color,
            _paints[4],
            Smooth(0.56f, 0.8f, Noise(x * 0.06f + 9, z * 0.06f + 31) * 0.7f + patch * 0.2f + fine * 0.12f) * 0.75f
        );
        var light = 0.93f + fine * 0.14f;
        color = new(color.R * light, color.G * light, color.B * light);
        var grass = (0.62f + patch * 0.38f) * _grass;

        // Roads and paths are worn down to earth and stones, with ragged edges towards the grass.
        var ragged = (Noise(x * 1.3f, z * 1.3f) - 0.5f) * 0.9f + (fine - 0.5f) * 0.7f;
        // The distance to the nearest road or path, roughened by noise. Ground is fully worn up to
        // 1.5 and untouched from 2.1 on.
        var way = MathF.Min(RoadAt(p), PathAt(p)) + ragged;
        var worn = 1 - Smooth(1.5f, 2.1f, way);
        // Only the first flat is worn: entirely to about 9 from its centre, fading out over the
        // next 1.4, before noise.
        foreach (var flat in _flats.Take(1))
            worn = MathF.Max(
                worn,
                1 - Smooth(0, 1.4f, Vector2.Distance(p, flat.Center) - 9 + ragged * 2 + (Noise(x * 0.2f, z * 0.2f) - 0.5f) * 7)
            );
        // The limit is 3.2, although wear ends at 2.1, because pebbles fade out only between 2 and
        // 3.2.
        if (worn > 0 || way < 3.2f)
        {
            var earth = Color.Lerp(_paints[2], Mud, Smooth(0.45f, 0.9f, patch * 0.6f + fine * 0.4f) * 0.45f);
            // The middle of a road is lighter than its two edges.
            var tread = 0.9f + 0.16f * (1 - Smooth(0.2f, 1.3f, way)) + (fine - 0.5f) * 0.12f;
            color = Color.Lerp(color, new(earth.R * tread, earth.G * tread, earth.B * tread), worn);
            grass *= 1 - worn;
            // The lower rarity beyond 1.1 puts more stones along the edges than in the middle.
            var (share, shine) = Pebble(x, z, 0.85f, way > 1.1f ? 0.62f : 0.86f);
            var (small, gleam) = Pebble(x + 50, z, 0.45f, 0.8f);
            var stone = Color.Lerp(_paints[3], Sand, 0.25f);
            foreach (var (part, tone) in (ReadOnlySpan<(float, float)>)[(share, shine), (small, gleam)])
                color = Color.Lerp(color, new(stone.R * tone, stone.G * tone, stone.B * tone), part * Smooth(3.2f, 2, way) * 0.8f);
        }
        foreach (var water in _waters)
            if (Vector2.Distance(p, water.Center) < water.Radius * 1.7f)
            {
                // Height above the water level, not distance, decides the shore: mud at the
                // waterline, then sand, and the ground's former colour again from about 1.1 up.
                var up = height - water.Height + ragged * 0.25f;
                color = Color.Lerp(Color.Lerp(Mud, Sand, Smooth(0.02f, 0.5f, up + patch * 0.3f - 0.15f)), color, Smooth(0.35f, 1.1f, up));
                grass *= Smooth(0.5f, 1.3f, up);
            }
        var bare = Smooth(0.62f, 0.95f, steep + (fine - 0.5f) * 0.35f + (patch - 0.5f) * 0.2f);
        // The noise runs mostly with height, which gives rock its horizontal bands.
        var layers = 0.86f + 0.24f * Noise(height * 1.1f + x * 0.05f, z * 0.05f) + (fine - 0.5f) * 0.1f;
        color = Color.Lerp(color, new(_paints[3].R * layers, _paints[3].G * layers, _paints[3].B * layers), bare);
        grass *= 1 - bare;

        var white = Smooth(74, 88, height + (patch - 0.5f) * 14);
        foreach (var snow in _snows)
            white = MathF.Max(
                white,
                (1 - Smooth(snow.Radius * 0.55f, snow.Radius, Vector2.Distance(p, snow.Center) + (patch - 0.5f) * 16 + (fine - 0.5f) * 4))
                    * (1 - worn * 0.55f)
            );
        // Steep faces keep as little as a fifth of their snow, so the rock painted before shows
        // through.
        white *= 1 - Smooth(0.75f, 1.1f, steep) * 0.8f;
        return (Color.Lerp(color, White, white), grass * (1 - white * 0.85f));
    }

    /// <summary>Bilinear interpolation between the vertices of the ground, as it is drawn.</summary>
    static float Between(float[,] heights, float i, float j)
    {
        // The last cell starts one vertex before the end. With 5 vertices, i = 4 gives a = 3 and a
        // fraction of 1, which is the last vertex itself. A position slightly outside, as the
        // slope samples at the border are, uses the outermost cell with a fraction below 0 or
        // above 1.
        var last = heights.GetLength(0) - 2;
        var (a, b) = (Math.Clamp((int)i, 0, last), Math.Clamp((int)j, 0, last));
        return Maths.Lerp(
            Maths.Lerp(heights[a, b], heights[a + 1, b], i - a),
            Maths.Lerp(heights[a, b + 1], heights[a + 1, b + 1], i - a),
            j - b
        );
    }

    void Paint(BundleWriter bundle, string name, float[,] heights)
    {
        var (shade, litter) = Shades();
        var pixels = new byte[Texels * Texels * 4];
        var map = new byte[Texels / 2 * (Texels / 2) * 4];
        const float size = (High - Low) / Texels;
        // Rows can run in parallel without locks, because each writes only its own texels, and
        // only even rows write to the map, each to a row of its own. The fields read here must not
        // change meanwhile.
        Parallel.For(
            0,
            Texels,
            row =>
            {
                for (var column = 0; column < Texels; column++)
                {
                    var (x, z) = (Low + (column + 0.5f) * size, Low + (row + 0.5f) * size);
                    var (i, j) = ((x - Low) / Cell, (z - Low) / Cell);
                    var height = Between(heights, i, j);
                    var (slopeX, slopeZ) = (
                        Between(heights, i + 0.4f, j) - Between(heights, i - 0.4f, j),
                        Between(heights, i, j + 0.4f) - Between(heights, i, j - 0.4f)
                    );
                    var (color, grass) = PaintAt(x, z, height, new Vector2(slopeX, slopeZ).Length() / 2);
                    var at = row * Texels + column;
                    // Fallen leaves where trees stand close together.
                    var fallen = Smooth(0.25f, 1.1f, litter[at] + (Noise(x * 0.8f, z * 0.8f) - 0.5f) * 0.5f) * MathF.Min(1, grass * 2);
                    color = Color.Lerp(color, Litter, fallen * 0.62f);
                    // Grass vanishes where the shade is 0.6 or darker, which includes the ground
                    // beneath walls, and is untouched from 0.8 on.
                    grass *= (1 - fallen * 0.6f) * Smooth(0.6f, 0.8f, shade[at]);
                    var dark = shade[at];
                    foreach (var shine in _shines)
                        if (Vector2.DistanceSquared(new(x, z), shine.At) < shine.Radius * shine.Radius)
                        {
                            color = Color.Lerp(
                                color,
                                shine.Paint,
                                shine.Strength * (1 - Smooth(0, 1, Vector2.Distance(new(x, z), shine.At) / shine.Radius))
                            );
                        }
                    Set(pixels, at, color, dark, grass);
                    // The map has half the resolution and takes the texel at every even row and
                    // column, including its leaves and shines.
                    if (row % 2 != 0 || column % 2 != 0)
                        continue;
                    var depth = DepthAt(x, z, height);
                    // Water appears on the map only. This comes after the texel is stored, so the
                    // texture keeps the painted ground below it.
                    if (depth > 0)
                        (color, dark) = (Color.Lerp(C("7fb8c8"), C("2f6a86"), Math.Clamp(depth / 2, 0, 1)), 1);
                    // The map's first row is its top, so z is flipped: texture row 0 goes to map
                    // row 511. Slopes change the light a little to show the relief.
                    Set(map, (Texels / 2 - 1 - row / 2) * (Texels / 2) + column / 2, color, dark * (0.92f + (slopeZ - slopeX) * 0.09f), 1);
                }
            }
        );
        // Dots blend with the finished texels, so they have to wait for the loop. The light is 1
        // because the shade is already in the colour that is read back.
        foreach (var (at, petals) in _dots)
        {
            // There is no clamp here: a dot must lie from Low up to, but not including, High on
            // both axes.
            var dot = (int)((at.Y - Low) / size) * Texels + (int)((at.X - Low) / size);
            Set(
                pixels,
                dot,
                Color.Lerp(new(pixels[dot * 4] / 255f, pixels[dot * 4 + 1] / 255f, pixels[dot * 4 + 2] / 255f), petals, 0.55f),
                1,
                pixels[dot * 4 + 3] / 255f
            );
        }
        // Objects overwrite map pixels, so this must follow the loop and precede saving.
        OnMap(map);
        bundle.Add("bytes", name, Underfoot(heights));
        bundle.Add("texture", "earth", writer => AssetFiles.WriteTexture(writer, Texels, Texels, pixels, repeat: true));
        bundle.Add("material", "earth", $"shader Terrain\ntexture {name}|earth\n");
        // Keeps what follows the first underscore: "zone_mill" gives "map_mill". Without an
        // underscore IndexOf is -1 and the whole name stays.
        Pictures.Save(build.Bundle("mapindun"), "map_" + name[(name.IndexOf('_') + 1)..], Texels / 2, Texels / 2, map);

        static void Set(byte[] pixels, int at, Color color, float light, float alpha) =>
            (pixels[at * 4], pixels[at * 4 + 1], pixels[at * 4 + 2], pixels[at * 4 + 3]) = (
                Byte(color.R * light),
                Byte(color.G * light),
                Byte(color.B * light),
                Byte(alpha)
            );
    }

    /// <summary>A bitmap with a pixel for each metre, from the world's corner on. Its colours encode the kind of ground, for the sound of
    /// footsteps.</summary>
    byte[] Underfoot(float[,] heights)
    {
        // An 8-bit BMP has 54 bytes of headers and 256 colours of 4 bytes, so pixels start at
        // 1078. BMP rows are padded to multiples of 4 bytes and none is added here, so Across must
        // be such a multiple.
        const int Across = (int)High,
            PixelsAt = 54 + 256 * 4;
        ReadOnlySpan<int> colors = [0x00ff00, 0xffff00, 0xa0a0a4, 0x0000ff, 0xffffff];
        var file = new byte[PixelsAt + Across * Across];
        (file[0], file[1]) = ((byte)'B', (byte)'M');
        // Pairs of byte offset and value. The one at 26 fills two 16-bit fields at once: 1 plane,
        // then 8 bits for each pixel.
        foreach (
            var (at, value) in (ReadOnlySpan<(int, int)>)
                [(2, file.Length), (10, PixelsAt), (14, 40), (18, Across), (22, Across), (26, 8 << 16 | 1), (34, Across * Across)]
        )
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(at), value);
        for (var i = 0; i < colors.Length; i++)
            BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(54 + i * 4), colors[i]);
        // Further out, most stones of a paving are missing.
        var pavings = Of("paving").Select(static line => (Center: line.Point(0), Radius: line.Get("radius", 8) * 0.8f)).ToList();
        // A positive height in a BMP means the bottom row comes first, so z grows with the file
        // position. Pixels below Low keep 0, the first colour.
        for (var z = (int)Low; z < Across; z++)
        for (var x = (int)Low; x < Across; x++)
        {
            var p = new Vector2(x + 0.5f, z + 0.5f);
            var height = Between(heights, (p.X - Low) / Cell, (p.Y - Low) / Cell);
            // The values are indices into colors, and the first match wins: water, paving, snow,
            // road or path, and otherwise 0. A road across a paving therefore counts as paving.
            file[PixelsAt + z * Across + x] = (byte)(
                DepthAt(p.X, p.Y, height) > 0 ? 3
                : pavings.Exists(paving => Vector2.Distance(p, paving.Center) < paving.Radius) ? 2
                : _snows.Exists(snow => Vector2.Distance(p, snow.Center) < snow.Radius * 0.8f) ? 4
                : MathF.Min(RoadAt(p), PathAt(p)) < 1.8f ? 1
                : 0
            );
        }
        return file;
    }

    /// <summary>
    /// Clamps before scaling, as layers may push a channel past 1, and then truncates: 0.5 becomes
    /// 127.
    /// </summary>
    static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255);

    /// <summary>The shade around objects on the ground, and the fallen leaves around trees.</summary>
    (float[] Shade, float[] Litter) Shades()
    {
        var (shade, litter) = (new float[Texels * Texels], new float[Texels * Texels]);
        // 1 means unshaded. Shade takes the darkest object, so overlapping shadows don't add up,
        // whereas litter is summed and grows where trees are close.
        Array.Fill(shade, 1);
        foreach (var blocker in _blockers)
        {
            var tree = IsTree(blocker);
            var (sine, cosine) = MathF.SinCos(blocker.Yaw * Maths.DegToRad);
            // The margins slightly exceed the distances at which the effects end, 3.2 for a tree's
            // leaves and 1.5 for a wall's shade, so nothing is cut off visibly.
            Around(
                blocker,
                tree ? 3.4f : 1.7f,
                (at, x, z) =>
                {
                    // The offset in the blocker's own axes, less half its size: negative inside,
                    // otherwise the distance beyond that side.
                    var (u, v) = (
                        MathF.Abs(x * cosine - z * sine) - blocker.Size.X / 2,
                        MathF.Abs(x * sine + z * cosine) - blocker.Size.Z / 2
                    );
                    var away = new Vector2(MathF.Max(u, 0), MathF.Max(v, 0)).Length();
                    if (tree)
                        litter[at] += 0.75f * (1 - Smooth(0.4f, 3.2f, away));
                    shade[at] = MathF.Min(
                        shade[at],
                        tree ? 0.62f + 0.38f * Smooth(-0.2f, 1.5f, away)
                            : u < 0 && v < 0 ? 0.5f
                            : 0.55f + 0.45f * Smooth(-0.1f, 1.5f, away)
                    );
                }
            );
        }
        return (shade, litter);
    }

    /// <summary>
    /// The centre is looked up as it is, without rounding, so a tree's blocker must keep exactly
    /// the position its stem is stored under.
    /// </summary>
    bool IsTree(NavBlocker blocker) => _stems.ContainsKey(new(blocker.Center.X, blocker.Center.Z));

    /// <summary>
    /// Calls paint for the texels in a square around the blocker, with the texel's index and its
    /// centre's offset from the blocker, not yet turned by yaw. The square holds the box at any
    /// yaw, so the callback has to test the actual shape itself. Clamping to the texture keeps the
    /// index valid at the border.
    /// </summary>
    static void Around(NavBlocker blocker, float more, Action<int, float, float> paint)
    {
        const float size = (High - Low) / Texels;
        var reach = new Vector2(blocker.Size.X, blocker.Size.Z).Length() / 2 + more;
        for (
            var row = Math.Max(0, (int)((blocker.Center.Z - reach - Low) / size));
            row <= Math.Min(Texels - 1, (int)((blocker.Center.Z + reach - Low) / size));
            row++
        )
        for (
            var column = Math.Max(0, (int)((blocker.Center.X - reach - Low) / size));
            column <= Math.Min(Texels - 1, (int)((blocker.Center.X + reach - Low) / size));
            column++
        )
            paint(row * Texels + column, Low + (column + 0.5f) * size - blocker.Center.X, Low + (row + 0.5f) * size - blocker.Center.Z);
    }

    /// <summary>Draws trees, roofs and walls from above onto the map. North is up.</summary>
    void OnMap(byte[] map)
    {
        foreach (var blocker in _blockers)
        {
            var tree = IsTree(blocker);
            // Anything that isn't a tree counts as a roof if it is more than 4 by 2 in size, and
            // as a wall otherwise.
            var paint =
                tree ? C("3f6a3a")
                : blocker.Size.X > 4 && blocker.Size.Z > 2 ? C("a8563f")
                : C("8a8078");
            var (sine, cosine) = MathF.SinCos(blocker.Yaw * Maths.DegToRad);
            Around(
                blocker,
                tree ? 1.4f : 0,
                (at, x, z) =>
                {
                    // Trees become discs of radius 1.5, whatever their blocker's size; other
                    // objects keep their turned outline.
                    if (
                        tree
                            ? new Vector2(x, z).Length() > 1.5f
                            : MathF.Abs(x * cosine - z * sine) > blocker.Size.X / 2 || MathF.Abs(x * sine + z * cosine) > blocker.Size.Z / 2
                    )
                        return;
                    // The same flip and halving as in Paint, and the two must stay alike. Row 3,
                    // column 10 goes to map row 510, column 5. Four texels share a pixel, so one
                    // hit is enough to colour it.
                    var pixel = ((Texels / 2 - 1 - at / Texels / 2) * (Texels / 2) + at % Texels / 2) * 4;
                    (map[pixel], map[pixel + 1], map[pixel + 2]) = (Byte(paint.R), Byte(paint.G), Byte(paint.B));
                }
            );
        }
    }
}
