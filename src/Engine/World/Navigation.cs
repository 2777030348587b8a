using System.Numerics;

namespace Vandor.Engine;

public enum PathStatus
{
    None,
    Partial,
    Complete,
}

/// <summary>Queries on the navigation mesh of the loaded level.</summary>
public static class Navigation
{
    public const int AllAreas = -1;
    const float Farthest = 1000;

    static readonly List<NavAgent> Agents = [];
    static readonly List<NavObstacle> Obstacles = [];

    // Cache of the current graph and the last one, since doors open and close repeatedly. Each takes some megabytes.
    static readonly List<(NavBlocker[] Blockers, NavGraph Graph)> Known = [];
    const int MostKnown = 2;
    static NavMesh? _mesh;
    static NavGraph? _graph;
    static bool _obstaclesChanged;

    static Navigation() =>
        Runtime.OnStart(static () =>
        {
            Agents.Clear();
            Obstacles.Clear();
            Mesh = null;
        });

    public static NavMesh? Mesh
    {
        get => _mesh;
        set
        {
            if (ReferenceEquals(_mesh, value))
                return;
            _mesh = value;
            _graph = value is null ? null : new NavGraph(value);
            Known.Clear();
            if (_graph is not null)
                Known.Add(([], _graph));
            _obstaclesChanged = Obstacles.Count > 0;
        }
    }

    internal static void Add(NavAgent agent) => Agents.Add(agent);

    internal static void Remove(NavAgent agent) => Agents.Remove(agent);

    internal static void Add(NavObstacle obstacle)
    {
        Obstacles.Add(obstacle);
        _obstaclesChanged = true;
    }

    internal static void Remove(NavObstacle obstacle)
    {
        Obstacles.Remove(obstacle);
        _obstaclesChanged = true;
    }

    internal static NavGraph? Graph => _obstaclesChanged && _mesh is { } mesh ? Recarve(mesh) : _graph;

    static NavGraph Recarve(NavMesh mesh)
    {
        _obstaclesChanged = false;
        var blockers = Obstacles
            .Where(o => o.Carving)
            .Select(o => new NavBlocker(o.Transform.LocalToWorld(o.Center), o.Size * o.Transform.Scale, o.Transform.Euler.Y))
            .OrderBy(blocker => blocker.Center.X)
            .ThenBy(blocker => blocker.Center.Z)
            .ToArray();
        var known = Known.FindIndex(entry => entry.Blockers.AsSpan().SequenceEqual(blockers));
        var ground = known >= 0 ? Known[known] : (blockers, new NavGraph(NavMeshBuilder.Carve(mesh, blockers, 0.3f)));
        if (known >= 0)
            Known.RemoveAt(known);
        else if (Known.Count == MostKnown)
            Known.RemoveAt(0);
        Known.Add(ground);
        return _graph = ground.Item2;
    }

    /// <summary>Finds the nearest point on the mesh. Above or below the mesh, x and z stay the same. If nothing is within reach, the point
    /// is infinite.</summary>
    public static bool Nearest(Vector3 point, float reach, out Vector3 found, int areas = AllAreas)
    {
        found = new Vector3(float.PositiveInfinity);
        return Maths.IsFinite(point) && Graph is { } graph && graph.Nearest(point, reach, areas, out found) >= 0;
    }

    /// <summary>Walks in a straight line. Returns true if it was blocked; the point is then where it stopped, otherwise the target at the
    /// mesh's height.</summary>
    public static bool Ray(Vector3 from, Vector3 to, out Vector3 point, int areas = AllAreas)
    {
        point = from;
        if (Graph is not { } graph || !Maths.IsFinite(from) || !Maths.IsFinite(to))
            return true;
        // A start beside or far below the mesh is moved to the nearest point on it. So a ray with equal x and z at both ends finds the
        // ground's height there.
        var triangle = graph.Nearest(from, Farthest, areas, out var start);
        if (triangle < 0)
        {
            point = new Vector3(float.PositiveInfinity);
            return true;
        }
        var result = graph.Walk(ref triangle, NavGraph.Flat(start), NavGraph.Flat(to), areas, out var end, out _);
        point = new Vector3(end.X, graph.Height(triangle, end), end.Y);
        return result != WalkResult.Free;
    }

