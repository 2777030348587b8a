namespace Vandor.Client;

/// <summary>What the game asks of the zone's camera. Until there is one, nothing happens and nothing is seen.</summary>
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

    /// <summary>A drag in pixels, and how far two fingers spread.</summary>
    public virtual void AddTouchInput(Vector3 v) { }

    /// <summary>The view stays for a while as it is.</summary>
    public virtual void SetCameraTouchFree() { }

    public virtual void SetCameraSkillBackView(bool bBackView, bool bIgnoreTouchFree) { }

    public virtual Vector3 GetCameraWorldPos() => default;

    /// <summary>Where a stick leads: forward is where the camera looks.</summary>
    public virtual Vector3 GetPlayerMoveVector(Vector2 joystick) => default;

    public virtual void SetOwnerEntity(BaseAIEntity entity) { }

    public virtual void ResetToBackView(float tmBlend) { }

    public virtual void ResetToBackView2D(float tmBlend) { }

    public virtual void ResetToBackView3D(float tmBlend) { }

    public virtual void ResetToBackVeiwFly3D(bool bCamX, bool bCamY) { }

    public virtual void PlayCameraAnim(string animHashName) { }

    public virtual void PlayShakeCameraAnim(string animHashName) { }

    public virtual void ViewModeChange(bool bIs3dView) { }

    /// <summary>Shows only who fights, before black.</summary>
    public virtual void HideMap(bool bHide) { }

    public virtual float GetCameraRotationY() => 0;

    public virtual void SetDampingTimeValue(float v) { }

    public virtual float GetDampingTimeValue() => DEFAULT_DAMPING_TIME;

    public virtual void SetFadePivotMode(eFadePivotMode fadeMode, float fadeTime) { }

    public virtual void SetPivotFadeToZeroImmediately() { }

    public virtual eFadePivotMode GetFadePivotMode() => eFadePivotMode.None;

    public virtual void StopMainAnimator() { }

    /// <summary>Frames me and him; nobody ends it.</summary>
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
