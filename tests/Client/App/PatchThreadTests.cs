/*
 * Tests the download of patch files against a small web server inside the test. The constructor
 * starts the server, which answers from _files and notes each requested name in _asked. Fetch
 * takes a patch list through comparison and download and returns when the background work has
 * ended. The tests change _files, the list or the files on disk between two fetches and then look
 * at what was requested and what lies in the folder.
 */
using System.Net;

namespace Vandor.Client.Tests;

public sealed class PatchThreadTests : ClientTest
{
    readonly HttpListener _server = new();
    readonly Dictionary<string, byte[]> _files = new() { ["one.mp4"] = new byte[1000], ["two.mp4"] = new byte[2000] };
    readonly List<string> _asked = [];
    readonly string _address = "http://127.0.0.1:" + FreePort() + "/";

    static string Folder => Path.Combine(Device.DataFolder, "bundles");

    /// <summary>
    /// Each line has name, size and checksum. The letters a and b are no MD5 values, yet downloads
    /// listed with them are expected to succeed.
    /// </summary>
    const string List = "one.mp4,1000,a\ntwo.mp4,2000,b";

    public PatchThreadTests()
    {
        _server.Prefixes.Add(_address);
        _server.Start();
        // Answers one request after the other; a name that isn't in _files gets 404. Stopping the
        // listener ends the loop.
        _ = Task.Run(async () =>
        {
            while (_server.IsListening)
            {
                var request = await _server.GetContextAsync();
                var name = request.Request.Url!.AbsolutePath[1..];
                lock (_asked)
                    _asked.Add(name);
                if (_files.TryGetValue(name, out var file))
                    request.Response.OutputStream.Write(file);
                else
                    request.Response.StatusCode = 404;
                request.Response.Close();
            }
        });
    }

    /// <summary>
    /// Port 0 lets the system choose a free port. The socket is closed on return, so that the
    /// server can use the number.
    /// </summary>
    static int FreePort()
    {
        using var socket = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        return ((IPEndPoint)socket.LocalEndpoint).Port;
    }

    /// <summary>
    /// The list must be valid. If nothing is missing, the comparison alone sets Done and no
    /// download starts. Otherwise the result is either done or has an error, and the caller
    /// disposes it.
    /// </summary>
    PatchThread Fetch(string list)
    {
        var patch = new PatchThread(_address, 1, Folder) { PauseMs = 1 };
        Assert.True(patch.Compare(list));
        if (patch.Done)
            return patch;
        patch.Start();
        Rest();
        Assert.True(patch.Done || patch.Error.Length > 0);
        return patch;
    }

    [Fact]
    public void A_damaged_download_is_fetched_again()
    {
        var list = $"one.mp4,1000,{Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(_files["one.mp4"]))}";
        using (Fetch(list)) { }
        var path = Path.Combine(Folder, "one.mp4");
        var content = File.ReadAllBytes(path);
        // The size stays at 1000 bytes, so only the checksum can show the damage.
        content[500]++;
        File.WriteAllBytes(path, content);
        Finish(PatchThread.CheckDownloads(Folder));
        using (var patch = Fetch(list))
            Assert.Single(patch.mPatchList);
        Assert.Equal(_files["one.mp4"], File.ReadAllBytes(path));

        // Runs a routine to its end, including the routines that it yields, each before the outer
        // one goes on.
        static void Finish(System.Collections.IEnumerator routine)
        {
            while (routine.MoveNext())
                if (routine.Current is System.Collections.IEnumerator inner)
                    Finish(inner);
        }
    }

    /// <summary>
    /// The cases are an empty list, names that contain a path, a negative size, two sizes whose sum
    /// overflows a long, and a bad line after a good one. The last shows that the whole list is
    /// judged before files are deleted.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("../x,1,a")]
    [InlineData("a/b,1,a")]
    [InlineData("one.mp4,-1,a")]
    [InlineData("one.mp4,9223372036854775807,a\ntwo.mp4,9223372036854775807,b")]
    [InlineData("one.mp4,1,a\nnonsense")]
    public void An_invalid_patch_list_changes_no_files(string list)
    {
        using (Fetch(List)) { }
        using var patch = new PatchThread(_address, 1, Folder);
        Assert.False(patch.Compare(list));
        Assert.True(patch.IsListWrong);
        Assert.Equal(["one.mp4", "two.mp4"], Directory.GetFiles(Folder).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void Complete_files_are_not_fetched_again()
    {
        // The server now answers 404 for the second file, but the first must be kept.
        _files.Remove("two.mp4", out var two);
        using (var cut = Fetch(List))
            Assert.NotEqual("", cut.Error);
        Assert.Equal(["one.mp4"], Directory.GetFiles(Folder).Select(Path.GetFileName));

        // The second file is incomplete at first.
        _files["two.mp4"] = new byte[5];
        using (var cut = Fetch(List))
            Assert.Contains("incomplete", cut.Error);
        _files["two.mp4"] = two!;
        // Forgets the earlier requests, so that the list below shows only those of the next fetch.
        // The total is 2000 and not 3000, since the complete file doesn't count.
        _asked.Clear();
        using (var rest = Fetch(List))
            Assert.Equal(("", 2000), (rest.Error, rest.mTotalSize));
        Assert.Equal(["two.mp4"], _asked);
        using (var nothing = Fetch(List))
            Assert.True(nothing.Done);
        // Files that are no longer in the list are deleted.
        using (Fetch("two.mp4,2000,b")) { }
        Assert.Equal(["two.mp4"], Directory.GetFiles(Folder).Select(Path.GetFileName));
    }

    [Fact]
    public void A_file_with_a_wrong_checksum_does_not_replace_the_old_one()
    {
        using (Fetch(List)) { }
        // The size still fits, so the download is refused for its checksum only.
        _files["one.mp4"][3] = 7;
        using var other = Fetch($"one.mp4,1000,{new string('c', 32)}");
        Assert.Contains("hash", other.Error);
        Assert.Equal(new byte[1000], File.ReadAllBytes(Path.Combine(Folder, "one.mp4")));
        Assert.Empty(Directory.GetFiles(Folder, "*.part"));
    }

    public override void Dispose()
    {
        _server.Stop();
        base.Dispose();
    }
}
