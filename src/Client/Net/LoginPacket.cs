/*
 * Takes the client from the login server to the game server. ConnectLoginServer leads to
 * Callback_ConnectLoginServer, which signs in or asks for an account; after the server choice,
 * ConnectGameServer leads to Callback_ConnectGameServer, which signs in there through GamePacket.
 * Globals.isReconnect splits the way between: normally the answers go to LoginScene as events and
 * the scene decides what follows, while during an automatic sign-in RecvAck_Auth and
 * RecvAck_ConnectServer take the next step themselves and report failures to ReConnectUIMgr.
 * RegisterHandler has to run before answers can be handled.
 */
namespace Vandor.Client;

/// <summary>Requests to the login server: account, list of game servers, and the access token for one.</summary>
public sealed class LoginPacket
{
    const string KeyLastServer = "LastConnectedChnIndex";

    public static LoginPacket instance { get; } = new();

    static UserInfo User => UserDataMgr.myUserInfo;

    /// <summary>
    /// Answers registered with Pass are only forwarded to LoginScene under the given event name.
    /// The last three need decisions here, so they have their own handlers.
    /// </summary>
    public void RegisterHandler()
    {
        Pass<PACKET_ACK_NEW_ACCOUNT>("RecvAck_NewAccount");
        Pass<PACKET_ACK_WAIT_CONNECT>("RecvAck_WaitServer");
        Pass<PACKET_ACK_CANCEL_CONNECT>("RecvAck_CancelConnect");
        Pass<PACKET_ACK_SERVER_CHAR>("RecvAck_Server_Char");
        Pass<PACKET_ACK_LINK_PROVIDER>("RecvAck_Link_Provider");
        Pass<PACKET_ACK_OVERLAP_PROVIDER>("RecvAck_Overlap_Provider");
        Pass<PACKET_ACK_SELECT_PROVIDER>("RecvAck_Select_Provider");
        Pass<PACKET_ACK_OVERWRITE_PROVIDER>("RecvAck_Overwrite_Provider");
        Pass<PACKET_ACK_UNLINK_PROVIDER>("RecvAck_UnLink_Provider");
        GamePacket.On<PACKET_ACK_AUTH>(RecvAck_Auth);
        GamePacket.On<PACKET_ACK_CONNECT_SERVER>(RecvAck_ConnectServer);
        GamePacket.On<PACKET_ACK_BLOCK_ACCOUNT>(RecvAck_BlockAccount);
    }

    /// <summary>
    /// The message type comes from T alone. GamePacket.On drops unreadable packets before this
    /// lambda runs, so the scene gets no null.
    /// </summary>
    static void Pass<T>(string eventName)
        where T : Record => GamePacket.On<T>(packet => Tell(eventName, packet));

    static void Tell(string eventName, Record packet) => EventNotifier.instance.SendEvent("LoginScene", "", eventName, packet);

    /// <summary>
    /// Goes past GamePacket.Send on purpose: while IsSigningIn is set, that method lets only
    /// PACKET_REQ_AUTH_GAME and PACKET_REQ_ENTER_CHAR through, so login requests would be dropped.
    /// Its check for repeated requests doesn't apply here either.
    /// </summary>
    static void Send(Record packet) => GamePacket.SendReq_Packet(MessageTable.TypeOf(packet), packet);

    /// <summary>
    /// A null or empty id or token is not assigned, so the field stays as the new record has it. A
    /// guest with an id but no token sends only the provider and the id.
    /// </summary>
    static SERVICE_PROVIDER_INFO Provider(SERVICE_PROVIDER sp, string id, string token)
    {
        var provider = new SERVICE_PROVIDER_INFO { service_provider = sp };
        if (!string.IsNullOrEmpty(id))
            provider.service_id = id;
        if (!string.IsNullOrEmpty(token))
            provider.service_token = token;
        return provider;
    }

    public void SendReq_Auth(SERVICE_PROVIDER sp, string id, string token, string accountId)
    {
        Send(
            new PACKET_REQ_AUTH
            {
                provider = Provider(sp, id, token),
                protocol_version = GamePacket.PROTOCOL_VERSION,
                client_version = GUtilCore.GetAppVersion(),
                client_os = Deployment.ClientOS,
                client_locale = SettingUIOptions.GetLanguageCode(),
                account_id = accountId,
            }
        );
        // Stays on screen until an answer arrives and RecvAck_Auth hides it.
        GameMsgCore.instance.Show_SystemMsgText($"[ffffff]{GetLanguageText("UI_LogIn_AccountLink")}...", new Vector3(0, -60, 0));
    }

