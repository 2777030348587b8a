/*
 * Stands between the login server's answers and LoginUI: OnReceiveEvent matches an event name
 * together with its packet type and passes the packet on through EventNotifier, in many cases only
 * if its result is 0. Refusals lead to a message box or, for some requests, first to one automatic
 * reconnect, which nRetry limits. Answers about signing in and about connecting to a game server
 * have their own methods, because they need further steps. The component also starts the title
 * film and uncovers it once a sub-level has loaded.
 */
namespace Vandor.Client;

/// <summary>Scene component of the title screen: checks the login server's answers and handles refusals before <see cref="LoginUI"/> gets
/// them.</summary>
public sealed class LoginScene : EventBehaviour
{
    const int WrongAccount = 120006,
        WrongServiceToken = 120018;

    /// <summary>
    /// Automatic reconnects since the last accepted result; Recv_Error starts one only while this
    /// is 0, so repeated refusals can't loop.
    /// </summary>
    int nRetry;

    static UserInfo User => UserDataMgr.myUserInfo;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Globals.isReconnect = false;
        Globals._eSceneType = Globals.eSCENE_TYPE.LOGIN_SCENE;
        SoundMgr.instance.PlayBGM("", "BGM_MainTitle", true, 1);
    }

    CutScene mFilm;

    protected override void OnStarted()
    {
        base.OnStarted();
        mFilm = CutScene.PlayFilm("Main");
        // Subscribed only if there is a film, because ShowFilm uses mFilm without checking it.
        if (mFilm != null)
            LoadLevelMgr.instance.onLoadSubLevelComplete += ShowFilm;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // The scene can end before the film has loaded, and the event would then still call this
        // destroyed component. If ShowFilm has already unsubscribed, removing the handler again
        // does nothing.
        if (LoadLevelMgr.IsCreated())
            LoadLevelMgr.instance.onLoadSubLevelComplete -= ShowFilm;
    }

    // The title image stays until the animated scene behind it has loaded.
    void ShowFilm(string sceneName)
    {
        // One load is enough: later sub-levels must not restart the fade.
        LoadLevelMgr.instance.onLoadSubLevelComplete -= ShowFilm;
        SceneObject.FindActive("Title/bg").SetActive(false);
        LoginUI.instance.ShowHDR();
        StartRoutine(BlindHide_BloomFadIn(mFilm.Eye.Get<VELLPostEffects>()));
    }

    // Fades in the scene's bloom: first too bright, then back to normal.
    static IEnumerator BlindHide_BloomFadIn(VELLPostEffects effects)
    {
        const float Brightest = 1.8f,
            Steady = 1;
        yield return Wait.Seconds(1);
        // Each entry is a start value, an end value and a duration in seconds. Halfway through the
        // first, at t = 2.25, the intensity is 0.9; after 4.5 seconds it falls from 1.8 towards 1
        // within half a second.
        foreach (var (from, to, time) in ((float, float, float)[])[(0, Brightest, 4.5f), (Brightest, Steady, 0.5f)])
            for (var t = 0f; t < time; t += Clock.UnscaledDelta)
            {
                effects.SetBloomIntensity(float.Lerp(from, to, t / time));
                yield return null;
            }
        // The loop stops before t reaches the full time, so the last step falls short of the
        // target; this sets it exactly.
        effects.SetBloomIntensity(Steady);
    }

    static void Forward(string eventName, params object[] parameter) =>
        EventNotifier.instance.SendEvent("LoginUI", "", eventName, parameter);

    public override bool OnReceiveEvent(string eventName, object[] parameter)
    {
        // Sent before the packet is looked at, so LoginUI learns that an answer came even if it is
        // a refusal or matches no case below.
        Forward("Answered");
        // An event without a packet gives null here, which matches none of the type patterns, so
        // nothing more happens.
        switch (eventName, parameter.FirstOrDefault())
        {
            case ("RecvAck_Auth", PACKET_ACK_AUTH auth):
                RecvAck_Auth(auth);
                break;
            case ("RecvAck_NewAccount", PACKET_ACK_NEW_ACCOUNT account):
                if (Accepted(account.result, needRetry: true))
                {
                    User.ServerInfo = account.server_list;
                    Forward("Recv_NewAccount", account);
                }
                break;
            // These characters go on unchecked, as do the answers about waiting and overlap below;
            // whoever receives them has to look at their content.
            case ("RecvAck_Server_Char", PACKET_ACK_SERVER_CHAR characters):
                Forward("RecvServerCharInfo", characters);
                break;
            case ("RecvAck_ConnectServer", PACKET_ACK_CONNECT_SERVER connect):
                RecvAck_ConnectServer(connect);
                break;
            case ("RecvAck_WaitServer", PACKET_ACK_WAIT_CONNECT wait):
                Forward("WaitGameServer", wait);
                break;
            case ("RecvAck_CancelConnect", PACKET_ACK_CANCEL_CONNECT cancel):
                if (Accepted(cancel.result))
                    Forward("CancelConnectGameServer", cancel);
                break;
            case ("RecvAck_Link_Provider", PACKET_ACK_LINK_PROVIDER link):
                if (Accepted(link.result))
                    Forward("Link_Provider", link);
                break;
            case ("RecvAck_Overlap_Provider", PACKET_ACK_OVERLAP_PROVIDER overlap):
                Forward("Overlap_Provider", overlap);
                break;
            case ("RecvAck_Select_Provider", PACKET_ACK_SELECT_PROVIDER select):
                if (Accepted(select.result))
                    Forward("Select_Provider", select);
                break;
            case ("RecvAck_Overwrite_Provider", PACKET_ACK_OVERWRITE_PROVIDER overwrite):
                if (Accepted(overwrite.result))
                    Forward("Select_Provider_Overwrite", overwrite);
                break;
            case ("RecvAck_UnLink_Provider", PACKET_ACK_UNLINK_PROVIDER unlink):
                if (Accepted(unlink.result, needRetry: true))
                    Forward("UnLink_Provider", unlink);
                break;
        }
        return true;
    }

    /// <summary>
    /// Returns true only for result 0. On false the refusal has already been handled here, so
    /// callers just skip passing the packet on.
    /// </summary>
    bool Accepted(int result, bool needRetry = false)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (result == 0)
            nRetry = 0;
        else
            Recv_Error(result, needRetry);
        return result == 0;
    }

    // After any refusal the player can try again from the title screen.
    void Recv_Error(int errorCode, bool needRetry)
    {
        // If two such requests are refused in a row, the first raises nRetry to 1 and reconnects
        // without a message, and the second shows the error. An accepted result in between sets
        // nRetry back to 0 and allows another reconnect.
        if (needRetry && nRetry == 0)
        {
            nRetry++;
            StartRoutine(Co_TryReconnect());
            return;
        }
        GameMsgCore.instance.Show_ErrorMsgBox(errorCode, (_, _) => Forward("ConnectBtnEnable"));
    }

    // The server ends the session after a packet that it can't handle. The first time, reconnect and try again.
    IEnumerator Co_TryReconnect()
    {
        const float Patience = 3;
        var until = Clock.Time + Patience;
        // An empty session id means that the old session has ended. After three seconds the
        // reconnect is requested even if it hasn't.
        while (ZekoSessionMgr.instance.mLoginSession.getSessionID.Length > 0 && Clock.Time < until)
            yield return null;
        Forward("Reconnect");
    }

    // A guest can only reach his heroes by his account id. It is given up only if the server doesn't know it and the player agrees.
    void RecvAck_Auth(PACKET_ACK_AUTH packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        switch (packet.result)
        {
            case 0:
                nRetry = 0;
                User.ServerInfo = packet.server_list;
                Forward("ShowChannelList", packet);
                break;
            // The guest was linked here, but the answer to that never arrived. He signs in again with the stored password.
            case WrongAccount
                when User.SelectProvide == SERVICE_PROVIDER.GUEST
                    && packet.provider is { service_provider: SERVICE_PROVIDER.TOLEN }
                    && LinkData.Password.Length > 0:
                LinkData.Adopt(packet.provider, User.AccountID);
                ReConnectUIMgr.instance.LoginSceneChange();
                break;
            // Reached when the guard above fails: the player isn't a guest, the answer names no
            // matching provider, or no password is stored. This case must stay below the guarded
            // one, which it would otherwise cover.
            case WrongAccount:
                GameMsgCore.GetErrorCodeTitleAndText(packet.result, out var title, out var text);
                GameMsgCore.instance.Show_GameMsgBox(
                    title,
                    text + "\n" + GetLanguageText("UI_Login_NewGuestAsk"),
                    eMsgBoxType.YesNo,
                    (_, isYes) => Forward(isYes ? "NewGuest" : "ConnectBtnEnable")
                );
                break;
            // Trying again with the same token would not help, so closing the message leads to the
            // choice of sign-in instead of back to the connect button.
            case WrongServiceToken:
                GameMsgCore.instance.Show_ErrorMsgBox(packet.result, (_, _) => Forward("LinkAccountUI"));
                break;
            default:
                // Without a retry, the error is shown at once and no reconnect is tried.
                Recv_Error(packet.result, needRetry: false);
                break;
        }
    }

    void RecvAck_ConnectServer(PACKET_ACK_CONNECT_SERVER packet)
    {
        GameMsgCore.instance.Hide_SystemMsgText();
        if (packet.result != 0)
        {
            // The touch event follows at once, without waiting for the player to close the
            // message.
            GameMsgCore.instance.Show_ErrorMsgBox(packet.result);
            Forward("Toggle_ScreenTouchUI", false);
            return;
        }
        nRetry = 0;
        UserDataMgr.SetLoginInfo(packet.access_token);
        // Set before the login session is closed on purpose, so that this closing isn't treated as
        // a lost connection. The access token is stored earlier still, so it is in place when
        // LoginUI is told to connect to the game server.
        ReConnectUIMgr.IgnoreLosses = true;
        ZekoSessionMgr.instance.mLoginSession.CloseSession();
        Forward("ConnectGameServer");
    }
}
