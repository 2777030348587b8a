using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Vandor.LocalServer.Wire;

/// <summary>How far a connection's player has got. When there are too many connections the lowest are closed first; players in the world
/// never are.</summary>
public enum Standing
{
    Unknown,
    SignedIn,
    Playing,
}

/// <summary>Network server: accepts connections, does the handshake and finds the session of each.</summary>
public sealed class WireServer : IDisposable
{
    /// <summary>How long a session without a connection is kept.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(60);

    /// <summary>Most connections at once.</summary>
    public int Most { get; init; } = Handles.MostConnections;

    /// <summary>Seconds of silence after which a connection that hasn't signed in is closed, and how often this is checked.</summary>
    const double MostSilence = 60,
        LookEvery = 10;

    public Fuse Fuse { get; init; } = new();

    /// <summary>Seconds by which packets to clients are delayed. For tests.</summary>
    public double Lag { get; set; }

    readonly Socket _listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly Dictionary<Guid, ServerSession> _sessions = [];

    // Closed sessions, kept for a while: a client that was disconnected at that moment can still fetch the last packets with the reason.
    readonly Dictionary<Guid, ServerSession> _ended = [];
    readonly HashSet<Peer> _peers = [];
    readonly byte[] _secret;
    volatile bool _isClosed;

    public WireServer(ServerLoop loop, byte[] secret, int port = 0, string offer = "104")
    {
        Loop = loop;
        _secret = secret;
        Offer = offer;
        _listener.Bind(new IPEndPoint(IPAddress.Loopback, port));
        _listener.Listen();
        Port = (ushort)((IPEndPoint)_listener.LocalEndPoint!).Port;
        PublicKey = Convert.ToHexStringLower(Sodium.ScalarMultBase(secret));
        Line.Serve(Port);
        _ = Background.Serve(Accept);
        loop.Every(LookEvery, EndSilent);
    }

    public ServerLoop Loop { get; }
    public ushort Port { get; }
    public string PublicKey { get; }
    internal string Offer { get; }
    internal byte[] Secret => _secret;

    /// <summary>Handlers for a new session, a received packet and a closed session. All three run on the loop.</summary>
    public Action<ServerSession> Opened { get; set; } = _ => { };
    public Action<ServerSession, int, QuoMessage> Received { get; set; } = (_, _, _) => { };
    public Action<ServerSession> Closed { get; set; } = _ => { };

    /// <summary>Called from any thread. A server without signing in counts every connection as signed in.</summary>
    public Func<ServerSession, Standing> StandingOf { get; set; } = static _ => Standing.SignedIn;

    /// <summary>Called for each packet that is about to be sent. It leaves at the end of the event, after <see cref="Settle"/>.</summary>
    public Action<ServerSession, MessageType> Telling { get; set; } = (_, _) => { };
    public Action Settle { get; set; } = () => { };

    async Task Accept()
    {
        while (!_isClosed)
            try
            {
                var socket = await _listener.AcceptAsync().ConfigureAwait(false);
                var peer = new Peer(this, socket);
                if (LetIn(peer))
                    _ = peer.Run();
                else
                    socket.Dispose();
            }
            catch (Exception) when (_isClosed) { }
            catch (Exception error)
            {
                // The client was gone before the handshake, or too many files are open; then the next connections wait.
                Log.Warning("[server] A new connection can't be accepted: " + error.Message);
                await Task.Delay(500).ConfigureAwait(false);
            }
    }

    /// <summary>Adds a connection. If there are too many, the one that has been silent longest is closed for it.</summary>
    bool LetIn(Peer peer)
    {
        Peer? silent = null;
        lock (_peers)
        {
            if (_peers.Count >= Most)
            {
                silent = _peers.Where(static one => one.Standing < Standing.Playing).MinBy(static one => (one.Standing, one.Heard));
                if (silent is null)
                    return false;
                _peers.Remove(silent);
            }
            _peers.Add(peer);
        }
        silent?.Cut();
        return true;
    }

    void EndSilent()
    {
        Peer[] silent;
        lock (_peers)
            silent = [.. _peers.Where(one => one.Standing == Standing.Unknown && Loop.Now - one.Heard > MostSilence)];
        foreach (var peer in silent)
            peer.Cut();
    }

    internal void Remove(Peer peer)
    {
        lock (_peers)
            _peers.Remove(peer);
    }

    internal ServerSession Open(Peer peer)
    {
        var session = new ServerSession(this, new Guid(RandomNumberGenerator.GetBytes(16)));
        lock (_sessions)
            _sessions.Add(session.Id, session);
        session.Attach(peer);
        Loop.Post(() => Opened(session));
        return session;
    }

    internal ServerSession? Find(byte[] id)
    {
        if (id.Length != 16)
            return null;
        lock (_sessions)
            return _sessions.GetValueOrDefault(new Guid(id)) ?? _ended.GetValueOrDefault(new Guid(id));
    }

    internal void Forget(ServerSession session, bool isFarewell)
    {
        lock (_sessions)
        {
            if (!_sessions.Remove(session.Id))
                return;
            if (isFarewell)
                _ended.Add(session.Id, session);
        }
        if (isFarewell)
            Loop.PostAfter(
                Patience.TotalSeconds,
                () =>
                {
                    lock (_sessions)
                        _ended.Remove(session.Id);
                }
            );
        Loop.Post(() => Closed(session));
    }

    public ServerSession[] Sessions
    {
        get
        {
            lock (_sessions)
                return [.. _sessions.Values];
        }
    }

    /// <summary>Breaks all connections but keeps the sessions. Used by tests and when the server closes.</summary>
    public void CutAll()
    {
        Peer[] peers;
        lock (_peers)
            peers = [.. _peers];
        foreach (var peer in peers)
            peer.Cut();
    }

    public void Dispose()
    {
        _isClosed = true;
        Line.Serve(Port, isOpen: false);
        _listener.Dispose();
        CutAll();
    }
}
