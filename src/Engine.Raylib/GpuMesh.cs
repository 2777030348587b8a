using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vandor.Engine.Window;

/// <summary>A mesh in graphics memory. Meshes that are deformed on the processor have buffers of their own for positions and
/// normals.</summary>
sealed unsafe class GpuMesh
{
    public const int FloatType = 0x1406,
        ByteType = 0x1401;

    // Attribute locations that the drawing library assigns to these names in every shader.
    public const uint Position = 0,
        TexturePlace = 1,
        Normal = 2,
        ColorPlace = 3,
        BonesPlace = 7,
        WeightsPlace = 8;

    readonly uint _array;
    readonly uint[] _buffers;
    readonly int _count;
    readonly bool _indexed;

    /// <summary>For each form, the range of its indices. The space from _seen on holds the indices of the visible triangles.</summary>
    readonly (int First, int Count, Faces? Faces)[] _forms;
    readonly int _seen;
    int _shown = -1;

    /// <summary>For a deformed mesh: the frame of the uploaded vertices, and their number.</summary>
    public (int Frame, int Vertices) Moment;

    ~GpuMesh()
    {
        var (array, buffers) = (_array, _buffers);
        Leftovers.Add(() =>
        {
            Rlgl.UnloadVertexArray(array);
            foreach (var buffer in buffers)
                Rlgl.UnloadVertexBuffer(buffer);
        });
    }

    /// <param name="isWhole">Whether the mesh is always drawn as a whole, so that nothing is prepared for hiding parts of it.</param>
    public GpuMesh(Mesh mesh, bool moves, bool isWhole = false)
    {
        _array = Rlgl.LoadVertexArray();
        Rlgl.EnableVertexArray(_array);
        // Indices have 16 bits in the drawing library, so larger meshes are drawn without indices.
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
        // Meshes with bones that aren't deformed on the processor are deformed by their shader.
        if (!moves && mesh.IsSkinned)
        {
            buffers.Add(Attach(BonesPlace, 4, ByteType, false, Spread(MemoryMarshal.Cast<byte, uint>(mesh.BoneIndices).ToArray()), false));
            buffers.Add(Attach(WeightsPlace, 4, FloatType, false, Spread(mesh.BoneWeights), false));
        }
        _count = mesh.Triangles.Length;
        _forms = new (int, int, Faces?)[_indexed ? mesh.Coarse.Length + 1 : 0];
        if (_indexed)
        {
            var indices = new List<ushort>();
            var splits = !moves && !isWhole && _count > 3000;
            for (var form = 0; form < _forms.Length; form++)
            {
                ushort[] corners = [.. mesh.TrianglesOf(form).Select(index => (ushort)index)];
                _forms[form] = (indices.Count, corners.Length, splits ? new(mesh.Positions, corners) : null);
                indices.AddRange(corners);
            }
            _seen = indices.Count;
            if (splits)
                CollectionsMarshal.SetCount(indices, _seen + _count * 2);
            fixed (ushort* data = CollectionsMarshal.AsSpan(indices))
                buffers.Add(Rlgl.LoadVertexBufferElement(data, indices.Count * 2, splits));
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

    /// <param name="corners">Draws only this many indices.</param>
    public void Draw(int corners = int.MaxValue)
    {
        Rlgl.EnableVertexArray(_array);
        if (_indexed)
            Rlgl.DrawVertexArrayElements(0, Math.Min(corners, _count), null);
        else
            Rlgl.DrawVertexArray(0, Math.Min(corners, _count));
    }

    /// <summary>Draws one of the mesh's forms; 0 is the finest.</summary>
    public void DrawForm(int form)
    {
        if (form >= _forms.Length)
        {
            Draw();
            return;
        }
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArrayElements(_forms[form].First, _forms[form].Count, null);
    }

    /// <summary>Draws only the triangles that the camera can see.</summary>
    /// <param name="clearing">The space to clear, if the mesh may reach into it. Then only the given share of the triangles is
    /// drawn.</param>
    public void DrawSeen(int form, Sight sight, float slack, Clearing? clearing, Share share)
    {
        var faces = _forms[form].Faces!;
        Rlgl.EnableVertexArray(_array);
        if ((faces.Look(sight.View, sight.Eye, slack, sight.Sees, clearing) || _shown != form) && faces.Count > 0)
            fixed (ushort* data = faces.Seen)
                Rlgl.UpdateVertexBufferElements(_buffers[^1], data, faces.Count * 2, _seen * 2);
        _shown = form;
        var (first, end) = share switch
        {
            Share.Firm => (0, faces.Firm),
            Share.Near => (faces.Whole, faces.Count),
            _ => (faces.Firm, faces.Whole),
        };
        if (end > first)
            Rlgl.DrawVertexArrayElements(_seen + first, end - first, null);
    }

    /// <summary>Whether <see cref="DrawSeen"/> can be used for a form.</summary>
    public bool KnowsFaces(int form) => form < _forms.Length && _forms[form].Faces is not null;

    public static GpuMesh Of(Mesh mesh)
    {
        if (mesh.Native is GpuMesh known)
            return known;
        var made = new GpuMesh(mesh, moves: false);
        mesh.Native = made;
        return made;
    }
}

/// <summary>Buffer for quads that change often. It holds position, texture coordinates and colour of each vertex.</summary>
sealed unsafe class QuadBuffer
{
    const int MostQuads = 16_000;
    static uint _indices;

    uint _array,
        _buffer;
    public int Version;
    int _capacity;

    ~QuadBuffer()
    {
        var (array, buffer) = (_array, _buffer);
        if (array != 0)
            Leftovers.Add(() => Free(array, buffer));
    }

    static void Free(uint array, uint buffer)
    {
        Rlgl.UnloadVertexBuffer(buffer);
        Rlgl.UnloadVertexArray(array);
    }

    /// <summary>Index buffer that all quad buffers share: two triangles for each quad.</summary>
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
                Free(_array, _buffer);
            _capacity = Math.Max(64, (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)count));
            _array = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(_array);
            _buffer = Rlgl.LoadVertexBuffer(null, _capacity * sizeof(UI.UIVertex), true);
            var size = sizeof(UI.UIVertex);
            Rlgl.SetVertexAttribute(GpuMesh.Position, 3, GpuMesh.FloatType, false, size, 0);
            Rlgl.SetVertexAttribute(GpuMesh.TexturePlace, 2, GpuMesh.FloatType, false, size, 12);
            Rlgl.SetVertexAttribute(GpuMesh.ColorPlace, 4, GpuMesh.ByteType, true, size, 20);
            Rlgl.EnableVertexAttribute(GpuMesh.Position);
            Rlgl.EnableVertexAttribute(GpuMesh.TexturePlace);
            Rlgl.EnableVertexAttribute(GpuMesh.ColorPlace);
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
