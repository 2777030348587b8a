namespace Vandor.Protocol;

/// <summary>Maps a message's number to its name and its record class. Unknown numbers give "" and null.</summary>
public static partial class MessageTable
{
    sealed record Entry(string Name, Type Type, Func<Record> Make);

    const int Highest = 29999;
    static readonly Entry?[] ById = new Entry?[Highest + 1];

    static MessageTable() => Fill();

    static partial void Fill();

    static void Add(int id, string name, Type type, Func<Record> make) => ById[id] = new Entry(name, type, make);

    static Entry? Find(MessageType type) => (uint)type <= Highest ? ById[(int)type] : null;

    static Dictionary<Type, MessageType>? _ids;

    /// <summary>Number of the message that has this record as its body; the lowest if several messages share the class.</summary>
    public static MessageType TypeOf(Record record) =>
        TypeOf(record.GetType())
        ?? throw new ArgumentException($"No message has a {record.GetType().Name} as its body: add a line to its schema");

    /// <summary>Like the overload with a record, but for a record class.</summary>
    public static MessageType TypeOf<T>()
        where T : Record =>
        TypeOf(typeof(T)) ?? throw new ArgumentException($"No message has a {typeof(T).Name} as its body: add a line to its schema");

    /// <summary>Returns null for a record class that isn't the body of any message.</summary>
    public static MessageType? TypeOf(Type record)
    {
        if (_ids is null)
        {
            var ids = new Dictionary<Type, MessageType>();
            for (var id = 0; id <= Highest; id++)
                if (ById[id] is { } entry)
                    ids.TryAdd(entry.Type, (MessageType)id);
            _ids = ids;
        }
        return _ids.TryGetValue(record, out var type) ? type : null;
    }

    public static string Lookup(MessageType msg_type) => Find(msg_type)?.Name ?? "";

    public static Type? GetType(MessageType msg_type) => Find(msg_type)?.Type;

    public static Record? Create(MessageType msg_type) => Find(msg_type)?.Make();
}
