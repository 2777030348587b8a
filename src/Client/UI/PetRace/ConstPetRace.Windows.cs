/*
 * Connects the pet race to the windows around it. The ConstPetRace part closes the betting popup,
 * the race window or everything that covers the race. The GameScreen part passes calls on to those
 * methods, to the main screen and to the race's own displays. Main screen, battle screen and
 * window manager are mostly tested for null first, because they need not exist when the race
 * calls.
 */
namespace Vandor.Client;

// Closing windows and popups that a pet race makes obsolete.
public static partial class ConstPetRace
{
    /// <summary>
    /// Gives null if there is no betting popup, so callers must test the result.
    /// </summary>
    internal static PopupPetBetting Popup =>
        PopupUIWnd.Existing(PopupPetBetting.AssetName).Is(out var popup) ? popup.Get<PopupPetBetting>() : null;

    internal static void CloseBetting()
    {
        // The popup can exist while it is hidden, so being active is tested as well.
        if (Popup.Is(out var popup) && popup.Owner.Active)
            popup.CloseSelf();
    }

    public static void ClosePetRaceUI()
    {
        CloseBetting();
        // Closes the current window only if it is the pet race, so another window the player has
        // opened stays.
        if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.IsWindows(eMenuType.PetRace))
            GameUIWndMgr.instance.CloseWindow();
    }

    /// <summary>Closes everything that would cover the race, except the popups of the race itself.</summary>
    public static void CloseAllUI()
    {
        PopupUIMgr.instance.CloseAllPopupExceptPetRace();
        GameUIWndMgr.instance.CloseAllWindows();
        if (MainUIWnd.instance != null)
            MainUIWnd.instance.MainMenuOpen(false);
    }
}

public sealed partial class GameScreen
{
    public void EndBetting() => ConstPetRace.CloseBetting();

    public void ShowWayToRace(bool isOpen)
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance._mMinimapUI_BtnGrid.SetActiveBtn(eMainUI_BtnGridType.PetRace, isOpen);
    }

    public void CloseRace() => ConstPetRace.ClosePetRaceUI();

    public void AskForStake(int entityId) => PopupPetBetting.Open(entityId);

    public void MakeWayForRace() => ConstPetRace.CloseAllUI();

    public void ShowParts(eMainUIPartFlag parts)
    {
        // Returns early if these parts are already shown, so repeated calls cost nothing and leave
        // the menu and battle screen alone.
        if (MainUIWnd.instance == null || MainUIWnd.instance._CurFlag == parts)
            return;
        MainUIWnd.instance.ApplyPartUIFlag(parts);
        // The menu and the battle screen are visible only with the full set of parts; any smaller
        // set hides both.
        MainUIWnd.instance.MenuUI.SetActive(parts == eMainUIPartFlag.ALL);
        if (BattleUIWnd.instance != null)
            BattleUIWnd.instance.Owner.SetActive(parts == eMainUIPartFlag.ALL);
    }

    public void ShowRaceNotice(string text) => PopupPetRaceNotice.ShowNotice(text);

    public void CountDownToRace() => PopupRaceStart.ShowCountdown3();

    public void ShowLap(int lap, int of) => PetRaceStatusUI.SetLapStatus(lap, of);

    public void ShowRaceOrder(List<PetRaceRunner> sorted) => PetRaceStatusUI.SetRankStatus(sorted);

    public PetRaceRankHUD MakeRankMark()
    {
        // Without a parent for the mark or without its template the result is null, which the
        // caller must expect.
        if (UISpawn.instance == null || !Resources.Load<SceneObject>("ingameui", nameof(PetRaceRankHUD)).Is(out var template))
            return null;
        var made = GUtilCore.NewPrefabGameObj(template, UISpawn.instance._sundryRoot, nameof(PetRaceRankHUD));
        // The mark is handed over hidden; the caller has to show it, for example once it has a
        // place on the screen.
        made.SetActive(false);
        return made.Get<PetRaceRankHUD>();
    }

    public bool Project(Vector3 point, out Vector3 place) => WorldUI.Project(point, out place);

    public void EndRaceOrder() => PetRaceStatusUI.Clear();

    public void ShowRaceResult(List<(int EntityId, bool IsMine)> order) => PopupPetRaceRank.ShowResult(order);
}
