namespace Vandor.Client;

// In a guild war a building shows how badly it is hurt.
public partial class DevNPC
{
    const string AliveMark = "Common_GuildBuilding_Alive01";

    eGuildBudingState mGuildBuildingState;
    int mGuildBuildingResourceId;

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

    /// <summary>Ruins stay when the building has gone.</summary>
    void GuildBuilding_ChangeModel(string bundleName, string assetName, bool bWorldObj)
    {
        if (string.IsNullOrEmpty(bundleName) || string.IsNullOrEmpty(assetName) || _goEntityModel == null)
            return;
        var template = Resources.Load<SceneObject>(bundleName, GUtilCore.AssetPathNameOnly(assetName));
        if (template == null)
            return;
        var old = _goEntityModel.GetInChildren<MeshRenderer>(inactive: true);
        if (old != null)
            GUtilCore.SafeDestroy(old.Owner);
        var made = GUtilCore.NewPrefabGameObj(
            template,
            bWorldObj ? BattleInfoMgr.instance.GetEntityObjectRoot(eEntityObjectRoot.Monsters) : _goEntityModel
        );
        if (bWorldObj)
            (made.Transform.Position, made.Transform.Rotation) = (Pos, Rotation);
        made.SetActive(true);
        ForgetRenderers();
    }

    /// <summary>Far to be seen while it stands; in a battlefield nobody needs it.</summary>
    protected override void StandAsBuilding(Vector3 sent, int teamId)
    {
        base.StandAsBuilding(sent, teamId);
        if (IsDead() || ConstDataMgr._currentZoneInfo._eInstanceType == eInstanceType.BattleField)
            return;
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
