/*
 * Creates graphics objects for textures and render textures on first use and keeps them in the
 * owner's Native field, so later calls find them there. A texture's Version is compared with the
 * uploaded one to decide whether its changed areas must be sent. Once a wrapper is collected, its
 * finalizer hands the unloading to Leftovers.
 */
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>A texture in graphics memory. It is freed some time after its <see cref="Engine.Texture"/> is gone.</summary>
sealed class GpuTexture(uint id)
{
    public uint Id { get; } = id;
    public int Version;

    ~GpuTexture()
    {
        // Finalizers run on their own thread, which has no graphics context, so nothing is
        // unloaded here. The local copy keeps the action from capturing this object and reviving
        // it.
        var id = Id;
        Leftovers.Add(() => Rlgl.UnloadTexture(id));
    }
}

/// <summary>The framebuffer of a render texture. It is freed some time after that is gone.</summary>
sealed class GpuFilm(RenderTexture2D target)
{
    public RenderTexture2D Target { get; } = target;

    ~GpuFilm()
    {
        var target = Target;
        Leftovers.Add(() => Raylib.UnloadRenderTexture(target));
    }
}

static unsafe class GpuTextures
{
    const int Clamp = 0x812F,
        RepeatWrap = 0x2901,
        Linear = 0x2601,
        Nearest = 0x2600,
        NearestMip = 0x2701;
    const int WrapS = 0x2802,
        WrapT = 0x2803,
        MagFilter = 0x2800,
        MinFilter = 0x2801;

    public static uint Of(Texture texture)
    {
        if (texture.Native is not GpuTexture gpu)
        {
            uint id;
            fixed (byte* pixels = texture.Pixels)
                id = Rlgl.LoadTexture(
                    pixels,
                    texture.Width,
                    texture.Height,
                    texture.IsData ? PixelFormat.UncompressedR16G16B16A16 : PixelFormat.UncompressedR8G8B8A8,
                    1
                );
            // The whole image has just been uploaded, so it counts as current and the pending
            // changes are dropped.
            gpu = new GpuTexture(id) { Version = texture.Version };
            texture.Native = gpu;
            texture.Changes.Clear();
            texture.LetGo();
            var wrap = texture.Repeat ? RepeatWrap : Clamp;
            Rlgl.TextureParameters(id, WrapS, wrap);
            Rlgl.TextureParameters(id, WrapT, wrap);
            if (texture.Repeat)
            {
                // The filter chosen below for repeated textures reads mipmaps, so they have to
                // exist.
                int levels;
                Rlgl.GenTextureMipmaps(id, texture.Width, texture.Height, PixelFormat.UncompressedR8G8B8A8, &levels);
            }
            Rlgl.TextureParameters(id, MagFilter, texture.Smooth ? Linear : Nearest);
            Rlgl.TextureParameters(
                id,
                MinFilter,
                texture.Repeat ? NearestMip
                    : texture.Smooth ? Linear
                    : Nearest
            );
        }
        if (gpu.Version == texture.Version)
            return gpu.Id;
        gpu.Version = texture.Version;
        foreach (var (x, y, width, height) in texture.Changes)
        {
            // Upload only the changed area.
            var part = new byte[width * height * 4];
            // Rows of the area lie apart in Pixels but must be adjacent for the upload. In a
            // texture 256 wide, an area at (10, 5) starts at byte (5 * 256 + 10) * 4 = 5160, and
            // its next row 1024 bytes later.
            for (var row = 0; row < height; row++)
                texture.Pixels.AsSpan(((y + row) * texture.Width + x) * 4, width * 4).CopyTo(part.AsSpan(row * width * 4));
            fixed (byte* pixels = part)
                Rlgl.UpdateTexture(gpu.Id, x, y, width, height, PixelFormat.UncompressedR8G8B8A8, pixels);
        }
        texture.Changes.Clear();
        return gpu.Id;
    }

    public static RenderTexture2D Of(RenderTexture film)
    {
        // The size is read only here, when the framebuffer is first made.
        if (film.Native is not GpuFilm made)
            film.Native = made = new(Raylib.LoadRenderTexture(film.Width, film.Height));
        return made.Target;
    }
}
