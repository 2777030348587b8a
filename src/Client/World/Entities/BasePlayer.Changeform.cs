/*
 * Swaps the hero's model for the one a transformation item calls for, swaps it back, and decides
 * which of his models are drawn. Sync notices and releases go through SetModelToChangeform_2,
 * which runs ChangeInto or ReturnToOwnShape and then refreshes speed, effects and visibility. A
 * monster or NPC gets a separate body in _goChangeform while the own model is switched off; a
 * HeroChange only rebuilds the parts of the own model. The flags derive from _itemInfoChangeform
 * and _modelChangeformType, so these two are set before anything that reads the flags.
 */
namespace Vandor.Client;

// Transformation: the hero takes the body of a monster or NPC, or wears the look of another hero on his own skeleton.
public partial class BasePlayer
{
    /// <summary>
    /// A table scale below this is ignored: 0 or 0.05 leaves the body as PutBelow placed it, while
    /// 2.5 is applied.
    /// </summary>
    const float SmallestScale = 0.1f;

    public ITEM_INFO _itemInfoChangeform { get; private set; }
    /// <summary>
    /// Null in his own shape and also during a HeroChange, which needs no body of its own.
    /// </summary>
    public SceneObject _goChangeform { get; private set; }
    public Animator _aniChangeform { get; private set; }
    public eChangeformType _modelChangeformType { get; private set; }

    public bool _isModelChangeform => _itemInfoChangeform != null;
    public bool _isChangeformMonsterOrNPC => _isModelChangeform && _modelChangeformType is eChangeformType.Monster or eChangeformType.NPC;
    public bool _isChangeformNPC => _isModelChangeform && _modelChangeformType == eChangeformType.NPC;
    public bool _isChangeformHeroChange => _isModelChangeform && _modelChangeformType == eChangeformType.HeroChange;

    public override Transform GetCurrentModelTransform() => _isChangeformMonsterOrNPC ? _goChangeform.Transform : _goEntityModel.Transform;

    public void OnRecv_ChangeformSync(ITEM_INFO item) => SetModelToChangeform(item);

    public void OnRecv_ChangeformSyncByItemId(int itemId) => SetModelToChangeform(ItemOf(itemId));

    public bool SetModelToChangeform(ITEM_INFO itemInfo) => SetModelToChangeform_2(itemInfo);

    public bool ReleaseChangeform() => SetModelToChangeform_2(null);

    /// <summary>Transforms the hero by an item; null ends the transformation. Does nothing if he already shows this record.</summary>
    public bool SetModelToChangeform_2(ITEM_INFO itemInfo)
    {
        // Compares records, not item IDs: another record with the same item_id runs the whole
        // change again.
        if (ReferenceEquals(itemInfo, _itemInfoChangeform))
            return true;
        // The steps after this run on failure, too. ChangeInto makes its checks before it touches
        // the present shape, so a refused item leaves that shape as it was.
        var done = itemInfo == null ? ReturnToOwnShape() : ChangeInto(itemInfo);
        ForgetRenderers();
        RefreshNavMoveSpeed();
        if (_isMyAvatar)
            TellShapeChanged();
        ParseEffectParam("vfx_common|Common/Common_E_Changeform|y=1", _objectId);
        RefreshDrawMeshEnable(eRefreshDrawMeshType.ChangeformOrMount);
        return done;
    }

    /// <summary>
    /// Outside auto mode only the skill pad is refreshed. In auto mode a Battle command is
    /// cancelled, while a Move command is kept and has its mounting time reset.
    /// </summary>
    static void TellShapeChanged()
    {
        Screen.ShowMyPad(hasOtherSkills: true);
        var auto = AutoPlayMgr.instance;
        if (!auto.IsAutoMode())
            return;
        if (auto.currentCommand.commandType == eAutoCommandType.Battle)
            auto.CancelAutoCommand();
        else if (auto.currentCommand.commandType == eAutoCommandType.Move)
            auto.currentCommand.ResetTryMountTime();
    }

    void ShowChangeformOn(bool on)
    {
        if (_isMyAvatar)
            Screen.ShowMyShape(on);
    }

