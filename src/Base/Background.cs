namespace Vandor.Base;

/// <summary>Counts work on other threads. Tests, which advance the clock themselves, wait after each step until all of it is done, so that
/// no result depends on the machine's speed.</summary>
public static class Background
{
    static readonly object Gate = new();
    static long _busy;
    static volatile bool _awaited;

    public static bool IsBusy => Interlocked.Read(ref _busy) > 0;

    /// <summary>Adds started work, or removes finished work with a negative number. Add the work that follows before removing the finished
    /// one, or the count would drop to zero in between.</summary>
    public static void Add(long amount)
    {
        if (amount == 0 || Interlocked.Add(ref _busy, amount) > 0 || !_awaited)
            return;
        lock (Gate)
            Monitor.PulseAll(Gate);
    }

#pragma warning disable RS0030 // The only place that starts work on other threads.

    /// <summary>Runs a loop that listens until it is closed. It doesn't count as work; it must call <see cref="Add"/> for each thing that
    /// it handles.</summary>
    public static Task Serve(Func<Task> work) => Task.Run(work);

    public static Task Run(Func<Task> work) => Follow(Task.Run(work));

    public static Task Run(Action work) => Follow(Task.Run(work));

    public static Task<T> Run<T>(Func<T> work) => Follow(Task.Run(work));

    public static Task<T> Run<T>(Func<Task<T>> work) => Follow(Task.Run(work));

#pragma warning restore RS0030

    // Count the task as finished only once the task itself says so.
    static T Follow<T>(T task)
        where T : Task
    {
        Add(1);
        _ = task.ContinueWith(
            static _ => Add(-1),
            CancellationToken.None,
            TaskContinuationOptions.ExecuteSynchronously,
            TaskScheduler.Default
        );
        return task;
    }

    /// <summary>Blocks until all work is done. Returns false if it takes longer than the limit, which means that something hangs.</summary>
    public static bool Finish(TimeSpan limit)
    {
        for (var spin = new SpinWait(); IsBusy && !spin.NextSpinWillYield; )
            spin.SpinOnce();
        if (!IsBusy)
            return true;
#pragma warning disable RS0030 // Real time: if something hangs, the clock of the tests stops, too.
        var end = Environment.TickCount64 + (long)limit.TotalMilliseconds;
        lock (Gate)
        {
            _awaited = true;
            while (IsBusy && Environment.TickCount64 < end)
                Monitor.Wait(Gate, 20);
            _awaited = false;
        }
#pragma warning restore RS0030
        return !IsBusy;
    }
}
