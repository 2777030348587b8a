/*
 * Paints each map in Maps pixel by pixel and saves it as raw RGBA bytes in the bundle "mapindun".
 * Paint first fills an array with the height of each pixel, then colours the pixels from it, and
 * at last draws hills, trees and the road on top. The heights come from hashed noise, and the
 * scattered signs from a seeded random sequence, so a map depends only on its entry and the
 * constants here. Places count from the middle with y upwards, while pixels count from the top
 * left with y downwards, so each use of a place converts it.
 */
using SkiaSharp;

namespace Vandor.ContentBuilder;

/// <summary>Draws the world maps: land in a sea, with woods, hills and roads around the marked places.</summary>
static class WorldMaps
{
    const int Width = 1000,
        Height = 500;

    /// <summary>A map to draw. Its marked places always lie on land and are joined by a road. Positions count from the middle, as in the
    /// tables.</summary>
    sealed record Map(string Name, int Seed, float Sea, (float X, float Y)[] Places);

    /// <summary>
    /// A higher Sea drowns more land. Changing a Seed gives a different coast, and moves the hills
    /// and trees too.
    /// </summary>
    static readonly Map[] Maps =
    [
        new("region_vale", 5, 0.4f, [(-170, -50), (190, 70)]),
        new("worldmap_arcross", 31, 0.52f, [(-130, -40), (210, 60)]),
    ];

    public static void Make(Build build)
    {
        foreach (var map in Maps)
        {
            using var picture = Paint(map);
            Pictures.Save(build.Bundle("mapindun"), map.Name, Width, Height, picture.Bytes);
        }
    }

    static SKBitmap Paint(Map map)
    {
        var picture = new SKBitmap(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        // All heights must be known before the first pixel is coloured, because ColorAt looks at
        // neighbours to the right and below.
        var heights = new float[Width * Height];
        for (var y = 0; y < Height; y++)
        for (var x = 0; x < Width; x++)
            heights[y * Width + x] = HeightAt(map, x, y);
        for (var y = 0; y < Height; y++)
        for (var x = 0; x < Width; x++)
            picture.SetPixel(x, y, ColorAt(map, heights, x, y));
        using var canvas = new SKCanvas(picture);
        // Signs come before the road, so that the road lies over them. The caller owns the
        // returned bitmap and must dispose of it.
        Signs(canvas, map, heights);
        Road(canvas, map);
        return picture;
    }

    static float HeightAt(Map map, int x, int y)
    {
        var (fromMiddleX, fromMiddleY) = (x - Width / 2f, Height / 2f - y);
        // The edge of the map is always sea.
        var rim = MathF.Max(MathF.Abs(fromMiddleX) / (Width / 2f), MathF.Abs(fromMiddleY) / (Height / 2f));
        // Broad shapes, smaller bays and fine roughness, each with its own seed so that they don't
        // repeat one another. Together with the next line's share they add up to at most 0.96.
        var height = Noise(map.Seed, x / 150f, y / 150f) * 0.62f + Noise(map.Seed + 1, x / 48f, y / 48f) * 0.26f;
        // The fourth power leaves the inner land nearly untouched: halfway to the edge it takes
        // only 0.03, at the edge the full 0.5.
        height += Noise(map.Seed + 2, x / 14f, y / 14f) * 0.08f - MathF.Pow(rim, 4) * 0.5f;
        foreach (var place in map.Places)
        {
            var away = MathF.Sqrt(MathF.Pow(fromMiddleX - place.X, 2) + MathF.Pow(fromMiddleY - place.Y, 2));
            // Raises a smooth hill under the place: 0.34 in its middle, and about 0.21 at a
            // distance of 120.
            height += 0.34f * MathF.Exp(-away * away / (2 * 120 * 120));
        }
        return height;
    }

    static SKColor ColorAt(Map map, float[] heights, int x, int y)
    {
        var height = heights[y * Width + x] - map.Sea;
        var grain = Noise(99, x / 3f, y / 3f) * 0.08f - 0.04f;
        if (height < 0)
        {
            // Lines of water run along the shore.
            var line = MathF.Sin(height * 210) > 0.82f && height > -0.09f ? 0.1f : 0;
            // Water reaches its darkest colour 0.2 below sea level.
            return Mix(new(62, 92, 106), new(28, 46, 62), MathF.Min(1, -height * 5), grain + line);
        }
        // The indices stop at the last column and row, so pixels at the edge compare with the edge
        // itself instead of reading past the array.
        var (right, below) = (heights[y * Width + Math.Min(Width - 1, x + 2)], heights[Math.Min(Height - 1, y + 2) * Width + x]);
        // Ground that falls to the right or downwards is lighter, and ground that rises there is
        // darker. If both neighbours lie 0.01 lower, the light is 0.02 * 7 = 0.14.
        var light = Math.Clamp((heights[y * Width + x] * 2 - right - below) * 7, -0.16f, 0.16f);
        // The lowest strip of land becomes a dark outline of the coast.
        if (height < 0.012f)
            return new(70, 52, 34);
        return Mix(new(196, 176, 128), new(122, 136, 86), MathF.Min(1, height * 4), grain + light);
    }

    static SKColor Mix(SKColor from, SKColor to, float share, float light)
    {
        // The result is clamped before the cast, since a byte can't hold more than 255. Halfway
        // from 196 to 122 with a light of 0.1 gives 159 * 1.1, cut to 174.
        byte One(byte a, byte b) => (byte)Math.Clamp((a + (b - a) * share) * (1 + light), 0, 255);
        return new(One(from.Red, to.Red), One(from.Green, to.Green), One(from.Blue, to.Blue));
    }

    /// <summary>Draws hills on high ground, and trees in patches given by a second noise.</summary>
    static void Signs(SKCanvas canvas, Map map, float[] heights)
    {
        // Hills draw one number more than other spots, so a changed height limit also shifts the
        // signs after it.
        var random = new Random(map.Seed);
        using var ink = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 1.4f,
            Color = new SKColor(60, 46, 32, 200),
        };
        using var fill = new SKPaint { IsAntialias = true, Color = new SKColor(74, 100, 62, 230) };
        using var snow = new SKPaint { IsAntialias = true, Color = new SKColor(214, 204, 176, 230) };
        // The margins are wider than the random shift, so px and py stay inside the height array.
        // Rows run downwards, so that nearer hills cover those behind them.
        for (var y = 24; y < Height - 10; y += 13)
        for (var x = 20; x < Width - 20; x += 17)
        {
            var (px, py) = (x + random.Next(-6, 7), y + random.Next(-4, 5));
            var height = heights[py * Width + px] - map.Sea;
            if (height < 0.05f || map.Places.Any(place => IsNear(place, px, py, 46)))
                continue;
            if (height > 0.3f)
            {
                var size = 8 + random.Next(7);
                using var slopes = new SKPathBuilder();
                slopes.MoveTo(px - size, py);
                slopes.LineTo(px, py - size * 1.3f);
                slopes.LineTo(px + size, py);
                using var hill = slopes.Detach();
                canvas.DrawPath(hill, snow);
                canvas.DrawPath(hill, ink);
                canvas.DrawLine(px, py - size * 1.3f, px + size * 0.25f, py - size * 0.3f, ink);
            }
            else if (Noise(map.Seed + 7, x / 60f, y / 60f) > 0.52f)
            {
                canvas.DrawCircle(px, py - 5, 5, fill);
                canvas.DrawCircle(px, py - 5, 5, ink);
                canvas.DrawLine(px, py, px, py + 4, ink);
            }
        }
    }

