using System.Numerics;

namespace Vandor.Engine;

/// <summary>An image in memory as RGBA, top row first. The window uploads it when it is first drawn.</summary>
public sealed class Texture(int width, int height, byte[] pixels) : EngineObject
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public byte[] Pixels { get; private set; } = pixels;

    /// <summary>Whether the pixels are needed only for drawing. The window then frees them once it has uploaded them.</summary>
    public bool OnlyShown { get; init; }

    public void LetGo()
    {
        if (OnlyShown)
            Pixels = [];
    }

    /// <summary>Incremented when the pixels change.</summary>
    public int Version { get; private set; } = 1;

    /// <summary>Areas changed since the last upload: x, y, width, height.</summary>
    public List<(int X, int Y, int Width, int Height)> Changes { get; } = [];

    public void Touch(int x, int y, int width, int height)
    {
        Version++;
        Changes.Add((x, y, width, height));
    }

    public bool Smooth { get; set; } = true;
    public bool Repeat { get; set; }

    /// <summary>Whether the pixels are data for a shader: four 16-bit numbers each instead of four bytes.</summary>
    public bool IsData { get; init; }

    /// <summary>Handle that belongs to the window's renderer.</summary>
    public object? Native { get; set; }
}

/// <summary>An asset whose bytes a component of the game parses itself.</summary>
public sealed class RawData(byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;
}

/// <summary>Texture that a camera renders into.</summary>
public sealed class RenderTexture(int width, int height) : EngineObject
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public object? Native { get; set; }
}

/// <summary>Simplified form of a mesh: fewer triangles, which use only the first vertices of the mesh (Vertices is their number).</summary>
public sealed record CoarseForm(int[] Triangles, int Vertices)
{
    public static CoarseForm Of(int[] triangles) => new(triangles, triangles.Length == 0 ? 0 : triangles.Max() + 1);
}

/// <summary>Triangles whose vertices have a normal, a colour, texture coordinates and up to four bones.</summary>
public sealed class Mesh : EngineObject
{
    public Vector3[] Positions = [];
    public Vector3[] Normals = [];
    public Vector2[] TexturePlaces = [];

    /// <summary>Vertex colours as RGBA bytes; empty for white.</summary>
    public uint[] Colors = [];

    /// <summary>The vertex colours before the content builder baked light into them. They aren't saved with the mesh.</summary>
    public uint[] Painted = [];
    public int[] Triangles = [];

    /// <summary>Simplified forms for larger distances, each coarser than the one before.</summary>
    public CoarseForm[] Coarse = [];

    /// <summary>Four bone numbers and weights for each vertex; empty for a mesh without bones.</summary>
    public byte[] BoneIndices = [];
    public Vector4[] BoneWeights = [];
    public string[] BoneNames = [];

    /// <summary>Transformations from the mesh's space into the space of each bone.</summary>
    public Matrix4x4[] BindPoses = [];
    public Bounds Bounds;
    public int Version { get; set; } = 1;
    public object? Native { get; set; }

    public bool IsSkinned => BoneNames.Length > 0;

    /// <summary>Triangles of a form: 0 is the full mesh, higher numbers are coarser.</summary>
    public int[] TrianglesOf(int form) => form == 0 ? Triangles : Coarse[form - 1].Triangles;

    public int VerticesOf(int form) => form == 0 ? Positions.Length : Coarse[form - 1].Vertices;

    public void FitBounds()
    {
        if (Positions.Length == 0)
        {
            Bounds = default;
            return;
        }
        var (min, max) = (Positions[0], Positions[0]);
        foreach (var point in Positions)
            (min, max) = (Vector3.Min(min, point), Vector3.Max(max, point));
        Bounds = Bounds.FromMinMax(min, max);
    }
}

/// <summary>A shader's name and the values of its parameters. A renderer gets its own copy the first time that it changes a shared
/// one.</summary>
public sealed class Material : EngineObject
{
    public string Shader = "Standard";
    public Texture? MainTexture;

    /// <summary>Scale and offset of the texture on the mesh.</summary>
    public Vector2 TextureScale = Vector2.One,
        TextureOffset;
    public Color Color = Color.White;
    public readonly Dictionary<string, float> Floats = [];
    public readonly Dictionary<string, Vector4> Vectors = [];
    public readonly Dictionary<string, Texture?> Textures = [];
    public readonly HashSet<string> Keywords = [];

    /// <summary>Position in the drawing order, or -1 for the shader's default.</summary>
    public int DrawOrder = -1;

    public float GetFloat(string name) => Floats.GetValueOrDefault(name);

    public void SetFloat(string name, float value) => Floats[name] = value;

    public Color GetColor(string name) => Vectors.TryGetValue(name, out var v) ? new Color(v.X, v.Y, v.Z, v.W) : Color.White;

    public void SetColor(string name, Color c) => Vectors[name] = new Vector4(c.R, c.G, c.B, c.A);

    public void SetVector(string name, Vector4 v) => Vectors[name] = v;

    public bool Has(string name) => Floats.ContainsKey(name) || Vectors.ContainsKey(name) || Textures.ContainsKey(name);

    public Material Copy()
    {
        var copy = new Material
        {
            Name = Name,
            Shader = Shader,
            MainTexture = MainTexture,
            TextureScale = TextureScale,
            TextureOffset = TextureOffset,
            Color = Color,
            DrawOrder = DrawOrder,
        };
        foreach (var (key, value) in Floats)
            copy.Floats[key] = value;
        foreach (var (key, value) in Vectors)
            copy.Vectors[key] = value;
        foreach (var (key, value) in Textures)
            copy.Textures[key] = value;
        copy.Keywords.UnionWith(Keywords);
        return copy;
    }
}

/// <summary>A sound with its length in seconds.</summary>
public sealed class AudioClip(byte[][] takes, float length) : EngineObject
{
    /// <summary>Complete sound files. There may be several variants, so that a repeated sound isn't always the same.</summary>
    public byte[][] Takes { get; } = takes;
    public float Length { get; } = length;
    public object? Native { get; set; }
}
