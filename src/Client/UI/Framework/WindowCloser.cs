namespace Vandor.Client;

/// <summary>Closes the window on whose cross it sits.</summary>
public sealed class WindowCloser : Component
{
    [Callable]
    public void OnClick()
    {
        SoundMgr.instance.PlaySoundEffect("UI_Close");
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.CloseWindow();
    }
}
