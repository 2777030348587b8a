namespace Vandor.Client;

// Friends, the party and the guild: who asks, who comes and who goes.
public sealed partial class GameZoneScene
{
    static void Notice(string key, params object[] values) => GameMsgCore.instance.Show_GameMsgNotice(ConstUtil.StringFormatKey(key, values));

    static void Ask(string text, Action<bool> answer)
    {
        SoundMgr.instance.PlaySoundEffect("UI_Goodnews");
        GameMsgCore.instance.Show_GameMsgBox(ConstUtil.GetLanguageText("UI_System_Notice"), text, eMsgBoxType.YesNo, (_, isYes) => answer(isYes));
    }

    void ListenToFriends()
    {
        On<PACKET_ACK_FRIEND_INFO>(MessageType.packet_ack_friend_info, packet =>
        {
            var friend = packet.friend_info;
            var known = My._allFriendInfoList.Find(entry => entry.char_id == friend.char_id);
            if (friend.friend_state == FRIEND_INFO.FRIEND_STATE.DELETE)
            {
                if (known?.friend_state == FRIEND_INFO.FRIEND_STATE.FRIEND) Notice("GameMsgNotice_Friend_Delete", known.char_info?.char_name ?? "");
                My.RemoveFriendByID(friend.char_id);
                return;
            }
            My.SetFriendInfoList([friend]);
            if (known != null || friend.friend_state != FRIEND_INFO.FRIEND_STATE.ANSWER || SettingUIOptions._isBlockInviteFriend || My.IsTargetExistBlockList(friend.char_id)) return;
            Ask(ConstUtil.StringFormatKey("UI_Friend_Asks", friend.char_info?.char_name ?? ""), isYes => GamePacket.instance.SendReq_AcceptFriend(friend.char_id, isYes));
        });
        On<PACKET_ACK_DELETE_FRIEND>(MessageType.packet_ack_delete_friend, packet => { if (!Refused(packet.result)) My.RemoveFriendByID(packet.char_id); });
        On<PACKET_ACK_ASK_FRIEND>(MessageType.packet_ack_ask_friend, packet => Refused(packet.result));
        On<PACKET_ACK_ACCEPT_FRIEND>(MessageType.packet_ack_accept_friend, packet => Refused(packet.result));
    }

    void ListenToParty()
    {
        On<PACKET_ACK_CREATE_PARTY>(MessageType.packet_ack_create_party, packet => Refused(packet.result));
        On<PACKET_ACK_KICK_PARTY_MEMBER>(MessageType.packet_ack_kick_party_member, packet => Refused(packet.result));
        On<PACKET_ACK_JOIN_SEARCH_PARTY>(MessageType.packet_ack_join_search_party, packet => Refused(packet.result));
        On<PACKET_ACK_PROMOTE_PARTY>(MessageType.packet_ack_promote_party, packet => Refused(packet.result));
        On<PACKET_ACK_CHANGE_PARTY_LEADER>(MessageType.packet_ack_change_party_leader, packet => { if (!Refused(packet.result)) My.SetPartyState(ConstParty.PartyState.NONE); });
        On<PACKET_ACK_CHANGE_PARTY_OPTION>(MessageType.packet_ack_change_party_option, packet => { if (!Refused(packet.result)) My.SetPartyOption(packet.party_option); });
        On<PACKET_ACK_QUICKJOIN_PARTY>(MessageType.packet_ack_quickjoin_party, packet => { if (!Refused(packet.result)) My.SetPartyState(ConstParty.PartyState.FIND_PARTY); });
        On<PACKET_ACK_STOP_QUICKJOIN_PARTY>(MessageType.packet_ack_stop_quickjoin_party, packet => { if (!Refused(packet.result)) My.SetPartyState(ConstParty.PartyState.NONE); });
        On<PACKET_ACK_INVITE_PARTY>(MessageType.packet_ack_invite_party, packet =>
        {
            // The one who invites hears the same message without a name.
            if (Refused(packet.result) || !packet.request_char_nameSpecified || SettingUIOptions._isBlockInviteParty || My.IsTargetExistBlockList(packet.request_char_name) || ConstParty.IsParty()) return;
            Ask(ConstUtil.StringFormatKey("UI_Party_Invite", packet.request_char_name, ""), isYes => GamePacket.instance.SendReq_InviteReplyParty(packet.request_char_name, isYes));
        });
        On<PACKET_ACK_INVITE_REPLY_PARTY>(MessageType.packet_ack_invite_reply_party, packet => { if (!Refused(packet.result) && packet.agree) Notice("GameMsgNotice_Party_Increased"); });
        On<PACKET_ACK_PARTY_INFO>(MessageType.packet_ack_party_info, packet =>
        {
            var (party, joined) = (packet.party_info, !ConstParty.IsParty());
            if (party.party_id == 0)
            {
                ConstParty.ResetPartyInfo();
                My.SetPartyState(ConstParty.PartyState.NONE);
                return;
            }
            if (joined) Notice("GameMsgNotice_Party_JoinSuccess");
            else if (party.party_leader_idSpecified && !ConstParty.IsMyPartyLeader(party.party_leader_id) && ConstParty.GetPartyInfo(party.party_leader_id) is { } leader) Notice("GameMsgNotice_Party_ChangeLeader", leader.name);
            My.SetPartyInfo(party);
        });
        On<PACKET_ACK_PARTY_MEMBER_INFO>(MessageType.packet_ack_party_member_info, packet => ConstParty.AddPartyMember(packet.party_member_info));
        On<PACKET_ACK_PARTY_MEMBER_EXIT>(MessageType.packet_ack_party_member_exit, packet =>
        {
            var isMe = packet.exit_char_id == My._charId;
            if (packet.is_kick && isMe) Notice("GameMsgNotice_Party_Kick");
            else if (packet.is_kick) { if (ConstParty.GetPartyInfo(packet.exit_char_id) is { } gone) Notice("GameMsgNotice_Party_KickMember", gone.name); }
            else if (!isMe) Notice("GameMsgNotice_Party_Decreased");
            ConstParty.RemovePartyMember(packet.exit_char_id);
            if (!isMe) return;
            My.SetPartyState(ConstParty.PartyState.NONE);
            ConstParty.ResetPartyInfo();
        });
        On<PACKET_ACK_LEAVE_PARTY>(MessageType.packet_ack_leave_party, packet =>
        {
            if (Refused(packet.result)) return;
            ConstParty.ResetPartyInfo();
            My.SetPartyState(ConstParty.PartyState.NONE);
        });
    }

