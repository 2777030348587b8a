/*
 * Searches the client's source for names of effects in vfx_common and reports those that the
 * content builder doesn't make. The effects are made first, then each name found is noted as
 * needed, and CheckNeeds compares the two.
 */
using System.Text.RegularExpressions;

namespace Vandor.ContentBuilder.Tests;

public class EffectsTests
{
    /// <summary>The game ignores missing effects silently, so only this test finds a wrong name.</summary>
    [Fact]
    public void EveryEffectNamedInCodeExists()
    {
        var root = AppContext.BaseDirectory;
        // Climbs from the test's output folder to the one with the solution. Without a solution
        // above it, the loop ends in an exception at the root.
        while (!File.Exists(Path.Combine(root, "Vandor.slnx")))
            root = Path.GetDirectoryName(root)!;
        var build = new Build(root, Path.Combine(root, "out"));
        Effects.Make(build);
        var asked = 0;
        // The pattern accepts "vfx_common|hits/spark" as well as "vfx_common", "hits/spark", and
        // takes the last part, spark. Names put together at run time aren't found.
        foreach (var file in Directory.EnumerateFiles(Path.Combine(root, "src", "Client"), "*.cs", SearchOption.AllDirectories))
        foreach (var (number, line) in File.ReadLines(file).Index())
        foreach (Match name in Regex.Matches(line, "(?:\"vfx_common\\||\"vfx_common\", \")(?:\\w+/)*(\\w+)[\"|]"))
        {
            build.NeedsAsset(file, number + 1, "vfx_common", name.Groups[1].Value);
            asked++;
        }
        build.CheckNeeds();
        // Without this, a pattern that no longer matches anything would let the test pass.
        Assert.NotEqual(0, asked);
        Assert.Empty(build.Problems);
    }
}
