using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>What the Thornwilds have raised and spun.</summary>
static class Wilds
{
    static Color C(string hex) => Humans.Hex(hex);

    public static bool Paint(Site site, string kind, Dictionary<string, string> values)
    {
        switch (kind)
        {
            case "menhir": Menhir(site, float.Parse(values.GetValueOrDefault("high", "4"), System.Globalization.CultureInfo.InvariantCulture), C(values.GetValueOrDefault("runes", "58d8c8"))); return true;
            case "web": Web(site); return true;
            default: return false;
        }
    }

    /// <summary>A standing stone, leaning a little, with signs that still glow.</summary>
    static void Menhir(Site site, float high, Color runes) => site.On(0, 0, 0, 0, () =>
    {
        var s = site.Solid;
        s.With(C("6f7274")).Tube(new(0, -0.6f, 0), new(0, high, 0), [(0, high * 0.24f), (0.35f, high * 0.22f), (0.72f, high * 0.19f), (0.93f, high * 0.13f), (1, high * 0.05f)], 6, flat: 0.55f);
        s.With(C("5d7444")).Rock(new(0.1f, 0.15f, high * 0.1f), new(high * 0.26f, 0.3f, high * 0.2f), 3).Rock(new(0, high * 0.93f, 0), new(high * 0.14f, high * 0.06f, high * 0.1f), 5);
        for (var i = 0; i < 3; i++)
        {
            var up = high * (0.42f + i * 0.14f);
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            {
                var face = side * high * (0.125f - i * 0.006f);
                site.Glow.With(runes).Box(0, up, face, 0.05f, high * 0.09f, 0.04f).Box(i % 2 == 0 ? 0.12f : -0.12f, up + high * 0.02f, face, 0.2f, 0.045f, 0.04f);
            }
        }
        site.Block(0, 0, high * 0.42f, high * 0.26f, high);
    }, roll: site.Chance(-7, 7), pitch: site.Chance(-5, 5));

    static void Web(Site site)
    {
        const int spokes = 9, rings = 5;
        var s = site.Cloth.With(C("dfe6ea"));
        var ends = Enumerable.Range(0, spokes).Select(i => { var a = i * MathF.Tau / spokes + site.Chance(-0.15f, 0.15f); return new Vector3(MathF.Cos(a), MathF.Sin(a), 0) * site.Chance(1.5f, 2.1f); }).ToArray();
        var middle = new Vector3(0, 2, 0);
        void Thread(Vector3 a, Vector3 b)
        {
            var side = Maths.Unit(Vector3.Cross(b - a, Vector3.UnitZ)) * 0.014f;
            s.Leaf(a - side, a + side, b, Vector3.UnitY, 1, 1, 0);
        }
        for (var i = 0; i < spokes; i++)
        {
            Thread(middle + ends[i], middle);
            for (var ring = 1; ring <= rings; ring++) Thread(middle + ends[i] * ring / (rings + 1f), middle + ends[(i + 1) % spokes] * ring / (rings + 1f));
        }
    }
}
