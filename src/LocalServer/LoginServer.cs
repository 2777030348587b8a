/*
 * Brings signed-in clients to a game server by way of a waiting line and a token. The constructor
 * registers the handlers and then creates the wire, whose callbacks attach a Visitor to a session
 * and route its messages. Connect admits a visitor at once or puts him in line; MoveLine, run by
 * the loop, shortens the line and admits those who reach its end. Admit stores a token in _tokens,
 * where Redeem finds it again. Connect and ListCharacters depend on Visitor.Account, which the
 * sign-in handlers set.
 */
using System.Security.Cryptography;

namespace Vandor.LocalServer;

/// <summary>The login server: signs accounts in, lists the game servers and gives players a token for one of them.</summary>
public sealed partial class LoginServer
{
    /// <summary>
    /// State of one session, kept as its Owner from the moment it opens.
    /// </summary>
    sealed class Visitor
    {
        public required ServerSession Session;

        /// <summary>The account that is signed in. Another account loses the place in the waiting line.</summary>
        public Account? Account
        {
            get;
            set
            {
                // Keeps the rule that a visitor who waits has an account: Connect sets WaitsFor
                // only for a signed-in visitor, and signing out clears it here. Admit relies on
                // this when it uses Account without a test.
                if (value != field)
                    WaitsFor = 0;
                field = value;
            }
        }
        /// <summary>
        /// WaitsFor is the number of the wanted server, or 0 for none. Place has a meaning only
        /// while WaitsFor is set.
        /// </summary>
        public int WaitsFor,
            Place;

        public void Tell(Record record) => Session.Send(record);
    }

    /// <summary>
    /// Counted on the loop's clock: a token given at 100 is good until just before 3700.
    /// </summary>
    const double TokenLife = 3600;

    readonly LocalGame _game;
    readonly Routes<Visitor> _routes = new();
    /// <summary>
    /// Keyed by the token. An account has one entry at most, because Admit removes the older ones
    /// before it adds another.
    /// </summary>
    readonly Dictionary<string, (string Account, int Server, double Until)> _tokens = new(StringComparer.Ordinal);

    public WireServer Wire { get; }
    public ushort Port => Wire.Port;

    public LoginServer(LocalGame game, byte[] secret)
    {
        _game = game;
        RouteAccounts();
        _routes.On<PACKET_REQ_SERVER_CHAR>(ListCharacters);
        _routes.On<PACKET_REQ_REFRESH_SERVER>((who, _) => who.Tell(new PACKET_ACK_REFRESH_SERVER { server_list = { Servers() } }));
        _routes.On<PACKET_REQ_CONNECT_SERVER>(Connect);
        _routes.On<PACKET_REQ_CANCEL_CONNECT>(
            (who, _) =>
            {
                who.WaitsFor = 0;
                who.Tell(new PACKET_ACK_CANCEL_CONNECT());
            }
        );
        // Created after the routes, so that they are complete when messages arrive. Received casts
        // Owner without a test, which holds because Opened has put a Visitor there.
        Wire = new WireServer(game.Loop, secret)
        {
            Fuse = game.Fuse,
            Settle = game.Accounts.Commit,
            Opened = session => session.Owner = new Visitor { Session = session },
            StandingOf = static session => session.Owner is Visitor { Account: not null } ? Standing.SignedIn : Standing.Unknown,
            Received = (session, type, message) => _routes.Handle((Visitor)session.Owner!, session, type, message),
        };
        game.Loop.Every(1, MoveLine);
    }

    /// <summary>
    /// Used for servers without an entry in the options: open, with no load and no line.
    /// </summary>
    static readonly ServerNature Plain = new();

    ServerNature NatureOf(int server) => _game.Options.Servers.GetValueOrDefault(server, Plain);

