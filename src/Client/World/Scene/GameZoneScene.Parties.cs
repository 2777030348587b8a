/*
 * Applies the server's answers about parties to ConstParty and to the party state of my hero, and
 * tells the player what has changed. That state also shows a running search, FIND_PARTY or
 * FIND_DUNGEON, so changes of members, leader or options go through DropSearches. ForgetParty
 * clears everything when my hero is out of the party. Handlers that compare old with new, or need
 * a member's name, read the stored party before they overwrite it.
 */
namespace Vandor.Client;

// Packets about parties.
public sealed partial class GameZoneScene
{
    static void SetPartyState(ConstParty.PartyState state) => GetMyCharInfo().SetPartyState(state);

    /// <summary>Resets the dungeon search, which the server ends when the members of the party change. Otherwise the main screen would go
    /// on showing it.</summary>
    static void DropSearches()
    {
        ConstDungeon.ResetDungeonSearchingList();
        // Only a dungeon search is taken back here. A FIND_PARTY state survives, and callers that
        // want to end it as well set NONE themselves.
        if (GetMyCharInfo()._partyState == ConstParty.PartyState.FIND_DUNGEON)
            SetPartyState(ConstParty.PartyState.NONE);
    }

    void RecvAck_CreateParty(PACKET_ACK_CREATE_PARTY packet) => Refused(packet.result);

    void RecvAck_InviteParty(PACKET_ACK_INVITE_PARTY packet)
    {
        // The player who invites receives the same packet as an answer, without a name.
        if (
            Refused(packet.result)
            || !packet.request_char_nameSpecified
            || SettingUIOptions._isBlockInviteParty
            || GetMyCharInfo().IsTargetExistBlockList(packet.request_char_name)
            || ConstParty.IsParty()
        )
            return;
        // The invitation is answered with the inviter's name from this packet, and yes and no both
        // send a reply. Invitations filtered out above are dropped without a reply.
        Ask(
            eBannerVoteType.InviteParty,
            StringFormatKey("UI_Party_Invite", GUtilCore.Literal(packet.request_char_name), ""),
            isYes => GamePacket.instance.SendReq_InviteReplyParty(packet.request_char_name, isYes),
            static () => !ConstParty.IsParty()
        );
    }

    void RecvAck_InviteReplyParty(PACKET_ACK_INVITE_REPLY_PARTY packet)
    {
        // Without a name the packet is for the player who has joined. He learns it from the party's own packet.
        if (!Refused(packet.result) && packet.agree && packet.target_char_nameSpecified)
            Notice("GameMsgNotice_Party_Increased", GUtilCore.Literal(packet.target_char_name));
    }

    void RecvAck_PartyInfo(PACKET_ACK_PARTY_INFO packet)
    {
        // Membership is read before anything is stored, because the rest of the method has to tell
        // joining from an update of a party that my hero is already in.
        var (party, was) = (packet.party_info, ConstParty.IsParty());
        if (party == null)
            return;
        // The last two conditions belong together: the leader counts only if he was sent and
        // differs from the known one. An update with the same leader and no option leaves the
        // searches running.
        if (!was || party.party_option != null || party.party_leader_idSpecified && !ConstParty.IsMyPartyLeader(party.party_leader_id))
            DropSearches();
        // With a new leader the old one's countdown no longer moves the party, and only he is told how it ends.
        if (party.party_leader_idSpecified && !ConstParty.IsMyPartyLeader(party.party_leader_id))
            ConstParty.IsPartyLeaderCastMove = false;
        // A party ID of 0 means that my hero has no party, so the stored one is cleared instead of
        // updated.
        if (party.party_id == 0)
        {
            ConstParty.ResetPartyInfo();
            SetPartyState(ConstParty.PartyState.NONE);
        }
        else
        {
            if (!was)
                Notice("GameMsgNotice_Party_JoinSuccess");
            // The new leader is looked up in the party as stored so far. If he isn't in it,
            // nothing is announced. On joining, the notice above is enough.
            if (
                was
                && party.party_leader_idSpecified
                && !ConstParty.IsMyPartyLeader(party.party_leader_id)
                && ConstParty.GetPartyInfo(party.party_leader_id) is { } leader
            )
                Notice("GameMsgNotice_Party_ChangeLeader", GUtilCore.Literal(leader.name));
            // The popup gets the old and the new match_id, so this has to run before SetPartyInfo
            // replaces the old option.
            if (was && party.party_option is { } option)
            {
                Notice("GameMsgNotice_Party_Modified");
                ConstParty.ShowPartyCategoryChangePopup(ConstParty.GetPartyOption().match_id, option.match_id);
            }
            GetMyCharInfo().SetPartyInfo(party);
            // My hero has joined a party, so the search for one is over.
            if (!was)
                SetPartyState(ConstParty.PartyState.NONE);
        }
    }

