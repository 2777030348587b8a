/*
 * Makes one material variant per state in InitMaterial; an animator then picks a variant, calls
 * Update for the loop clock and writes its own values with UpdatePlayingData. For visibility,
 * myModels, mCullingBounds and the spheres of the group run in parallel: the same index means the
 * same model, so Add and Remove must change them together. UpdateCullingBounds refreshes the
 * positions and starts the check, whose result comes back through the handler that switches mesh
 * and activity. After Destroy the resource can't be used any more.
 */
namespace Vandor.Client;

/// <summary>Guard that lets an action run only once in each frame.</summary>
public sealed class GPUSkinningExecuteOncePerFrame
{
    /// <summary>
    /// CanBeExecute only checks, so callers must also call MarkAsExecuted. The start value -1 makes
    /// the first check succeed even in frame 0.
    /// </summary>
    int frameCount = -1;

    public bool CanBeExecute() => frameCount != Clock.Frame;

    public void MarkAsExecuted() => frameCount = Clock.Frame;
}

/// <summary>Variant of a model's material, for one <see cref="GPUSkinningResource.MaterialState"/>.</summary>
public sealed class GPUSkinningMaterial
{
    public Material material;
    public readonly GPUSkinningExecuteOncePerFrame executeOncePerFrame = new();

    public void Destroy()
    {
        Objects.Destroy(material);
        material = null;
    }
}

/// <summary>Resources that all models of the same kind share: skeleton, materials, the clock of loops, and the visibility check.</summary>
public sealed class GPUSkinningResource(GPUSkinningAnimation animationData, GPUSkinningMesh meshData)
{
    /// <summary>Whether the present clip has root motion, and in a crossfade, whether the previous clip has it.</summary>
    public enum MaterialState
    {
        /// <summary>
        /// The values index both keywords and mMaterials, so their order must match keywords, and
        /// Count has to stay last as the number of variants.
        /// </summary>
        RootOn_BlendOff,
        RootOn_BlendOn_CrossFadeRootOn,
        RootOn_BlendOn_CrossFadeRootOff,
        RootOff_BlendOff,
        RootOff_BlendOn_CrossFadeRootOn,
        RootOff_BlendOn_CrossFadeRootOff,
        Count,
    }

    static readonly string[] keywords =
    [
        "ROOTON_BLENDOFF",
        "ROOTON_BLENDON_CROSSFADEROOTON",
        "ROOTON_BLENDON_CROSSFADEROOTOFF",
        "ROOTOFF_BLENDOFF",
        "ROOTOFF_BLENDON_CROSSFADEROOTON",
        "ROOTOFF_BLENDON_CROSSFADEROOTOFF",
    ];

    const string shaderPropID_GPUSkinning_TextureMatrix = "_GPUSkinning_TextureMatrix",
        shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame = "_GPUSkinning_TextureSize_NumPixelsPerFrame",
        shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation = "_GPUSkinning_FrameIndex_PixelSegmentation",
        shaderPropID_GPUSkinning_RootMotion = "_GPUSkinning_RootMotion",
        shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade = "_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade",
        shaderPropID_GPUSkinning_RootMotion_CrossFade = "_GPUSkinning_RootMotion_CrossFade";

    /// <summary>
    /// X, Y and Z hold a model's position and W its radius. The buffer grows by 100 items and can
    /// be longer than the list of models, so the group also gets a count.
    /// </summary>
    readonly GPUSkinningBetterList<Vector4> mCullingBounds = new(100);
    readonly GPUSkinningExecuteOncePerFrame mExecuteOncePerFrame = new();
    readonly List<GPUSkinningModelMesh> myModels = [];
    VisibilityGroup mCullingGroup;
    GPUSkinningMaterial[] mMaterials;

    /// <summary>Time of all looping clips, in seconds.</summary>
    public double Time { get; set; }
    public GPUSkinningAnimation AnimationData { get; private set; } = animationData;
    public GPUSkinningMesh MeshData { get; private set; } = meshData;
    public Texture MatrixTexData { get; set; }
    public IReadOnlyList<GPUSkinningModelMesh> MyModels => myModels;

