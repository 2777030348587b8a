using System.Buffers.Text;
using System.Text;

namespace Vandor.Protocol.Wire;

/// <summary>A message taken from the stream: the value of its "ENC" header, the size before compression (0 if it wasn't compressed), and
/// its bytes within a block that isn't written to any more.</summary>
public readonly record struct Frame(string Encryption, int UncompressedSize, byte[] Block, int Start, int Length)
{
    public Span<byte> Body => Block.AsSpan(Start, Length);
}

/// <summary>Thrown if the other side has sent something that isn't a message. The connection can't be used any further.</summary>
public sealed class FrameException(string reason) : Exception(reason);

/// <summary>Limits for sizes that the other side sends.</summary>
public static class WireLimits
{
    public const int Header = 1024;
    public const int Body = 16 << 20;
    public const int Uncompressed = 64 << 20;
}

/// <summary>Splits a stream into messages. Each consists of an ASCII header of "NAME:value" lines, an empty line and the body. Read from
/// the socket into <see cref="Free"/>, call <see cref="Received"/>, then call <see cref="Next"/> until it returns false.</summary>
public sealed class FrameReader(string label)
{
    const int Unit = 65536;

    byte[] _buffer = new byte[Unit];
    int _start,
        _end,
        _searched;
    int _length = -1,
        _uncompressed;
    string _encryption = "";

    // The part of the last header that followed the length.
    byte[] _tail = [];

    /// <summary>Maximum length of a body.</summary>
    public int Longest { get; set; } = WireLimits.Body;

    public Memory<byte> Free
    {
        get
        {
            if (_end == _buffer.Length)
                MakeRoom();
            return _buffer.AsMemory(_end);
        }
    }

    /// <summary>Free space of at least this size.</summary>
    public Memory<byte> FreeFor(int size)
    {
        if (_buffer.Length - _end < size)
        {
            (_buffer, _start, _end, _searched) = (new byte[Math.Max(Unit, size)], 0, 0, 0);
            _length = -1;
        }
        return Free;
    }

    public void Received(int count) => _end += count;

    /// <summary>Drops a message that has arrived only in part.</summary>
    public void Clear()
    {
        _start = _end;
        _searched = 0;
        _length = -1;
    }

    // Allocates a new block, since messages already returned still refer to the full one. The block is large enough for the whole body that
    // is being received.
    void MakeRoom()
    {
        var held = _end - _start;
        var block = new byte[Math.Max(Unit, (Math.Max(held, _length) / 4096 + 2) * 4096)];
        Buffer.BlockCopy(_buffer, _start, block, 0, held);
        _buffer = block;
        _start = 0;
        _end = held;
    }

    public bool Next(out Frame frame)
    {
        frame = default;
        if (_length < 0 && !ReadHeader())
            return false;
        if (_end - _start < _length)
            return false;
        frame = new Frame(_encryption, _uncompressed, _buffer, _start, _length);
        _start += _length;
        _length = -1;
        _searched = 0;
        return true;
    }

    bool ReadHeader()
    {
        var held = _buffer.AsSpan(_start, _end - _start);
        if (ReadUsual(held))
            return true;
        var found = held[_searched..].IndexOf("\n\n"u8);
        if (found < 0)
        {
            if (held.Length > WireLimits.Header)
                throw new FrameException($"{label} header is longer than {WireLimits.Header} bytes");
            _searched = Math.Max(0, held.Length - 1);
            return false;
        }
        var header = held[..(_searched + found)];
        _start += header.Length + 2;
        if (header.Length > WireLimits.Header)
            throw new FrameException($"{label} header is longer than {WireLimits.Header} bytes");
        Parse(header);
        var tail = Digits(header, out _);
        _tail = tail > Usual.Length && _uncompressed == 0 ? [.. header[tail..], .. "\n\n"u8] : [];
        return true;
    }

    static ReadOnlySpan<byte> Usual => "VER:1\nLEN:"u8;

    // Shortcut: nearly every header differs from the previous one only in its length.
    bool ReadUsual(ReadOnlySpan<byte> held)
    {
        if (_tail.Length == 0)
            return false;
        var end = Digits(held, out var length);
        if (end <= Usual.Length || length > Longest || !held[end..].StartsWith(_tail))
            return false;
        _start += end + _tail.Length;
        _length = length;
        _uncompressed = 0;
        return true;
    }

    static int Digits(ReadOnlySpan<byte> header, out int length)
    {
        length = 0;
        if (!header.StartsWith(Usual))
            return 0;
        var at = Usual.Length;
        for (; at < header.Length && at < Usual.Length + 8 && (uint)(header[at] - '0') < 10; at++)
            length = length * 10 + header[at] - '0';
        return at;
    }

