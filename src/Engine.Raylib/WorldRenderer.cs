using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Draws what one camera sees of the world: entities and objects, ground, sky, water, transparent objects, particles. <see
/// cref="Sight"/> selects it, <see cref="Sunlight"/> lights it.</summary>
sealed class WorldRenderer(ParticleRenderer particles)
{
    readonly WorldShaders _shaders = new();
    readonly GpuShader _horizon = new("horizon.vs", "horizon.fs"),
        _outline = new("world.vs", "outline.fs", "OUTLINE"),
        _water = new("world.vs", "water.fs"),
        _dullWater = new("world.vs", "water.fs", "DULL"),
        _sky = new("sky.vs", "sky.fs");
    readonly Sight _sight = new();
    readonly Sunlight _light = new();
    readonly Firelight _fires = new();
    readonly Crowds _crowds = new();
    readonly System.Runtime.CompilerServices.ConditionalWeakTable<SkinnedRenderer, GpuMesh> _posed = new();
    readonly Grass _grass = new();
    readonly GpuMesh _screen = new(new Mesh { Positions = [new(-1, -1, 0), new(3, -1, 0), new(-1, 3, 0)], Triangles = [0, 1, 2] }, false);
    readonly List<(MeshRenderer Renderer, Material Material)> _single = [],
        _inTheWay = [];

    // Shaders that have this frame's light already.
    readonly HashSet<GpuShader> _lit = [];

    static Needs Away => Quality.Now.BodiesShade ? Needs.None : Needs.Away;

    // Portraits have no shadows, but are seen so closely that they need lighting per pixel.
    Needs AwayOf(MeshRenderer renderer) => _light.Shades && !_light.BodiesMayShade(renderer) ? Needs.Away : Needs.None;

    /// <param name="target">The framebuffer to return to after drawing shadows, or 0 for the window.</param>
    public void Draw(Camera camera, uint target, int width, int height)
    {
        var viewProjection = Sight.ViewOf(camera) * Sight.ProjectionOf(camera);
        _light.Follow(camera);
        if (_light.Shades)
        {
            Rlgl.Viewport(0, 0, width, height);
            if (target != 0)
                Rlgl.EnableFramebuffer(target);
        }
        _sight.Look(camera, viewProjection);
        // InView instead of Sees: if fires behind a house dropped out, others would take their places and suddenly light up.
        _fires.Look(_sight.Focus ?? _sight.Eye, _sight.InView);
        _lit.Clear();
        // In left-handed coordinates, triangles have the opposite winding on the screen.
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(0);
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        DrawOpaque(camera, viewProjection);
        Outline(camera, viewProjection);
        if (camera.Clear == ClearMode.Sky)
        {
            // The sky comes first: it would cover the mountains, which write no depth.
            DrawSky(camera, viewProjection);
            DrawHorizon(camera, viewProjection);
        }
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.DisableDepthMask();
        particles.DrawDiscs(camera, viewProjection, _sight.Sees);
        DrawClear(camera, viewProjection);
        particles.DrawAll(camera, viewProjection);
        Rlgl.EnableDepthMask();
        DrawInTheWay(camera, viewProjection, width, height);
        Rlgl.DisableVertexArray();
    }

    /// <summary>Selects a shader. It gets the light on its first use in a frame, so that unused shaders cost nothing.</summary>
    void Use(GpuShader shader, Camera camera, Matrix4x4 viewProjection)
    {
        if (_lit.Add(shader))
        {
            _light.Light(shader, camera, viewProjection);
            _fires.Tell(shader);
            _sight.House.Tell(shader);
        }
        else
            shader.Use();
    }

