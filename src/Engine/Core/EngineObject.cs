namespace Vandor.Engine;

/// <summary>Base of everything that can be destroyed while others still hold it. A destroyed object equals null,
/// so compare with == and != only: patterns, ?. and ?? see the reference, not the object's life.</summary>
public abstract class EngineObject
{
    static int _lastId;

    public int Id { get; } = Interlocked.Increment(ref _lastId);
    public virtual string Name { get; set; } = "";

    /// <summary>True once the object has left; until then a marked object is still alive.</summary>
    public bool Destroyed { get; internal set; }

    /// <summary>Marked to leave at the end of this frame; searches pass it over.</summary>
    internal bool Leaving;

    /// <summary>It, or what it hangs on, is on its way out.</summary>
    public bool IsLeaving => Leaving || Destroyed;

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        var aGone = a is null || a.Destroyed;
        var bGone = b is null || b.Destroyed;
        return aGone || bGone ? aGone && bGone : ReferenceEquals(a, b);
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    // As keys, objects go by identity, destroyed or not.
    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => Id;

    public override string ToString() => Destroyed ? $"{Name} (destroyed)" : Name;

    /// <summary>For values whose static type hides the operator: interfaces, object, unconstrained generics.</summary>
    public static bool Alive(object? value) => value is EngineObject engineObject ? !engineObject.Destroyed : value is not null;
}
