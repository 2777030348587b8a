namespace Vandor.Client;

/// <summary>The page of friends: who they are, how many one may have, and whether the guild takes everybody.</summary>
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
