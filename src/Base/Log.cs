using System.Collections.Concurrent;
using System.Text;

namespace Vandor.Base;

public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>The log of the whole process, usable from any thread. Lines reach the sinks in the order in which they were written, and
/// writing one never waits for the disk. Tests read it through <see cref="Capture"/>.</summary>
public static class Log
{
    public delegate void Sink(LogLevel level, string line);

    const int MostUnwritten = 1 << 20;

    static readonly BlockingCollection<(LogLevel Level, string Line)> Waiting = new();
    static readonly object FileLock = new();
    static readonly StringBuilder Unwritten = new();
    static FileStream? _file;
    static Thread? _writer;

    /// <summary>Raised on the writing thread for each line, so handlers must be fast.</summary>
    public static event Sink? Written;

    public static void Info(string line) => Write(LogLevel.Info, line);

    public static void Warning(string line) => Write(LogLevel.Warning, line);

    public static void Error(string line) => Write(LogLevel.Error, line);

    /// <summary>Logs an exception that affects only one message, table row, file or hook.</summary>
    public static void Error(string where, Exception error) => Write(LogLevel.Error, $"{where}: {error}");

    static void Write(LogLevel level, string line)
    {
        Written?.Invoke(level, line);
        if (_file != null)
            Waiting.Add((level, line));
    }

    /// <summary>Starts writing to a file as well. An existing file of the same name is kept as NAME.old.</summary>
    public static void OpenFile(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        if (File.Exists(path))
            File.Move(path, path + ".old", overwrite: true);
        lock (FileLock)
            _file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.ReadWrite, bufferSize: 0);
        if (_writer != null)
            return;
        _writer = new Thread(WriteWaiting) { IsBackground = true, Name = "log" };
        _writer.Start();
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Flush();
    }

    public static void Flush()
    {
        while (Waiting.TryTake(out var entry))
            Add(entry.Level, entry.Line);
        ToFile();
    }

    static void WriteWaiting()
    {
        foreach (var (level, line) in Waiting.GetConsumingEnumerable())
        {
            Add(level, line);
            if (Waiting.Count == 0)
                ToFile();
        }
    }

    static void Add(LogLevel level, string line)
    {
        lock (FileLock)
#pragma warning disable RS0030 // Real time, even if a test advances the clock.
            Unwritten.Append($"{DateTime.UtcNow:yyyy-MM-dd HH:mm:ss.fff} {level} {line}\n");
#pragma warning restore RS0030
    }

    /// <summary>Writes the waiting lines. If the disk is full, they wait until there is space again, up to a limit.</summary>
    static void ToFile()
    {
        lock (FileLock)
            try
            {
                _file?.Write(Encoding.UTF8.GetBytes(Unwritten.ToString()));
                Unwritten.Clear();
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException or NotSupportedException)
            {
                if (Unwritten.Length > MostUnwritten)
                    Unwritten.Clear().Append("Here lines are missing: ").Append(error.Message).Append('\n');
            }
    }

    /// <summary>Collects all lines written until the result is disposed, for tests.</summary>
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
