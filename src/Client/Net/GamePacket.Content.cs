/*
 * Turns calls about quests, missions, parties, dungeons, duels and the pet race into request
 * packets. Each method fills a new packet from its arguments and hands it to Send in one
 * expression, so no state is kept between calls. The methods return void: coming back means that
 * the request went to Send, not that the server agreed to it. Arguments reach the packet
 * unchecked, so the caller must see to it that ids, indexes and amounts make sense.
 */
namespace Vandor.Client;

public sealed partial class GamePacket
{
    // Quests and gathering
    public void SendReq_AcceptQuest(QUEST_INFO questInfo) => Send(new PACKET_REQ_ACCEPT_QUEST { quest_info = questInfo });

    /// <summary>
    /// bComplete fills paid_complete, so it does not mean "the quest is done": false asks for the
    /// ordinary completion, true for the paid one.
    /// </summary>
    public void SendReq_CompleteQuest(QUEST_INFO questInfo, bool bComplete) =>
        Send(new PACKET_REQ_COMPLETE_QUEST { quest_info = questInfo, paid_complete = bComplete });

    public void SendReq_CancelQuest(QUEST_INFO questInfo) => Send(new PACKET_REQ_CANCEL_QUEST { quest_info = questInfo });

    public void SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE aviseType, int npcId) =>
        Send(new PACKET_REQ_ADVISE_QUEST { advise_type = aviseType, npc_id = npcId });

    public void SendReq_BeginGather(long objectId) => Send(new PACKET_REQ_BEGIN_GATHER { object_id = objectId });

    public void SendReq_SweepQuest(QUEST_INFO questInfo) => Send(new PACKET_REQ_SWEEP_QUEST { quest_info = questInfo });

    // Missions, rewards, coupons and tutorial items
    public void SendReq_RewardMission(int missionID) => Send(new PACKET_REQ_REWARD_MISSION { mission_id = missionID });

    public void SendReq_RefreshMissionInfo() => Send(new PACKET_REQ_REFRESH_MISSION_INFO());

    /// <summary>
    /// The cast from startType to the enum has no range check in C#, so a number without a named
    /// member would still go into the packet. The braces around serialList call Add on the list the
    /// packet already holds; they don't assign a new list.
    /// </summary>
    public void SendReq_StartDispatchMission(int missionID, int startType, List<long> serialList) =>
        Send(
            new PACKET_REQ_START_DISPATCH_MISSION
            {
                mission_id = missionID,
                start_type = (DISPATCH_MISSION_START_TYPE)startType,
                serial_number_list = { serialList },
            }
        );

    public void SendReq_CancelDispatchMission(int missionID) => Send(new PACKET_REQ_CANCEL_DISPATCH_MISSION { mission_id = missionID });

    public void SendReq_RewardDispatchMission(int missionID) => Send(new PACKET_REQ_REWARD_DISPATCH_MISSION { mission_id = missionID });

    public void SendReq_RestReward(PACKET_REQ_REST_REWARD.TAKING_TYPE takingType) =>
        Send(new PACKET_REQ_REST_REWARD { taking_type = takingType });

    public void SendReq_RewardAds(int index) => Send(new PACKET_REQ_REWARD_ADS { ads_index = index });

    public void SendReq_RewardAdsTapjoy(int amount) => Send(new PACKET_REQ_REWARD_ADS_TAPJOY { amount = amount });

    /// <summary>
    /// The provider is fixed to COUPON_GOOGLE here, so the code is the only thing a caller can
    /// choose.
    /// </summary>
    public void SendReq_SendCoupon(string couponCode) =>
        Send(new PACKET_REQ_USE_COUPON { coupon_provider = COUPON_PROVIDER.COUPON_GOOGLE, coupon_code = couponCode });

    public void SendReq_TutorialItem(int tutorialId) => Send(new PACKET_REQ_TUTORIAL_ITEM { tutorial_id = tutorialId });

    // Parties
    public void SendReq_CreateParty(PARTY_OPTION option) => Send(new PACKET_REQ_CREATE_PARTY { party_option = option });

    public void SendReq_InviteParty(string charName) => Send(new PACKET_REQ_INVITE_PARTY { target_char_name = charName });

    /// <summary>
    /// charName is the player who sent the invitation, not the one who answers. A refusal is a
    /// request too, with agree set to false.
    /// </summary>
    public void SendReq_InviteReplyParty(string charName, bool agree) =>
        Send(new PACKET_REQ_INVITE_REPLY_PARTY { request_char_name = charName, agree = agree });

    public void SendReq_LeaveParty() => Send(new PACKET_REQ_LEAVE_PARTY());

    public void SendReq_ChangePartyOption(PARTY_OPTION option) => Send(new PACKET_REQ_CHANGE_PARTY_OPTION { party_option = option });

    /// <summary>
    /// Leader change and kick name the member by character id, while an invitation names the player
    /// by character name.
    /// </summary>
    public void SendReq_ChangePartyLeader(long charId) => Send(new PACKET_REQ_CHANGE_PARTY_LEADER { target_char_id = charId });

    public void SendReq_KickPartyMember(long charId) => Send(new PACKET_REQ_KICK_PARTY_MEMBER { target_char_id = charId });

    public void SendReq_PromoteParty() => Send(new PACKET_REQ_PROMOTE_PARTY());

    public void SendReq_SearchParty(PARTY_OPTION option) => Send(new PACKET_REQ_SEARCH_PARTY { party_option = option });

    public void SendReq_JoinSearchParty(int partyId) => Send(new PACKET_REQ_JOIN_SEARCH_PARTY { party_id = partyId });

    // Dungeons and matching
    public void SendReq_SearchJoinDungeon(INSTANCE_ZONE_OPTION zone_option) =>
        Send(new PACKET_REQ_SEARCH_JOIN_DUNGEON { dungeon_option = zone_option });

    public void SendReq_QuickJoinDungeon(INSTANCE_ZONE_OPTION zone_option) =>
        Send(new PACKET_REQ_QUICK_JOIN_DUNGEON { dungeon_option = zone_option });

    public void SendReq_StopSearchJoinDungeon(int zondId, int zoneParameter) =>
        Send(new PACKET_REQ_STOP_SEARCH_JOIN_DUNGEON { zoneid = zondId, zoneparameter = zoneParameter });

    /// <summary>
    /// Yes and no both go out through this method. voteSerialNum says which vote is answered, so it
    /// must come from that vote and not from an earlier one.
    /// </summary>
    public void SendReq_VoteJoinDungeon(bool agree, long voteSerialNum) =>
        Send(new PACKET_REQ_VOTE_JOIN_DUNGEON { agree = agree, vote_serial_num = voteSerialNum });

    public void SendReq_LeaveDungeon() => Send(new PACKET_REQ_LEAVE_DUNGEON());

    /// <summary>
    /// The packet has no field called difficulty; the value travels as zone_parameter, as it does
    /// in SendReq_CastMoveInstance.
    /// </summary>
    public void SendReq_SweepDungeonReward(int zoneId, int difficulty) =>
        Send(new PACKET_REQ_SWEEP_DUNGEON_REWARD { zone_id = zoneId, zone_parameter = difficulty });

    public void SendReq_LeavePhaseChange() => Send(new PACKET_REQ_LEAVE_PHASE_CHANGE());

    public void SendReq_MoveEliteDungeon(int zoneId) => Send(new PACKET_REQ_MOVE_ELITE_DUNGEON { zoneid = zoneId });

    // Arena and duels
    public void SendReq_ArenaEnter(long playerId) => Send(new PACKET_REQ_ARENA_ENTER { player_id = playerId });

    public void SendReq_ArenaDailyReward(int arenaRankId, int itemId) =>
        Send(new PACKET_REQ_ARENA_DAILY_REWARD { arena_rank_id = arenaRankId, item_id = itemId });

    /// <summary>
    /// Answers the request that SendReq_InviteDuel makes. Here playerId is the other player, and
    /// agree false declines.
    /// </summary>
    public void SendReq_AcceptDuel(long playerId, bool agree) => Send(new PACKET_REQ_ACCEPT_DUEL { player_id = playerId, agree = agree });

    // Pet race
    public void SendReq_PetRaceBettingInfo() => Send(new PACKET_REQ_PET_RACE_INFO());

    /// <summary>
    /// All four arguments are int, so the compiler can't catch a swap. The two stakes come first
    /// and the race and runner last, the reverse of the packet's fields below; named arguments help
    /// at the call.
    /// </summary>
    public void SendReq_PetRaceBetting(int betCoin, int betTCoin, int iRaceIdx, int runnerEntityId) =>
        Send(
            new PACKET_REQ_PET_RACE_BETTING
            {
                race_index = iRaceIdx,
                runner_id = runnerEntityId,
                betting_coin = betCoin,
                betting_coin_tcoin = betTCoin,
            }
        );

    public void SendReq_AdminCommand(string command) => Send(new PACKET_REQ_ADMIN_COMMAND { command = command });

    public void SendReq_ClientLog(string text) => Send(new PACKET_REQ_CLIENT_LOG { message = text });
}
