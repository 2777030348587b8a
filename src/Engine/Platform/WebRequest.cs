using System.Text;
using Vandor.Base;

namespace Vandor.Engine;

/// <summary>A GET or POST that runs by itself; routines wait for it, other threads call <see cref="Finish"/>.</summary>
public sealed class WebRequest : Wait
{
    const int LongestAnswer = 64 << 20;

    // Requests are rare, and a line that rests may have been closed at its other end: none is used twice.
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

    /// <summary>The language is that of whoever reads the answer; a server may have it in several.</summary>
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
                Error = "this is no web address";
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

    /// <summary>For whoever waits on a thread of his own.</summary>
    public Task Ending => _task;
    public int Status { get; private set; }
    public byte[] Body { get; private set; } = [];

    /// <summary>A line of the answer's head; null without one of that name.</summary>
    public string? HeaderOf(string name) => _headers.GetValueOrDefault(name);

    public string Text => Encoding.UTF8.GetString(Body);

    /// <summary>Empty when it went well.</summary>
    public string Error { get; private set; } = "";
    public bool Succeeded => Ended && Error.Length == 0;
    public float Progress =>
        Ended ? 1
        : _expected <= 0 ? 0
        : (float)Interlocked.Read(ref _received) / _expected;
    protected internal override bool Done => Ended;

    public void Abort() => _cancel.Cancel();

    /// <summary>Blocks until the end; never on the main thread.</summary>
    public WebRequest Finish()
    {
        _task.Wait();
        return this;
    }
}
