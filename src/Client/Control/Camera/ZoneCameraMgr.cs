/*
 * Decides which pivot, a camera position with its look-at point, the camera object should head
 * for. OnCreated finds that object, and InitializeCamera must then succeed once, with a loaded
 * config, pivots and a hero, before OnLateUpdate does more than watch the window's shape. After
 * that, input, the focused entity and auto play choose the mode in mCameraMode, and SetCameraMode
 * starts the matching move. mD3ViewOldX carries the tilt from one mode to the next, while
 * mTouchLifeTime and mSkillLifeTime hold back the automatic view after a touch or a skill.
 */
namespace Vandor.Client;

/// <summary>Manager of the zone's camera. It turns and zooms the view by the player's input, follows my hero automatically if the player
/// doesn't steer it, and keeps large enemies in view. It runs after all entities have moved, and <see cref="ZoneCameraObj"/> then places
/// the camera.</summary>
[UpdateOrder(-50)]
public sealed partial class ZoneCameraMgr : ZoneCameraCore
{
    public const float ZoomSpeed = 10;
    /// <summary>
    /// WithoutSkill is the time since the last skill cast that UpdateAutoView waits for. Short is a
    /// squared length: 0.001 means about 0.03 units between hero and focused entity, below which no
    /// yaw is taken from their direction.
    /// </summary>
    const float WithoutSkill = 5,
        TiltBack = 10,
        NearestRate = 0.1f,
        Short = 0.001f;

    static ZoneCameraMgr mZoneCameraMgr;

    /// <summary>
    /// MakePivots fills just those pivots that are null, so clearing them brings back the default
    /// zoom rates from CameraConfig when it next runs.
    /// </summary>
    static void ResetStatics() => (mZoneCameraMgr, mD2Pivot, mD3Pivot, mD3FocusPivot) = (null, null, null, null);

    static void ForgetHero() => (_isHigh, mCameraDefaultBackup) = (false, eCameraDefaultType.None);

    ZoneCameraObj mZoneCameraObj;
    BaseAIEntity mOwnerEntity;
    BaseEntity mFocusEntity;
    /// <summary>
    /// mOwnerEntityHeadPos is an offset from the hero's position with just Y filled, not a place in
    /// the world: feet at 10 and head at 11.6 give (0, 1.6, 0).
    /// </summary>
    Vector3 mOwnerEntityHeadPos,
        mTouchInputValue;
    /// <summary>
    /// Both life times count down to 0 in OnLateUpdate, and a value above 0 keeps UpdateAutoView
    /// from starting the automatic view.
    /// </summary>
    float mFocusEntityHeight,
        mTouchLifeTime,
        mSkillLifeTime;
    bool mInit,
        mTouchInputPressed;

    public static ZoneCameraMgr _mgr => mZoneCameraMgr;
    public BaseEntity _focusEntity => mFocusEntity;
    public override Camera _currentCamera => mZoneCameraObj == null ? null : mZoneCameraObj._camera;
    public override Transform _currentCameraTransform => _currentCamera == null ? null : _currentCamera.Transform;
    public override Vector3 _ownerEntityHeadPos => mOwnerEntityHeadPos;

    public override Vector3 GetCameraWorldPos() => mZoneCameraObj == null ? default : mZoneCameraObj.GetCameraWorldPos();

    public override float GetCameraRotationY() => mZoneCameraObj == null ? 0 : mZoneCameraObj.GetRotationY();

    // ---- The followed entity

    protected override void OnCreated()
    {
        mZoneCameraMgr = this;
        mInstance = this;
        mZoneCameraObj = Owner.GetInChildren<ZoneCameraObj>(inactive: true);
        if (mZoneCameraObj == null)
            GLog.MustLog("존 카메라 오브젝트가 없슴");
        _aspect = ResolutionManager.DeviceNTargetAspectRatio;
        (mTouchLifeTime, mSkillLifeTime) = (CameraConfig._touchFreezeTime, CameraConfig._touchFreezeTime);
    }

    public override void OnDestroySelf()
    {
        base.OnDestroySelf();
        mZoneCameraMgr = null;
    }

