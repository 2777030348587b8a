/*
 * Handles talking and gathering on request, and plays the main quest when auto play is on.
 * Gathering is an exchange with the server: SendBeginGather asks, Gather starts the timed work on
 * the answer, and either Work or StopGathering reports the end; _gathering holds the object
 * throughout. OnUpdate thinks at intervals and does the first thing that applies: page through a
 * dialogue, wait for gathering, take a finished quest, and otherwise wear better equipment and let
 * Follow set the auto mode for the current objective.
 */
namespace Vandor.Client;

/// <summary>What one does with people and things: talking, gathering, and following the story by itself.</summary>
public sealed class QuestMgr : MonoSingleton<QuestMgr>
{
    const float Reach = 12, ThinkEvery = 0.4f, ReadTime = 0.9f;

    /// <summary>
    /// The object being gathered, 0 for none. It is set with the request, before the server has
    /// answered.
    /// </summary>
    long _gathering;
    float _thinkAt;
    /// <summary>
    /// Number of items at the last search for better equipment. No list has -1 items, so the first
    /// search takes place.
    /// </summary>
    int _worn = -1;

    static BasePlayer Me => ConstUtil.GetCurrentPlayer();
    static AutoPlayMgr Auto => AutoPlayMgr.instance;
    public static bool IsGathering => IsCreated() && instance._gathering != 0;
    /// <summary>How much of the gathering is done, 0 to 1.</summary>
    public float GatherProgress { get; private set; }

    /// <summary>Walks to somebody or something and does what one does there. False when there is nothing to do with it.</summary>
    public static bool Approach(BaseEntity entity)
    {
        if (entity == null || entity._entityType is not (eEntityType.NPC or eEntityType.Gather or eEntityType.Portal)) return false;
        // A gate is only a place to walk to, so it gets no entity ID. Other entities are named by
        // ID, and by object ID only if the server synchronizes them.
        if (entity._entityType == eEntityType.Portal) Auto.SetJourneyMode(eAutoCommandType.Move, ConstUtil.GetCurrentZoneID(), 0, entity.Pos);
        else Auto.SetJourneyModeToObject(eAutoCommandType.Move, ConstUtil.GetCurrentZoneID(), entity._entityId, entity.IsNetSyncEntity ? entity._objectId : 0, entity.Pos);
        return true;
    }

    /// <summary>Whatever is nearest: a talk, a plant, a gate.</summary>
    public static void Interact()
    {
        if (Me == null || Me.IsDead() || PopupDialog.IsOpen) return;
        // If nothing is in reach, MinBy gives null for the empty sequence, and Approach turns that
        // down.
        Approach(LocalObjectMgr.instance._allEntityGroup.Concat(NetObjectMgr.instance.objectCaching).Where(entity => entity != null && entity._entityType is eEntityType.NPC or eEntityType.Gather or eEntityType.Portal
            && ConstUtil.IsInnerDistance(Me.Pos, entity.Pos, Reach)).MinBy(entity => ConstUtil.GetDistanceNoY(Me.Pos, entity.Pos)));
    }

    // ---- Talking

    public static void CallDailog(int npcEntityId)
    {
        if (Me == null || Me.IsDead() || !LocalObjectMgr.instance.SearchEntity(npcEntityId, Me.Pos, 5).Is(out DevNPC npc)) return;
        Me.SetRotToTarget(npc.Pos);
        npc.Talk(Me);
        var objective = CurrentObjective();
        var asked = IsTalkWith(objective, npcEntityId);
        // The quest's dialogue takes precedence over the NPC's usual one; an NPC without a table
        // row gives 0.
        var dialog = asked ? objective.ParameterValue3 : GExcelTableMgr.EntityNpcTable.TryGetData(npcEntityId)?.DefaultDialogID ?? 0;
        // Whether the quest asked for this talk is settled when the dialogue opens, so the
        // callback doesn't depend on what the objective is by then.
        PopupDialog.Open(dialog, () => { if (asked) ConstQuest.ObjectiveDialogCompleteCheck(QUEST_CATEGORY.MAIN, npcEntityId); }, asked ? 0 : npcEntityId);
    }

    /// <summary>
    /// For this type of objective, ParameterValue2 is the NPC and ParameterValue3 the dialogue. A
    /// null objective gives false.
    /// </summary>
    public static bool IsTalkWith(TData_QuestObjective objective, int npcId) => objective is { QuestObjectiveType: (int)eQuestObjectiveType.TalkToNPC } && objective.ParameterValue2 == npcId;

