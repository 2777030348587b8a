using System.Buffers.Binary;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace Vandor.LocalServer;

/// <summary>The mark in a database file's header: two numbers that SQLite leaves to the application. They tell which run wrote the file,
/// and whether the file is complete without its log. A log beside a file whose run has ended belongs to another file, which this one has
/// replaced.</summary>
readonly record struct FileMark(int Run, int State)
{
    /// <summary>State of a file whose newest records are only in the log.</summary>
    const int LogNeeded = 0;

    /// <summary>State of a file whose log is empty or merged. A log beside it belongs to it.</summary>
    public const int LogTaken = 0x5EA1ED;

    const int StateAt = 60,
        RunAt = 68,
        Length = 72;

    // The state is the run's complement, so that a single wrong byte can't make a file look ended.
    public bool IsEnded => Run != 0 && State == ~Run;

    public bool NeedsLog => Run != 0 && !IsEnded && State != LogTaken;

    public static FileMark Of(string path)
    {
        if (!File.Exists(path))
            return default;
        using var file = File.OpenHandle(path, share: FileShare.ReadWrite | FileShare.Delete);
        var head = new byte[Length];
        if (RandomAccess.Read(file, head, 0) < Length)
            return default;
        return new(BinaryPrimitives.ReadInt32BigEndian(head.AsSpan(RunAt)), BinaryPrimitives.ReadInt32BigEndian(head.AsSpan(StateAt)));
    }

    public static int NewRun() => RandomNumberGenerator.GetInt32(1, int.MaxValue);

    /// <summary>Called before anything else is written. Starts a new run if the last one has ended; a run that crashed is
    /// continued.</summary>
    public static void Begin(string path, bool isLasting)
    {
        if (Of(path).IsEnded)
            Write(path, NewRun(), LogTaken, isLasting);
    }

    /// <summary>Marks the run as ended. Called once the file is complete and closed.</summary>
    public static void End(string path, bool isLasting)
    {
        var run = Of(path).Run is not 0 and var known ? known : NewRun();
        Write(path, run, ~run, isLasting);
    }

    /// <summary>Marks the file as needing its log. Called while the database is open and the log holds the current header.</summary>
    public static void NeedLog(SafeFileHandle file)
    {
        var number = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, LogNeeded);
        RandomAccess.Write(file, number, StateAt);
    }

    public static SafeFileHandle Open(string path) =>
        File.OpenHandle(path, access: FileAccess.ReadWrite, share: FileShare.ReadWrite | FileShare.Delete);

    static void Write(string path, int run, int state, bool isLasting)
    {
        using var file = Open(path);
        var number = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(number, run);
        RandomAccess.Write(file, number, RunAt);
        BinaryPrimitives.WriteInt32BigEndian(number, state);
        RandomAccess.Write(file, number, StateAt);
        if (isLasting)
            RandomAccess.FlushToDisk(file);
    }
}
