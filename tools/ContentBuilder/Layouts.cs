using System.Text;
using System.Globalization;

namespace Vandor.ContentBuilder;

/// <summary>Layouts go as they are: the folder's name is the bundle's, the rest of the path the asset's.</summary>
public static class LayoutFiles
{
    public static void Make(Build build)
    {
        var root = Path.Combine(build.Content, "layouts");
        foreach (var file in build.Files("layouts", "*.txt"))
        {
            var path = Path.GetRelativePath(root, file).Replace('\\', '/');
            var slash = path.IndexOf('/');
            if (slash < 0) { build.Problem(file, 0, "a layout lies in the folder of its bundle"); continue; }
            var (bundle, name) = (path[..slash], path[(slash + 1)..^4]);
            build.Bundle(bundle).Add(name == "UI/shared" ? "text" : "template", name, File.ReadAllText(file));
        }
        // The newest source's time: the same sources make the same bundles.
        var newest = Directory.EnumerateFiles(build.Content, "*", SearchOption.AllDirectories).Max(File.GetLastWriteTimeUtc);
        build.BuiltIn.Add("text", "buildinfo", newest.AddHours(9).ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture));
        build.BuiltIn.Add("bytes", "Fonts/Regular", File.ReadAllBytes(Path.Combine(build.Content, "fonts", "Pretendard-Medium.ttf")));
        build.BuiltIn.Add("bytes", "Fonts/Bold", File.ReadAllBytes(Path.Combine(build.Content, "fonts", "Pretendard-Bold.ttf")));
        foreach (var page in build.Files("pages", "*.html")) build.Page(Path.GetFileName(page), Encoding.UTF8.GetBytes(File.ReadAllText(page)));
    }
}
