/*
 * Applies the answers about quests, gathering and missions to the hero's record and then starts
 * what follows from them: auto quest, sounds, notices and reward windows. Quest handlers pass
 * their changes through ConstQuest.UpdateProgressQuestInfo, whose first argument is the quest that
 * ends and whose second is the one that starts or goes on. Mission packets and reward answers both
 * lead to ClaimFirstClear, so the rewards for a first clear are claimed in a loop of request and
 * answer. Values that tell old from new are read before the record is updated.
 */
namespace Vandor.Client;

// Packets about quests, gathering and missions.
public sealed partial class GameZoneScene
{
    void RecvAck_AcceptQuest(PACKET_ACK_ACCEPT_QUEST packet)
    {
        if (Refused(packet.result) || packet.quest_progress_info == null)
            return;
        ConstQuest.UpdateProgressQuestInfo(null, packet.quest_progress_info);
        // Auto quest goes on only if the accepted quest is the one it is following.
        if (ConstQuest.mAutoQuestID == packet.quest_progress_info.quest_id)
            QuestFollow.AutoQuest(false);
    }

    void RecvAck_ProgressQuest(PACKET_ACK_PROGRESS_QUEST packet)
    {
        // The tutorial check runs before the progress is stored, and only for main quests. Its
        // result is used twice: it calls the auto play button now and keeps AutoQuest from being
        // called at the end.
        var teaches =
            packet.quest_progress_info.quest_category == QUEST_CATEGORY.MAIN && ConstQuest.TutorialQuestCheck(isObjectiveData: true);
        if (teaches)
            AutoPlayMgr.instance._autoBtnMgr.OnClick_AI_Play(false, false);
        ConstQuest.UpdateProgressQuestInfo(null, packet.quest_progress_info);
        if (packet.quest_progress_info.quest_category == QUEST_CATEGORY.MAIN)
            GameUtil.UICategoryOpenNotify();
        if (packet.reward_info is { } reward)
            Screen.ShowGains(reward.gold, reward.exp);
        if (!teaches && !QuestFollow.IsAutoQuestCompleteCheck(packet.quest_progress_info.quest_id))
            QuestFollow.AutoQuest(false);
    }

    void RecvAck_CompleteQuest(PACKET_ACK_COMPLETE_QUEST packet)
    {
        if (Refused(packet.result))
            return;
        Play("UI_QuestClear");
        // It is enough that either the completed quest or the next one is a main quest. A missing
        // quest fails the pattern, so no separate null test is needed.
        if (
            packet.quest_info is { quest_category: QUEST_CATEGORY.MAIN }
            || packet.next_quest_info is { quest_category: QUEST_CATEGORY.MAIN }
        )
            ConstQuest.TutorialQuestCheck(isObjectiveData: false);
        if (packet.complete_info != null)
            ConstQuest.SetCompleteQuestInfo(packet.complete_info);
        // The completed quest and its successor are exchanged in one call. The next quest may be
        // null if nothing follows.
        ConstQuest.UpdateProgressQuestInfo(packet.quest_info, packet.next_quest_info);
        GameUtil.UICategoryOpenNotify();
        if (packet.reward_info is { } reward)
            Screen.ShowGains(reward.gold, reward.exp);
        if (packet.next_quest_info is { quest_category: QUEST_CATEGORY.MAIN } next)
        {
            // The chapter sound needs both table rows and two different chapters: from chapter 1
            // to 2 it plays, within chapter 2 it doesn't. If a row is missing there is no sound,
            // but GoOn below still runs.
            if (
                packet.quest_info != null
                && GExcelTableMgr.QuestTable.TryGetData(packet.quest_info.quest_id) is { } done
                && GExcelTableMgr.QuestTable.TryGetData(next.quest_id) is { } after
                && done.ChapterID != after.ChapterID
            )
                Play("UI_ChapterClear");
            // If the hero's level is too low for the next quest, it is accepted when he reaches that level.
            QuestFollow.GoOn(next);
        }
        if (packet.complete_info != null)
            Screen.EndQuestMark(packet.complete_info.quest_id);
    }

    void RecvAck_CancelQuest(PACKET_ACK_CANCEL_QUEST packet)
    {
        if (Refused(packet.result))
            return;
        // Auto play is cancelled only if it was following this quest. A packet without quest_info
        // doesn't match.
        if (packet.quest_info?.quest_id == ConstQuest.mAutoQuestID)
            AutoPlayMgr.instance.CancelAutoMode();
        ConstQuest.UpdateProgressQuestInfo(packet.quest_info, null);
    }

    void RecvAck_SweepQuest(PACKET_ACK_SWEEP_QUEST packet) => Refused(packet.result);

    // ---- Gathering

    void RecvAck_BeginGather(PACKET_ACK_BEGIN_GATHER packet)
    {
        // This is cleared before the result is looked at, so a refusal doesn't leave the old
        // object selected either.
        if (ConstDungeon.IsEliteCrystal())
            AutoPlayMgr.instance.CurrentGatherObjectID = 0;
        if (!Refused(packet.result))
        {
            Gathering.AckBeginGather(packet.object_id);
            return;
        }
        // The refusal is passed on with the object's ID. Only in the elite crystal dungeon does it
        // also stop auto play.
        Gathering.RefuseGather(packet.object_id);
        if (ConstDungeon.IsEliteCrystal())
            AutoPlayMgr.instance.CancelAutoMode();
    }

