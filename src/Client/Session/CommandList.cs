namespace Vandor.Client.Session;

/// <summary>Queue of commands that run one after the other on the main thread. The next one starts when the previous one is done.</summary>
sealed class CommandList
{
    readonly record struct Command(Func<bool> excute, Func<bool> isDone);

    readonly object pending_lock_ = new();
    readonly Queue<Command> list_ = new(),
        pending_ = new();
    bool canExcute_ = true,
        clear_;

    /// <summary>Adds a command. If excute returns false, the command is done at once and isDone isn't called.</summary>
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
