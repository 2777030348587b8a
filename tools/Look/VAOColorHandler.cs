/*
 * Lets a level be shown without its baked light. AddTo reads the original colours from a packed
 * file and puts a handler on each object whose mesh name is listed there. Enabling or disabling
 * the handler then swaps the renderer's mesh, and both versions are kept after their first use.
 */
using System.Runtime.InteropServices;
using Vandor.Base;
using Vandor.Engine;

namespace Vandor.Look;

/// <summary>Component that switches a mesh between its colours with baked light (enabled) and its original colours (disabled).</summary>
sealed class VAOColorHandler : Component
{
    /// <summary>
    /// Set this before the component is first disabled: the mesh made from it then is reused and
    /// doesn't follow later changes.
    /// </summary>
    public uint[] colors = [];
    Mesh? originalMesh,
        coloredMesh;

    protected override void OnEnabled()
    {
        if (Get<MeshRenderer>() is { } shown)
            shown.Mesh = coloredMesh ??= shown.Mesh;
    }

    protected override void OnDisabled()
    {
        if (Get<MeshRenderer>() is { Mesh: { } mesh } shown)
            shown.Mesh = originalMesh ??= Painted(mesh);
    }

    /// <summary>
    /// Takes over all that is drawn except the colours. The mesh's name isn't copied, although
    /// AddTo searches by it.
    /// </summary>
    Mesh Painted(Mesh mesh) =>
        new()
        {
            Positions = mesh.Positions,
            Normals = mesh.Normals,
            TexturePlaces = mesh.TexturePlaces,
            Colors = colors,
            Triangles = mesh.Triangles,
            Coarse = mesh.Coarse,
            Bounds = mesh.Bounds,
        };

    /// <summary>Adds this component to all meshes with baked light in a level.</summary>
    public static IEnumerable<VAOColorHandler> AddTo(SceneObject level, string path)
    {
        var painted = new Dictionary<string, uint[]>();
        // After unpacking, the file is a sequence of mesh name, length and colours. The length
        // counts bytes, so 12 stands for three colours. If a name occurs twice, the later entry
        // wins.
        using (var reader = new BinaryReader(new MemoryStream(PackedFile.Unpack(File.ReadAllBytes(path)))))
            while (reader.BaseStream.Position < reader.BaseStream.Length)
                painted[reader.ReadString()] = MemoryMarshal.Cast<byte, uint>(reader.ReadBytes(reader.ReadInt32())).ToArray();
        foreach (var renderer in level.GetAllInChildren<MeshRenderer>())
            if (renderer.Mesh is { } mesh && painted.TryGetValue(mesh.Name, out var colors))
            {
                var handler = renderer.Owner.Add<VAOColorHandler>();
                handler.colors = colors;
                yield return handler;
            }
    }
}
