/*
 * Builds a resource and an animator of its own from public fields, without the manager. Because no
 * model is registered with the resource, no visibility check runs and the mesh stays the full one.
 * Time comes from one of two sources: OnUpdate normally, or Update_Editor when IsEditorMode is
 * set.
 */
namespace Vandor.Client;

/// <summary>Preview of a model with precomputed animations, for authors of content. It shares no resources, and always shows the most
/// detailed mesh.</summary>
public sealed class GPUSkinningPreviewModel : GameBehaviour
{
    public GPUSkinningAnimation animData;
    public GPUSkinningMesh meshData;
    public Material materialData;
    public RawData textureRawData;
    public int defaultPlayingClipIndex;
    public bool rootMotionEnabled,
        lodEnabled = true;
    /// <summary>
    /// This class doesn't set Visible on the animator, so in another mode the shader values wait
    /// until a caller sets it.
    /// </summary>
    public GPUSKinningCullingMode cullingMode = GPUSKinningCullingMode.AlwaysAnimate;

    /// <summary>Whether a tool controls the time.</summary>
    public bool IsEditorMode;

    public GPUSkinningAnimator PlayerData { get; private set; }

    protected override void OnStarted()
    {
        Init();
        // A step of 0 shows the first frame, since OnUpdate does nothing in this mode.
        if (IsEditorMode)
            Update_Editor(0);
    }

    /// <summary>
    /// If a player exists, the fields change but the player keeps its data. Call DeletePlayer first
    /// to rebuild it.
    /// </summary>
    public void Init(GPUSkinningAnimation anim, GPUSkinningMesh mesh, Material mtrl, RawData textureRawData)
    {
        (animData, meshData, materialData, this.textureRawData) = (anim, mesh, mtrl, textureRawData);
        Init();
    }

    public void Init()
    {
        if (PlayerData is not null || animData is null || meshData is null || materialData is null || textureRawData is null)
            return;
        var resource = new GPUSkinningResource(animData, meshData)
        {
            MatrixTexData = GPUSkinningUtil.CreateTexture2D(textureRawData, animData),
        };
        resource.InitMaterial(materialData);
        PlayerData = new(Owner, resource, false)
        {
            IsEditorMode = IsEditorMode,
            RootMotionEnabled = rootMotionEnabled,
            LODEnabled = lodEnabled,
            CullingMode = cullingMode,
        };
        GPUSkinningModelMesh.PlayDefault(PlayerData, animData, defaultPlayingClipIndex);
    }

    protected override void OnUpdate()
    {
        if (!IsEditorMode)
            PlayerData?.Update(Clock.Delta);
    }

    public void Update_Editor(float deltaTime) => PlayerData?.Update_Editor(deltaTime);

    public void DeletePlayer() => PlayerData = null;

    protected override void OnDestroyed()
    {
        DeletePlayer();
        (animData, meshData, materialData, textureRawData) = (null, null, null, null);
    }
}
