namespace Vandor.Client;

/// <summary>Checks that a scene object isn't destroyed, and assigns it to a variable. Patterns can't do this, because a destroyed object
/// isn't null for them.</summary>
public static class Living
{
    public static bool Is<T>(this T item, out T found)
        where T : EngineObject
    {
        found = item;
        return item != null;
    }

    /// <summary>Like the other overload, but also checks that the object has the given type.</summary>
    public static bool Is<T>(this EngineObject item, out T found)
        where T : EngineObject
    {
        found = item == null ? null : item as T;
        return found != null;
    }
}
