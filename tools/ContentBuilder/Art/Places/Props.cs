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

    static bool Pier(Site site, string kind)
    {
        if (kind != "pier")
            return false;
        for (var i = 0; i < 24; i++)
            site.Solid.With(C("8a6f50").Light(site.Chance(0.8f, 1.1f)))
                .Box(site.Chance(-0.05f, 0.05f), 0.05f - i * 0.035f + 0.1f * MathF.Min(i / 3f, 3) * 0.3f, i * 0.31f, 2, 0.09f, 0.27f);
        return true;
    }
}
