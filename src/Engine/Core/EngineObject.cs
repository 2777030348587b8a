namespace Vandor.Engine;

/// <summary>Base class of everything that can be destroyed while other code still refers to it. A destroyed object equals null, so compare
/// only with == and !=: patterns, ?. and ?? test the reference and don't notice the destruction.</summary>
public abstract class EngineObject
{
    static int _lastId;

    public int Id { get; } = Interlocked.Increment(ref _lastId);
    public virtual string Name { get; set; } = "";

    /// <summary>True once the object has been destroyed. An object that is only marked for destruction is still alive.</summary>
    public bool Destroyed { get; internal set; }

    /// <summary>Marked for destruction at the end of this frame; searches skip the object.</summary>
    internal bool Leaving;

    /// <summary>Whether the object is destroyed or marked for destruction.</summary>
    public bool IsLeaving => Leaving || Destroyed;

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        var aGone = a is null || a.Destroyed;
        var bGone = b is null || b.Destroyed;
        return aGone || bGone ? aGone && bGone : ReferenceEquals(a, b);
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    // Equals compares references, so that destroyed objects can still be found as dictionary keys.
    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => Id;

    public override string ToString() => Destroyed ? $"{Name} (destroyed)" : Name;

    /// <summary>Whether a value is neither null nor destroyed. For static types that hide the == operator: interfaces, object,
    /// unconstrained generics.</summary>
    public static bool Alive(object? value) => value is EngineObject engineObject ? !engineObject.Destroyed : value is not null;
}
