namespace Vandor.Client;

// Friends and the party: who asks, who comes and who goes.
public sealed partial class GameZoneScene
{
    /// <summary>Somebody waits for the player's answer, as long as votes last.</summary>
    static void Ask(eBannerVoteType vote, string text, Action<bool> answer)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        if (PopupUIWnd.instance != null && PopupUIWnd.instance._popupMessage.Is(out var notices))
            notices.UINotifyBanner(
                eNotifyType.BANNER_CANCEL_OK,
                vote,
                text,
                (isYes, _) => answer(isYes),
                agreeSecond: ConstDataMgr.GetDesignerConfigValue("DungeonVoteTime", 0)
            );
        else
            answer(false);
    }

    void RecvAck_FriendInfo(PACKET_ACK_FRIEND_INFO packet)
    {
        var friend = packet.friend_info;
        var known = My._allFriendInfoList.Find(entry => entry.char_id == friend.char_id);
        if (friend.friend_state == FRIEND_INFO.FRIEND_STATE.DELETE)
        {
            if (known?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND)
                Notice("GameMsgNotice_Friend_Delete", known.char_info?.char_name ?? "");
            My.RemoveFriendByID(friend.char_id);
            return;
        }
        My.SetFriendInfoList([friend]);
        if (
            known != null
            || friend.friend_state != FRIEND_INFO.FRIEND_STATE.ANSWER
            || SettingUIOptions._isBlockInviteFriend
            || My.IsTargetExistBlockList(friend.char_id)
        )
            return;
        Ask(
            eBannerVoteType.None,
            ConstUtil.StringFormatKey("UI_Friend_Asks", friend.char_info?.char_name ?? ""),
            isYes => GamePacket.instance.SendReq_AcceptFriend(friend.char_id, isYes)
        );
    }

    void RecvAck_DeleteFriend(PACKET_ACK_DELETE_FRIEND packet)
    {
        if (!Refused(packet.result))
            My.RemoveFriendByID(packet.char_id);
    }

    void RecvAck_AskFriend(PACKET_ACK_ASK_FRIEND packet) => Refused(packet.result);

    void RecvAck_AcceptFriend(PACKET_ACK_ACCEPT_FRIEND packet) => Refused(packet.result);

    void RecvAck_CreateParty(PACKET_ACK_CREATE_PARTY packet) => Refused(packet.result);

    void RecvAck_KickPartyMember(PACKET_ACK_KICK_PARTY_MEMBER packet) => Refused(packet.result);

    void RecvAck_JoinSearchParty(PACKET_ACK_JOIN_SEARCH_PARTY packet) => Refused(packet.result);

    void RecvAck_PromoteParty(PACKET_ACK_PROMOTE_PARTY packet) => Refused(packet.result);

    void RecvAck_ChangePartyLeader(PACKET_ACK_CHANGE_PARTY_LEADER packet)
    {
        if (!Refused(packet.result))
            My.SetPartyState(ConstParty.PartyState.NONE);
    }

    void RecvAck_ChangePartyOption(PACKET_ACK_CHANGE_PARTY_OPTION packet)
    {
        if (!Refused(packet.result))
            My.SetPartyOption(packet.party_option);
    }

    void RecvAck_QuickJoinParty(PACKET_ACK_QUICKJOIN_PARTY packet)
    {
        if (!Refused(packet.result))
            My.SetPartyState(ConstParty.PartyState.FIND_PARTY);
    }

    void RecvAck_StopQuickJoinParty(PACKET_ACK_STOP_QUICKJOIN_PARTY packet)
    {
        if (!Refused(packet.result))
            My.SetPartyState(ConstParty.PartyState.NONE);
    }

    void RecvAck_InviteParty(PACKET_ACK_INVITE_PARTY packet)
    {
        // The one who invites hears the same message without a name.
        if (
            Refused(packet.result)
            || !packet.request_char_nameSpecified
            || SettingUIOptions._isBlockInviteParty
            || My.IsTargetExistBlockList(packet.request_char_name)
            || ConstParty.IsParty()
        )
            return;
        Ask(
            eBannerVoteType.InviteParty,
            ConstUtil.StringFormatKey("UI_Party_Invite", packet.request_char_name, ""),
            isYes => GamePacket.instance.SendReq_InviteReplyParty(packet.request_char_name, isYes)
        );
    }

    void RecvAck_InviteReplyParty(PACKET_ACK_INVITE_REPLY_PARTY packet)
    {
        if (!Refused(packet.result) && packet.agree)
            Notice("GameMsgNotice_Party_Increased");
    }

    void RecvAck_PartyInfo(PACKET_ACK_PARTY_INFO packet)
    {
        var (party, joined) = (packet.party_info, !ConstParty.IsParty());
        if (party.party_id == 0)
        {
            ConstParty.ResetPartyInfo();
            My.SetPartyState(ConstParty.PartyState.NONE);
            return;
        }
        if (joined)
            Notice("GameMsgNotice_Party_JoinSuccess");
        else if (
            party.party_leader_idSpecified
            && !ConstParty.IsMyPartyLeader(party.party_leader_id)
            && ConstParty.GetPartyInfo(party.party_leader_id) is { } leader
        )
            Notice("GameMsgNotice_Party_ChangeLeader", leader.name);
        My.SetPartyInfo(party);
    }

    void RecvAck_PartyMemberInfo(PACKET_ACK_PARTY_MEMBER_INFO packet) => ConstParty.AddPartyMember(packet.party_member_info);

    void RecvAck_PartyMemberExit(PACKET_ACK_PARTY_MEMBER_EXIT packet)
    {
        var isMe = packet.exit_char_id == My._charId;
        if (packet.is_kick && isMe)
            Notice("GameMsgNotice_Party_Kick");
        else if (packet.is_kick)
        {
            if (ConstParty.GetPartyInfo(packet.exit_char_id) is { } gone)
                Notice("GameMsgNotice_Party_KickMember", gone.name);
        }
        else if (!isMe)
            Notice("GameMsgNotice_Party_Decreased");
        ConstParty.RemovePartyMember(packet.exit_char_id);
        if (!isMe)
            return;
        My.SetPartyState(ConstParty.PartyState.NONE);
        ConstParty.ResetPartyInfo();
    }

    void RecvAck_LeaveParty(PACKET_ACK_LEAVE_PARTY packet)
    {
        if (Refused(packet.result))
            return;
        ConstParty.ResetPartyInfo();
        My.SetPartyState(ConstParty.PartyState.NONE);
    }
}
