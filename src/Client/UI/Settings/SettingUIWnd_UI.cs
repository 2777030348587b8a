/*
 * Builds the options for the main screen and applies changes to it at once. Callbacks for chat and
 * resource values reach the screen through Main and do nothing while it or the part concerned is
 * missing. Shortcuts and keys open windows of their own, and the joystick switch is kept in
 * Preferences instead of SettingUIOptions.
 */
namespace Vandor.Client;

/// <summary>Settings tab for the main screen and the keys.</summary>
public sealed class SettingUIWnd_UI : SettingUIWnd_Base
{
    const string Keys = "Setting_Keys",
        Stick = "Setting_Stick",
        Shortcuts = "Setting_Shortcuts";

    static MainUIWnd Main => MainUIWnd.instance;

    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.UI_TITLE_UI);
        SetInfo_Option(SettingUIOptions.UI_TELEPORT_ONOFF);
        SetInfo_Option(SettingUIOptions.UI_CHATTING_ONOFF, Callback_ChattingOnOff);
        // The buttons work independently (isGroup is false), so no single choice is passed, only
        // -1.
        SetInfo_RadioBtn(SettingUIOptions.UI_CHATTING_FILTER, -1, Callback_ChattingFilter, isGroup: false);
        SetInfo_Option(SettingUIOptions.UI_REAL_RESOURCE_VALUE, Callback_RealResourceValueOnOff);
        SetInfo_Option(SettingUIOptions.UI_SHOW_WORLD_MSG_TOP);
        SetInfo_Option(SettingUIOptions.UI_SHOW_WORLD_MSG_BOTTOM);
        SetInfo_OneBtn(Shortcuts, "UI_Setting_Choose", SettingUIWnd_ShortKey.Open);
        SetInfo_OneBtn(Keys, "UI_Setting_Choose", PopupControlPC.Open);
        SetInfo_Toggle(
            Stick,
            Preferences.GetInt(GJoystick.ShownKey) > 0,
            static value =>
            {
                // Stored as 1 or 0, matching the test for a positive value above; the joystick is
                // refreshed after the new value is in place.
                Preferences.Set(GJoystick.ShownKey, value ? 1 : 0);
                GJoystick.instance.Refresh();
            }
        );
    }

    static void Callback_ChattingOnOff()
    {
        if (Main != null && Main.MainChatUI != null)
            Main.MainChatUI.SetActiveChattingTextArea();
    }

    static void Callback_RealResourceValueOnOff()
    {
        if (Main != null && Main._mMainUI_CharInfo != null)
            Main._mMainUI_CharInfo.SetActvieHpMpRealResourceValue();
    }

    /// <summary>
    /// Flips one channel per call, so it must run exactly once per click; a second call would undo
    /// the first. Other indexes change no channel, but the chat is rebuilt all the same.
    /// </summary>
    static void Callback_ChattingFilter(int index)
    {
        switch (index)
        {
            case 0:
                SettingUIOptions._isOnChatWorld ^= true;
                break;
            case 1:
                SettingUIOptions._isOnChatLocal ^= true;
                break;
            case 2:
                SettingUIOptions._isOnChatWhisper ^= true;
                break;
            case 3:
                SettingUIOptions._isOnChatParty ^= true;
                break;
            case 4:
                SettingUIOptions._isOnChatGuild ^= true;
                break;
        }
        ChatBoard.RebuildChatUIController();
    }
}
