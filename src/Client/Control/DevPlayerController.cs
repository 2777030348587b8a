/*
 * Reads the buttons and tries, in this order, a pressed skill, a dodge, the queued next attack,
 * and moving or mounting. ProcessButtonInput leads through these steps, and the first that reports
 * an action ends the search. A pressed skill either plays at once, is handed to auto play to
 * approach its target, or is left to the attack queue in AutoPlayUtil, from which Strike takes its
 * skill. The slot state travels by reference from the button checks to Refuse, which turns it into
 * a message.
 */
namespace Vandor.Client;

/// <summary>Controller that turns the player's buttons into skills, dodges and mounting.</summary>
public class DevPlayerController : BasePlayerController
{
    /// <summary>
    /// How long a dodge pressed during an attack is remembered after the last frame with the button
    /// down.
    /// </summary>
    const float EvadeWaits = 0.4f;

    double _evadesUntil;

    /// <summary>Whether the button is still held since the last dodge. It doesn't start another one then.</summary>
    bool _hasLeapt;

    public override bool ProcessButtonInput()
    {
        // The comparison relies on the order of eCCType: everything above Hold blocks the input.
        if (UIInputBlock.IsInputBlocked() || !_isUseJoystick || MyPlayer.GetCurrentCCType() > eCCType.Hold)
            return false;
        var (auto, util, state, slotReady) = (AutoPlayMgr.instance, AutoPlayUtil.instance, GetStateID(), eSkillSlotReady.ReadyOk);
        // Even when the skill call returns false it may have written the reason into slotReady,
        // which Strike shows later.
        if (UnitProcessInputSkill(state, ref slotReady) || UnitProcessInputEvade(state))
        {
            MyJoystickMgr.ClearSkillButtonPressed();
            return true;
        }
        bool mayStrike,
            mayMove = true;
        if (state is eAIEntityState.Idle or eAIEntityState.Move)
        {
            util.UpdateNextPlayerAttackSkill(ref slotReady);
            // A running automatic move command isn't interrupted by the queued attack.
            mayStrike = state == eAIEntityState.Idle || !auto.IsAutoCommand_Move();
        }
        else if (state == eAIEntityState.Attack)
        {
            // During an attack the next one may be queued early, but it starts only when
            // _isMotionConnectOn allows it.
            if (_isReserveAttackInputOn || auto.IsAutoCommand_Battle())
                util.UpdateNextPlayerAttackSkill(ref slotReady);
            (mayMove, mayStrike) = (_isMoveConnectOn, _isMotionConnectOn);
        }
        else
            (mayMove, mayStrike) = (false, false);
        // A successful strike skips MoveOrMount, so a moving stick doesn't cut off the attack that
        // has just begun.
        var acted = mayStrike && Strike(slotReady) || mayMove && MoveOrMount();
        MyJoystickMgr.instance.ClearBtnInput();
        return acted;
    }

    bool Strike(eSkillSlotReady slotReady)
    {
        var skillId = AutoPlayUtil.instance.GetNextSkillId();
        // Comes before the check of the id, because a refused button often leaves no skill to play
        // and the player should still see the reason.
        Refuse(slotReady);
        if (skillId < 1)
            return false;
        var motionIndex = 0;
        if (_isMotionConnectOn)
            GetAttackSkillMotion(skillId, ref motionIndex);
        ClearRedovInfo();
        AutoPlayMgr.instance.CancelAutoCommand();
        // The id was read above, so the queue can be emptied before playing; the same attack isn't
        // started twice.
        AutoPlayUtil.instance.SetNextSkillId(0);
        return PlayActSequence_Skill(skillId, motionIndex);
    }

    static void Refuse(eSkillSlotReady slotReady)
    {
        // ReadyOk and NotReadyUnknown fall to the empty key and show nothing.
        var key = slotReady switch
        {
            eSkillSlotReady.NotReadyNoSkillSlot => "GameMsgText_NoSkill",
            eSkillSlotReady.NotReadyCoolTime => "GameMsgText_Cooldown",
            eSkillSlotReady.NotReadyManaCost => "GameMsgText_NotEnoughMana",
            eSkillSlotReady.NotReadyRageCost => "GameMsgText_NotEnoughRage",
            _ => "",
        };
        if (key.Length > 0)
            GameMsgCore.instance.Show_PopupMessage_UINotify(eNotifyType.MISSION_MSG, GetLanguageText(key));
    }