    void RecvAck_PartyMemberInfo(PACKET_ACK_PARTY_MEMBER_INFO packet)
    {
        var member = packet.party_member_info;
        // This must be read before AddPartyMember, after which the member would no longer count as
        // new. An update of a known member gives no notice and ends no search.
        var isNew = !ConstParty.IsMyPartyMember(member.char_id);
        if (ConstParty.IsParty() && isNew)
            Notice("GameMsgNotice_Party_Increased", GUtilCore.Literal(member.name));
        ConstParty.AddPartyMember(member);
        if (isNew)
            DropSearches();
    }

    void RecvAck_PartyMemberExit(PACKET_ACK_PARTY_MEMBER_EXIT packet)
    {
        // There are three outcomes: my hero was kicked and is told so, another known member is
        // named as kicked or gone, or my hero left by himself and gets no notice here.
        var isMe = packet.exit_char_id == GetMyCharInfo()._charId;
        if (packet.is_kick && isMe)
            Notice("GameMsgNotice_Party_Kick");
        else if (!isMe && ConstParty.GetPartyInfo(packet.exit_char_id) is { } gone)
            Notice(packet.is_kick ? "GameMsgNotice_Party_KickMember" : "GameMsgNotice_Party_Decreased", GUtilCore.Literal(gone.name));
        DropSearches();
        // The member is removed only after the notice above, which takes his name from the stored
        // party.
        ConstParty.RemovePartyMember(packet.exit_char_id);
        if (isMe)
            ForgetParty();
    }

    /// <summary>
    /// Used both when my hero leaves and when he is removed. It sets the state to NONE whatever it
    /// was, which DropSearches alone does only for FIND_DUNGEON, and also clears the party's chat
    /// messages.
    /// </summary>
    static void ForgetParty()
    {
        DropSearches();
        ConstParty.ResetPartyInfo();
        SetPartyState(ConstParty.PartyState.NONE);
        ConstSocial.RemoveChatListByMessageType(MESSAGE_TYPE.MESSAGE_PARTY);
    }

    void RecvAck_LeaveParty(PACKET_ACK_LEAVE_PARTY packet)
    {
        if (!Refused(packet.result))
            ForgetParty();
    }

    void RecvAck_ChangePartyOption(PACKET_ACK_CHANGE_PARTY_OPTION packet)
    {
        if (Refused(packet.result))
            return;
        // The popup compares the stored option with the new one, so it comes before
        // SetPartyOption. If the packet has no option, 0 is passed as the new match_id.
        ConstParty.ShowPartyCategoryChangePopup(ConstParty.GetPartyOption().match_id, packet.party_option?.match_id ?? 0);
        GetMyCharInfo().SetPartyOption(packet.party_option);
        DropSearches();
    }

    void RecvAck_ChangePartyLeader(PACKET_ACK_CHANGE_PARTY_LEADER packet)
    {
        if (Refused(packet.result))
            return;
        DropSearches();
        // Unlike DropSearches, this ends a FIND_PARTY state as well.
        SetPartyState(ConstParty.PartyState.NONE);
    }

    void RecvAck_KickPartyMember(PACKET_ACK_KICK_PARTY_MEMBER packet)
    {
        if (!Refused(packet.result))
            DropSearches();
    }

    void RecvAck_PromoteParty(PACKET_ACK_PROMOTE_PARTY packet) => Refused(packet.result);

    void RecvAck_SearchParty(PACKET_ACK_SEARCH_PARTY packet) => Screen.ShowFoundParties(packet.party_list);

    void RecvAck_JoinSearchParty(PACKET_ACK_JOIN_SEARCH_PARTY packet)
    {
        // The party may have filled up or disbanded since the list was shown: refresh the list.
        if (Refused(packet.result))
            Records.Changed(eRecord.Party);
        else
            DropSearches();
    }

    void RecvAck_QuickJoinParty(PACKET_ACK_QUICKJOIN_PARTY packet)
    {
        if (Refused(packet.result))
            return;
        // The state lasts until RecvAck_PartyInfo reports that my hero has joined, or
        // RecvAck_StopQuickJoinParty ends the search.
        SetPartyState(ConstParty.PartyState.FIND_PARTY);
    }

    void RecvAck_StopQuickJoinParty(PACKET_ACK_STOP_QUICKJOIN_PARTY packet)
    {
        if (Refused(packet.result))
            return;
        // A dungeon search may still be running. With one dungeon in the list the state becomes
        // FIND_DUNGEON, with none NONE.
        SetPartyState(ConstDungeon.GetDungeonSearchingCount() > 0 ? ConstParty.PartyState.FIND_DUNGEON : ConstParty.PartyState.NONE);
    }
}

public partial interface IScreen
{
    /// <summary>Shows the parties that my hero can join.</summary>
    void ShowFoundParties(List<PARTY_INFO> parties);
}
