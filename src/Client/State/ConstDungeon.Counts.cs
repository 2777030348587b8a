/*
 * Works on one list of records in the character info, which server results fill and the queries
 * read. A record is created on its first write, while reading never adds one. Entry counts of the
 * infinity tower are stored by zone and summed on reading, whereas its cleared floors and daily
 * reward flag go to the record of its first zone. First clears don't come from these records but
 * from the phase that the zone's mission has reached, and NextReward uses that to choose between
 * the two rewards.
 */
#nullable enable
namespace Vandor.Client;

// Entry counts, free entries and completion records of dungeons.
public static partial class ConstDungeon
{
    /// <summary>
    /// Both ends are inclusive. IsTower goes by the instance type instead, so a tower zone added
    /// outside this range would have its entries left out of the sums.
    /// </summary>
    const int Tower = 3000,
        TowerEnd = 3003;

    /// <summary>
    /// Starts as an empty object, so it can be read before the first packet arrives.
    /// </summary>
    public static PACKET_ACK_ARENA_DAILY_REWARD_INFO mArenaDailyRewardInfo { get; private set; } = new();

    static List<DUNGEON_COMPLETE_INFO> Completed => GetMyCharInfo()._dungeonCompleteList;

    static bool IsTower(int zoneId) => GetDungeonInstanceType(zoneId) == eInstanceType.InfinityTower;

    /// <summary>Zone whose record counts. The tower's floors span four zones, and their progress is stored with the first.</summary>
    static int RecordZone(int zoneId) => IsTower(zoneId) ? Tower : zoneId;

    /// <summary>
    /// Sorted so that the first tower record is that of the lowest zone, on which the daily flag
    /// and the limit depend. Other zones give one record at most.
    /// </summary>
    static IEnumerable<DUNGEON_COMPLETE_INFO> RecordsOf(int zoneId) =>
        IsTower(zoneId)
            ? Completed.Where(record => record.zone_id is >= Tower and <= TowerEnd).OrderBy(record => record.zone_id)
            : Completed.Where(record => record.zone_id == zoneId).Take(1);

    /// <summary>Sum over the records of a dungeon. It can't overflow, whatever a server sends.</summary>
    static int Total(int zoneId, Func<DUNGEON_COMPLETE_INFO, long> of) =>
        (int)Math.Clamp(RecordsOf(zoneId).Sum(of), int.MinValue, int.MaxValue);

    public static int GetDungeonEnterCount(int zoneId) => Total(zoneId, static record => record.enterance_count);

