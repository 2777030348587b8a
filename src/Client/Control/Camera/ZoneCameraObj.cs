/*
 * Turns a wanted view into the camera's place in the world on each call of UpdateCamObj. Setters
 * store a goal pivot; UpdatePivot brings the current pivot to it, Follow damps the position around
 * the look-at point, and ApplyCameraPostion adds the followed entity's position. Only then come
 * the corrections for walls, large monsters, hills and a view from too close. They work on copies
 * and keep just their smoothed amounts in fields, so the pivot stays free of them. Nothing moves
 * before OnCreated has found the manager and its camera and SetEyeEntity has supplied an entity.
 */
namespace Vandor.Client;

/// <summary>Component that places the camera. It holds the camera's position and the point that it looks at, both relative to the followed
/// entity, and moves them smoothly to those that <see cref="ZoneCameraMgr"/> sets.</summary>
public sealed partial class ZoneCameraObj : Component
{
    /// <summary>
    /// Short stands for "practically zero" and guards a squared length, a divisor and the raise
    /// over hills. InTime and OutTime are smoothing times, Aside is a share of the camera's
    /// distance, and the others are lengths in the world.
    /// </summary>
    const float Short = 0.001f,
        Clearance = 0.8f,
        Overhead = 12,
        InTime = 0.1f,
        OutTime = 0.35f,
        Nearest = 2,
        Close = 4.5f,
        Closest = 3,
        Aside = 0.3f,
        Large = 1.5f;

    ZoneCameraMgr mZoneCameraMgr;
    Camera mCamera;
    BaseEntity mEyeEntity;

    /// <summary>Whether the camera stays behind the followed entity when that turns.</summary>
    public bool mIsOwnerBackView;

    /// <summary>
    /// The current pivot, the goal, and the start of a timed movement. All are relative to the
    /// followed entity, so they stay valid while it walks.
    /// </summary>
    PivotParam mPivotCur,
        mPivotTo,
        mTimePivotFrom;
    bool mIsTimePivot;
    float mTimePivotCur,
        mTimePivotMax = 1;

    /// <summary>
    /// Damped position that trails mPivotCur.pos and is what gets drawn. It may differ from the
    /// pivot for many frames.
    /// </summary>
    Vector3 mDampingPosCur;

    // Speeds of the tilt, the rotation and the distance. The camera moves around the hero: on a straight line from one side to the other it
    // would pass through him.
    Vector3 mDampingPosSpd;

    /// <summary>
    /// _sceneFOV is read once from the camera and stays the base for mDefaultFOV. The pairs below
    /// it hold a smoothed amount and its speed, which SmoothDamp needs again in the next frame.
    /// </summary>
    float _sceneFOV,
        mDefaultFOV = 35,
        mVehicleFOV = 40,
        _pulledIn,
        _pullSpeed,
        _raised,
        _raiseSpeed,
        _aside,
        _asideSpeed;
    Vector3 mVehicleOffset;

    public Camera _camera => mCamera;
    public bool _isTimePivot => mIsTimePivot;
    public float mDampingTimeCur { get; private set; }
    /// <summary>
    /// While any damping speed is left, the visible position is the damped one; afterwards it is
    /// the pivot's own.
    /// </summary>
    public Vector3 _pivotPosNow => mDampingPosSpd != default ? mDampingPosCur : mPivotCur.pos;
    public PivotParam _pivotNow => mPivotCur with { pos = _pivotPosNow };

    protected override void OnCreated()
    {
        mZoneCameraMgr = Owner.GetInParents<ZoneCameraMgr>();
        FindAnimators();
        if (mZoneCameraMgr == null)
            return;
        mCamera = mZoneCameraMgr.Owner.GetInChildren<Camera>(inactive: true);
        if (mCamera == null)
            return;
        _sceneFOV = mCamera.FieldOfView;
        UpdateResolution();
    }

    /// <summary>
    /// Starts from _sceneFOV, not from the camera's present value, so repeated calls don't add up:
    /// a base of 35 and a correction of 3 give 38 each time.
    /// </summary>
    public void UpdateResolution()
    {
        if (mCamera == null)
            return;
        (mDefaultFOV, mVehicleFOV) = (
            _sceneFOV + ResolutionManager.DeviceNTargetAspectRatio,
            CameraConfig._cameraVehicleFOVValue + ResolutionManager.DeviceNTargetAspectRatio
        );
        mCamera.FieldOfView = mDefaultFOV;
    }

