/*
 * Moves the title screen between three states, which decide what a click on it does. OnCreated
 * looks up the child windows and starts in Busy; OnStarted then starts the login routine and a
 * check of the downloads. Answers arrive through OnReceiveEvent, which hands each known packet to
 * its handler or changes the state with ShowTitle. In Ready a click starts the game with the
 * chosen server, and the ConnectGameServer event loads the next scene. Other windows reach the
 * living screen through the static instance.
 */
namespace Vandor.Client;

/// <summary>Title screen: leads the player from the start of the client to a connection with a game server.</summary>
public sealed partial class LoginUI : EventBehaviour
{
    /// <summary>
    /// Change the state through ShowTitle, which keeps the touch button and the prompt in step with
    /// it.
    /// </summary>
    enum eTitle
    {
        /// <summary>A step is running; clicks have no effect.</summary>
        Busy,

        /// <summary>A click connects to the chosen game server.</summary>
        Ready,

        /// <summary>Signing in failed; a click tries again.</summary>
        Again,
    }

    /// <summary>Set after the player signed out, so that he can choose a server again.</summary>
    public static bool IsNeedServerUI;
    /// <summary>
    /// Set in OnCreated and cleared in OnDestroyed. Status reads it without a check, so it may run
    /// only between the two.
    /// </summary>
    public static LoginUI instance { get; private set; }

    /// <summary>
    /// Static values outlive a scene, so the flag, the instance and both dictionaries have to be
    /// emptied together.
    /// </summary>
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

