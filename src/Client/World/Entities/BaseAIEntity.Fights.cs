/*
 * Turns combat messages into state changes, movement and effects on an entity. A cast fills the
 * controller's skill and move info before the state machine enters Attack. A hit stores the HP,
 * then runs through `ThrowBack`, the damage number and the effects of each ability. Hit reactions
 * meet buffs in `RefreshBuffState`, which stores the winner in `mCCType` and picks the matching
 * state; `RefreshMotionSpeed` reads that field, so it has to run afterwards. Death, revival,
 * gestures and fading follow the same controller.
 */
namespace Vandor.Client;

// Combat: casting skills, taking hits, death and revival, buffs and crowd control.
public partial class BaseAIEntity
{
    /// <summary>
    /// `StepBack` is an angle in degrees, `FarthestLeap` a distance and `FadeTime` a duration in
    /// seconds.
    /// </summary>
    const float StepBack = 120,
        FarthestLeap = 30,
        FadeTime = 0.5f;
    /// <summary>
    /// `Contact`, `HeavyContact` and `Thrown` are seconds; `HandToHand` is a distance, to which the
    /// victim's hit radius is added.
    /// </summary>
    const float Twitch = 0.7f,
        OwnTwitch = 0.4f,
        Contact = 0.055f,
        HeavyContact = 0.1f,
        HandToHand = 5,
        Thrown = 0.22f;
    /// <summary>
    /// The first is a number of answers to count; the other three are the `error_id` values that
    /// `RecvAck_SkillError` handles.
    /// </summary>
    const int TooFarBeforeWarp = 11,
        TargetNull = 133022,
        TargetDead = 133023,
        TargetFar = 133024;

    /// <summary>
    /// The outcome of the latest `RefreshBuffState`: None while dead or beyond control, otherwise
    /// the strongest effect found.
    /// </summary>
    eCCType mCCType;
    /// <summary>
    /// Counts the "too far" answers for this entity and returns to 0 when it is warped.
    /// </summary>
    int mSkillErrorTooFar;

    // ---- Skills

    public virtual void RecvNtf_SkillCast(
        int skillId,
        int motionIndex,
        Vector3 moveDir,
        Vector3 moveToPos,
        List<long> lstTarget,
        int skillFlag
    )
    {
        if (GExcelTableMgr.SkillActiveMotionTable.TryGetData(skillId, motionIndex) is not { } motion)
            return;
        var animHash = EntityAnimHash.GetSkillAnimHashByMotionName(motion.MotionName);
        // A dodge plays backwards if it leads at least 120 degrees away from `moveDir`: a goal
        // straight behind gives 180. With no direction or no distance the angle is 0 and the
        // forward dodge stays.
        if (
            animHash == EntityAnimHash.Evade
            && AngleBetween(moveDir, moveToPos - Pos) >= StepBack
            && HasAnimState(EntityAnimHash.Evade_Back)
        )
            animHash = EntityAnimHash.Evade_Back;
        // Leaving here keeps the running skill and state intact, because nothing has been cleared
        // yet.
        if (animHash == 0)
            return;
        var control = MyAIEntityController;
        var skill = control._netSkillInfo;
        skill.Clear();
        // A cast during another attack goes through Idle, so the old attack is left before the new
        // one is entered.
        if (IsState_Attack())
            control.FSM_ChangeState(eAIEntityState.Idle, animHash);
        // Turning comes first because the aim point and the leap below start from the direction
        // faced.
        if (motion.MotionRotationType == 1 || GameUtil.IsNormalAttackSkill(skillId))
            SetRotToTarget(Pos + moveDir);

        BaseEntity target = null;
        var targetPos = Pos;
        // The point ahead of the caster is for an empty target list. If a target is named but not
        // found here, the aim stays on the caster's own position and the target ID becomes 0.
        if (lstTarget is { Count: > 0 })
        {
            target = NetObjectMgr.instance.GetEntityByObjectId(lstTarget[0]);
            if (target != null)
                targetPos = target.Pos;
        }
        else if (GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is { } row)
            targetPos += Forward * row.FireRange;
        skill.SetCurrentSkill(skillId, motionIndex, animHash, targetPos, target == null ? 0 : target._objectId);
        if (skill.mActiveRangeNotify > 0)
            GameMsgCore.instance.Show_BattleMsgNotice(GetLanguageText(skill.mActiveNotifyDesc));
        if (motion.MotionMoveType != (int)eMotionMoveType.None)
        {
            var end = skill.SetCurrentMoveInfo(motion, target, Pos, moveDir);
            // The server's goal replaces the computed one if it was sent and lies within 30 of the
            // entity. It is corrected to a valid position first, and both the skill and the move
            // info must receive the same end.
            if (moveToPos != default && IsInnerDistance(Pos, moveToPos, FarthestLeap))
            {
                CheckOrGetValidWorldPos(ref moveToPos);
                skill.moveToPos = end = moveToPos;
            }
            control._netMoveInfo.SetGoalPos(end);
        }
        // Without the animation, nothing would end the attack.
        if (HasAnimState(animHash))
            control.FSM_ChangeState(eAIEntityState.Attack, animHash);
        GProjectile.Launch(this, target, skillId, motionIndex);
    }

