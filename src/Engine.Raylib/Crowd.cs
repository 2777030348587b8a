using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>Many small meshes, put into one buffer where they stand now. Those that look alike are drawn at once: each draw costs a driver as much
/// as hundreds of triangles, and a body has several parts.</summary>
sealed unsafe class Crowd
{
    [StructLayout(LayoutKind.Sequential)]
    record struct Corner(Vector3 Position, Vector3 Normal, Vector2 TexturePlace, uint Color);

    Corner[] _corners = new Corner[4096];
    ushort[] _indices = new ushort[16_384];
    int _count,
        _used,
        _room,
        _roomForIndices;
    uint _array,
        _buffer,
        _elements;

    /// <summary>How many corners of triangles are in it.</summary>
    public int Count => _used;

    public void Clear() => (_count, _used) = (0, 0);

    /// <summary>Indices have 16 bits.</summary>
    public bool HasRoomFor(Mesh mesh, int form) => _count + mesh.VerticesOf(form) <= ushort.MaxValue;

    /// <param name="viewer">Where they are seen from, with a 1; or from what side, with a 0. What looks away from there is left out;
    /// nothing is without it.</param>
    public void Add(MeshRenderer renderer, int form, Vector4 viewer)
    {
        var (mesh, first, vertices) = (renderer.Mesh!, _count, renderer.Mesh!.VerticesOf(form));
        if (_corners.Length < first + vertices)
            Array.Resize(ref _corners, Math.Max(_corners.Length * 2, first + vertices));
        var corners = _corners.AsSpan(first, vertices);
        if (renderer is SkinnedRenderer { Mesh.IsSkinned: true } body)
        {
            body.Pose(form);
            for (var i = 0; i < corners.Length; i++)
                (corners[i].Position, corners[i].Normal) = (body.PosedPositions[i], body.PosedNormals[i]);
        }
        else
        {
            var world = renderer.Transform.World;
            for (var i = 0; i < corners.Length; i++)
                (corners[i].Position, corners[i].Normal) = (
                    Vector3.Transform(mesh.Positions[i], world),
                    Vector3.TransformNormal(mesh.Normals[i], world)
                );
        }
        var (colored, lit) = (mesh.Colors.Length >= vertices, mesh.TexturePlaces.Length >= vertices);
        for (var i = 0; i < corners.Length; i++)
            (corners[i].Color, corners[i].TexturePlace) = (colored ? mesh.Colors[i] : uint.MaxValue, lit ? mesh.TexturePlaces[i] : default);
        _count += vertices;

        var triangles = mesh.TrianglesOf(form);
        if (_indices.Length < _used + triangles.Length)
            Array.Resize(ref _indices, Math.Max(_indices.Length * 2, _used + triangles.Length));
        var eye = new Vector3(viewer.X, viewer.Y, viewer.Z);
        for (var i = 0; i + 2 < triangles.Length; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            var p = corners[a].Position;
            // Written in any case, and kept only if it counts: faster than a branch that nobody can foretell.
            (_indices[_used], _indices[_used + 1], _indices[_used + 2]) = ((ushort)(first + a), (ushort)(first + b), (ushort)(first + c));
            _used += Vector3.Dot(Vector3.Cross(corners[b].Position - p, corners[c].Position - p), eye - p * viewer.W) >= 0 ? 3 : 0;
        }
    }

    /// <summary>Takes what was added to graphics memory, and draws it.</summary>
    public void Draw()
    {
        Upload();
        Draw(0, _used);
    }

    /// <summary>Draws some of what is in graphics memory.</summary>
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
        fixed (void* data = _corners)
            Rlgl.UpdateVertexBuffer(_buffer, data, _count * sizeof(Corner), 0);
        fixed (void* data = _indices)
            Rlgl.UpdateVertexBufferElements(_elements, data, _used * sizeof(ushort), 0);
    }

    void MakeRoom()
    {
        Free();
        (_room, _roomForIndices) = (_corners.Length, _indices.Length);
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        _buffer = Rlgl.LoadVertexBuffer(null, _room * sizeof(Corner), true);
        Attach(GpuMesh.Position, 3, GpuMesh.FloatType, 0);
        Attach(GpuMesh.Normal, 3, GpuMesh.FloatType, 12);
        Attach(GpuMesh.TexturePlace, 2, GpuMesh.FloatType, 24);
        Attach(GpuMesh.ColorPlace, 4, GpuMesh.ByteType, 32);
        _elements = Rlgl.LoadVertexBufferElement(null, _roomForIndices * sizeof(ushort), true);

        static void Attach(uint place, int parts, int type, int offset)
        {
            Rlgl.SetVertexAttribute(place, parts, type, type == GpuMesh.ByteType, sizeof(Corner), offset);
            Rlgl.EnableVertexAttribute(place);
        }
    }

    public void Free()
    {
        if (_array == 0)
            return;
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_buffer);
        Rlgl.UnloadVertexBuffer(_elements);
        _array = 0;
    }
}

/// <summary>All small meshes of a picture by their look. They go to graphics memory together, since a driver may first have to finish what it was
/// told.</summary>
sealed class Crowds
{
    const int MostOfAThing = 600;

    readonly record struct Kind(GpuShader Shader, Look Look, List<(MeshRenderer Renderer, int Form)> Members);

    readonly Crowd _crowd = new();
    readonly List<Kind> _kinds = [];
    readonly Stack<List<(MeshRenderer, int)>> _spare = new();

    // The kind of each run of corners, and where it ends.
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

    /// <summary>Whether a mesh is so small, or moves in itself, that it is better drawn with others.</summary>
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

    /// <param name="viewer">As <see cref="Crowd.Add"/> has it.</param>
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
            shader.Set("uOutline", 0f);
            shader.Set("uUseTexture", 0f);
            shader.Set("uTexturePlace", new Vector4(1, 1, 0, 0));
            shader.Set("uTwirl", 0f);
            _crowd.Draw(first, end - first);
            first = end;
        }
        _runs.Clear();
    }
}
