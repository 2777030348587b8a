namespace Vandor.Client;

/// <summary>Projectile, which can turn a little towards its target. Only for show: the server decides about hits.</summary>
public class BaseProjectile : GameBehaviour
{
    const float ChaseTargetThreshold = 0.17f,
        TurnPerFrame = 0.5f;

    protected BaseEntity mOwner { get; private set; }
    BaseEntity mTarget;
    bool mIsChaseTarget;

    protected override void OnCreated() => mIsChaseTarget = false;

    public virtual void SetInfo(BaseEntity owner, BaseEntity target) => (mOwner, mTarget) = (owner, target);

    public void SetChaseTarget(bool bToggle) => mIsChaseTarget = bToggle;

    /// <summary>The projectile follows its target only while that is in front of it.</summary>
    protected override void OnLateUpdate()
    {
        if (!mIsChaseTarget || mTarget == null)
            return;
        var way = Maths.Unit((mTarget.Pos - Pos) with { Y = 0 });
        if (Vector3.Dot(Forward, way) > ChaseTargetThreshold)
            Rotation = Maths.RotateTowards(Rotation, Maths.LookRotation(way with { Y = Forward.Y }), TurnPerFrame);
        else
            mIsChaseTarget = false;
    }
}

/// <summary>Projectile that flies straight ahead until its time is over, such as an arrow or a fireball.</summary>
public sealed class GProjectile : BaseProjectile
{
    const string Bundle = "vfx_common";
    const float SlowestArrow = 26,
        FarReach = 10,
        OutOfTheHand = 0.5f,
        Flight = 0.17f,
        PastHim = 5,
        Fall = 0.4f;
    static readonly Vector3 Sky = new(-3, 12, -2);

    public float m_LifeTime = 1,
        m_Speed = 5,
        m_GroundOffset = 0.1f;

    /// <summary>Whether the projectile starts fast and slows down towards the end.</summary>
    public bool m_IsAcceleration;

    /// <summary>Whether the projectile starts on the ground.</summary>
    public bool m_isGround;

    /// <summary>Offset of the start, along the projectile's own axes.</summary>
    public Vector3 m_Offset;

    /// <summary>Launches a projectile for each hit of a skill, timed to arrive with the hit. Melee skills and leaps have none, and neither
    /// have skills that show an effect at the target or a mark on the ground instead.</summary>
    public static void Launch(BaseEntity from, BaseEntity to, int skillId, int motionIndex)
    {
        if (
            to == null
            || skillId >= 9000
            || GExcelTableMgr.SkillActiveTable.TryGetData(skillId) is not { FireRange: > FarReach }
            || ConstSkill.IsEvadeSkill(skillId)
        )
            return;
        var (falling, own) = ($"falling_{skillId}", $"projectile_{skillId}");
        var falls = Resources.Has<SceneObject>(Bundle, falling);
        var has = falls || Resources.Has<SceneObject>(Bundle, own);
        foreach (var strike in GExcelTableMgr.SkillActiveAbilityTable.TryGetDataListById(skillId) ?? [])
            if (
                strike.MotionIndex == motionIndex
                && !GExcelTableMgr.EntityDynamicVolume.IsValidData(strike.AbilityID)
                && (has || GExcelTableMgr.AbilityTargetBaseTable.TryGetData(strike.AbilityID) is not { TargetVFX.Length: > 0 })
            )
                from.StartRoutine(
                    Send(
                        from,
                        to,
                        falls ? falling
                            : has ? own
                            : from._netObjectInfo._classId == (int)ePlayerClassId.Ranger ? "projectile_4"
                            : "projectile_2",
                        strike.FireTime,
                        falls
                    )
                );
    }

    static IEnumerator Send(BaseEntity from, BaseEntity to, string asset, float strikes, bool falls)
    {
        var flight = Math.Min(falls ? Fall : Flight, strikes);
        if (strikes > flight)
            yield return Wait.Seconds(strikes - flight);
        if (to == null)
            yield break;
        var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>(Bundle, asset), null);
        if (made == null)
            yield break;
        var start = falls ? to.Pos + Sky : from.ChestPos;
        var way = to.ChestPos - start;
        (made.Transform.Position, made.Transform.Rotation) = (start, Maths.LookRotation(Maths.Unit(way)));
        made.SetActive(true);
        if (made.GetInChildren<GE_CompositeEffectHandler>().Is(out var volley))
        {
            volley.TargetDistance = way.Length() + PastHim;
            volley.Reset();
            volley.EffectStart();
            yield break;
        }
        var flying = made.GetOrAdd<GProjectile>();
        var far = Math.Max(0, way.Length() - OutOfTheHand);
        flying.m_Speed = Math.Max(SlowestArrow, far / flight);
        (flying.m_LifeTime, flying.m_Offset) = (far / flying.m_Speed, new(0, 0, OutOfTheHand));
        flying.SetInfo(from, to);
        flying.SetChaseTarget(!falls);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (GetInChildren<ProjectileTrigger>() == null)
            GLog.LogWarning("can`t detect projectile collision. attach [ProjectileTrigger] Component script in one of children");
    }

    protected override void OnStarted() => StartRoutine(Fire());

    IEnumerator Fire()
    {
        var start = Pos + Vector3.Transform(m_Offset, Rotation);
        if (m_isGround)
            start = GetNavPos(start) + new Vector3(0, m_GroundOffset, 0);
        SetEntityPos(start);
        var end = start + Forward * (m_Speed * m_LifeTime);
        for (var time = 0f; time < m_LifeTime; time += Clock.Delta)
        {
            if (m_IsAcceleration)
                SetEntityPos(Vector3.Lerp(start, end, Easing.EaseOutCubic(time, 0, 1, m_LifeTime)));
            else
                SetEntityPos(Pos + Forward * (m_Speed * Clock.Delta));
            yield return null;
        }
        OnEventDestroy();
    }

    public void OnEventDestroy()
    {
        StopAllRoutines();
        Engine.Objects.Destroy(Owner);
    }
}

/// <summary>Trigger that reports the colliders that a projectile enters; with a loop type also those that it stays in.</summary>
public sealed class ProjectileTrigger : BaseVolume
{
    public eLoopType _LoopType;
    public float _TriggerIntervalTime = 1;
    double m_LastTriggerTime;

    public event Action<Collider> TriggerEvent;

    protected override void OnCreated()
    {
        base.OnCreated();
        AddBoxCollider(true);
        boxCollider.IsTrigger = true;
    }

    protected override void OnTriggerEnter(Collider other)
    {
        m_LastTriggerTime = Clock.Time;
        TriggerEvent?.Invoke(other);
    }

    protected override void OnTriggerStay(Collider other)
    {
        if (_LoopType == eLoopType.InLoop && Clock.Time >= m_LastTriggerTime + _TriggerIntervalTime)
            OnTriggerEnter(other);
    }
}

/// <summary>Component that ends a projectile's flight at walls and trees, with an effect.</summary>
public sealed class ProjectileImpact : Component
{
    public string Bundle = "vfx_common",
        Effect = "";

    protected override void OnCreated() => Get<ProjectileTrigger>().TriggerEvent += Strike;

    void Strike(Collider other)
    {
        if ((GLayers.Mask_Solid & 1 << other.Owner.Layer) == 0 || !GetInParents<GProjectile>().Is(out var flying))
            return;
        EfxMgr.NewEfxObj(Bundle, Effect, Transform.Position);
        flying.OnEventDestroy();
    }
}

public enum eLoopType
{
    One,
    InLoop,
}
