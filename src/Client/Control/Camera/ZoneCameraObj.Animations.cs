/*
 * Mixes the movement of two animators into the camera's position, look-at point and rotation,
 * which ProcessCameraAnimation receives by reference. An ordinary animation and a shake are added
 * as offsets. A flight instead steps through mFadePivotMode: PlayCameraAnim sets ToOne, TakeOver
 * then raises its share of the view and stores the last pose, FadeOut switches to ToZero, and
 * FadeBack leads from that pose to the normal view and ends with None. FindAnimators has to run
 * first, or there is no animator to play.
 */
namespace Vandor.Client;

// Camera animations of attacks and skills: shakes that are added to the view, and flights that replace it for a while.
public sealed partial class ZoneCameraObj
{
    const string KEY_CAM_LAYER = "Base Layer.{0}",
        ShakeChild = "ZoneCameraShake";
    const float FADEOUT_BEGIN_TIME = 0.8f,
        AtOnce = 0.001f,
        Blend = 0.15f,
        CutShort = 0.2f;

    Animator mCamMainAnimator,
        mCamShakeAnimator;
    Transform mTrMainAnimator,
        mTrShakeAnimator;

    /// <summary>Part of the animation (0 to 1) over which it replaces the normal view.</summary>
    float mFadePivotTime;
    PivotParam mFadePivotLast;
    Quaternion mFadePivotLastRot = Quaternion.Identity;
    double mFadePivotEndStartTime;
    float mFadePivotEndLifeTime;

    public eFadePivotMode mFadePivotMode { get; private set; }

    void FindAnimators()
    {
        (mCamMainAnimator, mTrMainAnimator) = (Get<Animator>(), Transform);
        var shake = mZoneCameraMgr == null ? null : GUtilCore.GetChild(mZoneCameraMgr.Owner, ShakeChild);
        if (shake != null)
            (mCamShakeAnimator, mTrShakeAnimator) = (shake.Get<Animator>(), shake.Transform);
    }

    /// <summary>Plays a camera animation by name. With "|no_camera_pivot=" and a number after the name, the animation replaces the view,
    /// blending in over this part of its length.</summary>
    public void PlayCameraAnim(string animHashName)
    {
        if (string.IsNullOrEmpty(animHashName))
            return;
        var takesOver = false;
        var takeoverTime = 0f;
        if (animHashName.Contains('|'))
        {
            // For example, "jump|no_camera_pivot=0.2" gives the name jump and one option. A string
            // of nothing but bars gives no parts at all, hence the check before parts[0] is used.
            var parts = animHashName.Split('|', StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length == 0)
            {
                GUtilCore.Err_NoObj(EntityAnimHash.ERR_TEXT_NO_MECANIM_PARAM);
                return;
            }
            foreach (var part in parts.AsSpan(1))
            {
                if (!part.Contains(EntityAnimHash.KEY_MECANIM_NO_CAMERA_PIVOT))
                    continue;
                // The number is cut out by the key's length, so the key must stand at the start of
                // its part. The invariant culture reads 0.2 with a point whatever the player's
                // language. A number that can't be read is logged, and the animation can still
                // play as an offset.
                if (
                    float.TryParse(
                        part.AsSpan(EntityAnimHash.KEY_MECANIM_NO_CAMERA_PIVOT.Length),
                        System.Globalization.CultureInfo.InvariantCulture,
                        out takeoverTime
                    )
                )
                    takesOver = true;
                else
                    GUtilCore.Err_FuncDesc(EntityAnimHash.ERR_TEXT_NO_MECANIM_X, part, animHashName);
            }
            animHashName = parts[0];
        }
        if (
            !mZoneCameraMgr.IsD3View()
            || animHashName.Contains("_skill90")
            || animHashName.Contains("_skill91")
            || animHashName.Contains("_skill92")
        )
            return;
        var hash = Animator.HashOf(string.Format(KEY_CAM_LAYER, animHashName));
        // A flight uses the main animator too, so an ordinary animation is refused until the mode
        // is None again, or it would disturb the flight. Another flight may cut in.
        if (mCamMainAnimator == null || !mCamMainAnimator.HasState(hash) || !takesOver && mFadePivotMode != eFadePivotMode.None)
            return;
        KeepPace();
        mCamMainAnimator.CrossFade(hash, takesOver ? AtOnce : Blend);
        if (takesOver && mFadePivotMode != eFadePivotMode.ToOne)
            (mFadePivotMode, mFadePivotTime) = (eFadePivotMode.ToOne, takeoverTime);
    }

    public void PlayShakeCameraAnim(string animHashName)
    {
        if (mCamShakeAnimator != null && mCamShakeAnimator.HasState(animHashName))
            mCamShakeAnimator.CrossFade(animHashName, AtOnce);
    }

    void KeepPace()
    {
        // A speed of 0.1 or less is ignored: with the animator nearly halted, a flight would take
        // very long to reach the point where it fades out.
        if (GetCurrentPlayer().Is(out var me) && me.GetAnimationSpeed() is > 0.1f and var speed && speed != mCamMainAnimator.Speed)
            mCamMainAnimator.Speed = speed;
    }

    public void StopMainAnimator()
    {
        if (mCamMainAnimator != null)
            mCamMainAnimator.Play(EntityAnimHash.Empty);
    }

    public void SetFadePivotMode(eFadePivotMode fadeMode, float fadeTime)
    {
        (mFadePivotMode, mFadePivotTime) = (fadeMode, fadeTime);
        // None wipes the stored pose and times; ToZero keeps them, because FadeBack still needs
        // them.
        if (fadeMode != eFadePivotMode.None)
            return;
        (mFadePivotTime, mFadePivotEndStartTime, mFadePivotEndLifeTime) = (0, 0, 0);
        (mFadePivotLast, mFadePivotLastRot) = (default, Quaternion.Identity);
    }

