using System.Collections.Concurrent;

namespace Vandor.Play.Tests;

/// <summary>A second player without a client: it signs in with another account over a real connection, and the test sends and receives its
/// packets.</summary>
sealed class Companion : IDisposable
{
    readonly Game _game;
    readonly ConcurrentQueue<(MessageType Type, QuoMessage Message)> _heard = new();
    readonly QuorinSession _session;

    public long Id { get; }

    /// <summary>Signs in at the login server as a new guest, and stops there.</summary>
    public Companion(Game game)
    {
        _game = game;
        _session = Open(game.Server.Login.Wire.Port);
        Say(Newcomer);
        Hear<PACKET_ACK_NEW_ACCOUNT>();
    }

    static PACKET_REQ_NEW_ACCOUNT Newcomer =>
        new()
        {
            provider = new() { service_provider = SERVICE_PROVIDER.GUEST },
            protocol_version = (int)PROTOCOL_INFO.VERSION,
            client_version = "",
            client_os = "",
            client_locale = "",
        };

    public Companion(Game game, string name, int classId)
    {
        _game = game;
        var login = Open(game.Server.Login.Wire.Port);
        Say(login, Newcomer);
        var account = Hear<PACKET_ACK_NEW_ACCOUNT>().account_id;
        _session = EnterGame(login, account);
        Say(
            new PACKET_REQ_CREATE_CHAR
            {
                name = name,
                class_id = classId,
                head_type = 0,
            }
        );
        Id = Hear<PACKET_ACK_CREATE_CHAR>().created_char_id;
        Say(new PACKET_REQ_ENTER_CHAR { char_id = Id });
        Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
        Hear<PACKET_ACK_ENTERED_ZONE>();
    }

    /// <summary>Signs in with an account that is already in use, as a second client would, and stops at the list of heroes.</summary>
    public Companion(Game game, string account)
    {
        _game = game;
        var login = Open(game.Server.Login.Wire.Port);
        Say(
            login,
            new PACKET_REQ_AUTH
            {
                provider = new() { service_provider = SERVICE_PROVIDER.GUEST },
                protocol_version = (int)PROTOCOL_INFO.VERSION,
                client_version = "",
                client_os = "",
                client_locale = "",
                account_id = account,
            }
        );
        _session = EnterGame(login, account);
        Hear<PACKET_ACK_AUTH_GAME>();
    }

    /// <summary>Signs in again with an existing hero. The test can read the packets that he gets while he enters.</summary>
    public Companion(Game game, string account, long hero)
        : this(game, account)
    {
        Id = hero;
        Say(new PACKET_REQ_ENTER_CHAR { char_id = hero });
        Say(new PACKET_REQ_CLIENT_STATE_PLAYABLE());
    }

    public bool IsIn => _session.Started;

    QuorinSession Open(ushort port)
    {
        var session = QuorinSession.Create("127.0.0.1", new SessionOption { sessionReliability = true });
        session.ReceivedMessageCallback += (_, message) => _heard.Enqueue(((MessageType)message.msgtype2, message));
        session.Connect(TransportProtocol.kTcp, QuoEncoding.kProtobuf, port, ZekoSessionMgr.MakeOption());
        return session;
    }

    /// <summary>Signs in at the game server with the token that the login server issues for this account.</summary>
    QuorinSession EnterGame(QuorinSession login, string account)
    {
        Say(login, new PACKET_REQ_CONNECT_SERVER { server_id = 1 });
        var token = Hear<PACKET_ACK_CONNECT_SERVER>().access_token;
        QuorinSession.Destroy(login);
        var session = Open(_game.Server.Game.Wire.Port);
        Say(
            session,
            new PACKET_REQ_AUTH_GAME
            {
                account = account,
                access_token = token,
                protocol_version = (int)PROTOCOL_INFO.VERSION,
                client_version = "",
                client_os = "",
                client_locale = "",
            }
        );
        return session;
    }

    static void Say(QuorinSession session, Protocol.Record request)
    {
        var type = MessageTable.TypeOf(request);
        session.SendMessage(type, QuorinMessage.CreateQuoMessage(request, type));
    }

    public void Say(Protocol.Record request) => Say(_session, request);

    /// <summary>Waits for the next packet of this type. Packets received before it are dropped.</summary>
    public T Hear<T>()
        where T : Protocol.Record, new()
    {
        var record = new T();
        var type = MessageTable.TypeOf<T>();
        _game.Until(
            () =>
            {
                while (_heard.TryDequeue(out var next))
                    if (next.Type == type)
                        return next.Message.Kept.Extract((int)type, record);
                return false;
            },
            type.ToString()
        );
        return record;
    }

    /// <summary>Sends a request and waits for the answer.</summary>
    public T Ask<T>(Protocol.Record request)
        where T : Protocol.Record, new()
    {
        Say(request);
        return Hear<T>();
    }

    /// <summary>Drops all packets received so far.</summary>
    public void Forget() => _heard.Clear();

    /// <summary>All packets received since the last call.</summary>
    public IEnumerable<(MessageType Type, Protocol.Record Record)> Listen()
    {
        while (_heard.TryDequeue(out var next))
        {
            var record = MessageTable.Create(next.Type);
            if (record != null && next.Message.Kept.Extract((int)next.Type, record))
                yield return (next.Type, record);
        }
    }

    public void Dispose() => QuorinSession.Destroy(_session);
}
