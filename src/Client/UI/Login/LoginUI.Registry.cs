namespace Vandor.Client;

// Windows about accounts, regions and languages, by name. The settings in the world use the same ones.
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

    /// <summary>The window of that name, created if needed. Null for an unknown name, or if there is no UI to add it to.</summary>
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

    /// <summary>Registers a window. If the name is taken, the first window stays.</summary>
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

    /// <summary>Removes a destroyed window from the lists.</summary>
    public static void Forget(Login_BaseUI window)
    {
        foreach (var windows in (ReadOnlySpan<Dictionary<string, Login_BaseUI>>)[sUIDic, sSceneUIDic])
        foreach (var name in windows.Where(entry => ReferenceEquals(entry.Value, window)).Select(entry => entry.Key).ToArray())
            windows.Remove(name);
    }

    /// <summary>Closes the last window for the back key. Windows created on demand come before those that belong to the title
    /// screen.</summary>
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
