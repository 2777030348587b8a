namespace Vandor.Client;

/// <summary>
/// Draws anew what may have changed: with any news all open windows and popups, and with their own records the parts of the main screen that have
/// said so here. However often news comes or is asked for, each does so once, at the end of the frame.
/// </summary>
public static class Redraw
{
    static HashSet<SceneObject> _changed = [],
        _now = [];
    static readonly List<(Component Part, eRecord Records, Action Show)> _parts = [];

    static void ResetStatics()
    {
        _changed.Clear();
        _now.Clear();
        _parts.Clear();
    }

    /// <summary>
    /// As long as the part lives, hidden or not, it is drawn anew with these records. A page whose news has to be asked for does so here, but never
    /// because of the answer.
    /// </summary>
    public static void With(Component part, eRecord records, Action show) => _parts.Add((part, records, show));

    public static void Ask(SceneObject obj)
    {
        if (obj != null)
            _changed.Add(obj);
    }

    /// <summary>What a refresh asks for itself is for the next frame.</summary>
    public static void Run()
    {
        Tell(Records.TakeChanges());
        if (Records.TakeNews())
        {
            if (GameUIWndMgr.instance != null)
                GameUIWndMgr.instance.WindowRefresh();
            PopupUIMgr.instance.PopupRefresh();
        }
        if (_changed.Count == 0)
            return;
        (_now, _changed) = (_changed, _now);
        foreach (var obj in _now)
            if (obj != null && obj.Active)
                Try(obj.Name, static obj => Show(obj), obj);
        _now.Clear();
    }

    static void Tell(eRecord changes)
    {
        if (changes == eRecord.None)
            return;
        for (var i = _parts.Count - 1; i >= 0; i--)
            if (_parts[i].Part == null)
                _parts.RemoveAt(i);
            else if ((_parts[i].Records & changes) != 0)
                Try(_parts[i].Part.Owner.Name, static show => show(), _parts[i].Show);
    }

    /// <summary>What can't be drawn keeps nothing else from it.</summary>
    static void Try<T>(string name, Action<T> show, T what)
    {
        try
        {
            show(what);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            GLog.LogError($"{name} can't be drawn anew: {error}");
        }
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
            Draw(popup, static popup => popup.PopupRefresh());
        }
        else if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.IsStacked(obj) && obj.Get<BaseUIWnd>().Is(out var window))
            Draw(window, static window => window.WndRefresh());
        foreach (var tabs in obj.GetAllInChildren<TabRow>())
            tabs.RefreshBadges();
    }

    /// <summary>Each answer draws it anew: a drawing that asked would ask for ever.</summary>
    static void Draw<T>(T page, Action<T> draw)
        where T : Component
    {
        var asked = Unanswered.TimesAsked;
        draw(page);
        if (Unanswered.TimesAsked != asked)
            GLog.LogError($"{page.Owner.Name} asks the server while it is drawn anew: it may when it opens, and by Redraw.With");
    }
}
