using System.Numerics;
using System.Runtime.InteropServices;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

static partial class Simplify
{
    /// <summary>Gives a mesh the form in which it is seen from afar: fewer triangles between some of its own points, which come to stand first.</summary>
    public static void Coarsen(Mesh mesh, float share)
    {
        // Points at one place are one, whatever their normals and colours.
        var (numbers, points, same) = (new Dictionary<Vector3, int>(), new List<Vector3>(), new List<List<int>>());
        var whole = new int[mesh.Positions.Length];
        for (var i = 0; i < whole.Length; i++)
        {
            if (!numbers.TryGetValue(mesh.Positions[i], out whole[i]))
            {
                numbers.Add(mesh.Positions[i], whole[i] = points.Count);
                points.Add(mesh.Positions[i]);
                same.Add([]);
            }
            same[whole[i]].Add(i);
        }
        var corners = new List<int>();
        for (var t = 0; t < mesh.Triangles.Length; t += 3)
            if (
                mesh.Triangles.AsSpan(t, 3) is [var a, var b, var c]
                && whole[a] != whole[b]
                && whole[b] != whole[c]
                && whole[c] != whole[a]
            )
                corners.AddRange([a, b, c]);

        Vector3 Paint(int v) => new Vector3(mesh.Colors[v] & 255, mesh.Colors[v] >> 8 & 255, mesh.Colors[v] >> 16 & 255) / 255;
        float Strange(int a, int b) => same[a].Max(v => same[b].Min(other => Vector3.DistanceSquared(Paint(v), Paint(other))));
        // Hems and eyes are thin, and seen from afar by their colour.
        double Loss(int a, int b) => (Strange(a, b) + Strange(b, a)) * Vector3.DistanceSquared(points[a], points[b]) * 20;
        var triangles = corners.Select(v => whole[v]).ToArray();
        var places = Collapse([.. points], triangles, (int)(triangles.Length / 3 * share), false, null, Loss);
        var coarse = new List<int>();
        for (var i = 0; i < triangles.Length; i++)
            if (triangles[i / 3 * 3] >= 0)
                coarse.Add(
                    same[places[triangles[i]]]
                        .MinBy(v =>
                            Vector3.DistanceSquared(Paint(v), Paint(corners[i])) * 4
                            + Vector3.DistanceSquared(mesh.Normals[v], mesh.Normals[corners[i]])
                        )
                );

        var order = coarse.Distinct().ToList();
        mesh.CoarseVertices = order.Count;
        order.AddRange(Enumerable.Range(0, whole.Length).Except(order));
        var now = new int[order.Count];
        for (var i = 0; i < now.Length; i++)
            now[order[i]] = i;
        T[] Sorted<T>(T[] values) => values.Length == 0 ? values : [.. order.Select(v => values[v])];
        (mesh.Positions, mesh.Normals, mesh.Colors, mesh.TexturePlaces, mesh.BoneWeights) = (
            Sorted(mesh.Positions),
            Sorted(mesh.Normals),
            Sorted(mesh.Colors),
            Sorted(mesh.TexturePlaces),
            Sorted(mesh.BoneWeights)
        );
        mesh.BoneIndices = MemoryMarshal.AsBytes<uint>(Sorted(MemoryMarshal.Cast<byte, uint>(mesh.BoneIndices).ToArray())).ToArray();
        mesh.Triangles = [.. mesh.Triangles.Select(v => now[v])];
        mesh.Coarse = [.. coarse.Select(v => now[v])];
    }
}
