/*
 * Dresses a hero in clothes, weapons and wings, or in a costume or other hero that replaces them.
 * InitCharModel records the skeleton and its bones, ApplyCharFullSet copies the wanted look into
 * mPartFullSet, and Dress turns it into equipping and unequipping the slots of mPartList.
 * EquipPart starts a routine for a part, which loads mesh and material, hangs the result on the
 * model and ends in Finish. Deactivating stops the routines, so _underWay and _cutShort record
 * whether Dress has to run again. Window models are also kept out of view until their last part
 * has ended.
 */
namespace Vandor.Client;

/// <summary>Component for a hero's body: a skeleton with exchangeable parts. Clothes are skinned to it, weapons hang on a bone.</summary>
public partial class ModelObj : GameBehaviour
{
    /// <summary>
    /// HideForChangePart shifts X by HideStep and takes a model beyond HiddenBeyond for hidden.
    /// This works as long as the normal X lies between -1000 and 1000.
    /// </summary>
    const float HiddenBeyond = 1000,
        HideStep = 2000;
    static readonly Vector3 OutOfSight = new(0, -10000, 0);

    /// <summary>Position and scale of the wings of the highest tier on the back of each class.</summary>
    static readonly (string Dummy, Vector3 Position, float Scale)[] WingPlaces =
    [
        default,
        ("PC_Slayer_Dummy01", new(-0.2f, -0.2f, 0), 0.25f),
        ("PC_Wizard_Dummy01", new(-0.2f, -0.1f, 0), 0.2f),
        ("PC_Berserker_Dummy01", new(-0.4f, -0.2f, 0), 0.3f),
        ("PC_Ranger_Dummy01", new(-0.2f, -0.1f, 0), 0.2f),
    ];

    readonly Part[] mPartList = [.. Enumerable.Range(0, (int)PartType.Max).Select(type => new Part((PartType)type))];
    bool mIsUIObj;
    /// <summary>
    /// Layer that parts get when they are bound or hung. Setting _Layer only stores it and doesn't
    /// change objects that are already there.
    /// </summary>
    int mLayerThis = Layers.Player;
    BasePlayer mPlayerEntity;
    SceneObject mGoAni;
    /// <summary>
    /// Number of part routines that were started and haven't been through Finish. OnDisabled reads
    /// it to see whether loading is being interrupted.
    /// </summary>
    int _underWay;
    /// <summary>
    /// True if the look has to be applied again on enabling, because loading was stopped or
    /// couldn't start.
    /// </summary>
    bool _cutShort;

    /// <summary>Copy of the look that was applied last.</summary>
    public PartFullSet mPartFullSet { get; } = new();
    public SceneObject _goModel { get; private set; }
    public Animator mAniModel { get; private set; }
    public int _classId { get; private set; }
    public int _Layer
    {
        set => mLayerThis = value;
    }

    /// <summary>Raised when the loading of a part has ended, successfully or not.</summary>
    public event Action<Part> eventOnCompletedLoadAndSetPart;

    protected override void OnCreated()
    {
        foreach (var part in mPartList)
            part.SetModelObj(this);
    }

    protected override void OnEnabled()
    {
        if (!_cutShort)
            return;
        _cutShort = false;
        Dress();
    }

    /// <summary>Deactivating interrupts the loading of parts; OnEnabled starts it again.</summary>
    protected override void OnDisabled()
    {
        (_cutShort, _underWay) = (_underWay > 0, 0);
        // Stopped routines never reach Finish, so the count is set to 0 above instead of being
        // counted down.
        StopAllRoutines();
    }

    protected override void OnDestroyed() => ClearAll();

