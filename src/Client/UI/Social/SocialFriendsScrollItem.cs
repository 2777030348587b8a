/*
 * Turns categories of players into one flat list of rows. FriendsCategory.Show adds an entry
 * without a player for each heading, followed by the players if the category is unfolded, and
 * SocialFriendsScrollItem draws each entry as one or the other. The fold state lives in the
 * category, so a click on a heading flips it there and calls the changed callback, which has to
 * show the list again. The buttons of a player row act on the player last shown in it.
 */
namespace Vandor.Client;

/// <summary>Category of players with a heading that folds them.</summary>
public sealed class FriendsCategory(string titleKey)
{
    /// <summary>
    /// Decides the buttons of a player row. Friend is the first value and so the default of Rows.
    /// </summary>
    public enum Kind
    {
        /// <summary>
        /// An open request gets accept, reject and the chat icon; a settled friend gets whisper and
        /// remove.
        /// </summary>
        Friend,
        /// <summary>
        /// Whisper only.
        /// </summary>
        Guild,
        /// <summary>
        /// Add only.
        /// </summary>
        Found,
    }

    public string TitleKey => titleKey;
    public string Count = "";

    /// <summary>Text key shown when the category is empty.</summary>
    public string EmptyKey = "";
    public Kind Rows;
    /// <summary>
    /// IsShown off drops the category with its heading, while _isShowChildList off keeps the
    /// heading and drops just the players.
    /// </summary>
    public bool IsShown = true,
        _isShowChildList = true;
    public List<FRIEND_INFO> People { get; } = [];

    /// <summary>Fills the list with a row for each heading and each player. They share one kind of row, because the list needs rows of
    /// equal height.</summary>
    public static void Show(UIScrollViewRecycle list, FriendsCategory[] categories, Action changed)
    {
        // A null player marks a heading. An unfolded category of 3 and a folded one of 2 give 1 +
        // 3 + 1 = 5 rows.
        var rows = new List<(FriendsCategory Category, FRIEND_INFO Who)>();
        foreach (var category in categories)
        {
            if (!category.IsShown)
                continue;
            rows.Add((category, null));
            if (category._isShowChildList)
                rows.AddRange(category.People.Select(who => (category, who)));
        }
        // The last function identifies an entry by category and player id. A heading has a null
        // id, and a player who is both friend and guild member gets two different keys.
        list.Show(
            rows,
            (row, entry) => row.Get<SocialFriendsScrollItem>().Show(entry.Category, entry.Who, changed),
            static entry => (entry.Category, entry.Who?.char_id)
        );
    }
}

/// <summary>List row of the friends lists: a heading, or a player with buttons.</summary>
public sealed class SocialFriendsScrollItem : Component
{
    public SceneObject head,
        person,
        btn_accept,
        btn_reject,
        btn_add,
        btn_whisper,
        btn_chat,
        btn_remove;
    public Label txt_title,
        txt_count,
        txt_empty,
        txt_name,
        txt_last;
    public Button btn_fold;
    public RankBadge badge;
    public Sprite spr_fold,
        spr_state;

    FriendsCategory mCategory;
    Action _changed;

    public FRIEND_INFO _friendInfo { get; private set; }

    /// <summary>
    /// Only for player rows; on a heading _friendInfo is null and this would throw.
    /// </summary>
    CHAR_BASIC_INFO Who => _friendInfo.char_info;

    public void Show(FriendsCategory category, FRIEND_INFO who, Action changed)
    {
        (mCategory, _friendInfo, _changed) = (category, who, changed);
        head.SetActive(who == null);
        person.SetActive(who != null);
        if (who == null)
            ShowHead();
        else
            ShowPerson();
    }

    void ShowHead()
    {
        var open = mCategory._isShowChildList;
        txt_title.Text = GetLanguageText(mCategory.TitleKey);
        txt_count.Text = mCategory.Count;
        spr_fold.FlipY = !open;
        // All three states get the same sprite, so that hovering or pressing doesn't show the
        // wrong fold state.
        btn_fold.NormalSprite = btn_fold.HoverSprite = btn_fold.PressedSprite = open ? "01_slot_01" : "01_slot_02";
        // The hint needs an unfolded category without players and with a text key; otherwise the
        // label is cleared for the reused row.
        var empty = open && mCategory.People.Count == 0 && mCategory.EmptyKey.Length > 0;
        txt_empty.Text = empty ? GetLanguageText(mCategory.EmptyKey) : "";
    }

    void ShowPerson()
    {
        SocialRows.ShowWho(badge, txt_name, Who);
        var online = _friendInfo.logout_time == 0;
        spr_state.SpriteName = online ? "13_friend_on" : "13_friend_off";
        // TimeUntil is negative for a past logout, so it is negated: 90 seconds ago gives 90. A
        // logout time slightly ahead of the clock is raised to 0.
        txt_last.Text = online
            ? GetLanguageText("UI_Guild_Member_Connecting")
            : ChangeTimeSecToTwoString((int)Math.Max(0, (-GTimeMgr.TimeUntil(_friendInfo.logout_time)).TotalSeconds));
        // friend_state counts only in the Friend category; elsewhere a waiting request doesn't
        // bring up the answer buttons.
        var (asks, found) = (
            mCategory.Rows == FriendsCategory.Kind.Friend && _friendInfo.friend_state == FRIEND_INFO.FRIEND_STATE.ANSWER,
            mCategory.Rows == FriendsCategory.Kind.Found
        );
        btn_accept.SetActive(asks);
        btn_reject.SetActive(asks);
        btn_add.SetActive(found);
        // Someone who already has an entry among my friends can't be asked again, and the button
        // gives the reason.
        WhyNot.Set(btn_add.Get<Button>(), ConstSocial.GetFriendInfoByCharID(Who.char_id) == null, "GameMsgNotice_Friend_RequestError");
        btn_whisper.SetActive(!asks && !found);
        // Beside the two answers there is only room for an icon.
        btn_chat.SetActive(asks);
        btn_remove.SetActive(mCategory.Rows == FriendsCategory.Kind.Friend && !asks);
    }

    [Callable]
    public void OnClick_Fold()
    {
        mCategory._isShowChildList = !mCategory._isShowChildList;
        _changed?.Invoke();
    }

    [Callable]
    public void OnClick_Whisper() => ChatBoard.ShowWhisperTab(Who.char_id, Who.char_name, Who.char_level, Who.char_class);

    [Callable]
    public void OnClick_Accept()
    {
        // The limit is tested only for accepting; a full list must not prevent a rejection.
        if (ConstSocial.HasEnoughFriends)
        {
            GameMsgCore.Notice("GameMsgNotice_Friend_OwnFriendsMax");
            return;
        }
        Answer(true);
    }

    [Callable]
    public void OnClick_Reject() => Answer(false);

    void Answer(bool accept)
    {
        GamePacket.instance.SendReq_AcceptFriend(Who.char_id, accept);
        // The main screen may still be asking about the same request, so its notice for this
        // player is closed too, without waiting for the server.
        if (MainUIWnd.instance._askFriendNotify.Is(out var notify))
            notify.CloseWithQueue(Who.char_id);
    }

    [Callable]
    public void OnClick_Remove() => GamePacket.instance.SendReq_DeleteFriend(Who.char_id);

    [Callable]
    public void OnClick_Ask() => ConstSocial.AskFriend(Who.char_id, Who.char_name);

    [Callable]
    public void OnClick_Reference()
    {
        // The null test must stay first, because Who fails on a heading row.
        if (_friendInfo != null && Who.char_id > 0)
            GamePacket.instance.SendReq_SimpleReferenceChar(Who.char_id);
    }
}
