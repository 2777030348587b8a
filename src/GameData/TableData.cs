using System.Buffers.Text;
using System.Text;
using Vandor.Base;

namespace Vandor.GameData;

/// <summary>Row that sets its values by column number, so that reading a table needs no reflection.</summary>
public interface ITableRow
{
    static abstract ReadOnlySpan<string> Columns { get; }
    void Set(int column, ReadOnlySpan<byte> raw);
}

/// <summary>Returns the file of a table, either from the data bundle or from the built-in files; null if it is missing.</summary>
public delegate byte[]? TableSource(string asset, bool bundle);

/// <summary>Base class of a table: its rows in file order, and an index of their keys.</summary>
public abstract class TableData(string name)
{
    const int MissesTold = 50;
    int _misses;

    /// <summary>Logs a search for a missing row. After a number of them it stops, so that a server that keeps sending wrong keys can't fill
    /// the disk.</summary>
    protected void Miss(string text)
    {
        if (++_misses <= MissesTold)
            Log.Error(text);
        if (_misses == MissesTold)
            Log.Error($"{Name}: further missing rows aren't logged");
    }

    public string Name { get; } = name;

    /// <summary>Name of the table's file without the language suffix.</summary>
    public string Asset => Name + "Table";

    /// <summary>Reads the rows of a file without changing the table, so it can run on any thread.</summary>
    public abstract Array ReadRows(byte[] file);

    /// <summary>Creates the index of rows by key, also without changing the table.</summary>
    public abstract object MakeIndex(Array rows);

    /// <summary>Replaces the table's content by these rows.</summary>
    public abstract void Take(Array rows, object index);

    public void Take(Array rows) => Take(rows, MakeIndex(rows));

    public abstract void Clear();
    public abstract int RowCount { get; }

    /// <summary>Reads the file in the current language. Returns false if it is missing; the table then keeps its content.</summary>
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

/// <summary>Finds the table files of a language. Files whose name begins with "Locale" exist once for each language.</summary>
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

/// <summary>Reads the rows of a table file.</summary>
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
        // All rows usually have their columns in the same order, so first try the column that the last row had in this position.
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

/// <summary>Parses the values of cells. Numbers are written as XML schemas define them.</summary>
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
