namespace Vandor.Protocol;

/// <summary>The protocol's type model: all records and enumerations by their keys.</summary>
public sealed partial class QuoMessageSerializer
{
    /// <summary>A type of the model: either a record with its constructor, or an enumeration with its name and a test for its declared
    /// values.</summary>
    sealed record Entry(Type Type, Func<Record>? Make, string Name = "", Func<int, bool>? Declares = null);

    // Created by the generated part of this class, in the order of the keys.
    static readonly Entry[] Types = MakeTypes();
    static readonly Dictionary<Type, int> knownTypes = MakeKnownTypes();

    static Dictionary<Type, int> MakeKnownTypes()
    {
        var known = new Dictionary<Type, int>(Types.Length);
        for (var key = 0; key < Types.Length; key++)
            known.Add(Types[key].Type, key);
        return known;
    }

    public static int Count => Types.Length;

    /// <summary>The type's key, or -1 for a type that isn't in the model.</summary>
    public int GetKeyImpl(Type type) => knownTypes.GetValueOrDefault(type, -1);

    public static Type? TypeOf(int key) => (uint)key < (uint)Types.Length ? Types[key].Type : null;

    /// <summary>A new record of the class with this key, or null for an enumeration or an unknown key.</summary>
    public static Record? Create(int key) => (uint)key < (uint)Types.Length ? Types[key].Make?.Invoke() : null;

    static Record Checked(object value, Entry entry) =>
        value.GetType() == entry.Type ? (Record)value : throw new InvalidCastException($"{value.GetType().Name} is no {entry.Type.Name}");

    public void Serialize(int key, object value, WireWriter writer)
    {
        if ((uint)key >= (uint)Types.Length)
            return;
        var entry = Types[key];
        if (entry.Make is not null)
        {
            Checked(value, entry).Write(writer);
            return;
        }
        var number = value is int or Enum
            ? Convert.ToInt32(value)
            : throw new InvalidCastException($"{value.GetType().Name} holds no number");
        if (!entry.Declares!(number))
            writer.Undeclared(entry.Name, number);
        writer.Int32(1 << 3, number);
    }

    /// <summary>Reads a record to its end, into the given object if there is one, or the value of an enumeration.</summary>
    public object? Deserialize(int key, object? value, ref WireReader reader)
    {
        if ((uint)key >= (uint)Types.Length)
            return null;
        var entry = Types[key];
        if (entry.Make is not null)
        {
            var record = value is null ? entry.Make() : Checked(value, entry);
            record.Read(ref reader);
            return record;
        }
        if (value is not null and not int and not Enum)
            throw new InvalidCastException($"{value.GetType().Name} holds no number");
        var number = reader.Int32();
        if (!entry.Declares!(number))
            reader.Undeclared(entry.Name, number);
        return Enum.ToObject(entry.Type, number);
    }
}
