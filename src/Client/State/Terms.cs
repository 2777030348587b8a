#nullable enable
namespace Vandor.Client;

/// <summary>Protection against changed terms. Price, count or chance may change between showing them and the click. Before a request is
/// sent, the shown values are compared with the current ones; if they differ, the new ones are shown and the player has to confirm
/// again.</summary>
public static class Terms
{
    const float ReadsFor = 4;

    /// <summary>For a page with a button: returns true if the shown values are still valid. Otherwise refreshes the page and shows a
    /// message.</summary>
    public static bool Hold<T>(T shown, T now, Action showAnew)
    {
        if (EqualityComparer<T>.Default.Equals(shown, now))
            return true;
        showAnew();
        // Notices lie behind the page, so this text is shown below it.
        GameMsgCore.instance.Show_SystemMsgText(GetLanguageText("GameMsgNotice_TermsChanged"), ReadsFor, new(0, -290, 0));
        return false;
    }

    /// <summary>For a question: the answer counts only for the terms that the question named. If they have changed, the player is asked
    /// again.</summary>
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
