/*
 * Connects the client to the platform's leaderboards and achievements, and reacts when the
 * player's sign-in there is lost. Calls go through a singleton that drops them while nobody is
 * signed in. When the client returns from the background, a short routine looks for a lost sign-in
 * and then either sends the player back to the login or removes the Google link. The menu button
 * signs in through SocialConnect if there is no link, and its two entries call the singleton.
 */
namespace Vandor.Client;

/// <summary>The platform's service for leaderboards, achievements and player pictures. By default there is none.</summary>
public interface IPlayService
{
    string UserId { get; }
    void Achievement(string id, double progress);
    void ShowAchievement();
    void PostingLeaderboard(long score, string board);
    void ShowLeaderboard();
}

/// <summary>Sends scores and achievements to the platform's service, if the player is signed in there.</summary>
public sealed class GPGSMgr : MonoSingleton<GPGSMgr>
{
    public const string BoardID_Battle_power = "battle_power";

    public IPlayService Service { get; set; }
    /// <summary>
    /// A missing service, a null id and an empty id all count as signed out, so the methods below
    /// need no null check of their own.
    /// </summary>
    public bool IsSignedIn => Service is { UserId.Length: > 0 };

    public void Achievement(string achieveID, double progress)
    {
        if (IsSignedIn)
            Service.Achievement(achieveID, progress);
    }

    public void ShowAchievement()
    {
        if (IsSignedIn)
            Service.ShowAchievement();
    }

    public void PostingLeaderboard(long score, string board)
    {
        if (IsSignedIn)
            Service.PostingLeaderboard(score, board);
    }

    public void ShowLeaderboard()
    {
        if (IsSignedIn)
            Service.ShowLeaderboard();
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
            return;
        // Stop a check that is still waiting, so that quick pauses and returns don't run two at
        // once.
        StopRoutine(nameof(Co_Check_GPGS));
        StartRoutine(Co_Check_GPGS());
    }

    /// <summary>The player may have signed out of the platform's service while the client was in the background.</summary>
    IEnumerator Co_Check_GPGS()
    {
        yield return Wait.Seconds(0.1f);
        if (Service == null || IsSignedIn || Globals._eSceneType != Globals.eSCENE_TYPE.GAMEZONE_SCENE)
            yield break;
        // A player who logged in with Google has to log in anew. For other accounts Google is only
        // an extra link, so play goes on without it.
        if (UserDataMgr.myUserInfo.SelectProvide == SERVICE_PROVIDER.GOOGLE)
            GameMsgCore.instance.Show_SystemMsgBoxKey(
                "UI_LogIn_UnLink_Title",
                "UI_LogIn_LogoutGoogle",
                eMsgBoxType.Ok,
                (_, _) =>
                {
                    // Passing true clears the stored Google Play info first, because Logout skips
                    // the provider's own sign-out while IsLinkedGooglePlay is set.
                    SocialConnect.instance.Logout(SERVICE_PROVIDER.GOOGLE, true);
                    LinkData.SignOut();
                    LoginUI.BeginAnew();
                }
            );
        else if (UserDataMgr.myUserInfo.IsLinkedGooglePlay)
        {
            SocialConnect.instance.Logout(SERVICE_PROVIDER.GOOGLE, true);
            MainUIWnd.instance.GPGSMenuCheckActive();
        }
    }
}

/// <summary>Menu button for leaderboards and achievements. It signs in first, then opens a menu with both.</summary>
public sealed class MainUI_GPGSMenu : Component
{
    static readonly Color mColLogin = Color.FromBytes(150, 204, 71, 185),
        mColLogout = Color.FromBytes(255, 255, 255, 185);

    public Sprite icon;
    public SceneObject entries;

    protected override void OnEnabled()
    {
        MenuOpenInit();
        SetGPGSButtonColor();
    }

    public void SetGPGSButtonColor()
    {
        icon.Color = UserDataMgr.myUserInfo.IsLinkedGooglePlay ? mColLogin : mColLogout;
        WhyNot.Set(icon.GetInParents<Button>(inactive: true), SocialConnect.WhyMissing(SERVICE_PROVIDER.GOOGLE));
    }

    public void MenuOpenInit() => entries.SetActive(false);

    [Callable]
    public void OnClick_OpenMenu()
    {
        // Without a link the click signs in, and either outcome refreshes the color. With a link
        // but no sign-in it drops the link and leaves the menu closed.
        if (!UserDataMgr.myUserInfo.IsLinkedGooglePlay)
            SocialConnect.instance.Login(SERVICE_PROVIDER.GOOGLE, (_, _, _) => SetGPGSButtonColor(), SetGPGSButtonColor);
        else if (!GPGSMgr.instance.IsSignedIn)
            SocialConnect.instance.Logout(SERVICE_PROVIDER.GOOGLE, true);
        else
            entries.SetActive(!entries.Active);
    }

    [Callable]
    public void OnClick_Achievement() => GPGSMgr.instance.ShowAchievement();

    [Callable]
    public void OnClick_Leaderboard() => GPGSMgr.instance.ShowLeaderboard();
}
