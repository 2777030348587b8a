/*
 * Carries encoded messages over TCP, UDP, WebSocket or HTTP behind one base class. Open has to be
 * awaited before Read and Write are used; Dispose cancels the shared Closed token, which ends
 * waiting calls, and then lets the subclass release its resources. TCP and WebSocket hand bytes on
 * as a stream, while UDP and HTTP first split a batch into messages by the LEN value in the
 * headers. HTTP also turns its answers back into that message format and queues them in a pipe, so
 * that Read delivers the same kind of data as a socket does.
 */
using System.Collections.Concurrent;
using System.IO.Pipelines;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Net.WebSockets;

namespace Vandor.Client.Session;

/// <summary>Received data: a decrypted message, a header with only an "ENC" value, or the reason why it couldn't be read.</summary>
public readonly record struct Arrival(string Encryption, byte[] Block = null, int Start = 0, int Length = 0, string Fault = null);

/// <summary>A single connection. The transport creates a new one for each attempt, so that late data of an old connection can't reach the
/// new one.</summary>
public abstract class Connection(string host, ushort port) : IDisposable
{
    protected readonly string host = host;
    protected readonly ushort port = port;
    /// <summary>
    /// Cancelled but not disposed in Dispose, so that Closed can still be read by calls that are
    /// under way at that moment.
    /// </summary>
    readonly CancellationTokenSource _closed = new();

    protected CancellationToken Closed => _closed.Token;

    /// <summary>Received data that the main thread hasn't handled yet.</summary>
    public ConcurrentQueue<Arrival> Received { get; } = new();

    /// <summary>Decodes messages; to be used only on the thread that handles them.</summary>
    public Envelopes Envelopes { get; } = new();
    public QuorinEncryptor encryptor_ { get; set; }
    public volatile bool IsOpen;

    /// <summary>Whether the server sends the first message, with its ciphers.</summary>
    public virtual bool Greets => true;

    /// <summary>Buffer size needed for one read, or 0 for a stream. Data beyond it would be lost.</summary>
    public virtual int LongestRead => 0;

    /// <summary>Whether the server closed the connection regularly.</summary>
    public virtual bool EndedWell => false;

    /// <summary>In-process connection, used if the server runs in this process; otherwise null.</summary>
    public Line.End Line { get; protected set; }

    public abstract ValueTask Open();
    public abstract ValueTask<int> Read(Memory<byte> room);
    /// <summary>
    /// UDP and HTTP split the bytes by their headers, so a call must pass whole messages, beginning
    /// with a header.
    /// </summary>
    public abstract ValueTask Write(ReadOnlyMemory<byte> bytes);

    protected virtual void Release() { }

    public void Dispose()
    {
        // The cancelled token doubles as the mark that the connection is already disposed.
        if (_closed.IsCancellationRequested)
            return;
        // Cancelling comes before Release, so that waiting calls are told to stop before their
        // socket or client is disposed.
        _closed.Cancel();
        Release();
        GC.SuppressFinalize(this);
    }
}

/// <summary>Thrown if a request was sent but the answer is invalid.</summary>
sealed class AnswerException(string text) : Exception(text);

sealed class TcpConnection(string host, ushort port, TcpTransportOption option) : Connection(host, port)
{
    readonly Socket sock_ = new(SocketType.Stream, ProtocolType.Tcp) { NoDelay = option.DisableNagle };
    SslStream ssl_stream_;

    public override async ValueTask Open()
    {
        await sock_.ConnectAsync(host, port, Closed).ConfigureAwait(false);
        if (!option.UseTLS)
        {
            // Only a plain connection to this machine looks for an in-process line. The two port
            // numbers identify the connection, and Line stays null with TLS or a remote server.
            if (sock_ is { LocalEndPoint: IPEndPoint mine, RemoteEndPoint: IPEndPoint theirs } && IsHere(theirs.Address))
                Line = Protocol.Wire.Line.Join(port, mine.Port, isServer: false);
            return;
        }
        // NetworkStream needs a connected socket, so this can't move above ConnectAsync. The host
        // name is what the server's certificate is checked against.
        ssl_stream_ = new SslStream(new NetworkStream(sock_, ownsSocket: true));
        await ssl_stream_.AuthenticateAsClientAsync(new SslClientAuthenticationOptions { TargetHost = host }, Closed).ConfigureAwait(false);
    }

    static bool IsHere(IPAddress address) => IPAddress.IsLoopback(address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address);

    public override ValueTask<int> Read(Memory<byte> room) =>
        ssl_stream_ != null ? ssl_stream_.ReadAsync(room, Closed) : sock_.ReceiveAsync(room, SocketFlags.None, Closed);

