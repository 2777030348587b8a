/*
 * Shows any number of chat messages with at most twenty row objects. Messages are kept in
 * mChatInfoList, and _next is the index of the first one below the rows in use. AddChat only
 * stores a message; OnLateUpdate draws it, one row a frame while following, or through Load while
 * the player scrolls. DrawBelow and DrawAbove change _next and the row list together, so rows in
 * use must move only through them. ChatUIScrollItem lays out one message and reports the height
 * that its neighbours' positions depend on.
 */
namespace Vandor.Client;

/// <summary>Component that lists chat messages. It reuses twenty rows for any number of messages. At the end of the list it follows new
/// messages; once the player scrolls, the view stays, and rows move to the end where messages are missing.</summary>
public sealed class ChatUIScrollController : Component
{
    const int Rows = 20,
        MostAtOnce = 60;
    const float Gap = 8,
        NearTop = 0.25f,
        NearBottom = 0.75f,
        AtBottom = 0.9999f;

    public ScrollView _scrollView;
    public SceneObject rows;
    public ChatUIScrollItem pattern;
    public Button btn_bottom;
    public SceneObject txt_empty;

    readonly List<CHAT_INFO> mChatInfoList = [];

    // The rows in use, from top to bottom.
    readonly List<ChatUIScrollItem> mSocialChatScrollItemList = [];
    readonly Stack<ChatUIScrollItem> _spare = new();
    int mChatInfoLimitCount = 100,
        _next;
    bool _follows = true,
        _moving;

    /// <summary>
    /// Index of the message in the top row. It falls below zero when Trim removes messages still on
    /// display: twenty rows, _next at 20 and three messages removed give -3. DrawAbove then has
    /// nothing to add.
    /// </summary>
    int First => _next - mSocialChatScrollItemList.Count;
    int Waiting => mChatInfoList.Count - _next;
    /// <summary>
    /// The y position falls from row to row, so top minus bottom is the height. The pattern needs
    /// two rows; a single one counts as 0.
    /// </summary>
    float Height => mSocialChatScrollItemList is [var top, .., var bottom] ? top.Top - bottom.Bottom : 0;
    float ViewHeight => _scrollView.Panel.ClipArea.W;

    protected override void OnCreated()
    {
        pattern.Owner.SetActive(false);
        GUtil.SetUIButtonOnClickEvent(btn_bottom, OnClick_GoToBottom);
        btn_bottom.Owner.SetActive(false);
    }

    protected override void OnEnabled() => OnClick_GoToBottom();

    public void SetLimitCount(int limit)
    {
        // Never fewer than the rows on display.
        mChatInfoLimitCount = Math.Max(Rows, limit);
        Trim();
    }

    void Trim()
    {
        var spare = mChatInfoList.Count - mChatInfoLimitCount;
        if (spare <= 0)
            return;
        mChatInfoList.RemoveRange(0, spare);
        // Keeps _next on the same message after the indexes shift. With a limit of 100, the 101st
        // message removes one and _next goes from 100 to 99, so the new message still waits.
        _next = Math.Max(0, _next - spare);
    }

    /// <summary>Replaces all messages and scrolls to the end.</summary>
    public void SetLines(IEnumerable<CHAT_INFO> chats)
    {
        Clear();
        mChatInfoList.AddRange(chats);
        txt_empty.SetActive(mChatInfoList.Count == 0);
        Trim();
        OnClick_GoToBottom();
    }

    public void AddChat(CHAT_INFO chat)
    {
        mChatInfoList.Add(chat);
        txt_empty.SetActive(false);
        Trim();
    }

    public void Clear()
    {
        mChatInfoList.Clear();
        HideRows();
        _next = 0;
    }

    void HideRows()
    {
        foreach (var row in mSocialChatScrollItemList)
        {
            row.Owner.SetActive(false);
            _spare.Push(row);
        }
        mSocialChatScrollItemList.Clear();
    }

    /// <summary>Refreshes the age of the messages.</summary>
    public void Refresh()
    {
        foreach (var row in mSocialChatScrollItemList)
            row.RefreshTime();
    }

    // ---- Moving rows between both ends

