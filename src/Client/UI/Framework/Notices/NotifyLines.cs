namespace Vandor.Client;

/// <summary>Component that shows a few short lines: the newest on top, older ones move down. Its labels are named "txt_msg1" and so
/// on.</summary>
public sealed class NotifyLines : Component
{
    const float Stay = 4.7f,
        Fade = 0.3f;

    public const int Height = 28;

    readonly List<int> _order = [];
    Label[] _lines = [];
    double[] _ends = [];
    int _turn;

    protected override void OnCreated()
    {
        _lines = [.. GetAllInChildren<Label>(inactive: true)];
        _ends = new double[_lines.Length];
    }

    /// <summary>Sets the widths of the texts and of the dark backgrounds behind them. Longer texts are scaled down.</summary>
    public void SetWidth(int text, int back)
    {
        foreach (var line in _lines)
            (line.Width, line.GetInChildren<Sprite>(inactive: true).Width) = (text, back);
    }

    /// <summary>Height of the lines that are currently visible.</summary>
    public int HeightNow
    {
        get
        {
            var height = 0;
            // Lines don't move up when the ones above them have faded, so the oldest visible line sets the height.
            for (var i = 0; i < _order.Count; i++)
                if (Clock.Time < _ends[_order[^(i + 1)]] + Fade)
                    height = (i + 1) * Height;
            return height;
        }
    }

    public void Show(string text)
    {
        var line = _turn++ % _lines.Length;
        _ends[line] = Clock.Time + Stay;
        _order.Remove(line);
        _order.Add(line);
        var label = _lines[line];
        label.Text = text;
        label.Owner.SetActive(true);
        // The label may still be moving down from its previous use.
        TweenPosition.Begin(label.Owner, 0, default);
        StartRoutine(FadeLine(label, line, _turn));
        for (var i = 0; i < _order.Count - 1; i++)
            TweenPosition.Begin(_lines[_order[i]].Owner, 0.1f, new(0, -Height * (_order.Count - 1 - i), 0));
    }

    /// <summary>Lets all lines fade except for the newest ones.</summary>
    public void KeepNewest(int count)
    {
        for (var i = 0; i < _order.Count - count; i++)
            _ends[_order[i]] = Math.Min(_ends[_order[i]], Clock.Time);
    }

    /// <summary>Extends the time of all lines, because they are hidden at the moment.</summary>
    public void Wait(float seconds)
    {
        for (var line = 0; line < _ends.Length; line++)
            _ends[line] += seconds;
    }

    IEnumerator FadeLine(Label label, int line, int turn)
    {
        label.Alpha = 0;
        TweenAlpha.Begin(label.Owner, Fade, 1);
        while (Clock.Time < _ends[line])
            yield return null;
        if (turn + _lines.Length - 1 >= _turn)
            TweenAlpha.Begin(label.Owner, Fade, 0);
    }
}

/// <summary>Popup at the side of the screen that lists gold and experience as they are gained.</summary>
public sealed class PopupMessageSub : BasePopup
{
    static readonly Vector3 BesideRequest = new(364, 0, 0),
        Unseen = new(-3000, 0, 0);
    NotifyLines _lines;

    protected override void OnCreated() => _lines = GetInChildren<NotifyLines>(inactive: true);

    public void UINotify(eNotifyType type, string value)
    {
        if (type == eNotifyType.MISSION_MSG)
            _lines.Show(value);
    }

    // The lines are hidden during a dialogue, and move aside while a friend request is shown in their place.
    protected override void OnUpdate() =>
        _lines.Transform.LocalPosition =
            Moment.Now <= eMoment.Talk ? Unseen
            : MainUIWnd.IsCreated() && MainUIWnd.instance._askFriendNotify.IsAsking ? BesideRequest
            : default;
}
