namespace Vandor.Play.Tests;

public class LayoutTest
{
    /// <summary>Every node, sprite, field and operation that a layout names is there.</summary>
    [Fact]
    public void EveryLayoutStandsWithoutAComplaint()
    {
        using var game = new Game();
        foreach (var folder in Directory.GetDirectories(Game.FindUp("content/layouts")))
        {
            var files = Directory.GetFiles(folder, "*.txt", SearchOption.AllDirectories);
            // What others include may lean on what is around it there.
            var parts = files
                .SelectMany(File.ReadLines)
                .Select(line => line.Trim().Split(' '))
                .Where(words => words is ["include", _])
                .Select(words => words[1])
                .ToHashSet();
            foreach (var file in files)
            {
                var name = Path.GetRelativePath(folder, file)[..^4].Replace('\\', '/');
                if (name != "UI/shared" && !name.StartsWith("GameUIScene/", StringComparison.Ordinal) && !parts.Contains(name))
                    Assert.True(Resources.Load<SceneObject>(Path.GetFileName(folder), name) != null, name);
            }
        }
        Assert.Empty(game.Lines.Errors);
    }
}
