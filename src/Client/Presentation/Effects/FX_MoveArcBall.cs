/*
 * Flies its object through the lifetime of the VFXCore above it: each ResetAndPlay restores the
 * rest place, lets Aim choose the end and starts Fly, which moves the object frame by frame until
 * it arrives or is disabled.
 */
namespace Vandor.Client;

/// <summary>Part of an effect that flies in an arc from the effect's start to its owner's target.</summary>
public sealed class FX_MoveArcBall : VFXChild
{
    const float Reach = 5,
        EndsBefore = 0.05f;

    public float arcHeightMin = 0.5f,
        arcHeightMax = 0.8f;
    VFXCore mCore;
    Vector3 mRest,
        mFrom,
        mTo;

    protected override void OnCreated()
    {
        mRest = Transform.LocalPosition;
        mCore = GetInParents<VFXCore>(inactive: true);
        arcHeightMin = Math.Max(0, arcHeightMin);
        arcHeightMax = Math.Max(arcHeightMin, arcHeightMax);
    }

    protected override void OnDisabled() => StopAllRoutines();

    public override void ResetAndPlay()
    {
        if (mCore == null || mCore._lifeTime <= 0)
            return;
        StopAllRoutines();
        // Go back to the start, since the previous flight has ended elsewhere.
        Transform.LocalPosition = mRest;
        (mFrom, mTo) = (Transform.Position, Transform.Position + Transform.Forward * Reach);
        // Aim replaces the point straight ahead only if it finds a target.
        Aim();
        StartRoutine(Fly(Dice.Range(arcHeightMin, arcHeightMax)));
    }

    void Aim()
    {
        if (mCore._ownerObjectId == 0 || !NetObjectMgr.instance.FindEntityFromAllObjects(mCore._ownerObjectId).Is(out BaseAIEntity owner))
            return;
        var target = owner.MyAIEntityController._netSkillInfo._targetPos;
        // A target within about 0.32 of the world's origin counts as not set.
        if (target.LengthSquared() >= 0.1f)
            mTo = GetNavPos(target);
    }

    IEnumerator Fly(float height)
    {
        // With a lifetime of 3 the flight takes 2.95 seconds, and halfway the sine is 1, so the
        // arc is at its full height.
        var seconds = mCore._lifeTime - EndsBefore;
        for (var time = mCore._currentTime; time < seconds; time += Clock.Delta)
        {
            var rate = time / seconds;
            Transform.Position = Vector3.Lerp(mFrom, mTo, rate) + new Vector3(0, MathF.Sin(MathF.PI * rate) * height, 0);
            yield return null;
        }
        Transform.Position = mTo;
    }
}
