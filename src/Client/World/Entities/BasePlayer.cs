/*
 * Drives a hero's entity from server data, both for my hero and for others. SetSyncInfo_MyPlayer
 * adopts the records of my character data, while RecvNtf_SyncInfoOtherPlayer copies a packet into
 * the entity's own records and can run again for the same hero. Both fill in the identity first,
 * then build the body, the navigation agent and the state machine, and only then refresh plate and
 * buffs. Later, animation events and state queries go through MyPlayerController, and _isMyAvatar
 * decides what reaches the screen or makes a sound.
 */
namespace Vandor.Client;

/// <summary>Hero: this client's or another player's.</summary>
public partial class BasePlayer : BaseAIEntity
{
    const float FadeTime = 0.5f;

    NetPlayerInfo mNetPlayerInfo = new();
    /// <summary>
    /// In force until a class row supplies RushSpeed; a hero whose class has no row keeps 9.
    /// </summary>
    float mRushRunSpeed = 9;

    public NetPlayerInfo _netPlayerInfo => mNetPlayerInfo;
    public long _charId => mNetPlayerInfo._charId;
    /// <summary>
    /// Controller of this hero, whoever plays him. AddController sets it, so despite its name it
    /// isn't limited to my hero.
    /// </summary>
    public BasePlayerController MyPlayerController { get; private set; }

    /// <summary>Whether the server knows that this client is ready to play in the zone.</summary>
    public bool _clientStatePlayable { get; private set; }

    /// <summary>Whether my hero has asked to go through a gate.</summary>
    public bool isReqWarpZone { get; set; }

    protected override BaseAIEntityController AddController() => MyPlayerController = AddPlayerController();

    protected virtual BasePlayerController AddPlayerController() => Owner.GetOrAdd<DevPlayerController>();

    protected override void OnCreated()
    {
        base.OnCreated();
        SetEntityType(eEntityType.PlayerCharacter);
        PreLoadResources();
    }

    protected override void OnDisabled() => StopAllRoutines();

    protected override void OnDespawned()
    {
        // Routines stop before the base class cleans up, so none of them goes on with a despawned
        // entity. The pet is a separate entity and must be removed explicitly.
        StopAllRoutines();
        base.OnDespawned();
        DestroyPetFromPetMgr();
    }

    public void SetClientStatePlayable(bool playable)
    {
        // The flag is set before auto play resumes, so code that RestoreCurrentMode starts already
        // finds the new value.
        _clientStatePlayable = playable;
        if (playable)
            AutoPlayMgr.instance.RestoreCurrentMode();
    }

    // ---- My hero

    public void SetMyPlayer()
    {
        SetMyAvatar(true);
        MyPlayerController.SetIsUseJoystick();
        BattleInfoMgr.instance.SetRPGCamera(this);
    }

    public void SetSyncInfo_MyPlayer(FullCharInfo pkt)
    {
        SetIsNetSyncEntity(true);
        SetMyPlayer();
        // Use the records of my character data themselves, so that changes to them apply to the entity at once.
        ShareNetObjectInfo(pkt._MyNetObjectInfo);
        // Replaces the record before SetCharId below writes to it; in the other order the ID would
        // end up in the discarded record.
        mNetPlayerInfo = pkt._MyNetPlayerInfo;
        _netObjectInfo.SetEntityInfo(pkt._entityId, eNetObjectType.MyPlayerCharacter, pkt._objectId, pkt._classId, pkt._charName);
        mNetPlayerInfo.SetCharId(pkt._charId);
        Owner.Name += "_" + pkt._charName;
        Owner.Tag = GTags.Player;
        // The scale comes from the entity's table row, so the entity ID has to be set before this.
        SetScaleOfRow();
        AddBody();
        RefreshPlayerModelParts();
        if (GExcelTableMgr.ClassTable.TryGetData(pkt._classId) is { } row)
        {
            MyPlayerController.SetOriginMoveSpeed(row.MoveSpeed);
            mRushRunSpeed = row.RushSpeed;
        }
        // The agent is created at the birth position before the next line sets its acceleration.
        MyPlayerController.InitNavAgentController(pkt._bornPosition, Quaternion.Identity);
        MyPlayerController.MyNavAgentController.SetAcceleration(30000);
        MyPlayerController.New_SimpleFSM_MyPlayer();
        RefreshHUDColor();
        RefreshHUDbyGuild(true);
        RefreshBuffState(eCCType.None);
        CreateCurrentBuffVFXList();
    }

