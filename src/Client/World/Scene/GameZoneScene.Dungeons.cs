/*
 * Turns the server's dungeon messages into changes of client state and of the screen. Handlers
 * that can be refused pass the result code to Refused and stop if it returns true; the others go
 * straight to work. News is stored in ConstDungeon, MyDungeon or my hero's character info, and
 * Screen is told what to show, so the order of the two matters wherever a window compares old and
 * new values. IScreen declares the display calls that this code makes. The team lists in
 * ConstDungeon outlive a single packet and are matched by char_id.
 */
namespace Vandor.Client;

// Packets about dungeons: party search, votes, the run, its result, and dispatch missions.
public sealed partial class GameZoneScene
{
    /// <summary>
    /// Maps result codes of RecvNtf_VoteCheckDungeon to the text key of a notice that takes the
    /// dungeon's vote string as its argument. A code that is missing here goes to Refused instead.
    /// </summary>
    static readonly Dictionary<int, string> VoteRefusals = new()
    {
        [139007] = "GameMsgNotice_Dungeon_Cancel_EnterCount",
        [139031] = "GameMsgNotice_Dungeon_Cancel_Quest",
        [139032] = "GameMsgNotice_Dungeon_Cancel_Level",
        [139033] = "GameMsgNotice_Dungeon_Cancel_Difficulty",
    };

    // ---- Party search

