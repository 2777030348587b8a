using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vandor.Client;

/// <summary>The game keeps state in statics. A class with writable ones declares `static void ResetStatics()`, and all of them run
/// together when the engine begins anew; generic classes register with the engine themselves.</summary>
static class Statics
{
    static Action[] _resets;

#pragma warning disable CA2255 // the game is one application, and its statics must be known before anything of it runs
    [ModuleInitializer]
    internal static void Register() => Runtime.OnStart(Reset);

    static void Reset()
    {
        _resets ??=
        [
            .. typeof(Statics)
                .Assembly.GetTypes()
                .Where(type => !type.ContainsGenericParameters)
                .Select(type =>
                    type.GetMethod(
                        "ResetStatics",
                        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                    )
                )
                .Where(method => method != null)
                .Select(method => method.CreateDelegate<Action>()),
        ];
        foreach (var reset in _resets)
            reset();
    }
}
