namespace Vandor.Client;

// Finding, switching, making and destroying scene objects. An absent object is an ordinary case: a log line at most.
public static partial class GUtilCore
{
    public const float TIME_ONE_FRAME = 1 / 60f;

    public static void Err_NoObj(string objName) { if (GLog.UseLog) GLog.Log("======(!) NO OBJ : " + objName); }
    public static void Err_NoObj(SceneObject go, string objName) { if (GLog.UseLog) Err_NoObj($"obj({(go == null ? "null" : go.Name)}), {objName}"); }

    public static SceneObject TryGlobalFindByName(string name) => string.IsNullOrEmpty(name) ? null : SceneObject.FindActive(name);
    public static T GlobalFind<T>() where T : Component
    {
        var found = SceneObject.FindAny<T>();
        if (found == null) Err_NoObj(typeof(T).FullName);
        return found;
    }

    public static SceneObject TryGetChild(SceneObject parent, string path) => parent == null || string.IsNullOrEmpty(path) ? null : parent.Find(path);

    public static SceneObject GetChild(SceneObject parent, string path)
    {
        var child = TryGetChild(parent, path);
        if (child == null) Err_NoObj(parent, path);
        return child;
    }

    /// <summary>How windows bind their widgets: by the path below their root.</summary>
    public static T GetChild<T>(SceneObject parent, string path) where T : Component
    {
        var child = GetChild(parent, path);
        return child == null ? null : child.Get<T>();
    }

    public static T TryGetChild<T>(SceneObject parent, string path) where T : Component
    {
        var child = TryGetChild(parent, path);
        return child == null ? null : child.Get<T>();
    }

    public static SceneObject TryGetChildByName(SceneObject parent, string name)
    {
        if (parent == null) return null;
        if (parent.Name == name) return parent;
        foreach (var child in parent.Transform.Children)
        {
            var found = TryGetChildByName(child.Owner, name);
            if (found != null) return found;
        }
        return null;
    }

    public static void SetActive(SceneObject go, bool bActive) { if (go == null) Err_NoObj(go, "no_name"); else go.SetActive(bActive); }
    public static void SetActive(Component co, bool bActive) { if (co == null) Err_NoObj("SetActive(Component=>NULL)"); else co.Owner.SetActive(bActive); }
    public static void SetActive(SceneObject parent, string path, bool bActive) => SetActive(GetChild(parent, path), bActive);
    public static void TrySetActive(SceneObject go, bool bActive) { if (go != null) go.SetActive(bActive); }
    /// <summary>Its own flag, whatever holds it.</summary>
    public static bool IsActive(SceneObject go) => go != null && go.Active;
    public static bool IsActive(Component co) => co != null && co.Owner.Active;

    public static void SetLayer(SceneObject go, int layer)
    {
        go.Layer = layer;
        foreach (var child in go.Transform.Children) SetLayer(child.Owner, layer);
    }

    public static void SetParent(Transform tr, Transform trParent)
    {
        if (tr == null) return;
        tr.SetParent(trParent, keepWorld: false);
        if (trParent != null) SetLayer(tr.Owner, trParent.Owner.Layer);
    }

    public static SceneObject NewGameObj(SceneObject parent, string name)
    {
        var made = new SceneObject(name);
        if (parent != null) SetParent(made.Transform, parent.Transform);
        return made;
    }

    public static SceneObject NewPrefabGameObj(SceneObject goPrefab, SceneObject parent, string name = null)
    {
        if (goPrefab == null)
        {
            GLog.Log($"NewPrefabGameObj(, {(parent == null ? "" : parent.Name)}, {name})");
            return null;
        }
        var made = parent == null ? Objects.Copy(goPrefab) : Objects.Copy(goPrefab, parent.Transform);
        if (parent != null) SetLayer(made, parent.Layer);
        if (!string.IsNullOrEmpty(name)) made.Name = name;
        return made;
    }

    /// <summary>From the interface's bundle, by the file's name.</summary>
    public static SceneObject NewPrefabGameObj(string pathPrefab, SceneObject parent, string name = null) =>
        NewPrefabGameObj("ingameui", pathPrefab[(pathPrefab.LastIndexOf('/') + 1)..], parent, name);
    public static SceneObject NewPrefabGameObj(string bundleName, string pathPrefab, SceneObject parent, string name) =>
        NewPrefabGameObj(Resources.Load<SceneObject>(bundleName, pathPrefab), parent, name);

    public static void SafeDestroyChildAll(SceneObject go) { if (go != null) foreach (var child in go.Transform.Children.ToArray()) Objects.Destroy(child.Owner); }
    public static void SafeDestroyImmediateChildAll(SceneObject go) { if (go != null) foreach (var child in go.Transform.Children.Reverse().ToArray()) Objects.DestroyNow(child.Owner); }

    public static T GetOrAddComponent<T>(SceneObject go) where T : Component, new() => go == null ? null : go.GetOrAdd<T>();
    public static string GetCurrentSceneName() => Scenes.Active.Name;
}
