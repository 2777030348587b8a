/*
 * Handles joining, running and leaving a guild, its fort and its raids. Answers to requests mostly
 * report errors, while RecvNtf_GuildSyncInfo brings the changes: it compares the news with the
 * record, tells the player, updates the record and then refreshes the view. That order matters,
 * because TellNews and the checks beside it need the old state, and ShowGuildAnew and AskToRaid
 * the new one. Joining and leaving replace the whole record through SetGuildInfo. Questions to the
 * player go through Ask, with a condition under which they still make sense.
 */
namespace Vandor.Client;

// Packets about guilds. Changes in my hero's guild reach all members by one notice, so most answers only report errors.
public sealed partial class GameZoneScene
{
    /// <summary>
    /// Null if the hero isn't in the member list or has no basic info; callers then leave out the
    /// notice.
    /// </summary>
    static string MemberName(long charId) => ConstGuild.GetGuildMember(charId)?.char_basic_info?.char_name;

    /// <summary>Refreshes the name plates and the fort after my hero's guild has changed.</summary>
    static void ShowGuildAnew()
    {
        ConstGuild.RefreshPlayerHUDGuild();
        ShowFort();
    }

    /// <summary>Shows the buildings of the fort at the guild's levels, and marks those that can still be built.</summary>
    public static void ShowFort()
    {
        // Max is the end mark and is not a building itself. Both enums must number the buildings
        // alike because of the cast. A building without a record counts as level 0, so leaving a
        // guild doesn't keep the old fort standing.
        for (var type = eBuildingType.GuildHall; type < eBuildingType.Max; type++)
            GameUtilCore.SetGuildBuilding((int)type, ConstGuild.GetGuildBuildingInfo((GUILD_BUILDING_TYPE)type)?.guild_building_level ?? 0);
    }

    // ---- Finding and joining a guild

    void RecvAck_RecommendGuild(PACKET_ACK_RECOMMEND_GUILD packet)
    {
        // A page with fewer guilds than this is taken as the last. With 25 guilds another page is
        // expected, which may turn out empty; with 24 the list ends.
        const int fullPage = 25;
        // Read and cleared before the check for refusal, so the flag serves one answer and can't
        // carry over to a later one.
        var wasListAsked = ConstGuild.IsRequestListAsked;
        ConstGuild.IsRequestListAsked = false;
        if (Refused(packet.result))
            return;
        // An empty list of join requests counts only if the client has asked for it.
        if (packet.request_guild_id_list.Count > 0 || wasListAsked)
            ConstGuild.SetRequestedGuildList(packet.request_guild_id_list);
        Screen.ShowFoundGuilds(packet.guild_recommend_info_list, packet.page_number, packet.guild_recommend_info_list.Count < fullPage);
    }

    void RecvAck_SearchGuild(PACKET_ACK_SEARCH_GUILD packet)
    {
        // Search results come as one page: number 0, and the last.
        if (!Refused(packet.result))
            Screen.ShowFoundGuilds(packet.guild_recommend_info_list, 0, true);
    }

    void RecvAck_RecommendGuildDetailInfo(PACKET_ACK_RECOMMEND_GUILD_DETAIL_INFO packet)
    {
        if (!Refused(packet.result))
            Screen.ShowGuild(packet.guild_recommend_detail_info);
    }

    void RecvAck_RecommendGuildMemberList(PACKET_ACK_RECOMMEND_GUILD_MEMBER_LIST packet)
    {
        // The packet doesn't name the guild. If the player has chosen another one meanwhile, that one's members are still to come.
        if (!Refused(packet.result) && !Unanswered.IsAsked(MessageType.packet_req_recommend_guild_member_list))
            Screen.ShowGuildMembers(packet.guild_member_info_list, packet.guild_member_grade_name_info);
    }