    public override async ValueTask Write(ReadOnlyMemory<byte> bytes)
    {
        // The line is told the full length once, before the first byte is sent. A plain socket may
        // then take only a part: if it accepts 600 of 1000 bytes, the loop goes on with the
        // remaining 400.
        Line?.Sends(bytes.Length);
        if (ssl_stream_ != null)
            await ssl_stream_.WriteAsync(bytes, Closed).ConfigureAwait(false);
        else
            while (!bytes.IsEmpty)
                bytes = bytes[await sock_.SendAsync(bytes, SocketFlags.None, Closed).ConfigureAwait(false)..];
    }

    protected override void Release()
    {
        Line?.HangsUp();
        // Disposes the socket too, as the inner stream owns it. The next line is still needed for
        // plain connections and for an Open that failed before TLS; disposing a socket twice does
        // no harm.
        ssl_stream_?.Dispose();
        sock_.Dispose();
    }
}

/// <summary>UDP connection. Each datagram contains complete messages. There is no handshake, and lost messages aren't sent again.</summary>
sealed class UdpConnection(string host, ushort port) : Connection(host, port)
{
    const int Longest = 65479;

    Socket sock_;

    public override bool Greets => false;
    /// <summary>
    /// The length field of UDP has 16 bits, so a datagram is always shorter than this.
    /// </summary>
    public override int LongestRead => 65536;

    public override async ValueTask Open()
    {
        var addresses = await Dns.GetHostAddressesAsync(host, Closed).ConfigureAwait(false);
        // The socket must have the family of the resolved address, so it can only be created here
        // and is null until then.
        sock_ = new Socket(addresses[0].AddressFamily, SocketType.Dgram, ProtocolType.Udp);
        // For UDP this only sets the peer and exchanges no packets, so success doesn't show that a
        // server is listening.
        await sock_.ConnectAsync(addresses[0], port, Closed).ConfigureAwait(false);
    }

    public override ValueTask<int> Read(Memory<byte> room) => sock_.ReceiveAsync(room, SocketFlags.None, Closed);

    public override async ValueTask Write(ReadOnlyMemory<byte> bytes)
    {
        // Sends one datagram per message. A message that is too long is logged and dropped, and
        // the rest of the batch is still sent.
        foreach (var message in Cut(bytes))
            if (message.Length <= Longest)
                await sock_.SendAsync(message, SocketFlags.None, Closed).ConfigureAwait(false);
            else
                Log.Warning($"[UDP] message's length is {message.Length} bytes but UDP single message can't bigger than {Longest} bytes.");
    }

    /// <summary>Splits a batch into its messages, each with header and body.</summary>
    internal static IEnumerable<ReadOnlyMemory<byte>> Cut(ReadOnlyMemory<byte> bytes)
    {
        // The results are slices, not copies, so the batch must stay unchanged while they are in
        // use. Span is fetched anew each time because a span can't be kept across a yield.
        while (!bytes.IsEmpty)
        {
            // For "VER:1\nLEN:5\n\nhello" the blank line is at 11, so length starts as 13. The
            // digits run from 10 to 11, LEN adds 5, and the message ends at 18, where the next one
            // begins.
            var length = bytes.Span.IndexOf("\n\n"u8) + 2;
            var at = bytes.Span.IndexOf("LEN:"u8) + 4;
            while (bytes.Span[at] is >= (byte)'0' and <= (byte)'9' && at < length)
                at++;
            length += int.Parse(bytes.Span[(bytes.Span.IndexOf("LEN:"u8) + 4)..at]);
            yield return bytes[..length];
            bytes = bytes[length..];
        }
    }

    protected override void Release() => sock_?.Dispose();
}

sealed class WebsocketConnection(string host, ushort port) : Connection(host, port)
{
    readonly ClientWebSocket wsock_ = new();

    /// <summary>
    /// CloseStatus is null until the server's close frame arrives, so a connection that just breaks
    /// off doesn't count as ended well.
    /// </summary>
    public override bool EndedWell => wsock_.CloseStatus is WebSocketCloseStatus.NormalClosure or WebSocketCloseStatus.Empty;

    public override async ValueTask Open() => await wsock_.ConnectAsync(new Uri($"ws://{host}:{port}/"), Closed).ConfigureAwait(false);

    public override async ValueTask<int> Read(Memory<byte> room)
    {
        ValueWebSocketReceiveResult result;
        // Empty data frames are skipped, because a result of 0 has to mean that the server closes.
        // Message borders aren't reported: a message longer than the room arrives over several
        // reads.
        do result = await wsock_.ReceiveAsync(room, Closed).ConfigureAwait(false);
        while (result is { Count: 0, MessageType: not WebSocketMessageType.Close });
        return result.Count;
    }

    public override ValueTask Write(ReadOnlyMemory<byte> bytes) => wsock_.SendAsync(bytes, WebSocketMessageType.Binary, true, Closed);

    protected override void Release() => wsock_.Dispose();
}

