namespace Vandor.Client;

// What shows beside the windows, and what draws itself anew.
public sealed partial class GameUIWndMgr
{
    const float PictureTime = 60;

    eMainUICloseType mMainUICloseType;

    /// <summary>Every open window has to look anew.</summary>
    public void WindowRefresh()
    {
        foreach (var entry in mWindowsList)
            Redraw.Ask(entry.mGo);
    }

    /// <summary>One window has to, if it is open.</summary>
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

    /// <summary>How much of the main screen shows: all of it, or what a menu, a cut scene, a dialog or a picture leaves.</summary>
    public void SetMainUICloseType(eMainUICloseType type, bool bIsDialog)
    {
        mMainUICloseType = type;
        if (type != eMainUICloseType.ScreenShot)
            Cancel(StopScreenShot);
        else if (!IsPending(StopScreenShot))
            Delay(StopScreenShot, PictureTime);
        if (type is eMainUICloseType.CutScene or eMainUICloseType.Dialog)
            CloseAllWindows();
        // Who talks needs the screen for himself until the talk ends.
        if (type != eMainUICloseType.Init || bIsDialog || !PopupDialog.IsOpen)
            MainUIShown?.Invoke(type);
    }

    /// <summary>The main screen listens here.</summary>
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