    /// <summary>
    /// Returns 0 for a zone without a row, which then counts as having no free entries left.
    /// </summary>
    public static int GetDungeonFreeMaxEnterCount(int zoneId) =>
        GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)?.DailyFreeEnterCount ?? 0;

    public static int GetDungeonDaiyEnterCount(int zoneId) => Total(zoneId, static record => record.daiy_enterance_count);

    /// <summary>
    /// The limit in the record wins, even if it is 0; the table is asked only while there is no
    /// record.
    /// </summary>
    public static int GetDungeonDaiyMaxEnterCount(int zoneId) =>
        RecordsOf(zoneId).FirstOrDefault()?.limit_daiy_enterance_count
        ?? GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId)?.DailyMaxEnterCount
        ?? 0;

    /// <summary>
    /// True as soon as the free entries are used up: with 2 free, it is false after 1 entry and
    /// true after 2.
    /// </summary>
    public static bool IsOverFreeEnterCount(int zoneId) => GetDungeonEnterCount(zoneId) >= GetDungeonFreeMaxEnterCount(zoneId);

    public static bool IsOverDalyLimitEnterCount(int zoneId) => GetDungeonDaiyEnterCount(zoneId) >= GetDungeonDaiyMaxEnterCount(zoneId);

    public static bool IsOverEnterCount(int zoneId) => GetDungeonDaiyEnterCount(zoneId) > GetDungeonEnterCount(zoneId);

    /// <summary>
    /// Falls with each entry of the day: 1 at none, 0.5 after one, 0.25 after three. Max keeps a
    /// negative count from making the divisor 0.
    /// </summary>
    public static float GetZoneLootDropChangce(int zoneId) => 1f / (Math.Max(0, GetDungeonDaiyEnterCount(zoneId)) + 1);

    /// <summary>
    /// Finds or creates the record of exactly this zone. For data that the tower's zones share,
    /// pass RecordZone(zoneId).
    /// </summary>
    static DUNGEON_COMPLETE_INFO Record(int zoneId)
    {
        if (Completed.Find(record => record.zone_id == zoneId) is { } known)
            return known;
        // The limit has to be set here, because a record's limit takes precedence over the table:
        // left at 0, it would make the zone look used up for today.
        var made = new DUNGEON_COMPLETE_INFO { zone_id = zoneId, limit_daiy_enterance_count = LimitOf(zoneId) };
        Completed.Add(made);
        return made;
    }

    static int LimitOf(int zoneId) => GExcelTableMgr.ZoneInstanceTable.GetData(zoneId)?.DailyMaxEnterCount ?? 0;

    public static void SetDungeonEnterCount(PACKET_ACK_DUNGEON_ENTERCOUNT pkt)
    {
        // A failed request leaves the stored counts as they are.
        if (pkt.result != 0)
            return;
        // A server may count the entries of the tower's zones apart; they are added up when they are read.
        var record = Record(pkt.zone_id);
        // The received number replaces the stored one; it isn't added to it.
        record.enterance_count = pkt.change_count;
        // Despite its name, limit_count is today's number of entries.
        if (pkt.limit_countSpecified)
            record.daiy_enterance_count = pkt.limit_count;
        // Optional field: if the packet lacks it, the old flag stays.
        if (pkt.daily_reward_completeSpecified)
            SetDungeonDailyRewardComplete(pkt.zone_id, pkt.daily_reward_complete);
    }

    public static void SetDungeonDailyRewardComplete(int zoneId, bool isComplete) =>
        Record(RecordZone(zoneId)).daily_reward_complete = isComplete;

    public static void SetDungeonCompleteList(int zoneId, int difficulty, int clear_second)
    {
        var record = Record(RecordZone(zoneId));
        // For a difficulty already cleared only the time is replaced, even by a slower one.
        if (record.complete_info_list.Find(held => held.difficulty == difficulty) is { } known)
        {
            known.clear_second = clear_second;
            return;
        }
        record.limit_daiy_enterance_count = LimitOf(record.zone_id);
        record.complete_info_list.Add(new DUNGEON_COMPLETE { difficulty = difficulty, clear_second = clear_second });
    }

    /// <summary>
    /// Highest cleared difficulty, except that the Dungeon type gives a fixed 1. DefaultIfEmpty
    /// makes Max return 0 instead of throwing when nothing has been cleared.
    /// </summary>
    public static int GetDungeonCompleteDifficulty(int zoneId) =>
        GetDungeonInstanceType(zoneId) == eInstanceType.Dungeon
            ? 1
            : Completed
                .Find(record => record.zone_id == RecordZone(zoneId))
                ?.complete_info_list.Select(held => held.difficulty)
                .DefaultIfEmpty()
                .Max()
                ?? 0;

    /// <summary>Whether my hero has cleared the dungeon at that difficulty; in the tower, that floor.</summary>
    public static bool HasCleared(int zoneId, int difficulty) =>
        Completed.Find(record => record.zone_id == RecordZone(zoneId))?.complete_info_list.Exists(held => held.difficulty == difficulty)
        ?? false;

    public static bool IsInfinityComplete(int zoneId, int difficulty) => HasCleared(Tower, difficulty);

    public static bool IsDailyCleared(int zoneId) => RecordsOf(zoneId).FirstOrDefault()?.daily_reward_complete ?? false;

    /// <summary>
    /// Difficulty 0 stands for any: one rewarded difficulty of the zone is enough.
    /// </summary>
    public static bool IsUseDailyClearReward(int zoneId, int diffculty) =>
        diffculty != 0
            ? GExcelTableMgr.ZoneInstanceDifficultyTable.GetData(zoneId, diffculty) is { RewardItemID: >= 1, RewardItemAmount: > 0 }
            : GExcelTableMgr
                .ZoneInstanceDifficultyTable.TryGetDataListById(zoneId)
                ?.Exists(row => row is { RewardItemID: >= 1, RewardItemAmount: > 0 })
                ?? false;

    /// <summary>
    /// Returns -1 if the zone names no mission or one that the mission table lacks.
    /// </summary>
    public static int GetZoneFirstClearMissionId(int zoneId) =>
        GExcelTableMgr.ZoneInstanceTable.TryGetData(zoneId) is { FirstClearMissionID: > 0 and var mission }
        && GExcelTableMgr.MissionTable.IsValidData(mission)
            ? mission
            : -1;

    /// <summary>
    /// A zone without such a mission counts as cleared, so NextReward offers its daily reward.
    /// Otherwise the phase decides: at phase 2, difficulties 1 and 2 are cleared and 3 isn't.
    /// Without mission info nothing is.
    /// </summary>
    public static bool IsFirstCleared(int zoneId, int diffculty) =>
        GetZoneFirstClearMissionId(zoneId) is var mission
        && (mission < 0 || ConstQuest.GetMissionInfoByMissionID(mission) is { } info && info.phase_index >= diffculty);

    /// <summary>Item for the next clear: that of the first one, or else that of each day.</summary>
    public static (int Item, int Amount) NextReward(TData_ZoneInstanceDifficulty row) =>
        IsFirstCleared(row.ZoneID, row.DungeonDifficultyType) ? (row.RewardItemID, row.RewardItemAmount)
        : GExcelTableMgr.MissionPhaseTable.TryGetData(GetZoneFirstClearMissionId(row.ZoneID), row.DungeonDifficultyType) is { } first
            ? (first.RewardItemID, first.RewardAmount)
        : default;

    public static bool IsFirstClearRewarded(int zoneId, int diffculty) => IsFirstCleared(zoneId, diffculty);

    /// <summary>
    /// The test for a positive id keeps 0 from matching zones that have no mission.
    /// </summary>
    public static bool IsFirstClearMission(int missionId) =>
        missionId > 0 && GExcelTableMgr.ZoneInstanceTable.arrayData.Any(row => row.FirstClearMissionID == missionId);

    /// <summary>
    /// Takes the first match in table order, or -1 if there is none.
    /// </summary>
    public static int GetZoneMissionId(int zondId, eMissionCategoryType missionCategoryType) =>
        GExcelTableMgr
            .MissionTable.arrayData.FirstOrDefault(row =>
                row.ObjectiveParameterValue == zondId && row.MissionCategoryType == (int)missionCategoryType
            )
            ?.MissionID
        ?? -1;

    public static void SetArenaDailyRewardInfo(PACKET_ACK_ARENA_DAILY_REWARD_INFO pkt) => mArenaDailyRewardInfo.TakePresent(pkt);
}
