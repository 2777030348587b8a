namespace Vandor.Client;

/// <summary>Component that moves an entity: holds its speed of moving and turning.</summary>
public class BaseEntityController : GameBehaviour
{
    const float FastRate = 1.3f;

    protected float mNavMoveSpeed = 1,
        mRotationSpeed = 16;

    /// <summary>Movement wanted in this frame, in meters per second, and the push that is added to it.</summary>
    protected Vector3 mMoveDelta,
        mVelocity,
        mForce;

    public float MyMoveSpeed => mNavMoveSpeed;
    public float RotationSpeed => mRotationSpeed;

    /// <summary>Speed without buffs: the initial one, or that of the entity's table row.</summary>
    public float OriginMoveSpeed { get; protected set; }
    public float OriginRotationSpeed { get; private set; } = 16;
    protected float mFastMoveSpeed { get; private set; }
    public BaseEntity MyEntity { get; protected set; }
    public Collider MyCollider { get; protected set; }

    protected override void OnCreated()
    {
        MyEntity = Get<BaseEntity>();
        MyCollider = Get<BoxCollider>();
        mNavMoveSpeed = Math.Max(1, mNavMoveSpeed);
        (OriginMoveSpeed, OriginRotationSpeed) = (mNavMoveSpeed, mRotationSpeed);
    }

    public virtual void SetOriginMoveSpeed(float v) => (OriginMoveSpeed, mFastMoveSpeed) = (v, v * FastRate);

    public virtual void RotationToTarget(Vector3 target)
    {
        var way = target - Pos;
        if (way != Vector3.Zero)
            EulerAngles = new(0, ConstUtil.GetRotationY(way), 0);
    }

    public virtual void OnControllerDespawned() { }

    public virtual void SetNavMoveSpeed(float value) =>
        mNavMoveSpeed = value * Math.Clamp(1 + MyEntity.GetStatValue(STAT_TYPE.MoveSpeedRate), 0, 2);

    public virtual void SetNavMoveSpeedAbs(float value) => mNavMoveSpeed = value;

    public virtual void SetRotationSpeed(float value) => mRotationSpeed = value;
}
