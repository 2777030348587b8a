using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>Checks people.txt, which describes the bots, and passes it to the local server unchanged.</summary>
public static class People
{
    public static void Make(Build build)
    {
        var path = Path.Combine(build.Content, "people.txt");
        if (!File.Exists(path))
            return;
        Inhabitants.Read(File.ReadAllText(path), (line, what) => build.Problem(path, line, what));
        build.ForServer("people", File.ReadAllBytes(path));
    }
}
