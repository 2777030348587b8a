namespace Vandor.Client;

/// <summary>Leaves only the talk while its reader's pointer is elsewhere and he writes nothing. Until the pointer has been there once,
/// everything stands: he may have come by a key.</summary>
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
        // What is dragged keeps the pointer, wherever that is.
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
