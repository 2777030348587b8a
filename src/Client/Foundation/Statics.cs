using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vandor.Client;

/// <summary>
/// The game keeps state in statics. A class says by methods of these names what has to go when, and they are found by themselves:
/// `static void ResetStatics()` when the engine begins anew, `static void ForgetHero()` then and whenever the player goes back to the title,
/// and `static void ForgetSession()` then and whenever the server signs him in anew. Generic classes register with the engine themselves.
/// </summary>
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

    /// <summary>Another hero, perhaps of another account, finds nothing of this one.</summary>
    public static void ForgetHero()
    {
        ForgetSession();
        Run(_heroes ??= Find(nameof(ForgetHero)));
    }

    /// <summary>The same hero comes back, but the server has forgotten what ends with a connection.</summary>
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
