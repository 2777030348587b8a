using System.Text;
using System.Text.Json;

namespace Vandor.Client;

/// <summary>A platform's own sign-in. There is none on this machine; a real one can be put in its place.</summary>
public interface ISignInService
{
    /// <summary>Answers on the main thread: an id and a token, or an empty id.</summary>
    void Login(Action<string, string> answer);
    void Logout();
}

/// <summary>Makes one answer of all ways to sign in: who vouches, for whom, and the token that proves it.</summary>
public sealed class SocialConnect : MonoSingleton<SocialConnect>
{
    public delegate void CBLinkAccount(SERVICE_PROVIDER provider, string userID, string userToken);

    const float Patience = 15,
        SignInPatience = 20;

    /// <summary>Those that this machine has.</summary>
    public Dictionary<SERVICE_PROVIDER, ISignInService> Services { get; } = [];

    bool mIsEventProcessing;

    /// <summary>Why nobody can sign in there from this machine; null where one can. The game's own accounts and guests need nobody else.</summary>
    public static string WhyMissing(SERVICE_PROVIDER sp) =>
        sp is SERVICE_PROVIDER.TOLEN or SERVICE_PROVIDER.GUEST || instance.Services.ContainsKey(sp)
            ? null
            : GetLanguageText("UI_AccountLink_Fail");

    public static bool IsLogin(SERVICE_PROVIDER sp) => LinkData.IsLinked(sp);

    static string EventName(SERVICE_PROVIDER sp) =>
        sp switch
        {
            SERVICE_PROVIDER.GAMECENTER => "ios",
            _ => sp.ToString().ToLowerInvariant(),
        };

    static void Report(SERVICE_PROVIDER sp)
    {
        if (sp != SERVICE_PROVIDER.TOLEN)
            TrackingMgr.instance.FirstTimeExperience(EventName(sp) + "_join");
        AnalysisMgr.Event_AccountCreate(EventName(sp));
    }

    static void ShowFailure(string keyText) => GameMsgCore.instance.Show_SystemMsgBoxKey("UI_LogIn_AccountLink", keyText);

    /// <summary>One of the two is called in any case.</summary>
    public void Login(SERVICE_PROVIDER sp, CBLinkAccount cbSuccess, Action cbErr)
    {
        if (!Services.TryGetValue(sp, out var service))
        {
            Delay(
                () =>
                {
                    cbErr?.Invoke();
                    ShowFailure("UI_AccountLink_Fail");
                },
                0
            );
            return;
        }
        service.Login(
            (id, token) =>
            {
                if (id.Length == 0)
                {
                    cbErr?.Invoke();
                    ShowFailure("UI_AccountLink_Fail");
                    return;
                }
                if (sp == SERVICE_PROVIDER.GOOGLE)
                    UserDataMgr.myUserInfo.SaveGPGSInfo(id);
                Report(sp);
                cbSuccess?.Invoke(sp, id, token);
            }
        );
    }

    /// <summary>
    /// Gets a new token for whoever is signed in, since that of the last time may have run out; a kept password does it unasked. If nobody
    /// gives one, the login server says what is wrong.
    /// </summary>
    public IEnumerator Co_SignInAgain()
    {
        var user = UserDataMgr.myUserInfo;
        if (user.SelectProvide == SERVICE_PROVIDER.GUEST)
            yield break;
        var answered = false;
        CBLinkAccount success = (sp, id, token) =>
        {
            answered = true;
            LinkData.SetLast(sp, id, token);
            LinkData.Adopt(sp, user.AccountID, id, token);
        };
        if (user.SelectProvide == SERVICE_PROVIDER.TOLEN)
            LoginTolen(success, () => answered = true, user.LinkUserID, LinkData.Password);
        else
            Login(user.SelectProvide, success, () => answered = true);
        var until = Clock.Time + SignInPatience;
        yield return Wait.Until(() => answered || Clock.Time > until);
    }

