namespace Vandor.Client;

// Flashes, glows and sounds on a body.
public partial class BaseEntity
{
    public SceneObject ParseEffectParam(string param, long objectId)
    {
        EntityEffect.Play(param, Pos, param != null && param.Contains(EntityAnimHash.KEY_MECANIM_NO_ATTACH) ? null : Transform);
        return null;
    }

    public SceneObject ParseEffectParam(string param, Vector3 posWorld, long objectId)
    {
        EntityEffect.Play(param, posWorld);
        return null;
    }

    /// <summary>The bundle and the asset that an effect's description names.</summary>
    public static bool PreloadEffectWithParam(string param, out string bundleName, out string assetName)
    {
        (bundleName, assetName) = param?.Split('|') is [var bundle, var asset, ..] ? (bundle, GUtilCore.AssetPathNameOnly(asset)) : ("", "");
        return assetName.Length > 0;
    }

    public void SpawnEfxObj(string bundleName, string assetName, string boneName, bool bIsAttach, Vector3 posParam, eVFXObjType type, long serialId, string keyName) =>
        EntityEffect.Play($"{bundleName}|{assetName}", Pos + posParam, bIsAttach ? Transform : null);

    public void PlayCamera(string clipName) { if (_isMyAvatar) ZoneCameraCore.instance.PlayCameraAnim(clipName); }
    public void UnregistVFXObj(eVFXObjType objType, long serialId, string keyName) { }
    public void UnregistVFXListAll() { }
    public void DespawnEffectAllSameName(string efxName) { }
    public void RefreshShowBuffEfx() { }

    public void CreateBuffVFX(int statusEffectId, long buffSerialId)
    {
        if (GExcelTableMgr.StatusEffectTable.TryGetData(statusEffectId) is { Vfx.Length: > 0 } row) ParseEffectParam(row.Vfx, _objectId);
    }

    /// <summary>What its blow did, to each whom it struck.</summary>
    public virtual void RecvNtf_SkillFire(int skillId, int abilityId, List<SKILL_FIRE_RESULT> lstSkillFireResult)
    {
        for (var i = 0; i < lstSkillFireResult.Count; i++)
            if (NetObjectMgr.instance.FindEntityFromAllObjects(lstSkillFireResult[i].object_id).Is(out BaseAIEntity struck)) struck.OnHitBySkillFire(lstSkillFireResult[i], _objectId, i, [abilityId]);
    }
}
