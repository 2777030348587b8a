namespace Vandor.Client;

// Skill buttons and their input.
public partial class BattleUIWnd
{
    const int Attack = SkillPad.Attack;
    const float TriggerFrom = 0.2f;

    static SkillInfoMgr Skills => ConstSkill._skillInfoMgr;

    SkillSlotButton SlotAt(int number) =>
        (uint)(number - 1) < (uint)mSkillSlotList.Length && mSkillSlotList[number - 1].Is(out var slot) ? slot : null;

    // ---- Assigning skills to buttons

    public void RefreshSkillSlotList()
    {
        if (GetCurrentPlayer() != null)
        {
            var inOtherForm = GetCurrentPlayer()._isChangeformMonsterOrNPC;
            for (var number = 1; number <= mSkillSlotList.Length; number++)
            {
                if (!SlotAt(number).Is(out var slot))
                    continue;
                var skillId = SkillPad.GetSkillIdFromSkillSlotList(number);
                // A press that still waits was meant for the skill that was in the slot before.
                if (slot.mSkillId != skillId)
                    MyJoystickMgr.mSkillSlotButtonPressed[number - 1] = false;
                Lay(slot, skillId, inOtherForm);
                if (!inOtherForm && number > Attack)
                    slot.SetOpenSkillSlot(number - 1 < GetMyCharInfo()._myCharSpecificInfo._skillActiveLock);
            }
            ShowComing(inOtherForm);
        }
        RefreshJumpOrEvadeButtonVisible();
    }

    /// <summary>Shows in empty slots which skills my class learns next, in order of level.</summary>
    void ShowComing(bool inOtherForm)
    {
        var coming = new Queue<TData_ClassSkill>(
            inOtherForm
                ? []
                : GExcelTableMgr
                    .ClassSkillTable.arrayData.Where(row =>
                        row.ClassID == GetMyCharInfo()._classId && row.IsPreviewable == 1 && ConstSkill.GetSkillInfo(row.SkillID) == null
                    )
                    .OrderBy(row => row.LearnSkillLevel)
        );
        // The ultimate skill has its own slot.
        var ultimate = coming.LastOrDefault(row => ConstSkill.IsUltimate(row.SkillID));
        for (var number = Attack + 1; number <= mSkillSlotList.Length; number++)
        {
            if (!SlotAt(number).Is(out var slot))
                continue;
            TData_ClassSkill next = null;
            if (slot.mSkillId < 1 && slot.Owner.Active)
                if (number == ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX)
                    next = ultimate;
                else if (coming.TryDequeue(out next) && ReferenceEquals(next, ultimate))
                    next = null;
            slot.ShowNext(next);
        }
    }

    static void Lay(SkillSlotButton slot, int skillId, bool ofForm)
    {
        if (slot.mSkillId != skillId || skillId < 1 || slot.mSkillInfo != ConstSkill.GetSkillInfo(skillId))
        {
            slot.SetSkillId(0, ofForm);
            slot.SetSkillId(skillId, ofForm);
            if (skillId > 0 && slot._lastCastTime != Skills.LastCastTimeGet(skillId))
                slot.RestoreCoolTime(Skills.LastCastTimeGet(skillId));
        }
        slot.RefreshCoolTimeEffectIcon();
    }

    /// <summary>Shows the evade button while my hero is ready to fight, else the jump button.</summary>
    public void RefreshJumpOrEvadeButtonVisible()
    {
        if (mSkillSlotEvade == null)
            return;
        var fights = IsBattleIdle;
        mSkillSlotEvade.Owner.SetActive(fights);
        GUtilCore.TrySetActive(mBtnJump, !fights);
        Lay(mSkillSlotEvade, Skills._evadeSkillId, false);
    }

    static bool IsBattleIdle =>
        GetCurrentPlayer().Is(out var me) && !me._isChangeformMonsterOrNPC && me.MyPlayerController._simpleFSM is { _isBattleIdle: true };

