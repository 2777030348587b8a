/*
 * Decides whether a reward from achievements, daily and guild missions, sub-quests, dispatches or
 * events is waiting to be claimed. Missions go through AnyReward, which asks ConstQuest about each
 * one, while most event rules go through AnyPhase, which compares the phases in the table with the
 * hero's record. The event rules differ mainly in the callback that tells whether a reached phase
 * is still unclaimed. IsLit calls the attributed methods; they only read state.
 */
#nullable enable
namespace Vandor.Client;

// Red dots for the rewards of missions, quests and events.
public static partial class BadgeRules
{
    /// <summary>
    /// Both ends are included in the loop of GetIsCompleteAchievement, which steps through the enum
    /// by number. A subcategory placed outside this range lights its own tab at most, not the
    /// parent badges.
    /// </summary>
    const eMissionSubCategoryType FirstAchievements = eMissionSubCategoryType.General,
        LastAchievements = eMissionSubCategoryType.PVP;

    /// <summary>
    /// Stops at the first mission with a reward; an empty sequence gives false.
    /// </summary>
    static bool AnyReward(IEnumerable<TData_Mission> missions) => missions.Any(mission => ConstQuest.HasPhaseReward(mission.MissionID));

    [Badge(eBadgeType.QuestTab_Achievement, eBadgeType.MenuQuest, eBadgeType.MainMenu)]
    public static bool GetIsCompleteAchievement()
    {
        for (var type = FirstAchievements; type <= LastAchievements; type++)
            if (GetIsCompleteAchievementByMissionSubCategoryType(type))
                return true;
        return false;
    }

