/*
 * Shows friend requests one at a time in a box that slides in from the left. New requests enter
 * _waiting, and ShowAskFriendNotify moves the latest to _shown if none is displayed. Close drops
 * the shown request, then either brings up another or slides the box out. Both answers go through
 * Close, so the queue advances after each.
 */
namespace Vandor.Client;

/// <summary>Notification that slides in for a friend request, and out when all requests are answered.</summary>
public sealed class AskFriendNotify : Component
{
    const float Slides = 0.3f;

    public SceneObject box;
    public Label txt;

    readonly List<FRIEND_INFO> _waiting = [];
    FRIEND_INFO _shown;
    /// <summary>
    /// Resting place of the box, read once from the layout; the place outside is 500 further left.
    /// </summary>
    Vector3 _place;

    public bool IsAsking => box.Active;

    protected override void OnCreated()
    {
        _place = box.Transform.LocalPosition;
        box.SetActive(false);
    }

    public void SetAskFriendNotify(FRIEND_INFO friend)
    {
        // A player who is already shown or waiting isn't queued twice.
        if (friend == null || _shown?.char_id == friend.char_id || _waiting.Exists(other => other.char_id == friend.char_id))
            return;
        _waiting.Add(friend);
        ShowAskFriendNotify();
    }

    /// <summary>Shows the latest waiting request.</summary>
    public void ShowAskFriendNotify()
    {
        // A newer request never replaces the one on display; it waits for Close.
        if (_shown != null || _waiting.Count == 0)
            return;
        _shown = _waiting[^1];
        _waiting.RemoveAt(_waiting.Count - 1);
        // Without char_info there is no name to show, so the request is dropped. Close calls this
        // method again, which continues until a request can be shown or none is left.
        if (_shown.char_info == null)
        {
            Close();
            return;
        }
        txt.Text = StringFormatKey("UI_Friend_Request", GUtilCore.Literal(_shown.char_info.char_name));
        // Only a hidden box starts from outside; a visible one just changes its text.
        if (!box.Active)
            box.Transform.LocalPosition = _place with { X = _place.X - 500 };
        box.SetActive(true);
        // The buttons stay where they were, so ignore a second click that was meant for the last request.
        TouchArea.ShowAnew(box);
        // Close may have scheduled Hide for the end of its slide, which would make this new
        // request vanish.
        Cancel(Hide);
        TweenPosition.Begin(box, Slides, _place);
    }

    public void Close()
    {
        _shown = null;
        ShowAskFriendNotify();
        if (_shown != null)
            return;
        TweenPosition.Begin(box, Slides, _place with { X = _place.X - 500 });
        // Waits for the slide to end, or the box would disappear before moving.
        Delay(Hide, Slides);
    }

    void Hide() => box.SetActive(false);

    /// <summary>Removes a request that was answered elsewhere or withdrawn.</summary>
    public void CloseWithQueue(long charId)
    {
        _waiting.RemoveAll(friend => friend.char_id == charId);
        if (_shown?.char_id == charId)
            Close();
    }

    [Callable]
    public void OnClick_Accept()
    {
        if (_shown == null)
            return;
        // With a full friend list the request stays on display, so it can still be accepted later
        // or rejected.
        if (ConstSocial.HasEnoughFriends)
        {
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("GameMsgNotice_Friend_OwnFriendsMax"));
            return;
        }
        GamePacket.instance.SendReq_AcceptFriend(_shown.char_id, true);
        Close();
    }

    [Callable]
    public void OnClick_Reject()
    {
        if (_shown == null)
            return;
        GamePacket.instance.SendReq_AcceptFriend(_shown.char_id, false);
        Close();
    }
}
