/*
 * Bakes the meshes below an object into world-space meshes once, when the component is created.
 * GetUsedMatrials collects the renderers and their distinct first materials; MergeMesh then
 * gathers parts material by material and switches off their objects. Its local function Close
 * turns the gathered parts into one new child through Merge, both when the vertex limit would be
 * passed and when a material is finished.
 */
namespace Vandor.Client;

/// <summary>Component that combines the meshes below it into one for each material, which is faster to draw. For objects that don't move
/// and are visible as a whole.</summary>
public sealed class CombineChildren : Component
{
    /// <summary>Indices of vertices have 16 bits, so further vertices go into another mesh.</summary>
    const int MostVertices = ushort.MaxValue;

    public bool isCastShadows;
    MeshRenderer[] meshFilters = [];
    Material[] matrials = [];

    protected override void OnCreated()
    {
        GetUsedMatrials();
        MergeMesh();
    }

    void GetUsedMatrials()
    {
        meshFilters = Array.FindAll(GetAllInChildren<MeshRenderer>(inactive: true), static filter => filter.Mesh != null);
        matrials = [.. meshFilters.Select(static filter => filter.SharedMaterials[0]).Distinct()];
    }

    void MergeMesh()
    {
        var (group, vertices, parts) = (0, 0, new List<MeshRenderer>());
        foreach (var material in matrials)
        {
            foreach (var filter in meshFilters)
            {
                if (filter.SharedMaterials[0] != material)
                    continue;
                // With 40000 vertices gathered, a part of 30000 would make 70000, more than 65535,
                // so it starts the next mesh.
                if (vertices + filter.Mesh.Positions.Length > MostVertices)
                    Close(material);
                vertices += filter.Mesh.Positions.Length;
                parts.Add(filter);
                filter.Owner.SetActive(false);
            }
            Close(material);
        }

        void Close(Material material)
        {
            // Merge needs at least one part, because Max throws on an empty list.
            if (parts.Count == 0)
                return;
            var merged = new SceneObject($"CombineMesh{++group:00}") { Layer = Owner.Layer }.Add<MeshRenderer>();
            // The vertices already hold world positions, so taking on the parent's placement would
            // move them a second time.
            merged.Transform.SetParent(Transform, keepWorld: true);
            (merged.Mesh, merged.SharedMaterials, merged.CastsShadow) = (Merge(parts), [material], isCastShadows);
            parts.Clear();
            vertices = 0;
        }
    }

    static Mesh Merge(List<MeshRenderer> parts)
    {
        var (positions, normals, places, colors) = (new List<Vector3>(), new List<Vector3>(), new List<Vector2>(), new List<uint>());
        var forms = new List<int>[1 + parts.Max(static part => part.Mesh.Coarse.Length)];
        for (var form = 0; form < forms.Length; form++)
            forms[form] = [];
        foreach (var part in parts)
        {
            // Each part needs as many normals, texture places and colors as positions, or those of
            // later parts would shift.
            var (mesh, world, first) = (part.Mesh, part.Transform.World, positions.Count);
            positions.AddRange(mesh.Positions.Select(place => Vector3.Transform(place, world)));
            // A scaled transform changes the length of normals.
            normals.AddRange(mesh.Normals.Select(way => Maths.Unit(Vector3.TransformNormal(way, world))));
            places.AddRange(mesh.TexturePlaces);
            colors.AddRange(mesh.Colors);
            // A part with fewer coarse forms repeats its last one. Corners move up by the vertices
            // before the part: after 100 vertices, corner 5 becomes 105.
            for (var form = 0; form < forms.Length; form++)
                forms[form].AddRange(mesh.TrianglesOf(Math.Min(form, mesh.Coarse.Length)).Select(corner => corner + first));
        }
        var merged = new Mesh
        {
            Positions = [.. positions],
            Normals = [.. normals],
            TexturePlaces = [.. places],
            Colors = [.. colors],
            Triangles = [.. forms[0]],
            Coarse = [.. forms.Skip(1).Select(static form => CoarseForm.Of([.. form]))],
        };
        merged.FitBounds();
        return merged;
    }
}