    void DrawOpaque(Camera camera, Matrix4x4 viewProjection)
    {
        var seen = CollectionsMarshal.AsSpan(_sight.Opaque);
        var ground = 0;
        _crowds.Clear();
        _single.Clear();
        _inTheWay.Clear();
        for (; ground < seen.Length && seen[ground].Material.Shader != "Terrain"; ground++)
        {
            var (renderer, material, _) = seen[ground];
            var form = _sight.FormOf(renderer);
            var mayHide = _sight.MayHide(renderer, material);
            var shader = ShaderOf(renderer, material, mayHide ? Share.Whole : Share.Firm);
            if (!_lit.Contains(shader))
                Use(shader, camera, viewProjection);
            if (mayHide)
                _inTheWay.Add((renderer, material));
            if (Crowds.Suits(renderer, material, form))
                _crowds.Add(shader, Look.Of(renderer, material, mayHide), renderer, form);
            else
                _single.Add((renderer, material));
        }
        _crowds.Draw(_sight.Flat ? default : new Vector4(_sight.Eye, 1), _sight.Focus);
        DriverQueue.Begin();
        GpuShader? used = null;
        foreach (var (renderer, material) in _single)
        {
            DrawShare(Share.Firm, renderer, material, ref used, camera, viewProjection);
            if (_sight.MayHide(renderer, material))
                DrawShare(Share.Whole, renderer, material, ref used, camera, viewProjection);
        }
        DriverQueue.Begin();
        if (ground < seen.Length)
            DrawGround(seen[ground..], camera, viewProjection);
    }

    void DrawClear(Camera camera, Matrix4x4 viewProjection)
    {
        GpuShader? used = null;
        foreach (var (renderer, material, _) in _sight.Clear)
        {
            var shader =
                material.Shader != "Water" ? _shaders[Away | ByFire(renderer)]
                : Quality.Now.Reflections ? _water
                : _dullWater;
            if (shader != used)
                Use(used = shader, camera, viewProjection);
            // Write the depth of a fading entity first, so that its far side isn't visible through it.
            var fades = renderer is SkinnedRenderer;
            if (fades)
            {
                Rlgl.EnableDepthMask();
                Rlgl.ColorMask(false, false, false, false);
                Draw(shader, renderer, material);
                Rlgl.ColorMask(true, true, true, true);
            }
            Draw(shader, renderer, material);
            if (fades)
                Rlgl.DisableDepthMask();
        }
    }

    /// <summary>Draws the see-through parts of objects that would hide the hero. Foliage comes after the objects that stand in
    /// it.</summary>
    void DrawInTheWay(Camera camera, Matrix4x4 viewProjection, int width, int height)
    {
        if (_inTheWay.Count == 0)
            return;
        Rlgl.SetBlendMode(BlendMode.Alpha);
        // Limit drawing to the cleared area around the hero; all other pixels would be discarded.
        Rlgl.EnableScissorTest();
        foreach (var leaves in (ReadOnlySpan<bool>)[false, true])
        {
            var (x, y, wide, high) = _sight.ClearingFor(leaves).PlaceIn(viewProjection, width, height);
            Rlgl.Scissor(x, y, wide, high);
            // Write the depth first: only the nearest surface is visible then, and overlapping objects don't look darker.
            Rlgl.ColorMask(false, false, false, false);
            DrawAll(Share.Clear, leaves);
            Rlgl.ColorMask(true, true, true, true);
            DrawAll(Share.Clear, leaves);
        }
        Rlgl.DisableScissorTest();
        Rlgl.DisableDepthMask();
        DrawAll(Share.Near, false);
        DrawAll(Share.Near, true);
        Rlgl.EnableDepthMask();

        void DrawAll(Share share, bool leaves)
        {
            GpuShader? used = null;
            foreach (var (renderer, material) in _inTheWay)
                if ((material.Shader == "Foliage") == leaves && _sight.MayHide(renderer, material, share))
                    DrawShare(share, renderer, material, ref used, camera, viewProjection);
        }
    }

    void DrawShare(Share share, MeshRenderer renderer, Material material, ref GpuShader? used, Camera camera, Matrix4x4 viewProjection)
    {
        var shader = ShaderOf(renderer, material, share);
        if (shader != used)
            Use(used = shader, camera, viewProjection);
        Draw(shader, renderer, material, share);
    }

