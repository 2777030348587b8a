using System.Runtime.InteropServices;

namespace Vandor.Client;

// Which skill lies where, whether it can be used now, and how long each waits.
public sealed partial class BattleUIWnd
{
    const int Attack = 1;
    const float HurtEnough = 0.55f,
        TriggerFrom = 0.2f;

    readonly bool[] mTempAutoUseSKill = new bool[MyJoystickMgr.MAX_SKILL_SLOT_BUTTON];
    float mSwitchCoolTime = GConsts.GLOBAL_SKILLGROUPSWITCH_COOLTIME,
        mGlobalSkillCoolTime_StartTime;
    bool mIsGlobalSkillCollTime;

    /// <summary>The server was asked for another row of skills.</summary>
    public bool IsSwitchSkillGroup { get; set; }

    static SkillInfoMgr Skills => ConstSkill._skillInfoMgr;

    SkillSlotButton SlotAt(int number) =>
        (uint)(number - 1) < (uint)mSkillSlotList.Length && mSkillSlotList[number - 1].Is(out var slot) ? slot : null;

    // ---- Filling

    public void RefreshSkillSlotList()
    {
        if (GetCurrentPlayer() != null)
        {
            var form = GetCurrentPlayer()._isChangeformMonsterOrNPC
                ? GExcelTableMgr.ItemChangeformSkillTable.TryGetDataListById(GetCurrentPlayer()._itemInfoChangeform.item_id) ?? []
                : null;
            for (var number = 1; number <= mSkillSlotList.Length; number++)
            {
                if (!SlotAt(number).Is(out var slot))
                    continue;
                if (form == null)
                    Lay(slot, Skills.GetCurrentSkillIdBySlot(number, Skills._groupNo), false);
                else
                    Lay(slot, number <= form.Count ? KnowFormSkill(form[number - 1].SkillID) : 0, true);
                if (form == null && number > Attack)
                    slot.SetOpenSkillSlot(number - 1 < GetMyCharInfo()._myCharSpecificInfo._skillActiveLock);
            }
            ShowComing(form != null);
        }
        RefreshJumpOrEvadeButtonVisible();
    }

    /// <summary>Empty places show what my class learns next, in the order in which it will be laid there.</summary>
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
        // The last of them has a place of its own.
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

