namespace Vandor.Client;

/// <summary>Asks for a living scene object and names it in one step: patterns can't, since a destroyed object isn't null to them.</summary>
public static class Living
{
    public static bool Is<T>(this T item, out T found)
        where T : EngineObject
    {
        found = item;
        return item != null;
    }

    /// <summary>And for one of a kind.</summary>
    public static bool Is<T>(this EngineObject item, out T found)
        where T : EngineObject
    {
        found = item == null ? null : item as T;
        return found != null;
    }
}
