namespace Vandor.Client;

/// <summary>Page of the friends: the list, the number of friends, and the guild's switch for accepting all applicants.</summary>
public sealed class FriendsController : Component
{
    public FriendsListBoard _friendsListBoard;
    public SocialGuildController guild;
    public Label txt_count;

    public void Refresh(bool isReposition)
    {
        _friendsListBoard.ShowFriendsBoard(isReposition);
        txt_count.Text = $"{ConstSocial.GetFriendCount()} / {ConstSocial.MostFriends}";
        guild.ShowGuildBoard();
    }
}
