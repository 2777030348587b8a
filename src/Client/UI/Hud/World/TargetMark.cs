/*
 * Keeps a ring at the feet of a followed entity. SetFollowTargetMark sets target and size, and
 * OnLateUpdate then decides each frame whether the ring shows: the entity must be the current
 * quest target, active, near and not marked dead.
 */
namespace Vandor.Client;

/// <summary>Ring on the ground below each monster, or the NPC, to which auto play leads my hero for a quest.</summary>
[UpdateOrder(100)]
public sealed class TargetMark : BaseHUD
{
    /// <summary>Farther away, the ring would shine through the fog.</summary>
    const float Reach = 30;

    public SceneObject ring;

    int mEntityID = -1;
    /// <summary>
    /// Set by SetTargetMarkType(false) and keeps the ring off until a new target or
    /// SetTargetMarkType(true) clears it.
    /// </summary>
    bool isDead;

    public int _entityId => mEntityID;

    public override void SetFollowTargetMark(Transform target, int entityId)
    {
        (TargetTransform, mEntityID, isDead) = (target, entityId, false);
        // Stays off until OnLateUpdate has checked the new target.
        ring.SetActive(false);
        if (GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row)
            ring.Transform.LocalScale = new(row.HitRadius * row.DrawScale);
        if (target != null)
            UpdatePosition();
    }

    /// <summary>
    /// Needs a target; both callers check for null first.
    /// </summary>
    public void UpdatePosition() => Transform.Position = TargetTransform.Position;

    public override void SetOffset(Vector3 pos)
    {
        if (TargetTransform != null)
            ring.Transform.LocalPosition = pos;
    }

    /// <summary>
    /// With a target this lasts only until the next OnLateUpdate, which sets the ring by its own
    /// conditions.
    /// </summary>
    public override void SetHUDActive(bool visible) => ring.SetActive(visible);

    public override void SetTargetMarkType(bool active)
    {
        ring.SetActive(active);
        isDead = !active;
    }

    public override void OnSpawned() => SetTargetMarkType(true);

    protected override void OnLateUpdate()
    {
        if (TargetTransform == null || TargetTransform.Parent == null)
            return;
        var hunted =
            mEntityID == ConstQuest.mAutoQuestTargetID
            && TargetTransform.Owner.ActiveInHierarchy
            && !isDead
            && IsInnerDistance(GetCurrentPlayerPos(), TargetTransform.Position, Reach)
            && Moment.Allows(eAllowed.Names);
        if (ring.Active != hunted)
            ring.SetActive(hunted);
        if (hunted)
            UpdatePosition();
    }

    protected override void OnDisabled()
    {
        // A hidden parent alone doesn't end the following; only switching off this object does.
        if (Owner.Active)
            return;
        TargetTransform = null;
        ring.SetActive(false);
    }
}
