namespace Vandor.Engine;

/// <summary>A node of a scene: name, tag, layer, transform and components. A new one is active and belongs to the active scene. Templates
/// are scene objects outside any scene; their components never run.</summary>
public sealed class SceneObject : EngineObject
{
    readonly List<Component> _components = [];
    bool _active = true;

    /// <summary>Index in the registry's list.</summary>
    internal int Place = -1;

    public SceneObject(string name = "SceneObject", Transform? parent = null)
        : this(name, Scenes.Active)
    {
        if (parent != null)
            Transform.SetParent(parent, keepWorld: false);
    }

    internal SceneObject(string name, Scene? scene)
    {
        Name = name;
        Transform = new Transform { Owner = this };
        _components.Add(Transform);
        Scene = scene;
        scene?.Roots.Add(Transform);
        if (scene is not null)
            Registry.Add(this);
        Lifecycle.Added(Transform);
    }

    /// <summary>Creates an object outside any scene that serves as a template for copies.</summary>
    public static SceneObject NewTemplate(string name) => new(name, (Scene?)null);

    public Transform Transform { get; }
    public Scene? Scene { get; private set; }
    public string Tag { get; set; } = "";
    public int Layer { get; set; }

    /// <summary>Names the template or file that the object comes from. The engine only copies it.</summary>
    public string Source { get; set; } = "";

    /// <summary>The object's own flag, regardless of its ancestors.</summary>
    public bool Active => _active;

    /// <summary>Whether the object and all its ancestors are active, and it is in a scene.</summary>
    public bool ActiveInHierarchy { get; internal set; }
    public bool IsTemplate => Scene is null;

    public void SetActive(bool active)
    {
        if (_active == active || Destroyed)
            return;
        _active = active;
        Lifecycle.Refresh(this);
    }

    public IReadOnlyList<Component> Components => _components;

    // The components as a List, since looping over it allocates nothing.
    internal List<Component> Parts => _components;

    public T Add<T>()
        where T : Component, new() => (T)Add(new T());

    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type)!);

    internal Component Add(Component component)
    {
        component.Owner = this;
        _components.Add(component);
        Lifecycle.Added(component);
        return component;
    }

    internal void Remove(Component component) => _components.Remove(component);

    public T? Get<T>()
        where T : Component
    {
        foreach (var component in _components)
            if (component is T found && !component.Leaving)
                return found;
        return null;
    }

    public Component? Get(Type type)
    {
        foreach (var component in _components)
            if (type.IsInstanceOfType(component) && !component.Leaving)
                return component;
        return null;
    }

    public T GetOrAdd<T>()
        where T : Component, new() => Get<T>() ?? Add<T>();

    public T[] GetAll<T>()
        where T : Component => _components.OfType<T>().Where(component => !component.Leaving).ToArray();

    /// <summary>The first component of the type on the object or below it: parents first, then depth first. Inactive objects are searched
    /// only if requested.</summary>
    public T? GetInChildren<T>(bool inactive = false)
        where T : Component
    {
        if (!inactive && !SeenAsActive)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (var child in Transform.Children)
            if (child.Owner.GetInChildren<T>(inactive) is { } found)
                return found;
        return null;
    }

    public T? GetInParents<T>(bool inactive = false)
        where T : Component
    {
        for (var t = Transform; t is not null; t = t.Parent)
            if ((inactive || t.Owner.SeenAsActive) && t.Owner.Get<T>() is { } found)
                return found;
        return null;
    }

    public T[] GetAllInChildren<T>(bool inactive = false)
        where T : Component
    {
        var found = new List<T>();
        GetAllInChildren(found, inactive);
        return [.. found];
    }

    /// <summary>Like the other overload, but adds to a list of the caller, which isn't cleared.</summary>
    public void GetAllInChildren<T>(List<T> found, bool inactive = false)
        where T : Component
    {
        if (Leaving || !inactive && !SeenAsActive)
            return;
        foreach (var component in _components)
            if (component is T match && !component.Leaving)
                found.Add(match);
        foreach (var child in Transform.Children)
            child.Owner.GetAllInChildren(found, inactive);
    }

    // In a template no object is active in the hierarchy, so its own flag counts.
    bool SeenAsActive => Scene is null ? _active : ActiveInHierarchy;

    /// <summary>The child at a path such as "frame/title", inactive ones included.</summary>
    public SceneObject? Find(ReadOnlySpan<char> path) => Transform.Find(path)?.Owner;

    /// <summary>The active object with this name, or at this path, in the loaded scenes.</summary>
    public static SceneObject? FindActive(string nameOrPath) => Registry.Find(nameOrPath);

    public static SceneObject? FindTagged(string tag) => Registry.FindTagged(tag);

    /// <summary>The first active component of a type, derived ones included, in the loaded scenes.</summary>
    public static T? FindAny<T>()
        where T : Component => Registry.First<T>(inactive: false, templates: false);

    public static T[] FindAll<T>()
        where T : Component => Registry.All<T>(inactive: false, templates: false);

    /// <summary>Every loaded component of a type, inactive ones and those of templates included.</summary>
    public static T[] FindLoaded<T>()
        where T : Component => Registry.All<T>(inactive: true, templates: true);

    public string Path => Transform.Parent is { } parent ? parent.Owner.Path + "/" + Name : Name;

    /// <summary>Keeps the whole tree that this object belongs to when the scene changes.</summary>
    public void Survive()
    {
        var root = Transform.Root;
        if (root.Owner.Scene is null || ReferenceEquals(root.Owner.Scene, Scenes.Lasting))
            return;
        root.Owner.Scene.Roots.Remove(root);
        Scenes.Lasting.Roots.Add(root);
        root.Owner.SetScene(Scenes.Lasting);
    }

    internal void SetScene(Scene? scene)
    {
        if (ReferenceEquals(Scene, scene))
            return;
        if (Scene is null)
            Registry.Add(this);
        Scene = scene;
        foreach (var child in Transform.Children)
            child.Owner.SetScene(scene);
    }
}
