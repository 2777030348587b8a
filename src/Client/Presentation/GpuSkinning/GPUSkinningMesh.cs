using System.Globalization;

namespace Vandor.Client;

/// <summary>Mesh of a model with precomputed animations, and its simpler meshes for larger distances.</summary>
public sealed class GPUSkinningMesh : EngineObject
{
    public Mesh mesh;

    /// <summary>Distances from which the simpler meshes are shown: the first one from the first distance on, and so on.</summary>
    public float[] lodDistances = [];
    public Mesh[] lodMeshes = [];
    public float sphereRadius = 1;

    static GPUSkinningMesh() =>
        Resources.AddKind("figure", static (bytes, source) => Read(System.Text.Encoding.UTF8.GetString(bytes), source));

    /// <summary>Reads lines such as "mesh bundle|name", "radius 1.2", and "lod 9 bundle|name" for each simpler mesh.</summary>
    public static GPUSkinningMesh Read(string text, string source)
    {
        var made = new GPUSkinningMesh { Name = source[(source.IndexOf('|') + 1)..] };
        foreach (var line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            switch (line.Split(' '))
            {
                case ["mesh", var name]:
                    made.mesh = MeshOf(name);
                    break;
                case ["radius", var radius]:
                    made.sphereRadius = float.Parse(radius, CultureInfo.InvariantCulture);
                    break;
                case ["lod", var distance, var name]:
                    made.lodDistances = [.. made.lodDistances, float.Parse(distance, CultureInfo.InvariantCulture)];
                    made.lodMeshes = [.. made.lodMeshes, MeshOf(name)];
                    break;
                default:
                    throw new InvalidDataException($"unknown line '{line}'");
            }
        return made.mesh is null ? throw new InvalidDataException("the line \"mesh BUNDLE|NAME\" is missing") : made;

        static Mesh MeshOf(string name) =>
            Resources.LoadReference(name, typeof(Mesh)) is Mesh { BoneWeights.Length: > 0 } found
                ? found
                : throw new InvalidDataException($"the mesh '{name}' doesn't exist or has no bones");
    }
}
