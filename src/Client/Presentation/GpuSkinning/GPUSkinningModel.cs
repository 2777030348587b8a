/*
 * Puts a precomputed animation on a model made of one or more meshes. One component holds the
 * animation, its matrix data and the settings; a mesh component finds it on its own object or the
 * parent, registers for a shared resource and builds its own animator from it. Init does nothing
 * once an animator exists, so an explicit call with data and the later start of the component
 * don't collide. From then on the mesh component passes the frame time to the animator, and it
 * unregisters when destroyed.
 */
namespace Vandor.Client;

/// <summary>Component with what all meshes of a model with precomputed animations have in common.</summary>
public sealed class GPUSkinningModelAnimation : GameBehaviour
{
    [Field]
    GPUSkinningAnimation mAnimationData;

    [Field]
    RawData mMatrixTexData;

    /// <summary>
    /// Init of a mesh copies the settings to its animator. A later change here reaches only
    /// animators that are made afterwards.
    /// </summary>
    [Field]
    bool mRootMotionEnabled,
        mLODEnabled = true;

    [Field]
    int mDefaultPlayingClipIndex;

    [Field]
    GPUSKinningCullingMode mCullingMode = GPUSKinningCullingMode.CullUpdateTransforms;
    readonly List<GPUSkinningModelMesh> modelMeshes = new(10);

    public GPUSkinningAnimation AnimationData
    {
        get => mAnimationData;
        set => mAnimationData = value;
    }
    public RawData MatrixTexData
    {
        get => mMatrixTexData;
        set => mMatrixTexData = value;
    }
    public bool RootMotionEnabled
    {
        get => mRootMotionEnabled;
        set => mRootMotionEnabled = value;
    }
    public bool LODEnabled
    {
        get => mLODEnabled;
        set => mLODEnabled = value;
    }
    public GPUSKinningCullingMode CullingMode
    {
        get => mCullingMode;
        set => mCullingMode = value;
    }
    public int DefaultPlayingClipIndex
    {
        get => mDefaultPlayingClipIndex;
        set => mDefaultPlayingClipIndex = value;
    }

    public void Register(GPUSkinningModelMesh modelMesh)
    {
        if (modelMesh != null && !modelMeshes.Contains(modelMesh))
            modelMeshes.Add(modelMesh);
    }

    public void Unregister(GPUSkinningModelMesh modelMesh) => modelMeshes.Remove(modelMesh);

    protected override void OnDestroyed() => (mAnimationData, mMatrixTexData) = (null, null);
}

/// <summary>Component for one mesh of a model with precomputed animations. If data is missing, nothing is shown.</summary>
public sealed class GPUSkinningModelMesh : GameBehaviour
{
    [Field]
    GPUSkinningMesh mMeshData;

    [Field]
    Material mMaterialData;

    [Field]
    bool mIsAttachParts;

    public GPUSkinningAnimator Animator { get; private set; }
    public GPUSkinningModelAnimation ModelAnimation { get; private set; }
    public GPUSkinningMesh MeshData => mMeshData;
    public Material MaterialData => mMaterialData;
    public bool IsAttachParts
    {
        get => mIsAttachParts;
        set
        {
            mIsAttachParts = value;
            if (Animator is not null)
                Animator.IsAttachParts = value;
        }
    }

    protected override void OnStarted() => Init();

    public void Init(GPUSkinningAnimation animData, GPUSkinningMesh meshData, Material materialData, RawData matrixTexData)
    {
        // The data goes to the shared animation component, so that has to be found first. Meshes
        // of the same model that are initialised later without data use it too.
        if (Animator is not null || !FindAnimation())
            return;
        (ModelAnimation.AnimationData, ModelAnimation.MatrixTexData) = (animData, matrixTexData);
        (mMeshData, mMaterialData) = (meshData, materialData);
        Init();
    }

    /// <summary>Looks for the animation on this object and on its parent.</summary>
    bool FindAnimation()
    {
        if (ModelAnimation == null)
            ModelAnimation = Get<GPUSkinningModelAnimation>();
        if (ModelAnimation == null && Transform.Parent.Is(out var parent))
            ModelAnimation = parent.Owner.Get<GPUSkinningModelAnimation>();
        return ModelAnimation != null;
    }

    public void Init()
    {
        if (Animator is not null || !FindAnimation())
            return;
        var model = ModelAnimation;
        GPUSkinningPlayerResourceManager.instance.Register(
            model.AnimationData,
            mMeshData,
            mMaterialData,
            model.MatrixTexData,
            this,
            out var resource
        );
        // Missing data gives no resource. Animator then stays null, and Init can be called again
        // when the data is there.
        if (resource is null)
            return;
        // The initialiser runs before Animator is assigned, so LODSettingChanged doesn't find this
        // model yet and picks the most detailed mesh.
        Animator = new(Owner, resource, mIsAttachParts)
        {
            RootMotionEnabled = model.RootMotionEnabled,
            LODEnabled = model.LODEnabled,
            CullingMode = model.CullingMode,
        };
        PlayDefault(Animator, model.AnimationData, model.DefaultPlayingClipIndex);
    }

    internal static void PlayDefault(GPUSkinningAnimator animator, GPUSkinningAnimation animation, int index)
    {
        // An index outside the array is clamped: with 3 clips, 7 plays clip 2 and -1 plays clip 0.
        if (animation.clips.Length > 0)
            animator.Play(animation.clips[Math.Clamp(index, 0, animation.clips.Length - 1)].name);
    }

    protected override void OnUpdate() => Animator?.Update(Clock.Delta);

    protected override void OnDestroyed()
    {
        (Animator, mMeshData, mMaterialData) = (null, null, null);
        // Unregistering the last model of a resource also destroys that resource.
        if (GPUSkinningPlayerResourceManager.IsCreated())
            GPUSkinningPlayerResourceManager.instance.Unregister(this);
    }
}
