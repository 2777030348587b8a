/*
 * Shows one chat channel at a time and sends what the player types there. Refresh rebuilds the
 * page from ConstSocial for the current mTabIndex and mWhisperTargetCharId, while AddChat and
 * AddBattleLog append single lines to an open window. RefreshBan decides whether the hero may
 * write and must run before ShowRights, which copies the result to the buttons. A sent message is
 * remembered in mSent until EndSending, so that a refused text can be given back.
 */
namespace Vandor.Client;

/// <summary>
/// The values double as tab indexes: the tab row's index is cast to this type and back, so the
/// order must match the tabs.
/// </summary>
public enum eChatBoardCategoryType
{
    All,
    World,
    Zone,
    Whisper,
    Party,
    Guild,
    BattleLog,
    WorldLog,
    Max,
}

/// <summary>Window of the chat, with a tab for each channel and a text field. It displays the messages kept in <see cref="ConstSocial"/>
/// and stores none itself.</summary>
public sealed class ChatBoard : BaseUIWndSingletonDestroyOnLoad<ChatBoard>
{
    const float ListHeight = 400,
        MacroHeight = 190;

    public TabRow tabs;
    public ChatUIScrollController list;
    public SceneObject whisper_list,
        txt_no_room,
        btn_whisper_back,
        ban;
    public UIScrollView2 rooms;
    public TextInput input;
    public Label txt_ban,
        txt_zone;
    public Button btn_macro,
        btn_send;
    public ChatMacroMenuUI ChatMacroMenuUI;

    /// <summary>The window's background; <see cref="hides"/> holds the other parts around the messages.</summary>
    public Sprite frame;
    public SceneObject[] hides = [];

    eChatBoardCategoryType mTabIndex;
    /// <summary>
    /// 0 means that no conversation is chosen; the whisper tab then shows the list of conversations
    /// instead of messages.
    /// </summary>
    long mWhisperTargetCharId;
    /// <summary>
    /// The timed block being counted down on this tab, or null if there is none.
    /// </summary>
    BLOCK_TIME_INFO mBlockInfo;
    /// <summary>
    /// Negative infinity makes the time since the last message infinite, so the first attempt
    /// passes any wait.
    /// </summary>
    double mLastChatTime = double.NegativeInfinity,
        mLastChatShoutTime = double.NegativeInfinity;

    /// <summary>The message that the server hasn't answered yet, with its channel and recipient.</summary>
    (string Text, eChatBoardCategoryType Tab, long Target) mSent;

    /// <summary>
    /// The cover over the text field is itself the state of the ban: ShowBan switches it, and
    /// everything else reads it here.
    /// </summary>
    public bool _isChatBan => ban.Active;
    public eChatBoardCategoryType _tabIndex => mTabIndex;
    public long _whisperTargetCharId => mWhisperTargetCharId;
    public bool IsVisibleChatMacro => ChatMacroMenuUI.Owner.Active;

    protected override void AwakeSelf() =>
        tabs.Chose = tab =>
        {
            // A draft belongs to its channel, so changing the tab drops it; choosing the same tab
            // again keeps it.
            if (mTabIndex != (eChatBoardCategoryType)tab)
                input.Text = "";
            mTabIndex = (eChatBoardCategoryType)tab;
            Refresh();
        };

    protected override void OnEnabled()
    {
        tabs.Mark((int)mTabIndex);
        txt_zone.Text = StringFormatKey("UI_Chat_Clock", GTimeMgr.LocalZone);
        Refresh();
        // Redraws the list each second until OnDisabled cancels it.
        Repeat(list.Refresh, 1, 1);
    }

    protected override void OnDisabled()
    {
        Cancel(CountDown);
        Cancel(list.Refresh);
        ChatMacroMenuUI.Owner.SetActive(false);
    }

    // ---- New messages while the window is open

    static ChatBoard Open => IsCreated() && instance.Owner.ActiveInHierarchy ? instance : null;

    /// <summary>
    /// A closed window needs no update, since Refresh reads the stored messages when it is enabled
    /// again.
    /// </summary>
    public static void AddChat(CHAT_INFO chat)
    {
        if (Open.Is(out var board))
            board.AddChatInstance(chat);
    }

    public static void AddBattleLog(BATTLELOG_INFO log)
    {
        if (Open.Is(out var board) && board.mTabIndex == eChatBoardCategoryType.BattleLog && log.ToChatInfo() is { } line)
            board.list.AddChat(line);
    }

