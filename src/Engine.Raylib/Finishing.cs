using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Brings the rendered world to the window: scales it from its own resolution and applies glow and colour effects.</summary>
sealed class Finishing
{
    readonly GpuShader _copy = new("copy.vs", "copy.fs"),
        _down = new("copy.vs", "glow.fs"),
        _gather = new("copy.vs", "glow.fs", "GATHER");

    /// <summary>Effects of the final pass. Its shader has a variant for each combination.</summary>
    [Flags]
    enum Touches
    {
        None = 0,
        Glow = 1,
        Only = 2,
        Colors = 4,
        Smooth = 8,
        Soft = 16,
        Shimmer = 32,
    }

    readonly GpuShader?[] _finish = new GpuShader?[64];
    readonly GpuMesh _screen = new(new Mesh { Positions = [new(-1, -1, 0), new(3, -1, 0), new(-1, 3, 0)], Triangles = [0, 1, 2] }, false);
    readonly Film _world = new(),
        _capture = new(),
        _half = new(),
        _quarter = new(),
        _glow = new();

    // Maximum number of places with shimmering air; more couldn't be told apart.
    static readonly string[] ShimmerNames = ["uShimmer[0]", "uShimmer[1]", "uShimmer[2]", "uShimmer[3]"];
    const float FullPower = 3000,
        Bend = 0.15f;
    readonly Vector4[] _shimmers = new Vector4[ShimmerNames.Length];
    int _shimmering;

    /// <summary>Collects the places where hot air distorts the image.</summary>
    void FindShimmers(Camera camera)
    {
        _shimmering = 0;
        foreach (var air in FX_DistortionParticle.All)
        {
            var at = camera.WorldToViewport(air.Transform.Position);
            if (_shimmering == _shimmers.Length || at.Z < camera.Near || (camera.Mask & 1 << air.Owner.Layer) == 0)
                continue;
            var high = air.Radius * air.Transform.Scale.Y / (2 * at.Z * MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2));
            _shimmers[_shimmering++] = new(at.X, at.Y, high, air.DistoPow / FullPower * air.Alpha * Bend);
        }
        if (_shimmering > 0)
            _shimmers.AsSpan(_shimmering).Fill(Vector4.UnitZ);
    }

    /// <summary>The framebuffer to render the world into, or null if it can be rendered directly into the window.</summary>
    public Film? For(Camera camera, int width, int height, float share)
    {
        FindShimmers(camera);
        share = Math.Min(share, Quality.Now.WorldShare);
        if (Quality.WorldHeight > 0)
            share = Math.Min(share, (float)Quality.WorldHeight / height);
        return share >= 1 && camera.Blit is null && _shimmering == 0
            ? null
            : _world.Of(
                Math.Max(16, (int)(width * Math.Min(1, share))),
                Math.Max(9, (int)(height * Math.Min(1, share))),
                deep: true,
                fine: camera.HDR
            );
    }

    static void Begin()
    {
        Rlgl.DisableDepthTest();
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableColorBlend();
    }

    static void End()
    {
        Rlgl.DisableVertexArray();
        Rlgl.ActiveTextureSlot(0);
        Rlgl.EnableColorBlend();
        Rlgl.EnableDepthMask();
    }

    /// <summary>Copies a texture to the whole window without effects.</summary>
    public void Show(uint picture)
    {
        Begin();
        _copy.Use();
        _copy.Set("uTexture", 0, picture);
        _screen.Draw();
        End();
    }

    public void Show(Film film, Camera camera, uint frame, int width, int height)
    {
        Begin();
        var look = camera.Blit;
        var glows = look is not null && look.GetFloat("_BloomIntensity") > 0;
        if (glows)
            Glow(film, look!);
        Rlgl.EnableFramebuffer(frame);
        Rlgl.Viewport(0, 0, width, height);
        // An enlarged image needs smoothing, since its jagged edges are more visible.
        var shader = look is null && film.Width >= width && _shimmering == 0 ? _copy : ShaderOf(look, glows, film.Width < width);
        shader.Use();
        shader.Set("uTexture", 0, film.Texture);
        shader.Set("uPixel", new Vector2(1f / film.Width, 1f / film.Height));
        if (_shimmering > 0)
        {
            for (var i = 0; i < _shimmers.Length; i++)
                shader.Set(ShimmerNames[i], _shimmers[i]);
            shader.Set("uWide", (float)width / height);
            shader.Set("uTime", (float)(Clock.Time % 3600));
        }
        if (look is not null)
        {
            foreach (var (name, value) in look.Floats)
                shader.Set(name, value);
            foreach (var (name, value) in look.Vectors)
                shader.Set(name, value);
            if (glows)
                shader.Set("_BlurTexD", 1, _glow.Texture);
        }
        _screen.Draw();
        End();
    }

    GpuShader ShaderOf(Material? look, bool glows, bool stretched)
    {
        var touches =
            (glows ? Touches.Glow : Touches.None)
            | (Has("SHOW_BLOOM_ON") ? Touches.Only : Touches.None)
            | (Has("COLOR_FX_ON") ? Touches.Colors : Touches.None)
            | (
                Has("SMOOTH_ON") ? Touches.Smooth
                : stretched ? Touches.Smooth | Touches.Soft
                : Touches.None
            );
        // Create both variants at once: compiling the second one when shimmering air first appears would interrupt a fight.
        var (calm, shimmers) = (Made(touches), Made(touches | Touches.Shimmer));
        return _shimmering > 0 ? shimmers : calm;

        GpuShader Made(Touches touches) =>
            _finish[(int)touches] ??= new("copy.vs", "finish.fs", touches.ToString().ToUpperInvariant().Split(", "));
        bool Has(string keyword) => look is not null && look.Keywords.Contains(keyword);
    }

    /// <summary>Computes the glow from small copies of the image, whatever the window's size.</summary>
    void Glow(Film film, Material look)
    {
        var size = look.Vectors.GetValueOrDefault("_CaptureSize", new Vector4(512, 256, 256, 256));
        var (width, height) = ((int)size.X, (int)size.Y);
        _half.Of((int)size.Z, (int)size.W);
        // Without a graphics card, each of these passes costs more than its pixels, since it has to wait for the previous one. One pass
        // must do there.
        var few = !Device.HasGraphicsCard && film.Width <= _half.Width * 5;
        if (few)
            Down(film, _half, 0.25f);
        else
        {
            Down(film, _capture.Of(width, height));
            Down(_capture, _half);
            Down(_half, _quarter.Of((int)size.Z / 2, (int)size.W / 2));
        }
        _glow.Of(width / 2, height / 2).Begin();
        _gather.Use();
        _gather.Set("_BloomThreshold", look.GetFloat("_BloomThreshold"));
        _gather.Set("_BloomTexFactors", look.Vectors.GetValueOrDefault("_BloomTexFactors"));
        _gather.Set("uPixel", new Vector2(2f / _half.Width, 2f / _half.Height));
        _gather.Set("_BlurTexA", 0, _half.Texture);
        _gather.Set("_BlurTexB", 1, few ? _half.Texture : _quarter.Texture);
        _screen.Draw();
    }

    /// <param name="reach">Distance from a pixel's centre to the four points that are averaged, in pixels.</param>
    void Down(Film from, Film to, float reach = 0.5f)
    {
        to.Begin();
        _down.Use();
        _down.Set("uPixel", new Vector2(reach / to.Width, reach / to.Height));
        _down.Set("uTexture", 0, from.Texture);
        _screen.Draw();
    }
}
