/*
 * Builds scene objects from templates and puts them into the hierarchy. A template is passed in or
 * loaded from a bundle; SafeInstantiate copies it and resets the copy's local transform, then
 * Attach sets the parent, which also hands the parent's layer down to the copy. The overloads for
 * lists and components build on the one for a single object. A missing template is logged and
 * gives null instead of an exception, so callers must check the result. Other helpers move,
 * destroy and extend existing objects.
 */
namespace Vandor.Client;

// Creating, placing and destroying scene objects.
public static partial class GUtilCore
{
    /// <summary>Sets the layer of an object and its descendants.</summary>
    public static void SetLayer(SceneObject go, int layer)
    {
        go.Layer = layer;
        // Recursion reaches inactive and active descendants alike, as it goes by child index only.
        for (var i = 0; i < go.Transform.ChildCount; i++)
            SetLayer(go.Transform.GetChild(i).Owner, layer);
    }

    public static void SetLayer(SceneObject go, string layerName) => SetLayer(go, Layers.Find(layerName));

    /// <summary>Sets the parent. The local position is kept, and the object takes over the parent's layer.</summary>
    public static void SetParent(Transform tr, Transform trParent) => SetParent(tr, trParent, keepWorld: false);

    public static void SetParentWorld(Transform tr, Transform trParent) => SetParent(tr, trParent, keepWorld: true);

    /// <summary>
    /// With keepWorld false the local values stay, so the object moves along with its new parent;
    /// with true it stays where it is in the world. A null object is ignored without a log, unlike
    /// in TrSetParentOnly.
    /// </summary>
    static void SetParent(Transform tr, Transform trParent, bool keepWorld)
    {
        if (tr == null)
            return;
        tr.SetParent(trParent, keepWorld);
        // A null parent has no layer to take over, so the object and its descendants keep theirs.
        if (trParent != null)
            SetLayer(tr.Owner, trParent.Owner.Layer);
    }

    /// <summary>Sets the parent. The world position and the layers are kept.</summary>
    public static void TrSetParentOnly(Transform trChild, Transform trParent)
    {
        if (trChild == null)
            Err_NoObj("TrSetParentOnly", "Parent:" + GetObjName(trParent));
        else
            trChild.SetParent(trParent, keepWorld: true);
    }

    /// <summary>
    /// A missing object is passed on as a null transform, so that the other overload logs it
    /// together with the parent's name.
    /// </summary>
    public static void TrSetParentOnly(SceneObject goChild, Transform trParent) =>
        TrSetParentOnly(goChild == null ? null : goChild.Transform, trParent);

    public static void SetUILocalPos(SceneObject go, Vector3 localPos)
    {
        if (go != null)
            go.Transform.LocalPosition = localPos;
    }

    public static void SetUILocalPos(Component co, Vector3 localPos)
    {
        if (co != null)
            co.Transform.LocalPosition = localPos;
    }

    /// <summary>
    /// Resets position, rotation and scale relative to the parent, not to the world.
    /// </summary>
    public static void InitLocalPos(SceneObject go)
    {
        if (go != null)
            (go.Transform.LocalPosition, go.Transform.LocalRotation, go.Transform.LocalScale) = (
                Vector3.Zero,
                Quaternion.Identity,
                Vector3.One
            );
    }

    /// <summary>Copies a template and places the copy at the origin.</summary>
    public static SceneObject SafeInstantiate(SceneObject go)
    {
        if (go == null)
        {
            GLog.Log("에러!!!! SafeInstantiate(go => null) : 생성할 게임오브젝트가 널값임 !!!");
            return null;
        }
        // The template's own position, rotation and scale are dropped here. Since Attach later
        // keeps local values, the copy ends up exactly at its parent's origin.
        var made = Engine.Objects.Copy(go);
        InitLocalPos(made);
        return made;
    }

    public static SceneObject NewGameObj(SceneObject parent, string name) => Attach(new SceneObject(name), parent);

    /// <summary>
    /// Without a parent the object is returned as it is, with its layer unchanged.
    /// </summary>
    static SceneObject Attach(SceneObject made, SceneObject parent)
    {
        if (parent != null)
            SetParent(made.Transform, parent.Transform);
        return made;
    }

    /// <summary>
    /// The template is typed as object because callers pass either the template itself or its path.
    /// </summary>
    static string MakingFailed(object template, SceneObject parent, string name) =>
        $"NewPrefabGameObj({SafeString(template)}, {SafeString(parent)}, {name})";

    /// <summary>
    /// Logs the failure and returns a null of the type the caller needs, so that it fits into a
    /// conditional expression.
    /// </summary>
    static T Failed<T>(object template, SceneObject parent, string name)
        where T : class
    {
        Err_NoObj(MakingFailed(template, parent, name));
        return null;
    }

    /// <summary>
    /// A null template is logged twice: by SafeInstantiate, and here with the parent and name that
    /// show which call failed. With an empty name the copy keeps the name it got when it was
    /// copied.
    /// </summary>
    public static SceneObject NewPrefabGameObj(SceneObject goPrefab, SceneObject parent, string name = null)
    {
        var made = SafeInstantiate(goPrefab);
        if (made == null)
        {
            GLog.Log(MakingFailed(goPrefab, parent, name));
            return null;
        }
        Attach(made, parent);
        if (!string.IsNullOrEmpty(name))
            made.Name = name;
        return made;
    }

