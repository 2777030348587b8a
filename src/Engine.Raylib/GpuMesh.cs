using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>A mesh in graphics memory. Posed meshes keep their own moving positions and normals.</summary>
sealed unsafe class GpuMesh
{
    const int FloatType = 0x1406,
        ByteType = 0x1401;

    // The places that the drawing library gives these names in every shader.
    const uint Position = 0,
        TexturePlace = 1,
        Normal = 2,
        ColorPlace = 3;

    static readonly ConcurrentQueue<(uint Array, uint[] Buffers)> Unused = new();

    readonly uint _array;
    readonly uint[] _buffers;
    readonly int _count,
        _coarse;
    readonly bool _indexed;
    readonly Faces? _faces,
        _coarseFaces;

    ~GpuMesh() => Unused.Enqueue((_array, _buffers));

    public static void FreeUnused()
    {
        while (Unused.TryDequeue(out var item))
        {
            Rlgl.UnloadVertexArray(item.Array);
            foreach (var buffer in item.Buffers)
                Rlgl.UnloadVertexBuffer(buffer);
        }
    }

    public GpuMesh(Mesh mesh, bool moves)
    {
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        // Indices have 16 bits in the drawing library; larger meshes are drawn corner by corner.
        _indexed = mesh.Positions.Length <= ushort.MaxValue;
        T[] Spread<T>(T[] values) => _indexed || values.Length == 0 ? values : [.. mesh.Triangles.Select(index => values[index])];
        var colors =
            mesh.Colors.Length == mesh.Positions.Length ? mesh.Colors : [.. Enumerable.Repeat(uint.MaxValue, mesh.Positions.Length)];
        var places =
            mesh.TexturePlaces.Length == mesh.Positions.Length ? mesh.TexturePlaces : new System.Numerics.Vector2[mesh.Positions.Length];
        var normals = mesh.Normals.Length == mesh.Positions.Length ? mesh.Normals : new System.Numerics.Vector3[mesh.Positions.Length];
        var buffers = new List<uint>
        {
            Attach(Position, 3, FloatType, false, Spread(mesh.Positions), moves),
            Attach(Normal, 3, FloatType, false, Spread(normals), moves),
            Attach(TexturePlace, 2, FloatType, false, Spread(places), false),
            Attach(ColorPlace, 4, ByteType, true, Spread(colors), false),
        };
        _count = mesh.Triangles.Length;
        if (_indexed)
        {
            _coarse = mesh.Coarse.Length;
            var indices = new ushort[_count + _coarse];
            for (var i = 0; i < indices.Length; i++)
                indices[i] = (ushort)(i < _count ? mesh.Triangles[i] : mesh.Coarse[i - _count]);
            if (!moves && _count > 3000)
            {
                _faces = new(mesh.Positions, indices[.._count]);
                if (_coarse > 0)
                    _coarseFaces = new(mesh.Positions, indices[_count..]);
                Array.Resize(ref indices, indices.Length * 2);
            }
            fixed (ushort* data = indices)
                buffers.Add(Rlgl.LoadVertexBufferElement(data, indices.Length * 2, _faces is not null));
        }
        _buffers = [.. buffers];
        Rlgl.DisableVertexArray();
    }

    static uint Attach<T>(uint place, int parts, int type, bool normalized, T[] values, bool moves)
        where T : unmanaged
    {
        uint buffer;
        fixed (T* data = values)
            buffer = Rlgl.LoadVertexBuffer(data, values.Length * sizeof(T), moves);
        Rlgl.SetVertexAttribute(place, parts, type, normalized, 0, 0);
        Rlgl.EnableVertexAttribute(place);
        return buffer;
    }

    public void Move(System.Numerics.Vector3[] positions, System.Numerics.Vector3[] normals, int count)
    {
        fixed (void* data = positions)
            Rlgl.UpdateVertexBuffer(_buffers[0], data, count * 12, 0);
        fixed (void* data = normals)
            Rlgl.UpdateVertexBuffer(_buffers[1], data, count * 12, 0);
    }

