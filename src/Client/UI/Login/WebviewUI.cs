using System.Net;
using System.Text.RegularExpressions;
using WebRequest = Vandor.Engine.WebRequest;

namespace Vandor.Client;

/// <summary>Shows a web page's words: headings, paragraphs, lists and links, without its scripts and pictures. A link "message:word" tells the game a word.</summary>
public sealed partial class WebviewUI : Component
{
    const string Message = "message:";

    Action mCB_Agree;

    /// <summary>The page has come, or its address doesn't answer.</summary>
    public Action<bool> Loaded { get; set; }

    public Action<string> Said { get; set; }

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
        label.Text = GetLanguageText("UI_Web_Loading");
        var request = WebRequest.Get(Address, 10, SettingUIOptions.GetLanguageCode());
        yield return request;
        label.Text = request.Succeeded ? Read(request.Text, Address) : GetLanguageText("UI_Web_Missing");
        var scroll = GUtilCore.GetChild<ScrollView>(Owner, "Scroll");
        if (scroll != null)
            scroll.ResetPosition();
        if (!request.Succeeded)
            GLog.LogWarning("A page can't be shown: " + request.Error);
        Loaded?.Invoke(request.Succeeded);
    }

    [Callable]
    public void OnClick_Page()
    {
        var label = GUtilCore.GetChild<Label>(Owner, "Scroll/txt_page");
        var link = label == null ? "" : label.GetTouchedLink();
        if (link.StartsWith(Message, StringComparison.Ordinal))
            Say(link[Message.Length..]);
        else if (link.Length > 0)
            Load(link);
    }

    // A page may close its window, too.
    void Say(string message)
    {
        if (Said != null)
            Said(message);
        else if (message.Equals("close", StringComparison.OrdinalIgnoreCase))
            OnClick_Close();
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

    [GeneratedRegex("""<a\b[^>]*?\bhref\s*=\s*"([^"]*)"[^>]*>(.*?)</a>""", RegexOptions.Singleline | RegexOptions.IgnoreCase)]
    private static partial Regex Links();

    /// <summary>A page as a label's text. Links without a scheme belong to its address.</summary>
    public static string Read(string page, string address)
    {
        var text = Blanks().Replace(Unseen().Replace(page, ""), " ").Replace("[", "(").Replace("]", ")");
        List<string> links = [];
        text = Links()
            .Replace(
                text,
                link =>
                {
                    if (Target(WebUtility.HtmlDecode(link.Groups[1].Value), address) is not { } target)
                        return link.Groups[2].Value;
                    links.Add(target);
                    return $"\u0003{links.Count - 1}\u0004{link.Groups[2].Value}\u0005";
                }
            );
        text = Headings().Replace(text, "\u0001$1\u0002");
        text = Tags().Replace(Ends().Replace(text, "\n\n"), "");
        text = WebUtility.HtmlDecode(text).Replace("\u0001", "[ffe0a0][b]").Replace("\u0002", "[-][/b]\n").Trim().Replace("\n ", "\n");
        for (var i = 0; i < links.Count; i++)
            text = text.Replace($"\u0003{i}\u0004", $"[url={links[i]}][8fc8ff]");
        return text.Replace("\u0005", "[-][/url]");
    }

    static string Target(string link, string address) =>
        link.StartsWith(Message, StringComparison.Ordinal) && !link.Contains(']') ? link
        : Uri.TryCreate(address, UriKind.Absolute, out var from)
        && Uri.TryCreate(from, link, out var target)
        && GUtilCore.IsWebAddress(target)
            ? target.AbsoluteUri.Replace("]", "%5D")
        : null;
}
