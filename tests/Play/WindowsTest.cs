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

    /// <summary>Who has no costume and no gem can't look at one, and a guild's master founds no other.</summary>
    static bool IsFor(string window, string hero) =>
        window switch
        {
            "PopupCostumeInfo" or "PopupGemInfo" => hero is not ("new" or "alone"),
            "PopupCreateGuild" => hero != "master",
            _ => true,
        };

    /// <summary>A page asks when it opens and when its own records change, not because something else has it drawn anew.</summary>
    static IEnumerable<string> Asked(Game game, SceneObject root)
    {
        game.Settle(0.3);
        Records.Changed(eRecord.Hero | eRecord.Missions | eRecord.Friends);
        Redraw.Run();
        if (root.ActiveInHierarchy && Unanswered.Types.Any())
            yield return $"asks the server for nothing new ({string.Join(", ", Unanswered.Types)})";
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
                    faults.UnionWith(
                        Windows
                            .Faults(root)
                            .Concat(Windows.StuckLists(game, root))
                            .Concat(Windows.Forgotten(game, root))
                            .Concat(Asked(game, root))
                            .Select(fault => $"{name}{page}: {fault}")
                    );
            else if (IsFor(name, hero))
                faults.Add($"{name} doesn't come up");
            Windows.CloseAll(game);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.Empty(game.Lines.Errors);
    }
}
