namespace Vandor.Client;

/// <summary>Popup with the subtitles of a film that plays in another popup.</summary>
public sealed class PopupSubtitles : BasePopup
{
    public MovieSubtitle lines;

    public override eMoment AsMoment => eMoment.Film;

    static PopupSubtitles Self => PopupUIWnd.TryGetPopupUI<PopupSubtitles>(nameof(PopupSubtitles));

    /// <summary>Shows the subtitles without opening this as a popup of its own: it closes with the film, so the back key doesn't have to
    /// close it.</summary>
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
