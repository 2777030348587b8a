namespace Vandor.Engine.Window;

/// <summary>Helpers for entities whose bones are read from a texture by the shader.</summary>
static class BakedBodies
{
    /// <summary>Whether the entity is blending from one animation into another.</summary>
    public static bool IsFading(Material material) =>
        !material.Keywords.Contains("ROOTOFF_BLENDOFF") && !material.Keywords.Contains("ROOTON_BLENDOFF");

    /// <summary>Passes the values of the material and of this renderer to the shader. They have the same names there.</summary>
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