    /// <summary>
    /// Drops the widening of a ride at once; RideAlong builds it up again if the ride goes on.
    /// </summary>
    public void OnProcessTakeHandle()
    {
        if (mCamera != null)
            mCamera.FieldOfView = mDefaultFOV;
    }

    public void SetEyeEntity(BaseEntity entity) => mEyeEntity = entity;

    public Vector3 GetCameraWorldPos() => mCamera == null ? default : mCamera.Transform.Position;

    /// <summary>Tilt and rotation of the present view.</summary>
    public Vector3 GetPivotRot() => Maths.ToEuler(ZoneCameraUtil.CalcLookRotation(mPivotCur.at - mPivotCur.pos));

    public float GetRotationY() => GetPivotRot().Y;

    // ---- Setting the goal

    /// <summary>Sets the damping time. If the present one is 0, the default is used instead of the given value.</summary>
    public void SetDampingTimeValue(float v) => mDampingTimeCur = mDampingTimeCur > 0 ? v : ZoneCameraCore.DEFAULT_DAMPING_TIME;

    /// <summary>
    /// Restarts the pivot at the damped position, so that a new goal in the middle of a movement
    /// continues from what is on the screen.
    /// </summary>
    public void SetPivot(PivotParam pivotNew, float dampingTime)
    {
        (mPivotTo, mPivotCur.pos) = (pivotNew, mDampingPosCur);
        SetDampingTimeValue(dampingTime);
    }

    /// <summary>
    /// Sets the damped position as well and clears the speeds; otherwise Follow would still glide
    /// from the old place.
    /// </summary>
    public void SetPivotImmediately(PivotParam pivotNew)
    {
        (mPivotCur, mPivotTo, mDampingPosCur, mDampingPosSpd) = (pivotNew, pivotNew, pivotNew.pos, default);
        SetDampingTimeValue(ZoneCameraCore.DEFAULT_DAMPING_TIME);
    }

    /// <summary>
    /// _pivotNow is read before SetPivot overwrites the current position. The clamp keeps the later
    /// divisor above 0: a time of 0 becomes 0.1, a time of 3 becomes 1.
    /// </summary>
    public void SetTimePivot(PivotParam toPivot, float pivotTime)
    {
        (mIsTimePivot, mTimePivotFrom, mTimePivotCur, mTimePivotMax) = (true, _pivotNow, 0, Math.Clamp(pivotTime, 0.1f, 1));
        SetPivot(toPivot, mDampingTimeCur);
    }

    /// <summary>Turns the view: x is the rotation, y the tilt, in degrees.</summary>
    public void AddRotation(Vector2 v)
    {
        // Current, damped and goal positions turn by the same angles, so the player's input shows
        // at once instead of being damped or pulled back to the old goal.
        mPivotCur.pos = Around(mPivotCur.pos, mPivotCur.at, v);
        mDampingPosCur = Around(mDampingPosCur, mPivotCur.at, v);
        mPivotTo.pos = Around(mPivotTo.pos, mPivotTo.at, v);
    }

    static Vector3 Around(Vector3 pos, Vector3 at, Vector2 v)
    {
        var way = at - pos;
        // With both points practically equal there is no direction to turn.
        if (way.LengthSquared() <= Short)
            return pos;
        var angles = Maths.ToEuler(ZoneCameraUtil.CalcLookRotation(way));
        // Signed has to come before the clamp: 350 degrees with an input of 5 gives -10 + 5 = -5,
        // not 355, which would be cut to the upper limit.
        var tilt = Math.Clamp(Signed(angles.X) + v.Y, CameraConfig._minAngle, CameraConfig._maxAngle);
        return at - Vector3.Transform(Vector3.UnitZ, Maths.Euler(tilt, angles.Y + v.X, angles.Z)) * way.Length();
    }

    public static float Signed(float degrees) => degrees > 180 ? degrees - 360 : degrees;

    // ---- Update in each frame

