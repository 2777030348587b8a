namespace Vandor.Client;

// Objectives that are a place.
public static partial class ConstQuest
{
    const int Nothing = 0, ADialog = 3, AJump = 11;

    /// <summary>I have come where a quest may want me: it has something to say there, or it is content.</summary>
    public static void QuestTriggerEnter(int entityId)
    {
        if (entityId == 0) return;
        if (Find(QUEST_CATEGORY.MAIN) is { } main)
        {
            if (main.QuestObjectiveParameterType3 is Nothing or AJump)
            {
                AutoPlayMgr.instance.CancelAutoMode();
                Arrive();
            }
            else if (main.QuestObjectiveParameterType3 == ADialog) Speak(QUEST_CATEGORY.MAIN, main);
        }
        else if (Find(QUEST_CATEGORY.SUB) is { } sub) { if (sub.ParameterValue3 != 0) Arrive(); else Speak(QUEST_CATEGORY.SUB, sub); }

        TData_QuestObjective Find(QUEST_CATEGORY category)
        {
            foreach (var info in GetProgressQuestList(category))
                if (ObjectiveOf(info) is { QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition } row && row.ParameterValue1 == ConstUtil.GetCurrentZoneID() && row.ParameterValue2 == entityId) return row;
            return null;
        }
        void Arrive() => GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
        void Speak(QUEST_CATEGORY category, TData_QuestObjective row) => PopupDialog.Open(row.ParameterValue3, () => ObjectiveDialogCompleteCheck(category, entityId), 0);
    }
}