    /// <summary>The cheapest shader variant that shows all features of a mesh. Shadows of entities are only needed nearby.</summary>
    GpuShader ShaderOf(MeshRenderer renderer, Material material, Share share)
    {
        if (renderer.Properties is not null)
            return _shaders[
                Needs.Baked
                    | Needs.Plain
                    | Needs.Body
                    | Needs.Firm
                    | Needs.Away
                    | ByFire(renderer)
                    | (BakedBodies.IsFading(material) ? Needs.Blend : Needs.None)
            ];
        var firm = share == Share.Firm ? Needs.Firm : Needs.None;
        if (material.Shader == "Foliage")
            return _shaders[Needs.Leaves | firm];
        var isPlain =
            material.MainTexture is null
            && material.GetFloat("_Gloss") <= 0
            && material.Floats.GetValueOrDefault("_DissolveAmount", 1) >= 1;
        var body = renderer is SkinnedRenderer ? Needs.Body : Needs.None;
        // On see-through objects, nobody notices missing shadows of entities.
        var away =
            share is Share.Clear or Share.Near ? Needs.Away
            : isPlain ? AwayOf(renderer)
            : Away;
        return _shaders[body | ByFire(renderer) | firm | away | (isPlain ? Needs.Plain : Needs.None)];
    }

    Needs ByFire(MeshRenderer renderer) => _fires.ShinesOn(renderer) ? Needs.Fire : Needs.None;

    void DrawGround(ReadOnlySpan<(MeshRenderer Renderer, Material Material, float Away)> pieces, Camera camera, Matrix4x4 viewProjection)
    {
        if (_light.Shades)
        {
            var blades = _shaders[Needs.Grass | Away];
            Use(blades, camera, viewProjection);
            blades.Set("uModel", Matrix4x4.Identity);
            blades.Set("uSway", 1f);
            Rlgl.DisableBackfaceCulling();
            _grass.Begin();
            foreach (var (renderer, material, _) in pieces)
                if (material.MainTexture is { } paint)
                    _grass.Draw(renderer.Mesh!, paint, camera.Transform.Position, _sight.Sees);
            Rlgl.EnableBackfaceCulling();
        }
        GpuShader? used = null;
        foreach (var (renderer, material, _) in pieces)
        {
            var light = renderer.LightMap;
            var shader = _shaders[Needs.Ground | AwayOf(renderer) | (light is null ? Needs.None : Needs.Mapped)];
            if (shader != used)
                Use(used = shader, camera, viewProjection);
            shader.Set("uTexturePlace", new Vector4(1, 1, 0, 0));
            shader.Set("uModel", renderer.Transform.World);
            shader.Set("uUseTexture", material.MainTexture is null ? 0f : 1f);
            if ((light ?? material.MainTexture) is { } picture)
                shader.Set("uTexture", 0, GpuTextures.Of(picture));
            GpuMesh.Of(renderer.Mesh!).Draw();
        }
    }

    /// <summary>Draws the mountains in the background. They move along with the camera in part, so that they seem far away.</summary>
    void DrawHorizon(Camera camera, Matrix4x4 viewProjection)
    {
        if (_sight.Horizon.Count == 0)
            return;
        _light.Tell(_horizon, camera, viewProjection);
        Rlgl.DisableBackfaceCulling();
        // All chains have the same depth. If it were written, rounding would decide which one is seen, instead of their order.
        Rlgl.DisableDepthMask();
        foreach (var renderer in _sight.Horizon)
        {
            var (place, eye) = (renderer.Transform.Position, camera.Transform.Position);
            _horizon.Set("uModel", Matrix4x4.CreateTranslation(Vector3.Lerp(place, eye, 0.8f) with { Y = place.Y }));
            GpuMesh.Of(renderer.Mesh!).Draw();
        }
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
    }

    const float OutlineWidth = 0.022f;

