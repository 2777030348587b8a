namespace Vandor.Client;

/// <summary>Button above the NPC that the main quest wants me to talk to. A click walks there.</summary>
public sealed class DialogMark : Component
{
    const float baseDistance = 8;
    const int SizeNear = 100,
        Least = 60;

    public Sprite spr_mark;
    public UIFollowTarget follow;

    int mEntityID,
        mDisposeID;
    Transform mTarget;

    public void ShowDialogMark(SceneObject target, int entityId, int disposeId)
    {
        (mTarget, mEntityID, mDisposeID) = (target.Transform, entityId, disposeId);
        Owner.SetActive(true);
        follow.SetTatget(mTarget, true);
        UpdatePosition();
    }

    protected override void OnLateUpdate() => UpdatePosition();

    /// <summary>Makes the button smaller with distance. Its position is set by <see cref="follow"/>.</summary>
    void UpdatePosition()
    {
        var camera = Camera.Main;
        if (camera == null || mTarget == null)
            return;
        var near = baseDistance / Math.Max(baseDistance, Vector3.Distance(camera.Transform.Position, mTarget.Position));
        spr_mark.Width = spr_mark.Height = Math.Max(Least, (int)(near * SizeNear));
    }

    [Callable]
    public void OnClick_Dialog()
    {
        if (
            ZoneDisposeDataMgr.instance.NPCs.Find(npc => npc.EntityID == mEntityID && npc.DisposeID == mDisposeID) is { } npc
            && npc.Position != default
        )
            AutoPlayMgr.instance.SetJourneyMode(eAutoCommandType.Action, GetCurrentZoneID(), mEntityID, npc.Position);
    }
}
