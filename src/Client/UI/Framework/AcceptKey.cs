namespace Vandor.Client;

/// <summary>On the button that a window hopes for: Enter presses it.</summary>
public sealed class AcceptKey : Component
{
    /// <summary>The player has opened it to type, and may be done at once.</summary>
    public bool ReadsNothing;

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
            // Who has read neither words nor number meant something else by it, such as the chat.
            || !ReadsNothing && !UIMultipleIntInput.IsTyped && !Get<TouchArea>().IsRead
        )
            return;
        _pressedAt = Clock.Frame;
        Get<Button>().Tap();
    }
}
