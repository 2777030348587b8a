/*
 * Supplies the other tests with filled records of any type, found by reflection, so new records
 * are covered without further code. Fill walks through the properties and Value makes one value,
 * going back to Fill for a nested record. The values depend on the caller's Random and on the
 * order of calls, so the same seed repeats them.
 */
using System.Collections;
using System.Reflection;

namespace Vandor.Protocol.Tests;

/// <summary>Creates records with every field filled, with the same values each time.</summary>
public static class Samples
{
    /// <summary>
    /// Keys cover enums as well as records, and enums can't be filled, so they are dropped.
    /// </summary>
    public static IEnumerable<Type> RecordTypes =>
        Enumerable.Range(0, QuoMessageSerializer.Count).Select(key => QuoMessageSerializer.TypeOf(key)!).Where(type => !type.IsEnum);

    /// <summary>
    /// The depth is 0 for the outermost record and grows with nesting. It limits lists only, so
    /// single record fields must not contain each other in a circle.
    /// </summary>
    public static Record Fill(Type type, Random random, int depth = 0)
    {
        var record = (Record)Activator.CreateInstance(type)!;
        foreach (var property in type.GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly))
        {
            // Setting a Specified property to false at random would take away the field just
            // filled.
            if (property.Name == nameof(Record.TypeKey) || property.Name.EndsWith("Specified", StringComparison.Ordinal))
                continue;
            // A byte array is an IList too, but not a generic type, so it is left to Value.
            if (typeof(IList).IsAssignableFrom(property.PropertyType) && property.PropertyType.IsGenericType)
            {
                var list = (IList)property.GetValue(record)!;
                // Lists get one to three items down to depth 2 and none below, which ends the
                // nesting of records that contain lists of their own kind.
                for (var i = depth > 2 ? 0 : random.Next(1, 4); i > 0; i--)
                    list.Add(Value(property.PropertyType.GetGenericArguments()[0], random, depth));
            }
            else
                property.SetValue(record, Value(property.PropertyType, random, depth));
        }
        return record;
    }

    /// <summary>
    /// The order matters at the end: a type that no branch names is taken for a record. A new
    /// scalar type needs its own branch first.
    /// </summary>
    static object Value(Type type, Random random, int depth)
    {
        if (type == typeof(int))
            return random.Next(3) switch
            {
                0 => random.Next(-5, 200),
                1 => random.Next(),
                _ => -random.Next(),
            };
        if (type == typeof(long))
            return random.Next(2) == 0 ? random.NextInt64() : -random.Next(1000);
        if (type == typeof(uint))
            return (uint)random.NextInt64(uint.MaxValue);
        if (type == typeof(bool))
            return random.Next(2) == 1;
        if (type == typeof(float))
            return random.NextSingle() * 1000;
        if (type == typeof(double))
            return random.NextDouble();
        // Covers no text, text with several bytes a character, and up to 299 characters, where a
        // length from 128 on takes two bytes.
        if (type == typeof(string))
            return random.Next(4) switch
            {
                0 => "",
                1 => "Brann",
                2 => "용사의 검 €",
                _ => new string('x', random.Next(300)),
            };
        if (type == typeof(byte[]))
        {
            var bytes = new byte[random.Next(40)];
            random.NextBytes(bytes);
            return bytes;
        }
        if (type.IsEnum)
        {
            // Picks declared values only, since writing an undeclared one fails.
            var values = Enum.GetValues(type);
            return values.GetValue(random.Next(values.Length))!;
        }
        return Fill(type, random, depth + 1);
    }
}
