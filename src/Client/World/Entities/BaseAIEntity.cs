namespace Vandor.Client;

/// <summary>Something that walks, fights and dies. The server says what it does; it makes that look right.</summary>
public partial class BaseAIEntity : BaseEntity
{
    const float TurnSpeed = 720, StepAside = 5, FadeAfter = 2.6f, FadeTime = 1.2f, FlashTime = 0.14f;

    float _busyUntil, _diedAt = -1, _flashedAt = -1;
    float? _wantedYaw;
    MeshRenderer[] _renderers;

    public NavAgent mAgent { get; private set; }
    public override bool IsDead => _diedAt >= 0;
    /// <summary>In the middle of an act that walking doesn't interrupt.</summary>
    public bool IsBusy => Clock.Time < _busyUntil;
    public bool IsMoving { get; protected set; }
    public bool InFight { get; set; }
    public long mTargetId { get; set; }

    public float Health => mNetObjectInfo.GetStatValue(STAT_TYPE.HP);
    public float MaxHealth => Math.Max(1, mNetObjectInfo.GetStatValue(STAT_TYPE.MaxHP));

    public override void Setup(TData_Entity row, eNetObjectType type, long objectId, string name)
    {
        base.Setup(row, type, objectId, name);
        mAgent = Owner.GetOrAdd<NavAgent>();
        (mAgent.Acceleration, mAgent.Braking, mAgent.Radius) = (1000, false, row.HitRadius);
        if (Owner.Get<CapsuleCollider>() == null)
        {
            var body = Owner.Add<CapsuleCollider>();
            (body.Radius, body.Height, body.Center) = (Math.Max(row.PickSizeX, 0.8f) / 2, Math.Max(row.PickSizeY, 1), new Vector3(0, row.PickSizeY / 2, 0));
        }
        Owner.GetOrAdd<GroundShadow>().Radius = row.HitRadius * 1.35f;
    }

    public override void SetEntityPos(Vector3 pos)
    {
        if (mAgent == null || !mAgent.Warp(pos)) base.SetEntityPos(pos);
    }

    protected virtual bool IsOnFoot => IsMoving;
    protected virtual string IdleState => InFight && mAnimator != null && mAnimator.HasState("Idle_Battle") ? "Idle_Battle" : "Idle";
    protected virtual string RunState(float speed) => speed < 2.4f && mAnimator != null && mAnimator.HasState("Walk") ? "Walk" : "Run";

    // ---- Walking

    public virtual void MoveTo(Vector3 goal, float speed)
    {
        if (IsDead) return;
        mAgent.Speed = speed;
        if (mAgent.SetDestination(goal)) IsMoving = true;
    }

    public virtual void StopMove()
    {
        IsMoving = false;
        if (mAgent != null) mAgent.ResetPath();
    }

    /// <summary>Where the server has it: a little off is walked, far off is set right at once.</summary>
    public void SyncPosition(Vector3 pos)
    {
        if (ConstUtil.GetDistanceNoY(Transform.Position, pos) > StepAside) SetEntityPos(pos);
    }

    public void TurnTo(float yaw) => _wantedYaw = yaw;
    public void TurnTo(Vector3 point)
    {
        var way = (point - Transform.Position) with { Y = 0 };
        if (way.LengthSquared() > 0.0001f) _wantedYaw = ConstUtil.GetRotationY(way);
    }

    protected override void OnUpdate()
    {
        Fade();
        if (IsDead || BearControl()) return;
        if (IsMoving && !mAgent.HasPath) IsMoving = false;
        if (IsMoving && mAgent.Velocity.LengthSquared() > 0.05f) _wantedYaw = ConstUtil.GetRotationY(mAgent.Velocity);
        if (_wantedYaw is { } yaw)
        {
            var now = RotationAngle;
            var step = Maths.DeltaAngle(now, yaw);
            if (MathF.Abs(step) < 0.5f) _wantedYaw = null;
            SetRotationAngle(now + Math.Clamp(step, -TurnSpeed * Clock.Delta, TurnSpeed * Clock.Delta));
        }
        if (!IsBusy) PlayAni(IsOnFoot ? RunState(mAgent.Speed) : IdleState);
    }

    // ---- Fighting

    /// <summary>Plays one motion of a skill; answers how long it takes.</summary>
    public float PlaySkill(int skillId, int motionIndex)
    {
        var motion = GExcelTableMgr.SkillActiveMotionTable.TryGetData(skillId, motionIndex);
        if (motion == null || IsDead) return 0;
        StopMove();
        InFight = true;
        PlayAni(motion.MotionName, 0.08f, anew: true);
        _busyUntil = Clock.Time + motion.MotionEndTime;
        return motion.MotionEndTime;
    }

