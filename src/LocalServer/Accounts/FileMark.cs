using System.Buffers.Binary;
using System.Security.Cryptography;
using Microsoft.Win32.SafeHandles;

namespace Vandor.LocalServer;

/// <summary>
/// What a database file tells of itself, in two numbers of its head that are left to its owner: which run has written it, and whether it holds
/// everything that there is. Once that run has ended it, a log that lies beside it is another file's, in whose place somebody has put it.
/// </summary>
readonly record struct FileMark(int Run, int State)
{
    /// <summary>What was written last stands in the log alone.</summary>
    const int LogNeeded = 0;

    /// <summary>The log holds nothing, or was taken in. One that lies there belongs to the file.</summary>
    public const int LogTaken = 0x5EA1ED;

    const int StateAt = 60,
        RunAt = 68,
        Length = 72;

    // No single wrong byte makes a file look ended.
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

    /// <summary>Before anything else is written: a run that died goes on, an ended one is followed by a new one.</summary>
    public static void Begin(string path, bool isLasting)
    {
        if (Of(path).IsEnded)
            Write(path, NewRun(), LogTaken, isLasting);
    }

    /// <summary>Once everything is in the file and nobody has it open.</summary>
    public static void End(string path, bool isLasting)
    {
        var run = Of(path).Run is not 0 and var known ? known : NewRun();
        Write(path, run, ~run, isLasting);
    }

    /// <summary>While the database is open, and has the present head in its log.</summary>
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
