/*
 * Holds the windows that lie over the title screen, and the simple web view used for the terms.
 * The lists of servers and languages are filled with GUtil.FillRows, and each row's click handler
 * keeps its own entry. A chosen server goes back to LoginUI only on closing, whereas another
 * language closes the sessions and loads the login scene again. WebviewUI fetches a page in a
 * routine and turns it into label text with Read; TermsUI uses two of them and collects the
 * player's consent as bits.
 */
using System.Net;
using System.Text.RegularExpressions;
using WebRequest = Vandor.Engine.WebRequest;

namespace Vandor.Client;

/// <summary>A window over the title screen; the back key closes the last one.</summary>
public abstract class Login_BaseUI : Component
{
    protected override void OnEnabled() => OpenMotion.Play(Owner);

    [Callable]
    public virtual bool CloseUI()
    {
        // The window is only hidden, so activating it again runs OnEnabled and replays the motion.
        Owner.SetActive(false);
        return true;
    }
}

/// <summary>All servers, how busy they are, and who of mine lives there.</summary>
public sealed class SelectGameServerUI : Login_BaseUI
{
    /// <summary>
    /// The choice made in this window so far. LoginUI learns of it only in
    /// OnClick_SelectGameServerUI_Close; CloseUI alone doesn't report it.
    /// </summary>
    SERVER_INFO mSelectedServerInfo;

    /// <summary>
    /// Current may be null; then no row is marked until the player clicks one.
    /// </summary>
    public void ActivateUI(SERVER_INFO current)
    {
        Owner.SetActive(true);
        mSelectedServerInfo = current;
        Fill();
    }

    void Fill() =>
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "ScrollView/Table"),
            GameServerMgr.instance.GameServerList,
            (row, server) =>
            {
                GUtil.SetUILabelText(row, "txt_server_name", LoginUI.ServerName(server.server_id));
                GUtil.SetUILabelText(row, "txt_server_state", StateText(server));
                // Two characters on a server read like "Ana Lv.12, Bo Lv.3"; none give an empty
                // text, which also clears what a reused row showed before.
                var mine = GameServerMgr.instance.CreatedMyCahrInfoList.Where(character => character.server_id == server.server_id);
                GUtil.SetUILabelText(
                    row,
                    "txt_character_count",
                    string.Join(", ", mine.Select(character => $"{character.char_name} Lv.{character.char_level}"))
                );
                GUtilCore.SetActive(row, "font_new", server.is_new_server);
                GUtil.SetUIButtonSprite(row.Get<Button>(), server == mSelectedServerInfo ? "row_on" : "row");
                GUtil.SetUIButtonOnClickEvent(
                    row.Get<Button>(),
                    () =>
                    {
                        mSelectedServerInfo = server;
                        // Fills all rows again, so that the mark leaves the former row.
                        Fill();
                    }
                );
            }
        );

    /// <summary>
    /// The first match wins, so a server that isn't open reads as down whatever its ratio. The
    /// limits go from high to low: 80 is crowded, 79 and 50 are normal, 49 is good.
    /// </summary>
    static string StateText(SERVER_INFO server) =>
        server.server_state != SERVER_INFO.SERVER_STATE.OPEN ? "[9aa0a8]" + ConstUtil.GetLanguageText("UI_LogIn_ServerState_Down")
        : server.session_ratio > 79 ? "[ff8a6a]" + ConstUtil.GetLanguageText("UI_LogIn_ServerState_Crowd")
        : server.session_ratio > 49 ? "[ffd27a]" + ConstUtil.GetLanguageText("UI_LogIn_ServerState_Nomal")
        : "[8fe08a]" + ConstUtil.GetLanguageText("UI_LogIn_ServerState_Good");

    [Callable]
    public void OnClick_SelectGameServerUI_Close()
    {
        LoginUI.instance.OnChange_GameServerSelect(mSelectedServerInfo);
        CloseUI();
    }
}

/// <summary>The place in a full server's waiting line.</summary>
public sealed class ServerWaitUI : Component
{
    int mServerId;

    /// <summary>
    /// Also serves to update the count while the window is open. The id is kept for OnClick_Cancel,
    /// which only sends a request and leaves the window open until LoginUI hides it.
    /// </summary>
    public void SetServerWaitUI(int serverId, int waitCount)
    {
        mServerId = serverId;
        Owner.SetActive(true);
        GUtil.SetUILabelText(Owner, "txt_desc", ConstUtil.StringFormatKey("UI_LogIn_Waiting", LoginUI.ServerName(serverId), waitCount));
    }

    [Callable]
    public void OnClick_Cancel() => LoginPacket.instance.SendReq_CancelConnect(mServerId);
}

