#nullable enable
namespace Vandor.Client;

// Achievements, daily goals and other missions whose progress the server counts.
public static partial class ConstQuest
{
    /// <summary>Phases of each mission that were already announced.</summary>
    static readonly Dictionary<int, List<int>> mNotifyAchievementDic = [];

    public static List<MISSION_INFO> GetCurrentMissionInfoList() => GetMyCharInfo()._missionList;

    public static MISSION_INFO? GetMissionInfoByMissionID(int missionID) =>
        GetCurrentMissionInfoList().Find(info => info.mission_id == missionID);

    public static long GetMissionObjectiveValue(int mission_id) => GetMissionInfoByMissionID(mission_id)?.objective_value ?? 0;

    public static List<TData_Mission> GetAchievementListBySubCategory(eMissionSubCategoryType category) =>
        ByState(row => row.MissionCategoryType == (int)eMissionCategoryType.Achievement && row.MissionSubCategoryType == (int)category);

    public static List<TData_Mission> GetActivityList() =>
        ByState(row => row.MissionCategoryType == (int)eMissionCategoryType.DailyMission);

    // Missions with a reward to claim come first, then completed ones, then those in progress.
    static List<TData_Mission> ByState(Predicate<TData_Mission> wanted)
    {
        var records = new Dictionary<int, MISSION_INFO>();
        foreach (var info in GetCurrentMissionInfoList())
            records.TryAdd(info.mission_id, info);
        return
        [
            .. GExcelTableMgr
                .MissionTable.dicData.Values.Where(row =>
                    wanted(row) && GExcelTableMgr.MissionPhaseTable.TryGetDataListById(row.MissionID) is { Count: > 0 }
                )
                .OrderBy(row => StateOf(row.MissionID, records.GetValueOrDefault(row.MissionID)!)),
        ];
    }

    /// <summary>State of a mission, by which lists are sorted: 0 if a reward can be claimed, 1 if the mission is completed, 2 if it is in
    /// progress.</summary>
    public static int StateOf(int missionId, MISSION_INFO info)
    {
        var phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionId)?.Count ?? 0;
        return info?.phase_index == phases ? 1
            : IsReached(missionId, info?.phase_index ?? 0, info?.objective_value ?? 0) ? 0
            : 2;
    }

    static bool IsReached(int missionId, int phasesDone, long value)
    {
        var phases = GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionId)?.Count ?? 0;
        return GExcelTableMgr.MissionPhaseTable.TryGetData(missionId, Math.Min(phases, phasesDone + 1)) is { } phase
            && value >= phase.ObjectiveValue;
    }

    public static bool IsMissionFinished(int missionId) =>
        GetMissionInfoByMissionID(missionId)?.phase_index >= GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionId)?.Count;

    /// <summary>Returns true the first time that a phase is reached. If the count drops again, later phases are announced again.</summary>
    public static bool IsMissionComplete(MISSION_INFO missionInfo)
    {
        if (
            GExcelTableMgr.MissionTable.GetData(missionInfo.mission_id) is not { } row
            || row.MissionCategoryType == (int)eMissionCategoryType.RankingCalculation
        )
            return false;
        var phase = missionInfo.phase_index + 1;
        if (!mNotifyAchievementDic.TryGetValue(missionInfo.mission_id, out var announced))
            mNotifyAchievementDic.Add(missionInfo.mission_id, announced = []);
        announced.RemoveAll(known => known > phase);
        if (!IsReached(missionInfo.mission_id, missionInfo.phase_index, missionInfo.objective_value))
        {
            announced.Remove(phase);
            return false;
        }
        if (announced.Contains(phase))
            return false;
        announced.Add(phase);
        return true;
    }

    /// <summary>Parses "mission,completed phases,count" from a notice; null for any other text.</summary>
    public static MISSION_INFO? ConvertStringToMissionInfo(string infoStr) =>
        infoStr?.Split(',') is [var id, var phase, var value]
        && int.TryParse(id, out var missionId)
        && int.TryParse(phase, out var phaseIndex)
        && long.TryParse(value, out var count)
            ? new()
            {
                mission_id = missionId,
                phase_index = phaseIndex,
                objective_value = count,
            }
            : null;
}

public enum eMissionCategoryType
{
    None,
    Achievement,
    DailyMission,
    CommonReward,
    Miscellaneous,
    GuildPersonalMission,
    GuildCooperativeMission,
    RankingCalculation,
    PurchasedMission,
}

public enum eMissionSubCategoryType
{
    None,
    General,
    Craft,
    Collection,
    Quest,
    Zone,
    PVP,
    Other,
}
