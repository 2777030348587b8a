namespace Vandor.Client;

// Positions of the camera for each view.
public sealed partial class ZoneCameraMgr
{
    // Static, so that the zoom stays the same in the next zone.
    static PivotInfo mD2Pivot,
        mD3Pivot,
        mD3FocusPivot;

    readonly AutoRotX mAutoRotX = new();

    /// <summary>Tilt of the free view.</summary>
    float mD3ViewOldX;

    public float _ownerYaw => mOwnerEntity == null ? 0 : mOwnerEntity.RotationAngle;

    static void MakePivots()
    {
        var narrow = new Vector3(0, 0, ResolutionManager.DeviceNTargetAspectRatio);
        mD2Pivot ??= new(
            CameraConfig._D2_NearPos,
            CameraConfig._D2_NearRot,
            CameraConfig._D2_FarPos + narrow,
            CameraConfig._D2_FarRot,
            CameraConfig._D2_DefaultZoomRate
        );
        mD3Pivot ??= MakeD3Pivot();
        mD3FocusPivot ??= new(
            CameraConfig._D3_NearPos,
            CameraConfig._D3_NearRot,
            CameraConfig._D3_FarPos,
            CameraConfig._D3_FarRot,
            CameraConfig._D3_DefaultZoomRate
        );
    }

    /// <summary>The view from behind for the window's present shape, as far away as the player has zoomed.</summary>
    static PivotInfo MakeD3Pivot() =>
        new(
            CameraConfig._D3_NearPos,
            CameraConfig._D3_NearRot,
            CameraConfig._D3_FarPos + new Vector3(0, 0, Math.Max(0, ResolutionManager.DeviceNTargetAspectRatio)),
            CameraConfig._D3_FarRot,
            mD3Pivot?._zoomRate ?? CameraConfig._D3_DefaultZoomRate
        );

    public PivotParam GetDefaultPivot_D2Free() => mD2Pivot.GetPivot(new(0, GetCameraRotationY(), 0), mOwnerEntityHeadPos);

    public PivotParam GetDefaultPivot_D2BackView() => mD2Pivot.GetPivot(new(0, _ownerYaw, 0), mOwnerEntityHeadPos);

    public PivotParam GetDefaultPivot_D3BackView() => mD3Pivot.GetPivot(new(0, _ownerYaw, 0), mOwnerEntityHeadPos);

    public PivotParam GetDefaultPivot_D3Auto() => mD3Pivot.GetPivot(new(mAutoRotX.mRotXValue, _ownerYaw, 0), mOwnerEntityHeadPos);

    public PivotParam GetDefaultPivot_D3Free()
    {
        var pivot = mD3Pivot.GetPivot(default, mOwnerEntityHeadPos);
        return pivot with
        {
            pos =
                pivot.at
                - Vector3.Transform(Vector3.UnitZ, Maths.Euler(mD3ViewOldX, GetCameraRotationY(), 0))
                    * Vector3.Distance(pivot.pos, pivot.at),
        };
    }

    public PivotParam GetDefaultPivot_D3Fly(bool bCamX, bool bCamY)
    {
        var now = _currentCameraTransform == null ? default : _currentCameraTransform.Euler;
        return mD3Pivot.GetPivotFly(new(bCamX ? now.X : 0, bCamY ? now.Y : _ownerYaw, 0), mOwnerEntityHeadPos);
    }

    /// <summary>Behind my hero, in line with the focused entity. For a tall one the camera is low and looks up.</summary>
    public PivotParam GetDefaultPivot_D3Focus()
    {
        if (mFocusEntity == null || mOwnerEntity == null)
            return GetDefaultPivot_D3BackView();
        var way = mFocusEntity.Pos - mOwnerEntity.Pos;
        var yaw = way.LengthSquared() > Short ? Maths.ToEuler(ZoneCameraUtil.CalcLookRotation(way)).Y : GetCameraRotationY();
        var pivot = mD3FocusPivot.GetPivot(new(0, yaw, 0), mOwnerEntityHeadPos);
        mD3ViewOldX = TiltOf(pivot);
        return mFocusEntityHeight < CameraConfig._focusHeightValue
            ? pivot
            : FrameTall(Maths.Unit((pivot.pos - pivot.at) with { Y = 0 }), way);
    }

    /// <summary>Fits both my hero's feet and the top of the tall entity into the view.</summary>
    PivotParam FrameTall(Vector3 back, Vector3 way)
    {
        var distance = CameraConfig._focusViewDefaultDistance;
        var low = distance * MathF.Sin(CameraConfig._focusViewDefaultAngle * Maths.DegToRad);
        var (eye, at) = (back * distance + new Vector3(0, low, 0), new Vector3(0, low, 0));
        var top = way + new Vector3(0, mFocusEntityHeight, 0);
        var (toFeet, toTop) = (Maths.Angle(-eye, at - eye), Maths.Angle(top - eye, at - eye));
        if (toTop <= toFeet)
            return new(eye, at);
        var k = Vector3.Distance(way with { Y = low }, eye) / Vector3.Distance(at, eye);
        var below = eye - eye * k;
        var middle = (top.Y + below.Y) / 2;
        var point = below with { Y = middle };
        return new(point - Maths.Unit(at - eye) * ((middle - below.Y) / MathF.Tan(toFeet * Maths.DegToRad)), point);
    }

    /// <summary>Stops the camera where it is now, instead of going on to its goal.</summary>
    public void SyncToD3Pivot()
    {
        mZoneCameraObj.SetPivotImmediately(mZoneCameraObj._pivotNow);
        mD3ViewOldX = ZoneCameraObj.Signed(mZoneCameraObj.GetPivotRot().X);
    }
}
