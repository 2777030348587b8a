namespace Vandor.Client;

/// <summary>Component that hides everything but the chat's messages while the mouse is elsewhere and the player isn't typing. It waits
/// until the mouse has been over the window once, because the player may have opened it with a key.</summary>
public sealed class ChatUIMouseOver : Component
{
    public ChatBoard board;
    public SceneObject area;

    bool _hasBeenThere,
        _isBare;

    protected override void OnEnabled() => _hasBeenThere = false;

    protected override void OnDisabled() => SetBare(false);

    protected override void OnUpdate()
    {
        // While the player drags, the mouse may leave the window.
        if (Input.Held(Key.Mouse0))
            return;
        var isThere = Events.Hovered != null && Events.Hovered.Transform.IsBelow(area.Transform);
        _hasBeenThere |= isThere;
        SetBare(_hasBeenThere && !isThere && !TextInput.AnyFocused);
    }

    void SetBare(bool bare)
    {
        if (_isBare == bare)
            return;
        _isBare = bare;
        board.SetVisible_HideObject(!bare);
    }
}
