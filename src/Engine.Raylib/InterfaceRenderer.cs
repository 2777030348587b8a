using System.Numerics;
using Raylib_cs;
using Vandor.Engine.UI;

namespace Vandor.Engine.Window;

/// <summary>Draws the interface's draw calls that a camera sees, and the particle effects between them.</summary>
sealed class InterfaceRenderer(ParticleRenderer particles)
{
    readonly GpuShader _whole = new("sprite.vs", "interface.fs"),
        _cut = new("sprite.vs", "interface.fs", "CLIPS"),
        _dissolving = new("sprite.vs", "interface.fs", "CLIPS", "DISSOLVES");
    static readonly Vector4 Everywhere = new(0, 0, 1e9f, 1e9f);
    readonly List<ParticleSystem> _effects = [];

    void FindEffects(Camera camera)
    {
        _effects.Clear();
        foreach (var system in ParticleSystem.All)
            if (system.DrawOrder > 0 && system.Count > 0 && (camera.Mask & 1 << system.Owner.Layer) != 0)
                _effects.Add(system);
        if (_effects.Count > 1)
            _effects.Sort(static (a, b) => a.DrawOrder.CompareTo(b.DrawOrder));
    }

    /// <summary>Limits drawing to the clip area on the screen, so that no pixels outside it are computed. A map, for example, is much
    /// larger than its visible part.</summary>
    static void Cut(UI.DrawCall call, in Matrix4x4 toScreen, int width, int height)
    {
        if (!Matrix4x4.Invert(call.ToClip, out var toWorld))
            return;
        var (center, half) = (new Vector2(call.ClipArea.X, call.ClipArea.Y), new Vector2(call.ClipArea.Z, call.ClipArea.W) / 2);
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(-1, -1), new(1, -1), new(1, 1), new(-1, 1)])
        {
            var place = Vector4.Transform(new Vector4(center + half * corner, 0, 1), toWorld * toScreen);
            var at = (new Vector2(place.X, place.Y) + Vector2.One) / 2 * new Vector2(width, height);
            (low, high) = (Vector2.Min(low, at), Vector2.Max(high, at));
        }
        var (left, bottom) = ((int)MathF.Floor(Math.Clamp(low.X, 0, width)), (int)MathF.Floor(Math.Clamp(low.Y, 0, height)));
        Rlgl.EnableScissorTest();
        Rlgl.Scissor(
            left,
            bottom,
            (int)MathF.Ceiling(Math.Clamp(high.X, 0, width)) - left,
            (int)MathF.Ceiling(Math.Clamp(high.Y, 0, height)) - bottom
        );
    }

    /// <summary>Uploads everything that has changed. Call it before the world is drawn, since the driver may have to finish all earlier
    /// draw calls before an upload.</summary>
    public static void Upload()
    {
        foreach (var call in DrawList.Calls)
        {
            if (call.VertexCount == 0)
                continue;
            if (call.Native is not QuadBuffer buffer)
                call.Native = buffer = new QuadBuffer();
            if (buffer.Version != call.Version)
            {
                buffer.Fill(call.Vertices, call.VertexCount);
                buffer.Version = call.Version;
            }
            if (call.Texture is not null)
                GpuTextures.Of(call.Texture);
            if (call.Glyphs is not null)
                GpuTextures.Of(call.Glyphs);
        }
    }

    public void Draw(Camera camera, int width, int height)
    {
        FindEffects(camera);
        var toScreen = Sight.ViewOf(camera) * Sight.ProjectionOf(camera);
        var (begun, effect) = (false, 0);
        GpuShader? shader = null;
        foreach (var call in DrawList.Calls)
        {
            if (call.VertexCount == 0 || (camera.Mask & 1 << call.Layer) == 0)
                continue;
            // An effect with the same order as a draw call comes first.
            for (; effect < _effects.Count && _effects[effect].DrawOrder <= call.Order; effect++)
            {
                if (camera.Orthographic)
                    Rlgl.DisableDepthTest();
                particles.Draw(camera, _effects[effect]);
                begun = false;
            }
            if (!begun)
            {
                begun = true;
                Rlgl.SetBlendMode(BlendMode.Alpha);
                // The library resets the shader when the blend mode changes.
                shader = null;
                Rlgl.DisableBackfaceCulling();
                Rlgl.EnableColorBlend();
                // Name plates in the world are hidden by what is in front of them; windows aren't.
                if (camera.Orthographic)
                    Rlgl.DisableDepthTest();
                else
                    Rlgl.EnableDepthTest();
                Rlgl.DisableDepthMask();
            }
            // Get both textures before binding either: creating a render texture changes the binding of the current slot.
            var picture =
                call.Film is not null ? GpuTextures.Of(call.Film).Texture.Id
                : call.Texture is not null ? GpuTextures.Of(call.Texture)
                : 0;
            var glyphs = call.Glyphs is not null ? GpuTextures.Of(call.Glyphs) : 0;
            var gone = call.Material is null ? 0f : 1 - call.Material.Floats.GetValueOrDefault("_DissolveValue", 1);
            var suits =
                gone > 0 ? _dissolving
                : call.Clips ? _cut
                : _whole;
            if (suits != shader)
            {
                shader = suits;
                shader.Use();
                shader.Set("uViewProjection", toScreen);
            }
            if (picture != 0)
                shader.Set("uTexture", 0, picture);
            if (glyphs != 0)
                shader.Set("uGlyphs", 1, glyphs);
            shader.Set("uFilm", call.Film is not null ? 1f : 0f);
            shader.Set("uGone", gone);
            shader.Set(
                "uClip",
                call.Clips ? new Vector4(call.ClipArea.X, call.ClipArea.Y, call.ClipArea.Z / 2, call.ClipArea.W / 2) : Everywhere
            );
            if (call.Clips)
            {
                shader.Set("uToClip", call.ToClip);
                shader.Set("uSoft", call.ClipSoftness);
                if (camera.Orthographic)
                    Cut(call, toScreen, width, height);
            }
            ((QuadBuffer)call.Native!).Draw(call.VertexCount);
            if (call.Clips)
                Rlgl.DisableScissorTest();
        }
        for (; effect < _effects.Count; effect++)
        {
            if (camera.Orthographic)
                Rlgl.DisableDepthTest();
            particles.Draw(camera, _effects[effect]);
            begun = true;
        }
        if (!begun)
            return;
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableVertexArray();
        Rlgl.EnableDepthMask();
    }
}
