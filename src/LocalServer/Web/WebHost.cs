/*
 * Runs a Kestrel web server directly, on a loopback port that the system picks, and answers the
 * client's web requests. Kestrel calls CreateContext and ProcessRequestAsync for a request; the
 * latter turns exceptions into a status or a closed connection and leaves the work to Answer.
 * Answer tries the fixed addresses first, then the store, the account pages, and last the patch
 * files and pages on disk. WebGuests limits the connections beneath all this, and Answer tells it
 * while a request is being served.
 */
using System.Net;
using System.Text;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Vandor.LocalServer;

/// <summary>The web server: gate, patch files, pages with the terms, and the publisher's account service. Reachable from this machine
/// only.</summary>
public sealed class WebHost : IDisposable, IHttpApplication<HttpContext>
{
    /// <summary>
    /// In bytes: 16 &lt;&lt; 10 is 16384 for a body, and the request line may have twice that,
    /// 32768, as the gate's question travels in the address.
    /// </summary>
    const int LongestRequest = 16 << 10,
        MostConnections = 500;
    static readonly TimeSpan MostSilence = TimeSpan.FromSeconds(30);

    readonly KestrelServer _server;
    readonly LocalGame _game;
    readonly Gate _gate;
    readonly MemberPages _members;

    public string Root { get; }

    public WebHost(LocalGame game)
    {
        _game = game;
        var options = new KestrelServerOptions
        {
            AddServerHeader = false,
            Limits =
            {
                MaxRequestBodySize = LongestRequest,
                MaxRequestLineSize = 2 * LongestRequest,
                KeepAliveTimeout = MostSilence,
                RequestHeadersTimeout = MostSilence,
            },
        };
        var guests = new WebGuests(Math.Min(MostConnections, Handles.MostConnections));
        // Port 0 asks for any free port. Admit runs for a connection before its requests are read,
        // and leaves there the guest that WebGuests.Serve looks up later.
        options.Listen(IPAddress.Loopback, 0, listen => listen.Use(guests.Admit));
        _server = new KestrelServer(
            Options.Create(options),
            new SocketTransportFactory(Options.Create(new SocketTransportOptions()), NullLoggerFactory.Instance),
            NullLoggerFactory.Instance
        );
        // Waits for the start, because the port is known only afterwards, and Root and the gate
        // depend on it.
        _server.StartAsync(this, CancellationToken.None).GetAwaiter().GetResult();
        Root = _server.Features.Get<IServerAddressesFeature>()!.Addresses.Single() + "/";
        (_gate, _members) = (new Gate(game, Root), new MemberPages(game));
    }

    HttpContext IHttpApplication<HttpContext>.CreateContext(IFeatureCollection features) => new DefaultHttpContext(features);

    void IHttpApplication<HttpContext>.DisposeContext(HttpContext context, Exception? error) { }

    async Task IHttpApplication<HttpContext>.ProcessRequestAsync(HttpContext context)
    {
        try
        {
            await Answer(context.Request, context.Response).ConfigureAwait(false);
        }
        catch (Microsoft.AspNetCore.Http.BadHttpRequestException error)
        {
            // This exception derives from IOException, so its catch has to stay ahead of the
            // general one. It carries the status to send, such as 413 for a body over the limit.
            context.Response.StatusCode = error.StatusCode;
        }
        catch (Exception error) when (error is IOException or FormatException or InvalidOperationException or OperationCanceledException)
        {
            Log.Warning("[server] a web request failed: " + error.Message);
            // Part of the answer may be out already, when the status can't change any more; a
            // closed connection shows the client that it is incomplete.
            context.Abort();
        }
    }