    /// <summary>
    /// Runs the whole cast path again with the new motion index, so skill info, goal and projectile
    /// are set up afresh for each motion.
    /// </summary>
    public virtual void RecvNtf_SkillMotion(
        int skillId,
        int motionIndex,
        Vector3 moveDir,
        Vector3 moveToPos,
        List<long> lstTarget,
        int skillFlag
    ) => RecvNtf_SkillCast(skillId, motionIndex, moveDir, moveToPos, lstTarget, skillFlag);

    public override void RecvNtf_SkillFire(int skillId, int abilityId, List<SKILL_FIRE_RESULT> lstSkillFireResult)
    {
        base.RecvNtf_SkillFire(skillId, abilityId, lstSkillFireResult);
        if (!_isMyAvatar)
            MyAIEntityController._netSkillInfo.AddFireIndex();
    }

    /// <summary>
    /// Gives degrees from 0 to 180. Vectors of almost no length count as angle 0, since normalizing
    /// them would give NaN; the clamp keeps rounding, such as 1.0000001, from doing the same in
    /// `Acos`.
    /// </summary>
    protected static float AngleBetween(Vector3 a, Vector3 b) =>
        a.LengthSquared() < 1e-8f || b.LengthSquared() < 1e-8f
            ? 0
            : MathF.Acos(Math.Clamp(Vector3.Dot(Vector3.Normalize(a), Vector3.Normalize(b)), -1, 1)) * 180 / MathF.PI;

    // ---- Taking hits

    /// <summary>Shows one hit of a skill on this entity, which is the n-th (from 0) of all that the skill has hit.</summary>
    public void OnHitBySkillFire(SKILL_FIRE_RESULT fireResult, long attackerId, int fireResultIndex, List<int> lstAbilityId)
    {
        if (GetFSMState() == eAIEntityState.None)
            return;
        // The attacker may be null, for instance when it isn't known here, so the steps below test
        // it before use.
        var attacker = IsMyObjectId(attackerId) ? GetCurrentPlayer() : NetObjectMgr.instance.FindEntityFromAllObjects(attackerId);
        // HP changes if the packet carries both values, and a negative amount is stored as 0. This
        // comes before the HP display is refreshed, so that it shows the new amount.
        if (fireResult.damageSpecified && fireResult.current_hpSpecified)
            _netObjectInfo.SetStatValue(STAT_TYPE.HP, Math.Max(0, (int)fireResult.current_hp));
        // The packet of the death can arrive before the one of the hit that caused it. The hit is shown all the same.
        var isDead = IsDead();
        if (isDead)
            RefreshHP();
        else
        {
            ShowHPHUD();
            ThrowBack(fireResult);
            // My own hero turns towards the attacker on critical hits alone, while others turn on
            // any hit.
            if (mIsRotateOnHit && attacker != null && (!_isMyAvatar || fireResult.fire_result == SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL))
                SetRotToTarget(attacker.Pos);
        }
        ShowDamage(fireResult, attacker, attackerId);
        var shown = false;
        // `|=` doesn't short-circuit, so each ability shows its effects even after an earlier one
        // has returned true.
        foreach (var abilityId in lstAbilityId)
            shown |= ShowHit(abilityId, fireResult, attacker, attackerId, fireResultIndex);
        if (!shown)
            return;
        ShowHitShaderEfx();
        if (fireResult.damage > 0 && !isDead)
            Flinch(
                fireResult.fire_result == SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL
                    || fireResult.hitback_result == SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN,
                attacker
            );
    }

