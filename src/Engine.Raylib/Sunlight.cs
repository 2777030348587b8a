using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Passes sun, sky, fog and shadows to the world's shaders, and draws the shadow maps.</summary>
sealed class Sunlight
{
    readonly GpuShader _shadow = new("world.vs", "shadow.fs");
    readonly ShadowMap _bodies = new(1024, 13);
    ShadowMap _shade = MakeShade(),
        _nextShade = MakeShade();
    Quality _quality = Quality.Now;
    readonly Stack<MeshRenderer> _toShade = new();
    readonly Crowd _cast = new(bare: true);
    bool _fillsShade;
    readonly uint _grain = Grain.Make();

    // Texture slots that nothing else uses, so that textures bound here serve all shaders of a frame.
    const int ShadeSlot = 2,
        BodiesSlot = 3,
        GrainSlot = 4;

    public static Vector3 Linear(Color color) => new(color.R * color.R, color.G * color.G, color.B * color.B);

    /// <summary>Sets the values that all shaders of the world need.</summary>
    public void Tell(GpuShader shader, Camera camera, Matrix4x4 viewProjection)
    {
        shader.Use();
        shader.Set("uViewProjection", viewProjection);
        shader.Set("uEye", camera.Transform.Position);
        shader.Set("uSunWay", -Vector3.Transform(Vector3.UnitZ, Maths.Euler(Environment3D.SunEuler)));
        shader.Set("uSun", Linear(Environment3D.Sun));
        shader.Set("uAmbient", Linear(Environment3D.Ambient));
        var sky = Environment3D.SkyLook;
        shader.Set("uSkyTop", Linear(sky.Top));
        shader.Set("uSkyHorizon", Linear(sky.Horizon));
        shader.Set("uClouds", sky.Clouds);
        shader.Set("uFog", new Vector4(Linear(Environment3D.FogColor), Environment3D.Fog && camera.Clear == ClearMode.Sky ? 1 : 0));
        shader.Set("uFogRange", new Vector2(Environment3D.FogStart, Environment3D.FogEnd));
        shader.Set("uTime", (float)(Clock.Time % 3600));
        shader.Set("uGrain", GrainSlot);
    }

    /// <summary>Like <see cref="Tell"/>, with the shadow maps for objects that receive shadows.</summary>
    public void Light(GpuShader shader, Camera camera, Matrix4x4 viewProjection)
    {
        Tell(shader, camera, viewProjection);
        shader.Set("uShades", Shades ? 1f : 0f);
        if (!Shades)
            return;
        shader.Set("uToShade", _shade.ToMap);
        shader.Set("uToBodies", _bodies.ToMap);
        shader.Set("uShadeSizes", new Vector2(_shade.Size, _bodies.Size));
        shader.Set("uShade", ShadeSlot);
        shader.Set("uBodies", BodiesSlot);
    }

    /// <summary>Whether a mesh is within the shadow map of entities.</summary>
    public bool IsNear(MeshRenderer renderer) => _bodies.Covers(renderer.WorldBounds);

    public bool BodiesMayShade(MeshRenderer renderer) => _quality.BodiesShade && IsNear(renderer);

    static ShadowMap MakeShade() => new(Quality.Now.ShadowResolution, Quality.Now.ShadowDistance * 1.45f);

    void TakeQuality()
    {
        if (_quality == Quality.Now)
            return;
        _quality = Quality.Now;
        _shade.Free();
        _nextShade.Free();
        (_shade, _nextShade, _fillsShade) = (MakeShade(), MakeShade(), false);
    }

    /// <summary>Whether there are any shadows in this camera's image.</summary>
    public bool Shades { get; private set; }

    /// <summary>Updates the shadow maps for a camera. If <see cref="Shades"/> is set afterwards, the caller has to select its framebuffer
    /// again.</summary>
    public void Follow(Camera camera)
    {
        TakeQuality();
        Shades = camera.Clear == ClearMode.Sky && camera.Target is null && _shade.Works && _bodies.Works;
        if (Shades)
            DrawShadowMaps(camera);
        Bind(ShadeSlot, _shade.Texture);
        Bind(BodiesSlot, _bodies.Texture);
        Bind(GrainSlot, _grain);
        Rlgl.ActiveTextureSlot(0);

        static void Bind(int slot, uint texture)
        {
            Rlgl.ActiveTextureSlot(slot);
            Rlgl.EnableTexture(texture);
        }
    }