    void RecvAck_JoinRequestGuild(PACKET_ACK_JOIN_REQUEST_GUILD packet)
    {
        if (Refused(packet.result))
            return;
        // A guild with automatic entry has accepted my hero already, so no request is pending.
        if (packet.guild_id > 0 && !packet.is_auto_join)
            ConstGuild.AddRequestedGuild(packet.guild_id);
        // Shown in both cases, with automatic entry as well as with a pending request.
        Notice("GameMsgNotice_Guild_JoinRequest", packet.guild_name);
    }

    void RecvAck_CancelJoinRequestGuild(PACKET_ACK_CANCEL_JOIN_REQUEST_GUILD packet)
    {
        // A refusal means that the guild has already answered the request, so it isn't pending in that case either.
        _ = Refused(packet.result);
        ConstGuild.RemoveRequestedGuild(packet.guild_id);
    }

    void RecvNtf_CancelJoinRequestGuild(PACKET_NTF_CANCEL_JOIN_REQUEST_GUILD packet)
    {
        // Here it is somebody else who has withdrawn: the applicant leaves the list of those
        // waiting to join my guild.
        if (!Refused(packet.result))
            GetMyCharInfo().RemoveGuildJoinRequestPlayer(packet.char_id);
    }

    // ---- Members joining and leaving

    void RecvAck_CreateGuild(PACKET_ACK_CREATE_GUILD packet) => Refused(packet.result);

    void RecvAck_ManageJoinRequestGuild(PACKET_ACK_MANAGE_JOIN_REQUEST_GUILD packet) => Refused(packet.result);

    void RecvAck_AcceptInviteGuild(PACKET_ACK_ACCEPT_INVITE_GUILD packet) => Refused(packet.result);

    void RecvAck_InviteGuild(PACKET_ACK_INVITE_GUILD packet)
    {
        // An answer without a guild id holds no invitation to ask about, and a member of a guild
        // can't take one.
        if (Refused(packet.result) || !packet.guild_idSpecified || ConstGuild.IsGuild())
            return;
        // Yes and no are both sent to the server. The last argument lets the question lapse when
        // my hero has joined a guild in the meantime.
        Ask(
            eBannerVoteType.InviteGuild,
            $"{GUtilCore.Literal(packet.guild_name)} {GetLanguageText("UI_Guild_Member_Authority_Inviting")}",
            isYes => GamePacket.instance.SendReq_AcceptInviteGuild(packet.guild_id, isYes),
            static () => !ConstGuild.IsGuild()
        );
    }

    void RecvAck_JoinGuild(PACKET_ACK_JOIN_GUILD packet)
    {
        // The record comes first, since ShowGuildAnew draws name plates and fort from it.
        GetMyCharInfo().SetGuildInfo(packet.guild_info);
        Notice("GameMsgNotice_Guild_JoinSuccess", packet.guild_info.guild_basic_info?.guild_name ?? "");
        // As a member my hero has no use for his other join requests.
        ConstGuild.ClearRequestedGuild();
        ShowGuildAnew();
    }

    void RecvAck_LeaveGuild(PACKET_ACK_LEAVE_GUILD packet)
    {
        if (Refused(packet.result))
            return;
        // Has to happen while the record still holds the guild, before the empty one replaces it.
        Screen.CloseGuild();
        GetMyCharInfo().SetGuildInfo(new GUILD_INFO());
        ConstGuild.ClearRequestedGuild();
        ShowGuildAnew();
    }

    void RecvNtf_LeaveGuild(PACKET_NTF_LEAVE_GUILD packet)
    {
        // The name comes from the member list, so it must be read before the member is removed.
        if (MemberName(packet.char_id) is { } name)
            Notice("UI_Guild_Quit_Message", name);
        GetMyCharInfo().RemoveGuildMember(packet.char_id);
        ShowGuildAnew();
    }

    void RecvAck_KickOutGuildMember(PACKET_ACK_KICK_OUT_GUILD_MEMBER packet)
    {
        // The answer to the one who dismissed the member. The list itself changes with the notice
        // that follows below.
        if (!Refused(packet.result) && packet.char_nameSpecified)
            Notice("GameMsgNotice_Guild_KickMember", packet.char_name);
    }

