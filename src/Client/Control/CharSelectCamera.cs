namespace Vandor.Client;

/// <summary>Camera on the stage where a hero is chosen or created. It looks at the hero from a distance and can zoom, move aside and turn
/// for a given time. Movements may overlap; in each frame the one that runs last counts.</summary>
public sealed class CharSelectCamera : GameBehaviour
{
    public Camera m_UsedCamera;
    public SceneObject m_Target;
    public Vector3 TargetForward = Vector3.UnitZ,
        CameraPivotLocalPosition = new(0, 2, 0);
    public bool ActivateCameraControl = true;

    /// <summary>Whether the camera keeps looking at the target's last position.</summary>
    public bool mFixedTargetPos;
    public float MouseScrollSensitivity = 15,
        MinDistance,
        MaxDistance = 20,
        StartDistance = 7.5f,
        TargetFollowSmoothTime = 0.1f;

    Animator mShakeAnimator;
    Vector3 _target,
        _speed;
    float _distance,
        _control;

    public Camera UsedCamera => m_UsedCamera;
    public override Vector3 Pos => m_UsedCamera == null ? base.Pos : m_UsedCamera.Transform.Position;

    protected override void OnCreated()
    {
        if (m_UsedCamera == null)
        {
            m_UsedCamera = new SceneObject(Owner.Name + " Camera").Add<Camera>();
            m_UsedCamera.Transform.Euler = new(0, Transform.Euler.Y, 0);
        }
        ResetView();
    }

    protected override void OnStarted()
    {
        mShakeAnimator = GetInChildren<Animator>();
        if (m_Target != null)
            _target = m_Target.Transform.Position;
    }

    public void SetTarget(SceneObject goTarget)
    {
        if (goTarget != null)
            m_Target = goTarget;
    }

    public void ResetView() => _distance = StartDistance;

    public void SetControlDistance(float dist) => _control = dist;

    protected override void OnLateUpdate()
    {
        if (m_UsedCamera == null || m_Target == null || !m_Target.Active)
            return;
        if (!mFixedTargetPos)
            _target = Maths.SmoothDamp(_target, m_Target.Transform.Position, ref _speed, TargetFollowSmoothTime);
        if (ActivateCameraControl)
            _distance = Math.Clamp(_distance - _control * MouseScrollSensitivity, MinDistance, MaxDistance);
        _control = 0;
        // The pivot stays above the hero, whichever way he faces.
        var pivot = _target + CameraPivotLocalPosition;
        var eye = m_UsedCamera.Transform;
        // The shaken object is a child of this one, so its position includes this object's position and rotation a second time.
        var shaken = mShakeAnimator == null ? Vector3.Zero : mShakeAnimator.Transform.Position;
        eye.Position = Transform.Position + shaken + pivot - new Vector3(TargetForward.X, 0, TargetForward.Z) * _distance;
        eye.LookAt(pivot);
    }

    // ---- Movements

    void Move(float duration, Action<float> step, Action end = null)
    {
        if (m_Target != null)
            StartRoutine(Run(duration, step, end));
    }

    static IEnumerator Run(float duration, Action<float> step, Action end)
    {
        for (var t = 0f; t < duration; )
        {
            t += Clock.Delta;
            step(Math.Min(1, t / duration));
            yield return null;
        }
        end?.Invoke();
    }

    public void DoZoomIn(float targetDistance, TweenEase easing, float durationTime)
    {
        var from = _distance;
        Move(durationTime, t => _distance = Maths.Lerp(from, targetDistance, Tween.Ease(easing, t)));
    }

    public void DoZoomOut(float targetDistance, TweenEase easing, float durationTime) => DoZoomIn(targetDistance, easing, durationTime);

    public void DoZoomInOut(float targetDistance, TweenEase easingIn, float timeIn, TweenEase easingOut, float timeOut)
    {
        var from = _distance;
        Move(
            timeIn,
            t => _distance = Maths.Lerp(from, targetDistance, Tween.Ease(easingIn, t)),
            () => Move(timeOut, t => _distance = Maths.Lerp(targetDistance, from, Tween.Ease(easingOut, t)), () => _distance = from)
        );
    }

