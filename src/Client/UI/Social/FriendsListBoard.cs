/*
 * Fills two recycled lists with people grouped into categories, which FriendsCategory.Show draws.
 * FriendsListBoard reads requests, friends and guild members anew on each ShowFriendsBoard.
 * FriendsAddBoard sends its requests to the server and is filled later, when SetSearchResult or
 * SetRecommendFriendList receives the data; _searched decides whether it shows the search result
 * or the suggestions. In both, a logout_time of 0 stands for a player who is online.
 */
namespace Vandor.Client;

/// <summary>Board that lists friend requests, friends and guild members.</summary>
public sealed class FriendsListBoard : Component
{
    public UIScrollViewRecycle list;
    public SceneObject txt_nobody;

    /// <summary>
    /// ShowFriendsBoard picks these by index, so their order must stay the same.
    /// </summary>
    readonly FriendsCategory[] mCategories =
    [
        new("UI_Friend_Requests"),
        new("UI_Friend_Friends") { EmptyKey = "UI_Friend_NoFriend" },
        new("UICategory_Guild") { Rows = FriendsCategory.Kind.Guild },
    ];

    /// <summary>Players who are online first, then the others by their last logout, latest first.</summary>
    static IEnumerable<FRIEND_INFO> Sorted(IEnumerable<FRIEND_INFO> people) =>
        people.Where(who => who.char_info != null).OrderBy(who => who.logout_time != 0).ThenByDescending(who => who.logout_time);

    public void ShowFriendsBoard(bool isReposition)
    {
        var (asks, friends, guild) = (mCategories[0], mCategories[1], mCategories[2]);
        asks.People.Refill([.. Sorted(ConstSocial.GetNeedAnswerList())]);
        friends.People.Refill([.. Sorted(ConstSocial.GetFriendList())]);
        guild.People.Refill([.. Sorted(Fellows())]);
        asks.Count = asks.People.Count.ToString();
        friends.Count = CountOf(friends);
        guild.Count = CountOf(guild);
        asks.IsShown = asks.People.Count > 0;
        friends.IsShown = ConstSocial.GetFriendLAndAnswerList().Count > 0;
        guild.IsShown = GetCurrentGuildID() > 0;
        // Runs after the three IsShown values are set, since it depends on them.
        txt_nobody.SetActive(!mCategories.Any(category => category.IsShown));
        Refresh();
        if (isReposition)
            list.ResetPosition();
    }

    /// <summary>
    /// Passes itself on as the callback for drawing again. It neither reads the people anew nor
    /// resets the scroll position.
    /// </summary>
    void Refresh() => FriendsCategory.Show(list, mCategories, Refresh);

    /// <summary>
    /// Online players out of all, such as 3/12.
    /// </summary>
    static string CountOf(FriendsCategory category) => $"{category.People.Count(who => who.logout_time == 0)}/{category.People.Count}";

    /// <summary>
    /// Turns guild members other than me into friend entries, so that both kinds share sorting and
    /// counting. An offline member gets a logout time of at least 1, because 0 would count as
    /// online.
    /// </summary>
    static IEnumerable<FRIEND_INFO> Fellows() =>
        ConstUtil
            .GetMyCharInfo()
            ._guildInfo.guild_member_info_list.Where(member => member.char_id != GetMyCharInfo()._charId)
            .Select(member => new FRIEND_INFO
            {
                char_id = member.char_id,
                char_info = member.char_basic_info,
                logout_time = member.online ? 0 : Math.Max(1, member.logout_time),
            });
}

/// <summary>Board for finding new friends: by name, among players nearby, and among players met before.</summary>
public sealed class FriendsAddBoard : Component
{
    public TextInput input;
    public UIScrollViewRecycle list;
    public SceneObject txt_not_found,
        btn_close_result;

    /// <summary>
    /// SetRecommendFriendList fills these by index: players nearby first, then those met before.
    /// </summary>
    readonly FriendsCategory[] mSuggested =
    [
        new("UI_Friend_Nearby") { Rows = FriendsCategory.Kind.Found, EmptyKey = "UI_Friend_NobodyNear" },
        new("UI_Friend_Recent") { Rows = FriendsCategory.Kind.Found, EmptyKey = "UI_Friend_NobodyRecent" },
    ];
    readonly FriendsCategory[] mResult = [new("UI_Friend_Found") { Rows = FriendsCategory.Kind.Found }];
    /// <summary>
    /// Starts at DateTime.MinValue, so the first opening of the board sends a request.
    /// </summary>
    DateTime mLastSendRecommendTime;
    bool _searched;

    public void ShowFriendsAddBoard()
    {
        input.Text = "";
        txt_not_found.SetActive(false);
        mResult[0].People.Clear();
        var cool = (int)ConstDataMgr.GetDesignerConfigValue("Friend_Recommend_CooldownTime", 0);
        // With a cooldown of 30 seconds, opening the board again after 20 seconds shows the
        // suggestions it already has; after 30 it asks for new ones.
        if (mLastSendRecommendTime.AddSeconds(cool) <= GTimeMgr.GetNow_UTC())
        {
            mLastSendRecommendTime = GTimeMgr.GetNow_UTC();
            GamePacket.instance.SendReq_RecommendPlayer();
        }
        Refresh(true);
    }

    public void Refresh(bool isReposition)
    {
        btn_close_result.SetActive(_searched);
        FriendsCategory.Show(list, _searched ? mResult : mSuggested, () => Refresh(false));
        if (isReposition)
            list.ResetPosition();
    }

    [Callable]
    public void OnClick_SearchBtn()
    {
        var name = input.Text;
        if (name.Length == 0)
            return;
        // Only this check uses the lower-case name. The comparison with my own name is exact, so
        // another spelling of it goes to the server and is caught in SetSearchResult.
        if (IsNotPossibleFindName(name.ToLowerInvariant()))
            GameMsgCore.instance.Show_GameMsgBoxKey("UI_MSG_Seach_Error", "UI_MSG_Seach_Error_Desc");
        else if (name == GetMyCharInfo()._charName)
            SayItIsMe();
        else
        {
            GamePacket.instance.SendReq_SearchFriend(name);
            Unanswered.ShowWait();
        }
    }

    static void SayItIsMe() => GameMsgCore.Notice("GameMsgNotice_Friend_FindMe");

    public void SetSearchResult(CHAR_BASIC_INFO found, long lastConnectTime)
    {
        // The server ignores upper and lower case.
        if (found?.char_id == GetMyCharInfo()._charId)
        {
            SayItIsMe();
            return;
        }
        _searched = true;
        mResult[0].People.Clear();
        if (found != null)
            mResult[0]
                .People.Add(
                    new FRIEND_INFO
                    {
                        char_id = found.char_id,
                        char_info = found,
                        logout_time = lastConnectTime,
                    }
                );
        txt_not_found.SetActive(found == null);
        // Without a match the category is hidden, but _searched is still true, so the button to
        // close the result stays available.
        mResult[0].IsShown = found != null;
        Refresh(true);
    }

    [Callable]
    public void OnClick_CloseResult()
    {
        _searched = false;
        txt_not_found.SetActive(false);
        Refresh(true);
    }

    public void SetRecommendFriendList(List<FRIEND_INFO> near, List<FRIEND_INFO> recent)
    {
        // A null list keeps the earlier suggestions, while an empty one clears them. People
        // without character data are left out.
        if (near != null)
            mSuggested[0].People.Refill(near.FindAll(who => who.char_info != null));
        if (recent != null)
            mSuggested[1].People.Refill(recent.FindAll(who => who.char_info != null));
        Refresh(true);
    }
}
