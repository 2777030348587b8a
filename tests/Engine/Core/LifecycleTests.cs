/*
 * Checks the order of component events, the life of objects and references, routines, transforms,
 * scene changes and the cost of a frame. Most tests attach Probe components, advance frames with
 * Steps and compare the text that the probes have written to the shared list Calls. Taken returns
 * that list and empties it, so each comparison covers just what happened since the one before. The
 * constructor clears the list, because it is static and would otherwise carry entries from one
 * test to the next.
 */
using System.Collections;
using System.Numerics;

namespace Vandor.Engine.Tests;

public class LifecycleTests : EngineTest
{
    static readonly List<string> Calls = [];

    class Probe : Component
    {
        /// <summary>
        /// Friend, Friends and Number are public and are carried over to copies; references in them
        /// are redirected to the copied objects.
        /// </summary>
        public Probe? Friend;
        public List<Probe> Friends = [];
        public int Number;
        /// <summary>
        /// Set in OnCreated from Number, so it tells whether and with which value that event ran on
        /// this instance.
        /// </summary>
        int _secret;

        protected override void OnCreated()
        {
            _secret = Number;
            Calls.Add($"{Name} created");
        }

        protected override void OnEnabled() => Calls.Add($"{Name} enabled");

        protected override void OnStarted() => Calls.Add($"{Name} started");

        protected override void OnUpdate() => Calls.Add($"{Name} update");

        protected override void OnDisabled() => Calls.Add($"{Name} disabled");

        protected override void OnDestroyed() => Calls.Add($"{Name} destroyed");

        public int Secret => _secret;

        [Callable]
        public void Count(int by) => Number += by;

        [Callable]
        public void Count() => Number++;
    }

    sealed class Faulty : Component
    {
        /// <summary>
        /// Throws in each frame; the engine must log the error and go on with the other components.
        /// </summary>
        protected override void OnUpdate() => throw new InvalidOperationException("oops");
    }

    sealed class SwitchesOff : Component
    {
        /// <summary>
        /// Runs while the parent is being activated, before the child has had its turn.
        /// </summary>
        protected override void OnCreated() => Transform.GetChild(0).Owner.SetActive(false);
    }

    /// <summary>
    /// A negative order puts its update before those of components without the attribute, even if
    /// they were added earlier.
    /// </summary>
    [UpdateOrder(-5)]
    sealed class Early : Component
    {
        protected override void OnUpdate() => Calls.Add("early");
    }

    public LifecycleTests() => Calls.Clear();

    static string Taken()
    {
        var all = string.Join(", ", Calls);
        Calls.Clear();
        return all;
    }

    [Fact]
    public void Lifecycle_methods_run_at_once_and_parent_first()
    {
        // Switched off first, so that adding components raises no events until the whole tree is
        // in place.
        var parent = new SceneObject("a");
        parent.SetActive(false);
        parent.Add<Probe>();
        new SceneObject("b", parent.Transform).Add<Probe>();
        Assert.Equal("", Taken());
        parent.SetActive(true);
        Assert.Equal("a created, a enabled, b created, b enabled", Taken());
        parent.Add<Early>();
        Steps();
        // Both probes start before any update runs, including that of Early with its lower order.
        Assert.Equal("a started, b started, early, a update, b update", Taken());
        parent.SetActive(false);
        Assert.Equal("a disabled, b disabled", Taken());
        parent.SetActive(true);
        Steps();
        Assert.Equal("a enabled, b enabled, early, a update, b update", Taken());
        Objects.Destroy(parent);
        // Destroy takes effect at the end of the next step, so the object still counts as alive
        // here and gets one more update.
        Assert.True(parent != null);
        Steps();
        // The whole tree is disabled first and then destroyed, parent before child in both passes.
        Assert.Equal("early, a update, b update, a disabled, b disabled, a destroyed, b destroyed", Taken());
        Assert.True(parent == null);
    }

    [Fact]
    public void A_child_switched_off_before_its_turn_gets_no_event()
    {
        var parent = new SceneObject("a");
        parent.SetActive(false);
        var child = new SceneObject("b", parent.Transform);
        child.Add<Probe>();
        parent.Add<SwitchesOff>();
        parent.SetActive(true);
        Assert.Equal("", Taken());
        child.SetActive(true);
        Assert.Equal("b created, b enabled", Taken());
    }

    [Fact]
    public void Destroyed_objects_equal_null_and_are_not_found()
    {
        var first = new SceneObject("x").Add<Probe>();
        var second = new SceneObject("x").Add<Probe>();
        Assert.Same(first, SceneObject.FindAny<Probe>());
        // The searches below skip the object at once, although it is destroyed only in the next
        // step.
        Objects.Destroy(first.Owner);
        Assert.Same(second, SceneObject.FindAny<Probe>());
        Assert.Same(second.Owner, SceneObject.FindActive("x"));
        Steps();
        // The comparison with == is overloaded and treats a destroyed object as null, while "is
        // not null" looks at the reference itself.
        Assert.True(first == null && first is not null);
        // Hash code and equality still work after destruction, so such an object can be found
        // again as a key.
        var keys = new Dictionary<Component, int> { [first!] = 1 };
        Assert.Equal(1, keys[first!]);
        Assert.False(EngineObject.Alive(first));
    }

