namespace Vandor.Client;

/// <summary>Interface of the zone's camera for the rest of the client. Without a camera all calls do nothing.</summary>
public abstract class ZoneCameraCore : Component
{
    public const float DEFAULT_DAMPING_TIME = 0.1f;

    protected static ZoneCameraCore mInstance;

    static void ResetStatics() => mInstance = null;

    protected eZoneCameraMode mCameraMode = eZoneCameraMode.D3Free;
    protected bool mIsHideMap;

    public static ZoneCameraCore instance => mInstance != null ? mInstance : mInstance = GUtilCore.GlobalFind<ZoneCameraCore>();
    public static bool _isCreated => mInstance != null;

    public eZoneCameraMode _zoneCameraMode => mCameraMode;
    public bool _isHideMap => mIsHideMap;

    public bool IsCameraMode(eZoneCameraMode mode) => mCameraMode == mode;

    public bool IsD3View() => IsD3View(mCameraMode);

    public static bool IsD3View(eZoneCameraMode camMode) => camMode != eZoneCameraMode.D2Free;

    protected override void OnDestroyed() => OnDestroySelf();

    public virtual void OnDestroySelf() => mInstance = null;

    public virtual void SetCameraMode(eZoneCameraMode newMode) { }

    public virtual Camera _currentCamera => null;
    public virtual Transform _currentCameraTransform => null;
    public virtual Vector3 _ownerEntityHeadPos => default;

    public virtual void InitializeCamera() { }

    public virtual void SetTouchPressed(bool b) { }

    /// <summary>Adds input of the player: a drag in pixels (x, y) and the change of distance between two fingers (z).</summary>
    public virtual void AddTouchInput(Vector3 v) { }

    /// <summary>Keeps the view as it is for a while.</summary>
    public virtual void SetCameraTouchFree() { }

    public virtual void SetCameraSkillBackView(bool bBackView, bool bIgnoreTouchFree) { }

    public virtual Vector3 GetCameraWorldPos() => default;

    /// <summary>Direction in the world for a direction of the stick: forward is where the camera looks.</summary>
    public virtual Vector3 GetPlayerMoveVector(Vector2 joystick) => default;

    public virtual void SetOwnerEntity(BaseAIEntity entity) { }

    public virtual void ResetToBackView(float tmBlend) { }

    public virtual void ResetToBackView2D(float tmBlend) { }

    public virtual void ResetToBackView3D(float tmBlend) { }

    public virtual void ResetToBackVeiwFly3D(bool bCamX, bool bCamY) { }

    public virtual void PlayCameraAnim(string animHashName) { }

    public virtual void PlayShakeCameraAnim(string animHashName) { }

    public virtual void ViewModeChange(bool bIs3dView) { }

    /// <summary>Hides the level, so that only the fighters are visible on a black background.</summary>
    public virtual void HideMap(bool bHide) { }

    public virtual float GetCameraRotationY() => 0;

    public virtual void SetDampingTimeValue(float v) { }

    public virtual float GetDampingTimeValue() => DEFAULT_DAMPING_TIME;

    public virtual void SetFadePivotMode(eFadePivotMode fadeMode, float fadeTime) { }

    public virtual void SetPivotFadeToZeroImmediately() { }

    public virtual eFadePivotMode GetFadePivotMode() => eFadePivotMode.None;

    public virtual void StopMainAnimator() { }

    /// <summary>Keeps my hero and the given entity in view; null ends this.</summary>
    public virtual void SetD3FocusMode(BaseEntity entity) { }

    public virtual void SetD3FlyMode() { }

    public virtual void SetOwnerBackView(bool bBackView) { }

    public virtual void NewZoneCameraSet() { }

    public virtual void RefreshMyPlayer() { }

    public virtual bool IsTouchInputPressed() => false;

    public virtual Vector3 GetTouchInputValue() => default;

    public virtual bool IsOption_CameraShakeOn() => true;

    public virtual bool IsOption_CameraAniOn() => true;

    public virtual bool IsOption_CameraSkillOn() => true;
}
