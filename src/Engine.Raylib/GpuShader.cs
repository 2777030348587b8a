using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Vandor.Base;

namespace Vandor.Engine.Window;

/// <summary>A shader from the program's own sources, with its uniforms by name.</summary>
sealed unsafe class GpuShader
{
    readonly Dictionary<string, int> _places = [];
    public uint Id { get; }

    /// <param name="variants">Names that the sources ask for. A driver without a graphics card works out both sides of every condition, so what a thing doesn't need is better left out.</param>
    public GpuShader(string vertex, string fragment, params string[] variants)
    {
        var body = Read(fragment);
        if (!body.StartsWith("#version", StringComparison.Ordinal))
            body = Read("common.glsl") + body;
        // The version must stay the first line.
        string Varied(string source) =>
            source.Insert(source.IndexOf('\n') + 1, string.Concat(variants.Select(name => $"#define {name}\n")));
        var (vs, fs) = (Marshal.StringToCoTaskMemUTF8(Varied(Read(vertex))), Marshal.StringToCoTaskMemUTF8(Varied(body)));
        Id = Rlgl.LoadShaderCode((sbyte*)vs, (sbyte*)fs);
        Marshal.FreeCoTaskMem(vs);
        Marshal.FreeCoTaskMem(fs);
        if (Id == 0 || Id == Rlgl.GetShaderIdDefault())
            Log.Error($"The shader {fragment} was refused by the graphics driver.");
    }

    static string Read(string name)
    {
        using var reader = new StreamReader(typeof(GpuShader).Assembly.GetManifestResourceStream(name)!);
        return reader.ReadToEnd();
    }

    int PlaceOf(string name)
    {
        if (_places.TryGetValue(name, out var place))
            return place;
        var text = Marshal.StringToCoTaskMemUTF8(name);
        place = Rlgl.GetLocationUniform(Id, (sbyte*)text);
        Marshal.FreeCoTaskMem(text);
        return _places[name] = place;
    }

    public void Use() => Rlgl.EnableShader(Id);

    void Set(string name, void* value, ShaderUniformDataType type)
    {
        var place = PlaceOf(name);
        if (place >= 0)
            Rlgl.SetUniform(place, value, (int)type, 1);
    }

    public void Set(string name, float value) => Set(name, &value, ShaderUniformDataType.Float);

    public void Set(string name, Vector2 value) => Set(name, &value, ShaderUniformDataType.Vec2);

    public void Set(string name, Vector3 value) => Set(name, &value, ShaderUniformDataType.Vec3);

    public void Set(string name, Vector4 value) => Set(name, &value, ShaderUniformDataType.Vec4);

    public void Set(string name, int value) => Set(name, &value, ShaderUniformDataType.Int);

    public void Set(string name, Color c) => Set(name, new Vector4(c.R, c.G, c.B, c.A));

    public void Set(string name, Matrix4x4 value)
    {
        var place = PlaceOf(name);
        // The drawing library counts columns where we count rows.
        if (place >= 0)
            Rlgl.SetUniformMatrix(place, Matrix4x4.Transpose(value));
    }

    public void Set(string name, int slot, uint texture)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        Set(name, slot);
    }
}
