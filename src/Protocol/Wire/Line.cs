using Vandor.Base;

namespace Vandor.Protocol.Wire;

/// <summary>Tracks a connection between a client and a server in the same process. Bytes on their way count as <see cref="Background"/>
/// work until the other end has processed them, and so does a disconnect that the other end hasn't noticed.</summary>
public sealed class Line
{
    static readonly HashSet<int> Served = [];
    static readonly Dictionary<(int Server, int Client), Line> Open = [];

    readonly (int Server, int Client) _ports;
    End? _client,
        _server;
    bool _hungUp;
    long _underWay,
        _counted;

    Line((int, int) ports) => _ports = ports;

    /// <summary>Starts or stops tracking connections to a port of this machine.</summary>
    public static void Serve(int port, bool isOpen = true)
    {
        lock (Open)
            _ = isOpen ? Served.Add(port) : Served.Remove(port);
    }

    /// <summary>Returns the caller's end of a connection, or null if the server runs in another process.</summary>
    public static End? Join(int server, int client, bool isServer)
    {
        lock (Open)
        {
            if (!Served.Contains(server))
                return null;
            if (!Open.TryGetValue((server, client), out var line))
                Open.Add((server, client), line = new((server, client)));
            var end = new End(line);
            if (isServer)
                line._server = end;
            else
                line._client = end;
            line.Count();
            return end;
        }
    }

    void Count()
    {
        var now = (_client, _server) switch
        {
            // The server hasn't accepted the connection yet.
            ({ HasEnded: false }, null) => 1,
            ({ HasEnded: false }, { HasEnded: false }) when !_hungUp => _underWay,
            ({ HasEnded: true }, { HasEnded: true }) => 0,
            // Disconnected, but one end hasn't noticed yet.
            (not null, not null) when _hungUp => 1,
            _ => 0,
        };
        Background.Add(now - _counted);
        _counted = now;
        if (_client is null or { HasEnded: true } && _server is null or { HasEnded: true } && Open.GetValueOrDefault(_ports) == this)
            Open.Remove(_ports);
    }

    public sealed class End
    {
        readonly Line _line;

        internal End(Line line) => _line = line;

        internal bool HasEnded { get; private set; }

        public void Sends(int bytes)
        {
            lock (Open)
            {
                _line._underWay += bytes;
                _line.Count();
            }
        }

        /// <summary>Call when bytes have been received, and after the work that follows from them was added.</summary>
        public void Took(int bytes) => Sends(-bytes);

        public void HangsUp()
        {
            lock (Open)
            {
                _line._hungUp = true;
                _line.Count();
            }
        }

        /// <summary>Call when this end has stopped receiving.</summary>
        public void Stops()
        {
            lock (Open)
            {
                HasEnded = true;
                _line.Count();
            }
        }
    }
}