    public static PathStatus Path(Vector3 from, Vector3 to, List<Vector3> corners, int areas = AllAreas)
    {
        corners.Clear();
        if (Graph is not { } graph || !Maths.IsFinite(from) || !Maths.IsFinite(to))
            return PathStatus.None;
        var (start, goal) = (graph.Nearest(from, 10, areas, out var startPoint), graph.Nearest(to, 10, areas, out var goalPoint));
        return start < 0 || goal < 0 ? PathStatus.None : graph.FindPath(start, startPoint, goal, goalPoint, areas, corners);
    }

    internal static void MoveAgents()
    {
        for (var i = 0; i < Agents.Count; i++)
            Agents[i].Step(Clock.Delta);
    }
}

/// <summary>Component that moves its object over the navigation mesh without turning it. While enabled, it also keeps the object on the
/// mesh when the game moves it.</summary>
public sealed class NavAgent : Component
{
    public float Speed = 3.5f,
        Acceleration = 8,
        TurningSpeed = 120,
        Radius = 0.5f,
        Height = 2,
        StoppingDistance,
        BaseOffset;
    public bool Braking = true;
    public int Areas = Navigation.AllAreas;

    readonly List<Vector3> _corners = [];
    int _corner;
    Vector3 _last;
    int _triangle = -1;
    NavGraph? _graph;

    public bool Stopped { get; set; }
    public Vector3 Velocity { get; set; }
    public Vector3 Destination { get; private set; }
    public PathStatus PathStatus { get; private set; }
    public bool HasPath => _corner < _corners.Count;
    public IReadOnlyList<Vector3> Corners => _corners;

    /// <summary>The next corner of the path.</summary>
    public Vector3 SteeringTarget => HasPath ? _corners[_corner] : Transform.Position;
    public bool OnMesh => _triangle >= 0;

    protected internal override void OnEnabled()
    {
        Navigation.Add(this);
        Place(Transform.Position, 8);
    }

    protected internal override void OnDisabled()
    {
        Navigation.Remove(this);
        ResetPath();
        _triangle = -1;
    }

    /// <summary>Distance to the end of the path: infinite if unknown, and exactly the stopping distance after arrival.</summary>
    public float RemainingDistance
    {
        get
        {
            if (!OnMesh || PathStatus == PathStatus.None)
                return float.PositiveInfinity;
            if (!HasPath)
                return _arrived ? StoppingDistance : 0;
            var length = Vector3.Distance(Ground, _corners[_corner]);
            for (var i = _corner + 1; i < _corners.Count; i++)
                length += Vector3.Distance(_corners[i - 1], _corners[i]);
            return length;
        }
    }

    bool _arrived;
    Vector3 Ground => Transform.Position - new Vector3(0, BaseOffset, 0);

    public bool SetDestination(Vector3 point)
    {
        Destination = point;
        _arrived = false;
        if (!OnMesh)
            Place(Transform.Position, 8);
        PathStatus = Navigation.Path(Ground, point, _corners, Areas);
        _corner = 1;
        if (PathStatus == PathStatus.None)
            _corners.Clear();
        else if (!HasPath)
            Arrive();
        return PathStatus != PathStatus.None;
    }

    public void ResetPath()
    {
        _corners.Clear();
        (_corner, PathStatus, Velocity, _arrived) = (0, PathStatus.None, Vector3.Zero, false);
    }

    /// <summary>Moves the object to the nearest point on the mesh at once.</summary>
    public bool Warp(Vector3 point)
    {
        ResetPath();
        return Place(point, 16);
    }

    bool Place(Vector3 point, float reach)
    {
        _graph = Navigation.Graph;
        _triangle =
            _graph?.Nearest(point - new Vector3(0, BaseOffset, 0), reach, Areas, out var found) is >= 0 and var triangle && Set(found)
                ? triangle
                : -1;
        if (_triangle < 0)
        {
            Transform.Position = point;
            _last = point;
        }
        return _triangle >= 0;

        bool Set(Vector3 ground)
        {
            Transform.Position = _last = ground + new Vector3(0, BaseOffset, 0);
            return true;
        }
    }

    public void Move(Vector3 way) => Slide(Transform.Position + way);

