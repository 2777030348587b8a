namespace Vandor.Protocol;

/// <summary>Lets a record's list take another list where the record is written down: "stat_list = { stats }".</summary>
public static class Lists
{
    public static void Add<T>(this List<T> list, IEnumerable<T>? items)
    {
        if (items is not null)
            list.AddRange(items);
    }
}
