namespace Vandor.Client;

/// <summary>Particles and meshes of one projectile or impact, which are shown and hidden together.</summary>
public sealed class GE_CompositeEffectElement
{
    public Transform m_pkRootTransform { get; }
    public ParticleSystem[] m_listParticleSystem { get; }
    readonly MeshRenderer[] _meshes;
    bool m_bStarted;

    public GE_CompositeEffectElement(Transform root)
    {
        m_pkRootTransform = root;
        m_listParticleSystem = root.Owner.GetAllInChildren<ParticleSystem>(inactive: true);
        _meshes = root.Owner.GetAllInChildren<MeshRenderer>(inactive: true);
        Show(false);
    }

    public void Active()
    {
        if (m_bStarted)
            return;
        m_bStarted = true;
        Show(true);
        foreach (var system in m_listParticleSystem)
        {
            system.Owner.SetActive(true);
            system.Restart();
        }
    }

    public void DeActive()
    {
        m_bStarted = false;
        Show(false);
        foreach (var system in m_listParticleSystem)
            system.Stop();
    }

    void Show(bool seen)
    {
        foreach (var mesh in _meshes)
            mesh.Enabled = seen;
    }
}

/// <summary>State of one projectile in a volley: its start, and how far it has flown.</summary>
public sealed class GE_PositionElement
{
    public Transform m_pkChildTrans;
    public Vector3 m_vecDirBottom,
        m_vecDirUp,
        m_vecHitPoint;

    /// <summary>Distance of the start from the volley's axis, and the angle around that axis.</summary>
    public float m_fBottomRandPos,
        m_fRandAngle,
        m_fAVRate,
        m_fUpRandPos;
    public float m_fSpeed,
        m_fStartTime,
        m_fTargetDistance,
        m_fCurDistance,
        m_fCurTime,
        m_fLastTime;
    public GE_CompositeEffectElement m_EffectOBJElemnet;
    public bool m_bHit;
    public BoxCollider m_pkCollider;
}

/// <summary>Impact effect of a projectile.</summary>
public sealed class GE_CompositeEffectInteractiveOBJElement
{
    public Transform m_pkChildTrans;
    public GE_CompositeEffectElement m_InteractiveOBJElement;
}

/// <summary>Component that launches a volley of projectiles, each on its own path, along its Y axis. Children with a <see
/// cref="GE_CompositeEffectCollisionDetector"/> are the projectiles, the other children their impacts, in the same order.</summary>
public sealed class GE_CompositeEffectHandler : Component
{
    const float m_fColliderSizeOffset = 4;

    /// <summary>Spread of the projectiles at the start and at the target. Offset is the height of the target.</summary>
    public float SizeBottom = 1,
        SizeUp = 1,
        Offset = 1,
        TargetDistance;

    /// <summary>Whether the projectiles stay visible where they hit, for some seconds after the last one has arrived.</summary>
    public bool ShowProjectileEffect;
    public float ShowProjectileEffectTime;

    readonly List<GE_PositionElement> m_listPosition = [];
    readonly List<GE_CompositeEffectInteractiveOBJElement> m_listInteractor = [];
    bool m_bPlay,
        ShowProjectileStart;
    float m_fUpdateElapseTime;