    /// <summary>Adds the component to the object that holds the entity's animator, and applies the look.</summary>
    public static ModelObj AddModelObjComponent(SceneObject goEntity, int classId, PartFullSet fullSet, int layer = Layers.Player)
    {
        if (goEntity == null)
            return null;
        var model = goEntity.Get<ModelObj>();
        if (model == null)
        {
            var animator = goEntity.GetInChildren<Animator>(inactive: true);
            if (animator == null)
                return null;
            var parent = animator.Transform.Parent;
            model = (parent == null ? goEntity : parent.Owner).Add<ModelObj>();
        }
        // The player must be known before InitCharModel, since dressing asks whether he is hidden
        // and searches his object for effects.
        if (goEntity.Get<BasePlayer>().Is(out var player))
            model.SetPlayer(player);
        model.InitCharModel(goEntity, classId, fullSet, false);
        // InitCharModel sets the layer back to Layers.Player for models outside windows, so the
        // wanted layer is stored after it. Parts that finish loading later take it from this
        // field.
        model.mLayerThis = layer;
        GUtilCore.SetLayer(model.Owner, layer);
        return model;
    }

    public static ModelObj AddModelObjComponent(
        SceneObject goEntity,
        int classId,
        List<ITEM_INFO> lstEquipItem,
        List<ITEM_INFO> lstCollection,
        ModelCustomSet customSet,
        List<ITEM_INFO> lstCostume,
        int layer = Layers.Player
    ) =>
        AddModelObjComponent(
            goEntity,
            classId,
            ConstModelObj.NewPartFullSet(classId, lstEquipItem, lstCollection, customSet, lstCostume, false),
            layer
        );

    public void SetPlayer(BasePlayer player) => mPlayerEntity = player;

    public void SetModel(SceneObject goModel) => _goModel = goModel;

    public void InitCharModel(SceneObject goModel, int classId, PartFullSet fullSet, bool isUIObj)
    {
        if (goModel == null)
            return;
        (_goModel, mIsUIObj, _classId) = (goModel, isUIObj, classId);
        if (mAniModel == null)
            mAniModel = goModel.GetInChildren<Animator>(inactive: true);
        mGoAni = mAniModel == null ? null : mAniModel.Owner;
        if (!isUIObj)
            mLayerThis = Layers.Player;
        // The bones must be set before the look is applied, because EquipAttach refuses a part
        // without one. For attached wings the animator's object only fulfils that condition;
        // HangOnSpine finds their real place.
        GetPart(PartType.Weapon_R).SetAttchBone(FindBone(ConstModelObj.BONE_HAND_R));
        GetPart(PartType.Weapon_L).SetAttchBone(FindBone(ConstModelObj.BONE_HAND_L));
        GetPart(PartType.Wing).SetAttchBone(mGoAni);
        ApplyCharFullSet(fullSet);
    }

    SceneObject FindBone(string name)
    {
        var bone = mGoAni == null ? null : mGoAni.Transform.FindDeep(name);
        if (bone != null)
            return bone.Owner;
        GUtilCore.Err_NoObj(mGoAni, name);
        return null;
    }

    public Part GetPart(PartType partType) => partType is > PartType.None and < PartType.Max ? mPartList[(int)partType] : null;

    public bool IsCostume() => GetPart(PartType.Costume)._goCur != null;

    public bool IsPartsLoading() => Array.Exists(mPartList, part => part.mIsPartLoading);

    // ---- Applying a look

    static bool KeepsWing(MeshInfo hero) =>
        hero != null
        && (
            hero._meshPrefab.Contains("ChaosHero", StringComparison.Ordinal) || hero._meshPrefab.Contains("siege", StringComparison.Ordinal)
        );

    /// <summary>Applies a look. Only parts that differ are loaded.</summary>
    public void ApplyCharFullSet(PartFullSet fullSet)
    {
        // WearOnePiece empties slots of the look, so it works on this copy and not on the caller's
        // set.
        mPartFullSet.DeepCopy(fullSet);
        Dress();
    }

    void Dress()
    {
        if (mIsUIObj)
        {
            // Flags may still stand from routines that were stopped before Finish. They are
            // cleared and the model comes back into view; EquipPart hides it again if a part has
            // to be loaded.
            foreach (var part in mPartList)
                part.mIsPartLoading = false;
            HideForChangePart(false);
        }
        if (mPartFullSet._heroChange != null || mPartFullSet._costume != null)
            WearOnePiece();
        else
            WearPieces();
        SetPlayerCollectionCustomEffect(mPartFullSet);
        ApplyEnchantVFX(mPartFullSet);
    }

