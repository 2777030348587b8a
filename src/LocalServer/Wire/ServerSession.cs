using System.Collections.Concurrent;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Vandor.LocalServer.Wire;

/// <summary>A player's session, which outlives single connections. Sent packets are numbered and kept until the client confirms them;
/// received ones are handled once and in order.</summary>
public sealed class ServerSession
{
    /// <summary>Most bytes that may wait to be sent; beyond that the session is closed. Entering a full village takes about a hundredth of
    /// it.</summary>
    const int MostKept = 64 << 20;

    /// <summary>How many packets of one session are handled before it is the others' turn.</summary>
    const int Share = 32;

    /// <summary>Most received bytes that may wait to be handled. Beyond that nothing more is read from the socket, which slows the client
    /// down.</summary>
    const int MostUnheard = 1 << 20;

    /// <summary>Most pings that wait for an answer. A client with more unanswered ones has long given up.</summary>
    const int MostPings = 20;

    readonly WireServer _server;
    readonly object _lock = new();
    readonly List<QuoMessage> _pings = [];
    readonly Outbox _outbox = new() { Holds = true };
    readonly QuoMessage _envelope = new();
    readonly ConcurrentQueue<QuoMessage> _received = new();
    readonly WireWriter _scratch = new();
    readonly Action _release;
    Peer? _peer;
    bool _held,
        _writing,
        _closed,
        _isTooSlow,
        _ackDue;
    uint _sent = (uint)RandomNumberGenerator.GetInt32(int.MaxValue);
    uint? _lastReceived;
    int _posted,
        _unheard;
    TaskCompletionSource? _heard;
    double _lost;

    internal ServerSession(WireServer server, Guid id)
    {
        _server = server;
        Id = id;
        IdBytes = id.ToByteArray();
        _release = () =>
        {
            try
            {
                _server.Settle();
            }
            finally
            {
                if (_server.Lag > 0)
                    ReleaseLate();
                else
                    Release();
            }
        };
    }

    public Guid Id { get; }
    internal byte[] IdBytes { get; }

    /// <summary>Since when the session has no connection; null while it has one.</summary>
    public double? LostSince
    {
        get
        {
            lock (_lock)
                return _peer is null ? _lost : null;
        }
    }

    /// <summary>The server's own object for this session.</summary>
    public object? Owner { get; set; }

    /// <summary>Sends a packet, from any thread. The record must not change afterwards.</summary>
    public void Send(Record record)
    {
        var type = MessageTable.TypeOf(record);
        _server.Telling(this, type);
        lock (_lock)
        {
            _scratch.Clear();
            _scratch.Record((uint)type << 3 | 2, record);
            _envelope.msgtypeSpecified = false;
            _envelope.msgtype2 = (int)type;
            Queue();
            // All packets of one event are sent together at its end.
            if (_held)
                return;
            _held = true;
            _server.Loop.AtEnd(_release);
        }
    }

    public void Send(string type)
    {
        lock (_lock)
        {
            _scratch.Clear();
            _envelope.msgtype2Specified = false;
            _envelope.msgtype = type;
            Queue();
            // This may be the session's last packet, sent from any thread.
            _server.Loop.AtEnd(Release);
        }
    }

    void Queue()
    {
        if (_closed)
            return;
        _envelope.sid = IdBytes;
        _envelope.seq = ++_sent;
        _envelope.Write(_scratch);
        _outbox.Add(_sent, EncryptionType.kDefaultEncryption, _scratch.Written);
        if (_outbox.Size <= MostKept || _isTooSlow)
            return;
        _isTooSlow = true;
        Log.Warning("[server] A session was closed because its client doesn't receive packets");
        _server.Loop.Post(() => Close(tell: false));
    }

    void Release()
    {
        lock (_lock)
        {
            _held = false;
            _outbox.Release();
            StartWriting();
        }
    }

    void ReleaseLate()
    {
        lock (_lock)
        {
            _held = false;
            var last = _sent;
            _server.Loop.PostAfter(
                _server.Lag,
                () =>
                {
                    lock (_lock)
                    {
                        _outbox.Release(last);
                        StartWriting();
                    }
                }
            );
        }
    }

    bool HasWork => _outbox.HasUnsent || _ackDue || _pings.Count > 0;

    void StartWriting()
    {
        if (_writing || _peer is not { } peer || !HasWork)
            return;
        _writing = true;
        _ = Background.Run(() => Write(peer));
    }

