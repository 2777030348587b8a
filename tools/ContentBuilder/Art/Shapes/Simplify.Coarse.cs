using System.Numerics;
using System.Runtime.InteropServices;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

static partial class Simplify
{
    /// <summary>Adds levels of detail to a mesh: fewer and fewer triangles between its existing vertices. The vertices are sorted so that
    /// those of coarser levels come first.</summary>
    /// <param name="shares">The share of the mesh's triangles that each level keeps.</param>
    public static void Coarsen(Mesh mesh, params ReadOnlySpan<float> shares)
    {
        var (forms, order) = (new List<int[]>(), new List<int>());
        foreach (var share in shares)
            // As long as a body keeps many triangles, its remaining vertices are enough to show the colours of hems.
            forms.Add(Coarser(mesh, (int)(mesh.Triangles.Length / 3 * share), repaints: !mesh.IsSkinned || share < 0.3f));
        foreach (var form in Enumerable.Reverse(forms))
            order.AddRange(form.Distinct().Except(order).ToList());
        order.AddRange(Enumerable.Range(0, mesh.Positions.Length).Except(order).ToList());
        var now = new int[order.Count];
        for (var i = 0; i < now.Length; i++)
            now[order[i]] = i;
        T[] Sorted<T>(T[] values) => values.Length == 0 ? values : [.. order.Select(v => values[v])];
        (mesh.Positions, mesh.Normals, mesh.Colors, mesh.Painted, mesh.TexturePlaces, mesh.BoneWeights) = (
            Sorted(mesh.Positions),
            Sorted(mesh.Normals),
            Sorted(mesh.Colors),
            Sorted(mesh.Painted),
            Sorted(mesh.TexturePlaces),
            Sorted(mesh.BoneWeights)
        );
        mesh.BoneIndices = MemoryMarshal.AsBytes<uint>(Sorted(MemoryMarshal.Cast<byte, uint>(mesh.BoneIndices).ToArray())).ToArray();
        mesh.Triangles = [.. mesh.Triangles.Select(v => now[v])];
        mesh.Coarse = [.. forms.Select(form => CoarseForm.Of([.. form.Select(v => now[v])]))];
    }

    // The squared distance up to which two colours count as the same; their parts run from 0 to 1.
    const float Alike = 0.03f;

    /// <summary>The triangles of the same surface with less detail, between existing vertices.</summary>
    /// <param name="repaints">Whether a vertex is added where a triangle now ends at a point of another colour.</param>
    static int[] Coarser(Mesh mesh, int target, bool repaints)
    {
        // Vertices at the same position count as one point, whatever their normals and colours.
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
        // Hems and eyes are thin but visible from afar by their colour, so a change of colour counts as a loss.
        double Loss(int a, int b) => (Strange(a, b) + Strange(b, a)) * Vector3.DistanceSquared(points[a], points[b]) * 20;
        var triangles = corners.Select(v => whole[v]).ToArray();
        var places = Collapse([.. points], triangles, target, false, null, Loss);
        var (coarse, more) = (new List<int>(), new List<(int Point, int Paint)>());
        for (var i = 0; i < triangles.Length; i++)
        {
            if (triangles[i / 3 * 3] < 0)
                continue;
            var (there, corner) = (same[places[triangles[i]]], corners[i]);
            var best = there.MinBy(v =>
                Vector3.DistanceSquared(Paint(v), Paint(corner)) * 4 + Vector3.DistanceSquared(mesh.Normals[v], mesh.Normals[corner])
            );
            if (repaints && Vector3.DistanceSquared(Paint(best), Paint(corner)) > Alike)
            {
                var known = more.FindIndex(other =>
                    other.Point == best && Vector3.DistanceSquared(Paint(other.Paint), Paint(corner)) < Alike / 4
                );
                if (known < 0)
                {
                    known = more.Count;
                    more.Add((best, corner));
                }
                best = mesh.Positions.Length + known;
            }
            coarse.Add(best);
        }
        T[] With<T>(T[] values, Func<(int Point, int Paint), int> from) =>
            values.Length == 0 ? values : [.. values, .. more.Select(vertex => values[from(vertex)])];
        (mesh.Colors, mesh.Painted) = (With(mesh.Colors, static of => of.Paint), With(mesh.Painted, static of => of.Paint));
        mesh.TexturePlaces = With(mesh.TexturePlaces, static of => of.Paint);
        (mesh.Normals, mesh.BoneWeights) = (With(mesh.Normals, static of => of.Point), With(mesh.BoneWeights, static of => of.Point));
        mesh.BoneIndices = MemoryMarshal
            .AsBytes<uint>(With(MemoryMarshal.Cast<byte, uint>(mesh.BoneIndices).ToArray(), static of => of.Point))
            .ToArray();
        mesh.Positions = With(mesh.Positions, static of => of.Point);
        return [.. coarse];
    }
}
