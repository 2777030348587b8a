/*
 * Runs session work once per frame from a single component. QuorinMono measures the real time
 * since the last frame and passes it to its listeners; a listener then advances its routines, runs
 * its posted events and calls its own OnUpdate, in that order. The lists behind this take
 * additions from any thread, hold them back until the next update and drop items once isDone is
 * set. Routines are nested enumerators that move one step per update, and the waits at the end are
 * enumerators as well.
 */
namespace Vandor.Client.Session;

/// <summary>Item of a <see cref="ConcurrentList{T}"/>, updated until it is done.</summary>
public interface IConcurrentItem
{
    string name { get; }
    /// <summary>
    /// Setting this is how an item leaves: the list drops it at the start of the next update, not
    /// at once.
    /// </summary>
    bool isDone { get; set; }
    void Update(float deltaTime);
}

/// <summary>List of items that are updated together. Any thread can add items, and items can add or remove others during the update:
/// changes are applied at the start of the next one.</summary>
public sealed class ConcurrentList<T>
    where T : class, IConcurrentItem
{
    /// <summary>
    /// Held during a whole update. The same thread can enter it again, so an item may call Add or
    /// Remove from its own Update; other threads wait until the pass is over.
    /// </summary>
    readonly object lock_ = new();
    readonly List<T> list_ = [],
        pending_ = [];

    public string Add(T item)
    {
        ArgumentNullException.ThrowIfNull(item);
        lock (lock_)
            pending_.Add(item);
        return item.name;
    }

    public bool Remove(T item)
    {
        lock (lock_)
        {
            // A pending item isn't being iterated and can be taken out directly. An item in list_
            // is only marked, since removing it during the update would break the loop.
            if (!list_.Contains(item))
                return pending_.Remove(item);
            return item.isDone = true;
        }
    }

    public bool Remove(string name)
    {
        lock (lock_)
        {
            var found = false;
            // Names needn't be unique, so the loop goes on after a match and marks every item with
            // this name.
            foreach (var item in list_)
                if (item.name == name)
                    item.isDone = found = true;
            return found || pending_.RemoveAll(item => item.name == name) > 0;
        }
    }

    public bool Exists(string name)
    {
        // An item that is done still counts until the next update removes it.
        lock (lock_)
            return list_.Exists(item => item.name == name) || pending_.Exists(item => item.name == name);
    }

    public void Clear()
    {
        lock (lock_)
        {
            pending_.Clear();
            foreach (var item in list_)
                item.isDone = true;
        }
    }

    public void ForEach(Action<T> action)
    {
        // Pending items aren't visited yet, and done ones still are until they are removed. Unlike
        // in Update, an exception from the action ends the loop.
        lock (lock_)
            foreach (var item in list_)
                action(item);
    }

    public void Update(float deltaTime)
    {
        lock (lock_)
        {
            if (pending_.Count > 0)
            {
                list_.AddRange(pending_);
                pending_.Clear();
            }
            if (list_.Count == 0)
                return;
            // Comes after the pending items are added, so one already marked done is dropped
            // without an update. An item marked during the loop below is still visited in that
            // pass, so items have to check isDone themselves.
            list_.RemoveAll(static item => item.isDone);
            foreach (var item in list_)
                // An item that throws must not stop the others.
                try
                {
                    item.Update(deltaTime);
                }
                catch (Exception error)
                {
                    Log.Error("[Session] " + item.name, error);
                }
        }
    }
}

/// <summary>Actions that any thread can add and that run in order on the main thread.</summary>
public sealed class PostEventList
{
    sealed class Func(Action func, float delay) : IConcurrentItem
    {
        float delay_ = delay;

        public string name => "Event";
        public bool isDone { get; set; }

        public void Update(float deltaTime)
        {
            // An earlier action in the same pass may have called Clear; the actions after it must
            // then not run.
            if (isDone)
                return;
            // With a delay of 1 and updates of 0.4 seconds, 0.6, 0.2 and -0.2 remain, so the
            // action runs in the third update. Without a delay it runs in the first.
            delay_ -= deltaTime;
            if (delay_ > 0)
                return;
            // Set before the call, so that an action that throws isn't repeated in the next
            // update.
            isDone = true;
            func();
        }
    }

    readonly ConcurrentList<Func> list_ = new();

    public void Add(Action action, float delay = 0)
    {
        if (action != null)
            list_.Add(new Func(action, delay));
    }

    public void Clear() => list_.Clear();

    public void Update(float deltaTime) => list_.Update(deltaTime);
}

/// <summary>Component that updates all sessions once per frame in real time. Created on first use.</summary>
[UpdateOrder(-1000)]
public sealed class QuorinMono : Component
{
    static QuorinMono instance_;
    /// <summary>
    /// Set on quit. From then on instance returns null instead of creating a new object during
    /// shutdown, so callers must check for null.
    /// </summary>
    static bool is_expired_;

