/*
 * Shows effects on an entity or in the world, if the player's settings allow them for the effect's
 * owner. A text description is read by EffectParam, checked against the settings and then spawned;
 * a refused or unreadable one yields null, so callers have to test the result. Lasting effects are
 * also entered in mVFXObjList, where ContainVFXObj and the Unregist methods find them by their
 * tags. Buff effects use this list with the buff's serial number, and skill results from the
 * server lead to effects on the entities hit or at the aimed position.
 */
namespace Vandor.Client;

// Visual effects on an entity. Lasting ones are kept by kind, serial number and key until they are removed.
public partial class BaseEntity
{
    /// <summary>
    /// Null until the first effect is registered. Entries can outlive their effect, so each loop
    /// has to expect null cores.
    /// </summary>
    List<VFXCore> mVFXObjList;

    protected override Transform SocketHead => mSocketHead;
    protected override long EffectOwner => _objectId;

    /// <summary>Whether the player's settings allow effects of this owner on this entity.</summary>
    public bool IsOptionShowEntityEffect(long ownerObjectId) =>
        !mIsOptionShowOffEntity
        && (eSettingShowVFX)SettingUIOptions._showViewEffect switch
        {
            eSettingShowVFX.AllOn => true,
            eSettingShowVFX.OnlyMe => _isMyAvatar || IsMyObjectId(ownerObjectId),
            eSettingShowVFX.NoOtherPlayer => _entityType != eEntityType.PlayerCharacter || _isMyAvatar || IsMyObjectId(ownerObjectId),
            _ => false,
        };

    /// <summary>
    /// Distorting effects appear only on my hero, and only with the distortion option on; others
    /// need just a readable description.
    /// </summary>
    bool MayShow(EffectParam param) => param != null && (!param.Distorts || _isMyAvatar && SettingUIOptions._isDistortion);

    /// <summary>Shows an effect on the entity, or at its position if the effect isn't attached.</summary>
    public SceneObject ParseEffectParam(string param, long objectId)
    {
        // Effects of pet races are refused here, while the overload with a world position accepts
        // them.
        if (!IsOptionShowEntityEffect(objectId) || EffectParam.Of(param) is not { OfPetRace: false } read || !MayShow(read))
            return null;
        return SpawnEfxObj(read.Bundle, read.Asset, read.Bone, read.Attaches, read.Offset);
    }

    /// <summary>Shows an effect at a position in the world.</summary>
    public SceneObject ParseEffectParam(string param, Vector3 posWorld, long objectId)
    {
        if (!IsOptionShowEntityEffect(objectId) || EffectParam.Of(param) is not { } read || !MayShow(read))
            return null;
        // The offset is added along the world's axes: (0, 0, 1) lies one unit along world Z
        // whichever way the entity faces. Only the effect itself takes on the entity's rotation.
        var made = EfxMgr.NewEfxObj(read.Bundle, read.Asset, posWorld + read.Offset);
        if (made == null)
            return null;
        made.Transform.Rotation = Rotation;
        // Comes after the rotation, so that the effect begins in its final pose.
        Begin(made);
        return made;
    }

    /// <summary>
    /// Tags the effect but doesn't register it. UnregistVFXObj therefore can't find it, whereas
    /// DespawnEffectAllSameName does by its key, as long as it hangs below the entity.
    /// </summary>
    public SceneObject SpawnEfxObj(
        string bundleName,
        string assetName,
        string boneName,
        bool bIsAttach,
        Vector3 posParam,
        eVFXObjType type,
        long serialId,
        string keyName
    )
    {
        var made = SpawnEfxObj(bundleName, assetName, boneName, bIsAttach, posParam);
        if (made != null && made.Get<VFXCore>().Is(out var core))
            core.SetVFXObjType(type, serialId, keyName);
        return made;
    }

    public void PlayCamera(string clipName)
    {
        // On the way back to the title screen the camera is destroyed before the hero.
        if (_isMyAvatar && ZoneCameraCore.instance.Is(out var camera))
            camera.PlayCameraAnim(clipName);
    }

