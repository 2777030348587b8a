using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Draws bodies whose bones the shader takes from a picture. Its variants are made when the first of them comes into view.</summary>
sealed class BakedBodies
{
    const int Blends = 1,
        ByFire = 2;
    readonly GpuShader?[] _shaders = new GpuShader?[4];

    public GpuShader ShaderOf(Material material, bool byFire)
    {
        var which = (IsFading(material) ? Blends : 0) | (byFire ? ByFire : 0);
        return _shaders[which] ??= new(
            "world.vs",
            "world.fs",
            [
                .. (string[])["BAKED", "FIRM", "AWAY"],
                (which & ByFire) > 0 ? "FIRE" : "PLAIN",
                .. (which & Blends) > 0 ? (string[])["BLEND"] : [],
            ]
        );
    }

    /// <summary>From one clip into another.</summary>
    static bool IsFading(Material material) =>
        !material.Keywords.Contains("ROOTOFF_BLENDOFF") && !material.Keywords.Contains("ROOTON_BLENDOFF");

    /// <summary>What the figure and its own renderer say, by the names that the shader has for it.</summary>
    public static void Tell(GpuShader shader, PropertyBlock own, Material material)
    {
        foreach (var (name, texture) in material.Textures)
            if (texture is not null)
                shader.Set(name, 0, GpuTextures.Of(texture));
        foreach (var (name, value) in material.Vectors)
            shader.Set(name, value);
        foreach (var (name, value) in own.Vectors)
            shader.Set(name, value);
        foreach (var (name, value) in own.Matrices)
            shader.Set(name, value);
    }
}
