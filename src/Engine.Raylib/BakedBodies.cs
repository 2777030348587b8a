using System.Numerics;

namespace Vandor.Engine.Window;

/// <summary>Bodies whose bones the shader takes from a picture.</summary>
static class BakedBodies
{
    /// <summary>Whether it goes from one clip into another.</summary>
    public static bool IsFading(Material material) =>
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
