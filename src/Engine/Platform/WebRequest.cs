using System.Text;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>An HTTP GET or POST that runs in the background. Routines wait for it; other threads call <see cref="Finish"/>.</summary>
public sealed class WebRequest : Wait
{
    const int LongestAnswer = 64 << 20;

    // Idle connections aren't reused: requests are rare, and the server may have closed the connection meanwhile.
    static readonly HttpClient Client = new(
        new SocketsHttpHandler
        {
            AllowAutoRedirect = true,
            MaxAutomaticRedirections = 5,
            PooledConnectionIdleTimeout = TimeSpan.Zero,
        }
    )
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    readonly CancellationTokenSource _cancel;
    readonly Task _task;
    readonly Dictionary<string, string> _headers = new(StringComparer.OrdinalIgnoreCase);
    long _received,
        _expected;

    WebRequest(HttpRequestMessage request, float timeout)
    {
        _cancel = new CancellationTokenSource(TimeSpan.FromSeconds(timeout));
        _task = Background.Run(() => Run(request));
    }

    /// <summary>Starts a GET. The language is the reader's, for servers that have the answer in several.</summary>
    public static WebRequest Get(string address, float timeout = 30, string language = "") =>
        Make(HttpMethod.Get, address, null, "", timeout, language);

    public static WebRequest Post(
        string address,
        byte[] body,
        string contentType,
        float timeout = 30,
        IEnumerable<(string Name, string Value)>? headers = null
    ) => Make(HttpMethod.Post, address, body, contentType, timeout, headers: headers);

    static WebRequest Make(
        HttpMethod method,
        string address,
        byte[]? body,
        string contentType,
        float timeout,
        string language = "",
        IEnumerable<(string Name, string Value)>? headers = null
    )
    {
        var request = new HttpRequestMessage(method, Uri.TryCreate(address, UriKind.Absolute, out var uri) ? uri : null);
        foreach (var (name, value) in headers ?? [])
            request.Headers.TryAddWithoutValidation(name, value);
        if (language.Length > 0)
            request.Headers.TryAddWithoutValidation("Accept-Language", language);
        if (body is not null)
        {
            request.Content = new ByteArrayContent(body);
            request.Content.Headers.TryAddWithoutValidation("Content-Type", contentType);
        }
        return new WebRequest(request, timeout);
    }

    async Task Run(HttpRequestMessage request)
    {
        try
        {
            if (request.RequestUri is not { Scheme: "http" or "https" })
            {
                Error = "not an http or https address";
                return;
            }
            using var answer = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, _cancel.Token);
            Status = (int)answer.StatusCode;
            foreach (var (name, values) in answer.Headers)
                _headers[name] = values.First();
            _expected = answer.Content.Headers.ContentLength ?? 0;
            using var body = new MemoryStream();
            using var stream = await answer.Content.ReadAsStreamAsync(_cancel.Token);
            var part = new byte[64 << 10];
            for (int read; (read = await stream.ReadAsync(part, _cancel.Token)) > 0; )
            {
                body.Write(part, 0, read);
                Interlocked.Add(ref _received, read);
                if (body.Length > LongestAnswer)
                {
                    Error = "the answer is too long";
                    return;
                }
            }
            Body = body.ToArray();
            if (Status is < 200 or >= 300)
                Error = $"the server answered {Status}";
        }
        catch (OperationCanceledException)
        {
            Error = "no answer in time";
        }
        catch (Exception error) when (error is HttpRequestException or IOException or InvalidOperationException)
        {
            Error = error.Message;
        }
    }

    public bool Ended => _task.IsCompleted;

    /// <summary>Completes when the request ends, for code that waits on another thread.</summary>
    public Task Ending => _task;
    public int Status { get; private set; }
    public byte[] Body { get; private set; } = [];

    /// <summary>A header of the answer, or null if there is none of that name.</summary>
    public string? HeaderOf(string name) => _headers.GetValueOrDefault(name);

    public string Text => Encoding.UTF8.GetString(Body);

    /// <summary>Describes why the request failed; empty if it succeeded.</summary>
    public string Error { get; private set; } = "";
    public bool Succeeded => Ended && Error.Length == 0;
    public float Progress =>
        Ended ? 1
        : _expected <= 0 ? 0
        : (float)Interlocked.Read(ref _received) / _expected;
    protected internal override bool Done => Ended;

    public void Abort() => _cancel.Cancel();

    /// <summary>Blocks until the request ends. Never call it on the main thread.</summary>
    public WebRequest Finish()
    {
        _task.Wait();
        return this;
    }
}