    static void ResetStatics()
    {
        instance_ = null;
        is_expired_ = false;
    }

    readonly ConcurrentList<Listener> listener_ = new();
    double prev_time_ = Clock.Real;

    public static QuorinMono instance
    {
        get
        {
            if (instance_ != null || is_expired_)
                return instance_;
            // A component that already exists in the scene is preferred, so that listeners aren't
            // spread over two of them.
            instance_ = SceneObject.FindAny<QuorinMono>();
            if (instance_ == null)
                instance_ = new SceneObject("QuorinMono").Add<QuorinMono>();
            return instance_;
        }
    }

    protected override void OnCreated() => Owner.Survive();

    protected override void OnUpdate()
    {
        var now = Clock.Real;
        var passed = (float)(now - prev_time_);
        prev_time_ = now;
        listener_.Update(passed);
    }

    protected override void OnLateUpdate() => listener_.ForEach(static listener => listener.OnFrameEnd());

    protected override void OnPause(bool paused) => listener_.ForEach(listener => listener.OnPause(paused));

    protected override void OnQuit()
    {
        // Listeners are told first, while instance still returns this component.
        listener_.ForEach(listener => listener.OnQuit());
        instance_ = null;
        is_expired_ = true;
    }

    public abstract class Listener : IConcurrentItem
    {
        bool is_active_;
        readonly ConcurrentList<Func> routines_ = new();

        public PostEventList event_ { get; } = new();
        public abstract string name { get; }
        public bool isDone { get; set; }

        protected void setMonoListener()
        {
            is_active_ = true;
            // After quit the listener is active but in no list, so it gets no updates.
            if (instance != null)
                instance.listener_.Add(this);
        }

        protected void releaseMonoListener()
        {
            is_active_ = false;
            routines_.Clear();
            isDone = true;
        }

        /// <summary>Starts a routine: its first step runs now, then one in each frame. The routine can yield a wait or another
        /// routine.</summary>
        public void StartRoutine(IEnumerator routine)
        {
            // Ignored unless the listener is active. The constructor already runs the first step,
            // so an exception there reaches the caller and the routine isn't added.
            if (is_active_)
                routines_.Add(new Func(routine));
        }

        public void Update(float deltaTime)
        {
            // The flag is checked before each of the three stages because a routine or an event
            // may release the listener; the later stages must then be skipped.
            if (is_active_)
                routines_.Update(deltaTime);
            if (is_active_)
                event_.Update(deltaTime);
            if (is_active_)
                OnUpdate(deltaTime);
        }

        public virtual void OnUpdate(float deltaTime) { }

        public virtual void OnFrameEnd() { }

        public virtual void OnPause(bool paused) { }

        public virtual void OnQuit() { }

        sealed class Func : IConcurrentItem
        {
            /// <summary>
            /// The routine at the top is the innermost one; those below wait until it has ended and
            /// been popped.
            /// </summary>
            readonly Stack<IEnumerator> list_ = new();

            public Func(IEnumerator routine)
            {
                list_.Push(routine);
                Advance();
            }

            public string name => "Routine";
            public bool isDone { get; set; }

            public void Update(float deltaTime)
            {
                if (isDone)
                    return;
                // The stack becomes empty in the step that ends the outermost routine, and the
                // item is marked done one update later.
                if (list_.Count > 0)
                    Advance();
                else
                    isDone = true;
            }

            void Advance()
            {
                var top = list_.Peek();
                try
                {
                    // Makes one move per call: a yielded routine takes its first step in the next
                    // update, and after it ends, the outer one resumes in the update after that. A
                    // yielded value of another kind just waits for the next update.
                    if (!top.MoveNext())
                        list_.Pop();
                    else if (top.Current is IEnumerator inner)
                        list_.Push(inner);
                }
                catch
                {
                    // A failed routine isn't resumed. The exception is passed on and logged by the
                    // list, or goes to the caller of StartRoutine if it came from the first step.
                    isDone = true;
                    throw;
                }
            }
        }
    }
}

/// <summary>Base of waits that a routine can yield; checked once per frame.</summary>
public abstract class YieldIndication : IEnumerator
{
    public abstract bool keepWaiting { get; }
    /// <summary>
    /// Null keeps a wait at the top of the stack: nothing is pushed, and MoveNext is asked again in
    /// the next update.
    /// </summary>
    public object Current => null;

    public bool MoveNext() => keepWaiting;

    public void Reset() { }
}

public sealed class SleepForSeconds(float delay) : YieldIndication
{
    /// <summary>
    /// The time runs from construction, not from the first check, so a wait should be created where
    /// it is yielded and can't be used twice. A delay of 0 ends at its first check.
    /// </summary>
    readonly double end_ = Clock.Real + delay;

    public override bool keepWaiting => Clock.Real < end_;
}
