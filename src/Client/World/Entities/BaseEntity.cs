/*
 * Keeps the identity, kind and scale of one object in the zone and takes it apart when it leaves.
 * The identity sits in a NetObjectInfo that several properties pass through, while subclasses set
 * _entityType on creation. Despawning runs from RecvNtf_InvisibleObject through DespawnEntity to
 * OnDespawned and then disposes of the Owner. Two kinds steer this: _entityType picks the registry
 * that ClearNetObjectId takes the entity from, and _objectType picks the way of disposal, so both
 * must be set and match.
 */
namespace Vandor.Client;

/// <summary>Object in the zone that has an ID and a kind: hero, monster, NPC, pet, gate, building and so on.</summary>
public partial class BaseEntity : EntityBehaviour
{
    /// <summary>
    /// ShareNetObjectInfo can swap this instance, so read it through the properties instead of
    /// keeping a reference to it.
    /// </summary>
    NetObjectInfo mNetObjectInfo = new();

    public NetObjectInfo _netObjectInfo => mNetObjectInfo;
    public long _objectId => mNetObjectInfo._objectId;
    public int _entityId => mNetObjectInfo._entityId;
    public string _objectName => mNetObjectInfo._objectName;
    public eNetObjectType _objectType => mNetObjectInfo._objectType;
    public int _teamId => mNetObjectInfo._teamId;
    /// <summary>
    /// Looked up by _entityId at each read. It can be null when the table has no such row, so
    /// callers check it first.
    /// </summary>
    public TData_Entity _entityData => GExcelTableMgr.EntityTable.TryGetData(_entityId);

    public eEntityType _entityType { get; private set; }
    public int mEntityCollisionFlag { get; private set; }

    /// <summary>ID of the hero to whom this pet belongs, or who has cast this object.</summary>
    public long _ownerObjectId { get; private set; }
    public bool _isMyAvatar { get; private set; }

    /// <summary>Whether this hero is hidden because there are more heroes around than the player's setting allows.</summary>
    public bool mIsOptionShowOffEntity { get; set; }
    public float _drawScale { get; private set; } = 1;
    public float _hitRadius { get; private set; } = 1;
    public bool IsNetSyncEntity { get; private set; }
    public bool _isSpawned { get; set; }

    /// <summary>Whether the entity blocks the way of others.</summary>
    public bool _isBlockObj { get; protected set; }
    public NavObstacle _navMeshObstacle { get; protected set; }
    public bool mIsRotateOnHit { get; protected set; } = true;

    /// <summary>Which heroes this monster attacks, by their behavior towards other players.</summary>
    public int mPlayerTargetPKType { get; protected set; }
    public virtual BaseEntityController _myEntityController { get; protected set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        _myEntityController = Get<BaseEntityController>();
        _hitRadius = 1;
    }

    /// <summary>
    /// Makes this entity use the same instance as another holder, so that a change of name, team or
    /// ID through one shows in both.
    /// </summary>
    protected void ShareNetObjectInfo(NetObjectInfo info) => mNetObjectInfo = info;

    public void SetMyAvatar(bool mine) => _isMyAvatar = mine;

    public void SetOwnerObjectId(long id) => _ownerObjectId = id;

    public void SetIsNetSyncEntity(bool synced) => IsNetSyncEntity = synced;

    public virtual void SetObjectName(string objectName) => mNetObjectInfo.SetObjectName(objectName);

    public virtual void SetTeamId(int teamId, bool bTeam) => mNetObjectInfo.SetTeamId(teamId);

    /// <summary>
    /// Sets the type and its collision flag together, so that the flag can't lag behind the type.
    /// </summary>
    public virtual void SetEntityType(eEntityType type) =>
        (_entityType, mEntityCollisionFlag) = (type, eCollisionFlag.GetEntityCollisionFlag(type));

    public bool IsActive() => Owner.Active;

    /// <summary>
    /// Relies on the order of eEntityType: whatever lies outside the range from PlayerCharacter to
    /// Gather counts as a prop. A new member changes the result by its place in the enum.
    /// </summary>
    public bool IsPropEntity() => _entityType is < eEntityType.PlayerCharacter or > eEntityType.Gather;

