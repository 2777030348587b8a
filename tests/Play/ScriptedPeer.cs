/*
 * Listens on a loopback port and serves connections one after another on a background task. Each
 * connection first gets an offer frame; then every frame received is unpacked and passed to the
 * script, whose answers go back in one send. Both constructors reduce their script to one form
 * over bytes, so the serving loop knows nothing of messages or text. The queues are concurrent
 * because that task fills them while a test reads them.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Vandor.Play.Tests;

/// <summary>A server for tests that answers by a script, without encryption, so that it can send what no working server would. The script
/// is called with the connection's number and each received message, or null for one without a body. For messages in JSON, it receives and
/// returns their text.</summary>
sealed class ScriptedPeer : IDisposable
{
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly Func<int, byte[], IEnumerable<byte[]>> _script;
    readonly QuorinCompressor _compressor;
    /// <summary>
    /// Incremented before use, so the first numbered message gets 4294967295 and the second wraps
    /// to 0. The count runs on across connections.
    /// </summary>
    uint _seq = uint.MaxValue - 1;

    public ScriptedPeer(Func<int, QuoMessage, IEnumerable<QuoMessage>> script, QuoCompressionType compression = default)
    {
        // Read runs as the script is called, so a message is in Heard before any answer to it
        // exists. Select is lazy: Write numbers an answer only when Serve reaches it.
        _script = (connection, heard) => script(connection, Read(heard)).Select(Write);
        _compressor = QuorinCompressor.Create(compression);
        Start();
    }

    public ScriptedPeer(Func<int, string, IEnumerable<string>> script)
    {
        _script = (connection, heard) =>
            script(connection, heard.Length == 0 ? null : Encoding.UTF8.GetString(heard)).Select(Encoding.UTF8.GetBytes);
        Start();
    }

    void Start()
    {
        _listener.Start();
        _ = Task.Run(Accept);
    }

    public ushort Port => (ushort)((IPEndPoint)_listener.LocalEndpoint).Port;
    public ConcurrentQueue<QuoMessage> Heard { get; } = new();

    /// <summary>The sizes given in the headers of compressed messages.</summary>
    public ConcurrentQueue<int> Sizes { get; } = new();

    public static QuoMessage Say(string type, MessageType id, Protocol.Record record, byte[] sid = null)
    {
        var message = QuorinMessage.CreateQuoMessage(record, id);
        if (type != null)
            message.msgtype = type;
        else
            message.msgtype2 = (int)id;
        message.sid = sid;
        return message;
    }

    async Task Accept()
    {
        try
        {
            for (var connection = 1; ; connection++)
            {
                using var socket = await _listener.AcceptSocketAsync();
                // A socket error while serving ends only this connection, and the loop accepts the
                // next. An error from accepting, as after Dispose, ends the loop.
                try
                {
                    await Serve(socket, connection);
                }
                catch (SocketException) { }
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    async Task Serve(Socket socket, int connection)
    {
        var sending = new FrameBuffer();
        sending.AddOffer("");
        await socket.SendAsync(sending.Written);
        var reader = new FrameReader("peer");
        while (await socket.ReceiveAsync(reader.Free) is > 0 and var count)
        {
            reader.Received(count);
            while (reader.Next(out var frame))
            {
                sending.Clear();
                // Answers gather in the buffer until the script ends. A null returns before the
                // send, so answers ahead of it are dropped too: a, null sends nothing.
                foreach (var body in _script(connection, Unpack(frame)))
                {
                    // The script closes the connection.
                    if (body == null)
                        return;
                    if (_compressor == null)
                        sending.Add(body);
                    else
                        sending.Add(_compressor.Compress(body), uncompressedSize: body.Length);
                }
                if (sending.Length > 0)
                    await socket.SendAsync(sending.Written);
            }
        }
    }

    byte[] Unpack(Frame frame)
    {
        if (frame.UncompressedSize == 0)
            return frame.Body.ToArray();
        Sizes.Enqueue(frame.UncompressedSize);
        return _compressor.Decompress(frame.Body, frame.UncompressedSize);
    }

    QuoMessage Read(byte[] body)
    {
        if (body.Length == 0)
            return null;
        var message = new QuoMessage();
        var reader = new WireReader(body);
        message.Read(ref reader);
        Heard.Enqueue(message);
        return message;
    }

    byte[] Write(QuoMessage message)
    {
        // Only these kinds are numbered, and only if the script has set no number itself, which
        // lets it send a wrong one. Null passes through as the sign to close.
        if (
            message is { seqSpecified: false }
            && (message.msgtype2Specified || message.msgtype is "_sc_redirect" or "_cs_redirect_connect")
        )
            message.seq = ++_seq;
        return message?.ToBytes();
    }

    public void Dispose() => _listener.Dispose();
}