    /// <summary>The mesh in its current pose. Also sets its transformation in the shader.</summary>
    GpuMesh MeshOf(GpuShader shader, MeshRenderer renderer, int form)
    {
        if (renderer is not SkinnedRenderer { Mesh.IsSkinned: true } skinned)
        {
            shader.Set("uModel", renderer.Transform.World);
            return GpuMesh.Of(renderer.Mesh!);
        }
        if (!_posed.TryGetValue(skinned, out var mesh))
            _posed.Add(skinned, mesh = new GpuMesh(skinned.Mesh!, moves: true));
        skinned.Pose(form);
        if (mesh.Moment != (Clock.Frame, skinned.PosedCount))
            mesh.Move(skinned.PosedPositions, skinned.PosedNormals, skinned.PosedCount);
        mesh.Moment = (Clock.Frame, skinned.PosedCount);
        shader.Set("uModel", Matrix4x4.Identity);
        return mesh;
    }

    /// <param name="share">The part of the mesh to draw; by default all of it.</param>
    void Draw(GpuShader shader, MeshRenderer renderer, Material material, Share? share = null)
    {
        var (form, mayHide) = (_sight.FormOf(renderer), _sight.MayHide(renderer, material));
        var mesh = MeshOf(shader, renderer, form);
        var parted = renderer.Transform.World.IsIdentity && mesh.KnowsFaces(form);
        if (share == Share.Firm && mayHide && !parted)
            return;
        Look.Of(renderer, material, mayHide).Apply(shader, _sight.Focus, share ?? Share.Whole);
        if (renderer.Properties is not null)
            BakedBodies.Tell(shader, renderer.Properties, material);
        shader.Set("uUseTexture", material.MainTexture is null ? 0f : 1f);
        shader.Set("uTexturePlace", new Vector4(material.TextureScale, material.TextureOffset.X, material.TextureOffset.Y));
        shader.Set("uTwirl", material.GetFloat("_DeltaTime"));
        if (material.MainTexture is not null)
            shader.Set("uTexture", 0, GpuTextures.Of(material.MainTexture));
        var twoSided = material.Keywords.Contains("TwoSided") || material.Shader == "Water";
        if (twoSided)
            Rlgl.DisableBackfaceCulling();
        if (parted)
        {
            var leaves = material.Shader == "Foliage";
            var slack =
                twoSided || _sight.Flat ? float.PositiveInfinity
                : leaves ? 0.3f
                : 0;
            mesh.DrawSeen(form, _sight, slack, mayHide && share is not null ? _sight.ClearingFor(leaves) : null, share ?? Share.Firm);
        }
        else
            mesh.DrawForm(form);
        if (twoSided)
            Rlgl.EnableBackfaceCulling();
    }

    void Outline(Camera camera, Matrix4x4 viewProjection)
    {
        var begun = false;
        foreach (var (renderer, material) in _single)
        {
            if (!material.Shader.EndsWith("[Outline]", StringComparison.Ordinal))
                continue;
            if (!begun)
            {
                _light.Tell(_outline, camera, viewProjection);
                Rlgl.SetCullFace(1);
                begun = true;
            }
            var form = _sight.FormOf(renderer);
            var mesh = MeshOf(_outline, renderer, form);
            _outline.Set("uOutline", OutlineWidth);
            _outline.Set("uTint", material.Has("_OutlineColor") ? material.GetColor("_OutlineColor") : Color.Black);
            mesh.DrawForm(form);
        }
        if (begun)
            Rlgl.SetCullFace(0);
    }

    void DrawSky(Camera camera, Matrix4x4 viewProjection)
    {
        _light.Tell(_sky, camera, viewProjection);
        Matrix4x4.Invert(viewProjection, out var toWorld);
        _sky.Set("uToWorld", toWorld);
        Rlgl.DisableBackfaceCulling();
        _screen.Draw();
        Rlgl.EnableBackfaceCulling();
    }
}
