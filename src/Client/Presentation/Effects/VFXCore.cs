namespace Vandor.Client;

/// <summary>Root component of an effect: its owner, its kind and its lifetime.</summary>
public class VFXCore : Component
{
    public bool usePool = true;

    /// <summary>Lifetime in seconds; with 0 the effect lasts until it is released.</summary>
    public float FXTime = 3;

    /// <summary>Whether the time since the start is counted, for parts of the effect that need it.</summary>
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
        // Collected only once: the parts stay the same when the pool reuses the effect.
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

/// <summary>Part of an effect that restarts together with it.</summary>
public class VFXChild : Component
{
    public virtual void ResetAndPlay() { }
}

/// <summary>Effect that ends by itself when its lifetime is over.</summary>
public sealed class FXTimeDelete : VFXCore
{
    const string KEY_TIMEOUTDESTROY = "OnTimeOutDestroy";

    /// <summary>Effect that is spawned where this one ends.</summary>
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
        // Before the base call, since the parts read the time when they restart.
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
