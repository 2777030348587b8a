namespace Vandor.Client;

/// <summary>What people say, and my own words.</summary>
public sealed class ChatUI : Component
{
    const int Shown = 7;
    const float Rest = 12;

    public Label txt_lines;
    public TextInput input;
    public Widget back;

    static readonly List<string> _lines = [];
    static ChatUI _instance;

    static void ResetStatics()
    {
        _instance = null;
        _lines.Clear();
    }

    /// <summary>
    /// Starts a full Rest in the past, so at time 0 the chat counts as long quiet and stays faded
    /// out.
    /// </summary>
    float _newsAt = -Rest;

    protected override void OnCreated() => _instance = this;

    protected override void OnStarted() => input.Owner.SetActive(false);

    public static void Say(string who, string text, MESSAGE_TYPE type)
    {
        var color = type switch
        {
            MESSAGE_TYPE.MESSAGE_WORLD => "ffd27a",
            MESSAGE_TYPE.MESSAGE_PERSONAL => "ff9ade",
            MESSAGE_TYPE.MESSAGE_PARTY => "8fd8ff",
            MESSAGE_TYPE.MESSAGE_GUILD => "8fe08a",
            _ => "f2ecdd",
        };
        // What somebody writes must not change how the lines look.
        Tell($"[{color}]{(who.Length > 0 ? GUtilCore.Literal(who) + ": " : "")}[-]{GUtilCore.Literal(text)}");
    }

    /// <summary>A line of the game's own, with its colours.</summary>
    public static void Tell(string line)
    {
        _lines.Add(line);
        // Each call adds one line, so removing the oldest one is enough to keep the limit.
        if (_lines.Count > Globals.MaxChatHistory)
            _lines.RemoveAt(0);
        if (_instance == null)
            return;
        _instance.txt_lines.Text = string.Join('\n', _lines.TakeLast(Shown));
        _instance._newsAt = Clock.Time;
    }

    protected override void OnUpdate()
    {
        var writing = input.Owner.Active;
        if (
            !writing
            && !TextInput.AnyFocused
            && !AcceptKey.Pressed
            && !PopupUIMgr.instance.AnyOpen
            && !GameUIWndMgr.instance._isStackExist
            && (Input.Down(Key.Return) || Input.Down(Key.KeypadEnter))
        )
        {
            Open();
            return;
        }
        if (writing && !input.Focused)
            input.Owner.SetActive(false);
        var wanted = writing ? 1 : Math.Clamp(_newsAt + Rest - Clock.Time, 0, 1);
        txt_lines.Alpha = Maths.MoveTowards(txt_lines.Alpha, wanted, Clock.Delta * 4);
        back.Alpha = Maths.MoveTowards(back.Alpha, txt_lines.Text.Length == 0 ? 0 : wanted * 0.55f, Clock.Delta * 4);
    }

    long _whisperTo;

    /// <summary>The next line is for one person only.</summary>
    public static void Whisper(long charId, string name)
    {
        if (_instance == null)
            return;
        _instance.Open();
        // Must come after Open, which resets the receiver to 0. The other way round, the line
        // would go to the whole zone.
        _instance._whisperTo = charId;
        Say("", ConstUtil.StringFormatKey("UI_Chat_WhisperTo", name), MESSAGE_TYPE.MESSAGE_PERSONAL);
    }

    [Callable]
    public void Open()
    {
        _whisperTo = 0;
        input.Owner.SetActive(true);
        input.Text = "";
        input.Focused = true;
    }

    [Callable]
    public void OnSubmit()
    {
        // Blank input sends nothing but still closes the field.
        var text = input.Text.Trim();
        if (text.Length > 0)
            GamePacket.instance.SendReq_Chat(_whisperTo == 0 ? MESSAGE_TYPE.MESSAGE_ZONE : MESSAGE_TYPE.MESSAGE_PERSONAL, text, _whisperTo);
        input.Focused = false;
        input.Owner.SetActive(false);
    }
}