    /// <summary>Makes a hit visible even if it doesn't interrupt: the body twitches, and both animations pause for an instant.</summary>
    void Flinch(bool heavy, BaseEntity attacker)
    {
        if (MyAnimator == null)
            return;
        // Staggered or fallen bodies already play a reaction, so they get the pause without the
        // twitch.
        if (GetFSMState() is not (eAIEntityState.Damaged or eAIEntityState.Falldown))
            MyAnimator.Twitch(EntityAnimHash.GetRandomDamageAnimHash(), _isMyAvatar ? OwnTwitch : Twitch);
        if (attacker == null || !(_isMyAvatar || attacker._isMyAvatar))
            return;
        var seconds = heavy ? HeavyContact : Contact;
        MyAnimator.Hold(seconds);
        // The attacker pauses too if it stands close: with a hit radius of 1, up to a distance of
        // 6. One shooting from farther off keeps moving.
        if (attacker.MyAnimator != null && IsInnerDistance(attacker.Pos, Pos, HandToHand + _hitRadius))
            attacker.MyAnimator.Hold(seconds);
    }

    void ThrowBack(SKILL_FIRE_RESULT fireResult)
    {
        var goal = Convert_CoordinateInfo(fireResult.knockback_goal);
        // A goal within 1 of the world's origin counts as none sent, so an empty coordinate
        // doesn't drag the entity there.
        if (goal.LengthSquared() > 1)
        {
            goal = GetNavPos(goal);
            // The old position has to be read before the jump, because the slide starts from the
            // difference between the two.
            var before = Pos;
            SetEntityPosImmediately(goal);
            if (_entityType == eEntityType.Monster)
                StartRoutine(SlideFrom(before - Pos), nameof(SlideFrom));
            // Without this the entity would walk back to its old goal.
            if (!_isMyAvatar && IsState_Idle())
                MyAIEntityController.SetReserveGoalPosForAI(goal);
        }
        // The reaction enters as a candidate beside the buffs, so a stronger crowd control can
        // still win over it.
        if (fireResult.hitback_result == SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN)
            RefreshBuffState(eCCType.Falldown);
        else if (fireResult.hitback_result == SKILL_FIRE_RESULT.HITBACK_RESULT.HITBACK)
            RefreshBuffState(eCCType.Damaged);
    }

    /// <summary>Slides the model to the entity's new position. The entity itself is already there.</summary>
    IEnumerator SlideFrom(Vector3 away)
    {
        // Squaring makes the slide fast at first and slow at the end: after 0.11 of the 0.22
        // seconds, `left` is 0.5 and a quarter of the way remains.
        for (var left = 1f; left > 0; left -= Clock.Delta / Thrown)
        {
            MyRotationObject.LocalPosition = away * (left * left);
            yield return null;
        }
        // The last frame leaves a small remainder, which would otherwise keep the model beside its
        // entity.
        MyRotationObject.LocalPosition = default;
    }