    /// <summary>
    /// The result is false on each path, so neither moving nor mounting counts as an action for the
    /// caller.
    /// </summary>
    bool MoveOrMount()
    {
        var stick = MyJoystickMgr.instance;
        if (stick._isMoving && GetStateID() != eAIEntityState.Move)
        {
            PlayState_Move(true);
            // The new state already moves the hero in this frame.
            return false;
        }
        if (!MyPlayer.IsDead() && stick._isBtn_Mount && Riding.IsReady_MountSlot())
        {
            MyPlayer.TrySend_MountMountingItem();
            Riding.mIsReserveInputMount = false;
        }
        return false;
    }

    public bool UnitProcessInputSkill(eAIEntityState currentAIState, ref eSkillSlotReady slotReady)
    {
        if (BattleInfoMgr.instance._isSafetyZone)
            return false;
        // Read before the state checks, so the reason for a refusal is set even when the hero
        // couldn't act now.
        var skillId = GetInputPlayerSkillID(ref slotReady);
        if (
            skillId <= 0
            || MyPlayer.IsDead()
            || currentAIState is not (eAIEntityState.Idle or eAIEntityState.Move or eAIEntityState.Attack)
        )
            return false;
        var (auto, util) = (AutoPlayMgr.instance, AutoPlayUtil.instance);
        auto.SetMoveTargetMark(false);
        if (GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is not { } row)
            return false;
        // Only skills that aren't stand skills look for a target. If none is found, the skill
        // plays without one.
        if (row.IsStandSkill < 1)
        {
            var target = util.GetFocusEntityAttackable();
            if (target == null)
                target = util.SearchAttackTargetEntity(null);
            if (target != null)
            {
                // The target's radius counts towards the range: 5 plus a radius of 1.5 reaches
                // 6.5. Farther away, auto play takes over the skill and target, unless the player
                // steers or such an approach already runs.
                if (!IsInnerDistance(MyPlayer.Pos, target.Pos, row.FireRange + target._hitRadius))
                {
                    if (MyJoystickMgr.instance._isMoving || auto.IsAutoMode(eAutoMode.AttackOnece))
                        return false;
                    auto.SetAttackOneceMode(skillId, target);
                    ClearRedovInfo();
                    MyJoystickMgr.instance.ClearBtnInput();
                    return true;
                }
                var motionIndex = 0;
                GetAttackSkillMotion(skillId, ref motionIndex);
                // A basic attack during an attack is left to the queue: ProcessButtonInput tests
                // the same reserve condition and then updates the next skill.
                if (
                    currentAIState == eAIEntityState.Attack
                    && (_isReserveAttackInputOn || auto.IsAutoCommand_Battle())
                    && GameUtil.IsNormalAttackSkill(skillId, motionIndex)
                )
                    return false;
            }
        }
        // The automatic command and the queued skill are dropped only after a successful start; a
        // failure leaves both as they were.
        if (!PlayActSequence_Skill(skillId, 0))
            return false;
        auto.CancelAutoCommand();
        util.SetNextSkillId(0);
        MyJoystickMgr.instance.ClearBtnInput();
        return true;
    }

    public bool UnitProcessInputEvade(eAIEntityState currentAIState)
    {
        var pressed = MyJoystickMgr.mSkillSlotEvadeButtonPressed;
        // Releasing the button clears the flag. While it is set, the cooldown caused by the dodge
        // itself brings up no message.
        _hasLeapt &= pressed;
        // A released button still counts until the deadline, which lets a short press during an
        // attack take effect afterwards.
        if (!pressed && Clock.Time >= _evadesUntil)
            return false;
        if (!SkillPad.IsReadyEvadeSkillSlot())
        {
            if (pressed && !_hasLeapt && !MyJoystickMgr.mSkillSlotEvadeButtonOld)
                Refuse(eSkillSlotReady.NotReadyCoolTime);
            return false;
        }
        if (
            MyPlayer.IsDead()
            || MyPlayer._isChangeformMonsterOrNPC
            || currentAIState is not (eAIEntityState.Idle or eAIEntityState.Move or eAIEntityState.Attack)
        )
            return false;
        // If a combo could go on now, the dodge waits for the end of this attack, even if the key was pressed only briefly.
        if (currentAIState == eAIEntityState.Attack && _isReserveAttackInputOn)
        {
            // Renewed in each frame while the button is down, so the wait counts from the release:
            // let go at 10.0, the dodge may start until about 10.4.
            if (pressed)
                _evadesUntil = Clock.Time + EvadeWaits;
            return false;
        }
        AutoPlayMgr.instance.SetMoveTargetMark(false);
        // Cleared before the attempt, so one remembered press leads to one try at most.
        _evadesUntil = 0;
        if (!PlayActSequence_Skill(ConstSkill._skillInfoMgr._evadeSkillId, 0))
            return false;
        _hasLeapt = true;
        ClearRedovInfo();
        AutoPlayMgr.instance.CancelAutoCommand();
        AutoPlayUtil.instance.SetNextSkillId(0);
        MyJoystickMgr.instance.ClearBtnInput();
        return true;
    }

