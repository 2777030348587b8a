namespace Vandor.Client;

// What shows beside the windows, and what draws itself anew.
public sealed partial class GameUIWndMgr
{
    const float PictureTime = 60;

    readonly HashSet<SceneObject> _changed = [];
    eMainUICloseType mMainUICloseType;

    /// <summary>Every open window has to look anew; it does so once, at the end of this frame.</summary>
    public void WindowRefresh()
    {
        foreach (var entry in mWindowsList)
            _changed.Add(entry.mGo);
    }

    /// <summary>One window has to, if it is open.</summary>
    public void WindowRefresh(SceneObject obj)
    {
        if (obj != null)
            _changed.Add(obj);
    }

    protected override void OnLateUpdate()
    {
        if (_changed.Count == 0)
            return;
        SceneObject[] changed = [.. _changed];
        _changed.Clear();
        foreach (var obj in changed)
            if (obj != null && obj.Active && mWindowsList.Exists(entry => entry.mGo == obj) && obj.Get<BaseUIWnd>().Is(out var window))
            {
                window.WndRefresh();
                foreach (var tabs in window.GetAllInChildren<TabRow>())
                    tabs.RefreshBadges();
            }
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