    /// <summary>Whether the player is signed in at the login server.</summary>
    public bool mIsLoginAuth { get; private set; }
    /// <summary>
    /// Null as long as no server is chosen; a click on the screen and ConnectBtnEnable both check
    /// for that.
    /// </summary>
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
        // Clicks stay blocked until a later step or an event changes the state.
        ShowTitle(eTitle.Busy);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        ClearUI();
        // The BlockUser event turns this on, and the setting outlives the screen, so a new title
        // screen has to turn it off again.
        ReConnectUIMgr.IgnoreLosses = false;
        ReConnectUIMgr.SceneBackAction = CloseLastUI;
        LoadAccount();
        StartRoutine(Co_LoginProcess());
        StartRoutine(PatchThread.CheckDownloads(Resources.DownloadFolder));
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // If a newer title screen has already registered itself, its entry must survive the end of
        // the old one.
        if (instance == this)
            instance = null;
    }

    /// <summary>
    /// Matches the event's name together with the type of its first parameter. An event whose
    /// packet is absent or of another type runs no case, while cases with a discard accept an empty
    /// parameter array, too. The result is true even for unknown names.
    /// </summary>
    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        // Comes before the switch, so that any event, even one without a case, counts as an
        // answer.
        Cancel(NotAnswered);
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
                // The player now stands in the waiting line. The title's state isn't touched here;
                // CancelConnectGameServer or Toggle_ScreenTouchUI hides the window and allows
                // clicks again.
                StopRoutine(nameof(Co_GetGameServerInfo));
                mWaitUI.SetServerWaitUI(wait.server_id, wait.wait_count);
                break;
            case ("CancelConnectGameServer", _):
                StopRoutine(nameof(Co_GetGameServerInfo));
                mWaitUI.Owner.SetActive(false);
                ShowTitle(eTitle.Ready);
                break;
            case ("ConnectGameServer", _):
                // The server choice after signing out is used up once a connection succeeds.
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
            // A refused member goes back to this computer's guest, whose only key a new guest would replace.
            case ("NewGuest", _) when User.SelectProvide != SERVICE_PROVIDER.GUEST:
                PlayAsGuest();
                break;
            case ("NewGuest", _):
                NewGuest();
                break;
            case ("ConnectBtnEnable", _):
                // Ready needs both a sign-in and a server. A player who is signed in but has no
                // server gets Again, where a click goes back to the login server.
                ShowTitle(mIsLoginAuth && SelectedServerInfo != null ? eTitle.Ready : eTitle.Again);
                if (GetUI("LinkAccountUI").Is(out var accounts))
                    ((LinkAccountUI)accounts).ActiveFrontCollider(false);
                break;
            case ("Reconnect", _):
                OnClick_ConnectLoginServer();
                break;
            case ("BlockUser", _):
                StopRoutine(nameof(Co_GetGameServerInfo));
                // Stays set while this screen lives on; OnStarted of the next one clears it.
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

    /// <summary>
    /// Sets the state, then the button and the prompt. Busy returns early, because its prompt is
    /// hidden and needs no text.
    /// </summary>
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
        // Only Again clears the label of the current step; Ready leaves it alone, since it may
        // already name the server.
        if (title == eTitle.Again)
            Status("");
    }

    /// <summary>Shows the current step in the label that later names the server.</summary>
    static void Status(string key) =>
        GUtil.SetUILabelText(instance.Owner, "Bottom/spr_server_back/txt_server_name", key.Length == 0 ? "" : GetLanguageText(key));

    /// <summary>
    /// Without a service only the app's version is shown. With one, such as "abc", the text starts
    /// with "ABC Ver." and ends with the creation time.
    /// </summary>
    void AppVersion(string service)
    {
        GUtil.SetUILabelText(Owner, "BotRight/txt_gl", $"gl ver : {Device.GraphicsVersion}");
        GUtil.SetUILabelText(
            Owner,
            "BotRight/txt_version",
            string.IsNullOrEmpty(service)
                ? $"Ver.{GUtilCore.GetAppVersion()}"
                : $"{service.ToUpperInvariant()} Ver.{GUtilCore.GetAppVersion()}_{Globals.CreateTime}"
        );
    }

    /// <summary>Shows the account and the region on their buttons.</summary>
    void Refresh()
    {
        var sp = User.SelectProvide;
        GUtil.SetUISprite(Owner, "Bottom/spr_account_back/spr_selected_account", Login_BaseUI.GetPlatformSprName(sp));
        GUtil.SetUILabelText(
            Owner,
            "Bottom/spr_account_back/txt_name",
            sp == SERVICE_PROVIDER.GUEST ? Login_BaseUI.GetPlatformName(sp) : User.LinkUserID
        );
        // If the nation isn't found, the button keeps its former text.
        if (ZekoSessionMgr.GetLocalInfoByEnum(ZekoSessionMgr._Nation) is { } nation)
            GUtil.SetUILabelText(Owner, "Bottom/btn_nation_setting/txt_name", GetLanguageText(nation.loginLocal));
    }

    /// <summary>
    /// Looked up anew on each use, so callers needn't care whether OnCreated has run.
    /// </summary>
    Button HDRSwitch => GUtilCore.GetChild<Button>(Owner, "TopRight/btn_hdr");

    /// <summary>Shows the switch for HDR, once there is an animated scene on which its effect is visible.</summary>
    public void ShowHDR()
    {
        GUtil.SetUIButtonActive(HDRSwitch, true);
        UpdateHDR();
    }

    /// <summary>Updates the switch's text. Choosing a quality level changes HDR, too.</summary>
    public void UpdateHDR() =>
        GUtil.SetUIButtonLabel(
            HDRSwitch,
            GetLanguageText(SettingUIOptions._isGraphicHDR ? "UI_LogIn_Hdr_On_To_Off" : "UI_LogIn_Hdr_Off_To_On")
        );

    /// <summary>
    /// Despite its name, this toggles HDR in both directions. The new value is set first, because
    /// the saving and the button's text that follow depend on it.
    /// </summary>
    [Callable]
    public void OnClick_HDROff()
    {
        SettingUIOptions._isGraphicHDR = !SettingUIOptions._isGraphicHDR;
        SettingUIOptions.HDRChosen();
        SettingUIOptions.SaveOptionInfo();
        UpdateHDR();
    }

    [Callable]
    public void OnClick_LanguageSetting() => GetCreateUI("SelectLanguageUI");

    [Callable]
    public void OnClick_GraphicSetting() => GetCreateUI<GraphicSettingUI>("GraphicSettingUI").ShowGraphicSettingUI(isShowCancel: true);

    [Callable]
    public void OnClick_NationSetting() => GetCreateUI("SelectNationUI");

    /// <summary>Does nothing until the player is signed in or signing in has failed.</summary>
    [Callable]
    public void OnClick_LinkAccount()
    {
        if (mIsLoginAuth || mTitle == eTitle.Again)
            GetCreateUI("LinkAccountUI");
    }

    // Support asks players to click left, right, left, right beside the version number, which copies their device id.
    const string WhiteList = "LRLR";
    /// <summary>
    /// Holds the sides clicked since the last comparison, at most three between clicks when each
    /// click adds one letter.
    /// </summary>
    string mWhite = "";

    /// <summary>
    /// Compares in blocks of four clicks, not in a sliding window. After L, L, R, L the collected
    /// text is dropped, so a following R is the first click of a new block and the player has to
    /// enter all four again.
    /// </summary>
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

    /// <summary>
    /// Again repeats the sign-in, Ready starts the game if a server is chosen, and Busy does
    /// nothing, even if a click gets past the disabled button.
    /// </summary>
    [Callable]
    public void OnClick_TouchScreen()
    {
        if (mTitle == eTitle.Again)
            OnClick_ConnectLoginServer();
        else if (mTitle == eTitle.Ready && SelectedServerInfo != null)
            StartGame();
    }
}
