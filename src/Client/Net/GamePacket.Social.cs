/*
 * Builds the requests between players: mail, friends, blocking, PK and bounties, rankings, and
 * everything about guilds from joining to war. Each method puts its arguments into a new packet
 * and gives it to Send, and the answer is not returned to the caller. SendReq_RecommendGuild is
 * the exception to this plain pattern, as it also sets a shared flag in ConstGuild before it
 * sends. Players are mostly named by character id, but searching for a friend and inviting to a
 * guild use the character name.
 */
namespace Vandor.Client;

public sealed partial class GamePacket
{
    // Chat, mail and character reference
    public void SendReq_ReceptionMail(List<long> mailSerialList) =>
        Send(new PACKET_REQ_RECEPTION_MAIL { mail_serial_list = { mailSerialList } });

    public void SendReq_ReferenceChar(long charID) => Send(new PACKET_REQ_REFERENCE_CHAR { char_id = charID });

    public void SendReq_SimpleReferenceChar(long charID) => Send(new PACKET_REQ_SIMPLE_REFERENCE_CHAR { char_id = charID });

    // Friends
    public void SendReq_AskFriend(long charID) => Send(new PACKET_REQ_ASK_FRIEND { char_id = charID });

    /// <summary>
    /// charID is the player who asked, and accept false declines. The request itself is made with
    /// SendReq_AskFriend.
    /// </summary>
    public void SendReq_AcceptFriend(long charID, bool accept) => Send(new PACKET_REQ_ACCEPT_FRIEND { char_id = charID, accept = accept });

    public void SendReq_SearchFriend(string charName) => Send(new PACKET_REQ_SEARCH_FRIEND { char_name = charName });

    public void SendReq_DeleteFriend(long charID) => Send(new PACKET_REQ_DELETE_FRIEND { char_id = charID });

    public void SendReq_RecommendPlayer() => Send(new PACKET_REQ_RECOMMEND_PLAYER());

    // Blocking
    public void SendReq_AddBlockPlayer(long charId, string charName) =>
        Send(new PACKET_REQ_ADD_BLOCK_PLAYER { char_id = charId, char_name = charName });

    /// <summary>
    /// The id is enough to lift a block, whereas adding one sends the name as well.
    /// </summary>
    public void SendReq_RemoveBlockPlayer(long charId) => Send(new PACKET_REQ_REMOVE_BLOCK_PLAYER { char_id = charId });

    // PK mode, wanted players and bounties
    public void SendReq_UpdatePKModeType(PK_MODE_TYPE pkModeType) => Send(new PACKET_REQ_UPDATE_PK_MODE_TYPE { pk_mode_type = pkModeType });

    /// <summary>
    /// Takes an object id, while the bounty requests below take a character id. Both are long, so
    /// the compiler won't notice if one is passed for the other.
    /// </summary>
    public void SendReq_PKSelectTarget(long objectIdPkSelected) => Send(new PACKET_REQ_PK_SELECT_TARGET { object_id = objectIdPkSelected });

    /// <summary>
    /// index is sent as the page number, so it selects a page of the list and not one wanted
    /// player.
    /// </summary>
    public void SendReq_ZoneWantedList(int index) => Send(new PACKET_REQ_ZONE_WANTED_LIST { page_number = index });

    /// <summary>
    /// The same request starts and carries on a chase: isContinue tells the two apart, so pass true
    /// only when this player is already being followed.
    /// </summary>
    public void SendReq_ChaseWanted_Coordinate(long charId, bool isContinue) =>
        Send(new PACKET_REQ_CHASE_WANTED_COORDINATE { char_id = charId, is_continue = isContinue });

    /// <summary>
    /// logId names the entry in the PK log that the curse refers to, and curseId is sent as
    /// pk_debuff_ID.
    /// </summary>
    public void SendReq_PKCurse(long logId, string charName, int curseId) =>
        Send(
            new PACKET_REQ_PK_CURSE
            {
                pk_log_id = logId,
                pk_debuff_ID = curseId,
                char_name = charName,
            }
        );

    /// <summary>
    /// The packet is the PK log request, so search for PK_LOG and not for a bounty name when
    /// following this call.
    /// </summary>
    public void SendReq_BountHuntLog() => Send(new PACKET_REQ_PK_LOG());

    // Rankings
    public void SendReq_TopRankingInfo() => Send(new PACKET_REQ_TOP_RANKING_INFO());

    public void SendReq_RankingInfo() => Send(new PACKET_REQ_RANKING_INFO());

    /// <summary>
    /// Asks for one category, where the two requests above carry no arguments at all.
    /// </summary>
    public void SendReq_PlayerRanking(RANKING_CATEGORY category) => Send(new PACKET_REQ_PLAYER_RANKING { ranking_category = category });

    // Guild membership and search
    public void SendReq_CreateGuild(string guildName, GUILD_MARK_INFO info, GUILD_JOIN_REQUIREMENT_TYPE type) =>
        Send(
            new PACKET_REQ_CREATE_GUILD
            {
                guild_name = guildName,
                guild_mark_info = info,
                guild_join_requiredment_type = type,
            }
        );