    void AddChatInstance(CHAT_INFO chat)
    {
        // While conversations are listed, a new message can change a row's last text, so the rows
        // are redrawn instead of adding a line.
        if (mTabIndex == eChatBoardCategoryType.Whisper && mWhisperTargetCharId == 0)
            ShowRooms();
        else if (Belongs(chat))
            list.AddChat(chat);
    }

    /// <summary>
    /// Decides whether a new message fits the current tab, and must agree with what Lines and
    /// Refresh load for it. A whisper fits if the chosen player is its sender or its recipient.
    /// Battle logs are refused because they arrive through AddBattleLog.
    /// </summary>
    bool Belongs(CHAT_INFO chat) =>
        chat.message.Length > 0
        && ConstSocial.Passes(chat)
        && mTabIndex switch
        {
            eChatBoardCategoryType.All => true,
            eChatBoardCategoryType.Whisper => chat.messageType == MESSAGE_TYPE.MESSAGE_PERSONAL
                && (chat.charID == mWhisperTargetCharId || chat.targetID == mWhisperTargetCharId),
            eChatBoardCategoryType.WorldLog => chat.messageType == MESSAGE_TYPE.MESSAGE_SYSTEM,
            eChatBoardCategoryType.BattleLog => false,
            _ => ChannelOf(mTabIndex) == chat.messageType,
        };

    /// <summary>
    /// All, BattleLog and WorldLog share the system type. RefreshBan bars writing in these three,
    /// so the type is never used to send from them.
    /// </summary>
    static MESSAGE_TYPE ChannelOf(eChatBoardCategoryType tab) =>
        tab switch
        {
            eChatBoardCategoryType.World => MESSAGE_TYPE.MESSAGE_WORLD,
            eChatBoardCategoryType.Zone => MESSAGE_TYPE.MESSAGE_ZONE,
            eChatBoardCategoryType.Whisper => MESSAGE_TYPE.MESSAGE_PERSONAL,
            eChatBoardCategoryType.Party => MESSAGE_TYPE.MESSAGE_PARTY,
            eChatBoardCategoryType.Guild => MESSAGE_TYPE.MESSAGE_GUILD,
            _ => MESSAGE_TYPE.MESSAGE_SYSTEM,
        };

    static MainUIWnd Store => MainUIWnd.instance;

    /// <summary>
    /// Gives the stored messages of the tab unfiltered; Refresh removes empty ones and those the
    /// player doesn't want. Battle logs that can't be turned into a chat line are left out.
    /// </summary>
    IEnumerable<CHAT_INFO> Lines() =>
        mTabIndex switch
        {
            // Party advertisements are kept in a list of their own but shown in this tab, too.
            eChatBoardCategoryType.All => ConstSocial.MergeChatInfo(
                ConstSocial._allChatList,
                ConstSocial._chatDic[MESSAGE_TYPE.MESSAGE_PROMOTE]
            ),
            eChatBoardCategoryType.BattleLog => ConstSocial.GetAllBattleLog().Select(log => log.ToChatInfo()).OfType<CHAT_INFO>(),
            eChatBoardCategoryType.Whisper => ConstSocial.GetChatListByMessageType(MESSAGE_TYPE.MESSAGE_PERSONAL, mWhisperTargetCharId),
            _ => ConstSocial._chatDic[ChannelOf(mTabIndex)],
        };

    /// <summary>
    /// The tab with all channels borrows the limit of the world channel, as it has no message type
    /// of its own.
    /// </summary>
    int Limit =>
        mTabIndex switch
        {
            eChatBoardCategoryType.BattleLog => (int)ConstDataMgr.GetDesignerConfigValue("BattleLog_Max_ListNumber", 0),
            eChatBoardCategoryType.WorldLog => (int)ConstDataMgr.GetDesignerConfigValue("Chatting_System_MaxCount", 0),
            eChatBoardCategoryType.All => LimitOf(MESSAGE_TYPE.MESSAGE_WORLD),
            _ => LimitOf(ChannelOf(mTabIndex)),
        };

    /// <summary>
    /// Falls back to 100 messages if the table has no row for the type.
    /// </summary>
    static int LimitOf(MESSAGE_TYPE type) => GExcelTableMgr.MessageLimitTable.GetData((int)type)?.Value ?? 100;

    /// <summary>Called when the player has changed the channels to show.</summary>
    public static void RebuildChatUIController()
    {
        if (Open.Is(out var board))
            board.Refresh();
    }

    /// <summary>Called when the hero has joined or left a party or a guild, which opens or closes its channel.</summary>
    public void RefreshRights()
    {
        // Updates only the right to write and leaves the messages alone. The macro menu closes
        // through SetActiveMacroMenu, so the list gets its full height back.
        RefreshBan();
        if (_isChatBan && IsVisibleChatMacro)
            SetActiveMacroMenu(false);
        ShowRights();
    }

