/*
 * Duplicates a tree of scene objects and redirects references within the tree to the duplicate.
 * Copy first lets CopyTree create the objects and components and record each pair in a map, then
 * fills in the fields with the help of that map, and only then places the result under a parent or
 * in the active scene. Fields decides which members count. From its list, Plan compiles a
 * constructor call and a field copier for each component type and caches both.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Numerics;
using System.Reflection;

namespace Vandor.Engine;

/// <summary>Lists the fields of a component type that layouts can set and that copies keep.</summary>
public static class Fields
{
    const BindingFlags Own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
    static readonly ConcurrentDictionary<Type, Dictionary<string, MemberInfo>> Known = new();

    /// <summary>The fields by name: public ones, and fields or properties marked with <see cref="FieldAttribute"/>.</summary>
    public static IReadOnlyDictionary<string, MemberInfo> Of(Type type) =>
        Known.GetOrAdd(
            type,
            static start =>
            {
                var found = new Dictionary<string, MemberInfo>();
                // The most derived type comes first and TryAdd keeps the first entry, so a member
                // hides one of the same name in a base class. Readonly fields and properties
                // without a setter are left out, as they can't be assigned. Unmarked internal
                // state such as Created and Running stays out too, so a copy starts with its own.
                for (var t = start; t != typeof(EngineObject) && t is not null && t != typeof(object); t = t.BaseType)
                {
                    foreach (var field in t.GetFields(Own))
                        if (!field.IsInitOnly && (field.IsPublic || field.IsDefined(typeof(FieldAttribute))))
                            found.TryAdd(field.Name, field);
                    foreach (var property in t.GetProperties(Own))
                        if (property.IsDefined(typeof(FieldAttribute)) && property.CanWrite)
                            found.TryAdd(property.Name, property);
                }
                return found;
            }
        );

    public static Type TypeOf(MemberInfo member) => member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;

    /// <summary>
    /// For a property this runs the setter with its side effects: changing Enabled on an attached
    /// component refreshes its lifecycle.
    /// </summary>
    public static void Set(object target, MemberInfo member, object? value)
    {
        if (member is FieldInfo field)
            field.SetValue(target, value);
        else
            ((PropertyInfo)member).SetValue(target, value);
    }
}

static class Copying
{
    delegate void Copier(Component from, Component to, Dictionary<EngineObject, EngineObject> map);
    static readonly ConcurrentDictionary<Type, (Func<Component> Make, Copier Copy)> Plans = new();
    /// <summary>
    /// Spare maps, empty while they are in here. A map is taken off during use, so a copy that
    /// starts in the middle of another gets a different one.
    /// </summary>
    static readonly Stack<Dictionary<EngineObject, EngineObject>> Maps = new();

    public static SceneObject Copy(SceneObject template, Transform? parent, Vector3? position, Quaternion? rotation, string? name = null)
    {
        var map = Maps.Count > 0 ? Maps.Pop() : [];
        // Built outside any scene, so that no hook runs before the copy is complete.
        var root = CopyTree(template, map);
        // Only the root is renamed: "Rock" becomes "Rock(Clone)" unless a name is given, while
        // children keep their names.
        root.Name = name ?? template.Name + "(Clone)";
        // The map is complete by now, so a component can refer to one that comes later in the
        // tree. Transforms are in the map as well and get their fields here.
        foreach (var (from, to) in map)
            if (from is Component component)
                Plan(component.GetType()).Copy(component, (Component)to, map);
        // Given back before the copy is placed, so that hooks which make copies themselves can
        // reuse it. After an exception the map isn't returned, so no half-filled one gets into the
        // stack.
        map.Clear();
        Maps.Push(map);
        if (parent != null)
            root.Transform.SetParent(parent, keepWorld: false);
        if (position is { } p)
            root.Transform.Position = p;
        if (rotation is { } r)
            root.Transform.Rotation = r;
        // Comes last because hooks run within Enter and should find the position and rotation set.
        // The copy joins whichever scene is active, which is why Scenes.Finish switches Active
        // before it copies.
        if (parent == null)
            Scenes.Enter(root);
        return root;
    }

    static SceneObject CopyTree(SceneObject from, Dictionary<EngineObject, EngineObject> map)
    {
        var to = SceneObject.NewTemplate(from.Name);
        to.Tag = from.Tag;
        to.Layer = from.Layer;
        to.Source = from.Source;
        if (!from.Active)
            to.SetActive(false);
        map[from] = to;
        map[from.Transform] = to.Transform;
        // The new object already has its Transform, paired above. Components and children that are
        // leaving get no counterpart, so Remap leaves references to them pointing at the
        // template's.
        foreach (var component in from.Parts)
            if (component is not Transform && !component.Leaving)
                map[component] = to.Add(Plan(component.GetType()).Make());
        foreach (var child in from.Transform.Children)
            if (!child.Owner.Leaving)
                CopyTree(child.Owner, map).Transform.SetParent(to.Transform, keepWorld: false);
        return to;
    }

    static (Func<Component> Make, Copier Copy) Plan(Type type) => Plans.GetOrAdd(type, static t => (MakeMaker(t), MakeCopier(t)));

    /// <summary>
    /// The type needs a parameterless constructor. Values that it sets remain in members that the
    /// copier doesn't assign.
    /// </summary>
    static Func<Component> MakeMaker(Type type) => Expression.Lambda<Func<Component>>(Expression.New(type)).Compile();

    /// <summary>
    /// Builds one assignment per member: to.X = from.X for plain types, otherwise to.X =
    /// (T)Remap(from.X, map). Properties are assigned through their setters.
    /// </summary>
    static Copier MakeCopier(Type type)
    {
        var from = Expression.Parameter(typeof(Component));
        var to = Expression.Parameter(typeof(Component));
        var map = Expression.Parameter(typeof(Dictionary<EngineObject, EngineObject>));
        var body = new List<Expression>();
        foreach (var member in Fields.Of(type).Values)
        {
            var fieldType = Fields.TypeOf(member);
            // Remap doesn't change the target of a delegate, so a copied handler would still call
            // into the template. The copy keeps what its constructor set.
            if (typeof(Delegate).IsAssignableFrom(fieldType))
                continue;
            // Both parameters are typed as Component, so each is cast to the class that declares
            // the member.
            Expression source = Expression.MakeMemberAccess(Expression.Convert(from, member.DeclaringType!), member);
            var target = Expression.MakeMemberAccess(Expression.Convert(to, member.DeclaringType!), member);
            if (!IsPlain(fieldType))
                source = Expression.Convert(
                    Expression.Call(
                        ((Func<object?, Dictionary<EngineObject, EngineObject>, object?>)Remap).Method,
                        Expression.Convert(source, typeof(object)),
                        map
                    ),
                    fieldType
                );
            body.Add(Expression.Assign(target, source));
        }
        body.Add(Expression.Empty());
        return Expression.Lambda<Copier>(Expression.Block(body), from, to, map).Compile();
    }

    /// <summary>
    /// Nullable values are generic structs, so they go through Remap, which returns them unchanged.
    /// Any other struct is assigned whole, including references inside it.
    /// </summary>
    static bool IsPlain(Type type) => type.IsValueType && !type.IsGenericType || type == typeof(string);

    /// <summary>Turns references into the template into references into the copy. Lists and arrays are copied; everything else is
    /// shared.</summary>
    static object? Remap(object? value, Dictionary<EngineObject, EngineObject> map)
    {
        switch (value)
        {
            case EngineObject item:
                // An object outside the template isn't in the map, so the copy shares it.
                return map.TryGetValue(item, out var copy) ? copy : item;
            case Array array:
                var newArray = (Array)array.Clone();
                // Clone is shallow: that is enough for an int[], but each element of a Component[]
                // has to be remapped. Arrays with several dimensions keep the cloned elements.
                if (!IsPlain(array.GetType().GetElementType()!) && array.Rank == 1)
                    for (var i = 0; i < newArray.Length; i++)
                        newArray.SetValue(Remap(newArray.GetValue(i), map), i);
                return newArray;
            case IList list when value.GetType().IsGenericType:
                // Items are remapped one by one in order, so a list within a list is copied too.
                var newList = (IList)Activator.CreateInstance(value.GetType())!;
                foreach (var item in list)
                    newList.Add(Remap(item, map));
                return newList;
            case ICopied copied:
                return copied.Copy(item => map.TryGetValue(item, out var other) ? other : item);
            default:
                return value;
        }
    }
}

/// <summary>Interface of plain values, such as bindings, that hold references into a template and need them adjusted in a copy.</summary>
public interface ICopied
{
    /// <summary>
    /// Has to return a new object and leave this one alone, since the template still uses it. The
    /// result is cast to the field's type. For objects outside the template, remap returns its
    /// argument.
    /// </summary>
    object Copy(Func<EngineObject, EngineObject> remap);
}
