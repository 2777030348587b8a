namespace Vandor.Client;

// NPCs and positions to which a quest leads.
public static partial class QuestFollow
{
    /// <summary>Opens a dialogue with an NPC: that of the main quest comes first, then that of a side quest, then the NPC's own.</summary>
    public static void CallDailog(int npcEntityId)
    {
        if (
            ConstQuest.GetMainQuestProgressInfo() is { } main
            && ObjectiveOf(main) is { } row
            && row.ParameterValue2 == npcEntityId
            && main.quest_progress_type != QUEST_PROGRESS_TYPE.FINISHED
            && ConstQuest.IsQuestLevel(main.quest_id)
        )
        {
            // A quest that isn't accepted yet must be accepted first, or its dialogue wouldn't count. At a fork the player chooses.
            if (main.quest_progress_type == QUEST_PROGRESS_TYPE.CLOSED)
                TakeStory(main);
            if (main.branch_quest_list.Count < 2)
                Screen.Talk(npcEntityId, row.ParameterValue3);
        }
        else if (IsSubQuestDialog(npcEntityId, out var dialogId))
            Screen.Talk(npcEntityId, dialogId);
        else
            Screen.Talk(npcEntityId, GExcelTableMgr.EntityNpcTable.TryGetData(npcEntityId)?.DefaultDialogID ?? 0);
    }

    static bool IsSubQuestDialog(int npcEntityId, out int dialogId)
    {
        dialogId = 0;
        foreach (var info in ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB))
            if (
                info.quest_progress_type == QUEST_PROGRESS_TYPE.WORK
                && ObjectiveOf(info) is { ParameterValue3: not 0 } row
                && row.ParameterValue2 == npcEntityId
                && (dialogId == 0 || row.ParameterValue3 < dialogId)
            )
                dialogId = row.ParameterValue3;
        return dialogId != 0;
    }

    /// <summary>Handles my hero's arrival in an area that a quest may have as its goal.</summary>
    public static void QuestTriggerEnter(int entityId)
    {
        if (ConstDungeon.IsDungeon(GetCurrentZoneID()))
        {
            MyDungeon.QuestTriggerEnter(entityId);
            return;
        }
        if (entityId == 0)
            return;
        if (ConstQuest.GetMainQuestProgressInfo() is { } main && Asks(main, out var row))
        {
            if (row.QuestObjectiveParameterType3 == (int)eQuestObjectiveParameterType.DialogID)
                CallDailog(entityId);
            else if (row.QuestObjectiveParameterType3 is (int)eQuestObjectiveParameterType.JumpPosition or 0)
            {
                // Pause auto play for what the quest does next, such as a teleport. Following this quest goes on afterwards; another one
                // would lead my hero away.
                if (ConstQuest.mAutoQuestID == main.quest_id)
                    Auto.SetAutoMode(eAutoMode.None);
                else
                    Auto.CancelAutoMode();
                Advise();
            }
            return;
        }
        // For a side quest, arriving is enough, since an area has no dialogue.
        if (ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Exists(info => Asks(info, out _)))
            Advise();

        bool Asks(QUEST_PROGRESS_INFO info, out TData_QuestObjective row) =>
            (row = ObjectiveOf(info)) is { QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition }
            && row.ParameterValue1 == GetCurrentZoneID()
            && row.ParameterValue2 == entityId;
        void Advise() => GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
    }
}