    public void SendReq_RecommendGuild(GUILD_RECOMMEND_TYPE recommendType, int pageNum, bool needRequestList)
    {
        // The flag is only ever switched on here. After a call with true, a second call with
        // false, say for the next page, leaves it true, so the earlier request for the list isn't
        // forgotten. A plain assignment would lose it. It is set before Send, so it is already in
        // place when an answer arrives.
        ConstGuild.IsRequestListAsked |= needRequestList;
        Send(
            new PACKET_REQ_RECOMMEND_GUILD
            {
                guild_recommend_type = recommendType,
                page_number = pageNum,
                need_request_guild_id_list = needRequestList,
            }
        );
    }

    /// <summary>
    /// Takes the guild's id, which a caller can get only after it knows of the guild, for example
    /// from a list. Details and members are two separate requests.
    /// </summary>
    public void SendReq_RecommendGuildDetalInfo(long guildId) => Send(new PACKET_REQ_RECOMMEND_GUILD_DETAIL_INFO { guild_id = guildId });

    public void SendReq_RecommendGuildMemberList(long guildID) => Send(new PACKET_REQ_RECOMMEND_GUILD_MEMBER_LIST { guild_id = guildID });

    /// <summary>
    /// The page is fixed at 0, so this method can't ask for further pages of a search.
    /// </summary>
    public void SendReq_SearchGuild(string name) => Send(new PACKET_REQ_SEARCH_GUILD { guild_name = name, page_number = 0 });

    public void SendReq_JoinRequestGuild(long guildID) => Send(new PACKET_REQ_JOIN_REQUEST_GUILD { guild_id = guildID });

    public void SendReq_CancelJoinRequestGuild(long guildID) => Send(new PACKET_REQ_CANCEL_JOIN_REQUEST_GUILD { guild_id = guildID });

    /// <summary>
    /// For the guild's side of a join request: charID is the applicant. The applicant's own calls,
    /// to join or to cancel, carry the guild id instead.
    /// </summary>
    public void SendReq_ManageJoinRequestGuild(long charID, bool accept) =>
        Send(new PACKET_REQ_MANAGE_JOIN_REQUEST_GUILD { char_id = charID, accept = accept });

    public void SendReq_InviteGuild(string charName) => Send(new PACKET_REQ_INVITE_GUILD { char_name = charName });

    /// <summary>
    /// For the player's side of an invitation, so it names the guild and not the person who
    /// invited. Refusing also goes through here, with accept false.
    /// </summary>
    public void SendReq_AcceptInviteGuild(long guildID, bool accept) =>
        Send(new PACKET_REQ_ACCEPT_INVITE_GUILD { guild_id = guildID, accept = accept });

    public void SendReq_LeaveGuild() => Send(new PACKET_REQ_LEAVE_GUILD());

    public void SendReq_KickOutGuildMember(long charID) => Send(new PACKET_REQ_KICK_OUT_GUILD_MEMBER { char_id = charID });

    // Guild management
    public void SendReq_ChangeGuildMemberGradeName(GUILD_MEMBER_GRADE_NAME_INFO info) =>
        Send(new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_NAME { grade_name_info = info });

    /// <summary>
    /// Takes a list, so the rights of several grades can go in one request. The entries are added
    /// to the packet's own list. The grade name above is changed one at a time.
    /// </summary>
    public void SendReq_ChangeGuildMemberGradeAuthorize(List<GUILD_MEMBER_GRADE_AUTHORIZE_INFO> infoList) =>
        Send(new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE { authorize_info_list = { infoList } });

    public void SendReq_ChangeGuildMark(GUILD_MARK_INFO info) => Send(new PACKET_REQ_CHANGE_GUILD_MARK { guild_mark_info = info });

    public void SendReq_ChangeJoinRequirementGuild(GUILD_JOIN_REQUIREMENT_INFO info) =>
        Send(new PACKET_REQ_CHANGE_JOIN_REQUIREMENT_GUILD { guild_join_requirement_info = info });

    public void SendReq_ChangeGuildIntroduce(string message) => Send(new PACKET_REQ_CHANGE_GUILD_INTRODUCE { introduce_message = message });

    /// <summary>
    /// Gives one member another grade. What a grade is called or may do is changed by the two grade
    /// requests above.
    /// </summary>
    public void SendReq_ChangeGuildMemberGrade(long charID, GUILD_MEMBER_GRADE_TYPE gradeType) =>
        Send(new PACKET_REQ_CHANGE_GUILD_MEMBER_GRADE { char_id = charID, grade_type = gradeType });

    /// <summary>
    /// Two values choose the part of the log: the group type and a log id.
    /// </summary>
    public void SendReq_GuildLog(GUILD_LOG_GROUP_TYPE groupType, long logId) =>
        Send(new PACKET_REQ_GUILD_LOG { guild_log_group_type = groupType, guild_log_id = logId });

