using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Draws what one camera sees of the world: ground, things and bodies, sky, water, what shines through, particles.</summary>
sealed unsafe class WorldRenderer
{
    readonly GpuShader _world = new("world.vs", "world.fs"),
        _plain = new("world.vs", "world.fs", "PLAIN"),
        _plainAway = new("world.vs", "world.fs", "PLAIN", "AWAY"),
        _worldOnDisc = new("world.vs", "world.fs", "DISCS"),
        _plainOnDisc = new("world.vs", "world.fs", "PLAIN", "DISCS"),
        _ground = new("world.vs", "world.fs", "GROUND"),
        _groundAway = new("world.vs", "world.fs", "GROUND", "AWAY"),
        _leaves = new("world.vs", "world.fs", "LEAVES"),
        _blades = new("world.vs", "world.fs", "GRASS"),
        _bladesOnDisc = new("world.vs", "world.fs", "GRASS", "DISCS"),
        _horizon = new("horizon.vs", "horizon.fs"),
        _outline = new("world.vs", "outline.fs"),
        _water = new("world.vs", "water.fs"),
        _dullWater = new("world.vs", "water.fs", "DULL"),
        _sky = new("sky.vs", "sky.fs"),
        _particles = new("sprite.vs", "particle.fs"),
        _shadow = new("world.vs", "shadow.fs");
    readonly ShadowMap _bodies = new(1024, 13);
    ShadowMap _shade = MakeShade(),
        _nextShade = MakeShade();
    Quality _quality = Quality.Now;
    readonly Stack<MeshRenderer> _toShade = new();
    bool _fillsShade;
    readonly QuadBuffer _quads = new();
    readonly List<(MeshRenderer Renderer, Material Material, float Away)> _opaque = [],
        _clear = [];
    readonly List<MeshRenderer> _far = [];
    readonly Vector4[] _planes = new Vector4[6];
    readonly System.Runtime.CompilerServices.ConditionalWeakTable<SkinnedRenderer, GpuMesh> _posed = new();
    readonly uint _grain = Grain.Make();
    readonly Grass _grass = new();
    Vector3? _focus;
    Vector3 _eye;
    int _view;
    bool _flat;
    Matrix4x4 _lastView;
    readonly Func<Bounds, bool> _sees;

    public WorldRenderer() => _sees = Sees;

    UI.UIVertex[] _corners = new UI.UIVertex[1024];
    readonly List<(Vector3 Root, Vector3 Tip, float Left)> _ribs = [];
    readonly GpuMesh _screen = new(new Mesh { Positions = [new(-1, -1, 0), new(3, -1, 0), new(-1, 3, 0)], Triangles = [0, 1, 2] }, false);

    public int DrawCalls { get; private set; }