    /// <summary>
    /// An entity without a life of its own counts as dead. Kinds that can be targeted or used
    /// override this, as BaseGather does.
    /// </summary>
    public virtual bool IsDead() => true;

    public virtual bool IsAlive() => false;

    public virtual eAIEntityState GetFSMState() => eAIEntityState.None;

    public virtual void SetEntityPosImmediately(Vector3 pos) => SetEntityPos(pos);

    /// <summary>
    /// Expects the unscaled radius from the table: a drawScale of 1.5 and a hitRadius of 0.6 give
    /// 0.9. Repeated calls don't add up, as both fields are overwritten.
    /// </summary>
    public void SetScaleWithDrawScale(float drawScale, float hitRadius)
    {
        _drawScale = drawScale;
        SetDrawScale(drawScale);
        _hitRadius = drawScale * hitRadius;
        SetSocketHead();
    }

    public string GetEntityDesc() =>
        $"* 엔티티:{_objectName} EntityId({_entityId}) EntityType({_entityType}) ObjectId({_objectId}) ObjectType({_objectType}) Pos({Pos}) ModelLocalPos({(_goEntityModel == null ? default : _goEntityModel.Transform.LocalPosition)})";

    // ---- Appearing and disappearing

    public virtual void RecvAck_VisibleObject() { }

    public virtual void RecvNtf_ObjectSpawn() { }

    /// <summary>Handles the notice that the entity has left my hero's sight.</summary>
    public virtual void RecvNtf_InvisibleObject()
    {
        if (_objectId != 0)
            ClearNetObjectId();
        DespawnEntity();
    }

    public virtual void DespawnEntity()
    {
        if (_objectId != 0)
            ClearNetObjectId();
        // Must come before the disposal below, because the HUDs, marks and effects are released
        // while the Owner still exists.
        OnDespawned();
        switch (_objectType)
        {
            case eNetObjectType.MyPlayerCharacter or eNetObjectType.OtherPlayerCharacter:
                GUtilCore.SafeDestroy(Owner);
                break;
            case eNetObjectType.NPC
            or eNetObjectType.Monster
            or eNetObjectType.Portal
            or eNetObjectType.Gathering
            or eNetObjectType.DynamicVolume:
                SpawnerMgr.DeSpawn(Owner);
                break;
            // A pet is removed by its allocate ID, since its object ID is that of its owner.
            case eNetObjectType.Pet when this.Is(out BasePet pet):
                PetMgr.instance.RemovePetObject(pet._allocateId);
                break;
            default:
                GLog.LogError($"No Despawn() : Despawn => {_objectType}");
                break;
        }
    }

    protected virtual void OnDespawned()
    {
        ClearNetObjectId();
        DisableHPHud();
        DeSpawnNameHUD();
        DeSpawnTargetMark();
        UnregistVFXListAll();
    }

    /// <summary>Clears the entity's ID, so that it can't be found by it any more.</summary>
    public void ClearNetObjectId()
    {
        // Pets have no case here: they carry their owner's object ID, and removing by it would
        // unregister the hero. For the kinds registered by ID, a repeated call does nothing once
        // the ID is 0.
        switch (_entityType)
        {
            case eEntityType.PlayerCharacter
            or eEntityType.Monster
            or eEntityType.Gather
            or eEntityType.DynamicVolume
            or eEntityType.DropItem when _objectId != 0:
                if (AfterImageEffectMgr2.IsCreated())
                    AfterImageEffectMgr2.instance.RemovePool(_objectId);
                // Both removals need the ID, so they come before Clear.
                if (NetObjectMgr.IsCreated())
                    NetObjectMgr.instance.RemoveObject(_objectId);
                mNetObjectInfo.Clear(_isMyAvatar);
                break;
            case eEntityType.NPC or eEntityType.Portal:
                if (LocalObjectMgr.IsCreated())
                    LocalObjectMgr.instance.RemoveEntity(this);
                break;
        }
    }
}
