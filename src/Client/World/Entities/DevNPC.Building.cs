namespace Vandor.Client;

// Buildings in a guild war: their models and effects show how damaged they are.
public partial class DevNPC
{
    const string AliveMark = "Common_GuildBuilding_Alive01";

    eGuildBudingState mGuildBuildingState;
    int mGuildBuildingResourceId;

    /// <summary>Model of the damaged building. The intact one is only hidden, since the pool reuses it for the next building.</summary>
    SceneObject mBurntModel;

    public override void RefreshHP()
    {
        base.RefreshHP();
        if (_netObjectInfo._objectMonsterType == eNetObjectMonsterType.BuldingMonster && ConstUtil.IsGuildWarZone())
            RefreshGuildBuilingState(true);
    }

    public override void RefreshHP(bool bEffect)
    {
        base.RefreshHP(bEffect);
        if (ConstUtil.IsGuildWarZone())
            RefreshGuildBuilingState(bEffect);
    }

    void RefreshGuildBuilingState(bool bEffect)
    {
        if (mGuildBuildingResourceId <= 0)
            mGuildBuildingResourceId = GameUtilCore.GetGuildBuildingResourceId(_entityId);
        var rate = _hpMax <= 0 ? 1 : (float)_hpCur / _hpMax;
        var state =
            rate > ConstDataMgr.mGuildBuilding_Resource_1Status_HPRate ? eGuildBudingState.Normal
            : rate > ConstDataMgr.mGuildBuilding_Resource_2Status_HPRate ? eGuildBudingState.LightWound
            : rate > 0 ? eGuildBudingState.HeavyWound
            : eGuildBudingState.Destroyed;
        if (state == mGuildBuildingState)
            return;
        mGuildBuildingState = state;
        if (state == eGuildBudingState.Destroyed)
            DespawnEffectAllSameName(AliveMark);
        if (state == eGuildBudingState.Normal)
            UnregistVFXObj(eVFXObjType.VFXObj_HPState, 0, "");
        else if (GExcelTableMgr.GuildBuildingResourceTable.TryGetData(mGuildBuildingResourceId, (int)state - 1) is { } row)
        {
            if (state == eGuildBudingState.Destroyed)
                UnregistVFXObj(eVFXObjType.VFXObj_HPState, 0, "");
            else
                GuildBuilding_PlayStatusVFX(row.StatusBundleName, row.StatusPrefab);
            if (bEffect)
                Burn(row.BoomBundleName, row.BoomPrefab);
            if (state != eGuildBudingState.LightWound)
                GuildBuilding_ChangeModel(row.BundleName, row.Prefab, state == eGuildBudingState.Destroyed);
        }
    }

    void GuildBuilding_PlayStatusVFX(string bundleName, string assetName)
    {
        UnregistVFXObj(eVFXObjType.VFXObj_HPState, 0, "");
        var fire = Burn(bundleName, assetName);
        if (fire != null)
            RegistVFXObj(fire, eVFXObjType.VFXObj_HPState, 0, GUtilCore.AssetPathNameOnly(assetName));
    }

    SceneObject Burn(string bundleName, string assetName) =>
        string.IsNullOrEmpty(bundleName) || string.IsNullOrEmpty(assetName)
            ? null
            : SpawnEfxObj(bundleName, GUtilCore.AssetPathNameOnly(assetName), "", true, default);

    SceneObject WholeModel => _goEntityModel.Transform.GetChild(0).Owner;

    void RestoreModel()
    {
        mGuildBuildingState = eGuildBudingState.None;
        if (mBurntModel != null)
            GUtilCore.SafeDestroy(mBurntModel);
        mBurntModel = null;
        if (_goEntityModel != null)
            WholeModel.SetActive(true);
        ForgetRenderers();
    }

    /// <summary>Shows a damaged building's model. As a world object it stays as a ruin when the building's entity is gone.</summary>
    void GuildBuilding_ChangeModel(string bundleName, string assetName, bool bWorldObj)
    {
        if (string.IsNullOrEmpty(bundleName) || string.IsNullOrEmpty(assetName) || _goEntityModel == null)
            return;
        var template = Resources.Load<SceneObject>(bundleName, GUtilCore.AssetPathNameOnly(assetName));
        if (template == null)
            return;
        WholeModel.SetActive(false);
        if (mBurntModel != null)
            GUtilCore.SafeDestroy(mBurntModel);
        var made = GUtilCore.NewPrefabGameObj(
            template,
            bWorldObj ? BattleInfoMgr.instance.GetEntityObjectRoot(eEntityObjectRoot.Monsters) : _goEntityModel
        );
        if (bWorldObj)
            (made.Transform.Position, made.Transform.Rotation, made.Transform.LocalScale) = (Pos, Rotation, Transform.Scale);
        else
            mBurntModel = made;
        CastStillShadow(made);
        made.SetActive(true);
        ForgetRenderers();
    }

    /// <summary>Adds the mark over a standing building, which is visible from afar. Battlefields don't use it.</summary>
    protected override void StandAsBuilding(Vector3 sent, int teamId)
    {
        RestoreModel();
        base.StandAsBuilding(sent, teamId);
        // A building from the pool has no state yet, which counts as dead, too.
        if (IsState_Dead() || ConstDataMgr._currentZoneInfo._eInstanceType == eInstanceType.BattleField)
            return;
        // A building that was damaged before the player arrived shows its damage, but not the effect of being damaged.
        RefreshHP(false);
        DespawnEffectAllSameName(AliveMark);
        var place = GExcelTableMgr.GuildBuildingResourceTable.TryGetData(GameUtilCore.GetGuildBuildingResourceId(_entityId), 1) is { } row
            ? new Vector3(row.Alive_PosX, row.Alive_PosY, row.Alive_PosZ)
            : new(0, 9.1f, 8.1f);
        SpawnEfxObj("vfx_common", AliveMark, "", true, place, eVFXObjType.None, 0, AliveMark);
    }
}

public enum eGuildBudingState
{
    None,
    Normal,
    LightWound,
    HeavyWound,
    Destroyed,
}
