using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>Text field with one or several lines, selection and clipboard. While any text field has the focus, the game's keyboard
/// shortcuts are off.</summary>
public sealed class TextInput : Component
{
    static readonly List<TextInput> All = [];
    static TextInput? _focused;
    static int _leftAt;

    static TextInput() =>
        Runtime.OnStart(static () =>
        {
            _focused = null;
            _leftAt = -1;
            All.Clear();
        });

    [Field]
    string _text = "";

    [Field]
    public Bindings Changed { get; set; } = new();

    [Field]
    public Bindings Submitted { get; set; } = new();
    public Label? Label;
    public string Prompt = "";

    /// <summary>Maximum number of letters, or 0 for no limit.</summary>
    public int Limit;
    public bool Multiline,
        Password,
        DigitsOnly;
    public Color TextColor = Color.White,
        PromptColor = new(0.6f, 0.62f, 0.66f);

    // The selection is the text between _caret and _mark. _first is the first visible letter; it follows the caret.
    int _cameAt = -1,
        _caret,
        _mark,
        _first,
        _room;

    // The text before each change, for undo. Letters typed in sequence count as one change.
    readonly Stack<(string Text, int Caret)> _past = [];
    int _typedTo = -1;
    double _repeatAt,
        _movedAt,
        _pressedAt = -1;
    Key _repeating;
    bool _blink;

    /// <summary>Whether a text field has the focus. Stays true for the rest of the frame in which the focus was lost, so that the key that
    /// ended the input does nothing else.</summary>
    public static bool AnyFocused => _focused != null || _leftAt == Clock.Frame;

    public string Text
    {
        get => _text;
        set
        {
            value ??= "";
            if (Limit > 0 && value.Length > Limit)
                value = value[..Limit];
            if (_text == value)
                return;
            // The text behind the caret usually stays the same, so keep the caret's distance from the end.
            _caret = Focused ? Math.Max(value.Length - (_text.Length - _caret), 0) : value.Length;
            _text = value;
            _mark = _caret;
            _past.Clear();
            Show();
            Changed.Run();
        }
    }

    public bool Focused
    {
        get => ReferenceEquals(_focused, this) && _focused != null;
        set
        {
            if (value == Focused)
                return;
            var before = _focused;
            _focused = value ? this : null;
            if (value)
            {
                _cameAt = Clock.Frame;
                (_caret, _mark, _movedAt) = (_text.Length, IsNumber ? 0 : _text.Length, Clock.Real);
                Events.Selected = Owner;
            }
            else
            {
                _leftAt = Clock.Frame;
                if (Events.Selected == Owner)
                    Events.Selected = null;
            }
            if (before != null && value)
                before.Show();
            Show();
        }
    }

    /// <summary>Numbers are selected when they get the focus, because players usually replace them.</summary>
    bool IsNumber => _text.Length > 0 && _text.All(char.IsAsciiDigit);

    protected internal override void OnCreated()
    {
        if (Label == null)
            Label = GetInChildren<Label>(inactive: true);
    }

    protected internal override void OnEnabled()
    {
        All.Add(this);
        Show();
    }

    protected internal override void OnDisabled()
    {
        All.Remove(this);
        Focused = false;
    }

    protected internal override void OnSelect(bool selected) => Focused = selected;

    [Callable]
    public void Submit() => Submitted.Run();

