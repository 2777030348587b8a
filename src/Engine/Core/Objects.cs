using System.Collections;
using System.Numerics;

namespace Vandor.Engine;

/// <summary>Making and unmaking of objects.</summary>
public static class Objects
{
    /// <summary>Lets an object or a component leave at the end of this frame.</summary>
    public static void Destroy(EngineObject? item)
    {
        if (item != null)
            Lifecycle.Mark(item!);
    }

    /// <summary>Lets it leave some game seconds later.</summary>
    public static void Destroy(SceneObject? item, float seconds)
    {
        if (item != null)
            item!.Transform.Delay(() => Destroy(item), seconds);
    }

    /// <summary>Runs the hooks inside this call.</summary>
    public static void DestroyNow(EngineObject? item)
    {
        if (item != null)
            Lifecycle.DestroyNow(item!);
    }

    /// <summary>Copies objects, components and field values. References inside the template point into the copy, assets stay shared.
    /// The copy of a switched-off template is off.</summary>
    public static SceneObject Copy(SceneObject template, Transform? parent = null) => Copying.Copy(template, parent, null, null);

    /// <summary>The same, placed in the world before any hook runs.</summary>
    public static SceneObject Copy(SceneObject template, Vector3 position, Quaternion rotation, Transform? parent = null) =>
        Copying.Copy(template, parent, position, rotation);

    public static T Copy<T>(T component, Transform? parent = null)
        where T : Component => Copying.Copy(component.Owner, parent, null, null).Get<T>()!;
}
