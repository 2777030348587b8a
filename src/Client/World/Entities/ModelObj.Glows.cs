/*
 * Hangs effects on the model: a glow on each weapon, kept in its Part, and collection effects for
 * a costume or a changed hero, found again by searching the children. Dress calls
 * SetPlayerCollectionCustomEffect and then ApplyEnchantVFX, once the parts have been chosen. Both
 * compare what is running with what is wanted, leave matches alone, and create the rest through
 * GenVFX.
 */
namespace Vandor.Client;

// Glow of enchanted weapons, and effects that belong to some bodies. An effect that stays the same isn't restarted.
public partial class ModelObj
{
    const string EffectBundle = "vfx_common";

    VFXCore GenVFX(eVFXObjType vfxObjType, string boneName, string bundleName, string assetName)
    {
        var made = EfxMgr.NewEfxObj(bundleName, assetName);
        if (made == null)
            return null;
        // An empty bone name means the animator's object, or the whole model if there is no
        // animator. A name that isn't found gives null, and so no effect.
        var anchor =
            !string.IsNullOrEmpty(boneName) ? FindOwnBone(boneName)
            : mGoAni != null ? mGoAni.Transform
            : _goModel == null ? null
            : _goModel.Transform;
        var core = made.Get<VFXCore>();
        // An effect without a place or a VFXCore is destroyed here, since no caller would hold it.
        if (anchor == null || core == null)
        {
            GUtilCore.SafeDestroy(made);
            return null;
        }
        GUtilCore.SetParent(made.Transform, anchor);
        GUtilCore.InitLocalPos(made);
        core.SetVFXObjType(vfxObjType, 0, assetName);
        if (mIsUIObj)
        {
            core.usePool = false;
            GUtilCore.SetLayer(made, mLayerThis);
        }
        return core;
    }

    /// <summary>Finds a bone of this model. The mount lies below the same object, and its bones may have the same names.</summary>
    Transform FindOwnBone(string boneName) => (mGoAni == null ? Transform : mGoAni.Transform).FindDeep(boneName);

    void SetEnchantVFX(Part part, string boneName, string assetName)
    {
        if (part == null)
            return;
        if (part.mEnchantVFX != null)
        {
            // An empty name asks for removal, so it never counts as the same glow.
            if (assetName.Length > 0 && part.mEnchantVFX.mKeyName == assetName)
                return;
            part.mEnchantVFX.ReleaseVFX();
            part.mEnchantVFX = null;
        }
        if (assetName.Length > 0)
            part.mEnchantVFX = GenVFX(eVFXObjType.VFXObj_Enchant, boneName, EffectBundle, assetName);
    }

    public void ReleaseAllEnchantVFX()
    {
        SetEnchantVFX(GetPart(PartType.Weapon_R), "", "");
        SetEnchantVFX(GetPart(PartType.Weapon_L), "", "");
    }

    public void RefreshEnchantVFX(List<ITEM_INFO> lstEquipItem, List<ITEM_INFO> lstCostume) =>
        ApplyEnchantVFX(ConstModelObj.NewPartFullSet(_classId, lstEquipItem, (List<int>)null, new ModelCustomSet(), lstCostume, false));

    public void ApplyEnchantVFX(PartFullSet fullSet)
    {
        // A changed form removes the glows even if fullSet is null. Otherwise a null set leaves
        // them as they are.
        if (mPlayerEntity != null && mPlayerEntity._isChangeformMonsterOrNPC || fullSet is { _heroChange: not null })
        {
            ReleaseAllEnchantVFX();
            return;
        }
        if (fullSet == null)
            return;
        // The enchant level is always registered for the left hand, whichever hand holds the weapon.
        var level = fullSet.FindPartInfo(PartType.Weapon_L).mItemValue;
        // Level 0 gives an empty name, which makes SetEnchantVFX release the glow.
        var glow = level < 1 ? "" : ConstModelObj.GetWeaponEnchantVFXAssetName(_classId, level);
        var (left, right) = ("", "");
        ConstModelObj.GetWeaponEnchantVFXBone((ePlayerClassId)_classId, ref left, ref right);
        // If the class has no bone name for a hand, the glow of that hand isn't touched.
        if (left.Length > 0)
            SetEnchantVFX(GetPart(PartType.Weapon_L), left, glow);
        if (right.Length > 0)
            SetEnchantVFX(GetPart(PartType.Weapon_R), right, glow);
    }

    public void SetPlayerCollectionCustomEffect(PartFullSet fullSet)
    {
        if (fullSet == null)
            return;
        var itemId =
            fullSet._heroChange != null ? fullSet.FindPartInfo(PartType.HeroChange).mItemId
            : fullSet._costume != null ? fullSet.FindPartInfo(PartType.Costume).mItemId
            : 0;
        // ToList copies the rows, so removing matches below doesn't change the table. Without an
        // item the list is empty, and the running collection effects are released.
        var wanted = itemId > 0 ? GExcelTableMgr.ItemCollectionCustomEffectTable.TryGetDataListById(itemId)?.ToList() : [];
        if (wanted == null)
            return;
        foreach (var core in (mPlayerEntity != null ? mPlayerEntity.Owner : Owner).GetAllInChildren<VFXCore>(inactive: true))
        {
            if (core.mVFXObjType != eVFXObjType.VFXObj_Collection)
                continue;
            // A match takes its row out of the list, so one row keeps one effect. With A and B
            // wanted and A and C running, A stays, C is released and B is created below.
            var same = wanted.FindIndex(row => row.PrefabName == core.mKeyName && row.BoneName == core.Transform.Parent.Name);
            if (same >= 0)
                wanted.RemoveAt(same);
            else
                core.ReleaseVFX();
        }
        foreach (var row in wanted)
            GenVFX(eVFXObjType.VFXObj_Collection, row.BoneName, row.BundleName, row.PrefabName);
    }
}
