using System.Numerics;

namespace Vandor.Engine;

/// <summary>Copies and destroys scene objects and components.</summary>
public static class Objects
{
    /// <summary>Destroys an object or a component at the end of this frame.</summary>
    public static void Destroy(EngineObject? item)
    {
        if (item != null)
            Lifecycle.Mark(item);
    }

    /// <summary>Destroys an object after some game seconds.</summary>
    public static void Destroy(SceneObject? item, float seconds)
    {
        if (item != null)
            item.Transform.Delay(() => Destroy(item), seconds);
    }

    /// <summary>Destroys at once: the hooks run within this call.</summary>
    public static void DestroyNow(EngineObject? item)
    {
        if (item != null)
            Lifecycle.DestroyNow(item);
    }

    /// <summary>Copies objects, components and field values. References inside the template point into the copy; assets stay shared. The
    /// copy of an inactive template is inactive.</summary>
    public static SceneObject Copy(SceneObject template, Transform? parent = null) => Copying.Copy(template, parent, null, null);

    /// <summary>Like the other overload, but the copy gets its position and rotation before any hook runs.</summary>
    public static SceneObject Copy(SceneObject template, Vector3 position, Quaternion rotation, Transform? parent = null) =>
        Copying.Copy(template, parent, position, rotation);

    public static T Copy<T>(T component, Transform? parent = null)
        where T : Component => Copying.Copy(component.Owner, parent, null, null).Get<T>()!;
}
