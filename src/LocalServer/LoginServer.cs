using System.Security.Cryptography;

namespace Vandor.LocalServer;

/// <summary>Knows accounts, lists the game servers and lets players through to them.</summary>
public sealed class LoginServer
{
    sealed class Visitor
    {
        public required ServerSession Session;
        public Account? Account;
        public int WaitsFor,
            Place;
    }

    const double TokenLife = 3600;

    readonly LocalGame _game;
    readonly Routes<Visitor> _routes = new();
    readonly Dictionary<string, (string Account, double Until)> _tokens = new(StringComparer.Ordinal);

    public WireServer Wire { get; }
    public ushort Port => Wire.Port;

    public LoginServer(LocalGame game, byte[] secret)
    {
        _game = game;
        _routes.On<PACKET_REQ_AUTH>(MessageType.packet_req_auth, Enter);
        _routes.On<PACKET_REQ_NEW_ACCOUNT>(MessageType.packet_req_new_account, NewAccount);
        _routes.On<PACKET_REQ_SERVER_CHAR>(MessageType.packet_req_server_char, ListCharacters);
        _routes.On<PACKET_REQ_REFRESH_SERVER>(
            MessageType.packet_req_refresh_server,
            (who, _) =>
                who.Session.Send(MessageType.packet_ack_refresh_server, new PACKET_ACK_REFRESH_SERVER { server_list = { Servers() } })
        );
        _routes.On<PACKET_REQ_CONNECT_SERVER>(MessageType.packet_req_connect_server, Connect);
        _routes.On<PACKET_REQ_CANCEL_CONNECT>(
            MessageType.packet_req_cancel_connect,
            (who, _) =>
            {
                who.WaitsFor = 0;
                who.Session.Send(MessageType.packet_ack_cancel_connect, new PACKET_ACK_CANCEL_CONNECT());
            }
        );
        Wire = new WireServer(game.Loop, secret)
        {
            Opened = session => session.Owner = new Visitor { Session = session },
            Received = (session, type, message) => _routes.Handle((Visitor)session.Owner!, session, type, message),
        };
        game.Loop.Every(1, MoveLine);
    }

    List<SERVER_INFO> Servers() =>
        [
            .. _game.Game.Tables.ServerListTable.arrayData.Select(
                (row, i) =>
                    new SERVER_INFO
                    {
                        server_id = row.ServerID,
                        server_address = "127.0.0.1",
                        server_port = _game.Game.Wire.Port,
                        server_state = SERVER_INFO.SERVER_STATE.OPEN,
                        session_ratio = Math.Min(100, 8 + 22 * i + _game.Game.PlayerCount),
                        is_new_server = row.IsNewServer == 1,
                        is_recommended_server = row.IsRecommended == 1,
                    }
            ),
        ];

    static SERVICE_PROVIDER_INFO Guest(Account account) => new() { service_provider = SERVICE_PROVIDER.GUEST, service_id = account.Id };

    void Enter(Visitor who, PACKET_REQ_AUTH request)
    {
        var answer = new PACKET_ACK_AUTH();
        who.Account = request.account_id.Length > 0 ? _game.Accounts.Find(request.account_id) : null;
        if (request.protocol_version != (int)PROTOCOL_INFO.VERSION)
            answer.result = Errors.OldVersion;
        else if (who.Account is null)
            answer.result = Errors.WrongAccount;
        else
        {
            answer.account_id = who.Account.Id;
            answer.provider = Guest(who.Account);
            answer.server_list.AddRange(Servers());
        }
        who.Session.Send(MessageType.packet_ack_auth, answer);
    }

