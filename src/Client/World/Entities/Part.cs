namespace Vandor.Client;

/// <summary>One part of a hero's model. A mesh is discarded if the look has changed again before it was loaded.</summary>
public sealed class Part(PartType partType)
{
    public VFXCore mEnchantVFX;

    /// <summary>Whether the part is being loaded. Only set for models in windows.</summary>
    public bool mIsPartLoading;
    ModelObj mModelObj;

    public PartType _partType => partType;
    public SceneObject _goCur { get; private set; }

    /// <summary>Bone to which the part is attached, if it isn't skinned.</summary>
    public SceneObject _goBone { get; private set; }
    public string _meshName { get; private set; } = "";
    public string _mtrlName { get; private set; } = "";

    public void SetModelObj(ModelObj modelObj) => mModelObj = modelObj;

    public void SetAttchBone(SceneObject goBone) => _goBone = goBone;

    MeshInfo Wanted => mModelObj == null ? null : mModelObj.mPartFullSet.GetMeshInfo(partType);

    public void Equip(SceneObject goPart, string newMeshName, Material mtrlNew, string newMtrlName)
    {
        var wanted = Wanted;
        if (wanted == null || wanted._meshPrefab != newMeshName)
        {
            GUtilCore.SafeDestroy(goPart);
            if (wanted == null)
                Unequip();
            return;
        }
        GUtilCore.SafeDestroy(_goCur);
        (_goCur, _meshName, _mtrlName) = (goPart, newMeshName, "");
        SetMaterial(mtrlNew, newMtrlName, wanted._mIsWingAttach);
        goPart.SetActive(true);
    }

    public void SetMaterial(Material mtrl, string assetMtrl, bool bIsIgnoreShadow)
    {
        if (assetMtrl == _mtrlName || _goCur == null || Wanted is not { } wanted || wanted._mtrlPrefab != assetMtrl)
            return;
        _mtrlName = assetMtrl;
        if (bIsIgnoreShadow)
        {
            if (mtrl != null)
                foreach (var renderer in _goCur.GetAllInChildren<MeshRenderer>(inactive: true))
                    renderer.SharedMaterials = [mtrl];
            return;
        }
        var first = _goCur.GetInChildren<MeshRenderer>(inactive: true);
        if (first == null)
            return;
        if (mtrl != null)
            first.SharedMaterials = [mtrl];
        first.CastsShadow = true;
    }

    public void Unequip()
    {
        GUtilCore.SafeDestroy(_goCur);
        _goCur = null;
        ClearMeshString();
    }

    public void Clear()
    {
        Unequip();
        _goBone = null;
    }

    /// <summary>Forgets which mesh is shown. The object itself stays until the next one replaces it.</summary>
    public void ClearMeshString() => (_meshName, _mtrlName) = ("", "");

    public bool IsSameMesh(string name) => _meshName == name;

    public bool IsSameMtrl(string name) => _mtrlName == name;

    public bool IsSameMeshInfo(MeshInfo info) => info != null && IsSameMesh(info._meshPrefab) && IsSameMtrl(info._mtrlPrefab);

    public bool FindShader(string shaderName) => FindShader(_goCur, shaderName);

    public void SetShader(string oldName, string newName) => SetShader(_goCur, oldName, newName);

    public static bool FindShader(SceneObject worn, string shaderName) =>
        worn != null
        && Array.Exists(
            worn.GetAllInChildren<MeshRenderer>(inactive: true),
            renderer => Array.Exists(renderer.SharedMaterials, material => material.Shader == shaderName)
        );

    /// <summary>Changes the shader of all materials of the part: changing only the first one would look patchy.</summary>
    public static void SetShader(SceneObject worn, string oldName, string newName)
    {
        if (!FindShader(worn, oldName))
            return;
        foreach (var renderer in worn.GetAllInChildren<MeshRenderer>(inactive: true))
        foreach (var material in renderer.Materials)
            if (material.Shader == oldName)
                material.Shader = newName;
    }

    static string Shown(string name) => string.IsNullOrEmpty(name) ? "null" : GUtilCore.AssetPathNameOnly(name);

    public string GetDesc() => $"Part({partType}) : Mesh({Shown(_meshName)}) Mtrl({Shown(_mtrlName)}) IsLoading({mIsPartLoading})";
}
