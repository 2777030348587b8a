namespace Vandor.Client;

// The windows about accounts, nations and languages, by name. The settings in the world open the same ones.
public sealed partial class LoginUI
{
    static readonly Dictionary<string, Login_BaseUI> sUIDic = [],
        sSceneUIDic = [];

    static readonly HashSet<string> Made =
    [
        "LinkAccountUI",
        "SelectAccountUI",
        "MoveAccountUI",
        "OfficialAccountUI",
        "SelectNationUI",
        "SelectLanguageUI",
        "GraphicSettingUI",
    ];

    static SceneObject UIRoot
    {
        get
        {
            if (instance != null)
                return instance.Owner;
            return Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE && PopupUIWnd.instance != null
                ? PopupUIWnd.instance.Owner
                : null;
        }
    }

    public static Login_BaseUI GetUI(string name) => sUIDic.TryGetValue(name, out var window) && window != null ? window : null;

    /// <summary>The window of that name, made if there is none; null for an unknown name, and where no window can be.</summary>
    public static Login_BaseUI GetCreateUI(string name)
    {
        if (GetUI(name).Is(out var known))
            return known;
        var root = UIRoot;
        if (!Made.Contains(name) || root == null)
            return null;
        var made = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/LoginUI/" + name), root, name);
        var window = made == null ? null : made.Get<Login_BaseUI>();
        if (window == null)
            return null;
        AddUI(name, window, isScene: false);
        if (instance != null)
            made.SetActive(true);
        else
            PopupUIMgr.instance.OpenPopup(made);
        return window;
    }

    public static T GetCreateUI<T>(string name)
        where T : Login_BaseUI => (T)GetCreateUI(name);

    /// <summary>The first of a name stays.</summary>
    public static void AddUI(string name, Login_BaseUI window, bool isScene)
    {
        var windows = isScene ? sSceneUIDic : sUIDic;
        if (windows.TryGetValue(name, out var known) && known != null && known != window)
        {
            GLog.LogError("[LoginUI Error] Already Created UI " + name);
            if (!isScene)
                GUtilCore.SafeDestroy(window.Owner);
            return;
        }
        windows[name] = window;
    }

    public static void RemoveUI(string name, bool isScene)
    {
        if (!(isScene ? sSceneUIDic : sUIDic).Remove(name, out var window) || window == null)
            return;
        if (isScene)
            window.CloseUI();
        else
            GUtilCore.SafeDestroy(window.Owner);
    }

    /// <summary>A window that goes takes its name along.</summary>
    public static void Forget(Login_BaseUI window)
    {
        foreach (var windows in (ReadOnlySpan<Dictionary<string, Login_BaseUI>>)[sUIDic, sSceneUIDic])
        foreach (var name in windows.Where(entry => ReferenceEquals(entry.Value, window)).Select(entry => entry.Key).ToArray())
            windows.Remove(name);
    }

    /// <summary>The back key. Windows that were made come before those that belong to the title.</summary>
    public static bool CloseLastUI()
    {
        foreach (var windows in (ReadOnlySpan<Dictionary<string, Login_BaseUI>>)[sUIDic, sSceneUIDic])
            if (windows.Values.LastOrDefault(window => window != null).Is(out var last))
            {
                last.CloseUI();
                return true;
            }
        return false;
    }

    public static bool IsActiveUI(string name) => GetUI(name) != null;

    public static int IsActiveUICount(bool isScene) => (isScene ? sSceneUIDic : sUIDic).Values.Count(window => window != null);

    static void ClearUI()
    {
        foreach (var window in sUIDic.Values.ToArray())
            if (window != null)
                GUtilCore.SafeDestroy(window.Owner);
        sUIDic.Clear();
        sSceneUIDic.Clear();
    }
}
