namespace Vandor.Play.Tests;

public class WindowsTest
{
    const int SampleEvery = 9;

    /// <summary>The long run looks at every window with every hero, the short one at some with one.</summary>
    public static TheoryData<string, eLanguage> Cases
    {
        get
        {
            var cases = new TheoryData<string, eLanguage>();
            foreach (var hero in Long ? Heroes.Names : ["rich"])
            foreach (var language in (eLanguage[])(Long ? [eLanguage.en, eLanguage.ko] : [eLanguage.ko]))
                cases.Add(hero, language);
            return cases;
        }
    }

    static bool Long => Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") != null;

    [Theory]
    [MemberData(nameof(Cases))]
    public void WhatAWindowSaysCanBeReadAndItsButtonsDoSomething(string hero, eLanguage language)
    {
        using var game = Heroes.Wake(hero, language);
        var faults = new HashSet<string>();
        foreach (var name in Windows.Names.Where((_, i) => Long || i % SampleEvery == 0))
        {
            if (Windows.Open(game, name).Is(out var root))
                foreach (var page in Windows.Pages(game, root))
                    faults.UnionWith(Windows.Faults(root).Select(fault => $"{name}{page}: {fault}"));
            Windows.CloseAll(game);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(game.Lines.Errors);
    }
}
