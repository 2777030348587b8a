using System.Collections.Concurrent;

namespace Vandor.Engine.Window;

/// <summary>Graphics memory whose owner is gone. That is found out beside the game's own thread, which alone may free it.</summary>
static class Leftovers
{
    static readonly ConcurrentQueue<Action> Waiting = new();

    public static void Add(Action free) => Waiting.Enqueue(free);

    public static void Free()
    {
        while (Waiting.TryDequeue(out var free))
            free();
    }
}