    /// <summary>
    /// Can be called again until it succeeds: without a hero it returns before mInit is set, and
    /// SetOwnerEntity tries it on each run. Once mInit is set, further calls do nothing.
    /// </summary>
    public override void InitializeCamera()
    {
        if (mInit || mZoneCameraObj == null)
            return;
        if (!CameraConfig._isLoaded)
            CameraConfig.Load();
        MakePivots();
        mOwnerEntity = GetCurrentPlayer();
        if (mOwnerEntity == null)
            return;
        mInit = true;
        mZoneCameraObj.SetEyeEntity(mOwnerEntity);
        // SyncToD3Pivot reads the tilt back from the camera object, so the pivot must be set
        // first. The mode is then assigned directly, because SetCameraMode would start another
        // move.
        mZoneCameraObj.SetPivotImmediately(GetDefaultPivot_D3BackView());
        SyncToD3Pivot();
        mCameraMode = eZoneCameraMode.D3Free;
    }

    public override void SetOwnerEntity(BaseAIEntity entity)
    {
        if (entity != null && entity._myEntityController != null)
        {
            mOwnerEntity = entity;
            var head = GameObjectUtils.ShallowFindChildWithName(entity.Transform, "Head");
            mOwnerEntityHeadPos = new(0, (head == null ? entity.HeadPos : head.Position).Y - entity.Pos.Y, 0);
            if (mZoneCameraObj != null)
                mZoneCameraObj.SetEyeEntity(entity);
        }
        InitializeCamera();
    }

    public override void RefreshMyPlayer()
    {
        if (GetCurrentPlayer().Is(out var me))
            mOwnerEntity = me;
        if (mZoneCameraObj != null && mOwnerEntity != null)
            mZoneCameraObj.SetEyeEntity(mOwnerEntity);
    }

    // ---- Modes

    void Blend(PivotParam pivot, float time) => mZoneCameraObj.SetTimePivot(pivot, time);

    public override void SetCameraMode(eZoneCameraMode newMode)
    {
        var old = mCameraMode;
        // Stored before the check, so the mode also counts when no camera object exists. D2Fly
        // ends there and leaves the current pivot as it is.
        mCameraMode = newMode;
        if (mZoneCameraObj == null || newMode == eZoneCameraMode.D2Fly)
            return;
        var rig = mZoneCameraObj;
        rig.mIsOwnerBackView = newMode == eZoneCameraMode.D3Auto;
        switch (newMode)
        {
            case eZoneCameraMode.D2Free:
                var high = GetDefaultPivot_D2Free();
                SetDampingTimeValue(0);
                Blend(high, CameraConfig._viewChangeTime);
                break;
            case eZoneCameraMode.D3Free:
                mAutoRotX.Clear();
                SetDampingTimeValue(0);
                // D3Free builds its position from mD3ViewOldX. After D2Free or D3Fly it starts
                // level at 0; after D3Auto or D3Focus the stored tilt is kept, so that the view
                // goes on from there.
                if (old is eZoneCameraMode.D2Free or eZoneCameraMode.D3Fly)
                    mD3ViewOldX = 0;
                if (old == eZoneCameraMode.D2Free)
                    Blend(GetDefaultPivot_D3BackView(), CameraConfig._viewChangeTime);
                else
                    rig.SetPivot(GetDefaultPivot_D3Free(), DEFAULT_DAMPING_TIME);
                break;
            case eZoneCameraMode.D3Auto:
                mAutoRotX.Clear();
                rig.SetPivot(GetDefaultPivot_D3Auto(), CameraConfig._dampingTime);
                break;
            case eZoneCameraMode.D3Focus:
                // No goal is computed here, since hero and entity can both move:
                // GetDefaultPivot_D3Focus works from their present positions, and a pivot taken
                // now would soon be out of date.
                Blend(default, CameraConfig._focusViewChangeTime);
                SetDampingTimeValue(CameraConfig._focusViewDampingTime);
                break;
            case eZoneCameraMode.D3Fly:
                rig.SetPivot(GetDefaultPivot_D3Fly(false, false), CameraConfig._focusViewDampingTime);
                break;
        }
    }

    public override void SetD3FlyMode() => SetCameraMode(eZoneCameraMode.D3Fly);

    public override void SetD3FocusMode(BaseEntity entity)
    {
        // Asking again for the entity already in focus must not restart the blend. The mode is
        // compared as well, because Reset changes the mode but leaves mFocusEntity set, and the
        // same entity can then be focused anew.
        if (entity != null && entity == mFocusEntity && mCameraMode == eZoneCameraMode.D3Focus)
            return;
        // A null entity, the D2Free view or an id without a row in EntityTable falls through to
        // the code below, which ends the focus.
        if (entity != null && mCameraMode != eZoneCameraMode.D2Free && GExcelTableMgr.EntityTable.TryGetData(entity._entityId) is { } row)
        {
            (mFocusEntity, mFocusEntityHeight) = (entity, row.PickSizeY);
            SetCameraMode(eZoneCameraMode.D3Focus);
            return;
        }
        (mFocusEntity, mFocusEntityHeight) = (null, 0);
        if (mCameraMode == eZoneCameraMode.D3Focus)
            SetCameraMode(eZoneCameraMode.D3Free);
    }

