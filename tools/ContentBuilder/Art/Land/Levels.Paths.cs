using System.Numerics;

namespace Vandor.ContentBuilder;

// Trodden paths without a road: between doors, in front of stalls, around fires.
sealed partial class Level
{
    readonly List<(Vector2[] Way, float Wide)> _paths = [];

    void Path(Line line)
    {
        Vector2[] way = [.. Enumerable.Range(0, line.Words.Length).Select(line.Point)];
        _paths.Add((way.Length > 1 ? way : [way[0], way[0]], line.Get("wide", 1)));
    }

    /// <summary>The distance to the nearest path, converted to that from the middle of a road: the same value means equally worn
    /// ground.</summary>
    float PathAt(Vector2 p)
    {
        var nearest = 1000f;
        foreach (var (way, wide) in _paths)
            nearest = MathF.Min(nearest, Away(way, p) + 1.5f - wide);
        return nearest;
    }

    /// <summary>"arrows NAME 240,300 260,305 paint=ffc070": arrows that hover over a path and point along it. They are hidden until the
    /// client shows them.</summary>
    void Arrows(Line line)
    {
        const float Apart = 6,
            Long = 0.8f,
            Wide = 0.75f,
            Thick = 0.4f,
            High = 0.5f;
        var shape = new Shape().With(C(line.Text("paint", "ffc070")), glow: 1);
        var over = Apart;
        for (var i = 2; i < line.Words.Length; i++)
        {
            var (from, to) = (line.Point(i - 1), line.Point(i));
            var (ahead, length) = (Vector2.Normalize(to - from), Vector2.Distance(from, to));
            var aside = new Vector2(ahead.Y, -ahead.X);
            for (; over < length; over += Apart)
            {
                var at = from + ahead * over;
                Vector3 Corner(float along, float beside) =>
                    at + ahead * along + aside * beside is var p ? new(p.X, Height(at.X, at.Y) + High, p.Y) : default;
                foreach (var side in (ReadOnlySpan<float>)[-Wide, Wide])
                {
                    var (tip, notch, end, heel) = (Corner(Long, 0), Corner(Long - Thick, 0), Corner(0, side), Corner(-Thick, side));
                    foreach (var below in (ReadOnlySpan<float>)[-5, 5])
                        shape
                            .Outward(tip + new Vector3(0, below, 0), tip, end, notch)
                            .Outward(tip + new Vector3(0, below, 0), end, heel, notch);
                }
            }
            over -= length;
        }
        var (bundle, name) = (Of("zone").First().Words[1], line.Words[0]);
        Models.Add(build.Bundle(bundle), shape.ToMesh(name));
        _extra.Append($"  Mesh {name} off Mesh={bundle}|{name} SharedMaterials=ent_common|glow CastsShadow=false\n");
    }
}
