namespace Vandor.Client;

/// <summary>On the button that a window hopes for: Enter presses it.</summary>
public sealed class AcceptKey : Component
{
    /// <summary>The player has opened it to type, and may be done at once.</summary>
    public bool ReadsNothing;

    static int _pressedAt;

    static void ResetStatics() => _pressedAt = 0;

    /// <summary>He types an answer to it: an amount, or words into a field that hears of no Enter itself.</summary>
    static bool IsTyped =>
        UIMultipleIntInput.IsTyped
        || Events.Selected.Is(out var typed)
            && typed.Get<TextInput>().Is(out var input)
            && input.Focused
            && !input.Multiline
            && input.Submitted.Count == 0
            && PopupUIMgr.instance.IsInFront(input);

    /// <summary>This frame's Enter has been answered already.</summary>
    public static bool Pressed => _pressedAt == Clock.Frame;

    protected override void OnUpdate()
    {
        if (
            Pressed
            || TextInput.AnyFocused && !IsTyped
            || !Input.Down(Key.Return) && !Input.Down(Key.KeypadEnter)
            || !PopupUIMgr.instance.IsInFront(this)
            // Who has read neither words nor number meant something else by it, such as the chat.
            || !ReadsNothing && !IsTyped && !Get<TouchArea>().IsRead
        )
            return;
        _pressedAt = Clock.Frame;
        Get<Button>().Tap();
    }
}
