/*
 * Drives the component hooks through creation, activation, frame updates and destruction. Activity
 * changes enter through Added, ParentChanged or Refresh, which settle an object's
 * ActiveInHierarchy flag and then walk its tree; the walks end in Awaken or Stop, which set a
 * component's own flags before they call its hook. A component that begins to run goes into
 * FrameLists and, if it overrides OnStarted, into a queue that RunStarts empties. Destruction
 * happens at once in DestroyNow, or is collected by Mark until DestroyMarked runs. Hooks may
 * change activity or parents in the middle of a walk, so the activation walks recheck the flag at
 * each step.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Lists which hooks a component type overrides; computed once for each type.</summary>
sealed class TypeInfo
{
    static readonly ConcurrentDictionary<Type, TypeInfo> Known = new();

    /// <summary>
    /// FrameLists and the start queue take a component only if its flag is true here, so a hook
    /// left as Component declares it costs nothing per frame.
    /// </summary>
    public readonly bool Updates,
        LateUpdates,
        Starts,
        Moves,
        Triggers;
    /// <summary>
    /// Lower values run first. A subclass without the attribute takes over the value of its base
    /// class; without any attribute it is 0.
    /// </summary>
    public readonly int Order;

    TypeInfo(Type type)
    {
        Updates = Overrides(type, nameof(Component.OnUpdate));
        LateUpdates = Overrides(type, nameof(Component.OnLateUpdate));
        Starts = Overrides(type, nameof(Component.OnStarted));
        Moves = Overrides(type, nameof(Component.OnMotion));
        Triggers =
            Overrides(type, nameof(Component.OnTriggerEnter))
            || Overrides(type, nameof(Component.OnTriggerStay))
            || Overrides(type, nameof(Component.OnTriggerExit));
        Order = type.GetCustomAttribute<UpdateOrderAttribute>(inherit: true)?.Order ?? 0;
    }

    /// <summary>
    /// GetMethod returns the most derived version, so an override in a class between Component and
    /// the type counts too. A hook name must stay free of overloads, because GetMethod throws when
    /// a name is ambiguous.
    /// </summary>
    static bool Overrides(Type type, string hook) =>
        type.GetMethod(hook, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!.DeclaringType != typeof(Component);

    public static TypeInfo Of(Type type) => Known.GetOrAdd(type, static type => new TypeInfo(type));
}

/// <summary>Runs the hooks for creation, activation, deactivation and destruction, always within the call that causes them.</summary>
static class Lifecycle
{
    /// <summary>
    /// Holds only the items passed to Mark; their children and components just get the Leaving
    /// flag.
    /// </summary>
    static readonly List<EngineObject> Marked = [];
    /// <summary>
    /// Two lists, because an OnStarted hook can enable further components: they join ToStart while
    /// Starting is being enumerated.
    /// </summary>
    static readonly List<Component> ToStart = [],
        Starting = [];

    internal static void Reset()
    {
        Marked.Clear();
        ToStart.Clear();
        Starting.Clear();
    }

    /// <summary>Calls a hook. An exception is logged with the object's path and not passed on.</summary>
    static void Guard(Component component, Action<Component> hook, string name)
    {
        try
        {
            hook(component);
        }
        catch (Exception error)
        {
            Report(component, name, error);
        }
    }

    static void Report(Component component, string name, Exception error) =>
        Log.Error($"{component.Owner.Path}: {component.GetType().Name}.{name}", error);

    /// <summary>
    /// Registers the component before any hook runs, so that lookups made in OnCreated already find
    /// it. On an inactive object the hooks wait until SwitchOnTree reaches the component.
    /// </summary>
    public static void Added(Component component)
    {
        var owner = component.Owner;
        if (owner.Scene is not null)
            Registry.Add(component);
        if (component is Transform)
            RefreshFlag(owner);
        if (owner.ActiveInHierarchy)
            Awaken(component);
    }

    /// <summary>
    /// Recomputes the flag for one object and returns whether it changed. It relies on the parent's
    /// stored flag, so parents must be refreshed before children: an object with Active set under
    /// an inactive parent gets false.
    /// </summary>
    static bool RefreshFlag(SceneObject item)
    {
        var parent = item.Transform.Parent;
        var active = item.Active && item.Scene is not null && (parent is null || parent.Owner.ActiveInHierarchy);
        if (item.ActiveInHierarchy == active)
            return false;
        item.ActiveInHierarchy = active;
        return true;
    }

    /// <summary>
    /// Compares the earlier activity with the one that the present parent allows. An active object
    /// moved below an inactive parent gives false against true and is switched off; if both agree,
    /// no hook runs.
    /// </summary>
    public static void ParentChanged(SceneObject item, bool wasActive)
    {
        if (
            (item.Scene is not null && item.Active && (item.Transform.Parent is null || item.Transform.Parent.Owner.ActiveInHierarchy))
            != wasActive
        )
            Refresh(item);
    }

    /// <summary>Applies a change of activity to the whole tree: parents before children, children and components in their order.</summary>
    public static void Refresh(SceneObject item)
    {
        // The children's flags depend on this one, so if it stays the same the whole tree can be
        // skipped.
        if (!RefreshFlag(item))
            return;
        var active = item.ActiveInHierarchy;
        if (!active)
            SwitchOffTree(item);
        else
            SwitchOnTree(item);
    }

    static void SwitchOnTree(SceneObject item)
    {
        var components = item.Parts;
        // A hook may deactivate the object; that nested call has then switched the tree off, and
        // going on would wake components of an inactive object.
        for (var i = 0; i < components.Count && item.ActiveInHierarchy; i++)
            Awaken(components[i]);
        var children = item.Transform.Children;
        for (var i = 0; i < children.Count && item.ActiveInHierarchy; i++)
            if (RefreshFlag(children[i].Owner))
                SwitchOnTree(children[i].Owner);
    }

    static void SwitchOffTree(SceneObject item)
    {
        var components = item.Parts;
        for (var i = 0; i < components.Count && !item.ActiveInHierarchy; i++)
            Stop(components[i]);
        var children = item.Transform.Children;
        for (var i = 0; i < children.Count && !item.ActiveInHierarchy; i++)
        {
            // Kept for the comparison below. With children A, B and C, if A leaves at i = 0, then
            // B is at index 0, i drops to -1 and the loop's increment brings it back to 0.
            var child = children[i];
            if (RefreshFlag(child.Owner))
                SwitchOffTree(child.Owner);
            // A hook may have moved the child elsewhere; then the next child is at its index now.
            if (i < children.Count && !ReferenceEquals(children[i], child))
                i--;
        }
    }

    static void Awaken(Component component)
    {
        if (component.Destroyed)
            return;
        if (!component.Created)
        {
            // Set before the hook, so that a change of activity inside OnCreated can't call
            // OnCreated again.
            component.Created = true;
            Guard(component, static c => c.OnCreated(), "OnCreated");
        }
        Refresh(component);
    }

    /// <summary>
    /// Brings Running into line with ActiveAndEnabled. Before OnCreated it does nothing, which
    /// keeps OnEnabled from coming first; Awaken calls it again afterwards.
    /// </summary>
    public static void Refresh(Component component)
    {
        if (component.ActiveAndEnabled)
        {
            if (component.Running || !component.Created)
                return;
            component.Running = true;
            // Also assigns the RunningIndex by which RunStarts sorts, so it is called even for
            // components without update hooks.
            FrameLists.Add(component);
            if (!component.Started)
            {
                // A component that is disabled and enabled again before RunStarts is queued twice;
                // the Started check there lets only one entry through.
                if (component.Hooks.Starts)
                    ToStart.Add(component);
                else
                    component.Started = true;
            }
            Guard(component, static c => c.OnEnabled(), "OnEnabled");
        }
        else if (component.Running)
            Stop(component, routinesToo: false);
    }

    static void Stop(Component component) => Stop(component, routinesToo: true);

    static void Stop(Component component, bool routinesToo)
    {
        // Deactivating the object stops its routines for good; disabling only the component lets them go on.
        if (routinesToo)
            Routines.Stop(component, null);
        // Checked after the routines, because a component that is disabled on an active object can
        // still own some.
        if (!component.Running)
            return;
        component.Running = false;
        FrameLists.Remove(component);
        Guard(component, static c => c.OnDisabled(), "OnDisabled");
    }

    public static void RunStarts()
    {
        // Repeats until nothing is queued, so a component enabled by an OnStarted hook gets its
        // own start within the same call.
        while (ToStart.Count > 0)
        {
            Starting.AddRange(ToStart);
            ToStart.Clear();
            Starting.Sort(
                static (a, b) =>
                {
                    var order = a.Hooks.Order.CompareTo(b.Hooks.Order);
                    return order != 0 ? order : a.RunningIndex.CompareTo(b.RunningIndex);
                }
            );
            foreach (var component in Starting)
            {
                // An earlier hook of this batch may have stopped the component. It then stays
                // unstarted, and Refresh queues it again when it is next enabled.
                if (component.Started || !component.Running)
                    continue;
                component.Started = true;
                Guard(component, static c => c.OnStarted(), "OnStarted");
            }
            Starting.Clear();
        }
    }

    /// <summary>
    /// Flags the whole tree at once but leaves the hooks to DestroyMarked. A child of a marked
    /// object is already Leaving and so isn't listed a second time.
    /// </summary>
    public static void Mark(EngineObject item)
    {
        if (item.Destroyed || item.Leaving)
            return;
        Marked.Add(item);
        SetLeaving(item);
    }

    static void SetLeaving(EngineObject item)
    {
        item.Leaving = true;
        if (item is not SceneObject owner)
            return;
        foreach (var component in owner.Parts)
            component.Leaving = true;
        foreach (var child in owner.Transform.Children)
            SetLeaving(child.Owner);
    }

    public static void DestroyMarked()
    {
        // Count is read anew each time, so objects that hooks mark during the loop are destroyed
        // in this call too.
        for (var i = 0; i < Marked.Count; i++)
            DestroyNow(Marked[i]);
        Marked.Clear();
    }

    public static void DestroyNow(EngineObject item)
    {
        if (item.Destroyed)
            return;
        SetLeaving(item);
        if (item is Component component)
        {
            if (component is Transform)
            {
                Log.Error($"{component.Owner.Path}: a Transform can't be destroyed without its object");
                return;
            }
            Stop(component);
            End(component);
            component.Owner.Remove(component);
            // Set last, so that the component doesn't equal null while its own hooks run.
            component.Destroyed = true;
        }
        else if (item is SceneObject owner)
        {
            if (owner.ActiveInHierarchy)
            {
                // Set by hand, since RefreshFlag would still compute true from the unchanged
                // Active and parent. Switching off the whole tree here makes the OnDisabled hooks
                // run before the first OnDestroyed.
                owner.ActiveInHierarchy = false;
                SwitchOffTree(owner);
            }
            EndTree(owner);
            owner.Transform.Detach();
            owner.Transform.Scatter();
        }
        else
            item.Destroyed = true;
    }

    /// <summary>
    /// Runs the hooks of the parent before those of the children, but sets Destroyed in the reverse
    /// order. For P with child C: hooks of P, hooks of C, C destroyed, P destroyed.
    /// </summary>
    static void EndTree(SceneObject owner)
    {
        for (var i = 0; i < owner.Parts.Count; i++)
        {
            Stop(owner.Parts[i]);
            End(owner.Parts[i]);
        }
        var children = owner.Transform.Children;
        for (var i = 0; i < children.Count; i++)
            EndTree(children[i].Owner);
        foreach (var component in owner.Parts)
            component.Destroyed = true;
        owner.Destroyed = true;
        Registry.Remove(owner);
    }

    /// <summary>
    /// OnDestroyed is the counterpart of OnCreated, so a component that was never awakened gets
    /// neither. Timed calls are cancelled after the hook, which also catches those that the hook
    /// adds.
    /// </summary>
    static void End(Component component)
    {
        if (component.Created)
            Guard(component, static c => c.OnDestroyed(), "OnDestroyed");
        TimedCalls.CancelAll(component);
        Registry.Remove(component);
    }

    public static void Broadcast(Action<Component> hook, string name)
    {
        // All returns an array of its own, so hooks may add or destroy components; Destroyed is
        // checked again for those that an earlier hook destroyed.
        foreach (var component in Registry.All<Component>(inactive: true, templates: false))
            if (component.Created && !component.Destroyed)
                Guard(component, hook, name);
    }

    internal static void Call(Component component, Action<Component> hook, string name) => Guard(component, hook, name);

    internal static void Call<T>(Component component, T with, Action<Component, T> hook, string name)
    {
        try
        {
            hook(component, with);
        }
        catch (Exception error)
        {
            Report(component, name, error);
        }
    }
}

/// <summary>Lists of the components to update in each frame, sorted by update order and then by when they were enabled. Running them
/// allocates nothing.</summary>
static class FrameLists
{
    sealed class List(Action<Component> hook, string name)
    {
        // An entry is valid while its component still has the sequence number that it got when it was enabled. Stale entries are removed
        // before the next run.
        readonly List<(Component Component, int Order, int Sequence)> _items = [];
        bool _sorted = true,
            _stale;
        /// <summary>
        /// Above 0 while Run is looping. A nested Run then leaves cleaning and sorting alone, which
        /// would shift entries under the outer loop's index.
        /// </summary>
        int _depth;

        public void Add(Component component, int order)
        {
            var entry = (component, order, component.RunningIndex);
            // Comparing with the last entry is enough to know whether the list is still sorted.
            // After orders 0 and 0, an entry with -1 clears the flag; equal orders stay sorted
            // because sequence numbers grow.
            if (_items.Count > 0 && Compare(_items[^1], entry) > 0)
                _sorted = false;
            _items.Add(entry);
        }

        public void Remove() => _stale = true;

        static int Compare((Component, int Order, int Sequence) a, (Component, int Order, int Sequence) b) =>
            a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Sequence.CompareTo(b.Sequence);

        /// <summary>
        /// Running alone isn't enough: a component enabled as number 4, disabled and enabled again
        /// as number 9 has two entries, and only the one with 9 may call the hook.
        /// </summary>
        static bool Good((Component Component, int Order, int Sequence) entry) =>
            entry.Component.Running && entry.Component.RunningIndex == entry.Sequence;

        public void Run()
        {
            if (_depth == 0)
            {
                if (_stale)
                {
                    _items.RemoveAll(static entry => !Good(entry));
                    _stale = false;
                }
                if (!_sorted)
                {
                    _items.Sort(Compare);
                    _sorted = true;
                }
            }
            _depth++;
            // Fixed before the loop, so components enabled during the run wait for the next one.
            var count = _items.Count;
            for (var i = 0; i < count; i++)
                if (Good(_items[i]))
                    Lifecycle.Call(_items[i].Component, hook, name);
            _depth--;
        }

        public void Clear()
        {
            _items.Clear();
            _sorted = true;
            _stale = false;
        }
    }

    static readonly List Updates = new(static c => c.OnUpdate(), "OnUpdate");
    static readonly List LateUpdates = new(static c => c.OnLateUpdate(), "OnLateUpdate");
    static int _sequence;

    public static void Add(Component component)
    {
        component.RunningIndex = ++_sequence;
        var info = component.Hooks;
        if (info.Updates)
            Updates.Add(component, info.Order);
        if (info.LateUpdates)
            LateUpdates.Add(component, info.Order);
    }

    /// <summary>
    /// Only notes that stale entries exist. The caller must clear Running first, as Stop does,
    /// because that is what makes the entries invalid.
    /// </summary>
    public static void Remove(Component component)
    {
        var info = component.Hooks;
        if (info.Updates)
            Updates.Remove();
        if (info.LateUpdates)
            LateUpdates.Remove();
    }

    public static void Update() => Updates.Run();

    public static void LateUpdate() => LateUpdates.Run();

    internal static void Reset()
    {
        Updates.Clear();
        LateUpdates.Clear();
        _sequence = 0;
    }
}