    void ListenToGuild()
    {
        On<PACKET_ACK_CREATE_GUILD>(MessageType.packet_ack_create_guild, packet => Refused(packet.result));
        On<PACKET_ACK_MANAGE_JOIN_REQUEST_GUILD>(MessageType.packet_ack_manage_join_request_guild, packet => Refused(packet.result));
        On<PACKET_ACK_ACCEPT_INVITE_GUILD>(MessageType.packet_ack_accept_invite_guild, packet => Refused(packet.result));
        On<PACKET_ACK_JOIN_REQUEST_GUILD>(MessageType.packet_ack_join_request_guild, packet => { if (!Refused(packet.result)) Notice("GameMsgNotice_Guild_JoinRequest", packet.guild_name); });
        On<PACKET_NTF_CANCEL_JOIN_REQUEST_GUILD>(MessageType.packet_ntf_cancel_join_request_guild, packet => { if (!Refused(packet.result)) My.RemoveGuildJoinRequestPlayer(packet.char_id); });
        On<PACKET_ACK_INVITE_GUILD>(MessageType.packet_ack_invite_guild, packet =>
        {
            if (Refused(packet.result) || !packet.guild_idSpecified || HasGuild) return;
            Ask($"{packet.guild_name} {ConstUtil.GetLanguageText("UI_Guild_Member_Authority_Inviting")}", isYes => GamePacket.instance.SendReq_AcceptInviteGuild(packet.guild_id, isYes));
        });
        On<PACKET_ACK_JOIN_GUILD>(MessageType.packet_ack_join_guild, packet =>
        {
            My.SetGuildInfo(packet.guild_info);
            Notice("GameMsgNotice_Guild_JoinSuccess", packet.guild_info.guild_basic_info?.guild_name ?? "");
        });
        On<PACKET_ACK_LEAVE_GUILD>(MessageType.packet_ack_leave_guild, packet => { if (!Refused(packet.result)) My.SetGuildInfo(new GUILD_INFO()); });
        On<PACKET_NTF_LEAVE_GUILD>(MessageType.packet_ntf_leave_guild, packet =>
        {
            if (MemberName(packet.char_id) is { } name) Notice("UI_Guild_Quit_Message", name);
            My.RemoveGuildMember(packet.char_id);
        });
        On<PACKET_ACK_KICK_OUT_GUILD_MEMBER>(MessageType.packet_ack_kick_out_guild_member, packet => { if (!Refused(packet.result) && packet.char_nameSpecified) Notice("GameMsgNotice_Guild_KickMember", packet.char_name); });
        On<PACKET_NTF_KICK_OUT_GUILD_MEMBER>(MessageType.packet_ntf_kick_out_guild_member, packet => My.RemoveGuildMember(packet.char_id));
        On<PACKET_NTF_REMOVE_GUILD_NOTIFICATION>(MessageType.packet_ntf_remove_guild_notification, packet => My.RemoveGuildNotification(packet.notification_id));
        On<PACKET_ACK_RENAME_GUILD>(MessageType.packet_ack_rename_guild, packet => { if (!Refused(packet.result) && HasGuild) My._guildInfo.guild_basic_info.guild_name = packet.new_name; });
        On<PACKET_NTF_GUILD_SYNC_INFO>(MessageType.packet_ntf_guild_sync_info, packet =>
        {
            if (packet.guild_sync_info is not { } news) return;
            if (news.guild_basic_info is { guild_master_char_idSpecified: true } basics && basics.guild_master_char_id != (My._guildInfo.guild_basic_info?.guild_master_char_id ?? 0) && MemberName(basics.guild_master_char_id) is { } master)
                Notice("GameMsgNotice_Guild_ChangeMaster", master);
            foreach (var member in news.guild_member_info_list)
                if (member.char_id != My._charId && member.grade_typeSpecified && MemberName(member.char_id) == null) Notice("UI_Guild_Join_Message", member.char_basic_info?.char_name ?? "");
            My.SetGuildInfo(news);
        });
    }

    static bool HasGuild => My._guildInfo.guild_basic_info is { guild_id: > 0 };
    static string MemberName(long charId) => My._guildInfo.guild_member_info_list.Find(member => member.char_id == charId)?.char_basic_info?.char_name;
}
