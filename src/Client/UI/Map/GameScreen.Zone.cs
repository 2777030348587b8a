/*
 * Passes events such as entering a zone, death and revival on to the windows that show them.
 * Several calls first test whether their window exists and otherwise do nothing.
 */
namespace Vandor.Client;

// Entering a zone, death and revival.
public sealed partial class GameScreen
{
    public void Cover(bool isCovered) => PopupConnecting.Show(isCovered);

    public void ShowZoneName()
    {
        if (Notices.Is(out var notices))
            notices.SceneChangeNotifyCheck();
    }

    public void CloseScene() => PopupCutScene.Close();

    /// <summary>
    /// Closes the windows before the main UI is set up for the zone. The UI type is read from my
    /// hero's mZoneData, so that must already describe the new zone.
    /// </summary>
    public void Enter()
    {
        if (GameUIWndMgr.instance != null)
        {
            GameUIWndMgr.instance.CloseAllWindows();
            GameUIWndMgr.instance.SetMainUICloseType(eMainUICloseType.Init, false);
        }
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.InitWndRefresh(GetMyCharInfo().mZoneData.ZoneUIType);
    }

    public void AskToRise(BaseEntity killer, float delay, DEATH_PENALTY_ITEM_INFO worn)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.ShowRevivalUI(killer, delay, worn);
    }

    public void AskToRiseAgain() => PopupRevival.AnswerAgain();

    public void EndRevival() => PopupRevival.Close();

    public void DismissQuestion()
    {
        if (MsgBox.IsCreated())
            MsgBox.instance.Dismiss();
    }

    public void ClosePopups() => PopupUIMgr.instance.CloseAllPopup();
}