    public void UpdateCamObj()
    {
        if (mEyeEntity == null)
            return;
        // UpdatePivot also changes mPivotCur.at, so it must run before the two calls that use that
        // point.
        mPivotCur.pos = UpdatePivot();
        mDampingPosCur = Follow(mDampingPosCur, mPivotCur.pos, mPivotCur.at);
        ApplyCameraPostion(mDampingPosCur, mPivotCur.at);
    }

    /// <summary>
    /// Damps tilt, rotation and distance separately around the look-at point. When all three speeds
    /// have reached zero it returns the goal itself, so that the next frame with the same goal
    /// leaves by the early exit.
    /// </summary>
    Vector3 Follow(Vector3 from, Vector3 to, Vector3 at)
    {
        if (from == to)
        {
            mDampingPosSpd = default;
            return to;
        }
        var (now, goal) = (Polar(from - at), Polar(to - at));
        now.X = Maths.SmoothDampAngle(now.X, goal.X, ref mDampingPosSpd.X, mDampingTimeCur);
        now.Y = Maths.SmoothDampAngle(now.Y, goal.Y, ref mDampingPosSpd.Y, mDampingTimeCur);
        now.Z = Maths.SmoothDamp(now.Z, goal.Z, ref mDampingPosSpd.Z, mDampingTimeCur);
        return mDampingPosSpd == default ? to : at + Vector3.Transform(Vector3.UnitZ, Maths.Euler(now.X, now.Y, 0)) * now.Z;
    }

    /// <summary>
    /// Packs tilt into X, rotation into Y and the distance into Z, where the roll would be.
    /// </summary>
    static Vector3 Polar(Vector3 way) => Maths.ToEuler(ZoneCameraUtil.CalcLookRotation(way)) with { Z = way.Length() };

    /// <summary>
    /// Returns the new undamped position. Back view and focus mode compute the goal anew in each
    /// frame and so replace one given to SetPivot; a timed movement takes precedence over the focus
    /// turn.
    /// </summary>
    Vector3 UpdatePivot()
    {
        var manager = mZoneCameraMgr;
        var focuses = manager.IsCameraMode(eZoneCameraMode.D3Focus) && manager._focusEntity != null;
        if (mIsOwnerBackView)
            mPivotTo = manager.IsCameraMode(eZoneCameraMode.D3Auto)
                ? manager.GetDefaultPivot_D3Auto()
                : manager.GetDefaultPivot_D3BackView();
        else if (focuses)
            mPivotTo = manager.GetDefaultPivot_D3Focus();
        if (mIsTimePivot)
        {
            mTimePivotCur += Clock.Delta;
            var k = Maths.Clamp01(mTimePivotCur / mTimePivotMax);
            // The flag is cleared, but k is still 1 for the rest of this call, so the last step
            // lands exactly on the goal.
            if (k >= 1)
                (mIsTimePivot, mTimePivotCur) = (false, 0);
            mPivotCur.at = Vector3.Lerp(mTimePivotFrom.at, mPivotTo.at, k);
            return Turned(k, mTimePivotFrom.pos - mPivotCur.at, mPivotTo.pos - mPivotCur.at) + mPivotCur.at;
        }
        if (focuses)
        {
            var (from, to) = (mPivotCur.pos - mPivotCur.at, mPivotTo.pos - mPivotCur.at);
            var rate = 1f;
            // If the rest is no longer than one frame's step, the rate stays 1 and the pivot
            // arrives. Otherwise the rate is the share of the angle that may be turned now: a step
            // of 1.8 against an angle of 18 gives 0.1. Short prevents a division by zero when only
            // the distance differs.
            if (Vector3.Distance(from, to) > CameraConfig._moveSpeed * Clock.Delta)
            {
                var angle = Maths.Angle(ZoneCameraUtil.CalcLookRotation(from), ZoneCameraUtil.CalcLookRotation(to));
                rate = Math.Min(1, CameraConfig._focusViewRotationSpeed * Clock.Delta / Math.Max(angle, Short));
            }
            var way = Turned(rate, from, to);
            mPivotCur.at = Vector3.Lerp(mPivotCur.at, mPivotTo.at, rate);
            return way + mPivotCur.at;
        }
        // Here the pivot jumps to its goal, look-at point included; Follow makes the position
        // smooth.
        if (mPivotCur.pos != mPivotTo.pos)
            mPivotCur = mPivotTo;
        return mPivotCur.pos;
    }

