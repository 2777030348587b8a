/*
 * Places an object on a path by a position from 0 to 100. RacePath turns its children's positions
 * into running distances once, and PointAt searches these for the stretch that holds a position.
 * SplineMove2 asks it for two points: where the object stands, and one slightly ahead that gives
 * its direction.
 */
namespace Vandor.Client;

/// <summary>Path through the positions of its child objects. Positions on it go from 0 to 100, in proportion to its length.</summary>
public sealed class RacePath : Component
{
    Vector3[] _points = [];
    float[] _marks = [];

    public float Length => Marks[^1];

    float[] Marks
    {
        get
        {
            // Built on first use and then kept, so children that move or are added later don't
            // change the path.
            if (_marks.Length > 0)
                return _marks;
            _points = [.. Transform.Children.Select(static child => child.Position)];
            if (_points.Length == 0)
                _points = [Transform.Position];
            _marks = new float[_points.Length];
            for (var i = 1; i < _points.Length; i++)
                _marks[i] = _marks[i - 1] + Vector3.Distance(_points[i - 1], _points[i]);
            return _marks;
        }
    }

    public Vector3 PointAt(float position) => PointAt(position, out _);

    /// <summary>Also gets the waypoint that was passed last.</summary>
    public Vector3 PointAt(float position, out int waypoint)
    {
        waypoint = 0;
        // Reading Marks builds _points and _marks, which the lines below use directly.
        if (Marks.Length == 1)
            return _points[0];
        var way = Math.Clamp(position, 0, 100) / 100 * Length;
        // With marks 0, 10, 30 and position 50, way is 15: the search gives ~2, so next is 2,
        // waypoint 1 and share 5/20 = 0.25.
        var next = Array.BinarySearch(_marks, way);
        next = Math.Clamp(next < 0 ? ~next : next, 1, _marks.Length - 1);
        waypoint = way >= _marks[next] ? next : next - 1;
        var share = (way - _marks[next - 1]) / Math.Max(0.001f, _marks[next] - _marks[next - 1]);
        return Vector3.Lerp(_points[next - 1], _points[next], Math.Clamp(share, 0, 1));
    }
}

/// <summary>Component that puts its object on a path, facing forward.</summary>
public sealed class SplineMove2 : Component
{
    const float AheadBy = 1.2f;

    RacePath _path;

    public RacePath PathContainer
    {
        get => _path;
        set => (_path, Position, CurrentWaypoint) = (value, 0, 0);
    }

    /// <summary>Whether a path is set.</summary>
    public bool IsReady => _path != null;
    public float Position { get; private set; }
    public int CurrentWaypoint { get; private set; }

    public void SetPosition(float position)
    {
        if (!IsReady)
            return;
        Position = Math.Clamp(position, 0, 100);
        var at = _path.PointAt(Position, out var waypoint);
        CurrentWaypoint = waypoint;
        Transform.Position = at;
        var way = (_path.PointAt(Position + AheadBy / _path.Length * 100) - at) with { Y = 0 };
        // At the path's end both points meet, so the object keeps its last rotation.
        if (way.LengthSquared() > 0.01f)
            Transform.Rotation = Maths.LookRotation(way, Vector3.UnitY);
    }
}
