/*
 * Puts the hero on a mount and takes him off again. SetModelToVehicle is the way in: it runs
 * MountUp or Dismount and then refreshes the drawing of the models. MountUp creates the mount's
 * body below the hero and hangs his own model on its saddle; Dismount reverses this. Both end in
 * Stand, which transformations use as well, to hand turning, animation and the height of the head
 * socket to the right model. _itemInfoVehicle marks him as riding and must be set or cleared
 * before Stand.
 */
namespace Vandor.Client;

// Riding: the mount's model turns and runs, and the hero is attached to its saddle bone.
public partial class BasePlayer
{
    /// <summary>
    /// A mount's model must have this bone, or MountUp refuses it.
    /// </summary>
    const string Saddle = "PC_Dummy";
    const float HigherInSaddle = 1.4f;

    public ITEM_INFO _itemInfoVehicle { get; private set; }
    /// <summary>
    /// Stays set but inactive after dismounting, until the next MountUp destroys it. Ask
    /// _isModelVehicle whether he is riding.
    /// </summary>
    public SceneObject _goVehicle { get; private set; }
    public Animator _aniVehicle { get; private set; }
    public BaseVehicle _myVehicle { get; private set; }
    public bool _isModelVehicle => _itemInfoVehicle != null;

    /// <summary>How far the mount reaches out in front of its rider; 0 on foot.</summary>
    public float _vehicleReach => _isModelVehicle ? mVehicleReach : 0;
    /// <summary>
    /// Half the mount's scaled depth: PickSizeZ 3 at DrawScale 1.2 gives 1.8. Not reset on
    /// dismounting, so read it through _vehicleReach.
    /// </summary>
    float mVehicleReach;

    static void PutBelow(SceneObject thing, Transform parent)
    {
        GUtilCore.SetParent(thing.Transform, parent);
        GUtilCore.InitLocalPos(thing);
    }

    static ITEM_INFO ItemOf(int itemId) => new() { item_id = itemId, equipment_level = 1 };

    public void OnRecv_MountSync(ITEM_INFO item) => SetModelToVehicle(item);

    public void OnRecv_MountSyncByItemId(int itemId) => SetModelToVehicle(ItemOf(itemId));

    public bool ReleaseVehicle() => SetModelToVehicle(null);

    /// <summary>Puts the hero on the given mount; null makes him dismount. Does nothing if he already shows this record.</summary>
    public bool SetModelToVehicle(ITEM_INFO itemInfo)
    {
        // Compares records, not item IDs, so a new record for the same mount builds it again.
        if (ReferenceEquals(itemInfo, _itemInfoVehicle))
            return true;
        var rot = Rotation;
        var done = itemInfo == null ? Dismount(rot) : MountUp(itemInfo, rot);
        ForgetRenderers();
        if (_isMyAvatar)
            Screen.ShowMyPad(hasOtherSkills: false);
        RefreshDrawMeshEnable(eRefreshDrawMeshType.ChangeformOrMount);
        return done;
    }

    bool MountUp(ITEM_INFO itemInfo, Quaternion rot)
    {
        // The rider may be a child of the old mount and would be destroyed with it, so he is moved
        // out first.
        if (_goVehicle != null)
        {
            PutBelow(_goEntityModel, Transform);
            GUtilCore.SafeDestroyImmediate(_goVehicle);
            (_aniVehicle, _myVehicle, _goVehicle) = (null, null, null);
        }
        // The old mount is given up before the new one is looked up, so each failure below leaves
        // no mount recorded.
        _itemInfoVehicle = null;
        if (GExcelTableMgr.ItemMountTable.TryGetData(itemInfo.item_id) is not { } mount)
        {
            GLog.LogError("[Error]Not Found CollectionMount.");
            return false;
        }
        if (GExcelTableMgr.EntityTable.TryGetData(mount.EntityID) is not { } row)
        {
            GLog.LogError("[Error]Not Found EntityData.");
            return false;
        }
        if (!NewBody(row).Is(out var body))
            return false;
        var animator = body.GetInChildren<Animator>(inactive: true);
        var saddle = body.Transform.FindDeep(Saddle);
        if (animator == null || saddle == null)
        {
            GUtilCore.Err_NoObj(row.Prefab);
            GUtilCore.SafeDestroyImmediate(body);
            return false;
        }
        PutBelow(body, Transform);
        (_goVehicle, _itemInfoVehicle, _aniVehicle, mVehicleReach) = (body, itemInfo, animator, row.PickSizeZ * row.DrawScale / 2);
        // Uses the component that the prefab brings, and adds one only if it has none.
        _myVehicle = body.GetInChildren<BaseVehicle>(inactive: true);
        if (_myVehicle == null)
            _myVehicle = body.Add<BaseVehicle>();
        PutBelow(_goEntityModel, saddle);
        Stand(body, rot, _entityId);
        _myVehicle.SetVehicleInfo(row.EntityID, _isMyAvatar, this);
        return true;
    }