    /// <summary>
    /// notiID picks the notice to change. Title, message and update_option are all written each
    /// time, so pass the current text for a part that should stay as it is.
    /// SendReq_AddGuildNotification, by contrast, writes update_option only when it is true.
    /// </summary>
    public void SendReq_ChangeGuildNotification(long notiID, string title, string message, bool updateOption) =>
        Send(
            new PACKET_REQ_CHANGE_GUILD_NOTIFICATION
            {
                notification_id = notiID,
                notification_title = title,
                notification_message = message,
                update_option = updateOption,
            }
        );

    public void SendReq_RemoveGuildNotification(long notiID) => Send(new PACKET_REQ_REMOVE_GUILD_NOTIFICATION { notification_id = notiID });

    public void SendReq_ReName_Guild(string newName) => Send(new PACKET_REQ_RENAME_GUILD { new_name = newName });

    public void SendReq_RefreshGuildMission() => Send(new PACKET_REQ_REFRESH_GUILD_MISSION());

    // Guild fort, buildings and relics
    public void SendReq_EnterGuildFort() => Send(new PACKET_REQ_ENTER_GUILD_FORT());

    public void SendReq_LeaveGuildFort() => Send(new PACKET_REQ_LEAVE_GUILD_FORT());

    /// <summary>
    /// The building is named by its type and not by an id. immediately true asks for it to be
    /// finished at once; false asks for the normal course. Repairing and crafting a halidom use the
    /// same flag.
    /// </summary>
    public void SendReq_BuildGuildBuiling(GUILD_BUILDING_TYPE type, bool immediately) =>
        Send(new PACKET_REQ_BUILD_GUILD_BUILDING { guild_building_type = type, immediately = immediately });

    public void SendReq_RepairGuildBuiling(GUILD_BUILDING_TYPE type, bool immediately) =>
        Send(new PACKET_REQ_REPAIR_GUILD_BUILDING { guild_building_type = type, immediately = immediately });

    /// <summary>
    /// Has no amount: the request names only the building type, so the client can't ask for a part
    /// of the currency.
    /// </summary>
    public void SendReq_HarvestGuildCurrency(GUILD_BUILDING_TYPE type) =>
        Send(new PACKET_REQ_HARVEST_GUILD_CURRENCY { guild_building_type = type });

    public void SendReq_CraftGuildHalidom(int halidomID, bool immediately) =>
        Send(new PACKET_REQ_CRAFT_GUILD_HALIDOM { guild_halidom_id = halidomID, immediately = immediately });

    /// <summary>
    /// Uses the same halidom id as crafting, but asks for the buff and has no immediate option.
    /// </summary>
    public void SendReq_BuyGuildHalidomBuff(int halidomID) => Send(new PACKET_REQ_BUY_GUILD_HALIDOM_BUFF { guild_halidom_id = halidomID });

    // Guild raid, guild war and support buffs
    public void SendReq_JoinGuildRaid(int zoneId) => Send(new PACKET_REQ_JOIN_GUILD_RAID { zoneid = zoneId });

    public void SendReq_JoinGuildWarfare(int zoneId) => Send(new PACKET_REQ_JOIN_GUILD_WARFARE { zoneid = zoneId });

    /// <summary>
    /// The buff ids go along with the application in the same request, so they must be chosen
    /// before this is called. They are buff group ids, as in the support requests below, and the
    /// packet receives them in the order of the list.
    /// </summary>
    public void SendReq_ApplicationGuildWarfare(List<int> buffIdList, GUILD_WARFARE_APPLICATION_TYPE applicationType) =>
        Send(
            new PACKET_REQ_APPLICATION_GUILD_WARFARE
            {
                guild_warfare_application_type = applicationType,
                buff_group_id_list = { buffIdList },
            }
        );

    public void SendReq_GuildWarfareCondition() => Send(new PACKET_REQ_GUILD_WARFARE_CONDITION());

    /// <summary>
    /// addExp is the experience to add, not the new total: with 200 already there and 250 wanted,
    /// pass 50.
    /// </summary>
    public void SendReq_GrowGuildSupport(int buffId, int addExp) =>
        Send(new PACKET_REQ_GROW_GUILD_SUPPORT { buff_group_id = buffId, add_exp = addExp });

    /// <summary>
    /// Buying and cancelling share this request. isCancel true takes the purchase back, so an
    /// ordinary purchase must pass false.
    /// </summary>
    public void SendReq_BuyGuildSupport(int buffId, bool isCancel) =>
        Send(new PACKET_REQ_BUY_GUILD_SUPPORT { buff_group_id = buffId, is_cancel = isCancel });

    public void SendReq_Reference_Guild_Info(long guild_id) => Send(new PACKET_REQ_REFERENCE_GUILD_INFO { guild_id = guild_id });

    /// <summary>
    /// Sends a single buff group id, so one choice is made per call.
    /// </summary>
    public void SendReq_SelectGuildWarfareWinBuff(int buffId) =>
        Send(new PACKET_REQ_SELECT_GUILD_WARFARE_WIN_BUFF { buff_group_id = buffId });
}
