namespace Vandor.Client;

/// <summary>Component with the latest chat messages at the edge of the main screen. They fade out when no new ones arrive; a click opens
/// the chat window.</summary>
public sealed class MainChatUI : Component
{
    const int Shown = 8,
        Room = 160;
    const float Rests = 5,
        Fades = 1,
        Area = 0.3f;

    public SceneObject lines;
    public Label line;
    public Sprite back;

    readonly Queue<Label> mChatScrollItems = [];
    readonly Queue<CHAT_INFO> mAddChatQueue = new();
    double _newsAt = double.NegativeInfinity;
    int _options;

    /// <summary>Whether the messages haven't faded out yet.</summary>
    public bool IsShowChat => Clock.Time < _newsAt + Rests + Fades;

    protected override void OnCreated()
    {
        // Create all labels now: the first message may arrive in the first frame.
        for (var i = 0; i < Shown; i++)
            mChatScrollItems.Enqueue(GUtilCore.NewPrefabGameObj(line.Owner, lines, line.Owner.Name).Get<Label>());
        line.Owner.SetActive(false);
        Clear();
    }

    public void ShowChatUI() => _newsAt = Clock.Time;

    /// <summary>Shows the chat if the player wants it. Its invisible background must not catch clicks meant for the world.</summary>
    public void SetActiveChattingTextArea()
    {
        lines.SetActive(SettingUIOptions._isUIChattingOnOff);
        back.Owner.SetActive(SettingUIOptions._isUIChattingOnOff && back.Alpha > 0);
    }

    static int Options =>
        (SettingUIOptions._isOnChatWorld ? 1 : 0)
        | (SettingUIOptions._isOnChatLocal ? 2 : 0)
        | (SettingUIOptions._isOnChatWhisper ? 4 : 0)
        | (SettingUIOptions._isOnChatParty ? 8 : 0)
        | (SettingUIOptions._isOnChatGuild ? 16 : 0);

    public void AddChat(CHAT_INFO chat)
    {
        if (!ConstSocial.Passes(chat) || chat.message.Length == 0)
            return;
        mAddChatQueue.Enqueue(chat);
        // Drop messages that would be replaced before they are visible.
        while (mAddChatQueue.Count > Shown)
            mAddChatQueue.Dequeue();
    }

    /// <summary>Shows the latest messages again after the player has changed the channels to show.</summary>
    public void Refresh(bool rebuild)
    {
        if (!rebuild)
            return;
        Clear();
        mAddChatQueue.Clear();
        foreach (var chat in ConstSocial._allChatList.Where(ConstSocial.Passes).TakeLast(Shown))
            Draw(chat);
        Arrange();
        ShowChatUI();
    }

    void Clear()
    {
        foreach (var label in mChatScrollItems)
            label.Text = "";
    }

    protected override void OnUpdate()
    {
        if (_options != Options)
        {
            _options = Options;
            Refresh(true);
            ChatBoard.RebuildChatUIController();
        }
        if (mAddChatQueue.TryDequeue(out var next))
        {
            Draw(next);
            Arrange();
            ShowChatUI();
        }
        var left = Maths.Clamp01((float)(_newsAt + Rests + Fades - Clock.Time) / Fades);
        if (back.Alpha == left * Area)
            return;
        back.Alpha = left * Area;
        foreach (var label in mChatScrollItems)
            label.Alpha = left;
        SetActiveChattingTextArea();
    }

    // Shows the message in the label of the oldest one.
    void Draw(CHAT_INFO chat)
    {
        mChatScrollItems.Peek().Text = LineOf(chat);
        QueueUtils.MoveHeadToTail(mChatScrollItems);
    }

    void Arrange()
    {
        var y = 0f;
        foreach (var label in mChatScrollItems.Reverse())
        {
            label.Transform.LocalPosition = new(0, y, 0);
            if (label.Text.Length > 0)
                y += label.PrintedSize.Y + 2;
            // Hide messages that don't fit completely.
            label.Owner.SetActive(y <= Room);
        }
    }

    static string LineOf(CHAT_INFO chat)
    {
        var (colour, channel) = (GetChatBBCCode(chat.messageType), GetMessageTypeString(chat.messageType));
        return !string.IsNullOrEmpty(chat.charName) && chat.messageType != MESSAGE_TYPE.MESSAGE_SYSTEM
                ? $"{colour}[{channel}]{GUtilCore.Literal(chat.charName)}: {chat.Shown}[-]"
            : chat.isNotChatMessage ? $"{colour}[{channel}][-] [ffffff]{chat.Shown}[-]"
            : $"{colour}[{channel}] {chat.Shown}[-]";
    }

    public static string GetMessageTypeString(MESSAGE_TYPE type)
    {
        switch (type)
        {
            case MESSAGE_TYPE.MESSAGE_SYSTEM:
                return "SYSTEM";
            case MESSAGE_TYPE.MESSAGE_WORLD:
                return GetLanguageText("UI_Chat_Channel_World");
            case MESSAGE_TYPE.MESSAGE_ZONE:
                return GetLanguageText("UI_Chat_Channel_Zone");
            case MESSAGE_TYPE.MESSAGE_TEAM:
                return GetLanguageText("UI_Chat_Channel_Team");
            case MESSAGE_TYPE.MESSAGE_PARTY:
                return GetLanguageText("UI_Chat_Channel_Party");
            case MESSAGE_TYPE.MESSAGE_GUILD:
                return GetLanguageText("UI_Chat_Channel_Guild");
            case MESSAGE_TYPE.MESSAGE_PROMOTE:
                return GetLanguageText("UI_Chat_Channel_PartyTout");
            case MESSAGE_TYPE.MESSAGE_PERSONAL:
                return GetLanguageText("UI_Chat_Channel_Whisper_Title");
        }
        GLog.LogWarning("등록되지 않은 메세지타입 - " + type);
        return "";
    }

    [Callable]
    public void OnClick_ChatUI()
    {
        ShowChatUI();
        PopupSocialUI.Toggle(PopupSocialUI.ChatTab);
    }
}

/// <summary>Component with the text field that the Enter key opens on the main screen, for a message to players nearby.</summary>
public sealed class HideChatController : Component
{
    public TextInput input;

    protected override void OnStarted() => input.Owner.SetActive(false);

    protected override void OnUpdate()
    {
        if (input.Owner.Active)
        {
            if (!input.Focused)
                input.Owner.SetActive(false);
            return;
        }
        if (IsCalled)
            Open();
    }

    /// <summary>Whether the player has just pressed Enter to type into the chat.</summary>
    public static bool IsCalled => MayType && !AcceptKey.Pressed && (Input.Down(Key.Return) || Input.Down(Key.KeypadEnter));

    // A dead hero can ask for help: the choices after his death don't use the Enter key.
    static bool MayType => Moment.Allows(eAllowed.ChatKeys) || PopupRevival.IsInFront && !TextInput.AnyFocused;

    [Callable]
    public void Open()
    {
        input.Owner.SetActive(true);
        input.Text = "";
        input.Focused = true;
    }

    [Callable]
    public void OnClick_SubmitChat()
    {
        if (input.Text.Length > 0)
        {
            GamePacket.instance.SendReq_Chat(MESSAGE_TYPE.MESSAGE_ZONE, input.Text, 0);
            if (MainUIWnd.instance.MainChatUI != null)
                MainUIWnd.instance.MainChatUI.ShowChatUI();
        }
        input.Text = "";
        input.Focused = false;
        input.Owner.SetActive(false);
    }
}
