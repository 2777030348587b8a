using System.Security.Cryptography;

namespace Vandor.LocalServer;

/// <summary>The content bundles as offered for download: a list with length and hash of each, and the files. They are read on the first
/// request.</summary>
public sealed class PatchFiles(string folder)
{
    readonly Lazy<(Dictionary<string, string> Files, string List, int Version)> _made = new(
        () => Make(folder),
        // PublicationOnly keeps no exception: if reading the files fails, the next request tries again.
        LazyThreadSafetyMode.PublicationOnly
    );

    readonly Lock _making = new();

    // Two requests at once would read all files twice.
    (Dictionary<string, string> Files, string List, int Version) Made
    {
        get
        {
            using var _ = _making.EnterScope();
            return _made.Value;
        }
    }

    public string List => Made.List;
    public int Version => Made.Version;

    public string? Find(string name) => Made.Files.GetValueOrDefault(name);

    static (Dictionary<string, string>, string, int) Make(string folder)
    {
        // The "resources" bundle is part of the client and isn't downloaded.
        var files = Directory.Exists(folder)
            ? Directory
                .EnumerateFiles(folder)
                .Where(path => Path.GetFileName(path) != "resources")
                .OrderBy(Turn)
                .ThenBy(path => path, StringComparer.Ordinal)
                .ToArray()
            : [];
        var sums = files
            .AsParallel()
            .AsOrdered()
            .Select(path =>
            {
                using var content = File.OpenRead(path);
                return (content.Length, Hash: Convert.ToHexStringLower(MD5.HashData(content)));
            })
            .ToArray();
        var version = 17u;
        foreach (var sum in sums)
        foreach (var letter in sum.Hash)
            version = version * 31 + letter;
        return (
            files.ToDictionary(path => Path.GetFileName(path), StringComparer.Ordinal),
            string.Concat(files.Zip(sums, (path, sum) => $"{Path.GetFileName(path)},{sum.Length},{sum.Hash}\r\n")),
            (int)(version & 0x3fffffff) + 1
        );
    }

    /// <summary>Sort order of the downloads. Tables and loading screens come first, as the client uses them during the rest of the
    /// download.</summary>
    static int Turn(string path) =>
        Path.GetFileName(path) is var name && (name == "datatable" || name.StartsWith("ui_loading", StringComparison.Ordinal)) ? 0 : 1;
}
