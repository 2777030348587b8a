using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Vandor.Protocol;

/// <summary>Encodes messages from the end of its buffer towards the start, so that the length of a nested record is known when its key is
/// written. Callers write the fields from last to first, and each value before its key. A writer can be reused for many messages.</summary>
public sealed class WireWriter
{
    byte[] _buffer = new byte[512];
    int _at = 512;

    /// <summary>All bytes written so far; valid until the next write.</summary>
    public ReadOnlySpan<byte> Written => _buffer.AsSpan(_at);

    /// <summary>Number of bytes written so far.</summary>
    public int Length => _buffer.Length - _at;

    public void Clear() => _at = _buffer.Length;

    public byte[] ToArray() => Written.ToArray();

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ref byte Reserve(int count)
    {
        if (_at < count)
            Grow(count);
        _at -= count;
        return ref Unsafe.Add(ref MemoryMarshal.GetArrayDataReference(_buffer), _at);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    void Grow(int count)
    {
        var length = Length;
        if ((long)length + count > Array.MaxLength)
            throw new ProtocolException("The message is too long");
        var larger = new byte[(int)Math.Min(Math.Max(_buffer.Length * 2L, length + count), Array.MaxLength)];
        Written.CopyTo(larger.AsSpan(larger.Length - length));
        _at = larger.Length - length;
        _buffer = larger;
    }

    static int SizeOf(ulong value) => (BitOperations.Log2(value | 1) * 9 + 73) / 64;

    /// <summary>Writes a key: the field's number times 8 plus the wire type.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Key(uint key)
    {
        if (key < 0x80)
            Reserve(1) = (byte)key;
        else
            Varint(key);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Varint(ulong value)
    {
        if (value < 0x80)
        {
            Reserve(1) = (byte)value;
            return;
        }
        LongVarint(value);
    }

    void LongVarint(ulong value)
    {
        ref var place = ref Reserve(SizeOf(value));
        while (value >= 0x80)
        {
            place = (byte)(value | 0x80);
            place = ref Unsafe.Add(ref place, 1);
            value >>= 7;
        }
        place = (byte)value;
    }

    public void Int32(uint key, int value)
    {
        Varint((ulong)(long)value);
        Key(key);
    }

    public void Int64(uint key, long value)
    {
        Varint((ulong)value);
        Key(key);
    }

    public void UInt32(uint key, uint value)
    {
        Varint(value);
        Key(key);
    }

    public void Bool(uint key, bool value)
    {
        Reserve(1) = value ? (byte)1 : (byte)0;
        Key(key);
    }

    public void Float(uint key, float value)
    {
        Unsafe.WriteUnaligned(
            ref Reserve(4),
            BitConverter.IsLittleEndian
                ? BitConverter.SingleToUInt32Bits(value)
                : BinaryPrimitives.ReverseEndianness(BitConverter.SingleToUInt32Bits(value))
        );
        Key(key);
    }

    public void Double(uint key, double value)
    {
        var bits = BitConverter.DoubleToUInt64Bits(value);
        Unsafe.WriteUnaligned(ref Reserve(8), BitConverter.IsLittleEndian ? bits : BinaryPrimitives.ReverseEndianness(bits));
        Key(key);
    }

    public void Text(uint key, string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        var length = Encoding.UTF8.GetByteCount(value);
        if (length > 0)
            Encoding.UTF8.GetBytes(value, MemoryMarshal.CreateSpan(ref Reserve(length), length));
        Varint((uint)length);
        Key(key);
    }

    public void Bytes(uint key, ReadOnlySpan<byte> value)
    {
        Raw(value);
        Varint((uint)value.Length);
        Key(key);
    }

    public void Raw(ReadOnlySpan<byte> value)
    {
        if (value.Length > 0)
            value.CopyTo(MemoryMarshal.CreateSpan(ref Reserve(value.Length), value.Length));
    }

    public void Record(uint key, Record value)
    {
        var before = Length;
        value.Write(this);
        Varint((uint)(Length - before));
        Key(key);
    }

    /// <summary>Throws an exception, because the enumeration has no name for the number.</summary>
    public void Undeclared(string enumeration, int value) =>
        throw new ProtocolException($"No wire-value is mapped to the enum {enumeration}.{value} at position {Length}");
}

/// <summary>Thrown for a message that can't be encoded, and for bytes that aren't a valid message.</summary>
public sealed class ProtocolException(string reason) : Exception(reason);
