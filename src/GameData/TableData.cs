using System.Buffers.Text;
using System.Text;
using Vandor.Base;

namespace Vandor.GameData;

/// <summary>A row that takes its values by column number, so that reading needs no reflection.</summary>
public interface ITableRow
{
    static abstract ReadOnlySpan<string> Columns { get; }
    void Set(int column, ReadOnlySpan<byte> raw);
}

/// <summary>Where table files come from: an asset's name, and whether from the data bundle or from what is built in. Null when missing.</summary>
public delegate byte[]? TableSource(string asset, bool bundle);

/// <summary>One table of the game: its rows in file order, and an index over their keys.</summary>
public abstract class TableData(string name)
{
    const int MissesTold = 50;
    int _misses;

    /// <summary>Somebody asked for a row that there isn't. The first ones are worth a line; a server that goes on so must not fill the disk.</summary>
    protected void Miss(string text)
    {
        if (++_misses <= MissesTold)
            Log.Error(text);
        if (_misses == MissesTold)
            Log.Error($"{Name}: further misses aren't told");
    }

    public string Name { get; } = name;

    /// <summary>The file's name before a language is added.</summary>
    public string Asset => Name + "Table";

    /// <summary>Reads a file's rows without touching the table; safe on any thread.</summary>
    public abstract Array ReadRows(byte[] file);

    /// <summary>Sorts rows by their keys, again without touching the table.</summary>
    public abstract object MakeIndex(Array rows);

    /// <summary>Replaces the table's content by rows that were read.</summary>
    public abstract void Take(Array rows, object index);

    public void Take(Array rows) => Take(rows, MakeIndex(rows));

    public abstract void Clear();
    public abstract int RowCount { get; }

    /// <summary>The file in the source's current language. False when it is missing or empty; the table then keeps what it has.</summary>
    public bool Load(TableFiles files, bool bundle)
    {
        var file = files.Find(Asset, bundle);
        if (file is null)
            return false;
        var rows = ReadRows(file);
        Take(rows);
        return true;
    }
}

/// <summary>Table files of one language. Files whose name begins with "Locale" exist once for each language.</summary>
public sealed class TableFiles(TableSource source, string language)
{
    public string Language { get; set; } = language;

    public string NameOf(string asset) => asset.StartsWith("Locale", StringComparison.Ordinal) ? asset + "_" + Language : asset;

    public byte[]? Find(string asset, bool bundle)
    {
        var name = NameOf(asset);
        var file = source(name, bundle);
        // Only built-in texts fall back to English.
        if (file is null && !bundle && name != asset)
            file = source(asset + "_en", bundle);
        if (file is null)
            Log.Error((name != asset && !bundle ? "Locale File not found in Resources : " : "No Resources File : ") + asset);
        return file;
    }
}

/// <summary>Reads rows out of a table file.</summary>
public static class TableReader
{
    public static TRow[] Read<TRow>(byte[] file)
        where TRow : class, ITableRow, new() => ReadText<TRow>(PackedFile.Unpack(file));

    public static TRow[] ReadText<TRow>(ReadOnlySpan<byte> text)
        where TRow : class, ITableRow, new()
    {
        if (text.Trim(" \t\r\n"u8).Length == 0)
            throw new InvalidDataException("the file is empty");
        var xml = new XmlScanner(text);
        if (xml.Next() != XmlToken.Start || !xml.Name.SequenceEqual("DataTable"u8))
            throw new InvalidDataException("the root element is not DataTable");
        var rows = new List<TRow>();
        // Rows name their columns in the same order, so the last row tells where to look first.
        var order = new List<int>();
        var inList = false;
        var names = ColumnNames<TRow>.Bytes;
        for (var token = xml.Next(); token != XmlToken.Finished; token = xml.Next())
        {
            if (xml.Depth == 2 && token == XmlToken.Start)
                inList = xml.Name.SequenceEqual("Datas"u8);
            if (!inList || token != XmlToken.Start || xml.Depth != 3 || !xml.Name.SequenceEqual("data"u8))
                continue;
            var row = new TRow();
            for (var place = 0; xml.NextAttribute(out var name, out var raw); place++)
            {
                if (place >= order.Count)
                    order.Add(Find(names, name));
                else if (order[place] < 0 || !name.SequenceEqual(names[order[place]]))
                    order[place] = Find(names, name);
                if (order[place] < 0)
                    continue;
                try
                {
                    row.Set(order[place], raw);
                }
                catch (FormatException error)
                {
                    throw new InvalidDataException($"row {rows.Count + 1}, {Encoding.UTF8.GetString(name)}: {error.Message}");
                }
            }
            rows.Add(row);
        }
        return [.. rows];
    }

    static class ColumnNames<TRow>
        where TRow : ITableRow
    {
        public static readonly byte[][] Bytes = MakeBytes();

        static byte[][] MakeBytes()
        {
            var names = new byte[TRow.Columns.Length][];
            for (var i = 0; i < names.Length; i++)
                names[i] = Encoding.UTF8.GetBytes(TRow.Columns[i]);
            return names;
        }
    }

    static int Find(byte[][] names, ReadOnlySpan<byte> name)
    {
        for (var i = 0; i < names.Length; i++)
            if (name.SequenceEqual(names[i]))
                return i;
        return -1;
    }
}

/// <summary>Values of cells, in the forms that XML schemas give numbers.</summary>
public static class Cell
{
    static ReadOnlySpan<byte> Trim(ReadOnlySpan<byte> raw) => raw.Length > 0 && raw[0] > ' ' && raw[^1] > ' ' ? raw : raw.Trim(" \t\r\n"u8);

    static FormatException Bad(ReadOnlySpan<byte> raw, string what) => new($"'{Encoding.UTF8.GetString(raw)}' is no {what}");

    public static int Int(ReadOnlySpan<byte> raw)
    {
        var text = Trim(raw);
        return Utf8Parser.TryParse(text, out int value, out var used) && used == text.Length ? value : throw Bad(raw, "whole number");
    }

    public static long Long(ReadOnlySpan<byte> raw)
    {
        var text = Trim(raw);
        return Utf8Parser.TryParse(text, out long value, out var used) && used == text.Length ? value : throw Bad(raw, "whole number");
    }

    public static float Float(ReadOnlySpan<byte> raw)
    {
        var text = Trim(raw);
        if (Utf8Parser.TryParse(text, out float value, out var used) && used == text.Length)
            return value;
        if (text.SequenceEqual("INF"u8))
            return float.PositiveInfinity;
        if (text.SequenceEqual("-INF"u8))
            return float.NegativeInfinity;
        return text.SequenceEqual("NaN"u8) ? float.NaN : throw Bad(raw, "number");
    }

    public static string Text(ReadOnlySpan<byte> raw) => raw.Length == 0 ? "" : XmlScanner.Decode(raw);
}