    ChatUIScrollItem TakeRow(int end)
    {
        // Once twenty rows are in use, the one at the far end is moved: the top row for drawing
        // below, the last row for drawing above.
        if (mSocialChatScrollItemList.Count >= Rows)
        {
            var row = mSocialChatScrollItemList[end];
            mSocialChatScrollItemList.RemoveAt(end);
            return row;
        }
        if (!_spare.TryPop(out var free))
            free = GUtilCore.NewPrefabGameObj(pattern.Owner, rows, pattern.Owner.Name).Get<ChatUIScrollItem>();
        free.Owner.SetActive(true);
        return free;
    }

    bool DrawBelow()
    {
        if (Waiting <= 0)
            return false;
        var row = TakeRow(0);
        row.ShowChatScrollItem(mChatInfoList[_next++], true);
        // Runs after TakeRow, so the last row is already the neighbour above. If that one starts
        // at 0 and is 55 high, this one starts at -63.
        row.Top = mSocialChatScrollItemList.Count == 0 ? 0 : mSocialChatScrollItemList[^1].Bottom - Gap;
        mSocialChatScrollItemList.Add(row);
        return true;
    }

    bool DrawAbove()
    {
        // With fewer than twenty rows, TakeRow would add a row instead of moving the last one, and
        // lowering _next would then be wrong.
        if (First <= 0 || mSocialChatScrollItemList.Count < Rows)
            return false;
        // Must be read before TakeRow, which shortens the row list and so changes First.
        var older = mChatInfoList[First - 1];
        var row = TakeRow(mSocialChatScrollItemList.Count - 1);
        row.ShowChatScrollItem(older, true);
        // The row must be filled first, because its height decides its top. Above a row that
        // starts at 0, one of height 55 starts at 63 and ends at 8, which leaves the gap.
        row.Top = mSocialChatScrollItemList[0].Top + Gap + row.GetHeight();
        mSocialChatScrollItemList.Insert(0, row);
        _next--;
        return true;
    }

    // ---- Following and scrolling

    public void OnClick_GoToBottom()
    {
        HideRows();
        // With 100 messages this starts at 80, and the loop draws 80 to 99, so nothing is left
        // waiting.
        _next = Math.Max(0, mChatInfoList.Count - Rows);
        while (DrawBelow()) { }
        (_follows, _moving) = (true, false);
        ShowEnd();
        Refresh();
    }

    void ShowEnd()
    {
        _scrollView.StopMoving();
        if (mSocialChatScrollItemList.Count == 0)
            return;
        var (clip, bottom) = (_scrollView.Panel.FinalClip, rows.Transform.LocalPosition.Y + mSocialChatScrollItemList[^1].Bottom);
        // Moves by the distance from the last row's lower edge to that of the clip area. A centre
        // of 0 and a height of 400 put the clip's edge at -200; a row that ends at -500 then needs
        // a move of 300.
        _scrollView.MoveRelative(new(0, clip.Y - clip.W / 2 - bottom, 0));
        btn_bottom.Owner.SetActive(false);
    }

    protected override void OnLateUpdate()
    {
        // Dragging and leftover momentum both count as scrolling, but they end the following only
        // if the rows are higher than the view.
        var moves = _scrollView.Dragging || Math.Abs(_scrollView.CurrentMomentum.Y) > 0.0001f;
        if (moves && Height > ViewHeight)
            (_follows, _moving) = (false, true);
        if (_follows)
        {
            if (DrawBelow())
                ShowEnd();
            return;
        }
        if (_moving)
            Load();
        if (_moving && !moves)
        {
            _moving = false;
            // Following resumes only when the list has come to rest at its very end with at most
            // two messages waiting. Otherwise the rows stay as they are and just their ages are
            // refreshed.
            if (Amount >= AtBottom && Waiting <= 2)
                OnClick_GoToBottom();
            Refresh();
        }
        if (btn_bottom.Owner.Active == _follows)
            btn_bottom.Owner.SetActive(!_follows && Height >= ViewHeight);
    }

    /// <summary>Scroll position within the rows in use: 0 at the top, 1 at the end.</summary>
    float Amount => GUtil.GetUIScrollViewAmount(_scrollView, true);

    void Load()
    {
        // Each pass moves one row, which shifts the scroll position, so Amount is read anew. The
        // cap bounds the work of one frame; the next frame goes on while the list still moves.
        for (var i = 0; i < MostAtOnce; i++)
        {
            var amount = Amount;
            var more = amount <= NearTop ? DrawAbove() : amount >= NearBottom && DrawBelow();
            // While there are more messages in that direction, the list must not spring back at its end.
            _scrollView.Limit = First > 0 && amount <= 0.5f || Waiting > 0 && amount > 0.5f ? DragLimit.None : DragLimit.Spring;
            if (!more)
                return;
        }
    }
}