    /// <summary>Ends the flight early, because its skill is over.</summary>
    public void SetPivotFadeToZeroImmediately()
    {
        if (mFadePivotMode != eFadePivotMode.ToOne)
            return;
        StopMainAnimator();
        FadeOut(CutShort, CutShort);
    }

    /// <summary>
    /// lifeTime sets how long the fade lasts, while FadeBack merely tests whether fadeTime is above
    /// 0. A flight with a blend-in part of 0 therefore also ends with a cut.
    /// </summary>
    void FadeOut(float fadeTime, float lifeTime)
    {
        (mFadePivotEndStartTime, mFadePivotEndLifeTime) = (Clock.Real, lifeTime);
        SetFadePivotMode(eFadePivotMode.ToZero, fadeTime);
    }

    static bool Rests(Transform t) => t == null || t.Position == Vector3.Zero && t.Rotation == Quaternion.Identity;

    void ProcessCameraAnimation(ref Vector3 pos, ref Vector3 at, ref Quaternion rot)
    {
        var (mainRests, shakeRests) = (Rests(mTrMainAnimator), Rests(mTrShakeAnimator));
        if (mFadePivotMode == eFadePivotMode.None && mainRests && shakeRests)
            return;
        // Measured before mixing, so that the look-at point can be put back at this distance at
        // the end; blending two look-at points could otherwise change it.
        var distance = Vector3.Distance(pos, at);
        if (mFadePivotMode == eFadePivotMode.ToZero)
            FadeBack(ref pos, ref at, ref rot);
        else if (mFadePivotMode == eFadePivotMode.ToOne)
            TakeOver(distance, ref pos, ref at, ref rot);
        else if (!mainRests)
            Add(mTrMainAnimator, ref pos, ref at, ref rot);
        if (!shakeRests)
            Add(mTrShakeAnimator, ref pos, ref at, ref rot);
        at = pos + Maths.Unit(at - pos) * distance;
    }

    /// <summary>Adds the animated offset to the view. X is inverted, since the world seems to move against the camera.</summary>
    void Add(Transform animated, ref Vector3 pos, ref Vector3 at, ref Quaternion rot)
    {
        // Turned by the yaw alone, so a sideways shake follows the direction of view, and up stays
        // up in the world however far the camera tilts.
        var offset = Vector3.Transform(animated.LocalPosition * new Vector3(-1, 1, 1), Maths.Euler(0, GetRotationY(), 0));
        (pos, at, rot) = (pos + offset, at + offset, Maths.Euler(Maths.ToEuler(rot) + animated.LocalEuler));
    }

    void FadeBack(ref Vector3 pos, ref Vector3 at, ref Quaternion rot)
    {
        // k is the share of the flight's last pose: with a length of 0.4 and 0.1 gone, it is 1 -
        // 0.25 = 0.75.
        var k =
            mFadePivotTime > 0 && mFadePivotEndStartTime > 0 && mFadePivotEndLifeTime > 0
                ? 1 - (float)(Clock.Real - mFadePivotEndStartTime) / mFadePivotEndLifeTime
                : 0;
        if (k <= 0)
        {
            SetFadePivotMode(eFadePivotMode.None, 0);
            // Otherwise the last position of the flight would be added to the view as an offset.
            StopMainAnimator();
            return;
        }
        (pos, at, rot) = (
            Maths.Lerp(pos, mFadePivotLast.pos, k),
            Maths.Lerp(at, mFadePivotLast.at, k),
            Maths.Slerp(rot, mFadePivotLastRot, k)
        );
    }

    void TakeOver(float distance, ref Vector3 pos, ref Vector3 at, ref Quaternion rot)
    {
        KeepPace();
        var state = mCamMainAnimator.Current();
        // While blending, the animator still reports the previous state as the present one.
        if (mCamMainAnimator.Next() is { Hash: not 0 } next)
            state = next;
        // With a blend-in part of 0.2, k is 0.25 at 0.05 of the animation and 1 from 0.2 on.
        var k = mFadePivotTime > 0 ? Maths.Clamp01((float)state.Time / mFadePivotTime) : 1;
        // The fade lasts for the rest of the animation: a length of 2 leaves 2 * 0.2 = 0.4. The
        // pose below is still mixed and stored in this frame, and FadeBack takes over in the next.
        if (state.Time >= FADEOUT_BEGIN_TIME)
            FadeOut(mFadePivotTime, state.Length * (1 - FADEOUT_BEGIN_TIME));
        var facing = Maths.Euler(0, mZoneCameraMgr._ownerYaw, 0);
        var (from, ahead) = (
            Vector3.Transform(mTrMainAnimator.Position, facing),
            Vector3.Transform(mTrMainAnimator.LocalToWorld(Vector3.UnitZ), facing)
        );
        pos = Maths.Lerp(pos, from, k);
        at = Maths.Lerp(at, from + Maths.Unit(ahead - from) * distance, k);
        // The pose is stored already mixed, so a flight cut off while blending in fades back from
        // the view it had reached.
        rot = Maths.Slerp(rot, facing * mTrMainAnimator.LocalRotation, k);
        (mFadePivotLast, mFadePivotLastRot) = (new(pos, at), rot);
    }
}

/// <summary>
/// ToOne and ToZero name the value that the flight's share k is heading for.
/// </summary>
public enum eFadePivotMode
{
    None,
    ToZero,
    ToOne,
}
