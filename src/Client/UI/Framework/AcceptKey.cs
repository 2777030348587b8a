namespace Vandor.Client;

/// <summary>Component for the default button of a window or popup: Enter presses it.</summary>
public sealed class AcceptKey : Component
{
    /// <summary>Makes Enter work as soon as the popup opens. Other buttons wait until the player has had time to read them, but this popup
    /// was opened to type into.</summary>
    public bool ReadsNothing;

    /// <summary>Makes the gamepad's button for dialogues press it, too.</summary>
    public bool EndsTalk;

    static int _pressedAt;

    static void ResetStatics() => _pressedAt = 0;

    /// <summary>Whether the player is typing into a field of this window: an amount, or a single-line text whose field doesn't handle Enter
    /// itself.</summary>
    static bool IsTyped =>
        UIMultipleIntInput.IsTyped
        || Events.Selected.Is(out var typed)
            && typed.Get<TextInput>().Is(out var input)
            && input.Focused
            && !input.Multiline
            && input.Submitted.Count == 0
            && PopupUIMgr.instance.IsInFront(input);

    /// <summary>Whether a button has already handled Enter in this frame.</summary>
    public static bool Pressed => _pressedAt == Clock.Frame;

    protected override void OnUpdate()
    {
        if (
            Pressed
            || TextInput.AnyFocused && !IsTyped
            || !Input.Down(Key.Return) && !Input.Down(Key.KeypadEnter) && !(EndsTalk && GJoypadMapping.IsJoyActBtn_Down(eJoyBtnAct.Skill00))
            || !PopupUIMgr.instance.IsInFront(this)
            // Only system messages lie in front of the black screen.
            || PowerSavingMgr.IsSaving && !SMsgBox.instance.IsActive()
            // A button that has just appeared ignores Enter, which was probably meant for something else, such as the chat.
            || !ReadsNothing && !IsTyped && !Get<TouchArea>().IsRead
        )
            return;
        _pressedAt = Clock.Frame;
        Get<Button>().Tap();
    }
}