    /// <summary>
    /// Blends direction and length separately, which gives an arc: halfway between lengths 4 and 8
    /// the result is 6 long, not a chord that cuts close to the hero.
    /// </summary>
    static Vector3 Turned(float k, Vector3 a, Vector3 b) =>
        Vector3.Transform(Vector3.UnitZ, Maths.Slerp(ZoneCameraUtil.CalcLookRotation(a), ZoneCameraUtil.CalcLookRotation(b), k))
        * Maths.Lerp(a.Length(), b.Length(), k);

    // ---- Placing the camera in the world

    void ApplyCameraPostion(Vector3 pos, Vector3 at)
    {
        if (mCamera == null)
            return;
        // Shifts both points equally and before the rotation is computed, so the ride doesn't
        // change the viewing direction.
        RideAlong(ref pos, ref at);
        var rot = Maths.LookRotation(at - pos);
        ProcessCameraAnimation(ref pos, ref at, ref rot);
        var followed = mEyeEntity.Pos;
        var (eye, point) = (pos + followed, at + followed);
        var free = eye;
        if (!mZoneCameraMgr._isHideMap && mZoneCameraMgr.IsCollisionOn())
            CheckCameraCollision(out free, eye, point);
        free = BeforeGiants(free, point);
        // The free point only tells how far to pull in; PullIn decides how much of that happens in
        // this frame.
        var low = PullIn(eye, free, point);
        // While the level is hidden, hills don't hide the hero.
        eye = mZoneCameraMgr._isHideMap ? low : OverTheGround(low, point);
        // Adds only the turn caused by the raise, so that a rotation from the camera animation is
        // kept.
        if (eye != low)
            rot = Maths.LookRotation(point - eye) * Quaternion.Inverse(Maths.LookRotation(point - low)) * rot;
        eye = OverHisShoulder(eye, point, rot);
        (mCamera.Transform.Position, mCamera.Transform.Rotation, mCamera.Focus) = (eye, rot, point with { Y = point.Y - 0.5f });
    }

    /// <summary>Moves the camera to a side with enough room when it is so close that the hero's back would fill the view.</summary>
    Vector3 OverHisShoulder(Vector3 eye, Vector3 at, Quaternion rot)
    {
        var away = Vector3.Distance(eye, at);
        var right = Vector3.Transform(Vector3.UnitX, rot);
        // The shift grows as the distance falls from 4.5 to 3. At 3.75 half of it applies: 0.3 *
        // 3.75 * 0.5 = 0.56.
        var wanted = Aside * away * Maths.Clamp01((Close - away) / (Close - Closest));
        // Tries the right side first, then the left, and stays in the middle if both are blocked.
        if (wanted > 0 && !IsFree(right))
            wanted = IsFree(-right) ? -wanted : 0;
        _aside = Maths.SmoothDamp(_aside, wanted, ref _asideSpeed, OutTime);
        return eye + right * _aside;

        bool IsFree(Vector3 way) => !Physics.Raycast(new Ray(eye, way), out _, wanted + Clearance / 2, GLayers.Mask_BlockingVolume);
    }

    /// <summary>Keeps the camera out of the bodies of large monsters, which aren't walls.</summary>
    static Vector3 BeforeGiants(Vector3 eye, Vector3 at)
    {
        foreach (var entity in NetObjectMgr.instance.objectCaching)
        {
            if (entity == null || entity._entityType != eEntityType.Monster || entity._entityData is not { } row)
                continue;
            var half = new Vector3(row.PickSizeX, row.PickSizeY, row.PickSizeZ) * (row.DrawScale / 2);
            if (half.X < Large)
                continue;
            var body = new Bounds(entity.Pos + new Vector3(0, half.Y, 0), half);
            // If the look-at point is inside the body too, the camera stays. Otherwise it moves to
            // where the ray from that point enters, and the next monsters are tested against the
            // moved position.
            if (body.Contains(eye) && !body.Contains(at) && body.IsHitBy(new Ray(at, Maths.Unit(eye - at)), out var before))
                eye = at + Maths.Unit(eye - at) * before;
        }
        return eye;
    }

