/*
 * Runs callbacks by elapsed frame time and tracks answers that are due. An owner puts timers into
 * QuorinTimerList and advances them with Update; QuorinTimer.Update skips finished timers and
 * leaves the counting to Advance, which the subclasses replace. ResponseTimeout keeps its own
 * countdown per key, and a lock guards its dictionary against use from several threads.
 */
namespace Vandor.Client.Session;

/// <summary>Timer that calls back once after a delay. Its owner advances it each frame and finds it by name.</summary>
public class QuorinTimer : IConcurrentItem
{
    protected float elapsed_;
    protected readonly float start_delay_;
    protected readonly Action callback_;

    public QuorinTimer(string name, float start_delay, Action callback)
    {
        ArgumentException.ThrowIfNullOrEmpty(name, "timer name");
        this.name = name;
        start_delay_ = start_delay;
        callback_ = callback ?? throw new ArgumentNullException("timer callback");
    }

    public string name { get; }
    public bool isDone { get; set; }

    public void Update(float deltaTime)
    {
        if (!isDone)
            Advance(deltaTime);
    }

    protected virtual void Advance(float deltaTime)
    {
        elapsed_ += deltaTime;
        if (elapsed_ < start_delay_)
            return;
        // Set before the callback, so that the timer is finished even if the callback throws.
        isDone = true;
        callback_();
    }
}

/// <summary>
/// Timer that repeats until its owner removes it, since Advance doesn't set isDone. The base delay
/// of 0 has no effect, because this Advance compares with interval.
/// </summary>
public sealed class QuorinLoopTimer(string name, float interval, Action callback) : QuorinTimer(name, 0, callback)
{
    protected override void Advance(float deltaTime)
    {
        elapsed_ += deltaTime;
        if (elapsed_ < interval)
            return;
        // Drops the excess: with an interval of 1 and frames of 0.4 it fires at 1.2, then counts
        // from 0 again.
        elapsed_ = 0;
        callback_();
    }
}

/// <summary>Timer that calls update at each interval. If Reset isn't called before the timeout, it calls timedOut once.</summary>
public sealed class QuorinPingTimer(float interval, float timeout, Action update, Action timedOut) : QuorinTimer("ping", timeout, timedOut)
{
    float elapsed_update_;

    public void Reset() => elapsed_ = 0;

    protected override void Advance(float deltaTime)
    {
        // Checked before the time is added, so the timeout is noticed one update after it was
        // reached, and Reset can still prevent it in between.
        if (elapsed_ >= start_delay_)
        {
            isDone = true;
            callback_();
            return;
        }
        elapsed_ += deltaTime;
        elapsed_update_ += deltaTime;
        if (elapsed_update_ < interval)
            return;
        elapsed_update_ = 0;
        update();
    }
}

public sealed class QuorinTimerList
{
    readonly ConcurrentList<QuorinTimer> list_ = new();

    public void Add(QuorinTimer timer, bool removeOld = false)
    {
        if (timer == null)
            return;
        if (removeOld)
            list_.Remove(timer.name);
        list_.Add(timer);
    }

    public bool Remove(string name) => list_.Remove(name);

    public void Clear() => list_.Clear();

    public void Update(float deltaTime) => list_.Update(deltaTime);
}

/// <summary>Answers that the caller expects, each with the time left.</summary>
public sealed class ResponseTimeout<T>(Action<T> callback)
{
    readonly object lock_ = new();
    readonly Dictionary<T, float> list_ = [];

    /// <summary>
    /// Returns false if the answer is already expected; the time left then stays as it was.
    /// </summary>
    public bool Add(T type, float seconds)
    {
        lock (lock_)
            return list_.TryAdd(type, seconds);
    }

    public bool Remove(T type)
    {
        lock (lock_)
            return list_.Count > 0 && list_.Remove(type);
    }

    public void Clear()
    {
        lock (lock_)
            list_.Clear();
    }

    public void Update(float passed)
    {
        List<T> expired = null;
        lock (lock_)
        {
            if (list_.Count == 0)
                return;
            // Loops over a copy of the keys, because the body writes to the dictionary.
            foreach (var type in list_.Keys.ToArray())
                if ((list_[type] -= passed) <= 0)
                    (expired ??= []).Add(type);
            if (expired == null)
                return;
            foreach (var type in expired)
                list_.Remove(type);
        }
        // Call back outside the lock, because the handler may wait for the same answer again.
        foreach (var type in expired)
            callback(type);
    }
}
