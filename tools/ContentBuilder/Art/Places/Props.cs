using System.Numerics;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Finds the builder of a man-made object by the name that levels use.</summary>
static class Props
{
    public static bool Paint(Site site, string kind, Dictionary<string, string> values) =>
        Houses.Paint(site, kind, values)
        || Goods.Paint(site, kind, values)
        || Garden.Paint(site, kind, values)
        || Camp.Paint(site, kind, values)
        || Sleepers.Paint(site, kind, values)
        || Wilds.Paint(site, kind, values)
        || Pier(site, kind);

    /// <summary>A pier that leads from the shore over the water, along z. Its deck is at height 0, and its posts reach the ground of any
    /// lake.</summary>
    static bool Pier(Site site, string kind)
    {
        const int Planks = 24,
            Posts = 4;
        const float Plank = 0.31f,
            Long = Planks * Plank,
            Deep = 4.2f;
        if (kind != "pier")
            return false;
        var s = site.Solid;
        for (var i = 0; i < Planks; i++)
            s.With(C("8a6f50").Light(site.Chance(0.8f, 1.1f))).Box(site.Chance(-0.05f, 0.05f), -0.09f, i * Plank, 2, 0.09f, 0.27f);
        foreach (var side in (ReadOnlySpan<float>)[-0.85f, 0.85f])
        {
            s.With(C("5f4a34")).Box(side, -0.23f, (Long - Plank) / 2, 0.14f, 0.14f, Long - 0.2f);
            for (var i = 0; i < Posts; i++)
                s.With(C("6b543c").Light(site.Chance(0.85f, 1.1f)))
                    .Pole(new(side * 1.2f, -Deep, 0.9f + i * 2), new(side * 1.2f, site.Chance(0.4f, 0.6f), 0.9f + i * 2), 0.1f);
        }
        // Heroes stay on the ground, so they would wade through the planks.
        site.Block(0, Long / 2 + 0.3f, 2.2f, Long);
        return true;
    }
}
