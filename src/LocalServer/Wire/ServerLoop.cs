using System.Collections.Concurrent;
using System.Diagnostics;

namespace Vandor.LocalServer.Wire;

/// <summary>The single thread that runs the server's rules. Sockets post their packets to it, so the rules need no locks.</summary>
public sealed class ServerLoop : IDisposable
{
    readonly BlockingCollection<Action> _posted = new();
    readonly PriorityQueue<Action, double> _later = new();
    readonly Stopwatch _clock = Stopwatch.StartNew();
    readonly Thread _thread;
    readonly Queue<Action> _atEnd = new();
    readonly HashSet<string> _reported = new(StringComparer.Ordinal);

    /// <summary>Starts the thread. If <paramref name="stepped"/>, time only passes through <see cref="Advance"/>.</summary>
    public ServerLoop(string name, bool stepped = false)
    {
        _stepped = stepped;
        _thread = new Thread(Run) { IsBackground = true, Name = name };
        _thread.Start();
    }

    /// <summary>Seconds since the server started.</summary>
    public double Now => _stepped ? _now : _clock.Elapsed.TotalSeconds;

    readonly bool _stepped;
    double _now;

    /// <summary>Moves a stepped clock forward and runs all timers that become due, each at its own time.</summary>
    public void Advance(double seconds) =>
        Ask(() =>
        {
            var end = _now + seconds;
            while (_later.TryPeek(out var action, out var due) && due <= end)
            {
                _later.Dequeue();
                _now = Math.Max(_now, due);
                Guard(action);
            }
            return _now = end;
        });

    public void Post(Action action)
    {
        Background.Add(1);
        try
        {
            _posted.Add(action);
        }
        catch (InvalidOperationException)
        {
            Background.Add(-1);
        }
    }

    /// <summary>Runs an action after the current one, or at once when called from another thread.</summary>
    public void AtEnd(Action action)
    {
        if (Thread.CurrentThread == _thread)
            _atEnd.Enqueue(action);
        else
            action();
    }

    /// <summary>Runs an action after some seconds. Only to be called on the loop.</summary>
    public void After(double seconds, Action action) => _later.Enqueue(action, Now + seconds);

    /// <summary>Runs an action after some seconds. To be called from any thread.</summary>
    public void PostAfter(double seconds, Action action) => Post(() => After(seconds, action));

    public void Every(double seconds, Action action)
    {
        void Again()
        {
            After(seconds, Again);
            action();
        }
        Post(() => After(seconds, Again));
    }

    /// <summary>Runs a function on the loop and waits for its result.</summary>
    public T Ask<T>(Func<T> question)
    {
        if (Thread.CurrentThread == _thread)
            return question();
        var answer = new TaskCompletionSource<T>();
        Post(() =>
        {
            try
            {
                var found = question();
                // Like a packet, the result is handed out only after the changes have been saved.
                _atEnd.Enqueue(() => answer.SetResult(found));
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        });
        return answer.Task.GetAwaiter().GetResult();
    }

    /// <summary>Runs an action on the loop and waits until it is done.</summary>
    public void Do(Action action) =>
        Ask(() =>
        {
            action();
            return true;
        });

    void Run()
    {
        while (!_posted.IsCompleted)
        {
            var wait = _later.TryPeek(out _, out var due) && !_stepped ? Math.Clamp(due - Now, 0, 1) : 1;
            var isPosted = _posted.TryTake(out var action, TimeSpan.FromSeconds(wait));
            if (isPosted)
                Guard(action!);
            while (_later.TryPeek(out action, out due) && due <= Now)
            {
                _later.Dequeue();
                Guard(action);
            }
            if (isPosted)
                Background.Add(-1);
        }
    }

    // Runs an action and everything queued for its end. An error in one stops neither the others nor the loop.
    void Guard(Action action)
    {
        Try(action);
        while (_atEnd.TryDequeue(out var last))
            Try(last);
    }

    void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Report("[server]", error);
        }
    }

    /// <summary>Logs an error with its stack trace, but only the first time, as some would repeat ten times a second. Only to be called on
    /// the loop.</summary>
    public void Report(string where, Exception error)
    {
        if (_reported.Add($"{error.GetType()} {error.StackTrace}"))
            Log.Error(where, error);
    }

    public void Dispose()
    {
        _posted.CompleteAdding();
        if (Thread.CurrentThread != _thread)
            _thread.Join(2000);
    }
}
