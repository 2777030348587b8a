/*
 * Holds one record's fields as text and converts them on request. Most conversions go through Text
 * and Has, which treat an absent field like an empty one, and report bad values through Bad.
 * Placement.Read relies on that single exception type to skip a record and carry on.
 */
using System.Globalization;
using System.Numerics;

namespace Vandor.GameData;

/// <summary>One record of a placement file: values by field name, as text. The conversion methods throw a <see cref="FormatException"/> for
/// a malformed value.</summary>
public sealed class PlacementRecord : Dictionary<string, string>
{
    public string Text(string field) => GetValueOrDefault(field) ?? "";

    public bool Has(string field) => Text(field).Length > 0;

    string? GetValueOrDefault(string field) => TryGetValue(field, out var text) ? text : null;

    FormatException Bad(string field) => new($"{field} is '{Text(field)}'");

    /// <summary>
    /// TryParse also fails for a number beyond the int range, so overflow ends in a FormatException
    /// too, the only type that Placement.Read catches.
    /// </summary>
    public int Int(string field) =>
        !Has(field) ? 0
        : int.TryParse(Text(field), CultureInfo.InvariantCulture, out var value) ? value
        : throw Bad(field);

    /// <summary>
    /// The finite check is needed because TryParse accepts "NaN" and "Infinity".
    /// </summary>
    public float Float(string field) =>
        !Has(field) ? 0
        : float.TryParse(Text(field), CultureInfo.InvariantCulture, out var value) && float.IsFinite(value) ? value
        : throw Bad(field);

    public bool Flag(string field) => Text(field) is "TRUE" or "true" or "True" or "1";

    /// <summary>
    /// The number isn't checked against the enum's members, so an unknown one passes through
    /// unchanged.
    /// </summary>
    public T Enum<T>(string field)
        where T : struct, System.Enum => (T)System.Enum.ToObject(typeof(T), Int(field));

    /// <summary>
    /// Uses the first parts and ignores any surplus. The text is separate from the field name so
    /// that Path can pass a single point while the error still quotes the whole field.
    /// </summary>
    float[] Numbers(string field, string text, int least)
    {
        var parts = text.Split(',');
        if (parts.Length < least)
            throw Bad(field);
        return Array.ConvertAll(
            parts[..least],
            part => float.TryParse(part, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value) ? value : throw Bad(field)
        );
    }

    /// <summary>
    /// Has no default: an absent field splits into one empty part, fewer than three, and throws.
    /// </summary>
    public Vector3 Vector(string field) => new(Numbers(field, Text(field), 3));

    public Quaternion Rotation(string field) => Numbers(field, Text(field), 4) is var q ? new(q[0], q[1], q[2], q[3]) : default;

    /// <summary>
    /// An absent field gives an empty list, but a gap as in "3,,5" throws.
    /// </summary>
    public List<int> Ids(string field) =>
        !Has(field)
            ? []
            :
            [
                .. Text(field)
                    .Split(',')
                    .Select(part => int.TryParse(part, CultureInfo.InvariantCulture, out var id) ? id : throw Bad(field)),
            ];

    /// <summary>Points separated by '|', with or without brackets.</summary>
    public List<Vector3> Path(string field) =>
        [
            .. Text(field)
                .Split('|', StringSplitOptions.RemoveEmptyEntries)
                .Select(point => new Vector3(Numbers(field, point.Trim(' ', '(', ')'), 3))),
        ];

    /// <summary>Monsters of a spawn point with several kinds, written as "entity|rate,entity|rate".</summary>
    public List<int> SpawnEntities(string field) =>
        [
            .. Text(field)
                .Split(',')
                .Select(entry => entry.Split('|'))
                .Where(entry => entry.Length >= 2)
                .Select(entry => int.TryParse(entry[0], CultureInfo.InvariantCulture, out var id) ? id : 0),
        ];
}