    /// <summary>
    /// Scans the whole mission table when nothing is waiting, so GetIsCompleteAchievement may scan
    /// it once per subcategory.
    /// </summary>
    public static bool GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType type) =>
        GExcelTableMgr.MissionTable.arrayData.Any(row =>
            row.MissionCategoryType == (int)eMissionCategoryType.Achievement
            && row.MissionSubCategoryType == (int)type
            && ConstQuest.HasPhaseReward(row.MissionID)
        );

    /// <summary>
    /// These wrappers give each achievement tab a rule without parameters, as the rule lookup
    /// requires.
    /// </summary>
    [Badge(eBadgeType.QuestTab_Achievement_Normal)]
    static bool OfGeneral() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.General);

    [Badge(eBadgeType.QuestTab_Achievement_Craft)]
    static bool OfCraft() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.Craft);

    [Badge(eBadgeType.QuestTab_Achievement_Collection)]
    static bool OfCollection() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.Collection);

    /// <summary>
    /// Badge and subcategory names don't line up here: the Zone tab shows Quest achievements, and
    /// the Dungeon tab below shows Zone achievements.
    /// </summary>
    [Badge(eBadgeType.QuestTab_Achievement_Zone)]
    static bool OfQuests() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.Quest);

    [Badge(eBadgeType.QuestTab_Achievement_Dungeon)]
    static bool OfZones() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.Zone);

    [Badge(eBadgeType.QuestTab_Achievement_PVP)]
    static bool OfPvp() => GetIsCompleteAchievementByMissionSubCategoryType(eMissionSubCategoryType.PVP);

    [Badge(eBadgeType.QuestTab_Activity, eBadgeType.MenuQuest, eBadgeType.MainMenu)]
    public static bool GetIsActiveMission() => AnyReward(Of(eMissionCategoryType.DailyMission));

    [Badge(eBadgeType.Guild_Mission_Person, eBadgeType.Guild_Mission, eBadgeType.MenuGuild)]
    public static bool GetIsCompleteGuildMissionPerson() => AnyReward(ConstGuild.GetGuildPersonalMissionList());

    /// <summary>
    /// Lazy, so AnyReward reads the table only as far as the first reward.
    /// </summary>
    static IEnumerable<TData_Mission> Of(eMissionCategoryType category) =>
        GExcelTableMgr.MissionTable.arrayData.Where(row => row.MissionCategoryType == (int)category);

    /// <summary>
    /// A finished sub-quest isn't enough by itself: IsSubQuestAcceptLimit must hold too.
    /// </summary>
    [Badge(eBadgeType.QuestTab_SubQuest, eBadgeType.QuestTab_SubQuest_Going, eBadgeType.MenuQuest, eBadgeType.MainMenu)]
    public static bool GetIsSubQuest() =>
        ConstQuest.IsSubQuestAcceptLimit()
        && GetMyCharInfo()
            ._questProgressList.Exists(quest =>
                quest.quest_category == QUEST_CATEGORY.SUB && quest.quest_progress_type == QUEST_PROGRESS_TYPE.FINISHED
            );

    [Badge(eBadgeType.QuestTab_Dispatch, eBadgeType.MenuQuest, eBadgeType.MainMenu)]
    public static bool GetIsDispatch() => GetMyCharInfo()._dispatchInfoList.Exists(ConstQuest.IsDispatchFinished);

    // ---- Events

    static bool AnyPhase(TData_Mission mission, Func<TData_MissionPhase, int, MISSION_INFO, bool> waits)
    {
        // Event rules may pass a null mission when no event data exists; that, or a mission
        // without phases, means no badge.
        if (mission == null || GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission.MissionID) is not { Count: > 0 } phases)
            return false;
        // A mission without a record is tested against a new, blank one instead of being skipped.
        var record = ConstQuest.GetMissionInfoByMissionID(mission.MissionID) ?? new();
        // A phase counts if its objective is reached and the callback accepts it. The callback
        // gets the zero-based list position as well as the row, whose Index is numbered
        // separately; don't mix the two.
        for (var i = 0; i < phases.Count; i++)
            if (phases[i].ObjectiveValue <= record.objective_value && waits(phases[i], i, record))
                return true;
        return false;
    }

    /// <summary>
    /// Here phase_index is compared with the list position: at 2, positions 0 and 1 are passed over
    /// and position 2 is the first that can count.
    /// </summary>
    [Badge(eBadgeType.EventTab_Week, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsWeeklyEvent() =>
        ConstEvent.IsWeekRunning
        && AnyPhase(ConstEvent.GetWeeklyAttendanceData()!, static (_, position, record) => position >= record.phase_index);

    /// <summary>
    /// Compares with the row's Index instead of its position: at phase_index 2, the phase with
    /// Index 3 is the first that can count.
    /// </summary>
    [Badge(eBadgeType.EventTab_Month, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsMonthlyEvent() =>
        AnyPhase(ConstEvent.GetMonthlyAttendanceData()!, static (phase, _, record) => record.phase_index < phase.Index);

    /// <summary>Whether the comeback event has a reward to claim. The mission's last phase is skipped, because it has no reward.</summary>
    [Badge(eBadgeType.EventTab_Comback, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsCombackEvent()
    {
        var mission = ConstEvent.GetCombackUserRewardData();
        // Position of the final phase: with 8 phases it is 7, so positions 0 to 6 can count. For a
        // null mission the value is irrelevant, because AnyPhase returns false first.
        var last = mission == null ? 0 : GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission.MissionID)?.Count - 1;
        return AnyPhase(mission!, (phase, position, record) => position < last && record.phase_index < phase.Index);
    }

    /// <summary>
    /// Looks up just the phase after the recorded one: at phase_index 4 it reads phase 5 and tests
    /// its objective. Unlike AnyPhase, it gives false when the hero has no record.
    /// </summary>
    [Badge(eBadgeType.EventTab_Continuation, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsContinuationEvent() =>
        ConstEvent.GetAccmulateAttendanceData() is { } mission
        && ConstQuest.GetMissionInfoByMissionID(mission.MissionID) is { } record
        && GExcelTableMgr.MissionPhaseTable.TryGetData(mission.MissionID, record.phase_index + 1) is { } phase
        && phase.ObjectiveValue <= record.objective_value;

    /// <summary>
    /// Lit by play time or by an on-time mission. For the latter only the phase with Index 1
    /// matters, and only while phase_index is below 1.
    /// </summary>
    [Badge(eBadgeType.EventTab_Day, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsDailyEvent() =>
        AnyPhase(ConstEvent.GetDailyPlayTimeData()!, static (_, position, record) => position >= record.phase_index)
        || ConstEvent
            .GetOnTimeDataList()
            .Exists(mission => AnyPhase(mission, static (phase, _, record) => phase.Index == 1 && record.phase_index < 1));

    /// <summary>At least one full hour of rest can be claimed.</summary>
    [Badge(eBadgeType.EventTab_Extra, eBadgeType.MenuEvent, eBadgeType.MainMenu)]
    public static bool GetIsRestReward() => GetMyCharInfo()._myCharSpecificInfo._restSeconds >= HOUR_TO_SECOND;

    /// <summary>
    /// Tells only that the table row exists, not that a reward is waiting. It has no badge
    /// attribute, so it isn't a rule.
    /// </summary>
    public static bool IsHaveWeekEvent() => GExcelTableMgr.UISubCategoryTable.IsValidData(101);
}
