/*
 * Reads and writes one packed asset format: a 12-byte header (magic number, asset count, index
 * length), then an index, then the asset bytes back to back. Bundle loads the index when it is
 * opened and keeps the file handle, so a later read is a dictionary lookup followed by a read at a
 * fixed position. BundleWriter collects assets in sorted order, compresses those that gain from
 * it, and writes the layout that Bundle expects. The two classes share no code for the format, so
 * a change to the header, the index fields or the rule for compressed assets has to be made in
 * both.
 */
using System.IO.Compression;
using System.Text;
using Microsoft.Win32.SafeHandles;

namespace Vandor.Engine;

/// <summary>A packed, read-only set of assets. Each asset is read only when it is requested, on any thread.</summary>
public sealed class Bundle : IDisposable
{
    /// <summary>
    /// Packed is the number of bytes in the file and Length the number after unpacking. Equal
    /// values mean the asset is stored uncompressed.
    /// </summary>
    internal readonly record struct Entry(string Kind, string Name, long Offset, int Packed, int Length);

    const uint Magic = 0x4C444256; // "VBDL"
    /// <summary>
    /// ReadIndex checks these limits so that a damaged index can't start a huge loop or make Read
    /// allocate more than 268,435,456 bytes (256 &lt;&lt; 20) for unpacked content.
    /// </summary>
    const int MostEntries = 100_000,
        LongestAsset = 256 << 20;

    readonly SafeFileHandle _file;
    /// <summary>
    /// Filled by ReadIndex before Open returns and not changed afterwards, which is what lets
    /// several threads look up entries without a lock.
    /// </summary>
    readonly Dictionary<(string Kind, string Name), Entry> _entries = [];

    Bundle(string name, SafeFileHandle file) => (Name, _file) = (name, file);

    public string Name { get; }
    public IEnumerable<string> Names => _entries.Keys.Select(key => key.Name);

    /// <summary>Throws <see cref="InvalidDataException"/> if the file isn't a bundle or is truncated.</summary>
    public static Bundle Open(string path)
    {
        var file = File.OpenHandle(path);
        try
        {
            var bundle = new Bundle(Path.GetFileName(path), file);
            bundle.ReadIndex();
            return bundle;
        }
        catch
        {
            // The caller gets no Bundle to dispose when the index is bad, so the handle has to be
            // closed here.
            file.Dispose();
            throw;
        }
    }

    void ReadIndex()
    {
        var size = RandomAccess.GetLength(_file);
        var head = new byte[12];
        if (RandomAccess.Read(_file, head, 0) < 12 || BitConverter.ToUInt32(head) != Magic)
            throw new InvalidDataException("not a bundle");
        var indexLength = BitConverter.ToInt32(head, 8);
        // Checked before the array is allocated: the index must fit in what follows the 12 header
        // bytes.
        if (indexLength < 0 || indexLength > size - 12)
            throw new InvalidDataException("the index is incomplete");
        var index = new byte[indexLength];
        RandomAccess.Read(_file, index, 12);
        var count = BitConverter.ToInt32(head, 4);
        if (count is < 0 or > MostEntries)
            throw new InvalidDataException($"invalid number of assets {count}");
        using var reader = new BinaryReader(new MemoryStream(index), Encoding.UTF8);
        try
        {
            for (var i = 0; i < count; i++)
            {
                // Arguments are evaluated from left to right, so this is also the order of the
                // fields in the file. It must stay the same as in BundleWriter.Save.
                var entry = new Entry(reader.ReadString(), reader.ReadString(), reader.ReadInt64(), reader.ReadInt32(), reader.ReadInt32());
                if (entry.Offset < 0 || entry.Packed < 0 || entry.Length is < 0 or > LongestAsset || entry.Offset + entry.Packed > size)
                    throw new InvalidDataException($"{entry.Name} is outside the file");
                // Only the name is lowercased, so lookups ignore its case but not that of the
                // kind. If two entries end up with the same key, the later one wins.
                _entries[(entry.Kind, entry.Name.ToLowerInvariant())] = entry;
            }
        }
        catch (EndOfStreamException)
        {
            throw new InvalidDataException("the index is incomplete");
        }
    }

    public bool Contains(string kind, string name) => _entries.ContainsKey((kind, name.ToLowerInvariant()));