    void ShowDamage(SKILL_FIRE_RESULT fireResult, BaseEntity attacker, long attackerId)
    {
        var type = fireResult.fire_result switch
        {
            SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL => eDamageHUDType.Critical,
            SKILL_FIRE_RESULT.FIRE_RESULT.MISS => eDamageHUDType.Miss,
            SKILL_FIRE_RESULT.FIRE_RESULT.PKDEFENSE => eDamageHUDType.PKDefense,
            _ => eDamageHUDType.Normal,
        };
        var mine = IsMyObjectId(attackerId) || _isMyAvatar;
        if (!mine && (attacker == null || !IsMyObjectId(attacker._ownerObjectId)))
            return;
        if (type == eDamageHUDType.Miss || fireResult.damage > 0)
            ShowDamageHUD(type, fireResult.damage, 0);
        if (mine)
            AutoPlayMgr.instance.OnHitMyPlayer(attackerId);
    }

    /// <summary>Shows the effects of an ability on this entity. Returns true if the ability is an attack.</summary>
    bool ShowHit(int abilityId, SKILL_FIRE_RESULT fireResult, BaseEntity attacker, long attackerId, int fireResultIndex)
    {
        if (abilityId == 0 || GExcelTableMgr.AbilityTable.TryGetData(abilityId) is not { } ability)
            return false;
        if (GExcelTableMgr.AbilityTargetBaseTable.TryGetData(abilityId) is { } target)
        {
            if (target.ApplyVFX is { Length: > 0 } applied)
                ParseEffectParam(applied, attackerId);
            // `fireResultIndex` is 0 for the first hit of the skill, so a skill that strikes five
            // bodies shows this effect once and the one above on each.
            if (fireResultIndex == 0 && target.TargetVFX is { Length: > 0 } there)
                ParseEffectParam(there, attackerId);
        }
        // The effects above come before this test, so healing or buffing abilities show them too,
        // though they return false.
        if (ability.AbilityType != (int)eAbilityType.Attack || GExcelTableMgr.AbilityAttackTable.TryGetData(abilityId) is not { } attack)
            return false;
        // A critical hit without a sound of its own borrows the normal one; its effect and camera
        // shake have no such fallback.
        var (vfx, sfx, shake) = fireResult.fire_result switch
        {
            SKILL_FIRE_RESULT.FIRE_RESULT.NORMAL => (attack.HitVFX, attack.HitSFX, attack.HitCameraAnim),
            SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL => (
                attack.CriticalHitVFX,
                string.IsNullOrEmpty(attack.CriticalHitSFX) ? attack.HitSFX : attack.CriticalHitSFX,
                attack.CriticalHitCameraAnim
            ),
            _ => ("", "", ""),
        };
        if (!string.IsNullOrEmpty(vfx))
            ParseEffectParam(vfx, attackerId);
        if (!string.IsNullOrEmpty(sfx) && (_isMyAvatar || attacker != null && attacker._isMyAvatar))
            SoundMgr.instance.PlaySoundEffect(sfx);
        if (!string.IsNullOrEmpty(shake) && attacker != null && attacker._isMyAvatar)
            ZoneCameraCore.instance.PlayShakeCameraAnim(shake);
        return true;
    }

    public void RecvAck_StealHP(PACKET_ACK_STEAL_HP pkt) => ShowDamageHUD(eDamageHUDType.Hp, pkt.steal_hp, 0);

    public void RecvNtf_StealHP(PACKET_NTF_STEAL_HP pkt) => ShowDamageHUD(eDamageHUDType.Hp, pkt.steal_hp, 0);

    // ---- Death and revival

    public void RecvNtf_ObjectDead(long killerObjectId)
    {
        // A killer that isn't found costs just the turn and the target mark; the death itself
        // plays regardless, as with the ID 0 that `RecvAck_SkillError` passes.
        if (NetObjectMgr.instance.FindEntityFromAllObjects(killerObjectId).Is(out BaseAIEntity killer))
        {
            if (mIsRotateOnHit)
                SetRotToTarget(killer.Pos);
            if (killer._entityType == eEntityType.PlayerCharacter && _entityType == eEntityType.Monster)
                ShowTargetMark(false);
        }
        MyAIEntityController.PlayState_Die();
    }