    void SetScaleOfRow()
    {
        // Without a table row the entity keeps its present scale.
        if (_entityData is { } row)
            SetScaleWithDrawScale(row.DrawScale, row.HitRadius);
    }

    void CreateCurrentBuffVFXList()
    {
        // Recreates the effects of buffs that were already running when the hero arrived; each is
        // identified by its effect ID and its serial ID.
        foreach (var buff in _netObjectInfo._buffList)
            CreateBuffVFX(buff._buffInfo.status_effect_id, buff._buffInfo.buff_serial_id);
    }

    // ---- Other heroes

    public void RecvNtf_SyncInfoOtherPlayer(CHAR_SYNC_INFO pkt, eNetSyncType netSyncType)
    {
        var (essence, control) = (pkt.char_essential_info, MyPlayerController);
        var born = GetNavPos(Convert_CoordinateInfo(pkt.object_sync_info.coordinate_info));
        // A class without a row is tolerated: the entity ID becomes 0, the move speed 0, and the
        // rush speed stays as it was.
        var row = GExcelTableMgr.ClassTable.TryGetData(essence.class_id);
        SetIsNetSyncEntity(true);
        SetEntityType(eEntityType.PlayerCharacter);
        _netObjectInfo.SetEntityInfo(
            row?.EntityID ?? 0,
            eNetObjectType.OtherPlayerCharacter,
            pkt.object_sync_info.object_id,
            essence.class_id,
            essence.name
        );
        mNetPlayerInfo.SetCharId(essence.char_id);
        Owner.Name = $"{nameof(BasePlayer)}_{essence.name}";
        SetScaleOfRow();
        AddBody();
        control.InitNavAgentController(born, Quaternion.Identity);
        // Only the first sync builds the state machine and sets the speeds. A later sync for the
        // same hero keeps the machine, and with it the state he is in.
        if (control.IsFSM_Null())
        {
            control.New_SimpleFSM_OtherPlayer();
            control.MyNavAgentController.SetAcceleration(50);
            control.SetRotationSpeed(8);
            control.SetOriginMoveSpeed(row?.MoveSpeed ?? 0);
            mRushRunSpeed = row?.RushSpeed ?? mRushRunSpeed;
        }
        // A repeated sync finds the hero registered already, and he must not be added twice under
        // one ID.
        if (!NetObjectMgr.instance.IsValidData(_objectId))
            NetObjectMgr.instance.AddObject(_objectId, this);
        TakeLooks(pkt);
        TakeStanding(pkt);
        // The packet holds the full lists, so the old entries go first; otherwise a second sync
        // would add the same buffs again.
        _netObjectInfo.ClearStatAndBuffList();
        RegistStatInfoList(pkt.stat_info, false);
        _netObjectInfo.AddBuffInfoList(pkt.buff_info_list);
        RefreshHUDColor();
        RefreshHUDbyGuild(false);
        RefreshBountyCoin();
        if (netSyncType == eNetSyncType.Spawn)
            RecvNtf_ObjectSpawn();
        else if (netSyncType == eNetSyncType.Visible)
            RecvAck_VisibleObject();
        TakeForms(pkt);
        // Needs the state machine and the agent made above, since it starts a movement, a death or
        // an idle state at once.
        TakeState(pkt.creature_state_info, born);
        RefreshBuffState(eCCType.None);
        CreateCurrentBuffVFXList();
    }