    /// <summary>Plays the camera animations that are named in the options of a hit effect.</summary>
    public void ParseHitEffect(string param)
    {
        if (!_isMyAvatar || string.IsNullOrEmpty(param))
            return;
        // Options are separated by '|', and each one that holds the camera key plays its clip. The
        // name is cut off after the key's length, so the key has to stand at the start of its
        // option.
        foreach (var part in param.AsSpan().Split('|'))
            if (param.AsSpan(part) is var option && option.Contains(EntityAnimHash.KEY_MECANIM_CAMERA, StringComparison.Ordinal))
                PlayCamera(option[EntityAnimHash.KEY_MECANIM_CAMERA.Length..].ToString());
    }

    /// <summary>Gets the bundle and the asset that an effect's description names.</summary>
    public static bool PreloadEffectWithParam(string param, out string bundleName, out string assetName)
    {
        (bundleName, assetName) =
            string.IsNullOrEmpty(param) || EffectParam.Of(param) is not { } read
                ? ("", "")
                : (read.Bundle, GUtilCore.AssetPathNameOnly(read.Asset));
        // Callers have to go by this result: the bundle may be filled in even if there is no asset
        // name.
        return assetName.Length > 0;
    }

    // ---- Lasting effects

    public void RegistVFXObj(SceneObject goVFX, eVFXObjType vfxObjType, long serialId, string keyName)
    {
        var core = goVFX == null ? null : goVFX.Get<VFXCore>();
        // An object without a core can't be tagged or found again, so it isn't registered and its
        // maker has to end it.
        if (core == null)
            return;
        // These tags are what the search and removal methods compare. Duplicates aren't checked
        // here; CreateBuffVFX asks ContainVFXObj beforehand.
        core.SetVFXObjType(vfxObjType, serialId, keyName);
        (mVFXObjList ??= []).Add(core);
    }

    /// <summary>
    /// Compares by one criterion only: the serial number if it is at least 1, else the key, else
    /// the kind. With serial 7 an effect of any kind matches if it has that number. Kind None finds
    /// nothing, even with a serial number.
    /// </summary>
    public bool ContainVFXObj(eVFXObjType vfxObjType, long serialId, string keyName)
    {
        if (mVFXObjList == null || vfxObjType == eVFXObjType.None)
            return false;
        // Runs backwards, because removing an entry that is gone shifts only those already
        // visited.
        for (var i = mVFXObjList.Count - 1; i >= 0; i--)
        {
            var core = mVFXObjList[i];
            if (core == null)
                mVFXObjList.RemoveAt(i);
            else if (
                serialId >= 1 ? core.mSerialId == serialId
                : !string.IsNullOrEmpty(keyName) ? core.mKeyName == keyName
                : serialId == 0 && core.mVFXObjType == vfxObjType
            )
                return true;
        }
        return false;
    }

    /// <summary>Removes all effects of a kind, or only those with this serial number or key.</summary>
    public void UnregistVFXObj(eVFXObjType objType, long serialId, string keyName)
    {
        if (mVFXObjList == null)
            return;
        // The kind counts only if neither serial number nor key is given; otherwise either of
        // these may match. (Buff, 0, "") removes all buff effects, (Buff, 7, "") just those with
        // serial 7, and (None, 0, "") only drops entries whose effect is gone.
        var ofKind = objType != eVFXObjType.None && serialId == 0 && string.IsNullOrEmpty(keyName);
        for (var i = mVFXObjList.Count - 1; i >= 0; i--)
        {
            var core = mVFXObjList[i];
            if (
                core != null
                && !(
                    ofKind
                        ? core.mVFXObjType == objType
                        : serialId >= 1 && core.mSerialId == serialId || !string.IsNullOrEmpty(keyName) && core.mKeyName == keyName
                )
            )
                continue;
            // Taken off the list before the release, so that code reached from ReleaseVFX no
            // longer finds it registered.
            mVFXObjList.RemoveAt(i);
            if (core != null)
                core.ReleaseVFX();
        }
    }

    public void UnregistVFXListAll()
    {
        if (mVFXObjList == null)
            return;
        // ReleaseVFX mustn't change this list, since foreach throws if the list is modified on the
        // way.
        foreach (var core in mVFXObjList)
            if (core != null)
                core.ReleaseVFX();
        mVFXObjList.Clear();
    }

    /// <summary>
    /// Searches the children instead of the list, inactive ones included, so it also reaches
    /// effects that were tagged but never registered.
    /// </summary>
    public void DespawnEffectAllSameName(string efxName)
    {
        foreach (var core in GetAllInChildren<VFXCore>(inactive: true))
            if (core.mKeyName == efxName)
                core.ReleaseVFX();
    }

