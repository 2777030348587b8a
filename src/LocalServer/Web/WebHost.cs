using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vandor.LocalServer;

/// <summary>The web side: the gate's answer, the patch files, the pages about terms and the maker's account service. Reachable from this machine only.</summary>
public sealed class WebHost : IDisposable
{
    const int LongestRequest = 16 << 10;

    readonly HttpListener _listener;
    readonly LocalGame _game;
    readonly Gate _gate;
    readonly MemberPages _members;

    public string Root { get; }

    public WebHost(LocalGame game)
    {
        _game = game;
        (_listener, Root) = Listen();
        (_gate, _members) = (new Gate(game, Root), new MemberPages(game));
        _ = Serve();
    }

    // This kind of listener can't ask for any free port, and one that was free a moment ago may be taken.
    static (HttpListener, string) Listen()
    {
        for (var attempt = 1; ; attempt++)
        {
            using var probe = new TcpListener(IPAddress.Loopback, 0);
            probe.Start();
            var root = $"http://{probe.LocalEndpoint}/";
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
                return;
            }
            _ = Task.Run(() => Answer(request));
        }
    }

    void Answer(HttpListenerContext request)
    {
        using var response = request.Response;
        try
        {
            var path = request.Request.Url!.AbsolutePath;
            switch (path)
            {
                case "/gate/GateService":
                    if (_gate.Answer(request.Request.Url.Query) is { } answer)
                        Text(response, answer, "application/json");
                    else
                        response.StatusCode = 400;
                    break;
                case "/getconfig/pubvendors":
                    var asks = _game.Options.AsksConsent ? "true" : "false";
                    Text(response, $$"""{"is_request_in_eea_or_unknown": {{asks}}}""", "application/json");
                    break;
                case "/patch/PatchList.txt":
                    Text(response, _game.Patches.List, "text/plain");
                    break;
                default:
                    var body = request.Request.HttpMethod == "POST" ? Body(request.Request) : null;
                    if (_game.Store.Answer(path, body) is { } sold)
                    {
                        Text(response, sold, "application/json");
                        break;
                    }
                    if (_members.Answer(path, body) is var (text, type))
                    {
                        Text(response, text, type);
                        break;
                    }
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
                        response.ContentLength64 = content.Length;
                        content.CopyTo(response.OutputStream);
                    }
                    break;
            }
        }
        catch (InvalidDataException)
        {
            response.StatusCode = 413;
        }
        catch (Exception error) when (error is IOException or HttpListenerException or FormatException or InvalidOperationException)
        {
            Log.Warning("[server] a web request failed: " + error.Message);
        }
    }

    static string Body(HttpListenerRequest request)
    {
        var bytes = new byte[LongestRequest + 1];
        var length = request.InputStream.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false);
        return length > LongestRequest ? throw new InvalidDataException() : Encoding.UTF8.GetString(bytes, 0, length);
    }

    void Text(HttpListenerResponse response, string text, string type)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        response.ContentType = type + "; charset=utf-8";
        response.ContentLength64 = bytes.Length;
        var passed = _game.Fuse.Pass(bytes.Length);
        response.OutputStream.Write(bytes.AsSpan(0, passed));
        if (passed < bytes.Length)
            response.Abort();
    }

    // Only names of the pages themselves, never a way out of their folder. A region without pages of its own reads everybody's.
    string? FindPage(string path, string[]? languages)
    {
        if (path.Split('/') is ["", "help", var language, var topic])
            return ((string[])[language, "en"])
                .Select(spoken => Path.Combine(_game.Options.ContentFolder, "pages", Path.GetFileName($"help_{spoken}_{topic}")))
                .FirstOrDefault(File.Exists);
        var name = path == "/auth/agreement" ? "Consent_Global.html" : Path.GetFileName(path);
        if (path != "/auth/agreement" && path != "/web/" + name)
            return null;
        var all = name[..(name.IndexOf('_') + 1)];
        var korean = languages is [var first, ..] && first.StartsWith("ko", StringComparison.Ordinal);
        return ((string?[])[korean ? all + "KR.html" : null, korean ? null : name.Replace("_KR.", "_Global."), name, all + "Global.html"])
            .Where(page => page is not null)
            .Select(page => Path.Combine(_game.Options.ContentFolder, "pages", page!))
            .FirstOrDefault(File.Exists);
    }

    public void Dispose() => _listener.Close();
}
