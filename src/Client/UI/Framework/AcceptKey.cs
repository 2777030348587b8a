namespace Vandor.Client;

/// <summary>On the button that a window hopes for: Enter presses it.</summary>
public sealed class AcceptKey : Component
{
    static int _pressedAt;

    static void ResetStatics() => _pressedAt = 0;

    /// <summary>This frame's Enter has been answered already.</summary>
    public static bool Pressed => _pressedAt == Clock.Frame;

    protected override void OnUpdate()
    {
        if (
            Pressed
            || TextInput.AnyFocused && !UIMultipleIntInput.IsTyped
            || !Input.Down(Key.Return) && !Input.Down(Key.KeypadEnter)
            || !PopupUIMgr.instance.IsInLast(this)
        )
            return;
        _pressedAt = Clock.Frame;
        Get<Button>().Tap();
    }
}
