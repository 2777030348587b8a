namespace Vandor.Client;

public static class GPUSkinningUtil
{
    /// <summary>Creates the texture from which the shader reads the bones of each frame. Returns null if data is missing.</summary>
    public static Texture CreateTexture2D(RawData textureRawData, GPUSkinningAnimation anim) =>
        textureRawData is null || anim is null
            ? null
            : new Texture(anim.textureWidth, anim.textureHeight, textureRawData.Bytes)
            {
                Name = "GPUSkinningTextureMatrix",
                Smooth = false,
                IsData = true,
                OnlyShown = true,
            };
}
