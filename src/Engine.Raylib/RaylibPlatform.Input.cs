/*
 * Gathers the player's input and hands it to an InputState. Ask runs several times in a frame and
 * stores key changes, typed letters and wheel movement in fields; Sample then passes on what has
 * built up. The pointer's place, the gamepads and the focus are instead read at the moment Sample
 * runs. While the pointer is held, it is put back in the middle whenever it reaches an edge, and
 * _beyond keeps the distance this would lose, so that positions go on past the window.
 */
using System.Numerics;
using Raylib_cs;

namespace Vandor.Engine.Window;

public sealed partial class RaylibPlatform
{
    const float DeadZone = 0.18f;
    const int MostPads = 4;

    /// <summary>
    /// The ranges add the same offset on both sides, so they rely on both enums numbering these
    /// keys consecutively. Ask ignores a key that has no entry here.
    /// </summary>
    static readonly (KeyboardKey From, Key To)[] Keys =
    [
        .. Enumerable.Range(0, 26).Select(i => ((KeyboardKey)((int)KeyboardKey.A + i), Key.A + i)),
        .. Enumerable.Range(0, 10).Select(i => ((KeyboardKey)((int)KeyboardKey.Zero + i), Key.Alpha0 + i)),
        .. Enumerable.Range(0, 10).Select(i => ((KeyboardKey)((int)KeyboardKey.Kp0 + i), Key.Keypad0 + i)),
        .. Enumerable.Range(0, 12).Select(i => ((KeyboardKey)((int)KeyboardKey.F1 + i), Key.F1 + i)),
        (KeyboardKey.Space, Key.Space),
        (KeyboardKey.Escape, Key.Escape),
        (KeyboardKey.Enter, Key.Return),
        (KeyboardKey.Tab, Key.Tab),
        (KeyboardKey.Backspace, Key.Backspace),
        (KeyboardKey.Insert, Key.Insert),
        (KeyboardKey.Delete, Key.Delete),
        (KeyboardKey.Right, Key.Right),
        (KeyboardKey.Left, Key.Left),
        (KeyboardKey.Down, Key.Down),
        (KeyboardKey.Up, Key.Up),
        (KeyboardKey.PageUp, Key.PageUp),
        (KeyboardKey.PageDown, Key.PageDown),
        (KeyboardKey.Home, Key.Home),
        (KeyboardKey.End, Key.End),
        (KeyboardKey.CapsLock, Key.CapsLock),
        (KeyboardKey.LeftShift, Key.LeftShift),
        (KeyboardKey.RightShift, Key.RightShift),
        (KeyboardKey.LeftControl, Key.LeftControl),
        (KeyboardKey.RightControl, Key.RightControl),
        (KeyboardKey.LeftAlt, Key.LeftAlt),
        (KeyboardKey.RightAlt, Key.RightAlt),
        (KeyboardKey.Apostrophe, Key.Quote),
        (KeyboardKey.Comma, Key.Comma),
        (KeyboardKey.Minus, Key.Minus),
        (KeyboardKey.Period, Key.Period),
        (KeyboardKey.Slash, Key.Slash),
        (KeyboardKey.Semicolon, Key.Semicolon),
        (KeyboardKey.Equal, Key.Equal),
        (KeyboardKey.LeftBracket, Key.LeftBracket),
        (KeyboardKey.Backslash, Key.Backslash),
        (KeyboardKey.RightBracket, Key.RightBracket),
        (KeyboardKey.Grave, Key.Backquote),
        (KeyboardKey.KpAdd, Key.KeypadPlus),
        (KeyboardKey.KpSubtract, Key.KeypadMinus),
        (KeyboardKey.KpEnter, Key.KeypadEnter),
        (KeyboardKey.KpMultiply, Key.KeypadMultiply),
        (KeyboardKey.KpDivide, Key.KeypadDivide),
        (KeyboardKey.KpDecimal, Key.KeypadPeriod),
        (KeyboardKey.KpEqual, Key.KeypadEquals),
    ];

