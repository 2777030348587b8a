namespace Vandor.Play.Tests;

public class WindowsTest
{
    const int SampleEvery = 9;

    /// <summary>The long run opens every window with every sample hero. The short one uses only the guild's master. It refreshes
    /// every window, and checks the look of some.</summary>
    public static TheoryData<string, eLanguage> Cases
    {
        get
        {
            var cases = new TheoryData<string, eLanguage>();
            foreach (var hero in Long ? Heroes.Names : ["master"])
            foreach (var language in (eLanguage[])(Long ? [eLanguage.en, eLanguage.ko] : [eLanguage.ko]))
                cases.Add(hero, language);
            return cases;
        }
    }

    /// <summary>Heroes without costumes and gems can't open their popups, and a guild's master can't found another guild. The popups for
    /// members close at the first refresh if the hero has no guild.</summary>
    static bool IsFor(string window, string hero) =>
        window switch
        {
            "PopupCostumeInfo" or "PopupGemInfo" => hero is not ("new" or "alone"),
            "PopupCreateGuild" => hero != "master",
            _ when window.StartsWith("Popup") && window.Contains("Guild") => hero == "master",
            _ => true,
        };

    static bool Long => Environment.GetEnvironmentVariable("VANDOR_TEST_LONG") != null;

    [Theory]
    [MemberData(nameof(Cases))]
    public void EveryWindowIsReadableAndSurvivesRefreshes(string hero, eLanguage language)
    {
        using var game = Heroes.Wake(hero, language);
        game.SpareLine("The test shows each page for a tenth of a second, too short for answers over a bad connection.");
        var faults = new HashSet<string>();
        foreach (var (i, name) in Windows.Names.Index())
        {
            var isSample = Long || i % SampleEvery == 0;
            if (!IsFor(name, hero) || !isSample && !Windows.IsRedrawn(name))
                continue;
            if (Windows.Open(game, name, isSample ? 0.6 : 0.1).Is(out var root))
                foreach (var page in Windows.Pages(game, root, within: isSample))
                    faults.UnionWith(
                        (isSample ? Windows.Faults(root).Concat(Windows.StuckLists(game, root)) : [])
                            .Concat(Windows.Forgotten(game, root))
                            .Select(fault => $"{name}{page}: {fault}")
                    );
            else
                faults.Add($"{name} doesn't come up");
            Windows.CloseAll(game);
        }
        faults.UnionWith(game.Lines.Errors.Take(20).Select(static line => line.ToString()));
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
