using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Many small meshes combined into one, at their current positions. Meshes that look alike are drawn with a single call, since
/// each draw call costs a driver as much as hundreds of triangles, and an entity has several parts.</summary>
/// <param name="bare">Whether only positions are needed, as for shadows.</param>
sealed unsafe class Crowd(bool bare = false)
{
    readonly Part<Vector3> _positions = new(GpuMesh.Position, 3),
        _normals = new(GpuMesh.Normal, 3);
    readonly Part<Vector2> _places = new(GpuMesh.TexturePlace, 2);
    readonly Part<uint> _colors = new(GpuMesh.ColorPlace, 4);
    ushort[] _indices = new ushort[16_384];
    int _count,
        _used,
        _room,
        _roomForIndices;
    uint _array,
        _elements;

    /// <summary>Number of indices, three for each triangle.</summary>
    public int Count => _used;

    public void Clear() => (_count, _used) = (0, 0);

    /// <summary>Whether another mesh fits in: indices have 16 bits.</summary>
    public bool HasRoomFor(Mesh mesh, int form) => _count + mesh.VerticesOf(form) <= ushort.MaxValue;

    /// <param name="viewer">The position from which the meshes are seen (W is 1) or the direction towards the viewer (W is 0). Triangles
    /// that face away are left out; with a default value, none are.</param>
    public void Add(MeshRenderer renderer, int form, Vector4 viewer)
    {
        var (mesh, first) = (renderer.Mesh!, _count);
        _count += mesh.VerticesOf(form);
        var positions = _positions.Room(first, _count);
        var normals = bare ? default : _normals.Room(first, _count);
        if (renderer is SkinnedRenderer { Mesh.IsSkinned: true } body)
        {
            body.Pose(form);
            body.PosedPositions.AsSpan(0, positions.Length).CopyTo(positions);
            body.PosedNormals.AsSpan(0, normals.Length).CopyTo(normals);
        }
        else
        {
            var world = renderer.Transform.World;
            for (var i = 0; i < positions.Length; i++)
                positions[i] = Vector3.Transform(mesh.Positions[i], world);
            for (var i = 0; i < normals.Length; i++)
                normals[i] = Vector3.TransformNormal(mesh.Normals[i], world);
        }
        if (!bare)
        {
            Copy(mesh.TexturePlaces, _places.Room(first, _count), default);
            Copy(mesh.Colors, _colors.Room(first, _count), uint.MaxValue);
        }
        AddTriangles(mesh.TrianglesOf(form), first, positions, viewer);
    }

    static void Copy<T>(T[] values, Span<T> to, T otherwise)
    {
        if (values.Length >= to.Length)
            values.AsSpan(0, to.Length).CopyTo(to);
        else
            to.Fill(otherwise);
    }

    void AddTriangles(int[] corners, int first, ReadOnlySpan<Vector3> positions, Vector4 viewer)
    {
        if (_indices.Length < _used + corners.Length)
            Array.Resize(ref _indices, Math.Max(_indices.Length * 2, _used + corners.Length));
        var indices = _indices.AsSpan(_used, corners.Length);
        var (eye, used) = (new Vector3(viewer.X, viewer.Y, viewer.Z), 0);
        for (var i = 0; i + 2 < corners.Length; i += 3)
        {
            var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
            var p = positions[a];
            // Always write the triangle, but advance only if it is visible. This avoids a branch.
            (indices[used], indices[used + 1], indices[used + 2]) = ((ushort)(first + a), (ushort)(first + b), (ushort)(first + c));
            used += Faces.CornersOf(Vector3.Dot(Vector3.Cross(positions[b] - p, positions[c] - p), eye - p * viewer.W));
        }
        _used += used;
    }

    /// <summary>Uploads what was added, and draws it.</summary>
    public void Draw()
    {
        Upload();
        Draw(0, _used);
    }

    /// <summary>Draws a range of the uploaded indices.</summary>
    public void Draw(int first, int count)
    {
        if (count == 0)
            return;
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArrayElements(first, count, null);
    }

    public void Upload()
    {
        if (_used == 0)
            return;
        if (_room < _count || _roomForIndices < _used)
            MakeRoom();
        Rlgl.EnableVertexArray(_array);
        _positions.Upload(_count);
        if (!bare)
        {
            _normals.Upload(_count);
            _places.Upload(_count);
            _colors.Upload(_count);
        }
        fixed (void* data = _indices)
            Rlgl.UpdateVertexBufferElements(_elements, data, _used * sizeof(ushort), 0);
    }

