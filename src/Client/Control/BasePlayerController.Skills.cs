namespace Vandor.Client;

// Casting: a skill is a row of motions; at set moments of each it strikes whoever stands where it strikes.
public sealed partial class BasePlayerController
{
    const float ReachSlack = 0.6f, GiveUpAfter = 0.35f, Remember = 1;

    readonly List<(float Time, int Ability)> _fires = [];
    int _skillId, _motion, _nextFire, _wantedSkill;
    float _motionStart, _motionEnd, _refusedAt;
    bool _chase;
    int _nextSkill;
    float _askedAt;
    TData_SkillActiveMotion _motionRow;

    public bool IsCasting => _skillId != 0;
    public BaseAIEntity Target { get; private set; }
    public int BasicAttack => GExcelTableMgr.ClassTable.TryGetData(Player.mNetObjectInfo._classId)?.BasicAttackSkill ?? 100;

    public void SetTarget(BaseAIEntity target)
    {
        if (target == Player) target = null;
        Target = target;
    }

    /// <summary>The nearest foe before me, else the nearest at all.</summary>
    public BaseAIEntity FindFoe(float reach) => NetObjectMgr.instance.Foes.Where(entity => ConstUtil.IsInnerDistance(Player.Pos, entity.Pos, reach))
        .MinBy(entity => ConstUtil.GetDistanceNoY(Player.Pos, entity.Pos) + (Vector3.Dot(Player.Forward, entity.Pos - Player.Pos) < 0 ? 3 : 0)) as BaseAIEntity;

    /// <summary>Goes after the target and strikes until it lies there.</summary>
    public void Attack(BaseAIEntity target)
    {
        SetTarget(target);
        if (Target == null) return;
        _arrived = null;
        _chase = true;
        _wantedSkill = BasicAttack;
    }

    /// <summary>Casts when it can: a target out of reach is walked to first.</summary>
    public bool CastSkill(int skillId)
    {
        var skill = ConstSkill.GetSkillInfo(skillId);
        if (skill == null || Player.IsDead || Player.IsHelpless) return false;
        if (!skill.IsReadySkill()) return false;
        if (!skill.CanPaySkillCostValue()) { GameMsgCore.instance.Show_GameMsgNotice(ConstUtil.GetLanguageText("SVR_ERROR_SKILL_NO_RESOURCE")); return false; }
        if (IsCasting && _nextFire < _fires.Count && !ConstSkill.IsEvadeSkill(skillId))
        {
            (_nextSkill, _askedAt) = (skillId, Clock.Time);
            return true;
        }
        var needsTarget = skill._skillActiveData is { FireRange: > 0 };
        if (needsTarget && (Target == null || Target.IsDead)) SetTarget(FindFoe(Math.Max(skill._skillActiveData.FireRange + 4, 12)));
        if (needsTarget && Target != null && !InReach(skillId, Target)) { (_chase, _wantedSkill) = (true, skillId); return true; }
        Begin(skillId);
        return true;
    }

    bool InReach(int skillId, BaseEntity target) =>
        ConstUtil.IsInnerDistance(Player.Pos, target.Pos, (GExcelTableMgr.SkillActiveTable.TryGetData(skillId)?.FireRange ?? 2) * 0.9f + target.HitRadius);

    void UpdateTarget()
    {
        if (Target != null && Target.IsDead) { Target = null; _chase = false; }
        if (!_chase || IsCasting || IsWalkingByKeys) return;
        if (Target == null) { _chase = false; Player.StopMove(); return; }
        if (InReach(_wantedSkill, Target))
        {
            if (Clock.Time - _refusedAt < GiveUpAfter) return;
            var skill = _wantedSkill;
            _wantedSkill = BasicAttack;
            Begin(skill);
        }
        else if (!Player.IsMoving || ConstUtil.GetDistanceNoY(Player.mAgent.Destination, Target.Pos) > 1.2f) Player.MoveTo(Target.Pos, RunSpeed);
    }

    void Begin(int skillId)
    {
        if (IsCasting && _nextFire < _fires.Count && !ConstSkill.IsEvadeSkill(skillId)) return;
        Player.StopMove();
        if (_toldMoving) { Server.SendReq_MoveStop(Player.Pos); _toldMoving = false; }
        if (ConstSkill.IsEvadeSkill(skillId) && _heading.LengthSquared() > 0) Player.SetRotationAngle(ConstUtil.GetRotationY(_heading));
        else if (Target != null && !ConstSkill.IsEvadeSkill(skillId)) Player.LookTo(Target.Pos);
        var skill = ConstSkill.GetSkillInfo(skillId);
        if (skill != null && skill.GetDefaultSkillCoolTime() > 0) skill.SetCoolTime(skill.GetDefaultSkillCoolTime(), GUtilCore.GetRealTime());
        (_skillId, _motion) = (skillId, 0);
        Server.SendReq_SkillCast(skillId, Targets(), Player.Forward, null);
        StartMotion();
    }