    // In the order in which most desktops number the buttons of gamepads.
    static readonly GamepadButton[] PadButtons =
    [
        GamepadButton.RightFaceDown,
        GamepadButton.RightFaceRight,
        GamepadButton.RightFaceLeft,
        GamepadButton.RightFaceUp,
        GamepadButton.LeftTrigger1,
        GamepadButton.RightTrigger1,
        GamepadButton.MiddleLeft,
        GamepadButton.MiddleRight,
        GamepadButton.LeftThumb,
        GamepadButton.RightThumb,
        GamepadButton.LeftTrigger2,
        GamepadButton.RightTrigger2,
        GamepadButton.LeftFaceUp,
        GamepadButton.LeftFaceRight,
        GamepadButton.LeftFaceDown,
        GamepadButton.LeftFaceLeft,
        GamepadButton.Middle,
    ];

    readonly KeyChanges _changes = new();
    readonly List<char> _typed = [];
    Vector2 _wheel;
    bool _focused = true,
        _closes,
        _holds;
    int _pads;
    /// <summary>
    /// Negative infinity makes the first call of LookAround do its check at once.
    /// </summary>
    double _lookedAt = double.NegativeInfinity;

    // Where the pointer was when it was hidden, and how far it has moved beyond the window's edges since.
    Vector2 _heldAt,
        _beyond;

    Vector2 Mouse => PlaceOf(Raylib.GetMousePosition());

