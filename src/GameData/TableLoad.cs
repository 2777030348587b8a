using Vandor.Base;

namespace Vandor.GameData;

/// <summary>Loads many tables. Other threads read and unpack the files, while the caller takes finished tables in order, a few in each
/// frame. A missing or damaged table is logged and skipped.</summary>
public sealed class TableLoad
{
    readonly IReadOnlyList<TableData> _tables;
    readonly Task<(Array, object)?>[] _reading;
    int _next;

    public TableLoad(IReadOnlyList<TableData> tables, TableFiles files, bool bundle)
    {
        _tables = tables;
        _reading = new Task<(Array, object)?>[tables.Count];
        var ahead = new SemaphoreSlim(Math.Max(1, Environment.ProcessorCount - 1));
        for (var i = 0; i < tables.Count; i++)
        {
            var table = tables[i];
            _reading[i] = Background.Run(() => Read(table, files, bundle, ahead));
        }
    }

    async Task<(Array, object)?> Read(TableData table, TableFiles files, bool bundle, SemaphoreSlim ahead)
    {
        await ahead.WaitAsync();
        try
        {
            if (files.Find(table.Asset, bundle) is not { } file)
                return null;
            var rows = table.ReadRows(file);
            return (rows, table.MakeIndex(rows));
        }
        finally
        {
            ahead.Release();
        }
    }

    public bool Done => _next == _tables.Count;
    public float Progress => _tables.Count == 0 ? 1 : (float)_next / _tables.Count;

    /// <summary>Tables that couldn't be read and kept their old content, with the reason.</summary>
    public List<string> Failures { get; } = [];

    /// <summary>Takes the next table if it has been read. Returns false if there is none to take yet.</summary>
    public bool TakeNext()
    {
        if (Done || !_reading[_next].IsCompleted)
            return false;
        var (table, reading) = (_tables[_next], _reading[_next]);
        _reading[_next++] = null!;
        if (reading.IsCompletedSuccessfully)
        {
            if (reading.Result is var (rows, index))
                table.Take(rows, index);
            else
                Failures.Add($"{table.Asset}: missing");
            return true;
        }
        var reason = reading.Exception!.InnerException!.Message;
        Failures.Add($"{table.Asset}: {reason}");
        Log.Error($"(!) ============== Load Table Fail !! ({table.Asset}) : {reason})");
        return true;
    }

    /// <summary>Takes all tables at once, for callers without a frame to keep short.</summary>
    public void Finish()
    {
        while (!Done)
        {
            Task.WhenAny(_reading[_next]).Wait();
            TakeNext();
        }
    }
}
