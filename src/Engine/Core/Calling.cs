/*
 * Turns a name and an optional argument into a method call on components. The calls for a scene
 * object or a whole tree spread over its parts and children and end in the overload for a single
 * component. That one takes the table of the component's runtime type from Of, picks an overload
 * with Choose and runs the stored delegate, which converts the argument if needed. Reflection
 * builds a type's table when it is first asked for, and Known keeps it.
 */
using System.Collections.Concurrent;
using System.Reflection;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>Calls operations of components by name. Only operations marked as callable can be called, so that layouts and downloaded texts
/// reach nothing else.</summary>
public static class Calling
{
    delegate void Invoker(Component target, object? argument);

    sealed record Operation(Type? Argument, Invoker Invoke);

    /// <summary>
    /// Keyed by runtime type, then by method name, with one entry per overload. Two threads may
    /// build the same table at once, but GetOrAdd keeps only one of them.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Dictionary<string, Operation[]>> Known = new();

    /// <summary>Runs the operation on every component of the object that has it, active or not. Returns whether any component had
    /// it.</summary>
    public static bool Call(SceneObject? target, string name, object? argument = null)
    {
        if (target == null)
            return false;
        var called = false;
        // Count is read on every pass, so a part that an operation appends is called too. The |=
        // doesn't short-circuit, so later parts are called even after one had the operation.
        for (var i = 0; i < target.Parts.Count; i++)
            called |= Call(target.Parts[i], name, argument);
        return called;
    }

    /// <summary>
    /// Returns whether a fitting operation was found, not whether it went well: one that throws is
    /// logged and still gives true. An unknown name gives false silently, while a known name with
    /// an unfitting argument also logs a warning.
    /// </summary>
    public static bool Call(Component? target, string name, object? argument = null)
    {
        if (target == null || !Of(target.GetType()).TryGetValue(name, out var overloads))
            return false;
        var operation = Choose(overloads, argument);
        if (operation is null)
        {
            Log.Warning($"{target.Owner.Path}: {target.GetType().Name}.{name} can't be called with '{argument}'");
            return false;
        }
        try
        {
            operation.Invoke(target, argument);
        }
        catch (Exception error)
        {
            Log.Error($"{target.Owner.Path}: {target.GetType().Name}.{name}", error);
        }
        return true;
    }

    /// <summary>
    /// Calls the object itself first, then the whole subtree of each child in turn, whether active
    /// or not.
    /// </summary>
    public static bool CallTree(SceneObject? target, string name, object? argument = null)
    {
        if (target == null)
            return false;
        var called = Call(target, name, argument);
        for (var i = 0; i < target.Transform.ChildCount; i++)
            called |= CallTree(target.Transform.GetChild(i).Owner, name, argument);
        return called;
    }

    public static bool IsRegistered(Type type, string name) => Of(type).ContainsKey(name);

    /// <summary>The enumeration type of an operation's argument, or null if the argument isn't one.</summary>
    public static Type? EnumerationOf(Type type, string name) =>
        Of(type).TryGetValue(name, out var overloads) && overloads is [{ Argument: { IsEnum: true } taken }] ? taken : null;

    /// <summary>
    /// Without an argument, a parameterless overload wins, then the first that takes a reference
    /// type and so can be given null. With one, the exact type wins over an assignable or
    /// convertible type, and a parameterless overload comes last and drops the argument. For
    /// example, the int 3 has no exact match among overloads for string and float, so it goes to
    /// float.
    /// </summary>
    static Operation? Choose(Operation[] overloads, object? argument)
    {
        if (argument is null)
            return Array.Find(overloads, o => o.Argument is null) ?? Array.Find(overloads, o => !o.Argument!.IsValueType);
        return Array.Find(overloads, o => o.Argument == argument.GetType())
            ?? Array.Find(
                overloads,
                o => o.Argument is not null && (o.Argument.IsInstanceOfType(argument) || Converts(argument, o.Argument))
            )
            ?? Array.Find(overloads, o => o.Argument is null);
    }

