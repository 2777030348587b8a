/*
 * Helpers without state of their own for the tree of scene objects. FindChildren and
 * FindComponentsInChildren walk the tree here, down to a given depth, and collect a list, while
 * the FindChildWithName and ShallowFindChildWithName overloads go through Below and return the
 * first match. ObjectInit attaches an object to a parent and resets its local transform. Copying,
 * destroying and setting layers recursively are left to Engine.Objects and GUtilCore.
 */
namespace Vandor.Client;

/// <summary>Copies, finds and places scene objects. Missing objects return null or an empty list, without a log line.</summary>
public static class GameObjectUtils
{
    public static SceneObject InstantiateGameObject(SceneObject template, Transform parent) => Engine.Objects.Copy(template, parent);

    /// <summary>
    /// The index counts up, so each child is reached only as long as Destroy leaves the list of
    /// children unchanged during the loop.
    /// </summary>
    public static void DestroyAllChildren(SceneObject obj)
    {
        for (var i = 0; i < obj.Transform.ChildCount; i++)
            Engine.Objects.Destroy(obj.Transform.GetChild(i).Owner);
    }

    /// <summary>Finds descendants by name, down to a depth; 0 means direct children. Descendants of a match aren't searched.</summary>
    public static List<SceneObject> FindChildrenListWithName(SceneObject obj, string name, int depth) =>
        FindChildren(obj, child => child.Name == name, depth, []);

    public static SceneObject[] FindChildrenWithName(SceneObject obj, string name, int depth) =>
        [.. FindChildrenListWithName(obj, name, depth)];

    /// <summary>
    /// int.MaxValue stands for no limit on the depth.
    /// </summary>
    public static SceneObject[] FindChildrenWithTag(SceneObject obj, string tag) =>
        [.. FindChildren(obj, child => child.Tag == tag, int.MaxValue, [])];

    /// <summary>
    /// Adds matches to found in tree order and returns the same list. A depth of 1 also reaches
    /// grandchildren, but only below children that don't fit: if an A lies somewhere below another
    /// A, only the outer one is found.
    /// </summary>
    static List<SceneObject> FindChildren(SceneObject obj, Predicate<SceneObject> fits, int depth, List<SceneObject> found)
    {
        for (var i = 0; i < obj.Transform.ChildCount; i++)
        {
            var child = obj.Transform.GetChild(i).Owner;
            if (fits(child))
                found.Add(child);
            else if (depth >= 1)
                FindChildren(child, fits, depth - 1, found);
        }
        return found;
    }

    public static T FindComponentInSelfAndParent<T>(SceneObject obj)
        where T : Component => obj.GetInParents<T>(inactive: true);

    /// <summary>
    /// Leaves out the components of obj itself. Unlike FindChildren, it goes on below a child that
    /// had a match; depth 0 again means direct children only.
    /// </summary>
    public static T[] FindComponentsInChildren<T>(SceneObject obj, int depth)
        where T : Component
    {
        var found = new List<T>();
        Search(obj, depth);
        return [.. found];

        void Search(SceneObject parent, int left)
        {
            for (var i = 0; i < parent.Transform.ChildCount; i++)
            {
                var child = parent.Transform.GetChild(i).Owner;
                found.AddRange(child.GetAll<T>());
                if (left > 0)
                    Search(child, left - 1);
            }
        }
    }

    /// <summary>Components of the object, active or not, and those of its active descendants.</summary>
    public static List<T> FindComponentsInSelfAndChildren<T>(SceneObject obj)
        where T : Component
    {
        var found = new List<T>(obj.GetAll<T>());
        for (var i = 0; i < obj.Transform.ChildCount; i++)
            obj.Transform.GetChild(i).Owner.GetAllInChildren(found);
        return found;
    }

    public static List<Vector3> GetPositionVectors(IEnumerable<Component> components) =>
        [.. components.Select(component => component.Transform.Position)];

    public static List<Vector3> GetPositionVectors(IEnumerable<SceneObject> objects) =>
        [.. objects.Select(item => item.Transform.Position)];

