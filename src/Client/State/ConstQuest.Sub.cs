#nullable enable
namespace Vandor.Client;

// Sub quests: requirements and daily limits.
public static partial class ConstQuest
{
    const int DAILY_MISSION = 30000;

    /// <summary>Number of sub quests for the daily mission, the limit per day, and the limit of quests in progress.</summary>
    public static int mMissionSubCompleteLimit => GExcelTableMgr.MissionPhaseTable.TryGetData(DAILY_MISSION, 1)?.ObjectiveValue ?? 0;
    public static int mSubCompleteLimit => (int)ConstDataMgr.GetDesignerConfigValue("Quest_Sub_DailyCompleteLimit", 0);
    public static int mMaxOngoingCount => (int)ConstDataMgr.GetDesignerConfigValue("Quest_Sub_MaxAcquireAmount", 0);

    /// <summary>When the quests that only take time complete themselves, by quest, on <see cref="Clock.Real"/>.</summary>
    static readonly Dictionary<int, double> _completesAt = [];

    /// <summary>Seconds until the quest completes itself.</summary>
    public static int SecondsLeft(QUEST_PROGRESS_INFO info) => (int)Math.Max(0, _completesAt.GetValueOrDefault(info.quest_id) - Clock.Real);

    /// <summary>Stores the quests that the server sends when the hero enters the world.</summary>
    public static void SetProgressQuestList(List<QUEST_PROGRESS_INFO> quests)
    {
        GetProgressQuestList().Refill(quests);
        foreach (var quest in quests)
            _completesAt[quest.quest_id] = Clock.Real + quest.auto_complete_remain_seconds;
    }

    /// <summary>Whether the hero may accept this side quest besides those in progress.</summary>
    public static bool HasRoomFor(TData_QuestSub quest) =>
        quest.IsIgnoreAcquireAmount == 1
        || GetProgressQuestList(QUEST_CATEGORY.SUB)
            .Count(static info => GExcelTableMgr.QuestSubTable.TryGetData(info.quest_id) is { IsIgnoreAcquireAmount: 0 })
            < mMaxOngoingCount;

    public static List<QUEST_COMPLETE_INFO> GetCompleteQuestList() => GetMyCharInfo()._questCompleteList;

    public static bool IsCompleteQuestList(QUEST_CATEGORY category, int questId) =>
        GetCompleteQuestList().Exists(info => info.quest_id == questId);

    public static void SetCompleteQuestInfo(QUEST_COMPLETE_INFO completeInfo)
    {
        if (GetCompleteQuestList().Find(info => info.quest_id == completeInfo.quest_id) is not { } held)
            GetCompleteQuestList().Add(completeInfo);
        else if (completeInfo.complete_timeSpecified)
            held.complete_time = completeInfo.complete_time;
        Records.Changed(eRecord.Quests);
    }

    /// <summary>Adds the sub quests in progress to the lists, separated into those of this zone and of other zones.</summary>
    public static void GetSubQuestProgressList(List<QUEST_PROGRESS_INFO> currentZone, List<QUEST_PROGRESS_INFO> otherZone)
    {
        foreach (var info in GetProgressQuestList(QUEST_CATEGORY.SUB))
        {
            if (
                info.quest_progress_type is QUEST_PROGRESS_TYPE.CLOSED or QUEST_PROGRESS_TYPE.FINISHED
                || ObjectiveOf(info) is not { } objective
            )
                continue;
            if (GExcelTableMgr.QuestSubTable.GetData(info.quest_id) is not { } row)
                continue;
            if (objective.ParameterValue1 == GetCurrentZoneID())
                currentZone.Add(info);
            else if (row.IsEliteDungeonQuest != 1)
                otherZone.Add(info);
        }
    }

    /// <summary>Whether a sub quest can be offered, on the quest board (bUI) or by its NPC.</summary>
    public static bool IsSubQuestCheck(TData_QuestSub subData, bool bUI)
    {
        var questId = subData.QuestID;
        if (GExcelTableMgr.QuestTable.GetData(questId) is not { } quest || IsProgressQuestInfo(questId))
            return false;
        if (!IsForMyClass(quest.ClassID))
            return false;
        if (GetCurrentLevel() < quest.QuestLevel || GetCurrentLevel() > quest.QuestMaxLevel)
            return false;
        if (!bUI && subData.IsHidden == 0 || subData.IsHidden == 1 && subData.GiveNpcID == 0)
            return false;
        if (subData.IsDailyQuest == 0 && subData.IsRepeatable == 0 && IsCompleteQuestList(QUEST_CATEGORY.SUB, questId))
            return false;
        if (subData.IsDailyQuest == 1 && !IsDateSubQuestPossible(QUEST_CATEGORY.SUB, questId))
            return false;
        if (GetMyCharInfo().GetReputation(subData.ZoneID) < subData.RequireReputation || GetMainQuestProgressInfo() == null && !IsStoryOver)
            return false;
        var conditions = GExcelTableMgr.QuestSubConditionTable.TryGetDataListById(questId) ?? [];
        return IsMet(conditions.FindAll(row => row.ClassID == 0))
            && IsMet(conditions.FindAll(row => row.ClassID == GetCurrentPlayerClassId_Int()));

        static bool IsMet(List<TData_QuestSubCondition> rows) =>
            rows.Count == 0
            || rows.Exists(row =>
                IsCompleteQuestList(QUEST_CATEGORY.NONE, row.PreQuestID)
                || row.PreQuestObjectiveIndex != 0
                    && GetMainQuestProgressInfo() is { } main
                    && main.quest_id == row.PreQuestID
                    && main.quest_objective_index > row.PreQuestObjectiveIndex
            );
    }

    /// <summary>Whether a daily quest can be taken again: from the reset hour of the day after its completion.</summary>
    public static bool IsDateSubQuestPossible(QUEST_CATEGORY category, int questId)
    {
        if (GetCompleteQuestList().Find(info => info.quest_category == category && info.quest_id == questId) is not { } held)
            return true;
        return GTimeMgr.GetNow_Server()
            > GTimeMgr.CalcDateTime_SVR(held.complete_time, false).Date.AddDays(1).AddHours(ConstDataMgr.mDayStartTime);
    }

    static DateTime GameDay(DateTime time) => time.AddHours(-ConstDataMgr.mDayStartTime).Date;

    public static int GetCompleteSubQuestCount()
    {
        var today = GameDay(GTimeMgr.GetNow_Server());
        return GetCompleteQuestList()
            .Count(info =>
                info.quest_category == QUEST_CATEGORY.SUB && GameDay(GTimeMgr.CalcDateTime_SVR(info.complete_time, false)) == today
            );
    }

    public static bool IsSubQuestComplete() => GetCompleteSubQuestCount() < mMissionSubCompleteLimit;

    /// <summary>Whether another sub quest can be completed today.</summary>
    public static bool IsSubQuestAcceptLimit() => GetCompleteSubQuestCount() < mSubCompleteLimit;

    /// <summary>Whether the player wants a notice when a dispatch mission is finished.</summary>
    public static bool IsDispatchNotifyOn
    {
        get => Preferences.GetInt("DispatchNotify") == 1;
        set => Preferences.Set("DispatchNotify", value ? 1 : 0);
    }
}
