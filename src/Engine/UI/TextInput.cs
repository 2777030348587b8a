using System.Numerics;

namespace Vandor.Engine.UI;

/// <summary>A line, or several, that the player types. Any focused input silences the game's shortcuts.</summary>
public sealed class TextInput : Component
{
    static TextInput? _focused;

    static TextInput() => Runtime.OnStart(static () => _focused = null);

    [Field] string _text = "";
    [Field] public Bindings Changed { get; set; } = new();
    [Field] public Bindings Submitted { get; set; } = new();
    public Label? Label;
    public string Prompt = "";
    /// <summary>0 for none.</summary>
    public int Limit;
    public bool Multiline, Password, DigitsOnly;
    public Color TextColor = Color.White, PromptColor = new(0.6f, 0.62f, 0.66f);
    int _caret;
    double _repeatAt;
    Key _repeating;
    bool _caretShown;

    public static bool AnyFocused => _focused != null;

    public string Text
    {
        get => _text;
        set
        {
            value ??= "";
            if (Limit > 0 && value.Length > Limit) value = value[..Limit];
            if (_text == value) return;
            _text = value;
            _caret = Math.Min(_caret, value.Length);
            if (!Focused) _caret = value.Length;
            Show();
            Changed.Run();
        }
    }

    public bool Focused
    {
        get => ReferenceEquals(_focused, this) && _focused != null;
        set
        {
            if (value == Focused) return;
            _focused = value ? this : null;
            if (value) _caret = _text.Length;
            Show();
        }
    }

    protected internal override void OnCreated() { if (Label == null) Label = GetInChildren<Label>(inactive: true); }
    protected internal override void OnEnabled() => Show();
    protected internal override void OnDisabled() => Focused = false;
    protected internal override void OnSelect(bool selected) => Focused = selected;

    public void Submit() => Submitted.Run();

    protected internal override void OnUpdate()
    {
        if (!Focused) return;
        foreach (var letter in Input.Typed) Insert(letter.ToString());
        if (Pressed(Key.Backspace) && _caret > 0) Remove(_caret - Before(_caret), _caret);
        if (Pressed(Key.Delete) && _caret < _text.Length) Remove(_caret, _caret + After(_caret));
        if (Pressed(Key.Left) && _caret > 0) _caret -= Before(_caret);
        if (Pressed(Key.Right) && _caret < _text.Length) _caret += After(_caret);
        if (Input.Down(Key.Home)) _caret = 0;
        if (Input.Down(Key.End)) _caret = _text.Length;
        var control = Input.Held(Key.LeftControl) || Input.Held(Key.RightControl);
        if (control && Input.Down(Key.V)) Insert(Runtime.Platform.Clipboard);
        if (control && Input.Down(Key.C) && !Password) Runtime.Platform.Clipboard = _text;
        if (Input.Down(Key.Return) || Input.Down(Key.KeypadEnter)) { if (Multiline) Insert("\n"); else Submit(); }
        var blink = (int)(Clock.Real * 2) % 2 == 0;
        if (blink != _caretShown || Input.Typed.Count > 0 || _repeating != Key.None) { _caretShown = blink; Show(); }
    }

    int Before(int at) => at > 1 && char.IsLowSurrogate(_text[at - 1]) ? 2 : 1;
    int After(int at) => char.IsHighSurrogate(_text[at]) && at + 1 < _text.Length ? 2 : 1;

    /// <summary>Held keys repeat, as everywhere on a desktop.</summary>
    bool Pressed(Key key)
    {
        if (Input.Down(key)) { (_repeating, _repeatAt) = (key, Clock.Real + 0.4); return true; }
        if (_repeating != key) return false;
        if (!Input.Held(key)) { _repeating = Key.None; return false; }
        if (Clock.Real < _repeatAt) return false;
        _repeatAt = Clock.Real + 0.035;
        return true;
    }

    void Insert(string added)
    {
        added = new string([.. (added ?? "").Where(letter => letter == '\n' ? Multiline : !char.IsControl(letter) && (!DigitsOnly || char.IsAsciiDigit(letter)))]);
        if (Limit > 0) added = added[..Math.Clamp(Limit - _text.Length, 0, added.Length)];
        if (added.Length == 0) return;
        var at = _caret;
        _caret += added.Length;
        Text = _text.Insert(at, added);
    }

    void Remove(int from, int to)
    {
        _caret = from;
        Text = _text.Remove(from, to - from);
    }

    void Show()
    {
        if (Label == null) return;
        Label!.UseTags = false;
        var shown = Password ? new string('•', _text.Length) : _text;
        if (Focused) Label.Text = shown.Insert(Math.Clamp(_caret, 0, shown.Length), _caretShown ? "|" : "\u200A");
        else Label.Text = shown.Length > 0 ? shown : Prompt;
        Label.Color = shown.Length > 0 || Focused ? TextColor : PromptColor;
    }
}
