/*
 * Turns the placement rows of the zone into entities and takes them away again. The preload
 * routine calls InitDisposeObject, which gives Place a list of rows and a creating function for
 * each kind. Place notes the entity in its row and registers it with LocalObjectMgr.
 * DeSpawnLocalObjectsCaching finds the entities through those same rows, so it must run before
 * ClearAll or LoadData replaces them.
 */
namespace Vandor.Client;

// Creates the entities that only the client knows: triggers, barriers and areas. NPCs and gates are created when my hero comes near them.
public sealed partial class ZoneDisposeDataMgr
{
    /// <summary>Creates all that don't exist yet. An invalid row is skipped.</summary>
    public void InitDisposeObject()
    {
        Place(
            Triggers,
            row =>
            {
                if (GameUtilCore.CreateTrigger(row.EntityID, row.Position, row.Rotation, row.Scale).Is(out var trigger))
                    trigger.SetBaseTrigger(row);
                return trigger;
            }
        );
        Place(
            NavBlockingVolumes,
            row =>
            {
                if (GameUtilCore.CreateNavBlocking(row.EntityID, row.Position, row.Rotation, row.Scale).Is(out var barrier))
                {
                    // FieldMapBlockMgr knows the barrier by the row's DisposeID until
                    // DeSpawnLocalObjectsCaching calls CleanUp.
                    barrier._disposeID = row.DisposeID;
                    FieldMapBlockMgr.instance.AddData(row.DisposeID, barrier.Owner, barrier.Transform);
                }
                return barrier;
            }
        );
        Place(SafetyZones, GameUtilCore.CreateSafetyVolume);
        Place(
            QuestTriggers,
            row =>
            {
                if (GameUtilCore.CreateQuestTrigger(row).Is(out var trigger))
                    LinkToQuest(trigger);
                return trigger;
            }
        );
    }

    static void Place<T>(List<T> rows, Func<T, BaseEntity> make)
        where T : TData_DisposeBase
    {
        foreach (var row in rows)
        {
            // The row already has its entity. Thanks to this test, a repeated InitDisposeObject
            // fills gaps and makes no duplicates.
            if (row.IsVisible)
                continue;
            // The try is inside the loop so that one bad row is logged and the next still gets its
            // turn. Running out of memory is not caught and ends the loop.
            try
            {
                // The row stays unmarked if nothing was created, so a later call tries it again.
                if (!make(row).Is(out var entity))
                    continue;
                (row.Placed, row.IsVisible) = (entity, true);
                // The row is marked before this call. If registering throws, the entity can still
                // be found for removal and isn't created twice.
                LocalObjectMgr.instance.AddEntity(entity);
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                GLog.LogError($"{row.EntityType} {row.DisposeID} can't be placed: {error}");
            }
        }
    }

    /// <summary>Connects the trigger to the quest objective that leads here, for my hero's class.</summary>
    static void LinkToQuest(BaseQuestTrigger trigger)
    {
        // The trigger comes from a pool and may still know another quest.
        (trigger.mQuestID, trigger.mObjectiveIndex, trigger.mQuestLevel) = (0, 0, 0);
        // The first row that passes all tests wins. If none does, or the table has no list for
        // this zone and class, the trigger keeps its zeros.
        foreach (var row in GExcelTableMgr.QuestTriggerTable.TryGetDataList(GetCurrentZoneID(), GetCurrentPlayerClassId_Int()) ?? [])
        {
            if (
                row.QuestTriggerID != trigger._entityId
                || GExcelTableMgr.QuestObjectiveTable.GetData(row.QuestID, row.QuestObjectiveIndex) is not { } objective
                || !GExcelTableMgr.QuestTable.GetData(row.QuestID, out var quest)
            )
                continue;
            // Read this as (IsPhaseChange != 0) != IsPhaseChange(). A row with 1 is skipped while
            // the method returns false, and a row with 0 while it returns true.
            if (objective.IsPhaseChange != 0 != GUtilCore.IsPhaseChange())
                continue;
            (trigger.mQuestID, trigger.mObjectiveIndex, trigger.mQuestLevel) = (row.QuestID, row.QuestObjectiveIndex, quest.QuestLevel);
            return;
        }
    }

    /// <summary>Removes all placed entities and clears the lists.</summary>
    public void DeSpawnLocalObjectsCaching()
    {
        // Place doesn't handle NPCs and gates, so they go through their own DespawnEntity instead
        // of the two removal calls below.
        foreach (var row in NPCs.Concat<TData_DisposeBase>(Portals))
            if ((row.Placed as BaseEntity).Is(out BaseEntity entity))
                entity.DespawnEntity();
        foreach (var row in QuestTriggers.Concat<TData_DisposeBase>(SafetyZones).Concat(Triggers).Concat(NavBlockingVolumes))
        {
            if (!row.IsVisible || !(row.Placed as BaseEntity).Is(out BaseEntity entity))
                continue;
            LocalObjectMgr.instance.RemoveEntity(entity);
            SpawnerMgr.DeSpawn(entity.Owner);
        }
        FieldMapBlockMgr.instance.CleanUp();
        // This comes last, because it drops the rows through which both loops reach their
        // entities.
        ClearAll();
    }

    public void NPCHUDSetActive(bool bActive)
    {
        // Reaches just the NPCs that are placed now and have a name HUD; one that appears later
        // isn't affected by this call.
        foreach (var row in NPCs)
            if (row.IsVisible && (row.Placed as BaseEntity).Is(out BaseEntity npc) && npc._nameHUD != null)
                npc._nameHUD.SetInPicture(bActive);
    }

    /// <summary>An NPC's title in green, and his name below it.</summary>
    public static string GetNPCHUDName(int entityId) =>
        GExcelTableMgr.EntityTable.GetData(entityId, out var row)
            ? $"[00ff00]{GetLanguageText(row.Title)}\n[ffffff]{GetLanguageText(row.Name)}"
            : "[ffffff]NPC 아냐";
}
