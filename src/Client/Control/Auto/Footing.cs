namespace Vandor.Client;

/// <summary>The ground shows where a great blow will land. Whoever plays by himself isn't there when it does: he rolls in the last moment, or runs.</summary>
public sealed class Footing
{
    const float LastMoment = 0.5f,
        Room = 0.6f,
        JustOut = 0.2f,
        NextStep = 0.5f,
        Farthest = 14;
    const int Ways = 16;

    readonly List<DynamicVolume> _marks = [];
    bool _isInside;

    static BasePlayer Me => GetCurrentPlayer();

    bool IsMarked(Vector3 place) => _marks.Exists(mark => IsInnerDistance(mark.Pos, place, mark.Radius + Room));

    /// <summary>Once a frame. True while he has nothing better to do than to get out of the way, or to stay out of it.</summary>
    public bool Saves(AutoCommand command)
    {
        _marks.Clear();
        var wasInside = _isInside;
        _isInside = false;
        foreach (var entity in NetObjectMgr.instance.objectCaching)
            if (entity._entityType == eEntityType.DynamicVolume && entity.Is(out DynamicVolume mark) && mark.TimeLeft > 0)
                _marks.Add(mark);
        if (_marks.Count == 0)
            return false;
        var (soonest, slack) = (float.PositiveInfinity, float.PositiveInfinity);
        foreach (var mark in _marks)
        {
            var depth = mark.Radius - GetDistanceNoY(mark.Pos, Me.Pos);
            if (depth < -Room)
                continue;
            (_isInside, soonest) = (true, Math.Min(soonest, mark.TimeLeft));
            slack = Math.Min(slack, mark.TimeLeft - (depth + JustOut) / Me.mRushRunSpeed);
        }
        if (!_isInside)
            return WaitsOutside(command);
        // The next blow was asked for before he saw it.
        if (!wasInside)
            MyJoystickMgr.ClearSkillButtonPressed();
        // He rolls only where his legs are too slow, as in the midst of a blow: the next mark may come before he can roll again.
        if (slack < 0 && soonest < LastMoment && MayRoll)
            PlayerInput.Evade();
        else if (Me.IsState_CanMove() && !(Me.IsState_Move() && !IsMarked(MyNavMgr.instance.myNavAgentController._navGoalPosition)))
            Run(command);
        return true;
    }

    static bool MayRoll => ConstSkill._skillInfoMgr._evadeSkillId > 0 && !Me._isChangeformMonsterOrNPC && SkillPad.IsReadyEvadeSkillSlot();

    /// <summary>His foe may stand in the midst of it.</summary>
    bool WaitsOutside(AutoCommand command)
    {
        var foe = command.commandType == eAutoCommandType.Battle ? command.targetEntity : null;
        if (
            command.commandType == eAutoCommandType.None
            || foe != null && IsInnerDistance(Me.Pos, foe.Pos, command.fireDistance + foe._hitRadius)
        )
            return false;
        var way = ((foe != null ? foe.Pos : command.targetPos) - Me.Pos) with { Y = 0 };
        if (!IsMarked(Me.Pos + Maths.Unit(way) * Math.Min(NextStep, way.Length())))
            return false;
        if (Me.IsState_Move())
            MyNavMgr.instance.MyNav_StopMove();
        return true;
    }

    /// <summary>Some blows carry him to his foe, and so into what he has just left.</summary>
    public bool IsLeapInto(AutoCommand command)
    {
        if (_marks.Count == 0 || GExcelTableMgr.SkillActiveMotionTable.TryGetData(command.skillId, 0) is not { MotionMoveType: 1 })
            return false;
        var way = (command.targetEntity.Pos - Me.Pos) with { Y = 0 };
        for (var far = 0f; far < way.Length(); far += NextStep)
            if (IsMarked(Me.Pos + Maths.Unit(way) * far))
                return true;
        return false;
    }

    /// <summary>By the shortest way, and rather past his foe than away from it.</summary>
    void Run(AutoCommand command)
    {
        const float step = 0.5f,
            losesSight = 0.15f;
        var (from, best, least) = (Me.Pos, Me.Pos, float.PositiveInfinity);
        for (var n = 0; n < Ways; n++)
        {
            var (sine, cosine) = MathF.SinCos(n * MathF.Tau / Ways);
            var far = step;
            while (far < Farthest && IsMarked(from + new Vector3(sine, 0, cosine) * far))
                far += step;
            var place = from + new Vector3(sine, 0, cosine) * far;
            var cost = far + (command.targetEntity != null ? GetDistanceNoY(place, command.targetEntity.Pos) * losesSight : 0);
            if (cost < least && !Navigation.Ray(from, place, out _))
                (best, least) = (place, cost);
        }
        if (best != from)
            MyNavMgr.instance.NavBegin(best, true);
    }
}
