/*
 * Reads the hero's single friend list and picks entries by friend_state. Each call searches the
 * live list again, so counts and the badge follow changes to it without a refresh, and the lists
 * returned are new ones.
 */
#nullable enable
namespace Vandor.Client;

// Filters for the friend list, which also contains requests in both directions.
public static partial class ConstSocial
{
    static List<FRIEND_INFO> Friends => GetMyCharInfo()._allFriendInfoList;

    static bool IsIn(FRIEND_INFO friend, FRIEND_INFO.FRIEND_STATE state) => friend.friend_state == state;

    public static List<FRIEND_INFO> GetNeedAnswerList() => Friends.FindAll(friend => IsIn(friend, FRIEND_INFO.FRIEND_STATE.ANSWER));

    public static int GetNeedAnswerCount() => Friends.Count(friend => IsIn(friend, FRIEND_INFO.FRIEND_STATE.ANSWER));

    [Badge(eBadgeType.FriendBtn)]
    public static bool GetIsAnswerFriend() => GetNeedAnswerCount() > 0;

    public static List<FRIEND_INFO> GetFriendLAndAnswerList() =>
        Friends.FindAll(friend => friend.friend_state is FRIEND_INFO.FRIEND_STATE.FRIEND or FRIEND_INFO.FRIEND_STATE.ANSWER);

    public static List<FRIEND_INFO> GetFriendList() => Friends.FindAll(friend => IsIn(friend, FRIEND_INFO.FRIEND_STATE.FRIEND));

    public static int GetFriendCount() => Friends.Count(friend => IsIn(friend, FRIEND_INFO.FRIEND_STATE.FRIEND));

    /// <summary>
    /// A logout_time of 0 marks a friend who is online.
    /// </summary>
    public static List<FRIEND_INFO> GetOnlineFriendList() =>
        Friends.FindAll(friend => IsIn(friend, FRIEND_INFO.FRIEND_STATE.FRIEND) && friend.logout_time == 0);

    /// <summary>
    /// Matches an entry in any state, so a pending request is found too; null if there is none.
    /// </summary>
    public static FRIEND_INFO? GetFriendInfoByCharID(long charID) => Friends.Find(friend => friend.char_id == charID);

    public static int MostFriends => (int)ConstDataMgr.GetDesignerConfigValue("Friend_MaxMember", 0);

    /// <summary>
    /// Counts accepted friends only, not pending requests. A limit of 0 counts as reached even with
    /// no friends.
    /// </summary>
    public static bool HasEnoughFriends => GetFriendCount() >= MostFriends;
}
