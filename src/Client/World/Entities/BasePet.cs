/*
 * Runs a pet beside its owner and casts its skills when he attacks. SetAttackEntity requests an
 * attack, and OnUpdate then waits, draws a ready skill by weight and casts it through
 * TrySend_PetSkillCast. That puts the controller into the Attack state, and the controller calls
 * TrySend_PetSkillFire at the skill's fire times until the end of the animation returns the pet to
 * Idle. SetPetOwnerPlayer has to set the owner before OnStarted, which decides there whether this
 * is my hero's pet.
 */
namespace Vandor.Client;

/// <summary>Pet that follows its owner. My hero's pet also attacks: once for each attack that he begins.</summary>
public sealed class BasePet : BaseAIEntity
{
    public sealed class PetActiveSkill
    {
        public int mSkillId { get; private set; }
        public int mWeight { get; private set; }
        public float mFireRange { get; private set; }
        public float mSkillCoolTimeMax { get; private set; }
        public float mSkillCoolTimeCur { get; set; }

        public void SetSkillInfo(int skillId, float fireRange, float coolTimeMax, int weight) =>
            (mSkillId, mFireRange, mSkillCoolTimeMax, mWeight, mSkillCoolTimeCur) = (skillId, fireRange, coolTimeMax, weight, 0);
    }

    /// <summary>
    /// The gap between the two distances keeps the pet from switching to and fro: it sets off
    /// beyond 4 and stops at 2. ComesWithin must not be less than the controller's
    /// PET_MOVE_STOP_DISTANCE, or the pet would stand still in the Move state.
    /// </summary>
    const float StaysWithin = 4,
        ComesWithin = 2,
        ThinksFor = 0.5f;

    /// <summary>
    /// Works as a request for one attack: above 0 it is pending. The target itself is taken from
    /// AutoPlayUtil when the pet casts.
    /// </summary>
    long mAttackTargetObjectId;
    /// <summary>
    /// Seconds since the attack was requested, then the delay between attacks and what remains of
    /// it.
    /// </summary>
    float mAttackTotalTime,
        mAttackCoolTimeMax,
        mAttackCoolTimeCur;

    public BasePetAIController myPetController { get; private set; }
    public List<PetActiveSkill> _petAttackSkillList { get; } = [];
    public bool _ownerIsMyAvatar { get; private set; }
    public ITEM_INFO _itemInfo { get; private set; }
    public int mEquipmentLevel { get; private set; } = 1;
    /// <summary>
    /// The pet's own ID, by which PetMgr removes it. _objectId holds the owner's.
    /// </summary>
    public long _allocateId { get; private set; }

    BaseAIEntity OwnerPlayer => myPetController.OwnerEntity;

