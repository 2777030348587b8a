namespace Vandor.Client;

/// <summary>What somebody in the zone is marked for: quests that want a word with him, or that he has to give.</summary>
public sealed class QuestMark
{
    public readonly record struct Entry(QUEST_CATEGORY Category, int QuestId, int ObjectiveIndex);

    readonly List<Entry> _entries = [];

    public bool IsEmpty => _entries.Count == 0;
    /// <summary>The story comes before errands.</summary>
    public bool IsMain => _entries.Exists(entry => entry.Category == QUEST_CATEGORY.MAIN);

    public void SetFollowQuestMark(QUEST_CATEGORY category, int questId, int objectiveIndex)
    {
        Clear(questId);
        _entries.Add(new(category, questId, objectiveIndex));
    }

    public void Clear(int questId) => _entries.RemoveFirst(entry => entry.QuestId == questId);
    public void Clear(QUEST_CATEGORY category) => _entries.RemoveAll(entry => entry.Category == category);
}

// The marks over people's heads. The world's interface draws them.
public static partial class ConstQuest
{
    static readonly Dictionary<int, QuestMark> mQuestMarkList = [];
    static int mQuestZoneID;

    public static QuestMark GetQuestMark(int npcId) => mQuestMarkList.GetValueOrDefault(npcId);

    static QuestMark MarkOf(int npcId)
    {
        if (!mQuestMarkList.TryGetValue(npcId, out var mark)) mQuestMarkList.Add(npcId, mark = new());
        return mark;
    }

    /// <summary>Over whoever the story wants me to speak with now. Another zone has other people.</summary>
    public static void ShowMainQuestExclamationMark()
    {
        var zone = ConstUtil.GetCurrentZoneID();
        if (mQuestZoneID != zone) mQuestMarkList.Clear();
        mQuestZoneID = zone;
        foreach (var mark in mQuestMarkList.Values) mark.Clear(QUEST_CATEGORY.MAIN);
        if (GetMainQuestProgressInfo() is not { quest_id: not 0, quest_progress_type: QUEST_PROGRESS_TYPE.WORK } main || ObjectiveOf(main) is not { } objective) return;
        if (objective.QuestObjectiveType == (int)eQuestObjectiveType.TalkToNPC && objective.ParameterValue1 == zone) MarkOf(objective.ParameterValue2).SetFollowQuestMark(QUEST_CATEGORY.MAIN, main.quest_id, main.quest_objective_index);
    }

    /// <summary>Over whoever has an errand that I may take now.</summary>
    public static void ShowSubQuestExclamationMark()
    {
        foreach (var mark in mQuestMarkList.Values) mark.Clear(QUEST_CATEGORY.SUB);
        foreach (var row in GExcelTableMgr.QuestSubTable.arrayData)
            if (row.ZoneID == ConstUtil.GetCurrentZoneID() && row.GiveNpcID != 0 && IsSubQuestCheck(row, false)) MarkOf(row.GiveNpcID).SetFollowQuestMark(QUEST_CATEGORY.SUB, row.QuestID, 0);
    }

    public static void QuestExclamationMarkComplete(int questId) { foreach (var mark in mQuestMarkList.Values) mark.Clear(questId); }
    public static void ResetQuestMarkList() => mQuestMarkList.Clear();
}