    /// <summary>
    /// Text isn't converted, so "3" doesn't reach an overload that takes an int.
    /// </summary>
    static bool Converts(object argument, Type to) =>
        argument is int && (to == typeof(long) || to == typeof(float) || to.IsEnum)
        || argument is long or float or double && to.IsPrimitive && to != typeof(bool);

    static Dictionary<string, Operation[]> Of(Type type) =>
        Known.GetOrAdd(
            type,
            static start =>
            {
                var found = new List<(string Name, Operation Operation)>();
                const BindingFlags flags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
                // Starts at the most derived type, so an override is found before the base method
                // with the same name and argument, which is then skipped. Going level by level
                // also reaches private methods of base classes, and inherit: true accepts an
                // override that doesn't repeat the attribute. The type has to derive from
                // EngineObject, where the walk ends.
                for (var t = start; t != typeof(EngineObject); t = t.BaseType!)
                    foreach (var method in t.GetMethods(flags))
                        if (
                            method.GetCustomAttribute<CallableAttribute>(inherit: true) is not null
                            && !found.Any(f =>
                                f.Name == method.Name && f.Operation.Argument == method.GetParameters().FirstOrDefault()?.ParameterType
                            )
                        )
                            found.Add((method.Name, Make(method)));
                return found.GroupBy(f => f.Name).ToDictionary(g => g.Key, g => g.Select(f => f.Operation).ToArray());
            }
        );

    /// <summary>
    /// Throws while the table is being built, which is outside the try block in Call. The exception
    /// therefore reaches the caller, and no table is stored for the type.
    /// </summary>
    static Operation Make(MethodInfo method)
    {
        var parameters = method.GetParameters();
        if (parameters.Length > 1)
            throw new InvalidOperationException(
                $"{method.DeclaringType!.Name}.{method.Name}: a callable operation takes one argument at most"
            );
        // The type arguments are known only at run time, so the generic method has to be closed
        // over them through reflection.
        var maker =
            parameters.Length == 0
                ? typeof(Calling)
                    .GetMethod(nameof(Plain), BindingFlags.Static | BindingFlags.NonPublic)!
                    .MakeGenericMethod(method.DeclaringType!)
                : typeof(Calling)
                    .GetMethod(nameof(Argued), BindingFlags.Static | BindingFlags.NonPublic)!
                    .MakeGenericMethod(method.DeclaringType!, parameters[0].ParameterType);
        return new Operation(parameters.Length == 0 ? null : parameters[0].ParameterType, (Invoker)maker.Invoke(null, [method])!);
    }

    static Invoker Plain<T>(MethodInfo method)
        where T : Component
    {
        // An Action can't be bound to a method that returns a value, so such a method is invoked
        // through reflection and its result dropped.
        if (method.ReturnType != typeof(void))
            return (target, _) => method.Invoke(target, null);
        var call = method.CreateDelegate<Action<T>>();
        return (target, _) => call((T)target);
    }

    static Invoker Argued<T, TArgument>(MethodInfo method)
        where T : Component
    {
        if (method.ReturnType != typeof(void))
            return (target, argument) => method.Invoke(target, [Convert<TArgument>(argument)]);
        var call = method.CreateDelegate<Action<T, TArgument>>();
        return (target, argument) => call((T)target, Convert<TArgument>(argument));
    }

    static TArgument Convert<TArgument>(object? argument)
    {
        // Choose lets null through only to reference types, so the default is null here.
        if (argument is null)
            return default!;
        if (argument is TArgument fits)
            return fits;
        // ChangeType can't produce enumerations. ToObject also accepts numbers that no member has.
        if (typeof(TArgument).IsEnum)
            return (TArgument)Enum.ToObject(typeof(TArgument), argument);
        // Halves are rounded to the even neighbour, so 2.5 becomes 2 for an int. A value out of
        // range throws, which Call logs.
        return (TArgument)System.Convert.ChangeType(argument, typeof(TArgument), System.Globalization.CultureInfo.InvariantCulture);
    }
}