    void NewAccount(Visitor who, PACKET_REQ_NEW_ACCOUNT request)
    {
        var answer = new PACKET_ACK_NEW_ACCOUNT();
        // Nobody here can vouch for other services' users.
        if (request.protocol_version != (int)PROTOCOL_INFO.VERSION)
            answer.result = Errors.OldVersion;
        else if (request.provider.service_provider != SERVICE_PROVIDER.GUEST)
            answer.result = Errors.WrongAccount;
        else
        {
            who.Account = _game.Accounts.Create();
            answer.account_id = who.Account.Id;
            answer.provider = Guest(who.Account);
            answer.server_list.AddRange(Servers());
        }
        who.Session.Send(MessageType.packet_ack_new_account, answer);
    }

    void ListCharacters(Visitor who, PACKET_REQ_SERVER_CHAR _)
    {
        var answer = new PACKET_ACK_SERVER_CHAR();
        if (who.Account is not null)
            answer.char_list.AddRange(
                who.Account.Characters.Select(character => new SERVER_CHAR_INFO
                {
                    server_id = character.Server,
                    char_name = character.Name,
                    char_class = character.Class,
                    char_level = character.Level,
                    logout_time = character.LastLogout,
                })
            );
        who.Session.Send(MessageType.packet_ack_server_char, answer);
    }

    void Connect(Visitor who, PACKET_REQ_CONNECT_SERVER request)
    {
        if (who.Account is null || !_game.Game.Tables.ServerListTable.arrayData.Any(row => row.ServerID == request.server_id))
        {
            who.Session.Send(MessageType.packet_ack_connect_server, new PACKET_ACK_CONNECT_SERVER { result = Errors.WrongAccount });
            return;
        }
        (who.WaitsFor, who.Place) = (request.server_id, _game.Options.WaitingLine);
        if (who.Place > 0)
            who.Session.Send(
                MessageType.packet_ack_wait_connect,
                new PACKET_ACK_WAIT_CONNECT { server_id = who.WaitsFor, wait_count = who.Place }
            );
        else
            Admit(who);
    }

    void MoveLine()
    {
        foreach (var session in Wire.Sessions)
            if (session.Owner is Visitor { WaitsFor: > 0 } who)
            {
                if (--who.Place > 0)
                    session.Send(
                        MessageType.packet_ack_wait_connect,
                        new PACKET_ACK_WAIT_CONNECT { server_id = who.WaitsFor, wait_count = who.Place }
                    );
                else
                    Admit(who);
            }
    }

    void Admit(Visitor who)
    {
        var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        foreach (var old in _tokens.Where(entry => entry.Value.Account == who.Account!.Id || entry.Value.Until < _game.Loop.Now).ToList())
            _tokens.Remove(old.Key);
        _tokens[token] = (who.Account!.Id, _game.Loop.Now + TokenLife);
        who.Session.Send(
            MessageType.packet_ack_connect_server,
            new PACKET_ACK_CONNECT_SERVER
            {
                server_id = who.WaitsFor,
                access_token = token,
                login_server_id = 1,
            }
        );
        who.WaitsFor = 0;
    }

    /// <summary>The account that a token was given to. It serves until it lapses: a game that lost its connection comes with it again.</summary>
    public Account? Redeem(string account, string token) =>
        _tokens.TryGetValue(token, out var entry) && entry.Account == account && entry.Until > _game.Loop.Now
            ? _game.Accounts.Find(account)
            : null;
}

/// <summary>What goes wrong, in the numbers that the game has texts for.</summary>
static class Errors
{
    public const int WrongAccount = 120001,
        WrongToken = 120002,
        OldVersion = 120003;
    public const int NameTaken = 130001,
        WrongName = 130002,
        TooManyCharacters = 130003,
        NoCharacter = 130004;
    public const int SkillNotReady = 131001,
        TooFar = 131002,
        NoResource = 131003,
        MaxLevel = 131004;
    public const int QuestNotReady = 132001;
    public const int NoItem = 134001,
        CannotUse = 134002,
        TooPoor = 134039;
    public const int CannotGo = 135001;
    public const int Nobody = 136001,
        Declines = 136002,
        Taken = 136003,
        Full = 136004,
        NoRight = 136005;
}
