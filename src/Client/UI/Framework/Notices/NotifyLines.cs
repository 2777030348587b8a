namespace Vandor.Client;

/// <summary>Lines that take turns: the newest stands at the top of them, the others step down. Its labels are "txt_msg1" and so on.</summary>
public sealed class NotifyLines : Component
{
    const float Stay = 4.7f,
        Fade = 0.3f;

    public const int Height = 30;

    readonly List<int> _order = [];
    Label[] _lines = [];
    double[] _ends = [];
    int _turn;

    protected override void OnCreated()
    {
        _lines = [.. GetAllInChildren<Label>(inactive: true)];
        _ends = new double[_lines.Length];
    }

    public int FullHeight => _lines.Length * Height;

    /// <summary>Sets the width of the texts and of the dark strips behind them. Longer texts shrink.</summary>
    public void SetWidth(int text, int back)
    {
        foreach (var line in _lines)
            (line.Width, line.GetInChildren<Sprite>(inactive: true).Width) = (text, back);
    }

    /// <summary>The room that the lines take which can be seen.</summary>
    public int HeightNow
    {
        get
        {
            var height = 0;
            // The newest stands at the top, so older ones below it count as long as one of them is left.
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
        // It may still be on its way down from its last turn.
        TweenPosition.Begin(label.Owner, 0, default);
        StartRoutine(FadeLine(label, line, _turn));
        for (var i = 0; i < _order.Count - 1; i++)
            TweenPosition.Begin(_lines[_order[i]].Owner, 0.1f, new(0, -Height * (_order.Count - 1 - i), 0));
    }

    /// <summary>Nobody sees them just now, so they stay as much longer.</summary>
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

/// <summary>What a fight or a quest brought, at the side of the screen.</summary>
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

    // A foe may fall during a talk, and somebody may ask while they are being read.
    protected override void OnUpdate() =>
        _lines.Transform.LocalPosition =
            Moment.Now <= eMoment.Talk ? Unseen
            : MainUIWnd.IsCreated() && MainUIWnd.instance._askFriendNotify.IsAsking ? BesideRequest
            : default;
}
