/*
 * Runs a build step on a background task, or loads the result that an earlier run stored for it.
 * Make hashes the step's code and sources into a stamp and looks in the folder for a file named
 * after the step and that stamp. If it exists, Read turns it back into a build; otherwise the step
 * fills a new build, which Keep stores through Write. Changed input gives another name, so an
 * outdated result is simply not found.
 */
using System.Security.Cryptography;
using System.Text;
using Vandor.Engine;

namespace Vandor.ContentBuilder;

/// <summary>Cache for slow build steps. A step's result is reused by later runs as long as its sources and its code are
/// unchanged.</summary>
public sealed class Kept(Build build, string folder)
{
    /// <summary>
    /// Make raises the first on its caller's thread, without a lock, so calls of Make must not
    /// overlap. The second is raised inside the tasks, hence the Interlocked calls.
    /// </summary>
    int _steps,
        _done;

    /// <summary>Runs a step, or reads its cached result. Each step fills a build of its own, so all can run in parallel. <paramref
    /// name="code"/> names the folders and files of the step's code.</summary>
    public Task<Build> Make(string name, IEnumerable<string> code, IEnumerable<string> sources, Action<Build> step)
    {
        _steps++;
        return Task.Run(() =>
        {
            // The first 16 hex digits of the stamp go into the name.
            var path = Path.Combine(folder, $"{name}-{Stamp([.. code.Append(Format).SelectMany(Code), .. sources])[..16]}");
            if (File.Exists(path))
            {
                using var input = new BinaryReader(new MemoryStream(File.ReadAllBytes(path)), Encoding.UTF8);
                Interlocked.Increment(ref _done);
                return Read(input);
            }
            var part = new Build(build.Content, build.Output);
            step(part);
            // Problems are not stored in the file, so a step that has some must run again next
            // time to report them again.
            if (part.Problems.IsEmpty)
                Keep(name, path, part);
            // All steps together can take minutes, so progress is shown.
            Console.Error.WriteLine($"  {Interlocked.Increment(ref _done)} of {_steps}: {name}");
            return part;
        });
    }

    /// <summary>
    /// Goes into every stamp, so that after a change to Write or Read here no file in the former
    /// layout is read.
    /// </summary>
    const string Format = "tools/ContentBuilder/Kept.cs";

    /// <summary>
    /// A path ending in .cs is one file, another is a folder. Both start from the parent of the
    /// content folder.
    /// </summary>
    IEnumerable<string> Code(string part) =>
        part.EndsWith(".cs", StringComparison.Ordinal) ? [Path.Combine(build.Content, "..", part)] : build.Files("../" + part, "*.cs");

    void Keep(string name, string path, Build part)
    {
        // Leaves the 11 most recently written results of the step, so that the new one makes 12.
        const int most = 12;
        Directory.CreateDirectory(folder);
        foreach (var old in new DirectoryInfo(folder).GetFiles(name + "-*").OrderByDescending(file => file.LastWriteTimeUtc).Skip(most - 1))
            old.Delete();
        // Written to a temporary file first, because two runs may write the same result at once.
        var written = Path.Combine(folder, Path.GetRandomFileName());
        using (var output = new BinaryWriter(File.Create(written), Encoding.UTF8))
            Write(output, part);
        // Make takes an existing file for a complete one, so the name is given only after the
        // stream is closed.
        File.Move(written, path, overwrite: true);
    }

    /// <summary>
    /// Hashes contents in the given order. A missing file adds its path instead, so the stamp
    /// changes once it appears.
    /// </summary>
    static string Stamp(IEnumerable<string> files)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var file in files)
            if (!File.Exists(file))
                hash.AppendData(Encoding.UTF8.GetBytes(file));
            else if (!file.Contains("/obj/", StringComparison.Ordinal) && !file.Contains("\\obj\\", StringComparison.Ordinal))
                hash.AppendData(File.ReadAllBytes(file));
        return Convert.ToHexStringLower(hash.GetHashAndReset());
    }

    /// <summary>
    /// Read must take the same fields in the same order, with each count before its items.
    /// </summary>
    static void Write(BinaryWriter output, Build part)
    {
        output.Write(part.Sprites.Count);
        foreach (var (atlas, name) in part.Sprites)
        {
            output.Write(atlas);
            output.Write(name);
        }
        output.Write(part.Bundles.Count);
        foreach (var (name, bundle) in part.Bundles)
        {
            output.Write(name);
            output.Write(bundle.Assets.Count);
            foreach (var ((kind, asset), packed) in bundle.Assets)
            {
                output.Write(kind);
                output.Write(asset);
                output.Write(packed.Length);
                output.Write(packed.Bytes.Length);
                output.Write(packed.Bytes);
            }
        }
        output.Write(part.Beside.Count);
        foreach (var (name, content) in part.Beside)
        {
            output.Write(name);
            output.Write(content.Length);
            output.Write(content);
        }
    }

    Build Read(BinaryReader input)
    {
        var part = new Build(build.Content, build.Output);
        for (var left = input.ReadInt32(); left > 0; left--)
            part.Sprites.Add((input.ReadString(), input.ReadString()));
        for (var bundles = input.ReadInt32(); bundles > 0; bundles--)
        {
            var bundle = part.Bundle(input.ReadString());
            for (var left = input.ReadInt32(); left > 0; left--)
            {
                var (kind, asset, length) = (input.ReadString(), input.ReadString(), input.ReadInt32());
                // The number of stored bytes comes just before them and is separate from the
                // length read above, which is handed to the asset as it is.
                bundle.Add(kind, asset, new PackedAsset(input.ReadBytes(input.ReadInt32()), length));
            }
        }
        for (var left = input.ReadInt32(); left > 0; left--)
            part.Beside[input.ReadString()] = input.ReadBytes(input.ReadInt32());
        return part;
    }
}
