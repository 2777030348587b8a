namespace Vandor.Client;

/// <summary>Base class of windows about signing in. They open on the title screen, and in the world from the settings; the back key closes
/// the last one.</summary>
public abstract class Login_BaseUI : BasePopup
{
    protected static bool InZone => Globals._eSceneType == Globals.eSCENE_TYPE.GAMEZONE_SCENE;

    protected override void OnEnabled() => OpenMotion.Play(Owner);

    protected override void OnDestroyed() => LoginUI.Forget(this);

    /// <summary>Returns false if only a part of the window was closed.</summary>
    [Callable]
    public override bool CloseUI()
    {
        if (PopupUIMgr.IsCreated() && PopupUIMgr.instance.IsOpen(Owner.Name))
            PopupUIMgr.instance.AbsoluteClosePopup(Owner);
        GUtilCore.SafeDestroy(Owner);
        return true;
    }

    // A hidden window would keep its place in the register, and couldn't be opened again.
    public override void ClosedFromOutside() => GUtilCore.SafeDestroy(Owner);

    public static string GetPlatformSprName(SERVICE_PROVIDER provider) =>
        provider switch
        {
            SERVICE_PROVIDER.GUEST => "icon_account_guest",
            SERVICE_PROVIDER.TOLEN => "icon_account_home",
            _ => "icon_account_other",
        };

    public static string GetPlatformName(SERVICE_PROVIDER provider) =>
        provider switch
        {
            SERVICE_PROVIDER.GUEST => GetLanguageText("Setting_AccountLink_Guest"),
            SERVICE_PROVIDER.GOOGLE => GetLanguageText("Setting_AccountLink_GooglePlay"),
            SERVICE_PROVIDER.GAMECENTER => GetLanguageText("Setting_AccountLink_GameCenter"),
            SERVICE_PROVIDER.APPLE => GetLanguageText("Setting_AccountLink_Apple"),
            SERVICE_PROVIDER.FACEBOOK => GetLanguageText("Setting_AccountLink_Facebook"),
            SERVICE_PROVIDER.TOLEN => GetLanguageText("Setting_AccountLink_Tolen"),
            _ => "",
        };
}