    protected internal override void OnUpdate()
    {
        // The key that moved the focus here was meant for the previous field.
        if (!Focused || _cameAt == Clock.Frame)
            return;
        var (caret, mark) = (_caret, _mark);
        var control = Input.Held(Key.LeftControl) || Input.Held(Key.RightControl);
        // Before the shortcuts: letters pressed with Control aren't among the typed ones, but letters typed right after a shortcut may be.
        if (Input.Typed.Count > 0)
            Insert(string.Concat(Input.Typed), typed: true);
        if (Pressed(Key.Backspace))
            Remove(control ? WordBefore(_caret) : Before(_caret));
        if (Pressed(Key.Delete))
            Remove(control ? WordAfter(_caret) : After(_caret));
        if (Pressed(Key.Left))
            MoveTo(control ? WordBefore(_caret) : Before(_caret));
        if (Pressed(Key.Right))
            MoveTo(control ? WordAfter(_caret) : After(_caret));
        if (Multiline && Label != null)
            foreach (var (key, lines) in (ReadOnlySpan<(Key, int)>)[(Key.Up, -1), (Key.Down, 1)])
                if (Pressed(key))
                    MoveTo(PlaceAfter(Label.LetterBeside(Letters(_caret), lines)));
        if (Input.Down(Key.Home) || !Multiline && Input.Down(Key.Up))
            MoveTo(0);
        if (Input.Down(Key.End) || !Multiline && Input.Down(Key.Down))
            MoveTo(_text.Length);
        if (control && Input.Down(Keyboard.PlaceOf('a')))
            (_mark, _caret) = (0, _text.Length);
        var cuts = Input.Down(Keyboard.PlaceOf('x'));
        if (control && (cuts || Input.Down(Keyboard.PlaceOf('c'))) && !Password && _mark != _caret)
        {
            Runtime.Platform.Clipboard = _text[Math.Min(_mark, _caret)..Math.Max(_mark, _caret)];
            if (cuts)
                Remove(_caret);
        }
        if (control && Pressed(Keyboard.PlaceOf('v')))
            Insert(Runtime.Platform.Clipboard);
        if (control && Pressed(Keyboard.PlaceOf('z')) && _past.TryPop(out var before))
            Put(before.Text, before.Caret);
        if (Input.Down(Key.Tab) && Next() is { } next)
        {
            next.Focused = true;
            return;
        }
        if (Input.Down(Key.Return) || Input.Down(Key.KeypadEnter))
        {
            if (Multiline)
                Insert("\n");
            else
            {
                // Give up the focus first: the next keys belong to whatever the handler opens, such as a question. A handler that wants
                // more text sets the focus again.
                if (Submitted.Count > 0)
                    Focused = false;
                Submit();
            }
        }
        if ((caret, mark) != (_caret, _mark))
            _movedAt = Clock.Real;
        var blink = (int)((Clock.Real - _movedAt) * 2) % 2 == 0;
        if (blink != _blink || (caret, mark) != (_caret, _mark))
        {
            _blink = blink;
            Show();
        }
    }

    protected internal override void OnLateUpdate()
    {
        if (Focused && Input.Up(Key.Escape))
            Focused = false;
        if (Label != null && Label.Width != _room)
            Show();
    }

    /// <summary>The next text field on the screen, from top to bottom, then the first one again.</summary>
    TextInput? Next()
    {
        TextInput? next = null,
            first = null;
        foreach (var other in All)
        {
            if (ReferenceEquals(other, this) || GroundOf(other) != GroundOf(this))
                continue;
            if (IsBefore(this, other) && (next is null || IsBefore(other, next)))
                next = other;
            if (first is null || IsBefore(other, first))
                first = other;
        }
        return next ?? first;

        // Fields behind a popup lie on another ground.
        static (ScreenLayer, int)? GroundOf(TextInput field) => field.Get<Widget>()?.DrawnBy?.Ground;

        static bool IsBefore(TextInput a, TextInput b)
        {
            var (p, q) = (a.Transform.Position, b.Transform.Position);
            return MathF.Abs(p.Y - q.Y) > UIRoot.Unit * 4 ? p.Y > q.Y : p.X < q.X;
        }
    }

    int Before(int at) =>
        at <= 0 ? 0
        : at > 1 && char.IsLowSurrogate(_text[at - 1]) ? at - 2
        : at - 1;

    int After(int at) =>
        at >= _text.Length ? at
        : char.IsHighSurrogate(_text[at]) && at + 1 < _text.Length ? at + 2
        : at + 1;

    int WordBefore(int at)
    {
        while (at > 0 && _text[at - 1] == ' ')
            at--;
        while (at > 0 && _text[at - 1] != ' ')
            at--;
        return at;
    }

    int WordAfter(int at)
    {
        while (at < _text.Length && _text[at] != ' ')
            at++;
        while (at < _text.Length && _text[at] == ' ')
            at++;
        return at;
    }

    void MoveTo(int at)
    {
        _caret = at;
        if (!Input.Held(Key.LeftShift) && !Input.Held(Key.RightShift))
            _mark = at;
    }

    /// <summary>Whether the key was pressed in this frame or repeats because it is held.</summary>
    bool Pressed(Key key)
    {
        if (Input.Down(key))
        {
            (_repeating, _repeatAt) = (key, Clock.Real + 0.4);
            return true;
        }
        if (_repeating != key)
            return false;
        if (!Input.Held(key))
        {
            _repeating = Key.None;
            return false;
        }
        if (Clock.Real < _repeatAt)
            return false;
        _repeatAt = Clock.Real + 0.035;
        return true;
    }

    void Insert(string added, bool typed = false)
    {
        added = new string([
            .. (added ?? "").Where(letter =>
                letter == '\n'
                    ? Multiline
                    : !char.IsControl(letter)
                        && char.GetUnicodeCategory(letter) != System.Globalization.UnicodeCategory.Format
                        && (!DigitsOnly || char.IsAsciiDigit(letter))
            ),
        ]);
        var (from, to) = (Math.Min(_caret, _mark), Math.Max(_caret, _mark));
        if (Limit > 0)
            added = added[..Math.Clamp(Limit - _text.Length + to - from, 0, added.Length)];
        if (added.Length > 0 && char.IsHighSurrogate(added[^1]))
            added = added[..^1];
        if (added.Length == 0)
            return;
        if (!typed || from < to || from != _typedTo)
            _past.Push((_text, _caret));
        Put(string.Concat(_text.AsSpan(0, from), added, _text.AsSpan(to)), from + added.Length);
        if (typed)
            _typedTo = _caret;
    }

