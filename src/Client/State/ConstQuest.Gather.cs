/*
 * Keeps at most one mark per object in mDicShowGatherMark, by object id. ShowGatherEnterEvent
 * spawns and stores it, and ShowGatherExitEvent removes and despawns it. GatherCancel finds the
 * mark of mGatherObjectID through GatherMarkOf and does nothing if there is none.
 */
namespace Vandor.Client;

// Things that can be gathered from where I stand, each under its mark.
public static partial class ConstQuest
{
    public static Dictionary<long, SceneObject> mDicShowGatherMark { get; } = [];

    static GatherMark GatherMarkOf(long objectId) =>
        mDicShowGatherMark.TryGetValue(objectId, out var mark) && mark != null ? mark.Get<GatherMark>() : null;

    public static void GatherCancel()
    {
        if (GatherMarkOf(mGatherObjectID).Is(out var mark))
            mark.GatherCancel();
    }

    /// <summary>Some things are only there for whom a quest asks for them.</summary>
    public static void ShowGatherEnterEvent(BaseEntity other)
    {
        // With IsActivateOnQuest at 0 the quests aren't searched, so such a thing is marked for
        // everybody.
        if (
            GExcelTableMgr.EntityGatherTable.TryGetData(other._entityId) is not { } gather
            || gather.IsActivateOnQuest != 0 && !IsWantedHere(other._entityId)
        )
            return;
        // A second enter would overwrite the entry and lose the only reference kept here to the
        // old mark, so that one is despawned first.
        ShowGatherExitEvent(other);
        var mark = SpawnerMgr.instance.Spawn(nameof(eSpawnPoolType.UI_GatherMark), TEMP_SPAWN_POS);
        if (mark == null)
            return;
        mark.Get<GatherMark>().ShowGather(other.Owner, other._entityId, other._objectId, true);
        mDicShowGatherMark[other._objectId] = mark;
    }

    public static void ShowGatherExitEvent(BaseEntity other)
    {
        if (mDicShowGatherMark.Remove(other._objectId, out var mark))
            SpawnerMgr.DeSpawn(mark);
    }

    /// <summary>
    /// Looks only at the current objective of each quest in progress: its first parameter must be
    /// this zone, its second the entity.
    /// </summary>
    static bool IsWantedHere(int entityId)
    {
        foreach (var info in GetProgressQuestList())
            if (
                GExcelTableMgr.QuestObjectiveTable.TryGetData(info.quest_id, info.quest_objective_index) is { } row
                && row.ParameterValue1 == GetCurrentZoneID()
                && row.ParameterValue2 == entityId
            )
                return true;
        return false;
    }
}