    void WearOnePiece()
    {
        var (set, hero) = (mPartFullSet, mPartFullSet._heroChange);
        // Wings stay only with a hero whose mesh path contains ChaosHero or siege, with upper and
        // lower case as written.
        var keepsWing = KeepsWing(hero);
        foreach (
            var type in (ReadOnlySpan<PartType>)
                [PartType.Head, PartType.Body, PartType.Hand, PartType.Feet, PartType.Weapon_L, PartType.Weapon_R, PartType.Wing]
        )
        {
            // The slot is emptied too, so that a load which ends later finds its mesh no longer
            // wanted.
            if (type != PartType.Wing || !keepsWing)
                set[type] = null;
            GetPart(type).Unequip();
        }
        if (hero == null)
        {
            GetPart(PartType.HeroChange).Unequip();
            EquipPart(PartType.Costume, set._costume);
            return;
        }
        // A hero change wins over a costume: if both are set, the costume is dropped from the
        // copy.
        set.SetCostumeNull();
        GetPart(PartType.Costume).Unequip();
        EquipPart(PartType.HeroChange, hero);
        if (keepsWing)
            EquipAttachHeroWing(PartType.Wing, set[PartType.Wing]);
    }

    void WearPieces()
    {
        // One-piece looks stand in for the single pieces, so both are taken off before those are
        // put on.
        GetPart(PartType.Costume).Unequip();
        GetPart(PartType.HeroChange).Unequip();
        foreach (var type in (ReadOnlySpan<PartType>)[PartType.Head, PartType.Body, PartType.Hand, PartType.Feet])
            if (mPartFullSet[type] is { } mesh)
                EquipPart(type, mesh);
            else
                GetPart(type).Unequip();
        foreach (var type in (ReadOnlySpan<PartType>)[PartType.Weapon_R, PartType.Weapon_L, PartType.Wing])
            EquipAttach(type, mPartFullSet[type]);
    }

    // Whether the hero is hidden by the limit in the settings. His parts aren't loaded then.
    bool IsHiddenPlayer => mPlayerEntity != null && mPlayerEntity.mIsOptionShowOffEntity;

    /// <summary>
    /// Starts loading a part and doesn't wait for it. True means that the part is already worn, is
    /// being loaded or waits for OnEnabled, not that loading succeeded. False means no mesh, a
    /// hidden player or no such part.
    /// </summary>
    public bool EquipPart(PartType partType, MeshInfo meshInfo)
    {
        if (meshInfo == null || IsHiddenPlayer || GetPart(partType) is not { } part)
            return false;
        if (part.IsSameMeshInfo(meshInfo))
            return true;
        // Done before the check for inactive objects, so an inactive window model stays out of
        // view until OnEnabled dresses it again.
        if (mIsUIObj)
        {
            HideForChangePart(true);
            part.mIsPartLoading = true;
        }
        // Routines don't run on inactive objects: OnEnabled applies the look later.
        if (!ActiveAndEnabled)
        {
            _cutShort = true;
            return true;
        }
        // The count goes up before the start, because a routine with nothing to load has no yield
        // before Finish, which takes it down.
        _underWay++;
        StartRoutine(Func_LoadAndSetPart(part, meshInfo));
        return true;
    }

    public bool EquipAttach(PartType partType, MeshInfo meshInfo) =>
        GetPart(partType) is { } part && part._goBone != null && EquipAttachHeroWing(partType, meshInfo);

    public bool EquipAttachHeroWing(PartType partType, MeshInfo meshInfo)
    {
        if (IsHiddenPlayer || GetPart(partType) is not { } part)
            return false;
        if (meshInfo != null)
            return EquipPart(partType, meshInfo);
        part.Unequip();
        return true;
    }