    void Parse(ReadOnlySpan<byte> header)
    {
        int version = -1,
            length = -1;
        var encrypted = false;
        _uncompressed = 0;
        while (!header.IsEmpty)
        {
            var end = header.IndexOf((byte)'\n');
            var line = end < 0 ? header : header[..end];
            header = end < 0 ? default : header[(end + 1)..];
            var colon = line.IndexOf((byte)':');
            if (colon < 0 || line[(colon + 1)..].Contains((byte)':'))
                continue;
            var name = line[..colon];
            var value = line[(colon + 1)..];
            if (Ascii.EqualsIgnoreCase(name, "VER"u8))
                version = Number(value);
            else if (Ascii.EqualsIgnoreCase(name, "LEN"u8))
                length = Number(value);
            else if (Ascii.EqualsIgnoreCase(name, "C"u8))
                _uncompressed = Number(value);
            else if (Ascii.EqualsIgnoreCase(name, "ENC"u8))
            {
                encrypted = true;
                // Nearly every message has the same value, so avoid creating a new string for it.
                if (!Ascii.Equals(value, _encryption))
                    _encryption = Encoding.ASCII.GetString(value);
            }
        }
        if (!encrypted)
            _encryption = "";
        if (length < 0)
            throw new FrameException($"{label} header is invalid. It doesn't have 'LEN' field");
        if (version < 0)
            throw new FrameException($"[{label}] Header is invalid. It doesn't have 'VER' field");
        if (version != QuorinVersion.kProtocolVersion)
            throw new FrameException($"The protocol version doesn't match. client:{QuorinVersion.kProtocolVersion} server:{version}");
        if (length > Longest || _uncompressed > WireLimits.Uncompressed)
            throw new FrameException($"[{label}] A message of {Math.Max(length, _uncompressed)} bytes is too long.");
        _length = length;
    }

    int Number(ReadOnlySpan<byte> text) =>
        Utf8Parser.TryParse(text, out int value, out var used) && used == text.Length && value >= 0
            ? value
            : throw new FrameException($"[{label}] '{Encoding.ASCII.GetString(text)}' isn't a length.");
}

/// <summary>Buffer of complete outgoing messages, which are written to the socket in one call.</summary>
public sealed class FrameBuffer
{
    public const int Piece = 64 * 1024;

    byte[] _bytes = new byte[4096];

    public int Length { get; private set; }
    public ReadOnlyMemory<byte> Written => _bytes.AsMemory(0, Length);

    /// <summary>Empties the buffer, and frees its memory if it has grown large.</summary>
    public void Clear()
    {
        Length = 0;
        if (_bytes.Length > 1 << 20)
            _bytes = new byte[4096];
    }

    Span<byte> Reserve(int count)
    {
        if (Length + count > _bytes.Length)
            Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, Length + count));
        var room = _bytes.AsSpan(Length, count);
        Length += count;
        return room;
    }

    void Text(ReadOnlySpan<byte> text) => text.CopyTo(Reserve(text.Length));

    void Number(int value)
    {
        Utf8Formatter.TryFormat(value, Reserve(11), out var used);
        Length -= 11 - used;
    }

    /// <summary>Adds a message and returns its body within the buffer, to be encrypted there.</summary>
    public Span<byte> Add(
        ReadOnlySpan<byte> body,
        EncryptionType encryption = EncryptionType.kNoneEncryption,
        string encryptionHeader = "",
        int uncompressedSize = 0,
        bool announce = false
    )
    {
        if (!announce && encryptionHeader.Length == 0 && uncompressedSize == 0)
        {
            Text("VER:1\nLEN:"u8);
            Number(body.Length);
            Text(TailOf(encryption));
            return Body(body);
        }
        Text("VER:1\n"u8);
        if (announce)
        {
            Text("PVER:"u8);
            Number(QuorinVersion.kPluginVersion);
            Text("\n"u8);
        }
        Text("LEN:"u8);
        Number(body.Length);
        Text("\n"u8);
        if (encryption != EncryptionType.kNoneEncryption)
        {
            Text("ENC:"u8);
            Number((int)encryption);
            Text("-"u8);
            Encoding.ASCII.GetBytes(encryptionHeader, Reserve(encryptionHeader.Length));
            Text("\n"u8);
        }
        if (uncompressedSize > 0)
        {
            Text("C:"u8);
            Number(uncompressedSize);
            Text("\n"u8);
        }
        Text("\n"u8);
        return Body(body);
    }

    Span<byte> Body(ReadOnlySpan<byte> body)
    {
        var room = Reserve(body.Length);
        body.CopyTo(room);
        return room;
    }

    EncryptionType _encryption;
    byte[] _tail = "\n\n"u8.ToArray();

    byte[] TailOf(EncryptionType encryption)
    {
        if (encryption == _encryption)
            return _tail;
        _encryption = encryption;
        return _tail = Encoding.ASCII.GetBytes(encryption == EncryptionType.kNoneEncryption ? "\n\n" : $"\nENC:{(int)encryption}-\n\n");
    }

    /// <summary>Adds the first message that the server sends on a connection: the list of ciphers that it offers.</summary>
    public void AddOffer(string encryptionTypes)
    {
        Text("VER:1\nLEN:0\nENC:HELLO!-"u8);
        Encoding.ASCII.GetBytes(encryptionTypes, Reserve(encryptionTypes.Length));
        Text("\n\n"u8);
    }

    /// <summary>Removes a message that couldn't be encrypted.</summary>
    public void Cut(int length) => Length = length;
}

public static class QuorinVersion
{
    public const int kProtocolVersion = 1;
    public const int kPluginVersion = 294;
}
