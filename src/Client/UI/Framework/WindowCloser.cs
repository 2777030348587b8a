/*
 * Plays the closing sound, then has the window manager close its window if the manager exists.
 */
namespace Vandor.Client;

/// <summary>Component for a window's close button.</summary>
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
