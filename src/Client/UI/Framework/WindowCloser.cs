namespace Vandor.Client;

/// <summary>On a window's cross.</summary>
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
