namespace Vandor.Client;

/// <summary>On the button that closes a panel over its window: the back key presses it, and only the next time closes the window.</summary>
public sealed class BackKey : Component
{
    static readonly List<BackKey> Shown = [];

    static void ResetStatics() => Shown.Clear();

    protected override void OnEnabled() => Shown.Add(this);

    protected override void OnDisabled() => Shown.Remove(this);

    /// <summary>False when no such panel is open.</summary>
    public static bool Press()
    {
        if (Shown.Count == 0)
            return false;
        Shown[^1].Get<Button>().Tap();
        return true;
    }
}