    /// <summary>What the main quest asks for now; null when it is done or there is none.</summary>
    public static TData_QuestObjective CurrentObjective() =>
        ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.WORK } info ? GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) : null;

    // ---- Gathering

    public static void SendBeginGather(long objectId)
    {
        // IsGathering is already true while the answer is awaited, so a second request can't
        // replace the first.
        if (Me == null || Me.IsDead() || IsGathering || !NetObjectMgr.instance.GetEntityByObjectId(objectId).Is(out var thing)) return;
        Me.SetRotToTarget(thing.Pos);
        instance._gathering = objectId;
        GamePacket.instance.SendReq_BeginGather(objectId);
    }

    /// <summary>The server lets me: the work takes its time.</summary>
    public void Gather(long objectId)
    {
        // An answer for another object, or for one that has vanished, cancels the gathering in
        // progress. If there is none, StopGathering does nothing.
        if (_gathering != objectId || !NetObjectMgr.instance.GetEntityByObjectId(objectId).Is(out BaseGather thing)) { StopGathering(); return; }
        // A repeated answer restarts the work; otherwise two routines would run and each report an
        // end.
        StopAllRoutines();
        Me.MyPlayerController.FSM_ChangeState(eAIEntityState.Gather, 0);
        StartRoutine(Work(thing.GatherData?.CastTime ?? 2));
    }

    IEnumerator Work(float seconds)
    {
        // With 2 seconds, progress is 0.25 after half a second. With 0 the loop is skipped, so
        // nothing is divided by zero.
        for (var since = Clock.Time; Clock.Time < since + seconds;)
        {
            GatherProgress = (Clock.Time - since) / seconds;
            yield return null;
        }
        // The ID is kept for the packet, because the field is reset first. A StopGathering during
        // the calls below then finds nothing to cancel.
        var id = _gathering;
        (_gathering, GatherProgress) = (0, 0);
        GamePacket.instance.SendReq_EndGather(id, false);
        // He may have entered another state in the meantime, which must not be cut short.
        if (Me != null && Me.IsState_Gather()) Me.MyPlayerController.PlayState_Idle();
    }

    /// <summary>Walking away or fighting ends it without a find.</summary>
    public static void StopGathering()
    {
        if (!IsGathering) return;
        var it = instance;
        // The routine has to end first, or it would later report a finished gathering as well. The
        // flag true in the packet marks a cancelled one.
        it.StopAllRoutines();
        GamePacket.instance.SendReq_EndGather(it._gathering, true);
        (it._gathering, it.GatherProgress) = (0, 0);
    }

    // ---- The story by itself

    public static void ToggleAuto() => Auto._autoBtnMgr.OnClick_AI_Play(!Auto._autoBtnMgr.IsAutoPlay(), false);

    protected override void OnUpdate()
    {
        if (Me == null || Me.IsDead() || !Globals.isEnteredZone || Clock.Time < _thinkAt) return;
        _thinkAt = Clock.Time + ThinkEvery;
        // Stands before the check for auto play, so it also runs when the player acts himself.
        ItemActions.DrinkInTime();
        if (!Auto._autoBtnMgr.IsAutoPlay()) return;
        // One step of the dialogue per 0.9 seconds, so that the text can be read.
        if (PopupDialog.IsOpen) { PopupDialog.Advance(); _thinkAt = Clock.Time + ReadTime; return; }
        if (IsGathering) return;
        // Must come before Follow: a finished quest has no current objective, and Follow would
        // send the hero to fight instead.
        if (ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.FINISHED } done) { PopupQuestComplete.Take(done); _thinkAt = Clock.Time + 1; return; }
        WearBetter();
        Follow();
    }

    static void Follow()
    {
        // Without an objective he fights, unless some auto mode is already running.
        if (CurrentObjective() is not { } objective) { if (!Auto.IsAutoMode()) Auto.SetAutoMode(eAutoMode.War); return; }
        var (zone, id) = (objective.ParameterValue1, objective.ParameterValue2);
        // The same command is already being carried out; setting it again at each thought would
        // restart it.
        if (Auto.IsAutoMode(eAutoMode.Quest) && Auto.refrenceCommand.targetEntityId == id && Auto.refrenceCommand.targetZoneId == zone) return;
        var type = (eQuestObjectiveType)objective.QuestObjectiveType switch { eQuestObjectiveType.KillMonster => eAutoCommandType.Battle, eQuestObjectiveType.TalkToNPC => eAutoCommandType.Action, _ => eAutoCommandType.Move };
        // A position to reach is a quest trigger and is looked up as such; other targets come from
        // the zone's map data. If that has no place for the ID, nothing is set and the next
        // thought tries again.
        if (objective.QuestObjectiveType == (int)eQuestObjectiveType.GoToPosition) Auto.SetQuestMode(type, zone, id, ZoneDisposeDataMgr.instance.GetZoneDisposePos(eEntityType.QuestTrigger, id));
        else if (ConstMinimap.GetZoneInfo(zone) is { } map && map.GetEntiyPosAndRot(id, out var place, out _)) Auto.SetQuestMode(type, zone, id, place);
    }

    // A new piece that is better than what I wear goes on at once.
    void WearBetter()
    {
        // The list is searched only when its length has changed, and a search puts on one piece at
        // most.
        if (_worn == ConstItem.GetCurrentItemList().Count) return;
        _worn = ConstItem.GetCurrentItemList().Count;
        // An empty place counts as worse than any piece, and a worn piece without a table row as
        // 0. Equal values don't lead to a change: with 10 worn, 10 stays in the bag and 11 goes
        // on.
        foreach (var item in ConstItem.GetCurrentItemList())
            if (item.symboliclink_info_list.Count == 0 && GExcelTableMgr.ItemEquipmentTable.TryGetData(item.item_id) is { } row && GExcelTableMgr.ItemTable.TryGetData(item.item_id) is { } data && ConstItem.CheckItemRequirement(data)
                && (ConstItem.GetItemInfoByEquipmentType(row.EquipmentType) is not { } worn || (GExcelTableMgr.ItemEquipmentTable.TryGetData(worn.item_id)?.MainStatValue ?? 0) < row.MainStatValue))
            {
                GamePacket.instance.SendReq_AttachEquipmentItem(item.serial_number);
                return;
            }
    }
}
