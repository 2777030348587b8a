#nullable enable
namespace Vandor.Client;

/// <summary>Skill of my hero with its cooldown. Times are in seconds since the start.</summary>
public sealed class SkillInfo
{
    TData_SkillLevel? mSkillLevelData;

    public SkillInfo(int skillId, TData_Skill data)
    {
        if (skillId <= 0 || data == null)
            return;
        _skillId = skillId;
        _skillData = data;
        if (data.SkillType == (int)eSkillActiveType.Active)
            _skillActiveData = GExcelTableMgr.SkillActiveTable.TryGetData(skillId)!;
    }

    public int _skillId { get; }
    public int _skillLevel { get; set; }
    public TData_Skill? _skillData { get; }

    /// <summary>Table row of an active skill; null for a passive one.</summary>
    public TData_SkillActive? _skillActiveData { get; }

    /// <summary>Time when the skill was last used; 0 if it isn't cooling down.</summary>
    public double _lastCastTime { get; set; }
    public float GetCurrentSkillCoolTime { get; private set; }

    public TData_SkillLevel? _skillLevelData =>
        mSkillLevelData?.SkillLevel == _skillLevel
            ? mSkillLevelData
            : mSkillLevelData = GExcelTableMgr.SkillLevelTable.TryGetData(_skillId, _skillLevel)!;

    public void SetCoolTime(float tmCool, double tmCur) => (GetCurrentSkillCoolTime, _lastCastTime) = (tmCool, tmCur);

    public float GetRemainCoolTime() =>
        _lastCastTime > 0 && GetCurrentSkillCoolTime > 0 ? (float)Math.Max(0, _lastCastTime + GetCurrentSkillCoolTime - Clock.Real) : 0;

    public float GetRemainCoolTimeRate() => GetRemainCoolTime() is > 0 and var left ? left / GetCurrentSkillCoolTime : 0;

    public bool IsReadySkill() => _lastCastTime <= 0 || Clock.Real >= _lastCastTime + GetCurrentSkillCoolTime;

    public float GetDefaultSkillCoolTime() => _skillActiveData?.CooldownTime ?? 0;

    public bool CanPaySkillCostValue()
    {
        if (_skillId == 0 || _skillLevel <= 0)
            return false;
        if (_skillLevelData is not { ResourceCost: >= 1 } level)
            return true;
        STAT_TYPE? resource = _skillActiveData?.ResourceType switch
        {
            2 => STAT_TYPE.MP,
            4 => STAT_TYPE.Rage,
            _ => null,
        };
        return resource is { } stat && GetMyStatInfo(stat) >= level.ResourceCost;
    }
}

/// <summary>Skills of my hero, and the groups of slots to which the player assigns them.</summary>
public sealed class SkillInfoMgr
{
    readonly List<int[]> mSkillGroup = [];

    // Skills with their groups that are in a slot although the server hasn't answered yet.
    readonly List<(int Skill, int Group)> _unconfirmed = [];
    int mGroupSize,
        mGroupNo;

    public SkillInfoMgr() => _groupSize = 1;

    public Dictionary<int, SkillInfo> mSkillInfoList { get; } = [];
    public int _evadeSkillId { get; private set; }

    /// <summary>Group of skills that the skill buttons show.</summary>
    public int _groupNo
    {
        get => mGroupNo;
        set
        {
            mGroupNo = value;
            Records.Changed(eRecord.Skills);
        }
    }
    public int _groupSize
    {
        get => mGroupSize;
        set
        {
            mGroupSize = value;
            GrowTo(value);
            Records.Changed(eRecord.Skills);
        }
    }

    void GrowTo(int groups)
    {
        while (mSkillGroup.Count < Math.Min(groups, GConsts.MAX_SKILLGROUP))
            mSkillGroup.Add(new int[ConstSkill.MAX_SKILL_SLOT_INDEX]);
    }

    public void Clear()
    {
        SetGroupList(null!);
        mSkillInfoList.Clear();
        _evadeSkillId = 0;
    }

    public void SetSkillList(List<SKILL_INFO> list)
    {
        mSkillInfoList.Clear();
        _evadeSkillId = 0;
        list = [.. list ?? []];
        // The skills for mount, transformation and potions are always available, even if the server doesn't send them.
        foreach (var id in ConstSkill.UTIL_SKILL_LIST)
            if (!list.Exists(skill => skill.skill_id == id))
                list.Add(new SKILL_INFO { skill_id = id, skill_level = 1 });
        foreach (var skill in list.OrderBy(skill => skill.skill_id))
            AddSkillList(skill);
        if (GExcelTableMgr.ClassTable.TryGetData(GetCurrentPlayerClassId_Int(), out var row) && IsContainSkillId(row.EvadeSkill))
            _evadeSkillId = row.EvadeSkill;
    }

