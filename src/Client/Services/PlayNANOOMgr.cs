namespace Vandor.Client;

/// <summary>Opens the forum and the help desk in the browser. If no address is configured, shows a page that says whom to ask.</summary>
public sealed class PlayNANOOMgr
{
    public static PlayNANOOMgr instance { get; } = new();

    string gameNickname = "Nickname",
        gameLanguage = "ko_KR";
    int versionCode;

    static string LanguageCode(eLanguage language) =>
        language switch
        {
            eLanguage.ko => "ko_KR",
            eLanguage.es => "es_ES",
            eLanguage.pt => "pt_PT",
            eLanguage.th => "th_TH",
            eLanguage.zh_cn => "zh_CN",
            eLanguage.zh_tw => "zh_TW",
            _ => "en_US",
        };

    /// <summary>Called after the hero has entered.</summary>
    public void Init()
    {
        gameLanguage = LanguageCode(Globals.GetCurrentLanguage());
        gameNickname = GetMyCharInfo()._charName;
        versionCode = int.TryParse(GUtilCore.GetAppVersion().Replace(".", ""), out var code) ? code : 0;
    }

    static string With(string address, params (string Name, string Value)[] fields) =>
        address
        + (address.Contains('?') ? '&' : '?')
        + string.Join('&', fields.Select(field => $"{field.Name}={Uri.EscapeDataString(field.Value)}"));

    // Don't send the account id: the help desk needs only these fields.
    (string, string)[] Known => [("nickname", gameNickname), ("language", gameLanguage), ("version", versionCode.ToString())];

    public void OpenHelp() =>
        Open(
            Deployment.HelpAddress,
            [.. Known, ("svrname", LoginUI.ServerName(GetCurrentServerId())), ("Region", ZekoSessionMgr._Nation.ToString())]
        );

    public void OpenForum() => Open(Deployment.ForumAddress, Known);

    static void Open(string address, (string, string)[] fields)
    {
        if (address.Length > 0)
            GUtilCore.OpenInBrowser(With(address, fields));
        else
            PopupGMNoteWeb.Open(ZekoSessionMgr.mLoginWebUrl + "Help_Global.html");
    }
}