    void RecvAck_SearchJoinDungeon(PACKET_ACK_SEARCH_JOIN_DUNGEON packet)
    {
        if (Refused(packet.result))
            return;
        Notice("GameMsgNotice_Dungeon_SearchStart", ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
        // The search is kept under its zone ID and parameter, the same pair by which
        // RecvAck_StopSearchJoinDungeon removes it.
        ConstDungeon.AddDungeonSearchingList(packet.zoneid, packet.zoneparameter);
    }

    void RecvAck_StopSearchJoinDungeon(PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON packet)
    {
        if (Refused(packet.result))
            return;
        ConstDungeon.RemoveDungeonSearchingList(packet.zoneid, packet.zoneparameter);
        Notice("GameMsgNotice_Dungeon_SearchStop", ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
    }

    void RecvNtf_MatchingCount(PACKET_NTF_MATCHING_COUNT packet) { }

    void RecvAck_EnterDungeon(PACKET_ACK_ENTER_DUNGEON packet)
    {
        // The return value is dropped because nothing follows here on success.
        Refused(packet.result);
    }

    // ---- Vote to enter

    void RecvNtf_VoteJoinDungeon(PACKET_NTF_VOTE_JOIN_DUNGEON packet)
    {
        // Boss wave rewards still held from before are dropped as soon as a vote opens, even if
        // that vote later fails.
        ConstDungeon.ClearBossWaveRewardItem();
        Screen.AskToEnter(packet);
    }

    void RecvNtf_VoteCheckDungeon(PACKET_NTF_VOTE_CHECK_DUNGEON packet)
    {
        // The table is tried first, since Refused knows nothing of the dungeon and couldn't put it
        // into the text. A result of 0 isn't in the table and so reaches Refused too.
        if (VoteRefusals.TryGetValue(packet.result, out var text))
            Notice(text, ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
        else
            Refused(packet.result);
    }

    void RecvNtf_VoteResultDungeon(PACKET_NTF_VOTE_RESULT_DUNGEON packet)
    {
        // Both optional fields must be present. Otherwise their defaults would be read as a "no"
        // from player 0.
        if (packet.result == 0 && packet.player_idSpecified && packet.agreeSpecified)
            Screen.ShowVote(packet.player_id, packet.agree);
        // The last vote arrives in the same packet as the end of the voting, which removes all marks.
        if (
            packet.result != 0
            || packet.processSpecified && packet.process is VOTE_PROCESS_TYPE.VOTE_COMPLETE or VOTE_PROCESS_TYPE.VOTE_CANCEL
        )
            Screen.EndVote();
        // This check comes after EndVote on purpose: a refused vote must lose its marks too, and
        // returning earlier would leave them on the screen.
        if (Refused(packet.result))
            return;
        // Reached only with an accepted result, so a cancelled vote gets this box and a refused
        // one doesn't.
        if (packet.processSpecified && packet.process == VOTE_PROCESS_TYPE.VOTE_CANCEL)
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", "UI_Dungeon_VoteCancel");
    }

    // ---- Teams

    void RecvAck_TeamMemberInfo(PACKET_ACK_TEAM_MEMBER_INFO packet)
    {
        var member = packet.team_member_info;
        if (GetCurrentPlayer() == null || member == null)
            return;
        // The team is set before the lists are chosen below. If the member is my own hero, the
        // comparison with _teamId then already sees the new team.
        if (Zone.GetPlayerByCharId(member.char_id).Is(out var player))
            player.SetTeamId(packet.team_id, true);
        // Picks the list by comparing the packet's team with my hero's. A known member only gets
        // the new object ID, so repeated packets add no duplicates, and my own hero is never
        // added.
        var list = packet.team_id == GetCurrentPlayer()._teamId ? ConstDungeon.mMyTeamMemberList : ConstDungeon.mOtherTeamMemberList;
        // A member who has come back has a new object ID.
        if (list.Find(known => known.char_id == member.char_id) is { } known)
            known.object_id = member.object_id;
        else if (member.char_id != GetMyCharInfo()._charId)
            list.Add(member);
    }

    void RecvAck_TeamMemberExit(PACKET_ACK_TEAM_MEMBER_EXIT packet)
    {
        // Only the entity loses its team. The member lists keep their entry, which
        // RecvAck_TeamMemberInfo finds again by char_id if the member returns.
        if (Zone.GetAIEntityByObjectId(packet.object_id).Is(out var gone))
            gone.SetTeamId(0, false);
    }

    void RecvAck_TeamProgressInfo(PACKET_ACK_TEAM_PROGRESS_INFO packet) { }

    void RecvAck_BattleProgressInfo(PACKET_ACK_BATTLE_PROGRESS_INFO packet)
    {
        if (Refused(packet.result))
            return;
        MyDungeon.RefreshBattleField(packet);
        Screen.ShowFelled(packet);
    }

    void RecvAck_TeamMemberProgressInfo(PACKET_ACK_TEAM_MEMBER_PROGRESS_INFO packet)
    {
        if (packet.progress_info is not { } progress)
            return;
        // The kind of dungeon comes from my hero's current zone, not from the packet. Kinds
        // without a case ignore the progress.
        switch (ConstDungeon.GetDungeonInstanceType(GetMyCharInfo()._zoneId))
        {
            case eInstanceType.Raid or eInstanceType.Raid_Guild or eInstanceType.GuildFort_Pillage or eInstanceType.BossWave:
                ConstDungeon.SetTeamMemberProgressList(packet.team_id, progress);
                break;
            case eInstanceType.BattleField:
                // The name display may not exist yet, hence the null check. Any battle_info other
                // than BATTLE_HERO sets the None icon, which also takes away an earlier hero icon.
                if (Zone.GetAIEntityByObjectId(progress.object_id).Is(out var member) && member._nameHUD != null)
                    member._nameHUD.SetIconActive((int)(progress.battle_info == BATTLE_INFO.BATTLE_HERO ? eIconType.Hero : eIconType.None));
                break;
        }
    }

    // ---- The run

    void RecvAck_StartDungeon(PACKET_ACK_START_DUNGEON packet)
    {
        if (Refused(packet.result))
            return;
        MyDungeon.Start(packet.already_work);
        Screen.ShowDungeonStart(packet.already_work);
    }

    void RecvNtf_DungeonPlayerCount(PACKET_NTF_DUNGEON_PLAYER_COUNT packet)
    {
        GLog.Log($"존ID {packet.zoneid}, PlayerCount {packet.player_count}/{packet.max_player_count}");
        Screen.ShowWhoIsThere(packet.player_count, packet.max_player_count);
    }

    void RecvAck_DungeonRemainTime(PACKET_ACK_DUNGEON_REMAIN_TIME packet)
    {
        // A missing time would read as 0 seconds and set the clock wrongly, so such a packet is
        // ignored.
        if (!packet.remain_secondSpecified)
            return;
        // The stopwatch is set only while the run is in progress. In a guild war zone the screen
        // gets the packet in every status, so both steps can happen for one packet.
        if (packet.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
            MyDungeon.Remain_StopWatch(packet.remain_second);
        if (ConstUtil.IsGuildWarZone())
            Screen.ShowTimeToStart(packet);
    }

    void RecvAck_AcceptDungeonQuest(PACKET_ACK_ACCEPT_DUNGEON_QUEST packet)
    {
        // Accepting stores the quest's progress but, unlike RecvAck_ProgressDungeonQuest, leaves
        // auto play alone.
        if (!Refused(packet.result))
            MyDungeon.SetDungeonQuestProgressInfo(packet.dungeon_quest_progress_info);
    }

    void RecvAck_ProgressDungeonQuest(PACKET_ACK_PROGRESS_DUNGEON_QUEST packet)
    {
        MyDungeon.SetDungeonQuestProgressInfo(packet.dungeon_quest_progress_info);
        // Makes auto play turn to the next task. Without auto play the hero isn't interrupted.
        if (
            packet.dungeon_quest_progress_info.dungeon_quest_progress_type == QUEST_PROGRESS_TYPE.WORK
            && BattleInfoMgr.instance.IsAutoPlay()
        )
            BattleInfoMgr.instance.SetAutoPlay(true, false);
    }

    void RecvAck_LeaveDungeon(PACKET_ACK_LEAVE_DUNGEON packet)
    {
        if (Refused(packet.result))
        {
            // My hero stays in the dungeon after a refusal, so the question about rising is put
            // again and the popups aren't closed.
            Screen.AskToRiseAgain();
            return;
        }
        GetMyCharInfo().InitDetectRange();
        Screen.ClosePopups();
    }

    void RecvAck_LeavePhaseChange(PACKET_ACK_LEAVE_PHASE_CHANGE packet)
    {
        if (Refused(packet.result))
            Screen.AskToRiseAgain();
    }

    void RecvAck_MoveEliteDungeon(PACKET_ACK_MOVE_ELITE_DUNGEON packet) => Refused(packet.result);

    // ---- Results and rewards

    void RecvAck_CompleteDungeonReward(PACKET_ACK_COMPLETE_DUNGEON_REWARD packet)
    {
        // Without the flag the stored daily state is kept; the default false would otherwise
        // overwrite a reward already marked as complete.
        if (packet.daily_reward_completeSpecified)
            ConstDungeon.SetDungeonDailyRewardComplete(packet.zone_id, packet.daily_reward_complete);
        MyDungeon.Finish(packet);
        Screen.ShowResult(packet);
        // Update the rank after showing the result, which shows the difference from the old one.
        if (ConstDungeon.GetDungeonInstanceType(packet.zone_id) == eInstanceType.Arena)
            ConstPvp.UpdateMyRankInfo(packet);
        // Only a cleared quest counts as completing the dungeon. Other ways of ending still show a
        // result but leave the list of completed dungeons alone.
        if (packet.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR)
            ConstDungeon.SetDungeonCompleteList(packet.zone_id, packet.zone_parameter, 0);
    }

    void RecvAck_SweepDungeonReward(PACKET_ACK_SWEEP_DUNGEON_REWARD packet)
    {
        if (Refused(packet.result))
            return;
        ConstDungeon.SetDungeonCompleteList(packet.zone_id, packet.zone_parameter, 0);
        // A sweep always marks the daily reward as complete, whereas RecvAck_CompleteDungeonReward
        // takes the value from the packet.
        ConstDungeon.SetDungeonDailyRewardComplete(packet.zone_id, true);
        Screen.ShowMopUp(packet);
    }

    void RecvAck_DungeonEnterCount(PACKET_ACK_DUNGEON_ENTERCOUNT packet) => ConstDungeon.SetDungeonEnterCount(packet);

    // ---- Bosses and crystals

    void RecvAck_BossTarget(PACKET_ACK_BOSS_TARGET packet) => TurnBoss(packet.atk_object_id, packet.target_object_id);

    void RecvNtf_BossTarget(PACKET_NTF_BOSS_TARGET packet) => TurnBoss(packet.atk_object_id, packet.target_object_id);

    static void TurnBoss(long boss, long target)
    {
        // The boss may not exist on this client, for example before it has been spawned; the new
        // target is then dropped.
        if (Zone.GetAIEntityByObjectId(boss).Is(out var turning))
            turning.SetEntityAttackTargetObjectId(target);
    }

    void RecvNtf_FieldBossInfo(PACKET_NTF_FIELD_BOSS_INFO packet) => FieldBossClock.Tell(packet);

    void RecvNtf_CrystalMineStatus(PACKET_NTF_CRYSTAL_MINE_STATUS packet)
    {
        ConstDungeon.SetCrystalMineStatus(packet.status, packet.remain_second);
        // True only when the packet names a finder. Status packets without one set it to false and
        // end here, with no announcement.
        ConstDungeon.SetCrystalNoticeOnce(packet.gather_player_info != null);
        if (packet.gather_player_info is not { } finder)
            return;
        var text = StringFormatKey("WorldMsgNotice_BigCrystalEvent_UserSuccess", GUtilCore.Literal(finder.char_name));
        // The configured number says how often the text rolls by: 3 gives i = 3, 2, 1 and so three
        // times, while 0 or less gives none. The chat line below appears once in either case.
        for (var i = (int)ConstDataMgr.GetDesignerConfigValue("CrystalMine_Event_CongratsMsgPushCount", 0); i > 0; i--)
            GameMsgCore.instance.Show_RollingText(text);
        ConstSocial.AddSystemChat(text, true);
    }

    // ---- Dispatch missions

    void RecvAck_StartDispatchMission(PACKET_ACK_START_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
        Screen.CloseDispatch();
    }

    void RecvAck_CancelDispatchMission(PACKET_ACK_CANCEL_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
    }

    /// <summary>
    /// Stores and shows the reward, then asks for a new mission list if the mission was of the
    /// highest open level. With OpenDispatchLevel at 3, a level 3 mission sends the request and a
    /// level 2 mission doesn't. A mission without a table row has no level, so it sends nothing.
    /// </summary>
    void RecvAck_RewardDispatchMission(PACKET_ACK_REWARD_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
        Screen.ShowDispatched(packet.dispatch_mission_info, packet.is_success, packet.reward_item_list);
        // The mission may have unlocked the next level. Not every server sends the new list by itself.
        if (
            packet.dispatch_mission_info is { } mission
            && GExcelTableMgr.DispatchMission.GetData(mission.dispatch_mission_id)?.Level == ConstQuest.OpenDispatchLevel
        )
            GamePacket.instance.SendReq_RefreshMissionInfo();
    }
}

public partial interface IScreen
{
    void AskToEnter(PACKET_NTF_VOTE_JOIN_DUNGEON vote);
    /// <summary>
    /// The ID is the packet's player_id, taken here as a character ID rather than an object ID.
    /// </summary>
    void ShowVote(long charId, bool agrees);
    /// <summary>
    /// Must cope with being called when no vote is shown, since any refused vote result leads here.
    /// </summary>
    void EndVote();

    /// <summary>Shows before the start that the dungeon is ready, how many players are there, and the time left.</summary>
    void ShowDungeonReady();
    void ShowWhoIsThere(int present, int expected);
    void ShowTimeToStart(PACKET_ACK_DUNGEON_REMAIN_TIME time);
    void ShowDungeonStart(bool isUnderWay);
    void HideDungeonStart();

    /// <summary>Shows who has defeated whom in a battle of two teams.</summary>
    void ShowFelled(PACKET_ACK_BATTLE_PROGRESS_INFO news);
    /// <summary>
    /// Read the old arena rank during this call, not later: the handler updates it as soon as the
    /// call returns.
    /// </summary>
    void ShowResult(PACKET_ACK_COMPLETE_DUNGEON_REWARD result);
    void ShowMopUp(PACKET_ACK_SWEEP_DUNGEON_REWARD result);

    /// <summary>Opens the window for the kind of dungeon that my hero has just left.</summary>
    void ReturnFromDungeon(int zoneId);

    /// <summary>Closes the window's details after a dispatch mission has started or ended.</summary>
    void CloseDispatch();
    /// <summary>
    /// The mission may be null, because the handler passes it on before testing it.
    /// </summary>
    void ShowDispatched(DISPATCH_MISSION_INFO mission, bool isSuccess, List<ITEM_AMOUNT> reward);
}
