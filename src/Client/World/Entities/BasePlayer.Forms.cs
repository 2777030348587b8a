/*
 * Gives the fixed answers of a hero without another shape, mount or pet. The flags are false, the
 * type is None, and the animator and pet are null. Calls to change shape or mount return false and
 * alter nothing, and the remaining methods have no effect.
 */
namespace Vandor.Client;

// Another shape, a mount, a pet.
public partial class BasePlayer
{
    public bool _isModelChangeform => false;
    public eChangeformType _modelChangeformType => eChangeformType.None;
    public bool _isChangeformMonsterOrNPC => false;
    public bool _isChangeformNPC => false;
    public bool _isChangeformHeroChange => false;
    public bool _isModelVehicle => false;
    public Animator _aniVehicle => null;

    public bool SetModelToVehicle(ITEM_INFO item) => false;
    public bool SetModelToChangeform_2(ITEM_INFO item) => false;
    public void PlayVehicleAni(int animHash, float tmBlend) { }
    public void TrySend_MountMountingItem() { }
    public void DestroyPetFromPetMgr() { }
    void ReleasePetFromSight() { }
    void TakeForms(CHAR_SYNC_INFO pkt) { }
    BaseAIEntity PetForSkills => null;
    void SetPetTarget(long objectId) { }
    public bool IsChangeformSkillId(int skillId) => false;
}
