namespace Vandor.Client;

/// <summary>On-screen stick, and the direction in which the player steers: by this stick, otherwise by a gamepad, otherwise by keys. The
/// stick is visible only after a touch of the screen, or if the player has turned it on.</summary>
[UpdateOrder(-100)]
public sealed class GJoystick : MonoSingletonDestroyOnLoad<GJoystick>
{
    public const string ShownKey = "OnScreenStick";
    const string KEY_00_btn_pad_stick_on = "00_btn_pad_stick_on",
        KEY_00_btn_pad_stick_off = "00_btn_pad_stick_off",
        KEY_AXIS_X = "Horizontal",
        KEY_AXIS_Y = "Vertical";
    const float radius = 100;

    // These keys always work, in addition to those that the player has chosen.
    static readonly (Key Key, Vector2 Way)[] Arrows =
    [
        (Key.Up, new(0, 1)),
        (Key.Down, new(0, -1)),
        (Key.Left, new(-1, 0)),
        (Key.Right, new(1, 0)),
    ];

    public SceneObject mGoJoystickBack,
        mGoJoystickCur;

    Sprite mSprStick;
    Vector2 mTouchStartPosition;
    int _lastTouchIndex;
    bool _touched,
        _asked;

    public bool _isPressed { get; private set; }

    protected override void AwakeSelf()
    {
        if (mGoJoystickCur != null)
            mSprStick = mGoJoystickCur.Get<Sprite>();
        Refresh();
    }

    /// <summary>Call this after the setting has changed.</summary>
    public void Refresh() => _asked = Preferences.GetInt(ShownKey) > 0;

    protected override void OnEnabled() => OnPress(false);

    protected override void OnDisabled() => OnPress(false);

    /// <summary>Starts or ends a touch. Drags count from the touched point, or from the middle for a touch beside the thumb.</summary>
    public void Press(bool isDown, bool fromMiddle)
    {
        OnPress(isDown);
        if (isDown && fromMiddle && Camera.ForLayer(Layers.UI).Is(out var camera))
            mTouchStartPosition = camera.WorldToScreen(mGoJoystickBack.Transform.Position).AsVector2();
    }

    protected override void OnPress(bool isDown)
    {
        _isPressed = isDown;
        (_lastTouchIndex, mTouchStartPosition) = (Events.TouchId, Events.TouchPosition);
        if (mSprStick != null)
            mSprStick.SpriteName = isDown ? KEY_00_btn_pad_stick_on : KEY_00_btn_pad_stick_off;
        if (isDown)
            return;
        if (mGoJoystickCur != null)
            mGoJoystickCur.Transform.LocalPosition = default;
        MyJoystickMgr.SetJoystickMoveValue(default);
        MyJoystickMgr.SetJoystickRateValue(default);
    }

    protected override void OnUpdate()
    {
        for (var i = 0; i < Input.Touches.Count; i++)
            _touched |= Input.Touches[i].Finger != 0;
        if (mGoJoystickBack != null)
            mGoJoystickBack.SetActive(_asked || _touched);
        var (move, rate) = (Vector2.Zero, Vector2.Zero);
        if (_isPressed)
            Drag(out move, out rate);
        // Not while a window covers the world: it takes the input of gamepad and keys.
        if (move == default && IsAbleKeyboardInput())
        {
            if (GJoypadMapping.CanUseJoypadInput())
                move = new(Input.Axis(KEY_AXIS_X), Input.Axis(KEY_AXIS_Y));
            if (move == default)
                move = Keys();
            rate = Maths.Unit(move);
        }
        MyJoystickMgr.SetJoystickMoveValue(move);
        MyJoystickMgr.SetJoystickRateValue(rate);
    }

    void Drag(out Vector2 move, out Vector2 rate)
    {
        (move, rate) = (default, default);
        var found = false;
        for (var i = 0; i < Input.Touches.Count; i++)
            if (Input.Touches[i] is var touch && touch.Finger == _lastTouchIndex)
                (move, found) = ((touch.Position - mTouchStartPosition) * UIRoot.PerPixel, true);
        // The finger is no longer on the screen.
        if (!found)
        {
            OnPress(false);
            return;
        }
        var thumb = move.Length() > radius ? Vector2.Normalize(move) * radius : move;
        mGoJoystickCur.Transform.LocalPosition = new(thumb, 0);
        rate = thumb / radius;
        if (move != default)
            Screen.CloseGestures();
    }

    static Vector2 Keys()
    {
        if (!KeyboardShortCutManager.IsKeyboardPlay)
            return default;
        var keys = KeyboardShortCutManager.instance;
        var way = new Vector2(keys.GetAxis(isHorizontal: true), keys.GetAxis(isHorizontal: false));
        foreach (var (key, direction) in Arrows)
            if (Input.Held(key))
                way += direction;
        return Vector2.Clamp(way, -Vector2.One, Vector2.One);
    }
}

/// <summary>Component that takes touches for the stick: on its thumb, or on the field around it.</summary>
public sealed class JoystickBack : Component
{
    public bool IsThumb;

    protected override void OnPress(bool isDown) => GJoystick.instance.Press(isDown, !IsThumb);
}
