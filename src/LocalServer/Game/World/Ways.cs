using System.Numerics;
using Vandor.GameData;

namespace Vandor.LocalServer;

/// <summary>Path search that leads monsters and bots around obstacles in a zone. Without data about its ground everything is
/// walkable.</summary>
public sealed class Ways(FreeGround? ground)
{
    // A search visits at most this many squares. It leads only part of the way to a goal that is too far away.
    const int Most = 12000,
        Farthest = 80;

    static readonly (int X, int Y, float Far)[] Around =
    [
        (1, 0, 1),
        (0, 1, 1),
        (-1, 0, 1),
        (0, -1, 1),
        (1, 1, 1.4142f),
        (-1, 1, 1.4142f),
        (-1, -1, 1.4142f),
        (1, -1, 1.4142f),
    ];

    readonly Dictionary<(int X, int Y), (float Cost, (int X, int Y) From)> _seen = [];
    readonly PriorityQueue<(int X, int Y), float> _open = new();
    readonly List<Vector2> _path = [];

    // Squares covered by buildings that can be destroyed.
    readonly HashSet<(int X, int Y)> _covered = [];

    static Vector2 Flat(Vector3 place) => new(place.X, place.Z);

    bool IsFree(int x, int y) => ground!.IsFree(x, y) && !_covered.Contains((x, y));

    /// <summary>Blocks the squares under a building, or frees them when it was destroyed.</summary>
    public void Cover(Vector3 place, float radius, bool stands)
    {
        if (ground is null)
            return;
        var (middle, reach) = (ground.SquareOf(Flat(place)), (int)(radius / FreeGround.Cell) + 1);
        for (var y = middle.Y - reach; y <= middle.Y + reach; y++)
        for (var x = middle.X - reach; x <= middle.X + reach; x++)
            if (Vector2.Distance(ground.MiddleOf(x, y), Flat(place)) > radius)
                continue;
            else if (stands)
                _covered.Add((x, y));
            else
                _covered.Remove((x, y));
    }

    /// <summary>The place itself, or the nearest walkable one.</summary>
    public Vector3 Free(Vector3 place)
    {
        if (ground is null || NearestFree(Flat(place)) is not { } square || square == ground.SquareOf(Flat(place)))
            return place;
        var middle = ground.MiddleOf(square.X, square.Y);
        return new(middle.X, place.Y, middle.Y);
    }

    (int X, int Y)? NearestFree(Vector2 place)
    {
        var (x, y) = ground!.SquareOf(place);
        if (IsFree(x, y))
            return (x, y);
        ((int X, int Y)? best, var nearest) = (null, float.MaxValue);
        // Searches ring by ring, until no square farther out can be nearer.
        for (var ring = 1; ring <= Farthest && (ring - 1) * FreeGround.Cell < nearest; ring++)
        for (var along = -ring; along < ring; along++)
        {
            Try(x + along, y - ring);
            Try(x + ring, y + along);
            Try(x - along, y + ring);
            Try(x - ring, y - along);
        }
        return best;

        void Try(int x, int y)
        {
            if (IsFree(x, y) && Vector2.Distance(ground.MiddleOf(x, y), place) is var away && away < nearest)
                (best, nearest) = ((x, y), away);
        }
    }

    /// <summary>Fills in the corners of a path and returns its end: the goal, or the reachable point nearest to it.</summary>
    public Vector3 Find(Vector3 from, Vector3 to, Queue<Vector3> corners)
    {
        corners.Clear();
        to = Free(to);
        if (
            ground is null
            || IsClear(Flat(from), Flat(to))
            || NearestFree(Flat(from)) is not { } start
            || NearestFree(Flat(to)) is not { } goal
        )
        {
            corners.Enqueue(to);
            return to;
        }
        var end = Search(start, goal);
        _path.Clear();
        for (var at = end; at != start; at = _seen[at].From)
            _path.Add(ground.MiddleOf(at.X, at.Y));
        _path.Reverse();
        if (end == goal && _path.Count > 0)
            _path[^1] = Flat(to);
        var before = Flat(from);
        for (var i = 0; i < _path.Count; i++)
        {
            if (i < _path.Count - 1 && IsClear(before, _path[i + 1]))
                continue;
            before = _path[i];
            corners.Enqueue(new(before.X, float.Lerp(from.Y, to.Y, (i + 1f) / _path.Count), before.Y));
        }
        return _path.Count > 0 ? corners.Last() : from;
    }

    bool IsClear(Vector2 from, Vector2 to)
    {
        var steps = (int)(Vector2.Distance(from, to) / (FreeGround.Cell / 2)) + 1;
        for (var i = 1; i <= steps; i++)
        {
            var (x, y) = ground!.SquareOf(Vector2.Lerp(from, to, (float)i / steps));
            if (!IsFree(x, y))
                return false;
        }
        return true;
    }

    /// <summary>Finds the square where the path ends.</summary>
    (int X, int Y) Search((int X, int Y) start, (int X, int Y) goal)
    {
        _seen.Clear();
        _open.Clear();
        _seen[start] = (0, start);
        _open.Enqueue(start, 0);
        var (best, nearest) = (start, Left(start));
        while (_seen.Count < Most && _open.TryDequeue(out var at, out _))
        {
            if (at == goal)
                return at;
            if (Left(at) is var left && left < nearest)
                (best, nearest) = (at, left);
            var cost = _seen[at].Cost;
            foreach (var (x, y, far) in Around)
            {
                var next = (X: at.X + x, Y: at.Y + y);
                // A diagonal step needs both squares beside it free, or the path would cut a corner.
                if (!IsFree(next.X, next.Y) || !IsFree(next.X, at.Y) || !IsFree(at.X, next.Y))
                    continue;
                if (_seen.TryGetValue(next, out var known) && known.Cost <= cost + far)
                    continue;
                _seen[next] = (cost + far, at);
                _open.Enqueue(next, cost + far + Left(next));
            }
        }
        return best;

        float Left((int X, int Y) square)
        {
            var (x, y) = (Math.Abs(goal.X - square.X), Math.Abs(goal.Y - square.Y));
            return Math.Max(x, y) + 0.4142f * Math.Min(x, y);
        }
    }
}