/// <summary>List row for a chat message: my hero's messages on the right, all others on the left with their sender's name.</summary>
public sealed class ChatUIScrollItem : Component
{
    const float MyRight = 212,
        MyBubble = 221,
        Left = -215,
        Bubble = -230,
        Beside = 5,
        Wide = 25,
        High = 35;

    public Label txt_name,
        txt_message,
        txt_time;
    public Sprite spr_bg;
    public Button btn;

    CHAT_INFO mChatInfo;
    float mHeight;

    /// <summary>Top and bottom edge of the row within the list.</summary>
    public float Top
    {
        get => Transform.LocalPosition.Y;
        set => Transform.LocalPosition = new(0, value, 0);
    }
    public float Bottom => Top - mHeight;

    public float GetHeight() => mHeight;

    /// <summary>
    /// A notice that carries my hero's id still goes to the left side.
    /// </summary>
    static bool IsMine(CHAT_INFO chat) => chat.charID == GetMyCharInfo()._charId && !chat.isNotChatMessage;

    public void ShowChatScrollItem(CHAT_INFO chat, bool showName)
    {
        mChatInfo = chat;
        var mine = IsMine(chat);
        var colour = chat.isNotChatMessage ? "[ffffff]" : GetChatBBCCode(chat.messageType);
        txt_message.Text = $"[{chat.receiveTime:HH:mm}]{colour}{chat.Shown}[-]";
        var named = showName && !mine && !string.IsNullOrEmpty(chat.charName);
        txt_name.Owner.SetActive(named);
        if (named)
            txt_name.Text = GUtilCore.Literal(chat.charName);
        // The texts are set before this because the sizes come from them. With a name 20 high and
        // a text of 100 by 20, the bubble is 125 by 55, its middle lies at -47.5 and the row is 75
        // high.
        var above = named ? txt_name.Height : 0;
        var (width, height) = ((int)txt_message.PrintedSize.X + (int)Wide, (int)txt_message.PrintedSize.Y + (int)High);
        var middle = -above - height / 2f;
        (spr_bg.Width, spr_bg.Height) = (width, height);
        btn.NormalSprite = btn.HoverSprite = btn.PressedSprite = mine ? "13_chat_bg_02" : "13_chat_bg_01";
        // My bubbles keep their right edge at 221, the others their left edge at -230. A width of
        // 125 puts the centre at 158.5 or -167.5.
        spr_bg.Transform.LocalPosition = new(mine ? MyBubble - width / 2f : Bubble + width / 2f, middle, 0);
        txt_message.Transform.LocalPosition = new(mine ? MyRight - txt_message.PrintedSize.X : Left, middle, 0);
        txt_name.Transform.LocalPosition = new(Bubble + 7, -above / 2f, 0);
        txt_time.Owner.SetActive(chat.showTime);
        txt_time.Pivot = mine ? Pivot.Right : Pivot.Left;
        txt_time.Align = mine ? TextAlign.Right : TextAlign.Left;
        txt_time.Transform.LocalPosition = new(mine ? MyBubble - width - Beside : Bubble + width + Beside, middle - height / 2f + 14, 0);
        mHeight = above + height;
        RefreshTime();
    }

    public void RefreshTime()
    {
        // A receive time ahead of the clock counts as an age of 0.
        if (mChatInfo != null)
            txt_time.Text = ChangeBeforeTimeSecToOneString(
                (int)Math.Max(0, (GTimeMgr.GetNow_UTC() - mChatInfo.receiveTime.ToUniversalTime()).TotalSeconds),
                -1
            );
    }

    [Callable]
    public void OnClick_Chat()
    {
        if (mChatInfo == null)
            return;
        // The message's own action takes precedence. Without one, a click requests the sender's
        // data, but not for promotions, my own messages or ids that aren't positive.
        if (mChatInfo.onClickChat != null)
            mChatInfo.onClickChat(spr_bg);
        else if (!mChatInfo.isPromote && mChatInfo.charID > 0 && mChatInfo.charID != GetMyCharInfo()._charId)
            GamePacket.instance.SendReq_SimpleReferenceChar(mChatInfo.charID);
    }
}