    protected override void OnCreated()
    {
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i);
            if (child.Owner.Get<GE_CompositeEffectCollisionDetector>().Is(out var detector))
                m_listPosition.Add(detector.Describe());
            else
                m_listInteractor.Add(new() { m_pkChildTrans = child, m_InteractiveOBJElement = new(child) });
        }
    }

    /// <summary>Puts all projectiles back to their starts.</summary>
    public void Reset()
    {
        m_bPlay = ShowProjectileStart = false;
        foreach (var impact in m_listInteractor)
            impact.m_InteractiveOBJElement.DeActive();
        for (var i = 0; i < m_listPosition.Count; i++)
        {
            var sent = m_listPosition[i];
            RecalcEffectPos(sent);
            var way = Maths.Unit(sent.m_vecDirUp - sent.m_vecDirBottom);
            (sent.m_pkChildTrans.Position, sent.m_pkChildTrans.Rotation) = (sent.m_vecDirBottom, Maths.LookRotation(way));
            sent.m_fTargetDistance = TargetDistance;
            sent.m_fCurDistance = sent.m_fCurTime = sent.m_fLastTime = 0;
            sent.m_EffectOBJElemnet.DeActive();
            sent.m_pkChildTrans.Owner.Get<GE_CompositeEffectCollisionDetector>()
                .SetOwnerOBJ(sent, i < m_listInteractor.Count ? m_listInteractor[i] : null, ShowProjectileEffect);
            if (ShowProjectileEffect && sent.m_bHit)
                sent.m_fTargetDistance =
                    Vector3.Distance(sent.m_vecDirBottom, sent.m_vecHitPoint)
                    - (sent.m_pkCollider != null ? sent.m_pkCollider.Size.Z / m_fColliderSizeOffset : 0);
        }
    }

    public void RecalcEffectPos(GE_PositionElement sent)
    {
        var (at, up, right) = (Transform.Position, Transform.Up, Transform.Right);
        var turn = Quaternion.CreateFromAxisAngle(up, sent.m_fRandAngle * Maths.DegToRad);
        sent.m_fAVRate = SizeUp / SizeBottom;
        sent.m_fUpRandPos = sent.m_fAVRate * sent.m_fBottomRandPos;
        sent.m_vecDirBottom = at + Vector3.Transform(right * sent.m_fBottomRandPos, turn);
        sent.m_vecDirUp = at + up * Offset + Vector3.Transform(right * sent.m_fUpRandPos, turn);
    }

    public void EffectStart()
    {
        m_bPlay = true;
        foreach (var sent in m_listPosition)
            sent.m_EffectOBJElemnet.Active();
    }

    /// <summary>Moves the projectiles. Returns true while one is still flying or waiting for its start.</summary>
    public bool Play(float fElapseTime)
    {
        var flying = false;
        foreach (var sent in m_listPosition)
        {
            sent.m_fCurTime += fElapseTime;
            var step = sent.m_fLastTime == 0 ? 0 : sent.m_fCurTime - sent.m_fLastTime;
            sent.m_fLastTime = sent.m_fCurTime;
            if (sent.m_fStartTime > sent.m_fCurTime)
            {
                flying = true;
                continue;
            }
            if (sent.m_fCurDistance >= sent.m_fTargetDistance)
                continue;
            var far = MathF.Min(step * sent.m_fSpeed, sent.m_fTargetDistance - sent.m_fCurDistance);
            sent.m_pkChildTrans.Position += sent.m_pkChildTrans.Forward * far;
            sent.m_fCurDistance += far;
            if (sent.m_fCurDistance < sent.m_fTargetDistance)
                flying = true;
            else if (!ShowProjectileEffect)
                sent.m_EffectOBJElemnet.DeActive();
        }
        return flying;
    }

    protected override void OnUpdate()
    {
        if (m_bPlay)
        {
            m_bPlay = Play(Clock.Delta);
            (m_fUpdateElapseTime, ShowProjectileStart) = (0, ShowProjectileEffect);
        }
        if (m_bPlay || !ShowProjectileStart)
            return;
        m_fUpdateElapseTime += Clock.Delta;
        if (m_fUpdateElapseTime < ShowProjectileEffectTime)
            return;
        ShowProjectileStart = false;
        foreach (var sent in m_listPosition)
            sent.m_EffectOBJElemnet.DeActive();
    }
}

/// <summary>Component of a projectile in a volley: how it starts, and what it will hit.</summary>
public sealed class GE_CompositeEffectCollisionDetector : Component
{
    public float m_fBottomRandPos,
        m_fRandAngle,
        m_fSpeed = 1,
        m_fStartTime;

    GE_PositionElement OwnerOBJ;
    GE_CompositeEffectInteractiveOBJElement InteractiveOBJ;
    Vector3 m_vecStartPoint;
    bool m_bHit,
        m_bShowObject;

    public GE_PositionElement Describe() =>
        new()
        {
            m_pkChildTrans = Transform,
            m_fBottomRandPos = m_fBottomRandPos,
            m_fRandAngle = m_fRandAngle,
            m_fSpeed = m_fSpeed,
            m_fStartTime = m_fStartTime,
            m_EffectOBJElemnet = new(Transform),
        };

    /// <summary>Finds in advance what the projectile will hit on its path. Only walls, trees and the ground count.</summary>
    public void SetOwnerOBJ(GE_PositionElement pkOwnerOBJ, GE_CompositeEffectInteractiveOBJElement impact, bool stays)
    {
        (OwnerOBJ, InteractiveOBJ, m_vecStartPoint, m_bShowObject) = (pkOwnerOBJ, impact, Transform.Position, stays);
        m_bHit = pkOwnerOBJ.m_bHit = Physics.Raycast(
            new(Transform.Position, Transform.Forward),
            out var hit,
            pkOwnerOBJ.m_fTargetDistance,
            GLayers.Mask_Solid
        );
        (pkOwnerOBJ.m_vecHitPoint, pkOwnerOBJ.m_pkCollider) = (hit.Point, Get<BoxCollider>());
    }

    protected override void OnLateUpdate()
    {
        if (!m_bHit || OwnerOBJ.m_pkCollider == null)
            return;
        var arrived = m_bShowObject
            ? OwnerOBJ.m_fTargetDistance <= OwnerOBJ.m_fCurDistance
            : Vector3.Dot(OwnerOBJ.m_vecHitPoint - Transform.Position, m_vecStartPoint - OwnerOBJ.m_vecHitPoint) > 0;
        if (!arrived)
            return;
        m_bHit = false;
        OnDetectedHit();
    }

    public void OnDetectedHit()
    {
        if (InteractiveOBJ is null)
            return;
        InteractiveOBJ.m_pkChildTrans.Position = OwnerOBJ.m_vecHitPoint;
        InteractiveOBJ.m_InteractiveOBJElement.Active();
    }
}