    /// <summary>Moves the camera closer quickly, out of walls, and back slowly. It never gets into the hero's head.</summary>
    Vector3 PullIn(Vector3 eye, Vector3 free, Vector3 at)
    {
        // Leaves a distance of 2: with the camera 7 away and the free point at 1, the pull is 5
        // instead of 6. A camera already nearer than 2 gets 0.
        var wanted = Math.Min(Vector3.Distance(eye, free), Math.Max(0, Vector3.Distance(eye, at) - Nearest));
        _pulledIn = Maths.SmoothDamp(_pulledIn, wanted, ref _pullSpeed, wanted > _pulledIn ? InTime : OutTime);
        return Maths.MoveTowards(eye, at, _pulledIn);
    }

    /// <summary>Raises the camera behind a hill until the ground no longer hides the hero.</summary>
    Vector3 OverTheGround(Vector3 eye, Vector3 at)
    {
        var wanted = 0f;
        // Samples the line at 0.4, 0.6, 0.8 and 1; the limit of 1.1 leaves room for rounding.
        // Raising the camera lifts a sample only by its part, hence the division: ground 0.08
        // above the line at 0.4 needs (0.08 + 0.32) / 0.4 = 1.
        for (var part = 0.4f; part < 1.1f; part += 0.2f)
        {
            var place = Vector3.Lerp(at, eye, part);
            var over = new Ray(place + new Vector3(0, Overhead, 0), -Vector3.UnitY);
            if (Physics.Raycast(over, out var ground, Overhead + Clearance, GLayers.Mask_Terrain))
                wanted = Math.Max(wanted, (ground.Point.Y + Clearance * part - place.Y) / part);
        }
        _raised = Maths.SmoothDamp(_raised, wanted, ref _raiseSpeed, wanted > _raised ? InTime : OutTime);
        // Below Short the position is returned unchanged, which lets the caller skip its
        // correction of the rotation.
        return _raised > Short ? eye with { Y = eye.Y + _raised } : eye;
    }

    public bool CheckCameraCollision(out Vector3 newEye, Vector3 eye, Vector3 at)
    {
        newEye = eye;
        var distance = ZoneCameraUtil.CheckForOccultation(eye, at, mCamera);
        if (distance <= 0)
            return false;
        // Stays 0.1 in front of the obstacle, so 3 becomes 2.9. A distance of 0.1 or less is used
        // as it is, since subtracting would put the camera on or behind the look-at point.
        newEye = at + Maths.Unit(eye - at) * (distance > 0.1f ? distance - 0.1f : distance);
        return true;
    }

    /// <summary>Widens the view while my hero rides, and moves it in the direction of the ride.</summary>
    void RideAlong(ref Vector3 pos, ref Vector3 at)
    {
        var me = GetCurrentPlayer();
        var rides = me != null && me._isModelVehicle && me.IsState_Move();
        var t = Clock.Delta;
        if (rides && mZoneCameraMgr.IsD3View())
            mCamera.FieldOfView = Maths.MoveTowards(mCamera.FieldOfView, mVehicleFOV, CameraConfig._cameraVehicleFOVAccValue * t);
        else if (mCamera.FieldOfView > mDefaultFOV)
            mCamera.FieldOfView = Math.Max(mDefaultFOV, mCamera.FieldOfView - CameraConfig._cameraVehicleFOVDecValue * t);
        if (rides && mZoneCameraMgr.IsD3View())
        {
            var (view, way) = (
                Maths.Unit((at - pos) with { Y = 0 }),
                Maths.Unit(me.MyPlayerController.MyRotationObject.Forward with { Y = 0 })
            );
            // The offset gathers the difference of the two level directions: a view along Z and a
            // ride along X push it towards -X and +Z. The limit below keeps its length bounded
            // however long the ride lasts.
            mVehicleOffset += Maths.Unit(view - way) * t * CameraConfig._cameraVehicleOffsetAccValue;
            if (mVehicleOffset.Length() > CameraConfig._cameraVehicleOffsetMaxDistance)
                mVehicleOffset = Maths.Unit(mVehicleOffset) * CameraConfig._cameraVehicleOffsetMaxDistance;
        }
        else
            mVehicleOffset = Maths.MoveTowards(mVehicleOffset, default, t * CameraConfig._cameraVehicleOffsetDecValue);
        (pos, at) = (pos + mVehicleOffset, at + mVehicleOffset);
    }
}
