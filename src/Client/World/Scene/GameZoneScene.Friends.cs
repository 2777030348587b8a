/*
 * Takes in packets about chat and friends, updates the records in ConstSocial and GetMyCharInfo(),
 * and passes on to Screen what the player should see. A chat line is filtered, built, adapted to
 * its type, stored and then shown on the speaker's name plate. For friends, RecvAck_FriendInfo is
 * the centre: it compares the state before and after an update to decide whether a request should
 * be opened or closed. The answers to asking, accepting and deleting just report errors, as the
 * list itself changes through that method.
 */
using System.Globalization;

namespace Vandor.Client;

// Packets about chat and friends.
public sealed partial class GameZoneScene
{
    void RecvAck_Chat(PACKET_ACK_CHAT packet)
    {
        // Runs before the checks below, so that sending ends on success, refusal and block alike.
        // The argument is true if the message did not go through.
        Screen.EndSending(packet.result != 0 || packet.block_time > 0);
        if (Refused(packet.result) || packet.block_time <= 0)
            return;
        var left = GTimeMgr.TimeUntil(packet.block_time);
        // The minutes are cut to whole ones but shown as at least 1: 150 seconds left give 2, and
        // 30 seconds give 1 instead of 0.
        GameMsgCore.instance.Show_SystemMsgBox(
            GetLanguageText("SVR_ERROR_COMMON_TITLE_NOTICE"),
            $"{GetLanguageText("GameMsgNotice_ChatBlock")}\n{StringFormatKey("GameMsgNotice_ChatBlock_Time", Math.Max(1, (int)left.TotalMinutes))}"
        );
    }

    void RecvAck_BlockTime(PACKET_ACK_BLOCK_TIME packet) => GetMyCharInfo().SetChatBlock(packet.block_time_info);

    void RecvNtf_Chat(PACKET_NTF_CHAT packet)
    {
        if (packet.char_basic_info is not { } speaker)
        {
            GLog.Log("pkt.char_basic_info == null");
            return;
        }
        var (type, mine) = (packet.message_type, speaker.char_id == GetMyCharInfo()._charId);
        // The && binds first: the whisper option concerns personal messages from others, while the
        // block list applies to every message type.
        if (
            type == MESSAGE_TYPE.MESSAGE_PERSONAL && !mine && SettingUIOptions._isBlockInviteWhisper
            || GetMyCharInfo().IsTargetExistBlockList(speaker.char_id)
        )
            return;
        // Built before the type is looked at, because adverts and system messages then change this
        // line before it is stored.
        var line = new CHAT_INFO
        {
            charID = speaker.char_id,
            charName = speaker.char_name ?? "",
            charLevel = speaker.char_level,
            charClassID = speaker.char_class,
            targetID = packet.target_char_id,
            message = packet.message,
            receiveTime = GTimeMgr.GetNow_Local(),
            showTime = true,
            messageType = type,
        };
        if (type == MESSAGE_TYPE.MESSAGE_PROMOTE)
            ReadAdvert(line, mine);
        else if (type == MESSAGE_TYPE.MESSAGE_SYSTEM)
        {
            line.charName = "SYSTEM";
            GameMsgCore.instance.Show_RollingText(GUtilCore.Literal(line.message));
        }
        ConstSocial.AddChatListByMessageType(type, line);
        ConstSocial.AddAllChatList(type, line);
        // System messages and adverts don't belong on a name plate. Other lines appear there if
        // the speaker is in the zone and has a plate; if not, they are just in the lists.
        if (
            type is not (MESSAGE_TYPE.MESSAGE_SYSTEM or MESSAGE_TYPE.MESSAGE_PROMOTE)
            && Zone.GetPlayerByCharId(speaker.char_id).Is(out var body)
            && body._nameHUD != null
        )
            body._nameHUD.SetChat((int)type, line.message);
    }

    /// <summary>
    /// Turns the raw text of a party advert, pieces joined by dots, into a readable line. It
    /// changes the line in place, and the caller stores it whatever the outcome. With a first piece
    /// of "8841", targetID becomes 8841.
    /// </summary>
    static void ReadAdvert(CHAT_INFO line, bool mine)
    {
        var pieces = line.message.Split('.');
        if (pieces.Length != ConstSocial.AdvertPieces)
        {
            // My own advert is blanked if its number of pieces is wrong; somebody else's keeps its
            // raw text.
            if (mine)
                line.message = "";
            return;
        }
        if (!long.TryParse(pieces[0], NumberStyles.Integer, CultureInfo.InvariantCulture, out var party))
        {
            GLog.Log("Failed Convert.ToInt64(pkt.message.Split('.')[0])");
            return;
        }
        // Party, text and mark are set together, so a line without a readable text isn't marked as
        // an advert.
        if (ConstSocial.ChangeChatMessageToPromoteMessage(line.message) is { Length: > 0 } text)
            (line.targetID, line.message, line.isPromote) = (party, text, true);
    }

