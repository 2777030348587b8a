/*
 * Turns placement data and server packets into entities in the scene. Areas with a fixed place go
 * through SpawnVolume, which looks up the table row, takes a body from the pool, places it and
 * attaches the wanted component; the calling method then adds colliders where needed and writes
 * the object info. Dynamic volumes take another path: they are looked up by object id first and
 * are built by the effect manager. Each of the public methods can return null, so callers must
 * check the result.
 */
namespace Vandor.Client;

// Creates the areas of a zone: triggers, barriers, safety zones and areas left by skills.
public partial class GameUtilCore
{
    /// <summary>
    /// All four components are zero here, which is no valid rotation. A rotation that was never set
    /// has this value, and SpawnVolume replaces it with the identity.
    /// </summary>
    static readonly Quaternion Unturned = default;

    /// <summary>Creates an area. Its scale is its size.</summary>
    static T SpawnVolume<T>(
        int entityId,
        eEntityType type,
        eEntityObjectRoot root,
        Vector3 pos,
        Quaternion rotation,
        Vector3 scale,
        string called
    )
        where T : BaseEntity, new()
    {
        // Without a row for this id and type there is nothing to build. The error names the caller
        // through its label, and the caller passes the null on.
        if (!Row(entityId, type, out var row))
        {
            GUtilCore.Err_FuncDesc(called, entityId);
            return null;
        }
        var body = SpawnPoolEntity(row, root, pos);
        // A body from the pool may still have the rotation and scale of its last use, so both are
        // set on each spawn.
        body.Transform.Rotation = rotation == Unturned ? Quaternion.Identity : rotation;
        body.Transform.LocalScale = scale;
        return body.GetOrAdd<T>();
    }

    // Adds the trigger's box, on a layer that clicks and lines of sight ignore.
    static void WatchBox(BaseEntity entity)
    {
        GUtilCore.SetLayer(entity.Owner, GLayers.Effect);
        // The box measures one unit, so the scale from SpawnVolume alone gives its size: a scale
        // of (4, 2, 6) makes a box of 4 by 2 by 6.
        var box = entity.Owner.GetOrAdd<BoxCollider>();
        (box.Size, box.IsTrigger) = (Vector3.One, true);
    }

    public static BaseTrigger CreateTrigger(int entityId, Vector3 pos, Quaternion rotation, Vector3 scale)
    {
        var trigger = SpawnVolume<BaseTrigger>(
            entityId,
            eEntityType.Trigger,
            eEntityObjectRoot.Trigger,
            pos,
            rotation,
            scale,
            nameof(CreateTrigger)
        );
        if (trigger == null)
            return null;
        WatchBox(trigger);
        // No DisposeID is passed in, so the entity id fills both places.
        trigger._netObjectInfo.SetEntityInfo(entityId, eNetObjectType.None, entityId);
        return trigger;
    }

    public static BaseQuestTrigger CreateQuestTrigger(TData_DisposeQuestTrigger placed)
    {
        var trigger = SpawnVolume<BaseQuestTrigger>(
            placed.EntityID,
            eEntityType.QuestTrigger,
            eEntityObjectRoot.QuestTrigger,
            placed.Position,
            placed.Rotation,
            placed.Scale,
            nameof(CreateQuestTrigger)
        );
        if (trigger == null)
            return null;
        WatchBox(trigger);
        trigger.Arm(placed.DisposeID);
        // Unlike in CreateTrigger, the info carries the DisposeID, which tells apart two quest
        // triggers with the same EntityID.
        trigger._netObjectInfo.SetEntityInfo(placed.EntityID, eNetObjectType.QuestTrigger, placed.DisposeID);
        return trigger;
    }

    public static BaseNavBlockingVolume CreateNavBlocking(int entityId, Vector3 pos, Quaternion rotation, Vector3 scale)
    {
        var barrier = SpawnVolume<BaseNavBlockingVolume>(
            entityId,
            eEntityType.NavBlockingVolume,
            eEntityObjectRoot.NavBlockingVolume,
            pos,
            rotation,
            scale,
            "SpawnBlock"
        );
        if (barrier == null)
            return null;
        barrier.Restore();
        barrier._netObjectInfo.SetEntityInfo(entityId, eNetObjectType.None, entityId);
        return barrier;
    }

    public static BaseSafetyZone CreateSafetyVolume(TData_DisposeSafetyVolume placed)
    {
        var area = SpawnVolume<BaseSafetyZone>(
            placed.EntityID,
            eEntityType.SafetyVolume,
            eEntityObjectRoot.SafetyVolume,
            placed.Position,
            placed.Rotation,
            placed.Scale,
            "SafetyZone"
        );
        if (area == null)
            return null;
        // The radius chooses the shape: 0 or less gives a box sized by the scale, 5 gives a sphere
        // collider of radius 5.
        if (placed.SafetyRadius <= 0)
            WatchBox(area);
        else
        {
            GUtilCore.SetLayer(area.Owner, GLayers.Effect);
            var ball = area.Owner.GetOrAdd<SphereCollider>();
            (ball.Radius, ball.IsTrigger) = (placed.SafetyRadius, true);
        }
        area.SetArea(placed);
        area._netObjectInfo.SetEntityInfo(placed.EntityID, eNetObjectType.None, placed.EntityID);
        return area;
    }

    /// <summary>Creates an area that a skill has left behind, or a mark that warns of an attack. Returns null for an area if the player's
    /// settings hide effects of its owner.</summary>
    public static BaseEntity CreateDynamicVolume(VOLUME_SYNC_INFO pkt)
    {
        // A repeated packet for an object that already exists gets that object back, so no second
        // one is made.
        if (Known(pkt.object_sync_info.object_id).Is(out var known))
            return known;
        if (!Row(pkt.volume_id, eEntityType.DynamicVolume, out var row))
        {
            GUtilCore.Err_FuncDesc(nameof(CreateDynamicVolume), pkt.volume_id);
            return null;
        }
        // Marks are always shown. Unlike areas, they don't cause damage again and again.
        var isArea = GExcelTableMgr.EntityDynamicVolume.TryGetData(pkt.volume_id) is { AbilityApplyInterval: > 0 };
        // An id without a row in EntityDynamicVolume, or with an interval of 0, counts as a mark
        // and skips this check.
        if (isArea && !IsOptionShowEntityEffect(pkt.owner_object_id))
            return null;
        return EfxMgr.NewEfxObj(row.BundleName, row.Prefab, out var made) ? made.GetOrAdd<DynamicVolume>() : null;
    }
}