    List<long> Targets() => Target == null ? [] : [Target._objectId];

    void StartMotion()
    {
        _motionRow = GExcelTableMgr.SkillActiveMotionTable.TryGetData(_skillId, _motion);
        var length = Player.PlaySkill(_skillId, _motion);
        if (_motionRow == null || length <= 0) { EndSkill(); return; }
        (_motionStart, _motionEnd, _nextFire) = (Clock.Time, Clock.Time + length, 0);
        _fires.Clear();
        foreach (var row in GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(_skillId) ?? [])
            if (row.MotionIndex == _motion) _fires.Add((row.FireTime, row.AbilityID));
        var number = _skillId % 100;
        if (_skillId == BasicAttack) EntityEffect.Sound($"Swing_{Player.mNetObjectInfo._classId}", Player.Pos);
        else if (number is > 0 and < 10) EntityEffect.Play($"vfx_common|skill_{Player.mNetObjectInfo._classId}_{number}", Target != null && !InReach(BasicAttack, Target) ? Target.Pos : Player.Pos + Player.Forward * 1.2f);
        if (_skillId < 9000 && number != 99 && GExcelTableMgr.SkillActiveTable.TryGetData(_skillId) is { FireRange: > 8 } && Target != null) Projectile.Launch(Player, Target, _skillId);
    }

    void UpdateSkill()
    {
        if (!IsCasting) return;
        var time = Clock.Time - _motionStart;
        while (_nextFire < _fires.Count && time >= _fires[_nextFire].Time) Fire(_fires[_nextFire++].Ability);
        // A skill that was asked for during the blow follows at once when it has struck.
        if (_nextSkill != 0 && _nextFire >= _fires.Count)
        {
            var asked = _nextSkill;
            _nextSkill = 0;
            if (Clock.Time - _askedAt < Remember && CastSkill(asked)) return;
        }
        if (Clock.Time < _motionEnd) return;
        // Blows of an attack lead into each other as long as there is somebody to strike.
        var next = GExcelTableMgr.SkillActiveMotionTable.TryGetData(_skillId, _motion + 1);
        if (next != null && _skillId == BasicAttack && _chase && Target != null && !Target.IsDead && InReach(_skillId, Target) && _wantedSkill == BasicAttack)
        {
            _motion++;
            Player.LookTo(Target.Pos);
            Server.SendReq_SkillMotion(_skillId, _motion, Targets(), Player.Forward, null);
            StartMotion();
            return;
        }
        EndSkill();
    }

    void EndSkill()
    {
        if (_motionRow is { MotionMoveType: > 0 }) Server.SendReq_MoveStop(Player.Pos);
        _skillId = _nextSkill = 0;
        _motionRow = null;
        Player.EndAct();
    }

    /// <summary>The server refused the cast.</summary>
    public void RefuseSkill(int skillId)
    {
        _refusedAt = Clock.Time;
        if (_skillId == skillId) EndSkill();
    }

    void Dash()
    {
        if (_motionRow is not { MotionMoveType: > 0 } row) return;
        var time = Clock.Time - _motionStart;
        var span = Math.Max(0.05f, row.MoveEndTime - row.MoveStartTime);
        if (time < row.MoveStartTime || time > row.MoveEndTime || !Player.mAgent.OnMesh) return;
        var way = row.MoveParameter;
        // A leap at somebody ends before him.
        if (row.MotionMoveType == 1 && Target != null) way = Math.Clamp(ConstUtil.GetDistanceNoY(Player.Pos, Target.Pos) - 1.4f, 0, way);
        Player.mAgent.Move(Player.Forward * way / span * Clock.Delta);
    }

    void Fire(int abilityId)
    {
        var hit = new List<long>();
        if (GExcelTableMgr.AbilityTargetBaseTable.TryGetData(abilityId) is { } shape)
        {
            if (shape.FriendlyType == 2) hit.Add(Player._objectId);
            else
            {
                var center = shape.AbilityTargetType == 2 && Target != null ? Target.Pos : Player.Pos;
                var half = shape.ShapeType == 3 ? shape.AnglenWidth / 2f : 180;
                foreach (var entity in NetObjectMgr.instance.Foes.OrderBy(entity => entity == Target ? 0 : ConstUtil.GetDistanceNoY(center, entity.Pos)))
                {
                    if (hit.Count >= Math.Max(1, shape.TargetCount)) break;
                    if (!ConstUtil.IsInnerDistance(center, entity.Pos, shape.RadiusnLength + entity.HitRadius + ReachSlack)) continue;
                    var way = entity.Pos - Player.Pos;
                    if (half < 180 && way.LengthSquared() > 0.5f && MathF.Abs(Maths.DeltaAngle(Player.RotationAngle, ConstUtil.GetRotationY(way))) > half) continue;
                    hit.Add(entity._objectId);
                }
            }
        }
        Server.SendReq_SkillFire(_skillId, Player.Forward, hit);
    }
}