    public static Matrix4x4 ViewOf(Camera camera) =>
        Matrix4x4.CreateTranslation(-camera.Transform.Position)
        * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(camera.Transform.Rotation));

    /// <summary>Depth grows forwards here, and clip space wants -1 to 1.</summary>
    public static Matrix4x4 ProjectionOf(Camera camera)
    {
        var (near, far) = (camera.Near, Math.Max(camera.Far, camera.Near + 0.01f));
        if (camera.Orthographic)
            return new Matrix4x4(
                1 / (camera.OrthographicSize * camera.Aspect),
                0,
                0,
                0,
                0,
                1 / camera.OrthographicSize,
                0,
                0,
                0,
                0,
                2 / (far - near),
                0,
                0,
                0,
                -(far + near) / (far - near),
                1
            );
        var height = 1 / MathF.Tan(camera.FieldOfView * Maths.DegToRad / 2);
        return new Matrix4x4(
            height / camera.Aspect,
            0,
            0,
            0,
            0,
            height,
            0,
            0,
            0,
            0,
            (far + near) / (far - near),
            1,
            0,
            0,
            -2 * far * near / (far - near),
            0
        );
    }

    static Vector3 Linear(Color color) => new(color.R * color.R, color.G * color.G, color.B * color.B);

    void Common(GpuShader shader, Camera camera, Matrix4x4 viewProjection)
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
        shader.Set("uTime", Clock.Time % 3600);
        shader.Set("uGrain", 4, _grain);
        Rlgl.ActiveTextureSlot(0);
    }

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

    bool BodiesShade => _quality.ShadowCascades > 1;

    /// <param name="target">The frame to return to after drawing shadows; 0 for the window.</param>
    public void Draw(Camera camera, uint target, int width, int height)
    {
        TakeQuality();
        DrawCalls = 0;
        (_eye, _flat) = (camera.Transform.Position, camera.Orthographic);
        var viewProjection = ViewOf(camera) * ProjectionOf(camera);
        var shades = camera.Clear == ClearMode.Sky && camera.Target is null && _shade.Works && _bodies.Works;
        if (shades)
        {
            DrawShadowMaps(camera);
            Rlgl.Viewport(0, 0, width, height);
            if (target != 0)
                Rlgl.EnableFramebuffer(target);
        }
        FindPlanes(viewProjection);
        if (viewProjection != _lastView)
            (_view, _lastView) = (_view + 1, viewProjection);
        Collect(camera);
        // Left-handed meshes turn the other way round on the screen.
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(0);
        Rlgl.EnableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.DisableColorBlend();
        _focus = camera.Focus;
        var things = BodiesShade ? _world : _worldOnDisc;
        foreach (var shader in (ReadOnlySpan<GpuShader>)[things, BodiesShade ? _plain : _plainOnDisc, _plainAway, _leaves])
            Light(shader, camera, viewProjection, shades);
        var ground = 0;
        for (var now = _leaves; ground < _opaque.Count && _opaque[ground].Material.Shader != "Terrain"; ground++)
        {
            var shader = ShaderOf(_opaque[ground].Renderer, _opaque[ground].Material);
            if (shader != now)
                (now = shader).Use();
            Draw(shader, _opaque[ground].Renderer, _opaque[ground].Material);
        }
        if (ground < _opaque.Count)
            DrawGround(CollectionsMarshal.AsSpan(_opaque)[ground..], camera, viewProjection, shades);
        Outline(camera, viewProjection);
        if (camera.Clear == ClearMode.Sky)
        {
            DrawHorizon(camera, viewProjection);
            DrawSky(camera, viewProjection);
        }
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.DisableDepthMask();
        DrawShadows(camera, viewProjection);
        GpuShader? used = null;
        foreach (var (renderer, material, _) in _clear)
        {
            var shader =
                material.Shader != "Water" ? things
                : _quality.Reflections ? _water
                : _dullWater;
            if (shader != used)
                Common(used = shader, camera, viewProjection);
            // A body that fades hides its own far side first.
            var fades = shader == things && renderer is SkinnedRenderer;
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
        DrawParticles(camera, viewProjection);
        Rlgl.EnableDepthMask();
        Rlgl.DisableVertexArray();
    }

    /// <summary>The cheapest that shows all of it. Shadows of bodies reach only what is near.</summary>
    GpuShader ShaderOf(MeshRenderer renderer, Material material) =>
        material.Shader == "Foliage" ? _leaves
        : material.MainTexture is not null || material.GetFloat("_Gloss") > 0 || material.Floats.GetValueOrDefault("_DissolveAmount", 1) < 1
            ? (BodiesShade ? _world : _worldOnDisc)
        : !_bodies.Covers(renderer.WorldBounds) ? _plainAway
        : BodiesShade ? _plain
        : _plainOnDisc;

    void DrawGround(
        ReadOnlySpan<(MeshRenderer Renderer, Material Material, float Away)> pieces,
        Camera camera,
        Matrix4x4 viewProjection,
        bool shades
    )
    {
        if (shades)
        {
            var blades = BodiesShade ? _blades : _bladesOnDisc;
            Light(blades, camera, viewProjection, shades);
            blades.Set("uModel", Matrix4x4.Identity);
            blades.Set("uSway", 1f);
            Rlgl.DisableBackfaceCulling();
            _grass.Begin();
            foreach (var (renderer, material, _) in pieces)
                if (material.MainTexture is { } paint)
                    _grass.Draw(renderer.Mesh!, paint, camera.Transform.Position, _sees);
            Rlgl.EnableBackfaceCulling();
        }
        foreach (var shader in (ReadOnlySpan<GpuShader>)[_groundAway, _ground])
        {
            Light(shader, camera, viewProjection, shades);
            shader.Set("uTexturePlace", new Vector4(1, 1, 0, 0));
        }
        foreach (var (renderer, material, _) in pieces)
        {
            var shader = BodiesShade && _bodies.Covers(renderer.WorldBounds) ? _ground : _groundAway;
            shader.Use();
            shader.Set("uModel", renderer.Transform.World);
            shader.Set("uUseTexture", material.MainTexture is null ? 0f : 1f);
            if (material.MainTexture is not null)
                shader.Set("uTexture", 0, GpuTextures.Of(material.MainTexture));
            GpuMesh.Of(renderer.Mesh!).Draw();
            DrawCalls++;
        }
    }

    /// <summary>Mountains stand behind everything, and go along a little with whoever walks.</summary>
    void DrawHorizon(Camera camera, Matrix4x4 viewProjection)
    {
        if (_far.Count == 0)
            return;
        Common(_horizon, camera, viewProjection);
        Rlgl.DisableBackfaceCulling();
        foreach (var renderer in _far)
        {
            var (place, eye) = (renderer.Transform.Position, camera.Transform.Position);
            _horizon.Set("uModel", Matrix4x4.CreateTranslation(Vector3.Lerp(place, eye, 0.8f) with { Y = place.Y }));
            GpuMesh.Of(renderer.Mesh!).Draw();
            DrawCalls++;
        }
        Rlgl.EnableBackfaceCulling();
    }

    void Light(GpuShader shader, Camera camera, Matrix4x4 viewProjection, bool shades)
    {
        Common(shader, camera, viewProjection);
        shader.Set("uShades", shades ? 1f : 0f);
        if (!shades)
            return;
        shader.Set("uToShade", _shade.ToMap);
        shader.Set("uToBodies", _bodies.ToMap);
        shader.Set("uShadeSizes", new Vector2(_shade.Size, _bodies.Size));
        shader.Set("uShade", 2, _shade.Texture);
        shader.Set("uBodies", 3, _bodies.Texture);
        Rlgl.ActiveTextureSlot(0);
    }

    const int Moving = 1 << Layers.Player | 1 << Layers.Mob | 1 << Layers.NPC | 1 << Layers.Pet,
        Unlit = 1 << Layers.UI | 1 << Layers.UI3D | 1 << Layers.Effect | 1 << Layers.Terrain | 1 << Layers.TransparentFX;
    int _standing;

    /// <summary>Bodies near the middle of the view are drawn in every frame. What stands still is drawn again only after some steps, a part of it
    /// in each frame, into a map that is shown when it is complete.</summary>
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
                if (Shades(renderer, ~(Moving | Unlit), _nextShade))
                    _toShade.Push(renderer);
        }
        if (_fillsShade)
            FillShade(lost ? int.MaxValue : ShadedInFrame);
        _bodies.Follow(eye + forward * 9);
        if (!BodiesShade)
            return;
        BeginShadowMap(_bodies);
        foreach (var renderer in MeshRenderer.All)
        {
            if (!Shades(renderer, Moving, _bodies))
                continue;
            // Bodies are closed: what looks away from the sun lies behind what looks at it.
            if (renderer.SharedMaterials is [var skin, ..] && skin.Keywords.Contains("TwoSided"))
                Rlgl.DisableBackfaceCulling();
            else
                Rlgl.EnableBackfaceCulling();
            MeshOf(_shadow, renderer).DrawCoarse();
        }
        ShadowMap.End();
    }

    const int ShadedInFrame = 24_000;

    void FillShade(int corners)
    {
        BeginShadowMap(_nextShade, anew: false);
        Rlgl.DisableBackfaceCulling();
        while (corners > 0 && _toShade.TryPop(out var renderer))
        {
            if (renderer.Destroyed || renderer.Mesh is not { } mesh)
                continue;
            MeshOf(_shadow, renderer).Draw();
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
        Rlgl.SetCullFace(0);
        Rlgl.DisableColorBlend();
    }

    static bool Shades(MeshRenderer renderer, int mask, ShadowMap map) =>
        (1 << renderer.Owner.Layer & mask) != 0
        && renderer.CastsShadow
        && renderer.Mesh is not null
        && map.Covers(renderer.WorldBounds)
        && !(renderer.SharedMaterials is [var material, ..] && (material.Shader is "Water" or "Terrain" || AlphaOf(material) < 0.5f));

    void FindPlanes(Matrix4x4 m)
    {
        Vector4 Column(int i) => new(m[0, i], m[1, i], m[2, i], m[3, i]);
        var w = Column(3);
        for (var i = 0; i < 3; i++)
        {
            _planes[i * 2] = w + Column(i);
            _planes[i * 2 + 1] = w - Column(i);
        }
    }

    bool Sees(Bounds box)
    {
        foreach (var plane in _planes)
        {
            var normal = new Vector3(plane.X, plane.Y, plane.Z);
            if (Vector3.Dot(normal, box.Center) + plane.W + Vector3.Dot(Vector3.Abs(normal), box.Extents) < 0)
                return false;
        }
        return true;
    }

    void Collect(Camera camera)
    {
        _opaque.Clear();
        _clear.Clear();
        _far.Clear();
        var eye = camera.Transform.Position;
        foreach (var renderer in MeshRenderer.All)
        {
            if ((camera.Mask & 1 << renderer.Owner.Layer) == 0 || renderer.Mesh is null)
                continue;
            var materials = renderer.SharedMaterials;
            if (materials is [{ Shader: "Horizon" }, ..])
            {
                _far.Add(renderer);
                continue;
            }
            var box = renderer.WorldBounds;
            renderer.Visible = Sees(box) && (materials.Length == 0 || InReach(materials[0], Vector3.Distance(box.Center, eye)));
            if (!renderer.Visible)
                continue;
            for (var i = 0; i < Math.Max(1, Math.Min(1, materials.Length)); i++)
            {
                var material = i < materials.Length ? materials[i] : Plain;
                var see = material.Shader == "Water" || AlphaOf(material) < 0.995f || material.Keywords.Contains("Transparent");
                (see ? _clear : _opaque).Add((renderer, material, Vector3.DistanceSquared(box.Center, eye)));
            }
        }
        // Near things first, since they spare what lies behind them its colours; the ground last.
        _opaque.Sort(
            static (a, b) =>
                (a.Material.Shader == "Terrain") != (b.Material.Shader == "Terrain")
                    ? (a.Material.Shader == "Terrain" ? 1 : -1)
                    : a.Away.CompareTo(b.Away)
        );
        _clear.Sort(
            static (a, b) =>
                a.Renderer.SortingOrder != b.Renderer.SortingOrder
                    ? a.Renderer.SortingOrder.CompareTo(b.Renderer.SortingOrder)
                    : b.Away.CompareTo(a.Away)
        );
    }

    /// <summary>Fine things are drawn from near only, and what stands for them from afar.</summary>
    static bool InReach(Material material, float away) =>
        (!material.Floats.TryGetValue("_Reach", out var reach) || away < reach)
        && (!material.Floats.TryGetValue("_From", out var from) || away > from);

    static readonly Material Plain = new();

    const float OutlineWidth = 0.022f,
        TrailAlpha = 0.45f,
        FarBodies = 9,
        FarThings = 45;

    static float AlphaOf(Material material)
    {
        if (material.Shader == "AfterImage")
            return material.GetColor("_RimColor").A * TrailAlpha;
        var alpha = material.Color.A * (material.Vectors.TryGetValue("_DiffuseColor", out var own) ? own.W : 1);
        return alpha * (material.Floats.TryGetValue("_FadeValue", out var fade) ? Maths.Clamp01(fade) : 1);
    }

    /// <summary>Whether nobody sees the difference to the coarse form.</summary>
    bool IsFar(MeshRenderer renderer) =>
        renderer.Mesh!.Coarse.Length > 0
        && Grass.Away(renderer.WorldBounds, _eye)
            > (renderer is SkinnedRenderer ? FarBodies : FarThings) * Math.Min(1, 0.3f + _quality.LodBias * 0.35f);

    /// <summary>The mesh as it stands now, with its place set in the shader.</summary>
    GpuMesh MeshOf(GpuShader shader, MeshRenderer renderer)
    {
        if (renderer is not SkinnedRenderer { Mesh.IsSkinned: true } skinned)
        {
            shader.Set("uModel", renderer.Transform.World);
            return GpuMesh.Of(renderer.Mesh!);
        }
        if (!_posed.TryGetValue(skinned, out var mesh))
            _posed.Add(skinned, mesh = new GpuMesh(skinned.Mesh!, moves: true));
        if (skinned.Pose(IsFar(renderer)))
            mesh.Move(skinned.PosedPositions, skinned.PosedNormals, skinned.PosedCount);
        shader.Set("uModel", Matrix4x4.Identity);
        return mesh;
    }

    void Draw(GpuShader shader, MeshRenderer renderer, Material material)
    {
        var mesh = MeshOf(shader, renderer);
        var tint = material.Color;
        var trail = material.Shader == "AfterImage";
        if (trail)
            tint = material.GetColor("_RimColor") with { A = 1 };
        if (material.Vectors.TryGetValue("_DiffuseColor", out var diffuse))
            tint *= new Color(diffuse.X, diffuse.Y, diffuse.Z, diffuse.W);
        shader.Set("uTint", new Vector4(Linear(tint), AlphaOf(material)));
        shader.Set(
            "uFocus",
            _focus is { } focus && renderer is not SkinnedRenderer && renderer.Owner.Layer is Layers.Default or Layers.Hideable
                ? new Vector4(focus, 1)
                : default
        );
        shader.Set(
            "uFlash",
            (material.Keywords.Contains("_FAKELIGHT_OFF") ? default : material.Vectors.GetValueOrDefault("_FakeLightColor"))
                + material.Vectors.GetValueOrDefault("_GlowBlendColor")
        );
        shader.Set("uRim", material.Floats.GetValueOrDefault("_RimPower", renderer is SkinnedRenderer ? 0.55f : 0.08f));
        shader.Set("uGloss", material.Keywords.Contains("_SPECULARCUBEMAP_OFF") ? 0 : material.GetFloat("_Gloss"));
        shader.Set("uGlow", trail ? 2 : material.GetFloat("_Glow"));
        shader.Set(
            "uDissolve",
            material.Keywords.Contains("_DISSOLVE_OFF") ? 0 : 1 - material.Floats.GetValueOrDefault("_DissolveAmount", 1)
        );
        shader.Set("uSway", material.Shader == "Foliage" ? 1f : 0f);
        shader.Set("uLeafy", material.GetFloat("_Leafy"));
        shader.Set("uOutline", 0f);
        shader.Set("uUseTexture", material.MainTexture is null ? 0f : 1f);
        shader.Set("uTexturePlace", new Vector4(material.TextureScale, material.TextureOffset.X, material.TextureOffset.Y));
        if (material.MainTexture is not null)
            shader.Set("uTexture", 0, GpuTextures.Of(material.MainTexture));
        var twoSided = material.Keywords.Contains("TwoSided") || material.Shader == "Water";
        if (twoSided)
            Rlgl.DisableBackfaceCulling();
        if (renderer.Transform.World.IsIdentity)
            mesh.DrawSeen(
                _view,
                _eye,
                twoSided || _flat ? float.PositiveInfinity
                    : material.Shader == "Foliage" ? 0.3f
                    : 0,
                _sees,
                IsFar(renderer)
            );
        else if (IsFar(renderer))
            mesh.DrawCoarse();
        else
            mesh.Draw();
        if (twoSided)
            Rlgl.EnableBackfaceCulling();
        DrawCalls++;
    }

    void Outline(Camera camera, Matrix4x4 viewProjection)
    {
        var begun = false;
        foreach (var (renderer, material, _) in _opaque)
        {
            if (!material.Shader.EndsWith("[Outline]", StringComparison.Ordinal))
                continue;
            if (!begun)
            {
                Common(_outline, camera, viewProjection);
                Rlgl.SetCullFace(1);
                begun = true;
            }
            _outline.Set("uModel", renderer is SkinnedRenderer ? Matrix4x4.Identity : renderer.Transform.World);
            _outline.Set("uOutline", OutlineWidth);
            _outline.Set("uTint", material.Has("_OutlineColor") ? material.GetColor("_OutlineColor") : Color.Black);
            var mesh =
                renderer is SkinnedRenderer skinned && _posed.TryGetValue(skinned, out var posed) ? posed : GpuMesh.Of(renderer.Mesh!);
            if (IsFar(renderer))
                mesh.DrawCoarse();
            else
                mesh.Draw();
        }
        if (begun)
            Rlgl.SetCullFace(0);
    }

    void DrawSky(Camera camera, Matrix4x4 viewProjection)
    {
        Common(_sky, camera, viewProjection);
        Matrix4x4.Invert(viewProjection, out var toWorld);
        _sky.Set("uToWorld", toWorld);
        Rlgl.DisableBackfaceCulling();
        _screen.Draw();
        Rlgl.EnableBackfaceCulling();
    }

    static uint Packed(Color color) =>
        (uint)(Math.Clamp(color.R, 0, 1) * 255)
        | (uint)(Math.Clamp(color.G, 0, 1) * 255) << 8
        | (uint)(Math.Clamp(color.B, 0, 1) * 255) << 16
        | (uint)(Math.Clamp(color.A, 0, 1) * 255) << 24;

    void Corner(ref int count, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color)
    {
        if (count + 4 > _corners.Length)
            Array.Resize(ref _corners, _corners.Length * 2);
        var packed = Packed(color);
        _corners[count++] = new UI.UIVertex(a, new Vector2(0, 1), packed);
        _corners[count++] = new UI.UIVertex(b, new Vector2(0, 0), packed);
        _corners[count++] = new UI.UIVertex(c, new Vector2(1, 0), packed);
        _corners[count++] = new UI.UIVertex(d, new Vector2(1, 1), packed);
    }

    /// <summary>Soft dark discs under whoever stands on the ground.</summary>
    void DrawShadows(Camera camera, Matrix4x4 viewProjection)
    {
        var count = 0;
        foreach (var shadow in GroundShadow.All)
        {
            if ((camera.Mask & 1 << shadow.Owner.Layer) == 0)
                continue;
            var (place, radius) = (shadow.Transform.Position + new Vector3(0, 0.04f, 0), shadow.Radius * shadow.Transform.Scale.X);
            if (!Sees(new Bounds(place, new Vector3(radius))))
                continue;
            shadow.Corners(place, radius, out var a, out var b, out var c, out var d);
            // Where bodies cast no shadow of their own, this one is all that holds them on the ground.
            Corner(ref count, a, b, c, d, new Color(0.02f, 0.03f, 0.06f, Math.Min(1, shadow.Strength * (BodiesShade ? 1 : 1.8f))));
        }
        if (count == 0)
            return;
        _quads.Fill(_corners, count);
        _particles.Use();
        _particles.Set("uViewProjection", viewProjection);
        _particles.Set("uUseTexture", 0f);
        Rlgl.DisableBackfaceCulling();
        _quads.Draw(count);
        Rlgl.EnableBackfaceCulling();
    }

    void DrawParticles(Camera camera, Matrix4x4 viewProjection)
    {
        foreach (var system in ParticleSystem.All)
            if (system.Count > 0 && system.DrawOrder <= 0 && (camera.Mask & 1 << system.Owner.Layer) != 0)
                DrawParticles(camera, system, viewProjection);
        foreach (var trail in Trail.All)
            if ((camera.Mask & 1 << trail.Owner.Layer) != 0)
                DrawTrail(trail, viewProjection);
    }

    void DrawTrail(Trail trail, Matrix4x4 viewProjection)
    {
        trail.Ribs(_ribs);
        var count = 0;
        for (var i = 0; i + 1 < _ribs.Count; i++)
        {
            var (from, to) = (_ribs[i], _ribs[i + 1]);
            Rib(from.Root, 0);
            Rib(from.Tip, from.Left);
            Rib(to.Tip, to.Left);
            Rib(to.Root, 0);
        }
        if (count > 0)
            DrawQuads(count, trail.Additive, null, viewProjection);

        // In the middle of the shape that particles have without a texture it is of one colour.
        void Rib(Vector3 place, float share)
        {
            if (count == _corners.Length)
                Array.Resize(ref _corners, _corners.Length * 2);
            _corners[count++] = new UI.UIVertex(place, new Vector2(0.5f), Packed(trail.Color with { A = trail.Color.A * share }));
        }
    }

    public void DrawParticles(Camera camera, ParticleSystem system) => DrawParticles(camera, system, ViewOf(camera) * ProjectionOf(camera));

    void DrawParticles(Camera camera, ParticleSystem system, Matrix4x4 viewProjection)
    {
        var (right, up, forward) = (camera.Transform.Right, camera.Transform.Up, camera.Transform.Forward);
        if (system.Flat)
            (right, up) = (system.Transform.Right, system.Transform.Forward);
        var (count, scale) = (0, system.Transform.Scale.Y);
        foreach (ref readonly var particle in system.Particles)
        {
            var place = system.InWorld ? particle.Position : system.Transform.LocalToWorld(particle.Position);
            var half = particle.Size * scale / 2;
            if (system.Near > 0 && camera.Transform.Position - place is var toEye && toEye.Length() is var far && far > system.Near * 2)
            {
                place += toEye * (system.Near / far);
                half *= 1 - system.Near / far;
            }
            var (sine, cosine) = MathF.SinCos(particle.Angle * Maths.DegToRad);
            var (x, y) = ((right * cosine + up * sine) * half, (up * cosine - right * sine) * half);
            if (system.Stretch > 0 && particle.Velocity.LengthSquared() > 0.01f)
            {
                var along = Maths.Unit(particle.Velocity - forward * Vector3.Dot(particle.Velocity, forward));
                y = along * (half + particle.Velocity.Length() * system.Stretch / 2);
                x = Vector3.Cross(along, forward) * half;
            }
            Corner(ref count, place - x - y, place - x + y, place + x + y, place + x - y, particle.Color);
        }
        DrawQuads(count, system.Additive, system.Texture, viewProjection);
    }

    void DrawQuads(int count, bool additive, Texture? texture, Matrix4x4 viewProjection)
    {
        _quads.Fill(_corners, count);
        // The library lets go of the shader when it changes the blending.
        Rlgl.SetBlendMode(additive ? BlendMode.Additive : BlendMode.Alpha);
        _particles.Use();
        _particles.Set("uViewProjection", viewProjection);
        _particles.Set("uUseTexture", texture is null ? 0f : 1f);
        if (texture is not null)
            _particles.Set("uTexture", 0, GpuTextures.Of(texture));
        Rlgl.EnableColorBlend();
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        _quads.Draw(count);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        DrawCalls++;
    }
}
