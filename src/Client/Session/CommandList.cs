namespace Vandor.Client.Session;

/// <summary>What the session was asked to do, done in order on the main thread: one that takes its time holds back those behind it.</summary>
sealed class CommandList
{
    readonly record struct Command(Func<bool> excute, Func<bool> isDone);

    readonly object pending_lock_ = new();
    readonly Queue<Command> list_ = new(),
        pending_ = new();
    bool canExcute_ = true,
        clear_;

    /// <summary>An action that answers false has nothing to wait for.</summary>
    public void Add(Func<bool> excute, Func<bool> isDone)
    {
        lock (pending_lock_)
            pending_.Enqueue(new(excute, isDone));
    }

    public void Add(Action excute) =>
        Add(
            () =>
            {
                excute();
                return false;
            },
            null
        );

    public void Clear() => clear_ = true;

    public void Update()
    {
        if (clear_)
        {
            list_.Clear();
            clear_ = false;
            canExcute_ = true;
        }
        lock (pending_lock_)
            while (pending_.TryDequeue(out var added))
                list_.Enqueue(added);
        while (list_.TryPeek(out var command))
        {
            if (canExcute_)
            {
                canExcute_ = false;
                if (command.excute() && !command.isDone())
                    return;
            }
            else if (!command.isDone())
                return;
            canExcute_ = true;
            list_.Dequeue();
        }
    }
}
