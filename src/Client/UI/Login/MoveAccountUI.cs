/*
 * Shows the present account on the left and the other one on the right, each with icon and name.
 * SetData fills the window and stores both accounts, which Warning reads later, so it has to run
 * before the warning is needed.
 */
namespace Vandor.Client;

/// <summary>Window that offers to switch to another account, which has no heroes yet.</summary>
public sealed class MoveAccountUI : OtherAccountUI
{
    protected override string Warning =>
        StringFormatKey(
            "UI_LogIn_SelectData_ChangeAcc_Warning_Present",
            GetPlatformName(mNow.service_provider),
            GetPlatformName(mOther.service_provider)
        );

    public void SetData(SERVICE_PROVIDER_INFO old, SERVICE_PROVIDER_INFO current)
    {
        (mNow, mOther) = (old, current);
        Show("left", old);
        Show("right", current);
        GUtil.SetUILabelText(
            Owner,
            "txt_exp",
            StringFormatKey("UI_LogIn_SelectData_ChangeAcc_Warning_Desc_PopUp", GetPlatformName(current.service_provider))
        );
    }

    /// <summary>
    /// Side is the name of the child object that holds this account's icon and title.
    /// </summary>
    void Show(string side, SERVICE_PROVIDER_INFO account)
    {
        GUtil.SetUISprite(Owner, side + "/spr_icon", GetPlatformSprName(account.service_provider));
        GUtil.SetUILabelText(Owner, side + "/txt_title", GetPlatformName(account.service_provider));
    }
}