/// <summary>HTTP connection. Each message is one request, sent one after the other; messages from the server come in the answers.</summary>
sealed class HttpConnection(string host, ushort port, bool secure, bool using_www_) : Connection(host, port)
{
    const string Binary = "application/octet-stream";

    readonly HttpClient _client = new();
    /// <summary>
    /// Joins the separate answers into one byte stream, filled by Write and emptied by Read.
    /// </summary>
    readonly Pipe _answers = new();
    readonly string host_url_ = $"{(secure ? "https" : "http")}://{host}:{port}/v{QuorinVersion.kProtocolVersion}/";

    public override bool Greets => false;

    /// <summary>
    /// Nothing to connect yet; an unreachable server shows up only when the first request is sent.
    /// </summary>
    public override ValueTask Open() => default;

    public override async ValueTask<int> Read(Memory<byte> room)
    {
        var result = await _answers.Reader.ReadAsync(Closed).ConfigureAwait(false);
        var count = (int)Math.Min(room.Length, result.Buffer.Length);
        var taken = result.Buffer.Slice(0, count);
        System.Buffers.BuffersExtensions.CopyTo(taken, room.Span);
        // Only the copied bytes are consumed. With 250 bytes queued and room for 100, the other
        // 150 stay and the next read returns at once.
        _answers.Reader.AdvanceTo(taken.End);
        return count;
    }

    public override async ValueTask Write(ReadOnlyMemory<byte> bytes)
    {
        // The next request waits until the previous answer is in the pipe, which keeps answers in
        // order. The pipe makes its writer wait when too much is unread, so Read has to be called
        // meanwhile.
        foreach (var message in UdpConnection.Cut(bytes))
        {
            var end = message.Span.IndexOf("\n\n"u8);
            // The header lines become HTTP headers. Splitting into at most two parts keeps colons
            // inside a value, so "ENC:a:b" gives the value "a:b".
            var headers = System
                .Text.Encoding.ASCII.GetString(message.Span[..end])
                .Split('\n')
                .Select(static line => line.Split(':', 2))
                .Select(static line =>
                    (
                        line[0] switch
                        {
                            "ENC" => "X-zEko-Enc",
                            "C" => "X-zEko-C",
                            var other => other,
                        },
                        line[1]
                    )
                );
            var (body, headerOf) = using_www_
                ? await SendUWRequest(message[(end + 2)..], headers).ConfigureAwait(false)
                : await SendHttpWebRequest(message[(end + 2)..], headers).ConfigureAwait(false);
            // LEN comes from the body actually received. An empty answer is queued as well, as a
            // header with LEN:0.
            var header = $"VER:{QuorinVersion.kProtocolVersion}\nLEN:{body.Length}\n";
            if (headerOf("x-zeko-enc") is { } encryption)
                header += $"ENC:{encryption}\n";
            if (headerOf("x-zeko-c") is { } size)
                header += $"C:{size}\n";
            await _answers.Writer.WriteAsync(System.Text.Encoding.ASCII.GetBytes(header + "\n"), Closed).ConfigureAwait(false);
            await _answers.Writer.WriteAsync(body, Closed).ConfigureAwait(false);
        }
    }

    async Task<(byte[] Body, Func<string, string> HeaderOf)> SendHttpWebRequest(
        ReadOnlyMemory<byte> message,
        IEnumerable<(string, string)> headers
    )
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, host_url_) { Content = new ReadOnlyMemoryContent(message) };
        request.Content.Headers.ContentType = new(Binary);
        foreach (var (name, value) in headers)
            request.Headers.TryAddWithoutValidation(name, value);
        using var answer = await _client.SendAsync(request, Closed).ConfigureAwait(false);
        // Other success codes, such as 204, are treated as failures too.
        if (answer.StatusCode != HttpStatusCode.OK)
            throw new AnswerException($"Failed response. status:{answer.ReasonPhrase}");
        // The returned function reads these headers after the answer is disposed; the collection
        // itself stays usable.
        var told = answer.Headers;
        return (
            await answer.Content.ReadAsByteArrayAsync(Closed).ConfigureAwait(false),
            name => told.TryGetValues(name, out var values) ? values.First() : null
        );
    }

    async Task<(byte[] Body, Func<string, string> HeaderOf)> SendUWRequest(
        ReadOnlyMemory<byte> message,
        IEnumerable<(string, string)> headers
    )
    {
        var request = Vandor.Engine.WebRequest.Post(host_url_, message.ToArray(), Binary, headers: headers);
        // Closing the connection aborts the running request; the registration ends with this
        // method.
        using var closing = Closed.Register(request.Abort);
        await request.Ending.ConfigureAwait(false);
        return request.Succeeded ? (request.Body, request.HeaderOf) : throw new AnswerException($"Failed response. status:{request.Error}");
    }

    /// <summary>
    /// A Read waiting on the pipe isn't ended by this, but by the cancelled Closed token.
    /// </summary>
    protected override void Release() => _client.Dispose();
}
