/*
 * Loads a model for a window below the component's object and can dress it as a hero.
 * LoadUICharModel compares the class: an unchanged one only gets new parts through
 * ApplyCharFullSet, while a new one goes through LoadUIModel, which replaces the skeleton, and
 * then InitCharModel. The names in mModelPrefab and mMtrlPrefab record what is shown, and ClearAll
 * empties them with the rest of the state.
 */
namespace Vandor.Client;

// Models in windows, which load their skeleton themselves and at once.
public partial class ModelObj
{
    /// <summary>
    /// Names of the loaded prefab and of the material on its first renderer. An empty material name
    /// makes ChangeMaterial read it from the renderer.
    /// </summary>
    string mModelPrefab = "",
        mMtrlPrefab = "";

    /// <summary>Makes the next call load the skeleton again.</summary>
    public void ModelPrefabClear() => (mModelPrefab, _classId) = ("", 0);

    public SceneObject LoadUIModel(TData_Entity datEntity, bool isRefreshRenderer)
    {
        if (datEntity == null)
            return null;
        // Glows are released before ReleaseModel destroys the bones that they hang on.
        ReleaseAllEnchantVFX();
        var name = GUtilCore.AssetPathNameOnly(datEntity.Prefab);
        if (mModelPrefab.Length > 0 && mModelPrefab == name && datEntity.PrefabMaterial != mMtrlPrefab)
        {
            ChangeMaterial(Owner, datEntity);
            return Owner;
        }
        ReleaseModel();
        var template = Resources.Load<SceneObject>(datEntity.BundleName, name);
        SceneObject wrapper = null;
        if (template != null)
        {
            var animated = template.GetInChildren<Animator>(inactive: true);
            wrapper = new SceneObject(template.Name + "_UIObj", Transform);
            // Only the animator's branch of the prefab is copied, or the whole prefab if it has no
            // animator.
            var body = animated == null ? template : animated.Owner;
            // The copy keeps the name, because effects find the part that they are attached to by it.
            GUtilCore.NewPrefabGameObj(body, wrapper, body.Name).SetActive(true);
            GUtilCore.SetLayer(wrapper, Owner.Layer);
            if (isRefreshRenderer)
                foreach (var renderer in wrapper.GetAllInChildren<MeshRenderer>())
                    renderer.CastsShadow = true;
            // Taken from the copy, not from the template. InitCharModel keeps an animator that is
            // already set.
            mAniModel = wrapper.GetInChildren<Animator>(inactive: true);
            mGoAni = mAniModel == null ? null : mAniModel.Owner;
        }
        (mModelPrefab, _goModel, mMtrlPrefab) = (name, wrapper, "");
        ChangeMaterial(wrapper, datEntity);
        return wrapper;
    }

    /// <summary>Shows a hero. If the class is the same as before, the skeleton stays and only the parts change.</summary>
    public SceneObject LoadUICharModel(int classId, PartFullSet fullSet)
    {
        // A class below 1 also goes this way and dresses the model that is already there.
        if (classId < 1 || classId == _classId)
        {
            ApplyCharFullSet(fullSet);
            return _goModel;
        }
        if (GExcelTableMgr.EntityTable.TryGetData(classId) is not { } row)
        {
            _classId = classId;
            return null;
        }
        // If the prefab can't be loaded, LoadUIModel returns null and InitCharModel does nothing.
        // ReleaseModel has set the class to 0 by then, so a later call with the same class doesn't
        // take the short way above.
        InitCharModel(LoadUIModel(row, false), classId, fullSet, true);
        return _goModel;
    }

    public SceneObject LoadUICharModel(
        int classId,
        List<ITEM_INFO> lstEquipItem,
        List<ITEM_INFO> lstCollection,
        ModelCustomSet customSet,
        List<ITEM_INFO> lstCostume
    ) => LoadUICharModel(classId, ConstModelObj.NewPartFullSet(classId, lstEquipItem, lstCollection, customSet, lstCostume, false));

    /// <summary>Shows my hero with his present look, or with the given one.</summary>
    public SceneObject LoadMyUICharModel(PartFullSet fullSet = null) =>
        LoadUICharModel(GetMyCharInfo()._classId, fullSet ?? ConstModelObj.NewMyPartFullSet());

    void ChangeMaterial(SceneObject goModel, TData_Entity datEntity)
    {
        if (
            goModel == null
            || datEntity == null
            || string.IsNullOrEmpty(datEntity.PrefabMaterial)
            || mMtrlPrefab == datEntity.PrefabMaterial
        )
            return;
        var first = goModel.GetInChildren<MeshRenderer>(inactive: true);
        if (first == null)
            return;
        if (mMtrlPrefab.Length == 0 && first.SharedMaterials is [var shown, ..])
            mMtrlPrefab = shown.Name;
        if (
            mMtrlPrefab == datEntity.PrefabMaterial
            || Resources.Load<Material>(datEntity.BundleNameMaterial, datEntity.PrefabMaterial) is not { } material
        )
            return;
        first.SharedMaterials = [material];
        // Stored only after a successful load. After a failure the old name stays, and the next
        // call tries again.
        mMtrlPrefab = datEntity.PrefabMaterial;
    }
}
