namespace Vandor.Client;

// Dungeons: company for one, the vote, the run and its end.
public sealed partial class GameZoneScene
{
    static MainUI_DungeonQuestController Tracker => MainUI_DungeonQuestController.instance;

    static readonly Dictionary<int, string> VoteRefusals = new()
    {
        [139007] = "GameMsgNotice_Dungeon_Cancel_EnterCount",
        [139031] = "GameMsgNotice_Dungeon_Cancel_Quest",
        [139032] = "GameMsgNotice_Dungeon_Cancel_Level",
        [139033] = "GameMsgNotice_Dungeon_Cancel_Difficulty",
    };

    static void RefreshTracker()
    {
        if (Tracker != null)
            Tracker._dungeonQuestNotify.Refresh();
    }

    // ---- Company

    void RecvAck_SearchJoinDungeon(PACKET_ACK_SEARCH_JOIN_DUNGEON packet)
    {
        if (Refused(packet.result))
            return;
        Notice("GameMsgNotice_Dungeon_SearchStart", ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
        ConstDungeon.AddDungeonSearchingList(packet.zoneid, packet.zoneparameter);
        RefreshParty(true);
        RefreshWindows(eMenuType.Dungeon, eMenuType.PvP);
    }

    void RecvAck_StopSearchJoinDungeon(PACKET_ACK_STOP_SEARCH_JOIN_DUNGEON packet)
    {
        if (Refused(packet.result))
            return;
        ConstDungeon.RemoveDungeonSearchingList(packet.zoneid, packet.zoneparameter);
        RefreshParty(true);
        RefreshWindows(eMenuType.Dungeon, eMenuType.PvP);
        Notice("GameMsgNotice_Dungeon_SearchStop", ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
    }

    void RecvNtf_MatchingCount(PACKET_NTF_MATCHING_COUNT packet) { }

    void RecvAck_EnterDungeon(PACKET_ACK_ENTER_DUNGEON packet)
    {
        HideSpinner();
        Refused(packet.result);
    }

    // ---- The vote

    void RecvNtf_VoteJoinDungeon(PACKET_NTF_VOTE_JOIN_DUNGEON packet)
    {
        ConstDungeon.ClearBossWaveRewardItem();
        DungeonVote.Ask(packet);
    }

    void RecvNtf_VoteCheckDungeon(PACKET_NTF_VOTE_CHECK_DUNGEON packet)
    {
        if (VoteRefusals.TryGetValue(packet.result, out var text))
            Notice(text, ConstDungeon.ChangeDungeonPurposeToVoteString(packet.zoneid, packet.zoneparameter));
        else
            Refused(packet.result);
    }

    void RecvNtf_VoteResultDungeon(PACKET_NTF_VOTE_RESULT_DUNGEON packet)
    {
        var over =
            packet.result != 0
            || packet.processSpecified && packet.process is VOTE_PROCESS_TYPE.VOTE_COMPLETE or VOTE_PROCESS_TYPE.VOTE_CANCEL;
        if (over)
            DungeonVote.End();
        if (Refused(packet.result))
            return;
        if (packet.player_idSpecified && packet.agreeSpecified)
            DungeonVote.Mark(packet.player_id, packet.agree);
        if (packet.processSpecified && packet.process == VOTE_PROCESS_TYPE.VOTE_CANCEL)
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_NOTICE", "UI_Dungeon_VoteCancel");
        PopupPartyUI2.RefreshIfOpen(false);
        HideSpinner();
    }

    // ---- Teams

    void RecvAck_TeamMemberInfo(PACKET_ACK_TEAM_MEMBER_INFO packet)
    {
        var member = packet.team_member_info;
        if (GetCurrentPlayer() == null || member == null)
            return;
        if (Zone.GetPlayerByCharId(member.char_id).Is(out var player))
            player.SetTeamId(packet.team_id, true);
        var list = packet.team_id == GetCurrentPlayer()._teamId ? ConstDungeon.mMyTeamMemberList : ConstDungeon.mOtherTeamMemberList;
        // He may be back with a new object.
        if (list.Find(known => known.char_id == member.char_id) is { } known)
            known.object_id = member.object_id;
        else if (member.char_id != GetMyCharInfo()._charId)
            list.Add(member);
    }

    void RecvAck_TeamMemberExit(PACKET_ACK_TEAM_MEMBER_EXIT packet)
    {
        if (Zone.GetAIEntityByObjectId(packet.object_id).Is(out var gone))
            gone.SetTeamId(0, false);
    }

    void RecvAck_TeamProgressInfo(PACKET_ACK_TEAM_PROGRESS_INFO packet) { }

    void RecvAck_BattleProgressInfo(PACKET_ACK_BATTLE_PROGRESS_INFO packet)
    {
        if (Refused(packet.result))
            return;
        MyDungeon.RefreshBattleField(packet);
        if (Tracker != null)
            Tracker._dungeonQuestNotify.RefreshBattleField(packet);
    }

    void RecvAck_TeamMemberProgressInfo(PACKET_ACK_TEAM_MEMBER_PROGRESS_INFO packet)
    {
        if (packet.progress_info is not { } progress)
            return;
        switch (ConstDungeon.GetDungeonInstanceType(GetMyCharInfo()._zoneId))
        {
            case eInstanceType.Raid or eInstanceType.Raid_Guild or eInstanceType.GuildFort_Pillage or eInstanceType.BossWave:
                ConstDungeon.SetTeamMemberProgressList(packet.team_id, progress);
                RefreshTracker();
                break;
            case eInstanceType.BattleField:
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
        PopupDungeonStart.ShowStart(packet.already_work);
    }

    void RecvNtf_DungeonPlayerCount(PACKET_NTF_DUNGEON_PLAYER_COUNT packet)
    {
        GLog.Log($"존ID {packet.zoneid}, PlayerCount {packet.player_count}/{packet.max_player_count}");
        PopupDungeonStart.ShowCount(packet.player_count, packet.max_player_count);
    }

    void RecvAck_DungeonRemainTime(PACKET_ACK_DUNGEON_REMAIN_TIME packet)
    {
        if (!packet.remain_secondSpecified)
            return;
        if (packet.dungeon_status == DUNGEON_STATUS.DUNGEON_STATUS_WORK)
            MyDungeon.Remain_StopWatch(packet.remain_second);
        if (ConstUtil.IsGuildWarZone())
            PopupDungeonStart.WaitTimer(packet);
    }

    void RecvAck_AcceptDungeonQuest(PACKET_ACK_ACCEPT_DUNGEON_QUEST packet)
    {
        if (Refused(packet.result))
            return;
        MyDungeon.SetDungeonQuestProgressInfo(packet.dungeon_quest_progress_info);
        RefreshTracker();
    }

    void RecvAck_ProgressDungeonQuest(PACKET_ACK_PROGRESS_DUNGEON_QUEST packet)
    {
        MyDungeon.SetDungeonQuestProgressInfo(packet.dungeon_quest_progress_info);
        RefreshTracker();
        // Auto play turns to the next task; who plays himself isn't stopped by it.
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
            PopupRevival.AnswerAgain();
            return;
        }
        GetMyCharInfo().InitDetectRange();
        PopupUIMgr.instance.CloseAllPopup();
    }

    void RecvAck_LeavePhaseChange(PACKET_ACK_LEAVE_PHASE_CHANGE packet)
    {
        if (Refused(packet.result))
            PopupRevival.AnswerAgain();
    }

    void RecvAck_MoveEliteDungeon(PACKET_ACK_MOVE_ELITE_DUNGEON packet) => Refused(packet.result);

    /// <summary>Back in the field the window opens on the kind of dungeon that I have just left.</summary>
    static void DungeonWindowOpen(int left)
    {
        var type = ConstDungeon.GetDungeonInstanceType(left);
        if (type is eInstanceType.Dungeon or eInstanceType.DailyDungeon or eInstanceType.InfinityTower)
            DungeonUIWnd.OpenAt((int)type, left, 0);
        else if (type is eInstanceType.Arena or eInstanceType.BattleField)
            PvpUIWnd.OpenAt(type == eInstanceType.Arena ? 1 : 2, 0);
    }

    // ---- What it brings

    void RecvAck_CompleteDungeonReward(PACKET_ACK_COMPLETE_DUNGEON_REWARD packet)
    {
        if (MsgBox.IsCreated() && MsgBox.instance.IsActive())
            MsgBox.instance.CloseMsgBox();
        if (packet.daily_reward_completeSpecified)
            ConstDungeon.SetDungeonDailyRewardComplete(packet.zone_id, packet.daily_reward_complete);
        MyDungeon.Finish(packet);
        PopupDungeonResult.ShowResult(packet);
        // The result tells how much this match has changed.
        if (ConstDungeon.GetDungeonInstanceType(packet.zone_id) == eInstanceType.Arena && Contests.Is(out var window))
            window.UpdateMyRankInfo(packet);
        if (packet.complete_type == DUNGEON_COMPLETE_TYPE.DUNGEON_QUEST_CLEAR)
            ConstDungeon.SetDungeonCompleteList(packet.zone_id, packet.zone_parameter, 0);
    }

    void RecvAck_SweepDungeonReward(PACKET_ACK_SWEEP_DUNGEON_REWARD packet)
    {
        if (Refused(packet.result))
            return;
        ConstDungeon.SetDungeonCompleteList(packet.zone_id, packet.zone_parameter, 0);
        ConstDungeon.SetDungeonDailyRewardComplete(packet.zone_id, true);
        PopupMopUp.SetMopUp(packet);
        HideSpinner();
        RefreshWindows(eMenuType.Dungeon);
    }

    void RecvAck_DungeonEnterCount(PACKET_ACK_DUNGEON_ENTERCOUNT packet)
    {
        ConstDungeon.SetDungeonEnterCount(packet);
        RefreshWindows(eMenuType.Dungeon);
    }

    // ---- Bosses and crystals

    void RecvAck_BossTarget(PACKET_ACK_BOSS_TARGET packet) => TurnBoss(packet.atk_object_id, packet.target_object_id);

    void RecvNtf_BossTarget(PACKET_NTF_BOSS_TARGET packet) => TurnBoss(packet.atk_object_id, packet.target_object_id);

    static void TurnBoss(long boss, long target)
    {
        if (Zone.GetAIEntityByObjectId(boss).Is(out var turning))
            turning.SetEntityAttackTargetObjectId(target);
    }

    void RecvNtf_FieldBossInfo(PACKET_NTF_FIELD_BOSS_INFO packet)
    {
        FieldBossClock.Tell(packet);
        PopupFieldBoss.Refresh();
        if (MainUIWnd.instance != null && FieldBossClock.IsKnown)
            MainUIWnd.instance._mMinimapUI_BtnGrid.SetFieldBossInfo(FieldBossClock.Remain);
    }

    void RecvNtf_CrystalMineStatus(PACKET_NTF_CRYSTAL_MINE_STATUS packet)
    {
        ConstDungeon.SetCrystalMineStatus(packet.status, packet.remain_second);
        ConstDungeon.SetCrystalNoticeOnce(packet.gather_player_info != null);
        if (packet.gather_player_info is not { } finder)
            return;
        var text = StringFormatKey("WorldMsgNotice_BigCrystalEvent_UserSuccess", GUtilCore.Literal(finder.char_name));
        for (var i = (int)ConstDataMgr.GetDesignerConfigValue("CrystalMine_Event_CongratsMsgPushCount", 0); i > 0; i--)
            GameMsgCore.instance.Show_RollingText(text);
        ConstSocial.AddSystemChat(text, true);
    }

    // ---- Companions on their own

    void RecvAck_StartDispatchMission(PACKET_ACK_START_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
        if (DispatchController.instance.Is(out var board) && board.Owner.ActiveInHierarchy)
            board.CloseDetailView();
        HideSpinner();
        RefreshWindows(eMenuType.Quest);
    }

    void RecvAck_CancelDispatchMission(PACKET_ACK_CANCEL_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
        HideSpinner();
        RefreshWindows(eMenuType.Quest);
    }

    void RecvAck_RewardDispatchMission(PACKET_ACK_REWARD_DISPATCH_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetDispatchInfo(packet.dispatch_mission_info);
        if (GameUIWndMgr.instance != null)
            GameUIWndMgr.instance.RefreshDispatchInfo(packet.dispatch_mission_info);
        RefreshWindows(eMenuType.Quest);
        PopupDispatchResult.ShowResult(packet.is_success, () => ShowGot(packet.reward_item_list));
        HideSpinner();
    }

    static void ShowGot(List<ITEM_AMOUNT> things)
    {
        if (things.Count > 0 && ItemNotifyMgr.instance != null)
            ItemNotifyMgr.instance.SetUIItemList([.. things]);
    }
}
