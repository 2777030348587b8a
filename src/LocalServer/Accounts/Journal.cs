using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>
/// Documents by name, in a file of all of them and a log of what has changed since. A change is one entry in the log, however many
/// documents it touches, so that a process that dies at any moment leaves either all of it or nothing.
/// </summary>
public sealed class Journal : IDisposable
{
    const int Head = 8;

    /// <summary>From this length on the log is folded into the file.</summary>
    const long LongestLog = 32 << 20;

    readonly string _path;
    readonly MemoryStream _entry = new();
    FileStream? _log;
    int _number,
        _unflushed;
    bool _mustFold;

    public OrderedDictionary<string, byte[]> Documents { get; } = new(StringComparer.Ordinal);

    /// <summary>What the file holds if it is from before there were documents.</summary>
    public byte[]? Older { get; }

    public Journal(string path)
    {
        _path = path;
        if (!File.Exists(path))
            return;
        try
        {
            var bytes = File.ReadAllBytes(path);
            using var file = JsonDocument.Parse(bytes);
            if (!file.RootElement.TryGetProperty("Documents", out var documents))
            {
                Older = bytes;
                return;
            }
            _number = file.RootElement.GetProperty("Log").GetInt32();
            foreach (var document in documents.EnumerateObject())
                Documents[document.Name] = JsonMarshal.GetRawUtf8Value(document.Value).ToArray();
        }
        catch (Exception error) when (error is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            // Whoever can mend it finds it; nothing overwrites it.
            var aside = path + ".damaged";
            File.Move(path, aside, overwrite: true);
            Log.Error($"The accounts in {path} can't be read ({error.Message}). They now lie in {aside}, and new ones begin.");
            return;
        }
        if (File.Exists(LogPath) && Replay(File.ReadAllBytes(LogPath)))
            Fold();
    }

    string LogPath => $"{_path}.{_number}.log";

    /// <summary>Up to the entry at whose writing the process died: nobody has heard of that one.</summary>
    bool Replay(ReadOnlySpan<byte> log)
    {
        var any = false;
        while (log.Length >= Head)
        {
            var length = BinaryPrimitives.ReadInt32LittleEndian(log);
            if (length < 0 || length > log.Length - Head)
                break;
            var entry = log.Slice(Head, length);
            if (BinaryPrimitives.ReadUInt32LittleEndian(log[4..]) != Sum(entry))
                break;
            using var reader = new BinaryReader(new MemoryStream(entry.ToArray()));
            while (reader.BaseStream.Position < length)
            {
                var (name, front, back, changed) = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
                if (changed < 0)
                    Documents.Remove(name);
                else
                {
                    var old = Documents.GetValueOrDefault(name) ?? [];
                    Documents[name] = [.. old.AsSpan(0, front), .. reader.ReadBytes(changed), .. old.AsSpan(old.Length - back)];
                }
            }
            log = log[(Head + length)..];
            any = true;
        }
        return any;
    }

    static uint Sum(ReadOnlySpan<byte> bytes)
    {
        var sum = ~0u;
        for (; bytes.Length >= 8; bytes = bytes[8..])
            sum = BitOperations.Crc32C(sum, BinaryPrimitives.ReadUInt64LittleEndian(bytes));
        foreach (var one in bytes)
            sum = BitOperations.Crc32C(sum, one);
        return ~sum;
    }

    /// <summary>Writes documents, or removes those without bytes. When this returns, the death of the process can't undo it.</summary>
    public void Write(List<(string Name, byte[]? Bytes)> changes)
    {
        if (_mustFold || _log is null && !File.Exists(_path))
            Fold();
        _entry.SetLength(Head);
        _entry.Position = Head;
        using (var writer = new BinaryWriter(_entry, System.Text.Encoding.UTF8, leaveOpen: true))
            foreach (var (name, bytes) in changes)
            {
                // Most of a document stays as it was; only what lies between its first and its last difference is written.
                ReadOnlySpan<byte> old = Documents.GetValueOrDefault(name) ?? [];
                ReadOnlySpan<byte> now = bytes ?? [];
                var front = now.CommonPrefixLength(old);
                var back = 0;
                while (back < Math.Min(old.Length, now.Length) - front && old[^(back + 1)] == now[^(back + 1)])
                    back++;
                writer.Write(name);
                writer.Write(front);
                writer.Write(back);
                writer.Write(bytes is null ? -1 : now.Length - front - back);
                if (bytes is null)
                {
                    Documents.Remove(name);
                    continue;
                }
                writer.Write(now[front..^back]);
                Documents[name] = bytes;
            }
        var entry = _entry.GetBuffer().AsSpan(0, (int)_entry.Length);
        BinaryPrimitives.WriteInt32LittleEndian(entry, entry.Length - Head);
        BinaryPrimitives.WriteUInt32LittleEndian(entry[4..], Sum(entry[Head..]));
        // Half an entry in a full disk would hide all that come after it.
        _mustFold = true;
        _log ??= new FileStream(LogPath, FileMode.Create, FileAccess.Write, FileShare.Read, bufferSize: 0);
        _log.Write(entry);
        _mustFold = false;
        if (_log.Length > LongestLog)
            Fold();
        else
            FlushSoon();
    }

    /// <summary>To the disk itself, for when the whole machine dies; that takes too long for an answer to wait for.</summary>
    void FlushSoon()
    {
        if (Interlocked.Exchange(ref _unflushed, 1) == 1)
            return;
        var log = _log!;
        _ = Task.Delay(200)
            .ContinueWith(
                _ =>
                {
                    Volatile.Write(ref _unflushed, 0);
                    try
                    {
                        RandomAccess.FlushToDisk(log.SafeFileHandle);
                    }
                    catch (ObjectDisposedException) { }
                },
                TaskScheduler.Default
            );
    }

    /// <summary>Writes all documents into a new file, which begins a log of its own. Until it has taken the old one's place, that one and its log hold.</summary>
    public void Fold()
    {
        var old = LogPath;
        _log?.Dispose();
        _log = null;
        _number++;
        Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
        var written = _path + ".new";
        using (var file = new FileStream(written, FileMode.Create, FileAccess.Write))
        {
            if (!OperatingSystem.IsWindows())
                File.SetUnixFileMode(file.SafeFileHandle, UnixFileMode.UserRead | UnixFileMode.UserWrite);
            file.Write(System.Text.Encoding.UTF8.GetBytes($"{{\"Log\":{_number},\"Documents\":{{"));
            var first = true;
            foreach (var (name, bytes) in Documents)
            {
                file.Write(first ? "\n"u8 : ",\n"u8);
                file.Write(JsonSerializer.SerializeToUtf8Bytes(name));
                file.Write(":"u8);
                file.Write(bytes);
                first = false;
            }
            file.Write("\n}}\n"u8);
            file.Flush(flushToDisk: true);
        }
        File.Delete(LogPath);
        File.Move(written, _path, overwrite: true);
        File.Delete(old);
        _mustFold = false;
    }

    public void Dispose()
    {
        _log?.Flush(flushToDisk: true);
        _log?.Dispose();
        _log = null;
    }
}
