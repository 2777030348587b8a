using System.Diagnostics.CodeAnalysis;
using Vandor.Base;

namespace Vandor.GameData;

public abstract class TableData<TRow>(string name) : TableData(name)
    where TRow : class, ITableRow, new()
{
    /// <summary>All rows of the last file in its order, including those with duplicate keys.</summary>
    public TRow[] arrayData { get; private set; } = [];
    public override int RowCount => arrayData.Length;

    public override Array ReadRows(byte[] file) => TableReader.Read<TRow>(file);

    public override object MakeIndex(Array rows) => Index((TRow[])rows);

    public override void Take(Array rows, object index)
    {
        // Create new lists instead of changing the old ones, which other code may still use.
        arrayData = (TRow[])rows;
        Use(index);
    }

    protected abstract object Index(TRow[] rows);
    protected abstract void Use(object index);
}

/// <summary>Table with one key, in the order of the file. If several rows have the same key, the first one is used.</summary>
public abstract class KeyedTable<TKey, TRow>(string name, string keyColumn, Func<TRow, TKey> keyOf) : TableData<TRow>(name)
    where TKey : notnull
    where TRow : class, ITableRow, new()
{
    public OrderedDictionary<TKey, TRow> dicData { get; private set; } = [];
    public int Count => dicData.Count;
    protected abstract string MissText { get; }
    protected string KeyColumn => keyColumn;

    protected override object Index(TRow[] rows)
    {
        var index = new OrderedDictionary<TKey, TRow>(rows.Length);
        foreach (var row in rows)
        {
            var key = keyOf(row);
            if (key is null)
                Log.Error($"{Asset}: a row has no {keyColumn}");
            else if (!index.TryAdd(key, row))
                Log.Error($"### 이미 존재하는 키[{Asset}] : {key}");
        }
        return index;
    }

    protected override void Use(object index) => dicData = (OrderedDictionary<TKey, TRow>)index;

    public override void Clear() => dicData.Clear();

    public void RegistData(TKey key, TRow row) => dicData.Add(key, row);

    /// <summary>Adds all rows of another table of this type. They replace rows with the same key.</summary>
    public void Merge(IEnumerable<TRow> rows)
    {
        foreach (var row in rows)
            if (keyOf(row) is { } key)
                dicData[key] = row;
    }

    /// <summary>Returns the row with this key. If there is none, the miss is logged.</summary>
    public TRow? GetData(TKey key)
    {
        if (dicData.TryGetValue(key, out var row))
            return row;
        Miss(MissText + key);
        return null;
    }

    public bool GetData(TKey key, [NotNullWhen(true)] out TRow? row) => (row = GetData(key)) is not null;

    public TRow? TryGetData(TKey key) => dicData.GetValueOrDefault(key);

    public bool TryGetData(TKey key, [NotNullWhen(true)] out TRow? row) => dicData.TryGetValue(key, out row);

    public bool IsValidData(TKey key) => dicData.ContainsKey(key);
}

public abstract class OneKeyTable<TRow>(string name, string keyColumn, Func<TRow, int> keyOf)
    : KeyedTable<int, TRow>(name, keyColumn, keyOf)
    where TRow : class, ITableRow, new()
{
    protected override string MissText => $"TData:TData_{Name} is null, excelID({KeyColumn}): ";

    public TRow? GetDataByIndex(int index)
    {
        if (TryGetDataByIndex(index) is { } row)
            return row;
        Miss($"TData_{Name} is null, excel index: {index}");
        return null;
    }

    public bool GetDataByIndex(int index, [NotNullWhen(true)] out TRow? row) => (row = GetDataByIndex(index)) is not null;

    public TRow? TryGetDataByIndex(int index) => (uint)index < (uint)dicData.Count ? dicData.GetAt(index).Value : null;
}

public abstract class TextKeyTable<TRow>(string name, string keyColumn, Func<TRow, string> keyOf)
    : KeyedTable<string, TRow>(name, keyColumn, keyOf)
    where TRow : class, ITableRow, new()
{
    protected override string MissText => $"TData:TData_{Name} is null, excel Key: ";
}

