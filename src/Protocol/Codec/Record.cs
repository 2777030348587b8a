using System.Runtime.InteropServices;

namespace Vandor.Protocol;

/// <summary>Base class of messages and of the records inside them. Fields that the schema doesn't know are kept and written back.</summary>
public abstract class Record
{
    KeptFields? _kept;

    /// <summary>The record's key in the type model.</summary>
    public abstract int TypeKey { get; }

    /// <summary>Fields without a property: unknown ones, and a message's body inside its envelope.</summary>
    public KeptFields? Kept => _kept;

    public KeptFields KeepFields() => _kept ??= new KeptFields();

    /// <summary>Writes all fields, from the last to the first.</summary>
    public abstract void Write(WireWriter writer);

    /// <summary>Reads all fields up to the record's end. List items are added to those that are already there.</summary>
    public abstract void Read(ref WireReader reader);

    /// <summary>Whether all required records are present, at any depth. Incomplete records in lists and in optional fields are removed
    /// instead, so that one of them doesn't cost the whole message. Handlers don't need to check this again.</summary>
    public virtual bool IsWhole() => true;

    protected static bool OnlyWhole<T>(List<T>? records)
        where T : Record
    {
        records?.RemoveAll(static record => !record.IsWhole());
        return true;
    }

    protected static bool OnlyWhole<T>(ref T? record)
        where T : Record
    {
        if (record?.IsWhole() == false)
            record = null;
        return true;
    }

    protected void WriteKept(WireWriter writer) => _kept?.Write(writer);

    protected void Keep(ref WireReader reader) => reader.Keep(ref _kept);

    public byte[] ToBytes()
    {
        var writer = new WireWriter();
        Write(writer);
        return writer.ToArray();
    }
}

/// <summary>Encoded fields, stored as slices of the arrays in which they were received.</summary>
public sealed class KeptFields
{
    readonly record struct Slice(byte[] Source, int Start, int Length);

    Slice _first;
    List<Slice>? _more;

    internal void Add(byte[] source, int start, int length)
    {
        ref var last = ref _first;
        if (_more is not null)
            last = ref CollectionsMarshal.AsSpan(_more)[^1];
        if (last.Source is null)
            last = new Slice(source, start, length);
        else if (ReferenceEquals(last.Source, source) && last.Start + last.Length == start)
            last = last with { Length = last.Length + length };
        else
            (_more ??= []).Add(new Slice(source, start, length));
    }

    /// <summary>Encodes a message and adds it as the field with this number.</summary>
    public void Append(int number, Record message, WireWriter scratch)
    {
        scratch.Clear();
        scratch.Record((uint)number << 3 | 2, message);
        var written = scratch.Written;
        // Small messages share a block of memory, since most of them are released at the same time.
        if (_block is null || _block.Length - _used < written.Length)
        {
            _block = new byte[Math.Max(8192, written.Length)];
            _used = 0;
        }
        written.CopyTo(_block.AsSpan(_used));
        Add(_block, _used, written.Length);
        _used += written.Length;
    }

    [ThreadStatic]
    static byte[]? _block;

    [ThreadStatic]
    static int _used;

    /// <summary>Reads all fields with this number into one record; returns false if there are none. For data from a client that is stored
    /// or passed on, read only known fields: the others could contain anything.</summary>
    public bool Extract(int number, Record into, bool onlyKnown = false)
    {
        var found = Extract(_first, number, into, onlyKnown);
        if (_more is not null)
            foreach (var slice in _more)
                found |= Extract(slice, number, into, onlyKnown);
        return found;
    }

    static bool Extract(Slice slice, int number, Record into, bool onlyKnown)
    {
        if (slice.Source is null)
            return false;
        var found = false;
        var reader = new WireReader(slice.Source, slice.Start, slice.Length) { OnlyKnown = onlyKnown };
        for (var field = reader.Next(); field != 0; field = reader.Next())
        {
            if (field != number)
            {
                reader.Skip();
                continue;
            }
            var outer = reader.Enter();
            into.Read(ref reader);
            reader.Leave(outer);
            found = true;
        }
        return found;
    }

    internal void Write(WireWriter writer)
    {
        if (_more is not null)
            for (var i = _more.Count - 1; i >= 0; i--)
                writer.Raw(_more[i].Source.AsSpan(_more[i].Start, _more[i].Length));
        if (_first.Source is not null)
            writer.Raw(_first.Source.AsSpan(_first.Start, _first.Length));
    }
}
