/*
 * Converts textures, sprite atlases, meshes and sounds to and from bytes, and parses materials
 * from text. Each binary form is an unlabelled sequence of fields, so a change to a writer needs
 * the same change in its reader. An atlas ends with an embedded texture that goes through the same
 * code as a separate one, while meshes and sounds share WriteArray and ReadArray. Readers take the
 * asset's name from the source string. Materials get their textures through Resources.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Vandor.Engine.UI;

namespace Vandor.Engine;

/// <summary>Readers and writers for the binary and text forms of plain assets, shared by the client and the content builder.</summary>
public static class AssetFiles
{
    /// <summary>
    /// At the largest size, 8192 x 8192 x 4 is 268,435,456 bytes, so the size computation in
    /// ReadTexture can't overflow an int.
    /// </summary>
    const int LargestTexture = 8192,
        MostVertices = 4_000_000;

    /// <summary>
    /// The stream wraps the given array instead of copying it. Disposing the reader also disposes
    /// the stream.
    /// </summary>
    public static BinaryReader Reader(byte[] bytes) => new(new MemoryStream(bytes, writable: false), Encoding.UTF8);

    public static void WriteTexture(
        BinaryWriter writer,
        int width,
        int height,
        ReadOnlySpan<byte> rgba,
        bool smooth = true,
        bool repeat = false
    )
    {
        writer.Write(width);
        writer.Write(height);
        // Bit 0 means smooth and bit 1 repeat, so the defaults give 1 and both together 3.
        writer.Write((byte)((smooth ? 1 : 0) | (repeat ? 2 : 0)));
        // No length is written. The reader expects width * height * 4 bytes, so a 2 x 2 texture
        // needs exactly 16.
        writer.Write(rgba);
    }

    static Texture ReadTexture(BinaryReader reader, string source, bool onlyShown)
    {
        var (width, height, flags) = (reader.ReadInt32(), reader.ReadInt32(), reader.ReadByte());
        if (width is <= 0 or > LargestTexture || height is <= 0 or > LargestTexture)
            throw new InvalidDataException($"invalid texture size {width} x {height}");
        var pixels = reader.ReadBytes(width * height * 4);
        // ReadBytes returns a shorter array at the end of the stream instead of throwing, so
        // missing pixels have to be detected here.
        if (pixels.Length < width * height * 4)
            throw new InvalidDataException("the texture is incomplete");
        // The name starts after the last bar or slash: "ui|icons/sword" gives "sword". A source
        // with neither is used whole.
        return new Texture(width, height, pixels)
        {
            Name = source[(source.LastIndexOfAny(['|', '/']) + 1)..],
            Smooth = (flags & 1) != 0,
            Repeat = (flags & 2) != 0,
            OnlyShown = onlyShown,
        };
    }

    public static Texture ReadTexture(byte[] bytes, string source)
    {
        using var reader = Reader(bytes);
        return ReadTexture(reader, source, onlyShown: false);
    }

    public static void WriteAtlas(
        BinaryWriter writer,
        IReadOnlyCollection<AtlasSprite> sprites,
        int width,
        int height,
        ReadOnlySpan<byte> rgba
    )
    {
        writer.Write(sprites.Count);
        foreach (var s in sprites)
        {
            writer.Write(s.Name);
            // Each number takes 16 bits, which is ample for places in a texture of up to 8192
            // pixels. The order must match the constructor arguments in ReadAtlas.
            foreach (var number in (ReadOnlySpan<int>)[s.X, s.Y, s.Width, s.Height, s.Left, s.Top, s.Right, s.Bottom])
                writer.Write((short)number);
            writer.Write(s.PixelsPerUnit);
        }
        // Relies on the default flags, so an atlas is stored as smooth and not repeating.
        WriteTexture(writer, width, height, rgba);
    }

    public static Atlas ReadAtlas(byte[] bytes, string source)
    {
        using var reader = Reader(bytes);
        var atlas = new Atlas();
        for (var count = reader.ReadInt32(); count > 0; count--)
        {
            var name = reader.ReadString();
            // Each call consumes the next 16-bit number. Arguments are evaluated from left to
            // right, so the eight calls below yield X, Y, Width, Height, Left, Top, Right and
            // Bottom.
            int Next() => reader.ReadInt16();
            atlas.Sprites[name] = new AtlasSprite(
                name,
                Next(),
                Next(),
                Next(),
                Next(),
                Next(),
                Next(),
                Next(),
                Next(),
                reader.ReadSingle()
            );
        }
        // The pixels follow the last sprite, so this works only after the loop has consumed them
        // all.
        atlas.Texture = ReadTexture(reader, source, onlyShown: true);
        atlas.Name = atlas.Texture.Name;
        return atlas;
    }

    /// <summary>
    /// Writes the element count, then the raw memory of the elements, so the layout of T is part of
    /// the format.
    /// </summary>
    static void WriteArray<T>(BinaryWriter writer, T[] values)
        where T : unmanaged
    {
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values.AsSpan()));
    }

    static T[] ReadArray<T>(BinaryReader reader)
        where T : unmanaged
    {
        var count = reader.ReadInt32();
        // The limit of 16,000,000 counts elements of whatever type is read, including the bytes of
        // an audio file.
        if (count is < 0 or > MostVertices * 4)
            throw new InvalidDataException($"invalid list length {count}");
        var values = new T[count];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }

    public static void WriteMesh(BinaryWriter writer, Mesh mesh)
    {
        WriteArray(writer, mesh.Positions);
        WriteArray(writer, mesh.Normals);
        WriteArray(writer, mesh.TexturePlaces);
        WriteArray(writer, mesh.Colors);
        WriteArray(writer, mesh.Triangles);
        // A single byte holds the count, which allows up to 255 coarse forms. Only their triangles
        // are stored, since they index the vertices of the full mesh.
        writer.Write((byte)mesh.Coarse.Length);
        foreach (var form in mesh.Coarse)
            WriteArray(writer, form.Triangles);
        WriteArray(writer, mesh.BoneIndices);
        WriteArray(writer, mesh.BoneWeights);
        WriteArray(writer, mesh.BindPoses);
        // The names have no count of their own. The reader expects one per bind pose, so both
        // arrays must be equally long.
        foreach (var name in mesh.BoneNames)
            writer.Write(name);
    }

    static CoarseForm[] ReadForms(BinaryReader reader)
    {
        var forms = new CoarseForm[reader.ReadByte()];
        for (var i = 0; i < forms.Length; i++)
            forms[i] = CoarseForm.Of(ReadArray<int>(reader));
        return forms;
    }

    public static Mesh ReadMesh(byte[] bytes, string source)
    {
        using var reader = Reader(bytes);
        var mesh = new Mesh
        {
            Name = source[(source.IndexOf('|') + 1)..],
            Positions = ReadArray<Vector3>(reader),
            Normals = ReadArray<Vector3>(reader),
            TexturePlaces = ReadArray<Vector2>(reader),
            Colors = ReadArray<uint>(reader),
            Triangles = ReadArray<int>(reader),
            Coarse = ReadForms(reader),
            BoneIndices = ReadArray<byte>(reader),
            BoneWeights = ReadArray<Vector4>(reader),
            BindPoses = ReadArray<Matrix4x4>(reader),
        };
        // Has to wait for the bind poses, whose number says how many names follow.
        mesh.BoneNames = new string[mesh.BindPoses.Length];
        for (var i = 0; i < mesh.BoneNames.Length; i++)
            mesh.BoneNames[i] = reader.ReadString();
        // Checks the full mesh and every coarse form. The cast to uint catches negative indices
        // too, as -1 becomes 4,294,967,295.
        foreach (var triangles in (int[][])[mesh.Triangles, .. mesh.Coarse.Select(form => form.Triangles)])
        foreach (var index in triangles)
            if ((uint)index >= (uint)mesh.Positions.Length)
                throw new InvalidDataException("a triangle uses a vertex that doesn't exist");
        foreach (var index in mesh.BoneIndices)
            if (index >= mesh.BoneNames.Length)
                throw new InvalidDataException("a vertex uses a bone that doesn't exist");
        mesh.FitBounds();
        return mesh;
    }

    /// <summary>Reads a material from lines such as "shader Standard", "texture bundle|name", "color rrggbb", "_Name 0.5" or "_Name
    /// 1,2,3,4".</summary>
    public static Material ReadMaterial(string text, string source)
    {
        var material = new Material { Name = source[(source.LastIndexOfAny(['|', '/']) + 1)..] };
        // Trimming also removes the carriage return of Windows line ends. Dropping empty entries
        // ensures that line[0] exists below.
        foreach (var line in text.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var space = line.IndexOf(' ');
            if (line[0] == '#' || space < 0)
                continue;
            // Only the first space separates, so a value may contain spaces itself.
            var (key, value) = (line[..space], line[(space + 1)..].Trim());
            // The order of the cases matters: fixed keys come first, and any other key is sorted
            // by the form of its value. A bar makes it a texture, four parts between commas a
            // vector ("_Name 1,2,3,4"), and the rest must be a single number.
            if (key == "shader")
                material.Shader = value;
            else if (key == "texture")
                material.MainTexture = (Texture?)Resources.LoadReference(value, typeof(Texture));
            else if (key == "color" && Color.TryParse(value, out var color))
                material.Color = color;
            else if (key == "order")
                material.DrawOrder = int.Parse(value, CultureInfo.InvariantCulture);
            else if (key == "keyword")
                material.Keywords.Add(value);
            else if (value.Contains('|'))
                material.Textures[key] = (Texture?)Resources.LoadReference(value, typeof(Texture));
            else if (value.Split(',') is [var x, var y, var z, var w])
                material.Vectors[key] = new Vector4(Number(x), Number(y), Number(z), Number(w));
            else
                material.Floats[key] = Number(value);
        }
        return material;

        // The invariant culture keeps "0.5" from being read differently on systems that use a
        // decimal comma.
        static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>Writes a sound: its length in seconds, then the whole audio file of each variant.</summary>
    public static void WriteAudio(BinaryWriter writer, float length, byte[][] takes)
    {
        writer.Write(length);
        // A byte holds the number of variants, so there can be at most 255.
        writer.Write((byte)takes.Length);
        foreach (var take in takes)
            WriteArray<byte>(writer, take);
    }

    public static AudioClip ReadAudio(byte[] bytes, string source)
    {
        using var reader = Reader(bytes);
        // Tuple elements are evaluated in order, so the length is read before the number of
        // variants.
        var (length, takes) = (reader.ReadSingle(), new byte[reader.ReadByte()][]);
        for (var i = 0; i < takes.Length; i++)
            takes[i] = ReadArray<byte>(reader);
        return new(takes, length) { Name = source[(source.LastIndexOfAny(['|', '/']) + 1)..] };
    }
}
