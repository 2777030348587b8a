namespace Vandor.Client;

/// <summary>Ring at the monster that auto play is hunting for a quest.</summary>
[UpdateOrder(100)]
public sealed class TargetMark : BaseHUD
{
    const float Above = 0.2f,
        Reach = 30;
    const int LooksEvery = 8;

    public Sprite ring;

    int mEntityID = -1;
    bool isDead,
        _isHidden;

    public int _entityId => mEntityID;

    public override void SetFollowTargetMark(Transform target, int entityId)
    {
        (TargetTransform, mEntityID, isDead) = (target, entityId, false);
        ring.Owner.SetActive(false);
        // The ring is drawn in screen units, so the size of the entity changes it only within limits.
        if (GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row)
            ring.Transform.LocalScale = new(Math.Clamp(row.HitRadius * row.DrawScale, 0.8f, 2));
        if (target != null)
            UpdatePosition();
    }

    Vector3 Place => TargetTransform.Position + new Vector3(0, Above, 0);

    public void UpdatePosition() => Transform.Position = WorldUI.Project(Place, out var place) ? place : TEMP_SPAWN_POS;

    public override void SetOffset(Vector3 pos)
    {
        if (TargetTransform != null)
            ring.Transform.LocalPosition = pos;
    }

    public override void SetHUDActive(bool visible) => ring.Owner.SetActive(visible);

    public override void SetTargetMarkType(bool active)
    {
        ring.Owner.SetActive(active);
        isDead = !active;
    }

    public override void OnSpawned() => SetTargetMarkType(true);

    protected override void OnLateUpdate()
    {
        if (TargetTransform == null || TargetTransform.Parent == null)
            return;
        var hunted = mEntityID == ConstQuest.mAutoQuestTargetID && TargetTransform.Owner.ActiveInHierarchy && !isDead;
        if (hunted && Clock.Frame % LooksEvery == 0)
            _isHidden = !IsInnerDistance(GetCurrentPlayerPos(), Place, Reach) || WorldUI.IsHidden(Place);
        hunted &= !_isHidden;
        if (ring.Owner.Active != hunted)
            ring.Owner.SetActive(hunted);
        if (hunted)
            UpdatePosition();
    }

    protected override void OnDisabled()
    {
        if (Owner.Active)
            return;
        TargetTransform = null;
        ring.Owner.SetActive(false);
    }
}