    public void Refresh()
    {
        if (Store == null)
            return;
        var choosing = mTabIndex == eChatBoardCategoryType.Whisper && mWhisperTargetCharId == 0;
        whisper_list.SetActive(choosing);
        list.Owner.SetActive(!choosing);
        btn_whisper_back.SetActive(mTabIndex == eChatBoardCategoryType.Whisper && mWhisperTargetCharId != 0);
        // The order matters: the ban decides whether the macro menu closes, ShowRights copies the
        // ban's text, and SizeList needs the menu's final state.
        RefreshBan();
        if (_isChatBan)
            ChatMacroMenuUI.Owner.SetActive(false);
        ShowRights();
        SizeList();
        if (choosing)
            ShowRooms();
        else
        {
            // Tells a channel without messages from one that the player has switched off.
            list.txt_empty.Get<Label>().Text = GetLanguageText(
                ConstSocial.IsFiltedChatType(ChannelOf(mTabIndex)) ? "UI_Chat_Empty" : "UI_Chat_TurnedOff"
            );
            list.SetLimitCount(Limit);
            // The same two conditions as in Belongs; if they differed, a line could appear live
            // and be gone after the next Refresh.
            list.SetLines(Lines().Where(chat => chat.message.Length > 0 && ConstSocial.Passes(chat)));
        }
        PopupSocialUI.SetTitle(
            mTabIndex == eChatBoardCategoryType.Whisper && ConstSocial.GetWhisperRoomByCharID(mWhisperTargetCharId) is { } room
                ? $"[1:1] {GUtilCore.Literal(room.charName)}"
                : GetLanguageText("UI_Menu_Social")
        );
    }

    /// <summary>Shows or hides everything around the messages.</summary>
    public void SetVisible_HideObject(bool toggle)
    {
        frame.Enabled = toggle;
        foreach (var part in hides)
            part.SetActive(toggle);
    }

    // ---- Whether the hero may write in this channel

    void RefreshBan()
    {
        // Stops a countdown that may belong to the previous tab, so it can't overwrite the new
        // tab's reason.
        Cancel(CountDown);
        mBlockInfo = null;
        // The first matching case wins, so a general chat block is reported before the level
        // needed for the world channel. An empty string means that none of these reasons applies.
        var reason = mTabIndex switch
        {
            eChatBoardCategoryType.World or eChatBoardCategoryType.Zone when UserDataMgr.myUserInfo._chatBlock => GetLanguageText(
                "GameMsgNotice_ChatAllFreeze"
            ),
            eChatBoardCategoryType.All => GetLanguageText("UI_Chat_Channel_All_Cannot_Input"),
            eChatBoardCategoryType.World when GetMyCharInfo()._level < WorldLevel => StringFormatKey(
                "UI_Chat_Channel_World_RankRequired",
                WorldLevel
            ),
            eChatBoardCategoryType.Whisper when mWhisperTargetCharId == 0 => GetLanguageText("UI_Chat_Channel_Whisper_Cannot_Input"),
            eChatBoardCategoryType.Party when !ConstParty.IsParty() => GetLanguageText("UI_Chat_Channel_Party_Cannot_Input"),
            eChatBoardCategoryType.Guild when GetCurrentGuildID() <= 0 => GetLanguageText("UI_Chat_Channel_Guild_Cannot_Input"),
            eChatBoardCategoryType.BattleLog => GetLanguageText("UI_Chat_Channel_Battle_Cannot_Input"),
            eChatBoardCategoryType.WorldLog => GetLanguageText("UI_Chat_Channel_System_Cannot_Input"),
            _ => "",
        };
        ShowBan(reason);
        var type = mTabIndex switch
        {
            eChatBoardCategoryType.World => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_WORLD,
            eChatBoardCategoryType.Zone => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_ZONE,
            eChatBoardCategoryType.Whisper => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_PERSONAL,
            _ => BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_NONE,
        };
        // A timed block is looked up only if nothing else bars the channel. Party and guild have
        // no timed block here.
        if (reason.Length > 0 || type == BLOCK_TIME_TYPE.BLOCK_TIME_CHAT_NONE)
            return;
        mBlockInfo = GetMyCharInfo()._chatBlockTimeInfoList.FindLast(block => block.block_time_type == type);
        if (mBlockInfo == null)
            return;
        // Called directly so the remaining time appears at once. If the block is already over,
        // this call clears it, and the repeat started next ends itself at its first tick.
        CountDown();
        Repeat(CountDown, 1, 1);
    }

