namespace Vandor.Client;

/// <summary>Component for a text field that gets the focus when its popup or page opens, so that the player can type at once.</summary>
public sealed class ReadyField : Component
{
    bool _isNew;

    protected override void OnEnabled() => _isNew = true;

    protected override void OnUpdate()
    {
        if (!_isNew)
            return;
        _isNew = false;
        if (!TextInput.AnyFocused)
            Get<TextInput>().Focused = true;
    }
}
