/*
 * Translates between session messages and JSON text, where one flat object holds the packet's
 * fields next to session fields such as _sid and _seq. Write turns the packet into an object, adds
 * the session fields and serializes it; Read parses the text, derives the packet class from
 * _msgtype and fills an envelope. Both use the accessor in QuorinMessage.JsonHelper for the object
 * and its session fields, while the packet itself is converted by the serializer under the rules
 * in Form.
 */
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Vandor.Client.Session;

/// <summary>Reads and writes JSON objects for sessions that use JSON encoding. A missing field, or one of the wrong type, is read as 0,
/// false or "".</summary>
public abstract class JsonAccessor
{
    public abstract JsonObject Clone(JsonObject json);
    public abstract string Serialize(JsonObject json);

    /// <summary>Throws a <see cref="JsonException"/> if the text isn't a JSON object.</summary>
    public abstract JsonObject Deserialize(string text);

    public abstract bool HasField(JsonObject json, string name);
    public abstract bool RemoveField(JsonObject json, string name);
    public abstract int GetArrayCount(JsonArray json);
    public abstract JsonNode GetArrayObject(JsonArray json, int index);
    public abstract JsonNode GetObject(JsonObject json, string name);
    public abstract void SetObject(JsonObject json, string name, JsonNode value);
    public abstract string GetStringField(JsonObject json, string name);
    public abstract void SetStringField(JsonObject json, string name, string value);
    public abstract long GetIntegerField(JsonObject json, string name);
    public abstract void SetIntegerField(JsonObject json, string name, long value);
    public abstract bool GetBooleanField(JsonObject json, string name);
    public abstract void SetBooleanField(JsonObject json, string name, bool value);
}

/// <summary>Implementation for <see cref="JsonObject"/> and <see cref="JsonArray"/>.</summary>
public sealed class DictionaryJsonAccessor : JsonAccessor
{
    /// <summary>
    /// Makes parsing fail with a JsonException if a name occurs twice in an object, instead of
    /// letting one of the values win.
    /// </summary>
    static readonly JsonDocumentOptions Strict = new() { AllowDuplicateProperties = false };

    public override JsonObject Clone(JsonObject json) => (JsonObject)json.DeepClone();

    public override string Serialize(JsonObject json) => json.ToJsonString();

    /// <summary>
    /// The text "null" parses to a null node and an array to another node type; the cast turns both
    /// into null, so they end in the same exception as other text that holds no object.
    /// </summary>
    public override JsonObject Deserialize(string text) =>
        JsonNode.Parse(text, documentOptions: Strict) as JsonObject ?? throw new JsonException("The text holds no JSON object");

    public override bool HasField(JsonObject json, string name) => json.ContainsKey(name);

    public override bool RemoveField(JsonObject json, string name) => json.Remove(name);

    public override int GetArrayCount(JsonArray json) => json.Count;

    public override JsonNode GetArrayObject(JsonArray json, int index) => json[index];

    public override JsonNode GetObject(JsonObject json, string name) => json[name];

    public override void SetObject(JsonObject json, string name, JsonNode value) => json[name] = value;

    /// <summary>
    /// The only getter that needs a fallback, since the default of string is null, while long and
    /// bool already default to 0 and false.
    /// </summary>
    public override string GetStringField(JsonObject json, string name) => Get<string>(json, name) ?? "";

    public override void SetStringField(JsonObject json, string name, string value) => json[name] = value;

    public override long GetIntegerField(JsonObject json, string name) => Get<long>(json, name);

    public override void SetIntegerField(JsonObject json, string name, long value) => json[name] = value;

    public override bool GetBooleanField(JsonObject json, string name) => Get<bool>(json, name);

    public override void SetBooleanField(JsonObject json, string name, bool value) => json[name] = value;

    /// <summary>
    /// A missing name gives null, and objects and arrays aren't a JsonValue, so these cases return
    /// the default without an exception. So does a value of another type: the text "5" read as long
    /// gives 0.
    /// </summary>
    static T Get<T>(JsonObject json, string name) => json[name] is JsonValue value && value.TryGetValue<T>(out var read) ? read : default;
}

