namespace Vandor.Play.Tests;

public class LayoutTest
{
    /// <summary>Every node, sprite, field and operation that a layout names is there.</summary>
    [Fact]
    public void EveryLayoutStandsWithoutAComplaint()
    {
        using var game = new Game();
        foreach (var folder in Directory.GetDirectories(Game.FindUp("content/layouts")))
        foreach (var file in Directory.GetFiles(folder, "*.txt", SearchOption.AllDirectories))
        {
            var name = Path.GetRelativePath(folder, file)[..^4].Replace('\\', '/');
            if (name != "UI/shared" && !name.StartsWith("GameUIScene/", StringComparison.Ordinal))
                Assert.True(Resources.Load<SceneObject>(Path.GetFileName(folder), name) != null, name);
        }
        Assert.Empty(game.Lines.Errors);
    }
}
