/*
 * Keeps which clip a model plays, how far it is and which clip it fades from, and offers the steps
 * that a derived animator calls in its update: frame lookup, events, root motion and joints. A
 * loop takes its time from the clock in the shared resource, while a Once clip uses mTime.
 * CrossFade sets the fade values and then goes through Play, which moves the present clip to
 * mLastPlayedClip. The derived class has to advance mTime, mLastPlayedTime and mCrossFadeProgress.
 */
namespace Vandor.Client;

/// <summary>Base of the animator: the present clip and time of a model, and the crossfade from the previous clip.</summary>
public class GPUSkinningAnimatorBase
{
    protected GPUSkinningResource mSkinResource;
    protected SceneObject mySceneObject;
    protected Transform myTransform;
    /// <summary>
    /// mLastPlayedClip is the clip before the present one, the source of a crossfade.
    /// mLastPlayingClip is the clip of the last processed frame and serves to notice a change.
    /// </summary>
    protected GPUSkinningClip mPlayingClip,
        mLastPlayedClip,
        mLastPlayingClip;
    protected int mLastPlayingFrameIndex = -1,
        mRootMotionFrameIndex = -1;
    /// <summary>
    /// mTime counts seconds in a Once clip; loops don't use it. A mCrossFadeTime of 0 or less means
    /// no crossfade.
    /// </summary>
    protected float mTime,
        mCrossFadeTime = -1,
        mCrossFadeProgress;
    protected double mLastPlayedTime;
    protected bool mIsPlaying;
    float mTimeDiff;
    bool mRootMotionEnabled,
        mIsAttachParts;
    List<GPUSkinningPlayerJoint> mJoints;

    public GPUSKinningCullingMode CullingMode { get; set; } = GPUSKinningCullingMode.CullUpdateTransforms;
    public bool Visible { get; set; }
    public virtual bool LODEnabled { get; set; } = true;

    /// <summary>Whether a tool controls the time.</summary>
    public bool IsEditorMode { get; set; }
    public bool IsPlaying => mIsPlaying;
    public string PlayingClipName => mPlayingClip?.name;
    public GPUSkinningWrapMode WrapMode => mPlayingClip?.wrapMode ?? GPUSkinningWrapMode.Once;
    public Vector3 Position => myTransform != null ? myTransform.Position : default;
    public Vector3 LocalPosition => myTransform != null ? myTransform.LocalPosition : default;
    public IReadOnlyList<GPUSkinningPlayerJoint> Joints => mJoints;

    public bool RootMotionEnabled
    {
        get => mRootMotionEnabled;
        // The reset to -1 makes the next new frame count as not yet applied.
        set => (mRootMotionEnabled, mRootMotionFrameIndex) = (value, -1);
    }

    protected bool IsRootOn => mRootMotionEnabled && mPlayingClip.rootMotionEnabled;
    protected bool IsCrossFading => GPUSkinningResource.IsCrossFadeBlending(mLastPlayedClip, mCrossFadeTime, mCrossFadeProgress);

    public virtual void SetLODMesh(Mesh mesh) { }

    protected virtual void Update_Internal(float timeDelta) { }

    protected virtual void UpdateClipEvent(GPUSkinningClip clip, int frameIndex) { }

    public void Update(float timeDelta) => Update_Internal(timeDelta);

    public void Update_Editor(float timeDelta)
    {
        if (IsEditorMode)
            Update_Internal(timeDelta);
    }

    // ---- Clips

    /// <summary>Starts a clip, unless it is already playing.</summary>
    public void Play(string clipName)
    {
        var clip = Array.Find(mSkinResource?.AnimationData.clips ?? [], one => one.name == clipName);
        // A clip that is already playing goes on undisturbed. It starts again only after Stop, or
        // if it plays once and has reached its last frame.
        if (clip is not null && (clip != mPlayingClip || !mIsPlaying || clip.wrapMode == GPUSkinningWrapMode.Once && IsTimeAtTheEndOfLoop))
            SetNewPlayingClip(clip);
    }

    public void CrossFade(string clipName, float fadeLength)
    {
        if (
            mPlayingClip is not null
            && mPlayingClip.name != clipName
            && Array.Exists(mSkinResource.AnimationData.clips, one => one.name == clipName)
        )
            (mCrossFadeProgress, mCrossFadeTime) = (0, fadeLength);
        Play(clipName);
    }

    /// <summary>
    /// The time of the old clip has to be read before mPlayingClip, mTime and mTimeDiff change,
    /// because GetCurrentTime depends on them.
    /// </summary>
    void SetNewPlayingClip(GPUSkinningClip clip)
    {
        (mLastPlayedTime, mLastPlayedClip) = (GetCurrentTime(), mPlayingClip);
        (mPlayingClip, mIsPlaying, mRootMotionFrameIndex, mTime) = (clip, true, -1, 0);
        // Offset into a loop, so that models sharing the clock don't move in step. GetCurrentTime
        // adds it only for clips with individualDifferenceEnabled.
        mTimeDiff = Dice.Range(0, clip.length);
    }