    static int WorldLevel => (int)ConstDataMgr.GetDesignerConfigValue("Chatting_World_RequireLevel", 0);

    /// <summary>
    /// Run it after the ban has been set, since it copies the text of the cover as the buttons'
    /// reason.
    /// </summary>
    void ShowRights()
    {
        foreach (var button in (ReadOnlySpan<Button>)[btn_macro, btn_send])
            WhyNot.Set(button, _isChatBan ? txt_ban.Text : null);
    }

    void ShowBan(string reason)
    {
        ban.SetActive(reason.Length > 0);
        txt_ban.Text = reason;
        // The cover only stops clicks; without the focus the field takes no keys either.
        if (reason.Length > 0 && input.Focused)
            input.Focused = false;
    }

    void CountDown()
    {
        // No block counts as no time left, which leads to the branch that lifts the ban.
        var left = mBlockInfo == null ? default : GTimeMgr.TimeUntil(mBlockInfo.block_time);
        if (left > TimeSpan.Zero)
        {
            ShowBan($"{GetLanguageText("GameMsgNotice_ChatBlock")} {GUtilCore.GetTimeStringHHMMSS((int)left.TotalSeconds)}");
            return;
        }
        // The time is up, so the cover goes, the timer stops and the buttons become usable without
        // a full Refresh.
        mBlockInfo = null;
        Cancel(CountDown);
        ShowBan("");
        ShowRights();
    }

    // ---- Sending

    /// <summary>Whether enough time has passed since the last attempt. An attempt that is too early restarts the waiting time.</summary>
    static bool MaySend(ref double last, double wait)
    {
        var ready = Clock.Real - last >= wait;
        // Stored even if refused. With a wait of 3 seconds and attempts at 0, 2 and 4, only the
        // first passes: the second moves the start to 2, so the third comes just 2 seconds later.
        last = Clock.Real;
        return ready;
    }

    [Callable]
    public void OnClick_SubmitChat()
    {
        if (input.Text.Length == 0 || _isChatBan)
            return;
        // Returns the focus to the field, so the player can go on typing after a click on the
        // button.
        input.Focused = true;
        // Checked first, because the next check also starts the wait between two messages.
        if (mTabIndex == eChatBoardCategoryType.Whisper && ConstSocial.GetFriendInfoByCharID(mWhisperTargetCharId) is { logout_time: > 0 })
        {
            GameMsgCore.Notice("GameMsgNotice_TargetOffline");
            return;
        }
        // The world channel has a wait and a clock of its own, so a message there doesn't delay
        // one in another channel, and the reverse.
        if (mTabIndex == eChatBoardCategoryType.World)
        {
            var shout = ConstDataMgr.GetDesignerConfigValue("Chatting_Shout_IntervalTime", 0f);
            if (!MaySend(ref mLastChatShoutTime, shout))
            {
                GameMsgCore.Notice("GameMsgNotice_Chat_Shout_Interval", shout);
                return;
            }
        }
        else if (!MaySend(ref mLastChatTime, ConstDataMgr.GetDesignerConfigValue("Chatting_Grobal_IntervalTime", 0f)))
        {
            GameMsgCore.Notice("SVR_ERROR_CHAT_GLOBAL_INTERVAL");
            return;
        }
        GamePacket.instance.SendReq_Chat(
            ChannelOf(mTabIndex),
            SetBanWordChatText(input.Text.Replace("\n", "")),
            mTabIndex == eChatBoardCategoryType.Whisper ? mWhisperTargetCharId : 0
        );
        // Keeps the text as typed, not the version with line breaks removed and banned words
        // handled, so a refusal gives back exactly what the player wrote.
        mSent = (input.Text, mTabIndex, mWhisperTargetCharId);
        input.Text = "";
        if (Store.MainChatUI != null)
            Store.MainChatUI.ShowChatUI();
    }

    /// <summary>Called when the server has answered a message. A refused one returns to the text field, unless the player already writes
    /// another one or has changed the channel.</summary>
    public static void EndSending(bool isRefused)
    {
        if (!IsCreated())
            return;
        var (text, tab, target) = instance.mSent;
        // Cleared whatever the answer, so a later answer can't restore the same text. With nothing
        // pending, text is null and the field stays untouched.
        instance.mSent = default;
        if (
            isRefused
            && text != null
            && instance.input.Text.Length == 0
            && (tab, target) == (instance.mTabIndex, instance.mWhisperTargetCharId)
        )
            instance.input.Text = text;
    }