    public void SendReq_NewAccount(SERVICE_PROVIDER sp, string id, string token) =>
        Send(
            new PACKET_REQ_NEW_ACCOUNT
            {
                provider = Provider(sp, id, token),
                protocol_version = GamePacket.PROTOCOL_VERSION,
                client_version = GUtilCore.GetAppVersion(),
                client_os = Deployment.ClientOS,
                client_locale = SettingUIOptions.GetLanguageCode(),
            }
        );

    /// <summary>
    /// Assigns id and token exactly as passed; the skipping of empty values in Provider doesn't
    /// happen here.
    /// </summary>
    public void SendReq_Link_Provider(SERVICE_PROVIDER sp, string id, string token) =>
        Send(
            new PACKET_REQ_LINK_PROVIDER
            {
                provider_info = new()
                {
                    service_provider = sp,
                    service_id = id,
                    service_token = token,
                },
            }
        );

    public void SendReq_Select_Provider(SERVICE_PROVIDER_INFO select) => Send(new PACKET_REQ_SELECT_PROVIDER { select_provider = select });

    public void SendReq_Overwrite_Provider(SERVICE_PROVIDER_INFO select) =>
        Send(new PACKET_REQ_OVERWRITE_PROVIDER { select_provider = select });

    public void SendReq_UnLink_Provider(SERVICE_PROVIDER_INFO select) => Send(new PACKET_REQ_UNLINK_PROVIDER { provider_info = select });

    public void SendReq_ServerChar() => Send(new PACKET_REQ_SERVER_CHAR());

    public void SendReq_ConnectServer(int serverID, string fbToken) =>
        Send(new PACKET_REQ_CONNECT_SERVER { server_id = serverID, firebase_token = fbToken });

    public void SendReq_CancelConnect(int serverID) => Send(new PACKET_REQ_CANCEL_CONNECT { server_id = serverID });

    /// <summary>Returns false if there is no server to connect to.</summary>
    public bool ConnectLoginServer()
    {
        var connections = ZekoSessionMgr.instance;
        if (!connections.ConnectLoginServer())
            return false;
        connections.mLoginSession.OnConnectServer(Callback_ConnectLoginServer);
        return true;
    }

    /// <summary>
    /// Needs FullCharInfo.mGameServerInfo to be set. Returns false if it is null or the connection
    /// can't be started; true doesn't mean signed in yet, because that request is sent only from
    /// the callback.
    /// </summary>
    public bool ConnectGameServer()
    {
        var (connections, server) = (ZekoSessionMgr.instance, FullCharInfo.mGameServerInfo);
        if (server == null || !connections.ConnectGameServer(server.server_address, (ushort)server.server_port))
            return false;
        connections.mGameSession.OnConnectServer(Callback_ConnectGameServer);
        return true;
    }