    void TakeStanding(CHAR_SYNC_INFO pkt)
    {
        if (pkt.char_grade_info is { } grade)
        {
            _netObjectInfo.SetLevel(grade.level);
            _netObjectInfo.SetExp(grade.experience);
        }
        // Optional fields overwrite only if the packet has them; otherwise the earlier team, party
        // or guild stays.
        if (pkt.indun_team_idSpecified)
            _netObjectInfo.SetTeamId(pkt.indun_team_id);
        // Unlike the optional fields around it, the PK type is written each time: a packet without
        // one resets the hero to CHAOTIC_NORMAL.
        mNetPlayerInfo.SetPkInfo(pkt.pk_chaotic_typeSpecified ? pkt.pk_chaotic_type : CHAOTIC_TYPE.CHAOTIC_NORMAL, pkt.pk_bounty_coin);
        mNetPlayerInfo.SetBuffInfoList(pkt.buff_info_list);
        if (pkt.party_idSpecified)
            mNetPlayerInfo.SetPartyId(pkt.party_id);
        if (pkt.guild_idSpecified)
            mNetPlayerInfo.SetGuildId(pkt.guild_id);
        if (pkt.guild_nameSpecified)
            mNetPlayerInfo.SetGuildName(pkt.guild_name);
        if (pkt.guild_mark_info != null)
            mNetPlayerInfo.SetGuildMarkInfo(pkt.guild_mark_info);
    }

    void TakeState(CREATURE_STATE_INFO state, Vector3 born)
    {
        // A missing state gives null, which matches no case, and so does MOVE with MOVE_STOP: the
        // hero then stays as he is.
        switch (state?.creature_state)
        {
            case CREATURE_STATE.MOVE when state.move_mode != MOVE_MODE.MOVE_STOP:
                // He starts from the synced birth position and walks on to the goal, so he appears
                // in the middle of his way and not at its end.
                RecvNtf_MoveToGoalPos(state.move_mode, born, Convert_CoordinateInfo(state.goal_coordinate_info), state.target_object_id);
                break;
            case CREATURE_STATE.DEAD:
                MyPlayerController.FSM_ChangeState_AnimEndFrame(eAIEntityState.Die, MyPlayerController.GetDeathAnimHash());
                break;
            case CREATURE_STATE.NON_INTERACTION or CREATURE_STATE.IDLE or CREATURE_STATE.BATTLE:
                MyPlayerController.PlayState_Idle();
                break;
        }
    }

    public override void RecvNtf_InvisibleObject()
    {
        // Lets go of the pet first, while this hero is still intact; the base class then takes the
        // hero himself out of sight.
        ReleasePetFromSight();
        base.RecvNtf_InvisibleObject();
    }

    // ---- Whether he can move or cast in his present state

    public override bool IsState_CanMove() => GetCurrentCCType() == eCCType.None && IsInterruptible(MyPlayerController._isMoveConnectOn);

    public override bool IsState_CanCastSkill() => IsInterruptible(MyPlayerController._isMotionConnectOn);

    /// <summary>
    /// The free states always allow a new action. In an attack the flag passed in decides, one for
    /// moving and another for casting, so a swing can be left by one of them sooner than by the
    /// other. Other states, such as Die, refuse.
    /// </summary>
    bool IsInterruptible(bool inAttack) =>
        GetFSMState() switch
        {
            eAIEntityState.Idle
            or eAIEntityState.Move
            or eAIEntityState.Gather
            or eAIEntityState.CommonAction
            or eAIEntityState.ChangeChannel => true,
            eAIEntityState.Attack => inAttack,
            _ => false,
        };

    // ---- Animation events

    public override void OnAnimEvent_AllowInput(int stateHash) => MyPlayerController.SetReserveAttackInputEnable();

