namespace Vandor.Client;

/// <summary>The title screen: takes the player from the first picture to a game server that expects him.</summary>
public sealed partial class LoginUI : EventBehaviour
{
    enum eTitle
    {
        /// <summary>Something is under way; a tap does nothing.</summary>
        Busy,

        /// <summary>A tap starts the game.</summary>
        Ready,

        /// <summary>Signing in failed; a tap tries again.</summary>
        Again,
    }

    /// <summary>The player signed out: let him choose a server again.</summary>
    public static bool IsNeedServerUI;
    public static LoginUI instance { get; private set; }

    static void ResetStatics()
    {
        (IsNeedServerUI, instance) = (false, null);
        sUIDic.Clear();
        sSceneUIDic.Clear();
    }

    static UserInfo User => UserDataMgr.myUserInfo;

    Button mTouchScreen;
    SceneObject mTextTouch;
    SelectGameServerUI mServerUI;
    ServerWaitUI mWaitUI;
    InspectUI mInspectUI;
    eTitle mTitle;

    /// <summary>The login server knows whose account this is.</summary>
    public bool mIsLoginAuth { get; private set; }
    public SERVER_INFO SelectedServerInfo { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        instance = this;
        mTouchScreen = GUtilCore.GetChild<Button>(Owner, "Center/touchScreen");
        mTextTouch = GUtilCore.GetChild(Owner, "Bottom/txt_touch_screen");
        mServerUI = GUtilCore.GetChild<SelectGameServerUI>(Owner, "Center/SelectGameServerUI");
        mWaitUI = GUtilCore.GetChild<ServerWaitUI>(Owner, "Center/ServerWaitUI");
        mInspectUI = GUtilCore.GetChild<InspectUI>(Owner, "Center/InspectUI");
        AppVersion(null);
        SettingUIOptions.SetRichness();
        ShowTitle(eTitle.Busy);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        ClearUI();
        ReConnectUIMgr.IgnoreLosses = false;
        ReConnectUIMgr.SceneBackAction = CloseLastUI;
        LoadAccount();
        StartRoutine(Co_LoginProcess());
        StartRoutine(PatchThread.CheckDownloads(Resources.DownloadFolder));
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (instance == this)
            instance = null;
    }

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("Recv_NewAccount", PACKET_ACK_NEW_ACCOUNT account):
                Accepted(account.provider, account.account_id, account.server_list);
                break;
            case ("ShowChannelList", PACKET_ACK_AUTH auth):
                TrackingMgr.instance.ShowNoticePopup("notice_login");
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
                StopRoutine(nameof(Co_GetGameServerInfo));
                mWaitUI.Owner.SetActive(false);
                ShowTitle(eTitle.Ready);
                break;
            case ("ConnectGameServer", _):
                IsNeedServerUI = false;
                LoadLevelMgr.instance.LoadScene(PATCH_SCENE);
                break;
            case ("Toggle_ScreenTouchUI", _):
                StopRoutine(nameof(Co_GetGameServerInfo));
                mWaitUI.Owner.SetActive(false);
                ShowTitle(eTitle.Ready);
                break;
            case ("LinkAccountUI", _):
                LinkAccount_UI();
                break;
            case ("NewGuest", _):
                NewGuest();
                break;
            case ("ConnectBtnEnable", _):
                ShowTitle(mIsLoginAuth ? eTitle.Ready : eTitle.Again);
                if (GetUI("LinkAccountUI").Is(out var accounts))
                    ((LinkAccountUI)accounts).ActiveFrontCollider(false);
                break;
            case ("Reconnect", _):
                OnClick_ConnectLoginServer();
                break;
            case ("BlockUser", _):
                StopRoutine(nameof(Co_GetGameServerInfo));
                ReConnectUIMgr.IgnoreLosses = true;
                break;
            case ("Link_Provider", PACKET_ACK_LINK_PROVIDER link):
                Link_Provider(link);
                break;
            case ("Overlap_Provider", PACKET_ACK_OVERLAP_PROVIDER overlap):
                Overlap_Provider(overlap);
                break;
            case ("Select_Provider", PACKET_ACK_SELECT_PROVIDER select):
                Select_Provider(select);
                break;
            case ("Select_Provider_Overwrite", PACKET_ACK_OVERWRITE_PROVIDER overwrite):
                Select_Provider_Overwrite(overwrite);
                break;
            case ("UnLink_Provider", PACKET_ACK_UNLINK_PROVIDER unlink):
                UnLink_Provider(unlink);
                break;
        }
        return true;
    }

    void ShowTitle(eTitle title)
    {
        mTitle = title;
        if (mTouchScreen != null)
            mTouchScreen.Interactable = title != eTitle.Busy;
        GUtilCore.TrySetActive(mTextTouch, title != eTitle.Busy);
        if (title == eTitle.Busy)
            return;
        GUtil.SetUILabelText(
            Owner,
            "Bottom/txt_touch_screen",
            GetLanguageText(title == eTitle.Ready ? "UI_Login_Touch" : "UI_Login_TouchAgain")
        );
        if (title == eTitle.Again)
            Status("");
    }

    /// <summary>What the title says of itself while it works, where the server's name will stand.</summary>
    static void Status(string key) =>
        GUtil.SetUILabelText(instance.Owner, "Bottom/spr_server_back/txt_server_name", key.Length == 0 ? "" : GetLanguageText(key));

    void AppVersion(string service) =>
        GUtil.SetUILabelText(
            Owner,
            "BotRight/txt_version",
            string.IsNullOrEmpty(service)
                ? $"Ver.{GUtilCore.GetAppVersion()}"
                : $"{service.ToUpperInvariant()} Ver.{GUtilCore.GetAppVersion()}_{Globals.CreateTime}"
        );

    /// <summary>The buttons show whose account it is, and of which nation.</summary>
    void Refresh()
    {
        var sp = User.SelectProvide;
        GUtil.SetUISprite(Owner, "Bottom/spr_account_back/spr_selected_account", Login_BaseUI.GetPlatformSprName(sp));
        GUtil.SetUILabelText(
            Owner,
            "Bottom/spr_account_back/txt_name",
            sp == SERVICE_PROVIDER.GUEST ? Login_BaseUI.GetPlatformName(sp) : User.LinkUserID
        );
        if (ZekoSessionMgr.GetLocalInfoByEnum(ZekoSessionMgr._Nation) is { } nation)
            GUtil.SetUILabelText(Owner, "Bottom/btn_nation_setting/txt_name", GetLanguageText(nation.loginLocal));
    }

    /// <summary>Where a film shows what it does, the wide range of light has a switch.</summary>
    public void UpdateHDR()
    {
        var button = GUtilCore.GetChild<Button>(Owner, "TopRight/btn_hdr");
        GUtil.SetUIButtonActive(button, true);
        GUtil.SetUIButtonLabel(
            button,
            GetLanguageText(SettingUIOptions._isGraphicHDR ? "UI_LogIn_Hdr_On_To_Off" : "UI_LogIn_Hdr_Off_To_On")
        );
    }

    [Callable]
    public void OnClick_HDROff()
    {
        SettingUIOptions._isGraphicHDR = !SettingUIOptions._isGraphicHDR;
        SettingUIOptions.SaveOptionInfo();
        UpdateHDR();
    }

    [Callable]
    public void OnClick_LanguageSetting() => GetCreateUI("SelectLanguageUI");

    [Callable]
    public void OnClick_GraphicSetting() => GetCreateUI<GraphicSettingUI>("GraphicSettingUI").ShowGraphicSettingUI(isShowCancel: true);

    [Callable]
    public void OnClick_NationSetting() => GetCreateUI("SelectNationUI");

    /// <summary>Before the account is known there is nothing to link.</summary>
    [Callable]
    public void OnClick_LinkAccount()
    {
        if (mIsLoginAuth || mTitle == eTitle.Again)
            GetCreateUI("LinkAccountUI");
    }

    // Left, right, left, right beside the version: whoever helps a player asks him for this.
    const string WhiteList = "LRLR";
    string mWhite = "";

    [Callable]
    public void OnClick_White(string side)
    {
        mWhite += side;
        if (mWhite.Length < WhiteList.Length)
            return;
        if (mWhite == WhiteList)
        {
            Runtime.Platform.Clipboard = Device.Id;
            GUtil.SetUILabelText(Owner, "BotRight/txt_udid", Device.Id);
        }
        mWhite = "";
    }

    [Callable]
    public void OnClick_Exit() => ReConnectUIMgr.AskToQuit();

    [Callable]
    public void OnClick_TouchScreen()
    {
        if (mTitle == eTitle.Again)
            OnClick_ConnectLoginServer();
        else if (mTitle == eTitle.Ready && SelectedServerInfo != null)
            StartGame();
    }
}
