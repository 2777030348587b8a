/*
 * Finds slots for skills, sends attach requests and answers cooldown queries for the current hero.
 * Slot and cooldown lookups go to the one SkillInfoMgr in _skillInfoMgr, which ForgetHero
 * replaces. SetAttachSkillEmptySlot lets GetEmptySlot choose a slot in the current group,
 * registers it locally and then sends the request, while SetAttachSkill checks a slot chosen by
 * the caller and only sends. The number of unlocked slots and the PC rules are read afresh on each
 * use, so answers can change between calls.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>Rules for skill slots and cooldowns.</summary>
public static partial class ConstSkill
{
    public const int MAX_SKILL_SLOT_INDEX = 10,
        SKILL_SLOT_1 = 1,
        SKILL_SLOT_9 = 9;
    public const int KEY_SKILL_ULTIMATE_SLOTINDEX = 6,
        KEY_SKILL_ULTIMATE_UIBUTTON = 5;
    public const int KEY_SKILL_ID_MOUNT = 9001,
        KEY_SKILL_ID_CHANGEFORM = 9002,
        KEY_SKILL_ID_POTION_1 = 9003,
        KEY_SKILL_ID_POTION_2 = 9004;
    public static readonly int[] UTIL_SKILL_LIST =
    [
        KEY_SKILL_ID_MOUNT,
        KEY_SKILL_ID_CHANGEFORM,
        KEY_SKILL_ID_POTION_1,
        KEY_SKILL_ID_POTION_2,
    ];

    public static SkillInfoMgr _skillInfoMgr { get; private set; } = new();

    /// <summary>
    /// Swaps the whole manager, so a reference kept from _skillInfoMgr or GetAllSkillInfoList still
    /// points at the previous hero's data.
    /// </summary>
    static void ForgetHero() => _skillInfoMgr = new();

    static int Unlocked => GetMyCharInfo()._myCharSpecificInfo._skillActiveLock;
    static bool IsPCStyle => UserDataMgr.myUserInfo._IsPCStyleServer;

    /// <summary>
    /// An id without a table row gives a null category, which compares as false.
    /// </summary>
    public static bool IsUltimate(int skillId) =>
        GExcelTableMgr.SkillActiveTable.TryGetData(skillId)?.ActiveSkillCategoryType == (int)eActiveSkillCategoryType.Ultimate;

    public static Dictionary<int, SkillInfo> GetAllSkillInfoList() => _skillInfoMgr.mSkillInfoList;

    public static SkillInfo? GetSkillInfo(int skillId) => _skillInfoMgr.GetSkillInfo(skillId);

    public static bool AddSkillList(SKILL_INFO skill) => _skillInfoMgr.AddSkillList(skill);

    public static void SetRegisterSkillList(int skillId, int slot, int group) => _skillInfoMgr.SetRegisterSkillList(skillId, slot, group);

    public static bool IsRegistedSkill(int slot, int group) => _skillInfoMgr.IsRegistedSkillSlot(slot, group);

    public static int GetRegistedSkillId(int slot, int group) => _skillInfoMgr.GetRegistedSkillId(slot, group);

    public static int GetSkillSlot(int skillId, int group) => _skillInfoMgr.GetSkillSlot(skillId, group);

    public static int GetCurrentSkillGroupNo() => _skillInfoMgr._groupNo;

    /// <summary>Free slot for a skill, or 0. Slot 6 is reserved for the ultimate skill, unless the server uses the PC rules.</summary>
    public static int GetEmptySlot(int skillId, int group)
    {
        if (!GExcelTableMgr.SkillActiveTable.GetData(skillId, out _))
            return 0;
        var ultimate = IsUltimate(skillId);
        if (ultimate && !IsPCStyle)
            return IsRegistedSkill(KEY_SKILL_ULTIMATE_SLOTINDEX, group) ? 0 : KEY_SKILL_ULTIMATE_SLOTINDEX;
        // The clamp keeps the count from being negative, which Enumerable.Range rejects, and stops
        // at slot 9. With 7 unlocked, the candidates are 1 to 7.
        var slots = Enumerable.Range(SKILL_SLOT_1, Math.Clamp(Unlocked, 0, SKILL_SLOT_9));
        // Under the PC rules an ultimate may take any free slot, but a group that already has one
        // gets no second.
        if (ultimate && slots.Any(slot => IsUltimate(GetRegistedSkillId(slot, group))))
            return 0;
        // Slots start at 1, so the default of 0 can only mean that none is free. With 7 unlocked,
        // 1 to 5 taken and no PC rules, slot 6 is skipped and 7 is returned.
        return slots.FirstOrDefault(slot => !IsRegistedSkill(slot, group) && (IsPCStyle || slot != KEY_SKILL_ULTIMATE_SLOTINDEX));
    }

    public static void SetAttachSkill(int slot, int skillId)
    {
        if (
            IsPCStyle
            || GExcelTableMgr.SkillActiveTable.IsValidData(skillId) && (!IsUltimate(skillId) || slot == KEY_SKILL_ULTIMATE_SLOTINDEX)
        )
            GamePacket.instance.SendReq_AttachSkill(skillId, slot);
    }

    public static void SetAttachSkillEmptySlot(int skillId)
    {
        var group = GetCurrentSkillGroupNo();
        var slot = GetEmptySlot(skillId, group);
        if (slot <= 0)
            return;
        // Must come after GetEmptySlot, which looks for a slot that isn't registered yet.
        _skillInfoMgr.RegisterEarly(skillId, slot, group);
        GamePacket.instance.SendReq_AttachSkill(skillId, slot);
    }

    public static int GetUltimateSkillSlot()
    {
        for (var slot = SKILL_SLOT_1; slot <= Math.Min(Unlocked, SKILL_SLOT_9); slot++)
            if (IsUltimate(GetRegistedSkillId(slot, GetCurrentSkillGroupNo())))
                return slot;
        return 0;
    }

    /// <summary>
    /// Turns the slot, counted from 1, into an index counted from 0; without an ultimate it is -1.
    /// </summary>
    public static int GetUltimateSkillSlotIndex() => GetUltimateSkillSlot() - 1;

    public static float GetSkillRemainCoolTime(int skillId) => GetSkillInfo(skillId)?.GetRemainCoolTime() ?? 0;

    public static float GetSkillRemainCoolTimeRate(int skillId) => GetSkillInfo(skillId)?.GetRemainCoolTimeRate() ?? 0;

    /// <summary>
    /// The lookup comes first, so even an evade skill gives 0 if the hero doesn't have it.
    /// </summary>
    public static float GetDefaultSkillCoolTime(int skillId) =>
        GetSkillInfo(skillId) is not { } skill ? 0
        : skillId
            is GConsts.SKILL_ID_EVADE_SLAYER
                or GConsts.SKILL_ID_EVADE_WIZARD
                or GConsts.SKILL_ID_EVADE_BERSERKER
                or GConsts.SKILL_ID_EVADE_RANGER
            ? GConsts.GLOBAL_EVADE_COOLTIME
        : skill.GetDefaultSkillCoolTime();

    /// <summary>
    /// The check for a positive id keeps 0 from matching while _evadeSkillId is 0.
    /// </summary>
    public static bool IsEvadeSkill(int skillId) => skillId > 0 && skillId == _skillInfoMgr._evadeSkillId;
}

/// <summary>
/// IsUltimate compares these numbers with the table's category column, so the order matters:
/// Ultimate must stay 6.
/// </summary>
public enum eActiveSkillCategoryType
{
    None,
    BasicAttack,
    Primary,
    Secondary,
    Defensive,
    Trait,
    Ultimate,
    Pet,
    PotionAction,
}