    void RecvAck_EndGather(PACKET_ACK_END_GATHER packet)
    {
        // The gathering ends on any answer. After the test of the result, a refusal would leave it
        // unfinished.
        Gathering.AckEndGather();
        if (Refused(packet.result))
            return;
        // The notice needs an explicit false from the server; if gather_result is absent, nothing
        // is said.
        if (ConstDungeon.IsEliteCrystal() && packet is { gather_resultSpecified: true, gather_result: false })
            Notice("UI_CrystalMine_Not_BigCrystal");
        var gained = new List<ITEM_INFO>();
        // What was gained comes back in the second list, and both the harvest display and the
        // crystal notice below use that list, not the packet's.
        ConstItem.UpdateMyItem(packet.item_list, gained);
        Screen.ShowHarvest([.. gained.Select(static item => new ITEM_AMOUNT { item_id = item.item_id, amount = item.amount })]);
        // The amount comes from the first matching entry. Without such an entry there is no
        // notice, even if the gathering succeeded.
        if (ConstDungeon.IsEliteCrystal() && packet.gather_result && gained.Find(item => item.item_id == 2) is { } crystals)
            Notice("UI_CrystalMine_Gather_BigCrystal", crystals.amount);
    }

    // ---- Missions

    void RecvAck_RefreshMissionInfo(PACKET_ACK_REFRESH_MISSION_INFO packet)
    {
        if (Refused(packet.result))
            return;
        GetMyCharInfo().SetMissionList(packet.mission_info_list);
    }

    void RecvAck_MissionInfo(PACKET_ACK_MISSION_INFO packet)
    {
        if (packet.mission_info is not { } news)
            return;
        // Read before SetMissionInfo, so that completion is announced only on the change from open
        // to complete. A mission not known until now counts as open.
        var was = ConstQuest.GetMissionInfoByMissionID(news.mission_id) is { } before && ConstQuest.IsMissionComplete(before);
        GetMyCharInfo().SetMissionInfo(news);
        // The packet may contain only what has changed.
        var mission = ConstQuest.GetMissionInfoByMissionID(news.mission_id);
        if (!was && ConstQuest.IsMissionComplete(mission) && GExcelTableMgr.MissionTable.TryGetData(mission.mission_id) is { } row)
        {
            // Guild missions are counted for heroes without a guild, too, but bring them no reward: don't announce those.
            if (
                row.MissionCategoryType is 1 or 2
                || ConstGuild.GetGuildPersonalMissionList().Exists(mine => mine.MissionID == row.MissionID)
            )
                GameMsgCore.instance.Show_PopupMessage_UINotify(
                    eNotifyType.ACHIEVEMENT,
                    $"{mission.mission_id},{mission.phase_index},{mission.objective_value}"
                );
            // The achievement is reported for any newly completed mission that has an ID for it,
            // whether or not the popup above was shown.
            if (!string.IsNullOrEmpty(row.GoogleAchievementID))
                GPGSMgr.instance.Achievement(row.GoogleAchievementID, 100);
        }
        ClaimFirstClear(mission.mission_id);
    }

    /// <summary>Claims the reward for the first clear of a dungeon without asking the player, one step after another.</summary>
    static void ClaimFirstClear(int mission)
    {
        // Asks for a reward while objective_value is above phase_index. With values 3 and 1 it
        // sends a request; if the answer raises the phase to 2, RecvAck_RewardMission calls this
        // again, and 3 > 2 sends another. At phase 3 the test fails and the loop ends.
        if (
            ConstDungeon.IsFirstClearMission(mission)
            && ConstQuest.GetMissionInfoByMissionID(mission) is { } info
            && info.objective_value > info.phase_index
        )
            GamePacket.instance.SendReq_RewardMission(mission);
    }

    void RecvAck_RewardMission(PACKET_ACK_REWARD_MISSION packet)
    {
        if (Refused(packet.result))
            return;
        // The old phase must be read before SetMissionInfo, since it is compared with the new one
        // below. A mission that isn't stored counts as phase 0. If an answer doesn't raise the
        // phase, no further claim is sent, so the loop can't repeat the same step endlessly.
        var before =
            packet.mission_info == null ? 0 : ConstQuest.GetMissionInfoByMissionID(packet.mission_info.mission_id)?.phase_index ?? 0;
        if (packet.mission_info != null)
            GetMyCharInfo().SetMissionInfo(packet.mission_info);
        var isFirstClear = packet.mission_info is { } told && ConstDungeon.IsFirstClearMission(told.mission_id);
        // Claim the next step only if this one was paid.
        if (isFirstClear && packet.mission_info.phase_index > before)
            ClaimFirstClear(packet.mission_info.mission_id);
        Screen.ShowReward(packet.item_list, isFirstClear);
    }

    void RecvAck_RestReward(PACKET_ACK_REST_REWARD packet)
    {
        if (Refused(packet.result))
            return;
        // The rest time is changed only if the server has sent it; the items are shown in either
        // case.
        if (packet.rest_secondsSpecified)
            GetMyCharInfo()._myCharSpecificInfo.SetRestSeconds(packet.rest_seconds);
        Screen.ShowGained(packet.item_list.ConvertAll(item => new ITEM_INFO { item_id = item.item_id, amount = item.amount }));
    }
}

public partial interface IScreen
{
    /// <summary>Removes the mark of the completed quest from its NPC.</summary>
    void EndQuestMark(int questId);
    /// <summary>
    /// RecvAck_EndGather calls this after each accepted answer, so the list is empty if nothing was
    /// gained.
    /// </summary>
    void ShowHarvest(List<ITEM_AMOUNT> items);

    /// <summary>Shows a mission's reward. That for the first clear of a dungeon is shown together with the dungeon's result.</summary>
    void ShowReward(List<ITEM_AMOUNT> items, bool isOfDungeon);
}
