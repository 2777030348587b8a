/*
 * Turns the clip state kept by the base class into what the renderer draws. An update picks the
 * material variant for root motion and crossfade, has the shared resource advance the loop clock,
 * and then computes the frame index. Shader values and joints are written for a changed clip or
 * frame and after a return to visibility, while root motion and events need a changed clip or
 * frame. Shader values go into a property block of the animator's own, because the materials are
 * shared with other models.
 */
namespace Vandor.Client;

/// <summary>Animator that shows the present frame on a mesh renderer and raises the events of its clips.</summary>
public sealed class GPUSkinningAnimator : GPUSkinningAnimatorBase
{
    public delegate void OnAnimEvent(GPUSkinningAnimator animator, int eventId);

    readonly MeshRenderer mMeshRenderer;
    readonly PropertyBlock mMPB = new();
    /// <summary>
    /// mIsOutdated is set when a new frame came while the model wasn't shown, so its shader values
    /// and joints are still those of an earlier frame.
    /// </summary>
    bool mLodEnabled = true,
        mIsOutdated;

    public event OnAnimEvent onAnimEvent;

    public GPUSkinningAnimator(SceneObject attachToThisGo, GPUSkinningResource skinRes, bool bJoints)
        : base(attachToThisGo, skinRes, bJoints)
    {
        if (attachToThisGo == null)
            return;
        mMeshRenderer = attachToThisGo.GetOrAdd<MeshRenderer>();
        (mMeshRenderer.Mesh, mMeshRenderer.Properties) = (skinRes.MeshData.mesh, mMPB);
        mMeshRenderer.SharedMaterials = [GetCurrentMaterial().material];
        // The shadow would show the model in its rest pose.
        mMeshRenderer.CastsShadow = false;
    }

    public override bool LODEnabled
    {
        get => mLodEnabled;
        set
        {
            mLodEnabled = value;
            mSkinResource?.LODSettingChanged(this);
        }
    }

    public override void SetLODMesh(Mesh mesh) => mMeshRenderer.Mesh = mLodEnabled ? mesh : mSkinResource.MeshData.mesh;

    public GPUSkinningMaterial GetCurrentMaterial()
    {
        if (mSkinResource is null)
            return null;
        var rootOn = mPlayingClip is not null && IsRootOn;
        // Example: a clip with root motion that fades in from one without it gives
        // RootOn_BlendOn_CrossFadeRootOff. IsCrossFading is true only with a previous clip, so
        // mLastPlayedClip isn't null where it is read.
        return mSkinResource.GetMaterial(
            mPlayingClip is null || !IsCrossFading
                ? (rootOn ? GPUSkinningResource.MaterialState.RootOn_BlendOff : GPUSkinningResource.MaterialState.RootOff_BlendOff)
            : mLastPlayedClip.rootMotionEnabled
                ? (
                    rootOn
                        ? GPUSkinningResource.MaterialState.RootOn_BlendOn_CrossFadeRootOn
                        : GPUSkinningResource.MaterialState.RootOff_BlendOn_CrossFadeRootOn
                )
            : rootOn ? GPUSkinningResource.MaterialState.RootOn_BlendOn_CrossFadeRootOff
            : GPUSkinningResource.MaterialState.RootOff_BlendOn_CrossFadeRootOff
        );
    }

    protected override void Update_Internal(float timeDelta)
    {
        if (!mIsPlaying || mPlayingClip is null || GetCurrentMaterial() is not { } material)
            return;
        if (mMeshRenderer.SharedMaterials[0] != material.material)
            mMeshRenderer.SharedMaterials = [material.material];
        switch (mPlayingClip.wrapMode)
        {
            case GPUSkinningWrapMode.Loop:
                UpdateMaterial(timeDelta, material);
                break;
            case GPUSkinningWrapMode.Once:
                mTime = Math.Min(mTime, mPlayingClip.length);
                UpdateMaterial(timeDelta, material);
                // The time advances after the frame is drawn, so a clip starts with frame 0.
                // Clamping to exactly the length lets GetFrameIndex recognise the end: with length
                // 1, 0.95 + 0.1 becomes 1 and the last frame stays.
                mTime = Math.Min(mTime + timeDelta, mPlayingClip.length);
                break;
            default:
                throw Unknown(mPlayingClip);
        }
        // Advanced after drawing, so that the material variant and the shader values of one update
        // use the same progress, and a fade starts with blend 0.
        mCrossFadeProgress += timeDelta;
        mLastPlayedTime += timeDelta;
    }

    void UpdateMaterial(float deltaTime, GPUSkinningMaterial currMtrl)
    {
        // Must run before GetFrameIndex, which reads the loop clock that this call may advance.
        mSkinResource.Update(deltaTime, currMtrl);
        var index = GetFrameIndex();
        var (isNew, isShown) = (
            mPlayingClip != mLastPlayingClip || index != mLastPlayingFrameIndex,
            Visible || CullingMode == GPUSKinningCullingMode.AlwaysAnimate
        );
        // Update the shader for a new frame, and also when the model becomes visible again with a frame that it wasn't updated for.
        if (!isNew && !(isShown && mIsOutdated))
            return;
        (mLastPlayingClip, mLastPlayingFrameIndex, mIsOutdated) = (mPlayingClip, index, !isShown);
        var (frame, fadeIndex) = (mPlayingClip.frames[index], GetCrossFadeFrameIndex());
        var (before, blend) = IsCrossFading
            ? (mLastPlayedClip.frames[fadeIndex], GPUSkinningResource.CrossFadeBlendFactor(mCrossFadeProgress, mCrossFadeTime))
            : (null, 1);
        if (isShown)
        {
            mSkinResource.UpdatePlayingData(
                mMPB,
                mPlayingClip,
                index,
                frame,
                IsRootOn,
                mLastPlayedClip,
                fadeIndex,
                mCrossFadeTime,
                mCrossFadeProgress
            );
            UpdateJoints(frame, before, blend);
        }
        // A frame that is only caught up on after becoming visible has already had its events and
        // root motion.
        if (!isNew)
            return;
        if (IsRootOn && index != mRootMotionFrameIndex && CullingMode != GPUSKinningCullingMode.CullCompletely)
        {
            mRootMotionFrameIndex = index;
            // With blend 0.25, the previous clip adds 0.75 of its movement and the present clip
            // 0.25. Only the second call turns the model, after both movements, so both use the
            // same Forward.
            DoRootMotion(before, 1 - blend, false);
            DoRootMotion(frame, blend, true);
        }
        UpdateEvents(mPlayingClip, index, before is null ? null : mLastPlayedClip, fadeIndex);
    }

    protected override void UpdateClipEvent(GPUSkinningClip clip, int frameIndex)
    {
        foreach (var one in clip?.events ?? [])
            if (one.frameIndex == frameIndex)
            {
                onAnimEvent?.Invoke(this, one.eventId);
                return;
            }
    }
}
