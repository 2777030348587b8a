/*
 * Runs enumerator routines and delayed calls on game time, both tied to a component.
 * Routines.Start runs a body up to its first wait within the call; Routines.Run later resumes
 * those whose wait is over, and Move does the stepping in both cases. TimedCalls keeps its calls
 * with a due time and runs the due ones in order. Stopping or cancelling only sets Ended, and the
 * entries are removed at the end of Run, so user code can do it while a loop is in progress. An
 * exception is logged; it ends a routine, but a repeating call goes on.
 */
using System.Collections;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Base class of what a routine can wait for with yield. Yielding null waits for the next frame.</summary>
public abstract class Wait
{
    /// <summary>Whether the wait is over. Read once a frame, first in the frame after the wait began.</summary>
    protected internal abstract bool Done { get; }

    /// <summary>Waits for a number of game seconds.</summary>
    public static Wait Seconds(float seconds) => new SecondsWait(seconds);

    /// <summary>
    /// The condition is evaluated at each check until it returns true. If it throws, the waiting
    /// routine ends.
    /// </summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);

    sealed class SecondsWait(float seconds) : Wait
    {
        /// <summary>
        /// Counted from the creation of the object, not from the yield: with Clock.Time at 10,
        /// Seconds(2) ends at 12 even if it is yielded later.
        /// </summary>
        readonly double _end = Clock.Time + seconds;
        protected internal override bool Done => Clock.Time >= _end;
    }

    sealed class ConditionWait(Func<bool> condition) : Wait
    {
        protected internal override bool Done => condition();
    }
}

/// <summary>A running routine. Other routines can wait for it, and code can stop it.</summary>
public sealed class Routine : Wait
{
    internal readonly Component Component;
    internal readonly string Expression;
    /// <summary>
    /// The innermost enumerator is on top. When it finishes, it is popped and the one below goes
    /// on.
    /// </summary>
    internal readonly Stack<IEnumerator> Steps = new();
    internal Wait? Waiting;
    /// <summary>
    /// The frame in which the latest wait began. Run skips the routine in that frame, so even a
    /// wait that is already over lasts until the next one.
    /// </summary>
    internal int Began;
    /// <summary>
    /// True while the body is executing; an enumerator must not be advanced from within itself.
    /// </summary>
    internal bool Inside;

    internal Routine(Component component, IEnumerator body, string expression)
    {
        Component = component;
        Expression = expression;
        Steps.Push(body);
    }

    public bool Ended { get; internal set; }
    /// <summary>
    /// Also true after a stop or a failure, so a routine that waits for this one isn't left
    /// hanging.
    /// </summary>
    protected internal override bool Done => Ended;

    /// <summary>
    /// The name must match in full: "Blink" fits "Blink" and "Blink(3)", but not "BlinkFast()".
    /// </summary>
    internal bool IsCalled(string method) =>
        Expression.StartsWith(method, StringComparison.Ordinal) && (Expression.Length == method.Length || Expression[method.Length] == '(');
}

static class Routines
{
    static readonly List<Routine> Running = [];

    internal static void Reset() => Running.Clear();

    /// <summary>
    /// Returns null if the component is destroyed or leaving or its object is inactive. The
    /// returned routine may already have ended, if its body never had to wait.
    /// </summary>
    public static Routine? Start(Component component, IEnumerator body, string expression)
    {
        if (component.Destroyed || component.Leaving || !component.Owner.ActiveInHierarchy)
            return null;
        var routine = new Routine(component, body, expression);
        // Listed before the first step, so that a Stop called from within the body finds it.
        Running.Add(routine);
        Move(routine);
        return routine;
    }

    public static void Stop(Routine? routine)
    {
        if (routine is not null)
            routine.Ended = true;
    }

    /// <summary>
    /// Without a method name it ends all routines of the component.
    /// </summary>
    public static void Stop(Component component, string? method)
    {
        foreach (var routine in Running)
            if (ReferenceEquals(routine.Component, component) && (method is null || routine.IsCalled(method)))
                routine.Ended = true;
    }

    public static void Run()
    {
        var count = Running.Count;
        // Routines started during the loop aren't visited, since count is fixed. The second
        // condition ends the loop if Reset empties the list meanwhile.
        for (var i = 0; i < count && i < Running.Count; i++)
        {
            var routine = Running[i];
            if (routine.Ended || routine.Inside || routine.Began == Clock.Frame)
                continue;
            if (IsDone(routine))
                Move(routine);
        }
        Running.RemoveAll(static routine => routine.Ended);
    }

    static bool IsDone(Routine routine)
    {
        try
        {
            return routine.Waiting is null || routine.Waiting.Done;
        }
        catch (Exception error)
        {
            Fail(routine, error);
            return false;
        }
    }

