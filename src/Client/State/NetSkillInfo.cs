/*
 * Holds the skill state of one entity, which other code drives. SetCurrentSkill records a motion
 * and collects its hits, SetCurrentMoveInfo describes the movement, and IsOnItsWay compares
 * skillCurrentTime with the end of that movement. The caller has to advance skillCurrentTime; here
 * only ClearMoveInfo sets it back to 0. SetCurrentSkill leaves the earlier movement and time
 * untouched.
 */
#nullable enable
namespace Vandor.Client;

/// <summary>State of the skill that an entity is using: the current motion, the target, the hits still to come, and the movement.</summary>
public sealed class NetSkillInfo
{
    public int _skillId { get; private set; }
    public int _motionIndex { get; private set; }
    public int _fireIndex { get; private set; }
    public int _animHash { get; private set; }
    public long _targetId { get; private set; }
    public Vector3 _targetPos { get; private set; }
    public string _hitEffectParam { get; private set; } = "";
    public bool _sendSkillMoveStop { get; private set; }
    public int mActiveRangeNotify { get; private set; }
    public string mActiveNotifyDesc { get; private set; } = "";

    /// <summary>Seconds since the animation began.</summary>
    public float skillCurrentTime;
    public eMotionMoveType moveMotionType;
    /// <summary>
    /// Both count in the seconds of skillCurrentTime. A motion that moves from 0.25 to 0.75 is
    /// stored as start 0.25 and duration 0.5, so IsOnItsWay turns false at 0.75. It is already true
    /// before the start.
    /// </summary>
    public float moveStartTime,
        moveDurationTime;
    public EasingType moveEaseType;
    public Vector3 moveFromPos,
        moveToPos;

    /// <summary>Hits still to come.</summary>
    public List<TData_SkillActiveAbility> mAbilityList { get; } = [];

    public void Clear()
    {
        (_skillId, _motionIndex, _fireIndex, _animHash, _targetId, _targetPos, _hitEffectParam) = (0, 0, 0, 0, 0, default, "");
        (mActiveRangeNotify, mActiveNotifyDesc) = (0, "");
        mAbilityList.Clear();
        ClearMoveInfo();
    }

    /// <summary>Whether a leap or roll is still on the way to its end position.</summary>
    public bool IsOnItsWay =>
        moveMotionType is eMotionMoveType.Target or eMotionMoveType.Fixed && skillCurrentTime < moveStartTime + moveDurationTime;

    public void ClearMoveInfo()
    {
        (skillCurrentTime, _sendSkillMoveStop) = (0, false);
        (moveMotionType, moveStartTime, moveDurationTime, moveEaseType, moveFromPos, moveToPos) = (
            eMotionMoveType.None,
            0,
            0,
            EasingType.linear,
            default,
            default
        );
    }

    public void SetCurrentSkill(int skillId, int motionIndex, int animHash, Vector3 targetPos, long targetId)
    {
        // Id 0 stands for no skill. It is reported, and the state of the previous skill stays
        // complete instead of being half overwritten.
        if (skillId == 0)
        {
            GUtilCore.Err_FuncDesc(nameof(SetCurrentSkill), 0, motionIndex, animHash);
            return;
        }
        (_skillId, _motionIndex, _animHash, _targetPos, _targetId, _fireIndex, _hitEffectParam) = (
            skillId,
            motionIndex,
            animHash,
            targetPos,
            targetId,
            0,
            ""
        );
        (mActiveRangeNotify, mActiveNotifyDesc) = GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is { ActiveRangeNotify: > 0 } row
            ? (row.ActiveRangeNotify, row.ActiveNotifyDesc)
            : (0, "");
        // Must come before the lookup: a skill without ability rows returns early and would
        // otherwise keep the hits of the previous motion.
        mAbilityList.Clear();
        if (GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(skillId) is not { } abilities)
            return;
        // The rows cover the whole skill, so they are filtered by motion. From rows with motion 0,
        // 0 and 1, motion 1 gets a single hit.
        foreach (var ability in abilities)
            if (ability.MotionIndex == motionIndex)
                mAbilityList.Add(ability);
    }

    /// <summary>Starts the movement that belongs to a motion, and returns its end position.</summary>
    public Vector3 SetCurrentMoveInfo(TData_SkillActiveMotion motion, BaseEntity target, Vector3 pos, Vector3 forward)
    {
        (moveMotionType, moveStartTime, moveDurationTime, moveEaseType) = (
            (eMotionMoveType)motion.MotionMoveType,
            motion.MoveStartTime,
            motion.MoveEndTime - motion.MoveStartTime,
            (EasingType)motion.EaseType
        );
        moveFromPos = pos;
        return moveToPos = NetObjectMgr.GetSkillMovePos(motion, target, pos, forward);
    }

    public void SetHitEffectParam(string text) => _hitEffectParam = text;

    /// <summary>
    /// SetCurrentSkill puts the index back to 0, so it counts anew with each motion set there.
    /// </summary>
    public void AddFireIndex() => _fireIndex++;

    public void SetFireIndex(int index) => _fireIndex = index;

    public void _SetSendSkillMoveStop(bool sent) => _sendSkillMoveStop = sent;

    public string GetDesc =>
        $"SkillId({_skillId}) SkillMotion({_motionIndex}) FireIndex({_fireIndex}) AnimHash({_animHash}, {EntityAnimHash.GetAnimHashName(_animHash)})";
}

/// <summary>
/// SetCurrentMoveInfo casts the table's MotionMoveType number to this type, so the order must match
/// the table data: None is 0 and Input is 3.
/// </summary>
public enum eMotionMoveType
{
    None,
    Target,
    Fixed,
    Input,
}

public enum eMotionRotationType
{
    None,
    Target,
    Camera,
}
