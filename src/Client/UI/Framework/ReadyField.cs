namespace Vandor.Client;

/// <summary>On the field for whose words a popup or a page has opened: one may type at once.</summary>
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
