/*
 * Spreads out the creation of announced entities: each call of GenerateOneSyncObj tries at most
 * one. The queue mGenObjectList keeps the order, while _waiting decides what is still due.
 * GenerateNow and Forget change only _waiting, and entries left in the queue are skipped when
 * their turn comes.
 */
namespace Vandor.Client;

/// <summary>Queue of entities that the server has announced and that still have to be created.</summary>
public sealed class SyncObjectGenerateMgr
{
    sealed record GenObject(eNetObjectType _netObjType, eNetSyncType _netSyncType, long ObjectId, Record _netObjInfo);

    readonly Queue<GenObject> mGenObjectList = new();
    readonly Dictionary<long, GenObject> _waiting = [];

    public int Count => _waiting.Count;

    public void RegistSyncObjectList(SYNC_OBJECT_LIST_INFO objListInfo, eNetSyncType netSyncType)
    {
        if (objListInfo == null)
            return;
        foreach (var info in objListInfo.char_sync_info)
            Add(eNetObjectType.OtherPlayerCharacter, info.object_sync_info, info);
        foreach (var info in objListInfo.monster_sync_info)
            Add(eNetObjectType.Monster, info.object_sync_info, info);
        foreach (var info in objListInfo.gathering_sync_info)
            Add(eNetObjectType.Gathering, info.object_sync_info, info);
        foreach (var info in objListInfo.volume_sync_info)
            Add(eNetObjectType.DynamicVolume, info.object_sync_info, info);

        void Add(eNetObjectType type, OBJECT_SYNC_INFO place, Record info)
        {
            if (place == null || place.object_id == 0)
                return;
            var item = new GenObject(type, netSyncType, place.object_id, info);
            // A newer announcement of the same ID replaces the older one; both stay in the queue,
            // but only the newer data is created.
            _waiting[place.object_id] = item;
            mGenObjectList.Enqueue(item);
        }
    }

    /// <summary>Creates the next entity. An error in it must not stop the client.</summary>
    public void GenerateOneSyncObj()
    {
        // Records compare by content. If ID 7 was queued twice with different data, the first
        // entry doesn't match and is skipped; with equal data the first is created and the second
        // finds nothing waiting. A failed attempt also ends the call.
        while (mGenObjectList.TryDequeue(out var item))
            if (_waiting.TryGetValue(item.ObjectId, out var latest) && latest == item)
            {
                try
                {
                    Generate(item);
                }
                catch (Exception error) when (error is not OutOfMemoryException)
                {
                    GLog.LogError($"The entity {item.ObjectId} ({item._netObjType}) can't be created: {error}");
                }
                return;
            }
    }

    /// <summary>Creates an entity out of turn, because a packet about it has arrived.</summary>
    public void GenerateNow(long objectId)
    {
        // The queue entry stays behind. Errors aren't caught here and reach the caller.
        if (_waiting.TryGetValue(objectId, out var item))
            Generate(item);
    }

    /// <summary>Removes an entity from the queue that has left my hero's sight before it was created.</summary>
    public bool Forget(long objectId) => _waiting.Remove(objectId);

    void Generate(GenObject item)
    {
        // Removed before creation, so an entity that fails isn't tried again and a nested
        // GenerateNow for it does nothing. The type of the record picks the method below, not
        // _netObjType.
        _waiting.Remove(item.ObjectId);
        switch (item._netObjInfo)
        {
            case CHAR_SYNC_INFO info:
                GameUtil.CreateSyncObj_OtherPlayer(info, item._netSyncType);
                break;
            case MONSTER_SYNC_INFO info:
                GameUtil.CreateSyncObj_Monster(info, item._netSyncType);
                break;
            case GATHERING_SYNC_INFO info:
                GameUtil.CreateSyncObj_Gathering(info, item._netSyncType);
                break;
            case VOLUME_SYNC_INFO info:
                GameUtil.CreateSyncObj_DynamicVolume(info, item._netSyncType);
                break;
        }
    }

    public void Clear()
    {
        mGenObjectList.Clear();
        _waiting.Clear();
    }
}