    public void Act(string state, float seconds, float blend = 0.1f)
    {
        PlayAni(state, blend, anew: true);
        _busyUntil = Clock.Time + seconds;
    }

    public void EndAct() => _busyUntil = 0;

    public virtual void RecvNtf_SkillCast(int skillId, int motionIndex, Vector3 direction, List<long> targets)
    {
        if (direction.LengthSquared() > 0.01f) SetRotationAngle(ConstUtil.GetRotationY(direction));
        PlaySkill(skillId, motionIndex);
        if (GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is { FireRange: > 8 } && targets.Count > 0 && NetObjectMgr.instance.Find(targets[0]) is var target && target != null) Projectile.Launch(this, target, skillId);
    }

    /// <summary>What a hit does to the one who takes it.</summary>
    public virtual void OnHitBySkillFire(SKILL_FIRE_RESULT result, int abilityId, long attackerId)
    {
        if (result.current_hpSpecified) mNetObjectInfo.SetStatValue(STAT_TYPE.HP, result.current_hp);
        WorldUI.ShowHit(this, result, attackerId);
        if (result.changed_hp > 0) { EntityEffect.Play("vfx_common|heal", Transform.Position, Transform); return; }
        if (result.damage <= 0) return;
        InFight = true;
        _flashedAt = Clock.Time;
        if (GExcelTableMgr.AbilityAttackTable.TryGetData(abilityId) is { } attack)
        {
            EntityEffect.Play(result.fire_result == SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL ? attack.CriticalHitVFX : attack.HitVFX, ChestPos);
            EntityEffect.Sound(attack.HitSFX, Pos);
        }
        if (result.fire_result == SKILL_FIRE_RESULT.FIRE_RESULT.CRITICAL && (this == NetObjectMgr.MyPlayer || ConstUtil.IsMyObjectId(attackerId))) ZoneCameraMgr.Shake(0.7f);
        if (!IsDead) Stagger(result);
    }

    public virtual void Die()
    {
        if (IsDead) return;
        StopMove();
        _diedAt = Clock.Time;
        mNetObjectInfo.SetStatValue(STAT_TYPE.HP, 0);
        PlayAni("Death00", 0.08f, anew: true);
        var body = Owner.Get<CapsuleCollider>();
        if (body != null) body.Enabled = false;
    }

    public virtual void Revive(Vector3 pos, List<STAT_INFO> stats)
    {
        _diedAt = -1;
        EndAct();
        mNetObjectInfo.AddStatInfoList(stats);
        SetEntityPos(pos);
        Tint("_FadeValue", 1);
        var body = Owner.Get<CapsuleCollider>();
        if (body != null) body.Enabled = true;
        PlayAni(IdleState, 0.05f);
        EntityEffect.Play("vfx_common|warp", Transform.Position);
    }

    public override void LeaveBody()
    {
        base.LeaveBody();
        StopMove();
        var body = Owner.Get<CapsuleCollider>();
        if (body != null) body.Enabled = true;
        if (mAnimator != null) mAnimator.Speed = 1;
        if (_renderers == null) return;
        Paint("_HitColor", default);
        Tint("_DissolveValue", 0);
    }

    protected virtual bool VanishesAfterDeath => true;

    void Fade()
    {
        if (_flashedAt >= 0)
        {
            var left = 1 - (Clock.Time - _flashedAt) / FlashTime;
            Paint("_HitColor", new Vector4(1, 0.92f, 0.85f, Math.Max(0, left) * (this == NetObjectMgr.MyPlayer ? 0.3f : 0.6f)));
            if (left <= 0) _flashedAt = -1;
        }
        if (!IsDead || !VanishesAfterDeath) return;
        var gone = (Clock.Time - _diedAt - FadeAfter) / FadeTime;
        if (gone <= 0) return;
        if (gone >= 1) { NetObjectMgr.instance.Remove(_objectId); return; }
        Tint("_DissolveValue", gone);
    }

    MeshRenderer[] Renderers => _renderers ??= [.. Owner.GetAllInChildren<MeshRenderer>()];
    protected void ForgetRenderers() => _renderers = null;

    void Paint(string name, Vector4 value) { foreach (var renderer in Renderers) if (renderer != null) foreach (var material in renderer.Materials) material.SetVector(name, value); }
    /// <summary>0 is unseen.</summary>
    protected void Show(float alpha)
    {
        Tint("_FadeValue", alpha);
        foreach (var renderer in Renderers) if (renderer != null) renderer.Visible = alpha > 0.01f;
        var shadow = Owner.Get<GroundShadow>();
        if (shadow != null) shadow.Enabled = alpha > 0.5f;
    }

    void Tint(string name, float value) { foreach (var renderer in Renderers) if (renderer != null) foreach (var material in renderer.Materials) material.SetFloat(name, value); }
}
