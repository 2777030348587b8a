namespace Vandor.Client;

// Actions that are sent to the server: skills, jumps, gestures, and changing the channel or the zone.
public partial class BasePlayer
{
    const int LastOwnSkill = 9999,
        PetSkill = 4;

    public CAST_INSTANCE_MOVE_TYPE mChannelChangeType;
    public eChangeChannelState mChangeChannelState;
    long mChangeChannelId;

    // ---- Requests for my hero's skills

    public void TrySend_SkillCast(int skillId, int motionIndex, List<long> lstTarget, int skillFlag)
    {
        if (motionIndex < 1)
        {
            MyNavMgr.instance.TrySend_MoveStop();
            GamePacket.instance.SendReq_SkillCast(skillId, lstTarget, false, skillFlag);
            if (lstTarget is { Count: > 0 })
                SetPetTarget(lstTarget[0]);
        }
        else
            GamePacket.instance.SendReq_SkillMotion(skillId, motionIndex, lstTarget, false, skillFlag);
        if (GameUtil.IsNormalAttackSkill(skillId, motionIndex))
            return;
        // An ultimate skill turns the camera behind my hero, but not while the player steers him or auto play is on.
        if (
            motionIndex < 1
            && ConstSkill.IsUltimate(skillId)
            && !AutoPlayMgr.instance._autoBtnMgr.IsAuto()
            && !MyJoystickMgr.instance._isMoving
        )
            ZoneCameraCore.instance.SetCameraSkillBackView(true, false);
        AutoPlayMgr.instance.lastSkillCastTime = Clock.Real;
        SkillPad.StartSkillSlotCoolTime(skillId);
        SkillPad.StartGlobalSkillCoolTime(GConsts.GLOBAL_SKILL_COOLTIME);
    }

    public void TrySend_SkillFire(int skillId, int motionIndex, int fireIndex)
    {
        var type = GameUtilCore.GetSkillAbilityType(skillId, motionIndex, fireIndex, out var abilityId);
        var hit = new List<long>();
        if (type == eAbilityType.Volume)
        {
            var target = AutoPlayUtil.instance.GetFocusEntityAttackable();
            if (target == null)
                target = AutoPlayUtil.instance.SearchAttackTargetEntity(null);
            if (target != null)
                hit.Add(target._objectId);
        }
        else
            foreach (var entity in GameUtilCore.GetCollisionEntityBySkill(this, AbilityTargetData.GetData(type, skillId, abilityId)) ?? [])
                hit.Add(entity._objectId);
        GamePacket.instance.SendReq_SkillFire(MyPlayerController._netSkillInfo._skillId, Forward, hit);
    }

    // ---- Notices of skills. Those of a pet's skills arrive under its owner's ID and are passed on to the pet.

    public static bool IsMySkillId(int skillId) => skillId is >= 1 and <= LastOwnSkill;

    public static bool IsPassiveSkill(int skillId) => skillId is >= 100001 and <= 199999;

    public static bool IsHPMPPotionSkillId(int skillId) => skillId is >= 31000 and <= 31199;

    public static bool IsPetSkillId(int skillId) => GExcelTableMgr.SkillTable.TryGetData(skillId) is { SkillUserType: PetSkill };

    public override void RecvNtf_SkillCast(
        int skillId,
        int motionIndex,
        Vector3 moveDir,
        Vector3 moveToPos,
        List<long> lstTarget,
        int skillFlag
    )
    {
        if (IsMySkillId(skillId) || IsChangeformSkillId(skillId))
            base.RecvNtf_SkillCast(skillId, motionIndex, moveDir, moveToPos, lstTarget, skillFlag);
        else if (IsPetSkillId(skillId) && PetForSkills.Is(out var pet))
            pet.RecvNtf_SkillCast(skillId, motionIndex, moveDir, moveToPos, lstTarget, skillFlag);
    }

    public override void RecvNtf_SkillFire(int skillId, int abilityId, List<SKILL_FIRE_RESULT> lstSkillFireResult)
    {
        if (IsHPMPPotionSkillId(skillId) || IsPassiveSkill(skillId) || IsMySkillId(skillId) || IsChangeformSkillId(skillId))
            base.RecvNtf_SkillFire(skillId, abilityId, lstSkillFireResult);
        else if (IsPetSkillId(skillId) && PetForSkills.Is(out var pet))
            pet.RecvNtf_SkillFire(skillId, abilityId, lstSkillFireResult);
    }

    // ---- Jumps and gestures

    public virtual void Jump()
    {
        if (IsState_Gather())
            return;
        var control = MyPlayerController;
        if (IsState_CommonAction())
            control.PlayState_IdleOrMove();
        if (!IsState_Only_IdleOrMove())
            return;
        if (_isModelVehicle)
        {
            if (_aniVehicle == null || !_aniVehicle.HasState(EntityAnimHash.Jump) || _aniVehicle.Current().Hash == EntityAnimHash.Jump)
                return;
            PlayVehicleAni(EntityAnimHash.Jump, EntityAnimHash.GetAnimHashBlendTime(EntityAnimHash.Jump));
            control.mIsJumpAni = true;
        }
        else
        {
            if (!HasAnimState(EntityAnimHash.Jump) || IsAnimState(EntityAnimHash.Jump) || IsAnimState(EntityAnimHash.BattleJump))
                return;
            control.mIsJumpAni = true;
            control._simpleFSM.OnJumpBegin();
        }
        if (_isMyAvatar)
            GamePacket.instance.SendReq_Jump();
    }