    public void RecvNtf_ObjectRevive(List<STAT_INFO> lstStatIno)
    {
        RegistStatInfoList(lstStatIno, false);
        // Skill and movement from before the death are cleared ahead of Idle, so the revived
        // entity doesn't resume them.
        MyAIEntityController._netSkillInfo.Clear();
        MyAIEntityController._netMoveInfo.Clear(default);
        MyAIEntityController.FSM_ChangeState(eAIEntityState.Idle, 0);
        // Death has removed all effects, but some buffs outlast it.
        RefreshShowBuffEfx();
    }

    // ---- Buffs and crowd control

    public void RecvNtf_AddBuff(List<BUFF_INFO> lstBuffInfo, List<STAT_INFO> lstStatInfo) => RegistBuffInfoList(lstBuffInfo, lstStatInfo);

    public void RecvNtf_RemoveBuff(List<long> lstBuffSID, List<STAT_INFO> lstStatInfo) => UnregistBuffInfoList(lstBuffSID, lstStatInfo);

    public void RecvNtf_UpdateBuff(BUFF_INFO buffInfo) => ModifyBuffInfo(buffInfo);

    public override eCCType GetCurrentCCType() => mCCType;

    // The ultimate skills and dodging make my hero immune to crowd control.
    bool IsBeyondControl =>
        _isMyAvatar
        && (
            _lastPlayedAnimHash == EntityAnimHash.Skill90
            || _lastPlayedAnimHash == EntityAnimHash.Skill91
            || _lastPlayedAnimHash == EntityAnimHash.Skill92
            || _lastPlayedAnimHash == EntityAnimHash.Evade
            || _lastPlayedAnimHash == EntityAnimHash.Evade_Back
        )
        && IsState_Attack();

    /// <summary>
    /// Weighs a new reaction against the active buffs and moves the state machine to match. Returns
    /// true if the entity is dead or under something stronger than Hold.
    /// </summary>
    public override bool RefreshBuffState(eCCType enterCCType)
    {
        if (IsState_Dead())
        {
            mCCType = eCCType.None;
            RefreshBuffIcons();
            return true;
        }
        RefreshBuffIcons();
        RefreshHUDColor();
        // Leaves the state machine alone, so the dodge or ultimate skill plays to its end.
        if (IsBeyondControl)
        {
            mCCType = eCCType.None;
            return false;
        }
        mCCType = RefreshCCType(enterCCType);
        var control = MyAIEntityController;
        // Even Hold, which has no state of its own, stops the walking.
        if (mCCType != eCCType.None)
            control.NavAgent_StopMove(false);
        var held = mCCType switch
        {
            eCCType.Paralyze => eAIEntityState.CC_Paralyze,
            eCCType.Stun => eAIEntityState.CC_Stun,
            eCCType.Damaged => eAIEntityState.Damaged,
            eCCType.Falldown => eAIEntityState.Falldown,
            eCCType.Freeze => eAIEntityState.Freeze,
            _ => eAIEntityState.None,
        };
        // Without a holding state, an entity still in one goes back to Idle. The range test relies
        // on those states lying between Damaged and Freeze in their enum.
        if (held != eAIEntityState.None)
            control.FSM_ChangeState(held, 0);
        // Rooted while running: stop the running animation.
        else if (GetFSMState() is >= eAIEntityState.Damaged and <= eAIEntityState.Freeze || mCCType == eCCType.Hold && IsState_Move())
            control.FSM_ChangeState(eAIEntityState.Idle, 0);
        // Both speeds are refreshed after the state change, since the animation speed depends on
        // the state just entered.
        RefreshMotionSpeed(GetFSMState(), false);
        RefreshNavMoveSpeed();
        return mCCType > eCCType.Hold;
    }

