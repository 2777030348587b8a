/*
 * Keeps the dependencies between the projects in order by comparing the references in the project
 * files under src with the table Rooms. A new reference therefore needs an entry there first. A
 * second test checks that the client's folders known to an analyzer exist. Both find the source
 * tree through Sources.
 */
using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Vandor.Base.Tests;

public class RoomsTests
{
    // The projects and libraries that each project may refer to.
    static readonly Dictionary<string, string[]> Rooms = new()
    {
        ["Base"] = ["SharpZipLib"],
        ["Protocol"] = ["Base", "libsodium", "ZstdSharp.Port"],
        ["GameData"] = ["Base"],
        ["Engine"] = ["Base"],
        ["Engine.Raylib"] = ["Engine", "Raylib-cs"],
        ["Client"] = ["Engine", "GameData", "Protocol", "Analyzers", "AngleSharp"],
        ["LocalServer"] = ["GameData", "Protocol", "Microsoft.Data.Sqlite", "Analyzers"],
        ["Vandor"] = ["Client", "LocalServer", "Engine.Raylib", "Microsoft.Win32.SystemEvents"],
    };

    /// <summary>
    /// The compiler fills in the path of this source file, so call it without an argument. The
    /// tests need the sources at the place where they were compiled.
    /// </summary>
    static string Sources([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(Path.GetDirectoryName(here)!, "../../src"));

    // The analyzer that keeps rules from naming windows (RoomAnalyzer) knows these folders by their names.
    [Fact]
    public void FoldersNamedByTheRoomAnalyzerExist() =>
        Assert.All(
            (string[])["Foundation", "State", "Control", "World", "UI"],
            folder => Assert.True(Directory.Exists(Path.Combine(Sources(), "Client", folder)))
        );

    [Fact]
    public void ProjectsReferOnlyToLowerOnes()
    {
        var wrong = new List<string>();
        foreach (var project in Directory.EnumerateFiles(Sources(), "*.csproj", SearchOption.AllDirectories))
        {
            var room = Path.GetFileNameWithoutExtension(project);
            foreach (
                var reference in XDocument
                    .Load(project)
                    .Descendants()
                    .Where(element => element.Name.LocalName is "ProjectReference" or "PackageReference")
            )
            {
                var name = reference.Attribute("Include")!.Value;
                // A project is referred to by its path, a package by its name:
                // "..\Base\Base.csproj" becomes "Base", while "SharpZipLib" stays. Only Windows
                // takes a backslash as a separator, hence the replacement.
                if (name.EndsWith(".csproj", StringComparison.Ordinal))
                    name = Path.GetFileNameWithoutExtension(name.Replace('\\', '/'));
                // A project missing from the table may refer to nothing.
                if (!Rooms.GetValueOrDefault(room, []).Contains(name))
                    wrong.Add($"{room} may not know {name}");
            }
        }
        Assert.Empty(wrong);
    }
}
