using Vandor.Engine;

namespace Vandor.ContentBuilder;

static class Pictures
{
    /// <summary>Saves a texture that was computed pixel by pixel.</summary>
    public static void Save(BundleWriter bundle, string name, int width, int height, byte[] rgba) =>
        bundle.Add("texture", name, writer => AssetFiles.WriteTexture(writer, width, height, rgba));
}