    bool ChangeInto(ITEM_INFO itemInfo)
    {
        // Two look-ups lead to the body: the item gives the form, and the form's EntityID gives
        // the row with prefab and scale.
        if (
            GExcelTableMgr.ItemChangeformTable.TryGetData(itemInfo.item_id) is not { } form
            || GExcelTableMgr.EntityTable.TryGetData(form.EntityID) is not { } row
        )
            return false;
        if (form.ChangeformType == (int)eChangeformType.HeroChange)
        {
            if (form.ChangeformClassType != _netObjectInfo._classId)
                return false;
            // A monster's body must go first, because a HeroChange is shown on the own model. This
            // also clears the record, so the new one is stored only afterwards.
            if (_isChangeformMonsterOrNPC)
                ReturnToOwnShape();
            (_itemInfoChangeform, _modelChangeformType) = (itemInfo, eChangeformType.HeroChange);
            ShowChangeformOn(true);
            // Reads _isChangeformHeroChange to choose the look, hence after the record and type
            // are set.
            RefreshPlayerModelParts();
            return true;
        }
        // Taken before the models are exchanged, so that the new shape faces the same way.
        var rot = Rotation;
        if (!NewBody(row).Is(out var body))
            return false;
        var animator = body.GetInChildren<Animator>(inactive: true);
        if (animator == null)
        {
            GUtilCore.SafeDestroyImmediate(body);
            GUtilCore.Err_NoObj(row.Prefab);
            return false;
        }
        // Only the object that carries the animator is kept. If it is a child of the prefab's
        // root, it must be moved below the hero before the root is destroyed, or it would go with
        // it.
        var shape = animator.Owner;
        PutBelow(shape, Transform);
        if (row.DrawScale != 1 && row.DrawScale >= SmallestScale)
            shape.Transform.LocalScale = new(row.DrawScale);
        if (body != shape)
            GUtilCore.SafeDestroyImmediate(body);
        var before = _goChangeform;
        if (_modelObj != null)
            _modelObj.ReleaseAllEnchantVFX();
        (_itemInfoChangeform, _modelChangeformType, _aniChangeform, _goChangeform) = (
            itemInfo,
            (eChangeformType)form.ChangeformType,
            animator,
            shape
        );
        // Effects come from the body shown until now: from the first monster when one follows
        // another, otherwise from the own model. The old body must still exist here, so it is
        // destroyed afterwards.
        AttachVFXModelToNewModel(before == null ? _goEntityModel : before, shape);
        GUtilCore.SafeDestroyImmediate(before);
        ShowChangeformOn(true);
        _goEntityModel.SetActive(false);
        shape.SetActive(true);
        SetMyAnimator(animator);
        MecanimEventEmitterWithExcel.Attach(this, eAnimEntityType.ChangeformNormal, row.Prefab);
        // Passes the form's entity ID, so that the head socket is placed by the size of the new
        // body, not the hero's.
        Stand(shape, rot, row.EntityID);
        return true;
    }

    /// <summary>
    /// Clears the record first, so the flags already describe the own shape in all that follows.
    /// After a HeroChange there is no body to remove, and the refresh of the parts at the end
    /// brings back the worn equipment.
    /// </summary>
    bool ReturnToOwnShape()
    {
        (_itemInfoChangeform, _modelChangeformType) = (null, eChangeformType.None);
        ShowChangeformOn(false);
        var rot = Rotation;
        _goEntityModel.SetActive(true);
        SetMyAnimator(_aniEntityModel);
        if (_goChangeform != null)
        {
            // Effects and the rotation object leave the body before it is destroyed; both would
            // otherwise hang on a dead object.
            AttachVFXModelToNewModel(_goChangeform, _goEntityModel);
            _goChangeform.SetActive(false);
            MyPlayerController.SetMyRotationObject(_goEntityModel, rot);
            GUtilCore.SafeDestroyImmediate(_goChangeform);
        }
        (_aniChangeform, _goChangeform) = (null, null);
        MecanimEventEmitterWithExcel.Attach(this);
        // A rider's mount is what turns, so it takes precedence over his own model.
        Stand(_isModelVehicle ? _goVehicle : _goEntityModel, rot, _entityId);
        RefreshPlayerModelParts();
        return true;
    }

    /// <summary>
    /// Only asks the server; the model changes when SetModelToChangeform_2 is called.
    /// </summary>
    public void TrySend_CallChangeform(ITEM_INFO itemInfo, bool bCall)
    {
        if (itemInfo != null)
            GamePacket.instance.SendReq_CallCollectionItem(bCall, itemInfo.serial_number);
    }

