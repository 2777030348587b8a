namespace Vandor.Client;

// The parts of the main screen that show other people.
public partial class MainUIWnd
{
    public MainChatUI MainChatUI;
    public AskFriendNotify _askFriendNotify;
    public UIBadge spr_friend_badge;

    /// <summary>The dot on the friends' button shines while somebody waits for an answer.</summary>
    public void RefreshFriendBtn()
    {
        if (spr_friend_badge != null)
            spr_friend_badge.ShowBadge(ConstSocial.GetIsAnswerFriend());
    }

    [Callable]
    public void OnClick_Friend() => PopupSocialUI.Toggle(PopupSocialUI.FriendTab);
}