    /// <summary>Removes the selection or, if there is none, the text between the caret and another position.</summary>
    void Remove(int other)
    {
        var (from, to) =
            _mark != _caret ? (Math.Min(_caret, _mark), Math.Max(_caret, _mark)) : (Math.Min(_caret, other), Math.Max(_caret, other));
        if (from == to)
            return;
        _past.Push((_text, _caret));
        Put(_text.Remove(from, to - from), from);
    }

    void Put(string text, int caret)
    {
        (_text, _caret, _mark, _typedTo) = (text, caret, caret, -1);
        Show();
        Changed.Run();
    }

    protected internal override void OnPress(bool down)
    {
        if (!down || Label == null)
            return;
        var again = Clock.Real - _pressedAt < 0.35;
        _pressedAt = Clock.Real;
        var staysMarked = !Focused && IsNumber;
        Focused = true;
        if (staysMarked)
            return;
        _caret = PlaceUnderPointer();
        _mark = again ? 0 : _caret;
        if (again)
            _caret = _text.Length;
        (_movedAt, _blink) = (Clock.Real, true);
        Show();
    }

    protected internal override void OnDrag(Vector2 delta)
    {
        if (!Focused || Label == null)
            return;
        _caret = PlaceUnderPointer();
        Show();
    }

    int PlaceUnderPointer()
    {
        if (_text.Length == 0 || Camera.ForLayer(Owner.Layer) is not { } camera)
            return 0;
        var label = Label!;
        if (Multiline)
            return PlaceAfter(label.LetterAt(camera.ScreenToRay(Events.TouchPosition).Origin));
        var (area, printed) = (label.LocalArea, label.PrintedSize.X);
        var align = label.Align != TextAlign.Auto ? label.Align : (TextAlign)((int)label.Pivot % 3 + 1);
        var x =
            label.Transform.WorldToLocal(camera.ScreenToRay(Events.TouchPosition).Origin).X
            - (
                align switch
                {
                    TextAlign.Left => area.X,
                    TextAlign.Right => area.Z - printed,
                    _ => (area.X + area.Z - printed) / 2,
                }
            );
        var at = _first;
        while (at < _text.Length && x > WidthOf(at) / 2)
        {
            x -= WidthOf(at);
            at = After(at);
        }
        return at;
    }

    /// <summary>Position in the text after this many letters.</summary>
    int PlaceAfter(int letters)
    {
        var place = 0;
        for (; letters > 0; letters--)
            place = After(place);
        return place;
    }

    float WidthOf(int at)
    {
        var code =
            Password ? '•'
            : char.IsHighSurrogate(_text[at]) && at + 1 < _text.Length && char.IsLowSurrogate(_text[at + 1])
                ? char.ConvertToUtf32(_text[at], _text[at + 1])
            : _text[at];
        return (Label!.Bold ? Fonts.Bold : Fonts.Regular).Advance(code) * Label.FontSize + Label.SpacingX;
    }

    void Show()
    {
        if (Label == null)
            return;
        var label = Label;
        label.UseTags = false;
        _room = label.Width;
        label.Color = _text.Length > 0 ? TextColor : PromptColor;
        // Shows the prompt until something is typed.
        if (_text.Length == 0)
        {
            _first = 0;
            label.Text = Prompt;
            label.Caret = Focused ? (0, 0, _blink) : (-1, -1, false);
            return;
        }
        var end = _text.Length;
        if (Multiline)
            _first = 0;
        else
        {
            // If the text is too long, show the part around the caret.
            _first = Focused ? Math.Min(_first, _caret) : 0;
            var room = _room - 2f;
            var width = 0f;
            for (var at = _caret; Focused && at > _first; )
            {
                at = Before(at);
                if ((width += WidthOf(at)) > room)
                {
                    _first = After(at);
                    break;
                }
            }
            width = 0;
            for (end = _first; end < _text.Length && (width += WidthOf(end)) <= room; )
                end = After(end);
            // After letters were removed at the end, there is room again for some in front.
            while (end == _text.Length && _first > 0 && (width += WidthOf(Before(_first))) <= room)
                _first = Before(_first);
        }
        label.Text = Password ? new string('•', end - _first) : _text[_first..end];
        label.Caret = Focused ? (Letters(_caret), Letters(Math.Clamp(_mark, _first, end)), _blink) : (-1, -1, false);
    }

    /// <summary>Number of visible letters before a position in the text.</summary>
    int Letters(int at)
    {
        var count = 0;
        for (var i = _first; i < at; i = After(i))
            count++;
        return count;
    }
}