/// <summary>
/// Offers the languages marked as in use. The rows are filled each time the window is enabled, so
/// the mark follows the current setting.
/// </summary>
public sealed class SelectLanguageUI : Login_BaseUI
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GUtil.FillRows(
            GUtilCore.GetChild(Owner, "grid"),
            GExcelTableMgr.LanguageListTable.arrayData.Where(row => row.IsLanguageUse != 0).ToList(),
            (row, language) =>
            {
                GUtil.SetUILabelText(row, "txt_nation", language.Language);
                GUtil.SetUIButtonSprite(row.Get<Button>(), language.LanguageID == SettingUIOptions._setLanguage ? "row_on" : "row");
                GUtil.SetUIButtonOnClickEvent(row.Get<Button>(), () => Choose(language.LanguageID));
            }
        );
    }

    /// <summary>
    /// The current language just closes the window, which spares the player a new sign-in. For
    /// another one, Speak has to come before the scene is loaded, as the new scene's labels take
    /// their words from the tables it loads.
    /// </summary>
    void Choose(int language)
    {
        if (language == SettingUIOptions._setLanguage)
        {
            CloseUI();
            return;
        }
        Speak(language);
        ZekoSessionMgr.instance.CloseAll();
        LoadLevelMgr.instance.LoadScene(ConstUtil.LOGIN_SCENE);
    }

    /// <summary>From the next scene on, every word is of that language.</summary>
    public static void Speak(int language)
    {
        SettingUIOptions._setLanguage = language;
        Preferences.Set("Setting_LanguageType", language);
        Preferences.Save();
        GExcelTableMgr.LoadBundleLocaleTable();
        GExcelTableMgr._IsChangedLanguage = true;
        Resources.ForgetTemplates();
    }
}

/// <summary>Shows a web page's words: headings, paragraphs and lists, without its scripts and pictures.</summary>
public sealed partial class WebviewUI : Component
{
    public string Address { get; private set; } = "";

    public void Load(string address)
    {
        Address = address;
        // Stops an earlier fetch, whose late answer would otherwise replace the text of the newer
        // page.
        StopAllRoutines();
        StartRoutine(Fetch());
    }

    /// <summary>
    /// A failed request shows a message in place of the page and is logged, even if the label is
    /// missing.
    /// </summary>
    IEnumerator Fetch()
    {
        var request = WebRequest.Get(Address, 10, SettingUIOptions.GetLanguageCode());
        yield return request;
        var label = GUtilCore.GetChild<Label>(Owner, "Scroll/txt_page");
        if (label != null)
            label.Text = request.Succeeded ? Read(request.Text) : ConstUtil.GetLanguageText("UI_Web_Missing");
        if (!request.Succeeded)
            GLog.LogWarning("A page can't be shown: " + request.Error);
    }

    /// <summary>
    /// Removes these elements with their content, which Tags would leave behind as text. The back
    /// reference demands the matching end tag, and the word boundary keeps "header" from counting
    /// as "head".
    /// </summary>
    [GeneratedRegex(@"<(head|script|style)\b.*?</\1>", RegexOptions.Singleline | RegexOptions.IgnoreCase)]
    private static partial Regex Unseen();

    /// <summary>
    /// The digit keeps "hr" and "html" from matching.
    /// </summary>
    [GeneratedRegex(@"<h\d[^>]*>(.*?)</h\d>", RegexOptions.Singleline | RegexOptions.IgnoreCase)]
    private static partial Regex Headings();

    [GeneratedRegex(@"</(p|div|li|tr)>|<br\s*/?>", RegexOptions.IgnoreCase)]
    private static partial Regex Ends();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tags();

    /// <summary>
    /// The no-break space isn't listed and therefore survives.
    /// </summary>
    [GeneratedRegex(@"[ \t\r\n]+")]
    private static partial Regex Blanks();

    /// <summary>
    /// The order matters. Blanks are joined before Ends adds real line breaks, and entities are
    /// decoded after Tags, so that an escaped "&lt;" stays visible. Literal square brackets turn
    /// round, as the label would read them as tags. The heading "News" followed by the paragraph "A
    /// [b]" becomes "[ffe0a0][b]News[-][/b]", a line break and "A (b)".
    /// </summary>
    public static string Read(string page)
    {
        var text = Blanks().Replace(Unseen().Replace(page, ""), " ").Replace("[", "(").Replace("]", ")");
        text = Headings().Replace(text, "\u0001$1\u0002");
        text = Tags().Replace(Ends().Replace(text, "\n\n"), "");
        return WebUtility.HtmlDecode(text).Replace("\u0001", "[ffe0a0][b]").Replace("\u0002", "[-][/b]\n").Trim().Replace("\n ", "\n");
    }
}

/// <summary>Terms and privacy policy side by side; the game goes on when both are accepted.</summary>
public sealed class TermsUI : Component
{
    /// <summary>
    /// One bit for each accepted side: 1 is left, 2 is right, so 3 means both, in either order.
    /// </summary>
    int _agreed;

    public bool Agreed => _agreed == 3;

    protected override void OnStarted()
    {
        OpenMotion.Play(Owner);
        GUtilCore.GetChild<WebviewUI>(Owner, "spr_bg_left").Load(ZekoSessionMgr._TermsPath);
        GUtilCore.GetChild<WebviewUI>(Owner, "spr_bg_right").Load(ZekoSessionMgr._PolicyPath);
    }

    /// <summary>
    /// Side has to be 1 or 2, since any other value would act on the right button. Consent can't be
    /// withdrawn here, as the button is disabled afterwards.
    /// </summary>
    [Callable]
    public void OnClick_Agree(int side)
    {
        _agreed |= side;
        var button = GUtilCore.GetChild<Button>(Owner, side == 1 ? "btn_left" : "btn_right");
        button.Interactable = false;
        GUtilCore.SetActive(button.Owner, "spr_check", true);
    }
}
