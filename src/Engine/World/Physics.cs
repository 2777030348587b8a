/*
 * Answers raycasts and reports when shapes begin, continue and stop touching. Colliders enter a
 * shared list when enabled and leave it when disabled, and both jobs work from that list. A
 * raycast filters by layer and bounding box, then asks each remaining shape for its own exact hit.
 * The trigger step instead compares bounding boxes in pairs and then moves between the nearest
 * points of both shapes. It remembers touching pairs from one step to the next, which is how it
 * tells enter, stay and exit apart.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Vandor.Engine;

/// <summary>Shape for raycasts and triggers. It is scaled with its object.</summary>
public abstract class Collider : Component
{
    /// <summary>
    /// One trigger in a pair is enough for the hooks to be called. Raycasts don't look at this
    /// flag.
    /// </summary>
    public bool IsTrigger;
    public Vector3 Center;
    public abstract Bounds WorldBounds { get; }

    /// <summary>
    /// Callers pass a direction of length one, so distances are in world units, and read the
    /// results only after true. A shape without its own version can't be hit.
    /// </summary>
    internal virtual bool Raycast(Ray ray, float length, out float distance, out Vector3 normal)
    {
        (distance, normal) = (0, default);
        return false;
    }

    /// <summary>The point of the shape nearest to the given one, which is returned itself if it is inside.</summary>
    internal virtual Vector3 Closest(Vector3 point) => Vector3.Clamp(point, WorldBounds.Min, WorldBounds.Max);

    /// <summary>The frame in which the collider was first enabled. Triggers ignore it during that frame, since its object's components may
    /// not have started.</summary>
    internal int Appeared { get; private set; } = -1;

    protected internal override void OnEnabled()
    {
        // Keeps the first frame when the collider is disabled and enabled again, so triggers don't
        // ignore it a second time.
        if (Appeared < 0)
            Appeared = Clock.Frame;
        // Touch areas stay out of the list, so neither raycasts nor triggers find them.
        if (this is not UI.TouchArea)
            Physics.Colliders.Add(this);
    }

    /// <summary>
    /// Pairs that this collider was touching stay recorded until the next step, which finds them
    /// outdated and ends them.
    /// </summary>
    protected internal override void OnDisabled() => Physics.Colliders.Remove(this);
}

public sealed class BoxCollider : Collider
{
    public Vector3 Size = Vector3.One;

    public override Bounds WorldBounds => new Bounds(Center, Size / 2).In(Transform.World);

    /// <summary>
    /// Clamps along the box's own axes, so a rotated box gives a point on its real surface and not
    /// on its bounding box.
    /// </summary>
    internal override Vector3 Closest(Vector3 point) =>
        Transform.LocalToWorld(Vector3.Clamp(Transform.WorldToLocal(point), Center - Size / 2, Center + Size / 2));

    internal override bool Raycast(Ray ray, float length, out float distance, out Vector3 normal)
    {
        (distance, normal) = (0, default);
        // An object with a scale of zero along an axis has no inverse and can't be hit.
        if (!Matrix4x4.Invert(Transform.World, out var inverse))
            return false;
        // The direction isn't brought back to length one, so distances stay those of the world.
        // With scale 2, a ray along z from -5 becomes -2.5 with direction 0.5; it meets the face
        // at -0.5 after 2 / 0.5 = 4, just as the world's face at -1.
        var (from, way) = (Vector3.Transform(ray.Origin, inverse) - Center, Vector3.TransformNormal(ray.Direction, inverse));
        var half = Size / 2;
        var (near, far, axis) = (float.NegativeInfinity, float.PositiveInfinity, 0);
        for (var i = 0; i < 3; i++)
        {
            // A ray parallel to this pair of faces never crosses them, and dividing by almost zero
            // would give useless distances. It misses if it runs outside them; otherwise they
            // don't limit it.
            if (MathF.Abs(way[i]) < 1e-9f)
            {
                if (MathF.Abs(from[i]) > half[i])
                    return false;
                continue;
            }
            var (a, b) = ((-half[i] - from[i]) / way[i], (half[i] - from[i]) / way[i]);
            if (a > b)
                (a, b) = (b, a);
            // The ray is inside the box only once it has entered all three pairs of faces, so the
            // latest entry is the hit and its axis gives the normal.
            if (a > near)
                (near, axis) = (a, i);
            far = MathF.Min(far, b);
        }
        // A ray that starts inside doesn't hit.
        if (near > far || near < 0 || near > length)
            return false;
        distance = near;
        var local = Vector3.Zero;
        // The face that was hit looks against the ray: a ray towards +z hits the side facing -z.
        local[axis] = -MathF.Sign(way[axis]);
        normal = Maths.Unit(Transform.DirectionToWorld(local));
        return true;
    }
}

public sealed class SphereCollider : Collider
{
    public float Radius = 0.5f;
    float WorldRadius
    {
        get
        {
            // A sphere stays round under uneven scale by taking the largest factor: radius 0.5
            // with scale (1, 3, 2) becomes 1.5. Mirrored objects have negative factors, hence the
            // absolute values.
            var scale = Vector3.Abs(Transform.Scale);
            return Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        }
    }
    public override Bounds WorldBounds => new(Transform.LocalToWorld(Center), new Vector3(WorldRadius));

    internal override Vector3 Closest(Vector3 point)
    {
        var (center, radius) = (Transform.LocalToWorld(Center), WorldRadius);
        var way = point - center;
        // A point at the center counts as inside, so no direction is needed where there is none.
        return way.Length() <= radius ? point : center + Maths.Unit(way) * radius;
    }

    internal override bool Raycast(Ray ray, float length, out float distance, out Vector3 normal) =>
        RaySphere(ray, Transform.LocalToWorld(Center), WorldRadius, length, out distance, out normal);

    /// <summary>
    /// The ray's direction must have length one. A ray that starts inside the sphere doesn't hit.
    /// </summary>
    internal static bool RaySphere(Ray ray, Vector3 center, float radius, float length, out float distance, out Vector3 normal)
    {
        (distance, normal) = (0, default);
        var to = center - ray.Origin;
        var along = Vector3.Dot(to, ray.Direction);
        // Squared distance between the center and the ray's line. With the center 10 ahead and 3
        // aside, this is 9; a radius of 5 then gives a hit at 10 - √(25 - 9) = 6.
        var off = to.LengthSquared() - along * along;
        if (to.LengthSquared() < radius * radius || off > radius * radius)
            return false;
        distance = along - MathF.Sqrt(radius * radius - off);
        if (distance < 0 || distance > length)
            return false;
        normal = Maths.Unit(ray.At(distance) - center);
        return true;
    }
}

/// <summary>An upright capsule.</summary>
public sealed class CapsuleCollider : Collider
{
    public float Radius = 0.5f,
        Height = 2;

    (Vector3 Low, Vector3 High, float Radius) Line
    {
        get
        {
            var scale = Vector3.Abs(Transform.Scale);
            var (radius, center) = (Radius * MathF.Max(scale.X, scale.Z), Transform.LocalToWorld(Center));
            // The height includes both round ends: height 2 and radius 0.5 leave 0.5 to each side
            // of the center. If the radius exceeds half the height, both ends coincide and the
            // shape is a sphere.
            var half = MathF.Max(0, Height * scale.Y / 2 - radius);
            return (center - Transform.Up * half, center + Transform.Up * half, radius);
        }
    }

    public override Bounds WorldBounds
    {
        get
        {
            var (low, high, radius) = Line;
            return Bounds.FromMinMax(Vector3.Min(low, high) - new Vector3(radius), Vector3.Max(low, high) + new Vector3(radius));
        }
    }

    internal override Vector3 Closest(Vector3 point)
    {
        var (low, high, radius) = Line;
        var way = high - low;
        // Position along the line from 0 at the low end to 1 at the high end. The minimum avoids
        // dividing zero by zero when the ends coincide.
        var on = low + way * Maths.Clamp01(Vector3.Dot(point - low, way) / MathF.Max(1e-9f, way.LengthSquared()));
        return Vector3.Distance(point, on) <= radius ? point : on + Maths.Unit(point - on) * radius;
    }

    internal override bool Raycast(Ray ray, float length, out float distance, out Vector3 normal)
    {
        var (low, high, radius) = Line;
        (distance, normal) = (float.MaxValue, default);
        var (axis, from) = (high - low, ray.Origin - low);
        var tall = MathF.Max(1e-9f, axis.LengthSquared());
        // Both are fractions of the axis: how much of it the ray gains per metre, and where it
        // starts.
        var (climbs, begins) = (Vector3.Dot(ray.Direction, axis) / tall, Vector3.Dot(from, axis) / tall);
        if (Vector3.DistanceSquared(from, axis * Maths.Clamp01(begins)) < radius * radius)
            return false;
        // Seen along its axis, the part between the capsule's ends is a circle.
        var (way, off) = (ray.Direction - axis * climbs, from - axis * begins);
        var (a, b, c) = (way.LengthSquared(), Vector3.Dot(way, off), off.LengthSquared() - radius * radius);
        // Solves a·t² + 2b·t + c = 0 for the first crossing of the endless cylinder. A ray that
        // starts within that cylinder or runs along its axis can enter only through a round end.
        if (c > 0 && a > 1e-9f && b * b >= a * c)
        {
            var at = (-b - MathF.Sqrt(b * b - a * c)) / a;
            if (begins + climbs * at is >= 0 and <= 1)
            {
                (distance, normal) = (at, Maths.Unit(off + way * at));
                // The capsule lies within the cylinder, so an entry between the ends is the first
                // contact, and the round ends needn't be tested even if it is behind the start or
                // too far.
                return at >= 0 && at <= length;
            }
        }
        foreach (var end in (ReadOnlySpan<Vector3>)[low, high])
            if (SphereCollider.RaySphere(ray, end, radius, length, out var d, out var n) && d < distance)
                (distance, normal) = (d, n);
        return distance < float.MaxValue;
    }
}

/// <summary>Triangles that can be hit only from their front.</summary>
public sealed class MeshCollider : Collider
{
    [Field]
    Mesh? _mesh;
    public Mesh? Mesh
    {
        get => _mesh;
        set => _mesh = value;
    }

    public override Bounds WorldBounds => _mesh is null ? default : _mesh.Bounds.In(Transform.World);

    internal override bool Raycast(Ray ray, float length, out float distance, out Vector3 normal)
    {
        (distance, normal) = (0, default);
        if (_mesh is null || !Matrix4x4.Invert(Transform.World, out var inverse))
            return false;
        // As for boxes, the local direction keeps its scaled length, so distances remain those of
        // the world.
        if (
            !TriangleTree
                .Of(_mesh)
                .Raycast(
                    Vector3.Transform(ray.Origin, inverse),
                    Vector3.TransformNormal(ray.Direction, inverse),
                    length,
                    out distance,
                    out normal
                )
        )
            return false;
        normal = Maths.Unit(Transform.DirectionToWorld(normal));
        return true;
    }
}

public record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance);

/// <summary>Raycasts against all colliders of the world, triggers included. Each fixed step also calls the enter, stay and exit hooks of
/// triggers.</summary>
public static class Physics
{
    internal static readonly List<Collider> Colliders = [];
    /// <summary>
    /// Holds the last step in which each pair overlapped. Each direction is an entry of its own,
    /// since either side may be the one that listens.
    /// </summary>
    static readonly Dictionary<(Collider Watcher, Collider Other), int> Touching = [];
    static readonly List<(Collider, Collider)> Gone = [];
    /// <summary>
    /// Copy for one step, with each box computed once. Hooks may enable or disable colliders, which
    /// would break a loop over the list itself.
    /// </summary>
    static readonly List<(Collider Shape, Bounds Box)> Shapes = [];
    static int _step;

    static Physics() =>
        Runtime.OnStart(static () =>
        {
            Colliders.Clear();
            Touching.Clear();
        });

    public static bool Raycast(Ray ray, out RayHit hit, float length = float.PositiveInfinity, int mask = -1)
    {
        hit = default;
        var direction = Maths.Unit(ray.Direction);
        if (direction == Vector3.Zero)
            return false;
        ray = ray with { Direction = direction };
        // Shrinks with each hit: after one at 7, the remaining colliders are searched only up to
        // 7.
        var (nearest, inverse) = (length, ray.Inverse);
        foreach (var collider in Colliders)
        {
            // The default mask of -1 has all bits set and so includes every layer.
            if ((mask & 1 << collider.Owner.Layer) == 0)
                continue;
            var box = collider.WorldBounds;
            if (
                !Bounds.IsHit(box.Min, box.Max, ray.Origin, inverse, nearest)
                || !collider.Raycast(ray, nearest, out var distance, out var normal)
            )
                continue;
            nearest = distance;
            hit = new RayHit(collider, ray.At(distance), normal, distance);
        }
        return hit.Collider is not null;
    }

    /// <summary>Collects all hits into the caller's list, nearest first.</summary>
    public static int RaycastAll(Ray ray, List<RayHit> hits, float length = float.PositiveInfinity, int mask = -1)
    {
        hits.Clear();
        ray = ray with { Direction = Maths.Unit(ray.Direction) };
        foreach (var collider in Colliders)
            if ((mask & 1 << collider.Owner.Layer) != 0 && collider.Raycast(ray, length, out var distance, out var normal))
                hits.Add(new RayHit(collider, ray.At(distance), normal, distance));
        // Colliders at equal distances come in no particular order.
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        return hits.Count;
    }

    /// <summary>Whether two shapes overlap. Call it only if their bounding boxes do.</summary>
    static bool Overlap(Collider a, Collider b)
    {
        // Move between the nearest points of both shapes: for rounded shapes and boxes this converges within a few steps.
        var point = b.WorldBounds.Center;
        for (var i = 0; i < 6; i++)
        {
            var onA = a.Closest(point);
            point = b.Closest(onA);
            // Shapes within a millimetre of each other count as touching. Those that haven't met
            // after six rounds count as apart.
            if (Vector3.DistanceSquared(onA, point) < 1e-6f)
                return true;
        }
        return false;
    }

    static bool Listens(Collider collider)
    {
        foreach (var component in collider.Owner.Parts)
            if (component.Hooks.Triggers)
                return true;
        return false;
    }

    static void Tell(Collider watcher, Collider? other, Action<Component, Collider?> hook, string name)
    {
        var components = watcher.Owner.Parts;
        // Counts by index because a hook may change the object's components during the loop.
        for (var i = 0; i < components.Count; i++)
            if (components[i].Running && components[i].Hooks.Triggers)
                Lifecycle.Call(components[i], other, hook, name);
    }

    internal static void Step()
    {
        _step++;
        Shapes.Clear();
        foreach (var collider in Colliders)
            if (collider is not MeshCollider && collider.Appeared != Clock.Frame)
                Shapes.Add((collider, collider.WorldBounds));
        var shapes = CollectionsMarshal.AsSpan(Shapes);
        foreach (ref readonly var one in shapes)
        {
            var watcher = one.Shape;
            if (!Listens(watcher))
                continue;
            foreach (ref readonly var another in shapes)
            {
                // Cheapest test first: most shapes are far from each other.
                if (!one.Box.Intersects(another.Box))
                    continue;
                var other = another.Shape;
                // Both must still be running, since a hook called earlier in this step may have
                // disabled one that is in the copy. The costly overlap test comes last.
                if (
                    ReferenceEquals(other.Owner, watcher.Owner)
                    || !watcher.IsTrigger && !other.IsTrigger
                    || !watcher.Running
                    || !other.Running
                    || !Overlap(watcher, other)
                )
                    continue;
                var fresh = !Touching.ContainsKey((watcher, other));
                Touching[(watcher, other)] = _step;
                if (fresh)
                    Tell(watcher, other, static (c, o) => c.OnTriggerEnter(o!), "OnTriggerEnter");
                else
                    Tell(watcher, other, static (c, o) => c.OnTriggerStay(o!), "OnTriggerStay");
            }
        }
        // Pairs without this step's number no longer overlap, or one of them has left the list.
        // They are collected first, so that exit hooks don't run during this loop.
        foreach (var (pair, step) in Touching)
            if (step != _step)
                Gone.Add(pair);
        foreach (var (watcher, other) in Gone)
        {
            Touching.Remove((watcher, other));
            // A collider that was disabled or destroyed gets no exit event; the other one gets null for it.
            if (watcher.Running)
                Tell(watcher, other.Running ? other : null, static (c, o) => c.OnTriggerExit(o), "OnTriggerExit");
        }
        Gone.Clear();
    }
}
