using System.Runtime.InteropServices;

namespace Vandor.Client;

/// <summary>Skill slots without their buttons: the skill in each slot, whether it can be used now, its cooldown, and the choice of skills
/// for auto play. `BattleUIWnd` shows the buttons.</summary>
public static class SkillPad
{
    public const int Attack = 1;
    const int Last = MyJoystickMgr.MAX_SKILL_SLOT_BUTTON,
        Mana = 2;
    const float LowEnough = 0.55f,
        GlobalPause = 1;

    static readonly bool[] mTempAutoUseSKill = new bool[Last];
    static double mGlobalSkillCoolTime_StartTime;

    /// <summary>Whether the server was asked for another group of skills and hasn't answered yet.</summary>
    public static bool IsSwitchSkillGroup { get; set; }

    static SkillInfoMgr Skills => ConstSkill._skillInfoMgr;
    static double Now => Clock.Real;

    static void ForgetHero() => mGlobalSkillCoolTime_StartTime = 0;

    // With a new session, the answer to the old request no longer comes.
    static void ForgetSession() => IsSwitchSkillGroup = false;

    // ---- Skills in the slots

    /// <summary>The skill in a slot. While the hero is transformed, the slots hold the transformation's skills.</summary>
    public static int GetSkillIdFromSkillSlotList(int skillSlot)
    {
        if (skillSlot is < Attack or > Last || !GetCurrentPlayer().Is(out var me))
            return 0;
        if (!me._isChangeformMonsterOrNPC)
            return Skills.GetCurrentSkillIdBySlot(skillSlot, Skills._groupNo);
        var form = GExcelTableMgr.ItemChangeformSkillTable.TryGetDataListById(me._itemInfoChangeform.item_id);
        if (form == null || skillSlot > form.Count)
            return 0;
        var skillId = form[skillSlot - 1].SkillID;
        if (skillId > 0 && !Skills.IsContainSkillId(skillId))
            Skills.AddChangeformSkill(skillId, Math.Max(1, me._itemInfoChangeform.equipment_level));
        return skillId;
    }

    public static int GetAttackSkillSlot(int skillId)
    {
        for (var slot = Attack; skillId > 0 && slot <= Last; slot++)
            if (GetSkillIdFromSkillSlotList(slot) == skillId)
                return slot;
        return 0;
    }

    static SkillInfo InfoAt(int slot) => ConstSkill.GetSkillInfo(GetSkillIdFromSkillSlotList(slot));

    // ---- Skills that can be used now

    public static bool IsReadyAttackSkillSlot(int skillSlot) =>
        skillSlot == Attack || skillSlot is > Attack and <= Last && (InfoAt(skillSlot) is not { } skill || IsReady(skill));

    static bool IsReady(SkillInfo skill) => skill.IsReadySkill() && skill.CanPaySkillCostValue();

    public static bool IsReadyAttackSkillId(int skillId) => GetAttackSkillSlot(skillId) is > 0 and var slot && IsReadyAttackSkillSlot(slot);

    public static bool IsReadyEvadeSkillSlot() => ConstSkill.GetSkillInfo(Skills._evadeSkillId) is not { } skill || skill.IsReadySkill();

    public static float GetSlotCoolTimeBySkillId(int skillId) => ConstSkill.GetSkillInfo(skillId)?.GetCurrentSkillCoolTime ?? 0;

