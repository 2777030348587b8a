/*
 * Small stateless helpers for texts, lists, queues and enum flags. The number parsers build on
 * GetSplitToStrings and pass its null on, Pop and Shift share Take, and both queue removals share
 * Filter.
 */
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Vandor.Client;

public static class StringUtils
{
    /// <summary>Splits a text. Empty parts are kept.</summary>
    public static string[] GetSplitToStrings(string src, params string[] split) =>
        string.IsNullOrEmpty(src) || string.IsNullOrEmpty(split[0]) ? null : src.Split(split, StringSplitOptions.None);

    /// <summary>
    /// Gives null for an empty text, but throws if a part isn't a whole number. With a comma as
    /// separator, "1,2" gives 1 and 2, while "1,,2" fails on its empty part.
    /// </summary>
    public static int[] GetSplitToInts(string src, params string[] split) =>
        GetSplitToStrings(src, split) is { } parts ? Array.ConvertAll(parts, part => int.Parse(part, CultureInfo.InvariantCulture)) : null;

    /// <summary>
    /// The invariant culture makes "1.5" read the same on every system, whatever its decimal sign.
    /// </summary>
    public static float[] GetSplitToFloats(string src, params string[] split) =>
        GetSplitToStrings(src, split) is { } parts
            ? Array.ConvertAll(parts, part => float.Parse(part, CultureInfo.InvariantCulture))
            : null;

    /// <summary>
    /// Anything else is false, including null and "tRUE".
    /// </summary>
    public static bool GetBool(string key) => key is "TRUE" or "true" or "True" or "1";
}

public static class ArrayUtils
{
    /// <summary>
    /// Swaps the operands for a descending sort: for 3 and 5 the result is positive, so 5 comes
    /// first.
    /// </summary>
    public static int ComparerHighToLow(int value1, int value2) => value2.CompareTo(value1);

    public static int ComparerLowToHigh(int value1, int value2) => value1.CompareTo(value2);

    public static int IndexOf<T>(IList<T> array, T element) => array.IndexOf(element);

    public static bool Contains<T>(IList<T> array, T element) => array.Contains(element);

    /// <summary>Removes and returns the last element.</summary>
    public static T Pop<T>(List<T> array) => Take(array, array.Count - 1);

    /// <summary>Removes and returns the first element.</summary>
    public static T Shift<T>(List<T> array) => Take(array, 0);

    static T Take<T>(List<T> array, int index)
    {
        // Must come before the index is used, because Pop passes -1 for an empty list. The caller
        // gets default, which for an int looks the same as a stored 0.
        if (array.Count == 0)
            return default;
        var taken = array[index];
        array.RemoveAt(index);
        return taken;
    }
}

public static class QueueUtils
{
    /// <summary>
    /// Ignores null, but needs at least one element, because Dequeue throws on an empty queue.
    /// </summary>
    public static void MoveHeadToTail<T>(Queue<T> queue)
    {
        if (queue != null)
            queue.Enqueue(queue.Dequeue());
    }

    /// <summary>Removes all elements equal to the value.</summary>
    public static void Remove<T>(Queue<T> queue, T value) =>
        Filter(queue, (_, element) => !EqualityComparer<T>.Default.Equals(element, value));

    /// <summary>Removes the element at an index, counted from the front. An invalid index changes nothing.</summary>
    public static void RemoveAt<T>(Queue<T> queue, int index) => Filter(queue, (i, _) => i != index);

    static void Filter<T>(Queue<T> queue, Func<int, T, bool> keep)
    {
        // The count is fixed beforehand because the loop itself refills the queue. One full round
        // keeps the order: removing index 1 from A, B, C puts A back, drops B and puts C back.
        var count = queue == null ? 0 : queue.Count;
        for (var i = 0; i < count; i++)
        {
            var element = queue.Dequeue();
            if (keep(i, element))
                queue.Enqueue(element);
        }
    }
}

public static class FlagsUtils
{
    /// <summary>
    /// One common bit is enough: 6 and 3 share bit 2, so the result is true. A flag of 0 always
    /// gives false. T must be an enum based on a 32-bit type, because both values are read as int.
    /// </summary>
    public static bool Is<T>(T flags, T flag)
        where T : struct, Enum => (Unsafe.As<T, int>(ref flags) & Unsafe.As<T, int>(ref flag)) != 0;
}
