/*
 * Keeps lists of the entities placed by the client and searches them by ID, type or distance.
 * AddEntity and RemoveEntity keep both lists in step, so the NPC list stays a subset of the full
 * one that the searches go through.
 */
namespace Vandor.Client;

/// <summary>Manager of the entities that the client itself places in the zone: NPCs, gates and buildings.</summary>
public sealed class LocalObjectMgr : MonoSingletonDestroyOnLoad<LocalObjectMgr>
{
    readonly List<BaseEntity> NearbyEntitiesCaching = [];

    public List<BaseEntity> _npcGroup { get; } = [];
    public List<BaseEntity> _allEntityGroup { get; } = [];

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    /// <summary>
    /// Null and entities already listed are ignored, so adding twice is harmless. The type is read
    /// only now; a later change of type doesn't move the entity between lists.
    /// </summary>
    public void AddEntity(BaseEntity entity)
    {
        if (entity == null || _allEntityGroup.Contains(entity))
            return;
        if (entity._entityType == eEntityType.NPC)
            _npcGroup.Add(entity);
        _allEntityGroup.Add(entity);
    }

    public void RemoveEntity(BaseEntity entity)
    {
        _npcGroup.Remove(entity);
        _allEntityGroup.Remove(entity);
    }

    /// <summary>
    /// Only empties the lists; the entities themselves aren't despawned here.
    /// </summary>
    public void ClearAll()
    {
        _npcGroup.Clear();
        _allEntityGroup.Clear();
    }

    /// <summary>
    /// The two searches share Nearest, this one passing None as the type and the other 0 as the ID.
    /// Their guards return null for a search that names neither.
    /// </summary>
    public BaseEntity SearchEntity(int entityId, Vector3 basePos, float maxDistance) =>
        entityId <= 0 ? null : NetObjectMgr.Nearest(_allEntityGroup, entityId, eEntityType.None, basePos, maxDistance);

    public BaseEntity SearchEntity(eEntityType entityType, Vector3 basePos, float maxDistance) =>
        entityType == eEntityType.None ? null : NetObjectMgr.Nearest(_allEntityGroup, 0, entityType, basePos, maxDistance);

    /// <summary>Finds living entities within the distance. The returned list is reused by the next call.</summary>
    public bool GetNearbyEnemyEntities(Vector3 basePos, float fLimitDistance, out List<BaseEntity> outDatas)
    {
        NearbyEntitiesCaching.Clear();
        foreach (var entity in _allEntityGroup)
            if (
                entity != null
                && entity.ActiveAndEnabled
                && entity.IsAlive()
                && Vector3.DistanceSquared(entity.Pos, basePos) < fLimitDistance * fLimitDistance + entity._hitRadius * entity._hitRadius
            )
                NearbyEntitiesCaching.Add(entity);
        // When nothing is found the caller gets null, not an empty list, so check the result
        // before looping.
        outDatas = NearbyEntitiesCaching.Count > 0 ? NearbyEntitiesCaching : null;
        return outDatas != null;
    }
}