    // ---- Input

    static void ListenToPress(SkillSlotButton slot, int number)
    {
        if (slot.mGoButton == null)
            return;
        slot.mGoButton.GetOrAdd<TouchArea>().Pressed += down =>
        {
            if (down)
                instance.OnClick_Skill_Press(number);
            else
                instance.OnClick_Skill_Release(number);
        };
    }

    /// <summary>Slots 1 to 9 are the pad's skills, 0 is evade.</summary>
    [Callable]
    public void OnClick_Skill_Press(int slot)
    {
        if (slot == Attack)
            SkillPad.ToggleNormalAttack();
        else if ((slot == 0 ? mSkillSlotEvade : SlotAt(slot)).Is(out var button))
            button.mIsButtonPressed = true;
    }

    [Callable]
    public void OnClick_Skill_Release(int slot)
    {
        if ((slot == 0 ? mSkillSlotEvade : SlotAt(slot)).Is(out var button))
            button.mIsButtonPressed = false;
    }

    void PollSkillSlots()
    {
        for (var number = 1; number <= mSkillSlotList.Length; number++)
        {
            var slot = SlotAt(number);
            if (slot == null)
                continue;
            if (!slot.Owner.ActiveInHierarchy || !mIsJoyPadCanAttack)
            {
                slot.mIsButtonPressed = slot.mIsHeld = MyJoystickMgr.mSkillSlotButtonPressed[number - 1] = false;
                continue;
            }
            if (number == Attack)
                continue;
            var wasHeld = slot.mIsHeld;
            slot.mIsHeld = slot.mIsButtonPressed || slot.IsPressedOnScreen || PlayerInput.IsFree && IsPressedOnPad(number);
            // The button is still held when the skill's cooldown begins. That isn't another press, or the skill would be used a second time.
            if (slot.mIsHeld && (!wasHeld || SkillPad.IsReadyAttackSkillSlot(number)))
                MyJoystickMgr.SetSkillSlotButtonPressed(number);
            // A press on a skill that isn't ready is kept until it is. For an empty slot it is dropped: such a slot counts as ready, and
            // the press would interrupt gathering.
            else if (MyJoystickMgr.mSkillSlotButtonOld[number - 1] && slot.mSkillInfo == null)
                MyJoystickMgr.mSkillSlotButtonPressed[number - 1] = false;
        }
    }

    static bool IsPressedOnPad(int number) =>
        number switch
        {
            2 => GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Skill01),
            3 => GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Skill02),
            4 => GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.Skill03) > TriggerFrom
                || GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Skill03),
            5 => GJoypadMapping.GetJoyActAxis_Value(eJoyAxisAct.Skill04) > TriggerFrom
                || GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Skill04),
            6 => GJoypadMapping.IsJoyActBtn_Pressed(eJoyBtnAct.Skill05),
            _ => false,
        };

    bool _wasEvadeHeld;

    void PollEvade()
    {
        if (mSkillSlotEvade == null)
            return;
        var isNewPress = MyJoystickMgr.mSkillSlotEvadeButtonPressed && !_wasEvadeHeld;
        _wasEvadeHeld = MyJoystickMgr.mSkillSlotEvadeButtonPressed;
        // While my hero isn't ready to fight, the evade key jumps instead.
        if (!mSkillSlotEvade.Owner.ActiveInHierarchy)
        {
            if (isNewPress)
                OnClick_Jump();
            mSkillSlotEvade.mIsButtonPressed = MyJoystickMgr.mSkillSlotEvadeButtonPressed = false;
            return;
        }
        MyJoystickMgr.mSkillSlotEvadeButtonPressed |= mSkillSlotEvade.mIsButtonPressed;
    }

    // ---- Skill groups

    [Callable]
    public void OnClick_Group_Left() => SkillPad.ChangeGroup(-1);

    [Callable]
    public void OnClick_Group_Right() => SkillPad.ChangeGroup(1);
}
