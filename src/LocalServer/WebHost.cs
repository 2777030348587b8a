/*
 * Serves the gate's answer, patch files and pages through an HttpListener on a loopback port, and
 * builds the list of patch files. The constructor finds a port and starts Serve, which loops until
 * the listener is closed and hands each request to Answer on a pool thread. Answer picks the
 * content by path and writes it in full before the response is disposed of. PatchFiles does its
 * reading and hashing once, in its constructor, and afterwards only looks names up.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using System.Text.Json;

namespace Vandor.LocalServer;

/// <summary>The web side: the gate's answer, the patch files and the pages about terms. Reachable from this machine only.</summary>
public sealed class WebHost : IDisposable
{
    readonly HttpListener _listener;
    readonly LocalGame _game;

    public string Root { get; }

    public WebHost(LocalGame game)
    {
        _game = game;
        (_listener, Root) = Listen();
        // Started last, since a request may arrive at once and the gate's answer needs Root. The
        // task isn't awaited; it ends when Dispose closes the listener.
        _ = Serve();
    }

    // This kind of listener can't ask for any free port, and one that was free a moment ago may be taken.
    static (HttpListener, string) Listen()
    {
        // If another program takes the port between probe and start, a new port is tried. On the
        // tenth failure the filter no longer matches, and the exception leaves the constructor.
        for (var attempt = 1; ; attempt++)
        {
            using var probe = new TcpListener(IPAddress.Loopback, 0);
            probe.Start();
            var root = $"http://{probe.LocalEndpoint}/";
            // The probe has to let go of the port before the listener can take it.
            probe.Stop();
            var listener = new HttpListener { Prefixes = { root } };
            try
            {
                listener.Start();
                return (listener, root);
            }
            catch (HttpListenerException) when (attempt < 10) { }
        }
    }

    async Task Serve()
    {
        while (_listener.IsListening)
        {
            HttpListenerContext request;
            try
            {
                request = await _listener.GetContextAsync();
            }
            catch (Exception error) when (error is HttpListenerException or ObjectDisposedException)
            {
                // Closing the listener makes the pending wait throw, which is the normal end of
                // this loop.
                return;
            }
            // Not awaited, so that a long download doesn't keep the next request waiting.
            _ = Task.Run(() => Answer(request));
        }
    }

    void Answer(HttpListenerContext request)
    {
        // Disposing of the response is what finishes it, on every way out: after a page, a 404 or
        // a logged exception.
        using var response = request.Response;
        try
        {
            // This path has no query and is still escaped, which is why the name of a patch file
            // is unescaped below.
            var path = request.Request.Url!.AbsolutePath;
            switch (path)
            {
                case "/gate/GateService":
                    // Gate returns readable JSON; it is encrypted here and wrapped as the single
                    // field "data".
                    Text(response, JsonSerializer.Serialize(new { data = _game.Cipher.Close(Gate(request.Request)) }), "application/json");
                    break;
                case "/getconfig/pubvendors":
                    Text(response, """{"is_request_in_eea_or_unknown": false}""", "application/json");
                    break;
                case "/patch/PatchList.txt":
                    Text(response, _game.Patches.List, "text/plain");
                    break;
                default:
                    // Index 7 is the length of "/patch/". The rest is looked up among the listed
                    // names and not on disk, so a name that isn't in the list gives null and ends
                    // as 404.
                    var file = path.StartsWith("/patch/", StringComparison.Ordinal)
                        ? _game.Patches.Find(Uri.UnescapeDataString(path[7..]))
                        : FindPage(path, request.Request.UserLanguages);
                    if (file is null)
                    {
                        response.StatusCode = 404;
                        break;
                    }
                    using (var content = File.OpenRead(file))
                    {
                        response.ContentType = file.EndsWith(".html", StringComparison.Ordinal)
                            ? "text/html; charset=utf-8"
                            : "application/octet-stream";
                        // Has to be set before the first byte is written, because the headers go
                        // out with it. The copy then runs in pieces, without loading a whole
                        // bundle into memory.
                        response.ContentLength64 = content.Length;
                        content.CopyTo(response.OutputStream);
                    }
                    break;
            }
        }
        catch (Exception error) when (error is IOException or HttpListenerException or FormatException or InvalidOperationException)
        {
            // Also reached when the client leaves in the middle of a download; the server goes on
            // with other requests.
            Log.Warning("[server] a web request failed: " + error.Message);
        }
    }

    static void Text(HttpListenerResponse response, string text, string type)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        response.ContentType = type + "; charset=utf-8";
        // Counts bytes, not characters: a Korean syllable takes three bytes in UTF-8, so
        // text.Length would be too small.
        response.ContentLength64 = bytes.Length;
        response.OutputStream.Write(bytes);
    }

    // Only names of the pages themselves, never a way out of their folder.
    string? FindPage(string path, string[]? languages)
    {
        var name = Path.GetFileName(path);
        // For a reader whose first language is Korean, "/web/Terms_Global.html" is tried as
        // "/web/Terms_KR.html" first. The inner call gets no languages, so it can't recurse again,
        // and its null leads back to the page asked for.
        if (
            languages is [var first, ..]
            && first.StartsWith("ko", StringComparison.Ordinal)
            && FindPage(path.Replace("_Global.", "_KR."), null) is { } translated
        )
            return translated;
        var file = Path.Combine(_game.Options.ContentFolder, "pages", name);
        // The comparison lets through only names directly under "/web/": for "/web/a/b.html" the
        // name is "b.html", and the two differ.
        return path == "/web/" + name && File.Exists(file) ? file : null;
    }

    /// <summary>
    /// Builds the gate's answer as plain JSON. A question that can't be decrypted or parsed is
    /// logged and still answered, with an empty version.
    /// </summary>
    string Gate(HttpListenerRequest request)
    {
        var version = "";
        try
        {
            // Plus signs arrive as spaces from those who don't escape them.
            var question = _game.Cipher.Open((request.QueryString["data"] ?? "").Replace(' ', '+'));
            using var asked = JsonDocument.Parse(question);
            version = asked.RootElement.TryGetProperty("version", out var told) ? told.ToString() : "";
        }
        catch (Exception error) when (error is JsonException or FormatException or System.Security.Cryptography.CryptographicException)
        {
            Log.Warning("[server] the gate was asked something unreadable");
        }
        // The state is 0 during maintenance and 1 when open. The list of versions holds just the
        // one that the client named, so it finds its own there.
        return JsonSerializer.Serialize(
            new
            {
                service = "live",
                info = new
                {
                    login_server_ip = "127.0.0.1",
                    login_server_port = _game.Login.Port,
                    login_server_proxy_ip = "",
                    login_server_proxy_port = 0,
                    maintance = new
                    {
                        server_state = _game.Options.Maintenance ? 0 : 1,
                        server_state_text = new
                        {
                            en = "The servers are being looked after. Please come back a little later.",
                            kr = "서버를 점검하고 있습니다. 잠시 후 다시 접속해 주세요.",
                        },
                        server_state_time_begin = "",
                        server_state_time_end = "",
                        server_state_utc = 9,
                    },
                    patch_version = _game.Patches.Version,
                    path_aweb = Root + "web/",
                    path_bundle = Root + "patch/",
                    version = new[] { version },
                },
                serviceNationExcept = Array.Empty<string>(),
            }
        );
    }

    /// <summary>
    /// Also ends Serve, whose pending wait then throws.
    /// </summary>
    public void Dispose() => _listener.Close();
}

/// <summary>The content bundles as a patch server offers them: a list with length and hash, and the files.</summary>
public sealed class PatchFiles
{
    /// <summary>
    /// Full path by bare file name, compared by exact case.
    /// </summary>
    readonly Dictionary<string, string> _files = new(StringComparer.Ordinal);

    public string List { get; } = "";
    public int Version { get; }

    /// <summary>
    /// Reads every offered file to hash it, so the time this takes grows with the folder. A missing
    /// folder isn't an error: the list stays empty and the version is 17 + 1 = 18.
    /// </summary>
    public PatchFiles(string folder)
    {
        var list = new StringBuilder();
        var all = 17u;
        // The fixed order matters, as the version below depends on the sequence of the hashes and
        // must come out the same for the same files.
        if (Directory.Exists(folder))
            foreach (var path in Directory.EnumerateFiles(folder).Order(StringComparer.Ordinal))
            {
                var name = Path.GetFileName(path);
                // What the program brings itself is not downloaded.
                if (name == "resources")
                    continue;
                using var content = File.OpenRead(path);
                var hash = Convert.ToHexStringLower(System.Security.Cryptography.MD5.HashData(content));
                _files.Add(name, path);
                // One line for each file: name, length in bytes and MD5 in lower-case hex.
                list.Append($"{name},{content.Length},{hash}\r\n");
                // Feeds the letters of each hash into a running 32-bit number that wraps when it
                // overflows. If the first letter is "a" (97), 17 becomes 17 * 31 + 97 = 624.
                foreach (var letter in hash)
                    all = all * 31 + letter;
            }
        List = list.ToString();
        // The mask keeps 30 bits, so the version lies between 1 and 1073741824: it is never zero
        // or negative.
        Version = (int)(all & 0x3fffffff) + 1;
    }

    /// <summary>
    /// Null for a name that isn't in the list, which includes "resources".
    /// </summary>
    public string? Find(string name) => _files.GetValueOrDefault(name);
}
