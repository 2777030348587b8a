namespace Vandor.Client;

// What has been said since the hero came, and the parts of the main screen that show it.
public sealed partial class MainUIWnd
{
    public MainChatUI MainChatUI;
    public AskFriendNotify _askFriendNotify;
    public UIBadge spr_friend_badge;

    public List<CHAT_INFO> _allChatList { get; } = [];
    public Dictionary<MESSAGE_TYPE, List<CHAT_INFO>> _chatDic { get; } =
        Enum.GetValues<MESSAGE_TYPE>().ToDictionary(type => type, _ => new List<CHAT_INFO>());
    public Dictionary<long, WHISPER_ROOM> _whisperRoomDic { get; } = [];
    public List<BATTLELOG_INFO> _allBattlLogList { get; } = [];
    public List<WORLD_NOTIFY_INFO> _allWorldNotifyLog { get; } = [];

    /// <summary>The dot on the friends' button shines while somebody waits for an answer.</summary>
    public void RefreshFriendBtn()
    {
        if (spr_friend_badge != null)
            spr_friend_badge.ShowBadge(ConstSocial.GetIsAnswerFriend());
    }

    [Callable]
    public void OnClick_Friend() => PopupSocialUI.Toggle(PopupSocialUI.FriendTab);
}
