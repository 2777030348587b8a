namespace Vandor.Client;

/// <summary>Base of the areas that react only to my hero.</summary>
public abstract class ZoneArea : BaseEntity
{
    MyPresence mMe;

    protected bool IsInside => mMe.IsInside;

    protected virtual void OnMyEnter() { }

    protected virtual void OnMyStay() { }

    protected virtual void OnMyExit() { }

    protected override void OnTriggerEnter(Collider other)
    {
        if (mMe.Enter(other))
            OnMyEnter();
    }

    protected override void OnTriggerStay(Collider other)
    {
        if (!MyPresence.IsMe(other))
            return;
        if (mMe.Enter(other))
            OnMyEnter();
        OnMyStay();
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (mMe.Leave(other))
            OnMyExit();
    }

    protected override void OnDisabled()
    {
        if (mMe.Leave())
            OnMyExit();
    }
}

/// <summary>Tracks whether my hero is in a trigger, by the collider with which he entered.</summary>
public struct MyPresence
{
    Collider mBody;

    public readonly bool IsInside => !ReferenceEquals(mBody, null);

    public static bool IsMe(Collider other) => other != null && GetCurrentPlayer().Is(out var me) && other.Owner == me.Owner;

    /// <summary>Returns true if my hero has just entered.</summary>
    public bool Enter(Collider other)
    {
        if (IsInside || !IsMe(other))
            return false;
        mBody = other;
        return true;
    }

    /// <summary>Returns true if my hero has just left. The collider is null if it was destroyed in the trigger.</summary>
    public bool Leave(Collider other) =>
        (other == null ? IsInside && (mBody == null || !mBody.ActiveAndEnabled) : ReferenceEquals(other, mBody)) && Leave();

    public bool Leave()
    {
        var was = IsInside;
        mBody = null;
        return was;
    }
}