    /// <summary>Moves the pivot to another height above the hero's feet.</summary>
    public void DoLookAtHeight(float height, TweenEase easing, float durationTime)
    {
        var before = CameraPivotLocalPosition.Y;
        Move(durationTime, t => CameraPivotLocalPosition.Y = Maths.Lerp(before, height, Tween.Ease(easing, t)));
    }

    /// <summary>Zooms in while the camera moves to the side and up.</summary>
    public void DoZoomInEx(float targetDistance, Vector3 cameraPosStart, Vector3 cameraPosEnd, TweenEase easing, float durationTime)
    {
        DoZoomIn(targetDistance, easing, durationTime);
        Move(
            durationTime,
            t =>
            {
                var place = Vector3.Lerp(cameraPosStart, cameraPosEnd, Tween.Ease(easing, t));
                Transform.LocalPosition = place with { Z = Transform.LocalPosition.Z };
            }
        );
    }

    public void DoZoomOutEx(float targetDistance, Vector3 cameraPosStart, Vector3 cameraPosEnd, TweenEase easing, float durationTime) =>
        DoZoomInEx(targetDistance, cameraPosStart, cameraPosEnd, easing, durationTime);

    public void DoViewFollowSpeedGrab(float changeSpeed, float durationTime)
    {
        var before = TargetFollowSmoothTime;
        TargetFollowSmoothTime = changeSpeed;
        Delay(() => TargetFollowSmoothTime = before, durationTime);
    }

    void Turn(Quaternion to, float duration, Action end = null)
    {
        var from = Transform.Rotation;
        Move(duration, t => Transform.Rotation = Maths.Slerp(from, to, t), end);
    }

    public void DoViewFront(float durationTime) => Turn(Quaternion.Identity, durationTime);

    public void DoViewCharacterFace(float durationTime) => Turn(Maths.Euler(0, 180, 0), durationTime);

    public void DoLookAtYaw(float targetAngle, float durationTime) => Turn(Maths.Euler(0, targetAngle, 0), durationTime);

    public void DoLookAtRoll(float targetAngle, float durationTime) => Turn(Maths.Euler(targetAngle, 0, 0), durationTime);

    /// <summary>Turns, and makes sure that the final rotation is exact, even with a duration of 0.</summary>
    void TurnTo(Quaternion to, float duration, Action end = null) =>
        Turn(
            to,
            duration,
            () =>
            {
                Transform.Rotation = to;
                end?.Invoke();
            }
        );

    public void DoLookAtYawRoll(float targetYawAngle, float targetRollAngle, float durationTime) =>
        TurnTo(Maths.Euler(0, targetYawAngle, 0) * Maths.Euler(targetRollAngle, 0, 0), durationTime);

    public void DoLookAtYawInOut(float targetAngle, float yawInDurationTime, float yawOutDurationTime) =>
        DoLookAtYawRollInOut(targetAngle, 0, yawInDurationTime, yawOutDurationTime);

    /// <summary>Turns to the side and back, in spite of the name. Only <see cref="DoLookAtRoll"/> moves over the hero.</summary>
    public void DoLookAtRollInOut(float targetAngle, float rollInDurationTime, float rollOutDurationTime) =>
        DoLookAtYawRollInOut(targetAngle, 0, rollInDurationTime, rollOutDurationTime);

    public void DoLookAtYawRollInOut(float targetYawAngle, float targetRollAngle, float InDurationTime, float OutDurationTime)
    {
        var before = Transform.Rotation;
        TurnTo(
            Maths.Euler(0, targetYawAngle, 0) * Maths.Euler(targetRollAngle, 0, 0),
            InDurationTime,
            () => TurnTo(before, OutDurationTime)
        );
    }

    /// <summary>Plays an animation of the animator on this object or below it.</summary>
    public void DoCameraAnimationPlay(string animHashName)
    {
        if (m_Target != null && mShakeAnimator != null && !string.IsNullOrEmpty(animHashName))
            mShakeAnimator.CrossFade("Base Layer." + animHashName, 0);
    }
}