    // ---- View from behind

    public override void ResetToBackView(float tmBlend)
    {
        if (mCameraMode == eZoneCameraMode.D2Free)
            ResetToBackView2D(tmBlend);
        else
            ResetToBackView3D(tmBlend);
    }

    public override void ResetToBackView2D(float tmBlend) => Reset(eZoneCameraMode.D2Free, tmBlend);

    public override void ResetToBackView3D(float tmBlend) => Reset(eZoneCameraMode.D3Free, tmBlend);

    /// <summary>
    /// Assigns the mode directly, because SetCameraMode would start a move with its own duration.
    /// Here tmBlend decides: above 0 the camera glides behind the hero, at 0 or below it jumps
    /// there.
    /// </summary>
    void Reset(eZoneCameraMode mode, float tmBlend)
    {
        mCameraMode = mode;
        mD3ViewOldX = 0;
        mAutoRotX.Clear();
        if (mZoneCameraObj == null || !mInit)
            return;
        mZoneCameraObj.mIsOwnerBackView = false;
        var pivot = mode == eZoneCameraMode.D2Free ? GetDefaultPivot_D2BackView() : GetDefaultPivot_D3BackView();
        if (tmBlend > 0)
            mZoneCameraObj.SetPivot(pivot, tmBlend);
        else
            mZoneCameraObj.SetPivotImmediately(pivot);
    }

    public override void ResetToBackVeiwFly3D(bool bCamX, bool bCamY)
    {
        if (mZoneCameraObj != null)
            mZoneCameraObj.SetPivotImmediately(GetDefaultPivot_D3Fly(bCamX, bCamY));
    }

    /// <summary>
    /// Acts in D3Focus and D3Free and leaves the other modes alone; false has no effect. Both moves
    /// take half the usual time.
    /// </summary>
    public override void SetOwnerBackView(bool bBackView)
    {
        if (!bBackView || mZoneCameraObj == null)
            return;
        if (mCameraMode == eZoneCameraMode.D3Focus)
        {
            mZoneCameraObj.mIsOwnerBackView = false;
            Blend(default, CameraConfig._focusViewChangeTime * 0.5f);
            SetDampingTimeValue(CameraConfig._focusViewDampingTime);
        }
        else if (mCameraMode == eZoneCameraMode.D3Free)
        {
            mZoneCameraObj.mIsOwnerBackView = false;
            mAutoRotX.Clear();
            SetDampingTimeValue(0);
            mD3ViewOldX = 0;
            Blend(GetDefaultPivot_D3BackView(), CameraConfig._viewChangeTime * 0.5f);
        }
    }

    public override void SetCameraSkillBackView(bool bBackView, bool bIgnoreTouchFree)
    {
        // Ignoring the touch also clears its timer, so it no longer holds back the automatic view
        // either. Otherwise a touch whose timer is still running wins over the skill.
        if (bIgnoreTouchFree)
            mTouchLifeTime = 0;
        else if (mTouchLifeTime > 0)
            return;
        if (mCameraMode == eZoneCameraMode.D2Free || mZoneCameraObj == null)
            return;
        if (mCameraMode is not (eZoneCameraMode.D3Free or eZoneCameraMode.D3Focus))
            SetCameraMode(eZoneCameraMode.D3Free);
        if (bBackView && IsOption_CameraSkillOn())
            Blend(GetDefaultPivot_D3BackView(), CameraConfig._skillBackviewTime);
        // Started even if bBackView or the option kept the camera from turning, so that the
        // automatic view waits after the skill in that case too.
        mSkillLifeTime = CameraConfig._touchFreezeTime;
    }

    public override void SetCameraTouchFree()
    {
        if (mCameraMode is not (eZoneCameraMode.D2Free or eZoneCameraMode.D3Free or eZoneCameraMode.D3Focus))
            SetCameraMode(eZoneCameraMode.D3Free);
        mTouchLifeTime = CameraConfig._touchFreezeTime;
    }

    // ---- Damping, camera animations and options

    public override void SetDampingTimeValue(float v)
    {
        if (mZoneCameraObj != null)
            mZoneCameraObj.SetDampingTimeValue(v);
    }

    public override float GetDampingTimeValue() => mZoneCameraObj == null ? DEFAULT_DAMPING_TIME : mZoneCameraObj.mDampingTimeCur;

