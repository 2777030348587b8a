using System.Collections;
using System.Runtime.CompilerServices;

namespace Vandor.Engine;

/// <summary>The order in which components of a type are updated within a frame; lower comes first, 0 where nothing is said.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>A private field that layouts may set and copies take over. Public fields always are such fields.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FieldAttribute : Attribute;

/// <summary>An operation that layouts, timers and calls by name may reach. Nothing else can be called by name.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CallableAttribute : Attribute;

/// <summary>A piece of behaviour on a scene object. Override the hooks that you need; only overridden ones are called.</summary>
public abstract partial class Component : EngineObject
{
    bool _enabled = true;
    TypeInfo? _hooks;

    /// <summary>Asked for in every frame, so it is looked up once.</summary>
    internal TypeInfo Hooks => _hooks ??= TypeInfo.Of(GetType());

    /// <summary>The object that carries this component.</summary>
    public SceneObject Owner { get; internal set; } = null!;
    public Transform Transform => Owner.Transform;

    public override string Name
    {
        get => Owner is { } owner ? owner.Name : "";
        set => Owner.Name = value;
    }

    /// <summary>This component's own switch.</summary>
    [Field]
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled == value)
                return;
            _enabled = value;
            if (Owner is not null)
                Lifecycle.Refresh(this);
        }
    }

    /// <summary>Switched on, on an object that is active with all its ancestors.</summary>
    public bool ActiveAndEnabled => !Destroyed && _enabled && Owner.ActiveInHierarchy;

    internal bool Created,
        Running,
        Started;
    internal int RunningIndex = -1;

    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    protected internal virtual void OnStarted() { }

    protected internal virtual void OnUpdate() { }

    protected internal virtual void OnLateUpdate() { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    /// <summary>Marks for an author's picture, by <see cref="Gizmos"/>. The game never calls it.</summary>
    protected internal virtual void OnDrawGizmos() { }

    protected internal virtual void OnQuit() { }

    protected internal virtual void OnFocus(bool focused) { }

    protected internal virtual void OnPause(bool paused) { }

    /// <summary>Called once a frame by an animator on the same object, after it has posed.</summary>
    protected internal virtual void OnMotion() { }

    /// <summary>The other side may have vanished: then an exit comes with null.</summary>
    protected internal virtual void OnTriggerEnter(Collider other) { }

    protected internal virtual void OnTriggerStay(Collider other) { }

    protected internal virtual void OnTriggerExit(Collider? other) { }

    // Touches of the touch area on the same object, in this order: press, select, drags, release, tap.
    protected internal virtual void OnPress(bool down) { }

    protected internal virtual void OnSelect(bool selected) { }

    protected internal virtual void OnDragStart() { }

    /// <summary>The movement in root units.</summary>
    protected internal virtual void OnDrag(System.Numerics.Vector2 delta) { }

    protected internal virtual void OnDragEnd() { }

    protected internal virtual void OnTap() { }

    protected internal virtual void OnHover(bool over) { }

    protected internal virtual void OnWheel(float turn) { }

    public T? Get<T>()
        where T : Component => Owner.Get<T>();

    public T Add<T>()
        where T : Component, new() => Owner.Add<T>();

    public T? GetInChildren<T>(bool inactive = false)
        where T : Component => Owner.GetInChildren<T>(inactive);

    public T? GetInParents<T>(bool inactive = false)
        where T : Component => Owner.GetInParents<T>(inactive);

    public T[] GetAllInChildren<T>(bool inactive = false)
        where T : Component => Owner.GetAllInChildren<T>(inactive);

    /// <summary>Runs a routine up to its first wait at once. Its name, for stopping by name, is that of the called method.</summary>
    public Routine? StartRoutine(IEnumerator routine, [CallerArgumentExpression(nameof(routine))] string name = "") =>
        Routines.Start(this, routine, name);

    public void StopRoutine(Routine? routine) => Routines.Stop(routine);

    /// <summary>Stops all routines of this component that were started by calling the named method.</summary>
    public void StopRoutine(string method) => Routines.Stop(this, method);

    public void StopAllRoutines() => Routines.Stop(this, null);

    /// <summary>Calls the action once after some game seconds, never inside this call. It outlives deactivation.</summary>
    public void Delay(Action action, float seconds) => TimedCalls.Add(this, action, seconds, 0);

    /// <summary>Calls the action after the first delay and then once every period, at most once a frame.</summary>
    public void Repeat(Action action, float first, float period) => TimedCalls.Add(this, action, first, period);

    public bool IsPending(Action action) => TimedCalls.IsPending(this, action);

    public void Cancel(Action action) => TimedCalls.Cancel(this, action);

    public void CancelAll() => TimedCalls.CancelAll(this);

    /// <summary>The same by the name of a callable operation, for layouts and timers.</summary>
    public void Delay(string operation, float seconds) => TimedCalls.Add(this, operation, seconds, 0);

    public void Repeat(string operation, float first, float period) => TimedCalls.Add(this, operation, first, period);

    public bool IsPending(string operation) => TimedCalls.IsPending(this, operation);

    public void Cancel(string operation) => TimedCalls.Cancel(this, operation);
}