    bool Dismount(Quaternion rot)
    {
        // The rider leaves the saddle before the mount is deactivated; as its child he would
        // vanish with it.
        PutBelow(_goEntityModel, Transform);
        _itemInfoVehicle = null;
        if (_goVehicle != null)
        {
            _goVehicle.SetActive(false);
            if (_myVehicle != null)
                _myVehicle.SetVehicleInfo(0, false, null);
        }
        Stand(_goEntityModel, rot, _entityId);
        if (_isMyAvatar)
            Riding.StartCooltime_Mount();
        return true;
    }

    /// <summary>Makes another model the one that turns and plays the hero's state: the mount's or his own.</summary>
    void Stand(SceneObject turns, Quaternion rot, int entityId)
    {
        MyPlayerController.SetMyRotationObject(turns, rot);
        MyPlayerController.PlayState_IdleOrMove();
        MyPlayerController.RefreshPlayerIdlerOrMoveAni();
        RefreshBuffState(eCCType.None);
        // The entity ID decides the height: a transformation passes that of its body, the other
        // callers pass the hero's own.
        RefreshSocketHeadPosition(entityId);
    }

    /// <summary>Creates the model of a table row, with the material that the row names.</summary>
    static SceneObject NewBody(TData_Entity row)
    {
        // Gives null if the prefab cannot be loaded, so callers must test the result before they
        // change the hero.
        var template = Resources.Load<SceneObject>(row.BundleName, GUtilCore.AssetPathNameOnly(row.Prefab));
        if (template == null)
        {
            GUtilCore.Err_NoObj($"{row.BundleName}|{row.Prefab}");
            return null;
        }
        var body = GUtilCore.SafeInstantiate(template);
        body.SetActive(true);
        // The material is optional: without a name, or if loading fails, the prefab keeps its own.
        // Otherwise it replaces the whole material list of the first renderer found.
        if (
            string.IsNullOrEmpty(row.PrefabMaterial)
            || Resources.Load<Material>(row.BundleNameMaterial, GUtilCore.AssetPathNameOnly(row.PrefabMaterial)) is not { } material
        )
            return body;
        if (body.GetInChildren<MeshRenderer>(inactive: true).Is(out var renderer))
            renderer.SharedMaterials = [material];
        return body;
    }

    public void PlayVehicleAni(int animHash, float tmBlend)
    {
        if (_myVehicle != null)
            _myVehicle.Native_PlayAnim(animHash, tmBlend, 1, true);
    }

    public override void SetAnimationSpeed(float animSpeed)
    {
        base.SetAnimationSpeed(animSpeed);
        // The mount's speed is kept between 0 and 2: 3.5 becomes 2, and -1 becomes 0. The base
        // method gets the value as it came.
        if (_isModelVehicle && _aniVehicle != null)
            _aniVehicle.Speed = Math.Clamp(animSpeed, 0, 2);
    }

    /// <summary>Asks the server to mount the equipped mount, or to dismount.</summary>
    public void TrySend_MountMountingItem()
    {
        if (ConstCollection.GetRegistedCollectionItem(eItemType.Mount, 0) is not { } mount)
            return;
        // Dismounting is allowed in any zone, mounting only where the zone permits it. The flag
        // sent is true to mount and false to dismount.
        if (_isModelVehicle || ConstDataMgr._currentZoneInfo._isMountable)
            GamePacket.instance.SendReq_CallCollectionItem(!_isModelVehicle, mount.serial_number);
    }

    public void RefreshSocketHeadPosition(int entityId)
    {
        if (mSocketHead == null)
            SetSocketHead();
        // A hero 2 high at scale 1 has the socket at 2 on foot. Riding a mount with NameTagHeight
        // 0.5, he has it at 2 * 1.4 + 0.5 = 3.3. An unknown entity counts as 1 high, and a mount
        // without a row adds 0.
        var height = GExcelTableMgr.EntityTable.TryGetData(entityId) is { } row ? row.PickSizeY * row.DrawScale : 1;
        if (_isModelVehicle)
            height = height * HigherInSaddle + (GExcelTableMgr.ItemMountTable.TryGetData(_itemInfoVehicle.item_id)?.NameTagHeight ?? 0);
        mSocketHead.LocalPosition = new(0, height, 0);
    }
}