    public override void PlayCameraAnim(string animHashName)
    {
        if (mZoneCameraObj != null && IsOption_CameraAniOn())
            mZoneCameraObj.PlayCameraAnim(animHashName);
    }

    public override void PlayShakeCameraAnim(string animHashName)
    {
        if (mZoneCameraObj != null && IsOption_CameraShakeOn())
            mZoneCameraObj.PlayShakeCameraAnim(animHashName);
    }

    public override void SetFadePivotMode(eFadePivotMode fadeMode, float fadeTime)
    {
        if (mZoneCameraObj != null)
            mZoneCameraObj.SetFadePivotMode(fadeMode, fadeTime);
    }

    public override void SetPivotFadeToZeroImmediately()
    {
        if (mZoneCameraObj != null)
            mZoneCameraObj.SetPivotFadeToZeroImmediately();
    }

    public override eFadePivotMode GetFadePivotMode() => mZoneCameraObj == null ? eFadePivotMode.None : mZoneCameraObj.mFadePivotMode;

    public override void StopMainAnimator()
    {
        if (mZoneCameraObj != null)
            mZoneCameraObj.StopMainAnimator();
    }

    public override bool IsOption_CameraShakeOn() => SettingUIOptions._camera_Shake;

    public override bool IsOption_CameraAniOn() => SettingUIOptions._camera_Ani;

    public override bool IsOption_CameraSkillOn() => SettingUIOptions._camera_Skill;

    // ---- Update in each frame

    protected override void OnLateUpdate()
    {
        // Stands before the check, so that the pivot fits a changed window even while another
        // camera has control.
        WatchResolution();
        if (!bIsHandlingCamera || mOwnerEntity == null || mZoneCameraObj == null || !mInit)
            return;
        // A dead entity goes back to its pool, far away from here, and may soon be reused as another one.
        if (mFocusEntity != null && !mFocusEntity.Owner.ActiveInHierarchy)
            SetD3FocusMode(null);
        var stick = MyJoystickMgr.instance;
        if (mCameraMode == eZoneCameraMode.D3Auto && (stick._isMoving || MyNavMgr.instance.isNavRun))
            mAutoRotX.UpdateRotX(mOwnerEntity.Pos);
        var turned = UpdateInput(stick);
        mTouchLifeTime = Math.Clamp(mTouchLifeTime - Clock.Delta, 0, CameraConfig._touchFreezeTime);
        mSkillLifeTime = Math.Clamp(mSkillLifeTime - Clock.Delta, 0, CameraConfig._touchFreezeTime);
        // Ignore drags while the camera is changing to another view, and don't add them up until then.
        if (mZoneCameraObj._isTimePivot)
            mTouchInputValue = default;
        var dragged = !mZoneCameraObj._isTimePivot && UpdateTouchInput();
        // The automatic view is skipped in just one case: UpdateInput returned true, no drag took
        // place and no timed move is running.
        if (!turned || dragged || mZoneCameraObj._isTimePivot)
            UpdateAutoView(stick);
        mZoneCameraObj.UpdateCamObj();
    }

    void UpdateAutoView(MyJoystickMgr stick)
    {
        var auto = AutoPlayMgr.instance;
        if (auto.autoMode is eAutoMode.Quest or eAutoMode.DungeonQuest or eAutoMode.Journey)
        {
            if (mCameraMode is eZoneCameraMode.D2Free or eZoneCameraMode.D3Focus || mTouchLifeTime > 0 || mSkillLifeTime > 0)
                return;
            // With the timers run out, the stick at rest and the last skill cast at 100, this is
            // false at 104, so D3Auto is left below, and true at 106, so D3Auto starts or goes on.
            if (!stick._isMoving && Clock.Real - auto.lastSkillCastTime > WithoutSkill)
            {
                // SetCameraMode clears mAutoRotX, so calling it again in each frame would wipe out
                // the tilt kept there.
                if (mCameraMode != eZoneCameraMode.D3Auto)
                    SetCameraMode(eZoneCameraMode.D3Auto);
                return;
            }
        }
        if (mCameraMode == eZoneCameraMode.D3Auto)
            LeaveAutoView();
    }

    void LeaveAutoView()
    {
        // The order matters: this stores the present tilt in mD3ViewOldX, from which D3Free then
        // builds its pivot. The other way round the camera would head for an older tilt.
        SyncToD3Pivot();
        SetCameraMode(eZoneCameraMode.D3Free);
    }
}

public enum eZoneCameraMode
{
    D2Free,
    D2Fly,
    D3Free,
    D3Auto,
    D3Focus,
    D3Fly,
}
