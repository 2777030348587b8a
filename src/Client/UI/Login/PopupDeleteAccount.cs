/*
 * Asks the player to copy a random code before the request to delete the account is sent. Open
 * shows the popup, draws a new code and empties the input; OnClickConfirm compares the two and
 * closes the popup whatever the result. After a typing error the player therefore has to open it
 * again and gets another code.
 */
namespace Vandor.Client;

/// <summary>Popup for deleting the player's account. He has to type six random characters, so that it can't happen by mistake.</summary>
public sealed class PopupDeleteAccount : ZonePopup<PopupDeleteAccount>
{
    const string mRndChar = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    const int Length = 6;

    string _code = "";

    public static void Open()
    {
        if (Self.Is(out var popup))
            popup.Ask();
    }

    void Ask()
    {
        Show();
        _code = GetRndText(Length);
        GUtil.SetUILabelText(Owner, "TEXT/txt_rnd", _code);
        GUtilCore.GetChild<TextInput>(Owner, "Input").Text = "";
    }

    public static string GetRndText(int count) =>
        string.Create(
            count,
            0,
            static (text, _) =>
            {
                for (var i = 0; i < text.Length; i++)
                    text[i] = mRndChar[GUtilCore.Rand(0, mRndChar.Length)];
            }
        );

    [Callable]
    public void OnClickConfirm()
    {
        // The comparison is exact, so upper and lower case matter: "aB3xYz" doesn't match
        // "ab3xyz".
        if (GUtilCore.GetChild<TextInput>(Owner, "Input").Text == _code)
        {
            GamePacket.instance.SendReq_Delete_Provider_Game();
            Unanswered.ShowWait();
        }
        else
            GameMsgCore.instance.Show_GameMsgNotice(GetLanguageText("UI_Setting_AccountDelete_Wrong"));
        CloseSelf();
    }
}
