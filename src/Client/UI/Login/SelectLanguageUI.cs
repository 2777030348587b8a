/*
 * Lists the languages from the table and switches to the one clicked. The rows are filled whenever
 * the window is enabled, so the mark follows the current setting. Choose hands the change to
 * Speak, which stores it and reloads the texts, and then loads the login scene again, because the
 * new language shows only from the next scene on.
 */
namespace Vandor.Client;

/// <summary>Window for choosing a language. Languages without a translation are greyed out.</summary>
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
        // The language in use needs neither saving nor a new scene, so the window just closes.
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

    /// <summary>Sets the language; it applies from the next scene on.</summary>
    public static void Speak(int language)
    {
        // Set before the locale table is reloaded, as that call isn't given the language. Changing
        // the scene is left to the caller.
        SettingUIOptions._setLanguage = language;
        Preferences.Set("Setting_LanguageType", language);
        Preferences.Save();
        GExcelTableMgr.LoadBundleLocaleTable();
        GExcelTableMgr._IsChangedLanguage = true;
        Resources.RenewForms();
    }
}
