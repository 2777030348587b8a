/*
 * Looks up scene objects and components by name, path or type, and switches them on and off.
 * Searches of the whole scene try the active objects first and fall back to a slow search only on
 * request; searches below a parent go by path or, at any depth, by name. Variants without Try
 * generally wrap a Try method and log a null result, but still return it. The variants for
 * components find the object first and then take the component from it. The set _misspelt is
 * shared state that keeps the layout hints from repeating.
 */
namespace Vandor.Client;

// Finding and activating scene objects. A missing object is a normal case: it is logged at most, and by most Try methods not at all.
public static partial class GUtilCore
{
    /// <summary>
    /// An empty name gives null without a search. The slow search runs only if no active object
    /// matches and the caller asked for inactive ones.
    /// </summary>
    public static SceneObject TryGlobalFindByName(string name, bool includeInactive = false)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        var found = SceneObject.FindActive(name);
        return found == null && includeInactive ? TryAllGlobalFindByName(name) : found;
    }

    public static SceneObject GlobalFindByName(string name, bool includeInactive = false)
    {
        var found = TryGlobalFindByName(name, includeInactive);
        if (found == null)
            Err_NoObj(name);
        return found;
    }

    /// <summary>
    /// Only the first object with the name is checked: if it has no T, the result is null, even if
    /// another object of that name has one.
    /// </summary>
    public static T TryGlobalFindByName<T>(string name, bool includeInactive = false)
        where T : Component => ComponentOf<T>(TryGlobalFindByName(name, includeInactive));

    /// <summary>
    /// The log names the type too, because the object may exist and only lack the component.
    /// </summary>
    public static T GlobalFindByName<T>(string name, bool includeInactive = false)
        where T : Component
    {
        var found = TryGlobalFindByName<T>(name, includeInactive);
        if (found == null)
            Err_NoObj(typeof(T).FullName, name);
        return found;
    }

    public static T TryGlobalFind<T>(bool includeInactive = false)
        where T : Component
    {
        var found = SceneObject.FindAny<T>();
        return found == null && includeInactive ? TryAllGlobalFind<T>() : found;
    }

    public static T GlobalFind<T>(bool includeInactive = false)
        where T : Component
    {
        var found = TryGlobalFind<T>(includeInactive);
        if (found == null)
            Err_NoObj(typeof(T).FullName);
        return found;
    }

    /// <summary>
    /// Starting at the objects without a parent lets the callers reach inactive descendants by
    /// walking down from there.
    /// </summary>
    static IEnumerable<Transform> ActiveRoots() => SceneObject.FindAll<Transform>().Where(transform => transform.Parent == null);

    /// <summary>Searches active and inactive objects, and templates last. Slow.</summary>
    public static SceneObject TryAllGlobalFindByName(string strName)
    {
        foreach (var root in ActiveRoots())
            if (FindChildRecursiveByName(root, strName).Is(out var found))
                return found.Owner;
        // Reached only if nothing below the roots matches. The next step goes through all loaded
        // transforms, which is why it leaves a trace in the log.
        GLog.Log("TryAllGlobalFind : 아주 느린 찾기 실행됨 => " + typeof(SceneObject).FullName);
        var any = Array.Find(SceneObject.FindLoaded<Transform>(), transform => transform.Name == strName);
        return any == null ? null : any.Owner;
    }

    /// <summary>
    /// Same two stages as TryAllGlobalFindByName, but by type, and the fallback is logged as an
    /// error. Returns null if nothing is loaded.
    /// </summary>
    public static T TryAllGlobalFind<T>()
        where T : Component
    {
        foreach (var root in ActiveRoots())
            if (root.GetInChildren<T>(inactive: true).Is(out var found))
                return found;
        GLog.LogError("TryAllGlobalFind : 아주 느린 찾기 실행됨 => " + typeof(T).FullName);
        return SceneObject.FindLoaded<T>().FirstOrDefault();
    }

    /// <summary>
    /// Lets a failed object search flow into a component search: null in, null out. It looks at the
    /// object itself, not at its children.
    /// </summary>
    static T ComponentOf<T>(SceneObject go)
        where T : Component => go == null ? null : go.Get<T>();

    /// <summary>
    /// The path is resolved from the parent, unlike TryGetChildByName, which finds a name at any
    /// depth.
    /// </summary>
    public static SceneObject TryGetChild(SceneObject parent, string path) =>
        parent == null || string.IsNullOrEmpty(path) ? null : parent.Find(path);

    /// <summary>
    /// Two logs with different purposes: Err_NoObj reports each failed call, NoteMisspelt only the
    /// first for a parent name and path.
    /// </summary>
    public static SceneObject GetChild(SceneObject parent, string path)
    {
        var child = TryGetChild(parent, path);
        if (child == null)
        {
            Err_NoObj(parent, path);
            NoteMisspelt(parent, path);
        }
        return child;
    }

    /// <summary>
    /// Keys are the parent's name, a slash and the path, so rows with the same name share one
    /// entry.
    /// </summary>
    static readonly HashSet<string> _misspelt = [];

    /// <summary>Logs that a layout and its class use different names for a widget. Only once for each, because lists would repeat it for
    /// every row.</summary>
    static void NoteMisspelt(SceneObject parent, string path)
    {
        // Add returns false for a known key, which stops the repeated log. It has to come last,
        // since the key needs an existing parent.
        if (parent != null && !string.IsNullOrEmpty(path) && _misspelt.Add(parent.Name + "/" + path))
            GLog.LogError($"'{parent.Name}' has no child '{path}': its layout ({parent.Source}) and its class must spell it alike");
    }

    /// <summary>Finds a component by the object's path below the parent. Windows find their widgets with it.</summary>
    public static T GetChild<T>(SceneObject parent, string path)
        where T : Component => ComponentOf<T>(GetChild(parent, path));

    /// <summary>Same as GetChild: despite its name, it logs a missing child.</summary>
    public static T TryGetChild<T>(SceneObject parent, string path)
        where T : Component => ComponentOf<T>(GetChild(parent, path));

    /// <summary>
    /// Searches by type alone, so the result is null if the parent is missing or has no match.
    /// </summary>
    public static T TryGetChild<T>(SceneObject parent, bool includeInactive = false)
        where T : Component => parent == null ? null : parent.GetInChildren<T>(includeInactive);

    public static T GetChild<T>(SceneObject parent, bool includeInactive = false)
        where T : Component
    {
        var found = TryGetChild<T>(parent, includeInactive);
        if (found == null)
            Err_NoObj(typeof(T).FullName, "GetChild Fail !!");
        return found;
    }

    /// <summary>First object with the name, searched depth first. Includes the start object.</summary>
    public static Transform FindChildRecursiveByName(Transform tr, string name) => tr.FindDeep(name);

    /// <summary>
    /// A missing parent counts as not found. It must be caught here, as the recursive search needs
    /// a start object.
    /// </summary>
    public static SceneObject TryGetChildByName(SceneObject parent, string name)
    {
        var found = parent == null ? null : FindChildRecursiveByName(parent.Transform, name);
        return found == null ? null : found.Owner;
    }

    public static SceneObject GetChildByName(SceneObject parent, string name)
    {
        var found = TryGetChildByName(parent, name);
        if (found == null)
        {
            Err_NoObj(parent, name);
            NoteMisspelt(parent, name);
        }
        return found;
    }

    public static T TryGetChildByName<T>(SceneObject parent, string name)
        where T : Component => ComponentOf<T>(TryGetChildByName(parent, name));

    /// <summary>
    /// Also logs if the child exists but has no T. It skips GetChildByName, so no hint about
    /// spelling is written.
    /// </summary>
    public static T GetChildByName<T>(SceneObject parent, string name)
        where T : Component
    {
        var found = TryGetChildByName<T>(parent, name);
        if (found == null)
            Err_NoObj(parent, name);
        return found;
    }

    /// <summary>
    /// For objects that may rightly be missing; SetActive logs that case.
    /// </summary>
    public static void TrySetActive(SceneObject go, bool bActive)
    {
        if (go != null)
            go.SetActive(bActive);
    }

    public static void SetActive(SceneObject go, bool bActive)
    {
        if (go == null)
            Err_NoObj(go, "no_name");
        else
            go.SetActive(bActive);
    }

    public static void SetActive(Component co, bool bActive)
    {
        if (co == null)
            Err_NoObj("SetActive(Component=>NULL)");
        else
            co.Owner.SetActive(bActive);
    }

    /// <summary>
    /// A missing child is logged by GetChild and again by SetActive, where it arrives as null.
    /// </summary>
    public static void SetActive(SceneObject parent, string path, bool bActive) => SetActive(GetChild(parent, path), bActive);

    public static void SetActive(Component parent, string path, bool bActive)
    {
        if (parent == null)
            Err_NoObj("SetActive(Component=>NULL)", path);
        else
            SetActive(parent.Owner, path, bActive);
    }

    /// <summary>Whether the object itself is active, regardless of its parents.</summary>
    public static bool IsActive(SceneObject go)
    {
        // A missing object is logged and counts as inactive. The overload for components returns
        // false without a log.
        if (go == null)
            Err_NoObj(go, "no_name");
        return go != null && go.Active;
    }

    public static bool IsActive(Component co) => co != null && co.Owner.Active;

    public static bool IsActive(Component parent, string path) => parent != null && IsActive(parent.Owner, path);

    public static bool IsActive(SceneObject parent, string path)
    {
        // The log comes first; the check below then avoids a pointless child search without a
        // parent. A missing child is logged as well and gives false.
        if (parent == null)
            Err_NoObj(parent, path);
        return parent != null && IsActive(GetChild(parent, path));
    }

    public static void SetColliderEnable(Collider co, bool bEnable)
    {
        if (co == null)
            Err_NoObj("SetColliderEnable(Collider =>NULL)");
        else
            co.Enabled = bEnable;
    }

    /// <summary>
    /// Same value as GetLoadedLevelName: both read the scene that is active at the time of the
    /// call.
    /// </summary>
    public static string GetCurrentSceneName() => Scenes.Active.Name;

    public static string GetLoadedLevelName() => Scenes.Active.Name;

    public static int GetLoadedLevel() => Scenes.Active.Index;
}
