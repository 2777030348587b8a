namespace Vandor.Client;

/// <summary>Refreshes the interface when records have changed: all open windows and popups after any change, and the parts of the main
/// screen registered here after changes of their own records. Each is refreshed at most once per frame, at its end.</summary>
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

    /// <summary>Registers a function that runs whenever one of these records changes, as long as the component exists, even while it is
    /// hidden. It may send a request for missing data, but never in reaction to the answer of that same request.</summary>
    public static void With(Component part, eRecord records, Action show) => _parts.Add((part, records, show));

    public static void Ask(SceneObject obj)
    {
        if (obj != null)
            _changed.Add(obj);
    }

    /// <summary>Runs all due refreshes. A refresh requested by one of them runs in the next frame.</summary>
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

    /// <summary>Logs an error, so that one failing refresh doesn't stop the others.</summary>
    static void Try<T>(string name, Action<T> show, T what)
    {
        try
        {
            show(what);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            GLog.LogError($"{name} can't be refreshed: {error}");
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

    /// <summary>Refreshes a window or popup, and logs an error if it sends a request: the answer would refresh it again, in an endless
    /// loop.</summary>
    static void Draw<T>(T page, Action<T> draw)
        where T : Component
    {
        var asked = Unanswered.TimesAsked;
        draw(page);
        if (Unanswered.TimesAsked != asked)
            GLog.LogError($"{page.Owner.Name} sends a request while it is refreshed. Send it when the window opens, or by Redraw.With.");
    }
}