    /// <summary>Creates an object from a template in a bundle.</summary>
    public static SceneObject NewPrefabGameObj(string bundleName, string pathPrefab, SceneObject parent, string name)
    {
        var template = Resources.Load<SceneObject>(bundleName, pathPrefab);
        return template == null ? Failed<SceneObject>(pathPrefab, parent, name) : NewPrefabGameObj(template, parent, name);
    }

    /// <summary>
    /// Bundle for the overloads that take a path but no bundle name.
    /// </summary>
    const string ROW_BUNDLE = "ingameui";

    /// <summary>
    /// "rows/Item" gives "Item". Without a slash LastIndexOf returns -1, so the range starts at 0
    /// and the whole text is kept.
    /// </summary>
    static string FileName(string path) => path[(path.LastIndexOf('/') + 1)..];

    /// <summary>Creates an object from a template in the user interface's bundle. Only the last part of the path counts.</summary>
    public static SceneObject NewPrefabGameObj(string pathPrefab, SceneObject parent, string name = null) =>
        NewPrefabGameObj(ROW_BUNDLE, FileName(pathPrefab), parent, name);

    /// <summary>Creates several copies, with a number from 0 after the name.</summary>
    public static List<SceneObject> NewPrefabGameObj(SceneObject goPrefab, int nMax, SceneObject parent, string name = null)
    {
        // A missing template gives null, not an empty list; an empty list means that nMax was 0. A
        // negative nMax throws when the list is created.
        if (goPrefab == null)
            return Failed<List<SceneObject>>(goPrefab, parent, name);
        // Copies need a base for their numbers: a template "Row" with nMax 3 gives Row_0, Row_1
        // and Row_2.
        if (string.IsNullOrEmpty(name))
            name = goPrefab.Name;
        var made = new List<SceneObject>(nMax);
        for (var i = 0; i < nMax; i++)
            made.Add(NewPrefabGameObj(goPrefab, parent, $"{name}_{i}"));
        return made;
    }

    /// <summary>
    /// Loads the template once and copies it nMax times, instead of loading it for each copy.
    /// </summary>
    public static List<SceneObject> NewPrefabGameObj(string pathPrefab, int nMax, SceneObject parent, string name = null)
    {
        var template = Resources.Load<SceneObject>(ROW_BUNDLE, FileName(pathPrefab));
        return template == null ? Failed<List<SceneObject>>(pathPrefab, parent, name) : NewPrefabGameObj(template, nMax, parent, name);
    }

    public static T NewPrefabGameObj<T>(string pathPrefab, SceneObject parent, string name = null)
        where T : Component
    {
        // Null if the template is missing or if the copy has no T on the object itself; both cases
        // are logged.
        var found = ComponentOf<T>(NewPrefabGameObj(pathPrefab, parent, name));
        return found != null ? found : Failed<T>(pathPrefab, parent, name);
    }

    public static List<T> NewPrefabGameObj<T>(string pathPrefab, int nMax, SceneObject parent, string name = null)
        where T : Component
    {
        // The ?. passes on the null of a missing template, which the next line then reports.
        var found = NewPrefabGameObj(pathPrefab, nMax, parent, name)?.ConvertAll(ComponentOf<T>);
        // All or nothing: a single copy without T makes the whole result null, so callers needn't
        // check the elements of a returned list. With nMax 0 the empty list passes.
        return found != null && found.TrueForAll(component => component != null) ? found : Failed<List<T>>(pathPrefab, parent, name);
    }

    public static void SafeDestroy(SceneObject go) => Engine.Objects.Destroy(go);

    public static void SafeDestroyImmediate(SceneObject go) => Engine.Objects.DestroyNow(go);

    /// <summary>
    /// Counts upwards, which reaches each child only as long as Destroy leaves the child list
    /// unchanged during the loop. SafeDestroyImmediateChildAll can't count this way.
    /// </summary>
    public static void SafeDestroyChildAll(SceneObject go)
    {
        for (var i = 0; go != null && i < go.Transform.ChildCount; i++)
            Engine.Objects.Destroy(go.Transform.GetChild(i).Owner);
    }

    public static void SafeDestroyImmediateChildAll(SceneObject go)
    {
        if (go == null)
            return;
        // Counts down, because removing a child shifts those after it: counting up with three
        // children would remove the first, then skip the second, which has moved to index 0.
        for (var i = go.Transform.ChildCount - 1; i >= 0; i--)
            Engine.Objects.DestroyNow(go.Transform.GetChild(i).Owner);
    }

    /// <summary>Returns the existing component, or adds a new one.</summary>
    public static T AddComponent<T>(SceneObject go)
        where T : Component, new()
    {
        // Only adds a log to GetOrAddComponent, which then returns null for the missing object.
        if (go == null)
            Err_NoObj("AddComponent : GameObject(NULL)");
        return GetOrAddComponent<T>(go);
    }

    public static T GetOrAddComponent<T>(SceneObject go)
        where T : Component, new() => go == null ? null : go.GetOrAdd<T>();

    /// <summary>
    /// Works on the component's owner without a null check, so the component must exist.
    /// </summary>
    public static T GetOrAddComponent<T>(this Component component)
        where T : Component, new() => component.Owner.GetOrAdd<T>();
}
