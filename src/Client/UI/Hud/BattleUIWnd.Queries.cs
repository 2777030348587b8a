/*
 * Answers which skill lies in a slot, which slot holds a skill, and whether it can be used now.
 * Slot 1 is the plain attack; the others come from the current skill group or, in another body,
 * from that body's rows. An id or slot of 0 means none. IsReady joins the skill's own state, its
 * cost and a pause shared by the skills, which StartGlobalSkillCoolTime sets.
 */
namespace Vandor.Client;

// What the rest of the game asks of the pad: which skill lies where, and whether it can be used now.
public sealed partial class BattleUIWnd
{
    const int Attack = 1;
    const float GlobalPause = 0.3f;

    float _globalUntil;

    public static BattleUIWnd instance { get; private set; }
    static void ResetStatics() => instance = null;
    protected override void OnCreated() => instance = this;

    static int Group => ConstSkill.GetCurrentSkillGroupNo();
    /// <summary>
    /// A class without a table row falls back to skill 100.
    /// </summary>
    static int BasicAttack => IsOtherBody ? FormSkill(Attack) : GExcelTableMgr.ClassTable.TryGetData(ConstUtil.GetCurrentPlayerClassId_Int())?.BasicAttackSkill ?? 100;

    public int GetSkillIdFromSkillSlotList(int slot) => slot == Attack ? BasicAttack : IsOtherBody ? FormSkill(slot) : ConstSkill.GetRegistedSkillId(slot, Group);
    /// <summary>
    /// In another body the row index plus 1 is the slot: the third row has index 2 and gives 3. A
    /// skill not found has index -1 and gives 0, as does a missing list.
    /// </summary>
    public int GetAttackSkillSlot(int skillId) => skillId == BasicAttack ? Attack : IsOtherBody ? FormSkills?.FindIndex(row => row.SkillID == skillId) + 1 ?? 0 : ConstSkill.GetSkillSlot(skillId, Group);

    bool IsReady(int skillId) => ConstSkill.GetSkillInfo(skillId) is { } skill && skill.IsReadySkill() && skill.CanPaySkillCostValue() && Clock.Time >= _globalUntil;
    public bool IsReadyAttackSkillId(int skillId) => skillId == BasicAttack || IsReady(skillId);
    /// <summary>
    /// An empty slot counts as ready, so a caller that needs a skill must also check the id.
    /// </summary>
    public bool IsReadyAttackSkillSlot(int slot) => slot == Attack || GetSkillIdFromSkillSlotList(slot) is var skillId && (skillId == 0 || IsReady(skillId));
    /// <summary>
    /// Evading ignores both the cost and the shared pause.
    /// </summary>
    public bool IsReadyEvadeSkillSlot() => ConstSkill.GetSkillInfo(ConstSkill._skillInfoMgr._evadeSkillId) is { } skill && skill.IsReadySkill();

    /// <summary>The one asked for, else what auto play may use, else the plain attack.</summary>
    public int CheckValidOrGetRandomSkillId(int skillId)
    {
        if (skillId == BasicAttack || skillId > 0 && GetAttackSkillSlot(skillId) > 0 && IsReady(skillId)) return skillId;
        if (AutoPlayMgr.instance.autoMode is eAutoMode.AttackOnece or eAutoMode.RepeatNormalAttack) return BasicAttack;
        var me = ConstUtil.GetCurrentPlayer();
        // Tries the highest slot first and stops above the plain attack. A standing skill without
        // range is passed over above 55% health: at 600 of 1000 it is skipped, at 500 it may be
        // chosen.
        for (var slot = ConstSkill.SKILL_SLOT_9; slot > Attack; slot--)
        {
            var id = GetSkillIdFromSkillSlotList(slot);
            if (id == 0 || !IsReady(id) || ConstSkill.GetSkillInfo(id)._skillActiveData is not { } row) continue;
            // What strikes nobody is there to heal.
            if (row.IsStandSkill > 0 && row.FireRange <= 0 && me._hpCur > me._hpMax * 0.55f) continue;
            return id;
        }
        return BasicAttack;
    }

    public void StartSkillSlotCoolTime(int skillId)
    {
        // A skill without a default cooldown is left untouched.
        if (ConstSkill.GetSkillInfo(skillId) is { } skill && ConstSkill.GetDefaultSkillCoolTime(skillId) is > 0 and var time) skill.SetCoolTime(time, GUtilCore.GetRealTime());
    }

    /// <summary>
    /// Passing false lifts a running pause at once, because the clock is then past the stored 0.
    /// </summary>
    public void StartGlobalSkillCoolTime(bool starts) => _globalUntil = starts ? Clock.Time + GlobalPause : 0;
    public void RefreshJumpOrEvadeButtonVisible() { }
    public void Refresh() { }
}
