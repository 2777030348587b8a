/*
 * Lists the regions that aren't excluded and moves the player to the one he picks. Choose asks
 * first, and the whole change sits in the callback, so a refusal leaves account and region
 * untouched.
 */
namespace Vandor.Client;

/// <summary>Window for choosing a region. Each region has its own accounts, so the player is signed out.</summary>
public sealed class SelectNationUI : Login_BaseUI
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "body/grid"),
            GExcelTableMgr.LocalInfoTable.arrayData.Where(row => !ZekoSessionMgr._ExceptionNationList.Contains(row.Key)).ToList(),
            (row, info) =>
            {
                var nation = ZekoSessionMgr.GetNation(info.Key, true);
                GUtil.SetUILabelText(row, "txt_nation", GetLanguageText(info.loginLocal));
                GUtil.SetUIButtonSprite(row.Get<Button>(), nation == ZekoSessionMgr._Nation ? "row_on" : "row");
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => Choose(nation));
            }
        );
    }

    void Choose(GameServiceNation nation)
    {
        // Picking the current region must not sign the player out, so it only closes the window.
        if (nation == ZekoSessionMgr._Nation)
        {
            CloseUI();
            return;
        }
        GameMsgCore.Ask(
            GetLanguageText("SVR_ERROR_COMMON_TITLE_NOTICE"),
            GetLanguageText("UI_Login_ChangeLocalServer"),
            () =>
            {
                var user = UserDataMgr.myUserInfo;
                // The order matters: the old account is signed out while its region is still set,
                // then the region changes and the last world is forgotten. BeginAnew comes last so
                // that the login starts from the new state.
                SocialConnect.instance.Logout(user.SelectProvide, user.SelectProvide == SERVICE_PROVIDER.GOOGLE);
                user.SaveGPGSInfo("");
                LinkData.SignOut();
                LoginUI.SetNation(nation);
                LoginPacket.ForgetLastConnectedWorld();
                LoginUI.BeginAnew();
            }
        );
    }
}
