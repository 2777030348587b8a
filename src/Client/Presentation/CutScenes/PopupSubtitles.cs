namespace Vandor.Client;

/// <summary>Subtitles over a film that plays in a popup.</summary>
public sealed class PopupSubtitles : BasePopup
{
    public MovieSubtitle lines;

    public override eMoment AsMoment => eMoment.Film;

    static PopupSubtitles Self => PopupUIWnd.TryGetPopupUI<PopupSubtitles>(nameof(PopupSubtitles));

    /// <summary>They go with the film, so the back key never meets them.</summary>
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
