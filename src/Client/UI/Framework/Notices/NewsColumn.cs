namespace Vandor.Client;

/// <summary>
/// The layout of everything that <see cref="PopupMessage"/> shows: nothing lies over anything else. Over a window or popup the first entries stand in
/// the bar, between its title and its money; whatever doesn't fit there stands below the titles of popups.
/// </summary>
public sealed class NewsColumn : Component
{
    const float UnderButtons = 248,
        UnderMenu = -200,
        ScreenTop = 359,
        PopupTitles = 266,
        UnderTitles = 84,
        BesideTitle = -67,
        Gap = 6,
        Speed = 500;

    /// <summary>The widths of rolling news, mission lines and their backs, in the bar and elsewhere.</summary>
    static readonly (int Rolling, int Line, int Back) Narrow = (330, 330, 400),
        Wide = (760, 700, 620);

    /// <summary>Requests, rolling news and mission lines, from top to bottom.</summary>
    public SceneObject[] column = [];

    /// <summary>Banners and single lines. Each has a place of its own and moves down only if something above it needs the room.</summary>
    public SceneObject[] below = [];

    Widget[] _backs = [],
        _backsBelow = [];
    float[] _placesBelow = [];
    bool[] _stood = [];
    bool _isNarrow;

    /// <summary>How far from the middle the column stands.</summary>
    public static float X => PopupTopMenu.IsShown ? BesideTitle : 0;

    protected override void OnCreated()
    {
        _backs = [.. column.Select(BackOf)];
        _backsBelow = [.. below.Select(BackOf)];
        _placesBelow = [.. below.Select(static entry => entry.Transform.LocalPosition.Y)];
        _stood = new bool[column.Length];
        static Widget BackOf(SceneObject entry) => entry.GetInChildren<Widget>(inactive: true);
    }

    protected override void OnLateUpdate()
    {
        if (_isNarrow != PopupTopMenu.IsShown)
            Fit();
        var covered = Moment.IsCovered;
        var top =
            covered ? ScreenTop
            : Moment.Holds(eMoment.Menu) ? UnderMenu
            : UnderButtons;
        for (var i = 0; i < column.Length; i++)
        {
            var entry = column[i];
            var lines = entry.Get<NotifyLines>();
            var high = lines == null ? _backs[i].Height : lines.HeightNow;
            var stands = entry.Active && high > 0;
            if (stands)
            {
                // The lines' full height counts, so that they don't leave the bar when a second one comes.
                if (covered && top > UnderTitles && top - (lines == null ? high : lines.FullHeight) < PopupTitles)
                    top = UnderTitles;
                Put(entry, top - (lines == null ? high : NotifyLines.Height) / 2, glides: _stood[i]);
                top -= high + Gap;
            }
            _stood[i] = stands;
        }
        if (covered)
            top = Math.Min(top, UnderTitles);
        for (var i = 0; i < below.Length; i++)
            if (below[i].Active)
            {
                var half = _backsBelow[i].Height / 2f;
                var y = Math.Min(_placesBelow[i], top - half);
                below[i].Transform.LocalPosition = new(0, y, 0);
                top = y - half - Gap;
            }
    }

    void Fit()
    {
        _isNarrow = PopupTopMenu.IsShown;
        var widths = _isNarrow ? Narrow : Wide;
        foreach (var entry in column)
            if (entry.Get<NotifyLines>().Is(out var lines))
                lines.SetWidth(widths.Line, widths.Back);
            else if (entry.Get<Panel>().Is(out var panel) && panel.Clips)
                panel.ClipArea.Z = widths.Rolling;
    }

    static void Put(SceneObject entry, float y, bool glides)
    {
        var place = entry.Transform.LocalPosition;
        // Who still slides in from the side comes in his own row.
        if (entry.Get<TweenPosition>().Is(out var way) && way.Enabled)
            place.Y = y;
        else
        {
            // It waits for the hand on it: the press that answers it also closes an open tip, and would send it off before the click ends.
            var isHeld = Events.Hovered.Is(out var under) && under.Transform.IsBelow(entry.Transform);
            var step = isHeld ? 0 : Speed * Clock.UnscaledDelta;
            place = new(X, glides ? place.Y + Math.Clamp(y - place.Y, -step, step) : y, 0);
        }
        if (place != entry.Transform.LocalPosition)
            entry.Transform.LocalPosition = place;
    }
}