/// <summary>Converts messages to and from JSON. Fields that begin with an underscore belong to the session, all others to the
/// packet.</summary>
static class JsonEnvelopes
{
    /// <summary>
    /// Null properties are left out when writing. Populate makes reading fill objects and lists
    /// that the record has already created, which also works for properties without a setter.
    /// </summary>
    static readonly JsonSerializerOptions Form = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        PreferredObjectCreationHandling = JsonObjectCreationHandling.Populate,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { LeaveSchemaFields } },
    };

    static JsonAccessor Json => QuorinMessage.JsonHelper;

    static void LeaveSchemaFields(JsonTypeInfo type)
    {
        // The modifier is called for the other types in a packet as well; only records follow the
        // Specified convention.
        if (!type.Type.IsAssignableTo(typeof(Record)))
            return;
        // Runs backwards because RemoveAt shifts the later entries; going forwards would skip the
        // property after a removed one.
        for (var i = type.Properties.Count - 1; i >= 0; i--)
        {
            var property = type.Properties[i];
            if (
                property.Name is nameof(Record.TypeKey) or nameof(Record.Kept)
                || property.Name.EndsWith("Specified", StringComparison.Ordinal)
            )
                type.Properties.RemoveAt(i);
            else if (type.Type.GetProperty(property.Name + "Specified") is { } specified)
                property.ShouldSerialize = (record, _) => (bool)specified.GetValue(record);
        }
    }

    // Both pings use the same packet class.
    static MessageType IdOf(string type) =>
        type is "_ping_c" or "_ping_s" ? MessageType.cs_ping
        : Enum.TryParse<MessageType>(type, out var id) ? id
        : default;

    public static void Write(QuoMessage envelope, WireWriter writer)
    {
        // The numeric type takes precedence over the text, here and in the _msgtype field below.
        var id = envelope.msgtype2Specified ? (MessageType)envelope.msgtype2 : IdOf(envelope.msgtype);
        var record = QuorinMessage.GetMessage(envelope, id);
        // An envelope without a packet still gives a valid object that holds only session fields.
        // The runtime type is passed so that the fields of the concrete packet class are written.
        var json = record == null ? [] : JsonSerializer.SerializeToNode(record, record.GetType(), Form).AsObject();
        // Session fields are set after the packet's, so they would replace a packet field of the
        // same name.
        if (envelope.sidSpecified)
            Json.SetStringField(json, "_sid", SessionId.ToString(envelope.sid));
        if (envelope.msgtype2Specified)
            Json.SetStringField(json, "_msgtype", QuorinMessage.Number + envelope.msgtype2);
        else if (envelope.msgtypeSpecified)
            Json.SetStringField(json, "_msgtype", envelope.msgtype);
        if (envelope.seqSpecified)
            Json.SetIntegerField(json, "_seq", envelope.seq);
        if (envelope.ackSpecified)
            Json.SetIntegerField(json, "_ack", envelope.ack);
        writer.Raw(Encoding.UTF8.GetBytes(Json.Serialize(json)));
    }

    /// <summary>Inserts the session id into an encoded message.</summary>
    public static void WriteWithId(ReadOnlySpan<byte> message, byte[] id, WireWriter writer)
    {
        // The first character, the opening brace, is dropped because the piece with the id brings
        // its own. That piece ends with a comma, so the message must already hold at least one
        // field.
        writer.Raw(message[1..]);
        writer.Raw(Encoding.UTF8.GetBytes($"{{\"_sid\":{JsonSerializer.Serialize(SessionId.ToString(id))},"));
    }

    public static QuoMessage Read(ReadOnlySpan<byte> text)
    {
        JsonObject json;
        try
        {
            // Callers get a ProtocolException for text that can't be parsed, whereas a packet that
            // doesn't fit its class is handled in ReadRecord.
            json = Json.Deserialize(Encoding.UTF8.GetString(text));
        }
        catch (JsonException error)
        {
            throw new ProtocolException(error.Message);
        }
        var type = Json.GetStringField(json, "_msgtype");
        // Gives default for a missing or unknown type. Enum.TryParse accepts numbers as well as
        // names, even numbers that have no name in the enum.
        var id = IdOf(type);
        var envelope = ReadRecord(json, id) ?? new QuoMessage();
        // A type that gave an id can't be empty, so type[0] is valid. Pings keep their text:
        // "_ping_s" finds the class of cs_ping but is stored in msgtype, so the two directions
        // stay distinguishable.
        if (id != default && type[0] != '_')
            envelope.msgtype2 = (int)id;
        else if (type.Length > 0)
            envelope.msgtype = type;
        // HasField is asked first because the getters return "" or 0 for a missing field, and that
        // would look like a value that was sent.
        if (Json.HasField(json, "_sid"))
            envelope.sid = Encoding.UTF8.GetBytes(Json.GetStringField(json, "_sid"));
        if (Json.HasField(json, "_seq"))
            envelope.seq = (uint)Json.GetIntegerField(json, "_seq");
        if (Json.HasField(json, "_ack"))
            envelope.ack = (uint)Json.GetIntegerField(json, "_ack");
        return envelope;
    }

    // If the packet can't be read, the rest of the message is still used.
    static QuoMessage ReadRecord(JsonObject json, MessageType id)
    {
        try
        {
            // The object still holds the underscore fields here; the serializer ignores names that
            // the packet class lacks.
            return MessageTable.GetType(id) is { } type ? QuorinMessage.CreateQuoMessage((Record)json.Deserialize(type, Form), id) : null;
        }
        catch (JsonException error)
        {
            QuorinMessage.FailedToDecode(id, error);
            return null;
        }
    }
}
