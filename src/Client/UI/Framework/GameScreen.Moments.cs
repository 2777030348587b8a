/*
 * Tells what occupies the player now, by asking the popups, windows, main menu and films anew on
 * each read.
 */
namespace Vandor.Client;

public sealed partial class GameScreen
{
    public int Moments =>
        (PopupUIMgr.IsCreated() ? PopupUIMgr.instance.MomentsOfPopups() : 0)
        | Bit(eMoment.Film, CharSelectWnd.sPlayPrologue || PrologueMovie.IsReplay)
        | Bit(eMoment.Window, GameUIWndMgr.instance != null && GameUIWndMgr.instance._isStackExist)
        | Bit(eMoment.Menu, MainUIWnd.IsCreated() && MainUIWnd.instance.IsMainMenuOpen);

    /// <summary>
    /// Each moment has its own bit, so several can hold together: number 3 gives 8.
    /// </summary>
    static int Bit(eMoment moment, bool holds) => holds ? 1 << (int)moment : 0;

    public bool TakesKeys => PopupUIMgr.IsCreated() && PopupUIMgr.instance.TakesKeys;
    public bool HasJustTalked => PopupDialog.HasJustEnded || PopupCutScene.HasJustEnded;
    public bool IsLesson => PopupTutorial2.IsTutorial();
}
