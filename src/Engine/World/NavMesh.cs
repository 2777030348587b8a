/*
 * Holds walkable ground as indexed triangles, saves and loads it, and derives new meshes from
 * other geometry. Build picks the triangles that are flat enough, and both it and the public Carve
 * pass polygons to the private Carve, which cuts out the floor of one blocker after another. Make
 * then turns the remaining pieces back into triangles with shared vertices. Connected leaves the
 * geometry alone and only filters triangles by what a NavGraph can reach.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Vandor.Engine;

/// <summary>The walkable ground of a level: triangles, each with an area number from 0 to 31.</summary>
public sealed class NavMesh : EngineObject
{
    /// <summary>
    /// Bounds the counts that Read accepts: at three per triangle, up to 6,000,000 vertices and as
    /// many indices.
    /// </summary>
    const int MostTriangles = 2_000_000;

    public Vector3[] Vertices = [];
    /// <summary>
    /// Triangle t uses entries 3t to 3t + 2 as indices into Vertices, and its area is Areas[t], so
    /// these arrays must change together.
    /// </summary>
    public int[] Triangles = [];
    public byte[] Areas = [];

    public void Write(BinaryWriter writer)
    {
        writer.Write(Vertices.Length);
        writer.Write(MemoryMarshal.AsBytes(Vertices.AsSpan()));
        writer.Write(Triangles.Length);
        writer.Write(MemoryMarshal.AsBytes(Triangles.AsSpan()));
        // Areas go last without a count, because Read derives their number from the indices. There
        // must be exactly one per triangle.
        writer.Write(Areas);
    }

    public static NavMesh Read(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes, writable: false));
        var mesh = new NavMesh { Vertices = new Vector3[Count(reader, 12)] };
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(mesh.Vertices.AsSpan()));
        mesh.Triangles = new int[Count(reader, 4)];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(mesh.Triangles.AsSpan()));
        mesh.Areas = reader.ReadBytes(mesh.Triangles.Length / 3);
        // As unsigned numbers, negative indices become huge (-1 turns into 4,294,967,295), so one
        // comparison rejects both ends.
        foreach (var index in mesh.Triangles)
            if ((uint)index >= (uint)mesh.Vertices.Length)
                throw new InvalidDataException("a triangle uses a vertex that doesn't exist");
        return mesh;
    }

    static int Count(BinaryReader reader, int size)
    {
        var count = reader.ReadInt32();
        // Tested before the caller allocates its array, so a wrong count can't demand more memory
        // than the data could fill: 1,000 vertices need 12,000 remaining bytes.
        if (count is < 0 or > MostTriangles * 3 || (long)count * size > reader.BaseStream.Length - reader.BaseStream.Position)
            throw new InvalidDataException("the mesh is incomplete");
        return count;
    }
}

/// <summary>An upright box that removes the floor inside it from a navigation mesh.</summary>
/// <param name="Yaw">Rotation around the vertical axis in degrees.</param>
public readonly record struct NavBlocker(Vector3 Center, Vector3 Size, float Yaw);

/// <summary>Builds navigation meshes from triangles that aren't too steep, without the floor below obstacles.</summary>
public static class NavMeshBuilder
{
    public static NavMesh Build(
        IReadOnlyList<Vector3> vertices,
        IReadOnlyList<int> triangles,
        IReadOnlyList<NavBlocker> blockers,
        float steepest = 50,
        float agentRadius = 0.35f
    )
    {
        // The Y of a unit normal is the cosine of the slope, so 50 degrees gives about 0.643 and
        // flatter triangles have more.
        var flat = MathF.Cos(steepest * Maths.DegToRad);
        var polygons = new List<Vector3[]>();
        for (var i = 0; i < triangles.Count; i += 3)
        {
            var (a, b, c) = (vertices[triangles[i]], vertices[triangles[i + 1]], vertices[triangles[i + 2]]);
            var normal = Maths.Unit(Vector3.Cross(b - a, c - a));
            // Triangles facing down pass too, but with two corners swapped, so the normals of the
            // kept ones point up.
            if (MathF.Abs(normal.Y) >= flat)
                polygons.Add(normal.Y > 0 ? [a, b, c] : [a, c, b]);
        }
        return Make(Carve(polygons, blockers, agentRadius));
    }

    /// <summary>The part of the mesh that can be reached on foot from a position, without ledges and islands.</summary>
    public static NavMesh Connected(NavMesh mesh, Vector3 from)
    {
        var graph = new NavGraph(mesh);
        var start = graph.Nearest(from, 50, Navigation.AllAreas, out _);
        if (start < 0)
            return mesh;
        var reached = graph.Reached(start);
        var kept = Enumerable.Range(0, reached.Length).Where(triangle => reached[triangle]).ToArray();
        // The vertex array is shared with the source mesh, not copied. Unused vertices stay in it,
        // which keeps the old indices valid.
        return new NavMesh
        {
            Vertices = mesh.Vertices,
            Triangles = [.. kept.SelectMany(triangle => mesh.Triangles[(triangle * 3)..(triangle * 3 + 3)])],
            Areas = [.. kept.Select(triangle => mesh.Areas[triangle])],
        };
    }

    /// <summary>A copy of the mesh without the floor of further blockers.</summary>
    public static NavMesh Carve(NavMesh mesh, IReadOnlyList<NavBlocker> blockers, float agentRadius)
    {
        var polygons = new List<Vector3[]>();
        for (var i = 0; i < mesh.Triangles.Length; i += 3)
            polygons.Add([mesh.Vertices[mesh.Triangles[i]], mesh.Vertices[mesh.Triangles[i + 1]], mesh.Vertices[mesh.Triangles[i + 2]]]);
        return Make(Carve(polygons, blockers, agentRadius));
    }

    /// <summary>
    /// Each blocker works on the pieces left by the one before. Polygons must be convex, as
    /// triangles and their clipped pieces are.
    /// </summary>
    static List<Vector3[]> Carve(List<Vector3[]> polygons, IReadOnlyList<NavBlocker> blockers, float agentRadius)
    {
        foreach (var blocker in blockers)
        {
            var kept = new List<Vector3[]>(polygons.Count + 8);
            var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, blocker.Yaw * Maths.DegToRad);
            var (right, forward) = (Vector3.Transform(Vector3.UnitX, turn), Vector3.Transform(Vector3.UnitZ, turn));
            // The box grows by the agent's radius, so an agent whose centre stays on the mesh
            // keeps its body out of it. A width of 2 and a radius of 0.35 give 1.35.
            var (halfX, halfZ) = (blocker.Size.X / 2 + agentRadius, blocker.Size.Z / 2 + agentRadius);
            // Half the diagonal covers the widened box at any yaw: halves of 3 and 4 give 5.
            var reach = MathF.Sqrt(halfX * halfX + halfZ * halfZ);
            foreach (var polygon in polygons)
            {
                if (!Near(polygon, blocker, reach))
                {
                    kept.Add(polygon);
                    continue;
                }
                // Cut off what lies outside each side in turn; the remaining polygon is the blocked floor.
                var rest = polygon;
                foreach (
                    var (normal, distance) in (ReadOnlySpan<(Vector3, float)>)
                        [(right, halfX), (-right, halfX), (forward, halfZ), (-forward, halfZ)]
                )
                {
                    // With the centre at x = 10 and halfX = 1.35, an unturned box has the limits
                    // 11.35 for right and -8.65 for -right, so outside means x above 11.35 or
                    // below 8.65.
                    var limit = Vector3.Dot(normal, blocker.Center) + distance;
                    var outside = Clip(rest, normal, limit, keepOutside: true);
                    if (Area(outside) > 1e-4f)
                        kept.Add(outside);
                    // Only the inner part goes on to the next side, so the kept pieces never
                    // overlap.
                    rest = Clip(rest, normal, limit, keepOutside: false);
                    if (rest.Length < 3)
                        break;
                }
            }
            polygons = kept;
        }
        return polygons;
    }

    static bool Near(Vector3[] polygon, NavBlocker blocker, float reach)
    {
        var (low, high) = (polygon[0], polygon[0]);
        foreach (var point in polygon)
            (low, high) = (Vector3.Min(low, point), Vector3.Max(high, point));
        // Floor up to 1.5 below the box is also blocked, for lack of headroom. With its underside
        // at 1, a box blocks floor at height 0; with its underside at 2, it doesn't.
        return low.X < blocker.Center.X + reach
            && high.X > blocker.Center.X - reach
            && low.Z < blocker.Center.Z + reach
            && high.Z > blocker.Center.Z - reach
            && low.Y < blocker.Center.Y + blocker.Size.Y / 2
            && high.Y > blocker.Center.Y - blocker.Size.Y / 2 - 1.5f;
    }

    static Vector3[] Clip(Vector3[] polygon, Vector3 normal, float limit, bool keepOutside)
    {
        var kept = new List<Vector3>(polygon.Length + 1);
        for (var i = 0; i < polygon.Length; i++)
        {
            var (a, b) = (polygon[i], polygon[(i + 1) % polygon.Length]);
            // Signed distances from the side's plane, positive outside. Negating them lets the
            // same code keep the inside.
            var (da, db) = (Vector3.Dot(normal, a) - limit, Vector3.Dot(normal, b) - limit);
            if (!keepOutside)
                (da, db) = (-da, -db);
            if (da >= 0)
                kept.Add(a);
            // The edge crosses the plane, so the crossing point is added: distances of 3 and -1
            // put it at 3 / 4 of the way. The signs differ, so the divisor can't be zero. A corner
            // exactly on the plane may be added twice, which Make tolerates.
            if (da < 0 != db < 0)
                kept.Add(a + (b - a) * (da / (da - db)));
        }
        return [.. kept];
    }

    /// <summary>
    /// Sums a fan of triangles around the first point. Fewer than three points give 0, so Carve
    /// drops empty pieces.
    /// </summary>
    static float Area(Vector3[] polygon)
    {
        var area = 0f;
        for (var i = 2; i < polygon.Length; i++)
            area += Vector3.Cross(polygon[i - 1] - polygon[0], polygon[i] - polygon[0]).Length();
        return area / 2;
    }

    static NavMesh Make(List<Vector3[]> polygons)
    {
        var numbers = new Dictionary<(int, int, int), int>();
        var vertices = new List<Vector3>();
        var triangles = new List<int>();
        int Number(Vector3 point)
        {
            // Points are matched on a grid of 0.002, so corners that differ by rounding get one
            // number and neighbouring triangles share it: 1.0004 and 1 both become 500. The first
            // point found sets the position.
            var key = ((int)MathF.Round(point.X * 500), (int)MathF.Round(point.Y * 500), (int)MathF.Round(point.Z * 500));
            if (numbers.TryGetValue(key, out var number))
                return number;
            vertices.Add(point);
            return numbers[key] = vertices.Count - 1;
        }
        foreach (var polygon in polygons)
            for (var i = 2; i < polygon.Length; i++)
            {
                var (a, b, c) = (Number(polygon[0]), Number(polygon[i - 1]), Number(polygon[i]));
                // Corners that were merged leave a triangle without area, which is dropped.
                if (a != b && b != c && a != c)
                    triangles.AddRange([a, b, c]);
            }
        return new NavMesh
        {
            Vertices = [.. vertices],
            Triangles = [.. triangles],
            Areas = new byte[triangles.Count / 3],
        };
    }
}
