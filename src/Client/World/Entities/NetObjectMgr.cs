namespace Vandor.Client;

/// <summary>Manager of the entities that the server has announced, by object ID and in the order of their arrival.</summary>
public sealed partial class NetObjectMgr : MonoSingletonDestroyOnLoad<NetObjectMgr>
{
    readonly Dictionary<long, BaseEntity> mAllObjects = [];
    readonly List<BaseEntity> mObjectsCaching = [];

    /// <summary>The manager's own list, not a copy: don't change it.</summary>
    public List<BaseEntity> objectCaching => mObjectsCaching;

    /// <summary>Entities that are announced but not created yet.</summary>
    public SyncObjectGenerateMgr mSyncObjectGenerageMgr { get; } = new();

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    // ---- Adding and removing

    public void AddObject(long objectId, BaseEntity entity)
    {
        if (objectId == 0)
        {
            GLog.LogError("NetObjectMgr::AddObject(objectId == 0)");
            return;
        }
        if (entity == null)
        {
            GLog.LogError("NetObjectMgr::AddObject(entity == null)");
            return;
        }
        if (IsValidData(objectId))
        {
            GLog.LogError($"NetObjectMgr::AddObject() -- [IsValidData(skey) == true] [objectId : {objectId}]");
            return;
        }
        // An entity that was destroyed with its scene may still be registered under this ID.
        RemoveObject(objectId);
        entity._netObjectInfo.SetObjectId(objectId);
        mAllObjects.Add(objectId, entity);
        mObjectsCaching.Add(entity);
    }

    public void RemoveObject(long objectId)
    {
        if (mAllObjects.Remove(objectId, out var entity))
            mObjectsCaching.Remove(entity);
    }

    /// <summary>Removes an entity by reference: a new session gives my hero a new ID, but he is registered under the old one.</summary>
    public void RemoveObject(BaseEntity entity)
    {
        foreach (var (objectId, known) in mAllObjects)
            if (ReferenceEquals(known, entity))
            {
                RemoveObject(objectId);
                return;
            }
    }

    public bool IsValidData(long objectId) => mAllObjects.TryGetValue(objectId, out var known) && known != null;

    public void CleanUp()
    {
        mAllObjects.Clear();
        mObjectsCaching.Clear();
    }

    /// <summary>Removes all entities except my hero.</summary>
    public void DeSpawnNetObjectsCaching()
    {
        mSyncObjectGenerageMgr.Clear();
        for (var i = mObjectsCaching.Count - 1; i >= 0; i--)
            if (i < mObjectsCaching.Count && mObjectsCaching[i]._objectType != eNetObjectType.MyPlayerCharacter)
                mObjectsCaching[i].DespawnEntity();
    }

    // ---- Finding entities. One that is announced but not created yet is created at once.

    public BaseEntity FindEntityFromAllObjects(long objectId)
    {
        if (mAllObjects.TryGetValue(objectId, out var known))
            return known;
        mSyncObjectGenerageMgr.GenerateNow(objectId);
        return mAllObjects.GetValueOrDefault(objectId);
    }

    public BaseEntity GetEntityByObjectId(long objectId)
    {
        var found = FindEntityFromAllObjects(objectId);
        if (found == null)
            NetLog("Entity NULL:" + objectId);
        return found;
    }

    public BaseAIEntity GetAIEntityByObjectId(long objectId) => GetEntityByObjectId(objectId) as BaseAIEntity;

    public BasePlayer GetPlayerByObjectId(long objectId) => GetEntityByObjectId(objectId) as BasePlayer;

    public BasePlayer GetPlayerByCharId(long charId)
    {
        if (charId != 0)
            foreach (var entity in mObjectsCaching)
                if (entity.Is(out BasePlayer player) && player._charId == charId)
                    return player;
        NetLog("Entity NULL CharID: " + charId);
        return null;
    }

    public List<BaseEntity> GetEntityListByNetObjectType(eNetObjectType type) =>
        mObjectsCaching.FindAll(entity => entity != null && entity._objectType == type) is { Count: > 0 } found ? found : null;

    public bool IsExistEntity(BaseEntity entity) => entity != null && entity._objectId != 0 && IsValidData(entity._objectId);

    public BaseEntity SearchEntity(int entityId, Vector3 basePos, float maxDistance) =>
        entityId <= 0 ? null : Nearest(mObjectsCaching, entityId, eEntityType.None, basePos, maxDistance);

    public BaseEntity SearchEntity(eEntityType entityType, Vector3 basePos, float maxDistance) =>
        entityType == eEntityType.None ? null : Nearest(mObjectsCaching, 0, entityType, basePos, maxDistance);

    /// <summary>The nearest entity with this entity ID, or of this type if the ID is 0. A distance below 0 means no limit.</summary>
    internal static BaseEntity Nearest(List<BaseEntity> entities, int entityId, eEntityType type, Vector3 basePos, float maxDistance)
    {
        BaseEntity best = null;
        var nearest = maxDistance < 0 ? float.PositiveInfinity : maxDistance * maxDistance;
        for (var i = 0; i < entities.Count; i++)
        {
            var entity = entities[i];
            if (entity == null || (entityId > 0 ? entity._entityId != entityId : entity._entityType != type))
                continue;
            var away = GetDistanceNoYSqr(entity.Pos, basePos);
            if (away < nearest)
                (best, nearest) = (entity, away);
        }
        return best;
    }

    public int GetOtherPlayerCount()
    {
        var count = 0;
        foreach (var entity in mObjectsCaching)
            if (entity._objectType == eNetObjectType.OtherPlayerCharacter)
                count++;
        return count;
    }

    public bool IsOverShowOffOtherPlayer() => GetOtherPlayerCount() > GetOptionShowPlayerMax();

    public bool IsMyTeamEntity(long objectId) =>
        GetCurrentPlayer().Is(out var me) && GetAIEntityByObjectId(objectId).Is(out var other) && other._teamId == me._teamId;

    public void ModifySpecularCubeMap()
    {
        foreach (var entity in mObjectsCaching)
            if (entity.Is(out BaseAIEntity body))
                body.ModifySpecularCubeMap();
    }
}