    void RefreshBuffIcons()
    {
        if (_isMyAvatar)
            Screen.ShowMyBuffs();
    }

    /// <summary>The strongest crowd control on the entity. A weaker one doesn't end a knockdown or a stagger.</summary>
    public override eCCType RefreshCCType(eCCType enterCCType)
    {
        if (IsBeyondControl)
            return eCCType.None;
        var strongest = enterCCType;
        // The running state stands in for the reaction that began it: a call with None during a
        // fall starts from Falldown, so a buff update doesn't make the body stand up.
        if (enterCCType <= eCCType.Damaged)
        {
            if (GetFSMState() == eAIEntityState.Falldown)
                strongest = eCCType.Falldown;
            else if (GetFSMState() == eAIEntityState.Damaged)
                strongest = eCCType.Damaged;
        }
        var buffs = _netObjectInfo._buffList;
        for (var i = 0; i < buffs.Count; i++)
        {
            if (buffs[i]._buffData is not { IsCrowdControl: not 0 } row)
                continue;
            // Types without a case become None and can't win. The comparison below follows the
            // order of `eCCType`, so the order of the buffs doesn't matter.
            var type = (eCrowdControlType)row.CrowdControlStateType switch
            {
                eCrowdControlType.Hold => eCCType.Hold,
                eCrowdControlType.Paralyze => eCCType.Paralyze,
                eCrowdControlType.Stun => eCCType.Stun,
                eCrowdControlType.Freeze => eCCType.Freeze,
                _ => eCCType.None,
            };
            if (type > strongest)
                strongest = type;
        }
        return strongest;
    }

    public override void RefreshMotionSpeed(eAIEntityState stateCur, bool bEnd)
    {
        // Freeze comes first and stops the animation even when `bEnd` asks for normal speed. A
        // rate is added to 1 and kept within 0 to 2: 0 gives 1, 3 gives 2 and -2 gives 0.
        var speed =
            mCCType == eCCType.Freeze ? 0
            : bEnd ? 1
            : stateCur switch
            {
                eAIEntityState.Idle or eAIEntityState.Attack => Math.Clamp(GetStatValue(STAT_TYPE.AttackSpeedRate) + 1, 0, 2),
                eAIEntityState.Move => Math.Clamp(GetStatValue(STAT_TYPE.MoveSpeedRate) + 1, 0, 2),
                _ => 1,
            };
        SetAnimationSpeed(speed);
    }

    // ---- Gestures

    public virtual void CommonAction(eCommonActionType actionType, long targetObjectId)
    {
        var control = MyAIEntityController;
        if (actionType == eCommonActionType.GatherBegin)
            control.FSM_ChangeState(eAIEntityState.Gather, 0);
        else if (actionType == eCommonActionType.GatherEnd)
        {
            // A late end of gathering is ignored if something else, such as a stagger, has already
            // replaced that state.
            if (IsState_Gather())
                control.FSM_ChangeState(eAIEntityState.Idle, 0);
        }
        else if (actionType is >= eCommonActionType.SocialHello and <= eCommonActionType.SocialFirework && IsState_CanCastSkill())
        {
            // A transformed hero's model may lack the gesture, and the state would wait for its end for ever.
            var gesture = EntityAnimHash.GetSkillAnimHashByMotionName(actionType.ToString());
            if (HasAnimState(gesture))
                control.FSM_ChangeState(eAIEntityState.CommonAction, gesture);
        }
    }

    // ---- Appearing and disappearing

    public override void RecvAck_VisibleObject()
    {
        // The dissolve routine is stopped before the material is reset, or it could go on changing
        // what the reset has just restored.
        StopRoutine(KEY_Func_DissolveEffect);
        MatShader_InitDissolve();
        MatShader_InitFakeLight();
        EndFreezing();
        if (!mIsOptionShowOffEntity)
            StartModelAlphaChange(0, 1, FadeTime);
    }