    /// <summary>Moves towards a position until an edge of the mesh is reached, then along the edge.</summary>
    void Slide(Vector3 target)
    {
        var graph = _graph!;
        var (from, to) = (NavGraph.Flat(_last), NavGraph.Flat(target));
        for (var tries = 0; tries < 3; tries++)
        {
            var result = graph.Walk(ref _triangle, from, to, Areas, out var end, out var edge);
            // Stay slightly inside the edge, so that the next step starts on the mesh. Edges run anticlockwise.
            from = end + new Vector2(-edge.Y, edge.X) * 0.002f;
            if (result != WalkResult.Blocked)
                break;
            to = from + edge * Vector2.Dot(to - end, edge);
        }
        // In a corner, the step away from one edge may cross the other one.
        StandAt(graph.Within(_triangle, from));
    }

    /// <summary>Puts the object at a walkable position near its last one, and finds its triangle and its height there.</summary>
    void StandAt(Vector2 place)
    {
        var graph = _graph!;
        // Rounding may put a position on an edge just outside, so the triangle is the nearest one.
        var near = new Vector3(place.X, _last.Y - BaseOffset, place.Y);
        if (graph.Nearest(near, 2 + Maths.FlatDistance(near, _last), Areas, out _) is >= 0 and var triangle)
            _triangle = triangle;
        Transform.Position = _last = new Vector3(place.X, graph.Height(_triangle, place) + BaseOffset, place.Y);
    }

    internal void Step(float seconds)
    {
        var hasGroundChanged = !ReferenceEquals(_graph, Navigation.Graph);
        if (hasGroundChanged || !OnMesh)
            Place(Transform.Position, 8);
        if (!OnMesh)
            return;
        var position = Transform.Position;
        var hasBeenMoved = position != _last;
        if (hasBeenMoved)
        {
            // The game has moved the object: walls stop short movements, while longer ones are teleports. In a long frame, somebody fast
            // comes far on foot.
            if (Maths.FlatDistance(position, _last) > 4 + Speed * seconds)
            {
                if (!Place(position, 8))
                    return;
            }
            else
                Slide(position);
        }
        // A gate may have closed across the path, or the object no longer stands on it.
        if ((hasGroundChanged || hasBeenMoved) && HasPath)
            SetDestination(Destination);
        if (Stopped || !HasPath || seconds <= 0)
        {
            if (Stopped)
                Velocity = Vector3.Zero;
            return;
        }
        Follow(seconds);
    }

    void Follow(float seconds)
    {
        var remaining = RemainingDistance;
        if (remaining <= StoppingDistance + 1e-4f)
        {
            Arrive();
            return;
        }
        var wanted = Speed;
        if (Braking && Acceleration > 0)
            wanted = MathF.Min(wanted, MathF.Max(Speed * 0.25f, MathF.Sqrt(2 * Acceleration * MathF.Max(0, remaining - StoppingDistance))));
        // Speeds are flat. With its height, the velocity on a slope would make each frame faster than the last.
        var speed = Maths.MoveTowards(NavGraph.Flat(Velocity).Length(), wanted, Acceleration * seconds);
        var left = MathF.Min(speed * seconds, remaining - StoppingDistance);
        var before = Ground;
        // No edges are tested: the path never leaves the mesh, and its corners lie on edges, where Slide would get stuck.
        while (left > 0 && HasPath)
        {
            var (here, corner) = (NavGraph.Flat(Ground), NavGraph.Flat(_corners[_corner]));
            var flat = MathF.Max(1e-5f, Vector2.Distance(here, corner));
            if (flat <= left + 1e-4f)
            {
                StandAt(corner);
                left -= flat;
                _corner++;
            }
            else
            {
                StandAt(here + (corner - here) / flat * left);
                left = 0;
            }
        }
        Velocity = (Ground - before) / seconds;
        if (!HasPath || RemainingDistance <= StoppingDistance + 1e-3f)
            Arrive();
    }

    void Arrive()
    {
        _corners.Clear();
        (_corner, Velocity, _arrived) = (0, Vector3.Zero, true);
    }
}

/// <summary>Component that removes a box from the navigation mesh while it is enabled and carving.</summary>
public sealed class NavObstacle : Component
{
    public Vector3 Center,
        Size = Vector3.One;
    public bool Carving = true;

    protected internal override void OnEnabled() => Navigation.Add(this);

    protected internal override void OnDisabled() => Navigation.Remove(this);
}