    /// <summary>
    /// Loads the mesh only if it differs from the part's present one, and then the material on the
    /// same condition, so a change of material alone builds no new object. Equip gets both together
    /// after the loads are over. A failed load leaves its variable null, and the routine still goes
    /// on to Finish.
    /// </summary>
    IEnumerator Func_LoadAndSetPart(Part part, MeshInfo info)
    {
        SceneObject made = null;
        if (!part.IsSameMesh(info._meshPrefab))
        {
            var (bundle, asset) = (GUtilCore.AssetPathNameOnly(info._meshBundle), GUtilCore.AssetPathNameOnly(info._meshPrefab));
            if (Resources.Has<SceneObject>(bundle, asset))
            {
                var loading = Resources.LoadLater<SceneObject>(bundle, asset);
                yield return loading;
                // Only if the part still wants this mesh: the look may have changed during the loading.
                if (mPartFullSet.GetMeshInfo(part._partType) is { } wanted && wanted._meshPrefab == info._meshPrefab)
                    part.ClearMeshString();
                if (loading.Asset.Is(out var template))
                    made = NewPartOf(template, info);
            }
            else
                GLog.LogError($"No loadingMesh:Bundle({bundle}) Asset({asset})");
        }
        Material material = null;
        if (info._mtrlPrefab.Length > 0 && !part.IsSameMtrl(info._mtrlPrefab))
        {
            var loading = Resources.LoadLater<Material>(
                GUtilCore.AssetPathNameOnly(info._mtrlBundle),
                GUtilCore.AssetPathNameOnly(info._mtrlPrefab)
            );
            yield return loading;
            material = loading.Asset;
        }
        if (made != null)
        {
            Hang(made, part, info);
            part.Equip(made, info._meshPrefab, material, info._mtrlPrefab);
        }
        else if (material != null)
            part.SetMaterial(material, info._mtrlPrefab, info._mIsWingAttach);
        Finish(part);
    }

    SceneObject NewPartOf(SceneObject template, MeshInfo info)
    {
        if (info._mIsWingAttach)
        {
            var wing = GUtilCore.NewPrefabGameObj(template, null);
            // The wing has no parent yet, and its material may still have to be loaded. Until
            // HangOnSpine places it, it waits at Y -10000, where it isn't seen.
            wing.Transform.LocalPosition = OutOfSight;
            foreach (var skin in wing.GetAllInChildren<SkinnedRenderer>(inactive: true))
                skin.CastsShadow = false;
            return wing;
        }
        // Stays null if the template has no skins, like a plain weapon, or if the model has no
        // animator. The template is then copied whole.
        SceneObject bound = null;
        foreach (var skin in template.GetAllInChildren<SkinnedRenderer>(inactive: true))
            bound = ProcessBonedObject(skin);
        return bound != null ? bound : GUtilCore.NewPrefabGameObj(template, null);
    }

    /// <summary>Skins the part to this model's skeleton. Bones that the skeleton lacks stay empty.</summary>
    SceneObject ProcessBonedObject(SkinnedRenderer source)
    {
        if (mGoAni == null)
        {
            GUtilCore.Err_NoObj("ModelObj : ProcessBonedObject => 모델이 NULL");
            return null;
        }
        if (source == null)
        {
            GUtilCore.Err_NoObj("ModelObj : ProcessBonedObject => 메쉬 렌더러가 NULL");
            return null;
        }
        var parent = source.Transform.Parent;
        return Rebind(source, mGoAni.Transform, parent == null ? source.Name : parent.Name, mLayerThis).Owner;
    }

    /// <summary>Creates a copy of a skin below another skeleton and binds it to that.</summary>
    public static SkinnedRenderer Rebind(SkinnedRenderer source, Transform skeleton, string name, int layer)
    {
        // The object is created below the skeleton at once. It uses the mesh and materials of the
        // source; only the object and its binding are new.
        var skin = new SceneObject(name, skeleton) { Layer = layer }.Add<SkinnedRenderer>();
        (skin.Mesh, skin.SharedMaterials) = (source.Mesh, source.SharedMaterials);
        skin.Bind(skeleton);
        return skin;
    }

    void Hang(SceneObject made, Part part, MeshInfo info)
    {
        if (info._mIsWingAttach)
        {
            HangOnSpine(made, info);
            return;
        }
        // Skinned parts already lie below the skeleton and have their layer from Rebind, so only
        // the others are hung on the bone.
        if (part._goBone != null && made.Get<SkinnedRenderer>() == null)
        {
            GUtilCore.SetParent(made.Transform, part._goBone.Transform);
            GUtilCore.SetLayer(made, mLayerThis);
        }
        GUtilCore.InitLocalPos(made);
    }

