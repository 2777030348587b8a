namespace Vandor.Client;

/// <summary>A platform's scores, achievements and pictures of players. There is none on this machine; a real one can be put in its place.</summary>
public interface IPlayService
{
    string UserId { get; }
    void Achievement(string id, double progress);
    void ShowAchievement();
    void PostingLeaderboard(long score, string board);
    void ShowLeaderboard();
}

/// <summary>Scores and achievements at the platform's own service, for whoever is signed in there.</summary>
public sealed class GPGSMgr
{
    public const string BoardID_Battle_power = "battle_power";

    public static GPGSMgr instance { get; } = new();

    public IPlayService Service { get; set; }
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
}

/// <summary>The main screen's way to them: it signs in first, and then opens a menu of two.</summary>
public sealed class MainUI_GPGSMenu : Component
{
    static readonly Color mColLogin = Color.FromBytes(150, 204, 71, 185),
        mColLogout = Color.FromBytes(255, 255, 255, 185);

    bool mIsOpened;

    protected override void OnEnabled()
    {
        MenuOpenInit();
        SetGPGSButtonColor();
    }

    public void SetGPGSButtonColor()
    {
        var sprite = GUtilCore.GetChild<Sprite>(Owner, "btn_gpgs");
        if (sprite != null)
            sprite.Color = UserDataMgr.myUserInfo.IsLinkedGooglePlay ? mColLogin : mColLogout;
    }

    public void MenuOpenInit() => Open(false);

    void Open(bool open)
    {
        mIsOpened = open;
        GUtilCore.SetActive(Owner, "grid", open);
    }

    [Callable]
    public void OnClick_OpenMenu()
    {
        if (!UserDataMgr.myUserInfo.IsLinkedGooglePlay)
            SocialConnect.instance.Login(SERVICE_PROVIDER.GOOGLE, (_, _, _) => SetGPGSButtonColor(), SetGPGSButtonColor);
        else if (!GPGSMgr.instance.IsSignedIn)
            SocialConnect.instance.Logout(SERVICE_PROVIDER.GOOGLE, true);
        else
            Open(!mIsOpened);
    }

    [Callable]
    public void OnClick_Achievement() => GPGSMgr.instance.ShowAchievement();

    [Callable]
    public void OnClick_Leaderboard() => GPGSMgr.instance.ShowLeaderboard();
}