    async Task Answer(HttpRequest request, HttpResponse response)
    {
        var path = request.Path.Value ?? "";
        // The body is read before the connection is marked as served, so a client that is slow in
        // sending it can still be closed in favour of a new one.
        var body = HttpMethods.IsPost(request.Method) ? await Body(request).ConfigureAwait(false) : null;
        // Lasts until the method ends, and so covers the sending of the answer as well.
        using var answering = WebGuests.Serve(request.HttpContext);
        switch (path)
        {
            case "/gate/GateService":
                if (_gate.Answer(request.QueryString.Value ?? "") is { } answer)
                    await Text(response, answer, "application/json").ConfigureAwait(false);
                else
                    response.StatusCode = 400;
                return;
            case "/getconfig/pubvendors":
                // Written out by hand because a bool would be formatted as "True", which isn't
                // JSON.
                var asks = _game.Options.AsksConsent ? "true" : "false";
                await Text(response, $$"""{"is_request_in_eea_or_unknown": {{asks}}}""", "application/json").ConfigureAwait(false);
                return;
            case "/patch/PatchList.txt":
                await Text(response, _game.Patches.List, "text/plain").ConfigureAwait(false);
                return;
        }
        // Each source returns null for an address that isn't its own, which passes the request on
        // to the next. An invalid store request also falls through and ends as 404.
        if (_game.Store.Answer(path, body) is { } sold)
            await Text(response, sold, "application/json").ConfigureAwait(false);
        else if (_members.Answer(path, body) is var (text, type))
            await Text(response, text, type).ConfigureAwait(false);
        else if (
            (path.StartsWith("/patch/", StringComparison.Ordinal) ? _game.Patches.Find(path[7..]) : FindPage(path, LanguageOf(request))) is
            { } file
        )
        {
            response.ContentType = file.EndsWith(".html", StringComparison.Ordinal)
                ? "text/html; charset=utf-8"
                : "application/octet-stream";
            await response.SendFileAsync(file).ConfigureAwait(false);
        }
        else
            response.StatusCode = 404;
    }

    /// <summary>
    /// FindPage looks only at how this begins: "ko-KR,en;q=0.8" counts as Korean, "en,ko;q=0.8"
    /// doesn't.
    /// </summary>
    static string LanguageOf(HttpRequest request) => request.Headers.AcceptLanguage.ToString();

    /// <summary>
    /// Holds the whole body in memory, which MaxRequestBodySize bounds.
    /// </summary>
    static async Task<string> Body(HttpRequest request)
    {
        using var reader = new StreamReader(request.Body, Encoding.UTF8);
        return await reader.ReadToEndAsync().ConfigureAwait(false);
    }

    async Task Text(HttpResponse response, string text, string type)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        response.ContentType = type + "; charset=utf-8";
        response.ContentLength = bytes.Length;
        // The fuse decides how many of the bytes may go out. With 400 passed of 1000, the client
        // is promised 1000, gets 400 and then loses the connection.
        var passed = _game.Fuse.Pass(bytes.Length);
        await response.Body.WriteAsync(bytes.AsMemory(0, passed)).ConfigureAwait(false);
        if (passed == bytes.Length)
            return;
        // Without the flush, the abort could discard the bytes that were let through.
        await response.Body.FlushAsync().ConfigureAwait(false);
        response.HttpContext.Abort();
    }

    // Takes only the file name from the address, so that no other folder can be read. Languages without pages of their own get the English
    // ones.
    string? FindPage(string path, string language)
    {
        // "/help/ko/start.html" looks for "help_ko_start.html", then for "help_en_start.html".
        if (path.Split('/') is ["", "help", var asked, var topic])
            return ((string[])[asked, "en"])
                .Select(spoken => Path.Combine(_game.Options.ContentFolder, "pages", Path.GetFileName($"help_{spoken}_{topic}")))
                .FirstOrDefault(File.Exists);
        var name = path == "/auth/agreement" ? "Consent_Global.html" : Path.GetFileName(path);
        if (path != "/auth/agreement" && path != "/web/" + name)
            return null;
        // The part up to and including the first underscore, "Terms_" for "Terms_KR.html". Without
        // an underscore, IndexOf gives -1 and this is empty.
        var all = name[..(name.IndexOf('_') + 1)];
        var korean = language.StartsWith("ko", StringComparison.Ordinal);
        // The first existing file wins. For "/web/Terms_KR.html", a Korean reader gets that page
        // or else "Terms_Global.html"; others are offered "Terms_Global.html" first and the Korean
        // page only if that is missing.
        return ((string?[])[korean ? all + "KR.html" : null, korean ? null : name.Replace("_KR.", "_Global."), name, all + "Global.html"])
            .Where(page => page is not null)
            .Select(page => Path.Combine(_game.Options.ContentFolder, "pages", page!))
            .FirstOrDefault(File.Exists);
    }

    public void Dispose() => _server.Dispose();
}
