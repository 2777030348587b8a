namespace Vandor.Client;

public static class GPUSkinningUtil
{
    /// <summary>The picture from whose pixels a shader takes the bones of every frame; none, if something is missing.</summary>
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