    void RecvNtf_KickOutGuildMember(PACKET_NTF_KICK_OUT_GUILD_MEMBER packet)
    {
        if (packet.char_id == GetMyCharInfo()._charId)
        {
            Notice("GameMsgNotice_Guild_Kick");
            // Being dismissed ends like leaving of one's own will; the empty packet stands for a
            // successful answer.
            RecvAck_LeaveGuild(new());
            return;
        }
        GetMyCharInfo().RemoveGuildMember(packet.char_id);
        ShowGuildAnew();
    }

    // ---- Management

    void RecvAck_ChangeGuildMemberGrade(PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE packet)
    {
        // Tells the one who made the appointment. The notice needs the new grade and a member
        // whose name is known.
        if (!Refused(packet.result) && packet.grade_typeSpecified && MemberName(packet.char_id) is { } name)
            Notice("GameMsgNotice_Guild_Appointment", name, ConstGuild.GetMyGuildGradeNameByGradeType(packet.grade_type));
    }

    void RecvAck_ChangeGuildMemberGradeName(PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_NAME packet) => Refused(packet.result);

    void RecvAck_ChangeGuildMemberGradeAuthorize(PACKET_ACK_CHANGE_GUILD_MEMBER_GRADE_AUTHORIZE packet) => Refused(packet.result);

    void RecvAck_ChangeGuildMark(PACKET_ACK_CHANGE_GUILD_MARK packet) => Refused(packet.result);

    void RecvAck_ChangeJoinRequirementGuild(PACKET_ACK_CHANGE_JOIN_REQUIREMENT_GUILD packet) => Refused(packet.result);

    void RecvAck_ChangeGuildIntroduce(PACKET_ACK_CHANGE_GUILD_INTRODUCE packet) => Refused(packet.result);

    void RecvAck_AddGuildNotification(PACKET_ACK_ADD_GUILD_NOTIFICATION packet) => Refused(packet.result);

    void RecvAck_ChangeGuildNotification(PACKET_ACK_CHANGE_GUILD_NOTIFICATION packet) => Refused(packet.result);

    void RecvAck_RemoveGuildNotification(PACKET_ACK_REMOVE_GUILD_NOTIFICATION packet) => Refused(packet.result);

    void RecvNtf_RemoveGuildNotification(PACKET_NTF_REMOVE_GUILD_NOTIFICATION packet) =>
        GetMyCharInfo().RemoveGuildNotification(packet.notification_id);

    void RecvAck_ReNameGuild(PACKET_ACK_RENAME_GUILD packet)
    {
        if (Refused(packet.result) || !ConstGuild.IsGuild())
            return;
        // Writes straight into the record instead of using SetGuildInfo, so the change has to be
        // reported by hand in the next line.
        GetMyCharInfo()._guildInfo.guild_basic_info.guild_name = packet.new_name;
        Records.Changed(eRecord.Guild);
    }

    void RecvAck_GuildLog(PACKET_ACK_GUILD_LOG packet)
    {
        if (Refused(packet.result))
            return;
        var news = packet.guild_log_info_list;
        // Newest first, with the higher log_id first at equal times. Entries (100, 7), (90, 12)
        // and (100, 9), as time and id, end up as ids 9, 7, 12. The packet's own list is sorted.
        news.Sort(static (a, b) => (b.create_time, b.log_id).CompareTo((a.create_time, a.log_id)));
        Screen.ShowGuildLog(packet.guild_log_group_type, news);
    }

    // ---- The fort

    void RecvAck_BuildGuildBuiling(PACKET_ACK_BUILD_GUILD_BUILDING packet) => Refused(packet.result);

    void RecvAck_RepairGuildBuiling(PACKET_ACK_REPAIR_GUILD_BUILDING packet) => Refused(packet.result);