    public void DrawCoarse()
    {
        if (_coarse == 0)
        {
            Draw();
            return;
        }
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArrayElements(_count, _coarse, null);
    }

    /// <param name="corners">Only the first ones.</param>
    public void Draw(int corners = int.MaxValue)
    {
        Rlgl.EnableVertexArray(_array);
        if (_indexed)
            Rlgl.DrawVertexArrayElements(0, Math.Min(corners, _count), null);
        else
            Rlgl.DrawVertexArray(0, Math.Min(corners, _count));
    }

    /// <summary>Only what can be seen from a place in the mesh's own space.</summary>
    public void DrawSeen(int view, System.Numerics.Vector3 eye, float slack, Func<Bounds, bool> sees, bool coarse)
    {
        if ((coarse ? _coarseFaces : _faces) is not { } faces)
        {
            if (coarse)
                DrawCoarse();
            else
                Draw();
            return;
        }
        var at = _count + _coarse + (coarse ? _count : 0);
        Rlgl.EnableVertexArray(_array);
        if (faces.Look(view, eye, slack, sees) && faces.Count > 0)
            fixed (ushort* data = faces.Seen)
                Rlgl.UpdateVertexBufferElements(_buffers[^1], data, faces.Count * 2, at * 2);
        if (faces.Count > 0)
            Rlgl.DrawVertexArrayElements(at, faces.Count, null);
    }

    public static GpuMesh Of(Mesh mesh)
    {
        if (mesh.Native is GpuMesh known)
            return known;
        var made = new GpuMesh(mesh, moves: false);
        mesh.Native = made;
        return made;
    }
}

/// <summary>Quads that change often: position, texture place and colour of each corner in one buffer.</summary>
sealed unsafe class QuadBuffer
{
    const int FloatType = 0x1406,
        ByteType = 0x1401,
        MostQuads = 16_000;
    static uint _indices;

    uint _array,
        _buffer;
    public int Version;
    int _capacity;

    /// <summary>Shared by all: two triangles a quad.</summary>
    static uint Indices()
    {
        if (_indices != 0)
            return _indices;
        var indices = new ushort[MostQuads * 6];
        for (var i = 0; i < MostQuads; i++)
            (indices[i * 6], indices[i * 6 + 1], indices[i * 6 + 2], indices[i * 6 + 3], indices[i * 6 + 4], indices[i * 6 + 5]) = (
                (ushort)(i * 4),
                (ushort)(i * 4 + 1),
                (ushort)(i * 4 + 2),
                (ushort)(i * 4),
                (ushort)(i * 4 + 2),
                (ushort)(i * 4 + 3)
            );
        fixed (ushort* data = indices)
            _indices = Rlgl.LoadVertexBufferElement(data, indices.Length * 2, false);
        return _indices;
    }

    public void Fill(UI.UIVertex[] vertices, int count)
    {
        if (count > _capacity)
        {
            if (_array != 0)
            {
                Rlgl.UnloadVertexBuffer(_buffer);
                Rlgl.UnloadVertexArray(_array);
            }
            _capacity = Math.Max(64, (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)count));
            _array = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(_array);
            _buffer = Rlgl.LoadVertexBuffer(null, _capacity * sizeof(UI.UIVertex), true);
            var size = sizeof(UI.UIVertex);
            Rlgl.SetVertexAttribute(0, 3, FloatType, false, size, 0);
            Rlgl.SetVertexAttribute(1, 2, FloatType, false, size, 12);
            Rlgl.SetVertexAttribute(3, 4, ByteType, true, size, 20);
            Rlgl.EnableVertexAttribute(0);
            Rlgl.EnableVertexAttribute(1);
            Rlgl.EnableVertexAttribute(3);
            Rlgl.EnableVertexBufferElement(Indices());
            Rlgl.DisableVertexArray();
        }
        fixed (void* data = vertices)
            Rlgl.UpdateVertexBuffer(_buffer, data, count * sizeof(UI.UIVertex), 0);
    }

    public void Draw(int vertices)
    {
        if (vertices == 0)
            return;
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArrayElements(0, Math.Min(vertices / 4, MostQuads) * 6, null);
    }
}