    public void TrySend_CommonAction(eCommonActionType actionType, long targetObjectId)
    {
        if (!_isMyAvatar)
            return;
        if (
            !IsState_Idle()
            || MyPlayerController.mIsJumpAni
            || MyJoystickMgr.instance._isMoving
            || _isChangeformMonsterOrNPC
            || AutoPlayMgr.instance.IsAutoMode()
            || !IsHaveSocialActionItem(actionType)
        )
        {
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, GetLanguageText("GameMsgText_NoEmotion"));
            return;
        }
        if (_isModelVehicle)
            SetModelToVehicle(null);
        CommonAction(actionType, targetObjectId);
        GamePacket.instance.SendReq_CommonAction(actionType, targetObjectId);
    }

    // ---- Changing the channel, entering and leaving dungeons

    public void TrySend_ChannelChangeCast(
        CAST_INSTANCE_MOVE_TYPE moveType,
        long channelId,
        int zoneId,
        int difficulty,
        long target_player_id
    )
    {
        if (!_isMyAvatar)
            return;
        var refused =
            !IsState_Only_IdleOrMove()
            || GetCurrentCCType() != eCCType.None && !MyPlayerController._simpleFSM._isBattleIdle
            || moveType == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL && channelId == GetCurrentChannelId()
            || moveType == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_ENTER_DUNGEON && IsZone_GuildFort(GetCurrentZoneID());
        if (refused)
        {
            // Auto play begins one fight after another. Whoever wants to go elsewhere should only have to finish this one. A journey is no
            // fight, and tries again by itself.
            if (!IsState_Only_IdleOrMove() && !AutoPlayMgr.instance.IsAutoMode(eAutoMode.Journey))
                StandStill();
            // Makes the list of channels show the present one again.
            Records.Changed(eRecord.Zone);
            GameMsgCore.instance.Show_GameMsgNotice(
                GetLanguageText(
                    moveType == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_LEAVE_DUNGEON
                        ? "GameMsgNotice_Leave_DelayDungeon_Fail"
                        : "GameMsgNotice_Move_DelayDungeon_Fail"
                )
            );
            return;
        }
        (mChannelChangeType, mChangeChannelId, mChangeChannelState) = (moveType, channelId, eChangeChannelState.CastMoveChannelBegin);
        if (moveType != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_NONE)
            GamePacket.instance.SendReq_CastMoveInstance(moveType, channelId, zoneId, difficulty, target_player_id);
        StandStill();
        MyPlayerController.NavAgent_StopMove(true);
    }

    /// <summary>Turns auto play off: it would start the next fight, which would cancel the change of channel.</summary>
    static void StandStill()
    {
        AutoPlayMgr.instance._autoBtnMgr.SetAutoBattleButtonToggle(false);
        AutoPlayMgr.instance.CancelAutoMode();
    }

    public void TrySend_ChannelChangeExecute(CAST_INSTANCE_MOVE_TYPE moveType)
    {
        if (moveType != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_NONE)
            GamePacket.instance.SendReq_ExecuteMoveInstance(
                moveType,
                moveType == CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_CHANNEL ? mChangeChannelId : 0
            );
    }

    public void TrySend_ChannelChangeCancel(CAST_INSTANCE_MOVE_TYPE moveType)
    {
        if (_isMyAvatar && moveType != CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_NONE)
            GamePacket.instance.SendReq_CancelMoveinstance(moveType);
    }

    /// <summary>Leaving the state sends the cancellation to the server.</summary>
    public void SendReq_CancelChannelChange()
    {
        if (IsState_MoveChannel())
            MyPlayerController.FSM_ChangeState(eAIEntityState.Idle, 0);
    }

    public void RecvNtf_CastChannelChange(CAST_INSTANCE_MOVE_TYPE channelType)
    {
        // Auto play may have started again since the request, because my hero was attacked.
        if (_isMyAvatar)
            StandStill();
        MyPlayerController.FSM_ChangeState(eAIEntityState.ChangeChannel, 0);
    }

    public void RecvNtf_ExecuteChannelChange(bool bResult, CAST_INSTANCE_MOVE_TYPE channelType) => EndChannelChange();

    public void RecvNtf_CancelChannelChange(CAST_INSTANCE_MOVE_TYPE channelType) => EndChannelChange();

    /// <summary>Ends the countdown. Ignored unless the hero is in it: the packet may be about the party leader, or about an attempt that
    /// the player has already cancelled and perhaps started again.</summary>
    void EndChannelChange()
    {
        if (!IsState_MoveChannel())
            return;
        if (_isMyAvatar)
            (mChannelChangeType, mChangeChannelState) = (CAST_INSTANCE_MOVE_TYPE.CAST_MOVE_NONE, eChangeChannelState.None);
        MyPlayerController.FSM_ChangeState(eAIEntityState.Idle, 0);
    }
}
