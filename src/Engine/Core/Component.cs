using System.Collections;
using System.Runtime.CompilerServices;

namespace Vandor.Engine;

/// <summary>Attribute that sets the order in which components are updated within a frame: lower numbers first, 0 by default.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class UpdateOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>Attribute for a private field that layouts can set and that copies of a component keep. Public fields don't need it.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FieldAttribute : Attribute;

/// <summary>Attribute for an operation that layouts, timers and calls by name can run. No other operation can be called by name.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class CallableAttribute : Attribute;

/// <summary>Base class of a behaviour attached to a scene object. Override the hooks that you need; only overridden ones are
/// called.</summary>
public abstract partial class Component : EngineObject
{
    bool _enabled = true;
    TypeInfo? _hooks;

    /// <summary>Cached here because it is needed in every frame.</summary>
    internal TypeInfo Hooks => _hooks ??= TypeInfo.Of(GetType());

    /// <summary>The scene object that this component is attached to.</summary>
    public SceneObject Owner { get; internal set; } = null!;
    public Transform Transform => Owner.Transform;

    public override string Name
    {
        get => Owner is { } owner ? owner.Name : "";
        set => Owner.Name = value;
    }

    /// <summary>The component's own switch, regardless of whether its object is active.</summary>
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

    /// <summary>Whether the component is enabled and its object is active together with all its ancestors.</summary>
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

    /// <summary>Draws marks into an editor's view through <see cref="Gizmos"/>. The client never calls it.</summary>
    protected internal virtual void OnDrawGizmos() { }

    protected internal virtual void OnQuit() { }

    protected internal virtual void OnFocus(bool focused) { }

    protected internal virtual void OnPause(bool paused) { }

    /// <summary>Called once a frame by an animator on the same object, after it has set the pose.</summary>
    protected internal virtual void OnMotion() { }

    /// <summary>Called when another collider enters. If that collider is destroyed while inside, <see cref="OnTriggerExit"/> gets
    /// null.</summary>
    protected internal virtual void OnTriggerEnter(Collider other) { }

    protected internal virtual void OnTriggerStay(Collider other) { }

    protected internal virtual void OnTriggerExit(Collider? other) { }

    // Hooks for events of the touch area on the same object. They come in this order: press, select, drags, release, tap.
    protected internal virtual void OnPress(bool down) { }

    protected internal virtual void OnSelect(bool selected) { }

    protected internal virtual void OnDragStart() { }

    /// <summary>Called for each movement of a drag, with the distance in units of the interface root.</summary>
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

    /// <summary>Starts a routine and runs it at once up to its first wait. The called method's name becomes the routine's name, by which it
    /// can be stopped.</summary>
    public Routine? StartRoutine(IEnumerator routine, [CallerArgumentExpression(nameof(routine))] string name = "") =>
        Routines.Start(this, routine, name);

    public void StopRoutine(Routine? routine) => Routines.Stop(routine);

    /// <summary>Stops all routines of this component that were started by calling the named method.</summary>
    public void StopRoutine(string method) => Routines.Stop(this, method);

    public void StopAllRoutines() => Routines.Stop(this, null);

    /// <summary>Calls the action once after some game seconds, never within this call. It is called even if the component was deactivated
    /// meanwhile.</summary>
    public void Delay(Action action, float seconds) => TimedCalls.Add(this, action, seconds, 0);

    /// <summary>Calls the action after the first delay and then once every period, at most once a frame.</summary>
    public void Repeat(Action action, float first, float period) => TimedCalls.Add(this, action, first, period);

    public bool IsPending(Action action) => TimedCalls.IsPending(this, action);

    public void Cancel(Action action) => TimedCalls.Cancel(this, action);

    public void CancelAll() => TimedCalls.CancelAll(this);

    /// <summary>Like the overload with an action, but calls a callable operation by name, for layouts and timers.</summary>
    public void Delay(string operation, float seconds) => TimedCalls.Add(this, operation, seconds, 0);

    public void Repeat(string operation, float first, float period) => TimedCalls.Add(this, operation, first, period);

    public bool IsPending(string operation) => TimedCalls.IsPending(this, operation);

    public void Cancel(string operation) => TimedCalls.Cancel(this, operation);
}
