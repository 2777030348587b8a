/*
 * Keeps each pet under its owner's object ID, in a dictionary for lookup and a list that is
 * changed along with it. An owner's old pet has to be removed before a new one can be added.
 */
namespace Vandor.Client;

/// <summary>Manager of the pets: at most one for each hero, by the hero's object ID.</summary>
public sealed class PetMgr : MonoSingletonDestroyOnLoad<PetMgr>
{
    readonly Dictionary<long, BaseEntity> mAllObjects = [];
    readonly List<BaseEntity> mObjectsCaching = [];

    protected override void AwakeSelf() => SetParent("Manager - Volatile");

    public bool AddPetObject(long ownerObjectId, BaseEntity entity)
    {
        if (ownerObjectId == 0)
        {
            GLog.LogError("PetMgr::AddObject(ownerObjectId == 0)");
            return false;
        }
        if (entity == null)
        {
            GLog.LogError("PetMgr::AddObject(entity == null)");
            return false;
        }
        // Checks only the key, so even a pet that was destroyed elsewhere blocks its owner's entry
        // until RemovePetObject or CleanUp.
        if (IsValidData(ownerObjectId))
        {
            GLog.LogError($"PetMgr::AddObject() -- [IsValidData(skey) == true] [ownerSID : {ownerObjectId}]");
            return false;
        }
        // The pet takes over its owner's ID, so this ID alone doesn't tell the two apart.
        entity._netObjectInfo.SetObjectId(ownerObjectId);
        mAllObjects.Add(ownerObjectId, entity);
        mObjectsCaching.Add(entity);
        return true;
    }

    public void RemovePetObject(long ownerSID)
    {
        if (!mAllObjects.Remove(ownerSID, out var pet))
            return;
        mObjectsCaching.Remove(pet);
        // The pet may already be destroyed, and then has no object left to remove.
        if (pet != null)
            GUtilCore.SafeDestroy(pet.Owner);
    }

    public BaseEntity GetData(long ownerSID) => mAllObjects.GetValueOrDefault(ownerSID);

    public bool GetData(long ownerSID, out BaseEntity entity) => mAllObjects.TryGetValue(ownerSID, out entity);

    public bool IsValidData(long ownerSID) => mAllObjects.ContainsKey(ownerSID);

    /// <summary>
    /// Only forgets the pets; unlike RemovePetObject, it doesn't destroy their objects.
    /// </summary>
    public void CleanUp()
    {
        mAllObjects.Clear();
        mObjectsCaching.Clear();
    }
}
