namespace Vandor.Client;

/// <summary>The root of an effect: whose it is, what for, and how long it lasts.</summary>
public class VFXCore : Component
{
    public bool usePool = true;

    /// <summary>Seconds; 0 lasts until it is released.</summary>
    public float FXTime = 3;

    /// <summary>Counts frame by frame, for parts that ask how far it is.</summary>
    public bool checkUpdateTime;

    long mOwnerObjectId;
    protected float mCurrentTime;
    List<VFXChild> mChildList;

    public eVFXObjType mVFXObjType { get; private set; }
    public long mSerialId { get; private set; }
    public string mKeyName { get; private set; } = "";
    public long _ownerObjectId => mOwnerObjectId;
    public float _lifeTime => FXTime;
    public bool _isUpdateTime => checkUpdateTime;
    public float _currentTime => mCurrentTime;

    protected override void OnCreated() => usePool = true;

    public void SetOwnerObjectId(long objectId) => mOwnerObjectId = objectId;

    public void SetVFXObjType(eVFXObjType vfxObjType, long serialId, string keyName) =>
        (mVFXObjType, mSerialId, mKeyName) = (vfxObjType, serialId, keyName);

    public virtual void SetLifeTime(float v) => FXTime = v;

    public bool IsValidChild(VFXChild child) => mChildList != null && mChildList.Contains(child);

    public void AddChild(VFXChild child)
    {
        if (!IsValidChild(child))
            (mChildList ??= []).Add(child);
    }

    public virtual void ResetAndPlay()
    {
        // Its parts stay the same however often the pool hands it out.
        if (mChildList == null)
        {
            mChildList = [];
            foreach (var child in GetAllInChildren<VFXChild>(inactive: true))
                AddChild(child);
        }
        foreach (var child in mChildList)
            child.ResetAndPlay();
    }

    public virtual void ReleaseVFX()
    {
        GUtilCore.SafeDestroy(Owner);
        SetVFXObjType(eVFXObjType.None, 0, "");
    }
}

/// <summary>A part that begins anew with its effect.</summary>
public class VFXChild : Component
{
    public virtual void ResetAndPlay() { }
}

/// <summary>An effect that goes by itself when its time is over.</summary>
public sealed class FXTimeDelete : VFXCore
{
    const string KEY_TIMEOUTDESTROY = "OnTimeOutDestroy";

    /// <summary>Comes where this one ends.</summary>
    public SceneObject destroySpawn;
    bool mIsEnable,
        mIsVisible;

    protected override void OnEnabled()
    {
        mIsEnable = mIsVisible = true;
        Schedule();
    }

    protected override void OnDisabled()
    {
        OnTimeOutDestroy();
        Cancel(KEY_TIMEOUTDESTROY);
    }

    void Schedule()
    {
        if (FXTime <= 0)
            return;
        if (checkUpdateTime)
            mCurrentTime = 0;
        else
        {
            Cancel(KEY_TIMEOUTDESTROY);
            Delay(KEY_TIMEOUTDESTROY, FXTime);
        }
    }

    public override void ResetAndPlay()
    {
        // Its parts ask how far it is.
        Schedule();
        base.ResetAndPlay();
    }

    public override void SetLifeTime(float v)
    {
        base.SetLifeTime(v);
        Cancel(KEY_TIMEOUTDESTROY);
        if (mIsEnable)
            Schedule();
    }

    protected override void OnUpdate()
    {
        if (!checkUpdateTime || !mIsEnable || FXTime <= 0)
            return;
        mCurrentTime = Math.Min(mCurrentTime + Clock.Delta, FXTime);
        if (mCurrentTime >= FXTime)
            OnTimeOutDestroy();
    }

    [Callable]
    void OnTimeOutDestroy()
    {
        if (!mIsEnable)
            return;
        mIsEnable = false;
        if (destroySpawn != null)
        {
            var next = GUtilCore.NewPrefabGameObj(destroySpawn, null);
            next.Transform.Position = Transform.Position;
            next.SetActive(true);
        }
        ReleaseVFX();
    }

    public override void ReleaseVFX()
    {
        SetVFXObjType(eVFXObjType.None, 0, "");
        if (!mIsVisible)
            return;
        mIsVisible = false;
        if (usePool && SpawnerMgr.instance != null)
            SpawnerMgr.DeSpawn(Owner, reAttachRoot: true);
        else
            GUtilCore.SafeDestroy(Owner);
    }
}

public enum eEffectResourceType
{
    None,
    VFX,
    SFX,
    Shader,
    Camera,
    UI,
}

public enum eVFXObjType
{
    None,
    VFXObj_Visual,
    VFXObj_Buff,
    VFXObj_Ability,
    VFXObj_Enchant,
    VFXObj_Collection,
    VFXObj_HPState,
}
