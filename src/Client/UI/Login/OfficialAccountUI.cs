/*
 * Signs in with an id and a password through SocialConnect and passes the result on.
 * OnClick_OwnLogin locks the button; success leads to SendPacketOwn, failure only unlocks it. In
 * the world the account is linked by a packet to the game server, on the title screen
 * LinkAccountUI takes over.
 */
namespace Vandor.Client;

/// <summary>Window for signing in with an official account. Registration opens in the player's browser.</summary>
public sealed class OfficialAccountUI : Login_BaseUI
{
    /// <summary>
    /// OnChange splits at these and joins the rest, so " ab c" becomes "abc".
    /// </summary>
    static readonly char[] ch = ['\r', ' ', '\n'];

    TextInput mInputOwnId,
        mInputOwnPw;

    protected override void OnCreated()
    {
        mInputOwnId = GUtilCore.GetChild<TextInput>(Owner, "spr_input_id");
        mInputOwnPw = GUtilCore.GetChild<TextInput>(Owner, "spr_input_pw");
    }

    protected override void OnStarted() => mInputOwnId.Text = LinkData.GetId(SERVICE_PROVIDER.TOLEN);

    /// <summary>Removes spaces and line breaks from the id, which often come along when it is pasted.</summary>
    [Callable]
    public void OnChange() => mInputOwnId.Text = string.Concat(mInputOwnId.Text.Split(ch));

    [Callable]
    public void OnClick_OwnLogin()
    {
        // Locked first, so that a second click can't start another sign-in meanwhile.
        Wait(true);
        SocialConnect.instance.LoginTolen(SendPacketOwn, () => Wait(false), mInputOwnId.Text, mInputOwnPw.Text);
    }

    // The window may have been destroyed before the answer arrives.
    void Wait(bool wait)
    {
        if (this != null)
            GUtil.SetGoldButton(GUtilCore.GetChild<Button>(Owner, "btn_login"), !wait);
    }

    void SendPacketOwn(SERVICE_PROVIDER provider, string userID, string userToken)
    {
        // An answer that arrives after the window is gone is dropped, and nothing of it is stored.
        if (this == null)
            return;
        Wait(false);
        LinkData.SetLast(provider, userID, userToken);
        LinkData.Password = mInputOwnPw.Text;
        if (InZone)
        {
            GamePacket.instance.SendReq_LinkProviderGame(
                new SERVICE_PROVIDER_INFO
                {
                    service_provider = provider,
                    service_id = userID,
                    service_token = userToken,
                }
            );
            Unanswered.ShowWait();
        }
        else if (LoginUI.GetUI("LinkAccountUI").Is(out var window))
            ((LinkAccountUI)window).SignedIn(provider, userID, userToken);
    }

    [Callable]
    public void OnClick_OwnJoin() => GUtilCore.OpenInBrowser(SocialConnect.AddressOf("signup/index.php"));

    [Callable]
    public void OnClick_FindPW() => GUtilCore.OpenInBrowser(SocialConnect.AddressOf("kxlogin/fpw/index.php"));
}
