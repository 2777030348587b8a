using System.Collections.Concurrent;
using System.Net.Sockets;

namespace Vandor.LocalServer.Wire;

/// <summary>
/// A player's session, which outlives his connections. Everything sent is numbered and kept until the client says that it has it;
/// everything received is handed on once and in order.
/// </summary>
public sealed class ServerSession
{
    readonly WireServer _server;
    readonly object _lock = new();
    readonly List<QuoMessage> _waiting = [];
    readonly Queue<QuoMessage> _unconfirmed = new();
    readonly ConcurrentQueue<QuoMessage> _received = new();
    readonly WireWriter _scratch = new();
    Peer? _peer;
    bool _writing, _closed, _ackDue;
    uint _sent = (uint)Random.Shared.Next();
    uint? _lastReceived;
    int _posted;
    DateTime _lost;

    internal ServerSession(WireServer server, Guid id)
    {
        _server = server;
        Id = id;
        IdBytes = id.ToByteArray();
    }

    public Guid Id { get; }
    internal byte[] IdBytes { get; }
    /// <summary>Whatever the rules want to know of this player.</summary>
    public object? Owner { get; set; }

    /// <summary>From any thread; the record must not change afterwards.</summary>
    public void Send(MessageType type, Record record)
    {
        lock (_lock)
        {
            var message = new QuoMessage { msgtype2 = (int)type };
            message.KeepFields().Append((int)type, record, _scratch);
            Queue(message);
        }
    }

    public void Send(string type) { lock (_lock) Queue(new QuoMessage { msgtype = type }); }

    void Queue(QuoMessage message)
    {
        if (_closed) return;
        message.sid = IdBytes;
        message.seq = ++_sent;
        _unconfirmed.Enqueue(message);
        _waiting.Add(message);
        // What one event has the rules say goes out together.
        if (_waiting.Count == 1) _server.Loop.AtEnd(() => { lock (_lock) StartWriting(); });
    }

    void StartWriting()
    {
        if (_writing || _peer is not { } peer || _waiting.Count == 0 && !_ackDue) return;
        _writing = true;
        _ = Task.Run(() => Write(peer));
    }

    async Task Write(Peer peer)
    {
        var (buffer, writer, batch) = (new FrameBuffer(), new WireWriter(), new List<QuoMessage>());
        try
        {
            while (true)
            {
                lock (_lock)
                {
                    if (peer != _peer) return;
                    if (_waiting.Count == 0 && !_ackDue) { _writing = false; return; }
                    // One acknowledgement a batch says it all.
                    if (_waiting.Count == 0) batch.Add(new QuoMessage { sid = IdBytes, ack = NextExpected });
                    else if (_lastReceived is not null) _waiting[0].ack = NextExpected;
                    batch.AddRange(_waiting);
                    _ackDue = false;
                    _waiting.Clear();
                }
                buffer.Clear();
                foreach (var message in batch)
                {
                    peer.Add(buffer, writer, message);
                    if (buffer.Length < FrameBuffer.Piece) continue;
                    await peer.Send(buffer.Written).ConfigureAwait(false);
                    buffer.Clear();
                }
                batch.Clear();
                await peer.Send(buffer.Written).ConfigureAwait(false);
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
        catch (Exception error) { Log.Error("[server] sending", error); peer.Cut(); }
    }

    uint NextExpected => _lastReceived!.Value + 1;

    /// <summary>A first connection, or one that takes the session up again and says what it expects next.</summary>
    internal void Attach(Peer peer, uint? expects = null)
    {
        lock (_lock)
        {
            _peer?.Cut();
            _peer = peer;
            _writing = false;
            var buffer = new FrameBuffer();
            var writer = new WireWriter();
            var opening = new QuoMessage { sid = IdBytes };
            if (_sentOpening) { if (_lastReceived is not null) opening.ack = NextExpected; }
            else { opening.msgtype = "_session_opened"; _sentOpening = true; }
            peer.Add(buffer, writer, opening);
            if (expects is { } next) Confirm(next);
            _waiting.Clear();
            _waiting.AddRange(_unconfirmed);
            _writing = true;
            _ = Task.Run(async () =>
            {
                try { await peer.Send(buffer.Written).ConfigureAwait(false); }
                catch (Exception error) when (error is SocketException or ObjectDisposedException) { return; }
                await Write(peer).ConfigureAwait(false);
            });
        }
    }

    bool _sentOpening;

    internal void Detach(Peer peer)
    {
        lock (_lock)
        {
            if (_peer != peer) return;
            _peer = null;
            _writing = false;
            _lost = DateTime.UtcNow;
            if (_closed) return;
        }
        _ = Task.Delay(_server.Patience).ContinueWith(_ =>
        {
            lock (_lock) if (_peer is not null || DateTime.UtcNow - _lost < _server.Patience - TimeSpan.FromMilliseconds(50)) return;
            Close(tell: false);
        }, TaskScheduler.Default);
    }

    void Confirm(uint next) { while (_unconfirmed.TryPeek(out var oldest) && (int)(next - oldest.seq) > 0) _unconfirmed.Dequeue(); }

    /// <summary>On the connection's thread.</summary>
    internal void Take(QuoMessage message)
    {
        lock (_lock)
        {
            if (message.ackSpecified) Confirm(message.ack);
            if (message.msgtypeSpecified && message.msgtype.StartsWith('_') && message.msgtype != "_cs_redirect_connect")
            {
                // The client's ping comes back as it is.
                if (message.msgtype == "_ping_c") { message.ackSpecified = false; _waiting.Add(message); StartWriting(); }
                return;
            }
            if (!message.seqSpecified) return;
            if (_lastReceived is { } last)
            {
                if ((int)(message.seq - last) <= 0) return;
                if (message.seq != last + 1) throw new FrameException($"Message {message.seq} came after {last}.");
            }
            _lastReceived = message.seq;
            _ackDue = true;
        }
        _received.Enqueue(message);
    }

    /// <summary>All messages of one reading are in: hand them to the rules, and say so to the client.</summary>
    internal void Handled()
    {
        lock (_lock) StartWriting();
        if (!_received.IsEmpty && Interlocked.Exchange(ref _posted, 1) == 0) _server.Loop.Post(HandOver);
    }

    void HandOver()
    {
        Volatile.Write(ref _posted, 0);
        while (_received.TryDequeue(out var message))
        {
            if (_closed) return;
            try { _server.Received(this, message.msgtype2, message); }
            catch (Exception error) { Log.Error($"[server] message {message.msgtype2}", error); }
        }
    }

    /// <summary>Ends the session for good.</summary>
    public void Close(bool tell = true)
    {
        Peer? peer;
        lock (_lock)
        {
            if (_closed) return;
            if (tell) Queue(new QuoMessage { msgtype = "_session_closed" });
            _closed = true;
            peer = _peer;
        }
        _server.Forget(this);
        if (peer is not null) _ = Task.Delay(500).ContinueWith(_ => peer.Cut(), TaskScheduler.Default);
    }
}
