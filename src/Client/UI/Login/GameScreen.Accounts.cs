/*
 * Hands the closing of the account window, the choice between two accounts and a fresh start to
 * LoginUI.
 */
namespace Vandor.Client;

// Windows about the player's account.
public sealed partial class GameScreen
{
    public void CloseAccount() => LoginUI.RemoveUI("OfficialAccountUI", isScene: false);

    public void AskWhichAccount(SERVICE_PROVIDER_INFO now, SERVICE_PROVIDER_INFO other, int check) =>
        LoginUI.ShowOverlap(now, other, check);

    public void BeginAnew() => LoginUI.BeginAnew();
}