    void HangOnSpine(SceneObject made, MeshInfo info)
    {
        // Classes 1 to 4 have an entry; others get the default, whose Dummy is null, and the wing
        // sits on BONE_WING without an offset. Class 3 gives PC_Berserker_Dummy01, position (-0.4,
        // -0.2, 0) and scale 0.3, and BONE_WING is then searched below that dummy.
        var place = (int)info._mPlayerClassId is >= 1 and <= 4 and var classId ? WingPlaces[classId] : default;
        var holder = place.Dummy == null ? null : FindOwnBone(place.Dummy);
        var spine = holder == null ? FindOwnBone(ConstModelObj.BONE_WING) : holder.FindDeep(ConstModelObj.BONE_WING);
        // Without a spine the wing gets no parent and stays at OutOfSight.
        if (spine == null)
            return;
        GUtilCore.SetParent(made.Transform, spine);
        GUtilCore.SetLayer(made, mLayerThis);
        GUtilCore.InitLocalPos(made);
        if (place.Dummy == null)
            return;
        (made.Transform.LocalPosition, made.Transform.LocalEuler, made.Transform.LocalScale) = (
            place.Position,
            new(-70, 90, 0),
            new(place.Scale)
        );
    }

    /// <summary>
    /// Last step of the routine, after a failed load too. Without it the flag would stay set and a
    /// window's model would remain out of view.
    /// </summary>
    void Finish(Part part)
    {
        _underWay--;
        if (mIsUIObj)
        {
            part.mIsPartLoading = false;
            // With two parts loading, the first to end still finds the other's flag and the model
            // stays away; the second brings it back.
            HideForChangePart(IsPartsLoading());
        }
        if (mPlayerEntity != null)
        {
            mPlayerEntity.OnPartChanged();
            if (mPlayerEntity.IsHidden)
                BasePlayer.SetAllRendererEnable(part._goCur, false);
            // Quality 0 turns this off for any player, quality 1 only for other players'
            // characters. It is repeated after each part, because a part can bring new materials.
            if (
                SettingUIOptions._graphicQuality == 0
                || SettingUIOptions._graphicQuality == 1 && mPlayerEntity._objectType == eNetObjectType.OtherPlayerCharacter
            )
                mPlayerEntity.MatShader_ToggleSpecularCubeMap(false);
        }
        eventOnCompletedLoadAndSetPart?.Invoke(part);
    }

    /// <summary>Moves a window's model out of view while its parts are loading, so that the hero isn't seen half dressed.</summary>
    public void HideForChangePart(bool hide)
    {
        if (!mIsUIObj || _goModel == null)
            return;
        var place = _goModel.Transform.LocalPosition;
        // The present place is tested first, so a repeated call doesn't shift the model twice: X 3
        // becomes -1997, stays there on a second hide, and returns to 3 on showing.
        if (hide ? place.X > -HiddenBeyond : place.X < -HiddenBeyond)
            _goModel.Transform.LocalPosition = place with { X = place.X + (hide ? -HideStep : HideStep) };
    }

    // ---- Removing parts

    public void ClearAll()
    {
        (mAniModel, mGoAni, _goModel, _classId) = (null, null, null, 0);
        (mModelPrefab, mMtrlPrefab) = ("", "");
        foreach (var part in mPartList)
            part.Clear();
        // The stopped routines skip Finish, so the count is reset by hand. With _cutShort false, a
        // later OnEnabled doesn't dress the cleared model.
        StopAllRoutines();
        (_underWay, _cutShort) = (0, false);
    }

    public void ReleaseModel()
    {
        ClearAll();
        // Runs backwards because detaching a child shortens the list. Detaching also takes it out
        // of searches below this object at once, whenever its destruction takes effect.
        for (var i = Transform.ChildCount - 1; i >= 0; i--)
        {
            var child = Transform.GetChild(i);
            child.SetParent(null, keepWorld: true);
            GUtilCore.SafeDestroy(child.Owner);
        }
    }

    public string GetDesc() => string.Concat(mPartList.Select(part => $"     {part.GetDesc()}\r\n"));
}

/// <summary>Hero's body for windows.</summary>
public sealed class ModelObjEx : ModelObj;