    /// <summary>Otherwise a component that still refers to one destroyed object would keep its whole level in memory.</summary>
    [Fact]
    public void A_reference_to_a_destroyed_object_keeps_nothing_else_alive()
    {
        var (place, others) = Fall();
        GC.Collect();
        Assert.DoesNotContain(others, other => other.IsAlive);
        // The position is still the world position from before the destruction: 1 of the level
        // plus 2 of its own.
        Assert.Equal(new Vector3(3, 0, 0), place.Position);

        // Kept out of line so that no local variable or temporary of the caller holds the level
        // during the collection.
        [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
        static (Transform, WeakReference[]) Fall()
        {
            var level = new SceneObject("level");
            level.Transform.Position = new Vector3(1, 0, 0);
            var (held, other) = (new SceneObject("held", level.Transform), new SceneObject("other", level.Transform));
            held.Transform.LocalPosition = new Vector3(2, 0, 0);
            Objects.DestroyNow(level);
            return (held.Transform, [new(level), new(other)]);
        }
    }

    [Fact]
    public void Copies_have_their_own_references_and_start_again()
    {
        var template = SceneObject.NewTemplate("t");
        var (a, b) = (template.Add<Probe>(), SceneObject.NewTemplate("child").Add<Probe>());
        b.Transform.SetParent(template.Transform, false);
        (a.Friend, a.Number) = (b, 7);
        a.Friends.Add(b);
        template.SetActive(false);
        // The copy takes over the inactive state, so no event runs until it is switched on below.
        var copy = Objects.Copy(template);
        Assert.Equal("t(Clone)", copy.Name);
        Assert.False(copy.Active);
        Assert.Equal("", Taken());
        copy.SetActive(true);
        var probe = copy.Get<Probe>()!;
        Assert.Same(copy.Find("child")!.Get<Probe>(), probe.Friend);
        Assert.Same(probe.Friend, probe.Friends[0]);
        // Number is copied before OnCreated runs, so the copy's secret is 7. The template's own
        // OnCreated has not run, and its secret stays 0.
        Assert.Equal((7, 7), (probe.Number, probe.Secret));
        Assert.Equal(0, a.Secret);
    }

    [Fact]
    public void An_exception_affects_only_its_own_method()
    {
        new SceneObject("bad").Add<Faulty>();
        new SceneObject("good").Add<Probe>();
        Steps(2);
        Assert.Contains("good update", Calls);
        // One error for each of the two steps: a component that has thrown is called again in the
        // next frame.
        Assert.Equal(2, Lines.Errors.Count(line => line.StartsWith("bad: Faulty.OnUpdate")));
    }

    [Fact]
    public void Calls_by_name_reach_only_callable_methods()
    {
        var item = new SceneObject("x");
        var probe = item.Add<Probe>();
        // Calls by name also reach a component on an inactive object. Number goes from 0 to 5 and
        // then to 6.
        item.SetActive(false);
        Assert.True(Calling.Call(item, "Count", 5));
        Assert.True(Calling.Call(item, "Count"));
        Assert.False(Calling.Call(item, "OnUpdate"));
        Assert.Equal(6, probe.Number);
    }

    [Fact]
    public void Routines_end_with_their_object_and_timed_calls_go_on()
    {
        var probe = new SceneObject("x").Add<Probe>();
        var (steps, fired) = (0, 0);
        IEnumerator Co_Count()
        {
            while (true)
            {
                steps++;
                yield return null;
            }
        }
        void Fire() => fired++;
        probe.StartRoutine(Co_Count());
        // A routine runs up to its first yield as soon as it is started, hence 1 before any step
        // and 4 after three of them.
        Assert.Equal(1, steps);
        probe.Repeat(Fire, 0.1f, 0.1f);
        Steps(3);
        Assert.Equal(4, steps);
        // Switching off ends the routine for good, but the repeated call keeps its schedule.
        probe.Owner.SetActive(false);
        probe.Owner.SetActive(true);
        Steps(9);
        // Twelve steps of 1/60 second make 0.2 seconds, so the call has fired at 0.1 and 0.2. The
        // routine's count has stayed at 4.
        Assert.Equal((4, 2), (steps, fired));
        Assert.Null(StartOnInactive(probe));
        probe.Cancel(Fire);
        Assert.False(probe.IsPending(Fire));
        // Starting raises the count to 5 at once; stopped by the name of its method, the routine
        // gets no further in the next step.
        probe.StartRoutine(Co_Count());
        probe.StopRoutine("Co_Count");
        Steps();
        Assert.Equal((5, 2), (steps, fired));
    }

    /// <summary>
    /// A routine can't be started on an inactive object: the result is null, and the object is
    /// switched on again for the rest of the test.
    /// </summary>
    static Routine? StartOnInactive(Probe probe)
    {
        probe.Owner.SetActive(false);
        var routine = probe.StartRoutine(Empty());
        probe.Owner.SetActive(true);
        return routine;
        static IEnumerator Empty()
        {
            yield break;
        }
    }

    [Fact]
    public void Routines_wait_for_seconds_and_for_each_other()
    {
        var probe = new SceneObject("x").Add<Probe>();
        var log = new List<string>();
        IEnumerator Inner()
        {
            yield return Wait.Seconds(0.5f);
            log.Add("inner");
        }
        IEnumerator Outer()
        {
            yield return probe.StartRoutine(Inner());
            log.Add("outer");
            // An enumerator can be yielded directly and is waited for like a started routine.
            yield return Inner();
            log.Add("end");
        }
        probe.StartRoutine(Outer());
        Steps(4, 0.1f);
        // After 0.4 seconds the wait of 0.5 is still running. After 0.7 both routines have gone
        // on, and a second wait has begun, which is over well before 1.3.
        Assert.Empty(log);
        Steps(3, 0.1f);
        Assert.Equal(["inner", "outer"], log);
        Steps(6, 0.1f);
        Assert.Equal(["inner", "outer", "inner", "end"], log);
    }

    [Fact]
    public void Positions_follow_their_parents()
    {
        var (parent, child) = (new SceneObject("p").Transform, new SceneObject("c").Transform);
        parent.Position = new Vector3(10, 0, 0);
        parent.LocalEuler = new Vector3(0, 90, 0);
        parent.LocalScale = new Vector3(2);
        child.Position = new Vector3(10, 0, -4);
        child.SetParent(parent, keepWorld: true);
        // The child is 4 units along -Z from the parent. The turn by 90 degrees maps the parent's
        // X axis to -Z, and the scale of 2 halves the distance, which gives 2 along X.
        Near(new Vector3(2, 0, 0), child.LocalPosition);
        parent.LocalEuler = default;
        // Without the turn, the local 2 is scaled to 4 and added to the parent's 10.
        Near(new Vector3(14, 0, 0), child.Position);
        Near(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, Maths.Euler(0, 90, 0)));
        Near(-Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Maths.Euler(90, 0, 0)));
        // Angles must survive the way to a quaternion and back. The last one looks straight down,
        // where turns about Y and Z can't be told apart, so its Z is 0.
        foreach (var euler in new[] { new Vector3(10, 20, 30), new(350, 200, 5), new(90, 40, 0) })
            Near(euler, Maths.ToEuler(Maths.Euler(euler)), 0.1f);
        // The square root of 14 is the length of (1, 2, 3), so the expected vector has length 1.
        Near(new Vector3(1, 2, 3) / MathF.Sqrt(14), Vector3.Transform(Vector3.UnitZ, Maths.LookRotation(new Vector3(1, 2, 3))));

