using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Packs the layouts as text, with their includes inserted. The folder is the bundle's name, the rest of the path the
/// asset's.</summary>
public static class LayoutFiles
{
    public static void Make(Build build)
    {
        var root = Path.Combine(build.Content, "layouts");
        var included = new HashSet<string>(StringComparer.Ordinal);
        var layouts = build.Files("layouts", "*.txt").Select(file => (File: file, Text: Read(build, root, file, "", included))).ToList();
        foreach (var (file, text) in layouts)
        {
            foreach (var line in text.Split('\n'))
                build.Nodes.UnionWith(
                    line.Split(' ', StringSplitOptions.RemoveEmptyEntries).Take(3).Where(static word => !word.Contains('='))
                );
            if (included.Contains(Path.GetFullPath(file)))
                continue;
            var path = Path.GetRelativePath(root, file).Replace('\\', '/');
            var slash = path.IndexOf('/');
            if (slash < 0)
            {
                build.Problem(file, 0, "a layout must be in a folder that is named like its bundle");
                continue;
            }
            var (bundle, name) = (path[..slash], path[(slash + 1)..^4]);
            build.Layouts.Add(path, text);
            build.Bundle(bundle).Add(name == "UI/shared" ? "text" : "template", name, text);
        }
        // Subtitles lie next to their film.
        foreach (var file in build.Files("layouts/resources", "*.smi"))
            build.BuiltIn.Add(
                "text",
                Path.GetRelativePath(Path.Combine(root, "resources"), file).Replace('\\', '/')[..^4],
                File.ReadAllText(file)
            );
        // The build's date is that of its newest source, so the same sources make the same bundles.
        var newest = Directory.EnumerateFiles(build.Content, "*", SearchOption.AllDirectories).Max(File.GetLastWriteTimeUtc);
        build.BuiltIn.Add("text", "buildinfo", newest.AddHours(9).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture));
        build.BuiltIn.Add("bytes", "Fonts/Regular", File.ReadAllBytes(Path.Combine(build.Content, "fonts", "Pretendard-Medium.ttf")));
        build.BuiltIn.Add("bytes", "Fonts/Bold", File.ReadAllBytes(Path.Combine(build.Content, "fonts", "Pretendard-Bold.ttf")));
        FontSheet.Make(build);
        PointerPicture.Make(build);
        foreach (var page in build.Files("pages", "*.html"))
            build.Page(Path.GetFileName(page), Encoding.UTF8.GetBytes(File.ReadAllText(page)));
    }

    /// <summary>Parses each layout with the client's own reader, after its sprites and models are packed, and reports its
    /// complaints.</summary>
    public static void Check(Build build)
    {
        // Complaints, with the layout that was being parsed. A mistake in a shared part names that part's line, so many layouts may report
        // the same one.
        var wrong = new ConcurrentDictionary<string, string>();
        void Hear(string complaint) =>
            wrong.AddOrUpdate(
                complaint,
                static (_, now) => now,
                static (_, known, now) => string.CompareOrdinal(known, now) < 0 ? known : now,
                _reads ?? ""
            );
        ComponentTypes.Add(typeof(Client.LoginUI).Assembly);
        Resources.ContentFolder = Path.Combine(build.Output, "..");
        Resources.VariantOf = static _ => "en";
        Layouts.Complained += Hear;
        _reads = Shared;
        Layouts.AddShared(build.Layouts[Shared], Shared);
        Parallel.ForEach(
            build.Layouts.Where(static layout => layout.Key != Shared),
            static layout => Layouts.Parse(layout.Value, _reads = layout.Key)
        );
        Layouts.Complained -= Hear;
        foreach (var (complaint, read) in wrong)
        {
            var source = complaint[..complaint.IndexOf('(')];
            // A template that was loaded from a bundle on the way is checked as a file of its own.
            if (source.Contains('|'))
                continue;
            var user = source == read ? "" : $", used in {read}";
            var choice = complaint.Contains(" has no sprite ", StringComparison.Ordinal)
                ? "; out/content/look/sprites.txt lists those that exist"
                : "";
            build.Problems.Add($"layouts/{complaint}{user}{choice}");
        }
    }

    const string Shared = "resources/UI/shared.txt";

    [ThreadStatic]
    static string? _reads;

    /// <summary>Reads a layout and replaces each "include FILE" by that file's lines, at the same indentation. FILE is relative to the
    /// layout.</summary>
    static string Read(Build build, string root, string file, string indent, HashSet<string> included)
    {
        var text = new StringBuilder();
        var (name, number) = (Path.GetRelativePath(root, file).Replace('\\', '/'), 0);
        foreach (var line in File.ReadLines(file))
        {
            number++;
            var words = line.TrimStart();
            if (!words.StartsWith("include ", StringComparison.Ordinal))
            {
                text.Append(indent).Append(line).Append('\n');
                continue;
            }
            var part = Path.GetFullPath(Path.Combine(Path.GetDirectoryName(file)!, words[8..].Trim() + ".txt"));
            if (!File.Exists(part) || indent.Length > 99)
            {
                build.Problem(file, number, $"'{words}': there is no such file, or it includes itself");
                continue;
            }
            included.Add(part);
            text.Append($"#from {Path.GetRelativePath(root, part).Replace('\\', '/')} 1\n")
                .Append(Read(build, root, part, indent + line[..^words.Length], included))
                .Append($"#from {name} {number + 1}\n");
        }
        return text.ToString();
    }
}