    public int GetInputPlayerAttackID(ref eSkillSlotReady slotReady)
    {
        if (!MyJoystickMgr.IsSkillSlotButtonPressed(1))
            return 0;
        // The press is used up before the check for blocked input, so it doesn't fire later when
        // the block ends.
        MyJoystickMgr.mSkillSlotButtonPressed[0] = false;
        if (UIInputBlock.IsInputBlocked())
            return 0;
        slotReady = eSkillSlotReady.ReadyOk;
        return SkillPad.GetSkillIdFromSkillSlotList(1);
    }

    public int GetInputPlayerSkillID(ref eSkillSlotReady slotReady)
    {
        // The search starts at index 1 and so leaves out the basic attack in slot 1. Index 3 gives
        // slot 4; no match gives -1 + 1 = 0. With several buttons down, the lowest slot wins.
        var slot = Array.IndexOf(MyJoystickMgr.mSkillSlotButtonPressed, true, 1) + 1;
        if (slot <= 1 || UIInputBlock.IsInputBlocked())
            return 0;
        var skillId = SkillPad.GetSkillIdFromSkillSlotList(slot);
        if (SkillPad.IsReadyAttackSkillSlot(slot) && skillId > 0)
        {
            slotReady = eSkillSlotReady.ReadyOk;
            return skillId;
        }
        // Tell the reason only once while the button is held.
        if (!MyJoystickMgr.mSkillSlotButtonOld[slot - 1])
            slotReady = WhyNot(skillId);
        return 0;
    }

    static eSkillSlotReady WhyNot(int skillId)
    {
        if (ConstSkill.GetSkillInfo(skillId) is not { } skill)
            return eSkillSlotReady.NotReadyNoSkillSlot;
        // A skill without a resource cost can't lack the resource, so it is reported as cooling
        // down as well. What remains is ready by itself and has a cost, and the resource type
        // picks the message.
        if (!skill.IsReadySkill() || skill._skillLevelData is not { ResourceCost: > 0 })
            return eSkillSlotReady.NotReadyCoolTime;
        return skill._skillActiveData?.ResourceType switch
        {
            2 => eSkillSlotReady.NotReadyManaCost,
            4 => eSkillSlotReady.NotReadyRageCost,
            _ => eSkillSlotReady.NotReadyUnknown,
        };
    }

    /// <summary>The next attack of the combo if the same basic attack goes on, otherwise the first one.</summary>
    public void GetAttackSkillMotion(int skillId, ref int motionIndex)
    {
        // With three attacks the index runs 0, 1, 2 and back to 0. A different skill starts at 0,
        // and Math.Max prevents a remainder by zero when no maximum is set.
        motionIndex =
            GameUtil.IsNormalAttackSkill(skillId) && _netSkillInfo._skillId == skillId
                ? (_netSkillInfo._motionIndex + 1) % Math.Max(1, _normalAttackMax)
                : 0;
    }

    public override void ProcessAnimEnd(int animHash)
    {
        // The end of the previous attack's animation is reported while the next one already plays.
        if (MyPlayer._isMyAvatar && GetStateID() == eAIEntityState.Attack && animHash != MyPlayer._lastPlayedAnimHash)
            return;
        PlayState_IdleOrMove();
    }

    public override void InitNavAgentController(Vector3 bornPos, Quaternion bornRot)
    {
        // Replaces the controller before the base call, so that the base initialisation already
        // finds the new one. The type check keeps a repeated call from replacing it again.
        if (MyPlayer._isMyAvatar && !MyNavAgentController.Is(out NavAgentControllerEx _))
        {
            Engine.Objects.DestroyNow(MyNavAgentController);
            MyNavAgentController = Owner.Add<NavAgentControllerEx>();
        }
        base.InitNavAgentController(bornPos, bornRot);
    }
}

/// <summary>
/// Result of a slot check. The values between ReadyOk and NotReadyUnknown each need a text key in
/// Refuse; a new value without one stays silent.
/// </summary>
public enum eSkillSlotReady
{
    ReadyOk,
    NotReadyNoSkillSlot,
    NotReadyCoolTime,
    NotReadyManaCost,
    NotReadyRageCost,
    NotReadyUnknown,
}
