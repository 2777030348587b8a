using System.Runtime.InteropServices;
using Microsoft.Win32;

/// <summary>
/// What ends the program from outside: a shutdown or logout, a closed terminal, Ctrl+C. The game then ends as by its own menu. The system may take
/// the process away as soon as it has its answer, so the answer waits for the end; a game that doesn't come to it is ended as if nobody had heard.
/// </summary>
sealed class Signals : IDisposable
{
    const int Patience = 20_000;

    readonly ManualResetEventSlim _ended = new();
    readonly PosixSignalRegistration[] _heard;
    volatile bool _isLeaving;

    public Signals()
    {
        _heard =
        [
            PosixSignalRegistration.Create(PosixSignal.SIGTERM, Leave),
            PosixSignalRegistration.Create(PosixSignal.SIGHUP, Leave),
            PosixSignalRegistration.Create(PosixSignal.SIGINT, Leave),
        ];
        // Windows sends programs with a window no signal, but tells them so.
        if (OperatingSystem.IsWindows())
            SystemEvents.SessionEnded += (_, _) => WaitForEnd();
    }

    /// <summary>Whether the game has to end. A second signal changes nothing.</summary>
    public bool IsLeaving => _isLeaving;

    void Leave(PosixSignalContext signal) => signal.Cancel = WaitForEnd();

    bool WaitForEnd()
    {
        _isLeaving = true;
        return _ended.Wait(Patience);
    }

    /// <summary>All is told and written. They stay registered: one that comes now must not cut off the last lines of the log.</summary>
    public void Dispose()
    {
        _ended.Set();
        GC.KeepAlive(_heard);
    }
}
