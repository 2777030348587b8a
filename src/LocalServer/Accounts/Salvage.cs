using System.Buffers.Binary;
using System.Numerics;
using System.Text;

namespace Vandor.LocalServer;

/// <summary>A database record: its name, version and content. An empty body marks a removed record.</summary>
public sealed record Kept(string Name, long Version, byte[] Body)
{
    /// <summary>Checksum of the record: one half for name and version, the other for the body.</summary>
    public long Seal => SealOf(Name, Version) << 32 | Sum(Body);

    internal static long SealOf(string name, long version) => Sum(Encoding.UTF8.GetBytes($"{name} {version}"));

    internal static uint Sum(ReadOnlySpan<byte> bytes)
    {
        var sum = ~0u;
        for (; bytes.Length >= 8; bytes = bytes[8..])
            sum = BitOperations.Crc32C(sum, BinaryPrimitives.ReadUInt64LittleEndian(bytes));
        foreach (var one in bytes)
            sum = BitOperations.Crc32C(sum, one);
        return ~sum;
    }
}

/// <summary>A record's version and checksum.</summary>
public readonly record struct Form(long Version, long Seal);

/// <summary>Recovers records from the bytes of damaged database files. It doesn't rely on the files' structure: it tries to read a record
/// wherever one could begin, and the checksum tells whether it is whole. If a record is found in several versions, in whichever files, the
/// newest counts.</summary>
sealed class Salvage
{
    const int PageSize = Database.PageSize,
        LogHead = 32,
        FrameHead = 24,
        Link = 4;

    // How much of a record that is too long for its page stays in that page; the rest is in a chain of overflow pages.
    const int Longest = PageSize - 35,
        Shortest = (PageSize - 12) * 32 / 255 - 23;

    readonly Dictionary<string, Kept> _found = new(StringComparer.Ordinal);
    readonly Dictionary<string, Form> _newest = new(StringComparer.Ordinal);
    readonly Dictionary<uint, ReadOnlyMemory<byte>> _pages = [];
    readonly List<ReadOnlyMemory<byte>> _scanned = [];

    public IEnumerable<Kept> Found => _found.Values.OrderBy(record => record.Version);

    /// <summary>The newest version of each record that was seen, even if only its name and version could be read.</summary>
    public IReadOnlyDictionary<string, Form> Newest => _newest;

    /// <summary>Names of the records that are newer here than in <paramref name="others"/>, even if only their version could be
    /// read.</summary>
    public IEnumerable<string> NewerThan(IReadOnlyDictionary<string, Form> others) =>
        _newest
            .Where(entry => !others.TryGetValue(entry.Key, out var other) || IsNewer(entry.Key, entry.Value, other))
            .Select(entry => entry.Key);

    /// <summary>Two files that were used separately may have reached the same version number with different records. Then only a complete
    /// record counts as newer, since a half overwritten one has a different checksum, too.</summary>
    bool IsNewer(string name, Form form, Form other) =>
        form.Version > other.Version
        || form.Version == other.Version && form.Seal != other.Seal && _found.GetValueOrDefault(name)?.Version == form.Version;

    /// <summary>Names of the records whose last version couldn't be recovered.</summary>
    public IEnumerable<string> Missed =>
        _newest
            .Where(entry => _found.GetValueOrDefault(entry.Key) is not { } found || found.Version < entry.Value.Version)
            .Select(entry => entry.Key);

    /// <summary>Reads all sound records of a database file and its log.</summary>
    public void Take(byte[] file, byte[] log)
    {
        _pages.Clear();
        _scanned.Clear();
        for (var at = 0; at + PageSize <= file.Length; at += PageSize)
            Add((uint)(at / PageSize) + 1, file.AsMemory(at, PageSize), isSound: true);
        var waiting = new List<(uint Number, ReadOnlyMemory<byte> Page, bool IsSound)>();
        foreach (var (at, isSound) in Frames(log))
        {
            waiting.Add((Number(log, at), log.AsMemory(at + FrameHead, PageSize), isSound));
            // A transaction ends with a frame that tells the file's length. Without that frame it was never completed, and its pages are
            // ignored.
            if (isSound && Number(log, at + 4) == 0)
                continue;
            foreach (var (number, page, sound) in waiting)
                Add(number, page, sound);
            waiting.Clear();
        }
        foreach (var page in _scanned)
            for (var at = 0; at < PageSize - 8; at++)
                TryRead(page.Span, at);
    }

    void Add(uint number, ReadOnlyMemory<byte> page, bool isSound)
    {
        _scanned.Add(page);
        if (isSound)
            _pages[number] = page;
    }

    /// <summary>Whether the log is undamaged. At a wrong byte SQLite silently ignores the rest of the log, so this is checked
    /// first.</summary>
    public static bool IsWhole(byte[] log) =>
        log.Length < LogHead
        || IsHeadWhole(log) && Frames(log).All(frame => frame.IsSound && log.AsSpan(frame.At + 8, 8).SequenceEqual(log.AsSpan(16, 8)));

    static bool IsHeadWhole(byte[] log) => SumOf(log.AsSpan(0, 24), default) == SumAt(log, 24);

