namespace Vandor.Client;

// The crystals' hour.
public sealed partial class GameScreen
{
    public void ShowWayToCrystals(bool isOpen)
    {
        if (MainUIWnd.instance != null && MainUIWnd.instance._mMainUI_BtnGrid != null)
            MainUIWnd.instance._mMinimapUI_BtnGrid.SetActiveBtn(eMainUI_BtnGridType.Elite_Crystal, isOpen);
    }

    public void ShowCrystalClock()
    {
        if (MainUIWnd.instance != null)
            MainUIWnd.instance._mMainUI_RightBtnController.SetTextDungeonExit();
        if (SpecialDungeonController.instance != null)
            SpecialDungeonController.instance._specialDungeonBoard.SetEliteDungeonRemainTime();
    }
}
