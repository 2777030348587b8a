/*
 * Keeps each registered component in a list for every class it belongs to, and each registered
 * object in one list in order of creation. Removal writes null into the slot instead of shifting
 * the rest, and the lists are compacted only when enough slots are empty. Both directions rest on
 * a stored index, in Places for components and in SceneObject.Place for objects, which must be
 * rewritten after each compaction. Most searches share the filters Fits and Seen, which leave out
 * what is destroyed or leaving.
 */
using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;

namespace Vandor.Engine;

/// <summary>Index of everything loaded, by type and by name, so that lookups don't have to search the scenes.</summary>
static class Registry
{
    sealed class TypeList
    {
        public readonly List<Component?> Items = [];
        /// <summary>
        /// The index of each component in Items, so that Remove needs no search. Its count is the
        /// number of slots in use.
        /// </summary>
        public readonly Dictionary<Component, int> Places = [];

        public void Add(Component component)
        {
            // A component that is already listed is ignored, so registering it again through its
            // object does no harm.
            if (Places.TryAdd(component, Items.Count))
                Items.Add(component);
        }

        public void Remove(Component component)
        {
            if (!Places.Remove(component, out var place))
                return;
            Items[place] = null;
            // Compacts only from 32 slots on, and when at most half are in use: with 40 slots, 20
            // components lead to compaction and 21 don't.
            if (Items.Count < 32 || Places.Count * 2 > Items.Count)
                return;
            Items.RemoveAll(static item => item is null);
            for (var i = 0; i < Items.Count; i++)
                Places[Items[i]!] = i;
        }
    }

    static readonly Dictionary<Type, TypeList> ByType = [];
    /// <summary>
    /// Depends only on the types, so Reset leaves it filled.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Type[]> Lines = new();

    // In the order of creation. Destroyed objects leave null entries.
    static readonly List<SceneObject?> Objects = [];
    /// <summary>
    /// Number of null entries in Objects; it decides when Remove compacts the list.
    /// </summary>
    static int _gaps;

    internal static void Reset()
    {
        ByType.Clear();
        Objects.Clear();
        _gaps = 0;
    }

    // A component is listed under its own type and each of its base types up to Component.
    static Type[] Line(Type type) =>
        Lines.GetOrAdd(
            type,
            static start =>
            {
                // For a class B derived from A, which derives from Component, the result is B, A,
                // Component. A search for A therefore finds B without testing types.
                var line = new List<Type>();
                for (var t = start; t != typeof(EngineObject); t = t.BaseType!)
                    line.Add(t);
                return [.. line];
            }
        );

    public static void Add(SceneObject item)
    {
        item.Place = Objects.Count;
        Objects.Add(item);
        foreach (var component in item.Parts)
            Add(component);
    }

    public static void Remove(SceneObject item)
    {
        // Ignores an object that isn't at its noted place, such as one removed before or never
        // added. The unsigned comparison also rejects a negative Place.
        if ((uint)item.Place >= (uint)Objects.Count || !ReferenceEquals(Objects[item.Place], item))
            return;
        Objects[item.Place] = null;
        // Compaction needs more than 64 gaps that make up at least a quarter of the list: 65 gaps
        // are enough in 260 entries, but not in 261.
        if (++_gaps <= 64 || _gaps * 4 < Objects.Count)
            return;
        Objects.RemoveAll(static o => o is null);
        for (var i = 0; i < Objects.Count; i++)
            Objects[i]!.Place = i;
        _gaps = 0;
    }

    public static void Add(Component component)
    {
        foreach (var type in Line(component.GetType()))
        {
            if (!ByType.TryGetValue(type, out var list))
                ByType[type] = list = new TypeList();
            list.Add(component);
        }
    }

    public static void Remove(Component component)
    {
        foreach (var type in Line(component.GetType()))
            if (ByType.TryGetValue(type, out var list))
                list.Remove(component);
    }

    static bool Fits(Component? component, bool inactive) =>
        component is { Leaving: false, Destroyed: false } && (inactive || component.Owner.ActiveInHierarchy);

    /// <summary>
    /// Takes the earliest registered match. Templates are asked only if no loaded component fits.
    /// </summary>
    public static T? First<T>(bool inactive, bool templates)
        where T : Component
    {
        if (ByType.TryGetValue(typeof(T), out var list))
            foreach (var component in list.Items)
                if (Fits(component, inactive))
                    return (T)component!;
        return templates ? Resources.FindInTemplates<T>() : null;
    }

    /// <summary>The first active component of the type on an object with the tag. Searches only the list of that type, since there are
    /// thousands of objects.</summary>
    public static T? FirstTagged<T>(string tag)
        where T : Component
    {
        if (ByType.TryGetValue(typeof(T), out var list))
            foreach (var component in list.Items)
                if (Fits(component, inactive: false) && component!.Owner.Tag == tag)
                    return (T)component;
        return null;
    }

    /// <summary>
    /// Unlike the searches, this includes inactive and leaving components. The action may add
    /// components of the type; they are visited in the same pass, since Count is read anew.
    /// </summary>
    public static void ForEach<T>(Action<T> action)
        where T : Component
    {
        if (!ByType.TryGetValue(typeof(T), out var list))
            return;
        for (var i = 0; i < list.Items.Count; i++)
            if (list.Items[i] is { Destroyed: false } component)
                action((T)component);
    }

    public static T[] All<T>(bool inactive, bool templates)
        where T : Component
    {
        var found = new List<T>();
        if (ByType.TryGetValue(typeof(T), out var list))
            foreach (var component in list.Items)
                if (Fits(component, inactive))
                    found.Add((T)component!);
        if (templates)
            Resources.FindInTemplates(found);
        return [.. found];
    }

    /// <summary>
    /// A name without a slash is compared directly. In a path the first part may match an object at
    /// any depth, and the rest is searched below it: "/A/B/C" looks for A and passes "B/C" to its
    /// Find. If that fails, the next object named A is tried.
    /// </summary>
    public static SceneObject? Find(string nameOrPath)
    {
        var slash = nameOrPath.IndexOf('/');
        if (slash < 0)
            return FindByName(nameOrPath);
        var first = nameOrPath.AsSpan().TrimStart('/');
        slash = first.IndexOf('/');
        var head = slash < 0 ? first : first[..slash];
        foreach (var item in Objects)
        {
            if (!Seen(item) || !head.SequenceEqual(item.Name))
                continue;
            var found = slash < 0 ? item : item.Find(first[(slash + 1)..]);
            if (found is not null && found.ActiveInHierarchy)
                return found;
        }
        return null;
    }

    static SceneObject? FindByName(string name)
    {
        foreach (var item in Objects)
            if (Seen(item) && item.Name == name)
                return item;
        return null;
    }

    static bool Seen([NotNullWhen(true)] SceneObject? item) => item is { Destroyed: false, Leaving: false, ActiveInHierarchy: true };

    public static SceneObject? FindTagged(string tag)
    {
        foreach (var item in Objects)
            if (Seen(item) && item.Tag == tag)
                return item;
        return null;
    }
}
