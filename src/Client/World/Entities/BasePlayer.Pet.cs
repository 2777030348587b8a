/*
 * Keeps at most one pet per hero in mPetEntity and mirrors it in PetMgr under the hero's object
 * ID. Sync messages carry an item record or an item ID and end in SetModelToPet, which dismisses a
 * pet of another item and asks GameUtilCore for a new one; SetPetEntity then binds the finished
 * scene object to the hero. A pet leaves in one of two ways: DestroyPetFromPetMgr also removes its
 * PetMgr entry, while ReleasePetFromSight lets it disappear as an entity that goes out of sight.
 */
namespace Vandor.Client;

// The hero's pet: an entity of its own that has the hero's ID.
public partial class BasePlayer
{
    BasePet mPetEntity;

    public BasePet _petEntity => mPetEntity;
    public bool _isPetSummoned => mPetEntity != null;
    public ITEM_INFO _itemInfoPet => mPetEntity == null ? null : mPetEntity._itemInfo;
    BaseAIEntity PetForSkills => mPetEntity;

    public void OnRecv_PetSync(ITEM_INFO item) => SetModelToPet(item);

    public void OnRecv_PetSyncByItemId(int itemId) => SetModelToPet(ItemOf(itemId));

    void SetPetTarget(long objectId)
    {
        if (mPetEntity != null)
            mPetEntity.SetAttackEntity(objectId);
    }

    /// <summary>Summons the pet of the given item; null dismisses the present one.</summary>
    public void SetModelToPet(ITEM_INFO itemInfo)
    {
        // Records are compared by reference: the pet stays only for the very record it was made
        // from, and another record with the same item_id replaces it.
        if (mPetEntity != null && (itemInfo == null || !ReferenceEquals(itemInfo, mPetEntity._itemInfo)))
            DestroyPetFromPetMgr();
        if (itemInfo == null || mPetEntity != null)
            return;
        // ReleasePetFromSight clears the field without calling RemovePetObject, so an entry under
        // this ID can outlast the pet. It has to go before the new pet is added under the same ID.
        if (PetMgr.instance.IsValidData(_objectId))
            PetMgr.instance.RemovePetObject(_objectId);
        if (GExcelTableMgr.ItemPetTable.TryGetData(itemInfo.item_id) is not { } row)
            return;
        GameUtilCore.CreatePet(this, itemInfo, row.EntityID, _objectId);
        if (IsHidden && mPetEntity != null)
            SetAllRendererEnable(mPetEntity.Owner, false);
    }

    public void SetPetEntity(SceneObject goPet, ITEM_INFO itemInfo, int entityId)
    {
        DestroyPetFromPetMgr();
        if (goPet == null)
            return;
        if (!goPet.Get<BasePet>().Is(out var pet))
        {
            GUtilCore.SafeDestroy(goPet);
            return;
        }
        pet.SetPetOwnerPlayer(this, itemInfo, entityId);
        pet.SetAllocateId(_objectId);
        mPetEntity = pet;
        PetMgr.instance.AddPetObject(_objectId, pet);
    }

    public void ReleasePet() => DestroyPetFromPetMgr();

    public void DestroyPetFromPetMgr()
    {
        if (mPetEntity == null)
            return;
        // The owner is unset while the field still holds the pet; the ID for PetMgr is read from
        // the pet itself, so the field is cleared last.
        mPetEntity.SetPetOwnerPlayer(null, null, 0);
        if (PetMgr.IsCreated())
            PetMgr.instance.RemovePetObject(mPetEntity._allocateId);
        mPetEntity = null;
    }

    /// <summary>Makes the pet fade out together with its owner.</summary>
    void ReleasePetFromSight()
    {
        if (mPetEntity == null)
            return;
        mPetEntity.SetPetOwnerPlayer(null, null, 0);
        mPetEntity.RecvNtf_InvisibleObject();
        mPetEntity = null;
    }

    /// <summary>Shows the mount, transformation and pet that another hero has when he comes into sight.</summary>
    void TakeForms(CHAR_SYNC_INFO pkt)
    {
        if (pkt.mount_idSpecified)
            OnRecv_MountSyncByItemId(pkt.mount_id);
        if (pkt.changeform_idSpecified)
            OnRecv_ChangeformSyncByItemId(pkt.changeform_id);
        if (pkt.pet_idSpecified)
            OnRecv_PetSyncByItemId(pkt.pet_id);
    }
}
