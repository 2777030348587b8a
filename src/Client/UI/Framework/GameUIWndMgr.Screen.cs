namespace Vandor.Client;

// Refreshing windows, and how much of the main screen is visible.
public sealed partial class GameUIWndMgr
{
    const float PictureTime = 60;

    eMainUICloseType mMainUICloseType;

    /// <summary>Refreshes all open windows at the end of the frame.</summary>
    public void WindowRefresh()
    {
        foreach (var entry in mWindowsList)
            Redraw.Ask(entry.mGo);
    }

    /// <summary>Refreshes one window at the end of the frame, if it is open.</summary>
    public void WindowRefresh(SceneObject obj)
    {
        if (IsStacked(obj))
            Redraw.Ask(obj);
    }

    public bool IsStacked(SceneObject window)
    {
        foreach (var entry in mWindowsList)
            if (entry.mGo == window)
                return true;
        return false;
    }

    public void SetServerSendAsk(bool visible) => PopupSendAsk.Show(visible);

    /// <summary>Shows the whole main screen (Init), or hides it for a menu, cutscene, dialogue or screenshot.</summary>
    public void SetMainUICloseType(eMainUICloseType type, bool bIsDialog)
    {
        mMainUICloseType = type;
        if (type != eMainUICloseType.ScreenShot)
            Cancel(StopScreenShot);
        else if (!IsPending(StopScreenShot))
            Delay(StopScreenShot, PictureTime);
        if (type is eMainUICloseType.CutScene or eMainUICloseType.Dialog)
            CloseAllWindows();
        // The main screen stays hidden until an open dialogue has ended.
        if (type != eMainUICloseType.Init || bIsDialog || !PopupDialog.IsOpen)
            MainUIShown?.Invoke(type);
    }

    /// <summary>Raised when the main screen has to show or hide itself.</summary>
    public event Action<eMainUICloseType> MainUIShown;
    public eMainUICloseType MainUICloseType => mMainUICloseType;

    public void StopScreenShot() => SetMainUICloseType(eMainUICloseType.Init, false);
}

public enum eMainUICloseType
{
    Init,
    Menu,
    CutScene,
    Dialog,
    ScreenShot,
}