    /// <summary>In another body the pad holds that body's skills.</summary>
    static int KnowFormSkill(int skillId)
    {
        if (skillId > 0 && !Skills.IsContainSkillId(skillId))
            Skills.AddChangeformSkill(skillId, Math.Max(1, GetCurrentPlayer()._itemInfoChangeform.equipment_level));
        return skillId;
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

    /// <summary>While one is ready to fight one rolls away, else one jumps.</summary>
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

    // ---- Asked by the player's controller and by auto play

    public int GetSkillIdFromSkillSlotList(int skillSlot) => SlotAt(skillSlot).Is(out var slot) ? slot.mSkillId : 0;

    public int GetAttackSkillSlot(int skillId)
    {
        for (var number = 1; number <= mSkillSlotList.Length; number++)
            if (SlotAt(number).Is(out var slot) && slot.mSkillId == skillId)
                return number;
        return 0;
    }

    public bool IsReadyAttackSkillSlot(int skillSlot) =>
        skillSlot == Attack
        || SlotAt(skillSlot).Is(out var slot) && (slot.mSkillInfo == null || slot.IsReadySlot() && slot.mSkillInfo.CanPaySkillCostValue());

    public bool IsReadyAttackSkillId(int skillId) =>
        skillId > 0 && GetAttackSkillSlot(skillId) is > 0 and var slot && IsReadyAttackSkillSlot(slot);

    public bool IsReadyEvadeSkillSlot() => mSkillSlotEvade != null && mSkillSlotEvade.IsReadySlot();

    public void FindSkillSlotBySkillId(int skillId, ref SkillSlotButton skillSlotButton) =>
        skillSlotButton =
            skillId < 1 ? null
            : GetAttackSkillSlot(skillId) is > Attack and var number ? SlotAt(number)
            : ConstSkill.IsEvadeSkill(skillId) ? mSkillSlotEvade
            : null;

    SkillSlotButton SlotOf(int skillId)
    {
        SkillSlotButton slot = null;
        FindSkillSlotBySkillId(skillId, ref slot);
        return slot;
    }

    public float GetSlotCoolTimeBySkillId(int skillId) => ConstSkill.GetSkillInfo(skillId)?.GetCurrentSkillCoolTime ?? 0;

    /// <summary>The skill asked for if it can be used, else the first that auto play may use, else the plain attack.</summary>
    public int CheckValidOrGetRandomSkillId(int skillId)
    {
        ReadAutoUse();
        var attack = GetSkillIdFromSkillSlotList(Attack);
        if (
            skillId > 0
            && (skillId == attack || IsReadyAttackSkillId(skillId) || ConstSkill.IsEvadeSkill(skillId) && IsReadyEvadeSkillSlot())
        )
            return skillId;
        if (AutoPlayMgr.instance.autoMode is eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack)
            return attack;
        var target = AutoPlayUtil.instance.GetFocusEntityAttackable();
        if (target == null)
            target = AutoPlayUtil.instance.SearchAttackTargetEntity(null);
        for (var number = Attack + 1; number <= mSkillSlotList.Length; number++)
            if (
                mTempAutoUseSKill[number - 1]
                && SlotAt(number).Is(out var slot)
                && slot.mSkillInfo != null
                && IsReadyAttackSkillSlot(number)
                && IsWorthIt(slot.mSkillActiveData, target)
            )
                return slot.mSkillId;
        return attack;
    }

    void ReadAutoUse()
    {
        ReadOnlySpan<bool> chosen =
        [
            SettingUIOptions._autoUse_Skill01,
            SettingUIOptions._autoUse_Skill02,
            SettingUIOptions._autoUse_Skill03,
            SettingUIOptions._autoUse_Skill04,
            SettingUIOptions._autoUse_Skill05,
            SettingUIOptions._autoUse_Skill06,
            SettingUIOptions._autoUse_Skill07,
            SettingUIOptions._autoUse_Skill08,
        ];
        chosen.CopyTo(mTempAutoUseSKill.AsSpan(1));
    }

    // One that works where I stand needs the foe beside me; one that reaches nobody heals, and waits for a wound.
    static bool IsWorthIt(TData_SkillActive row, BaseEntity target) =>
        row is not { IsStandSkill: >= 1 }
        || target == null
        || (
            row.FireRange <= 0
                ? GetCurrentPlayer()._hpCur < GetCurrentPlayer()._hpMax * HurtEnough
                : GetDistanceNoY(GetCurrentPlayer().Pos, target.Pos) < row.FireRange - 1 + target._hitRadius
        );

    // ---- Buttons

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

    /// <summary>1 to 9, and 0 to evade.</summary>
    [Callable]
    public void OnClick_Skill_Press(int slot)
    {
        if (slot == Attack)
            ToggleNormalAttack();
        else if ((slot == 0 ? mSkillSlotEvade : SlotAt(slot)).Is(out var button))
            button.mIsButtonPressed = true;
    }

    [Callable]
    public void OnClick_Skill_Release(int slot)
    {
        if ((slot == 0 ? mSkillSlotEvade : SlotAt(slot)).Is(out var button))
            button.mIsButtonPressed = false;
    }

    /// <summary>Blow after blow, until it is pressed again.</summary>
    public void ToggleNormalAttack()
    {
        var auto = AutoPlayMgr.instance;
        var strikes = auto.IsAutoMode(eAutoMode.RepeatNormalAttack);
        var skillId = GetSkillIdFromSkillSlotList(Attack);
        if (!strikes && !GExcelTableMgr.SkillTable.IsValidData(skillId))
            return;
        auto.CancelAutoMode();
        auto.SetMoveTargetMark(false);
        if (strikes)
            return;
        var target = AutoPlayUtil.instance.GetFocusEntityAttackable();
        if (target == null)
            target = AutoPlayUtil.instance.SearchAttackTargetEntity(null);
        if (target != null)
            auto.SetRepeatNormalAttackMode(skillId, target);
        // Nobody is near: a blow into the air.
        else
            MyJoystickMgr.SetSkillSlotButtonPressed(Attack);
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
                slot.mIsButtonPressed = MyJoystickMgr.mSkillSlotButtonPressed[number - 1] = false;
                continue;
            }
            if (number == Attack)
                continue;
            if (slot.mIsButtonPressed || slot.IsPressedOnScreen || IsPressedOnPad(number))
                MyJoystickMgr.SetSkillSlotButtonPressed(number);
            else if (MyJoystickMgr.mSkillSlotButtonOld[number - 1] && IsOutOfReach(slot))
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

    // A wish for what only rests a moment comes true by itself; one for much later would surprise.
    static bool IsOutOfReach(SkillSlotButton slot) =>
        slot.mSkillInfo == null
        || !slot.mSkillInfo.CanPaySkillCostValue()
        || slot.mSkillInfo.GetRemainCoolTime() > GConsts.GLOBAL_SKILL_COOLTIME;

    void PollEvade()
    {
        if (mSkillSlotEvade == null)
            return;
        // Who isn't ready to fight jumps instead.
        if (!mSkillSlotEvade.Owner.ActiveInHierarchy)
        {
            if (MyJoystickMgr.mSkillSlotEvadeButtonPressed && !MyJoystickMgr.mSkillSlotEvadeButtonOld)
                OnClick_Jump();
            mSkillSlotEvade.mIsButtonPressed = MyJoystickMgr.mSkillSlotEvadeButtonPressed = false;
            return;
        }
        MyJoystickMgr.mSkillSlotEvadeButtonPressed |= mSkillSlotEvade.IsPressedOnScreen;
    }

    // ---- Cooling

    static float CoolTimeOf(int skillId, float told) =>
        skillId
            is GConsts.SKILL_ID_EVADE_SLAYER
                or GConsts.SKILL_ID_EVADE_WIZARD
                or GConsts.SKILL_ID_EVADE_BERSERKER
                or GConsts.SKILL_ID_EVADE_RANGER
            ? GConsts.GLOBAL_EVADE_COOLTIME
            : told;

    public void StartSkillSlotCoolTime(int skillId)
    {
        if (SlotOf(skillId).Is(out var slot))
            slot.SetSlotCoolTime(ConstSkill.GetDefaultSkillCoolTime(skillId), GUtilCore.GetRealTime());
    }

    /// <summary>After a skill the others rest for a moment.</summary>
    public void StartGlobalSkillCoolTime(float fCoolTime)
    {
        if (GetCurrentPlayer() == null)
            return;
        Rest(fCoolTime, spared: 0);
        (mIsGlobalSkillCollTime, mGlobalSkillCoolTime_StartTime) = (true, GUtilCore.GetRealTime());
    }

    /// <summary>Another row of skills isn't a way around their waits. The ultimate one is in every row.</summary>
    public void StartCoolTime_BySwitchGroup()
    {
        if (GetCurrentPlayer() != null)
            Rest(UserDataMgr.myUserInfo._IsPCStyleServer ? 0 : mSwitchCoolTime, spared: ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX);
    }

    void Rest(float seconds, int spared)
    {
        if (!GetCurrentPlayer()._isChangeformMonsterOrNPC)
            for (var number = Attack + 1; number <= mSkillSlotList.Length; number++)
                if (
                    number != spared
                    && SlotAt(number).Is(out var slot)
                    && slot.mSkillInfo != null
                    && slot.mSkillInfo.GetRemainCoolTime() < seconds
                )
                    slot.SetSlotCoolTime(seconds, GUtilCore.GetRealTime());
        if (AutoPlayMgr.instance.IsAutoCommand_Battle())
            AutoPlayMgr.instance.CancelAutoCommand();
    }

    public void OnRecv_SkillCoolTime(List<SKILL_COOLTIME> lstCoolTime)
    {
        foreach (ref readonly var told in CollectionsMarshal.AsSpan(lstCoolTime))
        {
            if (!SlotOf(told.skill_id).Is(out var slot))
                continue;
            var seconds = CoolTimeOf(told.skill_id, told.cooltime_milliseconds * 0.001f);
            Skills.SyncServerCoolTime(told.skill_id, seconds, GUtilCore.GetRealTime());
            slot.SyncServerCoolTime(seconds);
        }
    }

    // ---- Rows of skills

    [Callable]
    public void OnClick_Group_Left()
    {
        if (!mIsGlobalSkillCollTime)
            SetSkillGroup(Skills._groupNo - 1);
    }

    [Callable]
    public void OnClick_Group_Right()
    {
        if (!mIsGlobalSkillCollTime)
            SetSkillGroup(Skills._groupNo + 1);
    }

    public void SetSkillGroup(int groupNo)
    {
        if (groupNo < 0 || groupNo >= Skills._groupSize || IsSwitchSkillGroup)
            return;
        IsSwitchSkillGroup = GamePacket.instance.SendReq_SwitchSkillGroup(groupNo);
    }
}
