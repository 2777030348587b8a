/*
 * Shows one figure through one camera, one model holder and one clipping panel, which callers
 * reach by static methods. A caller first shows the figure at a position, which activates the
 * object and so attaches a render texture in OnEnabled. It then loads a model, which usually also
 * moves the camera, and sets the rotation last. Hiding releases the model and deactivates the
 * object, which detaches the texture but keeps it in _films. Methods that go through instance may
 * search the scene; those that read mInstance directly do nothing or rely on an earlier lookup.
 */
namespace Vandor.Client;

/// <summary>Renders the 3D figure that windows and popups show (hero, mount, pet or monster) into a texture. There is one figure at a time:
/// a window places it, loads it, rotates it, and must hide it when closing. The player turns it by dragging.</summary>
public sealed class UIModelObjRenderTextureMgr : Component
{
    /// <summary>
    /// Room enlarges the half size that FitCamera fits into view by 15 percent, as a margin. Flight
    /// is the delay between the flying and the landing animation.
    /// </summary>
    const float Room = 1.15f,
        Flight = 0.45f;
    const int Coarse = 1024;

    static UIModelObjRenderTextureMgr mInstance;

    static void ResetStatics() => mInstance = null;

    public Panel panel;

    Camera mUIModelCamera;
    ModelObjEx mUIModelObj;
    Panel mUIModelPanel;
    Picture mUIModelTexture;
    int mPannelDepthOri;

    // Render textures by size, reused whenever a figure is shown.
    readonly Dictionary<int, RenderTexture> _films = [];

    public static UIModelObjRenderTextureMgr instance
    {
        // Stays null while only templates or no such component are loaded, so callers check for
        // null.
        get
        {
            // The component's object starts inactive, so the component must be initialized here on first use.
            if (mInstance == null)
                foreach (var found in SceneObject.FindLoaded<UIModelObjRenderTextureMgr>())
                    if (!found.Owner.IsTemplate)
                        found.Initialize();
            return mInstance;
        }
    }

    public static bool IsCreated() => mInstance != null;

    public static bool IsShown => mInstance != null && mInstance.Owner.Active;

    /// <summary>Whether the figure is shown in that popup, and not in another one in front of it.</summary>
    public static bool IsShownIn(BasePopup popup) => IsShown && mInstance.mUIModelPanel.Among == popup.Get<Panel>();

    protected override void OnCreated() => Initialize();

    public void Initialize()
    {
        // OnCreated may call this again after the getter has already initialized the component.
        // Without this exit, SetShown(false) below would hide a figure that is just being shown.
        if (mInstance != null)
            return;
        mInstance = this;
        mUIModelCamera = Owner.GetInChildren<Camera>(inactive: true);
        mUIModelObj = Owner.GetInChildren<ModelObjEx>(inactive: true);
        mUIModelObj._Layer = mUIModelObj.Owner.Layer;
        mUIModelPanel = panel;
        mUIModelTexture = mUIModelPanel.GetInChildren<Picture>(inactive: true);
        // Show_UIModelObjRenderTexture overwrites the depth, so the first value is kept for
        // positions whose own depth is below 1.
        mPannelDepthOri = mUIModelPanel.Depth;
        mUIModelTexture.Get<TouchArea>().Dragged += static delta => Turn(delta.X);
        SetShown(false);
    }

    protected override void OnEnabled() => CreateSrcRTBySettting();

