/*
 * Searches the assembly of BadgeRules by reflection for methods marked with BadgeAttribute that
 * have the wrong shape, and lists them in the failure message.
 */
using System.Reflection;

namespace Vandor.Client.Tests;

public class BadgeRulesTests
{
    [Fact]
    public void EveryRedDotHasAWorkingRule()
    {
        // DeclaredOnly reports a method once, at its own type, and not again for derived types.
        const BindingFlags all =
            BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var unheard =
            from type in typeof(BadgeRules).Assembly.GetTypes()
            from method in type.GetMethods(all)
            where method.IsDefined(typeof(BadgeAttribute))
            where !method.IsStatic || method.ReturnType != typeof(bool) || method.GetParameters().Length > 0
            select $"{type.Name}.{method.Name} lights no dot: it must be static, take no arguments and answer yes or no.";
        Assert.Empty(unheard);
    }
}
