/*
 * Merges updates into state that the client already holds. TakeOrAdd keeps the known entry and
 * hands the update to TakePresent, so references to that entry stay valid, while ReplaceOrAdd puts
 * the update itself into the list. Both find entries by key and skip null ones. None of these
 * methods calls Records.Changed itself.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Extension methods that apply partial updates to records.</summary>
static class RecordMerging
{
    /// <summary>Copies each field that the update contains. Lists and missing fields stay unchanged.</summary>
    public static void TakePresent<T>(this T held, T update)
        where T : Record
    {
        if (update == null || ReferenceEquals(held, update))
            return;
        // The counts must be taken before Read. With 3 held entries and 2 in the update, Read
        // leaves 5, and the loop removes indexes 4 and 3.
        var lists = ListsOf<T>.Get(held);
        var before = lists.Select(list => list.Count).ToArray();
        var reader = new WireReader(update.ToBytes());
        held.Read(ref reader);
        // Reading appends to lists, so remove the added entries.
        for (var i = 0; i < lists.Length; i++)
            while (lists[i].Count > before[i])
                lists[i].RemoveAt(lists[i].Count - 1);
    }

    static class ListsOf<T>
    {
        /// <summary>
        /// Looked up by reflection once per T, from the declared type and not the runtime type of
        /// the record. Only public properties count, not fields.
        /// </summary>
        static readonly System.Reflection.PropertyInfo[] Properties =
        [
            .. typeof(T)
                .GetProperties()
                .Where(property => typeof(IList).IsAssignableFrom(property.PropertyType) && property.PropertyType.IsGenericType),
        ];

        public static IList[] Get(T record) =>
            Properties.Length == 0 ? [] : [.. Properties.Select(property => (IList)property.GetValue(record)!)];
    }

    /// <summary>Updates the entry with the same key, or adds a new one.</summary>
    public static void TakeOrAdd<T, TKey>(this List<T> held, T update, Func<T, TKey> key)
        where T : Record
    {
        if (update == null)
            return;
        if (held.Find(entry => entry != null && Equals(key(entry), key(update))) is { } known)
            known.TakePresent(update);
        else
            held.Add(update);
    }

    public static void ReplaceOrAdd<T, TKey>(this List<T> held, T update, Func<T, TKey> key, bool add = true)
        where T : Record
    {
        if (update == null)
            return;
        var known = held.FindIndex(entry => entry != null && Equals(key(entry), key(update)));
        if (known >= 0)
            held[known] = update;
        else if (add)
            held.Add(update);
    }

    public static void Refill<T>(this List<T> held, List<T> with)
    {
        // The two lists must be different objects, because clearing comes first and would empty
        // the source too.
        held.Clear();
        held.AddRange(with);
    }

    public static bool RemoveFirst<T>(this List<T> held, Predicate<T> match)
    {
        var at = held.FindIndex(match);
        if (at >= 0)
            held.RemoveAt(at);
        return at >= 0;
    }
}