    /// <summary>
    /// Converts from the library's window units, counted from the top, to rendered pixels counted
    /// from the bottom. In a window of 1280 x 720 rendered at 2560 x 1440, (320, 180) becomes (640,
    /// 1080). Math.Max avoids a division by zero if the window has no size.
    /// </summary>
    Vector2 PlaceOf(Vector2 mouse)
    {
        var (width, height) = (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        mouse += _beyond;
        return new Vector2(
            mouse.X * width / Math.Max(1, Raylib.GetScreenWidth()),
            height - mouse.Y * height / Math.Max(1, Raylib.GetScreenHeight())
        );
    }

    public void HoldPointer(bool holds)
    {
        // A repeated call must not overwrite _heldAt with a position from the time when the
        // pointer was already held.
        if (_holds == holds)
            return;
        _holds = holds;
        if (holds)
        {
            _heldAt = Raylib.GetMousePosition();
            Raylib.HideCursor();
            Desktop.FollowPointer(true);
            return;
        }
        Desktop.FollowPointer(false);
        // Without this, the distance gathered while holding would shift all later positions.
        _beyond = default;
        Desktop.PutPointer(_heldAt);
        Raylib.ShowCursor();
    }

    public void ShowPointer(bool shown)
    {
        if (shown)
            Raylib.ShowCursor();
        else
            Raylib.HideCursor();
    }

    void KeepPointerInside()
    {
        var (mouse, width, height) = (Raylib.GetMousePosition(), Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        if (mouse.X > 0 && mouse.Y > 0 && mouse.X < width - 1 && mouse.Y < height - 1)
            return;
        // The jump must not show in the result: at x = 1279 in a window 1280 wide, the pointer
        // goes to 640 and _beyond grows by 639, so their sum is still 1279.
        Raylib.SetMousePosition(width / 2, height / 2);
        _beyond += mouse - Raylib.GetMousePosition();
    }

    /// <summary>Reads the input that has arrived. Called several times in a frame, so that a slow frame loses nothing.</summary>
    void Ask()
    {
        // Button changes from Clicks are heard before the poll, each with its own place instead of
        // the pointer's present one.
        foreach (var (button, held, place) in Clicks.Ahead())
            _changes.Hear(button, held, PlaceOf(place));
        while (Clicks.HandOver())
            HearButtons(Mouse);
        Raylib.PollInputEvents();
        // Read everything now, since the library forgets it at the next poll.
        var mouse = Mouse;
        // This queue also has keys that were pressed and released between two polls, which the
        // check of held keys below would miss.
        for (var key = Raylib.GetKeyPressed(); key != 0; key = Raylib.GetKeyPressed())
            foreach (var (from, to) in Keys)
                if ((int)from == key)
                    _changes.HearPress(to, mouse);
        foreach (var (from, to) in Keys)
            _changes.Hear(to, Raylib.IsKeyDown(from), mouse);
        HearButtons(mouse);
        _wheel += Raylib.GetMouseWheelMoveV();
        // A letter beyond U+FFFF adds two chars, a surrogate pair.
        for (var letter = Raylib.GetCharPressed(); letter > 0; letter = Raylib.GetCharPressed())
            _typed.AddRange(char.ConvertFromUtf32(letter));
        // Stays set once it is true, so a request to close seen in any poll reaches ShouldClose.
        _closes |= Raylib.WindowShouldClose();
    }

    void HearButtons(Vector2 mouse)
    {
        for (var i = 0; i < 3; i++)
            _changes.Hear(Key.Mouse0 + i, Raylib.IsMouseButtonDown((MouseButton)i), mouse);
    }

    /// <summary>
    /// Starts as true, so that the first Sample without a focused text field turns composing off.
    /// </summary>
    bool _composes = true;

    public void Sample(InputState state)
    {
        state.Mouse = Mouse;
        if (_holds)
            KeepPointerInside();
        _changes.Take(state);
        (state.Wheel, _wheel) = (_wheel, default);
        state.Typed.Clear();
        state.Typed.AddRange(_typed);
        _typed.Clear();
        SamplePads(state);
        LookAround(state);
        if (_composes != UI.TextInput.AnyFocused)
            Desktop.Compose(_composes = UI.TextInput.AnyFocused);
        var focused = (bool)Raylib.IsWindowFocused();
        if (focused == _focused)
            return;
        _focused = focused;
        // Passes the local value, not the field, which may have changed by the time the posted
        // call runs.
        Runtime.Post(() => Runtime.SetFocus(focused));
    }

    /// <summary>Checks the keyboard layout and the screen once a second: they rarely change, and asking the system takes time.</summary>
    void LookAround(InputState state)
    {
        if (Raylib.GetTime() < _lookedAt + 1)
            return;
        _lookedAt = Raylib.GetTime();
        if (Desktop.Letters() is var letters && letters != state.Letters)
            state.Letters = letters;
        FollowScreen();
    }

    // Most desktops number the left trigger between the two axes of the right stick.
    static readonly int[] PadAxes = [0, 1, 2, 4, 3, 5];

    /// <summary>Combines the input of all gamepads: systems also list keyboards and receivers as gamepads, so we can't tell which one the
    /// player uses.</summary>
    void SamplePads(InputState state)
    {
        // SamplePad only adds held buttons and stronger axes, so without clearing, released
        // buttons and unplugged gamepads would stay active.
        Array.Clear(state.Axes);
        Array.Clear(state.Held, (int)Key.Pad0, PadButtons.Length);
        var there = 0;
        for (var pad = 0; pad < MostPads; pad++)
            if (Raylib.IsGamepadAvailable(pad))
            {
                // One bit for each gamepad: numbers 0 and 2 give 5. The names are rebuilt only
                // when this changes, and are listed without gaps.
                there |= 1 << pad;
                SamplePad(pad, state);
            }
        if (there == _pads)
            return;
        _pads = there;
        state.Pads = [.. Enumerable.Range(0, MostPads).Where(pad => (there >> pad & 1) != 0).Select(Raylib.GetGamepadName_)];
    }

    static void SamplePad(int pad, InputState state)
    {
        for (var i = 0; i < PadButtons.Length; i++)
            state.Held[(int)Key.Pad0 + i] |= Raylib.IsGamepadButtonDown(pad, PadButtons[i]);
        for (var i = 0; i < Math.Min(6, Raylib.GetGamepadAxisCount(pad)); i++)
        {
            var value = Raylib.GetGamepadAxisMovement(pad, (GamepadAxis)i);
            // The library reports up on the left stick as negative; here, up is positive.
            if (i == 1)
                value = -value;
            // A trigger rests at -1. Exactly 0 means a device that has none.
            if (i >= 4)
                value = value == 0 ? 0 : (value + 1) / 2;
            // Rescales what lies beyond the dead zone, so that values grow from 0 without a jump
            // and still reach 1. A trigger at 0.18 was turned into 0.59 above, and gives (0.59 -
            // 0.18) / 0.82 = 0.5.
            value = MathF.Abs(value) < DeadZone ? 0 : MathF.Sign(value) * (MathF.Abs(value) - DeadZone) / (1 - DeadZone);
            // The strongest deflection wins, whatever its sign: -0.8 on one gamepad replaces 0.3
            // from another, so an idle device can't cancel the one in use.
            if (MathF.Abs(value) > MathF.Abs(state.Axes[PadAxes[i]]))
                state.Axes[PadAxes[i]] = value;
        }
    }
}
