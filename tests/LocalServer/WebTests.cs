/*
 * Starts a whole LocalGame on a temporary folder and calls its web server over HTTP. The tests
 * check which files it hands out, and that it still answers while hundreds of idle or
 * half-finished connections are open.
 */
using System.Net.Sockets;

namespace Vandor.LocalServer.Tests;

public sealed class WebTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("vandor-web").FullName;

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    /// <summary>
    /// The content folder is the test's own folder, so "secret" lies right beside "bundles" and a
    /// path that climbs one step would reach it.
    /// </summary>
    LocalGame Start() => new(new LocalGameOptions { DataFolder = Path.Combine(_folder, "data"), ContentFolder = _folder });

    [Fact]
    public async Task TheWebServesItsOwnFilesAndNoOthers()
    {
        Directory.CreateDirectory(Path.Combine(_folder, "bundles"));
        Directory.CreateDirectory(Path.Combine(_folder, "server"));
        File.WriteAllText(Path.Combine(_folder, "bundles", "one"), "content");
        File.WriteAllText(Path.Combine(_folder, "secret"), "never");
        using var game = Start();
        using var web = new HttpClient();
        // The list gives the name and then the size: "content" has 7 bytes.
        Assert.StartsWith("one,7,", await web.GetStringAsync(game.Web.Root + "patch/PatchList.txt"));
        Assert.Equal("content", await web.GetStringAsync(game.Web.Root + "patch/one"));
        foreach (var path in (string[])["patch/..%2Fsecret", "patch/%2e%2e/secret", "web/..%2Fsecret", "secret", "patch/"])
            Assert.Equal(404, (int)(await web.GetAsync(game.Web.Root + path)).StatusCode);
    }

    [Fact]
    public async Task SilentWebConnectionsMakeRoomForOthers()
    {
        using var game = Start();
        var silent = Enumerable.Range(0, 520).Select(_ => new TcpClient("127.0.0.1", new Uri(game.Web.Root).Port)).ToList();
        using var web = new HttpClient();
        // There are no bundles here, so the right answer is an empty list.
        Assert.Equal("", await web.GetStringAsync(game.Web.Root + "patch/PatchList.txt"));
        silent.ForEach(static client => client.Dispose());
    }

    [Fact]
    public async Task HundredsOfIncompleteRequestsDoNotBlockOthers()
    {
        using var game = Start();
        var half = new List<TcpClient>();
        for (var number = 0; number < 300; number++)
        {
            half.Add(new TcpClient("127.0.0.1", new Uri(game.Web.Root).Port));
            // Announces a body of 100 bytes but sends only one, so the server can't complete the
            // request.
            half[^1].GetStream().Write("POST /store/owned HTTP/1.1\r\nHost: here\r\nContent-Length: 100\r\n\r\n{"u8);
        }
        using var web = new HttpClient();
        Assert.Equal("", await web.GetStringAsync(game.Web.Root + "patch/PatchList.txt"));
        half.ForEach(client => client.Dispose());
    }
}
