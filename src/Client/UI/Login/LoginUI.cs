namespace Vandor.Client;

/// <summary>The title screen: takes the player from the first picture to a game server that expects him.</summary>
public sealed partial class LoginUI : EventBehaviour
{
    const float ConnectPatience = 30;

    /// <summary>The player signed out: let him choose a server again.</summary>
    public static bool IsNeedServerUI;
    public static LoginUI instance { get; private set; }

    static void ResetStatics() => (IsNeedServerUI, instance) = (false, null);

    static UserInfo User => UserDataMgr.myUserInfo;

    Button mTouchScreen;
    SceneObject mTextTouch;
    SelectGameServerUI mServerUI;
    ServerWaitUI mWaitUI;
    bool mIsLoginAuth;

    public SERVER_INFO SelectedServerInfo { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        instance = this;
        mTouchScreen = GUtilCore.GetChild<Button>(Owner, "Center/touchScreen");
        mTextTouch = GUtilCore.GetChild(Owner, "Bottom/txt_touch_screen");
        mServerUI = GUtilCore.GetChild<SelectGameServerUI>(Owner, "Center/SelectGameServerUI");
        mWaitUI = GUtilCore.GetChild<ServerWaitUI>(Owner, "Center/ServerWaitUI");
        GUtil.SetUILabelText(Owner, "BotRight/txt_version", $"Ver. {GUtilCore.GetAppVersion()}");
        ShowReady(false);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        ReConnectUIMgr.IgnoreLosses = false;
        ReConnectUIMgr.SceneBackAction = CloseLast;
        StartRoutine(Co_LoginProcess());
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (instance == this)
            instance = null;
    }

    bool CloseLast()
    {
        foreach (var window in Owner.GetAllInChildren<Login_BaseUI>())
            if (window.Owner.Active)
                return window.CloseUI();
        return false;
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("Recv_NewAccount", PACKET_ACK_NEW_ACCOUNT account):
                Accepted(account.provider, account.account_id, account.server_list);
                break;
            case ("ShowChannelList", PACKET_ACK_AUTH auth):
                Accepted(auth.provider, auth.account_id, auth.server_list);
                break;
            case ("RecvServerCharInfo", PACKET_ACK_SERVER_CHAR characters):
                RecvServerCharInfo(characters);
                break;
            case ("WaitGameServer", PACKET_ACK_WAIT_CONNECT wait):
                StopRoutine(nameof(Co_GetGameServerInfo));
                mWaitUI.SetServerWaitUI(wait.server_id, wait.wait_count);
                break;
            case ("CancelConnectGameServer", _):
                mWaitUI.Owner.SetActive(false);
                ShowReady(true);
                break;
            case ("ConnectGameServer", _):
                IsNeedServerUI = false;
                LoadLevelMgr.instance.LoadScene(ConstUtil.PATCH_SCENE);
                break;
            case ("LinkAccountUI", _):
                GuestAccount();
                break;
            case ("ConnectBtnEnable" or "Toggle_ScreenTouchUI", _):
                ShowReady(true);
                break;
            case ("BlockUser", _):
                StopRoutine(nameof(Co_GetGameServerInfo));
                break;
        }
        return true;
    }

    void ShowReady(bool ready)
    {
        if (mTouchScreen != null)
            mTouchScreen.Interactable = ready;
        GUtilCore.TrySetActive(mTextTouch, ready);
    }

    // No other service vouches for players here, so whoever has no account plays as a guest.
    void GuestAccount()
    {
        User.SetProviderInfo(SERVICE_PROVIDER.GUEST, "", "", "");
        LoginPacket.instance.SendReq_NewAccount(SERVICE_PROVIDER.GUEST, "", "");
    }

    void Accepted(SERVICE_PROVIDER_INFO provider, string accountId, List<SERVER_INFO> servers)
    {
        mIsLoginAuth = true;
        User.SetProviderInfo(provider?.service_provider ?? SERVICE_PROVIDER.GUEST, accountId, provider?.service_id ?? accountId, "");
        User.SaveProviderInfo();
        GameServerMgr.instance.SetGameServerLitst(servers);
        FirstSelectServer();
        LoginPacket.instance.SendReq_ServerChar();
    }

    void FirstSelectServer()
    {
        var servers = GameServerMgr.instance;
        if (servers.GameServerList.Count == 0)
        {
            GameMsgCore.instance.Show_GameMsgBoxKey("SVR_ERROR_COMMON_TITLE_ERROR", "SVR_ERROR_COMMON_CLOSE_SERVER", eMsgBoxType.Ok);
            return;
        }
        var last = IsNeedServerUI ? null : servers.GetGameServerInfo(LoginPacket.LastConnectedWorld);
        OnChange_GameServerSelect(last ?? servers.RecommendServerList.FirstOrDefault() ?? servers.GameServerList[^1]);
        ShowReady(true);
    }

    public static string ServerName(int serverId) =>
        ConstUtil.GetLanguageText(
            GExcelTableMgr.ServerListTable.arrayData.FirstOrDefault(row => row.ServerID == serverId)?.ServerName ?? "Server_Unknown"
        );

    public void OnChange_GameServerSelect(SERVER_INFO server)
    {
        if (server == null)
            return;
        SelectedServerInfo = server;
        var open = server.server_state == SERVER_INFO.SERVER_STATE.OPEN;
        var name = ServerName(server.server_id);
        GUtil.SetUILabelText(
            Owner,
            "Bottom/spr_server_back/txt_server_name",
            open ? name : $"{name} [{ConstUtil.GetLanguageText("UI_LogIn_ServerState_Down")}]"
        );
    }

    void RecvServerCharInfo(PACKET_ACK_SERVER_CHAR packet)
    {
        GameServerMgr.instance.SetMyCharList(packet.char_list);
        if (LoginPacket.LastConnectedWorld == 0 || IsNeedServerUI)
            OnChange_GameServerSelect(GameServerMgr.instance.GetCharHaveServerInfo());
        if (mServerUI.Owner.Active)
            mServerUI.ActivateUI(SelectedServerInfo);
    }

    [Callable]
    public void OnClick_ChangeServer()
    {
        if (mIsLoginAuth && GameServerMgr.instance.GameServerList.Count > 0)
            mServerUI.ActivateUI(SelectedServerInfo);
    }

    [Callable]
    public void OnClick_LanguageSetting() => GUtilCore.SetActive(Owner, "Center/SelectLanguageUI", true);

    [Callable]
    public void OnClick_Exit() =>
        GameMsgCore.instance.Show_GameMsgBoxKey(
            "UI_System_Notice",
            "UI_Common_ExitGame",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    ReConnectUIMgr.Quit();
            }
        );

    [Callable]
    public void OnClick_TouchScreen()
    {
        if (SelectedServerInfo == null)
            return;
        ShowReady(false);
        FullCharInfo.mGameServerInfo = SelectedServerInfo;
        StopRoutine(nameof(Co_GetGameServerInfo));
        StartRoutine(Co_GetGameServerInfo());
    }

    IEnumerator Co_GetGameServerInfo()
    {
        ZekoSessionMgr.instance.mGameSession.CloseSession();
        yield return null;
        LoginPacket.instance.SendReq_ConnectServer(SelectedServerInfo.server_id, "");
        yield return Wait.Seconds(ConnectPatience);
        ZekoSessionMgr.instance.CloseAll();
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "SystemMsgBox_ConnectFailed_Title",
            "SystemMsgBox_ConnectFailed_Desc",
            eMsgBoxType.Ok,
            (_, _) => LoadLevelMgr.instance.LoadScene(ConstUtil.LOGIN_SCENE)
        );
    }
}
