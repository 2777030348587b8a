using Vandor.GameData;

namespace Vandor.ContentBuilder;

/// <summary>The people of the server's own: the file goes to it as it is, once it has been read without a fault.</summary>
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
