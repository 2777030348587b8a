using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;

namespace Vandor.Play.Tests;

/// <summary>A server in plain text that answers by a script, so that a test can have it say what no sound server would. The script gets
/// the connection's number and what was heard, null for a message without a body.</summary>
sealed class ScriptedPeer : IDisposable
{
    readonly TcpListener _listener = new(IPAddress.Loopback, 0);
    readonly Func<int, QuoMessage, IEnumerable<QuoMessage>> _script;
    readonly QuorinCompressor _compressor;
    uint _seq = uint.MaxValue - 1;

    public ScriptedPeer(Func<int, QuoMessage, IEnumerable<QuoMessage>> script, QuoCompressionType compression = default)
    {
        _script = script;
        _compressor = QuorinCompressor.Create(compression);
        _listener.Start();
        _ = Task.Run(Accept);
    }

    public ushort Port => (ushort)((IPEndPoint)_listener.LocalEndpoint).Port;
    public ConcurrentQueue<QuoMessage> Heard { get; } = new();

    /// <summary>The sizes that compressed messages named.</summary>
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
                foreach (var message in _script(connection, Read(frame)))
                {
                    // The script hangs up.
                    if (message == null)
                        return;
                    if (!message.seqSpecified && (message.msgtype2Specified || message.msgtype is "_sc_redirect" or "_cs_redirect_connect"))
                        message.seq = ++_seq;
                    var body = message.ToBytes();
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

    QuoMessage Read(Frame frame)
    {
        var body = frame.Body.ToArray();
        if (body.Length == 0)
            return null;
        if (frame.UncompressedSize > 0)
        {
            Sizes.Enqueue(frame.UncompressedSize);
            body = _compressor.Decompress(body, frame.UncompressedSize);
        }
        var message = new QuoMessage();
        var reader = new WireReader(body);
        message.Read(ref reader);
        Heard.Enqueue(message);
        return message;
    }

    public void Dispose() => _listener.Dispose();
}
