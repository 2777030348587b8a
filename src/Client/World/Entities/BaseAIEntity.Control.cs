namespace Vandor.Client;

// What blows, a stun, a paralysis or ice do to a body.
public partial class BaseAIEntity
{
    const float DownTime = 1.4f, HitTime = 0.3f;

    bool _held;

    /// <summary>The strongest that works on it now.</summary>
    public eCrowdControlType CrowdControl
    {
        get
        {
            var strongest = eCrowdControlType.None;
            var buffs = mNetObjectInfo._buffList;
            for (var i = 0; i < buffs.Count; i++)
                if (buffs[i]._buffData is { } row && (eCrowdControlType)row.CrowdControlStateType is >= eCrowdControlType.Hold and <= eCrowdControlType.Freeze and var type && type > strongest) strongest = type;
            return strongest;
        }
    }

    /// <summary>Can't do anything at all.</summary>
    public bool IsHelpless => CrowdControl > eCrowdControlType.Hold;

    /// <summary>A heavy blow throws back or down whatever it was doing; a light one shows only on who stands idle.</summary>
    void Stagger(SKILL_FIRE_RESULT result)
    {
        if (ConstUtil.Convert_CoordinateInfo(result.knockback_goal) is var goal && goal.LengthSquared() > 1) SetEntityPos(ConstUtil.GetNavPos(goal));
        var down = result.hitback_result == SKILL_FIRE_RESULT.HITBACK_RESULT.DOWN;
        if (!down && result.hitback_result != SKILL_FIRE_RESULT.HITBACK_RESULT.HITBACK && (IsBusy || IsMoving)) return;
        StopMove();
        Act(down ? "Damage_Down" : GUtilCore.Rand(0, 2) == 0 ? "Damage00" : "Damage01", down ? DownTime : HitTime);
    }

    bool BearControl()
    {
        var control = CrowdControl;
        if (control >= eCrowdControlType.Hold && IsMoving) StopMove();
        var held = control > eCrowdControlType.Hold;
        if (held || _held)
        {
            if (mAnimator != null) mAnimator.Speed = control == eCrowdControlType.Freeze ? 0 : 1;
            if (held && !_held) EndAct();
        }
        _held = held;
        if (control is eCrowdControlType.Stun or eCrowdControlType.Paralyze) PlayAni(control == eCrowdControlType.Stun ? "CC_Stun" : "CC_Paralysis");
        return held;
    }
}