    /// <summary>
    /// Restores the look as `RecvAck_VisibleObject` does, but also enters the Spawn state.
    /// </summary>
    public override void RecvNtf_ObjectSpawn()
    {
        StopRoutine(KEY_Func_DissolveEffect);
        MatShader_InitDissolve();
        MatShader_InitFakeLight();
        MatShader_SaveDiffuseColor();
        EndFreezing();
        ModifySpecularCubeMap();
        if (!mIsOptionShowOffEntity)
            StartModelAlphaChange(0, 1, FadeTime);
        MyAIEntityController.FSM_ChangeState(eAIEntityState.Spawn, 0);
    }

    public override void RecvNtf_InvisibleObject()
    {
        // An inactive entity needs no fading.
        if (!Owner.ActiveInHierarchy)
        {
            DespawnEntity();
            return;
        }
        if (!mIsOptionShowOffEntity)
            StartModelAlphaChange(-1, 0, FadeTime);
        // The routine gets the same duration as the alpha change, so the two end together; change
        // them as a pair.
        StartFunc_Routine(KEY_Func_FadeOutEffect, FadeTime);
    }

    /// <summary>Handles the server's answer that a skill can't be used on this entity.</summary>
    public void RecvAck_SkillError(PACKET_ACK_SKILL_ERROR pkt)
    {
        var what = $"SKillError({pkt.error_id}): Name({_objectName}) Obj({_objectId}) CreatureS({pkt.target_state}) ";
        switch (pkt.error_id)
        {
            // The server doesn't find the target, so it is faded out here as if it had gone out of
            // sight.
            case TargetNull:
                GLog.MustLog(what + " => SkillTargetNull");
                RecvNtf_InvisibleObject();
                break;
            case TargetFar:
                var place = GetNavPos(Convert_CoordinateInfo(pkt.target_coordinate, this));
                // The count rises before the test: ten answers are merely logged, and the eleventh
                // warps the entity to the server's position and starts the count again.
                var warps = ++mSkillErrorTooFar >= TooFarBeforeWarp;
                if (warps)
                    mSkillErrorTooFar = 0;
                GLog.MustLog($"{what}SkillTargetFar {(warps ? "WARP" : "NTF")} {mSkillErrorTooFar} {GetFSMState()} {Pos} {place}");
                if (!warps)
                    break;
                SetEntityPosImmediately(place);
                // A dead body is moved as well, but Idle would make it stand up.
                if (!IsDead())
                    MyAIEntityController.PlayState_Idle();
                break;
            // Catches up on a death not yet shown here; an entity already dead matches no case, so
            // its death isn't played twice.
            case TargetDead when !IsDead():
                GLog.MustLog($"{what} => SkillTargetDead FSM({GetFSMState()})");
                RecvNtf_ObjectDead(0);
                break;
        }
    }
}

/// <summary>
/// `CommonAction` accepts the range from `SocialHello` (100) to `SocialFirework` (109) and uses the
/// member's name as the motion name. Renaming a gesture breaks its lookup, and a new one has to lie
/// within the range.
/// </summary>
public enum eCommonActionType
{
    None,
    GatherBegin,
    GatherEnd,
    SocialHello = 100,
    SocialFun,
    SocialVictory,
    SocialFrustration,
    SocialBeg,
    SocialCompliment,
    SocialAnger,
    SocialSneer,
    SocialDance,
    SocialFirework,
}

/// <summary>
/// Buff rows store these numbers, so members can't be reordered freely. The `CrowdControl` property
/// also takes Hold (5) to Freeze (8) as rising strength: Freeze beats Stun (7), and values outside
/// that range are passed over.
/// </summary>
public enum eCrowdControlType
{
    None,
    BountyPenalty,
    RobPrevent,
    PKDefense,
    NoDeath,
    Hold,
    Paralyze,
    Stun,
    Freeze,
    Untouchable,
}
