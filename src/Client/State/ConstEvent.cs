/*
 * Finds event missions by scanning the mission table for common rewards with a given objective,
 * then narrowing by reset type; the first match in table order wins, and no match gives null. The
 * account's own progress comes from ConstQuest. A comeback reward can be claimed while the
 * record's phase index is below the number of phases that carry a reward item: with 7 such phases,
 * index 6 passes and 7 does not.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules that pick the missions of the events from the mission table.</summary>
public static partial class ConstEvent
{
    /// <summary>
    /// AccumulatedAttendance is the id of a mission. The other four are reset types and equal the
    /// members of the same name in eMissionResetType.
    /// </summary>
    const int AccumulatedAttendance = 20050,
        Weekly = 2,
        Period = 3,
        Complete = 4,
        Fail = 5;
    const int DailyPlayTime = 48,
        Attendance = 49,
        ChainAttendance = 50,
        DailyLoginTime = 51,
        ComebackReward = 67;

    /// <summary>
    /// Evaluated lazily: each use scans the table again, and FirstOrDefault stops at the first
    /// match.
    /// </summary>
    static IEnumerable<TData_Mission> Rows(int objective) =>
        GExcelTableMgr.MissionTable.arrayData.Where(row =>
            row.MissionCategoryType == (int)eMissionCategoryType.CommonReward && row.MissionObjectiveType == objective
        );

    public static TData_Mission? GetWeeklyAttendanceData() => Rows(Attendance).FirstOrDefault(row => row.MissionResetType == Weekly);

    /// <summary>Whether the weekly attendance campaign is running on the server.</summary>
    public static bool IsWeekRunning =>
        UserDataMgr.myUserInfo._eventCampaignList?.Exists(static campaign =>
            campaign.campaign_type == CAMPAIGN_TYPE.CAMPAIGN_WEEKLY_ATTENDANCE
        ) == true;

    /// <summary>
    /// Shares its objective with the weekly attendance; only the reset type, 4 instead of 2, tells
    /// them apart.
    /// </summary>
    public static TData_Mission? GetMonthlyAttendanceData() => Rows(Attendance).FirstOrDefault(row => row.MissionResetType == Complete);

    public static TData_Mission? GetChainAttendanceData() => Rows(ChainAttendance).FirstOrDefault(row => row.MissionResetType == Fail);

    /// <summary>
    /// Fetched by id, so neither category nor objective is checked.
    /// </summary>
    public static TData_Mission? GetAccmulateAttendanceData() => GExcelTableMgr.MissionTable.TryGetData(AccumulatedAttendance);

    public static TData_Mission? GetDailyPlayTimeData() => Rows(DailyPlayTime).FirstOrDefault();

    public static List<TData_Mission> GetOnTimeDataList() => [.. Rows(DailyLoginTime)];

    /// <summary>The comeback mission that is active for my account, or null.</summary>
    public static TData_Mission? GetCombackUserRewardData() =>
        Rows(ComebackReward)
            .FirstOrDefault(row => row.MissionResetType == Period && GetCombackUserRewardInfo(row) is { objective_value: > 0 });

    public static MISSION_INFO? GetCombackUserRewardInfo(TData_Mission mission) =>
        mission == null ? null : ConstQuest.GetMissionInfoByMissionID(mission.MissionID);

    /// <summary>Whether a comeback reward is left to claim.</summary>
    public static bool IsCanRevceiveCombackUserReward() =>
        GetCombackUserRewardData() is { } mission
        && GetCombackUserRewardInfo(mission) is { } record
        && record.phase_index
            < GExcelTableMgr.MissionPhaseTable.TryGetDataListById(mission.MissionID)?.Count(static phase => phase.RewardItemID > 0);
}

public enum eMissionObjectiveType
{
    None,
    Daily,
    Weekly,
    Period,
    Complete,
    Fail,
}

/// <summary>
/// Numbered by position from 0. Moving a name would break the match with the constants in
/// ConstEvent.
/// </summary>
public enum eMissionResetType
{
    None,
    Daily,
    Weekly,
    Period,
    Complete,
    Fail,
}
