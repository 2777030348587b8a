using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Makes thin meshes that lie on a body and bend with it: belts, straps, hems, and cloth that hangs free.</summary>
static class Tailor
{
    static Color Shaded(Color paint, float light) =>
        new(MathF.Min(1, paint.R * light), MathF.Min(1, paint.G * light), MathF.Min(1, paint.B * light), 1);

    static Hold HoldAt(Flesh on, Vector3 at)
    {
        Span<float> limbs = stackalloc float[16];
        on.Describe(at, limbs);
        return Humans.Carry(at, limbs);
    }

    /// <summary>A band round a body, in the plane through <paramref name="center"/>; <paramref name="way"/> points to its upper rim.
    /// <paramref name="far"/> limits its distance from the middle, so that it doesn't run along an arm.</summary>
    public static void Band(
        Shape s,
        Flesh on,
        Vector3 center,
        Vector3 way,
        float width,
        float lift,
        Color paint,
        int sides = 16,
        float far = 1
    )
    {
        way = Maths.Unit(way);
        var right = Maths.Unit(Vector3.Cross(way, MathF.Abs(way.Z) > 0.9f ? Vector3.UnitY : Vector3.UnitZ));
        var front = Vector3.Cross(right, way);
        var first = s.Count;
        s.Glow = 0;
        for (var i = 0; i <= sides; i++)
        {
            var (sine, cosine) = MathF.SinCos((i * 2f / sides - 1) * MathF.PI);
            var out_ = right * sine + front * cosine;
            for (var row = 0; row < 4; row++)
            {
                var start = center + way * (width * (row < 2 ? -0.5f : 0.5f));
                var reach = 0f;
                for (
                    var step = 0;
                    step < 40
                        && on.Distance(start + out_ * reach) is var deep
                        && deep < -0.0004f
                        && MathF.Abs(start.X + out_.X * reach) < far;
                    step++
                )
                    reach += MathF.Max(0.0005f, -deep * 0.8f);
                var at = start + out_ * (reach + (row is 0 or 3 ? -0.004f : lift));
                var normal = Maths.Unit(
                    out_
                        + way
                            * (
                                row switch
                                {
                                    0 => -1.2f,
                                    1 => -0.25f,
                                    2 => 0.35f,
                                    _ => 1.2f,
                                }
                            )
                );
                s.Point(
                    at,
                    normal,
                    Shaded(
                        paint,
                        row switch
                        {
                            0 => 0.5f,
                            1 => 0.86f,
                            2 => 1.08f,
                            _ => 0.7f,
                        }
                    ),
                    HoldAt(on, start + out_ * reach)
                );
            }
        }
        for (var i = 0; i < sides; i++)
        for (var row = 0; row < 3; row++)
        {
            var a = first + i * 4 + row;
            s.Triangle(a, a + 4, a + 1);
            s.Triangle(a + 1, a + 4, a + 5);
        }
    }

    /// <summary>Cloth or a plate with two sides, the outer one facing away from the body's core. The position across runs from -1 to 1, the
    /// position down from 0 to 1; the lower end is a hem in another colour. Cloth whose inside is never seen needs no lining.</summary>
    public static void Sheet(
        Shape s,
        Func<float, float, Vector3> at,
        int columns,
        int rows,
        Color paint,
        Color rim,
        float hem,
        Color inside,
        Func<Vector3, Hold>? hold,
        Vector3? core = null,
        bool steel = false,
        bool lined = true
    )
    {
        var (first, middle) = (s.Count, at(0, 0.5f));
        s.Glow = 0;
        if (Vector3.Dot(Vector3.Cross(at(0, 0.55f) - middle, at(0.05f, 0.5f) - middle), middle - (core ?? new Vector3(0, middle.Y, 0))) < 0)
        {
            var mirrored = at;
            at = (u, v) => mirrored(-u, v);
        }
        // The hem starts with a row of its own at the same position, so that the colours don't blend.
        var lines = hem > 0 ? rows + 3 : rows + 1;
        for (var side = 0; side < (lined ? 2 : 1); side++)
        for (var row = 0; row < lines; row++)
        for (var column = 0; column <= columns; column++)
        {
            var (u, v) = (
                column * 2f / columns - 1,
                row <= rows ? row * (1 - hem) / rows
                : row == rows + 1 ? 1 - hem
                : 1
            );
            var place = at(u, v);
            var step = 0.8f / columns;
            var normal = Maths.Unit(Vector3.Cross(at(u, v + step) - at(u, MathF.Max(0, v - step)), at(u + step, v) - at(u - step, v)));
            // The valley of a fold is darker than its ridge.
            var bend = Vector3.Dot((at(u + 0.13f, v) + at(u - 0.13f, v)) / 2 - place, normal) * 22;
            if (side == 1)
                (normal, bend) = (-normal, -bend);
            var light = Math.Clamp(1 - bend, 0.62f, 1.12f) * (steel ? Skin.Gleam(normal) : 0.97f + normal.Y * 0.1f) * (1.04f - v * 0.12f);
            s.Point(
                place + normal * 0.0012f,
                normal,
                Shaded(
                    row > rows ? rim
                        : side == 0 ? paint
                        : inside,
                    light
                ),
                hold?.Invoke(place) ?? default
            );
        }
        int At(int side, int row, int column) => first + (side * lines + row) * (columns + 1) + column;
        for (var row = 0; row + 1 < lines; row++)
        for (var column = 0; column < columns && row != rows; column++)
        {
            int Corner(int side, int i) => At(side, row + (i >> 1), column + (i & 1));
            s.Triangle(Corner(0, 0), Corner(0, 2), Corner(0, 1));
            s.Triangle(Corner(0, 1), Corner(0, 2), Corner(0, 3));
            if (!lined)
                continue;
            s.Triangle(Corner(1, 0), Corner(1, 1), Corner(1, 2));
            s.Triangle(Corner(1, 1), Corner(1, 3), Corner(1, 2));
        }
    }
}
