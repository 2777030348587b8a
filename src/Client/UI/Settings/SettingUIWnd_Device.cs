/*
 * Fills the tab in SetElementData, which adds titles and options in the order in which they are to
 * appear. Volume options carry no callback here, while the push option hands its stored value on
 * to PushMgr. A language choice goes through Callback_SetLanguage, which only acts after the
 * player confirms.
 */
namespace Vandor.Client;

/// <summary>Settings tab for sound, notifications and language.</summary>
public sealed class SettingUIWnd_Device : SettingUIWnd_Base
{
    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.DEVICE_TITLE_VOLUME);
        SetInfo_Option(SettingUIOptions.DEVICE_VOLUME_MAIN);
        SetInfo_Option(SettingUIOptions.DEVICE_VOLUME_BGM);
        SetInfo_Option(SettingUIOptions.DEVICE_VOLUME_EFFECT);
        SetInfo_Option(SettingUIOptions.DEVICE_VOLUME_VOICE);
        SetInfo_Title(SettingUIOptions.DEVICE_TITLE_MESSAGE);
        SetInfo_Option(
            SettingUIOptions.DEVICE_IS_RECEIVE_PUSH_MESSAGE,
            static () => PushMgr.instance.SetPushState(SettingUIOptions._isReceivePushMessage)
        );
        SetInfo_Title(SettingUIOptions.DEVICE_TITLE_LANGUAGE);
        // If the current language isn't among those in use, FindIndex gives -1 and no entry
        // matches.
        SetInfo_DropDownMenu(
            SettingUIOptions.DEVICE_SET_LANGUAGE,
            [.. Languages.Select(row => row.Language)],
            Array.FindIndex(Languages, row => row.LanguageID == SettingUIOptions._setLanguage),
            Callback_SetLanguage
        );
    }

    /// <summary>
    /// Filtered anew on each access. The index of the menu is valid in Callback_SetLanguage because
    /// both use this same filter and order.
    /// </summary>
    static TData_LanguageList[] Languages => [.. GExcelTableMgr.LanguageListTable.arrayData.Where(row => row.IsLanguageUse != 0)];

    /// <summary>Asks before changing the language: all windows must be created again, so the client returns to the title screen.</summary>
    void Callback_SetLanguage(int index)
    {
        var chosen = Languages[index];
        GameMsgCore.instance.Show_GameMsgBox(
            GetLanguageText("UI_Login_Language"),
            StringFormatKey("UI_Setting_LanguageAsk", chosen.Language),
            eMsgBoxType.YesNo,
            (_, yes) =>
            {
                // On "no" the menu still shows the refused language, so Refresh puts the stored
                // one back, unless the window was destroyed while the question was open.
                if (yes)
                {
                    SelectLanguageUI.Speak(chosen.LanguageID);
                    ReConnectUIMgr.instance.LoginSceneChange();
                }
                else if (this != null)
                    Refresh();
            }
        );
    }
}
