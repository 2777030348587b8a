using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;

namespace Vandor.Engine.Window;

/// <summary>A shader compiled from the sources in this assembly. Its uniforms are set by name.</summary>
sealed unsafe class GpuShader
{
    sealed class Uniform(int place)
    {
        public readonly int Place = place;
        public bool IsSet;
        public Vector4 Value;
        public Matrix4x4 Matrix;
    }

    readonly Dictionary<string, Uniform> _uniforms = [];
    public uint Id { get; }

    /// <param name="variants">Names to define in the sources. Without a graphics card, the driver computes both sides of every condition,
    /// so features that an object doesn't need are better left out.</param>
    public GpuShader(string vertex, string fragment, params string[] variants)
    {
        // Insert the definitions after the first line, which must be the version.
        string Varied(string source) =>
            source.Insert(source.IndexOf('\n') + 1, string.Concat(variants.Select(name => $"#define {name}\n")));
        var (vs, fs) = (Marshal.StringToCoTaskMemUTF8(Varied(Read(vertex))), Marshal.StringToCoTaskMemUTF8(Varied(Read(fragment))));
        Id = Rlgl.LoadShaderCode((sbyte*)vs, (sbyte*)fs);
        Marshal.FreeCoTaskMem(vs);
        Marshal.FreeCoTaskMem(fs);
        if (Id == 0 || Id == Rlgl.GetShaderIdDefault())
            Log.Error($"The shader {fragment} was refused by the graphics driver.");
    }

    /// <summary>Reads a source together with the one that it includes: the file named in its first line, or else common.glsl.</summary>
    static string Read(string name)
    {
        const string Include = "#include ";
        using var reader = new StreamReader(typeof(GpuShader).Assembly.GetManifestResourceStream(name)!);
        var text = reader.ReadToEnd();
        if (text.StartsWith("#version", StringComparison.Ordinal))
            return text;
        if (!text.StartsWith(Include, StringComparison.Ordinal))
            return Read("common.glsl") + text;
        var end = text.IndexOf('\n');
        return Read(text[Include.Length..end]) + text[end..];
    }

    Uniform Find(string name)
    {
        if (_uniforms.TryGetValue(name, out var known))
            return known;
        var text = Marshal.StringToCoTaskMemUTF8(name);
        var place = Rlgl.GetLocationUniform(Id, (sbyte*)text);
        Marshal.FreeCoTaskMem(text);
        return _uniforms[name] = new(place);
    }

    public void Use() => Rlgl.EnableShader(Id);

    // A shader keeps its uniforms, so unchanged values needn't be sent again.
    void Set(string name, Vector4 value, ShaderUniformDataType type)
    {
        var uniform = Find(name);
        if (uniform.Place < 0 || uniform.IsSet && uniform.Value == value)
            return;
        (uniform.IsSet, uniform.Value) = (true, value);
        Rlgl.SetUniform(uniform.Place, &value, (int)type, 1);
    }

    public void Set(string name, float value) => Set(name, new Vector4(value, 0, 0, 0), ShaderUniformDataType.Float);

    public void Set(string name, Vector2 value) => Set(name, new Vector4(value, 0, 0), ShaderUniformDataType.Vec2);

    public void Set(string name, Vector3 value) => Set(name, new Vector4(value, 0), ShaderUniformDataType.Vec3);

    public void Set(string name, Vector4 value) => Set(name, value, ShaderUniformDataType.Vec4);

    public void Set(string name, int value) =>
        Set(name, new Vector4(BitConverter.Int32BitsToSingle(value), 0, 0, 0), ShaderUniformDataType.Int);

    public void Set(string name, Color c) => Set(name, new Vector4(c.R, c.G, c.B, c.A));

    public void Set(string name, Matrix4x4 value)
    {
        var uniform = Find(name);
        if (uniform.Place < 0 || uniform.IsSet && uniform.Matrix == value)
            return;
        (uniform.IsSet, uniform.Matrix) = (true, value);
        // The drawing library stores matrices by columns, .NET by rows.
        Rlgl.SetUniformMatrix(uniform.Place, Matrix4x4.Transpose(value));
    }

    /// <summary>Sets an array uniform.</summary>
    public void Set(string name, Vector4[] values)
    {
        if (Find(name).Place is >= 0 and var place)
            fixed (Vector4* data = values)
                Rlgl.SetUniform(place, data, (int)ShaderUniformDataType.Vec4, values.Length);
    }

    public void Set(string name, int slot, uint texture)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        Set(name, slot);
    }
}