    /// <summary>Sends one of the player's prepared messages; false if the hero can't write here.</summary>
    public bool SendMacro(int index) =>
        !_isChatBan
        && ConstSocial.SendChatMacro(index, ChannelOf(mTabIndex), mTabIndex == eChatBoardCategoryType.Whisper ? mWhisperTargetCharId : 0);

    [Callable]
    public void OnClick_ChatMacro()
    {
        if (!_isChatBan)
            SetActiveMacroMenu(!IsVisibleChatMacro);
    }

    /// <summary>
    /// Resizes the list before scrolling, so that the newest lines end up inside the changed area.
    /// </summary>
    public void SetActiveMacroMenu(bool active)
    {
        ChatMacroMenuUI.Owner.SetActive(active);
        SizeList();
        if (list.Owner.ActiveInHierarchy)
            list.OnClick_GoToBottom();
    }

    void SizeList()
    {
        // Y is the centre of the area and W its height. Without the menu they are 0 and 400; with
        // it, 95 and 210. The top edge stays at 200 in both cases, so only the bottom moves up to
        // make room.
        var (panel, taken) = (list._scrollView.Panel, IsVisibleChatMacro ? MacroHeight : 0);
        panel.ClipArea = panel.ClipArea with { Y = taken / 2, W = ListHeight - taken };
    }

    // ---- Whispers

    /// <summary>Opens the whispers with a player; creates the conversation if there is none.</summary>
    public static void ShowWhisperTab(long targetId, string targetName, int targetLv, int classId)
    {
        if (Store == null || targetId == 0)
            return;
        // An existing conversation keeps its messages and its stored name and level.
        if (!ConstSocial._whisperRoomDic.ContainsKey(targetId))
            ConstSocial._whisperRoomDic.Add(
                targetId,
                new WHISPER_ROOM
                {
                    charID = targetId,
                    charName = targetName,
                    charLv = targetLv,
                    classID = classId,
                }
            );
        // Must come before instance is used, because the chat window may not exist until its tab
        // is shown. If the tab can't be shown, the conversation remains in the list.
        if (!PopupSocialUI.ShowTab(PopupSocialUI.ChatTab))
            return;
        // Text typed for another player must not be sent to this one.
        if (instance.mWhisperTargetCharId != targetId)
            instance.input.Text = "";
        // Set before the tab is chosen, since that leads to Refresh, which reads the target. The
        // focus comes last, when the ban is known for this player.
        instance.mWhisperTargetCharId = targetId;
        instance.tabs.Choose((int)eChatBoardCategoryType.Whisper);
        instance.input.Focused = !instance._isChatBan;
    }

    [Callable]
    public void OnClick_WhisperBack()
    {
        // Without a target, Refresh shows the list of conversations again; the draft was meant for
        // the player just left, so it goes too.
        mWhisperTargetCharId = 0;
        input.Text = "";
        Refresh();
    }

    void ShowRooms()
    {
        var all = ConstSocial.GetWhisperRoomList();
        txt_no_room.SetActive(all.Count == 0);
        rooms.Show(all, static (row, room) => row.Get<WhisperScrollItem>().SetWhisperScrollItem(room));
    }

    /// <summary>
    /// Deletes the conversation from ConstSocial, then rebuilds the page from what is left.
    /// </summary>
    public void RemoveRoom(long charId)
    {
        ConstSocial.RemoveWhisperByCharID(charId);
        Refresh();
    }
}

/// <summary>List row for a whisper conversation.</summary>
public sealed class WhisperScrollItem : Component
{
    public RankBadge badge;
    public Label txt_name,
        txt_last;

    /// <summary>
    /// Kept for the two click handlers, so SetWhisperScrollItem must have run before a click.
    /// </summary>
    WHISPER_ROOM mRoom;

    public void SetWhisperScrollItem(WHISPER_ROOM room)
    {
        mRoom = room;
        SocialRows.ShowWho(badge, txt_name, room.classID, room.charLv, room.charName);
        // A conversation just created by ShowWhisperTab has no messages yet, so its preview is
        // blank.
        txt_last.Text = room.chatInfoList.Count > 0 ? GUtilCore.Literal(room.chatInfoList[^1].message) : "";
    }

    /// <summary>
    /// Takes the same path as opening a whisper from elsewhere; as the conversation exists, none is
    /// added.
    /// </summary>
    [Callable]
    public void OnClick_Item() => ChatBoard.ShowWhisperTab(mRoom.charID, mRoom.charName, mRoom.charLv, mRoom.classID);

    [Callable]
    public void OnClick_Exit() => ChatBoard.instance.RemoveRoom(mRoom.charID);
}
