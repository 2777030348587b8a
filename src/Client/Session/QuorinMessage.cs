namespace Vandor.Client.Session;

/// <summary>A message on its way out, kept until the server has it. Its payload is null when it is only a header.</summary>
public readonly record struct QuorinMessage(string msg_type, QuoMessage message, EncryptionType enc_type, MessageType id = default)
{
    /// <summary>Stands for the type of every message that has a number in place of a name.</summary>
    public const string Number = "_int#";

    [ThreadStatic]
    static WireWriter _scratch;

    /// <summary>Told the class of a record that could not be put into an envelope, or not be read out of one.</summary>
    public static event Action<Type> ParsingErrorCallback;

    /// <summary>Reads and writes what travels as JSON.</summary>
    public static JsonAccessor JsonHelper { get; set; } = new DictionaryJsonAccessor();

    static void ResetStatics() => (ParsingErrorCallback, JsonHelper) = (null, new DictionaryJsonAccessor());

    /// <summary>An envelope around a record, numbered by the message's id; null when the record can't be written.</summary>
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

    /// <summary>The record inside an envelope; null when there is none of this id, or none that can be read.</summary>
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

    /// <summary>Writes an envelope in a transport's encoding.</summary>
    public static void Serialize(QuoMessage envelope, QuoEncoding encoding, WireWriter writer)
    {
        if (encoding == QuoEncoding.kJson)
            JsonEnvelopes.Write(envelope, writer);
        else
            envelope.Write(writer);
    }
}