    void RecvAck_CraftGuildHalidom(PACKET_ACK_CRAFT_GUILD_HALIDOM packet) => Refused(packet.result);

    void RecvAck_HarvestGuildCurrency(PACKET_ACK_HARVEST_GUILD_CURRENCY packet)
    {
        if (Refused(packet.result))
            return;
        // Just shows what was harvested, wrapped as a list of one item. Without an amount there is
        // nothing to show.
        if (packet.item_amount is { } coins)
            Screen.ShowGained([new() { item_id = coins.item_id, amount = coins.amount }]);
    }

    void RecvAck_BuyGuildHalidomBuff(PACKET_ACK_BUY_GUILD_HALIDOM_BUFF packet)
    {
        if (!Refused(packet.result))
            GetMyCharInfo().SetLastBuyTimeGuildHalidomBuff(packet.last_buy_time_guild_halidom_buff);
    }

    void RecvNtf_RemoveGuildHalidom(PACKET_NTF_REMOVE_GUILD_HALIDOM packet) => GetMyCharInfo().RemoveGuildHalidom(packet.guild_halidom_id);

    void RecvAck_BadgeGuildBuildingComplete(PACKET_ACK_BADGE_GUILD_BUILDING_COMPLETE packet) =>
        GetMyCharInfo().SetBadgeGuildBuildingComplete(true);

    void RecvAck_OpenGuildRaid(PACKET_ACK_OPEN_GUILD_RAID packet) => Refused(packet.result);

    void RecvAck_JoinGuildRaid(PACKET_ACK_JOIN_GUILD_RAID packet) => Refused(packet.result);

    // ---- Notices of changes

    void RecvNtf_GuildSyncInfo(PACKET_NTF_GUILD_SYNC_INFO packet)
    {
        // News may be partial: basic info without a guild id passes the check below and is taken
        // as news about the current guild.
        if (packet.guild_sync_info is not { } news)
            return;
        // A late notice from the guild that my hero has just left would make him a member of it again.
        if (!ConstGuild.IsGuild() || news.guild_basic_info is { guild_id: > 0 and var id } && id != GetCurrentGuildID())
            return;
        // From here to SetGuildInfo the old record is read, so none of these steps may move behind
        // it.
        TellNews(news);
        // True when a building known at level 0 rises above it. From 0 to 1 counts, from 1 to 2
        // doesn't, and neither does a building that has no record yet.
        var first =
            news.guild_building_info is { guild_building_levelSpecified: true } raised
            && ConstGuild.GetGuildBuildingInfo(raised.guild_building_type) is { guild_building_level: 0 }
            && raised.guild_building_level > 0;
        // Compared with the same question after the update: if the news has ended the guild shop
        // under the player's eyes, the screen has to show the shop anew.
        var isInShop = ConstShop.IsGuildShop();
        GetMyCharInfo().SetGuildInfo(news);
        if (isInShop && !ConstShop.IsGuildShop())
            Screen.ShowGuildShop();
        if (first)
            GetMyCharInfo().SetBadgeGuildBuildingComplete(true);
        // The state is copied if the news contains it, so unrelated news doesn't reset it.
        if (news.guild_warfare_info is { guild_warfare_stateSpecified: true } war)
            ConstGuild._curGuildWarMatchingState = war.guild_warfare_state;
        ShowGuildAnew();
        // Last, because the open raid is read from the updated record.
        AskToRaid();
    }

