namespace Vandor.Client;

/// <summary>What one does with people and things: talking, gathering, and knowing where a quest leads.</summary>
public sealed class QuestMgr : MonoSingleton<QuestMgr>
{
    const float TalkDistance = 2.4f, GatherDistance = 1.5f, Reach = 12;

    long _gathering;

    static BasePlayer Me => NetObjectMgr.MyPlayer;
    static BasePlayerController Will => Me == null ? null : Me.Get<BasePlayerController>();
    public static bool IsGathering => IsCreated() && instance._gathering != 0;
    /// <summary>How much of the gathering is done, 0 to 1.</summary>
    public float GatherProgress { get; private set; }

    /// <summary>Walks to somebody or something and does what one does there. False when there is nothing to do with it.</summary>
    public static bool Approach(BaseEntity entity)
    {
        if (entity == null || !Will.Is(out var will)) return false;
        switch (entity)
        {
            case BaseNPC npc when !npc.IsMonster: will.MoveTo(npc.Pos, TalkDistance, () => Talk(npc)); return true;
            case BaseGather thing: will.MoveTo(thing.Pos, GatherDistance, () => BeginGather(thing)); return true;
            case BasePortal portal: will.MoveTo(portal.Pos); return true;
            default: return false;
        }
    }

    /// <summary>Whatever is nearest: a talk, a plant, a gate.</summary>
    public static void Interact()
    {
        if (Me == null || Me.IsDead || PopupDialog.IsOpen) return;
        Approach(NetObjectMgr.instance.Placed.Concat(NetObjectMgr.instance.All).Where(entity => entity.Is(out BaseGather _) || entity.Is(out BasePortal _) || entity.Is(out BaseNPC npc) && !npc.IsMonster).Where(entity => entity != null
            && ConstUtil.IsInnerDistance(Me.Pos, entity.Pos, Reach)).MinBy(entity => ConstUtil.GetDistanceNoY(Me.Pos, entity.Pos)));
    }

    // ---- Talking

    static void Talk(BaseNPC npc)
    {
        if (npc == null || Me == null || Me.IsDead) return;
        Me.LookTo(npc.Pos);
        npc.Talk(Me);
        var objective = CurrentObjective();
        var asked = IsTalkWith(objective, npc._entityId);
        var dialog = asked ? objective.ParameterValue3 : GExcelTableMgr.EntityNpcTable.TryGetData(npc._entityId)?.DefaultDialogID ?? 0;
        PopupDialog.Open(dialog, () => { if (asked) ConstQuest.ObjectiveDialogCompleteCheck(QUEST_CATEGORY.MAIN, npc._entityId); }, asked ? 0 : npc._entityId);
    }

    public static bool IsTalkWith(TData_QuestObjective objective, int npcId) => objective is { QuestObjectiveType: (int)eQuestObjectiveType.TalkToNPC } && objective.ParameterValue2 == npcId;

    /// <summary>What the main quest asks for now; null when it is done or there is none.</summary>
    public static TData_QuestObjective CurrentObjective() =>
        ConstQuest.GetMainQuestProgressInfo() is { quest_progress_type: QUEST_PROGRESS_TYPE.WORK } info ? GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) : null;

    // ---- Gathering

    static void BeginGather(BaseGather thing)
    {
        if (thing == null || Me == null || Me.IsDead || IsGathering) return;
        Me.LookTo(thing.Pos);
        instance._gathering = thing._objectId;
        GamePacket.instance.SendReq_BeginGather(thing._objectId);
    }

    /// <summary>The server lets me: the work takes its time.</summary>
    public void Gather(long objectId)
    {
        if (_gathering != objectId || !NetObjectMgr.instance.Find(objectId).Is(out BaseGather thing)) { StopGathering(); return; }
        StopAllRoutines();
        StartRoutine(Work(thing.GatherData?.CastTime ?? 2));
    }

    IEnumerator Work(float seconds)
    {
        Me.Act("Gather", seconds);
        for (var since = Clock.Time; Clock.Time < since + seconds;)
        {
            GatherProgress = (Clock.Time - since) / seconds;
            yield return null;
        }
        var id = _gathering;
        (_gathering, GatherProgress) = (0, 0);
        GamePacket.instance.SendReq_EndGather(id, false);
    }

    /// <summary>Walking away or fighting ends it without a find.</summary>
    public static void StopGathering()
    {
        if (!IsGathering) return;
        var it = instance;
        it.StopAllRoutines();
        GamePacket.instance.SendReq_EndGather(it._gathering, true);
        (it._gathering, it.GatherProgress) = (0, 0);
        if (Me != null) Me.EndAct();
    }
}
