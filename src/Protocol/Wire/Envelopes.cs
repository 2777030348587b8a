namespace Vandor.Protocol.Wire;

/// <summary>Reads and writes the session's identifier, which is the same in nearly every message of a connection.</summary>
public sealed class Envelopes
{
    const uint IdKey = 1 << 3 | 2;
    const int LongestId = 36;

    // The encoded identifier as it appears at the start of a message, with its key and length.
    byte[] _start = [];
    byte[]? _id;

    public static void WriteId(WireWriter writer, byte[] id) => writer.Bytes(IdKey, id);

    public QuoMessage Read(byte[] source, int start, int length)
    {
        var message = new QuoMessage();
        if (_id is not null && source.AsSpan(start, length).StartsWith(_start))
        {
            message.sid = _id;
            start += _start.Length;
            length -= _start.Length;
        }
        var reader = new WireReader(source, start, length);
        message.Read(ref reader);
        if (message.sidSpecified && message.sid != _id && message.sid.Length is > 0 and <= LongestId)
        {
            _id = message.sid;
            _start = [(byte)IdKey, (byte)_id.Length, .. _id];
        }
        return message;
    }
}
