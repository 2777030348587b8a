namespace Vandor.Client;

/// <summary>Component that turns and zooms the view by input that no window takes: dragging with a finger or a mouse button, two fingers,
/// the wheel, and a gamepad's right stick.</summary>
public sealed class TouchCamera : Component
{
    // The mouse moves farther than a finger on the screen, so it turns the view less.
    const float MouseTurn = 0.6f,
        StickTurn = 620,
        PerNotch = 0.065f,
        Quick = 14,
        Rest = 0.02f;

    public float _zoomSpeed = 0.2f;

    /// <summary>True in the screenshot popup, which covers the screen with a component of its own. Input without a position on the screen
    /// is left to the other component.</summary>
    public bool IsCover;

    bool _isTouch,
        mIsDragStart,
        _byRight;
    float _notches;

    static bool IsStickHeld => GJoystick.instance._isPressed;
    static bool IsPinch => Input.Touches.Count == 2 && !IsStickHeld;
    static ZoneCameraCore View => ZoneCameraCore.instance;

    protected override void OnPress(bool isDown)
    {
        _isTouch = isDown;
        if (View != null)
            View.SetTouchPressed(isDown);
    }

    protected override void OnDragStart() => mIsDragStart = true;

    protected override void OnDrag(Vector2 delta)
    {
        if (View == null || IsPinch)
            return;
        // The first movement is the distance that made the touch count as a drag.
        if (mIsDragStart)
        {
            mIsDragStart = false;
            return;
        }
        Turn(delta * Runtime.Platform.Height / UIRoot.Height * (Events.TouchId == 0 ? MouseTurn : 1));
    }

    protected override void OnWheel(float turn) => _notches += turn;

    static void Turn(Vector2 delta)
    {
        if (delta != default)
            View.AddTouchInput(new(delta, 0));
    }

    protected override void OnUpdate()
    {
        if (!Globals.isEnteredZone || View == null)
        {
            LetGo();
            return;
        }
        TouchZoomInOut();
        if (!IsCover)
        {
            RightButton();
            var stick = new Vector2(
                GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotX),
                GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.CamRotY)
            );
            if (IsAbleKeyboardInput())
                Turn(stick * new Vector2(StickTurn, -StickTurn) * Clock.Delta);
        }
        if (_notches == 0 || Clock.Delta <= 0)
            return;
        var part = MathF.Abs(_notches) < Rest ? _notches : _notches * (1 - MathF.Exp(-Quick * Clock.Delta));
        _notches -= part;
        View.AddTouchInput(new(0, 0, part * PerNotch / (ZoneCameraMgr.ZoomSpeed * Clock.Delta)));
    }

    void RightButton()
    {
        if (_byRight)
            Turn(Input.Moved * MouseTurn);
        else if (Input.Down(Key.Mouse1) && !Events.OverInterface)
            _byRight = Input.HoldsPointer = true;
        else
            return;
        if (!Input.Held(Key.Mouse1))
            LetGo();
        View.SetTouchPressed(_byRight || _isTouch);
    }

    void LetGo()
    {
        if (_byRight)
            _byRight = Input.HoldsPointer = false;
    }

    protected override void OnDisabled() => LetGo();

    void TouchZoomInOut()
    {
        if (
            !_isTouch
            || !IsPinch
            || Input.Touches[0] is not { Phase: TouchPhase.Moved } a
            || Input.Touches[1] is not { Phase: TouchPhase.Moved } b
        )
            return;
        var spread = Vector2.Distance(a.Position, b.Position) - Vector2.Distance(a.Position - a.Delta, b.Position - b.Delta);
        View.AddTouchInput(new(0, 0, _zoomSpeed * spread * 0.05f));
    }
}
