using System.Runtime.InteropServices;
using Microsoft.Win32;

/// <summary>Ends the client properly when the system asks for it: shutdown, logout, a closed terminal or Ctrl+C. The system may kill the
/// process as soon as the signal handler returns, so the handler waits until the client has ended. If that takes too long, the signal has
/// its default effect.</summary>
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
        // Windows doesn't send signals to programs with a window, but raises this event.
        if (OperatingSystem.IsWindows())
            SystemEvents.SessionEnded += (_, _) => WaitForEnd();
    }

    /// <summary>Whether the client has to end. Further signals change nothing.</summary>
    public bool IsLeaving => _isLeaving;

    void Leave(PosixSignalContext signal) => signal.Cancel = WaitForEnd();

    bool WaitForEnd()
    {
        _isLeaving = true;
        return _ended.Wait(Patience);
    }

    /// <summary>Call when everything is saved. The handlers stay registered, so that a late signal doesn't cut off the last lines of the
    /// log.</summary>
    public void Dispose()
    {
        _ended.Set();
        GC.KeepAlive(_heard);
    }
}
