using System.Numerics;

namespace Vandor.Engine;

/// <summary>A picture in memory; the window uploads it when it is first drawn. Rgba, top row first.</summary>
public sealed class Texture(int width, int height, byte[] pixels) : EngineObject
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public byte[] Pixels { get; private set; } = pixels;

    /// <summary>Nobody but the window needs its pixels, which lets them go once it has a copy.</summary>
    public bool OnlyShown { get; init; }

    public void LetGo()
    {
        if (OnlyShown)
            Pixels = [];
    }

    /// <summary>Counts up when the pixels were changed.</summary>
    public int Version { get; private set; } = 1;

    /// <summary>Parts changed since the window last looked: x, y, width, height.</summary>
    public List<(int X, int Y, int Width, int Height)> Changes { get; } = [];

    public void Touch(int x, int y, int width, int height)
    {
        Version++;
        Changes.Add((x, y, width, height));
    }

    public bool Smooth { get; set; } = true;
    public bool Repeat { get; set; }

    /// <summary>Its pixels are numbers for a shader: four of 16 bits each instead of four bytes.</summary>
    public bool IsData { get; init; }

    /// <summary>The window's own handle.</summary>
    public object? Native { get; set; }
}

/// <summary>Bytes that a component of the game reads by itself.</summary>
public sealed class RawData(byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;
}

/// <summary>A camera's picture, to be shown as a texture.</summary>
public sealed class RenderTexture(int width, int height) : EngineObject
{
    public int Width { get; } = width;
    public int Height { get; } = height;
    public object? Native { get; set; }
}

/// <summary>Fewer triangles of a mesh, between the first so many of its vertices.</summary>
public sealed record CoarseForm(int[] Triangles, int Vertices)
{
    public static CoarseForm Of(int[] triangles) => new(triangles, triangles.Length == 0 ? 0 : triangles.Max() + 1);
}

/// <summary>Triangles with one normal, colour and texture place for each vertex, and up to four bones.</summary>
public sealed class Mesh : EngineObject
{
    public Vector3[] Positions = [];
    public Vector3[] Normals = [];
    public Vector2[] TexturePlaces = [];

    /// <summary>Rgba bytes; empty for white.</summary>
    public uint[] Colors = [];
    public int[] Triangles = [];

    /// <summary>What is shown instead to who is farther away, each form coarser than the one before it.</summary>
    public CoarseForm[] Coarse = [];

    /// <summary>Four bone numbers and weights a vertex; empty for a plain mesh.</summary>
    public byte[] BoneIndices = [];
    public Vector4[] BoneWeights = [];
    public string[] BoneNames = [];

    /// <summary>From the mesh's space into each bone's.</summary>
    public Matrix4x4[] BindPoses = [];
    public Bounds Bounds;
    public int Version { get; set; } = 1;
    public object? Native { get; set; }

    public bool IsSkinned => BoneNames.Length > 0;

    /// <summary>Triangles of the finest form, which is 0, or of a coarser one.</summary>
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

/// <summary>A shader's name and its values. Renderers change an own copy, made at first use.</summary>
public sealed class Material : EngineObject
{
    public string Shader = "Standard";
    public Texture? MainTexture;

    /// <summary>Which part of the texture is laid over the mesh.</summary>
    public Vector2 TextureScale = Vector2.One,
        TextureOffset;
    public Color Color = Color.White;
    public readonly Dictionary<string, float> Floats = [];
    public readonly Dictionary<string, Vector4> Vectors = [];
    public readonly Dictionary<string, Texture?> Textures = [];
    public readonly HashSet<string> Keywords = [];

    /// <summary>-1 for the shader's own.</summary>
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

/// <summary>A sound of known length.</summary>
public sealed class AudioClip(byte[][] takes, float length) : EngineObject
{
    /// <summary>Whole sound files. The same thing never sounds quite the same twice, so there may be several.</summary>
    public byte[][] Takes { get; } = takes;
    public float Length { get; } = length;
    public object? Native { get; set; }
}
