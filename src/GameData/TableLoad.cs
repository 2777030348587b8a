using Vandor.Base;

namespace Vandor.GameData;

/// <summary>Reads many tables: other cores unpack and read ahead, the caller takes finished ones in order, a few each frame.
/// A table that is missing or damaged is logged and passed over.</summary>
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

    /// <summary>Tables that keep what they had, with the reason.</summary>
    public List<string> Failures { get; } = [];

    /// <summary>Takes the next table if it has been read; false when there is nothing to take yet.</summary>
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

    /// <summary>All at once, where no frame waits.</summary>
    public void Finish()
    {
        while (!Done)
        {
            Task.WhenAny(_reading[_next]).Wait();
            TakeNext();
        }
    }
}