    public void InitMaterial(Material originalMaterial)
    {
        if (mMaterials is not null)
            return;
        mMaterials = new GPUSkinningMaterial[(int)MaterialState.Count];
        for (var i = 0; i < mMaterials.Length; i++)
        {
            // Each state gets a copy, since keywords are set per material. The given material
            // stays unchanged.
            mMaterials[i] = new() { material = originalMaterial.Copy() };
            mMaterials[i].material.Name = keywords[i];
            EnableKeywords(i, mMaterials[i]);
        }
    }

    static void EnableKeywords(int ki, GPUSkinningMaterial mtrl)
    {
        // The copied material may already have some of these keywords switched on. Removing them
        // all first leaves exactly one.
        mtrl.material.Keywords.ExceptWith(keywords);
        mtrl.material.Keywords.Add(keywords[ki]);
    }

    public GPUSkinningMaterial GetMaterial(MaterialState state) => mMaterials[(int)state];

    /// <summary>Called by every model in every frame. Only the first call in a frame advances the clock.</summary>
    public void Update(float deltaTime, GPUSkinningMaterial materialData)
    {
        // The two guards differ in scope: if three models use one variant and two use another, the
        // clock advances once, while the texture and its size are set once on each of the two
        // materials.
        if (mExecuteOncePerFrame.CanBeExecute())
        {
            mExecuteOncePerFrame.MarkAsExecuted();
            Time += deltaTime;
        }
        if (!materialData.executeOncePerFrame.CanBeExecute())
            return;
        materialData.executeOncePerFrame.MarkAsExecuted();
        materialData.material.Textures[shaderPropID_GPUSkinning_TextureMatrix] = MatrixTexData;
        materialData.material.SetVector(
            shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame,
            new(AnimationData.textureWidth, AnimationData.textureHeight, AnimationData.PixelsPerFrame, 0)
        );
    }

    /// <summary>Sets the shader's values for the clip and frame that a model shows.</summary>
    public void UpdatePlayingData(
        PropertyBlock mpb,
        GPUSkinningClip playingClip,
        int frameIndex,
        GPUSkinningFrame frame,
        bool rootMotionEnabled,
        GPUSkinningClip lastPlayedClip,
        int frameIndex_crossFade,
        float crossFadeTime,
        float crossFadeProgress
    )
    {
        // These values go into the model's own property block, as models with the same material
        // can show different frames.
        mpb.Vectors[shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation] = new(frameIndex, playingClip.pixelSegmentation, 0, 0);
        mpb.Matrices[shaderPropID_GPUSkinning_RootMotion] = rootMotionEnabled
            ? frame.RootMotionInv(AnimationData.rootBoneIndex)
            : Matrix4x4.Identity;
        // Old crossfade values stay in the block. GetCurrentMaterial uses the same test and picks
        // a BLENDOFF variant in this case.
        if (!IsCrossFadeBlending(lastPlayedClip, crossFadeTime, crossFadeProgress))
            return;
        mpb.Matrices[shaderPropID_GPUSkinning_RootMotion_CrossFade] = lastPlayedClip.rootMotionEnabled
            ? lastPlayedClip.frames[frameIndex_crossFade].RootMotionInv(AnimationData.rootBoneIndex)
            : Matrix4x4.Identity;
        mpb.Vectors[shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade] = new(
            frameIndex_crossFade,
            lastPlayedClip.pixelSegmentation,
            CrossFadeBlendFactor(crossFadeProgress, crossFadeTime),
            0
        );
    }

    /// <summary>
    /// Example: 0.1 of 0.4 seconds gives 0.25. The fade time must be above 0, which callers ensure
    /// with IsCrossFadeBlending.
    /// </summary>
    public static float CrossFadeBlendFactor(float crossFadeProgress, float crossFadeTime) =>
        Maths.Clamp01(crossFadeProgress / crossFadeTime);

