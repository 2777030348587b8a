/*
 * Asks the gate server whether this client may go on to sign in. Co_LoginProcess clears mMayGoOn,
 * runs Co_CheckVersion and goes on only if the check has set it again, so an early exit here also
 * ends the login process. The loop puts the answer received after a maintenance through the same
 * checks as the first one, and the accepted answer is stored for the session.
 */
namespace Vandor.Client;

// The gate server's answer: version check, closed regions and maintenance.
public sealed partial class LoginUI
{
    IEnumerator Co_CheckVersion()
    {
        Status("UI_LogIn_LoadingServerData");
        var gate = new GateCheck();
        yield return gate.Run();
        while (gate.Answer != null)
        {
            var answer = gate.Answer;
            if (answer.service == "error")
            {
                MoveMarket();
                yield break;
            }
            ZekoSessionMgr._ExceptionNationList = [.. (answer.serviceNationExcept ?? []).Where(name => !string.IsNullOrEmpty(name))];
            // A closed region falls back to the global one, which is always open.
            if (ZekoSessionMgr._Nation != GameServiceNation.Global && ZekoSessionMgr.IsExceptionNation(ZekoSessionMgr._Nation))
            {
                // The region is saved before the login scene is loaded again, so that the next run
                // starts with it. This run ends with mMayGoOn still false.
                SetNation(GameServiceNation.Global);
                LoadLevelMgr.instance.LoadScene(LOGIN_SCENE);
                yield break;
            }
            if (answer.service == "qa" && gate.NeedsNewVersion)
            {
                Status("");
                GameMsgCore.instance.Show_SystemMsgBox(
                    "Update",
                    GetLanguageText("UI_login_OldversionUpdate"),
                    eMsgBoxType.Ok,
                    (_, _) => ReConnectUIMgr.Quit()
                );
                yield break;
            }
            if (!gate.IsMaintenance)
                break;
            // The maintenance window asks the gate server from time to time, and sets Opened when the maintenance has ended.
            ReConnectUIMgr.IgnoreLosses = true;
            Status("");
            mInspectUI.SetData(answer.info.maintance);
            yield return Wait.Until(() => mInspectUI.Opened != null);
            gate = mInspectUI.Opened;
            mInspectUI.Owner.SetActive(false);
            ReConnectUIMgr.IgnoreLosses = false;
        }
        // Null if the first request failed, or if the gate handed over by the maintenance window
        // has no answer.
        if (gate.Answer == null)
        {
            Failed(gate.Why);
            yield break;
        }
        // Read before the new answer replaces it. The first check has nothing to compare with;
        // later, a change from patch 41 to 42, for example, sets the table flag.
        var before = ZekoSessionMgr.mFirstConnectInfo;
        if (before != null && before.info.patch_version != gate.Answer.info.patch_version)
            PatchSceneUIWnd.mIsTableClear = true;
        ZekoSessionMgr.mFirstConnectInfo = gate.Answer;
        ZekoSessionMgr.mLoginWebUrl = gate.Answer.info.path_aweb;
        AnalysisMgr._IsTest = gate.Answer.service != "live";
        AppVersion(gate.Answer.service);
        // An outdated "qa" client has already left inside the loop, so the store is for the other
        // services.
        if (gate.NeedsNewVersion)
            MoveMarket();
        else
            mMayGoOn = true;
    }

    /// <summary>Tells the player that this version is too old, and opens the store page with the new one.</summary>
    static void MoveMarket()
    {
        Status("");
        GameMsgCore.instance.Show_SystemMsgBox(
            "Update",
            GetLanguageText("UI_LogIn_System_Store"),
            eMsgBoxType.Ok,
            (_, _) =>
            {
                if (Deployment.StoreAddress.Length > 0)
                    Device.OpenAddress(Deployment.StoreAddress);
                ReConnectUIMgr.Quit();
            }
        );
    }

    /// <summary>
    /// Changes the region for the running client and saves it at once, so that it outlasts a
    /// restart.
    /// </summary>
    public static void SetNation(GameServiceNation nation)
    {
        ZekoSessionMgr._Nation = nation;
        Preferences.Set(ZekoSessionMgr.KeyNation, (int)nation);
        Preferences.Save();
    }
}
