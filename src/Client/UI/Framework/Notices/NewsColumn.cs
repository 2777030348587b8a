namespace Vandor.Client;

/// <summary>
/// One column for what others want and tell: requests, running news and lines, with the titles of the moment below them. Nothing in it lies over
/// anything else in it, and over a window it has room between the bar's title and its money.
/// </summary>
public sealed class NewsColumn : Component
{
    const float UnderButtons = 248,
        UnderMenu = -200,
        ScreenTop = 359,
        BesideTitle = -67,
        Gap = 6,
        Speed = 500;

    /// <summary>From top to bottom.</summary>
    public SceneObject[] column = [];

    /// <summary>They have places of their own, and leave them only downwards.</summary>
    public SceneObject[] titles = [];

    Widget[] _backs = [],
        _titleBacks = [];
    float[] _titlePlaces = [];
    bool[] _stood = [];

    /// <summary>How far from the middle it stands.</summary>
    public static float X => PopupTopMenu.IsShown ? BesideTitle : 0;

    protected override void OnCreated()
    {
        _backs = [.. column.Select(BackOf)];
        _titleBacks = [.. titles.Select(BackOf)];
        _titlePlaces = [.. titles.Select(static title => title.Transform.LocalPosition.Y)];
        _stood = new bool[column.Length];
        static Widget BackOf(SceneObject entry) => entry.GetInChildren<Widget>(inactive: true);
    }

    protected override void OnLateUpdate()
    {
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
            // What lies behind windows needs no room before them.
            var stands = entry.Active && high > 0 && (!covered || entry.Get<Panel>().Is(out var panel) && panel.Front != ScreenLayer.None);
            if (stands)
            {
                Put(entry, top - (lines == null ? high : NotifyLines.Height) / 2, glides: _stood[i]);
                top -= high + Gap;
            }
            _stood[i] = stands;
        }
        for (var i = 0; i < titles.Length; i++)
            if (titles[i].Active)
                titles[i].Transform.LocalPosition = new(0, Math.Min(_titlePlaces[i], top - _titleBacks[i].Height / 2f), 0);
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