/// <summary>Table with two keys: lists of rows by their first key, which are searched for the second. Several rows may have the same pair;
/// all are kept.</summary>
public abstract class TwoKeyTable<TRow>(
    string name,
    string firstColumn,
    string secondColumn,
    Func<TRow, int> firstOf,
    Func<TRow, int> secondOf
) : TableData<TRow>(name)
    where TRow : class, ITableRow, new()
{
    public OrderedDictionary<int, List<TRow>> dicData { get; private set; } = [];
    public int Count => dicData.Count;

    protected override object Index(TRow[] rows)
    {
        var index = new OrderedDictionary<int, List<TRow>>();
        foreach (var row in rows)
            Add(index, firstOf(row), row);
        return index;
    }

    protected override void Use(object index) => dicData = (OrderedDictionary<int, List<TRow>>)index;

    public void RegistData(int key1, int key2, TRow row) => Add(dicData, key1, row);

    static void Add(OrderedDictionary<int, List<TRow>> index, int key, TRow row)
    {
        if (!index.TryGetValue(key, out var list))
            index.Add(key, list = []);
        list.Add(row);
    }

    public override void Clear()
    {
        // Unlike a reload, this also empties the lists that other code still uses.
        foreach (var list in dicData.Values)
            list.Clear();
        dicData.Clear();
    }

    void LogMiss(int key1, int key2) => Miss($"TData:TData_{Name} is null, excelID({firstColumn}): {key1}, {secondColumn}: {key2}");

    public TRow? TryGetData(int key1, int key2)
    {
        if (dicData.TryGetValue(key1, out var list))
            foreach (var row in list)
                if (secondOf(row) == key2)
                    return row;
        return null;
    }

    public TRow? GetData(int key1, int key2)
    {
        if (TryGetData(key1, key2) is { } row)
            return row;
        LogMiss(key1, key2);
        return null;
    }

    public bool GetData(int key1, int key2, [NotNullWhen(true)] out TRow? row) => (row = GetData(key1, key2)) is not null;

    public bool IsValidData(int key1, int key2) => TryGetData(key1, key2) is not null;

    /// <summary>A new list of all rows with this pair, possibly empty, or null if no row has the first key.</summary>
    public List<TRow>? TryGetDataList(int key1, int key2) => TryGetDataListById(key1)?.FindAll(row => secondOf(row) == key2);

    public List<TRow>? GetDataList(int key1, int key2)
    {
        var list = TryGetDataList(key1, key2);
        if (list is null)
            LogMiss(key1, key2);
        return list;
    }

    /// <summary>The table's own list, which must not be changed.</summary>
    public List<TRow>? TryGetDataListById(int key1) => dicData.GetValueOrDefault(key1);

    public List<TRow>? GetDataListById(int key1)
    {
        var list = TryGetDataListById(key1);
        if (list is null)
            Miss($"TData:TData_{Name} is null, excelID({firstColumn}): {key1}");
        return list;
    }
}

/// <summary>Additional file of texts in the current language. Its rows are added to the main text table instead of being kept
/// here.</summary>
public abstract class LocaleMerge(string name, TableData_Locale target) : TableData(name)
{
    public override Array ReadRows(byte[] file) => TableReader.Read<TData_Locale>(file);

    public override object MakeIndex(Array rows) => rows;

    public override void Take(Array rows, object index) => target.Merge((TData_Locale[])rows);

    public override void Clear() { }

    public override int RowCount => 0;
}

public sealed class TableData_LocaleContent(TableData_Locale target) : LocaleMerge("LocaleContent", target);

public sealed class TableData_LocaleItem(TableData_Locale target) : LocaleMerge("LocaleItem", target);

public sealed class TableData_LocaleItem2(TableData_Locale target) : LocaleMerge("LocaleItem2", target);

public sealed class TableData_LocaleQuest(TableData_Locale target) : LocaleMerge("LocaleQuest", target);

public sealed class TableData_LocaleSkill(TableData_Locale target) : LocaleMerge("LocaleSkill", target);

public sealed class TableData_LocaleTip(TableData_Locale target) : LocaleMerge("LocaleTip", target);
