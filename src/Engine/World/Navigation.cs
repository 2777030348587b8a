using System.Numerics;

namespace Vandor.Engine;

public enum PathStatus { None, Partial, Complete }

/// <summary>The walkable ground of a level.</summary>
public sealed class NavMesh : EngineObject
{
    public Vector3[] Vertices = [];
    public int[] Triangles = [];
    /// <summary>One area number, 0 to 31, for each triangle.</summary>
    public byte[] Areas = [];
}

/// <summary>Questions about the walkable ground of the loaded level.</summary>
public static partial class Navigation
{
    public static NavMesh? Mesh { get; set; }
    public const int AllAreas = -1;

    /// <summary>Over the mesh x and z come back as they are. A miss gives an infinite point.</summary>
    public static bool Nearest(Vector3 point, float reach, out Vector3 found, int areas = AllAreas) { found = new Vector3(float.PositiveInfinity); return false; }
    /// <summary>True when blocked before the end; the point is then where.</summary>
    public static bool Ray(Vector3 from, Vector3 to, out Vector3 point, int areas = AllAreas) { point = to; return false; }
    public static PathStatus Path(Vector3 from, Vector3 to, List<Vector3> corners, int areas = AllAreas) => PathStatus.None;
    internal static void MoveAgents() { }
}

/// <summary>Moves its object over the mesh, never turns it. Enabled, it also keeps the object on the mesh when the game moves it.</summary>
public sealed partial class NavAgent : Component
{
    public float Speed = 3.5f, Acceleration = 8, TurningSpeed = 120, Radius = 0.5f, Height = 2, StoppingDistance, BaseOffset;
    public bool Braking = true;
    public int Areas = Navigation.AllAreas;
    public bool Stopped { get; set; }
    public Vector3 Velocity { get; set; }
    public Vector3 Destination { get; private set; }
    public Vector3 SteeringTarget => Destination;
    public bool HasPath => false;
    public bool PathPending => false;
    public PathStatus PathStatus => PathStatus.None;
    /// <summary>Infinite when unknown; exactly the stopping distance on arrival.</summary>
    public float RemainingDistance => float.PositiveInfinity;
    public bool OnMesh => false;
    public bool SetDestination(Vector3 point) { Destination = point; return false; }
    public void ResetPath() { }
    public bool Warp(Vector3 point) { Transform.Position = point; return false; }
    public void Move(Vector3 way) => Transform.Position += way;
}

/// <summary>Closes a box or cylinder of the mesh while enabled and carving.</summary>
public sealed class NavObstacle : Component
{
    public Vector3 Center, Size = Vector3.One;
    public bool Carving = true;
}