    void MakeRoom()
    {
        if (_array != 0)
        {
            Rlgl.UnloadVertexArray(_array);
            Rlgl.UnloadVertexBuffer(_elements);
        }
        (_room, _roomForIndices) = (_positions.Length, _indices.Length);
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _positions.Attach();
        if (!bare)
        {
            _normals.Attach();
            _places.Attach();
            _colors.Attach();
        }
        _elements = Rlgl.LoadVertexBufferElement(null, _roomForIndices * sizeof(ushort), true);
    }

    /// <summary>Buffer for one vertex attribute.</summary>
    sealed class Part<T>(uint place, int parts)
        where T : unmanaged
    {
        T[] _values = new T[4096];
        uint _buffer;

        public int Length => _values.Length;

        public Span<T> Room(int first, int end)
        {
            if (_values.Length < end)
                Array.Resize(ref _values, Math.Max(_values.Length * 2, end));
            return _values.AsSpan(first, end - first);
        }

        public void Upload(int count)
        {
            fixed (void* data = _values)
                Rlgl.UpdateVertexBuffer(_buffer, data, count * sizeof(T), 0);
        }

        public void Attach()
        {
            if (_buffer != 0)
                Rlgl.UnloadVertexBuffer(_buffer);
            _buffer = Rlgl.LoadVertexBuffer(null, _values.Length * sizeof(T), true);
            var isColor = typeof(T) == typeof(uint);
            Rlgl.SetVertexAttribute(place, parts, isColor ? GpuMesh.ByteType : GpuMesh.FloatType, isColor, 0, 0);
            Rlgl.EnableVertexAttribute(place);
        }
    }
}

/// <summary>All small meshes of a frame, grouped by shader and look. They are uploaded together, since the driver may have to finish
/// earlier draw calls before each upload.</summary>
sealed class Crowds
{
    const int MostOfAThing = 600;

    readonly record struct Kind(GpuShader Shader, Look Look, List<(MeshRenderer Renderer, int Form)> Members);

    readonly Crowd _crowd = new();
    readonly List<Kind> _kinds = [];
    readonly Stack<List<(MeshRenderer, int)>> _spare = new();

    // Ranges of indices: the kind that each belongs to, and where it ends.
    readonly List<(int Kind, int End)> _runs = [];

    public void Clear()
    {
        foreach (var kind in _kinds)
        {
            kind.Members.Clear();
            _spare.Push(kind.Members);
        }
        _kinds.Clear();
    }

    /// <summary>Whether a mesh is drawn faster together with others, because it is small or changes in each frame.</summary>
    public static bool Suits(MeshRenderer renderer, Material material, int form) =>
        (renderer is SkinnedRenderer || renderer.Mesh!.VerticesOf(form) <= MostOfAThing)
        && renderer.Properties is null
        && material.MainTexture is null
        && !material.Keywords.Contains("TwoSided")
        && !material.Shader.EndsWith("[Outline]", StringComparison.Ordinal);

    public void Add(GpuShader shader, Look look, MeshRenderer renderer, int form)
    {
        var at = 0;
        while (at < _kinds.Count && !(_kinds[at].Shader == shader && _kinds[at].Look == look))
            at++;
        if (at == _kinds.Count)
            _kinds.Add(new(shader, look, _spare.TryPop(out var members) ? members : []));
        _kinds[at].Members.Add((renderer, form));
    }

    /// <param name="viewer">See <see cref="Crowd.Add"/>.</param>
    public void Draw(Vector4 viewer, Vector3? focus)
    {
        _crowd.Clear();
        for (var kind = 0; kind < _kinds.Count; kind++)
        {
            foreach (var (renderer, form) in _kinds[kind].Members)
            {
                if (!_crowd.HasRoomFor(renderer.Mesh!, form))
                {
                    _runs.Add((kind, _crowd.Count));
                    DrawRuns(focus);
                    _crowd.Clear();
                }
                _crowd.Add(renderer, form, viewer);
            }
            _runs.Add((kind, _crowd.Count));
        }
        DrawRuns(focus);
    }

    void DrawRuns(Vector3? focus)
    {
        _crowd.Upload();
        var first = 0;
        foreach (var (kind, end) in _runs)
        {
            var (shader, look, _) = _kinds[kind];
            shader.Use();
            look.Apply(shader, focus);
            shader.Set("uModel", Matrix4x4.Identity);
            shader.Set("uUseTexture", 0f);
            shader.Set("uTexturePlace", new Vector4(1, 1, 0, 0));
            shader.Set("uTwirl", 0f);
            _crowd.Draw(first, end - first);
            first = end;
        }
        _runs.Clear();
    }
}
