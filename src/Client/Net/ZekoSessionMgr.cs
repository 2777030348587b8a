/*
 * Holds the login and the game connection and routes received packets to their handlers. A
 * packet's number alone decides which server it belongs to; both sessions share one handler table,
 * and Handle drops packets from the wrong server. The gate service's answer supplies the login
 * address, so mFirstConnectInfo has to be set before ConnectLoginServer. The remaining methods
 * choose the service region, whose name also becomes part of the web page addresses.
 */
namespace Vandor.Client;

/// <summary>
/// The names are data: GetNation compares them with table keys. End, with the value 100, is its
/// result for an unknown key if no default is wanted.
/// </summary>
public enum GameServiceNation
{
    S_America,
    KR,
    Oceania,
    SouthEastAsia,
    Thailand,
    N_America,
    RussiaCIS,
    Europe,
    Taiwan,
    Global = 99,
    End,
}

/// <summary>Owns both connections and the packet handlers.</summary>
public sealed class ZekoSessionMgr : MonoSingleton<ZekoSessionMgr>
{
    public delegate void MessageHandler(MessageType type, QuoMessage body);

    public const string KeyNation = "KeyNation";
    /// <summary>
    /// Smallest number of a game server packet: 20000 still belongs to the login server.
    /// </summary>
    const int FirstGameMessage = 20001;

    [Lasting("The names of the protocol.")]
    static Dictionary<string, MessageType> mCachedMessageTypes;

    /// <summary>Answer of the gate service at the start.</summary>
    public static FirstConnectInfo mFirstConnectInfo;
    public static string mLoginWebUrl = "";
    public static GameServiceNation _Nation = GameServiceNation.KR;
    public static List<string> _ExceptionNationList = [];

    static void ResetStatics()
    {
        (mFirstConnectInfo, mLoginWebUrl, _Nation) = (null, "", GameServiceNation.KR);
        _ExceptionNationList = [];
    }

    readonly Dictionary<MessageType, MessageHandler> message_handlers_ = [];

    public ZekoSession mLoginSession { get; } = new(CONNECT_SERVER.LOGIN_SERVER);
    public ZekoSession mGameSession { get; } = new(CONNECT_SERVER.GAME_SERVER);

    protected override void AwakeSelf()
    {
        LoginPacket.instance.RegisterHandler();
        GamePacket.instance.RegisterHandler();
    }

    /// <summary>Server that handles a packet type.</summary>
    public static CONNECT_SERVER ServerOf(MessageType type) =>
        (int)type < FirstGameMessage ? CONNECT_SERVER.LOGIN_SERVER : CONNECT_SERVER.GAME_SERVER;

    public ZekoSession SessionOf(MessageType type) => ServerOf(type) == CONNECT_SERVER.LOGIN_SERVER ? mLoginSession : mGameSession;

    public void RegisterHandler(MessageType msgType, MessageHandler handler) => message_handlers_[msgType] = handler;

    /// <summary>Passes a message to its handler. Ignores messages that belong to the other server.</summary>
    public void Handle(CONNECT_SERVER from, MessageType type, QuoMessage body)
    {
        if (ServerOf(type) != from)
            GLog.LogWarning($"{type} from {from} was ignored: it belongs to the other server");
        else if (message_handlers_.TryGetValue(type, out var handler))
            handler(type, body);
    }

    public static MessageType GetMessageType(string name)
    {
        // Enum members that share a number also share the ToString result, and ToDictionary would
        // throw on the duplicate key. DistinctBy prevents that.
        mCachedMessageTypes ??= Enum.GetValues<MessageType>().DistinctBy(type => type.ToString()).ToDictionary(type => type.ToString());
        return mCachedMessageTypes.GetValueOrDefault(name);
    }

    /// <summary>
    /// Unanswered.Patience, 25 seconds, has to stay longer than the ping timeout of 20 seconds set
    /// here.
    /// </summary>
    public static TcpTransportOption MakeOption() =>
        new()
        {
            AutoReconnect = true,
            ConnectionTimeout = 10,
            EnablePing = Deployment.UsePing,
            PingIntervalSeconds = 1,
            PingTimeoutSeconds = 20,
        };

    public bool ConnectLoginServer()
    {
        // Without a gate answer, or with an empty service, host and port stay empty, so Connect
        // refuses and the caller gets false.
        var (host, port) = mFirstConnectInfo is { service.Length: > 0 } gate
            ? (gate.info.login_server_ip, gate.info.login_server_port)
            : ("", (ushort)0);
        GLog.Log($"============ 로그인서버접속:IP({host}) Port({port})");
        return Connect(mLoginSession, host, port);
    }

    public bool ConnectGameServer(string IP, ushort PORT)
    {
        GLog.TestLog($"============ 게임서버접속:IP({IP}) Port({PORT})");
        if (Connect(mGameSession, IP, PORT))
            return true;
        GLog.LogError("[ConnectGameServer] IP is null");
        return false;
    }

    /// <summary>
    /// True means only that the address was usable. Whether the connection succeeds is reported
    /// later through the session's callbacks.
    /// </summary>
    static bool Connect(ZekoSession session, string host, ushort port)
    {
        if (string.IsNullOrEmpty(host) || port == 0)
            return false;
        session.CreateSession(host, port);
        return true;
    }

    public void CloseAll()
    {
        mLoginSession.CloseSession();
        mGameSession.CloseSession();
    }

    /// <summary>
    /// Nothing is inserted between the parts, so mLoginWebUrl has to end with its own separator.
    /// </summary>
    public static string _TermsPath => $"{mLoginWebUrl}Terms_{_Nation}.html";
    public static string _PolicyPath => $"{mLoginWebUrl}Policy_{_Nation}.html";
    public static string _Withdrawl => $"{mLoginWebUrl}Withdrawal_{_Nation}.html";

    public static GameServiceNation GetNation(string localInfoKey, bool exceptionDefault)
    {
        // Enum.Parse would throw on an unknown name but accept a number such as "99"; this check
        // lets only exact names through.
        if (Enum.GetNames<GameServiceNation>().Contains(localInfoKey))
            return Enum.Parse<GameServiceNation>(localInfoKey);
        GLog.MustLog("Invalid Input " + localInfoKey);
        return exceptionDefault ? GetDefaultNation() : GameServiceNation.End;
    }

    public static bool IsExceptionNation(GameServiceNation nation) => _ExceptionNationList.Contains(nation.ToString());

    public static GameServiceNation GetDefaultNation() => GameServiceNation.Global;

    /// <summary>Region that serves a country. For an unknown country, the region of the first row.</summary>
    public static GameServiceNation GetConnectRegionByNation(string nation)
    {
        var rows = GExcelTableMgr.LocalInfoTable.arrayData;
        // An empty country takes the first row, while one that no row lists gives Global. Entries
        // aren't trimmed, so a space after a comma prevents a match.
        var row = string.IsNullOrEmpty(nation)
            ? rows.FirstOrDefault()
            : Array.Find(rows, row => row.IncludeCountry.Split(',').Contains(nation));
        return row == null ? GameServiceNation.Global : GetNation(row.Key, true);
    }

    public static TData_LocalInfo GetLocalInfoByEnum(GameServiceNation nation)
    {
        // A row with an unknown key counts as Global here. If no row fits, the result is null.
        var row = Array.Find(GExcelTableMgr.LocalInfoTable.arrayData, row => GetNation(row.Key, true) == nation);
        if (row == null)
            GLog.MustLog("Invalid TData_LocalInfo and Nation Input!");
        return row;
    }
}