    List<SERVER_INFO> Servers() =>
        [
            .. _game.Game.Tables.ServerListTable.arrayData.Select(row =>
            {
                var nature = NatureOf(row.ServerID);
                // Whatever their number, all servers lead to the one game server's port, so its
                // players count towards the load of each. With a load of 85 and 20 players the sum
                // of 105 is cut to 100.
                var info = new SERVER_INFO
                {
                    server_id = row.ServerID,
                    server_address = "127.0.0.1",
                    server_port = _game.Game.Wire.Port,
                    server_state = nature.Closed ? SERVER_INFO.SERVER_STATE.CLOSED : SERVER_INFO.SERVER_STATE.OPEN,
                    session_ratio = Math.Min(100, nature.Load + _game.Game.PlayerCount),
                    is_new_server = row.IsNewServer == 1,
                    is_recommended_server = row.IsRecommended == 1,
                    is_pcstyle_server = nature.PcStyle,
                };
                if (row.RecommendedServerRewardItemID > 0)
                    info.recommended_server_item_id = row.RecommendedServerRewardItemID;
                return info;
            }),
        ];

    void ListCharacters(Visitor who, PACKET_REQ_SERVER_CHAR _)
    {
        var answer = new PACKET_ACK_SERVER_CHAR();
        // Without a sign-in the list goes out empty, not as an error.
        if (who.Account is not null)
            answer.char_list.AddRange(Providers.HeroesOf(who.Account).Select(Providers.Describe));
        who.Tell(answer);
    }

    void Connect(Visitor who, PACKET_REQ_CONNECT_SERVER request)
    {
        var known = _game.Game.Tables.ServerListTable.arrayData.Any(row => row.ServerID == request.server_id);
        var nature = NatureOf(request.server_id);
        if (who.Account is null || !known || nature.Closed)
        {
            // ClosedServer is told only to a signed-in visitor who asks for a known server; the
            // other two cases come first.
            who.Tell(new PACKET_ACK_CONNECT_SERVER { result = who.Account is null || !known ? Errors.WrongRequest : Errors.ClosedServer });
            return;
        }
        // A repeated request keeps the place in the waiting line.
        if (who.WaitsFor != request.server_id)
            (who.WaitsFor, who.Place) = (request.server_id, Math.Max(nature.Line, _game.Options.WaitingLine));
        // Without a line the token follows at once. Since Admit clears WaitsFor, a request after
        // that draws a new place.
        if (who.Place > 0)
            TellPlace(who);
        else
            Admit(who);
    }

    static void TellPlace(Visitor who) => who.Tell(new PACKET_ACK_WAIT_CONNECT { server_id = who.WaitsFor, wait_count = who.Place });

    void MoveLine()
    {
        foreach (var session in Wire.Sessions)
            if (session.Owner is Visitor { WaitsFor: > 0 } who)
            {
                // A visitor who starts at 3 is told 2 and 1 on the next two runs and is admitted
                // on the third.
                if (--who.Place > 0)
                    TellPlace(who);
                else
                    Admit(who);
            }
    }

    void Admit(Visitor who)
    {
        var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        // Must come before the new token is stored, or it would be removed as well.
        ForgetTokens(who.Account!);
        _tokens[token] = (who.Account!.Id, who.WaitsFor, _game.Loop.Now + TokenLife);
        who.Tell(
            new PACKET_ACK_CONNECT_SERVER
            {
                server_id = who.WaitsFor,
                access_token = token,
                login_server_id = 1,
            }
        );
        // Cleared last, since the token and the answer both need the server's number.
        who.WaitsFor = 0;
    }

    void ForgetTokens(Account account)
    {
        // Also sweeps out expired tokens of other accounts, so they don't pile up. ToList ends the
        // search before the first removal changes the dictionary.
        foreach (var old in _tokens.Where(entry => entry.Value.Account == account.Id || entry.Value.Until < _game.Loop.Now).ToList())
            _tokens.Remove(old.Key);
    }

    /// <summary>The account and server that a token was given for. A token can be used again until it expires, as a client that lost its
    /// connection reconnects with it.</summary>
    public (Account? Account, int Server) Redeem(string account, string token) =>
        _tokens.TryGetValue(token, out var entry) && entry.Account == account && entry.Until > _game.Loop.Now
            ? (_game.Accounts.Find(account), entry.Server)
            : default;
}