    // ---- Effects of buffs

    public void CreateBuffVFX(int statusEffectId, long buffSerialId)
    {
        // A buff whose effect is registered isn't shown twice, so repeated calls do no harm for
        // lasting effects. The serial should be at least 1: with 0 the search goes by kind, and
        // any registered buff effect would block this one.
        if (
            ContainVFXObj(eVFXObjType.VFXObj_Buff, buffSerialId, "")
            || GExcelTableMgr.StatusEffectTable.TryGetData(statusEffectId) is not { Vfx.Length: > 0 } row
        )
            return;
        var made = ParseEffectParam(row.Vfx, _objectId);
        var core = made == null ? null : made.Get<VFXCore>();
        if (core == null)
            return;
        // Effects with a lifetime of their own end by themselves.
        if (core._lifeTime <= 0)
            RegistVFXObj(made, eVFXObjType.VFXObj_Buff, buffSerialId, "");
        else
            core.SetVFXObjType(eVFXObjType.VFXObj_Buff, buffSerialId, "");
    }

    public void RefreshShowBuffEfx()
    {
        if (IsDead() || _netObjectInfo._buffList.Count == 0)
            return;
        // If the settings forbid effects, all lasting ones go, not only those of buffs.
        if (!IsOptionShowEntityEffect(_objectId))
        {
            UnregistVFXListAll();
            return;
        }
        foreach (var buff in _netObjectInfo._buffList)
            if (buff._buffInfo.status_effect_id != 0)
                CreateBuffVFX(buff._buffInfo.status_effect_id, buff._buffInfo.buff_serial_id);
    }

    // ---- Results of this entity's skills

    /// <summary>Shows a skill's hits on all entities that it has hit, or its effect at the aimed position if it has hit none.</summary>
    public virtual void RecvNtf_SkillFire(int skillId, int abilityId, List<SKILL_FIRE_RESULT> lstSkillFireResult)
    {
        // Without hits the effect appears at FireRange in front of the entity: with range 5, at
        // the origin and facing +Z, at (0, 0, 5). If the ability targets its caster, it appears at
        // the entity's position.
        if (lstSkillFireResult is { Count: > 0 })
        {
            // The index passed on is the place in the server's list; entities that aren't found
            // are skipped but still counted.
            for (var i = 0; i < lstSkillFireResult.Count; i++)
                if (NetObjectMgr.instance.FindEntityFromAllObjects(lstSkillFireResult[i].object_id).Is(out BaseAIEntity struck))
                    struck.OnHitBySkillFire(lstSkillFireResult[i], _objectId, i, [abilityId]);
            // Stands outside the loop, so the camera reacts once per skill and not once per entity
            // hit.
            if (_isMyAvatar && this.Is(out BaseAIEntity me))
                ParseHitEffect(me.MyAIEntityController._netSkillInfo._hitEffectParam);
        }
        else if (
            abilityId != 0
            && GExcelTableMgr.AbilityTargetBaseTable.TryGetData(abilityId) is { TargetVFX.Length: > 0 } target
            && GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is { } skill
        )
            ParseEffectParam(
                target.TargetVFX,
                target.AbilityTargetType == (int)eAbilityTargetType.Caster ? Pos : Pos + Forward * skill.FireRange,
                _objectId
            );

        // Reached with or without hits: the passive effect and sound belong to the firing itself.
        if (GExcelTableMgr.SkillPassiveAbilityTable.TryGetData(skillId) is not { } passive)
            return;
        if (!string.IsNullOrEmpty(passive.FireVFX))
            ParseEffectParam(passive.FireVFX, Pos, _objectId);
        // The sound is limited to my own side, while the effect above depends on the settings.
        if (!string.IsNullOrEmpty(passive.FireSFX) && (_isMyAvatar || IsMyObjectId(_objectId)))
            SoundMgr.instance.PlaySoundEffect(passive.FireSFX);
    }
}

/// <summary>
/// The stored setting is cast to this type, so the order of the values must stay: 0 hides all, 3
/// shows all. A number outside this range hides all as well.
/// </summary>
public enum eSettingShowVFX
{
    AllOff,
    OnlyMe,
    NoOtherPlayer,
    AllOn,
}