    public void Stop() => mIsPlaying = false;

    public void Resume() => mIsPlaying = mPlayingClip is not null;

    // ---- Time

    protected static NotSupportedException Unknown(GPUSkinningClip clip) => new($"{clip.name}: {clip.wrapMode} is not implemented");

    public double GetCurrentTime() =>
        mPlayingClip switch
        {
            null or { wrapMode: GPUSkinningWrapMode.Once } => mTime,
            { wrapMode: GPUSkinningWrapMode.Loop } => mSkinResource.Time + (mPlayingClip.individualDifferenceEnabled ? mTimeDiff : 0),
            _ => throw Unknown(mPlayingClip),
        };

    /// <summary>
    /// At the exact end the modulo would give frame 0: with 30 fps, 30 frames and length 1, 30 % 30
    /// is 0. The comparison catches this and gives frame 29. There must be a playing clip.
    /// </summary>
    public int GetFrameIndex() =>
        GetCurrentTime() is var time && time == mPlayingClip.length
            ? GetTheLastFrameIndex_WrapMode_Once(mPlayingClip)
            : GetFrameIndex_WrapMode_Loop(mPlayingClip, time);

    /// <summary>
    /// mLastPlayedTime grows without a limit, so a Once clip has to be held on its last frame here.
    /// </summary>
    public int GetCrossFadeFrameIndex() =>
        mLastPlayedClip switch
        {
            null => 0,
            { wrapMode: GPUSkinningWrapMode.Once } when mLastPlayedTime >= mLastPlayedClip.length => GetTheLastFrameIndex_WrapMode_Once(
                mLastPlayedClip
            ),
            { wrapMode: GPUSkinningWrapMode.Once or GPUSkinningWrapMode.Loop } => GetFrameIndex_WrapMode_Loop(
                mLastPlayedClip,
                mLastPlayedTime
            ),
            _ => throw Unknown(mLastPlayedClip),
        };

    public static int GetTheLastFrameIndex_WrapMode_Once(GPUSkinningClip clip) => clip.FrameCount - 1;

    /// <summary>
    /// Example: 30 fps, 40 frames and 1.5 seconds give 45 % 40, so frame 5.
    /// </summary>
    public static int GetFrameIndex_WrapMode_Loop(GPUSkinningClip clip, double time) => (int)(clip.fps * time) % clip.FrameCount;

    public bool IsTimeAtTheEndOfLoop => mPlayingClip is not null && GetFrameIndex() + 1 == mPlayingClip.FrameCount;

    /// <summary>Position in the clip from 0 to 1. Setting it affects all models that play the same loop.</summary>
    public float NormalizedTime
    {
        get => mPlayingClip is null ? 0 : (float)GetFrameIndex() / Math.Max(1, mPlayingClip.FrameCount - 1);
        set
        {
            if (mPlayingClip is null)
                return;
            var time = Maths.Clamp01(value) * mPlayingClip.length;
            // For a loop, mTimeDiff is subtracted because GetCurrentTime adds it again, and a full
            // length is added to keep the clock from becoming negative. Example: with length 2,
            // value 0.25 and mTimeDiff 1.5, the clock becomes 1 and GetCurrentTime gives 2.5, half
            // a second into the second pass.
            if (mPlayingClip.wrapMode == GPUSkinningWrapMode.Once)
                mTime = time;
            else
                mSkinResource.Time = mPlayingClip.individualDifferenceEnabled ? mPlayingClip.length + time - mTimeDiff : time;
        }
    }

    // ---- Events

    public void UpdateEvents(GPUSkinningClip playingClip, int playingFrameIndex, GPUSkinningClip corssFadeClip, int crossFadeFrameIndex)
    {
        UpdateClipEvent(playingClip, playingFrameIndex);
        UpdateClipEvent(corssFadeClip, crossFadeFrameIndex);
    }

    public static void FillEvents(GPUSkinningClip clip, GPUSkinningBetterList<GPUSkinningAnimEvent> events)
    {
        events.Clear();
        events.AddRange(clip.events);
    }

    // ---- Root motion

    /// <summary>Moves the model by the root bone's movement in this frame.</summary>
    protected void DoRootMotion(GPUSkinningFrame frame, float blend, bool doRotate)
    {
        if (frame is null)
            return;
        // The movement is the forward direction turned by the frame's delta, times the distance.
        // It must come before the turn below, which changes Forward.
        myTransform.Position +=
            Vector3.Transform(myTransform.Forward, frame.rootMotionDeltaPositionQ) * (frame.rootMotionDeltaPositionL * blend);
        if (doRotate)
            myTransform.Rotation *= frame.rootMotionDeltaRotation;
    }

