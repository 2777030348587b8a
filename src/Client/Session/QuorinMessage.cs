namespace Vandor.Client.Session;

/// <summary>Outgoing message. Its message field is null if only a header is sent.</summary>
public readonly record struct QuorinMessage(string msg_type, QuoMessage message, EncryptionType enc_type, MessageType id = default)
{
    /// <summary>Message type used for all messages that are identified by a number.</summary>
    public const string Number = "_int#";

    [ThreadStatic]
    static WireWriter _scratch;

    /// <summary>Raised with the packet class when a packet can't be written or read.</summary>
    public static event Action<Type> ParsingErrorCallback;

    /// <summary>Used for messages in JSON encoding.</summary>
    public static JsonAccessor JsonHelper { get; set; } = new DictionaryJsonAccessor();

    static void ResetStatics() => (ParsingErrorCallback, JsonHelper) = (null, new DictionaryJsonAccessor());

    /// <summary>Wraps a packet in a message with its type number. Null if the packet can't be written.</summary>
    public static QuoMessage CreateQuoMessage(Record record, MessageType msg_type)
    {
        try
        {
            var envelope = new QuoMessage();
            envelope.KeepFields().Append((int)msg_type, record, _scratch ??= new WireWriter());
            return envelope;
        }
        catch (Exception error) when (error is ProtocolException or NullReferenceException or ArgumentException)
        {
            Log.Error($"QuorinMessage.CreateQuoMessage - Failed to create '{MessageTable.Lookup(msg_type)}' ({(int)msg_type})", error);
            ParsingErrorCallback?.Invoke(MessageTable.GetType(msg_type));
            return null;
        }
    }

    /// <summary>Reads the packet from a message. Null if there is none of this type or if it is invalid.</summary>
    public static Record GetMessage(QuoMessage envelope, MessageType msg_type)
    {
        try
        {
            var record = MessageTable.Create(msg_type);
            return record != null && envelope.Kept != null && envelope.Kept.Extract((int)msg_type, record) ? record : null;
        }
        catch (ProtocolException error)
        {
            FailedToDecode(msg_type, error);
            return null;
        }
    }

    internal static void FailedToDecode(MessageType msg_type, Exception error)
    {
        Log.Error($"QuorinMessage.GetMessage - Failed to decode '{MessageTable.Lookup(msg_type)}' ({(int)msg_type})", error);
        ParsingErrorCallback?.Invoke(MessageTable.GetType(msg_type));
    }

    public static T GetMessage<T>(QuoMessage envelope, MessageType msg_type)
        where T : Record => GetMessage(envelope, msg_type) as T;

    /// <summary>Writes a message in the transport's encoding.</summary>
    public static void Serialize(QuoMessage envelope, QuoEncoding encoding, WireWriter writer)
    {
        if (encoding == QuoEncoding.kJson)
            JsonEnvelopes.Write(envelope, writer);
        else
            envelope.Write(writer);
    }
}