    /// <summary>
    /// Tests a square around the place, not a circle. The place is in map positions, x and y in
    /// pixels.
    /// </summary>
    static bool IsNear((float X, float Y) place, float x, float y, float reach) =>
        MathF.Abs(x - Width / 2f - place.X) < reach && MathF.Abs(Height / 2f - y - place.Y) < reach;

    static void Road(SKCanvas canvas, Map map)
    {
        using var ink = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = 3,
            Color = new SKColor(96, 54, 34, 220),
            PathEffect = SKPathEffect.CreateDash([9, 7], 0),
        };
        // Joins the places in the order of their list; a map with a single place gets no road.
        for (var i = 1; i < map.Places.Length; i++)
        {
            var (from, to) = (map.Places[i - 1], map.Places[i]);
            using var steps = new SKPathBuilder();
            steps.MoveTo(Width / 2f + from.X, Height / 2f - from.Y);
            // The control point lies 20 right of and 46 below the middle, which bends the curve
            // there by half as much, 10 and 23 pixels.
            steps.QuadTo(
                Width / 2f + (from.X + to.X) / 2 + 20,
                Height / 2f - (from.Y + to.Y) / 2 + 46,
                Width / 2f + to.X,
                Height / 2f - to.Y
            );
            using var way = steps.Detach();
            canvas.DrawPath(way, ink);
        }
    }

    /// <summary>A noise value from 0 to 1, the same on every build.</summary>
    static float Noise(int seed, float x, float y)
    {
        var (left, top) = ((int)MathF.Floor(x), (int)MathF.Floor(y));
        var (fx, fy) = (Smooth(x - left), Smooth(y - top));
        // Blends the values at the four whole-number corners around the point, first along x and
        // then along y.
        var above = float.Lerp(Dot(seed, left, top), Dot(seed, left + 1, top), fx);
        var below = float.Lerp(Dot(seed, left, top + 1), Dot(seed, left + 1, top + 1), fx);
        return float.Lerp(above, below, fy);
        // The curve is flat at 0 and 1, so no creases show where two cells of noise meet.
        static float Smooth(float t) => t * t * (3 - 2 * t);
    }

    static float Dot(int seed, int x, int y)
    {
        // Overflow is wanted here: it mixes the bits. The lowest 16 bits are then scaled, so both
        // 0 and 1 can occur.
        var hash = unchecked((uint)(x * 374761393 + y * 668265263 + seed * 974634777));
        hash = unchecked((hash ^ (hash >> 13)) * 1274126177);
        return ((hash ^ (hash >> 16)) & 0xffff) / 65535f;
    }
}
