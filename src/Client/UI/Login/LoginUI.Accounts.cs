namespace Vandor.Client;

// Whose account it is, and what the login server answers when somebody else is to vouch for it.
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
    }

    void Adopt(SERVICE_PROVIDER_INFO provider, string accountId)
    {
        LinkData.Adopt(provider, accountId);
        Refresh();
    }

    /// <summary>A new guest is wanted, but there is no line yet on which to ask for one.</summary>
    bool mWantsGuest;

    /// <summary>The choice of how to be known; who closes it without one stays who he is, or is a guest.</summary>
    void LinkAccount_UI()
    {
        if (mWantsGuest)
            NewGuest();
        else if (AsksNewcomers || mIsLoginAuth || User.SelectProvide != SERVICE_PROVIDER.GUEST || mTitle == eTitle.Again)
            GetCreateUI<LinkAccountUI>("LinkAccountUI").mShoWGraphicSettingUI ??= OfferGraphics;
        else
            NewGuest();
    }

    /// <summary>Once on a machine, before it has to draw the world.</summary>
    static void OfferGraphics()
    {
        if (instance == null || Preferences.GetInt(KeyGraphicLevel) != 0)
            return;
        GetCreateUI<GraphicSettingUI>("GraphicSettingUI").ShowGraphicSettingUI(isShowCancel: false);
        Preferences.Set(KeyGraphicLevel, 1);
        Preferences.Save();
    }

    /// <summary>What was tried in vain is forgotten. A member waits for another press; anybody else plays as the guest he is.</summary>
    public void StayAsKnown()
    {
        LoadAccount();
        if (User.SelectProvide == SERVICE_PROVIDER.GUEST)
            PlayAsGuest();
        else
            ShowTitle(eTitle.Again);
    }

    /// <summary>The guest whom this machine knows, else a new one.</summary>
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

    // The former guest's number is all that leads to his heroes, so it goes only when the server has given another.
    void NewGuest()
    {
        ShowTitle(eTitle.Busy);
        Status("UI_LogIn_Connecting_LoginServer");
        LinkData.SignOut();
        LinkData.ClearLast();
        mWantsGuest = ZekoSessionMgr.instance.mLoginSession.getNetwork is not { Connected: true };
        if (mWantsGuest)
        {
            // The connection comes back here as soon as it stands.
            OnClick_ConnectLoginServer();
            return;
        }
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_GUEST_JOIN);
        AnalysisMgr.Event_AccountCreate("guest");
        LoginPacket.instance.SendReq_NewAccount(SERVICE_PROVIDER.GUEST, "", "");
    }

    /// <summary>Somebody vouches for a player who isn't signed in. A guest's account of this machine stays where it is.</summary>
    public void SignInWith(SERVICE_PROVIDER sp, string userId, string userToken)
    {
        mWantsGuest = false;
        User.SetProviderInfo(sp, User.SelectProvide == sp ? User.AccountID : "", userId, userToken);
        OnClick_ConnectLoginServer();
    }

    /// <summary>Signed out, or somewhere else: the title begins anew, and shows the servers again.</summary>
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
        Adopt(packet.provider, packet.account_id);
        RemoveUI("LinkAccountUI", isScene: false);
        AnalysisMgr.Event_AccountLogin();
        TellLine(packet.provider, "UI_LogIn_ConnectComplete");
    }

    static void Overlap_Provider(PACKET_ACK_OVERLAP_PROVIDER packet)
    {
        RemoveUI("LinkAccountUI", isScene: false);
        ShowOverlap(packet.now_provider, packet.new_provider, packet.check_provider);
    }

    /// <summary>Whoever is to vouch has another account already: which one shall it be?</summary>
    public static void ShowOverlap(SERVICE_PROVIDER_INFO now, SERVICE_PROVIDER_INFO other, int check)
    {
        if (check != 0)
            GetCreateUI<SelectAccountUI>("SelectAccountUI").SetData(now, other);
        else
            GetCreateUI<MoveAccountUI>("MoveAccountUI").SetData(now, other);
    }

    // The list of servers and heroes belongs to the account, so the login server is asked again as the other one.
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
        LoginPacket.instance.SendReq_ServerChar();
    }

    void Select_Provider_Overwrite(PACKET_ACK_OVERWRITE_PROVIDER packet)
    {
        Adopt(packet.provider ?? new() { service_provider = User.SelectProvide, service_id = User.LinkUserID }, packet.account_id);
        AnalysisMgr.Event_AccountLogin();
    }

    void UnLink_Provider(PACKET_ACK_UNLINK_PROVIDER packet)
    {
        TellLine(new() { service_provider = User.SelectProvide }, "UI_LogIn_UnLinkComplete");
        Adopt(packet.provider_info, User.AccountID);
        RemoveUI("LinkAccountUI", isScene: false);
    }
}
