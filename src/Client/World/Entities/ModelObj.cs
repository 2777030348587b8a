namespace Vandor.Client;

/// <summary>A player's body: one skeleton that wears separate parts. Soft parts follow its bones, weapons and wings hang on one.</summary>
public sealed class ModelObj : GameBehaviour
{
    sealed class Part
    {
        public MeshInfo Shown;
        public SceneObject Object;
    }

    readonly Part[] _parts = [.. Enumerable.Range(0, (int)PartType.Max).Select(_ => new Part())];

    public PartFullSet mFullSet { get; private set; } = new();
    public int mClassId { get; private set; }
    public SceneObject mGoModel { get; private set; }
    public Animator mAniModel { get; private set; }
    /// <summary>A part has come on.</summary>
    public event Action<PartType, SceneObject> eventOnCompletedLoadAndSetPart;

    /// <summary>Takes the skeleton that stands below it, or brings the class's own.</summary>
    public void LoadCharModel(int classId, PartFullSet look)
    {
        if (mGoModel == null)
        {
            var present = Owner.GetInChildren<Animator>(inactive: true);
            if (present == null && GExcelTableMgr.EntityTable.TryGetData(classId) is { } row) present = GUtilCore.NewPrefabGameObj(row.BundleName, row.Prefab, Owner, null) is var body && body != null ? body.GetInChildren<Animator>(inactive: true) : null;
            if (present == null) return;
            (mAniModel, mGoModel) = (present, present.Owner);
        }
        if (mClassId != classId) Unequip();
        mClassId = classId;
        ApplyCharFullSet(look);
    }

    /// <summary>Changes only the parts that differ.</summary>
    public void ApplyCharFullSet(PartFullSet look)
    {
        if (mGoModel == null) return;
        mFullSet = look;
        for (var type = PartType.Head; type < PartType.Max; type++) Wear(type, look[type]);
    }

    void Wear(PartType type, MeshInfo mesh)
    {
        var part = _parts[(int)type];
        if (part.Shown == mesh) return;
        GUtilCore.SafeDestroy(part.Object);
        (part.Shown, part.Object) = (mesh, null);
        if (mesh == null) return;
        var template = Resources.Load<SceneObject>(mesh._meshBundle, mesh._meshPrefab);
        if (template == null) { GLog.LogWarning($"no part {mesh._meshBundle}|{mesh._meshPrefab}"); return; }
        var bone = type switch { PartType.Weapon_R => ConstModelObj.BONE_HAND_R, PartType.Weapon_L => ConstModelObj.BONE_HAND_L, PartType.Wing => ConstModelObj.BONE_WING, _ => "" };
        var hand = bone.Length > 0 ? mGoModel.Transform.FindDeep(bone) : mGoModel.Transform;
        part.Object = GUtilCore.NewPrefabGameObj(template, hand == null ? mGoModel : hand.Owner);
        part.Object.SetActive(true);
        var skin = part.Object.GetInChildren<SkinnedRenderer>(inactive: true);
        if (skin != null) skin.Bind(mGoModel.Transform);
        if (mesh._mtrlPrefab.Length > 0 && Resources.Load<Material>(mesh._mtrlBundle, mesh._mtrlPrefab) is { } material)
            foreach (var renderer in part.Object.GetAllInChildren<MeshRenderer>()) renderer.SharedMaterials = [material];
        GUtilCore.SetLayer(part.Object, Owner.Layer);
        eventOnCompletedLoadAndSetPart?.Invoke(type, part.Object);
    }

    public SceneObject GetPart(PartType type) => _parts[(int)type].Object;
    public Transform GetBone(string name) => mGoModel == null ? null : mGoModel.Transform.FindDeep(name);
    public bool IsPartsLoading() => false;

    void Unequip()
    {
        foreach (var part in _parts) { GUtilCore.SafeDestroy(part.Object); (part.Shown, part.Object) = (null, null); }
    }

    /// <summary>Takes everything off and the skeleton away.</summary>
    public void ClearAll()
    {
        Unequip();
        if (mGoModel != null && mGoModel != Owner) GUtilCore.SafeDestroy(mGoModel);
        (mGoModel, mAniModel, mClassId) = (null, null, 0);
    }
}
