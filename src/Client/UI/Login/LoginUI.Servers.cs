/*
 * Picks the game server after sign-in and requests the connection to it. Accepted stores the
 * server list and calls FirstSelectServer, which either unlocks the title or leaves that to
 * RecvServerCharInfo, when the list of heroes arrives. StartGame then hands on SelectedServerInfo
 * and starts Co_GetGameServerInfo, which sends the request and limits the wait.
 */
namespace Vandor.Client;

// Choosing a game server and connecting to it.
public sealed partial class LoginUI
{
    const float ConnectPatience = 30,
        TokenPatience = 1;

    /// <summary>
    /// True while the choice of a server waits for the list of heroes. RecvServerCharInfo clears
    /// it, and so does NotAnswered after a timeout.
    /// </summary>
    bool mShowsServers;

    void FirstSelectServer()
    {
        var servers = GameServerMgr.instance;
        if (servers.GameServerList.Count == 0)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey(
                "SVR_ERROR_COMMON_TITLE_ERROR",
                "SVR_ERROR_COMMON_CLOSE_SERVER",
                eMsgBoxType.Ok,
                (_, _) => ShowTitle(eTitle.Again)
            );
            return;
        }
        // 0 stands for no last world, so IsNeedServerUI makes the player choose again. With last =
        // 3 the title is ready at once, even if the lookup finds nothing and the recommended
        // server or the final entry is taken.
        var last = IsNeedServerUI ? 0 : LoginPacket.LastConnectedWorld;
        mShowsServers = last == 0;
        OnChange_GameServerSelect(servers.GetGameServerInfo(last) ?? servers.GetRecommendServer() ?? servers.GameServerList[^1]);
        if (!mShowsServers)
            ShowTitle(eTitle.Ready);
    }

    public static string ServerName(int serverId) =>
        ConstLogin.GetServerListTableData(serverId) is { } row ? GetLanguageText(row.ServerName) : serverId.ToString();

    public void OnChange_GameServerSelect(SERVER_INFO server)
    {
        // A lookup without a result keeps the earlier choice.
        if (server == null)
            return;
        SelectedServerInfo = server;
        var (name, open) = (ServerName(server.server_id), GameServerMgr.IsOpen(server));
        GUtil.SetUILabelText(
            Owner,
            "Bottom/spr_server_back/txt_server_name",
            open ? name : $"[ffffff]{name} [{GetLanguageText("UI_LogIn_ServerState_Down")}]"
        );
        GUtilCore.SetActive(Owner, "Bottom/spr_server_back/spr_check", open);
    }

    // If no server was played on before, choose the one with the player's heroes and open the server list. Until then a click on the title
    // would lead to a server without them.
    void RecvServerCharInfo(PACKET_ACK_SERVER_CHAR packet)
    {
        GameServerMgr.instance.SetMyCharList(packet.char_list);
        if (mShowsServers)
        {
            OnChange_GameServerSelect(GameServerMgr.instance.GetCharHaveServerInfo());
            ShowTitle(eTitle.Ready);
        }
        // A server list that is already open is activated again with the new heroes. A closed one
        // opens only for a pending choice, and not with the local server.
        if (GUtilCore.IsActive(mServerUI) || mShowsServers && AsksNewcomers)
            OnClick_ChangeServer();
        mShowsServers = false;
    }

    /// <summary>Does nothing while the client connects to the chosen server.</summary>
    [Callable]
    public void OnClick_ChangeServer()
    {
        if (mIsLoginAuth && (mTitle == eTitle.Ready || mShowsServers) && GameServerMgr.instance.IsHaveGameServer())
            mServerUI.ActivateUI(SelectedServerInfo);
    }

    void StartGame()
    {
        ShowTitle(eTitle.Busy);
        FullCharInfo.mGameServerInfo = SelectedServerInfo;
        // An earlier attempt has to end first, or its timeout would close the sessions of the new
        // one.
        StopRoutine(nameof(Co_GetGameServerInfo));
        StartRoutine(Co_GetGameServerInfo());
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_START_GAME);
        AnalysisMgr.Event_StartGame();
        AnalysisMgr.Event_ChannelConnect(GetServerCode());
    }

    /// <summary>
    /// The number is added to the result of the switch: server 12 gives "KR12" in KR, but "12" in a
    /// region without a code, such as Global.
    /// </summary>
    string GetServerCode() =>
        SelectedServerInfo == null
            ? ""
            : ZekoSessionMgr._Nation switch
            {
                GameServiceNation.S_America => "SA",
                GameServiceNation.KR => "KR",
                GameServiceNation.SouthEastAsia => "SE",
                GameServiceNation.Thailand => "TH",
                GameServiceNation.N_America => "NA",
                _ => "",
            } + SelectedServerInfo.server_id;

    IEnumerator Co_GetGameServerInfo()
    {
        ZekoSessionMgr.instance.mGameSession.CloseSession();
        yield return null;
        var push = PushMgr.instance;
        // Waits about a second at most for the push token, and not at all if push is unavailable.
        // Without a token the request is sent with an empty one.
        for (var waited = 0f; push.IsAvailableFCM && push._FCMToken.Length == 0 && waited < TokenPatience; waited += Clock.UnscaledDelta)
            yield return null;
        LoginPacket.instance.SendReq_ConnectServer(SelectedServerInfo.server_id, push._FCMToken);
        // If this routine is still running after the wait, the connection counts as failed.
        yield return Wait.Seconds(ConnectPatience);
        ZekoSessionMgr.instance.CloseAll();
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "SystemMsgBox_ConnectFailed_Title",
            "SystemMsgBox_ConnectFailed_Desc",
            eMsgBoxType.Ok,
            (_, _) => LoadLevelMgr.instance.LoadScene(LOGIN_SCENE)
        );
    }
}
