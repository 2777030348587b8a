/*
 * Describes the rows of the account tab and handles their buttons. The base class calls
 * SetElementData on each Refresh, so the rows follow the current sign-in and nation. Going back to
 * the login and deleting the account pass through Ask first, while the coupon button opens a popup
 * whose Accept sends the code. Disabling the tab closes that popup too.
 */
namespace Vandor.Client;

/// <summary>Settings tab for the account: sign-in providers, signing out, coupons and legal texts.</summary>
public sealed class SettingUIWnd_Account : SettingUIWnd_Base
{
    /// <summary>
    /// Serves both as the row's key and as the text key of its caption.
    /// </summary>
    const string Logout = "Setting_Logout";

    public SceneObject Popup_coupon;
    public TextInput mInputCouponNumber;

    static SERVICE_PROVIDER Provider => UserDataMgr.myUserInfo.SelectProvide;

    protected override void SetElementData()
    {
        SetInfo_Title(SettingUIOptions.ACCOUNT_TITLE_QUIT);
        SetInfo_OneBtn(SettingUIOptions.ACCOUNT_GO_TO_LOGIN, "UI_CommonText_Beginning_Screen", Callback_ChangeScene_SelectCharacter);
        // A guest gets no such row. The list of keys therefore differs after signing in, which
        // makes Refresh in the base class create the rows again.
        if (Provider != SERVICE_PROVIDER.GUEST)
            SetInfo_OneBtn(Logout, Logout, LinkAccountUI.AskLogout);
        SetInfo_Title(SettingUIOptions.ACCOUNT_TITLE_ACCOUNT_LINK);
        SetInfo_AccountRegister(SettingUIOptions.ACCOUNT_GOOGLE, SERVICE_PROVIDER.GOOGLE);
        SetInfo_AccountRegister(SettingUIOptions.ACCOUNT_FACEBOOK, SERVICE_PROVIDER.FACEBOOK);
        SetInfo_AccountRegister(SettingUIOptions.ACCOUNT_TOLEN, SERVICE_PROVIDER.TOLEN);
        SetInfo_Title(SettingUIOptions.ACCOUNT_TITLE_ETC);
        // The choice also sets the row's key, and with it the table row from which the address is
        // read.
        var community =
            ZekoSessionMgr._Nation == GameServiceNation.KR
                ? SettingUIOptions.ACCOUNT_OFFICIAL_CAFE
                : SettingUIOptions.ACCOUNT_OFFICIAL_FACEBOOK;
        // Empty, not null, when the table has no row or no value, so the length can be tested. The
        // row then gets a reason as whyNot; with an address, whyNot is null.
        var address = SettingUIOptions.GetSettingDataDefaultValue(community);
        SetInfo_OneBtn(
            community,
            "UI_Setting_Open",
            () => PopupGMNoteWeb.ShowLocalized(address),
            address.Length > 0 ? null : GetLanguageText("UI_Memo_NoForum")
        );
        SetInfo_OneBtn(SettingUIOptions.ACCOUNT_MOVIE, "Movie_Btn", Callback_ShowGameMovie);
        SetInfo_OneBtn(SettingUIOptions.ACCOUNT_COUPON, "Coupon_Btn", Callback_SetCouponPopup);
        SetInfo_OneBtn(
            SettingUIOptions.ACCOUNT_TERMofSERVICE,
            "UI_Setting_Open",
            static () => PopupTerms.Open(PopupTerms.eTermsType.TermsOfService)
        );
        SetInfo_OneBtn(
            SettingUIOptions.ACCOUNT_PRIVACY_POLICY,
            "UI_Setting_Open",
            static () => PopupTerms.Open(PopupTerms.eTermsType.Privacy_Policy)
        );
        // Anyone who knows a guest's whole id can play with that account, so only its beginning is shown. That is enough for support.
        SetInfo_Line(
            SettingUIOptions.ACCOUNT_ACCOUNTID,
            UserDataMgr.myUserInfo.AccountID[..Math.Min(8, UserDataMgr.myUserInfo.AccountID.Length)]
        );
        SetInfo_Line(SettingUIOptions.ACCOUNT_VERSION, "version");
        SetInfo_OneBtn(SettingUIOptions.ACCOUNT_DELETE, "UI_Setting_Delete", Callback_OnClickDeleteAccount);
    }

    static void Callback_ChangeScene_SelectCharacter() =>
        Ask("UI_Common_Back_Beginning_Screen_Desc", static () => ReConnectUIMgr.instance.LoginSceneChange());

    static void Callback_OnClickDeleteAccount() => Ask("UI_Setting_AccountDelete_Desc", PopupDeleteAccount.Open);

    /// <summary>
    /// Passes the action on to the message box under the common notice title; nothing is carried
    /// out here.
    /// </summary>
    static void Ask(string textKey, Action then) => GameMsgCore.Ask(GetLanguageText("UI_System_Notice"), GetLanguageText(textKey), then);

    static void Callback_ShowGameMovie()
    {
        GameUIWndMgr.instance.CloseWindow();
        PrologueMovie.Init(true);
    }

    void Callback_SetCouponPopup()
    {
        // Clears what was typed the last time the popup was open.
        mInputCouponNumber.Text = "";
        PopupUIMgr.instance.OpenPopup(Popup_coupon);
    }

    [Callable]
    public void OnClickBtn_Accept()
    {
        // Blanks around the code are removed. Input of nothing but blanks sends no request, yet
        // the popup closes as it does after a real code.
        if (mInputCouponNumber.Text.Trim() is { Length: > 0 } code)
            GamePacket.instance.SendReq_SendCoupon(code);
        OnClickBtn_Cancel();
    }

    [Callable]
    public void OnClickBtn_Cancel() => PopupUIMgr.instance.ClosePopup(Popup_coupon);

    protected override void OnDisabled()
    {
        // Asks first whether the popup manager exists, so that instance isn't used without one,
        // for example while a scene is being taken down.
        if (PopupUIMgr.IsCreated())
            OnClickBtn_Cancel();
    }
}
