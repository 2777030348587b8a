namespace Vandor.Client;

/// <summary>Anything in the zone that has a row in the entity table: what it is, what it looks like, and what the server calls it.</summary>
public abstract class BaseEntity : GameBehaviour
{
    public NetObjectInfo mNetObjectInfo { get; protected set; } = new();
    public TData_Entity mEntityData { get; private set; }
    public Animator mAnimator { get; protected set; }

    public long _objectId => mNetObjectInfo._objectId;
    public int _entityId => mNetObjectInfo._entityId;
    public string _name => mNetObjectInfo._objectName;
    public eEntityType _entityType => mEntityData == null ? eEntityType.None : (eEntityType)mEntityData.EntityType;
    public float HitRadius => mEntityData?.HitRadius ?? 0.5f;
    public float PickHeight => Math.Max(0.6f, (mEntityData?.PickSizeY ?? 1.8f) * Transform.Scale.Y / Math.Max(0.01f, mEntityData?.DrawScale ?? 1));
    /// <summary>Where its name stands.</summary>
    public Vector3 HeadPos => Transform.Position + new Vector3(0, PickHeight + 0.35f, 0);
    public Vector3 ChestPos => Transform.Position + new Vector3(0, PickHeight * 0.55f, 0);
    public virtual bool IsDead => false;

    public virtual void Setup(TData_Entity row, eNetObjectType type, long objectId, string name)
    {
        mEntityData = row;
        mNetObjectInfo.SetEntityInfo(row.EntityID, type, objectId, mNetObjectInfo._classId, name);
        SetDrawScale(row.DrawScale);
        mAnimator = Owner.GetInChildren<Animator>(inactive: true);
        MecanimEventEmitterWithExcel.Attach(this);
    }

    /// <summary>Goes over into a state of its animation; the one that plays already is left alone.</summary>
    public void PlayAni(string state, float blend = 0.12f, bool anew = false)
    {
        if (mAnimator == null || !mAnimator.HasState(state)) return;
        if (!anew && (mAnimator.Next() is { Hash: not 0 } next ? next.Is(state) : mAnimator.Current().Is(state))) return;
        if (anew && mAnimator.Current().Is(state)) mAnimator.Play(state);
        else mAnimator.CrossFade(state, blend);
    }

    /// <summary>Turns at once.</summary>
    public void LookTo(Vector3 point)
    {
        var way = (point - Transform.Position) with { Y = 0 };
        if (way.LengthSquared() > 0.0001f) SetRotationAngle(ConstUtil.GetRotationY(way));
    }

    /// <summary>Leaves the body as it was found, for the next of its kind.</summary>
    public virtual void LeaveBody() { if (mAnimator != null) mAnimator.Rebind(); }

    public virtual void Despawn() => GUtilCore.SafeDestroy(Owner);
}
