namespace Vandor.Client;

/// <summary>Window for choosing how to sign in: with a sign-in provider, or as a guest. For a player who is signed in, it links and unlinks
/// providers and signs out.</summary>
public sealed class LinkAccountUI : Login_BaseUI
{
    // The row for signing out uses the number of a provider that isn't offered.
    const SERVICE_PROVIDER Logout = SERVICE_PROVIDER.KAKAO;
    const float Patience = 60;

    static UserInfo User => UserDataMgr.myUserInfo;
    static bool IsLoginAuth => LoginUI.instance != null && LoginUI.instance.mIsLoginAuth;

    bool _chosen;

    /// <summary>Called once after the window has closed.</summary>
    public Action mShoWGraphicSettingUI;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ActiveFrontCollider(false);
        if (ZekoSessionMgr.GetLocalInfoByEnum(ZekoSessionMgr._Nation) is { } nation)
            GUtil.SetUILabelText(Owner, "bot/btn_nation/txt_name", GetLanguageText(nation.loginLocal));
        GUtil.SetUILabelText(Owner, "hint", GetLanguageText(Deployment.AtHome ? "UI_LogIn_Account_Hint_AtHome" : "UI_LogIn_Account_Hint"));
        Refresh();
    }

    public void Refresh()
    {
        List<SERVICE_PROVIDER> rows = [SERVICE_PROVIDER.TOLEN, SERVICE_PROVIDER.GOOGLE, SERVICE_PROVIDER.FACEBOOK];
        var linked = rows.Exists(LinkData.IsLinked);
        if (!IsLoginAuth || User.SelectProvide != SERVICE_PROVIDER.GUEST)
            rows.Add(SERVICE_PROVIDER.GUEST);
        if (linked)
            rows.Add(Logout);
        GUtil.FillRows(GUtilCore.GetChild(Owner, "body"), rows, Fill);
    }

    static string StateOf(SERVICE_PROVIDER sp, bool isLinked) =>
        sp switch
        {
            Logout => "Setting_Logout",
            SERVICE_PROVIDER.GUEST => isLinked ? "UI_Login_GuestAccountLinked" : "UI_Login_GuestAccountLink",
            SERVICE_PROVIDER.GOOGLE => isLinked ? "UI_Login_GoogleplayLink" : "UI_GoogleplayLink",
            SERVICE_PROVIDER.FACEBOOK => isLinked ? "UI_Login_FacebookLinked" : "UI_FacebookLink",
            _ => isLinked ? "UI_Login_OfficialAccountLinked" : "UI_Login_OfficialAccountLink",
        };

    void Fill(SceneObject row, SERVICE_PROVIDER sp)
    {
        var isLinked = LinkData.IsLinked(sp);
        GUtil.SetUISprite(row, "spr_icon", sp == Logout ? "icon_exit" : GetPlatformSprName(sp));
        GUtil.SetUILabelText(row, "txt_state", GetLanguageText(StateOf(sp, isLinked)));
        GUtilCore.SetActive(row, "spr_check", isLinked);
        var button = row.Get<Button>();
        GUtil.SetUIButtonSprite(button, isLinked ? "row_on" : "row");
        // Providers that this machine doesn't support are greyed out.
        var missing = sp == Logout ? null : SocialConnect.WhyMissing(sp);
        GUtilCore.GetChild<Widget>(row, "spr_icon").Alpha = missing == null ? 1 : 0.35f;
        GUtilCore.GetChild<Label>(row, "txt_state").Color = missing == null ? COLOR_WHITE : Color.FromBytes(120, 124, 132, 255);
        WhyNot.Set(button, missing);
        GUtil.SetUIButtonOnClickEvent(button, () => OnClick_Slot(sp, isLinked));
    }

    void OnClick_Slot(SERVICE_PROVIDER sp, bool isLinked)
    {
        LinkData.ClearLast();
        if (sp == Logout)
            AskLogout();
        else if (isLinked && IsLoginAuth)
            return;
        else if (sp == SERVICE_PROVIDER.TOLEN)
            LoginUI.GetCreateUI("OfficialAccountUI");
        else if (sp == SERVICE_PROVIDER.GUEST)
            ConnectGuest();
        else
        {
            ActiveFrontCollider(true);
            SocialConnect.instance.Logout(sp, false);
            SocialConnect.instance.Login(sp, SignedIn, () => ActiveFrontCollider(false));
        }
    }

    /// <summary>Blocks the window while the sign-in provider or the server is asked, for a minute at most.</summary>
    public void ActiveFrontCollider(bool show)
    {
        Cancel(Uncover);
        GUtilCore.SetActive(Owner, "front_collider", show);
        if (show)
            Delay(Uncover, Patience);
    }

    void Uncover() => ActiveFrontCollider(false);

    /// <summary>Called when a provider has confirmed the player. If he is signed in, the provider is linked to his account; otherwise he
    /// signs in with it.</summary>
    public void SignedIn(SERVICE_PROVIDER sp, string userId, string userToken)
    {
        LinkData.SetLast(sp, userId, userToken);
        if (IsLoginAuth)
        {
            ActiveFrontCollider(true);
            LoginPacket.instance.SendReq_Link_Provider(sp, userId, userToken);
            return;
        }
        _chosen = true;
        LoginUI.instance.SignInWith(sp, userId, userToken);
        CloseUI();
    }

    void ConnectGuest()
    {
        if (!IsLoginAuth)
        {
            _chosen = true;
            LoginUI.instance.PlayAsGuest();
            CloseUI();
            return;
        }
        // An unlinked account becomes this computer's guest, and would replace a stored one. Signing out leads back to the stored one.
        if (LinkData.Guest.Length > 0)
        {
            AskLogout();
            return;
        }
        GameMsgCore.instance.Show_SystemMsgBoxKey(
            "UI_LogIn_UnLink_Title",
            "UI_LogIn_UnLink_Desc",
            eMsgBoxType.YesNo,
            (_, isYes) =>
            {
                if (!isYes)
                    return;
                // Stored before the answer, which may be lost: from then on only this key leads to the heroes.
                LinkData.Guest = User.AccountID;
                LoginPacket.instance.SendReq_UnLink_Provider(
                    new SERVICE_PROVIDER_INFO { service_provider = SERVICE_PROVIDER.GUEST, service_id = User.AccountID }
                );
            }
        );
    }

    public static void AskLogout() =>
        GameMsgCore.Ask(
            GetLanguageText("UI_CommonText_Logout"),
            GetLanguageText("UI_Login_LogOut_Alert"),
            () =>
            {
                SocialConnect.instance.Logout(User.SelectProvide, User.SelectProvide == SERVICE_PROVIDER.GOOGLE);
                LinkData.SignOut();
                LoginUI.BeginAnew();
            }
        );

    public override bool CloseUI()
    {
        var title = LoginUI.instance;
        if (title != null && !title.mIsLoginAuth && !_chosen)
        {
            _chosen = true;
            title.StayAsKnown();
        }
        base.CloseUI();
        mShoWGraphicSettingUI?.Invoke();
        mShoWGraphicSettingUI = null;
        return true;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        LoginUI.RemoveUI("OfficialAccountUI", isScene: false);
    }

    [Callable]
    public void Onclick_SelectNation() => LoginUI.GetCreateUI("SelectNationUI");
}
