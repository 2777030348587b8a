using System.Text;
using System.Text.Json;

namespace Vandor.Client;

/// <summary>Sign-in at an external provider. By default there is none.</summary>
public interface ISignInService
{
    /// <summary>Calls back on the main thread with the user id and token, or with an empty id on failure.</summary>
    void Login(Action<string, string> answer);
    void Logout();
}

/// <summary>Signs the player in at any provider, always with the same result: provider, user id and token.</summary>
public sealed class SocialConnect : MonoSingleton<SocialConnect>
{
    public delegate void CBLinkAccount(SERVICE_PROVIDER provider, string userID, string userToken);

    const float Patience = 15,
        SignInPatience = 20;

    /// <summary>Available providers.</summary>
    public Dictionary<SERVICE_PROVIDER, ISignInService> Services { get; } = [];

    bool mIsEventProcessing;

    /// <summary>Reason why a provider can't be used on this machine, or null. The game's own accounts and guests always work.</summary>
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

    /// <summary>Signs in at a provider. Always calls one of the two callbacks.</summary>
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

    /// <summary>Gets a new token for the signed-in player, because the stored one may have expired. For the game's own accounts it uses the
    /// stored password. If there is no new token, the login server reports the problem.</summary>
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

    // ---- The publisher's account service

    sealed class Recv_TolenAuth
    {
        public string result { get; set; } = "";
        public string error_code { get; set; } = "";
        public string certify_token { get; set; } = "";
    }

    /// <summary>Address of a page of the account service, for the player's region.</summary>
    public static string AddressOf(string page) =>
        $"{Deployment.MemberAddress}{(ZekoSessionMgr._Nation == GameServiceNation.KR ? "/kr" : "/en")}/tolen/{page}";

    /// <summary>Signs in with an account of the publisher. Only one sign-in runs at a time, so that answers can't be mixed up. Always calls
    /// one of the two callbacks.</summary>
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
        // Send the password only over HTTPS, or to this machine.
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
        if (answer.result == "success" && !string.IsNullOrEmpty(answer.certify_token))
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
