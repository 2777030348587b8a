/*
 * Offers switches for refusing requests, and a button that opens the list of blocked players as a
 * popup.
 */
namespace Vandor.Client;

/// <summary>Settings tab for refusing other players' requests and for the list of blocked players.</summary>
public sealed class SettingUIWnd_Social : SettingUIWnd_Base
{
    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.SOCIAL_TITLE_BLOCK_REQUEST);
        SetInfo_Option(SettingUIOptions.SOCIAL_BLOCK_REQUEST_FRIEND);
        SetInfo_Option(SettingUIOptions.SOCIAL_BLOCK_REQUEST_WHISPER);
        SetInfo_Option(SettingUIOptions.SOCIAL_BLOCK_REQUEST_PARTY);
        SetInfo_Option(SettingUIOptions.SOCIAL_BLOCK_REQUEST_DUEL);
        SetInfo_Title(SettingUIOptions.SOCIAL_TITLE_BLOCK_SETTING);
        SetInfo_OneBtn(SettingUIOptions.SOCIAL_BLOCK_LIST, SettingUIOptions.SOCIAL_TITLE_BLOCK_SETTING, Callback_BlockList);
    }

    static void Callback_BlockList() => MainUIWnd.instance.OpenPopup(nameof(PopupBlockList));

    /// <summary>
    /// The list is opened through MainUIWnd and not as part of this tab, so it is closed here lest
    /// it outlive the tab.
    /// </summary>
    protected override void OnDisabled()
    {
        if (PopupBlockList.IsOpen)
            PopupBlockList.Close();
    }
}
