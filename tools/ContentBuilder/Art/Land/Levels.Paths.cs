using System.Numerics;

namespace Vandor.ContentBuilder;

// Where feet have worn the grass away without a road: between doors, before stalls, around fires.
sealed partial class Level
{
    readonly List<(Vector2[] Way, float Wide)> _paths = [];

    void Path(Line line)
    {
        Vector2[] way = [.. Enumerable.Range(0, line.Words.Length).Select(line.Point)];
        _paths.Add((way.Length > 1 ? way : [way[0], way[0]], line.Get("wide", 1)));
    }

    /// <summary>As far from the nearest path as from the middle of a road that is as worn.</summary>
    float PathAt(Vector2 p)
    {
        var nearest = 1000f;
        foreach (var (way, wide) in _paths)
            nearest = MathF.Min(nearest, Away(way, p) + 1.5f - wide);
        return nearest;
    }
}
