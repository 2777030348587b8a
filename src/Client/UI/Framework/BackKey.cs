namespace Vandor.Client;

/// <summary>Component for the button that closes a panel inside a window: the back key presses it, and closes the window only when no such
/// panel is open.</summary>
public sealed class BackKey : Component
{
    static readonly List<BackKey> Shown = [];

    static void ResetStatics() => Shown.Clear();

    protected override void OnEnabled() => Shown.Add(this);

    protected override void OnDisabled() => Shown.Remove(this);

    /// <summary>Presses the close button of the newest open panel. Returns false when there is none.</summary>
    public static bool Press()
    {
        if (Shown.Count == 0)
            return false;
        Shown[^1].Get<Button>().Tap();
        return true;
    }
}