    /// <summary>Whether the object's position is in front of the main camera and on the screen.</summary>
    public static bool IsGameObjectVisible(SceneObject obj)
    {
        var camera = Camera.Main;
        if (camera == null || obj == null)
            return false;
        var point = camera.WorldToScreen(obj.Transform.Position);
        // Only this one point counts: the object's size and anything that hides it are ignored.
        // The edges of the screen are included.
        return point.Z >= 0 && point.X >= 0 && point.X <= camera.PixelWidth && point.Y >= 0 && point.Y <= camera.PixelHeight;
    }

    /// <summary>Places the objects on a line with the given centre. Missing objects are skipped without leaving a gap.</summary>
    public static void PositionInGrid(IReadOnlyList<SceneObject> objects, Vector3 center, float spacingX, float spacingY, float spacingZ)
    {
        var spacing = new Vector3(spacingX, spacingY, spacingZ);
        // Starts half the total length before the centre: three objects with a spacing of 2 around
        // 0 are put at -2, 0 and 2.
        var place = center - spacing * (objects.Count - 1) / 2;
        foreach (var item in objects)
        {
            if (item == null)
                continue;
            item.Transform.Position = place;
            place += spacing;
        }
    }

    public static void SetLayerRecursively(SceneObject obj, int layer) => GUtilCore.SetLayer(obj, layer);

    public static void SetLayerRecursively(Transform root, int layer) => GUtilCore.SetLayer(root.Owner, layer);

    public static SceneObject FindChildWithName(string root, string name) => FindChildWithName(SceneObject.FindActive(root), name);

    public static SceneObject FindChildWithName(SceneObject goRoot, string name) => OwnerOf(Below(goRoot.Transform, name, contains: false));

    public static Transform FindChildWithName(Transform tmParent, string objName) => Below(tmParent, objName, contains: false);

    /// <summary>Like FindChildWithName, but a part of the name is enough.</summary>
    public static SceneObject ShallowFindChildWithName(string root, string name) =>
        ShallowFindChildWithName(SceneObject.FindActive(root), name);

    public static SceneObject ShallowFindChildWithName(SceneObject goRoot, string name) =>
        OwnerOf(Below(goRoot.Transform, name, contains: true));

    public static Transform ShallowFindChildWithName(Transform tmParent, string objName) => Below(tmParent, objName, contains: true);

    /// <summary>
    /// Lets a failed search end in null instead of reading Owner from nothing.
    /// </summary>
    static SceneObject OwnerOf(Transform found) => found == null ? null : found.Owner;

    /// <summary>
    /// Asks the children in order and returns the first result, so an earlier branch wins over a
    /// later one, even if its match lies deeper. The parent itself isn't asked.
    /// </summary>
    static Transform Below(Transform parent, string name, bool contains)
    {
        for (var i = 0; i < parent.ChildCount; i++)
        {
            var found = parent.GetChild(i).FindDeep(name, contains);
            if (found != null)
                return found;
        }
        return null;
    }

    public static void ObjectInit(SceneObject go, Transform parent)
    {
        if (go != null)
            ObjectInit(go.Transform, parent);
    }

    public static void ObjectInit(SceneObject go, Transform parent, int layer)
    {
        if (go != null)
            ObjectInit(go.Transform, parent, layer);
    }

    /// <summary>Puts the object below the parent, if there is one, and resets its local position.</summary>
    public static void ObjectInit(Transform tm, Transform parent)
    {
        if (tm == null)
            return;
        // The parent is set first, because keepWorld recalculates the local values, which the
        // reset below then overwrites. Without a parent the object stays where it is in the tree,
        // but its local position, rotation and scale are still reset.
        if (parent != null)
            tm.SetParent(parent, keepWorld: true);
        (tm.LocalPosition, tm.LocalRotation, tm.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    /// <summary>
    /// Sets the layer of this object alone, where SetLayerRecursively hands the work to GUtilCore.
    /// </summary>
    public static void ObjectInit(Transform tm, Transform parent, int layer)
    {
        if (tm == null)
            return;
        ObjectInit(tm, parent);
        tm.Owner.Layer = layer;
    }

    /// <summary>
    /// This overload puts a slash before Path and the Transform one doesn't, so the two results for
    /// one object differ.
    /// </summary>
    public static string GetGameObjectPath(SceneObject obj) => "/" + obj.Path;

    public static string GetGameObjectPath(Transform transform) => transform.Owner.Path;
}
