namespace Vandor.Play.Tests;

public class LayoutTest
{
    /// <summary>Checks that every node, sprite, field and method that a layout names exists.</summary>
    [Fact]
    public void EveryLayoutLoadsWithoutAnError()
    {
        using var game = new Game();
        foreach (var folder in Directory.GetDirectories(Sources.FindUp("content/layouts")))
        {
            var files = Directory.GetFiles(folder, "*.txt", SearchOption.AllDirectories);
            // Included files may refer to nodes of the file that includes them, so they aren't loaded alone.
            var parts = files
                .SelectMany(file =>
                    File.ReadLines(file)
                        .Select(line => line.Trim().Split(' '))
                        .Where(words => words is ["include", _])
                        .Select(words => Path.GetFullPath(Path.Combine(Path.GetDirectoryName(file), words[1] + ".txt")))
                )
                .ToHashSet();
            foreach (var file in files)
            {
                var name = Path.GetRelativePath(folder, file)[..^4].Replace('\\', '/');
                if (name != "UI/shared" && !parts.Contains(Path.GetFullPath(file)))
                    Assert.True(Resources.Load<SceneObject>(Path.GetFileName(folder), name) != null, name);
            }
        }
        Assert.Empty(game.Lines.Errors);
    }

    /// <summary>A field that is too narrow shows 9999 pieces as 999.</summary>
    [Fact]
    public void AmountsOfFullStacksAreCompletelyVisible()
    {
        using var game = new Game();
        game.Enter();
        foreach (var name in (string[])["PopupCraft", "PopupItemInfo", "PopupMarketBuy", "PopupPurchaseMulti", "PopupUseSale"])
        {
            var amount = PopupUIWnd.TryGetPopupUI(name).GetAllInChildren<UIMultipleIntInput>(inactive: true).Single();
            amount.SetMinMax(1, 9999);
            amount.SetValue(9999);
            Assert.Equal((name, "9999"), (name, amount.input.Label.Text));
        }
    }

    /// <summary>The list of quests on the main screen has one short line for each goal.</summary>
    [Theory]
    [InlineData(eLanguage.en)]
    [InlineData(eLanguage.ko)]
    public void GoalsAreReadableOnTheMainScreen(eLanguage language)
    {
        using var game = new Game();
        SelectLanguageUI.Speak((int)language);
        game.Enter();
        var line = SceneObject.FindActive("MainUI_QuestNotify/txt_desc").Get<Label>();
        var small = new List<string>();
        foreach (var goal in GExcelTableMgr.QuestObjectiveTable.arrayData)
        {
            line.Text = $"{GetLanguageText(goal.Descriptions)} (0/{goal.ObjectiveValue})";
            if (line.PrintedFontSize < 12)
                small.Add(line.Text);
        }
        Assert.Empty(small);
    }
}