    protected override void OnDisabled() => DestroyRenderTexture();

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(mInstance, this))
            mInstance = null;
    }

    void SetShown(bool isShown)
    {
        Owner.SetActive(isShown);
        mUIModelPanel.Owner.SetActive(isShown);
    }

    // ---- The render texture

    public void CreateSrcRTBySettting()
    {
        // Any other quality gives 0, and then no texture is attached.
        var size = SettingUIOptions._graphicQuality switch
        {
            0 => 1024,
            1 or 2 => 1280,
            3 => 2048,
            _ => 0,
        };
        // No more pixels than the screen shows: a software renderer pays for each of them.
        var shown = mUIModelTexture.Height * Runtime.Platform.Height / UIRoot.Height;
        // Above 1024 screen pixels the quality's size is used, otherwise at most 1024. At quality
        // 3, a picture 900 high in a UI 720 high covers 1800 pixels on a 1440 screen and gets
        // 2048; on a 720 screen it covers 900 and gets 1024.
        if (size > 0)
            CreateSrcRenderTexture(Math.Min(size, shown > Coarse ? size : Coarse));
    }

    public bool CreateSrcRenderTexture(int texSize)
    {
        if (mUIModelTexture == null || mUIModelCamera == null)
            return false;
        // Camera and picture must share the same texture: one draws into it, the other displays
        // it.
        if (!_films.TryGetValue(texSize, out var film))
            _films[texSize] = film = new(texSize, texSize);
        (mUIModelCamera.Target, mUIModelTexture.Film) = (film, film);
        return true;
    }

    /// <summary>
    /// Only detaches the texture. It stays in _films, so the next showing at that size finds it
    /// again.
    /// </summary>
    public void DestroyRenderTexture()
    {
        if (mUIModelCamera != null)
            mUIModelCamera.Target = null;
        if (mUIModelTexture != null)
            mUIModelTexture.Film = null;
    }

    // ---- Showing and loading

    public static void Show_UIModelObjRenderTexture(Vector3 camPos, UIModelTexPos texPos)
    {
        if (instance == null)
            return;
        // The picture gets its size before SetShown, because activation runs
        // CreateSrcRTBySettting, which reads the picture's height to choose the texture size.
        var (panel, picture) = (mInstance.mUIModelPanel, mInstance.mUIModelTexture);
        (picture.Width, picture.Height) = ((int)texPos.mTextureSize.X, (int)texPos.mTextureSize.Y);
        mInstance.SetShown(true);
        panel.Transform.LocalPosition = new(texPos.mPannelPos, 0);
        panel.ClipArea = new(0, 0, texPos.mPannelSize.X, texPos.mPannelSize.Y);
        panel.Among = texPos.Popup;
        panel.Depth = texPos.mPannelDepth >= 1 ? texPos.mPannelDepth : mInstance.mPannelDepthOri;
        picture.Transform.LocalPosition = new(texPos.mTexturePos, 0);
        SetCamPosVector3(camPos);
    }

    /// <summary>Shows my hero as he looks now, at the place that the table gives for this window.</summary>
    public static void ShowMe(string keyName, bool forceHideCostume = false)
    {
        // This camera position remains only if the hero's class has no entity row; otherwise
        // loading the model sets the camera again.
        Show_UIModelObjRenderTexture(ConstUIModelTexPos.Key_UICameraPosDefault, new(keyName, GetCurrentPlayerClassId_Int()));
        LoadMyUICharModel(ConstModelObj.NewMyPartFullSet(forceHideCostume));
        SetUIModelRotation(ConstUIModelTexPos.Key_UIModelRotCharEquip);
    }

    public static void Show_UIModelObjRenderTexture_False()
    {
        // Reads mInstance, not instance, so that hiding never searches the scene for a figure that
        // was never shown.
        if (mInstance == null || !mInstance.Owner.Active)
            return;
        mInstance.mUIModelObj.ReleaseModel();
        mInstance.mUIModelObj.ModelPrefabClear();
        mInstance.SetShown(false);
    }

    public static bool LoadMyUICharModel(PartFullSet fullSet = null)
    {
        if (!GetRenderUIModelObj().Is(out var holder))
            return false;
        holder.LoadMyUICharModel(fullSet);
        SetCamPos(GetCurrentPlayerClassId_Int());
        return StandIdle();
    }

    public static bool LoadUICharModel(int classId, PartFullSet fullSet)
    {
        if (!GetRenderUIModelObj().Is(out var holder))
            return false;
        holder.LoadUICharModel(classId, fullSet);
        SetCamPos(classId);
        return StandIdle();
    }

    public static bool LoadUICharModel(
        int classId,
        List<ITEM_INFO> lstItem,
        List<ITEM_INFO> lstCollect,
        ModelCustomSet customSet,
        List<ITEM_INFO> lstCostume
    ) => LoadUICharModel(classId, ConstModelObj.NewPartFullSet(classId, lstItem, lstCollect, customSet, lstCostume, false));

    /// <param name="leapsIn">Whether the figure first flies and then lands.</param>
    public static bool LoadUIModel(TData_Entity entityData, bool leapsIn = false)
    {
        // Without an entity the previous model, camera and rotation stay as they are.
        if (!GetRenderUIModelObj().Is(out var holder) || entityData == null)
            return false;
        holder.LoadUIModel(entityData, false);
        SetCamPos(entityData);
        return StandIdle(leapsIn);
    }

    /// <summary>
    /// Last step of each load. It relies on mInstance, which the caller's GetRenderUIModelObj has
    /// just filled, and returns true even if no model came out of the load.
    /// </summary>
    static bool StandIdle(bool leapsIn = false)
    {
        var holder = mInstance.mUIModelObj;
        GUtilCore.SetLayer(holder.Owner, holder.Owner.Layer);
        if (holder._goModel == null)
            return true;
        if (!leapsIn)
        {
            holder._goModel.GetOrAdd<UIEntityController>();
            return true;
        }
        var figure = holder._goModel.GetOrAdd<UIEntityAnimator>();
        figure.FlyAnim();
        figure.Delay(figure.LandingAnim, Flight);
        return true;
    }

    // ---- The camera

    public static void SetCamPos(int classId) => SetCamPos(GExcelTableMgr.EntityTable.TryGetData(classId));

    /// <summary>Uses the camera position of the entity's table row. Without one, the camera moves back until the whole figure is
    /// visible.</summary>
    public static void SetCamPos(TData_Entity entityData)
    {
        if (entityData == null)
            return;
        // A row with all three coordinates at zero counts as having no position. Player classes
        // then get the default camera, other entities the fitted one.
        var place = new Vector3(entityData.UiCamPosX, entityData.UiCamPosY, entityData.UiCamPosZ);
        if (place != Vector3.Zero)
            SetCamPosVector3(place);
        else if (GExcelTableMgr.ClassTable.IsValidData(entityData.EntityID))
            SetCamPosVector3(ConstUIModelTexPos.Key_UICameraPosDefault);
        else if (mInstance != null)
            mInstance.FitCamera();
    }

    void FitCamera()
    {
        Bounds? all = null;
        foreach (var part in mUIModelObj.Owner.GetAllInChildren<MeshRenderer>())
        {
            if (part.Mesh == null)
                continue;
            // Use the mesh's own bounds: those of an animated body include every position it can reach, and are far too large.
            var (world, made) = (part.Transform.World, part.Mesh.Bounds);
            var box = new Bounds(Vector3.Transform(made.Center, world), made.Extents * part.Transform.Scale);
            if (all is { } known)
                known.Include(box);
            else
                known = box;
            // The pattern above yields a copy of the box, so the enlarged one has to be stored
            // back.
            all = known;
        }
        // With no mesh to measure, the camera keeps its place.
        if (all is not { } body)
            return;
        var centre = Transform.WorldToLocal(body.Center);
        // The diagonal of width and depth is used, so the figure still fits when the player turns
        // it. Extents of 3, 1 and 4 give a half size of 5.
        var half = Math.Max(body.Extents.Y, new Vector2(body.Extents.X, body.Extents.Z).Length());
        // Multiplying by pi/360 turns the field of view in degrees into half the angle in radians.
        // The last half is added so that the distance counts from the figure's front, not its
        // centre. A half size of 1 at 60 degrees gives 1.15 / 0.577 + 1, so z is about -2.99.
        SetCamPosVector3(new(0, centre.Y, -half * Room / MathF.Tan(mUIModelCamera.FieldOfView * MathF.PI / 360) - half));
    }

    public static void SetCamPosVector3(Vector3 vPos)
    {
        if (mInstance != null)
            mInstance.mUIModelCamera.Transform.LocalPosition = vPos;
    }

    // ---- The figure

    public static void SetUIModelRotation(Vector3 rot)
    {
        if (GetRenderUIModelObj().Is(out var holder))
            holder.Transform.LocalEuler = rot;
    }

    public static Vector3 GetUIModelRotation() =>
        GetRenderUIModelObj().Is(out var holder) ? holder.Transform.LocalEuler : ConstUIModelTexPos.Key_UIModelRotCharEquip;

    /// <summary>
    /// Half a degree per unit dragged: 100 to the right lowers the Y angle by 50.
    /// </summary>
    static void Turn(float dragged) => SetUIModelRotation(GetUIModelRotation() - new Vector3(0, dragged * 0.5f, 0));

    public static Transform GetUIModelTransform() => GetRenderUIModelObj().Is(out var holder) ? holder.Transform : null;

    public static ModelObjEx GetRenderUIModelObj() => instance == null ? null : mInstance.mUIModelObj;

    /// <summary>
    /// Has to come after showing the figure, which sets the panel's position from the table.
    /// </summary>
    public static void SetRenderTextureWorldPos(Vector3 pos)
    {
        if (instance != null)
            mInstance.mUIModelPanel.Transform.Position = pos;
    }
}