    // ---- Joints

    /// <summary>Whether objects attached to joints follow the bones.</summary>
    public bool IsAttachParts
    {
        get => mIsAttachParts;
        set
        {
            mIsAttachParts = value;
            if (value)
                ConstructJoints();
            else
                DeleteInvalidJoints(mySceneObject.GetAllInChildren<GPUSkinningPlayerJoint>(inactive: true));
        }
    }

    void ConstructJoints()
    {
        if (mJoints is not null)
            return;
        var existing = mySceneObject.GetAllInChildren<GPUSkinningPlayerJoint>(inactive: true).ToList();
        foreach (var (index, bone) in mSkinResource.AnimationData.bones.Index())
        {
            if (!bone.isExposed)
                continue;
            // A joint found by its GUID is kept together with the objects attached to it. What
            // remains in the list belongs to no exposed bone and is deleted at the end.
            var joint = existing.Find(one => one.BoneGUID == bone.guid);
            if (joint == null)
                joint = new SceneObject(bone.name, myTransform).Add<GPUSkinningPlayerJoint>();
            existing.Remove(joint);
            joint.Init(index, bone.guid);
            (mJoints ??= []).Add(joint);
        }
        DeleteInvalidJoints(existing);
    }

    /// <summary>Deletes the joints. Objects attached to them stay with the model.</summary>
    void DeleteInvalidJoints(IEnumerable<GPUSkinningPlayerJoint> joints)
    {
        foreach (var joint in joints)
        {
            if (joint == null)
                continue;
            // SetParent changes the children, so the loop runs over a copy. The parts must leave
            // before the joint's object is destroyed, and end up at the model's origin.
            foreach (var part in joint.Transform.Children.ToArray())
            {
                part.SetParent(myTransform, keepWorld: true);
                part.LocalPosition = default;
            }
            Objects.DestroyNow(joint.Owner);
        }
    }

    /// <summary>Moves the joints to their bones, including a crossfade from another clip.</summary>
    protected void UpdateJoints(GPUSkinningFrame frame, GPUSkinningFrame before, float blend)
    {
        for (var i = 0; i < mJoints?.Count; i++)
        {
            if (mJoints[i] == null)
            {
                // Stepping back makes the loop visit the item that moves into this place.
                mJoints.RemoveAt(i--);
                continue;
            }
            var joint = mJoints[i];
            var place = PlaceOf(joint.BoneIndex, frame, IsRootOn);
            if (before is not null)
                place = Matrix4x4.Lerp(PlaceOf(joint.BoneIndex, before, mLastPlayedClip.rootMotionEnabled), place, blend);
            joint.Bone.LocalPosition = place.Translation;
            // Only the direction of the bone's X axis is followed, so a twist around that axis
            // isn't passed on.
            joint.Bone.LocalRotation = Maths.FromTo(Vector3.UnitX, Vector3.TransformNormal(Vector3.UnitX, place));
        }
    }

    Matrix4x4 PlaceOf(int bone, GPUSkinningFrame frame, bool rootOn)
    {
        var animation = mSkinResource.AnimationData;
        var place = animation.bones[bone].BindposeInv * frame.matrices[bone];
        // The shader gets the same inverse in UpdatePlayingData, so attached objects and the mesh
        // lose the root movement alike.
        return rootOn ? place * frame.RootMotionInv(animation.rootBoneIndex) : place;
    }

    protected GPUSkinningAnimatorBase(SceneObject attachToThisGo, GPUSkinningResource skinRes, bool bJoints)
    {
        // Without an object the resource stays null: Play then finds no clips and updates do
        // nothing.
        if (attachToThisGo == null)
            return;
        (mySceneObject, myTransform, mSkinResource) = (attachToThisGo, attachToThisGo.Transform, skinRes);
        mIsAttachParts = bJoints;
        if (bJoints)
            ConstructJoints();
    }
}

/// <summary>Updates that a model skips while it isn't visible.</summary>
public enum GPUSKinningCullingMode
{
    AlwaysAnimate,
    /// <summary>
    /// Shader values and joints wait until the model is visible, while root motion and events still
    /// follow each new frame of an update.
    /// </summary>
    CullUpdateTransforms,
    CullCompletely,
}

/// <summary>Component for an object that follows a bone.</summary>
public sealed class GPUSkinningPlayerJoint : Component
{
    [Field]
    string boneGUID = "";

    /// <summary>
    /// Index into the animation's bones and a frame's matrices. ConstructJoints sets it anew even
    /// for reused joints, which it matches by GUID.
    /// </summary>
    public int BoneIndex { get; private set; }
    public string BoneGUID => boneGUID;
    public Transform Bone => Transform;

    public void Init(int boneIndex, string boneGUID) => (BoneIndex, this.boneGUID) = (boneIndex, boneGUID);
}
