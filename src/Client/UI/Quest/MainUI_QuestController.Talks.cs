/*
 * Chooses the dialog an NPC opens, reports that the hero has reached a quest's place, and runs the
 * exchange with the server while he gathers. CallDailog picks one dialog, and QuestTriggerEnter
 * either calls it or sends an advise request. Gathering goes from SendBeginGather to
 * AckBeginGather, then from SendEndGather to AckEndGather, with CancelGather as the way out.
 * ConstQuest.mGatherObjectID ties these steps together: it is set at the start, and 0 means that
 * nothing is being gathered.
 */
namespace Vandor.Client;

// Whom a quest sends me to, what he says, and what I gather on the way.
public sealed partial class MainUI_QuestController
{
    static void Open(int npcEntityId, int dialogId)
    {
        if (PopupDialog.instance.Is(out var popup))
            popup.CallDialog(npcEntityId, dialogId);
    }

    /// <summary>The story's words first, then those of an errand, then his own.</summary>
    public void CallDailog(int npcEntityId)
    {
        // Happens before a dialog is chosen, so open popups close even if this NPC has nothing to
        // say.
        PopupUIMgr.instance.CloseAllPopup();
        if (
            ConstQuest.GetMainQuestProgressInfo() is { } main
            && ObjectiveOf(main) is { } row
            && row.ParameterValue2 == npcEntityId
            && main.quest_progress_type != QUEST_PROGRESS_TYPE.FINISHED
            && ConstQuest.IsQuestLevel(main.quest_id)
        )
            Open(npcEntityId, row.ParameterValue3);
        else if (
            IsSubQuestDialog(npcEntityId, out var dialogId)
            || (dialogId = GExcelTableMgr.EntityNpcTable.TryGetData(npcEntityId)?.DefaultDialogID ?? 0) != 0
        )
            Open(npcEntityId, dialogId);
    }

    /// <summary>
    /// Several sub quests may name the same NPC. The lowest dialog id wins, whatever the order of
    /// the list: 310 and 305 give 305. An id of 0 means no dialog and is skipped.
    /// </summary>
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

    public void QuestTriggerEnter(int entityId)
    {
        if (entityId == 0)
            return;
        // When the main quest asks for this place it takes the event alone: the return below keeps
        // sub quests with the same trigger from being reported.
        if (ConstQuest.GetMainQuestProgressInfo() is { } main && Asks(main, out var row))
        {
            // With a dialog the arrival is not reported from here; only the dialog is opened.
            if (row.QuestObjectiveParameterType3 == (int)eQuestObjectiveParameterType.DialogID)
                CallDailog(entityId);
            else if (row.QuestObjectiveParameterType3 is (int)eQuestObjectiveParameterType.JumpPosition or 0)
            {
                Auto.CancelAutoMode();
                Advise();
            }
            return;
        }
        // A place has no words of its own, so without any it is enough to have come.
        if (ConstQuest.GetProgressQuestList(QUEST_CATEGORY.SUB).Exists(info => Asks(info, out _)))
            Advise();

        // Zone and trigger both have to match. The row is assigned even when the answer is false
        // and may then be null, so it is read only after true.
        bool Asks(QUEST_PROGRESS_INFO info, out TData_QuestObjective row) =>
            (row = ObjectiveOf(info)) is { QuestObjectiveType: (int)eQuestObjectiveType.GoToPosition }
            && row.ParameterValue1 == GetCurrentZoneID()
            && row.ParameterValue2 == entityId;
        void Advise() => GamePacket.instance.SendReq_AdviseQuest(PACKET_REQ_ADVISE_QUEST.ADVISE_TYPE.GO_TO_POSITION, entityId);
    }

    // ---- Gathering

    public void SendBeginGather(long objectId)
    {
        // Set before the answer arrives, because CancelGather and SendEndGather do nothing while
        // the id is 0.
        ConstQuest.mGatherObjectID = objectId;
        GamePacket.instance.SendReq_BeginGather(objectId);
    }

    public void AckBeginGather(long objectId)
    {
        // The world may have changed since the request: the hero can be gone or unable to move,
        // the object or its mark missing. Then the server is told through CancelGather, provided
        // an id is still held.
        if (
            GetCurrentPlayer() == null
            || !GetCurrentPlayer().IsState_CanMove()
            || !NetObjectMgr.instance.FindEntityFromAllObjects(objectId).Is(out BaseGather thing)
            || thing.GatherData is not { } row
            || !ConstQuest.mDicShowGatherMark.TryGetValue(objectId, out var mark)
            || mark == null
        )
        {
            CancelGather();
            return;
        }
        GetCurrentPlayer().MyPlayerController.FSM_ChangeState(eAIEntityState.Gather, 0);
        // GatherRate is 1 minus the form's GatheringSpeed, but at least 0.5. With a CastTime of 4,
        // a speed of 0.3 gives 2.8 and a speed of 0.8 gives 2, not 0.8.
        mark.Get<GatherMark>().BeginGather(GatherRate() * row.CastTime);
        GetCurrentPlayer().SetRotToTarget(thing.Pos);
    }

    /// <summary>Some shapes have quicker hands.</summary>
    static float GatherRate() =>
        GetCurrentPlayer()._modelChangeformType == eChangeformType.NPC
        && GetCurrentPlayer()._itemInfoChangeform is { } form
        && GExcelTableMgr.ItemChangeformLevelTable.TryGetData(form.item_id, form.equipment_level) is { } level
            ? Math.Max(0.5f, 1 - level.GatheringSpeed)
            : 1;

    public void SendEndGather()
    {
        // The id is kept until AckEndGather, so giving up in between still reaches the server.
        if (ConstQuest.mGatherObjectID != 0)
            GamePacket.instance.SendReq_EndGather(ConstQuest.mGatherObjectID, false);
    }

    public void AckEndGather()
    {
        // Cleared before the hero is looked at, so the id doesn't linger if he is gone or no
        // longer gathers.
        ConstQuest.mGatherObjectID = 0;
        if (GetCurrentPlayer() == null || !GetCurrentPlayer().IsState_Gather())
            return;
        GetCurrentPlayer().MyPlayerController.PlayState_Idle();
        // Only a move towards something to gather is done with now; other commands go on.
        if (Auto.IsAutoCommand_Move() && Auto.currentCommand.targetEntityType == eEntityType.Gather)
            Auto.CancelAutoCommand();
    }

    /// <summary>Given up, by the server or by whoever walks away.</summary>
    public void CancelGather()
    {
        // Makes a second call harmless: no request goes out twice for the same object.
        if (ConstQuest.mGatherObjectID == 0)
            return;
        // Needs the id, so it is sent before the id is cleared. The true marks it as given up,
        // where SendEndGather passes false.
        GamePacket.instance.SendReq_EndGather(ConstQuest.mGatherObjectID, true);
        ConstQuest.GatherCancel();
        ConstQuest.mGatherObjectID = 0;
        if (GetCurrentPlayer() != null && GetCurrentPlayer().IsState_Gather())
            GetCurrentPlayer().MyPlayerController.PlayState_Idle();
    }

    static void GatherHUDRefresh()
    {
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity.Is(out BaseGather gather))
                gather.Refresh_NameHUDCheck();
    }
}