    /// <summary>
    /// Fills myPetController as well, which OnCreated uses right after its base call.
    /// </summary>
    protected override BaseAIEntityController AddController() => myPetController = Owner.GetOrAdd<BasePetAIController>();

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.Pet);
        myPetController.New_SimpleFSM_Pet();
        PreLoadResources();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        // For a pet synchronized by the network, the state machine isn't started here.
        if (!IsNetSyncEntity)
            myPetController.InitFSM();
        _ownerIsMyAvatar = OwnerPlayer != null && OwnerPlayer._isMyAvatar;
        GetReady();
    }

    /// <summary>
    /// Does nothing until OnStarted has set _ownerIsMyAvatar. Later, enabling the pet again reloads
    /// its data and puts it back to Idle.
    /// </summary>
    protected override void OnEnabled() => GetReady();

    void GetReady()
    {
        if (!_ownerIsMyAvatar)
            return;
        UpdatePetData();
        myPetController.FSM_ChangeState(eAIEntityState.Idle, 0);
    }

    public void SetAllocateId(long id) => _allocateId = id;

    public void SetAttackEntity(long targetObjectId) => mAttackTargetObjectId = targetObjectId;

    public void SetPetOwnerPlayer(BasePlayer player, ITEM_INFO itemInfo, int entityId)
    {
        // The item is taken once. Later calls with another item change the owner but keep the item
        // and entity ID.
        if (_itemInfo == null && itemInfo != null)
        {
            _itemInfo = itemInfo;
            _netObjectInfo.SetEntityInfo(entityId, eNetObjectType.Pet, 0);
        }
        myPetController.SetOwnerEntity(player);
        if (player == null)
        {
            // With an ID of 0, the controller's FindOwner no longer looks for an owner.
            _netObjectInfo.SetObjectId(0);
            return;
        }
        GUtilCore.SetParent(Transform, BattleInfoMgr.instance.PetsRoot.Transform);
        GUtilCore.SetLayer(Owner, Layers.Pet);
        GUtilCore.InitLocalPos(Owner);
        if (_entityData is { } row)
            SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
        MecanimEventEmitterWithExcel.Attach(this);
        // The lower limit keeps a shadow under tiny pets: a hit radius of 0.1 gives 0.27, and 0.4
        // gives 0.54.
        Owner.GetOrAdd<GroundShadow>().Radius = Math.Max(0.2f, _hitRadius) * 1.35f;
        // A random position behind the owner.
        var angle = (player.RotationAngle + 180 + GUtilCore.Rand(-60, 60)) * MathF.PI / 180;
        // If the owner's angle is 90, the pet's lies between 210 and 330 degrees, at a distance of
        // 1 to 1.9.
        var place = player.Pos + new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * Dice.Range(1f, 1.9f);
        myPetController.InitNavAgentController(place, Quaternion.Identity);
        // The pet takes over its owner's ID, so that FindOwner can look him up by it.
        _netObjectInfo.SetObjectId(player._objectId);
    }

    /// <summary>Reads the pet's skills and attack delay for its level.</summary>
    public void UpdatePetData()
    {
        if (_itemInfo == null || ConstCollection.GetRegistedCollectionItem(eItemType.Pet, 0) is not { } registered)
            return;
        mEquipmentLevel = registered.equipment_level;
        if (GExcelTableMgr.ItemPetLevelTable.TryGetData(_itemInfo.item_id, mEquipmentLevel) is not { } level)
            return;
        (mAttackCoolTimeMax, mAttackCoolTimeCur) = (level.AttackDelay, 0);
        if (GExcelTableMgr.ItemPetSkillTable.TryGetDataListById(_itemInfo.item_id) is not { Count: > 0 } skills)
            return;
        // Cleared after the lookup has succeeded, so a pet without skill rows keeps the list it
        // had.
        _petAttackSkillList.Clear();
        foreach (var row in skills)
        {
            if (GExcelTableMgr.SkillActiveTable.TryGetData(row.SkillID) is not { } active)
                continue;
            var skill = new PetActiveSkill();
            skill.SetSkillInfo(row.SkillID, active.FireRange, active.CooldownTime, active.Weight);
            // The cooldown outlives the pet, which each zone creates anew.
            skill.mSkillCoolTimeCur = ConstSkill.GetSkillRemainCoolTime(row.SkillID);
            _petAttackSkillList.Add(skill);
            ConstSkill._skillInfoMgr.AddPetSkill(row.SkillID);
        }
    }

    // ---- Update in each frame

    protected override void OnUpdate() => ProcessAI_Pet();

    void ProcessAI_Pet()
    {
        if (OwnerPlayer == null)
            return;
        // Squared and without height, hence the comparison with 4 and 16 below.
        var away = GetDistanceNoYSqr(Pos, OwnerPlayer.Pos);
        if (IsState_Move())
        {
            CheckOrCastPetActiveSkill();
            // The state is checked again because the call above may have started an attack, which
            // a change to Idle would break off. The same holds for Move below.
            if (IsState_Move() && away <= ComesWithin * ComesWithin)
                myPetController.FSM_ChangeState(eAIEntityState.Idle, 0);
        }
        else if (IsState_Idle())
        {
            CheckOrCastPetActiveSkill();
            if (IsState_Idle() && away > StaysWithin * StaysWithin)
                myPetController.FSM_ChangeState(eAIEntityState.Move, 0);
        }
    }

    public bool CheckOrCastPetActiveSkill()
    {
        if (!_ownerIsMyAvatar)
            return false;
        if (mAttackTargetObjectId <= 0)
        {
            mAttackTotalTime = 0;
            return false;
        }
        mAttackCoolTimeCur = Math.Max(0, mAttackCoolTimeCur - Clock.Delta);
        foreach (var skill in _petAttackSkillList)
            skill.mSkillCoolTimeCur = Math.Max(0, skill.mSkillCoolTimeCur - Clock.Delta);
        var target = AutoPlayUtil.instance.GetFocusEntityAttackable();
        // Drops the request if the target is gone or dead, or if the owner is dead or neither
        // attacking nor in his battle idle.
        if (
            target == null
            || target.IsDead()
            || OwnerPlayer.IsDead()
            || !OwnerPlayer.IsState_Attack() && !OwnerPlayer.MyAIEntityController._simpleFSM._isBattleIdle
        )
        {
            (mAttackTargetObjectId, mAttackTotalTime) = (0, 0);
            return false;
        }
        mAttackTotalTime += Clock.Delta;
        // Draw comes last, so a skill is drawn once the half second and the attack delay have
        // passed.
        if (mAttackTotalTime < ThinksFor || mAttackCoolTimeCur > 0 || Draw() is not { } drawn)
            return false;
        drawn.mSkillCoolTimeCur = drawn.mSkillCoolTimeMax;
        TrySend_PetSkillCast(drawn.mSkillId, target);
        return false;
    }

    /// <summary>
    /// Draws among the skills off cooldown, in proportion to their weights. With weights of 30 and
    /// 70, a draw of 45 leaves 15 after the first and -55 after the second, which is chosen.
    /// Returns null if none is ready or the weights add up to 0.
    /// </summary>
    PetActiveSkill Draw()
    {
        var sum = 0;
        foreach (var skill in _petAttackSkillList)
            if (skill.mSkillCoolTimeCur <= 0)
                sum += skill.mWeight;
        if (sum <= 0)
            return null;
        var draw = GUtilCore.Rand(0, sum);
        foreach (var skill in _petAttackSkillList)
            if (skill.mSkillCoolTimeCur <= 0 && (draw -= skill.mWeight) < 0)
                return skill;
        return null;
    }

    // ---- Attacks

    public void TrySend_PetSkillCast(int skillId, BaseEntity targetEntity)
    {
        if (!_ownerIsMyAvatar)
            return;
        // The item's own level sets the delay if it isn't below the level that UpdatePetData read.
        // Otherwise the delay read there stays.
        if (_itemInfo.equipment_level >= mEquipmentLevel)
        {
            if (GExcelTableMgr.ItemPetLevelTable.TryGetData(_itemInfo.item_id, _itemInfo.equipment_level) is not { } level)
                return;
            mAttackCoolTimeMax = level.AttackDelay;
        }
        mAttackCoolTimeCur = mAttackCoolTimeMax;
        // Without a motion row the pet plays no attack, but the cooldown and the request below
        // still follow.
        if (GExcelTableMgr.SkillActiveMotionTable.TryGetData(skillId, 0) is { } motion)
        {
            var animHash = EntityAnimHash.GetSkillAnimHashByMotionName(motion.MotionName);
            myPetController.FSM_ChangeState(eAIEntityState.Attack, animHash);
            if (targetEntity != null && (motion.MotionRotationType == 1 || GameUtil.IsNormalAttackSkill(skillId)))
                SetRotToTarget(targetEntity.Pos);
            // Without a target, the skill aims straight ahead at its fire range.
            var place =
                targetEntity != null
                    ? targetEntity.Pos
                    : Pos + Forward * (GExcelTableMgr.SkillActiveTable.TryGetData(skillId)?.FireRange ?? 0);
            myPetController._netSkillInfo.SetCurrentSkill(skillId, 0, animHash, place, targetEntity == null ? 0 : targetEntity._objectId);
        }
        // Stored outside the pet, so that UpdatePetData can restore the remaining time for a new
        // pet.
        ConstSkill.GetSkillInfo(skillId)?.SetCoolTime(ConstSkill.GetDefaultSkillCoolTime(skillId), Clock.Real);
        GamePacket.instance.SendReq_SkillCast(skillId, targetEntity == null ? [] : [targetEntity._objectId], true, 0);
        // Ends the request: the pet attacks again after the next SetAttackEntity.
        mAttackTargetObjectId = 0;
    }

    public void TrySend_PetSkillFire(int skillId, int motionIndex, int fireIndex)
    {
        if (!_ownerIsMyAvatar || myPetController._netSkillInfo._skillId < 0 || OwnerPlayer == null)
            return;
        var hit = new List<long>();
        var type = GameUtilCore.GetSkillAbilityType(skillId, 0, 0, out var abilityId);
        // Hits are searched from the owner and not from the pet. A Volume ability skips that
        // search and takes the focused target. The request goes out even if nothing was hit.
        if (type != eAbilityType.Volume)
            foreach (
                var entity in GameUtilCore.GetCollisionEntityBySkill(OwnerPlayer, AbilityTargetData.GetData(type, skillId, abilityId)) ?? []
            )
                hit.Add(entity._objectId);
        else if (AutoPlayUtil.instance.GetFocusEntityAttackable().Is(out var target))
            hit.Add(target._objectId);
        GamePacket.instance.SendReq_SkillFire(skillId, OwnerPlayer.Pos, hit);
    }

    // ---- Animation events. The time of a hit comes from the skill's table rows instead.

    public override void OnAnimEvent_Sound(int stateHash, string param)
    {
        if (_ownerIsMyAvatar)
            PlaySound3D(param);
    }

    public override void OnAnimEvent_AnimEnd(int stateHash)
    {
        if (IsDead() || GetNextAnimHash() != 0)
            return;
        if (_ownerIsMyAvatar && IsState_Attack())
            myPetController._netSkillInfo.Clear();
        myPetController.PlayState_Idle();
    }
}