    /// <summary>
    /// Steps the routine until it has to wait or ends. Entering and leaving nested enumerators
    /// costs no frame, because the loop simply goes on.
    /// </summary>
    static void Move(Routine routine)
    {
        routine.Waiting = null;
        routine.Inside = true;
        try
        {
            while (!routine.Ended)
            {
                if (!routine.Steps.Peek().MoveNext())
                {
                    routine.Steps.Pop();
                    if (routine.Steps.Count == 0)
                        routine.Ended = true;
                    continue;
                }
                var current = routine.Steps.Peek().Current;
                if (current is IEnumerator inner)
                {
                    routine.Steps.Push(inner);
                    continue;
                }
                // Waiting for a routine that has already ended would cost a frame for nothing.
                if (current is Routine { Ended: true })
                    continue;
                // Null and values that aren't a Wait both give null here, which IsDone treats as a
                // wait for the next frame.
                routine.Waiting = current as Wait;
                routine.Began = Clock.Frame;
                break;
            }
        }
        catch (Exception error)
        {
            Fail(routine, error);
        }
        routine.Inside = false;
    }

    static void Fail(Routine routine, Exception error)
    {
        routine.Ended = true;
        Log.Error($"{routine.Component.Owner.Path}: routine {routine.Expression}", error);
    }
}

static class TimedCalls
{
    sealed class Call
    {
        public Component Component = null!;
        /// <summary>
        /// Each call has either an Action or an Operation, the name of a method that Calling.Call
        /// runs on the component.
        /// </summary>
        public Action? Action;
        public string? Operation;
        public double Due;
        /// <summary>
        /// Zero or less means that the call runs once.
        /// </summary>
        public float Period;
        public int Sequence;
        public bool Ended;
    }

    static readonly List<Call> Calls = [];
    /// <summary>
    /// The calls to run are copied here first, because their actions may add to Calls.
    /// </summary>
    static readonly List<Call> DueNow = [];

    // Pool of finished calls: effects create timed calls all the time.
    static readonly Stack<Call> Spare = [];
    static int _sequence;

    internal static void Reset()
    {
        Calls.Clear();
        DueNow.Clear();
    }

    public static void Add(Component component, Action action, float first, float period) => Add(component, action, null, first, period);

    public static void Add(Component component, string operation, float first, float period) =>
        Add(component, null, operation, first, period);

    static void Add(Component component, Action? action, string? operation, float first, float period)
    {
        if (!Spare.TryPop(out var call))
            call = new Call();
        (call.Component, call.Action, call.Operation, call.Due, call.Period, call.Sequence, call.Ended) = (
            component,
            action,
            operation,
            Clock.Time + first,
            period,
            ++_sequence,
            false
        );
        Calls.Add(call);
    }

    /// <summary>
    /// Compares the delegate or its method's name, so a call that was added by name can also be
    /// found by its delegate.
    /// </summary>
    static bool Matches(Call call, Component component, Action action) =>
        !call.Ended && ReferenceEquals(call.Component, component) && (call.Action == action || call.Operation == action.Method.Name);

    static bool Matches(Call call, Component component, string operation) =>
        !call.Ended && ReferenceEquals(call.Component, component) && (call.Operation == operation || call.Action?.Method.Name == operation);

    public static bool IsPending(Component component, Action action)
    {
        foreach (var call in Calls)
            if (Matches(call, component, action))
                return true;
        return false;
    }

    public static bool IsPending(Component component, string operation)
    {
        foreach (var call in Calls)
            if (Matches(call, component, operation))
                return true;
        return false;
    }

    public static void Cancel(Component component, Action action)
    {
        foreach (var call in Calls)
            if (Matches(call, component, action))
                call.Ended = true;
    }

    public static void CancelAll(Component component)
    {
        foreach (var call in Calls)
            if (ReferenceEquals(call.Component, component))
                call.Ended = true;
    }

    public static void Cancel(Component component, string operation)
    {
        foreach (var call in Calls)
            if (Matches(call, component, operation))
                call.Ended = true;
    }

    public static void Run()
    {
        foreach (var call in Calls)
            if (!call.Ended && call.Due <= Clock.Time)
                DueNow.Add(call);
        if (DueNow.Count > 1)
            DueNow.Sort(static (a, b) => a.Due != b.Due ? a.Due.CompareTo(b.Due) : a.Sequence.CompareTo(b.Sequence));
        for (var i = 0; i < DueNow.Count; i++)
        {
            var call = DueNow[i];
            // An earlier action in this pass may have cancelled it.
            if (call.Ended)
                continue;
            // Rescheduled before the action, so that a cancel inside it takes effect. Adding to
            // Due keeps the rhythm, and the lower bound limits catching up after a stall: with
            // period 1 and due 10, time 10.2 gives 11, but time 20 gives 19 instead of 11.
            if (call.Period > 0)
                call.Due = Math.Max(call.Due + call.Period, Clock.Time - call.Period);
            else
                call.Ended = true;
            try
            {
                if (call.Action is not null)
                    call.Action();
                else
                    Calling.Call(call.Component, call.Operation!);
            }
            catch (Exception error)
            {
                Log.Error(
                    $"{call.Component.Owner.Path}: {call.Component.GetType().Name}.{call.Operation ?? call.Action!.Method.Name}",
                    error
                );
            }
        }
        // Emptied before the ended calls go into Spare, from where Add hands them out again with
        // new contents.
        DueNow.Clear();
        Calls.RemoveAll(static call =>
        {
            if (!call.Ended)
                return false;
            (call.Component, call.Action) = (null!, null);
            Spare.Push(call);
            return true;
        });
    }
}
