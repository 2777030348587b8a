/*
 * Notices my hero in a zone's gate and animates the gate's model. SetPortal supplies the IDs and
 * sizes; after that OnMyStay raises eventOnEnterPortal with the DisposeID, and the subscriber does
 * the rest. mIsInPortal holds back further events until the hero leaves or the portal is disabled.
 * BasePortalController shares no state with this: it measures the hero's distance at intervals and
 * switches the model between its idle and open animations.
 */
namespace Vandor.Client;

/// <summary>Gate into another zone. When my hero steps into it, it asks the server to let him through, once each time.</summary>
public sealed class BasePortal : ZoneArea
{
    bool mIsInPortal;
    SphereCollider mCollider;

    public int DisposeID { get; private set; }
    public int LinkZoneID { get; private set; }
    public event Action<int> eventOnEnterPortal;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Portal);
        mCollider = Add<SphereCollider>();
        mCollider.IsTrigger = true;
    }

    // Entities count as dead by default, and maps don't show dead ones.
    public override bool IsDead() => false;

    /// <summary>
    /// Disabling also drops the subscribers, so whoever enables the portal again must subscribe
    /// again.
    /// </summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        (mIsInPortal, eventOnEnterPortal) = (false, null);
    }

    public void SetPortal(TData_DisposePortal portal, TData_Entity row)
    {
        (DisposeID, LinkZoneID, mCollider.Radius) = (portal.DisposeID, portal.TargetZoneID, Math.Max(1, portal.PortalRadius));
        _netObjectInfo.SetEntityInfo(row.EntityID, eNetObjectType.Portal, row.EntityID, 0, row.Name);
        SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        // A rotation of all zeros has a squared length of 0 and is no valid rotation, while a
        // proper one has 1; the limit of 0.5 tells them apart.
        Rotation = portal.Rotation.LengthSquared() < 0.5f ? Quaternion.Identity : portal.Rotation;
        // The capsule is reused if SetPortal runs again on the same object. Small pick sizes are
        // raised: a PickSizeX of 0.5 gives a radius of 0.4.
        var body = Owner.GetOrAdd<CapsuleCollider>();
        (body.Radius, body.Height, body.Center) = (
            Math.Max(row.PickSizeX, 0.8f) / 2,
            Math.Max(row.PickSizeY, 1),
            new Vector3(0, row.PickSizeY / 2, 0)
        );
    }

    protected override void OnMyStay()
    {
        // Tested during the stay rather than on entry, so that a hero who already stands here when
        // the zone becomes ready, or who is revived here, still sets off the portal.
        if (
            mIsInPortal
            || !Globals.isEnteredZone
            || GetCurrentPlayer().IsDead()
            || AutoPlayMgr.instance.IsLedPast(Pos, mCollider.Radius + 1)
        )
            return;
        if (DisposeID < 1)
        {
            GLog.LogError("DisposeID is Missing! -- " + DisposeID);
            return;
        }
        // Set before the event is raised, so that no later stay raises it again.
        mIsInPortal = true;
        EfxMgr.NewEfxObj("vfx_common", "warp", GetCurrentPlayer().Pos);
        eventOnEnterPortal?.Invoke(DisposeID);
    }

    protected override void OnMyExit() => mIsInPortal = false;
}

/// <summary>Model of a gate, which opens when my hero comes near.</summary>
public sealed class BasePortalController : EntityBehaviour
{
    /// <summary>
    /// The gap between the two distances keeps the gate from flapping at the edge: at 17 an open
    /// gate stays open and a closed one stays closed.
    /// </summary>
    const float m_GateOpenDistance = 16,
        m_GateCloseDistance = 18,
        LookEvery = 0.5f;

    bool mIsOnEnter;

    protected override void OnEnabled()
    {
        mIsOnEnter = false;
        PlayDramaAnim(EntityAnimHash.UI_GateIdle, 0);
        ToggleCollisionCheck(true);
    }

    protected override void OnDisabled() => ToggleCollisionCheck(false);

    public void ToggleCollisionCheck(bool bToggle)
    {
        // Cancelled in both cases, so that turning the check on twice leaves a single repetition.
        Cancel(CollisionCheck);
        if (bToggle)
            Repeat(CollisionCheck, LookEvery, LookEvery);
    }

    public void CollisionCheck()
    {
        if (!GetCurrentPlayer().Is(out var me) || !me.ActiveAndEnabled || !me.IsAlive())
            return;
        var away = Vector3.DistanceSquared(me.Pos, Pos);
        if (!mIsOnEnter && away <= m_GateOpenDistance * m_GateOpenDistance)
            Turn(true);
        else if (mIsOnEnter && away > m_GateCloseDistance * m_GateCloseDistance)
            Turn(false);
    }

    void Turn(bool open)
    {
        mIsOnEnter = open;
        PlayDramaAnim(open ? EntityAnimHash.UI_Open : EntityAnimHash.UI_GateIdle, EntityAnimHash.BLEND_ANI_TIME);
    }
}
