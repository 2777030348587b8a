/*
 * Keeps one pooled QuestMark per NPC ID and hands it the quests that concern that NPC. Both Show
 * methods pick NPC and quest from the tables and pass them to Mark, which spawns the mark if
 * needed and records the quest on it. After a change of zone, ShowMainQuestExclamationMark has to
 * run before ShowSubQuestExclamationMark, since it clears the old marks and would otherwise remove
 * the fresh ones too.
 */
namespace Vandor.Client;

/// <summary>Places the exclamation marks above the NPCs of the current zone.</summary>
public static class QuestMarks
{
    static readonly Dictionary<int, QuestMark> mQuestMarkList = [];
    static int mQuestZoneID;

    static void ForgetHero()
    {
        mQuestMarkList.Clear();
        mQuestZoneID = 0;
    }

    public static QuestMark GetQuestMark(int npcId) => mQuestMarkList.GetValueOrDefault(npcId);

    static void Mark(QUEST_CATEGORY category, int npcId, int questId, int objectiveIndex)
    {
        var npc = ZoneDisposeDataMgr.instance.NPCs.Find(row => row.EntityID == npcId);
        if (npc == null || SpawnerMgr.instance == null)
            return;
        // An NPC with several quests shares one mark. A failed spawn stores nothing, so a later
        // call tries again.
        if (!mQuestMarkList.TryGetValue(npcId, out var mark) || mark == null)
        {
            UISpawn.Register(eSpawnPoolType.UI_QuestMark, "QuestMark", 10, null, grows: true);
            var made = SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_QuestMark), TEMP_SPAWN_POS);
            if (made == null)
                return;
            mQuestMarkList[npcId] = mark = made.Get<QuestMark>();
        }
        mark.SetFollowQuestMark(category, npc, questId, objectiveIndex);
    }

    /// <summary>Marks the NPC that the main quest sends the hero to, if he is in this zone. Clears all marks after a change of
    /// zone.</summary>
    public static void ShowMainQuestExclamationMark()
    {
        var zone = GetCurrentZoneID();
        if (mQuestZoneID != zone)
            ResetQuestMarkList();
        mQuestZoneID = zone;
        if (
            ConstQuest.GetMainQuestProgressInfo() is not { quest_id: not 0 } main
            || GExcelTableMgr.QuestObjectiveTable.GetData(main.quest_id, main.quest_objective_index) is not { } objective
        )
            return;
        // For this type of objective the first parameter is the zone and the second the NPC.
        if (objective.QuestObjectiveType == (int)eQuestObjectiveType.TalkToNPC && objective.ParameterValue1 == zone)
            Mark(QUEST_CATEGORY.MAIN, objective.ParameterValue2, main.quest_id, main.quest_objective_index);
    }

    /// <summary>Marks the NPCs that offer side quests for my hero.</summary>
    public static void ShowSubQuestExclamationMark()
    {
        // Room for another quest is not tested here; QuestMark tests it at each of its checks.
        foreach (var row in GExcelTableMgr.QuestSubTable.arrayData)
            if (row.ZoneID == GetCurrentZoneID() && row.GiveNpcID != 0 && ConstQuest.IsSubQuestCheck(row, false))
                Mark(QUEST_CATEGORY.SUB, row.GiveNpcID, row.QuestID, 0);
    }

    /// <summary>
    /// Only removes entries; a mark left without any hides itself at its next check.
    /// </summary>
    public static void QuestExclamationMarkComplete(int questId)
    {
        foreach (var mark in mQuestMarkList.Values)
            if (mark != null)
                mark.Clear(questId);
    }

    public static void ResetQuestMarkList()
    {
        foreach (var mark in mQuestMarkList.Values)
        {
            if (mark == null)
                continue;
            // Emptied before it goes back to the pool, so that reuse for another NPC does not
            // start with old quests.
            mark.Clear();
            SpawnerMgr.DeSpawn(mark.Owner);
        }
        mQuestMarkList.Clear();
    }
}
