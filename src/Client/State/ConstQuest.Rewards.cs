#nullable enable
namespace Vandor.Client;

public static partial class ConstQuest
{
    /// <summary>Whether a reached phase has a reward to claim.</summary>
    public static bool HasPhaseReward(int missionId) =>
        GetMissionInfoByMissionID(missionId) is { } record
        && record.phase_index < (GExcelTableMgr.MissionPhaseTable.TryGetDataListById(missionId)?.Count ?? 0)
        && IsReached(missionId, record.phase_index, record.objective_value);

    /// <summary>State of a dispatch mission: -1 without a record, 0 before the start, 1 in progress, 2 when its time is over.</summary>
    public static int GetDispatchStatus(DISPATCH_MISSION_INFO info) =>
        info == null ? -1
        : info.start_type == DISPATCH_MISSION_START_TYPE.DISPATCH_MISSION_START_NONE || info.start_time == 0 || info.end_time == 0 ? 0
        : GTimeMgr.CalcDateTime_SVR(info.end_time, false) < GTimeMgr.GetNow_Server() ? 2
        : 1;

    public static bool IsDispatchFinished(DISPATCH_MISSION_INFO info) => GetDispatchStatus(info) == 2;
}
