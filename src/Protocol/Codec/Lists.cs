namespace Vandor.Protocol;

/// <summary>Allows a list in an object initializer to be filled from another list: "stat_list = { stats }".</summary>
public static class Lists
{
    public static void Add<T>(this List<T> list, IEnumerable<T>? items)
    {
        if (items is not null)
            list.AddRange(items);
    }
}
