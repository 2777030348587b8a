namespace Vandor.Client;

/// <summary>Component that shows a tip while the pointer rests on its widget: the widget's name and its key.</summary>
public sealed class HoverTip : Component
{
    public string text = "";
    public eShortcutType key;

    /// <summary>Function that returns the tip's text, for texts that can change. No tip appears while it returns an empty text.</summary>
    public Func<string> Words;

    public string Text => Words == null ? text : Words() ?? "";

    protected override void OnHover(bool over)
    {
        if (over)
            HoverTipView.Show(this);
        else
            HoverTipView.Hide(this);
    }

    protected override void OnPress(bool down)
    {
        // Pressing a button hides its tip, except on a disabled button: its tip says why it is disabled, and the notice that says so may be
        // hidden by a popup.
        if (down && !(Get<WhyNot>().Is(out var grey) && grey.Words != null))
            HoverTipView.Hide(this);
    }

    protected override void OnDisabled() => HoverTipView.Hide(this);

    public static void Set(SceneObject go, Func<string> words) => go.GetOrAdd<HoverTip>().Words = words;
}

/// <summary>Component that brightens a widget while the pointer is on it.</summary>
public sealed class HoverLight : Component
{
    static readonly Color Lit = new(1.4f, 1.4f, 1.4f);

    public Widget light;

    protected override void OnHover(bool over) => light.Color = over ? Lit : Color.White;

    protected override void OnDisabled() => light.Color = Color.White;
}

/// <summary>Component that draws the current tip next to its widget.</summary>
public sealed class HoverTipView : Component
{
    const float Wait = 0.35f,
        Fade = 0.12f,
        Gap = 16,
        Margin = 20;
    const int Widest = 300;

    public Label txt;

    static HoverTipView _instance;

    static void ResetStatics() => _instance = null;

    Panel _panel;
    HoverTip _of;
    double _since;
    string _words;
    bool _cameByItself;

    protected override void OnCreated()
    {
        (_instance, _panel) = (this, Get<Panel>());
        _panel.Alpha = 0;
    }

    public static void Show(HoverTip of)
    {
        if (_instance == null)
            return;
        (_instance._of, _instance._since, _instance._panel.Alpha) = (of, Clock.Time, 0);
        _instance._cameByItself = Input.Moved == default;
    }

    public static void Hide(HoverTip of)
    {
        if (_instance != null && ReferenceEquals(_instance._of, of))
            _instance._of = null;
    }

    protected override void OnLateUpdate()
    {
        // The widget under the pointer is hidden during cutscenes, flights and dialogues.
        if (Moment.Holds(eMoment.Film) || Moment.Holds(eMoment.Flight) || Moment.Holds(eMoment.Talk))
            _of = null;
        // The widget appeared under a resting pointer: show no tip until the player moves the pointer.
        if (_cameByItself)
            (_since, _cameByItself) = (Clock.Time, Input.Moved == default);
        if (_of == null || Clock.Time - _since < Wait)
        {
            if (_panel.Alpha > 0)
                _panel.Alpha = _of == null ? _panel.Alpha - Clock.Delta / Fade : 0;
            return;
        }
        // The words can change while the tip is shown: the reason for a grey button may have ended.
        if (_panel.Alpha == 0 || _of.Text != _words)
            Write();
        _panel.Alpha = txt.Text.Length > 0 ? _panel.Alpha + Clock.Delta / Fade : 0;
    }

    void Write()
    {
        var (words, key) = (
            _of.Text,
            _of.key == eShortcutType.None
            || !KeyboardShortCutManager.IsKeyboardPlay
            || KeyboardShortCutManager.instance.GetMappedKey(_of.key) == Key.None
                ? ""
                : KeyboardShortCutManager.instance.GetKeyString(_of.key)
        );
        _words = words;
        txt.Overflow = Overflow.GrowBoth;
        txt.Text = key.Length == 0 ? words : $"{words}  [ffd27a]{key.ToUpperInvariant()}[-]";
        if (txt.PrintedSize.X > Widest)
        {
            txt.Overflow = Overflow.GrowHeight;
            txt.Width = Widest;
        }
        var size = txt.PrintedSize;
        // The tip goes above or below the widget, on the side towards the middle of the screen, where there is space.
        var bounds = _of.Get<TouchArea>().WorldBounds;
        var root = Transform.Parent;
        var (low, high) = (root.WorldToLocal(bounds.Center - bounds.Extents), root.WorldToLocal(bounds.Center + bounds.Extents));
        var (halfWidth, halfHeight) = (UIRoot.WidthNow / 2 - size.X / 2 - Margin, size.Y / 2 + Gap);
        Transform.LocalPosition = new(
            Math.Clamp((low.X + high.X) / 2, -halfWidth, halfWidth),
            low.Y + high.Y > 0 ? low.Y - halfHeight : high.Y + halfHeight,
            0
        );
    }
}

/// <summary>Component that fades in its panel while the pointer is over a given area.</summary>
public sealed class ShownUnderPointer : Component
{
    const float Fade = 0.15f;

    public SceneObject around;

    protected override void OnUpdate() =>
        Get<Panel>().Alpha += (Events.Hovered.Is(out var under) && under.Transform.IsBelow(around.Transform) ? 1 : -1) * Clock.Delta / Fade;
}

/// <summary>Component that scales an image so that it always covers the whole screen.</summary>
public sealed class CoverScreen : Component
{
    protected override void OnEnabled() => Fit();

    protected override void OnLateUpdate() => Fit();

    void Fit()
    {
        var picture = Get<Widget>();
        if (picture == null)
            return;
        Transform.LocalScale = new(Math.Max(UIRoot.WidthNow / picture.Width, UIRoot.Height / picture.Height));
    }
}