    void RecvNtf_WorldNotify(PACKET_WORLD_NOTIFY packet) => ConstSocial.OnRecvNtf_WorldNotice(packet);

    void RecvAck_SimpleReferenceChar(PACKET_ACK_SIMPLE_REFERENCE_CHAR packet)
    {
        if (!Refused(packet.result))
            Screen.ShowCharacter(packet);
    }

    // ---- Friends

    void RecvAck_FriendInfo(PACKET_ACK_FRIEND_INFO packet)
    {
        var news = packet.friend_info;
        var known = ConstSocial.GetFriendInfoByCharID(news.char_id);
        // Has to be read before the record changes below. It tells a new request from one that the
        // player has been asked about before.
        var asked = known?.friend_state == FRIEND_INFO.FRIEND_STATE.ANSWER;
        if (news.friend_state == FRIEND_INFO.FRIEND_STATE.DELETE)
        {
            // The notice is for the end of a real friendship. A request that is withdrawn or
            // declined disappears without one.
            if (known?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND)
                Notice("GameMsgNotice_Friend_Delete", GUtilCore.Literal(known.char_info?.char_name ?? ""));
            GetMyCharInfo().RemoveFriendByID(news.char_id);
        }
        else
            GetMyCharInfo().SetFriendInfoList([news]);
        // The colour of the name depends on the friendship, so it is refreshed after the record
        // has changed.
        if (Zone.GetPlayerByCharId(news.char_id).Is(out var body))
            body.RefreshHUDColor();
        // The packet may contain only what has changed.
        if (ConstSocial.GetFriendInfoByCharID(news.char_id) is not { friend_state: FRIEND_INFO.FRIEND_STATE.ANSWER } friend)
            Screen.EndAskForFriendship(news.char_id);
        else if (!asked)
            AskForFriendship(friend);
    }

    /// <summary>
    /// Both ways to a request, a fresh packet and the waiting list, come through here, so the
    /// player's option and block list hold for both. A suppressed request stays in the record.
    /// </summary>
    static void AskForFriendship(FRIEND_INFO friend)
    {
        if (!SettingUIOptions._isBlockInviteFriend && !GetMyCharInfo().IsTargetExistBlockList(friend.char_id))
            Screen.AskForFriendship(friend);
    }

    /// <summary>Shows the friend requests that arrived while the player was offline.</summary>
    static void AskForWaitingFriends()
    {
        foreach (var friend in ConstSocial.GetNeedAnswerList())
            AskForFriendship(friend);
    }

    void RecvAck_AskFriend(PACKET_ACK_ASK_FRIEND packet) => Refused(packet.result);

    void RecvAck_AcceptFriend(PACKET_ACK_ACCEPT_FRIEND packet) => Refused(packet.result);

    void RecvAck_DeleteFriend(PACKET_ACK_DELETE_FRIEND packet) => Refused(packet.result);

    /// <summary>Shows the result of a search, also if no such hero exists.</summary>
    void RecvAck_SearchFriend(PACKET_ACK_SEARCH_FRIEND packet)
    {
        Screen.ShowFoundFriend(packet.char_info, packet.logout_time);
    }

    void RecvAck_RecommendFriend(PACKET_ACK_RECOMMEND_PLAYER packet)
    {
        if (!Refused(packet.result))
            Screen.ShowPossibleFriends(packet.near_player_info_list, packet.recently_player_info_list);
    }

    void RecvAck_Friend_Gift(PACKET_ACK_FRIEND_GIFT packet)
    {
        // A gift from somebody who is no longer in the friend list is passed over without a
        // notice.
        if (ConstSocial.GetFriendInfoByCharID(packet.char_id) != null)
            GameMsgCore.instance.Show_PopupMessage_UINotify(
                eNotifyType.FRIEND_POINT,
                packet.char_id.ToString(CultureInfo.InvariantCulture),
                packet.online_friend_count.ToString(CultureInfo.InvariantCulture)
            );
    }
}

public partial interface IScreen
{
    /// <summary>Shows the details of a hero that the player has asked for.</summary>
    void ShowCharacter(CHAR_EXTERIOR_INFO who);
    void ShowCharacter(PACKET_ACK_SIMPLE_REFERENCE_CHAR who);

    /// <summary>Shows the hero that a search has found, or that it has found none.</summary>
    void ShowFoundFriend(CHAR_BASIC_INFO who, long lastSeen);
    void ShowPossibleFriends(List<FRIEND_INFO> near, List<FRIEND_INFO> met);
    /// <summary>
    /// Ended by EndAskForFriendship, which is also called for heroes without an open request, so an
    /// implementation must accept unknown ids.
    /// </summary>
    void AskForFriendship(FRIEND_INFO friend);

    /// <summary>Closes a friend request that was answered elsewhere or withdrawn.</summary>
    void EndAskForFriendship(long charId);
}
