/*
 * Keeps one server connection at a time and passes the network library's callbacks on to the
 * client. CreateSession opens the connection, and CloseSession has to run before another can be
 * opened. Messages go to ZekoSessionMgr.Handle together with the server they came from; closed
 * sessions and transport failures go to ReConnectUIMgr. An established transport first runs the
 * waiting callback, then tells ReConnectUIMgr whether it is a reconnect.
 */
namespace Vandor.Client;

public enum CONNECT_SERVER
{
    LOGIN_SERVER,
    GAME_SERVER,
}

/// <summary>Connection to the login server or the game server. Each connect creates a new session; the old one still sends its pending
/// messages and is then destroyed.</summary>
public sealed class ZekoSession(CONNECT_SERVER serverType)
{
    public delegate void ConnectServerHandler(bool success);

    ConnectServerHandler _waiting;

    public QuorinSession getNetwork { get; private set; }
    public string getSessionID { get; private set; } = "";

    /// <summary>Whether the session was connected before.</summary>
    public bool _reconnected { get; private set; }

    /// <summary>Sets the callback for the next established connection. It is called once; a new callback replaces the old one.</summary>
    public void OnConnectServer(ConnectServerHandler handler) => _waiting = handler;

    public void CreateSession(string ip, ushort port)
    {
        // An open session is kept and the new address ignored, so call CloseSession first to
        // change servers.
        if (getNetwork != null)
            return;
        var session = QuorinSession.Create(ip, new SessionOption { sessionReliability = true });
        session.ReceivedMessageCallback += OnReceivedMessage;
        session.SessionEventCallback += OnSessionEvent;
        session.TransportEventCallback += (_, type) => OnTransportEvent(type);
        session.TransportErrorCallback += (_, error) => OnTransportError(error);
        session.Connect(TransportProtocol.kTcp, QuoEncoding.kProtobuf, port, ZekoSessionMgr.MakeOption());
        getNetwork = session;
        _reconnected = false;
    }

    public void CloseSession()
    {
        QuorinSession.StopAndDestroy(getNetwork);
        getNetwork = null;
        getSessionID = "";
        // A callback that is still waiting is dropped without a call, so set a new one after
        // closing, not before.
        _waiting = null;
    }

    void OnReceivedMessage(string msg_type, QuoMessage message)
    {
        // The number takes precedence over the name. An unknown name becomes type 0, which counts
        // as a login server packet, so Handle ignores it when it comes from the game server.
        var type = message.msgtype2Specified ? (MessageType)message.msgtype2 : ZekoSessionMgr.GetMessageType(msg_type);
        ZekoSessionMgr.instance.Handle(serverType, type, message);
    }

    void OnSessionEvent(SessionEventType type, string sessionid)
    {
        if (type == SessionEventType.kOpened)
            getSessionID = sessionid;
        if (type == SessionEventType.kRedirectSucceeded)
            Unanswered.Forget();
        if (type is not (SessionEventType.kClosed or SessionEventType.kRedirectFailed))
            return;
        // Closing first sets getNetwork to null, so the later repair can't try to reconnect the
        // ended session and has to sign in again.
        CloseSession();
        ReConnectUIMgr.instance.ZekoSessionEvent(type == SessionEventType.kClosed ? eNetType.SessionClosed : eNetType.ConnectFailed);
    }

    void OnTransportEvent(TransportEventType type)
    {
        if (type != TransportEventType.kStarted)
            return;
        // Cleared before the call, so that a callback set by the handler itself isn't lost.
        var waiting = _waiting;
        _waiting = null;
        waiting?.Invoke(true);
        // _reconnected changes only after this call: the first start of a session passes false,
        // later ones true.
        ReConnectUIMgr.instance.TransportStarted(serverType, again: _reconnected);
        _reconnected = true;
        Globals.isGameZoneZekoConnect = true;
    }

    static void OnTransportError(TransportError error)
    {
        switch (error.type)
        {
            case TransportError.Type.kStartingFailed or TransportError.Type.kEncryptionFailed:
                ReConnectUIMgr.instance.ZekoSessionEvent(eNetType.ConnectFailed);
                break;
            case TransportError.Type.kConnectionTimeout:
                ReConnectUIMgr.instance.ZekoSessionEvent(eNetType.ConnectTimeout);
                break;
            case TransportError.Type.kDisconnected or TransportError.Type.kReceivingFailed or TransportError.Type.kSendingFailed:
                ReConnectUIMgr.instance.ZekoSessionEvent(eNetType.Disconnected);
                break;
            default:
                GLog.Log("OnTransportError type : " + error);
                break;
        }
    }
}
