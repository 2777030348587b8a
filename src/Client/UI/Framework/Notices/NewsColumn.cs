namespace Vandor.Client;

/// <summary>Component that arranges everything <see cref="PopupMessage"/> shows, so that nothing overlaps. While a window or popup is open,
/// the first entries are placed in the top bar between title and currencies, and the others below the titles of popups.</summary>
public sealed class NewsColumn : Component
{
    const float UnderButtons = 248,
        UnderMenu = -200,
        ScreenTop = 359,
        PopupTitles = 303,
        UnderTitles = 84,
        BesideTitle = -67,
        Gap = 6,
        Speed = 500;

    /// <summary>Widths of the rolling text, of mission lines and of their backgrounds outside the top bar.</summary>
    static readonly (int Rolling, int Line, int Back) Wide = (760, 700, 620);

    /// <summary>How many mission lines fit above the title of the highest popup.</summary>
    const int LinesAboveTitles = 2;

    /// <summary>Widths of the lines and the rolling text in the top bar, and how much wider the lines' faded backgrounds are. A rolling
    /// text can be read in less space, and stays too long to cover a currency.</summary>
    const int Narrowest = 300,
        NarrowestRolling = 140,
        Narrow = 330,
        Fade = 70;

    /// <summary>The question banner, rolling text and mission lines, from top to bottom.</summary>
    public SceneObject[] column = [];

    /// <summary>Other notices and single lines. Each has a fixed position and moves down only if the entries above it need the
    /// space.</summary>
    public SceneObject[] below = [];

    Widget[] _backs = [],
        _backsBelow = [];
    float[] _placesBelow = [];
    bool[] _stood = [];
    (int Line, int Rolling) _widths;

    /// <summary>Horizontal offset of an entry from the middle of the screen. In the top bar it stays clear of the currencies if the title
    /// leaves it enough space.</summary>
    public static float OffsetOf(int width)
    {
        if (!PopupTopMenu.IsShown)
            return 0;
        var (left, right) = PopupTopMenu.FreeSpace;
        return Math.Max(Math.Min(BesideTitle, right - width / 2f), left + width / 2f);
    }

    /// <summary>Widths of the lines and of the rolling text in the top bar; 0 without it.</summary>
    static (int Line, int Rolling) WidthsInBar => PopupTopMenu.IsShown ? (WidthFrom(Narrowest), WidthFrom(NarrowestRolling)) : default;

    static int WidthFrom(int least) => (int)Math.Clamp(PopupTopMenu.FreeSpace.Right - PopupTopMenu.FreeSpace.Left, least, Narrow);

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
        if (_widths != WidthsInBar)
            Fit();
        // A lesson points at buttons of the main screen, which must stay free.
        var covered = Moment.IsCovered && (PopupTopMenu.IsShown || !Moment.IsLesson);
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
                if (covered && lines != null)
                    lines.KeepNewest(LinesAboveTitles);
                // Use the height of all lines, so that the entry doesn't jump out of the top bar when a second line appears.
                if (covered && top > UnderTitles && top - (lines == null ? high : LinesAboveTitles * NotifyLines.Height) < PopupTitles)
                    top = UnderTitles;
                var x = OffsetOf(lines == null ? _backs[i].Width : _widths.Line);
                Put(entry, x, top - (lines == null ? high : NotifyLines.Height) / 2, glides: _stood[i]);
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
        _widths = WidthsInBar;
        var widths = _widths.Line > 0 ? (_widths.Rolling, _widths.Line, Back: _widths.Line + Fade) : Wide;
        for (var i = 0; i < column.Length; i++)
            if (column[i].Get<NotifyLines>().Is(out var lines))
                lines.SetWidth(widths.Line, widths.Back);
            else if (column[i].Get<Panel>().Is(out var panel) && panel.Clips)
            {
                panel.ClipArea.Z = widths.Rolling;
                // The way of the rolling text depends on this width: a wider background would stay without text for seconds.
                _backs[i].Width = widths.Rolling;
            }
    }

    public static bool IsPointedAt(SceneObject entry) => Events.Hovered.Is(out var under) && under.Transform.IsBelow(entry.Transform);

    static void Put(SceneObject entry, float x, float y, bool glides)
    {
        var place = entry.Transform.LocalPosition;
        // The entry is still sliding in from the side: set only its height.
        if (entry.Get<TweenPosition>().Is(out var way) && way.Enabled)
            place.Y = y;
        // Don't move an entry under the pointer: a popup may open just before a click, or close when a button is pressed.
        else if (glides && IsPointedAt(entry))
            return;
        else
        {
            var step = Speed * Clock.UnscaledDelta;
            place = new(x, glides ? place.Y + Math.Clamp(y - place.Y, -step, step) : y, 0);
        }
        if (place != entry.Transform.LocalPosition)
            entry.Transform.LocalPosition = place;
    }
}
