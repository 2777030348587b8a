/*
 * Gives smooth pseudo-random values that vary with position. The constructor shuffles the numbers
 * 0 to 255 into p and draws the gradients g1, g2 and g3, which stay the same afterwards. Each
 * Noise overload lets setup find the cell around a coordinate, looks up a gradient for each corner
 * through p, multiplies it with the offset from that corner and blends the results with s_curve
 * and lerp. The field repeats every 256 units along each axis.
 */
namespace Vandor.Client;

/// <summary>Ken Perlin's gradient noise in one to three dimensions. Each object has its own random field. At integer coordinates the value
/// is 0.</summary>
public sealed class PerlinNoise
{
    const int B = 256,
        BM = 255,
        N = 4096;
    /// <summary>
    /// The tables start again at index 256, so the sum of a p value and a cell number, at most 255
    /// + 255 = 510, needs no wrapping.
    /// </summary>
    readonly int[] p = new int[B + B + 2];
    readonly float[] g1 = new float[B + B + 2];
    readonly Vector2[] g2 = new Vector2[B + B + 2];
    readonly Vector3[] g3 = new Vector3[B + B + 2];

    public PerlinNoise()
    {
        var random = new Random(Dice.Range(0, int.MaxValue));
        for (var i = 0; i < B; i++)
        {
            p[i] = i;
            g1[i] = Next();
            g2[i] = Vector2.Normalize(new(Next(), Next()));
            g3[i] = Vector3.Normalize(new(Next(), Next(), Next()));
        }
        for (var i = B - 1; i > 0; i--)
        {
            var j = random.Next(B);
            (p[i], p[j]) = (p[j], p[i]);
        }
        for (var i = 0; i < B + 2; i++)
            (p[B + i], g1[B + i], g2[B + i], g3[B + i]) = (p[i], g1[i], g2[i], g3[i]);

        // Must not be 0, or a gradient could have no direction.
        float Next() => (random.Next(2 * B) is var r && r == B ? 1 : r - B) / (float)B;
    }

    /// <summary>
    /// Adding N makes the sum positive, so that the cast rounds down; value must therefore be no
    /// lower than -4096. For -0.25, t is 4095.75, which gives b0 = 255, b1 = 0, r0 = 0.75 and r1 =
    /// -0.25.
    /// </summary>
    static void setup(float value, out int b0, out int b1, out float r0, out float r1)
    {
        var t = value + N;
        b0 = (int)t & BM;
        b1 = (b0 + 1) & BM;
        r0 = t - (int)t;
        r1 = r0 - 1;
    }

    /// <summary>
    /// Goes from 0 to 1 with slope 0 at both ends, so neighbouring cells meet without a crease.
    /// </summary>
    static float s_curve(float t) => t * t * (3 - 2 * t);

    static float lerp(float t, float a, float b) => a + t * (b - a);

    public float Noise(float x)
    {
        setup(x, out var bx0, out var bx1, out var rx0, out var rx1);
        return lerp(s_curve(rx0), rx0 * g1[p[bx0]], rx1 * g1[p[bx1]]);
    }

    public float Noise(float x, float y)
    {
        setup(x, out var bx0, out var bx1, out var rx0, out var rx1);
        setup(y, out var by0, out var by1, out var ry0, out var ry1);
        var (i, j, sx) = (p[bx0], p[bx1], s_curve(rx0));
        return lerp(
            s_curve(ry0),
            lerp(sx, At(i + by0, rx0, ry0), At(j + by0, rx1, ry0)),
            lerp(sx, At(i + by1, rx0, ry1), At(j + by1, rx1, ry1))
        );

        float At(int corner, float rx, float ry) => Vector2.Dot(g2[p[corner]], new(rx, ry));
    }

    public float Noise(float x, float y, float z)
    {
        setup(x, out var bx0, out var bx1, out var rx0, out var rx1);
        setup(y, out var by0, out var by1, out var ry0, out var ry1);
        setup(z, out var bz0, out var bz1, out var rz0, out var rz1);
        var (i, j, sx, sy) = (p[bx0], p[bx1], s_curve(rx0), s_curve(ry0));
        return lerp(s_curve(rz0), Plane(bz0, rz0), Plane(bz1, rz1));

        // Blends the four corners of one z plane, first along x, then along y.
        float Plane(int bz, float rz) =>
            lerp(
                sy,
                lerp(sx, At(p[i + by0] + bz, rx0, ry0, rz), At(p[j + by0] + bz, rx1, ry0, rz)),
                lerp(sx, At(p[i + by1] + bz, rx0, ry1, rz), At(p[j + by1] + bz, rx1, ry1, rz))
            );
        float At(int corner, float rx, float ry, float rz) => Vector3.Dot(g3[corner], new(rx, ry, rz));
    }
}
