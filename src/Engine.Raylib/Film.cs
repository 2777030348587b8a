/*
 * Keeps one framebuffer with a colour texture and, on request, a depth buffer, and replaces them
 * when a different size or colour precision is asked for. Of has to run before Begin, which binds
 * what Of last made. A Frame of 0 means that nothing is allocated.
 */
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Framebuffer whose texture is read with smoothing.</summary>
sealed unsafe class Film
{
    const int Linear = 0x2601,
        Clamp = 0x812F;

    public uint Frame { get; private set; }
    public uint Texture { get; private set; }
    public int Width { get; private set; }
    public int Height { get; private set; }
    bool _fine;

    /// <param name="fine">Whether colours have 16 bits per channel and can be brighter than white.</param>
    public Film Of(int width, int height, bool deep = false, bool fine = false)
    {
        // The depth choice isn't compared, so a caller should pass the same value each time.
        if (Frame != 0 && (Width, Height, _fine) == (width, height, fine))
            return this;
        Free();
        (Width, Height, _fine) = (width, height, fine);
        Make(deep, fine ? PixelFormat.UncompressedR16G16B16A16 : PixelFormat.UncompressedR8G8B8A8);
        if (Rlgl.FramebufferComplete(Frame) || !fine)
            return this;
        // The framebuffer is incomplete with 16-bit colours, so use 8 bits. _fine stays true, so
        // the next equal request returns this film instead of trying again.
        Free();
        Make(deep, PixelFormat.UncompressedR8G8B8A8);
        return this;
    }

    void Make(bool deep, PixelFormat format)
    {
        Frame = Rlgl.LoadFramebuffer();
        Texture = Rlgl.LoadTexture(null, Width, Height, format, 1);
        foreach (var (what, value) in ((int, int)[])[(0x2800, Linear), (0x2801, Linear), (0x2802, Clamp), (0x2803, Clamp)])
            Rlgl.TextureParameters(Texture, what, value);
        Rlgl.FramebufferAttach(Frame, Texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
        if (deep)
            Rlgl.FramebufferAttach(
                Frame,
                Rlgl.LoadTextureDepth(Width, Height, true),
                FramebufferAttachType.Depth,
                FramebufferAttachTextureType.Renderbuffer,
                0
            );
    }

    void Free()
    {
        if (Frame == 0)
            return;
        // This also deletes the attached depth buffer, but not the colour texture.
        Rlgl.UnloadFramebuffer(Frame);
        Rlgl.UnloadTexture(Texture);
        Frame = 0;
    }

    public void Begin()
    {
        Rlgl.EnableFramebuffer(Frame);
        Rlgl.Viewport(0, 0, Width, Height);
    }
}
