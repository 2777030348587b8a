using System.Numerics;

namespace Vandor.Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled,
}

/// <summary>A finger on the screen, or the mouse as finger 0. Positions are in pixels from the bottom left.</summary>
public record struct Touch(int Finger, TouchPhase Phase, Vector2 Position, Vector2 Delta);

/// <summary>Key numbers. The player's key map is saved with them, so don't change them.</summary>
public enum Key
{
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    Space = 32,
    Quote = 39,
    Comma = 44,
    Minus = 45,
    Period = 46,
    Slash = 47,
    Alpha0 = 48,
    Alpha1,
    Alpha2,
    Alpha3,
    Alpha4,
    Alpha5,
    Alpha6,
    Alpha7,
    Alpha8,
    Alpha9,
    Semicolon = 59,
    Equal = 61,
    LeftBracket = 91,
    Backslash = 92,
    RightBracket = 93,
    Backquote = 96,
    A = 97,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Delete = 127,
    Keypad0 = 256,
    Keypad1,
    Keypad2,
    Keypad3,
    Keypad4,
    Keypad5,
    Keypad6,
    Keypad7,
    Keypad8,
    Keypad9,
    KeypadPeriod,
    KeypadDivide,
    KeypadMultiply,
    KeypadMinus,
    KeypadPlus,
    KeypadEnter,
    KeypadEquals,
    Up,
    Down,
    Right,
    Left,
    Insert,
    Home,
    End,
    PageUp,
    PageDown,
    F1 = 282,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    F13,
    F14,
    F15,
    CapsLock = 301,
    RightShift = 303,
    LeftShift,
    RightControl,
    LeftControl,
    RightAlt,
    LeftAlt,
    Mouse0 = 323,
    Mouse1,
    Mouse2,
    Mouse3,
    Mouse4,
    Mouse5,
    Mouse6,
    Pad0 = 330,
    Pad19 = 349,
    Count = 512,
}

/// <summary>State of all input devices in one frame.</summary>
public sealed class InputState
{
    public readonly bool[] Held = new bool[(int)Key.Count];
    public Vector2 Mouse;
    public Vector2 Wheel;

    /// <summary>Characters typed or pasted since the last frame, composed ones only when complete.</summary>
    public readonly List<char> Typed = [];
    public readonly List<Touch> Touches = [];

    /// <summary>"Horizontal", "Vertical", then axes 3 to 10. Values are -1 to 1 after the dead zone.</summary>
    public readonly float[] Axes = new float[10];
    public string[] Pads = [];

    /// <summary>The characters on the player's keyboard at the positions of <see cref="Keyboard.Places"/>.</summary>
    public string Letters = Keyboard.Places;

    internal void TakeFrom(InputState other)
    {
        other.Held.CopyTo(Held, 0);
        Mouse = other.Mouse;
        Wheel = other.Wheel;
        other.Wheel = default;
        Typed.Clear();
        Typed.AddRange(other.Typed);
        other.Typed.Clear();
        Touches.Clear();
        Touches.AddRange(other.Touches);
        other.Axes.CopyTo(Axes, 0);
        Pads = other.Pads;
        Letters = other.Letters;
    }
}

/// <summary>Queue of key and button changes, for a window that receives events more often than it draws. Each frame takes at most one
/// change of each key, so that even the shortest press isn't lost, and a click gets the mouse position at which it happened.</summary>
public sealed class KeyChanges
{
    const int Most = 12;

    readonly bool[] _heard = new bool[(int)Key.Pad0],
        _shown = new bool[(int)Key.Pad0];
    readonly Queue<(Key Key, bool Held, Vector2 Mouse)> _waiting = new();
    readonly List<Key> _taken = [];

    public void Hear(Key key, bool held, Vector2 mouse)
    {
        // Drop further letter keys when the queue is full: a fast typist's keys would still be processed long after typing. The text itself
        // comes through InputState.Typed.
        if (_heard[(int)key] == held || held && _waiting.Count >= Most && IsTyped(key))
            return;
        _heard[(int)key] = held;
        _waiting.Enqueue((key, held, mouse));
    }

