using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Text;
using Vandor.Base;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>One run of the content builder: its source folder, the bundles that it makes, and the problems that it found.</summary>
public sealed class Build(string content, string output)
{
    readonly SortedDictionary<string, BundleWriter> _bundles = new(StringComparer.Ordinal);

    public string Output { get; } = output;
    public SortedDictionary<string, BundleWriter> Bundles => _bundles;

    public string Content { get; } = content;
    public ConcurrentBag<string> Problems { get; } = [];
    public int AssetCount => _bundles.Values.Sum(bundle => bundle.Count);

    /// <summary>The bundle that ships with the program, for the time before any other is downloaded.</summary>
    public BundleWriter BuiltIn => Bundle("resources");

    public BundleWriter Bundle(string name)
    {
        lock (_bundles)
        {
            if (!_bundles.TryGetValue(name, out var bundle))
                _bundles.Add(name, bundle = new BundleWriter());
            return bundle;
        }
    }

    readonly Dictionary<string, byte[]> _server = new(StringComparer.Ordinal);

    /// <summary>Files outside the bundles, by folder and name.</summary>
    public Dictionary<string, byte[]> Beside => _server;

    /// <summary>Adds everything that a separate step made in a build of its own.</summary>
    public void Take(Build part)
    {
        foreach (var problem in part.Problems)
            Problems.Add(problem);
        Sprites.UnionWith(part.Sprites);
        foreach (var (name, bundle) in part._bundles)
        foreach (var ((kind, asset), packed) in bundle.Assets)
            Bundle(name).Add(kind, asset, packed);
        foreach (var (name, content) in part._server)
            _server[name] = content;
    }

    /// <summary>Adds a file for the local server, which reads plain files instead of bundles.</summary>
    public void ForServer(string name, byte[] content) => _server["server/" + name] = content;

    /// <summary>Adds a page for the local web server.</summary>
    public void Page(string name, byte[] content) => _server["pages/" + name] = content;

    /// <summary>Saves the colours that meshes had before shade and light were baked into them: <c>tools/look</c> shows them with
    /// shade=0.</summary>
    public void ForLook(string name, IEnumerable<Mesh> meshes)
    {
        using var memory = new MemoryStream();
        using (var writer = new BinaryWriter(memory))
            foreach (var mesh in meshes)
            {
                writer.Write(mesh.Name);
                writer.Write(mesh.Painted.Length * sizeof(uint));
                writer.Write(MemoryMarshal.AsBytes<uint>(mesh.Painted));
            }
        _server["look/" + name] = PackedFile.Pack(memory.ToArray());
    }

    public void Problem(string file, int line, string what) => Problems.Add($"{Path.GetRelativePath(Content, file)}({line}): {what}");

    readonly List<(string File, int Line, string Bundle, string Name)> _needed = [];

    /// <summary>Atlas and name of each sprite, added as it is drawn.</summary>
    public HashSet<(string Atlas, string Name)> Sprites { get; } = [];

    /// <summary>Writes out/content/look/sprites.txt, in which colleagues can look up sprites.</summary>
    public void ListSprites() =>
        _server["look/sprites.txt"] = Encoding.UTF8.GetBytes(
            string.Concat(Sprites.Select(static sprite => $"{sprite.Atlas}/{sprite.Name}\n").Order(StringComparer.Ordinal))
        );

    /// <summary>The keys by which the client plays sounds.</summary>
    public HashSet<string> Sounds { get; } = [];

    /// <summary>The text of each layout by its path, with its includes inserted.</summary>
    public Dictionary<string, string> Layouts { get; } = [];

    /// <summary>The names of all nodes in all layouts.</summary>
    public HashSet<string> Nodes { get; } = [];

    readonly List<(string File, int Line, string Path)> _neededNodes = [];

    /// <summary>Remembers a path of widgets, to check that a layout has a node for each name in it.</summary>
    public void NeedsNodes(string file, int line, string path) => _neededNodes.Add((file, line, path));

    public void NeedsAsset(string file, int line, string bundle, string name) => _needed.Add((file, line, bundle, name));

    /// <summary>Remembers a sprite to check. A name that ends in "*" stands for any sprite that begins so; an empty atlas stands for any
    /// atlas.</summary>
    public void NeedsSprite(string file, int line, string atlas, string name) => _needed.Add((file, line, atlas, name));

    /// <summary>Reports all nodes, assets and sprites that a source names but nothing made.</summary>
    public void CheckNeeds()
    {
        foreach (var (file, line, path) in _neededNodes)
        foreach (var node in path.Split('/'))
            if (!Nodes.Contains(node))
                Problem(file, line, $"no layout has a node '{node}': correct the name here or in the layout");
        foreach (var (file, line, place, name) in _needed)
            if (
                !Sprites.Contains((place, name))
                && !(
                    place.Length == 0
                    && Sprites.Any(sprite =>
                        name[^1] == '*' ? sprite.Name.StartsWith(name[..^1], StringComparison.Ordinal) : sprite.Name == name
                    )
                )
                && !FormsOf(place).Any(bundle => bundle.Has(name))
            )
                Problem(file, line, $"there is no '{name}' in {(place.Length == 0 ? "any atlas" : place)}");
    }

    /// <summary>The bundle of this name, or its variants for the languages.</summary>
    IEnumerable<BundleWriter> FormsOf(string bundle) =>
        _bundles
            .Where(entry => entry.Key == bundle || entry.Key.StartsWith(bundle + ".", StringComparison.Ordinal))
            .Select(entry => entry.Value);

    public IEnumerable<string> Files(string folder, string pattern) =>
        Directory.Exists(Path.Combine(Content, folder))
            ? Directory.EnumerateFiles(Path.Combine(Content, folder), pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            : [];

    public void Save()
    {
        Directory.CreateDirectory(Output);
        foreach (var old in Directory.EnumerateFiles(Output))
            if (!_bundles.ContainsKey(Path.GetFileName(old)))
                File.Delete(old);
        foreach (var (name, bundle) in _bundles)
            bundle.Save(Path.Combine(Output, name));
        foreach (var folder in (string[])["server", "pages", "look"])
        {
            var path = Path.Combine(Output, "..", folder);
            Directory.CreateDirectory(path);
            foreach (var old in Directory.EnumerateFiles(path))
                if (!_server.ContainsKey(folder + "/" + Path.GetFileName(old)))
                    File.Delete(old);
        }
        foreach (var (name, content) in _server)
            File.WriteAllBytes(Path.Combine(Output, "..", name), content);
    }
}
