using System.Text;

namespace Vandor.LocalServer;

/// <summary>The content bundles as a patch server offers them: a list with length and hash, and the files.</summary>
public sealed class PatchFiles
{
    readonly Dictionary<string, string> _files = new(StringComparer.Ordinal);

    public string List { get; } = "";
    public int Version { get; }

    public PatchFiles(string folder)
    {
        var list = new StringBuilder();
        var all = 17u;
        if (Directory.Exists(folder))
            foreach (var path in Directory.EnumerateFiles(folder).OrderBy(Turn).ThenBy(path => path, StringComparer.Ordinal))
            {
                var name = Path.GetFileName(path);
                // What the program brings itself is not downloaded.
                if (name == "resources")
                    continue;
                using var content = File.OpenRead(path);
                var hash = Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(content));
                _files.Add(name, path);
                list.Append($"{name},{content.Length},{hash}\r\n");
                foreach (var letter in hash)
                    all = all * 31 + letter;
            }
        List = list.ToString();
        Version = (int)(all & 0x3fffffff) + 1;
    }

    /// <summary>Tables are read and pictures shown while the rest still comes, so they go first.</summary>
    static int Turn(string path) =>
        Path.GetFileName(path) is var name && (name == "datatable" || name.StartsWith("ui_loading", StringComparison.Ordinal)) ? 0 : 1;

    public string? Find(string name) => _files.GetValueOrDefault(name);
}
