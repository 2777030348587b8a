namespace Vandor.Client;

/// <summary>
/// Where the player steers: with the stick on the screen, else with a pad, else with the keys. The stick shows only to who touches the
/// screen or asked for it.
/// </summary>
[UpdateOrder(-100)]
public sealed class GJoystick : MonoSingletonDestroyOnLoad<GJoystick>
{
    public const string ShownKey = "OnScreenStick";
    const string KEY_00_btn_pad_stick_on = "00_btn_pad_stick_on",
        KEY_00_btn_pad_stick_off = "00_btn_pad_stick_off",
        KEY_AXIS_X = "Horizontal",
        KEY_AXIS_Y = "Vertical";
    const float radius = 100;

    // Beside the keys that the player may choose.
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

    /// <summary>After the setting has changed.</summary>
    public void Refresh() => _asked = Preferences.GetInt(ShownKey) > 0;

    protected override void OnEnabled() => OnPress(false);

    protected override void OnDisabled() => OnPress(false);

    /// <summary>On the thumb a drag counts from where it was touched, around it from the middle.</summary>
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
        // Whatever covers the world takes pad and keys.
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
        // A finger that is gone steers no more.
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

/// <summary>A part of the stick that takes touches: the thumb, or the field around it.</summary>
public sealed class JoystickBack : Component
{
    public bool IsThumb;

    protected override void OnPress(bool isDown) => GJoystick.instance.Press(isDown, !IsThumb);
}