    public bool AddSkillList(SKILL_INFO skill)
    {
        if (skill.skill_id < 1)
            return false;
        Records.Changed(eRecord.Skills);
        if (GetSkillInfo(skill.skill_id) is { } held)
        {
            held._skillLevel = skill.skill_level;
            return false;
        }
        if (!GExcelTableMgr.SkillTable.TryGetData(skill.skill_id, out var row))
            return false;
        mSkillInfoList.Add(skill.skill_id, new SkillInfo(skill.skill_id, row) { _skillLevel = skill.skill_level });
        return true;
    }

    public void AddChangeformSkill(int skillId, int level) => AddSkillList(new SKILL_INFO { skill_id = skillId, skill_level = level });

    public void AddPetSkill(int skillId)
    {
        if (!IsContainSkillId(skillId))
            AddSkillList(new SKILL_INFO { skill_id = skillId, skill_level = 1 });
    }

    public void SetGroupList(List<SKILL_GROUP_INFO> list)
    {
        _unconfirmed.Clear();
        foreach (var group in mSkillGroup)
            Array.Clear(group);
        foreach (var entry in list ?? [])
            SetSkillGroupSlot(entry.skill_id, entry.skill_slot, entry.index);
    }

    /// <summary>Assigns a skill to a slot of a group. It is removed from its previous slot; slot 0 only removes it.</summary>
    public void SetSkillGroupSlot(int skillId, int slot, int groupNo)
    {
        if (!IsContainSkillId(skillId) || groupNo is < 0 or >= GConsts.MAX_SKILLGROUP)
            return;
        GrowTo(groupNo + 1);
        Records.Changed(eRecord.Skills);
        var group = mSkillGroup[groupNo];
        if (Array.IndexOf(group, skillId, 1) is > 0 and var before)
            group[before] = 0;
        if (slot is >= ConstSkill.SKILL_SLOT_1 and <= ConstSkill.SKILL_SLOT_9)
            group[slot] = skillId;
    }

    public void SetRegisterSkillList(int skillId, int slot, int groupNo)
    {
        _unconfirmed.Remove((skillId, groupNo));
        SetSkillGroupSlot(skillId, slot, groupNo);
    }

    /// <summary>Assigns a new skill to a slot before the server's answer, so that the next new skill gets another one.</summary>
    public void RegisterEarly(int skillId, int slot, int groupNo)
    {
        SetSkillGroupSlot(skillId, slot, groupNo);
        _unconfirmed.Add((skillId, groupNo));
    }

    /// <summary>Called when the server has refused a skill. Its answer doesn't say which, so all that it hasn't confirmed leave their slots;
    /// those that it confirms later return.</summary>
    public void TakeBackUnconfirmed()
    {
        foreach (var (skillId, groupNo) in _unconfirmed)
            SetSkillGroupSlot(skillId, 0, groupNo);
        _unconfirmed.Clear();
    }

    public SkillInfo? GetSkillInfo(int skillId) => mSkillInfoList.GetValueOrDefault(skillId);

    public bool IsContainSkillId(int skillId) => mSkillInfoList.ContainsKey(skillId);

    public int GetRegistedSkillId(int slot, int groupNo) =>
        (uint)groupNo < (uint)mSkillGroup.Count && slot is >= ConstSkill.SKILL_SLOT_1 and <= ConstSkill.SKILL_SLOT_9
            ? mSkillGroup[groupNo][slot]
            : 0;

    public int GetCurrentSkillIdBySlot(int slot, int groupNo) => GetRegistedSkillId(slot, groupNo);

    public bool IsRegistedSkillSlot(int slot, int groupNo) => GetRegistedSkillId(slot, groupNo) > 0;

    public SkillInfo? GetSkillInfoBySlot(int slot, int groupNo) => GetSkillInfo(GetRegistedSkillId(slot, groupNo));

    public int GetSkillSlot(int skillId, int groupNo) =>
        (uint)groupNo < (uint)mSkillGroup.Count ? Math.Max(0, Array.IndexOf(mSkillGroup[groupNo], skillId)) : 0;

    public void SyncServerCoolTime(int skillId, float cooldown, double lastCastTime) =>
        GetSkillInfo(skillId)?.SetCoolTime(cooldown, lastCastTime);

    public void LastCastTimeSet(int skillId, double time)
    {
        if (GetSkillInfo(skillId) is { } skill)
            skill._lastCastTime = time;
    }

    public void LastCastTimeClear(int skillId) => LastCastTimeSet(skillId, 0);

    public double LastCastTimeGet(int skillId) => GetSkillInfo(skillId)?._lastCastTime ?? 0;

    public void LastCastTimeClearAllChangeformSkill()
    {
        foreach (var skill in mSkillInfoList.Values)
            if (skill._skillData!.SkillUserType == (int)eSkillUserType.ChangeFormCharacter)
                skill._lastCastTime = 0;
    }
}

public enum eSkillActiveType
{
    None,
    Active,
    Passive,
}

public enum eSkillUserType
{
    PlayerCharacter = 1,
    ChangeFormCharacter,
}
