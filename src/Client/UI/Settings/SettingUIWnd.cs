namespace Vandor.Client;

/// <summary>Window of the settings, with six tabs. Changes take effect at once and are saved when the window closes.</summary>
public sealed class SettingUIWnd : BaseUIWndSingletonDestroyOnLoad<SettingUIWnd>
{
    const int ItemBook = 119;

    public TabRow tabs;

    public SceneObject Popup_tooltip;
    public Label txt_desc;

    // A window is enabled and disabled once when it is created; nothing must be saved then.
    bool _wasShown;

    public SettingUIWnd_GamePlay _gamePlayWnd => Page<SettingUIWnd_GamePlay>();
    public SettingUIWnd_Graphic _graphicWnd => Page<SettingUIWnd_Graphic>();
    public SettingUIWnd_Device _deviceWnd => Page<SettingUIWnd_Device>();
    public SettingUIWnd_UI _UIWnd => Page<SettingUIWnd_UI>();
    public SettingUIWnd_Account _accountWnd => Page<SettingUIWnd_Account>();
    public SettingUIWnd_Social _socialWnd => Page<SettingUIWnd_Social>();

    T Page<T>()
        where T : SettingUIWnd_Base => tabs.pages.Select(page => page.Get<T>()).FirstOrDefault(page => page != null);

    protected override void AwakeSelf()
    {
        tabs.Chose = _ => CloseTooltip();
        tabs.Mark(0);
    }

    public override void ShowFirstPage() => tabs.Choose(0);

    protected override void OnEnabled()
    {
        _wasShown |= GameUIWndMgr.instance != null && GameUIWndMgr.instance.IsWindows(eMenuType.Setting);
        tabs.Mark(0);
        CloseTooltip();
    }

    public override void WndRefresh()
    {
        tabs.Page.Get<SettingUIWnd_Base>().Refresh();
    }

    protected override void OnDisabled()
    {
        if (!_wasShown)
            return;
        _wasShown = false;
        SettingUIOptions.SaveOptionInfo();
        if (Globals.isEnteredZone)
            GamePacket.instance.SendReq_SocialBlockOption();
    }

    [Callable]
    public void OnClick_ItemBook() => PopupGMNoteWeb.ShowHelp(ItemBook);

    /// <summary>Shows the help text of a row.</summary>
    public void ShowTooltip(string key)
    {
        if (SettingUIOptions.GetSettingDataDescription(key) is not { Length: > 0 } description)
            return;
        // With the local server, an account doesn't bring the heroes to another computer.
        if (description == "Setting_AccountLink_Tolen_Desc" && Deployment.AtHome)
            description = "Setting_AccountLink_Tolen_Desc_AtHome";
        txt_desc.Text = GetLanguageText(description);
        PopupUIMgr.instance.OpenPopup(Popup_tooltip);
    }

    [Callable]
    public void CloseTooltip()
    {
        if (PopupUIMgr.IsCreated())
            PopupUIMgr.instance.ClosePopup(Popup_tooltip);
    }
}