    /// <summary>The given skill if it can be used now, otherwise the first that auto play may use, otherwise the basic attack.</summary>
    public static int CheckValidOrGetRandomSkillId(int skillId)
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
        var target = NearestFoe;
        for (var slot = Attack + 1; slot <= Last; slot++)
            if (mTempAutoUseSKill[slot - 1] && InfoAt(slot) is { } skill && IsReady(skill) && IsWorthIt(skill._skillActiveData, target))
                return skill._skillId;
        return attack;
    }

    static void ReadAutoUse()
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

    // Whether auto play should use the skill now. A skill that is used on the spot needs an enemy in range; one without a range gives
    // health or mana back, and waits until my hero has lost enough of it.
    static bool IsWorthIt(TData_SkillActive row, BaseEntity target) =>
        row is not { IsStandSkill: >= 1 }
        || target == null
        || (
            row.FireRange > 0 ? GetDistanceNoY(GetCurrentPlayer().Pos, target.Pos) < row.FireRange - 1 + target._hitRadius
            : GivesMana(row.SkillID) ? GetMyStatInfo(STAT_TYPE.MP) < GetMyStatInfo(STAT_TYPE.MaxMP) * LowEnough
            : GetCurrentPlayer()._hpCur < GetCurrentPlayer()._hpMax * LowEnough
        );

    static bool GivesMana(int skillId) =>
        GExcelTableMgr
            .SkillActiveAbilityTable.TryGetDataListById(skillId)
            ?.Exists(static hit => GExcelTableMgr.AbilityRecoverResourceTable.TryGetData(hit.AbilityID) is { ResourceType: Mana }) == true;

    /// <summary>The enemy that my hero would attack.</summary>
    public static BaseEntity NearestFoe =>
        AutoPlayUtil.instance.GetFocusEntityAttackable().Is(out var focus) ? focus : AutoPlayUtil.instance.SearchAttackTargetEntity(null);

    /// <summary>Starts or stops the repeated basic attack.</summary>
    public static void ToggleNormalAttack()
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
        if (NearestFoe.Is(out var target))
            auto.SetRepeatNormalAttackMode(skillId, target);
        // In a safe place the hero doesn't attack, so the key needs another answer.
        else if (BattleInfoMgr.instance._isSafetyZone)
            GameMsgCore.instance.Show_GameMsgText(GetLanguageText("UI_Pad_NoTarget"));
        // No enemy is near: attack once without a target.
        else
            MyJoystickMgr.SetSkillSlotButtonPressed(Attack);
    }

    // ---- Cooldowns. The basic attack has none.

    static SkillInfo Resting(int skillId) =>
        GetAttackSkillSlot(skillId) > Attack || skillId > 0 && ConstSkill.IsEvadeSkill(skillId) ? ConstSkill.GetSkillInfo(skillId) : null;

    static float CoolTimeOf(int skillId, float told) =>
        skillId
            is GConsts.SKILL_ID_EVADE_SLAYER
                or GConsts.SKILL_ID_EVADE_WIZARD
                or GConsts.SKILL_ID_EVADE_BERSERKER
                or GConsts.SKILL_ID_EVADE_RANGER
            ? GConsts.GLOBAL_EVADE_COOLTIME
            : told;

    public static void StartSkillSlotCoolTime(int skillId) =>
        Resting(skillId)?.SetCoolTime(ConstSkill.GetDefaultSkillCoolTime(skillId), Now);

    public static void OnRecv_SkillCoolTime(List<SKILL_COOLTIME> lstCoolTime)
    {
        foreach (ref readonly var told in CollectionsMarshal.AsSpan(lstCoolTime))
            Resting(told.skill_id)?.SetCoolTime(CoolTimeOf(told.skill_id, told.cooltime_milliseconds * 0.001f), Now);
    }

    /// <summary>Starts the short cooldown that all other skills have after a skill was used.</summary>
    public static void StartGlobalSkillCoolTime(float fCoolTime)
    {
        if (GetCurrentPlayer() == null)
            return;
        Rest(fCoolTime, spared: 0);
        mGlobalSkillCoolTime_StartTime = Now;
    }

    /// <summary>Starts a cooldown after a switch of groups, so that switching can't replace waiting. The ultimate skill is spared, since it
    /// is in every group.</summary>
    public static void StartCoolTime_BySwitchGroup()
    {
        if (GetCurrentPlayer() == null)
            return;
        var pause = ConstDataMgr.GetDesignerConfigValue("Skillslot_Shift_Group_Cooltime", 0f);
        Rest(
            UserDataMgr.myUserInfo._IsPCStyleServer ? 0
                : pause > 0 ? pause
                : GConsts.GLOBAL_SKILLGROUPSWITCH_COOLTIME,
            spared: ConstSkill.KEY_SKILL_ULTIMATE_SLOTINDEX
        );
    }

    static void Rest(float seconds, int spared)
    {
        if (!GetCurrentPlayer()._isChangeformMonsterOrNPC)
            for (var slot = Attack + 1; slot <= Last; slot++)
                if (slot != spared && InfoAt(slot) is { } skill && skill.GetRemainCoolTime() < seconds)
                    skill.SetCoolTime(seconds, Now);
        if (AutoPlayMgr.instance.IsAutoCommand_Battle())
            AutoPlayMgr.instance.CancelAutoCommand();
    }

    // ---- Groups of skills

    /// <summary>Switches to the next group (1) or the previous one (-1).</summary>
    public static void ChangeGroup(int by)
    {
        if (Skills._groupSize < 2)
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Skill_OneGroup"));
        else if (Now - mGlobalSkillCoolTime_StartTime >= GlobalPause)
            SetSkillGroup(Skills._groupNo + by);
    }

    static void SetSkillGroup(int groupNo)
    {
        if (groupNo >= 0 && groupNo < Skills._groupSize && !IsSwitchSkillGroup)
            IsSwitchSkillGroup = GamePacket.instance.SendReq_SwitchSkillGroup(groupNo);
    }
}