    async Task Write(Peer peer)
    {
        var (buffer, writer, own, batch) = (new FrameBuffer(), new WireWriter(), new List<QuoMessage>(), Array.Empty<byte>());
        try
        {
            while (true)
            {
                int length;
                lock (_lock)
                {
                    if (peer != _peer)
                        return;
                    if (!HasWork)
                    {
                        _writing = false;
                        return;
                    }
                    own.Clear();
                    own.AddRange(_pings);
                    _pings.Clear();
                    // One acknowledgement is enough for a whole batch.
                    if (_ackDue)
                        own.Add(new QuoMessage { sid = IdBytes, ack = NextExpected });
                    _ackDue = false;
                    length = _outbox.Send(FrameBuffer.Piece, ref batch);
                }
                buffer.Clear();
                foreach (var message in own)
                    peer.Add(buffer, writer, message);
                Build(peer, buffer, batch.AsSpan(0, length));
                await peer.Send(buffer.Written).ConfigureAwait(false);
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
        catch (Exception error)
        {
            Log.Error("[server] sending to a client failed", error);
            peer.Cut();
        }
    }

    static void Build(Peer peer, FrameBuffer buffer, ReadOnlySpan<byte> batch)
    {
        while (!batch.IsEmpty)
            peer.Add(buffer, Outbox.Next(ref batch, out _));
    }

    uint NextExpected => _lastReceived!.Value + 1;

    /// <summary>Gives the session its first connection, or a new one after a disconnect; then <paramref name="expects"/> is the next packet
    /// number that the client is missing.</summary>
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
            if (_sentOpening)
            {
                if (_lastReceived is not null)
                    opening.ack = NextExpected;
            }
            else
            {
                opening.msgtype = "_session_opened";
                _sentOpening = true;
            }
            peer.Add(buffer, writer, opening);
            if (expects is { } next)
                _outbox.Confirm(next);
            _outbox.Rewind();
            _pings.Clear();
            _writing = true;
            _ = Background.Run(async () =>
            {
                try
                {
                    await peer.Send(buffer.Written).ConfigureAwait(false);
                }
                catch (Exception error) when (error is SocketException or ObjectDisposedException)
                {
                    return;
                }
                await Write(peer).ConfigureAwait(false);
            });
            if (_closed)
                PartFrom(peer);
        }
    }

    bool _sentOpening;

    internal void Detach(Peer peer)
    {
        lock (_lock)
        {
            if (_peer != peer)
                return;
            _peer = null;
            _writing = false;
            _lost = _server.Loop.Now;
            if (_closed)
                return;
        }
        _server.Loop.PostAfter(
            _server.Patience.TotalSeconds,
            () =>
            {
                lock (_lock)
                    if (_peer is not null || _server.Loop.Now - _lost < _server.Patience.TotalSeconds - 0.05)
                        return;
                Close(tell: false);
            }
        );
    }

    /// <summary>Takes all packets that were read at once, on the connection's thread: queues them for the rules and confirms them to the
    /// client. The connection reads on when the returned task is done.</summary>
    internal Task Take(List<QuoMessage> messages, int bytes)
    {
        var isHeard = Task.CompletedTask;
        lock (_lock)
        {
            if (_received.IsEmpty)
                _unheard = 0;
            foreach (var message in messages)
                Take(message);
            _unheard += bytes;
            if (_unheard > MostUnheard && !_received.IsEmpty)
                isHeard = (_heard ??= new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;
            StartWriting();
        }
        PostHandOver();
        return isHeard;
    }

    void Take(QuoMessage message)
    {
        if (message.ackSpecified)
            _outbox.Confirm(message.ack);
        if (message.msgtypeSpecified && message.msgtype.StartsWith('_') && message.msgtype != "_cs_redirect_connect")
        {
            // A client's ping is sent back unchanged.
            if (message.msgtype == "_ping_c")
            {
                message.ackSpecified = false;
                if (_pings.Count < MostPings)
                    _pings.Add(message);
            }
            return;
        }
        if (!message.seqSpecified)
            return;
        if (_lastReceived is { } last)
        {
            if ((int)(message.seq - last) <= 0)
                return;
            if (message.seq != last + 1)
                throw new FrameException($"Message {message.seq} arrived directly after {last}: some are missing.");
        }
        _lastReceived = message.seq;
        _ackDue = true;
        _received.Enqueue(message);
    }

    void PostHandOver()
    {
        if (!_received.IsEmpty && Interlocked.Exchange(ref _posted, 1) == 0)
            _server.Loop.Post(HandOver);
    }

    void HandOver()
    {
        Volatile.Write(ref _posted, 0);
        for (var left = Share; left > 0 && _received.TryDequeue(out var message); left--)
        {
            if (_closed)
                continue;
            try
            {
                _server.Received(this, message.msgtype2, message);
            }
            catch (Exception error)
            {
                _server.Loop.Report($"[server] message {message.msgtype2}", error);
            }
        }
        PostHandOver();
        lock (_lock)
            if (_received.IsEmpty)
            {
                _heard?.SetResult();
                _heard = null;
            }
    }

    /// <summary>Breaks the connection but keeps the session. For tests.</summary>
    public void Cut()
    {
        lock (_lock)
            _peer?.Cut();
    }

    /// <summary>Ends the session for good.</summary>
    public void Close(bool tell = true)
    {
        Peer? peer;
        lock (_lock)
        {
            if (_closed)
                return;
            if (tell)
                Send("_session_closed");
            _closed = true;
            peer = _peer;
        }
        _server.Forget(this, isFarewell: tell);
        if (peer is not null)
            PartFrom(peer);
    }

    void PartFrom(Peer peer) => _server.Loop.PostAfter(0.5, peer.Cut);
}
