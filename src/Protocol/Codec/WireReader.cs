/*
 * Turns wire-format bytes into field numbers and values by moving one position through an array. A
 * record's Read method calls Next, then the value method that suits the field, or Skip or Keep,
 * until Next returns 0. Next leaves the wire type and field number in the reader's state, and the
 * value methods rely on them, so a value can't be read before its key. Enter and Leave bracket a
 * nested record by narrowing the end and restoring it afterwards. Pass the reader by ref, because
 * a copy would advance on its own.
 */
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;

namespace Vandor.Protocol;

/// <summary>Reads encoded messages from an array. Kept fields go on referring to that array. The data isn't trusted: every length is
/// checked against the remaining bytes, and nesting, number of records and joined fields are limited, so that a few bytes can't cause a
/// large amount of work.</summary>
public ref struct WireReader
{
    const int DeepestNesting = 64,
        MostRecords = 1 << 19,
        MostJoinedBytes = 1 << 24;
    const int Varint64 = 0,
        Fixed64 = 1,
        Delimited = 2,
        StartGroup = 3,
        EndGroup = 4,
        Fixed32 = 5;

    /// <summary>
    /// Needed beside the span because kept fields hold a reference to the array, which a span can't
    /// provide.
    /// </summary>
    readonly byte[] _source;
    readonly ReadOnlySpan<byte> _data;
    /// <summary>
    /// _end is the end of the innermost record or packed block, not of the array. _keyAt is set by
    /// Next alone and marks where Keep starts its slice.
    /// </summary>
    int _at,
        _end,
        _keyAt,
        _depth,
        _records,
        _joined;
    /// <summary>
    /// _group is the number of the group being read, or 0 in a record that is limited by its
    /// length.
    /// </summary>
    uint _field,
        _group;
    int _wire;

    public WireReader(byte[] source, int start, int length)
    {
        _source = source;
        // The span starts at index 0 rather than at start, so that _at is also an index into the
        // array and Keep can pass it on unchanged.
        _data = source.AsSpan(0, start + length);
        _at = start;
        _end = start + length;
    }

    public WireReader(byte[] source)
        : this(source, 0, source.Length) { }

    public readonly int Position => _at;

    static void Fail(string reason) => throw new ProtocolException(reason);

    static void EndOfData() => Fail("Unexpected end of data");

    readonly void BadWire() => Fail($"Invalid wire type {_wire} for field {_field}");

    /// <summary>Reads the next field's number; 0 at the end of the record.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public uint Next()
    {
        if (_at >= _end)
            return AtEnd();
        _keyAt = _at;
        uint key = _data[_at];
        if (key < 0x80)
            _at++;
        else
            key = LongKey();
        // The low three bits are the wire type and the rest is the number: key 0x1A (26) gives
        // field 3 with wire type 2, Delimited.
        _wire = (int)(key & 7);
        _field = key >> 3;
        if (_wire == EndGroup || _field == 0)
            return Odd();
        return _field;
    }

    readonly uint AtEnd()
    {
        // A group is ended by its own key, so running out of bytes inside one means that it was
        // cut off.
        if (_group != 0)
            EndOfData();
        return 0;
    }

    uint LongKey()
    {
        var key = Varint();
        if (key > uint.MaxValue)
            Fail("Invalid field in source data: " + (key >> 3));
        return (uint)key;
    }

    uint Odd()
    {
        if (_field == 0)
            Fail("Invalid field in source data: 0");
        if (_group == 0)
            Fail("Unexpected end-group in source data; this usually means the source data is corrupt");
        if (_group != _field)
            Fail("Wrong group was ended");
        _group = 0;
        // Moving the end here makes further calls of Next return 0 and lets Leave's check succeed,
        // as for a record with a length.
        _end = _at;
        return 0;
    }

    /// <summary>Reads the next key only if it belongs to the same field, so that lists are read in one loop.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Again()
    {
        if (_at >= _end)
            return false;
        var before = _at;
        uint key = _data[_at];
        if (key < 0x80)
            _at++;
        else
            key = LongKey();
        // An end-group key can carry the same number as the list's field, so it is left for Next
        // to handle.
        if (key >> 3 == _field && (key & 7) != EndGroup)
        {
            _wire = (int)(key & 7);
            return true;
        }
        // Gives the key back, so that the following Next reads it again and records where it
        // starts.
        _at = before;
        return false;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ulong Varint()
    {
        if (_at < _end && _data[_at] is < 0x80 and var single)
        {
            _at++;
            return single;
        }
        return LongVarint();
    }

    ulong LongVarint()
    {
        ulong value = 0;
        for (var shift = 0; shift < 70; shift += 7)
        {
            if (_at >= _end)
                EndOfData();
            ulong part = _data[_at++];
            // Nine bytes supply 63 bits, so the tenth may add only one.
            if (shift == 63 && part > 1)
                Fail("A varint is too large");
            // Each byte adds seven bits, lowest first: AC 02 gives 0x2C + (2 << 7) = 300.
            value |= (part & 0x7f) << shift;
            if (part < 0x80)
                return value;
        }
        Fail("A varint is too long");
        return 0;
    }

    uint Four()
    {
        if (_end - _at < 4)
            EndOfData();
        var value = BinaryPrimitives.ReadUInt32LittleEndian(_data[_at..]);
        _at += 4;
        return value;
    }

    ulong Eight()
    {
        if (_end - _at < 8)
            EndOfData();
        var value = BinaryPrimitives.ReadUInt64LittleEndian(_data[_at..]);
        _at += 8;
        return value;
    }

    public int Int32()
    {
        if (_wire != Varint64)
            return WideInt32();
        var value = Varint();
        // A negative number is encoded either in ten bytes (sign-extended) or in the five bytes of its unsigned value.
        if (value > uint.MaxValue && value < 0xffffffff80000000)
            Fail("A number is too large for int32");
        return (int)value;
    }

    int WideInt32()
    {
        if (_wire == Fixed32)
            return (int)Four();
        if (_wire != Fixed64)
            BadWire();
        var value = (long)Eight();
        if (value != (int)value)
            Fail("A number is too large for int32");
        return (int)value;
    }

    public long Int64()
    {
        if (_wire == Varint64)
            return (long)Varint();
        // The cast to int extends the sign: four bytes FF give -1, not 4294967295.
        if (_wire == Fixed32)
            return (int)Four();
        if (_wire != Fixed64)
            BadWire();
        return (long)Eight();
    }

    public uint UInt32()
    {
        ulong value;
        if (_wire == Varint64)
            value = Varint();
        else if (_wire == Fixed32)
            value = Four();
        else
        {
            if (_wire != Fixed64)
                BadWire();
            value = Eight();
        }
        if (value > uint.MaxValue)
            Fail("A number is too large for uint32");
        return (uint)value;
    }

    public bool Bool()
    {
        var value = UInt32();
        if (value > 1)
            Fail("Unexpected boolean value");
        return value == 1;
    }

    public float Float()
    {
        if (_wire == Fixed32)
            return BitConverter.UInt32BitsToSingle(Four());
        if (_wire != Fixed64)
            BadWire();
        var value = BitConverter.UInt64BitsToDouble(Eight());
        // Infinity and NaN pass through as they are; a finite number such as 1e300 fails instead
        // of turning into infinity.
        if (double.IsFinite(value) && !float.IsFinite((float)value))
            Fail("A number is too large for float");
        return (float)value;
    }

    public double Double()
    {
        if (_wire == Fixed64)
            return BitConverter.UInt64BitsToDouble(Eight());
        if (_wire != Fixed32)
            BadWire();
        return BitConverter.UInt32BitsToSingle(Four());
    }

    int DelimitedLength()
    {
        if (_wire != Delimited)
            BadWire();
        var length = Varint();
        // Compared as unsigned before the cast, so a huge length can't become a negative int.
        if (length > (ulong)(_end - _at))
            EndOfData();
        return (int)length;
    }

    public string Text()
    {
        var length = DelimitedLength();
        if (length == 0)
            return "";
        // Invalid UTF-8 doesn't fail here: the decoder puts U+FFFD in its place.
        var text = Encoding.UTF8.GetString(_data.Slice(_at, length));
        _at += length;
        return text;
    }

    /// <summary>Reads bytes and appends them to the given ones, for a field that comes in several pieces.</summary>
    public byte[] Bytes(byte[]? before)
    {
        var length = DelimitedLength();
        var read = _data.Slice(_at, length);
        _at += length;
        if (before is null)
            return read.ToArray();
        if (length == 0)
            return before;
        // Counts the old bytes that each append copies again, summed over the reader's whole life.
        // Many tiny pieces added to a large value thus reach the limit although little data came
        // in.
        if ((_joined += before.Length) > MostJoinedBytes)
            Fail($"Field {_field} comes in too many pieces");
        return [.. before, .. read];
    }

    public void Int32s(List<int> list)
    {
        do
        {
            if (_wire != Delimited)
            {
                list.Add(Int32());
                // In a do-while loop this jumps to the condition, so Again still runs and packed
                // and single numbers can alternate.
                continue;
            }
            var outer = EnterPacked();
            while (_at < _end)
                list.Add(Int32());
            // Must come before Again, which would otherwise stop at the end of the block.
            _end = outer;
        } while (Again());
    }

    public void Int64s(List<long> list)
    {
        do
        {
            if (_wire != Delimited)
            {
                list.Add(Int64());
                continue;
            }
            var outer = EnterPacked();
            while (_at < _end)
                list.Add(Int64());
            _end = outer;
        } while (Again());
    }

    /// <summary>Limits reading to a block of packed numbers. Returns the previous end of the data.</summary>
    int EnterPacked()
    {
        var length = DelimitedLength();
        var outer = _end;
        _end = _at + length;
        // The numbers in a block have no keys, so the wire type is set once for all of them.
        _wire = Varint64;
        return outer;
    }

    /// <summary>State to return to after reading a nested record.</summary>
    public readonly record struct Outer(int End, uint Group, uint Field);

    public Outer Enter()
    {
        if (++_depth > DeepestNesting)
            Fail($"More than {DeepestNesting} records inside each other");
        // Unlike the depth, this count isn't lowered by Leave, so it covers siblings too.
        if (++_records > MostRecords)
            Fail($"More than {MostRecords} records in one message");
        // Saved before the end and group change; Leave also needs the field number, so that Again
        // can recognise the next item of a record list.
        var outer = new Outer(_end, _group, _field);
        if (_wire == StartGroup)
            _group = _field;
        else
        {
            var length = DelimitedLength();
            _end = _at + length;
            _group = 0;
        }
        return outer;
    }

    public void Leave(Outer outer)
    {
        // Reading must stop exactly at the end, or the outer record would continue in the middle
        // of a field.
        if (_at != _end)
            Fail("Sub-message not read entirely");
        _depth--;
        (_end, _group, _field) = outer;
    }

    /// <summary>Throws an exception, because the enumeration has no such value.</summary>
    public readonly void Undeclared(string enumeration, int value) => Fail($"No {enumeration} enum is mapped to the wire-value {value}");

    /// <summary>Whether unknown fields are dropped instead of kept.</summary>
    public bool OnlyKnown { get; init; }

    /// <summary>Skips the current field and keeps it in its encoded form, including its key.</summary>
    public void Keep(ref KeptFields? kept)
    {
        // Taken before Skip, because skipping a group calls Next, which moves _keyAt to the inner
        // keys.
        var start = _keyAt;
        Skip();
        if (OnlyKnown)
            return;
        (kept ??= new KeptFields()).Add(_source, start, _at - start);
    }

    /// <summary>Skips the current field.</summary>
    public void Skip()
    {
        switch (_wire)
        {
            case Varint64:
                Varint();
                break;
            case Fixed64:
                Eight();
                break;
            case Delimited:
                // The content is passed over without being parsed, so errors inside it go
                // unnoticed here.
                var length = DelimitedLength();
                _at += length;
                break;
            case Fixed32:
                Four();
                break;
            case StartGroup:
                // A group has no length, so its fields are walked through to find the end. Going
                // through Enter applies the nesting limit to this recursion.
                var outer = Enter();
                while (Next() != 0)
                    Skip();
                _end = _at;
                Leave(outer);
                break;
            default:
                BadWire();
                break;
        }
    }
}