        static void Near(Vector3 expected, Vector3 actual, float by = 1e-3f) =>
            Assert.True(Vector3.Distance(expected, actual) < by, $"{expected} is not {actual}");
    }

    [Fact]
    public void Objects_can_survive_a_scene_change()
    {
        Resources.Provide("level_a", "level_a", Layouts.Parse("Node a scene\n  +Probe\nNode b", "Scenes/level_a"));
        new SceneObject("old").Add<Probe>();
        new SceneObject("kept").Add<Probe>().Owner.Survive();
        Taken();
        var load = Scenes.Load("level_a");
        // Loading takes some frames; nothing has changed yet when Load returns.
        Assert.False(load.Ended);
        Steps(3);
        Assert.True(load.Succeeded, string.Join("\n", Lines.All));
        var calls = Taken();
        // The old scene's objects must be gone before those of the new scene are created.
        Assert.True(calls.IndexOf("old destroyed", StringComparison.Ordinal) < calls.IndexOf("a created", StringComparison.Ordinal));
        Assert.Equal("level_a", Scenes.Active.Name);
        Assert.NotNull(SceneObject.FindActive("kept"));
        Assert.Same(Scenes.Active, new SceneObject("new").Scene);
    }

    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        for (var i = 0; i < 2000; i++)
            new SceneObject("o").Add<Quiet>();
        // The first frames may still allocate while objects are started and buffers grow, so they
        // run before the measurement.
        Steps(10);
        Assert.Equal(0, AllocatedInSteps(20));
    }

    sealed class Quiet : Component
    {
        /// <summary>
        /// Moves in each frame, so the measurement includes the cost of changed transforms.
        /// </summary>
        protected override void OnUpdate() => Transform.LocalPosition += Vector3.UnitX;
    }
}
