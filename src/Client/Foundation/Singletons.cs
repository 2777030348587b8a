/*
 * Gives component classes one shared instance. Reading instance returns the known one; otherwise
 * FindOrCreate searches the loaded scenes and, failing that, adds the component to a new object.
 * OnCreated registers a component that comes into being in another way. MonoSingleton moves its
 * object below GSingletonMgr, which survives scene changes, while MonoSingletonDestroyOnLoad stays
 * in its scene and clears m_Instance when destroyed.
 */
namespace Vandor.Client;

/// <summary>Base of singleton components. The instance is found in the loaded scenes or created on first access.</summary>
public abstract class SingletonBehaviour<T> : Component
    where T : Component, new()
{
    /// <summary>
    /// Static fields of a generic class are separate for each type argument, so each T has its own
    /// instance here.
    /// </summary>
    protected static T m_Instance;

    /// <summary>
    /// Statics skips open generic types in its search, so the reset is registered here.
    /// </summary>
    static SingletonBehaviour() => Runtime.OnStart(() => m_Instance = null);

    public static bool IsCreated() => m_Instance != null;

    protected static T FindOrCreate(string kind)
    {
        if (m_Instance != null)
            return m_Instance;
        // Only logs; the search and the creation below still go on.
        if (GSingletonMgr._isAppQuit || GSingletonMgr._isDestroy)
            GLog.LogError("================ AppIs Quit : Called => new GameObject : " + typeof(T).FullName);
        m_Instance = SceneObject.FindAny<T>();
        if (m_Instance == null)
        {
            var made = new SceneObject(typeof(T).FullName).Add<T>();
            // Add may already have run OnCreated, which sets m_Instance itself.
            if (m_Instance == null)
                m_Instance = made;
        }
        if (m_Instance == null)
            GLog.LogError($"[x] {kind} - No instance of " + typeof(T).FullName);
        return m_Instance;
    }

    /// <summary>Prepares the singleton; called right after the first access.</summary>
    public virtual void PreLoad() { }

    /// <summary>Called when the instance is created. Not called for a duplicate.</summary>
    protected virtual void AwakeSelf() { }

    /// <summary>
    /// A duplicate is ignored but not destroyed. If FindOrCreate has already stored this component,
    /// the check lets it through, so that AwakeSelf still runs.
    /// </summary>
    protected override void OnCreated()
    {
        if (m_Instance != null && !ReferenceEquals(m_Instance, this))
            return;
        // The cast throws if this component isn't a T, so a class has to pass itself as the type
        // argument.
        m_Instance = (T)(Component)this;
        AwakeSelf();
    }

    protected override void OnQuit() => m_Instance = null;

    public void SetParent(SceneObject parent)
    {
        if (m_Instance != null)
            Transform.SetParent(parent.Transform, keepWorld: true);
    }

    public void SetParent(string objectName)
    {
        if (m_Instance == null)
            return;
        var parent = SceneObject.FindActive(objectName);
        if (parent == null)
            parent = new SceneObject(objectName);
        SetParent(parent);
    }
}

/// <summary>Singleton that is kept when the scene changes.</summary>
public abstract class MonoSingleton<T> : SingletonBehaviour<T>
    where T : Component, new()
{
    public static T instance => m_Instance != null ? m_Instance : FindOrCreate("MonoSingleton");

    /// <summary>
    /// Destroys the whole object with its other components, while MonoSingletonDestroyOnLoad
    /// removes only the component.
    /// </summary>
    public static void Destroy()
    {
        if (m_Instance == null)
            return;
        Objects.Destroy(m_Instance.Owner);
        m_Instance = null;
    }

    public void SetSingletonRootChild()
    {
        if (m_Instance != null)
            Transform.SetParent(GSingletonMgr.instance._transform, keepWorld: true);
    }

    /// <summary>
    /// The check is repeated because a return in the base method wouldn't keep a duplicate from
    /// being moved below the root. The base runs first, since SetSingletonRootChild does nothing
    /// until m_Instance is set.
    /// </summary>
    protected override void OnCreated()
    {
        if (m_Instance != null && !ReferenceEquals(m_Instance, this))
            return;
        base.OnCreated();
        SetSingletonRootChild();
    }
}

/// <summary>Singleton that is destroyed with its scene.</summary>
public abstract class MonoSingletonDestroyOnLoad<T> : SingletonBehaviour<T>
    where T : Component, new()
{
    public static T instance => m_Instance != null ? m_Instance : FindOrCreate("MonoSingletonDestroyOnLoad");

    public static void Destroy()
    {
        if (m_Instance == null)
            return;
        Objects.Destroy(m_Instance);
        m_Instance = null;
    }

    /// <summary>
    /// Unlike AwakeSelf, this also runs for a duplicate.
    /// </summary>
    protected virtual void OnDestroySelf() { }

    protected override void OnDestroyed()
    {
        OnDestroySelf();
        // Cleared even if only a duplicate was destroyed; the next access finds the remaining one.
        m_Instance = null;
    }
}

/// <summary>Parent object of all singletons that are kept between scenes.</summary>
public sealed class GSingletonMgr : Component
{
    public const string KEY_SINGLETON_PARENT = "GSingletonMgr - Don't Destroy";

    static GSingletonMgr mInstance;
    static bool mIsAppQuit,
        mIsDestroy;

    static void ResetStatics()
    {
        mInstance = null;
        mIsAppQuit = mIsDestroy = false;
    }

    public static bool _isAppQuit => mIsAppQuit;
    public static bool _isDestroy => mIsDestroy;
    public Transform _transform { get; private set; }

    public static GSingletonMgr instance
    {
        get
        {
            if (mInstance != null)
                return mInstance;
            if (mIsAppQuit || mIsDestroy)
                GLog.LogError("================ AppIs Quit : Called => new GameObject");
            // OnCreated sets _transform only while mInstance is null, so it has to run inside Add,
            // before this assignment.
            mInstance = new SceneObject(KEY_SINGLETON_PARENT).Add<GSingletonMgr>();
            mInstance.Owner.Survive();
            return mInstance;
        }
    }

    protected override void OnCreated()
    {
        if (mInstance != null)
            return;
        mInstance = this;
        _transform = Transform;
    }

    protected override void OnQuit()
    {
        mInstance = null;
        mIsAppQuit = true;
    }

    /// <summary>
    /// mIsDestroy stays set until ResetStatics, so creating a singleton after this logs an error.
    /// </summary>
    protected override void OnDestroyed()
    {
        mInstance = null;
        mIsDestroy = true;
    }
}

/// <summary>Keeps its object when the scene changes.</summary>
public sealed class DontDestroy : Component
{
    protected override void OnCreated() => Owner.Survive();
}
