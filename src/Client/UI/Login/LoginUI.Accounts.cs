namespace Vandor.Client;

// The player's account, and the login server's answers about sign-in providers.
public sealed partial class LoginUI
{
    const float LineTime = 1.5f;

    void Accepted(SERVICE_PROVIDER_INFO provider, string accountId, List<SERVER_INFO> servers)
    {
        (mIsLoginAuth, mWantsGuest) = (true, false);
        Adopt(provider, accountId);
        AnalysisMgr.Event_AccountLogin();
        GameServerMgr.instance.SetGameServerLitst(servers);
        FirstSelectServer();
        LoginPacket.instance.SendReq_ServerChar();
        if (mShowsServers)
            AwaitAnswer();
    }

    // Answers may leave out the provider. The player then stays signed in as he was.
    void Adopt(SERVICE_PROVIDER_INFO provider, string accountId)
    {
        LinkData.Adopt(provider ?? new() { service_provider = User.SelectProvide, service_id = User.LinkUserID }, accountId);
        Refresh();
    }

    /// <summary>A new guest account must be requested as soon as the client is connected.</summary>
    bool mWantsGuest;

    /// <summary>Lets the player choose how to sign in. If he closes the window without a choice, he keeps his account or plays as a
    /// guest.</summary>
    void LinkAccount_UI()
    {
        if (mWantsGuest)
            NewGuest();
        else if (AsksNewcomers || mIsLoginAuth || User.SelectProvide != SERVICE_PROVIDER.GUEST || mTitle == eTitle.Again)
            GetCreateUI<LinkAccountUI>("LinkAccountUI").mShoWGraphicSettingUI ??= SetFirstGraphics;
        else
            NewGuest();
    }

    /// <summary>Sets the graphics quality once on each machine, before the world is drawn for the first time.</summary>
    static void SetFirstGraphics()
    {
        if (instance == null || Preferences.GetInt(KeyGraphicLevel) != 0)
            return;
        GetCreateUI<GraphicSettingUI>("GraphicSettingUI").ShowGraphicSettingUI(isShowCancel: false);
        Preferences.Set(KeyGraphicLevel, 1);
        Preferences.Save();
    }

    /// <summary>Returns to the stored account after a failed sign-in. A guest is connected at once; any other player has to click
    /// again.</summary>
    public void StayAsKnown()
    {
        LoadAccount();
        if (User.SelectProvide == SERVICE_PROVIDER.GUEST)
            PlayAsGuest();
        else
            ShowTitle(eTitle.Again);
    }

    /// <summary>Signs in with the guest account stored on this machine, or a new one.</summary>
    public void PlayAsGuest()
    {
        LoadAccount();
        if (User.SelectProvide != SERVICE_PROVIDER.GUEST)
            User.SetProviderInfo(SERVICE_PROVIDER.GUEST, LinkData.Guest, LinkData.Guest, "");
        if (User.AccountID.Length > 0)
            OnClick_ConnectLoginServer();
        else
            NewGuest();
    }

    // The old guest id stays stored until the server has sent a new one, because it is the only way to that guest's heroes.
    void NewGuest()
    {
        ShowTitle(eTitle.Busy);
        Status("UI_LogIn_Connecting_LoginServer");
        LinkData.SignOut();
        LinkData.ClearLast();
        mWantsGuest = ZekoSessionMgr.instance.mLoginSession.getNetwork is not { Connected: true };
        if (mWantsGuest)
        {
            // Once connected, the client calls this method again.
            OnClick_ConnectLoginServer();
            return;
        }
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_GUEST_JOIN);
        AnalysisMgr.Event_AccountCreate("guest");
        LoginPacket.instance.SendReq_NewAccount(SERVICE_PROVIDER.GUEST, "", "");
        AwaitAnswer();
    }

    /// <summary>Signs in with a provider that has confirmed the player. The guest account stored on this machine is kept.</summary>
    public void SignInWith(SERVICE_PROVIDER sp, string userId, string userToken)
    {
        mWantsGuest = false;
        User.SetProviderInfo(sp, User.SelectProvide == sp && User.LinkUserID == userId ? User.AccountID : "", userId, userToken);
        OnClick_ConnectLoginServer();
    }

    /// <summary>Restarts the title screen with the server list, after the player signed out or switched accounts.</summary>
    public static void BeginAnew()
    {
        IsNeedServerUI = true;
        ReConnectUIMgr.instance.LoginSceneChange();
    }

    static void TellLine(SERVICE_PROVIDER_INFO provider, string key) =>
        GameMsgCore.instance.Show_SystemMsgText(
            $"[70f38d]{Login_BaseUI.GetPlatformName(provider?.service_provider ?? User.SelectProvide)} {GetLanguageText(key)}",
            LineTime
        );

    void Link_Provider(PACKET_ACK_LINK_PROVIDER packet)
    {
        Adopt(packet.provider ?? LinkData.Last, packet.account_id);
        RemoveUI("LinkAccountUI", isScene: false);
        AnalysisMgr.Event_AccountLogin();
        TellLine(packet.provider, "UI_LogIn_ConnectComplete");
        if (LoginPacket.LastConnectedWorld == 0)
            OnClick_ChangeServer();
    }

    static void Overlap_Provider(PACKET_ACK_OVERLAP_PROVIDER packet)
    {
        RemoveUI("LinkAccountUI", isScene: false);
        ShowOverlap(packet.now_provider, packet.new_provider, packet.check_provider);
    }

    /// <summary>Asks which account to keep, if the sign-in provider already belongs to another one.</summary>
    public static void ShowOverlap(SERVICE_PROVIDER_INFO now, SERVICE_PROVIDER_INFO other, int check)
    {
        if (check != 0)
            GetCreateUI<SelectAccountUI>("SelectAccountUI").SetData(now, other);
        else
            GetCreateUI<MoveAccountUI>("MoveAccountUI").SetData(now, other);
    }

    // Servers and heroes belong to the account, so they are requested again after a switch.
    void Select_Provider(PACKET_ACK_SELECT_PROVIDER packet)
    {
        const int WrongProviderLogin = 120020;
        if (packet.provider == null)
        {
            GameMsgCore.instance.Show_ErrorMsgBox(WrongProviderLogin);
            return;
        }
        Adopt(packet.provider, packet.account_id);
        AnalysisMgr.Event_AccountLogin();
        mShowsServers = true;
        ShowTitle(eTitle.Busy);
        LoginPacket.instance.SendReq_ServerChar();
        AwaitAnswer();
    }

    void Select_Provider_Overwrite(PACKET_ACK_OVERWRITE_PROVIDER packet)
    {
        Adopt(packet.provider, packet.account_id);
        AnalysisMgr.Event_AccountLogin();
    }

    void UnLink_Provider(PACKET_ACK_UNLINK_PROVIDER packet)
    {
        TellLine(new() { service_provider = User.SelectProvide }, "UI_LogIn_UnLinkComplete");
        Adopt(packet.provider_info ?? new() { service_provider = SERVICE_PROVIDER.GUEST }, User.AccountID);
        RemoveUI("LinkAccountUI", isScene: false);
    }
}
