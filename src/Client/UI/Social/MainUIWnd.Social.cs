namespace Vandor.Client;

// Chat and friends on the main screen.
public partial class MainUIWnd
{
    public MainChatUI MainChatUI;
    public AskFriendNotify _askFriendNotify;
    public UIBadge spr_friend_badge;

    /// <summary>Shows the badge on the friends button while a friend request is waiting.</summary>
    public void RefreshFriendBtn()
    {
        if (spr_friend_badge != null)
            spr_friend_badge.ShowBadge(ConstSocial.GetIsAnswerFriend());
    }

    [Callable]
    public void OnClick_Friend() => PopupSocialUI.Toggle(PopupSocialUI.FriendTab);
}
