/*
 * Reads a zone's packed placement XML into records that keep each field as text, and writes such
 * records back. XmlDisposeDatas.Read unpacks the bytes, follows the element depth through root,
 * list, record and field, and fills one XmlDisposeData for each entity; Write builds the same
 * structure and packs it. Numbers and vectors are converted when a caller asks for them by field
 * name, so a malformed value throws at that call and not while the file is read.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using Vandor.Base;

namespace Vandor.GameData;

/// <summary>One thing that a zone's placement file puts somewhere: its fields by name, as texts that are read when asked for.</summary>
public sealed class XmlDisposeData
{
    readonly Dictionary<string, string> _fields = [];

    /// <summary>
    /// An absent field reads as null. Assigning null removes the field, so Write leaves it out,
    /// while an empty text stays and is written as an empty element.
    /// </summary>
    public string? this[string field] { get => _fields.GetValueOrDefault(field); set { if (value is null) _fields.Remove(field); else _fields[field] = value; } }
    public bool Has(string field) => _fields.ContainsKey(field);
    public IEnumerable<KeyValuePair<string, string>> Fields => _fields;

    public int DisposeID => Int("DisposeID");
    public int EntityType => Int("EntityType");
    public int EntityID => Int("EntityID");
    public Vector3 Position => Point("Position");

    /// <summary>
    /// An absent or empty field gives 0. Other text must be a whole number in invariant format, or
    /// int.Parse throws.
    /// </summary>
    public int Int(string field) => this[field] is { Length: > 0 } text ? int.Parse(text, NumberStyles.Integer, CultureInfo.InvariantCulture) : 0;
    public float Float(string field) => this[field] is { Length: > 0 } text ? float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture) : 0;
    public bool Flag(string field) => this[field] is "TRUE" or "true" or "True" or "1";
    public string Text(string field) => this[field] ?? "";

    public Vector3 Point(string field) { var parts = Parts(field, 3); return new(parts[0], parts[1], parts[2]); }
    public Quaternion Turn(string field) { var parts = Parts(field, 4); return new(parts[0], parts[1], parts[2], parts[3]); }

    /// <summary>
    /// Splits at commas and throws if the field is absent or has too few parts. Surplus parts are
    /// ignored: "1,2,3,4" with a count of 3 gives 1, 2 and 3.
    /// </summary>
    float[] Parts(string field, int count)
    {
        var parts = (this[field] ?? throw new FormatException($"{field} is missing")).Split(',');
        if (parts.Length < count) throw new FormatException($"{field} has {parts.Length} parts instead of {count}");
        return [.. parts.Take(count).Select(part => float.Parse(part.Trim(), CultureInfo.InvariantCulture))];
    }

    public List<int>? Ids(string field) => this[field] is { Length: > 0 } text ? [.. text.Split(',').Select(part => int.Parse(part.Trim(), CultureInfo.InvariantCulture))] : null;

    /// <summary>
    /// Strips spaces and brackets from each point. A point without exactly three parts becomes zero
    /// instead of being dropped, so "(1,2,3)|(4,5)" gives two points, (1,2,3) and (0,0,0).
    /// </summary>
    public List<Vector3>? Path(string field) => this[field] is { Length: > 0 } text
        ? [.. text.Split('|').Select(point => point.Trim(' ', '(', ')').Split(',') is { Length: 3 } parts
            ? new Vector3(float.Parse(parts[0], CultureInfo.InvariantCulture), float.Parse(parts[1], CultureInfo.InvariantCulture), float.Parse(parts[2], CultureInfo.InvariantCulture))
            : Vector3.Zero)]
        : null;

    /// <summary>Pairs of a monster and how often it comes.</summary>
    public List<(int Entity, int Rate)>? Spawns(string field) => this[field] is { Length: > 0 } text
        ? [.. text.Split(',').Select(entry => entry.Split('|')).Where(parts => parts.Length > 1).Select(parts => (Whole(parts[0]), Whole(parts[1])))]
        : null;

    /// <summary>
    /// Unreadable text counts as 0, so Spawns keeps the entry "x|30" as the pair (0, 30).
    /// </summary>
    static int Whole(string text) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;
}

/// <summary>A zone's placement file, packed as table files are, with every field as an element of its own.</summary>
public sealed class XmlDisposeDatas
{
    public List<XmlDisposeData> Datas { get; } = [];

    /// <summary>Throws <see cref="InvalidDataException"/> when the file is damaged.</summary>
    public static XmlDisposeDatas Read(byte[] file)
    {
        var read = new XmlDisposeDatas();
        var xml = new XmlScanner(PackedFile.Unpack(file));
        XmlDisposeData? record = null;
        var (inList, field) = (false, "");
        for (var token = xml.Next(); token != XmlToken.Finished; token = xml.Next())
        {
            if (token == XmlToken.Start)
            {
                // Only entities below the "entities" list become records. A field is stored as an
                // empty text as soon as its element starts, so an element without content still
                // counts as present, and its text is appended afterwards.
                if (xml.Depth == 2) inList = xml.Name.SequenceEqual("entities"u8);
                else if (xml.Depth == 3 && inList && xml.Name.SequenceEqual("entity"u8)) read.Datas.Add(record = new XmlDisposeData());
                else if (xml.Depth == 4 && record is not null) record[field = Encoding.UTF8.GetString(xml.Name)] = "";
            }
            else if (token == XmlToken.Text && xml.Depth == 4 && record is not null && field.Length > 0) record[field] += XmlScanner.Decode(xml.Raw);
            else if (token == XmlToken.End && xml.Depth <= 2) record = null;
            else if (token == XmlToken.End) field = "";
        }
        return read;
    }

    public byte[] Write()
    {
        var xml = new StringBuilder("<root><entities>");
        foreach (var record in Datas)
        {
            xml.Append("<entity>");
            // Values are escaped but names are written as they stand, so a field name must be a
            // valid XML element name.
            foreach (var (name, value) in record.Fields) xml.Append($"<{name}>{System.Security.SecurityElement.Escape(value)}</{name}>");
            xml.Append("</entity>");
        }
        return PackedFile.Pack(Encoding.UTF8.GetBytes(xml.Append("</entities></root>").ToString()));
    }
}
