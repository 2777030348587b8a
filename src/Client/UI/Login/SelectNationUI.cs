namespace Vandor.Client;

/// <summary>The regions that the game is served in. Another one is another set of accounts, so the player is signed out.</summary>
public sealed class SelectNationUI : Login_BaseUI
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "body/grid"),
            GExcelTableMgr.LocalInfoTable.arrayData.Where(row => !ZekoSessionMgr._ExceptionNationList.Contains(row.Key)).ToList(),
            (row, info) =>
            {
                var nation = ZekoSessionMgr.GetNation(info.Key, true);
                GUtil.SetUILabelText(row, "txt_nation", GetLanguageText(info.loginLocal));
                GUtil.SetUIButtonSprite(row.Get<Button>(), nation == ZekoSessionMgr._Nation ? "row_on" : "row");
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => Choose(nation));
            }
        );
    }

    void Choose(GameServiceNation nation)
    {
        if (nation == ZekoSessionMgr._Nation)
        {
            CloseUI();
            return;
        }
        GameMsgCore.Ask(
            GetLanguageText("SVR_ERROR_COMMON_TITLE_NOTICE"),
            GetLanguageText("UI_Login_ChangeLocalServer"),
            () =>
            {
                var user = UserDataMgr.myUserInfo;
                SocialConnect.instance.Logout(user.SelectProvide, user.SelectProvide == SERVICE_PROVIDER.GOOGLE);
                user.SaveGPGSInfo("");
                LinkData.SignOut();
                LoginUI.SetNation(nation);
                LoginPacket.ForgetLastConnectedWorld();
                LoginUI.BeginAnew();
            }
        );
    }
}

/// <summary>The languages; those that aren't ready yet are grey.</summary>
public sealed class SelectLanguageUI : Login_BaseUI
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "body/grid"),
            GExcelTableMgr.LanguageListTable.arrayData,
            (row, language) =>
            {
                var (button, label) = (row.Get<Button>(), GUtilCore.GetChild<Label>(row, "txt_nation"));
                label.Text = language.Language;
                label.Color = language.IsLanguageUse != 0 ? COLOR_WHITE : Color.FromBytes(94, 94, 94, 255);
                WhyNot.Set(button, language.IsLanguageUse != 0, "UI_Login_LanguageMissing");
                GUtil.SetUIButtonSprite(button, language.LanguageID == SettingUIOptions._setLanguage ? "row_on" : "row");
                GUtil.SetUIButtonOnClickEvent(button, () => Choose(language.LanguageID));
            }
        );
    }

    void Choose(int language)
    {
        if (language == SettingUIOptions._setLanguage)
        {
            CloseUI();
            return;
        }
        GUtilCore.SetActive(Owner, "front_collider", true);
        Speak(language);
        LoginUI.IsNeedServerUI = false;
        ReConnectUIMgr.instance.LoginSceneChange();
    }

    /// <summary>From the next scene on, every word is of that language.</summary>
    public static void Speak(int language)
    {
        SettingUIOptions._setLanguage = language;
        Preferences.Set("Setting_LanguageType", language);
        Preferences.Save();
        GExcelTableMgr.LoadBundleLocaleTable();
        GExcelTableMgr._IsChangedLanguage = true;
        Resources.RenewForms();
    }
}
