using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Draws everything made of loose quads: particles, the trails of blades, and the dark discs below entities.</summary>
sealed class ParticleRenderer
{
    readonly GpuShader _shader = new("sprite.vs", "particle.fs");
    readonly List<(Vector3 Root, Vector3 Tip, float Left)> _ribs = [];
    UI.UIVertex[] _corners = new UI.UIVertex[1024];

    // A buffer for each draw call of a frame, and how many of them that frame has used.
    readonly List<QuadBuffer> _buffers = [];
    (int Frame, int Count) _used;

    // Number of vertices that aren't drawn yet, and the blending and texture that they share.
    int _count;
    (bool Additive, Texture? Texture) _kind;

    static uint Packed(Color color) =>
        (uint)(Math.Clamp(color.R, 0, 1) * 255)
        | (uint)(Math.Clamp(color.G, 0, 1) * 255) << 8
        | (uint)(Math.Clamp(color.B, 0, 1) * 255) << 16
        | (uint)(Math.Clamp(color.A, 0, 1) * 255) << 24;

    void Corner(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color)
    {
        if (_count + 4 > _corners.Length)
            Array.Resize(ref _corners, _corners.Length * 2);
        var packed = Packed(color);
        _corners[_count++] = new UI.UIVertex(a, new Vector2(0, 1), packed);
        _corners[_count++] = new UI.UIVertex(b, new Vector2(0, 0), packed);
        _corners[_count++] = new UI.UIVertex(c, new Vector2(1, 0), packed);
        _corners[_count++] = new UI.UIVertex(d, new Vector2(1, 1), packed);
    }

    /// <summary>Draws the soft dark discs below entities, and the rings around some of them.</summary>
    public void DrawDiscs(Camera camera, Matrix4x4 viewProjection, Func<Bounds, bool> sees)
    {
        Begin(false, null, viewProjection);
        foreach (var shadow in GroundShadow.All)
        {
            if ((camera.Mask & 1 << shadow.Owner.Layer) == 0)
                continue;
            var (place, radius) = (shadow.Transform.Position + new Vector3(0, 0.04f, 0), shadow.Radius * shadow.Transform.Scale.X);
            if (!sees(new Bounds(place, new Vector3(radius))))
                continue;
            shadow.Corners(place, radius, out var a, out var b, out var c, out var d);
            // Without real shadows the disc is darker: nothing else shows then that the entity stands on the ground.
            Corner(a, b, c, d, new Color(0.02f, 0.03f, 0.06f, Math.Min(1, shadow.Strength * (Quality.Now.BodiesShade ? 1 : 1.8f))));
        }
        foreach (var ring in GroundRing.All)
            if ((camera.Mask & 1 << ring.Owner.Layer) != 0)
                AddRing(ring, sees);
        Finish(viewProjection);
        Rlgl.EnableBackfaceCulling();
    }

    void AddRing(GroundRing ring, Func<Bounds, bool> sees)
    {
        const int sides = 24;
        var (middle, radius) = (ring.Transform.Position, ring.Radius * ring.Transform.Scale.X);
        if (!sees(new Bounds(middle, new Vector3(radius + ring.Width))))
            return;
        var (last, lastHalf) = (middle, default(Vector3));
        for (var i = 0; i <= sides; i++)
        {
            var (z, x) = MathF.SinCos(i * MathF.Tau / sides);
            // Without a navigation mesh, as in a rock, the line keeps its height.
            var place = GroundShadow.On(middle with { Y = last.Y }, x * radius, z * radius, Math.Max(1.2f, radius));
            var half = new Vector3(x, 0, z) * (ring.Width / 2);
            // The line fades towards both edges.
            for (var side = -1; i > 0 && side <= 1; side += 2)
            {
                Point(last + lastHalf * side, ring.Color with { A = 0 });
                Point(last, ring.Color);
                Point(place, ring.Color);
                Point(place + half * side, ring.Color with { A = 0 });
            }
            (last, lastHalf) = (place, half);
        }
    }

    /// <summary>Adds a corner in a plain colour: in its centre, the default picture is uniform.</summary>
    void Point(Vector3 place, Color color)
    {
        if (_count == _corners.Length)
            Array.Resize(ref _corners, _corners.Length * 2);
        _corners[_count++] = new UI.UIVertex(place, new Vector2(0.5f), Packed(color));
    }

    public void DrawAll(Camera camera, Matrix4x4 viewProjection)
    {
        foreach (var system in ParticleSystem.All)
            if (system.Count > 0 && system.DrawOrder <= 0 && (camera.Mask & 1 << system.Owner.Layer) != 0)
                Add(camera, system, viewProjection);
        foreach (var trail in Trail.All)
            if ((camera.Mask & 1 << trail.Owner.Layer) != 0)
                AddTrail(trail, viewProjection);
        Finish(viewProjection);
    }

    void AddTrail(Trail trail, Matrix4x4 viewProjection)
    {
        trail.Ribs(_ribs);
        Begin(trail.Additive, null, viewProjection);
        for (var i = 0; i + 1 < _ribs.Count; i++)
        {
            var (from, to) = (_ribs[i], _ribs[i + 1]);
            Rib(from.Root, 0);
            Rib(from.Tip, from.Left);
            Rib(to.Tip, to.Left);
            Rib(to.Root, 0);
        }

        void Rib(Vector3 place, float share) => Point(place, trail.Color with { A = trail.Color.A * share });
    }

    public void Draw(Camera camera, ParticleSystem system)
    {
        var viewProjection = Sight.ViewOf(camera) * Sight.ProjectionOf(camera);
        Add(camera, system, viewProjection);
        Finish(viewProjection);
    }

    void Add(Camera camera, ParticleSystem system, Matrix4x4 viewProjection)
    {
        var (right, up, forward) = (camera.Transform.Right, camera.Transform.Up, camera.Transform.Forward);
        if (system.Flat)
            (right, up) = (system.Transform.Right, system.Transform.Forward);
        var scale = system.Transform.Scale.Y;
        Begin(system.Additive, system.Texture, viewProjection);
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
            Corner(place - x - y, place - x + y, place + x + y, place + x - y, particle.Color);
        }
    }

    const int Most = 32_000;

    void Begin(bool additive, Texture? texture, Matrix4x4 viewProjection)
    {
        if (_kind != (additive, texture) || _count > Most)
            Finish(viewProjection);
        _kind = (additive, texture);
    }

    /// <summary>A buffer that this frame hasn't used yet. If a buffer is overwritten right after a draw call, the driver may wait until
    /// the graphics card has finished that call.</summary>
    QuadBuffer NextBuffer()
    {
        if (_used.Frame != Clock.Frame)
            _used = (Clock.Frame, 0);
        if (_used.Count == _buffers.Count)
            _buffers.Add(new());
        return _buffers[_used.Count++];
    }

    void Finish(Matrix4x4 viewProjection)
    {
        if (_count == 0)
            return;
        var quads = NextBuffer();
        quads.Fill(_corners, _count);
        // The library resets the shader when the blend mode changes.
        Rlgl.SetBlendMode(_kind.Additive ? BlendMode.Additive : BlendMode.Alpha);
        _shader.Use();
        _shader.Set("uViewProjection", viewProjection);
        _shader.Set("uUseTexture", _kind.Texture is null ? 0f : 1f);
        if (_kind.Texture is { } texture)
            _shader.Set("uTexture", 0, GpuTextures.Of(texture));
        Rlgl.EnableColorBlend();
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        quads.Draw(_count);
        Rlgl.SetBlendMode(BlendMode.Alpha);
        _count = 0;
    }
}