    public override void OnAnimEvent_MotionConnect(int stateHash)
    {
        // Events of an animation that is still blending out can arrive after the next skill began.
        // Comparing the hash with the present skill's keeps them from opening its window too
        // early.
        if (stateHash == MyPlayerController._netSkillInfo._animHash)
            MyPlayerController.SetMotionConnectEnable();
    }

    public override void OnAnimEvent_MoveConnect(int stateHash)
    {
        if (stateHash == MyPlayerController._netSkillInfo._animHash)
            MyPlayerController.SetMoveConnectEnable();
    }

    public override void OnAnimEvent_AnimEnd(int stateHash)
    {
        MyPlayerController.ClearRedovInfo();
        // Ends the action only if no other animation is about to follow and the hero lives; a dead
        // hero stays in his last pose.
        if (!IsDead() && GetNextAnimHash() == 0)
            MyPlayerController.ProcessAnimEnd(stateHash);
    }

    public override void OnAnimEvent_JumpEnd(int stateHash) => MyPlayerController._simpleFSM?.OnJumpEnd();

    public override void PlayFootStep()
    {
        if (_isMyAvatar)
            FootStepMgr.instance.FootStepSound(
                _isModelVehicle ? GExcelTableMgr.ItemMountTable.TryGetData(_itemInfoVehicle.item_id)?.EntityID ?? 0 : _entityId
            );
    }

    public override void OnAnimEvent_Sound(int stateHash, string param)
    {
        // Other heroes are silent except during a common action, which everyone nearby can hear.
        if (_isMyAvatar || IsState_CommonAction())
            PlaySound3D(param);
    }

    public override float GetAnimationSpeed()
    {
        if (MyAnimator == null)
            return 1;
        // This getter also writes: it forces the animator's speed into 0 to 2 and returns the
        // result, so 3 becomes 2 for the animator as well.
        return MyAnimator.Speed = Math.Clamp(MyAnimator.Speed, 0, 2);
    }

    // ---- Speed

    public override void RefreshNavMoveSpeed()
    {
        // A transformation or mount comes first and uses the fixed speed, even during a rush; then
        // the rush speed applies, then the ordinary stat.
        var speed =
            _isChangeformMonsterOrNPC || _isModelVehicle ? GetStatValue(STAT_TYPE.FixedMoveSpeed)
            : MyPlayerController._simpleFSM is { _isRushRun: true } ? mRushRunSpeed
            : GetStatValue(STAT_TYPE.MoveSpeed);
        // Under any crowd control the agent gets 0, whatever was chosen above. The method must
        // therefore run again when the control ends.
        MyPlayerController.SetNavMoveSpeed(GetCurrentCCType() != eCCType.None ? 0 : speed);
    }

    /// <summary>
    /// How far the present speed exceeds the class's own: 9 in a rush with an original speed of 5
    /// gives 4. It is negative while the hero is slowed or held.
    /// </summary>
    public float GetCurrentOverNavMoveSpeed() =>
        MyPlayerController.MyNavAgentController.GetNavMoveSpeedValue - MyPlayerController.OriginMoveSpeed;

    // ---- My hero's health, mana and rage on the main screen

    public override void RefreshHP()
    {
        if (!_isMyAvatar)
            base.RefreshHP();
        else
            Screen.ShowMyHealth();
    }

    public override void RefreshMP()
    {
        // There is no fallback to the base class, so for other heroes this does nothing.
        if (_isMyAvatar)
            Screen.ShowMyMana();
    }

    public override void RefreshRage()
    {
        if (_isMyAvatar)
            Screen.ShowMyRage();
    }

    // ---- Hiding heroes beyond the number in the settings

