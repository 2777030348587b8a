namespace Vandor.Client;

/// <summary>Popup with the subtitles of a film that plays in another popup.</summary>
public sealed class PopupSubtitles : BasePopup
{
    public MovieSubtitle lines;

    public override eMoment AsMoment => eMoment.Film;

    static PopupSubtitles Self => PopupUIWnd.TryGetPopupUI<PopupSubtitles>(nameof(PopupSubtitles));

    /// <summary>Shows the subtitles outside of the list of open popups, since the back key needn't close them: the film does.</summary>
    public static void Show(IMovie film, string file)
    {
        if (!Self.Is(out var popup))
            return;
        popup.Owner.SetActive(true);
        popup.lines.Play(film, file);
    }

    public static void Hide()
    {
        if (PopupUIWnd.Existing(nameof(PopupSubtitles)).Is(out var popup))
            popup.SetActive(false);
    }
}