    /// <summary>
    /// The order of the tests matters: a guest without an account also meets the second condition
    /// and would get an account before choosing. A guest with account "A1" sends "A1" both as
    /// provider id and as account id, whereas other providers send LinkUserID as the provider id.
    /// </summary>
    void Callback_ConnectLoginServer(bool success)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        // A guest without an account first has to choose how to sign in.
        if (User.SelectProvide == SERVICE_PROVIDER.GUEST && string.IsNullOrEmpty(User.AccountID))
            EventNotifier.instance.SendEvent("LoginUI", "", "LinkAccountUI");
        // Signed in at a provider, but without an account id: the server finds the account, or creates one.
        else if (string.IsNullOrEmpty(User.AccountID))
            SendReq_NewAccount(User.SelectProvide, User.LinkUserID, User.ProviderToken);
        else
            SendReq_Auth(
                User.SelectProvide,
                User.SelectProvide == SERVICE_PROVIDER.GUEST ? User.AccountID : User.LinkUserID,
                User.ProviderToken,
                User.AccountID
            );
    }

    void Callback_ConnectGameServer(bool success)
    {
        // Remembered as soon as the connection calls back, before the server has answered the
        // sign-in.
        SaveLastConnectedWorld();
        if (!Globals.isReconnect)
            GameMsgCore.instance.Show_SystemMsgText(StringFormatKey("PopupSystem_AccountCheck", "[70f38d]"), new Vector3(0, -60, 0));
        GamePacket.instance.SendReq_AuthGame(User.AccountID, User.AccessToken);
    }

    public static void SaveLastConnectedWorld()
    {
        Preferences.Set(KeyLastServer, GetCurrentServerId().ToString());
        Preferences.Save();
    }

    public static void ForgetLastConnectedWorld() => Preferences.Delete(KeyLastServer);

    /// <summary>
    /// Gives 0 when nothing usable is stored, since TryParse fails on null, empty or non-numeric
    /// text: "7" gives 7, "" gives 0.
    /// </summary>
    public static int LastConnectedWorld => int.TryParse(Preferences.GetText(KeyLastServer), out var id) ? id : 0;

    /// <summary>
    /// Outside an automatic sign-in the scene also receives failed results and has to check them
    /// itself. In an automatic one the server list is skipped: the client asks for the current
    /// server again, with an empty Firebase token.
    /// </summary>
    void RecvAck_Auth(PACKET_ACK_AUTH packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (!Globals.isReconnect)
            Tell("RecvAck_Auth", packet);
        else if (packet.result != 0)
            ReConnectUIMgr.instance.ReloginFailed(packet.result);
        else
            SendReq_ConnectServer(GetCurrentServerId(), "");
    }

    /// <summary>
    /// In the normal case the token isn't stored and the login session isn't closed here; the scene
    /// gets the packet and goes on from there.
    /// </summary>
    void RecvAck_ConnectServer(PACKET_ACK_CONNECT_SERVER packet)
    {
        if (!Globals.isReconnect)
        {
            Tell("RecvAck_ConnectServer", packet);
            return;
        }
        if (packet.result != 0)
        {
            ReConnectUIMgr.instance.ReloginFailed(packet.result);
            return;
        }
        // Must come before ConnectGameServer, whose callback signs in with the user's stored
        // access token.
        UserDataMgr.SetLoginInfo(packet.access_token);
        ZekoSessionMgr.instance.mLoginSession.CloseSession();
        // The server reported success, so there is no error code to pass on; 0 stands for a
        // connection that couldn't be started.
        if (!ConnectGameServer())
            ReConnectUIMgr.instance.ReloginFailed(0);
    }

    /// <summary>
    /// Has no branch for an automatic sign-in: in both cases the client quits once the message is
    /// read.
    /// </summary>
    static void RecvAck_BlockAccount(PACKET_ACK_BLOCK_ACCOUNT packet)
    {
        EventNotifier.instance.SendEvent("LoginUI", "", "BlockUser");
        ShowBlocked("SVR_ERROR_AUTH_BLOCK_ACCOUNT", packet.block_time, (_, _) => ReConnectUIMgr.Quit());
    }

    /// <summary>
    /// The optional callback runs when the player confirms the box; GamePacket uses it to finish a
    /// failed automatic sign-in.
    /// </summary>
    public static void ShowBlocked(PACKET_ACK_BLOCK_CHAR packet, GameMsgCore.CALLBACK read = null) =>
        ShowBlocked("SVR_ERROR_AUTH_BLOCK_CHARACTER", packet.block_time, read, GetLanguageText("UI_Login_BlockedFor") + " : ");

    /// <summary>Shows that an account or a hero is blocked, with the reason and the time left.</summary>
    static void ShowBlocked(string reason, long until, GameMsgCore.CALLBACK read, string before = "")
    {
        // A block that has already run out shows 0:00:00, not a negative time. Hours aren't split
        // into days: 93784 seconds give 26 hours, 1563 % 60 = 3 minutes and 4 seconds, shown as
        // 26:03:04.
        var left = Math.Max(0, GTimeMgr.SecondsUntil(until));
        GameMsgCore.instance.Show_SystemMsgBox(
            $"[d80504]{GetLanguageText("UI_Login_AccessBlocked")}[-]",
            $"{GetLanguageText(reason)}\n{before}{left / 3600}:{left / 60 % 60:00}:{left % 60:00}",
            eMsgBoxType.Ok,
            read
        );
    }
}
