using System.Text;
using AngleSharp.Dom;
using AngleSharp.Html.Parser;

namespace Vandor.Client;

/// <summary>Converts a web page to the text of a label, with headings, paragraphs, lists, tables and links. Pages come from outside, so no
/// scripts run and no other files are loaded.</summary>
public sealed class PageText
{
    /// <summary>Scheme of links that send a message to the client instead of opening a page.</summary>
    public const string Message = "message:";

    /// <summary>Maximum depth of nested elements. Normal pages never reach it, and deeper ones would overflow the stack, which ends the
    /// client.</summary>
    const int Deepest = 300;

    static readonly HashSet<string> Unseen =
    [
        "script",
        "style",
        "template",
        "svg",
        "iframe",
        "object",
        "audio",
        "video",
        "canvas",
        "select",
        "textarea",
    ];

    /// <summary>Block elements, with the number of line breaks before and after them.</summary>
    static readonly Dictionary<string, int> Blocks = new()
    {
        ["address"] = 2,
        ["article"] = 1,
        ["aside"] = 1,
        ["blockquote"] = 2,
        ["dd"] = 1,
        ["div"] = 1,
        ["dl"] = 2,
        ["dt"] = 1,
        ["figure"] = 2,
        ["footer"] = 1,
        ["form"] = 1,
        ["header"] = 1,
        ["hr"] = 2,
        ["li"] = 2,
        ["main"] = 1,
        ["nav"] = 1,
        ["ol"] = 2,
        ["p"] = 2,
        ["pre"] = 2,
        ["section"] = 1,
        ["table"] = 2,
        ["td"] = 1,
        ["th"] = 1,
        ["tr"] = 1,
        ["ul"] = 2,
    };

    readonly StringBuilder _text = new();
    readonly Uri _address;
    int _breaks;
    bool _blank,
        _isInCell;

    PageText(Uri address) => _address = address;

    /// <summary>Converts a page; relative links are resolved against its address.</summary>
    public static string Read(string page, string address)
    {
        using var document = new HtmlParser(new HtmlParserOptions { MaximumDepth = Deepest }).ParseDocument(page);
        Uri.TryCreate(address, UriKind.Absolute, out var from);
        foreach (var stated in document.Head.Children)
            if (
                stated.LocalName == "base"
                && stated.GetAttribute("href") is { } link
                && from != null
                && Uri.TryCreate(from, link, out var other)
            )
                from = other;
        var text = new PageText(from);
        text.Walk(document.Body);
        return text._text.ToString();
    }

    void Walk(IElement parent)
    {
        foreach (var child in parent.ChildNodes)
            if (child is IText words)
                Say(words.Data, parent.LocalName == "pre");
            else if (child is IElement element && !element.HasAttribute("hidden") && !Unseen.Contains(element.LocalName))
                Show(element);
    }

    void Show(IElement element)
    {
        switch (element.LocalName)
        {
            case "br":
                _breaks++;
                break;
            case "img":
                Say(element.GetAttribute("alt") ?? "");
                break;
            case "h1" or "h2" or "h3" or "h4" or "h5" or "h6":
                Apart(element, 2, "[ffe0a0][b]", "[-][/b]");
                break;
            case "a" when Target(element.GetAttribute("href")) is { } target:
                Put($"[url={target}][8fc8ff]");
                Walk(element);
                _text.Append("[-][/url]");
                break;
            // Cells with several block elements inside are treated as layout, not as a table.
            case "td" or "th" when element.Children.Count(static child => Blocks.ContainsKey(child.LocalName)) < 2:
                _blank = false;
                Put(element.PreviousElementSibling == null ? "" : " | ");
                _isInCell = true;
                Walk(element);
                (_breaks, _blank, _isInCell) = (0, false, false);
                break;
            case var name when Blocks.TryGetValue(name, out var breaks):
                Apart(element, breaks);
                break;
            default:
                Walk(element);
                break;
        }
    }

    /// <summary>Adds an element with line breaks before and after it. Breaks of adjacent elements aren't added up: the larger number
    /// counts.</summary>
    void Apart(IElement element, int breaks, string before = "", string after = "")
    {
        _breaks = Math.Max(_breaks, breaks);
        if (before.Length > 0)
            Put(before);
        Walk(element);
        _text.Append(after);
        _breaks = Math.Max(_breaks, breaks);
    }

    void Say(string words, bool keepsLines = false)
    {
        foreach (var letter in words)
            if (keepsLines && letter == '\n')
                _breaks++;
            else if (char.IsWhiteSpace(letter) && letter != '\u00a0')
                _blank = true;
            else
                // A square bracket would start a tag of the label.
                Put(
                    letter switch
                    {
                        '[' => "(",
                        ']' => ")",
                        _ => letter.ToString(),
                    }
                );
    }

    /// <summary>Appends text. Spaces and line breaks are held back until text follows them.</summary>
    void Put(string what)
    {
        if (_text.Length > 0 && !(_isInCell && _text[^1] is '\n' or ' '))
            _text.Append(
                _breaks > 0 && !_isInCell ? new string('\n', Math.Min(_breaks, 2))
                : _blank || _breaks > 0 ? " "
                : ""
            );
        (_breaks, _blank) = (0, false);
        _text.Append(what);
    }

    string Target(string link) =>
        link == null ? null
        : link.StartsWith(Message, StringComparison.Ordinal) && !link.Contains(']') ? link
        : _address != null && Uri.TryCreate(_address, link, out var target) && GUtilCore.IsWebAddress(target)
            ? target.AbsoluteUri.Replace("]", "%5D")
        : null;
}
