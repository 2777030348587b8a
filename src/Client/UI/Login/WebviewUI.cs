using System.Net;
using System.Text.RegularExpressions;
using WebRequest = Vandor.Engine.WebRequest;

namespace Vandor.Client;

/// <summary>Shows a web page's words: headings, paragraphs and lists, without its scripts and pictures.</summary>
public sealed partial class WebviewUI : Component
{
    Action mCB_Agree;

    public string Address { get; private set; } = "";

    /// <summary>What follows when the player has read it; without it the window just goes.</summary>
    public void _SetCBAgree(Action callback) => mCB_Agree = callback;

    public void Load(string address)
    {
        Address = address;
        StopAllRoutines();
        StartRoutine(Fetch());
    }

    IEnumerator Fetch()
    {
        var label = GUtilCore.GetChild<Label>(Owner, "Scroll/txt_page");
        if (label == null)
            yield break;
        label.Text = ConstUtil.GetLanguageText("UI_Web_Loading");
        var request = WebRequest.Get(Address, 10, SettingUIOptions.GetLanguageCode());
        yield return request;
        label.Text = request.Succeeded ? Read(request.Text) : ConstUtil.GetLanguageText("UI_Web_Missing");
        var scroll = GUtilCore.GetChild<ScrollView>(Owner, "Scroll");
        if (scroll != null)
            scroll.ResetPosition();
        if (!request.Succeeded)
            GLog.LogWarning("A page can't be shown: " + request.Error);
    }

    [Callable]
    public void OnClick_Close()
    {
        if (mCB_Agree != null)
            mCB_Agree();
        else
            GUtilCore.SafeDestroy(Owner);
    }

    [GeneratedRegex(@"<(head|script|style)\b.*?</\1>", RegexOptions.Singleline | RegexOptions.IgnoreCase)]
    private static partial Regex Unseen();

    [GeneratedRegex(@"<h\d[^>]*>(.*?)</h\d>", RegexOptions.Singleline | RegexOptions.IgnoreCase)]
    private static partial Regex Headings();

    [GeneratedRegex(@"</(p|div|li|tr)>|<br\s*/?>", RegexOptions.IgnoreCase)]
    private static partial Regex Ends();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tags();

    [GeneratedRegex(@"[ \t\r\n]+")]
    private static partial Regex Blanks();

    public static string Read(string page)
    {
        var text = Blanks().Replace(Unseen().Replace(page, ""), " ").Replace("[", "(").Replace("]", ")");
        text = Headings().Replace(text, "\u0001$1\u0002");
        text = Tags().Replace(Ends().Replace(text, "\n\n"), "");
        return WebUtility.HtmlDecode(text).Replace("\u0001", "[ffe0a0][b]").Replace("\u0002", "[-][/b]\n").Trim().Replace("\n ", "\n");
    }
}
