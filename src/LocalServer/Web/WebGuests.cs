using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;

namespace Vandor.LocalServer;

/// <summary>Who is connected to the web side. Where there are too many, whoever has been silent longest makes room for the newcomer.</summary>
sealed class WebGuests(int most)
{
    sealed class Guest(WebGuests all, ConnectionContext connection) : IDisposable
    {
        public bool IsServed { get; set; }

        public void SendAway() => connection.Abort(new ConnectionAbortedException("Others want to come in."));

        /// <summary>His answer has gone out, and his silence begins anew.</summary>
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

    /// <summary>Beginning with the one who has been silent longest.</summary>
    readonly List<Guest> _guests = [];

    public ConnectionDelegate Admit(ConnectionDelegate next) =>
        async connection =>
        {
            var guest = new Guest(this, connection);
            Guest? silent = null;
            lock (_guests)
            {
                // The newcomer himself, when all others are being served.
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

    /// <summary>He has asked, and isn't sent away before the result is disposed of.</summary>
    public static IDisposable? Serve(HttpContext request)
    {
        if (request.Features.Get<Guest>() is not { } guest)
            return null;
        guest.IsServed = true;
        return guest;
    }
}
