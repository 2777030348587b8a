using System.Collections.Concurrent;

namespace Vandor.Base;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>One log for the whole process, safe from any thread. Lines are handed to the sinks in the order they were written;
/// a writer never waits for a disk. Tests listen through <see cref="Capture"/>.</summary>
public static class Log
{
    public delegate void Sink(LogLevel level, string line);

    static readonly BlockingCollection<(LogLevel Level, string Line)> Waiting = new();
    static readonly object FileLock = new();
    static StreamWriter? _file;
    static Thread? _writer;

    /// <summary>Called in the writing thread for each line; keep it short.</summary>
    public static event Sink? Written;

    public static void Info(string line) => Write(LogLevel.Info, line);

    public static void Warning(string line) => Write(LogLevel.Warning, line);

    public static void Error(string line) => Write(LogLevel.Error, line);

    /// <summary>Logs an exception that was stopped at the edge of one message, row, file or hook.</summary>
    public static void Error(string where, Exception error) => Write(LogLevel.Error, $"{where}: {error}");

    static void Write(LogLevel level, string line)
    {
        Written?.Invoke(level, line);
        if (_file != null)
            Waiting.Add((level, line));
    }

    /// <summary>Also writes to a file from now on; the former file of the same name is kept as NAME.old.</summary>
    public static void OpenFile(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        if (File.Exists(path))
            File.Move(path, path + ".old", overwrite: true);
        lock (FileLock)
            _file = new StreamWriter(path);
        if (_writer != null)
            return;
        _writer = new Thread(WriteWaiting) { IsBackground = true, Name = "log" };
        _writer.Start();
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Flush();
    }

    public static void Flush()
    {
        while (Waiting.TryTake(out var entry))
            ToFile(entry.Level, entry.Line);
        lock (FileLock)
            _file?.Flush();
    }

    static void WriteWaiting()
    {
        foreach (var (level, line) in Waiting.GetConsumingEnumerable())
        {
            ToFile(level, line);
            if (Waiting.Count == 0)
                lock (FileLock)
                    _file?.Flush();
        }
    }

    static void ToFile(LogLevel level, string line)
    {
        lock (FileLock)
            _file?.WriteLine($"{DateTime.UtcNow:yyyy-MM-dd HH:mm:ss.fff} {level} {line}");
    }

    /// <summary>Collects the lines written until disposed; for tests.</summary>
    public static LogCapture Capture() => new();
}

public sealed class LogCapture : IDisposable
{
    readonly ConcurrentQueue<(LogLevel Level, string Line)> _lines = new();

    internal LogCapture() => Log.Written += Add;

    void Add(LogLevel level, string line) => _lines.Enqueue((level, line));

    public IEnumerable<string> All => _lines.Select(entry => entry.Line);
    public IEnumerable<string> Errors => _lines.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Line);

    public void Dispose() => Log.Written -= Add;
}