    /// <summary>
    /// Ignored without a separate body, or when its animator lacks the state.
    /// </summary>
    public void PlayChangeformAni(int animHash, float tmBlend)
    {
        if (_goChangeform == null || _aniChangeform == null || !_aniChangeform.HasState(animHash))
            return;
        _aniChangeform.CrossFade(animHash, tmBlend);
    }

    /// <summary>Whether the skill belongs to the hero's present transformation.</summary>
    public bool IsChangeformSkillId(int skillId) =>
        _isChangeformMonsterOrNPC && GExcelTableMgr.ItemChangeformSkillTable.IsValidData(_itemInfoChangeform.item_id, skillId);

    // ---- Visibility of the models

    /// <summary>Whether nothing of this hero may be visible now.</summary>
    public bool IsHidden => mIsOptionShowOffEntity || _isMyAvatar && CutSceneUIMgr.IsPlayed;

    /// <summary>
    /// Switches renderers only; the objects stay active or inactive as they were. With the hero
    /// hidden by the settings, FadeinOrFadeout still draws him, and the OptionShowOffEntity call
    /// after the fade removes him. A monster or NPC shape hides both the own model and the mount.
    /// </summary>
    public void RefreshDrawMeshEnable(eRefreshDrawMeshType refreshType)
    {
        // A hero whom the settings hide fades out first.
        var hidden = IsHidden && !(mIsOptionShowOffEntity && refreshType == eRefreshDrawMeshType.FadeinOrFadeout);
        var own = !hidden && !_isChangeformMonsterOrNPC;
        // The mount comes first, since this also switches its child, the rider.
        SetAllRendererEnable(_goVehicle, own && _isModelVehicle);
        SetAllRendererEnable(_goEntityModel, own);
        SetAllRendererEnable(_goChangeform, !hidden && _isChangeformMonsterOrNPC);
        if (mPetEntity != null)
            SetAllRendererEnable(mPetEntity.Owner, !hidden);
    }

    /// <summary>Moves the effects of buffs to the new model, onto the bone with the same name. All other effects end.</summary>
    public void AttachVFXModelToNewModel(SceneObject goOldModel, SceneObject goNewModel)
    {
        if (goOldModel == null || goNewModel == null)
            return;
        foreach (var core in goOldModel.GetAllInChildren<VFXCore>(inactive: true))
        {
            if (core.mVFXObjType != eVFXObjType.VFXObj_Buff)
            {
                core.ReleaseVFX();
                continue;
            }
            var bone =
                core.Transform.Parent == null ? null : goNewModel.Transform.FindDeep(core.Transform.Parent.Owner.Name, contains: true);
            // On a matching bone the effect keeps its local offset and so follows the new
            // skeleton. Without one it stays where it is in the world and hangs on the hero
            // himself.
            if (bone != null)
                core.Transform.SetParent(bone, keepWorld: false);
            else
                core.Transform.SetParent(Transform, keepWorld: true);
        }
    }

    /// <summary>
    /// Draws the models first, since a fade on disabled renderers would not be seen, and switches
    /// them off only at the end. The setting is read again after the wait, so a change made during
    /// the fade counts.
    /// </summary>
    protected override IEnumerator Func_FadeChangeAlpha()
    {
        RefreshDrawMeshEnable(eRefreshDrawMeshType.FadeinOrFadeout);
        if (mFadeChangeAlphaEnd <= 0)
            ShowShadow(false);
        yield return ChangeAlpha(0);
        if (mIsOptionShowOffEntity)
            UnregistVFXListAll();
        else
            RefreshShowBuffEfx();
        ShowShadow(!IsHidden && mModelAlphaValue >= 1);
        RefreshDrawMeshEnable(eRefreshDrawMeshType.OptionShowOffEntity);
    }

    /// <summary>
    /// Accepts null, as a hero may have no mount or other body. Inactive children are included, so
    /// they are right when activated later.
    /// </summary>
    public static void SetAllRendererEnable(SceneObject go, bool bEnable)
    {
        if (go == null)
            return;
        foreach (var renderer in go.GetAllInChildren<MeshRenderer>(inactive: true))
            renderer.Enabled = bEnable;
    }
}

/// <summary>
/// RefreshDrawMeshEnable singles out FadeinOrFadeout; the other two have the same effect there.
/// </summary>
public enum eRefreshDrawMeshType
{
    FadeinOrFadeout,
    ChangeformOrMount,
    OptionShowOffEntity,
}
