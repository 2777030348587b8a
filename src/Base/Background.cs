namespace Vandor.Base;

/// <summary>
/// Work beside the main thread. Whoever moves the clock by hand waits after each step until all of it is done, so that nothing depends on how
/// fast a machine is.
/// </summary>
public static class Background
{
    static readonly object Gate = new();
    static long _busy;
    static volatile bool _awaited;

    public static bool IsBusy => Interlocked.Read(ref _busy) > 0;

    /// <summary>Something has begun, or with a negative number ended. What follows from it must be added before it is taken away.</summary>
    public static void Add(long amount)
    {
        if (amount == 0 || Interlocked.Add(ref _busy, amount) > 0 || !_awaited)
            return;
        lock (Gate)
            Monitor.PulseAll(Gate);
    }

#pragma warning disable RS0030 // Here alone work is handed to other threads.

    /// <summary>For what listens until it is closed. Nobody waits for it: it adds what it takes up by itself.</summary>
    public static Task Serve(Func<Task> work) => Task.Run(work);

    public static Task Run(Func<Task> work) => Follow(Task.Run(work));

    public static Task Run(Action work) => Follow(Task.Run(work));

    public static Task<T> Run<T>(Func<T> work) => Follow(Task.Run(work));

    public static Task<T> Run<T>(Func<Task<T>> work) => Follow(Task.Run(work));

#pragma warning restore RS0030

    // It ends when others see that it has.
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

    /// <summary>Blocks until nothing is being done; false when that takes longer than it should ever take.</summary>
    public static bool Finish(TimeSpan limit)
    {
        for (var spin = new SpinWait(); IsBusy && !spin.NextSpinWillYield; )
            spin.SpinOnce();
        if (!IsBusy)
            return true;
#pragma warning disable RS0030 // Something that hangs stops the tests' own clock, too.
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
