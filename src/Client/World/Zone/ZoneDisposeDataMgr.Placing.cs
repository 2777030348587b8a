namespace Vandor.Client;

// What only this game knows of: triggers, barriers and areas. Townsfolk and gates come and go with the zone's sweep.
public sealed partial class ZoneDisposeDataMgr
{
    /// <summary>Places what isn't placed yet. A row that can't be costs only itself.</summary>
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
            if (row.IsVisible)
                continue;
            try
            {
                if (!make(row).Is(out var entity))
                    continue;
                (row.Placed, row.IsVisible) = (entity, true);
                LocalObjectMgr.instance.AddEntity(entity);
            }
            catch (Exception error) when (error is not OutOfMemoryException)
            {
                GLog.LogError($"{row.EntityType} {row.DisposeID} can't be placed: {error}");
            }
        }
    }

    /// <summary>The objective of my class for which one has to come here.</summary>
    static void LinkToQuest(BaseQuestTrigger trigger)
    {
        foreach (var row in GExcelTableMgr.QuestTriggerTable.TryGetDataList(GetCurrentZoneID(), GetCurrentPlayerClassId_Int()) ?? [])
        {
            if (
                row.QuestTriggerID != trigger._entityId
                || GExcelTableMgr.QuestObjectiveTable.GetData(row.QuestID, row.QuestObjectiveIndex) is not { } objective
                || !GExcelTableMgr.QuestTable.GetData(row.QuestID, out var quest)
            )
                continue;
            if (objective.IsPhaseChange != 0 != GUtilCore.IsPhaseChange())
                continue;
            (trigger.mQuestID, trigger.mObjectiveIndex, trigger.mQuestLevel) = (row.QuestID, row.QuestObjectiveIndex, quest.QuestLevel);
            return;
        }
    }

    /// <summary>Everything that was placed goes, and the lists are empty.</summary>
    public void DeSpawnLocalObjectsCaching()
    {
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
        ClearAll();
    }

    public void NPCHUDSetActive(bool bActive)
    {
        foreach (var row in NPCs)
            if (row.IsVisible && (row.Placed as BaseEntity).Is(out BaseEntity npc) && npc._nameHUD != null)
                npc._nameHUD.SetInPicture(bActive);
    }

    /// <summary>What he does in green, and who he is.</summary>
    public static string GetNPCHUDName(int entityId) =>
        GExcelTableMgr.EntityTable.GetData(entityId, out var row)
            ? $"[00ff00]{GetLanguageText(row.Title)}\n[ffffff]{GetLanguageText(row.Name)}"
            : "[ffffff]NPC 아냐";
}
