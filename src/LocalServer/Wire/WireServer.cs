using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Vandor.LocalServer.Wire;

/// <summary>Who holds a connection. Where there are too many, the lowest gives way first, and whoever plays never does.</summary>
public enum Standing
{
    Unknown,
    SignedIn,
    Playing,
}

/// <summary>Accepts connections, greets them, and finds the session that each one belongs to.</summary>
public sealed class WireServer : IDisposable
{
    /// <summary>How long a session waits for its player to come back.</summary>
    public TimeSpan Patience { get; init; } = TimeSpan.FromSeconds(60);

    /// <summary>How many may be connected at once.</summary>
    public int Most { get; init; } = Handles.MostConnections;

    /// <summary>Seconds of silence after which somebody is sent away who hasn't said who he is, and how often that is looked after.</summary>
    const double MostSilence = 60,
        LookEvery = 10;

    public Fuse Fuse { get; init; } = new();

    /// <summary>Seconds that what is said to players is on its way. For tests.</summary>
    public double Lag { get; set; }

    readonly Socket _listener = new(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
    readonly Dictionary<Guid, ServerSession> _sessions = [];

    // Whose line was cut just when his session ended still has to hear why.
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

    /// <summary>All on the loop.</summary>
    public Action<ServerSession> Opened { get; set; } = _ => { };
    public Action<ServerSession, int, QuoMessage> Received { get; set; } = (_, _, _) => { };
    public Action<ServerSession> Closed { get; set; } = _ => { };

    /// <summary>From any thread. Where nobody is asked who he is, everybody is known.</summary>
    public Func<ServerSession, Standing> StandingOf { get; set; } = static _ => Standing.SignedIn;

    /// <summary>Somebody is being told something; it leaves when the event is through, after <see cref="Settle"/>.</summary>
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
                // One who was gone before he was greeted; or there are too many files open, and the next ones wait.
                Log.Warning("[server] Nobody can be let in just now: " + error.Message);
                await Task.Delay(500).ConfigureAwait(false);
            }
    }

    /// <summary>Where the port is full, whoever has been silent longest makes room.</summary>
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

    /// <summary>Breaks every connection; the sessions stay. For tests.</summary>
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