    /// <summary>
    /// Progress equal to the fade time still counts, so a fade can reach blend 1.
    /// </summary>
    public static bool IsCrossFadeBlending(GPUSkinningClip lastPlayedClip, float crossFadeTime, float crossFadeProgress) =>
        lastPlayedClip is not null && crossFadeTime > 0 && crossFadeTime >= crossFadeProgress;

    // ---- Visible models

    public void Add(GPUSkinningModelMesh model)
    {
        if (myModels.Contains(model))
            return;
        myModels.Add(model);
        AddCullingBounds();
    }

    /// <summary>Returns false if the model wasn't registered here.</summary>
    public bool Remove(GPUSkinningModelMesh model)
    {
        var index = myModels.IndexOf(model);
        if (index < 0)
            return false;
        myModels.RemoveAt(index);
        RemoveCullingBounds(index);
        return true;
    }

    void AddCullingBounds()
    {
        // Created with the first model, whose layer alone gives the mask: layer 8 becomes 256. Add
        // must have put that model into myModels already.
        mCullingGroup ??= new()
        {
            Distances = MeshData.lodDistances,
            Mask = 1 << myModels[0].Owner.Layer,
            Changed = OnLodCullingGroupOnStateChangedHandler,
        };
        // Adding can replace the buffer by a larger one, so the group must get it again
        // afterwards.
        mCullingBounds.Add(default);
        (mCullingGroup.Spheres, mCullingGroup.Count) = (mCullingBounds.buffer, myModels.Count);
    }

    void RemoveCullingBounds(int index)
    {
        mCullingBounds.RemoveAt(index);
        // Later models move down by one, so the group must drop the same index: the handler looks
        // the model up by it.
        mCullingGroup.Remove(index);
        (mCullingGroup.Spheres, mCullingGroup.Count) = (mCullingBounds.buffer, myModels.Count);
    }

    /// <summary>Updates which models are visible. They can't check that themselves, since invisible ones are inactive.</summary>
    public void UpdateCullingBounds()
    {
        // A model registers before it has an animator, so its sphere may lie at the origin at
        // first. The handler ignores such a model.
        for (var i = 0; i < myModels.Count; i++)
            mCullingBounds[i] = new(myModels[i].Animator?.Position ?? default, MeshData.sphereRadius);
        mCullingGroup?.Look();
    }

    void OnLodCullingGroupOnStateChangedHandler(int index, bool visible, int band)
    {
        var model = myModels[index];
        if (model.Animator is not { } animator)
            return;
        if (visible)
            SetLODMeshByDistanceIndex(band, animator);
        animator.Visible = visible;
        model.Owner.SetActive(visible);
    }

    /// <summary>
    /// Band 0 is the full mesh and band n the simpler mesh n - 1. Higher bands use the last one:
    /// band 5 with 2 simpler meshes gives lodMeshes[1].
    /// </summary>
    public void SetLODMeshByDistanceIndex(int index, GPUSkinningAnimatorBase animator) =>
        animator.SetLODMesh(
            index > 0 && MeshData.lodMeshes.Length > 0 ? MeshData.lodMeshes[Math.Min(index, MeshData.lodMeshes.Length) - 1] : MeshData.mesh
        );

    public void LODSettingChanged(GPUSkinningAnimatorBase animator)
    {
        // The index is -1 for a preview and while Init still builds the animator; band 0 is used
        // then, as with LOD switched off. For a model that is found, Add has already created the
        // group.
        var index = myModels.FindIndex(model => model.Animator == animator);
        SetLODMeshByDistanceIndex(animator.LODEnabled && index >= 0 ? mCullingGroup.BandOf(index) : 0, animator);
    }

    // ---- Cleaning up

    public void Destroy()
    {
        (AnimationData, MeshData) = (null, null);
        mCullingBounds.Release();
        DestroyCullingGroup();
        foreach (var material in mMaterials ?? [])
            material.Destroy();
        Objects.DestroyNow(MatrixTexData);
        MatrixTexData = null;
        myModels.Clear();
    }

    public void DestroyCullingGroup() => mCullingGroup = null;
}