    public const int Moving = 1 << Layers.Player | 1 << Layers.Mob | 1 << Layers.NPC | 1 << Layers.Pet,
        Unlit = 1 << Layers.UI | 1 << Layers.UI3D | 1 << Layers.Effect | 1 << Layers.Terrain | 1 << Layers.TransparentFX;
    int _standing;

    /// <summary>Draws the shadows of entities near the centre of the view in every frame. The shadows of static objects are drawn again
    /// only after the camera has moved some steps, a part of them in each frame, into a second map that replaces the first once it is
    /// complete.</summary>
    void DrawShadowMaps(Camera camera)
    {
        var (eye, forward) = (camera.Transform.Position, camera.Transform.Forward);
        var middle = eye + Maths.Unit(forward with { Y = 0 }) * _quality.ShadowDistance * 0.75f;
        var standing = 0;
        foreach (var renderer in MeshRenderer.All)
            if ((1 << renderer.Owner.Layer & (Moving | Unlit)) == 0)
                standing = standing * 31 + System.Runtime.CompilerServices.RuntimeHelpers.GetHashCode(renderer);
        var lost = !_shade.Suits(middle, 40);
        if (lost || !_fillsShade && (standing != _standing || !_shade.Suits(middle, 12)))
        {
            (_standing, _fillsShade) = (standing, true);
            _nextShade.Follow(middle);
            _nextShade.Begin();
            ShadowMap.End();
            _toShade.Clear();
            foreach (var renderer in MeshRenderer.All)
                if (Casts(renderer, ~(Moving | Unlit), _nextShade))
                    _toShade.Push(renderer);
        }
        if (_fillsShade)
            FillShade(lost ? int.MaxValue : ShadedInFrame);
        _bodies.Follow(eye + forward * 9);
        if (!_quality.BodiesShade)
            return;
        // Entities are closed meshes, so their triangles that face away from the sun can be left out: others cover them.
        var sun = new Vector4(-Vector3.Transform(Vector3.UnitZ, Maths.Euler(Environment3D.SunEuler)), 0);
        BeginShadowMap(_bodies);
        _cast.Clear();
        foreach (var renderer in MeshRenderer.All)
            if (Casts(renderer, Moving, _bodies))
            {
                var form = Math.Min(1, renderer.Mesh!.Coarse.Length);
                if (!_cast.HasRoomFor(renderer.Mesh, form))
                {
                    _cast.Draw();
                    _cast.Clear();
                }
                _cast.Add(renderer, form, renderer.SharedMaterials is [var skin, ..] && skin.Keywords.Contains("TwoSided") ? default : sun);
            }
        _cast.Draw();
        ShadowMap.End();
    }

    const int ShadedInFrame = 24_000;

    void FillShade(int corners)
    {
        BeginShadowMap(_nextShade, anew: false);
        while (corners > 0 && _toShade.TryPop(out var renderer))
        {
            if (renderer.Destroyed || renderer.Mesh is not { } mesh)
                continue;
            if (renderer is SkinnedRenderer)
            {
                _shadow.Set("uModel", Matrix4x4.Identity);
                _cast.Clear();
                _cast.Add(renderer, 0, default);
                _cast.Draw();
            }
            else
            {
                _shadow.Set("uModel", renderer.Transform.World);
                GpuMesh.Of(mesh).Draw();
            }
            corners -= mesh.Triangles.Length;
        }
        ShadowMap.End();
        if (_toShade.Count > 0)
            return;
        (_shade, _nextShade, _fillsShade) = (_nextShade, _shade, false);
    }

    void BeginShadowMap(ShadowMap map, bool anew = true)
    {
        _shadow.Use();
        _shadow.Set("uViewProjection", map.Begin(anew));
        _shadow.Set("uModel", Matrix4x4.Identity);
        Rlgl.DisableBackfaceCulling();
        Rlgl.DisableColorBlend();
    }

    static bool Casts(MeshRenderer renderer, int mask, ShadowMap map) =>
        (1 << renderer.Owner.Layer & mask) != 0
        && renderer.CastsShadow
        && renderer.Mesh is not null
        && map.Covers(renderer.WorldBounds)
        && !(renderer.SharedMaterials is [var material, ..] && (material.Shader is "Water" or "Terrain" || Sight.AlphaOf(material) < 0.5f));
}
