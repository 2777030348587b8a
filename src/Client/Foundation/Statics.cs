using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vandor.Client;

/// <summary>Resets static state. A class declares any of these methods, which are found by reflection. `static void ResetStatics()` runs
/// when the engine restarts. `static void ForgetHero()` runs then and when the player returns to the login scene. `static void
/// ForgetSession()` runs then and when the server starts a new session. Generic classes must register with the engine themselves.</summary>
static class Statics
{
    [Lasting("The classes of the program.")]
    static Action[] _resets,
        _heroes,
        _sessions;

#pragma warning disable CA2255 // the game is one application, and its statics must be known before anything of it runs
    [ModuleInitializer]
    internal static void Register() => Runtime.OnStart(Reset);

    static void Reset()
    {
        ForgetHero();
        Run(_resets ??= Find("ResetStatics"));
    }

    /// <summary>Clears the data of the current hero, because the next one may belong to another account.</summary>
    public static void ForgetHero()
    {
        ForgetSession();
        Run(_heroes ??= Find(nameof(ForgetHero)));
    }

    /// <summary>Clears what the server forgets with the session. The same hero continues.</summary>
    public static void ForgetSession() => Run(_sessions ??= Find(nameof(ForgetSession)));

    static Action[] Find(string name) =>
        [
            .. typeof(Statics)
                .Assembly.GetTypes()
                .Where(static type => type != typeof(Statics) && !type.ContainsGenericParameters)
                .Select(type =>
                    type.GetMethod(name, BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                )
                .Where(static method => method != null)
                .Select(static method => method.CreateDelegate<Action>()),
        ];

    static void Run(Action[] hooks)
    {
        foreach (var hook in hooks)
            hook();
    }
}
