namespace Vandor.Client;

// Whom a quest sends me to, and where.
public static partial class QuestFollow
{
    /// <summary>The story's words first, then those of an errand, then his own.</summary>
    public static void CallDailog(int npcEntityId)
    {
        if (
            ConstQuest.GetMainQuestProgressInfo() is { } main
            && ObjectiveOf(main) is { } row
            && row.ParameterValue2 == npcEntityId
            && main.quest_progress_type != QUEST_PROGRESS_TYPE.FINISHED
            && ConstQuest.IsQuestLevel(main.quest_id)
        )
            Screen.Talk(npcEntityId, row.ParameterValue3);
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
                ObjectiveOf(info) is { ParameterValue3: not 0 } row
                && row.ParameterValue2 == npcEntityId
                && (dialogId == 0 || row.ParameterValue3 < dialogId)
            )
                dialogId = row.ParameterValue3;
        return dialogId != 0;
    }

    /// <summary>I have come where a quest may want me.</summary>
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
                // He stands still for what comes now, and follows his quest again after it.
                Auto.SetAutoMode(eAutoMode.None);
                Advise();
            }
            return;
        }
        // A place has no words of its own, so without any it is enough to have come.
        if (ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Exists(info => Asks(info, out _)))
            Advise();

        bool Asks(QUEST_PROGRESS_INFO info, out TData_QuestObjective row) =>
            (row = ObjectiveOf(info)) is { QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition }
            && row.ParameterValue1 == GetCurrentZoneID()
            && row.ParameterValue2 == entityId;
        void Advise() => GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
    }
}