    /// <summary>The log's frames, with one page each. A frame's checksum builds on the one before; after a damaged frame it proves nothing,
    /// and only the records' own checksums count.</summary>
    static IEnumerable<(int At, bool IsSound)> Frames(byte[] log)
    {
        var isHeadWhole = log.Length >= LogHead && IsHeadWhole(log);
        var (sum, isProved) = (isHeadWhole ? SumAt(log, 24) : default, isHeadWhole);
        for (var at = LogHead; at + FrameHead + PageSize <= log.Length; at += FrameHead + PageSize)
        {
            // Frames left over from before the log was restarted have an older salt in their header.
            if (isHeadWhole && Number(log, 16) - Number(log, at + 8) is > 0 and < 1000 && Number(log, at + 12) != Number(log, 20))
                yield break;
            var isSound = SumOf(log.AsSpan(at + FrameHead, PageSize), SumOf(log.AsSpan(at, 8), sum)) == SumAt(log, at + 16);
            sum = SumAt(log, at + 16);
            yield return (at, isSound || !isProved);
            isProved = isSound;
        }
    }

    static uint Number(ReadOnlySpan<byte> bytes, int at) => BinaryPrimitives.ReadUInt32BigEndian(bytes[at..]);

    static (uint, uint) SumAt(byte[] log, int at) => (Number(log, at), Number(log, at + 4));

    static (uint, uint) SumOf(ReadOnlySpan<byte> bytes, (uint, uint) sum)
    {
        var (one, two) = sum;
        for (; bytes.Length >= 8; bytes = bytes[8..])
        {
            one += BinaryPrimitives.ReadUInt32LittleEndian(bytes) + two;
            two += BinaryPrimitives.ReadUInt32LittleEndian(bytes[4..]) + one;
        }
        return (one, two);
    }

    /// <summary>Tries to read a record or an index entry at this byte. A row begins with the length of its header, followed by the types of
    /// its columns: null (the row's number), name, version, seal and body. An index entry has name, version, seal and the row's
    /// number.</summary>
    void TryRead(ReadOnlySpan<byte> page, int start)
    {
        var at = start + 1;
        var head = start + page[start];
        if (page[start] is < 5 or > 14 || head > PageSize)
            return;
        var isRow = page[at] == 0;
        if (isRow)
            at++;
        if (!Varint(page, ref at, out var name) || name < 13 || name % 2 == 0 || !Varint(page, ref at, out var version))
            return;
        if (!Varint(page, ref at, out var seal) || !Varint(page, ref at, out var last) || at != head)
            return;
        name = (name - 13) / 2;
        if (WidthOf(version) < 0 || WidthOf(seal) < 0 || head + name + WidthOf(version) + WidthOf(seal) > PageSize)
            return;
        var text = Encoding.UTF8.GetString(page.Slice(at, (int)name));
        at += (int)name;
        var (isNew, sealedBy) = (Integer(page, ref at, version), Integer(page, ref at, seal));
        if ((uint)(sealedBy >> 32) != Kept.SealOf(text, isNew))
            return;
        if (isNew > _newest.GetValueOrDefault(text).Version)
            _newest[text] = new(isNew, sealedBy);
        if (!isRow || last < 13 || last % 2 == 0 || _found.TryGetValue(text, out var other) && other.Version >= isNew)
            return;
        var length = (last - 13) / 2;
        if (Body(page, start, at, length) is { } body && new Kept(text, isNew, body) is var kept && kept.Seal == sealedBy)
        {
            _found[text] = kept;
            if (_newest.GetValueOrDefault(text).Version == isNew)
                _newest[text] = new(isNew, sealedBy);
        }
    }

    byte[]? Body(ReadOnlySpan<byte> page, int start, int at, long length)
    {
        var whole = at - start + length;
        if (length > (long)_scanned.Count * PageSize)
            return null;
        var here = whole;
        if (whole > Longest)
        {
            here = Shortest + (whole - Shortest) % (PageSize - Link);
            if (here > Longest)
                here = Shortest;
        }
        here -= at - start;
        if (here < 0 || at + here + (whole > Longest ? Link : 0) > PageSize)
            return null;
        var body = new byte[length];
        page.Slice(at, (int)here).CopyTo(body);
        var next = whole > Longest ? Number(page, at + (int)here) : 0;
        for (var done = (int)here; done < length; )
        {
            if (!_pages.TryGetValue(next, out var further))
                return null;
            next = Number(further.Span, 0);
            var piece = Math.Min(PageSize - Link, (int)length - done);
            further.Span.Slice(Link, piece).CopyTo(body.AsSpan(done));
            done += piece;
        }
        return body;
    }

    static bool Varint(ReadOnlySpan<byte> page, ref int at, out long value)
    {
        value = 0;
        for (var count = 0; count < 5 && at < PageSize; count++)
        {
            var one = page[at++];
            value = value << 7 | (uint)(one & 0x7f);
            if (one < 0x80)
                return true;
        }
        return false;
    }

    static int WidthOf(long kind) =>
        kind switch
        {
            >= 1 and <= 4 => (int)kind,
            5 => 6,
            6 => 8,
            8 or 9 => 0,
            _ => -1,
        };

    static long Integer(ReadOnlySpan<byte> page, ref int at, long kind)
    {
        if (kind is 8 or 9)
            return kind - 8;
        var width = WidthOf(kind);
        long value = (sbyte)page[at];
        for (var i = 1; i < width; i++)
            value = value << 8 | page[at + i];
        at += width;
        return value;
    }
}
