using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;

namespace Vandor.LocalServer;

/// <summary>Connections to the web server. When there are too many, the one that has been idle longest is closed for the new one.</summary>
sealed class WebGuests(int most)
{
    sealed class Guest(WebGuests all, ConnectionContext connection) : IDisposable
    {
        public bool IsServed { get; set; }

        public void SendAway() => connection.Abort(new ConnectionAbortedException("Others want to come in."));

        /// <summary>The answer has been sent: the connection is idle from now on.</summary>
        public void Dispose()
        {
            lock (all._guests)
            {
                IsServed = false;
                if (all._guests.Remove(this))
                    all._guests.Add(this);
            }
        }
    }

    /// <summary>Sorted by idle time, longest first.</summary>
    readonly List<Guest> _guests = [];

    public ConnectionDelegate Admit(ConnectionDelegate next) =>
        async connection =>
        {
            var guest = new Guest(this, connection);
            Guest? silent = null;
            lock (_guests)
            {
                // This may be the new connection itself, if all others are being served.
                _guests.Add(guest);
                if (_guests.Count > most)
                    _guests.Remove(silent = _guests.Find(static one => !one.IsServed)!);
            }
            silent?.SendAway();
            if (silent == guest)
                return;
            connection.Features.Set(guest);
            try
            {
                await next(connection).ConfigureAwait(false);
            }
            finally
            {
                lock (_guests)
                    _guests.Remove(guest);
            }
        };

    /// <summary>Marks the connection as being served. It isn't closed until the result is disposed of.</summary>
    public static IDisposable? Serve(HttpContext request)
    {
        if (request.Features.Get<Guest>() is not { } guest)
            return null;
        guest.IsServed = true;
        return guest;
    }
}
