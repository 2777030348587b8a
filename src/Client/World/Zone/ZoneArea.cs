namespace Vandor.Client;

/// <summary>A part of the zone that notices me, and nobody else.</summary>
public abstract class ZoneArea : BaseEntity
{
    protected bool IsInside { get; private set; }

    protected virtual void OnMyEnter() { }
    protected virtual void OnMyStay() { }
    protected virtual void OnMyExit() { }

    static bool IsMe(Collider other) => other != null && BattleInfoMgr.MyPlayer.Is(out var me) && other.Owner == me.Owner;

    protected override void OnTriggerEnter(Collider other) { if (IsMe(other)) Set(true); }

    protected override void OnTriggerStay(Collider other)
    {
        if (!IsMe(other)) return;
        Set(true);
        OnMyStay();
    }

    protected override void OnTriggerExit(Collider other)
    {
        // Who vanished within isn't told; I didn't, as long as I stand there.
        if (IsMe(other) || other == null && !(BattleInfoMgr.MyPlayer.Is(out var me) && me.ActiveAndEnabled)) Set(false);
    }

    protected override void OnDisabled() => Set(false);

    void Set(bool inside)
    {
        if (IsInside == inside) return;
        IsInside = inside;
        if (inside) OnMyEnter(); else OnMyExit();
    }
}
