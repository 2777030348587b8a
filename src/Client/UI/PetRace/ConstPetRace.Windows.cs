namespace Vandor.Client;

// What lies on the screen for a race, or in its way.
public static partial class ConstPetRace
{
    internal static PopupPetBetting Popup =>
        PopupUIWnd.Existing(PopupPetBetting.AssetName).Is(out var popup) ? popup.Get<PopupPetBetting>() : null;

    internal static void CloseBetting()
    {
        if (Popup.Is(out var popup) && popup.Owner.Active)
            popup.CloseSelf();
    }

    public static void ClosePetRaceUI()
    {
        CloseBetting();
        if (GameUIWndMgr.instance != null && GameUIWndMgr.instance.IsWindows(eMenuType.PetRace))
            GameUIWndMgr.instance.CloseWindow();
    }

    /// <summary>Makes way for the race: all but its own result.</summary>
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
}
