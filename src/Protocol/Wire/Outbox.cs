using System.Buffers;
using System.Buffers.Binary;

namespace Vandor.Protocol.Wire;

/// <summary>Queue of encoded messages in the order of their numbers, kept until the other side has confirmed them. They are stored in a
/// single array, so that thousands of them don't burden the garbage collector. Not safe for use by several threads without a
/// lock.</summary>
public sealed class Outbox
{
    const int Head = 12;

    byte[] _bytes = ArrayPool<byte>.Shared.Rent(4096);

    // Positions in the array: the first unconfirmed message, the first unsent one, the first one held back, and the free space.
    int _kept,
        _unsent,
        _held,
        _end;

    public bool HasUnsent => _unsent < _held;

    /// <summary>Number of bytes that the other side hasn't confirmed.</summary>
    public int Size => _end - _kept;

    /// <summary>Whether added messages are held back until <see cref="Release()"/>.</summary>
    public bool Holds { get; init; }

    /// <summary>Allows all messages added so far to be sent.</summary>
    public void Release() => _held = _end;

    /// <summary>Allows the messages up to this number to be sent.</summary>
    public void Release(uint last)
    {
        while (_held < _end && (int)(last - NumberAt(_held)) >= 0)
            _held += SizeAt(_held);
    }

    /// <summary>Number of the oldest unconfirmed message.</summary>
    public uint? Oldest => _kept < _end ? NumberAt(_kept) : null;

    public void Add(uint number, EncryptionType encryption, ReadOnlySpan<byte> body)
    {
        var size = Head + body.Length;
        if (_end + size > _bytes.Length)
            MakeRoom(size);
        var room = _bytes.AsSpan(_end, size);
        BinaryPrimitives.WriteInt32LittleEndian(room, body.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(room[4..], number);
        BinaryPrimitives.WriteInt32LittleEndian(room[8..], (int)encryption);
        body.CopyTo(room[Head..]);
        _end += size;
        if (!Holds)
            Release();
    }

    void MakeRoom(int size)
    {
        var held = _end - _kept;
        // Use pooled arrays, so that repeated bursts of messages reuse the same memory.
        var to = held + size <= _bytes.Length / 2 ? _bytes : ArrayPool<byte>.Shared.Rent(Math.Max(_bytes.Length * 2, (held + size) * 2));
        Buffer.BlockCopy(_bytes, _kept, to, 0, held);
        if (to != _bytes)
            ArrayPool<byte>.Shared.Return(_bytes);
        (_bytes, _unsent, _held, _end, _kept) = (to, _unsent - _kept, _held - _kept, held, 0);
    }

    /// <summary>Copies the next messages to send, of about the given size in total. <see cref="Next"/> then separates them, outside the
    /// lock.</summary>
    public int Send(int size, ref byte[] copy)
    {
        var start = _unsent;
        while (_unsent < _held && _unsent - start < size)
            _unsent += SizeAt(_unsent);
        var taken = _bytes.AsSpan(start, _unsent - start);
        if (copy.Length < taken.Length)
            copy = new byte[Math.Max(taken.Length, Math.Clamp(2 * taken.Length, 4096, 2 * size))];
        taken.CopyTo(copy);
        return taken.Length;
    }

    public static ReadOnlySpan<byte> Next(ref ReadOnlySpan<byte> sent, out EncryptionType encryption)
    {
        var length = BinaryPrimitives.ReadInt32LittleEndian(sent);
        encryption = (EncryptionType)BinaryPrimitives.ReadInt32LittleEndian(sent[8..]);
        var body = sent.Slice(Head, length);
        sent = sent[(Head + length)..];
        return body;
    }

    uint NumberAt(int place) => BinaryPrimitives.ReadUInt32LittleEndian(_bytes.AsSpan(place + 4));

    int SizeAt(int place) => Head + BinaryPrimitives.ReadInt32LittleEndian(_bytes.AsSpan(place));

    /// <summary>Removes the messages before this number, which the other side has received. Numbers wrap around.</summary>
    public void Confirm(uint next)
    {
        while (_kept < _unsent && (int)(next - Oldest!.Value) > 0)
            _kept += SizeAt(_kept);
        Shrink();
    }

    /// <summary>Removes all sent messages, for connections that never repeat any.</summary>
    public void ForgetSent()
    {
        _kept = _unsent;
        Shrink();
    }

    /// <summary>Marks all unconfirmed messages to be sent again.</summary>
    public void Rewind() => _unsent = _kept;

    public void Clear()
    {
        _kept = _unsent = _held = _end;
        Shrink();
    }

    // Frees a large array once it is empty.
    void Shrink()
    {
        if (_kept < _end)
            return;
        _kept = _unsent = _held = _end = 0;
        if (_bytes.Length <= 1 << 20)
            return;
        ArrayPool<byte>.Shared.Return(_bytes);
        _bytes = ArrayPool<byte>.Shared.Rent(4096);
    }
}
