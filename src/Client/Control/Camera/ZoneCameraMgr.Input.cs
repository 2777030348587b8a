/*
 * Collects drags and pinches through AddTouchInput and turns them, together with the movement
 * stick, into rotation and zoom of the view. UpdateTouchInput takes the collected sum and clears
 * it, while UpdateInput handles the stick. Both can switch the automatic view to the free one.
 * They share mTouchLifeTime, which a touch sets and which keeps the stick from tilting the view
 * back while it is above 0.
 */
namespace Vandor.Client;

// The player's input for the view: stick, drag and pinch.
public sealed partial class ZoneCameraMgr
{
    public override void SetTouchPressed(bool b) => mTouchInputPressed = b;

    public override bool IsTouchInputPressed() => mTouchInputPressed;

    public override Vector3 GetTouchInputValue() => mTouchInputValue;

    /// <summary>
    /// Y is flipped, and the sensitivity, limited to 0 to 1, gives a factor of 0.5 to 1.5 that
    /// applies to zooming too.
    /// </summary>
    public override void AddTouchInput(Vector3 v) =>
        mTouchInputValue = (mTouchInputValue + v * new Vector3(1, -1, 1)) * (0.5f + Maths.Clamp01(SettingUIOptions._cameraSensitivity));

    /// <summary>
    /// Only the camera's turn about the vertical axis is used, so its tilt can't point the movement
    /// into the ground. The result is a pure direction, without how far the stick is pushed.
    /// </summary>
    public override Vector3 GetPlayerMoveVector(Vector2 joystick) =>
        Maths.Unit(Vector3.Transform(new(joystick.X, 0, joystick.Y), Maths.Euler(0, GetCameraRotationY(), 0)));

    /// <summary>Turns the view slowly while my hero runs to the side. Returns true if it was turned by this or by the player.</summary>
    bool UpdateInput(MyJoystickMgr stick)
    {
        var turned = false;
        if (stick._isMoving && mCameraMode != eZoneCameraMode.D2Free)
        {
            if (stick._inputAxis.X != 0 && GetCurrentPlayer().Is(out var me) && me.IsState_Move())
            {
                mZoneCameraObj.AddRotation(
                    new(Clock.Delta * Maths.Unit(stick._inputAxis).X * mOwnerEntity._myEntityController.RotationSpeed * 2, 0)
                );
                turned = true;
            }
            // The |= matters: TiltToUsual has to run even if the view was already turned above,
            // which || would skip.
            if (mCameraMode == eZoneCameraMode.D3Free && mTouchLifeTime <= 0)
                turned |= TiltToUsual();
        }
        if (mCameraMode != eZoneCameraMode.D3Auto || !stick._isJoystickMoveDown)
            return turned;
        SetCameraMode(eZoneCameraMode.D3Free);
        SyncToD3Pivot();
        return true;
    }

    bool TiltToUsual()
    {
        var (usual, now) = (GetDefaultPivot_D3BackView(), mZoneCameraObj._pivotNow);
        var away = TiltOf(usual) - TiltOf(now);
        if (MathF.Abs(away) <= Short)
            return false;
        // The limit per frame makes the tilt glide back, and as the step is never larger than the
        // remaining angle, it doesn't overshoot.
        mZoneCameraObj.AddRotation(new(0, Math.Clamp(away, -TiltBack * Clock.Delta, TiltBack * Clock.Delta)));
        return true;
    }

    static float TiltOf(PivotParam pivot) => ZoneCameraObj.Signed(Maths.ToEuler(ZoneCameraUtil.CalcLookRotation(pivot.at - pivot.pos)).X);

    /// <summary>Applies drags and pinches. Returns true while the player touches the view.</summary>
    bool UpdateTouchInput()
    {
        var v = mTouchInputValue;
        // Cleared before any return, so input that the focus mode ignores isn't applied later.
        mTouchInputValue = default;
        if (mCameraMode == eZoneCameraMode.D3Focus || v == default && !mTouchInputPressed)
            return false;
        if (mCameraMode == eZoneCameraMode.D2Free)
            v.Y = 0;
        if (v == default && !mTouchInputPressed)
            return true;
        var flies = mCameraMode is eZoneCameraMode.D2Fly or eZoneCameraMode.D3Fly;
        if (!flies)
        {
            SyncToD3Pivot();
            if (mCameraMode == eZoneCameraMode.D3Auto)
                SetCameraMode(eZoneCameraMode.D3Free);
            // Set again on each call while the view is touched, even without movement, so the full
            // time starts at release.
            mTouchLifeTime = CameraConfig._touchFreezeTime;
        }
        if (v.X != 0 || v.Y != 0)
        {
            mZoneCameraObj.AddRotation(new(v.X / Runtime.Platform.Height * 360, v.Y / Runtime.Platform.Width * 360));
            if (!flies)
                SyncToD3Pivot();
        }
        if (v.Z != 0)
            Zoom(v.Z);
        return true;
    }

    void Zoom(float nearer)
    {
        var high = mCameraMode == eZoneCameraMode.D2Free;
        var view = high ? mD2Pivot : mD3Pivot;
        // Spreading the fingers lowers the rate, which brings the camera nearer. The wheel's input
        // was divided by ZoomSpeed * Clock.Delta in TouchCamera, so this product cancels out for
        // it.
        view.SetZoomRate(Math.Clamp(view._zoomRate - nearer * ZoomSpeed * Clock.Delta, NearestRate, 1));
        // The pivot is fetched after the rate is set, so that it already contains the new
        // distance.
        mZoneCameraObj.SetPivotImmediately(high ? GetDefaultPivot_D2Free() : GetDefaultPivot_D3Free());
    }

    /// <summary>
    /// Turns the view without changing the mode or starting the touch time; Z is ignored.
    /// </summary>
    public void ZoneCameraRotation(Vector3 v) => mZoneCameraObj.AddRotation(new(v.X, v.Y));
}
