/*
 * Paints a 256 by 256 RGBA texture on the CPU, uploads it with mipmaps and returns its id. Each
 * generator fills a float array with one value per pixel, row by row, and Make packs four such
 * arrays into the channels. They share one Random with a fixed seed, so the result repeats, but
 * adding or reordering random draws changes whatever is generated afterwards. The patterns wrap at
 * the borders, which the repeating texture relies on.
 */
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Generates a small noise texture that repeats without seams: soft clouds in red, short strokes like grass in green, pebbles in
/// blue, and the sky's clouds in alpha.</summary>
static unsafe class Grain
{
    const int Size = 256,
        Repeat = 0x2901,
        Linear = 0x2601,
        NearestMip = 0x2701;

    public static uint Make()
    {
        var random = new Random(3);
        var (clouds, strokes) = (Clouds(random, (16, 0.55f), (32, 0.3f), (64, 0.15f)), Strokes(random));
        var (pebbles, heaps) = (Pebbles(random), Clouds(random, (4, 0.4f), (8, 0.27f), (16, 0.16f), (32, 0.1f), (64, 0.07f)));
        var pixels = new byte[Size * Size * 4];
        // The heaps get more contrast around the middle: 0.7 becomes 0.8, and 0.2 becomes 0.05.
        // Results outside 0 to 1 are cut off by Byte.
        for (var i = 0; i < Size * Size; i++)
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = (
                Byte(clouds[i]),
                Byte(strokes[i]),
                Byte(pebbles[i]),
                Byte((heaps[i] - 0.5f) * 1.5f + 0.5f)
            );
        uint id;
        fixed (byte* data = pixels)
            id = Rlgl.LoadTexture(data, Size, Size, PixelFormat.UncompressedR8G8B8A8, 1);
        int levels;
        Rlgl.GenTextureMipmaps(id, Size, Size, PixelFormat.UncompressedR8G8B8A8, &levels);
        Rlgl.TextureParameters(id, 0x2802, Repeat);
        Rlgl.TextureParameters(id, 0x2803, Repeat);
        Rlgl.TextureParameters(id, 0x2800, Linear);
        Rlgl.TextureParameters(id, 0x2801, NearestMip);
        return id;
    }

    static byte Byte(float value) => (byte)(Math.Clamp(value, 0, 1) * 255);

    /// <summary>
    /// Each layer is a grid of random values, blended smoothly between grid points. The weights of
    /// a call add up to 1, which keeps the sum within 0 to 1.
    /// </summary>
    static float[] Clouds(Random random, params (int Cells, float Weight)[] layers)
    {
        var sum = new float[Size * Size];
        foreach (var (cells, weight) in layers)
        {
            var values = new float[cells * cells];
            for (var i = 0; i < values.Length; i++)
                values[i] = random.NextSingle();
            for (var i = 0; i < sum.Length; i++)
            {
                // With 16 cells, column 40 lies at 40 * 16 / 256 = 2.5, halfway between grid
                // values 2 and 3.
                var (x, y) = (i % Size * cells / (float)Size, i / Size * cells / (float)Size);
                var (left, top) = ((int)x, (int)y);
                var (fx, fy) = (x - left, y - top);
                (fx, fy) = (fx * fx * (3 - 2 * fx), fy * fy * (3 - 2 * fy));
                // The remainders make the last cell blend into the first one, so no seam appears.
                float At(int a, int b) => values[b % cells * cells + a % cells];
                sum[i] +=
                    weight
                    * Maths.Lerp(
                        Maths.Lerp(At(left, top), At(left + 1, top), fx),
                        Maths.Lerp(At(left, top + 1), At(left + 1, top + 1), fx),
                        fy
                    );
            }
        }
        return sum;
    }

    static float[] Strokes(Random random)
    {
        var values = new float[Size * Size];
        Array.Fill(values, 0.5f);
        for (var stroke = 0; stroke < 3400; stroke++)
        {
            var (x, y, way) = (random.NextSingle() * Size, random.NextSingle() * Size, (random.NextSingle() - 0.5f) * 1.5f + MathF.PI / 2);
            var (length, tone) = (6 + random.Next(14), (random.NextSingle() - 0.5f) * 0.5f);
            // A stroke bends slightly as it runs, and its strength falls linearly towards its end.
            for (var step = 0; step < length; step++, x += MathF.Cos(way), y += MathF.Sin(way), way += 0.02f)
            {
                // A stroke moves less than 20 pixels, so adding Size once is enough to keep the
                // remainder from being negative.
                var (i, j) = (((int)x + Size) % Size, ((int)y + Size) % Size);
                var strength = tone * (1 - step / (float)length);
                // With a strength of 0.2 on untouched ground, this pixel goes from 0.5 to 0.64 and
                // its right neighbour to 0.57.
                values[j * Size + i] = Maths.Lerp(values[j * Size + i], 0.5f + strength, 0.7f);
                values[j * Size + (i + 1) % Size] = Maths.Lerp(values[j * Size + (i + 1) % Size], 0.5f + strength, 0.35f);
            }
        }
        return values;
    }

    static float[] Pebbles(Random random)
    {
        var values = new float[Size * Size];
        for (var i = 0; i < values.Length; i++)
            values[i] = 0.42f + random.NextSingle() * 0.12f;
        for (var pebble = 0; pebble < 900; pebble++)
        {
            // Multiplying two random numbers makes small pebbles more common. The radius stays
            // below 7.5, so a pebble's body fits into the loops below.
            var (x, y, radius, tone) = (
                random.Next(Size),
                random.Next(Size),
                1.5f + random.NextSingle() * random.NextSingle() * 6,
                0.45f + random.NextSingle() * 0.25f
            );
            for (var j = -8; j <= 8; j++)
            for (var i = -8; i <= 8; i++)
            {
                var away = MathF.Sqrt(i * i + j * j) / radius;
                if (away > 1.25f)
                    continue;
                // Pebbles are lit from one side and have a dark gap around them.
                values[(y + j + Size) % Size * Size + (x + i + Size) % Size] = away > 1 ? 0.3f : tone - (i + j) / radius * 0.09f;
            }
        }
        return values;
    }
}
