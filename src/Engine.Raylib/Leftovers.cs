using System.Collections.Concurrent;

namespace Vandor.Engine.Window;

/// <summary>Queue of graphics memory to be freed. Finalizers add to it from their own thread, but only the main thread may free
/// it.</summary>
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
