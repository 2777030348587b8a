namespace Vandor.Client;

/// <summary>Windows and popups that have to look anew. However often that is asked for, each does so once, at the end of the frame.</summary>
static class Redraw
{
    static HashSet<SceneObject> _changed = [],
        _now = [];

    static void ResetStatics()
    {
        _changed.Clear();
        _now.Clear();
    }

    public static void Ask(SceneObject obj)
    {
        if (obj != null)
            _changed.Add(obj);
    }

    /// <summary>What a refresh asks for itself is for the next frame.</summary>
    public static void Run()
    {
        if (_changed.Count == 0)
            return;
        (_now, _changed) = (_changed, _now);
        foreach (var obj in _now)
            if (obj != null && obj.Active)
                try
                {
                    Show(obj);
                }
                catch (Exception error) when (error is not OutOfMemoryException)
                {
                    GLog.LogError($"{obj.Name} can't be drawn anew: {error}");
                }
        _now.Clear();
    }

    static void Show(SceneObject obj)
    {
        if (obj.Get<BasePopup>().Is(out var popup))
        {
            if (!popup.Lasts)
            {
                popup.CloseSelf();
                return;
            }
            popup.PopupRefresh();
        }
        else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.IsStacked(obj) && obj.Get<BaseUIWnd>().Is(out var window))
            window.WndRefresh();
        foreach (var tabs in obj.GetAllInChildren<TabRow>())
            tabs.RefreshBadges();
    }
}
