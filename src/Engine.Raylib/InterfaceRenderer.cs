using System.Numerics;
using Raylib_cs;
using Vandor.Engine.UI;

namespace Vandor.Engine.Window;

/// <summary>Draws the interface's draw calls that a camera sees, and the effects that have a place among them.</summary>
sealed class InterfaceRenderer(WorldRenderer world)
{
    readonly GpuShader _shader = new("sprite.vs", "interface.fs");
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

    public void Draw(Camera camera)
    {
        FindEffects(camera);
        var (begun, effect) = (false, 0);
        foreach (var call in DrawList.Calls)
        {
            if (call.VertexCount == 0 || (camera.Mask & 1 << call.Layer) == 0)
                continue;
            // Effects come first among equals.
            for (; effect < _effects.Count && _effects[effect].DrawOrder <= call.Order; effect++)
            {
                if (camera.Orthographic)
                    Rlgl.DisableDepthTest();
                world.DrawParticles(camera, _effects[effect]);
                begun = false;
            }
            if (!begun)
            {
                begun = true;
                Rlgl.SetBlendMode(BlendMode.Alpha);
                _shader.Use();
                _shader.Set("uViewProjection", WorldRenderer.ViewOf(camera) * WorldRenderer.ProjectionOf(camera));
                Rlgl.DisableBackfaceCulling();
                Rlgl.EnableColorBlend();
                // Plates in the world hide behind what stands before them; windows don't.
                if (camera.Orthographic)
                    Rlgl.DisableDepthTest();
                else
                    Rlgl.EnableDepthTest();
                Rlgl.DisableDepthMask();
            }
            if (call.Native is not QuadBuffer buffer)
                call.Native = buffer = new QuadBuffer();
            if (buffer.Version != call.Version)
            {
                buffer.Fill(call.Vertices, call.VertexCount);
                buffer.Version = call.Version;
            }
            // An upload takes the binding of the present slot, so both come before both bindings.
            var picture =
                call.Film is not null ? GpuTextures.Of(call.Film).Texture.Id
                : call.Texture is not null ? GpuTextures.Of(call.Texture)
                : 0;
            var glyphs = call.Glyphs is not null ? GpuTextures.Of(call.Glyphs) : 0;
            if (picture != 0)
                _shader.Set("uTexture", 0, picture);
            if (glyphs != 0)
                _shader.Set("uGlyphs", 1, glyphs);
            _shader.Set("uFilm", call.Film is not null ? 1f : 0f);
            _shader.Set(
                "uClip",
                call.Clips ? new Vector4(call.ClipArea.X, call.ClipArea.Y, call.ClipArea.Z / 2, call.ClipArea.W / 2) : default
            );
            if (call.Clips)
            {
                _shader.Set("uToClip", call.ToClip);
                _shader.Set("uSoft", call.ClipSoftness);
            }
            buffer.Draw(call.VertexCount);
        }
        for (; effect < _effects.Count; effect++)
        {
            if (camera.Orthographic)
                Rlgl.DisableDepthTest();
            world.DrawParticles(camera, _effects[effect]);
            begun = true;
        }
        if (!begun)
            return;
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableVertexArray();
        Rlgl.EnableDepthMask();
    }
}
