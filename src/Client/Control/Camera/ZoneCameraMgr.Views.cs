namespace Vandor.Client;

// Choice of the view: from above or from behind, with or without the level, and control by this camera or another one.
public sealed partial class ZoneCameraMgr
{
    public enum eCameraDefaultType
    {
        None,
        D2View,
        D3View,
    }

    static readonly float[] D2Depths = [0.3f, 0.7f, 1];

    /// <summary>The player's own choice, saved while a zone prescribes its view.</summary>
    static eCameraDefaultType mCameraDefaultBackup;

    /// <summary>Whether the player has chosen the view from above.</summary>
    static bool _isHigh;

    const string CAMERA_2D_COLLISION = "Camera2DCollision";

    int mGameCullingMask,
        mHideCullingMask;
    ClearMode mGameClearFlags = ClearMode.Nothing;
    Color mGameBackground;
    bool bIsHandlingCamera = true;
    float _aspect;

    public bool IsHandlingCam => bIsHandlingCamera;

    public override void ViewModeChange(bool bIs3dView)
    {
        _isHigh = !bIs3dView;
        // Forget the entity that was focused before the view from above.
        if (mCameraMode == eZoneCameraMode.D2Free)
            (mFocusEntity, mFocusEntityHeight) = (null, 0);
        var flies = GetCurrentPlayer().Is(out var me) && me.IsState_Flying();
        if (!bIs3dView)
            SetCameraMode(flies ? eZoneCameraMode.D2Fly : eZoneCameraMode.D2Free);
        else if (mFocusEntity != null)
            SetD3FocusMode(mFocusEntity);
        else
            SetCameraMode(flies ? eZoneCameraMode.D3Fly : eZoneCameraMode.D3Free);
    }

    public override void NewZoneCameraSet()
    {
        var (high, remembered) = (_isHigh, mCameraDefaultBackup);
        if (GExcelTableMgr.ZoneTable.TryGetData(GetCurrentZoneID()) is { CameraDefaultType: >= 1 } row)
        {
            // After a new login in such a zone, the present view is the zone's, not the player's choice.
            if (remembered == eCameraDefaultType.None)
                mCameraDefaultBackup = high ? eCameraDefaultType.D2View : eCameraDefaultType.D3View;
            Show(row.CameraDefaultType != 1);
        }
        else if (remembered == eCameraDefaultType.None)
            Show(high);
        else
        {
            mCameraDefaultBackup = eCameraDefaultType.None;
            Show(remembered == eCameraDefaultType.D2View);
        }
    }

    void Show(bool high)
    {
        Screen.MarkView(high);
        if (high == IsD3View())
            ViewModeChange(!high);
    }

    public void SetD2CameraZoomRateByDepth(int nDepth)
    {
        if (nDepth < 0 || nDepth >= D2Depths.Length || mCameraMode != eZoneCameraMode.D2Free)
            return;
        mD2Pivot.SetZoomRate(D2Depths[nDepth]);
        mZoneCameraObj.SetPivotImmediately(GetDefaultPivot_D2Free());
    }

    /// <summary>Whether walls push the camera closer to my hero. The player can turn this off for the view from above.</summary>
    public bool IsCollisionOn() => mCameraMode != eZoneCameraMode.D2Free || mIsToggleCollision;

    public static bool mIsToggleCollision
    {
        get => Preferences.GetInt(CAMERA_2D_COLLISION, 1) > 0;
        set
        {
            Preferences.Set(CAMERA_2D_COLLISION, value ? 1 : 0);
            Preferences.Save();
        }
    }

    public override void HideMap(bool bHide)
    {
        var camera = _currentCamera;
        if (camera == null)
            return;
        mIsHideMap = bHide;
        var sleeps = PowerSavingMgr.IsSaving;
        if (bHide)
        {
            if (mGameCullingMask == 0)
                (mGameClearFlags, mGameBackground, mGameCullingMask) = (
                    camera.Clear,
                    camera.Background,
                    PowerSavingMgr.instance.GetSavedCamCulMask(camera)
                );
            if (mHideCullingMask == 0)
                mHideCullingMask = Layers.Mask("TransparentFX", "Player", "Mob", "NPC", "Effect", "Pet");
            (camera.Clear, camera.Background, camera.Mask) = (ClearMode.Color, Color.Black, mHideCullingMask);
        }
        else if (mGameCullingMask != 0)
            (camera.Clear, camera.Background, camera.Mask) = (mGameClearFlags, mGameBackground, mGameCullingMask);
        if (!sleeps || camera.Mask == 0)
            return;
        PowerSavingMgr.instance.SetSavedCamCulMask(camera, camera.Mask);
        camera.Mask = 0;
    }

    /// <summary>Gives control to another camera. This one stays where it is until it takes control again.</summary>
    public void ReleaseCameraHandle() => bIsHandlingCamera = false;

    public void TakeCameraHandle()
    {
        if (bIsHandlingCamera)
            return;
        bIsHandlingCamera = true;
        if (mZoneCameraObj != null)
            mZoneCameraObj.OnProcessTakeHandle();
    }

    public void UpdateResolution()
    {
        if (mD3Pivot is not null)
            mD3Pivot = MakeD3Pivot();
        if (mZoneCameraObj != null)
            mZoneCameraObj.UpdateResolution();
    }

    // Adjusts the camera when the player changes the shape of the window.
    void WatchResolution()
    {
        var aspect = ResolutionManager.DeviceNTargetAspectRatio;
        if (aspect == _aspect)
            return;
        _aspect = aspect;
        UpdateResolution();
    }
}