    /// <summary>The asset's bytes, or null if the bundle has no such asset.</summary>
    public byte[]? Read(string kind, string name)
    {
        if (!_entries.TryGetValue((kind, name.ToLowerInvariant()), out var entry))
            return null;
        var packed = new byte[entry.Packed];
        // The position is passed with each read, so parallel calls don't disturb one another
        // through a shared file position.
        if (RandomAccess.Read(_file, packed, entry.Offset) < packed.Length)
            throw new InvalidDataException($"{name} is incomplete");
        // This test is the only sign of compression; the format has no flag for it.
        if (entry.Packed == entry.Length)
            return packed;
        var content = new byte[entry.Length];
        using var unpacker = new DeflateStream(new MemoryStream(packed), CompressionMode.Decompress);
        // Fails with an EndOfStreamException if the data unpacks to fewer bytes than the index
        // promised.
        unpacker.ReadExactly(content);
        return content;
    }

    public void Dispose() => _file.Dispose();
}

/// <summary>An asset as stored in a bundle, possibly compressed, and its uncompressed length.</summary>
public readonly record struct PackedAsset(byte[] Bytes, int Length);

/// <summary>Collects assets and writes them as a bundle. The same assets always give the same bytes.</summary>
public sealed class BundleWriter
{
    /// <summary>
    /// Ordinal comparison by kind and then name fixes the order whatever the culture or the order
    /// of the Add calls, so equal assets give equal files.
    /// </summary>
    readonly SortedDictionary<(string Kind, string Name), PackedAsset> _assets = new(
        Comparer<(string, string)>.Create(
            (a, b) => string.CompareOrdinal(a.Item1, b.Item1) is not 0 and var order ? order : string.CompareOrdinal(a.Item2, b.Item2)
        )
    );

    public int Count => _assets.Count;
    public IReadOnlyDictionary<(string Kind, string Name), PackedAsset> Assets => _assets;

    public bool Has(string name) => _assets.Keys.Any(key => key.Name == name);

    /// <summary>
    /// The other overloads end here. Adding the same kind and name again replaces the earlier
    /// asset.
    /// </summary>
    public void Add(string kind, string name, PackedAsset asset) => _assets[(kind, name)] = asset;

    public void Add(string kind, string name, byte[] content) => Add(kind, name, Pack(content));

    public void Add(string kind, string name, string text) => Add(kind, name, Encoding.UTF8.GetBytes(text));

    public void Add(string kind, string name, Action<BinaryWriter> write)
    {
        using var memory = new MemoryStream();
        using (var writer = new BinaryWriter(memory, Encoding.UTF8))
            write(writer);
        Add(kind, name, memory.ToArray());
    }

    public void Save(string path)
    {
        // Builds the index with the first asset placed at start and each following one directly
        // behind the asset before it.
        byte[] Index(long start)
        {
            using var memory = new MemoryStream();
            using var writer = new BinaryWriter(memory, Encoding.UTF8);
            var at = start;
            foreach (var ((kind, name), asset) in _assets)
            {
                writer.Write(kind);
                writer.Write(name);
                writer.Write(at);
                writer.Write(asset.Bytes.Length);
                writer.Write(asset.Length);
                at += asset.Bytes.Length;
            }
            return memory.ToArray();
        }
        // Offsets have a fixed width, so the index is equally long for any start: the first pass
        // only measures it, the second writes the real offsets. One asset "text"/"a" takes 5 + 2 +
        // 8 + 4 + 4 = 23 bytes, so its data starts at 12 + 23 = 35.
        var index = Index(12 + Index(0).Length);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Write beside the old file and rename: a client that has the old bundle open can go on reading it.
        var written = path + ".new";
        using (var output = new BinaryWriter(File.Create(written)))
            Write(output);
        File.Move(written, path, overwrite: true);

        void Write(BinaryWriter output)
        {
            // Must equal Bundle.Magic. The count then lies at byte 4 and the index length at byte
            // 8, where ReadIndex looks for them.
            output.Write(0x4C444256u);
            output.Write(_assets.Count);
            output.Write(index.Length);
            output.Write(index);
            foreach (var asset in _assets.Values)
                output.Write(asset.Bytes);
        }
    }

    static PackedAsset Pack(byte[] content)
    {
        using var memory = new MemoryStream();
        // The packer must be disposed before memory is measured, because it writes its last bytes
        // only then; leaveOpen keeps memory usable afterwards.
        using (var packer = new DeflateStream(memory, CompressionLevel.Optimal, leaveOpen: true))
            packer.Write(content);
        // Readers tell a compressed asset by its shorter length, so one that doesn't get shorter is stored uncompressed.
        return new(memory.Length < content.Length ? memory.ToArray() : content, content.Length);
    }
}
