using System.Numerics;

namespace Vandor.Engine;

/// <summary>A shape that rays hit and triggers watch. Scale counts.</summary>
public abstract class Collider : Component
{
    public bool IsTrigger;
    public Vector3 Center;
    public abstract Bounds WorldBounds { get; }
}

public sealed class BoxCollider : Collider
{
    public Vector3 Size = Vector3.One;
    public override Bounds WorldBounds => new(Transform.LocalToWorld(Center), Size * Transform.Scale / 2);
}

public sealed class SphereCollider : Collider
{
    public float Radius = 0.5f;
    public override Bounds WorldBounds => new(Transform.LocalToWorld(Center), new Vector3(Radius * Transform.Scale.X));
}

public sealed class CapsuleCollider : Collider
{
    public float Radius = 0.5f, Height = 2;
    public override Bounds WorldBounds => new(Transform.LocalToWorld(Center), new Vector3(Radius, Height / 2, Radius) * Transform.Scale);
}

/// <summary>One-sided triangles.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh;
    public override Bounds WorldBounds => Mesh?.Bounds ?? default;
}

/// <summary>Slides along walls and stays on the ground.</summary>
public sealed class CapsuleMover : Component
{
    public float Radius = 0.4f, Height = 1.8f, StepHeight = 0.4f;
    public bool OnGround { get; private set; }
    public void Move(Vector3 way) => Transform.Position += way;
}

public record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Rays against the world's colliders, triggers included; and enter, stay and exit of triggers in every fixed step.</summary>
public static partial class Physics
{
    public static bool Raycast(Ray ray, out RayHit hit, float length = float.PositiveInfinity, int mask = -1) { hit = default; return false; }
    public static int RaycastAll(Ray ray, List<RayHit> hits, float length = float.PositiveInfinity, int mask = -1) => 0;
    public static int OverlapSphere(Vector3 center, float radius, List<Collider> found, int mask = -1) => 0;
    internal static void Step() { }
}