    public void SetOptionShowOffPlayer(bool bOff)
    {
        // Repeated calls with the same value return here, so the fade doesn't start over.
        if (mIsOptionShowOffEntity == bOff)
            return;
        mIsOptionShowOffEntity = bOff;
        // Equipment that changed while the hero was hidden hasn't been loaded yet.
        if (!bOff)
            RefreshPlayerModelParts();
        // Fading out always runs, but fading in needs a valid object ID, so an entity without one
        // isn't made visible.
        if (bOff || _objectId >= 1)
            StartModelAlphaChange(-1, bOff ? 0 : 1, FadeTime);
    }

    // ---- Jackpot

    public void Celebration_Jackpot()
    {
        StopRoutine(nameof(Jackpot_Fireworks));
        StartRoutine(Jackpot_Fireworks());
    }

    IEnumerator Jackpot_Fireworks()
    {
        // Bursts come 1, 3 and 5 seconds after the start, and the routine ends at 7.
        yield return Wait.Seconds(1);
        for (var i = 0; i < 3; i++)
        {
            ParseEffectParam("vfx_common|Common/Common_E_Fireworks01|bone = Bip001 R Hand|no_attach", 0);
            SoundMgr.instance.PlaySoundEffect("Fireworks");
            yield return Wait.Seconds(2);
        }
    }

    /// <summary>Description of the hero's state for problem reports.</summary>
    public string GetPlayerDesc(int index)
    {
        var control = MyPlayerController;
        var text = $"[{index}] Name({_objectName}) NetType({_objectType}) Hp({_hpCur}/{_hpMax}) CCType({GetCurrentCCType()}): ";
        if (control._simpleFSM is not { } machine)
            return text + "FSM(NULL)";
        text +=
            $" StCur({machine._stateCur}) StTime({machine._stateTimeCur}) StOld({machine._stateOld})"
            + $" AnimCur({GetCurrentAnimHash()}, {GetCurrentAnimHashName()}) AnimNext({GetNextAnimHash()}, {GetNextAnimHashName()}) LastAnim({_lastPlayedAnimHash}, {EntityAnimHash.GetAnimHashName(_lastPlayedAnimHash)})";
        if (IsState_Move())
            text += $" IsMoving({control.isNavRun}) NavGoal({control.GetNavDestination()}) InfoGoal({control._netMoveInfo.mGoalPos})";
        text += DescOf("Ani", "AniModel", _aniEntityModel);
        if (_isModelChangeform)
            text += $" ChangeformId({_itemInfoChangeform.item_id})" + DescOf("AniChangeform", "AniChangeform", _aniChangeform);
        if (_isModelVehicle)
            text += $" VehicleId({_itemInfoVehicle.item_id})" + DescOf("AniVehicle", "AniVehicle", _aniVehicle);
        var buffs = _netObjectInfo._buffList;
        if (buffs.Count == 0)
            text += " Buff(0)";
        for (var i = 0; i < buffs.Count; i++)
            text += $" Buff[{i}] {buffs[i].GetBuffDesc()} RemainRealTime({buffs[i]._realDestroyTime - Clock.Real}) ";
        return text + "\r\n";
    }

    static string DescOf(string none, string name, Animator animator)
    {
        if (animator == null)
            return $" {none}(Null)";
        return $" {name} normalizedTime({animator.Current().Time}), speed({animator.Speed}) speedMultiplier(1) IsInTransition({animator.Fading()})";
    }
}

public partial interface IScreen
{
    void ShowMyHealth();
    void ShowMyMana();
    void ShowMyRage();
    void ShowMyBuffs();

    /// <summary>Shows my hero's battle power. With <paramref name="isAnnounced"/> a popup shows the change, too.</summary>
    void ShowMyPower(bool isAnnounced);

    /// <summary>Shows whether my hero is transformed.</summary>
    void ShowMyShape(bool isOther);

    /// <summary>Refreshes the skill buttons, which differ while my hero rides, fights or is transformed.</summary>
    void ShowMyPad(bool hasOtherSkills);

    /// <summary>Shows whether the button makes my hero dodge (ready for battle) or jump (otherwise).</summary>
    void ShowWhetherIRoll();
}
