namespace Vandor.Client;

/// <summary>Base class of full-screen windows. Child controls are looked up once, in <see cref="Create_UIObj"/>.</summary>
public abstract class BaseUIWnd : Component
{
    public const string TAG_GAME_UI_ROOT = "GameUIWnd",
        TAG_GLOBAL_OBJ_ROOT = "GlobalObjRoot";

    bool m_bShowWndOnLoad,
        _isCreated;

    public List<BaseGroupUI> lstGroupUI { get; } = [];
    public bool isShowWndOnLoad => m_bShowWndOnLoad;

    protected override void OnCreated() { }

    public virtual void ShowWnd(bool bShow) => Owner.SetActive(bShow);

    public virtual void Create_UIObj() { }

    public virtual void WndRefresh() { }

    /// <summary>Called when the window is opened from the menu: it should show its first page.</summary>
    public virtual void ShowFirstPage() { }

    /// <summary>Called when the top bar shows this window's usual title and currencies. A page that has its own sets them here.</summary>
    public virtual void ShowInTopMenu() { }

    public virtual void RegistGroup(BaseGroupUI groupUI)
    {
        if (groupUI == null)
            GLog.Log("Error !! => GroupUI(NULL)");
        else
            lstGroupUI.Add(groupUI);
    }

    public void SetShowWndOnLoad(bool bShow) => m_bShowWndOnLoad = bShow;

    public void HideAllGroup()
    {
        foreach (var group in lstGroupUI)
            group.Show(false);
    }

    /// <summary>Returns false on the first call only, when the controls have to be looked up.</summary>
    protected bool isCreatedOrSet()
    {
        var before = _isCreated;
        _isCreated = true;
        return before;
    }
}

/// <summary>Base class of windows that code reaches through a static instance. The instance is looked up in the scene, never
/// created.</summary>
public abstract class BaseUIWndSingletonDestroyOnLoad<T> : BaseUIWnd
    where T : BaseUIWnd
{
    static T m_Instance;

    static BaseUIWndSingletonDestroyOnLoad() => Runtime.OnStart(() => m_Instance = null);

    public static T instance =>
        m_Instance != null ? m_Instance : m_Instance = SceneObject.FindLoaded<T>().FirstOrDefault(window => !window.Owner.IsTemplate);

    public static bool IsCreated() => m_Instance != null;

    protected virtual void AwakeSelf() { }

    protected virtual void OnDestroySelf() { }

    protected override void OnCreated()
    {
        if (m_Instance != null && !ReferenceEquals(m_Instance, this))
            return;
        m_Instance = (T)(BaseUIWnd)this;
        AwakeSelf();
    }

    protected override void OnDestroyed()
    {
        OnDestroySelf();
        if (ReferenceEquals(m_Instance, this))
            m_Instance = null;
    }
}

/// <summary>Base class of panels inside a window.</summary>
public abstract class BaseGroupUI : Component
{
    bool _isCreated;

    public virtual void AwakeSelf() { }

    public virtual void OnDestroySelf() { }

    public virtual void Create_UIObj() { }

    public virtual void Show(bool bShow) => Owner.SetActive(bShow);

    protected bool isCreatedOrSet()
    {
        var before = _isCreated;
        _isCreated = true;
        return before;
    }

    protected override void OnCreated() => AwakeSelf();

    protected override void OnDestroyed()
    {
        OnDestroySelf();
        _isCreated = false;
    }
}