    public void Logout(SERVICE_PROVIDER sp, bool isLogoutGPGS)
    {
        if (isLogoutGPGS)
            UserDataMgr.myUserInfo.ClearGPGSInfo();
        if (Services.TryGetValue(sp, out var service) && (sp != SERVICE_PROVIDER.GOOGLE || !UserDataMgr.myUserInfo.IsLinkedGooglePlay))
            service.Logout();
    }

    // ---- The maker's own account service

    sealed class Recv_TolenAuth
    {
        public string result { get; set; } = "";
        public string error_code { get; set; } = "";
        public string certify_token { get; set; } = "";
    }

    /// <summary>The account service's page for the player's region.</summary>
    public static string AddressOf(string page) =>
        $"{Deployment.MemberAddress}{(ZekoSessionMgr._Nation == GameServiceNation.KR ? "/kr" : "/en")}/tolen/{page}";

    /// <summary>One at a time: an answer must not meet another's id. One of the two is called in any case.</summary>
    public void LoginTolen(CBLinkAccount cbSuccess, Action cbErr, string id, string pw)
    {
        var missing =
            string.IsNullOrEmpty(id) ? "KXEM0001"
            : string.IsNullOrEmpty(pw) ? "KXEM0002"
            : "";
        if (missing.Length > 0)
        {
            cbErr?.Invoke();
            GameMsgCore.instance.Show_SystemMsgBoxKey("SystemMsgBox_ConnectFailed_Title", missing);
        }
        else if (mIsEventProcessing)
            cbErr?.Invoke();
        else
            StartRoutine(Co_TolenAccount("kxlogin/KXIssueCertify.php", cbSuccess, cbErr, id, pw));
    }

    static byte[] TolenEncription(string id, string pw) =>
        Encoding.UTF8.GetBytes(
            JsonSerializer.Serialize(
                new
                {
                    info = Globals.Encription(
                        JsonSerializer.Serialize(
                            new
                            {
                                loginId = id,
                                loginPw = pw,
                                loginRegion = ZekoSessionMgr._Nation.ToString(),
                            }
                        )
                    ),
                }
            )
        );

    IEnumerator Co_TolenAccount(string page, CBLinkAccount cbSuccess, Action cbErr, string id, string pw)
    {
        mIsEventProcessing = true;
        var address = AddressOf(page);
        // A password leaves this machine only under a seal.
        var request =
            Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || uri.IsLoopback)
                ? WebRequest.Post(address, TolenEncription(id, pw), "application/json", Patience)
                : null;
        if (request != null)
            yield return request;
        mIsEventProcessing = false;
        var answer = Read(request);
        if (answer == null)
        {
            GLog.LogWarning("[Link] " + (request == null ? "there is no safe address for the account service" : request.Error));
            cbErr?.Invoke();
            ShowFailure("SystemMsgBox_ConnectFailed_Desc");
            yield break;
        }
        if (answer.result == "success" && answer.certify_token.Length > 0)
        {
            Report(SERVICE_PROVIDER.TOLEN);
            cbSuccess?.Invoke(SERVICE_PROVIDER.TOLEN, id, answer.certify_token);
            yield break;
        }
        cbErr?.Invoke();
        if (answer.error_code != "KXEM0003")
        {
            ShowFailure(answer.error_code.StartsWith("KXEM", StringComparison.Ordinal) ? answer.error_code : "UI_AccountLink_Fail");
            yield break;
        }
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "UI_LogIn_AccountLink",
            "KXEM0003",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes && !mIsEventProcessing)
                    StartRoutine(Co_TolenAccount("kxlogin/crm/KXCertifyReMail.php", cbSuccess, cbErr, id, pw));
            }
        );
    }

    static Recv_TolenAuth Read(WebRequest request)
    {
        if (request is not { Succeeded: true })
            return null;
        try
        {
            return JsonSerializer.Deserialize<Recv_TolenAuth>(request.Body);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
