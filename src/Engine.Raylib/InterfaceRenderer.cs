using System.Numerics;
using Raylib_cs;
using Vandor.Engine.UI;

namespace Vandor.Engine.Window;

/// <summary>Draws the interface's draw calls that a camera sees.</summary>
sealed class InterfaceRenderer
{
    readonly GpuShader _shader = new("sprite.vs", "interface.fs");

    public void Draw(Camera camera)
    {
        var begun = false;
        foreach (var call in DrawList.Calls)
        {
            if (call.VertexCount == 0 || (camera.Mask & 1 << call.Layer) == 0) continue;
            if (!begun)
            {
                begun = true;
                _shader.Use();
                _shader.Set("uViewProjection", WorldRenderer.ViewOf(camera) * WorldRenderer.ProjectionOf(camera));
                Rlgl.DisableBackfaceCulling();
                Rlgl.EnableColorBlend();
                Rlgl.SetBlendMode(BlendMode.Alpha);
                // Plates in the world hide behind what stands before them; windows don't.
                if (camera.Orthographic) Rlgl.DisableDepthTest(); else Rlgl.EnableDepthTest();
                Rlgl.DisableDepthMask();
            }
            if (call.Native is not (QuadBuffer buffer, int version)) (buffer, version) = (new QuadBuffer(), 0);
            if (version != call.Version) { buffer.Fill(call.Vertices, call.VertexCount); call.Native = (buffer, call.Version); }
            if (call.Film is not null) _shader.Set("uTexture", 0, GpuTextures.Of(call.Film).Texture.Id);
            else if (call.Texture is not null) _shader.Set("uTexture", 0, GpuTextures.Of(call.Texture));
            if (call.Glyphs is not null) _shader.Set("uGlyphs", 1, GpuTextures.Of(call.Glyphs));
            _shader.Set("uClip", call.Clips ? new Vector4(call.ClipArea.X, call.ClipArea.Y, call.ClipArea.Z / 2, call.ClipArea.W / 2) : default);
            if (call.Clips) { _shader.Set("uToClip", call.ToClip); _shader.Set("uSoft", call.ClipSoftness); }
            buffer.Draw(call.VertexCount);
        }
        if (!begun) return;
        Rlgl.ActiveTextureSlot(0);
        Rlgl.DisableVertexArray();
        Rlgl.EnableDepthMask();
    }
}