    static bool IsTyped(Key key) => key is >= Key.Space and <= Key.Z or >= Key.Keypad0 and <= Key.KeypadPlus or Key.KeypadEquals;

    /// <summary>Records a press seen only afterwards: the key went down since the last check and may be up again.</summary>
    public void HearPress(Key key, Vector2 mouse)
    {
        Hear(key, false, mouse);
        Hear(key, true, mouse);
    }

    public void Take(InputState state)
    {
        _taken.Clear();
        while (_waiting.TryPeek(out var change) && !_taken.Contains(change.Key))
        {
            _waiting.Dequeue();
            _taken.Add(change.Key);
            _shown[(int)change.Key] = change.Held;
            if (change.Key >= Key.Mouse0)
                state.Mouse = change.Mouse;
        }
        _shown.CopyTo(state.Held, 0);
    }
}

/// <summary>Input of this frame: keys, buttons, pointer and typed text. The mouse is finger 0.</summary>
public static class Input
{
    static readonly InputState State = new();
    static readonly bool[] Before = new bool[(int)Key.Count];
    static readonly List<Touch> Fingers = [];
    static Vector2 _mouseBefore,
        _heldAt;
    static bool _holds;

    public static Vector2 Mouse => _holds ? _heldAt : State.Mouse;

    /// <summary>Movement of the mouse since the last frame; goes on while the pointer is held.</summary>
    public static Vector2 Moved { get; private set; }

    /// <summary>While set, the pointer is hidden and stays in place, and the edges of the screen don't limit mouse movement.</summary>
    public static bool HoldsPointer
    {
        get => _holds;
        set
        {
            if (_holds == value)
                return;
            if (value)
                _heldAt = State.Mouse;
            else
                State.Mouse = _mouseBefore = _heldAt;
            _holds = value;
            Runtime.Platform.HoldPointer(value);
        }
    }
    public static Vector2 Wheel => State.Wheel;
    public static IReadOnlyList<char> Typed => State.Typed;
    public static IReadOnlyList<Touch> Touches => Fingers;
    public static IReadOnlyList<string> Pads => State.Pads;
    internal static string Letters => State.Letters;

    public static bool Held(Key key) => State.Held[(int)key];

    public static bool Down(Key key) => State.Held[(int)key] && !Before[(int)key];

    public static bool Up(Key key) => !State.Held[(int)key] && Before[(int)key];

    /// <summary>Value of an axis: "Horizontal", "Vertical", "Joy_Axis_03" to "Joy_Axis_10".</summary>
    public static float Axis(string name) =>
        name switch
        {
            "Horizontal" => State.Axes[0],
            "Vertical" => State.Axes[1],
            _ => name.StartsWith("Joy_Axis_", StringComparison.Ordinal) && int.TryParse(name.AsSpan(9), out var n) && n is >= 3 and <= 10
                ? State.Axes[n - 1]
                : 0,
        };

    /// <summary>Real time of the player's last touch, key press, wheel or gamepad movement.</summary>
    public static double LastActivity { get; private set; }

    internal static void Sample()
    {
        State.Held.CopyTo(Before, 0);
        Runtime.Platform.Sample(State);
        Fingers.Clear();
        Moved = State.Mouse - _mouseBefore;
        _mouseBefore = State.Mouse;
        var moved = _holds ? default : Moved;
        if (Down(Key.Mouse0))
            Fingers.Add(new Touch(0, TouchPhase.Began, Mouse, default));
        else if (Held(Key.Mouse0))
            Fingers.Add(new Touch(0, moved == default ? TouchPhase.Stationary : TouchPhase.Moved, Mouse, moved));
        else if (Up(Key.Mouse0))
            Fingers.Add(new Touch(0, TouchPhase.Ended, Mouse, moved));
        Fingers.AddRange(State.Touches);
        if (
            Moved != default
            || State.Wheel != default
            || Fingers.Count > 0
            || State.Typed.Count > 0
            || Array.IndexOf(State.Held, true) >= 0
            || Array.Exists(State.Axes, static a => a != 0)
        )
            LastActivity = Clock.Real;
    }
}
