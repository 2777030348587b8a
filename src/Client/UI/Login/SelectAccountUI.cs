namespace Vandor.Client;

/// <summary>Base class of the two windows that open when a sign-in provider already belongs to another account. They offer to switch to
/// that account.</summary>
public abstract class OtherAccountUI : Login_BaseUI
{
    protected SERVICE_PROVIDER_INFO mNow,
        mOther;

    protected abstract string Warning { get; }

    [Callable]
    public void OnClick_AccountConfirm()
    {
        // Keep a copy: the window is closed before the player answers.
        var other = mOther;
        if (other != null)
            GameMsgCore.Ask(GetLanguageText("UI_Login_AccountLink_Changed_Title"), Warning, () => Go(other));
        CloseUI();
    }

    static void Go(SERVICE_PROVIDER_INFO other)
    {
        other.service_token = LinkData.TokenOf(other.service_provider);
        LinkData.SetLast(other.service_provider, other.service_id, other.service_token);
        if (InZone)
            GamePacket.instance.SendReq_SelectProviderGame(other);
        else
            LoginPacket.instance.SendReq_Select_Provider(other);
    }
}

/// <summary>Window that offers to switch to another account, which has heroes, and shows when and with which hero it was last
/// played.</summary>
public sealed class SelectAccountUI : OtherAccountUI
{
    protected override string Warning =>
        mNow.service_provider == SERVICE_PROVIDER.GUEST
            ? StringFormatKey("UI_LogIn_SelectData_ChangeAcc_Warning_Target_Guest", GetPlatformName(mOther.service_provider))
            : StringFormatKey(
                "UI_LogIn_SelectData_ChangeAcc_Warning_Target",
                GetPlatformName(mOther.service_provider),
                GetPlatformName(mNow.service_provider)
            );

    public void SetData(SERVICE_PROVIDER_INFO current, SERVICE_PROVIDER_INFO old)
    {
        (mNow, mOther) = (current, old);
        GUtil.SetUILabelText(Owner, "txt_exp", StringFormatKey("UI_LogIn_SelectData_Desc", GetPlatformName(old.service_provider)));
        GUtil.SetUISprite(Owner, "right/spr_icon", GetPlatformSprName(old.service_provider));
        GUtil.SetUILabelText(Owner, "right/txt_name", GUtilCore.Literal(old.service_id));
        var time =
            old.last_time > 0
                ? ChangeBeforeTimeSecToOneString((int)(GTimeMgr.GetNow_UTC() - GTimeMgr.CalcDateTime_UTC0(old.last_time)).TotalSeconds, -1)
                : "-";
        Line("txt_time", "UI_LogIn_LatestAccess", time);
        Line(
            "txt_server",
            "UI_LogIn_LatestServer",
            ConstLogin.GetServerListTableData(old.last_server_id) != null ? LoginUI.ServerName(old.last_server_id) : "-"
        );
        Line(
            "txt_char",
            "UI_LogIn_LatestAccessCharacter",
            old.last_char_info is { } hero ? $"Lv.{GUtilCore.GetShowLevel(hero.char_level)} {GUtilCore.Literal(hero.char_name)}" : "-"
        );
    }

    void Line(string path, string key, string value) =>
        GUtil.SetUILabelText(Owner, "right/" + path, $"{GetLanguageText(key)}: [ffffff]{value}");
}
