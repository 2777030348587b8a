#nullable enable
namespace Vandor.Client;

/// <summary>
/// What a page shows is what is taken. Between the look and the tap a price, a count or a chance may have changed: before the server is asked,
/// what was shown is compared with what is, and where they differ the new terms are shown and he is asked again.
/// </summary>
public static class Terms
{
    const float ReadsFor = 4;

    /// <summary>For a page with a button: true when what it shows still holds. Else it shows itself anew and says why.</summary>
    public static bool Hold<T>(T shown, T now, Action showAnew)
    {
        if (EqualityComparer<T>.Default.Equals(shown, now))
            return true;
        showAnew();
        // Notices lie behind the page that he looks at, so it stands below that.
        GameMsgCore.instance.Show_SystemMsgText(GetLanguageText("GameMsgNotice_TermsChanged"), ReadsFor, new(0, -290, 0));
        return false;
    }

    /// <summary>For a question: its Yes counts for the terms that it named, and other terms are another question.</summary>
    public static void Ask<T>(Func<T> terms, Action<T, Action> ask, Action yes)
    {
        var shown = terms();
        ask(
            shown,
            () =>
            {
                if (Hold(shown, terms(), () => Ask(terms, ask, yes)))
                    yes();
            }
        );
    }
}
