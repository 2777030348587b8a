namespace Vandor.Client;

/// <summary>What a marketing service is told and asked. Here nobody hears it; a real one can be put in its place.</summary>
public interface ITrackingService
{
    void FirstTimeExperience(string activityName, string param);
    void ShowPopup(string popupSpace);
    void EndSession();
}

/// <summary>First steps of a player, and popups with news once a run.</summary>
public sealed class TrackingMgr : MonoSingleton<TrackingMgr>
{
    public const string FIRST_AGREEMENT_EULA = "agreement_eula",
        FIRST_PROLOGUE_COMPLETE = "prologue_complete",
        FIRST_GRAPHIC_OPTION = "graphic_option",
        FIRST_GUEST_JOIN = "guest_join",
        FIRST_START_GAME = "start_game",
        FIRST_SERVER_CHANGE = "server_change",
        FIRST_START_PATCH = "start_patch",
        FIRST_CREATE_CHARACTER = "create_character";

    readonly HashSet<string> mPopupHistory = [];

    /// <summary>None on this machine.</summary>
    public ITrackingService Service { get; set; }

    public static bool CheckTracking() => ZekoSessionMgr.mFirstConnectInfo is { service: "live" };

    public void FirstTimeExperience(string activityName, string param = "")
    {
        if (CheckTracking())
            Service?.FirstTimeExperience(activityName, param);
    }

    public void ShowNoticePopup(string popupSpace)
    {
        if (mPopupHistory.Add(popupSpace))
            Service?.ShowPopup(popupSpace);
    }

    public void EndSession() => Service?.EndSession();

    public static string GetCurrency(string currencyCode) => currencyCode;
}
