using System.Text.Json;

namespace Vandor.Client;

// From the gate to the login server: version, maintenance, consents, account.
public sealed partial class LoginUI
{
    IEnumerator Co_LoginProcess()
    {
        Status("UI_LogIn_Connecting_Gate");
        var gate = new GateCheck();
        yield return gate.Run();
        if (gate.Answer == null)
        {
            Failed("SystemMsgBox_ConnectFailed_Title", "SystemMsgBox_ConnectFailed_Desc");
            yield break;
        }
        if (gate.NeedsNewVersion)
        {
            Failed("UI_System_Notice", "UI_login_OldversionUpdate");
            yield break;
        }
        var before = ZekoSessionMgr.mFirstConnectInfo;
        if (before != null && before.info.patch_version != gate.Answer.info.patch_version)
            PatchSceneUIWnd.mIsTableClear = true;
        ZekoSessionMgr.mFirstConnectInfo = gate.Answer;
        ZekoSessionMgr.mLoginWebUrl = gate.Answer.info.path_aweb;
        ZekoSessionMgr._ExceptionNationList = gate.Answer.serviceNationExcept ?? [];
        if (gate.IsMaintenance)
        {
            Maintenance(gate.Answer.info.maintance);
            yield break;
        }

        if (Preferences.GetInt("AgeAgreeKey") == 0)
            yield return Co_CheckGDPR();
        if (Preferences.GetInt("TermsKey") == 0)
        {
            Status("");
            var terms = GUtilCore.NewPrefabGameObj(Resources.Load<SceneObject>("Prefabs/UI/LoginUI/TermsUI"), Owner).Get<TermsUI>();
            terms.Owner.SetActive(true);
            yield return Wait.Until(() => terms.Agreed);
            GUtilCore.SafeDestroy(terms.Owner);
            Preferences.Set("TermsKey", 1);
            Preferences.Save();
        }
        Status("UI_LogIn_Connecting_LoginServer");
        User.SetProviderInfo(
            UserInfo.GetProvider(Preferences.GetText(UserInfo.KeyProvider)),
            UserInfo.LoadId(UserInfo.KeyAccount),
            UserInfo.LoadId(UserInfo.KeyLinkID),
            ""
        );
        ZekoSessionMgr.instance.CloseAll();
        if (!LoginPacket.instance.ConnectLoginServer())
            Failed("SystemMsgBox_ConnectFailed_Title", "SystemMsgBox_ConnectFailed_Desc");
    }

    static void Status(string key) =>
        GUtil.SetUILabelText(
            instance.Owner,
            "Bottom/spr_server_back/txt_server_name",
            key.Length == 0 ? "" : ConstUtil.GetLanguageText(key)
        );

    // Nothing is lost by a failure here: OK tries again.
    void Failed(string title, string text)
    {
        Status("");
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText(title),
            ConstUtil.GetLanguageText(text),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    StartRoutine(Co_LoginProcess());
                else
                    ReConnectUIMgr.Quit();
            },
            strBtn1: ConstUtil.GetLanguageText("UI_Login_TryAgain"),
            strBtn2: ConstUtil.GetLanguageText("UI_Login_Exit")
        );
    }

    void Maintenance(Maintance maintenance)
    {
        ReConnectUIMgr.IgnoreLosses = true;
        var text = SettingUIOptions._setLanguage == (int)eLanguage.ko ? maintenance.server_state_text.kr : maintenance.server_state_text.en;
        if (maintenance.server_state_time_end.Length > 0)
            text += $"\n\n{maintenance.server_state_time_begin} ~ {maintenance.server_state_time_end}";
        Status("");
        GameMsgCore.instance.Show_GameMsgBox(
            ConstUtil.GetLanguageText("UI_System_Notice"),
            text.Length > 0 ? text : ConstUtil.GetLanguageText("UI_Login_Maintenance"),
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (isYes)
                    StartRoutine(Co_LoginProcess());
                else
                    ReConnectUIMgr.Quit();
            },
            strBtn1: ConstUtil.GetLanguageText("UI_Login_TryAgain"),
            strBtn2: ConstUtil.GetLanguageText("UI_Login_Exit")
        );
    }

    sealed class EUInfo
    {
        public bool is_request_in_eea_or_unknown { get; set; }
    }

    // Where the law asks for it, consent is part of the terms that follow; the answer is only kept so that nobody is asked again.
    IEnumerator Co_CheckGDPR()
    {
        if (Deployment.ConsentAddress.Length == 0)
            yield break;
        var request = WebRequest.Get(Deployment.ConsentAddress, 10);
        yield return request;
        if (!request.Succeeded)
        {
            GLog.LogWarning("The consent service doesn't answer: " + request.Error);
            yield break;
        }
        try
        {
            if (JsonSerializer.Deserialize<EUInfo>(request.Body) is { is_request_in_eea_or_unknown: false })
                Preferences.Set("AgeAgreeKey", 1);
        }
        catch (JsonException error)
        {
            GLog.LogWarning("The consent service's answer can't be read: " + error.Message);
        }
    }
}
