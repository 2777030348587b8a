/*
 * Keeps pooled widgets attached to an entity: the plate with name and health bar, the ring of the
 * target, and damage numbers. SetNameHUDText brings up the plate and then the ring; props and
 * entities without a name get neither. Plate and ring are held in fields, and despawning returns
 * them to the pool and clears the field, so that a later call can spawn new ones. The health
 * methods write to the plate and do nothing while there is none.
 */
namespace Vandor.Client;

// Widgets that follow an entity: its name with the health bar, the target ring and damage numbers.
public partial class BaseEntity
{
    const float HeadOfNobody = 1.5f,
        RingHeight = 0.05f;

    public Transform mSocketHead { get; private set; }
    public virtual BaseHUD _nameHUD { get; private set; }
    BaseHUD mTargetMark;

    /// <summary>Position of the head, at which the name is drawn. <see cref="ChestPos"/> is the aim of projectiles.</summary>
    public Vector3 HeadPos => mSocketHead == null ? Pos + new Vector3(0, HeadOfNobody, 0) : mSocketHead.Position;
    /// <summary>
    /// 55 percent of the way from the feet to the head: with the default head height of 1.5 that is
    /// 0.825 above Pos.
    /// </summary>
    public Vector3 ChestPos => Vector3.Lerp(Pos, HeadPos, 0.55f);

    bool HasPlate => !IsPropEntity() && _objectName.Length > 0;

    public void SetSocketHead()
    {
        // The socket is made once; later calls only move it.
        if (mSocketHead == null)
            mSocketHead = new SceneObject(EntityAnimHash.KEY_MECANIM_SOCKET_HEAD, Transform).Transform;
        // Ids below 1 get the default height. Others use their table row, so a PickSizeY of 2 at
        // DrawScale 1.5 gives 3; without a row the socket stays where it is.
        if (_entityId < 1)
            mSocketHead.LocalPosition = new(0, HeadOfNobody, 0);
        else if (_entityData is { } row)
            mSocketHead.LocalPosition = new(0, row.PickSizeY * row.DrawScale, 0);
    }

    static BaseHUD Spawn(eSpawnPoolType pool)
    {
        // The enum member's name is the name of the pool, so renaming one breaks the lookup.
        // Callers have to expect null.
        var made = SpawnerMgr.instance == null ? null : SpawnerMgr.instance.Spawn(Enum.GetName(pool), TEMP_SPAWN_POS);
        return made == null ? null : made.Get<BaseHUD>();
    }

    // ---- Name

    public void SetNameHUDText(string entityName)
    {
        if (string.IsNullOrEmpty(entityName))
            return;
        SpawnNameHUD(entityName);
        SetTargetMark();
    }

    public void SpawnNameHUD(string entityName)
    {
        if (!HasPlate)
            return;
        if (_nameHUD == null)
            SetNameHUD(Spawn(eSpawnPoolType.UI_EntityHUD));
        // Tested again, because the pool may have given nothing.
        if (_nameHUD == null)
            return;
        _nameHUD.SetText(entityName, _entityType);
        if (!_isMyAvatar)
            _nameHUD.SetIsVisible(true);
    }

    public void SetNameHUD(BaseHUD hud)
    {
        if (hud == null)
            return;
        // Sets the head's height before the plate starts to follow it.
        SetSocketHead();
        _nameHUD = hud;
        hud.SetFollowTarget(mSocketHead == null ? Transform : mSocketHead, _isMyAvatar, _entityId, _objectId);
    }

    public void SetNameHUDVisible(bool visible)
    {
        if (_nameHUD != null)
            _nameHUD.SetIsVisible(visible);
    }

    public void DeSpawnNameHUD()
    {
        if (_nameHUD == null)
            return;
        // The widget is used again by others, so the colour is reset before it goes back.
        _nameHUD.SetHUDColor(Color.White);
        SpawnerMgr.DeSpawn(_nameHUD.MySceneObject);
        _nameHUD = null;
    }

    // ---- Ring that marks the target

    public void SetTargetMark()
    {
        if (!HasPlate || mTargetMark != null)
            return;
        mTargetMark = Spawn(eSpawnPoolType.UI_TargetMark);
        if (mTargetMark == null)
            return;
        mTargetMark.SetFollowTargetMark(Transform, _entityId);
        mTargetMark.SetOffset(new(0, RingHeight, 0));
    }

    public void ShowTargetMark(bool bActive)
    {
        if (HasPlate && mTargetMark != null)
            mTargetMark.SetTargetMarkType(bActive);
    }

    public void DeSpawnTargetMark()
    {
        if (mTargetMark == null)
            return;
        // Lets go of this entity first, so that the pooled ring doesn't keep following it.
        mTargetMark.SetFollowTargetMark(null, 0);
        SpawnerMgr.DeSpawn(mTargetMark.MySceneObject);
        mTargetMark = null;
    }

    // ---- Health bar and damage numbers

    public void UpdataHPSlider()
    {
        if (_nameHUD != null)
            _nameHUD.SetSliderBarHp(_hpCur, _hpMax, _shield);
    }

    public void ShowHPHUD()
    {
        if (_isMyAvatar || _objectType is not (eNetObjectType.OtherPlayerCharacter or eNetObjectType.Monster))
            return;
        if (_nameHUD != null)
            _nameHUD.SetHpHUDActive(true);
        // Fills the bar at once with the present values instead of waiting for the next stat
        // message.
        RefreshHP();
    }

    public void DisableHPHud()
    {
        if (_nameHUD != null)
            _nameHUD.SetHpHUDActive(false);
    }

    public void ShowDamageHUD(eDamageHUDType type, int damage, float stayTime)
    {
        // Relies on the order of the enum: only types from PlayerCharacter to Monster show
        // numbers.
        if (_entityType is < eEntityType.PlayerCharacter or > eEntityType.Monster)
            return;
        var number = Spawn(eSpawnPoolType.UI_DamageHUD);
        if (number == null)
            return;
        // Has to come first, as IsHaveSocket decides below what the number follows.
        SetDamageHUD(number);
        number.ShowDamageHUD(number.IsHaveSocket ? mSocketHead : Transform, _isMyAvatar, type, damage, stayTime);
    }

    void SetDamageHUD(BaseHUD number)
    {
        // A monster with a grade above 2 counts as a boss; its numbers follow the entity's
        // transform even if there is a head socket.
        number.IsBoss = _objectType == eNetObjectType.Monster && mNetObjectInfo._grade > 2;
        number.IsHaveSocket = !number.IsBoss && mSocketHead != null;
    }
}