    /// <summary>Tells the player the changes that concern him, by comparing with the record. Must run before that is updated.</summary>
    static void TellNews(GUILD_SYNC_INFO news)
    {
        if (
            news.guild_basic_info is { guild_master_char_idSpecified: true } basics
            && !ConstGuild.IsGuildMaster(basics.guild_master_char_id)
            && MemberName(basics.guild_master_char_id) is { } master
        )
            Notice("GameMsgNotice_Guild_ChangeMaster", master);
        // The rank from before the news. The comparison of rights below uses it too, even if the
        // same news gives my hero a new one.
        var rank = ConstGuild.GetMyGuildGradeType();
        foreach (var member in news.guild_member_info_list)
            if (!member.grade_typeSpecified)
                continue;
            else if (member.char_id == GetMyCharInfo()._charId)
            {
                // Rank 0 means that no grade is known yet, so a first grade isn't announced as a
                // change.
                if (rank != 0 && rank != member.grade_type)
                    Notice("GameMsgNotice_Guild_NewGrade", ConstGuild.GetMyGuildGradeNameByGradeType(member.grade_type));
            }
            else if (!ConstGuild.IsMyGuildMember(member.char_id))
                Notice("UI_Guild_Join_Message", member.char_basic_info?.char_name ?? "");
        // A right belongs to ranks whose number is not above its min_grade_type. The >= binds
        // before the !=, so Exists finds a right whose new state differs from the held one. At
        // rank 3, a minimum of 4 grants the right; if it wasn't held, that is a change. One notice
        // covers them all.
        var held = ConstGuild.GetAuthorizeList(rank);
        if (
            news.guild_member_grade_authorize_info_list.Exists(right => right.min_grade_type >= rank != held.Contains(right.authorize_type))
        )
            Notice("GameMsgNotice_Guild_ChangeAuthority");
    }

    /// <summary>
    /// The serial number of the raid last asked about, kept so that later guild news doesn't repeat
    /// the question.
    /// </summary>
    long _askedForRaid;

    /// <summary>Asks the player to join an open guild raid: once for each raid, and not if he is already there.</summary>
    void AskToRaid()
    {
        // Whoever opened the raid isn't asked either. The serial number is compared last, when the
        // raid's info is known to exist.
        if (
            !MayFollow()
            || ConstGuild.GetOpenGuildRaidCharID() == GetMyCharInfo()._charId
            || ConstGuild.GetOpenGuildRaidInfo(ConstGuild.GetOpenGuildRaidID()) is not { } raid
            || raid.serial_number == _askedForRaid
        )
            return;
        // Noted before the answer, so a no also counts and the same raid isn't offered again.
        _askedForRaid = raid.serial_number;
        Ask(
            eBannerVoteType.GuildRaid,
            GetLanguageText("UI_Guild_GuildRaid_Join_Desc"),
            isYes =>
            {
                // A no sends nothing; the raid is simply not entered.
                if (isYes)
                    ConstGuild.EnterZone(ConstGuild.GetOpenGuildRaidID());
            },
            MayFollow
        );

        // Used as the first check and also given to Ask, so the question depends on the same
        // condition while it waits: a raid is open, and the current zone isn't one.
        static bool MayFollow() => ConstGuild.IsOpenGuildRaidNow() && !ConstGuild.IsGuildRaid(GetCurrentZoneID());
    }
}

public partial interface IScreen
{
    /// <summary>Shows a page of the guilds that were found, and whether it is the last one.</summary>
    void ShowFoundGuilds(List<GUILD_RECOMMEND_INFO> guilds, int page, bool isLast);

    /// <summary>Shows the details of a guild that was found.</summary>
    void ShowGuild(GUILD_RECOMMEND_DETAIL_INFO guild);
    /// <summary>
    /// Comes apart from ShowGuild, with the guild's own grade names, and doesn't say which guild it
    /// belongs to.
    /// </summary>
    void ShowGuildMembers(List<GUILD_MEMBER_INFO> members, List<GUILD_MEMBER_GRADE_NAME_INFO> grades);
    /// <summary>
    /// Expects the entries with the newest first, as RecvAck_GuildLog sorts them.
    /// </summary>
    void ShowGuildLog(GUILD_LOG_GROUP_TYPE kind, List<GUILD_LOG_INFO> news);

    /// <summary>My hero is about to leave his guild: closes the windows that only members see.</summary>
    void CloseGuild();
    /// <summary>
    /// Called after a guild update when the shop in view has stopped being the guild shop.
    /// </summary>
    void ShowGuildShop();
}
