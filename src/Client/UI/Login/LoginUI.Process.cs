using System.Text.Json;

namespace Vandor.Client;

// The steps from the start to the login server: version, maintenance, consents, account.
public sealed partial class LoginUI
{
    const string KeyTerms = "TermsKey",
        KeyAge = "AgeAgreeKey",
        KeyNationSelect = "NationSelectKey",
        KeyGraphicLevel = "GraphicLevelKey";

    bool mMayGoOn;

    // With the local server, region, account and server make no difference, so new players aren't asked for them. The buttons for them
    // still work.
    static bool AsksNewcomers => !Deployment.AtHome;

    IEnumerator Co_LoginProcess()
    {
        ShowTitle(eTitle.Busy);
        mMayGoOn = false;
        yield return Co_CheckVersion();
        if (!mMayGoOn)
            yield break;
        var isNew = Preferences.GetInt(KeyTerms) == 0;
        if (Preferences.GetInt(KeyNationSelect) == 0)
        {
            Preferences.Set(KeyNationSelect, 1);
            Preferences.Save();
            if (isNew && AsksNewcomers)
            {
                Status("");
                GetCreateUI("SelectNationUI");
                yield return Wait.Until(() => !IsActiveUI("SelectNationUI"));
            }
        }
        if (Preferences.GetInt(KeyAge) == 0)
            yield return Co_CheckGDPR();
        if (isNew)
            yield return Co_Terms();
        if (User.SelectProvide != SERVICE_PROVIDER.GUEST)
            Status("UI_LogIn_AccountLink");
        yield return SocialConnect.instance.Co_SignInAgain();
        OnClick_ConnectLoginServer();
    }

    IEnumerator Co_Terms()
    {
        Status("");
        var terms = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/LoginUI/TermsUI"), Owner, "TermsUI").Get<TermsUI>();
        terms.Owner.SetActive(true);
        yield return Wait.Until(() => terms.Agreed);
        GUtilCore.SafeDestroy(terms.Owner);
        Preferences.Set(KeyTerms, 1);
        Preferences.Save();
        TrackingMgr.instance.FirstTimeExperience(TrackingMgr.FIRST_AGREEMENT_EULA);
        AnalysisMgr.Event_TermAgree();
        if (!AsksNewcomers)
            yield break;
        var read = false;
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_LogIn_Notice"),
            StringFormatKey("UI_LogIn_Push_Ads_Agreement", GTimeMgr.GetNow_Local().ToString("yyyy.MM.dd")),
            eMsgBoxType.Ok,
            (_, _) => read = true
        );
        yield return Wait.Until(() => read);
    }

    /// <summary>Loads the account stored on this machine. Each region has a guest account of its own.</summary>
    void LoadAccount()
    {
        LinkData.SignOutIfServerChanged();
        User.SetProviderInfo(
            UserInfo.GetProvider(Preferences.GetText(UserInfo.KeyProvider)),
            UserInfo.LoadId(UserInfo.KeyAccount),
            UserInfo.LoadId(UserInfo.KeyLinkID),
            ""
        );
        if (User.SelectProvide != SERVICE_PROVIDER.GUEST && User.LinkUserID.Length == 0)
            LinkData.SignOut();
        // The stored guest comes before the account that was used last. That may belong to another region or server, if its region has
        // closed or the preferences were lost, and signing in with it would replace the stored guest.
        if (User.SelectProvide == SERVICE_PROVIDER.GUEST && LinkData.Guest is { Length: > 0 } guest)
            User.SetProviderInfo(SERVICE_PROVIDER.GUEST, guest, guest, "");
        Refresh();
    }

    /// <summary>Connects to the login server; also used to try again after a failure.</summary>
    [Callable]
    public void OnClick_ConnectLoginServer()
    {
        // The gate server's checks must pass first, whatever the player has clicked meanwhile.
        if (!mMayGoOn)
        {
            StopRoutine(nameof(Co_LoginProcess));
            StartRoutine(Co_LoginProcess());
            return;
        }
        ShowTitle(eTitle.Busy);
        Status("UI_LogIn_Connecting_LoginServer");
        ZekoSessionMgr.instance.CloseAll();
        mIsLoginAuth = false;
        if (LoginPacket.instance.ConnectLoginServer())
            AwaitAnswer();
        else
            Failed();
    }

    /// <summary>Called after a request without whose answer the title stays locked.</summary>
    public void AwaitAnswer()
    {
        Cancel(NotAnswered);
        Delay(NotAnswered, ConnectPatience);
    }

    // The login server has accepted the connection, but doesn't answer. ReConnectUIMgr reports lost connections.
    void NotAnswered()
    {
        if (ZekoSessionMgr.instance.mLoginSession.getNetwork is not { Connected: true })
        {
            AwaitAnswer();
            return;
        }
        ZekoSessionMgr.instance.CloseAll();
        GameMsgCore.instance.Hide_SystemMsgText();
        // The player may have been signed in already, and was only waiting for the list of his heroes.
        mIsLoginAuth = mShowsServers = false;
        mWaitUI.Owner.SetActive(false);
        Failed();
    }

    // Reports a failed connection; the player can try again from the title screen.
    void Failed(string why = null)
    {
        ShowTitle(eTitle.Again);
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("SystemMsgBox_ConnectFailed_Title"),
            why ?? GetLanguageText("SystemMsgBox_ConnectFailed_Desc"),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    OnClick_ConnectLoginServer();
            },
            strBtn1: GetLanguageText("UI_Login_TryAgain")
        );
    }

    sealed class EUInfo
    {
        public bool is_request_in_eea_or_unknown { get; set; }
    }

    IEnumerator Co_CheckGDPR()
    {
        if (Deployment.ConsentAddress.Length == 0)
            yield break;
        var request = WebRequest.Get(Deployment.ConsentAddress, 10);
        yield return request;
        var asks = false;
        try
        {
            if (request.Succeeded)
                asks = JsonSerializer.Deserialize<EUInfo>(request.Body) is { is_request_in_eea_or_unknown: true };
            else
            {
                // A consent service that doesn't answer mustn't lock players out; the next start asks again.
                GLog.LogWarning("The consent service doesn't answer: " + request.Error);
                yield break;
            }
        }
        catch (JsonException error)
        {
            GLog.LogWarning("The consent service's answer can't be read: " + error.Message);
            yield break;
        }
        if (asks)
        {
            Status("");
            var page = GUtilCore
                .NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/LoginUI/WebviewUI"), Owner, "WebviewUI")
                .Get<WebviewUI>();
            page.Owner.SetActive(true);
            var done = false;
            page._SetCBAgree(() => done = true);
            page.Load(
                $"{new Uri(Deployment.GateAddress.Replace("{0}", "")).GetLeftPart(UriPartial.Authority)}/auth/agreement?gID={GateCheck.GameID_VandorM}&cID={Device.Id}&lang={Globals.GetCurrentLanguage()}"
            );
            yield return Wait.Until(() => done);
            GUtilCore.SafeDestroy(page.Owner);
        }
        Preferences.Set(KeyAge, 1);
        Preferences.Save();
    }
}
